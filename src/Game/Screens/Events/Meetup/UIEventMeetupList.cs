/*
 * Lists the characters of an event whose meetup story hasn't been seen yet, sorted as the player
 * likes. UIEventMeetupList.SetItems filters the event's meetup rows, turns them into
 * EventMeetupCharacter entries and refills the list; Initialize and every change of sorting go
 * through it. The sorting popup only reports the chosen rule, while the list saves it on the
 * client. A click on a unit is passed on through MeetupCharacterSelected.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A person that can be met at an event.</summary>
public sealed record EventMeetupCharacter(EventContentMeetupData EventContentMeetupData, CharacterExcel CharacterExcel, int FavorRank)
{
    public string Name => DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, CharacterExcel.Id);

    /// <summary>One of her stages must have been won.</summary>
    public bool IsLocked => EventContentMeetupData.ActiveConditionEventContentStageIds is { Count: > 0 } stages
        && !stages.Exists(static stage => ZorvAccount.Instance.EventContentInfo.TryGetStageHistory(stage, out _));

    /// <summary>Null for a student that the player doesn't have. Others come by themselves.</summary>
    public static EventMeetupCharacter? Create(EventContentMeetupData row)
    {
        if (!DataManager.Need<CharacterData>().TryGetCharacterExcel(row.CharacterId, out var character))
            return null;
        // Characters that can't be played have no favor; the 0 isn't shown, as the unit hides its
        // favor part for them.
        if (!character.IsPlayableCharacter)
            return new(row, character, 0);
        // Several owned characters can share a personality. The one whose own id equals the
        // personality's decides the rank; without her the highest counts. With ranks 12 and 20 the
        // result is 12 if the first is that one, and 20 if neither is.
        var owned = ZorvAccount.Instance.CharacterInventory.GetCharactersByPersonality(character.PersonalityId).ToList();
        return owned.Count == 0 ? null : new(row, character,
            (owned.Find(student => student.UniqueId == character.PersonalityId) ?? owned.MaxBy(static student => student.FavorRank)!).FavorRank);
    }
}

/// <summary>Those that still have something to tell.</summary>
public sealed class UIEventMeetupList : ScrollViewController<EventMeetupCharacter>
{
    [Bind] public UIEventMeetupListSortingPopup sortingPopup = null!;
    [Bind] public Label studentCount = null!, currentSortingLabel = null!;
    [Bind] public ZorvButton openSortingButton = null!, toggleOrderButton = null!;
    [Bind] public SceneObject orderAscendingObject = null!, orderDescendingObject = null!, emptyRoot = null!;

    /// <summary>
    /// Kept so that a change of sorting can refill the list for the same event.
    /// </summary>
    private long eventContentId;

    public event Action<EventMeetupCharacter>? MeetupCharacterSelected;

    private static EventMeetupSortingSaveData Choice => ClientSaveDataRepository.Instance.Get<EventMeetupSortingSaveData>();

    protected override void OnCreate()
    {
        base.OnCreate();
        openSortingButton.onClick.Add(() => sortingPopup.Show(Choice.StudentSortingRule));
        // Turns the order around and keeps the rule; the popup does the opposite.
        toggleOrderButton.onClick.Add(() => Choose(Choice.StudentSortingRule, SortingService.Opposite(Choice.StudentSortingOrder)));
        sortingPopup.Confirmed += rule => Choose(rule, Choice.StudentSortingOrder);
        // Each unit gets one handler that reads Entry at the click, so it reports the character
        // the unit shows at that time.
        foreach (var unit in UIElements.OfType<UIEventMeetupUnit>())
            unit.meetupButton.onClick.Add(() => MeetupCharacterSelected?.Invoke(unit.Entry!));
    }

    public void Initialize(long eventContentId)
    {
        this.eventContentId = eventContentId;
        // Hidden at once, without the closing animation.
        sortingPopup.Hide();
        SetItems();
    }

    private void Choose(SortingRule rule, SortingOrder order)
    {
        // Held in a variable so that both changes and Save work on the same object.
        var choice = Choice;
        choice.StudentSortingRule = rule;
        choice.StudentSortingOrder = order;
        choice.Save();
        SetItems();
    }

    private void SetItems()
    {
        var (rule, order) = (Choice.StudentSortingRule, Choice.StudentSortingOrder);
        currentSortingLabel.Text = ScreenLooks.Localize($"UI_Sort_{rule}");
        orderAscendingObject.SetActive(order == SortingOrder.Ascending);
        orderDescendingObject.SetActive(order == SortingOrder.Descending);
        ClearItems();
        // An event without meetup rows gives an empty list, and so the empty notice and a count of
        // 0.
        var rows = DataManager.Need<EventContentData>().TryGetMeetupDatas(eventContentId, out var all) ? all : [];
        // Drops rows whose scenario group is already in the history, then those for which Create
        // gave null, such as students the player doesn't own.
        var entries = rows.Where(row => !ZorvAccount.Instance.ScenarioHistory.AnyEventMeetupGroupHistoryDB(eventContentId, row.ConditionScenarioGroupId))
            .Select(EventMeetupCharacter.Create).OfType<EventMeetupCharacter>().ToList();
        // Sorts the list in place, so it must come before the items are added.
        CharacterSortingService.Sort(rule, order, entries);
        AddItems(entries);
        // Few of them stand in the middle.
        scrollView.ContentPivot = new(entries.Count * ItemSize < scrollView.Panel.Width ? 0.5f : 0, 1);
        ResetScroll();
        // Now without the rows that stay empty.
        scrollView.ResetPosition();
        emptyRoot.SetActive(entries.Count == 0);
        studentCount.Text = entries.Count.ToString(CultureInfo.InvariantCulture);
    }
}

public sealed class UIEventMeetupListSortingPopup : Behaviour
{
    [Bind] public ClipPlayer openPopupAnimation = null!;
    [Bind] public MessangerStudentSortingTab sortingTab = null!;
    [Bind] public ZorvButton closeButton = null!, confirmButton = null!;

    public event Action<SortingRule>? Confirmed;

    protected override void OnCreate()
    {
        closeButton.onClick.Add(Close);
        // The rule is reported before closing, so the list is already sorted anew while the popup
        // fades. The close button leaves the rule unchanged.
        confirmButton.onClick.Add(() =>
        {
            Confirmed?.Invoke(sortingTab.Current);
            Close();
        });
    }

    public void Show(SortingRule rule)
    {
        SceneObject.SetActive(true);
        // Marks the rule in use, so confirming without a change keeps it.
        sortingTab.SetTab(rule);
        UIManager.Instance.StartRoutine(Utility.Play(openPopupAnimation, openPopupAnimation.Clips[0].Name, false, null));
    }

    /// <summary>
    /// Plays the opening clip backwards; the object is switched off by Hide only when that has
    /// ended.
    /// </summary>
    public void Close() =>
        UIManager.Instance.StartRoutine(Utility.ReverseNonTimeScale(openPopupAnimation, openPopupAnimation.Clips[0], Hide));

    public void Hide()
    {
        // Hide can be called late, at the end of the animation, when the popup may already be
        // destroyed.
        if (this != null)
            SceneObject.SetActive(false);
    }
}

public sealed class UIEventMeetupUnit : ScrollViewElement<EventMeetupCharacter>
{
    [Bind] public ZorvButton meetupButton = null!;
    [Bind] public Picture thumbnailTexture = null!;
    [Bind] public Label nameLabel = null!, favorRankLabel = null!;
    [Bind] public SceneObject favorRoot = null!, lockRoot = null!;

    /// <summary>
    /// Null until the first SetData; the list's click handler expects it to be set.
    /// </summary>
    public EventMeetupCharacter? Entry { get; private set; }

    public override void SetData(EventMeetupCharacter entry)
    {
        Entry = entry;
        UIService.SetCharacterCollectionTexture(thumbnailTexture, entry.CharacterExcel.CollectionTexturePath);
        nameLabel.Text = entry.Name;
        favorRoot.SetActive(entry.CharacterExcel.IsPlayableCharacter);
        favorRankLabel.Text = entry.FavorRank.ToString(CultureInfo.InvariantCulture);
        // Locked if the row names stages and none of them is in the player's stage history; one is
        // enough to unlock. A row without stages is open from the start. The state is read when
        // the unit is drawn.
        lockRoot.SetActive(entry.IsLocked);
    }
}
