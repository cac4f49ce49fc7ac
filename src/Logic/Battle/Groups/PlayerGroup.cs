/*
 * Sets up the player side's skill cards and passes its buffs to a ManualSkillProcessor. The
 * constructor makes the main card manager; the InitSkillCard overloads then fill it, from the team
 * setting or from a hand kept earlier. Buffs take two steps: the Init methods register them with
 * the processor, the Apply methods cast them on the members. The processor exists once
 * RegisterSkillActor has run, and buff calls before that silently do nothing.
 */
namespace Zorv.Battles;

/// <summary>A player's side: it holds the deck, and the buffs that its members' schools, the map and events grant.</summary>
public sealed class PlayerGroup : CharacterGroup
{
    private ManualSkillProcessor? manualSkillProcessor;

    public PlayerGroup(Battle battle, TeamSetting teamSetting, int groundNodeLength) : base(battle, teamSetting, groundNodeLength)
    {
        if (teamSetting.HexaBuffs is { Count: > 0 } buffs)
            HexaBuffs = [.. buffs];
        EchelonNumber = teamSetting.EchelonNumber;
        PlayerSkillCardManager = new PlayerSkillCardManager(battle, this);
        // TakeMainManager looks the main manager up by this same pair, 0 and Student, so both
        // places must agree.
        SkillCardManagerTable.Add(SkillCardService.CreateKeyBySkillCardManager(0, TacticEntityType.Student), PlayerSkillCardManager);
    }

    public int EchelonNumber { get; }

    public PlayerSkillCardManager PlayerSkillCardManager { get; private set; }

    public List<string>? HexaBuffs { get; }

    /// <summary>
    /// Summoned, projectile-bound and NPC characters get a manager with auto use switched on.
    /// </summary>
    protected override SkillCardManager CreateSkillCardManager(Character character) =>
        CreateManager(character is SummonedCharacter or ProjectileBoundCharacter || character.IsNPC);

    protected override SkillCardManager CreateSkillCardManager(SupportActor supporter) => CreateManager(ActsOnItsOwn(supporter));

    private PlayerSkillCardManager CreateManager(bool automatic)
    {
        var manager = new PlayerSkillCardManager(BattleCache, this);
        if (automatic)
            manager.SetAutoUse(true);
        return manager;
    }

    private static bool ActsOnItsOwn(SupportActor supporter) => supporter.TacticEntityType == TacticEntityType.Summoned || supporter.IsNPC;

    public override void RegisterSkillActor(SkillActor? actor)
    {
        base.RegisterSkillActor(actor);
        // Replaces any earlier processor, so buffs have to be initialised after this call to reach
        // the one in use.
        manualSkillProcessor = new ManualSkillProcessor(actor!);
    }

    /// <summary>The supporters' passives and cards are set up with the rest of the team.</summary>
    public void InitSupporters(IEnumerable<SupportActor> actors) => Supporters.AddRange(actors);

    public override void AddSupporter(Battle battle, SupportActor supportActor)
    {
        // Checked before anything changes, so a failed check leaves the list and the passives
        // untouched.
        battle.AssertRoomFor(supportActor);
        Supporters.Add(supportActor);
        supportActor.InitPassive(battle);
        supportActor.EnablePassive(battle);
        // A supporter that acts on its own goes through AddSkillCardToManager, as its cards aren't
        // meant for the main deck. The others join the deck directly.
        if (ActsOnItsOwn(supportActor))
            AddSkillCardToManager(supportActor);
        else
            PlayerSkillCardManager.AddCharacter(supportActor, -1);
    }

    /// <summary>Not while everybody stands idle or walks to his place.</summary>
    public override bool CanUseAutoSkill()
    {
        // The property is set after the base constructor has run, so a call made during that one
        // would find it null.
        if (PlayerSkillCardManager is null)
            return false;
        // One member doing anything else is enough for true. With nobody alive the answer is
        // false.
        foreach (var character in AliveCharacters)
            if (character.CurrentBehavior is not (BehaviorType.None or BehaviorType.Idle or BehaviorType.MoveToFormationBeacon))
                return true;
        return false;
    }

    public override void Revive()
    {
        base.Revive();
        foreach (var supporter in Supporters)
            supporter.ResetPassive();
    }

    // Skill cards.

    public void InitSkillCard(TeamSetting teamSetting)
    {
        // Has to come first, as it may swap the manager that the following steps fill.
        TakeMainManager();
        AddMembers();
        // The support unit's card needs uses left, a HeroSetting and a registered skill actor. If
        // the actor is missing, the card is left out without an error, so RegisterSkillActor
        // belongs before this call.
        if (teamSetting is { RemainTSSCount: > 0, TacticalSupportSystemSetting: HeroSetting unit } && SkillActor is SkillActor actor)
            PlayerSkillCardManager.InitTSSCard(SkillFactory.CreateTSSSkillCard(actor, unit.HeroId, teamSetting.OverrideTSSStartCoolTime));
        // The chosen cards are moved up just when no hand was kept and at least one character was
        // chosen.
        if (teamSetting is not { SkillCardHand: null, SkillCardMulliganCharacterIds: { Count: > 0 } chosen })
            return;
        // From the back: the first card queued ends up lowest.
        for (var i = PlayerSkillCardManager.Deck.Count - 1; i >= 0; i--)
            if (chosen.Contains(PlayerSkillCardManager.Deck[i].CharacterId))
                PlayerSkillCardManager.SetSkillCardToTopOfDeck(PlayerSkillCardManager.Deck[i]);
    }

