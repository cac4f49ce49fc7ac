/*
 * Compiles and links a vertex and a fragment stage into one OpenGL program, then feeds that
 * program its uniforms for each draw call. The constructor does all the discovery: it asks the
 * linked program which floats, vectors and samplers it has and keeps their ids, locations and
 * starting values. After that a caller makes the program current with Use, then sends matrices
 * through SetPlace and the rest through Set. That order matters, because OpenGL writes uniforms to
 * whichever program is current.
 */
using System.Numerics;
using System.Text;

namespace Zorv.Engine.Desktop;

/// <summary>A compiled shader. It remembers what each value was set to, so that only changes reach the driver.</summary>
internal sealed unsafe class GlShader
{
    private static readonly int mainPicture = MaterialProperties.IdOf("_MainTex");

    private readonly uint program;
    private readonly Value[] values;
    private readonly Picture[] pictures;
    /// <summary>
    /// Locations are -1 where the linked program has no such uniform. Some are tested to skip work;
    /// OpenGL silently ignores writes to the others.
    /// </summary>
    private readonly int place, world, viewProjection, bones, clipCount, clipRows, clipSizes;
    private readonly int tint = MaterialProperties.IdOf("_Tint"), flip = MaterialProperties.IdOf("_Flip");
    private readonly int eye = MaterialProperties.IdOf("_Eye"), focus = MaterialProperties.IdOf("_Focus");
    /// <summary>
    /// Both start at -1, which no clip count equals, so the first count is sent.
    /// </summary>
    private int viewVersion = -1, boundClips = -1;

    /// <summary>
    /// This has to be a class: Set changes Now through the loop variable, and a struct would lose
    /// the change with its copy.
    /// </summary>
    private sealed record Value(int Id, int Location, int Size, Vector4 Usual)
    {
        public Vector4 Now = Usual;
    }

    /// <summary>`Unit` is the place where the shader looks for it.</summary>
    private readonly record struct Picture(int Id, int Unit);

    public GlShader(ShaderProgram shader, string define)
    {
        var (vertex, fragment) = (shader.Vertex, shader.Fragment);
        program = Gl.CreateProgram();
        foreach (var (kind, name) in ((int, string)[])[(Gl.VertexShader, vertex + ".vertex"), (Gl.FragmentShader, fragment + ".fragment")])
            Attach(kind, name, define);
        Gl.LinkProgram(program);
        int status;
        Gl.GetProgramiv(program, Gl.LinkStatus, &status);
        if (status == 0)
            throw new InvalidOperationException($"The shader {vertex}/{fragment} doesn't link: {Message(Gl.GetProgramInfoLog, program)}");
        // FindValues assigns sampler units with Uniform1i, which needs this program to be current.
        Gl.UseProgram(program);
        (values, pictures) = FindValues();
        place = Locate("_Place");
        world = Locate("_World");
        viewProjection = Locate("_ViewProjection");
        bones = Locate("_Bones");
        clipCount = Locate("_ClipCount");
        clipRows = Locate("_ClipRows");
        clipSizes = Locate("_ClipSizes");
    }

    public void Use() => Gl.UseProgram(program);

    /// <summary>Vectors stand left of System.Numerics' matrices, which makes them right as they lie in memory.</summary>
    public void SetPlace(in Matrix4x4 model, in Matrix4x4 view, int version)
    {
        // A shader with _Place gets one finished matrix per call. The others get world and view
        // separately, and the view is sent again only when its version changes, so a caller must
        // raise the version with every new view.
        if (place >= 0)
        {
            var whole = model * view;
            Gl.UniformMatrix4fv(place, 1, 0, (float*)&whole);
            return;
        }
        fixed (float* numbers = &model.M11)
            Gl.UniformMatrix4fv(world, 1, 0, numbers);
        if (viewVersion == version)
            return;
        viewVersion = version;
        fixed (float* numbers = &view.M11)
            Gl.UniformMatrix4fv(viewProjection, 1, 0, numbers);
    }

    /// <summary>Everything that differs from the last call with this shader.</summary>
    public void Set(in DrawCall call, Vector3 eyePlace, float focusScale, GlDevice device)
    {
        foreach (var picture in pictures)
            device.Bind(picture.Unit, Find(call, picture));
        var main = pictures.Length > 0 ? Find(call, pictures[0]) : Texture.White;
        foreach (var value in values)
        {
            // The first match wins: the four names filled here, then the call's overrides, its
            // material, the global properties and last the shader's own starting value. A material
            // therefore can't replace _Tint.
            var now = value.Id == tint ? call.Tint.ToVector()
                : value.Id == flip ? new Vector4(main.Kind >= TextureKind.Target ? 1 : 0)
                : value.Id == eye ? new Vector4(eyePlace, 0)
                : value.Id == focus ? new Vector4(focusScale)
                : call.Overrides != null && call.Overrides.TryGet(value.Id, out Vector4 own) ? own
                : call.Material.TryGet(value.Id, out own) ? own
                : MaterialProperties.Global.TryGet(value.Id, out own) ? own
                : value.Usual;
            // All four components are compared, even for a smaller uniform; a difference in an
            // unused one costs just a needless write.
            if (value.Now == now)
                continue;
            value.Now = now;
            var numbers = (float*)&now;
            switch (value.Size)
            {
                case 1: Gl.Uniform1fv(value.Location, 1, numbers); break;
                case 2: Gl.Uniform2fv(value.Location, 1, numbers); break;
                case 3: Gl.Uniform3fv(value.Location, 1, numbers); break;
                default: Gl.Uniform4fv(value.Location, 1, numbers); break;
            }
        }
        // Each bone takes three vectors, so 2 bones send 6. They are sent on every call, without
        // comparison.
        if (bones >= 0)
            fixed (Vector4* rows = call.Bones)
                Gl.Uniform4fv(bones, call.BoneCount * 3, (float*)rows);
        if (clipCount >= 0)
            SetClips(call);
    }

