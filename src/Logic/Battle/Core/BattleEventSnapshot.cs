/*
 * Holds the records of one logic frame in a collection for each kind, and defines the store that
 * finds such snapshots by frame number. BattleEventBroker makes a snapshot, fills it through the
 * Add methods while the frame is open and then stores it for the presentation to read. Lists keep
 * the order of arrival, except for action changes, which AddActionChange filters and places
 * itself. Hits and resists are sets, and of damage updates just the latest is held.
 */
using System.Collections.ObjectModel;

namespace Zorv.Battles;

/// <summary>
/// What happened in one logic frame, for the presentation. A collection is absent until the frame's first record of its kind.
/// </summary>
public sealed class BattleEventSnapshot
{
    /// <summary>
    /// Serves as the key in EventSnapshotCollection, so it must be set before storing and left
    /// alone while the snapshot is stored.
    /// </summary>
    public int Frame { get; internal set; }

    /// <summary>Nothing happened.</summary>
    public bool IsQuiet { get; internal set; } = true;

    /// <summary>
    /// The Add methods create a collection together with its first record, so test for null; an
    /// empty one doesn't come from them.
    /// </summary>
    public List<BattleEntitySpawnedEventArgs>? BattleEntitySpawnedSnapshots { get; private set; }
    public List<BattleEntityRemovedEventArgs>? BattleEntityRemovedSnapshots { get; private set; }
    public List<EffectAreaSpawnedEventArgs>? EffectAreaSpawnedSnapshots { get; private set; }
    public List<ObstacleEventArgs>? ObstacleDestroySnapshots { get; private set; }
    public List<ObstacleEventArgs>? ObstacleStateChangeSnapshots { get; private set; }
    public List<BattleItemActivatedEventArgs>? BattleItemActivatedSnapshots { get; private set; }
    public List<BattleItemEffectEventArgs>? BattleItemEffectedSnapshots { get; private set; }
    public List<BattleItemRecognitionEventArgs>? BattleItemRecognizedSnapshots { get; private set; }
    /// <summary>
    /// As a set it keeps equal records once, by whatever equality the event data defines, and
    /// promises no order of enumeration. The same holds for StatusResistSnapshots.
    /// </summary>
    public HashSet<LogicEffectHitEventArgs>? LogicEffectHitSnapshots { get; private set; }
    public HashSet<StatusResistEventArgs>? StatusResistSnapshots { get; private set; }
    public List<CharacterFormConvertedEventArgs>? CharacterFormConversionSnapshots { get; private set; }
    public List<BeamEventArgs>? BeamSpawnedSnapshots { get; private set; }
    public List<AuraEventArgs>? AuraSpawnedSnapshots { get; private set; }
    public List<NormalAttackSpawnedEventArgs>? NormalAttackSpawnedSnapshots { get; private set; }
    public List<NormalAttackHitEventArgs>? NormalAttackHitSnapshots { get; private set; }
    public List<ProjectileSpawnedEventArgs>? ProjectileSpawnedSnapshots { get; private set; }
    public List<ProjectileCollidedEventArgs>? ProjectileCollidedSnapshots { get; private set; }
    public List<BeamEventArgs>? BeamCollidedSnapshots { get; private set; }
    public List<SkillEntityRemovedEventArgs>? SkillEntityRemovedSnapshots { get; private set; }
    public List<DotEventArgs>? DotAttachedSnapshots { get; private set; }
    public List<DotEventArgs>? DotRemovedSnapshots { get; private set; }
    /// <summary>
    /// Not in plain order of arrival: see AddActionChange for which records are dropped and where
    /// the others go.
    /// </summary>
    public List<ActionChangedEventArgs>? ActionChangeSnapshots { get; private set; }
    public List<ActionChangedEventArgs>? ActionInterruptedSnapshots { get; private set; }
    public List<CharacterInteractWithTSSEventArgs>? TssInteractionSnapshots { get; private set; }
    public List<AttackEventArgs>? AttackResultSnapshots { get; private set; }
    public List<LifeGainEventArgs>? LifeGainSnapshots { get; private set; }
    public List<LogicEffectImmuneEventArgs>? LogicEffectImmuneSnapshots { get; private set; }
    public List<KillEventArgs>? KillSnapshots { get; private set; }
    public List<StatusAddedEventArgs>? StatusAddedSnapshots { get; private set; }
    public List<StatusRemovedEventArgs>? StatusRemovedSnapshots { get; private set; }
    public List<CharacterGroundNodeChangedEventArgs>? GroundNodeChangeSnapshots { get; private set; }
    public List<SkillCardEventArgs>? SkillCardSnapshots { get; private set; }
    public List<PassiveTriggeredEventArgs>? PassiveTriggeredSnapshots { get; private set; }
    public List<SupportSkillEventArgs>? SupportActorChangeSnapshots { get; private set; }
    public List<CharacterPhaseChangedEventArgs>? CharacterPhaseChangedSnapshots { get; private set; }

