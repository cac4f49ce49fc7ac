/*
 * Turns tables, hand-made battle files and generated skills, stages, grids, maps and charts into
 * the client's archives. Pack gathers every entry in memory as a path and its bytes, checks the
 * data on the way, fills in what is still needed, and writes the zip files last. Read, Content and
 * Flat bring a source file into its packed form. Cipher and Packed keep their salted results in
 * CachedFile under a hash of the input, so equal input gives equal bytes. LayOut takes another
 * way: it writes stages and maps as plain JSON into a folder for the accessors' checks.
 */
using System.IO.Hashing;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Zorv.Assets;
using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;
using Zorv.Network;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>
/// Packs design tables and battle data into the archives that the client reads. What lies in content/world/battle goes by its folder:
/// skills, tables, stages, modules, grids, nodelayers, rootmotion, and the maps of single modes.
/// </summary>
public static class DataFiles
{
    /// <summary>
    /// Used twice: in this spelling as the pass phrase, and in lower case as the file's name below
    /// table/battle. Changing it changes both.
    /// </summary>
    private const string Enciphered = "LogicEffectData";

    private static readonly string Battle = Path.Combine(Sources.Content, "world", "battle");

    /// <summary>Folder, archive and place below RawData.</summary>
    private static readonly (string Folder, string Archive, string Place)[] Places =
    [
        ("skills", "LevelSkill.zip", "table/levelskill"),
        ("tables", "Battle.zip", "table/battle"),
        ("stages", "Battle.zip", "ground/stage"),
        ("modules", "Module.zip", "ground/module"),
        ("grids", "Battle.zip", "ground/grid"),
        ("nodelayers", "Battle.zip", "ground/nodelayer"),
        ("rootmotion", "Battle.zip", "rootmotion"),
        ("hexamaps", "Battle.zip", "hexamap"),
        ("conquestmaps", "Battle.zip", "conquestmap"),
        ("boards", "Battle.zip", "minigame/tableboardmapdata"),
        ("beatmaps", "Battle.zip", "minigame/rhythmbeatmapdata"),
    ];

    /// <summary>
    /// Maps that are drawn as texts: their folder, their place below RawData as the checks of the accessors write it, and what makes the
    /// game's file of them.
    /// </summary>
    private static readonly (string Folder, string Place, Func<MapDrawing, WorldTables, string> Write)[] Drawn =
    [
        ("hexamaps", "HexaMap", HexaMapFile.Write),
        ("boards", "Minigame/TableBoardMapData", BoardMapFile.Write),
        ("conquestmaps", ConquestTileMap.Folder, ConquestMapFile.Write),
    ];

    /// <summary>
    /// The query is lazy, so each enumeration reads and converts the drawings again. A missing
    /// folder gives no maps. Ordinal order keeps the sequence of entries the same on every machine,
    /// which the hash in Packed depends on. Place keeps the accessors' casing; Pack lowers it.
    /// </summary>
    private static IEnumerable<(string Place, string Name, string Text)> DrawnMaps(WorldTables tables) =>
        from kind in Drawn
        where Directory.Exists(Path.Combine(Battle, kind.Folder))
        from file in Directory.EnumerateFiles(Path.Combine(Battle, kind.Folder), "*.txt").Order(StringComparer.Ordinal)
        select (kind.Place, Path.GetFileNameWithoutExtension(file), kind.Write(MapDrawing.Read(file), tables));

    /// <summary>Read at every start, so they exist even while nothing is described.</summary>
    private static readonly (string Path, string Empty)[] Needed =
    [
        ("table/battle/logiceffectdata.json", "[]"),
        ("table/battle/obstacledata.json", "[]"),
    ];

    /// <summary>
    /// Takes in everything below the battle folder, also the drawings and descriptions that Pack
    /// converts rather than copies.
    /// </summary>
    public static IEnumerable<string> Files =>
        Directory.Exists(Battle) ? Directory.EnumerateFiles(Battle, "*", SearchOption.AllDirectories) : [];

