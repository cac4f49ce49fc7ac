/*
 * Checks lookups for two event games by putting rows into in-memory tables, loading the table
 * class from them and asking it questions. xUnit builds a new instance for each test, so the rows
 * start fresh and Dispose releases them afterwards. Loading goes through the static DataManager,
 * and the shared collection keeps these tests from running beside others that belong to it.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class MinigameTableTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    [Theory]
    [InlineData(2, 2)]
    [InlineData(5, 10)]
    [InlineData(11, 0)]
    public void A_treasure_box_pays_by_round(int round, int expected)
    {
        static object Reward(int round, bool loop) => new { EventContentId = 5L, ThemaUniqueId = 50, ThemaRound = round, IsLoop = loop };
        // Rounds 1 and 2 have plain rows and round 10 is the loop row, given in falling order.
        // Round 2 meets its own row, round 5 has none and gets the loop row at 10, and round 11
        // lies past it, so the lookup fails.
        tables.With("MiniGameTBGThemaReward", Reward(10, true), Reward(2, false), Reward(1, false))
            .With("MinigameTBGThema", new { EventContentId = 5L, UniqueId = 50L, ThemaIndex = 1, ThemaType = "Normal" },
                new { EventContentId = 5L, UniqueId = 51L, ThemaIndex = 2, ThemaType = "Hidden" });
        var board = tables.Load<MiniGameTableBoardData>();
        Assert.Equal(expected, board.TryGetThemaRewardInfo(5, 1, round, MiniGameTBGThemaRewardType.TreasureReward, out var reward)
            ? reward.ThemaRound : 0);
        // After the last theme the answer is -1, while an event without themes, such as 6, starts
        // at 0.
        Assert.Equal((1, 2, -1, 0),
            (board.GetInitialHexaMapThemaIndex(5), board.GetNextHexaMapThemaIndex(5, 1), board.GetNextHexaMapThemaIndex(5, 2),
                board.GetInitialHexaMapThemaIndex(6)));
        Assert.True(board.HasHiddenThemaMap(5, 2) && !board.HasHiddenThemaMap(5, 1));
    }

    [Fact]
    public void A_song_has_one_stage_for_each_difficulty()
    {
        static object Stage(long id, string difficulty) =>
            new { UniqueId = id, RhythmBgmId = 3L, StageDifficulty = difficulty, IsSpecial = true };
        tables.With("MiniGameRhythm", Stage(1, "Normal"), Stage(2, "Hard"))
            .With("MiniGameRhythmBgm", new { RhythmBgmId = 3L, EventContentId = 5L }, new { RhythmBgmId = 4L, EventContentId = 5L });
        var games = tables.Load<MiniGameData>();
        Assert.Equal((true, false), (games.FindBgmInfo(3)!.IsSpecial(), games.FindBgmInfo(4)!.IsSpecial()));
        // Two Hard stages for song 3 break the one-stage rule, so the load itself throws.
        tables.With("MiniGameRhythm", Stage(1, "Hard"), Stage(2, "Hard"));
        Assert.Throws<DataException>(DataManager.ReloadDataFromAsset<MiniGameData>);
    }
}
