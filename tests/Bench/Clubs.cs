/*
 * Looks at two club screens, then measures whether adding a line to a chat costs more when the
 * chat is long. Both lengths run through the same steps on one open lobby, and the result sets
 * their times side by side.
 */
using System.Diagnostics;
using Zorv.Engine;
using Zorv.Network;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>The clubs' screens, and a new line in a chat that has gone on for long.</summary>
internal static class Clubs
{
    private const int Rounds = 200, Lines = 1000, FewLines = 20;

    public static IEnumerable<string> Run()
    {
        SampleGame.Begin();
        SampleAccount.Fill();
        EnterLobby();
        yield return School.Look<UIClanSearchList>();
        yield return School.Look<UIClanLobby>();

        School.Open<UIClanLobby>();
        Pass(60);
        var chat = UIManager.Instance.Get<UIClanLobby>()!.clanScriptChatPopulator;
        var times = new Dictionary<int, double>();
        // Each length is measured twice, and the second time replaces the first in the dictionary.
        // What runs slowly only at the beginning therefore doesn't reach the result.
        foreach (var count in new[] { FewLines, Lines, FewLines, Lines })
        {
            chat.ChatClose();
            for (var i = 0; i < count; i++)
                chat.AddItemData(Line());
            Pass(5);
            // The middle of 200 rounds, each with one new line and the frame that shows it. The
            // chat grows meanwhile, from 20 lines to 220 or from 1000 to 1200.
            times[count] = Enumerable.Range(0, Rounds).Select(_ =>
            {
                var start = Stopwatch.GetTimestamp();
                chat.AddItemData(Line());
                GameLoop.Frame(1 / 60f);
                return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            }).Order().ElementAt(Rounds / 2);
        }
        yield return $"a new line in a chat of {Lines} takes {times[Lines]:0.000} ms, in one of {FewLines} {times[FewLines]:0.000} ms "
            + "(wanted: at most one and a half times as long)";
        GameLoop.Reset();
    }

    private static IrcMessage Line() => new(new IrcUser("clan_7", 10001, "Mina"), new IrcJsonMessage("Hello, all", DateTime.Now.Ticks));
}
