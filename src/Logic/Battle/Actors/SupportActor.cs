/*
 * Runs a supporter in battle: her identity from character data, her skills and passives, and the
 * effects on her. The constructor fills in the identity, then InitEquipmentOptions and the passive
 * methods complete the setup. Each Update advances the current action, drops what has expired and,
 * when no action lock holds, may start the public skill by itself. Card skills go through
 * CanUseSkill and the target search instead. Effect queries combine the stat, damage-over-time and
 * immunity processors. SummonedSupportActor adds a countdown that ends in cleanup, removal from
 * her group and the Expired event.
 */
namespace Zorv.Battles;

/// <summary>A student that helps from behind the lines: out of every enemy's reach, and she never falls.</summary>
public class SupportActor : SkillActor, ICombatant
{
    /// <summary>
    /// One buffer reused by the public skill check, which can run on every unlocked update.
    /// FindCharacterTargetAvailable doesn't use it, because it hands its list to the caller.
    /// </summary>
    private readonly List<BattleEntity> publicSkillTargets = new(16);

    public SupportActor(Battle battle, EntityId id, CharacterGroup group, BattleEntityStat stat, CharacterExcel row, long serverId,
        WeaponSetting weaponSetting, GearSetting gearSetting) : base(battle, id, group.GroupTag, stat)
    {
        ServerId = serverId;
        CharacterGroup = group;
        WeaponSetting = weaponSetting;
        GearSetting = gearSetting;
        // Created before the early return below, since the passive methods and skill lookups use
        // it without a null check, even for an actor with an empty row.
        PassiveSkillProcessor = new PassiveSkillProcessor(this);
        // With an empty row the actor still works as a shell: settings, group and processors are
        // set, while id, name, types and tags keep their defaults and no character data is looked
        // up.
        if (row.IsEmpty)
            return;
        CharacterId = row.Id;
        PersonalityId = row.PersonalityId;
        Name = row.DevName;
        School = row.School;
        WeaponType = row.WeaponType;
        BulletType = row.BulletType;
        TacticRole = row.TacticRole;
        TacticEntityType = row.TacticEntityType;
        SquadType = row.SquadType;
        IsNPC = row.IsNPC;
        var characters = DataManager.Need<CharacterData>();
        // The skill lists depend on star grade and gear tier. One flag is kept per form, so if
        // several lists share a form, the last one read decides.
        foreach (var list in characters.GetCharacterSkillListDatas(CharacterId, weaponSetting.StarGrade, gearSetting.Tier))
            if (list.IsFormConversion)
                UseRandomMotionInFormConversed = list.UseRandomAnimation;
            else
                UseRandomMotionInFormDefault = list.UseRandomAnimation;
        TagList.AddRange(characters.GetCharacterTags(CharacterId) ?? []);
    }

    /// <summary>A summoned supporter's time is over.</summary>
    public event EventHandler<BattleEntityRemovedEventArgs>? Expired;

    /// <summary>
    /// Raised after IsInteractWithTSS has changed, so a handler that reads the flag sees the new
    /// state.
    /// </summary>
    public event EventHandler<CharacterInteractWithTSSEventArgs>? InteractWithTSS;

    public long ServerId { get; }
    public long CharacterId { get; }
    public long PersonalityId { get; }
    public School School { get; }
    public WeaponType WeaponType { get; }
    public BulletType BulletType { get; }
    public TacticRole TacticRole { get; }
    public bool IsNPC { get; }
    public List<Tag> TagList { get; } = [];
    public int FavorRank { get; set; }
    public bool IsPrivateWeapon { get; set; }
    /// <summary>
    /// The constructor has already used its star grade to pick the random motion flags, and those
    /// have no setter. Assigning another setting later leaves them as they were.
    /// </summary>
    public WeaponSetting WeaponSetting { get; set; }
    public GearSetting GearSetting { get; set; }
    public CharacterGroup CharacterGroup { get; }
    public PassiveSkillProcessor PassiveSkillProcessor { get; }
    public EquipmentProcessor EquipmentProcessor { get; set; } = new();
    public bool UseRandomMotionInFormDefault { get; }
    public bool UseRandomMotionInFormConversed { get; }

