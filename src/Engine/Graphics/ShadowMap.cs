using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// What the sun sees first, as a picture of distances: whatever lies behind it is in shade. It covers the part of the scene
/// that a camera looks at, or the surroundings of a point that somebody has set.
/// </summary>
internal static class ShadowMap
{
    /// <summary>How far away from the middle things may stand and still throw their shade into it.</summary>
    private const float Depth = 80;

    private static readonly int Map = MaterialProperties.IdOf("_ShadowMap"), Settings = MaterialProperties.IdOf("_ShadowSettings"),
        Focus = MaterialProperties.IdOf("_ShadowCoordModifier");
    private static readonly int Across = MaterialProperties.IdOf("_ShadowAcross"), Up = MaterialProperties.IdOf("_ShadowUp"),
        Along = MaterialProperties.IdOf("_ShadowAlong");

    /// <summary>Shadows reach at least so far.</summary>
    private const float Nearest = 12;

    /// <summary>The share of its radius by which the part may move before the picture must be drawn anew.</summary>
    private const float MostMoved = 0.05f;

    private static Texture? picture;

    /// <summary>For which camera and which part the picture was drawn, and whether a second frame may take it.</summary>
    private static (int Camera, Vector3 Middle, float Radius, Vector3 Light, int Size) last;
    private static Vector4 settings;
    private static bool isFresh;

    /// <summary>For the cameras that follow.</summary>
    public static void Draw(IGraphicsDevice device, Camera camera)
    {
        // Each point costs time without a graphics card, and a quarter less of them looks the same.
        var size = Machine.HasGraphicsCard ? Lighting.ShadowResolution : Lighting.ShadowResolution * 3 / 4;
        if (size <= 0 || Lighting.ShadowDistance <= 0)
        {
            Forget();
            return;
        }
        var (middle, radius) = Part(camera);
        var along = -Lighting.Direction;
        var across = Vector3.Normalize(Vector3.Cross(MathF.Abs(along.Y) > 0.99f ? Vector3.UnitZ : Vector3.UnitY, along));
        var up = Vector3.Cross(along, across);
        // Without a graphics card every other frame keeps the last one's picture: hardly anything moves in between.
        var (before, now) = (last, (camera.InstanceId, middle, radius, along, size));
        last = now;
        if (!Machine.HasGraphicsCard && isFresh && Vector3.Distance(before.Middle, middle) < radius * MostMoved
            && (before with { Middle = middle }).Equals(now))
        {
            isFresh = false;
            MaterialProperties.Global.Set(Settings, settings);
            return;
        }
        isFresh = false;
        // In whole pixels, or every edge would tremble while the camera moves.
        var pixel = 2 * radius / size;
        middle = across * Whole(Vector3.Dot(middle, across)) + up * Whole(Vector3.Dot(middle, up)) + along * Vector3.Dot(middle, along);
        var (x, y, z) = (Row(across, radius), Row(up, radius), Row(along, Depth));
        var view = new Matrix4x4(x.X, y.X, z.X, 0, x.Y, y.Y, z.Y, 0, x.Z, y.Z, z.Z, 0, x.W, y.W, z.W, 1);

        if (!DrawCasters(device, view, camera.CullingMask & ~UIRenderPass.OwnMask, size))
        {
            Forget();
            return;
        }
        var values = MaterialProperties.Global;
        if (!ReferenceEquals(values.GetTexture(Map), picture))
            values.Set(Map, picture);
        // From -1 .. 1 to 0 .. 1.
        values.Set(Across, x / 2 + new Vector4(0, 0, 0, 0.5f));
        values.Set(Up, y / 2 + new Vector4(0, 0, 0, 0.5f));
        values.Set(Along, z / 2 + new Vector4(0, 0, 0, 0.5f));
        values.Set(Settings, settings = new Vector4(1, 1f / size, pixel, (pixel + 0.004f) / (2 * Depth)));
        isFresh = true;

        float Whole(float place) => MathF.Floor(place / pixel) * pixel;

        Vector4 Row(Vector3 axis, float half) => new(axis / half, -Vector3.Dot(axis, middle) / half);
    }

    /// <summary>Whatever is drawn from now on lies in full light.</summary>
    public static void Forget() => MaterialProperties.Global.Set(Settings, default(Vector4));

    private static bool DrawCasters(IGraphicsDevice device, in Matrix4x4 view, int mask, int size)
    {
        var seen = new Frustum(view);
        var isBegun = false;
        foreach (var renderer in Renderer.Active)
        {
            if (renderer is not MeshRenderer { CastsShadow: true } caster || !Layers.Holds(mask, caster.SceneObject.Layer)
                || !caster.IsSeen(seen))
                continue;
            if (!isBegun)
            {
                UIRenderPass.Fit(ref picture, size, size, TextureKind.DepthTarget);
                device.SetTarget(picture!.Handle, 0, 0, size, size);
                device.Clear(null, depth: true);
                device.SetView(view, default, 1);
                isBegun = true;
            }
            caster.DrawShadow(device);
        }
        return isBegun;
    }

    private static (Vector3 Middle, float Radius) Part(Camera camera)
    {
        var focus = MaterialProperties.Global.GetVector(Focus);
        if (focus.W > 0)
            return (focus.AsVector3(), Lighting.ShadowDistance / focus.W);
        // A ball around what the camera sees, up to a little behind the ground that it looks at.
        var place = camera.Transform;
        var toGround = place.Forward.Y < -0.01f ? place.Position.Y / -place.Forward.Y : float.MaxValue;
        // A low camera sees far over the ground, but what counts stands near it: a wide picture would have no sharp edges there.
        var reach = Math.Min(toGround * 2.2f, 14 + place.Position.Y * 4);
        var far = Math.Min(Math.Min(Lighting.ShadowDistance, camera.Far), Math.Max(Nearest, reach));
        var corner = camera.ViewportToWorld(new Vector3(1, 1, far));
        var wide = Vector3.Distance(corner, place.Position + place.Forward * far);
        var ahead = Math.Min(far, (far * far + wide * wide) / (2 * far));
        return (place.Position + place.Forward * ahead, Math.Max(wide, ahead));
    }
}
