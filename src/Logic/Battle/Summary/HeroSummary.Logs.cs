/*
 * Files a unit's damage and healing into numeric logs and answers totals, highs and lows from
 * them. There are three lists: given, taken, and taken by the unit's cover. Within a list, one log
 * exists for each combination of the other party's entity kind, category and source. The Write
 * methods find or create that log and add to it; the query methods pass a list with a choice of
 * kinds and sources to Sum, Highest or Lowest, which change nothing.
 */
namespace Zorv.Battles;

// Damage and healing: what was given, what was taken, and what cover took in the unit's place.
public sealed partial class HeroSummary
{
    /// <summary>
    /// The kinds that the totals over all entities cover. A log of any other kind is kept but left
    /// out of them.
    /// </summary>
    private static readonly BattleEntityType[] AllBattleEntity = [BattleEntityType.Character, BattleEntityType.Obstacle,
        BattleEntityType.Supporter];

    /// <summary>
    /// Everything that is not a normal attack, with Etc included, so that the normal and skill sums
    /// together make the full sum.
    /// </summary>
    private static readonly BattleLogSourceType[] SkillSources =
        [BattleLogSourceType.Ex, BattleLogSourceType.Public, BattleLogSourceType.Passive, BattleLogSourceType.ExtraPassive,
            BattleLogSourceType.Etc];

    /// <summary>
    /// Has to stay below SkillSources: static fields are initialized in the order they are written,
    /// and SkillSources would still be null if it came later.
    /// </summary>
    private static readonly BattleLogSourceType[] AllSources = [BattleLogSourceType.Normal, .. SkillSources];

    private static readonly BattleLogSourceType[] NormalSource = [BattleLogSourceType.Normal];

    /// <summary>
    /// Slots whose skill type has no source of its own fall under Etc, and the sums therefore count
    /// them as skill damage or healing.
    /// </summary>
    public static BattleLogSourceType GetBattleLogSourceType(SkillSlot skillSlot) => SkillService.GetSkillType(skillSlot) switch
    {
        SkillType.Normal => BattleLogSourceType.Normal,
        SkillType.Ex => BattleLogSourceType.Ex,
        SkillType.Public => BattleLogSourceType.Public,
        SkillType.Passive => BattleLogSourceType.Passive,
        SkillType.ExtraPassive => BattleLogSourceType.ExtraPassive,
        _ => BattleLogSourceType.Etc,
    };

    // Recording.

    public void WriteGiven(DamageResultEventArgs e) =>
        UpsertNumericLog(BattleLogActionType.Given, e.TargetId.EntityType, BattleLogCategory.Damage, GetBattleLogSourceType(e.SkillSlot))
            .Add(e.AttackPower, e.Damage, e.IsCritical, e.CriticalMultiplier);

    /// <summary>
    /// Filed under the kind of the direct attacker, while WriteGiven files under the kind of the
    /// target. In both cases the key describes the other party, not this unit.
    /// </summary>
    public void WriteTaken(DamageResultEventArgs e) =>
        UpsertNumericLog(BattleLogActionType.Taken, e.AttackerId.EntityType, BattleLogCategory.Damage, GetBattleLogSourceType(e.SkillSlot))
            .Add(e.AttackPower, e.Damage, e.IsCritical, e.CriticalMultiplier);

    /// <summary>
    /// Healing comes as one amount, which is passed both as the calculated and as the applied
    /// figure, and it is never critical.
    /// </summary>
    public void WriteGiven(LifeGainEventArgs e) =>
        UpsertNumericLog(BattleLogActionType.Given, e.TargetId.EntityType, BattleLogCategory.Heal, GetBattleLogSourceType(e.SkillSlot))
            .Add(e.Amount, e.Amount, false, 0);

    /// <summary>
    /// The kind is that of the invoker, even when the credit for the healing goes to its summoner.
    /// </summary>
    public void WriteTaken(LifeGainEventArgs e) =>
        UpsertNumericLog(BattleLogActionType.Taken, e.InvokerId.EntityType, BattleLogCategory.Heal, GetBattleLogSourceType(e.SkillSlot))
            .Add(e.Amount, e.Amount, false, 0);

