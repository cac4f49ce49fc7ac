/*
 * Holds what acts on a character during battle: statuses, stat changes, lasting abilities,
 * immunities, shield, knockback, ammunition, cover, form and the ride on a support unit. Most
 * questions go to the processors for stats, lasting abilities, statuses and immunities, whose
 * answers are added up or joined. Changes are written to the character's state and mostly
 * announced by an event. A form is only requested here and entered later by CheckAndConvertForm,
 * and the removal of a lasting ability ends the form, shield and bullet overrides that hung on its
 * channel. StartInteractWithTSS and FinishInteractWithTSS form a pair, the second undoing the
 * statuses the first adds.
 */
namespace Zorv.Battles;

// Statuses, effects, ammunition, cover and forms of a character.
public partial class Character
{
    /// <summary>
    /// Reported as both coordinates when there was no previous node, so that a missing node can't
    /// be taken for the one at 0, 0.
    /// </summary>
    private const int NoNode = int.MinValue;

    public IReadOnlyCollection<HeroStatus>? StatusSet => StatusProcessor?.StatusSet;

    public List<ExpirableObjectHolder<StatusResult>>? RuntimeStatus => StatusProcessor?.RuntimeStatus;

    public override bool HasCrowdControl => StatusProcessor?.HasCrowdControl ?? false;

    /// <summary>
    /// Without a status processor nothing is forced, so callers can compare with None and need no
    /// null check.
    /// </summary>
    public HeroStatus ForceActionStatus => StatusProcessor?.ForceActionStatus ?? HeroStatus.None;

    public override bool HasStatus(HeroStatus status) => StatusProcessor?.HasStatus(status) ?? false;

    public override bool HasStatusImmune(HeroStatus status) => StatusProcessor?.HasImmune(status) ?? false;

    public void SetPermanentStatus(CharacterExcel characterExcel, List<HeroStatus>? statusList)
    {
        // StatusProcessor has to exist by now: the null-forgiving operator only quiets the
        // compiler and checks nothing at run time.
        StatusProcessor!.SetPermanentStatus(HeroService.GetPermanentStatus(characterExcel));
        StatusProcessor!.SetPermanentStatus(statusList);
    }

    /// <summary>The status takes effect at the character's next status step.</summary>
    public override void AddStatus(StatusParams args)
    {
        // These side effects come before the status is handed to the processor. For Confusion this
        // means that BreakOff judges by the statuses already in force, not by the one being added.
        switch (args.Status)
        {
            case HeroStatus.ConcentratedTarget:
                CharacterGroup.SetConcentratedTarget(this, args.ParameterNumber);
                StatusRemoved += ConcentratedTarget_Removed;
                break;
            case HeroStatus.Confusion:
                BreakOff();
                break;
            case HeroStatus.ImmuneDamageBySkillType:
                SetImmuneDamageBySkillTypes(args.Parameter);
                break;
            case HeroStatus.Untargetable:
                SetUntargetableException(args.Parameter, args.ParameterSecond);
                break;
        }
        StatusProcessor!.Add(args);
    }

    /// <summary>
    /// Called for the removal of other statuses too, hence the filter. The handler unsubscribes
    /// only when the mark is really gone, so a renewed mark keeps its place in the group.
    /// </summary>
    private void ConcentratedTarget_Removed(object? sender, StatusRemovedEventArgs e)
    {
        // The next mark may have come as the last one went.
        if (e.Status != HeroStatus.ConcentratedTarget || HasStatus(e.Status))
            return;
        StatusRemoved -= ConcentratedTarget_Removed;
        CharacterGroup.ReleaseConcentratedTarget(this);
    }

    public override void RemoveStatus(HeroStatus status)
    {
        StatusProcessor!.Remove(status);
        OnStatusWithdrawn(status);
    }

    public override void RemoveStatus(HeroStatus status, int sourceId)
    {
        StatusProcessor!.Remove(status, sourceId);
        OnStatusWithdrawn(status);
    }

    /// <summary>
    /// Counterpart of the switch in AddStatus. A status that sets something up there needs a
    /// matching case here, or its effect outlives an explicit removal. Confusion cuts the current
    /// action at both ends.
    /// </summary>
    private void OnStatusWithdrawn(HeroStatus status)
    {
        switch (status)
        {
            case HeroStatus.ConcentratedTarget:
                CharacterGroup.ReleaseConcentratedTarget(this);
                break;
            case HeroStatus.Confusion:
                BreakOff();
                break;
            case HeroStatus.ImmuneDamageBySkillType:
                ResetImmuneDamageBySkillTypes();
                break;
            case HeroStatus.Untargetable:
                ResetUntargetableException();
                break;
        }
    }

