namespace Zorv.Battles;

/// <summary>
/// Finds places of a stage that a battle would quietly put somewhere else, or never reach. The builder of stages refuses them while
/// this has something to say.
/// </summary>
public sealed class StageChecks
{
    private readonly List<string> found = [];
    private readonly GroundGrid grid;

    private StageChecks(GroundGrid grid) => this.grid = grid;

    /// <summary>One line per mistake, each naming the place and what stands there.</summary>
    public static List<string> Find(StageSaveData stage, GroundGrid grid)
    {
        var checks = new StageChecks(grid);
        checks.CheckWay("the team", stage.Formations ?? []);
        checks.CheckWay("the other team", stage.EnemyFormations ?? []);
        foreach (var section in stage.Sections ?? [])
            foreach (var point in (section.EnemySpawnPointGroupList ?? []).SelectMany(group => group.SpawnPoints))
                if (!checks.IsOpen(point.Position))
                    checks.Report(point is SpawnPoint enemy ? $"{enemy.SpawnData.SpawnTemplateId} of section {section.SectionID}"
                        : $"a point of section {section.SectionID}", point.Position);
        return checks.found;
    }

    private void Report(string who, Vec2 place) =>
        found.Add(FormattableString.Invariant($"{who} would stand at ({place.X}, {place.Y}), where the ground is closed or ends"));

    private bool IsOpen(Vec2 place) =>
        grid.NearestNode(place) is { NodeType: <= GroundNodeType.WalkAble } node
        && (node.Position2D - place).SqrMagnitude <= grid.Gap * grid.Gap;

    /// <summary>From formation to formation, as the sections follow each other.</summary>
    private void CheckWay(string team, List<FormationSaveData> formations)
    {
        FormationSaveData? previous = null;
        foreach (var formation in formations.OrderBy(formation => formation.SectionIndex))
        {
            if (!IsOpen(formation.Position))
            {
                Report($"{team} in section {formation.SectionIndex}", formation.Position);
                return;
            }
            if (previous is not null && !formation.IgnorePathFind
                && new AStarSearch(grid, grid.NearestNode(previous.Position)!, grid.NearestNode(formation.Position)!,
                GroundNodeType.WalkAble, null!, false).FindPath().Count == 0)
                found.Add($"no way leads {team} from section {previous.SectionIndex} to section {formation.SectionIndex}");
            previous = formation;
        }
    }
}
