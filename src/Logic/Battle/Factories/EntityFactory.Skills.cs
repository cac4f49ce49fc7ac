/*
 * Fits a freshly built entity with its built-in actions, its active and passive skills, and the
 * bonuses of what it wears. A skill row's arrays of group ids are spread over consecutive slots;
 * SkillActionFactory checks and builds the skills, and the results are handed to the entity.
 * Characters keep skills for two forms and supporters for one, so active skills are registered
 * through an overload for either. The methods hold no state of their own and change the entity
 * passed in. A skill that can't be found or built is passed over without an error.
 */
namespace Zorv.Battles;

// What an entity can do: its actions, its skills by slot, and what it wears.
public static partial class EntityFactory
{
    /// <summary>
    /// Equip calls this before the skills are registered. StunnedAction serves six behaviours, so a
    /// new state that merely disables the character can be one more instance with its own
    /// BehaviorType.
    /// </summary>
    public static void RegisterDefaultActions(Character character)
    {
        foreach (var action in (ReadOnlySpan<HeroAction>)
        [
            new EnterGroundAction(character), new MoveToFormationBeaconAction(character), new MoveToAttackAction(character),
            new ReleaseFormConversionAction(character),
            new IdleAction(character), new StunnedAction(character, BehaviorType.Stunned), new StunnedAction(character, BehaviorType.Hit),
            new DeadAction(character),
            new StunnedAction(character, BehaviorType.Stasis), new CharmedAction(character), new FearedAction(character),
            new GroggyAction(character),
            new StunnedAction(character, BehaviorType.Paralysis), new StunnedAction(character, BehaviorType.Emp),
            new StunnedAction(character, BehaviorType.Purify),
        ])
            character.RegisterActionForAllCases(action);
    }

    /// <summary>A converted form has only active skills of its own.</summary>
    public static void RegisterSkills(Character character, HeroSetting setting, bool isUsePlayerCoolTime, bool isLeader)
    {
        // The hero's weapon star grade and gear tier take part in choosing the rows, so the same
        // hero can get other skills with other equipment.
        foreach (var row in Characters.GetCharacterSkillListDatas(setting.HeroId, setting.WeaponSetting.StarGrade,
            setting.GearSetting.Tier))
        {
            // The leader's skill is registered along with the passives, so it too comes from rows
            // of the base form alone.
            if (!row.IsFormConversion)
                RegisterPassives(character, setting, row, isUsePlayerCoolTime, isLeader);
            Register(row.GetNormalSkillGroupIdArray(), SkillSlot.NormalAttack01);
            Register(row.GetExSkillGroupIdArray(), SkillSlot.ExSkill01);
            Register(row.GetPublicSkillGroupIdArray(), SkillSlot.PublicSkill01);

            // The place in the array decides the slot: the second group of the EX array goes to
            // ExSkill01 + 1. An empty id still takes its place, so ["", "B"] puts B in the second
            // slot. The SkillSlot values of a kind must therefore stay consecutive.
            void Register(string[] groups, SkillSlot first)
            {
                for (var i = 0; i < groups.Length; i++)
                    RegisterActive(character, setting, groups[i], first + i, row.IsFormConversion, isUsePlayerCoolTime);
            }
        }
    }

