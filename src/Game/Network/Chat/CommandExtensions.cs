/*
 * Builds the text line of each IRC command and hands it to the connection's Send. As extension
 * methods they read like the client's own: IrcClient registers, answers pings and quits with them,
 * and Channel joins, parts, invites and speaks. None of them waits for an answer, which comes
 * later through the client's listener. Arguments are put in as they are, and a null leaves its
 * place empty.
 */
namespace Zorv.Network;

/// <summary>The commands of a chat client, a line each.</summary>
public static class CommandExtensions
{
    /// <summary>
    /// A missing list gives empty text. "#a" and "#b" give "#a,#b", the form in which IRC takes
    /// several names as one parameter.
    /// </summary>
    private static string Joined(IEnumerable<string>? names, char between = ',') => string.Join(between, names ?? []);

    /// <summary>
    /// Brings its own space and colon, so that nothing is left over without a comment: "KICK #a
    /// bob", but "KICK #a bob :too loud".
    /// </summary>
    private static string Comment(string? comment) => string.IsNullOrEmpty(comment) ? "" : " :" + comment;

    /// <summary>
    /// IRC wants the password before NICK and USER, the order that IrcClient.Register keeps.
    /// </summary>
    public static void Pass(this TcpConnection client, string? password) => client.Send($"PASS {password}");

    public static void Nick(this TcpConnection client, string? nickname) => client.Send($"NICK {nickname}");

    /// <summary>
    /// The star fills a parameter that IRC leaves unused, and the colon lets the real name hold
    /// spaces.
    /// </summary>
    public static void User(this TcpConnection client, string? user, int mode, string? realname) =>
        client.Send($"USER {user} {(IrcUserMode)mode} * :{realname}");

    /// <summary>
    /// Operator rights come from this command; Kill, Rehash, Die and Restart are refused without
    /// them.
    /// </summary>
    public static void Oper(this TcpConnection client, string? name, string? password) => client.Send($"OPER {name} {password}");

    public static void Mode(this TcpConnection client, string? nickname, string? mode) => client.Send($"MODE {nickname} {mode}");

    /// <summary>
    /// The colon marks the last parameter, which may hold spaces; without it the server would take
    /// "see you" for two.
    /// </summary>
    public static void Quit(this TcpConnection client, string? message) => client.Send($"QUIT :{message}");

    public static void SQuit(this TcpConnection client, string? server, string? comment) => client.Send($"SQUIT {server} :{comment}");

    public static void Join(this TcpConnection client, string? channelName, string? key) => client.Send($"JOIN {channelName} {key}");

    /// <summary>
    /// Keys belong to channels by their place: "#a", "#b" with the one key "x" give "JOIN #a,#b x",
    /// where "x" opens "#a".
    /// </summary>
    public static void JoinAll(this TcpConnection client, IEnumerable<string> channels, IEnumerable<string>? keys) =>
        client.Send($"JOIN {Joined(channels)} {Joined(keys)}");

    public static void Part(this TcpConnection client, string? name, string? message) => client.Send($"PART {name} {message}");

    public static void Part(this TcpConnection client, IEnumerable<string> names, string? message) =>
        client.Send($"PART {Joined(names)} {message}");

    /// <summary>
    /// Asks for the topic; the overload with a text sets it.
    /// </summary>
    public static void Topic(this TcpConnection client, string? name) => client.Send($"TOPIC {name}");

    /// <summary>
    /// The colon is sent even without a text, and "TOPIC #a :" takes the topic away.
    /// </summary>
    public static void Topic(this TcpConnection client, string? channel, string? topic) => client.Send($"TOPIC {channel} :{topic}");

    public static void Names(this TcpConnection client, string? channel) => client.Send($"NAMES {channel}");

    public static void Names(this TcpConnection client, IEnumerable<string> channels) => client.Send($"NAMES {Joined(channels)}");

    /// <summary>
    /// Without a channel the server lists the names of all channels that it lets this user see.
    /// </summary>
    public static void Names(this TcpConnection client) => client.Send("NAMES");

    /// <summary>
    /// Null or an empty list asks for all channels.
    /// </summary>
    public static void List(this TcpConnection client, IEnumerable<string>? channels) => client.Send($"LIST {Joined(channels)}");

    public static void Invite(this TcpConnection client, string? nickname, string? channel) => client.Send($"INVITE {nickname} {channel}");

    public static void Kick(this TcpConnection client, string? channel, string? user, string? comment) =>
        client.Send($"KICK {channel} {user}{Comment(comment)}");

    /// <summary>
    /// IRC takes either one channel with several users, or as many channels as users, paired by
    /// their place.
    /// </summary>
    public static void Kick(this TcpConnection client, IEnumerable<string> channels, IEnumerable<string> users, string? comment) =>
        client.Send($"KICK {Joined(channels)} {Joined(users)}{Comment(comment)}");

