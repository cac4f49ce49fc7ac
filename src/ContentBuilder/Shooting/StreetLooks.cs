using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// What one sees of a layout: a paved street between low walls with lanterns on them, and crates. The camera looks from the near end and
/// from above, so nothing stands higher than a hand over what lies behind it.
/// </summary>
internal static class StreetLooks
{
    private const float Cell = 0.5f;

    /// <summary>Metres of roofs beyond the far wall: time and pause lie over them.</summary>
    public const float Beyond = 1.5f;

    public const string Texture = "Minigame/Shooting/Street_Texture";

    private sealed record Tones(SKColor Paving, SKColor Joint, SKColor Wall, SKColor Top);

    private static SKColor C(string text) => SKColor.Parse(text);

    /// <summary>One of four shades: a texture holds few colours.</summary>
    private static SKColor Vary(SKColor color, double most, int x, int y, int salt) =>
        color.Lit(MathF.Floor(Surfaces.Chance(x, y, salt) * 4) / 3 * most);

    /// <summary>By the harbour at dusk, and in the park at midnight.</summary>
    private static readonly Tones dusk = new(C("B9A6B4"), C("9C8A9E"), C("7E5560"), C("B8776A")),
        midnight = new(C("7D80AE"), C("666993"), C("444A78"), C("6F74AB"));

    private const int SideSize = 1024;

    public static void Write(Output output)
    {
        ModelFile.Blank(output, Texture);
        // The students stand beside the street: the outer third is seen in wide windows only.
        output.Add("Minigame/Shooting/Side_Left", "png", Shapes.Picture(SideSize, SideSize, static canvas =>
            Side(canvas, 0, ("Kaya", "Proud", 560, 470, 0.74f, -4), ("Ren", "Smile", 815, 430, 0.8f, 4))));
        output.Add("Minigame/Shooting/Side_Right", "png", Shapes.Picture(SideSize, SideSize, static canvas =>
            Side(canvas, 0.43f, ("Tomo", "Proud", 470, 470, 0.74f, 4), ("Mirae", "Smile", 210, 430, 0.8f, -4))));
    }

