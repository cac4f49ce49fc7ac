/*
 * Checks the scrolling lists of owned things, a grid and a strip, and the inventory that unfolds
 * from one to the other. The screens are written as short texts whose parts name the classes at
 * the end of the file; these supply the data and record what a card was given. A test sets Things
 * first, then has LoadUnit call SetData, and lets frames run until the rows and their cards exist.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class AssetListTests : ScreenTest
{
    private const string Card = "box card:UIFakeCard  size=220x220\n  sprite UIItemNormal  fill\n";

    private static List<ItemObject> Things(int count) =>
        [.. Enumerable.Range(1, count).Select(id => new ItemObject(new ItemDB { ServerId = id, UniqueId = id, StackCount = 1 }))];

    public AssetListTests()
    {
        Screens.Add("ui/card", "ui", Card);
        // The templates are added under ui/ and asked for under UI/, so these screens need a
        // lookup that ignores case.
        Screens.Add("ui/row", "ui", "box row:UINonEquipmentCard_2DUnit  size=2900x220 cardTemplatePath=UI/card\n");
        Screens.Add("ui/cell", "ui", "box cell:UINonEquipmentCard_1DUnit  size=220x220 templatePath=UI/card\n");
        // The names grid and line must match the bound fields of UIShelf.
        Screens.Add("ui/UIShelf", "ui", """
            screen UIShelf
              scroll view  size=2900x1000 vertical
                box grid:UIFakeGrid  cellUnitPrefPath=UI/row ItemSize=240
              scroll strip  size=1000x240 horizontal
                box line:UIFakeLine  cellUnitPrefPath=UI/cell ItemSize=240
            """);
    }

    [Fact]
    public void Cards_lie_in_full_rows_and_few_rows_stand_for_many()
    {
        var grid = Open<UIShelf>().grid;
        grid.Things = Things(2300);
        // The selected ids are 3 and 12. A row holds 11 cards, so 12 lies in the second row and
        // the first row shows only 3 as selected.
        grid.LoadUnit(() => grid.SetData([3, 12]));
        Assert.True(World.Until(() => grid.Rows.Count > 0 && grid.Rows[0].GetComponent<UINonEquipmentCard_2DUnit>()!.Cards.Count == 11, 5),
            string.Join("; ", World.Lines));
        // 2300 things would fill 210 rows, but 8 row objects are enough because they are used
        // again while scrolling.
        Assert.Equal((2300, 8), (grid.TotalDataCount, grid.Rows.Count));
        var cards = grid.Rows[0].GetComponent<UINonEquipmentCard_2DUnit>()!.Cards;
        // Eleven cards lie centred on the row, ten steps of 260 from -1300 to 1300.
        Assert.Equal((-1300, 1300), (cards[0].Transform.LocalPosition.X, cards[^1].Transform.LocalPosition.X));
        Assert.Equal([3], cards.Where(card => card.Selected).Select(card => ((UIFakeCard)card).Item!.ServerId));

        grid.Things = Things(23);
        grid.SetData(0);
        World.Frames(5);
        // 23 things make rows of 11, 11 and 1. Rows and cards left from the longer list are
        // switched off, not removed, so only active ones are counted.
        Assert.Equal([11, 11, 1], grid.Rows.Where(row => row.SceneObject.ActiveSelf)
            .Select(row => row.GetComponent<UINonEquipmentCard_2DUnit>()!.Cards.Count(card => card.SceneObject.ActiveSelf)));
    }

    [Fact]
    public void A_strip_always_has_a_selected_card()
    {
        var line = Open<UIShelf>().line;
        line.Things = Things(40);
        line.LoadUnit(() => line.SetData(0));
        Assert.True(World.Until(() => line.Rows.Count > 0 && line.Rows[^1].GetComponentInChildren<UIFakeCard>() is not null, 5),
            string.Join("; ", World.Lines));
        // No thing has the id 0 that was asked for, so the selection falls to the first one.
        Assert.True(line.IsSelected(1));
        // Inactive cards are counted too, so a cell that is used again can't gather a second card
        // unnoticed.
        Assert.All(line.Rows, row => Assert.Single(row.GetComponentsInChildren<UIFakeCard>(true)));
        line.Things = [];
        line.SetData(0);
        // With nothing in the list the old selection has to go as well.
        Assert.Empty(line.CurSelected);
    }

    [Fact]
    public void An_inventory_unfolds_and_the_way_back_folds_it_first()
    {
        Screens.Add("ui/UIStore", "ui", """
            screen UIStore
              plain ground  size=400x400
              box strip  size=1000x240
                scroll stripView  size=1000x240 horizontal
                  box line:UIFakeLine  cellUnitPrefPath=UI/cell ItemSize=240
              box all  size=2900x1000
                scroll gridView  size=2900x1000 vertical
                  box grid:UIFakeGrid  cellUnitPrefPath=UI/row ItemSize=240
            clips ChangeUIAni
              Open 0.1 = fade(ground)
            clips GridControlAni
              Unfold 0.5 = fade(all)
            """);
        var store = Open<UIStore>();
        store.Unfold();
        // Enabled stays true only while the clip plays, so the test waits for its start and then
        // for its end before going back.
        Assert.True(World.Until(() => store.GridOpen!.IsOpen && store.GridControlAni!.Enabled, 5), string.Join("; ", World.Lines));
        Assert.True(World.Until(() => !store.GridControlAni!.Enabled, 5));

        store.OnBack();
        World.Frames(5);
        // The first step back only begins the folding; the screen is still open after five frames
        // and closes by itself later. A store that was never unfolded, as below, closes at once.
        Assert.True(Manager.IsOpened<UIStore>());
        Assert.True(World.Until(() => !Manager.IsOpened<UIStore>(), 2));

        Open<UIStore>().OnBack();
        Assert.False(Manager.IsOpened<UIStore>());
    }
}

public sealed class UIShelf : UIBase
{
    [Bind] public UIFakeGrid grid = null!;
    [Bind] public UIFakeLine line = null!;
}

public sealed class UIStore : UIAssetObjectInventory<ItemObject>
{
    public override void SetData(long selected)
    {
    }

    /// <summary>
    /// Gives the test a way to the handler without a click on the button.
    /// </summary>
    public void Unfold() => OnClickCloseButtonOfItemGridClosed();
}

public sealed class UIFakeGrid : UIAssetObjectList_2D<ItemObject>
{
    /// <summary>
    /// The base class gets this list through GetDataList, so a change shows only after the next
    /// SetData.
    /// </summary>
    public List<ItemObject> Things = [];

    protected override List<ItemObject> GetDataList() => Things;
}

public sealed class UIFakeLine : UIAssetObjectList_1D<ItemObject>
{
    public List<ItemObject> Things = [];

    protected override List<ItemObject> GetDataList() => Things;
}

public sealed class UIFakeCard : UIAssetCard<ItemObject>
{
    public ItemObject? Item;

    public override bool Selected { get; set; }

    public override void SetData(ItemObject? item, bool isMultiSelect, RewardTag rewardTag) => Item = item;
}
