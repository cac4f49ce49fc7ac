namespace Zorv.Screens;

/// <summary>Each conquest has words of its own for its steps, its tiles and what is done there.</summary>
internal static class ConquestWords
{
    private static string Word(ConquestTileExcel tile, Func<ConquestEventExcel, string> word) =>
        DataManager.Need<ConquestData>().TryGetConquestEventExcel(tile.EventId, out var row) ? ScreenLooks.Localize(word(row)) : "";

    /// <summary>Which step a tile belongs to. Several steps may share its row.</summary>
    public static string Step(ConquestTile tile) => Step(tile.ConquestTileExcel, tile.Step);

    public static string Step(ConquestTileExcel tile, int step) =>
        ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_STEP", step + 1, Word(tile, static row => row.LocalizeStep));

    /// <summary>In the popups of a fight.</summary>
    public static string StepOfFight(ConquestTile tile) => tile.Unit?.ConquestUnitExcel.EnemyType switch
    {
        ConquestEnemyType.UnexpectedEvent => ScreenLooks.Localize("UI_CONQUESTLOBBY_UNEXPECTEDEVENT_TEXT"),
        ConquestEnemyType.Challenge => ScreenLooks.Localize("UI_EVENT_LOCKSTAGE_TEXT_VERYHARD"),
        _ => Step(tile),
    };

    public static string Manage(ConquestTile tile) => Word(tile.ConquestTileExcel, static row => row.LocalizeManage);

    public static string Upgrade(ConquestTile tile) => Word(tile.ConquestTileExcel, static row => row.LocalizeUpgrade);

    public static string Tile(ConquestTile tile) => Word(tile.ConquestTileExcel, static row => row.LocalizeTile);

    /// <summary>What comes over the land unasked.</summary>
    public static string Sudden(ConquestTile tile) => Word(tile.ConquestTileExcel, static row =>
        row.ConquestEventType == ConquestEventType.Event01 ? row.LocalizeUnexpected : row.LocalizeErosions);
}
