using System.Diagnostics;
using Zorv.ContentBuilder;
using Zorv.Engine.Testing;
using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>The game on a device of its own, without a window and on a manual clock, with servers of its own.</summary>
internal sealed class Device : IDisposable
{
    private static readonly Lazy<ContentBuilder.World> Built = new(static () => WorldBuilder.Build());

    private static readonly Lazy<ServerTables> Tables = new(static () =>
        new ServerTables(Path.Combine(Built.Value.Served, "TableBundles")));

    private const string ClockFile = "clock";

    /// <summary>In years. A clock that tells more is damaged.</summary>
    private const int LongestPast = 3;

    /// <summary>
    /// Roads begin at noon: none should see the day end, with its shops and its stamps. And on a 24th: a month's parts greet differently.
    /// </summary>
    private static readonly DateTime Noon = new(DateTime.Today.Year, DateTime.Today.Month, 24, 12, 0, 0);

    private readonly World world = new();
    private readonly GameServer game;
    private readonly ContentServer content;
    private readonly Action<LogKind, string, Exception?> listener;
    private readonly List<string> faults = [], refusals = [];

    /// <summary>
    /// `past` is what another run has left, `away` days ago; `level`, if any, what the account has reached since; `day` the next of that
    /// number in a month; with the same `luck`, the server's dice fall the same.
    /// </summary>
    public Device(Trouble trouble, string? past, int level = 0, int day = 0, int luck = 1, double away = 0)
    {
        if (past != null)
            DeviceFiles.Copy(past, world.Folder);
        // The server's time passes as fast as the game's, and goes on where that run was left: whatever others walk meanwhile takes nothing
        // off what is counted down there.
        var start = TimeOf(past).AddDays(away);
        while (day > 0 && start.Day != day)
            start = start.AddDays(1);
        game = new GameServer(Path.Combine(world.Folder, "server", "accounts.db"), Tables.Value)
        {
            Spoil = trouble.SpoilCall,
            Clock = () => start.AddSeconds(Time.UnscaledNow),
            Random = new PseudoRandom(luck)
        };
        if (level > 0)
            Rise(level);
        content = ContentServer.Start(Built.Value.Served, 0, app =>
        {
            trouble.Between(app);
            game.Map(app);
        }).GetAwaiter().GetResult();
        listener = (kind, text, error) =>
        {
            if (kind == LogKind.Warning && text.Contains(" was refused: ", StringComparison.Ordinal))
                lock (refusals)
                    refusals.Add(text);
            // The loader may say what is wrong with the broken thing.
            if (error == null || trouble.IsMeantBy($"{text} {error.Message}"))
                return;
            lock (faults)
                faults.Add($"{text}: {error.GetType().Name}: {error.Message}{Where(error)}");
        };
        Log.Written += listener;
        // Every server calls its first account 1: what the last device knew of its own would pass for this one's.
        ZorvAccount.Instance.Enter(0);
        AssetLoader.Between = trouble.Between;
        Folders.BuiltIn = Built.Value.BuiltIn;
        Machine.Reach = static () => NetworkReach.Local;
        ServerInfoDataRepository.GivenUrl = content.ServerInfoUrl;
        // In real time, which stands nearly still here. Only a client that waits for a silent server needs to give up soon; a busy machine
        // may be slow.
        var isSilent = trouble is { IsOver: false, Harm: Harm.Silent };
        WebCallMessage.LongestSeconds = isSilent ? 3 : 60;
        WebCall.LongestSilence = isSilent ? 3 : 60;
        GameMain.UseEncryptPacket = false;
        Screen.Resize(1280, 720);
        Entry.Register();
        UIManager.CanInputLayer.ForceTouchOn();
        Scenes.Load(Entry.FirstScene);
    }

    private static DateTime TimeOf(string? past) =>
        past != null && Path.Combine(past, ClockFile) is var file && File.Exists(file)
        && long.TryParse(File.ReadAllText(file), out var ticks)
        && ticks >= Noon.Ticks && ticks < Noon.AddYears(LongestPast).Ticks ? new(ticks) : Noon;

    public string Folder => world.Folder;

    /// <summary>The server's time.</summary>
    public DateTime Now => game.Clock();

