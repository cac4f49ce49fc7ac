/*
 * Runs what the world raid shows and starts: operator lines, toasts, popups, its lobby, stories
 * and the way into a battle. Operator lines are gathered between StartCollectOperatorOrder and
 * EndCollectOperatorOrder and handed to one screen together. EnterBattle sends the request, and
 * its answer goes to StartWorldRaid, which remembers the entry for WorldRaidRetry, plays the
 * stage's story if one is due and then begins the battle. Stories are checked against the scenario
 * history first and recorded there when they end.
 */
namespace Zorv.Accounts;

// Its screens, what is called out there, and the way into a battle.
public sealed partial class WorldRaidObject
{
    /// <summary>What a season may keep quiet about.</summary>
    private static readonly string[] CommonToasts =
        ["WorldRaidBossSpawn", "WorldRaidBossComplete", "WorldRaidBossKill", "WorldRaidHPAutoRefresh"];

    /// <summary>
    /// Shared by the whole collecting round: starting a new round drops lines that were requested
    /// but not yet handed over.
    /// </summary>
    private readonly List<WorldRaidOperatorInfo> collectedOperatorList = [];
    private WorldRaidRetryInfo? worldRaidRetryInfo;

    /// <summary>Either a line of its own or what is said whenever such a thing happens.</summary>
    public sealed record WorldRaidOperatorInfo(string TypeStringKey, OperatorCondition TypeCondition)
    {
        /// <summary>
        /// Tells the two forms apart. Requests fill in either a key with the condition None, or an
        /// empty key with a condition.
        /// </summary>
        public bool IsCondtionOperator() => TypeCondition != OperatorCondition.None;
    }

    /// <summary>The battle that was entered last, so that it can be entered again.</summary>
    public sealed record WorldRaidRetryInfo(WorldRaidLocalBossDB BossDB, int EchelonNumber, bool IsPractice, bool IsTicket,
        List<ClanAssistUseInfo> AssistUseInfos);

    // Operators: collected while an answer is worked through, and heard one after another when that is done.

    public void StartCollectOperatorOrder() => collectedOperatorList.Clear();

    public void RequestShowOperator(string? operatorKey)
    {
        if (!string.IsNullOrEmpty(operatorKey))
            collectedOperatorList.Add(new(operatorKey, OperatorCondition.None));
    }

    public void RequestShowOperator(long bossGroupId, OperatorCondition condition)
    {
        // An unknown boss group and a condition without a column here both give an empty key, and
        // so fall back to the general line for that condition.
        var key = !Raids.TryGetGroupExcel(bossGroupId, out var row) ? "" : condition switch
        {
            OperatorCondition.WorldRaidBossSpawn => row.ExclusiveOperatorBossSpawn,
            OperatorCondition.WorldRaidBossKill => row.ExclusiveOperatorBossKill,
            OperatorCondition.WorldRaidBossDamaged => row.ExclusiveOperatorBossDamaged,
            OperatorCondition.WorldRaidScenarioBattle => row.ExclusiveOperatorScenarioBattle,
            _ => "",
        };
        // For a boss spawn, a group with a line of its own adds that key with None; a group
        // without one adds an empty key with WorldRaidBossSpawn.
        collectedOperatorList.Add(string.IsNullOrEmpty(key) ? new("", condition) : new(key, OperatorCondition.None));
    }

    /// <summary>One opening for all of them: each would hold touches up.</summary>
    public void EndCollectOperatorOrder()
    {
        // Conditions for which no operator has a line are dropped, so the screen doesn't open for
        // nothing. The copy is needed because the screen opens later, when the shared list has
        // been cleared.
        WorldRaidOperatorInfo[] collected = [.. collectedOperatorList.Where(static line => !line.IsCondtionOperator()
            || DataManager.Need<OperatorData>().GetOperatorExcelsFromCondition(line.TypeCondition).Any())];
        collectedOperatorList.Clear();
        if (collected.Length > 0)
            UIManager.Instance.GetOrOpenAsync<UIOperator>(screen =>
            {
                // Lines are passed on in the order in which they were requested.
                foreach (var line in collected)
                    if (line.IsCondtionOperator())
                        screen.Show(line.TypeCondition);
                    else
                        screen.Show(line.TypeStringKey);
            });
    }

