/*
 * Declares the battle's events with the methods that raise them, and links the events of single
 * characters, obstacles and supporters to them. Listen subscribes private handlers to an entity;
 * they do the battle's bookkeeping first and then raise the battle's own event, so outside code
 * can subscribe once to the battle instead of to every entity. Death and revival share
 * deadCharacters, enemyToKill and RemainEnemyCount. A character must be subscribed just once at a
 * time: its death cuts the subscriptions down to Revived, and its revival restores the full set.
 */
namespace Zorv.Battles;

// What the battle announces. Handlers run at once, in the order in which they subscribed, and that order is behaviour.
public abstract partial class Battle
{
    /// <summary>
    /// Null while nobody subscribes, which is why the On methods raise through a null check. An
    /// exception in one handler keeps the later ones from running and reaches the code that raised
    /// the event.
    /// </summary>
    public event EventHandler? GroupInitialized;
    public event EventHandler<GameStateEventArgs>? GameStateChanged;
    public event EventHandler<BattleSectionChangedEventArgs>? BattleSectionChanged;
    public event EventHandler<CharacterPhaseChangedEventArgs>? CharacterPhaseChanged;
    public event EventHandler<CharacterFormConvertedEventArgs>? CharacterFormConversion;
    public event EventHandler<CharacterInteractWithTSSEventArgs>? CharacterInteractWithTSS;
    /// <summary>
    /// When it comes through Character_Died, handlers already find the character in deadCharacters
    /// and RemainEnemyCount lowered.
    /// </summary>
    public event EventHandler<KillEventArgs>? CharacterDied;
    /// <summary>
    /// Raised when dying starts, before any of the bookkeeping in Character_Died.
    /// </summary>
    public event EventHandler<KillEventArgs>? CharacterDying;
    /// <summary>
    /// When it comes through Character_Revived, the character has left deadCharacters and is fully
    /// subscribed again.
    /// </summary>
    public event EventHandler<HeroReviveEventArgs>? CharacterRevived;
    public event EventHandler<BattleItemActivatedEventArgs>? BattleItemActivated;
    public event EventHandler<BattleItemRecognitionEventArgs>? BattleItemRecognized;
    public event EventHandler<BattleItemEffectEventArgs>? BattleItemEffected;
    public event EventHandler<SummonedEntityClearRequestEventArgs>? SummonedEntityClearRequested;
    /// <summary>
    /// The spawn methods of this class raise it as their last step, once the newcomer has joined
    /// its group.
    /// </summary>
    public event EventHandler<BattleEntitySpawnedEventArgs>? BattleEntitySpawned;
    /// <summary>
    /// An expired supporter is reported here through Supporter_Expired.
    /// </summary>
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
    /// For characters it is raised only between Listen and Unlisten, so a dead one no longer
    /// reports its moves.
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
    /// C# lets only Battle's own code raise an event it declares, and this one has no On method
    /// here, so derived battles and other classes can only subscribe.
    /// </summary>
    public event EventHandler? StageTopographyChanged;

    public void OnCharacterGroupInitialized(EventArgs e) => GroupInitialized?.Invoke(this, e);

    public void OnGameStateChanged(GameStateEventArgs e) => GameStateChanged?.Invoke(this, e);

    public void OnBattleSectionChanged(BattleSectionChangedEventArgs e) => BattleSectionChanged?.Invoke(this, e);

    public void OnCharacterPhaseChanged(CharacterPhaseChangedEventArgs e) => CharacterPhaseChanged?.Invoke(this, e);

    public void OnCharacterFormConversion(CharacterFormConvertedEventArgs e) => CharacterFormConversion?.Invoke(this, e);

    public void OnCharacterInteractWithTSS(CharacterInteractWithTSSEventArgs e) => CharacterInteractWithTSS?.Invoke(this, e);

    /// <summary>
    /// Only announces. A direct call skips the bookkeeping in Character_Died, so neither
    /// deadCharacters nor RemainEnemyCount changes.
    /// </summary>
    public void OnHeroDead(KillEventArgs e) => CharacterDied?.Invoke(this, e);

    public void OnHeroDying(KillEventArgs e) => CharacterDying?.Invoke(this, e);

    /// <summary>
    /// Only announces; taking the character back among the living is done in Character_Revived
    /// before this call.
    /// </summary>
    public void OnHeroRevived(HeroReviveEventArgs e) => CharacterRevived?.Invoke(this, e);

    public void OnBattleItemActivated(BattleItemActivatedEventArgs e) => BattleItemActivated?.Invoke(this, e);

    public void OnBattleItemRecognized(BattleItemRecognitionEventArgs e) => BattleItemRecognized?.Invoke(this, e);

    public void OnBattleItemEffected(BattleItemEffectEventArgs e) => BattleItemEffected?.Invoke(this, e);

    public void OnSummonedEntityClearRequested(SummonedEntityClearRequestEventArgs e) => SummonedEntityClearRequested?.Invoke(this, e);

