/*
 * Spends action points on the stages of one event season in two passes. First it fights whatever
 * stage Next returns, as long as time and budget last. What is left of the budget then goes into
 * sweeps of stages with a three-star record, highest recommended level first.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The lantern fair: each stage once, then the last of them again and again.</summary>
internal sealed class Fair : Events
{
    private const long Original = 818;

    public override OpenConditionContent Content => OpenConditionContent.EventContent;

    protected override IEnumerable<EventContentSeasonInfo> Seasons =>
        Data.SeasonInfos.Where(static season => season is { OriginalEventContentId: Original, EventContentType: EventContentType.Stage });

    public override long Season => Seasons.FirstOrDefault(IsPlayable)?.EventContentId ?? 0;

    public override void SpendPoints(long points)
    {
        // The floor for both passes: with 100 points held and 60 to spend, neither may go below
        // 40.
        var left = MonthTests.Points - points;
        while (Player.HasTime && Next(Season) is EventContentStageInfo stage && MonthTests.Points - Price(stage) >= left && Fight(stage))
            Player.Grow();
        foreach (var stage in Stages(Season).Where(static stage => History(stage)?.BestStarRecord == 3 && StageService.IsSweepableStage(stage))
            .OrderByDescending(static stage => stage.RecommandLevel))
        {
            // Whole sweeps that fit above the floor: 45 points at a price of 20 give 2. The count
            // then drops until today's limit allows it.
            var count = (MonthTests.Points - left) / Price(stage);
            while (count > 0 && !CampaignService.IsAvailableStageToday(stage, History(stage), count, Player.Clock))
                count--;
            if (count > 0)
                Player.Do<ContentSweepNetworkTask>(task => (task.Content, task.StageId, task.EventContentId, task.Count)
                    = (stage.ContentType, stage.UniqueId, stage.EventContentId, count));
        }
    }
}
