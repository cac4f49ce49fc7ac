/*
 * Keeps one character's statuses as timed holders in RuntimeStatus, beside permanent statuses that
 * have no holder. Add and Remove only queue; ApplyRemove and ApplyAdd carry the queues out and
 * return what has ended or is new, so that the caller can leave and enter the executions of those
 * statuses. RemoveExpired has to run before ApplyRemove, which does nothing while no ended status
 * is noted and no removal is queued. HasStatus reads the holders and the permanent statuses, while
 * statusSet is brought up to date from what the two steps report.
 */
namespace Zorv.Battles;

/// <summary>The statuses of one character. What comes and what goes waits for the character's status step.</summary>
public sealed class StatusProcessor
{
    /// <summary>Each immunity with the status that it keeps off.</summary>
    private static readonly (HeroStatus Immunity, HeroStatus Status)[] Immunities =
    [
        (HeroStatus.ImmuneDead, HeroStatus.Dead),
        (HeroStatus.ImmuneKnockback, HeroStatus.Knockback),
        (HeroStatus.ImmunePulling, HeroStatus.Pulling),
        (HeroStatus.ImmuneAirborn, HeroStatus.Airborn),
        (HeroStatus.ImmuneStoned, HeroStatus.Stoned),
        (HeroStatus.ImmuneStunned, HeroStatus.Stunned),
        (HeroStatus.ImmuneParalysis, HeroStatus.Paralysis),
        (HeroStatus.ImmuneEmp, HeroStatus.Emp),
        (HeroStatus.ImmunePurify, HeroStatus.Purify),
        (HeroStatus.ImmuneGroggy, HeroStatus.Groggy),
        (HeroStatus.ImmuneCharmed, HeroStatus.Charmed),
        (HeroStatus.ImmuneFear, HeroStatus.Fear),
        (HeroStatus.ImmunePolymorph, HeroStatus.Polymorph),
        (HeroStatus.ImmuneForcedIdle, HeroStatus.ForcedIdle),
        (HeroStatus.ImmuneConcentratedTarget, HeroStatus.ConcentratedTarget),
        (HeroStatus.ImmuneConfusion, HeroStatus.Confusion),
        (HeroStatus.ImmuneMindControl, HeroStatus.MindControlled),
        (HeroStatus.ImmuneSilence, HeroStatus.Silence),
        (HeroStatus.ImmuneBlind, HeroStatus.Blind),
    ];

    /// <summary>
    /// Permanent statuses plus what the steps have reported as added, less what they have reported
    /// as removed; death empties it. HasStatus doesn't read it.
    /// </summary>
    private readonly HashSet<HeroStatus> statusSet = [];
    /// <summary>
    /// They have no holder, so nothing times them out, and queries over RuntimeStatus pass them by.
    /// </summary>
    private readonly List<HeroStatus> permanentStatuses = [];
    /// <summary>
    /// The order counts: ApplyAdd works from the front and drops what stands behind a death.
    /// </summary>
    private readonly List<StatusParams> addQueue = [];
    private readonly List<StatusResult> removeQueue = [];
    /// <summary>
    /// Holds statuses, not holders. One may be in it twice; ApplyRemove reports it once.
    /// </summary>
    private readonly List<HeroStatus> expired = [];
    private readonly Character owner;
    /// <summary>
    /// Only a status with an entry here does something on entering and leaving; the others are just
    /// held.
    /// </summary>
    private readonly Dictionary<HeroStatus, StatusExecution> executions;

    public StatusProcessor(Character owner)
    {
        this.owner = owner;
        executions = new()
        {
            [HeroStatus.Knockback] = new KnockbackExecution(owner),
            [HeroStatus.Pulling] = new PullingExecution(owner),
            [HeroStatus.Charmed] = new CharmedExecution(owner),
            [HeroStatus.Fear] = new FearedExecution(owner),
            [HeroStatus.Taunted] = new TauntedExecution(owner),
            [HeroStatus.Dead] = new DeadExecution(owner),
            [HeroStatus.Polymorph] = new PolymorphExecution(owner),
            [HeroStatus.Exiled] = new ExiledExecution(owner),
            [HeroStatus.Silence] = new SliencedExecution(owner),
        };
    }

