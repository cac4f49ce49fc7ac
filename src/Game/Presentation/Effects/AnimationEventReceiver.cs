/*
 * Lets animation clips bring effects and change the dithering, shadows and child renderers of a
 * model. The dither and shadow events go through `CachedRenderers`, which is refilled on enabling.
 * Their delayed forms run as routines with a flag beside them, so that a change still happens when
 * hiding the model stops the routine. The variant with bones gathers renderers differently and
 * hangs an effect from the bone that its `CharacterAnimationEventEffect` names. That component is
 * started by `InitTimer` and destroys its own object when its time is up, or earlier if it is
 * hidden while waiting.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Beside a model's animator: its clips call these operations at chosen moments, so that a movement brings its own effects,
/// shadows and looks.
/// </summary>
public class AnimationEventReceiver : Behaviour
{
    private const string DitherKey = "_DITHER_HORIZONTAL_LINES";

    /// <summary>
    /// True from the delayed call until the change has been made.
    /// </summary>
    private bool queueDisableDither, queueEnableShadow;

    /// <summary>Those that the events change.</summary>
    public Renderer[] CachedRenderers { get; set; } = [];

    /// <summary>Effects that go when the model goes.</summary>
    public List<SceneObject> ComplexFxInstanceList { get; } = [];

    protected override void OnEnable()
    {
        // The renderers come first, so that a change still queued reaches the present ones.
        RefreshCachedRenderers();
        ExecuteQueuedAnimationEvents();
    }

    protected override void OnDisable()
    {
        // Stopping the routines would lose their changes, so the flags carry them out now. If a
        // model is hidden half a second into a delay of two, its shadows come on at once.
        StopAllRoutines();
        ExecuteQueuedAnimationEvents();
    }

    protected override void OnDestroy()
    {
        foreach (var instance in ComplexFxInstanceList)
            Destroy(instance);
        ComplexFxInstanceList.Clear();
    }

    public virtual void RefreshCachedRenderers() => CachedRenderers = [.. GetComponentsInChildren<Renderer>()];

    /// <summary>What was put off must not get lost.</summary>
    public void ExecuteQueuedAnimationEvents()
    {
        if (queueDisableDither)
            AniEvt_DisableDitherLines();
        if (queueEnableShadow)
            AniEvt_EnableShadows();
    }

    public virtual void AniEvt_InstantiateFx(Template? template) => Instantiate(template, Transform);

    protected static void Instantiate(Template? template, Transform parent)
    {
        if (template == null)
            return;
        // Placed on its parent first, whatever pose the template has, then shown, and only then
        // timed. An effect without the timing component gets no timer here.
        var made = template.Create(parent);
        made.Transform.LocalPosition = Vector3.Zero;
        made.Transform.LocalRotation = Quaternion.Identity;
        made.Transform.LocalScale = Vector3.One;
        made.SetActive(true);
        made.GetComponent<CharacterAnimationEventEffect>()?.InitTimer();
    }

    public void AniEvt_InstantiateFxWithInfo(InstantiateFxInfoBase? info)
    {
        // Only what the character owns is remembered and destroyed with it; other instances have
        // to end by themselves.
        if (info?.InstantiateFrom(this) is SceneObject made && info.CharacterOwnsInstance)
            ComplexFxInstanceList.Add(made);
    }

    public void AniEvt_ControlFxWithInfo(ControlFxInstanceInfoBase? info) => info?.ExecuteFrom(this);

    public void AniEvt_EnableDitherLines() => SetDither(true);

    public void AniEvt_DisableDitherLines()
    {
        // Cleared whichever way the call came, directly, from the routine or from the queue, so
        // that `OnEnable` and `OnDisable` don't repeat it.
        queueDisableDither = false;
        SetDither(false);
    }

    public void AniEvt_DisableDitherLinesAfterSec(float delay)
    {
        queueDisableDither = true;
        StartRoutine(CoDelayAction(delay, AniEvt_DisableDitherLines));
    }

    public void AniEvt_EnableShadows()
    {
        queueEnableShadow = false;
        SetShadows(true);
    }

    public void AniEvt_EnableShadowsAfterSec(float delay)
    {
        queueEnableShadow = true;
        StartRoutine(CoDelayAction(delay, AniEvt_EnableShadows));
    }

    public void AniEvt_DisableShadows() => SetShadows(false);

    public void AniEvt_EnableChildRenderer(int index) => EnableDirectChildRenderer(index, true);

    public void AniEvt_DisableChildRenderer(int index) => EnableDirectChildRenderer(index, false);

    public void AniEvt_DisableTurretRotation() => SceneObject.Call("DisableTurretRotation");

    /// <summary>In materials of their own: a shared one would change every figure that wears it.</summary>
    private void SetDither(bool isOn)
    {
        // A renderer may have been destroyed since the list was filled.
        foreach (var renderer in CachedRenderers)
            if (renderer != null)
                renderer.OwnMaterial.SetKeyword(DitherKey, isOn);
    }

    private void SetShadows(bool isOn)
    {
        foreach (var renderer in CachedRenderers)
            if (renderer != null)
                renderer.CastsShadow = isOn;
    }

    /// <summary>
    /// Counts the direct children of this transform, not `CachedRenderers`. An index out of range
    /// or a child without a renderer is passed over.
    /// </summary>
    public void EnableDirectChildRenderer(int index, bool enable)
    {
        if (index >= 0 && index < Transform.ChildCount && Transform.GetChild(index).GetComponent<Renderer>() is Renderer renderer)
            renderer.Enabled = enable;
    }

    private static IEnumerator CoDelayAction(float delay, Action action)
    {
        yield return new WaitSeconds(delay);
        action();
    }
}

/// <summary>For models whose effects hang from bones.</summary>
public sealed class AnimationEventReceiverWithBones : AnimationEventReceiver
{
    /// <summary>
    /// Looked up by `ParentIndex`. An empty entry stands for the model's own transform.
    /// </summary>
    public Transform?[] fxParentBones = [];

    /// <summary>One a child: its own, or that of what follows it.</summary>
    public override void RefreshCachedRenderers()
    {
        var found = new List<Renderer>();
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.GetChild(i);
            // A follower's renderer may sit deeper and be inactive for now, so it is searched for
            // below. Children with neither add nothing, so positions in the list can differ from
            // child indices.
            if ((child.GetComponent<Renderer>()
                ?? (child.GetComponent<FxFollower>() != null ? child.GetComponentInChildren<Renderer>(includeInactive: true)
                    : null)) is Renderer renderer)
                found.Add(renderer);
        }
        CachedRenderers = [.. found];
    }

    public override void AniEvt_InstantiateFx(Template? template)
    {
        // Checked here already, because `ParentFor` reads the template's root.
        if (template != null)
            Instantiate(template, ParentFor(template));
    }

    private Transform ParentFor(Template template)
    {
        if (template.Root.GetComponent<CharacterAnimationEventEffect>() is not CharacterAnimationEventEffect effect)
            return Transform;
        // With three bones, index 2 takes the last one, while 3 is logged as an error and falls
        // back to the model's own transform.
        if (effect.ParentIndex >= 0 && effect.ParentIndex < fxParentBones.Length)
            return fxParentBones[effect.ParentIndex] is Transform bone && bone != null ? bone : Transform;
        // Index 0 gets here only when there are no bones at all, which is worth a message but no
        // error.
        if (effect.ParentIndex == 0)
            Log.Message($"Animation Fx Instancing: no target bones, using Animator root. [{Name}] - [{template.Name}]");
        else
            Log.Error($"Animation Fx Instancing: bone index out of bounds. [{Name}].parentCount[{fxParentBones.Length}] vs [{template.Name}].parentIndex[{effect.ParentIndex}]");
        return Transform;
    }
}

/// <summary>On an effect that a clip brings: how long it lives.</summary>
public sealed class CharacterAnimationEventEffect : Behaviour
{
    public enum LifeType
    {
        /// <summary>Its particles end it.</summary>
        ParticleStopAction,
        /// <summary>
        /// Waits by `WaitSeconds`, the next one by `WaitRealSeconds`.
        /// </summary>
        ScaledTimer,
        UnscaledTimer,
        /// <summary>
        /// Until the director above reaches its full duration.
        /// </summary>
        SyncParentTimeline,
        /// <summary>
        /// For `TimerTypeDuration` on the director's clock, but no longer than the director lasts.
        /// </summary>
        ParentTimelineTimer,
    }

    /// <summary>
    /// True while a routine waits to end the effect; `OnDisable` then ends it instead.
    /// </summary>
    private bool isDestroyQueuedButNotExecuted;

    public LifeType LifeMode;

    /// <summary>Seconds.</summary>
    public float TimerTypeDuration;

    /// <summary>Among the bones of the receiver.</summary>
    public int ParentIndex;

    public void InitTimer()
    {
        if (LifeMode is LifeType.ScaledTimer or LifeType.UnscaledTimer)
            StartRoutine(CoWait());
        else if (LifeMode is LifeType.SyncParentTimeline or LifeType.ParentTimelineTimer)
            StartRoutine(CoFollowTimeline());
    }

    private IEnumerator CoWait()
    {
        isDestroyQueuedButNotExecuted = true;
        yield return LifeMode == LifeType.ScaledTimer ? new WaitSeconds(TimerTypeDuration) : new WaitRealSeconds(TimerTypeDuration);
        End();
    }

    private IEnumerator CoFollowTimeline()
    {
        if (GetComponentInParent<TimelineDirector>() is TimelineDirector director)
        {
            isDestroyQueuedButNotExecuted = true;
            // For a timer of 4 started at 3 in a timeline of 5, the end is the smaller of 7 and 5,
            // so 5.
            var end = LifeMode == LifeType.SyncParentTimeline ? director.Duration
                : Math.Min(director.Time + TimerTypeDuration, director.Duration);
            // A director that is destroyed ends the wait as well. Without one above, the effect
            // ends at once.
            while (director != null && director.Time < end)
                yield return null;
        }
        End();
    }

    private void End()
    {
        // Cleared before destroying, so that an `OnDisable` this brings about doesn't call `End`
        // again.
        isDestroyQueuedButNotExecuted = false;
        Destroy(SceneObject);
    }

    /// <summary>Hidden before its time is up, it doesn't linger.</summary>
    protected override void OnDisable()
    {
        StopAllRoutines();
        if (isDestroyQueuedButNotExecuted)
            End();
    }
}
