/*
 * Checks what the account makes of the records a server sends: characters, weapons, items,
 * equipment, furniture and crafting. The constructor builds tiny tables in memory, loads them and
 * enters account 1, and the tests then pass records to the Sync methods and read the inventories.
 * Tables and account are shared static state, so the class belongs to a collection that doesn't
 * run in parallel with itself, and Dispose empties the account before the tables go. The expected
 * numbers come from the rows in the constructor.
 */
using System.Numerics;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

[Collection("Static game data")]
public sealed class BelongingsTests : IDisposable
{
    private readonly TablesInMemory tables = new();
    private readonly ZorvAccount account = ZorvAccount.Instance;

    public BelongingsTests()
    {
        // Characters 11 and 12 exist, and 99 is used below as an id without a row. Items 7 and 8
        // share a group, and item 9 expired in 2020. The recipe takes five of item 7 and one of
        // furniture 30.
        tables.WithConstants().With("Character", Enumerable.Range(11, 2)
            .Select(object (id) => new { Id = (long)id, PersonalityId = 1L, DefaultStarGrade = 1, MaxStarGrade = 5 }).ToArray())
            .With("CharacterSkillList", new { CharacterId = 11L, PassiveSkillGroupId = new[] { "first" } },
                new { CharacterId = 11L, MinimumGradeCharacterWeapon = 2, PassiveSkillGroupId = new[] { "first", "of the weapon" } })
            .With("CharacterWeapon", new { Id = 11L, MaxLevel = new[] { 30, 40 }, Unlock = new[] { true, true, false, true } })
            .With("Item", new { Id = 7L, StackableMax = 10L, GroupId = 3L }, new { Id = 8L, StackableMax = 10L, GroupId = 3L },
                new { Id = 9L, StackableMax = 10L, ExpirationDateTime = "2020-01-01 04:00:00" })
            .With("Equipment", new { Id = 20L, StackableMax = 10L, MaxLevel = 5, TierInit = 2L })
            .With("EquipmentStat", new { EquipmentId = 20L })
            .With("Furniture", new { Id = 30L, StackableMax = 10L, SizeWidth = 2, SizeHeight = 1 },
                new { Id = 31L, StackableMax = 10L, SizeWidth = 2, SizeHeight = 2 },
                new { Id = 32L, StackableMax = 10L, SizeWidth = 1, SizeHeight = 1 })
            .With("RecipeIngredient",
                new
                {
                    Id = 1L,
                    IngredientParcelType = new[] { ParcelType.Item, ParcelType.Furniture },
                    IngredientId = new[] { 7L, 30L },
                    IngredientAmount = new[] { 5L, 1L }
                });
        tables.With("AccountLevel", new { Level = 1L }).With("AcademyTicket", new { ScheduleTicktetMax = 3L });
        // The rows are all given before the first table is loaded from them.
        tables.Load<ConstData>();
        tables.Load<AccountExpInfoData>();
        tables.Load<AcademyData>();
        tables.Load<CurrencyData>();
        tables.Load<CharacterData>();
        tables.Load<WeaponData>();
        tables.Load<CafeData>();
        tables.Load<EquipmentItemData>();
        tables.Load<ItemData>().DataPreprocessing();
        tables.Load<RecipeData>();
        account.Enter(1);
        account.Initialize();
        // Level 1 is the one level with a row in AccountLevel. This comes after Initialize, which
        // empties the account.
        account.CurrencyInfo.DBCache = new AccountCurrencyDB { AccountLevel = 1 };
    }

    public void Dispose()
    {
        // Entering the same account again keeps its belongings, so leaving for account 0 makes the
        // next Enter(1) a real change.
        account.Initialize();
        account.Enter(0);
        tables.Dispose();
    }

    private static ItemDB Item(long serverId, long id, long count, bool locked = false) =>
        new() { ServerId = serverId, UniqueId = id, StackCount = count, IsLocked = locked };

    /// <summary>
    /// Both inventories are filled before the player's level is known. The limit must follow the
    /// later level instead of staying at what it was when the records came.
    /// </summary>
    [Fact]
    public void Students_and_vehicles_may_grow_as_soon_as_the_player_has()
    {
        account.CharacterInventory.Sync([new CharacterDB { ServerId = 1, UniqueId = 11 }], true);
        account.TSSInventory.Sync([new CharacterDB { ServerId = 2, UniqueId = 12 }], true);
        account.AccountInfo.SyncAccountInfo(null, new AccountDB { ServerId = 1, Level = 7 });
        Assert.Equal((7, 7), (account.CharacterInventory.Find(1)!.MaxLevel, account.TSSInventory.Find(2)!.MaxLevel));
    }

