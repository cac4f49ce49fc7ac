/*
 * Draws the pictures of the recruitment screens. Add draws nothing itself: it appends actions to a
 * list, and each, when run, passes a name, a size and a drawing method to `add`. Banner and Tab
 * show the same scenes and students at two sizes, while CardBack, Paper, Letter, Stage and Rays
 * are drawn from fixed coordinates that suit the size given in Add. OnBanner decides where
 * students stand, and RecruitFilms uses it too, so a change there moves stills and films alike.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What belongs to the recruitment: its banners, the paper that is signed, the cards and the student at the desk.</summary>
internal static class RecruitPictures
{
    private const string Images = "UIs/00_Images/", Folder = Images + "Gacha/";
    /// <summary>
    /// Standing.Middle is measured in this width. RecruitFilms divides by a 1600 of its own to
    /// convert it, so the two have to change together.
    /// </summary>
    private const float Width = 1600, Height = 900;

    /// <summary>
    /// The order of students matters: the second gets another mood, and of three stands in the
    /// middle, in front. On a tab the first is in front instead.
    /// </summary>
    private static readonly (string Id, string Scene, string[] Students, string Kr, string Jp)[] banners =
    [
        ("1", "Harbour", ["Juno", "Ren", "Tomo"], "만남", "出会い"),
        ("2", "HarbourDusk", ["Ren"], "렌", "レン"),
        ("3", "HarbourNight", ["Oriel", "Isolde", "Saffi"], "항구", "港"),
        ("4", "ClassroomDusk", ["Wen", "Oriel"], "초대장", "招待状"),
        ("5", "Park", ["Mirae", "Pell"], "종탑", "鐘楼"),
        ("6", "Classroom", ["Kaya", "Ren", "Mirae"], "첫인사", "ごあいさつ"),
        ("7", "Office", ["Isolde", "Oriel"], "이름", "名前"),
        ("8", "ParkDusk", ["Hedda"], "가마", "窯"),
        ("9", "Park", ["Vesna", "Kinu"], "주니퍼힐", "ジュニパーヒル"),
        ("10", "HarbourStairs", ["Fenna"], "펜나", "フェンナ"),
        ("11", "Street", ["Linnet"], "리넷", "リネット"),
        (Festival, "StreetNight", ["Nari", "Isolde", "Saffi"], "등불", "灯籠"),
    ];

    /// <summary>
    /// Compared with a banner's Id in Add; a match hangs the lanterns.
    /// </summary>
    private const string Festival = "1001";

    /// <summary>
    /// Each loop variable is new in every round, so an action still sees its own banner, language
    /// and colour when it is run later. Names are what the pictures are found by, so they are built
    /// from the same ids for all languages.
    /// </summary>
    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        foreach (var banner in banners)
        {
            // The lanterns depend on the Id and not on the scene, so another banner in StreetNight
            // would have none.
            drawn.Add(() => add($"{Images}Banner/Recruit_{banner.Id}", (int)Width, (int)Height,
                canvas => Banner(canvas, banner.Scene, banner.Students, banner.Id == Festival)));
            foreach (var (language, title) in new[] { ("Kr", banner.Kr), ("Jp", banner.Jp) })
                drawn.Add(() => add($"{Images}Banner/Recruit_{banner.Id}_{language}", 640, 270,
                    canvas => Tab(canvas, banner.Scene, banner.Students, title)));
        }
        // The operator's own.
        foreach (var banner in banners)
            foreach (var (language, title) in new[] { ("ko", banner.Kr), ("ja", banner.Jp) })
                drawn.Add(() => add($"Pages/Recruit_{banner.Id}_{language}", 640, 270,
                    canvas => Tab(canvas, banner.Scene, banner.Students, title)));
        // No students here: the loop in Tab then runs zero times and leaves scene and title.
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
        // One drawing for three rarities; only the colour, taken from the styles, tells them
        // apart.
        foreach (var (rarity, color) in new[] { ("R", Styles.Color("rarity", "R")), ("SR", Styles.Color("rarity", "SR")),
            ("SSR", Styles.Color("rarity", "SSR")) })
            drawn.Add(() => add($"{Folder}Card_Back_{rarity}", 320, 440, canvas => CardBack(canvas, color)));
        drawn.Add(() => add(Folder + "Paper", 1100, 760, canvas => Paper(canvas, Palette.Paper, Palette.Teal)));
        drawn.Add(() => add(Folder + "Paper_SSR", 1100, 760, canvas => Paper(canvas, Palette.Sun.Lit(0.62), Palette.Sun.Lit(-0.1))));
        // This and the next picture differ in the mood alone. Size, position and scale are equal,
        // so one can replace the other without the figure jumping. Mood.All needs at least seven
        // entries for the second.
        drawn.Add(() => add(Folder + "Guide", 900, 1100,
            canvas => Pictures.Place(canvas, Pictures.Who("Pell"), Mood.All[1], 900, 1100, 256, 330, 1.9f)));
        drawn.Add(() => add(Folder + "Guide_SSR", 900, 1100,
            canvas => Pictures.Place(canvas, Pictures.Who("Pell"), Mood.All[6], 900, 1100, 256, 330, 1.9f)));
        drawn.Add(() => add(Folder + "Letter", 480, 320, Letter));
        drawn.Add(() => add(Folder + "Rays", 1024, 1024, Rays));
        drawn.Add(() => add(Folder + "Stage", 1480, 832, Stage));
    }

    private static void Banner(SKCanvas canvas, string scene, string[] students, bool isFestival)
    {
        // Whatever the scene does to matrix or clip is undone before lanterns and students are
        // placed in plain banner coordinates.
        canvas.Save();
        Pictures.Scene(canvas, scene, Width);
        canvas.Restore();
        if (isFestival)
        {
            // The smaller rope comes first, so the larger one hangs in front of it, and both stay
            // behind the students.
            Lanterns(canvas, -60, 250, 120, 7, 0.8f, Palette.Rose);
            Lanterns(canvas, -20, 140, 190, 8, 1.15f, Palette.Coral);
        }
        // The doubled Middle is given as the width to stand in, whose half is Middle again: 992
        // becomes 1984, and the face is centred on 992.
        foreach (var who in OnBanner(students))
            Pictures.Place(canvas, who.Student, who.Mood, who.Middle * 2, Height, 256, who.Height, who.Scale);
    }

    /// <summary>A rope across the street, from one height to the same on the other side, with paper lanterns that light it.</summary>
    private static void Lanterns(SKCanvas canvas, float from, float height, float sag, int count, float size, SKColor color)
    {
        // `from` is negative in both calls, so the rope starts and ends outside the picture: -60
        // gives a width of 1720 and an end at 1660.
        var wide = Width - 2 * from;
        // The same parabola as the curve below. A quadratic curve reaches only half way to its
        // control point, so that point lies at twice the sag; with height 250 and sag 120 both
        // give 370 in the middle. Change one and the lanterns leave the rope.
        float HeightAt(float part) => height + sag * 4 * part * (1 - part);
        canvas.Stroke(FormattableString.Invariant(
            $"M{from} {height} Q{from + wide / 2} {height + sag * 2} {from + wide} {height}"), Palette.Ink.Alpha(0.75), 5 * size);
        for (var i = 0; i < count; i++)
        {
            // Centres of equal sections, so no lantern hangs at an end. The fourth of seven gets
            // 0.5, which is x 800.
            var part = (i + 0.5f) / count;
            canvas.Save();
            canvas.Translate(from + wide * part, HeightAt(part));
            canvas.Scale(size);
            // Added to what lies beneath, and drawn before the paper so that the light surrounds
            // the lantern instead of covering it.
            using (var glow = new SKPaint
            {
                BlendMode = SKBlendMode.Plus,
                Shader = SKShader.CreateRadialGradient(new(0, 58), 150, [Palette.Sun.Alpha(0.55), Palette.Sun.WithAlpha(0)], SKShaderTileMode.Clamp),
            })
                canvas.DrawCircle(0, 58, 150, glow);
            canvas.Shape("M0 16 C34 16 46 34 46 58 C46 82 34 100 0 100 C-34 100 -46 82 -46 58 C-46 34 -34 16 0 16Z", i % 2 == 0 ? color : Palette.Sun, 5, 6);
            canvas.Fill("M0 22 C14 24 18 40 18 58 C18 76 14 92 0 94 C-14 92 -18 76 -18 58 C-18 40 -14 24 0 22Z", Palette.Paper.Alpha(0.6));
            canvas.Fill("M-18 8 L18 8 L18 20 L-18 20Z M-18 96 L18 96 L18 106 L-18 106Z", Palette.Ink);
            canvas.Restore();
        }
    }

    /// <summary>
    /// Students of a banner, right of what is written on it: those behind first, the one in the middle before all.
    /// </summary>
    internal static IEnumerable<Standing> Group(string[] students, float middle = 0.68f, float apart = 285, float size = 1) => students
        .Select((id, i) => (Id: id, IsSecond: i == 1, Aside: i - (students.Length - 1) / 2f))
        .OrderByDescending(static who => Math.Abs(who.Aside))
        .Select(who => new Standing(Pictures.Who(who.Id), Mood.All[who.IsSecond ? 1 : 0], Width * middle + who.Aside * apart,
            who.Aside == 0 ? 330 : 350, (who.Aside == 0 ? 1.3f : 1.12f) * size));

    /// <summary>Banners fill the window: the lowest shows their middle alone, and the narrowest cuts their sides. All heads stay in it.</summary>
    internal static IEnumerable<Standing> OnBanner(string[] students) =>
        Group(students, 0.62f, 235, 0.91f).Select(static who => who with { Height = Math.Min(who.Height, 330) - 20 });

    /// <summary>
    /// A scene 640 wide is 360 high at the banners' proportions; moving it up by 45 shows the
    /// middle 270 of it.
    /// </summary>
    private static void Tab(SKCanvas canvas, string scene, string[] students, string title)
    {
        canvas.Save();
        canvas.Translate(0, -45);
        Pictures.Scene(canvas, scene, 640);
        canvas.Restore();
        // Backwards, so the first student is drawn last, in front, largest and furthest right.
        // Half of the width given is the centre: 430, 305 and 180 for three students, at scales
        // 0.86, 0.78 and 0.70.
        for (var i = students.Length - 1; i >= 0; i--)
            Pictures.Place(canvas, Pictures.Who(students[i]), Mood.All[1], 860 - i * 250, 270, 256, 270, 0.86f - i * 0.08f);
        // The title's band comes after the students, as it has to cover them where they reach to
        // the left.
        canvas.Fill("M0 186 L240 186 L210 256 L0 256Z", Palette.Navy.Alpha(0.92));
        canvas.Fill("M252 186 L264 186 L234 256 L222 256Z", Palette.Sun);
        canvas.Write(title, 26, 238, 46, Palette.White, width: 180);
    }

    /// <summary>
    /// Layers from large to small: the second leaves a paper rim 8 wide around the third, whose
    /// corners the slanted lighter field repeats so as not to spill over that rim.
    /// </summary>
    private static void CardBack(SKCanvas canvas, SKColor color)
    {
        canvas.Shape("M34 8 L286 8 C302 8 312 18 312 34 L312 406 C312 422 302 432 286 432 L34 432 C18 432 8 422 8 406 L8 34 C8 18 18 8 34 8Z", color, 8, 10);
        canvas.Fill("M40 26 L280 26 C288 26 294 32 294 40 L294 400 C294 408 288 414 280 414 L40 414 C32 414 26 408 26 400 L26 40 C26 32 32 26 40 26Z", Palette.Paper.Alpha(0.9));
        canvas.Fill("M40 34 L280 34 C284 34 286 36 286 40 L286 400 C286 404 284 406 280 406 L40 406 C36 406 34 404 34 400 L34 40 C34 36 36 34 40 34Z", color);
        canvas.Fill("M34 300 L286 180 L286 400 C286 404 284 406 280 406 L40 406 C36 406 34 404 34 400Z", color.Lit(0.16));
        canvas.Fill("O 160 220 92 92", Palette.White.Alpha(0.28));
        canvas.Fill("O 160 220 76 76", Palette.Paper);
        // A glyph is placed by its upper left corner: 110 + 100 / 2 is 160, the centre of the
        // disc. Move both together.
        Icons.Glyph(canvas, "glyph.Bell", 110, 168, 100, color);
    }

    /// <summary>
    /// Used for the plain and the SSR paper; shapes are the same and only the two colours change,
    /// apart from the coral ribbon and its white marks.
    /// </summary>
    private static void Paper(SKCanvas canvas, SKColor paper, SKColor accent)
    {
        canvas.Shape("M30 14 L1070 14 C1082 14 1090 22 1090 34 L1090 716 C1090 728 1082 736 1070 736 L30 736 C18 736 10 728 10 716 L10 34 C10 22 18 14 30 14Z", paper, 6, 8);
        canvas.Fill("M44 44 L1056 44 L1056 58 L44 58Z", accent);
        canvas.Fill("M44 690 L1056 690 L1056 704 L44 704Z", accent);
        Icons.Glyph(canvas, "glyph.Bell", 60, 84, 96, accent);
        canvas.Write("BELLTIDE ACADEMY", 180, 150, 50, accent.Line());
        // Three bars in place of text, 46 apart and each 120 shorter: they end at 720, 600 and
        // 480.
        for (var line = 0; line < 3; line++)
            canvas.Fill(FormattableString.Invariant(
                $"M64 {228 + line * 46} L{720 - line * 120} {228 + line * 46} L{720 - line * 120} {236 + line * 46} L64 {236 + line * 46}Z"), accent.Alpha(0.28));
        // The bay behind the words, and a ribbon with the academy's seal.
        using (var edge = Shapes.Path("R 44 66 1012 616 12"))
        {
            canvas.Save();
            // Keeps the waves, which run from 0 to 1100 and down to 760, between the two accent
            // bars. A clip can only be narrowed, so Restore is what frees the ribbon and all later
            // steps from it.
            canvas.ClipPath(edge, antialias: true);
            // Each wave is filled down to the foot, so the translucent layers add up and the bay
            // grows deeper downwards.
            for (var wave = 0; wave < 3; wave++)
            {
                var top = 470 + wave * 62;
                canvas.Fill(FormattableString.Invariant(
                    $"M0 {top} C140 {top - 46} 230 {top + 34} 370 {top} S600 {top - 46} 740 {top} S970 {top + 34} 1100 {top - 10} L1100 760 L0 760Z"),
                    accent.Alpha(0.07 + wave * 0.04));
            }
            Icons.Glyph(canvas, "glyph.Bell", 390, 190, 320, accent.Alpha(0.1));
            canvas.Restore();
        }
        canvas.Fill("M898 236 L930 250 L962 236 L980 352 L946 330 L930 356 L914 330 L880 352Z", Palette.Coral);
        // After the ribbon's tails, whose upper ends it hides.
        canvas.Shape("O 930 200 74 74", Palette.Coral, 6, 6);
        canvas.Stroke("O 930 200 56 56", Palette.White.Alpha(0.7), 4);
        Icons.Glyph(canvas, "glyph.Bell", 894, 162, 72, Palette.White);
        foreach (var (x, y) in new[] { (64, 84), (1036, 84), (64, 664), (1036, 664) })
            canvas.Fill(FormattableString.Invariant($"M{x} {y - 12} L{x + 12} {y} L{x} {y + 12} L{x - 12} {y}Z"), accent);
        // The line to sign on, with an X at its start; drawn after the bay so that the waves do
        // not tint it.
        canvas.Fill("M120 610 L980 610 L980 616 L120 616Z", accent.Line());
        canvas.Write("X", 70, 612, 54, accent.Line());
    }

    private static void Letter(SKCanvas canvas)
    {
        // Envelope, then the folded edge, then the seal: its centre (240, 184) covers the point
        // where the two sides of the flap meet.
        canvas.Shape("M30 30 L450 30 C460 30 466 36 466 46 L466 280 C466 290 460 296 450 296 L30 296 C20 296 14 290 14 280 L14 46 C14 36 20 30 30 30Z", Palette.Paper, 7, 8);
        canvas.Fill("M22 42 L240 190 L458 42 L458 60 L240 212 L22 60Z", Palette.Sand);
        canvas.Shape("O 240 184 46 46", Palette.Coral, 6, 6);
        Icons.Glyph(canvas, "glyph.Bell", 212, 156, 56, Palette.White);
    }

    /// <summary>Where the students that were drawn step out: a curtain, lamps from above, and boards that shine in their light.</summary>
    private static void Stage(SKCanvas canvas)
    {
        var dark = Palette.Plum.Mix(Palette.Ink, 0.62);
        canvas.Clear(dark);
        // 37 folds, 41 apart from -10, reach 1507 and so cover the width of 1480. At the foot each
        // is 3 wider on either side, so neighbours overlap and leave no gap.
        for (var fold = 0; fold < 37; fold++)
        {
            var x = fold * 41 - 10;
            // Brighter where the lamps meet.
            var lit = 0.34 - Math.Abs(x + 14 - 740) / 740.0 * 0.3;
            canvas.Fill(FormattableString.Invariant($"M{x} 0 L{x + 41} 0 L{x + 44} 640 L{x - 3} 640Z"), dark.Mix(Palette.Plum, lit + 0.12));
            // The right third of the fold again, darker, as its shadow; it must follow the lit
            // part that it covers.
            canvas.Fill(FormattableString.Invariant($"M{x + 27} 0 L{x + 41} 0 L{x + 44} 640 L{x + 26} 640Z"), dark.Mix(Palette.Plum, lit * 0.5));
        }
        // Begins at 610, above the curtain's foot at 640, so the curtain ends behind the boards.
        // The strip at 604 then hides the seam.
        using (var boards = Shapes.Path("M0 610 L1480 610 L1480 832 L0 832Z"))
            canvas.Fill(boards, Shapes.Gradient(new(0, 610), new(0, 832), Palette.Cocoa.Mix(Palette.Plum, 0.45), Palette.Cocoa.Mix(Palette.Ink, 0.55)));
        // Joints are 62 apart at the back and 118 at the front, always counted from 740, so they
        // run towards one vanishing point. 14 to each side reach beyond both edges.
        for (var board = -14; board <= 14; board++)
            canvas.Stroke(FormattableString.Invariant($"M{740 + board * 62} 610 L{740 + board * 118} 832"), Palette.Ink.Alpha(0.3), 3);
        canvas.Fill("M0 604 L1480 604 L1480 614 L0 614Z", Palette.Sun.Mix(Palette.Plum, 0.4));
        // Lamp at the top, where its light lands, and half the width there. The pairs mirror each
        // other around 740: 90 and 1390 add up to 1480.
        foreach (var (from, to, wide, color) in new[]
        {
            (90f, 470f, 210f, Palette.Rose), (1390f, 1010f, 210f, Palette.Sky), (430f, 640f, 250f, Palette.Sun), (1050f, 840f, 250f, Palette.Sun),
        })
        {
            // The cone goes down to 700 but its light has faded out by 690, so no hard edge shows
            // at the bottom; the blur does the same for the sides.
            using var cone = Shapes.Path(FormattableString.Invariant($"M{from - 16} -10 L{from + 16} -10 L{to + wide} 700 L{to - wide} 700Z"));
            using var beam = new SKPaint
            {
                IsAntialias = true,
                BlendMode = SKBlendMode.Plus,
                MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 9),
                Shader = SKShader.CreateLinearGradient(new(from, 0), new(to, 690), [color.Alpha(0.5), color.Alpha(0.16), color.WithAlpha(0)], SKShaderTileMode.Clamp),
            };
            canvas.DrawPath(cone, beam);
        }
        // A round gradient of radius 1 on a circle of radius 1. The scaling below stretches both
        // into an ellipse 1400 wide and 220 high, lying flat on the boards.
        using var pool = new SKPaint
        {
            IsAntialias = true,
            BlendMode = SKBlendMode.Plus,
            Shader = SKShader.CreateRadialGradient(new(0, 0), 1, [Palette.Sun.Alpha(0.55), Palette.Sun.Alpha(0.25), Palette.Sun.WithAlpha(0)],
                SKShaderTileMode.Clamp),
        };
        canvas.Save();
        canvas.Translate(740, 700);
        canvas.Scale(700, 110);
        canvas.DrawCircle(0, 0, 1, pool);
        canvas.Restore();
        for (var spark = 0; spark < 46; spark++)
        {
            // The remainder is taken before the multiplication, so sizes lie between 1.5 and 5.5,
            // and larger sparks are brighter. Fixed factors instead of chance give the same
            // picture in every build.
            var size = 1.5f + spark * 0.618034f % 1 * 4;
            canvas.Fill(FormattableString.Invariant($"O {spark * 0.7549f % 1 * 1480} {spark * 0.5698f % 1 * 640} {size} {size}"),
                Palette.White.Alpha(0.12 + size * 0.05));
        }
    }

    /// <summary>Light that turns behind a card.</summary>
    private static void Rays(SKCanvas canvas)
    {
        canvas.Translate(512, 512);
        // 18 rays at 20 degrees close the circle, and as their number is even, strong and weak
        // ones alternate without a break. A ray's far corners are about 504 from the centre,
        // inside the 512 that are free, so turning the picture cuts nothing off.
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