    /// <summary>The last one of the frame.</summary>
    public DamageUpdatedEventArgs? DamageUpdatedSnapshot { get; set; }

    /// <summary>
    /// Stays false unless the broker's WriteAskContinue is called while the frame is open.
    /// </summary>
    public bool AskContinue { get; set; }

    /// <summary>
    /// The overload, and with it the collection, follows from the argument's declared type. A new
    /// kind of event needs its own type or its own method name.
    /// </summary>
    public void Add(BattleEntitySpawnedEventArgs e) => (BattleEntitySpawnedSnapshots ??= []).Add(e);
    public void Add(BattleEntityRemovedEventArgs e) => (BattleEntityRemovedSnapshots ??= []).Add(e);
    public void Add(EffectAreaSpawnedEventArgs e) => (EffectAreaSpawnedSnapshots ??= []).Add(e);
    /// <summary>
    /// Destruction and state change share ObstacleEventArgs, so an Add overload could not tell
    /// which list is meant.
    /// </summary>
    public void AddObstacleDestroy(ObstacleEventArgs e) => (ObstacleDestroySnapshots ??= []).Add(e);
    public void AddObstacleStateChange(ObstacleEventArgs e) => (ObstacleStateChangeSnapshots ??= []).Add(e);
    public void Add(BattleItemActivatedEventArgs e) => (BattleItemActivatedSnapshots ??= []).Add(e);
    public void Add(BattleItemEffectEventArgs e) => (BattleItemEffectedSnapshots ??= []).Add(e);
    public void Add(BattleItemRecognitionEventArgs e) => (BattleItemRecognizedSnapshots ??= []).Add(e);
    /// <summary>
    /// A record equal to one already in the set is dropped silently, as the result of the set's Add
    /// is ignored.
    /// </summary>
    public void Add(LogicEffectHitEventArgs e) => (LogicEffectHitSnapshots ??= []).Add(e);
    public void Add(StatusResistEventArgs e) => (StatusResistSnapshots ??= []).Add(e);
    public void Add(CharacterFormConvertedEventArgs e) => (CharacterFormConversionSnapshots ??= []).Add(e);
    /// <summary>
    /// Beam spawns and beam collisions share BeamEventArgs; mixing up the two methods would still
    /// compile but file the record under the wrong event.
    /// </summary>
    public void AddBeamSpawned(BeamEventArgs e) => (BeamSpawnedSnapshots ??= []).Add(e);
    public void AddAuraSpawned(AuraEventArgs e) => (AuraSpawnedSnapshots ??= []).Add(e);
    public void Add(NormalAttackSpawnedEventArgs e) => (NormalAttackSpawnedSnapshots ??= []).Add(e);
    public void Add(NormalAttackHitEventArgs e) => (NormalAttackHitSnapshots ??= []).Add(e);
    public void Add(ProjectileSpawnedEventArgs e) => (ProjectileSpawnedSnapshots ??= []).Add(e);
    public void Add(ProjectileCollidedEventArgs e) => (ProjectileCollidedSnapshots ??= []).Add(e);
    public void AddBeamCollided(BeamEventArgs e) => (BeamCollidedSnapshots ??= []).Add(e);
    public void Add(SkillEntityRemovedEventArgs e) => (SkillEntityRemovedSnapshots ??= []).Add(e);
    /// <summary>
    /// Attaching and removing share DotEventArgs too, so the caller's choice of method is the only
    /// thing that separates them.
    /// </summary>
    public void AddDotAttach(DotEventArgs e) => (DotAttachedSnapshots ??= []).Add(e);
    public void AddDotRemove(DotEventArgs e) => (DotRemovedSnapshots ??= []).Add(e);
    /// <summary>
    /// Interruptions are neither checked for duplicates nor reordered, unlike the changes in
    /// AddActionChange.
    /// </summary>
    public void AddActionInterrupt(ActionChangedEventArgs e) => (ActionInterruptedSnapshots ??= []).Add(e);
    public void Add(CharacterInteractWithTSSEventArgs e) => (TssInteractionSnapshots ??= []).Add(e);
    public void Add(AttackEventArgs e) => (AttackResultSnapshots ??= []).Add(e);
    public void Add(LifeGainEventArgs e) => (LifeGainSnapshots ??= []).Add(e);
    public void Add(LogicEffectImmuneEventArgs e) => (LogicEffectImmuneSnapshots ??= []).Add(e);
    public void Add(KillEventArgs e) => (KillSnapshots ??= []).Add(e);
    public void Add(StatusAddedEventArgs e) => (StatusAddedSnapshots ??= []).Add(e);
    public void Add(StatusRemovedEventArgs e) => (StatusRemovedSnapshots ??= []).Add(e);
    public void Add(CharacterGroundNodeChangedEventArgs e) => (GroundNodeChangeSnapshots ??= []).Add(e);
    public void Add(SkillCardEventArgs e) => (SkillCardSnapshots ??= []).Add(e);
    public void Add(PassiveTriggeredEventArgs e) => (PassiveTriggeredSnapshots ??= []).Add(e);
    public void Add(SupportSkillEventArgs e) => (SupportActorChangeSnapshots ??= []).Add(e);
    public void Add(CharacterPhaseChangedEventArgs e) => (CharacterPhaseChangedSnapshots ??= []).Add(e);
    /// <summary>
    /// Assigns instead of appending: after two updates in one frame only the second is left.
    /// </summary>
    public void Add(DamageUpdatedEventArgs e) => DamageUpdatedSnapshot = e;

