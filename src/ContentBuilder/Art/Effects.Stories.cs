/*
 * Holds the effects for stories: weather that fills the whole picture, and single events on the
 * stage. Weather goes through Everywhere, which wraps OnStage, which wraps Emit; each layer
 * overrides what the one below has set, and an entry's own With has the last word. The table is
 * built once, when the class is initialised. Write turns it into data without touching the angles,
 * so emitters that must rise or fall set them here.
 */
using System.Numerics;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>Weather behind stories and what happens on their stage. Sizes are interface units: the whole picture is 3160 wide.</summary>
public static partial class Effects
{
    private const string Weather = "Effect/UI/BGFX/UI_FX_", Stage = "Effect/UI/ScenarioFX/UI_FX_";
    /// <summary>
    /// The area of birth reaches 170 units past each side of the 3160 wide picture, so its edges
    /// don't look bare.
    /// </summary>
    private const float Wide = 3500, High = 2000;

    /// <summary>
    /// Everywhere gives birth in plain view, so a particle fades in over the first 15% of its life
    /// instead of popping up; with a life of 6 seconds that takes 0.9.
    /// </summary>
    private static readonly Curve comeAndGo = Curve.Linear((0, 0), (0.15f, 1), (0.8f, 1), (1, 0));

    /// <summary>
    /// Turns about x that point an emitter's z axis up or down. They must stay above Stories, which
    /// reads them while it is built: static fields in one file are set in the order they are
    /// written.
    /// </summary>
    private static readonly Vector3 up = new(-90, 0, 0), down = new(90, 0, 0);

    public static readonly (string Address, EmitterData[] Emitters)[] Stories =
    [
        (Weather + "Rain", [Everywhere("Streak", Palette.Sky.Lit(0.5), 300, 0.5f, 2600, 30, down)
            .With(e =>
            {
                e.Facing = ParticleFacing.Movement;
                e.Stretch = 0.1f;
                e.Most = 400;
                e.Color = C(Palette.Sky.Lit(0.6), 0.8f);
                e.Force = new(-500, 0, 0);
            })]),
        (Weather + "Petals", [Everywhere("Streak", Palette.Rose.Lit(0.2), 10, 7, 190, 110, down)
            .With(e => { e.OtherColor = C(Palette.White); e.Spin = new(-120, 120); e.Rotation = new(0, 360); e.Force = new(26, 0, 0); })]),
        (Weather + "Dust", [Everywhere("Disc", Palette.Sun.Lit(0.6), 14, 6, 46, 40, up)
            .With(e => { e.Additive = true; e.Color = C(Palette.Sun.Lit(0.5), 0.55f); })]),
        (Weather + "Lanterns", [
            Everywhere("Disc", Palette.Sun, 2.2f, 9, 80, 330, up).With(e => { e.Additive = true; e.Color = C(Palette.Sun, 0.5f); }),
            Everywhere("Disc", Palette.Sun.Lit(0.6), 5, 9, 110, 80, up)]),
        (Stage + "Splash", [
            OnStage("Disc", Palette.Sky.Lit(0.45), 44, 0.9f, 1700, 110, 34)
            .With(e => { e.Angles = up; e.Force = new(0, -3200, 0); e.SizeOverLife = shrink; }),
            OnStage("Ring", Palette.White, 1, 0.6f, 0, 900).With(e => e.SizeOverLife = Curve.Smooth((0, 0.1f), (1, 1)))]),
        (Stage + "Sparks", [
            OnStage("Streak", Palette.Sun.Lit(0.3), 34, 0.5f, 1700, 70, 80)
            .With(e =>
            {
                e.Angles = up;
                e.Facing = ParticleFacing.Movement;
                e.Stretch = 0.05f;
                // The fastest sparks, at 1700, would need 0.65 seconds to reach their top against
                // this pull but live 0.5 at most, so they are gone before they fall.
                e.Force = new(0, -2600, 0);
                e.Additive = true;
            }),
            OnStage("Spark", Palette.White, 1, 0.25f, 0, 620).With(e => e.SizeOverLife = pop)]),
        (Stage + "SpeedLines", [
            OnStage("Streak", Palette.White, 0, 0.35f, 3600, 60)
            .With(e =>
            {
                e.Shape = EmitterShape.Circle;
                e.ShapeSize = new(1000);
                // For 0.9 seconds this makes 81 lines in all.
                e.Rate = 90;
                e.Duration = 0.9f;
                e.Facing = ParticleFacing.Movement;
                e.Stretch = 0.16f;
                e.Color = C(Palette.White, 0.85f);
            })]),
        (Stage + "Steam", [
            OnStage("Smoke", Palette.White, 0, 1.9f, 300, 190, 16)
            .With(e =>
            {
                e.Angles = up;
                e.Rate = 10;
                e.Duration = 2;
                e.Loop = true;
                e.SizeOverLife = swell;
                e.Rotation = new(0, 360);
                e.Color = C(Palette.White, 0.45f);
            })]),
    ];

    /// <summary>Born anywhere in the picture, without end.</summary>
    private static EmitterData Everywhere(string sprite, SkiaSharp.SKColor color, float rate, float life, float speed, float size,
        Vector3 way) => OnStage(sprite, color, 0, life, speed, size).With(emitter =>
    {
        emitter.Shape = EmitterShape.Box;
        // The way turns z to the vertical, so the height stands in the third place and the thin
        // side lies along the view.
        emitter.ShapeSize = new Vector3(Wide, 1, High);
        emitter.Angles = way;
        // One half of the rate flows and the other comes in the burst below: rain at 300 with a
        // life of 0.5 gets 150 a second and 75 at once.
        emitter.Rate = rate / 2;
        emitter.Duration = life;
        emitter.Loop = true;
        emitter.AlphaOverLife = comeAndGo;
        // Some are there from the first moment.
        emitter.Bursts = [new(0, (int)(rate * life / 2))];
    });

    /// <summary>
    /// A spread left at 180 keeps Emit's sphere; anything less, such as the 34 of Splash, gives a
    /// cone.
    /// </summary>
    private static EmitterData OnStage(string sprite, SkiaSharp.SKColor color, int burst, float life, float speed, float size,
        float spread = 180) =>
        Emit(sprite, color, burst, life, speed, size, spread).With(static emitter => emitter.InWorld = false);
}
