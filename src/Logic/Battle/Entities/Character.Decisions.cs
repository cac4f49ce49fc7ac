/*
 * Chooses a character's next behavior with a tree in which a selector stops at its first success
 * and a sequence at its first failure. Death, arrival, forced idling, running skills and phase
 * changes are asked about first; then CombatBranch tries to attack or approach a target, and
 * IdleBranch walks to the formation or stands still. Several conditions also act, setting
 * CurrentBehavior, swapping the form or dropping an order, so their place in the tree matters.
 * FormToConvert and CurrentForm carry a form change across several decisions. FindForcedBehavior
 * stands outside the tree and answers from statuses and instant move orders alone.
 */
namespace Zorv.Battles;

// What a character decides to do next.
public partial class Character
{
    /// <summary>The character has seen its target once, and searches and moves freely from then on.</summary>
    public bool IsSearchAndMoveActivated { get; set; }

    /// <summary>
    /// BuildDefaultBehaviorTree is virtual, so a subclass can replace the branches while the
    /// RootSelector around them stays.
    /// </summary>
    private BehaviorTree BuildBehaviorTree() => new(new RootSelector(BuildDefaultBehaviorTree()));

    /// <summary>The first branch that succeeds ends the decision.</summary>
    protected virtual BehaviorNode BuildDefaultBehaviorTree() => new Selector(
        new Conditional(() => !Alive),
        new Conditional(CheckAndSetAppearOn),
        new Conditional(CheckAndSetForceIdle),
        new Conditional(IsRunningExSkillAction),
        new Conditional(IsRunningPublicSkillAction),
        new Conditional(CheckAndChangePhase),
        new Conditional(CheckAndMoveToWorldPosition),
        CombatBranch(),
        IdleBranch());

    /// <summary>
    /// A goal other than a normal attack starts at once, with no question about range or walking. A
    /// normal attack that already runs is left alone; a new one needs the target in range and the
    /// character standing where it wants to be. Failing that, it may fire on the move if it has
    /// bullets, and otherwise it walks the attack path. When no part succeeds, the decision passes
    /// on to IdleBranch.
    /// </summary>
    protected BehaviorNode CombatBranch() => new Sequence(
        new Conditional(SetSkillActionWithTargetInfo),
        new Selector(
            new Sequence(new Conditional(IsCurrentGoalNormalAttackSkill), new Conditional(IsRunningNormalAttackAction)),
            new Sequence(
                new Selector(Not(IsCurrentGoalNormalAttackSkill), new Conditional(IsTargetInRange)),
                new Selector(
                    new Sequence(Not(IsCurrentGoalNormalAttackSkill), new BehaviorAction(SetSkillActionBehavior)),
                    new Sequence(Not(IsWalking), Not(NeedToMove), new BehaviorAction(SetSkillActionBehavior)),
                    new Sequence(new Conditional(IsCurrentGoalNormalAttackSkill), new Conditional(CanMoveAttack), Not(IsReloadRequired),
                        Set(BehaviorType.MoveAttack)))), new Sequence(
                Not(IsReleaseFormConversionOnProcess),
                new Conditional(IsSearchAndMoveOk),
                new Conditional(CheckMoveToAttackPath),
                ConvertFormBeforeWalking(),
                ReleaseFormFirst(),
                Set(BehaviorType.Move))));

    /// <summary>
    /// The first condition catches a release begun by CombatBranch: ReleaseFormFirst made that
    /// branch fail, and without this check the final Idle would overwrite the release.
    /// CheckUntargetableTarget comes after the form steps, so a form can change or be released even
    /// when the walk itself has to wait.
    /// </summary>
    protected BehaviorNode IdleBranch() => new Selector(
        new Conditional(IsReleaseFormConversionOnProcess),
        new Sequence(
            new Conditional(IsSearchAndMoveOk),
            new Conditional(HasFormationBeacon),
            new Conditional(CheckFormationBeaconPath),
            ConvertFormBeforeWalking(),
            ReleaseFormFirst(),
            Not(CheckUntargetableTarget),
            Set(BehaviorType.MoveToFormationBeacon)),
        // A release begun by the formation branch stays.
        new Conditional(IsReleaseFormConversionOnProcess),
        Set(BehaviorType.Idle));

