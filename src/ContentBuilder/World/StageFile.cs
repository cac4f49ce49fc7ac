using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Zorv.Core;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>
/// Where and against whom a battle is fought. A stage's file in content/world/battle/stages tells one encounter after the other:
///   at 16                     how far up the ground the enemies stand; the team comes to 10 metres before them
///   cover Barrier -1.5 7      something to hide behind, its place across and before the enemies' line (less is nearer to the team)
///   Visor -1 0                an enemy, its place across and behind the line
///   rivals                    instead of enemies, another team: it comes to 2 metres behind the line
///   shake Steps 1.5 0.08      the ground trembles when the encounter begins: its course (Blow, Steps, Quake), seconds, metres
///   say BossPhase             somebody tells something: a group of [Operator]
///   emoji Panic               what the encounter's enemies feel
///   scene Lanternking         a scene of content/assets/Timelines is played
///   phase                     the four above, when they stand below this line, wait for the second phase of an enemy
///   gifts Chest Telly Pailer   a hunt: one after the other comes with a gift and has to fall in time; with the last one the encounter is over
///   lesson 10 3 10003         after so many seconds, when the team has saved that much for skills, everything stands still: the tutorial speaks of that student
///   camera 2                  before the first encounter: the row of [Camera] that frames the stage, if it isn't the usual one
/// After the last encounter the battle is won. "grid Stage_Street 4 -12 56" in grids.txt gives half the width and both ends of a scene's ground;
/// "hole 0 30 2.6" below it closes a circle.
/// </summary>
public static class StageFile
{
    private const float Gap = 0.5f;
    private const float Approach = 10;
    private const int Clear = 4;
    private const int UsualCamera = 1;

    private static string Folder => Path.Combine(Sources.Content, "world", "battle");

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    private static JObject Of(string type, params (string, JToken)[] members)
    {
        var made = new JObject { ["$type"] = type + ", Tessaline" };
        foreach (var (name, value) in members)
            made[name] = value;
        return made;
    }

    private static JObject Plane(float x, float y) => new() { ["x"] = x, ["y"] = y };

    private static JObject Space(float x, float z) => new() { ["x"] = x, ["y"] = 0, ["z"] = z };

    private static JObject Event(JObject condition, params JObject[] commands) => new() { ["Conditions"] = new JArray(condition), ["Commands"] = new JArray(commands) };

    public static IEnumerable<(string Name, string Text)> Stages() =>
        Directory.EnumerateFiles(Path.Combine(Folder, "stages"), "*.txt").Order(StringComparer.Ordinal).Select(file => (Path.GetFileNameWithoutExtension(file), Stage(file)));

