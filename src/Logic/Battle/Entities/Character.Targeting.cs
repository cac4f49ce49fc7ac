/*
 * Chooses what a character does to whom. SetSkillActionWithTargetInfo is the centre: it keeps or
 * drops the present target, then tries a waiting order, a public skill and the normal attack, in
 * that order. The searches go through EntityTargetFinder, and the Search overloads share one list,
 * so a result must be used before the next search. The choice ends up in TargetContainer as a
 * behaviour with its target, and the path is reset because it led to the old one. The methods at
 * the end answer skill cards without setting a target.
 */
namespace Zorv.Battles;

/// <summary>An order to use a skill, waiting to be carried out.</summary>
public sealed class SkillCommandInfo
{
    /// <summary>The character looks for targets itself.</summary>
    public bool AutoTargeting { get; set; }
    /// <summary>
    /// May be null. An order for a skill that aims at an entity then fails, unless it targets
    /// automatically.
    /// </summary>
    public BattleEntity? TargetBattleEntity { get; set; }
    public Vec2 TargetPosition2D { get; set; }
    public Vec2 TargetDirection2D { get; set; }
    public SkillSlot SkillToUse { get; set; }
}

// Which skill to use, and on what target.
public partial class Character
{
    private const int FramesBetweenSearches = 3;
    /// <summary>
    /// Slots and behaviours are both counted up from their first value, so each enum must keep this
    /// many consecutive entries.
    /// </summary>
    private const int PublicSkillCount = 10;

    /// <summary>What the searches of every frame fill.</summary>
    private readonly List<BattleEntity> searched = [];

    /// <summary>
    /// Set by every search for a normal attack target during the decision, so that each one
    /// restarts the wait of SearchAgain.
    /// </summary>
    private int lastTargetFindFrame;

    /// <summary>
    /// Gives the newest one even if it has fallen; IsChangeToForcedTargetRequired checks for that
    /// itself.
    /// </summary>
    public BattleEntity? LastTaunt => TauntBattleEntityList.Count > 0 ? TauntBattleEntityList[^1].Source : null;

    /// <summary>The characters that taunt it, the newest last, each with the status that keeps the taunt up.</summary>
    public List<(ExpirableObjectHolder<StatusResult> Holder, BattleEntity Source)> TauntBattleEntityList { get; } = [];

    private bool IsTaunting(BattleEntity? entity)
    {
        if (entity is not null)
            foreach (var (_, source) in TauntBattleEntityList)
                if (source == entity)
                    return true;
        return false;
    }

    /// <summary>
    /// For a slot without a skill the pair is Invalid and Empty, which callers compare against.
    /// </summary>
    public (TargetCandidateRule Candidate, TargetSortRule Sort) FindPrimaryTargetingRule(SkillSlot slot) =>
        SkillProcessor.FindSkillAction(slot, IsFormConversed) is NewSkillAction action
        ? (action.PrimaryCandidateRule, action.PrimarySortRule) : (TargetCandidateRule.Invalid, TargetSortRule.Empty);

    public BehaviorType FindBehavior(SkillSlot slot) => SkillProcessor.FindBehavior(slot, IsFormConversed);

    /// <summary>
    /// Null for a behaviour that isn't a skill in the present form; range, angle and minimum range
    /// then come out as 0.
    /// </summary>
    private NewSkillAction? FindSkillAction(BehaviorType behavior) =>
        ActionTable.TryGetValue((behavior, IsFormConversed), out var action) ? action as NewSkillAction : null;

    public long FindSkillRange(BehaviorType behavior) => FindSkillAction(behavior)?.Range ?? 0;

    public long FindSkillAngle(BehaviorType behavior) => FindSkillAction(behavior)?.Angle ?? 0;

    public long FindSkillMinRange(BehaviorType behavior) => FindSkillAction(behavior)?.MinRange ?? 0;

    public SkillApplyType FindPrimarySkillApplyType(BehaviorType behavior) =>
        FindSkillAction(behavior)?.PrimarySkillApplyType ?? SkillApplyType.None;

    // Ranges.