    /// <summary>
    /// The target is a nick, or a channel with its "#", as Channel.Say passes it.
    /// </summary>
    public static void PrivMsg(this TcpConnection client, string? msgTarget, string? message) =>
        client.Send($"PRIVMSG {msgTarget} :{message}");

    public static void Notice(this TcpConnection client, string? msgTarget, string? text) => client.Send($"NOTICE {msgTarget} {text}");

    public static void LUsers(this TcpConnection client, string? mask, string? target) => client.Send($"LUSERS {mask} {target}");

    public static void Version(this TcpConnection client, string? target) => client.Send($"VERSION {target}");

    public static void Stats(this TcpConnection client, string? query, string? target) => client.Send($"STATS {query} {target}");

    public static void Links(this TcpConnection client, string? server, string? mask) => client.Send($"LINKS {server} {mask}");

    public static void Time(this TcpConnection client, string? target) => client.Send($"TIME {target}");

    /// <summary>
    /// Asks the server to link to another server. The connection's own Connect, which takes no
    /// arguments, is what opens the socket.
    /// </summary>
    public static void Connect(this TcpConnection client, string? target, string? port, string? remote) =>
        client.Send($"CONNECT {target} {port} {remote}");

    public static void Trace(this TcpConnection client, string? target) => client.Send($"TRACE {target}");

    public static void Admin(this TcpConnection client, string? target) => client.Send($"ADMIN {target}");

    public static void Info(this TcpConnection client, string? target) => client.Send($"INFO {target}");

    public static void ServList(this TcpConnection client, string? mask, string? type) => client.Send($"SERVLIST {mask} {type}");

    public static void SQuery(this TcpConnection client, string? servicename, string? text) => client.Send($"SQUERY {servicename} :{text}");

    public static void Who(this TcpConnection client, string? mask) => client.Send($"WHO {mask}");

    /// <summary>
    /// Wraps the one mask in a list, so that the line is built in one place.
    /// </summary>
    public static void WhoIs(this TcpConnection client, string mask, string? target) => client.WhoIs([mask], target);

    /// <summary>
    /// The target server goes before the masks in the line, though it comes last in the parameters.
    /// </summary>
    public static void WhoIs(this TcpConnection client, IEnumerable<string> masks, string? target) =>
        client.Send($"WHOIS {target} {Joined(masks)}");

    public static void WhoWas(this TcpConnection client, string nickname, int count, string? target) =>
        client.WhoWas([nickname], count, target);

    /// <summary>
    /// A count of zero or less asks for all entries that the server remembers.
    /// </summary>
    public static void WhoWas(this TcpConnection client, IEnumerable<string> nicknames, int count, string? target) =>
        client.Send($"WHOWAS {Joined(nicknames)} {count} {target}");

    public static void Kill(this TcpConnection client, string? nickname, string? comment) => client.Send($"KILL {nickname} {comment}");

    public static void Ping(this TcpConnection client, string? server1, string? server2) => client.Send($"PING {server1} {server2}");

    /// <summary>
    /// Must repeat what the server's PING carried, or the server may take the client for dead and
    /// drop it.
    /// </summary>
    public static void Pong(this TcpConnection client, string? server, string? server2) => client.Send($"PONG {server} {server2}");

    public static void Away(this TcpConnection client, string? text) => client.Send($"AWAY :{text}");

    public static void Rehash(this TcpConnection client) => client.Send("REHASH");

    public static void Die(this TcpConnection client) => client.Send("DIE");

    public static void Restart(this TcpConnection client) => client.Send("RESTART");

    public static void Summon(this TcpConnection client, string? user, string? target, string? channel) =>
        client.Send($"SUMMON {user} {target} {channel}");

    /// <summary>
    /// The command sent is USERS, which asks who is logged on at a server.
    /// </summary>
    public static void Target(this TcpConnection client, string? target) => client.Send($"USERS {target}");

    public static void WallOps(this TcpConnection client, string? text) => client.Send($"WALLOPS {text}");

    /// <summary>
    /// Separated by spaces, unlike the other lists: "USERHOST ann bob". IRC takes at most five
    /// nicknames here.
    /// </summary>
    public static void UserHost(this TcpConnection client, params IEnumerable<string> nicknames) =>
        client.Send($"USERHOST {Joined(nicknames, ' ')}");

    /// <summary>
    /// Also separated by spaces; the server answers with those of the nicknames that are online.
    /// </summary>
    public static void Ison(this TcpConnection client, params IEnumerable<string> nicknames) =>
        client.Send($"ISON {Joined(nicknames, ' ')}");
}
