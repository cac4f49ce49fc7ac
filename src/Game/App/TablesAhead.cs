namespace Zorv.App;

/// <summary>
/// Loads the tables that lie on the device while the start still asks its servers whether they are the newest. They count only
/// if the patcher has left their archives as they were.
/// </summary>
public sealed class TablesAhead
{
    /// <summary>Whether the servers admitted only released characters the last time. Some accessors leave out the others.</summary>
    private const string Key = "IsReleaseCharacterOnly";

    private static TablesAhead? current;

    private readonly string state = Describe();
    private readonly BundleLogicDataReader reader = new(new Installed()) { Cores = Math.Max(1, Environment.ProcessorCount / 2) };
    private readonly Task<DataManager.Registry> work;

    private TablesAhead() => work = Task.Factory.StartNew(Load, CancellationToken.None, TaskCreationOptions.LongRunning,
        TaskScheduler.Default);

    public static bool IsUnderWay => current is { work.IsCompleted: false };

    /// <summary>Once the language is known. The first start has nothing to load yet.</summary>
    public static void Begin()
    {
        if (!bool.TryParse(Settings.Get(Key), out var isReleasedOnly)
            || !BundleLogicDataReader.Cached.All(static archive => File.Exists(TablePatchStrategy.PathOf(archive))))
            return;
        SharedConfiguration.Holder.Load(isReleasedOnly);
        current = new();
    }

    /// <summary>False when the tables must be loaded as if this had never begun.</summary>
    public static bool Take()
    {
        var made = current;
        current = null;
        if (ServerInfoDataRepository.Instance.GetConfig(GameMain.lastServer,
            Entry.Version)?.IsProductionAddressables is not bool isReleasedOnly)
            return false;
        SharedConfiguration.Holder.Load(isReleasedOnly);
        Remember($"{isReleasedOnly}");
        if (made is not { work.IsCompletedSuccessfully: true } || made.state != Describe())
            return false;
        made.reader.UseInstalled();
        TableLoader.Instance.UseTableReader(made.reader);
        DataManager.TakeAhead(made.work.Result);
        return true;
    }

    private static void Remember(string isReleasedOnly)
    {
        if (Settings.Get(Key) == isReleasedOnly)
            return;
        Settings.Set(Key, isReleasedOnly);
        Settings.Save();
    }

    private DataManager.Registry Load()
    {
        using var _ = TableLoader.ReadAside(reader);
        reader.BuildCache();
        return DataManager.LoadAside([[static () => BattleDefinitions.Current.Load()], .. GameTables.Waves]);
    }

    /// <summary>All that the accessors depend on.</summary>
    private static string Describe() =>
        string.Join('|', BundleLogicDataReader.Cached.Select(static archive => new FileInfo(TablePatchStrategy.PathOf(archive)))
        .Select(static file => file.Exists ? $"{file.Length} {file.LastWriteTimeUtc.Ticks}" : "")
        .Append($"{GameSetting.Language} {SharedConfiguration.Holder.IsReleaseCharacterOnly}"));

    /// <summary>The archives that are read whole; there is no catalog yet that could name others.</summary>
    private sealed class Installed : ITableArchives
    {
        public string FindArchive(string relativePath) => "";

        public string GetFilePath(string archive) => TablePatchStrategy.PathOf(archive);
    }
}
