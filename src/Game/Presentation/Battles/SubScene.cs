namespace Zorv.Presentation;

/// <summary>What a battle's scene is about. From `SkillTargetSelect` on there is no sub-scene for it.</summary>
public enum BattleSceneState
{
    None,
    Preparing,
    InBattle,
    Ending,
    ShowResult,
    Paused,
    SkillTargetSelect,
    ShowTargetPopup,
    AskContinue,
    ShowUltimate,
    Replicate,
    WaitPeer,
    WaitSyncTurn,
}

/// <summary>One part of a battle's scene: preparation, fight, ending, result.</summary>
public abstract class SubScene
{
    public abstract BattleSceneHandler? MainScene { get; }

    public virtual void Enter()
    {
    }

    /// <summary>Once in each picture.</summary>
    public virtual void Advance()
    {
    }

    public virtual void Leave()
    {
    }

    public virtual void Reset()
    {
    }
}

public sealed class NullSubScene : SubScene
{
    public override BattleSceneHandler? MainScene => null;
}
