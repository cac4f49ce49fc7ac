using System.Collections.ObjectModel;

namespace Zorv.Battles;

/// Everything that one frame told, for a screen to show. A list is absent until its first record comes.
public sealed class BattleEventSnapshot(int frame)
{
    public int Frame { get; } = frame;
    public List<BattleEntitySpawnedEventArgs>? BattleEntitySpawnedSnapshots { get; private set; }
    public List<BattleEntityRemovedEventArgs>? BattleEntityRemovedSnapshots { get; private set; }
    public List<EffectAreaSpawnedEventArgs>? EffectAreaSpawnedSnapshots { get; private set; }
    public List<ObstacleEventArgs>? ObstacleDestroySnapshots { get; private set; }
    public List<ObstacleEventArgs>? ObstacleStateChangeSnapshots { get; private set; }
    public List<BattleItemActivatedEventArgs>? BattleItemActivatedSnapshots { get; private set; }
    public List<BattleItemEffectEventArgs>? BattleItemEffectedSnapshots { get; private set; }
    public List<BattleItemRecognitionEventArgs>? BattleItemRecognizedSnapshots { get; private set; }
    public HashSet<LogicEffectHitEventArgs>? LogicEffectHitSnapshots { get; private set; }
    public List<StatusResistEventArgs>? StatusResistSnapshots { get; private set; }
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
    public DamageUpdatedEventArgs? DamageUpdatedSnapshot { get; set; }
    public bool AskContinue { get; set; }

    public void Add(BattleEntitySpawnedEventArgs args) => (BattleEntitySpawnedSnapshots ??= []).Add(args);
    public void Add(BattleEntityRemovedEventArgs args) => (BattleEntityRemovedSnapshots ??= []).Add(args);
    public void Add(EffectAreaSpawnedEventArgs args) => (EffectAreaSpawnedSnapshots ??= []).Add(args);
    public void AddObstacleDestroy(ObstacleEventArgs args) => (ObstacleDestroySnapshots ??= []).Add(args);
    public void AddObstacleStateChange(ObstacleEventArgs args) => (ObstacleStateChangeSnapshots ??= []).Add(args);
    public void Add(BattleItemActivatedEventArgs args) => (BattleItemActivatedSnapshots ??= []).Add(args);
    public void Add(BattleItemEffectEventArgs args) => (BattleItemEffectedSnapshots ??= []).Add(args);
    public void Add(BattleItemRecognitionEventArgs args) => (BattleItemRecognizedSnapshots ??= []).Add(args);
    public void Add(LogicEffectHitEventArgs args) => (LogicEffectHitSnapshots ??= []).Add(args);
    public void Add(StatusResistEventArgs args) => (StatusResistSnapshots ??= []).Add(args);
    public void Add(CharacterFormConvertedEventArgs args) => (CharacterFormConversionSnapshots ??= []).Add(args);
    public void AddBeamSpawned(BeamEventArgs args) => (BeamSpawnedSnapshots ??= []).Add(args);
    public void AddAuraSpawned(AuraEventArgs args) => (AuraSpawnedSnapshots ??= []).Add(args);
    public void Add(NormalAttackSpawnedEventArgs args) => (NormalAttackSpawnedSnapshots ??= []).Add(args);
    public void Add(NormalAttackHitEventArgs args) => (NormalAttackHitSnapshots ??= []).Add(args);
    public void Add(ProjectileSpawnedEventArgs args) => (ProjectileSpawnedSnapshots ??= []).Add(args);
    public void Add(ProjectileCollidedEventArgs args) => (ProjectileCollidedSnapshots ??= []).Add(args);
    public void AddBeamCollided(BeamEventArgs args) => (BeamCollidedSnapshots ??= []).Add(args);
    public void Add(SkillEntityRemovedEventArgs args) => (SkillEntityRemovedSnapshots ??= []).Add(args);
    public void AddDotAttach(DotEventArgs args) => (DotAttachedSnapshots ??= []).Add(args);
    public void AddDotRemove(DotEventArgs args) => (DotRemovedSnapshots ??= []).Add(args);
    public void AddActionInterrupt(ActionChangedEventArgs args) => (ActionInterruptedSnapshots ??= []).Add(args);
    public void Add(CharacterInteractWithTSSEventArgs args) => (TssInteractionSnapshots ??= []).Add(args);
    public void Add(AttackEventArgs args) => (AttackResultSnapshots ??= []).Add(args);
    public void Add(LifeGainEventArgs args) => (LifeGainSnapshots ??= []).Add(args);
    public void Add(LogicEffectImmuneEventArgs args) => (LogicEffectImmuneSnapshots ??= []).Add(args);
    public void Add(KillEventArgs args) => (KillSnapshots ??= []).Add(args);
    public void Add(StatusAddedEventArgs args) => (StatusAddedSnapshots ??= []).Add(args);
    public void Add(StatusRemovedEventArgs args) => (StatusRemovedSnapshots ??= []).Add(args);
    public void Add(CharacterGroundNodeChangedEventArgs args) => (GroundNodeChangeSnapshots ??= []).Add(args);
    public void Add(SkillCardEventArgs args) => (SkillCardSnapshots ??= []).Add(args);
    public void Add(PassiveTriggeredEventArgs args) => (PassiveTriggeredSnapshots ??= []).Add(args);
    public void Add(SupportSkillEventArgs args) => (SupportActorChangeSnapshots ??= []).Add(args);
    public void Add(CharacterPhaseChangedEventArgs args) => (CharacterPhaseChangedSnapshots ??= []).Add(args);

