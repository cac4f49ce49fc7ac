/*
 * Collects the events of a running battle into one snapshot per recorded frame. The constructor
 * subscribes to the battle, its effect processor and the player's card manager; characters and
 * supporters are subscribed when they spawn and released when they are removed. A frame lasts from
 * BeginWrite to EndWrite: handlers reach the open snapshot through Written, which makes it on
 * demand, and EndWrite stores it under its frame number. A reader takes it with PopSnapshot and
 * may hand it back through Recycle. Events raised while no frame is open leave no record.
 */
namespace Zorv.Battles;

/// <summary>
/// Writes what the battle announces into one snapshot per logic frame. The presentation takes it from here; the simulation never reads it.
/// </summary>
public sealed class BattleEventBroker
{
    /// <summary>
    /// Stays null in an open frame until something is recorded, which is how EndWrite knows that
    /// the frame was quiet.
    /// </summary>
    private BattleEventSnapshot? currentSnapshot;
    /// <summary>
    /// Holds at most one returned quiet snapshot, so that uneventful frames need no new object each
    /// time.
    /// </summary>
    private BattleEventSnapshot? spare;
    /// <summary>
    /// Null means that no frame is open; Written then yields null and the handlers' `?.` calls do
    /// nothing.
    /// </summary>
    private int? writtenFrame;

    /// <summary>
    /// The battle's player group must already stand, because ListenEvent asks it for its card
    /// manager. A null battle is accepted and gives a broker without setting or subscriptions.
    /// </summary>
    public BattleEventBroker(Battle battle)
    {
        Setting = battle?.Setting;
        ListenEvent(battle);
    }

    public BattleSetting? Setting { get; private set; }

    public EventSnapshotCollection BattleSnapshot { get; } = [];

    /// <summary>Off in battles without a viewer: then no snapshots are made.</summary>
    public bool IsWriting { get; set; } = true;

    /// <summary>Made by the first listener of a frame that has something to write.</summary>
    private BattleEventSnapshot? Written =>
        currentSnapshot ??= writtenFrame is int frame ? new BattleEventSnapshot { Frame = frame, IsQuiet = false } : null;

    /// <summary>
    /// IsWriting is read only here, so switching it during a frame takes effect with the next one.
    /// A frame still open is abandoned together with its records.
    /// </summary>
    public void BeginWrite(int frame) => (currentSnapshot, writtenFrame) = (null, IsWriting ? frame : null);

    /// <summary>A frame's first snapshot stands: a second one of the same number is dropped.</summary>
    public void EndWrite()
    {
        // Reached when writing is off, or when EndWrite is called without a BeginWrite before it.
        if (writtenFrame is not int frame)
            return;
        // The collection throws on a duplicate key, hence the test. A frame without records is
        // stored too, so a reader can tell "nothing happened" from "not recorded".
        if (!BattleSnapshot.Contains(frame))
            BattleSnapshot.Add(currentSnapshot ?? Quiet(frame));
        currentSnapshot = null;
        writtenFrame = null;
    }

    /// <summary>
    /// IsQuiet stays true here, unlike in Written. The spare is cleared as it is taken, or one
    /// object could end up stored under two frames.
    /// </summary>
    private BattleEventSnapshot Quiet(int frame)
    {
        var snapshot = spare ?? new BattleEventSnapshot();
        spare = null;
        // Must be set before the snapshot is stored, because the collection takes its key from it.
        snapshot.Frame = frame;
        return snapshot;
    }

    /// <summary>
    /// Going through Written makes the request count as a record: a frame with nothing else in it
    /// is then no longer quiet. Outside an open frame the request is lost.
    /// </summary>
    public void WriteAskContinue()
    {
        if (Written is BattleEventSnapshot snapshot)
            snapshot.AskContinue = true;
    }

    public BattleEventSnapshot? FindSnapshot(int frame) => BattleSnapshot.TryGetValue(frame, out var snapshot) ? snapshot : null;

