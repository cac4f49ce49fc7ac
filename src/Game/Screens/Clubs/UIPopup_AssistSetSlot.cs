/*
 * Lets the player choose which student to lend in one slot, or empty the slot. Initialize must run
 * first: it sets the slot and the callbacks, leaves out students lent elsewhere, selects the
 * present one and hands the rest to the sorter. The sorter calls OnSort, which builds the rows for
 * a large and a small list. The choice lives both in selectedCharacter and in the marks on the
 * rows, so a click updates both. OK sends the choice, and the response reloads the caller's list,
 * closes this popup and may show a reward.
 */
namespace Zorv.Screens;

/// <summary>Chooses the student for one slot among those that aren't lent yet.</summary>
public sealed class UIPopup_AssistSetSlot : UIBase
{
    private const int ColumnCount = 6;

    [Bind] public UIAssistScrollViewController scrollView = null!, scrollViewSmall = null!;
    [Bind] public ZorvToggle scrollViewToggle = null!;
    [Bind] public UICharacterSort uiCharacterSort = null!;
    [Bind] public SceneObject characterInfoEmpty = null!;
    [Bind] public UICharacterInfo characterInfo = null!;
    [Bind] public ZorvButton characterDetailButton = null!, okButton = null!, cancelButton = null!;

    /// <summary>
    /// Ids in the order shown, refreshed by each sort and passed on when a student's details open.
    /// </summary>
    private List<long> collection = [];
    private CharacterObject? selectedCharacter;
    private Action? onRequestMyAssistList;
    private Action<ClanAssistRewardInfo>? onAssistRewardPopup;
    private int slotNumber;
    private EchelonType echelonType;

    /// <summary>Both lists hold the same rows; one is shown.</summary>
    public UIAssistScrollViewController CurrentScrollView { get; private set; } = null!;

    /// <summary>Shared with the list in which a team is edited.</summary>
    private static FormationCharEditSettingsSaveData ListSettings => UILobbyService.Record<FormationCharEditSettingsSaveData>();

    /// <summary>
    /// Searched anew on each read by the current kind and number, so both must be set before it is
    /// used. Null when the slot has no record.
    /// </summary>
    private ClanAssistSlotDB? Slot => ClanPopups.Clan.MyClanAssistSlotDBs.Find(IsThis);