    /// <summary>The stage scripts and hexagonal maps as the accessors' checks look for them. Gives the folder.</summary>
    public static string LayOut(WorldTables tables, string folder)
    {
        var stages = Copy("stages", Path.Combine("Ground", "Stage"));
        // Written after the copying, so a described stage replaces a copied JSON of the same name.
        foreach (var (name, text) in StageFile.Stages())
            File.WriteAllText(Path.Combine(stages, name + ".json"), text);
        Copy("hexamaps", "HexaMap");
        foreach (var (place, name, text) in DrawnMaps(tables))
            File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder, place)).FullName, name + ".json"), text);
        return folder;

        // Subfolders are flattened to bare file names. File.Copy doesn't overwrite here, so two
        // sources of one name, or a folder that already holds the file, end in an IOException. A
        // missing source folder still leaves an empty target folder.
        string Copy(string source, string place)
        {
            var (from, to) = (Path.Combine(Battle, source), Directory.CreateDirectory(Path.Combine(folder, place)).FullName);
            foreach (var file in Directory.Exists(from) ? Directory.EnumerateFiles(from, "*.json", SearchOption.AllDirectories) : [])
                File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
            return to;
        }
    }

    /// <summary>
    /// Records are left out because they don't become files of Excel.zip. Pack takes one
    /// BuildProgress.Step for each table in this list, which is the number that TableCount gives.
    /// </summary>
    private static IEnumerable<TableInfo> Tables => TableCatalog.All.Where(static table => !table.IsRecord);

    public static int TableCount => Tables.Count();

    /// <summary>The relative paths that each archive packs.</summary>
    public static Dictionary<string, List<string>> Pack(WorldTables tables, string folder)
    {
        var archives = new Dictionary<string, List<(string Path, byte[] Content)>>
        {
            // The tables are written in parallel, but AsOrdered keeps them in the order of the
            // catalogue. Another order would give Packed another hash and so a newly salted
            // archive.
            ["Excel.zip"] = [.. Tables.AsParallel().AsOrdered().Select(table =>
            {
                var written = ($"table/excel/{table.FileName}", tables.Write(table));
                BuildProgress.Step();
                return written;
            })],
            ["Module.zip"] = [],
            ["Battle.zip"] = [],
            ["LevelSkill.zip"] = [],
        };
        // Only .json and .bytes are taken, which keeps the .txt drawings out; those come in
        // converted further down. Every archive named in Places must be a key of the dictionary
        // above, or the lookup throws.
        foreach (var (name, archive, place) in Places)
        {
            var from = Path.Combine(Battle, name);
            if (Directory.Exists(from))
                archives[archive].AddRange(Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
                    .Where(file => Path.GetExtension(file) is ".json" or ".bytes").AsParallel().AsOrdered()
                    .Select(file => Read(file, name, place)));
        }
        var skills = SkillFile.ReadAll();
        // The file's name and its pass phrase both come from the hash of the group's name, the
        // same rule as for hand-made skills in Read.
        archives["LevelSkill.zip"].AddRange(skills.Select(skill => (XXHashService.CalculateHash(skill.Group), Text: skill.Definitions()))
            .AsParallel().AsOrdered()
            .Select(skill => ($"table/levelskill/{skill.Item1}.bytes", Cipher(skill.Text, SkillDataFile.PassPhrase(skill.Item1)))));
        // The effects of all skills come first, then those of effects.json, joined into one array.
        // That file has to exist, even if it holds only "[]".
        var effects = new JArray(skills.SelectMany(skill => skill.Effects())
            .Concat(JArray.Parse(File.ReadAllText(Path.Combine(Battle, "effects.json"))))).ToString(Newtonsoft.Json.Formatting.None);
        // The check needs the effects as readable text, so it works on the string before Cipher
        // turns it into bytes.
        CheckSkills(skills, effects);
        // This list names the one file of looks, which the next entry adds under its name in lower
        // case.
        archives["Battle.zip"].Add(("table/battle/skillvisualeffectdata.json", Encoding.UTF8.GetBytes($"[\"{SkillLooks.File}\"]")));
        archives["Battle.zip"].Add(($"table/battle/{SkillLooks.File.ToLowerInvariant()}.json",
            Encoding.UTF8.GetBytes(SkillLooks.Write(skills))));
        archives["Battle.zip"].Add(($"table/battle/{Enciphered.ToLowerInvariant()}.json", Cipher(effects, Enciphered)));
        // Held as lists because the check, the archive and the ground modules all go through them.
        var (stages, grids) = (StageFile.Stages().ToList(), StageFile.Grids().ToList());
        // ToDictionary throws when two stages or two grids share a name, before the search for
        // doubled file names is reached.
        CheckStages(tables, stages.ToDictionary(), grids.ToDictionary());
        archives["Battle.zip"].AddRange(stages.Select(stage =>
            ($"ground/stage/{stage.Name.ToLowerInvariant()}.json", Encoding.UTF8.GetBytes(stage.Text))));
        archives["Module.zip"].Add(("ground/module/groundmoduledata.json", Encoding.UTF8.GetBytes(StageFile.Modules(stages))));
        // Lowering the whole path brings the accessors' spelling to that of the archives: HexaMap
        // and Lake become hexamap/lake.json.
        archives["Battle.zip"].AddRange(DrawnMaps(tables).Select(static map =>
            ($"{map.Place}/{map.Name}.json".ToLowerInvariant(), Encoding.UTF8.GetBytes(map.Text))));
        Charts.Check(tables);
        archives["Battle.zip"].AddRange(Charts.Files().Select(static chart =>
            ($"minigame/rhythmbeatmapdata/{chart.Name.ToLowerInvariant()}.bytes", chart.File)));
        archives["Battle.zip"].AddRange(grids.Select(grid => ($"ground/grid/{grid.Name.ToLowerInvariant()}.bytes", grid.Grid)));
        // Has to come after all other additions, since a needed file gets its empty form only if
        // nothing has supplied that path. Content then treats the "[]" like a real file of that
        // path.
        var known = archives.Values.SelectMany(files => files.Select(file => file.Path)).ToHashSet();
        foreach (var (path, empty) in Needed.Where(file => !known.Contains(file.Path)))
            archives[path.Contains("module") ? "Module.zip" : "Battle.zip"].Add((path, Content(path, empty)));
        // The client finds a file in its cache by bare name.
        foreach (var twice in archives.Where(archive => archive.Key != "LevelSkill.zip").SelectMany(archive => archive.Value)
            .GroupBy(file => Path.GetFileName(file.Path)).Where(same => same.Count() > 1))
            throw new FormatException($"two data files are called {twice.Key}: {string.Join(", ", twice.Select(file => file.Path))}");
        // No archive is written before all checks have passed, so a mistake in the data leaves the
        // archives of the last build as they were.
        Directory.CreateDirectory(folder);
        foreach (var (archive, files) in archives)
            File.WriteAllBytes(Path.Combine(folder, archive), Packed(archive, files));
        // Inside the archives the paths stand without the prefix: table/excel/x is packed,
        // rawdata/table/excel/x is returned.
        return archives.ToDictionary(archive => archive.Key, archive => archive.Value.Select(file => "rawdata/" + file.Path).ToList());
    }

    /// <summary>
    /// Throws for the first mistake only. To name the skill's own place, it looks in the message
    /// for the group in quotes, alone or followed by an underscore: 'Shot' and 'Shot_2' both lead
    /// to the group Shot. If no group fits, the mistake is put down to effects.json.
    /// </summary>
    private static void CheckSkills(List<SkillFile> skills, string effects)
    {
        var definitions = skills.SelectMany(skill => Deserialize<List<SkillLogicData>>(skill.Definitions(), skill.Place)).ToList();
        var mistake = SkillDataChecks.Find(definitions, Deserialize<List<LogicEffectContainer>>(effects, "the logic effects"))
            .FirstOrDefault();
        if (mistake != null)
            throw new DescriptionException(skills.Find(skill => mistake.Contains($"'{skill.Group}'")
                || mistake.Contains($"'{skill.Group}_"))?.Place ?? "effects.json", mistake);
    }

    /// <summary>
    /// Goes by the rows of [Ground], so a stage is checked together with the grid of each ground
    /// that uses it, and one that no row names is not looked at.
    /// </summary>
    private static void CheckStages(WorldTables tables, Dictionary<string, string> stages, Dictionary<string, byte[]> grids)
    {
        var speeches = tables["Operator"].Select(static row => $"{row["GroupId"]}").ToHashSet();
        var stories = tables[StoryFile.Table].Select(static row => $"{row["GroupId"]}").ToHashSet();
        foreach (var row in tables["Ground"])
        {
            // The stage's name may be a list, of which the first counts, or a single value. The
            // grid goes by the last part of the scene's path, while HasScene below is asked with
            // the whole path.
            var (stage, scene) = ($"{(row["StageFileName"] as object?[])?[0] ?? row["StageFileName"]}",
                Path.GetFileName($"{row["GroundSceneName"]}"));
            if (!stages.TryGetValue(stage, out var text))
                throw new DescriptionException(row.Place, $"battle/stages has no {stage}.txt");
            if (!grids.TryGetValue(scene, out var grid))
                throw new DescriptionException(row.Place, $"battle/grids.txt has no {scene}");
            if (!Stages.HasScene($"{row["GroundSceneName"]}"))
                throw new DescriptionException(row.Place, $"{row["GroundSceneName"]} is not built: Stages.cs tells each ground's hours");
            var script = GroundFactory.ParseStage(text);
            if (StageChecks.Find(script, GroundFactory.MakeGrid(grid)).FirstOrDefault() is string mistake)
                throw new DescriptionException($"{stage}.txt", $"{mistake} (the ground is {scene} in grids.txt)");
            // A group that a command tells may be a speech or a story; it is a mistake only if
            // neither table has it. Sections and events may be null and then count as empty.
            foreach (var command in (script.Sections ?? []).SelectMany(static section => section.Events ?? [])
                .SelectMany(static part => part.Commands))
                if (StageScript.Told(command).FirstOrDefault(told => !speeches.Contains(told) && !stories.Contains(told)) is string unknown)
                    throw new DescriptionException($"{stage}.txt",
                        $"there is neither a group {unknown} of [Operator] nor a [story {unknown}]");
        }
    }

    /// <summary>
    /// Gives a JSON fault the place of its description, so that the message leads to the source.
    /// </summary>
    private static T Deserialize<T>(string text, string place) where T : class
    {
        try
        {
            return JsonService.DeserializeClass<T>(text)!;
        }
        catch (JsonException fault)
        {
            throw new DescriptionException(place, fault.Message);
        }
    }

    /// <summary>
    /// The password salts each packing anew. What was packed before is taken again, or every build would look like a new version.
    /// </summary>
    private static byte[] Packed(string archive, List<(string Path, byte[] Content)> files)
    {
        // The key covers paths, contents, their order and the archive's name, with 20 hexadecimal
        // digits of the hash. Enciphered contents go in as they are, so this only finds the
        // earlier archive because Cipher returns its earlier bytes as well.
        var hash = new XxHash128();
        foreach (var (path, content) in files)
        {
            hash.Append(Encoding.UTF8.GetBytes(path));
            hash.Append(content);
        }
        return CachedFile.Get("packed", $"{Convert.ToHexStringLower(hash.GetCurrentHash())[..20]}-{archive}", () =>
        {
            // GetTempFileName creates an empty file, which TableArchive.Write then fills. It is
            // deleted even if the packing fails.
            var place = Path.GetTempFileName();
            try
            {
                TableArchive.Write(place, archive, files);
                return File.ReadAllBytes(place);
            }
            finally
            {
                File.Delete(place);
            }
        });
    }

    /// <summary>
    /// Gives the path in the archive and the bytes. Subfolders of the source don't appear in that
    /// path; only the file's own name does.
    /// </summary>
    private static (string, byte[]) Read(string file, string folder, string place)
    {
        var name = Path.GetFileNameWithoutExtension(file);
        var shown = Path.GetRelativePath(Path.GetDirectoryName(Sources.Content)!, file);
        var isText = file.EndsWith(".json", StringComparison.Ordinal);
        try
        {
            // The result is dropped: parsing only makes broken JSON fail here, with its place,
            // since files copied as text would otherwise be packed unread.
            if (isText)
                JToken.Parse(File.ReadAllText(file));
            // The "is var" conditions always hold and only give a value its name. In grids,
            // nodelayers and rootmotion a JSON becomes a table file, so grids/Park.json is packed
            // as ground/grid/park.bytes, while a finished Park.bytes falls through to the general
            // case and is packed unchanged.
            return folder switch
            {
                // A group's file is called after the group; the game knows the name's hash only.
                "skills" when XXHashService.CalculateHash(name) is var key =>
                    ($"{place}/{key}.bytes", Cipher(File.ReadAllText(file), SkillDataFile.PassPhrase(key))),
                "grids" when isText => ($"{place}/{name.ToLowerInvariant()}.bytes", Flat("GroundGridFlat", file)),
                "nodelayers" when isText => ($"{place}/{name.ToLowerInvariant()}.bytes", Flat("GroundNodeLayerFlat", file)),
                "rootmotion" when isText => ($"{place}/{name.ToLowerInvariant()}.bytes", Flat("RootMotionFlat", file)),
                _ when $"{place}/{Path.GetFileName(file).ToLowerInvariant()}" is var path =>
                    (path, isText ? Content(path, File.ReadAllText(file)) : File.ReadAllBytes(file)),
                _ => default,
            };
        }
        catch (Exception fault) when (fault is Newtonsoft.Json.JsonException or FormatException)
        {
            throw new DescriptionException(shown, fault.Message);
        }
    }

    /// <summary>
    /// The path decides, so it must be spelled in lower case as in the archive. The logic effects
    /// are enciphered, obstacles get their hashes, and other texts are only encoded.
    /// </summary>
    private static byte[] Content(string path, string text) =>
        path == $"table/battle/{Enciphered.ToLowerInvariant()}.json" ? Cipher(text, Enciphered)
        : path == "table/battle/obstacledata.json" ? Encoding.UTF8.GetBytes(WithHashes(text)) : Encoding.UTF8.GetBytes(text);

    /// <summary>
    /// NameHash is worked out from UniqueName and replaces any value the source gives, so the two
    /// can't drift apart. An empty array stays "[]".
    /// </summary>
    private static string WithHashes(string text)
    {
        var obstacles = JArray.Parse(text);
        foreach (var obstacle in obstacles)
            obstacle["NameHash"] = XXHashService.CalculateHash((string)obstacle["UniqueName"]!);
        return obstacles.ToString(Newtonsoft.Json.Formatting.None);
    }

    /// <summary>A record that is kept as a table file, from its fields in JSON.</summary>
    private static byte[] Flat(string table, string file) =>
        TableFile.Build(TableCatalog.All.First(known => known.Root.Name == table),
            [(Dictionary<string, object?>)Plain(JToken.Parse(File.ReadAllText(file)))!]);

    /// <summary>
    /// Goes down through the JSON: objects become dictionaries, arrays become object arrays, and
    /// single values keep the type the parser chose, such as long for 5 and double for 5.0. Flat
    /// casts the outcome to a dictionary, so the outermost token of a record must be an object.
    /// </summary>
    private static object? Plain(JToken token) => token switch
    {
        JObject map => map.Properties().ToDictionary(property => property.Name, property => Plain(property.Value)),
        JArray list => list.Select(Plain).ToArray(),
        JValue value => value.Value,
        _ => null,
    };

    /// <summary>Salted as well.</summary>
    private static byte[] Cipher(string text, string passPhrase) =>
        CachedFile.Get("ciphers", $"{XXHashService.CalculateHash64(text + "\n" + passPhrase):x16}",
            () => Encoding.UTF8.GetBytes(StringCipher.Encrypt(text, passPhrase)));
}
