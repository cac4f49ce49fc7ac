/*
 * Turns the raw files of a ground into a Ground that a battle can use, and lists what its stage
 * needs loaded. CreateGround reads the grid first, then writes the regions into its nodes, then
 * builds the stage, whose obstacles change the same grid. A grid and a stage are required; regions
 * are optional. Unreadable grids and stages are reported as a DataException that names the file.
 * MakePreloadTable works apart from this, on the stage's saved data alone.
 */
namespace Zorv.Battles;

/// <summary>Builds the place of a battle from its three files: the grid, the regions of its nodes, and the stage's script.</summary>
public static class GroundFactory
{
    /// <summary>
    /// Listed under "UI" by MakePreloadTable when a section's events activate the gauge.
    /// </summary>
    private const string GaugeAddress = "ui/topconfrontationgauge";

    /// <summary>A thousand metres square, at four nodes a metre.</summary>
    private const int MostCells = 16_000_000;

    /// <summary>
    /// The two names are independent: gridName leads to the grid and its regions, fileName to the
    /// stage.
    /// </summary>
    public static Ground CreateGround(BattleEntityIdProvider provider, string gridName, string fileName)
    {
        // Drops folders and extension, so "maps/field.bytes" becomes "field". The region file is
        // found by the same short name.
        var name = Path.GetFileNameWithoutExtension(gridName);
        var bytes = TableService.LoadBytes("RawData/Ground/Grid/" + name, ".bytes")
            ?? throw new DataException($"The ground grid '{name}' is missing.");
        GroundGrid grid;
        // MakeGrid doesn't know the file's name, which is why its messages start with "It" or
        // "Its"; the name is added here and the first error kept as the inner one.
        try
        {
            grid = MakeGrid(bytes);
        }
        catch (DataException error)
        {
            throw new DataException($"The ground grid '{name}' can't be read: {error.Message}", error);
        }
        LoadLayer(grid, ReadLayer(name));
        // The stage is built before the Ground constructor runs, so the grid it receives already
        // knows the obstacles.
        return new Ground(grid, MakeStageByStageSaveData(provider, grid, LoadStage(fileName)));
    }

    /// <summary>Not every ground has regions.</summary>
    private static byte[]? ReadLayer(string gridName)
    {
        // A missing file becomes null, which LoadLayer accepts. Other failures to read are passed
        // on.
        try
        {
            return TableService.LoadBytes("RawData/Ground/NodeLayer/" + gridName + "_nodelayer", ".bytes");
        }
        catch (FileNotFoundException)
        {
            return null;
        }
    }

    /// <summary>
    /// Errors of the JSON and of the data are wrapped so that the message names the stage; other
    /// exceptions, such as a missing file, pass through as they are.
    /// </summary>
    public static StageSaveData LoadStage(string fileName)
    {
        try
        {
            return ParseStage(TableService.Load("RawData/Ground/Stage/" + fileName, ".json"));
        }
        catch (Exception error) when (error is Newtonsoft.Json.JsonException or DataException)
        {
            throw new DataException($"The stage '{fileName}' can't be read: {error.Message}", error);
        }
    }

    public static StageSaveData ParseStage(string text) =>
        JsonService.Deserialize<StageSaveData>(text) ?? throw new DataException("The stage file is missing or empty.");

    /// <summary>
    /// Unlike ParseStage, this may return null, and parsing errors aren't wrapped.
    /// </summary>
    public static List<GroundEvent>? MakeEventList(string eventJson) => JsonService.Deserialize<List<GroundEvent>>(eventJson);

    // The grid.

