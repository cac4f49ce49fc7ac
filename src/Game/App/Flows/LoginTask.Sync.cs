/*
 * Takes an authenticated account through its first data requests to the download screen, and from
 * there to a compulsory tutorial, a saved stage or the lobby. RelayPackets is the main line: it
 * gets a question, solves it in the background while the InitialRequests are sent one by one,
 * submits the answer, syncs the tutorials and calls OnLoginFinish. After its server waits it
 * compares `run` with the value it began with and leaves quietly if another start, a cancel or a
 * failure has changed it. CompletePatch takes over when the download is done.
 */
using System.Collections;

namespace Zorv.App;

/// <summary>A named account proves itself, learns what it has, and goes on through the download into the lobby.</summary>
public sealed partial class LoginTask
{
    /// <summary>Game days after the first one on which the operator counts players that came back.</summary>
    private static readonly Dictionary<int, string> Returns = new()
    {
        [1] = "secondday_retention",
        [6] = "seventhday_retention",
        [13] = "fourteenthday_retention",
    };

    private void StartRequestRelayPackets()
    {
        // Set before the routine starts, because HandleSessionFinishedMessage acts on a failed
        // session only while the state is Progress.
        loginState = LoginState.Progress;
        UITitle.BeginWait();
        TaskManager.Instance.StartRoutine(RelayPackets());
    }

    /// <summary>The number is searched for while the account is read, so that the player never waits for it.</summary>
    private IEnumerator RelayPackets()
    {
        // Whatever changes `run` has already set the login's state, so a routine that finds it
        // changed must not call OnLoginFail, which would end the newer run.
        var begun = run;
        var question = new ProofTokenRequestQuestionNetworkTask();
        yield return Send(question);
        if (begun != run)
            yield break;
        if (!question.IsAnswered)
        {
            OnLoginFail();
            yield break;
        }
        using var search = new CancellationTokenSource();
        try
        {
            var solver = ProofTokenHelper.SolveAsync(question.Question, question.Hint, search.Token);
            // The search is already under way when the first request goes out. The requests go one
            // at a time, and the first without an answer ends the login.
            foreach (var task in InitialRequests())
            {
                yield return Send(task);
                if (begun != run)
                    yield break;
                if (task.IsAnswered)
                    continue;
                OnLoginFail();
                yield break;
            }
            yield return solver;
            // A search that found nothing answers 0, and the server judges that.
            if (!solver.IsCompletedSuccessfully)
            {
                // Reached when the search threw or was cancelled; reading its Result would throw
                // then.
                OnLoginFail();
                yield break;
            }
            var submit = new ProofTokenSubmitNetworkTask { Answer = solver.Result };
            yield return Send(submit);
            if (begun != run)
                yield break;
            if (!submit.IsAnswered)
            {
                OnLoginFail();
                yield break;
            }
        }
        finally
        {
            // Runs on the early exits as well, so a login given up halfway doesn't leave the
            // search working. After a finished search there is nothing left to stop.
            search.Cancel();
        }
        ClientSaveDataRepository.Instance.Load<LobbyCharacterSelectData>();
        var tutorial = new Answer<bool>(TaskManager.Instance.GetOrAddTask<TutorialTask>().SyncTutorialCompletionIds);
        yield return tutorial;
        if (begun != run)
            yield break;
        if (!tutorial.Value)
        {
            OnLoginFail();
            yield break;
        }
        yield return UILoading.NextImagePreload();
        if (begun != run)
            yield break;
        // Both flags are static and outlive a LoginTask, so each login sets them afresh before the
        // lobby can open.
        UIManager.IsFirstEnterLobbyAfterLogin = true;
        IsPassingLobby = false;
        OnLoginFinish();
    }

    private static IEnumerable<SessionTask> InitialRequests()
    {
        yield return new AcademyGetInfoNetworkTask();
        yield return new AccountLoginSyncNoPartNetworkTask();
        yield return new ItemListNetworkTask();
        yield return new NetworkTimeSyncTask();
        yield return new ContentSaveGetNetworkTask();
        // Evaluated only when the loop asks for the next request, after the ones above were
        // answered. LinkRewardDate is thus read after the account sync; building the whole list
        // beforehand would test it too early.
        if (PlatformServiceManager.Instance.CurrentPlatformService is { HasAccountLink: true } && Account.LinkRewardDate == null)
            yield return new AccountLinkRewardNetworkTask();
    }

