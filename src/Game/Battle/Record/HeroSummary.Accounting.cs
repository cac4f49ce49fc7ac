/*
 * Files each hit and heal of a unit into numeric logs and answers questions about them. The Write
 * methods derive a key from the other party's kind, the category and the skill slot, and Upsert
 * finds or creates the log for it. Given, taken and obstacle amounts live in three separate lists.
 * The public queries are thin fronts that choose a list, kinds and sources and leave the work to
 * Sum, Highest or Lowest, where the applied flag picks the amount after reductions over the one
 * before.
 */
namespace Zorv.Battles;

/// What the unit dealt, healed and took, split by the other party's kind and by the skill it came from.
public partial class HeroSummary
{
    /// <summary>
    /// The kinds that the "all" totals cover. Amounts exchanged with another kind are still logged,
    /// but only a query naming that kind returns them.
    /// </summary>
    private static readonly BattleEntityType[] allBattleEntity = [BattleEntityType.Character, BattleEntityType.Obstacle, BattleEntityType.Supporter];
    private static readonly BattleLogSourceType[] normalSource = [BattleLogSourceType.Normal];
    /// <summary>
    /// Each source that GetBattleLogSourceType can return, apart from Normal; a new source has to
    /// be added here or the skill totals miss it.
    /// </summary>
    private static readonly BattleLogSourceType[] skillSources =
        [BattleLogSourceType.Ex, BattleLogSourceType.Public, BattleLogSourceType.Passive, BattleLogSourceType.ExtraPassive, BattleLogSourceType.Etc];
    /// <summary>
    /// Static initializers run in textual order, so this has to stay below the two arrays it
    /// spreads; above them it would read null and throw.
    /// </summary>
    private static readonly BattleLogSourceType[] allSources = [.. normalSource, .. skillSources];

    /// <summary>
    /// Slots of a type not listed count as Etc, so None is not a result and no amount falls outside
    /// allSources.
    /// </summary>
    public static BattleLogSourceType GetBattleLogSourceType(SkillSlot slot) => SkillService.GetSkillType(slot) switch
    {
        SkillType.Normal => BattleLogSourceType.Normal,
        SkillType.Ex => BattleLogSourceType.Ex,
        SkillType.Public => BattleLogSourceType.Public,
        SkillType.Passive => BattleLogSourceType.Passive,
        SkillType.ExtraPassive => BattleLogSourceType.ExtraPassive,
        _ => BattleLogSourceType.Etc,
    };

    /// <summary>
    /// Returns the live list, not a copy, so changes by the caller change the record.
    /// </summary>
    public List<BattleNumericLog>? GetNumericLogs(BattleLogActionType action) => action switch
    {
        BattleLogActionType.Given => GivenNumericLogs,
        BattleLogActionType.Taken => TakenNumericLogs,
        _ => null,
    };

    public BattleNumericLog? FindNumericLog(BattleLogActionType action, BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source) =>
        Find(GetNumericLogs(action), kind, category, source);

    /// <summary>
    /// For the action None there is no list: the caller gets a fresh log that is stored nowhere,
    /// and what is added to it is lost.
    /// </summary>
    public BattleNumericLog UpsertNumericLog(BattleLogActionType action, BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source) =>
        Upsert(GetNumericLogs(action), kind, category, source);

    public BattleNumericLog? GetTakenMyObstacle(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source) =>
        Find(ObstacleBattleNumericLogs, kind, category, source);

    /// <summary>
    /// Returns the first log with the key, or null when the list is null or holds none.
    /// </summary>
    private static BattleNumericLog? Find(List<BattleNumericLog>? logs, BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source)
    {
        if (logs != null)
            foreach (var log in logs)
                if (log.Is(kind, category, source))
                    return log;
        return null;
    }

    /// <summary>
    /// Creating logs only after a failed search keeps one per key. With duplicates, Sum would add
    /// them all while Highest and Lowest would see just the first.
    /// </summary>
    private static BattleNumericLog Upsert(List<BattleNumericLog>? logs, BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source)
    {
        if (Find(logs, kind, category, source) is { } found)
            return found;
        var log = new BattleNumericLog(kind, category, source);
        logs?.Add(log);
        return log;
    }

    /// <summary>
    /// The key names the other party: the target for what is given, the attacker or invoker for
    /// what is taken. Which unit's summary is written to has already been settled by BattleSummary.
    /// </summary>
    public void WriteGiven(DamageResultEventArgs args) => Write(args, BattleLogActionType.Given, args.TargetId);

    public void WriteTaken(DamageResultEventArgs args) => Write(args, BattleLogActionType.Taken, args.AttackerId);

    public void WriteGiven(LifeGainEventArgs args) => Write(args, BattleLogActionType.Given, args.TargetId);

    public void WriteTaken(LifeGainEventArgs args) => Write(args, BattleLogActionType.Taken, args.InvokerId);

