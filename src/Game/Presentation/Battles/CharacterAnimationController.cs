/*
 * Picks and starts the animator state for a fighter's behavior and phase, and scales its speed so
 * that the clip fills the time the battle grants it. The call that takes a phase looks up the
 * state in the mapping table and hands on to the overload that does the work: blend time, stance
 * at cover, speed, start, then sound. That overload records LastAnimatorState, by which the next
 * blend is chosen. A remembered stance and one running speed watcher also carry over between
 * calls. The visual must have its character before a controller is made, since the constructor
 * already asks the fighter.
 */
using System.Collections;
using AnimatorRow = Zorv.Tables.AnimatorData;

namespace Zorv.Presentation;

/// <summary>Turns what a fighter does into a movement of her figure, which lasts as long as the deed.</summary>
public sealed class CharacterAnimationController
{
    private const string Layer = AnimatorController.LayerName + ".", Normal = "Normal.", Stand = "Stand.", Kneel = "Kneel.";

    /// <summary>In logic frames, where no table tells it.</summary>
    private const float UsualBlend = 4;

    private const float Slowest = 0.1f;

    private const string UsualCharacter = "Default";

    /// <summary>By character id or "Default", from deed and phase to movement. Read once.</summary>
    private static Dictionary<string, Dictionary<BehaviorType, Dictionary<ActionState, AnimatorStateName>>>? mappingDictionary;

    private readonly CharacterVisual characterVisual;
    /// <summary>
    /// Part of the shared static table when her id or Default was found there, so a change to it
    /// would reach other fighters too.
    /// </summary>
    private readonly Dictionary<BehaviorType, Dictionary<ActionState, AnimatorStateName>> animationMap;
    private readonly List<Blend> blendList;
    private readonly AnimatorRow animatorData;
    private IEnumerator? currentSpeedChecker;
    /// <summary>
    /// The stance of her last reload or move end, so that she can hold it when the cover is gone.
    /// GetPrefix reads and writes it.
    /// </summary>
    private string lastPrefixWithObstacle = "";

    public CharacterAnimationController(Animator animator, CharacterVisual characterVisual)
    {
        Animator = animator;
        this.characterVisual = characterVisual;
        // A failed read leaves an empty table, and that is kept as well: it isn't tried again, and
        // no deed finds a movement.
        mappingDictionary ??= Read();
        var id = $"{Fighter.CharacterId}";
        // Her own entry counts as a whole: a deed missing from it isn't looked up under Default.
        animationMap = mappingDictionary.GetValueOrDefault(id) ?? mappingDictionary.GetValueOrDefault(UsualCharacter) ?? [];
        blendList = DataManager.Need<AnimationBlendData>().GetBlendList(Fighter.WeaponType);
        animatorData = RowOf(animator.Controller);
    }

    public Animator? Animator { get; private set; }

    /// <summary>0 before the first.</summary>
    public AnimatorStateName LastAnimatorState { get; private set; }

    private Character Fighter => characterVisual.Character!;

    private static Dictionary<string, Dictionary<BehaviorType, Dictionary<ActionState, AnimatorStateName>>> Read()
    {
        // An unreadable file or broken JSON costs the fighters their movements but not the battle.
        // Other exceptions go on to the constructor's caller.
        try
        {
            return JsonService.DeserializeClass<Dictionary<string, Dictionary<BehaviorType, Dictionary<ActionState, AnimatorStateName>>>>(
                SkillDataFile.ReadBattleFile("AnimationMappingData")) ?? [];
        }
        catch (Exception error) when (error is IOException or Newtonsoft.Json.JsonException)
        {
            Log.Error("Nobody knows how fighters move", error);
            return [];
        }
    }

    private static AnimatorRow RowOf(AnimatorController? controller) =>
        controller is null ? default : DataManager.Need<Data.AnimatorData>().GetData(controller.Name);

    /// <summary>A deed that has no movement changes nothing.</summary>
    public void PlayAnimation(BehaviorType type, ActionState state, float normalizedTime, bool skipBlend)
    {
        if (animationMap.TryGetValue(type, out var states) && states.TryGetValue(state, out var name))
            PlayAnimation(type, name, normalizedTime, skipBlend);
    }

