/*
 * Lists the trophies in rows of four beside a panel for the chosen one. Loading fetches the trophy
 * history if it is needed, and RefreshUI then rebuilds count, filter marker, rows and selection
 * from the cafe data; the filter popup calls it again after saving. Select keeps one item marked
 * and feeds the info panel, while the scroll view draws the marks. Sample data for the trophy
 * screens is made here as well.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What raids give for a good rank: the trophies that the player has won, and those still to be won.</summary>
public sealed class UITrophyCollection : UIBase
{
    /// <summary>
    /// Rows are cut and padded to this number, so it has to match the number of cards in a row of
    /// the scroll view.
    /// </summary>
    private const int ColumnCount = 4;

    [Bind] public InventoryScrollViewController ScrollView = null!;
    [Bind] public UITrophyCollectionInfo TrophyInfo = null!;
    [Bind] public ZorvButton FilterButton = null!;

    /// <summary>Something is filtered out.</summary>
    [Bind] public SceneObject FilterToggle = null!;

    [Bind] public Label TotalCollectionCount = null!;

    /// <summary>
    /// The marked item of the present list, or null when the list is empty.
    /// </summary>
    private InventoryScrollItemInfo? curSelected;

    private static CafeInfoComponent Cafe => ZorvAccount.Instance.CafeInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        FilterButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UITrophyCollectionFilterPopup>());
    }

    /// <summary>Without an answer the list stays empty.</summary>
    public override IEnumerator Co_Loading()
    {
        // The history is asked for only while the cafe data says it is missing, so opening the
        // screen again can skip the request.
        if (Cafe.NeedTrophyHistory)
            yield return NetworkTaskManager.Send<CafeTrophyHistoryNetworkTask>();
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        RefreshUI();
    }

    public void RefreshUI()
    {
        TotalCollectionCount.Text = Cafe.GetOwnTrophyCountOverTotal();
        FilterToggle.SetActive(!ClientSaveDataRepository.Instance.Get<RaidTrophyFilterSaveData1>().IsDefault());
        var trophies = Cafe.GetTrophyFurnitureIds().ConvertAll(static id => new InventoryScrollItemInfo(null, false, id));
        // The items are made anew, so the old selection is dropped; otherwise Select would work on
        // an item that is no longer listed.
        curSelected = null;
        ScrollView.ClearItems();
        // The first trophy is marked before the rows are added, so the cards already carry the
        // mark when they are first drawn.
        if (trophies.Count == 0)
            TrophyInfo.SetEmpty();
        else
            Select(trophies[0]);
        // The last row is filled up with nulls to keep four places: ten trophies give rows of 4, 4
        // and 2 plus two nulls.
        ScrollView.AddItems(trophies.Chunk(ColumnCount)
            .Select(static row => new InventoryScrollInfo
            {
                InventoryItems = [.. row,
                .. new InventoryScrollItemInfo?[ColumnCount - row.Length]]
            }));
        ScrollView.ResetScroll();
    }

    public void OnClickItem(InventoryScrollItemInfo item)
    {
        Select(item);
        // Select changes only the item data, so the visible cards have to be drawn again to move
        // the mark.
        ScrollView.Refresh();
    }

    private void Select(InventoryScrollItemInfo item)
    {
        // The old item is unmarked before the new one is marked. In the other order, choosing the
        // same item twice would leave it unmarked.
        if (curSelected != null)
            curSelected.IsSelect = false;
        item.IsSelect = true;
        curSelected = item;
        TrophyInfo.SetData(item.UniqueId);
    }

    public override void Sample() => SampleTrophies.Fill();
}

/// <summary>Some seasons to look at.</summary>
internal static class SampleTrophies
{
    /// <summary>
    /// Fills the sample account first, then its cafe, then one season of each raid type, so both
    /// kinds of record have something to show.
    /// </summary>
    public static CafeInfoComponent Fill()
    {
        var account = SampleAccount.Fill();
        var now = ServerClock.Now;
        account.CafeInfo.SyncCafeInfo(new CafeDB { AccountId = account.AccountInfo.AccountServerId, CafeRank = 1, LastUpdate = now },
            false);
        account.CafeInfo.SyncRaidHistoryForTrophy(
        [
            new() { ContentType = ContentType.Raid, SeasonId = 1, Ranking = 812, BestRankingPoint = 2_846_120, Tier = 1,
                ReceivedDate = now.AddDays(-40) },
            new() { ContentType = ContentType.EliminateRaid, SeasonId = 1, Ranking = 4310, BestRankingPoint = 1_204_770, Tier = 2,
                ReceivedDate = now.AddDays(-12) },
        ]);
        return account.CafeInfo;
    }
}
