/*
 * Runs the player's cards frame by frame: ProcessSkillCard brings requested cards to the front of
 * the deck, fills empty slots, uses one card on input or else on auto use, handles the vehicle's
 * card and lets cards and slots cool down. Payment does not happen there but in Card_StateChanged,
 * which runs whenever a card changes state and, on Used, charges it and returns it to the deck.
 * Each card in deck or hand therefore needs that handler, and it has to come off when the card is
 * dropped. A card lies either in the deck or in one hand slot.
 */
namespace Zorv.Battles;

/// <summary>The player's deck and hand of three: cards are drawn from the front of the deck, and used ones go back to its end.</summary>
public sealed class PlayerSkillCardManager : CostSkillCardManager
{
    /// <summary>
    /// Has to equal the number of slots that Hand is made with; auto use and the saved hand both
    /// rely on it.
    /// </summary>
    private const int HandCount = 3;

    private readonly Queue<SkillCard> topSkillCards = [];
    private readonly EventHandler cardStateChanged;

    public PlayerSkillCardManager(Battle battle, CharacterGroup characterGroup) : base(battle, characterGroup)
    {
        cardStateChanged = Card_StateChanged;
        // Only a PlayerGroup will do; another group fails at this cast.
        PlayerGroup = (PlayerGroup)characterGroup;
        MaxCost = ConstData.CombatData.EchelonMaxCommonCost;
        CurCost = ConstData.CombatData.EchelonInitCommonCost;
        RegenStartDelayFrame = FramesOf(ConstData.CombatData.PlayerRegenCostDelay);
    }

    public event EventHandler<SkillCardEventArgs>? SkillCardStateChanged;

    public HandSlot[] Hand { get; } = [new(), new(), new()];
    public HandSlot TSSSlot { get; } = new();

    /// <summary>Gone once it is used, while its slot keeps the picture.</summary>
    public SkillCard? TSSSkillCard { get; private set; }
    public bool AutoUse { get; private set; }
    public int AutoUseIndex { get; private set; }

    /// <summary>While the player aims and the battle runs slowly.</summary>
    public bool IsBulletTime { get; private set; }
    /// <summary>
    /// Slot of the last card used under auto use; SetAutoUse puts it to -1 when it starts a new
    /// round.
    /// </summary>
    public int LastSkillUseIndex { get; private set; }
    public bool IsAutoUseSummonTSS { get; set; }
    public PlayerGroup PlayerGroup { get; }
    public bool IsAutoUse => AutoUse && !IsBulletTime;
    public override SkillPriorityCheckTarget FeverTarget => SkillPriorityCheckTarget.Ally;

    /// <summary>
    /// The fraction is cut off, not rounded: at 30 frames per second 550 ms are 16.5 frames and
    /// give 16.
    /// </summary>
    private long FramesOf(long milliseconds) => (long)(milliseconds * 0.001f * Battle.GameTime.FramePerSecond);

    /// <summary>A skill is charged when it begins. What those that are about to begin will take can pay for no other.</summary>
    public float FreeCost
    {
        get
        {
            var free = CurCost;
            // With 5 in the pool and a waiting card of 3, 2 are free, so another card of 3 is
            // refused although the pool would cover it.
            foreach (var slot in Hand)
                if (slot.SkillCard is { State: SkillCardState.Waiting } card)
                    free -= card.CostUsed;
            return free;
        }
    }

    public bool CanPay(SkillCard card) => FreeCost >= CostOf(card);

    private int CostOf(SkillCard card) => SkillCardService.GetSkillCost(FreeCost, card, FeverTarget, false, card.IsNPCCard);

    // The characters and cards that it holds.

    public void InitTSSCard(SkillCard tssCard)
    {
        TSSSkillCard = tssCard;
        // The vehicle's card does not pass through AddSkillCard, so it needs the handler here;
        // without it its cost would not be charged.
        tssCard.StateChanged += cardStateChanged;
    }

    public void AddCharacter(SupportActor supportActor, int skillUseCount)
    {
        // When Note refuses the actor, no cards are made and the regeneration stays as it was.
        if (!Note(supportActor))
            return;
        foreach (var card in SkillFactory.CreateSkillCard(supportActor))
        {
            // A count of 0 or less leaves the number of uses that the card was made with.
            if (skillUseCount > 0)
                card.SkillRemainCount = skillUseCount;
            AddSkillCard(card);
        }
        CalculateFrameCost();
    }

    public void ClearCharacters() => CharactersInfo.Clear();

    public override void AddSkillCard(SkillCard? card)
    {
        base.AddSkillCard(card);
        if (card is not null)
            card.StateChanged += cardStateChanged;
    }

    protected override void Drop(SkillCard card)
    {
        // Taken off first, so that whatever the base changes on the card raises no event here.
        card.StateChanged -= cardStateChanged;
        base.Drop(card);
    }

