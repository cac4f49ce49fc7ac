/*
 * Shows what a sweep would pay for today's best score, then prepares the sweep control. The fixed
 * and the time-weighted rewards are fetched separately and laid out in one row of cards, each with
 * its own tag. Cards are kept between openings and reused.
 */
namespace Zorv.Screens;

/// <summary>Repeats the best room of the day for tickets.</summary>
public sealed class UIPopup_TimeAttackSweep : UIBase
{
    [Bind] public Label TodayBestRecord = null!;
    [Bind] public ScrollView RewardsScroll = null!;
    [Bind] public Grid RewardsGrid = null!;
    [Bind] public StageSweep stageSweep = null!;

    private List<UISmallParcelCard>? cards;

    private static TimeAttackDungeonData Dungeons => DataManager.Need<TimeAttackDungeonData>();

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var best = ZorvAccount.Instance.TimeAttackObject.FindTodayBestScoreForSweep();
        TodayBestRecord.Text = TimeAttackTexts.Points(best);
        SetRewards(Of(TimeAttackDungeonRewardType.Fixed), Of(TimeAttackDungeonRewardType.TimeWeight));
        stageSweep.InitializeTimeAttack();

        // A best score of zero or below, or no current season, gives an empty list without asking
        // for rewards.
        List<ParcelInfo> Of(TimeAttackDungeonRewardType type) => best <= 0
            || Dungeons.GetCurrentSeasonInfo(ServerClock.Now) is not TimeAttackDungeonSeasonInfo season ? []
            : ParcelService.Summarize([.. Dungeons.GetRewardsFromTotalPointSum(season.Id, best, type)], true) ?? [];
    }

    /// <summary>What every run brings, then what grows with the score.</summary>
    private void SetRewards(List<ParcelInfo> certain, List<ParcelInfo> weighted)
    {
        // Cards already under the grid are taken over once, inactive ones too. The first serves as
        // the template for more, so the grid needs at least one. Starting from one card, two
        // certain and three weighted rewards make four copies.
        cards ??= RewardsGrid.GetComponentsInChildren<UISmallParcelCard>(includeInactive: true);
        while (cards.Count < certain.Count + weighted.Count)
            cards.Add(Utility.InstanceWithTemplate(cards[0], RewardsGrid.Transform));
        SweepCards.Fill(cards, [new(RewardTag.Default, certain), new(RewardTag.TimeWeight, weighted)]);
        RewardsGrid.Reposition();
        RewardsScroll.ResetPosition();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        TimeAttackSamples.FillRooms(false);
    }
}