    /// <summary>A skill that both forms share is one action, so that it is heard once.</summary>
    public static void RegisterActive(Character character, HeroSetting setting, string groupId, SkillSlot slot, bool isFormConversion,
        bool isUsePlayerCoolTime)
    {
        // The lock is checked for the base form only; a skill of the converted form needs no more
        // than a group id.
        if (string.IsNullOrEmpty(groupId) || (!isFormConversion && !SkillActionFactory.IsOpen(setting.HeroId, setting, groupId, slot)))
            return;
        var level = setting.GetSkillLevel(slot);
        if (NewSkillDataRepository.Instance.FindActive(groupId, level) is not NewSkillActionData data)
            return;
        // Looks in the same slot of the other form. The action is reused only if its SkillId
        // matches too; a different skill in that slot gets an action of its own.
        var shared = character.SkillProcessor.FindSkillAction(slot, !isFormConversion) is NewSkillAction other
            && other.SkillId == data.SkillId ? other : null;
        // CreateActive gives null for kinds of definition that it has no action for, and then
        // nothing is registered.
        var action = shared ?? SkillActionFactory.CreateActive(character, HeroService.GetBehaviorType(slot), slot, level, data);
        if (action is null)
            return;
        // The last argument is true for a newly made action and false for a shared one, which was
        // registered with the other form already. RegisterSkill below runs in both cases, because
        // each form needs its own entry for the slot.
        character.RegisterAction(action, isFormConversion, shared is null);
        character.RegisterSkill(slot, isFormConversion, data, action, level, isUsePlayerCoolTime);
    }

    /// <summary>
    /// A supporter has no second form, so there is nothing to share and the lock is checked every
    /// time. IsOpen also turns away a null or empty group id.
    /// </summary>
    public static void RegisterActive(SupportActor supporter, HeroSetting setting, string groupId, SkillSlot slot, bool isUsePlayerCoolTime)
    {
        if (!SkillActionFactory.IsOpen(setting.HeroId, setting, groupId, slot))
            return;
        var level = setting.GetSkillLevel(slot);
        if (NewSkillDataRepository.Instance.FindActive(groupId, level) is NewSkillActionData data
            && SkillActionFactory.CreateActive(supporter, HeroService.GetBehaviorType(slot), slot, level, data) is NewSkillAction action)
            supporter.Register(slot, data, action, level, isUsePlayerCoolTime, supporter.IsNPC);
    }

    /// <summary>
    /// Numbers the slots as RegisterSkills does: groups[i] goes to first + i, and empty entries
    /// leave a gap.
    /// </summary>
    private static void RegisterActives(SupportActor supporter, HeroSetting setting, string[] groups, SkillSlot first,
        bool isUsePlayerCoolTime)
    {
        for (var i = 0; i < groups.Length; i++)
            RegisterActive(supporter, setting, groups[i], first + i, isUsePlayerCoolTime);
    }

    /// <summary>
    /// For actors that are given a skill by name and level instead of a HeroSetting. Without a
    /// setting there is no lock to check, and the skill takes the first EX slot.
    /// </summary>
    private static void RegisterExSkill(SkillActor actor, string? groupId, int level, bool isUsePlayerCoolTime)
    {
        if (!string.IsNullOrEmpty(groupId) && NewSkillDataRepository.Instance.FindActive(groupId, level) is NewSkillActionData data
            && SkillActionFactory.CreateActive(actor, BehaviorType.UseExSkill01, SkillSlot.ExSkill01, level, data) is NewSkillAction action)
            actor.Register(SkillSlot.ExSkill01, data, action, level, isUsePlayerCoolTime, false);
    }

    // Passives, alike for characters and supporters.

    private static void RegisterPassives(BattleEntity entity, HeroSetting setting, CharacterSkillListExcel row, bool isUsePlayerCoolTime,
        bool isLeader)
    {
        Register(row.GetPassiveSkillGroupIdArray(), SkillSlot.Passive01);
        Register(row.GetExtraPassiveSkillGroupIdArray(), SkillSlot.ExtraPassive01);
        // Leader skills are left out for everyone else, even when the row lists some.
        if (isLeader)
            Register(row.GetLeaderSkillGroupIdArray(), SkillSlot.LeaderSkill01);

        void Register(string[] groups, SkillSlot first)
        {
            for (var i = 0; i < groups.Length; i++)
                RegisterPassive(entity, setting, groups[i], first + i, isUsePlayerCoolTime, IsNPC(entity));
        }
    }

