using System.Text.RegularExpressions;
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests.World;

/// <summary>A player can come by whatever there is, and has a use for it: by ways that stand in the game.</summary>
[Collection("design tables")]
public sealed class OwnedThingsTests
{
    /// <summary>Asked for instead of given.</summary>
    private static readonly Regex Price = new("Cost|Consume|Ingredient|Require|Condition|Display");

    /// <summary>Columns that name an item without its kind: what a throw, an exchange or the workshop takes, and an event counts.</summary>
    private static readonly Regex ItemInUse = new("^(Cost|Require|CraftTicket|Event|Point)Item(Unique)?Id$");

    /// <summary>One pays for a meeting, one opens a conquest's last step, and one only stands for a map's box.</summary>
    private static readonly string[] KnownByOthers = ["Item 8092", "Item 8220", "Item 90000"];

    private readonly WorldTables world = new();

    private static IEnumerable<string> Values(Row row, string column) =>
        (row.GetValueOrDefault(column) as object?[] ?? [row.GetValueOrDefault(column)]).Select(static value => $"{value}");

    private IEnumerable<string> All(string table, string column, string kind) =>
        world[table].SelectMany(row => Values(row, column)).Select(id => $"{kind} {id}");

    /// <summary>Of shops, only what a tab sells, a place that a template names, or a recruitment for its points.</summary>
    private HashSet<string> Goods()
    {
        var doors = world["ShopInfo"].Where(static shop => shop["IsShopVisible"] is "True").Select(static shop => $"{shop["CategoryType"]}")
            .Concat(Directory.GetFiles(Path.Combine(Sources.Content, "ui", "screens"), "*.ui").SelectMany(static file =>
                Regex.Matches(File.ReadAllText(file), @"categoryType=(\w+)").Select(static door => door.Groups[1].Value))).ToHashSet();
        var exchanges = world["ShopRecruit"].SelectMany(static row => Values(row, "RecruitSellectionShopId")).ToHashSet();
        return
        [
            .. from table in TableCatalog.All
               where table.Name != "ShopInfo"
               from column in table.Fields
               where column.Name.EndsWith("GoodsId", StringComparison.Ordinal)
               from row in world[table.Name]
               where table.Name is not ("Shop" or "ShopRefresh") || doors.Contains($"{row["CategoryType"]}")
                   || exchanges.Contains($"{row["Id"]}")
               from goods in Values(row, column.Name)
               select goods,
        ];
    }

    /// <summary>In every table the kind of a thing stands before its number.</summary>
    private IEnumerable<string> Named(bool asPrice)
    {
        var goods = Goods();
        return from table in TableCatalog.All
               where !table.Name.EndsWith("ShopInfo", StringComparison.Ordinal)
               from column in table.Fields.Zip(table.Fields.Skip(1), static (kind, id) => (Kind: kind, Id: id))
               where column.Kind.Enumeration == typeof(ParcelType) && Price.IsMatch(column.Kind.Name) == asPrice
               from row in world[table.Name]
               where table.Name != "Goods" || goods.Contains($"{row["Id"]}")
               from thing in Values(row, column.Kind.Name).Zip(Values(row, column.Id.Name))
               select $"{thing.First} {thing.Second}";
    }

    [Fact]
    public void Everything_can_be_had() =>
        Assert.Equal("", string.Join(", ", All("Item", "Id", "Item").Concat(All("Equipment", "Id", "Equipment"))
            .Concat(All("Furniture", "Id", "Furniture")).Concat(All("MemoryLobby", "Id", "MemoryLobby"))
            .Concat(All("TacticalSupportSystem", "Id", "TSS"))
            .Concat(world["Character"].Where(static row => Values(row, "IsPlayableCharacter").Contains("True")
                    && Values(row, "TacticEntityType").Contains("Student"))
                .Select(static row => $"Character {row["Id"]}"))
            .Concat(world["IdCardBackground"].Where(static row => row["IsDefault"] is not "True")
                .Select(static row => $"IdCardBackground {row["Id"]}"))
            .Except(Named(asPrice: false)).Except(KnownByOthers).Except(All("DefaultFurniture", "Id", "Furniture"))
            .Except(All("Equipment", "NextTierEquipment", "Equipment")).Except(All("EventContentMiniEventToken", "ItemUniqueId", "Item"))));

    [Fact]
    public void Every_item_is_good_for_something() =>
        Assert.Equal("", string.Join(", ", world["Item"].Where(static row => Values(row, "UsingResultParcelType")
                .Concat(Values(row, "GachaTicket")).Concat(Values(row, "CraftQuality")).All(static power => power is "" or "0" or "None"))
            .Select(static row => $"Item {row["Id"]}").Except(Named(asPrice: true)).Except(KnownByOthers)
            .Except(from table in TableCatalog.All
                    from column in table.Fields
                    where ItemInUse.IsMatch(column.Name)
                    from thing in All(table.Name, column.Name, "Item")
                    select thing)));

    /// <summary>What stands there more often than in a new cafe comes from the workshop, as often as one likes.</summary>
    [Fact]
    public void Each_of_the_cafes_layouts_can_be_completed()
    {
        var given = world["DefaultFurniture"].CountBy(static piece => $"{piece["Id"]}").ToDictionary();
        var made = world["GachaElement"].Where(static piece => piece["ParcelType"] is "Furniture").Select(static piece => $"{piece["ParcelID"]}");
        Assert.Equal("", string.Join(", ", world["FurnitureTemplateElement"]
            .CountBy(static piece => (Layout: piece["FurnitureTemplateId"], Id: $"{piece["FurnitureId"]}"))
            .Where(kind => kind.Value > given.GetValueOrDefault(kind.Key.Id) && !made.Contains(kind.Key.Id)).Select(static kind => kind.Key)));
    }

    /// <summary>Her happiest face comes for two of her tastes at once.</summary>
    [Fact]
    public void Every_student_has_a_gift_that_delights_her()
    {
        var gifts = world["Item"].Where(static item => item["ItemCategory"] is "Favor").Select(static gift => Values(gift, "Tags").ToHashSet())
            .ToList();
        Assert.Empty(world["CharacterAcademyTags"].Where(student => !gifts.Exists(gift =>
            Values(student, "FavorItemTags").Concat(Values(student, "FavorItemUniqueTags")).Count(gift.Contains) >= 2))
            .Select(static student => student["Id"]));
    }

    /// <summary>A price shows the sign alone.</summary>
    [Fact]
    public void What_shops_take_is_told_apart_by_its_sign()
    {
        var taken = All("ShopInfo", "CostParcelId", "Item").ToHashSet();
        Assert.DoesNotContain(world["Item"].Where(item => taken.Contains($"Item {item["Id"]}"))
            .CountBy(static item => $"{item["SpriteName"]}"), static sign => sign.Value > 1);
    }
}
