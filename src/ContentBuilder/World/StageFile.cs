using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Zorv.Battles;
using Zorv.Core;
using Zorv.Tables;
using static Zorv.ContentBuilder.StageScript;

namespace Zorv.ContentBuilder;

/// <summary>
/// A battle's place and enemies. A stage's file in content/world/battle/stages tells one encounter after the other:
///   at 16                     how far up the ground the enemies stand; the team comes to 10 metres before them
///   cover Barrier -1.5 7      something to hide behind, its place across and before the enemies' line (less is nearer to the team);
///                             "cover Planter -1.5 5 30" turns it by so many degrees, and where one hides with it
///   Visor -1 0                an enemy, its place across and behind the line; "Ringer_43" is one with values of her own
///   wave FestivalGuests       the enemies below this line come when those above have fallen; with a group of [Operator], one tells of it
///   helpers                   the enemies below this line come again and again, and fall with the others
///   later Ropes               the enemies below this line come when the script says "come Ropes", and fall with the others
///   rivals                    instead of enemies, another team: it comes to 2 metres behind the line
///   gifts Chest Telly Pailer  a hunt: one after the other comes with a gift and has to fall in time; with the last one it is over
///   cheer Juno_Ex             somebody unseen uses this skill for the team
///   aid Lanternking_Ex Lanternking 20   the same for the enemies, with that one's strength at that level; without them it hardly hurts
///   lesson 10 3 10003         after so many seconds, when the team has saved that much for skills, everything stands still:
///                             the tutorial speaks of that student
///   camera 2                  the row of [Camera] that frames the stage, if it isn't the usual one
///   also 15 18                the stage once more, as Name_15 and Name_18: "Lanternking*" is Lanternking_15 there, and Lanternking_18
/// Its script is played line by line when the encounter begins; below "phase" when an enemy comes to his second phase, below "fallen" when
/// all have fallen, and once below each of these:
///   when after 12             so many seconds have passed
///   when Porter falls         none of that kind lives any more
///   when wave 1 ends          the encounter's first wave has fallen
///   when Porter at -2 12      one of them has come to this place, across and behind the line
///   when each Porter at 0 1   the same, again for each one that comes; with two at once the lines below run twice side by side, so no "wait"
///                             there
///   when Ringer stays at 0 2  one of them stands there when "watch 0 2" asks; if none does, the next to come
///   when Undertow below 70    he has so many hundredths of his strength left
///   when Undertow is Stunned  one of that kind has come into this state
///   when Crates breaks        a cover of that kind has fallen, by a shot or by the script
///   when drawn 2              "draw 3" has drawn this number
/// The lines of a script:
///   wait 1.5                  the lines below follow so many seconds later
///   come Ropes                those below "later Ropes" come
///   go Porter -2 12           all of that kind walk to this place, whatever else happens; they must have come, so wait for them
///   back                      the team leaves everything and runs back to where it gathered for this encounter
///   pass on                   the team walks on past enemies that it can't aim at, until "pass off"
///   watch 0 2                 looks there: see "when Ringer stays at 0 2"
///   status Groggy             the encounter's enemies are in this state, until "status Groggy off"; "status Groggy Porter" and "status
///                             Groggy off Porter" mean only those of a kind, as with the next two
///   immune Stunned            nothing brings them into this state, until "immune Stunned off"
///   idle on                   they do nothing at all, until "idle off"
///   choir 15 Sentry Public    all of a kind use this skill (Public, Ex) together, every 15 seconds, and wait for those that can't;
///                             later ones need a line of their own
///   break Crates              all covers of that kind fall
///   flood 0 5 2.6             no one can walk in this circle, across and behind the line, until "flood 0 5 2.6 off"
///   draw 3                    one of so many things happens: what stands below "when drawn 1", 2 or 3
///   say BossPhase             somebody tells something: a group of [Operator]
///   emoji Panic               what the encounter's enemies feel; "emoji Panic 5" so many times, "emoji Panic off" no longer
///   story 220001              the fight stands still for a story
///   scene Lanternking         a scene of content/assets/Timelines is played
///   banner Festival           a picture of content/assets/Timeline goes over the screen; meanwhile no skill is used
///   dark 1.5                  the picture goes out, and comes back so many seconds later
///   shake Steps 1.5 0.08      the ground shakes: its course (Blow, Steps, Quake), seconds, metres
///   tremble Quake 0.03        it goes on shaking, until "still"
///   camera 6                  another row of [Camera] frames the stage from now on; it comes up the way, or at once with "look back"
///   look 20                   the camera sees only the encounter's enemies, from so many metres, until "look back"
///   frame off                 the camera doesn't care whether it sees them, until "frame on"
///   bars off                  their life isn't shown, until "bars on"
///   hud off                   nothing lies over the field, until "hud on"; with "hud silent" nothing is heard either
///   cards off                 the cards can't be touched, until "cards on"
///   deck Oriel 12             from now on every card is this student's, of that level: she helps from afar
///   card Wen 0                this student's card lies ready in the hand's first place (0 to 2), if she is there
///   cost 10                   the team gets so much for skills
///   slow 0.4 1.5              everything is seen at this share of its speed, for so many seconds
///   clock off                 the time limit stands still, until "clock on"
///   fever Juno_Ex_Up          a sign burns at the cards' cost as long as somebody of the team has this effect
///   duel Mirae Lanternking 60000   both pull at one bar, which is hers when he has lost so much strength; with "Sentry_Ex 25" behind it
///                             he uses that skill once, when a quarter of the bar is left to him
///   prop 1 Rise               a piece of the scenery moves; "prop 1 Rise back" puts it where it was
///   announce Ropes            the boss's body shows what he is about to do (Models/Bosses)
///   rewards                   after the victory the rewards come at once
/// After the last encounter the battle is won. "grid Stage_Street 4 -12 56" in grids.txt gives half the width and both ends of a scene's
/// ground; "hole 0 30 2.6" below it closes a circle.
/// </summary>
public static class StageFile
{
    private const float Gap = 0.5f;
    private const float Approach = 10;
    private const int Clear = 4;
    private const int UsualCamera = 1;