    /// <summary>The supporter rides a support vehicle.</summary>
    public bool IsInteractWithTSS { get; set; }

    /// <summary>
    /// Reads through the processor, so it follows along when EquipmentProcessor is replaced.
    /// </summary>
    public List<Equipment> Equipments => EquipmentProcessor.Equipments;

    public override HeroSummaryDetailFlag SummaryDetail => HeroSummaryDetailFlag.All;

    public override string ToString() => $"{TacticEntityType}: {Name}({EntityId.InstanceId}) / {CurrentBehavior}";

    // Skills.

    public override SkillSlot FindSkillSlot(int skillId, bool isFormConversed) =>
        SkillProcessor.FindSlot(skillId, isFormConversed) is var slot and not SkillSlot.None ? slot
        : PassiveSkillProcessor.FindSlot(skillId);

    /// <summary>
    /// Active skills are asked first, then passives, as in FindSkillSlot; only the active lookup
    /// depends on the form. A slot known to neither gives -1, so callers must not take the result
    /// for a usable level unchecked.
    /// </summary>
    public override int GetSkillLevel(SkillSlot slot, bool isFormConversed) =>
        SkillProcessor.FindSkillPack(slot, isFormConversed)?.Level ?? PassiveSkillProcessor.Find(slot)?.Level ?? -1;

    /// <summary>
    /// Looks only at the unconverted form. A slot with no action, or with one that isn't a
    /// NewSkillAction, yields the Invalid and Empty rules rather than null.
    /// </summary>
    public (TargetCandidateRule Candidate, TargetSortRule Sort) FindPrimaryTargetingRule(SkillSlot slot) =>
        SkillProcessor.FindSkillAction(slot, false) is NewSkillAction action
        ? (action.PrimaryCandidateRule, action.PrimarySortRule) : (TargetCandidateRule.Invalid, TargetSortRule.Empty);

    /// <summary>
    /// Null means that there is no action table content or that the type has no behaviors. An empty
    /// list means that behaviors exist but none has an action here, so callers must handle both.
    /// Actions come in the order of the behaviors.
    /// </summary>
    public List<HeroAction>? FindActions(SkillType type)
    {
        if (ActionTable.Count == 0 || SkillService.GetBehaviors(type) is not { Count: > 0 } behaviors)
            return null;
        var actions = new List<HeroAction>();
        foreach (var behavior in behaviors)
            if (ActionTable.TryGetValue(behavior, out var action))
                actions.Add(action);
        return actions;
    }

    /// <summary>
    /// CanUseSkill refuses only while this holds and the action lock is on, so the tail of an EX
    /// skill after the lock doesn't block a card. The public skill check is stricter and refuses
    /// for as long as this holds.
    /// </summary>
    public bool IsCurrentActionExSkill => HeroService.IsExSkillUseBehavior(CurrentBehavior);

    public bool IsCurrentActionPublicSkill => HeroService.IsPublicSkillUseBehavior(CurrentBehavior);

    /// <summary>The same for all her cards.</summary>
    public bool CanUseSkill(SkillCard? card) => !(IsCurrentActionExSkill && ActionLock.IsLocked) && !IsInteractWithTSS;

    /// <summary>
    /// The target search comes last, so it is skipped when the state or the disabled list already
    /// rules the card out.
    /// </summary>
    public bool CanUseAutoSkill(SkillCard card) => CanUseSkill(card) && !SkillProcessor.AutoUseDisabledSkillList.Contains(card.SkillSlot)
        && FindCharacterTargetAvailable(card).Character is not null;

