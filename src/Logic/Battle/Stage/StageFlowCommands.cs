using System.Collections;
using System.ComponentModel;

namespace Zorv.Battles;

// Commands that steer the stage.

public sealed class GroundCommandWaitSeconds : GroundCommand
{
    public int Milliseconds;

    public override void Execute(Battle battle)
    {
        ShowAndWait(battle);
        Run(CoWait());
    }

    private IEnumerator CoWait()
    {
        yield return new WaitForSeconds(Milliseconds * 0.001f);
        WaitExecuteEnd = false;
        Progress = false;
    }
}

public sealed class GroundCommandStartSection : GroundCommand
{
    public int SectionID;
    public bool SetConditionCommandOnly;

    public override void Execute(Battle battle) => battle.StartSection(SectionID, SetConditionCommandOnly);
}

public sealed class GroundCommandEndBattle : GroundCommand
{
    [DefaultValue(BattleEndType.Clear)]
    public BattleEndType BattleEndType = BattleEndType.Clear;

    public override void Execute(Battle battle) => battle.EndBattle(BattleEndType);
}

/// <summary>Stops the time limit while frames go on.</summary>
public sealed class GroundCommandBattleTimer : GroundCommand
{
    public bool Stop;

    public override void Execute(Battle battle) => battle.GameTime.SetTimeout(Stop);
}

/// <summary>
/// Changes how fast the battle is shown. The battle only tells of it: one that runs without a scene has no speed to change.
/// </summary>
public sealed class GroundCommandSetTimeScale : GroundCommand
{
    private const float DefaultTimeScale = 0.4f;

    public float TimeScale;

    /// <summary>Counted in logic frames; below 0 the new speed stays.</summary>
    public int DurationInMilliseconds;

    public override void Execute(Battle battle)
    {
        if (TimeScale <= 0)
            TimeScale = DefaultTimeScale;
        battle.OnTimeScaleRequested(new TimeScaleRequestEventArgs(this, TimeScale));
        Run(CoRestore(battle));
    }

    private IEnumerator CoRestore(Battle battle)
    {
        if (DurationInMilliseconds < 0)
            yield break;
        yield return new WaitForSeconds(DurationInMilliseconds * 0.001f);
        battle.OnTimeScaleRequested(new TimeScaleRequestEventArgs(this, null));
    }
}

/// <summary>`TimeScale` is absent when the speed before the client's first request is to come back.</summary>
public sealed class TimeScaleRequestEventArgs(object client, float? timeScale) : EventArgs
{
    public object Client { get; } = client;
    public float? TimeScale { get; } = timeScale;
}

public sealed class GroundCommandCreateRandomNumber : GroundCommand
{
    public string? EntityConditionId;
    public int Range;

    public override void Execute(Battle battle) => battle.CreateRandomNumber(EntityConditionId ?? "", Range);
}
