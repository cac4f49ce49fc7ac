/*
 * Ties a skill card to the actor that performs it: a character, a support actor or the support
 * vehicle's actor. Each constructor sets the first cool time from the skill data, and UseCard
 * passes the stored input on to the actor. A character's card first goes to Waiting and reaches
 * Used only when the character really begins the skill, which it learns from the character's
 * events. The other two reach Used within UseCard. The card managers charge CostUsed when they
 * meet Used, so it must be set before the state changes.
 */
namespace Zorv.Battles;

public sealed class CharacterSkillCard : SkillCard
{
    /// <summary>
    /// The slot must have a skill pack in the given form, as the result is passed on without a null
    /// check. Being an NPC outweighs the side when the first cool time is chosen.
    /// </summary>
    public CharacterSkillCard(Character character, SkillSlot slot, bool isFormConversed)
        : base(character.SkillProcessor.FindSkillPack(slot, isFormConversed)!, slot, isFormConversed)
    {
        Character = character;
        IsNPCCard = character.IsNPC;
        var row = SkillData.Excel;
        RemainCoolTime = CoolTime =
            Frames(character.IsNPC ? row.NPCStartCoolTime
                : character.CharacterGroup is PlayerGroup ? row.StartCoolTime : row.EnemyStartCoolTime);
        // These handlers tie the card to the character until Dispose removes them, so a card that
        // is thrown away has to be disposed.
        character.DyingStarted += Character_DyingStarted;
        character.ActionChanged += Character_ActionChanged;
    }

    public Character Character { get; }

    public override BattleEntity OwnerEntity => Character;

    public override EntityId OwnerEntityId => Character.EntityId;

    public override long CharacterId => Character.CharacterId;

    /// <summary>
    /// Asks by the card's own slot; `behaviorType` plays no part here.
    /// </summary>
    public override bool CanUseAutoTargeting(BehaviorType behaviorType) => Character.CanUseAutoTargetingSkill(SkillSlot);

    /// <summary>Listeners still see the input before this one.</summary>
    public override void ReceiveInput(Vec3 inputPosition, Vec3 guidePosition, Vec3 guideDirection, List<BattleEntity>? battleEntities,
        bool autoTargeting, bool isAutoUse, bool isIgnoreCoolTime)
    {
        // Input is dropped without a change of state while a skill order is pending or a ground
        // move order is in force.
        if ((isIgnoreCoolTime && State != SkillCardState.CoolTimeComplete) || Character.CurrentSkillCommandInfo is not null
            || Character.CurrentForceMoveCommandInfo?.Priority == ForceMoveCommandInfo.PriorityGroundCommand)
            return;
        SetState(SkillCardState.InputReceived);
        KeepInput(inputPosition, guidePosition, guideDirection, battleEntities, autoTargeting, isAutoUse);
    }

    public override bool UseCard(int costUsed)
    {
        // On false the state stays as it was, and it is up to the caller to set an InputReceived
        // card back.
        if (Character.CurrentSkillCommandInfo is not null || !Character.CanUseSkill(Character.FindBehavior(SkillSlot)))
            return false;
        BattleEntity? target;
        // Input from the player may come without a target, and null is then passed on with the
        // position and direction. Without input, a target has to be found, or the card is not
        // used.
        if (State == SkillCardState.InputReceived)
            target = SelectTargets is { Count: > 0 } chosen ? chosen[0] : null;
        else if ((target = FindTarget()) is null)
            return false;
        CostUsed = costUsed;
        Character.SetSkillCommand(target, InputPosition, GuideDirection, SkillSlot, AutoTargeting, ExtraCostOf(costUsed));
        if (!IsNPCCard && Character.CharacterGroup is PlayerGroup)
            TellUse(Character.BattleCache, Character.GroupTag);
        // The cool time is set before the state changes, so that listeners to Waiting see the new
        // values.
        CoolTime = NextCoolTime(Character.CharacterGroup);
        RemainCoolTime = CalcCoolTime();
        SetState(SkillCardState.Waiting);
        return true;
    }

    private BattleEntity? FindTarget()
    {
        // Skills whose action is of another type find no target, so UseCard fails for them unless
        // the card has received input.
        if (Character.SkillProcessor.FindSkillAction(SkillSlot, Character.IsFormConversed) is not NewSkillAction action)
            return null;
        var targets = SyncUseSkillGroup.FindTargets(Character, Character.BattleCache, action, Character.FindPrimaryTargetingRule(SkillSlot),
            SkillSlot, MathHelper.ConvertToLogic(GuideDirection));
        return targets is { Count: > 0 } ? targets[0] : null;
    }

    private void Character_ActionChanged(object? sender, ActionChangedEventArgs e)
    {
        if (State != SkillCardState.Waiting)
            return;
        // While the card waits there are three cases: the skill begins and the card is Used; the
        // order is gone and the card is ready again; or the order still stands behind another
        // action, and the card goes on waiting.
        if (e.Behavior == BehaviorType)
        {
            // Listeners run inside SetState, so the player's manager has already charged the card
            // and put it back into the deck when the use is counted.
            SetState(SkillCardState.Used);
            CountUse();
        }
        else if (Character.CurrentSkillCommandInfo is null)
        {
            // The order was dropped before the skill began, so nothing is charged.
            SetState(SkillCardState.CoolTimeComplete);
        }
    }