    /// <summary>
    /// AttackPower goes in as calculated and Damage as applied: 1200 power that deals 900 adds 1200
    /// to CalculatedSum and 900 to AppliedSum.
    /// </summary>
    private void Write(DamageResultEventArgs args, BattleLogActionType action, EntityId other) =>
        UpsertNumericLog(action, other.EntityType, BattleLogCategory.Damage, GetBattleLogSourceType(args.SkillSlot))
            .Add(args.AttackPower, args.Damage, args.IsCritical, args.CriticalMultiplier);

    /// <summary>
    /// A heal has one amount, stored as both calculated and applied, so the applied flag makes no
    /// difference in heal queries; heals are not counted as critical.
    /// </summary>
    private void Write(LifeGainEventArgs args, BattleLogActionType action, EntityId other) =>
        UpsertNumericLog(action, other.EntityType, BattleLogCategory.Heal, GetBattleLogSourceType(args.SkillSlot)).Add(args.Amount, args.Amount, false, 0);

    /// <summary>
    /// Damage to cover the unit occupies goes into a list of its own, so it doesn't raise the
    /// unit's own damage taken. Attacks without a skill slot are ignored.
    /// </summary>
    public void WriteTakeMyObstacle(AttackEventArgs args)
    {
        if (args.SkillSlot != SkillSlot.None)
            Upsert(ObstacleBattleNumericLogs, args.AttackerId.EntityType, BattleLogCategory.Damage, GetBattleLogSourceType(args.SkillSlot))
                .Add(args.Damage, args.Damage, false, 0);
    }

    /// <summary>
    /// Adds up the logs that match the category, one of the kinds and one of the sources. With 300
    /// normal damage to characters and 200 EX damage to obstacles, all kinds and sources give 500,
    /// while normalSource gives 300. No match gives 0.
    /// </summary>
    private static long Sum(List<BattleNumericLog> logs, BattleEntityType[] kinds, BattleLogCategory category, BattleLogSourceType[] sources, bool applied)
    {
        long sum = 0;
        foreach (var log in logs)
            if (log.Category == category && kinds.Contains(log.EntityType) && sources.Contains(log.Source))
                sum += applied ? log.AppliedSum : log.CalculatedSum;
        return sum;
    }

    /// <summary>
    /// Finds the largest single amount, not a sum: maxima of 400 for Normal and 900 for Ex give
    /// 900. It starts from 0, which is also the answer when nothing was logged.
    /// </summary>
    private static long Highest(List<BattleNumericLog> logs, BattleEntityType kind, BattleLogCategory category, BattleLogSourceType[] sources, bool applied)
    {
        long highest = 0;
        foreach (var source in sources)
            if (Find(logs, kind, category, source) is { } log)
                highest = Math.Max(highest, applied ? log.AppliedMax : log.CalculatedMax);
        return highest;
    }

    /// <summary>
    /// Answers 0 when there is no log, so that 0 can mean either no hit or a hit for nothing.
    /// </summary>
    private static long Lowest(List<BattleNumericLog> logs, BattleEntityType kind, BattleLogSourceType source, bool applied) =>
        Find(logs, kind, BattleLogCategory.Damage, source) is { } log ? applied ? log.AppliedMin : log.CalculatedMin : 0;

    /// <summary>
    /// The list itself must not be null here, because Sum loops over it without the check that Find
    /// makes.
    /// </summary>
    private long Given(BattleEntityType[] kinds, BattleLogCategory category, BattleLogSourceType[] sources, bool applied) =>
        Sum(GivenNumericLogs, kinds, category, sources, applied);

    private long Taken(BattleEntityType[] kinds, BattleLogCategory category, BattleLogSourceType[] sources, bool applied) =>
        Sum(TakenNumericLogs, kinds, category, sources, applied);

    /// <summary>
    /// In the given queries, kind is that of the unit that was hit or healed.
    /// </summary>
    public long SumGiven(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source, bool applied) => Given([kind], category, [source], applied);
    public long SumNormalDamageGiven(BattleEntityType kind, bool applied) => Given([kind], BattleLogCategory.Damage, normalSource, applied);
    public long SumSkillDamageGiven(BattleEntityType kind, bool applied) => Given([kind], BattleLogCategory.Damage, skillSources, applied);
    public long SumAllDamageGiven(BattleEntityType kind, bool applied) => Given([kind], BattleLogCategory.Damage, allSources, applied);
    public long SumNormalDamageGivenToAllBattleEntities(bool applied) => Given(allBattleEntity, BattleLogCategory.Damage, normalSource, applied);
    public long SumSkillDamageGivenToAllBattleEntities(bool applied) => Given(allBattleEntity, BattleLogCategory.Damage, skillSources, applied);
    public long SumDamageGivenToAllBattleEntities(BattleLogSourceType source, bool applied) => Given(allBattleEntity, BattleLogCategory.Damage, [source], applied);
    /// <summary>
    /// Feeds the side's total in GroupSummary.TotalDamageGivenApplied.
    /// </summary>
    public long TotalDamageGivenToAll(bool applied) => Given(allBattleEntity, BattleLogCategory.Damage, allSources, applied);
    public long HighestAnyDamageGiven(BattleEntityType kind, bool applied) => Highest(GivenNumericLogs, kind, BattleLogCategory.Damage, allSources, applied);
    public long HighestDamageGiven(BattleEntityType kind, BattleLogSourceType source, bool applied) =>
        Highest(GivenNumericLogs, kind, BattleLogCategory.Damage, [source], applied);
    public long LowestDamageGiven(BattleEntityType kind, BattleLogSourceType source, bool applied) => Lowest(GivenNumericLogs, kind, source, applied);