    /// <summary>A hand kept from an earlier battle on the same map. A student that fell there has no card in it, even when she was healed since.</summary>
    public void InitSkillCard(SkillCardHand skillCardHand)
    {
        TakeMainManager();
        PlayerSkillCardManager.IsShuffle = true;
        // Goes through the kept hand in its order, looking for each id among the active characters
        // first and the supporters second.
        foreach (var info in skillCardHand.SkillCardsInHand)
        {
            if (ActiveCharacters.Find(character => character.CharacterId == info.CharacterId) is Character character)
                PlayerSkillCardManager.AddCharacter(character);
            else if (FindSupporter(info.CharacterId) is SupportActor supporter)
                PlayerSkillCardManager.AddCharacter(supporter, -1);
            // Takes the deck's last card for the one just added, so this relies on AddCharacter
            // appending.
            if (PlayerSkillCardManager.Deck is { Count: > 0 } deck)
                deck[^1].RemainCoolTime = info.RemainCoolTime;
        }
        // Comes after the loop so that the hand's cards go in ahead of the rest of the team.
        AddMembers();
        PlayerSkillCardManager.CurCost = skillCardHand.Cost;
    }

    /// <summary>Those that have their cards keep them.</summary>
    private void AddMembers()
    {
        // Summoned and projectile-bound characters are left out of the main deck;
        // CreateSkillCardManager gives them automatic managers.
        foreach (var character in ActiveCharacters)
            if (character is not (SummonedCharacter or ProjectileBoundCharacter))
                PlayerSkillCardManager.AddCharacter(character);
        foreach (var supporter in Supporters)
            PlayerSkillCardManager.AddCharacter(supporter, -1);
    }

    private void TakeMainManager()
    {
        // If the lookup finds no player manager, the present one stays. Either way the manager in
        // use is marked as the main one.
        if (GetSkillCardManager(0, TacticEntityType.Student) is PlayerSkillCardManager manager)
            PlayerSkillCardManager = manager;
        PlayerSkillCardManager.IsMainPlayerSkillCard = true;
    }

    // Buffs, cast in the name of the side's skill actor.

    public void InitGroupBuff(Battle battle)
    {
        // Without week dungeon data, or without rows for this stage, no buff is registered.
        if (DataManager.Get<WeekDungeonData>()?.FindGroupBuffs(battle.StageId) is not IEnumerable<WeekDungeonGroupBuffExcel> rows)
            return;
        foreach (var row in rows)
            if (GetSchoolCount(row.School) is var level and not 0)
                manualSkillProcessor?.InitGroupBuff(row.SkillGroupId, level);
    }

    public void InitConquestGroupBuff(Battle battle)
    {
        if (battle.BattleType != BattleTypes.Conquest
            || !DataManager.Need<ConquestData>().TryGetConquestGroupBuff(battle.Setting.ConquestGroupBuffId, out var row))
            return;
        // A row may name up to two schools, and the count for the pair becomes the level. Places
        // the row doesn't fill are passed as the default value.
        var level = GetSchoolCount(row.SchoolLength > 0 ? row.School(0) : default, row.SchoolLength > 1 ? row.School(1) : default);
        if (level != 0)
            manualSkillProcessor?.InitGroupBuff(row.SkillGroupId, level);
    }

    public void InitHexaBuff(Battle battle)
    {
        // A missing list counts as empty. Each named buff is registered at level 1.
        foreach (var name in HexaBuffs ?? [])
            manualSkillProcessor?.InitHexaBuff(name, 1);
    }

    public void InitEventBuff(long buffId)
    {
        // An id without a row is passed over. The row decides both the skill and, through
        // CreateTargetFindRule, whom it may hit.
        if (DataManager.Need<EventContentData>().TryGetBuffExcel(buffId, out var row))
            manualSkillProcessor?.InitEventBuff(row.SkillGroupId, CreateTargetFindRule(row));
    }

    public void ApplyGroupBuff(Battle battle)
    {
        foreach (var character in ActiveCharacters)
            ApplyGroupBuff(battle, character);
        foreach (var supporter in Supporters)
            ApplyGroupBuff(battle, supporter);
    }

    /// <summary>
    /// Also serves for a single entity, so one that joins later can be given the buffs already
    /// registered.
    /// </summary>
    public void ApplyGroupBuff(Battle battle, BattleEntity battleEntity) => manualSkillProcessor?.ApplyGroupBuff(battle, battleEntity);

