/*
 * Keeps the cards of a side's combatants and ties their lifetime to the battle's events.
 * AddCharacter and AddSupporter note the entity, create its cards and pass them to AddSkillCard;
 * Follow subscribes a card to effect changes, and Drop undoes that and disposes it, so a card
 * leaving for good has to go through Drop. A form change swaps a character's cards.
 * CostSkillCardManager adds a cost pool: its ProcessSkillCard shuffles once, waits out the start
 * delay and then fills the pool frame by frame.
 */
namespace Zorv.Battles;

/// <summary>Holds the cards of some combatants of one side.</summary>
public abstract class SkillCardManager(Battle battle, CharacterGroup characterGroup)
{
    /// <summary>The next card to draw comes first.</summary>
    public List<SkillCard> Deck { get; } = [];

    public Battle Battle { get; } = battle;

    public GroupTag GroupTag { get; } = characterGroup.GroupTag;

    public CharacterGroup CharacterGroup { get; } = characterGroup;

    public List<(BattleEntity Entity, TacticEntityType Type)> CharactersInfo { get; } = [];

    public abstract void ProcessSkillCard();

    public virtual void AddCharacter(Character character)
    {
        if (!Note(character))
            return;
        foreach (var card in SkillFactory.CreateSkillCard(character))
            AddSkillCard(card);
        // Reached only for a newly noted character, so a repeated add does not make one form
        // change run the handler twice.
        character.FormChanged += Hero_FormChanged;
    }

    public virtual void AddSupporter(SupportActor supporter)
    {
        if (!Note(supporter))
            return;
        foreach (var card in SkillFactory.CreateSkillCard(supporter))
            AddSkillCard(card);
    }

    /// <summary>False for an entity that is here already.</summary>
    protected bool Note(BattleEntity entity)
    {
        // Entity and type are compared together, so RemoveFromDeck has to take out the same pair
        // before the entity can be added again.
        if (CharactersInfo.Contains((entity, entity.TacticEntityType)))
            return false;
        CharactersInfo.Add((entity, entity.TacticEntityType));
        return true;
    }

    public virtual void AddSkillCard(SkillCard? card)
    {
        if (card is null)
            return;
        card.InitForDeck();
        Deck.Add(card);
        Follow(card);
    }

    public virtual void ClearCards()
    {
        foreach (var card in Deck)
            Drop(card);
        // CharactersInfo stays filled, so Note still refuses these entities afterwards.
        Deck.Clear();
    }

    public virtual void RemoveSkillCard(Character character)
    {
        RemoveFromDeck(character);
        character.FormChanged -= Hero_FormChanged;
    }

    public virtual void RemoveSkillCard(SupportActor supporter) => RemoveFromDeck(supporter);

    private void RemoveFromDeck(BattleEntity entity)
    {
        foreach (var card in TakeFromDeck(entity))
            Drop(card);
        CharactersInfo.Remove((entity, entity.TacticEntityType));
    }

    protected List<SkillCard> TakeFromDeck(BattleEntity entity)
    {
        // Taken cards are still subscribed to the battle; the caller has to drop them or keep them
        // elsewhere.
        var taken = Deck.FindAll(card => card.OwnerEntityId == entity.EntityId);
        Deck.RemoveAll(taken.Contains);
        return taken;
    }

    protected void Follow(SkillCard card)
    {
        Battle.DotAbilityAttached += card.DotAbilityChanged;
        Battle.DotAbilityRemoved += card.DotAbilityChanged;
    }

    protected virtual void Drop(SkillCard card)
    {
        // Without this the battle would hold on to the card and keep calling it. Deck is not
        // touched here; that is the caller's part.
        Battle.DotAbilityAttached -= card.DotAbilityChanged;
        Battle.DotAbilityRemoved -= card.DotAbilityChanged;
        card.Dispose();
    }

    protected void Hero_FormChanged(object? sender, CharacterFormConvertedEventArgs e)
    {
        if (Battle.FindCharacter(e.EntityId) is Character character)
            ChangeSkillCardByFormConversion(character);
    }

    public virtual void ChangeSkillCardByFormConversion(Character character)
    {
        // The first card found stands for the form of all; if Deck holds none, old is null, which
        // differs from either form, so new cards are still made.
        if (NewFormCards(character, Deck.Find(card => card.CharacterId == character.CharacterId)) is not List<CharacterSkillCard> newCards)
            return;
        // A new card takes the place of the old one in its slot, which keeps the draw order, or
        // goes to the end if the slot is new. Slots 1 and 2 around a card X, changed to 1 and 3,
        // first give 1, X, old 2, 3; DropOtherForm then removes old 2.
        foreach (var card in newCards)
        {
            var index = IndexOf(character, card.SkillSlot);
            if (index < 0)
            {
                Follow(card);
                Deck.Add(card);
            }
            else
            {
                Drop(Deck[index]);
                Deck[index] = card;
                Follow(card);
            }
            card.InitForDeck();
        }
        DropOtherForm(character);
    }

    /// <summary>None when the cards already fit the character's form or it has no others.</summary>
    protected static List<CharacterSkillCard>? NewFormCards(Character character, SkillCard? old) =>
        old?.IsFormConversed != character.IsFormConversed && SkillFactory.CreateSkillCard(character) is { Count: > 0 } cards ? cards : null;

