/*
 * Builds a tree of scene objects from a Ground: the grid, then the stage with its global node,
 * formations, skill areas and sections, and the events under the global node and the sections.
 * CreateGroundVisual starts a whole ground, while CreateStageVisual can also refill a stage node,
 * as it clears the old children first. Twin chooses the component for each condition and command
 * by type name. Obstacles are delivered to a callback that hangs them in the tree, while their
 * handles go to the actor component.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Builds what is seen of a battle's ground, before its first frame: a tree that mirrors the ground, with its covers.</summary>
public sealed class GroundVisualFactory
{
    private const float PlaneHeight = -0.5f;

    /// <summary>
    /// Gathered once by reflection, when the class is first used. The key is the type's name
    /// without its namespace, so two visuals of the same name would make ToDictionary throw.
    /// Abstract types are left out because they can't be added as components.
    /// </summary>
    private static readonly Dictionary<string, Type> EventVisuals = typeof(GroundCommandVisual).Assembly.GetTypes()
        .Where(static type => !type.IsAbstract
            && (type.IsSubclassOf(typeof(GroundCommandVisual)) || type.IsSubclassOf(typeof(GroundConditionVisual))))
        .ToDictionary(static type => type.Name);

    /// <summary>
    /// One instance serves all grounds, since the factory keeps nothing between calls.
    /// </summary>
    public static GroundVisualFactory Instance { get; } = new();

    public GroundVisual CreateGroundVisual(Ground ground, BattleActorComponent? actorComponent)
    {
        var visual = new SceneObject("Ground").AddComponent<GroundVisual>();
        // What a finger aims at.
        if (ResourceService.Load<SceneObject>("Ground/SkillPlane") is SceneObject plane && plane != null)
            SceneObject.Instantiate(plane, visual.Transform).Transform.Position = new Vector3(0, PlaneHeight, 0);
        visual.Init(ground);
        Node<GroundGridVisual>("Grid", visual.Transform).Init(ground.Grid);
        // With false, the sub-obstacles in the save data are not built.
        CreateStageVisual(Node<GroundStageVisual>("Stage", visual.Transform), ground.Stage, actorComponent, false);
        return visual;
    }

    private static T Node<T>(string name, Transform parent) where T : Behaviour, new() => new SceneObject(name, parent).AddComponent<T>();

    private static T Node<T>(string name, Transform parent, Vec3 position) where T : Behaviour, new()
    {
        var made = Node<T>(name, parent);
        made.Transform.Position = position;
        return made;
    }

    /// <summary>
    /// Can be called again for the same node with another stage. A null actorComponent is allowed;
    /// the obstacles are then shown but not registered.
    /// </summary>
    public void CreateStageVisual(GroundStageVisual stageVisual, GroundStage stage, BattleActorComponent? actorComponent,
        bool loadSubObstacle)
    {
        var root = stageVisual.Transform;
        // Counts down because each removal shifts the children behind it: with three children it
        // takes 2, 1, 0. DestroyNow clears them before the new nodes are added under the same
        // root.
        for (var i = root.ChildCount - 1; i >= 0; i--)
            EngineObject.DestroyNow(root.GetChild(i).SceneObject);
        stageVisual.GroundStage = stage;
        var global = Node<GroundGlobalVisual>("Global", root, stage.Global.Position);
        global.Global = stage.Global;
        CreateEventsVisuals(stage.Global.GroundEvents, new SceneObject("EventParent", global.Transform).Transform);
        CreateFormations(stage.Formations, new SceneObject("FormationParent", root).Transform);
        CreateFormations(stage.EnemyFormations, new SceneObject("EnemyFormationParent", root).Transform);
        var areas = Node<TemporaryCanUseSkillAreaVisualParent>("TemporaryCanUseSkillAreaParent", root);
        foreach (var area in stage.TemporaryCanUseSkillAreas ?? [])
            Node<TemporaryCanUseSkillAreaVisual>(area.CommandId ?? "", areas.Transform, area.Position).Area = area;
        foreach (var section in stage.Sections)
            CreateSection(section, root, actorComponent, loadSubObstacle);
    }

    private void CreateFormations(List<GroundFormation>? formations, Transform parent)
    {
        foreach (var formation in formations ?? [])
            CreateFormationVisual(formation, parent);
    }

    /// <summary>
    /// The center goes through ConvertToVisual, whereas sections and areas use their Position as it
    /// is.
    /// </summary>
    public void CreateFormationVisual(GroundFormation formation, Transform parent)
    {
        var visual = Node<GroundFormationVisual>("GroundFormation", parent, MathHelper.ConvertToVisual(formation.Center));
        visual.Transform.Face(formation.Forward);
        visual.Formation = formation;
    }

    private void CreateSection(GroundSection section, Transform root, BattleActorComponent? actorComponent, bool loadSubObstacle)
    {
        var visual = Node<GroundSectionVisual>($"Section{section.SectionID}", root, section.Position);
        visual.Section = section;
        visual.SectionID = section.SectionID;
        var obstacles = new SceneObject("ObstacleParent", visual.Transform).Transform;
        // Dummy obstacles are loaded and registered just like the real ones, after them.
        foreach (var obstacle in section.Obstacles.Concat(section.DummyObstacles))
            LoadObstacle(obstacles, obstacle, actorComponent, loadSubObstacle);
        foreach (var group in section.EnemySpawnPointGroupList)
        {
            var parent = Node<EnemySpawnPointGroupVisual>(group.GroupName ?? "", visual.Transform).Transform;
            foreach (var point in group.SpawnPoints)
            {
                var shown = EntityVisualFactory.CreateGroundPointVisual(point);
                // Move points become children of their spawn point; a point without any has a null
                // list.
                foreach (var move in point.MovePoints ?? [])
                    EntityVisualFactory.CreateSpawnMovePointVisual(move).Transform.SetParent(shown.Transform);
                shown.Transform.SetParent(parent);
                // For a SpawnPointVisual the name is read from its spawn data, so the point must
                // have been set before this call.
                shown.SetGameObjectName();
            }
        }
        CreateEventsVisuals(section.EventList, new SceneObject("EventParent", visual.Transform).Transform);
    }

    /// <summary>Each condition and each command of the stage's script has a visual that shows it.</summary>
    public void CreateEventsVisuals(List<GroundEvent> groundEvents, Transform parent)
    {
        foreach (var groundEvent in groundEvents)
        {
            var node = Node<GroundEventVisual>(groundEvent.EventName ?? "", parent);
            node.GroundEvent = groundEvent;
            var (conditions, commands) = (new SceneObject("Conditions", node.Transform).Transform,
                new SceneObject("Commands", node.Transform).Transform);
            // Twin gives null for a type without a visual, and the entry is then skipped while the
            // rest of the event is still built.
            foreach (var condition in groundEvent.Conditions)
                (Twin(condition, "GroundCondition", conditions) as GroundConditionVisual)?.SetCondition(condition);
            // Initialize and not SetCommand, because a command also needs its delegate.
            foreach (var command in groundEvent.Commands)
                (Twin(command, "GroundCommand", commands) as GroundCommandVisual)?.Initialize(command);
        }
    }

    /// <summary>
    /// Goes by the runtime type. A GroundCommandWave is looked up as "GroundCommandWaveVisual", and
    /// its node under parent is named "Wave".
    /// </summary>
    private static Component? Twin(object shown, string family, Transform parent)
    {
        var name = shown.GetType().Name;
        if (EventVisuals.TryGetValue(name + "Visual", out var type))
            return new SceneObject(name.Replace(family, ""), parent).AddComponent(type);
        Log.Warning($"Nothing shows a {name}.");
        return null;
    }

    /// <summary>
    /// The visual comes through the callback, but the handle is registered without waiting for it
    /// to be placed.
    /// </summary>
    public void LoadObstacle(Transform parent, GroundObstacle obstacle, BattleActorComponent? actorComponent, bool loadSubObstacle)
    {
        var handle = EntityVisualFactory.CreateObstacle(obstacle, actorComponent, visual =>
        {
            // The parent may have been destroyed while the obstacle was loading, for instance by a
            // rebuilt stage. The visual would then be left without a place, so it goes too.
            if (parent == null)
            {
                EngineObject.Destroy(visual.SceneObject);
                return;
            }
            visual.Transform.SetParent(parent);
            visual.SceneObject.SetActive(true);
            ActivatePoints(visual.EnemyPointsParent, obstacle.ObstacleSaveData?.ActiveEnemyPointIndices);
            ActivatePoints(visual.PlayerPointsParent, obstacle.ObstacleSaveData?.ActivePlayerPointIndices);
            visual.SetGameObjectName();
            // Sub-obstacles hang under this one and are created with EntityId.Invalid. Passing
            // true repeats this for each level, until an obstacle has no SubObstacles.
            if (loadSubObstacle)
                foreach (var below in obstacle.ObstacleSaveData?.SubObstacles ?? [])
                    LoadObstacle(visual.Transform, EntityFactory.CreateObstacle(EntityId.Invalid, below), actorComponent, true);
        });
        actorComponent?.AddObstacle(obstacle.EntityId, handle);
    }

    /// <summary>
    /// Switches each child by its index: with [0, 2] and four children, 0 and 2 are on, 1 and 3
    /// off. A null list turns all of them off, and an index beyond the last child has no effect.
    /// </summary>
    private static void ActivatePoints(SceneObject? parent, List<int>? active)
    {
        if (parent == null)
            return;
        for (var i = 0; i < parent.Transform.ChildCount; i++)
            parent.Transform.GetChild(i).SceneObject.SetActive(active?.Contains(i) == true);
    }
}
