/*
 * Plays through one season of a conquest land with calls to a local server and checks the answers,
 * the purse and the items. Each test has its own guest and clock, enters with Visit and then takes
 * land through Fight and Buying, since later tiles are reached only from earlier ones. Ask is used
 * where a call must succeed, Refusal where its error code matters. Time is moved by setting the
 * guest's clock, which is how steps open and the season ends. Expected sums come from amounts read
 * before the call, so the tests don't depend on what the guest starts with.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The dark alleys of March 2026, by calls alone.</summary>
public sealed class ConquestTests : IDisposable
{
    private const long Alleys = 81503, Boss = 815107, Reports = 11;

    private readonly Guest guest = new() { Now = new(2026, 3, 1, 12, 0, 0) };
    private readonly ConquestWalker walker;
    /// <summary>
    /// Look is static, so it can be used in this initializer, which runs before the constructor has
    /// made the walker.
    /// </summary>
    private readonly ConquestTileMap map = Look(static () => ConquestTileMap.Find("Alleys")!);

    public ConquestTests() => walker = new(guest);

    private EchelonDB team => walker.Team;

    private static T Look<T>(Func<T> ask) => ConquestWalker.Look(ask);

    public void Dispose() => guest.Dispose();

    /// <summary>
    /// Not only a look: the first visit is marked as such in the answer, and the tests call this
    /// before they fight or buy.
    /// </summary>
    private ConquestGetInfoResponse Visit() => guest.Ask<ConquestGetInfoResponse>(new ConquestGetInfoRequest { EventContentId = Alleys });

    private long TileOf(long unit) => walker.TileOf("Alleys", unit);

    private long Points => walker.Points;

    private ConquestConquerWithBattleStartRequest Entry(long unit) => ConquestWalker.Entry(Alleys, TileOf(unit));

    /// <summary>
    /// The unit's number also serves as the stage number of the battle, so one argument names both
    /// the tile and the fight.
    /// </summary>
    private ConquestConquerWithBattleResultRequest Result(long unit, bool isWon = true, int fallen = 0) => new()
    {
        EventContentId = Alleys,
        Difficulty = StageDifficulty.Normal,
        TileUniqueId = TileOf(unit),
        BattleSummary = StageTests.Fought(unit, team, isWon, fallen: fallen),
    };

    /// <summary>
    /// A result is taken only for a battle that was entered, so both calls belong together. With
    /// nobody fallen a win earns three stars, with one fallen two.
    /// </summary>
    private ConquestConquerWithBattleResultResponse Fight(long unit, bool isWon = true, int fallen = 0)
    {
        guest.Ask<ConquestConquerWithBattleStartResponse>(Entry(unit));
        return guest.Ask<ConquestConquerWithBattleResultResponse>(Result(unit, isWon, fallen));
    }

    private ConquestConquerRequest Buying(long tile) =>
        new() { EventContentId = Alleys, Difficulty = StageDifficulty.Normal, TileUniqueId = tile };

    /// <summary>All empty land that can be reached, until there is none left.</summary>
    private void BuyAll()
    {
        // One pass in the order of the map's list, with refusals ignored. A tile that comes before
        // the neighbour it is reached from is refused now and can be had on a later call.
        foreach (var tile in map.conquestTileList.Where(static tile => tile.Unit == null))
            guest.Refusal(Buying(tile.TileUniqueId));
    }

    /// <summary>
    /// Goes from the first visit to the closed season. The order matters: each fight makes the next
    /// land reachable, and the clock only moves forward.
    /// </summary>
    [Fact]
    public void Land_is_taken_from_the_start_on_and_the_boss_opens_the_next_step_on_its_day()
    {
        var first = Visit();
        Assert.True(first.IsFirstEnter && !Visit().IsFirstEnter);
        // Nothing has been fought yet, so step 0 is open and two objects already lie on the map.
        Assert.Equal((0, 2), (first.DifficultyToStepDict![StageDifficulty.Normal], first.ConquestObjectDBsWrapper!.Instance!.Count));

        // The boss is out of reach, and before him others have to fall.
        Assert.Equal(WebAPIErrorCode.ConquestUnableToReach, guest.Refusal(Entry(Boss)));
        // The tile must be empty, ordinary, of the first step and beside the start, so that it can
        // be bought before anything else is owned.
        var empty = map.conquestTileList.First(tile => tile.Unit == null && tile.Step == 0 && Look(() => map.GetAllNeighborTile(tile)
            .Exists(static other => other.ConquestTileExcel.TileType == ConquestTileType.Start) && tile.ConquestTileExcel.TileType
            == ConquestTileType.Normal)).TileUniqueId;
        var points = Points;
        var bought = guest.Ask<ConquestConquerResponse>(Buying(empty));
        // Bought land is fully taken at once, at level 1, and costs 5 points.
        Assert.Equal((TileState.FullyConquested, 1L, points - 5), (bought.ConquestTileDB!.TileState, bought.ConquestTileDB.Level, Points));
        Assert.Contains(bought.DisplayInfos!, info => info.Type == ConquestDisplayType.TileConquered && info.TileUniqueId == empty);
        Assert.Equal(WebAPIErrorCode.ConquestAlreadyConquested, guest.Refusal(Buying(empty)));
        // This tile is held by a unit, so it has to be fought for and can't be bought.
        Assert.Equal(WebAPIErrorCode.ConquestUnableToAttack, guest.Refusal(Buying(TileOf(815101))));

        BuyAll();
        foreach (var unit in new long[] { 815101, 815102, 815103 })
            Assert.Equal(TileState.FullyConquested, Fight(unit).ConquestTileDB!.TileState);
        // The three wins bring more empty land within reach, which the first round of buying
        // couldn't get.
        BuyAll();
        // The same call was refused before as out of reach. Now the boss can be reached, and the
        // error is another one because 815106 still stands before him.
        Assert.Equal(WebAPIErrorCode.ConquestUnableToAttack, guest.Refusal(Entry(Boss)));
        Assert.Contains(Fight(815106).DisplayInfos!, static info => info.Type == ConquestDisplayType.BossOpen);
        // One fallen student leaves the boss tile short of a star, which the check of the map's
        // events further down relies on.
        Fight(Boss, fallen: 1);
        var visit = Visit();
        // The boss has fallen, but the next step also waits for its day, so step 0 is still the
        // highest.
        Assert.Equal(0, visit.DifficultyToStepDict![StageDifficulty.Normal]);
        // The tile lacks a star, and the map tells of his fall all the same.
        var now = new ConquestCheck(new() { Type = ConquestTriggerType.SyncState }, StageDifficulty.Normal, map, visit.ConquestedTileDBs, [], null);
        Assert.Contains(Look(() => ConquestService.GetTriggeredConquestTileMapEvents(now, [])),
            static part => part.Commands is [ConquestCommandBossClear { Step: 0 }]);
        // One second past 4:00 on 3 March the second step is open, with no further fight.
        guest.Now = new(2026, 3, 3, 4, 0, 1);
        Assert.Equal(1, Visit().DifficultyToStepDict![StageDifficulty.Normal]);
        // After the end of the season even the visit is refused.
        guest.Now = new(2026, 3, 10, 4, 0, 1);
        Assert.Equal(WebAPIErrorCode.EventContentNotOpen, guest.Refusal(new ConquestGetInfoRequest { EventContentId = Alleys }));
    }

    /// <summary>
    /// Follows one entry through its states: none, open, used up. The points show that entering the
    /// same tile twice is paid once.
    /// </summary>
    [Fact]
    public void A_battle_counts_once_for_the_tile_that_was_entered_and_stars_only_grow()
    {
        Visit();
        // Nothing was entered yet, so there is no battle this result could belong to.
        Assert.Equal(WebAPIErrorCode.ConquestInvalidSaveData, guest.Refusal(Result(815101)));
        var points = Points;
        guest.Ask<ConquestConquerWithBattleStartResponse>(Entry(815101));
        guest.Ask<ConquestConquerWithBattleStartResponse>(Entry(815101));
        Assert.Equal(points - 10, Points);
        // A result for another tile is refused and leaves the entered battle as it was, for the
        // next line still finishes it.
        Assert.Equal(WebAPIErrorCode.ConquestInvalidSaveData, guest.Refusal(Result(815103)));
        var tile = guest.Ask<ConquestConquerWithBattleResultResponse>(Result(815101, fallen: 1)).ConquestTileDB!;
        Assert.Equal((TileState.PartiallyConquested, 2L), (tile.TileState, tile.BestStarRecord));
        // The result above used up the entry; sending it again must not count twice.
        Assert.Equal(WebAPIErrorCode.ConquestInvalidSaveData, guest.Refusal(Result(815101)));
        Assert.Equal(3, Fight(815101).ConquestTileDB!.BestStarRecord);
        // With three stars the tile is done, and ordinary land can't be entered any more.
        Assert.Equal(WebAPIErrorCode.ConquestAlreadyConquested, guest.Refusal(Entry(815101)));
    }

    /// <summary>
    /// The clock starts five minutes before the season closes at 4:00, so that one battle ends
    /// before the close and another after it.
    /// </summary>
    [Fact]
    public void A_lost_fight_gives_back_what_the_defeat_shows_and_one_begun_in_the_last_night_counts_after_it()
    {
        guest.Now = new(2026, 3, 10, 3, 55, 0);
        Visit();
        var points = Points;
        // The save is kept because the refund is worked out from it.
        var save = guest.Ask<ConquestConquerWithBattleStartResponse>(Entry(815101)).ConquestStageSaveDB!;
        guest.Ask<ConquestConquerWithBattleResultResponse>(Result(815101, isWon: false));
        var refund = Look(() => ContentSaveDBService.CalcEntranceFeeRefundAmount(save))!.Sum(static part => part.Amount);
        // Without this range a refund of 0 would also satisfy the sum below, and the test would
        // show nothing about giving back.
        Assert.InRange(refund, 1, 10);
        Assert.Equal(points - 10 + refund, Points);
        guest.Ask<ConquestConquerWithBattleStartResponse>(Entry(815101));
        // Five minutes after the close. No new battle could begin now, but the one already entered
        // still earns its stars.
        guest.Now = new(2026, 3, 10, 4, 5, 0);
        Assert.Equal(3, guest.Ask<ConquestConquerWithBattleResultResponse>(Result(815101)).ConquestTileDB!.BestStarRecord);
    }

    /// <summary>
    /// Takes a base, raises it, sends a team and puts it to work, then collects what the land pays.
    /// The later parts live on the points spent in the earlier ones.
    /// </summary>
    [Fact]
    public void A_base_is_raised_and_manned_and_pays_more_for_students_of_its_schools()
    {
        Visit();
        const long Holder = 815105;
        // These two fall first so that the base behind them can be reached.
        foreach (var unit in new long[] { 815101, 815103 })
            Fight(unit);
        var place = TileOf(Holder);
        ConquestUpgradeBaseRequest Raise() => new() { EventContentId = Alleys, Difficulty = StageDifficulty.Normal, TileUniqueId = place };
        ConquestManageBaseRequest Work(int count) =>
            new() { EventContentId = Alleys, Difficulty = StageDifficulty.Normal, TileUniqueId = place, ManageCount = count };
        // A win with one fallen gives two stars, and a base works only with all three.
        Fight(Holder, fallen: 1);
        Assert.Equal(WebAPIErrorCode.ConquestNotFullyConquested, guest.Refusal(Work(1)));
        Fight(Holder);
        // Other land is fought for until it has its stars; the guard of a base can always be met again.
        Assert.Equal(3, Fight(Holder).ConquestTileDB!.BestStarRecord);
        // A base starts at level 1, so this call makes it 2 and the next one 3, which is the
        // highest.
        var raised = guest.Ask<ConquestUpgradeBaseResponse>(Raise());
        Assert.Equal((2L, 3L), (raised.ConquestTileDB!.Level, raised.UpgradeRewards!.Single().Amount));
        guest.Ask<ConquestUpgradeBaseResponse>(Raise());
        Assert.Equal(WebAPIErrorCode.ConquestMaxUpgrade, guest.Refusal(Raise()));

        // The members are copied into a new team, so the walker's own is not the object that is
        // sent.
        var sent = new EchelonDB();
        sent.MainSlotServerIds.AddRange(team.MainSlotServerIds);
        guest.Ask<ConquestConquerDeployEchelonResponse>(new ConquestConquerDeployEchelonRequest
        {
            EventContentId = Alleys,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = place,
            EchelonDB = sent,
        });
        var (points, reports) = (Points, Has(Reports));
        var worked = guest.Ask<ConquestManageBaseResponse>(Work(10));
        // Counts the sent students from the two schools the base favours. It is asked of the
        // tables, so the sum below holds for whatever team the walker has.
        var helpers = Look(() => guest.Students.Count(student => team.ContainsCharacter(student.ServerId)
            && DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row)
            && row.School is Zorv.Tables.School.Brightwater or Zorv.Tables.School.Highcourt));
        Assert.Equal((10, 10), (worked.ClearParcels!.Count, worked.ConquerBonusParcels!.Count));
        Assert.Equal(points - 100, Points);
        // Each work pays 5 reports and one more for every two helpers, rounded down: three helpers
        // give 6 a time and 60 for ten, four give 70.
        Assert.Equal(reports + 10 * (5 + helpers / 2), Has(Reports));
        // None, fewer than none and far too many must be refused. Which error comes back is left
        // open.
        foreach (var lie in new[] { 0, -1, 1000, int.MaxValue })
            Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(Work(lie)));

        // What was spent lets the land pay once, which the lobby tells, and has called somebody.
        List<NotificationEventReddot>? Signs() => guest.Ask<NotificationEventContentReddotResponse>(new NotificationEventContentReddotRequest())
            .Reddots!.GetValueOrDefault(Alleys);
        // The whole list is compared, so any other sign for this land would fail the test too.
        Assert.Equal([NotificationEventReddot.ConquestCalculateReward], Signs());
        var gold = guest.Gold;
        var settled = guest.Ask<ConquestReceiveRewardsResponse>(new ConquestReceiveRewardsRequest { EventContentId = Alleys });
        // The payment comes to 900 gold in all, and the next lines check that it is marked as
        // received and that the sign is gone.
        Assert.Equal(gold + 2 * 200 + 500, guest.Gold);
        Assert.Equal(100, settled.ConquestInfoDB!.ReceivedCalculateRewardConditionAmount);
        Assert.Null(Signs());
        Assert.Equal(WebAPIErrorCode.ConquestCalculateRewardNotFound,
            guest.Refusal(new ConquestReceiveRewardsRequest { EventContentId = Alleys }));
        // Only now is an enemy looked for: the first visit showed just two objects, and the
        // spending has called this one.
        var enemy = Visit().ConquestObjectDBsWrapper!.Instance!.OfType<ConquestUnexpectedEnemyDB>().First();
        guest.Ask<ConquestEventObjectBattleStartResponse>(new ConquestEventObjectBattleStartRequest
        {
            EventContentId = Alleys,
            ConquestObjectDBId = enemy.ConquestObjectDBId,
            EchelonNumber = 1,
        });
        var beaten = guest.Ask<ConquestEventObjectBattleResultResponse>(new ConquestEventObjectBattleResultRequest
        {
            EventContentId = Alleys,
            ConquestObjectDBId = enemy.ConquestObjectDBId,
            BattleSummary = StageTests.Fought(enemy.ObjectId, team),
        });
        Assert.False(beaten.ConquestEventObjectDBWrapper!.Instance!.Single(thing => thing.ConquestObjectDBId == enemy.ConquestObjectDBId).IsAlive);
        Assert.Equal(enemy.TileUniqueId, beaten.ConquestTileDB!.TileUniqueId);
    }

    /// <summary>
    /// Teams are sent twice to the same base, first with a borrowed student and then empty, and a
    /// single work after each shows who counted.
    /// </summary>
    [Fact]
    public void A_borrowed_student_works_at_one_base_beside_own_ones_that_can_all_be_called_home()
    {
        Visit();
        foreach (var unit in new long[] { 815101, 815103, 815105 })
            Fight(unit);
        var lent = guest.Ask<ClanAllAssistListResponse>(new ClanAllAssistListRequest { EchelonType = EchelonType.EventContent })
            .AssistCharacterDBs!.First(static student => Look(() => DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row)
                && row.School is Zorv.Tables.School.Brightwater or Zorv.Tables.School.Highcourt));
        // Only a student of the main squad will do, because it is put into a main slot.
        var own = guest.Students.First(student => Look(() => DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row)
            && row.SquadType == SquadType.Main && row.School is Zorv.Tables.School.Brightwater or Zorv.Tables.School.Highcourt));
        // Without students the team is empty, which calls everybody home. Single also makes sure
        // that the answer holds one team and not an old one beside the new.
        ConquestEchelonDB Send(ClanAssistUseInfo? borrowed, params long[] students)
        {
            var sent = new EchelonDB();
            sent.MainSlotServerIds.AddRange(students);
            return guest.Ask<ConquestConquerDeployEchelonResponse>(new ConquestConquerDeployEchelonRequest
            {
                EventContentId = Alleys,
                Difficulty = StageDifficulty.Normal,
                TileUniqueId = TileOf(815105),
                EchelonDB = sent,
                ClanAssistUseInfo = borrowed,
            }).ConquestEchelonDBs!.Single();
        }
        // Gives the extra pay of a single work. There must be one entry for it even when nothing
        // extra was earned, or Single would throw.
        long Work() => guest.Ask<ConquestManageBaseResponse>(new ConquestManageBaseRequest
        {
            EventContentId = Alleys,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = TileOf(815105),
            ManageCount = 1,
        }).ConquerBonusParcels!.Single().Sum(static extra => extra.Amount);

        Assert.Equal(lent.UniqueId, Send(new ClanAssistUseInfo(lent, 0, 1), own.ServerId).AssistCharacterUniqueId);
        // One extra takes two helpers, so the own student alone would have earned 0; the 1 shows
        // that the borrowed one counts.
        Assert.Equal(1, Work());
        var home = Send(null);
        Assert.True(home is { AssistUseInfo: null, EchelonDB.AllCharacterServerIds.Count: 0 });
        Assert.Equal(0, Work());
    }

    /// <summary>
    /// Adds up the stacks of an item, and gives 0 when the guest has none.
    /// </summary>
    private long Has(long item) => guest.Items.Where(stack => stack.UniqueId == item).Sum(static stack => stack.StackCount);

    [Fact]
    public void A_box_is_taken_once_from_own_land()
    {
        var boxes = Visit().ConquestObjectDBsWrapper!.Instance!;
        ConquestTakeEventObjectRequest Take(ConquestEventObjectDB box) =>
            new() { EventContentId = Alleys, ConquestObjectDBId = box.ConquestObjectDBId };
        // Nothing is owned yet but the start, so the boxes are all refused, and that must not use
        // them up.
        Assert.All(boxes, box => Assert.Equal(WebAPIErrorCode.ConquestUnableToReach, guest.Refusal(Take(box))));
        foreach (var unit in new long[] { 815101, 815103 })
            Fight(unit);
        // The second round gets the tiles whose neighbours were only bought in the first.
        BuyAll();
        BuyAll();
        // The filter itself takes the boxes. ToList is needed, for without it each later look at
        // the list would send the calls again and find nothing left.
        var near = boxes.Where(box => guest.Refusal(Take(box)) == WebAPIErrorCode.None).ToList();
        Assert.NotEmpty(near);
        Assert.All(near, box => Assert.Equal(WebAPIErrorCode.ConquestObjectNotFound, guest.Refusal(Take(box))));
        // Each box holds two of item 12, and the refused second tries have added none.
        Assert.Equal(2 * near.Count, Has(12));
    }
}
