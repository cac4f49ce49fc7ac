/*
 * Carries changes into a battle as objects that can be queued, compared and run at a fixed frame.
 * A command enters a BattleCommandQueue, LocalCommandQueue.Deliver gives it its frame and hands it
 * to the battle's BattleCommandExecuter, and Process runs it when the battle reaches that frame.
 * Deliver must therefore come before the Process call of the frame in question. Commands look up
 * their targets when they execute or hold the entity itself, and do nothing when the target is
 * missing.
 */
namespace Zorv.Battles;

/// Something done to a battle from outside: it runs in the frame after the one in which it was issued.
public abstract class BattleCommand(GroupTag tag) : IEquatable<BattleCommand>
{
    public GroupTag ExecuterTag { get; } = tag;
    /// 0 until the battle stamps it.
    public int IssuedFrame { get; set; }
    /// <summary>
    /// Process matches this frame exactly, so it must be a frame that is still to be processed.
    /// </summary>
    public int ExecuteFrame { get; set; }

    /// What the command carries, for comparing two of a kind.
    protected virtual object? Payload => null;

    /// <summary>
    /// The exact type is compared, so once this returns true an override can cast the other command
    /// to its own type without a check. Payload goes through object.Equals, which compares boxed
    /// numbers by value.
    /// </summary>
    public virtual bool Equals(BattleCommand? other) => ReferenceEquals(this, other) || (other is not null && GetType() == other.GetType() && ExecuterTag == other.ExecuterTag
        && IssuedFrame == other.IssuedFrame && ExecuteFrame == other.ExecuteFrame && Equals(Payload, other.Payload));

    public override bool Equals(object? obj) => Equals(obj as BattleCommand);

    /// <summary>
    /// Leaves the payload out, which is allowed, as equal commands still get equal hashes. Both
    /// frames are settable and change the hash, so stamp a command before using it as a key.
    /// </summary>
    public override int GetHashCode() => HashFold.Of((int)ExecuterTag, IssuedFrame, ExecuteFrame);

    public abstract void Execute(Battle battle);
}

public sealed class ApplyTargetDamageCommand(GroupTag executer, long damage, BattleEntity? target) : BattleCommand(executer)
{
    public long Damage { get; } = damage;
    public BattleEntity? TargetEntity { get; } = target;

    public override void Execute(Battle battle) => TargetEntity?.ApplyDamage(Damage, null, FontType.Damage);
}

public sealed class KillAllCommand(GroupTag executer, GroupTag target) : BattleCommand(executer)
{
    public GroupTag TargetGroup { get; } = target;

    public override void Execute(Battle battle)
    {
        // Works on a copy, because a death may change AliveCharacters during the loop. A group
        // that is not found gives an empty array.
        foreach (var character in battle.FindGroup(TargetGroup)?.AliveCharacters.ToArray() ?? [])
            character.ApplyDamage(character.MaxHitPoint, null, FontType.Damage);
    }
}

public sealed class KillTargetCommand(GroupTag tag, GroupTag target, int index) : BattleCommand(tag)
{
    public GroupTag TargetGroup { get; } = target;
    public int TargetIndex { get; } = index;

    public override void Execute(Battle battle)
    {
        // The damage equals the character's full MaxHitPoint, whatever it has left. An unknown
        // group or index does nothing.
        if (battle.FindGroup(TargetGroup)?.FindCharacter(TargetIndex) is { } character)
            character.ApplyDamage(character.MaxHitPoint, null, FontType.Damage);
    }
}

public sealed class ReloadAllCommand(GroupTag owner, GroupTag target) : BattleCommand(owner)
{
    public GroupTag TargetGroup { get; } = target;

    public override void Execute(Battle battle) => battle.Debug_ReloadAll(TargetGroup);
}

public sealed class ReviveCommand(GroupTag teamSide, EntityId target) : BattleCommand(teamSide)
{
    /// <summary>
    /// Holds an id rather than the entity, so the character is looked up in the frame of execution.
    /// </summary>
    public EntityId TargetId { get; } = target;

    protected override object Payload => TargetId;

    public override void Execute(Battle battle) => battle.FindCharacter(TargetId)?.Revive();
}

