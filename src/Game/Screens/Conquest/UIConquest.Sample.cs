/*
 * Fills the account with made-up conquest data, so that the screen and its popups can be shown
 * without asking the server. SampleTile and SampleEroded hand out single tiles after FillSample
 * has replaced the cached state. SampleLoading prepares the whole screen, and SampleOpened then
 * selects a base or lets the coins fly. SampledStep and SamplesHarvest are set from outside
 * beforehand and fall back once they are used.
 */
namespace Zorv.Screens;

public sealed partial class UIConquest
{
    private const long SampleEventId = 815;

    /// <summary>
    /// Set by SampleLoading. Co_Loading then sends no request, and OnOpened leaves out the story
    /// and all that CoBegin does after it.
    /// </summary>
    private bool isSample;

    /// <summary>For the popups: a tile of that kind, taken but for a base's last level.</summary>
    internal static ConquestTile SampleTile(ConquestTileType type)
    {
        FillSample();
        return ConquestTileMap.Find("Alleys")!.ForPlay().conquestTileList.First(tile => tile.ConquestTileExcel.TileType == type);
    }

    /// <summary>A pier that the flood has taken back, with those that work there.</summary>
    internal static ConquestTile SampleEroded()
    {
        // The id of the erosion object that AddErosionEnemy puts on the tile.
        const long FirstFlood = 822011;
        FillSample();
        var map = ConquestTileMap.Find("Ebb_Piers")!.ForPlay();
        // The first tile whose preset has an erosion unit; First throws if the map has none.
        var tile = map.conquestTileList.First(static tile => Data.TryGetErosionUnitExcel(tile.ConquestTilePresetId, out _));
        map.AddErosionEnemy(tile, new() { ObjectId = FirstFlood, IsAlive = true });
        // At most two students, but at least one is needed, as the first of them leads the team.
        long[] workers = [.. ZorvAccount.Instance.CharacterInventory.All.Take(2).Select(static student => student.ServerId)];
        var team = new EchelonDB { MainSlotServerIds = [.. workers], LeaderServerId = workers[0] };
        Conquest.ConquestEchelonDBs?.Add(new() { TileUniqueId = tile.TileUniqueId, EchelonDB = team });
        return tile;
    }

    /// <summary>The quay on its fourth day: two steps open, a pier lost, the second step warned, and a settlement due.</summary>
    public override void SampleLoading()
    {
        const long Quay = 822;
        isSample = true;
        SampleAccount.Fill();
        // Without the season or the map Initialize is not called, and the account's conquest data
        // stays as it was.
        if (SampleEvent.Season(EventContentType.Stage, Quay) is not EventContentSeasonInfo season
            || ConquestTileMap.Find("Ebb_Piers") is not ConquestTileMap map)
            return;
        var id = season.EventContentId;
        // All of step 0 but the start tile counts as taken; step 1 is left for the player.
        var taken = map.conquestTileList.FindAll(static tile => tile is { Step: 0, ConquestTileExcel.TileType: not ConquestTileType.Start });
        var flooded = taken.Find(static tile => Data.TryGetErosionUnitExcel(tile.ConquestTilePresetId, out _))!;
        // Old state goes first, so that nothing of another season mixes with the tiles given here.
        Conquest.ClearClientCache();
        Conquest.SyncConquestDBs(new() { EventContentId = id, CumulatedConditionValue = 130 }, taken.ConvertAll(tile => new ConquestTileDB
        {
            EventContentId = id,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = tile.TileUniqueId,
            Level = tile.ConquestTileExcel.TileType == ConquestTileType.Base ? 2 : 1,
            StarFlags = [true, true, true],
            TileState = TileState.FullyConquested,
        }), [new ConquestErosionDB { IsAlive = true, Difficulty = StageDifficulty.Normal, TileUniqueId = flooded.TileUniqueId, ObjectId = id * 10 + 1 }],
            [], new() { [StageDifficulty.Normal] = 1 }, false, null);
        // Must come before Seen is used below, because Seen looks up its entry by seasonInfo.
        Initialize(season);
        Data.TryGetConquestEventExcel(id, out eventExcel);
        // Co_Loading reads the step from here and clamps it to those that exist.
        Seen.CurrentViewingStepDict![StageDifficulty.Normal] = SampledStep;
        // A chosen step holds for one picture; the next is of step 1 again unless it is set anew.
        SampledStep = 1;
    }

    /// <summary>Which step the next picture shows.</summary>
    public static int SampledStep { get; set; } = 1;

    /// <summary>The next picture shows how the land pays.</summary>
    public static bool SamplesHarvest { get; set; }

    /// <summary>With the menu of an own tile.</summary>
    public override void SampleOpened()
    {
        // The flag is used up at once. Only the coins fly: CoBringCoins is started without
        // CoCollect, so no reward is asked for.
        if (SamplesHarvest)
        {
            SamplesHarvest = false;
            StartRoutine(CoBringCoins());
            return;
        }
        if (Map?.ConquestTileVisualList.Find(static tile => tile.Data.ConquestTileExcel.TileType == ConquestTileType.Base) is ConquestTileVisual tile)
            Select(tile);
    }

    /// <summary>
    /// Leaves the account's conquest data alone when the season or the map is not found.
    /// </summary>
    private static void FillSample()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Stage, SampleEventId) is not EventContentSeasonInfo season
            || ConquestTileMap.Find("Alleys") is not ConquestTileMap map)
            return;
        // Six tiles are taken before the start is dropped, so five remain if it is among them. The
        // index counts what remains: the second tile, i = 1, is only partly conquered and lacks
        // its third star, while the others are full.
        List<ConquestTileDB> tiles = [.. map.conquestTileList.Where(static tile => tile.Step == 0).Take(6)
            .Where(static tile => tile.ConquestTileExcel.TileType != ConquestTileType.Start).Select((tile, i) => new ConquestTileDB
            {
                EventContentId = season.EventContentId,
                Difficulty = StageDifficulty.Normal,
                TileUniqueId = tile.TileUniqueId,
                Level = 1,
                StarFlags = [true, true, i != 1],
                TileState = i == 1 ? TileState.PartiallyConquested : TileState.FullyConquested,
            })];
        Conquest.ClearClientCache();
        // The box lies on the third tile, so at least three must be left above. Its id is 8150000
        // + 100 + the last two digits of the content id: one that ends in 15 gives 8150115.
        Conquest.SyncConquestDBs(new() { EventContentId = season.EventContentId, CumulatedConditionValue = 70, EventGauge = 25 }, tiles,
            [new ConquestTreasureBoxDB { IsAlive = true, Difficulty = StageDifficulty.Normal, TileUniqueId = tiles[2].TileUniqueId,
                ObjectId = SampleEventId * 10000 + 100 + season.EventContentId % 100 }], [], new() { [StageDifficulty.Normal] = 0 }, false, null);
    }
}
