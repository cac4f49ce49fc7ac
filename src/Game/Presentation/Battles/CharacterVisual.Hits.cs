/*
 * Turns the battle's event snapshots into what is seen and heard of one fighter: floaters,
 * effects, voice lines, emojis and health bar state. The Apply methods resolve entity ids to
 * visuals through All and hand most of the work to CharacterEffectPlayer, usually with an
 * interrupt taken from the actor who caused the effect. Hiding and the category count outlast
 * their hit: ApplyLogicEffectHit starts them and subscribes to Battle.LogicEffectExpired through
 * Watch, and the matching handler ends them and unsubscribes. StopWatchingEffects drops both
 * subscriptions for a given battle.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>What happens to her, and what she lets loose.</summary>
public partial class CharacterVisual
{
    /// <summary>
    /// Each tells whether its expiry handler is subscribed, so they must change together with the
    /// subscription.
    /// </summary>
    private bool watchesHiding, watchesCount;

    /// <summary>An effect makes her unseen.</summary>
    public bool HasHideCharacterLogicEffect { get; private set; }

    /// <summary>
    /// The counting effect the health bar shows now, or null. It is set only while there is a bar,
    /// and UpdateDebuffCountGauge does nothing without it.
    /// </summary>
    public CountLogicEffectCategoryEffect? CountLogicEffectCategory { get; private set; }

    /// <summary>
    /// Needs BattleActorComponent to be set, since the null check is waived here.
    /// </summary>
    private BattleActorComponent All => BattleActorComponent!;

    /// <summary>Whose next action ends effects that belong to this one.</summary>
    private IInterruptEffect? InterruptOf(EntityId id) => All.FindActor(id)?.CharacterEffectPlayer;

    public virtual void ApplyHitResult(AttackEventArgs snapshot)
    {
        All.Parent.Floaters?.OnDamage(this, snapshot);
        // A miss gets no flash, and neither does a fighter of Group01, but floater and hit effect
        // are asked for either way.
        var isMiss = snapshot.HitResultType == FontType.Miss;
        if (!isMiss && Character!.GroupTag != GroupTag.Group01)
            hitFlash?.Play(SkillHighlighted);
        if (isMiss)
            Say(VoiceEvent.BattleMiss);
        else if (snapshot.HitResultType == FontType.Block)
            Say(VoiceEvent.BattleBlock);
        // An attack without an attacker is looked up under EntityId.Invalid, so that the calls
        // below need no branch of their own.
        var attacker = snapshot.Attacker?.EntityId ?? EntityId.Invalid;
        CharacterEffectPlayer?.PlayHitEffect(snapshot.SkillId, snapshot.SkillEntityName, All.FindEntityVisual(attacker), this,
            PlaceOf(snapshot.HitPosition), new ParticleManager.ParticleInterrupt(), PlaceOf(snapshot.BulletPosition),
            MathHelper.ConvertToVisual(snapshot.BulletDirection), DestinationOf(All, snapshot.BulletEntity), isMiss,
            MathHelper.ToMeter(Character!.RandomEffectRaidus), InterruptOf(attacker));
        // The four critical results add an effect on the body on top of the ordinary hit effect.
        if (snapshot.HitResultType is FontType.Critical or FontType.CriticalWeak or FontType.CriticalResist or FontType.CriticalEffective)
            CharacterEffectPlayer?.Play(EffectPlayer.CriticalHit, EffectBone.Body, new ParticleManager.ParticleInterrupt());
    }

    public void ApplyLogicEffectHit(LogicEffectHitEventArgs snapshot)
    {
        var (caster, destination) = (All.FindEntityVisual(snapshot.AttackerId), DestinationOf(All, snapshot.BulletEntity));
        // Duration comes in frames and is passed on in seconds: 45 frames at 30 per second give
        // 1.5. The cast to float keeps the fraction.
        CharacterEffectPlayer?.PlayLogicEffect(snapshot.SkillId, snapshot.GroupId, caster, this, null, PlaceOf(snapshot.HitPosition),
            destination, snapshot.DurationFrame / (float)Battle!.GameTime.FramePerSecond, snapshot.DotIndex,
            InterruptOf(snapshot.AttackerId));
        CharacterEffectPlayer?.PlayCommonLogicEffect(snapshot, null);
        AnswerEffect(snapshot, caster);
        if (snapshot.Effect is CrowdControlGaugeEffect gauge)
            OnCrowdControlGaugeEffectHit?.Invoke(gauge);
        if (snapshot.Effect is AccumulateEffect accumulation)
            CharacterEffectPlayer?.PlayAccumulateEffect(accumulation, caster, this, destination);
        // Only an effect that landed hides her, because showing her again waits for its expiry.
        if (snapshot is { IsHit: true, Effect: HideCharacterEffect })
        {
            ProcessHideCharacter(true);
            // A second hiding effect finds the flag set and adds no second subscription.
            Watch(ref watchesHiding, BattleCache_LogicEffectExpired);
        }
        if (snapshot.Effect is CountLogicEffectCategoryEffect count && HPBar != null)
        {
            CountLogicEffectCategory = count;
            HPBar.ShowCountLogicEffectCategory(count);
            Watch(ref watchesCount, BattleCache_LogicEffectCountLogicEffectExpired);
        }
        // Runs after every logic effect, not just a counting one, since any of them may raise the
        // number in the counted category.
        UpdateDebuffCountGauge();
    }

    /// <summary>
    /// A student thanks for help, and cries out when she is dazed. What a passive gives from the first moment on needs no word.
    /// </summary>
    private void AnswerEffect(LogicEffectHitEventArgs snapshot, EntityVisual? caster)
    {
        // Without entity audio, a visual id or a row for that id there is nothing to say.
        if (AudioController is not EntityAudioController audio || string.IsNullOrEmpty(snapshot.CommonVisualId)
            || DataManager.Need<SkillData>()
            .FindLogicEffectCommonVisualExcel(snapshot.CommonVisualId) is not LogicEffectCommonVisualExcel row)
            return;
        // The passive is sought with whoever invoked the effect, not with her who bears it. An
        // invoker of another kind leaves this null, and the voice is then not silenced.
        var passives = snapshot.Effect.Invoker switch
        {
            Character character => character.PassiveSkillProcessor,
            SupportActor supporter => supporter.PassiveSkillProcessor,
            _ => null,
        };
        var isSilent = passives?.Find(snapshot.SkillId) is { TriggerEvent: PassiveTriggerEvent.Immediate };
        BattleVoiceController.Instance.OnLogicEffectHit(audio, caster != null ? caster.AudioController : null, row.StringID,
            snapshot.DotIndex, isSilent);
    }

    /// <summary>
    /// The flag comes by reference so that both effects can share this method.
    /// </summary>
    private void Watch(ref bool isWatching, EventHandler<LogicEffectExpiredEventArgs> handler)
    {
        // Adding the handler twice would call it twice per expiry, and a single removal would
        // leave one behind.
        if (!isWatching)
            Battle!.LogicEffectExpired += handler;
        isWatching = true;
    }

    private void StopWatchingEffects(Battle battle)
    {
        // Removing a handler that isn't subscribed does nothing, so the flags needn't be asked.
        battle.LogicEffectExpired -= BattleCache_LogicEffectExpired;
        battle.LogicEffectExpired -= BattleCache_LogicEffectCountLogicEffectExpired;
        // Cleared so that a later Watch subscribes anew.
        watchesHiding = watchesCount = false;
    }

    private void UpdateDebuffCountGauge()
    {
        if (CountLogicEffectCategory is not CountLogicEffectCategoryEffect counted || HPBar == null)
            return;
        var count = Character!.GetLogicEffectCount(counted.CountCategory);
        // The count picks the colour index, held within the list: with indexes 2, 5, 7 a count of
        // 0 gives 2, 1 gives 5, and 6 is clamped to the last place and gives 7. A missing or empty
        // list gives 0.
        HPBar.SetCountLogicEffectCategoryCount(count,
            counted.ColorIndexList is { Length: > 0 } colors ? colors[Math.Clamp(count, 0, colors.Length - 1)] : 0);
    }

    private void BattleCache_LogicEffectExpired(object? sender, LogicEffectExpiredEventArgs e)
    {
        // The event tells of every target in the battle, so others are passed over. While she
        // still bears another hiding effect she stays hidden; this relies on DotProcessor having
        // let go of the expired one.
        if (e.TargetId != Character!.EntityId || e.TypeOfLogicEffect != typeof(HideCharacterEffect)
            || Character.DotProcessor.FindLogicEffect<HideCharacterEffect>() is not null)
            return;
        ProcessHideCharacter(false);
        Battle!.LogicEffectExpired -= BattleCache_LogicEffectExpired;
        watchesHiding = false;
    }

    private void BattleCache_LogicEffectCountLogicEffectExpired(object? sender, LogicEffectExpiredEventArgs e)
    {
        if (e.TargetId != Character!.EntityId)
            return;
        // Some other effect ended, or she still bears a counting one: the gauge stays, and is
        // recounted only if the expired effect belongs to the counted category.
        if (e.TypeOfLogicEffect != typeof(CountLogicEffectCategoryEffect)
            || Character.DotProcessor.FindLogicEffect<CountLogicEffectCategoryEffect>() is not null)
        {
            if (CountLogicEffectCategory?.CountCategory == e.Category)
                UpdateDebuffCountGauge();
            return;
        }
        // From here on UpdateDebuffCountGauge leaves the bar alone until a new counting effect
        // arrives.
        CountLogicEffectCategory = null;
        if (HPBar != null)
            HPBar.HideCountLogicEffectCategory();
        Battle!.LogicEffectExpired -= BattleCache_LogicEffectCountLogicEffectExpired;
        watchesCount = false;
    }

    /// <summary>
    /// Works both ways. Her running effects are cleared only on hiding, while the icon and status
    /// players are told of either change.
    /// </summary>
    protected virtual void ProcessHideCharacter(bool isHide)
    {
        HasHideCharacterLogicEffect = isHide;
        ShowHpBar(!isHide);
        if (isHide)
            CharacterEffectPlayer?.InterruptAndClearParticleIntrruptWithParentList();
        buffIconPlayer?.InterruptAndClearParticleIntrruptWithParentList(isHide);
        statusEffectPlayer?.InterruptAndClearParticleIntrruptWithParentList(isHide);
        SetRenderers(!isHide);
    }

    public void ApplyLogicEffectResist(StatusResistEventArgs snapshot)
    {
        // Only immunity gets a floater; any other resistance passes without a sign.
        if (snapshot.HasImmune)
            All.Parent.Floaters?.OnStatusRegisted(this, FontType.Immune, 0);
    }

    public virtual void ApplyLifeGain(LifeGainEventArgs snapshot)
    {
        All.Parent.Floaters?.OnHeal(this, snapshot);
        if (CombatEmoji != null)
            CombatEmoji.Play(snapshot);
    }

    public void ApplyImmune(LogicEffectImmuneEventArgs snapshot) => All.Parent.Floaters?.OnImmune(this, snapshot);

    // What she lets loose.

    public void ApplyProjectileSpawned(ProjectileSpawnedEventArgs snapshot, CharacterVisual? target) =>
        CharacterEffectPlayer?.PlayProjectile(All, snapshot, target, InterruptOf(snapshot.InvokerId));

    public void ApplyProjectileCollided(ProjectileCollidedEventArgs snapshot)
    {
    }

    public void ApplyBeamSpawned(BeamEventArgs snapshot, CharacterVisual? target)
    {
        // The beam is looked up by its id, and nothing plays if the battle no longer finds it.
        if (Battle!.FindBeam(snapshot.BeamId) is Beam beam)
            CharacterEffectPlayer?.PlayBeamShotEffect(beam, All, snapshot.BeamId, snapshot.SkillId, snapshot.SkillEntityName, 0, 0, target,
                MathHelper.ConvertToVisual(snapshot.TargetPosition), InterruptOf(snapshot.InvokerId));
    }

    public void ApplyNormalAttackSpawned(NormalAttackSpawnedEventArgs snapshot, CharacterVisual? target)
    {
        // The shot's direction is taken from her to the target, so without a target there is no
        // shot. It isn't normalised: from (0, 0, 2) to (0, 0, 5) it is (0, 0, 3).
        if (target != null)
            CharacterEffectPlayer?.PlayBulletShotEffect(All, snapshot.ProjectileId, snapshot.SkillId, snapshot.SkillEntityName,
                snapshot.TargetDelay, 0, target, target.Transform.Position - Transform.Position, null, null, null,
                InterruptOf(snapshot.InvokerId));
    }

    public void ApplyAuraSpawned(AuraEventArgs snapshot) => CharacterEffectPlayer?.PlayAura(All, snapshot, InterruptOf(snapshot.InvokerId));

    public void ApplyAreaSpawned(EffectAreaSpawnedEventArgs snapshot) =>
        CharacterEffectPlayer?.PlayArea(snapshot, All.FindEntityVisual(snapshot.Area.PositionSource?.EntityId ?? EntityId.Invalid),
            InterruptOf(snapshot.InvokerId));

    // Where she stands.

    public void ApplyGroundNodeChanged(CharacterGroundNodeChangedEventArgs snapshot)
    {
        if (Camera.Main is not Camera camera)
            return;
        var cover = Character!.GetLinkedObstacle();
        if (cover is not null)
            Say(VoiceEvent.BattleCover);
        // Called with null too, which clears the cover status once she has left her obstacle.
        ShowCover(cover);
        if (Floater == null)
            return;
        // Depth along the view, not straight distance: a floater 10 ahead and 3 to the side counts
        // as 10. The bar is then marked for sorting, as its depth may have changed.
        FloaterDistanceFromCamera = Vector3.Dot(Floater.Position - camera.Transform.Position, camera.Transform.Forward);
        if (uiHpBar != null)
            uiHpBar.NeedSort = true;
    }

    /// <summary>
    /// Only a CharacterHPBar can show cover; any other bar, or none, is passed over.
    /// </summary>
    private protected void ShowCover(GroundObstacle? cover) => (HPBar as CharacterHPBar)?.SetObstacleCoverStatus(cover);

    public void CoverObstacleDestroyed() => ShowCover(null);

    public void ApplyStatusAdded(StatusAddedEventArgs snapshot)
    {
        if (CombatEmoji != null)
            CombatEmoji.Play(snapshot.Status);
    }

    public void ApplyStatusRemoved(StatusRemovedEventArgs snapshot)
    {
    }

    private void BattleCache_StageTopographyChanged(object? sender, EventArgs e) => PlayAdaptionEmoji();

    /// <summary>How well a student of the player's fights in this place.</summary>
    public void PlayAdaptionEmoji()
    {
        if (CombatEmoji == null || !IsOfPlayer || Character!.TacticEntityType != TacticEntityType.Student)
            return;
        // Any other topography gives null, and no emoji plays.
        StatType? stat = Battle!.StageTopography switch
        {
            StageTopography.Street => StatType.StreetBattleAdaptation,
            StageTopography.Outdoor => StatType.OutdoorBattleAdaptation,
            StageTopography.Indoor => StatType.IndoorBattleAdaptation,
            _ => null,
        };
        // The stat's value is cast straight to the enum, so the two must keep the same numbering.
        if (stat is StatType adaptation)
            CombatEmoji.Play((TerrainAdaptationStat)Character.CurrentStat[adaptation]);
    }

    public void OnSkillTargetDamageAttribute(bool isShow, DamageAttribute damageAttribute) =>
        All.Parent.Floaters?.ShowDamageAttributeFloater(isShow, this, damageAttribute);
}