    private void BreakOff()
    {
        // An action imposed by a status is left to run, and so is a jump, which would otherwise be
        // cut off halfway.
        if (ForceActionStatus == HeroStatus.None && !IsOnJump)
            CurrentAction?.Interrupt();
    }

    public void ResistStatusAdd(bool hasImmune) => StatusResisted?.Invoke(this, new StatusResistEventArgs(EntityId, hasImmune));

    // Effects it carries: changed stats, lasting abilities, statuses, immunities.

    public override bool HasLogicEffectTemplateId(string templateId) => GetLogicEffectTemplateIdCount(templateId) > 0;

    /// <summary>
    /// A template counts once for each effect found, summed over the four processors: two stat
    /// changes and one status give 3. A missing processor for lasting abilities or statuses adds 0.
    /// </summary>
    public override int GetLogicEffectTemplateIdCount(string templateId) =>
        StatProcessor.GetLogicEffectTemplateIdCount(templateId) + (DotProcessor?.GetLogicEffectTemplateIdCount(templateId) ?? 0)
        + (StatusProcessor?.GetLogicEffectTemplateIdCount(templateId) ?? 0) + ImmuneProcessor.GetLogicEffectTemplateIdCount(templateId);

    public override int GetLogicEffectGroupIdCount(List<string> groupIds) =>
        StatProcessor.GetLogicEffectGroupIdCount(groupIds) + (DotProcessor?.GetLogicEffectGroupIdCount(groupIds) ?? 0)
        + (StatusProcessor?.GetLogicEffectGroupIdCount(groupIds) ?? 0) + ImmuneProcessor.GetLogicEffectGroupIdCount(groupIds);

    /// <summary>
    /// Stops at the first processor that says yes. The comparison with true turns the null of a
    /// missing processor into a no.
    /// </summary>
    public override bool HasLogicEffect(string groupId) =>
        StatProcessor.HasLogicEffect(groupId) || DotProcessor?.HasLogicEffect(groupId) == true
        || StatusProcessor?.HasLogicEffect(groupId) == true || ImmuneProcessor.HasLogicEffect(groupId);

    public override bool HasLogicEffect(int skillId, string groupId) =>
        StatProcessor.HasLogicEffect(skillId, groupId) || DotProcessor?.HasLogicEffect(skillId, groupId) == true
        || StatusProcessor?.HasLogicEffect(skillId, groupId) == true || ImmuneProcessor.HasLogicEffect(skillId, groupId);

    public override bool HasLogicEffect(LogicEffectCategory category) => GetLogicEffectCount(category) > 0;

    public override int GetLogicEffectCount(LogicEffectCategory category) =>
        StatProcessor.GetLogicEffectCategoryCount(category) + (DotProcessor?.GetLogicEffectCategoryCount(category) ?? 0)
        + (StatusProcessor?.GetLogicEffectCategoryCount(category) ?? 0) + ImmuneProcessor.GetLogicEffectCategoryCount(category);

    /// <summary>Statuses are not asked.</summary>
    public override bool HasLogicEffect(Predicate<LogicEffect> predicate)
    {
        foreach (var holder in StatProcessor.RuntimeEffects)
            if (predicate(holder.Value))
                return true;
        foreach (var holder in ImmuneProcessor.RuntimeImmunes)
            if (predicate(holder.Value))
                return true;
        // Lasting abilities are matched through the effect they would be dispelled as; those
        // without one are passed over.
        foreach (var holder in DotProcessor.ExpirableAbilities)
            if (holder.Value.LogicEffectToDispel is LogicEffect effect && predicate(effect))
                return true;
        return false;
    }

    public override void RemoveLogicEffect(int skillId)
    {
        StatProcessor.MarkRemove(skillId);
        DotProcessor.MarkRemove(skillId);
        StatusProcessor!.Remove(skillId);
        // The shield goes only if this same skill made it, since CurrentShield is shared by all
        // skills.
        RemoveShield(skillId);
    }

    /// <summary>
    /// Whatever processor the caller passes, the base gets this character's own.
    /// </summary>
    public override void Dispel(LogicEffectCategory category, int count, StatusProcessor? statusProcessor) =>
        base.Dispel(category, count, StatusProcessor);

    public List<ExpirableObjectHolder<StatChangeEffect>> RuntimeEffects => StatProcessor.RuntimeEffects;

    public override void AddStatChangeEffect(StatChangeEffect? effect)
    {
        if (effect is null)
            return;
        StatProcessor.AddRuntime(effect);
        // Only effects that SkillService picks out are announced, each as a single debuff, and
        // only after the stat change has been added.
        if (SkillService.IsSyncDebuffTarget(effect))
            OnDebuffAdded(new DebuffEventArgs(effect.InvokerEntityId, effect, 1));
    }

    public void OnDebuffAdded(DebuffEventArgs e) => DebuffAdded?.Invoke(this, e);