    /// <summary>
    /// Turns success into failure and back, so that a sequence can demand that something is not the
    /// case.
    /// </summary>
    private static DecoratorInverter Not(Func<bool> condition) => new(new Conditional(condition));

    protected BehaviorAction Set(BehaviorType behavior) => new(() => SetBehavior(behavior));

    /// <summary>Never fails: it only gives a character that isn't walking yet the chance to change form.</summary>
    private Selector ConvertFormBeforeWalking() =>
        new(new Conditional(IsWalking), new Conditional(CheckAndConvertForm), new Conditional(() => true));

    /// <summary>
    /// Succeeds when nothing has to be released. Otherwise it sets ReleaseFormConversion and the
    /// inverter reports failure, which stops the surrounding sequence before its walking behavior
    /// can replace the release.
    /// </summary>
    private Selector ReleaseFormFirst() =>
        new(Not(CurrentFromConversionReleaseRequired), new DecoratorInverter(Set(BehaviorType.ReleaseFormConversion)));

    public BehaviorResult SetBehavior(BehaviorType type)
    {
        // The same behavior is assigned again only once its action has finished, so repeating a
        // decision doesn't disturb an action still under way.
        if (CurrentBehavior != type || CurrentActionProgress == ActionProgress.Finished)
            CurrentBehavior = type;
        return BehaviorResult.Success;
    }

    public bool SetBehavior(BehaviorType type, int duration)
    {
        // The action of the current form is preferred, with that of the unconversed form as the
        // fallback. If neither exists, the result is false and CurrentBehavior stays as it was.
        if (!ActionTable.TryGetValue((type, CurrentForm.IsFormConversed), out var action)
            && !ActionTable.TryGetValue((type, false), out action))
            return false;
        CurrentBehavior = type;
        action.Duration = duration;
        return true;
    }

    /// <summary>
    /// The behavior comes from TargetContainer, so SetSkillActionWithTargetInfo has to run earlier
    /// in the sequence, as it does in CombatBranch.
    /// </summary>
    private BehaviorResult SetSkillActionBehavior() => SetBehavior(TargetContainer.BehaviorType);

    // Questions about the current action.

    public ActionProgress CurrentActionProgress => CurrentAction?.Progress ?? ActionProgress.None;

    private bool IsRunning => CurrentActionProgress == ActionProgress.Running;

    public bool IsRunningExSkillAction() => IsRunning && HeroService.IsExSkillUseBehavior(CurrentBehavior);

    public bool IsRunningPublicSkillAction() => IsRunning && HeroService.IsPublicSkillUseBehavior(CurrentBehavior);

    public bool IsRunningNormalAttackAction() => IsRunning && HeroService.IsNormalAttackBehavior(CurrentBehavior);

    public bool IsRunningAction(BehaviorType type) => IsRunning && CurrentBehavior == type;

    /// <summary>
    /// Both behaviors belong to one pattern, so IsRunning has to hold for either of them.
    /// </summary>
    private bool IsWalking() => IsRunning && CurrentBehavior is BehaviorType.Move or BehaviorType.MoveAttack;

    /// <summary>
    /// Relies on the enum keeping the ten skill values in one unbroken run. Unlike
    /// IsRunningExSkillAction, it doesn't ask whether the action still runs.
    /// </summary>
    public bool IsCurrentActionExSkill => CurrentBehavior is >= BehaviorType.UseExSkill01 and <= BehaviorType.UseExSkill10;

    public bool IsCurrentActionPublicSkill => CurrentBehavior is >= BehaviorType.UsePublicSkill01 and <= BehaviorType.UsePublicSkill10;

    public bool IsCurrentActionNormalAttack => CurrentBehavior is >= BehaviorType.NormalAttack01 and <= BehaviorType.NormalAttack10;

    public bool IsCurrentActionFinished => CurrentActionProgress == ActionProgress.Finished;

    public bool IsRunningBehavior(BehaviorType type) =>
        CurrentBehavior == type && ActionTable.TryGetValue((type, IsFormConversed), out var action)
        && action.Progress != ActionProgress.Running;

