/*
 * Keeps the player's cleared-stage records for two kinds of dungeon, decides from them which
 * stages can be entered, and starts battles there. The generic base holds one record per stage and
 * notices when a new record changes the stars; the derived classes tell it how to read a stage id
 * and a star count from their record type. Server answers come in through SyncHistories and
 * SyncHistory, and the checks for open stages then read those records together with the data
 * tables. A battle begins with StartBattle, which hands BattleEntry a set-up built by the static
 * SetUp. The weekly kind also keeps the extra stages of a day and the seed state for drawing gifts
 * during a battle.
 */
namespace Zorv.App;

/// <summary>The way through a kind of dungeon: which stages the player has cleared, which are open, and into a battle there.</summary>
public abstract class DungeonTask<THistory> : ITask where THistory : class
{
    /// <summary>
    /// Keyed by what StageOf gives, so a stage has at most one record. A key's presence alone
    /// counts as cleared in the checks below, whatever its stars.
    /// </summary>
    private readonly Dictionary<long, THistory> histories = [];

    /// <summary>The stages were never asked for.</summary>
    public bool NeedToSync { get; private set; } = true;

    /// <summary>The stage whose stars the last battle has changed; its entry plays them.</summary>
    public long LatestClearStageId { get; private set; }

    /// <summary>The change is told once.</summary>
    public long TakeLatestClear()
    {
        // Read before the reset; a second call gives 0 until SyncHistory meets changed stars
        // again.
        var stage = LatestClearStageId;
        LatestClearStageId = 0;
        return stage;
    }

    public void Initialize() => histories.Clear();

    public void Release() => histories.Clear();

    public THistory? FindHistory(long stageId) => histories.GetValueOrDefault(stageId);

    public bool HasHistoryDB(long stageId) => histories.ContainsKey(stageId);

    /// <summary>
    /// Replaces the whole set, and null leaves it empty. Should a stage occur twice, the later
    /// record wins. LatestClearStageId stays as it is, since a full list says nothing about the
    /// last battle.
    /// </summary>
    public void SyncHistories(List<THistory>? records)
    {
        NeedToSync = false;
        histories.Clear();
        foreach (var record in records ?? [])
            histories[StageOf(record)] = record;
    }

    public void SyncHistory(THistory? record)
    {
        if (record == null)
            return;
        var stageId = StageOf(record);
        // Must run before the new record is stored, or it would be compared with itself. A stage
        // without a record counts as 0 stars: going from none to 2 marks the stage, while going
        // from 3 to 3 resets the mark to 0.
        LatestClearStageId = StarsOf(record) == (FindHistory(stageId) is THistory before ? StarsOf(before) : 0) ? 0 : stageId;
        histories[stageId] = record;
    }

    protected abstract long StageOf(THistory record);

    protected abstract long StarsOf(THistory record);
}

/// <summary>Dungeons that are open on some days of the week.</summary>
public sealed class WeekDungeonTask : DungeonTask<WeekDungeonStageHistoryDB>
{
    private List<long> additionalStages = [];
    private DateTime additionalSince;

    // The server draws the gifts of a battle; the same seed shows the player which unit held which.

    private int seed, sequence;
    private Dictionary<string, List<ParcelInfo>>? moduleRewards;

    private static WeekDungeonData Dungeons => DataManager.Need<WeekDungeonData>();

    protected override long StageOf(WeekDungeonStageHistoryDB record) => record.StageUniqueId;

    /// <summary>
    /// The record holds no star count, so the stars are counted from the row's goals: with three
    /// goals of which two are achieved, the result is 2. A stage without a row has 0.
    /// </summary>
    protected override long StarsOf(WeekDungeonStageHistoryDB record) => !Dungeons.TryGetDungeonExcel(record.StageUniqueId, out var row) ? 0
        : Enumerable.Range(0, row.StarGoalLength)
        .Count(i => WeekDungeonService.StarGoalAchieved(row.StarGoal(i), row.StarGoalAmount(i),
            WeekDungeonService.GetRecordCount(record, row.StarGoal(i)), true));

    /// <summary>The server opens a stage of a dungeon that is closed, for this day.</summary>
    public void AddAdditionalStages(List<long>? stageIds)
    {
        // The new list replaces the former one; null takes all extra stages away.
        additionalStages = stageIds ?? [];
        additionalSince = ServerClock.Now;
    }

