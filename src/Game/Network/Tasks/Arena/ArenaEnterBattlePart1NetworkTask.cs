using System.Collections;

namespace Zorv.Network;

/// <summary>
/// Asks for the opponent's team, fights, and sends the result with the second call. The caller has blocked input and holds the toasts back.
/// </summary>
public sealed class ArenaEnterBattlePart1NetworkTask : SessionTask<ArenaEnterBattlePart1Request, ArenaEnterBattlePart1Response>
{
    /// <summary>A whole fight has some thousand steps; so many take a few milliseconds.</summary>
    private const int StepsAFrame = 100;

    public ArenaEnterBattlePart1Request Req { get; set; } = new();

    protected override ArenaEnterBattlePart1Request BuildRequest() => Req;

    protected override void Apply(ArenaEnterBattlePart1Response answer)
    {
        if (answer.ArenaBattleDB is ArenaBattleDB battle)
            TaskManager.Instance.StartRoutine(CoFight(battle));
        else
            Release();
    }

    /// <summary>The server fights for itself: a fight that breaks off here is sent without a result.</summary>
    private static IEnumerator CoFight(ArenaBattleDB battle)
    {
        var isSent = false;
        try
        {
            var run = TryStep(() => new HeadlessBattle(BattleSettingFactory.CreateArena(battle)));
            var isFighting = run != null && TryStep(() =>
            {
                run.Start();
                return run;
            }) != null;
            while (isFighting && !run!.IsOver)
            {
                isFighting = TryStep(() => Step(run)) != null;
                yield return null;
            }
            if (isFighting)
                battle.BattleSummary = run!.Battle.BattleSummary;
            NetworkTaskManager.Send(new ArenaEnterBattlePart2NetworkTask { Req = new() { ArenaBattleDB = battle } });
            isSent = true;
        }
        finally
        {
            if (!isSent)
                Free();
        }
    }

    private static HeadlessBattle Step(HeadlessBattle run)
    {
        for (var i = 0; i < StepsAFrame && !run.IsOver; i++)
            run.Step();
        return run;
    }

    private static HeadlessBattle? TryStep(Func<HeadlessBattle> step)
    {
        try
        {
            return step();
        }
        catch (Exception error)
        {
            Log.Error("An arena fight breaks off", error);
            return null;
        }
    }

    private static void Free()
    {
        HoldMissionToasts(false);
        UIManager.CanInputLayer[InputLayer.ArenaSimulation] = true;
    }

    protected override void Release() => Free();

    protected override Func<ErrorPacket, bool> OnlyClaim => static error =>
    {
        if (error.ErrorCode is not (WebAPIErrorCode.ArenaEchelonSettingTimeOver or WebAPIErrorCode.ArenaDefenderRankChange))
            return false;
        UIManager.Instance.GetOpened<UIFormation>()?.BackWithErrorCode(error.ErrorCode);
        return true;
    };
}
