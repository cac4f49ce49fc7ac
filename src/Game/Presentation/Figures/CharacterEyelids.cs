namespace Zorv.Presentation;

/// <summary>Beside a student's animator: she blinks now and then, unless a clip has closed her eyes.</summary>
public sealed class CharacterEyelids : Behaviour
{
    private const float Blink = 0.12f, Shortest = 1.8f, Longest = 5.4f;

    private static readonly int LidsId = MaterialProperties.IdOf("_Lids");

    public Renderer? FaceRenderer;

    private int held, shown, blinks;
    private float next;

    protected override void OnEnable() => next = Time.Now + Pause();

    protected override void OnDisable()
    {
        held = 0;
        Show(0);
    }

    /// <summary>Clips call it. 0 opens them, other numbers are pieces of the face's picture.</summary>
    public void SetLids(int shape)
    {
        // Movements that begin again say it each time; she may be blinking.
        if (shape == held)
            return;
        held = shape;
        Show(shape);
        next = Time.Now + Pause();
    }

    protected override void Update()
    {
        if (held != 0)
            return;
        // Before an EX skill the clock stands still, and a blink would last.
        if (Time.Delta == 0)
            Show(0);
        if (Time.Delta == 0 || Time.Now < next)
            return;
        Show(1 - shown);
        next = Time.Now + (shown == 0 ? Pause() : Blink);
    }

    /// <summary>Spread evenly, and another way for each student.</summary>
    private float Pause() => float.Lerp(Shortest, Longest, (++blinks * 0.618034f + (Name.Length * 7 + Name[0]) % 10 * 0.1f) % 1);

    private void Show(int shape)
    {
        if (shape == shown || FaceRenderer == null)
            return;
        shown = shape;
        FaceRenderer.OwnMaterial.Set(LidsId, shape);
    }
}
