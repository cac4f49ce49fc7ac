/*
 * Plays the music event against a local server through a Guest and checks what the server pays and
 * refuses. xUnit makes a new instance for each test, so each begins with a fresh guest that
 * Dispose lets go. Deeds and records are put in through guest.Do, requests go through guest.Ask or
 * guest.Refusal, and time passes when guest.Now is set. The steps inside a test build on each
 * other: a stage must be opened, then entered, then given time before its result is accepted.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>What the minigames share: missions of their own, one entry at a time, and records that go with their run.</summary>
public sealed class MinigameTests : IDisposable
{
    /// <summary>
    /// Event id that the requests carry. Sending another one, as the weekly test does with 1, must
    /// be refused.
    /// </summary>
    private const long Music = 801;
    /// <summary>
    /// The first chart of the event. Stage + 1 is the chart after it, which stays closed until this
    /// one has brought points.
    /// </summary>
    private const long Stage = 80101;
    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    /// <summary>
    /// Asks the server anew at each reading, so a check made after the clock moved sees the new
    /// state and not a kept answer.
    /// </summary>
    private MiniGameMissionListResponse Missions =>
        guest.Ask<MiniGameMissionListResponse>(new MiniGameMissionListRequest { EventContentId = Music });

    /// <summary>
    /// Claims a whole category at once and gives back the ids that this claim paid. What was paid
    /// before is not among them, so two calls in a row show what the first one left.
    /// </summary>
    private List<long> Take(MissionCategory category) => guest.Ask<MiniGameMissionMultipleRewardResponse>(
        new MiniGameMissionMultipleRewardRequest
        {
            MissionCategory = category,
            EventContentId = Music
        }).AddedHistoryDBs!.ConvertAll(history => history.MissionUniqueId);

    /// <summary>Screens call them by it: "No.4".</summary>
    [Fact]
    public void Each_goal_of_an_event_has_a_number_of_its_own()
    {
        using var _ = SampleWorld.Tables.Use();
        // Both tables go into one sequence, so a number used by a minigame goal and again by an
        // ordinary goal of the same event is found too. The query is lazy and runs in the
        // assertion, while the tables are still in use.
        var numbers = DataManager.GetTable<MiniGameMissionExcelTable>().Rows().Select(static row => (row.EventContentId, row.DisplayOrder))
            .Concat(DataManager.GetTable<EventContentMissionExcelTable>().Rows().Select(static row => (row.EventContentId, row.DisplayOrder)));
        Assert.Empty(numbers.GroupBy(static number => number).Where(static same => same.Count() > 1).Select(static same => same.Key));
    }

    [Fact]
    public void Weekly_goals_pay_once_and_begin_anew_on_monday_at_four()
    {
        var gems = guest.Purse.CurrencyDict[CurrencyTypes.GemBonus];
        // One deed with an amount of 6 completes two goals, 8011001 and 8012001. The first is the
        // weekly one, the second stays paid after Monday.
        guest.Do(call => call.Did(MissionCompleteConditionType.Reset_ClearStageRhythm, 6, Stage));
        Assert.Equal([8011001, 8012001], Missions.ProgressDBs!.Where(static progress => progress.Complete)
            .Select(static progress => progress.MissionUniqueId).Order());
        // The general list knows nothing of them.
        Assert.DoesNotContain(guest.Ask<MissionListResponse>(new MissionListRequest()).ProgressDBs!,
            static progress => progress.MissionUniqueId == 8011001);

        // The goal is complete, but the request names the wrong event. The refusal must take
        // nothing away: the next claim still pays it.
        Assert.Equal(WebAPIErrorCode.MissionRewardInvalid,
            guest.Refusal(new MiniGameMissionRewardRequest { MissionUniqueId = 8011001, EventContentId = 1 }));
        Assert.Equal([8011001], Take(MissionCategory.MiniGameEvent));
        // The wider category brings just what is left, since 8011001 was paid a moment ago.
        Assert.Equal([8012001], Take(MissionCategory.All));
        // 90 is the sum of both rewards, so a goal paid twice or not at all would show here.
        Assert.Equal(gems + 90, guest.Purse.CurrencyDict[CurrencyTypes.GemBonus]);
        Assert.Equal(WebAPIErrorCode.MissionCannotComplete,
            guest.Refusal(new MiniGameMissionRewardRequest { MissionUniqueId = 8011001, EventContentId = Music }));

        // This is a Monday. At 3:59 the old week still holds, one minute later the new one begins.
        guest.Now = new(2026, 3, 9, 3, 59, 0);
        Assert.Contains(8011001, Missions.MissionHistoryUniqueIds!);
        guest.Now = new(2026, 3, 9, 4, 0, 0);
        guest.LogIn();
        // The paid weekly goal leaves the history, while the other stays. Its progress must be
        // gone as well, or the 6 of last week would make it payable again.
        Assert.Equal([8012001], Missions.MissionHistoryUniqueIds!);
        Assert.DoesNotContain(Missions.ProgressDBs!, static progress => progress.MissionUniqueId == 8011001);
    }

    [Fact]
    public void A_song_counts_for_the_chart_that_was_entered_and_once()
    {
        var enter = new MiniGameEnterStageRequest { EventContentId = Music, UniqueId = Stage };
        Assert.Equal(WebAPIErrorCode.MiniGameStageIsNotOpen, guest.Refusal(enter));
        // Writes the clear of campaign stage 1011106 straight into the book. That opens the first
        // chart, but not the second, as the next refusal shows.
        guest.Do(static call => call.Change(Books.Stages).Histories.Add(new()
        {
            StageUniqueId = 1011106,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = call.Now
        }));
        Assert.Equal(WebAPIErrorCode.MiniGameStageIsNotOpen,
            guest.Refusal(new MiniGameEnterStageRequest { EventContentId = Music, UniqueId = Stage + 1 }));
        guest.Ask<MiniGameEnterStageResponse>(new MiniGameEnterStageRequest { EventContentId = Music, UniqueId = Stage });

        var notes = 0;
        // The number of notes is read from the chart itself, so the run below fits it exactly.
        guest.Do(_ => notes = MinigameBeatmapData.Load("Stroll_Normal").NoteList.Count);
        var songs = Played(notes);
        // Nobody plays faster than the music.
        Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, Refusal(Stage, songs));
        // Enough time for the song has now passed, so the refusals that follow have other reasons
        // than haste.
        guest.Now += TimeSpan.FromMinutes(5);
        Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, Refusal(Stage + 1, songs));
        // Part of a chart is no song. The sum of very many combos runs over: each point would be worth thousands.
        foreach (var count in new[] { 8, notes - 1, 65_537 })
            Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, Refusal(Stage, Played(count)));
        // One point more than the server reckons is refused. The summary is used again, so the
        // point is taken off before the true result is sent.
        songs.FinalScore++;
        Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, Refusal(Stage, songs));
        songs.FinalScore--;
        // The refused results before it have not used up the entry, for this one is still
        // accepted.
        guest.Ask<MiniGameResultResponse>(new MiniGameResultRequest { EventContentId = Music, UniqueId = Stage, Summary = songs });
        guest.Now += TimeSpan.FromMinutes(5);
        // Time has passed again, so what is missing now is a new entry: one entry pays for one
        // result.
        Assert.Equal(WebAPIErrorCode.MiniGameStageInvalidResult, Refusal(Stage, songs));

        var told = guest.Ask<MiniGameStageListResponse>(new MiniGameStageListRequest { EventContentId = Music }).MiniGameHistoryDBs!;
        Assert.Equal((songs.FinalScore, true), (told.Single().AccumulatedScore, told.Single().IsFullCombo));
        // The points open the next chart.
        guest.Ask<MiniGameEnterStageResponse>(new MiniGameEnterStageRequest { EventContentId = Music, UniqueId = Stage + 1 });
    }

    private WebAPIErrorCode Refusal(long stage, MinigameRhythmSummary run) =>
        guest.Refusal(new MiniGameResultRequest { EventContentId = Music, UniqueId = stage, Summary = run });

    /// <summary>Without a fault, and without the rush of the last notes.</summary>
    private MinigameRhythmSummary Played(int notes)
    {
        var run = new MinigameRhythmSummary
        {
            TotalNoteCount = notes,
            CriticalCount = notes,
            IsFullCombo = true,
            MaxCombo = notes,
            HPBonusScore = 100_000,
            MinigameJudgeRecords = [.. Enumerable.Range(0, notes).Select(static i => new MinigameJudgeRecord
            {
                NoteIndex = i,
                CurrentCombo = i + 1,
                JudgeGradeOfThisNote = JudgeGrade.Critical
            })],
        };
        // The score comes from the same service that the server side uses, for whatever count was
        // given. A run of 8 notes thus has a fitting score and is refused for its length, not for
        // a wrong sum.
        guest.Do(_ => run.FinalScore = MiniGameService.CreateMiniGameResult(Music, Stage, run)!.TotalScore);
        return run;
    }
}