    private bool IsTargetForNormalAttack => HeroService.IsNormalAttackBehavior(TargetContainer.BehaviorType);

    /// <summary>A character on its way stops a little nearer than it could shoot from.</summary>
    public long CurrentTargetSkillRange =>
        IsTargetForNormalAttack && HeroService.IsMovingBehavior(CurrentBehavior) && !IsCurrentActionFinished
        && (PathFinder.IsUseInitialRangeRate || PathFinder.ObstacleToAttackTarget is null)
        ? Truncate.ToInt64(CurrentStat[StatType.WeaponRange] * CurrentStat[StatType.InitialWeaponRangeRate] * 0.0001f)
        : CurrentTargetSkillRangeWithoutInitialRate;

    public long CurrentTargetSkillRangeWithoutInitialRate
    {
        get
        {
            if (IsTargetForNormalAttack)
                return CurrentStat[StatType.WeaponRange];
            // Two grid gaps are taken off a skill's range, but at least two gaps remain. With a
            // gap of 0.5 this is 100: a range of 700 gives 600, and one of 150 gives 100 rather
            // than 50.
            var gaps = Truncate.ToInt64(BattleCache.Ground.Grid.Gap * 200);
            return Math.Max(gaps, FindSkillRange(TargetContainer.BehaviorType) - gaps);
        }
    }

    public bool IsCurrentGoalNormalAttackSkill() => HasMainTarget && IsTargetForNormalAttack;

    public bool IsCurrentTargetInfoExSkill() => HeroService.IsExSkillUseBehavior(TargetContainer.BehaviorType);

    /// <summary>
    /// Looks at the behaviour under way, whereas the ex skill check above looks at the one the
    /// target was set for.
    /// </summary>
    public bool IsCurrentTargetInfoPublicSkill() => HeroService.IsPublicSkillUseBehavior(CurrentBehavior);

    /// <summary>
    /// Measured from the nearest ground node, or from the character itself if it has none. Two grid
    /// gaps are allowed on top: with a gap of 0.5, a range of 7 metres and a body radius of 0.5,
    /// the distance must be below 8.5.
    /// </summary>
    private bool IsWithinReach(Vec2 position, float bodyRadius) =>
        MathHelper.MagnitudeLess(position - (NearestGroundNode?.Position2D ?? Position2D),
        bodyRadius + MathHelper.ToMeter(CurrentTargetSkillRange) + 2 * BattleCache.Ground.Grid.Gap);

    /// <summary>
    /// Works for a mere position too, which has no body and so adds no radius.
    /// </summary>
    public bool IsCurrentTargetInRange => IsWithinReach(TargetPosition, MainTarget?.BodyRadius ?? 0);

    public bool IsTargetInRange(BattleEntity target) => IsWithinReach(target.Position2D, target.BodyRadius);

    /// <summary>Characters that crowd one place spread out before they shoot.</summary>
    public bool IsTargetInRange()
    {
        if (!HasTarget)
            return false;
        // The crowding check applies to normal attacks only, and only while no path is in use and
        // nothing blocks the shot. The answer is then no even with the target within reach.
        if (IsCurrentGoalNormalAttackSkill() && !PathFinder.IsPathUsed && PathFinder.ObstacleToAttackTarget is null
            && PathFinder.CheckOtherExistsNear(NearestGroundNode, PositioningSetting.PositioningGapSqr))
            return false;
        return IsCurrentTargetInRange;
    }

    // Searches.

    /// <summary>The result holds until the next search.</summary>
    private List<BattleEntity>? Search(SkillSlot slot, long range, long angle, long minRange, BattleEntity? mustInclude = null,
        bool onlyVisible = false)
    {
        // An empty result is turned into null, so after a null check callers can read the first
        // element.
        var (candidate, sort) = FindPrimaryTargetingRule(slot);
        return EntityTargetFinder.FindTargets(BattleCache, new TargetSearch(candidate, sort)
        {
            TargetPosition = Position2D,
            Direction = Direction,
            Range = range,
            Angle = angle,
            MinRange = minRange,
            MustInclude = mustInclude,
            CheckConcentratedTarget = true,
            SkillSlot = slot,
            OnlyVisible = onlyVisible,
            IsCharacterFirst = true,
            CheckConfusion = true,
        }, searched) is { Count: > 0 } found ? found : null;
    }

