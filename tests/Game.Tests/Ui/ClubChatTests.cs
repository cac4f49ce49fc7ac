/*
 * Feeds the club chat numbered lines and checks what a reader sees: which lines are in view, in
 * which order, and at what height. The first test scrolls the lobby's chat back page by page, with
 * frames run after each change so that the list can lay itself out. The second leaves the screen
 * out and gives messages to ClanChatHistory, whose two events keep a plain list of what would be
 * shown.
 */
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>The chat as its reader sees it, without a server.</summary>
[Collection(World.Collection)]
public sealed class ClubChatTests(SampleWorld sample) : SampleScreenTest(sample)
{
    private static readonly DateTime start = new(2026, 3, 4, 12, 0, 0);

    private static IrcMessage Line(int number) => new(new IrcUser("clan_7", 10001, "Mina"),
        new IrcJsonMessage(string.Join(' ', Enumerable.Repeat($"line {number}", 1 + number % 20)), start.AddSeconds(number).Ticks));

    /// <summary>The newest first, as they come.</summary>
    private static List<IrcMessage> Page(int from, int count) => [.. Enumerable.Range(from, count).Reverse().Select(Line)];

    private static float Top(UIClanScriptChatUnit row, UIClanScriptChatPopulator chat) =>
        row.Transform.LocalPosition.Y - chat.scrollView.Panel.ClipOffset.Y;

    [Fact]
    public void Two_hundred_old_lines_come_in_pages_and_the_reader_keeps_her_place()
    {
        var lobby = Open<UIClanLobby>(static lobby => lobby.Sample());
        var chat = lobby.clanScriptChatPopulator;
        World.Frames(3);
        UIClanScriptChatUnit[] Seen() =>
            [.. chat.GetComponentsInChildren<UIClanScriptChatUnit>().Where(static row => row.IsVisible()).OrderBy(static row => row.ItemDataIndex)];
        int Number(UIClanScriptChatUnit row) => (int)(chat.Lines[row.ItemDataIndex].ClientSendTime - start).TotalSeconds;

        chat.InsertItemDatas(Page(170, 30));
        World.Frames(3);
        Assert.Equal(199, Number(Seen()[^1]));
        for (var page = 1; page < 7; page++)
        {
            // Page 1 finds 170 at the top and adds 140 to 169; page 6 finds 20, where Math.Min
            // leaves the last 20 lines. That makes 30 + 5 * 30 + 20 = 200.
            var first = 200 - 30 * page;
            for (var flick = 0; flick < 200 && Seen()[0].ItemDataIndex > 0; flick++)
            {
                chat.scrollView.MoveRelative(new Vector3(0, -400, 0));
                World.Frames(1);
            }
            Assert.Equal(first, Number(Seen()[0]));
            // Inserting in front shifts the row's index, so the row itself is kept and compared by
            // its line number and its height in the window.
            var (row, before) = (Seen()[0], Top(Seen()[0], chat));
            var count = Math.Min(30, first);
            chat.InsertItemDatas(Page(first - count, count));
            World.Frames(2);
            Assert.Equal((first, before), (Number(row), Top(row, chat)));
            Assert.Equal(Seen().Select(Number), Enumerable.Range(Number(Seen()[0]), Seen().Length));
        }
        Assert.Equal(200, chat.Lines.Count);

        // A reader of old lines isn't torn away by a new one.
        var place = Number(Seen()[0]);
        chat.AddItemData(Line(200));
        World.Frames(2);
        Assert.Equal(place, Number(Seen()[0]));
    }

    /// <summary>The first page may come when the player has already spoken.</summary>
    [Fact]
    public void What_the_player_says_while_old_lines_come_stays_behind_them_in_order()
    {
        var history = new ClanChatHistory();
        var shown = new List<string>();
        history.Live += line => shown.Add(line.Text);
        history.Old += lines => shown.InsertRange(0, lines.Select(static line => line.Text).Reverse());
        history.Take(Said("hello"));
        history.Take(new IrcMessage(new IrcUser("clan_7"), new IrcJsonMessage("[1]", 0) { MessageType = IrcMessageType.HistoryCount }));
        // Comes between the announcement and the old line itself, and still has to end up behind
        // it.
        history.Take(Said("again"));
        history.Take(Line(0));
        World.Frames(30);
        history.Update();
        Assert.Equal(["line 0", "hello", "again"], shown);

        static IrcMessage Said(string text) =>
            new(new IrcUser("clan_1"), new IrcJsonMessage(text, ServerClock.Now.AddSeconds(-1).Ticks)) { IsSaidHere = true };
    }
}
