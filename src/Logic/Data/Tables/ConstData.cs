/*
 * Keeps the first row of each constants table and offers it through static properties, so that
 * callers need no accessor in hand. Loading registers the tables, then LoadDataFromTables copies
 * the rows into fields; each static property finds the registered ConstData anew and reads its
 * field. MonthAndDay, a day of the year without a year, stands on its own.
 */
namespace Zorv.Data;

/// <summary>The game's constants: single-row tables. Each read deciphers, so a battle takes what it needs once.</summary>
public class ConstData : DataBase
{
    public const int BASIS_POINT = 10000;

    public ConstCommonExcel CommonConst;
    public ConstCombatExcel CombatConst;
    public ConstStrategyExcel StrategyConst;
    public ConstArenaExcel ArenaConst;
    public ConstAudioExcel AudioConst;
    public ConstNewbieContentExcel NewbieContentConst;
    public ConstEventCommonExcel EventConst;
    public ConstMiniGameShootingExcel MiniGameShootingConst;
    public ConstMinigameTBGExcel MinigameTBGConst;

    /// <summary>
    /// Holds all rows, including the first one, which is also ArenaConst.
    /// </summary>
    private ConstArenaExcel[] arenaRows = [];

    /// <summary>
    /// Throws while ConstData is not registered, which on a first load lasts until Initialize has
    /// returned; code that runs during that load must use the fields instead. As nothing is cached,
    /// a thread inside DataManager.Use reads the constants of its own set.
    /// </summary>
    private static ConstData Loaded => DataManager.Need<ConstData>();

    public static ConstCommonExcel CommonData => Loaded.CommonConst;
    public static ConstCombatExcel CombatData => Loaded.CombatConst;
    public static ConstStrategyExcel StrategyData => Loaded.StrategyConst;
    public static ConstArenaExcel ArenaData => Loaded.ArenaConst;

    /// <summary>The constants are those of the first row; the others only announce the end of their season.</summary>
    public static IReadOnlyList<ConstArenaExcel> ArenaNotices => Loaded.arenaRows;

    public static ConstAudioExcel AudioData => Loaded.AudioConst;
    public static ConstNewbieContentExcel NewbieContentData => Loaded.NewbieContentConst;
    public static ConstEventCommonExcel EventData => Loaded.EventConst;
    public static ConstMiniGameShootingExcel MiniGameShootingData => Loaded.MiniGameShootingConst;
    public static ConstMinigameTBGExcel MinigameTBGData => Loaded.MinigameTBGConst;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ConstCommonExcelTable>();
        LoadTableFromAsset<ConstCombatExcelTable>();
        LoadTableFromAsset<ConstStrategyExcelTable>();
        LoadTableFromAsset<ConstArenaExcelTable>();
        LoadTableFromAsset<ConstAudioExcelTable>();
        LoadTableFromAsset<ConstNewbieContentExcelTable>();
        LoadTableFromAsset<ConstEventCommonExcelTable>();
        LoadTableFromAsset<ConstConquestExcelTable>();
        LoadTableFromAsset<ConstMiniGameShootingExcelTable>();
        LoadTableFromAsset<ConstMinigameTBGExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        CommonConst = First(DataManager.GetTable<ConstCommonExcelTable>());
        // A side effect of loading: the wrap setting is passed on to LocalizeService, so a reload
        // of the constants renews it there, too.
        LocalizeService.WrapCharacters = CommonConst.UILabelCharacterWrap;
        CombatConst = First(DataManager.GetTable<ConstCombatExcelTable>());
        StrategyConst = First(DataManager.GetTable<ConstStrategyExcelTable>());
        ArenaConst = First(DataManager.GetTable<ConstArenaExcelTable>());
        arenaRows = [.. DataManager.GetTable<ConstArenaExcelTable>().Rows()];
        AudioConst = First(DataManager.GetTable<ConstAudioExcelTable>());
        NewbieContentConst = First(DataManager.GetTable<ConstNewbieContentExcelTable>());
        EventConst = First(DataManager.GetTable<ConstEventCommonExcelTable>());
        MiniGameShootingConst = First(DataManager.GetTable<ConstMiniGameShootingExcelTable>());
        MinigameTBGConst = First(DataManager.GetTable<ConstMinigameTBGExcelTable>());

        // Fails the load at once and names the row type, rather than letting a later read of some
        // constant fail.
        static TRow First<TRow>(ITable<TRow> table) =>
            table.Length > 0 ? table[0] : throw new DataException($"{typeof(TRow).Name} has no row, but its constants are needed.");
    }

    /// <summary>
    /// Needs ShopData and ItemData to be loaded, else Need throws. An id that is not found is only
    /// logged, and the other checks still run.
    /// </summary>
    public override bool ValidateExcel()
    {
        var shop = DataManager.Need<ShopData>();
        if (!DataManager.Need<ItemData>().HasData(CommonConst.CraftTicketItemUniqueId))
            DataValidator.WriteErrorLog(
                $"ConstCommonExcel.CraftTicketUniqueId {CommonConst.CraftTicketItemUniqueId} not found at ItemExcel");
        if (!shop.HasRecruitData(CommonConst.TutorialGachaShopId))
            DataValidator.WriteErrorLog(
                $"ConstCommonExcel.TutorialGachaShopId {CommonConst.TutorialGachaShopId} not found at ShopRecruitExcel");
        if (!shop.HasGoodsId(CommonConst.TutorialGachaGoodsId))
            DataValidator.WriteErrorLog(
                $"ConstCommonExcel.TutorialGachaGoodsId {CommonConst.TutorialGachaGoodsId} not found at GoodsExcel");
        return true;
    }
}

public class MonthAndDay(int month, int day) : IComparable<MonthAndDay>
{
    public int Month { get; set; } = month;
    public int Day { get; set; } = day;

    /// <summary>
    /// Compares numbers only, so the caller decides which clock and time zone supply the day.
    /// </summary>
    public bool IsToday(int month, int day) => Month == month && Day == day;

    /// <summary>
    /// Month decides before day, so 3/31 comes before 4/1; null sorts before any date.
    /// </summary>
    public int CompareTo(MonthAndDay? other) => other is null ? 1 : (Month, Day).CompareTo((other.Month, other.Day));
}