    public bool IsReloadRequired() => BulletCount == 0;

    public bool CanMoveAttack() => CanAttackWhileMove;

    // Changing form.

    public bool IsReleaseFormConversionOnProcess() =>
        CurrentBehavior == BehaviorType.ReleaseFormConversion && FormToConvert is not null && !CurrentForm.ReleaseFormConversionFinished;

    /// <summary>
    /// False once the release has begun, so ReleaseFormFirst doesn't start it twice; from then on
    /// IsReleaseFormConversionOnProcess answers for it.
    /// </summary>
    public bool CurrentFromConversionReleaseRequired() =>
        FormToConvert is not null && CurrentForm.ReleaseFormConversionRequired && CurrentBehavior != BehaviorType.ReleaseFormConversion;

    public bool IsCurrentGoalFormConversionReleased() =>
        CurrentForm.ReleaseFormConversionRequired && CurrentBehavior != BehaviorType.ReleaseFormConversion;

    /// <summary>True also while the current form has yet to be released.</summary>
    public bool CheckAndConvertForm()
    {
        if (FormToConvert is not FormConversionInfo next)
            return false;
        // A release is owed only when the conversed state differs between the two forms. Until it
        // has finished, the request stays in FormToConvert and a later decision tries again.
        if (next.IsFormConversed != CurrentForm.IsFormConversed
            && CurrentForm is { ReleaseFormConversionRequired: true, ReleaseFormConversionFinished: false })
            return true;
        // Read before the form is swapped, so that the comparison below can tell whether the swap
        // changed the targeting rule of the normal attack.
        var rules = FindPrimaryTargetingRule(SkillSlot.NormalAttack01);
        CurrentForm = next;
        next.StartConditionChecker();
        FormChanged?.Invoke(this, new CharacterFormConvertedEventArgs(EntityId, next.IsFormConversed));
        // A form whose condition is met already has asked for the next one.
        if (FormToConvert == next)
            FormToConvert = null;
        // A target picked under the old rule may not suit the new one, so it is dropped and has to
        // be found again.
        if (FindPrimaryTargetingRule(SkillSlot.NormalAttack01) != rules)
            ClearTarget();
        return true;
    }

    // Whether and where to walk.

    public bool IsSearchAndMoveOk()
    {
        // The flag is set on the first sighting, so the group is told just once from here, and
        // losing sight of the target later doesn't end the search.
        if (!IsSearchAndMoveActivated && SeesTarget)
        {
            IsSearchAndMoveActivated = true;
            CharacterGroup.SetCharacterOfAIGroupIdAttackable(AIGroupId);
        }
        return IsInFight;
    }

    /// <summary>
    /// Compares squared lengths, which spares a square root. With a sight of 8 meters, a target 6
    /// and 5 meters off along the axes is seen (61 &lt;= 64), while one 6 and 6 off is not (72).
    /// Without a target the answer is false.
    /// </summary>
    private bool SeesTarget => MainTarget is BattleEntity target && MathHelper.ToMeter(CurrentStat[StatType.SightRange]) is var sight
        && (target.Position2D - Position2D).SqrMagnitude <= sight * sight;

    /// <summary>The same to look at, as the camera does: it has no effect.</summary>
    public bool IsInFight => IsSearchAndMoveActivated || SeesTarget || EngageType == EngageType.SearchAndMove || IsAttacked
        || CharacterGroup.IsCharacterOfAIGroupIdAttacked(this) || CurrentForceMoveCommandInfo is not null;

    public bool NeedToMove()
    {
        if (PathFinder is null || !IsMobile)
            return false;
        PathFinder.GetPathToAttackTarget(out var path, out var cover, false);
        // Without a path there is nowhere to go, so the character counts as standing right.
        if (path is not { Count: > 0 })
            return false;
        // The destination is the node of the chosen cover or, without cover, the last node of the
        // path. An unfinished move-end root motion counts as movement even when the character is
        // already at that node.
        return IsOnMoveEndRootMotion || (cover?.ObstaclePoint.GroundNode ?? path[^1]) != NearestGroundNode;
    }

