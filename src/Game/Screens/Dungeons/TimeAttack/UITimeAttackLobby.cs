/*
 * Runs the time attack lobby, which switches between the row of places and the offers of one
 * place. SelectedType decides which view is shown; Show sets it and Refresh then redraws the slots
 * and both detail parts from the account state and the season table. Loading syncs the state first
 * where needed, and a timer watches the open room so that its end leads to another sync. Child
 * widgets call IsOver before they act and come back through SelectType.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// The season's race against time. First stand the places that take turns, then what the open one offers.
/// What is shown may be over at any moment; every button looks at that first.
/// </summary>
public sealed class UITimeAttackLobby : UIBase
{
    private const string UsualPlace = "UIs/01_Common/19_TimeAttack/TimeAttack_Image_Defense_Place";
    private const string listClip = "UIAni_TimeAttackLobby_UIList", locationClip = "UIAni_TimeAttackLobby_Location";

    [Bind] public SceneObject locationObject = null!, listObject = null!, startBanner = null!;
    [Bind] public UITimeAttack_SeasonSlot[] seasonSlots = [];

    /// <summary>Where one races now, out of focus behind the cards.</summary>
    [Bind] public Picture place = null!;
    [Bind] public ClipPlayer startBannerAnimation = null!;
    [Bind] public ZorvButton deselectSlotButton = null!;
    [Bind] public UITimeAttackLobby_Detail detail = null!;
    [Bind] public UITimeAttackLobby_DetailBottom detailbottom = null!;

    /// <summary>
    /// The one running watch over the open room, kept so that it can be stopped before another
    /// starts.
    /// </summary>
    private Routine? openedRoomTimer;

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork)];

    /// <summary>Whose offers are shown; None while the places are.</summary>
    public TimeAttackDungeonType SelectedType { get; private set; }

    private static TimeAttackDungeonObject State => ZorvAccount.Instance.TimeAttackObject;

    private static TimeAttackDungeonData Table => DataManager.Need<TimeAttackDungeonData>();

    /// <summary>
    /// Follows SelectedType at the moment it is read, so Show has to set the type first.
    /// </summary>
    private string ChangeAniName => SelectedType == TimeAttackDungeonType.None ? locationClip : listClip;

    protected override void OnCreate()
    {
        base.OnCreate();
        deselectSlotButton.onClick.Add(DeselectType);
    }

    public override IEnumerator Co_Loading()
    {
        // The sync comes before the choice of view, because that choice depends on whether the
        // state holds a playable room.
        if (State.NeedSync)
            yield return NetworkTaskManager.Send<TimeAttackDungeonLobbyNetworkTask>();
        startBanner.SetActive(false);
        // A player that has a room open goes on there.
        Show(State.AnyPlayableRoom ? OpenType : TimeAttackDungeonType.None);
        yield return base.Co_Loading();
    }

    /// <summary>Where the season is held.</summary>
    public TimeAttackDungeonType OpenType =>
        Table.GetCurrentSeasonInfo(ServerClock.Now) is TimeAttackDungeonSeasonInfo season
        && Table.TryGetTimeAttackDungeonExcel(season.DungeonId, out var dungeon) ? dungeon.TimeAttackDungeonType
        : TimeAttackDungeonType.None;

    /// <summary>
    /// Switches the view but fills in nothing; Refresh does that. A missing clip leaves the
    /// animation's present one in place.
    /// </summary>
    private void Show(TimeAttackDungeonType type)
    {
        SelectedType = type;
        locationObject.SetActive(type == TimeAttackDungeonType.None);
        listObject.SetActive(type != TimeAttackDungeonType.None);
        ChangeUIAni?.Clip = ChangeUIAni[ChangeAniName]?.Clip ?? ChangeUIAni.Clip;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        Refresh();
        StartOpenedRoomTimer();
        ShowContentScenarioOnOpen("TimeAttack_Enter", null, Begin, Begin);
    }

    /// <summary>
    /// Passed twice to the entry scenario. It checks for a tutorial first, then shows the result of
    /// a previous room if the state still holds one; closing that popup clears it, so it does not
    /// come up again on the next visit.
    /// </summary>
    private static void Begin()
    {
        TaskManager.Instance.GetOrAddTask<TutorialTask>().CallCheckTutorial(nameof(UITimeAttackLobby));
        ShowResult(State.PreviousRoomDB);
    }

    /// <summary>The place that can be entered now.</summary>
    public UITimeAttack_SeasonSlot? OpenSlot => Array.Find(seasonSlots, slot => slot.dungeonType == OpenType);

    public override void Refresh()
    {
        // While the places are shown, the background follows the open one; otherwise it follows
        // the selected one. If no dungeon matches, an empty path goes along with UsualPlace.
        var shown = Table.FindDungeon(SelectedType == TimeAttackDungeonType.None ? OpenType : SelectedType);
        UIService.SetUITexture(place, shown.IsEmpty ? "" : shown.IconPath + "_Place", UsualPlace);
        foreach (var slot in seasonSlots)
            slot.SetData();
        detail.SetData();
        detailbottom.SetData();
    }

    /// <summary>The server has closed something meanwhile, and the player is led back.</summary>
    public static bool IsOver()
    {
        // More than a question: when a sync is due, this also starts it. A caller that gets true
        // has to stop, since the player is already being sent back.
        if (!State.NeedSync)
            return false;
        TimeAttackDungeonObject.SendToLobbyForSync();
        return true;
    }

    // From the places to one's offers and back.

    public void SelectType(TimeAttackDungeonType type) => ChangeTo(type);

    public void DeselectType()
    {
        if (!IsOver())
            ChangeTo(TimeAttackDungeonType.None);
    }

    /// <summary>
    /// Checks nothing about the season itself: DeselectType asks IsOver just before, and a slot
    /// does so before it calls SelectType.
    /// </summary>
    private void ChangeTo(TimeAttackDungeonType type)
    {
        // Tracks left from an earlier switch are dropped, so quick touches do not pile up.
        Sequencer.Clear();
        Sequencer.AddTrack(() =>
        {
            Show(type);
            Refresh();
        });
        // The clip name is read when this track runs, after the first track has changed
        // SelectedType. Read any earlier, it would name the clip of the view being left.
        Sequencer.AddTrack(() => ChangeUIAni == null ? null : Utility.Play(ChangeUIAni, ChangeAniName, false, null));
        Sequencer.Play();
    }

    // Rooms.

    public void OnCreateRoom()
    {
        // The screen is redrawn with the new room before the banner plays. The timer has to be
        // started anew, because one started without an open room has already ended.
        Refresh();
        StartOpenedRoomTimer();
        Sequencer.Clear();
        Sequencer.AddTrack(PlayStartBanner);
        Sequencer.Play();
    }

    private IEnumerator PlayStartBanner()
    {
        startBanner.SetActive(true);
        yield return Utility.Play(startBannerAnimation, "UIAni_TimeAttackStart", false, null);
        startBanner.SetActive(false);
    }

    public void OnGiveUp(TimeAttackDungeonRoomDB? room)
    {
        // The timer is restarted as well, since the old one still holds the room that was given
        // up. A null room only refreshes the screen and opens no result.
        Refresh();
        StartOpenedRoomTimer();
        ShowResult(room);
    }

    private static void ShowResult(TimeAttackDungeonRoomDB? room)
    {
        if (room != null)
            UIManager.Instance.OpenAsync<UIPopup_TimeAttackResult>(popup => popup.SetData(room));
    }

    private void StartOpenedRoomTimer()
    {
        // Stopping the old routine keeps two timers from watching different rooms and asking for a
        // sync twice.
        StopRoutine(openedRoomTimer);
        openedRoomTimer = StartRoutine(OpenedRoomTimer());
    }

    private static IEnumerator OpenedRoomTimer()
    {
        // The room is fetched once and kept for the whole wait, so a change of room needs a new
        // routine.
        if (State.GetOpenedRoom() is not TimeAttackDungeonRoomDB room)
            yield break;
        while (!room.IsTimeOut(ServerClock.Now))
            yield return new WaitRealSeconds(1);
        // A room that was closed during the wait, for instance by giving up, needs no sync when
        // its time runs out.
        if (room.IsOpened)
            TimeAttackDungeonObject.SendToLobbyForSync();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        State.Sync(new TimeAttackDungeonLobbyResponse { SeasonBestRecord = 184200, RoomDBs = [] });
    }
}