    /// <summary>What lies beside the upright picture: friends that watch from behind a stall, and the harbour at night.</summary>
    private static void Side(SKCanvas canvas, float from, params (string Id, string Mood, float X, float Y, float Size, float Turn)[] friends)
    {
        canvas.Save();
        canvas.Translate(-from * SideSize * 1.78f, 0);
        Pictures.Scene(canvas, "HarbourNight", (int)(SideSize * 1.78f));
        canvas.Restore();
        canvas.Fill($"R 0 0 {SideSize} {SideSize} 0", Palette.Ink.Alpha(0.3));
        foreach (var (id, mood, x, y, size, turn) in friends)
        {
            canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(turn);
            canvas.Scale(size);
            canvas.Translate(-256, -60);
            Portraits.Draw(canvas, Character.All.Value.First(who => who.Id == id), Mood.All.First(each => each.Name == mood));
            canvas.Restore();
        }
        // A cord of lanterns, and the stall's counter.
        using var glow = new SKPaint { IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 24) };
        canvas.Stroke("M0 212 Q 256 292 512 212 Q 768 292 1024 212", Palette.Ink, 5);
        for (var i = 0; i < 9; i++)
        {
            var x = 56 + i * 114;
            var y = 212 + 40 * (1 - MathF.Pow((x % 512 - 256) / 256f, 2));
            var color = i % 3 == 0 ? Palette.Coral : Palette.Sun;
            glow.Color = color.Alpha(0.4);
            canvas.DrawCircle(x, y + 34, 46, glow);
            canvas.Shape($"O {x} {y + 34} 25 29", color.Lit(0.25), 4, 4);
            canvas.Fill($"R {x - 12} {y} 24 9 3", Palette.Cocoa);
            canvas.Fill($"R {x - 12} {y + 60} 24 8 3", Palette.Cocoa);
        }
        for (var i = 0; i < 16; i++)
            canvas.Fill($"R {i * 64} 880 64 160 0", (i % 2 == 0 ? Palette.Coral : Palette.Paper).Mix(Palette.Navy, 0.25));
        canvas.Shape("R -20 852 1064 44 8", SKColor.Parse("B07A50"), 5, 8);
        // The street stays the lightest.
        canvas.Fill($"R 0 0 {SideSize} {SideSize} 0", Palette.Navy.Alpha(0.34));
    }

    /// <summary>Rows are drawn from the far end; the middle column lies on x = 0.</summary>
    public static void Write(Output output, string address, int street, int layout, IReadOnlyList<string> plan, bool isLate, List<SKColor> colors)
    {
        var tones = isLate ? midnight : dusk;
        var solid = Places.Build(m =>
        {
            Roofs(m.At(0, 0, plan.Count * Cell), tones, plan[0].Length * Cell);
            StreetTrade.Build(m, street, layout, (plan[0].Length / 2f - 1) * Cell, plan.Count * Cell, tones.Wall);
            for (var row = 0; row < plan.Count; row++)
                for (var column = 0; column < plan[row].Length; column++)
                {
                    var place = m.At((column + 0.5f - plan[row].Length / 2f) * Cell, 0, (plan.Count - row - 0.5f) * Cell);
                    Pave(place, tones, column, row);
                    if (plan[row][column] == '#')
                        Wall(place, tones, column, row, IsEdge(plan, row, column));
                    else if (plan[row][column] == 'o')
                        Crate(place, tones, column * 7 + row * 3);
                }
        }, colors);
        output.Add(address, "mesh", ModelFile.ToMesh(solid, hasBones: false).Write());
    }

    private static bool IsEdge(IReadOnlyList<string> plan, int row, int column) =>
        row == 0 || row == plan.Count - 1 || column == 0 || column == plan[row].Length - 1;

    /// <summary>Awnings of the stalls that close the street.</summary>
    private static void Roofs(Mason m, Tones tones, float width)
    {
        m.Block(0, 0, Beyond / 2 + 0.5f, width, 0.5f, Beyond + 1, tones.Wall, tones.Wall, 0);
        for (var i = 0; i < width / Cell; i++)
            m.Slab(i % 2 == 0 ? Palette.Coral.Mix(tones.Wall, 0.35) : Palette.Paper.Mix(tones.Wall, 0.35),
                new(i * Cell - width / 2, 0.95f, Beyond + 0.6f), new((i + 1) * Cell - width / 2, 0.95f, Beyond + 0.6f),
                new((i + 1) * Cell - width / 2, 0.52f, 0.05f), new(i * Cell - width / 2, 0.52f, 0.05f));
    }

    /// <summary>Two stones to a metre, none quite like its neighbour.</summary>
    private static void Pave(Mason m, Tones tones, int column, int row)
    {
        m.Floor(0, 0.02f, 0, Cell, Cell, tones.Joint);
        var isLong = (column + row / 2) % 2 == 0;
        m.Floor(0, 0.024f, 0, Cell - 0.03f, isLong ? Cell : Cell - 0.03f, Vary(tones.Paving, 0.2, column, row / 2, 5));
    }

    private static void Wall(Mason m, Tones tones, int column, int row, bool isEdge)
    {
        var height = isEdge ? 0.42f : 0.62f;
        m.Block(0, 0, 0, Cell, height, Cell, tones.Wall.Lit(0.08), tones.Wall, 0.02f);
        m.Block(0, height, 0, Cell, 0.08f, Cell, Vary(tones.Top, 0.15, column, row, 2), tones.Top, 0.02f);
        if ((column * 5 + row * 3) % 7 != 0)
            return;
        var light = (column + row) % 3 == 0 ? Palette.Coral : Palette.Sun;
        m.Ball(0, height + 0.24f, 0, 0.15f, 0.17f, 0.15f, light.Lit(0.25), 10, 6);
        m.Block(0, height + 0.38f, 0, 0.14f, 0.05f, 0.14f, Palette.Cocoa);
        m.Block(0, height + 0.07f, 0, 0.16f, 0.04f, 0.16f, Palette.Cocoa);
    }

    private static void Crate(Mason m, Tones tones, int seed)
    {
        var wood = Vary(C("C98F5C").Mix(tones.Wall, 0.2), 0.2, seed, 1, 1);
        m.Block(0, 0, 0, 0.47f, 0.5f, 0.47f, wood.Lit(0.15), wood, 0.03f);
        m.Block(0, 0.5f, 0, 0.49f, 0.05f, 0.1f, wood.Lit(0.3), wood.Lit(0.1), 0.01f);
        m.Block(0, 0.5f, 0, 0.1f, 0.05f, 0.49f, wood.Lit(0.3), wood.Lit(0.1), 0.01f);
    }
}
