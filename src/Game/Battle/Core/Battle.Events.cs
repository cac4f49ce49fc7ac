/*
 * Gathers the battle's news in one set of events, so that a subscriber needs only the battle and
 * not each character or obstacle. News comes in two ways: other code calls an On... method, which
 * raises the matching event at once, or an object given to Listen raises its own event and a
 * private handler passes the same args on with the battle as sender. A death, a revival or an
 * obstacle's removal first changes subscriptions, and a death or removal also the battle's
 * bookkeeping, before subscribers hear of it. Listen adds its handlers without checking, so a
 * second call for the same object would pass its events on twice.
 */
namespace Zorv.Battles;

/// What a battle tells. Handlers run in the order in which they subscribed.
public abstract partial class Battle
{
    public event EventHandler? GroupInitialized;
    /// <summary>
    /// Raised by the GameState setter after the new state is stored, and only when the value
    /// differs, so a handler that reads GameState sees the state named in the args.
    /// </summary>
    public event EventHandler<GameStateEventArgs>? GameStateChanged;
    public event EventHandler<BattleSectionChangedEventArgs>? BattleSectionChanged;
    public event EventHandler<CharacterPhaseChangedEventArgs>? CharacterPhaseChanged;
    public event EventHandler<CharacterFormConvertedEventArgs>? CharacterFormConversion;
    public event EventHandler<CharacterInteractWithTSSEventArgs>? CharacterInteractWithTSS;
    public event EventHandler<KillEventArgs>? CharacterDied;
    public event EventHandler<KillEventArgs>? CharacterDying;
    public event EventHandler<HeroReviveEventArgs>? CharacterRevived;
    public event EventHandler<BattleItemActivatedEventArgs>? BattleItemActivated;
    public event EventHandler<BattleItemRecognitionEventArgs>? BattleItemRecognized;
    public event EventHandler<BattleItemEffectEventArgs>? BattleItemEffected;
    public event EventHandler<SummonedEntityClearRequestEventArgs>? SummonedEntityClearRequested;
    public event EventHandler<BattleEntitySpawnedEventArgs>? BattleEntitySpawned;
    public event EventHandler<BattleEntityRemovedEventArgs>? BattleEntityRemoved;
    public event EventHandler<ObstacleEventArgs>? ObstacleDestroyed;
    public event EventHandler<ObstacleEventArgs>? ObstacleStateChanged;
    public event EventHandler<ObstacleEventArgs>? ObstacleGroundNodeChanged;
    public event EventHandler<EffectAreaSpawnedEventArgs>? EffectAreaSpawned;
    public event EventHandler<NormalAttackSpawnedEventArgs>? NormalAttackSpawned;
    public event EventHandler<NormalAttackHitEventArgs>? NormalAttackHit;
    public event EventHandler<ProjectileSpawnedEventArgs>? ProjectileSpawned;
    public event EventHandler<ProjectileCollidedEventArgs>? ProjectileCollided;
    public event EventHandler<BeamEventArgs>? BeamSpawned;
    public event EventHandler<AuraEventArgs>? AuraSpawned;
    public event EventHandler<BeamEventArgs>? BeamCollided;
    public event EventHandler<SkillEntityRemovedEventArgs>? SkillEntityRemoved;
    /// <summary>
    /// OnCharacterNodeChanged raises it from a character's GroundNodeChanged; an obstacle's change
    /// of node goes out through ObstacleGroundNodeChanged instead.
    /// </summary>
    public event EventHandler<CharacterGroundNodeChangedEventArgs>? BattleEntityNodeChanged;
    public event EventHandler<DotEventArgs>? DotAbilityAttached;
    public event EventHandler<DotEventArgs>? DotAbilityRemoved;
    public event EventHandler<LogicEffectExpiredEventArgs>? LogicEffectExpired;
    public event EventHandler<ClearGreadeFindGiftArgs>? FindGiftClearGrade;
    public event EventHandler<EndFindGiftArgs>? FindGiftEnded;
    public event EventHandler<StartWaveArgs>? WaveStarted;
    public event EventHandler<EndWaveArgs>? WaveEnded;
    public event EventHandler<AllClearWaveArgs>? WaveAllCleared;
    public event EventHandler<RandomNumberArgs>? RandomNumberCreated;
    public event EventHandler<PlayerSkillCardCostAddedEventArgs>? PlayerSkillCardCostAdded;
    public event EventHandler<PlayerSkillCardCostRegenChangedEventArgs>? PlayerSkillCardCostRegenChanged;
    public event EventHandler<PlayerSkillCardUsedEventArgs>? PlayerSkillCardUsed;
    /// <summary>
    /// Carries no data: OverrideStageTopography raises it last, so a handler reads the terrain now
    /// in force from StageTopography.
    /// </summary>
    public event EventHandler? StageTopographyChanged;
    /// A stage asks for another speed of the whole game; only a screen can answer.
    public event EventHandler<TimeScaleRequestedEventArgs>? TimeScaleRequested;
    /// Why a unit can't do what it was about to; the screen shows it for the player's side.
    public event EventHandler<SkillRefusedEventArgs>? SkillRefused;