    /// <summary>
    /// The only search here that asks for visible targets alone. Callers choose the range;
    /// long.MaxValue takes in the whole field.
    /// </summary>
    private List<BattleEntity>? SearchForNormalAttack(long range) =>
        Search(SkillSlot.NormalAttack01, range, FindSkillAngle(BehaviorType.NormalAttack01), FindSkillMinRange(BehaviorType.NormalAttack01),
            null, true);

    private List<BattleEntity>? Search(SkillSlot slot, NewSkillAction action, BattleEntity? mustInclude = null) =>
        Search(slot, action.Range, action.Angle, action.MinRange, mustInclude);

    /// <summary>An enemy that taunts it, or draws fire for his side, comes before the current target.</summary>
    public bool IsChangeToForcedTargetRequired(BattleEntity? currentTarget, SkillSlot skillSlot)
    {
        // Goes from the newest taunt back. The first taunter that lives and can be targeted
        // decides, and no change is needed if it is the target already.
        for (var i = TauntBattleEntityList.Count - 1; i >= 0; i--)
            if (TauntBattleEntityList[i].Source is { Alive: true } taunter && taunter.CanBeTargeted(this, skillSlot))
                return taunter != currentTarget;
        if (currentTarget is not Character target)
            return false;
        // The rule is that of the skill the present target was set for, while skillSlot is passed
        // on as the one to be used.
        var rule = FindPrimaryTargetingRule(SkillService.FindSkillSlot(TargetContainer.BehaviorType)).Candidate;
        return target.CharacterGroup.IsChangeToConcentratedTargetRequired(this, target, rule.ApplyEntityType, Position2D, skillSlot);
    }

    public void CheckAndSetNormalAttackTargetInfo()
    {
        // A character without a normal attack keeps its target untouched.
        var (rule, sort) = FindPrimaryTargetingRule(SkillSlot.NormalAttack01);
        if (rule == TargetCandidateRule.Invalid && sort == TargetSortRule.Empty)
            return;
        // Looks within weapon range first. If it is taunted and no taunter is among those found,
        // the search is repeated without a limit, so that it can walk to the taunter.
        var candidates = SearchForNormalAttack(CurrentStat[StatType.WeaponRange]);
        if (candidates is null || (TauntBattleEntityList.Count > 0 && !candidates.Exists(IsTaunting)))
            candidates = SearchForNormalAttack(long.MaxValue);
        // The same goes for the enemy that draws fire for the other side: if it isn't the first
        // candidate, the range limit is lifted.
        if (candidates is not null
            && BattleCache.FindOppositeGroup(GroupTag)?.GetConcentratedTarget(this, rule.ApplyEntityType, Position2D,
                SkillSlot.NormalAttack01) is Character decoy
            && candidates[0] != decoy)
            candidates = SearchForNormalAttack(long.MaxValue);
        // The target is set before it is judged, because the checks below read it from
        // TargetContainer. The path goes too, since IsTargetInRange asks about it.
        TargetContainer.SetTarget(BehaviorType.NormalAttack01, candidates, rule);
        PathFinder.ResetPath();
        // The target is given up if it isn't a character that the group sees or has discovered, if
        // it is out of range and the character can't move, or if a forced move must wait for the
        // formation.
        if (MainTarget is not Character target || !CharacterGroup.IsInSightOrDiscovered(target)
            || !(IsSearchAndMoveOk() || IsTargetInRange())
            || (HasFormationBeacon() && CurrentForceMoveCommandInfo is not null && IsFormationWaiting()))
            ClearTarget();
    }

    /// <summary>
    /// True while another living member is still in the first phase of its way to the beacon.
    /// </summary>
    private bool IsFormationWaiting()
    {
        foreach (var other in CharacterGroup.AliveCharacters)
            if (other != this && other.CurrentBehavior == BehaviorType.MoveToFormationBeacon
                && other.CurrentActionState == ActionState.Phase01 && !other.IsCurrentActionFinished)
                return true;
        return false;
    }

