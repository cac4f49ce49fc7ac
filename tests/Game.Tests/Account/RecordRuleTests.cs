/*
 * Checks the small rules that stored records keep on their own: default values, JSON forms,
 * copying, limits, resets and lookups in tables. Most tests build a record, call one method and
 * compare the outcome, so they share no fields. Those that depend on game data create their own
 * in-memory tables, load them before asking the record, and dispose them at the end. Several cases
 * pin down results a reader may not expect, such as what a refused update hands back or which
 * parts a clone shares.
 */
using Newtonsoft.Json.Linq;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

[Collection("Static game data")]
public class RecordRuleTests
{
    [Fact]
    public void New_equipment_writes_its_marks_and_its_count()
    {
        // The names are sorted, so the test fixes which properties are written but not their
        // order.
        var keys = JObject.Parse(JsonService.SerializePlainObject(new EquipmentDB())).Properties().Select(property => property.Name)
            .Order();
        Assert.Equal(["IsLocked", "IsNew", "StackCount", "Type"], keys);
        var read = JsonService.DeserializePlainObject<EquipmentDB>("""{"StackCount":0,"IsNew":false}""")!;
        // A stack count of 0 in the text reads as 1, and level and tier are 1 without being
        // mentioned. Weapons start at level 1 as well, gear and characters at 0.
        Assert.Equal((1, 1, 1, false), (read.StackCount, read.Level, read.Tier, read.IsNew));
        Assert.Equal((1, 0, 0), (new WeaponDB().Level, new GearDB().Level, new CharacterDB().Level));
    }

    [Fact]
    public void Star_flags_of_the_server_replace_the_first_ones()
    {
        // Json.NET by default adds to a list that already has entries. The count of 3 shows that
        // the flags read take the place of those a new tile starts with.
        var tile = JsonService.DeserializePlainObject<ConquestTileDB>("""{"StarFlags":[true,false,true]}""")!;
        Assert.Equal((3, false, true, 2), (tile.StarFlags.Count, tile.IsThreeStarClear, tile.IsAnyStarClear, tile.BestStarRecord));
        // An empty list passes as three stars because no flag in it is false.
        Assert.True(JsonService.DeserializePlainObject<ConquestTileDB>("""{"StarFlags":[]}""")!.IsThreeStarClear);
        // Three of the four flags are set but the record is 2, which is what the first three give.
        Assert.Equal(2, JsonService.DeserializePlainObject<SchoolDungeonStageHistoryDB>(
            """{"StarFlags":[false,true,true,true]}""")!.BestStarRecord);

        // The other tile has one flag against three. The copy is refused before the level is taken
        // over, so a failed copy doesn't leave a half-changed tile.
        var other = new ConquestTileDB { Level = 3, StarFlags = [true] };
        Assert.Throws<ArgumentException>(() => tile.CopyFrom(other));
        Assert.Equal(0, tile.Level);
    }

    [Fact]
    public void Objects_of_the_conquest_come_as_what_they_are()
    {
        const string type = "Zorv.GameLogic.DBModel.";
        // The two dollar signs let single braces stand as JSON while {{type}} is filled in. The
        // entries name different assemblies, and both must still come out as the type they name.
        var text = $$"""[{"$type":"{{type}}ConquestErosionDB, ZorvShared","ObjectId":8,"ObjectType":3},{"$type":"{{type}}ConquestTreasureBoxDB, Tessaline"}]""";
        var objects = new TypedJsonWrapper<List<ConquestEventObjectDB>> { JsonWithType = text }.Instance!;
        Assert.Equal(8, Assert.IsType<ConquestErosionDB>(objects[0]).ErosionId);
        Assert.IsType<ConquestTreasureBoxDB>(objects[1]);

        // This source differs from the treasure box in type and in object id, and nothing is
        // copied. The next one matches its target in both, and its IsAlive arrives.
        objects[1].CopyFrom(new ConquestErosionDB { ConquestObjectDBId = 1, IsAlive = true });
        Assert.False(objects[1].IsAlive);
        objects[0].CopyFrom(new ConquestErosionDB { IsAlive = true });
        Assert.True(objects[0].IsAlive);
    }

