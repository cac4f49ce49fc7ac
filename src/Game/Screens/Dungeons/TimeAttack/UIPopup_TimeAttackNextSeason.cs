/*
 * Looks up the upcoming season while loading, then writes its place, dates, geas icons and rewards
 * when opened, so Co_Loading has to run before OnOpened. Without a next season OnOpened stops
 * early and the widgets keep what they held. The back button first closes a tooltip that is
 * showing and reaches the base handling only when there is none.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Where the next season takes place, what makes its last difficulty harder, and what it will pay.</summary>
public sealed class UIPopup_TimeAttackNextSeason : UIBase
{
    [Bind] public Picture enemyIconTexture = null!;
    [Bind] public Label dungeonTypeLabel = null!, seasonStartEnd = null!;
    [Bind] public UITimeAttack_GeasGrid geasGrid = null!;
    [Bind] public UISmallParcelList rewards = null!;

    private TimeAttackDungeonSeasonInfo? nextSeason;

    public override IEnumerator Co_Loading()
    {
        nextSeason = DataManager.Need<TimeAttackDungeonData>().GetNextSeasonInfo(ServerClock.Now);
        geasGrid.CloseTooltip();
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (nextSeason is not TimeAttackDungeonSeasonInfo season)
            return;
        var dungeons = DataManager.Need<TimeAttackDungeonData>();
        if (dungeons.TryGetTimeAttackDungeonExcel(season.DungeonId, out var dungeon))
        {
            UIService.SetUITexture(enemyIconTexture, dungeon.IconPath, "");
            dungeonTypeLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(dungeon.LocalizeEtcKey);
        }
        seasonStartEnd.Text = $"{TimeAttackTexts.Date(season.StartDate)}\n~ {TimeAttackTexts.Date(season.EndDate)}";
        // Ids without geas info drop out through OfType, and the last one left counts as the
        // hardest, so this leans on the order of DifficultyGeasIds. For ids 1, 2, 3 with 3
        // unknown, the signs of 2 are shown.
        if (season.DifficultyGeasIds.Select(dungeons.GetTimeAttackDungeonGeasInfo).OfType<TimeAttackDungeonGeasInfo>()
            .LastOrDefault() is TimeAttackDungeonGeasInfo hardest)
            geasGrid.SetGeasIcons(hardest);
        rewards.ClearItems();
        rewards.SetList(dungeons.TryGetSeasonRewardInfo(season.RewardId, out var reward) ? reward.DistinctRewardParcels : []);
    }

    public override void OnAndroidBackButton()
    {
        if (geasGrid.IsTooltipActive())
            geasGrid.CloseTooltip();
        else
            base.OnAndroidBackButton();
    }
}
