/*
 * Runs a normal attack as a state machine driven by the skill's data. ActionState holds the phase
 * and currentPhaseEndIn its countdown; when that runs out, UpdatePhase gives the phase's rows to
 * CheckConditionAndSetNextPhase, and the first row that holds picks the next phase through
 * SetNextPhase. UpdateShots spawns the shots during ActionAttackIng, and target searches run
 * inside the rows' conditions or as a step of their own. Enter has to come before Update, since it
 * takes the target and readies the spawner. The phase, burst and position fields outlive Leave, so
 * a later run builds on them.
 */
namespace Zorv.Battles;

/// <summary>
/// Shoots, in phases whose order stands in the skill's data: wind-up, aim, fire, pause, reload, raise and lower the weapon.
/// </summary>
public sealed class NewNormalAttackAction : NewSkillAction
{
    private const ActionState ActionAttackEnter = ActionState.Default, ActionReload = ActionState.Phase01,
        ActionAttackStart = ActionState.Phase03,
        ActionAttackIng = ActionState.Phase04, ActionAttackBurstDelay = ActionState.Phase05, ActionAttackFinish = ActionState.Phase06,
        ActionAttackReadyStart = ActionState.Phase07, ActionAttackReadyEnd = ActionState.Phase08;

    private readonly Character ownerCharacter;
    private readonly NormalAttackPhaseData? phaseData;
    /// <summary>
    /// Frames to wait before each shot, counted from the shot before it. Worked out once in the
    /// constructor, so later changes of speed do not alter them.
    /// </summary>
    private readonly int[] shotFrameOffsets;
    private readonly string groupName;

    /// <summary>Frames left of the phase at normal speed.</summary>
    private float currentPhaseEndIn, initCurPhaseEndIn;
    private float shotOccuredIn;
    /// <summary>
    /// The node where the last enter, reload or start phase ended. IsMoveEndRequired compares it
    /// with the present node to see whether the character has moved since.
    /// </summary>
    private GroundNode? lastEnteredAttackPosition;
    /// <summary>
    /// Rounds left before BurstRoundOver holds, and the stat value that this count was based on.
    /// Comparing the second with the stat shows a change in mid-burst.
    /// </summary>
    private long remainBurstRoundCount, lastBurstRoundCount;
    private int currentShotCountInOneAttackingAction;
    private BattleEntity? cachedTarget;
    /// <summary>
    /// Guards against rows after a search that ask for another search, which would recurse without
    /// end.
    /// </summary>
    private bool isSearching;
    /// <summary>
    /// One list shared by all searches, so a result holds only until the next FindCandidates.
    /// </summary>
    private readonly List<BattleEntity> candidates = [];

    public NewNormalAttackAction(Character character, BehaviorType behavior, SkillSlot slot, int level,
        NormalAttackSkillActionData definition)
        : base(character, behavior, slot, definition)
    {
        ownerCharacter = character;
        phaseData = definition.PhaseData;
        groupName = definition.GroupName;
        Duration = definition.Duration;
        // Add throws on a key that occurs twice in the data.
        foreach (var entry in definition.AnimationFrames ?? [])
            AnimationFrames.Add(entry.Key, entry.Frame);
        // At least one shot is required, because the countdown reads shotFrameOffsets[0] here and
        // at each start of ActionAttackIng.
        var shots = definition.ShotFrames is { Count: > 0 } frames ? frames
            : throw new InvalidDataException($"The normal attack {definition.GroupName} fires no shot.");
        shotFrameOffsets = new int[shots.Count];
        // At speed 1, shots at frames 10, 16 and 25 become waits of 10, 6 and 9. Math.Round takes
        // a half to the even number, so 2.5 becomes 2.
        for (var i = 0; i < shots.Count; i++)
            shotFrameOffsets[i] = (int)Math.Round((double)(Speed * (shots[i].Frame - (i == 0 ? 0 : shots[i - 1].Frame))));
        shotOccuredIn = shotFrameOffsets[0];
        remainBurstRoundCount = lastBurstRoundCount = BurstRounds;
        // The base constructor sets the apply type only from a main entity; without one, the first
        // shot's entity decides.
        if (definition.MainEntityData is null && shots[0].Entity is LevelSkillEntityData first)
            PrimarySkillApplyType = first.ApplyType;
        SkillEntitySpawner = new SkillEntitySpawner(character, definition, slot, level);
    }

