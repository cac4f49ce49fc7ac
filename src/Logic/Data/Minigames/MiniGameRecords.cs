/*
 * Records that the minigame data hands out: a stage copied from its row, a song that gathers its
 * stages by difficulty, and a mission that joins its row with the dates of its event's season. The
 * constructors do the work and throw on data that doesn't fit, such as two stages of one
 * difficulty or a date that can't be read. Both public mission constructors that take a row end in
 * the private one, which expects finished dates.
 */
namespace Zorv.Data;

/// <summary>One stage of a minigame.</summary>
public abstract class MiniGameStageData
{
    /// <summary>
    /// Lets code that holds only the base type tell which minigame the stage belongs to.
    /// </summary>
    public abstract EventContentType ContentType { get; }

    public long UniqueId { get; set; }
    public long RhythmBgmId { get; set; }
    public string PresetName { get; set; } = "";
    /// <summary>
    /// The initial values in this class last only when a stage is made without a row; the
    /// constructor that takes a row overwrites them all.
    /// </summary>
    public Difficulty StageDifficulty { get; set; } = Difficulty.Hard;
    public bool IsSpecial { get; set; }
    public long OpenStageScoreAmount { get; set; }
    public long MaxHp { get; set; } = 10000;
    public long MissDamage { get; set; } = 500;
    public long CriticalHPRestoreValue { get; set; } = 50;
    public long MaxScore { get; set; } = 10000000;
    public long FeverScoreRate { get; set; } = 2;
    public long NoteScoreRate { get; set; } = 9000;
    public long ComboScoreRate { get; set; } = 1000;
    public long AttackScoreRate { get; set; } = 7000;
    public float FeverCriticalRate { get; set; } = 3;
    public float FeverAttackRate { get; set; } = 2;
    public long MaxHpScore { get; set; } = 100000;
    public string RhythmFileName { get; set; } = "Dummy";
    public string ArtLevelSceneName { get; set; } = "ArtLevel/mb_02_beach_p01_d";
    public string ComboImagePath { get; set; } = "";
}

public class MiniGameRhythmData : MiniGameStageData
{
    public MiniGameRhythmData()
    {
    }

    /// <summary>
    /// Copies property by property. One that is added to the base class needs a line here as well,
    /// or stages from the table keep its initial value.
    /// </summary>
    public MiniGameRhythmData(MiniGameRhythmExcel row)
    {
        UniqueId = row.UniqueId;
        RhythmBgmId = row.RhythmBgmId;
        PresetName = row.PresetName;
        StageDifficulty = row.StageDifficulty;
        IsSpecial = row.IsSpecial;
        OpenStageScoreAmount = row.OpenStageScoreAmount;
        MaxHp = row.MaxHp;
        MissDamage = row.MissDamage;
        CriticalHPRestoreValue = row.CriticalHPRestoreValue;
        MaxScore = row.MaxScore;
        FeverScoreRate = row.FeverScoreRate;
        NoteScoreRate = row.NoteScoreRate;
        ComboScoreRate = row.ComboScoreRate;
        AttackScoreRate = row.AttackScoreRate;
        FeverCriticalRate = row.FeverCriticalRate;
        FeverAttackRate = row.FeverAttackRate;
        MaxHpScore = row.MaxHpScore;
        RhythmFileName = row.RhythmFileName;
        ArtLevelSceneName = row.ArtLevelSceneName;
        ComboImagePath = row.ComboImagePath;
    }

    public override EventContentType ContentType => EventContentType.MiniGameRhythm;
}

/// <summary>A song, with a stage for each of its difficulties.</summary>
public class MiniGameRhythmBgmInfo
{
    public MiniGameRhythmBgmExcel Excel;
    /// <summary>
    /// Empty for a song without stages, so a lookup by difficulty has to allow for a miss.
    /// </summary>
    public Dictionary<Difficulty, MiniGameRhythmData> DifficultyGameData = [];

