using System.Numerics;

namespace Zorv.Engine;

public enum CameraClear
{
    Color,

    /// <summary>The colours of `Lighting.Sky`.</summary>
    Sky,

    /// <summary>Keeps the picture of the cameras before it.</summary>
    Depth,
    Nothing,
}

/// <summary>Looks along its +z. Cameras draw in ascending `Depth`, into the game's picture or into a texture of their own.</summary>
public sealed class Camera : Behaviour
{
    private static readonly List<Camera> Active = [];

    /// <summary>The active cameras in drawing order.</summary>
    public static IReadOnlyList<Camera> All
    {
        get
        {
            Sort();
            return Active;
        }
    }

    /// <summary>The first active one tagged "MainCamera".</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in Active)
                if (camera.SceneObject.Tag == "MainCamera")
                    return camera;
            return null;
        }
    }

    public float Depth { get; set; }

    /// <summary>One bit a layer.</summary>
    public int CullingMask { get; set; } = Layers.All;

    public bool Orthographic { get; set => Change(ref field, value); }

    /// <summary>Half the height that an orthographic camera sees.</summary>
    public float Size { get; set => Change(ref field, value); } = 5;

    /// <summary>Degrees from the lower to the upper edge.</summary>
    public float FieldOfView { get; set => Change(ref field, value); } = 60;

    /// <summary>On a narrower picture the view grows upwards and downwards instead of losing its sides. 0 for no limit.</summary>
    public float NarrowestAspect { get; set => Change(ref field, value); }

    public float Near { get; set => Change(ref field, value); } = 0.1f;
    public float Far { get; set => Change(ref field, value); } = 1000;

    public CameraClear Clear { get; set; }

    /// <summary>The picture that it is part of gets its glow and colours, if the player's options allow it.</summary>
    public bool PostProcessing { get; set; } = true;
    public Color Background { get; set; } = new(0.75f, 0.87f, 0.9f);

    /// <summary>Left, bottom, width and height as shares of the picture.</summary>
    public Vector4 Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>Null draws into the game's picture.</summary>
    public Texture? TargetTexture { get; set; }

    /// <summary>0 takes that of the picture.</summary>
    public float Aspect { get; set; }

    /// <summary>-1 turns the picture around on that axis.</summary>
    public Vector2 Mirror { get; set => Change(ref field, value); } = Vector2.One;

    internal DrawingPass Pass { get; } = new();

    internal ViewPoint ViewPoint => new(Transform.Position, Turned(Vector3.UnitX), Turned(Vector3.UnitY), Turned(Vector3.UnitZ));

    private Vector3 Turned(Vector3 axis) => Vector3.Transform(axis, Transform.Rotation);

    private Vector2 PictureSize =>
        TargetTexture is Texture target && target != null ? new(target.Width, target.Height) : new(Screen.Width, Screen.Height);

    public float CurrentAspect => Aspect > 0 ? Aspect : PictureSize.X * Viewport.Z / Math.Max(1, PictureSize.Y * Viewport.W);

    /// <summary>From the world into the camera's frame; its scale doesn't count.</summary>
    public Matrix4x4 View => ViewNow;

    private ref readonly Matrix4x4 ViewNow
    {
        get
        {
            // Reading the place first lets the version tell every later change.
            var place = Transform.Position;
            if (seenPlace == Transform.Version)
                return ref view;
            view = Matrix4x4.CreateTranslation(-place) * Matrix4x4.Transpose(Matrix4x4.CreateFromQuaternion(Transform.Rotation));
            seenPlace = Transform.Version;
            seenThrough = null;
            return ref view;
        }
    }

    public Matrix4x4 Projection => LensNow.Projection;

    /// <summary>A battle's picture asks a hundred times, and the lens hardly ever changes.</summary>
    private Lens LensNow
    {
        get
        {
            var aspect = CurrentAspect;
            if (lens is null || lens.Aspect != aspect)
                lens = new Lens(this, aspect);
            return lens;
        }
    }

    private void Change<T>(ref T setting, T value) => (setting, lens) = (value, null);

    private Lens? lens;
    private Matrix4x4 view;
    private int seenPlace = -1;

    /// <summary>From the world to the picture through the lens that was used last; null while the camera has moved since.</summary>
    private Lens? seenThrough;
    private Matrix4x4 toPicture;

    /// <summary>What follows from the camera's settings alone.</summary>
    private sealed class Lens
    {
        public Lens(Camera camera, float aspect)
        {
            Aspect = aspect;
            HalfHeight = MathF.Tan(camera.FieldOfView * (MathF.PI / 360)) * Math.Max(1, camera.NarrowestAspect / aspect);
            var plain = camera.Orthographic
                ? Projections.Flat(camera.Size * aspect, camera.Size, camera.Near, camera.Far)
                : Projections.Perspective(MathF.Atan(HalfHeight) * (360 / MathF.PI), aspect, camera.Near, camera.Far);
            Projection = camera.Mirror == Vector2.One ? plain : plain * Matrix4x4.CreateScale(camera.Mirror.X, camera.Mirror.Y, 1);
        }

        public float Aspect { get; }

        /// <summary>Half the height that is seen one unit ahead.</summary>
        public float HalfHeight { get; }

        public Matrix4x4 Projection { get; }
    }

    /// <summary>Draws what it sees now, at once and whether it is enabled or not. Nothing without a device.</summary>
    public void RenderInto(Texture target)
    {
        if (Graphics.Device is not IGraphicsDevice device || target.Handle == 0)
            return;
        // As in a frame: what was lit since the last one may have left its light behind.
        Light.Shine();
        RenderPipeline.Draw(device, this, target.Handle, target.Width, target.Height, isFirst: true);
        ShadowMap.Forget();
        device.Resolve(target.Handle);
    }

    /// <summary>Pixels from the picture's lower left corner; z is the distance ahead, negative behind the camera.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        var place = WorldToViewport(point);
        return new Vector3((Viewport.X + place.X * Viewport.Z) * PictureSize.X, (Viewport.Y + place.Y * Viewport.W) * PictureSize.Y,
            place.Z);
    }

    /// <summary>0 to 1 from the lower left corner of what the camera sees.</summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        ref readonly var from = ref ViewNow;
        if (LensNow is var now && !ReferenceEquals(now, seenThrough))
        {
            toPicture = from * now.Projection;
            seenThrough = now;
        }
        var clip = Vector4.Transform(point, toPicture);
        var w = MathF.Abs(clip.W) < 1e-6f ? 1e-6f : clip.W;
        return new Vector3(clip.X / w * 0.5f + 0.5f, clip.Y / w * 0.5f + 0.5f,
            point.X * from.M13 + point.Y * from.M23 + point.Z * from.M33 + from.M43);
    }

    /// <summary>The point that far ahead of the camera which is seen at a place on the screen.</summary>
    public Vector3 ScreenToWorld(Vector3 place) => ViewportToWorld(new Vector3(ToViewport(new Vector2(place.X, place.Y)), place.Z));

    public Vector3 ViewportToWorld(Vector3 place)
    {
        var height = Orthographic ? Size : place.Z * LensNow.HalfHeight;
        var local = new Vector3((place.X * 2 - 1) * height * CurrentAspect, (place.Y * 2 - 1) * height, place.Z);
        return Transform.Position + Vector3.Transform(local, Transform.Rotation);
    }

    public Ray ScreenRay(Vector2 place)
    {
        var at = ToViewport(place);
        var from = ViewportToWorld(new Vector3(at, Near));
        var direction = Orthographic ? Turned(Vector3.UnitZ) : Vector3.Normalize(ViewportToWorld(new Vector3(at, 1)) - Transform.Position);
        return new Ray(from, direction);
    }

    private Vector2 ToViewport(Vector2 place) =>
        new((place.X / PictureSize.X - Viewport.X) / Viewport.Z, (place.Y / PictureSize.Y - Viewport.Y) / Viewport.W);

    protected internal override void OnEnable() => Active.Add(this);

    protected internal override void OnDisable() => Active.Remove(this);

    protected internal override void OnDestroy() => Pass.Release();

    /// <summary>Seldom out of order; equal depths keep the order in which they came.</summary>
    private static void Sort()
    {
        for (var i = 1; i < Active.Count; i++)
            for (var j = i; j > 0 && Active[j].Depth < Active[j - 1].Depth; j--)
                (Active[j], Active[j - 1]) = (Active[j - 1], Active[j]);
    }
}

/// <summary>From a camera's frame (+z ahead) to clip space, whose depth runs from -1 to 1.</summary>
public static class Projections
{
    public static Matrix4x4 Perspective(float degrees, float aspect, float near, float far)
    {
        var focus = 1 / MathF.Tan(degrees * (MathF.PI / 360));
        return new Matrix4x4(
            focus / aspect, 0, 0, 0,
            0, focus, 0, 0,
            0, 0, (far + near) / (far - near), 1,
            0, 0, -2 * far * near / (far - near), 0);
    }

    public static Matrix4x4 Flat(float halfWidth, float halfHeight, float near, float far) => new(
        1 / halfWidth, 0, 0, 0,
        0, 1 / halfHeight, 0, 0,
        0, 0, 2 / (far - near), 0,
        0, 0, -(far + near) / (far - near), 1);
}