    /// <summary>
    /// Logs a hit on the cover this unit shelters behind. It goes into a list of its own, so the
    /// damage does not appear in the unit's taken sums.
    /// </summary>
    public void WriteTakeMyObstacle(AttackEventArgs e)
    {
        // Both the source and the attacker's kind are parts of the log's key, so a hit that lacks
        // a slot or an attacker cannot be filed.
        if (e.SkillSlot == SkillSlot.None || e.Attacker is not BattleEntity attacker)
            return;
        Upsert(ObstacleBattleNumericLogs, attacker.EntityId.EntityType, BattleLogCategory.Damage, GetBattleLogSourceType(e.SkillSlot))
            .Add(e.Damage, e.Damage, false, 0);
    }

    /// <summary>
    /// Null both for an action without a list and for a combination that was not recorded; unlike
    /// UpsertNumericLog it creates nothing.
    /// </summary>
    public BattleNumericLog? FindNumericLog(BattleLogActionType action, BattleEntityType kind, BattleLogCategory category,
        BattleLogSourceType source) =>
        GetNumericLogs(action) is List<BattleNumericLog> logs ? Find(logs, kind, category, source) : null;

    /// <summary>
    /// Never returns null, so the writers can add at once. For an action other than Given or Taken
    /// the log belongs to no list, and what is added to it is not kept.
    /// </summary>
    public BattleNumericLog UpsertNumericLog(BattleLogActionType action, BattleEntityType kind, BattleLogCategory category,
        BattleLogSourceType source) =>
        GetNumericLogs(action) is List<BattleNumericLog> logs ? Upsert(logs, kind, category, source)
        : new BattleNumericLog(kind, category, source);

    /// <summary>
    /// Returns the record's own lists and not copies, so changes made by a caller change the
    /// record.
    /// </summary>
    public List<BattleNumericLog>? GetNumericLogs(BattleLogActionType action) => action switch
    {
        BattleLogActionType.Given => GivenNumericLogs,
        BattleLogActionType.Taken => TakenNumericLogs,
        _ => null,
    };

    public BattleNumericLog? GetTakenMyObstacle(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source) =>
        Find(ObstacleBattleNumericLogs, kind, category, source);

    /// <summary>
    /// Searching before adding keeps each combination unique in its list. Find returns only the
    /// first match, so figures in a second log of the same key would be missing from every answer.
    /// </summary>
    private static BattleNumericLog Upsert(List<BattleNumericLog> logs, BattleEntityType kind, BattleLogCategory category,
        BattleLogSourceType source)
    {
        if (Find(logs, kind, category, source) is BattleNumericLog found)
            return found;
        var log = new BattleNumericLog(kind, category, source);
        logs.Add(log);
        return log;
    }

    /// <summary>
    /// A plain walk through the list. The number of logs is bounded by the combinations of kind,
    /// category and source, not by the number of hits.
    /// </summary>
    private static BattleNumericLog? Find(List<BattleNumericLog> logs, BattleEntityType kind, BattleLogCategory category,
        BattleLogSourceType source)
    {
        foreach (var log in logs)
            if (log.EntityType == kind && log.Category == category && log.Source == source)
                return log;
        return null;
    }

    // Questions of the result screens. `applied` asks for what took effect, otherwise for what was calculated.

    private static long Sum(List<BattleNumericLog> logs, ReadOnlySpan<BattleEntityType> kinds, BattleLogCategory category,
        ReadOnlySpan<BattleLogSourceType> sources, bool applied)
    {
        // Adds one log for each pair of kind and source, and a missing log adds nothing. With
        // normal 100, Ex 300 and Etc 50 against characters, NormalSource gives 100, SkillSources
        // 350 and AllSources 450. A kind or source named twice would be counted twice.
        long sum = 0;
        foreach (var kind in kinds)
            foreach (var source in sources)
                if (Find(logs, kind, category, source) is BattleNumericLog log)
                    sum += applied ? log.AppliedSum : log.CalculatedSum;
        return sum;
    }