    /// <summary>
    /// The list isn't emptied when the day ends. It just stops counting once the server's clock is
    /// on another day than the one on which it came.
    /// </summary>
    public bool IsAdditionalOpen(long stageId) =>
        additionalStages.Contains(stageId) && TimeService.IsSameDay(additionalSince, ServerClock.Now);

    /// <summary>Closed today but for single stages.</summary>
    public bool IsOnlyAdditional(WeekDungeonType type) =>
        !Dungeons.GetOpenWeekDungeonTypes(ServerClock.Now).Contains(type) && AdditionalOf(type).Any();

    private IEnumerable<WeekDungeonExcel> AdditionalOf(WeekDungeonType type) =>
        Dungeons.FindDungeons(type).Where(row => IsAdditionalOpen(row.StageId));

    /// <summary>What there is to choose from today.</summary>
    public IEnumerable<WeekDungeonExcel> StagesOf(WeekDungeonType type) =>
        IsOnlyAdditional(type) ? AdditionalOf(type) : Dungeons.FindDungeons(type);

    /// <summary>Whatever day it is.</summary>
    public bool IsReached(long stageId) => IsAdditionalOpen(stageId)
        || Dungeons.TryGetDungeonExcel(stageId, out var row) && (row.PrevStageId == 0 || HasHistoryDB(row.PrevStageId));

    public bool IsStageOpen(long stageId) => Dungeons.TryGetDungeonExcel(stageId, out var row) && IsStageOpen(row);

    /// <summary>
    /// A previous stage that has no row sets no condition. Otherwise it needs a record, and that
    /// holds for extra stages too: being opened for the day replaces the weekday condition, not
    /// this one.
    /// </summary>
    private bool IsStageOpen(WeekDungeonExcel row) =>
        (!Dungeons.TryGetDungeonExcel(row.PrevStageId, out var before) || HasHistoryDB(before.StageId))
        && (Dungeons.GetOpenWeekDungeonTypes(ServerClock.Now).Contains(row.WeekDungeonType) || IsAdditionalOpen(row.StageId));

    public bool CanPlayStage(long stageId) => Dungeons.TryGetDungeonExcel(stageId, out var row) && IsStageOpen(row) && IsCostAvailable(row);

    /// <summary>Each kind takes tickets of its own beside the action points.</summary>
    public static bool IsCostAvailable(WeekDungeonExcel row) =>
        WeekDungeonData.GetCurrencyTypeForWeekDungeonType(row.WeekDungeonType) is var ticket and not CurrencyTypes.Invalid
        && Dungeons.TryGetEnterCost(row.StageId, out var costs) && new[] { CurrencyTypes.ActionPoint, ticket }.All(type =>
            costs?.Find(cost => cost.Key.Type == ParcelType.Currency && cost.Key.Id == (long)type) is ParcelInfo cost
            && ZorvAccount.Instance.GetCurrentCurrency(type) >= cost.Amount);

    // For the hints that lead here.

    public bool IsOpenForShortcut(long stageId) =>
        Dungeons.TryGetDungeonExcel(stageId, out var row) && !NeedsIntroduction(row.WeekDungeonType)
        && (Dungeons.IsOpen(ServerClock.Now, row.WeekDungeonType) || IsAdditionalOpen(stageId))
        && (row.PrevStageId == 0 || HasHistoryDB(row.PrevStageId));

    public static bool IsOpenForShortcut(WeekDungeonType type) => !NeedsIntroduction(type) && Dungeons.IsOpen(ServerClock.Now, type);

    /// <summary>
    /// The three chases share one introduction, so having seen it for one of them settles it for
    /// the others.
    /// </summary>
    private static bool NeedsIntroduction(WeekDungeonType type) =>
        ZorvAccount.Instance.ScenarioHistory.NeedToShowContentsScenario(type switch
        {
            WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC => "Chaser_Enter",
            WeekDungeonType.FindGift => "WeekDungeon_FindGift_Enter",
            WeekDungeonType.Blood => "WeekDungeon_Blood_Enter",
            _ => "",
        });

    // Battles.

    public static BattleSetting SetUp(long stageId, long echelonNumber)
    {
        if (!Dungeons.TryGetDungeonExcel(stageId, out var row))
            throw new DataException($"There is no dungeon {stageId}.");
        var team = WeekDungeonData.GetEchelonTypeForWeekDungeonType(row.WeekDungeonType);
        return BattleSettingFactory.CreateOtherBattle(stageId, row.GroundId, BattleService.GetBattleTypes(team), team, echelonNumber, null);
    }

