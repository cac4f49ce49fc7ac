/*
 * Holds what a character can use and how orders reach it. Lookups ask the active skills first and
 * fall back to the passive ones. SetSkillCommand only stores an order and interrupts the current
 * action; the targeting code later finds a target for it or drops it. Equipment feeds both the
 * stats and the bullet factor table, which CreateBulletArmorFactorTable has to lay down before
 * InitEquipmentOptions builds on it.
 */
using System.Collections.Frozen;

namespace Zorv.Battles;

// Skills, orders to use them, equipment, and what its bullets do.
public partial class Character
{
    /// <summary>
    /// Directions no longer than this count as none, which keeps the division below away from zero.
    /// </summary>
    private const float NoDirection = 0.00001f;

    /// <summary>
    /// Extra cost of the latest order for each slot. It outlives the order itself, and a slot never
    /// ordered gives 0.
    /// </summary>
    private readonly Dictionary<SkillSlot, int> extraSkillCostTable = [];

    /// <summary>
    /// Null when no order waits. A new order replaces one not yet carried out.
    /// </summary>
    public SkillCommandInfo? CurrentSkillCommandInfo { get; set; }

    public IReadOnlyDictionary<(BulletType, ArmorType), BulletArmorFactor> BulletArmorFactorTable { get; private set; } =
        FrozenDictionary<(BulletType, ArmorType), BulletArmorFactor>.Empty;

    /// <summary>What effects make of the bullets of a slot; the last one counts.</summary>
    public OrderedDictionary<SkillSlot, List<(BulletType BulletType, int Channel)>> BulletTypeOverrideTable { get; private set; } = [];

    public OrderedDictionary<BulletType, List<BulletFactorChange>> BulletArmorDamageFactorOverrideTable { get; private set; } = [];

    public void RegisterSkill(SkillSlot slot, bool isFormConversed, NewSkillActionData actionData, NewSkillAction action, int skillLevel,
        bool isUsePlayerCoolTime) =>
        SkillProcessor.RegisterActiveSkill(slot, isFormConversed,
            SkillService.CreateAutoUseCheck(BattleCache, this, actionData, skillLevel, isUsePlayerCoolTime, IsNPC), actionData, action,
            skillLevel);

    /// <summary>
    /// The form matters only to active skills; passive ones are found by id alone.
    /// </summary>
    public override SkillSlot FindSkillSlot(int skillId, bool isFormConversed) =>
        SkillProcessor.FindSlot(skillId, isFormConversed) is var slot and not SkillSlot.None ? slot
        : PassiveSkillProcessor.FindSlot(skillId);

    public int GetSkillLevel(SkillSlot slot) => GetSkillLevel(slot, false);

    /// <summary>-1 for a skill it lacks.</summary>
    public int GetSkillLevel(SkillSlot slot, bool isFormConversed) =>
        SkillProcessor.FindSkillPack(slot, isFormConversed)?.Level ?? PassiveSkillProcessor.Find(slot)?.Level
        ?? SkillProcessor.FindSkillPack(slot, !isFormConversed)?.Level ?? -1;

    /// <summary>
    /// GetSkillLevel falls back to the other form, so this is also true for a skill that only the
    /// other form has.
    /// </summary>
    public bool HasSkill(SkillSlot slot, bool isFormConversed) => GetSkillLevel(slot, isFormConversed) != -1;

    public override int GetExtraSkillCostUsed(SkillSlot slot) => extraSkillCostTable.GetValueOrDefault(slot);

    /// <summary>The character breaks off what it does and carries out the order at its next decision.</summary>
    public virtual void SetSkillCommand(BattleEntity? targetBattleEntity, Vec3 targetPosition, Vec3 targetDirection, SkillSlot slot,
        bool autoTargeting, int extraCostUsed)
    {
        // The stored direction has length 1 or is zero: (3, 4) has length 5 and becomes (0.6,
        // 0.8).
        var direction = MathHelper.ConvertToLogic(targetDirection);
        var length = direction.Magnitude;
        CurrentSkillCommandInfo = new SkillCommandInfo
        {
            TargetBattleEntity = targetBattleEntity,
            TargetPosition2D = MathHelper.ConvertToLogic(targetPosition),
            TargetDirection2D = length > NoDirection ? direction / length : Vec2.Zero,
            SkillToUse = slot,
            AutoTargeting = autoTargeting,
        };
        extraSkillCostTable[slot] = extraCostUsed;
        CurrentAction?.Interrupt();
    }

    public override void ClearTargetAndSkillCommandInfo()
    {
        base.ClearTargetAndSkillCommandInfo();
        CurrentSkillCommandInfo = null;
    }

    /// <summary>An action that both forms share is changed once: corrections add up.</summary>
    public void ApplySkillRangeCorrection(StatCorrection statCorrection)
    {
        // Compared by reference, so two separate actions are both corrected even if they are equal
        // in value.
        foreach (var action in ActionTable.Values.OfType<NewSkillAction>().Distinct<NewSkillAction>(ReferenceEqualityComparer.Instance))
            action.ApplyCorrection(statCorrection);
    }

    public List<Equipment> Equipments => EquipmentProcessor.Equipments;

    public override long EquipmentSumOf(EquipmentOptionType optionType) => EquipmentProcessor.SumOf(optionType);

    public void InitEquipmentOptions(List<Equipment>? equipments, Dictionary<EquipmentOptionType, long>? favorRankOptions,
        List<KeyValuePair<EquipmentOptionType, long>>? weaponOptions, List<KeyValuePair<EquipmentOptionType, long>>? gearOptions)
    {
        // The equipment must be on first, because the stats read the option table that it fills.
        EquipmentProcessor.BatchEquip(equipments);
        StatProcessor.InitEquipmentOptions(EquipmentProcessor.OptionTable, favorRankOptions, weaponOptions, gearOptions);
        // Starts from the current table rather than a fresh one, so what was there before is
        // carried into the result.
        BulletArmorFactorTable = BulletFactors.WithEquipments(BulletArmorFactorTable, equipments);
    }

    public void CreateBulletArmorFactorTable(string? bulletArmorDamageFactorGroupId)
    {
        // Replaces the table whole and empties both override tables, so equipment factors have to
        // be applied again afterwards.
        BulletArmorFactorTable = BulletFactors.Of(bulletArmorDamageFactorGroupId);
        BulletTypeOverrideTable = [];
        BulletArmorDamageFactorOverrideTable = [];
    }
}
