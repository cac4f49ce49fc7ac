/*
 * Fills a tooltip and places it beside a point. CoSetData fills the view, lets the layout run,
 * then calls ComputePosition, which tries the sides in order; each check tests for room and, if
 * there is some, places the frame and its arrow through Stand. Room is tested in viewport shares
 * from 0 to 1, while offsets are in interface units. Stand works only from a local position of
 * zero, so both CoSetData and RefreshPosition reset it before they compute.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>What the popup asks of each of its views.</summary>
public interface ITooltipView
{
    public IEnumerator CoSetData(TooltipInfoBase data, Vector3 center, Vector2 extent);

    public void RefreshPosition(Vector3 center, Vector2 extent);
}

/// <summary>Stands beside what was tapped, on the first side with room for all of it, and points at it.</summary>
public abstract class UITooltipBase<T> : Behaviour, ITooltipView where T : TooltipInfoBase
{
    [Bind(Optional = true)] public Widget Background = null!;
    [Bind(Optional = true)] public Transform? DownArrow;
    [Bind(Optional = true)] public Transform? RightArrow;
    [Bind(Optional = true)] public Transform? LeftArrow;
    [Bind(Optional = true)] public Transform? UpArrow;

    protected float Width => Background.Width;

    protected float Height => Background.Height;

    private static float ScreenWidth => UIManager.Instance.screenRoot.VisibleWidth;

    private static float ScreenHeight => UIManager.Instance.screenRoot.VisibleHeight;

    private float WidthRatio => Width / ScreenWidth;

    private float HeightRatio => Height / ScreenHeight;

    protected abstract void SetDataInternal(T data);

    /// <summary>
    /// Called after the data is in and the object is active, but before the frames that are waited
    /// for, so a size set here is already laid out when the place is computed.
    /// </summary>
    protected virtual void Resize()
    {
    }

    /// <summary>
    /// Throws if the info isn't of the view's own type, so the popup has to pair type and info
    /// correctly.
    /// </summary>
    IEnumerator ITooltipView.CoSetData(TooltipInfoBase data, Vector3 center, Vector2 extent) => CoSetData((T)data, center, extent);

    /// <summary>Its size is known two frames after it has been filled; until then it is there, but not seen.</summary>
    public IEnumerator CoSetData(T data, Vector3 center, Vector2 extent)
    {
        SetDataInternal(data);
        // Stand adds its shift to nothing, so the object has to start from zero.
        Transform.LocalPosition = Vector3.Zero;
        foreach (var arrow in new[] { DownArrow, RightArrow, LeftArrow, UpArrow })
            if (arrow != null)
                arrow.SceneObject.SetActive(false);
        SceneObject.SetActive(true);
        Resize();
        var view = GetComponent<Widget>();
        // Almost transparent instead of inactive, because an inactive object wouldn't be laid out
        // and its size would stay unknown.
        if (view != null)
            view.Alpha = 0.02f;
        yield return WaitEndOfFrame.Instance;
        yield return WaitEndOfFrame.Instance;
        ComputePosition(center, extent);
        if (view != null)
            view.Alpha = 1;
    }

    public void RefreshPosition(Vector3 center, Vector2 extent)
    {
        Transform.LocalPosition = Vector3.Zero;
        ComputePosition(center, extent);
    }

    protected delegate bool Side(Vector3 center, Vector2 extent, Vector2 viewportPosition, Vector2 viewportExtent);

    protected virtual void ComputePosition(Vector3 center, Vector2 extent) =>
        ComputePosition(center, extent, CheckAbove, CheckRight, CheckLeft, CheckBelow);

    /// <summary>
    /// A check that returns true has already placed the tooltip, so the order of sides is the order
    /// of preference. If none has room, an error is logged and the tooltip stays where the caller's
    /// reset put it.
    /// </summary>
    protected void ComputePosition(Vector3 center, Vector2 extent, params ReadOnlySpan<Side> sides)
    {
        var at = UIManager.Instance.DummyCamera.WorldToViewport(center);
        // Turns the half size into a share of the screen: 110 on a width of 1100 is 0.1.
        var viewportExtent = new Vector2(extent.X / ScreenWidth, extent.Y / ScreenHeight);
        foreach (var side in sides)
            if (side(center, extent, new Vector2(at.X, at.Y), viewportExtent))
                return;
        Log.Error("Tooltip position calculation error");
    }

    /// <summary>
    /// With the thing at 0.5, half its height 0.1 and the frame 0.3, the top comes to 0.9 and fits;
    /// at 0.7 it would come to 1.1 and the next side is tried. The frame stands above, so it is the
    /// arrow pointing down that shows. The other sides work alike.
    /// </summary>
    protected virtual bool CheckAbove(Vector3 center, Vector2 extent, Vector2 viewportPosition, Vector2 viewportExtent) =>
        viewportPosition.Y + viewportExtent.Y + HeightRatio < 1
        && Stand(center, new Vector2(CalcHorizontalPositionOffset(viewportPosition, ScreenWidth), extent.Y + Height * 0.5f), DownArrow);

    protected virtual bool CheckRight(Vector3 center, Vector2 extent, Vector2 viewportPosition, Vector2 viewportExtent) =>
        viewportPosition.X + viewportExtent.X + WidthRatio < 1
        && Stand(center, new Vector2(extent.X + Width * 0.5f, CalcVerticalPositionOffset(viewportPosition, ScreenHeight)), LeftArrow);

    protected virtual bool CheckLeft(Vector3 center, Vector2 extent, Vector2 viewportPosition, Vector2 viewportExtent) =>
        viewportPosition.X - viewportExtent.X - WidthRatio > 0
        && Stand(center, new Vector2(-extent.X - Width * 0.5f, CalcVerticalPositionOffset(viewportPosition, ScreenHeight)), RightArrow);

    protected virtual bool CheckBelow(Vector3 center, Vector2 extent, Vector2 viewportPosition, Vector2 viewportExtent) =>
        viewportPosition.Y - viewportExtent.Y - HeightRatio > 0
        && Stand(center, new Vector2(CalcHorizontalPositionOffset(viewportPosition, ScreenWidth), -extent.Y - Height * 0.5f), UpArrow);

    /// <summary>The frame's middle comes to `offset` from the thing's middle.</summary>
    private bool Stand(Vector3 center, Vector2 offset, Transform? arrow)
    {
        // The way from the frame's middle to the wanted point. With the thing at (50, 20), the
        // frame's middle at (0, -10) and an offset of (0, 250), it is (50, 280). It goes by
        // Background because the frame's middle need not be the object's origin.
        Transform.LocalPosition = Transform.ToLocal(center) + new Vector3(offset, 0) - Transform.ToLocal(Background.Transform.Position);
        SetArrowPosition(arrow, center);
        return true;
    }

    /// <summary>Keeps the frame out of the bands beside the widest picture.</summary>
    protected float CalcHorizontalPositionOffset(Vector2 viewportPosition, float screenWidth) =>
        Inside(viewportPosition.X, Width * 0.5f / screenWidth,
            (1 - Math.Min(ScreenService.MostWideAspectRatio / ScreenService.ScreenAspectRatio, 1)) * 0.5f) * screenWidth;

    /// <summary>
    /// The margin is 0 unless the screen is narrower than the narrowest picture: a ratio of 0.8
    /// between the two leaves 0.2, so 0.1 at the top and at the bottom.
    /// </summary>
    protected float CalcVerticalPositionOffset(Vector2 viewportPosition, float screenHeight) =>
        Inside(viewportPosition.Y, Height * 0.5f / screenHeight,
            Math.Max(1 - ScreenService.ScreenAspectRatio / ScreenService.MostNarrowAspectRatio, 0) * 0.5f) * screenHeight;

    /// <summary>
    /// How far to shift so that the span stays within the margins. With no margin and a half of
    /// 0.2, a thing at 0.1 gives 0.1, one at 0.9 gives -0.1 and one at 0.5 gives 0. The low edge is
    /// tested first and wins if the span fits neither.
    /// </summary>
    private static float Inside(float at, float half, float margin) =>
        at - half < margin ? margin + half - at : at + half > 1 - margin ? 1 - margin - at - half : 0;

    /// <summary>
    /// Slides the arrow along its edge towards the thing and leaves the other axis as authored. It
    /// stops its own larger side short of the corner: with a frame 300 wide and an inset of 20, X
    /// stays within -130 and 130. The frame must measure at least two insets, or Math.Clamp throws.
    /// </summary>
    protected void SetArrowPosition(Transform? arrow, Vector3 center)
    {
        if (arrow == null)
            return;
        var inset = arrow.GetComponent<Widget>() is Widget sign ? Math.Max(sign.Width, sign.Height) : 0;
        var thing = Background.Transform.ToLocal(center);
        var place = arrow.LocalPosition;
        arrow.LocalPosition = arrow == UpArrow || arrow == DownArrow
            ? place with { X = Math.Clamp(thing.X, inset - Width * 0.5f, Width * 0.5f - inset) }
            : place with { Y = Math.Clamp(thing.Y, inset - Height * 0.5f, Height * 0.5f - inset) };
        arrow.SceneObject.SetActive(true);
    }
}