    public Dictionary<string, int> AnimationFrames { get; } = [];

    public SkillEntitySpawner SkillEntitySpawner { get; }

    /// <summary>
    /// The stat counts in ten-thousandths: 15000 is a speed of 1.5.
    /// </summary>
    private float Speed => ownerCharacter.CurrentStat[StatType.NormalAttackSpeed] * 0.0001f;

    private long BurstRounds => ownerCharacter.CurrentStat[StatType.IgnoreDelayCount];

    private long WeaponRange => ownerCharacter.CurrentStat[StatType.WeaponRange];

    /// <summary>0 for a phase that the data leaves out.</summary>
    public int GetAnimationFrames(string key) =>
        AnimationFrames.GetValueOrDefault(string.IsNullOrEmpty(key) ? throw new ArgumentException("strKey is null or empty", "strKey")
            : key);

    public override void Enter(Battle battle)
    {
        Elapsed = 0;
        // The phases decide when the attack is over, so the duration set by the constructor gives
        // way to an endless one.
        Duration = Endless;
        cachedTarget = ownerCharacter.MainTarget;
        // If no row holds, the phase of the last run goes on with the countdown it had.
        CheckConditionAndSetNextPhase(phaseData?.OnEnterNormalAttack, battle);
        PrepareSpawner(battle);
        SkillEntitySpawner.SetSkillCommandSelectedTargetAndPosition(ownerCharacter.MainTarget, ownerCharacter.TargetPosition);
    }

    /// <summary>
    /// Aims the spawner by the present target and range. Enter and both outcomes of SearchNewTarget
    /// call it, so shots follow a change of target.
    /// </summary>
    private void PrepareSpawner(Battle battle)
    {
        SkillEntitySpawner.SetInitialTargetPosition();
        SkillEntitySpawner.SetEntityTarget(battle, WeaponRange, Angle, MinRange, null,
            ownerCharacter.TargetPosition - ownerCharacter.Position2D);
        SkillEntitySpawner.SetSpawnPosition(battle);
        SkillEntitySpawner.SetSpawnDirection(battle);
    }

    public override void Update(Battle battle)
    {
        if (battle is null)
            return;
        StartOnce();
        // Kept from before UpdatePhase, which may change the phase: the character turns by the
        // phase in which the frame began.
        var state = ActionState;
        UpdatePhase(battle, state);
        if (state is ActionAttackStart or ActionAttackIng or ActionAttackBurstDelay or ActionAttackFinish)
            ownerCharacter.LookAt(cachedTarget);
        CountFrame();
        if (Elapsed >= Duration)
            OnFinished();
    }

