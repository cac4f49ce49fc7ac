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
        {
            game.On<CommonCheatRequest, CommonCheatResponse>((call, _) =>
            {
                prepare(call);
                return new();
            });
            Ask<CommonCheatResponse>(new CommonCheatRequest(), key);
        }

        Scenes.Load(Entry.FirstScene);
        LogIn();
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
            // The rest of the data is asked for once; today's stamps can wait.
            if (UIManager.Instance.IsOpened<UIPatchDownload>() && Stands<UIPopup_System>())
                The<UIPopup_System>().Tap("OkButtonNormal");
            if (Stands<UIAttendance>())
                The<UIAttendance>().OnBack();
            return Stands<UILobby>();
        });
    }

    protected T Ask<T>(RequestPacket request, SessionKey? key) where T : ResponsePacket
    {
        request.SessionKey = key;
        return Guest.Read<T>(game.Run(request.Protocol, JsonService.SerializePlainObject(request)));
    }
}
