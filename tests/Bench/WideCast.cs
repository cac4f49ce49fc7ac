/*
 * Serves the game's tables with the ten sample students multiplied, to load a world of any larger
 * size. The constructor copies the students' rows in the tables listed in Copied, shifts their ids
 * and keeps the rewritten files in memory. ReadBinary answers from those files first and from the
 * packed archives otherwise. Load clears the data manager before it installs this reader, and only
 * then loads the game's tables.
 */
using System.Globalization;
using Zorv.Assets;
using Zorv.ContentBuilder;
using Zorv.Data;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.Bench;

/// <summary>
/// The sample world as it would be with hundreds of students: the ten that there are, again and again, with ids and pieces of their own.
/// </summary>
internal sealed class WideCast : ILogicDataReader
{
    private const int First = 10001, Cast = 10;

    /// <summary>Which field of a table names the student, or a row that belongs to her.</summary>
    private static readonly (string Table, string[] Fields)[] Copied =
    [
        ("Character", ["Id", "CharacterPieceItemId", "CombineRecipeId"]), ("CharacterStat", ["CharacterId"]),
        ("CharacterSkillList", ["CharacterId"]),
        ("CharacterTranscendence", ["CharacterId"]), ("CharacterWeapon", ["Id"]), ("Item", ["Id"]), ("Goods", ["Id", "ParcelId"]),
        ("Shop", ["Id", "GoodsId"]),
    ];

    private readonly BundleLogicDataReader tables = new(new TableArchiveFolder(WorldBuilder.PackTables()));
    private readonly Dictionary<string, byte[]> widened = new(StringComparer.OrdinalIgnoreCase);

    private WideCast(int students)
    {
        tables.BuildCache();
        var world = new WorldTables();
        foreach (var (name, fields) in Copied)
        {
            var rows = world[name].ToList();
            var cast = rows.Where(row => IsOfCast(name, row)).ToList();
            // The originals count as the first copy, and the division drops the remainder: 300
            // students need copies 1 to 29, and 305 give 300 too. Each copy shifts its ids by
            // 100,000, so 10001 becomes 110001, then 210001.
            for (var copy = 1; copy < students / Cast; copy++)
                rows.AddRange(cast.Select(row =>
                    fields.Aggregate(row, (changed, field) => changed.With(field, $"{Number(row[field]) + copy * 100_000L}"))));
            var table = TableCatalog.Find(name)!;
            widened[table.FileName] = TableFile.Write(table, rows);
        }
    }

    /// <summary>Loads every table anew.</summary>
    public static void Load(int students)
    {
        DataManager.Initialize();
        TableLoader.Instance.InitializeTableReader(new WideCast(students));
        GameTables.LoadAll();
    }

    /// <summary>
    /// Goods and shop rows carry number ranges of their own, ten each. Other rows are matched by
    /// CharacterId where they have one, else by Id.
    /// </summary>
    private static bool IsOfCast(string table, Row row) => table switch
    {
        "Goods" => Number(row["Id"]) is >= 24001 and < 24001 + Cast,
        "Shop" => Number(row["Id"]) is >= 401 and < 401 + Cast,
        _ => Number(row.GetValueOrDefault("CharacterId") ?? row["Id"]) is >= First and < First + Cast,
    };

    /// <summary>
    /// A list counts by its first element. Null, an empty list or text that is no number gives 0,
    /// which lies outside the ranges above.
    /// </summary>
    private static long Number(object? value) =>
        long.TryParse($"{(value is object[] list ? list.FirstOrDefault() : value)}", CultureInfo.InvariantCulture, out var number) ? number
        : 0;

    /// <summary>
    /// The name may come with folders: only what follows the last slash, extension included, is
    /// looked up, whatever its case.
    /// </summary>
    public byte[]? ReadBinary(string name, string extension) =>
        widened.GetValueOrDefault((name + extension).Split('/')[^1]) ?? tables.ReadBinary(name, extension);

    public string ReadText(string name, string extension) => tables.ReadText(name, extension);

    public void BuildCache()
    {
    }

    public void ClearCache()
    {
    }
}
