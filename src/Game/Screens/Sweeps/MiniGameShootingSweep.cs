/*
 * Sweeps a stage of the shooting minigame, reading its price from the minigame's data and sending
 * the event and stage ids with the count of runs.
 */
namespace Zorv.Screens;

/// <summary>Today's best run through the streets. Its popup opens only when there was one.</summary>
public sealed class MiniGameShootingSweep(long eventContentId, long stageId, Action<long> onSweepCountChanged)
    : SweepBase(ContentType.None, stageId, onSweepCountChanged)
{
    /// <summary>
    /// No record is tested here, so whoever opens the popup must have made sure of a run first.
    /// </summary>
    public override bool IsOpen() => true;

    /// <summary>
    /// A stage that is not found leaves the cost list as it was.
    /// </summary>
    protected override void InitCost()
    {
        if (MiniGameShootingData.Load().TryGetShootingStageInfo(StageId, out var stage))
            ParcelCosts.AddRange(stage.Cost.ParcelInfos);
    }

    protected override string? Question(IReadOnlyList<ParcelInfo> prices) => AskOfOne("UI_InstantClear_RequiredAmount_EventPoint", prices);

    public override void RequestSweep() => NetworkTaskManager.Send(new MiniGameShootingSweepNetworkTask
    {
        EventContentId = eventContentId,
        UniqueId = StageId,
        Count = SweepCount,
    });
}
