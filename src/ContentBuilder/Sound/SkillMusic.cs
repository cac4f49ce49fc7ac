using Zorv.Presentation;

namespace Zorv.ContentBuilder;

/// <summary>A few bars for a student's EX skill: content/sound/ex/Ren.song. They take over from the battle's song while they last.</summary>
public static class SkillMusic
{
    public static IEnumerable<string> Files =>
        Directory.EnumerateFiles(Path.Combine(Sources.Content, "sound", "ex"), "*.song").Order(StringComparer.Ordinal);

    private static readonly Lazy<Dictionary<string, float>> lengths =
        new(static () => Files.Select(static file => new Song(file)).ToDictionary(static song => song.Name, static song => song.Length));

    private static string Effect(string student) => $"Characters/FX_{student}_ExMusic";

    /// <summary>The sound, and the effect on the student that carries it.</summary>
    public static void Write(Output output, string file)
    {
        var song = new Song(file);
        var (clip, effect) = ($"Audio/SkillMusic/{song.Name}", "Effect/" + Effect(song.Name));
        Ogg.Write(output, [(clip, song.Play())], 5);
        output.Text(effect, "ui", $"""
            node FX_{song.Name}_ExMusic
              + ParticleEffect
              + EXSkillBGMPlay  Clip={clip}

            """, clip);
    }

    /// <summary>Hangs from the student that uses the skill; null for one without music.</summary>
    internal static VisualEffectData? Of(Character? owner) => owner is null || !lengths.Value.TryGetValue(owner.Id, out var seconds) ? null
        : new()
        {
            PrefabPath = Effect(owner.Id),
            DurationSecond = seconds,
            PositionSetting = new() { PositionSource = EffectPositionSource.Invoker, IsAttachToTarget = true },
        };
}