    [Fact]
    public void A_map_copy_stands_alone()
    {
        var save = new EventContentMainStageSaveDB
        {
            BIEchelon = "x",
            TacticClearTimeMscSum = 9,
            StageEntranceFee = [],
            CurrentAppearedBuffGroupId = 3
        };
        // The echelon and the enemy share entity id and location on purpose: both searches must
        // return the echelon's unit.
        save.EchelonInfos[1] = new HexaUnit { EntityId = 50, Location = new(1, -1, 0) };
        save.EnemyInfos[9] = new HexaUnit { EntityId = 50, Location = new(1, -1, 0) };
        save.StrategyObjectRewards[2] = null!;
        var copy = Assert.IsType<EventContentMainStageSaveDB>(save.Clone());
        // Were the units shared, this would rename the one in the save too, and the search for 50
        // below would no longer find it.
        copy.EchelonInfos[1].EntityId = 51;
        Assert.Same(save.EchelonInfos[1], save.FindHexaUnit(50));
        Assert.Same(save.EchelonInfos[1], save.FindHexaUnit(new HexLocation(1, -1, 0)));
        // Not everything is copied deeply: the entrance fee is the same list in both, so changing
        // it in one changes the other. BIEchelon isn't carried over at all, and a null reward must
        // survive cloning without a throw.
        Assert.Same(save.StageEntranceFee, copy.StageEntranceFee);
        Assert.Equal((null, 9, 3), (copy.BIEchelon, copy.TacticClearTimeMscSum, copy.CurrentAppearedBuffGroupId));
        Assert.Null(copy.StrategyObjectRewards[2]);

        // The order matters. Choosing 70 settles group 3, so a second choice fails and group 3
        // can't be set again, while -1 for no group is accepted.
        Assert.True(copy.TrySelectBuff(70) && !copy.TrySelectBuff(71) && !copy.TrySetCurrentAppearedBuffGroupId(3)
            && copy.TrySetCurrentAppearedBuffGroupId(-1));
        Assert.Empty(save.SelectedBuffDict);
        // The numbers come from a counter that moves with each call, not from the enemies present,
        // whose entity id is 50.
        Assert.Equal((1, 2), (save.GetNextEnemyEntityId(), save.GetNextEnemyEntityId()));
    }

    /// <summary>A counter of at most 100 that stands at `before`, last changed on a Wednesday.</summary>
    [Theory]
    [InlineData(90, "2024-03-14", true, 10, 100, "the rest of this week's amount")]
    [InlineData(100, "2024-03-14", false, 30, 100, "nothing is left")]
    [InlineData(90, "2024-03-20", true, 30, 120, "a new week knows no cap until it is reset")]
    public void Weekly_coins_have_a_limit(long before, string now, bool updated, long granted, long after, string why)
    {
        // 90 + 30 is cut to 100, so 10 are granted. At 100 the update is refused, yet the out
        // value is still the requested 30, so callers must look at the returned flag first. On the
        // next Wednesday the sum runs to 120.
        using var tables = new TablesInMemory();
        tables.LoadConstants(new { MaxApMasterCoinPerWeek = 100L });
        var coins = new ResetableContentValueDB
        {
            ResetableContentId = new ResetableContentId(ResetContentType.WeeklyMasterCoin, 77),
            ContentValue = before,
            LastUpdateTime = new DateTime(2024, 3, 13),
        };
        Assert.Equal(5, coins.ResetableContentId.Mapped);
        Assert.True((updated, granted, after) == (coins.Update(DateTime.Parse(now, null), 30, out var reward), reward, coins.ContentValue),
            why);
    }

    [Theory]
    [InlineData(1, 0, false, CraftState.BaseNode)]
    [InlineData(1, 1, true, CraftState.NodeSelecting)]
    [InlineData(0, 0, false, CraftState.Complete)]
    public void A_craft_slot_tells_its_state(int nodes, long level, bool waiting, CraftState state)
    {
        var now = new DateTime(2024, 3, 11);
        // An end equal to now counts as over, which makes a slot without nodes complete. With a
        // node its level decides instead, although the end has passed here too. DateTime.MaxValue
        // as start means that crafting hasn't begun.
        var slot = new CraftInfoDB { StartTime = waiting ? DateTime.MaxValue : now.AddHours(-1), EndTime = now };
        slot.Nodes.AddRange(Enumerable.Range(0, nodes).Select(_ => new CraftNodeDB { NodeLevel = level }));
        Assert.Equal(state, slot.GetState(now));
    }

