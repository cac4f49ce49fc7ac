using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The students' own scenes before their EX skills: a file each beside this one. The others stand before their colour.</summary>
public static partial class ExScenes
{
    /// <summary>Made on the first question, when all that they share stands.</summary>
    private static readonly Lazy<Dictionary<string, ExScene>> all = new(static () => new()
    {
        [nameof(Bom)] = Bom,
        [nameof(Corin)] = Corin,
        [nameof(Danbi)] = Danbi,
        [nameof(Fenna)] = Fenna,
        [nameof(Hedda)] = Hedda,
        [nameof(Ilka)] = Ilka,
        [nameof(Isolde)] = Isolde,
        [nameof(Juno)] = Juno,
        [nameof(Kaya)] = Kaya,
        [nameof(Kinu)] = Kinu,
        [nameof(Linnet)] = Linnet,
        [nameof(Marit)] = Marit,
        [nameof(Mirae)] = Mirae,
        [nameof(Nari)] = Nari,
        [nameof(Oriel)] = Oriel,
        [nameof(Ottie)] = Ottie,
        [nameof(Pell)] = Pell,
        [nameof(Ren)] = Ren,
        [nameof(Saffi)] = Saffi,
        [nameof(Sori)] = Sori,
        [nameof(Tansy)] = Tansy,
        [nameof(Tomo)] = Tomo,
        [nameof(Vesna)] = Vesna,
        [nameof(Wen)] = Wen,
    });

    public const string State = "CutIn";

    public const int Width = 1024, Height = 576;

    public static ExScene? Of(Character who) => all.Value.GetValueOrDefault(who.Id);

    /// <summary>The weapon on her right shoulder, the left hand free for what the scene is about.</summary>
    private static readonly Pose poised = new()
    {
        Hip = new(-0.015f, -0.01f, 0),
        HipTurn = new(0, 0, 3),
        Spine = new(-4, -6, -3),
        FootR = new(0.04f, 0, 0.02f),
        FootL = new(-0.02f, 0, -0.03f),
        HandR = new(0.16f, -0.1f, 0.12f),
        Weapon = new(-122, -42, -22),
        HandL = new(-0.24f, 0.1f, 0.12f),
    };

    /// <summary>For a sheet or a board that she holds by its edge: it ends in the middle of her hand, and her fingers lie on it.</summary>
    private static Mason Gripped(Mason hand) => hand.At(-0.036f, 0, -0.015f);

    private static SKColor C(string text) => SKColor.Parse(text);

    /// <summary>A piece of a drawn place, a little out of focus, as a camera sees what lies far behind her.</summary>
    private static void Far(SKCanvas canvas, string place, float x, float y, float width) => Soft(canvas, () =>
    {
        canvas.Scale(Width / width);
        canvas.Translate(-x, -y);
        Scenery.Draw(canvas, place);
    });

    private static void Soft(SKCanvas canvas, Action draw, float blur = 2.5f)
    {
        using var filter = SKImageFilter.CreateBlur(blur, blur, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { ImageFilter = filter };
        canvas.SaveLayer(paint);
        draw();
        canvas.Restore();
    }

    private static void Sky(SKCanvas canvas, params SKColor[] colors)
    {
        using var all = Shapes.Path($"M0 0 L{Width} 0 L{Width} {Height} L0 {Height}Z");
        canvas.Fill(all, Shapes.Gradient(new(0, 0), new(0, Height), colors));
    }

    /// <summary>Light that spreads from a point and covers nothing.</summary>
    private static void Glow(SKCanvas canvas, float x, float y, float radius, SKColor color, double strength = 0.8)
    {
        using var paint = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new(x, y), radius, [color.Alpha(strength), color.Alpha(strength * 0.4), color.Alpha(0)],
                SKShaderTileMode.Clamp),
        };
        canvas.DrawCircle(x, y, radius, paint);
    }
}