    /// The changes that end an entity's acting stay behind the others.
    public void AddActionChange(ActionChangedEventArgs args)
    {
        var changes = ActionChangeSnapshots ??= [];
        if (changes.Exists(old => old.ActionState == args.ActionState && old.EntityId == args.EntityId && old.Behavior == args.Behavior))
            return;
        var end = changes.FindIndex(old => old.Behavior is BehaviorType.Dead or BehaviorType.Retreat or BehaviorType.GroggyDead);
        changes.Insert(end < 0 ? changes.Count : end, args);
    }
}

public sealed class EventSnapshotCollection : KeyedCollection<int, BattleEventSnapshot>
{
    protected override int GetKeyForItem(BattleEventSnapshot item) => (item ?? throw new ArgumentNullException(nameof(item))).Frame;
}

/// Gathers each frame's events for a screen. Without one, nobody takes the snapshots: then the battle goes without a broker.
public sealed class BattleEventBroker
{
    private BattleEventSnapshot? current;

    public BattleEventBroker(Battle battle)
    {
        Setting = battle.Setting;
        ListenEvent(battle);
    }

    public BattleSetting? Setting { get; private set; }
    public EventSnapshotCollection BattleSnapshot { get; } = [];

    public void BeginWrite(int frame) => current = new BattleEventSnapshot(frame);

    /// The first snapshot of a frame stands.
    public void EndWrite()
    {
        if (current != null && !BattleSnapshot.Contains(current.Frame))
            BattleSnapshot.Add(current);
        current = null;
    }

    public void WriteAskContinue()
    {
        if (current != null)
            current.AskContinue = true;
    }

    public BattleEventSnapshot? FindSnapshot(int frame) => BattleSnapshot.TryGetValue(frame, out var snapshot) ? snapshot : null;

    public BattleEventSnapshot? PopSnapshot(int frame)
    {
        var snapshot = FindSnapshot(frame);
        BattleSnapshot.Remove(frame);
        return snapshot;
    }

    public bool Remove(int frame) => BattleSnapshot.Remove(frame);

    public void Rewind(int currentFrame)
    {
        foreach (var frame in BattleSnapshot.Select(snapshot => snapshot.Frame).Where(frame => frame >= currentFrame).ToArray())
            BattleSnapshot.Remove(frame);
    }

    public void Clear()
    {
        BattleSnapshot.Clear();
        Setting = null;
    }

