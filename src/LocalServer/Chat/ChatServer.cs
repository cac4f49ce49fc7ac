/*
 * Runs a small IRC-like server on the loopback address. Invite hands out a password; a client
 * shows it with PASS, names itself with NICK, is confirmed by USER and may then JOIN the invited
 * room. Accept starts one Serve for each connection it admits, whose lines go through Take, and
 * whatever a room is told goes through Tell, which also keeps the history and writes it to the
 * file. Invitations, rooms and their members are shared by all connections and guarded by one
 * lock.
 */
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Zorv.LocalServer;

/// <summary>
/// The clubs' chat: one room a club, into which the game server invites its members. Its last lines lie in a file of their own and outlive
/// the server.
/// </summary>
public sealed class ChatServer : IDisposable
{
    private const int HistoryKept = 200, HistoryTold = 30, MostConnections = 200, LongestText = 200;
    private const string Name = "chat.local";

    /// <summary>
    /// Port 0 lets the system choose a free port, which Invite reads back from the started
    /// listener.
    /// </summary>
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly CancellationTokenSource closing = new();
    /// <summary>
    /// The same thread may enter it again, which Kick relies on when it calls Forget, and Take when
    /// it calls Leave.
    /// </summary>
    private readonly Lock gate = new();
    private readonly Dictionary<string, Guest> invitations = [];
    private readonly Dictionary<string, Room> rooms = [];
    private readonly string? file;
    private readonly Func<DateTime> clock;

    /// <summary>
    /// Changed through Interlocked and not under the lock, since connections come and go outside
    /// it.
    /// </summary>
    private int connections;

    private sealed class Room
    {
        public readonly List<ChatMember> Members = [];
        public readonly List<string> History = [];
    }

    /// <summary>How others see a member: the game server says so, not the member.</summary>
    internal sealed record Guest(long Account, string Room, string Nickname, long Character);

    /// <summary>Without a file the lines are gone at the end.</summary>
    public ChatServer(string? file = null, Func<DateTime>? clock = null)
    {
        this.file = file;
        this.clock = clock ?? (static () => DateTime.Now);
        // Runs before the listener starts, so no other thread can touch the rooms yet and no lock
        // is needed.
        foreach (var (name, lines) in ChatFile.Read(file))
            RoomOf(name).History.AddRange(lines);
        listener.Start();
        _ = Accept();
    }

    /// <summary>What a member's client needs to enter the room, and no other. A new invitation ends the old one.</summary>
    public IrcServerConfig Invite(long account, string room, string nickname, long character)
    {
        var password = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        lock (gate)
        {
            // An account holds one invitation at a time. The password isn't used up by PASS, so a
            // client can connect again with it until it is replaced or forgotten.
            foreach (var old in invitations.Where(pair => pair.Value.Account == account).Select(pair => pair.Key).ToList())
                invitations.Remove(old);
            invitations[password] = new(account, "#" + room, nickname, character);
        }
        return new() { HostAddress = IPAddress.Loopback.ToString(), Port = ((IPEndPoint)listener.LocalEndpoint).Port, Password = password };
    }

    /// <summary>News of the club, which only the server tells.</summary>
    public void Notify(string room, IrcJsonMessage notice)
    {
        // The notice is sent as given, so the caller must have set its SendTicks: LastLine and
        // SaidOn read the time from there.
        lock (gate)
            Tell(RoomOf("#" + room), null, $":{Name} PRIVMSG #{room} :{JsonService.SerializePlainObject(notice)}", keep: true);
    }

    /// <summary>A neighbour that lives on this server. `at` may be past: the line was said while no player listened.</summary>
    internal void Say(string room, long account, string nickname, long character, IrcJsonMessage body, DateTime at)
    {
        lock (gate)
            Tell(RoomOf("#" + room), null, Line(new(account, "#" + room, nickname, character), body, at), keep: true);
    }

    /// <summary>When the last line was said; null for a chat that is new.</summary>
    internal DateTime? LastLine(string room)
    {
        lock (gate)
            return RoomOf("#" + room).History is [.., var last] && Reply.Decode(last) is Reply line
                && IrcJsonMessage.Read(line.Trailing) is IrcJsonMessage body ? new DateTime(body.SendTicks) : null;
    }

    internal HashSet<string> SaidOn(string room, DateTime day)
    {
        // The day must be a date without a time of day, or nothing equals it. Lines whose body
        // can't be read are left out, and a body without text gives an empty string.
        lock (gate)
            return [.. RoomOf("#" + room).History.Select(static line => IrcJsonMessage.Read(Reply.Decode(line)!.Trailing))
                .OfType<IrcJsonMessage>().Where(body => new DateTime(body.SendTicks).Date == day).Select(static body => body.Text ?? "")];
    }

