/*
 * Starts a client against a content server and a game server that share one web application, and
 * takes both down again. The constructor needs the world first, because the accounts database lies
 * in its folder; InitializeAsync then starts the server and points the client's static settings at
 * it. Stands and IsHome are conditions for derived tests to ask until they hold.
 */
using Microsoft.AspNetCore.Builder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>The game as its players have it, on the sample world and without a window, with servers of its own.</summary>
public abstract class WholeClient : IAsyncLifetime
{
    private protected readonly World world = new();
    private protected readonly GameServer game;
    private protected ContentServer server = null!;

    protected WholeClient() => game = new GameServer(Path.Combine(world.Folder, "accounts.db"), SampleWorld.Tables);

    /// <summary>What stands between client and servers.</summary>
    protected virtual void Between(WebApplication app)
    {
    }

    public async ValueTask InitializeAsync()
    {
        // Port 0 lets the system pick a free one. Between runs ahead of game.Map, so what a
        // derived class adds is registered before the game's own routes.
        server = await ContentServer.Start(SampleWorld.Built.Served, 0, app =>
        {
            Between(app);
            game.Map(app);
        });
        Folders.BuiltIn = SampleWorld.Built.BuiltIn;
        Machine.Reach = static () => NetworkReach.Local;
        ServerInfoDataRepository.GivenUrl = server.ServerInfoUrl;
        // IsAlive is asked first, so that Instance is touched only while there is a manager.
        world.WorksAlone = static () => TaskManager.IsAlive
            && TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler is BattleSceneHandler fight && fight != null
            && fight.BattleState == BattleSceneState.InBattle;
        Screen.Resize(1280, 720);
        Entry.Register();
        UIManager.CanInputLayer.ForceTouchOn();
    }

    public async ValueTask DisposeAsync()
    {
        GC.SuppressFinalize(this);
        // This address is static and would otherwise outlive the server it names.
        ServerInfoDataRepository.GivenUrl = "";
        UIManager.CanInputLayer.ForceTouchOn();
        // The server goes before the game it hands calls to, and the world last, since its folder
        // holds the game's database.
        await server.DisposeAsync();
        game.Dispose();
        world.Dispose();
    }

    protected static bool Stands<T>() where T : UIBase =>
        UIManager.Instance.IsOpened<T>() && UIManager.Instance.Get<T>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;

    /// <summary>The day begins with its stamps, and what they bring.</summary>
    protected static bool IsHome()
    {
        // Back goes to the topmost screen, which may lie over the board, and only once its
        // animation has ended; several calls may pass before the lobby stands.
        if (UIManager.Instance.OpenUIList.Any(static screen => screen is AttendanceBoard) && UIManager.CanInputLayer.CanInput
            && UIManager.Instance.OpenUIList[^1] is { IsAnimationEnd: true } top)
            top.OnAndroidBackButton();
        return Stands<UILobby>();
    }
}
