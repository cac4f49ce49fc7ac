/*
 * Runs the arena's lobby: it shows the opponents, keeps their list fresh and queues popups for
 * what the last fight brought. Initialize fills the screen from the lobby's answer, while later
 * lists come as messages, whoever asked for them, and end in SetOpponentUsers. AutoRefresh decides
 * whether the call for a new list is obeyed, and other screens turn it off while the player is
 * busy. DefenseFormationPopup carries an open formation across a change of screens: while it is
 * set, loading asks for no list. The red dot at the end only reads the account.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The arena's lobby: the opponents of the moment, and the player's own place.</summary>
public sealed class UIArena : UIBase
{
    [Bind] public SceneObject ArenaClosedObject = null!, OpponentListObject = null!;
    [Bind] public ZorvButton refreshButton = null!;
    [Bind] public UIArenaAccountInfo accountInfo = null!;
    [Bind] public UIArenaUserInfo[] opponentsInfo = [];
    [Bind] public Label seasonClosingLabel = null!;

    /// <summary>
    /// Co_Loading writes this field directly, past the setter and its notice.
    /// </summary>
    private bool _autoRefresh;

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork)];

    public UIArenaAccountInfo AccountInfo => accountInfo;

    /// <summary>Opens again when the player comes back from the formation.</summary>
    public UIBase? DefenseFormationPopup { get; set; }

    private static ArenaObject Arena => ZorvAccount.Instance.ArenaObject;

    /// <summary>
    /// Off while the player looks at an opponent or sets the defending team. Coming back to a list that has grown too old meanwhile, she
    /// is told.
    /// </summary>
    public bool AutoRefresh
    {
        get => _autoRefresh;
        set
        {
            // Calls to refresh are dropped while the flag is off, so switching it on has to check
            // whether one was missed. A waiting formation or an inactive screen keeps the notice
            // away.
            if (value && ActiveAndEnabled && DefenseFormationPopup == null && Arena.OpponentRefresher.NeedRefresh)
                UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("ArenaRefreshTimeOver", OnClickRefresh));
            _autoRefresh = value;
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        refreshButton.onClick.Add(OnClickRefresh);
        // The list that is asked for while the screen loads comes before it is shown.
        this.Hear<ArenaOpponentListResponseMessage>(told => TakeOpponents(told.Response), evenHidden: true);
        this.Hear<NeedToRefreshArenaOpponentsMessage>(_ =>
        {
            // Nothing is remembered when this is skipped; the setter of AutoRefresh finds out
            // later by NeedRefresh.
            if (AutoRefresh)
                OnClickRefresh();
        });
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // With a formation waiting the player only returns to it, so neither the flag nor the list
        // is touched.
        if (DefenseFormationPopup == null)
        {
            _autoRefresh = true;
            // Loading waits for the request, and its answer reaches the cards through the listener
            // in OnCreate, which therefore hears it even while hidden.
            if (Arena.OpponentRefresher.NeedRefresh && Arena.IsSeasonOpen)
                yield return NetworkTaskManager.Request(new ArenaOpponentListNetworkTask());
        }
        ShowSeasonEnd();
    }

    private void ShowSeasonEnd()
    {
        seasonClosingLabel.SceneObject.SetActive(Arena.HasToShowSeasonClosingComment);
        // The text stays empty when the season is unknown or its end can't be read, which EndOf
        // tells by DateTime.MinValue. The backslash in the format keeps the slash literal, as in
        // 03/09.
        seasonClosingLabel.Text = DataManager.Need<ArenaData>().TryGetSeasonExcel(Arena.SeasonId, out var season)
            && ArenaTexts.EndOf(season) is var end && end != DateTime.MinValue
            ? ScreenLooks.Localize("Arena_Lobby_SeasonChange_Text", end.ToString(@"MM\/dd", CultureInfo.InvariantCulture)) : "";
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        if (DefenseFormationPopup is UIBase popup)
        {
            AutoRefresh = false;
            // Cleared before the popup opens again, or each later opening of the lobby would bring
            // it back. The local variable still holds it for its name.
            DefenseFormationPopup = null;
            UIManager.Instance.OpenAsync(popup.GetType().Name);
        }
        else if (Arena.OpponentRefresher.NeedRefresh && Arena.IsSeasonOpen)
        {
            OnClickRefresh();
        }
        ShowContentScenarioOnOpen("Arena_Enter", null, () =>
        {
            if (Arena.IsSeasonOpen)
                OnClickRefresh();
            Arrive();
        }, Arrive);
        // A pause begun by OnClickRefresh may not have run to its end on an earlier visit, so each
        // opening makes the button answer again.
        refreshButton.isColliderEnabled = true;
    }

    private void Arrive()
    {
        // Between seasons there is nothing to point at.
        if (Arena.IsSeasonOpen)
            TaskManager.Instance.GetOrAddTask<TutorialTask>().CallCheckTutorial(nameof(UIArena));
        accountInfo.PlayRankFx();
    }

    /// <summary>What the last fight has brought. Each popup takes its own part out of the account.</summary>
    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        // The tracks are queued in the order of the story: the fight first, then the season's
        // record, then the all-time one. These checks only look; the taking is done when the
        // tracks run.
        if (Arena.BattleDBCache != null)
        {
            // With skipping off no result popup is queued, and the track only takes the battle
            // out, so that it doesn't wait for the next visit.
            if (ClientSaveDataRepository.Instance.Get<ClientOption>().ArenaBattleSkip == ToggleValue.Off)
                Sequencer.AddTrack(0, static () => Arena.TakeBattle(), canTouch: true);
            else
                Sequencer.AddTrack(new UITrack<UIPopup_ArenaSkipResult>(null, null, canTouch: true));
        }
        // Both records use the same popup, so one fight can queue it twice. The callback sets the
        // kind by which OnOpened picks its rewards.
        if (Arena.SeasonRewards != null)
            Sequencer.AddTrack(new UITrack<UIPopup_ArenaNewRecord>(
                static popup => popup.RecordType = UIPopup_ArenaNewRecord.ArenaRecordType.Season, null, canTouch: true));
        if (Arena.AllTimeRewards != null)
            Sequencer.AddTrack(new UITrack<UIPopup_ArenaNewRecord>(
                static popup => popup.RecordType = UIPopup_ArenaNewRecord.ArenaRecordType.AllTime, null, canTouch: true));
    }

    /// <summary>Without the player's record the arena is closed.</summary>
    public void Initialize(ArenaEnterLobbyResponse response)
    {
        var isOpen = response.ArenaPlayerInfoDB != null;
        refreshButton.SceneObject.SetActive(isOpen);
        OpponentListObject.SetActive(isOpen);
        ArenaClosedObject.SetActive(!isOpen);
        accountInfo.Initialize(isOpen);
        // Without opponents this changes no card, but the list around them has already been hidden
        // if the arena is closed.
        SetOpponentUsers(response.OpponentUserDBs);
    }

    public override void Refresh()
    {
        base.Refresh();
        accountInfo.Refresh();
        if (DefenseFormationPopup != null)
            DefenseFormationPopup.Refresh();
    }

    // Opponents.

    private void OnClickRefresh()
    {
        NetworkTaskManager.Send<ArenaOpponentListNetworkTask>();
        // The request may also come while the lobby is hidden, by way of a message, and then there
        // is no button to pause.
        if (SceneObject.ActiveInHierarchy)
            StartRoutine(CoPauseRefresh());
    }

    private IEnumerator CoPauseRefresh()
    {
        // Holds off further taps for a second, so that quick tapping doesn't send a request each
        // time.
        refreshButton.isColliderEnabled = false;
        yield return new WaitSeconds(1);
        refreshButton.isColliderEnabled = true;
    }

    private void TakeOpponents(ArenaOpponentListResponse? response)
    {
        if (response == null)
            return;
        SetOpponentUsers(response.OpponentUserDBs);
        if (DefenseFormationPopup == null)
            return;
        // A new list closes the formation that the lobby still holds. Its type gives the name to
        // close, so the reference is cleared only afterwards.
        UIManager.Instance.Close(DefenseFormationPopup.GetType().Name);
        DefenseFormationPopup = null;
    }

    private void SetOpponentUsers(List<ArenaUserDB>? users)
    {
        // An empty or missing list leaves the cards as they are.
        if (users.IsNullOrEmpty())
            return;
        // Goes by the cards, not the users: surplus users are passed over, and surplus cards are
        // hidden.
        for (var i = 0; i < opponentsInfo.Length; i++)
        {
            opponentsInfo[i].SceneObject.SetActive(i < users.Count);
            if (i < users.Count)
                opponentsInfo[i].SetData(users[i]);
        }
    }

    /// <summary>By the record itself: two made-up teams may look alike. -1 when it is shown no more.</summary>
    public int FindOpponentIndex(ArenaUserDB opponent) =>
        Array.FindIndex(opponentsInfo, card => ReferenceEquals(card.ArenaUserDB, opponent));

    public override void Sample() => Initialize(ArenaSamples.Fill());
}

/// <summary>On each way to the arena: red while the daily reward waits, yellow while there are tickets.</summary>
public sealed class UIArenaRedDot : LobbyRedDot
{
    protected override void OnCreate()
    {
        // Tickets count as currency and decide over yellow, while the daily reward decides over
        // red, so either message can change the sign.
        this.Hear<CurrencyUpdateMessage>(_ => SetRedDot());
        this.Hear<ArenaDailyRewardResponseMessage>(_ => SetRedDot());
    }

    /// <summary>
    /// Red is asked first and hides yellow when both hold.
    /// </summary>
    protected override Sign Find() => Account.ArenaObject.ShowRedDot ? Sign.Red : Account.ArenaObject.ShowYellowDot ? Sign.Yellow : Sign.None;
}
