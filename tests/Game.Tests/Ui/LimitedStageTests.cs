/*
 * Builds a season of three stages in memory, marks the first as cleared and reads from the opened
 * screen which stages its list unlocks.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class LimitedStageTests : ScreenTest
{
    [Fact]
    public void A_stage_opens_when_all_before_it_are_cleared()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants().With("LimitedStageSeason", new { Id = 1L, StartDate = "2020-01-01", EndDate = "2099-01-01" })
            .With("LimitedStage", [.. Enumerable.Range(1, 3)
                .Select(id => (object)new { Id = (long)id, SeasonId = 1L, StageNumber = $"{id}" })]);
        tables.Load<ConstData>();
        tables.Load<LocalizeData>();
        tables.Load<LimitedStageData>().DataPreprocessing();
        // This list belongs to the account's shared instance, so the record added here would
        // outlive the test; the finally block empties it even when an assertion fails.
        var histories = ZorvAccount.Instance.CampaignInfo.StageHistoryDBs;
        histories.Add(new CampaignStageHistoryDB { StageUniqueId = 1, Star1Flag = true });
        try
        {
            var list = Open<UILimitedStage>().list;
            var items = list.GetComponentsInChildren<UIStageSelectItemActive>();
            // Stage 2 opens because stage 1 has a record; stage 3 stays shut because stage 2 has
            // none.
            Assert.Equal([("1", true), ("2", true), ("3", false)], items.Select(item => (item.ItemList[0].IndexLabel!.Text, item.isOpen)));
        }
        finally
        {
            histories.Clear();
        }
    }
}
