using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

[Collection(World.Collection)]
public sealed class ChatTests
{
    /// A second member, and the lines that reach it.
    sealed class Friend : IDisposable
    {
        readonly IrcClient client;
        readonly ManualResetEventSlim welcomed = new();

        public Friend(IrcServerConfig config, long account, string nickname, string room)
        {
            client = new IrcClient(config.HostAddress!, config.Port, account, nickname, config.Password);
            client.Welcomed += (_, _) => welcomed.Set();
            client.ConnectionRefused += (_, _) => IsRefused = true;
            client.ReplyReceived += (_, reply) => Replies.Enqueue(reply);
            Assert.True(client.Connect());
            client.Register();
            if (!welcomed.Wait(2000)) return;
            Room = client.CreateChannel(room, "")!;
            Room.MessageReceived += (_, message) => Heard.Enqueue(message);
            Room.Join();
        }

        public Channel? Room { get; }
        public bool IsRefused { get; private set; }
        public ConcurrentQueue<IrcMessage> Heard { get; } = [];
        public ConcurrentQueue<Reply> Replies { get; } = [];

        public void Dispose() => client.Close();
    }

    static GameSessionManager Manager => GameSessionManager.Instance;

    static IrcState Enter(Play play, IrcServerConfig config, string nickname, float seconds = 20)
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
        MessagingSystem.Instance.AttachListener<IrcReceivedMessage>(message =>
        {
            heard.Add(((IrcReceivedMessage)message).Message);
            return true;
        });
        Assert.Equal(IrcState.Registered, Enter(play, play.Server.Chat.Invite(1, "club7"), "Mina\nQUIT :x"));
        Assert.True(Manager.Join("club7") && Manager.Join("club7"));
        using var friend = new Friend(play.Server.Chat.Invite(2, "club7"), 2, "Ren", "club7");
        Assert.True(world.Until(() => friend.Replies.Any(reply => reply.Number == 366)));

        const string Text = "안녕 :)\r\nKICK #club7 clan_2\0 {\"a\":1}";
        Assert.True(Manager.SendChat(Text) && Manager.SendSticker(15));
        Assert.True(world.Until(() => friend.Heard.Count == 2 && heard.Count == 2));
        Assert.Equal([(IrcMessageType.Chat, Text, -0L), (IrcMessageType.Sticker, "", 15L)], friend.Heard.Select(message => (message.MessageType, message.Text, message.StickerId)));
        Assert.Equal((1, 10011, "Mina\nQUIT :x"), (friend.Heard.First().User.AccountId, friend.Heard.First().User.CharacterId, friend.Heard.First().User.AccountNickname));

        // A line break in a plain text is no second command, and only the server may tell news.
        friend.Room!.Say("one\r\nPRIVMSG #club7 :two");
        friend.Room.Say(JsonService.Serialize(IrcJsonMessage.CreateNoticeMessage(IrcNoticeType.Dismiss, "Mina", 1)));
        friend.Room.Say("HISTORYCOUNT 99");
        Assert.True(world.Until(() => friend.Replies.Count(reply => reply.Command == "404") == 2 && heard.Count == 3));
        Assert.Equal("one  PRIVMSG #club7 :two", heard[2].Text);

        play.Server.Chat.Notify("club7", IrcJsonMessage.CreateNoticeMessage(IrcNoticeType.Join, "Tomo", DateTime.Now.Ticks));
        Assert.True(world.Until(() => heard.Count == 4));
        Assert.Equal((IrcNoticeType.Join, "Tomo", ClanSocialGrade.None), IrcJsonMessage.ParseNotice(heard[3].Text));

        using var late = new Friend(play.Server.Chat.Invite(3, "club7"), 3, "Kaya", "club7");
        late.Room!.Say("!!1");
        Assert.True(world.Until(() => late.Heard.Count == 4));
        Assert.Equal("HISTORYCOUNT 3", late.Heard.First().Text);

        play.Server.Chat.Kick("club7", 2, "quiet");
        world.Frames(5);
        Assert.Equal(IrcState.Registered, Manager.IrcState);
        play.Server.Chat.Kick("club7", 1, "quiet");
        Assert.True(world.Until(() => Manager.IrcState == IrcState.Kicked));
        Assert.True(Manager.DisconnectIrc());
    }

    [Fact]
    public async Task Nobody_enters_as_another_or_uninvited()
    {
        using var world = new World();
        await using var play = new Play(world);
        using (var thief = new Friend(play.Server.Chat.Invite(2, "club7"), 1, "Mina", "club7"))
            Assert.True(thief.IsRefused && thief.Room == null);
        using var stranger = new Friend(play.Server.Chat.Invite(2, "club7"), 2, "Ren", "club8");
        Assert.True(world.Until(() => stranger.Replies.Any(reply => reply.Command == "473")));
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
        if (!hangs) listener.Stop();
        var states = new List<IrcState>();
        MessagingSystem.Instance.AttachListener<IrcStateChangedMessage>(message =>
        {
            states.Add(((IrcStateChangedMessage)message).IrcState);
            return true;
        });
        Assert.Equal(IrcState.Disconnected, Enter(play, new() { HostAddress = "127.0.0.1", Port = port, Password = "p" }, "Mina", 60));
        world.Frames(2);
        Assert.Equal([IrcState.Initialized, .. hangs ? [IrcState.Connected] : Array.Empty<IrcState>(), IrcState.ConnectFailed, IrcState.Disconnected], states);
        Assert.True(Manager.SendChat("nobody hears"));
    }
}
