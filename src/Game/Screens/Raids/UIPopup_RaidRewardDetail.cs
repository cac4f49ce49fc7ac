/*
 * Shows a raid season's rewards on two sub tabs, by ranking and by total points, and sends the
 * request to receive them. Initialize fills the list for the current sub tab; it runs on enabling,
 * on a change of tab and after each reward response, so the button and the received marks follow
 * the server's answer. Both kinds of reward become RaidSeasonRewardListInfo, which the same row
 * class draws. The raid is read through PlayingRaidObject, so one panel serves both raid types.
 */
namespace Zorv.Screens;

public enum RaidRewardSubTab
{
    Ranking,
    Point,
}

public sealed class RaidRewardSubTabController : TabController<RaidRewardSubTab>;

/// <summary>What a season gives: for the place at its end, and for all points together.</summary>
public sealed class UIPopup_RaidRewardDetail : Behaviour
{
    [Bind] public Label DateLabel = null!;
    [Bind] public RaidSeasonRewardScrollViewController SeasonRewardScroll = null!;
    [Bind] public RaidRewardSubTabController SubTab = null!;
    [Bind] public SceneObject RewardButtonDisable = null!;
    [Bind] public ZorvButton RewardButton = null!;

    private static RaidObjectBase Raid => ZorvAccount.Instance.PlayingRaidObject;

    protected override void OnCreate()
    {
        // Set before the handler is attached, so this first call does not run OnSubTabChanged.
        SubTab.SetTab(SubTab.Current);
        SubTab.OnChanged += OnSubTabChanged;
        RewardButton.onClick.Add(OnClickReward);
        // The responses of both raid types are heard, and each redraws whatever raid and sub tab
        // are current.
        this.Hear<RaidRankingRewardResponseMessage>(_ => Initialize());
        this.Hear<EliminateRaidRankingRewardResponseMessage>(_ => Initialize());
        this.Hear<RaidSeasonRewardResponseMessage>(_ => Initialize());
        this.Hear<EliminateRaidSeasonRewardResponseMessage>(_ => Initialize());
    }

    protected override void OnEnable() => Initialize();

    public void Initialize()
    {
        if (SubTab.Current == RaidRewardSubTab.Point)
            InitPointRanking();
        else
            InitRanking();
    }

    public void OnSubTabChanged(bool on, RaidRewardSubTab value)
    {
        if (on)
            Initialize();
    }

    /// <summary>
    /// Exactly one of the two is shown, so the place of the button is never empty.
    /// </summary>
    private void ShowButton(bool canReceive)
    {
        RewardButton.SceneObject.SetActive(canReceive);
        RewardButtonDisable.SetActive(!canReceive);
    }

    /// <summary>
    /// The list is replaced as a whole and goes back to its start, also after a reward was
    /// received.
    /// </summary>
    private void Show(IEnumerable<RaidSeasonRewardListInfo> rewards)
    {
        SeasonRewardScroll.ClearItems();
        SeasonRewardScroll.AddItems(rewards);
        SeasonRewardScroll.ResetScroll();
    }

    public void InitRanking()
    {
        // Without lobby or season data the panel is left as it was.
        if (Raid.RaidLobbyInfo is not RaidLobbyInfoDB lobby || Raid.RaidSeasonInfo is not RaidSeasonInfo season)
            return;
        DateLabel.Text = ScreenLooks.Localize("UI_Raid_RankingRewardReciptDate", RaidTexts.Moment(lobby.SettlementEndDate),
            EndOfRewards(lobby));
        ShowButton(Raid.CanReceiveRankingReward);
        // At most the row whose Id equals ReceiveRankingRewardId is marked as received. The item
        // text is empty because the row writes its range of places from the ranking data.
        Show(DataManager.Need<RaidData>().GetRankingRewardInfoList(Raid.RaidContentType, season.RankingRewardGroupId)
            .Select(static row => new RaidSeasonRewardListInfo(RaidRewardSubTab.Ranking, "", row.Rewards,
                Raid.ReceiveRankingRewardId == row.Id, row)));
    }

    /// <summary>Those of the last season wait for good.</summary>
    private static string EndOfRewards(RaidLobbyInfoDB lobby) =>
        RaidTexts.HasNextSeason(lobby) ? RaidTexts.Day(lobby.NextSeasonStartDate) : "";

    /// <summary>What still waits stands first.</summary>
    public void InitPointRanking()
    {
        if (Raid.RaidLobbyInfo is not RaidLobbyInfoDB lobby || Raid.RaidSeasonInfo is not RaidSeasonInfo season)
            return;
        DateLabel.Text = ScreenLooks.Localize("UI_Raid_SeasonRewardReciptDate", RaidTexts.Moment(lobby.SeasonStartDate),
            EndOfRewards(lobby));
        // Here the button follows the notification flag of this raid type, not
        // CanReceiveRankingReward as on the other sub tab.
        ShowButton(SessionTask.NotificationFlag.HasFlag(Raid.GetReceiveRewardFlag()));
        // False sorts before true, and OrderBy is stable, so waiting rewards come first and each
        // group keeps the order of the table.
        Show(RaidSeasonRewardListInfo.ForPoints(Raid, season).OrderBy(static reward => reward.AlreadyReceive));
    }

