/*
 * Lists the current season's rewards in sections, one for each minimum score. The popup groups the
 * table's rewards and hands the groups to the scroll list, whose sections fill a grid of cards,
 * and each card marks whether its reward grows with time. With no current season or no reward
 * entry, the list is emptied and stays so.
 */
namespace Zorv.Screens;

/// <summary>What the season pays, by the points from which it does.</summary>
public sealed class UIPopup_TimeAttackSeasonReward : UIBase
{
    [Bind] public UITimeAttackSeasonRewardList RewardList = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var dungeons = DataManager.Need<TimeAttackDungeonData>();
        RewardList.ClearItems();
        // GroupBy keeps the order in which each minimum first appears, so the sections follow the
        // table and are not sorted here. Minimums 0, 0, 100000 give two sections, the first with
        // two rewards.
        if (dungeons.GetCurrentSeasonInfo(ServerClock.Now) is TimeAttackDungeonSeasonInfo season
            && dungeons.TryGetSeasonRewardInfo(season.RewardId, out var info))
            RewardList.AddItems(info.Rewards.GroupBy(static reward => reward.RewardMinPoint));
        RewardList.ResetScroll();
    }
}

public sealed class UITimeAttackSeasonRewardList : ScrollViewController<IEnumerable<TimeAttackDungeonRewardParcelInfo>>;

/// <summary>Rewards from one number of points on. Those that grow with the points beyond it say so.</summary>
public sealed class UITimeAttackSeasonRewardSection : ScrollViewElement<IEnumerable<TimeAttackDungeonRewardParcelInfo>>
{
    [Bind] public Label MinPointLabel = null!;
    [Bind] public Grid RewardGrid = null!;
    [Bind] public UITimeAttackRewardCard ParcelPref = null!;

    private readonly List<UITimeAttackRewardCard> parcels = [];

    public override void SetData(IEnumerable<TimeAttackDungeonRewardParcelInfo> item)
    {
        // Copied into a list because it is counted and indexed below. The group must not be empty,
        // since the first reward supplies the minimum for the heading; GroupBy yields no empty
        // groups.
        var rewards = item.ToList();
        MinPointLabel.Text = ScreenLooks.Localize("UI_TimeAttack_RewardInfo_ResultPoint",
            TimeAttackTexts.Points(rewards[0].RewardMinPoint));
        // Cards are only added, and surplus ones are hidden below, so a section can be filled
        // again with a shorter group. After five rewards, a group of two leaves three cards
        // inactive.
        while (parcels.Count < rewards.Count)
            parcels.Add(Utility.InstanceWithTemplate(ParcelPref, RewardGrid.Transform));
        for (var i = 0; i < parcels.Count; i++)
        {
            parcels[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                parcels[i].SetData(rewards[i]);
        }
        RewardGrid.Reposition();
    }
}

public sealed class UITimeAttackRewardCard : Behaviour
{
    [Bind] public UISmallParcelCard card = null!;
    [Bind] public SceneObject timeWeightMark = null!;

    public void SetData(TimeAttackDungeonRewardParcelInfo reward)
    {
        var grows = reward.RewardType == TimeAttackDungeonRewardType.TimeWeight;
        card.Init(reward.RewardParcel, grows ? RewardTag.TimeWeight : RewardTag.Default);
        timeWeightMark.SetActive(grows);
    }
}
