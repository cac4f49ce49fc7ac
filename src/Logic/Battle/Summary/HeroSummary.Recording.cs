/*
 * Fills a unit's battle record from the live unit. The constructors copy level and grade, and Init
 * takes skill levels, equipment and starting stats and subscribes to the unit's events. During the
 * battle those events raise SkillCount, while hit points and diagnostic snapshots are passed in
 * frame by frame. Finalize has to receive the same unit, because it removes the subscriptions and
 * stores the closing figures. Characters and supports run in parallel, but only the character path
 * stores hit point rates, crowd control and the death frame.
 */
using System.Globalization;

namespace Zorv.Battles;

// How the record of a unit is filled while the battle runs.
public sealed partial class HeroSummary
{
    /// <summary>
    /// Bounds the search in RateThatGivesBack, which returns the last rate it tried when none gives
    /// back enough.
    /// </summary>
    private const int RateTries = 1000;

    /// <summary>
    /// The value last stored by WriteHitPoint, kept so that an unchanged value can be dropped
    /// without searching the dictionary.
    /// </summary>
    private long prevHitPoint = long.MinValue;
    /// <summary>
    /// Set only by Init for a support; SkillActor_StateChanged reads the running behavior from it.
    /// </summary>
    private SupportActor? supportCache;

    /// <summary>
    /// The chained constructor has to run first: it creates StatSnapshotCollection if the detail
    /// flag asks for it, and Init writes starting stats only into a collection that exists.
    /// </summary>
    public HeroSummary(Character character) : this(character.EntityId, character.CharacterId, character.ServerId, character.SummaryDetail)
    {
        Level = character.Level;
        Grade = character.Grade;
        Init(character);
    }

    public HeroSummary(SupportActor support) : this(support.EntityId, support.CharacterId, support.ServerId, support.SummaryDetail)
    {
        Level = support.Level;
        Grade = support.Grade;
        Init(support);
    }

    /// <summary>
    /// The constructor already calls this. A second call for the same character would subscribe the
    /// handler again, and each action would then count twice.
    /// </summary>
    public void Init(Character character)
    {
        ExSkillLevel = character.GetSkillLevel(SkillSlot.ExSkill01);
        PublicSkillLevel = character.GetSkillLevel(SkillSlot.PublicSkill01);
        PassiveSkillLevel = character.GetSkillLevel(SkillSlot.Passive01);
        ExtraPassiveSkillLevel = character.GetSkillLevel(SkillSlot.ExtraPassive01);
        InitEquipments(character.Equipments);
        HPRateBefore = character.HitPointRate.RawValue;
        character.ActionChanged += SkillActor_ActionChanged;
        TacticEntityType = character.TacticEntityType;
        // An invalid weapon leaves CharacterWeapon as it was, which is null on a new record.
        if (character.WeaponSetting.IsValid)
            CharacterWeapon = character.WeaponSetting;
        WriteStatsAtInit(character);
    }

    public void Init(SupportActor support)
    {
        ExSkillLevel = support.GetSkillLevel(SkillSlot.ExSkill01, false);
        PublicSkillLevel = support.GetSkillLevel(SkillSlot.PublicSkill01, false);
        PassiveSkillLevel = support.GetSkillLevel(SkillSlot.Passive01, false);
        ExtraPassiveSkillLevel = support.GetSkillLevel(SkillSlot.ExtraPassive01, false);
        InitEquipments(support.Equipments);
        support.ActionChanged += SkillActor_ActionChanged;
        support.StateChanged += SkillActor_StateChanged;
        supportCache = support;
        TacticEntityType = support.TacticEntityType;
        if (support.WeaponSetting.IsValid)
            CharacterWeapon = support.WeaponSetting;
        WriteStatsAtInit(support);
    }

    /// <summary>
    /// Skips empty slots, and leaves Equipments untouched when nothing remains, so a unit without
    /// gear keeps null and not an empty list.
    /// </summary>
    private void InitEquipments(IEnumerable<Equipment?>? equipments)
    {
        if (equipments is null)
            return;
        var settings = new List<EquipmentSetting>();
        foreach (var equipment in equipments)
            if (equipment is not null)
                settings.Add(equipment.ToEquipmentSetting());
        if (settings.Count > 0)
            Equipments = settings;
    }

    private void WriteStatsAtInit(BattleEntity entity)
    {
        if (StatSnapshotCollection is not StatSnapshotCollection snapshots)
            return;
        var stats = new List<StatType>();
        foreach (var stat in entity.DefaultStat.StatTypes)
            if (StatSnapshotCollection.ShouldWriteStatType(stat))
                stats.Add(stat);
        // Snapshots are appended in the order they are first written, so sorting here makes the
        // record's order independent of how the stats enumerate.
        stats.Sort();
        foreach (var stat in stats)
            snapshots.WriteAtInit(stat, entity.CurrentStat[stat]);
    }

