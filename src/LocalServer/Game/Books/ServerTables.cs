using System.Diagnostics;

namespace Zorv.LocalServer;

/// <summary>
/// The design tables by which calls are settled: a set of its own, read once from the archives that clients download. The client in the
/// same process clears its set at each start and patch. Without a folder there are none, which is enough for calls that ask none.
/// A test may stand between: its reader answers with tables of its own. `isPatient` leaves all cores but one to what else begins.
/// </summary>
public sealed class ServerTables(string? folder, Func<ILogicDataReader, ILogicDataReader>? between = null, bool isPatient = false)
{
    private const int MostRehearsals = 15, SpeedUp = 8, PauseMilliseconds = 800;

    private readonly Task<DataManager.Registry> loading = Task.Run(() => Load(folder, between, isPatient));
    private bool hasFought;

    /// <summary>Until the result is disposed, every accessor and rule that this thread asks answers from here.</summary>
    public DataManager.Scope Use() => DataManager.Use(loading.GetAwaiter().GetResult());

    /// <summary>A whole battle, within `Use`. Several servers may have the same tables.</summary>
    public BattleSummary Fight(BattleSetting setting)
    {
        lock (loading)
        {
            Volatile.Write(ref hasFought, true);
            BattleDefinitions.Current.LoadForSimulation();
            return HeadlessBattle.Run(setting);
        }
    }

    /// <summary>
    /// The first battle takes ten times as long as later ones: it reads its skills, and its code isn't ready. So some are fought for nothing,
    /// beside the server's work, before a player waits for a real one, until they are fast.
    /// </summary>
    public void Rehearse(Func<BattleSetting> setUp)
    {
        if (Interlocked.Exchange(ref hasFought, true))
            return;
        Beside.Run("A rehearsal", () =>
        {
            Beside.Try("Students' skills", ReadSkills);
            var first = Time();
            for (var i = 1; i < MostRehearsals; i++)
            {
                // Only in such pauses the runtime makes faster what has run often, and the game's own code comes first.
                Thread.Sleep(PauseMilliseconds);
                if (Time() * SpeedUp < first)
                    return;
            }
        });

        TimeSpan Time()
        {
            var start = Stopwatch.GetTimestamp();
            Beside.Try("A rehearsal", FightOnce);
            return Stopwatch.GetElapsedTime(start);
        }

        // A rival may bring any student.
        void ReadSkills()
        {
            using var tables = Use();
            foreach (var id in DataManager.Get<CharacterData>()?.GetCharacterIdsByStudentAndReleaseFilter().ToList() ?? [])
                lock (loading)
                    BattleDefinitions.Current.Skills.LoadSkillData(id, 0, 0, true);
        }

        void FightOnce()
        {
            using var tables = Use();
            using var nobody = Player.Use(new NoPlayer());
            Fight(setUp());
        }
    }

    private static DataManager.Registry Load(string? folder, Func<ILogicDataReader, ILogicDataReader>? between, bool isPatient)
    {
        if (folder == null)
            return DataManager.LoadAside();
        var reader = new BundleLogicDataReader(new TableArchiveFolder(folder)) { Cores = isPatient ? 1 : Environment.ProcessorCount };
        using var _ = TableLoader.ReadAside(between?.Invoke(reader) ?? reader);
        reader.BuildCache();
        IEnumerable<IReadOnlyList<Action>> waves = [.. GameTables.Waves, OnlyHere];
        // What stands in one wave is loaded side by side.
        if (isPatient)
            waves = waves.SelectMany(static wave => wave).Select(static load => (Action[])[load]);
        var tables = DataManager.LoadAside(waves);
        using (DataManager.Use(tables))
            GroundModuleRepository.Instance.Load("");
        reader.ClearCache();
        return tables;
    }

    /// <summary>What clients never ask, or load with the screen that needs it.</summary>
    private static readonly Action[] OnlyHere =
    [
        DataManager.LoadDataFromAsset<CouponStuffData>,
        DataManager.LoadDataFromAsset<CumulativeTimeRewardData>,
        DataManager.LoadDataFromAsset<DefaultSettingData>,
        DataManager.LoadDataFromAsset<EmblemData>,
        DataManager.LoadDataFromAsset<LimitedStageData>,
        DataManager.LoadDataFromAsset<MailData>,
        DataManager.LoadDataFromAsset<MiniGameShootingData>,
        DataManager.LoadDataFromAsset<MiniGameTableBoardData>,
    ];
}
