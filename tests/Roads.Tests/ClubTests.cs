/*
 * Tests the club's chat from both ends: a new member writes, leaves the screen and comes back, and
 * a second account fills the room with more lines than it keeps. Both tests walk the same road up
 * to the joined club. The chat's answers come in real time while the game's clock is driven by
 * hand, so the waiting loops run frames and sleep in turn, up to a fixed number of frames.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class ClubTests
{
    /// <summary>The chat ends when another screen comes over the club, and is there again on the way back.</summary>
    [Fact]
    public void A_new_member_reads_and_writes_and_leaves_again()
    {
        var road = Road.Load("Clubs");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var steps = road.Steps.ToList();
        // One past the confirming tap, because the end of a slice is excluded: with the tap at
        // index 8, steps 0 to 8 are walked.
        var joined = steps.IndexOf(Road.Read("tap UIPopup_AttendanceReward.confirmButton")) + 1;
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. steps[..joined]]));
        Walk("write UIClanLobby.clanScriptChatPopulator.chatInput Hello, [all]", "tap UIClanLobby.clanScriptChatPopulator.sendChatButton",
            "tap UIClanLobby.clanScriptChatPopulator.emojiPopupButton",
            "tap UIClanLobby.clanScriptChatPopulator.clanChatEmojiPopup.clanEmojiElements[1].emojiObjectButton",
            "tap UIClanLobby.clanScriptChatPopulator.clanChatEmojiPopup.sendChatEmojiButton");
        var chat = UIManager.Instance.Get<UIClanLobby>()!.clanScriptChatPopulator;
        WaitForOldLines();
        Assert.Single(chat.Lines, static line => line.Text == "Hello, [all]");
        Assert.Single(chat.Lines, static line => line.StickerId == 2);
        // The sort is stable, so lines sent at the same time keep their places and only a line
        // that stands before an older one fails here.
        Assert.Equal(chat.Lines.OrderBy(static line => line.ClientSendTime).Select(static line => $"{line}"),
            chat.Lines.Select(static line => $"{line}"));

        // Another screen over it, and back.
        Walk("tap UIClanLobby.topBar.mailButton", "see UIMailBox", "back", "see UIClanLobby.clanScriptChatPopulator.chatInput");
        WaitForOldLines();
        // The old lines are read again on the way back; one that was added a second time would
        // make two of this.
        Assert.Single(chat.Lines, static line => line.Text == "Hello, [all]");

        Walk("tap UIClanLobby.clanLobbyTab.Tabs[1]", "tap UIClanLobby.clanMember.controller.uiElements[2].clanMemberInfoButton",
            "tap UIClanLobby.clanMemberManagementPopup.clanMemberProfileButton",
            "tap UIClanLobby.clanMemberManagementPopup.clanMemberAccountInfoPopup.profileCloseButton",
            "tap UIClanLobby.clanMemberManagementPopup.clanMemberManagementButton", "tap UIPopup_System.OkButtonNormal",
            "see UIClanSearchList", "back", "see UILobby");
        Assert.Empty(player.Leftovers());

        void Walk(params string[] deeds)
        {
            var fault = player.Walk([.. deeds.Select(Road.Read)]);
            Assert.True(fault == null, fault);
        }

        void WaitForOldLines()
        {
            // At most 2000 frames, which are some 33 seconds for the game and at least 4 in real
            // time. More than ten lines can't come from the two that the player sent, so the older
            // ones must have arrived.
            for (var frame = 0; frame < 2000 && chat.Lines.Count <= 10; frame++)
            {
                GameLoop.Frame(1 / 60f);
                Thread.Sleep(2);
            }
            Assert.True(chat.Lines.Count > 10, string.Join('\n', chat.Lines));
        }
    }

    /// <summary>The chat keeps its last 200 lines, of all members, also when the game was closed meanwhile.</summary>
    [Fact]
    public void Old_lines_are_read_back_to_the_first_by_flicks()
    {
        var road = Road.Load("Clubs");
        var trouble = new Trouble(null, default);
        var device = Ending.Before(road, trouble);
        var steps = road.Steps.ToList();
        var joined = steps.IndexOf(Road.Read("tap UIPopup_AttendanceReward.confirmButton")) + 1;
        Assert.Null(new Player(device, trouble).Walk([.. TroubleWalk.Entry, .. steps[..joined]]));
        // Read while the first game still runs, because the second client needs the room's name
        // and Leave closes the game.
        var room = ZorvAccount.Instance.ClanInfoObject.MyClanInfoDB!.ClanChannelName!;
        device.AtServer(call => Talk(call.Server.Chat, room));

        // The lines were spoken at the first device's server, so they reach the new one only
        // through the files that were kept.
        using var again = new Device(trouble, device.Leave());
        var player = new Player(again, trouble);
        Assert.Null(player.Walk([.. TroubleWalk.Entry, Road.Read("tap UILobby.ClanButton"),
            Road.Read("see UIClanLobby.clanScriptChatPopulator.chatInput")]));
        var chat = UIManager.Instance.Get<UIClanLobby>()!.clanScriptChatPopulator;
        for (var frame = 0; frame < 5000 && chat.Lines.Count < 20; frame++)
        {
            GameLoop.Frame(1 / 60f);
            Thread.Sleep(1);
        }
        // The finger starts 350 pixels from the middle of the input field and ends 100 from it, so
        // that it stays off the field itself.
        var below = ScreenDriver.MiddleOf(chat.chatInput) + new Vector2(0, 100);
        // Ends as soon as all 200 lines are there, and otherwise after 300 flicks. The pause gives
        // the server real time to send older lines.
        for (var flick = 0; flick < 300 && chat.Lines.Count(static line => line.Text.StartsWith(Line, StringComparison.Ordinal)) < Kept; flick++)
        {
            Room.Drag(below + new Vector2(0, 250), below);
            Thread.Sleep(5);
        }
        string[] read = [.. chat.Lines.Select(static line => line.Text).Where(static text => text.StartsWith(Line, StringComparison.Ordinal))];
        Assert.Equal(Enumerable.Range(Said - Kept, Kept).Select(static number => $"{Line}{number}"), read);
        Assert.Empty(player.Leftovers());
    }

    /// <summary>
    /// Brackets, quotes and a comma have to come through JSON and the chat unchanged, as lines are
    /// picked out by this whole prefix.
    /// </summary>
    private const string Line = "[b], \"line\" ";

    private const int Said = 210, Kept = 200;

    /// <summary>
    /// Speaks as another member, through a chat client without a game around it, and returns only
    /// when the server has taken everything.
    /// </summary>
    private static void Talk(ChatServer server, string room)
    {
        const long account = 900;
        var config = server.Invite(account, room, "Ren", 10001);
        var client = new IrcClient(config.HostAddress!, config.Port, account, "Ren", config.Password);
        using var welcome = new ManualResetEventSlim();
        // Subscribed before connecting, so that the welcome can't come before somebody listens;
        // the room is joined only after it.
        client.Welcomed += (_, _) => welcome.Set();
        Assert.True(client.Connect());
        client.Register();
        Assert.True(welcome.Wait(10_000));
        var channel = client.CreateChannel(room, "")!;
        channel.Join();
        for (var i = 0; i < Said; i++)
            channel.Say(JsonService.Serialize(new IrcJsonMessage($"{Line}{i}", 5)));
        // The server answers in order: once this comes back, it has taken every line.
        using var heard = new ManualResetEventSlim();
        client.ReplyReceived += (_, reply) =>
        {
            if (reply.Command == "PONG")
                heard.Set();
        };
        client.Ping("all", null);
        Assert.True(heard.Wait(60_000));
        client.Close();
    }
}
