/*
 * Answers questions about the cost, fever and use of skill cards without keeping state.
 * CanFeverTime picks the fever row through GetFeverExcelKey and feeds a cost manager's fever
 * window; CharacterRegenCost and EnemyRegenCost give the shares a pool fills by; GetSkillCost
 * prices a card against the pool. CanUseAutoSkillCard and IsUsingExSkill pass the question on to
 * the card's owner.
 */
namespace Zorv.Battles;

public static class SkillCardService
{
    private const BattleTypes WeekDungeons =
        BattleTypes.WeekDungeonFindGift | BattleTypes.WeekDungeonBlood | BattleTypes.WeekDungeonChaserC | BattleTypes.WeekDungeonChaserA
            | BattleTypes.WeekDungeonChaserB;

    private const float PerTenThousand = 0.0001f;

    /// <summary>Minions and elites of one AI group share their cards.</summary>
    public static (int AIGroupId, TacticEntityType Type) CreateKeyBySkillCardManager(int aiGroupId, TacticEntityType tacticEntityType) =>
        (aiGroupId, tacticEntityType is TacticEntityType.Minion or TacticEntityType.Elite ? TacticEntityType.Minion | TacticEntityType.Elite
            : tacticEntityType);

    /// <summary>
    /// The tests run in order: a type with only Arena bits, or with no bits at all, is Arena; a
    /// week dungeon must be exactly one flag, so two combined fall through to the later tests.
    /// </summary>
    public static FeverBattleType GetFeverExcelKey(BattleTypes battleType) =>
        (battleType & ~BattleTypes.Arena) == 0 ? FeverBattleType.Arena
        : (battleType & WeekDungeons) == battleType && int.IsPow2((int)battleType) ? FeverBattleType.WeekDungeon
        : (battleType & ~BattleTypes.Raid) == 0 ? FeverBattleType.Raid
        : FeverBattleType.Campaign;

    public static bool CanFeverTime(BattleTypes battleType, SkillPriorityCheckTarget checkTarget, out ContentsFeverExcel? feverExcel)
    {
        // The row is handed out even when the answer is false because its condition names another
        // target; the caller has to go by the answer.
        feverExcel = DataManager.Need<SkillData>().GetFeverExcel(GetFeverExcelKey(battleType));
        return feverExcel is ContentsFeverExcel row
            && (row.SkillFeverCheckCondition == SkillPriorityCheckTarget.All || row.SkillFeverCheckCondition == checkTarget);
    }

    /// <summary>
    /// Cost per second. A student brings its whole stat; of an enemy only what lies above its own default counts, beside the side's common
    /// rate.
    /// </summary>
    public static float CharacterRegenCost((BattleEntity Entity, TacticEntityType Type) info, bool isAddConstData)
    {
        var current = info.Entity.CurrentStat[StatType.RegenCost];
        if (info.Type == TacticEntityType.Student || (info.Type != TacticEntityType.Champion && info.Entity is SummonedSupportActor))
            return current * PerTenThousand;
        // Can be negative and lower the rate. A current 700 over a default 500 leaves 200, or 0.02
        // per second; with isAddConstData the side's constant is added before scaling.
        var value = current - info.Entity.DefaultStat[StatType.RegenCost];
        if (isAddConstData)
            value += info.Type == TacticEntityType.Champion ? ConstData.CombatData.ChampionRegenCost : ConstData.CombatData.EnemyRegenCost;
        return value * PerTenThousand;
    }

    /// <summary>
    /// The plain constant, not yet scaled by PerTenThousand as in CharacterRegenCost.
    /// </summary>
    public static float EnemyRegenCost(TacticEntityType entityType) =>
        entityType == TacticEntityType.Champion ? ConstData.CombatData.ChampionRegenCost : ConstData.CombatData.EnemyRegenCost;

    public static bool CanUseAutoSkillCard(SkillCard skillCard) => skillCard.State == SkillCardState.CoolTimeComplete && skillCard switch
    {
        CharacterSkillCard card => card.Character.CanUseAutoSkill(card),
        SupportSkillCard card => card.SupportActor.CanUseAutoSkill(card),
        _ => false,
    };

    /// <summary>The base and as much of the extra cost as the pool holds in whole points beyond it.</summary>
    public static int GetSkillCost(float currentSkillCardManagerCost, SkillCard skillCard, SkillPriorityCheckTarget target, bool isEnemy,
        bool isNPC)
    {
        var (cost, threshold, extra) = isNPC ? (skillCard.Cost, skillCard.NPCCost, skillCard.ExtraNPCCost)
            : isEnemy ? (skillCard.EnemyCost, skillCard.EnemyCost, skillCard.ExtraEnemyCost)
            : (skillCard.Cost, skillCard.Cost, skillCard.ExtraCost);
        // For a player's card with cost 4 and extra 2, a pool of 7.8 holds 3 whole points beyond,
        // capped to 2, so 6; a pool of 5.5 gives 5. A pool of 3 still gives 4, so the result does
        // not show that the card can be paid.
        return cost + Math.Min(Math.Max(0, (int)MathF.Floor(currentSkillCardManagerCost - threshold)), extra);
    }

    /// <summary>
    /// Asks what the owner is doing now, so an EX skill started from another of its cards counts
    /// too.
    /// </summary>
    internal static bool IsUsingExSkill(SkillCard card) => card switch
    {
        CharacterSkillCard own => own.Character.IsCurrentActionExSkill,
        SupportSkillCard own => own.SupportActor.IsCurrentActionExSkill,
        _ => false,
    };
}