    private static long Highest(List<BattleNumericLog> logs, BattleEntityType kind, BattleLogCategory category,
        ReadOnlySpan<BattleLogSourceType> sources, bool applied)
    {
        // Compares the largest single entries of the logs and does not add them up: highs of 80
        // for Normal and 200 for Ex give 200. Without any matching log the answer is 0.
        long highest = 0;
        foreach (var source in sources)
            if (Find(logs, kind, category, source) is BattleNumericLog log)
                highest = Math.Max(highest, applied ? log.AppliedMax : log.CalculatedMax);
        return highest;
    }

    /// <summary>
    /// 0 also means that nothing was recorded. That is why a low is asked for one source only:
    /// taken over several, a source without a log would pull the result to 0.
    /// </summary>
    private static long Lowest(BattleNumericLog? log, bool applied) => log is null ? 0 : applied ? log.AppliedMin : log.CalculatedMin;

    public long SumGiven(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source, bool applied) =>
        Sum(GivenNumericLogs, [kind], category, [source], applied);

    public long SumNormalDamageGiven(BattleEntityType kind, bool applied) =>
        Sum(GivenNumericLogs, [kind], BattleLogCategory.Damage, NormalSource, applied);

    public long SumSkillDamageGiven(BattleEntityType kind, bool applied) =>
        Sum(GivenNumericLogs, [kind], BattleLogCategory.Damage, SkillSources, applied);

    /// <summary>
    /// The sum of SumNormalDamageGiven and SumSkillDamageGiven for the same kind.
    /// GroupSummary.GetHighestDamageGiven ranks units by it.
    /// </summary>
    public long SumAllDamageGiven(BattleEntityType kind, bool applied) =>
        Sum(GivenNumericLogs, [kind], BattleLogCategory.Damage, AllSources, applied);