    private static Texture Find(in DrawCall call, Picture picture)
    {
        // The call's own texture counts for _MainTex alone, and ahead of the overrides. A
        // destroyed texture found further down ends the search and gives white.
        if (picture.Id == mainPicture && call.Texture is { IsDestroyed: false } main)
            return main;
        Texture? found = null;
        if (call.Overrides == null || !call.Overrides.TryGet(picture.Id, out found))
            if (!call.Material.TryGet(picture.Id, out found))
                MaterialProperties.Global.TryGet(picture.Id, out found);
        return found is { IsDestroyed: false } ? found : Texture.White;
    }

    private void SetClips(in DrawCall call)
    {
        // Only the count is remembered; the clips themselves are sent each time. With a count of
        // zero the old rows stay in the program.
        if (boundClips != call.ClipCount)
            Gl.Uniform1i(clipCount, boundClips = call.ClipCount);
        if (call.ClipCount == 0)
            return;
        // There is room for MostClips clips, so ClipCount must not exceed that. Clip 1 fills rows
        // 2 and 3 and size 1.
        var rows = stackalloc Vector4[QuadBatch.MostClips * 2];
        var sizes = stackalloc Vector4[QuadBatch.MostClips];
        for (var i = 0; i < call.ClipCount; i++)
        {
            var clip = call.Clips![i];
            rows[i * 2] = new Vector4(clip.ToRegion.M11, clip.ToRegion.M21, clip.ToRegion.M31, clip.Incline);
            rows[i * 2 + 1] = new Vector4(clip.ToRegion.M12, clip.ToRegion.M22, clip.ToRegion.M32, 0);
            sizes[i] = new Vector4(clip.Half, clip.Softness.X, clip.Softness.Y);
        }
        Gl.Uniform4fv(clipRows, call.ClipCount * 2, (float*)rows);
        Gl.Uniform4fv(clipSizes, call.ClipCount, (float*)sizes);
    }

    private void Attach(int kind, string name, string define)
    {
        var source = Encoding.ASCII.GetBytes(ShaderProgram.Text(name, define));
        var shader = Gl.CreateShader(kind);
        fixed (byte* bytes = source)
        {
            var start = bytes;
            var length = source.Length;
            Gl.ShaderSource(shader, 1, &start, &length);
        }
        Gl.CompileShader(shader);
        int status;
        Gl.GetShaderiv(shader, Gl.CompileStatus, &status);
        if (status == 0)
            throw new InvalidOperationException($"{name}.glsl: {Message(Gl.GetShaderInfoLog, shader)}");
        Gl.AttachShader(program, shader);
        // OpenGL only marks an attached shader for deletion, so it lives on as long as the program
        // holds it.
        Gl.DeleteShader(shader);
    }

    private static string Message(delegate* unmanaged<uint, int, int*, byte*, void> read, uint of)
    {
        // A log longer than the buffer arrives cut short.
        var text = stackalloc byte[2048];
        int length;
        read(of, 2048, &length, text);
        return Encoding.UTF8.GetString(text, length);
    }

    private (Value[], Picture[]) FindValues()
    {
        var (found, textures) = (new List<Value>(), new List<string>());
        int count;
        Gl.GetProgramiv(program, Gl.ActiveUniforms, &count);
        var text = stackalloc byte[128];
        for (var i = 0; i < count; i++)
        {
            int length, size, type;
            Gl.GetActiveUniform(program, (uint)i, 128, &length, &size, &type, text);
            var name = Encoding.ASCII.GetString(text, length);
            if (type is Gl.Sampler2D or Gl.Sampler2DShadow)
                textures.Add(name);
            // Matrices, integers and longer arrays are left out; those the engine knows have
            // locations of their own.
            if (size > 1 || type is not (Gl.Float or Gl.FloatVec2 or Gl.FloatVec3 or Gl.FloatVec4))
                continue;
            // Zeroed first, since the driver writes only as many components as the type has.
            var usual = default(Vector4);
            Gl.GetUniformfv(program, Locate(name), (float*)&usual);
            // The vector types are numbered consecutively, so FloatVec3 gives 1 + 2 = 3
            // components.
            found.Add(new Value(MaterialProperties.IdOf(name), Locate(name), type == Gl.Float ? 1 : type - Gl.FloatVec2 + 2, usual));
        }
        // The main picture stands first, where there is one.
        textures.Sort(static (a, b) => (b == "_MainTex").CompareTo(a == "_MainTex"));
        // The position in the sorted list becomes the texture unit: _Mask and _MainTex get units 1
        // and 0.
        for (var i = 0; i < textures.Count; i++)
            Gl.Uniform1i(Locate(textures[i]), i);
        return ([.. found], [.. textures.Select(static (name, i) => new Picture(MaterialProperties.IdOf(name), i))]);
    }

    private int Locate(string name)
    {
        // OpenGL reads up to a zero byte, which GetBytes doesn't add.
        var bytes = Encoding.ASCII.GetBytes(name + '\0');
        fixed (byte* text = bytes)
            return Gl.GetUniformLocation(program, text);
    }
}