    /// <summary>The first target that stands where the skill may be used, and all that were found.</summary>
    public (Character? Character, List<BattleEntity>? Targets) FindCharacterTargetAvailable(SkillCard card)
    {
        // A missing action, another kind of action or a null target list all end in a pair of
        // nulls.
        if (SkillProcessor.FindSkillAction(card.SkillSlot, false) is not NewSkillAction action
            || FindSkillTargets(card.SkillSlot, action) is not List<BattleEntity> targets)
            return default;
        // Takes the first character that passes both ground checks, while the returned list keeps
        // the rejected targets too. With targets A on a forbidden node and B on a free one, the
        // result is B together with [A, B]. A character without a nearest node passes the node
        // check, as null == true is false. If nobody qualifies, the list is null as well, even
        // though targets were found.
        foreach (var target in targets)
            if (target is Character character && !(card.CheckCanUseSkillPoint && character.NearestGroundNode?.CanNotUseSkill == true)
                && CharacterGroup.IsInTemporaryCanUseSkillArea(character.Position2D))
                return (character, targets);
        return default;
    }

    public override void Update(Battle battle)
    {
        // The action moves on before the lock is read below, so a lock released during this step
        // lets the public skill start in the same update. Expired effects are also dropped before
        // that choice.
        UpdateCurrentAction(battle);
        StatProcessor.UpdateExpiry(battle);
        SkillProcessor.RemoveExpired();
        DotProcessor.RemoveExpired(battle);
        EquipmentProcessor.RemoveExpired();
        ImmuneProcessor.RemoveExpired();
        if (!ActionLock.IsLocked)
            CheckAndSetPublicSkill();
    }

    /// <summary>The condition draws before the group is asked.</summary>
    private void CheckAndSetPublicSkill()
    {
        const SkillSlot slot = SkillSlot.PublicSkill01;
        // The order of these tests matters, since evaluation stops at the first that fails.
        // TryToUseSkill stands last, so it is reached only when the group agrees and a usable
        // target exists; moving it forward would call it on updates that then start nothing. Only
        // the first target's node is tested: if that one is forbidden, the skill waits instead of
        // going to the second, unlike in FindCharacterTargetAvailable.
        if (IsCurrentActionExSkill || IsCurrentActionPublicSkill
            || SkillProcessor.FindSkillPack(slot, false) is not { AutoUseCheck: AutoUseCheck check } pack
            || !check.CheckCondition() || !CharacterGroup.CanUseAutoSkill()
            || FindSkillTargets(slot, pack.Action, publicSkillTargets) is not { Count: > 0 } targets
            || (pack.CheckCanUseSkillPoint && targets[0].NearestGroundNode?.CanNotUseSkill == true) || !check.TryToUseSkill())
            return;
        var rule = pack.Action.PrimaryCandidateRule;
        // A skill aimed at entities gets the first target and the whole list. Others get a point
        // and a direction from her to it: standing at (2, 1) with the target at (5, 5), she aims
        // at (5, 5) along (3, 4), which isn't normalized here.
        if (rule.TargetingType == TargetingType.Target)
            TargetContainer.SetTarget(BehaviorType.UsePublicSkill01, targets[0], targets, rule);
        else
            TargetContainer.SetTarget(BehaviorType.UsePublicSkill01, targets[0].Position2D, targets[0].Position2D - Position2D, rule);
        // Comes after SetTarget, so that the action finds its target in the container when it
        // starts.
        Activate(pack.Action);
    }

    // Equipment.

    public void InitEquipmentOptions(List<Equipment>? equipments, Dictionary<EquipmentOptionType, long>? favorRankOptions,
        List<KeyValuePair<EquipmentOptionType, long>>? weaponOptions, List<KeyValuePair<EquipmentOptionType, long>>? gearOptions)
    {
        // Must come first, because the next call reads the option table of the processor that is
        // being filled here.
        EquipmentProcessor.BatchEquip(equipments);
        StatProcessor.InitEquipmentOptions(EquipmentProcessor.OptionTable, favorRankOptions, weaponOptions, gearOptions);
        // Takes the current table as its base, so the table must already hold her own factors when
        // this is called.
        BulletArmorFactorTable = BulletFactors.WithEquipments(BulletArmorFactorTable, equipments);
    }

    public override long EquipmentSumOf(EquipmentOptionType optionType) => EquipmentProcessor.SumOf(optionType);

    // Riding a support unit.

    public void StartInteractWithTSS(TSSCharacter tss) => SetInteractWithTSS(tss, true);