    protected void OnCharacterGroupInitialized() => GroupInitialized?.Invoke(this, EventArgs.Empty);
    /// <summary>
    /// C# lets an event be raised only from inside its own type, so entities, effects and stage
    /// scripts need these public methods to speak through the battle. Subscribers run inside the
    /// call; an exception in one skips those after it and reaches the caller.
    /// </summary>
    public void OnSummonedEntityClearRequested(SummonedEntityClearRequestEventArgs args) => SummonedEntityClearRequested?.Invoke(this, args);
    public void OnBattleEntitySpawned(BattleEntitySpawnedEventArgs args) => BattleEntitySpawned?.Invoke(this, args);
    public void OnSkillEntityRemoved(SkillEntityRemovedEventArgs args) => SkillEntityRemoved?.Invoke(this, args);
    public void OnDotAbilityAttached(DotEventArgs args) => DotAbilityAttached?.Invoke(this, args);
    public void OnDotAbilityRemoved(DotEventArgs args) => DotAbilityRemoved?.Invoke(this, args);
    public void OnLogicEffectExpired(LogicEffectExpiredEventArgs args) => LogicEffectExpired?.Invoke(this, args);
    public void OnFindGiftClearGrade(ClearGreadeFindGiftArgs args) => FindGiftClearGrade?.Invoke(this, args);
    public void OnFindGiftEnded(EndFindGiftArgs args) => FindGiftEnded?.Invoke(this, args);
    public void OnWaveStarted(StartWaveArgs args) => WaveStarted?.Invoke(this, args);
    public void OnWaveEnded(EndWaveArgs args) => WaveEnded?.Invoke(this, args);
    public void OnWaveAllCleared(AllClearWaveArgs args) => WaveAllCleared?.Invoke(this, args);
    public void OnPlayerSkillCardCostAdded(PlayerSkillCardCostAddedEventArgs args) => PlayerSkillCardCostAdded?.Invoke(this, args);
    public void OnPlayerSkillCardCostRegenChanged(PlayerSkillCardCostRegenChangedEventArgs args) => PlayerSkillCardCostRegenChanged?.Invoke(this, args);
    public void OnPlayerSkillCardUsed(PlayerSkillCardUsedEventArgs args) => PlayerSkillCardUsed?.Invoke(this, args);
    public void OnTimeScaleRequested(TimeScaleRequestedEventArgs args) => TimeScaleRequested?.Invoke(this, args);
    public void OnSkillRefused(SkillRefusedEventArgs args) => SkillRefused?.Invoke(this, args);

    /// <summary>
    /// Attaches the battle to a character's seven events; null is ignored. The constructor calls it
    /// for the active characters, and OnHeroRevived calls it again after a death has detached them.
    /// </summary>
    public void Listen(Character? character)
    {
        if (character == null)
            return;
        character.DyingStarted += OnHeroDying;
        character.Died += OnHeroDead;
        character.Revived += OnHeroRevived;
        character.GroundNodeChanged += OnCharacterNodeChanged;
        character.PhaseChanged += OnCharacterPhaseChanged;
        character.FormChanged += OnCharacterFormConversion;
        character.InteractWithTSS += OnCharacterInteractWithTSS;
    }

