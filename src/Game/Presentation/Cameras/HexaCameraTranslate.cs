using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Moves the camera over a map of cells that lies upright before it: with a finger within the map's edges, after a unit that walks, and
/// to a place that matters. It stands on the camera of a `ScreenStage` and never turns it.
/// </summary>
public class HexaCameraTranslate : Behaviour
{
    /// <summary>The camera stops so far from a figure that it follows, and a way that is no longer isn't gone at all.</summary>
    private const float Reach = 0.25f;

    private const float MoveSeconds = 0.5f;
    private const float UnitHeight = 0.1f;

    private StageFingers? fingers;
    private Routine? running;

    /// <summary>Whether a finger may move it.</summary>
    public bool Enable { get; set; } = true;

    /// <summary>Units of the world for each pixel of a drag. 0: as far as the finger goes on the map, whatever the lens.</summary>
    public float SpeedRate { get; set; } = 0.005f;

    /// <summary>Keeps within the limits on its own ways as well, not only under a finger.</summary>
    public bool IsBound { get; set; }

    /// <summary>Glides to the very place, and not only so near that it is seen.</summary>
    public bool IsExact { get; set; }

    public Camera Camera { get; private set; } = null!;

    /// <summary>Keeps its distance when the camera jumps to another depth.</summary>
    public SceneObject? Background { get; set; }

    /// <summary>Places that the picture's edges don't leave behind, measured at their depth.</summary>
    public Vector3 LeftMost { get; protected set; }
    public Vector3 Bottom { get; protected set; }
    public Vector3 RightMost { get; protected set; }
    public Vector3 Top { get; protected set; }

    /// <summary>On the map, what lies in the middle of a picture that is larger than the map.</summary>
    public Vector3 Middle { get; private set; }

    /// <summary>Where the camera stands to look at a point. Taken when the component comes, so the camera is placed first.</summary>
    public Vector3 TargetOffset { get; private set; }

    public SceneObject? FollowObject { get; private set; }

    public bool IsFollowEnd => FollowObject == null;

    public bool IsTranslating => running is { IsDone: false };

    protected override void OnCreate()
    {
        Camera = GetComponent<Camera>()!;
        TargetOffset = Transform.Position - UIManager.Instance.Transform.Position;
    }

    protected override void OnStart() => fingers = GetComponentInParent<StageFingers>();

    protected override void Update()
    {
        UpdateFollow();
        if (Enable && fingers is { Drag: var drag } && drag != default)
            Translate(drag);
    }

    public void SetFollowTarget(SceneObject? follow) => FollowObject = follow;

    /// <summary>A map that leans back is seen from one distance, whichever of its rows is looked at.</summary>
    public Vector3 GetDest(Vector3 pos, bool isUnit) =>
        pos with { Z = Middle.Z } + TargetOffset + (isUnit ? new Vector3(0, UnitHeight, 0) : default);

    public void SetPos(Vector3 pos, bool isUnit)
    {
        var before = Transform.LocalPosition.Z;
        Transform.Position = GetDest(pos, isUnit);
        if (Background != null)
            Background.Transform.LocalPosition -= new Vector3(0, 0, Transform.LocalPosition.Z - before);
    }

    /// <summary>
    /// The picture's edges stay within the places and the margins (x to the left, y below, z to the right, w above), and `least` spans
    /// at least so much to both sides of the places' middle. Gives what the camera rests on, `shift` away from the middle of all that.
    /// </summary>
    public Vector3 SetLimits(IReadOnlyCollection<Vector3> places, float depth, Vector4 margins, Vector2 least = default,
        Vector2 shift = default)
    {
        var (min, max) = places.Count == 0 ? default : (places.Aggregate(Vector3.Min), places.Aggregate(Vector3.Max));
        var center = (min + max) / 2;
        var left = Math.Min(min.X - margins.X, center.X - least.X);
        var right = Math.Max(max.X + margins.Z, center.X + least.X);
        var bottom = Math.Min(min.Y - margins.Y, center.Y - least.Y);
        var top = Math.Max(max.Y + margins.W, center.Y + least.Y);
        Middle = new Vector3((left + right) / 2 + shift.X, (bottom + top) / 2 + shift.Y, depth);
        LeftMost = Middle with { X = left };
        RightMost = Middle with { X = right };
        Bottom = Middle with { Y = bottom };
        Top = Middle with { Y = top };
        return Middle;
    }

