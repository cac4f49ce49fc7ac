using Zorv.Assets;
using Zorv.Core;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.Bench;

/// A world of the size of a grown game: 317 tables, about 100 MB, the largest with 200,000 rows.
static class LargeWorld
{
    static readonly Dictionary<string, int> Large = new()
    {
        ["LocalizeScenario"] = 200_000, ["LocalizeSkill"] = 30_000, ["LocalizeEtc"] = 25_000, ["LocalizeCode"] = 10_000, ["CharacterDialog"] = 30_000,
        ["AcademyMessanger"] = 25_000, ["ScenarioScriptMain1"] = 25_000, ["ScenarioScriptEvent1"] = 25_000, ["ScenarioScriptGroup1"] = 25_000, ["Skill"] = 30_000,
        ["CharacterStat"] = 12_000, ["Character"] = 8_000, ["CharacterSkillList"] = 12_000, ["GachaElement"] = 20_000, ["Voice"] = 15_000, ["LogicEffectCommonVisual"] = 5_000,
    };

    const int Others = 150;

    public static IEnumerable<TableInfo> Tables => TableCatalog.All.Where(table => table.IsRegistered && table.Name != "LocalizeCodeInBuild");

    /// The bytes of all its tables.
    public static long Write(string folder)
    {
        var size = 0L;
        TableArchive.Write(Path.Combine(folder, "Excel.zip"), "Excel.zip", Tables.AsParallel().AsOrdered().Select(table =>
        {
            var bytes = TableFile.Write(table, Rows(table));
            Interlocked.Add(ref size, bytes.Length);
            return (table.FileName, bytes);
        }));
        foreach (var archive in (string[])["Module.zip", "Battle.zip"])
            TableArchive.Write(Path.Combine(folder, archive), archive, []);
        return size;
    }

    static IEnumerable<IReadOnlyDictionary<string, object?>> Rows(TableInfo table)
    {
        var random = new MersenneTwister((int)XXHashService.CalculateHash(table.Name));
        var count = table.Name.StartsWith("Const") ? 1 : Large.GetValueOrDefault(table.Name, Others);
        for (var i = 0; i < count; i++)
            yield return table.Fields.ToDictionary(field => field.Name, field => Value(field, i, random));
    }

    static object? Value(FieldInfo field, int row, MersenneTwister random) => field switch
    {
        { Kind: FieldKind.Table } => null,
        { IsVector: true, Kind: FieldKind.String } => (string[])[Text(field, random), Text(field, random)],
        { IsVector: true } => (object?[])[Value(new(field.Name, field.Kind, false, field.Enumeration, null), row, random)],
        { Name: "Id" or "Key" } => row + 1,
        { Kind: FieldKind.String } => Text(field, random),
        { Kind: FieldKind.Bool } => random.Next(2) == 1,
        { Kind: FieldKind.Enum } => 0,
        _ => random.Next(100) < 30 ? 0 : random.Next(100_000),
    };

    static string Text(FieldInfo field, MersenneTwister random) => field.Name.EndsWith("Kr") || field.Name.EndsWith("Jp")
        ? string.Join(' ', Enumerable.Range(0, 2 + random.Next(4)).Select(_ => Words[random.Next(Words.Length)])) + random.Next(100_000)
        : random.Next(2) == 0 ? "" : $"{field.Name}_{random.Next(2000)}";

    static readonly string[] Words = ["오늘은", "정말", "맑은", "날씨네요", "선생님", "放課後の", "教室で", "待っています", "また明日", "図書室"];
}