    public long SumNormalDamageGivenToAllBattleEntities(bool applied) =>
        Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Damage, NormalSource, applied);

    public long SumSkillDamageGivenToAllBattleEntities(bool applied) =>
        Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Damage, SkillSources, applied);

    public long SumDamageGivenToAllBattleEntities(BattleLogSourceType source, bool applied) =>
        Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Damage, [source], applied);

    /// <summary>
    /// Covers the three kinds in AllBattleEntity and all sources. GroupSummary adds this up over
    /// heroes and supporters for the side's total.
    /// </summary>
    public long TotalDamageGivenToAll(bool applied) =>
        Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Damage, AllSources, applied);

    public long HighestAnyDamageGiven(BattleEntityType kind, bool applied) =>
        Highest(GivenNumericLogs, kind, BattleLogCategory.Damage, AllSources, applied);

    public long HighestDamageGiven(BattleEntityType kind, BattleLogSourceType source, bool applied) =>
        Highest(GivenNumericLogs, kind, BattleLogCategory.Damage, [source], applied);

    /// <summary>
    /// Find may return null here, and Lowest turns that into 0.
    /// </summary>
    public long LowestDamageGiven(BattleEntityType kind, BattleLogSourceType source, bool applied) =>
        Lowest(Find(GivenNumericLogs, kind, BattleLogCategory.Damage, source), applied);

    public long SumNormalHealGiven(BattleEntityType kind, bool applied) =>
        Sum(GivenNumericLogs, [kind], BattleLogCategory.Heal, NormalSource, applied);

    public long SumSkillHealGiven(BattleEntityType kind, bool applied) =>
        Sum(GivenNumericLogs, [kind], BattleLogCategory.Heal, SkillSources, applied);

    /// <summary>
    /// Healing is kept apart from damage by the category in the key, so the two never mix in a sum
    /// although they share the list.
    /// </summary>
    public long SumAllHealGiven(BattleEntityType kind, bool applied) =>
        Sum(GivenNumericLogs, [kind], BattleLogCategory.Heal, AllSources, applied);

    public long SumNormalHealGivenToAllBattleEntities(bool applied) =>
        Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Heal, NormalSource, applied);

    public long SumSkillHealGivenToAllBattleEntities(bool applied) =>
        Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Heal, SkillSources, applied);

    public long SumHealGivenToAllBattleEntities(BattleLogSourceType source, bool applied) =>
        Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Heal, [source], applied);

    public long TotalHealGivenToAll(bool applied) => Sum(GivenNumericLogs, AllBattleEntity, BattleLogCategory.Heal, AllSources, applied);

    /// <summary>
    /// Looks only at healing given to characters, while TotalHealGivenToAll also covers obstacles
    /// and supporters.
    /// </summary>
    public long HighestHealGiven(bool applied) =>
        Highest(GivenNumericLogs, BattleEntityType.Character, BattleLogCategory.Heal, AllSources, applied);

    public long HighestHealGiven(BattleLogSourceType source, bool applied) =>
        Highest(GivenNumericLogs, BattleEntityType.Character, BattleLogCategory.Heal, [source], applied);

    /// <summary>
    /// The kinds here are those of the healers, because taken logs are filed under the invoker.
    /// </summary>
    public long TotalHealTakenByAll(bool applied) => Sum(TakenNumericLogs, AllBattleEntity, BattleLogCategory.Heal, AllSources, applied);

    public long SumTaken(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source, bool applied) =>
        Sum(TakenNumericLogs, [kind], category, [source], applied);

    public long SumNormalDamageTaken(BattleEntityType kind, bool applied) =>
        Sum(TakenNumericLogs, [kind], BattleLogCategory.Damage, NormalSource, applied);

    public long SumSkillDamageTaken(BattleEntityType kind, bool applied) =>
        Sum(TakenNumericLogs, [kind], BattleLogCategory.Damage, SkillSources, applied);

    /// <summary>
    /// For taken damage, kind names the attacker's kind. Hits that the unit's cover took are not
    /// included; SumAllDamageTakenMyObstacle has those.
    /// </summary>
    public long SumAllDamageTaken(BattleEntityType kind, bool applied) =>
        Sum(TakenNumericLogs, [kind], BattleLogCategory.Damage, AllSources, applied);

    public long SumNormalDamageTakenToAllBattleEntities(bool applied) =>
        Sum(TakenNumericLogs, AllBattleEntity, BattleLogCategory.Damage, NormalSource, applied);

    public long SumSkillDamageTakenToAllBattleEntities(bool applied) =>
        Sum(TakenNumericLogs, AllBattleEntity, BattleLogCategory.Damage, SkillSources, applied);

    /// <summary>
    /// Attackers of a kind outside AllBattleEntity are left out, so this can be less than the sum
    /// over all taken damage logs.
    /// </summary>
    public long TotalDamageTakenByAll(bool applied) =>
        Sum(TakenNumericLogs, AllBattleEntity, BattleLogCategory.Damage, AllSources, applied);

    /// <summary>
    /// The largest single hit from attackers of this kind, whatever its source.
    /// </summary>
    public long HighestAnyDamangeTaken(BattleEntityType kind, bool applied) =>
        Highest(TakenNumericLogs, kind, BattleLogCategory.Damage, AllSources, applied);

    public long HighestDamangeTaken(BattleEntityType kind, BattleLogSourceType source, bool applied) =>
        Highest(TakenNumericLogs, kind, BattleLogCategory.Damage, [source], applied);

    public long LowestDamangeTaken(BattleEntityType kind, BattleLogSourceType source, bool applied) =>
        Lowest(Find(TakenNumericLogs, kind, BattleLogCategory.Damage, source), applied);

    /// <summary>
    /// WriteTakeMyObstacle files damage only, so asking for another category gives 0.
    /// </summary>
    public long SumTakenMyObstacles(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], category, [source], applied);

    public long SumNormalDamageTakenMyObstacle(BattleEntityType kind, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], BattleLogCategory.Damage, NormalSource, applied);

    public long SumSkillDamageTakenMyObstacle(BattleEntityType kind, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], BattleLogCategory.Damage, SkillSources, applied);

    /// <summary>
    /// Calculated and applied sums agree here, since a hit on cover is logged with the same amount
    /// for both. Damage to cover shared by several units is in each one's record, so adding this up
    /// over units counts it more than once.
    /// </summary>
    public long SumAllDamageTakenMyObstacle(BattleEntityType kind, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], BattleLogCategory.Damage, AllSources, applied);
}