    /// <summary>By status, then by the time that is left.</summary>
    public List<ExpirableObjectHolder<StatusResult>> RuntimeStatus { get; } = [];

    /// <summary>Times that crowd control has hit.</summary>
    public int CrowdControlCount { get; private set; }

    /// <summary>Frames spent under it alive.</summary>
    public int CrowdControlDuration { get; private set; }

    public IReadOnlyCollection<HeroStatus> StatusSet => statusSet;

    /// <summary>
    /// May be called once at most, as Add throws on a second entry. Without the entry Dying still
    /// clears the other statuses in ApplyAdd, but no execution runs for it.
    /// </summary>
    public void EnableDying() => executions.Add(HeroStatus.Dying, new DyingExecution(owner));

    /// <summary>
    /// These count at once, past the queue, so no step reports them and no execution is entered
    /// here. Null means none.
    /// </summary>
    public void SetPermanentStatus(IList<HeroStatus>? statusList)
    {
        if (statusList is null)
            return;
        // The whole list is tested before anything is stored, so a refused list leaves the
        // processor as it was.
        foreach (var status in statusList)
            if (status is HeroStatus.ImmuneDamageAttack or HeroStatus.ImmuneDamageAll)
                throw new ArgumentException($"InitialStatusList of {owner.CharacterId} contains {status}");
        foreach (var status in statusList)
        {
            permanentStatuses.Add(status);
            statusSet.Add(status);
        }
        permanentStatuses.Sort();
    }

    /// <summary>
    /// HasStatus doesn't see the status before ApplyAdd has run. HasImmune is asked neither here
    /// nor there, so an immune owner gets what is queued.
    /// </summary>
    public void Add(in StatusParams args) => addQueue.Add(args);

    public void Remove(HeroStatus status) => Remove(status, 0);

    /// <summary>
    /// With a skillId of 0, ApplyRemove drops every holder of the status. A status that is still in
    /// the add queue isn't held yet, so its removal isn't queued.
    /// </summary>
    public void Remove(HeroStatus status, int skillId)
    {
        if (HasStatus(status))
            removeQueue.Add(new StatusResult(status, skillId));
    }

    /// <summary>
    /// Queues an entry for each holder that the skill gave, but ApplyRemove matches by status: if
    /// skills 5 and 9 both stun, Remove(5) ends both stuns.
    /// </summary>
    public void Remove(int skillId)
    {
        foreach (var holder in RuntimeStatus)
            if (holder.Value.SkillId == skillId)
                removeQueue.Add(new StatusResult(holder.Value.Status, skillId));
    }

    /// <summary>
    /// A holder that has expired still counts until ApplyRemove drops it.
    /// </summary>
    public bool HasStatus(HeroStatus status)
    {
        if (status == HeroStatus.None)
            return false;
        foreach (var holder in RuntimeStatus)
            if (holder.Value.Status == status)
                return true;
        return permanentStatuses.Contains(status);
    }

    /// <summary>An owner that can't die is immune to everything, except to death without hit points.</summary>
    public bool HasImmune(HeroStatus inStatus)
    {
        // With ImmuneDead held, Stunned is kept off whatever the hit points are; Dead is kept off
        // at 1 hit point and gets through at 0.
        if (HasStatus(HeroStatus.ImmuneDead))
            return inStatus != HeroStatus.Dead || owner.HitPoint >= 1;
        foreach (var (immunity, status) in Immunities)
            if (status == inStatus)
                return HasStatus(immunity);
        return false;
    }

    /// <summary>Whether a status is an immunity, and which status it keeps off.</summary>
    public static (bool IsValid, HeroStatus Status) IsValidImmuneTargetStatus(HeroStatus status)
    {
        // These four have no pair in the table: they are immunities, but no status belongs to
        // them.
        if (status is HeroStatus.ImmuneDamageAttack or HeroStatus.ImmuneDamageAll or HeroStatus.ImmuneDamageBySkillType
            or HeroStatus.ImmuneGroggyGaugeAdd)
            return (true, HeroStatus.None);
        foreach (var (immunity, blocked) in Immunities)
            if (immunity == status)
                return (true, blocked);
        return (false, HeroStatus.None);
    }

