/*
 * Checks the arithmetic of scores and rewards: rhythm songs, arena ranks and pay, club assistance
 * and friend search. For a song, Play turns a string of letters into the summary a player would
 * send, LoadSong supplies the stage, and the services work out or verify the score. The other
 * tests give the table rows they need and compare one computed amount. Tables are static data, so
 * they are described before they are loaded and disposed after each test.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

[Collection("Static game data")]
public sealed class ScoreTests : IDisposable
{
    private static readonly DateTime Noon = new(2024, 1, 15, 12, 0, 0);
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>
    /// With these rates a song is worth up to 900 for notes, 100 for combos and 50 for life before
    /// Fever, which doubles a note. Life starts at 1000; a Miss takes 300 and a Critical gives back
    /// 100.
    /// </summary>
    private MiniGameStageData LoadSong()
    {
        tables.With("MiniGameRhythm",
            new
            {
                UniqueId = 1L,
                RhythmBgmId = 3L,
                MaxScore = 1000L,
                FeverScoreRate = 2L,
                NoteScoreRate = 9000L,
                ComboScoreRate = 1000L,
                AttackScoreRate = 7500L,
                MaxHpScore = 50L,
                MaxHp = 1000L,
                MissDamage = 300L,
                CriticalHPRestoreValue = 100L
            })
            .With("MiniGameRhythmBgm", new { RhythmBgmId = 3L, EventContentId = 5L, BgmLength = 60L });
        Assert.True(tables.Load<MiniGameData>().TryGetMiniGame(1, out var stage));
        return stage;
    }

    /// <summary>One letter a note: Critical, critical in Fever, Attack, Miss, or - for one that was never judged.</summary>
    private static MinigameRhythmSummary Play(string notes)
    {
        // The lambda changes this variable, so the records are made once by ToArray. Running the
        // query again would carry the old combo on.
        var combo = 0;
        var records = notes.Select(note => new MinigameJudgeRecord
        {
            JudgeGradeOfThisNote = note switch
            {
                'C' or 'F' => JudgeGrade.Critical,
                'A' => JudgeGrade.Attack,
                'M' => JudgeGrade.Miss,
                _ => JudgeGrade.None,
            },
            CurrentCombo = combo = note is 'M' or '-' ? 0 : combo + 1,
            IsFeverOn = note == 'F',
        }).ToArray();
        return new()
        {
            TotalNoteCount = notes.Length,
            CriticalCount = notes.Count(note => note is 'C' or 'F'),
            AttackCount = notes.Count(note => note == 'A'),
            MissCount = notes.Count(note => note == 'M'),
            MinigameJudgeRecords = records,
        };
    }

    /// <summary>
    /// Each of four notes is worth 225, and an Attack seven tenths of that: 157.5, cut to 157. In
    /// FCFC two notes count double: 450 + 225 + 450 + 225 = 1350. CM-C ends with 1000 - 300 + 100 =
    /// 800 life, which is 40 of 50; the note never judged costs no life but breaks the combo.
    /// </summary>
    [Theory]
    [InlineData("CCCC", 900 + 100 + 50, 0, true)]
    [InlineData("C", 900 + 50, 0, true)]
    [InlineData("AAAA", 630 + 100 + 50, 0, true)]
    [InlineData("FCFC", 1350 + 100 + 50, 1, true)]
    [InlineData("CM-C", 450 + 0 + 40, 0, false)]
    [InlineData("MMMA", 157 + 0 + 5, 0, false)]
    public void A_song_is_worth_its_notes_its_combos_and_what_life_is_left(string notes, long score, long fevers, bool isFullCombo)
    {
        var stage = LoadSong();
        var summary = Play(notes);
        summary.HPBonusScore = MiniGameService.CountHpBonus(summary.MinigameJudgeRecords, stage)!.Value;
        var result = MiniGameService.CreateMiniGameResult(5, 1, summary)!;
        Assert.Equal((score, fevers, isFullCombo), (result.TotalScore, result.FeverCount, result.AllCombo));

        // The player's own claim has to agree with the computed result, so both fields are set
        // before the check.
        summary.FinalScore = score;
        summary.IsFullCombo = isFullCombo;
        Assert.True(MiniGameService.IsValidRhythmStage(5, 1, Noon, null, result, summary));
        var history = MiniGameService.CreateMiniGameHistoryDB(Noon, result, null);
        // The song lasts 60 seconds. A second play exactly 60 seconds after the first is refused,
        // and one second later it is accepted.
        Assert.False(MiniGameService.IsValidRhythmStage(5, 1, Noon.AddSeconds(60), [history], result, summary));
        Assert.True(MiniGameService.IsValidRhythmStage(5, 1, Noon.AddSeconds(61), [history], result, summary));
        // A claim one point too high is refused. This comes last because it spoils the summary for
        // other checks.
        summary.FinalScore++;
        Assert.False(MiniGameService.IsValidRhythmStage(5, 1, Noon, null, result, summary));
    }

    /// <summary>
    /// CCMC leaves 800 life and so a bonus of 40, not 50, and its last combo is 1, so 4 is
    /// impossible. AMMMMA fails even without a bonus: four misses take 1200 of 1000 life, yet notes
    /// are still judged afterwards.
    /// </summary>
    [Theory]
    [InlineData("CCMC", 40, 0, true)]
    [InlineData("CCMC", 50, 0, false)]
    [InlineData("CCMC", 40, 3, false)]
    [InlineData("AMMMMA", 0, 0, false)]
    public void A_song_keeps_no_more_life_and_combo_than_its_notes_left(string notes, long bonus, int added, bool isPossible)
    {
        var stage = LoadSong();
        var summary = Play(notes);
        summary.HPBonusScore = bonus;
        summary.MinigameJudgeRecords[^1].CurrentCombo += added;
        Assert.Equal(isPossible, MiniGameService.IsPossibleRhythmRun(summary, stage));
    }

    /// <summary>
    /// 3000 stands for three tenths: rank 100 becomes 70, but never more than the last argument, so
    /// 50 wins there. The result does not fall below rank 1.
    /// </summary>
    [Theory]
    [InlineData(3000, 100, 50, 50)]
    [InlineData(3000, 100, 90, 70)]
    [InlineData(9999, 1, 50, 1)]
    public void Opponents_stand_some_share_above(long relative, long rank, long last, long expected) =>
        Assert.Equal(expected, ArenaDBService.CalcRelativeRank(relative, rank, last));

    /// <summary>
    /// Only full minutes since Noon pay, 2 each: 10 minutes and 59 seconds give 10 + 20 = 30. After
    /// 90 minutes 190 is cut to the maximum of 100. Rank 9 has no reward row and keeps its 10.
    /// </summary>
    [Theory]
    [InlineData(1, 10, "12:10:59", 30)]
    [InlineData(1, 10, "13:30:00", 100)]
    [InlineData(9, 10, "13:30:00", 10)]
    public void A_rank_pays_by_the_minute(long rank, long existing, string now, long expected)
    {
        tables.WithConstants().With("ConstArena", new { TimeRewardMaxAmount = 100L })
            .With("ArenaReward", new
            {
                UniqueId = 1L,
                ArenaRewardType = "Time",
                RankStart = 1L,
                RankEnd = 5L,
                RewardParcelType = new[] { "Currency" },
                RewardParcelUniqueId = new[] { 4L },
                RewardParcelAmount = new[] { 2L }
            });
        tables.Load<ConstData>();
        tables.Load<ArenaData>();
        Assert.Equal(expected, ArenaDBService.CalculateCumulativeTimeReward(rank, existing, Noon.Date + TimeSpan.Parse(now), Noon)!.Amount);
    }

    [Theory]
    [InlineData(29, 20, 100)]
    [InlineData(-50, 0, 0)]
    public void What_is_lent_to_the_club_earns_by_period_and_by_use(int hours, long forTerm, long forRent)
    {
        static object Reward(string type, long amount) =>
            new
            {
                ClanRewardType = type,
                EchelonType = "Raid",
                RewardParcelType = "Currency",
                RewardParcelId = 1L,
                RewardParcelAmount = amount
            };
        tables.With("ClanAssistSlot", Slot(1, 10 * 3600), Slot(2, 0)).With("ClanReward", Reward("AssistTerm", 10), Reward("AssistRent", 5));
        var clan = tables.Load<ClanData>();
        // The single & runs both lookups, so both out variables are certain to be set; with && the
        // use of endless below would not compile.
        Assert.True(clan.TryGetAssistDataBySlotId(1, out var slot) & clan.TryGetAssistDataBySlotId(2, out var endless));
        // The slot's period is 10 hours, so 29 hours hold two full ones: 2 × 10 = 20. Thirty rents
        // at 5 would make 150, but the slot's limit is 100. A deploy date in the future earns
        // nothing.
        var lent = new ClanAssistSlotDB { EchelonType = EchelonType.Raid, DeployDate = Noon, TotalRentCount = forRent == 0 ? 0 : 30 };
        Assert.Equal(forTerm, ClanService.GetAssistCumulativeReward(clan, slot!, lent, Noon.AddHours(hours))?.Sum(parcel => parcel.Amount)
            ?? 0);
        Assert.Equal(forRent, ClanService.GetAssistRentReward(clan, slot!, lent)?.Sum(parcel => parcel.Amount) ?? 0);
        // A period of 0 seconds gives no reward at all instead of a division by zero.
        Assert.Null(ClanService.GetAssistCumulativeReward(clan, endless!, lent, Noon.AddHours(hours)));

        static object Slot(long id, long period) =>
            new { SlotId = id, EchelonType = "Raid", SlotNumber = id, AssistTermRewardPeriodFromSec = period, AssistRewardLimit = 100L };
    }

    [Fact]
    public void Friends_are_searched_by_bands_of_levels()
    {
        // The levels include the neighbours 30 and 31, and 40 and 41. Each must lie within the
        // range that its own search option is turned back into.
        foreach (var level in new[] { 1, 30, 31, 40, 41, 100 })
        {
            tables.WithConstants();
            tables.Load<ConstData>();
            FriendSearchService.ConvertSearchLevelOption(FriendSearchService.LevelToSearchLevelOption(level), 0, out var from, out var to);
            Assert.InRange(level, from, to);
        }
    }
}
