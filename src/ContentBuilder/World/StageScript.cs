/*
 * Turns one line of a stage's script, already split into words, into the JSON of a battle command.
 * `Read` finds the maker for the first word in `lines`, lets it build a `JObject` through `Logic`
 * or `Scene`, and then fills in the stage's kin. The makers do little checking of their own: a
 * missing or malformed word makes them throw, and `Read` turns that into a `DescriptionException`
 * that names the place. `Told` works on finished commands instead and draws out the names of what
 * is said in them. Nothing here changes between calls, but some makers look into the content
 * folder, so the result depends on the files there.
 */
using System.Globalization;
using Newtonsoft.Json.Linq;
using Zorv.Battles;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>What a stage's lines show and tell, each by its first word. `StageFile` explains them.</summary>
internal static class StageScript
{
    /// <summary>
    /// Constants, so that they can stand in patterns: `IsOn` accepts just these two words, and
    /// `Whom` uses them to tell a switch at the end of a line from a character's name.
    /// </summary>
    private const string Off = "off", On = "on";

    /// <summary>A tremble's course lasts so many seconds, again and again.</summary>
    private const float Tremble = 1.2f;

    /// <summary>`Make` takes the line's words and the name by which the encounter's enemies are called.</summary>
    private sealed record Line(string Example, Func<string[], string, JObject> Make);