    /// <summary>A node's identity is its place in the file. Of two for one cell, the later holds.</summary>
    public static GroundGrid MakeGrid(byte[] bytes)
    {
        var file = DataManager.ParseFlatData<GroundGridFlat>(bytes);
        // The product is taken as long because it could overflow an int: 65,536 by 65,536 would
        // wrap to 0 and pass the limit. Once it has passed, the int product used for the array
        // below can't overflow.
        if (file.X < 1 || file.Y < 1 || (long)file.X * file.Y > MostCells)
            throw new DataException($"It claims {file.X} by {file.Y} cells.");
        // A character that walks from cell to cell would never arrive.
        if (!(file.Gap > 0))
            throw new DataException($"Its cells are {file.Gap} wide.");
        // Stored row by row: with X = 100, the cell (3, 2) is at 3 + 2 * 100 = 203. Cells that no
        // node claims stay null and are the holes of the grid.
        var nodes = new GroundNode?[file.X * file.Y];
        for (var i = 0; i < file.NodesLength; i++)
        {
            var node = file.Nodes(i)!.Value;
            // The cast to uint turns negative values into very large ones, so one comparison
            // checks both ends. Without it, X = -1 in row 1 would land silently in the last cell
            // of row 0.
            if ((uint)node.X >= (uint)file.X || (uint)node.Y >= (uint)file.Y)
                throw new DataException($"Node {i} lies at ({node.X}, {node.Y}), outside its {file.X} by {file.Y} cells.");
            nodes[node.X + node.Y * file.X] = new GroundNode(node.X, node.Y,
                node.Position is GroundVector3 position ? ConvertVector3(position) : Vec3.Zero, node.OriginalNodeType,
                node.IsCanNotUseSkill, i);
        }
        return new GroundGrid(file.Version, nodes, file.X, file.Y, file.Gap, file.StartX, file.StartY);
    }

    public static Vec3 ConvertVector3(GroundVector3 groundVector3) => new(groundVector3.X, groundVector3.Y, groundVector3.Z);

    /// <summary>Without a file every node stays in region 0. Holes of the grid have no entry.</summary>
    public static void LoadLayer(GroundGrid grid, byte[]? layerBytes)
    {
        if (layerBytes is not { Length: > 0 })
            return;
        var layers = DataManager.ParseFlatData<GroundNodeLayerFlat>(layerBytes).GetLayersArray();
        // Counts nodes, not cells, because holes have no entry. For the cells A, hole, B and the
        // layers 5, 7, A gets 5 and B gets 7. The array must have at least one entry for each
        // node, or the index runs out of range.
        var next = 0;
        foreach (var node in grid.GroundNodes)
            if (node is not null)
                node.Layer = node.OriginalLayer = layers[next++];
    }

    // The stage. Events, spawn points and skill areas are taken over as they were read.

    public static GroundStage MakeStageByStageSaveData(BattleEntityIdProvider provider, GroundGrid grid, StageSaveData stageSaveData) =>
        new()
        {
            Global = new GroundGlobal
            {
                Position = stageSaveData.Global?.Position ?? Vec3.Zero,
                GroundEvents = stageSaveData.Global?.Events ?? []
            },
            Sections = [.. (stageSaveData.Sections ?? []).Select(section => MakeSection(provider, grid, section))],
            GridVersion = stageSaveData.Version,
            Formations = MakeFormations(stageSaveData.Formations),
            EnemyFormations = MakeFormations(stageSaveData.EnemyFormations),
            TemporaryCanUseSkillAreas = stageSaveData.TemporaryCanUseSkillAreas,
        };

    private static GroundSection MakeSection(BattleEntityIdProvider provider, GroundGrid grid, SectionSaveData saveData)
    {
        // Lists missing from the file become empty ones, so users of a section needn't check for
        // null.
        var section = new GroundSection
        {
            SectionID = saveData.SectionID,
            Position = saveData.Position,
            EventList = saveData.Events ?? [],
            EnemySpawnPointGroupList = saveData.EnemySpawnPointGroupList ?? [],
        };
        foreach (var record in saveData.Obstacles ?? [])
        {
            // One that the data doesn't know uses up its id all the same.
            var obstacle = EntityFactory.CreateObstacle(provider.NextId(BattleEntityType.Obstacle), record);
            if (obstacle.Data is null)
                continue;
            // The obstacle's points are set up on the grid before the grid is told of its area.
            // Both steps work on the grid shared by all sections, so an obstacle skipped above
            // leaves no trace there.
            obstacle.InitObstaclePoints(grid, record.ActiveEnemyPointIndices, record.ActivePlayerPointIndices, true);
            section.Obstacles.Add(obstacle);
            grid.SetNodeInObstacleArea(obstacle, false);
        }
        return section;
    }

