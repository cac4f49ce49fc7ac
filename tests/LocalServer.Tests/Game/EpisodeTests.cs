using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Episodes of the story browser, settled by the server.</summary>
[Collection(World.Collection)]
public sealed class EpisodeTests : IAsyncLifetime
{
    private const long First = 101, Second = 102;

    private readonly World world = new();
    private readonly Play play;
    private readonly DataManager.Scope tables;

    public EpisodeTests()
    {
        play = new Play(world);
        tables = play.Server.Tables.Use();
        play.Server.Clock = () => Now;
        play.Server.Random = new PseudoRandom(3);
        AssetHost.ServerTime = () => Now;
        NetworkHost.SyncProgressMissions = ZorvAccount.Instance.SyncProgressMissions;
        NetworkHost.SyncOpenConditions = ZorvAccount.Instance.OpenCondition.Sync;
    }

    private DateTime Now { get; set; } = new(2026, 3, 4, 19, 0, 0);

    private static ZorvAccount Account => ZorvAccount.Instance;

    public ValueTask InitializeAsync() => ValueTask.CompletedTask;

    public async ValueTask DisposeAsync()
    {
        tables.Dispose();
        await play.DisposeAsync();
        world.Dispose();
    }

    /// <summary>Sends a call as a screen would, and waits for its end.</summary>
    private T Run<T>(Action<T>? fill = null) where T : AbstractNetworkTask, new()
    {
        var task = NetworkTaskManager.CreateTask<T>();
        fill?.Invoke(task);
        TaskState? end = null;
        NetworkTaskManager.Request(task, state => end = state);
        Assert.True(world.Until(() => end != null, 30), $"{typeof(T).Name} never ended.");
        return task;
    }

    private void Enter()
    {
        Account.Initialize();
        Account.Enter(0);
        Assert.NotNull(play.LogIn());
        Run<AccountAuthNetworkTask>();
        Run<AccountLoginSyncNoPartNetworkTask>();
        Run<ItemListNetworkTask>();
        Run<MissionListNetworkTask>();
        Run<GuideMissionSeasonListNetworkTask>();
        Run<FriendListNetworkTask>();
        Account.MailBox.Initialize(false);
        Run<MailListNetworkTask>(static task => task.Request.IsDescending = true);
    }

    private static long Gems => Account.GetCurrentAssetCount(new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.Gem, 1));

    [Fact]
    public void An_episode_pays_once_and_opens_the_next()
    {
        Enter();
        var episodes = DataManager.Need<ScenarioModeData>().GetExcels(ScenarioModeTypes.Main)!.ToDictionary(static row => row.ModeId);
        var (first, second) = (episodes[First], episodes[Second]);
        Assert.Equal((true, false), (Account.CanWatchScenarioMode(first), Account.CanWatchScenarioMode(second)));
        var before = Gems;
        Run<ScenarioClearNetworkTask>(static task => task.Id = First);
        Assert.Equal((before + 40, true, true), (Gems, Account.ScenarioHistory.Cleared(First), Account.CanWatchScenarioMode(second)));
        Run<ScenarioClearNetworkTask>(static task => task.Id = First);
        Assert.Equal(before + 40, Gems);
        // Its battle wasn't fought.
        Run<ScenarioClearNetworkTask>(static task => task.Id = Second);
        Assert.False(Account.ScenarioHistory.Cleared(Second));
    }
}
