/*
 * Plays the open conquest season within a budget of points. Visit loads the server's state and the
 * maps, and must succeed before anything else here may run. The main loop then buys or wins tiles
 * one at a time, and what remains of the budget goes into managing one base before the season's
 * rewards are claimed. The answers are fed through Learn into the account's conquest object and
 * painted on the maps again, so that the next search of Near starts from the new state.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Land, nearest first: what is empty, what can be won, then the flooded; the points that are left are worked off on a base.</summary>
internal sealed class Conquests : Habit
{
    /// <summary>
    /// Enemies may stand up to two levels above the team, and raising a base must leave more than
    /// 80,000 gold.
    /// </summary>
    private const int LevelsAbove = 2, GoldForWalls = 80_000;

    /// <summary>
    /// Visit replaces both fields; until then maps is null, and Maps may not be read if there are
    /// steps to look up.
    /// </summary>
    private ConquestGetInfoResponse land = new();
    private ConquestTileMapDataContainer? maps;

    public override OpenConditionContent Content => OpenConditionContent.EventContent;

    private static ConquestContentObject Conquest => Account.ConquestContentObject;

    /// <summary>
    /// Worked out afresh from the player's clock on each read, and 0 when no such season is open.
    /// </summary>
    public override long Season => DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season =>
        season is { EventContentType: EventContentType.Conquest, EventContentReleaseType: not EventContentReleaseType.MainStory }
        && TimeService.Between(Player.Clock, season.OpenTime, season.CloseTime))?.EventContentId ?? 0;

    public override void SpendPoints(long points)
    {
        // The budget becomes a floor: with 100 points in hand and 30 to spend, the loop goes on
        // only while more than 70 remain. The last step may dip below the floor, since its price
        // is checked against the points in hand.
        var left = MonthTests.Points - points;
        if (Season == 0 || !Visit())
            return;
        TakeBoxes();
        // Buying comes before fighting and needs no time, so it goes on when the player has no
        // time left for battles. The loop ends once neither a purchase nor a battle succeeds.
        while (MonthTests.Points > left && (BuyLand() || (Player.HasTime && (Fight() || Free()))))
            Player.Grow();
        // A second round, because the loop may have won land on which a box stands.
        TakeBoxes();
        Work(left);
        Settle();
    }

    private bool Visit()
    {
        var id = Season;
        if (Player.Ask<ConquestGetInfoRequest, ConquestGetInfoResponse>(new() { EventContentId = id }) is not ConquestGetInfoResponse answer)
            return false;
        land = answer;
        // The account's object is synced before the maps are looked at, because Steps, and with it
        // the choice of maps, is read from there.
        Conquest.SyncConquestDBs(land.ConquestInfoDB, land.ConquestedTileDBs, land.ConquestObjectDBsWrapper?.Instance, land.ConquestEchelonDBs,
            land.DifficultyToStepDict, false, null);
        maps = new(id);
        Look();
        return true;
    }

    /// <summary>What a call has changed.</summary>
    private void Learn(ConquestTileDB? tile, ConquestInfoDB? info, List<ConquestEventObjectDB>? things)
    {
        // Callers pass null for whatever their answer does not carry. The maps are painted again
        // at once, since Near judges tiles by them and not by the records.
        Conquest.SyncConquestDB(info, tile, things, null, null);
        Look();
    }

    /// <summary>
    /// One lookup for each step from 0 to Steps, so Steps = 2 asks for three. Steps may share a map
    /// or have none, hence the filter and Distinct.
    /// </summary>
    private List<ConquestTileMap> Maps => [.. Enumerable.Range(0, Steps + 1)
        .Select(step => maps!.GetConquestTileMap(StageDifficulty.Normal, step)).OfType<ConquestTileMap>().Distinct()];

    /// <summary>
    /// Without a record for the normal difficulty this is -1, which makes the range in Maps empty
    /// rather than starting at step 0.
    /// </summary>
    private int Steps => Conquest.DifficultyStepDict!.GetValueOrDefault(StageDifficulty.Normal, -1);

    private void Look()
    {
        foreach (var map in Maps)
        {
            // Starting tiles are marked as held before the tile records are laid over the map.
            foreach (var tile in map.conquestTileList.Where(static tile => tile.ConquestTileExcel.TileType == ConquestTileType.Start))
                tile.ConquestState = TileState.FullyConquested;
            map.SyncTile(Conquest.ConquestedTileDBs);
            map.SyncObject(Conquest.ConquestObjectDBs);
        }
    }

    /// <summary>
    /// Evaluated anew on each walk, so a search after Learn sees the new borders. A caller that
    /// changes the land during its walk needs a copy first.
    /// </summary>
    private IEnumerable<(ConquestTileMap Map, ConquestTile Tile)> Near => Maps.SelectMany(map => map.conquestTileList
        .Where(tile => tile.Step <= Steps && map.IsReachable(tile)).Select(tile => (map, tile)));

    private bool BuyLand()
    {
        // Only the first empty tile counts: if it is too dear, no cheaper one is sought. When
        // there is none, the default pair has a null tile and the pattern fails.
        if (Near.FirstOrDefault(static place => !place.Tile.IsConquested && place.Tile.Unit == null).Tile is not ConquestTile tile
            || MonthTests.Points < tile.ConquestTileExcel.ConquestCostAmount)
            return false;
        var answer = Player.Ask<ConquestConquerRequest, ConquestConquerResponse>(new()
        {
            EventContentId = Season,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = tile.TileUniqueId,
        });
        Learn(answer?.ConquestTileDB, answer?.ConquestInfoDB, answer?.ConquestEventObjectDBWrapper?.Instance);
        return answer != null;
    }

    /// <summary>
    /// With a strength of 30, level 32 is in reach and level 33 is not; the entry cost must be in
    /// hand as well.
    /// </summary>
    private static bool IsInReach(ConquestUnit unit) => unit.ConquestUnitExcel.RecommandLevel <= MonthTests.Strength + LevelsAbove
        && MonthTests.Points >= unit.ConquestUnitExcel.StageEnterCostAmount;

    private bool Fight()
    {
        // False sorts before true, so tiles not yet held come first, then held ones that are not
        // fully conquered, each group from the weakest enemy up. Tiles whose preceding groups are
        // not cleared drop out.
        var (_, tile) = Near.Where(static place => place.Tile is { Unit: ConquestUnit unit, ConquestState: not TileState.FullyConquested }
            && ConquestService.IsDefaultEnemyType(unit.ConquestUnitExcel.EnemyType) && IsInReach(unit)
            && ConquestService.CheckPrevGroupIdAllCleared(place.Map, StageDifficulty.Normal, Conquest.ConquestedTileDBs, place.Tile, out _))
            .OrderBy(static place => place.Tile.IsConquested).ThenBy(static place => place.Tile.Unit!.ConquestUnitExcel.RecommandLevel)
            .FirstOrDefault();
        if (tile == null)
            return false;
        // The team is saved before the entry, which names it only by its number, 1.
        Player.SaveTeam(EchelonType.Conquest);
        var entry = Player.Ask<ConquestConquerWithBattleStartRequest, ConquestConquerWithBattleStartResponse>(new()
        {
            EventContentId = Season,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = tile.TileUniqueId,
            EchelonNumber = 1,
        });
        if (entry == null)
            return false;
        var summary = Battle(tile.Unit!);
        var result = Player.Ask<ConquestConquerWithBattleResultRequest, ConquestConquerWithBattleResultResponse>(new()
        {
            EventContentId = Season,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = tile.TileUniqueId,
            BattleSummary = summary,
        });
        // Learned after a defeat too, so the maps follow whatever the server answered.
        Learn(result?.ConquestTileDB, result?.ConquestInfoDB, result?.ConquestEventObjectDBWrapper?.Instance);
        // A tile that keeps a star back is left for another day.
        return summary.IsPlayerWin && result?.ConquestTileDB?.IsThreeStarClear == true;
    }

    /// <summary>
    /// The battle is set up for team 1, the same number that the entry requests name.
    /// </summary>
    private BattleSummary Battle(ConquestUnit unit) => Player.Fight(BattleSettingFactory.CreateConquestBattle(unit.ConquestUnitId,
        unit.ConquestUnitExcel.GroundId, 1, Season, null, 0, false));

    /// <summary>Surprise enemies pay well, and flooded land pays again.</summary>
    private bool Free()
    {
        // Only the first such tile is tried. The unit on the map gives the level and the cost,
        // while the requests need the id of the living object on the same tile, so both must be
        // found.
        var (_, tile) = Near.FirstOrDefault(static place => place.Tile.Unit is ConquestUnit unit
            && ConquestService.IsAdditionalEnemyType(unit.ConquestUnitExcel.EnemyType) && IsInReach(unit));
        if (tile == null || Conquest.ConquestObjectDBs!.Find(thing => thing is { IsAlive: true } and not ConquestTreasureBoxDB
            && thing.TileUniqueId == tile.TileUniqueId) is not ConquestEventObjectDB enemy)
            return false;
        Player.SaveTeam(EchelonType.Conquest);
        // Flooded land has its own pair of requests, so the type of the object decides which way
        // is taken.
        return enemy is ConquestErosionDB ? Repel(tile.Unit!, enemy) : Beat(tile.Unit!, enemy);
    }

    private bool Repel(ConquestUnit unit, ConquestEventObjectDB enemy)
    {
        if (Player.Ask<ConquestErosionBattleStartRequest, ConquestErosionBattleStartResponse>(new()
        {
            EventContentId = Season,
            ConquestObjectDBId = enemy.ConquestObjectDBId,
            EchelonNumber = 1,
        }) == null)
            return false;
        var summary = Battle(unit);
        var result = Player.Ask<ConquestErosionBattleResultRequest, ConquestErosionBattleResultResponse>(new()
        {
            EventContentId = Season,
            ConquestObjectDBId = enemy.ConquestObjectDBId,
            BattleSummary = summary,
        });
        // No tile is passed on here, unlike in Beat, where the result brings one.
        Learn(null, result?.ConquestInfoDB, result?.ConquestEventObjectDBWrapper?.Instance);
        return summary.IsPlayerWin;
    }

    private bool Beat(ConquestUnit unit, ConquestEventObjectDB enemy)
    {
        if (Player.Ask<ConquestEventObjectBattleStartRequest, ConquestEventObjectBattleStartResponse>(new()
        {
            EventContentId = Season,
            ConquestObjectDBId = enemy.ConquestObjectDBId,
            EchelonNumber = 1,
        }) == null)
            return false;
        var summary = Battle(unit);
        var result = Player.Ask<ConquestEventObjectBattleResultRequest, ConquestEventObjectBattleResultResponse>(new()
        {
            EventContentId = Season,
            ConquestObjectDBId = enemy.ConquestObjectDBId,
            BattleSummary = summary,
        });
        Learn(result?.ConquestTileDB, result?.ConquestInfoDB, result?.ConquestEventObjectDBWrapper?.Instance);
        return summary.IsPlayerWin;
    }

    private void TakeBoxes()
    {
        // The copy is needed because Learn repaints the maps that Near is walking over.
        foreach (var (_, tile) in Near.Where(static place => place.Tile.ConquestObject != null && place.Tile.IsPlayerTerritory()).ToList())
            if (Conquest.ConquestObjectDBs!.Find(thing => thing is ConquestTreasureBoxDB { IsAlive: true }
                && thing.TileUniqueId == tile.TileUniqueId) is ConquestEventObjectDB box)
            {
                var answer = Player.Ask<ConquestTakeEventObjectRequest, ConquestTakeEventObjectResponse>(new()
                {
                    EventContentId = Season,
                    ConquestObjectDBId = box.ConquestObjectDBId,
                });
                // This answer holds a single object where the others hold a list, so it is wrapped
                // in one for Learn.
                Learn(null, null, answer?.ConquestEventObjectDBWrapper?.Instance is ConquestEventObjectDB taken ? [taken] : null);
            }
    }

    /// <summary>The base that brings what is short, raised when there is gold to spare, with the students that suit it.</summary>
    private void Work(long left)
    {
        // Only bases won with three stars and free of flooding qualify. True ranks above false in
        // MaxBy, so a base whose reward is short wins; if none is, the first one is taken, and
        // with no base at all the result is null.
        if (Near.Select(static place => place.Tile).Where(static tile => tile is
            {
                ConquestTileExcel.TileType: ConquestTileType.Base,
                HasErosionEnemy: false
            } && Conquest.GetTileDB(tile.TileUniqueId)?.IsThreeStarClear == true)
            .MaxBy(tile => Player.IsShortOf(WordOf(tile.ConquestTileExcel.ConquestRewardId))) is not ConquestTile tile)
            return;
        var row = tile.ConquestTileExcel;
        // At a price of 30,000, more than 110,000 gold must be in hand. Without a price the base
        // stays as it is.
        if (ConquestService.UpgradeCost(row, tile.Level) is ParcelInfo price && MonthTests.Gold - price.Amount > GoldForWalls)
        {
            var raised = Player.Ask<ConquestUpgradeBaseRequest, ConquestUpgradeBaseResponse>(new()
            {
                EventContentId = Season,
                Difficulty = StageDifficulty.Normal,
                TileUniqueId = tile.TileUniqueId,
            });
            Learn(raised?.ConquestTileDB, raised?.ConquestInfoDB, null);
        }
        // A base that already has a team keeps it.
        if (Conquest.ConquestEchelonDBs!.TrueForAll(team => team.TileUniqueId != tile.TileUniqueId))
            Send(tile);
        // Whole rounds only: 45 points above the floor at 10 a round make 4, and 5 stay unspent.
        // If the loop went below the floor, the count is under 1 and nothing is sent.
        var count = (MonthTests.Points - left) / row.ManageCostAmount;
        if (count < 1)
            return;
        var done = Player.Ask<ConquestManageBaseRequest, ConquestManageBaseResponse>(new()
        {
            EventContentId = Season,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = tile.TileUniqueId,
            ManageCount = (int)count,
        });
        Learn(null, done?.ConquestInfoDB, done?.ConquestEventObjectDBWrapper?.Instance);
    }

    /// <summary>
    /// The first reward for managing stands for the whole base; a base without one would throw
    /// here.
    /// </summary>
    private static string WordOf(long rewards) => Uses.Kind(new(ParcelType.Item,
        ConquestService.GetConquestRewardByTags(rewards, ConquestService.GetManageRewardTags())!.First().RewardId));

    private void Send(ConquestTile tile)
    {
        DataManager.Need<ConquestData>().TryGetConquestGroupBonus(tile.ConquestTileExcel.GroupBonusId, out var bonus);
        // The sort is stable: students of the bonus schools move to the front and the rest keep
        // their order. Without a bonus the inventory's order stands. Four main and two support
        // students are then taken, or fewer if there are not so many.
        var students = Account.CharacterInventory.All.OrderByDescending(student => bonus?.Schools.Contains(student.School) == true).ToList();
        var team = new EchelonDB();
        team.MainSlotServerIds.AddRange(students.Where(static one => one.SquadType == SquadType.Main).Take(4)
            .Select(static one => one.ServerId));
        team.SupportSlotServerIds.AddRange(students.Where(static one => one.SquadType == SquadType.Support).Take(2)
            .Select(static one => one.ServerId));
        var answer = Player.Ask<ConquestConquerDeployEchelonRequest, ConquestConquerDeployEchelonResponse>(new()
        {
            EventContentId = Season,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = tile.TileUniqueId,
            EchelonDB = team,
        });
        // Synced directly, because Learn has no place for teams, and Work looks at the teams to
        // see whether a base is manned.
        Conquest.SyncConquestDB(answer?.ConquestInfoDB, null, null, answer?.ConquestEchelonDBs, null);
    }

    private void Settle()
    {
        // Several rewards may be due at once, so the condition is tested again after each claim,
        // with the value that Learn has just stored. A missing answer would leave that value as it
        // was, so it ends the loop.
        while (DataManager.Need<ConquestData>().TryGetCalculateRewardExcel(Season, out var row)
            && Conquest.ConquestInfoDB!.CalculateRewardConditionValue >= row.CalculateConditionParcelAmount)
        {
            var answer = Player.Ask<ConquestReceiveRewardsRequest, ConquestReceiveRewardsResponse>(new() { EventContentId = Season });
            if (answer == null)
                return;
            Learn(null, answer.ConquestInfoDB, null);
        }
    }
}
