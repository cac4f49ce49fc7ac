/*
 * Still poses the skeleton with Stand, collects the layers, aims the card at the face and paints
 * the backdrop and then each layer over it. Draw places a layer by its bone, whose position Placed
 * gathers from the bone up to the root.
 */
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>The picture as a card shows it: still, and nearer to her face.</summary>
public sealed partial class MemoryPicture
{
    private const float CardZoom = 1.3f;

    /// <summary>The whole card is so wide, and 16:9.</summary>
    public void Still(SKCanvas canvas, float width)
    {
        var data = new SkeletonData();
        Stand(data);
        // Layers adds the parts' bones to data while it is enumerated, so ToArray must run before
        // Placed looks for them. Of each slot only the first layer is kept.
        var layers = Layers(data).DistinctBy(static layer => layer.Slot).Where(static layer => layer.Slot != "mark").ToArray();
        var face = Vector2.Transform(new(0, 130), Placed(data, "head")) / PortraitSkeleton.Scale;
        canvas.Scale(width / 1920 * CardZoom);
        // Puts the face at (960, 420) of a 1920 x 1080 card, unless that would bare an edge:
        // sideways the shift stays between 1920 / 1.3 - 2080, about -603, and 160.
        canvas.Translate(Math.Clamp(960 / CardZoom - 960 - face.X, 1920 / CardZoom - Frame.Right, -Frame.Left),
            Math.Clamp(420 / CardZoom - 540 + face.Y, 1080 / CardZoom - Frame.Bottom, -Frame.Top));
        canvas.Save();
        // Cancels the shift that DrawBackdrop makes itself.
        canvas.Translate(Frame.Left, Frame.Top);
        DrawBackdrop(canvas);
        canvas.Restore();
        foreach (var layer in layers)
            Draw(canvas, data, layer);
    }

    private static void Draw(SKCanvas canvas, SkeletonData data, PortraitSkeleton.Layer layer)
    {
        var pivot = layer.Pivot ?? PortraitSkeleton.Origins[layer.Bone];
        // From the drawing's units to the bone's, with it to its place, and back to the picture's.
        var place = Matrix3x2.CreateTranslation(-layer.Middle) * Matrix3x2.CreateScale(PortraitSkeleton.Scale, -PortraitSkeleton.Scale)
            * Matrix3x2.CreateTranslation(-pivot) * Placed(data, layer.Bone)
            * Matrix3x2.CreateScale(1 / PortraitSkeleton.Scale, -1 / PortraitSkeleton.Scale) * Matrix3x2.CreateTranslation(middle);
        var tint = new SKColor((byte)(layer.Tint.R * 255), (byte)(layer.Tint.G * 255), (byte)(layer.Tint.B * 255));
        using var filter = SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
        using var paint = new SKPaint { ColorFilter = filter };
        canvas.Save();
        // Matrix3x2 multiplies row vectors and SKMatrix column vectors, so the elements are passed
        // transposed.
        canvas.Concat(new SKMatrix(place.M11, place.M21, place.M31, place.M12, place.M22, place.M32, 0, 0, 1));
        // Drawing into a layer lets the tint multiply the finished drawing as a whole. It needs a
        // Restore of its own.
        canvas.SaveLayer(paint);
        layer.Draw(canvas);
        canvas.Restore();
        canvas.Restore();
    }

    private static Matrix3x2 Placed(SkeletonData data, string name)
    {
        var placed = Matrix3x2.Identity;
        for (var i = data.FindBone(name); i >= 0; i = data.Bones[i].Parent)
        {
            var bone = data.Bones[i];
            // The mouths' bone lies on its side, what it carries doesn't.
            var turn = bone.Name == "mouth" ? 0 : bone.Rotation * MathF.PI / 180;
            // Scale, turn and shift of the bone come first, then those of its parent; another
            // order would misplace the children of turned bones.
            placed *= Matrix3x2.CreateScale(bone.Scale) * Matrix3x2.CreateRotation(turn) * Matrix3x2.CreateTranslation(bone.Position);
        }
        return placed;
    }
}