    private void WriteStatsAtEnd(BattleEntity entity)
    {
        if (StatSnapshotCollection is not StatSnapshotCollection snapshots)
            return;
        // No sort is needed for stats written at the start, since their entries exist and only End
        // changes. A stat first met here is appended with Start 0.
        foreach (var stat in entity.CurrentStat.StatTypes)
            if (StatSnapshotCollection.ShouldWriteStatType(stat))
                snapshots.WriteAtFinalize(stat, entity.CurrentStat[stat]);
    }

    public void Finalize(Character character)
    {
        character.ActionChanged -= SkillActor_ActionChanged;
        CrowdControlCount = character.CrowdControlCount;
        CrowdControlDuration = character.CrowdControlDuration;
        DeadFrame = character.DeadFrame;
        HPRateAfter = RateThatGivesBack(character.HitPoint, character.CurrentStat[StatType.MaxHP]);
        WriteStatsAtEnd(character);
    }

    public void Finalize(SupportActor support)
    {
        support.ActionChanged -= SkillActor_ActionChanged;
        support.StateChanged -= SkillActor_StateChanged;
        WriteStatsAtEnd(support);
    }

    /// <summary>The smallest rate that gives back at least the hit points left: the next battle must not begin with fewer.</summary>
    private static long RateThatGivesBack(long hitPoint, long maxHitPoint)
    {
        long rate = 0;
        for (var more = 0; more < RateTries; more++)
        {
            // Division rounds down, so a plain rate can give back too little; each try adds one
            // hit point before dividing. With a multiplier of 10000, 1 hit point of 30000 gives
            // rate 0 for 1 and 2, then 3 * 10000 / 30000 = 1, which gives back 3 and ends the
            // search. A maximum of 0 gives rate 0 instead of dividing by zero.
            rate = maxHitPoint == 0 ? 0 : (hitPoint + more) * BasisPoint.Multiplier / maxHitPoint;
            if (new BasisPoint(rate) * maxHitPoint >= hitPoint)
                break;
        }
        return rate;
    }

    /// <summary>A character tells of the start of an action and of every change of its phase, and each counts.</summary>
    private void SkillActor_ActionChanged(object? sender, ActionChangedEventArgs e)
    {
        if (HeroService.IsExSkillUseBehavior(e.Behavior) || HeroService.IsPublicSkillUseBehavior(e.Behavior))
            CountSkill(SkillService.FindSkillSlot(e.Behavior));
    }

    private void SkillActor_StateChanged(object? sender, SupportSkillEventArgs e)
    {
        // Only the move to Used counts, so the card's other states add nothing.
        if (e.State != SkillCardState.Used || supportCache is not SupportActor support)
            return;
        // The slot comes from what the support is running at this moment, so the count depends on
        // CurrentBehavior being set before the event is raised.
        var slot = SkillService.FindSkillSlot(support.CurrentBehavior);
        if (SkillService.IsPublicSkill(slot))
            CountSkill(slot);
    }

    private void CountSkill(SkillSlot slot) => SkillCount[slot] = SkillCount.GetValueOrDefault(slot) + 1;

    public void WriteHitPoint(int frame, long value)
    {
        // The count check lets the first value in whatever it is. Values 100, 100, 80 at frames 0,
        // 1, 2 leave entries for 0 and 2 only.
        if (HitPointByFrame.Count > 0 && value == prevHitPoint)
            return;
        HitPointByFrame[frame] = value;
        prevHitPoint = value;
    }

    public void WriteFullSnapshot(int currentFrame, Character? hero)
    {
        if (hero is null)
            return;
        // Created before the test for life, so a dead hero leaves an empty dictionary while a null
        // hero leaves it null.
        FullSnapshot ??= [];
        if (!hero.Alive)
            return;
        var target = hero.TargetContainer.MainTarget?.Position2D ?? Vec2.NegativeInfinity;
        // TryAdd keeps the first text of a frame; a later call for the same frame changes nothing.
        FullSnapshot.TryAdd(currentFrame, string.Format(CultureInfo.InvariantCulture,
            "Position : {0} / targetPosition : {1} / HitPoint : {2} / Current :  {3}-{4}-{5}-{6}",
            hero.Position2D, target, hero.HitPoint, hero.CurrentBehavior, hero.CurrentAction, hero.CurrentActionState,
            hero.CurrentActionElapsed));
    }
}
