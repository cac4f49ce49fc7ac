/*
 * Yields the interface's sprites: a name, a size, a drawing and, where a part may stretch, four
 * borders. All is an iterator that makes a sprite when the caller asks for the next one and leaves
 * its drawing as a callback for later. The drawings share helpers: Box fills a round rectangle,
 * Edge strokes one, Soft blurs one, and Plate and Knob stack these into raised parts. Nine sets
 * one border on four sides; elsewhere the order is left, bottom, right, top. Corners and ornaments
 * that must keep their shape have to lie within the borders.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The interface's own parts: plates with a coloured outline, a lip below that a press closes, and a slanted glint.</summary>
public static class Widgets
{
    /// <summary>Of buttons and badges, which carry letters.</summary>
    public static readonly (string Name, SKColor Color)[] Plates = [("Sun", Palette.Sun), ("White", Palette.White),
        ("Teal", Palette.Parse("lagoon")), ("Coral", Palette.Parse("reef")), ("Navy", Palette.Navy)];

    public static IEnumerable<Sprite> All()
    {
        foreach (var (name, color) in Plates)
        {
            yield return Button($"Button_{name}", color, false);
            yield return Button($"Button_{name}_Down", color, true);
        }
        // Drawn as pressed, so it has a thin lip and no shadow.
        yield return Button("Button_Off", Palette.Slate.Mix(Palette.Paper, 0.55), true);
        foreach (var (name, color) in new[] { ("White", Palette.White), ("Sun", Palette.Sun), ("Navy", Palette.Navy) })
        {
            yield return Round($"Round_{name}", color, false);
            yield return Round($"Round_{name}_Down", color, true);
        }
        yield return Round("Round_Off", Palette.Slate.Mix(Palette.Paper, 0.55), true);

        // The border of 28 holds the corner, which ends at 2 + 24 = 26, and leaves 96 - 56 = 40 in
        // the middle to stretch.
        yield return Nine("Card", 96, 28, canvas => Box(canvas, 2, 2, 92, 92, 24, Palette.White));
        yield return Nine("Card_Raised", 112, 40, canvas =>
        {
            Soft(canvas, 10, 16, 92, 90, 26, Palette.Ink.Alpha(0.28), 7);
            // Shares the white box's top but is 94 high against 88, so a strip of 6 shows below as
            // a lip.
            Box(canvas, 8, 4, 96, 94, 26, Palette.Slate.Mix(Palette.White, 0.5));
            Box(canvas, 8, 4, 96, 88, 26, Palette.White);
        });
        // Over a picture on a white card: what lies outside its round corners.
        yield return Nine("Card_Corners", 72, 28, canvas =>
        {
            using var inside = Shapes.Path("R 0 0 72 72 22");
            // Clear keeps to the clip, so white falls outside the round rectangle alone and the
            // middle stays transparent.
            canvas.ClipPath(inside, SKClipOperation.Difference, true);
            canvas.Clear(Palette.White);
        });
        yield return Nine("Card_Dark", 96, 28,
            canvas =>
            {
                Box(canvas, 2, 2, 92, 92, 24, Palette.Navy.Alpha(0.94));
                Edge(canvas, 4, 4, 88, 88, 22, Palette.White.Alpha(0.14), 3);
            });
        yield return Nine("Card_Line", 96, 28, canvas => Edge(canvas, 4, 4, 88, 88, 22, Palette.Navy.Alpha(0.5), 4));
        yield return Nine("Card_Glass", 96, 28,
            canvas => { Box(canvas, 2, 2, 92, 92, 24, Palette.White.Alpha(0.72)); Edge(canvas, 4, 4, 88, 88, 22, Palette.White, 3); });
        // Under and over a portrait, whose own corners are as round as these.
        yield return Nine("Card_Student", 120, 40, canvas =>
        {
            Soft(canvas, 10, 16, 100, 98, 30, Palette.Ink.Alpha(0.3), 6);
            Box(canvas, 6, 4, 108, 108, 30, Palette.Ink);
            Box(canvas, 10, 8, 100, 100, 26, Palette.White);
        });
        // A line of 6 centred on 9, 7 covers 6 to 12 across, so its outer edge meets the dark box
        // of Card_Student, which starts at 6, 4. The radius agrees too: 27 + 3 = 30.
        yield return Nine("Card_Student_Edge", 120, 40, canvas => Edge(canvas, 9, 7, 102, 102, 27, Palette.Ink, 6));
        yield return new Sprite("Card_Student_Foot", 120, 76,
            canvas => canvas.Fill("M2 12 L118 0 L118 50 C118 66 108 74 94 74 L26 74 C12 74 2 66 2 50Z", Palette.White), 36, 30, 36, 16);
        // The slanted ends lie in the borders of 50: the left one reaches to 34, and the right one
        // starts at 126, past 160 - 50 = 110.
        yield return new Sprite("Card_Slant", 160, 96, canvas =>
        {
            canvas.Fill("M34 2 L156 2 C159 2 160 4 159 7 L132 89 C131 92 129 94 126 94 L4 94 C1 94 0 92 1 89 L28 7 C29 4 31 2 34 2Z",
                Palette.White);
        }, 50, 10, 50, 10);
        // The radius of 31 is half of 62, so the ends are half circles, and the borders of 31
        // leave 2 to stretch.
        yield return Nine("Pill", 64, 31, canvas => Box(canvas, 1, 1, 62, 62, 31, Palette.White));
        yield return Nine("Square", 16, 5, canvas => canvas.Clear(Palette.White));
        // The box keeps 22 away from the picture's edge, about 2.4 times the blur of 9, so the
        // haze has nearly faded out where the picture ends. Glow keeps a like margin, 26 for 11.
        yield return Nine("Shadow", 96, 40, canvas => Soft(canvas, 22, 22, 52, 52, 16, Palette.Ink.Alpha(0.5), 9));
        yield return Nine("Glow", 120, 52, canvas => Soft(canvas, 26, 26, 68, 68, 28, Palette.White.Alpha(0.85), 11));
        yield return Nine("Select", 112, 40, canvas =>
        {
            canvas.Save();
            // Keeps the glow out of the middle, so that it does not tint what is selected. Restore
            // ends the clip before the rings, which cross its edge.
            using (var inside = Shapes.Path("R 14 14 84 84 24"))
                canvas.ClipPath(inside, SKClipOperation.Difference, true);
            Soft(canvas, 10, 10, 92, 92, 28, Palette.Sun.Alpha(0.9), 6);
            canvas.Restore();
            Edge(canvas, 12, 12, 88, 88, 26, Palette.Sun, 9);
            // White of 3.4 on the same line as Sun of 9 leaves 2.8 of Sun on either side.
            Edge(canvas, 12, 12, 88, 88, 26, Palette.White, 3.4f);
        });
        yield return new Sprite("Fade_Down", 8, 128,
            canvas => canvas.Fill(Shapes.Path("M0 0 L8 0 L8 128 L0 128Z"),
                Shapes.Gradient(new(0, 0), new(0, 128), SKColors.White, SKColors.White.WithAlpha(0))));
        yield return new Sprite("Fade_Side", 128, 8,
            canvas => canvas.Fill(Shapes.Path("M0 0 L128 0 L128 8 L0 8Z"),
                Shapes.Gradient(new(0, 0), new(128, 0), SKColors.White, SKColors.White.WithAlpha(0))));
        yield return new Sprite("Line", 64, 6, canvas => Box(canvas, 0, 1, 64, 4, 2, Palette.Slate.Alpha(0.4)), 4, 2, 4, 2);
        yield return new Sprite("Line_Slant", 128, 24, canvas =>
        {
            // Eight stripes at a step of 16 fill the width of 128, so pieces set side by side
            // carry the rhythm on.
            for (var i = 0; i < 8; i++)
                canvas.Fill($"M{i * 16 + 6} 2 L{i * 16 + 14} 2 L{i * 16 + 8} 22 L{i * 16} 22Z", Palette.White);
        });

        yield return new Sprite("Tab_On", 140, 112, canvas =>
        {
            // Runs from 8 to 110 while the plate over it runs from 4 to 102, so 8 shows below as a
            // lip.
            Box(canvas, 4, 8, 134, 102, 22, Palette.Navy.Line());
            Box(canvas, 4, 4, 134, 98, 22, Palette.Navy);
            canvas.Save();
            // Holds the strip and the slants inside the plate's round corners. They also lie
            // within the borders: the strip ends at 22 of 30, and the slants start at 68, past 140
            // - 76 = 64.
            using (var inside = Shapes.Path("R 4 4 134 98 22"))
                canvas.ClipPath(inside, SKClipOperation.Intersect, true);
            canvas.Fill("M0 0 L22 0 L14 112 L0 112Z", Palette.Sun);
            canvas.Fill("M100 0 L120 0 L88 112 L68 112Z M126 0 L134 0 L102 112 L94 112Z", Palette.White.Alpha(0.07));
            canvas.Restore();
        }, 30, 30, 76, 26);
        yield return new Sprite("Tab_Off", 140, 112,
            canvas => { Box(canvas, 4, 8, 134, 98, 22, Palette.Ink.Alpha(0.16)); Box(canvas, 4, 4, 134, 98, 22, Palette.White); }, 30, 30,
            76, 26);
        yield return new Sprite("Tab_Top_On", 112, 100, canvas =>
        {
            canvas.Fill("M4 100 L4 28 C4 12 14 4 28 4 L84 4 C98 4 108 12 108 28 L108 100Z", Palette.White);
            Box(canvas, 26, 84, 60, 10, 5, Palette.Sun);
        }, 44, 24, 44, 30);
        // Its top is at 14 and that of Tab_Top_On at 4, so the chosen tab stands 10 higher.
        yield return new Sprite("Tab_Top_Off", 112, 100,
            canvas => canvas.Fill("M4 100 L4 38 C4 22 14 14 28 14 L84 14 C98 14 108 22 108 38 L108 100Z",
                Palette.Slate.Mix(Palette.White, 0.55)), 44, 24, 44, 36);

        // The tick sits at the left and the cross of Switch_Off at the right, which leaves the
        // opposite end to Switch_Knob. The knob's picture is as high as the switch and 72 wide, so
        // it has 132 - 72 = 60 to travel.
        yield return new Sprite("Switch_On", 132, 72,
            canvas =>
            {
                Box(canvas, 2, 2, 128, 68, 34, Palette.Teal.Line());
                Box(canvas, 6, 9, 120, 57, 29, Palette.Teal);
                canvas.Stroke("M28 38 L37 47 L54 28", Palette.White, 7);
            });
        yield return new Sprite("Switch_Off", 132, 72,
            canvas =>
            {
                Box(canvas, 2, 2, 128, 68, 34, Palette.Slate.Line());
                Box(canvas, 6, 9, 120, 57, 29, Palette.Slate.Mix(Palette.White, 0.35));
                canvas.Stroke("M82 28 L100 46 M100 28 L82 46", Palette.White, 6);
            });
        yield return new Sprite("Switch_Knob", 72, 72, canvas => Knob(canvas, 36, 35, 29, Palette.White));
        yield return new Sprite("Slider_Knob", 72, 72,
            canvas => { Knob(canvas, 36, 35, 29, Palette.White); canvas.Fill("O 36 35 11 11", Palette.Teal); });
        yield return new Sprite("Check_On", 72, 72,
            canvas => { Plate(canvas, 4, 4, 64, 62, 18, Palette.Teal, 5); canvas.Stroke("M20 34 L32 46 L53 20", Palette.White, 9); });
        yield return new Sprite("Check_Off", 72, 72,
            canvas =>
            {
                Plate(canvas, 4, 4, 64, 62, 18, Palette.White, 5);
                Edge(canvas, 17, 15, 38, 36, 8, Palette.Slate.Alpha(0.35), 4);
            });
        // A wide plate with the box of a check at its left: its words stand beside.
        foreach (var isOn in new[] { true, false })
            yield return new Sprite(isOn ? "Option_On" : "Option_Off", 160, 112, canvas =>
            {
                Box(canvas, 4, 8, 152, 98, 22, Palette.Ink.Alpha(0.16));
                Box(canvas, 4, 4, 152, 98, 22, Palette.White);
                // The box ends at 30 + 62 = 92, inside the left border of 112, so a wider option
                // stretches the empty plate and not the box.
                Plate(canvas, 30, 22, 62, 60, 16, isOn ? Palette.Teal : Palette.White, 5);
                if (isOn)
                    canvas.Stroke("M45 51 L57 63 L77 38", Palette.White, 9);
                else
                    Edge(canvas, 42, 32, 38, 36, 8, Palette.Slate.Alpha(0.35), 4);
            }, 112, 30, 30, 26);
        yield return new Sprite("Choice_On", 72, 72,
            canvas =>
            {
                Knob(canvas, 36, 35, 30, Palette.White);
                canvas.Fill("O 36 35 17 17", Palette.Teal);
                canvas.Fill("O 31 29 5 5", Palette.White.Alpha(0.7));
            });
        yield return new Sprite("Choice_Off", 72, 72,
            canvas => { Knob(canvas, 36, 35, 30, Palette.White); canvas.Stroke("O 36 35 15 15", Palette.Slate.Alpha(0.35), 4); });

        // The inner box sits 6 below the outer one's top but 3 from its sides and foot, which
        // makes the bar look sunk.
        yield return new Sprite("Bar_Back", 64, 36,
            canvas => { Box(canvas, 1, 1, 62, 34, 17, Palette.Ink.Alpha(0.85)); Box(canvas, 4, 7, 56, 25, 13, Palette.Navy); }, 20, 17, 20,
            17);
        // On panels, where a dark bar would look full while it is empty.
        yield return new Sprite("Bar_Track", 64, 36,
            canvas => { Box(canvas, 3, 3, 58, 30, 15, Palette.Slate.Alpha(0.2)); Edge(canvas, 3, 3, 58, 30, 15, Palette.Slate.Alpha(0.55), 3); },
            20, 17, 20, 17);
        // name and color are new in each round, so a drawing keeps its own pair although it runs
        // later.
        foreach (var (name, color) in new[] { ("Sun", Palette.Sun), ("Leaf", Palette.Leaf), ("Coral", Palette.Coral),
            ("Teal", Palette.Teal.Lit(0.2)), ("White", Palette.White), ("Sky", Palette.Sky.Shade()), ("Plum", Palette.Plum.Lit(0.3)) })
            yield return new Sprite($"Bar_{name}", 64, 36,
                canvas =>
                {
                    Box(canvas, 5, 5, 54, 26, 13, color.Shade());
                    Box(canvas, 5, 5, 54, 20, 10, color);
                    Box(canvas, 12, 8, 40, 5, 2.5f, SKColors.White.Alpha(0.55));
                }, 20, 17, 20, 17);
        yield return new Sprite("Scroll_Thumb", 14, 48, canvas => Box(canvas, 1, 1, 12, 46, 6, Palette.Slate.Alpha(0.6)), 5, 8, 5, 8);
        yield return Nine("Input", 88, 26,
            canvas =>
            {
                // The white box starts 6 below this one's top and ends 4 above its foot: the
                // thicker upper rim makes the field look hollow. Input_Focus has an even rim of 5
                // instead.
                Box(canvas, 2, 2, 84, 84, 20, Palette.Slate.Mix(Palette.White, 0.35));
                Box(canvas, 6, 8, 76, 74, 16, Palette.White);
            });
        yield return Nine("Input_Focus", 88, 26,
            canvas => { Box(canvas, 2, 2, 84, 84, 20, Palette.Teal); Box(canvas, 7, 7, 74, 74, 15, Palette.White); });

        foreach (var (name, color) in Plates)
            yield return new Sprite($"Badge_{name}", 96, 52,
                canvas => canvas.Shape("M16 4 L88 4 C92 4 94 7 93 10 L84 42 C83 46 81 48 77 48 L7 48 C3 48 1 45 2 42 L10 10 C11 6 13 4 16 4Z", color, 3, 5), 24, 18, 24, 18);
        yield return new Sprite("Common_Icon_Reddot", 48, 48, canvas => Dot(canvas, 17, Palette.Parse("reef")));
        yield return new Sprite("Common_Icon_Reddot2", 48, 48, canvas => Dot(canvas, 14, Palette.Sun));

        yield return new Sprite("Popup_Frame", 240, 260, canvas =>
        {
            Soft(canvas, 24, 30, 192, 212, 34, Palette.Ink.Alpha(0.42), 11);
            Box(canvas, 16, 12, 208, 230, 36, Palette.Ink);
            Box(canvas, 20, 16, 200, 218, 32, Palette.Paper);
            canvas.Save();
            // The header is a plain rectangle, which would stick out at the round corners without
            // this clip.
            using (var inside = Shapes.Path("R 20 16 200 218 32"))
                canvas.ClipPath(inside, SKClipOperation.Intersect, true);
            canvas.Fill("M0 0 L240 0 L240 130 L0 130Z", Palette.Navy);
            canvas.Fill("M20 0 L64 0 L34 130 L-10 130Z M72 0 L84 0 L54 130 L42 130Z", Palette.White.Alpha(0.08));
            // This rule ends the header at 138, inside the top border of 150, so a taller popup
            // stretches the paper below it. The stripes reach 84 at their widest, inside the left
            // border of 92.
            canvas.Fill("M0 130 L240 130 L240 138 L0 138Z", Palette.Sun);
            canvas.Restore();
        }, 92, 60, 60, 150);
        yield return new Sprite("Popup_Small", 160, 170, canvas =>
        {
            Soft(canvas, 24, 30, 112, 122, 34, Palette.Ink.Alpha(0.42), 11);
            Box(canvas, 16, 12, 128, 140, 36, Palette.Ink);
            Box(canvas, 20, 16, 120, 128, 32, Palette.White);
        }, 60, 64, 60, 56);
        yield return new Sprite("Tooltip", 96, 96,
            canvas =>
            {
                Soft(canvas, 10, 14, 76, 74, 20, Palette.Ink.Alpha(0.35), 5);
                Box(canvas, 6, 4, 84, 82, 20, Palette.Ink);
                Box(canvas, 10, 8, 76, 74, 16, Palette.White);
            }, 32, 36, 32, 30);
        yield return new Sprite("Tooltip_Arrow", 48, 30,
            canvas =>
            {
                canvas.Fill("M2 0 L46 0 L27 26 C25 29 23 29 21 26Z", Palette.Ink);
                // The white runs up to the top edge, so where the arrow is laid over the Tooltip's
                // dark rim, it opens into the white body.
                canvas.Fill("M9 0 L39 0 L24 20Z", Palette.White);
            });
        // The fades lie in the borders of 120, so a wider toast stretches the even 16 in the
        // middle alone.
        yield return new Sprite("Toast", 256, 96,
            canvas => canvas.Fill(Shapes.Path("M0 4 L256 4 L256 92 L0 92Z"),
                Shapes.Gradient(new(0, 0), new(256, 0), Palette.Ink.WithAlpha(0), Palette.Ink.Alpha(0.9), Palette.Ink.Alpha(0.9),
                    Palette.Ink.WithAlpha(0))), 120, 6, 120, 6);
        // The right border of 140 starts at 180 and takes in the slanted end and both stripes,
        // which keep their slope when the bar gets longer.
        yield return new Sprite("Top_Bar", 320, 128, canvas =>
        {
            canvas.Fill("M0 0 L282 0 L250 112 C247 120 243 124 234 124 L0 124Z", Palette.Ink.Alpha(0.22));
            canvas.Fill("M0 0 L276 0 L244 106 C241 114 237 118 228 118 L0 118Z", Palette.White);
            canvas.Fill("M284 0 L300 0 L267 112 L251 112Z", Palette.Sun);
            canvas.Fill("M306 0 L314 0 L281 112 L273 112Z", Palette.Teal);
        }, 40, 12, 140, 4);
        yield return new Sprite("Dialogue", 64, 320,
            canvas => canvas.Fill(Shapes.Path("M0 0 L64 0 L64 320 L0 320Z"),
                Shapes.Gradient(new(0, 0), new(0, 320), Palette.Ink.WithAlpha(0), Palette.Ink.Alpha(0.82), Palette.Ink.Alpha(0.92))), 4, 60,
                4, 160);
        yield return new Sprite("Name_Plate", 200, 80, canvas =>
        {
            canvas.Fill("M20 4 L190 4 C196 4 198 8 196 13 L177 68 C175 74 171 76 166 76 L8 76 C3 76 1 73 3 68 L10 12 C11 7 14 4 20 4Z",
                Palette.Navy);
            canvas.Fill("M14 12 L22 12 L15 68 L7 68Z", Palette.Sun);
        }, 40, 14, 60, 14);
        yield return new Sprite("Bubble", 112, 112,
            canvas =>
            {
                // The tail, from 26 to 48 across and down to 108, lies in the left border of 56
                // and the lower one of 44, so it keeps its shape.
                canvas.Shape("M28 6 L84 6 C98 6 106 14 106 28 L106 70 C106 84 98 92 84 92 L48 92 L26 108 L30 92 L28 92 "
                    + "C14 92 6 84 6 70 L6 28 C6 14 14 6 28 6Z", Palette.White, 4.5f, 5);
            }, 56, 44, 40, 36);
        // What students say in the cafe, as large as it is shown: the tip keeps its shape, over the head of the one that speaks or thinks.
        yield return new Sprite("Cafe_Balloon_Small", 160, 120, canvas => canvas.Shape("M30 6 L130 6 C145 6 154 15 154 30 L154 68 "
            + "C154 83 145 92 130 92 L92 92 L80 112 L68 92 L30 92 C15 92 6 83 6 68 L6 30 C6 15 15 6 30 6Z", Palette.White, 4.5f, 5), 0, 0, 0, 0);
        yield return new Sprite("Cafe_Balloon_Text", 420, 150, canvas => canvas.Shape("M36 6 L384 6 C404 6 414 17 414 36 L414 86 "
            + "C414 105 404 116 384 116 L226 116 L210 140 L194 116 L36 116 C16 116 6 105 6 86 L6 36 C6 17 16 6 36 6Z", Palette.White, 4.5f, 5),
            0, 0, 0, 0);
        yield return new Sprite("Cafe_Balloon_Text_Think", 420, 150, canvas =>
        {
            canvas.Shape("M36 6 L384 6 C404 6 414 17 414 36 L414 80 C414 99 404 110 384 110 L36 110 C16 110 6 99 6 80 L6 36 C6 17 16 6 36 6Z",
                Palette.White, 4.5f, 5);
            canvas.Shape("O 216 122 10 8", Palette.White, 4, 2);
            canvas.Shape("O 206 138 6 5", Palette.White, 3, 1);
        }, 0, 0, 0, 0);
        yield return new Sprite("Ribbon", 280, 88, canvas =>
        {
            canvas.Shape("M4 22 L60 22 L60 84 L4 84 L20 53Z", Palette.Coral.Shade(), 4, 0);
            canvas.Shape("M276 22 L220 22 L220 84 L276 84 L260 53Z", Palette.Coral.Shade(), 4, 0);
            // The band comes after the two tails and covers their inner ends: it starts at 36,
            // while the left tail reaches to 60.
            canvas.Shape("M36 6 L244 6 L244 70 L36 70Z", Palette.Coral, 4, 5);
            canvas.Stroke("M44 14 L236 14 M44 62 L236 62", Palette.White.Alpha(0.5), 2.4f);
        }, 76, 24, 76, 24);
        yield return new Sprite("Stamp", 200, 200, canvas =>
        {
            // Turns about the rings' own middle, so they stay in place and the bell alone is seen
            // to tilt.
            canvas.RotateDegrees(-12, 100, 100);
            canvas.Stroke("O 100 100 82 82", Palette.Coral, 9);
            canvas.Stroke("O 100 100 68 68", Palette.Coral, 4);
            Icons.Glyph(canvas, "glyph.Bell", 48, 46, 104, Palette.Coral);
        });
        // A knot of the workshop: its plate, the gauge that runs around it, and the rope that leads on.
        yield return new Sprite("Knot_Plate", 340, 348, canvas =>
        {
            Soft(canvas, 22, 36, 296, 296, 148, Palette.Ink.Alpha(0.5), 9);
            canvas.Fill("O 170 170 156 156", Palette.Ink);
            canvas.Fill("O 170 168 150 150", Palette.Navy);
            // The same disc, 6 lower than the white one, shows as its lip. The dark ring around
            // them, from 116 to 150, is the track for Knot_Gauge, whose line covers 123 to 143.
            canvas.Fill("O 170 174 116 116", Palette.Sand.Shade());
            canvas.Fill("O 170 168 116 116", Palette.White);
        });
        yield return new Sprite("Knot_Gauge", 340, 340, canvas => canvas.Stroke("O 170 170 133 133", Palette.White, 20));
        yield return new Sprite("Disc", 200, 200, canvas => canvas.Fill("O 100 100 98 98", Palette.White));
        yield return new Sprite("Knot_Glow", 200, 200, canvas => Soft(canvas, 45, 45, 110, 110, 55, Palette.White.Alpha(0.9), 17));
        yield return new Sprite("Knot_Small", 240, 248, canvas =>
        {
            Soft(canvas, 20, 30, 200, 200, 100, Palette.Ink.Alpha(0.45), 7);
            canvas.Fill("O 120 124 106 106", Palette.Slate.Mix(Palette.White, 0.35));
            canvas.Fill("O 120 118 106 106", Palette.White);
        });
        yield return new Sprite("Knot_Rim", 240, 240, canvas => canvas.Stroke("O 120 120 98 98", Palette.White, 14));
        yield return new Sprite("Knot_Unknown", 340, 340, canvas =>
        {
            canvas.Fill("O 170 170 140 140", Palette.Ink.Alpha(0.25));
            // 24 steps of 15 degrees close the circle. At a radius of 139 a step is about 36 long,
            // so dashes of 32 leave gaps of about 4.
            for (var i = 0; i < 24; i++)
            {
                canvas.Save();
                canvas.RotateDegrees(i * 15, 170, 170);
                canvas.Fill("R 154 26 32 10 5", Palette.White.Alpha(0.6));
                canvas.Restore();
            }
        });
        yield return new Sprite("Rope", 60, 40, canvas =>
        {
            canvas.Fill("M0 4 L60 4 L60 36 L0 36Z", Palette.Sand.Line());
            canvas.Fill("M0 8 L60 8 L60 32 L0 32Z", Palette.Sand.Shade());
            // Two strands 30 apart, half the length of 60, so the spacing goes on from one piece
            // of rope to the next.
            canvas.Fill("M-4 32 C6 26 14 14 16 8 L34 8 C32 16 24 28 14 32Z M26 32 C36 26 44 14 46 8 L64 8 C62 16 54 28 44 32Z",
                Palette.Sand);
        });
        foreach (var (name, on) in new[] { ("Star_On", true), ("Star_Off", false) })
            yield return new Sprite(name, 72, 72,
                canvas => canvas.Shape("M36 5 L45.6 25 L67 27.6 L51 42.4 L55.4 64 L36 53 L16.6 64 L21 42.4 L5 27.6 L26.4 25Z",
                    on ? Palette.Sun : Palette.Slate.Mix(Palette.White, 0.4), 4.5f, on ? 7 : 3));
    }

    /// <summary>
    /// Twice the border has to be less than the size, or no middle is left to stretch.
    /// </summary>
    private static Sprite Nine(string name, int size, int border, Action<SKCanvas> draw) =>
        new(name, size, size, draw, border, border, border, border);

    /// <summary>
    /// Both states end at 118: up, 4 + 114, and pressed, 14 + 104. The top thus sinks by 10, and
    /// the glint with it, while the foot stays and the lip shrinks from 12 to 4. The left border of
    /// 70 is the widest because the glint reaches to 64.
    /// </summary>
    private static Sprite Button(string name, SKColor color, bool isDown) => new(name, 148, 128, canvas =>
    {
        if (!isDown)
            Soft(canvas, 10, 18, 128, 100, 34, Palette.Ink.Alpha(0.3), 5);
        Plate(canvas, 6, isDown ? 14 : 4, 136, isDown ? 104 : 114, 36, color, isDown ? 4 : 12);
        canvas.Fill(isDown ? "M30 25 L50 25 L44 33 L25 33Z M56 25 L64 25 L58 33 L50 33Z"
            : "M30 15 L50 15 L44 23 L25 23Z M56 15 L64 15 L58 23 L50 23Z", SKColors.White.Alpha(0.6));
    }, 70, 52, 44, 44);

    /// <summary>
    /// Moves as Button does: the foot stays at 106, as 4 + 102 or 12 + 94, and the top sinks by 8.
    /// The radius of 48 is half the width of 96, which makes the sides round.
    /// </summary>
    private static Sprite Round(string name, SKColor color, bool isDown) => new(name, 112, 116, canvas =>
    {
        if (!isDown)
            Soft(canvas, 12, 18, 88, 86, 43, Palette.Ink.Alpha(0.3), 5);
        Plate(canvas, 8, isDown ? 12 : 4, 96, isDown ? 94 : 102, 48, color, isDown ? 3 : 9);
        canvas.Stroke(isDown ? "M28 36 C34 28 40 25 46 24" : "M28 28 C34 20 40 17 46 16", SKColors.White.Alpha(0.7), 6);
    });

    /// <summary>A plate stands on its lip, which is as high as a press is deep.</summary>
    public static void Plate(SKCanvas canvas, float x, float y, float width, float height, float radius, SKColor color, float lip)
    {
        // Three boxes on one another: the outline, 4 wide; the lip in a darker tone; and the face,
        // shorter by lip. For Check_On the outline runs from 4 to 66, the lip's box from 8 to 62
        // and the face from 8 to 57, which leaves 5 of the lip in view. The height has to exceed
        // lip + 8, and the radius 4.
        Box(canvas, x, y, width, height, radius, color.Line());
        Box(canvas, x + 4, y + 4, width - 8, height - 8, radius - 4, color.Times(0.74, 0.68, 0.8));
        Box(canvas, x + 4, y + 4, width - 8, height - 8 - lip, radius - 4, color);
    }

    /// <summary>A white rim keeps it apart from a button of its own colour.</summary>
    private static void Dot(SKCanvas canvas, float radius, SKColor color)
    {
        // Invariant formatting keeps a point in the numbers; a culture with a decimal comma would
        // change the path's text.
        canvas.Fill(FormattableString.Invariant($"O 24 24 {radius + 6} {radius + 6}"), Palette.White);
        Knob(canvas, 24, 24, radius, color);
    }

    private static void Knob(SKCanvas canvas, float x, float y, float radius, SKColor color)
    {
        // The shadow is the same circle, 4 lower and blurred, and has to come first to lie
        // underneath.
        Soft(canvas, x - radius, y - radius + 4, radius * 2, radius * 2, radius, Palette.Ink.Alpha(0.35), 3);
        canvas.Shape(FormattableString.Invariant($"O {x} {y} {radius} {radius}"), color, 4, radius * 0.25f);
    }

    public static void Box(SKCanvas canvas, float x, float y, float width, float height, float radius, SKColor color)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        canvas.DrawRoundRect(x, y, width, height, radius, radius, paint);
    }

    /// <summary>
    /// The line is centred on the rectangle and reaches line / 2 beyond it, so a caller has to move
    /// the rectangle in by that much. At 4 with a line of 3 it starts at 2.5.
    /// </summary>
    private static void Edge(SKCanvas canvas, float x, float y, float width, float height, float radius, SKColor color, float line)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color, Style = SKPaintStyle.Stroke, StrokeWidth = line };
        canvas.DrawRoundRect(x, y, width, height, radius, radius, paint);
    }

    /// <summary>
    /// blur is the sigma of the blur: the haze spreads two to three times that far past the
    /// rectangle, and the sprite has to leave room for it.
    /// </summary>
    private static void Soft(SKCanvas canvas, float x, float y, float width, float height, float radius, SKColor color, float blur)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur) };
        canvas.DrawRoundRect(x, y, width, height, radius, radius, paint);
    }
}
