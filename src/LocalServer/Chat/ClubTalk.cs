using System.IO.Hashing;

namespace Zorv.LocalServer;

/// <summary>A member of a club that lives on this server, as the chat shows her.</summary>
internal sealed record Voice(long Account, string Name, long Character, Language Language);

/// <summary>
/// What the neighbours say in their clubs. One or two answer a player, somebody speaks every few minutes while she listens, and what was
/// said in her absence follows from club and day.
/// </summary>
internal sealed class ClubTalk(ChatServer chat, Func<DateTime> clock) : IDisposable
{
    private const int LinesADay = 8, DaysToldOf = 3;

    private sealed record Line(string Occasion, string Korean, string Japanese)
    {
        public string In(Language language) => language == Language.Jp ? Japanese : Korean;
    }

    private static readonly Line[] lines = Read();

    private readonly Lock gate = new();
    private readonly Dictionary<string, List<Voice>> voices = [];
    private readonly List<(DateTime Due, string Room, string Occasion)> waiting = [];
    private readonly Dictionary<string, DateTime> nextLine = [];
    private IDisposable? timer;

    private static Line[] Read()
    {
        using var text = new StreamReader(typeof(ClubTalk).Assembly.GetManifestResourceStream("ClubTalk.txt")!);
        return
        [
            .. text.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
                .Where(static line => !line.StartsWith('#')).Select(static line => line.Split(" | "))
                .Select(static cells => new Line(cells[0], cells[1], cells[2])),
        ];
    }

    /// <summary>A player opens the club: she finds what was said meanwhile, and from now on she is answered.</summary>
    public void Enter(string room, List<Voice> members, DateTime founded)
    {
        CatchUp(room, members, founded);
        if (members.Count == 0)
            return;
        lock (gate)
        {
            voices[room] = members;
            chat.Heard ??= Answer;
            timer ??= Beside.Repeat("The clubs' talk", TimeSpan.FromSeconds(1), Speak);
        }
    }

    public void Welcome(string room) => Wait(room, "New", 2);

    /// <summary>Before anything new is told: what was said since the last line.</summary>
    public void CatchUp(string room, List<Voice> members, DateTime founded)
    {
        if (members.Count == 0)
            return;
        var now = clock();
        var since = chat.LastLine(room) ?? founded;
        for (var day = now.Date.AddDays(1 - DaysToldOf); day <= now.Date; day = day.AddDays(1))
        {
            var luck = new Random((int)XxHash32.HashToUInt32(System.Text.Encoding.UTF8.GetBytes($"{room} {day:yyyyMMdd}")));
            var moments = Enumerable.Range(0, LinesADay).Select(_ => day.AddMinutes(luck.Next(7 * 60, 24 * 60))).Order().ToArray();
            var said = new HashSet<Line>();
            foreach (var at in moments)
            {
                var line = Pick(luck, luck.Next(2) == 0 ? "Any" : HourOf(at), said.Contains);
                var who = members[luck.Next(members.Count)];
                if (line == null)
                    continue;
                said.Add(line);
                if (at > since && at <= now)
                    Say(room, who, line, at);
            }
        }
    }

    private static string HourOf(DateTime at) => at.Hour switch { < 5 or >= 22 => "Night", < 11 => "Morning", < 17 => "Noon", _ => "Evening" };

    private static Line? Pick(Random luck, string occasion, Func<Line, bool> isSaid)
    {
        var open = lines.Where(line => line.Occasion == occasion && !isSaid(line)).ToArray();
        return open.Length == 0 ? null : open[luck.Next(open.Length)];
    }

    private void Say(string room, Voice who, Line line, DateTime at) =>
        chat.Say(room, who.Account, who.Name, who.Character, new IrcJsonMessage(line.In(who.Language)), at);

    /// <summary>The chat calls it while a player's line is told to the others.</summary>
    private void Answer(string room, string text) =>
        Wait(room, text.Contains('?') || text.Contains('？') ? "Reply" : "Answer", Random.Shared.Next(1, 3));

    private void Wait(string room, string occasion, int count)
    {
        lock (gate)
            for (var i = 0; i < count; i++)
                if (!waiting.Exists(line => line.Room == room && line.Occasion == occasion && count == 1))
                    waiting.Add((clock().AddSeconds(Random.Shared.Next(3, 21)), room, occasion));
    }

    private void Speak()
    {
        var now = clock();
        List<(string Room, string Occasion)> due;
        Dictionary<string, List<Voice>> members;
        lock (gate)
        {
            due = [.. waiting.Where(line => line.Due <= now).Select(static line => (line.Room, line.Occasion))];
            waiting.RemoveAll(line => line.Due <= now);
            foreach (var room in voices.Keys)
                if (!nextLine.TryGetValue(room, out var next) || next <= now)
                {
                    if (next != default)
                        due.Add((room, Random.Shared.Next(2) == 0 ? "Any" : HourOf(now)));
                    nextLine[room] = now.AddSeconds(Random.Shared.Next(100, 300));
                }
            members = new(voices);
        }
        foreach (var (room, occasion) in due)
            // A club that a player has founded may have its first neighbour before she has opened it again.
            if (chat.HasListeners(room) && members.TryGetValue(room, out var there))
            {
                var today = chat.SaidOn(room, now.Date);
                var who = there[Random.Shared.Next(there.Count)];
                if (Pick(Random.Shared, occasion, line => today.Contains(line.Korean) || today.Contains(line.Japanese)) is Line line)
                    Say(room, who, line, now);
            }
    }

    public void Dispose() => timer?.Dispose();
}