    /// <summary>
    /// In each list the unknown record stands before the good one, so a loop that stopped at the
    /// first failure would lose the good one too.
    /// </summary>
    [Fact]
    public void A_record_that_no_table_knows_costs_only_itself()
    {
        account.SyncLogin(new AccountLoginSyncResponse
        {
            CharacterListResponse = new()
            {
                CharacterDBs = [new() { ServerId = 1, UniqueId = 99 }, new() { ServerId = 2, UniqueId = 11 }],
                WeaponDBs = [new() { UniqueId = 99, BoundCharacterServerId = 1 },
                    new() { UniqueId = 11, BoundCharacterServerId = 2, StarGrade = 9 }]
            },
            EquipmentItemListResponse = new()
            {
                EquipmentDBs = [new() { ServerId = 3, UniqueId = 99 },
                new() { ServerId = 4, UniqueId = 20, Tier = 7 }]
            },
            EchelonListResponse = new()
            {
                EchelonDBs = [new(1) { EchelonType = EchelonType.Raid, EchelonNumber = 9 },
                new(1) { EchelonType = EchelonType.Raid, EchelonNumber = 3, LeaderServerId = 2 }]
            },
        });
        account.ItemInventory.Sync([Item(5, 99, 1), Item(6, 7, 1)], true);
        Assert.Equal(11, Assert.Single(account.CharacterInventory.All).UniqueId);
        // The star grade of 9 is beyond the table, which has limits of 30 and 40, so the last one
        // counts.
        Assert.Equal(40, Assert.Single(account.WeaponListInfo.All).MaxLevel);
        // The server says tier 7, but the table's TierInit of 2 wins.
        Assert.Equal(2, Assert.Single(account.EquipmentInventory.All).Tier);
        Assert.Equal(7, Assert.Single(account.ItemInventory.All).UniqueId);
        Assert.Equal(2, account.EchelonInfo.GetEchelon(EchelonType.Raid, 3).LeaderServerId);
    }

    /// <summary>
    /// Stack 11 holds six pieces and stack 12 the given number, and five are needed. With three in
    /// stack 12, these go first and two come from stack 11. If it is locked, all five come from
    /// stack 11.
    /// </summary>
    [Theory]
    [InlineData(5, false, FurnitureLocation.Inventory, "12:5 21:1", "one stack that fits exactly ends the search")]
    [InlineData(3, false, FurnitureLocation.Inventory, "11:2 12:3 21:1", "the newest stacks go first")]
    [InlineData(9, true, FurnitureLocation.Inventory, "11:5 21:1", "a locked stack is passed over")]
    [InlineData(9, false, FurnitureLocation.Floor, "", "what stands in the cafe is no material, so nothing is sent")]
    public void Recipes_take_only_what_is_free(long newest, bool isLocked, FurnitureLocation place, string expected, string why)
    {
        account.ItemInventory.Sync([Item(11, 7, 6), Item(12, 7, newest, isLocked)], true);
        account.FurnitureInventory.Sync([new FurnitureDB { ServerId = 21, UniqueId = 30, StackCount = 1, Location = place }], true);
        // When the recipe can't be paid, the request may be null or without entries; both read as
        // an empty text below.
        var canPay = account.TryCreateConsumeRequestDB(1, out var request);
        Assert.Equal(expected != "", canPay);
        Assert.True(expected == string.Join(' ', (request?.ConsumeServerIdAndCounts ?? []).OrderBy(static pair => pair.Key)
            .Select(static pair => $"{pair.Key}:{pair.Value}")), why);
        // Null passes here, so only a request that exists has to be valid.
        Assert.NotEqual(false, request?.IsValid);
    }

    [Fact]
    public void Items_are_counted_shown_and_used_up_by_their_stacks()
    {
        var told = 0;
        MessagingSystem.Instance.AttachListener<SyncItemInventoryMessage>(_ => ++told > 0);
        account.ItemInventory.Sync([Item(1, 7, 3), Item(2, 8, 4), Item(3, 9, 5), Item(4, 7, 10)], true);
        // Four stacks came in one Sync, and listeners are told once for all of them.
        Assert.Equal(1, told);
        // Item 7 has 3 + 10 pieces. The expired item 9 counts as zero, yet its stack is still
        // among the four.
        Assert.Equal((13, 0, 4), (account.ItemInventory.GetCountSum(7), account.ItemInventory.GetCountSum(9), account.ItemInventory.Count));
        // Items 7 and 8 are shown as one group of 3 + 4 + 10, without the expired one.
        Assert.Equal(17, Assert.Single(account.ItemInventory.GetItemListWithGrouping()).StackCount);
        var paid = new Dictionary<long, long>();
        // 14 is one more than there is. The failed try must leave the dictionary empty, or the
        // amounts below would be wrong.
        Assert.False(account.ItemInventory.FillStackableItems(ref paid, 7, 14));
        Assert.True(account.ItemInventory.FillStackableItems(ref paid, 7, 5));
        // Stack 1 is used up before stack 4 is touched, so here the oldest goes first, unlike in
        // recipes.
        Assert.Equal([new(1, 3), new(4, 2)], paid);

        // The numbers are what remains, not what is taken: stack 4 keeps 8. The unknown stack 99
        // is ignored, and stack 2 is removed.
        account.ItemInventory.Sync(new ConsumeResultDB(new() { [4] = 8, [99] = 1 }, [2]));
        // With false, stacks that aren't named stay. A count of zero removes stack 1, and stack 5
        // is new.
        account.ItemInventory.Sync([Item(1, 7, 0), Item(5, 7, 1)], false);
        Assert.Equal([(3, 5), (4, 8), (5, 1)], account.ItemInventory.All.Select(static item => (item.ServerId, item.StackCount)));
    }