    /// <summary>Once.</summary>
    public void Refuse(Protocol call)
    {
        var usual = game.Spoil;
        game.Spoil = asked =>
        {
            if (asked != call)
                return usual(asked);
            game.Spoil = usual;
            return WireFault.Error(WebAPIErrorCode.AccountCurrencyCannotAffordCost);
        };
    }

    /// <summary>How often the server is asked for it from now on.</summary>
    public Func<int> Count(Protocol call)
    {
        var usual = game.Spoil;
        var count = 0;
        game.Spoil = asked =>
        {
            count += asked == call ? 1 : 0;
            return usual(asked);
        };
        return () => count;
    }

    /// <summary>Looks at the device's only account, or changes it, behind its player's back.</summary>
    public void AtServer(Action<ServerCall> deed) => game.Change(1, deed);

    /// <summary>Her students rise with her, and the stages that people of that level have mastered lie behind her.</summary>
    private void Rise(int level)
    {
        Give(level);
        AtServer(call =>
        {
            call.Change(Books.Characters).ForEach(student => student.Level = level);
            // The first visits' stories are known by then.
            call.Change(Books.Stories).Groups.AddRange(DataManager.GetTable<ContentsScenarioExcelTable>().Rows()
                .SelectMany(static row => row.GetScenarioGroupIdArray())
                .Select(static group => new ScenarioGroupHistoryDB { ScenarioGroupUqniueId = group }));
            var campaign = DataManager.Need<CampaignData>();
            var known = call.Change(Books.Stages).Histories;
            foreach (var row in campaign.GetAllStage().Where(row => row.RecommandLevel <= level && row.FixedEchelonId == 0
                && !known.Exists(stage => stage.StageUniqueId == row.Id)))
            {
                var history = CampaignService.CreateStageHistoryDB(call.Account, campaign.GetStageInfo(row.Id)!);
                history.Star1Flag = true;
                history.Star2Flag = true;
                history.Star3Flag = true;
                history.ClearTurnRecord = 1;
                history.FirstClearRewardReceive = history.LastPlay = call.Now;
                known.Add(history);
            }
        });
    }

    public void Give(int level, params ParcelInfo[] gifts) => AtServer(call =>
    {
        call.Ledger.Change(call.Ledger.Account).Level = level;
        call.Change(Books.Purse).AccountLevel = level;
        call.Ledger.Give(gifts);
    });

    /// <summary>Exceptions, of which the player may know nothing yet.</summary>
    public IReadOnlyList<string> Faults
    {
        get
        {
            lock (faults)
                return [.. faults];
        }
    }

    /// <summary>What the server has answered with a no.</summary>
    public IReadOnlyList<string> Refusals
    {
        get
        {
            lock (refusals)
                return [.. refusals];
        }
    }

    public IEnumerable<string> LastLines => world.Lines.TakeLast(8);

    private static string Where(Exception error) =>
        new StackTrace(error, true).GetFrames().FirstOrDefault(static frame => frame.GetFileName() != null) is StackFrame frame
        ? $" ({Path.GetFileName(frame.GetFileName())}:{frame.GetFileLineNumber()})" : "";

    /// <summary>What the disks hold at this moment, if the power fails now.</summary>
    public string Snapshot()
    {
        var kept = Directory.CreateTempSubdirectory("zorv-cut-").FullName;
        DeviceFiles.Copy(world.Folder, kept);
        File.WriteAllText(Path.Combine(kept, ClockFile), $"{game.Clock().Ticks}");
        return kept;
    }

    /// <summary>Ends the game, and keeps what it wrote.</summary>
    public string Leave()
    {
        var now = game.Clock();
        GameLoop.Close();
        Stop();
        File.WriteAllText(Path.Combine(world.Folder, ClockFile), $"{now.Ticks}");
        var kept = Directory.CreateTempSubdirectory("zorv-past-").FullName;
        DeviceFiles.Copy(world.Folder, kept);
        Pasts.Keep(kept);
        world.Dispose();
        return kept;
    }

    private void Stop()
    {
        UIManager.CanInputLayer.ForceTouchOn();
        // The next start is another process: it knows nothing of a cut-in in whose middle this one ended.
        SkillTimelinePlayer.ReleaseExSkillTransitionPlayer();
        Log.Written -= listener;
        AssetLoader.Between = null;
        ServerInfoDataRepository.GivenUrl = "";
        content.DisposeAsync().AsTask().Wait();
        game.Dispose();
    }

    public void Dispose()
    {
        Stop();
        world.Dispose();
    }
}
