/*
 * Builds the list of students to choose from and moves them between that list and the team's
 * cards. OnSort turns each student into an offer, ranks the offers and lays them out in rows; a
 * touch on a list item or a card then changes both the card and the offer's IsSelect flag. The
 * cards hold the real state of the team, and AfterChange derives the leader, the personality ids,
 * the flags and the buttons from them. SetAutoCharacters prepares a suggested team ahead of time,
 * using TeamOrder as its last sorting key, and OnClickAutoTeamSetting puts it on the cards.
 */
namespace Zorv.Screens;

public partial class UIPopup_Formation_CharEdit
{
    /// <summary>
    /// A snapshot of the members' personalities, not a live view. It goes stale when a card
    /// changes, until SetPersonalityIds runs again.
    /// </summary>
    private readonly HashSet<long> PersonalityIds = [];
    protected readonly List<CharacterObject> autoMainCharacters = [], autoSupportCharacters = [];

    /// <summary>
    /// Whatever isn't Main falls to the support cards.
    /// </summary>
    private UICharacterCard[] CardsOf(SquadType squad) => squad == SquadType.Main ? MainCharacter : SupportCharacter;

    /// <summary>
    /// Compares ServerId, so it finds this very copy of a student. EchelonSameCharacter compares
    /// UniqueId and so also finds another copy of her, such as a borrowed one beside the player's
    /// own.
    /// </summary>
    public bool ContainsSlot(CharacterObject character) =>
        Array.Exists(CardsOf(character.SquadType), card => card.CharacterObject?.ServerId == character.ServerId);

    public bool EchelonSameCharacter(CharacterObject character) =>
        Array.Exists(CardsOf(character.SquadType), card => card.CharacterObject?.UniqueId == character.UniqueId);

    public bool IsInEchelon(CharacterObject? character) => character != null && Members.Any(who => who.UniqueId == character.UniqueId);

    /// <summary>
    /// As long as no option has been saved, the same personality may appear twice.
    /// </summary>
    protected static bool IsSamePersonAllowed =>
        !ClientSaveDataRepository.Instance.Contains<ClientOption>()
        || ClientSaveDataRepository.Instance.Get<ClientOption>().AllowSamePersonality == ToggleValue.On;

    public bool AllowedbyPersonality(CharacterObject? newCharacter) =>
        newCharacter != null && (IsSamePersonAllowed || !PersonalityIds.Contains(newCharacter.PersonalityId));

    /// <summary>
    /// Reads PersonalityIds, so after a change to the cards it gives a right answer only once
    /// SetPersonalityIds has run.
    /// </summary>
    public bool CanAddCharacter(CharacterObject character) => !IsInEchelon(character) && AllowedbyPersonality(character);

    public void SetPersonalityIds()
    {
        PersonalityIds.Clear();
        PersonalityIds.UnionWith(Members.Select(static who => who.PersonalityId));
    }

    /// <summary>The team first, then all that are free, and at the end those that something keeps away.</summary>
    protected virtual void OnSort(List<CharacterObject> sortedCharacters, SortingRule rule)
    {
        // One moment is taken for the whole list, so every offer is checked for renting against
        // the same time.
        var now = ServerClock.Now;
        // OrderBy is stable: within one rank the students keep the order in which the chosen
        // sorting delivered them.
        var ordered = sortedCharacters.Select(who => Offer(who, now)).OrderBy(RankOf).ToList();
        listed = [.. ordered.Select(static offer => offer.Character.UniqueId)];
        CurrentScrollView.ClearItems();
        // The last row is filled up with nulls to the full width. With six columns, 14 students
        // give rows of 6, 6 and 2, and the last one gets four nulls.
        CurrentScrollView.AddItems(ordered.Chunk(columnCount).Select(row => new FormationCharEditInfo
        {
            Characters = [.. row, .. new FormationCharacter?[columnCount - row.Length]],
            SortingRule = rule,
        }));
        CurrentScrollView.ResetScroll();
        // The start character is shown only by the first sorting after opening. Her id is then set
        // to 0, so each later sorting empties the info panel.
        SetCharacterInfo(startCharacterServerId == 0 ? null : MemberOf(startCharacterServerId));
        startCharacterServerId = 0;
        RefreshOkButton();
    }