    /// <summary>
    /// Makers index `words` without looking at its length, with the keyword itself at 0, because
    /// `Read` answers a missing word with the entry's example. That example must therefore stay
    /// true to what the maker reads. Seconds in the script become whole milliseconds where the
    /// command wants them: "wait 1.5" gives 1500.
    /// </summary>
    private static readonly Dictionary<string, Line> lines = new()
    {
        ["wait"] = new("wait 1.5", static (words, _) => Logic("WaitSeconds", ("Milliseconds", (int)(Number(words[1]) * 1000)))),
        ["say"] = new("say BossPhase", static (words, _) => Logic("Operator", ("GroupId", words[1]))),
        ["status"] = new("status Groggy, status Groggy off or status Groggy Porter",
            static (words, enemies) => Logic("SetStatus", ("CommandID", Whom(words, enemies)),
                ("heroStatus", (int)One<HeroStatus>(words[1])), ("isAdd", !words.Contains(Off)))),
        ["immune"] = new("immune Stunned, immune Stunned off or immune Stunned Porter",
            static (words, enemies) => Logic("SetStatusImmune", ("CommandID", Whom(words, enemies)),
                ("heroStatus", (int)One<HeroStatus>("Immune" + words[1])), ("isAdd", !words.Contains(Off)))),
        ["idle"] = new("idle on, idle off or idle on Porter",
            static (words, enemies) => Logic("ForceIdle", ("CommandID", Whom(words, enemies)), ("IsForceIdleOn", IsOn(words[1])))),
        ["back"] = new("back", static (_, _) => Logic("ForceMoveToFormationBeacon", ("IsInterruptCurrentAction", true))),
        ["pass"] = new("pass on or pass off", static (words, _) => Logic("SkipUntargetableCheckInMove", ("Skip", IsOn(words[1])))),
        ["card"] = new("card Wen 0", static (words, _) => Logic("ChangeSkillCard", ("CharacterId", Id(words[1])),
            ("SkillCardIndex", int.Parse(words[2], CultureInfo.InvariantCulture)))),
        ["break"] = new("break Crates", static (words, _) => Logic("DestroyObstacle", ("CommandID", words[1]))),
        ["draw"] = new("draw 3", static (words, enemies) => Logic("CreateRandomNumber", ("EntityConditionId", Lot(enemies)),
            ("Range", int.Parse(words[1], CultureInfo.InvariantCulture)))),
        ["slow"] = new("slow 0.4 1.5", static (words, _) => Logic("SetTimeScale",
            ("TimeScale", Number(words[1])), ("DurationInMilliseconds", (int)(Number(words[2]) * 1000)))),
        ["clock"] = new("clock off or clock on", static (words, _) => Logic("BattleTimer", ("Stop", !IsOn(words[1])))),
        ["emoji"] = new("emoji Panic, emoji Panic 5 or emoji Panic off", Emoji),
        ["story"] = new("story 220001",
            static (words, _) => Scene("PlayScenario",
                ("ScenarioGroupIds", new JArray(long.Parse(words[1], CultureInfo.InvariantCulture))))),
        ["scene"] = new("scene Lanternking",
            static (words, _) => Scene("PlayTimeline", ("TimelinePath", "Timelines/" + Drawn("Timelines", words[1])), ("CanSkip", true),
                ("FadeOutInWhenEnd", true))),
        ["banner"] = new("banner Festival",
            static (words, _) => Scene("PlayTransition", ("resourceName", Drawn("Timeline", words[1])), ("IsUI", true))),
        ["dark"] = new("dark 1.5", static (words, _) => Scene("FadeOutIn", ("DelayBeforeFadeIn", Number(words[1])))),
        ["shake"] = new("shake Steps 1.5 0.08", static (words, _) => Shake(words[1], Number(words[2]), Number(words[3]), null)),
        ["tremble"] = new("tremble Quake 0.03",
            static (words, enemies) => Shake(words[1], Tremble, Number(words[2]), "tremble " + enemies)),
        ["still"] = new("still", static (_, enemies) => Scene("TurnOffCameraShake", ("TargetCommandId", "tremble " + enemies))),
        ["camera"] = new("camera 6", static (words, _) => Camera(int.Parse(words[1], CultureInfo.InvariantCulture))),
        ["look"] = new("look 20 or look back", Look),
        ["frame"] = new("frame off or frame on", static (words, enemies) => IsOn(words[1])
            ? Scene("AddToCameraTarget", ("EntityCommandIds", new JArray(enemies)))
            : Logic("RemoveFromCameraTarget", ("EntityCommandIds", new JArray(enemies)))),
        ["hud"] = new("hud off, hud silent or hud on", Hud),
        ["bars"] = new("bars off or bars on",
            static (words, enemies) => Scene("HideHPBar", ("CommandID", enemies), ("IsShow", IsOn(words[1])))),
        ["cards"] = new("cards off or cards on", static (words, _) => Logic("SetActiveSkillCardColider", ("Active", IsOn(words[1])))),
        ["deck"] = new("deck Oriel 12", static (words, _) => Logic("SetSkillDeck",
            ("CharacterId", Id(words[1])), ("CharacterLevel", int.Parse(words[2], CultureInfo.InvariantCulture)), ("CharacterGrade", 3),
            ("SkillGroupId", words[1] + "_Ex"), ("SkillLevel", 1))),
        ["prop"] = new("prop 1 Rise or prop 1 Rise back",
            static (words, _) => Logic(words.Length > 3 && words[3] == "back" ? "ResetPropAnimation" : "PlayPropAnimation",
            ("propKey", int.Parse(words[1], CultureInfo.InvariantCulture)), ("animationName", words[2]))),
        ["announce"] = new("announce Ropes",
            static (words, _) => Logic("PlayPropAnimation", ("propKey", Boss.PropKey), ("animationName", words[1]))),
        ["fever"] = new("fever Juno_Ex_Up", static (words, _) => Scene("ShowFeverUI",
            ("TargetSideId", (int)TargetSideId.Ally), ("CheckAlreadyAppliedLogicEffect", true),
            ("LogicEffectCheckList", new JArray(words[1])), ("ShowMaxCount", -1))),
        ["duel"] = new("duel Mirae Lanternking 40000 or duel Mirae Lanternking 40000 Lanternking_Ex 25", Duel),
        ["cost"] = new("cost 10", static (words, _) => Logic("AddSkillCost", ("cost", int.Parse(words[1], CultureInfo.InvariantCulture)))),
        ["rewards"] = new("rewards", static (_, _) => Scene("SkipBattleResult")),
    };

    /// <summary>The name of the number that an encounter draws.</summary>
    internal static string Lot(string enemies) => "lot " + enemies;

    /// <summary>Null for a line that is none of the script's.</summary>
    public static JObject? Read(string[] words, string enemies, string place, string kin)
    {
        // Stands outside the `try`, so `words` must hold at least one word. The lookup minds upper
        // and lower case, and an unknown word is no error here: the caller gets null and decides
        // what to make of the line.
        if (!lines.TryGetValue(words[0], out var line))
            return null;
        try
        {
            var made = line.Make(words, enemies);
            // Done after the maker, so that `Kind` can check the name while the star is still in
            // it. With the kin "_43", "Ringer*" becomes "Ringer_43"; a command without a
            // `CommandID` gives null and is left as it is.
            if ((string?)made["CommandID"] is string whom)
                made["CommandID"] = whom.Replace("*", kin);
            return made;
        }
        catch (Exception fault) when (fault is IndexOutOfRangeException or FormatException and not DescriptionException)
        {
            // A word too few comes as `IndexOutOfRangeException`, a bad number or switch as
            // `FormatException`. "wait x" is thus answered with "it goes wait 1.5". In the filter
            // `and` binds before `or`, so a `DescriptionException` passes through with its own
            // message.
            throw new DescriptionException(place, $"'{string.Join(' ', words)}' can't be read: it goes {line.Example}");
        }
        catch (KeyNotFoundException fault)
        {
            // Here the line has the right form but names something that doesn't exist. The message
            // already says what is missing, so only the place is added and not the example.
            throw new DescriptionException(place, fault.Message);
        }
    }

