/*
 * Defines a stage scene in which a bowing figure rises while a hat flies up and small sprites
 * fall. The poses vary poised, Place paints the stage, and the hat follows position keys of its
 * own instead of a hand. Shower makes the falling sprites, which the spread puts into the same
 * list of objects.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The curtain is up: she rises from her bow, and her hat flies to the gallery.</summary>
    private static ExScene Saffi => new()
    {
        Moves =
        [
            (0.62f, poised with { Spine = new(34, 0, 0), Head = new(16, 0, 0), HandL = new(-0.22f, -0.14f, 0.18f), Hair = 12 }),
            (1.05f, poised with { Spine = new(-10, -6, 5), Head = new(-9, 4, 8), HandL = new(-0.31f, 0.18f, 0.06f), Hair = -16 }),
            (1.9f, poised with { Spine = new(-8, -8, 6), Head = new(-7, 6, 10), HandL = new(-0.3f, 0.14f, 0.08f) }),
        ],
        Views =
        [
            new(0.6f, new(-0.2f, 0.4f, 2.0f), new(-0.03f, 0.7f, 0), 7),
            new(1.1f, new(-0.03f, 0.5f, 2.2f), new(-0.08f, 0.9f, 0), 5),
            new(1.9f, new(0.02f, 0.56f, 1.98f), new(-0.1f, 0.92f, 0), 3),
        ],
        Place = static canvas =>
        {
            Sky(canvas, C("2A1440"), C("5A1F4E"), C("8C3F4E"));
            // The light fades from 0.75 at the top to 0.2 at the floor. The path is freed as soon
            // as it is filled.
            using (var beam = Shapes.Path("M470 0 L560 0 L800 576 L230 576Z"))
                canvas.Fill(beam, Shapes.Gradient(new(0, 0), new(0, 576), C("FFF0C0").Alpha(0.75), C("FFD27A").Alpha(0.2)));
            canvas.Fill("O512 540 330 70", C("FFE3A0").Alpha(0.6));
            foreach (var side in new[] { 1, -1 })
            {
                canvas.Save();
                canvas.Translate(512, 0);
                // With the origin at x = 512, a scale of -1 mirrors what follows: a point at 300
                // falls on 812 and then on 212. Restore must come before the next side, or the
                // shifts add up.
                canvas.Scale(side, 1);
                for (var i = 4; i >= 0; i--)
                {
                    var x = 300 + i * 56;
                    canvas.Shape($"M{x - 30} 0 L560 0 L560 576 L{x + 50} 576 C{x + 36} 420 {x - 30} 330 {x - 4} 200 Z",
                        i % 2 == 0 ? C("C23B48") : C("A92F44"), 4, 14);
                }
                canvas.Stroke("M292 250 C350 290 440 300 560 262", Palette.Sun, 15);
                canvas.Restore();
            }
            for (var i = 0; i < 9; i++)
            {
                // The nine pieces run from -64 to 1088 and share their edges, so no gap opens
                // across the 1024. They start at -10 to keep the upper outline out of the picture.
                var (left, right) = (i * 128 - 64, i * 128 + 64);
                canvas.Shape($"M{left} -10 L{right} -10 C{right} 140 {left} 140 {left} -10Z", C("D9505A"), 4, 12);
            }
        },
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, 0, 0), new(0, 0.02f, 0), 0.15f, C("54407A"), 16);
                    m.Rod(new(0, 0.02f, 0), new(0, 0.06f, 0), 0.095f, Palette.Sun, 14, 0.095f);
                    m.Rod(new(0, 0.06f, 0), new(0, 0.18f, 0), 0.094f, C("54407A"), 14, 0.108f);
                },
                Way = [(0.6f, new(-0.34f, 0.66f, 0.22f)), (0.95f, new(-0.44f, 1.02f, 0.08f)), (1.25f, new(-0.5f, 1.26f, 0.05f)),
                    (1.55f, new(-0.55f, 1.33f, 0)), (1.9f, new(-0.58f, 1.26f, 0))],
                Turns = [(0.6f, new(0, 0, 40)), (0.95f, new(0, 0, -10)), (1.55f, new(28, 40, -24)), (1.9f, new(30, 60, -40))],
            },
            .. Shower("Star", Palette.Sun),
        ],
        Says = [(0.8f, "wide"), (1.7f, "open")],
    };

    /// <summary>Small things that come down all about her.</summary>
    private static IEnumerable<Thing> Shower(string sprite, SKColor color) =>
        Enumerable.Range(0, 9).Select(i =>
        {
            // The remainder is taken before the division, which gives 0 to 0.49: i = 1 adds 0.37,
            // i = 2 adds 0.24. Only the heights look scattered; x goes evenly from -1.05 to 1.03.
            float x = -1.05f + i * 0.26f, y = 1.2f + i * 37 % 50 / 100f, z = i % 3 * 0.3f - 0.5f;
            return new Thing
            {
                Sprite = sprite,
                Color = i % 3 == 1 ? SKColors.White : color,
                Way = [(0.6f, new(x, y, z)), (1.9f, new(x + 0.12f, y - 0.75f, z))],
                Turns = [(0.6f, new(0, 180, i * 40)), (1.9f, new(0, 180, i * 40 + 130))],
                Sizes = [(0, 0.05f + i % 3 * 0.018f)],
            };
        });
}