    [Fact]
    public void What_was_used_up_is_told_apart_from_what_is_left()
    {
        // Ids 1 and 2 were used but only 1 is among the records left, with 3 remaining, so 2 must
        // have been used up.
        var result = new ConsumeResultDB([1, 2], new List<ItemDB> { new() { ServerId = 1, StackCount = 3 } });
        Assert.Equal(3, Assert.Single(result.UsedServerIdAndRemainingCounts!).Value);
        Assert.Equal([2], result.RemovedServerIds);
        Assert.Equal("{}", JsonService.SerializePlainObject(new ConsumeResultDB()));
        // Plain ids ask for one piece each. Id 0 belongs to no record and makes the request
        // invalid.
        Assert.True(new ConsumeRequestDB([5, 7]) is { IsValid: true } request && request.ToString() == "<5, 1> <7, 1>");
        Assert.False(new ConsumeRequestDB([0]).IsValid);
    }

    /// <summary>
    /// Adds a single property to the common ones, so any change to the shared head shows up in the
    /// key count.
    /// </summary>
    private sealed class LoginLog : LogBase
    {
        public LoginLog() => _code = LogCode.AccountLogin;
        public int Attempts { get; set; }
    }

    [Fact]
    public void A_log_starts_with_the_common_head_and_ends_with_its_own()
    {
        // Default values have to be written here, or the unset fields of the head would be
        // missing. The 20 keys are 19 common ones and Attempts, and the base class's properties
        // must come first.
        var keys = JObject.Parse(JsonService.SerializePlainObjectDefaultValueInclude(new LoginLog { Attempts = 2 })).Properties()
            .Select(property => property.Name).ToArray();
        Assert.Equal(20, keys.Length);
        Assert.Equal(["Code", "SCode", "ServerTimestamp", "Date", "RegionId"], keys[..5]);
        Assert.Equal("Attempts", keys[^1]);
    }

    [Fact]
    public void Clones_of_characters_are_checked_against_the_tables()
    {
        using var tables = new TablesInMemory();
        // No character rows are loaded yet, so the clone can't be checked and fails. Character 2
        // does have a row, but its production step makes the clone fail in another way.
        Assert.Throws<DataException>(() => new CharacterDB { UniqueId = 1 }.Clone());
        tables.With("Character", new { Id = 1L, ProductionStep = "Release" }, new { Id = 2L, ProductionStep = "ToDo" });
        tables.With("ObstacleFireLineCheck", new { });
        tables.Load<CharacterData>();
        var lent = new AssistCharacterDB { UniqueId = 1, ServerId = 4, IsMulligan = true, WeaponDB = new() { Level = 5 }, GearDB = new() };
        // An assist clone drops the server id and gets a weapon of its own, so raising it to 6
        // leaves the lent one at 5. The gear is the same object in both.
        var copy = lent.CloneAssist();
        copy.WeaponDB!.Level = 6;
        Assert.Equal((5, 0, true), (lent.WeaponDB.Level, copy.ServerId, copy.IsMulligan));
        Assert.Same(lent.GearDB, copy.GearDB);
        Assert.Throws<NotSupportedException>(() => new CharacterDB { UniqueId = 2 }.Clone());
    }

    [Theory]
    [InlineData(4, 0, false, 41)]
    [InlineData(4, 2, false, 43)]
    [InlineData(4, 9, false, 43)]
    [InlineData(4, 0, true, -1)]
    [InlineData(5, 7, true, 51)]
    [InlineData(5, 0, false, -1)]
    public void Each_purchase_moves_on_to_the_next_goods(long product, long bought, bool refreshed, long goods)
    {
        using var tables = new TablesInMemory();
        // Purchases so far are the index into the goods: 0 gives 41 and 2 gives 43, and beyond the
        // end the last one stays. Refreshed products have one kind of goods whatever was bought.
        // An id looked up in the wrong table gives -1.
        tables.With("Shop", new { Id = 4L, GoodsId = new[] { 41L, 42L, 43L } }).With("ShopRefresh", new { Id = 5L, GoodsId = 51L });
        tables.Load<ShopData>();
        Assert.Equal(goods, new ShopProductDB { ShopExcelId = product, PurchaseCount = bought }.GetGoodsId(refreshed));
    }

