using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// A map of hexagons behind a screen, which adds it to itself in its `OnCreate`. The map leans back under its own sun, the camera looks
/// down on it and keeps to its edges, and a finger finds the cell that it means. The screen brings the tiles.
/// </summary>
public sealed class HexaStage : Behaviour
{
    private const float Slope = -45, CameraAway = 30, Lens = 20;

    /// <summary>A figure without its hat, and half its width as a share of that.</summary>
    private const float FigureHeight = 1.1f, FigureWidth = 0.25f;

    public ScreenStage Stage { get; private set; } = null!;

    public CameraZoom Zoom { get; private set; } = null!;

    public HexaCameraTranslate Mover { get; private set; } = null!;

    /// <summary>The map's own space: its cells lie on this object's plane. Another one at each visit.</summary>
    public Transform Ground { get; private set; } = null!;

    public Camera Camera => Stage.Camera;

    public Vector2 PixelOf(Vector3 place) => Stage.PixelOf(place);

    /// <summary>How much of the world the picture shows from top to bottom, where the map lies.</summary>
    public float SeenHeight => MathF.Tan(Camera.FieldOfView * MathF.PI / 360) * 2 * CameraAway;

    protected override void OnCreate()
    {
        Stage = AddComponent<ScreenStage>();
        Camera.Transform.Position = new Vector3(0, 0, -CameraAway);
        Camera.FieldOfView = Lens;
        Camera.AddComponent<CameraResolution>().Init();
        Zoom = Camera.AddComponent<CameraZoom>();
        Mover = Camera.AddComponent<HexaCameraTranslate>();
        Mover.SpeedRate = 0;
        Mover.IsBound = true;
    }

    /// <summary>For the screen's `Co_Loading`: the sun rises over an empty ground.</summary>
    public Transform LayGround()
    {
        var sun = new SceneObject("Sun", Stage.Root);
        sun.Transform.LocalEuler = new Vector3(50 + Slope, -30, 0);
        sun.AddComponent<Light>();
        Ground = new SceneObject("Map", Stage.Root).Transform;
        Ground.LocalEuler = new Vector3(Slope, 0, 0);
        return Ground;
    }

    /// <summary>Angles in degrees. Without `usual` the player keeps what she has chosen between `narrowest` and `widest`.</summary>
    public void SetLens(float narrowest, float widest, float? usual, float tilt = 0)
    {
        Camera.Transform.LocalEuler = Camera.Transform.LocalEuler with { X = tilt };
        Zoom.ZoomMin = narrowest;
        Zoom.ZoomMax = widest;
        Zoom.Zoom = usual ?? Zoom.Zoom;
    }

    /// <summary>The lens, in degrees, that shows so much of the world on a screen of the usual shape.</summary>
    public static float LensFor(float height) => MathF.Atan(height / 2 / CameraAway) * 360 / MathF.PI;

    /// <summary>
    /// Where places of the ground are seen, as limits are measured: the rows in front look larger than they are, and stand lower.
    /// </summary>
    public IEnumerable<Vector3> AsSeen(IReadOnlyCollection<Vector3> places)
    {
        var middle = places.Count == 0 ? default : (places.Aggregate(Vector3.Min) + places.Aggregate(Vector3.Max)) / 2;
        return places.Select(place => middle + (place - middle) * (CameraAway / (CameraAway + place.Z - Ground.Position.Z)));
    }

    /// <summary>The picture keeps to these tiles and the margins, see `HexaCameraTranslate.SetLimits`.</summary>
    public Vector3 SetLimits(IEnumerable<Vector3> tiles, Vector4 margins, Vector2 least = default, Vector2 shift = default) =>
        Mover.SetLimits([.. tiles], Ground.Position.Z, margins, least, shift);

    /// <summary>Where the ray through a pixel meets the ground, as the ground measures.</summary>
    public Vector3? PlaceAt(Vector2 pixel)
    {
        var ray = Camera.ScreenRay(pixel);
        var from = Ground.ToLocal(ray.Origin);
        var way = Ground.ToLocal(ray.Origin + ray.Direction) - from;
        return way.Y >= -1e-4f ? null : from - way * ((from.Y - HexaTileMap.Up) / way.Y);
    }

    /// <summary>
    /// The cell that a finger means. A figure counts for the cell on which it stands, as far as it covers none behind it that is `wanted`.
    /// </summary>
    public HexLocation? CellAt(Vector2 pixel, IEnumerable<(HexLocation Cell, Transform Body)>? figures = null,
        Predicate<HexLocation>? isWanted = null)
    {
        HexLocation? cell = PlaceAt(pixel) is Vector3 place ? HexLocation.VectorToLocation(place) : null;
        if (cell is HexLocation behind && isWanted?.Invoke(behind) == true)
            return cell;
        var touched = (figures ?? []).Where(figure => IsOn(figure.Body, pixel)).OrderBy(figure => Camera.WorldToScreen(figure.Body.Position).Z)
            .Select(static figure => (HexLocation?)figure.Cell).FirstOrDefault();
        return touched ?? cell;
    }

    private bool IsOn(Transform figure, Vector2 pixel)
    {
        var feet = Stage.PixelOf(figure.Position);
        var body = Stage.PixelOf(figure.ToWorld(new Vector3(0, FigureHeight, 0))) - feet;
        var nearest = feet + body * Math.Clamp(Vector2.Dot(pixel - feet, body) / body.LengthSquared(), 0, 1);
        return Vector2.Distance(pixel, nearest) < body.Length() * FigureWidth;
    }
}