    // A character that can't move has no way to anywhere.

    public bool HasFormationBeacon() => IsMobile && HasFormationBeaconWithCanMove();

    public bool CheckMoveToAttackPath() => IsMobile && CheckMoveToAttackPathWithCanMove();

    public bool CheckFormationBeaconPath() => IsMobile && CheckFormationBeaconPathWithCanMove();

    protected virtual bool HasFormationBeaconWithCanMove() =>
        CharacterGroup.FormationBeacons.Count > 0 || CurrentForceMoveCommandInfo is not null;

    protected virtual bool CheckMoveToAttackPathWithCanMove()
    {
        PathFinder.GetPathToAttackTarget(out var path, out _, false);
        if (path is { Count: > 0 })
            return true;
        // A skill command whose target can't be reached is dropped here, so it doesn't hold the
        // character in later decisions.
        CurrentSkillCommandInfo = null;
        return false;
    }

    protected virtual bool CheckFormationBeaconPathWithCanMove()
    {
        var beacon = CharacterGroup.FindFormationBeacon(this);
        // Without an order, the character follows its beacon only while it has no target in its
        // line of fire, the beacon has a line, and a path to its place exists.
        if (CurrentForceMoveCommandInfo is not ForceMoveCommandInfo order)
            return beacon is not null && !(HasTarget && PathFinder.IsTargetOnLineOfFire)
                && beacon.LineIndex != -1 && beacon.GetPathToCurPositionInFormationBeacon(true, false) is { Count: > 0 };
        if (order.TargetNode != NearestGroundNode)
            return true;
        // The order has been carried out. Passing its own priority makes sure the priority check
        // lets it go, and the false result ends the walk.
        ClearCurrentForceMoveCommandInfo(order.Priority);
        return false;
    }

    /// <summary>An order of higher priority stays.</summary>
    public bool ClearCurrentForceMoveCommandInfo(int priority)
    {
        // An order of priority 2 survives a call with 1 and goes with 2 or 3. Having no order at
        // all also counts as success.
        if (CurrentForceMoveCommandInfo is ForceMoveCommandInfo order && order.Priority > priority)
            return false;
        SetCurrentForceMoveCommandInfo(null);
        return true;
    }

    /// <summary>An enemy that can't be aimed at yet is waited for.</summary>
    public bool CheckUntargetableTarget()
    {
        // A move order, or the group's own setting, lets the character walk on without waiting.
        if (CurrentForceMoveCommandInfo is not null || CharacterGroup.SkipUntargetableTargetCheckInMove)
            return false;
        foreach (var other in BattleCache.AllAliveCharacters)
            if (other.GroupTag != GroupTag && other is not DummyRaidBossCharacter && other.HasStatus(HeroStatus.Untargetable))
                return true;
        return false;
    }

    protected bool CheckAndSetAppearOn()
    {
        if (IsAppearFinished)
            return false;
        // EnterGround is set on the first decision, and true is returned until its action
        // finishes. The decision that notices the end returns false, so the branches after it are
        // tried at once.
        if (CurrentBehavior != BehaviorType.EnterGround)
            SetBehavior(BehaviorType.EnterGround);
        else if (CurrentActionProgress == ActionProgress.Finished)
            IsAppearFinished = true;
        return !IsAppearFinished;
    }

    protected bool CheckAndSetForceIdle()
    {
        // Idle is set only on the change, but the result stays true while the flag holds, which
        // keeps the later branches from being reached.
        if (IsForceIdle && CurrentBehavior != BehaviorType.Idle)
            SetBehavior(BehaviorType.Idle);
        return IsForceIdle;
    }

    /// <summary>What statuses and orders impose, before and instead of all decisions.</summary>
    public BehaviorType FindForcedBehavior() =>
        HasStatus(HeroStatus.Dead) ? DyingEnabled ? BehaviorType.Retreat : BehaviorType.Dead
        : CurrentForceMoveCommandInfo?.IsInstantMove == true ? BehaviorType.MoveToFormationBeacon
        : HeroService.FindForcedBehavior(ForceActionStatus);
}