    // Shield and knockback.

    public void AttachShield(ExpirableObjectHolder<DotAbility>? dotAbility, ShieldEffect shieldEffect)
    {
        // The old shield is stopped before a new one is built, as there is room for only one. With
        // a null ability the call merely removes the shield.
        RemoveShield();
        if (dotAbility is not null)
            CurrentShield = new ShieldInfo(this, dotAbility, shieldEffect);
    }

    public void RemoveShield()
    {
        CurrentShield?.Stop();
        CurrentShield = null;
    }

    public void RemoveShield(int skillId)
    {
        // With no shield the left side is null, which equals no skill id, so nothing happens.
        if (CurrentShield?.SkillId == skillId)
            RemoveShield();
    }

    public void AttachKnockback(KnockbackEffect? effect)
    {
        // A knockback under way is stopped first, so two never push at once. A null effect, or a
        // character no longer alive, leaves it with none.
        CurrentKnockbackInfo?.StopKnockbackMove();
        CurrentKnockbackInfo = effect is null || !Alive ? null : new KnockbackInfo(this, effect);
    }

    // Ammunition.

    private long MaxBulletCount => CurrentStat[StatType.MaxBulletCount];

    /// <summary>
    /// Fills up silently; ReloadAmmo sets the same count but also raises AmmoReloaded.
    /// </summary>
    public void InitAmmo() => BulletCount = MaxBulletCount;

    public void ReloadAmmo()
    {
        BulletCount = MaxBulletCount;
        AmmoReloaded?.Invoke(this, EventArgs.Empty);
    }

    public void ChangeBulletCount(long value)
    {
        var previous = BulletCount;
        // Keeps the count between 0 and the maximum: with a maximum of 30, 35 becomes 30 and -2
        // becomes 0. Taking the lower bound last means that even a negative maximum gives 0.
        BulletCount = Math.Max(0, Math.Min(value, MaxBulletCount));
        // Raised even if the count hasn't changed; handlers can compare the two values.
        BulletCountChanged?.Invoke(this, new CharacterBulletCountChangedEventArgs(EntityId, previous, BulletCount));
    }

    // Cover and place.

    public void Cover(GroundObstacle? obstacle)
    {
        // Null is ignored and doesn't mean leaving cover; that takes Uncover.
        if (obstacle is null)
            return;
        LinkedObstacle = obstacle;
        CoverStateChanged?.Invoke(this, new CoverStateChangedEventArgs(EntityId, obstacle.EntityId, CoverState.Covered));
    }

    public void Uncover()
    {
        if (LinkedObstacle is not GroundObstacle obstacle)
            return;
        // Raised while LinkedObstacle is still set, so a handler can still look up the obstacle
        // being left.
        CoverStateChanged?.Invoke(this, new CoverStateChangedEventArgs(EntityId, obstacle.EntityId, CoverState.NotCovered));
        LinkedObstacle = null;
    }

    public GroundObstacle? GetLinkedObstacle() => LinkedObstacle;

    public override void SetNearestGroundNode(GroundNode? node)
    {
        // Has to be read before the base call replaces it. The event carries only the old
        // coordinates, and the new node is read from the character itself.
        var previous = NearestGroundNode;
        base.SetNearestGroundNode(node);
        GroundNodeChanged?.Invoke(this,
            new CharacterGroundNodeChangedEventArgs(EntityId, this, previous?.X ?? NoNode, previous?.Y ?? NoNode));
    }

    // Forms.

    /// <summary>The character enters the form when it next decides what to do.</summary>
    public void RequestFormConversion(ExpirableObjectHolder<DotAbility>? effect, int channel, bool isFormConversed,
        bool releaseFormConversionRequired, int releaseFormConversionDuration, LogicEffectEndCondition endCondition,
        int endConditionArgument, bool disableUseSkill)
    {
        // A later request replaces one still waiting, so only the newest form is entered.
        FormToConvert = new FormConversionInfo(this, effect, channel, endCondition, endConditionArgument, isFormConversed,
            releaseFormConversionRequired, releaseFormConversionDuration, disableUseSkill);
        // The current form is on its way out, so its end condition must not ask for yet another
        // form in the meantime.
        CurrentForm.StopConditionChecker();
    }

