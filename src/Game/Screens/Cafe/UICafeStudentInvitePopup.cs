/*
 * Lists the player's students who aren't in the cafe and lets one of them be invited. A click on a
 * unit opens a confirmation, or UICafeStudentChangePopup when a visitor shares the student's
 * personality; both lead to OnSelectStudent of the open invite popup. From there CoInvite tells
 * the cafe that a summon starts, sends the request and closes the popup, and OnClosed tells the
 * cafe that it is finished. The sorting rule and order live in the client's saved data, from which
 * SetItems rebuilds the list after each change.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Invites a student into the cafe, beside the guests that came by themselves.</summary>
public sealed class UICafeStudentInvitePopup : UIBase
{
    [Bind] public UICafeStudentInviteList studentList = null!;
    [Bind] public Label studentCount = null!;
    [Bind] public Label currentSortingLabel = null!;
    [Bind] public ZorvButton openSortingButton = null!;
    [Bind] public ZorvButton toggleOrderButton = null!;
    [Bind] public SceneObject sortAsc = null!;
    [Bind] public SceneObject sortDesc = null!;
    [Bind] public SceneObject noStudent = null!;
    [Bind] public SceneObject sortingPopup = null!;
    [Bind] public SortingRuleTabController studentTab = null!;
    [Bind] public ZorvButton closeSort = null!;
    [Bind] public ZorvButton confirmSort = null!;
    [Bind] public SceneObject invited = null!;
    [Bind] public Picture characterThumb = null!;
    [Bind(Optional = true)] public ClipPlayer inviteAnimation = null!;

    /// <summary>
    /// True from the start of CoInvite until OnClosed, so the cafe is told of a finish only after a
    /// start.
    /// </summary>
    private bool isSummoned;
    /// <summary>
    /// Unique id of the invited student, or 0 as long as the request has no answer; OnClosed hands
    /// it to the cafe either way.
    /// </summary>
    private long guest;

    private static CafeStudentInviteSortingSaveData Sorting => ClientSaveDataRepository.Instance.Get<CafeStudentInviteSortingSaveData>();

    /// <summary>
    /// Null while the cafe screen isn't open; the calls made through it are then skipped.
    /// </summary>
    private static UICafe? Cafe => UIManager.Instance.GetOpened<UICafe>();

    protected override void OnCreate()
    {
        base.OnCreate();
        openSortingButton.onClick.Add(() =>
        {
            sortingPopup.SetActive(true);
            // The tab starts from the saved rule at each opening, so a choice that was closed
            // without confirming is forgotten.
            studentTab.SetTab(Sorting.StudentSortingRule);
        });
        closeSort.onClick.Add(() => sortingPopup.SetActive(false));
        confirmSort.onClick.Add(() =>
        {
            sortingPopup.SetActive(false);
            // Confirming sets the order to the rule's default, even when the same rule is chosen
            // again; a flipped order comes from the toggle button.
            Sort(studentTab.Current, CharacterSortingService.GetDefaultSortingOrder(studentTab.Current, false));
        });
        toggleOrderButton.onClick.Add(() => Sort(Sorting.StudentSortingRule,
            Sorting.StudentSortingOrder == SortingOrder.Ascending ? SortingOrder.Descending : SortingOrder.Ascending));
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // State and panels are set back before the list is filled, so a popup that is loaded again
        // doesn't begin with the panel of an earlier invitation.
        isSummoned = false;
        sortingPopup.SetActive(false);
        invited.SetActive(false);
        SetItems();
    }

    private void Sort(SortingRule rule, SortingOrder order)
    {
        // Rule and order are both written before SetItems runs, because it takes no arguments and
        // reads them back from the saved data.
        var saved = Sorting;
        saved.StudentSortingRule = rule;
        saved.StudentSortingOrder = order;
        saved.Save();
        SetItems();
    }

    /// <summary>Those that are there already can't be invited.</summary>
    private void SetItems()
    {
        var (rule, order) = (Sorting.StudentSortingRule, Sorting.StudentSortingOrder);
        var cafe = ZorvAccount.Instance.CafeInfo;
        // Visitors are matched by UniqueId, while the invitation itself goes by ServerId. ToList
        // makes a separate list, which Sort takes by ref without touching the inventory.
        var students = ZorvAccount.Instance.CharacterInventory.All.Where(student => cafe.FindVisitor(student.UniqueId) == null).ToList();
        CharacterSortingService.Sort(rule, order, ref students, ContentLockType.Cafe);
        studentList.ClearItems();
        studentList.AddItems(students);
        studentList.ResetScroll();
        studentCount.Text = $"{students.Count}";
        noStudent.SetActive(students.Count == 0);
        // The text key is built from the enum name, so a new sorting rule needs a text of its own
        // under UI_Sort_.
        currentSortingLabel.Text = ScreenLooks.Localize($"UI_Sort_{rule}");
        sortAsc.SetActive(order == SortingOrder.Ascending);
        sortDesc.SetActive(order == SortingOrder.Descending);
    }

    /// <summary>The students leave the room's floor until the guest has her place there.</summary>
    public void OnSelectStudent(long serverId)
    {
        // An id that the inventory doesn't know ends here, before the cafe has been told anything.
        if (ZorvAccount.Instance.CharacterInventory.Find(serverId) is not CharacterObject student)
            return;
        sortingPopup.SetActive(false);
        UIService.SetCharacterCollectionTexture(characterThumb, student.CharacterExcel.CollectionTexturePath);
        StartRoutine(CoInvite(serverId));
    }

    private IEnumerator CoInvite(long serverId)
    {
        // The hold lasts as long as the routine, so it covers the request and the animation and is
        // released when the routine ends.
        using var hold = InputProtecter.Hold(InputLayer.Network);
        // Set before the cafe is told, so that closing the popup at any later moment still brings
        // the matching finish.
        isSummoned = true;
        guest = 0;
        Cafe?.OnStartSummonCharacter();
        var summon = NetworkTaskManager.Send(new CafeSummonCharacterNetworkTask { TargetServerId = serverId });
        yield return summon;
        // Without an answer the panel and the animation are skipped and guest stays 0, but the
        // popup closes all the same.
        if (summon.IsAnswered)
        {
            // The request was sent with the server id, whereas the cafe is handed the UniqueId, so
            // the student is looked up for it here.
            guest = ZorvAccount.Instance.CharacterInventory.Find(serverId)?.UniqueId ?? 0;
            invited.SetActive(true);
            if (inviteAnimation.Clip is AnimationClip clip)
                yield return Utility.Play(inviteAnimation, clip.Name, false, null);
        }
        OnBack();
    }

    public override void OnAndroidBackButton()
    {
        // With the sorting panel open the back button closes just that; the next press goes to the
        // popup itself.
        if (sortingPopup.ActiveSelf)
            sortingPopup.SetActive(false);
        else
            base.OnAndroidBackButton();
    }

    /// <summary>Whatever closes it: the students come back.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        if (!isSummoned)
            return;
        // Cleared before the cafe is called, so another close without a new invitation doesn't
        // report a finish twice.
        isSummoned = false;
        Cafe?.OnFinishSummonCharacter(guest);
    }

    public override void Sample() => SampleCafe.Fill();
}

public sealed class UICafeStudentInviteList : ScrollViewController<CharacterObject>;

public sealed class UICafeStudentInviteUnit : ScrollViewElement<CharacterObject>
{
    [Bind] public Picture thumbnail = null!;
    [Bind] public Label studentNameLabel = null!;
    [Bind] public Label favorRankLabel = null!;
    [Bind] public ZorvButton inviteButton = null!;
    [Bind] public SceneObject favorite = null!;

    /// <summary>
    /// Set by SetData before the button can be of use; the click handler reads whichever student
    /// the unit shows at that moment.
    /// </summary>
    private CharacterObject student = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        inviteButton.onClick.Add(OnClickInvite);
    }

    public override void SetData(CharacterObject item)
    {
        student = item;
        UIService.SetCharacterCollectionTexture(thumbnail, item.CharacterExcel.CollectionTexturePath);
        studentNameLabel.Text = item.Name;
        favorRankLabel.Text = $"{item.FavorRank}";
        favorite.SetActive(item.IsFavorite);
    }

    private void OnClickInvite()
    {
        // Copied now because the popups' callbacks run later, when this unit may already show
        // another student.
        var id = student.ServerId;
        // Forms of the same student share a PersonalityId, and one of them in the cafe means a
        // swap instead of a plain invitation.
        if (ZorvAccount.Instance.CafeInfo.AnyVisitorPersonalityId(student.PersonalityId))
            UIManager.Instance.OpenAsync<UICafeStudentChangePopup>(popup => popup.SetData(id));
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(
                ScreenLooks.Localize("Cafe_Summon_Notice", student.Name),
                () => UIManager.Instance.GetOpened<UICafeStudentInvitePopup>()?.OnSelectStudent(id), null));
    }
}

/// <summary>Another form of the same student is there: she makes room.</summary>
public sealed class UICafeStudentChangePopup : UIBase
{
    [Bind] public Picture fromThumbnail = null!;
    [Bind] public Picture toThumbnail = null!;
    [Bind] public Label fromStudentNameLabel = null!;
    [Bind] public Label toStudentNameLabel = null!;
    [Bind] public ZorvButton cancelButton = null!;
    [Bind] public ZorvButton inviteButton = null!;

    private long targetServerId;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelButton.onClick.Add(OnBack);
        inviteButton.onClick.Add(() =>
        {
            // This popup closes first and then passes the id on; if the invite popup isn't open
            // any more, no invitation follows.
            OnBack();
            UIManager.Instance.GetOpened<UICafeStudentInvitePopup>()?.OnSelectStudent(targetServerId);
        });
    }

    public void SetData(long targetCharacterServerId)
    {
        targetServerId = targetCharacterServerId;
        // The id is kept even if the student isn't found; OnSelectStudent makes the same lookup
        // and stops there too.
        if (ZorvAccount.Instance.CharacterInventory.Find(targetCharacterServerId) is not CharacterObject guest)
            return;
        // The first visitor with the guest's personality is shown as the one who leaves. Visitors
        // without a row in the character table are passed over.
        foreach (var visitor in ZorvAccount.Instance.CafeInfo.GetVisitedCharacters())
            if (DataManager.Need<CharacterData>().TryGetCharacterData(visitor.UniqueId, out var row)
                && row.PersonalityId == guest.PersonalityId)
            {
                Show(fromThumbnail, fromStudentNameLabel, row);
                break;
            }
        Show(toThumbnail, toStudentNameLabel, guest.CharacterExcel);
    }

    private static void Show(Picture picture, Label name, CharacterExcel row)
    {
        UIService.SetCharacterCollectionTexture(picture, row.CollectionTexturePath);
        name.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, row.Id);
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        // An own student of the same kind as the first visitor is chosen, so the two sides share a
        // personality and both can be filled.
        var visitor = ZorvAccount.Instance.CafeInfo.GetVisitedCharacters()[0].UniqueId;
        SetData(ZorvAccount.Instance.CharacterInventory.All.First(student => student.UniqueId == visitor).ServerId);
    }
}
