using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What the dice journey needs beside its tiles: the enemies as pieces, and pictures of what one carries.</summary>
public static class BoardPieces
{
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

    public static void Write(Output output)
    {
        foreach (var (name, item, color) in icons)
            output.Add("Minigame/TBG/Icon/" + name, "png", Shapes.Picture(160, 160, canvas => Pictures.Thing(canvas, item, color, 160)));
        foreach (var (piece, figure, scale) in figures)
        {
            var who = Character.All.Value.First(who => who.Id == figure);
            var (model, controller) = ("Models/Figure_" + figure, Animations.Controller(who.Word("weapon", "none")));
            output.Text("Minigame/TBG/Object/" + piece, "ui", FormattableString.Invariant($"""
                node {piece}
                  + TBGEncounterVisual
                  node Figure  scale={scale} angles=0,200,0
                    + MeshRenderer  Mesh={model} Texture={model}_Texture
                    + Animator  Controller={controller}

                """), model, model + "_Texture", controller);
        }
    }
}
