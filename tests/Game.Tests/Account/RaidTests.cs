/*
 * Checks how a raid battle takes over the results of a fight, and what raid rooms and world boss
 * groups answer from their data. Load fills the static tables with stages of two bosses and
 * returns the raid and world raid data, while Battle builds a battle already under way. The tests
 * pass boss results to Update along with one of those data objects and compare health, phase and
 * member damage afterwards. Rooms look their stage up in the loaded tables themselves, so Load has
 * to run before they are asked.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

[Collection("Static game data")]
public sealed class RaidTests : IDisposable
{
    /// <summary>
    /// Ids of the two raid stages, constants so that InlineData can use them. The world raid table
    /// has a row for Kept alone.
    /// </summary>
    private const long Kept = 1, Forgotten = 2;
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>Stages of two bosses with 1000 and 4000 health. One of them keeps its boss's phase between battles.</summary>
    private (RaidData Raid, WorldRaidData World) Load()
    {
        // The two stages differ in nothing but id and phase rule, so a different outcome can only
        // come from that rule. The order of BossCharacterId is the order of boss indexes: 0 is
        // character 90, 1 is character 91.
        static object Stage(long id, bool keepsPhase) =>
            new
            {
                Id = id,
                GroundId = 4L,
                BossCharacterId = new[] { 90L, 91L },
                UseBossAIPhaseSync = keepsPhase,
                RaidRewardGroupId = 1L,
                RaidBossGroup = "Chimera",
                Difficulty = "Hard"
            };
        tables.WithConstants().With("Ground", new { Id = 4L, LevelBoss = 1L }).With("Character", new { Id = 90L }, new { Id = 91L })
            .With("CharacterStat", new { CharacterId = 90L, MaxHP1 = 1000L }, new { CharacterId = 91L, MaxHP1 = 4000L })
            .With("RaidStage", Stage(Kept, true), Stage(Forgotten, false)).With("RaidStageReward", new { GroupId = 1L })
            .With("WorldRaidStage", new
            {
                Id = Kept,
                GroundId = 4L,
                BossCharacterId = new[] { 90L, 91L },
                UseBossAIPhaseSync = true,
                RaidRewardGroupId = 1L
            }).With("WorldRaidStageReward", new { GroupId = 1L });
        tables.Load<GroundData>();
        tables.Load<CharacterData>();
        tables.Load<EventContentData>();
        var world = tables.Load<WorldRaidData>();
        world.DataPreprocessing();
        return (tables.Load<RaidData>(), world);
    }

    private static RaidBattleDB Battle(long stage = Kept, ContentType type = ContentType.Raid)
    {
        // Account 1 has dealt 300 and account 2 has dealt 200, which fits a first boss of 1000
        // health standing at 500.
        var battle = new RaidBattleDB(type, stage, new RaidBossDB { BossCurrentHP = 500 }, new RaidMemberDescription(1, 10, "Ren", 300));
        battle.RaidMembers!.Add(new RaidMemberDescription(2, 20, "Mio", 200));
        return battle;
    }

    [Theory]
    [InlineData(1, 600, 900, 0, "never below nothing")]
    [InlineData(1, 100, 400, 400, "the damage of all members counts")]
    [InlineData(3, 600, 300, 500, "who is no member adds nothing")]
    public void A_boss_keeps_what_all_members_left(long account, long damage, long ownDamage, long left, string why)
    {
        // Health is worked out anew from the boss's 1000 and the members' damage. With 100 more,
        // account 1 has 400 and both have 600, leaving 400; with 600 more the sum is 1100 and
        // health stops at 0. Account 3 adds nothing, so 500 stay, but its result is still accepted
        // and sets the phase to 2.
        var battle = Battle();
        Assert.True(battle.Update(account, new([new(0, damage, 5, 2)]), Load().Raid));
        Assert.True((ownDamage, left, 2L) == (battle.RaidMembers!.GetDamage(1), battle.CurrentBossHP, battle.CurrentBossAIPhase), why);
    }

    [Theory]
    [InlineData(ContentType.Raid, Kept, 850, 8, "the health of the boss met first")]
    [InlineData(ContentType.Raid, Forgotten, 850, -1, "a phase that is not kept")]
    [InlineData(ContentType.WorldRaid, Kept, 3850, 8, "the health of the boss met last")]
    public void The_last_boss_fought_is_the_next_one_met(ContentType type, long stage, long left, long phase, string why)
    {
        var battle = Battle(stage, type);
        var source = battle.Clone();
        var (raid, world) = Load();
        // The first boss loses its last 500 and the second takes 150. A raid leaves 1000 - 150 =
        // 850, a world raid 4000 - 150 = 3850. Index, groggy value and sub parts come from the
        // last result; the phase does too, or becomes -1 on a stage that doesn't keep it.
        RaidBossResultCollection results = new([new(0, 500, 0, 3), new(1, 150, 40, 8) { SubPartsHPs = [70, 0] }]);
        // Each overload of Update accepts just its own content type. Clones are used here so that
        // the battle is still untouched for the update that counts.
        Assert.Equal((type == ContentType.Raid, type == ContentType.WorldRaid),
            (battle.Clone().Update(1, results, raid), battle.Clone().Update(1, results, world)));
        Assert.True(type == ContentType.Raid ? battle.Update(1, results, raid) : battle.Update(1, results, world));
        Assert.True((1, left, 40L, phase) == (battle.RaidBossIndex, battle.CurrentBossHP, battle.CurrentBossGroggy,
            battle.CurrentBossAIPhase), why);
        Assert.Equal([70, 0], battle.SubPartsHPs);
        // The clone was taken before the update, so its old values prove that members and boss are
        // not shared with it.
        Assert.Equal((300, 500), (source.RaidMembers!.GetDamage(1), source.CurrentBossHP));
    }

    [Fact]
    public void A_battle_that_cant_be_judged_stays_as_it_was()
    {
        var raid = Load().Raid;
        var unknown = Battle(stage: 77);
        // Three reasons to refuse: a stage without a row, an empty list of results, and a battle
        // without members. The refusal comes before any damage is booked, as the next check shows.
        Assert.False(unknown.Update(1, new([new(0, 100, 0, 0)]), raid) || Battle()
            .Update(1, [], raid) || new RaidBattleDB { ContentType = ContentType.Raid, RaidUniqueId = Kept }.Update(1,
                new([new(0, 1, 0, 0)]), raid));
        Assert.Equal((300, 500), (unknown.RaidMembers!.GetDamage(1), unknown.CurrentBossHP));
    }

    [Fact]
    public void A_room_knows_its_stage()
    {
        Load();
        // The `is var` pattern matches any value and serves to name the room inside one
        // expression. With two bosses the last index is 1; an unknown stage falls back to null,
        // Normal and 0.
        static (string?, Difficulty, int) Stage(long id) =>
            new RaidDB { ContentType = ContentType.Raid, UniqueId = id } is var room
            ? (room.BossGroup, room.BossDifficulty, room.LastBossIndex) : default;
        Assert.Equal(("Chimera", Difficulty.Hard, 1), Stage(Kept));
        Assert.Equal((null, Difficulty.Normal, 0), Stage(77));
    }

    [Fact]
    public void A_room_without_owner_or_bosses_still_answers()
    {
        // Empty lists must not make the owner or hit point lookups throw, and of all this only the
        // secret code is written to JSON.
        var room = new RaidDB { RaidBossDBs = [], ParticipateCharacterServerIds = [] };
        Assert.Equal((-1, "", 0, "0"), (room.OwnerAccountServerId, room.OwnerNickname, room.SessionHitPoint, room.SecretCode));
        Assert.Equal("""{"SecretCode":"0"}""", JsonService.SerializePlainObject(room));
    }

    [Fact]
    public void Times_of_a_world_boss_are_read_from_texts()
    {
        // An empty text stands for no time and reads as the default DateTime.
        var group = new WorldRaidBossGroup(4, "2024-03-11 10:00:00", "");
        Assert.Equal((new DateTime(2024, 3, 11, 10, 0, 0), default), (group.BossSpawnTime, group.EliminateTime));
        var read = JsonService.DeserializePlainObject<WorldRaidBossGroup>(JsonService.SerializePlainObject(group))!;
        Assert.Equal((4, group.BossSpawnTime), (read.GroupId, read.BossSpawnTime));
    }
}
