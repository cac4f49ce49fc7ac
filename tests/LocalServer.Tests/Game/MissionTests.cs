namespace Zorv.LocalServer.Tests;

/// <summary>Deeds are counted in one place, and every reward is taken once.</summary>
public sealed class MissionTests : IDisposable
{
    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    private List<long> Take(MissionCategory category, long? season = null) =>
        guest.Ask<MissionMultipleRewardResponse>(new MissionMultipleRewardRequest
        {
            MissionCategory = category,
            GuideMissionSeasonId = season
        }).AddedHistoryDBs!.ConvertAll(history => history.MissionUniqueId);

    private void Did(MissionCompleteConditionType deed, long amount, long of = 0) => guest.Do(call => call.Did(deed, amount, of));

    [Fact]
    public void A_guides_tab_opens_on_its_day_and_its_stamps_fill_the_book()
    {
        Did(MissionCompleteConditionType.Achieve_ClearCampaignStageCount, 12);
        Assert.Equal([5111], Take(MissionCategory.GuideMission, 1));
        Assert.Equal(WebAPIErrorCode.MissionCannotComplete, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 5121 }));
        guest.Now += TimeSpan.FromDays(1);
        guest.LogIn();
        Assert.Equal([5121], Take(MissionCategory.GuideMission, 1));
        Assert.Equal(WebAPIErrorCode.MissionCannotComplete, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 5100 }));

        guest.Give(ParcelType.Item, 9401, 16);
        Assert.Empty(Take(MissionCategory.GuideMission, 1));
        Assert.NotEmpty(guest.Ask<MissionRewardResponse>(
            new MissionRewardRequest { MissionUniqueId = 5100 }).ParcelResultDB!.DisplaySequence!);
        Assert.True(guest.Ask<GuideMissionSeasonListResponse>(new GuideMissionSeasonListRequest()).GuideMissionSeasonDBs!.Single(season =>
            season.SeasonId == 1).IsComplete);
    }

    [Fact]
    public void Missions_may_complete_others_and_one_row_after_the_other_is_paid()
    {
        Did(MissionCompleteConditionType.Achieve_ClearCampaignStageCount, 3);
        Did(MissionCompleteConditionType.Achieve_CharacterLevelUpCount, 1);
        Did(MissionCompleteConditionType.Reset_CafeInteractionCount, 2);
        Assert.Equal([1001, 1002, 1003, 1004], Take(MissionCategory.Daily).Order());
        // Enough of the day make the one beside them, which no list takes along.
        Assert.Empty(Take(MissionCategory.All));
        Assert.Equal(1901, guest.Ask<MissionRewardResponse>(
            new MissionRewardRequest { MissionUniqueId = 1901 }).AddedHistoryDB!.MissionUniqueId);
        Assert.Equal(WebAPIErrorCode.MissionCannotComplete, guest.Refusal(new MissionRewardRequest { MissionUniqueId = 1901 }));

        Did(MissionCompleteConditionType.Reset_AccountLevelUp, 12);
        Assert.Equal([3001, 3002], Take(MissionCategory.Achievement).Order());
    }
}
