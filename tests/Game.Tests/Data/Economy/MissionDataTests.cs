/*
 * Checks how missions of the general, guide, event and minigame tables are joined and when they
 * open or can be completed. Each test first fills the tables and then calls Load, which loads the
 * accessors that missions draw on, prepares the minigames, and loads and prepares the missions
 * last. The links between missions and their condition parameters are read after that preparation.
 * Dispose clears the static tables for the next test.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class MissionDataTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private MissionData Load()
    {
        tables.Load<CafeData>();
        tables.Load<EventContentData>();
        tables.Load<MiniGameData>().DataPreprocessing();
        var missions = tables.Load<MissionData>();
        missions.DataPreprocessing();
        return missions;
    }

    [Fact]
    public void Missions_know_what_follows_them()
    {
        static object Mission(long id, bool visible, params long[] before) =>
            new { Id = id, ViewFlag = visible, PreMissionId = before, Category = id == 5 ? "DailySudden" : "Daily" };
        // Mission 4 is hidden, and guide missions 21 and 22 fall out because the season is
        // disabled or the row is legacy, so five remain.
        tables.With("Mission", Mission(1, true), Mission(2, true, 1), Mission(3, true, 1), Mission(4, false, 3), Mission(5, true))
            .With("GuideMissionSeason", new { Id = 9L, Enabled = true, EndDate = "2024-02-01" }, new { Id = 8L, Enabled = false })
            .With("GuideMission", new { Id = 20L, SeasonId = 9L, PreMissionId = new[] { 3L }, TabNumber = 4L },
                new { Id = 21L, SeasonId = 8L }, new { Id = 22L, SeasonId = 9L, IsLegacy = true });
        var missions = Load();
        Assert.Equal([1, 2, 3, 5, 20], missions.AllMissions.Select(mission => mission.Id));
        // Missions 2 and 3 both follow 1, and the later one is kept as next. Guide mission 20
        // becomes the next of 3, but HasFollowingMission stays false for it.
        Assert.Equal((3, true), (missions.Get(1)!.NextMissionId, missions.Get(1)!.HasFollowingMission));
        Assert.Equal((20, false), (missions.Get(3)!.NextMissionId, missions.Get(3)!.HasFollowingMission));
        Assert.Equal([1, 2, 3], missions.AllGeneralMission.Select(mission => mission.Id));
        Assert.Equal(5, missions.AllDailySuddenMission.Single().Id);
        // The days come from the tab number 4, not from the number of guide missions, which is
        // one.
        Assert.Equal(4, missions.GetGuideMissionDays(9));
        // The end date itself no longer counts.
        Assert.False(missions.Get(20)!.CanComplete(new(2024, 2, 1)));
        // The row of a disabled season can still be read, while the season built from it is
        // absent.
        Assert.True(missions.TryGetGuideSeasonExcel(8, out _) && missions.GetGuideSeason(8) == null);
    }

    /// <summary>
    /// Item counts use the tag names just when no numbers are given, the world raid puts the names
    /// after the numbers, and furniture sets are replaced by their pieces in the order the sets
    /// were listed: 6 gives 61, then 5 gives 51 and 52. With None the numbers stay as they are.
    /// </summary>
    [Theory]
    [InlineData("Reset_GetItemWithTagCount", new long[0], new long[] { (long)Tag.Cook, (long)Tag.Farmer })]
    [InlineData("Reset_GetItemWithTagCount", new long[] { 77 }, new long[] { 77 })]
    [InlineData("Reset_JoinWorldRaidBattleWithTagCount", new long[] { 77 }, new long[] { 77, (long)Tag.Cook, (long)Tag.Farmer })]
    [InlineData("Reset_GetFurnitureGroupCount", new long[] { 6, 5 }, new long[] { 61, 51, 52 })]
    [InlineData("None", new long[] { 5 }, new long[] { 5 })]
    public void Conditions_count_tags_by_name_and_sets_by_what_they_hold(string type, long[] numbers, long[] expected)
    {
        tables.With("Furniture", new { Id = 51L, SetGroudpId = 5L }, new { Id = 61L, SetGroudpId = 6L }, new { Id = 52L, SetGroudpId = 5L })
            .With("Mission", new
            {
                Id = 1L,
                ViewFlag = true,
                CompleteConditionType = type,
                CompleteConditionParameter = numbers,
                CompleteConditionParameterName = new[] { "Cook", "cook", "7", "Farmer", "Cook,Farmer" },
            });
        Assert.Equal(expected, Load().Get(1)!.CompleteConditionParameters);
    }

    [Fact]
    public void A_mission_of_an_event_needs_an_id_of_its_own()
    {
        tables.With("EventContentSeason",
            new
            {
                EventContentId = 801L,
                EventContentType = "Mission",
                EventContentOpenTime = "2024-01-01",
                EventContentCloseTime = "2024-01-15",
                ExtensionTime = "2024-01-20"
            })
            .With("EventContentMission", new { Id = 5L, EventContentId = 801L })
            .With("MiniGameMission", new { Id = 6L, EventContentId = 801L, IsCompleteExtensionTime = true });
        var missions = Load();
        // Event and minigame missions are not reachable through Get, only through the search over
        // the entire set.
        Assert.Null(missions.Get(5));
        Assert.True(missions.TryGetMissionInfoFromEntireMission(5, out var mission)
            && missions.TryGetMissionInfoFromEntireMission(6, out _));
        // The day lies between the closing on the 15th and the extension to the 20th, when rewards
        // can still be collected but the mission can't be completed.
        var extended = new DateTime(2024, 1, 16);
        Assert.Equal((false, true), (mission!.CanComplete(extended), mission.CanReceiveReward(extended)));

        tables.With("Mission", new { Id = 5L, ViewFlag = true });
        // A registered accessor is not loaded a second time, so it has to be removed before the
        // new row can clash with event mission 5.
        DataManager.Remove<MissionData>();
        Assert.Throws<DataException>(Load);
    }

    [Theory]
    [InlineData("Daily", 3, true)]
    [InlineData("Daily", 4, false)]
    [InlineData("None", 1, false)]
    [InlineData("StageClear", 1, true)]
    [InlineData("StageClear", 2, false)]
    [InlineData("StageClear", 3, true)]
    public void Tabs_open_by_logins_or_by_what_was_cleared(string tabs, int tab, bool open)
    {
        static object Condition(long tab, long stage, long story) =>
            new { SeasonId = 9L, OrderNumber = tab, ClearStageId = stage, ClearScenarioModeId = story };
        // With Daily tabs three logins open tabs up to 3. With StageClear tab 1 needs just stage
        // 100, which was cleared; tab 2 also needs story 7, for which no history is passed; tab 3
        // has no condition and is open. With None even tab 1 is closed.
        tables.With("GuideMissionSeason", new { Id = 9L, Enabled = true, TabType = tabs })
            .With("GuideMissionOpenStageCondition", Condition(1, 100, 0), Condition(2, 100, 7));
        Assert.Equal(open, Load().CheckGuideMissionTabAccessible(9, tab, [new GuideMissionSeasonDB { SeasonId = 9, LoginCount = 3 }],
            [new CampaignStageHistoryDB { StageUniqueId = 100, ClearTurnRecord = 1, FirstClearRewardReceive = DateTime.UnixEpoch }], null));
    }
}