    public void ApplyHexaBuff(Battle battle)
    {
        foreach (var character in ActiveCharacters)
            ApplyHexaBuff(battle, character);
        foreach (var supporter in Supporters)
            ApplyHexaBuff(battle, supporter);
    }

    public void ApplyHexaBuff(Battle battle, BattleEntity battleEntity) => manualSkillProcessor?.ApplyHexaBuff(battle, battleEntity);

    /// <summary>The first member serves as the target finder.</summary>
    public void ApplyEventBuff(Battle battle)
    {
        // With no active member there is no target finder, and nothing is cast.
        if (ActiveCharacters.Count > 0)
            manualSkillProcessor?.ApplyEventBuff(battle, ActiveCharacters[0]);
    }

    /// <summary>Values that can't be read leave the rule open to every ally.</summary>
    public static TargetFindRule CreateTargetFindRule(EventContentBuffExcel buffExcel)
    {
        // The base rule admits allied characters and supporters, up to 99 of them. The switch
        // below narrows it by at most one constraint.
        var essential = new EssentialCandidateRule
        {
            TargetSide = TargetSideId.Ally,
            TargetingType = TargetingType.Target,
            ApplyEntityType = TargetEntityType.Character | TargetEntityType.Supporter,
            MaxTargetCount = 99,
        };
        var optional = OptionalCandidateRule.Default;
        // A case applies when its texts could be read and there is at least one; null and empty
        // arrays both fail the pattern. Weapon, squad, bullet and school use just the first value,
        // whereas the adaptations and TacticRange pass on the whole array.
        switch (buffExcel.EnumType)
        {
            // None still narrows the rule: it picks by CharacterTag and leaves the listed values
            // unread.
            case EventContentBuffFindRule.None:
                optional.TagConstraint = new TagConstraint { IncludeType = IncludeType.Include, TagNameList = [buffExcel.CharacterTag] };
                break;
            case EventContentBuffFindRule.WeaponType when GetEnumValueArray<WeaponType>(buffExcel) is [var weapon, ..]:
                optional.WeaponConstraint = new WeaponConstraint { IncludeType = IncludeType.Include, Weapon = weapon };
                break;
            case EventContentBuffFindRule.SquadType when GetEnumValueArray<SquadType>(buffExcel) is [var squad, ..]:
                optional.SquadTypeConstraint = new SquadTypeConstraint { IncludeType = IncludeType.Include, SquadType = squad };
                break;
            case EventContentBuffFindRule.StreetBattleAdaptation
                when GetEnumValueArray<TerrainAdaptationStat>(buffExcel) is { Length: > 0 } values:
                optional.AdaptationConstraint = Adaptation(StatType.StreetBattleAdaptation, values);
                break;
            case EventContentBuffFindRule.OutdoorBattleAdaptation
                when GetEnumValueArray<TerrainAdaptationStat>(buffExcel) is { Length: > 0 } values:
                optional.AdaptationConstraint = Adaptation(StatType.OutdoorBattleAdaptation, values);
                break;
            case EventContentBuffFindRule.IndoorBattleAdaptation
                when GetEnumValueArray<TerrainAdaptationStat>(buffExcel) is { Length: > 0 } values:
                optional.AdaptationConstraint = Adaptation(StatType.IndoorBattleAdaptation, values);
                break;
            case EventContentBuffFindRule.BulletType when GetEnumValueArray<BulletType>(buffExcel) is [var bullet, ..]:
                optional.BulletConstraint = new BulletConstraint { IncludeType = IncludeType.Include, BulletType = bullet };
                break;
            case EventContentBuffFindRule.School when GetEnumValueArray<School>(buffExcel) is [var school, ..]:
                optional.SchoolConstraint = new SchoolConstraint { IncludeType = IncludeType.Include, School = school };
                break;
            case EventContentBuffFindRule.TacticRange when GetEnumValueArray<TacticRange>(buffExcel) is { Length: > 0 } ranges:
                optional.TacticRangeConstraint = new TacticRangeConstraint { IncludeType = IncludeType.Include, TacticRanges = ranges };
                break;
        }
        return new TargetFindRule(TargetSortRule.Empty, essential, optional);
    }

    private static AdaptationConstraint Adaptation(StatType stat, TerrainAdaptationStat[] values) =>
        new() { IncludeType = IncludeType.Include, AdaptationType = stat, AdaptationValues = values };

    /// <summary>None as soon as one text is no name of the enumeration.</summary>
    public static T[]? GetEnumValueArray<T>(EventContentBuffExcel buffExcel) where T : struct, Enum
    {
        // A row without values gives an empty array, not null, so callers must check the length as
        // well.
        var values = new T[buffExcel.EnumTypeValueLength];
        for (var i = 0; i < values.Length; i++)
        {
            var name = buffExcel.EnumTypeValue(i);
            // TryParse alone would accept numeric text such as "7"; IsDefined lets through exact
            // names, including their case.
            if (!Enum.IsDefined(typeof(T), name) || !Enum.TryParse(name, out values[i]))
                return null;
        }
        return values;
    }
}
