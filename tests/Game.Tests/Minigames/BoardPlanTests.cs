/*
 * Builds small hexagon boards and checks that two records stay in step: the visual objects in the
 * scene and the plain data of the map. Tile and Mark make a visual with its data on a given place,
 * and the map is then asked to add it, gently or by force. World supplies the scene and its frames
 * and must exist before the first SceneObject.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Boards as a tool draws them: the picture and the map's data stay the same.</summary>
[Collection(World.Collection)]
public sealed class BoardPlanTests : IDisposable
{
    private readonly World world = new();
    private readonly TBGTileMapVisual map = new SceneObject("Map").AddComponent<TBGTileMapVisual>();

    public BoardPlanTests() => map.Data = new();

    public void Dispose() => world.Dispose();

    private static TBGTileVisual Tile(int x, string look)
    {
        var tile = new SceneObject(look).AddComponent<TBGTileVisual>();
        // The three coordinates of a hexagon add up to 0, so x alone fixes the place.
        tile.Data = new() { Location = new HexLocation(x, -x, 0), ResourcePath = look, TileType = TBGTileType.Movable };
        return tile;
    }

    private static TBGSpawnDataVisual Mark(int x, long id)
    {
        var mark = new SceneObject($"{id}").AddComponent<TBGSpawnDataVisual>();
        mark.markerText = mark.SceneObject.AddComponent<MarkerText>();
        mark.Data = new() { Location = new HexLocation(x, -x, 0), SpawnRule = TBGHexaObjectSpawnRule.ObjectId, UniqueIds = [id, 7] };
        return mark;
    }

    [Fact]
    public void A_tile_gives_way_only_when_it_must_and_takes_its_mark_off_the_list()
    {
        var (sand, wood) = (Tile(1, "Sand"), Tile(1, "Wood"));
        Assert.True(map.AddHexaTile(sand));
        Assert.False(map.AddHexaTile(wood));
        map.AddSpawnData(Mark(1, 3));
        map.AddSpawnDataForce(Mark(1, 4));
        // The forced mark replaces the one already there, in the data as well; two entries for one
        // place would be wrong.
        Assert.Equal([4, 7], Assert.Single(map.Data.Spawns).UniqueIds!);

        map.AddHexaTileForce(wood);
        // The replaced tile is checked only after a frame has passed.
        world.Frames(1);
        Assert.True(sand.IsDestroyed);
        Assert.Equal([wood], map.TileVisualList);
        Assert.Equal("Wood", Assert.Single(map.Data.Tiles).ResourcePath);
        Assert.Empty(map.SpawnDataVisualList);
        // Only the visual of the mark went with the old tile; its data stays in the map.
        Assert.Single(map.Data.Spawns);
    }

    [Theory]
    [InlineData("", "0", 0.5f)]
    [InlineData("12", "12", 0.5f)]
    [InlineData("123", "123", 2f / 6)]
    public void A_long_text_is_written_smaller(string text, string shown, float size)
    {
        // An empty text becomes "0". Up to two letters keep the size 0.5, and three shrink to a
        // third, so they are together as wide as two: 3 * 1/3 = 2 * 0.5.
        var mark = Mark(0, 1);
        mark.markerText.Text = text;
        mark.SetText();
        Assert.Equal((shown, size), (mark.markerText.Text, mark.markerText.CharacterSize));
        Assert.Equal(("1, 7", 0), (mark.ObjectInfoInput, mark.SpawnRuleIndex));
    }
}
