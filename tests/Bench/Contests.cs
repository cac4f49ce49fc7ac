using System.Diagnostics;
using Zorv.Accounts;
using Zorv.Data;
using Zorv.Engine;
using Zorv.LocalServer;
using Zorv.Network;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>Arena and raids: their lobbies at rest, and the ranking's pages far down.</summary>
internal static class Contests
{
    private const int Rounds = 41, LastPage = 15;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();
        UIManager.Instance.OpenAsync<UILobby>();
        Pass(600);
        yield return School.Look<UIArena>();
        yield return School.Look<UIRaidLobby>();
        yield return School.Look<UIEliminateRaidLobby>();
        yield return School.Look<UIWorldRaidLobby>();
        GameLoop.Reset();
    }
}
