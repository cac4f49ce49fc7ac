using System.Globalization;
using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The people of a song: those that walk towards the singer in time, the singer, and those that listen.</summary>
public static class RhythmFigures
{
    private const string Pictures = "Effect/Rhythm/Crowd_";

    /// <summary>Of the first row, where the picture has it a little right of the singer.</summary>
    private const int FirstSeat = 3;

    /// <summary>"Character/Note_Visor" and so on.</summary>
    private static readonly string[] walkers = ["Visor", "Telly", "Pailer", "Ragbag", "Sentry", "Lanternking"];

    public const string Singer = "Ren";

    /// <summary>People of the town that fill the rows around the students: hair, fringe, eyes, clothes, neck.</summary>
    private static readonly Character[] guests =
    [
        .. new[]
        {
            "bob 6B4A3E|soft|round 5E9A6B|cardigan E9A98C cocoa white|none", "short 2F3142|up|sharp 6F86A6|hoodie 5C9E94 white white|none",
            "pony A8683C|curtain|droopy 7A5C48|vest 7C6FA8 sun white|tie coral", "wavy D9C08A|parted|round 4E93AE|parka C96F5E paper navy|scarf sun",
            "short 8A8F9C|swept|sleepy 56657F|blazer 4F6F9A white white|tie sun", "straight 3B2F3A|blunt|cat B86A4A|kimono D98FA0 plum white|none",
            "twin 5B6E4A|peak|wide 8FB36A|overall E0B45A white 8FB9C2|none", "bob B4554A|wild|round 3E7C86|cardigan 8FB36A white paper|bow navy",
        }.Select(static (look, number) =>
        {
            var words = look.Split('|');
            return new Character($"Guest{number}", $"[look]\nhair {words[0]}\nfringe {words[1]}\neyes {words[2]}\nclothes {words[3]}\nneck {words[4]}\n");
        }),
    ];

    public static void Write(Output output)
    {
        foreach (var who in Character.All.Value)
            if (walkers.Contains(who.Id))
                Walker(output, who);
            else if (who.Id == Singer)
                Sing(output, who);
            else if (!who.IsEnemy)
                Listen(output, who);
        foreach (var guest in guests)
            Listen(output, guest);
        // Ends and ticks of a held note have no figure, only their mark.
        output.Text("Character/RG_Sweeper_Razodida_Taser_LongEndDummy", "ui", "node LongEnd\n  + MinigameNoteObject\n");
    }

    /// <summary>As part of a stage: a player without a miss meets him in person.</summary>
    public const string KingsVisit = """
          node KingsVisit
            + MinigameEventHandler
            + MinigameConditionCurrentCombo  ConditionComboNum=50
            + MinigameCommandChangeEnemy  Probability=2 CharacterAddressablePath=Character/Note_Lanternking

        """;

    private static string Bones()
    {
        var text = new StringBuilder();
        Objects.Bones(text, -1, "  ", 0, static _ => false);
        return text.ToString();
    }

    private static void Walker(Output output, Character who)
    {
        var model = "Models/Figure_" + who.Id;
        // The king would hide all that come behind him.
        var size = who.Id == "Lanternking" ? 0.95f : 1;
        output.Text("Character/Note_" + who.Id, "ui", string.Create(CultureInfo.InvariantCulture, $"""
            node Note_{who.Id}  angles=0,180,0 scale={size}
              + MinigameNoteObject
              + MeshRenderer  Mesh={model} Texture={model}_Texture
              + Animator  Controller=Animation/Rhythm_Note

            """) + Bones(), model, model + "_Texture", "Animation/Rhythm_Note");
    }

