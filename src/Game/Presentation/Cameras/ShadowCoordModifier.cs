using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// On a camera: tells the shadows where to be finest. A narrow view from afar shows little of the world, so they gather around
/// what it looks at.
/// </summary>
public sealed class ShadowCoordModifier : Behaviour
{
    private static readonly int ShadowCoordModifierId = MaterialProperties.IdOf("_ShadowCoordModifier");
    private static bool isActivated = true;

    private Camera? camera;

    /// <summary>Else a place between the near and the far plane counts, by `weight`.</summary>
    public SceneObject? lookTarget;
    public float MaxScale = 4;
    public float weight = 0.5f;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnCreate() => camera = GetComponent<Camera>();

    protected override void OnDisable() => Dispose();

    public static void ChangeActivation()
    {
        isActivated = !isActivated;
        if (!isActivated)
            Dispose();
    }

    public static void Dispose() => MaterialProperties.Global.Set(ShadowCoordModifierId, default(Vector4));

    protected override void LateUpdate()
    {
        if (!isActivated)
            return;
        // Outside a battle another camera draws, or this one has left its target behind, and shadows find their place by themselves.
        if (camera is not { ActiveAndEnabled: true }
            || lookTarget != null && camera.WorldToViewport(lookTarget.Transform.Position) is not { X: > 0 and < 1, Y: > 0 and < 1, Z: > 1 })
        {
            Dispose();
            return;
        }
        var scale = Math.Clamp(1 / MathF.Tan(float.DegreesToRadians(camera.FieldOfView)), 1, MaxScale);
        var middle = lookTarget != null ? lookTarget.Transform.Position
            : camera.Transform.Position + camera.Transform.Forward * float.Lerp(camera.Near, camera.Far, weight);
        MaterialProperties.Global.Set(ShadowCoordModifierId, new Vector4(middle, scale));
    }
}
