using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Bends a figure towards what it looks at. How much fades in and out as its animator asks for it.</summary>
public abstract class ZorvIKBase : FigureStep
{
    private const string Parameter = "ApplyIK";
    private const float NoDirection = 1e-15f;

    /// <summary>A second, counted in real time.</summary>
    public float TransitionSpeed = 4;

    /// <summary>Instead of what the whole figure looks at.</summary>
    public Transform? target;

    /// <summary>Degrees below (negative) and above the horizon; 0 takes the limits of all.</summary>
    public float customMinRotationDegree;
    public float customMaxRotationDegree;

    private Animator? animator;
    private CharacterVisual? visual;
    private bool isIKApplied;
    private float leastOfAll, mostOfAll;

    /// <summary>May come later than the figure itself.</summary>
    public CharacterVisual? Visual => visual is not null ? visual : visual = GetComponent<CharacterVisual>();

    public float Weight { get; private set; }

    protected float MinDegree => customMinRotationDegree != 0 ? customMinRotationDegree : leastOfAll;

    protected float MaxDegree => customMaxRotationDegree != 0 ? customMaxRotationDegree : mostOfAll;

    protected override void OnCreate()
    {
        animator = GetComponent<Animator>();
        // A table deciphers a number whenever it is read, and these are needed in every picture.
        leastOfAll = ConstData.CombatData.AimIKMinDegree;
        mostOfAll = ConstData.CombatData.AimIKMaxDegree;
    }

    /// <summary>
    /// Null when there is nothing to look at, or only by turning round; then the figure also waits with what its animator asks for.
    /// </summary>
    protected Transform? FindTarget()
    {
        if (Visual == null || (target != null ? target : Visual.LookTarget) is not Transform found || found == null)
            return null;
        ref readonly var stand = ref Visual.Transform.WorldNow;
        if (Vector3.Dot(found.Position - stand.Translation, stand.Z.AsVector3()) < 0)
            return null;
        isIKApplied = animator != null && animator.GetBool(Parameter);
        return found;
    }

    protected override void Update() => Weight = Math.Clamp(Weight + (isIKApplied ? 1 : -1) * TransitionSpeed * Time.UnscaledDelta, 0, 1);

    /// <summary>Degrees, never negative.</summary>
    protected static float AngleBetween(Vector3 a, Vector3 b)
    {
        var size = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return size < NoDirection ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / size, -1, 1)) * (180 / MathF.PI);
    }

    protected static Quaternion Turn(float degrees, Vector3 axis) =>
        axis.LengthSquared() < NoDirection ? Quaternion.Identity
        : Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), degrees * (MathF.PI / 180));
}
