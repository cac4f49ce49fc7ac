/*
 * Shows one trophy: group, name, description, best raid results and a model. The collection screen
 * calls SetData for a choice and SetEmpty when nothing is listed. currentId remembers whose model
 * is on the stage, so that the same trophy isn't loaded again, and tells the info button which
 * seasons to open. Best results are worked out separately for the two raid types.
 */
namespace Zorv.Screens;

/// <summary>The chosen trophy: its model, its words, and how the player won it.</summary>
public sealed class UITrophyCollectionInfo : Behaviour
{
    [Bind] public SceneObject NoTrophyRoot = null!, HasTrophyRoot = null!, NotOwned = null!;
    [Bind] public Label GroupName = null!, GroupCollectionCount = null!, FurnitureName = null!, FurnitureDesc = null!;
    [Bind] public Label BestRaidRanking = null!, BestRaidRecord = null!, BestEliminateRanking = null!, BestEliminateRecord = null!;
    [Bind] public ModelStage FurnitureRoot = null!;
    [Bind] public ButtonActivator InfoButton = null!;

    private long currentId;

    private static CafeInfoComponent Cafe => ZorvAccount.Instance.CafeInfo;

    protected override void OnCreate() => InfoButton.button!.onClick.Add(OnClickInfo);

    public void SetEmpty()
    {
        // Zero marks the stage as empty. Without it, choosing the same trophy after a clear would
        // match the old id and leave the stage without a model.
        currentId = 0;
        NoTrophyRoot.SetActive(true);
        HasTrophyRoot.SetActive(false);
        FurnitureRoot.Clear();
    }

    public void SetData(long furnitureId)
    {
        NoTrophyRoot.SetActive(false);
        HasTrophyRoot.SetActive(true);
        if (!Cafe.TryGetTrophyInfo(furnitureId, out var record))
            return;
        if (DataManager.Need<CafeData>().TryGetTrophyCollectionExcel(record.GroupId, out var group))
            GroupName.Text = DataManager.Need<LocalizeData>().GetText(group.LocalizeCodeId);
        GroupCollectionCount.Text = Cafe.GetOwnTrophyCountOverTotalByGroup(record.GroupId);
        ShowBest(record, ContentType.Raid, BestRaidRanking, BestRaidRecord);
        ShowBest(record, ContentType.EliminateRaid, BestEliminateRanking, BestEliminateRecord);
        // Only a trophy that is won can open the list of seasons.
        InfoButton.IsActive = record.IsOwned;
        NotOwned.SetActive(!record.IsOwned);
        var texts = DataManager.Need<LocalizeEtcData>();
        FurnitureName.Text = texts.GetName(ParcelType.Furniture, furnitureId);
        FurnitureDesc.Text = texts.GetDescription(ParcelType.Furniture, furnitureId);
        // Texts are set on each call, the model only when the trophy changes. The new id is stored
        // after this comparison, or the model would never change.
        if (currentId != furnitureId)
            ShowModel(furnitureId, record.IsOwned);
        currentId = furnitureId;
    }

    private static void ShowBest(TrophyRecord record, ContentType content, Label rank, Label score)
    {
        var seasons = record.Seasons.FindAll(season => season.ContentType == content);
        // The best rank is the lowest number, the best score the highest, and they may come from
        // different seasons. Ranks 500 and 90 give 90. With no season of this type, DefaultIfEmpty
        // makes both 0.
        UIService.SetRaidRank(rank, seasons.Select(static season => season.Ranking).DefaultIfEmpty().Min());
        // A best score of 0, as when there are no seasons, is shown as a dash.
        if (seasons.Select(static season => season.BestRankingPoint).DefaultIfEmpty().Max() is > 0 and var best)
            UIService.SetRaidRankPoint(score, best);
        else
            score.Text = "-";
    }

    /// <summary>What isn't won yet stands in the dark.</summary>
    private void ShowModel(long furnitureId, bool isOwned)
    {
        var row = DataManager.Need<CafeData>().GetFurniture(furnitureId);
        // A trophy still to be won is tinted by the colour listed for its rarity. An owned one, or
        // a rarity without an entry, gets no tint.
        var dimmed = isOwned ? null : UIManager.Instance.Color.TrophyModelDisableColor.Find(entry => entry.Rarity == row.Rarity);
        FurnitureRoot.Show(row.Prefab, tint: dimmed?.Color);
    }

    private void OnClickInfo()
    {
        // The popup opens later, when another trophy may be chosen already. The copy keeps its id
        // and its record together.
        var shown = currentId;
        if (Cafe.TryGetTrophyInfo(shown, out var record))
            UIManager.Instance.OpenAsync<UITrophyCollectionInfoPopup>(popup => popup.SetData(shown, record.Seasons));
    }
}
