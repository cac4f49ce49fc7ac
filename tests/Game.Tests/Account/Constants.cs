namespace Zorv.Game.Tests.Accounts;

internal static class Constants
{
    private static readonly string[] Tables =
        ["ConstCombat", "ConstStrategy", "ConstArena", "ConstAudio", "ConstNewbieContent", "ConstEventCommon", "ConstConquest",
            "ConstMiniGameShooting", "ConstMinigameTBG"];

    /// <summary>The game's constants, of which only the common ones named here are not 0.</summary>
    public static void LoadConstants(this Data.TablesInMemory tables, object common)
    {
        tables.With("ConstCommon", common);
        foreach (var table in Tables)
            tables.With(table, new { });
        tables.Load<ConstData>();
    }
}