    public static void RequestPlaySpecificOpenEvent(long groupId)
    {
        // Does nothing unless the lobby is open and has a season option to ask.
        if (UIManager.Instance.GetOpened<UIWorldRaidLobby>()?.GetSeasonOption() is UIWorldRaidSeasonOption option)
            option.CheckOpenedBossIsSpecificBoss(groupId);
    }

    // Toasts.

    private static ToastTask? Toasts => TaskManager.IsAlive ? TaskManager.Instance.GetTask<ToastTask>() : null;

    /// <summary>
    /// Mutes only the ids in CommonToasts, and only while there is a lobby whose season has common
    /// toasts switched off. Without a lobby, nothing is skipped.
    /// </summary>
    private static bool SkipCommonToast(string toastId) => UIManager.Instance.Get<UIWorldRaidLobby>() is { SeasonInfo: WorldRaidSeasonInfo season }
        && !season.UseWorldRaidCommonToast && CommonToasts.Contains(toastId);

    /// <summary>
    /// Toasts from a sync also keep quiet while a system popup is open; they are dropped, not saved
    /// for later.
    /// </summary>
    private static bool IsHeard(string toastId) => !SkipCommonToast(toastId) && !UIManager.Instance.IsOpened<UIPopup_System>();

    public static void ShowToastOnSync(string toastId)
    {
        if (Toasts is ToastTask toasts && IsHeard(toastId))
            toasts.ShowToast(toastId);
    }

    public static void ShowToastOnSync(string toastId, string toastText)
    {
        if (Toasts is ToastTask toasts && IsHeard(toastId))
            toasts.ShowToast(toastId, toastText);
    }

    /// <summary>
    /// Goes past both tests of IsHeard, so a tap gets its toast even in a season without common
    /// toasts.
    /// </summary>
    public static void ShowToastOnClick(string toastId) => Toasts?.ShowToast(toastId);

    // Screens.

