using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A player that stands in the lobby and goes on from there.</summary>
public abstract class PlayerAtHome : WholeClient
{
    private const int Uid = 4711;
    private const string Token = "a guest's own token";

    protected string Story =>
        $"{UIManager.CanInputLayer.GetInputLayerString()} {string.Join(", ", UIManager.Instance.OpenUIList.Select(static screen => screen.Name))}\n"
        + $"{string.Join("\n", world.Lines.TakeLast(12))}";

    protected void Await(Func<bool> condition, float seconds = 30)
    {
        if (!world.Until(condition, seconds))
            Assert.Fail(Story);
    }

    protected static T The<T>() where T : UIBase => UIManager.Instance.Get<T>()!;

    /// <summary>
    /// An account with a name, so that the client comes straight home. It has heard what is told at first visits. `prepare` gives the
    /// server's account what a test needs.
    /// </summary>
    private protected void GoHome(Action<ServerCall>? prepare = null)
    {
        Found(Uid, "Mina", prepare);
        Downloads.Give(world.Folder);
        Scenes.Load(Entry.FirstScene);
        AwaitTitle();
        LogIn();
        Downloads.Keep(world.Folder);
    }

    private protected SessionKey Found(int uid, string name, Action<ServerCall>? prepare)
    {
        var ticket = Ask<QueuingGetTicketResponse>(new QueuingGetTicketRequest { PellamUID = uid, PellamToken = Token }, null);
        var key = Ask<AccountCheckPellamResponse>(new AccountCheckPellamRequest { EnterTicket = ticket.EnterTicket }, null).SessionKey;
        key = Ask<AccountCreateResponse>(new AccountCreateRequest(), key).SessionKey!;
        Ask<AccountNicknameResponse>(new AccountNicknameRequest { Nickname = name }, key);
        AtServer(call =>
        {
            call.Change(Books.Stories).Groups.AddRange(DataManager.GetTable<ContentsScenarioExcelTable>().Rows()
                .SelectMany(static row => row.GetScenarioGroupIdArray())
                .Select(static group => new ScenarioGroupHistoryDB { ScenarioGroupUqniueId = group }));
            prepare?.Invoke(call);
        }, key);
        return key;
    }

    /// <summary>Changes what the server knows of the player.</summary>
    private protected void AtServer(Action<ServerCall> change, SessionKey? key = null)
    {
        game.On<CommonCheatRequest, CommonCheatResponse>((call, _) =>
        {
            change(call);
            return new();
        });
        Ask<CommonCheatResponse>(new CommonCheatRequest(), key ?? ZorvAccount.Instance.AccountInfo.SessionKey);
    }

    /// <summary>
    /// Ends the session, and begins another with what the server knows. `isThere` is what she should come to instead of the lobby.
    /// </summary>
    protected void ComeAgain(Func<bool>? isThere = null)
    {
        AssetHost.Logout();
        AwaitTitle();
        LogIn(isThere);
    }

    protected void AwaitTitle()
    {
        Await(static () => !UIManager.IsAlive || !UIManager.Instance.IsLoaded<UILobby>(), 60);
        Await(static () => UIManager.IsAlive && !UIManager.Instance.IsOpened<UIPatchDownload>() && Stands<UITitle>(), 120);
    }

    protected void LogIn(Func<bool>? isThere = null, int uid = Uid)
    {
        GameMain.SkipTutorial = true;
        TaskManager.Instance.GetTask<LoginTask>()!.StartLoginWithAccountCheckPellam($"{uid}", Token);
        Await(() =>
        {
            if (isThere?.Invoke() == true)
                return true;
            // The rest of the data is asked for once.
            if (UIManager.Instance.IsOpened<UIPatchDownload>() && Stands<UIPopup_System>())
                The<UIPopup_System>().OkButton.Tap();
            return IsHome() && isThere == null;
        });
    }

    protected void Open<T>() where T : UIBase
    {
        UIManager.Instance.OpenAsync<T>();
        Await(Stands<T>);
    }

    /// <summary>Whatever is open by now.</summary>
    protected void Return()
    {
        var quiet = 0;
        Await(() =>
        {
            if (!UIManager.CanInputLayer.CanInput)
                return false;
            if (!UIManager.Instance.IsLoaded<UILobby>() || UIManager.Instance.UIStack is not [UILobby])
                UIManager.Instance.ToLobby(null);
            else if (UIManager.Instance.OpenUIList.LastOrDefault(static screen => screen is not UILobby) is UIBase popup)
                UIManager.Instance.Close(popup);
            else
                return ++quiet > 30;
            quiet = 0;
            return false;
        }, 60);
    }

    protected static bool IsThere(string screen) =>
        UIManager.Instance.IsOpened(screen) && UIManager.Instance.Get(screen) is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;

    /// <summary>Its lobby, when all that is told there has been heard.</summary>
    protected void OpenEvent(long eventContentId)
    {
        DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.Stage, out var season);
        new EventLobbyUIOpener(season!).OpenUI();
        AwaitScreen<UIEventLobby>();
        Await(() => Stands<UIEventPlayGuide>() || !The<UIEventLobby>().playGuideButton.SceneObject.ActiveSelf
            || !UIEventPlayGuide.IsNew(eventContentId, EventContentType.Stage));
        world.Frames(90);
        AwaitScreen<UIEventLobby>();
    }

    /// <summary>Whatever is told on the way is closed.</summary>
    protected void AwaitScreen<T>() where T : UIBase => Await(static () =>
    {
        if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
            story.OnTouch();
        else if (UIManager.CanInputLayer.CanInput
            && UIManager.Instance.OpenUIList.FirstOrDefault(static screen => screen is not (T or UILobby or UIEventLobby)) is { IsAnimationEnd: true } told)
            told.OnAndroidBackButton();
        return UIManager.Instance.OpenUIList is [T { IsAnimationEnd: true }] && UIManager.CanInputLayer.CanInput;
    }, 120);

    /// <summary>What the lobby tells by itself is closed, one after another.</summary>
    protected void HearNews()
    {
        world.Frames(30);
        Await(static () =>
        {
            foreach (var name in new[] { nameof(UINotice), nameof(UIPopup_Guide), nameof(UIPopup_System),
                nameof(UIPopup_NonEquipmentItem) })
                if (UIManager.Instance.IsOpened(name) && UIManager.Instance.Get(name) is { IsAnimationEnd: true } news)
                    news.OnAndroidBackButton();
            return !The<UILobby>().IsSequencing && UIManager.Instance.OpenUIList.Count == 1 && UIManager.CanInputLayer.CanInput;
        });
    }

    /// <summary>Whatever a stage opens is open then.</summary>
    private protected static void WinAll(ServerCall call) =>
        call.Change(Books.Stages).Histories.AddRange(DataManager.Need<CampaignData>().GetAllStage()
            .Select(stage => new CampaignStageHistoryDB
            {
                AccountServerId = call.Account,
                StageUniqueId = stage.Id,
                Star1Flag = true,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = call.Now,
            }));

    /// <summary>The first team, once more for another kind of battle, and strong enough for it.</summary>
    private protected static void StandReadyFor(ServerCall call, EchelonType type, int level = 40)
    {
        call.Change(Books.Echelons).Add(new EchelonDB(call.Read(Books.Echelons)[0]) { EchelonType = type });
        foreach (var student in call.Change(Books.Characters))
            student.Level = level;
    }

    protected T Ask<T>(RequestPacket request, SessionKey? key) where T : ResponsePacket
    {
        request.SessionKey = key;
        return Guest.Read<T>(game.Run(request.Protocol, JsonService.SerializePlainObject(request)));
    }
}