    public void OnClickReward()
    {
        // Each pair of raid type and sub tab has its own network task. Any other content type
        // sends nothing. The view is not changed here but when the response message arrives.
        switch (Raid.RaidContentType, SubTab.Current)
        {
            case (ContentType.Raid, RaidRewardSubTab.Ranking):
                NetworkTaskManager.Send<RaidRankingRewardNetworkTask>();
                break;
            case (ContentType.Raid, RaidRewardSubTab.Point):
                NetworkTaskManager.Send<RaidSeasonRewardNetworkTask>();
                break;
            case (ContentType.EliminateRaid, RaidRewardSubTab.Ranking):
                NetworkTaskManager.Send<EliminateRaidRankingRewardNetworkTask>();
                break;
            case (ContentType.EliminateRaid, RaidRewardSubTab.Point):
                NetworkTaskManager.Send<EliminateRaidSeasonRewardNetworkTask>();
                break;
        }
    }
}

/// <summary>
/// RaidRankingRewardInfo is null for point rewards, and a row uses that to tell whether there is a
/// range of places to write.
/// </summary>
public sealed record RaidSeasonRewardListInfo(RaidRewardSubTab Type, string ItemText, List<ParcelInfo> Rewards, bool AlreadyReceive,
    RaidRankingRewardInfo? RaidRankingRewardInfo)
{
    /// <summary>
    /// Each entry of the damage table gives one row: its key is the reward's id and its value the
    /// amount in the text. An id without reward data gets an empty list, and a missing
    /// ReceiveRewardId means nothing was received.
    /// </summary>
    public static IEnumerable<RaidSeasonRewardListInfo> ForPoints(RaidObjectBase raid, RaidSeasonInfo season) =>
        season.SeasonRewardDamageTable.Select(reward => new RaidSeasonRewardListInfo(RaidRewardSubTab.Point,
            ScreenLooks.Localize("Raid_Code_StackDamage", reward.Value),
            DataManager.Need<RaidData>().GetSeasonRewardInfo(raid.RaidContentType, reward.Key)?.Reward ?? [],
            raid.ReceiveRewardId?.Contains(reward.Key) == true, null));
}

public sealed class RaidSeasonRewardScrollViewController : ScrollViewController<RaidSeasonRewardListInfo>;

public sealed class UIRaidSeasonRewardListItem : ScrollViewElement<RaidSeasonRewardListInfo>
{
    /// <summary>Too far to count: the last places have no end.</summary>
    private const long Endless = 10_000_000;

    [Bind] public Label Title = null!, Num = null!;
    [Bind] public UISmallParcelCard[] UISmallParcel = [];
    [Bind] public SceneObject Dim = null!, Ranking = null!, Point = null!;
    [Bind] public SceneObject[] Tier = [];

    public override void SetData(RaidSeasonRewardListInfo data)
    {
        Ranking.SetActive(data.Type == RaidRewardSubTab.Ranking);
        Point.SetActive(data.Type == RaidRewardSubTab.Point);
        Title.Text = data.ItemText;
        if (data.RaidRankingRewardInfo is RaidRankingRewardInfo row)
        {
            // Tiers count from 1 and the array from 0, so tier 2 lights Tier[1] and switches the
            // others off.
            for (var i = 0; i < Tier.Length; i++)
                Tier[i].SetActive(i + 1 == row.Tier);
            // Above Endless only the first place is named. A RankEnd of exactly 10,000,000 is
            // still written as a range.
            Num.Text = row.RankEnd > Endless ? ScreenLooks.Localize("UI_RAID_RANKING_REWARD_REST", row.RankStart)
                : ScreenLooks.Localize("UI_RAID_RANKING_REWARD_RANGE", Place(row.RankStart, row.PercentRankStart),
                    Place(row.RankEnd, row.PercentRankEnd));
        }
        // Cards beyond the rewards are hidden: with four cards and two rewards, the last two go.
        // Rewards beyond the cards are not shown, so the card array sets the limit.
        for (var i = 0; i < UISmallParcel.Length; i++)
        {
            UISmallParcel[i].SceneObject.SetActive(i < data.Rewards.Count);
            if (i < data.Rewards.Count)
                UISmallParcel[i].Init(data.Rewards[i], RewardTag.Default);
        }
        Dim.SetActive(data.AlreadyReceive);
    }

    /// <summary>
    /// A rank of 0 means that this end of the range is given as a share, in hundredths of a
    /// percent. The division drops the rest, so 1250 becomes 12%.
    /// </summary>
    private static string Place(long rank, long percent) => rank != 0 ? $"{rank}" : $"{percent / 100}%";
}