    /// <summary>What a command has somebody say, by its name in the tables.</summary>
    internal static IEnumerable<string> Told(GroundCommand command) => (command switch
    {
        GroundCommandOperator said => [said.GroupId],
        GroundCommandPlayScenario played => (played.ScenarioGroupIds ?? []).Select(static story => (string?)$"{story}"),
        GroundCommandWaves waves => waves.Waves.Select(static wave => wave.StartOperator),
        _ => [],
    }).OfType<string>().Where(static name => name != "");

    /// <summary>
    /// The invariant culture keeps the point as the decimal sign, whatever the settings of the
    /// machine that builds the content.
    /// </summary>
    internal static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    internal static JObject Of(string type, params (string, JToken)[] members)
    {
        // Json.NET reads "$type" as the type to create, written as type name, comma, assembly
        // name. It goes in first because by default the reader expects it before the other
        // members.
        var made = new JObject { ["$type"] = type + ", Tessaline" };
        // Setting by index means that a member named twice keeps its last value instead of
        // throwing, as `Add` would.
        foreach (var (name, value) in members)
            made[name] = value;
        return made;
    }

    /// <summary>A command of the battle's own.</summary>
    internal static JObject Logic(string command, params (string, JToken)[] members) =>
        Of("Zorv.Logic.Battles.GroundCommand" + command, members);

    /// <summary>A command that only sets the scene.</summary>
    internal static JObject Scene(string command, params (string, JToken)[] members) => Of("GroundCommand" + command, members);

    /// <summary>The caller adds the camera's way.</summary>
    internal static JObject Camera(int row) => Scene("LocateCamera", ("ID", row), ("MaxCameraSpeed", 4f), ("ZoomSpeed", 2.5f));

    /// <summary>
    /// A word other than the two throws `FormatException` on purpose, so that `Read` shows the
    /// example instead of taking a slip for "off".
    /// </summary>
    private static bool IsOn(string word) => word switch { On => true, Off => false, _ => throw new FormatException() };

    /// <summary>
    /// Case counts, so "groggy" doesn't match `Groggy`. The message lists the enum's own names; for
    /// an "immune" line these carry the "Immune" that its maker puts before the word.
    /// </summary>
    internal static T One<T>(string word) where T : struct, Enum =>
        Enum.TryParse<T>(word, out var known) ? known
        : throw new KeyNotFoundException($"there is no {word}; there are {string.Join(", ", Enum.GetNames<T>())}");

    /// <summary>All of a kind that stands last in the line, or else the encounter's enemies.</summary>
    private static string Whom(string[] words, string enemies)
    {
        // With two words the last one is the line's own argument: in "status Groggy" it must not
        // be taken for a character. "status Groggy off" also stays with the enemies, while "status
        // Groggy Porter" goes on to `Kind`.
        if (words.Length == 2 || words[^1] is On or Off)
            return enemies;
        return Kind(words[^1]);
    }

    /// <summary>Those whose names end with a star are of the stage's kin.</summary>
    internal static string Kind(string who)
    {
        // Called only for its check, as `Id` throws if the character has no file. "Ringer_43" is
        // looked up as "Ringer", but the whole name is returned, since the command needs the
        // ending.
        Id(NameOf(who));
        return who;
    }

    /// <summary>"Ringer_43" and "Ringer*" are ringers with values of their own.</summary>
    internal static string NameOf(string who) => who.Split('_', '*')[0];

    /// <summary>
    /// `&amp;&amp;` binds before `||`: a drawn file is enough for either folder, while a boss's
    /// scene of that name counts only for "Timelines". The bosses are therefore asked only when
    /// such a file is missing.
    /// </summary>
    private static string Drawn(string folder, string name) =>
        File.Exists(Path.Combine(Sources.Content, "assets", folder, name + ".ui"))
            || folder == "Timelines" && Boss.All.Value.Any(boss => boss.Scenes.Any(scene => scene.Name == name)) ? name
        : throw new KeyNotFoundException($"there is no assets/{folder}/{name}.ui");

