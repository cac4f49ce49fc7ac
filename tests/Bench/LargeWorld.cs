/*
 * Writes a synthetic set of game tables into a folder and returns their size in bytes. Write walks
 * the registered tables in parallel, Rows makes the rows of one table lazily, and Value picks each
 * field's content by its kind, its name and the table's name, with EnumValue and Text for
 * enumerations and strings. Cross-references hold because numbers come from the row's index and
 * not from chance. Random values come from a generator seeded with the table's name, so each run
 * writes the same.
 */
using Zorv.Assets;
using Zorv.Core;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.Bench;

/// <summary>A world of the size of a grown game: 317 tables, about 100 MB, the largest with 200,000 rows.</summary>
internal static class LargeWorld
{
    /// <summary>
    /// Row counts by table name. A name found neither here nor in Small gets 150 rows.
    /// EventContentSeason has twice that, because EnumValue gives its two halves different event
    /// types.
    /// </summary>
    private static readonly Dictionary<string, int> Large = new()
    {
        ["LocalizeScenario"] = 200_000,
        ["LocalizeSkill"] = 30_000,
        ["LocalizeEtc"] = 25_000,
        ["LocalizeCode"] = 10_000,
        ["CharacterDialog"] = 30_000,
        ["AcademyMessanger"] = 25_000,
        ["ScenarioScriptMain1"] = 25_000,
        ["ScenarioScriptEvent1"] = 25_000,
        ["ScenarioScriptGroup1"] = 25_000,
        ["Skill"] = 30_000,
        ["CharacterStat"] = 12_000,
        ["Character"] = 8_000,
        ["CharacterSkillList"] = 12_000,
        ["GachaElement"] = 20_000,
        ["Voice"] = 15_000,
        ["LogicEffectCommonVisual"] = 5_000,
        ["EventContentSeason"] = 2 * Others,
    };

    /// <summary>
    /// Skill's 30,000 rows divided by 3000 groups make ten levels for each group. Row 7000 belongs
    /// to Skill_1000 at level 3, as 7000 % 3000 = 1000 and 7000 / 3000 + 1 = 3. Change either
    /// number and the levels change too.
    /// </summary>
    private const int Others = 150, SkillGroups = 3000;

    /// <summary>Tables whose rows are told apart by an enumeration, or speak of themselves.</summary>
    private static readonly Dictionary<string, int> Small = new()
    {
        ["Currency"] = 5,
        ["CombatEmoji"] = 5,
        ["OpenCondition"] = 5,
        ["ServiceAction"] = 1,
        ["CharacterStatLimit"] = 5,
        ["CharacterCalculationLimit"] = 5,
        ["CharacterWeaponExpBonus"] = 5,
        ["VoiceCommon"] = 5,
        ["VoiceSkillUse"] = 1,
        ["FloaterCommon"] = 5,
        ["AnimatorDataTable"] = 1,
        ["Attendance"] = 0,
        ["ConquestMap"] = 0,
        ["ConquestErosion"] = 0,
    };

    /// <summary>Their missions stand in one list, so no two may share a number.</summary>
    private static readonly string[] MissionTables = ["GuideMission", "EventContentMission", "MiniGameMission"];

    public static IEnumerable<TableInfo> Tables =>
        TableCatalog.All.Where(table => table.IsRegistered && table.Name != "LocalizeCodeInBuild");

    /// <summary>The bytes of all its tables.</summary>
    public static long Write(string folder)
    {
        var size = 0L;
        // Tables are built on several threads, but AsOrdered keeps the archive's entries in the
        // order of the catalog.
        TableArchive.Write(Path.Combine(folder, "Excel.zip"), "Excel.zip", Tables.AsParallel().AsOrdered().Select(table =>
        {
            var bytes = TableFile.Write(table, Rows(table));
            // Several threads add to this sum, so a plain += could lose bytes. It is complete only
            // once the archive has taken in the whole sequence.
            Interlocked.Add(ref size, bytes.Length);
            return (table.FileName, bytes);
        }));
        // These two archives are written without any entries.
        foreach (var archive in (string[])["Module.zip", "Battle.zip"])
            TableArchive.Write(Path.Combine(folder, archive), archive, []);
        return size;
    }

    private static IEnumerable<IReadOnlyDictionary<string, object?>> Rows(TableInfo table)
    {
        // Each table has a generator of its own, so its values don't depend on which thread gets
        // to it first.
        var random = new MersenneTwister((int)XXHashService.CalculateHash(table.Name));
        // The first match decides: a name that starts with Const gets one row, then Large is
        // asked, then Small, then the default of 150 applies.
        var count = table.Name.StartsWith("Const") ? 1
            : Large.TryGetValue(table.Name, out var large) ? large : Small.GetValueOrDefault(table.Name, Others);
        // Fields are filled in their declared order, which fixes the order of random draws. Two
        // examples from Value: row 7 of EventContentMission gets Id 2007, as the table stands
        // second in MissionTables, and in an ordinary table row 200 gets key 201 but 51 in its
        // other number fields, as 200 % 150 + 1 = 51.
        for (var i = 0; i < count; i++)
            yield return table.Fields.ToDictionary(field => field.Name, field => Value(table, field, i, random));
    }