    private void ListenEvent(Battle battle)
    {
        var processor = battle.LogicEffectProcessor;
        processor.AttackProcessed += (_, args) => current?.Add(args);
        processor.LifeGain += (_, args) => current?.Add(args);
        processor.LogicEffectImmune += (_, args) => current?.Add(args);
        processor.LogicEffectHit += (_, args) => current?.Add(args);
        battle.BattleEntitySpawned += OnSpawned;
        battle.BattleEntityRemoved += OnRemoved;
        battle.EffectAreaSpawned += (_, args) => current?.Add(args);
        battle.BattleItemActivated += (_, args) => current?.Add(args);
        battle.BattleItemEffected += (_, args) => current?.Add(args);
        battle.BattleItemRecognized += (_, args) => current?.Add(args);
        battle.CharacterPhaseChanged += (_, args) => current?.Add(args);
        battle.CharacterFormConversion += (_, args) => current?.Add(args);
        battle.CharacterInteractWithTSS += (_, args) => current?.Add(args);
        battle.NormalAttackSpawned += (_, args) => current?.Add(args);
        battle.NormalAttackHit += (_, args) => current?.Add(args);
        battle.ProjectileSpawned += (_, args) => current?.Add(args);
        battle.ProjectileCollided += (_, args) => current?.Add(args);
        battle.BeamSpawned += (_, args) => current?.AddBeamSpawned(args);
        battle.BeamCollided += (_, args) => current?.AddBeamCollided(args);
        battle.AuraSpawned += (_, args) => current?.AddAuraSpawned(args);
        battle.SkillEntityRemoved += (_, args) => current?.Add(args);
        battle.DotAbilityAttached += (_, args) => current?.AddDotAttach(args);
        battle.DotAbilityRemoved += (_, args) => current?.AddDotRemove(args);
        battle.CharacterDied += (_, args) => current?.Add(args);
        battle.ObstacleDestroyed += (_, args) => current?.AddObstacleDestroy(args);
        battle.ObstacleStateChanged += (_, args) => current?.AddObstacleStateChange(args);
        battle.PlayerGroup.PlayerSkillCardManager.SkillCardStateChanged += (_, args) => current?.Add(args);
        if (battle is IRaidBattle raid)
            raid.DamageUpdated += (_, args) =>
            {
                if (current != null)
                    current.DamageUpdatedSnapshot = args;
            };
    }

    private void OnSpawned(object? sender, BattleEntitySpawnedEventArgs args)
    {
        Listen(args.Entity, true);
        current?.Add(args);
    }

    private void OnRemoved(object? sender, BattleEntityRemovedEventArgs args)
    {
        Listen(args.Entity, false);
        current?.Add(args);
    }

    private void Listen(BattleEntity entity, bool on)
    {
        switch (entity)
        {
            case Character character when on:
                character.ActionChanged += OnActionChanged;
                character.ActionInterrupted += OnActionInterrupted;
                character.StatusAdded += OnStatusAdded;
                character.StatusRemoved += OnStatusRemoved;
                character.GroundNodeChanged += OnNodeChanged;
                character.PassiveTriggered += OnPassiveTriggered;
                character.StatusResisted += OnStatusResisted;
                break;
            case Character character:
                character.ActionChanged -= OnActionChanged;
                character.ActionInterrupted -= OnActionInterrupted;
                character.StatusAdded -= OnStatusAdded;
                character.StatusRemoved -= OnStatusRemoved;
                character.GroundNodeChanged -= OnNodeChanged;
                character.PassiveTriggered -= OnPassiveTriggered;
                character.StatusResisted -= OnStatusResisted;
                break;
            case SupportActor supporter when on:
                supporter.StateChanged += OnSupporterChanged;
                supporter.PassiveTriggered += OnPassiveTriggered;
                break;
            case SupportActor supporter:
                supporter.StateChanged -= OnSupporterChanged;
                supporter.PassiveTriggered -= OnPassiveTriggered;
                break;
        }
    }

    private void OnActionChanged(object? sender, ActionChangedEventArgs args) => current?.AddActionChange(args);
    private void OnActionInterrupted(object? sender, ActionChangedEventArgs args) => current?.AddActionInterrupt(args);
    private void OnStatusAdded(object? sender, StatusAddedEventArgs args) => current?.Add(args);
    private void OnStatusRemoved(object? sender, StatusRemovedEventArgs args) => current?.Add(args);
    private void OnNodeChanged(object? sender, CharacterGroundNodeChangedEventArgs args) => current?.Add(args);
    private void OnPassiveTriggered(object? sender, PassiveTriggeredEventArgs args) => current?.Add(args);
    private void OnStatusResisted(object? sender, StatusResistEventArgs args) => current?.Add(args);
    private void OnSupporterChanged(object? sender, SupportSkillEventArgs args) => current?.Add(args);
}