    /// <summary>
    /// Expects only stages of this song and doesn't compare their RhythmBgmId; the caller picks
    /// them.
    /// </summary>
    public MiniGameRhythmBgmInfo(MiniGameRhythmBgmExcel row, IEnumerable<MiniGameRhythmData> stages)
    {
        Excel = row;
        foreach (var stage in stages)
            if (!DifficultyGameData.TryAdd(stage.StageDifficulty, stage))
                throw new DataException($"bgm : {row.Bgm} difficulty : {stage.StageDifficulty} already exist ");
    }

    /// <summary>
    /// One stage's flag speaks for the whole song. The count is checked first because First throws
    /// on an empty dictionary.
    /// </summary>
    public bool IsSpecial() => DifficultyGameData.Count > 0 && GetSpecialRhythmData().IsSpecial;

    /// <summary>
    /// Takes the first stage the dictionary yields without looking at its flag, and throws when the
    /// song has none.
    /// </summary>
    public MiniGameRhythmData GetSpecialRhythmData() => DifficultyGameData.Values.First();
}

/// <summary>A mission of an event's minigame. Its reward can be taken while the event is extended.</summary>
public class MiniGameMissionInfo : MissionInfo
{
    public MiniGameMissionInfo()
    {
    }

    /// <summary>
    /// The season row holds its dates as text. They are parsed before the private constructor runs,
    /// so an unreadable one throws and no mission is made.
    /// </summary>
    public MiniGameMissionInfo(MiniGameMissionExcel row, EventContentSeasonExcel season)
        : this(row, Date(season.EventContentOpenTime), Date(season.EventContentCloseTime), Date(season.ExtensionTime))
    {
    }

    /// <summary>
    /// Here the season's dates are already parsed and go through as they are.
    /// </summary>
    public MiniGameMissionInfo(MiniGameMissionExcel row, EventContentSeasonInfo season)
        : this(row, season.OpenTime, season.CloseTime, season.ExtensionTime)
    {
    }

    private MiniGameMissionInfo(MiniGameMissionExcel row, DateTime open, DateTime close, DateTime extension)
    {
        Id = row.Id;
        EventContentId = row.EventContentId;
        Category = row.Category;
        ResetType = row.ResetType;
        ToastDisplayType = row.ToastDisplayType;
        Description = row.Description;
        IsVisible = row.ViewFlag;
        ToastImagePath = row.ToastImagePath;
        DisplayOrder = row.DisplayOrder;
        Shortcuts = row.GetShortcutUIArray();
        StartDate = open;
        // If an event closes on day 10 and its extension ends on day 17, a mission with
        // IsCompleteExtensionTime ends on day 17 and any other on day 10.
        EndDate = row.IsCompleteExtensionTime ? extension : close;
        EventContentExtensionDate = extension;
        AccountState = row.AccountType;
        AccountLevel = row.AccountLevel;
        PreMissionIds = [.. row.GetPreMissionIdArray()];
        CompleteConditionType = row.CompleteConditionType;
        CompleteConditionCount = row.CompleteConditionCount;
        CompleteConditionParameters = [.. row.GetCompleteConditionParameterArray()];
        // Type, id and amount are parallel columns of the row; the length of the type column is
        // passed for all three.
        Rewards = RowValues.Parcels(row.MissionRewardParcelTypeLength, row.MissionRewardParcelType, row.MissionRewardParcelId,
            i => row.MissionRewardAmount(i));
    }

    public long EventContentId { get; set; }
    public DateTime EventContentExtensionDate { get; set; }

    /// <summary>
    /// Measures against the extension and not against EndDate: a mission that ended on day 10 still
    /// pays out on day 15 when the extension lasts until day 17.
    /// </summary>
    public override bool CanReceiveReward(DateTime serverTime) => TimeService.Between(serverTime, StartDate, EventContentExtensionDate);

    /// <summary>
    /// A null from the parser becomes an exception that quotes the text, so a mission never gets a
    /// missing date.
    /// </summary>
    private static DateTime Date(string text) =>
        RowValues.Date(text) ?? throw new DataException("EventContentSeason Data Parse Error : " + text);
}
