/*
 * Hands the records of one logic frame to the fighters, supporters, covers, items and battle
 * screen they concern, one list after another in a fixed order. It relies on the tables that
 * ApplyCreation fills, so that pass must have run for the frame, or a newcomer's first records are
 * lost. Each guards every record by itself. A record for a fighter, supporter or cover that is
 * still loading waits on its handle and is shown late rather than dropped.
 */
namespace Zorv.Presentation;

/// <summary>The second pass over a logic frame: what happened to the figures that are there.</summary>
public sealed partial class BattleActorComponent
{
    public void ApplyLogicUpdate(BattleEventSnapshot? eventSnapshot)
    {
        if (eventSnapshot is not BattleEventSnapshot frame)
            return;
        Each(frame.CharacterFormConversionSnapshots,
            static (all, record) => all.TellActor(record.EntityId, actor => actor.ApplyFormConversion(record)));
        Each(frame.TssInteractionSnapshots, static (all, record) => all.ShowRide(record));
        // Interruptions go ahead of action changes, so a figure with both in one frame gets the
        // interruption first.
        Each(frame.ActionInterruptedSnapshots,
            static (all, record) => all.TellActor(record.EntityId, actor => actor.ApplyActionInterrupted(record)));
        Each(frame.ActionChangeSnapshots,
            static (all, record) => all.TellActor(record.EntityId, actor => actor.ApplyActionChanged(record)));
        Each(frame.AttackResultSnapshots,
            static (all, record) => all.TellTarget(record.Target.EntityId, actor => actor.ApplyHitResult(record),
                cover => cover.ApplyHitResult(record)));
        Each(frame.StatusResistSnapshots,
            static (all, record) => all.TellTarget(record.EntityId, actor => actor.ApplyLogicEffectResist(record),
                cover => cover.ApplyLogicEffectResist(record)));
        Each(frame.LogicEffectImmuneSnapshots, static (all, record) => all.TellActor(record.TargetId, actor => actor.ApplyImmune(record)));
        Each(frame.LifeGainSnapshots, static (all, record) => all.TellActor(record.TargetId, actor => actor.ApplyLifeGain(record)));
        // Without a battle screen the record is dropped.
        Each(frame.SkillCardSnapshots, static (all, record) => all.Parent.UIBattle?.Apply(record));
        Each(frame.SupportActorChangeSnapshots, static (all, record) => all.ShowSupport(record));
        // This is a single record and not a list, so it goes to Guard directly instead of through
        // Each.
        if (frame.DamageUpdatedSnapshot is DamageUpdatedEventArgs damage)
            Guard(damage, record => Parent.UIBattle?.RefreshDamageMeter(record));
        Each(frame.BattleItemActivatedSnapshots,
            static (all, record) => all.FindBattleItemVisual(record.EntityId)?.ApplyBattleItemActivated(record, all));
        Each(frame.BattleItemRecognizedSnapshots,
            static (all, record) => all.FindBattleItemVisual(record.EntityId)?.ApplyBattleItemRecognized(record, all));
        Each(frame.BattleItemEffectedSnapshots,
            static (all, record) => all.FindBattleItemVisual(record.EntityId)?.ApplyBattleItemEffected(record, all));
        Each(frame.LogicEffectHitSnapshots,
            static (all, record) => all.TellTarget(record.TargetId, actor => actor.ApplyLogicEffectHit(record),
                cover => cover.ApplyLogicEffectHit(record)));
        Each(frame.GroundNodeChangeSnapshots,
            static (all, record) => all.TellActor(record.EntityId, actor => actor.ApplyGroundNodeChanged(record)));
        // A figure hears of all the frame's additions before any removal, whatever order they
        // happened in.
        Each(frame.StatusAddedSnapshots, static (all, record) => all.TellActor(record.EntityId, actor => actor.ApplyStatusAdded(record)));
        Each(frame.StatusRemovedSnapshots,
            static (all, record) => all.TellActor(record.EntityId, actor => actor.ApplyStatusRemoved(record)));
        Each(frame.CharacterPhaseChangedSnapshots,
            static (all, record) => all.TellActor(record.EntityId, actor => actor.ApplyPhaseChanged(record)));
    }

    /// <summary>
    /// The result says whether the id is a fighter's, not whether `tell` has run. It is true while
    /// the figure is loading, when `tell` comes later, and after a failed load, when `tell` is left
    /// out.
    /// </summary>
    private bool TellActor(EntityId id, Action<CharacterVisual> tell) => FindActorAsync(id, visual =>
    {
        if (visual != null)
            tell(visual);
    });

    /// <summary>The target may be a cover.</summary>
    private void TellTarget(EntityId id, Action<CharacterVisual> tell, Action<GroundObstacleVisual> tellCover)
    {
        // A cover's id has no entry among the fighters, so TellActor returns false and the covers
        // are tried. A fighter who is still loading returns true, and the covers aren't searched.
        if (!TellActor(id, tell))
            FindObstacleAsync(id, cover => Show(cover, tellCover, static (shown, told) => told(shown)));
    }

    private void ShowRide(CharacterInteractWithTSSEventArgs record)
    {
        // The rider may be a fighter or a supporter, so her id is tried in both tables, and the
        // one that lacks it does nothing. Rider and vehicle are told separately: if one is still
        // loading, the other doesn't wait.
        TellActor(record.EntityId, actor => actor.ApplyInteractionWithTSS(record));
        TellActor(record.TSSEntityId, vehicle => vehicle.ApplyInteractionWithTSS(record));
        FindSupportAsync(record.EntityId,
            supporter => Show(supporter, record, static (shown, ride) => shown.ApplyInteractionWithTSS(ride)));
    }

    private void ShowSupport(SupportSkillEventArgs record)
    {
        // The screen gets the record in every state; the figure acts on Used alone.
        Parent.UIBattle?.Apply(record);
        if (record.State != SkillCardState.Used)
            return;
        // As it is when her figure is there.
        FindSupportAsync(record.EntityId, supporter => Show(supporter, this, (shown, all) => shown.ApplyActionChanged(
            new ActionChangedEventArgs(record.EntityId, shown.SupportActor!.CurrentBehavior, shown.SupportActor.CurrentActionState, false),
            all)));
    }
}