    private static void Sing(Output output, Character who)
    {
        var model = "Models/Figure_" + who.Id;
        output.Text("Character/Singer_" + who.Id, "ui", $"""
            node Singer  angles=0,38,0
              + MeshRenderer  Mesh={model} Texture={model}_Texture Material=@{Mouths.Material}
              + Animator  Controller=Animation/Rhythm_Singer
              + MinigameRhythmCharacterAnimationEventReceiver
              {Mouths.Line("Singer")}
              {Eyelids.Line("Singer")}
              node Shade  at=0,0.03,0 angles=90,0,0
                + SpriteRenderer  Texture=Effect/Sprite/Disc Size=0.66x0.5 Color=2A2E5C80

            """ + Bones(), model, model + "_Texture", Mouths.Material, "Effect/Sprite/Disc", "Animation/Rhythm_Singer");
    }

    /// <summary>Two pictures each: listening, and jumping.</summary>
    private static void Listen(Output output, Character who)
    {
        var figure = new Figure(who);
        var texture = figure.Picture();
        var cheer = Poses.All.First(static pose => pose.Name == "VictoryEnd");
        var rest = Poses.All.First(static pose => pose.Name == "Cafe_Idle");
        foreach (var (name, pose) in new[] { ("Idle", rest.At(0.2f)), ("Fever", cheer.At(0.4f)) })
        {
            var render = new Render(190, 250, new(0, 0.85f, 5), new(0, 0.78f, 0), 19);
            render.Draw(figure.Solid, texture, Matrix4x4.CreateRotationY(0.15f), Poses.Skin(pose, 0));
            using var photo = render.Finish();
            output.Add($"{Pictures}{who.Id}_{name}", "png",
                Shapes.Picture(190, 250, canvas => canvas.DrawImage(photo, 0, 0, SKSamplingOptions.Default)));
        }
    }

    private static string[] Listeners => [.. Character.All.Value.Where(static who => !who.IsEnemy && who.Id != Singer).Select(static who => who.Id)];

    public static IEnumerable<string> CrowdNeeds =>
        Listeners.Concat(guests.Select(static guest => guest.Id)).SelectMany(static who => new[] { $"{Pictures}{who}_Idle", $"{Pictures}{who}_Fever" });

    /// <summary>
    /// As part of a stage: two rows behind the way, the second a little higher. Each student stands there once, in the middle of the first
    /// row, with people of the town around them, in less of the light.
    /// </summary>
    public static string Crowd()
    {
        var text = new StringBuilder("  node Crowd\n    + MinigameRhythmCrowdController\n");
        foreach (var (look, jump, seconds) in new[] { ("Idle", 0.05f, 0.5f), ("Fever", 0.34f, 0.24f) })
        {
            text.Append(CultureInfo.InvariantCulture, $"    node CHR_{look}{(look == "Fever" ? "  hidden" : "")}\n");
            for (var i = 0; i < 34; i++)
            {
                var seat = i / 2 - FirstSeat;
                var isSeen = i % 2 == 0 && seat >= 0 && seat < Listeners.Length;
                var who = isSeen ? Listeners[seat] : guests[(i * 3 + i / 8) % guests.Length].Id;
                var color = (isSeen, look == "Fever") switch
                {
                    (true, true) => "FFFFFF",
                    (true, false) => "A8A0D0",
                    (false, true) => "A9A2D0",
                    (false, false) => i % 2 == 0 ? "928AC0" : "7A73AA",
                };
                var place = new Vector3(-3.1f - i % 2 * 0.9f, 0.78f + i % 2 * 0.3f, -5.5f + i * 0.68f);
                var at = FormattableString.Invariant($"{place.X:0.##},{place.Y:0.##},{place.Z:0.##}");
                var above = FormattableString.Invariant($"{place.X:0.##},{place.Y + jump:0.##},{place.Z:0.##}");
                // Neighbours don't jump together.
                var pause = seconds + i * 7 % 5 * 0.03f;
                text.Append(CultureInfo.InvariantCulture, $"""
                          node C{look}{i}  at={at} angles=0,-90,0
                            + SpriteRenderer  Texture={Pictures}{who}_{look} Size=1.28x1.68 Color={color}
                            + TweenPosition  From={at} To={above} Duration={pause:0.##} Wrap=PingPong PlayOnEnable=true

                    """);
            }
        }
        return text.ToString();
    }
}