    public long SumNormalHealGiven(BattleEntityType kind, bool applied) => Given([kind], BattleLogCategory.Heal, normalSource, applied);
    public long SumSkillHealGiven(BattleEntityType kind, bool applied) => Given([kind], BattleLogCategory.Heal, skillSources, applied);
    public long SumAllHealGiven(BattleEntityType kind, bool applied) => Given([kind], BattleLogCategory.Heal, allSources, applied);
    public long SumNormalHealGivenToAllBattleEntities(bool applied) => Given(allBattleEntity, BattleLogCategory.Heal, normalSource, applied);
    public long SumSkillHealGivenToAllBattleEntities(bool applied) => Given(allBattleEntity, BattleLogCategory.Heal, skillSources, applied);
    public long SumHealGivenToAllBattleEntities(BattleLogSourceType source, bool applied) => Given(allBattleEntity, BattleLogCategory.Heal, [source], applied);
    public long TotalHealGivenToAll(bool applied) => Given(allBattleEntity, BattleLogCategory.Heal, allSources, applied);
    /// <summary>
    /// Looks only at heals on characters, whereas TotalHealGivenToAll also includes obstacles and
    /// supporters.
    /// </summary>
    public long HighestHealGiven(bool applied) => Highest(GivenNumericLogs, BattleEntityType.Character, BattleLogCategory.Heal, allSources, applied);
    public long HighestHealGiven(BattleLogSourceType source, bool applied) =>
        Highest(GivenNumericLogs, BattleEntityType.Character, BattleLogCategory.Heal, [source], applied);
    /// <summary>
    /// Reads the taken list: the healing this unit received, whichever of the three kinds it came
    /// from.
    /// </summary>
    public long TotalHealTakenByAll(bool applied) => Taken(allBattleEntity, BattleLogCategory.Heal, allSources, applied);

    /// <summary>
    /// In the taken queries, kind is that of the attacker or healer. A summoned attacker is filed
    /// under its own kind, though the damage it gave is credited to its summoner.
    /// </summary>
    public long SumTaken(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source, bool applied) => Taken([kind], category, [source], applied);
    public long SumNormalDamageTaken(BattleEntityType kind, bool applied) => Taken([kind], BattleLogCategory.Damage, normalSource, applied);
    public long SumSkillDamageTaken(BattleEntityType kind, bool applied) => Taken([kind], BattleLogCategory.Damage, skillSources, applied);
    public long SumAllDamageTaken(BattleEntityType kind, bool applied) => Taken([kind], BattleLogCategory.Damage, allSources, applied);
    public long SumNormalDamageTakenToAllBattleEntities(bool applied) => Taken(allBattleEntity, BattleLogCategory.Damage, normalSource, applied);
    public long SumSkillDamageTakenToAllBattleEntities(bool applied) => Taken(allBattleEntity, BattleLogCategory.Damage, skillSources, applied);
    /// <summary>
    /// Leaves out damage to the unit's cover, which only the obstacle queries below report.
    /// </summary>
    public long TotalDamageTakenByAll(bool applied) => Taken(allBattleEntity, BattleLogCategory.Damage, allSources, applied);
    public long HighestAnyDamangeTaken(BattleEntityType kind, bool applied) => Highest(TakenNumericLogs, kind, BattleLogCategory.Damage, allSources, applied);
    public long HighestDamangeTaken(BattleEntityType kind, BattleLogSourceType source, bool applied) =>
        Highest(TakenNumericLogs, kind, BattleLogCategory.Damage, [source], applied);
    public long LowestDamangeTaken(BattleEntityType kind, BattleLogSourceType source, bool applied) => Lowest(TakenNumericLogs, kind, source, applied);

    /// <summary>
    /// Here kind is that of whoever attacked the cover. WriteTakeMyObstacle stores the same damage
    /// as calculated and applied, so both settings of the flag give equal results.
    /// </summary>
    public long SumTakenMyObstacles(BattleEntityType kind, BattleLogCategory category, BattleLogSourceType source, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], category, [source], applied);
    public long SumNormalDamageTakenMyObstacle(BattleEntityType kind, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], BattleLogCategory.Damage, normalSource, applied);
    public long SumSkillDamageTakenMyObstacle(BattleEntityType kind, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], BattleLogCategory.Damage, skillSources, applied);
    public long SumAllDamageTakenMyObstacle(BattleEntityType kind, bool applied) =>
        Sum(ObstacleBattleNumericLogs, [kind], BattleLogCategory.Damage, allSources, applied);
}
