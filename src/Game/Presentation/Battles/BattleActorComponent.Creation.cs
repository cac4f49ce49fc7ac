/*
 * Walks the records of one logic frame that add, fire or remove things, list by list, and turns
 * them into table entries or calls on figures. Spawn comes first because the later lists look up
 * users, targets and covers by id, and an id without an entry is passed over. Each sends every
 * record through Guard, so one that throws is logged and the next still runs. A figure that is
 * still loading gets its records on arrival, through the handle kept under its id.
 */
namespace Zorv.Presentation;

/// <summary>Shows what skills let loose: the figure of a skill's user.</summary>
internal interface ISkillUserVisual
{
    public void ApplyAreaSpawned(EffectAreaSpawnedEventArgs snapshot);

    public void ApplyAuraSpawned(AuraEventArgs snapshot);

    public void ApplyBeamSpawned(BeamEventArgs snapshot, CharacterVisual? target);

    public void ApplyNormalAttackSpawned(NormalAttackSpawnedEventArgs snapshot, CharacterVisual? target);

    public void ApplyProjectileSpawned(ProjectileSpawnedEventArgs snapshot, CharacterVisual? target);
}

/// <summary>The first pass over a logic frame: what comes, is let loose, or goes. Each list is done before the next begins.</summary>
public sealed partial class BattleActorComponent
{
    public void ApplyCreation(BattleEventSnapshot? eventSnapshot)
    {
        if (eventSnapshot is not BattleEventSnapshot frame)
            return;
        Each(frame.BattleEntitySpawnedSnapshots, static (all, record) => all.Spawn(record.Entity));
        Each(frame.EffectAreaSpawnedSnapshots,
            static (all, record) => all.TellUser(record.InvokerId, user => user.ApplyAreaSpawned(record)));
        Each(frame.BeamSpawnedSnapshots,
            static (all, record) => all.TellUser(record.InvokerId, record.TargetId,
                (user, target) => user.ApplyBeamSpawned(record, target)));
        Each(frame.AuraSpawnedSnapshots, static (all, record) => all.TellUser(record.InvokerId, user => user.ApplyAuraSpawned(record)));
        Each(frame.NormalAttackSpawnedSnapshots,
            static (all, record) => all.TellUser(record.InvokerId, record.TargetId,
                (user, target) => user.ApplyNormalAttackSpawned(record, target)));
        // A hit starts the delayed removal, so the bullet is still in its table when the removed
        // skill entities come up below, and can be told to expire.
        Each(frame.NormalAttackHitSnapshots, static (all, record) => all.RemoveNormalAttackVisual(record.ProjectileId));
        Each(frame.ProjectileSpawnedSnapshots,
            static (all, record) => all.TellUser(record.InvokerId, record.TargetId,
                (user, target) => user.ApplyProjectileSpawned(record, target)));
        // A cover taken away here can be found for RemovalFrames more, which lets the destroy and
        // state records below reach it within the same frame.
        Each(frame.BattleEntityRemovedSnapshots, static (all, record) => all.Remove(record));
        Each(frame.SkillEntityRemovedSnapshots, static (all, record) => all.RemoveSkillEntity(record.EntityId));
        Each(frame.ObstacleDestroySnapshots,
            static (all, record) => all.FindObstacleAsync(record.EntityId,
                obstacle => Show(obstacle, all, static (shown, known) => shown.ApplyDestroyed(known))));
        Each(frame.ObstacleStateChangeSnapshots,
            static (all, record) => all.FindObstacleAsync(record.EntityId,
                obstacle => Show(obstacle, all, static (shown, known) => shown.ApplyStateChanged(known))));
    }

    /// <summary>Most frames tell little, so `process` brings nothing of its own along.</summary>
    private void Each<T>(IEnumerable<T>? records, Action<BattleActorComponent, T> process)
    {
        // The snapshot may leave a list null, which counts as empty.
        if (records == null)
            return;
        foreach (var record in records)
            Guard(this, record, process);
    }

    /// <summary>
    /// `with` travels beside the figure so that callers can pass a static lambda. A null figure,
    /// from an unknown id or a failed load, ends here.
    /// </summary>
    private static void Show<TVisual, TWith>(TVisual? visual, TWith with, Action<TVisual, TWith> action) where TVisual : EntityVisual
    {
        if (visual != null)
            action(visual, with);
    }