    /// <summary>The strongest status that takes over what the character does.</summary>
    public HeroStatus ForceActionStatus
    {
        get
        {
            // The list is sorted, so the first match is the one that StatusResult orders first.
            // Permanent statuses aren't looked at and can't force an action.
            foreach (var holder in RuntimeStatus)
                if (HeroService.IsForcingAction(holder.Value.Status))
                    return holder.Value.Status;
            return HeroStatus.None;
        }
    }

    public bool HasForcedActionStatus() => ForceActionStatus != HeroStatus.None;

    public bool HasCrowdControl
    {
        get
        {
            foreach (var holder in RuntimeStatus)
                if (holder.Value.IsCrowdControl)
                    return true;
            return false;
        }
    }

    public bool HasCrowdControlWithoutDeath()
    {
        // Whichever comes first in the sorted list decides: Dead ends the search with false, crowd
        // control with true.
        foreach (var holder in RuntimeStatus)
        {
            if (holder.Value.Status == HeroStatus.Dead)
                return false;
            if (holder.Value.IsCrowdControl)
                return true;
        }
        return false;
    }

    /// <summary>
    /// Adds one per call, so the total is in frames only if this is called once a frame.
    /// </summary>
    public void CountCrowdControlFrame()
    {
        if (HasCrowdControlWithoutDeath())
            CrowdControlDuration++;
    }

    /// <summary>Notes the statuses that have ended; they stay until the status step.</summary>
    public void RemoveExpired()
    {
        for (var i = 0; i < RuntimeStatus.Count; i++)
        {
            var holder = RuntimeStatus[i];
            // The check can end a status before its time. The holder stays in the list, so a
            // second call before ApplyRemove notes it again; the report leaves out doubles.
            if (!holder.IsExpired && holder.Value.ExpirationCheck?.Invoke() == true)
                holder.Expire(false);
            if (holder.IsExpired)
                expired.Add(holder.Value.Status);
        }
    }

    /// <summary>Something comes or goes at the next status step.</summary>
    public bool HasChanged => addQueue.Count > 0 || removeQueue.Count > 0 || expired.Count > 0;

    /// <summary>The statuses that nothing holds any more; none in most frames.</summary>
    public List<HeroStatus>? ApplyRemove()
    {
        if (expired.Count == 0 && removeQueue.Count == 0)
            return null;
        var removed = new List<HeroStatus>();
        if (expired.Count > 0)
        {
            // What has ended since goes with those that were noted, and is told of like them.
            foreach (var holder in RuntimeStatus)
                if (holder.IsExpired)
                    expired.Add(holder.Value.Status);
            // The holders have to go before HasStatus is asked. If one of two stuns has expired,
            // the other still holds Stunned, and it isn't reported.
            RuntimeStatus.RemoveAll(holder => holder.IsExpired);
            foreach (var status in expired)
                AddUnlessHeld(status);
            expired.Clear();
        }
        foreach (var entry in removeQueue)
        {
            // A skill takes back what any skill has given, everybody else whatever there is.
            var isFromSkill = entry.SkillId != 0;
            RuntimeStatus.RemoveAll(holder => holder.Value.Status == entry.Status && (!isFromSkill || holder.Value.SkillId != 0));
            if (isFromSkill)
                AddUnlessHeld(entry.Status);
            else if (!removed.Contains(entry.Status))
                removed.Add(entry.Status);
        }
        removeQueue.Clear();
        statusSet.ExceptWith(removed);
        return removed;

        void AddUnlessHeld(HeroStatus status)
        {
            if (!HasStatus(status) && !removed.Contains(status))
                removed.Add(status);
        }
    }