    /// <summary>
    /// Takes the level from the hero's setting and registers nothing while the skill is locked.
    /// </summary>
    public static void RegisterPassive(BattleEntity entity, HeroSetting setting, string? groupId, SkillSlot slot, bool isUsePlayerCoolTime,
        bool isNPC) =>
        Register(entity, SkillActionFactory.CreatePassiveSkill(setting.HeroId, entity, setting, groupId, slot, isUsePlayerCoolTime, isNPC));

    /// <summary>
    /// Takes the level from the caller and checks no lock; the passives of the ground come this
    /// way.
    /// </summary>
    public static void RegisterPassive(BattleEntity entity, string? groupId, int level, SkillSlot slot, bool isUsePlayerCoolTime,
        bool isNPC) =>
        Register(entity, SkillActionFactory.CreatePassiveSKill(entity, groupId, level, slot, isUsePlayerCoolTime, isNPC));

    /// <summary>
    /// Null means that the skill was locked or not found. Any entity other than a Character must be
    /// a SupportActor here, or the cast throws.
    /// </summary>
    private static void Register(BattleEntity entity, PassiveSkill? skill)
    {
        if (skill is null)
            return;
        if (entity is Character character)
            character.RegisterPassive(skill);
        else
            ((SupportActor)entity).RegisterPassive(skill);
    }

    /// <summary>
    /// An entity of any other type counts as no NPC.
    /// </summary>
    private static bool IsNPC(BattleEntity entity) => entity is Character { IsNPC: true } or SupportActor { IsNPC: true };

    /// <summary>
    /// A null list is treated as an empty one. Group and level come from the ground's own settings,
    /// and entry i takes slot GroundPassive01 + i.
    /// </summary>
    public static void RegisterGroundPassiveSkills(BattleEntity entity, bool isUsePlayerCoolTime,
        IList<GroundPassiveSetting>? groundPassiveSettings)
    {
        for (var i = 0; i < (groundPassiveSettings?.Count ?? 0); i++)
            RegisterPassive(entity, groundPassiveSettings![i].SkillGroupId, groundPassiveSettings[i].SkillLevel,
                SkillSlot.GroundPassive01 + i, isUsePlayerCoolTime, IsNPC(entity));
    }

    // Equipment, and what favour, the own weapon and gear add.

    public static void RegisterEquipmentOptions(BattleEntity entity, HeroSetting setting)
    {
        // Stays null when nothing is worn. Pieces for which CreateEquipment returns null are
        // dropped.
        var equipments = setting.EquipmentSettings is { Count: > 0 } worn
            ? worn.Select(EquipmentFactory.CreateEquipment).OfType<Equipment>().ToList() : null;
        // Adds up the bonuses of all characters in FavorRankInfo by option type: 100 from one and
        // 50 from another of the same type make 150. It stays null if none of them gives any.
        Dictionary<EquipmentOptionType, long>? favor = null;
        foreach (var (characterId, rank) in setting.FavorRankInfo ?? [])
        {
            if (DataManager.Need<FavorData>().GetCharacterFavorStat(characterId, rank) is not Dictionary<EquipmentOptionType, long> amounts)
                continue;
            favor ??= [];
            foreach (var (type, amount) in amounts)
                favor[type] = favor.GetValueOrDefault(type) + amount;
        }
        var (weapon, gear) = (setting.WeaponSetting.GetEquipmentOptions(), setting.GearSetting.GetGearOptions());
        // Both branches do the same, since the two types are handled separately here; a change to
        // one belongs in the other as well. Other entities get nothing.
        if (entity is Character character)
        {
            character.FavorRank = setting.FavorRank;
            character.InitEquipmentOptions(equipments, favor, weapon, gear);
        }
        else if (entity is SupportActor supporter)
        {
            supporter.FavorRank = setting.FavorRank;
            supporter.InitEquipmentOptions(equipments, favor, weapon, gear);
        }
    }
}
