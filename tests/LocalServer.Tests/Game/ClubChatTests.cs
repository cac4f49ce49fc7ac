/*
 * Talks to the chat server through a real IRC client and checks what arrives. Reader connects,
 * joins a room and gathers its messages in the background, while the tests poll its snapshots with
 * world.Until. Two tests reach the chat through a Guest, whose club answers supply the connection
 * details; the other two start a ChatServer on a file of their own, to see what survives a restart
 * or a damaged file.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A club's chat with only neighbours in it, and with a player that reads back.</summary>
[Collection(World.Collection)]
public sealed class ClubChatTests
{
    private sealed class Reader : IDisposable
    {
        private readonly IrcClient client;
        /// <summary>
        /// Locked on itself for each access, because the client's handler adds to it while a test
        /// reads.
        /// </summary>
        private readonly List<IrcMessage> heard = [];

        /// <summary>
        /// Returns only when the server has welcomed the client and the room has sent its first
        /// message, so a test never starts with an empty Heard.
        /// </summary>
        public Reader(World world, IrcServerConfig config, long account, string room)
        {
            client = new IrcClient(config.HostAddress!, config.Port, account, "Mina", config.Password);
            var isWelcome = false;
            // Subscribed before connecting, so that an early welcome can't be missed.
            client.Welcomed += (_, _) => isWelcome = true;
            Assert.True(client.Connect());
            client.Register();
            Assert.True(world.Until(() => isWelcome));
            Room = client.CreateChannel(room, "")!;
            // Subscribed before Join, or the history sent on joining could be lost.
            Room.MessageReceived += (_, message) =>
            {
                lock (heard)
                    heard.Add(message);
            };
            Room.Join();
            // Whatever is said before she is in comes as history, of which she is told a page.
            Assert.True(world.Until(() => Heard.Length > 0));
        }

        public Channel Room { get; }

        /// <summary>
        /// A copy taken under the lock, so it can be enumerated while more arrives. Two reads may
        /// differ in length.
        /// </summary>
        public IrcMessage[] Heard
        {
            get
            {
                lock (heard)
                    return [.. heard];
            }
        }

        public void Dispose() => client.Close();
    }

    [Fact]
    public void What_was_said_meanwhile_is_the_same_for_everybody_and_nothing_comes_twice_a_day()
    {
        using var world = new World();
        // Joins with a fresh guest each time and returns the chat as text with time, name and
        // words, so two runs can be compared line by line.
        string[] Told()
        {
            using var guest = new Guest();
            var joined = guest.Ask<ClanAutoJoinResponse>(new ClanAutoJoinRequest());
            using var reader = new Reader(world, joined.IrcConfig!, joined.ClanMemberDB!.AccountId, joined.ClanDB!.ClanChannelName!);
            // Waits for a notice before the chat lines are picked out, so that the list isn't
            // taken too early.
            Assert.True(world.Until(() => reader.Heard.Any(static line => line.MessageType == IrcMessageType.Notice)));
            var said = reader.Heard.Where(static line => line.MessageType == IrcMessageType.Chat).ToArray();
            Assert.All(said, line => Assert.True(line.ClientSendTime <= guest.Now && line.User.CharacterId > 10000));
            // The same words may return on another date, but not twice on one.
            Assert.All(said.GroupBy(static line => line.ClientSendTime.Date), static day => Assert.Distinct(day.Select(static line => line.Text)));
            return [.. said.Select(static line => $"{line.ClientSendTime} {line.User.AccountNickname}: {line.Text}")];
        }
        var told = Told();
        Assert.InRange(told.Length, 10, 24);
        Assert.Equal(told, Told());
    }

    /// <summary>The sender's name, portrait and time are the server's to tell.</summary>
    [Fact]
    public void Two_hundred_lines_outlive_the_server_and_are_read_back_page_by_page()
    {
        using var world = new World();
        var file = Path.Combine(world.Folder, "chat");
        // A fixed clock lets the test compare send times exactly.
        var now = new DateTime(2026, 3, 4, 12, 0, 0);
        // The block ends the first server before another one opens the same file.
        using (var server = new ChatServer(file, () => now))
        {
            using var mina = new Reader(world, server.Invite(1, "club7", "Mina", 10001), 1, "club7");
            using var ren = new Reader(world, server.Invite(2, "club7", "Ren", 10002), 2, "club7");
            // The message claims to be from Ren with character 9, which the server must replace by
            // what Mina was invited with. Brackets, quotes and a backslash test that the text
            // itself comes through unchanged.
            for (var i = 0; i < 210; i++)
                mina.Room.Say(JsonService.Serialize(new IrcJsonMessage($"{i} [b], \"x\"\\n", 5) { AccountNickname = "Ren", CharacterId = 9 }));
            // One message from joining and 210 lines make 211; the slice below skips the first.
            Assert.True(world.Until(() => ren.Heard.Length == 211));
            Assert.All(ren.Heard[1..], line => Assert.Equal((1, "Mina", 10001L, now),
                (line.User.AccountId, line.User.AccountNickname, line.User.CharacterId, line.ClientSendTime)));
            // 201 characters are too long and get dropped. The line after it marks the point by
            // which it would have arrived, so 211 and "end" make 212.
            mina.Room.Say(new string('x', 201));
            mina.Room.Say("end");
            Assert.True(world.Until(() => ren.Heard[^1].Text == "end"));
            Assert.Equal(212, ren.Heard.Length);
        }
        using var next = new ChatServer(file, () => now);
        using var late = new Reader(world, next.Invite(3, "club7", "Kaya", 10003), 3, "club7");
        var lines = new List<string>();
        // Pages hold 30 lines and 200 can be read back, so seven pages carry them all (6 * 30 +
        // 20). The eighth brings only its count.
        for (var page = 0; page < 8; page++)
        {
            // Each page adds one HistoryCount message to its lines: the first needs 30 + 1 = 31
            // messages, the seventh 200 + 7 = 207 and the eighth 208.
            Assert.True(world.Until(() => late.Heard is [var count, ..] && late.Heard.Count(static line => line.MessageType
                == IrcMessageType.HistoryCount) == page + 1 && late.Heard.Length >= Math.Min(30 * (page + 1), 200) + page + 1));
            lines = [.. late.Heard.Where(static line => line.MessageType == IrcMessageType.Chat).Select(static line => line.Text)];
            // Asks for the next page by telling how many lines she has, such as "!!30" after the
            // first.
            late.Room.Say($"!!{lines.Count}");
        }
        // Distinct texts show that no page repeated another's lines.
        Assert.Equal(200, lines.Distinct().Count());
        Assert.Contains("209 [b], \"x\"\\n", lines);
    }

    /// <summary>The talk runs beside all calls: what it can't do would end the game.</summary>
    [Fact]
    public void A_founder_who_listens_may_get_her_first_member_meanwhile()
    {
        using var world = new World();
        using var guest = new Guest();
        // Somebody else's club has made the neighbours talk.
        guest.Ask<ClanAutoJoinResponse>(new ClanAutoJoinRequest());
        // A second account, so that the club she founds is not the one joined above.
        guest.LogIn(isNew: true, publisherAccount: 2);
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.GemBonus, 1000);
        guest.Send(new ClanCreateRequest { ClanNickName = "Mine", ClanJoinOption = ClanJoinOption.Free });
        var lobby = guest.Ask<ClanLobbyResponse>(new ClanLobbyRequest());
        using var founder = new Reader(world, lobby.IrcConfig!, lobby.AccountClanMemberDB!.AccountId, lobby.AccountClanDB!.ClanChannelName!);
        guest.Now = guest.Now.AddMinutes(61);
        guest.Send(new ClanCheckRequest());
        // One message came on joining; the second must follow from the check after 61 minutes.
        Assert.True(world.Until(() => founder.Heard.Length == 2));
        // Now she would be greeted.
        guest.Now = guest.Now.AddMinutes(1);
        // There is no message to wait for, so real time passes for the talk to run beside the
        // game. The call after it shows that the server still answers and that the member is in.
        Thread.Sleep(1500);
        Assert.Equal(2, guest.Ask<ClanLobbyResponse>(new ClanLobbyRequest()).ClanMemberDBs!.Count);
    }

    /// <summary>Each visit of a club asks for its last line.</summary>
    [Theory]
    [InlineData("null")]
    [InlineData("[null]")]
    [InlineData("""[":a PRIVMSG #club1 :{\"SendTicks\":-5}"]""")]
    [InlineData("""[":a PRIVMSG #club1 :{\"SendTicks\":9223372036854775807}"]""")]
    public void Lines_that_were_damaged_are_left_out(string lines)
    {
        using var world = new World();
        var file = Path.Combine(world.Folder, "chat");
        // Two dollar signs keep the single braces as JSON and fill in only the doubled ones. The
        // second room holds a good line that must survive the damage in the first.
        File.WriteAllText(file, $$"""{"#club1":{{lines}},"#club2":["x PRIVMSG #club2 :hello"]}""");
        using var server = new ChatServer(file);
        // Writing to the damaged room makes the server save, so the file can be read while it is
        // still open.
        server.Notify("club1", new IrcJsonMessage("new"));
        var kept = File.ReadAllText(file);
        Assert.DoesNotContain("SendTicks", kept);
        Assert.Contains("hello", kept);
    }
}