    /// <summary>So near to a place, a fighter has come to it.</summary>
    private const float Arrival = 1;

    /// <summary>So many milliseconds after the last of them has fallen.</summary>
    private const int HelpersReturn = 6000;

    private static readonly Lazy<HashSet<string?>> obstacles = new(static () =>
        [.. JArray.Parse(File.ReadAllText(Path.Combine(Folder, "tables", "ObstacleData.json")))
            .Select(static obstacle => (string?)obstacle["UniqueName"])]);

    private static string Folder => Path.Combine(Sources.Content, "world", "battle");

    private static JObject Plane(float x, float y) => new() { ["x"] = x, ["y"] = y };

    private static JObject Space(float x, float z) => new() { ["x"] = x, ["y"] = 0, ["z"] = z };

    private static JObject Event(JObject condition, params JObject[] commands) =>
        new() { ["Conditions"] = new JArray(condition), ["Commands"] = new JArray(commands) };

    /// <summary>What has been read of one encounter.</summary>
    private sealed class Encounter(int number, float line)
    {
        private List<JObject>? current;

        public int Number { get; } = number;
        public float Line { get; } = line;
        public JArray Covers { get; } = [];
        public JArray Points { get; } = [];

        // The script: at its beginning, in an enemy's second phase, at its end.
        public List<JObject> Begin { get; } = [];
        public List<JObject> Turn { get; } = [];
        public List<JObject> End { get; } = [];

        /// <summary>What happens once, and what follows.</summary>
        public List<(JObject Condition, List<JObject> Commands)> Moments { get; } = [];
        public IEnumerable<JObject> Script => Begin.Concat(Turn).Concat(End).Concat(Moments.SelectMany(static moment => moment.Commands));

        /// <summary>Where the next line of the script goes.</summary>
        public List<JObject> Current { get => current ?? Begin; set => current = value; }