    private static string Stage(string file)
    {
        var encounters = new List<(float Line, JArray Covers, JArray Points, List<JObject> Begin, List<JObject> Turn)>();
        var lessons = new Dictionary<int, JObject>();
        var gifts = new Dictionary<int, (string Name, int Count)>();
        var rivals = new JArray();
        var obstacles = JArray.Parse(File.ReadAllText(Path.Combine(Folder, "tables", "ObstacleData.json"))).Select(obstacle => (string?)obstacle["UniqueName"]).ToHashSet();
        var (number, camera, isTurned) = (0, UsualCamera, false);
        foreach (var line in File.ReadLines(file))
        {
            number++;
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0][0] == '#')
                continue;
            try
            {
                if (words[0] == "at")
                {
                    encounters.Add((Number(words[1]), [], [], [], []));
                    isTurned = false;
                }
                else if (words[0] == "phase")
                {
                    isTurned = true;
                }
                else if (Told(words, encounters.Count) is { } told)
                {
                    (isTurned ? encounters[^1].Turn : encounters[^1].Begin).Add(told);
                }
                else if (words[0] == "gifts")
                {
                    gifts[encounters.Count] = (words[1], words.Length - 2);
                    foreach (var (i, who) in words.Skip(2).Index())
                        encounters[^1].Points.Add(Enemy(words[1] + i, who, i % 2 == 0 ? -1 : 1, encounters[^1].Line));
                }
                else if (words[0] == "camera")
                    camera = int.Parse(words[1], CultureInfo.InvariantCulture);
                else if (words[0] == "lesson")
                    lessons[encounters.Count] = Lesson(Number(words[1]), Number(words[2]), long.Parse(words[3], CultureInfo.InvariantCulture));
                else if (words[0] == "rivals")
                    for (var i = 0; i < 2; i++)
                        rivals.Add(Formation(i, encounters[^1].Line + (i == 0 ? 14 : 2), -1));
                else if (words[0] == "cover" && !obstacles.Contains($"Cover_{words[1]}"))
                    throw new DescriptionException($"{Path.GetFileName(file)}:{number}", $"tables/ObstacleData.json has no Cover_{words[1]}");
                else if (words[0] == "cover")
                    encounters[^1].Covers.Add(Cover(words[1], Number(words[2]), encounters[^1].Line - Number(words[3])));
                else if (!File.Exists(Path.Combine(Sources.Content, "characters", words[0] + ".txt")))
                    throw new DescriptionException($"{Path.GetFileName(file)}:{number}", $"there is no character {words[0]}");
                else
                    encounters[^1].Points.Add(Enemy($"spawn{encounters.Count}", words[0], Number(words[1]), encounters[^1].Line + Number(words[2])));
            }
            catch (Exception fault) when (fault is FormatException and not DescriptionException or IndexOutOfRangeException or ArgumentOutOfRangeException)
            {
                throw new DescriptionException($"{Path.GetFileName(file)}:{number}", $"'{line.Trim()}' can't be read");
            }
        }
        var places = rivals.Count == 0 ? new JObject[0] : [Of("Zorv.Logic.Battles.GroundCommandSpawnPlayer", ("IsEnemy", true))];
        var sections = new JArray();
        // Where the team gathers, and on to the last enemies: else they would stand at the picture's edge.
        var rail = new JArray(Rail(encounters[0].Line - Approach - 12));
        var formations = new JArray(Formation(0, encounters[0].Line - Approach - 12));
        for (var i = 1; i <= encounters.Count; i++)
        {
            var (line, covers, points, begin, turn) = encounters[i - 1];
            formations.Add(Formation(i, line - Approach));
            rail.Add(Rail(line - Approach));
            var next = i == encounters.Count ? Of("Zorv.Logic.Battles.GroundCommandEndBattle", ("BattleEndType", Clear))
                : Of("Zorv.Logic.Battles.GroundCommandStartSection", ("SectionID", i + 1));
            JObject[] events =
            [
                Event(Of("Zorv.Logic.Battles.GroundConditionSectionStarted"), [Of("Zorv.Logic.Battles.GroundCommandSpawnEntity", ("CommandID", $"spawn{i}")), .. begin]),
                Event(Of("Zorv.Logic.Battles.GroundConditionCharactersDead", ("ConditionID", $"dead{i}")), next),
                Event(Of("Zorv.Logic.Battles.GroundConditionCharacterPhaseChanged", ("ConditionID", $"dead{i}"), ("Phase", 1)), [.. turn]),
            ];
            sections.Add(new JObject
            {
                ["SectionID"] = i,
                ["Position"] = Space(0, line),
                ["Obstacles"] = covers,
                ["EnemySpawnPointGroupList"] = new JArray(new JObject { ["GroupName"] = $"Wave{i}", ["SpawnPoints"] = points }),
                ["Events"] = gifts.TryGetValue(i, out var hunt) ? Hunt(hunt.Name, hunt.Count, next) : new JArray(turn.Count > 0 ? events : events[..^1]),
            });
            if (lessons.TryGetValue(i, out var lesson))
                ((JArray)sections.Last!["Events"]!).Add(lesson);
        }
        rail.Add(Rail(encounters[^1].Line));
        return new JObject
        {
            ["Version"] = "1",
            ["Global"] = new JObject
            {
                ["Events"] = new JArray(Event(Of("Zorv.Logic.Battles.GroundConditionBattleStarted"),
                    [Of("GroundCommandLocateCamera", ("ID", camera), ("MaxCameraSpeed", 4f), ("ZoomSpeed", 2.5f), ("RailPoints", rail)), Of("Zorv.Logic.Battles.GroundCommandSpawnPlayer"), .. places, Of("Zorv.Logic.Battles.GroundCommandStartSection", ("SectionID", 1))])),
            },
            ["Sections"] = sections,
            ["Formations"] = formations,
            ["EnemyFormations"] = rivals,
        }.ToString(Formatting.Indented);
    }

    private static JObject Formation(int section, float z, int forward = 1) => new() { ["SectionIndex"] = section, ["Position"] = Plane(0, z), ["Forward"] = Plane(0, forward) };

    /// <summary>However many have fallen in time, it goes on.</summary>
    private static JArray Hunt(string name, int count, JObject next) => new(
        Event(Of("Zorv.Logic.Battles.GroundConditionSectionStarted"),
            Of("Zorv.Logic.Battles.GroundCommandFindGift", ("UniqueName", name), ("SpawnPointCommandIdList", new JArray(Enumerable.Range(0, count).Select(i => name + i))))),
        Event(Of("Zorv.Logic.Battles.GroundConditionEndFindGift", ("UniqueName", name), ("Compare", 1), ("ClearCount", 0)), next));

    /// <summary>What the hunts of each stage hold, so that nobody has to read the stages for it.</summary>
    public static string Modules(IEnumerable<(string Name, string Text)> stages) => new JObject(stages
        .Select(static stage => (stage.Name, Hunts: JObject.Parse(stage.Text).Descendants().OfType<JObject>().Where(static part => part["SpawnPointCommandIdList"] != null).ToArray()))
        .Where(static stage => stage.Hunts.Length > 0)
        .Select(static stage => new JProperty($"{XXHashService.CalculateHash(stage.Name)}", new JArray(stage.Hunts.Select(static hunt =>
            Of("Zorv.Data.FindGiftModuleData", ("UniqueId", hunt["UniqueName"]!), ("MaxCount", hunt["SpawnPointCommandIdList"]!.Count()))))))).ToString(Formatting.None);

    private static JObject Enemy(string call, string who, float x, float z) => Of("Zorv.Logic.BattleEntities.SpawnPoint",
        ("CommandIdList", new JArray(call)), ("SpawnConditionIdList", new JArray(call.Replace("spawn", "dead", StringComparison.Ordinal))), ("SpawnAIGroupId", "0"),
        ("Position", Plane(x, z)), ("Direction", Plane(0, -1)), ("SpawnData", new JObject { ["SpawnTemplateId"] = who }));

    /// <summary>The camera looks at their heads, which leaves room above them for what the screen tells.</summary>
    private static JObject Rail(float z) => new() { ["UseTableData"] = true, ["Position"] = new JObject { ["x"] = 0, ["y"] = 0.8f, ["z"] = z } };

    /// <summary>What a line shows or tells; none for all other lines.</summary>
    private static JObject? Told(string[] words, int encounter) => words[0] switch
    {
        "shake" => Shake(words[1], Number(words[2]), Number(words[3])),
        "say" => Of("Zorv.Logic.Battles.GroundCommandOperator", ("GroupId", words[1])),
        "emoji" => Of("Zorv.Logic.Battles.GroundCommandCharacterEmoji", ("CommandID", $"spawn{encounter}"), ("EmojiEvent", (int)Enum.Parse<EmojiEvent>(words[1]))),
        "scene" => Of("GroundCommandPlayTimeline", ("TimelinePath", "Timelines/" + words[1]), ("CanSkip", true), ("FadeOutInWhenEnd", true)),
        _ => null,
    };

    private static JObject Lesson(float seconds, float cost, long student) => new()
    {
        ["Conditions"] = new JArray(
            Of("GroundConditionWaitForSeconds", ("Milliseconds", (int)(seconds * 1000))), Of("Zorv.Logic.Battles.GroundConditionAllyCostCount", ("AllyCostCount", cost))),
        ["Commands"] = new JArray(Of("Zorv.Logic.Battles.GroundCommandTutorial", ("CharacterId", student))),
    };

    private static JObject Shake(string course, float seconds, float metres) => Of("GroundCommandCameraShake",
        ("Duration", seconds), ("Intensity", new JObject { ["x"] = metres, ["y"] = metres, ["z"] = 0 }), ("curvePath", "Shake/" + course));

    private static JObject Cover(string what, float x, float z) => new()
    {
        ["UniqueName"] = $"Cover_{what}",
        ["Position"] = Space(x, z),
        ["Forward"] = Space(0, 1),
        ["ActiveEnemyPointIndices"] = new JArray(0, 1),
        ["ActivePlayerPointIndices"] = new JArray(0, 1),
    };

    /// <summary>Row by row, so that a node's number is its place. The border can't be walked on: what lies outside maps to it.</summary>
    public static IEnumerable<(string Name, byte[] Grid)> Grids()
    {
        var grids = new List<(string Name, float Width, float From, float To, List<(float X, float Z, float Radius)> Holes)>();
        foreach (var words in File.ReadLines(Path.Combine(Folder, "grids.txt")).Select(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries)))
            if (words is ["grid", var name, var width, var from, var to])
                grids.Add((name, Number(width), Number(from), Number(to), []));
            else if (words is ["hole", var x, var z, var radius])
                grids[^1].Holes.Add((Number(x), Number(z), Number(radius)));
        foreach (var (name, width, from, to, holes) in grids)
        {
            var (columns, rows) = ((int)(2 * width / Gap) + 1, (int)((to - from) / Gap) + 1);
            var nodes = new List<Dictionary<string, object?>>();
            for (var y = 0; y < rows; y++)
                for (var x = 0; x < columns; x++)
                {
                    var (px, pz) = (-width + x * Gap, from + y * Gap);
                    var isClosed = x == 0 || y == 0 || x == columns - 1 || y == rows - 1 || holes.Exists(hole => MathF.Pow(px - hole.X, 2) + MathF.Pow(pz - hole.Z, 2) < hole.Radius * hole.Radius);
                    var type = isClosed ? "NotWalkAble" : "WalkAble";
                    nodes.Add(new() { ["X"] = x, ["Y"] = y, ["Position"] = new Dictionary<string, object?> { ["X"] = px, ["Y"] = 0f, ["Z"] = pz }, ["NodeType"] = type, ["OriginalNodeType"] = type });
                }
            var grid = new Dictionary<string, object?> { ["X"] = columns, ["Y"] = rows, ["StartX"] = -width, ["StartY"] = from, ["Gap"] = Gap, ["Nodes"] = nodes.ToArray(), ["Version"] = "1" };
            yield return (name, TableFile.Build(Tables.TableCatalog.All.First(known => known.Root.Name == "GroundGridFlat"), [grid]));
        }
    }
}
