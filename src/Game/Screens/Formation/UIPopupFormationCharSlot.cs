/*
 * Draws the students that the team editor offers, several to a row. The row hands each offer to a
 * slot, which shows its card, marks, labels and a cover with the reason why she can't simply be
 * taken. The slots decide nothing about the team: they ask the editor popup above them for its
 * state and pass clicks and long presses back to it. RefreshEchelonMark can be called alone when
 * only the team numbers have changed.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A row of the editor's list.</summary>
public sealed class UIFormationCharSlotGroup : ScrollViewElement<FormationCharEditInfo>
{
    [Bind] public UIPopupFormationCharSlot[] Characters = [];

    public override void SetData(FormationCharEditInfo item)
    {
        // A row with fewer students than slots hides the rest. The slots are reused, so each is
        // switched on or off every time.
        for (var i = 0; i < Characters.Length; i++)
        {
            var offer = item.Characters.ElementAtOrDefault(i);
            Characters[i].SceneObject.SetActive(offer != null);
            if (offer != null)
                Characters[i].SetData(offer, item.SortingRule);
        }
    }
}

/// <summary>One student that the editor offers.</summary>
public sealed class UIPopupFormationCharSlot : Behaviour
{
    [Bind] public UICharacterCard CharacterCard = null!;
    [Bind] public SceneObject SelectObject = null!;
    [Bind(Optional = true)] public SceneObject? selectDim, banSamePersonality;
    [Bind(Optional = true)] public Label? selectDimLibel, nameLabel, sortLabel, assistUserLabel;

    /// <summary>One for each of her teams, with its number.</summary>
    [Bind(Optional = true)] public Sprite[] echelonMarks = [];
    [Bind] public ZorvButton button = null!;

    private UIPopup_Formation_CharEdit? popup;

    public FormationCharacter? slotInfo { get; private set; }

    /// <summary>
    /// Looked up among the parents on first use and then kept, so the slot must stand below the
    /// editor by the time it is filled or touched.
    /// </summary>
    private UIPopup_Formation_CharEdit Popup => popup != null ? popup : popup = GetComponentInParent<UIPopup_Formation_CharEdit>()!;

    protected override void OnCreate()
    {
        // The whole place is touched, with the name below the card.
        CharacterCard.GetCollider().Enabled = false;
        button.onClick.Add(OnClick);
        button.onLongPress.Add(() =>
        {
            // The details open only for the player's own students, and not during the first
            // lesson.
            if (slotInfo?.Character is { AssistDB: null } who && !Popup.IsFirstLesson)
                Popup.OpenCharacterDetail(who.ServerId);
        });
    }

    public void SetData(FormationCharacter formationCharacter, SortingRule sortingRule)
    {
        // Must be set before the end of this method, where RefreshEchelonMark reads it.
        slotInfo = formationCharacter;
        var who = formationCharacter.Character;
        CharacterCard.SetData(who, true, RewardTag.Default);
        SelectObject.SetActive(formationCharacter.IsSelect);
        Utility.SetActive(CharacterCard.UsingMark, formationCharacter.Using);
        // One mark serves two states, ready and deployed on a base. The second puts its own text
        // on it.
        Utility.SetActive(CharacterCard.ReadyMark, formationCharacter.Ready || formationCharacter.DeployedOnBase);
        if (formationCharacter.DeployedOnBase)
            CharacterCard.ReadyMark?.GetComponentInChildren<Label>()?.Text = Popup.Explain("UI_CONQUESTMANAGE_BASETILE_EDIT_ALREADY_BAND_TEXT");
        Utility.SetActive(CharacterCard.BlackListMark, formationCharacter.BlackList);
        // A student who already stands in the edited team never gets the ban, whatever the
        // personality check says.
        Utility.SetActive(banSamePersonality, !Popup.IsInEchelon(who) && !Popup.AllowedbyPersonality(who));
        if (nameLabel != null)
            nameLabel.Text = who.Name;
        if (sortLabel != null)
            sortLabel.Text = CharacterSortText.Of(who, sortingRule, formationCharacter.EventContentId);
        if (assistUserLabel != null)
        {
            assistUserLabel.SceneObject.SetActive(who.AssistDB != null);
            assistUserLabel.Text = who.AssistDB?.NickName ?? "";
        }
        ShowCover(formationCharacter);
        RefreshEchelonMark();
    }

    private void ShowCover(FormationCharacter offer)
    {
        // The first match wins: a borrowed student who was already used today and also stands in
        // the same team shows the first reason only.
        var reason = offer switch
        {
            { AssistTodayUseComplete: true } => "UI_Formation_Assist_AleadyUseCharacter",
            { AssistSameEchelon: true } => "UI_Formation_Assist_SetSameCharacter",
            { AssistOtherOperationTile: true } => "UI_Formation_Assist_OtherOperationTile",
            _ => "",
        };
        // More than looks: OnClick reads whether this cover is active to choose where a touch
        // goes.
        Utility.SetActive(selectDim, reason != "");
        if (selectDimLibel != null && reason != "")
            selectDimLibel.Text = Popup.Explain(reason);
    }

    /// <summary>The numbers of the teams in which she stands. That of the one that is edited is lit.</summary>
    public void RefreshEchelonMark()
    {
        if (slotInfo is not FormationCharacter offer)
            return;
        var teams = ZorvAccount.Instance.EchelonInfo[Popup.EchelonType];
        // Team numbers begin at 1, the list at 0. The edited team is asked of the popup, the
        // others of the account. A student in teams 1 and 3 gives [1, 3]. A preset, or an account
        // with a single team, gives no numbers.
        var numbers = Popup.FromPreset || teams.Count == 1 ? [] : Enumerable.Range(1, teams.Count)
            .Where(number => number == Popup.EchelonId ? Popup.ContainsSlot(offer.Character)
                : teams[number - 1].AllCharacterServerIds.Contains(offer.Character.ServerId)).ToArray();
        // Marks are filled from the left, not by team number: for [1, 3] the first mark says 1,
        // the second 3, and the rest hide.
        for (var i = 0; i < echelonMarks.Length; i++)
        {
            echelonMarks[i].SceneObject.SetActive(i < numbers.Length);
            if (i >= numbers.Length)
                continue;
            echelonMarks[i].Color = Styles.ParseColor(numbers[i] == Popup.EchelonId ? "coral" : "navy");
            echelonMarks[i].GetComponentInChildren<Label>()?.Text = numbers[i].ToString(CultureInfo.InvariantCulture);
        }
    }

    private void OnClick()
    {
        // Without a bound cover the pattern fails, and the touch counts as an ordinary choice.
        if (selectDim is { ActiveSelf: true })
            Popup.OnClickDimItem(this);
        else
            Popup.OnClickItem(this);
    }
}
