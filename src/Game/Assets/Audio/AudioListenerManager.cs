/*
 * Owns the SoundListener, makes it on first use and hangs it under either the interface root or a
 * camera. Placement goes through Move, which changes the parent and then lets a routine glide the
 * local pose to its goal, a newer glide replacing the one under way. The muffling pair works apart
 * from placement, on the listener's filters and on the output volume.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Assets;

/// <summary>The one ear of the game: before the interface, or along a camera's view.</summary>
public sealed class AudioListenerManager : MonoSingleton<AudioListenerManager>
{
    public const float DefaultAnimateDuration = 0.2f;

    private const float Muffled = 0.6f, LowPass = 8888, HighPass = 666, BattleDistance = 12;

    private static readonly Vector3 BeforeInterface = new(0, 0, -2000);

    private SoundListener? listenerComponent;
    private Routine? animateRoutine;

    /// <summary>Where the interface hangs; this object itself until a screen manager says so.</summary>
    public Transform? UiRoot { get; set; }

    public Transform? CameraLookTarget { get; set; }

    public SoundListener MainAudioListener
    {
        get
        {
            if (listenerComponent == null)
                listenerComponent = new SceneObject("AudioListener", Transform).AddComponent<SoundListener>();
            return listenerComponent;
        }
    }

    protected override void OnCreate() => SetListenerAsUIMode(DefaultAnimateDuration);

    public void SetListenerAsUIMode(float animateDuration) => Move(UiRoot ?? Transform, BeforeInterface, animateDuration);

    public void SetListenerAsBattleMode(float animateDuration)
    {
        // Without a game camera or a look target the listener stays where it was.
        if (UIManager.Instance.GameCamera is var camera && camera != null && CameraLookTarget is Transform target)
            SetListener(camera.Transform, target, animateDuration, BattleDistance);
    }

    public void SetListener(Transform camTransform, Transform lookTargetTransform, float animateDuration, float maxDistanceFromTarget) =>
        Move(camTransform, GetListenerTargetLocalPosition(camTransform, lookTargetTransform, maxDistanceFromTarget), animateDuration);

    /// <summary>On the camera's axis, before the target's depth, never behind the camera.</summary>
    public static Vector3 GetListenerTargetLocalPosition(Transform camTransform, Transform lookTargetTransform, float maxDistanceFromTarget)
    {
        if (camTransform == lookTargetTransform)
            return default;
        var depth = camTransform.ToLocal(lookTargetTransform.Position).Z;
        // At world scale one, local and world units agree, so plain subtraction does: depth 30
        // with limit 12 gives 18, and depth 8 gives 0, the camera's own place.
        if ((camTransform.WorldScale - Vector3.One).Length() < 0.00001f)
            return new(0, 0, Math.Max(depth - maxDistanceFromTarget, 0));
        // Under a scaled camera the limit still counts in world units, so the step back is taken
        // in world space: at scale 2, local depth 15 is 30 away, 12 back leaves 18, which is local
        // 9.
        var target = camTransform.ToWorld(new(0, 0, depth));
        var way = camTransform.Position - target;
        return way.Length() <= maxDistanceFromTarget ? default
            : camTransform.ToLocal(target + way / Math.Max(way.Length(), 0.0001f) * maxDistanceFromTarget);
    }

    private void Move(Transform parent, Vector3 to, float duration)
    {
        var ear = MainAudioListener.Transform;
        ear.SetParent(parent);
        ear.LocalScale = Vector3.One;
        // On an inactive object only the parent and scale change; no glide starts.
        if (!SceneObject.ActiveInHierarchy)
            return;
        // Two glides at once would both write the pose in each frame.
        StopRoutine(animateRoutine);
        animateRoutine = StartRoutine(CoAnimateListenerLocalTransform(ear, to, duration <= 0.01f ? 0 : duration));
    }

    private static IEnumerator CoAnimateListenerLocalTransform(Transform ear, Vector3 to, float duration)
    {
        // Read after the new parent is set, so both ends of the glide are in that parent's space.
        var (from, turned) = (ear.LocalPosition, ear.LocalRotation);
        for (var elapsed = 0f; elapsed < duration; elapsed += Time.UnscaledDelta)
        {
            var share = elapsed / duration;
            ear.LocalPosition = Vector3.Lerp(from, to, share);
            ear.LocalRotation = Quaternion.Lerp(turned, Quaternion.Identity, share);
            yield return null;
        }
        // The loop ends before share reaches 1, so the exact goal is set here; a zero duration
        // skips the loop and comes straight to this.
        ear.LocalPosition = to;
        ear.LocalRotation = Quaternion.Identity;
    }

    /// <summary>Everything sounds from behind a wall.</summary>
    public void SetLowPassFilter()
    {
        SoundOutput.Volume = Muffled;
        MainAudioListener.LowPass = LowPass;
        MainAudioListener.HighPass = HighPass;
    }

    public void OffLowPassFilter()
    {
        SoundOutput.Volume = 1;
        MainAudioListener.LowPass = 0;
        MainAudioListener.HighPass = 0;
    }
}
