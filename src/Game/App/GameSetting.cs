namespace Zorv.App;

public static class GameSetting
{
    public static Language Language { get; set; } = Language.Kr;
}
