using Zorv.Data;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>The fair: how soon its screens stand, and what they cost at rest.</summary>
internal static class Events
{
    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();
        // Read at the login.
        DataManager.Need<EventContentData>();
        UIManager.Instance.OpenAsync<UILobby>();
        Pass(600);
        yield return School.Look<UIEventLobby>();
        yield return School.Look<UIEventShop>();
        yield return School.Look<UIEventBoxGacha>();
        yield return School.Look<UISportsDiceRace>();
        GameLoop.Reset();
    }
}
