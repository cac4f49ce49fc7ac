/*
 * Gathers the rows of the sample world's tables from text descriptions and from generated sounds
 * and movements, writes them as table bytes and checks the written result. All rows are read once,
 * while the object is made, into a lookup by table; the constructor then adds shop names to some
 * of them in place. `Write` turns one table's rows into bytes, and `Check` needs a folder of
 * archives already written from them. Errors and findings are traced back to a row's `Place`
 * wherever that can be worked out.
 */
using System.Text.RegularExpressions;
using Zorv.Assets;
using Zorv.Core;
using Zorv.Data;
using Zorv.LipSync;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>All design tables of the sample world.</summary>
public sealed partial class WorldTables
{
    /// <summary>Accessors that read other files.</summary>
    private static readonly Type[] WithoutTables = [typeof(LocalizeInBuildData), typeof(ProtocolSettingData), typeof(GridAndStageData)];

    /// <summary>
    /// `ToLookup` reads everything at once and keeps the order of the rows within a table. The
    /// lookup itself is fixed, but its rows can still be changed, which `TellShops` relies on.
    /// </summary>
    private readonly ILookup<TableInfo, Row> rows = RowFile.Read(Files).Concat(Mouths()).Concat(Movements()).ToLookup(row => row.Table);

    public WorldTables() => TellShops();

    /// <summary>
    /// The separator at the end keeps the test to the folder itself: `world/battle/a.txt` is left
    /// out, while `world/battles.txt` stays. Only the top level of `characters` is read. Ordinal
    /// order makes the rows come in the same order whatever the machine's language.
    /// </summary>
    public static IEnumerable<string> Files =>
        Directory.EnumerateFiles(Path.Combine(Sources.Content, "world"), "*.txt", SearchOption.AllDirectories)
            .Where(static file => !file.StartsWith(Path.Combine(Sources.Content, "world", "battle") + Path.DirectorySeparatorChar,
                StringComparison.Ordinal))
            .Concat(Directory.EnumerateFiles(Path.Combine(Sources.Content, "characters"), "*.txt")).Order(StringComparer.Ordinal);

    /// <summary>How the mouth moves to each voice. A line sounds alike from everybody but for its pitch.</summary>
    private static IEnumerable<Row> Mouths()
    {
        var table = TableCatalog.Find("SpineLipsync")!;
        foreach (var (line, cues) in Sounds.Phones())
        {
            // Converted once for each line and shared by the rows of all who aren't enemies; only
            // the key differs between them.
            var shapes = ConvertPhoneJsonToLipsyncJson.Convert(cues);
            foreach (var who in Character.All.Value.Where(who => !who.IsEnemy))
            {
                yield return new Row(table, "Sounds.cs", 0)
                {
                    ["ClipNameKey"] = XXHashService.CalculateHash(Sounds.ClipOf(who.Id, line)),
                    ["AnimJson"] = shapes,
                };
            }
        }
    }

    private static IEnumerable<Row> Movements() =>
        Rows("AnimatorDataTable", Animations.Rows().Concat(BossFiles.Rows()).Concat(ShootingFigures.Rows()))
        .Concat(Rows("AnimationBlendTable", Animations.Blends()))
        .Concat(Rows("AudioAnimator", Animations.SoundRows())).Concat(Rows("MiniGameAudioAnimator", ShootingFigures.SoundRows()));

    private static IEnumerable<Row> Rows(string table, IEnumerable<Dictionary<string, object?>> all)
    {
        foreach (var values in all)
        {
            var row = new Row(TableCatalog.Find(table)!, "Animations.cs", 0);
            foreach (var (name, value) in values)
                row[name] = value;
            yield return row;
        }
    }

    /// <summary>
    /// A known table without rows gives an empty sequence, so callers needn't ask first.
    /// </summary>
    public IEnumerable<Row> this[string table] => rows[TableCatalog.Find(table)!];

