/*
 * Keeps a row of child pieces around the camera's view by moving them in steps of jumpOffset.
 * RefreshCriteria picks the screen axis and the two border lines, which GetOutDistance measures
 * against, so it must run first. LateUpdate normally compares each piece with its distance from
 * the frame before; after a large camera move or a new resolution, pieces are instead moved until
 * they are near the border. Without a camera nothing moves.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// A short row of scenery looks endless: what the camera has left behind leaps by a fixed way and comes in again on the other side.
/// </summary>
public sealed class FxCameraCullingObjectPool : Behaviour
{
    /// <summary>In shares of the screen: what moves less stands still.</summary>
    private const float ViewspaceEpsilon = 0.003f, CutDistanceSquared = 0.1f;

    /// <summary>
    /// Out is the distance measured last time; LeapOnce needs it to tell which way a piece is
    /// moving.
    /// </summary>
    private readonly List<(Transform Piece, float Out)> pieces = [];
    private Camera? cam;
    private bool isViewAxisX;
    private Vector3 previousCamPos;
    private float frontLine, backLine, margin;

    public RenderUtility.CameraFindType targetCameraType;

    /// <summary>How far outside a piece must be, in heights of the screen.</summary>
    public float jumpBorder = 1;
    public bool jumpInWorldSpace = true;
    public Vector3 jumpOffset;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnEnable()
    {
        RefreshCriteria();
        pieces.Clear();
        // Children are collected here alone, so one added later is not moved until the next
        // enable.
        for (var i = 0; i < Transform.ChildCount; i++)
            pieces.Add((Transform.GetChild(i), GetOutDistance(Transform.GetChild(i))));
        if (cam != null)
            previousCamPos = cam.Transform.Position;
        GraphicsManager.Instance.OnScreenResolutionChanged += OnScreenResolutionChanged;
    }

    protected override void OnDisable()
    {
        if (GraphicsManager.IsAlive)
            GraphicsManager.Instance.OnScreenResolutionChanged -= OnScreenResolutionChanged;
    }

    private void OnScreenResolutionChanged()
    {
        RefreshCriteria();
        JumpAllObjectsCloseToBorder();
    }

    /// <summary>
    /// Along which edge of the screen the row runs, and where it ends. Beyond the widest and narrowest layouts only the middle counts.
    /// </summary>
    public void RefreshCriteria()
    {
        cam = RenderUtility.FindCamera(this, targetCameraType);
        if (cam == null)
            return;
        var corner = cam.ViewportToWorld(new Vector3(0, 0, 1));
        var way = corner - cam.Transform.Position;
        // Follows the ray through the screen's corner to height 0. With the camera at height 10
        // and way.Y at -0.5 the factor is -20, so 20 times the way is added.
        var floor = cam.Transform.Position - way * (cam.Transform.Position.Y / way.Y);
        // The floor point projects to the corner (0,0), so the projected end of the leap is itself
        // the leap's direction on screen.
        var leap = cam.WorldToViewport(floor + (jumpInWorldSpace ? jumpOffset : Vector3.TransformNormal(jumpOffset, Transform.World)));
        var across = new Vector2(leap.X, leap.Y) is var seen && seen.Length() > 1e-5f ? MathF.Abs(seen.X / seen.Length()) : 0;
        var aspect = cam.CurrentAspect;
        // The part of the screen that counts: 1 within the allowed layouts, 0.5 at twice the
        // widest aspect.
        var share = Math.Min(ScreenService.MostWideAspectRatio / aspect, Math.Min(1, aspect / ScreenService.MostNarrowAspectRatioDefault));
        // 0.7071 is the cosine of 45 degrees, so the nearer axis wins. A share of 0.5 lowers the
        // bar to about 0.447.
        isViewAxisX = across > (share < 1 ? share / MathF.Sqrt(share * share + 1) : 0.7071f);
        var isCut = isViewAxisX ? aspect > ScreenService.MostWideAspectRatio : aspect < ScreenService.MostNarrowAspectRatioDefault;
        // jumpBorder is in screen heights; dividing by the aspect turns it into widths, so 1 at
        // aspect 2 gives 0.5.
        margin = isViewAxisX ? jumpBorder / aspect : jumpBorder;
        // Half of what is cut lies on each side: a share of 0.5 puts the borders at 0.25 and 0.75
        // before the margin.
        var back = isCut ? (1 - share) / 2 : 0;
        backLine = back - margin;
        frontLine = 1 - back + margin;
    }

    private Vector3 Place(Transform piece) => jumpInWorldSpace ? piece.Position : piece.LocalPosition;

    private void JumpTo(Transform piece, Vector3 place)
    {
        if (jumpInWorldSpace)
            piece.Position = place;
        else
            piece.LocalPosition = place;
    }

    public float GetOutDistance(Transform? piece) => piece == null ? 0 : GetOutDistance(piece, Place(piece));

    /// <summary>0 inside, below 0 behind the row's end, above 0 beyond its front.</summary>
    private float GetOutDistance(Transform piece, Vector3 place)
    {
        if (cam == null)
            return 0;
        // A local place must go through the parent before it can be projected; without a parent it
        // is already in world space.
        var seen = cam.WorldToViewport(jumpInWorldSpace || piece.Parent is null ? place : piece.Parent.ToWorld(place));
        var at = isViewAxisX ? seen.X : seen.Y;
        return at < backLine ? at - backLine : at > frontLine ? at - frontLine : 0;
    }

    protected override void LateUpdate()
    {
        if (cam is not { ActiveAndEnabled: true })
            return;
        // Compared as squares, so the limit is about 0.32 units of camera movement in one frame.
        if (Vector3.DistanceSquared(cam.Transform.Position, previousCamPos) > CutDistanceSquared)
            JumpAllObjectsCloseToBorder();
        else
            LeapOnce();
        previousCamPos = cam.Transform.Position;
    }

    /// <summary>Only those that move farther out.</summary>
    private void LeapOnce()
    {
        for (var i = 0; i < pieces.Count; i++)
        {
            var (piece, before) = pieces[i];
            var now = GetOutDistance(piece);
            // From -0.01 to -0.02 the change exceeds the epsilon, so the piece leaps forward. One
            // that is outside but returning stays put.
            if (now - before < -ViewspaceEpsilon && before <= 0)
                JumpTo(piece, Place(piece) + jumpOffset);
            else if (now - before > ViewspaceEpsilon && before >= 0)
                JumpTo(piece, Place(piece) - jumpOffset);
            // Stores the distance from before the leap. If the piece is inside next frame, the
            // change is positive but the old value is negative, so it is not thrown back.
            pieces[i] = (piece, now);
        }
    }

    private void JumpAllObjectsCloseToBorder()
    {
        for (var i = 0; i < pieces.Count; i++)
            pieces[i] = (pieces[i].Piece, JumpObjectCloseToBorder(pieces[i].Piece));
    }

    /// <summary>Leaps as long as that brings it nearer.</summary>
    private float JumpObjectCloseToBorder(Transform piece)
    {
        var far = GetOutDistance(piece);
        var way = far > 0 ? -jumpOffset : jumpOffset;
        // With a margin of 1 and leaps worth 1, -2.5 goes to -1.5 and then -0.5, where it stops.
        while (MathF.Abs(far) > margin)
        {
            var next = GetOutDistance(piece, Place(piece) + way);
            // A leap must gain more than the epsilon, which also ends the loop when jumpOffset is
            // zero or overshoots.
            if (MathF.Abs(far) - MathF.Abs(next) <= ViewspaceEpsilon)
                break;
            JumpTo(piece, Place(piece) + way);
            far = next;
        }
        return far;
    }
}
