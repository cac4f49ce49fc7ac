namespace Zorv.Screens;

/// <summary>Repeats the best room of the day for tickets.</summary>
public sealed class UIPopup_TimeAttackSweep : UIBase
{
    [Bind] public Label TodayBestRecord = null!;
    [Bind] public UISmallParcelList rewards = null!;
    [Bind] public StageSweep stageSweep = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var best = ZorvAccount.Instance.TimeAttackObject.FindTodayBestScoreForSweep();
        TodayBestRecord.Text = TimeAttackTexts.Points(best);
        var dungeons = DataManager.Need<TimeAttackDungeonData>();
        rewards.ClearItems();
        rewards.SetList(best > 0 && dungeons.GetCurrentSeasonInfo(ServerClock.Now) is TimeAttackDungeonSeasonInfo season
            ? ParcelService.Summarize(dungeons.GetRewardsFromTotalPointSum(season.Id, best), true) : []);
        rewards.StandInTheMiddle();
        stageSweep.InitializeTimeAttack();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        TimeAttackSamples.FillRooms(false);
    }
}