    public void FinishInteractWithTSS(TSSCharacter tss) => SetInteractWithTSS(tss, false);

    private void SetInteractWithTSS(TSSCharacter tss, bool isInteract)
    {
        IsInteractWithTSS = isInteract;
        InteractWithTSS?.Invoke(this, new CharacterInteractWithTSSEventArgs(EntityId, tss.EntityId, isInteract));
    }

    // Passives.

    public void RegisterPassive(PassiveSkill skill) => PassiveSkillProcessor.Register(skill);

    public void InitPassive(Battle battle) => PassiveSkillProcessor.Init(battle);

    public void EnablePassive(Battle battle) => PassiveSkillProcessor.EnableExecutions(battle);

    public void DisablePassive(Battle battle) => PassiveSkillProcessor.DisableExecutions(battle);

    public void ClearPassiveOnDead(Battle battle) => PassiveSkillProcessor.ClearOnDead(battle);

    public void UpdatePassive(Battle battle) => PassiveSkillProcessor.Update(battle);

    /// <summary>
    /// Takes the passives down and builds them up again in the order of the separate methods:
    /// clear, init, enable. Enabling comes last, so executions start from freshly initialized
    /// passives.
    /// </summary>
    public void ResetPassive()
    {
        PassiveSkillProcessor.ClearOnDead(Battle);
        PassiveSkillProcessor.Init(Battle);
        PassiveSkillProcessor.EnableExecutions(Battle);
    }

    // Effects last on her like on anybody; statuses don't.

    public override void AddStatChangeEffect(StatChangeEffect? effect)
    {
        // Null is accepted and ignored, so callers can pass on an effect that was never made.
        if (effect is not null)
            StatProcessor.AddRuntime(effect);
    }

    public override void RemoveLogicEffect(int skillId)
    {
        StatProcessor.MarkRemove(skillId);
        DotProcessor.MarkRemove(skillId);
    }

    public override void Attach(Battle battle, DotAbility ability, List<AbilityModifier>? modifiers) =>
        DotProcessor.Attach(battle, ability, false, null);

