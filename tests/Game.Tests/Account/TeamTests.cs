/*
 * Checks the records that describe a team: echelons, presets made from them and turned back, arena
 * teams, lent characters and worn equipment. Throughout, 0 marks an empty slot, and server ids
 * (one owned character) are kept apart from unique ids (which character it is). Most tests work on
 * records alone; the arena test also fills the ZorvAccount singleton, because Sync looks its
 * members up there, and has to empty it again.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

[Collection("Static game data")]
public class TeamTests
{
    /// <summary>
    /// Each unique id is the server id plus 100, so an expected value shows at a glance which kind
    /// of id a method returns.
    /// </summary>
    private static readonly CharacterDB[] Owned = [new() { ServerId = 5, UniqueId = 105 }, new() { ServerId = 7, UniqueId = 107 },
        new() { ServerId = 9, UniqueId = 109 }];

    [Fact]
    public void An_echelon_lists_who_is_in_it()
    {
        var echelon = new EchelonDB(1) { TSSServerId = 3, UsingFlag = EchelonDB.EchelonStatusFlag.OnDuty };
        // There are four main slots and two support slots, and a list of any other length is
        // refused. The asserts after the refused calls show that these leave the earlier slots
        // untouched.
        Assert.True(echelon.TryResetMain([5, 0, 7, 0]) && echelon.TryResetSupport([0, 9]));
        Assert.False(echelon.TryResetMain([1, 2, 3]) || echelon.TryResetSupport([1, 2, 3, 4]));
        Assert.Equal([5, 7], echelon.BattleCharacterServerIds);
        Assert.Equal([5, 7, 9], echelon.AllCharacterWithoutTSSServerIds);
        // The TSS id 3 comes last, after main and support, and it counts for ContainsCharacter. An
        // empty slot does not: asking for 0 is false although several slots hold it.
        Assert.Equal([5, 7, 9, 3], echelon.AllCharacterServerIds);
        Assert.True(echelon.ContainsCharacter(3) && !echelon.ContainsCharacter(0) && echelon.IsUsing);

        // The copy has slot lists of its own, so writing 99 leaves the source at 5. The duty flag
        // is not taken over.
        var copy = new EchelonDB(echelon);
        copy.MainSlotServerIds[0] = 99;
        Assert.Equal((5, false), (echelon.MainSlotServerIds[0], copy.IsUsing));
    }

    /// <summary>
    /// A leader is accepted only from the main slots. 99 is in no slot and 21 is in a support slot,
    /// so both fall back to 11, the first striker after the empty slot.
    /// </summary>
    [Theory]
    [InlineData(99, 11)]
    [InlineData(12, 12)]
    [InlineData(21, 11)]
    public void The_leader_of_a_preset_is_a_striker(long asked, long leader) =>
        Assert.Equal(leader, new EchelonPresetDB(0, 0, [0, 11, 12, 0], [21, 0], asked, []).LeaderUniqueId);

    [Fact]
    public void A_preset_takes_borrowed_characters_and_gives_back_what_is_owned()
    {
        var echelon = new EchelonDB(1) { EchelonType = EchelonType.Raid, LeaderServerId = 7, SkillCardMulliganCharacterIds = [105] };
        echelon.TryResetMain([5, 7, 0, 0]);
        AssistCharacterDB[] lent = [new() { AssistCharacterServerId = 800, UniqueId = 180 },
            new() { AssistCharacterServerId = 900, UniqueId = 190 }];
        // The use of 800 names the Raid echelon and puts 180 into the free main slot 2. The use of
        // 900 names Adventure and ends in true: slot 3 stays 0, and 190 appears only among the
        // mulligan ids, behind the echelon's own 105.
        ClanAssistUseInfo[] uses =
        [
            new(2, 800, EchelonType.Raid, 1, 0, 2, AssistRelation.Clan, false),
            new(2, 900, EchelonType.Adventure, 1, 0, 3, AssistRelation.Clan, true),
        ];
        var preset = new EchelonPresetDB(2, 4, echelon, Owned, uses, lent);
        Assert.Equal([105, 107, 180, 0], preset.StrikerUniqueIds);
        Assert.Equal([105, 190], preset.MulliganUniqueIds);
        Assert.Equal(107, preset.LeaderUniqueId);

        // The leader is now a borrowed character. Turning the preset back finds no owned match for
        // 180 or 190, so slot 2 becomes 0, the mulligan list shrinks to 105, and the lead goes to
        // 5, the first striker left.
        preset.LeaderUniqueId = 180;
        var rebuilt = new EchelonDB(1, EchelonType.Raid, 3, preset, Owned);
        Assert.Equal([5, 7, 0, 0], rebuilt.MainSlotServerIds);
        Assert.Equal([105], rebuilt.SkillCardMulliganCharacterIds);
        Assert.Equal(5, rebuilt.LeaderServerId);

        // The word also occurs in GroupIndex, so this shows that neither index is written for a
        // new preset. An absent index reads as -1, which keeps it apart from the valid place 0.
        Assert.DoesNotContain("Index", JsonService.SerializePlainObject(new EchelonPresetDB()));
        Assert.Equal((-1, -1), JsonService.DeserializePlainObject<EchelonPresetDB>("{}") is EchelonPresetDB read
            ? (read.GroupIndex, read.Index) : default);
    }

    /// <summary>
    /// In the first row the zeros are skipped and 5 and 9 become 105 and 109. In the second, 6 is
    /// not in the inventory: the sync stops there, 9 is never reached, and the support list keeps
    /// the 999 it had before.
    /// </summary>
    [Theory]
    [InlineData(new long[] { 5, 0, 9, 0 }, new long[] { 105, 109 }, new long[] { 107 }, "empty slots are left out")]
    [InlineData(new long[] { 5, 6, 9, 0 }, new long[] { 105 }, new long[] { 999 }, "one who is not owned ends it")]
    public void An_arena_team_follows_its_echelon(long[] main, long[] members, long[] support, string why)
    {
        using var tables = new TablesInMemory();
        tables.With("ObstacleFireLineCheck", new { });
        tables.Load<CharacterData>();
        var account = ZorvAccount.Instance;
        Array.ForEach(Owned, account.CharacterInventory.Add);
        // The TSS character is looked up in an inventory of its own, not among the other
        // characters.
        account.TSSInventory.Add(new CharacterDB { ServerId = 3, UniqueId = 103 });
        account.WeaponListInfo.Add(new WeaponDB { BoundCharacterServerId = 5, Level = 40 });
        account.GearListInfo.Add(new GearDB { BoundCharacterServerId = 9, Tier = 2 });
        try
        {
            var echelon = new EchelonDB(1) { TSSServerId = 3 };
            Assert.True(echelon.TryResetMain([.. main]) && echelon.TryResetSupport([0, 7]));
            var team = new ArenaTeamSettingDB { MapId = 4, SupportCharacters = [new() { UniqueId = 999 }] };
            team.Sync(echelon);
            // The sequences are compared by hand because Assert.True takes a message and can name
            // the row's reason.
            Assert.True(members.SequenceEqual(team.MainCharacters.Select(member => member.UniqueId))
                && support.SequenceEqual(team.SupportCharacters.Select(member => member.UniqueId)), why);
            // The weapon follows through its bound server id 5, but the member itself carries
            // server id 0. The map is no part of an echelon and keeps its 4.
            Assert.Equal((103, 4, 40, 0),
                (team.TSSCharacterDB!.UniqueId, team.MapId, team.MainCharacters[0].WeaponDB!.Level, team.MainCharacters[0].ServerId));
            // The only gear is bound to 9, so the first member, made from 5, must have none.
            Assert.Null(team.MainCharacters[0].GearDB);
        }
        finally
        {
            // The singleton outlasts the test, so this must run even when an assert fails;
            // otherwise the next row would start with a filled account.
            account.CharacterInventory.Initialize();
            account.TSSInventory.Initialize();
            account.WeaponListInfo.Initialize();
            account.GearListInfo.Initialize();
        }
    }

    [Fact]
    public void An_assist_id_carries_its_shard_in_four_bits()
    {
        var rent = new ClanAssistRentHistoryDB { AssistCharacterDBId = 1000 }.CloneWithEncodedCharacterDBId(3);
        // The shard sits above bit 59 and the id in the 60 bits below, so shard 3 with id 1000 is
        // 3 * 2^60 + 1000. The topmost of the four bits is the sign of the long, which is why
        // long.MinValue decodes to a negative shard.
        Assert.Equal(3 * (1L << 60) + 1000, rent.AssistCharacterDBId);
        var use = new ClanAssistUseInfo { CharacterDBId = rent.AssistCharacterDBId };
        Assert.Equal((3, 1000), (use.DecodedShardId, use.DecodedCharacterDBId));
        Assert.True(new ClanAssistUseInfo { CharacterDBId = long.MinValue }.DecodedShardId < 0);
    }

    /// <summary>
    /// The reset is at 04:00. A loan at 03:00 ends an hour later, while one at 04:00 sharp already
    /// belongs to the new day and lasts until the next.
    /// </summary>
    [Theory]
    [InlineData("2024-03-11T10:00:00", "2024-03-12T04:00:00")]
    [InlineData("2024-03-11T03:00:00", "2024-03-11T04:00:00")]
    [InlineData("2024-03-11T04:00:00", "2024-03-12T04:00:00")]
    public void Lent_characters_are_free_again_at_the_next_reset(string rented, string free)
    {
        var rent = new ClanAssistRentHistoryDB { RentDate = DateTime.Parse(rented, null) };
        Assert.True(rent.IsRentAvailable(DateTime.Parse(free, null)) && !rent.IsRentAvailable(DateTime.Parse(free, null).AddTicks(-1)));
    }

    [Theory]
    [InlineData(new long[] { 0, 55, 0 }, "(slot:1,serverId:55)")]
    [InlineData(new long[] { }, "")]
    public void Worn_equipment_is_told_by_slot(long[] worn, string text)
    {
        var character = new CharacterDB { EquipmentServerIds = [.. worn] };
        Assert.EndsWith($"EquipmentSlotAndDBIds:({text})]", character.ToString());
        // The text leaves empty slots out and gives the position instead, but the JSON has to keep
        // the zeros, since a slot is known only by its place in the list.
        Assert.Equal(worn, JsonService.DeserializePlainObject<CharacterDB>(
            JsonService.SerializePlainObject(character))!.EquipmentServerIds);
        // A trailing empty slot, experience and the new mark make no difference to equivalence.
        Assert.True(CharacterDB.Equivalent(character, new CharacterDB { EquipmentServerIds = [.. worn, 0], Exp = 9, IsNew = true }));
    }
}
