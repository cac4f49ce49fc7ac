/*
 * Shows the player's scores and the state of the present room, and offers to create, practise,
 * sweep or give up. SetData redraws it all on a lobby refresh or after a sweep, while a routine
 * updates the remaining time once a second from the stored end. Each button first asks the lobby
 * whether its data is over. Where the state contradicts the button that was touched, a sync is
 * requested instead of an error.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The player's records, and the ways to begin a room, to repeat the best one and to end the open one.</summary>
public sealed class UITimeAttackLobby_DetailBottom : Behaviour
{
    [Bind(Optional = true)] public Label? seasonBestRecordLabel;
    [Bind] public Label todayBestRecordLabel = null!, currentRecordLabel = null!, lifeTimeLabel = null!;
    [Bind] public SceneObject closedRoot = null!, openedRoot = null!, isPracticeDisplay = null!, disableSweep = null!;
    [Bind] public SceneObject[] playCounts = [], lostSigns = [];
    [Bind]
    public ZorvButton createButton = null!, practiceButton = null!, sweepButton = null!, giveupButton = null!,
        rewardInfoButton = null!;
    [Bind] public ButtonActivator recordPopupButton = null!;

    /// <summary>
    /// Default means that there is no playable room, and the routine then leaves the label alone.
    /// </summary>
    private DateTime roomEndTime;

    private static TimeAttackDungeonObject State => ZorvAccount.Instance.TimeAttackObject;

    protected override void OnCreate()
    {
        createButton.onClick.Add(() => OnClickCreateRooms(false));
        practiceButton.onClick.Add(() => OnClickCreateRooms(true));
        sweepButton.onClick.Add(OnClickSweep);
        giveupButton.onClick.Add(OnClickGiveup);
        rewardInfoButton.onClick.Add(static () => OpenUnlessOver<UIPopup_TimeAttackSeasonReward>());
        recordPopupButton.onClick.Add(static () => OpenUnlessOver<UIPopup_TimeAttackHistory>());
        this.Hear<TimeAttackDungeonSweepResponseMessage>(_ => SetData());
    }

    /// <summary>
    /// Started on enabling, as the loop has no end of its own.
    /// </summary>
    protected override void OnEnable() => StartRoutine(CoShowLifeTime());

    private static void OpenUnlessOver<T>() where T : UIBase
    {
        if (!UITimeAttackLobby.IsOver())
            UIManager.Instance.OpenAsync<T>();
    }

    public void SetData()
    {
        // The playable room decides which buttons, time and battles are shown. The current score
        // below comes from the opened room instead, and is 0 without one.
        var room = State.GetPlayableRoom();
        seasonBestRecordLabel?.Text = TimeAttackTexts.Points(State.SeasonBestRecord);
        todayBestRecordLabel.Text = TimeAttackTexts.Points(State.FindTodayBestScoreForUI());
        currentRecordLabel.Text = TimeAttackTexts.Points(State.GetOpenedRoom()?.TotalPointSum ?? 0);
        recordPopupButton.IsActive = State.CanShowHistory();
        closedRoot.SetActive(room == null);
        openedRoot.SetActive(room != null);
        // The sign lies over sweeping while the history does not allow it. The button's own
        // handler decides again through CanSweep, which is a separate check.
        disableSweep.SetActive(!State.IsSweepOpenByHistory());
        roomEndTime = room?.EndDate ?? default;
        // Written at once, so that the label does not wait up to a second for the routine.
        lifeTimeLabel.Text = TimeAttackTexts.TimeLeft(roomEndTime);
        isPracticeDisplay.SetActive(room?.IsPractice == true);
        TimeAttackTexts.ShowBattles(room, playCounts, lostSigns);
    }

    private IEnumerator CoShowLifeTime()
    {
        while (true)
        {
            if (roomEndTime != default)
                lifeTimeLabel.Text = TimeAttackTexts.TimeLeft(roomEndTime);
            yield return new WaitSeconds(1);
        }
    }

    private static void OnClickCreateRooms(bool isPractice)
    {
        if (UITimeAttackLobby.IsOver())
            return;
        // This button belongs to a moment with an open season and no playable room. If either no
        // longer holds, the screen is out of date and the server is asked again.
        if (State.AnyPlayableRoom
            || DataManager.Need<TimeAttackDungeonData>().GetCurrentSeasonInfo(ServerClock.Now) is not TimeAttackDungeonSeasonInfo season)
            AskAnew();
        else if (isPractice || State.IsTicketAvailable)
            UIManager.Instance.OpenAsync<UIPopup_TimeAttackCreateCheck>(popup => popup.SetData(isPractice, season.DungeonId));
        else
            MissingCost.Tell("POPUP_TEXT_NOT_ENOUGH_CURRENCY_TimeAttackDungeon");
    }

    /// <summary>What stands here differs from what the server knows.</summary>
    private static void AskAnew()
    {
        // The sync time is reset before the request, so that the state no longer counts as freshly
        // synced.
        State.ResetSyncTime();
        TimeAttackDungeonObject.SendToLobbyForSync();
    }

    private static void OnClickSweep()
    {
        if (UITimeAttackLobby.IsOver())
            return;
        // A refusal has three causes. In an open season, a player with a ticket is told of the
        // missing condition and one without a ticket of the missing cost; with no open season, the
        // state is synced.
        if (State.CanSweep())
            UIManager.Instance.OpenAsync<UIPopup_TimeAttackSweep>();
        else if (TimeAttackDungeonObject.IsSeasonOpen())
            MissingCost.Tell(State.IsTicketAvailable ? "UI_PopupTimeAttackDungeon_RequireInstantCondition"
                : "POPUP_TEXT_NOT_ENOUGH_CURRENCY_TimeAttackDungeon");
        else
            AskAnew();
    }

    private static void OnClickGiveup()
    {
        if (UITimeAttackLobby.IsOver())
            return;
        // The room may have ended since the button was drawn, so it is looked up again.
        if (State.GetPlayableRoom() is not TimeAttackDungeonRoomDB room)
        {
            TimeAttackDungeonObject.SendToLobbyForSync();
            return;
        }
        // The room found above is kept for both the question and the answer, so the request names
        // the room the player was asked about, even if the state changes while the question is
        // open. Only the confirm action sends anything.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey(room.IsPractice ? "UI_TImeAttackDungeon_GiveUp_Simulator"
                : "UI_TImeAttackDungeon_GiveUp_RewardCheck", () =>
        {
            NetworkTaskManager.Send(new TimeAttackDungeonGiveUpNetworkTask { RoomId = room.RoomId });
        }, null));
    }
}