    /// <summary>What a shop's tab sells names the shop, so that tooltips lead there. Rows that name their shops themselves stay.</summary>
    private void TellShops()
    {
        var tabs = this["ShopInfo"].Where(static row => row["IsShopVisible"] is "True").Select(static row => row["CategoryType"]).ToHashSet();
        // Ids of goods must be unique, and each id that a visible shop sells must be among them;
        // otherwise this or the look-up below throws while the object is made.
        var goods = this["Goods"].ToDictionary(static row => row["Id"]!);
        // A shop row holds one goods id or an array of them. Types and ids of parcels are paired
        // by position: types [Item, Currency] with ids [5, 1], sold in tab A, give (Item, 5) in A
        // and (Currency, 1) in A. `Distinct` names a tab once even if it sells the same parcel in
        // several offers.
        var sold = this["Shop"].Concat(this["ShopRefresh"]).Where(row => tabs.Contains(row["CategoryType"]))
            .SelectMany(row => (row["GoodsId"] as object?[] ?? [row["GoodsId"]]).Select(id => (Goods: goods[id!], Shop: row["CategoryType"])))
            .SelectMany(static offer => ((object?[])offer.Goods["ParcelType"]!).Zip((object?[])offer.Goods["ParcelId"]!)
                .Select(parcel => (Parcel: parcel, offer.Shop)))
            .Distinct().ToLookup(static offer => offer.Parcel, static offer => offer.Shop);
        // The key pairs the table's name with the id as an object, so both sides must hold ids of
        // the same type to match. A row that no visible tab sells gets no `ShopCategory` at all.
        foreach (var table in new[] { "Item", "Equipment" })
            foreach (var row in this[table])
                if (sold[(table, row["Id"])].ToArray() is { Length: > 0 } shops)
                    row.TryAdd("ShopCategory", shops);
    }

    /// <summary>
    /// Writes the whole table first. Only when that fails is each row written alone, to learn which
    /// one is at fault.
    /// </summary>
    public byte[] Write(TableInfo table)
    {
        try
        {
            return TableFile.Write(table, rows[table]);
        }
        catch (FormatException error)
        {
            // The row at fault is told by its place in the descriptions.
            foreach (var row in rows[table])
            {
                try
                {
                    TableFile.Write(table, [row]);
                }
                catch (FormatException fault)
                {
                    // Keeps what follows the first ": ", since the place now tells where: "Item:
                    // bad number" becomes "bad number". A message without ": " stays whole.
                    throw new DescriptionException(row.Place, fault.Message.Split(": ", 2)[^1]);
                }
            }
            // Reached when every row can be written alone and only the table as a whole fails, so
            // no place can be given.
            throw new FormatException(error.Message, error);
        }
    }

