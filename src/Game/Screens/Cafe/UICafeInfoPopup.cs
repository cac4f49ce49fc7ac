/*
 * Shows the cafe's rank, comfort and tags on one tab and its furniture and sets on the other, with
 * two popups that can lie above them. Both tabs compute their content from the cached cafe when
 * they are enabled and again on each CafeInfoSyncMessage. A row of the set list sends a message
 * with its id, and UICafeInfoPopup answers by showing the details. The bubble option is held in
 * the first tab and saved when that tab is disabled.
 */
namespace Zorv.Screens;

/// <summary>What the cafe is worth: its rank and comfort, its tags, and the sets that its furniture makes.</summary>
public sealed class UICafeInfoPopup : UIBase
{
    [Bind] public IntTabController cafeInfoTab = null!;
    [Bind] public CafeBaseInfoTab baseInfo = null!;
    [Bind] public CafeFurnituresInfoTab furnitureInfo = null!;
    [Bind] public UICafeRankUpPopup rankupPopup = null!;
    [Bind] public CafeSetGroupFurnituresPopup setDetailPopup = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Called with on or off for a tab, so the same line shows one page and hides the other.
        // Tab 0 is the base page; any other number means the furniture.
        cafeInfoTab.OnChanged += (isOn, tab) => (tab == 0 ? baseInfo.SceneObject : furnitureInfo.SceneObject).SetActive(isOn);
        this.Hear<ShowCafeSetGroupFurnituresMessage>(message => setDetailPopup.Show(message.SetGroupId));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // A visit may have ended with one of these open, so both are closed before the first tab
        // is chosen.
        rankupPopup.SceneObject.SetActive(false);
        setDetailPopup.SceneObject.SetActive(false);
        cafeInfoTab.SetTab(0);
    }

    /// <summary>What lies over it is closed first.</summary>
    public override void OnBack()
    {
        // One step back closes one layer. The cafe is told only when the popup itself is left, not
        // when a layer above it closes.
        if (rankupPopup.SceneObject.ActiveSelf)
            rankupPopup.SceneObject.SetActive(false);
        else if (setDetailPopup.SceneObject.ActiveSelf)
            setDetailPopup.SceneObject.SetActive(false);
        else
        {
            base.OnBack();
            UIManager.Instance.GetOpened<UICafe>()?.OnCloseCafeInfoPopup();
        }
    }

    public override void Sample() => SampleCafe.Fill();
}

/// <summary>Rank, comfort and tags.</summary>
public sealed class CafeBaseInfoTab : Behaviour
{
    [Bind] public Label rankLabel = null!;
    [Bind] public Label comfortLabel = null!;
    [Bind] public Slider comfortBar = null!;
    [Bind] public SceneObject tagRoot = null!;
    [Bind] public Label tagCountLabel = null!;
    [Bind] public Label appliedTagsLabel = null!;
    [Bind] public SceneObject noTagNotice = null!;
    [Bind] public ZorvButton rankUpButton = null!;
    [Bind] public SceneObject CafeOptionsRoot = null!;
    [Bind] public UIPopup_Option_Toggle FurnitureBubbleOption = null!;

    /// <summary>
    /// The choice as it stands on the page, not yet saved. RefreshInfo sets up the toggle from this
    /// field, so a sync message in between does not undo what the player picked.
    /// </summary>
    private ToggleValue showsBubbles;

    protected override void OnCreate()
    {
        rankUpButton.onClick.Add(OnClickRankUp);
        this.Hear<CafeInfoSyncMessage>(_ => RefreshInfo());
    }

    protected override void OnEnable()
    {
        // Read before RefreshInfo, which hands the value to the toggle.
        showsBubbles = ClientSaveDataRepository.Instance.Get<CafeOption>().FurnitureBubble;
        RefreshInfo();
    }

    /// <summary>The choice counts once the player leaves the page.</summary>
    protected override void OnDisable()
    {
        // The page is also disabled at shutdown, when the manager may already be gone; nothing is
        // saved then.
        if (!UIManager.IsAlive)
            return;
        var option = ClientSaveDataRepository.Instance.Get<CafeOption>();
        option.FurnitureBubble = showsBubbles;
        option.IsNotFirst = true;
        option.Save();
        // An open cafe takes over the new setting at once and needs no new visit.
        UIManager.Instance.GetOpened<UICafe>()?.SetFurnitureBubbles();
    }