    public override void CalculateFrameCost()
    {
        var sum = 0f;
        foreach (var info in CharactersInfo)
            sum += SkillCardService.CharacterRegenCost(info, false);
        // The sum is per second, the pool is filled per frame.
        CostPerFrame = sum / Battle.GameTime.FramePerSecond;
    }

    public long GetCharacterRegenCostSum()
    {
        // The plain sum of the stats, not brought down to a frame as CostPerFrame is.
        long sum = 0;
        foreach (var (entity, _) in CharactersInfo)
            sum += entity.CurrentStat[StatType.RegenCost];
        return sum;
    }

    public override void ClearCards()
    {
        // Cards in the hand are not in the deck, so they have to be dropped here, besides what the
        // base clears.
        foreach (var slot in Hand)
        {
            if (slot.SkillCard is SkillCard card)
                Drop(card);
            slot.SkillCard = null;
        }
        base.ClearCards();
    }

    public override void RemoveSkillCard(Character character)
    {
        Remove(character);
        character.FormChanged -= Hero_FormChanged;
    }

    public override void RemoveSkillCard(SupportActor supporter) => Remove(supporter);

    private void Remove(BattleEntity entity)
    {
        var cards = TakeFromDeck(entity);
        foreach (var slot in Hand)
            if (slot.SkillCard is SkillCard card && card.OwnerEntityId == entity.EntityId)
            {
                // Disabled is set while the handler is still on and the card still in its slot, so
                // listeners hear of it; Drop comes after the loop. SlotCoolFrame is left alone, so
                // the removal adds no wait before the next card.
                card.SetState(SkillCardState.Disabled);
                cards.Add(card);
                slot.SkillCard = null;
            }
        foreach (var card in cards)
            Drop(card);
        // The pair must equal the one that was stored, or nothing is removed and the entity goes
        // on adding to the regeneration.
        CharactersInfo.Remove((entity, entity.TacticEntityType));
        CalculateFrameCost();
    }

    // Deck and hand.

    public override void Shuffle()
    {
        if (!CharacterGroup.IgnoreSkillCardShuffle)
            Deck.Randomize(Battle.PseudoRandom);
    }

    public SkillCard? GetNextCard()
    {
        if (Deck.Count == 0)
            return null;
        // The card is in neither deck nor hand after this, so the caller must place it with
        // SetHand or ChangeSkillCard.
        var card = Deck[0];
        Deck.RemoveAt(0);
        return card;
    }

    public void SetHand(int index, SkillCard? card)
    {
        if (card is null)
            return;
        // Whatever lay in the slot is overwritten and not returned to the deck, so the slot should
        // be empty.
        Hand[index].SkillCard = card;
        card.InitForHand(index);
    }

    public void MoveToDeck(SkillCard? card)
    {
        if (card is null)
            return;
        card.InitForDeck();
        Deck.Add(card);
    }

    public void HandToDeck(int handIndex)
    {
        MoveToDeck(Hand[handIndex].SkillCard);
        // No cool time is set, unlike after a use, so the slot can be filled again in the next
        // frame.
        Hand[handIndex].SkillCard = null;
    }

    public void ChangeSkillCard(int index, SkillCard card)
    {
        // The old card goes back to the deck, but the new one is not taken out of it; it must have
        // been drawn already, or it would lie in both.
        MoveToDeck(Hand[index].SkillCard);
        Hand[index].SkillCard = card;
        card.InitForHand(index);
    }

    public void SetSkillCardToTopOfDeck(SkillCard card)
    {
        // Only queued here; the move happens in the next ProcessSkillCard, before the hand is
        // filled.
        if (Deck.Contains(card))
            topSkillCards.Enqueue(card);
    }

    public void SetBulletTime(bool bulletTime) => IsBulletTime = bulletTime;

    public void SetAutoUse(bool autoUse)
    {
        // In bullet time switching off is ignored, while switching on starts the round anew even
        // if auto use was on. Otherwise a request that changes nothing is ignored.
        if (IsBulletTime ? !autoUse : autoUse == AutoUse)
            return;
        AutoUse = autoUse;
        if (!autoUse)
            return;
        LastSkillUseIndex = -1;
        AutoUseIndex = 0;
    }

    public (List<long> Hand, List<long> Deck) CurrentCardToCharacterId() =>
        ([.. Hand.Where(slot => slot.SkillCard is not null).Select(slot => slot.SkillCard!.CharacterId)],
            [.. Deck.Select(card => card.CharacterId)]);

