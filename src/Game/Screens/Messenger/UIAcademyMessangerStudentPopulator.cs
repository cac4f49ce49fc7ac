/*
 * Shows the students beside a messenger conversation as a list of pooled rows, sorted by a saved
 * choice. Setting DisplayType starts it: SetItems filters and sorts the owned students, finds
 * where the birthday parts begin and lays out the rows, which read the list and those indices back
 * when SetItemData fills them. The popup holds a pending choice until its confirm button calls
 * OnSortChanged, which saves it and builds the list again. A click on a row goes up to the
 * populator, which tells the messenger screen and marks the rows. Message updates redraw active
 * rows in place, without sorting.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The students beside the conversation: all of them, or those that have written.</summary>
public sealed class UIAcademyMessangerStudentPopulator : TallRowPopulator<UIAcademyMessangerStudentPopulatorUnit>
{
    [Bind] public UIAcademyMessangerSortingPopup sortingPopup = null!;
    [Bind] public ZorvButton openSortingButton = null!;
    [Bind] public ZorvButton toggleOrderButton = null!;
    [Bind] public Label currentSortingLabel = null!;
    [Bind] public SceneObject sortAsc = null!;
    [Bind] public SceneObject sortDesc = null!;

    private MessangerDisplayType displayType;
    /// <summary>
    /// SetItems replaces this list as a whole, and rows are bound to it by position, so a change to
    /// it must be followed by a new layout.
    /// </summary>
    private List<CharacterObject> sortedList = [];

    /// <summary>0 for none.</summary>
    public long SelectedCharacter { get; set; }

    public UIAcademyMessanger MessangerUI { get; set; } = null!;

    public IReadOnlyList<CharacterObject> SortedList => sortedList;

    // Where the parts of the list begin; -1 for a part that is empty.

    public int FirstBirthDayIndex { get; private set; } = -1;

    public int FirstBirthDayIsCommingIndex { get; private set; } = -1;

    public int FirstNeitherBirthDayNorCommingIndex { get; private set; } = -1;

    /// <summary>Builds the list anew.</summary>
    public MessangerDisplayType DisplayType
    {
        get => displayType;
        // The field is set before SetItems, which reads it through IsChat to pick filter and
        // sorting. Setting the same value again still rebuilds the list, and the popup goes at
        // once, without its closing clip.
        set
        {
            displayType = value;
            SetItems();
            sortingPopup.Hide();
        }
    }

    /// <summary>
    /// Whoever changes the returned object must hand it to Save, as OnSortChanged and
    /// OnClickToggleOrder do.
    /// </summary>
    private static AcademyMessangerSortingSaveData Choice => ClientSaveDataRepository.Instance.Get<AcademyMessangerSortingSaveData>();

    private static ChirrupInfoComponent Messages => ZorvAccount.Instance.ChirrupInfo;

    private bool IsChat => displayType == MessangerDisplayType.Chat;

    /// <summary>
    /// The two displays keep separate orders, so turning one round leaves the other as it was.
    /// </summary>
    private SortingOrder Order => IsChat ? Choice.ChatSortingOrder : Choice.StudentSortingOrder;

    /// <summary>
    /// This is the height without a caption; GetHeight of the row adds the header where one is
    /// shown.
    /// </summary>
    protected override float CellHeight => itemTemplate.body.Height;

    protected override void OnCreate()
    {
        base.OnCreate();
        // The choices are read at the click, not here, so the popup opens on what was last saved.
        openSortingButton.onClick.Add(() => sortingPopup.Show(displayType, Choice.StudentSortingRule, Choice.ChatSortingRule));
        toggleOrderButton.onClick.Add(OnClickToggleOrder);
        // Reading messages changes the unread counts, so the rows are redrawn; the list keeps its
        // order until the next SetItems.
        this.Hear<ChirrupReadSyncMessage>(_ => RefreshElements());
    }

    private void SetItems()
    {
        // Outside the chat display the first half of the test is true and lets each student
        // through; in it, HaveMessage decides.
        sortedList = [.. ZorvAccount.Instance.CharacterInventory.All.Where(student => !IsChat || Messages.HaveMessage(student.ServerId))];
        if (IsChat)
            CharacterSortingService.Sort(Choice.ChatSortingRule, Choice.ChatSortingOrder, ref sortedList);
        else
            CharacterSortingService.Sort(Choice.StudentSortingRule, Choice.StudentSortingOrder, ref sortedList, ContentLockType.Chirrup);
        // The three indices must be known before LayOut, because rows compare their own index with
        // them to choose a caption. With two birthdays today, three coming and the rest after
        // them, they are 0, 2 and 5. FindIndex gives -1 when nobody matches, which equals no row's
        // index.
        FirstBirthDayIndex = sortedList.FindIndex(static student => student.BirthDayIsToday);
        FirstBirthDayIsCommingIndex = sortedList.FindIndex(static student => student.BirthDayIsComming);
        FirstNeitherBirthDayNorCommingIndex = sortedList.FindIndex(static student => !student.BirthDayIsTodayOrCommig);
        SetSortUI();
        LayOut(sortedList.Count, 0);
        scrollView.ResetPosition();
        // While the list is hidden the reset above may not hold, so it is repeated once the list
        // is shown. The routine runs on UIManager because this object may itself be inactive.
        if (!scrollView.SceneObject.ActiveInHierarchy)
            UIManager.Instance.StartRoutine(CoResetWhenShown());
    }

    private IEnumerator CoResetWhenShown()
    {
        // The scroll view can be destroyed while the routine waits, so it is tested in each round
        // and once more before use.
        while (scrollView != null && !scrollView.SceneObject.ActiveInHierarchy)
            yield return null;
        if (scrollView != null)
            scrollView.ResetPosition();
    }

    private void SetSortUI()
    {
        // The student rule's name becomes part of the text key, so renaming a member of that enum
        // needs a new key as well. The chat rules have keys of their own, with the name as
        // fallback.
        currentSortingLabel.Text = !IsChat ? ScreenLooks.Localize($"UI_Sort_{Choice.StudentSortingRule}") : Choice.ChatSortingRule switch
        {
            ChatSortingRule.Unread => ScreenLooks.Localize("UIChirrup_Sort_Message_Unread"),
            ChatSortingRule.DateTime => ScreenLooks.Localize("UIChirrup_Sort_Message_New"),
            _ => ScreenLooks.Localize("UI_Sort_Name"),
        };
        sortAsc.SetActive(Order == SortingOrder.Ascending);
        sortDesc.SetActive(Order == SortingOrder.Descending);
    }

    /// <summary>A new key begins in its usual order.</summary>
    public void OnSortChanged()
    {
        // One object takes both changes and is then saved, so rule and order are stored together.
        var choice = Choice;
        if (IsChat)
        {
            choice.ChatSortingRule = sortingPopup.CurrentChatSortingRule;
            // The rule is set first, since the default order is derived from it.
            choice.ChatSortingOrder = CharacterSortingService.GetDefaultMessageSortingOrder(choice.ChatSortingRule, false);
        }
        else
        {
            choice.StudentSortingRule = sortingPopup.CurrentSortingRule;
            choice.StudentSortingOrder = CharacterSortingService.GetDefaultSortingOrder(choice.StudentSortingRule, false);
        }
        ClientSaveDataRepository.Instance.Save(choice);
        SetItems();
    }

    private void OnClickToggleOrder()
    {
        var choice = Choice;
        if (IsChat)
            choice.ChatSortingOrder = SortingService.Opposite(choice.ChatSortingOrder);
        else
            choice.StudentSortingOrder = SortingService.Opposite(choice.StudentSortingOrder);
        ClientSaveDataRepository.Instance.Save(choice);
        SetItems();
    }

    /// <summary>
    /// The base call comes first, because SetData chooses the caption by the row's ItemDataIndex.
    /// </summary>
    public override void SetItemData(UIAcademyMessangerStudentPopulatorUnit item, int dataIndex)
    {
        base.SetItemData(item, dataIndex);
        item.SetData(sortedList[dataIndex]);
    }

    public void OnSelectCharacter(long serverId)
    {
        // The choice is stored as well as sent to the rows, since a row filled later by scrolling
        // takes its mark from here. Each row compares the id with its own, which also clears the
        // mark on the former student.
        SelectedCharacter = serverId;
        MessangerUI.OnSelectCharacter(serverId);
        itemPool.ForEach(row => row.SetSelected(serverId));
    }

    public void RefreshElements()
    {
        // Inactive rows in the pool are passed over; they get fresh data when SetItemData uses
        // them again.
        foreach (var row in itemPool)
            if (row.SceneObject.ActiveSelf)
                row.RefreshUI();
    }

    public void OnFeedbackMessageUpdated(long serverId, AcademyMessageData message)
    {
        // Just the summary line changes here; the unread count and the row's place in the list
        // stay as they are.
        foreach (var row in itemPool)
            if (row.SceneObject.ActiveSelf && row.ServerId == serverId)
                row.SetMessageLabel(message);
    }
}

/// <summary>One student, with a caption above the first of each part.</summary>
public sealed class UIAcademyMessangerStudentPopulatorUnit : TallRow
{
    [Bind] public Picture thumbnail = null!;
    [Bind] public Label studentNameLabel = null!;
    [Bind] public Label messageLabel = null!;
    [Bind] public SceneObject selected = null!;
    [Bind] public SceneObject favorRankRoot = null!;
    [Bind] public Label favorRankLabel = null!;
    [Bind] public SceneObject notiRoot = null!;
    [Bind] public Label notiLabel = null!;
    [Bind] public Widget header = null!;
    [Bind] public Label headerLabel = null!;
    [Bind] public Widget body = null!;
    [Bind] public ZorvButton eventTrigger = null!;
    [Bind] public SceneObject birthDayObject = null!;
    [Bind] public SceneObject d_Day_Object = null!;
    [Bind] public Label d_Day_label = null!;
    [Bind] public SceneObject favorite = null!;

    private UIAcademyMessangerStudentPopulator populator = null!;

    public long ServerId { get; private set; }

    public bool IsHeaderActive => header.SceneObject.ActiveSelf;

    /// <summary>
    /// The result depends on whether the header is active, so it is right only after
    /// SetHeaderAndBody has run for the present student. A body of 100 with a header of 30 gives
    /// 130, and without it 100.
    /// </summary>
    public override float GetHeight() => body.Height + (IsHeaderActive ? header.Height : 0);

    protected override void OnCreate()
    {
        populator = GetComponentInParent<UIAcademyMessangerStudentPopulator>()!;
        // The id is read at the click, so a reused row reports the student it shows at that
        // moment.
        eventTrigger.onClick.Add(() => populator.OnSelectCharacter(ServerId));
    }

    public void RefreshUI()
    {
        // The student is looked up afresh by id; if the inventory has none, the row keeps what it
        // shows.
        if (ZorvAccount.Instance.CharacterInventory.Find(ServerId) is CharacterObject student)
            SetData(student);
    }

    public void SetSelected(long selectedServerId) => selected.SetActive(selectedServerId == ServerId);

    public void SetData(CharacterObject student)
    {
        // The id is set first, because SetSelected and the message lookups below depend on it.
        ServerId = student.ServerId;
        UIService.SetCharacterCollectionTexture(thumbnail, student.CollectionTexturePath);
        studentNameLabel.Text = student.Name;
        SetSelected(populator.SelectedCharacter);
        favorite.SetActive(student.IsFavorite);
        var isChat = populator.DisplayType == MessangerDisplayType.Chat;
        favorRankRoot.SetActive(!isChat);
        favorRankLabel.Text = $"{student.FavorRank}";
        // Outside the chat display the count is forced to 0, which hides the badge.
        var unread = isChat ? ZorvAccount.Instance.ChirrupInfo.GetUnreadMessageCount(ServerId) : 0;
        notiRoot.SetActive(unread > 0);
        notiLabel.Text = $"{unread}";
        if (isChat)
            SetMessageLabel(ZorvAccount.Instance.ChirrupInfo.GetOutlineMessage(ServerId));
        else
            messageLabel.Text = student.StatusText;
        SetHeaderAndBody(student, !isChat);
    }

    /// <summary>
    /// A null message has a null type and falls to the last arm, so the label is emptied rather
    /// than left with the text of the row's former student.
    /// </summary>
    public void SetMessageLabel(AcademyMessageData? message) => messageLabel.Text = message?.MessageType switch
    {
        AcademyMessageTypes.Image => ScreenLooks.Localize("Messanger_Summary_Image"),
        AcademyMessageTypes.Text => LocalizeService.Replace(LocalizeInBuildData.GetMessageText(GameSetting.Language, message)) ?? "",
        _ => "",
    };

    private void SetHeaderAndBody(CharacterObject student, bool hasParts)
    {
        // The indices are found in both displays, but captions belong to the student display
        // alone, hence the test of hasParts first.
        var caption = !hasParts ? null
            : ItemDataIndex == populator.FirstBirthDayIndex ? "UI_Chirrup_BirthDay_Student"
            : ItemDataIndex == populator.FirstBirthDayIsCommingIndex ? "UI_Chirrup_BirthDay_NearStudent"
            : ItemDataIndex == populator.FirstNeitherBirthDayNorCommingIndex ? "UI_Chirrup_BirthDay_NormalStudent" : null;
        header.SceneObject.SetActive(caption != null);
        if (caption != null)
            headerLabel.Text = ScreenLooks.Localize(caption);
        birthDayObject.SetActive(hasParts && student.BirthDayIsToday);
        d_Day_Object.SetActive(hasParts && student.BirthDayIsComming);
        d_Day_label.Text = ScreenLooks.Localize("UI_Chirrup_BirthDay_NearStudent_Dday", student.BirthDayCountdown);
        // The body moves down to make room for the caption. It is set back to 0 otherwise, since a
        // reused row may have had one.
        body.Transform.LocalPosition = body.Transform.LocalPosition with { Y = caption != null ? -header.Height : 0 };
    }
}

/// <summary>Asks by what the list is sorted.</summary>
public sealed class UIAcademyMessangerSortingPopup : Behaviour
{
    [Bind] public ClipPlayer openAni = null!;
    [Bind] public ZorvButton closeSort = null!;
    [Bind] public ZorvButton confirmSort = null!;
    [Bind] public MessangerStudentSortingTab studentTab = null!;
    [Bind] public MessangerChatSortingTab chatTab = null!;

    private UIAcademyMessangerStudentPopulator studentPopulator = null!;

    public SortingRule CurrentSortingRule => studentTab.Current;

    public ChatSortingRule CurrentChatSortingRule => chatTab.Current;

    protected override void OnCreate()
    {
        studentPopulator = GetComponentInParent<UIAcademyMessangerStudentPopulator>()!;
        closeSort.onClick.Add(OnClickClose);
        // OnSortChanged reads the chosen rule from the tabs of this popup, so it runs before the
        // popup closes.
        confirmSort.onClick.Add(() =>
        {
            studentPopulator.OnSortChanged();
            OnClickClose();
        });
    }

    public void Show(MessangerDisplayType displayType, SortingRule sortingRule, ChatSortingRule chatSortingRule)
    {
        // The object is activated before its opening clip is started. The tab that fits the
        // display is shown and set to the saved rule, which drops a choice left unconfirmed there.
        SceneObject.SetActive(true);
        var isChat = displayType == MessangerDisplayType.Chat;
        studentTab.SceneObject.SetActive(!isChat);
        chatTab.SceneObject.SetActive(isChat);
        if (isChat)
            chatTab.SetTab(chatSortingRule);
        else
            studentTab.SetTab(sortingRule);
        UIManager.Instance.StartRoutine(Utility.Play(openAni, openAni.Clips[0].Name, false, null));
    }

    /// <summary>
    /// Hide is handed over as a callback instead of being called here, since hiding at once would
    /// cut off the closing clip.
    /// </summary>
    public void OnClickClose() => UIManager.Instance.StartRoutine(Utility.ReverseNonTimeScale(openAni, openAni.Clips[0], Hide));

    public void Hide()
    {
        // The callback comes from a routine on UIManager, which can outlive this popup.
        if (this != null)
            SceneObject.SetActive(false);
    }
}
