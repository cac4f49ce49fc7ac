/*
 * Times how the garden board opens, what it costs at rest and how fast its ways are found, after
 * one look at the popup from the lobby. The lines come from an iterator, so each measurement runs
 * when the caller asks for the next line. The order matters: the resting frames and the ways are
 * taken on the board that was opened before them.
 */
using System.Diagnostics;
using Zorv.App;
using Zorv.Core;
using Zorv.Engine;
using Zorv.Minigames;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>The largest board of the dice journey: how soon it and its popup stand, and what it costs to look at.</summary>
internal static class Boards
{
    private const int Rounds = 200, Frames = 300, Garden = 2;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();
        EnterLobby();
        yield return School.Look<UIPopup_TBGIncounter>();

        var random = new PseudoRandom(1);
        TBGTask.SaveDB.DisposeEncounter();
        if (!TBGTask.SaveDB.TryEnterNextThema(random, Garden))
            throw new InvalidOperationException("The garden can't be laid out.");
        var opening = Stopwatch.StartNew();
        UIManager.Instance.OpenAsync<UITBGCampaign>();
        // A finished animation isn't enough: the board counts as standing when its movement map
        // has entries too.
        while (UIManager.Instance.GetOpened<UITBGCampaign>() is not { IsAnimationEnd: true, Map.MovementMap.Count: > 0 })
            Pass(1);
        var map = UIManager.Instance.Get<UITBGCampaign>()!.Map!;
        yield return $"a board of {map.Data.Tiles.Count} tiles stands after {opening.Elapsed.TotalMilliseconds:0} ms (wanted: under 2000)";
        Pass(600);
        var (silent, spent) = Rest(Frames);
        yield return $"idle: {spent:0.000} ms a frame, {silent} of {Frames} allocate nothing (wanted: all but those in which the clock goes on)";
        // The shortest of 200 rounds counts, since other work on the machine can only make a round
        // longer.
        var ways = double.MaxValue;
        for (var i = 0; i < Rounds; i++)
        {
            var watch = Stopwatch.StartNew();
            map.BuildMovementMap();
            ways = Math.Min(ways, watch.Elapsed.TotalMilliseconds);
        }
        yield return $"its ways are found in {ways:0.000} ms (wanted: less than a frame takes)";
        GameLoop.Reset();
    }
}