    public override void Attach(Battle battle, DamageOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public override void Attach(Battle battle, HealOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public override void Attach(Battle battle, ShieldHealOverTimeEffect effect) => DotProcessor.Attach(battle, effect);

    public override ExpirableObjectHolder<DotAbility>? Attach(Battle battle, DummyEffect effect, bool checkSkillType) =>
        DotProcessor.Attach(battle, effect, checkSkillType);

    public override void Attach(EffectArea area) => DotProcessor.AttachArea(area);

    public override bool HasLogicEffectTemplateId(string templateId) => GetLogicEffectTemplateIdCount(templateId) > 0;

    /// <summary>
    /// The three processors hold separate effects, so the counts add up: two stat effects, one over
    /// time and no immunity give 3. HasLogicEffectTemplateId relies on this sum, so a processor
    /// added here counts there too.
    /// </summary>
    public override int GetLogicEffectTemplateIdCount(string templateId) => StatProcessor.GetLogicEffectTemplateIdCount(templateId)
        + DotProcessor.GetLogicEffectTemplateIdCount(templateId) + ImmuneProcessor.GetLogicEffectTemplateIdCount(templateId);

    public override int GetLogicEffectGroupIdCount(List<string> groupIds) => StatProcessor.GetLogicEffectGroupIdCount(groupIds)
        + DotProcessor.GetLogicEffectGroupIdCount(groupIds) + ImmuneProcessor.GetLogicEffectGroupIdCount(groupIds);

    public override bool HasLogicEffect(string groupId) =>
        StatProcessor.HasLogicEffect(groupId) || DotProcessor.HasLogicEffect(groupId) || ImmuneProcessor.HasLogicEffect(groupId);

    public override bool HasLogicEffect(int skillId, string groupId) =>
        StatProcessor.HasLogicEffect(skillId, groupId) || DotProcessor.HasLogicEffect(skillId, groupId)
        || ImmuneProcessor.HasLogicEffect(skillId, groupId);

    public override bool HasLogicEffect(LogicEffectCategory category) => GetLogicEffectCount(category) > 0;

    public override int GetLogicEffectCount(LogicEffectCategory category) => StatProcessor.GetLogicEffectCategoryCount(category)
        + DotProcessor.GetLogicEffectCategoryCount(category) + ImmuneProcessor.GetLogicEffectCategoryCount(category);

    /// <summary>
    /// An event can be raised only inside the class that declares it, so derived supporters go
    /// through this method.
    /// </summary>
    protected void OnExpired() => Expired?.Invoke(this, new BattleEntityRemovedEventArgs(this));
}

/// <summary>Comes by a skill and stays for a time.</summary>
public sealed class SummonedSupportActor(Battle battle, EntityId id, CharacterGroup group, BattleEntityStat stat, CharacterExcel row,
    long serverId, int duration, WeaponSetting weaponSetting, GearSetting gearSetting)
    : SupportActor(battle, id, group, stat, row, serverId, weaponSetting, gearSetting)
{
    /// <summary>
    /// Identifies the summon for clear requests. It is set before any subscription is made, so its
    /// default value is never compared.
    /// </summary>
    private (EntityId Summoner, int SkillId, int Index) origin;

    /// <summary>In frames.</summary>
    public long SummonDurationRemained { get; set; } = duration;

    /// <summary>
    /// Only from her own entrance on does she hear requests to leave: the one sent for her sake is meant for her predecessor.
    /// </summary>
    public void SetSummonerInfo(BattleEntity summoner, int skillId, int index, bool destroyAlreadyExists)
    {
        // Without the flag, anyone but a vehicle ignores clear requests and leaves only when her
        // countdown ends.
        if (!destroyAlreadyExists && TacticEntityType != TacticEntityType.Vehicle)
            return;
        origin = (summoner.EntityId, skillId, index);
        // This has to happen before her spawn is announced; otherwise the announcement is missed
        // and she never starts to listen for clear requests.
        Battle.BattleEntitySpawned += Battle_OwnSpawn;
    }

    private void Battle_OwnSpawn(object? sender, BattleEntitySpawnedEventArgs e)
    {
        // The event reports other entities' spawns too; only her own switches the subscriptions.
        if (e.EntityId != EntityId)
            return;
        Battle.BattleEntitySpawned -= Battle_OwnSpawn;
        Battle.SummonedEntityClearRequested += Battle_SummonedEntityClearRequested;
    }

    private void Battle_SummonedEntityClearRequested(object? sender, SummonedEntityClearRequestEventArgs e)
    {
        // Group, summoner, skill, index and character must all match, so another summon of the
        // same skill with a different index stays. Once her time is up, requests are ignored.
        if (e.SummonerGroupTag != GroupTag || SummonDurationRemained <= 0 || (e.SummonerEntityId, e.SkillId, e.Index) != origin
            || e.IdToClear != CharacterId)
            return;
        // Only ends the countdown. The cleanup waits for her next Update, where the value stays at
        // 0 and counts as timed out.
        SummonDurationRemained = 0;
        Battle.SummonedEntityClearRequested -= Battle_SummonedEntityClearRequested;
    }

    public override void Update(Battle battle)
    {
        // Counts before testing: a duration of 3 goes to 2, 1 and 0, so she times out in her third
        // update. A duration of 0 or less times out in the first.
        SummonDurationRemained = Math.Max(0, SummonDurationRemained - 1);
        if (SummonDurationRemained < 1)
            ProcessSummonTimeOut(battle);
        base.Update(battle);
    }

    private void ProcessSummonTimeOut(Battle battle)
    {
        StatProcessor.ClearExpirable();
        SkillProcessor.ClearExpirable();
        EquipmentProcessor.ClearExpirable();
        DotProcessor.Clear(battle);
        ClearTargetAndSkillCommandInfo();
        PassiveSkillProcessor.ClearOnDead(battle);
        // She leaves the group before Expired is raised, so its handlers find her already gone
        // from it. If the group isn't found, the removal is skipped but the event still comes.
        battle.FindGroup(GroupTag)?.RemoveSupporter(battle, this);
        OnExpired();
    }
}
