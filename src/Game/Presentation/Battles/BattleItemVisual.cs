/*
 * Shows one battle item through a single director that plays one clip at a time. The spawn and
 * interaction clips lead on to idle, and the destroy clip leads to Release, which notes the place
 * and destroys the object. Initialize must come before anything that reads BattleItem.
 */
namespace Zorv.Presentation;

/// <summary>Something that a skill has put down, or onto somebody.</summary>
public sealed class BattleItemVisual : EntityVisual
{
    public TimelineDirector? playableDirector;
    public Timeline? spawnTimeline, idleTimeline, interactionTimeline, destroyTimeline;
    public WrapMode idleTimelineWrapMode = WrapMode.Loop;

    private Action<TimelineDirector>? lastStoppedAction;
    private BattleActorComponent? battleActorComponent;

    public BattleItem? BattleItem { get; private set; }

    public bool IsAttachedToTarget { get; private set; }

    public void Initialize(BattleActorComponent battleActorComponent, BattleItem battleItem)
    {
        this.battleActorComponent = battleActorComponent;
        BattleItem = battleItem;
        BattleEntity = battleItem;
        // An item that isn't attached is placed once, by the Follow below; Update moves the
        // attached ones.
        IsAttachedToTarget = battleItem is AttachedBattleItem;
        Follow();
    }

    private void Follow()
    {
        Transform.Position = BattleItem!.PositionVisual;
        Transform.Face(BattleItem.Direction);
    }

    protected override void OnEnable() => PlayTimeline(spawnTimeline, WrapMode.Once, _ => Idle());

    protected override void Update()
    {
        if (IsAttachedToTarget)
            Follow();
    }

    private void Idle() => PlayTimeline(idleTimeline, idleTimelineWrapMode, null);

    public void ApplyBattleItemActivated(BattleItemActivatedEventArgs args, BattleActorComponent battleActorComponent)
    {
    }

    public void ApplyBattleItemRecognized(BattleItemRecognitionEventArgs args, BattleActorComponent battleActorComponent)
    {
    }

    public void ApplyBattleItemEffected(BattleItemEffectEventArgs args, BattleActorComponent battleActorComponent) =>
        PlayTimeline(interactionTimeline, WrapMode.Once, _ => Idle());

    public void ApplyBattleItemDestroyed(BattleEntityRemovedEventArgs args, BattleActorComponent battleActorComponent)
    {
        // PlayTimeline drops the follow-up when it has no clip or director, so Release must be
        // called directly here or the object would stay.
        if (destroyTimeline is null || playableDirector == null)
            Release();
        else
            PlayTimeline(destroyTimeline, WrapMode.Once, _ => Release());
    }

    private void PlayTimeline(Timeline? playableAsset, WrapMode wrapMode, Action<TimelineDirector>? stoppedAction)
    {
        // With nothing to play, the running clip and its follow-up are left alone. The second null
        // test uses the engine type's own comparison, which `is` bypasses.
        if (playableAsset is null || playableDirector is not TimelineDirector director || director == null)
            return;
        // Whatever was to follow the clip before doesn't.
        director.Stopped -= lastStoppedAction;
        // Stop must stand between unhooking the old follow-up and hooking the new one, so that a
        // Stopped raised by it runs neither.
        director.Stop();
        director.Time = 0;
        director.Timeline = playableAsset;
        director.Wrap = wrapMode;
        director.RebuildGraph();
        lastStoppedAction = stoppedAction;
        director.Stopped += stoppedAction;
        director.Play();
    }

    private void Release()
    {
        if (this == null)
            return;
        // The position has to be read before the object is destroyed; FindBulletDestination hands
        // it out afterwards.
        battleActorComponent?.SetDestoryedBulletDestination(BattleItem!.EntityId, Transform.Position);
        Destroy(SceneObject);
        // The path must match the one under which LoadSkill queues the item's prefab.
        if (GameMain.IsLowMemoryDevice
            && EffectPlayer.FindVisual(BattleItem!.SkillId)?.BattleItemTable.GetValueOrDefault(
                BattleItem.EntityName)?.Effect is VisualEffectData effect)
            ResourceService.Release("BattleItem/" + effect.PrefabPath);
    }
}