    private bool IsThis(ClanAssistSlotDB slot) => slot.EchelonType == echelonType && slot.SlotNumber == slotNumber;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOk);
        cancelButton.onClick.Add(OnBack);
        characterDetailButton.onClick.Add(() => OpenCharacterDetail(selectedCharacter));
        foreach (var list in new[] { scrollView, scrollViewSmall })
            list.Initialize(OnClickCharacterSlot, slot => OpenCharacterDetail(slot.slotInfo?.Character));
        // Set before the toggle is listened to, because its handler reads the current list first.
        CurrentScrollView = scrollView;
        scrollViewToggle.OnChanged += OnChangeScrollViewSizeToggle;
        this.Hear<ClanSetAssistResponseMessage>(HandleSet);
    }

    public void Initialize(int slotNumber, EchelonType type, Action onRequestMyAssistList, Action<ClanAssistRewardInfo> onAssistRewardPopup)
    {
        this.slotNumber = slotNumber;
        echelonType = type;
        this.onRequestMyAssistList = onRequestMyAssistList;
        this.onAssistRewardPopup = onAssistRewardPopup;
        scrollViewToggle.Value = ListSettings.SmallScrollView;
        // This slot is left out, so its present student can still be chosen. Other slots count
        // whatever their kind: a student lent for Raid isn't offered for TimeAttack.
        var lent = ClanPopups.Clan.MyClanAssistSlotDBs.Where(slot => !IsThis(slot)).Select(static slot => slot.CharacterDBId).ToHashSet();
        var candidates = ZorvAccount.Instance.CharacterInventory.All.Where(who => !lent.Contains(who.ServerId)).ToList();
        // Comes before the sorter starts, because the chosen student decides the squad type it
        // opens with, and OnSort needs her for the marks and the first place.
        Select(Slot is ClanAssistSlotDB own ? candidates.Find(who => who.ServerId == own.CharacterDBId) : null);
        uiCharacterSort.Initialize(candidates, CharacterSortingService.CharacterEchelonSortingList, OnSort,
            UILobbyService.Record<ClanAssistSettingSortingSaveData>(), selectedCharacter?.SquadType ?? SquadType.Main, null);
    }

    private void Select(CharacterObject? student)
    {
        selectedCharacter = student;
        characterInfo.SetData(student);
        characterInfo.SceneObject.SetActive(student != null);
        characterInfoEmpty.SetActive(student == null);
        Utility.SetActive(characterDetailButton, student != null);
    }

    /// <summary>
    /// With nobody selected the right side is null, so no student matches.
    /// </summary>
    private bool IsSelected(CharacterObject who) => who.ServerId == selectedCharacter?.ServerId;

    /// <summary>The chosen student stands first.</summary>
    private void OnSort(List<CharacterObject> sorted, SortingRule rule)
    {
        // The ordering is stable, so only the chosen student moves: A, B, C with C chosen becomes
        // C, A, B.
        var ordered = sorted.OrderByDescending(IsSelected).ToList();
        collection = ordered.ConvertAll(static who => who.UniqueId);
        // Cuts the students into rows of six, the last one shorter if need be: 14 students give
        // rows of 6, 6 and 2.
        var rows = ordered.Chunk(ColumnCount).Select(row => new ClanAssistCharEditInfo
        {
            Characters = [.. row.Select(who => new ClanAssistCharacter { Character = who, IsSelect = IsSelected(who) })],
            SortingRule = rule,
        }).ToList();
        foreach (var list in new[] { scrollView, scrollViewSmall })
        {
            list.ClearItems();
            list.AddItems(rows);
        }
        CurrentScrollView.ResetScroll();
    }

    private void OnChangeScrollViewSizeToggle(ZorvToggle toggle, bool isSmall)
    {
        // What was chosen in the other one is marked here, too.
        ClanAssistCharEditInfo[] rows = [.. CurrentScrollView];
        CurrentScrollView.SceneObject.SetActive(false);
        CurrentScrollView = isSmall ? scrollViewSmall : scrollView;
        CurrentScrollView.SceneObject.SetActive(true);
        // The rows were copied into an array beforehand, so clearing loses nothing even if the new
        // list is the one already shown.
        CurrentScrollView.ClearItems();
        CurrentScrollView.AddItems(rows);
        if (SceneObject.ActiveInHierarchy)
            CurrentScrollView.ResetScroll();
        var settings = ListSettings;
        // Saves only on a real change, so applying the stored size in Initialize writes nothing
        // back.
        if (settings.SmallScrollView == isSmall)
            return;
        settings.SmallScrollView = isSmall;
        ClientSaveDataRepository.Instance.Save(settings);
    }

    private void OnClickCharacterSlot(UIAssistSetSlot slot)
    {
        // Read before the reset, which clears the marks. Tapping the chosen student again
        // therefore deselects her, and tapping another moves the mark.
        var isChosen = !slot.IsSelect;
        CurrentScrollView.ResetSelectState();
        slot.SetSelect(isChosen);
        Select(isChosen ? slot.slotInfo?.Character : null);
    }

    private void OpenCharacterDetail(CharacterObject? who)
    {
        if (who == null)
            return;
        // Leaves the lending popups altogether, so a choice not yet confirmed with OK isn't sent.
        UICharacterDetail.Open(who.UniqueId, collection, null);
        UIManager.Instance.Close(this);
        UIManager.Instance.Close<UIPopup_AssistManagement>();
    }

    private void OnClickOk()
    {
        // A chosen student is sent at once. With none chosen, a filled slot is emptied only after
        // the player confirms, and a slot that was empty anyway just goes back without a request.
        if (selectedCharacter is CharacterObject who)
            ReqSetAssist(who.ServerId);
        else if (Slot is { CharacterDBId: > 0 })
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("Alert_Clan_AssistSlotEmpty", () => ReqSetAssist(0), null));
        else
            OnBack();
    }

    /// <summary>
    /// An id of 0 takes the student out of the slot.
    /// </summary>
    private void ReqSetAssist(long characterDBId) => NetworkTaskManager.Send(new ClanSetAssistNetworkTask
    {
        CharacterDBId = characterDBId,
        EchelonType = echelonType,
        SlotNumber = slotNumber,
    });

    private void HandleSet(ClanSetAssistResponseMessage message)
    {
        // The caller's list is asked for again before going back, so it catches up with the
        // change.
        onRequestMyAssistList?.Invoke();
        OnBack();
        // The reward shows only if something was actually paid out and the details came along;
        // otherwise the popup just closes.
        if (message.ParcelResultDB?.DisplaySequence is { Count: > 0 } && message.ClanAssistRewardInfo is ClanAssistRewardInfo info)
            onAssistRewardPopup?.Invoke(info);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        Initialize(0, EchelonType.Raid, static () => { }, static _ => { });
        Select(ZorvAccount.Instance.CharacterInventory.All.First());
    }
}
