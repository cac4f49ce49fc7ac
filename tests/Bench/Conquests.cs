/*
 * Opens the conquest screen and times its map, its resting frames and a row of popups, then
 * measures the search for outlines on a field of its own. Run gives out the lines one by one, and
 * the popups are timed over the open map. Outlines doesn't use the map on the screen: it builds a
 * field in code, so its size is the same whatever the screen shows.
 */
using System.Diagnostics;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Tables;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>The land of a conquest: how long its map takes to stand, what it costs to look at it, and the outlines of a large one.</summary>
internal static class Conquests
{
    /// <summary>
    /// How long Run waits for the map. After that the loop ends and the next lines fail on the
    /// missing map, instead of waiting forever.
    /// </summary>
    private static readonly TimeSpan longest = TimeSpan.FromMinutes(1);

    private const int Frames = 600, Radius = 11;

    /// <summary>So many that a collection comes in between: to lay objects into memory for the first time takes longer than to outline.</summary>
    private const int Rounds = 1500;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        var opening = Stopwatch.StartNew();
        UIManager.Instance.GetAsync<UIConquest>(static screen =>
        {
            screen!.SampleLoading();
            UIManager.Instance.OpenAsync<UIConquest>();
        });
        while (UIManager.Instance.GetOpened<UIConquest>()?.Map == null && opening.Elapsed < longest)
            Pass(1);
        var map = UIManager.Instance.Get<UIConquest>()!.Map!;
        yield return $"a map of {map.ConquestTileVisualList.Count} tiles stands after {opening.Elapsed.TotalMilliseconds:0} ms (wanted: under 2000)";
        // The map is left alone for as many frames as are measured afterwards, so that what
        // follows its opening isn't taken for the cost of looking.
        Pass(Frames);
        var (silent, spent) = Rest(Frames);
        yield return $"looking at it: {spent:0.000} ms a frame, {silent} of {Frames} allocate nothing (wanted: all)";
        string[] popups =
        [
            School.Time<UIPopup_ConquestTileInfo>(), School.Time<UIPopup_ConquestTileInfo_Detail>(), School.Time<UIPopup_ConquestBattleEnter>(),
            School.Time<UIPopup_ConquestBattleEnter_Sub>(), School.Time<UIPopup_ConquestRecommandSchool>(), School.Time<UIPopup_ConquestRewardInfo>(),
            School.Time<UIPopup_Conquest_MapInfo>(), School.Time<UIPopup_Conquest_Erosion>(), School.Time<UIPopup_Conquest_RemoveErosionUnit>(),
            School.Time<UIPopup_Conquest_Operation>(), School.Time<UIPopup_Conquest_OperationCharEdit>(),
        ];
        yield return $"popups stand after ms: {string.Join(", ", popups)} (wanted: under 300)";
        yield return Outlines();
        GameLoop.Reset();
    }

    /// <summary>Of a ragged area, against one look at the six neighbours of each tile.</summary>
    private static string Outlines()
    {
        // The first row of the table serves for all tiles; what sets them apart here is their
        // location.
        var row = DataManager.Need<ConquestData>().GetAllConquestTile()[0];
        var field = new ConquestTileMap();
        // A hexagon of hexagons: x and y run from -11 to 11, and the condition cuts off the two
        // corners where the third coordinate would leave that range. That makes 3 * 11 * 12 + 1 =
        // 397 tiles. The three coordinates of a location add up to zero.
        for (var x = -Radius; x <= Radius; x++)
            for (var y = -Radius; y <= Radius; y++)
                if (Math.Abs(x + y) <= Radius)
                    field.AddTile(new ConquestTile(row) { Location = new HexLocation(x, y, -x - y) });
        var view = new SceneObject("Field").AddComponent<ConquestTileMapVisual>();
        // The view is built by a routine, which needs frames to go on; they are passed before the
        // outlines are asked for.
        view.StartRoutine(view.CoBuild(field, StageDifficulty.Normal));
        Pass(30);
        var (outlining, looking, lines, found) = (double.MaxValue, double.MaxValue, 0, 0);
        // Both ways are timed in the same round, and each keeps its own shortest time, so a
        // collection or another disturbance in some rounds doesn't count.
        for (var i = 0; i < Rounds; i++)
        {
            var watch = Stopwatch.StartNew();
            lines = view.GetBorderLines(0, static tile => tile.TileUniqueId % 7 != 0).Count;
            outlining = Math.Min(outlining, watch.Elapsed.TotalMilliseconds);
            watch.Restart();
            // The yardstick grows with the field as the outlines do, so the wanted ratio holds for
            // a slower machine too. The sum in found runs over all rounds and is divided by them
            // in the result; it also gives the looks a use.
            foreach (var tile in field.conquestTileList)
                for (var way = 0; way < HexLocation.NeighborCount; way++)
                    found += field.GetNeighborTile(tile.Location, way) == null ? 0 : 1;
            looking = Math.Min(looking, watch.Elapsed.TotalMilliseconds);
        }
        return $"{lines} outlines of {field.conquestTileList.Count} tiles: {outlining:0.000} ms; {found / Rounds} looks at neighbours: {looking:0.000} ms "
            + "(wanted: at most ten times as long)";
    }
}