    protected virtual FormationCharacter Offer(CharacterObject who, DateTime now)
    {
        // A selected student gets neither of the two assist flags below, so she isn't held back by
        // her own place in the team. The daily flag needs a rent record with the same lender and
        // the same lent character that can't be rented at this moment.
        var isSelected = ContainsSlot(who);
        return new FormationCharacter
        {
            Character = who,
            IsSelect = isSelected,
            Using = IsUsing(who.ServerId),
            Ready = IsReady(who.ServerId),
            BlackList = IsBlackList(who),
            AssistSameEchelon = HasAssists && !isSelected && EchelonSameCharacter(who),
            AssistTodayUseComplete = !isSelected && who.AssistDB is AssistCharacterDB lent
                && Account.ClanAssistInventory.AssistRentHistoryDBs.Exists(rent =>
                rent.AssistCharacterAccountId == lent.AccountId && rent.AssistCharacterDBId == lent.AssistCharacterServerId
                && !rent.IsRentAvailable(now)),
            EventContentId = EventContentId,
        };
    }

    /// <summary>
    /// The arms are tried from top to bottom, so the first match decides. A selected student who is
    /// also in use gets 0 and stays in front, and one both deployed on the base and in use gets 5,
    /// not 4. A student with no flag gets 1, right behind the team.
    /// </summary>
    private static int RankOf(FormationCharacter offer) => offer switch
    {
        { IsSelect: true } => 0,
        { AssistTodayUseComplete: true } or { AssistOtherOperationTile: true } => 2,
        { DeployedOnBase: true } => 5,
        { AssistSameEchelon: true } => 3,
        { Using: true } => 4,
        { Ready: true } => 5,
        { BlackList: true } => 6,
        _ => 1,
    };

    /// <summary>
    /// Yields the very objects held by the rows and skips the null fillers, so a flag set here is
    /// what the next Refresh draws.
    /// </summary>
    private IEnumerable<FormationCharacter> Offers =>
        CurrentScrollView.SelectMany(static row => row.Characters).OfType<FormationCharacter>();

    // Large cards or small ones.

    /// <summary>The list that is seen. The other one is empty, so that only one of them is ever drawn anew.</summary>
    public FormationCharEditScrollViewController CurrentScrollView { get; private set; } = null!;

    private static FormationCharEditSettingsSaveData? ListSettings =>
        ClientSaveDataRepository.Instance.Contains<FormationCharEditSettingsSaveData>()
        ? ClientSaveDataRepository.Instance.Get<FormationCharEditSettingsSaveData>() : null;

    private void OnChangeScrollViewSizeToggle(ZorvToggle toggle, bool isSmall)
    {
        // The rows are copied before the old view is cleared, because they are read from that
        // view.
        FormationCharEditInfo[] rows = [.. CurrentScrollView];
        CurrentScrollView.ClearItems();
        CurrentScrollView = isSmall ? ScrollViewSmall : ScrollView;
        ScrollView.SceneObject.SetActive(!isSmall);
        ScrollViewSmall.SceneObject.SetActive(isSmall);
        CurrentScrollView.AddItems(rows);
        if (SceneObject.ActiveInHierarchy)
            CurrentScrollView.ResetScroll();
        // Without saved settings the choice isn't stored. An unchanged value isn't written again
        // either, so restoring the saved size in Co_Loading causes no save.
        if (ListSettings is not FormationCharEditSettingsSaveData settings || settings.SmallScrollView == isSmall)
            return;
        settings.SmallScrollView = isSmall;
        ClientSaveDataRepository.Instance.Save(settings);
    }

    // Touches.

    public void OnClickItem(UIPopupFormationCharSlot item)
    {
        // Empty places and vehicles don't react to a touch.
        if (item.slotInfo is not FormationCharacter offer || offer.Character.SquadType == SquadType.TSS)
            return;
        var who = offer.Character;
        var cards = CardsOf(who.SquadType);
        if (offer.IsSelect)
        {
            if (Array.Find(cards, card => card.CharacterObject?.ServerId == who.ServerId) is UICharacterCard card)
                DisableSlot(card);
            offer.IsSelect = false;
            SetCharacterInfo(null);
        }
        else
        {
            // A student already in the team as another copy, or one with a taken personality, is
            // refused before anything changes.
            if (!CanAddCharacter(who))
                return;
            SetCharacterInfo(who);
            // With no free card she is only shown in the info panel, where SetCharacterInfo tells
            // that the team is full.
            if (Array.Find(cards, static card => card.CharacterObject == null) is UICharacterCard free)
            {
                SetCharacterCard(free, who);
                offer.IsSelect = true;
            }
        }
        AfterChange();
    }

