/*
 * Carries out ground commands against a running battle: waking area conditions, retyping grid
 * nodes, destroying obstacles and switching temporary skill areas. The public fields are a
 * command's parameters and have to be filled before Execute is called. Execute changes none of
 * them; its effects land in the stage's current section, the grid, the obstacles or the character
 * groups.
 */
namespace Zorv.Battles;

// Commands that change the ground.

/// <summary>Wakes at most one condition of each area kind in every event of the current section.</summary>
public sealed class GroundCommandActivateArea : GroundCommand
{
    public string? AreaConditionIdToActivate;

    public override void Execute(Battle battle)
    {
        // Without a current section there are no events to search, so the command does nothing.
        if (battle.Ground.Stage.CurMapSection is not GroundSection section)
            return;
        foreach (var groundEvent in section.EventList)
        {
            Activate<GroundConditionArea>(groundEvent);
            Activate<GroundConditionAreaAlwaysCheck>(groundEvent);
        }
    }

    private void Activate<T>(GroundEvent groundEvent) where T : GroundConditionAreaBase
    {
        // An event without conditions is treated as an empty list. The return after the first
        // match leaves a later condition of the same kind and id untouched.
        foreach (var condition in groundEvent.Conditions ?? [])
        {
            if (condition is not T area || area.ConditionID != AreaConditionIdToActivate)
                continue;
            area.Activate();
            return;
        }
    }
}

public sealed class GroundCommandChangeGroundNodeType : GroundCommand
{
    public GroundConditionAreaBase.ShapeType ShapeType;
    public Vec3 Position;
    public GroundConditionAreaBase.RectData? Rect;
    public GroundConditionAreaBase.CircleData? Circle;
    public GroundNodeType GroundNodeTypeToChange;

    /// <summary>The nodes get back what the grid was loaded with.</summary>
    public bool IsResetToOriginal;

    public override void Execute(Battle battle)
    {
        var center = MathHelper.ConvertToLogic(Position);
        // Every shape other than Circle is handled as a rectangle. Missing shape data gives a size
        // of 0, and a rectangle without data points along Vec2.Up.
        if (ShapeType == GroundConditionAreaBase.ShapeType.Circle)
            battle.Ground.Grid.ChangeNodeInShape(new Circle(center, Circle?.Radius ?? 0), GroundNodeTypeToChange, IsResetToOriginal);
        else
            battle.Ground.Grid.ChangeNodeInShape(new OBB(center, Rect?.Direction ?? Vec2.Up, Rect?.Width ?? 0, Rect?.Height ?? 0),
                GroundNodeTypeToChange, IsResetToOriginal);
    }
}

public sealed class GroundCommandDestroyObstacle : GroundCommand
{
    /// <summary>
    /// The command's own id selects the obstacles, so it has to be set before the command runs.
    /// </summary>
    public override void Execute(Battle battle) => battle.DestroyObstacles(CommandID!);
}

public sealed class GroundCommandTemporaryCanUseSkillArea : GroundCommand
{
    public bool OnOff;
    public string? TemporaryCanUseSkillAreaCommandId;

    public override void Execute(Battle battle)
    {
        if (battle.Ground.Stage.TemporaryCanUseSkillAreas is not List<TemporaryCanUseSkillArea> areas)
            return;
        foreach (var area in areas)
        {
            // Several areas may share one command id and each is handled; an area whose group is
            // not found is passed over.
            if (area.CommandId != TemporaryCanUseSkillAreaCommandId || battle.FindGroup(area.GroupTag) is not CharacterGroup group)
                continue;
            if (OnOff)
                group.AddTemporaryCanUseSkillAreas(area);
            else
                group.RemoveTemporaryCanUseSkillAreas(area);
        }
        base.Execute(battle);
    }
}