    /// <summary>The statuses that are new to the character; none in most frames. Nothing that came after death counts.</summary>
    public List<StatusParams>? ApplyAdd()
    {
        // Null means that nothing was queued. The list can also come back empty: a second stun
        // adds a holder but isn't new.
        if (addQueue.Count == 0)
            return null;
        var added = new List<StatusParams>();
        for (var i = 0; i < addQueue.Count; i++)
        {
            var args = addQueue[i];
            // Death is reported even if it is held already. With Stunned, Dead and Fear queued,
            // Stunned and Dead are reported, only Dead keeps a holder, and Fear is lost when the
            // queue is cleared.
            if (args.Status is HeroStatus.Dead or HeroStatus.Dying)
            {
                added.Add(args);
                ClearForDeath(args);
                break;
            }
            // Counts each hit, also one of a status that is held already.
            if (args.IsCrowdControl)
                CrowdControlCount++;
            // Asked before the new holder goes in, or every status would seem to be held.
            var isHeld = HasStatus(args.Status);
            RuntimeStatus.Add(Hold(args));
            // ForceActionStatus and HasCrowdControlWithoutDeath take the first match, so the order
            // must be restored after each addition.
            RuntimeStatus.Sort(StatusComparer.Instance);
            if (!isHeld)
            {
                added.Add(args);
            }
            else if (HeroService.IsInvokerNeeded(args.Status))
            {
                // Only now: a taunt looks for its holder.
                LeaveExecution(args.Status);
                EnterExecution(args);
            }
        }
        addQueue.Clear();
        // After a death this puts back what came before it in the same queue, Stunned in the
        // example above; the removal that ClearForDeath has queued takes it out again.
        foreach (var args in added)
            statusSet.Add(args.Status);
        return added;
    }

    /// <summary>The next status step reports what death has cut short.</summary>
    private void ClearForDeath(in StatusParams death)
    {
        // Read before the list is cleared. Dead and Dying are left out, so a change from Dying to
        // Dead reports no end of Dying.
        foreach (var holder in RuntimeStatus)
            if (holder.Value.Status is not (HeroStatus.Dead or HeroStatus.Dying))
                removeQueue.Add(holder.Value);
        statusSet.Clear();
        RuntimeStatus.Clear();
        RuntimeStatus.Add(Hold(death));
    }

    private ExpirableObjectHolder<StatusResult> Hold(in StatusParams args) =>
        new(new StatusResult(args), EndCondition.Duration, args.Duration, owner);

    /// <summary>
    /// ApplyAdd calls this only to renew a held status; what it returns as new hasn't been entered
    /// yet.
    /// </summary>
    public void EnterExecution(in StatusParams args)
    {
        if (executions.TryGetValue(args.Status, out var execution))
            execution.Enter(args);
    }

    /// <summary>
    /// ApplyRemove doesn't call this, so what it returns still has to be left.
    /// </summary>
    public void LeaveExecution(HeroStatus status)
    {
        if (executions.TryGetValue(status, out var execution))
            execution.Leave();
    }

    public ExpirableObjectHolder<StatusResult>? Find(Predicate<ExpirableObjectHolder<StatusResult>> predicate) =>
        RuntimeStatus.Find(predicate);

    public List<ExpirableObjectHolder<StatusResult>> FindAll(Predicate<ExpirableObjectHolder<StatusResult>> predicate) =>
        RuntimeStatus.FindAll(predicate);

    /// <summary>
    /// Looks at RuntimeStatus alone, like the queries below: queued and permanent statuses don't
    /// count.
    /// </summary>
    public bool HasLogicEffectTemplateId(string templateId) => RuntimeStatus.CountTemplate(templateId) > 0;

    public int GetLogicEffectTemplateIdCount(string templateId) => RuntimeStatus.CountTemplate(templateId);

    public int GetLogicEffectGroupIdCount(List<string>? groupIdList) => RuntimeStatus.CountGroups(groupIdList);

    public bool HasLogicEffect(string groupId) => RuntimeStatus.HasGroup(groupId);

    public bool HasLogicEffect(int skillId, string groupId) => RuntimeStatus.HasGroup(skillId, groupId);

    public bool HasLogicEffect(LogicEffectCategory category) => RuntimeStatus.CountCategory(category) > 0;

    public int GetLogicEffectCategoryCount(LogicEffectCategory category) => RuntimeStatus.CountCategory(category);

    public sealed class StatusComparer : IComparer<ExpirableObjectHolder<StatusResult>>
    {
        public static readonly StatusComparer Instance = new();

        public int Compare(ExpirableObjectHolder<StatusResult>? x, ExpirableObjectHolder<StatusResult>? y)
        {
            if (x is null || y is null)
                return 0;
            var byStatus = x.Value.CompareTo(y.Value);
            // Of two equal statuses the one with less time left comes first: 10 before 40.
            return byStatus != 0 ? byStatus : x.RemainDuration.CompareTo(y.RemainDuration);
        }
    }
}
