namespace Zorv.Battles;

/// <summary>A battle without a scene: skipped, simulated or replayed.</summary>
public sealed class HeadlessBattle
{
    /// <summary>Of running battle time, and of stopped time. A stage that never ends must not hold up the caller.</summary>
    public const int LongestBattle = 20_000;

    private List<GroundCommand> cutScenes = [];

    public HeadlessBattle(BattleSetting setting)
    {
        Battle = Try("be set up", setting, () => BattleFactory.Create(setting));
        Battle.EventBroker.IsWriting = false;
        Input = new BattleInput(Battle);
    }

    /// <summary>For a battle that stands already, as a scene that is skipped has it.</summary>
    public HeadlessBattle(Battle battle, BattleInput input)
    {
        Battle = battle;
        Input = input;
        Battle.EventBroker.IsWriting = false;
    }

    public Battle Battle { get; }

    public BattleInput Input { get; }

    /// <summary>There is no viewer, and the script waits for their end. A replay finds it among the recorded inputs.</summary>
    public bool EndsCutScenes { get; init; } = true;

    /// <summary>The battle has ended, or its script has stopped the timer for so long that it never will.</summary>
    public bool IsOver => Battle.GameState == BattleLogicState.Finished || Battle.CurrentGameTimeFrame > LongestBattle
        || Battle.GameTime.TimeoutFrame > LongestBattle;

    /// <summary>Fights to the end.</summary>
    public static BattleSummary Run(BattleSetting setting)
    {
        var run = new HeadlessBattle(setting);
        run.Start();
        while (!run.IsOver)
            run.Step();
        return run.Battle.BattleSummary;
    }

    public void Start()
    {
        cutScenes = [.. Battle.Ground.Stage.AllCommands().Where(command => command.WaitsForPresentation)];
        Try("begin", Battle.Setting, () =>
        {
            Battle.Prepare();
            Battle.Begin();
            return true;
        });
    }

    /// <summary>One frame.</summary>
    public void Step()
    {
        if (EndsCutScenes)
            foreach (var command in cutScenes)
                if (command.Progress)
                    Input.FinishCutScene(command);
        try
        {
            Battle.Update();
        }
        catch (Exception error)
        {
            throw new BattleException($"The battle {Battle.Setting} failed in frame {Battle.CurrentFrame}: {error.Message}", error);
        }
    }

    private static T Try<T>(string step, BattleSetting setting, Func<T> work)
    {
        try
        {
            return work();
        }
        catch (Exception error)
        {
            throw new BattleException($"The battle {setting} could not {step}: {error.Message}", error);
        }
    }
}

/// <summary>A battle that can't go on.</summary>
public sealed class BattleException(string message, Exception cause) : Exception(message, cause);