    /// <summary>A student whose card is dimmed can't be chosen, but looked at.</summary>
    public void OnClickDimItem(UIPopupFormationCharSlot item) => SetCharacterInfo(item.slotInfo?.Character);

    protected virtual void OnClickSlot(SquadType squadType, int index)
    {
        var card = CardsOf(squadType)[index];
        if (card.CharacterObject is not CharacterObject who)
            return;
        // The student was read from the card above, since DisableSlot empties it and she is still
        // needed below.
        DisableSlot(card);
        SetCharacterInfo(null);
        foreach (var offer in Offers)
            if (offer.Character.ServerId == who.ServerId)
                offer.IsSelect = false;
        AfterChange();
        // The list shows where she came from.
        if (HasAssists && IsAssistTab != (who.AssistDB != null))
            SetMyOrAssistFilterTab(who.AssistDB != null ? AssistFilterTabIndex : MyFilterTabIndex);
        // A filter of None is left alone; only a tab for the other squad is switched.
        if (UICharacterSort.SquadType != SquadType.None && UICharacterSort.SquadType != squadType)
            UICharacterSort.FilterTab.SetTab(squadType);
    }

    public void DisableSlot(UICharacterCard slot)
    {
        // The mulligan entry has to go first, as the id is read from the card that the next step
        // empties. The leader and the buttons aren't updated here, so callers that change the team
        // follow up with AfterChange.
        if (slot.CharacterObject is CharacterObject who)
            editingMulliganUniqueIds.Remove(who.UniqueId);
        SetCharacterCard(slot, null);
    }

    private void AfterChange()
    {
        // Removing the leader also removes the mark, so a new one may be needed.
        ChooseLeader();
        SetPersonalityIds();
        // The flags are set before Refresh so that the redraw shows them. The rows aren't ranked
        // again: a student keeps her place in the list until the next sorting.
        foreach (var offer in Offers)
            offer.AssistSameEchelon = HasAssists && !offer.IsSelect && EchelonSameCharacter(offer.Character);
        CurrentScrollView.Refresh();
        RefreshOkButton();
        RefreshMulliganButton();
        RefreshGroupBuff();
    }

    private void OnMyOrAssistFilterTabChanged(bool on, int key)
    {
        // The tab that is switched off is ignored, so the list is refreshed for the newly chosen
        // one only.
        if (!on)
            return;
        UICharacterSort.RefreshSortList();
        Utility.SetActive(assistMemberCountCheck, key == AssistFilterTabIndex && Account.ClanAssistInventory.assistList.Count == 0);
    }

    // One touch fills the team.

    /// <summary>The best of the free students, worked out once: pressing the button later takes them even after other changes.</summary>
    protected virtual void SetAutoCharacters()
    {
        // Members of the other teams of the same type are left out. The team being edited is
        // excepted, so its own members can be suggested again.
        var elsewhere = FromPreset ? []
            : Account.EchelonInfo[EchelonType].Where(team => team != echelon).SelectMany(static team => team.AllCharacterServerIds)
            .ToHashSet();
        var ground = View is UIEchelonInfo view ? FormationStage.GroundOf(view.FromUI, view.StageId) : 0;
        // On land the schools that the fight favours come first, at an event the students who bring more of its coins.
        var favoured = View?.ConquestBuff?.GetSchoolArray() ?? [];
        var stage = FromPreset ? null : EventStage;
        // The keys count in turn: favoured school, event bonus, then TeamOrder. Without an event
        // stage all bonuses are equal and decide nothing.
        var free = Account.CharacterInventory.All
            .Where(who => !IsUsing(who.ServerId) && !IsReady(who.ServerId) && !IsBlackList(who) && !elsewhere.Contains(who.ServerId))
            .OrderByDescending(who => favoured.Contains(who.School))
            .ThenByDescending(who => stage == null ? default : EventContentService.BestBonusOf(stage, who.UniqueId))
            .ThenBy(static who => who, new TeamOrder(ground)).ToList();
        // Both calls of Take share this set and the main squad goes first. Unless the same
        // personality is allowed twice, a support student with the personality of a main pick is
        // passed over.
        HashSet<long> persons = [];
        Take(autoMainCharacters, SquadType.Main, MainCharacter.Length);
        Take(autoSupportCharacters, SquadType.Support, SupportCharacter.Length);

        void Take(List<CharacterObject> picks, SquadType squad, int count)
        {
            picks.Clear();
            // The count is checked before persons.Add, so students passed over because the squad
            // is full don't claim a personality that the support squad could still use.
            foreach (var who in free)
                if (who.SquadType == squad && picks.Count < count && (persons.Add(who.PersonalityId) || IsSamePersonAllowed))
                    picks.Add(who);
        }
    }

