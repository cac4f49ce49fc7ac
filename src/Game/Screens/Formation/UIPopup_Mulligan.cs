/*
 * Lets the player mark up to three members of a team and returns their unique ids. SetData fills
 * the cards, restores the earlier choice and keeps the callback. Clicks then go through
 * OnClickCard to Select, which keeps the set and the marks on the cards in step. OK gathers the
 * ids in card order, closes the popup and calls back, even if the choice is the same as before.
 */
namespace Zorv.Screens;

/// <summary>Chooses whose cards lie in the hand when the battle begins.</summary>
public sealed class UIPopup_Mulligan : UIBase
{
    private const int Most = 3;

    [Bind] public UICharacterCard[] strikerCards = [], specialCards = [];
    [Bind] public UISkillInfo[] skills = [];
    [Bind] public Label selectCountLabel = null!;
    [Bind] public ZorvButton OKButton = null!, cancelButton = null!;

    /// <summary>
    /// Holds cards, not members. Only cards with a member get in, which OnClickOK relies on.
    /// </summary>
    private readonly HashSet<UICharacterCard> selected = [];
    private Action<List<long>>? returnCallBack;

    private IEnumerable<UICharacterCard> Cards => strikerCards.Concat(specialCards);

    protected override void OnCreate()
    {
        base.OnCreate();
        OKButton.onClick.Add(OnClickOK);
        cancelButton.onClick.Add(OnBack);
        // A card without a button gets one here. Each handler keeps its own card.
        foreach (var card in Cards)
            card.SceneObject.GetOrAddComponent<ZorvButton>().onClick.Add(() => OnClickCard(card));
    }

    /// <summary>`callback` gets the chosen ones, those in front first. It isn't called when the player changes nothing.</summary>
    public void SetData(IReadOnlyList<CharacterObject?> strikers, IReadOnlyList<CharacterObject?> specials,
        IReadOnlyCollection<long> mulliganUniqueIds, Action<List<long>> callback)
    {
        returnCallBack = callback;
        selected.Clear();
        Fill(strikerCards, strikers);
        Fill(specialCards, specials);
        // Pairs by position, strikers first: with four striker cards, the fifth skill belongs to
        // the first special. It has to follow Fill, which gives the cards their members.
        foreach (var (card, skill) in Cards.Zip(skills))
            ShowSkill(skill, card.CharacterObject);
        ShowCount();

        void Fill(UICharacterCard[] cards, IReadOnlyList<CharacterObject?> who)
        {
            // Runs over the cards, not the members, so that a card without a member is cleared of
            // what it showed before.
            for (var i = 0; i < cards.Length; i++)
            {
                var member = who.ElementAtOrDefault(i);
                cards[i].DisableAllMark();
                cards[i].SetData(member, false, RewardTag.Default);
                Utility.SetActive(cards[i].AssistMark, member?.AssistDB != null);
                // Called for unchosen cards as well, to remove old marks. An id that matches no
                // member here is dropped from the choice.
                Select(cards[i], member != null && mulliganUniqueIds.Contains(member.UniqueId));
            }
        }
    }

    /// <summary>What is chosen by her: one looks at its cost.</summary>
    private static void ShowSkill(UISkillInfo skill, CharacterObject? member)
    {
        skill.UseLevelNumberOnly = true;
        // Shows the first EX skill group; an empty card, or a member without a usable group, gets
        // an empty skill.
        if (member?.CharacterSkillListExcel is { IsEmpty: false } list && list.GetExSkillGroupIdArray() is [var group, ..]
            && !UISkillInfo.IsEmptyGroup(group))
            skill.SetData(SkillSlot.ExSkill01, member.ServerId, group, -1, true);
        else
            skill.SetEmpty();
    }

    private void Select(UICharacterCard card, bool on)
    {
        card.Selected = on;
        card.SetMulliganMark(on);
        if (on)
            selected.Add(card);
        else
            selected.Remove(card);
    }

    private void ShowCount() => selectCountLabel.Text = $"{selected.Count}/{Most}";

    private void OnClickCard(UICharacterCard card)
    {
        if (card.CharacterObject == null)
            return;
        var isOn = selected.Contains(card);
        // The limit stops only additions. With three chosen, a fourth card brings the toast, while
        // a click on a chosen one takes it off and leaves 2/3.
        if (!isOn && selected.Count >= Most)
        {
            UIFormation.Toast("Mulligan_SelectCharacterLimit");
            return;
        }
        Select(card, !isOn);
        ShowCount();
    }

    private void OnClickOK()
    {
        // Filters the cards instead of listing the set, because a HashSet promises no order.
        var chosen = Cards.Where(selected.Contains).Select(static card => card.CharacterObject!.UniqueId).ToList();
        UIManager.Instance.Close(this);
        returnCallBack?.Invoke(chosen);
    }

    public override void Sample()
    {
        var students = SampleAccount.FillTeam().CharacterInventory.All;
        SetData([.. students.Where(static who => who.SquadType == SquadType.Main).Take(4)],
            [.. students.Where(static who => who.SquadType == SquadType.Support).Take(2)], [students.First().UniqueId], static _ => { });
    }
}
