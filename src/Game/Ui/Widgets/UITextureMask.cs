/*
 * Applies a mask picture to the widgets below it. OnEnable gives each the shared material and
 * hooks Cut, which writes mask coordinates into Uv2 after a fill; OnDisable undoes this for the
 * widgets it listed. Widgets added later, or a changed ClipTexture, wait for the next OnEnable.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>Cuts the widgets below it by the alpha of a picture.</summary>
public sealed class UITextureMask : Widget
{
    public Texture? ClipTexture;

    private readonly List<Widget> widgets = [];
    private Material? MaskMat;

    protected override void OnEnable()
    {
        base.OnEnable();
        MaskMat ??= new Material("sprite");
        MaskMat.Set("_MaskTex", ClipTexture);
        widgets.Clear();
        GetComponentsInChildren<Widget>().ForEach(widget =>
        {
            if (ReferenceEquals(widget, this))
                return;
            widgets.Add(widget);
            widget.IsMasked = true;
            widget.Material = MaskMat;
            widget.AfterFill += Cut;
            widget.MarkChanged();
        });
    }

    protected override void OnDisable()
    {
        foreach (var widget in widgets)
        {
            if (widget == null)
                continue;
            widget.IsMasked = false;
            widget.Material = null;
            widget.AfterFill -= Cut;
        }
        widgets.Clear();
        base.OnDisable();
    }

    /// <summary>A corner in the mask's middle sees the middle of the mask's picture.</summary>
    private void Cut(Widget widget, WidgetGeometry geometry)
    {
        // A mask scaled to zero has no inverse, so the coordinates stay as they are.
        if (!Matrix4x4.Invert(Transform.World, out var toMask))
            return;
        var (place, box) = (widget.Transform.World * toMask, LocalBox);
        foreach (ref var corner in geometry.Vertices.AsSpan(0, geometry.QuadCount * 4))
        {
            var at = Vector3.Transform(corner.Position, place);
            // For a box from -50 to 50, x 0 gives 0.5; the vertical value is flipped, 1 at the
            // bottom and 0 at the top.
            corner.Uv2 = new Vector2((at.X - box.Left) / box.Width, 1 - (at.Y - box.Bottom) / box.Height);
        }
    }
}
