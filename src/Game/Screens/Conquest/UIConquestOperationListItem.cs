/*
 * Turns conquest tile records into rows of a scroll list, from which a base can be given a team or
 * found on the map. `Of` pairs a record with its tile and sums its event rewards. The element's
 * `SetData` fills labels, buttons and reward cards from that item and keeps the tile in
 * `conquestTileData`, which the click handlers read later. Both handlers need a UIConquest, close
 * the map info popup and lead to UIPopup_Conquest_Operation, though the camera move opens it only
 * outside the main story.
 */
namespace Zorv.Screens;

/// <summary>A base on which students can work.</summary>
public sealed record ConquestOperationListItemInfo(ConquestTile ConquestTileData, long TileLevel, IReadOnlyDictionary<long, long> rewardItemIdAmountDict)
{
    /// <summary>Null for a record whose tile is on no map.</summary>
    public static ConquestOperationListItemInfo? Of(ConquestTileDB record)
    {
        // A missing map container and a record without a tile both fail this pattern, so callers
        // must be ready to drop a null.
        if (ZorvAccount.Instance.ConquestContentObject.MapDataContainer?.Find(record) is not ConquestTile tile)
            return null;
        // The returned flag is ignored because `rewards ?? []` below turns a missing list into an
        // empty dictionary.
        DataManager.Need<ConquestData>().TryGetConquestRewardExcelList(tile.ConquestTileExcel.ConquestRewardId, out var rewards);
        // ToDictionary throws on a repeated key, so rows are grouped by reward id first: two rows
        // of 5 and 7 for one id become a single entry of 12.
        return new(tile, record.Level, (rewards ?? []).Where(static row => row.RewardTag == RewardTag.ConquestManageEvent)
            .GroupBy(static row => row.RewardId).ToDictionary(static rows => rows.Key, static rows => rows.Sum(static row => (long)row.RewardAmount)));
    }
}

public sealed class UIConquestOperationListScrollViewController : ScrollViewController<ConquestOperationListItemInfo>;

public sealed class UIConquestOperationListItem : ScrollViewElement<ConquestOperationListItemInfo>
{
    [Bind] public Label stageNameLabel = null!, stageStepLabel = null!, baseLevelLabel = null!;
    [Bind] public ZorvButton addEchelonButton = null!, changeEchelonButton = null!, toBaseQuickButton = null!, rewardAllButton = null!;
    [Bind] public Grid manageRewardGrid = null!;
    [Bind] public Picture basePicture = null!;

    private List<UISmallParcelCard>? cards;
    /// <summary>
    /// Holds the whole reward list, including what the grid has no room for, because the full-list
    /// popup reads it at the click.
    /// </summary>
    private List<(ParcelInfo Parcel, RewardTag Tag)> stageManageRewards = [];
    private ConquestTile conquestTileData = null!;

    private static UIConquest? Map => UIManager.Instance.Get<UIConquest>();

    protected override void OnCreate()
    {
        base.OnCreate();
        toBaseQuickButton.onClick.Add(OnClickMoveToBase);
        addEchelonButton.onClick.Add(OnClickChangeEchelon);
        changeEchelonButton.onClick.Add(OnClickChangeEchelon);
        // The lambda reads `stageManageRewards` when clicked, so this one registration serves
        // whichever item SetData showed last.
        rewardAllButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIPopup_Sweep_ResultItemAll>(popup =>
            popup.SetData(ScreenLooks.Localize("UI_CAMPAIGN_POPUP_STAGE_SWEEP_FULL_LIST_TITLE"),
                stageManageRewards.GroupBy(static reward => reward.Tag).ToDictionary(static rewards => rewards.Key,
                    static rewards => rewards.Select(static reward => reward.Parcel).ToList()))));
    }

    public override void SetData(ConquestOperationListItemInfo item)
    {
        conquestTileData = item.ConquestTileData;
        var row = conquestTileData.ConquestTileExcel;
        // Without a map the comparison yields false, and the row is shown as outside the main
        // story.
        var isMainStory = Map?.IsMainStory == true;
        var team = ZorvAccount.Instance.ConquestContentObject.ConquestEchelonDBs?.Find(team => team.TileUniqueId == conquestTileData.TileUniqueId);
        // A team record alone is not enough: it needs an assist or at least one character id. A
        // null EchelonDB makes the comparison false, not an error.
        var isManned = team != null && (team.AssistUseInfo != null || team.EchelonDB?.AllCharacterServerIds.Count > 0);
        addEchelonButton.SceneObject.SetActive(!isMainStory && !isManned);
        changeEchelonButton.SceneObject.SetActive(!isMainStory && isManned);
        addEchelonButton.SetButtonLabel(ScreenLooks.Localize("UI_CONQUESTMAPINFO_ECHELON_ADD_TITLE", ConquestWords.Manage(conquestTileData)));
        changeEchelonButton.SetButtonLabel(ScreenLooks.Localize("UI_CONQUESTMANAGE_UNIT_EDIT_BUTTON", ConquestWords.Manage(conquestTileData)));
        stageNameLabel.Text = ScreenLooks.Localize(row.TileNameLocalize);
        stageStepLabel.Text = ConquestWords.Step(conquestTileData);
        UIService.SetUITexture(basePicture, ConquestTilePictures.OfLevel(conquestTileData, (int)item.TileLevel), "");
        baseLevelLabel.SceneObject.SetActive(!isMainStory);
        baseLevelLabel.Text = UIService.GetParcelLevelText((int)item.TileLevel);
        ShowRewards(row);
    }

    private void ShowRewards(ConquestTileExcel row)
    {
        stageManageRewards = ConquestCards.RewardsOfWork(row);
        // Searched once and kept for later SetData calls. Inactive cards are included because
        // hidden ones must be reusable, and `cards[0]` below needs the grid to hold at least one.
        cards ??= manageRewardGrid.GetComponentsInChildren<UISmallParcelCard>(includeInactive: true);
        rewardAllButton.SceneObject.SetActive(stageManageRewards.Count > ConquestService.ManageRewardDisplayMax);
        ConquestCards.Show(cards, cards[0], manageRewardGrid, [.. stageManageRewards.Take(ConquestService.ManageRewardDisplayMax)]);
    }

    private void OnClickMoveToBase()
    {
        if (Map is not UIConquest map)
            return;
        // Copied to a local because the callback may run after SetData has given this element
        // another tile.
        var tile = conquestTileData;
        UIManager.Instance.Close<UIPopup_Conquest_MapInfo>();
        map.MoveCameraToStage(tile.Step, () =>
        {
            if (!map.IsMainStory)
                UIManager.Instance.OpenAsync<UIPopup_Conquest_Operation>(popup => popup.SetData(map, tile));
        });
    }

    /// <summary>The work's popup lies below, and leads back to the list.</summary>
    private void OnClickChangeEchelon()
    {
        if (Map is not UIConquest map)
            return;
        var tile = conquestTileData;
        UIManager.Instance.Close<UIPopup_Conquest_MapInfo>();
        UIManager.Instance.OpenAsync<UIPopup_Conquest_Operation>(popup => popup.SetData(map, tile, fromMapInfo: true),
            static popup => popup.OpenEchelonEditPopup());
    }
}
