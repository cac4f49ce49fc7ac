/*
 * Checks how the sorting bars for items and characters order and filter a list, and what they
 * write into their save data. Each test loads small tables, opens a screen holding the bars and
 * hands a bar its objects with a callback. The bar calls back with the resulting list, which Show
 * turns into a string of ids. Taps on the bar or in its popups then change that string, so the
 * assertions compare order and content at once.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class ListSortTests : ScreenTest
{
    private string shown = "";

    public ListSortTests() => AssetHost.AccountServerId = static () => 7;

    /// <summary>
    /// Ids are joined by single spaces in the order received, so "3 2 1" means that 3 came first.
    /// </summary>
    private void Show(IEnumerable<AssetObjectBase> list) => shown = string.Join(' ', list.Select(item => item.UniqueId));

    /// <summary>
    /// Waits for both the end of the opening animation and free input, since a tap made earlier
    /// could be lost. The assertion fails if the popup is not ready within the limit of 5.
    /// </summary>
    private T Opened<T>() where T : UIBase
    {
        Assert.True(World.Until(() => Manager.Get<T>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput, 5));
        return Manager.Get<T>()!;
    }

    /// <summary>
    /// The names in the layout match the bound fields of UIListScreen.
    /// </summary>
    private UIListScreen Screen()
    {
        Screens.Add("ui/UIListScreen", "ui", """
            screen UIListScreen
              use ListSort  name=items at=0,500
              use CharacterSort  name=characters at=0,200
            """);
        return Open<UIListScreen>();
    }

    [Fact]
    public void A_list_follows_what_the_player_chooses_and_remembers_it()
    {
        using var tables = new TablesInMemory();
        tables.With("Item", new { Id = 1L, ItemCategory = "Coin" }, new { Id = 2L, ItemCategory = "Material" },
            new { Id = 3L, ItemCategory = "Coin" }).Load<ItemData>();
        var sort = Screen().items;
        // Ids and counts run against each other: items 1, 2 and 3 have counts 9, 8 and 7. A change
        // of rule therefore shows in the order.
        sort.Initialize([.. Enumerable.Range(1, 3).Select(id => new ItemObject(new ItemDB { UniqueId = id, StackCount = 10 - id }))],
            ItemSortingService.ItemInventorySortingList, (list, _) => Show(list), SortingRule.UniqueId, SortingOrder.Ascending,
            ItemFilter.None, isWillSaveData: true);
        Assert.Equal("1 2 3", shown);
        Tap(sort.orderButton);
        Assert.Equal(("3 2 1", true, false), (shown, sort.descendingIcon.ActiveSelf, sort.ascendingIcon.ActiveSelf));

        Tap(sort.sortButton);
        var popup = Opened<UIPopup_Sort>();
        Tap(popup.normalSortingRuleTabController[SortingRule.Count]);
        Tap(popup.okButton);
        // The order stays descending from the earlier tap, so counts 9, 8, 7 give 1 2 3, where ids
        // gave 3 2 1.
        Assert.Equal(("1 2 3", SortingOrder.Descending), (shown, sort.SortingOrder));

        // The sort popup has just been confirmed; the next tap has to wait until input is free
        // again.
        Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput, 5));
        Tap(sort.filterButton!);
        var filter = Opened<UIPopup_Filter>().Item;
        Tap(filter.filterTab[ItemFilter.Coin]);
        Tap(filter.OkButton);
        Assert.Equal(("2", true), (shown, sort.filterOn!.ActiveSelf));
        // The order comes from the bar's own button, the rule and the filter from the two popups;
        // all three must reach the same record.
        var saved = ClientSaveDataRepository.Instance.Get<ItemInventorySortingSaveData1>();
        Assert.Equal((SortingRule.Count, SortingOrder.Descending, ItemFilter.Coin),
            (saved.SortingRule, saved.SortingOrder, saved.ItemFilter));
    }

    [Fact]
    public void Characters_are_sorted_within_their_squad_and_by_what_they_bring_to_an_event()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants().With("Character", new { Id = 1L, SquadType = "Main" }, new { Id = 2L, SquadType = "Support" },
            new { Id = 3L, SquadType = "Main" }).Load<CharacterData>();
        // The two arrays run in parallel: EventToken1 at index 1 goes with 20 at index 1.
        // Characters 2 and 3 have no row.
        tables.With("EventContentCharacterBonus",
            new
            {
                EventContentId = 5L,
                CharacterId = 1L,
                EventContentItemType = new[] { "EventPoint", "EventToken1" },
                BonusPercentage = new[] { 0L, 20L }
            }).Load<EventContentData>();
        List<CharacterObject> characters = [.. Enumerable.Range(1, 3)
            .Select(id => new CharacterObject(new CharacterDB { ServerId = id, UniqueId = id, Level = id * 10 }))];
        var sort = Screen().characters;
        var record = new CharacterEchelonSortingSaveData { SortingRule = SortingRule.Rarity };
        sort.Initialize(characters, CharacterSortingService.CharacterEchelonSortingList, (list, _) => Show(list), record, SquadType.None,
            null);
        // Rarity does not last: Initialize replaces it with Level in the caller's own record.
        // Levels 30, 20, 10 then give 3 2 1, with both squads shown under SquadType.None.
        Assert.Equal(("3 2 1", SortingRule.Level), (shown, record.SortingRule));
        Tap(sort.filterTab[SquadType.Main]);
        // Character 2 is Support and drops out; the other two keep their descending order.
        Assert.Equal("3 1", shown);
        sort.Initialize(characters, [SortingRule.EventToken1, SortingRule.Level], (list, _) => Show(list), SortingRule.EventToken1,
            SortingOrder.Ascending, SquadType.None, 5);
        // Character 1, the only one with a bonus in event 5, is expected in front although the
        // order is ascending.
        Assert.Equal("1", shown.Split(' ')[0]);
        Assert.Equal("-", sort.sortLabelType2!.Text);
    }

    [Fact]
    public void A_hidden_page_is_sorted_before_it_appears()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants().With("Character", new { Id = 1L, SquadType = "Main" }, new { Id = 2L, SquadType = "Support" })
            .Load<CharacterData>();
        Screens.Add("ui/UIListScreen", "ui", """
            screen UIListScreen
              use ListSort  name=items at=0,500
              box page  hidden fill
                use CharacterSort  name=characters at=0,200
            """);
        // The bar's parent is still inactive here, so Initialize has to sort and filter without
        // the page ever having been shown.
        var sort = Open<UIListScreen>().characters;
        sort.Initialize([.. Enumerable.Range(1, 2)
            .Select(id => new CharacterObject(new CharacterDB { ServerId = id, UniqueId = id, Level = id }))], [SortingRule.Level],
            (list, _) => Show(list), SortingRule.Level, SortingOrder.Descending, SquadType.Main, null);
        Assert.Equal("1", shown);
        // The page must be active before its tab can be tapped; the tap then swaps the Main
        // character for the Support one.
        sort.Transform.Parent!.SceneObject.SetActive(true);
        Tap(sort.filterTab[SquadType.Support]);
        Assert.Equal("2", shown);
    }
}

/// <summary>
/// Both layouts registered above fill these fields, whether the character bar lies directly on the
/// screen or inside a hidden box.
/// </summary>
public sealed class UIListScreen : UIBase
{
    [Bind] public UIItemSort items = null!;
    [Bind] public UICharacterSort characters = null!;
}
