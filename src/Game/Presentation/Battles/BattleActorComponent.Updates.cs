namespace Zorv.Presentation;

/// <summary>The second pass over a logic frame: what happened to those who are there.</summary>
public sealed partial class BattleActorComponent
{
    public void ApplyLogicUpdate(BattleEventSnapshot? eventSnapshot)
    {
        if (eventSnapshot is not { } frame)
            return;
        Each(frame.CharacterFormConversionSnapshots, record => TellActor(record.EntityId, actor => actor.ApplyFormConversion(record)));
        Each(frame.TssInteractionSnapshots, ShowRide);
        Each(frame.ActionInterruptedSnapshots, record => TellActor(record.EntityId, actor => actor.ApplyActionInterrupted(record)));
        Each(frame.ActionChangeSnapshots, record => TellActor(record.EntityId, actor => actor.ApplyActionChanged(record)));
        Each(frame.AttackResultSnapshots, record => TellTarget(record.Target.EntityId, actor => actor.ApplyHitResult(record), cover => cover.ApplyHitResult(record)));
        Each(frame.StatusResistSnapshots, record => TellTarget(record.EntityId, actor => actor.ApplyLogicEffectResist(record), cover => cover.ApplyLogicEffectResist(record)));
        Each(frame.LogicEffectImmuneSnapshots, record => TellActor(record.TargetId, actor => actor.ApplyImmune(record)));
        Each(frame.LifeGainSnapshots, record => TellActor(record.TargetId, actor => actor.ApplyLifeGain(record)));
        Each(frame.SkillCardSnapshots, record => Parent.UIBattle?.Apply(record));
        Each(frame.SupportActorChangeSnapshots, ShowSupport);
        if (frame.DamageUpdatedSnapshot is { } damage)
            Guard(damage, record => Parent.UIBattle?.RefreshDamageMeter(record));
        Each(frame.BattleItemActivatedSnapshots, record => FindBattleItemVisual(record.EntityId)?.ApplyBattleItemActivated(record, this));
        Each(frame.BattleItemRecognizedSnapshots, record => FindBattleItemVisual(record.EntityId)?.ApplyBattleItemRecognized(record, this));
        Each(frame.BattleItemEffectedSnapshots, record => FindBattleItemVisual(record.EntityId)?.ApplyBattleItemEffected(record, this));
        Each(frame.LogicEffectHitSnapshots, record => TellTarget(record.TargetId, actor => actor.ApplyLogicEffectHit(record), cover => cover.ApplyLogicEffectHit(record)));
        Each(frame.GroundNodeChangeSnapshots, record => TellActor(record.EntityId, actor => actor.ApplyGroundNodeChanged(record)));
        Each(frame.StatusAddedSnapshots, record => TellActor(record.EntityId, actor => actor.ApplyStatusAdded(record)));
        Each(frame.StatusRemovedSnapshots, record => TellActor(record.EntityId, actor => actor.ApplyStatusRemoved(record)));
        Each(frame.CharacterPhaseChangedSnapshots, record => TellActor(record.EntityId, actor => actor.ApplyPhaseChanged(record)));
    }

    private bool TellActor(EntityId id, Action<CharacterVisual> tell) => FindActorAsync(id, visual =>
    {
        if (visual != null)
            tell(visual);
    });

    /// <summary>Who was hit may be a cover.</summary>
    private void TellTarget(EntityId id, Action<CharacterVisual> tell, Action<GroundObstacleVisual> tellCover)
    {
        if (!TellActor(id, tell))
            FindObstacleAsync(id, cover => Show(cover, tellCover, static (shown, told) => told(shown)));
    }

    private void ShowRide(CharacterInteractWithTSSEventArgs record)
    {
        TellActor(record.EntityId, actor => actor.ApplyInteractionWithTSS(record));
        TellActor(record.TSSEntityId, vehicle => vehicle.ApplyInteractionWithTSS(record));
        FindSupportAsync(record.EntityId, supporter => Show(supporter, record, static (shown, ride) => shown.ApplyInteractionWithTSS(ride)));
    }

    private void ShowSupport(SupportSkillEventArgs record)
    {
        if (record.State != SkillCardState.Used)
            return;
        // As it is when her figure is there.
        FindSupportAsync(record.EntityId, supporter => Show(supporter, this, (shown, all) => shown.ApplyActionChanged(
            new ActionChangedEventArgs(record.EntityId, shown.SupportActor!.CurrentBehavior, shown.SupportActor.CurrentActionState, false), all)));
    }
}
