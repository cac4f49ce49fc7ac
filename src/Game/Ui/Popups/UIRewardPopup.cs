namespace Zorv.Ui;

/// <summary>Lists what the player has just received.</summary>
public sealed class UIRewardPopup : UIBase
{
    [Bind] public UISmallParcelList rewards = null!;
    [Bind] public SceneObject continueButton = null!;
    [Bind] public SceneObject close = null!;

    private readonly List<ParcelInfo> totalRewards = [];
    private Action? onClickContinueAction;

    public int ParcelCount => totalRewards.Count;

    /// <summary>Among the results of a battle it is left by their buttons, and has none of its own.</summary>
    public void ActivateContinue(bool active)
    {
        continueButton.SetActive(active);
        close.SetActive(active);
    }

    public override void OnAndroidBackButton()
    {
        if (androidBackButtonAction != null)
            androidBackButtonAction();
        else if (continueButton.ActiveSelf)
            OnBack();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        ActivateContinue(true);
        androidBackButtonAction = null;
    }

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
        rewards.StandInTheMiddle();
    }

    public override void OnBack()
    {
        base.OnBack();
        onClickContinueAction?.Invoke();
    }

    public override void Sample() => Initialize(
        [new(CurrencyTypes.Gold, 12000), new(CurrencyTypes.Gem, 60), new(ParcelType.Item, 10, 4), new(ParcelType.Item, 100, 2), new(ParcelType.Item, 103, 1), new(ParcelType.Equipment, 1000, 1)]);
}