    /// <summary>A phase whose end finds no way on asks again every frame.</summary>
    private void UpdatePhase(Battle battle, ActionState state)
    {
        // True only before the first countdown below, so the ammunition is filled at the start of
        // the reload. Exact comparison works because Begin assigns one value to both fields.
        if (state == ActionReload && currentPhaseEndIn.Equals(initCurPhaseEndIn))
            ownerCharacter.ReloadAmmo();
        // Attack speed shortens every phase but the entering one. At speed 1.5 a phase of 20 has 2
        // left after 12 frames and 0.5 after 13, where it ends.
        var step = state == ActionAttackEnter ? 1 : Speed;
        currentPhaseEndIn -= step;
        // Shots come before the check for the end, so one due in the last frame is still fired.
        if (state == ActionAttackIng)
            UpdateShots(battle, step);
        if (currentPhaseEndIn >= 1)
            return;
        switch (state)
        {
            case ActionAttackEnter:
                lastEnteredAttackPosition = ownerCharacter.NearestGroundNode;
                CheckConditionAndSetNextPhase(phaseData?.AfterAttackEnter, battle);
                break;
            case ActionReload:
                lastEnteredAttackPosition = ownerCharacter.NearestGroundNode;
                CheckConditionAndSetNextPhase(phaseData?.AfterReload, battle);
                break;
            case ActionAttackStart:
                lastEnteredAttackPosition = ownerCharacter.NearestGroundNode;
                // A burst stat that changed since the last count starts a full new burst; an
                // unchanged one lets the old burst go on.
                if (BurstRounds != lastBurstRoundCount)
                    remainBurstRoundCount = lastBurstRoundCount = BurstRounds;
                CheckConditionAndSetNextPhase(phaseData?.AfterAttackStart, battle);
                break;
            case ActionAttackIng:
                CheckConditionAndSetNextPhase(phaseData?.AfterAttackIng, battle);
                break;
            case ActionAttackBurstDelay:
                remainBurstRoundCount = BurstRounds;
                CheckConditionAndSetNextPhase(phaseData?.AfterAttackBurstDelay, battle);
                break;
            case ActionAttackFinish:
                CheckConditionAndSetNextPhase(phaseData?.AfterAttackFinish, battle);
                break;
            case ActionAttackReadyStart:
                // Set before the rows are read, so a row with IsWeaponMounted already sees the new
                // state.
                ownerCharacter.IsWeaponMounted = true;
                CheckConditionAndSetNextPhase(phaseData?.AfterMountWeapon, battle);
                break;
            case ActionAttackReadyEnd:
                ownerCharacter.IsWeaponMounted = false;
                CheckConditionAndSetNextPhase(phaseData?.AfterUnmountWeapon, battle);
                break;
        }
    }

    /// <summary>One shot a frame at most. Ammunition is spent once for all shots of the phase.</summary>
    private void UpdateShots(Battle battle, float step)
    {
        shotOccuredIn -= step;
        if (shotOccuredIn > 0 || currentShotCountInOneAttackingAction >= shotFrameOffsets.Length)
            return;
        SkillEntitySpawner.SpawnSkillEntity(battle, currentShotCountInOneAttackingAction, WeaponRange, Angle, MinRange);
        // The first shot pays for the whole phase, one burst round and one AmmoCost, however many
        // shots follow.
        if (currentShotCountInOneAttackingAction == 0)
        {
            remainBurstRoundCount--;
            // A change of the stat shifts the rest by the difference. From 3 to 5 with 2 left
            // gives 5 - 3 + 2 = 4; from 3 to 1 gives 0, and Math.Max bars anything lower.
            if (BurstRounds is var rounds && rounds != lastBurstRoundCount)
            {
                remainBurstRoundCount = Math.Max(0, rounds - lastBurstRoundCount + remainBurstRoundCount);
                lastBurstRoundCount = rounds;
            }
            ownerCharacter.ChangeBulletCount(ownerCharacter.BulletCount - ownerCharacter.CurrentStat[StatType.AmmoCost]);
        }
        // The overshoot carries into the next wait: a countdown that ended at -0.5 and a wait of 6
        // leave 5.5, so rounding to whole frames does not add up.
        if (++currentShotCountInOneAttackingAction < shotFrameOffsets.Length)
            shotOccuredIn += shotFrameOffsets[currentShotCountInOneAttackingAction];
    }

    // What comes next.

    private void CheckConditionAndSetNextPhase(List<NormalAttackPhaseControl>? rows, Battle battle)
    {
        // Order matters, as the first row that holds wins. With no rows, or none that hold,
        // nothing changes. Rows after a search skip searching in their first condition, so a fresh
        // result is not questioned at once.
        foreach (var row in rows ?? [])
            if (CheckCondition(battle, row.Condition, rows == phaseData!.AfterSearchNewTarget)
                && (row.ConditionSecond == NormalAttackCondition.None || CheckCondition(battle, row.ConditionSecond, false)))
            {
                SetNextPhase(battle, row.NextPhase);
                return;
            }
    }

