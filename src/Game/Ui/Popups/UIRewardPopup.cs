namespace Zorv.Ui;

/// <summary>Lists what the player has just received.</summary>
public sealed class UIRewardPopup : UIBase
{
    [Bind] public UISmallParcelList rewards = null!;

    private readonly List<ParcelInfo> totalRewards = [];
    private Action? onClickContinueAction;

    public int ParcelCount => totalRewards.Count;

    public void Initialize(List<ParcelInfo>? parcels, Action? continueAction = null) => Initialize([parcels], continueAction);

    public void Initialize(Dictionary<RewardTag, List<ParcelInfo>>? rewards, Action? continueAction = null) =>
        Initialize(UIParcelCardRewardTag.Priority.Select(tag => rewards?.GetValueOrDefault(tag)), continueAction);

    /// <summary>One row for each parcel of a list, in the order of the lists.</summary>
    private void Initialize(IEnumerable<List<ParcelInfo>?> lists, Action? continueAction)
    {
        onClickContinueAction = continueAction;
        totalRewards.Clear();
        foreach (var parcels in lists)
            totalRewards.AddRange((ParcelService.Summarize(parcels, true) ?? []).OrderBy(static parcel => parcel.Key.Type).ThenBy(static parcel => parcel.Key.Id));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        rewards.ClearItems();
        rewards.SetList(totalRewards);
        // Few stand in the middle.
        var panel = rewards.ScrollView.Panel;
        var spare = Math.Max(0, panel.SpaceAbove().Width - rewards.Count * rewards.ItemSize) / 2;
        panel.Edges = panel.Edges with { Left = spare, Right = spare };
        rewards.ResetScroll();
    }

    public override void OnBack()
    {
        base.OnBack();
        onClickContinueAction?.Invoke();
    }

    public override void Sample() => Initialize(
        [new(CurrencyTypes.Gold, 12000), new(CurrencyTypes.Gem, 60), new(ParcelType.Item, 10, 4), new(ParcelType.Item, 100, 2), new(ParcelType.Item, 103, 1), new(ParcelType.Equipment, 1000, 1)]);
}