    /// <summary>The hand that a unit takes along to its next battle.</summary>
    public SkillCardHand CreateSkillCardHand()
    {
        var hand = new SkillCardHand { Cost = CurCost };
        // Cards in the hand keep their slot index and the deck goes on from 3. With slot 1 empty
        // and two cards in the deck, the indexes are 0, 2, 3 and 4.
        for (var i = 0; i < Hand.Length; i++)
            if (Hand[i].SkillCard is SkillCard card)
                hand.SkillCardsInHand.Add(Record(card, i));
        for (var i = 0; i < Deck.Count; i++)
            hand.SkillCardsInHand.Add(Record(Deck[i], i + HandCount));
        return hand;
    }

    private static SkillCardInfo Record(SkillCard card, int index) =>
        new() { CharacterId = card.CharacterId, HandIndex = index, SkillId = card.SkillId, RemainCoolTime = card.RemainCoolTime };

    // One frame.

    public override void ProcessSkillCard()
    {
        base.ProcessSkillCard();
        RemoveUsedUp();
        ProcessTopSkillCards();
        FillHand();
        // At most one of the two uses a card in a frame: auto use is tried only if no input led to
        // a use.
        if (!UpdateInputUseCard())
            UpdateAutoUseCard();
        UpdateTSSCard();
        ProcessSlotTime();
    }

    private void ProcessTopSkillCards()
    {
        // Index 0 is in place already, and -1 means that the card has left the deck since. The
        // last request ends up in front: with deck X, A, B and requests A, then B, the result is
        // B, A, X.
        while (topSkillCards.TryDequeue(out var card))
            if (Deck.IndexOf(card) is var index and > 0)
            {
                Deck.RemoveAt(index);
                Deck.Insert(0, card);
            }
    }

    /// <summary>A slot that still waits holds up those behind it.</summary>
    private void FillHand()
    {
        if (TSSSlot.SkillCard is null && TSSSkillCard is not null)
        {
            TSSSlot.SkillCard = TSSSkillCard;
            TSSSkillCard.InitForHand(0);
        }
        for (var i = 0; i < Hand.Length && Deck.Count > 0; i++)
        {
            if (Hand[i].SkillCard is not null)
                continue;
            // Returning here rather than going on keeps the order of drawing: with slot 0 cooling
            // down, an empty slot 2 stays empty although it could be filled.
            if (Hand[i].SlotCoolFrame > 0)
                return;
            SetHand(i, GetNextCard());
        }
    }

    /// <summary>Several inputs can have come since the last frame, each when there was enough for it.</summary>
    private bool UpdateInputUseCard()
    {
        foreach (var slot in Hand)
        {
            if (slot.SkillCard is not { State: SkillCardState.InputReceived } card)
                continue;
            // CanPay counts the cards that are waiting, so an input that was affordable when it
            // came can fail now. The card is then ready again, and further inputs are looked at in
            // the next frame.
            if (CanPay(card) && card.UseCard(CostOf(card)))
                return true;
            card.SetState(SkillCardState.CoolTimeComplete);
            return false;
        }
        return false;
    }

    /// <summary>Goes through the hand in order and waits at each card for its cost and for the side to be in the fight.</summary>
    private void UpdateAutoUseCard()
    {
        if (!IsAutoUse)
            return;
        // Past this loop no card in the hand is waiting, so CurCost equals FreeCost and can be
        // compared directly below.
        foreach (var slot in Hand)
            if (slot.SkillCard is { State: SkillCardState.Waiting or SkillCardState.Used })
                return;
        // After slot 2 was used the index is 3; going back to 0 takes up this frame.
        if (AutoUseIndex >= HandCount)
        {
            AutoUseIndex = 0;
            return;
        }
        if (Hand[AutoUseIndex].SkillCard is not SkillCard card)
        {
            AutoUseIndex++;
            return;
        }
        var cost = CostOf(card);
        if (CurCost < cost || !CharacterGroup.CanUseAutoSkill())
            return;
        if (SkillCardService.CanUseAutoSkillCard(card))
            card.AutoUseCard(cost);
        else if (!SkillCardService.IsUsingExSkill(card))
            AutoUseIndex++;
    }

    private void UpdateTSSCard()
    {
        if (TSSSkillCard is not SkillCard card)
            return;
        if (card.State == SkillCardState.InputReceived)
            card.UseCard(CostOf(card));
        // Covers a use by the input just above as well as an automatic use at the end of the frame
        // before.
        if (card.State == SkillCardState.Used)
        {
            TSSSkillCard = null;
            return;
        }
        card.Update();
        if (IsAutoUseSummonTSS && card.State == SkillCardState.CoolTimeComplete)
            card.UseCard(CostOf(card));
    }

    private void ProcessSlotTime()
    {
        foreach (var slot in Hand)
            if (slot.SkillCard is SkillCard card)
                card.Update();
            else if (slot.SlotCoolFrame > 0)
                slot.SlotCoolFrame--;
    }

