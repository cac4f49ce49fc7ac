/*
 * Builds the scene objects for the entities of a battle. Characters, turrets, supporters and
 * obstacles load a template by address: the caller gets a handle at once, and Complete later
 * copies the template, initializes the copy, calls back and finishes the handle. Battle items load
 * too but answer only through their callback. Skill actors and ground points need no template and
 * are built and returned directly. The Face extensions at the end are also used by the visuals
 * themselves to turn their figures.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Makes what shows an entity. Whatever has a template comes later: its handle waits, and ends without a figure when there is none.
/// </summary>
public static class EntityVisualFactory
{
    public static AsyncVisualHandler<CharacterVisual> CreateCharacter(Character character, BattleActorComponent battleActorComponent,
        Action<CharacterVisual>? callback)
    {
        ArgumentNullException.ThrowIfNull(character);
        var address = "Character/" + Model(character.CharacterId);
        return Create<CharacterVisual, CharacterVisual>(address, visual => visual.Initialize(character, battleActorComponent), callback);
    }

    /// <summary>
    /// The handle is typed as CharacterVisual, so callers can hold it beside those of
    /// CreateCharacter, while the callback still gets the TSSVisual.
    /// </summary>
    public static AsyncVisualHandler<CharacterVisual> CreateTSS(TSSCharacter character, BattleActorComponent battleActorComponent,
        Action<TSSVisual>? callback)
    {
        ArgumentNullException.ThrowIfNull(character);
        var address = "Arms/" + Model(character.CharacterId);
        return Create<TSSVisual, CharacterVisual>(address, visual => visual.Initialize(character, battleActorComponent), callback);
    }

    public static AsyncVisualHandler<SupportActorVisual> CreateSupportActor(SupportActor supportActor,
        BattleActorComponent battleActorComponent, Action<SupportActorVisual>? callback)
    {
        ArgumentNullException.ThrowIfNull(supportActor);
        var address = "Character/" + Model(supportActor.CharacterId);
        // A student's figure serves both ways: here she only helps.
        var handle = new AsyncVisualHandler<SupportActorVisual>();
        // Loads the bare SceneObject and not a SupportActorVisual, because the template may lack
        // that component; Supporter adds it to the copy. This is why Create can't be used.
        Load<SceneObject>(address,
            template => Complete(handle, address, () => Supporter(template),
                visual => visual.Initialize(supportActor, battleActorComponent), callback));
        return handle;
    }

    public static AsyncVisualHandler<GroundObstacleVisual> CreateObstacle(GroundObstacle obstacle,
        BattleActorComponent? battleActorComponent, Action<GroundObstacleVisual>? callback) =>
        Create<GroundObstacleVisual, GroundObstacleVisual>("Obstacle/New/" + obstacle.Data?.UniqueName, visual =>
        {
            // Init comes first, so the position and direction set after it are the ones that stay.
            visual.Init(obstacle, battleActorComponent);
            visual.Transform.Position = MathHelper.ConvertToVisual(obstacle.Position2D, obstacle.PositionHeight);
            visual.Transform.Face(obstacle.Direction);
        }, callback);

    /// <summary>Called back with null when nothing shows the item.</summary>
    public static void CreateBattleItem(BattleActorComponent battleActorComponent, BattleItem battleItem,
        Action<BattleItemVisual?> callback)
    {
        // A missing skill, a missing entity name and an entry without an effect all end in the
        // same way. The callback then runs at once, before this method returns.
        if (VisualEffectDataRepository.Instance.Find(battleItem.SkillId)?.BattleItemTable.GetValueOrDefault(
            battleItem.EntityName)?.Effect is not VisualEffectData effect)
        {
            callback(null);
            return;
        }
        // Doesn't go through Complete, so an error in Initialize is not caught here.
        Load<BattleItemVisual>("BattleItem/" + effect.PrefabPath, template =>
        {
            if (template == null)
            {
                callback(null);
                return;
            }
            var visual = SceneObject.Instantiate(template);
            visual.Initialize(battleActorComponent, battleItem);
            callback(visual);
        });
    }

    public static SkillActorVisual CreateSkillActor(SkillActor skillActor, BattleActorComponent battleActorComponent)
    {
        var visual = new SceneObject().AddComponent<SkillActorVisual>();
        visual.Initialize(battleActorComponent, skillActor);
        return visual;
    }

    public static GroundSpawnPointBaseVisual CreateGroundPointVisual(SpawnPointBase point)
    {
        var node = new SceneObject();
        // A point of neither spawn type is shown as a place of skill use.
        GroundSpawnPointBaseVisual visual = point switch
        {
            SpawnPoint => node.AddComponent<SpawnPointVisual>(),
            RandomSpawnPoint => node.AddComponent<RandomSpawnPointVisual>(),
            _ => node.AddComponent<SkillUsePointVisual>(),
        };
        // The point is handed over before the object is named.
        visual.SetSpawnPoint(point);
        Place(visual.Transform, point);
        visual.SetGameObjectName();
        return visual;
    }

    public static SpawnMovePointVisual CreateSpawnMovePointVisual(SpawnMovePoint point)
    {
        var visual = new SceneObject("MovePoint").AddComponent<SpawnMovePointVisual>();
        visual.MovePoint = point;
        Place(visual.Transform, point);
        return visual;
    }

    private static void Place(Transform node, GroundPoint point)
    {
        node.Position = MathHelper.ConvertToVisual(point.Position, point.PositionHeight);
        node.Face(point.Direction);
    }

    /// <summary>Along the ground.</summary>
    internal static void Face(this Transform node, Vec2 direction) => node.Face(MathHelper.ConvertToVisual(direction));

    internal static void Face(this Transform node, Vector3 direction)
    {
        // The squared length is compared, so anything up to 0.00001 long is too short to give a
        // direction. The node then keeps its rotation, as with a projectile that hasn't moved.
        if (direction.LengthSquared() > 1e-10f)
            node.Rotation = Angles.Look(direction);
    }

    private static string Model(long characterId) => DataManager.Need<CharacterData>().GetCharacterData(characterId).ModelPrefabName;

    private static void Load<T>(string address, Action<T?> loaded) where T : class => ResourceService.LoadAsync(address, loaded);

    /// <summary>
    /// T is what the template holds and what both callbacks receive; THandle is the same type or a
    /// base of it, for the handle.
    /// </summary>
    private static AsyncVisualHandler<THandle> Create<T, THandle>(string address, Action<T> initialize,
        Action<T>? callback) where THandle : EntityVisual where T : THandle
    {
        var handle = new AsyncVisualHandler<THandle>();
        // The handle is made before the load starts because this callback needs it. Copying is
        // passed on as a function, so that it happens inside Complete's try block.
        Load<T>(address, template =>
            Complete(handle, address, () => template == null ? null : SceneObject.Instantiate(template), initialize, callback));
        return handle;
    }

    /// <summary>
    /// First she is set up, then made active, then told what she has missed. Whatever is wrong with her template, the waiting ends.
    /// </summary>
    private static void Complete<T, THandle>(AsyncVisualHandler<THandle> handle, string address, Func<T?> copy, Action<T> initialize,
        Action<T>? callback)
        where THandle : EntityVisual where T : THandle
    {
        // Declared outside the try block so that the catch can destroy a copy that is only half
        // set up.
        T? visual = null;
        try
        {
            visual = copy();
            if (visual != null)
            {
                initialize(visual);
                // Not called when there is no figure, unlike in CreateBattleItem: a caller who
                // must know of that has to watch the handle. An error thrown by the callback also
                // counts as a failure and costs the figure.
                callback?.Invoke(visual);
            }
            // A missing file was told already, once for all that look like that.
            else if (AssetLoader.Source.Find(address.ToLowerInvariant()) != null)
            {
                // Reached when the file exists but gave no figure of the wanted kind.
                Log.Warning($"'{address}' can't be shown: the battle goes on without it.");
            }
        }
        catch (Exception error)
        {
            Log.Error($"'{address}' can't be shown", error);
            if (visual != null)
                EngineObject.Destroy(visual.SceneObject);
            // The destroyed copy must not reach the handle; it is finished with null instead.
            visual = null;
        }
        // Outside the try block and reached from each branch: success, no template, or error.
        // Skipping it would leave those who wait on the handle waiting.
        handle.Finish(visual);
    }

    private static SupportActorVisual? Supporter(SceneObject? template)
    {
        if (template == null)
            return null;
        var copy = SceneObject.Instantiate(template);
        // A template made for supporters is ready as it is and needs no exchange.
        if (copy.GetComponent<SupportActorVisual>() is SupportActorVisual visual)
            return visual;
        // Switched off while the components are exchanged, so that the copy isn't active with both
        // of them on it.
        copy.SetActive(false);
        var fighter = copy.GetComponent<CharacterVisual>();
        visual = copy.AddComponent<SupportActorVisual>();
        // Must come before the fighter is destroyed, since the looks are read from it.
        visual.TakeLooks(fighter);
        // Destroyed at once and not later, so that it is gone before the copy becomes active. It
        // was never initialized, so its OnDestroy finds no camera, bar or battle to release.
        EngineObject.DestroyNow(fighter);
        copy.SetActive(true);
        return visual;
    }
}
