/*
 * Fills two popups of the time attack mode: the result of one room, and the sweep with today's
 * best score. The result popup works in two steps: SetData writes the labels and keeps the
 * parcels, and OnOpened puts those parcels into the reward row, so SetData has to come first. The
 * sweep popup takes nothing from its opener and reads the account when it opens.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What a room has earned, battle by battle, once it is closed.</summary>
public sealed class UIPopup_TimeAttackResult : UIBase
{
    [Bind] public Label totalLabel = null!;
    [Bind] public Label[] battleLabels = [], pointLabels = [];
    [Bind] public SceneObject bestMark = null!;
    [Bind] public UISmallParcelList rewards = null!;

    /// <summary>
    /// Kept until OnOpened, because a row filled while it is still hidden would lose its items.
    /// </summary>
    private List<ParcelInfo> parcels = [];

    public void SetData(TimeAttackDungeonRoomDB room, List<ParcelInfo> rewardParcels, bool isSeasonBest)
    {
        parcels = rewardParcels;
        totalLabel.Text = room.TotalPointSum.ToString("N0", CultureInfo.InvariantCulture);
        // A practice room never shows the mark, even when isSeasonBest is true.
        bestMark.SetActive(isSeasonBest && !room.IsPractice);
        for (var i = 0; i < battleLabels.Length; i++)
        {
            battleLabels[i].Text = string.Format(ScreenLooks.Localize("UI_TimeAttack_Battle"), i + 1);
            // A missing history, or one shorter than the labels, gives "-": after two battles, a
            // third label has no entry to read.
            pointLabels[i].Text = room.BattleHistoryDBs?.ElementAtOrDefault(i)?.TotalPoint.ToString("N0", CultureInfo.InvariantCulture) ?? "-";
        }
    }

    /// <summary>The row empties itself whenever it is hidden.</summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        rewards.ClearItems();
        rewards.SetList(parcels);
        rewards.StandInTheMiddle();
    }

    public override void Sample() => SetData(new TimeAttackDungeonRoomDB { BattleHistoryDBs = [new() { DefaultPoint = 100000, ClearTimePoint = 31000 }, new() { DefaultPoint = 100000, ClearTimePoint = 18400 }] },
        [new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.Gold, 10000)], true);
}

/// <summary>Repeats the best room of the day for tickets.</summary>
public sealed class UIPopup_TimeAttackSweep : UIBase
{
    [Bind] public Label scoreLabel = null!;
    [Bind] public StageSweep stageSweep = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        scoreLabel.Text = ZorvAccount.Instance.TimeAttackObject.FindTodayBestScoreForSweep().ToString("N0", CultureInfo.InvariantCulture);
        stageSweep.InitializeTimeAttack();
    }

    public override void Sample() => SampleAccount.Fill();
}
