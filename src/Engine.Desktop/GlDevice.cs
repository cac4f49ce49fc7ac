/*
 * Keeps textures, geometries, draw targets and shaders in OpenGL and carries out draw calls with
 * them. The handles it gives out are OpenGL's own names, which lead to its records; target 0 is
 * the window. Fields mirror the context's state so that `Draw` changes only what differs, and each
 * such change must go through both. `BeginFrame` puts fields and context into a known state, and
 * `EndFrame` hands the context back to Raylib. Between them a caller sets target and view before
 * drawing, and calls `Resolve` on a smooth target before its picture is used.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine.Desktop;

/// <summary>Draws with OpenGL 3.3 in the window's context.</summary>
public sealed unsafe class GlDevice : IGraphicsDevice
{
    /// <summary>
    /// By the texture's name, which is also the handle of a target.
    /// </summary>
    private readonly Dictionary<int, Picture> pictures = [];
    /// <summary>
    /// By the name of the vertex array.
    /// </summary>
    private readonly Dictionary<int, Shape> shapes = [];
    /// <summary>
    /// By what was asked for. Several entries may lead to one `GlShader`, which `made` holds by its
    /// text.
    /// </summary>
    private readonly Dictionary<(string Shader, Variant), GlShader> shaders = [];

    /// <summary>By their text: several shaders may share one.</summary>
    private readonly Dictionary<(string, string, string), GlShader> made = [];

    /// <summary>The driver takes its time with each. So they are made at their first use, or in a frame without hurry.</summary>
    private readonly Queue<(string Shader, Variant Variant)> unmade = new([
        .. ShaderProgram.All.Select(static shader => (shader.Name, Variant.None)),
        ("toon", Variant.Line), ("toon", Variant.Bones), ("toon", Variant.Bones | Variant.Line), ("figure", Variant.Bones),
        ("unlit", Variant.Depth), ("unlit", Variant.Depth | Variant.Bones), ("unlit", Variant.Depth | Variant.Bones | Variant.Extras),
        ("toon", Variant.Bones | Variant.Extras), ("toon", Variant.Bones | Variant.Line | Variant.Extras),
        ("figure", Variant.Bones | Variant.Extras), ("toon", Variant.Blank), ("toon", Variant.Blank | Variant.Line)]);

    /// <summary>
    /// The driver of a machine without a graphics card makes the code for each kind of target when it is first drawn into, which takes a
    /// fifth of a second. So a figure's first hit and fade are tried out on one triangle, unseen, when she first appears.
    /// </summary>
    private readonly HashSet<(GlShader Shader, TextureKind? Target)> rehearsed = [];

    /// <summary>
    /// The texture that each unit holds, as far as is known; 0 means that the next texture has to
    /// be bound.
    /// </summary>
    private readonly uint[] bound = new uint[8];
    /// <summary>
    /// `flat` is the full sprite shader; the other two are lighter ones that `Draw` takes in its
    /// place.
    /// </summary>
    private readonly GlShader flat, plain, clipped;
    private readonly int fill = MaterialProperties.IdOf("_FillColor"), gray = MaterialProperties.IdOf("_Gray");
    private readonly int[] holes = [MaterialProperties.IdOf("_Dither"), MaterialProperties.IdOf("_Cutoff"),
        MaterialProperties.IdOf("_DITHER_HORIZONTAL_LINES")];
    private readonly int mask = MaterialProperties.IdOf("_MaskTex"), main = MaterialProperties.IdOf("_MainTex");
    /// <summary>
    /// One index buffer for all quad geometries. It belongs to the device, so `DeleteGeometry` must
    /// not delete it.
    /// </summary>
    private readonly uint quadIndices;
    /// <summary>
    /// The one in use. Null makes the next draw call `Use` again.
    /// </summary>
    private GlShader? shader;
    /// <summary>
    /// The vertex array that is bound, or 0 for none.
    /// </summary>
    private uint shape;
    private BlendMode blend;
    /// <summary>
    /// What the context is set to now, not what a material asks for. A change made past these
    /// fields would leave later draws with wrong state.
    /// </summary>
    private bool writesDepth, testsDepth, culls, cullsFront, hidesColor;
    private Matrix4x4 viewProjection;
    private Vector3 eye;
    private float focus;
    /// <summary>
    /// Rises with each `SetView` and goes to the shader along with the matrix.
    /// </summary>
    private int viewVersion;
    private bool isMirrored;

    /// <summary>Null for the window.</summary>
    private TextureKind? targetKind;

    /// <summary>
    /// What else a solid thing's shader does. Each mixture has a text of its own, in which these are words: without a graphics card both
    /// answers to a question are worked out for every point.
    /// </summary>
    [Flags]
    private enum Variant
    {
        /// <summary>
        /// The names of these values become words in the shader's text, so renaming one changes
        /// which parts of the shader are built.
        /// </summary>
        None = 0,
        Bones = 1,
        Line = 2,
        Depth = 4,

        /// <summary>Holes, grey or a colour over its own: few things have any, and only for a moment.</summary>
        Extras = 8,

        /// <summary>Has no picture: all colours are those of its corners.</summary>
        Blank = 16,
    }

    /// <summary>`Smooth` is drawn into first where there is one, and then copied into `Plain`.</summary>
    private sealed record Picture(uint Texture, int Width, int Height, TextureKind Kind, bool HasSmaller, Framebuffer Plain,
        Framebuffer Smooth);

    /// <summary>
    /// 0 stands for a part that it doesn't have; the default value is no framebuffer at all.
    /// </summary>
    private readonly record struct Framebuffer(uint Name, uint Color, uint Depth);

    /// <summary>
    /// `Indices` is 0 until `Upload` brings some of its own. Quads begin with 0 as well, as they
    /// use the shared ones.
    /// </summary>
    private sealed record Shape(uint Array, uint Vertices, uint Indices);

    public GlDevice()
    {
        // Must come first: every other call goes through the pointers that this fills.
        Gl.Load();
        Machine.GraphicsDevice = Marshal.PtrToStringUTF8((nint)Gl.GetString(Gl.DeviceName)) ?? "";
        flat = Find("sprite", Variant.None);
        // Made directly rather than by `Find`, so they carry just this one word.
        plain = new GlShader(ShaderProgram.Find("sprite"), "PLAIN");
        clipped = new GlShader(ShaderProgram.Find("sprite"), "CLIPPED");
        // Rows of pixels follow each other without gaps. With OpenGL's usual step of 4, a mask 5
        // wide would be read as 8 bytes a row.
        Gl.PixelStorei(Gl.UnpackAlignment, 1);
        Gl.PixelStorei(Gl.PackAlignment, 1);
        quadIndices = MakeQuadIndices();
        BeginFrame();
    }

    /// <summary>
    /// Looks by name and variant first, then by the finished text, and builds a shader only if both
    /// are new.
    /// </summary>
    private GlShader Find(string name, Variant variant)
    {
        if (shaders.TryGetValue((name, variant), out var known))
            return known;
        var program = ShaderProgram.Find(name);
        // The enum's own text gives the words: `Bones | Line` reads "Bones, Line" and becomes
        // "BONES LINE". `Trim` removes the space that is left when the program has no words of its
        // own.
        var define = variant == Variant.None ? program.Define : $"{program.Define} {variant}".ToUpperInvariant().Replace(",", "").Trim();
        // STILL is what fills most of the picture: its light is worked out at the corners.
        if (!Machine.HasGraphicsCard)
            define = $"{define} QUICK{((variant & (Variant.Bones | Variant.Line | Variant.Depth)) == 0 ? " STILL" : "")}".Trim();
        var text = (program.Vertex, program.Fragment, define);
        if (!made.TryGetValue(text, out known))
            known = made[text] = new GlShader(program, define);
        // The new one is in use now.
        shader = null;
        return shaders[(name, variant)] = known;
    }

    /// <summary>`more` is what the shader shall be able to do besides what the call needs.</summary>
    private GlShader FindSolid(in DrawCall call, Variant more)
    {
        // Begins with what the call can't do without. A superfluous variant only costs time, while
        // a missing one would leave out bones or an outline.
        var variant = more | (call.BoneCount > 0 ? Variant.Bones : 0) | (call.IsOutline ? Variant.Line : 0);
        // Holes count for depth too, as they decide which points are written at all. A tint
        // changes only colour, so calls for depth alone pass it over.
        if (HasHoles(call.Material) || call.Overrides != null && HasHoles(call.Overrides)
            || !call.IsDepthOnly && (HasTint(call.Material) || call.Overrides != null && HasTint(call.Overrides)))
            variant |= Variant.Extras;
        // Returns before the question of a picture, so depth shaders never get `Blank` from here.
        if (call.IsDepthOnly)
            return Find("unlit", variant | Variant.Depth);
        if (IsBlank(call))
            variant |= Variant.Blank;
        // Lines show neither lips nor waves.
        return Find(call.IsOutline ? "toon" : call.Material.Shader, variant);
    }

    /// <summary>
    /// Asks the call's own texture first, then the overrides, then the material. A destroyed
    /// texture of the call is passed over, but an override that is set ends the search even if its
    /// picture is gone, and then counts as blank.
    /// </summary>
    private bool IsBlank(in DrawCall call)
    {
        if (call.Texture is { IsDestroyed: false } own)
            return own.IsWhite;
        Texture? picture = null;
        if (call.Overrides == null || !call.Overrides.TryGet(main, out picture))
            call.Material.TryGet(main, out picture);
        return picture is not { IsDestroyed: false } || picture.IsWhite;
    }

    /// <summary>Others may have used the context since the last frame.</summary>
    public void BeginFrame()
    {
        // At most one a frame, so that a wait is never longer than a single shader takes. One that
        // a draw has needed meanwhile is found at once.
        if (!GameLoop.IsHurried && unmade.TryDequeue(out var next))
            Find(next.Shader, next.Variant);
        // From here on each field is given the value that the calls below set in the context.
        // Change them only in pairs.
        shader = null;
        shape = 0;
        blend = BlendMode.Normal;
        writesDepth = true;
        testsDepth = false;
        culls = false;
        cullsFront = false;
        hidesColor = false;
        isMirrored = false;
        // The window's library binds textures of its own, so nothing known about the units holds
        // any more.
        Array.Clear(bound);
        Gl.BindVertexArray(0);
        Gl.Enable(Gl.Blend);
        Gl.Disable(Gl.ScissorTest);
        // Also for the window itself, whose edges are smooth unless the player wants speed.
        if (RenderPipeline.HasSmoothEdges)
            Gl.Enable(Gl.Multisample);
        else
            Gl.Disable(Gl.Multisample);
        // Colours are already multiplied by their alpha, so the source is added whole.
        Gl.BlendFuncSeparate(Gl.One, Gl.OneMinusSourceAlpha, Gl.One, Gl.OneMinusSourceAlpha);
        Gl.DepthMask(1);
        Gl.ColorMask(1, 1, 1, 1);
        Gl.DepthFunc(Gl.LessEqual);
        Gl.Disable(Gl.DepthTest);
        Gl.Disable(Gl.CullFace);
        Gl.Cull(Gl.Back);
        // Triangles that run clockwise face the viewer, the opposite of OpenGL's usual rule. It
        // agrees with `isMirrored` being false.
        Gl.FrontFace(Gl.Clockwise);
    }

    /// <summary>As Raylib expects it.</summary>
    public void EndFrame()
    {
        // Unbound first, so that an index buffer bound later can't end up in one of our vertex
        // arrays.
        Gl.BindVertexArray(0);
        Gl.BindFramebuffer(Gl.Framebuffer, 0);
        Gl.UseProgram(0);
        Gl.ActiveTexture(Gl.Texture0);
        Gl.BindTexture(Gl.Texture2D, 0);
        Gl.Disable(Gl.DepthTest);
        Gl.Disable(Gl.CullFace);
        Gl.DepthMask(1);
        Gl.ColorMask(1, 1, 1, 1);
        Gl.FrontFace(Gl.CounterClockwise);
        Gl.Enable(Gl.Blend);
        Gl.BlendFuncSeparate(0x0302, Gl.OneMinusSourceAlpha, 0x0302, Gl.OneMinusSourceAlpha);
    }

    /// <summary>
    /// Empty pixels reserve the room without filling it, as targets need. The new texture stays
    /// bound to unit 0, and a new target's framebuffer stays bound too, so `SetTarget` must come
    /// before the next draw.
    /// </summary>
    public int CreateTexture(int width, int height, TextureKind kind, bool smooth, ReadOnlySpan<byte> pixels)
    {
        uint texture;
        Gl.GenTextures(1, &texture);
        BindFirst(texture);
        var (format, layout) = Formats(kind);
        // Smaller sizes are only for smooth pictures and tiles that come with pixels and are
        // larger than a single point.
        var hasSmaller = smooth && !pixels.IsEmpty && kind is TextureKind.Picture or TextureKind.Tile && Math.Max(width, height) > 1;
        // Told first, so that the driver takes room for the smaller ones at once: else it takes it anew, and copies.
        // A ground's sizes pass into each other only with a graphics card.
        Gl.TexParameteri(Gl.Texture2D, Gl.MinFilter, hasSmaller
            ? kind == TextureKind.Tile && !Machine.HasGraphicsCard ? Gl.LinearMipmapNearest : Gl.LinearMipmapLinear
            : smooth ? Gl.Linear : Gl.Nearest);
        fixed (byte* data = pixels)
            Gl.TexImage2D(Gl.Texture2D, 0, format, width, height, 0, layout, NumbersOf(kind), pixels.IsEmpty ? null : data);
        if (hasSmaller)
        {
            // More bytes than the full size needs mean that the smaller sizes follow it. A 4 x 4
            // picture has 64 bytes; with 2 x 2 and 1 x 1 behind it there are 84.
            if (pixels.Length > width * height * 4)
                AddSmaller(width, height, pixels[(width * height * 4)..]);
            else
                Gl.GenerateMipmap(Gl.Texture2D);
            // The usual choice blurs drawn lines.
            Gl.TexParameterf(Gl.Texture2D, Gl.LodBias, -0.5f);
        }
        Gl.TexParameteri(Gl.Texture2D, Gl.MagFilter, smooth ? Gl.Linear : Gl.Nearest);
        // Grounds go on beyond their edge. For others the edge is held, or smoothing would mix in
        // colour from the opposite side.
        var beyond = kind == TextureKind.Tile ? Gl.Repeat : Gl.ClampToEdge;
        Gl.TexParameteri(Gl.Texture2D, Gl.WrapS, beyond);
        Gl.TexParameteri(Gl.Texture2D, Gl.WrapT, beyond);
        // Grounds are seen at a slant. Without a graphics card the finer picture costs too much.
        if (kind == TextureKind.Tile && Machine.HasGraphicsCard)
            Gl.TexParameterf(Gl.Texture2D, Gl.Anisotropy, 4);
        // Reading this texture then gives the result of a comparison with a depth, not the depth
        // itself.
        if (kind == TextureKind.DepthTarget)
            Gl.TexParameteri(Gl.Texture2D, Gl.CompareMode, Gl.CompareToReference);
        // The one stored byte is read as red, green, blue and alpha alike: 255 gives opaque white,
        // 0 gives nothing.
        if (kind == TextureKind.Mask)
        {
            // White is multiplied by alpha like every other colour.
            var swizzle = stackalloc int[] { Gl.Red, Gl.Red, Gl.Red, Gl.Red };
            Gl.TexParameteriv(Gl.Texture2D, Gl.Swizzle, swizzle);
        }
        // Relies on the order of the enum: the kinds that are drawn into have to stand from
        // `Target` onwards.
        var plain = kind >= TextureKind.Target ? MakeTarget(texture, width, height, kind) : default;
        var several = kind == TextureKind.SmoothTarget ? MakeSmoothTarget(width, height) : default;
        pictures[(int)texture] = new Picture(texture, width, height, kind, hasSmaller, plain, several);
        return (int)texture;
    }

    /// <summary>
    /// Each size is half the one before, rounded down but at least 1: after 5 x 3 come 2 x 1 and 1
    /// x 1. The bytes must hold whole sizes, the largest first, and the loop ends when they are
    /// used up.
    /// </summary>
    private static void AddSmaller(int width, int height, ReadOnlySpan<byte> pixels)
    {
        for (var level = 1; pixels.Length > 0; level++)
        {
            (width, height) = (Math.Max(1, width / 2), Math.Max(1, height / 2));
            fixed (byte* data = pixels)
                Gl.TexImage2D(Gl.Texture2D, level, Gl.Rgba8, width, height, 0, Gl.Rgba, Gl.UnsignedByte, data);
            pixels = pixels[(width * height * 4)..];
        }
    }

    /// <summary>
    /// Unknown textures are passed over. The pixels must be bytes in the layout of the texture's
    /// kind.
    /// </summary>
    public void UpdateTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        if (!pictures.TryGetValue(texture, out var picture))
            return;
        BindFirst(picture.Texture);
        fixed (byte* data = pixels)
            Gl.TexSubImage2D(Gl.Texture2D, 0, x, y, width, height, Formats(picture.Kind).Layout, Gl.UnsignedByte, data);
        // The smaller sizes would still show the old content. They are made anew from the full
        // one, also where the caller had supplied them.
        if (picture.HasSmaller)
            Gl.GenerateMipmap(Gl.Texture2D);
    }

    public void DeleteTexture(int texture)
    {
        if (!pictures.Remove(texture, out var picture))
            return;
        var name = picture.Texture;
        Delete(picture.Plain);
        Delete(picture.Smooth);
        Gl.DeleteTextures(1, &name);
        // OpenGL may give the same name to the next texture. With the old entry left, `Bind` would
        // take that one for bound already and skip it.
        Array.Clear(bound);

        // 0 is nothing to OpenGL.
        static void Delete(Framebuffer target)
        {
            var (framebuffer, color, depth) = target;
            Gl.DeleteFramebuffers(1, &framebuffer);
            Gl.DeleteRenderbuffers(1, &color);
            Gl.DeleteRenderbuffers(1, &depth);
        }
    }

    public byte[] ReadPixels(int target, int width, int height)
    {
        var pixels = new byte[width * height * 4];
        // Reads the plain framebuffer, so a smooth target shows only what `Resolve` has copied.
        Gl.BindFramebuffer(Gl.Framebuffer, target == 0 ? 0 : pictures[target].Plain.Name);
        fixed (byte* data = pixels)
            Gl.ReadPixels(0, 0, width, height, Gl.Rgba, Gl.UnsignedByte, data);
        // OpenGL gives the lowest row first, so rows are swapped from the outside in. Of three
        // rows the first and last change places and the middle one stays.
        var row = new byte[width * 4];
        for (int top = 0, bottom = height - 1; top < bottom; top++, bottom--)
        {
            var a = pixels.AsSpan(top * row.Length, row.Length);
            var b = pixels.AsSpan(bottom * row.Length, row.Length);
            a.CopyTo(row);
            b.CopyTo(a);
            row.CopyTo(b);
        }
        return pixels;
    }

    public int CreateGeometry(VertexKind kind)
    {
        uint array, vertices, indices = 0;
        Gl.GenVertexArrays(1, &array);
        Gl.GenBuffers(1, &vertices);
        Gl.BindVertexArray(array);
        Gl.BindBuffer(Gl.ArrayBuffer, vertices);
        if (kind == VertexKind.Quad)
        {
            // The offsets follow from the fields before: 3 floats end at 12, 2 more at 20 and
            // another 2 at 28, where the four bytes begin. They must match the layout of
            // `QuadVertex`.
            var stride = sizeof(QuadVertex);
            Attribute(0, 3, Gl.Float, stride, 0);
            Attribute(1, 2, Gl.Float, stride, 12);
            Attribute(2, 2, Gl.Float, stride, 20);
            Attribute(3, 4, Gl.UnsignedByte, stride, 28);
            // The vertex array remembers its index buffer, so this once is enough.
            Gl.BindBuffer(Gl.ElementBuffer, quadIndices);
        }
        else
        {
            // The offsets must match `MeshVertex`. There are no indices yet; the first `Upload`
            // that has some makes their buffer.
            var stride = sizeof(MeshVertex);
            Attribute(0, 3, Gl.Float, stride, 0);
            Attribute(1, 3, Gl.Float, stride, 12);
            Attribute(2, 2, Gl.Float, stride, 24);
            Attribute(3, 4, Gl.UnsignedByte, stride, 32);
            Gl.EnableVertexAttribArray(4);
            // Whole numbers: a 3 arrives as 3, whereas in the attribute after it a 3 arrives as
            // 3/255.
            Gl.VertexAttribIPointer(4, 4, Gl.UnsignedByte, stride, 36);
            Attribute(5, 4, Gl.UnsignedByte, stride, 40);
        }
        // The new vertex array is still bound, so the field has to say so.
        shape = array;
        shapes[(int)array] = new Shape(array, vertices, indices);
        return (int)array;

        static void Attribute(uint place, int count, int type, int stride, nint offset)
        {
            Gl.EnableVertexAttribArray(place);
            // Bytes are scaled so that 255 becomes 1; floats are passed as they are.
            Gl.VertexAttribPointer(place, count, type, type == Gl.UnsignedByte ? (byte)1 : (byte)0, stride, offset);
        }
    }

    public void Upload(int geometry, ReadOnlySpan<byte> vertices, ReadOnlySpan<ushort> indices, bool changesOften)
    {
        var (array, buffer, elements) = shapes[geometry];
        var use = changesOften ? Gl.StreamDraw : Gl.StaticDraw;
        // The vertex buffer's binding isn't part of a vertex array, so it can be filled without
        // `UseShape`.
        Gl.BindBuffer(Gl.ArrayBuffer, buffer);
        fixed (byte* data = vertices)
            Gl.BufferData(Gl.ArrayBuffer, vertices.Length, data, use);
        // Without new indices the geometry keeps those that it has.
        if (indices.IsEmpty)
            return;
        // Has to come before the index buffer is bound, which would otherwise be attached to
        // whichever vertex array was in use.
        UseShape(array);
        if (elements == 0)
        {
            Gl.GenBuffers(1, &elements);
            shapes[geometry] = new Shape(array, buffer, elements);
        }
        // The vertex array remembers this one.
        Gl.BindBuffer(Gl.ElementBuffer, elements);
        fixed (ushort* data = indices)
            Gl.BufferData(Gl.ElementBuffer, indices.Length * sizeof(ushort), data, use);
    }

    public void DeleteGeometry(int geometry)
    {
        if (!shapes.Remove(geometry, out var old))
            return;
        var (array, vertices, indices) = old;
        Gl.DeleteVertexArrays(1, &array);
        Gl.DeleteBuffers(1, &vertices);
        // Only indices of its own; for quads this is 0 and the shared buffer lives on.
        if (indices != 0)
            Gl.DeleteBuffers(1, &indices);
        // Deleting a bound vertex array unbinds it, and its name may be given out again. With 0
        // here the next draw binds afresh.
        shape = 0;
    }

    public void SetTarget(int target, int x, int y, int width, int height)
    {
        // Takes the smooth framebuffer where there is one, so the texture itself doesn't change
        // until `Resolve`.
        Gl.BindFramebuffer(Gl.Framebuffer,
            target == 0 ? 0 : pictures[target] is { Smooth.Name: > 0 } several ? several.Smooth.Name : pictures[target].Plain.Name);
        targetKind = target == 0 ? null : pictures[target].Kind;
        Gl.Viewport(x, y, width, height);
        // Only notes the rectangle. The scissor test is switched on in `Clear` alone; draws are
        // placed by the viewport.
        Gl.Scissor(x, y, width, height);
    }

    public void Resolve(int target)
    {
        if (pictures[target] is not { Smooth.Name: > 0 } picture)
            return;
        // Copies colour but not depth, and does nothing for targets without a smooth framebuffer.
        // Reading and drawing stay bound to different framebuffers afterwards, so call `SetTarget`
        // before drawing again.
        Gl.BindFramebuffer(Gl.ReadFramebuffer, picture.Smooth.Name);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, picture.Plain.Name);
        Gl.BlitFramebuffer(0, 0, picture.Width, picture.Height, 0, 0, picture.Width, picture.Height, Gl.ColorBit, Gl.Nearest);
    }

    /// <summary>Only the target's part that is drawn into.</summary>
    public void Clear(Color? color, bool depth)
    {
        // OpenGL's clearing obeys the depth and colour masks, so whatever the last draw switched
        // off must be on again first.
        if (depth && !writesDepth)
        {
            writesDepth = true;
            Gl.DepthMask(1);
        }
        if (hidesColor)
            ShowColor(true);
        // Multiplied by alpha like the colours drawn later: red at half alpha is cleared as (0.5,
        // 0, 0, 0.5).
        if (color is Color value)
            Gl.ClearColor(value.R * value.A, value.G * value.A, value.B * value.A, value.A);
        // Clearing ignores the viewport but heeds the scissor rectangle, which `SetTarget` has set
        // to the same area.
        Gl.Enable(Gl.ScissorTest);
        Gl.Clear((color != null ? Gl.ColorBit : 0) | (depth ? Gl.DepthBit : 0));
        Gl.Disable(Gl.ScissorTest);
    }

    /// <summary>
    /// Takes effect with the next draw. A negative determinant, as from a scale of -1 along one
    /// axis, turns clockwise triangles into counter-clockwise ones, and the front face is switched
    /// to match.
    /// </summary>
    public void SetView(in Matrix4x4 viewProjection, Vector3 eye, float focus)
    {
        this.viewProjection = viewProjection;
        this.eye = eye;
        this.focus = focus;
        // A mirror shows every triangle the other way round.
        if (isMirrored != viewProjection.GetDeterminant() < 0)
            Gl.FrontFace((isMirrored = !isMirrored) ? Gl.CounterClockwise : Gl.Clockwise);
        viewVersion++;
    }

    public void Draw(in DrawCall call)
    {
        if (call.Count == 0)
            return;
        var wanted = call.Material.IsSolid ? FindSolid(call, Variant.None) : Find(call.Material.Shader, Variant.None);
        // A sprite without fill, grey or mask takes a lighter shader, chosen by whether the call
        // clips. Merely having one of these set, even to zero, keeps the full one.
        if (wanted == flat && !HasExtras(call.Material) && (call.Overrides == null || !HasExtras(call.Overrides)))
            wanted = call.ClipCount == 0 ? plain : clipped;
        DrawWith(wanted, call, call.Count);
        // `Add` is true only the first time for this shader and kind of target. The trial draws at
        // most three indices, one triangle of the same call, right after the figure itself.
        if (call.BoneCount > 0 && !Machine.HasGraphicsCard && rehearsed.Add((wanted, targetKind)))
            DrawWith(FindSolid(call, Variant.Extras), call, Math.Min(3, call.Count));
    }

    private void DrawWith(GlShader wanted, in DrawCall call, int count)
    {
        // Must come before the values below are set, as OpenGL gives them to the program in use.
        if (shader != wanted)
            (shader = wanted).Use();
        wanted.SetPlace(call.World, viewProjection, viewVersion);
        wanted.Set(call, eye, focus, this);
        SetState(call);
        UseShape((uint)call.Geometry);
        // `First` counts indices, while OpenGL wants bytes: 6 becomes 12.
        Gl.DrawElementsBaseVertex(Gl.Triangles, count, Gl.UnsignedShort, call.First * sizeof(ushort), call.BaseVertex);
    }

    /// <summary>Most flat things need only their picture and colour, which costs a third of the whole shader.</summary>
    private bool HasExtras(MaterialProperties properties) =>
        properties.TryGet(fill, out Vector4 _) || properties.TryGet(gray, out Vector4 _) || properties.TryGet(mask, out Texture? _);

    /// <summary>
    /// A value of 0 counts as no hole, so setting a property back to 0 returns the thing to the
    /// quicker shader.
    /// </summary>
    private bool HasHoles(MaterialProperties properties)
    {
        foreach (var id in holes)
            if (properties.TryGet(id, out Vector4 value) && value.X != 0)
                return true;
        return false;
    }

    /// <summary>
    /// A fill counts by its alpha, grey by its first number; at 0 neither would change a colour.
    /// </summary>
    private bool HasTint(MaterialProperties properties) =>
        properties.TryGet(fill, out Vector4 color) && color.W != 0 || properties.TryGet(gray, out Vector4 share) && share.X != 0;

    /// <summary>
    /// The unit has to be within `bound`, 0 to 7. When the texture is there already, the active
    /// unit stays as it was, which is why `BindFirst` sets it anew.
    /// </summary>
    internal void Bind(int unit, Texture texture)
    {
        var name = (uint)texture.Handle;
        if (bound[unit] == name)
            return;
        bound[unit] = name;
        Gl.ActiveTexture(Gl.Texture0 + unit);
        Gl.BindTexture(Gl.Texture2D, name);
    }

    private void SetState(in DrawCall call)
    {
        var material = call.Material;
        // The call's own blend mode goes before the material's.
        if ((call.Blend ?? material.Blend) is var mode && mode != blend)
        {
            // Blending is switched off for `None` and on again when leaving it; the factors are
            // set in either case, so they always fit the field.
            if (mode == BlendMode.None)
                Gl.Disable(Gl.Blend);
            else if (blend == BlendMode.None)
                Gl.Enable(Gl.Blend);
            blend = mode;
            // The target's own alpha is left alone by light that is added.
            if (mode == BlendMode.Additive)
                Gl.BlendFuncSeparate(Gl.One, Gl.One, 0, Gl.One);
            else if (mode == BlendMode.Multiply)
                Gl.BlendFuncSeparate(Gl.DestinationColor, Gl.OneMinusSourceAlpha, 0, Gl.One);
            else
                Gl.BlendFuncSeparate(Gl.One, Gl.OneMinusSourceAlpha, Gl.One, Gl.OneMinusSourceAlpha);
        }
        // The two differ here, so turning the field round gives the wanted value.
        if (writesDepth != (material.WritesDepth || call.IsDepthOnly))
            Gl.DepthMask((writesDepth = !writesDepth) ? (byte)1 : (byte)0);
        // If colour is hidden now and the call wants it, `hidesColor` is true and so is what has
        // to be passed; in the other direction both are false.
        if (hidesColor != call.IsDepthOnly)
            ShowColor(hidesColor);
        // OpenGL writes no depth while the test is off, so a material that writes depth needs the
        // test as well.
        Switch(ref testsDepth, material.TestsDepth || material.WritesDepth, Gl.DepthTest);
        // An outline culls whatever the material says, and below it culls fronts instead of backs,
        // so that only the far side shows around the figure.
        Switch(ref culls, material.CullsBack && !call.ShowsBack || call.IsOutline, Gl.CullFace);
        if (cullsFront != call.IsOutline)
            Gl.Cull((cullsFront = call.IsOutline) ? Gl.Front : Gl.Back);
    }

    private void ShowColor(bool isShown)
    {
        hidesColor = !isShown;
        var mask = isShown ? (byte)1 : (byte)0;
        Gl.ColorMask(mask, mask, mask, mask);
    }

    /// <summary>
    /// Keeps a field and its switch in the context in step; `now` must be the field that belongs to
    /// `what`.
    /// </summary>
    private static void Switch(ref bool now, bool wanted, int what)
    {
        if (now == wanted)
            return;
        now = wanted;
        if (wanted)
            Gl.Enable(what);
        else
            Gl.Disable(what);
    }

    private void UseShape(uint array)
    {
        if (shape != array)
            Gl.BindVertexArray(shape = array);
    }

    /// <summary>
    /// Binds without asking `bound`, since creating and updating act on the active unit, which may
    /// be another one. The entry is noted so that `Bind` stays right.
    /// </summary>
    private void BindFirst(uint texture)
    {
        Gl.ActiveTexture(Gl.Texture0);
        Gl.BindTexture(Gl.Texture2D, texture);
        bound[0] = texture;
    }

    /// <summary>
    /// `Format` is how the driver stores the texture, `Layout` which channels the given pixels
    /// have.
    /// </summary>
    private static (int Format, int Layout) Formats(TextureKind kind) => kind switch
    {
        TextureKind.Mask => (Gl.R8, Gl.Red),
        TextureKind.BrightTarget => (Gl.R11G11B10, Gl.Rgb),
        // Half the bytes are as good: a step is 2 mm then.
        TextureKind.DepthTarget => (Machine.HasGraphicsCard ? Gl.Depth24 : Gl.Depth16, Gl.DepthComponent),
        _ => (Gl.Rgba8, Gl.Rgba),
    };

    /// <summary>
    /// Has to suit the layout even when no pixels are given, or OpenGL refuses the texture.
    /// </summary>
    private static int NumbersOf(TextureKind kind) => kind switch
    {
        TextureKind.BrightTarget => Gl.Float,
        TextureKind.DepthTarget => Gl.UnsignedInt,
        _ => Gl.UnsignedByte,
    };

    private static Framebuffer MakeTarget(uint texture, int width, int height, TextureKind kind)
    {
        uint framebuffer, depth = 0;
        Gl.GenFramebuffers(1, &framebuffer);
        Gl.BindFramebuffer(Gl.Framebuffer, framebuffer);
        Gl.FramebufferTexture2D(Gl.Framebuffer, kind == TextureKind.DepthTarget ? Gl.DepthAttachment : Gl.ColorAttachment, Gl.Texture2D,
            texture, 0);
        // There is no colour to draw into, and the framebuffer is told so.
        if (kind == TextureKind.DepthTarget)
        {
            var none = 0;
            Gl.DrawBuffers(1, &none);
        }
        // Only `Target` gets a depth buffer here. A smooth one has it in its other framebuffer, a
        // depth target is depth itself, and a bright one goes without.
        if (kind == TextureKind.Target)
            depth = MakeBuffer(Gl.DepthAttachment, Gl.Depth24, 0, width, height);
        CheckTarget(width, height);
        return new Framebuffer(framebuffer, 0, depth);
    }

    private static Framebuffer MakeSmoothTarget(int width, int height)
    {
        // Colour and depth must have the same number of samples, or the framebuffer isn't
        // complete.
        const int Samples = 4;
        uint framebuffer;
        Gl.GenFramebuffers(1, &framebuffer);
        Gl.BindFramebuffer(Gl.Framebuffer, framebuffer);
        var (color, depth) = (MakeBuffer(Gl.ColorAttachment, Gl.Rgba8, Samples, width, height),
            MakeBuffer(Gl.DepthAttachment, Gl.Depth24, Samples, width, height));
        CheckTarget(width, height);
        return new Framebuffer(framebuffer, color, depth);
    }

    /// <summary>
    /// Attaches to the framebuffer that is bound, so the caller binds its own first. With 0 samples
    /// it is an ordinary buffer.
    /// </summary>
    private static uint MakeBuffer(int attachment, int format, int samples, int width, int height)
    {
        uint buffer;
        Gl.GenRenderbuffers(1, &buffer);
        Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, samples, format, width, height);
        Gl.FramebufferRenderbuffer(Gl.Framebuffer, attachment, Gl.Renderbuffer, buffer);
        return buffer;
    }

    private static void CheckTarget(int width, int height)
    {
        // Asked only after all parts are attached, since a framebuffer without them is incomplete.
        if (Gl.CheckFramebufferStatus(Gl.Framebuffer) != Gl.FramebufferComplete)
            throw new InvalidOperationException($"The graphics driver can't draw into a texture of {width} x {height}.");
    }

    private static uint MakeQuadIndices()
    {
        // Two triangles for each four corners: quad 0 gives 0, 1, 2, 2, 3, 0 and quad 1 gives 4,
        // 5, 6, 6, 7, 4. Indices of 16 bits reach 16384 quads, so `MostQuads` must not exceed
        // that.
        var indices = new ushort[QuadBatch.MostQuads * 6];
        for (var quad = 0; quad < QuadBatch.MostQuads; quad++)
        {
            ReadOnlySpan<int> order = [0, 1, 2, 2, 3, 0];
            for (var i = 0; i < 6; i++)
                indices[quad * 6 + i] = (ushort)(quad * 4 + order[i]);
        }
        uint buffer;
        Gl.GenBuffers(1, &buffer);
        Gl.BindVertexArray(0);
        // Filled as a vertex buffer, because the binding for indices belongs to a vertex array and
        // none is bound here. The buffer serves for indices all the same.
        Gl.BindBuffer(Gl.ArrayBuffer, buffer);
        fixed (ushort* data = indices)
            Gl.BufferData(Gl.ArrayBuffer, indices.Length * sizeof(ushort), data, Gl.StaticDraw);
        return buffer;
    }
}