    public void RefreshInfo()
    {
        if (ZorvAccount.Instance.CafeInfo.myCafeCache is not CafeDB cafe)
            return;
        var table = DataManager.Need<CafeData>();
        table.TryGetCafeRank(cafe.CafeRank, out var rank);
        var comfort = CafeService.CalcComfort(cafe);
        rankLabel.Text = $"{cafe.CafeRank} / {table.MaxCafeRank}";
        comfortLabel.Text = $"{comfort} / {rank.ComfortMax}";
        // With 300 of 1200 the bar stands at 0.25. A maximum of 0 leaves it empty and avoids the
        // division.
        comfortBar.Value = rank.ComfortMax > 0 ? (float)comfort / rank.ComfortMax : 0;
        tagRoot.SetActive(ConstData.CommonData.ShowFurnitureTag);
        var tags = TagService.Extract(cafe);
        tagCountLabel.Text = $"({tags.Count} / {rank.TagCountMax})";
        UIService.SetTagLabel(appliedTagsLabel, tags);
        // Label and notice are opposites: exactly one of them is on, depending on whether any tag
        // was found.
        appliedTagsLabel.SceneObject.SetActive(tags.Count > 0);
        noTagNotice.SetActive(tags.Count == 0);
        // The option is offered only if the inventory has furniture with bubbles.
        CafeOptionsRoot.SetActive(ZorvAccount.Instance.FurnitureInventory.AnyBubbleFurniture);
        FurnitureBubbleOption.Initialize(showsBubbles, Enum.GetValues<ToggleValue>(), (_, value, _) => showsBubbles = (ToggleValue)value);
    }

    private void OnClickRankUp()
    {
        // Without a cached cafe the left side is null and the comparison false, so the message
        // appears only for a rank known to be the highest.
        if (ZorvAccount.Instance.CafeInfo.myCafeCache?.CafeRank >= DataManager.Need<CafeData>().MaxCafeRank)
            UIManager.Instance.OpenMessagePopup("Alert_Cafe_RankUp_Max");
        else
            GetComponentInParent<UICafeInfoPopup>()!.rankupPopup.SceneObject.SetActive(true);
    }
}

/// <summary>
/// Carries the id from a row of the set list to the popup, so that the row needs no reference to
/// it.
/// </summary>
public sealed class ShowCafeSetGroupFurnituresMessage(long setGroupId) : BaseMessage
{
    public long SetGroupId { get; } = setGroupId;
}

/// <summary>What stands in the cafe, and the sets of which enough is there.</summary>
public sealed class CafeFurnituresInfoTab : Behaviour
{
    [Bind] public CafeFurnituresInfo_FurnitureList furnitureList = null!;
    [Bind] public CafeFurnituresInfo_SetGroupElement[] setList = [];
    [Bind] public SceneObject noSetGroup = null!;

    protected override void OnCreate() => this.Hear<CafeInfoSyncMessage>(_ => Refresh());

    protected override void OnEnable() => Refresh();

    public void Refresh()
    {
        // Items are added to what the list holds, so it is emptied first; otherwise each sync
        // would show the furniture once more. Names are sorted by the rules of the current
        // culture.
        furnitureList.ClearItems();
        furnitureList.AddItems(ZorvAccount.Instance.FurnitureInventory.PlacedFurnitures
            .OrderBy(static piece => piece.Name, StringComparer.CurrentCulture));
        furnitureList.ResetScroll();
        var cafe = ZorvAccount.Instance.CafeInfo.myCafeCache;
        // The highest bonus comes first because the number of rows is fixed: with 3 rows and 5
        // sets, the two with the lowest bonuses are left out.
        var bonuses = CafeService.AppliableSetGroupsByComfortBonus(cafe)?.OrderByDescending(static set => set.Value).ToList() ?? [];
        var counts = CafeService.AppliableSetGroupsByExistingFurnitureCount(cafe);
        noSetGroup.SetActive(bonuses.Count == 0);
        for (var i = 0; i < setList.Length; i++)
        {
            // Rows without a set are switched off, so no old content from a longer list stays
            // visible.
            setList[i].SceneObject.SetActive(i < bonuses.Count);
            if (i < bonuses.Count)
                setList[i].SetData(bonuses[i].Key, bonuses[i].Value, counts?.GetValueOrDefault(bonuses[i].Key) ?? 0);
        }
    }
}

public sealed class CafeFurnituresInfo_FurnitureList : ScrollViewController<FurnitureObject>;

public sealed class CafeFurnituresInfo_FurnitureElement : ScrollViewElement<FurnitureObject>
{
    [Bind] public Label nameLabel = null!;
    [Bind] public Label comfortLabel = null!;

    public override void SetData(FurnitureObject item)
    {
        nameLabel.Text = item.Name;
        // FurnitureExcel is read only if the piece has a row in the table; otherwise the label
        // stays empty.
        comfortLabel.Text = item.HasRow ? $"{item.FurnitureExcel.ComfortBonus}" : "";
    }
}