    /// <summary>An order that finds no target is dropped.</summary>
    protected virtual bool CheckAndSetSkillCommandToCurTargetInfo()
    {
        if (CurrentSkillCommandInfo is not SkillCommandInfo command)
            return false;
        // An order for a skill that the present form lacks is dropped as well.
        var isSet = SkillProcessor.FindSkillAction(command.SkillToUse, IsFormConversed) is NewSkillAction action && Aim(command, action);
        if (isSet)
            PathFinder.ResetPath();
        else
            CurrentSkillCommandInfo = null;
        return isSet;
    }

    /// <summary>
    /// There are three ways: a given place is taken as it is, automatic targeting searches, and a
    /// named target is checked by a search that must include it.
    /// </summary>
    private bool Aim(SkillCommandInfo command, NewSkillAction action)
    {
        var slot = command.SkillToUse;
        var rule = action.PrimaryCandidateRule;
        var behavior = FindBehavior(slot);
        // No search and no range check here: place and direction come straight from the order.
        if (rule.TargetingType != TargetingType.Target && !command.AutoTargeting)
        {
            TargetContainer.SetTarget(behavior, command.TargetPosition2D, command.TargetDirection2D, rule);
            return true;
        }
        List<BattleEntity>? targets;
        if (command.AutoTargeting)
        {
            // A named target is demanded only where the skill aims at an entity. For a place,
            // whoever is found first will do.
            targets = Search(slot, action, rule.TargetingType == TargetingType.Target ? command.TargetBattleEntity : null);
        }
        else
        {
            if (command.TargetBattleEntity is null)
                return false;
            // Uses the direction of the order, not the one the character faces, and doesn't ask
            // who draws fire, since the target has been named.
            targets = EntityTargetFinder.FindTargets(BattleCache, new TargetSearch(rule, action.PrimarySortRule)
            {
                TargetPosition = Position2D,
                Range = action.Range,
                Angle = action.Angle,
                Direction = command.TargetDirection2D,
                MinRange = action.MinRange,
                MustInclude = command.TargetBattleEntity,
                SkillSlot = slot,
                CheckConfusion = true,
            });
        }
        if (targets is not { Count: > 0 })
            return false;
        // A named target stays the main one, with the others found beside it. Otherwise the first
        // found counts; for a place, its position is used. From (1, 1) to (4, 5) the direction is
        // (0.6, 0.8).
        if (rule.TargetingType == TargetingType.Target)
            TargetContainer.SetTarget(behavior, command.AutoTargeting ? targets[0] : command.TargetBattleEntity!, targets, rule);
        else
            TargetContainer.SetTarget(behavior, targets[0].Position2D, (targets[0].Position2D - Position2D).Normalized, rule);
        return true;
    }

    /// <summary>The first public skill that is ready and finds somebody is chosen; the others keep their turn.</summary>
    public bool CheckAndSetPublicSkill(BehaviorType banned, bool setTargetIfFound)
    {
        // A waiting ex skill order goes before public skills, so none is started that would delay
        // it.
        if (IsCurrentActionExSkill || IsCurrentActionPublicSkill || IsOnJump
            || (CurrentSkillCommandInfo is SkillCommandInfo command && SkillService.IsExSkill(command.SkillToUse))
            || !CharacterGroup.CanUseAutoSkill() || !IsSearchAndMoveOk())
            return false;
        // Lower slots are asked first and so take precedence.
        for (var i = 0; i < PublicSkillCount; i++)
        {
            var (behavior, slot) = (BehaviorType.UsePublicSkill01 + i, SkillSlot.PublicSkill01 + i);
            // The banned behaviour is the one whose target has just proved unreachable; without
            // this it could be chosen again at once.
            if (behavior == banned || SkillProcessor.AutoUseDisabledSkillList.Contains(slot)
                || SkillProcessor.FindSkillPack(slot, IsFormConversed) is not { AutoUseCheck: AutoUseCheck check } pack
                || !check.CheckCondition())
                continue;
            // Only the place of the first target is checked. If skills can't be used there, the
            // whole slot is passed over.
            if (Search(slot, pack.Action) is not List<BattleEntity> targets
                || (pack.CheckCanUseSkillPoint && targets[0].NearestGroundNode?.CanNotUseSkill == true))
                continue;
            // A mere question ends here, before TryToUseSkill and before any target is set.
            if (!setTargetIfFound)
                return true;
            // Asked last, so only a skill that has found a target gets this far.
            if (!check.TryToUseSkill())
                continue;
            var rule = pack.Action.PrimaryCandidateRule;
            if (rule.TargetingType == TargetingType.Target)
                TargetContainer.SetTarget(behavior, targets[0], targets, rule);
            else
                TargetContainer.SetTarget(behavior, targets[0].Position2D, targets[0].Position2D - Position2D, null, TargetingType.Position,
                    rule);
            PathFinder.ResetPath();
            return true;
        }
        return false;
    }

