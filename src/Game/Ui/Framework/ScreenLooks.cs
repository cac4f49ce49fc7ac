using System.Globalization;
using System.Text;

namespace Zorv.Ui;

/// <summary>
/// What every screen's template builds on: styles, atlas, letters, captions and the kinds of lines that only this game has.
/// </summary>
public static class ScreenLooks
{
    private static readonly Dictionary<string, (string Kr, string Jp)> Captions = new(StringComparer.Ordinal);
    private static Language? lettersOf;

    /// <summary>Pictures that every start needs, decoded while other things are made ready.</summary>
    public static void Begin()
    {
        foreach (var address in new[] { "ui/atlas", "ui/title" })
            if (AssetLoader.Source.Find(address) != null)
                AssetLoader.Load(address).Release();
    }

    /// <summary>Before the first screen is built. What the content lacks stays out.</summary>
    public static void Prepare()
    {
        ScreenLines.Register();
        if (AssetLoader.Source.Find("ui/styles") != null && AssetLoader.LoadNow("ui/styles").Result is string styles)
            Styles.Load(styles);
        if (AssetLoader.Source.Find("ui/atlas") != null)
            SpriteAtlas.Default = AssetLoader.LoadNow("ui/atlas").As<SpriteAtlas>();
        Label.Localize = Localize;
        RefreshLanguage();
    }

    /// <summary>To be called when the player has chosen another language, and when its texts were loaded.</summary>
    public static void RefreshLanguage()
    {
        if (lettersOf != GameSetting.Language)
        {
            lettersOf = GameSetting.Language;
            var name = $"{GameSetting.Language}";
            if (!Fonts.IsKnown(name) && !Fonts.RegisterSystem(name, GameSetting.Language == Language.Jp ? "ja" : "ko"))
                Log.Error("This machine has no letters for Korean and Japanese; install Noto Sans CJK (Debian: fonts-noto-cjk).");
            Fonts.Default = name;
        }
        SpriteAtlas.Default?.Language = $"{GameSetting.Language}";
        LoadCaptions();
        Label.RefreshTexts();
    }

    /// <summary>Read past the loader, which would give back what it read before a patch.</summary>
    private static void LoadCaptions()
    {
        try
        {
            if (AssetLoader.Source.Find("ui/texts") is AssetEntry entry)
                ReadCaptions(Encoding.UTF8.GetString(AssetLoader.Source.Read(entry)));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            Log.Error("The captions stay as they were", error);
        }
    }

    /// <summary>Tables first, then what is delivered with the application, then what only templates say.</summary>
    public static string Localize(string key) =>
        DataManager.Get<LocalizeData>() is LocalizeData texts && texts.HasData(key) ? texts.GetText(key)
        : DataManager.Get<LocalizeInBuildData>() is LocalizeInBuildData builtIn && builtIn.HasData(key) ? builtIn.GetText(key)
        : Captions.TryGetValue(key, out var caption) ? GameSetting.Language == Language.Jp ? caption.Jp : caption.Kr
        : key;

    /// <summary>With values in the text's places. Numbers look alike on every machine: its own language isn't the game's.</summary>
    public static string Localize(string key, params ReadOnlySpan<object?> values) =>
        string.Format(CultureInfo.InvariantCulture, Localize(key), values);

    /// <summary>One caption a line: KEY = Korean | Japanese.</summary>
    private static void ReadCaptions(string text)
    {
        Captions.Clear();
        foreach (var line in text.Split('\n'))
        {
            var (equals, bar) = (line.IndexOf('='), line.IndexOf('|'));
            if (line.StartsWith('#') || equals < 0)
                continue;
            if (bar < equals || !Captions.TryAdd(line[..equals].Trim(), (Read(line[(equals + 1)..bar]), Read(line[(bar + 1)..]))))
                throw new FormatException($"The caption '{line.Trim()}' lacks a language or stands twice.");
        }

        static string Read(string part) => part.Trim().Replace("\\n", "\n");
    }
}
