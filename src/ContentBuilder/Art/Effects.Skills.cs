/*
 * Describes the particle effects of single skill kinds as a table of addresses, each with the
 * emitters that play together. An entry starts from a helper such as Emit or Wave, and With then
 * sets what differs. Closes and Over, at the end, hold settings that several entries share.
 * Emitters that are given 0 as their third value set a Rate instead, to send particles out over
 * time. The entries ending in "_Loop" also set Loop and turn InWorld off.
 */
using Zorv.Engine;

namespace Zorv.ContentBuilder;

// What single kinds of skills leave behind, named by the "[look]" in battle/kinds. Circles are as wide as those skills: seven to eight metres.
public static partial class Effects
{
    /// <summary>
    /// The start of each address here: "Throw" becomes "Effect/Common/FX_Common_Throw".
    /// </summary>
    private const string OfSkills = "Effect/Common/FX_Common_";

    /// <summary>Made anew for each that asks, since the list that holds them is built once.</summary>
    private static (string Address, EmitterData[] Emitters)[] Skills() =>
    [
        // Somebody lands on his back.
        (OfSkills + "Throw", [
            Wave(Palette.White, 3, 0.28f), Puffs(C2("F2EADC"), 14, 0.65f, 3.4f, 0.5f, 85),
            Emit("Streak", Palette.White, 9, 0.4f, 7, 0.34f, 32)
            .With(static e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.1f; e.Force = new(0, -12, 0); }),
            Emit("Star", Palette.Sun, 5, 0.7f, 3, 0.2f, 50).With(static e => { e.Force = new(0, -6, 0); e.Spin = new(-400, 400); })]),
        // A stamp comes down on him: rings close in, and a cross stays for a moment.
        (OfSkills + "Mark", [
            Emit("Ring", Palette.Coral, 0, 0.4f, 0, 2.4f).With(static e => { e.Rate = 8; e.Duration = 0.35f; Closes(e); }),
            Emit("Cross", Palette.Coral, 1, 0.9f, 0, 0.75f)
            .With(static e => { e.Rotation = new(45); e.SizeOverLife = Curve.Smooth((0, 2.2f), (0.25f, 0.9f), (0.4f, 1), (1, 0.9f)); }),
            Flash(Palette.Coral.Lit(0.4), 1.7f, 0.14f).Faint(0.4f)]),
        (OfSkills + "Mark_Loop", [
            Emit("Ring", Palette.Coral, 0, 0.8f, 0, 0.62f)
            .With(static e => { e.Rate = 2.5f; e.Loop = true; e.InWorld = false; Closes(e); }),
            Emit("Disc", Palette.Coral, 0, 0.5f, 0, 0.22f).With(static e => { e.Rate = 4; e.Loop = true; e.InWorld = false; })]),
        // A wide brush in three colours, which runs.
        (OfSkills + "Paint", [
            .. new[] { C2("D9A62E"), C2("7A5FA8"), Palette.Coral }.SelectMany(static color => new[]
            {
                Puffs(color, 4, 0.7f, 1.5f, 0.55f),
                Emit("Disc", color, 4, 0.8f, 2.2f, 0.13f).With(static e => { e.Force = new(0, -6, 0); e.SizeOverLife = shrink; }),
            })]),
        // A blade that was there and is gone.
        (OfSkills + "Riposte", [
            Emit("Spark", Palette.White, 1, 0.2f, 0, 2.3f).With(static e => { e.Rotation = new(35); e.SizeOverLife = burst; }),
            Emit("Streak", Palette.Sky.Lit(0.5), 10, 0.22f, 8, 0.2f)
            .With(static e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.1f; }),
            Flash(Palette.Sky.Lit(0.4), 1.2f, 0.1f).Faint(0.45f)]),
        // A net is drawn together.
        (OfSkills + "Haul", [
            Emit("Ring", Palette.Sky.Lit(0.2), 0, 0.5f, 0, 8)
            .With(static e => { e.Rate = 9; e.Duration = 0.45f; e.Facing = ParticleFacing.Flat; Closes(e); }),
            Emit("Disc", Palette.Sky, 1, 0.8f, 0, 8).With(static e => { e.Facing = ParticleFacing.Flat; Closes(e); }).Faint(0.35f),
            Emit("Streak", Palette.White, 12, 0.5f, 4, 0.3f, 30)
            .With(static e => { e.Delay = 0.4f; e.Facing = ParticleFacing.Movement; e.Stretch = 0.1f; e.Force = new(0, -8, 0); })]),
        // Sound goes out of the air.
        (OfSkills + "Hush", [
            Emit("Disc", Palette.Plum.Lit(0.35), 1, 1.2f, 0, 7.4f).With(static e => e.Facing = ParticleFacing.Flat).Faint(0.45f),
            Emit("Ring", Palette.Plum.Lit(0.5), 0, 0.8f, 0, 7)
            .With(static e => { e.Rate = 4; e.Duration = 0.7f; e.Facing = ParticleFacing.Flat; Closes(e); }),
            Emit("Streak", Palette.Plum.Lit(0.4), 0, 0.7f, 0.5f, 0.3f, 8).With(static e =>
            {
                // Sets duration and shape but no rate, so the next line is needed for anything to
                // appear.
                Over(e, 5);
                // 50 over half a second makes about 25 streaks.
                e.Rate = 50;
                // A third of the pull on the seeds of "Sow", so these sink slowly instead of
                // dropping.
                e.Force = new(0, -3, 0);
            })]),
        // Seeds fall over a circle, and later go off in flower.
        (OfSkills + "Sow", [
            Wave(Palette.Leaf, 7, 0.5f), Emit("Petal", Palette.Leaf.Lit(0.2), 0, 0.7f, 2.6f, 0.2f, 20).With(static e =>
            {
                Over(e, 5);
                // About 35 petals in the half second that Over sets.
                e.Rate = 70;
                e.Force = new(0, -9, 0);
                // A range on both sides of zero, so petals turn either way.
                e.Spin = new(-300, 300);
            })]),
        (OfSkills + "Bloom", [
            Flare(Palette.Rose.Lit(0.2), 1.6f, 0.2f), Flash(Palette.White, 1.8f, 0.12f).Faint(0.4f), Wave(Palette.Leaf, 2.6f, 0.35f),
            Emit("Petal", Palette.Rose.Lit(0.4), 20, 1, 4.4f, 0.28f)
            .With(static e =>
            {
                // A second colour beside the rose, so that leaves fly among the petals.
                e.OtherColor = C(Palette.Leaf.Lit(0.3));
                // Drag brakes the burst and the weak pull below takes over, so the petals drift
                // down rather than shoot away.
                e.Drag = 0.8f;
                e.Force = new(0, -2.5f, 0);
                e.Spin = new(-260, 260);
            })]),
        (OfSkills + "Bees", [
            Flash(Palette.Sun.Lit(0.3), 1.4f, 0.14f).Faint(0.4f),
            .. new[] { Palette.Sun, Palette.Ink }.Select(static color =>
                Emit("Disc", color, 12, 0.9f, 2.4f, 0.11f).With(static e => { e.Drag = 0.7f; e.Force = new(0, 1.5f, 0); }))]),
        (OfSkills + "Bees_Loop", [
            .. new[] { Palette.Sun, Palette.Ink }.Select(static color => Emit("Disc", color, 0, 0.5f, 1.1f, 0.09f)
                .With(static e =>
                {
                    // For each of the two colours, so 14 together.
                    e.Rate = 7;
                    e.Loop = true;
                    // Particles stay in the emitter's own space, so the swarm goes along with
                    // whoever carries it.
                    e.InWorld = false;
                    e.Shape = EmitterShape.Circle;
                    // Small enough to keep the swarm around one body, where the squares of Over
                    // are 5 and more wide.
                    e.ShapeSize = new(0.3f);
                }))]),
        // Threads rise around everybody there.
        (OfSkills + "Weave", [
            Wave(Palette.Coral.Lit(0.3), 8, 0.6f), Emit("Streak", Palette.Coral.Lit(0.4), 0, 0.7f, 3, 0.34f, 4).With(static e =>
            {
                // A little wider than the squares of "Hush" and "Sow". No force is set here, so
                // nothing pulls the threads back down as they rise.
                Over(e, 5.4f);
                e.Rate = 70;
                e.OtherColor = C(Palette.White);
                e.Facing = ParticleFacing.Movement;
                // Twice the stretch of the other streaks that face their movement, which draws
                // them out into threads.
                e.Stretch = 0.2f;
            })]),
        // Water comes up, everywhere or over one.
        (OfSkills + "Flood", [
            Wave(Palette.Sky, 16, 0.9f), Wave(Palette.Sky.Lit(0.5), 11, 1.1f),
            Emit("Disc", Palette.Sky, 1, 1.4f, 0, 18).With(static e => e.Facing = ParticleFacing.Flat).Faint(0.4f),
            Emit("Disc", Palette.Sky.Lit(0.6), 0, 0.9f, 4.4f, 0.16f, 12)
            .With(static e => { Over(e, 11); e.Rate = 110; e.Force = new(0, -9, 0); })]),
        (OfSkills + "Splash", [
            Wave(Palette.Sky.Lit(0.4), 1.6f, 0.35f),
            Emit("Disc", Palette.Sky.Lit(0.4), 16, 0.7f, 3.2f, 0.14f, 60)
            .With(static e => { e.Force = new(0, -9, 0); e.SizeOverLife = shrink; })]),
    ];

    /// <summary>
    /// Makes a ring or disc draw together instead of spreading. It replaces both curves, so an
    /// emitter that wants another size or alpha curve must set it after this call.
    /// </summary>
    private static void Closes(EmitterData emitter)
    {
        // The size given to Emit is the widest: a ring of 7 ends at 0.7.
        emitter.SizeOverLife = Curve.Linear((0, 1), (1, 0.1f));
        // Unseen at full width, so it does not pop into view. It is clearest at 0.3 of its life,
        // when the size has come down to 0.73.
        emitter.AlphaOverLife = Curve.Linear((0, 0), (0.3f, 1), (1, 0.8f));
    }

    /// <summary>From all over a square on the ground, for half a second.</summary>
    private static void Over(EmitterData emitter, float size)
    {
        // Callers set their own values after Over, so a duration or shape given there wins over
        // these.
        emitter.Duration = 0.5f;
        emitter.Shape = EmitterShape.Box;
        // Rate does not grow with the square, so a wider one needs more: "Flood" spreads about 55
        // discs over a side of 11, "Sow" 35 petals over a side of 5. The third value keeps the box
        // thin.
        emitter.ShapeSize = new(size, size, 0.3f);
    }
}