    public void OnBattleEntitySpawned(BattleEntitySpawnedEventArgs e) => BattleEntitySpawned?.Invoke(this, e);

    public void OnBattleEntityRemoved(BattleEntityRemovedEventArgs e) => BattleEntityRemoved?.Invoke(this, e);

    /// <summary>
    /// Only announces. Unsubscribing and queueing the obstacle for removal happen in
    /// Obstacle_Removed.
    /// </summary>
    public void OnObstacleDestroyed(ObstacleEventArgs e) => ObstacleDestroyed?.Invoke(this, e);

    public void OnObstacleStatChanged(ObstacleEventArgs e) => ObstacleStateChanged?.Invoke(this, e);

    public void OnObstacleGroundNodeChanged(ObstacleEventArgs e) => ObstacleGroundNodeChanged?.Invoke(this, e);

    public void OnEffectAreaSpawned(EffectAreaSpawnedEventArgs e) => EffectAreaSpawned?.Invoke(this, e);

    public void OnNormalAttackSpawned(NormalAttackSpawnedEventArgs e) => NormalAttackSpawned?.Invoke(this, e);

    public void OnNormalAttackHit(NormalAttackHitEventArgs e) => NormalAttackHit?.Invoke(this, e);

    public void OnProjectileSpawned(ProjectileSpawnedEventArgs e) => ProjectileSpawned?.Invoke(this, e);

    public void OnProjectileCollided(ProjectileCollidedEventArgs e) => ProjectileCollided?.Invoke(this, e);

    public void OnBeamSpawned(BeamEventArgs e) => BeamSpawned?.Invoke(this, e);

    public void OnAuraSpawned(AuraEventArgs e) => AuraSpawned?.Invoke(this, e);

    public void OnBeamCollided(BeamEventArgs e) => BeamCollided?.Invoke(this, e);

    public void OnSkillEntityRemoved(SkillEntityRemovedEventArgs e) => SkillEntityRemoved?.Invoke(this, e);

    public void OnBattleEntityGroundNodeChanged(CharacterGroundNodeChangedEventArgs e) => BattleEntityNodeChanged?.Invoke(this, e);

    public void OnDotAbilityAttached(DotEventArgs e) => DotAbilityAttached?.Invoke(this, e);

    public void OnDotAbilityRemoved(DotEventArgs e) => DotAbilityRemoved?.Invoke(this, e);

    public void OnLogicEffectExpired(LogicEffectExpiredEventArgs e) => LogicEffectExpired?.Invoke(this, e);

    public void OnFindGiftClearGrade(ClearGreadeFindGiftArgs e) => FindGiftClearGrade?.Invoke(this, e);

    public void OnFindGiftEnded(EndFindGiftArgs e) => FindGiftEnded?.Invoke(this, e);

    public void OnWaveStarted(StartWaveArgs e) => WaveStarted?.Invoke(this, e);

    public void OnWaveEnded(EndWaveArgs e) => WaveEnded?.Invoke(this, e);

    public void OnWaveAllCleared(AllClearWaveArgs e) => WaveAllCleared?.Invoke(this, e);

    public void OnRandomNumberCreated(RandomNumberArgs e) => RandomNumberCreated?.Invoke(this, e);

    public void OnPlayerSkillCardCostAdded(PlayerSkillCardCostAddedEventArgs e) => PlayerSkillCardCostAdded?.Invoke(this, e);

    public void OnPlayerSkillCardCostRegenChanged(PlayerSkillCardCostRegenChangedEventArgs e) =>
        PlayerSkillCardCostRegenChanged?.Invoke(this, e);

    public void OnPlayerSkillCardUsed(PlayerSkillCardUsedEventArgs e) => PlayerSkillCardUsed?.Invoke(this, e);

    /// <summary>
    /// The stage's script wants the battle shown faster or slower. Not one of the simulation's own events: only a scene listens.
    /// </summary>
    public event EventHandler<TimeScaleRequestEventArgs>? TimeScaleRequested;

    public void OnTimeScaleRequested(TimeScaleRequestEventArgs e) => TimeScaleRequested?.Invoke(this, e);

    /// <summary>An order to use a skill found no target. The player is told; the simulation goes on.</summary>
    public event EventHandler<SkillCancelledEventArgs>? SkillCancelled;

    public void OnSkillCancelled(SkillCancelledEventArgs e) => SkillCancelled?.Invoke(this, e);

    /// <summary>
    /// Call it once per character. After a second call Died would run Character_Died twice and
    /// announce one death twice. Character_Died and Character_Revived keep this balance for
    /// characters that fall and rise.
    /// </summary>
    public void Listen(Character? character)
    {
        if (character is null)
            return;
        character.DyingStarted += Character_DyingStarted;
        character.Died += Character_Died;
        character.Revived += Character_Revived;
        ListenLiving(character);
    }

