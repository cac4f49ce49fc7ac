/*
 * Plays the shooting minigame of the event season that is open now, and claims its goals.
 * UseTickets opens the lobby, then sweeps once if the stage has a history, or else enters, lets
 * the clock run and reports a result. Without a season the event id is 0 and both methods do
 * nothing.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>One run a visit while the season is on, which ends in the third street, then sweeps with points that are left, and the goals of it.</summary>
internal sealed class Shooting : Habit
{
    private const int PointsToSpare = 40, SecondsARun = 150;

    public override OpenConditionContent Content => OpenConditionContent.EventStage_1;

    private static long Event => DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(static season =>
        season.EventContentType == EventContentType.MiniGameShooting && TimeService.Between(ServerClock.Now, season.OpenTime, season.CloseTime))
        ?.EventContentId ?? 0;

    private static long Stage => ConstData.MiniGameShootingData.NormalStageId;

    private static long Points => Account.GetCurrentCurrency(CurrencyTypes.ActionPoint);

    public override void TakeFree()
    {
        if (Event is not 0 and var running)
            ClaimGoals(running);
    }

    public override void UseTickets()
    {
        var id = Event;
        if (id == 0 || Points < PointsToSpare || !Player.HasTime)
            return;
        // The history below is read after the lobby's answer, so a stage already played is swept
        // and not played again.
        Player.Do<MiniGameShootingLobbyNetworkTask>(task => task.EventContentId = id);
        if (Account.MiniGameShootingObject.GetHistory(Stage) != null)
        {
            Player.Do<MiniGameShootingSweepNetworkTask>(task => (task.EventContentId, task.UniqueId, task.Count) = (id, Stage, 1));
            return;
        }
        Player.Do<MiniGameShootingBattleEnterNetworkTask>(task => (task.EventContentId, task.UniqueId) = (id, Stage));
        Player.Pass(SecondsARun);
        // No battle is simulated: the summary is filled in by hand, and the visit pays for it with
        // the 150 seconds passed above.
        Player.Do<MiniGameShootingBattleResultNetworkTask>(task => task.Summary = new()
        {
            EventContentId = id,
            StageId = Stage,
            PlayerCharacterId = ConstData.MiniGameShootingData.LeftPlayerCharacterId,
            SectionCount = ConstData.MiniGameShootingData.NormalSectionCount,
            ArriveSection = 3,
            ProgressedTimeSec = 100,
        });
    }
}
