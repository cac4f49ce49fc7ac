/*
 * Lays out a flooded quay and writes the clips that make its loose things rock. Build sets floors
 * and fixed things, then repeats a group of lighthouse, boats, lamp post and flotsam for each z in
 * Lights. Moved decides whether a loose thing floats or lies still, and gathers key tracks in a
 * list that Build joins into one clip at the end. Beams writes the turning light as scene text; it
 * reads the same Lights, so beams and lighthouses stay together while both keep x at -7.2.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The harbour at spring tide: one wades over the quay, boats ride higher than its edge, and what the town has lost swims past. Small
/// lighthouses turn their beams over all of it.
/// </summary>
internal static class FloodedQuay
{
    /// <summary>Where the quay ends under the water.</summary>
    private const float Left = -5.3f, Right = 5.4f;

    /// <summary>Of the lamp in a lighthouse.</summary>
    private const float Lamp = 2.2f;

    private const string Beam = "Effect/Sprite/Disc";

    public static readonly string[] Needs = [Beam];

    private static readonly SKColor stone = SKColor.Parse("D3DCDD"), wet = SKColor.Parse("8FA3AE"), foam = SKColor.Parse("CDEDEB"),
        rope = SKColor.Parse("E6D3B0"), wood = SKColor.Parse("B4764A");

    /// <summary>One beside the place where the diver comes up.</summary>
    private static IEnumerable<float> Lights => Stages.Every(22, -11, 60).Select(static place => place.Z);

    public static void Build(Ground ground)
    {
        ground.Floor("Flood", Left, Stages.Start, Right, Stages.End);
        ground.Floor("Water", -20, Stages.Start, Left, Stages.End, -0.05f);
        ground.Floor("Water", Right, Stages.Start, 20, Stages.End, -0.05f);
        // Four large floors close the sea around the inner strips: two sides over the full length
        // and two ends between them. As they are separate, they can have Floor's coarse squares
        // while the near water keeps its fine ones.
        ground.Floor("Water", -150, -170, -20, 220, -0.05f);
        ground.Floor("Water", 20, -170, 150, 220, -0.05f);
        ground.Floor("Water", -20, -170, 20, Stages.Start, -0.05f);
        ground.Floor("Water", -20, Stages.End, 20, 220, -0.05f);
        var m = ground.Things;
        Stages.Bay(m);
        Places.Row(ground.Far, -34, Stages.Start, Stages.End, 2, 2);
        // Its edge, which the waves wash over here and there.
        foreach (var (z, i) in Stages.Every(2, Stages.Start))
            foreach (var x in new[] { Left - 0.1f, Right + 0.15f })
                if ((i * 3 + (x > 0 ? 1 : 0)) % 7 != 2)
                    m.Block(x, -0.5f, z + 1, 0.46f, 0.6f, 1.94f, stone, wet, 0.05f);
        // One entry for each thing that floats. Its count also makes the next thing's name unique
        // and shifts its rhythm, so Moved must add exactly one entry for each name it uses.
        var clips = new List<string>();
        foreach (var light in Lights)
        {
            Lighthouse(m.At(-7.2f, -0.05f, light));
            foreach (var (along, turn) in new[] { (5.6f, 6f), (15.4f, -174f) })
                Boat(ground, clips, light + along, turn);
            LampPost(m.At(-4.75f, 0, light + 10.5f));
            Moved(ground, clips, "Umbrella", new(-6.3f, -0.04f, light + 10.2f), 20, 0.5f, Umbrella);
            Moved(ground, clips, "Crate", new(-7.6f, -0.2f, light + 11), 35, 0.4f, static place => Places.Prop(place, "Cover_Crates"));
            Moved(ground, clips, "Keg", new(6.3f, -0.12f, light + 3), 30, 0.6f, Keg);
            Moved(ground, clips, "Keg", new(-6.1f, -0.12f, light + 2.4f), -50, 0.5f, Keg);
            Moved(ground, clips, "Umbrella", new(6.6f, -0.04f, light + 12.5f), 70, 0.6f, Umbrella);
        }
        foreach (var (z, i) in Stages.Every(3.7f, Stages.Start))
            Bollard(m.At(i % 2 == 0 ? Left + 0.45f : Right - 0.4f, 0, z));
        ground.Clips.Add("Idle 6 loop = " + string.Join(" + ", clips));
    }

    /// <summary>It rides on the water; far from the fight it lies still.</summary>
    private static void Moved(Ground ground, List<string> clips, string kind, Vector3 at, float turn, float much, Action<Mason> build)
    {
        // A lighthouse at 11 has its boats at 16.6 and 26.4, where they float; one at 33 has them
        // at 38.6 and 48.4, where they join the fixed things and get no clip.
        if (at.Z is < -2 or > 32)
        {
            build(ground.Things.At(at.X, at.Y, at.Z, turn));
            return;
        }
        var name = kind + clips.Count;
        ground.Moving(name, at, turn, build);
        const int steps = 12;
        var (rocks, lifts) = (new List<string>(), new List<string>());
        // Thirteen keys, half a second apart, take way up by exactly 1, so the loop closes as long
        // as Wave repeats after 1. The count shifts each thing by 0.17, and the lift runs 0.2
        // ahead of the rocking.
        for (var i = 0; i <= steps; i++)
        {
            var way = i / (float)steps + clips.Count * 0.17f;
            var (time, rock, lift) = (i * 6f / steps, Poses.Wave(way) * 9 * much, Poses.Wave(way + 0.2f) * 0.09f * much);
            // Keys hold the whole angle and place, with turn and at included. They are parted by
            // commas, so a culture with a decimal comma would break the list.
            rocks.Add(string.Create(CultureInfo.InvariantCulture, $"{time:0.##}:{rock * 0.5f:0.##}/{turn:0.##}/{rock:0.##}"));
            lifts.Add(string.Create(CultureInfo.InvariantCulture, $"{time:0.##}:{at.X:0.##}/{at.Y + lift:0.###}/{at.Z:0.##}"));
        }
        clips.Add($"key({name}.angles,{string.Join(',', rocks)}) + key({name}.position,{string.Join(',', lifts)})");
    }

    private static void Boat(Ground ground, List<string> clips, float z, float turn)
    {
        Moved(ground, clips, "Boat", new(-7.2f, 0.02f, z), turn, 0.45f, static place => Places.Prop(place, "Prop_Boat"));
        // Its ropes go down to the quay.
        foreach (var s in new[] { -1, 1 })
        {
            Vector3 ring = new(Left + 0.45f, 0.3f, z + s * 2.1f), bow = new(-6.7f, 0.62f, z + s * 1.4f);
            Bollard(ground.Things.At(ring.X, 0, ring.Z));
            ground.Things.Bent([ring, (ring + bow) / 2 - new Vector3(0, 0.16f, 0), bow], 0.035f, rope, 6);
        }
    }

    private static void Bollard(Mason m)
    {
        Ring(m, 0.24f);
        m.Rod(new(0, -0.1f, 0), new(0, 0.32f, 0), 0.13f, Palette.Navy, 10, 0.15f);
        m.Ball(0, 0.34f, 0, 0.2f, 0.08f, 0.2f, Palette.Navy, 10, 4);
    }

    /// <summary>The water's edge around whatever stands in it.</summary>
    private static void Ring(Mason m, float radius)
    {
        // Sixteen flat strips form a circle. Each is 0.42 of the radius wide where about 0.39
        // would just close it, so neighbours overlap a little. Numbers 3, 8 and 13 are left out,
        // which breaks the foam.
        for (var i = 0; i < 16; i++)
            if (i % 5 != 3)
                m.At(0, 0.014f, 0, i * 22.5f).Floor(0, 0, radius, radius * 0.42f, 0.05f, foam);
    }

    private static void Lighthouse(Mason m)
    {
        m.Prism(1.35f, 0.42f, 10, stone, wet, 0.08f);
        // Each drum's upper radius is the next one's lower radius, from 0.68 down to 0.44, so the
        // tower tapers without steps.
        for (var i = 0; i < 4; i++)
            m.Rod(new(0, 0.4f + i * 0.36f, 0), new(0, 0.76f + i * 0.36f, 0), 0.68f - i * 0.06f, i % 2 == 0 ? Palette.Coral : Palette.White,
                18, 0.62f - i * 0.06f);
        m.Rod(new(0, 1.84f, 0), new(0, 1.92f, 0), 0.62f, Palette.Navy, 18);
        m.Rod(new(0, 1.92f, 0), new(0, Lamp + 0.14f, 0), 0.32f, Places.Lamp, 12);
        m.Rod(new(0, Lamp + 0.14f, 0), new(0, Lamp + 0.5f, 0), 0.48f, Palette.Coral, 16, 0.05f);
        m.Block(0.6f, 0.4f, 0, 0.12f, 0.62f, 0.36f, Palette.Navy);
        foreach (var z in new[] { -1.1f, 1.1f })
            m.Ball(1.1f, 0.05f, z, 0.5f, 0.3f, 0.42f, wet, 8, 5);
    }

    private static void LampPost(Mason m)
    {
        Ring(m, 0.2f);
        Places.Prop(m.At(0, -0.3f, 0), "Prop_Lamp");
    }

    private static void Keg(Mason m)
    {
        // Moved back by 0.42, half its length, the keg turns about its middle. With its axis at
        // 0.16 and a widest radius of 0.36, it reaches 0.2 below its own zero.
        var lying = m.At(0, 0.16f, -0.42f).Tipped(90);
        lying.Turned([(0, 0.001f), (0, 0.28f), (0.2f, 0.35f), (0.28f, 0.36f), (0.56f, 0.36f), (0.64f, 0.35f), (0.84f, 0.28f),
            (0.84f, 0.001f)], 14, static r => r switch
            {
                2 or 4 => Palette.Slate,
                0 or 6 => wood.Lit(0.25),
                _ => wood,
            });
    }

    /// <summary>Somebody's, upside down.</summary>
    private static void Umbrella(Mason m)
    {
        for (var i = 0; i < 8; i++)
        {
            // A corner of the eight-sided canopy; number 8 falls on number 0 again and closes it.
            Vector3 P(int at, float radius, float y) =>
                new(MathF.Sin(at * MathF.Tau / 8) * radius, y, MathF.Cos(at * MathF.Tau / 8) * radius);
            var color = i % 2 == 0 ? Palette.Sun : Palette.White;
            m.Slab(color, P(i + 1, 0.62f, 0.3f), P(i, 0.62f, 0.3f), P(i, 0.34f, 0.06f), P(i + 1, 0.34f, 0.06f));
            m.Slab(color, P(i + 1, 0.34f, 0.06f), P(i, 0.34f, 0.06f), P(i, 0.01f, 0), P(i + 1, 0.01f, 0));
        }
        m.Bent([new(0, 0, 0), new(0, 0.72f, 0), new(0.06f, 0.84f, 0), new(0.17f, 0.82f, 0), new(0.19f, 0.72f, 0)], 0.03f, Palette.Cocoa, 6);
    }

    /// <summary>The beams as part of a scene: light that passes over the water.</summary>
    public static string Beams()
    {
        var text = new StringBuilder("  node Beams\n    clips  PlayOnCreate=true IsUnscaled=false\n      Turn 9 loop = ");
        text.AppendJoin(" + ", Lights.Select(static (_, i) => $"key(Beam{i}.angles,0:0/{i * 70}/0,9:0/{i * 70 + 360}/0)")).Append('\n');
        // The sprites are laid flat and moved out by half their length, 7.5 of 15 and 6 of 12, so
        // both begin at the lighthouse and turn about it. The spaces left in each line put the
        // nodes below Beams.
        foreach (var (i, z) in Lights.Index())
            text.Append(CultureInfo.InvariantCulture, $"""
                    node Beam{i}  at=-7.2,0.06,{z:0.##}
                      node Ray  at=0,0,7.5 angles=90,0,0
                        + SpriteRenderer  Texture={Beam} Size=3.4x15 Color=FFF0B48C
                      node Core  at=0,0.01,6 angles=90,0,0
                        + SpriteRenderer  Texture={Beam} Size=1.7x12 Color=FFF8DC80

                """);
        return text.ToString();
    }
}
