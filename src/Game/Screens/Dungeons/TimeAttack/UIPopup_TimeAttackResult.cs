/*
 * Shows the score of a finished room and counts its total up from zero. SetData has to come before
 * OnOpened, whose routine runs towards the stored total and only then lights a record sign.
 * Leaving the popup clears the previous room from the account's time attack state and opens the
 * reward popup if there is anything to give.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What a closed room has earned, battle by battle. Its rewards are handed over when it is left.</summary>
public sealed class UIPopup_TimeAttackResult : UIBase
{
    private const float countSeconds = 0.8f;

    [Bind] public SceneObject SeasonBestIndicator = null!, BestRecordIndicator = null!, PracticeIndicator = null!;
    [Bind] public Label TotalScoreLabel = null!;
    [Bind] public Label[] battleLabels = [], HistoryScoreLabels = [];

    private long roomId, totalPointSum;

    private static TimeAttackDungeonObject State => ZorvAccount.Instance.TimeAttackObject;

    public void SetData(TimeAttackDungeonRoomDB room)
    {
        roomId = room.RoomId;
        totalPointSum = room.TotalPointSum;
        SeasonBestIndicator.SetActive(false);
        BestRecordIndicator.SetActive(false);
        PracticeIndicator.SetActive(room.IsPractice);
        SetTotalScoreLabel(0);
        // Runs over the score labels, so battleLabels needs at least as many entries. A battle
        // that is missing from the history, or a room without one, gets the fail text and a
        // slightly faded label.
        for (var i = 0; i < HistoryScoreLabels.Length; i++)
        {
            var battle = room.BattleHistoryDBs?.ElementAtOrDefault(i);
            battleLabels[i].Text = ScreenLooks.Localize("UI_TimeAttack_Battle", i + 1);
            HistoryScoreLabels[i].Text = battle == null ? ScreenLooks.Localize("UI_TimeAttack_TimeAttackHistory_RoomUnit_Fail")
                : Points(battle.TotalPoint);
            HistoryScoreLabels[i].Alpha = battle == null ? 0.86f : 1;
        }
    }

    private static string Points(long value) =>
        ScreenLooks.Localize("UIPopup_TimeAttackResultPoint", TimeAttackTexts.Points(value));

    private void SetTotalScoreLabel(long value) => TotalScoreLabel.Text = Points(value);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        StartRoutine(CoPointAni(countSeconds));
    }

    private IEnumerator CoPointAni(float duration)
    {
        // The test on duration keeps the division below from meeting zero; such a duration skips
        // straight to the final total. With 0.8 seconds and a total of 149400, the label reads
        // 74700 at 0.4.
        for (var elapsed = 0f; elapsed <= duration && duration > 0; elapsed += Time.Delta)
        {
            SetTotalScoreLabel((long)MathF.Round(totalPointSum * Math.Clamp(elapsed / duration, 0, 1)));
            yield return null;
        }
        // The last frame seldom lands exactly on the duration, and float arithmetic rounds large
        // totals, so the exact sum is written once more.
        SetTotalScoreLabel(totalPointSum);
        SetBestRecord();
    }

    private void SetBestRecord()
    {
        SeasonBestIndicator.SetActive(State.AchieveSeasonBestRecord);
        // The season's best outranks the day's, so at most one of the two signs is lit. The day's
        // sign also needs the best room of today to be this very room.
        BestRecordIndicator.SetActive(!State.AchieveSeasonBestRecord && State.FindTodayBestScoreRoomDBForUI()?.RoomId == roomId);
    }

    /// <summary>The lobby shows a room that the server has closed once.</summary>
    public override void OnBack()
    {
        base.OnBack();
        // Read before ClearPrevious, because the property belongs to the state that is cleared
        // there.
        var rewards = State.PreviousRoomRewards;
        State.ClearPrevious();
        if (rewards is { Count: > 0 })
            UIManager.Instance.OpenAsync<UIRewardPopup>(popup => popup.Initialize(rewards));
    }

    public override void Sample()
    {
        State.AchieveSeasonBestRecord = true;
        SetData(new TimeAttackDungeonRoomDB
        {
            BattleHistoryDBs = [new() { DefaultPoint = 100000, ClearTimePoint = 31000 },
            new() { DefaultPoint = 100000, ClearTimePoint = 18400 }]
        });
    }
}