    /// <summary>
    /// Not a pure test: a search refills the shared candidates. A better target counts as
    /// TargetNotAvailable under a fixed sort rule and as IsOrderByRandom under a random one.
    /// Unknown conditions are false, so their rows are passed over.
    /// </summary>
    private bool CheckCondition(Battle battle, NormalAttackCondition condition, bool skipSearch) => condition switch
    {
        NormalAttackCondition.None => true,
        NormalAttackCondition.IsWeaponMounted => ownerCharacter.IsWeaponMounted,
        NormalAttackCondition.MoveEndRequired => IsMoveEndRequired,
        NormalAttackCondition.TargetNotAvailable => !ownerCharacter.CanNormalAttackTarget
            || (!skipSearch && !PrimarySortRule.RandomTargetSelect && IsNewProferTargetFound(battle)),
        NormalAttackCondition.ForceMoveCommandExists => ownerCharacter.CurrentForceMoveCommandInfo is not null,
        NormalAttackCondition.BulletEmpty => ownerCharacter.BulletCount < ownerCharacter.CurrentStat[StatType.AmmoCost],
        NormalAttackCondition.BurstRoundOver => remainBurstRoundCount < 1,
        NormalAttackCondition.PublicSkillEnabled => ownerCharacter.CheckAndSetPublicSkill(BehaviorType.None, false),
        NormalAttackCondition.FormConversionRequired => ownerCharacter.FormToConvert is FormConversionInfo form
            && form.IsFormConversed != ownerCharacter.IsFormConversed,
        NormalAttackCondition.IsOrderByRandom => !skipSearch && PrimarySortRule.RandomTargetSelect && IsNewProferTargetFound(battle),
        _ => false,
    };

    /// <summary>
    /// Tells whether the character must settle before it attacks. After EnterGround that takes a
    /// linked obstacle and a last move without root motion. Otherwise root motion, or a skill
    /// flagged to skip the entering phase, makes it false; failing those, a first attack or a new
    /// node makes it true.
    /// </summary>
    private bool IsMoveEndRequired
    {
        get
        {
            if (ownerCharacter.PrevBehavior == BehaviorType.EnterGround)
                return !ownerCharacter.IsRootMotionInLastMove && ownerCharacter.LinkedObstacle is not null;
            if (ownerCharacter.IsRootMotionInLastMove
                || (ownerCharacter.IsAttackEnterSkipByLastSkill && HeroService.IsSkillUseBehavior(ownerCharacter.PrevBehavior)))
                return false;
            return lastEnteredAttackPosition is null || ownerCharacter.NearestGroundNode != lastEnteredAttackPosition;
        }
    }

    private void SetNextPhase(Battle battle, NormalAttackPhaseName phase)
    {
        switch (phase)
        {
            case NormalAttackPhaseName.AttackEnter: Begin("AttackEnterDuration"); break;
            case NormalAttackPhaseName.Reload: Begin("AttackReloadDuration"); break;
            case NormalAttackPhaseName.AttackStart: Begin("AttackStartDuration"); break;
            case NormalAttackPhaseName.AttackBurstDelay: Begin("AttackBurstRoundOverDelay"); break;
            case NormalAttackPhaseName.AttackFinish: Begin("AttackEndDuration"); break;
            case NormalAttackPhaseName.MountWeapon: Begin("AttackReadyStartDuration"); break;
            case NormalAttackPhaseName.UnmountWeapon: Begin("AttackReadyEndDuration"); break;
            case NormalAttackPhaseName.AttackIng:
                // Both shot fields are reset before the phase begins, or the attack would count on
                // from the last one's shots.
                currentShotCountInOneAttackingAction = 0;
                shotOccuredIn = shotFrameOffsets[0];
                Begin("AttackIngDuration");
                // Reached with an empty burst when the rows lead back here without a burst delay,
                // which would have refilled it.
                if (remainBurstRoundCount == 0)
                    remainBurstRoundCount = lastBurstRoundCount = BurstRounds;
                break;
            case NormalAttackPhaseName.SearchNewTarget:
                if (isSearching)
                    throw new DataException($"The normal attack '{groupName}' never stops searching: its rows after SearchNewTarget lead back to SearchNewTarget.");
                isSearching = true;
                SearchNewTarget(battle);
                isSearching = false;
                break;
            case NormalAttackPhaseName.ExitNormalAttack:
                // Duration is endless during a run, so this is what lets the check in Update see
                // the end.
                Elapsed = Duration;
                // A target set under another behaviour is left to that behaviour.
                if (ownerCharacter.MainTarget is not null && ownerCharacter.TargetContainer.BehaviorType == BehaviorType)
                    ownerCharacter.ClearTarget();
                ownerCharacter.PathFinder.ResetPath();
                OnFinished();
                break;
        }

        // The timed phases carry the numbers of their states.
        void Begin(string key)
        {
            // A phase without a duration in the data gets 0 and is due to end at the next Update.
            currentPhaseEndIn = initCurPhaseEndIn = AnimationFrames.GetValueOrDefault(key);
            ActionState = (ActionState)phase;
        }
    }

