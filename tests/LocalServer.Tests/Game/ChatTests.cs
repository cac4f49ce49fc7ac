/*
 * Runs the chat server and its clients over real sockets on this machine. The player's side goes
 * through the one `GameSessionManager`, entered by `Enter`, while a `Friend` is a bare `IrcClient`
 * that stands for another member. Entry takes an invitation first: `Invite` returns the address
 * and password for one account and one room. Answers arrive in their own time, so the tests wait
 * with `World.Until`, which keeps the frames running, and compare only then.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

[Collection(World.Collection)]
public sealed class ChatTests
{
    /// <summary>A second member, and the lines that reach it.</summary>
    private sealed class Friend : IDisposable
    {
        private readonly ManualResetEventSlim welcomed = new();

        /// <summary>
        /// The handlers are attached before connecting, and the room's before joining, so that no
        /// early reply or old line is missed. Without a welcome within two seconds, `Room` stays
        /// null, which the tests read as not being let in.
        /// </summary>
        public Friend(IrcServerConfig config, long account, string nickname, string room)
        {
            Client = new IrcClient(config.HostAddress!, config.Port, account, nickname, config.Password);
            Client.Welcomed += (_, _) => welcomed.Set();
            Client.ConnectionRefused += (_, _) => IsRefused = true;
            Client.ReplyReceived += (_, reply) => Replies.Enqueue(reply);
            Assert.True(Client.Connect());
            Client.Register();
            if (!welcomed.Wait(2000)) return;
            Room = Client.CreateChannel(room, "")!;
            Room.MessageReceived += (_, message) => (message.MessageType == IrcMessageType.HistoryCount ? Counts : Heard).Enqueue(message);
            Room.Join();
        }

        public IrcClient Client { get; }
        public Channel? Room { get; }
        public bool IsRefused { get; private set; }
        public ConcurrentQueue<IrcMessage> Heard { get; } = [];

        /// <summary>The server tells how many old lines follow, also at the entrance.</summary>
        public ConcurrentQueue<IrcMessage> Counts { get; } = [];
        public ConcurrentQueue<Reply> Replies { get; } = [];

        public void Dispose() => Client.Close();
    }

    private static GameSessionManager Manager => GameSessionManager.Instance;

    /// <summary>
    /// Runs the connecting routine to its end and returns the state it left, whether good or bad.
    /// The account is fixed to 1, so the invitation must be made out to 1 as well.
    /// </summary>
    private static IrcState Enter(Play play, IrcServerConfig config, string nickname, float seconds = 20)
    {
        Manager.InitIrc(config, 1, nickname, 10011);
        var routine = Manager.StartRoutine(Manager.ConnectIrc())!;
        Assert.True(play.World.Until(() => routine.IsDone, seconds));
        return Manager.IrcState;
    }

    [Fact]
    public async Task Two_members_chat_whatever_their_texts_hold()
    {
        using var world = new World();
        await using var play = new Play(world);
        var heard = new List<IrcMessage>();
        // Leaves out the counts of old lines, so that `heard` grows only by lines that somebody
        // said.
        MessagingSystem.Instance.AttachListener<IrcReceivedMessage>(message =>
        {
            if (((IrcReceivedMessage)message).MessageType != IrcMessageType.HistoryCount)
                heard.Add(((IrcReceivedMessage)message).Message);
            return true;
        });
        // The nickname holds a line break and a command. Sent raw, it would end the connection; it
        // has to arrive as a mere name, which is checked below.
        Assert.Equal(IrcState.Registered, Enter(play, play.Server.Chat.Invite(1, "club7", "Mina\nQUIT :x", 10011), "Mina\nQUIT :x"));
        // Joining a room twice is no error.
        Assert.True(Manager.Join("club7") && Manager.Join("club7"));
        using var friend = new Friend(play.Server.Chat.Invite(2, "club7", "Ren", 10001), 2, "Ren", "club7");
        // 366 ends the list of names after a join. Only then is the friend surely in the room and
        // able to hear what follows.
        Assert.True(world.Until(() => friend.Replies.Any(reply => reply.Number == 366)));

        const string Text = "안녕 :)\r\nKICK #club7 clan_2\0 {\"a\":1}";
        Assert.True(Manager.SendChat(Text) && Manager.SendSticker(15));
        Assert.True(world.Until(() => friend.Heard.Count == 2 && heard.Count == 2));
        // The text comes back unchanged, with its line break, zero character and quotes, and the
        // command inside it kicks nobody.
        Assert.Equal([(IrcMessageType.Chat, Text, -0L), (IrcMessageType.Sticker, "", 15L)],
            friend.Heard.Select(message => (message.MessageType, message.Text, message.StickerId)));
        Assert.Equal((1, 10011, "Mina\nQUIT :x"),
            (friend.Heard.First().User.AccountId, friend.Heard.First().User.CharacterId, friend.Heard.First().User.AccountNickname));

        // A line break in a plain text is no second command, and only the server may tell news.
        friend.Room!.Say("one\r\nPRIVMSG #club7 :two");
        friend.Room.Say(JsonService.Serialize(IrcJsonMessage.CreateNoticeMessage(IrcNoticeType.Dismiss, "Mina", 1)));
        friend.Room.Say("HISTORYCOUNT 99");
        // Three things were said and one is heard: the forged notice and the forged count are each
        // answered with a 404.
        Assert.True(world.Until(() => friend.Replies.Count(reply => reply.Command == "404") == 2 && heard.Count == 3));
        // The carriage return and the line feed each became a blank, hence the two blanks after
        // "one".
        Assert.Equal("one  PRIVMSG #club7 :two", heard[2].Text);

        play.Server.Chat.Notify("club7", IrcJsonMessage.CreateNoticeMessage(IrcNoticeType.Join, "Tomo", DateTime.Now.Ticks));
        Assert.True(world.Until(() => heard.Count == 4));
        Assert.Equal((IrcNoticeType.Join, "Tomo", ClanSocialGrade.None), IrcJsonMessage.ParseNotice(heard[3].Text));

        using var late = new Friend(play.Server.Chat.Invite(3, "club7", "Kaya", 10002), 3, "Kaya", "club7");
        late.Room!.Say("!!1");
        // Four lines were heard so far: the text, the sticker, the plain line and the notice. They
        // are replayed at the entrance, and "!!1" brings three more. Each batch is announced by a
        // count of its own.
        Assert.True(world.Until(() => late.Heard.Count == 4 + 3));
        Assert.Equal(["HISTORYCOUNT 4", "HISTORYCOUNT 3"], late.Counts.Select(static count => count.Text));

        play.Server.Chat.Kick("club7", 2, "quiet");
        // Gives a wrongly addressed kick the time to show itself before the state is compared.
        world.Frames(5);
        Assert.Equal(IrcState.Registered, Manager.IrcState);
        play.Server.Chat.Kick("club7", 1, "quiet");
        Assert.True(world.Until(() => Manager.IrcState == IrcState.Kicked));

        // A line that was not shown in time does not follow the player into the next room.
        Assert.True(Manager.SendChat("late") && Manager.DisconnectIrc());
        Assert.Equal(IrcState.Registered, Enter(play, play.Server.Chat.Invite(1, "club8", "Mina", 10011), "Mina"));
        // Still the four lines of the first room, although `SendChat` accepted a fifth after the
        // kick.
        Assert.Equal(4, heard.Count);
        Assert.True(Manager.DisconnectIrc());
    }

    [Fact]
    public async Task Nobody_enters_as_another_or_uninvited()
    {
        using var world = new World();
        await using var play = new Play(world);
        // Uses the password made out to account 2 but calls itself account 1, so it is turned away
        // before it can join.
        using (var thief = new Friend(play.Server.Chat.Invite(2, "club7", "Ren", 10001), 1, "Mina", "club7"))
            Assert.True(thief.IsRefused && thief.Room == null);
        // This one is who it claims to be and is welcomed, but its invitation is for the other
        // room. So it fails only at the join, with 473.
        using var stranger = new Friend(play.Server.Chat.Invite(2, "club7", "Ren", 10001), 2, "Ren", "club8");
        Assert.True(world.Until(() => stranger.Replies.Any(reply => reply.Command == "473")));
    }

    [Fact]
    public async Task A_member_speaks_as_itself_and_stays_out_after_a_kick()
    {
        using var world = new World();
        await using var play = new Play(world);
        using var mina = new Friend(play.Server.Chat.Invite(1, "club7", "Mina", 10011), 1, "Mina", "club7");
        using var ren = new Friend(play.Server.Chat.Invite(2, "club7", "Ren", 10001), 2, "Ren", "club7");
        // Mina must be in the room before Ren speaks. Ren's own join needs no wait, because it
        // travels ahead of his line on the same connection.
        Assert.True(world.Until(() => mina.Replies.Any(reply => reply.Number == 366)));
        ren.Client.Nickname = "clan_1";
        ren.Room!.Say("hello");
        Assert.True(world.Until(() => mina.Heard.Count == 1));
        // The server goes by the account of the connection and not by the name that the client has
        // given itself.
        Assert.Equal(2, mina.Heard.First().User.AccountId);
        play.Server.Chat.Kick("club7", 2, "quiet");
        ren.Room.Join();
        // The kick has also ended the invitation, so the same join that worked before is refused.
        Assert.True(world.Until(() => ren.Replies.Any(reply => reply.Command == "473")));
    }

    /// <summary>Each connection takes a handle, and there are only so many.</summary>
    [Fact]
    public async Task A_crowd_at_the_door_is_sent_away_until_somebody_leaves()
    {
        using var world = new World();
        await using var play = new Play(world);
        // The invitation serves only to learn the port; the crowd never says who it is.
        var port = play.Server.Chat.Invite(1, "club7", "Mina", 10011).Port;
        var crowd = new List<TcpClient>();
        // 200 is just what the server holds: the last of these stays connected, and the next one
        // is sent away.
        for (var i = 0; i < 200; i++)
            crowd.Add(await Knock());
        using (var late = await Knock())
            Assert.True(await IsSentAway(late));
        Assert.False(await IsSentAway(crowd[^1]));
        crowd.ForEach(static client => client.Dispose());
        // The server notices one after another.
        var isFull = true;
        while (isFull)
        {
            using var next = await Knock();
            isFull = await IsSentAway(next);
        }
        using var friend = new Friend(play.Server.Chat.Invite(2, "club7", "Ren", 10001), 2, "Ren", "club7");
        Assert.NotNull(friend.Room);

        async Task<TcpClient> Knock()
        {
            var client = new TcpClient();
            await client.ConnectAsync(IPAddress.Loopback, port);
            return client;
        }

        // A read of 0 bytes or an `IOException` means that the server has hung up. Running into
        // the limit means that the connection is still held, so that answer takes a full second.
        static async Task<bool> IsSentAway(TcpClient client)
        {
            using var limit = new CancellationTokenSource(1000);
            try
            {
                return await client.GetStream().ReadAsync(new byte[1], limit.Token) == 0;
            }
            catch (Exception end) when (end is IOException or OperationCanceledException)
            {
                return end is IOException;
            }
        }
    }

    /// <summary>
    /// The next line would continue the one that broke off. And a player that left while the connection was made leaves none behind.
    /// </summary>
    [Fact]
    public void A_line_that_breaks_off_ends_the_connection_and_a_closed_client_makes_none()
    {
        // Nobody accepts or reads here. The system completes the connection by itself, so
        // `Connect` succeeds, but whatever is sent piles up.
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        var client = new IrcClient("127.0.0.1", ((IPEndPoint)silent.LocalEndpoint).Port, 1, "Mina", "");
        using var refused = new ManualResetEventSlim();
        client.ConnectionRefused += (_, _) => refused.Set();
        Assert.True(client.Connect());
        // 24 << 20 is 25,165,824 characters, far more than the socket's buffers take, so the line
        // can't be sent to its end.
        Assert.Throws<IOException>(() => client.Send(new string('x', 24 << 20)));
        Assert.False(client.IsConnected);
        Assert.True(refused.Wait(5000));
        client.Close();
        // The listener is still open, so it is the closed client that declines and not the
        // network.
        Assert.False(client.Connect());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_server_that_hangs_or_is_gone_ends_in_a_failure_and_stops_no_frame(bool hangs)
    {
        using var world = new World();
        await using var play = new Play(world);
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var port = ((IPEndPoint)listener.LocalEndpoint).Port;
        // The port is read before the listener stops, which leaves a number that nobody listens
        // on. If it keeps running, the connection is made but never answered.
        if (!hangs) listener.Stop();
        var states = new List<IrcState>();
        MessagingSystem.Instance.AttachListener<IrcStateChangedMessage>(message =>
        {
            states.Add(((IrcStateChangedMessage)message).IrcState);
            return true;
        });
        Assert.Equal(IrcState.Disconnected, Enter(play, new() { HostAddress = "127.0.0.1", Port = port, Password = "p" }, "Mina", 60));
        world.Frames(2);
        // Both ways end alike; only the hanging server gets as far as `Connected`, since there a
        // connection was made.
        Assert.Equal([IrcState.Initialized, .. hangs ? [IrcState.Connected]
            : Array.Empty<IrcState>(), IrcState.ConnectFailed, IrcState.Disconnected], states);
        Assert.False(Manager.SendChat("nobody hears"));
    }
}
