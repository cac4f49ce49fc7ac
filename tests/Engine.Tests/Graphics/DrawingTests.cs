/*
 * Checks what the render pipeline hands to the graphics device: the order and batching of draws,
 * their targets, and when vertices are uploaded again. `RecordingDevice` stands in for the
 * graphics card and keeps the calls. A test sets up cameras, sprites or interface batches with the
 * helpers at the end, calls `Draw`, which forgets the earlier calls and draws one frame, and reads
 * the list. Textures serve as labels in it, so draws that aren't of interest are filtered out by
 * texture.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class DrawingTests : IDisposable
{
    private readonly World world = new();
    private readonly RecordingDevice device = new();
    /// <summary>
    /// Both are blank pictures of one pixel; the names only tell them apart, and being different
    /// textures keeps them out of one draw.
    /// </summary>
    private readonly Texture red = Texture.Blank(1, 1), blue = Texture.Blank(1, 1);

    public void Dispose()
    {
        device.Dispose();
        world.Dispose();
    }

    /// <summary>
    /// Each sprite is a picture (r or b), a distance and a sorting order; expected are the distances as drawn, a bar between draws.
    /// </summary>
    [Theory]
    [InlineData("r1 r3 r2", "3 2 1", "from far to near, at once")]
    [InlineData("r1 b3 r2", "3|2 1", "another picture needs another draw")]
    [InlineData("r1:5 b3:5 r9:-1", "9|3|1", "the sorting order outweighs the distance")]
    public void Sprites_are_drawn_in_order_and_together(string sprites, string expected, string why)
    {
        Camera();
        // Read by position: a letter, one digit for the distance and, after the colon, the order
        // with its sign. "r9:-1" is red, at 9, with order -1.
        foreach (var text in sprites.Split(' '))
            Sprite(text[0] == 'r' ? red : blue, text[1] - '0', text.Contains(':') ? int.Parse(text[3..]) : 0);

        // A sprite has four corners, and the camera stands at the origin, so the Z of the first
        // corner is the distance. In the second case blue at 3 comes first and both red ones
        // follow in one draw: "3|2 1".
        var seen = Draw().Where(call => call.Call.Texture == red || call.Call.Texture == blue)
            .Select(call => string.Join(' ', call.Corners.Chunk(4).Select(static corner => corner[0].Position.Z)));

        Assert.True(string.Join('|', seen) == expected, $"{why}: {string.Join('|', seen)}");
    }

    [Fact]
    public void Corners_are_written_again_only_after_a_change()
    {
        Camera();
        var sprite = Sprite(red, 1);
        Sprite(red, 2);
        // The first drawing has to upload the corners; only after it can "nothing changed" mean no
        // upload.
        Draw();
        Assert.Equal(0, UploadsOf(static () => { }));

        // Both sprites share a batch, so a change to one costs one upload. Z stays at 1, so the
        // order isn't touched.
        Assert.Equal(1, UploadsOf(() => sprite.Transform.LocalPosition = new Vector3(1, 0, 1)));
        Assert.Equal(1, UploadsOf(() => sprite.Color = Color.Black));
        // Hiding a sprite counts as a change, since the other one is then alone in the batch.
        Assert.Equal(1, UploadsOf(() => sprite.SceneObject.SetActive(false)));
        Assert.Equal(0, UploadsOf(static () => { }));
    }

    [Fact]
    public void Cameras_draw_their_layers_into_their_targets_by_depth()
    {
        // Made before the camera with the smaller depth, so that the order of creation can't pass
        // for the order of depth.
        var second = Camera(depth: 2, mask: 1 << 3);
        var first = Camera(depth: 1);
        var screen = Texture.Target(16, 16);
        Camera(depth: 3).TargetTexture = screen;
        Sprite(red, 1);
        Sprite(blue, 1).SceneObject.Layer = 3;

        var seen = Draw().Where(call => call.Call.Texture == red || call.Call.Texture == blue)
            .Select(call => (call.Target == screen.Handle ? "own " : "") + (call.Call.Texture == red ? "red" : "blue"));

        Assert.Equal([first, second], Engine.Camera.All.Take(2));
        // The first camera sees both layers, the second only layer 3 and so only blue. What
        // follows belongs to the third camera and its own target.
        Assert.Equal("red blue", string.Join(' ', seen.Take(2)));
        Assert.Equal("blue", seen.ElementAt(2));
        Assert.All(seen.Skip(3), static each => Assert.StartsWith("own", each));
    }

    [Fact]
    public void Models_stand_between_the_batches_of_the_interface()
    {
        // Added in the wrong order, so that the queue has to sort them.
        foreach (var queue in new[] { 3002, 3000 })
            InterfaceRenderer.Add(new QuadBatch { Queue = queue, Vertices = new QuadVertex[4], QuadCount = 1, Texture = red });
        var model = Sprite(blue, 0);
        model.SceneObject.Layer = InterfaceRenderer.DefaultLayer;
        model.Material = new Material("sprite") { Queue = 3001 };
        Camera();

        Assert.Equal([red, blue, red], Draw().Select(static call => call.Call.Texture));

        // With equal queues the model goes before the batch; only 3003 puts it behind both.
        model.Material.Queue = 3002;
        Assert.Equal([red, blue, red], Draw().Select(static call => call.Call.Texture));
        model.Material.Queue = 3003;
        Assert.Equal([red, red, blue], Draw().Select(static call => call.Call.Texture));
    }

    /// <summary>A menu's ground hides what lies below it and what the cameras see, as long as nothing shines through.</summary>
    [Theory]
    [InlineData(3f, 255, 0, "cover over", "it fills the window")]
    [InlineData(0.9f, 255, 0, "scene below cover over", "its edge lies within the window")]
    [InlineData(3f, 200, 0, "scene below cover over", "it is a little transparent")]
    [InlineData(3f, 255, 1, "scene below cover over", "a part of it is cut off")]
    public void What_a_menu_hides_is_not_drawn(float half, byte alpha, int clips, string expected, string why)
    {
        Camera();
        // Turns textures into words for the expected text. The texture of "over" is made later and
        // added then; draws with an unknown texture drop out.
        var things = new Dictionary<Texture, string> { [blue] = "scene", [red] = "below", [Texture.White] = "cover" };
        Sprite(blue, 1);
        Add(3000, red, 1);
        // `Add` returns the very batch it handed over, so the clip count set here still takes
        // effect before drawing.
        Add(3001, Texture.White, half).ClipCount = clips;
        things[Add(3002, Texture.Blank(1, 1), 0.1f).Texture] = "over";

        var seen = Draw().Select(call => call.Call.Texture is Texture texture ? things.GetValueOrDefault(texture) : null).OfType<string>();
        Assert.True(string.Join(' ', seen) == expected, $"{why}: {string.Join(' ', seen)}");

        QuadBatch Add(int queue, Texture texture, float size)
        {
            var batch = new QuadBatch { Queue = queue, QuadCount = 1, Texture = texture };
            // Corners are in units where the window reaches from -1 to 1: a half size of 3 covers
            // it and 0.9 doesn't. Alpha is the top byte of the colour, so 200 gives 0xC8FFFFFF.
            batch.Vertices = [.. new[] { (-size, -size), (-size, size), (size, size), (size, -size) }.Select(corner =>
                new QuadVertex { Position = new Vector3(corner.Item1, corner.Item2, 0), Color = (uint)alpha << 24 | 0xFFFFFF })];
            InterfaceRenderer.Add(batch);
            return batch;
        }
    }

    [Fact]
    public void Letter_box_bars_are_seen_over_bloom()
    {
        var (old, bloom) = (Layers.NameOf(8), RenderPipeline.InterfacePass.BloomSettings);
        Layers.SetName(8, "LetterBox");
        bloom.Enable = true;
        // Layer names and bloom settings are static and outlive this test, so they are put back
        // even when it fails.
        try
        {
            InterfaceRenderer.Add(new QuadBatch { Layer = 8, Vertices = new QuadVertex[4], QuadCount = 1, Texture = red });
            var bar = Draw().Single(call => call.Call.Texture == red);
            Assert.Contains(bar.Target, device.CleanDepths);
        }
        finally
        {
            bloom.Enable = false;
            Layers.SetName(8, old);
        }
    }

    [Fact]
    public void Equal_sprites_keep_their_order_however_long_the_game_runs()
    {
        Camera();
        Sprite(red, 1);
        var number = Sprite(red, 1).InstanceId;
        // Uses up numbers until one is a multiple of 65536. The blue sprite then gets a number
        // with small lower 16 bits, and an order that compared only those would draw it before the
        // red ones.
        while (number % 0x10000 != 0)
            number = new ZorvBloomSettings().InstanceId;
        Sprite(blue, 1);
        // The two red sprites share one draw, so two draws are expected, not three.
        Assert.Equal([red, blue], Draw().Where(call => call.Call.Texture == red || call.Call.Texture == blue)
            .Select(static call => call.Call.Texture));
    }

    [Fact]
    public void Another_device_draws_what_stands_there()
    {
        Camera().Clear = CameraClear.Sky;
        Sprite(red, 1);
        InterfaceRenderer.Add(new QuadBatch { Vertices = new QuadVertex[4], QuadCount = 1 });
        RenderPipeline.Capture();
        var before = Draw();

        // Takes the first device away. The second is passed to nobody here, so its constructor
        // must be what registers it.
        Graphics.Use(null);
        using var second = new RecordingDevice();
        // `before` was recorded with a capture under way, so this drawing needs one too if the
        // lists are to match.
        RenderPipeline.Capture();
        RenderPipeline.Draw();
        Assert.Equal(before.Select(static call => call.Corners.Length), second.Calls.Select(static call => call.Corners.Length));
        // Nothing in the scene changed, yet the new device has no geometry so far. A draw without
        // corners would mean that an upload was skipped as unnecessary.
        Assert.DoesNotContain(second.Calls, static call => call.Corners.Length == 0);
    }

    /// <summary>
    /// Four halvings of 1000 x 500, with odd sizes rounded up to even, give 500 x 250, 250 x 126,
    /// 126 x 64 and 64 x 32. One halving of 3 x 3 gives 1.5, hence 2 x 2.
    /// </summary>
    [Theory]
    [InlineData(1000, 500, 4, "64 x 32", "halved and made even each time")]
    [InlineData(3, 3, 1, "2 x 2", "never smaller than what can be blurred")]
    public void A_blur_halves_the_part_that_it_shows(int width, int height, int passes, string expected, string why)
    {
        using var blur = new ScreenBlur(passes);
        blur.Ask(red, new Vector4(0, 0, 0.5f, 0.5f), new Vector2(width, height));
        // `Ask` only places the order; `Result` is there once a frame has been drawn.
        Draw();
        Assert.True($"{blur.Result!.Width} x {blur.Result.Height}" == expected, why);
    }

    [Fact]
    public void Some_things_of_the_interface_can_be_pictured_alone()
    {
        new SceneObject("Root") { Layer = 5 }.AddComponent<InterfaceRoot>();
        var panel = new SceneObject("Panel", InterfaceRoot.Current!.Transform) { Layer = 5 }.AddComponent<Panel>();
        var wanted = Add(blue);
        Add(red);
        var neighbour = Add(red);
        // The panel needs a frame to gather its pictures into batches.
        world.Frames(1);
        using var capture = new ScreenCapture([wanted, neighbour]);
        var seen = Draw();
        // A picture takes six indices. Both red ones share a batch in which the neighbour comes
        // second, so its draw begins at 6 and leaves out the one that wasn't asked for.
        Assert.Equal([(blue, 0, 6), (red, 6, 6)], seen.Where(call => call.Target == capture.Result!.Handle)
            .Select(static call => (call.Call.Texture, call.Call.First, call.Call.Count)));

        SceneObject Add(Texture texture)
        {
            var node = new SceneObject("Picture", panel.Transform) { Layer = 5 };
            node.AddComponent<Picture>().Texture = texture;
            return node;
        }
    }

    [Fact]
    public void A_frame_can_be_kept_as_a_picture()
    {
        // Only asks for the picture; the next drawing fills it in.
        var capture = RenderPipeline.Capture();
        Draw();

        Assert.True(capture.IsDone);
        var again = PictureFile.Read(capture.Picture!.ToPng());
        Assert.Equal((Screen.Width, Screen.Height), (again.Width, again.Height));
    }

    /// <summary>Ten sprites of which one moves: what a battle does all the time.</summary>
    [Fact]
    public void Drawing_takes_no_memory()
    {
        Camera();
        var sprites = Enumerable.Range(0, 10).Select(i => Sprite(red, i)).ToArray();
        // Recording calls takes memory itself, so from here on they go nowhere and only the
        // pipeline's own use is measured.
        Graphics.Use(new Silent(device));
        // The first round isn't counted: it lets buffers grow and methods be compiled.
        for (var i = 0; i < 10; i++)
            Step(i);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 10; i++)
            Step(i);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Step(int i)
        {
            // A different sprite moves each time, so each drawing really has corners to write
            // again.
            sprites[i].Transform.LocalPosition += Vector3.UnitX;
            RenderPipeline.Draw();
        }
    }

    /// <summary>
    /// Stands at the origin and looks along +Z. The mask of -1 has all bits set and so shows all
    /// layers.
    /// </summary>
    private static Camera Camera(float depth = 0, int mask = -1)
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.Depth = depth;
        camera.CullingMask = mask;
        return camera;
    }

    private static SpriteRenderer Sprite(Texture texture, float distance, int order = 0)
    {
        var sprite = new SceneObject("Sprite").AddComponent<SpriteRenderer>();
        sprite.Texture = texture;
        sprite.SortingOrder = order;
        sprite.Transform.LocalPosition = new Vector3(0, 0, distance);
        return sprite;
    }

    private IReadOnlyList<RecordingDevice.Seen> Draw()
    {
        device.Forget();
        RenderPipeline.Draw();
        // Returns a copy, so a result stays valid after the device forgets its calls.
        return [.. device.Calls];
    }

    private int UploadsOf(Action change)
    {
        // The change comes first, and `Draw` then clears the record, so only the uploads of that
        // one drawing are counted.
        change();
        Draw();
        return device.Uploads;
    }

    /// <summary>
    /// Passes on only what has to return a usable handle, and swallows the rest without allocating.
    /// </summary>
    private sealed class Silent(IGraphicsDevice device) : IGraphicsDevice
    {
        public int CreateTexture(int width, int height, TextureKind kind, bool smooth, ReadOnlySpan<byte> pixels) =>
            device.CreateTexture(width, height, kind, smooth, pixels);
        public void UpdateTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels) { }
        public void DeleteTexture(int texture) { }
        public byte[] ReadPixels(int target, int width, int height) => [];
        public int CreateGeometry(VertexKind kind) => device.CreateGeometry(kind);
        public void Upload(int geometry, ReadOnlySpan<byte> vertices, ReadOnlySpan<ushort> indices, bool changesOften) { }
        public void DeleteGeometry(int geometry) { }
        public void SetTarget(int target, int x, int y, int width, int height) { }
        public void Resolve(int target)
        {
        }

        public void Clear(Color? color, bool depth) { }
        public void SetView(in Matrix4x4 viewProjection, Vector3 eye, float focus) { }
        public void Draw(in DrawCall call) { }
    }
}