    // The decision.

    private static bool IsPublic(SkillCommandInfo command) => SkillService.IsPublicSkill(command.SkillToUse);

    /// <summary>Keeps the target, or looks for another one, and picks the skill for it. True with a target.</summary>
    public bool SetSkillActionWithTargetInfo()
    {
        if (IsCurrentActionExSkill && IsCurrentActionFinished)
            ClearTargetAndSkillCommandInfo();
        if (CheckAndConvertForm() || IsCurrentActionPublicSkill)
        {
            // While a public skill runs its order stays, although the target is cleared each time;
            // the order goes once the action is finished.
            if (IsCurrentActionFinished && CurrentSkillCommandInfo is SkillCommandInfo done && IsPublic(done))
                CurrentSkillCommandInfo = null;
            ClearTarget();
        }
        // Between two forms there is no target if the form forbids skills or its release isn't
        // finished, except during the release itself.
        if (FormToConvert is not null
            && (CurrentForm.DisableUseSkill
                || (!CurrentForm.ReleaseFormConversionFinished && CurrentBehavior != BehaviorType.ReleaseFormConversion)))
        {
            ClearTarget();
            return false;
        }
        // Read before the target is cleared below, as the first depends on the behaviour it was
        // set for.
        var isExInfo = IsCurrentTargetInfoExSkill();
        var isPublicNow = IsCurrentTargetInfoPublicSkill();
        // True for an order that hasn't been taken up yet. If one for an ex skill arrives while
        // the target is for the normal attack, the target is cleared but Forget leaves the order,
        // and CarryOutCommand then aims it in the same decision.
        var keepsCommand = CurrentSkillCommandInfo is SkillCommandInfo command
            && ((SkillService.IsExSkill(command.SkillToUse) && !isExInfo) || (IsPublic(command) && !isPublicNow));
        if (keepsCommand && TargetContainer.BehaviorType != BehaviorType.None)
            ClearTarget();
        var banned = BehaviorType.None;
        var isTargetKept = false;
        if (CurrentForceMoveCommandInfo is not null || !HasTarget)
            Forget(keepsCommand);
        else if (MainTarget is Character current
            && IsChangeToForcedTargetRequired(current, CurrentSkillCommandInfo?.SkillToUse ?? SkillSlot.NormalAttack01))
            Forget(keepsCommand);
        else
        {
            // Whether the target can be reached is asked only in frames without a new search.
            if (!SearchAgain(isExInfo, isPublicNow) && IsUnreachable(isExInfo))
            {
                banned = TargetContainer.BehaviorType;
                // An order for the same hopeless behaviour goes with its target; any other order
                // is kept.
                if (CurrentSkillCommandInfo is SkillCommandInfo hopeless && FindBehavior(hopeless.SkillToUse) == banned)
                    CurrentSkillCommandInfo = null;
                ClearTarget();
            }
            else if (!IsTargetForNormalAttack)
            {
                // A target for a skill is held until that skill is done, so nothing else is
                // considered.
                return HasTarget;
            }
            else
            {
                // A normal attack target is kept only provisionally: an order or a public skill
                // below may still replace it.
                isTargetKept = true;
            }
        }
        if (IsStoppedByForm())
            return false;
        var isSkillSet = false;
        // During a forced move no new target is chosen, and the old one has been forgotten above.
        if (CurrentForceMoveCommandInfo is null)
        {
            isSkillSet = CurrentSkillCommandInfo is not null && CarryOutCommand();
            if (!isSkillSet)
            {
                if (IsStoppedByForm())
                    return false;
                isSkillSet = CheckAndSetPublicSkill(banned, true);
                if (!isSkillSet && IsStoppedByForm())
                    return false;
            }
            // Reached when neither order nor public skill was set. A form being released must
            // finish before a new attack target is sought.
            if (!isSkillSet && !isTargetKept && (CurrentBehavior != BehaviorType.ReleaseFormConversion || IsCurrentActionFinished))
            {
                CheckAndSetNormalAttackTargetInfo();
                lastTargetFindFrame = BattleCache.CurrentFrame;
            }
        }
        return HasTarget;
    }

