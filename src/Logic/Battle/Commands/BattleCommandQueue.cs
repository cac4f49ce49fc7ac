namespace Zorv.Battles;

/// <summary>Commands issued and not yet handed to the executer.</summary>
public abstract class BattleCommandQueue
{
    public Queue<BattleCommand> Queue { get; } = new();

    public void Enqueue(BattleCommand command) => Queue.Enqueue(command);

    public void Clear() => Queue.Clear();

    public abstract void Deliver(Battle battle);
}

/// <summary>Delivers everything at the start of the next frame.</summary>
public sealed class LocalCommandQueue : BattleCommandQueue
{
    public override void Deliver(Battle battle)
    {
        while (Queue.TryDequeue(out var command))
        {
            command.ExecuteFrame = command.IssuedFrame + 1;
            battle?.CommandExecuter?.AddCommand(command);
        }
    }
}

/// <summary>Would deliver once a turn, when the other side's orders have come. No battle uses it, and it holds what it gets.</summary>
public sealed class NetworkCommandQueue(int framePerTurn) : BattleCommandQueue
{
    public int FramePerTurn { get; } = Math.Max(1, framePerTurn);

    public override void Deliver(Battle battle)
    {
    }
}

public sealed class BattleCommandExecuter
{
    public List<BattleCommand> Commands { get; } = [];

    public void AddCommand(BattleCommand command) => Commands.Add(command);

    /// <summary>The player's side first. A paused clock keeps the commands until their frame comes.</summary>
    public void Process(Battle battle)
    {
        if (Commands.Count == 0)
            return;
        ProcessCommand(battle, GroupTag.Group01);
        ProcessCommand(battle, GroupTag.Group02);
        for (var i = Commands.Count - 1; i >= 0; i--)
            if (Commands[i].ExecuteFrame == battle.CurrentFrame)
                Commands.RemoveAt(i);
    }

    public void ProcessCommand(Battle battle, GroupTag teamSide)
    {
        for (var i = 0; i < Commands.Count; i++)
            if (Commands[i].ExecuterTag == teamSide && Commands[i].ExecuteFrame == battle.CurrentFrame)
                Commands[i].Execute(battle);
    }
}
