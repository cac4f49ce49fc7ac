/*
 * Shows on the figure what the battle reports: attacks, skills, deaths, retreats, revivals, new
 * forms and boss phases. Actions come in through ApplyActionChanged, which ends a running scene,
 * lets the branch for normal attacks, skills or the rest react, and passes its answer to Finish;
 * that plays the mapped movement unless the branch has shown one itself. isDeadCalled closes this
 * way after a death or retreat, and ApplyRevived opens it again. Scenes that halt the battle run
 * through PlayScene, which puts the figures back into their poses before its callback goes on.
 * When the battle is finished, a routine leads a living fighter to idle.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>What she does, as the battle tells it.</summary>
public partial class CharacterVisual
{
    /// <summary>Squared, in metres: too little to be seen.</summary>
    private const float SamePlace = 9.9999994e-11f;

    private const long UsualRope = 1;

    /// <summary>
    /// While it is set, ApplyActionChanged does no more than close a running scene, so an action
    /// that arrives late can't raise a fallen figure.
    /// </summary>
    private protected bool isDeadCalled;

    /// <summary>While she is being fetched.</summary>
    public EvacuationRopeVisual? RopeVisual { get; set; }

    public virtual void ApplyActionChanged(ActionChangedEventArgs snapshot)
    {
        // Going to the end and evaluating there applies the last state of the scene; a mere stop
        // would leave her as she was midway. It comes before the test for death, so that a fallen
        // figure's scene is closed too.
        if (PlayableDirector is { State: DirectorState.Playing } director)
        {
            director.Time = director.Duration;
            director.Evaluate();
            director.Stop();
        }
        if (isDeadCalled || Character is not Character fighter)
            return;
        // Whatever froze her is over.
        if (Animator != null)
            Animator.Enabled = true;
        var behavior = snapshot.Behavior;
        var (appliesIK, isShown) = (false, false);
        if (HeroService.IsNormalAttackBehavior(behavior))
        {
            // IK is on for normal attacks except in Phase01 of NormalAttack01. Skills and all
            // other behaviors turn it off.
            appliesIK = behavior != BehaviorType.NormalAttack01 || snapshot.ActionState != ActionState.Phase01;
            isShown = Attack(fighter, snapshot);
        }
        else if (HeroService.IsExSkillUseBehavior(behavior) || HeroService.IsPublicSkillUseBehavior(behavior))
        {
            isShown = UseSkill(fighter, snapshot);
        }
        else
        {
            isShown = ReactTo(fighter, snapshot);
        }
        Finish(fighter, snapshot, appliesIK, isShown);
    }

    /// <summary>
    /// Runs for a death as well, after ReactTo has called Release: the movement of dying starts
    /// here.
    /// </summary>
    private void Finish(Character fighter, ActionChangedEventArgs snapshot, bool appliesIK, bool isShown)
    {
        Animator?.SetBool("ApplyIK", appliesIK);
        if (CombatEmoji != null)
            CombatEmoji.Play(snapshot.Behavior, snapshot.ActionState);
        if (!isShown)
        {
            // Who dies while groggy has a movement of her own in the table. The controller starts
            // the death shader for both kinds.
            var shown = fighter.PrevBehavior == BehaviorType.Groggy && snapshot.Behavior == BehaviorType.Dead ? BehaviorType.GroggyDead
                : snapshot.Behavior;
            AnimationController?.PlayAnimation(shown, snapshot.ActionState, 0, false);
        }
        CharacterEffectPlayer?.ClearInterruptEffectByActionChangeListener();
        // A behavior that belongs to no skill slot fails the conversion and gets no voice here.
        if (AudioController is EntityAudioController audio && AudioService.ConvertToSkillSlot((int)snapshot.Behavior, out var slot))
            audio.PlayVoiceBySkillUse(slot);
    }

    public void ApplyActionInterrupted(ActionChangedEventArgs snapshot) => CharacterEffectPlayer?.ProcessInterruptEffectByActionChange();

    // Skills. Each answers whether it has shown her movement itself.

    private bool Attack(Character fighter, ActionChangedEventArgs snapshot)
    {
        // Set anew with each attack. Without a target, an actor for it or a head bone it becomes
        // null, so she doesn't go on looking at the one before.
        LookTarget = fighter.MainTarget is BattleEntity target
            && BattleActorComponent?.FindActor(target.EntityId) is { HeadBone: SceneObject head } && head != null ? head.Transform : null;
        // False leaves the attack to Finish, which plays the plain movement. With a timeline the
        // movement is started here, beside it.
        if (PlayableDirector == null
            || TimelineOf(SkillService.FindSkillSlot(snapshot.Behavior), NormalAttackSkillPlayableAssetList) is not Timeline timeline)
            return false;
        PlaySkillTimeline(timeline, snapshot);
        AnimationController?.PlayAnimation(snapshot.Behavior, snapshot.ActionState, 0, false);
        return true;
    }

    /// <summary>
    /// Needs a PlayableDirector, which Attack tests before it calls. The timeline has to be set
    /// before Play, or the director would start the one it had.
    /// </summary>
    public void PlaySkillTimeline(Timeline playable, ActionChangedEventArgs snapshot)
    {
        AnimationController?.PlayAnimation(snapshot.Behavior, snapshot.ActionState, 0, false);
        PlayableDirector!.Timeline = playable;
        PlayableDirector.Play();
    }

    private bool UseSkill(Character fighter, ActionChangedEventArgs snapshot)
    {
        var isEx = HeroService.IsExSkillUseBehavior(snapshot.Behavior);
        if (isEx)
            CancelAiming();
        var slot = SkillService.FindSkillSlot(snapshot.Behavior);
        // The pack depends on her form. Without one, or with another kind of action, false lets
        // Finish play the mapped movement, and no skill effects start.
        if (fighter.SkillProcessor.FindSkillPack(slot, fighter.IsFormConversed) is not { Action: NewSkillAction action } pack)
            return false;
        // Tells whether a scene runs, which isn't what this method answers: with or without one it
        // starts the movement itself, and so returns true.
        var isShown = isEx
            ? PlayExSkill(TimelineOf(slot, ExSkillPlayableAssetList), TimelineOf(slot, ExSkillCutInPlayableAssetList), pack)
            : PlayPublicSkill(TimelineOf(slot, PublicSkillPlayableAssetList), pack);
        // One that has a scene is drawn by it; her own movement waits at its end.
        AnimationController?.PlayAnimation(snapshot.Behavior, snapshot.ActionState, isEx && isShown ? 1 : 0, false);
        CharacterEffectPlayer?.PlaySkillActionEffects(BattleActorComponent!, snapshot.Behavior, action.SkillId);
        return true;
    }

    /// <summary>The player looks at something else now.</summary>
    protected void CancelAiming()
    {
        // ApplyPhaseChanged calls this for a boss too; for a figure that isn't the player's
        // nothing happens.
        if (IsOfPlayer && BattleActorComponent?.Parent is BattleSceneHandler handler && handler != null)
            handler.CancelBulletTime();
    }

    /// <summary>False when the skill has no scene.</summary>
    protected virtual bool PlayExSkill(Timeline? skillPlayAsset, Timeline? skillCutInAsset, SkillDataPack skillData)
    {
        FaceAsFighting(skillData);
        SkillTimelinePlayer?.PlayExSkill(skillPlayAsset, skillCutInAsset, Character!.CharacterId, skillData, Character.IsFormConversed,
            null);
        // The timeline player is called even without a scene, but the answer needs both the scene
        // and the player. On false, UseSkill starts her movement at 0 instead of placing it at its
        // end.
        return skillPlayAsset != null && SkillTimelinePlayer != null;
    }

    /// <summary>
    /// Whatever this answers, UseSkill starts the movement of a public skill at 0, so scene and
    /// movement run side by side.
    /// </summary>
    protected bool PlayPublicSkill(Timeline? skillPlayAsset, SkillDataPack skillData)
    {
        FaceAsFighting(skillData);
        if (uiHpBar != null && skillData.Excel is { IsEmpty: false, IsShowSpeechbubble: true } row)
            uiHpBar.LoadSpeechBubble(Floater!, new(0, Row.HpBarHeight, 0)).SetData(row);
        SkillTimelinePlayer?.PlayPublicSkill(skillPlayAsset);
        return skillPlayAsset != null && SkillTimelinePlayer != null;
    }

    /// <summary>Some skills turn nothing but the turret.</summary>
    private void FaceAsFighting(SkillDataPack skillData)
    {
        // The body turns if she has no turret, or if a TimelineSkillAction doesn't keep the turn
        // to it. With a turret and another kind of action the pattern fails, and the turret turns
        // alone. This is done at once, where CharacterMovementSystem turns her a little for each
        // picture.
        if (turretRotation == null || skillData.Action is TimelineSkillAction { RotateTurretOnly: false })
            Transform.Face(Character!.Direction);
        if (turretRotation != null)
            turretRotation.Turn();
    }

    // Everything else.

    private protected virtual bool ReactTo(Character fighter, ActionChangedEventArgs snapshot)
    {
        switch (snapshot.Behavior)
        {
            case BehaviorType.Dead:
                isDeadCalled = true;
                // A summoned character whose time has run out leaves instead of dying: she gets
                // the movement of a retreat, and the answer true keeps Finish from putting a death
                // over it. One who falls with time left dies like the others.
                var isCalledAway = fighter is SummonedCharacter { SummonDurationRemained: <= 0 };
                if (isCalledAway)
                {
                    ShowHpBar(false);
                    AnimationController?.PlayAnimation(BehaviorType.Retreat, ActionState.Phase01, 0, false);
                }
                Release();
                return isCalledAway;
            case BehaviorType.Dying:
                // isDeadCalled isn't set here, so that a later Retreat still gets through.
                AudioController?.AllStopImmediate();
                ShowHpBar(false);
                Rescue?.BeginEvacuation(this);
                return false;
            case BehaviorType.Retreat:
                isDeadCalled = true;
                Evacuate(snapshot);
                return false;
            case BehaviorType.EnterGround when snapshot.ActionState == ActionState.Default:
                // The callback starts the EnterGround movement after the entrance. True keeps
                // Finish from starting it earlier, under the scene.
                PlayOPTimeLine(PlayAppearanceTimeLine);
                return true;
            case BehaviorType.Paralysis or BehaviorType.Emp or BehaviorType.Purify:
                // The next ApplyActionChanged turns the animator on before it reacts, so a second
                // freeze in a row has to turn it off again, as it does here. True spares the
                // frozen figure a new movement.
                if (Animator != null)
                    Animator.Enabled = false;
                return true;
            case BehaviorType.Move:
                Say(VoiceEvent.BattleMove);
                return false;
            case BehaviorType.MoveToFormationBeacon:
                MoveOn(fighter);
                return false;
            default:
                return false;
        }
    }

    /// <summary>One voice at a time.</summary>
    private void Say(VoiceEvent line)
    {
        // If a voice is playing already, the new line is dropped, not queued.
        if (IsOfPlayer && AudioController is EntityAudioController audio && !BattleVoiceController.Instance.AnyPlaying())
            audio.PlayBattleCommonVoice(line);
    }

    private void MoveOn(Character fighter)
    {
        var here = Transform.Position;
        // An instant move sets her on her place, where CharacterMovementSystem would let her glide
        // over several pictures. Phase03 is left out, and so is a distance under 0.00001 m, the
        // root of SamePlace.
        if (fighter.CurrentAction is MoveToFormationBeaconAction
            {
                OriginalForceMoveCommandInfo.IsInstantMove: true,
                ActionState: not ActionState.Phase03
            }
            && (new Vec2(here.X, here.Z) - fighter.Position2D).SqrMagnitude >= SamePlace)
            JumpTo(fighter.PositionVisual);
        SayAllMoveOn();
    }

    private protected void SayAllMoveOn()
    {
        // MoveOn asks this for each figure that sets out. While one living member does something
        // else or follows a command of her own, the test fails, so the line has to wait for the
        // last of them.
        if (IsOfPlayer && Character!.CharacterGroup.AliveCharacters.All(static member => member is
            {
                CurrentBehavior: BehaviorType.MoveToFormationBeacon, CurrentForceMoveCommandInfo: null,
                CurrentAction.ActionState: ActionState.Default
            }))
            BattleVoiceController.Instance.PlayMoveToFormationBeacon(Battle!.CurrentFrame);
    }

    private void JumpTo(Vec3 place)
    {
        Transform.Position = place;
        GetComponentInChildren<DynamicCharacter>()?.SkipCalculation(1);
    }

    // Coming and going.

    /// <summary>Only the player's own have an entrance.</summary>
    protected void PlayOPTimeLine(Action callBack)
    {
        if (IsOfPlayer)
            CancelAiming();
        // Without a scene the callback runs at once, before this method returns; with one it runs
        // later, from GoOn.
        if (!IsOfPlayer || PlayableDirector == null || OPPlayableAsset is null)
        {
            callBack();
            return;
        }
        // Her whole tree is on the layer of the cut scene while it lasts. GoOn must bring it back
        // to Unit before the callback shows her in the battle.
        SceneObject.SetLayerOfTree(Layer.ExSkillCutScene);
        PlayScene(PlayableDirector, OPPlayableAsset, GoOn);

        void GoOn()
        {
            // The figure may be destroyed while the scene runs, and the callback would then work
            // on one that is gone.
            if (this == null)
                return;
            SceneObject.SetLayerOfTree(Layer.Unit);
            callBack();
        }
    }

    /// <summary>The battle stands still for a scene; afterwards everybody goes on where she was. `goOn` comes however it ends.</summary>
    private void PlayScene(TimelineDirector director, Timeline timeline, Action goOn) =>
        UIManager.Instance.GetOrOpenAsync<UITimelinePlayer>(screen =>
    {
        // Taken once the screen is there, so that the time it needs to open doesn't make the poses
        // stale. They are resumed before goOn, because goOn may start a movement, as the entrance
        // does, which resuming would overwrite.
        var poses = RememberPoses(BattleActorComponent);
        screen.Initialize(director, timeline, false, false, true, true, () =>
        {
            ResumePoses(poses);
            goOn();
        }, null);
    }, goOn);

    /// <summary>What everybody does just now, to go on there after a scene.</summary>
    internal static List<(CharacterVisual Visual, BehaviorType Behavior, ActionState State, float Time)> RememberPoses(BattleActorComponent? all) =>
        [.. (all?.Actors ?? []).Where(static actor => actor.SceneObject.ActiveInHierarchy
            && actor is { Character: not null, Animator: not null })
            .Select(static actor => (actor, actor.Character!.CurrentBehavior, actor.Character.CurrentActionState,
                actor.Animator!.Current.NormalizedTime))];

    /// <summary>A figure that does something else by now begins that.</summary>
    internal static void ResumePoses(List<(CharacterVisual Visual, BehaviorType Behavior, ActionState State, float Time)> poses)
    {
        foreach (var (visual, behavior, state, time) in poses)
        {
            if (visual == null || !visual.SceneObject.ActiveInHierarchy || visual.Character is not Character fighter)
                continue;
            // Someone who was 0.4 into her attack goes on at 0.4 without a blend. If she has been
            // given something else meanwhile, that starts at 0.
            var isSame = fighter.CurrentBehavior == behavior && fighter.CurrentActionState == state;
            visual.AnimationController?.PlayAnimation(fighter.CurrentBehavior, fighter.CurrentActionState, isSame ? time : 0, false);
        }
    }

    protected void PlayAppearanceTimeLine()
    {
        // This scene doesn't halt the battle or hold up the movement below, which starts in the
        // same call and also when there is no scene.
        if (PlayableDirector != null && AppearancePlayableAsset is Timeline timeline)
            TimeLinePlayer.Instance.Play(PlayableDirector, timeline, false, null, null);
        AnimationController?.PlayAnimation(BehaviorType.EnterGround, ActionState.Default, 0, false);
    }

    protected void Evacuate(ActionChangedEventArgs snapshot)
    {
        // The work is done once, in the Default phase; for another phase there is nothing to set
        // off here.
        if (snapshot.ActionState != ActionState.Default)
            return;
        Release();
        // Left active, it would keep pulling her toward the character's place on the ground while
        // she goes up.
        if (GetComponent<CharacterMovementComponent>() is CharacterMovementComponent movement)
            movement.IsActive = false;
        OpenOut(UsualRope);
    }

    /// <summary>
    /// Null when no ZorvBattleTask is there, so a caller has to allow for that.
    /// </summary>
    private static EvacuationHandler? Rescue => TaskManager.Instance.GetTask<ZorvBattleTask>()?.EvacuationHandler;

    /// <summary>A rope drops, and she goes up with it.</summary>
    private void OpenOut(long ropeSkinId)
    {
        // A rope that she has already is used again.
        if (RopeVisual == null)
            RopeVisual = EvacuationHandler.LoadRopeResource(this, ropeSkinId);
        // With a rope her movement waits until it has appeared. Without one she leaves at once,
        // and whether the evacuation is finished is checked right here.
        if (RopeVisual != null)
        {
            RopeVisual.Appear(PlayEvacuation);
            return;
        }
        PlayEvacuation();
        Rescue?.CheckEvacuationFinished(this);
    }

    public void PlayEvacuation()
    {
        SetRendererShadowsOff();
        AnimationController?.PlayAnimation(BehaviorType.Retreat, ActionState.Phase01, 0, false);
    }

    public void Dead() => Release();

    /// <summary>The character fights on, seen and moving.</summary>
    private void ApplyRevived(object? sender, HeroReviveEventArgs e)
    {
        if (this == null)
            return;
        isDeadCalled = false;
        if (RopeVisual != null)
            RopeVisual.FinishSwing(true);
        Rescue?.ReEnterBattle(this);
        // Also ends a CoDeadAni that still waits for its clip and would play the death shader on a
        // living figure. It therefore comes before the shader is undone.
        StopAllRoutines();
        SceneObject.SetActive(true);
        UndoDeadShader();
        buffIconPlayer?.Clear();
        statusEffectPlayer?.Clear();
        InitHpBar();
        InitCombatEmoji();
        RegisterWithCamera();
        Listen();
        // Left where she fell, she would glide to her new place as soon as movement is active
        // again. Without a node she stays where she is.
        if (e.Character.NearestGroundNode is GroundNode node)
            JumpTo(node.PositionVisual);
        SetVisibility(true);
        ShowCover(e.Character.GetLinkedObstacle());
        // Evacuate turned it off; without this the character would move on and leave the figure
        // behind.
        if (GetComponent<CharacterMovementComponent>() is CharacterMovementComponent movement)
            movement.IsActive = true;
    }

    // Other forms and phases.

    public void ApplyFormConversion(CharacterFormConvertedEventArgs snapshot)
    {
        if (Animator == null)
            return;
        // Read before TakeForm and used after it: 0.3 into a movement, she goes on at 0.3 in the
        // other form. The blend is skipped explicitly because a time of exactly 0 would otherwise
        // fade.
        var time = Animator.Current.NormalizedTime;
        if (TakeForm(snapshot.IsFormConversed, onlyOther: false))
            AnimationController?.PlayAnimation(Character!.CurrentBehavior, Character.CurrentActionState, time, true);
    }

    public void ApplyPhaseChanged(CharacterPhaseChangedEventArgs snapshot)
    {
        CancelAiming();
        if (Character!.TacticEntityType == TacticEntityType.Boss)
            BGMPlayer.Instance.Play(DataManager.Need<BGMData>().GetBGMExcelByRaidData(Battle!.Setting.GroundUniqueId, snapshot.PhaseID));
        // A stage that names phase 2 shows nothing when phase 3 begins. An empty path or "-1"
        // means that there is no scene.
        if (PhaseSceneOf(Battle!) is (var phase, { Length: > 0 } path) && phase == snapshot.PhaseID && path != "-1")
            ResourceService.LoadAsync<TimelineDirector>(path, template =>
            {
                // Loading takes a while, and the figure may be gone when it is done.
                if (template != null && this != null)
                    StartRoutine(CoShowPhase(template));
            });
    }

    /// <summary>Raids name a scene for one phase of their boss.</summary>
    private static (long Phase, string? Path) PhaseSceneOf(Battle battle)
    {
        // A world raid without a stage row goes on to the test for ordinary raids. If that fails
        // too, default gives a null path, which the caller's pattern on Length rejects.
        if (battle.IsWorldRaid && DataManager.Need<WorldRaidData>().TryGetStage(battle.StageId, out var world))
            return (world.TimeLinePhase, world.PhaseChangeTimelinePath);
        return battle.IsRaid && DataManager.Need<RaidData>().GetStage(battle.BattleType, battle.StageId) is RaidStageInfo stage
            ? (stage.TimeLinePhase, stage.PhaseChangeTimelinePath) : default;
    }

    /// <summary>One scene after the other; the fight may be over by then.</summary>
    private IEnumerator CoShowPhase(TimelineDirector template)
    {
        while (SkillTimelinePlayer.IsPlayingAny)
            yield return null;
        if (BattleActorComponent!.Parent is not
            {
                BattleState: BattleSceneState.InBattle,
                Battle.GameState: BattleLogicState.InProgress
            } handler)
            yield break;
        // Made after the test, so that giving up leaves nothing to clear away. The callback of the
        // scene destroys it.
        var director = SceneObject.Instantiate(template);
        handler.CancelBulletTime();
        PlayScene(director, director.Timeline!, () => Destroy(director.SceneObject));
    }

    // The end of the battle.

    private void BattleCache_GameStateChanged(object? sender, GameStateEventArgs e)
    {
        // Fallen and hidden figures stay as they are; idle is for those who still stand there.
        if (e.GameState != BattleLogicState.Finished || this == null || Character is not { Alive: true } || !SceneObject.ActiveInHierarchy)
            return;
        LookTarget = null;
        StartRoutine(CoPlayIdle());
        Battle!.StageTopographyChanged -= BattleCache_StageTopographyChanged;
    }

    /// <summary>
    /// Does nothing here; a derived figure can hook in. CoPlayIdle calls it after each frame of its
    /// first wait and once more behind it, so it also runs when the movement was over already.
    /// </summary>
    protected virtual void SetFormConversionIdleMotionInBattleFinished()
    {
    }

    private IEnumerator CoPlayIdle()
    {
        if (Animator == null || AnimationController is not CharacterAnimationController motions)
            yield break;
        // 1 is the end of the movement: she finishes what she is doing first.
        while (Animator.Current.NormalizedTime < 1)
        {
            yield return WaitEndOfFrame.Instance;
            SetFormConversionIdleMotionInBattleFinished();
        }
        SetFormConversionIdleMotionInBattleFinished();
        // Asked again after each wait, since she may have fallen or been taken into a scene in the
        // meantime.
        if (IsLeftAlone())
            yield break;
        // An attack left in its start, its shots or its delay gets its Phase06 before idle. After
        // another movement she goes to idle directly.
        if (Character!.CurrentAction is NewNormalAttackAction
            && motions.LastAnimatorState is AnimatorStateName.AttackStart or AnimatorStateName.AttackIng or AnimatorStateName.AttackDelay)
        {
            motions.PlayAnimation(Character.CurrentAction.BehaviorType, ActionState.Phase06, 0, false);
            // Gives the animator a frame to take up the new movement; asked at once, it might
            // still report the old one.
            yield return WaitEndOfFrame.Instance;
            // Goes on when the blend is over and the movement has reached its end or given way to
            // another. Without IsPlaying she would wait for that other one too.
            while (Animator != null && (Animator.IsBlending || Animator.Current.NormalizedTime < 1
                && motions.IsPlaying(Character.CurrentAction?.BehaviorType ?? BehaviorType.None, ActionState.Phase06)))
                yield return null;
            if (IsLeftAlone())
                yield break;
        }
        motions.PlayAnimation(BehaviorType.Idle, ActionState.Default, 0, false);
    }

    /// <summary>The character has fallen, or the victory's own scene has her.</summary>
    private bool IsLeftAlone() => Animator == null || Character is not { Alive: true } || GetComponentInParent<TimelineActor>() != null;

    /// <summary>Clips call it.</summary>
    public void OnAnimationEvent(ClipEvent e)
    {
    }
}
