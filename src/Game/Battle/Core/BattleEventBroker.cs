/*
 * Collects battle events frame by frame for later pickup by frame number. The constructor
 * subscribes to the battle, its effect processor and the player's card manager; characters and
 * supporters are subscribed when they spawn and released when they are removed. BeginWrite opens a
 * snapshot, the handlers add to it, and EndWrite stores it in BattleSnapshot. An event raised
 * outside that pair is not recorded. Readers then look a frame up, pop it or remove it, and Rewind
 * makes room for frames to be written again.
 */
namespace Zorv.Battles;

/// Writes what the battle announces into one snapshot per logic frame. The presentation takes it from here; the simulation never reads it.
public sealed class BattleEventBroker
{
    /// <summary>
    /// Null whenever no frame is being written. The handlers go through `?.`, so an event at such a
    /// time is dropped without an error.
    /// </summary>
    private BattleEventSnapshot? currentSnapshot;

    /// <summary>
    /// The battle modes call this from their own constructors, after the base constructor has built
    /// the groups; ListenEvent needs PlayerGroup and LogicEffectProcessor by then. A null battle
    /// gives a broker that hears nothing and has no Setting.
    /// </summary>
    public BattleEventBroker(Battle battle)
    {
        Setting = battle?.Setting;
        ListenEvent(battle);
    }

    public BattleSetting? Setting { get; private set; }

    /// <summary>
    /// Searched by frame number in the lookups and walked by position in Rewind.
    /// </summary>
    public EventSnapshotCollection BattleSnapshot { get; } = [];

    /// <summary>
    /// Replaces a snapshot that is still open without storing it: BeginWrite(5) followed by
    /// BeginWrite(6) loses frame 5.
    /// </summary>
    public void BeginWrite(int frame) => currentSnapshot = new BattleEventSnapshot(frame);

    /// A frame's first snapshot stands: a second one of the same number is dropped.
    public void EndWrite()
    {
        // If frame 40 is stored already, a new 40 is thrown away here. To write a frame anew, call
        // Rewind(40) first.
        if (currentSnapshot is { } snapshot && !BattleSnapshot.Contains(snapshot.Frame))
            BattleSnapshot.Add(snapshot);
        // Closes the frame whether or not it was stored, so a second EndWrite does nothing.
        currentSnapshot = null;
    }

    public void WriteAskContinue()
    {
        if (currentSnapshot is { } snapshot)
            snapshot.AskContinue = true;
    }

    /// <summary>
    /// Leaves the snapshot in place. A frame still being written isn't found until EndWrite has
    /// stored it.
    /// </summary>
    public BattleEventSnapshot? FindSnapshot(int frame) => BattleSnapshot.TryGetValue(frame, out var snapshot) ? snapshot : null;

    /// <summary>
    /// Hands a frame out once: the snapshot leaves the collection, and a second call for the same
    /// frame returns null unless it was written again.
    /// </summary>
    public BattleEventSnapshot? PopSnapshot(int frame)
    {
        if (FindSnapshot(frame) is not { } snapshot)
            return null;
        BattleSnapshot.Remove(frame);
        return snapshot;
    }

    public bool Remove(int frame) => BattleSnapshot.Remove(frame);

    /// Forgets the given frame and all later ones.
    public void Rewind(int currentFrame)
    {
        // Goes backwards because RemoveAt shifts the items behind it. With frames 8, 9 and 10,
        // Rewind(9) removes 10, then 9, and keeps 8. The snapshot being written is not touched.
        for (var i = BattleSnapshot.Count - 1; i >= 0; i--)
            if (BattleSnapshot[i].Frame >= currentFrame)
                BattleSnapshot.RemoveAt(i);
    }

    /// <summary>
    /// Drops the stored frames and the setting, but leaves the subscriptions and an open snapshot
    /// as they are.
    /// </summary>
    public void Clear()
    {
        BattleSnapshot.Clear();
        Setting = null;
    }

