using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A player who stands in the lobby and goes on from there.</summary>
public abstract class PlayerAtHome : WholeClient
{
    private const int Uid = 4711;
    private const string Token = "a guest's own token";

    protected string Story => $"{UIManager.CanInputLayer.GetInputLayerString()} {string.Join(", ", UIManager.Instance.OpenUIList.Select(static screen => screen.Name))}\n{string.Join("\n", world.Lines.TakeLast(12))}";

    protected void Await(Func<bool> condition, float seconds = 30) => Assert.True(world.Until(condition, seconds), Story);

    protected static bool Stands<T>() where T : UIBase => UIManager.Instance.IsOpened<T>() && UIManager.Instance.Get<T>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;

    protected static T The<T>() where T : UIBase => UIManager.Instance.Get<T>()!;

    /// <summary>An account with a name, so that the client comes straight home. `prepare` gives the server's account what a test needs.</summary>
    private protected void GoHome(Action<ServerCall>? prepare = null)
    {
        var ticket = Ask<QueuingGetTicketResponse>(new QueuingGetTicketRequest { PellamUID = Uid, PellamToken = Token }, null);
        var key = Ask<AccountCheckPellamResponse>(new AccountCheckPellamRequest { EnterTicket = ticket.EnterTicket }, null).SessionKey;
        key = Ask<AccountCreateResponse>(new AccountCreateRequest(), key).SessionKey;
        Ask<AccountNicknameResponse>(new AccountNicknameRequest { Nickname = "Mina" }, key);
        if (prepare != null)
            AtServer(prepare, key);

        Scenes.Load(Entry.FirstScene);
        LogIn();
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

    /// <summary>Ends the session, and begins another with what the server knows.</summary>
    protected void ComeAgain()
    {
        AssetHost.Logout();
        Await(static () => !Stands<UILobby>());
        LogIn();
    }

    private void LogIn()
    {
        Await(static () => UIManager.IsAlive && UIManager.Instance.IsOpened<UITitle>() && !UIManager.Instance.IsOpened<UIPatchDownload>() && Stands<UITitle>(), 120);
        GameMain.SkipTutorial = true;
        TaskManager.Instance.GetTask<LoginTask>()!.StartLoginWithAccountCheckPellam($"{Uid}", Token);
        Await(static () =>
        {
            // The rest of the data is asked for once.
            if (UIManager.Instance.IsOpened<UIPatchDownload>() && Stands<UIPopup_System>())
                The<UIPopup_System>().Tap("OkButtonNormal");
            return IsHome();
        });
    }

    /// <summary>Today's stamps can wait, as often as the lobby offers them.</summary>
    protected static bool IsHome()
    {
        if (Stands<UIAttendance>())
            The<UIAttendance>().OnBack();
        return Stands<UILobby>();
    }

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