    /// <summary>
    /// The exact mirror of Listen. Removing a handler that isn't subscribed does nothing, so it may
    /// be called for a character that was never listened to.
    /// </summary>
    public void Unlisten(Character? character)
    {
        if (character is null)
            return;
        character.DyingStarted -= Character_DyingStarted;
        character.Died -= Character_Died;
        character.Revived -= Character_Revived;
        UnlistenLiving(character);
    }

    /// <summary>
    /// Needs one call per obstacle, as a second would double every report. Obstacle_Removed ends
    /// the subscription.
    /// </summary>
    public void Listen(GroundObstacle? obstacle)
    {
        if (obstacle is null)
            return;
        obstacle.Removed += Obstacle_Removed;
        obstacle.StateChanged += Obstacle_StateChanged;
        obstacle.GroundNodeChanged += Obstacle_GroundNodeChanged;
    }

    public void Unlisten(GroundObstacle? obstacle)
    {
        if (obstacle is null)
            return;
        obstacle.Removed -= Obstacle_Removed;
        obstacle.StateChanged -= Obstacle_StateChanged;
        obstacle.GroundNodeChanged -= Obstacle_GroundNodeChanged;
    }

    /// <summary>
    /// Must match UnlistenLiving line by line. An event missing there would stay subscribed after
    /// death, and Listen at the revival would add it a second time.
    /// </summary>
    private void ListenLiving(Character character)
    {
        character.GroundNodeChanged += Character_GroundNodeChanged;
        character.PhaseChanged += Character_PhaseChanged;
        character.FormChanged += Character_FormChanged;
        character.InteractWithTSS += BattleEntity_InteractWithTSS;
    }

    private void UnlistenLiving(Character character)
    {
        character.GroundNodeChanged -= Character_GroundNodeChanged;
        character.PhaseChanged -= Character_PhaseChanged;
        character.FormChanged -= Character_FormChanged;
        character.InteractWithTSS -= BattleEntity_InteractWithTSS;
    }

    /// <summary>
    /// The handlers pass the arguments on unchanged, but the sender becomes the battle. Subscribers
    /// have to take the character from the arguments.
    /// </summary>
    private void Character_DyingStarted(object? sender, KillEventArgs e) => OnHeroDying(e);

    /// <summary>The dead are heard no more, except for their revival.</summary>
    private void Character_Died(object? sender, KillEventArgs e)
    {
        if (sender is Character character)
        {
            // Unlisten drops Revived too, so it is added again afterwards. In the reverse order
            // the battle would miss the revival.
            Unlisten(character);
            character.Revived += Character_Revived;
            deadCharacters.Add(character);
            // Remove is true only for a stage enemy and only at its first death. With two enemies
            // left, A's death makes it one; if A rises and dies again, it stays one.
            if (enemyToKill.Remove(character))
                RemainEnemyCount--;
        }
        // Comes last so that handlers see the lowered count, and is raised even if the sender is
        // no Character.
        OnHeroDead(e);
    }

    private void Character_Revived(object? sender, HeroReviveEventArgs e)
    {
        // Only a character recorded as dead is subscribed again. For any other the subscriptions
        // are still in place, and Listen would double them.
        if (sender is Character character && deadCharacters.Remove(character))
        {
            // Listen adds Revived itself, so the single subscription left from the death goes
            // first; otherwise the next revival would be handled twice.
            character.Revived -= Character_Revived;
            Listen(character);
        }
        OnHeroRevived(e);
    }

    private void Character_GroundNodeChanged(object? sender, CharacterGroundNodeChangedEventArgs e) => OnBattleEntityGroundNodeChanged(e);

    private void Character_PhaseChanged(object? sender, CharacterPhaseChangedEventArgs e) => OnCharacterPhaseChanged(e);

    private void Character_FormChanged(object? sender, CharacterFormConvertedEventArgs e) => OnCharacterFormConversion(e);

    private void BattleEntity_InteractWithTSS(object? sender, CharacterInteractWithTSSEventArgs e) => OnCharacterInteractWithTSS(e);

    private void Obstacle_Removed(object? sender, ObstacleEventArgs e)
    {
        if (sender is GroundObstacle obstacle)
        {
            Unlisten(obstacle);
            // Only obstacles added at run time are queued. The list itself isn't touched here, so
            // a loop over it that leads to this event isn't disturbed.
            if (runtimeObstacles.Contains(obstacle))
                obstaclesToRemove.Add(obstacle.EntityId);
        }
        // Raised for obstacles of the ground as well, after the battle has stopped listening to
        // them.
        OnObstacleDestroyed(e);
    }

    private void Obstacle_StateChanged(object? sender, ObstacleEventArgs e) => OnObstacleStatChanged(e);

    private void Obstacle_GroundNodeChanged(object? sender, ObstacleEventArgs e) => OnObstacleGroundNodeChanged(e);

    private void Supporter_Expired(object? sender, BattleEntityRemovedEventArgs e)
    {
        // Undoes the subscription made in AddSupporter, so the battle no longer hears a supporter
        // that has expired.
        if (sender is SupportActor supporter)
            supporter.Expired -= Supporter_Expired;
        OnBattleEntityRemoved(e);
    }
}