    /// <summary>
    /// The gift state is set inside the set-up, so each run of it starts the draws again from the
    /// given sequence.
    /// </summary>
    public void StartBattle(long stageId, long echelonNumber, int battleSeed, int battleSequence) => BattleEntry.Start(() =>
    {
        moduleRewards = Dungeons.FindGroundModuleRewards(stageId, false);
        seed = battleSeed;
        sequence = battleSequence;
        return SetUp(stageId, echelonNumber);
    }, nameof(UIFormation), nameof(UIWeekDungeonStageSelect));

    /// <summary>What appears where a unit with a gift has fallen; empty for one without.</summary>
    public string PickModuleRewardEffect(string uniqueId)
    {
        if (moduleRewards?.GetValueOrDefault(uniqueId) is not { Count: > 0 } candidates)
            return "";
        // Each draw uses the seed with the next sequence number, so the result depends on the
        // order of calls: from sequence 5, the first unit with gifts draws with 5 and the second
        // with 6. Units without candidates have returned above and use up no number. The position
        // in the list serves as the key, which lets the pick index the candidates directly.
        var drawn = candidates[(int)GachaService.PickOne(
            [.. candidates.Select(static (candidate, i) => KeyValuePair.Create((long)i, candidate.Probability.RawValue))],
            new PseudoRandom(seed, sequence++))];
        return DataManager.Need<GroundData>().TryGetModuleReward(uniqueId, out var effects, false)
            ? effects!.Find(effect => effect.Parcel.Key == drawn.Key && effect.Parcel.Amount == drawn.Amount).ModelPath ?? "" : "";
    }

    /// <summary>The bosses that still wait on the way, the nearest first. None outside a chase.</summary>
    public static IEnumerable<string>? GetCharacterTexturesForChaser(Battle battle)
    {
        if (battle.BattleType is not (BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC))
            return null;
        var characters = DataManager.Need<CharacterData>();
        var centre = battle.PlayerGroup.Center;
        var bosses = new List<(string Texture, float Distance)>();
        // Spawn points that haven't spawned yet stand for the bosses still ahead. The squared
        // distance is enough, because it sorts in the same order as the real one.
        foreach (var point in battle.Ground.Stage.Sections.SelectMany(static section => section.AllEnemySpawnPoints).OfType<SpawnPoint>())
            if (!point.Spawned && characters.TryGetCharacterData(point.SpawnData.SpawnTemplateId, out var row)
                && row.TacticEntityType is TacticEntityType.Champion or TacticEntityType.Boss)
                bosses.Add((row.TextureBoss, (point.Position - centre).SqrMagnitude));
        // Null also when no boss is left, so a caller never gets an empty sequence.
        return bosses.Count == 0 ? null : bosses.OrderBy(static boss => boss.Distance).Select(static boss => boss.Texture);
    }
}

/// <summary>Dungeons of the schools, open all week.</summary>
public sealed class SchoolDungeonTask : DungeonTask<SchoolDungeonStageHistoryDB>
{
    private static SchoolDungeonData Dungeons => DataManager.Need<SchoolDungeonData>();

    protected override long StageOf(SchoolDungeonStageHistoryDB record) => record.StageUniqueId;

    protected override long StarsOf(SchoolDungeonStageHistoryDB record) => record.BestStarRecord;

    /// <summary>
    /// The first stage of a row of stages is reached without any record, as its previous id finds
    /// no row.
    /// </summary>
    public bool IsReached(long stageId) => Dungeons.TryGetDungeonExcel(stageId, out var row)
        && (!Dungeons.TryGetDungeonExcel(row.PrevStageId, out var before) || HasHistoryDB(before.StageId));

    public bool IsStageOpen(long stageId) =>
        IsReached(stageId) && ZorvAccount.Instance.OpenCondition.IsAvailable(OpenConditionContent.SchoolDungeon);

    public static BattleSetting SetUp(long stageId, long echelonNumber)
    {
        if (!Dungeons.TryGetDungeonExcel(stageId, out var row))
            throw new DataException($"There is no dungeon {stageId}.");
        // The team's type follows from the stage's row and in turn decides the battle types, so a
        // stage without a row can't be set up and throws.
        var team = SchoolDungeonData.GetEchelonTypeForSchoolDungeonStage(row);
        return BattleSettingFactory.CreateOtherBattle(stageId, row.GroundId, BattleService.GetBattleTypes(team), team, echelonNumber, null);
    }

    public void StartBattle(long stageId, long echelonNumber) =>
        BattleEntry.Start(() => SetUp(stageId, echelonNumber), nameof(UIFormation), nameof(UISchoolDungeonStageSelect));
}
