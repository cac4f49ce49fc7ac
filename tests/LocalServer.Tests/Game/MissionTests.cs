/*
 * Checks how missions gather progress, when they may be claimed, and that the shipped missions can
 * be fulfilled. The tests report deeds through Did, move guest.Now and log in to begin a new day,
 * then claim through Take or a single request and compare the paid ids. Each test gets its own
 * guest, so progress does not leak between them. The last test plays nothing: it holds the mission
 * tables against the Places table and against the most that the other tables can yield.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Deeds are counted in one place, and every reward is taken once.</summary>
public sealed class MissionTests : IDisposable
{
    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    /// <summary>
    /// Claims a category and returns the ids that this claim added. The season is needed for guide
    /// missions and stays null for the others. An empty list means that nothing was due.
    /// </summary>
    private List<long> Take(MissionCategory category, long? season = null) =>
        guest.Ask<MissionMultipleRewardResponse>(new MissionMultipleRewardRequest
        {
            MissionCategory = category,
            GuideMissionSeasonId = season
        }).AddedHistoryDBs!.ConvertAll(history => history.MissionUniqueId);

    /// <summary>
    /// Reports a deed straight to the server's counting, without playing it. Missions that ask for
    /// a certain stage or item need its id in the last argument; 0 names none.
    /// </summary>
    private void Did(MissionCompleteConditionType deed, long amount, long of = 0) => guest.Do(call => call.Did(deed, amount, of));

    [Fact]
    public void A_guides_tab_opens_on_its_day_and_its_stamps_fill_the_book()
    {
        // The same twelve stages bring 5111 today and no more. 5121 lies behind the second day's
        // tab and is refused until the clock and a login have moved on.
        Did(MissionCompleteConditionType.Achieve_ClearCampaignStageCount, 12);
        Assert.Equal([5111], Take(MissionCategory.GuideMission, 1));
        Assert.Equal(WebAPIErrorCode.MissionCannotComplete, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 5121 }));
        guest.Now += TimeSpan.FromDays(1);
        guest.LogIn();
        Assert.Equal([5121], Take(MissionCategory.GuideMission, 1));
        // The season's final mission needs its stamps first, and two paid missions are not enough.
        Assert.Equal(WebAPIErrorCode.MissionCannotComplete, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 5100 }));

        // With 16 more of the stamp item the final mission is ready. Claiming the season still
        // leaves it out, so it has to be asked for by its own id.
        guest.Give(ParcelType.Item, 9401, 16);
        Assert.Empty(Take(MissionCategory.GuideMission, 1));
        Assert.NotEmpty(guest.Ask<MissionRewardResponse>(
            new MissionRewardRequest { MissionUniqueId = 5100 }).ParcelResultDB!.DisplaySequence!);

        // The way to the other tabs goes only when nothing is left there.
        (bool, bool) State() => guest.Ask<GuideMissionSeasonListResponse>(new GuideMissionSeasonListRequest()).GuideMissionSeasonDBs!
            .Where(static season => season.SeasonId == 1).Select(static season => (season.IsFinalMissionComplete, season.IsComplete)).Single();
        // The final mission is paid, yet the season is not complete, because the later tabs still
        // hold unpaid missions.
        Assert.Equal((true, false), State());
        // The clock already stands on the second day, so five more steps, with a login on each,
        // reach the seventh and open the remaining tabs.
        for (var day = 3; day <= 7; day++)
        {
            guest.Now += TimeSpan.FromDays(1);
            guest.LogIn();
        }
        // Reports for each mission of the season its own deed in the amount it asks for, so
        // nothing but the claim is missing.
        guest.Do(static call =>
        {
            foreach (var mission in DataManager.Need<MissionData>().GetGuideMissionsBySeason(1))
                call.Did(mission.CompleteConditionType, mission.CompleteConditionCount);
        });
        Assert.Contains(5173, Take(MissionCategory.GuideMission, 1));
        Assert.Equal((true, true), State());
    }

    /// <summary>Only the day's own pays, and counts among the day's tasks, though others were done as well.</summary>
    [Fact]
    public void Each_day_brings_one_surprise()
    {
        var told = new HashSet<long>();
        // The clock moves after the body, so the first round runs on the guest's first day and the
        // fourth on the third day after it.
        for (var day = 0; day < 4; day++, guest.Now += TimeSpan.FromDays(1))
        {
            guest.LogIn();
            // Does the deeds of all the sudden missions, not just the day's. If the server paid or
            // counted a wrong one, the exact lists below would be longer.
            guest.Do(static call =>
            {
                foreach (var mission in DataManager.Need<MissionData>().AllDailySuddenMission)
                    call.Did(mission.CompleteConditionType, mission.CompleteConditionCount);
            });
            var list = guest.Ask<MissionListResponse>(new MissionListRequest());
            var surprise = list.DailySuddenMissionInfo!;
            // The parameters of 1901 are keyed by the missions that were completed. They must hold
            // 1001 and today's surprise, and no other surprise.
            Assert.Equal([1001, surprise.Id],
                list.ProgressDBs!.Single(static progress => progress.MissionUniqueId == 1901).ProgressParameters.Keys.Order());
            Assert.Equal([1001, surprise.Id], Take(MissionCategory.Daily).Order());
            told.Add(surprise.Id);
        }
        // The set drops duplicates, so 4 means that four days brought four different surprises.
        Assert.Equal(4, told.Count);
    }

    [Fact]
    public void Missions_may_complete_others_and_one_row_after_the_other_is_paid()
    {
        Did(MissionCompleteConditionType.Achieve_ClearCampaignStageCount, 3);
        Did(MissionCompleteConditionType.Achieve_CharacterLevelUpCount, 1);
        Did(MissionCompleteConditionType.Reset_UseActionPoint, 60);
        // Three deeds are reported, yet four missions are paid by one claim. Sorting makes the
        // check independent of the order of payment.
        Assert.Equal([1001, 1002, 1003, 1004], Take(MissionCategory.Daily).Order());
        // Enough of the day make the one beside them, which no list takes along.
        Assert.Empty(Take(MissionCategory.All));
        // 1901 was completed by the missions just paid. The claim of all categories came back
        // empty, so it is paid by its own request, and the second try is refused.
        Assert.Equal(1901, guest.Ask<MissionRewardResponse>(
            new MissionRewardRequest { MissionUniqueId = 1901 }).AddedHistoryDB!.MissionUniqueId);
        Assert.Equal(WebAPIErrorCode.MissionCannotComplete, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 1901 }));

        // A single claim pays several rows together: the player need not claim one before the next
        // becomes due.
        Did(MissionCompleteConditionType.Reset_AccountLevelUp, 12);
        Assert.Equal([3001, 3002, 3005], Take(MissionCategory.Achievement).Order());
    }

    [Fact]
    public void Achievements_bring_every_place_that_a_new_players_card_lacks()
    {
        // Reports stars and students in amounts high enough for the achievements that give card
        // backgrounds.
        Did(MissionCompleteConditionType.Achieve_TotalGetClearStarCount, 205);
        Did(MissionCompleteConditionType.Reset_GetCharacterCount, 8);
        // A claim can leave further rows due, so claiming goes on until one adds nothing. The body
        // is empty because the work is done in the condition.
        while (Take(MissionCategory.Achievement).Count > 0)
            continue;
        // The friend data is read here directly and not through a request, so the tables must be
        // put in use first.
        using var tables = SampleWorld.Tables.Use();
        // Both sides are sorted and compared whole: a missing background fails the test, and so
        // does one too many.
        Assert.Equal(DataManager.Need<FriendData>().BgIds.Order(),
            guest.Ask<FriendListResponse>(new FriendListRequest()).IdCardBackgroundDBs!.Select(static place => place.UniqueId).Order());
    }

    /// <summary>Where a deed is done. What a mission asks for must be here, and its screen must stand.</summary>
    private static readonly Dictionary<MissionCompleteConditionType, string> Places = new()
    {
        [MissionCompleteConditionType.Reset_DailyLogin] = "UILobby",
        [MissionCompleteConditionType.Reset_DailyLoginCount] = "UILobby",
        [MissionCompleteConditionType.Reset_CompleteMission] = "UIMission",
        [MissionCompleteConditionType.Reset_AccountLevelUp] = "UIBattleResult",
        [MissionCompleteConditionType.Reset_UseActionPoint] = "UIStageSelect",
        [MissionCompleteConditionType.Achieve_ClearCampaignStageCount] = "UIStageSelect",
        [MissionCompleteConditionType.Achieve_TotalGetClearStarCount] = "UIStageSelect",
        [MissionCompleteConditionType.Reset_ClearCampaignStageTimeLimitFromSecond] = "UIStageSelect",
        [MissionCompleteConditionType.Reset_CompleteCampaignStageMinimumTurn] = "UICampaign",
        [MissionCompleteConditionType.Achieve_GetItem] = "UIStageSelect",
        [MissionCompleteConditionType.Reset_GetSpecificItemCount] = "UIStageSelect",
        [MissionCompleteConditionType.Reset_ClearSpecificScenario] = "UIScenarioMode_Chapter",
        [MissionCompleteConditionType.Reset_GachaCount] = "UIGacha",
        [MissionCompleteConditionType.Reset_GetCharacterCount] = "UIGacha",
        [MissionCompleteConditionType.Reset_ShopBuyCount] = "UIShop",
        [MissionCompleteConditionType.Achieve_UseGold] = "UIShop",
        [MissionCompleteConditionType.Reset_CraftCount] = "UICraftDurationList",
        [MissionCompleteConditionType.Achieve_CharacterLevelUpCount] = "UICharacterDetail",
        [MissionCompleteConditionType.Achieve_CharacterSkillLevelUpCount] = "UICharacterDetail",
        [MissionCompleteConditionType.Reset_CharacterTranscendenceCount] = "UICharacterDetail",
        [MissionCompleteConditionType.Achieve_GetWeaponCount] = "UICharacterDetail",
        [MissionCompleteConditionType.Achieve_EquipmentLevelUpCount] = "UIEquipmentGrowth",
        [MissionCompleteConditionType.Achieve_EquipmentTierUpCount] = "UIEquipmentGrowth",
        [MissionCompleteConditionType.Reset_CafeInteractionCount] = "UICafe",
        [MissionCompleteConditionType.Reset_CompleteScheduleCount] = "UIAcademyLobby",
        [MissionCompleteConditionType.Reset_ClanLogin] = "UIClanLobby",
        [MissionCompleteConditionType.Achieve_JoinRaidCount] = "UIRaidLobby",
        [MissionCompleteConditionType.Achieve_JoinArenaCount] = "UIArena",
    };

    /// <summary>
    /// Two checks on the data alone. A new condition type in the mission table fails here until
    /// Places names its screen, and so does a screen whose file is gone.
    /// </summary>
    [Fact]
    public void Something_can_fulfil_each_mission()
    {
        using var tables = SampleWorld.Tables.Use();
        // Screen files are looked up in the content sources by the name given in Places, with .ui
        // added.
        var screens = Path.Combine(ContentBuilder.Sources.Content, "ui", "screens");
        var missions = DataManager.Need<MissionData>().AllMissions.ToList();
        // A type without a place ends the condition at once, so the file check runs with a screen
        // name that was found. Failures are listed as id and type.
        Assert.Empty(missions.Where(mission => !Places.TryGetValue(mission.CompleteConditionType, out var screen)
            || !File.Exists(Path.Combine(screens, screen + ".ui"))).Select(static mission => $"{mission.Id}: {mission.CompleteConditionType}"));
        // Together the stages have that many stars, the world that many students, and a book that many stamps.
        Assert.Empty(missions.Where(mission => mission.CompleteConditionCount > Most(mission)).Select(static mission => mission.Id));

        // The highest count that the data lets a player reach. Stars are three for each stage that
        // has them: a goal of 205 needs 69 such stages, as 68 give 204. For an item it adds up
        // what the missions themselves hand out of it. A mission that asks for others cannot ask
        // for more than it lists. Types not named here have no bound and pass.
        long Most(MissionInfo mission) => mission.CompleteConditionType switch
        {
            MissionCompleteConditionType.Reset_CompleteMission => mission.CompleteConditionParameters.Count,
            MissionCompleteConditionType.Achieve_TotalGetClearStarCount =>
                DataManager.Need<CampaignData>().GetAllStage().Count(static row =>
                    DataManager.Need<CampaignData>().GetStageInfo(row.Id) is CampaignStageInfo stage && StageService.HasStar(stage)) * 3,
            MissionCompleteConditionType.Reset_GetCharacterCount =>
                DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().Count(),
            MissionCompleteConditionType.Reset_GetSpecificItemCount => missions.Sum(other => other.Rewards
                .Where(reward => reward.Key.Id == mission.CompleteConditionParameters[0]).Sum(static reward => reward.Amount)),
            _ => long.MaxValue,
        };
    }
}
