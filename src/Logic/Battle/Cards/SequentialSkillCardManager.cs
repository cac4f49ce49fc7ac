/*
 * Runs the cards of a boss as a rotating queue paid from the active gauge. Each frame
 * ProcessSkillCard announces when the gauge covers the first card, moves the cards' clocks and
 * clears out the exhausted ones. UseSkillCard checks gauge and state, lets Aim find targets and
 * hand them to the card, then starts the skill, takes the price and sends the card to the back of
 * Deck.
 */
namespace Zorv.Battles;

/// <summary>The cards of one boss that follows orders; its active gauge is the only price.</summary>
public sealed class SequentialSkillCardManager(Battle battle, CharacterGroup characterGroup, Character owner)
    : SkillCardManager(battle, characterGroup)
{
    private const float NoDirection = 0.00001f;

    public Character Owner { get; } = owner;

    public SkillCard? SkillCardToUse => Deck.Count > 0 ? Deck[0] : null;

    public override void AddCharacter(Character character)
    {
        if (!Note(character))
            return;
        foreach (var card in SkillFactory.CreateSkillCard(character))
        {
            AddSkillCard(card);
            card.SetState(SkillCardState.CoolTime);
        }
    }

    public override void ProcessSkillCard()
    {
        if (SkillCardToUse is SkillCard next && Owner.CurrentActiveGauge >= next.ActiveGauge)
            Owner.TriggerEventReceived(ExternalBTTrigger.HaveNextExSkillActiveGauge, "");
        foreach (var card in Deck)
        {
            card.Update();
            // Checked after Update, so a used card's countdown starts with the next frame, and a
            // card whose last use is spent is already Disabled here.
            if (card.State == SkillCardState.Used)
                card.SetState(SkillCardState.CoolTime);
        }
        RemoveUsedUp();
    }

    public bool UseSkillCard() => UseSkillCard(0);

    public bool UseSkillCard(int indexInHand)
    {
        if (Deck[indexInHand] is not CharacterSkillCard card || card.Character.CurrentActiveGauge < card.ActiveGauge)
            return false;
        if (card.State == SkillCardState.Disabled)
        {
            Deck.RemoveAt(indexInHand);
            Drop(card);
        }
        // Aim has to come before UseCard, since it stores targets and direction on the card;
        // UseCard gets 0 because the price is taken from the gauge below.
        if (card.State != SkillCardState.CoolTimeComplete || !Aim(card) || !card.UseCard(0))
            return false;
        var user = card.Character;
        user.CurrentActiveGauge = Math.Max(0, user.CurrentActiveGauge - card.ActiveGauge);
        Deck.RemoveAt(indexInHand);
        // The order rotates: using index 0 of A, B, C leaves B, C, A.
        Deck.Add(card);
        return true;
    }

    private bool Aim(CharacterSkillCard card)
    {
        var targets = Owner.EntityTargetFinder.FindTargets(Battle, new TargetSearch(card.CandidateRule, card.SortRule)
        {
            TargetPosition = Owner.Position2D,
            Range = card.Action.Range,
            Angle = card.Action.Angle,
            Direction = Owner.Direction,
            MinRange = card.Action.MinRange,
            SkillSlot = card.SkillSlot,
            CheckConfusion = true,
        });
        Owner.TargetContainer.SetTarget(card.BehaviorType, targets, card.CandidateRule);
        Owner.PathFinder.ResetPath();
        if (!Owner.HasTarget)
            return false;
        var target = Owner.TargetContainer.TargetPosition;
        var direction = target - Owner.Position2D;
        var length = direction.Magnitude;
        var position = MathHelper.ConvertToVisual(target);
        // A target at most 0.00001 away gives no usable direction, so a zero vector replaces a
        // division by almost nothing; an offset of (3, 4) becomes (0.6, 0.8).
        card.ReceiveInput(position, position, MathHelper.ConvertToVisual(length > NoDirection ? direction / length : Vec2.Zero),
            [.. Owner.TargetContainer.Targets], false, false, true);
        return true;
    }
}
