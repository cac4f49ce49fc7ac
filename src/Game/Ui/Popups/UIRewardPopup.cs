using System.Collections;
using System.Globalization;

namespace Zorv.Ui;

/// <summary>A parcel with the reason for which it was given.</summary>
public readonly record struct RewardRow(ParcelInfo Parcel, RewardTag Tag);

/// <summary>Lists what the player has just received, one thing after another.</summary>
public sealed class UIRewardPopup : UIBase
{
    public float slotDisplayDelay = 0.09f;

    [Bind] public UIRewardList rewards = null!;
    [Bind] public SceneObject continueButtonParent = null!;
    [Bind] public ZorvButton continueButton = null!, skipRewards = null!;
    [Bind] public SceneObject close = null!;

    /// <summary>Others hang buttons of their own here.</summary>
    [Bind] public SceneObject UIChildList = null!;

    private readonly List<RewardRow> totalRewards = [];
    private PopupClose? outside;
    private Action? onClickContinueAction;
    private Routine? showing;
    private bool isContinuable = true;

    public bool IsPlaying => showing != null;

    public int ParcelCount => totalRewards.Count;

    /// <summary>The screen that opened it brought the way on.</summary>
    public bool AnotherButton { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        outside = GetComponentInChildren<PopupClose>(includeInactive: true);
        outside?.Meanwhile = SkipRewards;
        continueButton.onClick.Add(OnClickContinue);
        skipRewards.onClick.Add(SkipRewards);
    }

    /// <summary>
    /// Among the results of a battle it is left by their buttons, and has none of its own. A touch beside it then presses `wayOn`.
    /// </summary>
    public void ActivateContinue(bool active, ZorvButton? wayOn = null)
    {
        isContinuable = active;
        close.SetActive(active);
        outside?.buttonX = wayOn != null ? wayOn : close.GetComponent<ZorvButton>();
        ShowContinue(!IsPlaying);
    }

    private void ShowContinue(bool isOver) => continueButtonParent.SetActive(isOver && isContinuable && !AnotherButton);

    public void Initialize(List<ParcelInfo>? parcels, Action? continueAction = null) =>
        Fill([(RewardTag.Default, parcels)], continueAction);

    public void Initialize(Dictionary<RewardTag, List<ParcelInfo>>? rewards, Action? continueAction = null) =>
        Fill(UIParcelCardRewardTag.Priority.Select(tag => (tag, rewards?.GetValueOrDefault(tag))), continueAction);

    /// <summary>One row for each parcel of a list, in the order of the lists.</summary>
    private void Fill(IEnumerable<(RewardTag Tag, List<ParcelInfo>? Parcels)> lists, Action? continueAction)
    {
        onClickContinueAction = continueAction;
        totalRewards.Clear();
        foreach (var (tag, parcels) in lists)
            totalRewards.AddRange((ParcelService.Summarize(parcels, true) ?? []).OrderBy(static parcel => parcel.Key.Type)
                .ThenBy(static parcel => parcel.Key.Id).Select(parcel => new RewardRow(parcel, tag)));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        rewards.ClearItems();
        ShowContinue(false);
        Utility.SetActive(skipRewards, false);
        showing = StartRoutine(ShowParcels());
    }

    private IEnumerator ShowParcels()
    {
        while (!IsAnimationEnd)
            yield return null;
        rewards.Begin(totalRewards.Count);
        Utility.SetActive(skipRewards, isContinuable && totalRewards.Count > 1);
        foreach (var row in totalRewards)
        {
            yield return new WaitRealSeconds(slotDisplayDelay);
            rewards.Add(row);
        }
        End();
    }

    /// <summary>All at once, with the last in view.</summary>
    public void SkipRewards()
    {
        if (!IsPlaying)
            return;
        StopRoutine(showing);
        for (var i = rewards.Count; i < totalRewards.Count; i++)
            rewards.Add(totalRewards[i]);
        End();
    }

    private void End()
    {
        showing = null;
        Utility.SetActive(skipRewards, false);
        ShowContinue(true);
    }

    private void OnClickContinue()
    {
        UIManager.Instance.Close(this);
        onClickContinueAction?.Invoke();
    }