    private static JObject Emoji(string[] words, string enemies)
    {
        // The mood is read before the branch, so an unknown one is reported whichever form the
        // line has.
        var mood = (int)One<EmojiEvent>(words[1]);
        if (words.Length == 2)
            return Logic("CharacterEmoji", ("CommandID", enemies), ("EmojiEvent", mood));
        // "emoji Panic 5" gives `IsPlay` true and a `LoopCount` of 5; "off" gives false and 0, and
        // is tested first because it would not parse as a number.
        return Logic("CharacterEmojiRepeat", ("CommandID", enemies), ("EmojiEvent", mood), ("IsPlay", words[2] != Off),
            ("LoopCount", words[2] == Off ? 0 : int.Parse(words[2], CultureInfo.InvariantCulture)));
    }

    /// <summary>
    /// Serves both "shake" and "tremble": without a name the shake runs its course once, with a
    /// name it loops.
    /// </summary>
    private static JObject Shake(string course, float seconds, float metres, string? name)
    {
        var shake = Scene("CameraShake", ("Duration", seconds), ("Intensity", new JObject { ["x"] = metres, ["y"] = metres, ["z"] = 0 }),
            ("curvePath", "Shake/" + course));
        if (name != null)
        {
            // "still" builds the same "tremble " name for its `TargetCommandId`, so the two
            // entries must change together or the loop can't be found to be turned off.
            shake["CommandID"] = name;
            shake["Loop"] = true;
        }
        return shake;
    }

    /// <summary>Without anything to look at, the camera goes back to the fight.</summary>
    private static JObject Look(string[] words, string enemies)
    {
        // Tested before the number is read, as "back" would otherwise fail in `Number`.
        if (words[1] == "back")
            return Scene("ChangeLookTarget", ("targetCommandIds", new JArray()));
        var distance = Number(words[1]);
        // Equal bounds hold the camera at one distance: "look 20" sets both to 20.
        return Scene("ChangeLookTarget", ("targetCommandIds", new JArray(enemies)), ("minDistance", distance), ("maxDistance", distance),
            ("moveInstantly", true));
    }

    private static JObject Hud(string[] words, string enemies)
    {
        // "silent" hides the display and turns off sound and music; "off" only hides it. When
        // `isHeard` is false, `&&` keeps `IsOn` from seeing "silent", which it would reject.
        var isHeard = words[1] != "silent";
        return Scene("ShowBattleUI", ("IsShow", isHeard && IsOn(words[1])), ("SoundOn", isHeard), ("BGMOn", isHeard));
    }

    /// <summary>Begins in the middle: the damage that the boss suffers pushes him back.</summary>
    private static JObject Duel(string[] words, string enemies)
    {
        // The line gives the way from the middle to either end, not the whole gauge: 40000 makes a
        // maximum of 80000 and a start of 40000.
        var half = long.Parse(words[3], CultureInfo.InvariantCulture);
        var duel = Logic("ActivateConfrontationGauge",
            ("TargetCharacterSpawnCommandId", words[2]), ("MaxGaugeValue", 2 * half), ("StartGaugeValue", half), ("HideDelayInSecond", 1f),
            ("PortraitPathLeft", $"UIs/01_Common/01_Character/Student_Portrait_{words[1]}_Small"),
            ("PortraitPathRight", $"UIs/01_Common/01_Character/Student_Portrait_{words[2]}_Small"));
        // The skill and its share come as a pair: with a skill alone, `words[5]` throws and `Read`
        // shows the example. A share of 25 is stored as 2500, and the skill is applied once at
        // most, by a less-or-equal comparison.
        if (words.Length > 4)
            duel["ApplySkillSettings"] = new JArray(new JObject
            {
                ["GaugeBarRate"] = (long)(Number(words[5]) * 100),
                ["Operator"] = (int)GroundCommandActivateConfrontationGauge.ApplySkillSetting.ComparisonOperator.LessOrEqual,
                ["SkillToUse"] = new JObject { ["SkillGroupId"] = words[4], ["SkillLevel"] = 1 },
                ["MaxApplyCount"] = 1,
            });
        return duel;
    }

    internal static long Id(string who)
    {
        var file = Path.Combine(Sources.Content, "characters", who + ".txt");
        // Checked beforehand because `Read` catches `KeyNotFoundException` but not the exception
        // for a missing file.
        if (!File.Exists(file))
            throw new KeyNotFoundException($"there is no character {who}");
        // Takes the first line that begins with "Id = " and cuts off those five characters, so "Id
        // = 120" gives 120. The file must have such a line, spaced just so, or `First` throws.
        return long.Parse(File.ReadLines(file).First(static line => line.StartsWith("Id = ", StringComparison.Ordinal))[5..],
            CultureInfo.InvariantCulture);
    }
}