    [Fact]
    public void Products_come_from_the_shops_rows()
    {
        using var tables = new TablesInMemory();
        tables.With("Shop", new { Id = 4L, CategoryType = "Raid", GoodsId = new[] { 41L }, DisplayOrder = 3L, PurchaseCountLimit = 2L })
            .With("ShopRefresh", new { Id = 5L, CategoryType = "Arena", GoodsId = 51L });
        var shop = tables.Load<ShopData>();
        var product = new ShopProductDB(shop.FindShopExcelData(4)!);
        Assert.Equal((4, ShopCategoryType.Raid, 3, 2, ShopProductType.General),
            (product.ShopExcelId, product.Category, product.DisplayOrder, product.PurchaseCountLimit, product.ProductType));
        // The refresh row states no purchase limit; a single purchase is enough to sell it out.
        var refreshed = new ShopProductDB(shop.FindShopRefreshExcel(5)!) { PurchaseCount = 1 };
        Assert.True(refreshed is { SoldOut: true, ProductType: ShopProductType.Refresh, Category: ShopCategoryType.Arena });
    }

    /// <summary>On a board of ten nodes.</summary>
    [Theory]
    [InlineData(3, 9, 0)]
    [InlineData(4, 0, 1)]
    [InlineData(5, 1, 1)]
    [InlineData(24, 20, 1)]
    public void A_move_counts_one_lap_at_most(long dice, long node, long laps)
    {
        // From node 6 a throw of 4 reaches 10, which is node 0 and one lap. A throw of 24 reaches
        // 30, but ten is taken off just once, leaving 20, which is off the board, and Validate
        // reports it.
        using var tables = new TablesInMemory();
        tables.With("EventContentDiceRaceNode", [.. Enumerable.Range(0, 10).Select(i => new { EventContentId = 801L, NodeId = (long)i })]);
        tables.Load<ShopData>();
        tables.Load<EventContentData>().DataPreprocessing();
        var race = EventContentDiceRaceDB.CreateNewDiceRaceDB(801);
        race.Node = 6;
        race.Move(dice);
        Assert.Equal((node, laps, node < 10), (race.Node, race.LapCount, race.Validate()));
        // No nodes are known for event 5, so -1 tells that there is no highest index.
        Assert.Equal(-1, new EventContentDiceRaceDB { EventContentId = 5 }.GetMaxNodeIndex());
    }

    [Theory]
    [InlineData("10:00", "11:00:00", false, "exactly its lifetime")]
    [InlineData("10:00", "11:00:01", true, "longer than its lifetime")]
    [InlineData("03:30", "04:00:00", true, "another game day")]
    [InlineData("23:30", "23:45:00", true, "the season has ended")]
    public void A_room_ends_with_its_time_its_day_and_its_season(string opened, string now, bool over, string why)
    {
        using var tables = new TablesInMemory();
        // The lifetime of 3600 seconds may be used up exactly, but the moment the season ends
        // already counts as over. The game day changes at four, so a room opened at 03:30 ends
        // after half an hour.
        tables.With("TimeAttackDungeonSeasonManage",
            new { Id = 1L, StartDate = "2024-03-01", EndDate = "2024-03-11 23:45:00", RoomLifeTimeInSeconds = 3600L });
        tables.Load<TimeAttackDungeonData>();
        var room = new TimeAttackDungeonRoomDB { SeasonId = 1, CreateDate = DateTime.Parse("2024-03-11 " + opened, null) };
        Assert.True(over == room.IsTimeOut(DateTime.Parse("2024-03-11 " + now, null)), why);
    }

    [Fact]
    public void Missions_of_an_earlier_period_are_dropped()
    {
        using var tables = new TablesInMemory();
        tables.With("Mission", Mission(1, "Daily"), Mission(2, "Weekly"), Mission(3, end: "2024-03-11 05:00:00"), Mission(4));
        tables.Load<CafeData>();
        tables.Load<EventContentData>();
        tables.Load<MiniGameData>();
        tables.Load<MissionData>().DataPreprocessing();
        static object Mission(long id, string reset = "None", string end = "") =>
            new { Id = id, ViewFlag = true, ResetType = reset, EndDate = end };

        // The 11th of March 2024 is a Monday; its game day begins at four.
        static MissionProgressDB Begun(long mission, int day, int hour) => new(1, mission, new DateTime(2024, 3, day, hour, 59, 0));
        var missions = new MissionSnapshot(1, null,
            [Begun(1, 11, 3), Begun(1, 11, 4), Begun(2, 10, 23), Begun(2, 11, 4), Begun(3, 1, 0), Begun(4, 1, 0), Begun(99, 1, 0)], null);
        // Without a pivot date there is nothing to measure against, so all seven entries stay.
        missions.RemoveExpiredMissionProgressDBs();
        Assert.Equal(7, missions.MissionProgressDBs!.Count);

        // With the pivot at 05:00 on Monday, the daily entry of 03:59 and the weekly one of Sunday
        // 23:59 fall before four on Monday and go. Mission 3 goes because its end is reached.
        // Mission 4 never resets, and 99 has no row to judge it by, so both stay.
        missions.SetWeeklyMissionResetPivotDate(new DailyResetCount(new DateTime(2024, 3, 11, 5, 0, 0)));
        missions.RemoveExpiredMissionProgressDBs();
        Assert.Equal([(1, 4), (2, 4), (4, 0), (99, 0)],
            missions.MissionProgressDBs.Select(progress => (progress.MissionUniqueId, progress.StartTime.Hour)));
    }