    private EventContentStageInfo? EventStage =>
        View is UIEchelonInfo { FromUI: UIFormation.From.EventContent or UIFormation.From.EventSubStage } view
        && DataManager.Need<EventContentData>().TryGetStageInfo(view.StageId, out var stage) ? stage : null;

    public virtual void OnClickAutoTeamSetting()
    {
        if (autoMainCharacters.Count + autoSupportCharacters.Count == 0)
        {
            UIFormation.Toast("AutoEchelonSelect_NoCharacter");
            return;
        }
        // The old choice belongs to members who are about to be replaced.
        editingMulliganUniqueIds.Clear();
        // Picks may be fewer than cards; ElementAtOrDefault then gives null, which empties the
        // card. Two picks for four cards leave the last two empty.
        for (var i = 0; i < MainCharacter.Length; i++)
            SetCharacterCard(MainCharacter[i], autoMainCharacters.ElementAtOrDefault(i));
        for (var i = 0; i < SupportCharacter.Length; i++)
            SetCharacterCard(SupportCharacter[i], autoSupportCharacters.ElementAtOrDefault(i));
        foreach (var offer in Offers)
            offer.IsSelect = ContainsSlot(offer.Character);
        AfterChange();
        UIFormation.Toast("AutoEchelonSelect_Success");
    }
}

/// <summary>The student that suits a ground best comes first: strong against its enemies, then safe from them, then simply grown.</summary>
public sealed class TeamOrder : IComparer<CharacterObject>
{
    /// <summary>
    /// Stays empty for a ground id of 0, and Compare then goes by growth alone.
    /// </summary>
    private readonly GroundExcel ground;

    public TeamOrder(long groundId)
    {
        if (groundId != 0)
            DataManager.Need<GroundData>().TryGetValue(groundId, out ground);
    }

    public int Compare(CharacterObject? x, CharacterObject? y)
    {
        if (x == null || y == null)
            return 0;
        if (!ground.IsEmpty)
        {
            // y is compared with x, so the higher damage rate comes first: with 20000 for x and
            // 10000 for y the result is negative and x leads. The check below has x before y, as a
            // lower rate of damage taken is better.
            if (Factor(y.CharacterExcel.BulletType, ground.EnemyArmorType)
                .CompareTo(Factor(x.CharacterExcel.BulletType, ground.EnemyArmorType)) is not 0 and var strength)
                return strength;
            if (Factor(ground.EnemyBulletType, x.CharacterExcel.ArmorType)
                .CompareTo(Factor(ground.EnemyBulletType, y.CharacterExcel.ArmorType)) is not 0 and var safety)
                return safety;
        }
        // Again y before x, so higher values lead. Level decides first, and UniqueId only settles
        // what is otherwise a tie, which keeps the order the same from run to run.
        return (y.Level, y.StarGrade, y.FavorRank, y.UniqueId).CompareTo((x.Level, x.StarGrade, x.FavorRank, x.UniqueId));
    }

    /// <summary>
    /// A pair of bullet and armor without an entry counts as 0.
    /// </summary>
    private static long Factor(BulletType bullet, ArmorType armor) =>
        DataManager.Need<CharacterData>().GetBulletArmorDamageFactor("default").TryGetValue((bullet, armor), out var factor)
        ? factor.DamageRate : 0;
}