    /// <summary>Records that end an entity's acting stay behind all others of the frame, in their own order.</summary>
    public void AddActionChange(ActionChangedEventArgs e)
    {
        var changes = ActionChangeSnapshots ??= [];
        // Starts at the end, meaning "append". While it still equals the count, no ending record
        // has been found, and the loop relies on that to stop at the first one.
        var place = changes.Count;
        for (var i = 0; i < changes.Count; i++)
        {
            var other = changes[i];
            // The whole list is compared, not just the last record: if an entity's changes come as
            // A, B and A again, the second A is dropped. The same behaviour in another ActionState
            // counts as a new record.
            if (other.ActionState == e.ActionState && other.EntityId == e.EntityId && other.Behavior == e.Behavior)
                return;
            // Only the first ending record sets the place. The loop still runs on, because a
            // duplicate may stand further back and must prevent the insertion.
            if (place == changes.Count && other.Behavior is BehaviorType.Dead or BehaviorType.Retreat or BehaviorType.GroggyDead)
                place = i;
        }
        // With a move at 0 and a death at 1, a new attack gets place 1 and the death shifts to 2.
        // Without an ending record the place is the count, which appends.
        changes.Insert(place, e);
    }
}

/// <summary>Snapshots by frame, in the order in which they were stored.</summary>
public sealed class EventSnapshotCollection : KeyedCollection<int, BattleEventSnapshot>
{
    /// <summary>
    /// The base collection calls this when an item is stored and remembers the key, so a later
    /// change of Frame would not be noticed by lookups.
    /// </summary>
    protected override int GetKeyForItem(BattleEventSnapshot item)
    {
        ArgumentNullException.ThrowIfNull(item);
        return item.Frame;
    }
}
