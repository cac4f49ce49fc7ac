/*
 * Keeps a table from entity id to figure for each kind of thing in a battle, and is where the two
 * passes over a frame look figures up. Fighters, supporters and covers are stored as handles,
 * because their figures load while the battle runs; the other kinds are stored once the figure
 * exists. The plain finders answer with what is there now, while the Async ones run a callback now
 * or on arrival. Covers, bullets, beams and items leave their tables after a delay, and Release
 * ends everything with the battle.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Knows what shows each entity of one battle, and hands it what happened.</summary>
public sealed partial class BattleActorComponent(BattleSceneHandler parent)
{
    /// <summary>A figure that has just ended can still be found for so many logic frames.</summary>
    private const int RemovalFrames = 30;

    /// <summary>
    /// Holds figures that exist already. The three tables below hold handles, whose figure may
    /// still be loading or may have failed to load.
    /// </summary>
    private readonly Dictionary<EntityId, SkillActorVisual> skillActorTable = [];
    private readonly Dictionary<EntityId, AsyncVisualHandler<SupportActorVisual>> supporterTable = [];
    private readonly Dictionary<EntityId, AsyncVisualHandler<CharacterVisual>> actorTable = [];
    private readonly Dictionary<EntityId, AsyncVisualHandler<GroundObstacleVisual>> obstacleTable = [];
    private readonly Dictionary<EntityId, NormalAttackVisual> normalAttackBulletTable = [];
    private readonly Dictionary<EntityId, BeamVisual> beamTable = [];
    private readonly Dictionary<EntityId, BattleItemVisual> battleItemTable = [];
    /// <summary>
    /// Kept until Release, so a place outlives the figure that ended there.
    /// </summary>
    private readonly Dictionary<EntityId, Vector3> destroyedBulletDestinationTable = [];

    public BattleSceneHandler Parent { get; } = parent;

    /// <summary>Only those whose figure has come.</summary>
    public IEnumerable<CharacterVisual> Actors => Done(actorTable);

    public IEnumerable<SupportActorVisual> Supporters => Done(supporterTable);

    public IEnumerable<GroundObstacleVisual> Obstacles => Done(obstacleTable);

    public IEnumerable<BattleItemVisual> BattleItems => battleItemTable.Values;

    public IEnumerable<SkillActorVisual> SkillActors => skillActorTable.Values;

    /// <summary>No fighter and no supporter is still being loaded. Covers don't count.</summary>
    public bool IsActorLoaded() =>
        actorTable.Values.All(static handle => handle.IsDone) && supporterTable.Values.All(static handle => handle.IsDone);

    /// <summary>
    /// A lazy view of the live table: it is read while the caller enumerates, so adding an entry in
    /// the middle of the loop makes the enumeration throw. Handles that are loading or have failed
    /// are left out.
    /// </summary>
    private static IEnumerable<T> Done<T>(Dictionary<EntityId, AsyncVisualHandler<T>> table) where T : EntityVisual =>
        table.Values.Where(static handle => handle.Result != null).Select(static handle => handle.Result!);

    /// <summary>One figure that fails must not take the rest of the frame with it.</summary>
    internal static void Guard<T>(T subject, Action<T> action) => Guard(action, subject, static (told, shown) => told(shown));

    /// <summary>
    /// The owner is passed in as an argument so that callers can use static lambdas. The try covers
    /// what runs at once; a callback left on a handle runs later, under the guard in
    /// AsyncVisualHandler.Finish.
    /// </summary>
    private static void Guard<TOwner, T>(TOwner owner, T subject, Action<TOwner, T> action)
    {
        try
        {
            action(owner, subject);
        }
        catch (Exception error)
        {
            Log.Error($"While showing {subject}", error);
        }
    }

    // The figures that are there. The first under an id stays.

    public void AddCharacter(EntityId id, AsyncVisualHandler<CharacterVisual> characterVisual) => actorTable.TryAdd(id, characterVisual);

    public void AddSupportActor(EntityId id, AsyncVisualHandler<SupportActorVisual> supportActorVisual) =>
        supporterTable.TryAdd(id, supportActorVisual);

    public void AddObstacle(EntityId id, AsyncVisualHandler<GroundObstacleVisual> obstacleVisual) =>
        obstacleTable.TryAdd(id, obstacleVisual);

    public void AddSkillActor(EntityId id, SkillActorVisual skillActorVisual) => skillActorTable.TryAdd(id, skillActorVisual);

    public void AddNormalAttackVisual(EntityId id, NormalAttackVisual normalAttackVisual) =>
        normalAttackBulletTable.TryAdd(id, normalAttackVisual);

    public void AddBeamVisual(EntityId id, BeamVisual beamVisual) => beamTable.TryAdd(id, beamVisual);

    public void AddBattleItemVisual(EntityId id, BattleItemVisual battleItemVisual) => battleItemTable.TryAdd(id, battleItemVisual);

    /// <summary>
    /// The entry goes at once, but the figure isn't destroyed. Callbacks that already wait on the
    /// handle still run when the figure comes, since the handle itself holds them.
    /// </summary>
    public void RemoveCharacter(EntityId id) => actorTable.Remove(id);

    public void RemoveSupportActor(EntityId id) => supporterTable.Remove(id);

    public void RemoveObstacle(EntityId id) => RemoveLater(obstacleTable, id);

    public void RemoveNormalAttackVisual(EntityId id) => RemoveLater(normalAttackBulletTable, id);

    public void RemoveBeamVisual(EntityId id) => RemoveLater(beamTable, id);

    public void RemoveBattleItemVisual(EntityId id) => RemoveLater(battleItemTable, id);

    /// <summary>
    /// Removal is put off through the battle's routines, so records that name the id shortly
    /// afterwards still find the figure. An unknown id starts nothing, and without a battle the
    /// entry stays.
    /// </summary>
    private void RemoveLater<T>(Dictionary<EntityId, T> table, EntityId id)
    {
        if (table.ContainsKey(id))
            Parent.Battle?.Routines.StartCoroutine(CoRemove(table, id));
    }

    private static IEnumerator CoRemove<T>(Dictionary<EntityId, T> table, EntityId id)
    {
        yield return new WaitForLateUpdate(RemovalFrames);
        // Two removals may be under way for one id, as when a bullet hits and is then removed as a
        // skill entity. The second finds no entry and does nothing.
        table.Remove(id);
    }

    /// <summary>
    /// Unlike RemoveCharacter, this destroys the figure too. While the figure is loading, or after
    /// that failed, neither step is taken and the entry stays.
    /// </summary>
    public void ReleaseActor(EntityId id)
    {
        if (!actorTable.TryGetValue(id, out var handle) || handle.Result == null)
            return;
        EngineObject.Destroy(handle.Result.SceneObject);
        actorTable.Remove(id);
    }

    // Finding.

    public CharacterVisual? FindActor(EntityId id) => Result(actorTable, id);

    public SupportActorVisual? FindSupportVisual(EntityId id) => Result(supporterTable, id);

    public GroundObstacleVisual? FindObstacle(EntityId id) => Result(obstacleTable, id);

    public SkillActorVisual? FindSkillActorVisual(EntityId id) => skillActorTable.GetValueOrDefault(id);

    public BattleItemVisual? FindBattleItemVisual(EntityId id) => battleItemTable.GetValueOrDefault(id);

    public NormalAttackVisual? FindNormalAttackVisual(EntityId id) => normalAttackBulletTable.GetValueOrDefault(id);

    public BeamVisual? FindBeamVisual(EntityId id) => beamTable.GetValueOrDefault(id);

    /// <summary>
    /// Null stands alike for an unknown id, a figure still loading and one that couldn't be loaded.
    /// A caller who must tell an unknown id from the rest needs the Async finders, whose result is
    /// false for that case.
    /// </summary>
    private static T? Result<T>(Dictionary<EntityId, AsyncVisualHandler<T>> table, EntityId id) where T : EntityVisual =>
        table.TryGetValue(id, out var handle) && handle.Result != null ? handle.Result : null;

    /// <summary>Whatever shows it. The first kind that knows the id decides, even while it is loading.</summary>
    public EntityVisual? FindEntityVisual(EntityId id) =>
        actorTable.ContainsKey(id) ? FindActor(id)
        : supporterTable.ContainsKey(id) ? FindSupportVisual(id)
        : obstacleTable.ContainsKey(id) ? FindObstacle(id)
        : battleItemTable.TryGetValue(id, out var item) ? item
        : skillActorTable.GetValueOrDefault(id);

    public IEnumerable<CharacterVisual> FindAll(Func<CharacterVisual, bool> predicate) => Actors.Where(predicate);

    public CharacterVisual? FindActor(Func<CharacterVisual, bool> predicate) => Actors.FirstOrDefault(predicate);

    public SupportActorVisual? FindSupporter(Func<SupportActorVisual, bool> predicate) => Supporters.FirstOrDefault(predicate);

    /// <summary>Calls at once, or when the figure comes. False for an unknown id; then it is called with null.</summary>
    public bool FindActorAsync(EntityId id, Action<CharacterVisual?> action) => FindAsync(actorTable, id, action);

    public bool FindSupportAsync(EntityId id, Action<SupportActorVisual?> action) => FindAsync(supporterTable, id, action);

    public bool FindObstacleAsync(EntityId id, Action<GroundObstacleVisual?> action) => FindAsync(obstacleTable, id, action);

    /// <summary>
    /// An unknown id calls back with null before false is returned, so a caller who then tries
    /// another table must ignore that null. A finished handle calls back before this returns; a
    /// loading one keeps the callback and true comes first. Callbacks kept on one handle run in the
    /// order they were added, so held-back records reach a figure in frame order.
    /// </summary>
    private static bool FindAsync<T>(Dictionary<EntityId, AsyncVisualHandler<T>> table, EntityId id,
        Action<T?> action) where T : EntityVisual
    {
        if (!table.TryGetValue(id, out var handle))
        {
            action(null);
            return false;
        }
        handle.Find(action);
        return true;
    }

    public void ForEachActorAsync(Action<CharacterVisual?> action)
    {
        // Find may run the callback right here, and the callback may add or remove entries, so the
        // loop goes over a copy. A handle whose load failed passes null.
        foreach (var handle in actorTable.Values.ToArray())
            handle.Find(action);
    }

    public void ForEachObstacleAsync(Action<GroundObstacleVisual?> action)
    {
        foreach (var handle in obstacleTable.Values.ToArray())
            handle.Find(action);
    }

    // Where bullets have ended, for what they caused there.

    /// <summary>The first place stays.</summary>
    public void SetDestoryedBulletDestination(EntityId entityId, Vector3 destination) =>
        destroyedBulletDestinationTable.TryAdd(entityId, destination);

    /// <summary>
    /// The recorded end is tried first, so it wins over a figure that lingers in its table after
    /// ending. Then come a bullet's or beam's destination and an item's present position. Zero
    /// means that nothing is known, which a caller can't tell from a place at the origin.
    /// </summary>
    public Vector3 FindBulletDestination(Entity? entity)
    {
        if (entity is null || entity.EntityId == EntityId.Invalid)
            return Vector3.Zero;
        var id = entity.EntityId;
        return destroyedBulletDestinationTable.TryGetValue(id, out var known) ? known
            : normalAttackBulletTable.TryGetValue(id, out var bullet) && bullet != null ? bullet.Destination
            : beamTable.TryGetValue(id, out var beam) && beam != null ? beam.Destination
            : battleItemTable.TryGetValue(id, out var item) && item != null ? item.Transform.Position
            : Vector3.Zero;
    }

    /// <summary>The battle is over: nothing moves any more, and figures that still come go at once.</summary>
    public void Release()
    {
        destroyedBulletDestinationTable.Clear();
        // Figures that have ended can still be in the tables, hence the null test on each.
        foreach (var visual in (IEnumerable<Behaviour>)[.. Actors, .. Supporters, .. Obstacles, .. BattleItems, .. SkillActors,
            .. beamTable.Values, .. normalAttackBulletTable.Values])
            if (visual != null)
                visual.StopAllRoutines();
        // Entries stay in their tables; what changes is the fate of figures still on their way.
        ReleaseLoading(actorTable);
        ReleaseLoading(supporterTable);
        ReleaseLoading(obstacleTable);
    }

    private static void ReleaseLoading<T>(Dictionary<EntityId, AsyncVisualHandler<T>> table) where T : EntityVisual
    {
        // Assigning replaces the waiting callbacks instead of joining them, so none of those runs
        // once the battle is over. Finished handles are skipped because Finish doesn't call
        // Completed a second time.
        foreach (var handle in table.Values)
            if (!handle.IsDone)
                handle.Completed = static visual => EngineObject.Destroy(visual == null ? null : visual.SceneObject);
    }
}