    private void Card_StateChanged(object? sender, EventArgs e)
    {
        if (sender is not SkillCard card)
            return;
        // Kept before listeners run, because they may change the card; the charge belongs to the
        // state that was announced. They see the card still in its slot and the cost not yet
        // taken.
        var state = card.State;
        if (SkillCardStateChanged is not null)
            OnSkillCardEvent(new SkillCardEventArgs(GroupTag, card.HandIndex, card));
        if (state == SkillCardState.Used)
            UpdateUsedHand(card);
    }

    public void OnSkillCardEvent(SkillCardEventArgs e) => SkillCardStateChanged?.Invoke(this, e);

    /// <summary>Where the stage has emptied the pool meanwhile, it falls below zero: a skill that has begun is paid for.</summary>
    private void UpdateUsedHand(SkillCard card)
    {
        CurCost -= card.CostUsed;
        var index = Array.FindIndex(Hand, slot => slot.SkillCard == card);
        // The vehicle's card lies in no hand slot, so it pays its cost and goes no further.
        if (index < 0)
            return;
        MoveToDeck(card);
        Hand[index].SkillCard = null;
        Hand[index].SlotCoolFrame = FramesOf(ConstData.CombatData.SkillSlotCoolTime);
        if (!IsAutoUse)
            return;
        LastSkillUseIndex = index;
        // Auto use goes on behind the card just used, also when the player chose it by hand.
        AutoUseIndex = index + 1;
    }

    // A character takes another form.

    public override void ChangeSkillCardByFormConversion(Character character)
    {
        // The hand is searched first. The card found here serves only as the model from which the
        // cards of the new form are made.
        var old = Array.Find(Hand, slot => slot.SkillCard?.CharacterId == character.CharacterId)?.SkillCard
            ?? Deck.Find(card => card.CharacterId == character.CharacterId);
        if (NewFormCards(character, old) is not List<CharacterSkillCard> newCards)
            return;
        foreach (var card in newCards)
        {
            var index = IndexOf(character, card.SkillSlot);
            if (index >= 0)
            {
                Drop(Deck[index]);
                Deck[index] = card;
            }
            else if (SwitchInHand(character, card))
            {
                // SwitchInHand has already attached and prepared the card, or disposed of it, so
                // the steps below must not run for it.
                continue;
            }
            else
            {
                // The remaining cards of the old form mark the character's place in the deck,
                // which is why they are removed only after the loop.
                var before = Deck.FindIndex(other => other.CharacterId == character.CharacterId
                    && other.IsFormConversed != character.IsFormConversed);
                Deck.Insert(before < 0 ? Deck.Count : before, card);
            }
            Take(card);
            card.InitForDeck();
        }
        DropOtherForm(character);
        // What is still of the old form in the hand found no counterpart. Its slot is emptied
        // without a cool time and can take the next card from the deck.
        foreach (var slot in Hand)
            if (slot.SkillCard is SkillCard card && card.CharacterId == character.CharacterId
                && card.IsFormConversed != character.IsFormConversed)
            {
                slot.SkillCard = null;
                Drop(card);
            }
    }

    private void Take(SkillCard card)
    {
        card.StateChanged += cardStateChanged;
        Follow(card);
    }

    /// <summary>
    /// True when the new card lies in the hand now, or when a card there already does what it does.
    /// Each card of the old form makes room for one only, at best for that of its own slot.
    /// </summary>
    private bool SwitchInHand(Character character, SkillCard card)
    {
        // The same slot is preferred, then any card of the old form. A card that was switched or
        // marked is no longer of the old form, so the next new card cannot take its place.
        var index = Array.FindIndex(Hand, slot => IsOfOldForm(slot) && slot.SkillCard!.SkillSlot == card.SkillSlot);
        if (index < 0)
            index = Array.FindIndex(Hand, IsOfOldForm);
        if (index < 0)
            return false;
        var held = Hand[index].SkillCard!;
        // With the same skill the held card stays, together with its state and input, and only
        // takes on the new form. The new card already listens to the character, so it is disposed.
        if (held.SkillId == card.SkillId)
        {
            held.IsFormConversed = card.IsFormConversed;
            card.Dispose();
            return true;
        }
        Drop(held);
        Hand[index].SkillCard = card;
        Take(card);
        card.InitForHandSwitch(index);
        return true;

        bool IsOfOldForm(HandSlot slot) =>
            slot.SkillCard is SkillCard held && held.CharacterId == character.CharacterId && held.IsFormConversed != card.IsFormConversed;
    }

    public sealed class HandSlot
    {
        public SkillCard? SkillCard { get; set; }

        /// <summary>Frames before an emptied slot takes the next card.</summary>
        public long SlotCoolFrame { get; set; }
    }
}
