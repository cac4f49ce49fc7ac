/*
 * Paints two backdrops, a road at night and a railway at dusk, on a canvas laid out as 1920 by
 * 1080. The table ofChases pairs a name with the method that paints it. Either painter fetches its
 * light from Of, lays down sky and hills and then works towards the viewer, since later shapes
 * cover earlier ones. Depth is plain arithmetic: edges run to a vanishing point, near (960, 672)
 * for the road and (880, 706) for the rails. Carriage repeats the second point in its own numbers,
 * so the two have to move together.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Where chases lead: out of town, over its roofs and along what no train uses any more.</summary>
public static partial class Scenery
{
    private static readonly (string Name, Action<SKCanvas> Draw)[] ofChases = [("Overpass", Overpass), ("Railway", Railway)];

    /// <summary>A road on pillars at night, with the town's lights left and right below.</summary>
    private static void Overpass(SKCanvas canvas)
    {
        var light = Of(Hour.Night);
        Sky(canvas, light, Hour.Night, 63, 640);
        Hills(canvas, 650, 150, C("8DB8C4").At(light, 0.45), 21);
        Terrace(canvas, -40, 1960, 730, 120, light, 0.4, 91, true);
        Terrace(canvas, -60, 760, 850, 170, light, 0.2, 92, true);
        Terrace(canvas, 1180, 1980, 850, 170, light, 0.2, 93, true);
        Terrace(canvas, -60, 560, 1000, 190, light, 0.06, 94, true);
        Terrace(canvas, 1400, 1980, 1000, 190, light, 0.06, 95, true);

        var concrete = C("C9CDD3").At(light);
        Poly(canvas, concrete.Shade().Shade(), -20, 1100, -20, 1010, 892, 678, 1028, 678, 1940, 1010, 1940, 1100);
        Poly(canvas, C("A9B4BE").At(light), 90, 1100, 892, 680, 1028, 680, 1830, 1100);
        for (var i = 0; i < 7; i++)
        {
            // A dash fills the first half of a geometric step, so dashes and gaps shrink alike
            // towards the horizon. For i = 0 the scale goes from 1 to 0.775, from y = 1092 up to
            // about 997; the next dash begins at scale 0.6, y = 924.
            float near = MathF.Pow(0.6f, i), far = MathF.Pow(0.6f, i + 0.5f);
            foreach (var lane in new[] { -270f, 270f })
                Poly(canvas, Palette.White.At(light).Alpha(0.85), 960 + (lane - 15) * near, 672 + 420 * near, 960 + (lane + 15) * near,
                    672 + 420 * near, 960 + (lane + 15) * far, 672 + 420 * far, 960 + (lane - 15) * far, 672 + 420 * far);
        }
        foreach (var side in new[] { -1, 1 })
        {
            // The wall beside the road, its upper edge, and the lamps on it, nearer ones last.
            Poly(canvas, concrete, 960 + side * 980, 1110, 960 + side * 980, 900, 960 + side * 74, 652, 960 + side * 68, 682);
            Poly(canvas, concrete.Lit(0.25), 960 + side * 980, 900, 960 + side * 980, 872, 960 + side * 74, 648, 960 + side * 74, 654);
            for (var i = 4; i >= 0; i--)
            {
                // One scale sizes the whole lamp and slides its foot along the wall's upper edge:
                // 64 + 916 is the same 980 at which the wall ends. The nearest lamp has near =
                // 0.86, so on the right it stands at x = 1812 with its foot at y = 844, and its
                // arm reaches 129 back over the road.
                var near = 0.86f * MathF.Pow(0.56f, i);
                float x = 960 + side * (64 + 916 * near), foot = 650 + 226 * near, top = foot - 560 * near, arm = x - side * 150 * near;
                canvas.Stroke(FormattableString.Invariant($"M{x} {foot} L{x} {top + 40 * near} C{x} {top} {x} {top} {arm} {top}"),
                    Palette.Navy.At(light), 15 * near);
                Glow(canvas, arm, top + 14 * near, 190 * near, C("FFE9A8"), 0.4);
                Widgets.Box(canvas, arm - 44 * near, top - 6 * near, 88 * near, 24 * near, 10 * near, C("FFF0B8"));
            }
        }
        // Where the road leads is told above it.
        var sign = C("2E8C93").At(light, 0.05);
        // The frame comes before the signs, because its crossbar at y = 470 has to vanish behind
        // them; they span 428 to 520.
        canvas.Stroke("M752 700 L752 470 L1168 470 L1168 700", Palette.Slate.At(light), 11);
        canvas.Shape("M786 428 L946 428 L946 520 L786 520Z", sign, 5, 5);
        canvas.Shape("M974 428 L1134 428 L1134 520 L974 520Z", sign, 5, 5);
        canvas.Stroke("M866 504 L866 446 M844 468 L866 446 L888 468", Palette.White, 9);
        canvas.Stroke("M1034 504 L1034 478 C1034 462 1044 460 1078 460 M1060 442 L1080 460 L1060 480", Palette.White, 9);
    }

    /// <summary>Rails between weeds in the evening, a signal that stays up, and a carriage that has stopped for good.</summary>
    private static void Railway(SKCanvas canvas)
    {
        var light = Of(Hour.Dusk);
        Sky(canvas, light, Hour.Dusk, 71, 660);
        Hills(canvas, 660, 190, C("8DB8C4").At(light, 0.45), 31);
        Terrace(canvas, 120, 700, 690, 80, light, 0.42, 96, true);
        Hills(canvas, 710, 110, C("8CC596").At(light, 0.2), 33);
        // One seeded generator serves trees, weeds and bushes in turn. One draw more or fewer at
        // any point shifts whatever is placed after it.
        var random = new Random(29);
        // Without 4 and 5 the row stays open between about x = 647 and 1156, around the point at
        // 880 where the rails meet.
        for (var i = 0; i < 11; i++)
            if (i is not (4 or 5))
                Tree(canvas, 40 + i * 186 + random.Next(50), 742 + random.Next(20), 0.6f + random.NextSingle() * 0.3f, C("74B384"), light);
        using (var meadow = Shapes.Path("M0 738 C600 708 1300 708 1920 744 L1920 1080 L0 1080Z"))
            canvas.Fill(meadow, Shapes.Gradient(new(0, 720), new(0, 1080), C("B9CF8F").At(light), C("79A877").At(light)));

        // All lines meet at the end of the track.
        const float x = 880, y = 706;
        Poly(canvas, C("B9A88E").At(light), x - 10, y, x + 10, y, x + 760, 1100, x - 560, 1100);
        for (var i = 12; i >= 0; i--)
        {
            // A sleeper takes up the scale from near down to 0.9 of it, and the next starts at
            // 0.78, so bare ground shows between them. The nearest lies between y = 1086 and 1048,
            // the farthest begins at about 725.
            float near = MathF.Pow(0.78f, i), far = near * 0.9f;
            Poly(canvas, C("8A5F49").At(light), x - 450 * near, y + 380 * near, x + 620 * near, y + 380 * near, x + 620 * far,
                y + 380 * far, x - 450 * far, y + 380 * far);
        }
        foreach (var rail in new[] { -300f, 450f })
        {
            // Both shapes share their left edge, but the dark one is wider at the right, 36
            // against 14. What the light one leaves uncovered becomes the rail's shaded side, so
            // the dark one has to come first.
            Poly(canvas, Palette.Slate.At(light).Shade(), x - 2, y, x + 3, y, x + rail + 36, 1100, x + rail - 18, 1100);
            Poly(canvas, C("E8D6C4").At(light), x - 1, y, x + 1, y, x + rail + 14, 1100, x + rail - 18, 1100);
        }
        Carriage(canvas, light);
        canvas.Stroke("M470 960 L470 470", Palette.Slate.At(light), 16);
        canvas.Shape("M462 486 L640 436 L648 470 L470 522Z", Palette.Coral.At(light), 5, 5);
        canvas.Stroke("M590 452 L598 484", Palette.White.At(light), 14);
        canvas.Shape("M440 540 L500 540 L500 606 L440 606Z", Palette.Navy.At(light), 5, 5);
        Glow(canvas, 470, 573, 70, Palette.Sun, 0.5);
        Oval(canvas, 470, 573, 17, 17, Palette.Sun);
        for (var i = 0; i < 70; i++)
        {
            float left = random.NextSingle() * 1920, foot = 800 + random.NextSingle() * 280;
            canvas.Stroke(FormattableString.Invariant($"M{left - 10} {foot - 20} L{left} {foot} L{left + 8} {foot - 26}"),
                C("5E9F72").At(light).Alpha(0.8), 4.4f);
        }
        Bush(canvas, 130, 1100, 1.5f, C("66A878"), Palette.Sun, light, random);
        Bush(canvas, 1800, 1104, 1.5f, C("66A878"), Palette.White, light, random);
    }

    /// <summary>It stands on a track beside the other one, so its edges run to the same point.</summary>
    private static void Carriage(SKCanvas canvas, Light light)
    {
        var (wall, trim) = (C("2E8C93").At(light), C("F4EBDD").At(light));
        // Band divides by distance: x = 880 + 980 / d and y = 706 + height / d, so a larger d lies
        // farther off and nearer the vanishing point. The wall from 2.8 to 0.9 begins at x = 1230
        // and ends at 1969, past the right edge. Distances must stay above zero.
        Band(2.9f, 0.9f, 214, 330, C("B9A88E").At(light));
        Band(2.9f, 0.9f, 252, 262, Palette.Slate.At(light));
        // The wheels' lowest point, 212 + 44 = 256, falls inside the rail's band of 252 to 262 at
        // whatever distance. The wall, painted later, hides their upper part.
        foreach (var at in new[] { 2.5f, 2.25f, 1.2f, 1.06f })
        {
            var (x, size) = (880 + 980 / at, 44 / at);
            Oval(canvas, x, 706 + 212 / at, size, size, Palette.Ink.At(light));
            Oval(canvas, x, 706 + 212 / at, size * 0.55f, size * 0.55f, Palette.Slate.At(light));
        }
        // A slightly larger band in the line colour stays visible as a rim around the wall; the
        // roof gets its outline the same way.
        Band(2.82f, 0.9f, -254, 204, wall.Line());
        Band(2.8f, 0.9f, -250, 198, wall);
        Band(2.8f, 0.9f, 150, 198, wall.Shade());
        Band(2.8f, 0.9f, 22, 54, trim);
        Band(2.86f, 0.9f, -312, -232, C("B4574F").At(light).Line());
        Band(2.85f, 0.9f, -306, -238, C("B4574F").At(light));
        for (var i = 0; i < 7; i++)
        {
            // Windows step 0.26 nearer and are 0.18 long, which leaves 0.08 of wall between them.
            // The last runs from 1.12 to 0.94, still short of the wall's end at 0.9.
            var far = 2.68f - i * 0.26f;
            Band(far, far - 0.18f, -172, -14, trim);
            Band(far - 0.02f, far - 0.16f, -160, -26, i == 4 ? C("FFE08A") : C("7FB4C6").At(light));
        }

        // From one distance to another, between two heights as they are where the picture ends.
        void Band(float far, float near, float top, float bottom, SKColor color) => Poly(canvas, color, 880 + 980 / far, 706 + top / far,
            880 + 980 / near, 706 + top / near, 880 + 980 / near, 706 + bottom / near, 880 + 980 / far, 706 + bottom / far);
    }
}
