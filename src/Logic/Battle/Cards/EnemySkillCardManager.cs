/*
 * Plays the cards of the enemy side without any hand, looking only at the front of the deck. In
 * each frame ProcessSkillCard lets the cards cool down, tries the front card once it is ready and
 * can be paid, and charges and rotates it when it has reached Used. A front card that waits for
 * its skill to begin holds up the rest. Cost fills only after a character has entered the fight.
 */
namespace Zorv.Battles;

/// <summary>
/// Uses its cards in the deck's order: all cool down together, but only the first is ever used, and then goes to the back.
/// </summary>
public sealed class EnemySkillCardManager : CostSkillCardManager
{
    /// <summary>
    /// Once true it stays true, so characters are no longer asked, and one that later leaves the
    /// fight does not stop the cost.
    /// </summary>
    private bool canRegenCost;

    public EnemySkillCardManager(Battle battle, CharacterGroup characterGroup) : base(battle, characterGroup) =>
        MaxCost = ConstData.CombatData.EchelonMaxCommonCost;

    public List<Character> Characters { get; } = [];

    public override SkillPriorityCheckTarget FeverTarget => SkillPriorityCheckTarget.Enemy;

    /// <summary>Nothing fills up until one of them has entered the fight.</summary>
    public override bool CanRegenCost
    {
        get
        {
            for (var i = 0; i < Characters.Count && !canRegenCost; i++)
                canRegenCost = Characters[i].IsSearchAndMoveOk();
            return canRegenCost && base.CanRegenCost;
        }
    }

    public override void AddCharacter(Character character)
    {
        base.AddCharacter(character);
        Characters.Add(character);
    }

    public override void AddSkillCard(SkillCard? card)
    {
        base.AddSkillCard(card);
        card?.SetState(SkillCardState.CoolTime);
    }

    public override void CalculateFrameCost()
    {
        var sum = 0f;
        // The first entry alone is passed `true`, so the order of CharactersInfo matters to the
        // sum.
        for (var i = 0; i < CharactersInfo.Count; i++)
            sum += SkillCardService.CharacterRegenCost(CharactersInfo[i], i == 0);
        CostPerFrame = sum / Battle.GameTime.FramePerSecond;
    }

    /// <summary>Only cards of one slot change places with each other.</summary>
    public override void Shuffle()
    {
        if (Deck.Count < 2)
            return;
        // The lists must be built before the deck is cleared, as GroupBy reads it lazily. Slots
        // follow in the order in which they first appear: cards A1, B2, C1, D2 become A1 and C1 in
        // random order, then B2 and D2 in random order.
        var slots = Deck.GroupBy(card => card.SkillSlot).Select(cards => cards.ToList()).ToList();
        Deck.Clear();
        foreach (var cards in slots)
        {
            cards.Randomize(Battle.PseudoRandom);
            Deck.AddRange(cards);
        }
    }

    /// <summary>
    /// The use of a card comes before the check for used ones, so a card that becomes Used at once
    /// is charged and rotated in the same frame.
    /// </summary>
    public override void ProcessSkillCard()
    {
        base.ProcessSkillCard();
        UpdateSkillCard();
        UpdateAutoUseCard();
        UpdateUsedCard();
    }

    private void UpdateSkillCard()
    {
        foreach (var card in Deck)
            if (card is not { State: SkillCardState.Disabled, SkillRemainCount: 0 })
                card.Update();
        // Kept out of the loop, because a list must not change while foreach goes through it.
        RemoveUsedUp();
    }

    private void UpdateAutoUseCard()
    {
        if (Deck.Count == 0 || Deck[0] is not { State: SkillCardState.CoolTimeComplete } head)
            return;
        var cost = SkillCardService.GetSkillCost(CurCost, head, FeverTarget, true, head.IsNPCCard);
        if (CurCost < cost)
            return;
        if (SkillCardService.CanUseAutoSkillCard(head))
            head.AutoUseCard(cost);
        else if (!SkillCardService.IsUsingExSkill(head))
            Rotate(head);
    }

    private void UpdateUsedCard()
    {
        if (Deck.Count == 0 || Deck[0] is not { State: SkillCardState.Used } head)
            return;
        CurCost -= head.CostUsed;
        Rotate(head);
    }

    private void Rotate(SkillCard head)
    {
        Deck.RemoveAt(0);
        Deck.Add(head);
        // Comes after the card was added, so that `Deck.Count - 1` is the card's own index.
        PutBack(head);
    }

    private void PutBack(SkillCard card)
    {
        card.InitForDeck();
        card.InitForHand(Deck.Count - 1);
    }

    public override void ChangeSkillCardByFormConversion(Character character)
    {
        var old = Deck.Find(card => card.CharacterId == character.CharacterId);
        if (NewFormCards(character, old) is not List<CharacterSkillCard> newCards)
            return;
        // Read before the loop, since a character's card that is disposed turns Disabled.
        var (remainCoolTime, state) = (old?.RemainCoolTime ?? 0, old?.State ?? SkillCardState.None);
        foreach (var card in newCards)
        {
            var index = IndexOf(character, card.SkillSlot);
            if (index >= 0)
            {
                Drop(Deck[index]);
                Deck[index] = card;
            }
            else
            {
                // With no card of that slot to replace, the new one goes before the character's
                // first card of the other form, or to the end if there is none.
                index = Deck.FindIndex(other => other.CharacterId == character.CharacterId
                    && other.IsFormConversed != card.IsFormConversed);
                Deck.Insert(index < 0 ? Deck.Count : index, card);
            }
            PutBack(card);
            // A new card with the same action carries on the old cool time and state. They are set
            // after PutBack, so that its preparation cannot overwrite them.
            if (old is null || !Equals(old.Action, card.Action))
                continue;
            card.RemainCoolTime = remainCoolTime;
            card.SetState(state);
        }
        // Comes last, because the cards of the other form mark the place for insertion until then.
        DropOtherForm(character);
    }
}
