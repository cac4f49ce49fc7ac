using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What belongs to an event: its place, its banners, the pages of its guide.</summary>
internal static class EventPictures
{
    private const string Folder = "UIs/01_Common/27_EventContent/";

    private sealed record Season(int Id, string Scene, string[] Students, SKColor Color, string Sign, string Kr, string Jp);

    private static readonly Season[] seasons =
    [
        new(818, "HarbourNight", ["Oriel", "Isolde", "Juno"], Palette.Coral, "Fire", "등불 축제", "灯籠祭り"),
    ];

    /// <summary>Each page shows what it speaks of.</summary>
    private static readonly (int Id, string Scene, string Student, string[] Things)[] pages =
    [
        (8181, "HarbourNight", "Oriel", ["Spark", "Lantern", "Die"]),
        (8182, "ParkNight", "Juno", ["Spark", "Spark", "Spark"]),
        (8183, "StreetNight", "Isolde", ["Box", "Lantern", "Die"]),
        (8184, "Harbour", "Oriel", ["Spark", "Lantern"]),
    ];

    /// <summary>What a collection holds: tall ones are for one student.</summary>
    private static readonly (int Id, string Scene, string[] Students, bool IsTall)[] memories =
    [
        (81801, "StreetNight", ["Oriel"], false),
        (81802, "HarbourNight", ["Tomo", "Mirae"], false),
        (81803, "ParkNight", ["Juno"], true),
        (81804, "HarbourDusk", ["Ren", "Isolde"], false),
        (81805, "ParkDusk", ["Kaya", "Wen"], false),
        (81806, "HarbourNight", ["Isolde"], true),
    ];

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        foreach (var season in seasons)
        {
            drawn.Add(() => add($"{Folder}Event_{season.Id}_Bg", 1480, 832, canvas => Ground(canvas, season, 1480, 832)));
            foreach (var (language, title) in new[] { ("Kr", season.Kr), ("Jp", season.Jp) })
            {
                drawn.Add(() => add($"{Folder}Event_{season.Id}_Banner_{language}", 1000, 360, canvas => Title(canvas, season, title)));
                drawn.Add(() => add($"{Folder}Event_{season.Id}_Preview_{language}", 1280, 720, canvas => Cover(canvas, season, title, 1280, 720)));
                drawn.Add(() => add($"{Folder}Enter_Parcel/Event_{season.Id}_{language}", 640, 360,
                    canvas => Cover(canvas, season, title, 640, 360)));
            }
        }
        foreach (var season in seasons)
            drawn.Add(() => add($"{Folder}CollectionCG/Event_QuickBanner_CollectionCG_{season.Id}", 640, 280, canvas =>
            {
                canvas.Translate(0, -60);
                Ground(canvas, season, 640, 360);
            }));
        foreach (var memory in memories)
            foreach (var (name, size) in new[] { ("Full", 1f), ("Thumb", 0.35f) })
                drawn.Add(() => add($"{Folder}CollectionCG/Event_{memory.Id}_{name}", (int)((memory.IsTall ? 800 : 1480) * size),
                    (int)((memory.IsTall ? 1200 : 832) * size), canvas => Memory(canvas, memory, size)));
        foreach (var page in pages)
            foreach (var language in new[] { "Kr", "Jp" })
                drawn.Add(() => add($"{Folder}Guide/Event_{page.Id}_{language}", 960, 540, canvas => Page(canvas, page)));
    }

    /// <summary>The event's place, with lights that drift over it.</summary>
    private static void Ground(SKCanvas canvas, Season season, float width, float height)
    {
        canvas.Save();
        Pictures.Scene(canvas, season.Scene, width);
        canvas.Restore();
        var random = new Random(season.Id);
        for (var i = 0; i < 40; i++)
        {
            var (x, y, size) = (random.NextSingle() * width, random.NextSingle() * height * 0.75f, 5 + random.NextSingle() * 16);
            canvas.Fill(FormattableString.Invariant($"O {x} {y} {size * 2.4f} {size * 2.4f}"), Palette.Sun.Alpha(0.12));
            canvas.Fill(FormattableString.Invariant($"O {x} {y} {size * 0.5f} {size * 0.5f}"), season.Color.Lit(0.5).Alpha(0.85));
        }
    }

    private static void Title(SKCanvas canvas, Season season, string title)
    {
        canvas.Shape("M60 70 L960 40 L920 300 L20 320Z", season.Color, 8, 12);
        canvas.Fill("M60 70 L250 64 L190 311 L20 320Z", Palette.White.Alpha(0.16));
        Icons.Glyph(canvas, "glyph." + season.Sign, 62, 96, 180, Palette.White);
        canvas.Write(title, 270, 236, 140, Palette.White, outline: 12, outlineColor: season.Color.Line(), width: 630);
    }

    private static void Cover(SKCanvas canvas, Season season, string title, float width, float height)
    {
        Ground(canvas, season, width, height);
        foreach (var who in RecruitPictures.Group(season.Students))
            Pictures.Place(canvas, who.Student, who.Mood, who.Middle * 2 * width / 1600, height, 256, who.Height,
                who.Scale * height / 900);
        canvas.Scale(width / 640);
        canvas.Fill("M0 268 L350 268 L316 340 L0 340Z", season.Color.Shade().Alpha(0.94));
        canvas.Fill("M360 268 L374 268 L340 340 L326 340Z", Palette.Sun);
        canvas.Write(title, 26, 322, 46, Palette.White, width: 280);
    }

    private static void Memory(SKCanvas canvas, (int Id, string Scene, string[] Students, bool IsTall) memory, float size)
    {
        canvas.Scale(size);
        var (width, height) = memory.IsTall ? (800, 1200) : (1480, 832);
        var season = seasons[0] with { Scene = memory.Scene };
        canvas.Save();
        // A tall picture shows the middle of its place.
        canvas.Translate(memory.IsTall ? -667 : 0, 0);
        Ground(canvas, season, memory.IsTall ? 2134 : 1480, height);
        canvas.Restore();
        for (var i = 0; i < memory.Students.Length; i++)
            Pictures.Place(canvas, Pictures.Who(memory.Students[i]), Mood.All[(memory.Id + i) % 2],
                memory.Students.Length == 1 ? width : width * (0.68f + 0.64f * i), height, 256, 318, height / (memory.IsTall ? 800f : 640f));
    }

    private static void Page(SKCanvas canvas, (int Id, string Scene, string Student, string[] Things) page)
    {
        canvas.Save();
        Pictures.Scene(canvas, page.Scene, 960);
        canvas.Restore();
        Pictures.Place(canvas, Pictures.Who(page.Student), Mood.All[1], 1440, 540, 256, 300, 0.98f);
        for (var i = 0; i < page.Things.Length; i++)
        {
            canvas.Save();
            canvas.Translate(60 + i * 170, 190 + i % 2 * 40);
            canvas.Shape("O 72 72 78 78", Palette.Paper, 6, 6);
            Pictures.Thing(canvas, page.Things[i], Palette.Coral, 144);
            canvas.Restore();
        }
    }
}