    /// <summary>
    /// Called only with an order waiting, so failure means that the order was dropped, and the
    /// battle is told of it.
    /// </summary>
    private bool CarryOutCommand()
    {
        if (CheckAndSetSkillCommandToCurTargetInfo())
            return true;
        BattleCache.OnSkillCancelled(new SkillCancelledEventArgs(EntityId, "Combat_SkillCancel_OneTouch_NoTarget"));
        return false;
    }

    private void Forget(bool keepsCommand)
    {
        if (!keepsCommand)
            CurrentSkillCommandInfo = null;
        ClearTarget();
    }

    /// <summary>
    /// More than a question: when the form must be released it also clears the target, including
    /// one set a moment ago.
    /// </summary>
    private bool IsStoppedByForm()
    {
        if (!CurrentFromConversionReleaseRequired())
            return false;
        ClearTarget();
        return true;
    }

    /// <summary>Every few frames, whether somebody else has come within range.</summary>
    private bool SearchAgain(bool isExInfo, bool isPublicNow)
    {
        // Looks only if the target is out of range or a normal attack with a timeline action is
        // running, and never leaves a taunter. With the last search in frame 10, frame 12 is too
        // early and frame 13 is not.
        if (isExInfo || isPublicNow || TargetContainer.BehaviorType == BehaviorType.None
            || BattleCache.CurrentFrame - lastTargetFindFrame < FramesBetweenSearches
            || !(!IsCurrentTargetInRange || (IsCurrentActionNormalAttack && CurrentAction is TimelineSkillAction))
            || IsTaunting(MainTarget))
            return false;
        lastTargetFindFrame = BattleCache.CurrentFrame;
        // This search only tests whether someone else is in range; the method called next searches
        // again and sets the target. True means that it looked, not that the target changed.
        if (FirstInRange(SearchForNormalAttack(CurrentStat[StatType.WeaponRange])) is BattleEntity other && other != MainTarget)
            CheckAndSetNormalAttackTargetInfo();
        return true;
    }

    /// <summary>
    /// Follows the order of the search, so this is the best in range by the sort rule, not
    /// necessarily the nearest.
    /// </summary>
    private BattleEntity? FirstInRange(List<BattleEntity>? targets)
    {
        if (targets is not null)
            foreach (var target in targets)
                if (target is Character && IsTargetInRange(target))
                    return target;
        return null;
    }

    /// <summary>
    /// Asked only of one that can move and has a target. It is unreachable if there is no path, or
    /// if the path ends on a node of a type above the passable one or, where that is checked, on a
    /// blocked one.
    /// </summary>
    private bool IsUnreachable(bool isExInfo)
    {
        if (isExInfo || !IsMobile || !HasTarget || !(IsTargetInRange() || IsSearchAndMoveOk()))
            return false;
        PathFinder.GetPathToAttackTarget(out var path, out _, false);
        return path is not { Count: > 0 } || path[^1].NodeType > PassableNodeType || (CheckTSSBlocked && path[^1].TSSBlocked);
    }

    // What skill cards ask.

