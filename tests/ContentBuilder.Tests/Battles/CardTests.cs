/*
 * Plays battles on "Harbour_3" and checks the player's skill cards: how they are paid for, how
 * they pass between hand and deck, and what becomes of them when their owner falls, returns or
 * takes another form. Each test begins its own battle and steps it until the hand is in the state
 * it needs. It then acts through the battle's input or directly on a character, and mostly reads
 * the outcome from the skill card manager. A place in the hand can be empty, so tests wait for it
 * to fill before they use its card.
 */
using Zorv.Battles;
using Zorv.Core;

namespace Zorv.ContentBuilder.Tests.Battles;

[Collection("design tables")]
public class CardTests
{
    /// <summary>
    /// The battle uses the cards by itself here, and the test only listens. The handler stays
    /// attached to the end, so uses and paid cover the whole battle, while the checks in the middle
    /// look at the first use alone.
    /// </summary>
    [Fact]
    public void Cards_are_paid_for_and_go_round()
    {
        var run = Fights.Begin("Harbour_3");
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        var (uses, paid, before) = (0, 0, 0f);
        SkillCard? used = null;
        cards.SkillCardStateChanged += (_, args) =>
        {
            // The event also tells of other changes of state, and these must not be counted as
            // payments.
            if (args.State != SkillCardState.Used)
                return;
            uses = uses + 1;
            paid = paid + args.SkillCard.CostUsed;
            used = args.SkillCard;
            // The news comes before the payment.
            before = cards.CurCost;
            Assert.True(before >= args.SkillCard.Cost - 0.01f,
                $"{args.SkillCard.ActionName} costs {args.SkillCard.Cost}, and there were only {before}");
        };
        run.StepWhile(_ => used is null);
        // A used card is neither lost nor doubled: the six cards are divided between deck and
        // hand, and the one just played lies last in the deck.
        Assert.Equal(6, cards.Deck.Count + cards.Hand.Count(slot => slot.SkillCard is not null));
        Assert.Same(used, cards.Deck[^1]);
        Assert.InRange(cards.CurCost, before - used!.CostUsed - 0.01f, before - used.CostUsed + 0.01f);

        // The emptied slot waits a second, then takes the card that has waited longest.
        var (slot, next) = (Array.FindIndex(cards.Hand, slot => slot.SkillCard is null), cards.Deck[0]);
        // These steps end two frames short of a second, when the place must still be empty. The
        // four that follow end two frames past it, when the card must be there.
        for (var frame = 0; frame < LogicGameTime.LogicFramePerSecond - 2; frame++)
            run.Step();
        Assert.Null(cards.Hand[slot].SkillCard);
        for (var frame = 0; frame < 4; frame++)
            run.Step();
        Assert.Same(next, cards.Hand[slot].SkillCard);

        run.Finish();
        // Finish has played out the rest of the battle. The upper bound on what was paid grows
        // with its length: 100 seconds would allow 2 + 42 = 44.
        Assert.InRange(uses, 5, 12);
        // Six members bring 0.42 a second after the first two seconds.
        Assert.InRange(paid, 10, 2 + 0.42 * run.Battle.BattleSummary.Seconds());
    }

    [Fact]
    public void A_card_that_nobody_pays_for_stays_in_the_hand()
    {
        var run = Fights.Begin("Harbour_3", autoUse: false);
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        for (var frame = 0; frame < 400; frame++)
            run.Step();
        // ToArray keeps the cards as they are now. Without it the query would be read again later,
        // and the hand would be compared with itself.
        var hand = cards.Hand.Select(slot => slot.SkillCard).ToArray();
        Assert.All(hand, card => Assert.Equal(SkillCardState.CoolTimeComplete, card!.State));
        for (var frame = 0; frame < 400; frame++)
            run.Step();
        Assert.Equal(hand, cards.Hand.Select(slot => slot.SkillCard));
        // The cost has stopped at its maximum, so the hand stayed the same although there was
        // plenty to pay with.
        Assert.Equal(cards.MaxCost, cards.CurCost);
    }

