/*
 * Runs a boss's script from table rows, grouped into nodes by phase, event and argument. Battle
 * events, gauge writes and timers raise triggers; a trigger finds the current phase's nodes, tests
 * their arguments and executes their rows, which may order skills or walks, change the gauge or
 * ask for another phase. A ChangePhase row only notes the phase, which CheckAndChangePhase enters
 * later, while a forced change is entered by a coroutine. Entering a phase resets the gauge and
 * the one-time nodes and starts new timers. The table must be parsed before the boss spawns, as
 * spawning starts the first timers.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Battles;

using BossNodes = OrderedDictionary<string, List<List<BossExternalBTExcel>>>;

// What bosses do on top of fighting: a table tells, phase by phase, which events make them use skills, move, or change.
public partial class Character
{
    /// <summary>Rows that watch the gauge may write it, which calls them again.</summary>
    private const int MostNestedGaugeWrites = 100;

    /// <summary>
    /// Instant nodes that have acted in this phase, recognised by list identity. EnterPhase empties
    /// it, so they may act again.
    /// </summary>
    private readonly List<List<BossExternalBTExcel>> executedInstantNodeList = [];
    /// <summary>
    /// Finished uses for each skill group. EnterPhase keeps the counts; a ClearUseSkillEndGroupId
    /// row empties them.
    /// </summary>
    private readonly Dictionary<string, int> skillGroupToUseCountDictionary = [];
    private long currentActiveGauge;
    /// <summary>
    /// Counts the writes since the outermost one began, not the depth, since inner writes do not
    /// take their count back.
    /// </summary>
    private int nestedGaugeWrites;

    /// <summary>Phase, event and its argument to rows that belong together: a head and those below it.</summary>
    public Dictionary<long, Dictionary<ExternalBTTrigger, BossNodes>>? ExternalBTExcelsByArgumentByTriggerByPhaseTable { get; private set; }

    public long AIPhase { get; set; }
    /// <summary>
    /// Differs from AIPhase while a change is pending, and rows that order Ex skills are refused
    /// until the two agree.
    /// </summary>
    public long AIPhaseToChange { get; set; }
    public int CurrentNormalAttackCount { get; set; }

    public long CurrentActiveGauge
    {
        get => currentActiveGauge;
        set
        {
            // Stored even past the limit. Under one outermost write, writes 1 to 100 raise the
            // triggers, the 101st logs the error, and later ones return at the first check without
            // logging again.
            currentActiveGauge = value;
            if (nestedGaugeWrites > MostNestedGaugeWrites)
                return;
            if (++nestedGaugeWrites > MostNestedGaugeWrites)
            {
                Log.Error($"{Name}: in phase {AIPhase} the rows that watch the active gauge write it without end.");
                return;
            }
            var isOutermost = nestedGaugeWrites == 1;
            try
            {
                TriggerEventReceived(ExternalBTTrigger.CheckActiveGaugeOver, null);
                TriggerEventReceived(ExternalBTTrigger.CheckActiveGaugeBetween, null);
            }
            finally
            {
                // Done in a finally block, so that a row that throws does not leave later gauge
                // writes without triggers.
                if (isOutermost)
                    nestedGaugeWrites = 0;
            }
        }
    }

    /// <summary>
    /// Relies on row order: a row that is not a SubNode opens a node under its own phase, trigger
    /// and argument, and SubNodes join the node opened last, whatever those columns hold in them.
    /// Selector, SubNode, SubNode, Instant gives two nodes, of three rows and one. SubNodes ahead
    /// of the first head are dropped.
    /// </summary>
    private void ParseExternalBTTable(List<BossExternalBTExcel>? rows)
    {
        if (rows is null)
            return;
        ExternalBTExcelsByArgumentByTriggerByPhaseTable = [];
        List<BossExternalBTExcel>? node = null;
        foreach (var row in rows)
        {
            if (row.ExternalBTNodeType != ExternalBTNodeType.SubNode)
            {
                if (!ExternalBTExcelsByArgumentByTriggerByPhaseTable.TryGetValue(row.AIPhase, out var triggers))
                    ExternalBTExcelsByArgumentByTriggerByPhaseTable.Add(row.AIPhase, triggers = []);
                if (!triggers.TryGetValue(row.ExternalBTTrigger, out var arguments))
                    triggers.Add(row.ExternalBTTrigger, arguments = []);
                var argument = row.TriggerArgument ?? "";
                if (!arguments.TryGetValue(argument, out var nodes))
                    arguments.Add(argument, nodes = []);
                nodes.Add(node = []);
            }
            node?.Add(row);
        }
    }

    /// <summary>
    /// Looks under AIPhase, so a pending phase has no say yet. Null stands for no table, no such
    /// phase or no such trigger.
    /// </summary>
    private BossNodes? FindNodes(ExternalBTTrigger trigger) =>
        ExternalBTExcelsByArgumentByTriggerByPhaseTable is { } table && table.TryGetValue(AIPhase, out var triggers)
        && triggers.TryGetValue(trigger, out var nodes) ? nodes : null;

    /// <summary>
    /// Throws on text that is not a whole number, an empty one included, so a case that allows an
    /// empty argument must test for it first.
    /// </summary>
    private static long Number(string text) => long.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);

    public void TriggerEventReceived(ExternalBTTrigger trigger, string? argument)
    {
        if (FindNodes(trigger) is not BossNodes entries)
            return;
        // Several arguments can match one event: at a gauge of 80, the CheckActiveGaugeOver rows
        // for 50 and for 70 both run, in the order in which the table first names them.
        for (var i = 0; i < entries.Count; i++)
        {
            var (text, nodes) = entries.GetAt(i);
            if (IsMeant(trigger, text, argument))
                foreach (var node in nodes)
                    ExecuteBTNode(node);
        }
    }

    /// <summary>
    /// The text comes from the table and the argument from the event. Thresholds compare the text
    /// with the boss's own state, which is why their events pass null.
    /// </summary>
    private bool IsMeant(ExternalBTTrigger trigger, string text, string? argument)
    {
        switch (trigger)
        {
            case ExternalBTTrigger.ApplySkillEffectCategory or ExternalBTTrigger.ApplyLogicEffectTemplateId:
                return text == argument;
            case ExternalBTTrigger.HPUnder:
                // Strictly below: for 5000, a boss with 4999 hit points passes and one with 5000
                // does not.
                return Number(text) > HitPoint;
            case ExternalBTTrigger.UseNormalSkill:
                // Passes from the number on: 3 matches at the third, fourth and fifth attack,
                // until a ClearNormalSkill row sets the count back to 0.
                return text.Length == 0 || Number(text) <= CurrentNormalAttackCount;
            case ExternalBTTrigger.CheckActiveGaugeOver:
                return Number(text) <= currentActiveGauge;
            case ExternalBTTrigger.CheckActiveGaugeBetween:
                var band = text.Split(',');
                // The upper bound is left out: "100,200" covers 100 to 199, so the band that
                // starts at 200 does not match together with it.
                return Number(band[0]) <= currentActiveGauge && currentActiveGauge < Number(band[1]);
            case ExternalBTTrigger.CheckSummonCharacterCountOver:
                return Number(text) <= CountSummons<SummonedCharacter>();
            case ExternalBTTrigger.CheckSummonCharacterCountUnder:
                // Over and Under both include the number itself, so with 2 both pass at exactly
                // two summons.
                return Number(text) >= CountSummons<SummonedCharacter>();
            case ExternalBTTrigger.CheckHallucinationCountOver:
                return Number(text) <= CountSummons<HallucinationCharacter>();
            case ExternalBTTrigger.CheckHallucinationCountUnder:
                return Number(text) >= CountSummons<HallucinationCharacter>();
            case ExternalBTTrigger.DestroyParts:
                return true;
            case ExternalBTTrigger.UseSkillEndGroupId:
                var uses = text.Split(',', StringSplitOptions.TrimEntries);
                // The text holds a group and a number of uses. With 3, it passes from the third
                // finished use on, and only when the event names that group.
                return uses[0] == argument && skillGroupToUseCountDictionary.TryGetValue(uses[0], out var count)
                    && count >= Number(uses[1]);
            case ExternalBTTrigger.CheckPeriod:
                // Period nodes are executed by CoPeriodChecker, which does not ask here.
                return false;
            default:
                // For these events no argument is compared, so only rows that leave it empty
                // answer.
                return text.Length == 0;
        }
    }

    /// <summary>
    /// Subclasses count as well, so hallucinations are also part of the number of summoned
    /// characters.
    /// </summary>
    private int CountSummons<T>() where T : SummonedCharacter
    {
        var count = 0;
        foreach (var character in BattleCache.AllAliveCharacters)
            if (character is T summon && summon.Summoner == this)
                count++;
        return count;
    }

    private void TriggerSummonCounts()
    {
        TriggerEventReceived(ExternalBTTrigger.CheckSummonCharacterCountOver, null);
        TriggerEventReceived(ExternalBTTrigger.CheckSummonCharacterCountUnder, null);
        TriggerEventReceived(ExternalBTTrigger.CheckHallucinationCountOver, null);
        TriggerEventReceived(ExternalBTTrigger.CheckHallucinationCountUnder, null);
    }

    /// <summary>Every row draws, whether or not it acts.</summary>
    private void ExecuteBTNode(List<BossExternalBTExcel> node)
    {
        if (node.Count == 0 || executedInstantNodeList.Contains(node))
            return;
        var type = node[0].ExternalBTNodeType;
        foreach (var row in node)
        {
            // The row acts when the draw is below its rate, so a rate of 0 does not act. A lost
            // draw and a behaviour that returns false are the same failure.
            if (BattleCache.PseudoRandom.Next(0, (int)BasisPoint.Multiplier) >= row.BehaviorRate
                || !Execute(row.ExternalBehavior, row.BehaviorArgument ?? ""))
            {
                // Only a head can have this type, as the rows below it are SubNodes. If the head
                // fails, the node ends; if a row below it fails, the next one is still tried.
                if (row.ExternalBTNodeType == ExternalBTNodeType.Sequence)
                    return;
                continue;
            }
            // Marked only once a row has acted, so an Instant node whose rows all fail is tried
            // again at the next event.
            if (type == ExternalBTNodeType.Instant)
                executedInstantNodeList.Add(node);
            if (type is ExternalBTNodeType.Selector or ExternalBTNodeType.Instant)
                return;
        }
    }

    private bool IsOrderFree => CurrentSkillCommandInfo is null && CurrentForceMoveCommandInfo is null && AIPhase == AIPhaseToChange;

    /// <summary>
    /// True means that the row counts as done, which ends a Selector and uses up an Instant. Some
    /// cases return true even if the call had no effect, such as a walk refused under a forced
    /// status.
    /// </summary>
    private bool Execute(ExternalBehavior behavior, string argument)
    {
        switch (behavior)
        {
            case ExternalBehavior.UseNextExSkill:
                return IsOrderFree && ProcessExternalBehaviorUseNextSkill();
            case ExternalBehavior.ChangePhase:
                // Only a request: AIPhase stays as it is, so the rows still to run for this event
                // belong to the old phase.
                AIPhaseToChange = Number(argument);
                return true;
            case ExternalBehavior.ChangeSection:
                return ProcessExternalBehaviorChangeSection((int)Number(argument));
            case ExternalBehavior.AddActiveGauge:
                // The sum is held between 0 and the ActiveGauge stat: at 90 of 100, adding 20
                // gives 100. The write raises the gauge triggers before this row returns.
                ProcessExternalBehaviorAddATG((int)Number(argument));
                return true;
            case ExternalBehavior.UseSelectExSkill:
                return IsOrderFree && ProcessExternalBehaviorUseSelectSkill((int)Number(argument));
            case ExternalBehavior.ClearNormalSkill:
                CurrentNormalAttackCount = 0;
                return true;
            case ExternalBehavior.MoveLeft or ExternalBehavior.MoveRight:
                var place = argument.Split(',');
                SetMoveToWorldPositionCommand(behavior == ExternalBehavior.MoveLeft,
                    new Vec2(float.Parse(place[0], CultureInfo.InvariantCulture), float.Parse(place[1], CultureInfo.InvariantCulture)));
                return true;
            case ExternalBehavior.AllUseSelectExSkill:
                return IsOrderFree && ProcessExternalBehaviorAllUseSelectExSkill();
            case ExternalBehavior.ConnectCharacterToDummy:
                return ProcessExternalBehaviorConnectCharacterToDummy(Number(argument));
            case ExternalBehavior.ConnectExSkillToParts:
                var part = argument.Split(',', StringSplitOptions.TrimEntries);
                var slots = new List<SkillSlot>();
                // Names that are no SkillSlot are skipped. IsDefined is needed because TryParse
                // also accepts numbers that no slot has.
                foreach (var name in part.AsSpan(1))
                    if (Enum.TryParse<SkillSlot>(name, out var slot) && Enum.IsDefined(slot))
                        slots.Add(slot);
                return ProcessConnectExSkillToParts((int)Number(part[0]), slots);
            case ExternalBehavior.SetMaxHPToParts:
                (this as SubPartsRaidBossCharacter)?.SetSubPartsHP([.. argument.Split(',').Select(Number)]);
                return true;
            case ExternalBehavior.AlivePartsUseExSkill:
                return ProcessAlivePartsUseExSkill((int)Number(argument));
            case ExternalBehavior.ActivatePart:
                return ProcessActivatePart();
            case ExternalBehavior.AddGroggy:
                (BattleCache as RaidBattle)?.AddPlayerGroggy(Number(argument));
                return true;
            case ExternalBehavior.SelectTargetToUseSkillAlly:
                ProcessExternalBehaviorSelectTargetToUseSkillAlly([.. argument.Split(',', StringSplitOptions.TrimEntries)]);
                return true;
            case ExternalBehavior.ForceChangePhase:
                var change = argument.Split(',');
                // Phase, then delay in milliseconds: "2,1500" asks for phase 2 after 1.5 seconds,
                // without waiting for CheckAndChangePhase.
                CoroutineManager.Instance.StartCoroutine(CoForceChangePhase(Number(change[0]), (int)Number(change[1])));
                return true;
            case ExternalBehavior.ClearUseSkillEndGroupId:
                skillGroupToUseCountDictionary.Clear();
                return true;
            default:
                return false;
        }
    }

    // Phases and gauge.

    public void ProcessExternalBehaviorAddATG(int amount) =>
        CurrentActiveGauge = Math.Max(0, Math.Min(currentActiveGauge + amount, CurrentStat[StatType.ActiveGauge]));

    /// <summary>A step of the decision that never decides anything.</summary>
    protected bool CheckAndChangePhase()
    {
        if (AIPhase != AIPhaseToChange)
            EnterPhase(AIPhaseToChange);
        return false;
    }

    private void EnterPhase(long phase)
    {
        executedInstantNodeList.Clear();
        // Must come before the gauge is reset, because that write at once runs rows of the phase
        // in AIPhase. The timers also take AIPhase as the phase they serve. Listeners are told
        // last, when all of this is in place.
        AIPhase = AIPhaseToChange = phase;
        CurrentSkillCommandInfo = null;
        CurrentActiveGauge = 0;
        SetExternalBTTriggerPiriodChecker();
        PhaseChanged?.Invoke(this, new CharacterPhaseChangedEventArgs(EntityId, phase));
    }

    private IEnumerator CoForceChangePhase(long phase, int delay)
    {
        if (delay > 0)
            yield return new WaitForSeconds(delay * 0.001f);
        // Checked after the delay, as the boss may have got there by another way; entering again
        // would reset the gauge and start a second set of timers.
        if (AIPhase != phase)
            EnterPhase(phase);
    }

    private bool ProcessExternalBehaviorChangeSection(int sectionId)
    {
        var stage = BattleCache.Ground.Stage;
        // Refusing the section already running means that news of a section change that has taken
        // place does not start it again.
        if (stage.CurSectionID == sectionId || stage.GetSection(sectionId) is null)
            return false;
        BattleCache.StartSection(sectionId, false);
        TriggerEventReceived(ExternalBTTrigger.None, null);
        return true;
    }

    /// <summary>
    /// Routines of an old phase end when they next wake. A boss that has come back to it by then keeps them beside the new ones.
    /// </summary>
    private void SetExternalBTTriggerPiriodChecker()
    {
        if (ExternalBTExcelsByArgumentByTriggerByPhaseTable is null)
            return;
        if (FindNodes(ExternalBTTrigger.CheckPeriod) is BossNodes periods)
            foreach (var (period, nodes) in periods)
                CoroutineManager.Instance.StartCoroutine(CoPeriodChecker(AIPhase, Number(period), nodes));
        // One routine serves all four count triggers, and it starts only if the phase has rows for
        // one of them.
        if (FindNodes(ExternalBTTrigger.CheckSummonCharacterCountOver) is not null
            || FindNodes(ExternalBTTrigger.CheckSummonCharacterCountUnder) is not null
            || FindNodes(ExternalBTTrigger.CheckHallucinationCountOver) is not null
            || FindNodes(ExternalBTTrigger.CheckHallucinationCountUnder) is not null)
            CoroutineManager.Instance.StartCoroutine(CoSummonedCountChecker(AIPhase));
    }

    private IEnumerator CoPeriodChecker(long phase, long period, List<List<BossExternalBTExcel>> nodes)
    {
        var wait = new WaitForSeconds(period * 0.001f);
        while (true)
        {
            yield return wait;
            // The phase is tested after the wait, before any row acts. The nodes first run one
            // full period after the start, so 1500 means 1.5 seconds in.
            if (AIPhase != phase)
                yield break;
            foreach (var node in nodes)
                ExecuteBTNode(node);
        }
    }

    /// <summary>
    /// Asks every second besides the checks at spawn and death, so rows that lost their draw or
    /// were refused get another chance while the count stays the same.
    /// </summary>
    private IEnumerator CoSummonedCountChecker(long phase)
    {
        var wait = new WaitForSeconds(1);
        while (true)
        {
            yield return wait;
            if (AIPhase != phase)
                yield break;
            TriggerSummonCounts();
        }
    }

    // What it hears.

    /// <summary>With everybody listening to everybody, each hit and each step of an action would call all the others.</summary>
    protected virtual bool HearsOthers => ExternalBTExcelsByArgumentByTriggerByPhaseTable is not null;

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        // The boss's own arrival starts its script. OnSpawned rows run after the gauge is zeroed,
        // so what they add to it is kept.
        if (e.EntityId == EntityId)
        {
            CurrentActiveGauge = 0;
            SetExternalBTTriggerPiriodChecker();
            TriggerEventReceived(ExternalBTTrigger.OnSpawned, null);
            return;
        }
        if (e.Entity is SummonedCharacter summon && summon.Summoner == this)
            TriggerSummonCounts();
        if (e.Entity is Character character)
            character.ActionChanged += Character_ActionChanged;
        else if (e.Entity is SupportActor supporter)
            supporter.ActionChanged += Character_ActionChanged;
    }

    private void HandleBattleCharacterDiedEvent(object? sender, KillEventArgs e)
    {
        if (BattleCache.FindCharacter(e.TargetId) is not Character dead)
            return;
        if (dead is SummonedCharacter summon && summon.Summoner == this)
            TriggerSummonCounts();
        // Removing a handler that was not added does nothing, so no test is needed for whether
        // this character was being listened to.
        dead.ActionChanged -= Character_ActionChanged;
    }

    private void HandleBattleSectionChangedEvent(object? sender, BattleSectionChangedEventArgs e) =>
        ProcessExternalBehaviorChangeSection(e.SectionId);

    private void HandleLogicEffectHitEvent(object? sender, LogicEffectHitEventArgs e)
    {
        if (e.TargetId != EntityId)
            return;
        TriggerEventReceived(ExternalBTTrigger.ApplySkillEffectCategory, e.Category.ToString());
        TriggerEventReceived(ExternalBTTrigger.ApplyLogicEffectTemplateId, e.TemplateId);
    }

    protected virtual void HandleDamageProcessedEvent(object? sender, DamageResultEventArgs e)
    {
        // A hit without damage raises nothing, and neither does one that leaves no hit points, so
        // HPUnder rows do not answer a killing blow.
        if (e.TargetId == EntityId && e.Damage > 0 && HitPoint > 0)
            TriggerEventReceived(ExternalBTTrigger.HPUnder, null);
    }

    private void HandleActionChanged(object? sender, ActionChangedEventArgs e)
    {
        if (!IsRunning)
            return;
        if (HeroService.IsNormalAttackBehavior(e.Behavior))
        {
            // An attack normally counts on reaching Phase04, not at its start. During a
            // TimelineSkillAction, a report of a normal attack counts in whatever state it comes.
            if (e.ActionState != ActionState.Phase04 && CurrentAction is not TimelineSkillAction)
                return;
            CurrentNormalAttackCount++;
            TriggerEventReceived(ExternalBTTrigger.UseNormalSkill, null);
        }
        else if (HeroService.IsExSkillUseBehavior(e.Behavior))
        {
            TriggerEventReceived(ExternalBTTrigger.UseExSkill, null);
        }
    }

    /// <summary>Counts the skills that anybody finishes. Only a boss has rows that ask.</summary>
    private void Character_ActionChanged(object? sender, ActionChangedEventArgs e)
    {
        // State changes of the same use arrive through this event too; the start flag keeps one
        // use from being hooked several times.
        if (e.IsActionStartedEvent && HeroService.IsSkillUseBehavior(e.Behavior)
            && BattleCache.FindBattleEntity(e.EntityId) is { CurrentAction: NewSkillAction action } actor)
            CountWhenFinished(actor, action);
    }

    private void CountWhenFinished(BattleEntity actor, NewSkillAction action)
    {
        // The form is read at the start, so changing it during the skill does not alter the group
        // that is counted. Any other kind of actor has no skills here and is not counted.
        var (skills, isFormConversed) = actor switch
        {
            Character character => (character.SkillProcessor, character.IsFormConversed),
            SupportActor supporter => (supporter.SkillProcessor, false),
            _ => (null, false),
        };
        action.Finished += Count;
        action.Interrupted += Forget;

        void Count(object? source, EventArgs args)
        {
            // An action object can serve many uses, so both handlers go at either end; left in
            // place, they would count the next use twice. An interrupted use reaches only Forget
            // and is not counted.
            Forget(source, args);
            if (skills?.FindSkillPack(action.SkillSlot, isFormConversed)?.Excel.GroupId is not string groupId)
                return;
            // Written before the trigger is raised, because IsMeant reads the new number.
            skillGroupToUseCountDictionary[groupId] = skillGroupToUseCountDictionary.GetValueOrDefault(groupId) + 1;
            TriggerEventReceived(ExternalBTTrigger.UseSkillEndGroupId, groupId);
        }

        void Forget(object? source, EventArgs args)
        {
            action.Finished -= Count;
            action.Interrupted -= Forget;
        }
    }

    // Skills on order.

    private bool IsReadyForOrder => AIPhase == AIPhaseToChange && !IsCurrentActionExSkill && CurrentForceMoveCommandInfo is null;

    public bool ProcessExternalBehaviorUseNextSkill() =>
        IsReadyForOrder && SkillCardManager?.SkillCardToUse is SkillCard card && CanUseSkill(card.BehaviorType)
        && SkillCardManager.UseSkillCard();

    public virtual bool ProcessExternalBehaviorUseSelectSkill(int skillIndex)
    {
        if (!IsReadyForOrder || SkillCardManager?.Deck is not List<SkillCard> deck)
            return false;
        // A skillIndex of 0 asks for ExSkill01 and 1 for the slot after it. The result is the
        // card's place in the deck, which may differ from skillIndex, or -1 if no usable card has
        // that slot.
        var index = deck.FindIndex(card => card.SkillSlot == SkillSlot.ExSkill01 + skillIndex && CanUseSkill(card.BehaviorType));
        return index >= 0 && SkillCardManager.UseSkillCard(index);
    }

    /// <summary>Each ally uses the first of its skills from these groups that finds somebody.</summary>
    public void ProcessExternalBehaviorSelectTargetToUseSkillAlly(List<string> skillgroupIds)
    {
        // Walks a copy, so that a skill that changes the group cannot break the loop, and asks
        // Alive again because an earlier order may have changed it.
        foreach (var ally in CharacterGroup.AliveCharacters.ToArray())
            if (ally.Alive)
                foreach (var ((slot, form), pack) in ally.SkillProcessor.SkillTable)
                    if (form == ally.IsFormConversed && IsOrdered(slot, pack) && ally.CanUseSkill(ally.FindBehavior(slot))
                        && ally.CanUseAutoTargetingSkill(slot)
                        && ally.Search(slot, pack.Action) is List<BattleEntity> targets)
                    {
                        ally.SetSkillCommand(targets[0], default, default, slot, true, 0);
                        break;
                    }
        foreach (var supporter in CharacterGroup.Supporters.ToArray())
            if (supporter.Alive)
                foreach (var ((slot, _), pack) in supporter.SkillProcessor.SkillTable)
                    if (IsOrdered(slot, pack) && supporter.CanUseSkill(null) && supporter.CanUseAutoTargetingSkill(pack.Action.BehaviorType)
                        && supporter.FindSkillTargets(slot, pack.Action) is { Count: > 0 } targets)
                    {
                        supporter.UseSkill(slot, targets, Vec2.Zero, Vec2.Zero, true, 0);
                        break;
                    }

        // Skills that are neither Ex nor public are passed over even if their group is listed.
        bool IsOrdered(SkillSlot slot, SkillDataPack pack) =>
            (SkillService.IsExSkill(slot) || SkillService.IsPublicSkill(slot)) && skillgroupIds.Contains(pack.Excel.GroupId);
    }

    // Only certain raid bosses have parts or others tied to them.

    protected virtual bool ProcessActivatePart() => false;

    /// <summary>
    /// False counts as a failed row, so for a boss that does not override this a Selector goes on
    /// to its next row.
    /// </summary>
    protected virtual bool ProcessConnectExSkillToParts(int partIndex, List<SkillSlot> skillSlots) => false;

    protected virtual bool ProcessAlivePartsUseExSkill(int partIndex) => false;

    protected virtual bool ProcessExternalBehaviorAllUseSelectExSkill() => false;

    protected virtual bool ProcessExternalBehaviorConnectCharacterToDummy(long characterId) => false;
}
