/*
 * Builds the table of effects for a rhythm stage, each an address with the emitters that play
 * together under it. The Hit entries go through Beaten and Emit and count in metres, while the
 * rest go through OnStage or Everywhere and use interface units in the hundreds. Entries start
 * from those shared defaults and override fields through With, where the last write wins. Write
 * appends this table after All and Stories without turning it, so the angles an emitter has here
 * are the ones that get written.
 */
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

// What is seen when a note is hit: bursts on the stage in metres, and over the screen in interface units.
public static partial class Effects
{
    private const string OfSongs = "Effect/Rhythm/FX_";

    /// <summary>
    /// Entries with a burst of 0 get their particles from Rate: Life gives 40 a second for 0.7
    /// seconds, so 28 sparks.
    /// </summary>
    public static readonly (string Address, EmitterData[] Emitters)[] Songs =
    [
        (OfSongs + "Hit_Left", Beaten(C2("4FA3C7"))),
        (OfSongs + "Hit_Right", Beaten(Palette.Coral)),
        (OfSongs + "Hit_Both", Beaten(Palette.Sun)),
        (OfSongs + "Hit_Fever", [.. Beaten(Palette.Rose), Emit("Star", Palette.Sun, 9, 0.7f, 3.4f, 0.3f)
            .With(static emitter => { emitter.Spin = new(-200, 200); emitter.Force = new(0, -4, 0); })]),
        (OfSongs + "Critical", [OnStage("Ring", Palette.Sun.Lit(0.3), 1, 0.34f, 0, 420).With(Opens),
            OnStage("Spark", Palette.White, 7, 0.32f, 700, 90).With(static emitter => emitter.SizeOverLife = shrink)]),
        (OfSongs + "Attack", [OnStage("Ring", Palette.Sky, 1, 0.3f, 0, 320).With(Opens)]),
        (OfSongs + "Hold", [OnStage("Ring", Palette.Sun.Lit(0.2), 0, 0.4f, 0, 330)
            .With(static emitter => { Opens(emitter); emitter.Rate = 5; emitter.Duration = 1; emitter.Loop = true; }),
            OnStage("Spark", Palette.White, 0, 0.4f, 420, 70)
            .With(static emitter => { emitter.Rate = 16; emitter.Duration = 1; emitter.Loop = true; })]),
        (OfSongs + "Hundred", [OnStage("Star", Palette.Sun, 0, 0.9f, 210, 60)
            .With(static emitter => { emitter.Rate = 9; emitter.Duration = 1; emitter.Loop = true; emitter.Spin = new(-90, 90); })]),
        (OfSongs + "Life", [OnStage("Spark", Palette.Leaf.Lit(0.4), 0, 0.6f, 620, 80, 40)
            .With(static emitter => { emitter.Rate = 40; emitter.Duration = 0.7f; })]),
        (OfSongs + "Bonus", [OnStage("Star", Palette.Sun, 16, 0.8f, 700, 90).With(static emitter => emitter.Spin = new(-160, 160))]),
        (OfSongs + "Gauge", [OnStage("Spark", Palette.Sun.Lit(0.4), 0, 0.5f, 160, 70)
            .With(static emitter => { emitter.Rate = 14; emitter.Duration = 1; emitter.Loop = true; emitter.Shape = EmitterShape.Box;
                // The box takes the place of the sphere that Emit chose, so the sparks start along
                // a strip instead of at one point.
                emitter.ShapeSize = new(640, 20, 1); })]),
        (OfSongs + "Fanfare", [Confetti(Palette.Coral), Confetti(Palette.Sun), Confetti(Palette.Teal)]),
        (OfSongs + "Fever", [Everywhere("Star", Palette.Sun, 12, 2.2f, 620, 90, up)
            .With(static emitter => { emitter.Color = C(Palette.Sun, 0.75f); emitter.Spin = new(-90, 90); }),
            Everywhere("Disc", Palette.Rose, 7, 2.6f, 300, 420, up)
            .With(static emitter => { emitter.Additive = true; emitter.Color = C(Palette.Rose, 0.22f); })]),
        (OfSongs + "FeverEnd", [Everywhere("Disc", Palette.Rose, 6, 1.6f, 200, 360, up)
            .With(static emitter => { emitter.Additive = true; emitter.Loop = false; emitter.Color = C(Palette.Rose, 0.18f); })]),
        (OfSongs + "Touch", [OnStage("Ring", Palette.Teal, 1, 0.3f, 0, 260).With(Opens)]),
    ];

    /// <summary>
    /// Emit spreads the nine sparks between 0.21 and 0.3 metres, and shrink then takes each down to
    /// a tenth of its size.
    /// </summary>
    private static EmitterData[] Beaten(SKColor color) =>
        [Flare(color, 1.5f, 0.22f), Emit("Spark", color.Lit(0.5), 9, 0.35f, 4.5f, 0.3f).With(static emitter => emitter.SizeOverLife = shrink)];

    /// <summary>
    /// A ring of 420 starts at 147 and reaches its full width as it dies.
    /// </summary>
    private static void Opens(EmitterData emitter) => emitter.SizeOverLife = Curve.Smooth((0, 0.35f), (1, 1));

    /// <summary>
    /// Everywhere halves the 26 into 13 a second plus a burst of 31, so one colour drops about 62
    /// petals in its single round of 2.4 seconds.
    /// </summary>
    private static EmitterData Confetti(SKColor color) => Everywhere("Petal", color, 26, 2.4f, 900, 44, down).With(static emitter =>
    {
        // Everywhere has already switched Loop on, so this has to come after it, or the petals
        // would go on falling.
        emitter.Loop = false;
        emitter.Spin = new(-300, 300);
        emitter.Rotation = new(0, 360);
    });
}