    public void PlayAnimation(BehaviorType type, AnimatorStateName state, float normalizedTime, bool skipBlend)
    {
        // The pattern catches a plain null; the == after it asks the type's own operator, which
        // can still call a held reference null.
        if (Animator is not Animator animator || animator == null)
            return;
        // Must come before LastAnimatorState is set below, as the row is looked up by the movement
        // that she leaves.
        var blend = GetBlendTime(type, state);
        var name = GetPrefix(type, state) + state + (state == AnimatorStateName.Reload && PicksOther() ? "Random" : "");
        if (animator.HasState(name))
        {
            var speed = SetSpeedMultiplier(state);
            // A given time, or the same one-shot movement again, starts hard: a repeated shot
            // begins anew at 0 instead of fading into itself.
            if (normalizedTime != 0 || skipBlend || !animator.Current.IsLooping && animator.Current.IsName(name))
                animator.Play(name, normalizedTime);
            else
                // A share of the movement that she leaves. A figure that can't move at all still comes to stand in the next one.
                animator.CrossFadeSeconds(name, blend / Math.Max(speed, Slowest) * animator.Current.Length, 0);
            // Both deaths count for everyone, a retreat just for a summoned character. The routine
            // runs on the visual, which can stop it when she is revived.
            if (type is BehaviorType.Dead or BehaviorType.GroggyDead || type == BehaviorType.Retreat && Fighter is SummonedCharacter)
                characterVisual.StartRoutine(CoDeadAni(LengthOf(state)));
        }
        else
        {
            // Without a state for this stance or variant, the bare name on the layer is used. No
            // speed has been set on this way, so the blend isn't divided by one.
            animator.CrossFadeSeconds(Layer + state, blend * animator.Current.Length, 0);
        }
        LastAnimatorState = state;
        if (characterVisual.AudioController is EntityAudioController audio
            && (Fighter.GroupTag == Fighter.BattleCache.PlayerGroup.GroupTag || Fighter.TacticEntityType == TacticEntityType.Boss))
            audio.OnPlayAnimation(name, Fighter.IsFormConversed);
    }

    /// <summary>
    /// The caller tests for a reload first, so other movements draw no number. It is out of 10000:
    /// a RandomAnimationOutput of 2500 picks the other one about one time in four.
    /// </summary>
    private bool PicksOther() => (Fighter.IsFormConversed ? Fighter.UseRandomMotionInFormConversed : Fighter.UseRandomMotionInFormDefault)
        && SceneRandom.Next(0, 10000) < ConstData.CombatData.RandomAnimationOutput;

    private float LengthOf(AnimatorStateName state) =>
        Data.AnimatorData.GetStateData(animatorData, $"{state}") is AniStateData known ? known.Length : Animator!.Current.Length;

    public bool IsPlaying(BehaviorType type, ActionState state)
    {
        if (Animator == null || !animationMap.TryGetValue(type, out var states) || !states.TryGetValue(state, out var name))
            return false;
        // The stance is worked out as of now, not as of the start, and asking may update the
        // remembered one. Both variants count, because the draw isn't stored.
        var full = GetPrefix(type, name) + name;
        return Animator.Current.IsName(full) || Animator.Current.IsName(full + "Random");
    }

    // Standing in the open, behind something, or kneeling there.

    private string GetPrefix(BehaviorType type, AnimatorStateName state)
    {
        // Leaves the remembered stance as it is, unlike the next case.
        if (type == BehaviorType.TSSInteract)
            return Layer;
        // Whatever is neither a normal attack nor one of these four states has no stance, and
        // makes her forget the one she held.
        if (type is not (BehaviorType.NormalAttack01 or BehaviorType.NormalAttack02 or BehaviorType.NormalAttack03)
            && state is not (AnimatorStateName.Idle or AnimatorStateName.MoveEndRootMotion or AnimatorStateName.AttackReadyStart
                or AnimatorStateName.AttackReadyEnd))
        {
            lastPrefixWithObstacle = Normal;
            return Layer;
        }
        var isRemembered = state is AnimatorStateName.Reload or AnimatorStateName.MoveEnd or AnimatorStateName.MoveEndRootMotion;
        if ((Fighter.GetLinkedObstacle() ?? Fighter.PathFinder?.ObstacleToAttackTarget?.GroundObstacle) is not GroundObstacle cover)
        {
            var last = lastPrefixWithObstacle != "" ? lastPrefixWithObstacle : Normal;
            // `last` was read before this, so the present movement still has the old stance. She
            // reloads kneeling and loses her cover: the next attack kneels, the next reload kneels
            // too, and after it comes Normal.
            if (isRemembered)
                lastPrefixWithObstacle = Normal;
            return Layer + last;
        }
        // Cover of type All lets her stand if she has the motion. Failing that, or behind other
        // cover, she kneels if she can, and otherwise moves as in the open.
        var stance = cover.CoverMotionType == CoverMotionType.All && Fighter.CanUseObstacleOfStandMotion ? Stand
            : Fighter.CanUseObstacleOfKneelMotion ? Kneel : Normal;
        if (isRemembered)
            lastPrefixWithObstacle = stance;
        return Layer + stance;
    }

