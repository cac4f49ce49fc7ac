/*
 * Supplies the models, pictures and enemy pieces of the dice journey. Models pairs asset names
 * with actions that shape a mesh when given a Mason. Write takes the other path: it paints the
 * table and the icons as pictures, then writes a node text for each piece, joining a figure's
 * model to the animator controller for its weapon. The private tables hold what varies, so another
 * icon or piece is usually one more row.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// What the dice journey needs beside its tiles: the table that it is played on, the enemies as pieces, and pictures of what one carries.
/// </summary>
public static class BoardPieces
{
    private static readonly SKColor wood = SKColor.Parse("AD8468"), felt = SKColor.Parse("3E7C86");

    /// <summary>
    /// The actions run when a caller invokes them with a Mason; listing them here builds nothing.
    /// </summary>
    public static readonly (string Name, Action<Mason> Build)[] Models =
    [
        // One lies below each tile, and together they are a mat of the board's own shape.
        ("Board_Mat", static m =>
        {
            // Three six-sided discs, each higher and smaller than the last, so that the lower ones
            // show as a border around the felt.
            m.Disc(0, 0.01f, 0, 1.62f, wood.Times(0.55, 0.5, 0.62), 6);
            m.Disc(0, 0.03f, 0, 1.5f, Palette.Sun.Lit(0.2), 6);
            m.Disc(0, 0.05f, 0, 1.42f, felt, 6);
        }),
        ("Board_Cup", static m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.1f, 0), 1.15f, Palette.White, 24, 1.3f);
            m.Rod(new(0, 0.1f, 0), new(0, 0.95f, 0), 0.6f, Palette.Coral, 20, 0.78f);
            // The drink ends 0.01 above the cup's top and is narrower than its mouth, so it shows
            // inside the rim.
            m.Rod(new(0, 0.9f, 0), new(0, 0.96f, 0), 0.68f, Palette.Cocoa, 20);
            for (var i = 0; i < 6; i++)
                m.Rod(Grip(i), Grip(i + 1), 0.08f, Palette.Coral, 6);
            // Seven points on a half ellipse, joined by six rods: from (0.7, 0.83) out to (1.12,
            // 0.55) and back to (0.7, 0.27), with both ends at the cup's side.
            static Vector3 Grip(int i) => new(0.7f + MathF.Sin(i * MathF.PI / 6) * 0.42f, 0.55f + MathF.Cos(i * MathF.PI / 6) * 0.28f, 0);
        }),
        ("Board_Biscuits", static m =>
        {
            m.Rod(new(0, 0, 0), new(0, 0.14f, 0), 1.2f, Palette.Sky, 24, 1.5f);
            // Three biscuits lie on the plate; the fourth starts at 0.28, sunk 0.01 into their
            // tops at 0.29, so no gap shows.
            foreach (var (x, y, z) in new[] { (-0.5f, 0.14f, 0.2f), (0.45f, 0.14f, 0.45f), (0.1f, 0.14f, -0.55f), (0f, 0.28f, 0.1f) })
            {
                m.Rod(new(x, y, z), new(x, y + 0.15f, z), 0.46f, Palette.Sand.Times(0.95, 0.84, 0.7), 12);
                m.Rod(new(x, y + 0.15f, z), new(x, y + 0.19f, z), 0.16f, Palette.Coral, 8);
            }
        }),
        ("Board_Die", static m =>
        {
            m.Block(0, 0, 0, 0.9f, 0.9f, 0.9f, Palette.White, Palette.White, 0.12f);
            // The spots sit 0.005 above the top face at 0.9, and those on the side stand out as
            // far from the face at -0.45, so that they are not lost in the surface.
            foreach (var (x, z) in new[] { (-0.22f, -0.22f), (0.22f, 0.22f), (-0.22f, 0.22f), (0.22f, -0.22f), (0f, 0f) })
                m.Disc(x, 0.905f, z, 0.085f, Palette.Coral, 10);
            foreach (var (x, y) in new[] { (-0.2f, 0.65f), (0.2f, 0.25f) })
                m.Rod(new(x, y, -0.44f), new(x, y, -0.455f), 0.085f, Palette.Navy, 10);
        }),
        ("Board_Cards", static m =>
        {
            // The remainder gives each card a turn between -5 and 5 degrees that looks careless
            // but is the same each time: card 1 gets -4, card 6 gets 1.
            for (var i = 0; i < 7; i++)
                m.At(0, i * 0.07f, 0, i * 23 % 11 - 5).Block(0, 0, 0, 1.25f, 0.06f, 1.75f, i == 6 ? Palette.Navy : Palette.White, Palette.White, 0.01f);
            // Repeats the turn of card 6 so that the mark lies square on the top card, whose face
            // is at 0.48. A change in the number of cards must be made here too.
            m.At(0, 0.485f, 0, 6 * 23 % 11 - 5).Disc(0, 0, 0, 0.36f, Palette.Sun, 4);
            m.At(1.5f, 0, 0.5f, 24).Block(0, 0, 0, 1.25f, 0.06f, 1.75f, Palette.White, Palette.White, 0.01f);
            m.At(1.5f, 0.07f, 0.5f, 24).Disc(0, 0, 0, 0.4f, Palette.Coral, 5);
        }),
        ("Board_Pencil", static m =>
        {
            m.Rod(new(-1.2f, 0.1f, 0), new(0.95f, 0.1f, 0), 0.1f, Palette.Teal, 6);
            m.Rod(new(0.95f, 0.1f, 0), new(1.25f, 0.1f, 0), 0.1f, Palette.Sand, 6, 0.02f);
            m.Rod(new(-1.4f, 0.1f, 0), new(-1.2f, 0.1f, 0), 0.1f, Palette.Coral, 6);
        }),
    ];

    /// <summary>
    /// Name is the end of the asset path, Item chooses what is drawn. The two dice share one
    /// drawing and differ by colour.
    /// </summary>
    private static readonly (string Name, string Item, SKColor Color)[] icons =
    [
        ("Bun", "Bun", Palette.Sand), ("Lunch", "Lunch", Palette.Coral), ("Heart", "Heart", Palette.Coral),
        ("Umbrella", "Umbrella", Palette.Teal), ("Dice_Even", "Die", Palette.Teal), ("Dice_Wild", "Die", Palette.Coral),
    ];

    /// <summary>By name and size. A stranger stands there as a person unknown so far.</summary>
    private static readonly (string Piece, string Figure, float Scale)[] figures =
    [
        ("Minion_Telly", "Telly", 1), ("Minion_Pailer", "Pailer", 1), ("Minion_Visor", "Visor", 1),
        ("Boss_Sentry", "Sentry", 1.25f), ("Boss_Ragbag", "Ragbag", 1.4f), ("Boss_Lanternking", "Lanternking", 1.1f),
    ];

    /// <summary>Eight rows of boards that go on beyond each edge: the table is one picture, which costs less than a lit floor.</summary>
    private static void Table(SKCanvas canvas)
    {
        const int Side = 1024, Board = Side / 8;
        canvas.Clear(wood);
        for (var row = 0; row < 8; row++)
        {
            // Joints and shades are scattered by remainders: row 3 has its joint at 143 and row 1
            // is lightened by 0.035. For these eight rows the 4 pixel joint stays inside the
            // picture, so the edge never cuts it.
            var (joint, color) = (row * 389 % Side, wood.Lit(row * 5 % 4 * 0.035));
            canvas.Fill($"R 0 {row * Board} {Side} {Board} 0", color);
            // The grain ends where it began.
            for (var line = 1; line < 5; line++)
            {
                var (y, wave) = (row * Board + line * Board / 5, (line * 7 + row * 3) % 9 - 4);
                // Both ends have the same y, which lets the picture repeat sideways without a step
                // in the grain.
                canvas.Stroke($"M0 {y} C{Side / 3} {y + wave} {Side * 2 / 3} {y - wave} {Side} {y}", wood.Shade().Alpha(0.16), 2);
            }
            // Seams and joints come after the grain, so that they cover it.
            canvas.Fill($"R 0 {row * Board} {Side} 4 0", wood.Shade().Alpha(0.9));
            canvas.Fill($"R 0 {row * Board + 4} {Side} 3 0", Palette.White.Alpha(0.16));
            canvas.Fill($"R {joint} {row * Board} 4 {Board} 0", wood.Shade().Alpha(0.9));
        }
    }

    public static void Write(Output output)
    {
        output.Add("Minigame/TBG/Table", "tile", Shapes.Picture(1024, 1024, Table));
        foreach (var (name, item, color) in icons)
            output.Add("Minigame/TBG/Icon/" + name, "png", Shapes.Picture(160, 160, canvas => Pictures.Thing(canvas, item, color, 160)));
        foreach (var (piece, figure, scale) in figures)
        {
            // First throws if no character has that id, so a wrong name in the table stops the
            // build here.
            var who = Character.All.Value.First(who => who.Id == figure);
            // A character without a weapon entry gets the controller for "none".
            var (model, controller) = ("Models/Figure_" + figure, Animations.Controller(who.Word("weapon", "none")));
            // Formatted invariantly because a scale such as 1.25 would otherwise take a decimal
            // comma under some cultures, and commas separate values in this text.
            output.Text("Minigame/TBG/Object/" + piece, "ui", FormattableString.Invariant($"""
                node {piece}
                  + TBGEncounterVisual
                  node Figure  scale={scale} angles=0,200,0
                    + MeshRenderer  Mesh={model} Texture={model}_Texture
                    + Animator  Controller={controller}
                  node Shade  at=0,0.02,0 angles=90,0,0
                    + SpriteRenderer  Texture=Effect/Sprite/Disc Size=1x0.8 Color=2A2E5C80

                """), model, model + "_Texture", controller, "Effect/Sprite/Disc");
        }
    }
}