    protected int IndexOf(Character character, SkillSlot slot) =>
        Deck.FindIndex(card => card.CharacterId == character.CharacterId && card.SkillSlot == slot);

    protected void DropOtherForm(Character character)
    {
        // Backwards, since RemoveAt shifts the later cards down and a forward loop would skip one.
        for (var i = Deck.Count - 1; i >= 0; i--)
            if (Deck[i].CharacterId == character.CharacterId && Deck[i].IsFormConversed != character.IsFormConversed)
            {
                Drop(Deck[i]);
                Deck.RemoveAt(i);
            }
    }

    /// <summary>Takes out the cards that have no uses left.</summary>
    protected void RemoveUsedUp()
    {
        for (var i = Deck.Count - 1; i >= 0; i--)
            if (Deck[i] is { State: SkillCardState.Disabled, SkillRemainCount: 0 } card)
            {
                Deck.RemoveAt(i);
                Drop(card);
            }
    }
}

/// <summary>A manager whose cards are paid from a pool that fills up as the battle goes on.</summary>
public abstract class CostSkillCardManager : SkillCardManager
{
    private const float PerTenThousand = 0.0001f;
    private const float PerThousand = 0.001f;

    /// <summary>
    /// SetFeverInfo reads FeverTarget before a subclass's constructor body has run, so an override
    /// must not depend on anything set there.
    /// </summary>
    protected CostSkillCardManager(Battle battle, CharacterGroup characterGroup) : base(battle, characterGroup) => SetFeverInfo();

    public float MaxCost { get; set; }
    public float CurCost { get; set; }
    public float CostPerFrame { get; set; }
    public bool IsShuffle { get; set; }

    /// <summary>Start and end in whole seconds of the battle's time.</summary>
    public (bool Enabled, float Scale, float Start, float End) FeverInfo { get; set; }
    /// <summary>
    /// With 2, two calls of ProcessSkillCard only count down and the third fills the pool.
    /// </summary>
    public long RegenStartDelayFrame { get; set; }

    /// <summary>Only the player's own manager tells the screen of its cost.</summary>
    public bool IsMainPlayerSkillCard { get; set; }
    public float RegenCostBefore { get; set; }

    public abstract SkillPriorityCheckTarget FeverTarget { get; }

    public virtual bool CanRegenCost => !IsRegenBan;

    public virtual bool IsRegenBan
    {
        get
        {
            // One banned entity stops the whole pool; with no entities there is no ban.
            foreach (var (entity, _) in CharactersInfo)
                if (entity.IsCostRegenBan)
                    return true;
            return false;
        }
    }

    /// <summary>
    /// The start belongs to the window, the end does not; the var pattern only names the time so
    /// that it is read once.
    /// </summary>
    public bool IsFeverTime =>
        FeverInfo.Enabled && Battle.GameTime.TotalGameTimeSecond is var second && FeverInfo.Start <= second && second < FeverInfo.End;

    public abstract void Shuffle();

    public abstract void CalculateFrameCost();

    public void SetFeverInfo()
    {
        if (!SkillCardService.CanFeverTime(Battle.BattleType, FeverTarget, out var found) || found is not ContentsFeverExcel fever)
        {
            // Enabled is false here, so IsFeverTime fails and the zero Scale is not used.
            FeverInfo = default;
            return;
        }
        // FeverStartTime and FeverDurationTime of 20000 each give a window from second 20 to 40; a
        // SkillCostFever of 20000 doubles the rate.
        var start = fever.FeverStartTime * PerThousand;
        FeverInfo = (true, fever.SkillCostFever * PerTenThousand, start, start + fever.FeverDurationTime * PerThousand);
    }

    public override void ProcessSkillCard()
    {
        if (!IsShuffle)
        {
            Shuffle();
            IsShuffle = true;
        }
        if (RegenStartDelayFrame < 1)
            UpdateRegenCost();
        else
            RegenStartDelayFrame--;
    }

    public void UpdateRegenCost()
    {
        if (!CanRegenCost)
            return;
        CalculateFrameCost();
        var rate = (IsFeverTime ? FeverInfo.Scale : 1f) * CostPerFrame;
        // Stops at the maximum: 9.9 plus 0.2 with a MaxCost of 10 gives 10.
        CurCost = CurCost + rate < MaxCost ? CurCost + rate : MaxCost;
        if (!IsMainPlayerSkillCard || rate == RegenCostBefore)
            return;
        Battle.OnPlayerSkillCardCostRegenChanged(new PlayerSkillCardCostRegenChangedEventArgs(GroupTag, rate));
        RegenCostBefore = rate;
    }

    public void AddCost(float costToAdd)
    {
        if (IsRegenBan)
            return;
        // A negative amount ends at 0 at the lowest. The event below carries the amount asked for,
        // so 9 plus 3 with a MaxCost of 10 stores 10 but reports 3.
        CurCost = Math.Min(Math.Max(CurCost + costToAdd, 0), MaxCost);
        if (IsMainPlayerSkillCard)
            Battle.OnPlayerSkillCardCostAdded(new PlayerSkillCardCostAddedEventArgs(GroupTag, costToAdd));
    }

    public override void AddCharacter(Character character)
    {
        base.AddCharacter(character);
        CalculateFrameCost();
    }

    public override void RemoveSkillCard(Character character)
    {
        base.RemoveSkillCard(character);
        CalculateFrameCost();
    }
}
