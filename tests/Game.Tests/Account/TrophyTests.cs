/*
 * Checks that a raid history is turned into the right trophies and that the counts shown to the
 * player follow. Ranking rewards map a season and tier to a piece of furniture, and
 * TrophyCollection sorts that furniture into groups. The cafe component joins the two when it is
 * given the player's raid history, so the tables are loaded before it is made.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

[Collection("Static game data")]
public sealed class TrophyTests : IDisposable
{
    /// <summary>
    /// Lantern and Lamp are the normal raid's trophies for tiers 1 and 2, Cup and Unreleased the
    /// elimination raid's.
    /// </summary>
    private const long Lantern = 101, Lamp = 102, Cup = 104, Unreleased = 105;

    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>Both kinds of raid have a first season, with trophies of its own for each tier.</summary>
    [Fact]
    public void A_trophy_is_won_in_its_own_kind_of_raid()
    {
        // Both raids get rows with the same group, ids and tiers, so only the content type of a
        // history entry can tell which trophy is meant.
        static object Reward(int tier, long trophy) =>
            new
            {
                RankingRewardGroupId = 1L,
                Id = (long)tier,
                Tier = tier,
                RankEnd = 1000L * tier,
                RewardParcelType = new[] { "Furniture" },
                RewardParcelUniqueId = new[] { trophy },
                RewardParcelAmount = new[] { 1L }
            };
        tables.WithConstants()
            .With("RaidSeasonManage", new { SeasonId = 1L, RankingRewardGroupId = 1L })
            .With("RaidRankingReward", Reward(1, Lantern), Reward(2, Lamp))
            .With("EliminateRaidSeasonManage",
                new
                {
                    SeasonId = 1L,
                    RankingRewardGroupId = 1L,
                    OpenRaidBossGroup01 = "A",
                    OpenRaidBossGroup02 = "B",
                    OpenRaidBossGroup03 = "C"
                }).With("EliminateRaidRankingReward", Reward(1, Cup), Reward(2, Unreleased))
            .With("Furniture", [.. new[] { Lantern, Lamp, Cup,
                Unreleased }.Select(static id => new { Id = id, ProductionStep = id == Unreleased ? "Complete" : "Release" })])
            .With("TrophyCollection", new { GroupId = 1L, FurnitureId = new[] { Lantern, Lamp } },
                new { GroupId = 2L, FurnitureId = new[] { Cup, Unreleased } });
        tables.Load<RaidData>();
        tables.Load<CafeData>();
        var cafe = new CafeInfoComponent();
        // Before a history has been synced the count is an empty text, not "0/3".
        Assert.Equal("", cafe.GetOwnTrophyCountOverTotal());
        // Tier 1 of the elimination raid wins Cup, and tier 2 of the normal raid wins Lamp but not
        // the Lantern of tier 1. If the kinds were mixed up, Unreleased and Lantern would come
        // out.
        cafe.SyncRaidHistoryForTrophy([new() { ContentType = ContentType.EliminateRaid, SeasonId = 1, Tier = 1 },
            new() { ContentType = ContentType.Raid, SeasonId = 1, Tier = 2 }]);
        Assert.Equal([Lamp, Cup], cafe.TrophyHistory!.Keys.Where(cafe.IsTrophyOwned));
        // Furniture whose production step is not Release is left out of the totals: of four
        // trophies three count, and the second group has only Cup.
        Assert.Equal(("2/3", "1/2", "1/1"),
            (cafe.GetOwnTrophyCountOverTotal(), cafe.GetOwnTrophyCountOverTotalByGroup(1), cafe.GetOwnTrophyCountOverTotalByGroup(2)));
    }
}