    /// <summary>
    /// Initialize alone must not take weapons and crafts away; they go when Enter brings a
    /// different number.
    /// </summary>
    [Fact]
    public void Another_account_begins_with_nothing_and_the_same_one_keeps_its_weapons()
    {
        account.WeaponListInfo.Sync(new WeaponDB { UniqueId = 11, BoundCharacterServerId = 2 });
        account.CraftObject.SyncNormal(new CraftInfoDB { SlotSequence = 1 });
        account.Initialize();
        account.Enter(1);
        Assert.Equal((1, 1), (account.WeaponListInfo.Count, account.CraftObject.CraftInfos?.Count));
        account.Enter(2);
        Assert.Equal((0, null), (account.WeaponListInfo.Count, account.CraftObject.CraftInfos?.Count));
    }

    /// <summary>At a login, weapons arrive after their owners.</summary>
    [Fact]
    public void A_weapon_adds_its_skill_whenever_it_comes()
    {
        // The student alone has one passive skill. The row for the second asks for a weapon of
        // grade 2, which is just what arrives next, and the student object found earlier must show
        // it.
        account.CharacterInventory.Sync([new CharacterDB { ServerId = 2, UniqueId = 11, PassiveSkillLevel = 4 }], true);
        var student = account.CharacterInventory.Find(2)!;
        Assert.Equal([SkillSlot.Passive01], student.SkillLevelDictionary.Keys);
        account.WeaponListInfo.Sync([new WeaponDB { UniqueId = 11, BoundCharacterServerId = 2, StarGrade = 2 }], true);
        Assert.Equal([SkillSlot.Passive01, SkillSlot.Passive01 + 1], student.SkillLevelDictionary.Keys);
        Assert.Equal(2, student.ToBattleSetting().SkillLevelTable!.Count);
        // Weapons are found by the server id of their owner. The third entry of Unlock is false,
        // so grade 2 is the end, although the fourth is true.
        Assert.False(account.WeaponListInfo.Find(2)!.CanTranscendence());
    }

    /// <summary>
    /// The same result is applied twice, as when a reply repeats what is already known, and must
    /// not add a second entry.
    /// </summary>
    [Fact]
    public void Memories_that_come_twice_are_owned_once()
    {
        ParcelResultDB result = new() { MemoryLobbyDBs = [new() { MemoryLobbyUniqueId = 5 }] };
        account.SyncParcelResultDB(null, default, result, false, null, false);
        account.SyncParcelResultDB(null, default, result, false, null, false);
        Assert.Single(account.MemoryLobbyList);
    }

    [Fact]
    public void Furniture_keeps_to_the_cells_of_its_floor()
    {
        var floor = new Vector2(10);
        var table = Place(30, new(3, 3.5f));
        // The table is 2 x 1 and covers x 2 to 4 and y 3 to 4. Turned, it is 1 x 2, so its centre
        // needs a half in x and a whole number in y to fit the cells. The second turn must lead
        // back to the start, so that turning doesn't let furniture wander.
        table.Rotate(floor);
        Assert.Equal((new Vector2(3.5f, 4), 90), (table.Position, table.RotationDegree));
        table.Rotate(floor);
        Assert.Equal((new Vector2(3, 3.5f), 180), (table.Position, table.RotationDegree));

        // An even size puts the centre on a line between cells, so 3.2 becomes 3; an odd one puts
        // it into the middle of a cell, so it becomes 3.5. A target of 20 is pulled back to 9,
        // where a piece two cells wide just touches the edge of the floor at 10.
        foreach (var (id, target, expected) in new[] { (31L, new Vector2(3.2f), new Vector2(3)), (32, new(3.2f), new(3.5f)),
            (31, new(20), new(9)) })
        {
            var piece = Place(id, default);
            piece.MoveTo(target, floor);
            Assert.Equal(expected, piece.Position);
            Assert.True(piece.IsInTerrain(floor));
        }
        // The pieces cover x 2 to 4 and 4 to 6. A shared edge is no overlap, while the small piece
        // below lies on cell 3 to 4, inside the large one.
        Assert.False(Place(31, new(3)).IsOverlapped(Place(31, new(5, 3))));
        Assert.True(Place(31, new(3)).IsOverlapped(Place(32, new(3.5f))));

        static FurnitureObject Place(long id, Vector2 position) =>
            new(new FurnitureDB
            {
                ServerId = 1,
                UniqueId = id,
                StackCount = 1,
                Location = FurnitureLocation.Floor,
                PositionX = position.X,
                PositionY = position.Y
            });
    }
}
