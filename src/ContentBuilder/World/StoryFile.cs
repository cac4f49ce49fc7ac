using Zorv.Data;
using Zorv.Presentation;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>
/// Scenes as they are read aloud. Below "[story 101001]" each line that speaks is a step:
///   Ren 02 | 한국어 | 日本語      a character with her face (her place is where she entered)
///   Ren 02 wave | ...           the same with her arms in one of the `poses` of her file, until her next face
///   na | ... | ...              the narrator;  "off Tomo | ... | ..." somebody unseen
/// What stands before it belongs to the same step: "bgm 3", "sound Page", "voice Ren_Greeting", "place | ... | ...", "enter Ren 3"
/// ("enter Ren 3 al" from the right), "leave Ren", "hide Ren", "go Ren 2", "look Ren 03", "do Ren jump", "feel Ren Heart",
/// "shape Ren sig", "mood Ren Shy" (a preset), "glow Ren Sparks" (an effect on her), "shake", "size 90" (of the letters), "wait 500",
/// "zoom 0 300 1800 2500" (middle, width, milliseconds; "lt", "lb", "rt" or "rb" after them for a corner), "fx Splash 0 0",
/// "hidemenu", "showmenu", "clearst".
/// "bg BG_Park", "effect Rain" and "picture ScenarioImage_01" stay until another one, or "off".
/// Steps of their own are "title 1 | ... | ...", "trailer 2 | ... | ..." (a look at the next episode), "fade BG_StreetNight" (with
/// "white", "cross" or "wipe" after it for another way), "words 0 200 64 | ... | ..." (with "left" or "right", "smooth" or "instant"
/// after it), "touch 0 0 400 400", "film Name", "pause 1000", "next", "ending | ... | ..." and "continued".
/// "choice 1 | ... | ..." offers an answer, "choice - | ..." one without lines of its own, "choice 1 alone | ..." hides the text
/// before it; "branch 1" tells to which answer the next steps belong, "branch 0" ends it. An answer's number is new in its story.
/// </summary>
internal sealed class StoryFile
{
    public const string Table = "ScenarioScriptMain1";
    private const string Off = "off";

    private readonly Dictionary<string, (string Place, string Face)> cast = [];
    private readonly Dictionary<string, int> answers = [];
    private readonly HashSet<string> branches = [];
    private readonly List<string> lines = [], texts = [];
    private readonly List<Row> rows;
    private readonly string file, group;
    private string background = "", effect = "", picture = "", branch = "0";
    private bool isQuestion;
    private Row? step;

