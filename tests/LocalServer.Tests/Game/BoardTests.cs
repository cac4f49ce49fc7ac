/*
 * Plays the dice board through server calls and keeps a second copy of it in `board`, as a client
 * would. The constructor raises the level, fills the action points and fetches that copy; from
 * then on a deed either merges the answer into it with `SyncMove` or replaces it whole. `Play`
 * picks the next deed from the state of the copy, and `Move` and `Choose` carry it out. The tests
 * then hold the copy and the points against the server's own books, which they read through
 * `Look`.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The dice journey by calls alone: the board that the client keeps, and the one that the server owns.</summary>
public sealed class BoardTests : IDisposable
{
    private const long Event = 81503;

    private readonly Guest guest = new();
    private readonly DataManager.Scope tables;
    /// <summary>
    /// The test's own choices come from this one seed, so a failing walk can be walked again with
    /// the same `ZORV_SEED`.
    /// </summary>
    private readonly Random dice = new(Given("ZORV_SEED", 3));
    private TBGBoardSaveDB board = null!;

    public BoardTests()
    {
        tables = guest.Server.Tables.Use();
        guest.Do(static call =>
        {
            call.Ledger.Change(call.Ledger.Account).Level = 12;
            call.Change(Books.Purse).AccountLevel = 12;
        });
        Fill();
        board = guest.Ask<MiniGameTableBoardSyncResponse>(new MiniGameTableBoardSyncRequest { EventContentId = Event }).SaveDB!;
    }

    public void Dispose()
    {
        tables.Dispose();
        guest.Dispose();
    }

    /// <summary>
    /// What the player owned when last outside an encounter. It stays put while one is open, so
    /// that a refund is measured against the time before its cost was paid.
    /// </summary>
    private (long Level, long Points) before;

    private (long Level, long Points) Purse =>
        Look(static call => (call.Ledger.Account.Level, call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint)));

    private long Points => Look(static call => call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint));

    /// <summary>
    /// `Do` returns nothing, so the result is carried out in a captured variable. The look has to
    /// run before `Do` returns.
    /// </summary>
    private T Look<T>(Func<ServerCall, T> look)
    {
        T? seen = default;
        guest.Do(call => seen = look(call));
        return seen!;
    }

    /// <summary>
    /// Sets the points to 200 instead of adding to them, so repeated calls don't pile up.
    /// </summary>
    private void Fill() => guest.Do(static call => call.Change(Books.Purse).CurrencyDict[CurrencyTypes.ActionPoint] = 200);

    /// <summary>
    /// A variable that is missing or is no whole number gives the usual value.
    /// </summary>
    private static int Given(string name, int usual) => int.TryParse(Environment.GetEnvironmentVariable(name), out var given) ? given : usual;

    /// <summary>`ZORV_COUNT=10000` plays more of them, `ZORV_SEED` others.</summary>
    [Fact]
    public void Nobody_gets_stuck_or_gains_by_fleeing_and_both_sides_know_the_same_board()
    {
        var themes = new HashSet<int>();
        for (var (cleared, count) = (0, Given("ZORV_COUNT", 40)); cleared < count; cleared++)
        {
            themes.Add(board.ThemaIndex);
            var deeds = 0;
            // One turn lasts until the round or the theme differs from what it was at the start.
            // Both are compared, since either may change while the other stays.
            for (var (round, theme) = (board.Round, board.ThemaIndex); (round, theme) == (board.Round, board.ThemaIndex); deeds++)
            {
                // Turns a walk without end into a failure that shows the board it was stuck on.
                Assert.True(deeds < 400, $"theme {theme} never ends: {JsonService.SerializePlainObject(board)}");
                // What an encounter has taken may come back, and no more.
                if (!board.HasActiveEncounter)
                {
                    Fill();
                    before = Purse;
                }
                Play();
                // Say 200 points were held and the move into an encounter took 10: 190 passes, and
                // so does 200 after a flight, but 201 fails unless the level rose as well.
                Assert.True(Purse is var now && (now.Points <= before.Points || now.Level > before.Level), $"{before} became {now}");
                // Compares the whole board as text, so a field that only one side changed fails at
                // the very deed that changed it.
                Assert.Equal(Look(static call => JsonService.SerializePlainObject(call.Read(Books.Minigames).Boards[Event])),
                    JsonService.SerializePlainObject(board));
            }
        }
        // Needs enough turns: with a `ZORV_COUNT` of 2, at most two themes are seen and this
        // fails.
        Assert.Equal([0, 1, 2], themes.Order());
        Assert.True(board.Round > 10);
    }

    /// <summary>
    /// The order matters: an open encounter goes before anything else, and a dead player must be
    /// revived before it uses items or moves. The die for an item is thrown only if there is one.
    /// Reviving and items answer with the player alone, so the encounter is passed on unchanged.
    /// </summary>
    private void Play()
    {
        if (board.HasActiveEncounter)
            Choose();
        else if (board.Player.IsDead)
            board.SyncMove(guest.Ask<MiniGameTableBoardResurrectResponse>(new MiniGameTableBoardResurrectRequest { EventContentId = Event })
                .PlayerDB!, board.Encounter);
        else if (board.Player.Items.Count > 0 && dice.Next(4) == 0)
            board.SyncMove(guest.Ask<MiniGameTableBoardUseItemResponse>(new MiniGameTableBoardUseItemRequest
            {
                EventContentId = Event,
                UsedItemId = board.Player.Items[0].UniqueId,
            }).PlayerDB!, board.Encounter);
        else
            Move();
    }

    private void Move()
    {
        var places = board.CurrentMap!.GetReachablesFrom(board.Player.Location).ToArray();
        // Places where something waits are preferred four times out of five, which keeps the walk
        // from idling on empty ground. The index is drawn below the length of `waiting` if that
        // has any; it fits `places` too, because `waiting` is a selection from it.
        var waiting = Array.FindAll(places, static place => place.ActiveObjectDB != null);
        var goal = (waiting.Length > 0 && dice.Next(5) > 0 ? waiting
            : places)[dice.Next(waiting.Length > 0 ? waiting.Length : places.Length)];
        Assert.True(board.TryGetPathAndCostForPlayerMove(goal.Location, out var path, out _));
        var answer = guest.Ask<MiniGameTableBoardMoveResponse>(new MiniGameTableBoardMoveRequest
        {
            EventContentId = Event,
            Steps = path[1..]
        });
        // A portal leads to another map, which the player and encounter in a move's answer don't
        // hold. So the whole board is fetched again.
        if (goal.ActiveObjectDB?.InteractionType == TBGObjectInteractionType.Portal)
            board = guest.Ask<MiniGameTableBoardSyncResponse>(new MiniGameTableBoardSyncRequest { EventContentId = Event }).SaveDB!;
        else
            board.SyncMove(answer.PlayerDB!, answer.EncounterDB);
    }

    private void Choose()
    {
        // With the reward taken, the theme is ended two times out of three; otherwise the
        // encounter is answered like any other, with option 0 or 1.
        if (board.Encounter is TBGTreasureBoxEncounterDB { Stage: TBGTreasureBoxEncounterDB.TBGTreasureEncounterStage.PostReceiveReward }
            && dice.Next(3) > 0)
            board = guest.Ask<MiniGameTableBoardClearThemaResponse>(
                new MiniGameTableBoardClearThemaRequest { EventContentId = Event }).SaveDB!;
        else
            Choose(dice.Next(2));
    }

    /// <summary>
    /// Needs an open encounter. The request names the object and the stage that the client believes
    /// in, and the answer's board replaces the copy whole.
    /// </summary>
    private MiniGameTableBoardEncounterInputResponse Choose(int option)
    {
        var answer = guest.Ask<MiniGameTableBoardEncounterInputResponse>(new MiniGameTableBoardEncounterInputRequest
        {
            EventContentId = Event,
            ObjectServerId = board.Encounter!.InvokerServerId,
            EncounterStage = board.Encounter.EncounterStageCode,
            SelectedIndex = option,
        });
        board = answer.SaveDB!;
        return answer;
    }

    [Fact]
    public void A_flight_gives_back_what_this_encounter_took_and_no_more()
    {
        TBGHexaMapReachablity guard;
        // Plays on until a blocking object is within reach. A search without a find gives a
        // default value whose `ActiveObjectDB` is null, which keeps the loop going.
        while ((guard = board.CurrentMap!.GetReachablesFrom(board.Player.Location)
            .FirstOrDefault(static place => place.ActiveObjectDB is { IsBlockingPlayer: true })).ActiveObjectDB == null)
        {
            Fill();
            Play();
        }
        // The search looks only at the map, so an encounter may still be open when it ends.
        if (board.HasActiveEncounter)
            Choose(0);
        // Taken once for all flights: with 190 points and a cost of 10, the move leaves 180 and
        // the flight must restore exactly 190, each time anew.
        var (flights, before) = (0, Points);
        for (var tries = 0; tries < 200 && flights < 5; tries++)
        {
            if (board.Player.IsDead)
                break;
            if (!board.HasActiveEncounter)
            {
                Assert.True(board.TryGetPathAndCostForPlayerMove(guard.Location, out var path, out var cost));
                var answer = guest.Ask<MiniGameTableBoardMoveResponse>(new MiniGameTableBoardMoveRequest
                {
                    EventContentId = Event,
                    Steps = path[1..]
                });
                board.SyncMove(answer.PlayerDB!, answer.EncounterDB);
                Assert.Equal(before - cost!.ParcelInfos[0].Amount, Points);
            }
            if (board.Encounter is not TBGBattleEncounterDB { Stage: var stage })
                break;
            // Runs away, and ends a fight that it couldn't run from.
            var fled = stage == TBGBattleEncounterDB.TBGBattleEncounterStage.PreBattlePhase;
            Choose(fled ? (int)TBGPreBattleOption.RunAway : (int)TBGPostBattleOption.Retreat);
            // `fled` says only that a flight was tried. If the encounter is still open, the next
            // try goes on with it; if it was closed by a retreat, the points are no longer
            // comparable and the loop ends.
            if (!fled || board.Encounter != null)
            {
                if (board.Encounter == null)
                    break;
                continue;
            }
            flights++;
            Assert.Equal(before, Points);
        }
        // Without this, a run that never got away would pass without having compared a refund.
        Assert.True(flights > 0);
    }

    [Fact]
    public void Only_what_the_board_allows_is_taken()
    {
        var start = board.Player.Location;
        // A single step to a place three hexes off.
        Assert.Equal(WebAPIErrorCode.MiniGameTableBoardPlayerCannotMove,
            guest.Refusal(new MiniGameTableBoardMoveRequest { EventContentId = Event, Steps = [start + new HexLocation(3, -3, 0)] }));
        Assert.Equal(WebAPIErrorCode.MiniGameTableBoardNoActiveEncounter,
            guest.Refusal(new MiniGameTableBoardEncounterInputRequest { EventContentId = Event }));
        Assert.Equal(WebAPIErrorCode.MiniGameTableBoardInvalidClearThemaRequest,
            guest.Refusal(new MiniGameTableBoardClearThemaRequest { EventContentId = Event }));
        Assert.Equal(WebAPIErrorCode.MiniGameTableBoardItemNotExist,
            guest.Refusal(new MiniGameTableBoardUseItemRequest { EventContentId = Event, UsedItemId = 12 }));
        Assert.Equal(WebAPIErrorCode.MiniGameTableBoardInvalidResurrectRequest,
            guest.Refusal(new MiniGameTableBoardResurrectRequest { EventContentId = Event }));
        // The clock is moved last, because this time lies outside the season and the refusals
        // above need a running one.
        guest.Now = new(2026, 3, 10, 4, 0, 0);
        Assert.Equal(WebAPIErrorCode.MiniGameTableBoardInvalidSeason,
            guest.Refusal(new MiniGameTableBoardSyncRequest { EventContentId = Event }));
    }
}