        /// <summary>The group that tells of each wave; the first has none.</summary>
        public List<string> Waves { get; } = [""];
        public bool HasHelpers { get; set; }

        /// <summary>The groups that come when the script says so, by the names under which they are called.</summary>
        public List<string> Later { get; } = [];

        /// <summary>What other lines have to stand there for, asked when all are read.</summary>
        public List<(Func<bool> IsMet, string Place, string Message)> Needs { get; } = [];

        /// <summary>The places at which "watch" asks, and those at which somebody is awaited.</summary>
        public HashSet<string> Watched { get; } = [];
        public HashSet<string> Awaited { get; } = [];
        public JObject? Lesson { get; set; }
        public (string Name, int Count)? Gifts { get; set; }

        /// <summary>By this name the script calls all enemies that have to fall.</summary>
        public string Enemies => $"spawn{Number}";

        public string Dead => $"dead{Number}";

        public string Helpers => $"helpers{Number}";

        public string AllWaves => $"wave{Number}";

        public string SpotOf(string x, string behind) =>
            string.Create(CultureInfo.InvariantCulture, $"spot{Number}_{StageScript.Number(x)}_{StageScript.Number(behind)}");

        public string WaveOf(int index) => index == 0 ? Enemies : $"{Enemies}_{index}";

        public int CountOf(string who) => Points.Count(point => (string?)point.SelectToken("SpawnData.SpawnTemplateId") == who);

        public string LaterOf(string name) => $"later{Number}_{name}";

        /// <summary>The group to which the next enemy belongs.</summary>
        public string Group => Later.Count > 0 ? Later[^1] : HasHelpers ? Helpers : WaveOf(Waves.Count - 1);

        /// <summary>Those that needn't be beaten.</summary>
        public List<string> Followers => [.. HasHelpers ? [Helpers] : Array.Empty<string>(), .. Later];
    }

    public static IEnumerable<(string Name, string Text)> Stages() =>
        Directory.EnumerateFiles(Path.Combine(Folder, "stages"), "*.txt").Order(StringComparer.Ordinal)
        .SelectMany(static file => Kin(file).Prepend("").Select(kin => (Path.GetFileNameWithoutExtension(file) + kin, Read(file, kin))));

