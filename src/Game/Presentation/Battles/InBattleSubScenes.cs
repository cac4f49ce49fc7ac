/*
 * Runs a battle while it is being fought. Advance moves the clock once, then fights and shows
 * logic frames until the battle has caught up, so one call may cover several frames or none. Once
 * the battle is finished and its last frame shown, End hands over to the ending state; the raid
 * versions add their own clean-up and reports to this.
 */
namespace Zorv.Presentation;

/// <summary>The fight: each logic frame that is due is fought, then shown.</summary>
public class InBattleSubScene(BattleSceneHandler mainScene) : SubScene
{
    public override BattleSceneHandler MainScene => mainScene;

    /// <summary>The last frame that was shown.</summary>
    public int UpdateFrame { get; set; }

    public bool HasPresentationUpdate => MainScene.Battle!.GameState != BattleLogicState.Finished || UpdateFrame < MainScene.LogicFrame;

    public override void Enter()
    {
        MainScene.SceneGameTime!.Resume();
        MainScene.Battle!.Resume();
    }

    public override void Advance()
    {
        var time = MainScene.SceneGameTime!;
        // The loop has no step of its own, because AdvanceLogic moves LogicFrame. From frame 10
        // with the clock at 13, three frames are fought.
        for (time.Tick(); MainScene.LogicFrame < time.CurrentFrame;)
        {
            var before = MainScene.LogicFrame;
            // A refused step leaves at once, with nothing shown for it.
            if (!MainScene.AdvanceLogic())
                return;
            UpdateFrame = MainScene.LogicFrame;
            MainScene.AdvancePresentation(UpdateFrame);
            if (!HasPresentationUpdate)
            {
                End();
                return;
            }
            // Somebody has paused the battle itself.
            if (MainScene.LogicFrame == before)
                return;
        }
    }

    protected virtual void End() => MainScene.BattleState = BattleSceneState.Ending;

    public override void Leave()
    {
        MainScene.SceneGameTime!.Pause();
        MainScene.Battle!.Pause();
    }
}

public class SingleRaidInBattleSubScene(BattleSceneHandler mainScene) : InBattleSubScene(mainScene)
{
    protected override void End()
    {
        MainScene.UIBattle?.ClearSkillCardSnapshot();
        base.End();
    }
}

/// <summary>Others fight the same boss: they are told how it goes.</summary>
public sealed class RaidInBattleSubScene(BattleSceneHandler mainScene) : SingleRaidInBattleSubScene(mainScene)
{
    private const int UpdateInterval = 60;

    /// <summary>
    /// How many whole intervals have been reported so far.
    /// </summary>
    private int reports;

    public override void Advance()
    {
        base.Advance();
        // Whole-number division: frame 130 gives 2, which is sent if reports is 1, and then
        // nothing until frame 180. Several intervals passed in one Advance make one report.
        if (MainScene.BattleType != BattleTypes.MultiRaid || MainScene.LogicFrame / UpdateInterval <= reports)
            return;
        reports = MainScene.LogicFrame / UpdateInterval;
        MainScene.SendRaidBattleUpdate(null);
    }
}