    /// <summary>`prevAppearState` is what the caller shows: a boss that has gone on since isn't opened.</summary>
    public void OpenBossEnterPopup(WorldRaidSeasonInfo seasonInfo, WorldRaidBossGroupInfo groupInfo, BossAppearState prevAppearState)
    {
        // A group whose condition isn't met shows the message from the check and goes no further.
        if (CheckOpenCondition(seasonInfo.SeasonId, groupInfo.WorldRaidBossGroupOpenConditionId, out var message)
            .Condition != OpenCondition.Open)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(message, null));
            return;
        }
        // Worked out anew, because the caller's state may be old by the time of the tap.
        var current = GetCurrentBossAppearState(seasonInfo, groupInfo);
        // Relies on the order of BossAppearState: a later stage must have a greater value. If the
        // caller still shows World and the boss has gone on, the player gets the toast for a
        // cleared boss and no popup. States other than World and Ready return without a word.
        if (current > prevAppearState)
        {
            if (prevAppearState is BossAppearState.World or BossAppearState.Ready)
                ShowToastOnClick(prevAppearState == BossAppearState.World ? "ClearWorldRaidBoss" : "NoOpenWorldRaidBoss");
            return;
        }
        switch (current)
        {
            case BossAppearState.Ready:
                // A boss that is only Ready can't be entered, and the toast tells which of two
                // things holds it up: its opening, or a scenario boss that isn't cleared yet.
                ShowToastOnClick(IsAnotherBossCleared(seasonInfo, groupInfo.AnotherBossKilled) ? "NoOpenWorldRaidBoss"
                    : "WorldRaidBossNotClearScenarioBoss");
                break;
            case BossAppearState.World:
                // The second callback runs after the popup has opened and tells the lobby, if that
                // is still open.
                UIManager.Instance.OpenAsync<UIPopup_WorldRaidEnter>(popup => popup.SetInfo(seasonInfo, groupInfo),
                    static _ => UIManager.Instance.GetOpened<UIWorldRaidLobby>()?.RequestEnterPopupCallBack());
                break;
            // The guard matters: a cleared group that contains a scenario boss fails it and falls
            // through to the default, where the scenario popup still opens.
            case BossAppearState.Clear when !Raids.ContainScenarioBoss(groupInfo.GroupId):
                ShowToastOnClick("ClearWorldRaidBoss");
                break;
            default:
                UIManager.Instance.OpenAsync<UIPopup_WorldRaidScenarioEnter>(popup => popup.SetInfo(seasonInfo, groupInfo));
                break;
        }
    }

    public void OpenWorldRaidLobby(long seasonId, Action<UIBase>? callBack)
    {
        if (Raids.TryGetSeasonInfo(seasonId, out var season))
            OpenWorldRaidLobby(season, callBack);
    }

    public void OpenWorldRaidLobby(WorldRaidSeasonInfo? seasonInfo, Action<UIBase>? callBack)
    {
        // Without a season nothing opens and `callBack` isn't called. SetUp is passed as the step
        // before loading, so that the lobby has its season and ticket by then.
        if (seasonInfo != null)
            UIManager.Instance.OpenAsync<UIWorldRaidLobby>(callBack, beforeLoading: lobby => SetUp(lobby, seasonInfo));
    }

    private void SetUp(UIWorldRaidLobby lobby, WorldRaidSeasonInfo season)
    {
        // Both ways into the lobby, from a screen and from behind a battle, pass through here, so
        // the ticket shown fits the season in either case.
        SetEnterParcelInfo((long)season.EnterTicket);
        lobby.Initialize(season);
    }

    /// <summary>From behind the loading screen, where there is no other screen to stay on.</summary>
    public void ReturnToLobby(long seasonId)
    {
        // When the season can't be found or the world raid lobby isn't built, the way out is the
        // game's own lobby.
        if (Raids.TryGetSeasonInfo(seasonId, out var season) && UIManager.IsBuilt(nameof(UIWorldRaidLobby)))
            BattleExit.To<UIWorldRaidLobby>(opened: static () => UIManager.Instance.Close(nameof(UIScenarioNew)),
                beforeLoading: lobby => SetUp(lobby, season));
        else
            BattleExit.ToLobby();
    }

    // Stories.

    /// <summary>Each run tells those of the first one; a player hears each once.</summary>
    public static bool NeedPlayWorldRaidScenario(long scenarioKey, long seasonId, out EventContentScenarioExcel? scenarioExcel)
    {
        // Stays null when one of the early tests fails. It can hold a row although the result is
        // false, when the story was heard before, so callers must go by the result.
        scenarioExcel = null;
        if (scenarioKey == 0 || !ScenarioTask.CanPlay || !DataManager.Need<EventContentData>().TryGetScenario(seasonId, scenarioKey, out scenarioExcel))
            return false;
        // The first group stands for the whole story; TryPlay likewise records only the first
        // group when it ends.
        var group = scenarioExcel!.Value.ScenarioGroupId(0);
        // Heard in this season or heard in the first run: either is enough to skip the story.
        return !Account.ScenarioHistory.GroupCheckByScenarioGroupId(group, seasonId)
            && !(DataManager.Need<EventContentData>().TryGetOriginalEventContentId(seasonId, out var first)
                && Account.ScenarioHistory.AnyEventGroupHistoryDB(first, group));
    }

    /// <summary>
    /// The result tells whether a story plays; `action` follows in both cases, at once or after the
    /// story. The formation screen closes only if there is a story.
    /// </summary>
    public static bool TryPlayStageEnterScenario(long seasonId, long stageId, Action action) =>
        TryPlay(seasonId, Raids.GetStage(stageId).EnterScenarioKey, static _ => UIManager.Instance.Close<UIFormation>(), action);

    public static bool TryPlayStageClearScenario(long seasonId, long stageId, Action action) =>
        TryPlay(seasonId, Raids.GetStage(stageId).ClearScenarioKey, static task => task.ResumeBGM = false, action);

    private static bool TryPlay(long seasonId, long key, Action<ScenarioTask> prepare, Action action)
    {
        // With no story due, `action` runs before this returns, so a caller can't count on having
        // time in between.
        if (!NeedPlayWorldRaidScenario(key, seasonId, out var row) || !Raids.TryGetSeasonInfo(seasonId, out var season))
        {
            action();
            return false;
        }
        var (task, groups) = (TaskManager.Instance.GetOrAddTask<ScenarioTask>(), row!.Value.GetScenarioGroupIdArray());
        prepare(task);
        // The history is written before `action`, so whatever that starts already finds the story
        // heard.
        task.StartScenarioGroupContinuous(groups, () =>
        {
            Account.ScenarioHistory.SyncEventReturnSeasonGroupHistoryDB(season.EventContentId, groups[0]);
            action();
        }, 0, true);
        return true;
    }

    // Battles.

    public void EnterBattle(WorldRaidLocalBossDB localDB, int echelonNumber, bool isPractice, bool isTicket,
        List<ClanAssistUseInfo> assistUseInfos, bool isRetry)
    {
        var task = new WorldRaidEnterBattleNetworkTask
        {
            LocalBossDB = localDB,
            AssistUseInfos = assistUseInfos,
            EchelonId = echelonNumber,
            IsPractice = isPractice,
            IsTicket = isTicket,
            IsRetry = isRetry,
        };
        // Only a retry gets this handler, which leaves the stage for the lobby when the server
        // refuses the entry.
        if (isRetry)
            task.CustomWebAPIErrorAction.Add(EnterBattleCustomError);
        NetworkTaskManager.Request(task, _ =>
        {
            // Without a proper answer nothing starts, and the entry remembered for a retry stays
            // the earlier one.
            if (task.Response is WorldRaidEnterBattleResponse answer)
                StartWorldRaid(new(localDB, echelonNumber, isPractice, isTicket, assistUseInfos), answer, isRetry);
        });
    }

    private void StartWorldRaid(WorldRaidRetryInfo entry, WorldRaidEnterBattleResponse answer, bool isRetry)
    {
        // Stands before the fields and save data are touched, so an answer without a boss changes
        // nothing.
        if (answer.RaidBattleDB is not RaidBattleDB boss)
            return;
        worldRaidRetryInfo = entry;
        var stage = Raids.GetStage(entry.BossDB.UniqueId);
        // Practice and scenario bosses don't change the difficulty that is remembered as the last
        // one selected.
        if (!entry.IsPractice && !entry.BossDB.IsScenario)
            ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().SetLatestSelectedDifficulty(stage.WorldRaidDifficulty);
        // A retry goes straight into battle and skips the check for a story.
        if (isRetry)
            Begin();
        else
            TryPlayStageEnterScenario(entry.BossDB.SeasonId, entry.BossDB.UniqueId, Begin);

        void Begin() => BattleEntry.Start(() =>
        {
            var setting = BattleSettingFactory.CreateWorldRaidSetting(entry.BossDB, entry.IsPractice, entry.IsTicket, boss, entry.EchelonNumber,
                answer.AssistCharacterDBs);
            // The assists the player chose go in here; the characters the server sent for them
            // went into the factory call above.
            setting.ClanAssistUseInfo = entry.AssistUseInfos;
            return setting;
        }, nameof(UIFormation), nameof(UIScenarioNew), nameof(UIWorldRaidLobby));
    }

    public void WorldRaidRetry()
    {
        // Sends the remembered choices unchanged, with the retry mark that adds the error handler
        // and skips the story.
        if (worldRaidRetryInfo is WorldRaidRetryInfo last)
            EnterBattle(last.BossDB, last.EchelonNumber, last.IsPractice, last.IsTicket, last.AssistUseInfos, true);
    }

    private bool EnterBattleCustomError(ErrorPacket errorPacket)
    {
        // The season comes from the entry being retried. With none remembered, 0 is passed, and
        // ReturnToLobby decides by whether it finds such a season.
        BattleExit.LeaveEmptyStage(() => ReturnToLobby(worldRaidRetryInfo?.BossDB.SeasonId ?? 0));
        return false;
    }
}