    public bool IsUseSkillAvailableStatus(BehaviorType behavior)
    {
        // These statuses forbid every skill. Confusion and silence stop ex skills only, and each
        // of the two kinds has a disabling status of its own.
        if (HasStatus(HeroStatus.Groggy) || HasStatus(HeroStatus.Dead) || HasStatus(HeroStatus.Dying) || HasStatus(HeroStatus.Panic)
            || HasStatus(HeroStatus.Stunned)
            || HasStatus(HeroStatus.Stoned) || HasStatus(HeroStatus.Airborn) || HasStatus(HeroStatus.Taunted) || HasStatus(HeroStatus.Hit))
            return false;
        if (HeroService.IsExSkillUseBehavior(behavior))
            return !HasStatus(HeroStatus.DisableExSkill) && !HasStatus(HeroStatus.Confusion) && !HasStatus(HeroStatus.Silence);
        return !HeroService.IsPublicSkillUseBehavior(behavior) || !HasStatus(HeroStatus.DisablePublicSkill);
    }

    /// <summary>
    /// Beyond the statuses, nothing else may have a claim on the character: no forced behaviour or
    /// move, no order still waiting, no jump and no ex skill running.
    /// </summary>
    public bool CanUseSkill(BehaviorType behavior) =>
        IsUseSkillAvailableStatus(behavior) && !IsCurrentActionExSkill && !IsOnJump && !IsForceIdle
        && CurrentForceMoveCommandInfo is null && IsAppearFinished && FindForcedBehavior() == BehaviorType.None
        && CurrentSkillCommandInfo is null
        && !IsInteractWithTSS && !(FormToConvert is not null && CurrentForm.DisableUseSkill);

    /// <summary>The targets hold until the next search.</summary>
    public (Character? Target, List<BattleEntity>? Targets) FindCharacterTargetAvailable(SkillSlot slot, long range, long angle,
        long minRange, bool checkCanUseSkillPoint)
    {
        // The first character that passes is returned with the whole list, which may hold others
        // that don't pass. Both are null if none does.
        var targets = Search(slot, range, angle, minRange);
        if (targets is not null)
            foreach (var target in targets)
                if (target is Character character && !(checkCanUseSkillPoint && character.NearestGroundNode?.CanNotUseSkill == true)
                    && CharacterGroup.IsInTemporaryCanUseSkillArea(character.Position2D))
                    return (character, targets);
        return default;
    }

    public virtual bool CanUseAutoSkill(SkillCard skillCard)
    {
        if (!CanUseSkill(skillCard.BehaviorType) || !IsSearchAndMoveOk()
            || SkillProcessor.AutoUseDisabledSkillList.Contains(skillCard.SkillSlot))
            return false;
        var action = skillCard.Action;
        if (FindCharacterTargetAvailable(skillCard.SkillSlot, action.Range, action.Angle, action.MinRange,
            skillCard.CheckCanUseSkillPoint).Target is not Character target)
            return false;
        // A target alone isn't enough: the character or its AI group must have been attacked, or
        // the target must be near. Here the distance is measured from the character itself, not
        // from its ground node.
        return IsAttacked || CharacterGroup.IsCharacterOfAIGroupIdAttacked(this)
            || MathHelper.MagnitudeLess(target.Position2D - Position2D,
                MathHelper.ToMeter(action.Range) + target.BodyRadius + 2 * BattleCache.Ground.Grid.Gap);
    }

    public virtual bool CanUseAutoTargetingSkill(SkillSlot slot)
    {
        if (SkillProcessor.FindSkillAction(slot, IsFormConversed) is not NewSkillAction action
            || Search(slot, action) is not List<BattleEntity> targets)
            return false;
        // The first target is refused if the other side has someone drawing fire who should be
        // taken instead. One that isn't a character passes, and so does any when there is no
        // opposite group.
        return targets[0] is not Character target || BattleCache.FindOppositeGroup(GroupTag)
            ?.IsChangeToConcentratedTargetRequired(this, target, action.PrimaryCandidateRule.ApplyEntityType, Position2D, slot) != true;
    }
}
