/*
 * Merges a song's record, its chart, an optional event season and the player's options into one
 * object that the other rhythm classes read. Create turns raw table numbers into seconds, units
 * and points, and the private init setters keep them fixed from then on. The notes take their
 * timing from MusicBPM, the score its points and life, the stage the look of the marks. A plain
 * new() holds defaults only, which the score uses until its Reset.
 */
namespace Zorv.Minigames;

/// <summary>What a song is made of: its music, its chart's numbers, and what the player wants.</summary>
public sealed class MinigameRhythmSetting
{
    private const string UsualVictory = "ui/uiminigamerhythmvictory";

    /// <summary>
    /// Indexed by the numeric value of NoteScaleOption, so the order must match that enum: 0 gives
    /// 2, 1 gives 1.5, 2 gives 1. A value outside this range throws in Create.
    /// </summary>
    private static readonly float[] noteScales = [2, 1.5f, 1];

    public MiniGameRhythmBgmInfo? BgmInfo { get; private init; }
    public string MusicTitle { get; private init; } = "";
    public string AlbumCoverPath { get; private init; } = "";

    /// <summary>Seconds.</summary>
    public int MusicLength { get; private init; }

    /// <summary>Beats a minute.</summary>
    public float MusicBPM { get; private init; } = 120;
    public long EventContentId { get; private init; }
    public string VictoryUIPrefabName { get; private init; } = UsualVictory;

    // The chart.

    public long UniqueId { get; private init; }
    public Difficulty GameDifficulty { get; private init; }
    public string GameDifficultyText { get; private init; } = "";
    public bool IsSpecial { get; private init; }
    public string CharacterSpineName { get; private init; } = "";
    public long MaxHPValue { get; private init; }
    public long MaxHPScore { get; private init; }
    public long HPDeductValue { get; private init; }
    public long HPRestoreValue { get; private init; }
    public long FeverScoreRate { get; private init; } = 1;

    /// <summary>What a hit adds to the gauge, as a share of one note.</summary>
    public float FeverCriticalRate { get; private init; }
    /// <summary>
    /// The score divides either rate by the number of notes: with a rate of 2 and 100 notes a hit
    /// adds 0.02, so about 50 such hits fill the gauge.
    /// </summary>
    public float FeverAttackRate { get; private init; }
    /// <summary>
    /// Points for an attack hit, on the scale where a critical one counts 10.
    /// </summary>
    public int AttackScoreValue { get; private init; }
    /// <summary>
    /// Create multiplies by the rate before it divides, since dividing whole numbers first would
    /// drop the remainder.
    /// </summary>
    public long NoteMaxScore { get; private init; }
    public long ComboMaxScore { get; private init; }

    // The player.

    public bool AutoPlay { get; private init; }

    /// <summary>Units by which a note comes nearer in a second, before the stage changes that.</summary>
    public float NoteSpeed { get; private init; } = 4;

    /// <summary>Seconds; above 0 notes are due earlier.</summary>
    public float MusicOffset { get; private init; }
    public bool IsUINoteFlip { get; private init; }
    public float NoteScaleValue { get; private init; } = 1.5f;
    public bool FeverOn { get; private init; } = true;
    public bool SoundEffectOn { get; private init; } = true;

    /// <summary>
    /// Without a season the event id is the song's own, and a missing or empty prefab name leaves
    /// UsualVictory. The attack rate loses its fraction: 7500 becomes 7 points. Option levels are
    /// scaled: a NoteSpeed of 40 becomes 4 units a second, an OffsetLevel of 6 becomes 0.1 seconds.
    /// </summary>
    public static MinigameRhythmSetting Create(MiniGameRhythmBgmInfo song, MinigameRhythmOption option, MiniGameRhythmData chart,
        EventContentSeasonInfo? season) => new()
        {
            BgmInfo = song,
            MusicTitle = ScreenLooks.Localize(song.Excel.BgmNameText),
            AlbumCoverPath = song.Excel.StageSelectImagePath,
            MusicLength = song.Excel.BgmLength,
            MusicBPM = song.Excel.Bpm,
            EventContentId = season?.EventContentId ?? song.Excel.EventContentId,
            VictoryUIPrefabName = season?.MinigameVictoryPrefabName is { Length: > 0 } name ? name : UsualVictory,

            UniqueId = chart.UniqueId,
            GameDifficulty = chart.StageDifficulty,
            GameDifficultyText = RhythmLooks.NameOf(chart.StageDifficulty),
            IsSpecial = chart.IsSpecial,
            CharacterSpineName = chart.ComboImagePath,
            MaxHPValue = chart.MaxHp,
            MaxHPScore = chart.MaxHpScore,
            HPDeductValue = chart.MissDamage,
            HPRestoreValue = chart.CriticalHPRestoreValue,
            FeverScoreRate = chart.FeverScoreRate,
            FeverCriticalRate = chart.FeverCriticalRate,
            FeverAttackRate = chart.FeverAttackRate,
            AttackScoreValue = (int)(chart.AttackScoreRate / 1000),
            NoteMaxScore = chart.MaxScore * chart.NoteScoreRate / BasisPoint.Multiplier,
            ComboMaxScore = chart.MaxScore * chart.ComboScoreRate / BasisPoint.Multiplier,

            AutoPlay = option.AutoPlayOn,
            NoteSpeed = option.NoteSpeed / 10f,
            MusicOffset = option.OffsetLevel / 60f,
            IsUINoteFlip = option.NotePresetIndex == MinigameNoteColor.Set2,
            NoteScaleValue = noteScales[(int)option.NoteScaleOption],
            FeverOn = option.FeverOn == ToggleValue.On,
            SoundEffectOn = option.SoundEffectOn == ToggleValue.On,
        };
}