    private void Character_DyingStarted(object? sender, EventArgs e)
    {
        // A dying character will not begin the skill. Leaving Waiting also frees the cost that the
        // player's manager holds back for it.
        if (State == SkillCardState.Waiting)
            SetState(SkillCardState.CoolTimeComplete);
    }

    protected override void Dispose(bool disposing)
    {
        if (!disposing)
            return;
        State = SkillCardState.Disabled;
        SelectTargets?.Clear();
        // Must mirror the constructor; otherwise the character would go on calling a card that is
        // no longer in play.
        Character.DyingStarted -= Character_DyingStarted;
        Character.ActionChanged -= Character_ActionChanged;
    }
}

public sealed class SupportSkillCard : SkillCard
{
    public SupportSkillCard(SupportActor supportActor, SkillSlot slot, bool isFormConversed)
        : base(supportActor.SkillProcessor.FindSkillPack(slot, isFormConversed)!, slot, isFormConversed)
    {
        SupportActor = supportActor;
        IsNPCCard = supportActor.IsNPC;
        var row = SkillData.Excel;
        // Unlike a character's card, this one has no separate start value for an NPC.
        RemainCoolTime = CoolTime = Frames(supportActor.CharacterGroup is PlayerGroup ? row.StartCoolTime : row.EnemyStartCoolTime);
    }

    public SupportActor SupportActor { get; }

    public override BattleEntity OwnerEntity => SupportActor;

    public override EntityId OwnerEntityId => SupportActor.EntityId;

    public override long CharacterId => SupportActor.CharacterId;

    public override bool CanUseAutoTargeting(BehaviorType behaviorType) => SupportActor.CanUseAutoTargetingSkill(behaviorType);

    /// <summary>
    /// Support actors begin at once, so Waiting is skipped and no event needs to be awaited. The
    /// cool time must be set before Used, because the player's manager moves the card to the deck
    /// while SetState runs.
    /// </summary>
    public override bool UseCard(int costUsed)
    {
        if (!SupportActor.CanUseSkill(this))
            return false;
        CostUsed = costUsed;
        SupportActor.UseSkill(SkillSlot, SelectTargets, MathHelper.ConvertToLogic(InputPosition), MathHelper.ConvertToLogic(GuideDirection),
            AutoTargeting, ExtraCostOf(costUsed));
        if (!IsNPCCard && SupportActor.CharacterGroup is PlayerGroup group)
            TellUse(group.BattleCache, SupportActor.GroupTag);
        CoolTime = NextCoolTime(SupportActor.CharacterGroup);
        RemainCoolTime = CoolTime;
        SetState(SkillCardState.Used);
        CountUse();
        return true;
    }

    protected override void Dispose(bool disposing) => State = SkillCardState.Disabled;
}

/// <summary>The card that calls the support vehicle.</summary>
public sealed class TSSSkillCard : SkillCard
{
    private readonly long characterId;

    public TSSSkillCard(SkillActor actor, long characterId, long overrideStartCoolTime)
        : base(actor.SkillProcessor.FindSkillPack(SkillSlot.ExSkill01, false)!, SkillSlot.ExSkill01, false)
    {
        SkillActor = actor;
        this.characterId = characterId;
        var row = SkillData.Excel;
        // An override below 1 means that the skill data decides. Where no group is found for the
        // tag, the enemy's value is taken.
        RemainCoolTime = CoolTime =
            Frames(overrideStartCoolTime >= 1 ? overrideStartCoolTime : Group is PlayerGroup ? row.StartCoolTime : row.EnemyStartCoolTime);
    }

    public SkillActor SkillActor { get; }

    /// <summary>
    /// Looked up at each call and null when the battle has no group for the tag; UseCard then
    /// lowers no count.
    /// </summary>
    private CharacterGroup? Group => SkillActor.Battle.FindGroup(SkillActor.GroupTag);

    public override BattleEntity OwnerEntity => SkillActor;

    public override EntityId OwnerEntityId => SkillActor.EntityId;

    public override long CharacterId => characterId;

    public override bool CanUseAutoTargeting(BehaviorType behaviorType) => SkillActor.CanUseAutoTargetingSkill(behaviorType);

    /// <summary>The cost is charged on the news that the card is used, before the skill itself.</summary>
    public override bool UseCard(int costUsed)
    {
        CostUsed = costUsed;
        SetState(SkillCardState.Used);
        if (Group is CharacterGroup group)
            group.RemainTSSCount--;
        SkillActor.UseSkill(SkillSlot, SelectTargets, MathHelper.ConvertToLogic(InputPosition), MathHelper.ConvertToLogic(GuideDirection),
            AutoTargeting, ExtraCostOf(costUsed));
        CountUse();
        return true;
    }

    protected override void Dispose(bool disposing) =>
        throw new NotSupportedException("The support vehicle's card lasts as long as its battle.");
}
