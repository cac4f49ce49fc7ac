/*
 * Tries interface components one by one, on small layouts or on nodes built by hand. The
 * constructor makes a panel under the screen root, and Node hangs components below it. Most tests
 * set a component up, let frames pass and compare positions, while the first opens a layout text
 * and reads the cards and tags in it.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

/// <summary>Components that templates may use and that no screen needs today.</summary>
[Collection(World.Collection)]
public sealed class ToolboxTests : SampleScreenTest
{
    private readonly Panel panel;

    public ToolboxTests(SampleWorld sample) : base(sample) => panel = Node<Panel>("panel", Manager.screenRoot.Transform);

    /// <summary>
    /// The object gets its layer and parent before the component is added, so the component finds
    /// both in place.
    /// </summary>
    private static T Node<T>(string name, Transform parent) where T : Component, new() =>
        new SceneObject(name, parent) { Layer = 5 }.AddComponent<T>();

    [Fact]
    public void A_recipe_tells_whether_there_is_enough_and_tags_break_into_rows()
    {
        SampleAccount.Fill();
        // The names in this text are those of the components' members, such as tagStartPos, which
        // the test reads back later.
        Screens.Add("ui/UIFirst", "ui", """
            screen UIFirst
              box recipe:UIRecipeItemCard  size=220x300
                use ItemCard  name=nonEquipmentCard
                use EquipmentCard  name=equipmentCard
                label amountLebel  size=220x60
              box tags:UITagGrid  totalWidth=100
                box tagStartPos  size=10x10
                box tagPrefab:UITagElement  hidden size=10x50
                  sprite tagBg  sprite=Pill size=10x50
                  label tagLabel  size=10x50
            """);
        var screen = Open<UIFirst>();
        var recipe = screen.GetComponentInChildren<UIRecipeItemCard>()!;
        var item = ZorvAccount.Instance.ItemInventory.All.First();
        recipe.SetData(new ParcelInfo(ParcelType.Item, item.UniqueId, item.StackCount));
        Assert.True(recipe.IsEnoughItem);
        // One more than the account holds. Together with the exact count above, this pins the
        // border: having just enough counts as enough.
        recipe.SetData(new ParcelInfo(ParcelType.Item, item.UniqueId, item.StackCount + 1));
        Assert.False(recipe.IsEnoughItem);

        var tags = screen.GetComponentInChildren<UITagGrid>()!;
        tags.SetTags(new Dictionary<Tag, int> { [Tag.Cook] = 1, [Tag.Gamer] = 2, [Tag.Farmer] = 1 });
        // Three tags need three rows in a width of 100. Each row lies 50 lower, the height of the
        // tag prefab, and the hidden prefab itself isn't counted.
        Assert.Equal([0, -50, -100], tags.tagStartPos.SceneObject.GetComponentsInChildren<UITagElement>()
            .Select(static tag => (int)tag.Transform.LocalPosition.Y));
    }

    [Fact]
    public void Tweens_go_there_and_back_and_stay_at_the_end()
    {
        var place = Node<ZorvTweenPosition>("place", panel.Transform);
        place.To = new Vector3(100, 0, 0);
        var turn = Node<ZorvTweenRotation>("turn", panel.Transform);
        turn.To = new Vector3(0, 0, 90);
        place.Play(false);
        turn.Play(false);
        World.Frames(60);
        Assert.Equal(100, place.Transform.LocalPosition.X, 0.01f);
        Assert.Equal(90, turn.Transform.LocalEuler.Z, 0.01f);
        // With true the tween runs back from To to where it began; with false, as above, it runs
        // forward. Sixty frames are enough for either way.
        place.Play(true);
        World.Frames(60);
        Assert.Equal(0, place.Transform.LocalPosition.X, 0.01f);
    }

    [Fact]
    public void An_interface_keeps_its_size_while_its_camera_zooms()
    {
        var camera = Node<Camera>("camera", panel.Transform);
        var root = Node<Plain>("root", panel.Transform).Transform;
        var keeper = Node<MoveUIByFov>("keeper", panel.Transform);
        keeper.MyCamera = camera;
        keeper.RootUI = root;
        // Initialize comes before the zoom, so the keeper knows the view it has to preserve. The
        // frame after the change lets it move the root.
        keeper.Initialize();
        camera.FieldOfView = 20;
        World.Frames(1);
        Assert.Equal(5.66f, root.LocalPosition.Z, 0.01f);
    }

    [Fact]
    public void A_leaning_widget_is_touched_where_it_leans_and_a_deep_layer_scrolls_slower()
    {
        var card = Node<Plain>("card", panel.Transform);
        card.SetSize(new Vector2(200, 100));
        // The node is switched off while target and angle are set, so the collider finds both when
        // it is enabled.
        card.SceneObject.SetActive(false);
        var lean = card.AddComponent<InclinedBoxCollider>();
        lean.target = card;
        lean.inclineAngle = 10;
        card.SceneObject.SetActive(true);
        var area = card.GetComponent<TouchArea>()!;
        // The touch area takes the widget's size and the collider's angle, so touches follow the
        // leaning shape.
        Assert.Equal((new Vector2(200, 100), 10f), (area.Size, area.Incline));

        var list = Node<Panel>("list", panel.Transform);
        list.Clipping = Clipping.Hard;
        list.AddComponent<ScrollView>();
        var layer = Node<UIParallaxScrolling>("layer", list.Transform);
        layer.ParallaxRate = 0.5f;
        list.ClipOffset = new Vector2(80, 40);
        World.Frames(1);
        // The layer moves by the clip offset times its rate: 80 and 40 at 0.5 give 40 and 20.
        Assert.Equal(new Vector3(40, 20, 0), layer.Transform.LocalPosition);
    }
}