    public override void OnBack()
    {
        if (!IsPlaying && continueButtonParent.ActiveSelf)
            OnClickContinue();
        else
            SkipRewards();
    }

    public override void OnAndroidBackButton()
    {
        if (continueButtonParent.ActiveInHierarchy)
            OnClickContinue();
        else if (!IsPlaying)
            androidBackButtonAction?.Invoke();
    }

    public override void OnClosed()
    {
        StopRoutine(showing);
        showing = null;
        base.OnClosed();
        ActivateContinue(true);
        androidBackButtonAction = null;
    }

    public override void Sample() => Initialize(
        [new(ParcelType.Character, 10005, 1), new(CurrencyTypes.Gold, 12000), new(CurrencyTypes.Gem, 60), new(ParcelType.Item, 10, 4),
            new(ParcelType.Item, 100, 2), new(ParcelType.Item, 103, 1), new(ParcelType.Equipment, 1000, 1)]);
}

/// <summary>The strip: a few stand in its middle, many move on to the last.</summary>
public sealed class UIRewardList : ScrollViewController<RewardRow>
{
    /// <summary>Rows up to this one have appeared.</summary>
    public int Appeared { get; set; }

    public void Begin(int count)
    {
        Appeared = 0;
        ClearItems();
        var panel = ScrollView.Panel;
        var spare = Math.Max(0, panel.SpaceAbove().Width - count * ItemSize) / 2;
        panel.Edges = panel.Edges with { Left = spare, Right = spare };
        ScrollView.DisableDragIfFits = true;
        ResetScroll();
    }

    public void Add(RewardRow row)
    {
        AddItems([row]);
        if (Count * ItemSize > ScrollView.Panel.FinalRegion.Width)
            MoveToIndex(Count - 1, true, 14);
    }
}

/// <summary>One thing, with its name and amount. It pops up when it is seen first.</summary>
public sealed class UIRewardSlot : ScrollViewElement<RewardRow>
{
    [Bind] public UIRewardInfo RewardInfo = null!;

    private ClipPlayer? anim;

    public override void SetData(RewardRow row)
    {
        RewardInfo.SetData(row.Parcel, row.Tag);
        if (controller is not UIRewardList list || myIndex < list.Appeared)
            return;
        list.Appeared = myIndex + 1;
        anim = anim != null ? anim : GetComponentInChildren<ClipPlayer>();
        if (anim != null)
            anim.Play();
    }
}

/// <summary>The card that suits the thing, its name and how many there are.</summary>
public sealed class UIRewardInfo : Behaviour
{
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public UIEquipmentCard equipmentCard = null!;
    [Bind] public UINonEquipmentCard nonEquipmentCard = null!;
    [Bind(Optional = true)] public Label? nameLabel, amountLabel;

    private ParcelKeyPair shown = ParcelKeyPair.Empty;

    public void Hide() => SceneObject.SetActive(false);

    public void SetData(ParcelInfo info, RewardTag rewardTag)
    {
        var (type, id) = (info.Key.Type, info.Key.Id);
        Utility.SetText(nameLabel, DataManager.Get<LocalizeEtcData>()?.GetName(type, id) ?? "");
        Utility.SetText(amountLabel, string.Create(CultureInfo.InvariantCulture, $"x{info.Amount:N0}"));
        var (isStudent, isEquipment) = (type is ParcelType.Character or ParcelType.TSS, type == ParcelType.Equipment);
        var isItem = type is ParcelType.Currency or ParcelType.Item or ParcelType.MemoryLobby or ParcelType.Furniture
            or ParcelType.LocationExp or ParcelType.IdCardBackground;
        Utility.SetActive(characterCard, isStudent);
        Utility.SetActive(equipmentCard, isEquipment);
        Utility.SetActive(nonEquipmentCard, isItem);
        // What the slot showed before would stand there until the new picture has come.
        if (isItem && !shown.Equals(info.Key))
            nonEquipmentCard.ItemImage.Texture = null;
        shown = info.Key;
        if (isStudent)
            characterCard.SetUI(type, id, -1, false, rewardTag);
        else if (isEquipment)
            equipmentCard.SetUI(id, 0, rewardTag);
        else if (isItem)
            nonEquipmentCard.SetUI(type, id, 0, rewardTag, false);
    }
}
