/*
 * Checks how campaign stages are chained across chapters and difficulties, how they are numbered
 * and what they give. The tests share one set of rows, built by Load, which loads the constants
 * first and then preprocesses the campaign. A row added there can move links, reward lists and
 * counts in the tests below.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class CampaignDataTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>Two chapters of normal stages, an extra one and hard ones; 13 is deprecated and 99 belongs to no chapter.</summary>
    private CampaignData Load()
    {
        static object Stage(long id, bool deprecated = false) =>
            new
            {
                Id = id,
                Deprecated = deprecated,
                StageNumber = $"{id % 10}",
                ContentType = "CampaignMainStage",
                CampaignStageRewardId = 1L
            };
        // The 0 among the stages of chapter 1 is an empty place and must not become a stage.
        tables.WithConstants().With("CampaignChapter",
                new
                {
                    Id = 1L,
                    Order = 1L,
                    NormalCampaignStageId = new[] { 11L, 12L, 13L, 0L },
                    NormalExtraStageId = new[] { 18L },
                    HardCampaignStageId = new[] { 111L },
                    ChapterRewardId = 5L
                },
                    new
                    {
                        Id = 2L,
                        Order = 2L,
                        NormalCampaignStageId = new[] { 21L, 22L },
                        HardCampaignStageId = new[] { 121L, 122L },
                        VeryHardCampaignStageId = new[] { 221L }
                    })
            .With("CampaignChapterReward", new { Id = 5L, CampaignChapterStar = 9L })
            .With("CampaignStage", Stage(11), Stage(12), Stage(13, true), Stage(18), Stage(111), Stage(21), Stage(22), Stage(121),
                Stage(122), Stage(221), Stage(99))
            .With("CampaignStageReward", Reward("Default", true, 1), Reward("Default", false, 2), Reward("FirstClear", false, 3),
                new { GroupId = 1L, StageRewardParcelType = "None", IsDisplayed = true });
        // The constants are loaded before the campaign.
        tables.Load<ConstData>();
        var campaign = tables.Load<CampaignData>();
        campaign.DataPreprocessing();
        return campaign;

        static object Reward(string tag, bool shown, long id) =>
            new
            {
                GroupId = 1L,
                RewardTag = tag,
                IsDisplayed = shown,
                StageRewardParcelType = "Item",
                StageRewardId = id,
                StageRewardAmount = 1,
                StageRewardProb = 10000
            };
    }

    /// <summary>
    /// Normal stages run 11, 12, 18, 21, 22: the extra stage follows the last normal one, and
    /// deprecated 13 is left out. Stage 21 still needs only 12, so extras can be skipped. A first
    /// hard stage needs the last normal one of its chapter and the hard stage before it, as 121
    /// needs 22 and 111. Very hard 221 needs the last hard one, 122.
    /// </summary>
    [Theory]
    [InlineData(11, 0, 12, new long[] { })]
    [InlineData(12, 11, 18, new long[] { 11 })]
    [InlineData(18, 12, 21, new long[] { 12 })]
    [InlineData(21, 18, 22, new long[] { 12 })]
    [InlineData(22, 21, 0, new long[] { 21 })]
    [InlineData(111, 0, 121, new long[] { 12 })]
    [InlineData(121, 111, 122, new long[] { 22, 111 })]
    [InlineData(221, 0, 0, new long[] { 122 })]
    [InlineData(13, 0, 0, null)]
    public void Stages_lead_from_one_to_the_next(long id, long previous, long next, long[]? needed)
    {
        var campaign = Load();
        Assert.Equal((previous, next), (campaign.GetPreviousStageInfo(id)?.UniqueId ?? 0, campaign.GetNextStageInfo(id)?.UniqueId ?? 0));
        // The needed stages are sorted, so their own order isn't tested. Null, as for 13, differs
        // from an empty list.
        Assert.Equal(needed, campaign.GetStageInfo(id)!.PrerequisiteStageUniqueIds?.Order());
    }

    [Fact]
    public void A_stage_tells_its_number_and_what_it_gives()
    {
        var campaign = Load();
        // Stage 13 has no place in a chapter, so its number comes without one.
        Assert.Equal(("2-1", "3"), (campaign.GetStageInfo(21)!.GetStageNumber(), campaign.GetStageInfo(13)!.GetStageNumber()));
        Assert.Null(campaign.GetStageInfo(99));
        // The row of type None gives nothing and is missing from both lists, though it is marked
        // as displayed.
        Assert.Equal([1, 2, 3], campaign.GetStageInfo(11)!.StageReward!.Select(reward => reward.Parcel.Key.Id));
        // A default reward shows only when marked, so 2 is missing, while the first clear reward 3
        // shows without the mark.
        Assert.Equal([1, 3], campaign.GetStageInfo(11)!.DisplayReward!.Select(reward => reward.Parcel.Key.Id));
        Assert.Equal((9, 0), (campaign.GetChapterStarCount(1, StageDifficulty.Normal),
            campaign.GetChapterStarCount(1, StageDifficulty.Hard)));
        // An unknown stage such as 900 leads to the last normal stage, and an empty history to the
        // first.
        Assert.Equal((22, 22, 11),
            (campaign.GetNextMainNormalStageInfo(21)!.UniqueId, campaign.GetNextMainNormalStageInfo(900)!.UniqueId,
                campaign.GetNextNormalStageInfo2([])!.UniqueId));
        campaign.GetParcelTooltipData(out var always, out _, out var first);
        // The 11 are all the stage rows, so deprecated 13 and 99, which has no chapter, are
        // counted too.
        Assert.Equal(11, always[(ParcelType.Item, 1)].Count);
        Assert.Empty(first);
    }
}