    /// <summary>Row 7 of a table speaks of row 7 of every other one, so that accessors find what they look for.</summary>
    private static object? Value(TableInfo table, FieldInfo field, int row, MersenneTwister random) => field switch
    {
        { Kind: FieldKind.Table } => null,
        // Nothing turns into itself when it is used, and every character has its skills without weapon and gear, in ten levels.
        { Name: "ImmediateUse" or "IsFormConversion" } => false,
        { Name: "Id" } when Array.IndexOf(MissionTables, table.Name) is >= 0 and var at => (at + 1) * 1000 + row,
        { Name: "MinimumGradeCharacterWeapon" or "MinimumTierCharacterGear" } => 0,
        { Name: "Level" } when table.Name == "Skill" => row / SkillGroups + 1,
        { Kind: FieldKind.String } when field.Name.EndsWith("SkillGroupId") || (table.Name, field.Name) is ("Skill", "GroupId") =>
            field.IsVector ? (string[])[$"Skill_{row % SkillGroups}"] : $"Skill_{row % SkillGroups}",
        { IsVector: true, Kind: FieldKind.String } => (string[])[Text(field, random), Text(field, random)],
        { IsVector: true } => (object?[])[Value(table, new(field.Name, field.Kind, false, field.Enumeration, null), row, random)],
        { Kind: FieldKind.String } when IsDate(field.Name) => $"20{row % 30 + 10}-0{row % 9 + 1}-01 04:00:00",
        { Kind: FieldKind.String } => Text(field, random),
        { Kind: FieldKind.Bool } when table.Name == "EventContentSeason" => false,
        { Kind: FieldKind.Bool } => random.Next(2) == 1,
        { Kind: FieldKind.Enum } => EnumValue(table, field, row),
        _ => field == table.Fields.FirstOrDefault(key => key.Name is "Id" or "ID" or "Key" or "NameHash" or "StageId")
            || table.Name is "CharacterStat" or "CharacterSkillList" ? row + 1 : row % Others + 1,
    };

    /// <summary>
    /// Strings in such fields get a date that can be parsed, not random text: row 7 gives
    /// 2017-08-01 04:00:00. Years stay within 2010 to 2039 and months within 01 to 09.
    /// </summary>
    private static bool IsDate(string name) =>
        name.Contains("Date") || name.Contains("Period") || name.EndsWith("Time") || name is "SeasonStartData" or "SeasonEndData";

    /// <summary>
    /// The fixed choices come before the general one. Parcels are all items, and currencies are
    /// gold except in the Currency table itself, whose rows must differ. In EventContentSeason rows
    /// 0 to 149 are missions and rows 150 to 299 world raids.
    /// </summary>
    private static object EnumValue(TableInfo table, FieldInfo field, int row) => field.Enumeration == typeof(ParcelType) ? ParcelType.Item
        : field.Enumeration == typeof(CurrencyTypes) && table.Name != "Currency" ? CurrencyTypes.Gold
        : field.Name == "EventContentType" && table.Name == "EventContentSeason"
            ? row < Others ? EventContentType.Mission : EventContentType.WorldRaid
        : Member(field.Enumeration!, row);

    private static object Member(Type enumeration, int row)
    {
        // GetValues lists a value once for each of its names, so Distinct keeps aliases from
        // taking two places. Rows beyond the last member start again: with five members, row 7
        // gets the one at index 2.
        var members = Enum.GetValues(enumeration).Cast<object>().Distinct().ToArray();
        return members[row % members.Length];
    }

    /// <summary>
    /// Fields in Kr or Jp get two to five words and a number, so long tables hold mostly different
    /// texts. Other strings are empty about half the time and otherwise one of 2000 names per
    /// field.
    /// </summary>
    private static string Text(FieldInfo field, MersenneTwister random) => field.Name.EndsWith("Kr") || field.Name.EndsWith("Jp")
        ? string.Join(' ', Enumerable.Range(0, 2 + random.Next(4)).Select(_ => Words[random.Next(Words.Length)])) + random.Next(100_000)
        : random.Next(2) == 0 ? "" : $"{field.Name}_{random.Next(2000)}";

    /// <summary>
    /// Both languages draw from this one mixed list. In UTF-8 each of these characters takes three
    /// bytes, which adds to the size of the tables.
    /// </summary>
    private static readonly string[] Words = ["오늘은", "정말", "맑은", "날씨네요", "선생님", "放課後の", "教室で", "待っています", "また明日", "図書室"];
}