    /// <summary>The player can aim both while the battle stands still, or the second while the first one's owner is still busy.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void What_pays_for_one_skill_pays_for_no_second(int framesBetween)
    {
        var run = Fights.Begin("Harbour_3", autoUse: false);
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        // An empty place does not match the pattern either, so this waits until the whole hand is
        // ready and there is a target to aim at.
        run.StepWhile(battle => battle.PlayerGroup.AliveCharacters[0].MainTarget is null
            || cards.Hand.Any(slot => slot.SkillCard is not CharacterSkillCard { State: SkillCardState.CoolTimeComplete }));
        var target = run.Battle.PlayerGroup.AliveCharacters[0].MainTarget!;
        var place = MathHelper.ConvertToVisual(target.Position2D);
        var pair = cards.Hand.Take(2).Select(slot => slot.SkillCard!).ToArray();
        var used = 0;
        run.Battle.PlayerSkillCardUsed += (_, _) => used++;
        // The dearer card sets the sum, so either card can be paid for alone but not both. With
        // costs of 3 and 4 there are 4 at hand, and 1 is left after the first.
        cards.CurCost = pair.Max(card => card.Cost);
        foreach (var card in pair)
        {
            run.Input.UseCard(card, place, place, default, [target], false, false, true);
            // With 0 both orders are given in the same frame, with 1 a step lies between them.
            for (var frame = 0; frame < framesBetween; frame++)
                run.Step();
        }
        for (var frame = 0; frame < LogicGameTime.LogicFramePerSecond; frame++)
        {
            run.Step();
            Assert.True(cards.CurCost >= 0, $"{cards.CurCost} are left for skills");
        }
        // The refused card must be ready to play again, and not remain stuck half used.
        Assert.Equal((1, SkillCardState.CoolTimeComplete), (used, pair[1].State));
    }