    [Fact]
    public void A_node_gives_the_same_on_both_sides()
    {
        using var tables = new TablesInMemory();
        static object Element(long id, long group, string type, long parcel, int weight) =>
            new
            {
                ID = id,
                GachaGroupID = group,
                ParcelType = type,
                ParcelID = parcel,
                Prob = weight,
                ParcelAmountMin = 2,
                ParcelAmountMax = 900
            };
        // Element 81 has no weight, so group 8 can only yield element 80. Group 9 is named by node
        // 4 but has no elements, which is the empty case below.
        tables.With("GachaGroup", new { ID = 1L, GroupType = "System_Craft" })
            .With("GachaElementRecursive", Element(10, 1, "GachaGroup", 8, 0), Element(11, 1, "GachaGroup", 9, 0))
            .With("GachaElement", Element(80, 8, "Item", 7, 1), Element(81, 8, "Item", 6, 0))
            .With("GachaCraftNode", new { ID = 3L, Tier = 1L }, new { ID = 4L, Tier = 1L })
            .With("GachaCraftNodeGroup", new { NodeId = 3L, GachaGroupId = 8L, ProbWeight = 10L },
                new { NodeId = 4L, GachaGroupId = 9L, ProbWeight = 10L });
        tables.Load<ShopData>();
        tables.Load<CraftData>();

        // The draw for the amount comes after two others, so the expected value starts at the
        // node's sequence 4 plus 2. An added or removed draw in MakeRewardParcelInfo changes the
        // amount and breaks agreement with this seed.
        var expected = new PseudoRandom(55, 4 + 2).NextIncludeMax(2, 900);
        var node = new CraftNodeDB { NodeTier = CraftNodeTier.Node01, NodeId = 3, NodeRandomSeed = 55, NodeRandomSequence = 4 };
        node.MakeRewardParcelInfo(new PseudoRandom(1));
        Assert.Equal((80, new ParcelInfo(ParcelType.Item, 7, expected)), (node.ResultId, node.RewardParcelInfo));

        var random = new PseudoRandom(1);
        // This node sets no seed, and the generator passed in is the one that moves, to seven
        // beyond the node's 4. Nothing is won, so the id stays 0 and the reward null.
        var empty = new CraftNodeDB { NodeTier = CraftNodeTier.Node01, NodeId = 4, NodeRandomSequence = 4 };
        empty.MakeRewardParcelInfo(random);
        Assert.Equal((0, null, 4 + 7), (empty.ResultId, empty.RewardParcelInfo, random.Sequence));
    }

    [Fact]
    public void An_answer_within_a_login_is_read_as_what_it_is()
    {
        var login = new AccountLoginSyncResponse
        {
            FriendCode = "x",
            Responses = new ItemListResponse { ItemDBs = [new() { UniqueId = 7 }] }
        };
        var read = JsonService.DeserializePlainObject<AccountLoginSyncResponse>(JsonService.SerializePlainObject(login))!;
        // The property is declared more generally than what it holds, so the concrete answer type
        // has to survive the round trip.
        Assert.Equal(7, Assert.IsType<ItemListResponse>(read.Responses).ItemDBs!.Single().UniqueId);
        // Answers with fields in common inherit them.
        login.Responses = new RaidGiveUpResponse { Tier = 3 };
        read = JsonService.DeserializePlainObject<AccountLoginSyncResponse>(JsonService.SerializePlainObject(login))!;
        Assert.Equal(3, Assert.IsType<RaidGiveUpResponse>(read.Responses).Tier);
        // An empty array in place of an answer means there is none and must read as null instead
        // of throwing.
        Assert.Null(JsonService.DeserializePlainObject<AccountLoginSyncResponse>("""{"Responses":[]}""")!.Responses);
    }
}