    /// <summary>
    /// Takes the snapshot out of the store, so a second call for the same frame returns null;
    /// FindSnapshot leaves it in place.
    /// </summary>
    public BattleEventSnapshot? PopSnapshot(int frame)
    {
        if (FindSnapshot(frame) is not BattleEventSnapshot snapshot)
            return null;
        BattleSnapshot.Remove(frame);
        return snapshot;
    }

    /// <summary>
    /// Gives back an applied snapshot. One in which nothing stands serves a later frame; others may still be referred to.
    /// </summary>
    public void Recycle(BattleEventSnapshot? snapshot)
    {
        // A quiet snapshot has no lists to empty, so setting its frame number is enough to use it
        // again. Pop it first: one still stored would get a new number under its old key.
        if (snapshot is { IsQuiet: true })
            spare = snapshot;
    }

    public bool Remove(int frame) => BattleSnapshot.Remove(frame);

    /// <summary>Forgets the given frame and all later ones.</summary>
    public void Rewind(int currentFrame)
    {
        for (var i = BattleSnapshot.Count - 1; i >= 0; i--)
            if (BattleSnapshot[i].Frame >= currentFrame)
                BattleSnapshot.RemoveAt(i);
    }

    /// <summary>
    /// Subscriptions and an open frame are left as they are, so recording can go on afterwards.
    /// </summary>
    public void Clear()
    {
        BattleSnapshot.Clear();
        Setting = null;
    }

