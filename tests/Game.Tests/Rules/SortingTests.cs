/*
 * Checks the order in which the sorting services put items, equipment, furniture, characters,
 * friends, notices and synthesis entries, and what the filters leave of a list. A test writes rows
 * into the in-memory tables, loads the data class that reads them and only then sorts objects
 * built in code, because categories, names and roles come from the rows while stacks and levels
 * come from the objects. Most results are compared as ids joined with spaces, so one string shows
 * the whole order.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

/// <summary>
/// Test classes of one collection don't run side by side. That matters because the services get no
/// tables as arguments and so depend on data shared by the process.
/// </summary>
[Collection("Static game data")]
public sealed class SortingTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance for each case, so each one starts with tables of its own and
    /// disposes them at its end.
    /// </summary>
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>
    /// The id given here is the one an item row refers to by its LocalizeEtcId; an item finds its
    /// name through that number and not through its own id.
    /// </summary>
    private void LoadNames(params (long Id, string Name)[] names)
    {
        tables.With("LocalizeEtc", [.. names.Select(name => (object)new { Key = (uint)name.Id, NameKr = name.Name })]);
        tables.Load<LocalizeEtcData>();
    }

    private static string Ids(IEnumerable<AssetObjectBase> list) => string.Join(' ', list.Select(asset => asset.UniqueId));

    /// <summary>
    /// Stacks are 5, 7, 5 and 9 for items 1 to 4. By count descending that gives 4 and 2, then the
    /// tie of 1 and 3, which the names 라 and 다 settle as 3 before 1. Ascending reverses the tie as
    /// well: 1 3 2 4. By id, the consumable 3 comes before 1, and descending is again the exact
    /// reverse.
    /// </summary>
    [Theory]
    [InlineData(SortingRule.UniqueId, SortingOrder.Ascending, "3 1 2 4", "what can be used goes first")]
    [InlineData(SortingRule.UniqueId, SortingOrder.Descending, "4 2 1 3", "and last the other way round")]
    [InlineData(SortingRule.Count, SortingOrder.Descending, "4 2 3 1", "equal stacks by name")]
    [InlineData(SortingRule.Count, SortingOrder.Ascending, "1 3 2 4", "which turns round with the rule")]
    [InlineData(SortingRule.ExpirationTime, SortingOrder.Ascending, "2 1 3 4", "what never expires comes last")]
    public void Items_are_sorted_by_a_rule_and_its_followers(SortingRule rule, SortingOrder order, string expected, string why)
    {
        // Only row 2 gets an expiry date, so it leads the ascending order by expiration and the
        // three others follow it.
        tables.With("Item", Row(1, "Coin", 1), Row(2, "Material", 2, "2026-01-01 00:00:00"), Row(3, "Consumable", 3), Row(4, "Favor", 4))
            .Load<ItemData>();
        // In alphabetical order the names belong to items 2, 4, 3, 1, so an order by name can't be
        // mistaken for one by id.
        LoadNames((1, "라"), (2, "가"), (3, "다"), (4, "나"));
        List<ItemObject> items = [.. new[] { (1, 5), (2, 7), (3, 5),
            (4, 9) }.Select(item => new ItemObject(new ItemDB { ServerId = item.Item1, UniqueId = item.Item1, StackCount = item.Item2 }))];
        // The list goes in by reference, so the service is free to put another list in its place;
        // read the variable afterwards, not an older reference to the list.
        ItemSortingService.Sort(rule, order, ref items);
        // Assert.True is used because it takes a message, which here gives the reason of the case
        // and the order that really came out.
        Assert.True(expected == Ids(items), $"{why}: {Ids(items)}");

        static object Row(long id, string category, uint name, string expires = "") =>
            new { Id = id, ItemCategory = category, LocalizeEtcId = name, ExpirationDateTime = expires };
    }

    [Fact]
    public void Filters_name_what_is_hidden()
    {
        // There is one item for each category, with its id one above the category's index. Shown
        // subtracts that one again to turn the remaining items back into category names.
        var categories = Enum.GetNames<ItemCategory>();
        tables.With("Item", [.. categories.Select((category, i) => (object)new { Id = i + 1L, ItemCategory = category })]).Load<ItemData>();
        var all = categories.Select((_, i) => new ItemObject(new ItemDB { UniqueId = i + 1 })).ToList();
        // Even without a filter only seven categories are shown; a category missing from this
        // string is hidden from the player's list whatever the filter.
        Assert.Equal("Coin CharacterExpGrowth SecretStone Material Consumable Collectible Favor",
            Shown(ItemSortingService.ApplyFilter(ItemFilter.None, all)));
        // A filter names what to take away, not what to keep: Material removes both Material and
        // CharacterExpGrowth from the seven.
        Assert.Equal("Coin SecretStone Consumable Collectible Favor", Shown(ItemSortingService.ApplyFilter(ItemFilter.Material, all)));
        // The flags are combined with a bitwise or. Under both of them Consumable and Collectible
        // are gone too, so the craft filter's groups are wider than the categories of the same
        // name.
        Assert.Equal("Coin Favor", Shown(CraftSortingService.ApplyFilter(CraftFilter.SecretStone | CraftFilter.Material, [.. all])));

        string Shown(IEnumerable<AssetObjectBase> items) => string.Join(' ', items.Select(item => categories[item.UniqueId - 1]));
    }

    /// <summary>
    /// Items 1 and 2 stay in front under each rule shown, while 3 does so only by id; by count it
    /// falls to the end with its stack of 3. Behind them the direction turns the kinds round, from
    /// item, equipment, furniture to furniture, equipment, item. Equipment 11 precedes 10 both
    /// ways, so its Exp category weighs more than the id.
    /// </summary>
    [Theory]
    [InlineData(SortingRule.UniqueId, SortingOrder.Descending, "1 2 3 4 11 10 20")]
    [InlineData(SortingRule.UniqueId, SortingOrder.Ascending, "1 2 3 20 11 10 4")]
    [InlineData(SortingRule.Count, SortingOrder.Descending, "1 2 20 11 10 4 3")]
    public void The_workshop_lays_its_own_materials_in_front(SortingRule rule, SortingOrder order, string expected)
    {
        // Three items carry different craft tags and the fourth has none, which makes it an
        // ordinary item for the workshop.
        tables.With("Item", new { Id = 1L, Tags = new[] { "CraftMaterial_SecretStone" } },
            new { Id = 2L, Tags = new[] { "CraftCommitment" } }, new { Id = 3L, Tags = new[] { "CraftItem" } }, new { Id = 4L })
            .Load<ItemData>();
        tables.With("Equipment", new { Id = 10L, EquipmentCategory = "Hat" }, new { Id = 11L, EquipmentCategory = "Exp" })
            .Load<EquipmentItemData>();
        // Each stack is as large as the id, so the order by count can be read straight from the
        // ids: 20 11 10 4 3 after the two leading ones.
        List<AssetObjectBase> materials =
        [
            .. Enumerable.Range(1, 4).Select(id => new ItemObject(new ItemDB { UniqueId = id, StackCount = id })),
            .. Enumerable.Range(10, 2).Select(id => new EquipmentObject(new EquipmentDB { UniqueId = id, StackCount = id })),
            new FurnitureObject(new FurnitureDB { UniqueId = 20, StackCount = 20 }),
        ];
        CraftSortingService.Sort(rule, order, ref materials);
        Assert.Equal(expected, Ids(materials));
    }

    /// <summary>
    /// Characters 2 and 3 share level 20, so their 2 and 3 stars decide. The skill levels of 1 and
    /// 3 both add up to 7 (5+1+1 and 3+2+2); the highest single skill, 5 against 3, puts 1 first,
    /// and 2 with a sum of 3 comes last.
    /// </summary>
    [Theory]
    [InlineData(SortingRule.Level, SortingOrder.Descending, "3 2 1", "equal levels by their stars")]
    [InlineData(SortingRule.Level, SortingOrder.Ascending, "1 2 3", "which turn round too")]
    [InlineData(SortingRule.TacticRole, SortingOrder.Ascending, "2 1 3", "who stands in front first")]
    [InlineData(SortingRule.SkillLevel, SortingOrder.Descending, "1 3 2", "the sum, then the highest")]
    public void Characters_are_sorted_by_a_rule_and_its_followers(SortingRule rule, SortingOrder order, string expected, string why)
    {
        // The role comes from the character's row, while level, stars and skill levels are set on
        // the owned object by Own. A new case may have to change both places.
        tables.WithConstants().With("Character", Row(1, "Healer"), Row(2, "Tanker"), Row(3, "Supporter"))
            .With("CharacterSkillList",
                [.. Enumerable.Range(1, 3)
                    .Select(id => (object)new { CharacterId = (long)id, PublicSkillGroupId = new[] { "a" },
                        PassiveSkillGroupId = new[] { "b" }, ExtraPassiveSkillGroupId = new[] { "c" } })]).Load<CharacterData>();
        List<CharacterObject> characters = [Own(1, 10, 1, (5, 1, 1)), Own(2, 20, 2, (1, 1, 1)), Own(3, 20, 3, (3, 2, 2))];
        CharacterSortingService.Sort(rule, order, ref characters, ContentLockType.None);
        Assert.True(expected == Ids(characters), $"{why}: {Ids(characters)}");

        static object Row(long id, string role) => new { Id = id, TacticRole = role };
        static CharacterObject Own(long id, int level, int stars, (int Public, int Passive, int Extra) skills) =>
            new(new CharacterDB
            {
                ServerId = id,
                UniqueId = id,
                Level = level,
                StarGrade = stars,
                PublicSkillLevel = skills.Public,
                PassiveSkillLevel = skills.Passive,
                ExtraPassiveSkillLevel = skills.Extra
            });
    }

    /// <summary>Of the things below, number 9 has no row.</summary>
    [Theory]
    [InlineData(SortingOrder.Ascending)]
    [InlineData(SortingOrder.Descending)]
    public void A_list_that_is_sorted_again_moves_nothing(SortingOrder order)
    {
        tables.With("Item", new { Id = 1L, ItemCategory = "Coin", Rarity = "SR" }, new { Id = 2L, ItemCategory = "Material", Rarity = "R" },
            new { Id = 3L, ItemCategory = "Coin", Rarity = "N" }).Load<ItemData>();
        tables.With("Equipment", new { Id = 1L, EquipmentCategory = "Hat" }, new { Id = 2L, EquipmentCategory = "Exp" },
            new { Id = 3L, EquipmentCategory = "Bag" })
            .With("EquipmentStat", new { EquipmentId = 1L, LevelUpFeedExp = 5L }, new { EquipmentId = 2L, LevelUpFeedExp = 50L },
                new { EquipmentId = 3L, LevelUpFeedExp = 10L }).Load<EquipmentItemData>();
        // Furniture 1 and 3 have the same comfort, a tie that has to be settled the same way in
        // each run.
        tables.With("Furniture", new { Id = 1L, ComfortBonus = 7L }, new { Id = 2L, ComfortBonus = 9L }, new { Id = 3L, ComfortBonus = 7L })
            .Load<CafeData>();
        // The ids 1 and 9 occur twice, and id % 2 gives 1, 3 and 9 the same stack. Such ties are
        // where a second sort could swap neighbours.
        long[] ids = [3, 9, 1, 2, 9, 1];
        // Each rule goes to all three services, even one that has no meaning for the kind of
        // thing. A service must therefore neither throw on it nor give a changing order.
        foreach (var rule in Enum.GetValues<SortingRule>())
        {
            Twice(id => new ItemObject(new ItemDB { ServerId = id, UniqueId = id, StackCount = id % 2 }),
                (ref List<ItemObject> list) => ItemSortingService.Sort(rule, order, ref list));
            Twice(id => new EquipmentObject(new EquipmentDB { ServerId = id, UniqueId = id, StackCount = id % 2 }),
                (ref List<EquipmentObject> list) => EquipmentSortingService.Sort(rule, order, ref list));
            Twice(id => new FurnitureObject(new FurnitureDB { ServerId = id, UniqueId = id, StackCount = id % 2 }),
                (ref List<FurnitureObject> list) => FurnitureSortingService.Sort(rule, order, ref list));
        }
        Twice(id => new FriendDB { AccountId = id, Level = (int)(id % 2) },
            (ref List<FriendDB> list) => FriendSortingService.Sort(FriendSortingRule.AccountLevel, order, ref list));
        Twice(id => new ManagementNoticeData { Id = id, DisplayOrder = (uint)(id % 2) },
            (ref List<ManagementNoticeData> list) => NoticeSortingService.Sort(order, ref list));

        var materials = Twice(id => new ParcelInfo(ParcelType.Equipment, id, 1),
            (ref List<ParcelInfo> list) => EquipmentSortingService.SortBatchModeItem(ref list));
        // Feed experience falls from 50 to 10 to 5 for 2, 3 and 1, and the parcels without a row
        // come last. This sort takes no direction, so both cases expect the same.
        Assert.Equal([2, 3, 1, 1, 9, 9], materials.Select(parcel => parcel.Key.Id));

        // Sorts, copies the result and sorts the copy. Without the copy, a sort in place would
        // change both sides of the comparison and the check could not fail. The sorted list is
        // returned for further checks.
        List<T> Twice<T>(Func<long, T> make, Sorting<T> sort)
        {
            List<T> list = [.. ids.Select(make)];
            sort(ref list);
            List<T> again = [.. list];
            sort(ref again);
            Assert.Equal(list, again);
            return again;
        }
    }

    /// <summary>
    /// Action can't take a parameter by reference, so the sort methods need a delegate type of
    /// their own.
    /// </summary>
    private delegate void Sorting<T>(ref List<T> list);

    /// <summary>
    /// Category comes before rarity: ascending puts the coin 2 first, then the materials 3 (N) and
    /// 1 (SR). Descending reverses these three, but 9, which has no item row, stays last in both
    /// directions.
    /// </summary>
    [Theory]
    [InlineData(true, "2 3 1 9")]
    [InlineData(false, "1 3 2 9")]
    public void What_was_synthesised_from_something_unknown_comes_last(bool isAscending, string expected)
    {
        // The entry for 9 is written first, so its place at the end must come from the sort and
        // not from the order of the rows.
        tables.With("Item", new { Id = 1L, ItemCategory = "Material", Rarity = "SR" }, new { Id = 2L, ItemCategory = "Coin", Rarity = "R" },
            new { Id = 3L, ItemCategory = "Material", Rarity = "N" })
            .With("ParcelAutoSynth", [.. new[] { 9L, 1, 2,
                3 }.Select(id => (object)new { RequireParcelType = "Item", RequireParcelId = id, ResultParcelType = "Item",
                    ResultParcelId = 1L })]);
        var sorted = SortingService.GetSortedAutoSynthItems([.. tables.Load<ItemData>().AutoSynthInfos], isAscending);
        Assert.Equal(expected, string.Join(' ', sorted.Select(entry => entry.RequireParcel.Key.Id)));
    }
}
