/*
 * Builds the battle grounds and writes each as scene texts, one for every hour at which it is
 * shown, and for grounds that are not towers also one for the rhythm game. All pairs a name with a
 * build method; Write runs it on a new Ground, stores the parts once, and lets Scene wrap them in
 * the light, fog, weather and camera limits of an Hour. Scenes lists the same paths through
 * HoursOf, so both must agree. The build methods pace things along the way with Every and model
 * them with small helpers such as Bed or Stall. The list of colours is shared by all grounds of a
 * run.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The grounds on which battles are fought, as scenes: "Scenes/Stage_Street" by day, "Scenes/Evening/Stage_Street" at dusk. The way
/// runs along +z, and the battle's camera looks at it from the right and above. So nothing higher than a bench stands between
/// x = 4 and 10, and what gives a place its face stands to the left.
/// </summary>
public static class Stages
{
    /// <summary>A team comes from -12 and has won at 56; a camera sees 15 metres more.</summary>
    internal const float Start = -30, End = 76;

    /// <summary>
    /// With -30 and 76 these are 23 and 106. The camera's area sits at Middle and reaches Length /
    /// 2 = 53 both ways, so it ends exactly where the ground does.
    /// </summary>
    private const float Middle = (Start + End) / 2, Length = End - Start;

    /// <summary>
    /// Parse throws on text that is no colour. For the static fields below that would happen while
    /// the type is initialised, and so stop every use of it.
    /// </summary>
    private static SKColor C(string text) => SKColor.Parse(text);

    private static readonly SKColor stone = C("EADFCC"), curb = C("CDBFA8"), line = C("F4F4EE"), leaf = C("7CC48A"), hedge = C("6FB47E"),
        blossom = C("F3AEB9");

    /// <summary>`Seen` is half the width on both sides of the way that a camera may show.</summary>
    public static readonly (string Name, Action<Ground> Build, float Seen)[] All = [("Stage_Street", Street, 17),
        ("Stage_Harbour", Harbour, 17), ("Stage_Ebb", Ebb.Build, 17), ("Stage_Park", Park, 17),
        // The later regions' own, each in a file of its own.
        ("Stage_Fog", FogGround.Build, 17), ("Stage_Below", BelowGround.Build, 17), ("Stage_Wind", WindGround.Build, 17),
        ("Stage_TowerStairs", TowerStairs.Build, 17), ("Stage_TowerClock", TowerClock.Build, 17), ("Stage_TowerRopes", TowerRopes.Build, 17),
        ("Stage_TowerGears", TowerGears.Build, 17), ("Stage_TowerBelfry", TowerBelfry.Build, 17),
        // Where bosses are at home.
        ("Stage_BellLoft", BellLoft.Build, 17),
        ("Stage_Market", LanternMarket.Build, 17),
        ("Stage_Flood", FloodedQuay.Build, 17),
    ];

    /// <summary>
    /// Compares the bare name exactly, without the folder of an hour; HasScene is for whole paths.
    /// </summary>
    public static bool Has(string name) => All.Any(stage => stage.Name == name);

    /// <summary>Whether a ground is built at that hour: "Night/Stage_Ebb".</summary>
    public static bool HasScene(string path) => Scenes.Contains(path);

    /// <summary>Each ground at each of its hours, as the tables name it.</summary>
    public static IEnumerable<string> Scenes => All.SelectMany(static stage => HoursOf(stage.Name).Select(hour => hour.Folder + stage.Name));

    /// <summary>
    /// Folder goes before the ground's name in the output path, so two hours of one ground need
    /// different folders or they would write to the same path. As a record it is compared by value,
    /// which WeatherOf, NeedsOf and Scene rely on: an hour that matched festival, song or flood in
    /// every value would be taken for it. Fog distances apply unless a `with` replaces them.
    /// </summary>
    private sealed record Hour(string Folder, string Sky, Vector3 Sun, string SunColor, string Shade, string Above, string Beside,
        string Below, string Fog, string Air = "473820", int FogFrom = 75, int FogTo = 210)
    {
        /// <summary>
        /// The hours derived from night keep its sky and therefore have lamps, and Folder alone
        /// takes dark out again. The foggy hour has the sky "Day" and gets its lamps through
        /// IsFoggy.
        /// </summary>
        public bool HasLamps => (Sky == "Night" || IsFoggy) && Folder != "Dark/";

        /// <summary>
        /// Also chooses the fog's own parts in WeatherOf and their needs in NeedsOf. It is false
        /// unless an hour sets it.
        /// </summary>
        public bool IsFoggy { get; init; }
    }

    /// <summary>
    /// Day must stay first and evening second: foggy is derived from the first, and the towers take
    /// the second by its index. Static fields are set in the order of the text, so this array has
    /// to stand above foggy, and night above the hours made from it.
    /// </summary>
    private static readonly Hour[] hours =
    [
        new("", "Day", new(0.12f, 0.8f, -0.58f), "FFFBF0", "C0B8CF", "F4F8FF", "FFFFFF", "FFF6EC", "CFE6F0"),
        new("Evening/", "Evening", new(0.25f, 0.5f, -0.62f), "FFE2BC", "BDA9CB", "F2E6FF", "FFF0F2", "FFE6DC", "F3C3B4"),
    ];

    /// <summary>For what the stories tell of the streets.</summary>
    private static readonly Hour night = new("Night/", "Night", new(0.25f, 0.6f, -0.6f), "BCB9E8", "8E88CA", "B8BCE8", "BEB0DA", "C79A96",
        "5C5A98", Air: "0A0E24");

    /// <summary>All lamps and windows are out; only the moon shines.</summary>
    private static readonly Hour dark = night with
    {
        Folder = "Dark/",
        SunColor = "AEB1E6",
        Shade = "6C6AB2",
        Above = "9AA0D8",
        Beside = "9694CC",
        Below = "8C8AB8",
    };

    /// <summary>The park on the one night of the year on which a hundred lanterns hang in it.</summary>
    private static readonly Hour festival = night with { Folder = "Festival/" };

    /// <summary>Late, so that lanterns and notes shine.</summary>
    private static readonly Hour song = night with
    {
        Folder = "Song/",
        SunColor = "B6ACE0",
        Shade = "5A5698",
        Above = "747ABC",
        Beside = "8C80BC",
        Below = "A08098",
    };

    /// <summary>Where fog is sold: the farther houses are only guessed.</summary>
    private static readonly Hour foggy = hours[0] with
    {
        SunColor = "DCE4EE",
        Shade = "A8B0C4",
        Above = "E2EAF2",
        Fog = "D5DEE4",
        FogFrom = 32,
        FogTo = 92,
        IsFoggy = true,
    };

    /// <summary>The sun has just gone, and the first lights are lit.</summary>
    private static readonly Hour nightfall = night with
    {
        Folder = "",
        SunColor = "E2D2E8",
        Shade = "7F7ABC",
        Above = "BDB8EA",
        Beside = "CDBCE0",
        Below = "CFAEA8",
        Fog = "7873B4",
        FogFrom = 60,
        FogTo = 118,
    };

    /// <summary>So many lanterns warm the night.</summary>
    private static readonly Hour market = night with
    {
        Folder = "",
        SunColor = "B8A9DC",
        Shade = "7069B0",
        Above = "7678BC",
        Beside = "A886B4",
        Below = "C88C78",
    };

    /// <summary>In the town below: what light there is has come down through the sea.</summary>
    private static readonly Hour sunken = night with
    {
        Folder = "",
        SunColor = "9AD8DC",
        Shade = "4E8CA4",
        Above = "8CCAD6",
        Beside = "7CB4C4",
        Below = "B8A88C",
        Fog = "2F7F92",
        FogFrom = 24,
        FogTo = 110,
    };

    /// <summary>Between two showers, when the sea comes in.</summary>
    private static readonly Hour flood = night with
    {
        Folder = "",
        SunColor = "E4E8E4",
        Shade = "7C8CBC",
        Above = "C0D2E6",
        Beside = "C6D0DC",
        Below = "A8BCC0",
        Fog = "7C9CB4",
        FogFrom = 50,
        FogTo = 130,
    };

    /// <summary>
    /// Stage_Street, for example, yields "", "Evening/", "Night/" and "Dark/", which become four
    /// scenes. A name without an arm of its own gets day and evening. The hours with an empty
    /// folder, such as market or flood, take the place of the day, so they must not be joined with
    /// hours[0].
    /// </summary>
    private static IEnumerable<Hour> HoursOf(string name) => name switch
    {
        "Stage_Park" => hours.Append(festival),
        "Stage_Street" => [.. hours, night, dark],
        "Stage_Ebb" or "Stage_Wind" => hours.Append(night),
        "Stage_BellLoft" => [nightfall],
        "Stage_Market" => [market],
        "Stage_Harbour" => hours.Append(night),
        "Stage_Flood" => [flood],
        "Stage_Fog" => [foggy],
        "Stage_Below" => [sunken],
        // The sun has been setting there for a month.
        _ when IsTower(name) => [hours[1]],
        _ => hours,
    };

    /// <summary>
    /// Decides by the prefix alone, so a new ground whose name starts this way is given one evening
    /// scene and a motion.
    /// </summary>
    private static bool IsTower(string name) => name.StartsWith("Stage_Tower", StringComparison.Ordinal);

    /// <summary>What goes on turning there, while somebody fights.</summary>
    private static TowerMotion? MotionOf(string name)
    {
        // Null tells Write that the ground stands still and takes the usual path with several
        // hours.
        if (!IsTower(name))
            return null;
        var motion = new TowerMotion();
        // Each tower adds its own movements to the motion passed to it. A tower name without an
        // arm here falls through to the belfry's, so a new tower needs a line of its own.
        Action<TowerMotion> move = name switch
        {
            "Stage_TowerStairs" => TowerStairs.Move,
            "Stage_TowerClock" => TowerClock.Move,
            "Stage_TowerRopes" => TowerRopes.Move,
            "Stage_TowerGears" => TowerGears.Move,
            _ => TowerBelfry.Move,
        };
        move(motion);
        return motion;
    }

    public static void Write(Output output, List<SKColor> colors)
    {
        foreach (var (name, build, seen) in All)
        {
            // A new Ground for every entry keeps the parts of one from leaking into the next,
            // while the list of colours goes on through all of them.
            var ground = new Ground(colors);
            build(ground);
            // Starts empty and is handed to ground.Write to collect what the parts refer to. It
            // must be complete before Scene reads it, because Scene looks in it for the water's
            // material.
            var needs = new List<string>();
            var parts = ground.Write(output, name, needs);
            if (MotionOf(name) is TowerMotion motion)
            {
                // Except leaves out what is already listed, and ToArray finishes that comparison
                // before AddRange changes the list it compares with.
                needs.AddRange(motion.Needs.Except(needs).ToArray());
                // The evening is named directly here, so this must stay the same hour that HoursOf
                // gives for towers, or Scenes would list a path that is not written. The motion's
                // text is joined to the end of the scene.
                output.Text($"Scenes/{hours[1].Folder}{name}", "ui", Scene(name, parts, needs, seen, hours[1]) + motion,
                    [.. needs, "Sky/Evening", "Render/Battle", $"Effect/Ground/{AirOf(name)}_Data"]);
                // Towers end here: they get neither lamp lights nor a scene for the rhythm game.
                continue;
            }
            // A copy, so that what the lights need is added to it alone and the hours without
            // lamps don't depend on it.
            var lit = needs.ToList();
            var lights = ground.WriteLights(output, name, lit);
            // Parts and lights are made once and used again for each hour; only the surroundings
            // differ. Text and needs are chosen by the same HasLamps, so a scene that contains the
            // lights also lists what they refer to.
            foreach (var hour in HoursOf(name))
                output.Text($"Scenes/{hour.Folder}{name}", "ui", Scene(name, parts, needs, seen, hour) + (hour.HasLamps ? lights : ""),
                    [.. hour.HasLamps ? lit : needs, "Sky/" + hour.Sky, "Render/Battle", $"Effect/Ground/{AirOf(name)}_Data", .. NeedsOf(hour)]);
            // Songs are sung where fights are fought, on the evening of a feast.
            output.Text("Minigame/Rhythm/" + name, "ui", Scene(name, parts, needs, seen, song) + lights + RhythmFigures.Crowd()
                + (name == "Stage_Park" ? RhythmFigures.KingsVisit : ""),
                [.. lit, "Sky/" + song.Sky, "Render/Battle", $"Effect/Ground/{AirOf(name)}_Data", .. Lanterns.Needs,
                    .. RhythmFigures.CrowdNeeds]);
        }
        // Both files are shared by many scenes and depend on no ground, so they are written once,
        // after the loop.
        Lanterns.WriteMaterial(output);
        output.Text("Render/Battle", "data",
            """{ "kind": "RenderPipelineConfigData", "name": "Battle", "setShadowDistance": true, "shadowDistance": 56 }""");
    }

    /// <summary>What drifts through the air there.</summary>
    private static string AirOf(string name) => name is "Stage_Harbour" or "Stage_Ebb" or "Stage_Fog" or "Stage_Below" or "Stage_Flood" ? "Spray" : "Petals";

    /// <summary>What hangs or shines in the air at that hour, as part of a scene.</summary>
    private static string WeatherOf(Hour hour) => hour switch
    {
        _ when hour == festival || hour == song => Lanterns.Write(),
        _ when hour == flood => FloodedQuay.Beams(),
        { IsFoggy: true } => FogGround.Air(Middle),
        _ => "",
    };

    /// <summary>
    /// Must follow WeatherOf: whatever a scene gets there has to be listed here. The song is the
    /// exception, since Write adds the lanterns' needs to its scenes itself.
    /// </summary>
    private static string[] NeedsOf(Hour hour) => hour switch
    {
        _ when hour == festival => Lanterns.Needs,
        _ when hour == flood => FloodedQuay.Needs,
        { IsFoggy: true } => FogGround.Needs,
        _ => [],
    };

    /// <summary>
    /// The text ends with the weather and has no line break of its own after it. Write joins
    /// lights, motion or figures directly to it, so a weather text has to be empty or end with a
    /// line break, as that of Lanterns.Write does.
    /// </summary>
    private static string Scene(string name, string parts, List<string> needs, float seen, Hour hour)
    {
        var air = AirOf(name);
        // Sun points from the ground towards the sun, and the light travels the other way.
        var way = -hour.Sun;
        // Turns the direction into pitch and yaw in degrees. By day (0.12, 0.8, -0.58) becomes
        // about 53.5 downward and -11.7 around. Only ratios go into Atan2, so the vector needs no
        // length of 1. The invariant culture keeps a decimal comma from being read as the comma
        // between the angles.
        var angles = string.Create(CultureInfo.InvariantCulture,
            $"{-MathF.Atan2(way.Y, MathF.Sqrt(way.X * way.X + way.Z * way.Z)) * 180 / MathF.PI:0.##},{MathF.Atan2(way.X, way.Z) * 180 / MathF.PI:0.##},0");
        var colors = $"useEnvColors envSkyColor={hour.Above} envEquatorColor={hour.Beside} envGroundColor={hour.Below}";
        var fog = $"useShadowColor shadowColor={hour.Shade} changeFog fogColor={hour.Fog} fogStartDistance={hour.FogFrom} fogEndDistance={hour.FogTo}";
        // Depth in the tree is given by indentation. Inserted text of several lines is not
        // indented again, so parts and weather must bring their own spaces, as "  node Lanterns"
        // does with two. The drift of the water is added only if the ground has that material.
        return $"""
            node {name}
              node Ground
            {parts.TrimEnd()}
              node Sun  tag=MainLight angles={angles}
                + Light  Color={hour.SunColor} Air={hour.Air}
              # Figures are lit from the side, wherever the sun stands; songs are seen across the way.
              node Lamp  angles=36,{(hour == song ? -40 : 56)},0
                + CharacterLight
              node Air
                + SceneLightingLoader  useSkybox skyboxMaterial=@Sky/{hour.Sky} {colors} {fog}
                + RenderConfigLoader  pipelineConfigData=Render/Battle
              node Petals  at=0,7,{Middle.ToString(CultureInfo.InvariantCulture)}
                + ParticleEffect  Data=Effect/Ground/{air}_Data
                {(needs.Contains("Ground/Water_Material") ? "+ WaterDrift  Water=@Ground/Water_Material" : "")}
              node Timelines  at=0,0,-4
                + EngageTimelineHandler
                + VictoryTimelineHandler
              node Areas
                + RenderingAreaController
                node Area  at=0,0,{Middle.ToString(CultureInfo.InvariantCulture)}
                  + CameraConstraintArea  left={seen} right={seen} forward={Length / 2} backward={Length / 2}
            {WeatherOf(hour)}
            """;
    }

    /// <summary>
    /// Yields places from `from` up to but not including `to`, numbered from 0, so Every(2, Start)
    /// gives 53 of them, from -30 to 74. The step must be greater than zero, or the loop would not
    /// end. Callers use the number to vary colour, angle and offset in a way that is the same on
    /// each run.
    /// </summary>
    internal static IEnumerable<(float Z, int Number)> Every(float step, float from = Start + 2, float to = End)
    {
        var number = 0;
        for (var z = from; z < to; z += step)
            yield return (z, number++);
    }

    /// <summary>A low box of green with flowers on it.</summary>
    private static void Bed(Mason m, float x, float z, float length, SKColor flowers)
    {
        // z is the middle of the box and length its size along the way.
        m.Block(x, 0, z, 0.7f, 0.24f, length, C("D9C6AC"), C("C9B498"), 0.04f);
        // One bush for every 0.34 begun: a length of 3.2 gives 9.4 and so ten bushes.
        for (var i = 0; i < length / 0.34f; i++)
        {
            var at = z - length / 2 + 0.2f + i * 0.34f;
            // Even and odd bushes stand 0.08 to either side of the middle, in a zigzag.
            m.Ball(x + (i % 2 - 0.5f) * 0.16f, 0.3f, at, 0.25f, 0.2f, 0.22f, i % 2 == 0 ? hedge : leaf, 7, 5);
            // i * 7 % 5 runs through 0, 2, 4, 1, 3, which puts neighbouring flowers at -0.18, 0,
            // 0.18, -0.09 and 0.09 instead of in a line.
            m.Ball(x + (i * 7 % 5 - 2) * 0.09f, 0.49f, at + 0.08f, 0.065f, 0.055f, 0.065f, i % 3 == 0 ? Palette.White : flowers, 6, 4);
        }
    }

    /// <summary>Fallen leaves of blossoms, fewer the farther from the middle.</summary>
    private static void Petals(Mason m, float x, float y, float z, float radius, int count, int seed)
    {
        for (var i = 0; i < count; i++)
        {
            // The distance grows evenly with the chance, not with its square root, so the inner
            // rings get as many leaves as the larger outer ones and look denser. The last argument
            // differs for distance, direction and turn, to draw each separately.
            var far = radius * Surfaces.Chance(i, seed, 1);
            var (sin, cos) = MathF.SinCos(Surfaces.Chance(i, seed, 2) * MathF.Tau);
            // Five heights 0.001 apart keep most overlapping leaves out of one plane, where they
            // would flicker.
            m.At(x + sin * far, y, z + cos * far, Surfaces.Chance(i, seed, 3) * 180)
                .Floor(0, 0.001f * (i % 5), 0, 0.1f, 0.055f, i % 3 == 0 ? blossom.Lit(0.45) : blossom.Lit(0.15));
        }
    }

    private static void Bollard(Mason m, float x, float z)
    {
        m.Rod(new(x, 0, z), new(x, 0.52f, z), 0.075f, Palette.Navy, 9);
        // The band is slightly thicker than the post, 0.082 against 0.075, so it shows around it.
        m.Rod(new(x, 0.4f, z), new(x, 0.46f, z), 0.082f, Palette.Sun, 9);
        m.Ball(x, 0.53f, z, 0.085f, 0.05f, 0.085f, Palette.Navy, 9, 4);
    }

    private static void Parasol(Mason m, float x, float z, SKColor color)
    {
        // More than the shade: a foot, a round table at 0.5, the pole through it, and two stools
        // 0.72 before and behind.
        m.Rod(new(x, 0, z), new(x, 0.5f, z), 0.04f, Palette.Cocoa, 6);
        m.Rod(new(x, 0.5f, z), new(x, 0.55f, z), 0.46f, Palette.White, 14);
        m.Rod(new(x, 0.5f, z), new(x, 1.75f, z), 0.03f, Palette.White, 6);
        for (var i = 0; i < 8; i++)
        {
            // Gives a corner on a circle around the pole, an eighth of a turn for each step. For
            // the last panel i + 1 is 8, a full turn, which closes the roof at corner 0.
            Vector3 P(int at, float radius, float y) =>
                new(x + MathF.Sin(at * MathF.Tau / 8) * radius, y, z + MathF.Cos(at * MathF.Tau / 8) * radius);
            m.Slab(i % 2 == 0 ? color : Palette.White, P(i, 1, 1.56f), P(i + 1, 1, 1.56f), P(i + 1, 0.04f, 1.92f), P(i, 0.04f, 1.92f));
        }
        foreach (var s in new[] { -1, 1 })
            m.Rod(new(x, 0, z + s * 0.72f), new(x, 0.32f, z + s * 0.72f), 0.17f, color.Lit(0.2), 10);
    }

    private static void Stall(Mason m, SKColor color, int seed)
    {
        m.Block(0, 0, 0, 0.8f, 0.62f, 1.9f, C("CF9A68"), C("B98256"), 0.04f);
        for (var i = 0; i < 4; i++)
        {
            // Four crates lie 0.47 apart and are 0.42 long, which leaves gaps between them. In
            // each, n % 3 gives the place across and the whole-number division n / 3 the row, so
            // six fruits lie three by two.
            m.Block(0.05f, 0.6f, -0.7f + i * 0.47f, 0.7f, 0.08f, 0.42f, C("E8C79A"), C("D3A973"), 0.02f);
            for (var n = 0; n < 6; n++)
                m.Ball(-0.14f + n % 3 * 0.19f, 0.72f, -0.79f + i * 0.47f + n / 3 * 0.18f, 0.085f, 0.08f, 0.085f,
                    ((i + seed) % 4) switch { 0 => Palette.Coral, 1 => Palette.Sun, 2 => leaf, _ => C("F39A4A") }, 7, 5);
        }
        foreach (var z in new[] { -0.9f, 0.9f })
            m.Rod(new(-0.34f, 0, z), new(-0.34f, 1.75f, z), 0.035f, Palette.White, 6);
        // Six stripes of 0.32 reach from -0.96 to 0.96 and slope from 1.86 at the back to 1.5 in
        // front. Only the back has posts, which leaves the counter open to the way.
        for (var i = 0; i < 6; i++)
            m.Slab(i % 2 == 0 ? color : Palette.White, new(-0.42f, 1.86f, -0.96f + i * 0.32f), new(0.56f, 1.5f, -0.96f + i * 0.32f),
                new(0.56f, 1.5f, -0.64f + i * 0.32f), new(-0.42f, 1.86f, -0.64f + i * 0.32f));
    }

    /// <summary>What lies so far away that only a camera near the ground sees it.</summary>
    internal static void Beyond(Ground ground, string left, string right)
    {
        // Four sheets surround the ground that a stage lays itself between x = -16 and 20. They
        // lie lower, by 0.06 where floors are at 0, so that they don't flicker against its edges.
        // The right one lies at -0.75, the height of the harbour's water, which makes the sea go
        // on without a step.
        ground.Floor(left, -150, -170, -16, 220, -0.06f);
        ground.Floor(right, 20, -170, 150, 220, -0.75f);
        ground.Floor(left, -16, -170, 20, Start, -0.06f);
        ground.Floor(left, -16, End, 20, 220, -0.06f);
    }

    /// <summary>
    /// What closes the view of cameras that stand low: houses across the lawn and at both ends. The battle's own camera looks over them.
    /// </summary>
    private static void Horizon(Mason m)
    {
        Places.Row(m, 38, Start, End, 2, 2);
        // The turned Mason makes a row that normally runs along the way stand across it, 14 beyond
        // the end of the ground. The opposite angle at the other end turns that row to face back.
        Places.Row(m.At(0, 0, Start - 14, -90), 0, -24, 24, 1, 3);
        Places.Row(m.At(0, 0, End + 14, 90), 0, -24, 24, 3, 3);
        // The remainder spreads the trees over x = 27 to 31 in the order 0, 2, 4, 1, 3, so that
        // they don't form a line.
        foreach (var (z, i) in Every(5.5f))
            Places.Tree(m.At(27 + i * 37 % 5, 0, z, i * 50, 1.5f + i % 3 * 0.3f), i % 5 == 2 ? blossom : leaf);
    }

    /// <summary>The town's other shore, its lighthouse and its ships; storehouses at both ends of the quay.</summary>
    internal static void Bay(Mason m)
    {
        Places.Row(m.At(-8, 0, Start - 14, -90), 0, -16, 14, 1, 3);
        Places.Row(m.At(-8, 0, End + 14, 90), 0, -14, 16, 3, 3);
        // The shore reaches from -1 up to 1. The trees on it start at 0.9, a little inside the
        // ground, so that no gap shows under them.
        m.Block(64, -1, Middle, 26, 2, 250, C("A9CFA0"), stone);
        Places.Row(m, 58, Start - 50, End + 50, 5, 2);
        foreach (var (z, i) in Every(9, Start - 40, End + 40))
            Places.Tree(m.At(66 + i * 37 % 5, 0.9f, z, i * 50, 2.6f + i % 3 * 0.5f), i % 5 == 2 ? blossom : leaf);
        foreach (var (z, i) in Every(27, Start - 6))
            Places.Prop(m.At(30 + i % 2 * 9, -0.8f, z, 20 - i * 50 % 40, 2.2f), "Prop_Boat");
        // One lighthouse beyond each end of the way, at z = -56 and 98.
        foreach (var z in new[] { Start - 26, End + 22 })
        {
            // Stripes of red and white on a rock, and the lamp's room.
            m.At(30, -1.2f, z).Prism(5, 1.6f, 11, stone, curb, 0.3f);
            // Six pieces of 1.5 rise from 0.3 to 9.3. Each narrows by 0.13, and the next begins
            // with just that radius, so the tower tapers without steps. A change of height has to
            // be carried on to the fixed heights of the lamp's room below.
            for (var i = 0; i < 6; i++)
                m.Rod(new(30, 0.3f + i * 1.5f, z), new(30, 1.8f + i * 1.5f, z), 1.7f - i * 0.13f, i % 2 == 0 ? Palette.White : Palette.Coral, 16,
                    1.57f - i * 0.13f);
            m.Rod(new(30, 9.3f, z), new(30, 9.5f, z), 1.4f, Palette.Navy, 16);
            m.Rod(new(30, 9.5f, z), new(30, 10.8f, z), 0.7f, Places.Lamp, 12);
            m.Rod(new(30, 10.8f, z), new(30, 11.9f, z), 1.05f, Palette.Coral, 16, 0.05f);
        }
    }

    /// <summary>Squares to hop through, and a sun: somebody has drawn on the ground with chalk.</summary>
    private static void Chalk(Mason m, SKColor color)
    {
        // Draws at height 0 of the given Mason; the caller lifts the whole picture just above the
        // road.
        void Line(float x, float z, float width, float depth) => m.Floor(x, 0, z, width, depth, color);
        for (var i = 0; i < 6; i++)
        {
            // Every third field is a double one: half its width is 0.5 instead of 0.26, and a line
            // down the middle parts it in two.
            var half = i % 3 == 2 ? 0.5f : 0.26f;
            foreach (var s in new[] { -1, 1 })
            {
                Line(s * half, i * 0.52f, 0.045f, 0.52f);
                // The lines across lie half a field before and behind its middle, so neighbouring
                // fields meet on the same line.
                Line(0, (i + s * 0.5f) * 0.52f, half * 2, 0.045f);
            }
            if (i % 3 == 2)
                Line(0, i * 0.52f, 0.045f, 0.52f);
        }
        for (var i = 0; i < 10; i++)
        {
            var turn = i * 36;
            var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
            // Ten strokes 36 degrees apart. The inner ones are turned by a further 90, so they lie
            // along the circle and form the disc's rim; the outer ones point away from it as rays.
            m.At(1.5f + sin * 0.3f, 0, 1.2f + cos * 0.3f, turn + 90).Floor(0, 0, 0, 0.05f, 0.19f, color);
            m.At(1.5f + sin * 0.52f, 0, 1.2f + cos * 0.52f, turn).Floor(0, 0, 0, 0.05f, 0.2f, color);
        }
    }

    internal static void Street(Ground ground)
    {
        var m = ground.Things;
        // The road lies at 0 and the paving at 0.12. The gap between them, from 4.3 to 4.55 on
        // both sides, is closed by the kerb below.
        ground.Floor("Road", -4.3f, Start, 4.3f, End);
        ground.Floor("Paving", -16, Start, -4.55f, End, 0.12f);
        ground.Floor("Paving", 4.55f, Start, 7.6f, End, 0.12f);
        ground.Floor("Grass", 7.6f, Start, 20, End, 0.1f);
        Beyond(ground, "Grass", "Grass");
        Horizon(m);
        foreach (var (z, i) in Every(17, -7))
            Chalk(m.At(1.3f - i % 2 * 1.6f, 0.013f, z, 82 + i * 7),
                (i % 3) switch { 0 => C("F6E3A1"), 1 => C("F3C3CE"), _ => C("BFE3EA") });
        // Kerbstones 0.26 wide around x = 4.43 cover the gap from 4.3 to 4.56 and rise to 0.13,
        // just above the paving. Their length of 1.96 in steps of 2 leaves a joint.
        foreach (var s in new[] { -1, 1 })
            foreach (var (z, _) in Every(2, Start))
                m.Block(s * 4.43f, -0.05f, z + 1, 0.26f, 0.18f, 1.96f, stone, curb, 0.03f);
        // What is painted on the road.
        foreach (var (z, _) in Every(3.2f))
            m.Floor(0, 0.012f, z, 0.15f, 1.5f, line);
        foreach (var s in new[] { -1, 1 })
            m.Floor(s * 3.95f, 0.012f, Middle, 0.1f, Length, line);
        // A lane for bicycles, whose arrows point the way.
        foreach (var (z, i) in Every(3, Start))
        {
            // The lane lies at 0.006, below the white paint, so that arrows, edge lines and
            // crossings stay visible on it.
            m.Floor(-3.3f, 0.006f, z + 1.5f, 1.2f, 3, C("A3B6B4"));
            if (i % 3 != 1)
                continue;
            // One piece in three carries an arrow: a shaft, and two strokes turned 38 degrees to
            // opposite sides as its head.
            m.Floor(-3.3f, 0.01f, z + 1.2f, 0.11f, 1.1f, line);
            foreach (var s in new[] { -1, 1 })
                m.At(-3.3f + s * 0.15f, 0.012f, z + 1.55f, s * -38).Floor(0, 0, 0, 0.11f, 0.55f, line);
        }
        foreach (var (z, i) in Every(4.1f))
            Petals(m, -2.6f + i * 5 % 7 * 0.85f, 0.02f, z, 1.7f, 9, i);
        foreach (var (z, _) in Every(18, -12))
        {
            // Eight bars 0.94 apart reach from -3.3 to 3.28. At 0.016 they lie above the other
            // lines of the road, which they cross.
            for (var i = 0; i < 8; i++)
                m.Floor(-3.3f + i * 0.94f, 0.016f, z, 0.5f, 2.2f, line);
            // The stop line covers x = -3.85 to -0.25, the left half of the road only.
            m.Floor(-2.05f, 0.014f, z - 2.1f, 3.6f, 0.26f, line);
        }
        foreach (var (z, i) in Every(13, -4))
        {
            // The covers change sides, between x = 1.9 and -1.7. Their discs get smaller and
            // higher by 0.003 each, so every lower one shows as a ring.
            var x = 1.9f - i % 2 * 3.6f;
            m.Disc(x, 0.011f, z, 0.38f, C("6C7689"));
            m.Disc(x, 0.014f, z, 0.34f, C("8F99AB"));
            m.Disc(x, 0.017f, z, 0.24f, C("7E889B"));
            for (var bar = -1; bar <= 1; bar++)
                m.Floor(x, 0.02f, z + bar * 0.11f, 0.3f, 0.04f, C("6C7689"));
        }
        // Shops to the left, and what stands before them.
        Places.Row(m, -9.9f, Start, End, 4, 2);
        Places.Row(m, -17.5f, Start, End, 1, 3);
        foreach (var (z, i) in Every(9.6f))
        {
            Places.Prop(m.At(-4.95f, 0.12f, z), "Prop_Lamp");
            // Tree pits lie half a step, 4.8, from the lamps, so lamps and trees take turns. If
            // the step of 9.6 changes, this has to change too.
            m.Block(-5.1f, 0.12f, z + 4.8f, 1, 0.1f, 1, curb, curb, 0.03f);
            Places.Tree(m.At(-5.1f, 0.14f, z + 4.8f, i * 70, 0.95f), i % 2 == 0 ? blossom : leaf);
            // Petals only under the blossoming trees, which are the even ones. The 50 added to the
            // seed keeps it apart from the seeds 0 to 25 of the petals on the road, so no pattern
            // is repeated.
            if (i % 2 == 0)
                Petals(m, -4.4f, 0.135f, z + 4.8f, 1.9f, 34, i + 50);
        }
        foreach (var (z, i) in Every(7.4f, Start + 4))
            switch (i % 5)
            {
                case 0: Stall(m.At(-6.5f, 0.12f, z), Palette.Coral, i); break;
                case 1: Parasol(m.At(-6.2f, 0.12f, z), 0, 0, Palette.Teal); break;
                case 2: Places.Prop(m.At(-7f, 0.12f, z, 90), "Prop_Vending"); break;
                case 3: Stall(m.At(-6.5f, 0.12f, z), Palette.Teal, i); break;
                default: Parasol(m.At(-6.2f, 0.12f, z), 0, 0, Palette.Sun); break;
            }
        // To the right a low edge, and a lawn behind it.
        foreach (var (z, i) in Every(5.2f))
        {
            Bollard(m.At(4.95f, 0.12f, z), 0, 0);
            // Places 1, 4, 7 and so on get a bench, the others a flower bed, each between two
            // bollards.
            if (i % 3 == 1)
                Places.Prop(m.At(6.6f, 0.12f, z + 2.4f, -90), "Prop_Bench");
            else
                Bed(m.At(6.9f, 0.12f, z + 2.5f), 0, 0, 3.2f, i % 2 == 0 ? Palette.Rose : Palette.Sun);
        }
        // The trees start at x = 13.4, beyond the strip that the battle's camera needs free;
        // nearer to the way only low bushes follow.
        foreach (var (z, i) in Every(6.4f))
            Places.Tree(m.At(13.4f + i * 37 % 5 * 0.8f, 0.1f, z, i * 50, 0.7f + i % 3 * 0.1f), i % 4 == 2 ? blossom : leaf);
        foreach (var (z, i) in Every(3.7f))
            m.Ball(9.4f + i * 29 % 7 * 0.45f, 0.16f, z, 0.3f, 0.2f, 0.28f, i % 2 == 0 ? hedge : leaf, 8, 5);
    }

    /// <summary>The harbour without what stands on it.</summary>
    internal static void Quay(Ground ground)
    {
        var m = ground.Things;
        // Quay, planks and water adjoin at x = 4.9 and 6.9, at heights 0, 0.05 and -0.75. The
        // stones set below cover both seams and the wall down to the water.
        ground.Floor("Quay", -16, Start, 4.9f, End);
        ground.Floor("Planks", 4.9f, Start, 6.9f, End, 0.05f);
        ground.Floor("Water", 6.9f, Start, 20, End, -0.75f);
        Beyond(ground, "Quay", "Water");
        Bay(m);
        foreach (var (z, _) in Every(3, Start))
        {
            // The wall reaches from -0.9, under the water's surface, up to 0.14, so no gap opens
            // at the waterline.
            m.Block(7.05f, -0.9f, z + 1.5f, 0.42f, 1.04f, 2.97f, Palette.White, stone, 0.05f);
            m.Block(4.86f, -0.05f, z + 1.5f, 0.16f, 0.13f, 2.97f, curb, curb, 0.02f);
        }
        foreach (var (z, i) in Every(4.6f))
        {
            m.Rod(new(6.5f, 0.05f, z), new(6.5f, 0.34f, z), 0.13f, Palette.Navy, 10, 0.15f);
            m.Ball(6.5f, 0.36f, z, 0.2f, 0.08f, 0.2f, Palette.Navy, 10, 4);
            if (i % 2 == 0)
                m.Rod(new(7.27f, -0.35f, z + 1.6f), new(7.27f, -0.25f, z + 1.6f), 0.26f, C("4C5872"), 12);
        }
        // Small ones: the mast of a larger one would stand before the way on which songs are played.
        foreach (var (z, i) in Every(14, Start + 8))
            Places.Prop(m.At(9.1f + i % 2 * 0.8f, -0.9f, z, i % 2 * 8 - 4, 0.66f), "Prop_Boat");
        // The buoys' middles lie 0.09 above the water at -0.75, so each shows a little more than
        // half.
        foreach (var (z, i) in Every(9, Start + 3))
        {
            m.Ball(12.6f + i % 3, -0.66f, z, 0.3f, 0.3f, 0.3f, i % 2 == 0 ? Palette.Coral : Palette.Sun, 10, 6);
            m.Rod(new(12.6f + i % 3, -0.6f, z), new(12.6f + i % 3, -0.1f, z), 0.05f, Palette.White, 6);
        }
        // Painted lanes.
        foreach (var s in new[] { -1, 1 })
            m.Floor(s * 4.2f, 0.012f, Middle, 0.12f, Length, Palette.Sun.Lit(0.15));
        foreach (var (z, i) in Every(17, -8))
            for (var n = 0; n < 6; n++)
                m.Floor(-2.5f + n, 0.014f, z, 0.5f, 0.9f, i % 2 == 0 ? line : Palette.Sun.Lit(0.2));
        foreach (var (z, i) in Every(11, -9))
        {
            // A bay whose corners are painted, a drain, and what the last rain has left.
            foreach (var (x, way) in new[] { (-3.6f, 1), (-0.9f, -1) })
                foreach (var end in new[] { -1, 1 })
                {
                    // `way` points from a corner into the bay and `end` chooses its near or far
                    // side. The two strokes meet at z ± 2.2, and together the four corners mark a
                    // rectangle.
                    m.Floor(x + way * 0.35f, 0.011f, z + end * 2.2f, 0.8f, 0.1f, line);
                    m.Floor(x, 0.011f, z + end * 1.9f, 0.1f, 0.7f, line);
                }
            for (var n = 0; n < 6; n++)
                m.Floor(2.3f + n * 0.13f, 0.011f, z + 3.6f, 0.06f, 0.5f, C("8F8F98"));
            // Three puddles that overlap: offset in depth and radius for each, with the odd ones
            // of the row moved 0.9 to the right.
            foreach (var (x, depth, radius) in new[] { (1.4f, 0f, 0.62f), (2, 0.35f, 0.45f), (0.95f, 0.5f, 0.3f) })
            {
                // The radius is added to the height so that overlapping puddles don't share a
                // plane. For 0.62, 0.45 and 0.3 the rims stay below 0.01, the water lies between
                // 0.0129 and 0.0139, and the gleam above 0.0168, so one puddle's rim never covers
                // another's water.
                m.Disc(x + i % 2 * 0.9f, 0.009f + radius * 0.001f, z + depth, radius + 0.05f, C("9CAFBE"));
                m.Disc(x + i % 2 * 0.9f, 0.012f + radius * 0.003f, z + depth, radius, C("C3D7E0"));
                m.Disc(x + i % 2 * 0.9f - radius * 0.25f, 0.016f + radius * 0.003f, z + depth + radius * 0.25f, radius * 0.4f, C("E4F2F6"));
            }
        }
    }

    internal static void Harbour(Ground ground)
    {
        var m = ground.Things;
        Quay(ground);
        // Store houses, containers and cranes to the left.
        Places.Row(m, -12.4f, Start, End, 2, 2);
        foreach (var (z, i) in Every(10.5f, Start + 5))
        {
            // The angles go through -4, 0 and 4 degrees. Those at 0 are the ones with i % 3 == 1,
            // and they carry a second container at height 2.2.
            Places.Prop(m.At(-7.4f - i % 2 * 0.5f, 0, z, i % 3 * 4 - 4), "Prop_Container");
            if (i % 3 == 1)
                Places.Prop(m.At(-7.5f, 2.2f, z + 0.3f, 3), "Prop_Container");
            // Two stacks of crates and a cone fill the space to the next container.
            for (var n = 0; n < 3; n++)
                Places.Prop(m.At(-5.6f - n % 2 * 0.9f, 0, z + 3.6f + n * 0.8f, n * 31, 0.9f), n == 2 ? "Prop_Cone" : "Cover_Crates");
        }
        foreach (var (z, i) in Every(11, Start + 9))
        {
            Places.Prop(m.At(-5.1f, 0, z), "Prop_Lamp");
            if (i % 2 == 0)
                Parasol(m.At(-6.4f, 0, z + 1.5f), 0, 0, Palette.Sky);
        }
    }

    internal static void Park(Ground ground)
    {
        var m = ground.Things;
        // Lawns and path share the height 0 and meet at x = -3.6 and 3.6, where the row of edge
        // stones covers the seam.
        ground.Floor("Grass", -20, Start, -3.6f, End);
        ground.Floor("Grass", 3.6f, Start, 20, End);
        ground.Floor("Path", -3.6f, Start, 3.6f, End);
        Beyond(ground, "Grass", "Grass");
        Horizon(m);
        // This row runs 12 beyond both ends and crosses the lawn's border at x = -20, which hides
        // it from low cameras.
        foreach (var (z, i) in Every(4.3f, Start - 12, End + 12))
            Places.Tree(m.At(-18.5f - i * 37 % 5, 0, z, i * 50, 2 + i % 3 * 0.35f), i % 6 == 2 ? blossom : leaf);
        foreach (var s in new[] { -1, 1 })
        {
            // The side s goes into Chance too, so the stones of the two edges can be shifted
            // differently.
            foreach (var (z, i) in Every(0.62f, Start))
                m.Block(s * (3.62f + Surfaces.Chance(i, s, 4) * 0.07f), -0.06f, z + 0.31f, 0.3f, 0.16f, 0.56f,
                    i % 3 == 0 ? stone : C("DCD0BC"), curb, 0.05f);
            foreach (var (z, i) in Every(1.45f))
            {
                // The flowers begin at 4.5, outside the path and its edge stones.
                var x = s * (4.5f + Surfaces.Chance(i, s, 5) * 7);
                for (var n = 0; n < 3; n++)
                    m.Ball(x + n * 0.16f, 0.1f, z + n % 2 * 0.17f, 0.065f, 0.06f, 0.065f,
                        (i % 4) switch { 0 => Palette.White, 1 => Palette.Rose, 2 => Palette.Sun, _ => C("B9A4E6") }, 6, 4);
                if (i % 3 == 0)
                    m.Ball(x - 0.5f, 0.1f, z, 0.26f, 0.2f, 0.24f, hedge, 8, 5);
            }
        }
        // A wood to the left, with blossoms at its edge.
        foreach (var (z, i) in Every(2.7f, Start))
        {
            // Blossom is asked first, so place 10, which fits both tests, gets a blossom and not a
            // pine. The odd multipliers and remainders make place, size and kind repeat in
            // different rhythms.
            Places.Prop(m.At(-6.6f - i * 7 % 5 * 0.7f, 0, z, i * 50, 0.95f + i % 4 * 0.14f),
                i % 4 == 2 ? "Prop_Blossom" : i % 3 == 1 ? "Prop_Pine" : "Prop_Tree");
            Places.Prop(m.At(-11.4f - i * 5 % 4 * 1.1f, 0, z + 1.2f, i * 80, 1.3f + i % 3 * 0.2f),
                i % 5 == 1 ? "Prop_Blossom" : i % 2 == 0 ? "Prop_Tree" : "Prop_Pine");
        }
        foreach (var (z, i) in Every(12.5f, Start + 4))
        {
            // One group for each 12.5 of the way: bench, lamp 2 further and bed at 5.4 on the
            // left; on the right a bed, and a bench in every second group only.
            Places.Prop(m.At(-4.5f, 0, z, 90), "Prop_Bench");
            Places.Prop(m.At(-4.5f, 0, z + 2), "Prop_Lamp");
            Bed(m, -4.6f, z + 5.4f, 3.4f, i % 2 == 0 ? Palette.Rose : Palette.Sun);
            Bed(m, 4.9f, z + 1, 3.8f, i % 2 == 0 ? Palette.Sun : Palette.Coral);
            if (i % 2 == 0)
                Places.Prop(m.At(4.7f, 0, z + 5.6f, -90), "Prop_Bench");
        }
        foreach (var (z, i) in Every(3.4f))
            Petals(m, -3 + i * 5 % 7 * 0.9f, 0.02f, z, 1.8f, 12, i);
        // Ponds among the lawns to the right.
        foreach (var (z, i) in Every(26, -16))
        {
            // The rim ends at 0.09 and the water, smaller in radius, at 0.11, so a ring of stone
            // 0.35 wide stays around it.
            m.At(10.6f, -0.05f, z).Prism(3.3f, 0.14f, 22, stone, curb, 0.04f);
            m.At(10.6f, 0.06f, z).Prism(2.95f, 0.05f, 22, C("62BFCC"), C("62BFCC"), 0.005f);
            for (var n = 0; n < 9; n++)
            {
                // A step of 2.4 radians, about 137.5 degrees, spreads the nine leaves around the
                // pond without a regular order, and adding i turns the pattern from pond to pond.
                var (sin, cos) = MathF.SinCos(n * 2.4f + i);
                m.Rod(new(10.6f + sin * 2.1f, 0.09f, z + cos * 2.1f), new(10.6f + sin * 2.1f, 0.125f, z + cos * 2.1f),
                    0.24f + n % 3 * 0.06f, C("7FC795"), 9);
                // Leaves 0, 3 and 6 carry a flower at the same sine and cosine.
                if (n % 3 == 0)
                    m.Ball(10.6f + sin * 2.1f, 0.17f, z + cos * 2.1f, 0.11f, 0.07f, 0.11f, Palette.Rose, 7, 4);
            }
        }
        foreach (var (z, i) in Every(5.1f))
            Places.Tree(m.At(15 + i * 37 % 4 * 0.7f, 0, z, i * 50, 0.7f + i % 3 * 0.08f), i % 3 == 2 ? blossom : leaf);
        // The fountain around which everybody walks.
        m.At(0, 0, 30).Prism(2.5f, 0.36f, 20, stone, curb, 0.06f);
        // The water ends at 0.39, a little above the rim at 0.36, so it can be seen from the side
        // as well.
        m.At(0, 0.3f, 30).Prism(2.15f, 0.09f, 20, C("62BFCC"), C("62BFCC"), 0.01f);
        m.Rod(new(0, 0.3f, 30), new(0, 1.1f, 30), 0.26f, stone, 12, 0.15f);
        // The bowl widens from 0.4 to 0.75 and starts at 1.05, inside the top of the column, so
        // the two join without a gap.
        m.Rod(new(0, 1.05f, 30), new(0, 1.2f, 30), 0.4f, stone, 14, 0.75f);
        m.Ball(0, 1.32f, 30, 0.32f, 0.24f, 0.32f, C("C9F0F4"));
    }
}
