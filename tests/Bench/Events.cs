using System.Collections;
using System.Diagnostics;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>The fair: how soon its screens stand, and what they cost at rest.</summary>
internal static class Events
{
    private const int Rounds = 9;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();
        // Read at the login.
        DataManager.Need<EventContentData>();
        EnterLobby();
        // Whoever hands out the prizes may stand in the lobby, too, by chance: she would be there already.
        yield return School.Look<UIEventBoxGacha>();
        yield return School.Look<UIEventLobby>();
        yield return School.Look<UIEventShop>();
        yield return School.Look<UISportsDiceRace>();
        yield return Compare();
        GameLoop.Reset();
    }

    /// <summary>What the hub adds to all that it loads: its templates, its student and its calls.</summary>
    private static string Compare()
    {
        var (parts, whole) = (new List<double>(), new List<double>());
        for (var round = 0; round < Rounds; round++)
        {
            parts.Add(Time(static () =>
            {
                var isLoaded = false;
                UIManager.Instance.GetAsync<UIEventLobby>(hub =>
                {
                    hub!.SampleLoading();
                    UIManager.Instance.StartRoutine(CoLoad(hub, () => isLoaded = true));
                });
                Until(() => isLoaded);
            }));
            whole.Add(Time(static () =>
            {
                UIManager.Instance.GetAsync<UIEventLobby>(static hub => hub!.SampleLoading());
                UIManager.Instance.OpenAsync<UIEventLobby>();
                // Its animation takes as long as it is meant to.
                Until(static () => UIManager.Instance.GetOpened<UIEventLobby>() is { SceneObject.ActiveInHierarchy: true });
            }));
            GoHome();
        }
        return $"the hub: {whole.Order().ElementAt(Rounds / 2):0} ms (wanted: up to one and a half times {parts.Order().ElementAt(Rounds / 2):0} ms, "
            + "as its templates, student and calls take alone)";
    }

    private static IEnumerator CoLoad(UIEventLobby hub, Action done)
    {
        yield return hub.Co_Loading();
        done();
    }

    /// <summary>Nothing of it is there before.</summary>
    private static double Time(Action open)
    {
        UIManager.Instance.RemoveUI<UIEventLobby>(true);
        Pass(60);
        var watch = Stopwatch.StartNew();
        open();
        return watch.Elapsed.TotalMilliseconds;
    }
}
