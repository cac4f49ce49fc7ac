using System.Globalization;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>
/// What a student writes, as it is read. Below "[chat 10001]" each line is a message, in Korean and Japanese:
///   say | ... | ...            she writes; lines that follow each other come together
///   photo BG_Park              she sends a picture of a scene
///   reply | ... | ...          what the player may answer, one or two lines
///   after 1 | ... | ...        what she says to the first answer, "after 2" to the second
///   rank 3                     what follows comes when the bond has reached that rank
///   meet 1000101               a button under her last message leads to that meeting; what follows comes after it
/// Groups are numbered upwards, as the game needs them. A blank line begins a new group.
/// </summary>
internal sealed class ChatFile
{
    private const string Table = "AcademyMessanger";

    /// <summary>As many as a row of the messenger has bubbles and buttons.</summary>
    private const int MostTexts = 5, MostPictures = 2, MostReplies = 2;

    private readonly List<Group> groups = [];
    private readonly string file;
    private readonly long student;
    private long rank, meeting;

    private ChatFile(string file, long student)
    {
        this.file = file;
        this.student = student;
    }

    private sealed class Group(string condition)
    {
        public string Condition => condition;
        public long Rank { get; init; }

        /// <summary>That must have taken place before.</summary>
        public long Meeting { get; init; }

        /// <summary>That her last message asks for.</summary>
        public long Offer { get; set; }

        /// <summary>1 or 2 for what follows an answer.</summary>
        public int Answer { get; init; }
        public bool IsClosed { get; set; }
        public List<(int Line, string Type, string Kr, string Jp)> Messages { get; } = [];
    }

    public static void Read(string path, string shown, List<Row> rows)
    {
        ChatFile? chat = null;
        var number = 0;
        foreach (var raw in File.ReadLines(path))
        {
            number++;
            var line = raw.Trim();
            if (line.StartsWith('['))
            {
                chat?.Write(rows);
                chat = line.StartsWith("[chat ", StringComparison.Ordinal)
                    ? new(shown, long.Parse(line[6..^1], CultureInfo.InvariantCulture)) : null;
            }
            else if (chat != null && line == "")
            {
                chat.CloseLast();
            }
            else if (chat != null && line[0] != '#')
            {
                chat.Take(line, number);
            }
        }
        chat?.Write(rows);
    }

    private void CloseLast()
    {
        if (groups.Count > 0)
            groups[^1].IsClosed = true;
    }

    private void Take(string line, int number)
    {
        var parts = line.Split('|', StringSplitOptions.TrimEntries);
        var words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        switch (words[0])
        {
            case "rank":
                rank = Number();
                CloseLast();
                return;
            case "meet" when groups.Count > 0:
                groups[^1].Offer = meeting = Number();
                CloseLast();
                return;
            case "say":
                Add(Open("None", 0), "Text");
                return;
            case "photo":
                Open("None", 0).Messages.Add((number, "Image", words.ElementAtOrDefault(1) ?? throw Fault("a photo names its scene"), ""));
                return;
            case "reply":
                if (groups.Count == 0)
                    throw Fault("there is nothing to reply to");
                Add(Open("Answer", 0), "Text");
                return;
            case "after":
                Add(Open("Feedback", (int)Number()), "Text");
                return;
            default:
                throw Fault($"'{words[0]}' is none of say, photo, reply, after, rank and meet");
        }

        long Number() => words.Length > 1 && long.TryParse(words[1], NumberStyles.None, CultureInfo.InvariantCulture, out var value) ? value
            : throw Fault($"'{words[0]}' needs a number");

        void Add(Group group, string type)
        {
            if (parts.Length != 3)
                throw Fault("a text stands in Korean and Japanese, each after a '|'");
            group.Messages.Add((number, type, parts[1], parts[2]));
        }

        DescriptionException Fault(string told) => new($"{file}:{number}", told);
    }

    /// <summary>What waits for a bond or a meeting begins a group of its own.</summary>
    private Group Open(string condition, int answer)
    {
        var isWaiting = condition == "None" && (rank > 0 || meeting > 0);
        if (!isWaiting && groups.Count > 0 && groups[^1] is { IsClosed: false } last && last.Answer == answer
            && (last.Condition == condition || condition == "None" && last.Condition == "FavorRankUp"))
            return last;
        var group = new Group(condition == "None" && rank > 0 ? "FavorRankUp" : condition)
        {
            Answer = answer,
            Rank = condition == "None" ? rank : 0,
            Meeting = condition == "None" ? meeting : 0,
        };
        if (condition == "None")
        {
            rank = 0;
            meeting = 0;
        }
        groups.Add(group);
        return group;
    }

    private void Write(List<Row> rows)
    {
        for (var i = 0; i < groups.Count; i++)
        {
            var group = groups[i];
            var line = group.Messages[0].Line;
            var (texts, pictures) = (group.Messages.Count(static message => message.Type == "Text"),
                group.Messages.Count(static message => message.Type == "Image"));
            if (group.Condition == "Answer" ? texts > MostReplies : texts > MostTexts || pictures > MostPictures)
                throw new DescriptionException($"{file}:{line}", "a row of the messenger has no room for so many lines");
            if (group is { Condition: not "Answer", Answer: 0, Offer: 0 } && group.Messages[^1].Kr.EndsWith('?')
                && groups.ElementAtOrDefault(i + 1) is not { Condition: "Answer" })
                throw new DescriptionException($"{file}:{group.Messages[^1].Line}", "she asks something that can't be answered");
            for (var at = 0; at < group.Messages.Count; at++)
            {
                var message = group.Messages[at];
                var row = new Row(TableCatalog.Find(Table)!, file, message.Line)
                {
                    ["MessageGroupId"] = Id(i),
                    ["Id"] = $"{Id(i)}{at + 1:D2}",
                    ["CharacterId"] = $"{student}",
                    ["MessageCondition"] = group.Condition,
                    ["ConditionValue"] = $"{group.Rank}",
                    ["PreConditionFavorScheduleId"] = $"{group.Meeting}",
                    ["NextGroupId"] = Next(i, at) is int next && next < groups.Count ? Id(next) : "0",
                    ["MessageType"] = message.Type,
                };
                if (message.Type == "Image")
                    row["ImagePath"] = "UIs/03_Scenario/01_Background/" + message.Kr;
                else
                    row["MessageKR"] = message.Kr;
                row["MessageJP"] = message.Jp;
                if (at == group.Messages.Count - 1 && group.Offer > 0)
                    row["FavorScheduleId"] = $"{group.Offer}";
                if (group.Condition != "Answer")
                    row["FeedbackTimeMillisec"] = $"{Math.Clamp(message.Kr.Length * 45, 900, 2400)}";
                rows.Add(row);
            }
        }
    }

    private string Id(int index) => $"{student}{index + 1:D2}";

    /// <summary>Each answer leads to its own lines; what follows those is the same for both.</summary>
    private int Next(int index, int message)
    {
        var next = index + 1;
        if (groups[index].Condition == "Answer")
        {
            var own = groups.FindIndex(next, group => group.Answer == message + 1 || group.Answer == 0);
            return own < 0 ? groups.Count : own;
        }
        while (groups[index].Answer > 0 && next < groups.Count && groups[next].Answer > 0)
            next++;
        return next;
    }
}
