namespace Zorv.LocalServer;

/// <summary>How long the player has played since the running campaign of play-time rewards began.</summary>
public sealed class PlayTimeBook
{
    public long Campaign { get; set; }

    public double Seconds { get; set; }
}

/// <summary>
/// Counts play-time from call to call of one login. A silence that is too long for a battle or a story means that the player was away.
/// </summary>
internal sealed class PlayTime
{
    private const double Step = 60;

    private static readonly TimeSpan longestSilence = TimeSpan.FromMinutes(15);

    private readonly Dictionary<long, (string Token, DateTime Last, double Pending)> players = [];

    /// <summary>After each call that was settled. The book is written once a minute.</summary>
    public void Count(ServerCall call)
    {
        if (call.Session is not { Account: not 0 } session)
            return;
        var (_, _, pending) = players.GetValueOrDefault(session.Account);
        pending += SinceLast(call);
        if (pending >= Step)
        {
            Change(call).Seconds += pending;
            pending = 0;
        }
        players[session.Account] = (session.Token, call.Now, pending);
    }

    public int Seconds(ServerCall call)
    {
        var book = call.Read(Books.PlayTime);
        var (_, _, pending) = players.GetValueOrDefault(call.Account);
        var earlier = book.Campaign == Running(call)?.UniqueId ? book.Seconds : 0;
        return (int)(earlier + pending + SinceLast(call));
    }

    private double SinceLast(ServerCall call)
    {
        var (token, last, _) = players.GetValueOrDefault(call.Account);
        var began = Running(call)?.StartDate ?? last;
        var silence = call.Now - (last > began ? last : began);
        return token == call.Session?.Token && silence > TimeSpan.Zero && call.Now - last <= longestSilence ? silence.TotalSeconds : 0;
    }

    private static CumulativeTimeRewardInfo? Running(ServerCall call) => CumulativeTimeRewardService.FindActiveEvent(call.Now);

    private static PlayTimeBook Change(ServerCall call)
    {
        var book = call.Change(Books.PlayTime);
        var campaign = Running(call)?.UniqueId ?? 0;
        if (book.Campaign == campaign)
            return book;
        book.Campaign = campaign;
        book.Seconds = 0;
        return book;
    }
}