    /// <summary>The hand can change while the player still aims.</summary>
    [Fact]
    public void A_card_that_has_left_the_hand_plays_no_other_in_its_place()
    {
        var run = Fights.Begin("Harbour_3", autoUse: false);
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        run.StepWhile(_ => cards.Hand[0].SkillCard is null);
        var (aimed, owner) = (cards.Hand[0].SkillCard!, run.Battle.FindCharacter(cards.Hand[0].SkillCard!.OwnerEntityId)!);
        owner.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, owner, false));
        // Stepping goes on while the first place is empty, holds a card that is not ready, or
        // still holds the aimed one. Afterwards another card lies ready there, which an order that
        // went by place alone would play.
        run.StepWhile(_ => cards.Hand[0].SkillCard is not { State: SkillCardState.CoolTimeComplete } next || next == aimed);
        run.Input.UseCard(aimed, default, default, default, [owner], false, false, true);
        Assert.Equal(SkillCardState.CoolTimeComplete, cards.Hand[0].SkillCard!.State);
    }

    [Fact]
    public void Who_is_called_back_has_her_card_again()
    {
        var run = Fights.Begin("Harbour_3", autoUse: false);
        run.Step();
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        var student = run.Battle.PlayerGroup.ActiveCharacters[0];
        // The rate is noted before the fall. Equality at the end shows that the student's share
        // came back once, neither missing nor counted twice.
        var cost = cards.CostPerFrame;
        student.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, student, false));
        run.Step();
        Assert.DoesNotContain(cards.Deck, card => card.OwnerEntityId == student.EntityId);
        student.RemoveStatus(HeroStatus.Dead);
        run.Step();
        // Single fails on a second card as well as on a missing one.
        Assert.Single(cards.Deck, card => card.OwnerEntityId == student.EntityId);
        Assert.Equal(cost, cards.CostPerFrame);
    }

    /// <summary>On a map the hand goes on to the next battle, and between the two a student who fell can be healed.</summary>
    [Fact]
    public void Who_was_healed_on_the_map_has_her_card_again()
    {
        var run = Fights.Begin("Harbour_3", autoUse: false);
        run.Step();
        var student = run.Battle.PlayerGroup.ActiveCharacters[0];
        student.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, student, false));
        run.Step();
        var hand = run.Battle.PlayerGroup.PlayerSkillCardManager.CreateSkillCardHand();
        // The fallen student's card is missing from the saved hand, which leaves five of six.
        Assert.Equal(5, hand.SkillCardsInHand.Count);
        // The next battle begins with the whole team and the saved hand. The five saved cards must
        // come first in their old order, and the card that was missing is put behind them.
        var next = Fights.Begin("Harbour_3", change: setting => setting.LeftTeam!.SkillCardHand = hand);
        Assert.Equal([.. hand.SkillCardsInHand.Select(static card => card.CharacterId), student.CharacterId],
            next.Battle.PlayerGroup.PlayerSkillCardManager.Deck.Select(static card => card.CharacterId));
    }

    /// <summary>The card lies beside the hand, though it gives the first place as its own.</summary>
    [Fact]
    public void The_support_unit_has_a_card_of_its_own()
    {
        var run = Fights.Begin("Harbour_3", autoUse: false, change: setting =>
        {
            var team = setting.LeftTeam!;
            // The first starter serves as the support unit too, and a single use is granted, so
            // the count must go from 1 to 0.
            team.TacticalSupportSystemSetting = team.Starters[0];
            team.TSSSkillGroupId = "Ren_Ex";
            team.TSSSkillLevel = 1;
            team.RemainTSSCount = 1;
            team.OverrideTSSStartCoolTime = 1000;
        });
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        // The first place must be filled as well, or else the last assertion would compare nothing
        // with nothing and hold for no reason.
        run.StepWhile(_ => cards.TSSSlot.SkillCard is not { State: SkillCardState.CoolTimeComplete } || cards.Hand[0].SkillCard is null);
        var (card, first) = (cards.TSSSlot.SkillCard!, cards.Hand[0].SkillCard);
        run.Input.UseCard(card, default, default, default, [run.Battle.EnemyGroup.AliveCharacters[0]], false, false, false);
        run.Step();
        Assert.Equal((SkillCardState.Used, 0), (card.State, run.Battle.PlayerGroup.RemainTSSCount));
        Assert.Same(first, cards.Hand[0].SkillCard);
    }

    [Theory]
    [InlineData(true, "the first skill is the same in both forms")]
    [InlineData(false, "both skills are others")]
    public void Another_form_keeps_every_card_of_the_hand(bool sharesFirst, string why)
    {
        var run = Fights.Begin("Harbour_3", autoUse: false);
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        run.StepWhile(_ => cards.Hand[2].SkillCard is null);
        var first = (CharacterSkillCard)cards.Hand[0].SkillCard!;
        var character = first.Character;
        // Skills borrowed from other members stand in for the character's further skills, so that
        // their identifiers can be told apart.
        var packs = run.Battle.PlayerGroup.AliveCharacters.Where(other => other != character)
            .Select(other => other.SkillProcessor.FindSkillPack(SkillSlot.ExSkill01, false)!).ToArray();
        var skills = character.SkillProcessor.SkillTable;
        // The flag in the key tells the forms apart, with true for the other form. The first skill
        // there is either the very one in use or a borrowed one.
        skills[(SkillSlot.ExSkill02, false)] = packs[0];
        skills[(SkillSlot.ExSkill01, true)] = sharesFirst ? first.SkillData : packs[1];
        skills[(SkillSlot.ExSkill02, true)] = packs[2];
        // The character now owns the cards in the first two places, so the change of form has to
        // exchange both in one go.
        cards.ChangeSkillCard(1, new CharacterSkillCard(character, SkillSlot.ExSkill02, false));

        character.RequestFormConversion(null, 1, true, false, 0, LogicEffectEndCondition.None, 0, false);
        Assert.True(character.CheckAndConvertForm());
        Assert.Equal([skills.Single(entry => entry.Key == (SkillSlot.ExSkill01, true)).Value.Action.SkillId, packs[2].Action.SkillId],
            cards.Hand.Take(2).Select(slot => slot.SkillCard!.SkillId));
        // A shared skill must keep the same card object, while another skill must bring a new one.
        Assert.True(sharesFirst == (cards.Hand[0].SkillCard == first), why);
        Assert.All(cards.Hand, slot => Assert.NotEqual(SkillCardState.Disabled, slot.SkillCard!.State));
    }

    /// <summary>Its effect can run out while the character is still busy.</summary>
    [Fact]
    public void A_form_that_is_over_before_it_begins_is_left_again()
    {
        var run = Fights.Begin("Harbour_3");
        run.Step();
        var character = run.Battle.PlayerGroup.AliveCharacters[0];
        // The end condition comes with a count of 0, so it is already met when the form begins.
        character.RequestFormConversion(null, 1, true, false, 0, LogicEffectEndCondition.ReloadCount, 0, false);
        Assert.True(character.CheckAndConvertForm());
        Assert.True(character.IsFormConversed);
        // Each call makes one change, with no step between them: the first enters the form and the
        // second leaves it.
        Assert.True(character.CheckAndConvertForm());
        Assert.False(character.IsFormConversed);
    }
}
