/*
 * Holds the account's copy of one conquest and answers questions from it. Server data comes in
 * through the Sync methods: SyncConquestDBs replaces whole lists, SyncConquestDB merges what a
 * single call changed, and the two lobby checks fill the summary. The lists are null until
 * something arrives, and the questions take null as nothing held. The maps are built when first
 * asked for, from the id in ConquestInfoDB, and are dropped with the other records when info about
 * another conquest comes in. StartBattle needs only a saved battle, which may also come from a
 * login.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>The player's territory in a conquest: tiles taken, what stands on them, and what the map still has to present.</summary>
public sealed partial class ConquestContentObject : IAccountPart
{
    /// <summary>
    /// How many empty steps the summary gets when no records are held, under the keys 0 to 3.
    /// </summary>
    private const int StepCount = 4;

    /// <summary>
    /// Set by a lobby check, or built from the records when it is asked for while null.
    /// ClearClientCache leaves it alone; only Forget drops it.
    /// </summary>
    private ConquestSummary? conquestSummary;
    /// <summary>
    /// Tied to the event id it was built with, so it must be dropped whenever ConquestInfoDB moves
    /// to another conquest.
    /// </summary>
    private ConquestTileMapDataContainer? mapDataContainer;

    public ConquestInfoDB? ConquestInfoDB { get; private set; }

    public List<ConquestTileDB>? ConquestedTileDBs { get; private set; }

    /// <summary>One that is dead stays in the list.</summary>
    public List<ConquestEventObjectDB>? ConquestObjectDBs { get; private set; }

    public List<ConquestEchelonDB>? ConquestEchelonDBs { get; private set; }

    public ConquestStageSaveDB? ConquestStageSaveDB { get; private set; }

    /// <summary>The highest open step.</summary>
    public Dictionary<StageDifficulty, int>? DifficultyStepDict { get; private set; }

    /// <summary>The map screen takes them out.</summary>
    public List<ConquestDisplayInfo>? ConquestDisplayInfos { get; private set; }

    public bool IsFirstEnter { get; private set; }

    public bool ConquestRewardEventLobbyReddot { get; set; }

    public int? AlarmPhaseToShow { get; private set; }

    /// <summary>Of the tile that is selected on the map.</summary>
    public ConquestTileExcel CurrentTileExcelCache { get; set; }

    /// <summary>
    /// Drops what belongs to the conquest at hand. The summary, the red dot, the alarm phase and
    /// the selected tile outlive it, and Forget clears those too.
    /// </summary>
    public void ClearClientCache()
    {
        ConquestInfoDB = null;
        ConquestedTileDBs = null;
        ConquestObjectDBs = null;
        ConquestEchelonDBs = null;
        ConquestStageSaveDB = null;
        DifficultyStepDict = null;
        ConquestDisplayInfos = null;
        IsFirstEnter = false;
        mapDataContainer = null;
    }

    public void Forget()
    {
        ClearClientCache();
        conquestSummary = null;
        ConquestRewardEventLobbyReddot = false;
        AlarmPhaseToShow = null;
        CurrentTileExcelCache = default;
    }

    public void ClearFirstEnterInfo() => IsFirstEnter = false;

    // What the server says.

    /// <summary>All of a conquest; what is left out stays as it was.</summary>
    public void SyncConquestDBs(ConquestInfoDB? infoDB, List<ConquestTileDB>? tileDBs, List<ConquestEventObjectDB>? eventObjectDBs,
        List<ConquestEchelonDB>? echelonDBs, Dictionary<StageDifficulty, int>? diffstepDict, bool isFirstEnter,
        List<ConquestDisplayInfo>? conquestDisplayInfos)
    {
        // Must come before the lines below, which keep the old value for whatever is null. If
        // event 1 is held and event 2 arrives without tiles, the tiles of 1 are gone by then and
        // FillMissing supplies an empty list.
        if (infoDB != null && ConquestInfoDB != null && ConquestInfoDB.EventContentId != infoDB.EventContentId)
            ClearClientCache();
        ConquestInfoDB = infoDB ?? ConquestInfoDB;
        ConquestedTileDBs = tileDBs ?? ConquestedTileDBs;
        ConquestObjectDBs = eventObjectDBs ?? ConquestObjectDBs;
        ConquestEchelonDBs = echelonDBs ?? ConquestEchelonDBs;
        DifficultyStepDict = diffstepDict ?? DifficultyStepDict;
        IsFirstEnter = isFirstEnter;
        // Comes after the assignments because TellTiles reads both the new event id and the new
        // tiles.
        if (tileDBs != null)
            TellTiles();
        // Guarantees the list that the next line adds to.
        FillMissing();
        // Added and not replaced, so what the map hasn't taken out yet still waits its turn.
        ConquestDisplayInfos.AddRange(conquestDisplayInfos ?? []);
    }

    /// <summary>What one call has changed.</summary>
    public void SyncConquestDB(ConquestInfoDB? infoDB, ConquestTileDB? tileDB, List<ConquestEventObjectDB>? objectDBs,
        List<ConquestEchelonDB>? echelonDBs, List<ConquestDisplayInfo>? conquestDisplayInfos)
    {
        // The lists must exist before the merging below, since this may be the first data to
        // arrive.
        FillMissing();
        ConquestInfoDB = infoDB ?? ConquestInfoDB;
        ConquestDisplayInfos.AddRange(conquestDisplayInfos ?? []);
        if (tileDB != null)
        {
            // Tile id and event id together make the key: a known tile is replaced where it
            // stands, a new one goes to the end.
            Put(ConquestedTileDBs, tileDB, known => known.TileUniqueId == tileDB.TileUniqueId
                && known.EventContentId == tileDB.EventContentId);
            TellTiles();
        }
        // Objects are matched by their own id and not by tile, so one tile can hold several.
        foreach (var found in objectDBs ?? [])
            SyncSingleConquestObject(found);
        foreach (var echelon in echelonDBs ?? [])
            Put(ConquestEchelonDBs, echelon, known => known.TileUniqueId == echelon.TileUniqueId
                && known.EventContentId == echelon.EventContentId);
    }

    /// <summary>
    /// Tells the compiler that these are set after the call, which is why SyncConquestDBs and
    /// SyncConquestDB use them without null checks. A property dropped from the method body must be
    /// dropped here as well.
    /// </summary>
    [MemberNotNull(nameof(ConquestInfoDB), nameof(ConquestedTileDBs), nameof(ConquestObjectDBs), nameof(ConquestEchelonDBs),
        nameof(ConquestDisplayInfos))]
    private void FillMissing()
    {
        ConquestInfoDB ??= new();
        ConquestedTileDBs ??= [];
        ConquestObjectDBs ??= [];
        ConquestEchelonDBs ??= [];
        ConquestStageSaveDB ??= new();
        DifficultyStepDict ??= [];
        ConquestDisplayInfos ??= [];
    }

    /// <summary>Some stories open with a tile.</summary>
    private void TellTiles()
    {
        // Without info there is no event id to file the tiles under.
        if (ConquestInfoDB != null)
            ZorvAccount.Instance.OpenCondition.SyncScenarioModeConquestTileDB(ConquestInfoDB.EventContentId, ConquestedTileDBs);
    }

    /// <summary>
    /// Replaces the first record that matches and keeps its place in the list; FindIndex gives -1
    /// when none does, and then the record is added.
    /// </summary>
    private static void Put<T>(List<T> records, T record, Predicate<T> isSame)
    {
        var at = records.FindIndex(isSame);
        if (at < 0)
            records.Add(record);
        else
            records[at] = record;
    }

    /// <summary>
    /// Makes the list if need be, so a single object can arrive before any full sync.
    /// </summary>
    public void SyncSingleConquestObject(ConquestEventObjectDB? objectDB)
    {
        if (objectDB != null)
            Put(ConquestObjectDBs ??= [], objectDB, known => known.ConquestObjectDBId == objectDB.ConquestObjectDBId);
    }

    /// <summary>
    /// Only marks the object as dead, so whoever reads the list has to test IsAlive. An unknown id
    /// changes nothing.
    /// </summary>
    public void RemoveEventObjectDB(long objectDBId)
    {
        if (ConquestObjectDBs?.Find(known => known.ConquestObjectDBId == objectDBId) is ConquestEventObjectDB found)
            found.IsAlive = false;
    }

    /// <summary>
    /// Replaces the team of a tile that already has one. The pattern fails both for a missing list,
    /// where the index is null, and for -1, so a team on a new tile isn't added here.
    /// </summary>
    public void SyncConquestEchelonDB(ConquestEchelonDB? conquestEchelonDB)
    {
        if (conquestEchelonDB != null
            && ConquestEchelonDBs?.FindIndex(known => known.TileUniqueId == conquestEchelonDB.TileUniqueId) is >= 0 and var at)
            ConquestEchelonDBs[at] = conquestEchelonDB;
    }

    /// <summary>
    /// Null is stored as it comes, unlike in the other syncs; after that there is no battle to
    /// retry and no tile under battle.
    /// </summary>
    public void SyncConquestStageSaveDB(ConquestStageSaveDB? saveDB) => ConquestStageSaveDB = saveDB;

    /// <summary>
    /// A null response leaves everything as it was. The consumed amount lives in the info record,
    /// so an info is made for it when none is held yet.
    /// </summary>
    public void SyncEventLobbyConquestControllerInfo(ConquestCheckResponse? response)
    {
        if (response == null)
            return;
        ConquestRewardEventLobbyReddot = response.CanReceiveCalculateReward;
        AlarmPhaseToShow = response.AlarmPhaseToShow;
        (ConquestInfoDB ??= new()).CumulatedConditionValue = response.ParcelConsumeCumulatedAmount;
        conquestSummary = response.ConquestSummary;
    }

    /// <summary>
    /// Turns the main story's summary into the ordinary form, so readers need to know only one. The
    /// red dot goes out, and a response without a summary stores null, which makes the next
    /// GetConquestSummary build one from the records.
    /// </summary>
    public void SyncMainstoryEventLobbyConquestControllerInfo(ConquestMainStoryCheckResponse? response)
    {
        if (response == null)
            return;
        ConquestRewardEventLobbyReddot = false;
        conquestSummary = response.ConquestMainStorySummary is not ConquestMainStorySummary summary ? null
            : new(summary.EventContentId, summary.Difficulty,
            (summary.ConquestStepSummaryDict ?? []).ToDictionary(static pair => pair.Key, static pair => new ConquestStepSummary
            {
                ConqueredTileCount = pair.Value.ConqueredTileCount,
                AllTileCount = pair.Value.AllTileCount,
                IsStepOpen = pair.Value.IsStepOpen,
            }));
    }

    // Questions.

    /// <summary>The maps of the conquest that the account holds records of.</summary>
    public ConquestTileMapDataContainer? MapDataContainer =>
        mapDataContainer ??= ConquestInfoDB is { EventContentId: not 0 and var id } ? new(id) : null;

    /// <summary>
    /// The argument counts only while no info is held; otherwise the summary is built for the
    /// conquest in the records. A summary that is already there is returned whatever id is asked
    /// for.
    /// </summary>
    public ConquestSummary? GetConquestSummary(long eventContentId)
    {
        if (conquestSummary == null)
            RefreshConquestSummaryByConquestInfoDB(ConquestInfoDB?.EventContentId ?? eventContentId);
        return conquestSummary;
    }

    public void RefreshConquestSummaryByConquestInfoDB(long eventContentId)
    {
        // With nothing to count, the lobby still gets an entry for each of the four steps, all of
        // them blank.
        if (eventContentId == 0 || ConquestInfoDB is not ConquestInfoDB info)
        {
            conquestSummary = new(eventContentId, StageDifficulty.Normal, Enumerable.Range(0, StepCount)
                .ToDictionary(static step => step, static _ => new ConquestStepSummary()));
            return;
        }
        // Without maps of normal difficulty the summary stays as it was, which can be null.
        if (DataManager.Need<ConquestData>().GetDifficultyToMapExcelData(info.EventContentId)?.GetValueOrDefault(StageDifficulty.Normal) is not
            List<ConquestMapExcelData> maps)
            return;
        // Below every step number, so that no step passes the test step <= open when the highest
        // open step isn't known.
        var open = DifficultyStepDict?.TryGetValue(StageDifficulty.Normal, out var highest) == true ? highest : -1;
        // Positions in the list serve as step numbers: three maps give the keys 0, 1 and 2. Where
        // the service returns null, the step gets blank counts and only its open state; with 1 as
        // the highest, steps 0 and 1 are open and 2 is not.
        conquestSummary = new(info.EventContentId, StageDifficulty.Normal, Enumerable.Range(0, maps.Count)
            .ToDictionary(static step => step, step => ConquestService.CreateConquestStepSummary(info.EventContentId, step, open,
                MapDataContainer?.GetConquestTileMap(StageDifficulty.Normal, step), ConquestedTileDBs, ConquestObjectDBs)
                ?? new ConquestStepSummary { IsStepOpen = step <= open }));
    }

    public ConquestTileDB? GetTileDB(long tileUniqueId) => ConquestedTileDBs?.Find(tile => tile.TileUniqueId == tileUniqueId);

    /// <summary>Bases on which students can work.</summary>
    public List<ConquestTileDB> GetOperatableTileDBList(StageDifficulty currentStageDifficulty) =>
        [.. (ConquestedTileDBs ?? []).Where(record => record is { Level: not 0, IsThreeStarClear: true } && record.Difficulty == currentStageDifficulty
            && MapDataContainer?.Find(record)?.ConquestTileExcel.TileType == ConquestTileType.Base
            && ConquestObjectDBs?.Exists(thing => thing is ConquestErosionDB { IsAlive: true } && thing.TileUniqueId == record.TileUniqueId) != true)];

    /// <summary>Of the battle under way, whichever unit is asked for.</summary>
    public bool TryGetTileDBByUnitId(long unitId, [NotNullWhen(true)] out ConquestTileDB? tileDB)
    {
        // The tile comes from the saved battle, so the answer is false without one, and also when
        // the tile has no record yet.
        tileDB = ConquestStageSaveDB == null ? null : GetTileDB(ConquestStageSaveDB.TileUniqueId);
        return tileDB != null;
    }

    public bool TryGetConquestErosionDB(long eventContentId, int step, [NotNullWhen(true)] out ConquestErosionDB? erosionDB)
    {
        // Goes from the event to its mass erosions, from those to the first row of the step, and
        // from the row's Id to the record with the same ObjectId. IsAlive isn't asked, so a beaten
        // erosion is found as well.
        erosionDB = DataManager.Need<ConquestData>().TryGetMassErosionExcelByEventContentId(eventContentId, out var erosions)
            && erosions.MassErosionDataByPhase.Values.FirstOrDefault(row => row.StepIndex == step) is ConquestErosionExcelData row
                ? ConquestObjectDBs?.OfType<ConquestErosionDB>().FirstOrDefault(erosion => erosion.ObjectId == row.Id) : null;
        return erosionDB != null;
    }

    /// <summary>
    /// An allowance of 3 with 1 borrowed today gives (2, 3). Without info or a row for the event
    /// both numbers are 0.
    /// </summary>
    public (int Remain, int Total) TodayConquestRentRemainCount =>
        ConquestInfoDB != null && DataManager.Need<ConquestData>().TryGetConquestEventExcel(ConquestInfoDB.EventContentId, out var row)
        ? (row.AssistCount - ConquestInfoDB.TodayConquestRentCount, row.AssistCount) : (0, 0);

    /// <summary>A team that only manages a base may borrow without end.</summary>
    public static int TodayOperationRentRemainCount => int.MaxValue;

    /// <summary>
    /// The tile in question is left out, so a borrowed student who already stands there doesn't
    /// block their own team.
    /// </summary>
    public bool IsUsedInOtherOperationTile(AssistCharacterDB assistCharacterDB, long tileUniqueId) =>
        ConquestEchelonDBs?.Exists(echelon => echelon.TileUniqueId != tileUniqueId
            && echelon.AssistUseInfo?.CharacterDBId == assistCharacterDB.AssistCharacterServerId) == true;

    public List<EchelonObject> GetEchelonObjectListFromConquestEchelonDBs() =>
        [.. (ConquestEchelonDBs ?? []).Select(static echelon => new EchelonObject(echelon.EchelonDB!))];

    // Battles.

    /// <summary>Also a battle that a login finds unfinished.</summary>
    public static void StartBattle(ConquestStageSaveDB? stageSaveDB)
    {
        // Null starts nothing. The unit is looked up inside the delegate, so a save that names an
        // unknown unit throws when the battle's setting is made, not here.
        if (stageSaveDB is ConquestStageSaveDB save)
            BattleEntry.Start(() => DataManager.Need<ConquestData>().TryGetUnitExcel(save.StageUniqueId, out var row)
                ? BattleSettingFactory.CreateConquestBattle(save.StageUniqueId, row.GroundId, save.LastEnterStageEchelonNumber,
                    save.EventContentId, save.AssistCharacterDB, save.TileUniqueId, save.UseManageEchelon)
                : throw new DataException($"There is no conquest unit {save.StageUniqueId}."), nameof(UIFormation), nameof(UIConquest));
    }

    public void ConquestBattleRetry() => StartBattle(ConquestStageSaveDB);
}
