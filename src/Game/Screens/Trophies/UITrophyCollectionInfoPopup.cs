/*
 * Lists the seasons behind one trophy, split over two tabs by raid type. SetData stores the
 * records, OnOpened picks a tab, and the tab's change fills the list, so SetData has to run before
 * OnOpened. Each list element looks up its season and formats date, points and rank.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The seasons in which the player won a trophy.</summary>
public sealed class UITrophyCollectionInfoPopup : UIBase
{
    /// <summary>
    /// Tab keys; they have to match the keys set up in the tab controller.
    /// </summary>
    private const int Raids = 0, EliminateRaids = 1;

    [Bind] public UITrophyCollectionItem ItemCard = null!;
    [Bind] public UITrophyCollectionRaidHistoryScrollViewController ScrollView = null!;
    [Bind] public Label FurnitureName = null!;
    [Bind] public IntTabController TabController = null!;
    [Bind] public SceneObject AnyRecordRoot = null!, NoRecordRoot = null!;

    private List<RaidSeasonRankingHistoryDB> seasons = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        TabController.OnChanged += OnTabChanged;
    }

    /// <summary>
    /// Only the card and the name are drawn here; the records are kept by reference until a tab is
    /// chosen.
    /// </summary>
    public void SetData(long furnitureId, List<RaidSeasonRankingHistoryDB> records)
    {
        ItemCard.SetData(furnitureId, false);
        FurnitureName.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Furniture, furnitureId);
        seasons = records;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Raids come first if there is at least one. Otherwise the other tab opens, even when it
        // is empty too, and then shows the root for no records.
        TabController.SetTab(seasons.Exists(static season => season.ContentType == ContentType.Raid) ? Raids : EliminateRaids);
    }

    private void OnTabChanged(bool on, int key)
    {
        // A tab that is switched off reports as well; only the one switched on may fill the list.
        if (!on)
            return;
        var shown = seasons.FindAll(season => season.ContentType == (key == Raids ? ContentType.Raid : ContentType.EliminateRaid));
        ScrollView.ClearItems();
        ScrollView.AddItems(shown);
        ScrollView.ResetScroll();
        // Judged by the chosen tab, not by all records: a trophy won only in raids shows no record
        // on the other tab.
        AnyRecordRoot.SetActive(shown.Count > 0);
        NoRecordRoot.SetActive(shown.Count == 0);
    }

    public override void Sample()
    {
        // First throws when nothing fits, so the sample data must contain at least one owned
        // trophy.
        var (id, record) = SampleTrophies.Fill().TrophyHistory!.First(static trophy => trophy.Value.IsOwned);
        SetData(id, record.Seasons);
    }
}

public sealed class UITrophyCollectionRaidHistoryScrollViewController : ScrollViewController<RaidSeasonRankingHistoryDB>;

public sealed class UITrophyCollectionRaidHistoryScrollViewElement : ScrollViewElement<RaidSeasonRankingHistoryDB>
{
    [Bind] public Label DateLabel = null!, SeasonLabel = null!, PointLabel = null!, RankLabel = null!;

    public override void SetData(RaidSeasonRankingHistoryDB record)
    {
        var season = DataManager.Need<RaidData>().GetRaidSeasonInfo(record.ContentType, record.SeasonId);
        DateLabel.Text = record.ReceivedDate.ToString("yyyy/MM/dd", CultureInfo.InvariantCulture);
        // When the season isn't in the tables, its plain id is shown instead of the display
        // number.
        SeasonLabel.Text = $"{season?.SeasonDisplay ?? record.SeasonId}";
        // The invariant culture keeps the grouping the same on each device: 2846120 becomes
        // 2,846,120.
        PointLabel.Text = record.BestRankingPoint.ToString("N0", CultureInfo.InvariantCulture);
        RankLabel.Text = record.Ranking.ToString("N0", CultureInfo.InvariantCulture);
    }
}