    // Other targets.

    private List<BattleEntity> FindCandidates(Battle battle)
    {
        ownerCharacter.EntityTargetFinder.FindTargets(battle, new TargetSearch(PrimaryCandidateRule, PrimarySortRule)
        {
            TargetPosition = ownerCharacter.Position2D,
            Range = WeaponRange,
            Angle = Angle,
            Direction = ownerCharacter.Direction,
            MinRange = MinRange,
            CheckConcentratedTarget = true,
            SkillSlot = SkillSlot,
            OnlyVisible = true,
            IsCharacterFirst = true,
            CheckConfusion = true,
        }, candidates);
        return candidates;
    }

    /// <summary>
    /// Measured between nodes, with a margin of two grid gaps. A body radius of 0.5, a range of 700
    /// centimetres and a gap of 0.25 reach to just under 8 metres. Without a node on either side it
    /// is false.
    /// </summary>
    private bool IsWithinReach(Battle battle, BattleEntity candidate) =>
        candidate.NearestGroundNode is GroundNode node && ownerCharacter.NearestGroundNode is GroundNode own
        && MathHelper.MagnitudeLess(node.Position2D - own.Position2D,
            candidate.BodyRadius + MathHelper.ToMeter(WeaponRange) + (battle.Ground.Grid.Gap + battle.Ground.Grid.Gap));

    private bool IsNewProferTargetFound(Battle battle)
    {
        var target = ownerCharacter.MainTarget;
        if (ownerCharacter.IsChangeToForcedTargetRequired(target, SkillSlot))
            return true;
        // The first candidate within reach decides alone: if it is the present target, later ones
        // are not looked at.
        foreach (var candidate in FindCandidates(battle))
            if (IsWithinReach(battle, candidate))
                return candidate != target;
        return false;
    }

    private void SearchNewTarget(Battle battle)
    {
        foreach (var candidate in FindCandidates(battle))
        {
            if (IsWithinReach(battle, candidate))
            {
                // The container gets the whole list and chooses the main target, so cachedTarget
                // has to be read again afterwards.
                ownerCharacter.TargetContainer.SetTarget(BehaviorType.NormalAttack01, candidates, PrimaryCandidateRule);
                cachedTarget = ownerCharacter.MainTarget;
                CheckConditionAndSetNextPhase(phaseData!.AfterSearchNewTarget, battle);
                PrepareSpawner(battle);
                // Leaving the loop here is necessary: the rows just checked may have searched
                // again and refilled the list it walks.
                return;
            }
            // A forced target out of reach ends the search: the present target and path are
            // dropped, and the rows below decide without them.
            if (candidate is not Character character || !ownerCharacter.IsChangeToForcedTargetRequired(character, SkillSlot))
                continue;
            ownerCharacter.ClearTarget();
            ownerCharacter.PathFinder.ResetPath();
            break;
        }
        PrepareSpawner(battle);
        CheckConditionAndSetNextPhase(phaseData!.AfterSearchNewTarget, battle);
    }

    /// <summary>The phase and its counters stay for the next time.</summary>
    public override void Leave() => Elapsed = Endless;

    /// <summary>
    /// Drops the target only if this behaviour set it, so one chosen by another action survives.
    /// </summary>
    public override void Interrupt()
    {
        base.Interrupt();
        if (ownerCharacter.TargetContainer.BehaviorType == BehaviorType)
            ownerCharacter.ClearTarget();
    }
}
