using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A player's evening without screens: the client's own request classes and account, and a server.</summary>
public abstract class PlayedByCalls : IAsyncDisposable
{
    private protected readonly World world = new() { Pace = 1 / 1000f };
    private protected readonly Play play;
    private readonly DataManager.Scope tables;

    protected PlayedByCalls()
    {
        play = new Play(world);
        tables = play.Server.Tables.Use();
        play.Server.Clock = () => Now;
        play.Server.Random = new PseudoRandom(4);
        ServerClock.Source = () => Now;
        NetworkHost.SyncProgressMissions = ZorvAccount.Instance.SyncProgressMissions;
        NetworkHost.SyncOpenConditions = ZorvAccount.Instance.OpenCondition.Sync;
    }

    protected DateTime Now { get; set; } = new(2026, 3, 4, 19, 0, 0);

    private protected static ZorvAccount Account => ZorvAccount.Instance;

    public async ValueTask DisposeAsync()
    {
        GC.SuppressFinalize(this);
        tables.Dispose();
        await play.DisposeAsync();
        world.Dispose();
    }

    /// <summary>Sends a call as a screen would, and waits for its end.</summary>
    private protected T Run<T>(Action<T>? fill = null) where T : AbstractNetworkTask, new()
    {
        var task = NetworkTaskManager.CreateTask<T>();
        fill?.Invoke(task);
        TaskState? end = null;
        NetworkTaskManager.Request(task, state => end = state);
        Assert.True(world.Until(() => end != null, 30), $"{typeof(T).Name} never ended.");
        return task;
    }

    /// <summary>Whatever was known of the last account is forgotten before, or has to be forgotten on the way.</summary>
    private protected void Enter(int uid = Play.Uid, bool forgets = true)
    {
        Account.Initialize();
        if (forgets)
            Account.Enter(0);
        Assert.NotNull(play.LogIn(uid: uid));
        Run<AccountAuthNetworkTask>();
        Run<AccountLoginSyncNoPartNetworkTask>();
        Run<ItemListNetworkTask>();
        Run<MissionListNetworkTask>();
        Run<GuideMissionSeasonListNetworkTask>();
        Run<FriendListNetworkTask>();
        Run<AcademyGetInfoNetworkTask>();
        Run<TimeAttackDungeonLobbyNetworkTask>();
        Account.MailBox.Initialize(false);
        Run<MailListNetworkTask>(static task => task.Request.IsDescending = true);
    }
}