    private float GetBlendTime(BehaviorType type, AnimatorStateName state)
    {
        // The first row that fits wins.
        foreach (var row in blendList)
            if (row.From == LastAnimatorState && row.To == state)
                return row.Time;
        // At 30 frames a second this is 4 / 30 = 0.133. The caller multiplies it by the length of
        // the movement being left, so 1.5 s gives a fade of 0.2 s at speed 1. Other types change
        // at once.
        return type == BehaviorType.NormalAttack01 ? UsualBlend / Fighter.BattleCache.GameTime.FramePerSecond : 0;
    }

    // How fast.

    /// <summary>1 for whatever has its own pace.</summary>
    private float SetSpeedMultiplier(AnimatorStateName state)
    {
        if (Animator is not { Controller: AnimatorController controller } animator || animator == null)
            return 1;
        if (state is AnimatorStateName.MoveIng or AnimatorStateName.MoveJump or AnimatorStateName.MoveCallsign)
        {
            // 300 over a default of 200 gives 1.5, and a charm rate of 5000 halves that to 0.75.
            // The lower bound of 1 keeps a default of 0 from dividing.
            var pace = (float)Fighter.CurrentStat[StatType.MoveSpeed] / Math.Max(1, Fighter.DefaultStat[StatType.MoveSpeed]);
            if (Fighter.CurrentAction is CharmedAction charmed)
                pace *= charmed.MoveSpeedRate * 0.0001f;
            animator.SetFloat($"{state}", pace);
            Watch(StatType.MoveSpeed, state);
            return pace;
        }
        var seconds = SecondsOf(state);
        if (seconds <= 0 || Data.AnimatorData.GetStateData(RowOf(controller), $"{state}") is not AniStateData known)
            return 1;
        // A clip of 1 s that has 0.5 s in the battle plays at speed 2.
        var speed = known.Length / seconds;
        animator.SetFloat(known.SpeedParameterName, speed);
        Watch(StatType.NormalAttackSpeed, state);
        return speed;
    }

    /// <summary>How long the battle gives her for it; not above 0 when it doesn't say.</summary>
    private float SecondsOf(AnimatorStateName state)
    {
        var key = state switch
        {
            AnimatorStateName.AttackStart => "AttackStartDuration",
            AnimatorStateName.AttackIng => "AttackIngDuration",
            AnimatorStateName.AttackDelay => "AttackBurstRoundOverDelay",
            AnimatorStateName.AttackEnd => "AttackEndDuration",
            AnimatorStateName.Reload => "AttackReloadDuration",
            AnimatorStateName.AttackReadyStart => "AttackReadyStartDuration",
            AnimatorStateName.AttackReadyEnd => "AttackReadyEndDuration",
            AnimatorStateName.MoveEnd or AnimatorStateName.MoveEndRootMotion => "AttackEnterDuration",
            _ => null,
        };
        // The frames come from the slot of NormalAttack01, whichever attack is being shown.
        if (key is null || !Fighter.TryGetNormalAttackAnimationFrame(SkillSlot.NormalAttack01, key, out var frames))
            return -1;
        var seconds = frames / (float)Fighter.BattleCache.GameTime.FramePerSecond;
        // Attack speed counts in ten-thousandths: 30 frames at 30 a second are 1 s, and 20000
        // makes that 0.5 s. AttackEnterDuration isn't shortened by it.
        return key == "AttackEnterDuration" ? seconds : seconds / (Fighter.CurrentStat[StatType.NormalAttackSpeed] * 0.0001f);
    }

    /// <summary>A fighter made faster meanwhile moves faster at once.</summary>
    private void Watch(StatType stat, AnimatorStateName state)
    {
        // The battle runs the routine, not the figure, so it has to end by itself once the
        // animator is gone. The old one is stopped first, or two would set speeds side by side.
        var routines = Fighter.BattleCache.Routines;
        routines.StopCoroutine(currentSpeedChecker);
        currentSpeedChecker = CoCheckSpeed(stat, Fighter.CurrentStat[stat], state);
        routines.StartCoroutine(currentSpeedChecker);
    }

    /// <summary>
    /// Ends after one change: SetSpeedMultiplier calls Watch again, which starts a new routine with
    /// the new value, so further changes are followed too.
    /// </summary>
    private IEnumerator CoCheckSpeed(StatType stat, long before, AnimatorStateName state)
    {
        while (Animator != null && Fighter.CurrentStat[stat] == before)
            yield return WaitForPreUpdate.Next;
        if (Animator != null)
            SetSpeedMultiplier(state);
    }

    private IEnumerator CoDeadAni(float seconds)
    {
        // Without this flag nothing is waited for, and the shader starts together with the
        // movement.
        if (characterVisual.DeathShaderAfterAniClip)
            yield return new WaitSeconds(seconds);
        characterVisual.PlayDeadShader();
    }
}