    private static IEnumerable<string> Kin(string file) =>
        File.ReadLines(file).Where(static line => line.StartsWith("also ", StringComparison.Ordinal))
        .SelectMany(static line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries)[1..]).Select(static word => "_" + word);

    /// <summary>The stage as the battle reads it. Those whose names end with a star are of that kin.</summary>
    public static string Read(string file, string kin = "")
    {
        var encounters = new List<Encounter>();
        var rivals = new JArray();
        var (number, camera) = (0, UsualCamera);
        foreach (var line in File.ReadLines(file))
        {
            number++;
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0][0] == '#')
                continue;
            var place = $"{Path.GetFileName(file)}:{number}";
            try
            {
                if (words[0] == "at")
                    encounters.Add(new Encounter(encounters.Count + 1, Number(words[1])));
                else if (words[0] == "also" && encounters.Count == 0)
                    continue;
                else if (words[0] == "camera" && encounters.Count == 0)
                    camera = int.Parse(words[1], CultureInfo.InvariantCulture);
                else if (encounters.Count == 0)
                    throw new DescriptionException(place, "a stage begins with its first encounter, as in 'at 14'");
                else if (words[0] == "rivals")
                    for (var i = 0; i < 2; i++)
                        rivals.Add(Formation(i, encounters[^1].Line + (i == 0 ? 14 : 2), -1));
                else
                    Take(encounters[^1], words, place, kin);
            }
            catch (Exception fault) when (fault is FormatException and not DescriptionException or IndexOutOfRangeException)
            {
                throw new DescriptionException(place, $"'{line.Trim()}' can't be read");
            }
            catch (KeyNotFoundException fault)
            {
                throw new DescriptionException(place, fault.Message);
            }
        }
        foreach (var encounter in encounters)
            if (encounter.Needs.Find(static need => !need.IsMet()) is { Message: string message } missing)
                throw new DescriptionException(missing.Place, message);
        return Write(encounters, rivals, camera);
    }

    private static void Take(Encounter encounter, string[] words, string place, string kin)
    {
        switch (words[0])
        {
            case "phase":
                encounter.Current = encounter.Turn;
                break;
            case "fallen":
                encounter.Current = encounter.End;
                break;
            case "wave":
                encounter.Waves.Add(words.ElementAtOrDefault(1) ?? "");
                break;
            case "helpers":
                encounter.HasHelpers = true;
                break;
            case "later":
                encounter.Later.Add(encounter.LaterOf(words[1]));
                break;
            case "come":
                encounter.Needs.Add((() => encounter.Later.Contains(encounter.LaterOf(words[1])), place,
                    $"nobody stands below 'later {words[1]}'"));
                encounter.Current.Add(Reinforcements(encounter.LaterOf(words[1]), isRaid: place.StartsWith("Raid_", StringComparison.Ordinal)));
                break;
            case "when":
                encounter.Current = [];
                encounter.Moments.Add((When(encounter, [.. words[1..].Select(word => word.Replace("*", kin))], place), encounter.Current));
                break;
            case "watch":
                var watched = encounter.SpotOf(words[1], words[2]);
                encounter.Watched.Add(watched);
                encounter.Needs.Add((() => encounter.Awaited.Contains(watched), place,
                    $"nobody is awaited there: it needs 'when Ringer stays at {words[1]} {words[2]}'"));
                encounter.Current.Add(Logic("ActivateArea", ("AreaConditionIdToActivate", watched)));
                break;
            case "choir":
                // The first skill of its slot, and a number that no other encounter's choir has.
                var slot = (int)One<SkillSlot>(words[3] + "Skill01");
                var choir = 100 * encounter.Number + encounter.Script.Count();
                encounter.Current.Add(Logic("CreateSyncUseSkill", ("SyncUseSkillGroupId", choir),
                    ("CoolDownInMilliSeconds", (int)(Number(words[1]) * 1000))));
                encounter.Current.Add(Logic("SetSyncUseSkillGroup", ("SyncUseSkillGroupId", choir), ("SkillSlot", slot), ("IsAdd", true),
                    ("CommandID", Kind(words[2]).Replace("*", kin))));
                break;
            case "go":
                var goal = $"goal{encounter.Number}_{encounter.Points.Count}";
                encounter.Points.Add(Place(goal, Number(words[2]), encounter.Line + Number(words[3])));
                encounter.Current.Add(Logic("ForceMoveToGroundPoint", ("CommandID", words[1].Replace("*", kin)), ("PointCommandID", goal),
                    ("IsInterruptCurrentAction", true)));
                break;
            case "flood":
                encounter.Current.Add(Logic("ChangeGroundNodeType", ("ShapeType", (int)GroundConditionAreaBase.ShapeType.Circle),
                    ("Position", Space(Number(words[1]), encounter.Line + Number(words[2]))),
                    ("Circle", new JObject { ["Radius"] = Number(words[3]) }), ("GroundNodeTypeToChange", (int)GroundNodeType.NotWalkAble),
                    ("IsResetToOriginal", words.Length > 4)));
                break;
            case "gifts":
                encounter.Gifts = (words[1], words.Length - 2);
                foreach (var (i, who) in words.Skip(2).Index())
                    encounter.Points.Add(Enemy(encounter, words[1] + i, who, i % 2 == 0 ? -1 : 1, 0));
                break;
            case "cheer":
                var call = $"cheer{encounter.Number}_{encounter.Points.Count}";
                encounter.Points.Add(Place(call, 0, encounter.Line - Approach));
                encounter.Current.Add(Logic("UseSkill", ("CommandID", call), ("SkillGroupId", words[1]), ("SkillLevel", 1),
                    ("CharacterGroup", (int)GroupTag.Group01)));
                break;
            case "aid":
                var source = $"aid{encounter.Number}_{encounter.Points.Count}";
                // Between both sides, so that it reaches either.
                encounter.Points.Add(Place(source, 0, encounter.Line - Approach / 2, -1));
                var aid = Logic("UseSkill", ("CommandID", source), ("SkillGroupId", words[1]), ("SkillLevel", 1),
                    ("CharacterGroup", (int)GroupTag.Group02));
                if (words.Length > 2)
                {
                    aid["CreateCharacterStat"] = true;
                    aid["CharacterId"] = Id(words[2]);
                    aid["CharacterLevel"] = int.Parse(words[3], CultureInfo.InvariantCulture);
                    aid["CharacterGrade"] = 1;
                }
                encounter.Current.Add(aid);
                break;
            case "lesson":
                encounter.Lesson = Lesson(Number(words[1]), Number(words[2]), long.Parse(words[3], CultureInfo.InvariantCulture));
                break;
            case "cover" when !obstacles.Value.Contains($"Cover_{words[1]}"):
                throw new DescriptionException(place, $"tables/ObstacleData.json has no Cover_{words[1]}");
            case "cover":
                encounter.Covers.Add(Cover(words[1], Number(words[2]), encounter.Line - Number(words[3]),
                    words.Length > 4 ? Number(words[4]) : 0));
                break;
            default:
                if (StageScript.Read(words, encounter.Enemies, place, kin) is JObject command)
                    encounter.Current.Add(command);
                else if (!File.Exists(Path.Combine(Sources.Content, "characters", NameOf(words[0]) + ".txt")))
                    throw new DescriptionException(place, $"there is no character {words[0]}");
                else
                    encounter.Points.Add(Enemy(encounter, encounter.Group, words[0].Replace("*", kin), Number(words[1]), Number(words[2])));
                break;
        }
    }

    private static string Write(List<Encounter> encounters, JArray rivals, int camera)
    {
        var places = rivals.Count == 0 ? new JObject[0] : [Logic("SpawnPlayer", ("IsEnemy", true))];
        // Where the team gathers, and on to the last enemies: else they would stand at the picture's edge.
        var start = encounters[0].Line - Approach - 3;
        var rail = new JArray(Rail(start));
        var formations = new JArray(Formation(0, start));
        foreach (var encounter in encounters)
        {
            formations.Add(Formation(encounter.Number, encounter.Line - Approach));
            rail.Add(Rail(encounter.Line - Approach));
        }
        rail.Add(Rail(encounters[^1].Line));
        // Every camera goes the same way.
        var first = Camera(camera);
        var script = encounters.SelectMany(static encounter => encounter.Script);
        foreach (var command in script.Append(first).Where(command => JToken.DeepEquals(command["$type"], first["$type"])))
            command["RailPoints"] = rail.DeepClone();
        return new JObject
        {
            ["Version"] = "1",
            ["Global"] = new JObject
            {
                ["Events"] = new JArray(Event(Of("Zorv.Logic.Battles.GroundConditionBattleStarted"),
                    [first, Logic("SpawnPlayer"), .. places, Logic("StartSection", ("SectionID", 1))])),
            },
            ["Sections"] = new JArray(encounters.Select(encounter => Section(encounter, encounter.Number == encounters.Count))),
            ["Formations"] = formations,
            ["EnemyFormations"] = rivals,
        }.ToString(Formatting.Indented);
    }

    private static JObject Section(Encounter encounter, bool isLast) => new()
    {
        ["SectionID"] = encounter.Number,
        ["Position"] = Space(0, encounter.Line),
        ["Obstacles"] = encounter.Covers,
        ["EnemySpawnPointGroupList"] = new JArray(new JObject
        {
            ["GroupName"] = $"Wave{encounter.Number}",
            ["SpawnPoints"] = encounter.Points
        }),
        ["Events"] = new JArray(Events(encounter, isLast)),
    };

    private static IEnumerable<JObject> Events(Encounter encounter, bool isLast)
    {
        var next = isLast ? Logic("EndBattle", ("BattleEndType", Clear)) : Logic("StartSection", ("SectionID", encounter.Number + 1));
        yield return Event(Of("Zorv.Logic.Battles.GroundConditionSectionStarted"), [.. Arrivals(encounter), .. encounter.Begin]);
        // However many gifts have fallen in time, it goes on.
        var end = encounter.Gifts is { } gifts
            ? Of("Zorv.Logic.Battles.GroundConditionEndFindGift", ("UniqueName", gifts.Name), ("Compare", 1), ("ClearCount", 0))
            : Of("Zorv.Logic.Battles.GroundConditionCharactersDead", ("ConditionID", encounter.Dead));
        if (encounter.Waves.Count > 1)
            end["DeadCheck"] = (int)GroundConditionCharactersDead.DeadCheckType.All;
        var fled = encounter.Followers.Count > 0
            ? new[] { Logic("CharacterDie", ("CharacterCommandIdList", new JArray(encounter.Followers))) } : [];
        // Helpers may have come again meanwhile.
        yield return Event(end, [.. fled, .. encounter.End, .. encounter.HasHelpers && encounter.End.Count > 0 ? fled : [], next]);
        if (encounter.Turn.Count > 0)
            yield return Event(Of("Zorv.Logic.Battles.GroundConditionCharacterPhaseChanged", ("ConditionID", encounter.Dead), ("Phase", 1)),
                [.. encounter.Turn]);
        foreach (var (condition, commands) in encounter.Moments)
        {
            // Before all of them have come, none is missing.
            if (condition["SpawnTemplateIds"] is JArray who)
                condition["StartCharacterCountBeforeCheck"] = encounter.CountOf((string)who[0]!);
            yield return Event(condition, [.. commands]);
        }
        if (encounter.Lesson is JObject lesson)
            yield return lesson;
    }

    /// <summary>
    /// As a wave, they are counted among the enemies that are left when they come: most can stay away. It is never cleared, since they may
    /// come again. In a raid the screen counts waves instead.
    /// </summary>
    private static JObject Reinforcements(string call, bool isRaid) => isRaid ? Logic("SpawnEntity", ("CommandID", call))
        : Logic("Wave", ("UniqueId", call), ("Waves", new JArray(
            new JObject { ["SpawnPointCommandId"] = call, ["StartOperator"] = "", ["SpawnDelay"] = 100, ["EndCount"] = -1 })));

    private static JObject When(Encounter encounter, string[] words, string place) => words switch
    {
        ["after", var seconds] => Of("GroundConditionWaitForSeconds", ("Milliseconds", (int)(Number(seconds) * 1000))),
        [var who, "falls"] => Of("Zorv.Logic.Battles.GroundConditionAliveCharacterCountCheckBySpawnTemplateId",
            ("SpawnTemplateIds", new JArray(who)), ("AliveCharacterCount", 0), ("TriggerMaxCount", 1)),
        ["wave", var wave, "ends"] => WaveEnds(encounter, (int)Number(wave), place),
        ["each", var who, "at", var x, var behind] => Area("AreaAlwaysCheck", encounter, who, x, behind),
        [var who, "at", var x, var behind] => Area("Area", encounter, who, x, behind),
        [var who, "stays", "at", var x, var behind] => Stays(encounter, who, x, behind, place),
        [var who, "below", var hundredths] => Of("Zorv.Logic.Battles.GroundConditionCharacterHPChanged", ("ConditionID", who),
            ("TriggerRateUnder", (long)(Number(hundredths) * 100)), ("TriggerMaxCount", 1)),
        [var who, "is", var state] => Of("Zorv.Logic.Battles.GroundConditionStatusCheck", ("ConditionID", who),
            ("StatusToCheck", (int)One<HeroStatus>(state)), ("MaxTriggerCount", 1)),
        [var what, "breaks"] => Of("Zorv.Logic.Battles.GroundConditionObstacleDestroyed", ("ConditionID", what)),
        ["drawn", var number] => Of("Zorv.Logic.Battles.GroundConditionCheckRandomNumber", ("ConditionID", Lot(encounter.Enemies)),
            ("NumberToCheck", (int)Number(number) - 1), ("MaxTriggerCount", 1)),
        _ => throw new FormatException(),
    };

    private static JObject Area(string kind, Encounter encounter, string who, string x, string behind) =>
        Of("Zorv.Logic.Battles.GroundCondition" + kind,
            ("Target", (int)GroundConditionAreaBase.TargetType.EnemySpawnTemplateId), ("SpawnTemplateId", who),
            ("Shape", (int)GroundConditionAreaBase.ShapeType.Circle), ("Circle", new JObject { ["Radius"] = Arrival }),
            ("Position", Space(Number(x), encounter.Line + Number(behind))));

    /// <summary>Sleeps until "watch" wakes it.</summary>
    private static JObject Stays(Encounter encounter, string who, string x, string behind, string place)
    {
        var spot = encounter.SpotOf(x, behind);
        encounter.Awaited.Add(spot);
        encounter.Needs.Add((() => encounter.Watched.Contains(spot), place, $"nothing asks for it: it needs 'watch {x} {behind}'"));
        var area = Area("Area", encounter, who, x, behind);
        area["ConditionID"] = spot;
        area["InactivateWhenStart"] = true;
        return area;
    }

    private static JObject WaveEnds(Encounter encounter, int wave, string place)
    {
        encounter.Needs.Add((() => encounter.Waves.Count > 1 && wave >= 1 && wave <= encounter.Waves.Count, place,
            $"there is no wave {wave}: 'wave' stands above each but the first"));
        return Of("Zorv.Logic.Battles.GroundConditionEndWave", ("UniqueName", encounter.AllWaves), ("Step", wave));
    }

    private static IEnumerable<JObject> Arrivals(Encounter encounter)
    {
        if (encounter.Gifts is { } gifts)
            yield return Logic("FindGift", ("UniqueName", gifts.Name),
                ("SpawnPointCommandIdList", new JArray(Enumerable.Range(0, gifts.Count).Select(i => gifts.Name + i))));
        else if (encounter.Waves.Count > 1)
            yield return Logic("Wave", ("UniqueId", encounter.AllWaves),
                ("Waves", new JArray(encounter.Waves.Select((told, i) =>
                    new JObject { ["SpawnPointCommandId"] = encounter.WaveOf(i), ["StartOperator"] = told, ["SpawnDelay"] = 100 }))));
        else
            yield return Logic("SpawnEntity", ("CommandID", encounter.Enemies));
        if (encounter.HasHelpers)
            yield return Logic("WaveLoop", ("UniqueId", encounter.Helpers),
                ("Waves", new JArray(new JObject
                {
                    ["SpawnPointCommandId"] = encounter.Helpers,
                    ["WaveDelay"] = HelpersReturn,
                    ["SpawnDelay"] = 100
                })));
    }

    private static JObject Formation(int section, float z, int forward = 1) =>
        new() { ["SectionIndex"] = section, ["Position"] = Plane(0, z), ["Forward"] = Plane(0, forward) };

    /// <summary>What the hunts of each stage hold, so that the stages needn't be read for it.</summary>
    public static string Modules(IEnumerable<(string Name, string Text)> stages) => new JObject(stages
        .Select(static stage => (stage.Name, Hunts: JObject.Parse(stage.Text).Descendants().OfType<JObject>()
            .Where(static part => part["SpawnPointCommandIdList"] != null).ToArray()))
        .Where(static stage => stage.Hunts.Length > 0)
        .Select(static stage => new JProperty($"{XXHashService.CalculateHash(stage.Name)}", new JArray(stage.Hunts.Select(static hunt =>
            Of("Zorv.Data.FindGiftModuleData", ("UniqueId", hunt["UniqueName"]!),
                ("MaxCount", hunt["SpawnPointCommandIdList"]!.Count()))))))).ToString(Formatting.None);

    /// <summary>A place that is still empty.</summary>
    private static JObject Place(string call, float x, float z, int forward = 1) => Of("Zorv.Logic.BattleEntities.SkillUsePoint",
        ("CommandIdList", new JArray(call)), ("Position", Plane(x, z)), ("Direction", Plane(0, forward)));

    /// <summary>The script can also call an enemy by a name, as long as he lives.</summary>
    private static JObject Enemy(Encounter encounter, string call, string who, float x, float behind)
    {
        var counts = !encounter.Followers.Contains(call);
        return Of("Zorv.Logic.BattleEntities.SpawnPoint",
            ("CommandIdList", new JArray(call)), ("SpawnConditionIdList", counts ? new JArray(encounter.Dead, who) : new JArray(who)),
            ("SpawnCommandIdList", new JArray(counts ? encounter.Enemies : call, who)), ("SpawnAIGroupId", "0"),
            ("Position", Plane(x, encounter.Line + behind)), ("Direction", Plane(0, -1)),
            ("SpawnData", new JObject { ["SpawnTemplateId"] = who }));
    }

    /// <summary>The camera looks at their heads, which leaves room above them for what the screen tells.</summary>
    private static JObject Rail(float z) =>
        new() { ["UseTableData"] = true, ["Position"] = new JObject { ["x"] = 0, ["y"] = 0.8f, ["z"] = z } };

    private static JObject Lesson(float seconds, float cost, long student) => new()
    {
        ["Conditions"] = new JArray(
            Of("GroundConditionWaitForSeconds", ("Milliseconds", (int)(seconds * 1000))),
            Of("Zorv.Logic.Battles.GroundConditionAllyCostCount", ("AllyCostCount", cost))),
        ["Commands"] = new JArray(Logic("Tutorial", ("CharacterId", student))),
    };

    private static JObject Cover(string what, float x, float z, float turn) => new()
    {
        ["UniqueName"] = $"Cover_{what}",
        ["ConditionIdList"] = new JArray(what),
        ["CommandIdList"] = new JArray(what),
        ["Position"] = Space(x, z),
        ["Forward"] = turn == 0 ? Space(0, 1) : Space(MathF.Sin(turn * MathF.PI / 180), MathF.Cos(turn * MathF.PI / 180)),
        ["ActiveEnemyPointIndices"] = new JArray(0, 1),
        ["ActivePlayerPointIndices"] = new JArray(0, 1),
    };

    /// <summary>Row by row, so that a node's number is its place. The border can't be walked on: what lies outside maps to it.</summary>
    public static IEnumerable<(string Name, byte[] Grid)> Grids()
    {
        var grids = new List<(string Name, float Width, float From, float To, List<(float X, float Z, float Radius)> Holes)>();
        foreach (var words in File.ReadLines(Path.Combine(Folder, "grids.txt"))
            .Select(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries)))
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
                    var isClosed = x == 0 || y == 0 || x == columns - 1 || y == rows - 1
                        || holes.Exists(hole => MathF.Pow(px - hole.X, 2) + MathF.Pow(pz - hole.Z, 2) < hole.Radius * hole.Radius);
                    var type = isClosed ? "NotWalkAble" : "WalkAble";
                    nodes.Add(new()
                    {
                        ["X"] = x,
                        ["Y"] = y,
                        ["Position"] = new Dictionary<string, object?> { ["X"] = px, ["Y"] = 0f, ["Z"] = pz },
                        ["NodeType"] = type,
                        ["OriginalNodeType"] = type
                    });
                }
            var grid = new Dictionary<string, object?>
            {
                ["X"] = columns,
                ["Y"] = rows,
                ["StartX"] = -width,
                ["StartY"] = from,
                ["Gap"] = Gap,
                ["Nodes"] = nodes.ToArray(),
                ["Version"] = "1"
            };
            yield return (name, TableFile.Build(Tables.TableCatalog.All.First(known => known.Root.Name == "GroundGridFlat"), [grid]));
        }
    }
}