    private void ListenEvent(Battle? battle)
    {
        if (battle is null)
            return;
        var effects = battle.LogicEffectProcessor;
        // Each handler reads Written when the event is raised, not when it is subscribed, so one
        // subscription serves all frames. The type of the event data picks the Add overload.
        effects.AttackProcessed += (_, e) => Written?.Add(e);
        effects.LifeGain += (_, e) => Written?.Add(e);
        effects.LogicEffectImmune += (_, e) => Written?.Add(e);
        effects.LogicEffectHit += (_, e) => Written?.Add(e);
        // Spawn and removal get methods of their own because they also attach and detach the
        // entity's handlers.
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        battle.BattleEntityRemoved += Battle_BattleEntityRemoved;
        battle.EffectAreaSpawned += (_, e) => Written?.Add(e);
        battle.BattleItemActivated += (_, e) => Written?.Add(e);
        battle.BattleItemEffected += (_, e) => Written?.Add(e);
        battle.BattleItemRecognized += (_, e) => Written?.Add(e);
        battle.CharacterPhaseChanged += (_, e) => Written?.Add(e);
        battle.CharacterFormConversion += (_, e) => Written?.Add(e);
        battle.CharacterInteractWithTSS += (_, e) => Written?.Add(e);
        battle.NormalAttackSpawned += (_, e) => Written?.Add(e);
        battle.NormalAttackHit += (_, e) => Written?.Add(e);
        battle.ProjectileSpawned += (_, e) => Written?.Add(e);
        battle.ProjectileCollided += (_, e) => Written?.Add(e);
        // Beams, dots and obstacles use one data type for two kinds of event each, so the method
        // name has to tell them apart.
        battle.BeamSpawned += (_, e) => Written?.AddBeamSpawned(e);
        battle.BeamCollided += (_, e) => Written?.AddBeamCollided(e);
        battle.AuraSpawned += (_, e) => Written?.AddAuraSpawned(e);
        battle.SkillEntityRemoved += (_, e) => Written?.Add(e);
        battle.DotAbilityAttached += (_, e) => Written?.AddDotAttach(e);
        battle.DotAbilityRemoved += (_, e) => Written?.AddDotRemove(e);
        battle.CharacterDied += (_, e) => Written?.Add(e);
        battle.ObstacleDestroyed += (_, e) => Written?.AddObstacleDestroy(e);
        battle.ObstacleStateChanged += (_, e) => Written?.AddObstacleStateChange(e);
        // A missing manager, or one of another type, makes the construction fail here or at the
        // next line.
        var cards = (PlayerSkillCardManager)battle.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student)!;
        cards.SkillCardStateChanged += (_, e) => Written?.Add(e);
        // DamageUpdated is subscribed on these two kinds of battle alone; others get no damage
        // record from here.
        switch (battle)
        {
            case MultiRaidBattle raid:
                raid.DamageUpdated += (_, e) => Written?.Add(e);
                break;
            case SingleRaidBattle raid:
                raid.DamageUpdated += (_, e) => Written?.Add(e);
                break;
        }
    }

    /// <summary>A new entity is heard from its own record on, also while no snapshot is open.</summary>
    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        // An entity that is neither a character nor a supporter turns into null in both casts; it
        // gets its spawn record and nothing more.
        ListenHeroEvent(e.Entity as Character);
        ListenSupporterEvent(e.Entity as SupportActor);
        Written?.Add(e);
    }

    private void Battle_BattleEntityRemoved(object? sender, BattleEntityRemovedEventArgs e)
    {
        // Detaching comes first, but the removal itself is still recorded, as it comes from the
        // battle and not from the entity.
        UnlistenHeroEvent(e.Entity as Character);
        UnlistenSupporterEvent(e.Entity as SupportActor);
        Written?.Add(e);
    }

    private void ListenHeroEvent(Character? character)
    {
        if (character is null)
            return;
        // Every subscription here needs its counterpart in UnlistenHeroEvent, or a removed
        // character would go on writing records.
        character.ActionChanged += Character_ActionChanged;
        character.ActionInterrupted += Character_ActionInterrupted;
        character.StatusAdded += Character_StatusAdded;
        character.StatusRemoved += Character_StatusRemoved;
        character.GroundNodeChanged += Character_GroundNodeChanged;
        character.PassiveTriggered += BattleEntity_PassiveTriggered;
        character.StatusResisted += Character_StatusResisted;
    }

    private void UnlistenHeroEvent(Character? character)
    {
        if (character is null)
            return;
        // Detaching works because both sides name the same methods; a lambda written anew here
        // would not match the one attached.
        character.ActionChanged -= Character_ActionChanged;
        character.ActionInterrupted -= Character_ActionInterrupted;
        character.StatusAdded -= Character_StatusAdded;
        character.StatusRemoved -= Character_StatusRemoved;
        character.GroundNodeChanged -= Character_GroundNodeChanged;
        character.PassiveTriggered -= BattleEntity_PassiveTriggered;
        character.StatusResisted -= Character_StatusResisted;
    }

    private void ListenSupporterEvent(SupportActor? supporter)
    {
        if (supporter is null)
            return;
        supporter.StateChanged += Supporter_StateChanged;
        supporter.PassiveTriggered += BattleEntity_PassiveTriggered;
    }

    private void UnlistenSupporterEvent(SupportActor? supporter)
    {
        if (supporter is null)
            return;
        supporter.StateChanged -= Supporter_StateChanged;
        supporter.PassiveTriggered -= BattleEntity_PassiveTriggered;
    }

    /// <summary>
    /// Action changes are filtered and ordered by the snapshot, while interruptions, which carry
    /// the same data type, are simply appended.
    /// </summary>
    private void Character_ActionChanged(object? sender, ActionChangedEventArgs e) => Written?.AddActionChange(e);

    private void Character_ActionInterrupted(object? sender, ActionChangedEventArgs e) => Written?.AddActionInterrupt(e);

    private void Character_StatusAdded(object? sender, StatusAddedEventArgs e) => Written?.Add(e);

    private void Character_StatusRemoved(object? sender, StatusRemovedEventArgs e) => Written?.Add(e);

    private void Character_GroundNodeChanged(object? sender, CharacterGroundNodeChangedEventArgs e) => Written?.Add(e);

    private void BattleEntity_PassiveTriggered(object? sender, PassiveTriggeredEventArgs e) => Written?.Add(e);

    private void Character_StatusResisted(object? sender, StatusResistEventArgs e) => Written?.Add(e);

    private void Supporter_StateChanged(object? sender, SupportSkillEventArgs e) => Written?.Add(e);
}