public sealed class CafeFurnituresInfo_SetGroupElement : Behaviour
{
    [Bind] public Label nameLabel = null!;
    [Bind] public Label setCountLabel = null!;
    [Bind] public Label comfortLabel = null!;
    [Bind] public ZorvButton detailButton = null!;

    private long setGroupId;

    /// <summary>
    /// Added once, but the id is read at the touch, so the same handler serves whatever set the row
    /// shows by then.
    /// </summary>
    protected override void OnCreate() =>
        detailButton.onClick.Add(() => MessagingSystem.Instance.TriggerMessage(new ShowCafeSetGroupFurnituresMessage(setGroupId)));

    public void SetData(long id, long bonus, int count)
    {
        // Stored before the lookup, so the button names the set of the latest call even if no
        // group is found and the labels stay as they were.
        setGroupId = id;
        if (!DataManager.Need<CafeData>().TryGetFurnitureGroup(id, out var group))
            return;
        nameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(group.GroupNameLocalize);
        setCountLabel.Text = $"({count}/{CafeSets.SizeOf(group)})";
        comfortLabel.Text = $"+{bonus}";
    }
}

internal static class CafeSets
{
    /// <summary>
    /// Takes the last tier's count as the size of the set, which relies on the counts rising: 2, 4
    /// and 6 give 6. A group without tiers gives 0.
    /// </summary>
    public static int SizeOf(FurnitureGroupExcel group) =>
        group.RequiredFurnitureCountLength > 0 ? group.RequiredFurnitureCount(group.RequiredFurnitureCountLength - 1) : 0;
}

/// <summary>How much a set brings at how many pieces.</summary>
public sealed class CafeSetGroupFurnituresPopup : Behaviour
{
    [Bind] public CafeSetGroupFurnituresList list = null!;
    [Bind] public ZorvButton closeSetButton = null!;
    [Bind] public Label setGroupName = null!;
    [Bind] public Label setGroupCount = null!;
    [Bind] public Label setGroupBonus = null!;

    protected override void OnCreate() => closeSetButton.onClick.Add(() => SceneObject.SetActive(false));

    public void Show(long setGroupId)
    {
        SceneObject.SetActive(true);
        if (!DataManager.Need<CafeData>().TryGetFurnitureGroup(setGroupId, out var group))
            return;
        var cafe = ZorvAccount.Instance.CafeInfo.myCafeCache;
        // A set that is missing from the results counts as 0 pieces, and likewise as 0 bonus
        // below, so the popup can also show a set that has no effect yet.
        var count = CafeService.AppliableSetGroupsByExistingFurnitureCount(cafe)?.GetValueOrDefault(setGroupId) ?? 0;
        var bonus = CafeService.AppliableSetGroupsByComfortBonus(cafe)?.GetValueOrDefault(setGroupId) ?? 0;
        var texts = DataManager.Need<LocalizeEtcData>();
        setGroupName.Text = texts.GetName(group.GroupNameLocalize);
        setGroupCount.Text = $"({count}/{CafeSets.SizeOf(group)})";
        // The second number is the sum over all tiers: bonuses of 10, 20 and 30 give 60.
        setGroupBonus.Text = $"{bonus}/{group.GetComfortBonusArray().Sum()}";
        list.ClearItems();
        // One row for each tier, reached when enough pieces are there: with 4 pieces and tiers at
        // 2, 4 and 6, the first two are marked.
        list.AddItems(Enumerable.Range(0, group.RequiredFurnitureCountLength).Select(tier => new CafeSetTier(
            texts.GetName(group.LocalizeEtcId), group.RequiredFurnitureCount(tier), count >= group.RequiredFurnitureCount(tier),
            group.ComfortBonus(tier))));
        list.ResetScroll();
    }
}

/// <summary>
/// One tier, worked out in full by the popup, so that the row only has to show it.
/// </summary>
public sealed record CafeSetTier(string Name, int Required, bool IsReached, long Bonus);

public sealed class CafeSetGroupFurnituresList : ScrollViewController<CafeSetTier>;

public sealed class CafeSetGroupFurnituresUnit : ScrollViewElement<CafeSetTier>
{
    [Bind] public Label nameLabel = null!;
    [Bind] public Label setCountLabel = null!;
    [Bind] public Label comfortLabel = null!;
    [Bind] public SceneObject reachedMark = null!;

    public override void SetData(CafeSetTier item)
    {
        nameLabel.Text = item.Name;
        setCountLabel.Text = ScreenLooks.Localize("Text_FurnitureSetBonus_Count", item.Required);
        comfortLabel.Text = $"+{item.Bonus}";
        reachedMark.SetActive(item.IsReached);
    }
}
