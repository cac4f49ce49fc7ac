/*
 * Checks which vehicles the selection screen offers for a place and that the star effect returns
 * the model it borrows. The constructor loads tables and registers cut-down layouts, which have to
 * be there before a screen opens. The inventory belongs to the shared account, so Dispose empties
 * it before the base class and the tables are torn down.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class VehicleTests : ScreenTest
{
    private readonly TablesInMemory tables = new();

    public VehicleTests()
    {
        tables.With("ObstacleFireLineCheck", new { });
        tables.Load<CharacterData>();
        // The layouts build on one another by path: the inventory's list makes cells from UI/cell,
        // and a cell makes its card from UI/card.
        Screens.Add("ui/card", "ui", "box card:UITSSCard  size=220x220\n  sprite UIItemNormal  fill\n");
        Screens.Add("ui/cell", "ui", "box cell:UITSSCard_1DUnit  size=220x220 templatePath=UI/card\n");
        Screens.Add("ui/UITSSInventory", "ui", """
            screen UITSSInventory
              scroll strip  size=1000x240 horizontal
                box line:UITSSList_1D  cellUnitPrefPath=UI/cell ItemSize=240
              label CardCountText  at=0,-200
              sprite ItemEmptyIndicator  at=0,200
              button SelectButton  at=-200,400 text=A
              button ReleaseButton  at=200,400 text=B
            """);
        Screens.Add("ui/UIFirst", "ui", """
            screen UIFirst
              box directing:TSSTranscendenceDirectingCotroller  size=900x900
                box UI  size=100x100
                box SetPosUIModel  at=50,0 size=100x100
                  box model  at=7,7 size=10x10
                box SetPosEffectMdel  at=-50,0 size=100x100
                box Anim:ClipPlayer  size=10x10
                button CloseEffectDirectingButton  hidden at=0,300 text=A
            """);
    }

    public override void Dispose()
    {
        ZorvAccount.Instance.TSSInventory.Initialize();
        base.Dispose();
        tables.Dispose();
    }

    /// <summary>
    /// Four vehicles are owned. With 3 in the place and 2 taken, 3 leads and 1 and 4 follow; if 3
    /// itself is taken, it drops out and the rest keep their order.
    /// </summary>
    [Theory]
    [InlineData(3, new long[] { 2 }, new long[] { 3, 1, 4 }, "the one that stands there comes first")]
    [InlineData(3, new long[] { 3 }, new long[] { 1, 2, 4 }, "unless it is taken elsewhere")]
    [InlineData(0, new long[] { 1, 2, 3, 4 }, new long[0], "all are taken")]
    public void A_place_offers_the_vehicles_that_are_free(long inSlot, long[] taken, long[] offered, string why)
    {
        for (var id = 1; id <= 4; id++)
            ZorvAccount.Instance.TSSInventory.Add(new CharacterDB { ServerId = id, UniqueId = 100 + id });
        UITSSInventory.OpenTSSSelect(null, inSlot, [.. taken]);
        Assert.True(World.Until(() => Manager.Get<UITSSInventory>() is { IsAnimationEnd: true }, 5), string.Join("; ", World.Lines));
        var screen = Manager.Get<UITSSInventory>()!;
        var line = screen.GetComponentInChildren<UITSSList_1D>()!;
        // The result is not checked here, since the comparison below fails with a clearer reason.
        // With nothing offered it is met at once.
        World.Until(() => line.GetComponentsInChildren<UITSSCard>().Count() >= offered.Length, 5);
        var cards = line.GetComponentsInChildren<UITSSCard>().ToArray();
        Assert.True(offered.SequenceEqual(cards.Select(static card => card.TSSObject!.ServerId)), why);
        // For an empty offer FirstOrDefault gives 0, which is also the selection expected then.
        Assert.Equal((offered.FirstOrDefault(), offered.Length == 0), (screen.CurSelectId, screen.ItemEmptyIndicator!.ActiveSelf));
        if (offered.Length == 0)
            return;
        // Release is shown only while the selected vehicle is the one standing in the place.
        Assert.Equal(offered[0] == inSlot, screen.ReleaseButton!.SceneObject.ActiveSelf);

        cards[1].OnClick();
        // Picking the second card must also unselect the first, which was selected on opening.
        Assert.Equal([false, true, false], cards.Select(static card => card.Selected));
        Assert.Equal((offered[1], true, false),
            (screen.CurSelectId, screen.SelectButton!.SceneObject.ActiveSelf, screen.ReleaseButton.SceneObject.ActiveSelf));
    }

    [Fact]
    public void The_effect_of_a_star_gives_the_model_back()
    {
        var directing = Open<UIFirst>().GetComponentInChildren<TSSTranscendenceDirectingCotroller>()!;
        // Fetched before the effect starts, because afterwards the model is no longer a child of
        // this node.
        var model = directing.SetPosUIModel.Transform.GetChild(0);
        directing.SetOffBackUI();
        Assert.Equal((directing.SetPosEffectMdel.Transform, false), (model.Parent, directing.UI.ActiveSelf));
        World.Frames(3);
        Tap(directing.CloseEffectDirectingButton!);
        World.Frames(3);
        // The model comes back at the zero position under its old parent, not at the 7,7 of the
        // layout.
        Assert.Equal((directing.SetPosUIModel.Transform, default, true), (model.Parent, model.LocalPosition, directing.UI.ActiveSelf));
    }
}