    /// <summary>
    /// Loads every accessor over the written tables and reports what they find wrong, with the description's place where it can be told.
    /// </summary>
    public List<string> Check(string archives)
    {
        var found = new List<string>();
        // A game may be running in this process; its own tables stay as they are.
        using var tables = DataManager.Use(new DataManager.Registry());
        var reader = new BundleLogicDataReader(new TableArchiveFolder(archives));
        reader.BuildCache();
        using var aside = TableLoader.ReadAside(reader);
        DataValidator.SetRawDataPath(DataFiles.LayOut(this, Path.Combine(archives, "raw")));
        DataValidator.Sink = (step, line) => found.Add($"{Place(step, line)}{step}: {line}");
        try
        {
            // As the game loads them, then those that it loads on demand.
            var startUp = GameTables.Loaders.Select(load => load.Method.GetGenericArguments()[0]).ToList();
            // Accessors loaded at start-up keep their order there. For the others `IndexOf` gives
            // -1, which becomes `int.MaxValue`, so they follow, sorted by name.
            var accessors = typeof(DataBase).Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(DataBase)) && !type.IsAbstract && type.GetConstructor([]) != null
                    && !WithoutTables.Contains(type))
                .OrderBy(type => startUp.IndexOf(type) is >= 0 and var at ? at : int.MaxValue)
                .ThenBy(type => type.Name, StringComparer.Ordinal).ToArray();
            // Each is loaded, prepared and checked.
            BuildProgress.Enter(BuildProgress.Checks, 3 * accessors.Length);
            // The type is known only at run time, hence the reflection. It wraps errors in a
            // `TargetInvocationException`, which `Try` opens.
            foreach (var type in accessors)
                Try(type, found, () => typeof(DataManager).GetMethod(nameof(DataManager.LoadDataFromAsset))!.MakeGenericMethod(type)
                    .Invoke(null, null));
            // A pass of its own, so that all have been through loading before the first is
            // prepared; the checks below likewise wait for all preparations. `OfType` drops
            // accessors for which `Get` gives null.
            foreach (var data in accessors.Select(type => typeof(DataManager).GetMethod(nameof(DataManager.Get))!.MakeGenericMethod(type)
                .Invoke(null, null)).OfType<DataBase>())
                Try(data.GetType(), found, data.DataPreprocessing);
            foreach (var data in accessors.Select(type => typeof(DataManager).GetMethod(nameof(DataManager.Get))!.MakeGenericMethod(type)
                .Invoke(null, null)).OfType<DataBase>())
                Try(data.GetType(), found, () => data.ValidateExcel());
            if (DataManager.Get<ScenarioData>() is ScenarioData stories)
                found.AddRange(this[StoryFile.Table].SelectMany(row => StoryFile.Unknown(row, stories)
                    .Select(what => $"{row.Place}: there is no such {what}")));
        }
        finally
        {
            // The sink is static and holds this call's list, so it is taken away even when `Try`
            // throws.
            DataValidator.Sink = null;
        }
        return found;
    }

    /// <summary>
    /// Errors become findings, so that one bad accessor doesn't keep the rest from being checked.
    /// Only a doubled key that can be traced to two rows ends the whole check.
    /// </summary>
    private void Try(Type accessor, List<string> found, Action work)
    {
        DataValidator.SetStep(accessor.Name);
        BuildProgress.Step();
        try
        {
            work();
        }
        catch (Exception error)
        {
            var cause = error is System.Reflection.TargetInvocationException { InnerException: Exception inner } ? inner : error;
            // The game wouldn't start with that.
            if (cause is ArgumentException && SameKey().Match(cause.Message) is { Success: true } same
                && FindTwice(same.Groups[1].Value) is [Row first, Row second, ..])
                throw new DescriptionException(second.Place, $"this row of [{second.Table.Name}] has the id of another one, at {first.Place}");
            found.Add($"{accessor.Name}: {cause.Message} ({cause.GetType().Name} {cause.StackTrace?.Split('\n')[0].Trim()})");
        }
    }

    /// <summary>As a dictionary tells it.</summary>
    [GeneratedRegex("same key has already been added. Key: (.+)")]
    private static partial Regex SameKey();

    /// <summary>
    /// The rows that share an id where hardly any others do: elsewhere rows of a group have one number. Texts are known by their hash.
    /// </summary>
    private Row[] FindTwice(string id)
    {
        // A field with more repeated values than this is taken for a group's number, not an id. If
        // 1001 stands in two rows and nothing else repeats, there is one shared value and the rows
        // are returned; with five shared values the field is passed over.
        const int MostMistakes = 4;
        foreach (var table in rows)
            foreach (var field in table.First().Keys.Where(static field =>
                field.EndsWith("Id", StringComparison.OrdinalIgnoreCase) || field is "Key" or "Level"))
            {
                var shared = table.Where(row => row.GetValueOrDefault(field) != null).GroupBy(row => $"{row[field]}")
                    .Where(static rows => rows.Skip(1).Any()).ToList();
                // The key in the message may be the id's text or the hash of that text, so both
                // are compared. Rows keep their order, which makes the later one the second, the
                // one that `Try` blames.
                if (shared.Count <= MostMistakes && shared.Find(rows =>
                    rows.Key == id || $"{XXHashService.CalculateHash(rows.Key)}" == id) is IGrouping<string, Row> twice)
                    return [.. twice];
            }
        return [];
    }

    /// <summary>A finding names a table, or comes from the table's accessor; the row whose name or number it holds is meant.</summary>
    private string Place(string? step, string line)
    {
        var words = Regex.Matches(line, @"\w+").Select(match => match.Value).ToHashSet();
        // For a table `Item`, the line must hold the word `Item` or `ItemExcel`, or the step must
        // be `ItemData`.
        var near = rows.Where(table => words.Contains(table.Key.Name) || words.Contains(table.Key.Name + "Excel")
            || step == table.Key.Name + "Data").SelectMany(table => table).ToArray();
        // Looks only at texts, also those within arrays. With `isName` it wants one that doesn't
        // begin with a digit, without it one that does.
        bool Tells(Row row, bool isName) =>
            row.Values.SelectMany(value => value as object?[] ?? [value])
            .Any(value => value is string { Length: > 0 } text && words.Contains(text) && char.IsDigit(text[0]) != isName);
        // Names go before numbers, since a number may stand in many rows: for "Icon_A 1001" a row
        // holding `Icon_A` wins over one holding `1001`. Without a match the finding gets no
        // place.
        return (near.FirstOrDefault(row => Tells(row, true) && !row.Table.Name.StartsWith("Localize", StringComparison.Ordinal))
            ?? near.FirstOrDefault(row => Tells(row, false)))?.Place is string place ? place + ": " : "";
    }
}