    /// <summary>Ends what lived on the channel of a lasting ability, unless another one of the channel runs on.</summary>
    private void Battle_DotAbilityRemoved(object? sender, DotEventArgs e)
    {
        // The battle reports removals for all its entities, so those of others are dropped here.
        if (e.TargetId != EntityId)
            return;
        if (CurrentForm.Channel == e.Channel)
        {
            // If another ability keeps the channel alive, nothing that depends on the channel has
            // ended, and the rest of the method can be skipped as well.
            if (IsChannelRunning(e.Channel))
                return;
            // Asks for the plain form: no effect behind it, channel -1, not conversed, no release
            // and no end condition.
            RequestFormConversion(null, -1, false, false, 0, LogicEffectEndCondition.None, 0, false);
        }
        if (CurrentShield?.Channel == e.Channel)
        {
            if (IsChannelRunning(e.Channel))
                return;
            RemoveShield();
        }
        if (BulletTypeOverrideTable.Count > 0)
        {
            if (IsChannelRunning(e.Channel))
                return;
            BulletFactors.RemoveChannel(BulletTypeOverrideTable, e.Channel);
        }
        // The armor factors are kept per channel and skill slot, so both the question and the
        // removal use the pair.
        if (BulletArmorDamageFactorOverrideTable.Count > 0 && !IsChannelRunning(e.Channel, e.SkillSlot))
            BulletFactors.RemoveChannel(BulletArmorDamageFactorOverrideTable, e.Channel, e.SkillSlot);
    }

    // Riding a support unit.

    public void StartInteractWithTSS(TSSCharacter tss)
    {
        IsInteractWithTSS = true;
        // Interrupted before it is dropped, since afterwards there is no reference left to stop it
        // by. With no action, CurrentActionProgress is None.
        CurrentAction?.Interrupt();
        CurrentAction = null;
        // FinishInteractWithTSS removes these same three statuses, so one added here must be
        // removed there too.
        AddStatus(new StatusParams(HeroStatus.Untargetable, int.MaxValue, false));
        AddStatus(new StatusParams(HeroStatus.ImmuneDamageAttack, int.MaxValue, false));
        AddStatus(new StatusParams(HeroStatus.ImmuneDamageAll, int.MaxValue, false));
        InteractWithTSS?.Invoke(this, new CharacterInteractWithTSSEventArgs(EntityId, tss.EntityId, true));
    }

    /// <summary>The rider steps off beside the unit, as near as possible to its own place on the way.</summary>
    public void FinishInteractWithTSS(TSSCharacter tss)
    {
        // The search for a place starts from NearestGroundNode, so the rider is first put on the
        // unit's node.
        SetNearestGroundNode(tss.NearestGroundNode);
        // If no place beside the unit is found, the nearest walkable node where one can stay is
        // taken.
        var place = FindPlaceBeside(tss) ?? BattleCache.Ground.Grid.FindNearestCanStayNode(tss.Position2D, GroundNodeType.WalkAble)!;
        // FindPlaceBeside may have moved the rider to a node of its path while searching, so node
        // and position are both set again to the final place.
        SetNearestGroundNode(place);
        SetPosition(place.Position2D);
        IsInteractWithTSS = false;
        RemoveStatus(HeroStatus.Untargetable);
        RemoveStatus(HeroStatus.ImmuneDamageAttack);
        RemoveStatus(HeroStatus.ImmuneDamageAll);
        InteractWithTSS?.Invoke(this, new CharacterInteractWithTSSEventArgs(EntityId, tss.EntityId, false));
    }

    private GroundNode? FindPlaceBeside(TSSCharacter tss)
    {
        // Without beacons there is no way to follow, so the caller falls back on the ground grid.
        if (CharacterGroup.FormationBeacons.Count == 0)
            return null;
        if (CharacterGroup.FindFormationBeacon(this) is GroundFormationBeacon beacon)
        {
            var ratio = beacon.GetPositionRatioInFormationBeaconPath();
            if (beacon.PathList is { Count: > 0 } path)
            {
                // Turns the share of the path covered into an index: a ratio of 0.5 on 9 nodes
                // gives 0.5 * 8 = 4, the middle node. The lower bound catches a negative ratio;
                // the ratio must not exceed 1, or the index would run past the end.
                var node = path[Math.Max(0, Truncate.ToInt32(ratio * (path.Count - 1)))];
                // Moves the starting point of the search, because Search reads NearestGroundNode
                // when it is called.
                SetNearestGroundNode(node);
                SetPosition(node.Position2D);
            }
        }
        var gap = PositioningSetting.PositioningGap;
        // A place that keeps the usual gap is preferred; if there is none, one without any gap
        // will do.
        return Search(gap, PositioningSetting.PositioningGapSqr) ?? Search(0, 0);

        // The last node of the path found is the place to stand. An empty or missing path gives
        // null, which lets the next attempt or the caller's fallback take over.
        GroundNode? Search(float distance, float squared) =>
            PathFinder.FindNewPositionOutOfCircleWithGap(NearestGroundNode!, tss.NearestGroundNode!, tss.BodyRadius,
            distance, squared, GroundNodeType.WalkAble, null, float.MaxValue, false) is { Count: > 0 } found ? found[^1] : null;
    }
}
