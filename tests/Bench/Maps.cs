/*
 * Measures two things on hexagonal maps built here: how long the enemies' planning takes beside a
 * plain search, and how long the campaign screen takes to open, open again and stand still. Field
 * makes a map, Fill places teams and enemies on it, and both must follow one another, since Fill
 * reads the stage's current tiles. Run is an iterator, so every part is measured when its line is
 * asked for, and the stage gets its usual map back only after the last one.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.App;
using Zorv.Core;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Rules;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>Strategy maps larger than any that there is: how long their enemies think, and what it costs to look at one.</summary>
internal static class Maps
{
    private const int Enemies = 20, Rounds = 200, Frames = 600;
    private const long Stage = 1013105, Pursuer = 50011;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.FillTeam();
        var stage = DataManager.Need<CampaignData>().GetStageInfo(Stage)!;
        // The stage comes from the loaded tables and is changed in place, so its own map is kept
        // for the end.
        var usual = stage.HexaTileMap;

        // 397 tiles, the teams at one end and everybody else at the other.
        stage.HexaTileMap = Field(11);
        var save = Fill(stage, Enemies);
        var (planning, searching) = (double.MaxValue, double.MaxValue);
        for (var i = 0; i < Rounds; i++)
        {
            // Emptied outside the clock, so that every round starts with the same empty list.
            save.DisplayInfos.Clear();
            var watch = Stopwatch.StartNew();
            CampaignService.DecideAIDestination(stage, save, null, 0);
            planning = Math.Min(planning, watch.Elapsed.TotalMilliseconds);
            watch.Restart();
            // The yardstick: one search per enemy on the same map, from where it stands to the
            // first team.
            foreach (var enemy in save.EnemyInfos.Values)
                Search(stage.HexaTileMap!, enemy.Location, save.EchelonInfos[1].Location);
            searching = Math.Min(searching, watch.Elapsed.TotalMilliseconds);
        }
        yield return $"{Enemies} enemies plan on {stage.HexaTileMap!.hexaTileList.Count} tiles: {planning:0.00} ms; "
            + $"{Enemies} plain searches: {searching:0.00} ms (wanted: at most twice as long)";

        // A radius of 6 gives 3 * 6 * 7 + 1 = 127 tiles, of which the first 100 are kept.
        stage.HexaTileMap = Field(6, tiles: 100);
        save = Fill(stage, 11);
        // The screen is opened without a stage being handed to it, so the save and the stage must
        // be in their places before.
        ZorvAccount.Instance.CampaignInfo.SyncMainStageSaveData(save, null, default, null, null);
        TaskManager.Instance.GetOrAddTask<CampaignTask>().SetStageInfo(stage);
        var first = Open();
        // The formation closes the map, and the way back builds it anew.
        UIManager.Instance.Close<UICampaign>();
        Pass(60);
        yield return $"a map of {stage.HexaTileMap!.hexaTileList.Count} tiles stands after {first:0} ms (wanted: under 2000), "
            + $"and again after {Open():0} ms (wanted: under 300)";
        // Lets whatever follows the opening run out before frames are judged by their allocations.
        Pass(600);
        var (silent, spent) = Rest(Frames);
        yield return $"with {UIManager.Instance.Get<UICampaign>()!.Map.UnitVisualList.Count} units: {spent:0.000} ms a frame, "
            + $"{silent} of {Frames} allocate nothing (wanted: all but those in which the clock goes on)";
        stage.HexaTileMap = usual;
        GameLoop.Reset();
    }

    /// <summary>Without the clip that shows it.</summary>
    private static double Open()
    {
        var watch = Stopwatch.StartNew();
        UIManager.Instance.OpenAsync<UICampaign>();
        // A screen that isn't there yet is null and fails the pattern, so the loop goes on.
        // Nothing advances unless frames are passed here, while the watch measures real time.
        while (UIManager.Instance.GetOpened<UICampaign>() is not { IsAnimationEnd: true, Flow.IsPlaying: false })
            Pass(1);
        return watch.Elapsed.TotalMilliseconds;
    }

    private static HexaTileMap Field(int radius, int tiles = int.MaxValue)
    {
        var map = new HexaTileMap();
        // The three coordinates of a tile add up to zero, and none may exceed the radius. Rising x
        // puts one edge of the map first and the opposite edge last, which Fill relies on to keep
        // the sides apart.
        for (var x = -radius; x <= radius; x++)
            for (var y = -radius; y <= radius; y++)
                if (Math.Abs(x + y) <= radius && map.hexaTileList.Count < tiles)
                    map.AddHexaTile(new HexaTile { ResourcePath = "Campaign/Tile/Plain", Location = new HexLocation(x, y, -x - y) });
        return map;
    }

    private static CampaignMainStageSaveDB Fill(CampaignStageInfo stage, int enemies)
    {
        var tiles = stage.HexaTileMap!.hexaTileList;
        var save = new CampaignMainStageSaveDB
        {
            StageUniqueId = stage.UniqueId,
            CreateTime = ServerClock.Now,
            CampaignState = CampaignState.PlayerPhase,
            CurrentTurn = 1,
            TileMapStates = stage.HexaTileMap.ExtractTileStates(),
        };
        for (var i = 1; i <= 2; i++)
            save.EchelonInfos.Add(i, new HexaUnit
            {
                EntityId = i,
                IsPlayer = true,
                Location = tiles[i].Location,
                ActionCount = 1,
                Mobility = 2
            });
        // Counts back from the last tile, while the teams stand on the second and third. The map
        // needs at least three tiles more than enemies, or both sides would meet. Numbers from
        // 10,001 keep clear of the teams' 1 and 2.
        for (var i = 1; i <= enemies; i++)
            save.EnemyInfos.Add(10_000 + i, new HexaUnit { EntityId = 10_000 + i, Id = Pursuer, Location = tiles[^i].Location });
        return save;
    }

    /// <summary>What anybody would write: step by step, with a dictionary of what was reached.</summary>
    private static int Search(HexaTileMap map, HexLocation from, HexLocation to)
    {
        var steps = new Dictionary<HexLocation, int> { [from] = 0 };
        var due = new Queue<HexLocation>([from]);
        // Tiles leave the queue in order of distance, so the first count written for one is its
        // shortest. TryAdd both records it and refuses tiles already reached.
        while (due.TryDequeue(out var at) && at != to)
            foreach (var direction in HexLocation.Directions)
                if (map.FindTile(at + direction) is HexaTile tile && tile.IsValidTile() && steps.TryAdd(at + direction, steps[at] + 1))
                    due.Enqueue(at + direction);
        // Gives 0 if the target can't be reached, the same as for a start that is the target.
        return steps.GetValueOrDefault(to);
    }
}
