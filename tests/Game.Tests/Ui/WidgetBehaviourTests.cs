/*
 * Runs single widgets in a live scene without opening a whole screen: each test builds its nodes
 * below the shared panel, lets frames pass if it needs them and reads what the widgets made of it.
 * Node adds components to objects that are already active, so where a component needs its fields
 * or children before it wakes, the test switches the object off first. ServerClock.Source, the
 * account and SpriteAtlas.Default are shared by the process, and the tests that change them put
 * them back at their end.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests;

public sealed class ChatRow : ListPopulatorUnit;

public sealed class ChatList : ListPopulatorBase<ChatRow>
{
    /// <summary>
    /// Pooled rows may be switched off or out of order, so the active ones are sorted by height. Y
    /// grows upwards, which makes the first index the topmost row.
    /// </summary>
    public IEnumerable<int> Shown =>
        itemPool.Where(static row => row.SceneObject.ActiveSelf).OrderByDescending(static row => row.Transform.LocalPosition.Y)
        .Select(static row => row.ItemDataIndex);
}

[Collection(World.Collection)]
public sealed class WidgetBehaviourTests : ScreenTest
{
    private readonly Panel panel;

    public WidgetBehaviourTests() => panel = Node<Panel>("panel", Manager.screenRoot.Transform);

    private static T Node<T>(string name, Transform parent) where T : Component, new() =>
        new SceneObject(name, parent) { Layer = 5 }.AddComponent<T>();

    [Fact]
    public void A_model_among_widgets_keeps_its_place_in_the_frame_in_which_something_opens_below()
    {
        panel.Depth = 5;
        var place = Node<UIWidgetInsertRenderQueue>("place", panel.Transform);
        var model = Node<MeshRenderer>("model", place.Transform);
        place.AddToSyncedRenderers(model, true);
        World.Frames(2);
        var before = place.DrawCall!.Queue;
        Assert.Equal(before, model.Material!.Queue);

        var ground = Node<Panel>("ground", Manager.screenRoot.Transform);
        Node<Plain>("back", ground.Transform);
        // One frame only: the panel below pushes the draw call up, and the model has to take the
        // new queue in that same frame, or it would be drawn at its old place for a frame.
        World.Frames(1);
        Assert.True(place.DrawCall.Queue > before);
        Assert.Equal(place.DrawCall.Queue, model.Material.Queue);
    }

    [Fact]
    public void A_model_among_widgets_leaves_the_place_of_others_that_share_its_look()
    {
        var look = new Material("figure");
        var place = Node<UIWidgetInsertRenderQueue>("place", panel.Transform);
        var model = Node<MeshRenderer>("model", place.Transform);
        model.Material = look;
        // Unlike the test before, the model shares its material. With false here the new queue
        // shows only in CurrentMaterial, while look keeps the Geometry queue for others that draw
        // with it.
        place.AddToSyncedRenderers(model, false);
        World.Frames(2);
        Assert.Equal(place.DrawCall!.Queue, model.CurrentMaterial.Queue);
        Assert.Equal(Material.Geometry, look.Queue);
    }

    [Fact]
    public void A_pooled_list_moves_its_end_rows_and_grows_at_its_end()
    {
        panel.Clipping = Clipping.Hard;
        panel.ClipSize = new Vector2(600, 1000);
        var view = panel.AddComponent<ScrollView>();
        var row = Node<Plain>("row", view.Transform);
        row.SetSize(new Vector2(600, 110));
        var list = Node<ChatList>("list", view.Transform);
        list.scrollView = view;
        list.itemTemplate = row.AddComponent<ChatRow>();
        row.SceneObject.SetActive(false);

        list.InitTableView(4);
        Assert.Equal([0, 1, 2, 3], list.Shown);
        list.InitTableView(100);
        // A clip height of 1000 and rows of 110 leave room for a little over nine rows; fifteen
        // are active, so some wait outside the clip to be moved round.
        Assert.Equal(Enumerable.Range(0, 15), list.Shown);

        // Sixty drags of 40 make 2400, or nearly 22 rows of 110. That is more than the fifteen
        // rows there are, so they have to be moved from the top to the end to show an unbroken
        // run.
        view.StartDrag();
        for (var i = 0; i < 60; i++)
        {
            view.Drag(new Vector2(0, 40));
            World.Frames(1);
        }
        view.HasMomentum = false;
        view.EndDrag();
        var place = view.Transform.LocalPosition.Y;
        World.Frames(60);
        Assert.Equal(place, view.Transform.LocalPosition.Y, 1f);
        var shown = list.Shown.ToArray();
        Assert.True(shown[0] > 5 && shown.SequenceEqual(Enumerable.Range(shown[0], 15)), string.Join(" ", shown));

        // A flick goes on without a finger, and so do the rows.
        list.InitTableView(100);
        view.HasMomentum = true;
        view.StartDrag();
        for (var i = 0; i < 10; i++)
        {
            view.Drag(new Vector2(0, 60));
            World.Frames(1);
        }
        view.EndDrag();
        // Ten drags of 60 cover about five and a half rows. The index is taken at the release, so
        // the further rows, more than five, can only come from the momentum.
        var released = list.Shown.First();
        World.Frames(180);
        shown = [.. list.Shown];
        Assert.True(shown[0] > released + 5 && shown.SequenceEqual(Enumerable.Range(shown[0], 15)),
            $"{released}: {string.Join(" ", shown)}");

        list.InitTableView(10);
        // AddItem takes a number of items, not an index: 10 and 2 give the rows 0 to 11, still
        // fewer than the fifteen shown before.
        list.AddItem(2);
        Assert.Equal(Enumerable.Range(0, 12), list.Shown);
        // A tap doesn't send the new ones away again.
        place = view.Transform.LocalPosition.Y;
        view.Press(true);
        view.Press(false);
        World.Frames(60);
        Assert.Equal(place, view.Transform.LocalPosition.Y, 1f);

        list.InitTableView(0);
        list.AddItem(2);
        Assert.Equal([0, 1], list.Shown);
    }

    [Fact]
    public void A_held_button_counts_ever_faster_and_stops_at_the_limit()
    {
        var counter = Node<UIMaxMinButtonController>("counter", panel.Transform);
        counter.InputCountLabel = Node<Label>("count", counter.Transform);
        counter.CanInputCount = 30;
        counter.OnClickItem();
        Assert.Equal(1, counter.InputCount);
        counter.OnPressItem(true);
        // The click has already given 1, and the first 60 frames of holding add to it; the next 60
        // must bring more than that whole sum, which only a rising pace can do.
        World.Frames(60);
        var afterOne = counter.InputCount;
        World.Frames(60);
        Assert.True(counter.InputCount - afterOne > afterOne, $"{afterOne}, then {counter.InputCount}");
        World.Frames(300);
        Assert.Equal((30, "30"), (counter.InputCount, counter.InputCountLabel!.Text));
        counter.OnClickAddIngredient();
        Assert.Equal(30, counter.InputCount);

        // The button went with the limit, so its release was never heard: the next one begins slowly all the same.
        counter.OnPressTakeOutItem(true);
        // Eighteen frames are enough for one step down, from 30 to 29, at the slow pace; had the
        // speed of the earlier press been kept, more would be gone.
        World.Frames(18);
        Assert.Equal(29, counter.InputCount);
        counter.SceneObject.SetActive(false);
        counter.SceneObject.SetActive(true);
        World.Frames(60);
        Assert.Equal(29, counter.InputCount);
    }

    [Fact]
    public void A_toast_that_vanished_with_its_layer_makes_room_for_the_next()
    {
        var layer = new SceneObject("layer", panel.Transform);
        var slot = Node<UIToastSlot>("slot", layer.Transform);
        slot.hideRoot = new SceneObject("shown", slot.Transform);
        slot.label_big = Node<Label>("text", slot.Transform);
        slot.SetToast("a", 1, 0, 0, "");
        // The layer goes off while the toast plays. The slot must not stay marked as playing once
        // the layer is back, or it would never be free for the second toast.
        layer.SetActive(false);
        layer.SetActive(true);
        World.Frames(90);
        Assert.False(slot.IsPlaying);
        slot.SetToast("b", 1, 0, 0, "");
        World.Frames(30);
        Assert.True(slot.IsPlaying);
        World.Frames(60);
        Assert.False(slot.IsPlaying);
    }

    [Fact]
    public void Action_points_climb_in_step_with_the_server_while_the_player_looks()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants().With("AccountLevel", new { Level = 1L, APAutoChargeMax = 150L })
            .With("AcademyTicket", new { ScheduleTicktetMax = 3L })
            .With("Currency", new
            {
                ID = 5L,
                CurrencyType = "ActionPoint",
                AutoChargeMsc = 360_000,
                AutoChargeAmount = 1,
                OverChargeLimit = 999L
            });
        tables.Load<AccountExpInfoData>();
        tables.Load<AcademyData>();
        tables.Load<CurrencyData>();
        var (now, account, clock) = (new DateTime(2026, 3, 5, 12, 0, 0), ZorvAccount.Instance, ServerClock.Source);
        ServerClock.Source = () => now;
        // The points stood at 100 a thousand seconds ago. One point comes every 360,000 ms: 1000 /
        // 360 gives 2 whole points, hence 102, and the third is due at 1080 seconds, 80 seconds
        // from now.
        account.CurrencyInfo.DBCache = new AccountCurrencyDB
        {
            AccountLevel = 1,
            CurrencyDict = new() { [CurrencyTypes.ActionPoint] = 100 },
            UpdateTimeDict = new() { [CurrencyTypes.ActionPoint] = now.AddSeconds(-1000) },
        };
        try
        {
            var node = new SceneObject("bar", panel.Transform);
            // Kept off until its display, label and sprite exist, so that the bar finds them when
            // it wakes.
            node.SetActive(false);
            var bar = node.AddComponent<UITop>();
            var display = Node<UITopResourceDisplay>("points", bar.Transform);
            display.currencyType = CurrencyTypes.ActionPoint;
            var text = Node<Label>("amount", display.Transform);
            bar.menuReddotSprite = Node<Sprite>("dot", bar.Transform);
            account.AccountInfo.LinkRewardDate = now;
            account.AccountInfo.Level = 1;
            bar.SceneObject.SetActive(true);
            Assert.Equal(("102/150", false), (text.Text, bar.menuReddotSprite.SceneObject.ActiveSelf));
            now = now.AddSeconds(79);
            World.Frames(1);
            Assert.Equal("102/150", text.Text);
            now = now.AddSeconds(1);
            World.Frames(1);
            Assert.Equal("103/150", text.Text);

            account.FriendInfoObject.ReceivedFriendRequest = true;
            MessagingSystem.Instance.TriggerMessage(new FriendCheckNetworkResponseMessage());
            Assert.Equal(("Common_Icon_Reddot", true), (bar.menuReddotSprite.SpriteName, bar.menuReddotSprite.SceneObject.ActiveSelf));
        }
        finally
        {
            ServerClock.Source = clock;
            account.Initialize();
            account.AccountInfo.LinkRewardDate = null;
            account.FriendInfoObject.ReceivedFriendRequest = false;
        }
    }

    /// <summary>
    /// The expected figures fit three rules. The background widens by aspect / (2960/1440), not
    /// below 1: 2600x1200 gives 2.167 / 2.056 = 1.054. A place grows by 1.8 / aspect, not below 1:
    /// 1280x960 gives 1.8 / 1.333 = 1.35. The scale by aspect rises evenly from 1 at 2.056 to 1.15
    /// at 1.333: 1280x720 gives 1 + 0.15 * 0.278 / 0.722 = 1.0577.
    /// </summary>
    [Theory]
    [InlineData(2960, 1440, 1, 1, 1)]
    [InlineData(1280, 720, 1, 1.0577f, 1.0125f)]
    [InlineData(1280, 960, 1, 1.15f, 1.35f)]
    public void Layouts_follow_the_shape_of_the_screen(int width, int height, float background, float byAspect, float place)
    {
        Screen.Resize(width, height);
        var extended = Node<UIBackgroundExtender>("background", panel.Transform);
        // An extender inside another must stay at 1, or the two factors would multiply.
        var nested = Node<UIBackgroundExtender>("nested", extended.Transform);
        var target = Node<Widget>("target", panel.Transform);
        var scaler = new SceneObject("scaler", panel.Transform);
        scaler.SetActive(false);
        scaler.AddComponent<UIManualScaleByAspect>().scaleTransforms = [target.Transform];
        scaler.SetActive(true);
        Assert.Equal((background, 1f), (extended.Transform.LocalScale.X, nested.Transform.LocalScale.X));
        Assert.Equal(place, Node<UIPlaceExtender>("place", panel.Transform).Transform.LocalScale.X, 1e-4f);
        Assert.Equal(byAspect, target.Transform.LocalScale.X, 1e-3f);
        scaler.SetActive(false);
        Assert.Equal(1, target.Transform.LocalScale.X, 1e-5f);
        // Also while they are seen.
        Screen.Resize(2600, 1200);
        Assert.Equal(1.054f, extended.Transform.LocalScale.X, 1e-3f);
    }

    [Fact]
    public void A_mask_cuts_what_lies_below_it()
    {
        var mask = Node<UITextureMask>("mask", panel.Transform);
        mask.SceneObject.SetActive(false);
        mask.SetSize(new Vector2(200));
        var picture = Node<Plain>("picture", mask.Transform);
        picture.SetSize(new Vector2(100));
        mask.SceneObject.SetActive(true);
        World.Frames(1);
        // The picture is half as wide as the mask and centred in it, so its corners lie at a
        // quarter and three quarters of the mask: (100 - 50) / 200 = 0.25. Uv2 carries that place.
        Assert.Equal([new(0.25f, 0.75f), new(0.25f, 0.25f), new(0.75f, 0.25f), new(0.75f, 0.75f)], picture.DrawCall!.Vertices.Take(4)
            .Select(static corner => new Vector2(MathF.Round(corner.Uv2.X, 3), MathF.Round(corner.Uv2.Y, 3))));
        mask.SceneObject.SetActive(false);
        Assert.Null(picture.Material);
    }

    [Fact]
    public void The_grey_and_the_gradient_sprite_follow_their_colours()
    {
        SpriteAtlas.Default = new SpriteAtlas();
        SpriteAtlas.Default.Add(new AtlasSprite("Card", Texture.Blank(64, 64), 0, 0, 64, 64, new Vector4(16)));
        var sprite = Node<UIGradientSprite>("sprite", panel.Transform);
        sprite.SpriteName = "Card";
        // A sliced sprite has nine quads; without its centre eight remain, which is 32 corners.
        sprite.HasCenter = false;
        sprite.LeftBottom = Color.Black;
        sprite.RightBottom = Color.Black;
        World.Frames(1);
        Assert.Equal(8, sprite.Geometry.QuadCount);
        Assert.Equal((0xFF000000u, uint.MaxValue),
            (sprite.Geometry.Vertices[0].Color, sprite.Geometry.Vertices.Take(32).Max(static corner => corner.Color)));
        var grey = sprite.AddComponent<UIGrayScale>();
        Assert.Same(grey.Mat, sprite.Material);
        grey.Enabled = false;
        Assert.Null(sprite.Material);
        SpriteAtlas.Default = null;
    }
}
