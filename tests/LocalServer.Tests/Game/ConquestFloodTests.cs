/*
 * Follows a conquest event day by day: tiles taken by the player are flooded, won back, or paid
 * for at the close. Visit sets the clock and then asks for the land, which is how a test moves on
 * to another day. ConquestWalker does the fighting with the same Guest, so both share one account
 * and one clock. The event's day begins at 04:00, and the times just before or after that hour
 * test the change.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The quay of March 2026, by calls alone: land that the flood takes back.</summary>
public sealed class ConquestFloodTests : IDisposable
{
    /// <summary>
    /// Two event ids, of the dated event and of its permanent counterpart, and the erosion id that
    /// marks the flood of a whole step.
    /// </summary>
    private const long Quay = 82203, Always = 8220, Wave = 822039;

    private readonly Guest guest = new() { Now = new(2026, 3, 20, 12, 0, 0) };
    private readonly ConquestWalker walker;

    /// <summary>
    /// The walker must get this very guest, or its fights would happen in another account.
    /// </summary>
    public ConquestFloodTests() => walker = new(guest);

    public void Dispose() => guest.Dispose();

    /// <summary>
    /// The clock is set before the request, so the answer already includes the floods due by then.
    /// </summary>
    private ConquestGetInfoResponse Visit(DateTime now)
    {
        guest.Now = now;
        return guest.Ask<ConquestGetInfoResponse>(new ConquestGetInfoRequest { EventContentId = Quay });
    }

    private static T Look<T>(Func<T> ask) => ConquestWalker.Look(ask);

    /// <summary>
    /// Counts only floods that still cover a tile; one that was won back is no longer alive.
    /// </summary>
    private static List<ConquestErosionDB> Floods(ConquestGetInfoResponse land) =>
        [.. land.ConquestObjectDBsWrapper!.Instance!.OfType<ConquestErosionDB>().Where(static flood => flood.IsAlive)];

    [Fact]
    public void From_the_fourth_day_on_a_tile_is_lost_each_day_and_won_back()
    {
        Visit(new(2026, 3, 20, 12, 0, 0));
        walker.TakeAll(Quay);
        // The 20th is the first day, so the fourth begins on the 23rd at 04:00, one minute after
        // this visit.
        Assert.Empty(Floods(Visit(new(2026, 3, 23, 3, 59, 0))));
        // The event's lobby knows of the night before the map has shown it.
        long Held() => guest.Ask<ConquestCheckResponse>(new ConquestCheckRequest { EventContentId = Quay })
            .ConquestSummary!.ConquestStepSummaryDict!.Values.Sum(static step => step.ConqueredTileCount);
        var held = Held();
        guest.Now = new(2026, 3, 23, 4, 0, 0);
        // Asked twice on purpose: the first check takes one tile off, and the second must not take
        // another.
        Assert.Equal((held - 1, held - 1), (Held(), Held()));
        var land = Visit(new(2026, 3, 23, 4, 0, 1));
        var flood = Assert.Single(Floods(land));
        // The map announces the new flood with its creation date as the parameter.
        Assert.Contains(land.DisplayInfos!, info => info.Type == ConquestDisplayType.Erosion
            && info.Parameter == ConquestService.TextOf(flood.CreateDate));
        Assert.Single(Floods(Visit(new(2026, 3, 23, 20, 0, 0))));
        // One tile each for the 23rd, 24th and 25th.
        Assert.Equal(3, Floods(Visit(new(2026, 3, 25, 20, 0, 0))).Count);

        // The land is lost to its holder until somebody wins it back; then it is hers again, as it was.
        var before = land.ConquestedTileDBs!.Single(tile => tile.TileUniqueId == flood.TileUniqueId).BestStarRecord;
        var points = walker.Points;
        // Winning a tile back costs 10 points and leaves two of the three floods.
        var freed = walker.Free(Quay, flood);
        Assert.Equal(points - 10, walker.Points);
        Assert.False(freed.ConquestEventObjectDBWrapper!.Instance!.Single().IsAlive);
        Assert.Contains(freed.DisplayInfos!, info => info.Type == ConquestDisplayType.ErosionRemove && info.TileUniqueId == flood.TileUniqueId);
        var after = Visit(guest.Now);
        Assert.Equal(2, Floods(after).Count);
        Assert.Equal(before, after.ConquestedTileDBs!.Single(tile => tile.TileUniqueId == flood.TileUniqueId).BestStarRecord);
    }

    [Fact]
    public void On_the_seventh_day_a_whole_step_goes_under_once_and_is_announced_before()
    {
        Visit(new(2026, 3, 20, 12, 0, 0));
        walker.TakeAll(Quay);
        Visit(new(2026, 3, 22, 12, 0, 0));
        walker.TakeAll(Quay);
        // Null means that there is no warning to show. It is null on the 22nd, 1 on the 24th and
        // null again once the wave has come.
        int? Alarm() => guest.Ask<ConquestCheckResponse>(new ConquestCheckRequest { EventContentId = Quay }).AlarmPhaseToShow;
        Assert.Null(Alarm());
        Visit(new(2026, 3, 24, 12, 0, 0));
        Assert.Equal(1, Alarm());
        // The seventh day, counted from the 20th, one second after it has begun.
        var land = Visit(new(2026, 3, 26, 4, 0, 1));
        Assert.Null(Alarm());
        // Sorts out the wave by its id, since single tiles were flooded on the days before.
        var wave = Floods(land).FindAll(static flood => flood.ErosionId == Wave);
        Assert.NotEmpty(wave);
        // The upper 32 bits of a tile's id are its step, so tiles of step 1 start at 4294967296.
        Assert.All(wave, static flood => Assert.Equal(1, flood.TileUniqueId >> 32));
        // With those that were lost before, nothing of the step is left but the leader's place and bare rock.
        var kinds = Look(() => ConquestTileMap.Find("Ebb_Piers")!.conquestTileList.FindAll(static tile => tile.Step == 1
            && DataManager.Need<ConquestData>().TryGetErosionUnitExcel(tile.ConquestTilePresetId, out _)));
        Assert.All(kinds, tile => Assert.Contains(Floods(land), flood => flood.TileUniqueId == tile.TileUniqueId));
        Assert.Contains(land.DisplayInfos!, static info => info.Type == ConquestDisplayType.MassErosion);
        Assert.DoesNotContain(Visit(new(2026, 3, 26, 12, 0, 0)).DisplayInfos!, static info => info.Type == ConquestDisplayType.MassErosion);
    }

    /// <summary>Behind the close no land can be won back. What pays nothing then must not be offered for three days.</summary>
    [Theory]
    [InlineData(1, true, "a single tile takes little from the rest")]
    [InlineData(100, false, "all of it is under water")]
    public void A_full_gauge_is_offered_as_long_as_the_land_pays(int flooded, bool pays, string why)
    {
        Visit(new(2026, 3, 20, 12, 0, 0));
        walker.TakeAll(Quay);
        // Fills the gauge and floods tiles directly in the book, instead of playing through the
        // days. Take stops at the end of the list, so 100 covers all the tiles where there are
        // fewer.
        guest.Do(call =>
        {
            var book = call.Change(Books.Conquests)[Quay];
            book.Info.CumulatedConditionValue = 1000;
            book.Erosions.AddRange(book.Tiles.Take(flooded).Select(static tile =>
                new ConquestErosionDB { Difficulty = tile.Difficulty, TileUniqueId = tile.TileUniqueId, IsAlive = true }));
        });
        var gold = guest.Gold;
        // One hour behind the close of the season, read from the game's data.
        guest.Now = Look(static () => DataManager.Need<EventContentData>().TryGetSeasonInfo(Quay, EventContentType.Conquest, out var season)
            ? season.CloseTime.AddHours(1) : default);
        Assert.True(pays == guest.Ask<ConquestCheckResponse>(new ConquestCheckRequest { EventContentId = Quay }).CanReceiveCalculateReward, why);
        // An event without an entry gives null here, which the comparison turns into false.
        Assert.Equal(pays, guest.Ask<NotificationEventContentReddotResponse>(new NotificationEventContentReddotRequest()).Reddots!
            .GetValueOrDefault(Quay)?.Contains(NotificationEventReddot.ConquestCalculateReward) == true);
        // Asked for in both cases, so that gold must stay the same where nothing was offered.
        guest.Ask<ConquestReceiveRewardsResponse>(new ConquestReceiveRewardsRequest { EventContentId = Quay });
        Assert.Equal(pays, guest.Gold > gold);
    }

    [Fact]
    public void The_challenge_opens_on_the_eighth_day_and_its_land_is_land_of_its_own()
    {
        // -1 stands for a difficulty that is still closed and 0 for its first step. The eighth day
        // begins on the 27th at 04:00.
        Assert.Equal(-1, Visit(new(2026, 3, 26, 12, 0, 0)).DifficultyToStepDict![StageDifficulty.VeryHard]);
        Assert.Equal(0, Visit(new(2026, 3, 27, 4, 0, 1)).DifficultyToStepDict![StageDifficulty.VeryHard]);
        var first = walker.TileOf("Ebb_Challenge", 822901);
        // No land is held on this map yet, so a tile further in can't be reached, while the first
        // can.
        Assert.Equal(WebAPIErrorCode.ConquestUnableToReach, guest.Refusal(ConquestWalker.Entry(Quay, walker.TileOf("Ebb_Challenge", 822903),
            StageDifficulty.VeryHard)));
        Assert.Equal(StageDifficulty.VeryHard, walker.Fight(Quay, first, 822901, StageDifficulty.VeryHard).ConquestTileDB!.Difficulty);
        // That fight was the only one in this test, so one tile is held.
        Assert.Single(Visit(guest.Now).ConquestedTileDBs!);
    }

    [Fact]
    public void The_same_land_waits_all_year_without_flood_bases_and_boxes()
    {
        // June lies long after the days of the flood.
        guest.Now = new(2026, 6, 12, 12, 0, 0);
        var land = guest.Ask<ConquestMainStoryGetInfoResponse>(new ConquestMainStoryGetInfoRequest { EventContentId = Always });
        Assert.Equal(0, land.DifficultyToStepDict![StageDifficulty.Normal]);
        walker.TakeAll(Always);
        var all = guest.Ask<ConquestGetInfoResponse>(new ConquestGetInfoRequest { EventContentId = Always });
        // The last step is 2, and no objects such as floods or boxes lie on the land.
        Assert.Equal((2, 0), (all.DifficultyToStepDict![StageDifficulty.Normal], all.ConquestObjectDBsWrapper!.Instance!.Count));
        // The same map is used as for the dated event, but here this tile can't be managed as a
        // base.
        var depot = walker.TileOf("Ebb_Piers", 822105);
        Assert.Equal(WebAPIErrorCode.ConquestInvalidTileType, guest.Refusal(new ConquestManageBaseRequest
        {
            EventContentId = Always,
            Difficulty = StageDifficulty.Normal,
            TileUniqueId = depot,
            ManageCount = 1,
        }));
    }
}
