/*
 * Queues the drawing of an event's pictures: backdrops, banners, boards, cards, fortunes,
 * collection scenes and guide pages. The tables at the top say what exists, and Add, with
 * AddDraws, turns their rows into actions that call the given add with a path, a size in pixels
 * and a painter. Nothing is painted while the list is filled; that happens when the actions run.
 * The painters build on one another: Cover and Memory start from Ground and put students over it,
 * while Water builds its jetties with Pier. Random details are seeded with ids, so a picture's
 * lights or ripples keep their places from run to run.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What belongs to an event: its place, its banners, the pages of its guide.</summary>
internal static class EventPictures
{
    private const string Folder = "UIs/01_Common/27_EventContent/";

    /// <summary>
    /// Id goes into file names and also seeds the lights in Ground, so changing it moves them. Sign
    /// is the end of a glyph name, which Title completes with "glyph.".
    /// </summary>
    private sealed record Season(int Id, string Scene, string[] Students, SKColor Color, string Sign, string Kr, string Jp);

    /// <summary>
    /// The order matters at the top: Memory borrows the first row for its lights and their colour.
    /// The rows 809 and 831 are looked up by id with First, which throws when the action runs if
    /// the row is gone.
    /// </summary>
    private static readonly Season[] seasons =
    [
        new(818, "HarbourLanterns", ["Oriel", "Isolde", "Juno"], Palette.Coral, "Fire", "등불 축제", "灯籠祭り"),
        new(814, "Lighthouse", ["Ren", "Juno", "Kaya"], Palette.Teal, "Swords", "모두의 방파제", "みんなの防波堤"),
        new(815, "StreetNight", ["Oriel", "Tomo", "Kaya"], Palette.Teal, "Map", "불 꺼진 골목", "灯りの消えた小路"),
        new(822, "HarbourDusk", ["Mirae", "Wen", "Kaya"], Palette.Navy, "Wave", "썰물 부두", "引き潮の桟橋"),
        new(809, "ParkDusk", ["Wen", "Mirae", "Ren"], Palette.Plum, "Moon", "새해의 언덕", "新年の丘"),
        new(827, "Harbour", ["Tomo", "Saffi", "Kaya"], Palette.Teal, "Flag", "봄 뱃놀이 대회", "春の舟くらべ"),
        new(831, "ClassroomDusk", ["Isolde", "Pell", "Saffi"], Palette.Slate, "Search", "편지 없는 우체통", "手紙のないポスト"),
        new(840, "StreetRain", ["Mirae", "Kaya", "Ren"], Palette.Sky, "Drop", "비 오는 한 주", "雨の一週間"),
        new(828, "FerryFog", ["Saffi", "Kaya", "Tomo"], Palette.Sky, "Wave", "안개 낀 물길", "霧の水路"),
        new(8150, "Park", ["Tomo", "Ren", "Pell"], Palette.Teal, "Dice", "네 개의 주사위", "四つのサイコロ"),
        new(8220, "Shooting", ["Saffi", "Isolde", "Pell"], Palette.Coral, "Aim", "등불 거리 사격장", "灯籠通りの射的場"),
    ];

    /// <summary>Each page shows what it speaks of.</summary>
    private static readonly (int Id, string Scene, string Student, string[] Things)[] pages =
    [
        (8181, "HarbourNight", "Oriel", ["Spark", "Lantern", "Die"]),
        (8182, "ParkNight", "Juno", ["Spark", "Spark", "Spark"]),
        (8183, "StreetNight", "Isolde", ["Box", "Lantern", "Die"]),
        (8184, "Harbour", "Oriel", ["Spark", "Lantern"]),
        (8151, "StreetNight", "Oriel", ["Lantern", "Gold"]),
        (8152, "Workshop", "Saffi", ["Report", "Parts"]),
        (8153, "Street", "Tomo", ["Report", "Badge", "Parts"]),
        (8154, "HarbourNight", "Kaya", ["Gold", "Gold", "Gem"]),
        (8221, "Harbour", "Wen", ["Lantern", "Gold"]),
        (8222, "Workshop", "Tomo", ["Report", "Parts"]),
        (8223, "HarbourDusk", "Wen", ["Lantern", "Lantern"]),
        (8224, "HarbourNight", "Kaya", ["Gold", "Gold", "Gem"]),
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
        (82711, "Harbour", ["Tomo"], false),
        (82712, "Harbour", ["Saffi"], false),
        (82713, "Street", ["Tomo", "Saffi"], false),
        (82714, "HarbourDusk", ["Kaya"], false),
        (82715, "Harbour", ["Saffi"], false),
        (82716, "HarbourDusk", ["Kaya"], false),
        (83101, "Classroom", ["Pell"], false),
        (83102, "Workshop", ["Saffi"], false),
        (83103, "Office", ["Isolde"], false),
        (83104, "HarbourDusk", ["Isolde", "Pell"], false),
    ];

    /// <summary>Faces of cards, from the commonest to the rarest.</summary>
    private static readonly (int Id, string Thing, SKColor Color)[] cards =
    [
        (80901, "Gold", Palette.Slate), (80902, "Report", Palette.Teal), (80903, "Gem", Palette.Plum), (80904, "Invitation", Palette.Coral),
    ];

    /// <summary>From the worst to the best.</summary>
    private static readonly (string Kr, string Jp, SKColor Color)[] fortunes =
    [
        ("흉", "凶", Palette.Slate), ("말길", "末吉", Palette.Sky), ("소길", "小吉", Palette.Teal), ("중길", "中吉", Palette.Leaf),
        ("길", "吉", Palette.Sun), ("대길", "大吉", Palette.Coral),
    ];

    /// <summary>
    /// The paths carry no extension and name the pictures by id, so a changed id in a table means a
    /// changed file name. The lambdas capture the loop variables, which are new in each round, so a
    /// delayed action still sees its own row.
    /// </summary>
    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        foreach (var season in seasons)
        {
            drawn.Add(() => add($"{Folder}Event_{season.Id}_Bg", 1480, 832, canvas => Ground(canvas, season, 1480, 832)));
            // The empty title makes Cover leave out the title strip, so this one picture serves
            // without a language.
            drawn.Add(() => add($"UIs/03_Scenario/06_Event/Event_Image_{season.Id}", 640, 360, canvas => Cover(canvas, season, "", 640, 360)));
            foreach (var (language, title) in new[] { ("Kr", season.Kr), ("Jp", season.Jp) })
            {
                drawn.Add(() => add($"{Folder}Event_{season.Id}_Banner_{language}", 1000, 360, canvas => Title(canvas, season, title)));
                // The same painter as for the 640 by 360 picture below: Cover scales its strip by
                // the width, here by 2.
                drawn.Add(() => add($"{Folder}Event_{season.Id}_Preview_{language}", 1280, 720, canvas => Cover(canvas, season, title, 1280, 720)));
                drawn.Add(() => add($"{Folder}Enter_Parcel/Event_{season.Id}_{language}", 640, 360,
                    canvas => Cover(canvas, season, title, 640, 360)));
            }
        }
        // The id serves twice, in the name and as the seed of the ripples. The scene is not
        // painted here: Water only looks at whether its name ends in "Night".
        foreach (var (id, scene) in new[] { (818, "HarbourNight"), (827, "Harbour") })
            drawn.Add(() => add($"{Folder}Event_{id}_Board", 1632, 1114, canvas => Water(canvas, scene, id)));
        AddDraws(drawn, add);
        // Only the scene differs from the season's own backdrop. Id and colour stay, so the lights
        // hang in the same places in both pictures and only the place behind them changes.
        drawn.Add(() => add($"{Folder}Event_831_Bg_Shift", 1480, 832, canvas => Ground(canvas, seasons.First(season => season.Id == 831) with
        {
            Scene = "HarbourDusk",
        }, 1480, 832)));
        foreach (var (target, thing, color) in new[] { ("Daily", "Disc", Palette.Teal), ("Chase", "Gold", Palette.Coral), ("School", "Book", Palette.Plum) })
            drawn.Add(() => add($"{Folder}Notice_{target}", 400, 224, canvas =>
            {
                canvas.Fill("R 0 0 400 224 0", color.Lit(0.35));
                canvas.Write("×2", 26, 150, 110, Palette.White, outline: 8, outlineColor: color.Line());
                // Moves the origin for the thing alone, so it must come after the fill and the
                // text. At 184 units it covers x 200 to 384 and y 20 to 204, which leaves 20 above
                // and below in a height of 224.
                canvas.Translate(200, 20);
                Pictures.Thing(canvas, thing, color, 184);
            }));
        foreach (var season in seasons)
            drawn.Add(() => add($"{Folder}CollectionCG/Event_QuickBanner_CollectionCG_{season.Id}", 640, 280, canvas =>
            {
                // This event gets a picture of its own instead of its place, and the return keeps
                // Ground from painting over it.
                if (season.Id == ShootingPictures.Event)
                {
                    ShootingPictures.WayIn(canvas);
                    return;
                }
                // The banner is a window on a 640 by 360 backdrop: moving up by 60 cuts 60 units
                // from the top and, as the canvas is 280 high, 20 from the bottom.
                canvas.Translate(0, -60);
                Ground(canvas, season, 640, 360);
            }));
        // The size shrinks both the canvas and, inside Memory, the drawing, so the two must get
        // the same value. The cast drops fractions: a wide thumb is 518 by 291, from 291.2, and a
        // tall one 280 by 420.
        foreach (var memory in memories)
            foreach (var (name, size) in new[] { ("Full", 1f), ("Thumb", 0.35f) })
                drawn.Add(() => add($"{Folder}CollectionCG/Event_{memory.Id}_{name}", (int)((memory.IsTall ? 800 : 1480) * size),
                    (int)((memory.IsTall ? 1200 : 832) * size), canvas => Memory(canvas, memory, size)));
        // Page gets no language, so both names receive the same picture; the two files exist for
        // the sake of their names.
        foreach (var page in pages)
            foreach (var language in new[] { "Kr", "Jp" })
                drawn.Add(() => add($"{Folder}Guide/Event_{page.Id}_{language}", 960, 540, canvas => Page(canvas, page)));
    }

    /// <summary>
    /// Adds to the same list as Add: the cards, the table, stall and bucket, the fortunes and the
    /// two extra banners of event 809.
    /// </summary>
    private static void AddDraws(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        foreach (var (id, thing, color) in cards)
            drawn.Add(() => add($"{Folder}Card/Card_{id}", 400, 580, canvas => Card(canvas, thing, color)));
        drawn.Add(() => add($"{Folder}Card/Card_809_Back", 400, 580, canvas =>
        {
            canvas.Shape("R 6 6 388 568 34", Palette.Plum, 10, 8);
            canvas.Shape("R 34 34 332 512 22", Palette.Plum.Lit(0.25), 0, 4);
            // At 180 units from 110, 200 the glyph is centred on 200, 290, the middle of the 400
            // by 580 card.
            Icons.Glyph(canvas, "glyph.Moon", 110, 200, 180, Palette.Sun);
        }));
        drawn.Add(() => add($"{Folder}Event_809_Table", 1160, 724, StallPictures.Table));
        drawn.Add(() => add($"{Folder}Event_809_Stall", 1044, 720, StallPictures.Stall));
        drawn.Add(() => add($"{Folder}Event_809_Bucket", 512, 512, canvas =>
        {
            canvas.Shape("M120 60 L392 60 L420 160 L420 380 L392 470 L120 470 L92 380 L92 160Z", Palette.Coral, 10, 14);
            canvas.Shape("O 256 60 22 14", Palette.Ink, 4, 0);
            canvas.Write("福", 256 - 74, 320, 170, Palette.White, outline: 8, outlineColor: Palette.Coral.Line());
        }));
        // The file name takes the row's place in the table, so Fortune_0 is the worst and
        // Fortune_5 the best. A row put in between renumbers those after it.
        foreach (var (index, (kr, jp, color)) in fortunes.Index())
            foreach (var (language, word) in new[] { ("Kr", kr), ("Jp", jp) })
                drawn.Add(() => add($"{Folder}Fortune/Fortune_{index}_{language}", 480, 640, canvas => Fortune(canvas, word, color)));
        // Both banners keep the colour of season 809 and replace only its sign; the words come
        // from here and not from the season's titles.
        foreach (var (name, sign, kr, jp) in new[] { ("Cards", "Moon", "소원 카드", "願いカード"), ("Fortunes", "Star", "새해 운세", "新年のおみくじ") })
            foreach (var (language, word) in new[] { ("Kr", kr), ("Jp", jp) })
                drawn.Add(() => add($"{Folder}Event_809_{name}_{language}", 1000, 360, canvas =>
                    Title(canvas, seasons.First(static season => season.Id == 809) with { Sign = sign }, word)));
    }

    private static void Card(SKCanvas canvas, string thing, SKColor color)
    {
        canvas.Shape("R 6 6 388 568 34", color, 10, 8);
        canvas.Shape("R 34 34 332 512 22", Palette.Paper, 0, 4);
        canvas.Fill("O 200 280 130 130", color.Lit(0.6));
        // With a size of 220 the thing is centred on 90 + 110, 170 + 110, which is the middle of
        // the circle at 200, 280.
        canvas.Translate(90, 170);
        Pictures.Thing(canvas, thing, color, 220);
    }

    private static void Fortune(SKCanvas canvas, string word, SKColor color)
    {
        canvas.Shape("R 8 8 464 624 12", Palette.Paper, 8, 5);
        canvas.Fill("R 40 40 400 250 10", color);
        // The width of 360 from x = 60 ends at 420, so the word keeps 20 units free on either side
        // within the coloured panel, which runs from 40 to 440.
        canvas.Write(word, 60, 215, 150, Palette.White, outline: 8, outlineColor: color.Line(), width: 360);
    }

    /// <summary>
    /// Below the boats' race, 34 units wide and seen from above: the water, the buoys between the tiles, and a pier in the middle.
    /// </summary>
    private static void Water(SKCanvas canvas, string scene, int seed)
    {
        // Half the width and half the height of the water, then the radii of the ring of buoys,
        // all in board units and not pixels.
        const float Wide = 17, High = 11.6f, RingX = 8.4f, RingY = 4.9f;
        var isNight = scene.EndsWith("Night", StringComparison.Ordinal);
        var color = isNight ? Palette.Navy.Mix(Palette.Teal, 0.25) : Palette.Teal.Lit(0.3);
        var wood = SKColor.Parse("B98357").Mix(color, isNight ? 0.3 : 0.1);
        canvas.Clear(color.Shade());
        // One unit is 48 pixels: 34 units make the canvas width of 1632, and 23.2 make 1113.6,
        // which the height of 1114 covers. After the shift below, 0, 0 is the middle of the board
        // and all later coordinates count from there.
        canvas.Scale(48);
        canvas.Translate(Wide, High);
        var random = new Random(seed);
        // The water is shallow around the pier.
        foreach (var share in new[] { 1.5f, 1.25f, 0.72f })
            canvas.Fill(Format($"O 0 0 {RingX * share} {RingY * share}"), color.Lit(0.3).Alpha(0.2));
        for (var i = 0; i < 260; i++)
        {
            // Doubling and taking 1 off spreads the values from -1 to 1, so ripples fall on the
            // whole board. Three numbers are drawn per ripple in a fixed order; another call to
            // random in this loop would move the ripples that follow.
            var (x, y, size) = ((random.NextSingle() * 2 - 1) * Wide, (random.NextSingle() * 2 - 1) * High, 0.18f + random.NextSingle() * 0.3f);
            // Two joined curves, the first bending up and the second down, make a small wave twice
            // as long as size. At night every fourth one takes the colour of the lights.
            canvas.Stroke(Format($"M{x} {y} q{size * 0.5f} {-size * 0.36f} {size} 0 q{size * 0.5f} {size * 0.36f} {size} 0"),
                (isNight && i % 4 == 0 ? Palette.Sun : Palette.White).Alpha(isNight ? 0.3 : 0.45), 0.05f);
        }
        for (var i = 0; i < 96; i++)
        {
            // The steps are equal in angle, 3.75 degrees, not in distance: buoys stand about 0.32
            // apart at the left and right ends and about 0.55 apart at the top and bottom.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 96);
            // The shadow goes first and slightly lower, so the buoy covers most of it. The number
            // format rounds to three places, which also keeps a cosine that is nearly zero, as at
            // i = 24, from being written with an exponent.
            canvas.Fill(Format($"O {cos * RingX:0.###} {sin * RingY + 0.05f:0.###} 0.13 0.13"), Palette.Ink.Alpha(0.3));
            canvas.Fill(Format($"O {cos * RingX:0.###} {sin * RingY:0.###} 0.11 0.11"), i % 4 == 0 ? Palette.Coral : Palette.White.Mix(color, 0.15));
        }
        Pier(canvas, "R -5.9 -0.55 11.8 1.1 0.2 O 0 0 2 1.7", wood);
        // People that wait beside the way stand on a raft.
        if (!isNight)
            foreach (var (x, y) in new[] { (-1.6f, -5.2f), (2f, 3.4f) })
                Pier(canvas, Format($"O {x} {y} 0.85 0.7"), wood);
    }

    /// <summary>
    /// Paints wood seen from above in layers, from the shadow up to the planks. The shape must lie
    /// within about 6 units of the middle sideways and 7 up or down, since the plank lines reach no
    /// further.
    /// </summary>
    private static void Pier(SKCanvas canvas, string shape, SKColor wood)
    {
        // One path serves the shadow, the side, the top and the clip, and is disposed when the
        // method ends.
        using var path = Shapes.Path(shape);
        canvas.Save();
        canvas.Translate(0.12f, 0.3f);
        canvas.Fill(path, Palette.Ink.Alpha(0.3));
        // Moves add up: after 0.12, 0.3 for the shadow this leaves 0, 0.16, so the darker side
        // shows straight below the top and gives the wood its thickness.
        canvas.Translate(-0.12f, -0.14f);
        canvas.Fill(path, wood.Shade());
        canvas.Restore();
        canvas.Fill(path, wood);
        canvas.Save();
        // Cuts the long plank lines to the outline. The clip has to be undone by the Restore
        // below, or whatever is drawn next, such as a raft elsewhere, would be cut to this shape
        // too.
        canvas.ClipPath(path, SKClipOperation.Intersect, true);
        for (var x = -6f; x < 6.2f; x += 0.42f)
            canvas.Stroke(Format($"M{x} -7 L{x} 7"), wood.Shade(), 0.035f);
        canvas.Restore();
    }

    /// <summary>
    /// Takes a FormattableString so that the numbers are still unformatted on arrival. The
    /// invariant culture writes a point for decimals on every machine; a local comma would change
    /// the path text.
    /// </summary>
    private static string Format(FormattableString text) => text.ToString(System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>The event's place, with lights that drift over it.</summary>
    private static void Ground(SKCanvas canvas, Season season, float width, float height)
    {
        // Keeps any change that Scene makes to the canvas away from the lights and from what
        // callers paint afterwards.
        canvas.Save();
        Pictures.Scene(canvas, season.Scene, width);
        canvas.Restore();
        var random = new Random(season.Id);
        for (var i = 0; i < 40; i++)
        {
            // The lights stay in the upper three quarters. Places follow the width and height, but
            // size runs from 5 to 21 whatever the canvas, so lights look relatively larger on a
            // small picture. The wide faint circle below is the glow, the small one its core.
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
        // The text may run from 270, right of the sign, to 900, which stays inside the slanted
        // right edge of the plate even at its lower end of 920.
        canvas.Write(title, 270, 236, 140, Palette.White, outline: 12, outlineColor: season.Color.Line(), width: 630);
    }

    private static void Cover(SKCanvas canvas, Season season, string title, float width, float height)
    {
        Ground(canvas, season, width, height);
        // The group is laid out for a frame of 1600 by 900 and brought to this size. Place counts
        // the middle in half units, hence the doubling: a Middle of 800 on a 640 wide canvas gives
        // 640, which stands for 320. Students come after Ground so that they hide the lights
        // behind them.
        foreach (var who in RecruitPictures.Group(season.Students))
            Pictures.Place(canvas, who.Student, who.Mood, who.Middle * 2 * width / 1600, height, 256, who.Height,
                who.Scale * height / 900);
        if (title == "")
            return;
        // From here on the layout is 640 wide, whatever the real width. This must follow the
        // students, who are already placed in real units.
        canvas.Scale(width / 640);
        canvas.Fill("M0 268 L350 268 L316 340 L0 340Z", season.Color.Shade().Alpha(0.94));
        canvas.Fill("M360 268 L374 268 L340 340 L326 340Z", Palette.Sun);
        canvas.Write(title, 26, 322, 46, Palette.White, width: 280);
    }

    private static void Memory(SKCanvas canvas, (int Id, string Scene, string[] Students, bool IsTall) memory, float size)
    {
        canvas.Scale(size);
        var (width, height) = memory.IsTall ? (800, 1200) : (1480, 832);
        // Borrows a season for its id and colour, so memories of any event share one seed and one
        // tint for their lights.
        var season = seasons[0] with { Scene = memory.Scene };
        canvas.Save();
        // A tall picture shows the middle of its place.
        canvas.Translate(memory.IsTall ? -667 : 0, 0);
        Ground(canvas, season, memory.IsTall ? 2134 : 1480, height);
        canvas.Restore();
        // Middles are in half units: a lone student gets the full width and so stands in the
        // centre, while two get 0.68 and 1.32 of it, which means 34 and 66 percent across. A third
        // would land at 98 percent. The id picks the first mood and neighbours alternate, so two
        // students never share one.
        for (var i = 0; i < memory.Students.Length; i++)
            Pictures.Place(canvas, Pictures.Who(memory.Students[i]), Mood.All[(memory.Id + i) % 2],
                memory.Students.Length == 1 ? width : width * (0.68f + 0.64f * i), height, 256, 318, height / (memory.IsTall ? 800f : 640f));
    }

    private static void Page(SKCanvas canvas, (int Id, string Scene, string Student, string[] Things) page)
    {
        canvas.Save();
        Pictures.Scene(canvas, page.Scene, 960);
        canvas.Restore();
        // 1440 in half units is 720, three quarters across, which leaves the left side to the
        // things.
        Pictures.Place(canvas, Pictures.Who(page.Student), Mood.All[1], 1440, 540, 256, 300, 0.98f);
        for (var i = 0; i < page.Things.Length; i++)
        {
            canvas.Save();
            // Things start at 60, 230 and 400, with every second one 40 lower. A fourth would
            // start at 570 and its disc would reach 720, the student's middle. Save and Restore in
            // each round keep the moves from adding up.
            canvas.Translate(60 + i * 170, 190 + i % 2 * 40);
            canvas.Shape("O 72 72 78 78", Palette.Paper, 6, 6);
            Pictures.Thing(canvas, page.Things[i], Palette.Coral, 144);
            canvas.Restore();
        }
    }
}
