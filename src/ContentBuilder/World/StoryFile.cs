using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>
/// Scenes as they are read aloud. Below "[story 101001]" each line that speaks is a step:
///   Ren 02 | 한국어 | 日本語      a character with her face (her place is where she entered)
///   na | ... | ...              the narrator
/// What stands before it belongs to the same step: "bg BG_Park", "bgm 3", "sound Page", "voice Ren_Greeting", "place | ... | ...",
/// "title 1 | ... | ...", "enter Ren 3", "leave Ren", "do Ren jump", "feel Ren Heart", "wait 500", "shake".
/// "choice 1 | ... | ..." offers an answer; "branch 1" tells to which answer the next steps belong, "branch 0" ends it.
/// </summary>
internal sealed class StoryFile
{
    private const string Table = "ScenarioScriptMain1";

    private readonly Dictionary<string, string> places = [];
    private readonly List<string> lines = [], texts = [];
    private readonly List<Row> rows;
    private readonly string file, group;
    private string background = "", branch = "0";
    private Row? step;

    private StoryFile(List<Row> rows, string file, string group) => (this.rows, this.file, this.group) = (rows, file, group);

    public static void Read(string path, string shown, List<Row> rows)
    {
        StoryFile? story = null;
        var number = 0;
        foreach (var raw in File.ReadLines(path))
        {
            number++;
            var line = raw.Trim();
            if (line.StartsWith('['))
            {
                story?.Close();
                story = line.StartsWith("[story ", StringComparison.Ordinal) ? new(rows, shown, line[7..^1]) : null;
            }
            else if (story != null && line != "" && line[0] != '#')
            {
                story.Take(line, number);
            }
        }
        story?.Close();
    }

    private void Take(string line, int number)
    {
        var parts = line.Split('|', StringSplitOptions.TrimEntries);
        var words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        string Word(int index) => index < words.Length ? words[index] : throw new DescriptionException($"{file}:{number}", $"'{words[0]}' lacks something");
        string Place(string who) => places.TryGetValue(who, out var place) ? place : throw new DescriptionException($"{file}:{number}", $"{who} has not entered");
        if (line.Contains(';'))
            throw new DescriptionException($"{file}:{number}", "a semicolon would cut the line in two");
        step ??= new Row(TableCatalog.Find(Table)!, file, number);
        switch (words[0])
        {
            case "bg": background = Word(1); break;
            case "bgm": step["BGMId"] = Word(1); break;
            case "sound": step["Sound"] = Word(1); break;
            case "voice": step["VoiceJp"] = Word(1); break;
            case "branch": branch = Word(1); break;
            case "place": Say("#place;", parts, number); break;
            case "title": Say("#title;", parts, number); break;
            case "wait": lines.Add("#wait;" + Word(1)); break;
            case "shake": lines.Add("#bgshake"); break;
            case "enter":
                places[Word(1)] = Word(2);
                lines.Add($"{Word(2)};{Word(1)};01");
                lines.Add($"#{Word(2)};a");
                break;
            case "leave": lines.Add($"#{Place(Word(1))};d"); places.Remove(Word(1)); break;
            case "do": lines.Add($"#{Place(Word(1))};{Word(2)}"); break;
            case "feel": lines.Add($"#{Place(Word(1))};em;{Word(2)}"); break;
            case "choice": Say($"[s{Word(1)}]", parts, number); break;
            case "na": Say("#na;", parts, number); Close(); break;
            default: Say($"{Place(words[0])};{words[0]};{(words.Length > 1 ? words[1] : "01")};", parts, number); Close(); break;
        }
    }

    private void Say(string command, string[] parts, int number)
    {
        if (parts.Length != 3)
            throw new DescriptionException($"{file}:{number}", "a text stands in Korean and Japanese, each after a '|'");
        lines.Add(command + parts[1]);
        // An answer's number stands in both languages.
        texts.Add((command.StartsWith('[') ? command : "") + parts[2]);
    }

    private void Close()
    {
        if (step == null || lines.Count == 0)
            return;
        step["GroupId"] = group;
        step["SelectionGroup"] = branch;
        if (background != "")
            step["BGName"] = background;
        step["ScriptKr"] = string.Join('\n', lines);
        step["TextJp"] = string.Join('\n', texts);
        rows.Add(step);
        step = null;
        lines.Clear();
        texts.Clear();
    }
}
