/*
 * Holds OpenGL's constants and one static function pointer for each call, under the call's own
 * name without "gl". `Load` goes through the fields by reflection and fills each pointer from what
 * Raylib exports, so a new call needs only a new field. Until it has run all pointers are null,
 * and calling one brings the process down; `GlDevice` therefore runs it first. Nothing compares a
 * field's signature with the driver's function, so its parameters must be right by hand.
 */
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorv.Engine.Desktop;

/// <summary>The OpenGL calls that the device needs. Raylib has found them already and exports where it keeps them.</summary>
internal static unsafe class Gl
{
    /// <summary>
    /// Units are counted on from `Texture0`: unit 3 is `Texture0 + 3`.
    /// </summary>
    public const int Texture2D = 0x0DE1, Texture0 = 0x84C0, ArrayBuffer = 0x8892, ElementBuffer = 0x8893, Framebuffer = 0x8D40,
        Renderbuffer = 0x8D41;
    /// <summary>
    /// `Red` is used in two ways: as the layout of pixels with one channel, and as the source that
    /// a swizzle reads.
    /// </summary>
    public const int Rgba = 0x1908, Red = 0x1903, Rgba8 = 0x8058, R8 = 0x8229, R11G11B10 = 0x8C3A, Rgb = 0x1907;
    public const int UnsignedByte = 0x1401, UnsignedShort = 0x1403, Float = 0x1406;
    public const int Nearest = 0x2600, Linear = 0x2601, LinearMipmapNearest = 0x2701,
        LinearMipmapLinear = 0x2703, MagFilter = 0x2800, MinFilter = 0x2801, WrapS = 0x2802,
        WrapT = 0x2803, ClampToEdge = 0x812F, LodBias = 0x8501, Repeat = 0x2901, Anisotropy = 0x84FE, CompareMode = 0x884C,
        CompareToReference = 0x884E, DepthComponent = 0x1902, UnsignedInt = 0x1405, Swizzle = 0x8E46, One = 1;
    public const int Blend = 0x0BE2, DepthTest = 0x0B71, CullFace = 0x0B44, ScissorTest = 0x0C11, LessEqual = 0x0203, Front = 0x0404,
        Back = 0x0405, Clockwise = 0x0900, CounterClockwise = 0x0901;
    public const int OneMinusSourceAlpha = 0x0303, DestinationColor = 0x0306;
    /// <summary>
    /// The two bits can be joined with `|` to clear colour and depth in one call.
    /// </summary>
    public const int ColorBit = 0x4000, DepthBit = 0x0100, Triangles = 4, StaticDraw = 0x88E4, StreamDraw = 0x88E0;
    public const int VertexShader = 0x8B31, FragmentShader = 0x8B30, CompileStatus = 0x8B81, LinkStatus = 0x8B82, ActiveUniforms = 0x8B86;
    public const int ReadFramebuffer = 0x8CA8, DrawFramebuffer = 0x8CA9, Multisample = 0x809D, ColorAttachment = 0x8CE0,
        DepthAttachment = 0x8D00, Depth16 = 0x81A5, Depth24 = 0x81A6, FramebufferComplete = 0x8CD5, UnpackAlignment = 0x0CF5,
        PackAlignment = 0x0D05;
    public const int DeviceName = 0x1F01, Sampler2D = 0x8B5E, Sampler2DShadow = 0x8B62, FloatVec2 = 0x8B50, FloatVec3 = 0x8B51,
        FloatVec4 = 0x8B52, Int = 0x1404;

#pragma warning disable CS0649 // Load fills them all, by their names.
    /// <summary>
    /// Each takes a count and a pointer to that many names. Fields share a declaration only where
    /// the signatures agree, and renaming one changes which export `Load` looks for.
    /// </summary>
    public static delegate* unmanaged<int, uint*, void> GenTextures, DeleteTextures, GenBuffers, DeleteBuffers, GenVertexArrays,
        DeleteVertexArrays, GenFramebuffers, DeleteFramebuffers, GenRenderbuffers, DeleteRenderbuffers;
    public static delegate* unmanaged<int, uint, void> BindTexture, BindBuffer, BindFramebuffer, BindRenderbuffer;
    public static delegate* unmanaged<uint, void> BindVertexArray, UseProgram, EnableVertexAttribArray, CompileShader, LinkProgram,
        DeleteShader;
    /// <summary>
    /// `Cull` stands for glCullFace, as the constant `CullFace` has that name already; `Load`
    /// translates it.
    /// </summary>
    public static delegate* unmanaged<int, void> ActiveTexture, Enable, Disable, DepthFunc, FrontFace, Cull, GenerateMipmap, Clear;
    public static delegate* unmanaged<int, int, int, int, int, int, int, int, void*, void> TexImage2D;
    public static delegate* unmanaged<int, int, int, int, int, int, int, int, void*, void> TexSubImage2D;
    public static delegate* unmanaged<int, int, int, void> TexParameteri;
    public static delegate* unmanaged<int, int, float, void> TexParameterf;
    public static delegate* unmanaged<int, int, int*, void> TexParameteriv;
    public static delegate* unmanaged<int, int, void> PixelStorei;
    /// <summary>
    /// The size is counted in bytes and is as wide as a pointer. Null data only reserves the room.
    /// </summary>
    public static delegate* unmanaged<int, nint, void*, int, void> BufferData;
    /// <summary>
    /// The byte tells whether whole numbers are scaled to 0..1 or -1..1. The last value is an
    /// offset into the bound vertex buffer, not an address.
    /// </summary>
    public static delegate* unmanaged<uint, int, int, byte, int, nint, void> VertexAttribPointer;
    /// <summary>
    /// Hands whole numbers to the shader as they are, so it has no flag for scaling.
    /// </summary>
    public static delegate* unmanaged<uint, int, int, int, nint, void> VertexAttribIPointer;
    /// <summary>
    /// The offset counts bytes in the bound index buffer. The last number is added to each index,
    /// which lets 16-bit indices reach vertices beyond 65535.
    /// </summary>
    public static delegate* unmanaged<int, int, int, nint, int, void> DrawElementsBaseVertex;
    public static delegate* unmanaged<int, int, int, int, void> Viewport, Scissor, BlendFuncSeparate;
    public static delegate* unmanaged<float, float, float, float, void> ClearColor;
    public static delegate* unmanaged<byte, void> DepthMask;
    public static delegate* unmanaged<byte, byte, byte, byte, void> ColorMask;
    public static delegate* unmanaged<int, int, int, uint, int, void> FramebufferTexture2D;
    public static delegate* unmanaged<int, int, int, uint, void> FramebufferRenderbuffer;
    public static delegate* unmanaged<int, int, int, int, int, void> RenderbufferStorageMultisample;
    public static delegate* unmanaged<int, int, int, int, int, int, int, int, int, int, void> BlitFramebuffer;
    public static delegate* unmanaged<int, int*, void> DrawBuffers;
    public static delegate* unmanaged<int, int> CheckFramebufferStatus;
    /// <summary>
    /// The text ends with a zero byte and belongs to the driver: copy it, don't free it.
    /// </summary>
    public static delegate* unmanaged<int, byte*> GetString;
    public static delegate* unmanaged<int, int, int, int, int, int, void*, void> ReadPixels;
    public static delegate* unmanaged<int, uint> CreateShader;
    public static delegate* unmanaged<uint> CreateProgram;
    public static delegate* unmanaged<uint, int, byte**, int*, void> ShaderSource;
    public static delegate* unmanaged<uint, uint, void> AttachShader;
    public static delegate* unmanaged<uint, int, int*, void> GetShaderiv, GetProgramiv;
    public static delegate* unmanaged<uint, int, int*, byte*, void> GetShaderInfoLog, GetProgramInfoLog;
    public static delegate* unmanaged<uint, uint, int, int*, int*, int*, byte*, void> GetActiveUniform;
    public static delegate* unmanaged<uint, byte*, int> GetUniformLocation;
    public static delegate* unmanaged<uint, int, float*, void> GetUniformfv;
    public static delegate* unmanaged<int, int, void> Uniform1i;
    public static delegate* unmanaged<int, int, float*, void> Uniform1fv, Uniform2fv, Uniform3fv, Uniform4fv;
    public static delegate* unmanaged<int, int, byte, float*, void> UniformMatrix4fv;
#pragma warning restore CS0649

    /// <summary>After the window has opened.</summary>
    public static void Load()
    {
        // Gets a handle to the library that `Raylib_cs` uses, whose pointers were filled in when
        // the window opened.
        var library = NativeLibrary.Load("raylib", typeof(Raylib).Assembly, null);
        foreach (var field in typeof(Gl).GetFields())
        {
            // Constants are public fields too, but can't be set.
            if (field.IsLiteral)
                continue;
            var name = field.Name == nameof(Cull) ? "CullFace" : field.Name;
            // The export is the address of a variable that holds the function's address, hence the
            // second look. `GenTextures` is sought as `glad_glGenTextures`. A zero in the variable
            // means that the function wasn't found.
            if (!NativeLibrary.TryGetExport(library, "glad_gl" + name, out var place) || *(nint*)place == 0)
                throw new PlatformNotSupportedException($"The graphics driver offers no gl{name}; OpenGL 3.3 is needed.");
            // Reflection takes the value of a function pointer field as an `nint`.
            field.SetValue(null, *(nint*)place);
        }
    }
}