    /// <summary>One message tells of all that fails here.</summary>
    private static Routine? Send(SessionTask task)
    {
        task.CustomWebAPIErrorAction.Add(static _ => true);
        return NetworkTaskManager.Request(task);
    }

    private void OnLoginFail()
    {
        // Comes first because it raises `run`, ends the wait and makes the title usable again
        // before the popup appears over it.
        Fail();
        Title?.ShowAccountSyncFailPopup();
    }

    private void OnLoginFinish()
    {
        DataManager.Get<SpineLipsyncData>()?.Repository?.LoadCallNameLipsync();
        ReportLogin();
        UITitle.EndWait();
        loginState = LoginState.Finished;
        RememberAccount($"{AssetHost.AccountServerId()}");
        ZorvAccount.Instance.OpenCondition.Initialize();
        ZorvAccount.Instance.Mission.RequestAll();
        TaskManager.Instance.GetTask<ToastTask>()?.RequestNoticeToast(isDelayed: false);
        // A new player can begin the first story while the rest is downloaded.
        var isPrologueDue = TaskManager.Instance.GetTask<TutorialTask>()?.CheckCompulsoryTutorial1Or2() == true;
        // With the prologue due, the screen gets null instead of CompletePatch. Otherwise
        // CompletePatch runs later on this instance, although the task has been removed once the
        // screen is open, so it can't count on TaskManager still holding it.
        UIManager.Instance.OpenAsync<UIPatchDownload>(screen =>
            screen.Initialize(false, isPrologueDue, isPrologueDue ? null : CompletePatch), static _ =>
        {
            TaskManager.Instance.RemoveTask<LoginTask>();
            UIManager.Instance.Close<UITitle>();
        });
    }

    private static void ReportLogin()
    {
        if (PlatformServiceManager.Instance.CurrentPlatformService is not PlatformService service)
            return;
        Dictionary<string, string> user = new() { ["user_id"] = $"{AssetHost.AccountServerId()}" };
        service.ReportUserEvent("login", user);
        // The day count is looked up in Returns: 6 reports seventhday_retention, while 2 has no
        // entry, gives null and reports nothing.
        if (Account.AccountDB is AccountDB record
            && Returns.GetValueOrDefault(TimeService.GetNumberOfDaysSince(ServerClock.Now, record.CreateDate, 0)) is string name)
            service.ReportUserEvent(name, user);
    }

    /// <summary>Another account than the last one begins with the usual settings, on the same server.</summary>
    private static void RememberAccount(string account)
    {
        var config = GameConfig.Instance;
        if (config.FindLastLoginName() == account)
            return;
        // Read before LoadDefault, which would otherwise replace the server, and set again after
        // it. SaveLocal comes last so that server and name are both stored.
        var server = config.FindLastServer();
        config.LoadDefault();
        config.SetLastServer(server);
        config.SetLastLoginName(account);
        config.SaveLocal();
    }

    /// <summary>The content is whole.</summary>
    private void CompletePatch()
    {
        GameMain.EndPatchDownload = true;
        var tutorials = TaskManager.Instance.GetOrAddTask<TutorialTask>();
        // A compulsory tutorial goes before everything else: the method returns here, so a saved
        // stage isn't offered this time.
        if (tutorials.CheckCompulsoryTutorial())
        {
            Close();
            tutorials.StartCompulsoryTutorial();
            return;
        }
        ResourcePatcher.Instance.Clear();
        ContinuedContentProcess();
    }

    private void OpenLobby() => OpenLobby(null);

    /// <summary>
    /// Title and download screen close only once the lobby is open, and `next` runs after that. If
    /// the lobby is refused, `next` doesn't run and the download screen waits for a touch.
    /// </summary>
    private void OpenLobby(Action? next) => UIManager.Instance.OpenAsync<UILobby>(null, _ =>
    {
        Close();
        next?.Invoke();
    }, refused: static () => UIManager.Instance.Get<UIPatchDownload>()?.WaitForTouch());
}
