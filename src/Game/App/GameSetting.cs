using System.Globalization;

namespace Zorv.App;

public static class GameSetting
{
    public static Language Language { get; set; } = Language.Kr;

    /// For names in order, and for dates, times and numbers.
    public static CultureInfo LanguageCultureInfo => CultureInfo.GetCultureInfo(Language == Language.Jp ? "ja-JP" : "ko-KR");
}
