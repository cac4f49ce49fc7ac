using System.Runtime.CompilerServices;

namespace Zorv.Game.Tests.Accounts;

public class RaidTests
{
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "Build")]
    static extern bool Fold(RaidBattleDB battle, long accountId, RaidBossResultCollection results, long maximum, bool keepsPhase);

    static RaidBattleDB Battle()
    {
        var battle = new RaidBattleDB(ContentType.Raid, 1, new RaidBossDB { BossCurrentHP = 500 }, new RaidMemberDescription(1, 10, "Ren", 300));
        battle.RaidMembers!.Add(new RaidMemberDescription(2, 20, "Mio", 200));
        return battle;
    }

    [Theory]
    [InlineData(1, 600, 900, 0, "never below nothing")]
    [InlineData(1, 100, 400, 400, "the damage of all members counts")]
    [InlineData(3, 600, 300, 500, "who is no member adds nothing")]
    public void A_boss_keeps_what_all_members_left(long account, long damage, long ownDamage, long left, string why)
    {
        var battle = Battle();
        Fold(battle, account, new([new(0, damage, 5, 2)]), 1000, true);
        Assert.True((ownDamage, left, 2L) == (battle.RaidMembers!.GetDamage(1), battle.CurrentBossHP, battle.CurrentBossAIPhase), why);
    }

    [Theory]
    [InlineData(true, 8)]
    [InlineData(false, -1)]
    public void The_last_boss_fought_is_the_next_one_met(bool keepsPhase, long phase)
    {
        var battle = Battle();
        var source = battle.Clone();
        Fold(battle, 1, new([new(0, 500, 0, 3), new(1, 150, 40, 8) { SubPartsHPs = [70, 0] }]), 1000, keepsPhase);
        Assert.Equal((1, 850, 40, phase), (battle.RaidBossIndex, battle.CurrentBossHP, battle.CurrentBossGroggy, battle.CurrentBossAIPhase));
        Assert.Equal([70, 0], battle.SubPartsHPs);
        Assert.Equal((300, 500), (source.RaidMembers!.GetDamage(1), source.CurrentBossHP));
    }

    [Fact]
    public void A_room_without_owner_or_bosses_still_answers()
    {
        var room = new RaidDB { RaidBossDBs = [], ParticipateCharacterServerIds = [] };
        Assert.Equal((-1, "", 0, "0"), (room.OwnerAccountServerId, room.OwnerNickname, room.SessionHitPoint, room.SecretCode));
        Assert.Equal("""{"SecretCode":"0"}""", JsonService.SerializePlainObject(room));
    }

    [Fact]
    public void Times_of_a_world_boss_are_read_from_texts()
    {
        var group = new WorldRaidBossGroup(4, "2024-03-11 10:00:00", "");
        Assert.Equal((new DateTime(2024, 3, 11, 10, 0, 0), default), (group.BossSpawnTime, group.EliminateTime));
        var read = JsonService.DeserializePlainObject<WorldRaidBossGroup>(JsonService.SerializePlainObject(group))!;
        Assert.Equal((4, group.BossSpawnTime), (read.GroupId, read.BossSpawnTime));
    }
}
