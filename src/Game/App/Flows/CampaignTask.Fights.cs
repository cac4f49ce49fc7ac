/*
 * Carries a meeting of two units from the server's permission to its outcome. CoMeet asks to
 * enter, tells the stories, and then either starts a real battle or runs CoSkipFight. The latter
 * lets CoSimulate fill a result task, sends it, and shows the winner on the map by what the
 * stage's save says afterwards. BattlePlayer, BattleEnemy and StageInfo must be set before, and
 * isGoingOn turns true just when a skipped fight has been played out to its end.
 */
using System.Collections;

namespace Zorv.App;

/// <summary>Two have met on the map. They fight on a battlefield, or their fight is counted out where they stand.</summary>
public partial class CampaignTask
{
    /// <summary>Whether the map can go on where it stands; after a real fight the screen comes back by itself.</summary>
    private bool isGoingOn;

    /// <summary>The player doesn't want to see easy fights.</summary>
    public bool IsTacticSkipOn { get; set; }

    /// <summary>
    /// TryInitExcel has to succeed before CampaignUnitExcel is read, so the order of the conditions
    /// matters.
    /// </summary>
    private bool IsTacticSkip => IsTacticSkipOn && BattleEnemy is HexaUnit enemy && enemy.TryInitExcel()
        && CampaignService.CanTacticSkipCampaignUnit(enemy.CampaignUnitExcel);

    private IEnumerator CoMeet()
    {
        // Cleared first, so that every early way out below leaves it false.
        isGoingOn = false;
        var enter = EnterTacticCall(BattlePlayer!, BattleEnemy!);
        yield return CoAsk(enter);
        if (!enter.IsAnswered)
        {
            AskAgain();
            yield break;
        }
        yield return new Answer(done => Tell(GetEnterScenarioGroupIds(), done));
        // The screen can be gone by the time the stories have been told.
        if (screen == null)
            yield break;
        if (IsTacticSkip)
            yield return CoSkipFight();
        else
        {
            if (screen.Map.GetVisualUnit(BattleEnemy)?.HexaUI is HexaUI sign)
                sign.Using.SetActive(true);
            yield return screen.CoPlayMeeting();
            // The method itself is handed over, not a finished setting.
            BattleEntry.Start(CreateBattleSetting, nameof(UICampaign));
        }
    }

    private IEnumerator CoSkipFight()
    {
        // Held for the whole coroutine and released on each way out, the early ones included.
        using var hold = InputProtecter.Hold(InputLayer.HexaPlayerMove);
        // Kept in locals, so that the steps after the waits work on the same units and map,
        // whatever the fields hold by then.
        var (team, enemy, map) = (BattlePlayer!, BattleEnemy!, screen!.Map);
        map.PlayTacticSkipStartEffect(team.Location);
        map.GetVisualUnit(team)?.SetShown(false);
        map.GetVisualUnit(enemy)?.SetShown(false);
        var result = CreateCampaignTacticResultNetworkTask();
        yield return CoSimulate(result);
        var call = result.ToSessionTask();
        yield return NetworkTaskManager.Send(call);
        if (map == null)
            yield break;
        yield return map.PlayTacticSkipEndEffect(team.Location);
        // Shown again before the answer is checked, so that a failed call doesn't leave the units
        // hidden.
        map.GetVisualUnit(team)?.SetShown(true);
        map.GetVisualUnit(enemy)?.SetShown(true);
        if (!call.IsAnswered)
        {
            AskAgain();
            yield break;
        }
        // The save decides, not the local fight: the enemy must be gone from it. With no save the
        // comparison is false, which counts as a defeat.
        var isWon = MainStageSave?.EnemyInfos.ContainsKey(enemy.EntityId) == false;
        var winner = map.GetVisualUnit(isWon ? team : enemy);
        if (isWon && map.GetVisualUnit(enemy) is HexaUnitVisual beaten)
            map.DeleteUnit(beaten);
        if (winner?.HexaUI is HexaUI sign)
            yield return isWon ? sign.SkipResult.CoPlayVictory(TacticRank(result)) : sign.SkipResult.CoPlayDefeat();
        isGoingOn = true;
    }

    /// <summary>Of a fight that was counted out. The story grades nothing.</summary>
    protected virtual long TacticRank(ICampaignTacticResultNetworkTask result) =>
        result.Summary is BattleSummary summary ? CampaignService.CalcTacticRank(StageInfo!.ContentType, summary) : -1;

    /// <summary>As fast as the device can without standing still. What fails is told to the server, which counts it as lost.</summary>
    private IEnumerator CoSimulate(ICampaignTacticResultNetworkTask result)
    {
        // C# allows no yield inside a try that has a catch, so the work goes through Try and the
        // waiting stays outside. A null run means failure and also ends the loop below.
        var run = Try(() =>
        {
            var begun = new HeadlessBattle(CreateBattleSetting());
            if (begun.Battle.PlayerGroup is PlayerGroup { PlayerSkillCardManager: PlayerSkillCardManager cards })
                cards.SetAutoUse(true);
            begun.Start();
            return begun;
        });
        // Fight steps for one frame on screen, worked out once: at 0.02 seconds and a rate of 1000
        // it is 20. The floor of 1 keeps the fight moving when the product rounds down to 0.
        var frames = Math.Max(1, (int)(Time.Delta * ConstData.StrategyData.TacticSkipFramePerSecond));
        while (run is { IsOver: false })
        {
            run = Try(() =>
            {
                for (var i = 0; i < frames && !run.IsOver; i++)
                    run.Step();
                return run;
            });
            yield return null;
        }
        // A failed fight sends a SkipSummary with the two units' ids and leaves Summary null, for
        // which TacticRank gives -1.
        if (run == null)
        {
            result.SkipSummary = new TacticSkipSummary
            {
                StageId = StageInfo!.UniqueId,
                Group01HexaUnitId = BattlePlayer!.EntityId,
                Group02HexaUnitId = BattleEnemy!.EntityId,
            };
            yield break;
        }
        result.Summary = run.Battle.BattleSummary;
        // Set to the battle's own length, not to the shorter time that counting it out has taken.
        result.Summary.ElapsedRealtime = (float)result.Summary.EndTime.TotalSeconds;
        result.Hand = (run.Battle.PlayerGroup as PlayerGroup)?.PlayerSkillCardManager?.CreateSkillCardHand();
        ZorvAccount.Instance.EchelonInfo.SaveRecentBattleEchelon(EchelonType, (int)BattlePlayer!.EntityId);
    }

    private static HeadlessBattle? Try(Func<HeadlessBattle?> work)
    {
        try
        {
            return work();
        }
        catch (Exception error)
        {
            Log.Error("A fight can't be counted out", error);
            return null;
        }
    }
}
