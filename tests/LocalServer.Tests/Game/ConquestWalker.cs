/*
 * Readies a guest account for conquest and plays its battles through the server's calls. The
 * constructor fills the stage book, level and purse and saves a team, and the later calls fight
 * with that team. Fight takes one tile that a unit holds, Free fights one flood, and TakeAll goes
 * over a land's tiles until a whole pass wins nothing. Game data is read through Look, which holds
 * the sample tables for the length of one question.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>An account that can take any land, and the calls with which it does.</summary>
internal sealed class ConquestWalker
{
    private readonly Guest guest;

    public ConquestWalker(Guest guest)
    {
        this.guest = guest;
        // Range(1, 5) gives stages 1011101 to 1011105, which then count as cleared at the call's
        // own time.
        guest.Do(static call => call.Change(Books.Stages).Histories.AddRange(Enumerable.Range(1, 5).Select(stage => new CampaignStageHistoryDB
        {
            StageUniqueId = 1011100 + stage,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = call.Now,
        })));
        guest.Do(static call => call.Ledger.Change(call.Ledger.Account).Level = 30);
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 900);
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.Gold, 200_000);
        Team = new EchelonDB { EchelonType = EchelonType.Conquest, EchelonNumber = 1 };
        Team.MainSlotServerIds.AddRange(guest.Students.Where(IsFighter).Take(4).Select(static student => student.ServerId));
        // The server's answer replaces the draft, so battle summaries are built from the team as
        // it was saved.
        Team = guest.Ask<EchelonSaveResponse>(new EchelonSaveRequest { EchelonDB = Team }).EchelonDB!;
    }

    public EchelonDB Team { get; }

    public long Points => guest.Purse.CurrencyDict[CurrencyTypes.ActionPoint];

    /// <summary>
    /// The tables are let go when this returns, so a query has to be finished inside the question,
    /// which is why TakeAll ends its own with ToList.
    /// </summary>
    public static T Look<T>(Func<T> ask)
    {
        using var tables = SampleWorld.Tables.Use();
        return ask();
    }

    private static bool IsFighter(CharacterDB student) => Look(() =>
        DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row) && row.SquadType == SquadType.Main);

    public long TileOf(string map, long unit) => Look(() => ConquestTileMap.Find(map)!.conquestUnitList.Find(known =>
        known.ConquestUnitId == unit)!.TileUniqueId);

    /// <summary>
    /// Echelon 1 is the number under which the constructor saved the team.
    /// </summary>
    public static ConquestConquerWithBattleStartRequest Entry(long land, long tile, StageDifficulty difficulty = StageDifficulty.Normal) =>
        new() { EventContentId = land, Difficulty = difficulty, TileUniqueId = tile, EchelonNumber = 1 };

    public ConquestConquerWithBattleResultResponse Fight(long land, long tile, long unit, StageDifficulty difficulty = StageDifficulty.Normal)
    {
        // The entry must come first and name the same land, tile and difficulty as the result.
        guest.Ask<ConquestConquerWithBattleStartResponse>(Entry(land, tile, difficulty));
        return guest.Ask<ConquestConquerWithBattleResultResponse>(new ConquestConquerWithBattleResultRequest
        {
            EventContentId = land,
            Difficulty = difficulty,
            TileUniqueId = tile,
            BattleSummary = StageTests.Fought(unit, Team),
        });
    }

    public ConquestErosionBattleResultResponse Free(long land, ConquestErosionDB flood)
    {
        var entry = guest.Ask<ConquestErosionBattleStartResponse>(new ConquestErosionBattleStartRequest
        {
            EventContentId = land,
            ConquestObjectDBId = flood.ConquestObjectDBId,
            EchelonNumber = 1,
        });
        // The stage for the summary comes from the answer to the start, so the two calls cannot
        // change places.
        return guest.Ask<ConquestErosionBattleResultResponse>(new ConquestErosionBattleResultRequest
        {
            EventContentId = land,
            ConquestObjectDBId = flood.ConquestObjectDBId,
            BattleSummary = StageTests.Fought(entry.ConquestStageSaveDB!.StageUniqueId, Team),
        });
    }

    /// <summary>All that can be had today, in any order that the rules allow. The points for it are there.</summary>
    public void TakeAll(long land)
    {
        // Several steps can name the same map, and Distinct keeps its tiles from being listed
        // twice.
        var maps = Look(() => DataManager.Need<ConquestData>().GetDifficultyToMapExcelData(land)![StageDifficulty.Normal]
            .Select(static step => step.ConquestTileMapName).Distinct().Select(static name => ConquestTileMap.Find(name)!).ToList());
        var tiles = Look(() => maps.SelectMany(static map => map.conquestTileList).Where(static tile =>
            tile.ConquestTileExcel.TileType != ConquestTileType.Start)
            .Select(static tile => (tile.TileUniqueId, tile.Unit?.ConquestUnitId)).ToList());
        // Taking one tile may open another, so a pass that took any is followed by one more, and
        // the first that takes none ends it.
        for (var taken = true; taken;)
        {
            taken = false;
            // The loop runs over a copy because taken tiles leave the list on the way.
            foreach (var (tile, unit) in tiles.ToList())
            {
                guest.Give(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 20);
                // For a tile without a unit the question is the conquest itself: None means that
                // it is now taken.
                if (unit == null && guest.Refusal(new ConquestConquerRequest
                {
                    EventContentId = land,
                    Difficulty = StageDifficulty.Normal,
                    TileUniqueId = tile,
                }) != WebAPIErrorCode.None)
                    continue;
                if (unit is long holder)
                {
                    // This entry only tries the door; Fight enters again before it sends the
                    // result.
                    if (guest.Refusal(Entry(land, tile)) != WebAPIErrorCode.None)
                        continue;
                    Fight(land, tile, holder);
                }
                tiles.Remove((tile, unit));
                taken = true;
            }
        }
    }
}