    internal bool HasListeners(string room)
    {
        lock (gate)
            return RoomOf("#" + room).Members.Count > 0;
    }

    /// <summary>Hears what players say, by room and account.</summary>
    internal Action<string, string>? Heard { get; set; }

    private static string Line(Guest from, IrcJsonMessage body, DateTime at)
    {
        // Name, character and time are overwritten, so whatever a client wrote into these fields
        // of its message never reaches the others.
        var line = body with { AccountNickname = from.Nickname, CharacterId = from.Character, SendTicks = at.Ticks };
        return $":clan_{from.Account} PRIVMSG {from.Room} :{JsonService.SerializePlainObject(line)}";
    }

    public void Kick(string room, long account, string reason)
    {
        lock (gate)
        {
            // Told before Forget, because afterwards the kicked member is no longer in the room
            // and would not hear it.
            Tell(RoomOf("#" + room), null, $":{Name} KICK #{room} clan_{account} :{OneLine(reason)}", keep: false);
            Forget(room, account);
        }
    }

    /// <summary>The player has left by herself, and needs no word of it.</summary>
    public void Forget(string room, long account)
    {
        lock (gate)
        {
            foreach (var old in invitations.Where(pair => pair.Value.Account == account).Select(pair => pair.Key).ToList())
                invitations.Remove(old);
            // Takes out every connection of the account but closes none. With the invitation gone
            // too, a later JOIN is refused.
            RoomOf("#" + room).Members.RemoveAll(member => member.Account == account);
        }
    }

    private async Task Accept()
    {
        while (!closing.IsCancellationRequested)
            try
            {
                var member = new ChatMember(await listener.AcceptTcpClientAsync(closing.Token));
                // Counted before the decision, because Drop counts down on both paths. The 201st
                // connection makes it 201, is dropped at once and leaves 200.
                if (Interlocked.Increment(ref connections) <= MostConnections)
                    _ = Serve(member);
                else
                    Drop(member);
            }
            catch (SocketException)
            {
                // Without free handles the next try fails as fast as this one.
                await Task.Delay(TimeSpan.FromSeconds(0.5), closing.Token).ContinueWith(static _ => { }, TaskScheduler.Default);
            }
            catch (Exception error) when (error is OperationCanceledException or ObjectDisposedException)
            {
            }
    }

    private async Task Serve(ChatMember member)
    {
        try
        {
            await member.Run(line => Take(member, line), closing.Token);
        }
        catch (Exception error) when (error is IOException or SocketException or OperationCanceledException or ObjectDisposedException)
        {
            // Gone without a word.
        }
        catch (Exception error)
        {
            Log.Error("A chat member", error);
        }
        finally
        {
            // Does nothing if the member has already left the room, so the others don't hear of it
            // twice.
            Leave(member, "");
            Drop(member);
        }
    }

    private void Drop(ChatMember member)
    {
        Interlocked.Decrement(ref connections);
        member.Dispose();
    }

    private void Take(ChatMember member, string line)
    {
        if (Reply.Decode(line) is not Reply command)
            return;
        var first = command.Params.Count > 0 ? command.Params[0] : "";
        // The order of the cases matters: the first that fits wins, and the guard on IsKnown
        // divides those open to strangers from those that need a member.
        lock (gate)
            switch (command.Command)
            {
                // A connection that once spoke as a member can't go on as another.
                case "PASS" or "NICK" or "USER" when member.IsKnown:
                    member.Send($":{Name} 462 {member.Nick} :You may not register again");
                    break;
                case "PASS":
                    // An unknown password gives null, which makes the account 0, so the USER that
                    // follows is refused.
                    member.Self = invitations.GetValueOrDefault(first);
                    break;
                case "NICK":
                    member.Nick = first;
                    break;
                // The nick has to match the invitation, such as clan_7 for account 7, as the
                // others are shown it when the member joins or leaves.
                case "USER" when member.Account != 0 && member.Nick == $"clan_{member.Account}":
                    member.IsKnown = true;
                    member.Send($":{Name} 001 {member.Nick} :Welcome");
                    break;
                case "USER":
                    member.Send($"ERROR :{Name} does not know you");
                    break;
                case "PING":
                    member.Send($":{Name} PONG {Name} :{first}{command.Trailing}");
                    break;
                case "PONG":
                    break;
                case "QUIT":
                    Leave(member, command.Trailing);
                    break;
                // Below this case Self is never null: IsKnown is set only with a valid account,
                // and from then on PASS can't change Self.
                case var _ when !member.IsKnown:
                    member.Send($":{Name} 451 * :You have not registered");
                    break;
                // Guest is a record and compared by its contents, so a newer invitation with the
                // same contents also lets this member in.
                case "JOIN" when first == member.Room && invitations.ContainsValue(member.Self!):
                    Join(member);
                    break;
                case "JOIN":
                    member.Send($":{Name} 473 {member.Nick} {first} :You were not invited");
                    break;
                case "PART":
                    Leave(member, command.Trailing);
                    break;
                case "PRIVMSG":
                    Hear(member, first, command.Trailing);
                    break;
                default:
                    member.Send($":{Name} 421 {member.Nick} {command.Command} :Unknown command");
                    break;
            }
    }