/// Recorded and compared, but nothing in the battle answers it.
public sealed class TargetingCommand(GroupTag tag, IReadOnlyDictionary<EntityId, EntityId> table, int duration) : BattleCommand(tag)
{
    public TargetingCommand() : this(GroupTag.Group01, new Dictionary<EntityId, EntityId>(), 0)
    {
    }

    /// <summary>
    /// Copies the table, so later changes to the caller's dictionary do not reach the command.
    /// </summary>
    public Dictionary<EntityId, EntityId> SourceTargetTable { get; } = new(table, new EntityIdComparer());
    public int Duration { get; } = duration;

    /// <summary>
    /// The base comparison must come first: it rules out null and other types before the cast.
    /// </summary>
    public override bool Equals(BattleCommand? other) =>
        base.Equals(other) && EnumerableService.AreEqual(SourceTargetTable, ((TargetingCommand)other!).SourceTargetTable);

    public override void Execute(Battle battle)
    {
    }
}

public sealed class UpdateRaidDamageCommand(GroupTag tag, IEnumerable<RaidMemberDescription>? members) : BattleCommand(tag)
{
    public UpdateRaidDamageCommand() : this(GroupTag.Group01, null)
    {
    }

    /// <summary>
    /// A copy of the list given. Null stays null, and Execute then leaves the battle alone.
    /// </summary>
    public List<RaidMemberDescription>? RaidMember { get; } = members?.ToList();

    public override bool Equals(BattleCommand? other) => base.Equals(other) && EnumerableService.AreEqual(RaidMember, ((UpdateRaidDamageCommand)other!).RaidMember);

    public override void Execute(Battle battle)
    {
        if (RaidMember != null)
            (battle as MultiRaidBattle)?.SyncDamage(RaidMember);
    }
}

public sealed class SyncRaidDebuffCommand(GroupTag tag, DebuffDescription debuff) : BattleCommand(tag)
{
    public DebuffDescription Debuff { get; set; } = debuff;

    protected override object Payload => Debuff;

    /// <summary>
    /// In a battle that is not a MultiRaidBattle the cast gives null and the command has no effect.
    /// </summary>
    public override void Execute(Battle battle) => (battle as MultiRaidBattle)?.SyncDebuff(Debuff);
}

public sealed class UpdateRaidGroggyGaugeCommand(GroupTag tag, long gauge) : BattleCommand(tag)
{
    public long Gauge { get; set; } = gauge;

    protected override object Payload => Gauge;

    public override void Execute(Battle battle) => (battle as MultiRaidBattle)?.SyncGroggy(Gauge);
}

public abstract class BattleCommandQueue
{
    public Queue<BattleCommand> Queue { get; } = [];

    public void Enqueue(BattleCommand command) => Queue.Enqueue(command);

    public void Clear() => Queue.Clear();

    public abstract void Deliver(Battle battle);
}

public sealed class LocalCommandQueue : BattleCommandQueue
{
    public override void Deliver(Battle battle)
    {
        // Drains the queue in order of issue. A command issued in frame 120 gets ExecuteFrame 121.
        // Without a CommandExecuter it is still taken off the queue and is gone.
        while (Queue.TryDequeue(out var command))
        {
            command.ExecuteFrame = command.IssuedFrame + 1;
            battle.CommandExecuter?.AddCommand(command);
        }
    }
}

public sealed class BattleCommandExecuter
{
    public List<BattleCommand> Commands { get; } = [];

    public void AddCommand(BattleCommand command) => Commands.Add(command);

    /// The player's side first.
    public void Process(Battle battle)
    {
        if (Commands.Count == 0)
            return;
        ProcessCommand(battle, GroupTag.Group01);
        ProcessCommand(battle, GroupTag.Group02);
        // Removal waits until both sides have run, so the indices stay valid during the two
        // passes. Commands for later frames stay.
        Commands.RemoveAll(command => command.ExecuteFrame == battle.CurrentFrame);
    }

    public void ProcessCommand(Battle battle, GroupTag teamSide)
    {
        // The count is read once, so a command added by one being executed is not reached in this
        // pass, and adding it does not break the loop as it would a foreach.
        for (int i = 0, count = Commands.Count; i < count; i++)
            if (Commands[i].ExecuterTag == teamSide && Commands[i].ExecuteFrame == battle.CurrentFrame)
                Commands[i].Execute(battle);
    }
}
