/*
 * Holds the concrete orders that change a running battle from outside: damage, kills, reloading,
 * revival, and the shared figures of a raid. The executer calls Execute in the frame an order is
 * due, and orders that name their target by group, index or id look it up only then, doing nothing
 * if it isn't found. Those built on the generic base class also supply SamePayload and
 * PayloadHash, which must agree, since equal orders need equal hashes. The others compare by tag
 * and frames alone.
 */
namespace Zorv.Battles;

/// <summary>Damage dealt to the target outside this battle.</summary>
public sealed class ApplyTargetDamageCommand(GroupTag executer, long damage, BattleEntity? target) : BattleCommand(executer)
{
    public long Damage { get; } = damage;

    public BattleEntity? TargetEntity { get; } = target;

    /// <summary>
    /// The order holds the entity itself, so nothing is looked up here; a null target makes it do
    /// nothing.
    /// </summary>
    public override void Execute(Battle battle) => TargetEntity?.ApplyDamage(Damage, null!, FontType.Damage);
}

/// <summary>
/// Deals each living member of the target group its full MaxHitPoint, however much it has left.
/// </summary>
public sealed class KillAllCommand(GroupTag executer, GroupTag target) : BattleCommand(executer)
{
    public GroupTag TargetGroup { get; } = target;

    public override void Execute(Battle battle)
    {
        // A tag that belongs to neither side gives null, and the order lapses.
        if (battle.FindGroup(TargetGroup) is not CharacterGroup group)
            return;
        // The dead leave the list.
        foreach (var character in group.AliveCharacters.ToArray())
            character.ApplyDamage(character.MaxHitPoint, null!, FontType.Damage);
    }
}

public sealed class KillTargetCommand(GroupTag tag, GroupTag target, int index) : BattleCommand(tag)
{
    public GroupTag TargetGroup { get; } = target;

    public int TargetIndex { get; } = index;

    public override void Execute(Battle battle)
    {
        // An unknown group and an index without a character both end as null here.
        if (battle.FindGroup(TargetGroup)?.FindCharacter(TargetIndex) is Character character)
            character.ApplyDamage(character.MaxHitPoint, null!, FontType.Damage);
    }
}

public sealed class ReloadAllCommand(GroupTag owner, GroupTag target) : BattleCommand(owner)
{
    public GroupTag TargetGroup { get; } = target;

    public override void Execute(Battle battle) => battle.Debug_ReloadAll(TargetGroup);
}

public sealed class ReviveCommand(GroupTag teamSide, EntityId target) : BattleCommand<ReviveCommand>(teamSide)
{
    public EntityId TargetId { get; } = target;

    protected override int PayloadHash => TargetId.GetHashCode();

    /// <summary>A dead character rises with the end of that status; left in place, it would keep her from acting.</summary>
    public override void Execute(Battle battle)
    {
        // Null for an invalid id as well as for one that neither side knows.
        if (battle.FindCharacter(TargetId) is not Character character)
            return;
        if (character.HasStatus(HeroStatus.Dead))
            character.RemoveStatus(HeroStatus.Dead);
        else
            character.Revive();
    }

    protected override bool SamePayload(ReviveCommand other) => TargetId == other.TargetId;
}

/// <summary>Carries which entity should aim at which. No rule of the battle follows such an order.</summary>
public sealed class TargetingCommand : BattleCommand<TargetingCommand>
{
    private readonly Dictionary<EntityId, EntityId> targetTable;

    public TargetingCommand() : this(GroupTag.Group01, new Dictionary<EntityId, EntityId>(), 0)
    {
    }

    public TargetingCommand(GroupTag tag, IDictionary<EntityId, EntityId> table, int duration) : base(tag)
    {
        // A copy, so later changes to the caller's table reach neither the order nor its hash.
        // EntityIdComparer decides which ids are the same key, and a null table throws.
        targetTable = new Dictionary<EntityId, EntityId>(table, new EntityIdComparer());
        Duration = duration;
    }

    public IReadOnlyDictionary<EntityId, EntityId> SourceTargetTable => targetTable;

    public int Duration { get; }

    protected override int PayloadHash
    {
        get
        {
            var hash = 0;
            // XOR makes the result independent of the order of enumeration, so tables filled in a
            // different order hash alike. An empty table gives 0.
            foreach (var (source, target) in targetTable)
                hash ^= Hash397.Of(source.UniqueId).And(target.UniqueId);
            return hash;
        }
    }

    public override void Execute(Battle battle)
    {
    }

    /// <summary>
    /// Only the tables are compared: orders that differ in Duration alone are equal, and
    /// PayloadHash leaves Duration out as well.
    /// </summary>
    protected override bool SamePayload(TargetingCommand other) =>
        EnumerableService.AreEqual(targetTable, (IDictionary<EntityId, EntityId>)other.targetTable);
}

/// <summary>What the other members of a shared raid have dealt so far.</summary>
public sealed class UpdateRaidDamageCommand : BattleCommand<UpdateRaidDamageCommand>
{
    private readonly List<RaidMemberDescription>? raidMember;

    public UpdateRaidDamageCommand() : this(GroupTag.Group01, null)
    {
    }

    /// <summary>
    /// Null and empty stay distinct: null makes Execute do nothing, while an empty list is still
    /// handed to SyncDamage. The list is copied, so the caller may go on changing its own.
    /// </summary>
    public UpdateRaidDamageCommand(GroupTag tag, IEnumerable<RaidMemberDescription>? members) : base(tag) =>
        raidMember = members is null ? null : [.. members];

    public IReadOnlyList<RaidMemberDescription>? RaidMember => raidMember;

    protected override int PayloadHash
    {
        get
        {
            var hash = 0;
            // Null and an empty list both give 0, and XOR ignores the order of the members. An
            // equal hash is therefore no proof of equality; SamePayload decides.
            foreach (var member in raidMember ?? [])
                hash ^= member.GetHashCode();
            return hash;
        }
    }

    public override void Execute(Battle battle)
    {
        // In a battle of any other kind the order passes without effect.
        if (raidMember != null && battle is MultiRaidBattle raid)
            raid.SyncDamage(raidMember);
    }

    protected override bool SamePayload(UpdateRaidDamageCommand other) => EnumerableService.AreEqual(raidMember, other.raidMember);
}

public sealed class SyncRaidDebuffCommand(GroupTag tag, DebuffDescription debuff) : BattleCommand<SyncRaidDebuffCommand>(tag)
{
    /// <summary>
    /// Part of the hash, as the frames are: don't set it while the order is a key in a hashed
    /// collection, or it won't be found again.
    /// </summary>
    public DebuffDescription Debuff { get; set; } = debuff;

    protected override int PayloadHash => Debuff.GetHashCode();

    public override void Execute(Battle battle)
    {
        if (battle is MultiRaidBattle raid)
            raid.SyncDebuff(Debuff);
    }

    protected override bool SamePayload(SyncRaidDebuffCommand other) => Debuff == other.Debuff;
}

/// <summary>
/// Hands Gauge to the raid as it is, with no check of its range, and does nothing in other battles.
/// </summary>
public sealed class UpdateRaidGroggyGaugeCommand(GroupTag tag, long gauge) : BattleCommand<UpdateRaidGroggyGaugeCommand>(tag)
{
    public long Gauge { get; set; } = gauge;

    protected override int PayloadHash => Gauge.GetHashCode();

    public override void Execute(Battle battle)
    {
        if (battle is MultiRaidBattle raid)
            raid.SyncGroggy(Gauge);
    }

    protected override bool SamePayload(UpdateRaidGroggyGaugeCommand other) => Gauge == other.Gauge;
}
