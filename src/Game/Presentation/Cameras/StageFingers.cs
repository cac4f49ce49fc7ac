using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// What the player's fingers do to the world behind a screen in the running frame. Widgets keep their touches, and nothing happens while
/// input is blocked. Found from everything on a stage by `GetComponentInParent`.
/// </summary>
public sealed class StageFingers : Behaviour
{
    /// <summary>By how much one turn of the wheel brings the world nearer.</summary>
    private const float WheelStep = 1.1f;

    private Vector2 start;
    private bool canTap, isPinching;

    /// <summary>Pixels by which a single finger has moved over the world.</summary>
    public Vector2 Drag { get; private set; }

    /// <summary>How much further apart two fingers are than a frame ago; a turn of the wheel does the same. 1 for no change.</summary>
    public float Spread { get; private set; } = 1;

    /// <summary>A single finger has touched the world and left it at the same place, in pixels.</summary>
    public event Action<Vector2>? Tapped;

    /// <summary>The ring of a tutorial that marks a tile lets the finger through to it.</summary>
    public static bool IsOverWidget(Vector2 pixel) => InterfaceInput.Find(pixel) is SceneObject found
        && TaskManager.Instance.GetTask<TutorialTask>()?.TutorialHexaCollider?.SceneObject != found;

    protected override void OnDisable() => Forget();

    private void Forget()
    {
        Drag = default;
        Spread = 1;
        canTap = false;
        isPinching = false;
    }

    protected override void Update()
    {
        Drag = default;
        Spread = 1;
        if (!InterfaceInput.IsAllowed)
        {
            Forget();
            return;
        }
        switch (Input.Touches)
        {
            case []:
                Turn();
                break;
            case [var finger]:
                isPinching = false;
                Follow(finger);
                break;
            case [var first, var second, ..]:
                canTap = false;
                Pinch(first, second);
                break;
        }
    }

    /// <summary>Also takes the turns that zoom nothing: the window would make two fingers of them, which press what lies there.</summary>
    private void Turn()
    {
        if (Input.Wheel == 0)
            return;
        var turns = Input.TakeWheel();
        if (!IsOverWidget(Input.Pointer))
            Spread = MathF.Pow(WheelStep, turns);
    }

    private void Follow(in Touch finger)
    {
        var isOnWorld = !IsOverWidget(finger.Position);
        if (finger.Phase == TouchPhase.Began)
        {
            start = finger.Position;
            canTap = isOnWorld;
        }
        canTap &= Vector2.Distance(finger.Position, start) < InterfaceInput.DragDistance;
        if (finger.Phase == TouchPhase.Moved && isOnWorld)
            Drag = finger.Delta;
        if (finger.Phase != TouchPhase.Ended || !canTap || !isOnWorld)
            return;
        canTap = false;
        Tapped?.Invoke(finger.Position);
    }

    private void Pinch(in Touch first, in Touch second)
    {
        if (first.Phase == TouchPhase.Began || second.Phase == TouchPhase.Began)
            isPinching = !IsOverWidget(first.Position) && !IsOverWidget(second.Position);
        var before = Vector2.Distance(first.Position - first.Delta, second.Position - second.Delta);
        if (isPinching && before > 1)
            Spread = Math.Max(1, Vector2.Distance(first.Position, second.Position)) / before;
    }
}