    private void Join(ChatMember member)
    {
        var room = RoomOf(member.Room!);
        if (room.Members.Contains(member))
            return;
        // Added first, so that the member hears its own JOIN and stands in the list of names.
        room.Members.Add(member);
        Tell(room, null, $":{member.Nick} JOIN :{member.Room}", keep: false);
        member.Send($":{Name} 353 {member.Nick} = {member.Room} :{string.Join(' ', room.Members.Select(static other => other.Nick))}\n"
            + $":{Name} 366 {member.Nick} {member.Room} :End of names");
        // No client asks for the first page.
        TellHistory(member, room, 0);
    }

    private void Hear(ChatMember member, string target, string text)
    {
        var room = RoomOf(member.Room!);
        var body = IrcJsonMessage.Read(text) ?? new IrcJsonMessage(text);
        // Checked before the request for history too, so only someone in the room can read its old
        // lines.
        if (target != member.Room || !room.Members.Contains(member) || !MayBeSaid(body))
        {
            member.Send($":{Name} 404 {member.Nick} {target} :Cannot send to channel");
        }
        else if (text.StartsWith("!!", StringComparison.Ordinal) && int.TryParse(text[2..], out var held))
        {
            // The number says how many of the newest lines the client already has: "!!30" asks for
            // those before the last 30.
            TellHistory(member, room, Math.Max(0, held));
        }
        else
        {
            // The sender gets no echo of its own line, though the history keeps it.
            Tell(room, member, Line(member.Self!, body, clock()), keep: true);
            // Called under the lock, so a slow handler holds up the whole chat. The room is passed
            // without its "#", as the public methods take it.
            Heard?.Invoke(target[1..], body.Text ?? "");
        }
    }

    /// <summary>Notices and the history's count come from the server alone.</summary>
    private static bool MayBeSaid(IrcJsonMessage body) =>
        body.MessageType is IrcMessageType.Chat or IrcMessageType.Sticker && (body.Text?.Length ?? 0) <= LongestText;

    /// <summary>In one piece, so that nothing said meanwhile comes between.</summary>
    private static void TellHistory(ChatMember member, Room room, int held)
    {
        var older = room.History.SkipLast(held).TakeLast(HistoryTold).ToList();
        member.Send(string.Join('\n', older.Prepend($":{Name} PRIVMSG {member.Room} :{IrcJsonMessage.HistoryCount} {older.Count}")));
    }

    /// <summary>
    /// The caller must hold the lock. Joins, kicks and departures are not kept, as LastLine and
    /// SaidOn expect messages in the history.
    /// </summary>
    private void Tell(Room room, ChatMember? except, string line, bool keep)
    {
        // A member that is too slow has its connection closed by Send but stays in the list until
        // its Serve ends, so the list doesn't change during this loop.
        foreach (var member in room.Members)
            if (member != except)
                member.Send(line);
        if (!keep)
            return;
        room.History.Add(line);
        if (room.History.Count > HistoryKept)
            room.History.RemoveAt(0);
        ChatFile.Write(file, rooms.ToDictionary(static pair => pair.Key, static pair => pair.Value.History));
    }

    private void Leave(ChatMember member, string message)
    {
        // Removed before the others are told, so the one who leaves doesn't hear its own QUIT.
        lock (gate)
            if (member.Room != null && RoomOf(member.Room) is var room && room.Members.Remove(member))
                Tell(room, null, $":{member.Nick} QUIT :{OneLine(message)}", keep: false);
    }

    /// <summary>
    /// Creates a missing room even when it is only asked about, so readers need the lock as well.
    /// </summary>
    private Room RoomOf(string name) => rooms.TryGetValue(name, out var room) ? room : rooms[name] = new Room();

    /// <summary>
    /// A line break inside a reason or a farewell would start a new line of the protocol.
    /// </summary>
    private static string OneLine(string text) => text.Replace('\r', ' ').Replace('\n', ' ');

    public void Dispose()
    {
        // Ends the accept loop and, through the same token, the reading of every member; it
        // doesn't wait for them to finish.
        closing.Cancel();
        listener.Dispose();
    }
}