    /// <summary>
    /// Null stays null, so a stage without formations can be told from one with an empty list.
    /// Order and number are kept.
    /// </summary>
    public static List<GroundFormation>? MakeFormations(List<FormationSaveData>? formationSaveDataList) =>
        formationSaveDataList?.ConvertAll(record => new GroundFormation(record) { IsEnemy = false });

    // What a stage needs loaded before it begins.

    /// <summary>By kind: "Obstacle", "Tactic", "Timeline" and "UI" hold names, "UseSkill" the commands that use skills.</summary>
    public static Dictionary<string, object> MakePreloadTable(StageSaveData stageSaveData)
    {
        // Obstacle and character names are entered once each; timelines, screens and skill
        // commands are added for every command found and may repeat.
        var (obstacles, characters, timelines, screens) = (new List<string>(), new List<string>(), new List<string>(), new List<string>());
        var skills = new List<GroundCommandUseSkill>();
        // False leaves out the confrontation gauge, which counts only in the events of a section.
        AddCommands(stageSaveData.Global?.Events, false);
        foreach (var section in stageSaveData.Sections ?? [])
        {
            AddCommands(section.Events, true);
            AddObstacleName(section.Obstacles, obstacles);
            // Spawn points of other kinds are passed over.
            foreach (var point in (section.EnemySpawnPointGroupList ?? []).SelectMany(group => group.SpawnPoints))
                switch (point)
                {
                    case SpawnPoint single:
                        AddOnce(characters, single.SpawnData.SpawnTemplateId);
                        break;
                    case RandomSpawnPoint random:
                        // Which entry will appear isn't known yet, so all candidates are listed.
                        foreach (var entry in random.SpawnList)
                            AddOnce(characters, entry.SpawnData.SpawnTemplateId);
                        break;
                }
        }
        // The values are typed as object: "UseSkill" holds a List<GroundCommandUseSkill>, the
        // others a List<string>. A reader has to cast accordingly.
        return new()
        {
            ["Obstacle"] = obstacles,
            ["Tactic"] = characters,
            ["UseSkill"] = skills,
            ["Timeline"] = timelines,
            ["UI"] = screens,
        };

        void AddCommands(List<GroundEvent>? events, bool isOfSection)
        {
            foreach (var command in (events ?? []).SelectMany(groundEvent => groundEvent.Commands))
                switch (command)
                {
                    case GroundCommandUseSkill skill:
                        skills.Add(skill);
                        break;
                    case GroundCommandPlayTimeline timeline:
                        // A command without a path still adds an entry, the empty string.
                        timelines.Add(timeline.TimelinePath ?? "");
                        break;
                    case GroundCommandActivateConfrontationGauge when isOfSection:
                        screens.Add(GaugeAddress);
                        break;
                }
        }
    }

    /// <summary>Those that appear with an obstacle come before it.</summary>
    public static void AddObstacleName(List<ObstacleSaveData>? obstableList, List<string> names)
    {
        // Goes down through the sub-obstacles first: A with the sub-obstacle B gives B, A. A null
        // list ends the descent.
        foreach (var obstacle in obstableList ?? [])
        {
            AddObstacleName(obstacle.SubObstacles, names);
            AddOnce(names, obstacle.UniqueName);
        }
    }

    /// <summary>
    /// Keeps the order of first appearance. A null name is treated as the empty string, which is
    /// likewise entered once.
    /// </summary>
    private static void AddOnce(List<string> names, string? name)
    {
        if (!names.Contains(name ?? ""))
            names.Add(name ?? "");
    }
}
