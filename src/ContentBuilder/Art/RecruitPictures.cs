using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What belongs to the recruitment: its banners, the paper that is signed, the cards and the student at the desk.</summary>
internal static class RecruitPictures
{
    private const string Images = "UIs/00_Images/", Folder = Images + "Gacha/";
    private const float Width = 1600, Height = 900;

    private static readonly (string Id, string Scene, string[] Students, string Kr, string Jp)[] banners =
    [
        ("1", "Harbour", ["Juno", "Tomo", "Kaya"], "만남", "出会い"),
        ("2", "HarbourDusk", ["Ren"], "렌", "レン"),
        ("3", "HarbourNight", ["Mirae", "Isolde", "Saffi"], "항구", "港"),
        ("4", "ClassroomDusk", ["Wen", "Oriel"], "초대장", "招待状"),
        ("5", "Park", ["Mirae", "Pell"], "종탑", "鐘楼"),
    ];

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        foreach (var banner in banners)
        {
            drawn.Add(() => add($"{Images}Banner/Recruit_{banner.Id}", (int)Width, (int)Height,
                canvas => Banner(canvas, banner.Scene, banner.Students)));
            foreach (var (language, title) in new[] { ("Kr", banner.Kr), ("Jp", banner.Jp) })
                drawn.Add(() => add($"{Images}Banner/Recruit_{banner.Id}_{language}", 640, 270,
                    canvas => Tab(canvas, banner.Scene, banner.Students, title)));
        }
        // The operator's own.
        foreach (var banner in banners)
            foreach (var (language, title) in new[] { ("ko", banner.Kr), ("ja", banner.Jp) })
                drawn.Add(() => add($"Pages/Recruit_{banner.Id}_{language}", 640, 270,
                    canvas => Tab(canvas, banner.Scene, banner.Students, title)));
        foreach (var (language, title) in new[] { ("Kr", "만남"), ("Jp", "出会い") })
            drawn.Add(() => add($"{Images}Banner/gacha_banner_dummy_{language}", 640, 270, canvas => Tab(canvas, "Park", [], title)));
        foreach (var (name, color, kr, jp) in new[]
        {
            ("1st_free_1", Palette.Coral, "무료", "無料"), ("1st_New", Palette.Teal, "새 만남", "新しい出会い"),
            ("confirmation_limit", Palette.Plum, "기간 한정", "期間限定"), ("Fes", Palette.Sun, "축제", "お祭り"),
            ("selectrecruit", Palette.Navy, "고르는 만남", "選べる出会い"),
        })
            foreach (var (language, word) in new[] { ("Kr", kr), ("Jp", jp) })
                drawn.Add(() => add($"{Images}ImageFont/ImgFont_{name}_{language}", 240, 60, canvas =>
                {
                    canvas.Shape("M20 6 L232 6 L220 52 L8 52Z", color, 4, 5);
                    canvas.Write(word, 120, 41, 32, Palette.White, Align.Center, width: 190);
                }));
        foreach (var (rarity, color) in new[] { ("R", Styles.Color("rarity", "R")), ("SR", Styles.Color("rarity", "SR")),
            ("SSR", Styles.Color("rarity", "SSR")) })
            drawn.Add(() => add($"{Folder}Card_Back_{rarity}", 320, 440, canvas => CardBack(canvas, color)));
        drawn.Add(() => add(Folder + "Paper", 1100, 760, canvas => Paper(canvas, Palette.Paper, Palette.Teal)));
        drawn.Add(() => add(Folder + "Paper_SSR", 1100, 760, canvas => Paper(canvas, Palette.Sun.Lit(0.62), Palette.Sun.Lit(-0.1))));
        drawn.Add(() => add(Folder + "Guide", 900, 1100,
            canvas => Pictures.Place(canvas, Pictures.Who("Pell"), Mood.All[1], 900, 1100, 256, 330, 1.9f)));
        drawn.Add(() => add(Folder + "Guide_SSR", 900, 1100,
            canvas => Pictures.Place(canvas, Pictures.Who("Pell"), Mood.All[6], 900, 1100, 256, 330, 1.9f)));
        drawn.Add(() => add(Folder + "Letter", 480, 320, Letter));
        drawn.Add(() => add(Folder + "Rays", 1024, 1024, Rays));
    }

    private static void Banner(SKCanvas canvas, string scene, string[] students)
    {
        canvas.Save();
        Pictures.Scene(canvas, scene, Width);
        canvas.Restore();
        foreach (var who in Group(students))
            Pictures.Place(canvas, who.Student, who.Mood, who.Middle * 2, Height, 256, who.Height, who.Scale);
    }

    /// <summary>
    /// Students of a banner, right of what is written on it: those behind first, the one in the middle before all.
    /// </summary>
    internal static IEnumerable<Standing> Group(string[] students) => students
        .Select((id, i) => (Id: id, IsSecond: i == 1, Aside: i - (students.Length - 1) / 2f))
        .OrderByDescending(static who => Math.Abs(who.Aside))
        .Select(static who => new Standing(Pictures.Who(who.Id), Mood.All[who.IsSecond ? 1 : 0], Width * 0.68f + who.Aside * 285,
            who.Aside == 0 ? 330 : 350, who.Aside == 0 ? 1.3f : 1.12f));

    private static void Tab(SKCanvas canvas, string scene, string[] students, string title)
    {
        canvas.Save();
        canvas.Translate(0, -45);
        Pictures.Scene(canvas, scene, 640);
        canvas.Restore();
        for (var i = students.Length - 1; i >= 0; i--)
            Pictures.Place(canvas, Pictures.Who(students[i]), Mood.All[1], 860 - i * 250, 270, 256, 270, 0.86f - i * 0.08f);
        canvas.Fill("M0 186 L240 186 L210 256 L0 256Z", Palette.Navy.Alpha(0.92));
        canvas.Fill("M252 186 L264 186 L234 256 L222 256Z", Palette.Sun);
        canvas.Write(title, 26, 238, 46, Palette.White, width: 180);
    }

    private static void CardBack(SKCanvas canvas, SKColor color)
    {
        canvas.Shape("M34 8 L286 8 C302 8 312 18 312 34 L312 406 C312 422 302 432 286 432 L34 432 C18 432 8 422 8 406 L8 34 C8 18 18 8 34 8Z", color, 8, 10);
        canvas.Fill("M40 26 L280 26 C288 26 294 32 294 40 L294 400 C294 408 288 414 280 414 L40 414 C32 414 26 408 26 400 L26 40 C26 32 32 26 40 26Z", Palette.Paper.Alpha(0.9));
        canvas.Fill("M40 34 L280 34 C284 34 286 36 286 40 L286 400 C286 404 284 406 280 406 L40 406 C36 406 34 404 34 400 L34 40 C34 36 36 34 40 34Z", color);
        canvas.Fill("M34 300 L286 180 L286 400 C286 404 284 406 280 406 L40 406 C36 406 34 404 34 400Z", color.Lit(0.16));
        canvas.Fill("O 160 220 92 92", Palette.White.Alpha(0.28));
        canvas.Fill("O 160 220 76 76", Palette.Paper);
        Icons.Glyph(canvas, "glyph.Bell", 110, 168, 100, color);
    }

    private static void Paper(SKCanvas canvas, SKColor paper, SKColor accent)
    {
        canvas.Shape("M30 14 L1070 14 C1082 14 1090 22 1090 34 L1090 716 C1090 728 1082 736 1070 736 L30 736 C18 736 10 728 10 716 L10 34 C10 22 18 14 30 14Z", paper, 6, 8);
        canvas.Fill("M44 44 L1056 44 L1056 58 L44 58Z", accent);
        canvas.Fill("M44 690 L1056 690 L1056 704 L44 704Z", accent);
        Icons.Glyph(canvas, "glyph.Bell", 60, 84, 96, accent);
        canvas.Write("BELLTIDE ACADEMY", 180, 150, 50, accent.Line());
        for (var line = 0; line < 3; line++)
            canvas.Fill(FormattableString.Invariant(
                $"M64 {228 + line * 46} L{720 - line * 120} {228 + line * 46} L{720 - line * 120} {236 + line * 46} L64 {236 + line * 46}Z"), accent.Alpha(0.28));
        canvas.Fill("M120 610 L980 610 L980 616 L120 616Z", accent.Line());
        canvas.Write("X", 70, 612, 54, accent.Line());
        canvas.Fill("O 930 190 84 84", accent.Alpha(0.2));
    }

    private static void Letter(SKCanvas canvas)
    {
        canvas.Shape("M30 30 L450 30 C460 30 466 36 466 46 L466 280 C466 290 460 296 450 296 L30 296 C20 296 14 290 14 280 L14 46 C14 36 20 30 30 30Z", Palette.Paper, 7, 8);
        canvas.Fill("M22 42 L240 190 L458 42 L458 60 L240 212 L22 60Z", Palette.Sand);
        canvas.Shape("O 240 184 46 46", Palette.Coral, 6, 6);
        Icons.Glyph(canvas, "glyph.Bell", 212, 156, 56, Palette.White);
    }

    /// <summary>Light that turns behind a card.</summary>
    private static void Rays(SKCanvas canvas)
    {
        canvas.Translate(512, 512);
        for (var ray = 0; ray < 18; ray++)
        {
            canvas.Save();
            canvas.RotateDegrees(ray * 20);
            using var path = Shapes.Path("M-8 0 L-62 -500 L62 -500 L8 0Z");
            canvas.Fill(path, Shapes.Gradient(new(0, 0), new(0, -500), Palette.White.Alpha(ray % 2 == 0 ? 0.85 : 0.5),
                Palette.White.WithAlpha(0)));
            canvas.Restore();
        }
    }
}

/// <summary>`Middle` is where her face stands on a banner, `Height` what of her portrait lies half way up.</summary>
internal sealed record Standing(Character Student, Mood Mood, float Middle, float Height, float Scale);