    private StoryFile(List<Row> rows, string file, string group)
    {
        this.rows = rows;
        this.file = file;
        this.group = group;
    }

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
                story?.End();
                story = line.StartsWith("[story ", StringComparison.Ordinal) ? new(rows, shown, line[7..^1]) : null;
            }
            else if (story != null && line != "" && line[0] != '#')
            {
                story.Take(line, number);
            }
        }
        story?.End();
    }

    private void Take(string line, int number)
    {
        var parts = line.Split('|', StringSplitOptions.TrimEntries);
        var words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (line.Contains(';'))
            throw new DescriptionException($"{file}:{number}", "a semicolon would cut the line in two");
        // A question shows no other text, so it ends where its answers end.
        if (isQuestion && words[0] != "choice")
            Close();
        step ??= new Row(TableCatalog.Find(Table)!, file, number);
        switch (words[0])
        {
            case "bg": background = Word(1); break;
            case "effect": effect = Word(1); break;
            case "picture":
                picture = Word(1);
                if (picture != Off && !StoryPictures.Names.Contains(picture))
                    throw new DescriptionException($"{file}:{number}",
                        $"there is no picture '{picture}', but {string.Join(", ", StoryPictures.Names)}");
                break;
            case "bgm": step["BGMId"] = Word(1); break;
            case "sound": step["Sound"] = Word(1); break;
            case "voice": step["VoiceJp"] = Word(1); break;
            case "branch":
                branch = Word(1);
                branches.Add(branch);
                if (branch != "0" && !answers.ContainsKey(branch))
                    throw new DescriptionException($"{file}:{number}", $"no answer leads to branch {branch}");
                break;
            case "place": Say("#place;"); break;
            case "wait": lines.Add("#wait;" + Word(1)); break;
            case "shake": lines.Add("#bgshake"); break;
            case "zoom": lines.Add($"#zm{words.ElementAtOrDefault(5) ?? "c"};{(Word(4) == "0" ? "instant" : "move")};{Word(1)},{Word(2)};{Word(3)};{Word(4)}"); break;
            case "size": lines.Add("#fontsize;" + Word(1)); break;
            case "fx": lines.Add($"#fx;{Word(1)};{Word(2)};{Word(3)}"); break;
            case "hidemenu" or "showmenu" or "clearst": lines.Add("#" + words[0]); break;
            case "enter":
                cast[Word(1)] = (Word(2), "01");
                lines.Add($"{Word(2)};{Word(1)};01");
                lines.Add($"#{Word(2)};{words.ElementAtOrDefault(3) ?? "a"}");
                break;
            case "leave":
                Do(words.ElementAtOrDefault(2) ?? "d");
                cast.Remove(Word(1));
                break;
            case "go": Do("m" + Word(2)); break;
            case "do" or "shape": Do(Word(2)); break;
            case "feel": Do("em;" + Word(2)); break;
            case "mood": Do("preset;" + Word(2)); break;
            case "glow": Do("fx;" + Word(2)); break;
            case "hide":
                lines.Add($"#{Find(Word(1)).Place};hide");
                cast.Remove(Word(1));
                break;
            case "look":
                cast[Word(1)] = (Find(Word(1)).Place, Word(2));
                lines.Add($"{Find(Word(1)).Place};{Word(1)};{Word(2)}");
                break;
            case "title" or "trailer":
                // Its Japanese is cut at the semicolons of the whole step, so nothing may stand before it.
                if (texts.Count > 0)
                    throw new DescriptionException($"{file}:{number}", $"a text before '{words[0]}' would take its place");
                Say($"#{(words[0] == "title" ? "title" : "nextepisode")};{Word(1)};", Word(1) + ";");
                Close();
                break;
            case "touch":
                lines.Add($"#touch;{Word(1)};{Word(2)};{Word(3)};{Word(4)}");
                Close();
                break;
            case "film":
                lines.Add("#video;" + Word(1));
                Close();
                break;
            case "fade":
                background = Word(1);
                step["Transition"] = "Fade" + (words.Length > 2 ? char.ToUpperInvariant(Word(2)[0]) + Word(2)[1..] : "");
                cast.Clear();
                lines.Add("#all;hide");
                Close();
                break;
            case "pause":
                lines.Add("#wait;" + Word(1));
                Close();
                break;
            case "next":
                lines.Add("#next");
                Close();
                break;
            case "words":
                var side = words.Contains("left") ? "st" : words.Contains("right") ? "str" : "stm";
                Say($"#{side};[{Word(1)},{Word(2)}];{(words.Contains("smooth") ? "smooth" : words.Contains("instant") ? "instant" : "serial")};{Word(3)};");
                Close();
                break;
            case "ending":
                Say("#ending;");
                Close();
                break;
            case "continued":
                lines.Add("#continued");
                Close();
                break;
            case "choice":
                isQuestion = true;
                var answer = Word(1) == "-" ? "" : Word(1);
                if (answer != "" && !answers.TryAdd(answer, number))
                    throw new DescriptionException($"{file}:{number}",
                        $"answer {answer} was given before: its branch would lead to the wrong lines");
                var mark = words.Length > 2 && words[2] == "alone" ? "ns" : "s";
                Say($"[{mark}{answer}]", $"[{mark}{answer}]");
                break;
            case "na":
                Say("#na;;");
                Close();
                break;
            case "off":
                // A character that is named and doesn't speak stands in the shade, and all others with her. A step that names none would
                // leave the last speaker in the light.
                if (cast.Count > 0)
                    Name(cast.Keys.First());
                Say($"#na;{Word(1)};");
                Close();
                break;
            default:
                var face = words.Length > 1 ? words[1] : "01";
                if (words.Length > 2)
                    face = Posed(words[0], face, words[2]);
                cast[words[0]] = (Find(words[0]).Place, face);
                Say($"{Find(words[0]).Place};{words[0]};{face};");
                Close();
                break;
        }

        string Word(int index) =>
            index < words.Length ? words[index] : throw new DescriptionException($"{file}:{number}", $"'{words[0]}' lacks something");

        (string Place, string Face) Find(string who) =>
            cast.TryGetValue(who, out var found) ? found : throw new DescriptionException($"{file}:{number}", $"{who} has not entered");

        string Posed(string who, string plain, string pose)
        {
            var poses = Character.All.Value.FirstOrDefault(each => each.Id == who)?.Words("poses") ?? [];
            return poses.Contains(pose) ? PortraitClips.Posed(plain, pose)
                : throw new DescriptionException($"{file}:{number}", $"{who} has no pose '{pose}', but {string.Join(", ", poses)}");
        }

        // A command alone would name no character.
        void Do(string command)
        {
            Name(Word(1));
            lines.Add($"#{Find(Word(1)).Place};{command}");
        }

        void Name(string who)
        {
            var (place, face) = Find(who);
            var entry = $"{place};{who};{face}";
            if (!lines.Contains(entry))
                lines.Add(entry);
        }

        // What stands before the text may stand before it in both languages.
        void Say(string command, string translated = "")
        {
            if (parts.Length != 3)
                throw new DescriptionException($"{file}:{number}", "a text stands in Korean and Japanese, each after a '|'");
            lines.Add(command + parts[1]);
            texts.Add(translated + parts[2]);
        }
    }

    private void Close()
    {
        isQuestion = false;
        if (step == null || lines.Count == 0)
            return;
        step["GroupId"] = group;
        step["SelectionGroup"] = branch;
        if (background != "")
            step["BGName"] = background;
        if (effect is not ("" or Off))
            step["BGEffect"] = effect;
        if (picture is not ("" or Off))
            step["PopupFileName"] = picture;
        step["ScriptKr"] = string.Join('\n', lines);
        step["TextJp"] = string.Join('\n', texts);
        // As the game will read it.
        ScenarioScriptInfo.FillScriptInfoScript(1, 0, 0, "", 0, 0, 0, "", 0, $"{step["ScriptKr"]}", "", "",
            line => throw new DescriptionException(step.Place, $"'{line}' can't be read"));
        rows.Add(step);
        step = null;
        lines.Clear();
        texts.Clear();
    }

    /// <summary>What a step names and no table has: it would just not be seen.</summary>
    public static IEnumerable<string> Unknown(Row row, ScenarioData stories)
    {
        var step = ScenarioScriptInfo.FillScriptInfoScript(1, 0, 0, "", Key("Transition"), Key("BGEffect"), Key("BGName"), "", 0,
            $"{row.GetValueOrDefault("ScriptKr")}", "", "")!;
        if (step.BGName != 0 && !stories.TryGetBgNameExcel(step.BGName, out _))
            yield return "background";
        if (step.BGEffect != 0 && !stories.TryGetBgEffectExcel(step.BGEffect, out _))
            yield return "weather";
        if (step.Transition != 0 && !stories.HasTransition(step.Transition))
            yield return "fade";
        if (step.PosEffectInfo is ScenarioPositionEfffectInfo placed && !stories.HasEffectExcel(placed.EffectHash))
            yield return "effect";
        if (step.HashCharacterName != "" && !stories.HasScenarioCharacter(step.HashCharacterName))
            yield return $"speaker as {step.HashCharacterName}";
        foreach (var entry in step.ControlInfoTable.Values)
        {
            if (entry.SituationHashKey != 0 && !stories.HasSituationInfo(entry.SituationHashKey))
                yield return "mood";
            if (entry.EmotionHashKey != 0 && !stories.HasCharacterEmotionExcel(entry.EmotionHashKey))
                yield return "feeling";
            if (entry.EffectHashKey != 0 && !stories.HasEffectExcel(entry.EffectHashKey))
                yield return "glow";
        }

        uint Key(string field) => row.GetValueOrDefault(field) is uint key ? key : 0;
    }

    private void End()
    {
        Close();
        foreach (var (answer, number) in answers)
            if (!branches.Contains(answer))
                throw new DescriptionException($"{file}:{number}",
                    $"answer {answer} has no branch, so the story would end there; 'choice -' needs none");
    }
}
