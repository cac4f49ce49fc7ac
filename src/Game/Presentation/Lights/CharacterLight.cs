using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// From where figures are lit, which may differ from the sun. The newest enabled one counts; after the last its direction stays.
/// </summary>
public sealed class CharacterLight : Behaviour
{
    public const string DirectionProperty = "_ZorvCharLightDir";

    private const float Unturned = 0.999999f;

    private static readonly int DirectionId = MaterialProperties.IdOf(DirectionProperty);
    private static readonly SettingsStack<CharacterLight> lightStack = new(SetLightDirection);
    private static Quaternion prevRotation;

    private object? stackHandle;

    /// <summary>Its object's light shines on everything else as well.</summary>
    public bool isAttachedToMainLight;

    protected override void OnEnable()
    {
        if (!isAttachedToMainLight && GetComponent<Light>() is Light light)
            light.Enabled = false;
        lightStack.AddToTopAndApply(this, out stackHandle);
    }

    protected override void OnDisable() => lightStack.RemoveAndApplyTop(ref stackHandle);

    protected override void Update() => UpdateDirection();

    public void UpdateDirection()
    {
        if (lightStack.IsTop(stackHandle) && Quaternion.Dot(Transform.Rotation, prevRotation) <= Unturned)
            SetLightDirection(this);
    }

    public static void SetLightDirection(CharacterLight charLight)
    {
        MaterialProperties.Global.Set(DirectionId, new Vector4(-charLight.Transform.Forward, 0));
        prevRotation = charLight.Transform.Rotation;
    }
}