    /// <summary>The map goes with the finger.</summary>
    public virtual void Translate(Vector2 screenDelta)
    {
        var rate = SpeedRate > 0 ? SpeedRate : (ViewToWorld(0.5f, 1, Top.Z).Y - ViewToWorld(0.5f, 0, Bottom.Z).Y) / Screen.Height;
        Transform.Position = Keep(Transform.Position - new Vector3(screenDelta, 0) * rate);
    }

    /// <summary>The nearest place from which the picture keeps to the limits; that over the middle, where it is larger than the map.</summary>
    private Vector3 Keep(Vector3 place)
    {
        var (from, rest) = (Transform.Position, GetDest(Middle, false));
        return place with
        {
            X = Between(place.X, from.X + LeftMost.X - ViewToWorld(0, 0.5f, LeftMost.Z).X,
                from.X + RightMost.X - ViewToWorld(1, 0.5f, RightMost.Z).X, rest.X),
            Y = Between(place.Y, from.Y + Bottom.Y - ViewToWorld(0.5f, 0, Bottom.Z).Y, from.Y + Top.Y - ViewToWorld(0.5f, 1, Top.Z).Y, rest.Y),
        };

        static float Between(float wanted, float least, float most, float rest) => least > most ? rest : Math.Clamp(wanted, least, most);
    }

    /// <summary>Where the ray through a place of the picture comes to a depth of the world.</summary>
    protected Vector3 ViewToWorld(float x, float y, float depth)
    {
        var from = Transform.Position;
        var ahead = Camera.ViewportToWorld(new Vector3(x, y, 1));
        return from + (ahead - from) * ((depth - from.Z) / (ahead.Z - from.Z));
    }

    private void UpdateFollow()
    {
        if (FollowObject != null)
            Transform.Position = Toward(GetDest(FollowObject.Transform.Position, true));
    }

    /// <summary>There, or short of it by `Reach`; where the camera is, when it is nearer already.</summary>
    protected Vector3 Toward(Vector3 dest, bool isExact = false)
    {
        var from = Transform.Position;
        var way = (IsBound ? Keep(dest) : dest) - from;
        var length = way.Length();
        return length <= Reach ? from : from + way / length * (isExact ? length : length - Reach);
    }

    public void PlayCameraTranslateAni(Vector3 pos, bool isUnit)
    {
        StopRoutine(running);
        running = StartRoutine(CoPlayCameraTranslate(pos, isUnit));
    }

    /// <summary>Glides there. Ends at once when the camera is there already.</summary>
    public virtual IEnumerator CoPlayCameraTranslate(Vector3 pos, bool isUnit)
    {
        var start = Transform.Position;
        var target = Toward(GetDest(pos, isUnit), IsExact);
        if (Vector3.DistanceSquared(start, target) <= 0.0001f)
            yield break;
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        for (var time = 0f; time < MoveSeconds;)
        {
            time = Math.Min(time + Time.Delta, MoveSeconds);
            Transform.Position = start + (target - start) * TweenFunc.EaseOutQuad(time, 0, 1, MoveSeconds);
            yield return null;
        }
    }
}

/// <summary>Keeps its object where the map's camera looks at the map's plane.</summary>
public sealed class HexaCameraTarget : Behaviour
{
    private Vector3? cameraPosition;
    private Vector3 normal = Vector3.UnitY;
    private Vector3 origin;

    public Transform? hexaMapRoot;
    public Camera? hexaCamera;

    protected override void OnStart()
    {
        if (hexaMapRoot == null)
            return;
        origin = hexaMapRoot.Position;
        normal = Vector3.Transform(Vector3.UnitY, hexaMapRoot.Rotation);
    }

    protected override void Update()
    {
        if (hexaCamera == null || hexaCamera.Transform.Position == cameraPosition)
            return;
        var from = hexaCamera.Transform.Position;
        cameraPosition = from;
        var ahead = Vector3.Transform(Vector3.UnitZ, hexaCamera.Transform.Rotation);
        var way = Vector3.Dot(origin - from, normal) / Vector3.Dot(ahead, normal);
        if (way is >= 0 and < float.PositiveInfinity)
            Transform.Position = from + ahead * way;
    }
}
