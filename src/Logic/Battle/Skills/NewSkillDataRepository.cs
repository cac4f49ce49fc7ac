/*
 * Keeps skill definitions in memory in active, passive and manual tables that share one key
 * computed from the group name. A lookup by group name goes through Ask, which reads the group's
 * file on first use; Convert turns the JSON into objects, and Add files them as level bands,
 * sorted so that Pick can take the first band that reaches a level. The asked set records which
 * groups were tried, whether found or not. LoadSkillData runs the same lookups ahead of a battle,
 * while lookups by skill id see only groups already read.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Battles;

/// <summary>The skill definitions, by group. Groups are read when they are first asked for.</summary>
public sealed class NewSkillDataRepository
{
    /// <summary>
    /// Filled by Add, so an id is unknown until its group has been read; when two skills share an
    /// id, the one added last wins.
    /// </summary>
    private readonly Dictionary<int, uint> skillIdToGroupKeyDic = [];
    private readonly Dictionary<uint, List<NewSkillActionData>> skillActionDataDic = [];
    private readonly Dictionary<uint, List<PassiveSkillData>> passiveSkillDataDic = [];
    private readonly Dictionary<uint, List<ManualSkillData>> manualSkillDataDic = [];
    /// <summary>
    /// Also holds groups whose file was missing, which keeps Ask from going to the disk for them
    /// again until Clear.
    /// </summary>
    private readonly HashSet<uint> asked = [];

    public static NewSkillDataRepository Instance => BattleDefinitions.Current.Skills;

    /// <summary>
    /// Counts groups per table, not skills: a group with three level bands adds 1.
    /// </summary>
    public int Count => skillActionDataDic.Count + passiveSkillDataDic.Count + manualSkillDataDic.Count;

    public void Clear()
    {
        skillIdToGroupKeyDic.Clear();
        skillActionDataDic.Clear();
        passiveSkillDataDic.Clear();
        manualSkillDataDic.Clear();
        asked.Clear();
    }

    /// <summary>
    /// Reads nothing itself: emptying the tables and the asked set makes each group come from its
    /// file again at its next lookup.
    /// </summary>
    public bool Load(string path)
    {
        Clear();
        return true;
    }

    /// <summary>The definition whose band holds the level; none when the group or the level is not there.</summary>
    public SkillLogicData? FindSkill(string groupName, int level)
    {
        var key = Ask(groupName);
        // The first table that has the key decides. If an active group has no band for the level,
        // the result is null and the other tables aren't tried.
        return skillActionDataDic.TryGetValue(key, out var actions) ? Pick(actions, level)
            : passiveSkillDataDic.TryGetValue(key, out var passives) ? Pick(passives, level)
            : Pick(manualSkillDataDic.GetValueOrDefault(key), level);
    }

    public NewSkillActionData? FindActive(string groupName, int level = 0) =>
        Pick(skillActionDataDic.GetValueOrDefault(Ask(groupName)), level);

    public PassiveSkillData? FindPassive(string groupName, int level = 0) =>
        Pick(passiveSkillDataDic.GetValueOrDefault(Ask(groupName)), level);

    public ManualSkillData? FindManual(string groupName, int level) => Pick(manualSkillDataDic.GetValueOrDefault(Ask(groupName)), level);

    /// <summary>
    /// Stricter than the Find methods for a group with one band: with MaxLevel 5, level 7 is
    /// invalid here, though Pick would still return that band. An unknown group gives false.
    /// </summary>
    public bool IsSkillLevelValid(string groupName, int level)
    {
        var key = Ask(groupName);
        return (skillActionDataDic.GetValueOrDefault(key)?.Exists(skill => skill.MaxLevel >= level)
            ?? passiveSkillDataDic.GetValueOrDefault(key)?.Exists(skill => skill.MaxLevel >= level)
            ?? manualSkillDataDic.GetValueOrDefault(key)?.Exists(skill => skill.MaxLevel >= level)) == true;
    }

    public uint FindSkillGroupKey(int skillId) =>
        TryFindSkillGroupKey(skillId, out var key) ? key : throw new KeyNotFoundException($"No loaded skill group has the id {skillId}.");

    /// <summary>
    /// Loads nothing: files are chosen by group key, which is the very thing sought here.
    /// </summary>
    public bool TryFindSkillGroupKey(int skillId, out uint groupKey) => skillIdToGroupKeyDic.TryGetValue(skillId, out groupKey);

    private uint Ask(string groupName)
    {
        var key = SkillDataFile.KeyOf(groupName);
        if (!asked.Contains(key))
            LoadLevelSkillDataGroup(key);
        return key;
    }

    /// <summary>
    /// A lone band is returned whatever its MaxLevel. With several, the order kept by Add matters:
    /// for MaxLevel 3, 6 and 10, level 5 gets the second, level 0 the first and level 11 null.
    /// </summary>
    private static T? Pick<T>(List<T>? bands, int level) where T : SkillLogicData
    {
        if (bands is not { Count: > 1 })
            return bands?.FirstOrDefault();
        foreach (var band in bands)
            if (band.MaxLevel >= level)
                return band;
        return null;
    }

    /// <summary>A file that can't be parsed fails each time: it isn't marked as read.</summary>
    public bool LoadLevelSkillDataGroup(uint groupKey)
    {
        string? text;
        try
        {
            text = SkillDataFile.ReadGroup(groupKey);
        }
        catch (FileNotFoundException)
        {
            text = null;
        }
        var isWhole = text != null && Convert(text, $"skill group file {groupKey}");
        // Comes after Convert so that an exception leaves the group unmarked, while a missing file
        // still marks it. The set isn't checked in this method: a second call for the same key
        // inserts the bands again.
        asked.Add(groupKey);
        return isWhole;
    }

    /// <summary>What stands before a skill of an unknown class stays. Of a text that can't be parsed nothing does.</summary>
    public bool Convert(string text, string source = "skill data")
    {
        var serializer = JsonSerializer.Create(JsonService.DataWithAbstractClassSerializeSetting);
        // Spawners within spawners go deeper than the reader allows by itself.
        using var reader = new JsonTextReader(
            new StringReader(text.Replace(WireTypes.ServerModule, WireTypes.Module, StringComparison.Ordinal)))
        {
            MaxDepth = serializer.MaxDepth,
            DateParseHandling = DateParseHandling.None,
        };
        var elements = JArray.Load(reader);
        // Skills are gathered here and added only after the loop, so a failure at the last one
        // leaves the tables untouched.
        var skills = new List<SkillLogicData>();
        foreach (var element in elements)
        {
            // Tested before ToObject, so an unknown class ends the loop instead of throwing. With
            // five elements and the third unknown, two skills are added and the result is false.
            if (!IsKnown(element))
            {
                Log.Warning($"The {source} holds a skill of the unknown class '{element["$type"]}' ('{element["GroupName"]}'). It and what follows are left out.");
                break;
            }
            try
            {
                skills.Add(element.ToObject<SkillLogicData>(serializer)!);
            }
            catch (JsonException error)
            {
                throw new DataException($"The {source} can't be read at skill {skills.Count + 1} ('{element["GroupName"]}'): {error.Message}", error);
            }
        }
        foreach (var skill in skills)
            Add(skill);
        return skills.Count == elements.Count;
    }

    /// <summary>
    /// Accepts the three families that Add has a table for; any other would fall through its switch
    /// without being stored.
    /// </summary>
    private static bool IsKnown(JToken skill)
    {
        // The type is written as a class name, a comma and the assembly; only the class name is
        // looked up.
        var name = $"{skill["$type"]}".Split(',')[0];
        return WireTypes.Find(name) is Type type
            && (typeof(NewSkillActionData).IsAssignableFrom(type) || typeof(PassiveSkillData).IsAssignableFrom(type)
            || typeof(ManualSkillData).IsAssignableFrom(type));
    }

    private void Add(SkillLogicData skill)
    {
        // The key comes from the skill's own GroupName, so text handed straight to Convert marks
        // its groups as asked too, and Ask won't read their files on top.
        var key = SkillDataFile.KeyOf(skill.GroupName);
        skillIdToGroupKeyDic[skill.SkillId] = key;
        asked.Add(key);
        switch (skill)
        {
            case NewSkillActionData action:
                Add(skillActionDataDic, key, action);
                break;
            case PassiveSkillData passive:
                Add(passiveSkillDataDic, key, passive);
                break;
            case ManualSkillData manual:
                Add(manualSkillDataDic, key, manual);
                break;
        }
    }

    private static void Add<T>(Dictionary<uint, List<T>> table, uint key, T skill) where T : SkillLogicData
    {
        if (!table.TryGetValue(key, out var bands))
            table[key] = bands = [];
        // Goes in front of the first band that sorts after it, or at the end when FindIndex gives
        // -1; bands that compare equal keep their order of arrival.
        var at = bands.FindIndex(band => band.CompareTo(skill) > 0);
        bands.Insert(at < 0 ? bands.Count : at, skill);
    }

    /// <summary>Reads all that a battle is known to need, so that no frame waits for a file.</summary>
    public void LoadSkillData(BattleSetting setting)
    {
        foreach (var team in (TeamSetting?[])[setting.LeftTeam, setting.RightTeam])
            foreach (var hero in team?.Starters.Concat(team.Supporters) ?? [])
                LoadSkillData(hero.HeroId, hero.WeaponSetting.StarGrade, hero.GearSetting.Tier,
                    team!.LeaderCharacterServerId == hero.ServerId);
        var stage = GroundFactory.LoadStage(setting.GroundStageName);
        // Characters named by the stage are loaded with star grade 0 and gear tier 0, and not as
        // leaders.
        foreach (var name in (List<string>)GroundFactory.MakePreloadTable(stage)["Tactic"])
            if (name.Length > 0)
                LoadSkillData(DataManager.Get<CharacterData>()!.GetCharacterData(name).Id, 0, 0, false);
    }

    public void LoadSkillData(long characterId, int weaponStarGrade, int gearTier, bool isLeader)
    {
        foreach (var row in DataManager.Get<CharacterData>()!.GetCharacterSkillListDatas(characterId, weaponStarGrade, gearTier))
        {
            // A form conversion row adds no passive, extra passive or leader groups; its normal,
            // EX and public groups are still read.
            IEnumerable<string> groups = row.IsFormConversion ? []
                : [.. row.GetPassiveSkillGroupIdArray(), .. row.GetExtraPassiveSkillGroupIdArray(), .. isLeader
                    ? row.GetLeaderSkillGroupIdArray() : []];
            foreach (var group in groups.Concat(row.GetNormalSkillGroupIdArray()).Concat(row.GetExSkillGroupIdArray())
                .Concat(row.GetPublicSkillGroupIdArray()))
                Need(group, row);
        }
    }

    /// <summary>The fight goes on without it, and somebody may stand idle: the log says why.</summary>
    private void Need(string group, CharacterSkillListExcel row)
    {
        // FindSkill is called for its side effect of loading the file, and comes last so that
        // empty names and the two placeholders cause no read.
        if (group.Length > 0 && group is not (SkillService.NoSkill or SkillService.EmptySlot) && FindSkill(group, 0) is null)
            Log.Warning($"The skill list of character {row.CharacterId} names the skill '{group}', but no LevelSkill/{SkillDataFile.KeyOf(group)}.bytes defines it.");
    }
}
