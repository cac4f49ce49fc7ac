/*
 * Runs the messenger: one list of students serves a tab of profiles and a tab of conversations. A
 * change of tab clears the selection and hides the details; OnSelectCharacter then stores the
 * student in CurrentServerId and fills the profile or shows the messages, asking the server first
 * if they need a sync. Answers that come late are checked against CurrentServerId, which is why
 * tab changes and closing set it to 0. A memory won in a meeting is just noted while the messenger
 * is open and changes the lobby on closing.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// Decides what choosing a student does: Student fills the profile, Chat opens the conversation.
/// </summary>
public enum MessangerDisplayType
{
    Student = 0,
    Chat = 1,
}

public sealed class MessangerDisplayTypeTabController : TabController<MessangerDisplayType>;

/// <summary>What the students write, and their profiles.</summary>
public sealed class UIAcademyMessanger : UIBase
{
    [Bind] public MessangerDisplayTypeTabController tab = null!;
    [Bind] public UIAcademyMessangerStudentPopulator studentPopulator = null!;
    [Bind] public SceneObject noStudentLabel = null!;
    [Bind] public UIAcademyMessangerStudentInfo studentInfo = null!;
    [Bind] public SceneObject noMessageFromCharacterLabel = null!;
    [Bind] public UIAcademyMessangerMessageList messageList = null!;
    [Bind] public Label studentCount = null!;
    [Bind] public Label unreadMessageCount_TabContents = null!;
    [Bind] public SceneObject unreadMessageCount_Tab = null!;
    [Bind] public Label unreadMessageCount_TabLabel = null!;
    [Bind] public Label characterName = null!;
    [Bind] public SceneObject noMessageFromAnyCharacter = null!;
    [Bind] public UIAcademyMessangerFavorScheduleInfo scheduleInfo = null!;
    [Bind] public UIAcademyMessangerFavorRankStatList statList = null!;

    /// <summary>A meeting has given a memory of the student that stands in the lobby.</summary>
    private bool isMemorialInReward;

    /// <summary>0 for none.</summary>
    public long CurrentServerId { get; private set; }

    public MessangerDisplayType Type => tab.Current;

    private static ChirrupInfoComponent Messages => ZorvAccount.Instance.ChirrupInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        tab.Initialize();
        // Subscribed after Initialize, so a change raised in there wouldn't reach OnTabChanged;
        // the first state comes from SetupScrollView on opening.
        tab.OnChanged += OnTabChanged;
        studentPopulator.MessangerUI = this;
        messageList.StudentPopulator = studentPopulator;
        // Keeps the counts current when something is read, without touching the list or the
        // selection.
        this.Hear<ChirrupReadSyncMessage>(_ => SetUnreadMessageCount());
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Runs on coming back too, as isBack isn't looked at here: the messenger starts on the
        // student tab again.
        SetupScrollView();
        studentCount.Text = $"({ZorvAccount.Instance.CharacterInventory.Count})";
        SetUnreadMessageCount();
    }

    public void SetupScrollView() => tab.SetTab(MessangerDisplayType.Student);

    private void SetUnreadMessageCount()
    {
        // A total of 3 gives "3" on the tab and "(3)" in its contents. At 0 the mark on the tab
        // disappears, but the contents say "(0)".
        var total = Messages.TotalOutlineCount;
        unreadMessageCount_Tab.SetActive(total > 0);
        unreadMessageCount_TabLabel.Text = total.ToString(CultureInfo.InvariantCulture);
        unreadMessageCount_TabContents.Text = $"({total})";
    }

    private void OnTabChanged(bool on, MessangerDisplayType type)
    {
        // The tab that is turned off is reported as well; acting on it would set up the screen for
        // the type being left.
        if (!on)
            return;
        // OnSelectCharacter ignores an id that is already current, so without this the same
        // student couldn't be opened again on the other tab.
        CurrentServerId = 0;
        studentPopulator.SelectedCharacter = 0;
        studentPopulator.DisplayType = type;
        noStudentLabel.SetActive(true);
        noMessageFromCharacterLabel.SetActive(false);
        characterName.Text = "";
        studentInfo.SceneObject.SetActive(false);
        messageList.SceneObject.SetActive(false);
        scheduleInfo.SceneObject.SetActive(false);
        statList.SceneObject.SetActive(false);
        // True on the chat tab alone. Its label then replaces noStudentLabel, which was switched
        // on above.
        var isSilent = type == MessangerDisplayType.Chat && Messages.NoMessageFromAnyCharacter();
        noMessageFromAnyCharacter.SetActive(isSilent);
        if (isSilent)
            noStudentLabel.SetActive(false);
    }

    public void OnSelectCharacter(long serverId)
    {
        // A student already chosen, or an id that isn't in the inventory, leaves the selection as
        // it is.
        if (serverId == CurrentServerId || ZorvAccount.Instance.CharacterInventory.Find(serverId) is not CharacterObject student)
            return;
        // Set before the request below is sent, because the answer is compared with it.
        CurrentServerId = serverId;
        scheduleInfo.SceneObject.SetActive(false);
        noStudentLabel.SetActive(false);
        statList.SceneObject.SetActive(false);
        // A profile is filled from the student in the inventory, so no request is sent from here.
        if (Type == MessangerDisplayType.Student)
        {
            studentInfo.SetData(student);
            statList.SelectedCharacter = student;
            return;
        }
        characterName.Text = student.Name;
        if (!Messages.NeedToSync(serverId))
        {
            RefreshMessageList();
            return;
        }
        // Hides the previous student's conversation, which would otherwise stand under the new
        // name until the answer arrives.
        noMessageFromCharacterLabel.SetActive(false);
        messageList.SceneObject.SetActive(false);
        // If student 7 is chosen and then 9, the answer for 7 finds 9 in CurrentServerId and draws
        // nothing. After a change of tab it finds 0, or another type.
        NetworkTaskManager.Send(new ChirrupMessageListNetworkTask { ServerId = serverId }, _ =>
        {
            // Another one may have been chosen meanwhile.
            if (this != null && CurrentServerId == serverId && Type == MessangerDisplayType.Chat)
                RefreshMessageList();
        });
    }

    public void RefreshMessageList()
    {
        SetUnreadMessageCount();
        studentPopulator.RefreshElements();
        var has = Messages.HaveMessage(CurrentServerId);
        // Given before the list is refreshed or switched on, so that either way it already knows
        // whose messages to show.
        messageList.ServerId = CurrentServerId;
        // A list in view is refreshed in place; a hidden one is switched on if there are messages.
        if (messageList.SceneObject.ActiveInHierarchy)
            messageList.Refresh();
        else
            messageList.SceneObject.SetActive(has);
        noMessageFromCharacterLabel.SetActive(!has);
    }

    /// <summary>More has arrived in the open conversation.</summary>
    public void UpdateMessageList()
    {
        SetUnreadMessageCount();
        scheduleInfo.SceneObject.SetActive(false);
        // Less than RefreshMessageList does: the student stays the same, so neither the list of
        // students nor ServerId is touched.
        messageList.UpdateTotalCount();
    }

    public void HideFavorScheduleButton(long favorScheduleId) => messageList.HideFavorScheduleButton(favorScheduleId);

    public void ShowFavorScheduleInfo(long favorScheduleId) => scheduleInfo.Show(favorScheduleId);

    /// <summary>
    /// Just remembered here; the lobby is changed in OnClosed.
    /// </summary>
    public void SetIsMemorialInReward(bool value) => isMemorialInReward = value;

    public override void OnClosed()
    {
        // An answer that arrives after closing no longer matches its student and is dropped.
        CurrentServerId = 0;
        messageList.ServerId = 0;
        Messages.RefreshReserved();
        if (isMemorialInReward)
        {
            // Cleared so that the next closing doesn't change the lobby again. If there is no
            // lobby screen, the change is passed over.
            isMemorialInReward = false;
            UIManager.Instance.Get<UILobby>()?.ChangeLobbySpine(UILobbyService.DefaultLobbySpineLoadInfo(), false);
        }
        base.OnClosed();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        var students = ZorvAccount.Instance.CharacterInventory.All;
        // Gives each student one message group, numbered from the id: 10001 becomes 1000101.
        Messages.SyncChirrupOutlines(students.ToDictionary(static student => student.UniqueId,
            static student => new List<long> { student.UniqueId * 100 + 1 }), null);
    }

    /// <summary>A conversation some way on: she waits for the second answer.</summary>
    public override void SampleOpened()
    {
        var student = ZorvAccount.Instance.CharacterInventory.All.First();
        // For id 10001, first is 1000100 and read 1000107. The answer already given is then
        // message 100010201 of group 1000102.
        var (first, read) = (student.UniqueId * 100, student.UniqueId * 100 + 7);
        Messages.SyncChirrupChoices(student.ServerId, new() { CharacterDBId = student.ServerId, LatestMessageGroupId = read },
            [new() { CharacterDBId = student.ServerId, MessageGroupId = first + 2, ChosenMessageId = (first + 2) * 100 + 1 }], false);
        // The tab goes first: changing it clears the selection, so a student chosen earlier would
        // be lost.
        tab.SetTab(MessangerDisplayType.Chat);
        studentPopulator.OnSelectCharacter(student.ServerId);
    }
}