    /// <summary>The user may fight, help from afar or have no figure at all.</summary>
    private void TellUser(EntityId id, Action<ISkillUserVisual> tell)
    {
        // For an unknown id Tell gets null, does nothing, and the finder returns false, so the
        // search moves on to the next table. A known id returns true even while its figure is
        // loading or after that failed, so `tell` runs at most once.
        if (FindActorAsync(id, Tell) || FindSupportAsync(id, Tell))
            return;
        Tell(FindSkillActorVisual(id));

        void Tell(EntityVisual? visual)
        {
            if (visual != null && visual is ISkillUserVisual user)
                tell(user);
        }
    }

    /// <summary>The target's figure comes first; it stays null for whatever is no fighter.</summary>
    private void TellUser(EntityId id, EntityId targetId, Action<ISkillUserVisual, CharacterVisual?> tell) =>
        FindActorAsync(targetId, target => TellUser(id, user => tell(user, target)));

    /// <summary>
    /// Fighters, vehicles, covers and supporters are entered as handles as soon as their figure is
    /// asked for, so records of the same frame can wait on them. A type without a case gets no
    /// figure. The first matching case wins, so a narrower type must stand above a wider one.
    /// </summary>
    private void Spawn(BattleEntity? entity)
    {
        switch (entity)
        {
            case TSSCharacter vehicle:
                AddCharacter(vehicle.EntityId, EntityVisualFactory.CreateTSS(vehicle, this, Activate));
                break;
            case Character character:
                AddCharacter(character.EntityId, EntityVisualFactory.CreateCharacter(character, this, Activate));
                break;
            case GroundObstacle obstacle:
                AddObstacle(obstacle.EntityId, EntityVisualFactory.CreateObstacle(obstacle, this, Activate));
                break;
            case BattleItem item:
                // No handle is stored for an item: until Place has run, its id finds nothing and
                // records about it are dropped.
                EntityVisualFactory.CreateBattleItem(this, item, visual => Place(item, visual));
                break;
            case SupportActor supporter:
                AddSupportActor(supporter.EntityId, EntityVisualFactory.CreateSupportActor(supporter, this, Activate));
                break;
            case SkillActor actor:
                // The factory hands back the figure itself, so it can be found at once.
                AddSkillActor(actor.EntityId, EntityVisualFactory.CreateSkillActor(actor, this));
                break;
        }
    }

    private static void Activate(EntityVisual visual) => visual.SceneObject.SetActive(true);

    /// <summary>One that was taken away while its figure was loaded is never laid down.</summary>
    private void Place(BattleItem item, BattleItemVisual? visual)
    {
        if (visual == null)
            return;
        // `!= true` also covers a battle that is null, so a late figure is destroyed then too.
        if (Parent.Battle?.BattleItems.Contains(item) != true)
        {
            EngineObject.Destroy(visual.SceneObject);
            return;
        }
        Activate(visual);
        AddBattleItemVisual(item.EntityId, visual);
    }

    /// <summary>The entities' figures stay where they are; they only hear of nothing more.</summary>
    private void Remove(BattleEntityRemovedEventArgs record)
    {
        // Fighters and supporters leave their tables at once, so later records under their id
        // reach nobody. Covers and items stay for RemovalFrames more.
        switch (record.Entity)
        {
            case Character:
                RemoveCharacter(record.EntityId);
                break;
            case SupportActor:
                RemoveSupportActor(record.EntityId);
                break;
            case GroundObstacle:
                RemoveObstacle(record.EntityId);
                break;
            // Without a loaded figure this case doesn't match and nothing happens; Place checks
            // the battle's items when the figure comes.
            case BattleItem when FindBattleItemVisual(record.EntityId) is BattleItemVisual item:
                item.ApplyBattleItemDestroyed(record, this);
                RemoveBattleItemVisual(record.EntityId);
                break;
        }
    }

    private void RemoveSkillEntity(EntityId id)
    {
        // The id may be a bullet's or a beam's. The bullet is told to expire first and its entry
        // goes later.
        if (FindNormalAttackVisual(id) is NormalAttackVisual bullet && bullet != null)
        {
            bullet.Expire();
            RemoveNormalAttackVisual(id);
            return;
        }
        // An id that is no beam's either is ignored, since RemoveLater looks into the table first.
        RemoveBeamVisual(id);
    }
}