    /// <summary>
    /// Meant to run once per broker: the lambdas can't be detached again, and a second call would
    /// record each event twice.
    /// </summary>
    private void ListenEvent(Battle? battle)
    {
        if (battle is null)
            return;
        var effects = battle.LogicEffectProcessor;
        effects.AttackProcessed += (_, e) => currentSnapshot?.Add(e);
        effects.LifeGain += (_, e) => currentSnapshot?.Add(e);
        effects.LogicEffectImmune += (_, e) => currentSnapshot?.Add(e);
        effects.LogicEffectHit += (_, e) => currentSnapshot?.Add(e);
        // Spawn and removal have methods of their own because they also attach and detach the
        // entity's handlers.
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        battle.BattleEntityRemoved += Battle_BattleEntityRemoved;
        battle.EffectAreaSpawned += (_, e) => currentSnapshot?.Add(e);
        battle.BattleItemActivated += (_, e) => currentSnapshot?.Add(e);
        battle.BattleItemEffected += (_, e) => currentSnapshot?.Add(e);
        battle.BattleItemRecognized += (_, e) => currentSnapshot?.Add(e);
        battle.CharacterPhaseChanged += (_, e) => currentSnapshot?.Add(e);
        battle.CharacterFormConversion += (_, e) => currentSnapshot?.Add(e);
        battle.CharacterInteractWithTSS += (_, e) => currentSnapshot?.Add(e);
        battle.NormalAttackSpawned += (_, e) => currentSnapshot?.Add(e);
        battle.NormalAttackHit += (_, e) => currentSnapshot?.Add(e);
        battle.ProjectileSpawned += (_, e) => currentSnapshot?.Add(e);
        battle.ProjectileCollided += (_, e) => currentSnapshot?.Add(e);
        // Beams, auras, dots and obstacles go in by named methods, which tell the snapshot whether
        // the thing began, struck or ended where the args alone don't.
        battle.BeamSpawned += (_, e) => currentSnapshot?.AddBeamSpawned(e);
        battle.BeamCollided += (_, e) => currentSnapshot?.AddBeamCollided(e);
        battle.AuraSpawned += (_, e) => currentSnapshot?.AddAuraSpawned(e);
        battle.SkillEntityRemoved += (_, e) => currentSnapshot?.Add(e);
        battle.DotAbilityAttached += (_, e) => currentSnapshot?.AddDotAttach(e);
        battle.DotAbilityRemoved += (_, e) => currentSnapshot?.AddDotRemove(e);
        battle.CharacterDied += (_, e) => currentSnapshot?.Add(e);
        battle.ObstacleDestroyed += (_, e) => currentSnapshot?.AddObstacleDestroy(e);
        battle.ObstacleStateChanged += (_, e) => currentSnapshot?.AddObstacleStateChange(e);
        // The player's group must already hold a PlayerSkillCardManager for students, or
        // construction fails here. The enemy group's manager is not subscribed, not even in an
        // arena battle.
        var cards = (PlayerSkillCardManager)battle.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student)!;
        cards.SkillCardStateChanged += (_, e) => currentSnapshot?.Add(e);
        // DamageUpdated is declared by the two raid types separately, so each needs its own case;
        // for other battles nothing is added.
        switch (battle)
        {
            case MultiRaidBattle raid:
                raid.DamageUpdated += (_, e) => currentSnapshot?.Add(e);
                break;
            case SingleRaidBattle raid:
                raid.DamageUpdated += (_, e) => currentSnapshot?.Add(e);
                break;
        }
    }

    /// A new entity is heard from its own record on, also while no snapshot is open.
    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        // `as` yields null for an entity of another type, and the Listen methods return on null,
        // so both can be called for whatever spawned.
        ListenHeroEvent(e.Entity as Character);
        ListenSupporterEvent(e.Entity as SupportActor);
        currentSnapshot?.Add(e);
    }

    /// <summary>
    /// Detaches first, then records the removal. Without this, a removed entity could still write
    /// into later frames and would keep a reference to the broker.
    /// </summary>
    private void Battle_BattleEntityRemoved(object? sender, BattleEntityRemovedEventArgs e)
    {
        UnlistenHeroEvent(e.Entity as Character);
        UnlistenSupporterEvent(e.Entity as SupportActor);
        currentSnapshot?.Add(e);
    }

    /// <summary>
    /// Must stay the mirror image of UnlistenHeroEvent: an event added here needs its `-=` there.
    /// </summary>
    private void ListenHeroEvent(Character? character)
    {
        if (character is null)
            return;
        character.ActionChanged += Character_ActionChanged;
        character.ActionInterrupted += Character_ActionInterrupted;
        character.StatusAdded += Character_StatusAdded;
        character.StatusRemoved += Character_StatusRemoved;
        character.GroundNodeChanged += Character_GroundNodeChanged;
        character.PassiveTriggered += BattleEntity_PassiveTriggered;
        character.StatusResisted += Character_StatusResisted;
    }

    /// <summary>
    /// `-=` finds a handler by its method and target, which is why the entity handlers are named
    /// methods and not lambdas.
    /// </summary>
    private void UnlistenHeroEvent(Character? character)
    {
        if (character is null)
            return;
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
    /// Change and interruption share one args type, so Add couldn't tell them apart; each has its
    /// own method on the snapshot.
    /// </summary>
    private void Character_ActionChanged(object? sender, ActionChangedEventArgs e) => currentSnapshot?.AddActionChange(e);

    private void Character_ActionInterrupted(object? sender, ActionChangedEventArgs e) => currentSnapshot?.AddActionInterrupt(e);

    private void Character_StatusAdded(object? sender, StatusAddedEventArgs e) => currentSnapshot?.Add(e);

    private void Character_StatusRemoved(object? sender, StatusRemovedEventArgs e) => currentSnapshot?.Add(e);

    private void Character_GroundNodeChanged(object? sender, CharacterGroundNodeChangedEventArgs e) => currentSnapshot?.Add(e);

    /// <summary>
    /// Serves characters and supporters alike, since both raise PassiveTriggered with the same
    /// args.
    /// </summary>
    private void BattleEntity_PassiveTriggered(object? sender, PassiveTriggeredEventArgs e) => currentSnapshot?.Add(e);

    private void Character_StatusResisted(object? sender, StatusResistEventArgs e) => currentSnapshot?.Add(e);

    private void Supporter_StateChanged(object? sender, SupportSkillEventArgs e) => currentSnapshot?.Add(e);
}
