using System.Globalization;

namespace Zorv.App;

/// <summary>The game's language and what follows from it. The configuration keeps its name; it is never read back.</summary>
public static class GameSetting
{
    public const Language DefaultLanguage = Language.Jp;

    private const string Key = "Language";

    private static Language language = Language.Kr;

    public static float FontScale { get; private set; } = 0.95f;

    /// <summary>For names in order, and for dates, times and numbers.</summary>
    public static CultureInfo LanguageCultureInfo { get; private set; } = CultureInfo.GetCultureInfo("ko-KR");

    public static Language Language
    {
        get
        {
            if (GameConfig.Instance.IsLoaded && !GameConfig.Instance.ContainsKey(Key))
            {
                language = DefaultLanguage;
                SetCultureInfo();
                GameConfig.Instance.Set(Key, language.ToString());
            }
            return language;
        }
        set
        {
            language = value;
            GameConfig.Instance.Set(Key, value.ToString());
            SetCultureInfo();
            SetFontScale();
        }
    }

    public static void SetCultureInfo() => LanguageCultureInfo = language switch
    {
        Language.Jp => CultureInfo.GetCultureInfo("ja-JP"),
        Language.Kr => CultureInfo.GetCultureInfo("ko-KR"),
        _ => CultureInfo.CurrentCulture,
    };

    public static void SetFontScale() => FontScale = language == Language.Jp ? 0.95f : 1;
}