    /// Its revival is still heard, or a revived character would stay off the lists of the living.
    public void Unlisten(Character? character)
    {
        if (character == null)
            return;
        // Taking off a handler that isn't attached changes nothing in C#, so Unlisten may run
        // twice in a row, as it does when a character dies and is then revived.
        character.DyingStarted -= OnHeroDying;
        character.Died -= OnHeroDead;
        character.GroundNodeChanged -= OnCharacterNodeChanged;
        character.PhaseChanged -= OnCharacterPhaseChanged;
        character.FormChanged -= OnCharacterFormConversion;
        character.InteractWithTSS -= OnCharacterInteractWithTSS;
    }

    private void OnHeroDying(object? sender, KillEventArgs args) => CharacterDying?.Invoke(this, args);

    /// <summary>
    /// Detaches the dead character and settles the enemy count before passing the death on, so a
    /// CharacterDied handler already reads the lowered RemainEnemyCount.
    /// </summary>
    private void OnHeroDead(object? sender, KillEventArgs args)
    {
        if (sender is Character character)
        {
            Unlisten(character);
            // Remove is true only if the character was still in enemyToKill, which ties the count
            // to that collection: with 3 enemies remaining, the death of a listed one leaves 2,
            // while the death of a character not listed there leaves 3.
            if (enemyToKill.Remove(character))
                RemainEnemyCount--;
        }
        CharacterDied?.Invoke(this, args);
    }

    /// <summary>
    /// Brings a revived character back to one full set of handlers. After a death only Revived is
    /// still attached; it comes off here, Unlisten finds nothing more to remove, and Listen adds
    /// all seven.
    /// </summary>
    private void OnHeroRevived(object? sender, HeroReviveEventArgs args)
    {
        if (sender is Character character)
        {
            // Unlisten leaves this handler in place, so without this line Listen would add a
            // second one and the next revival would be announced twice.
            character.Revived -= OnHeroRevived;
            Unlisten(character);
            Listen(character);
        }
        CharacterRevived?.Invoke(this, args);
    }

    private void OnCharacterNodeChanged(object? sender, CharacterGroundNodeChangedEventArgs args) => BattleEntityNodeChanged?.Invoke(this, args);
    private void OnCharacterPhaseChanged(object? sender, CharacterPhaseChangedEventArgs args) => CharacterPhaseChanged?.Invoke(this, args);
    private void OnCharacterFormConversion(object? sender, CharacterFormConvertedEventArgs args) => CharacterFormConversion?.Invoke(this, args);
    private void OnCharacterInteractWithTSS(object? sender, CharacterInteractWithTSSEventArgs args) => CharacterInteractWithTSS?.Invoke(this, args);

    /// <summary>
    /// Attaches the battle to an obstacle's three events; null is ignored. The constructor does
    /// this for the obstacles in groundObstacles, before the stage starts.
    /// </summary>
    public void Listen(GroundObstacle? obstacle)
    {
        if (obstacle == null)
            return;
        obstacle.Removed += OnObstacleRemoved;
        obstacle.StateChanged += OnObstacleStateChanged;
        obstacle.GroundNodeChanged += OnObstacleNodeChanged;
    }

    /// <summary>
    /// Undoes the whole of Listen, unlike the overload for characters: no obstacle event is still
    /// heard afterwards.
    /// </summary>
    public void Unlisten(GroundObstacle? obstacle)
    {
        if (obstacle == null)
            return;
        obstacle.Removed -= OnObstacleRemoved;
        obstacle.StateChanged -= OnObstacleStateChanged;
        obstacle.GroundNodeChanged -= OnObstacleNodeChanged;
    }

    private void OnObstacleRemoved(object? sender, ObstacleEventArgs args)
    {
        // Detaching while Removed is being raised doesn't disturb that raise, as a delegate's list
        // of handlers is fixed once the call has begun.
        Unlisten(args.Obstacle);
        // Only the id is noted and runtimeObstacles is left as it is, so code that is walking the
        // collection isn't upset and ObstacleDestroyed handlers can still find the obstacle there.
        if (runtimeObstacles.Contains(args.Obstacle))
            obstaclesToRemove.Add(args.EntityId);
        ObstacleDestroyed?.Invoke(this, args);
    }

    private void OnObstacleStateChanged(object? sender, ObstacleEventArgs args) => ObstacleStateChanged?.Invoke(this, args);
    private void OnObstacleNodeChanged(object? sender, ObstacleEventArgs args) => ObstacleGroundNodeChanged?.Invoke(this, args);
}
