/*
 * Lets scenery be found by number and animated by name, and removes a dropped reward after its
 * animation. PropAnimationVisual and PropFxVisual enter themselves in PropAnimationVisualManager
 * when they initialize, and callers get them back as IPropAnimationVisual. One plays named clips,
 * the other switches a particle effect on and off. The routine form of PlayAnimation has to be run
 * as a coroutine, and calls back when the movement's time is over. DropItemBoxVisual stands apart
 * and uses no number.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A piece of scenery that a stage's script can move, by its number.</summary>
public interface IPropAnimationVisual
{
    public SceneObject SceneObject { get; }

    public void Initialize();

    public void PlayAnimation(string animationName);

    /// <summary>As it is before the movement.</summary>
    public void ResetAnimation(string animationName);

    public IEnumerator PlayAnimation(string animationName, Action? onComplete);
}

public sealed class PropAnimationVisualManager : MonoSingleton<PropAnimationVisualManager>
{
    /// <summary>
    /// May still hold props whose scene object is gone; GetPoropAnimationVisual filters them out.
    /// </summary>
    private readonly Dictionary<int, IPropAnimationVisual> propAnimationTable = [];

    /// <summary>The first under a number stays, as long as it is there.</summary>
    public void AddPropAnimationVisual(int key, IPropAnimationVisual visual)
    {
        // Asks through the getter, not the table, so a destroyed prop's number counts as free: if
        // the prop under 3 is gone, the next one with 3 replaces it.
        if (GetPoropAnimationVisual(key) is null)
            propAnimationTable[key] = visual;
    }

    /// <summary>
    /// Gives null both for an unknown number and for a prop that no longer exists.
    /// </summary>
    public IPropAnimationVisual? GetPoropAnimationVisual(int key) =>
        propAnimationTable.GetValueOrDefault(key) is IPropAnimationVisual visual && visual.SceneObject != null ? visual : null;

    public void ClearPropAnimationVisual() => propAnimationTable.Clear();
}

public class PropAnimationVisual : Behaviour, IPropAnimationVisual
{
    public int propKey;

    private bool isInitialized;

    protected ClipPlayer? PropAnimation { get; private set; }

    protected override void OnStart() => Initialize();

    public void Initialize()
    {
        // Initialize may be called from outside before OnStart does it; the second call changes
        // nothing.
        if (isInitialized)
            return;
        isInitialized = true;
        PropAnimation = GetComponentInChildren<ClipPlayer>();
        // Registers even when no player was found; playing then moves nothing, but the routine
        // still calls back.
        PropAnimationVisualManager.Instance.AddPropAnimationVisual(propKey, this);
    }

    public void PlayAnimation(string animationName) => PropAnimation?.Play(animationName);

    /// <summary>
    /// Plays the clip, sets it to its start, writes that pose with Sample and stops, so the prop
    /// rests in the first pose. The time must be set before Sample. An unknown name leaves the prop
    /// as it is.
    /// </summary>
    public void ResetAnimation(string animationName)
    {
        if (PropAnimation?[animationName] is not ClipState clip)
            return;
        PropAnimation.Play(animationName);
        clip.NormalizedTime = 0;
        PropAnimation.Sample();
        PropAnimation.Stop();
    }

    public IEnumerator PlayAnimation(string animationName, Action? onComplete)
    {
        PlayAnimation(animationName);
        // Waits the clip's length; with an unknown clip there is no wait and the callback comes at
        // once.
        if (PropAnimation?[animationName] is ClipState clip)
            yield return new WaitSeconds(clip.Length);
        onComplete?.Invoke();
    }
}

/// <summary>Also has a camera of its own, to be watched by.</summary>
public sealed class PropAnimationWithCameraVisual : PropAnimationVisual
{
    public Camera? animationCamera;

    /// <summary>What is left of the way after each picture.</summary>
    public float lerpT = 0.1f;
    /// <summary>
    /// The glide ends once the camera is this near its goal; it isn't set exactly onto it.
    /// </summary>
    public float transitionDistance = 0.1f;

    public IEnumerator SwitchCameraToAnimationCamera(Camera originalCamera)
    {
        if (animationCamera is not Camera camera || camera == null)
            yield break;
        // The goal must be read before Hand, which moves this camera to where the original one
        // stands.
        var goal = camera.Transform.Position;
        Hand(originalCamera, camera);
        while (Vector3.DistanceSquared(camera.Transform.Position, goal) > transitionDistance * transitionDistance)
        {
            // With lerpT 0.1, a distance of 10 shrinks to 1 and then to about 0.1. The steps go by
            // frames, not by seconds.
            camera.Transform.Position = goal + (camera.Transform.Position - goal) * Math.Clamp(lerpT, 0, 1);
            yield return null;
        }
    }

    /// <summary>
    /// The way back is a cut: the original camera goes on from the animation camera's position
    /// without a glide.
    /// </summary>
    public void SwitchCameraToOriginalCamera(Camera originalCamera)
    {
        if (animationCamera != null)
            Hand(animationCamera, originalCamera);
    }

    private static void Hand(Camera from, Camera to)
    {
        // Only the position is handed over; rotation stays the receiver's own. It is switched on
        // before the other goes off, so one of the two stays active.
        to.Transform.Position = from.Transform.Position;
        to.SceneObject.SetActive(true);
        from.SceneObject.SetActive(false);
    }
}

/// <summary>Only an effect; it has one movement, whatever the name.</summary>
public sealed class PropFxVisual : Behaviour, IPropAnimationVisual
{
    public int propKey;

    private ParticleEffect? propFx;
    private bool isInitialized;

    protected override void OnCreate() => Initialize();

    public void Initialize()
    {
        if (isInitialized)
            return;
        isInitialized = true;
        // The effect may sit on an inactive child, which a plain search would pass over.
        propFx = GetComponentInChildren<ParticleEffect>(includeInactive: true);
        PropAnimationVisualManager.Instance.AddPropAnimationVisual(propKey, this);
    }

    private void Show(bool isShown)
    {
        // Both objects are switched, since the effect stays unseen while either its own object or
        // a parent is off.
        SceneObject.SetActive(isShown);
        propFx?.SceneObject.SetActive(isShown);
    }

    public void PlayAnimation(string animationName)
    {
        Show(true);
        propFx?.Play();
    }

    public void ResetAnimation(string animationName) => Show(false);

    public IEnumerator PlayAnimation(string animationName, Action? onComplete)
    {
        PlayAnimation(animationName);
        // Without an effect the wait is 0 seconds. The prop is hidden before the callback, whereas
        // the plain PlayAnimation leaves it shown.
        yield return new WaitSeconds(propFx?.Duration ?? 0);
        Show(false);
        onComplete?.Invoke();
    }
}

/// <summary>A reward that falls, is seen, and goes.</summary>
public sealed class DropItemBoxVisual : EntityVisual
{
    public Animator? animator;

    protected override void OnCreate()
    {
        base.OnCreate();
        // An animator that is already set is kept; the children are searched only when there is
        // none.
        if (animator == null)
            animator = GetComponentInChildren<Animator>();
    }

    public void Initialize()
    {
        // The lifetime is the length of the animation current at this call, so that one must
        // already be the fall.
        if (animator != null)
            StartRoutine(Leave(animator.Current.Length));
    }

    private IEnumerator Leave(float seconds)
    {
        yield return new WaitSeconds(seconds);
        Destroy(SceneObject);
    }
}
