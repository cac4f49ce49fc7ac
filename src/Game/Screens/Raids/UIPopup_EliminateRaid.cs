/*
 * Holds two popups on the season's bosses: one lists somebody's teams per boss, the other shows
 * what a finished room changed in rank and points. The team popup gets its answer through
 * Initialize and picks a boss's teams by tab. The record popup takes its numbers from the
 * account's raid object when it opens, and lets rank and total points count up through
 * RaidTexts.CoCount.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Somebody's best teams against each of the three bosses.</summary>
public sealed class UIPopup_EliminateRaidDeck : UIBase
{
    [Bind] public IntTabController tabController = null!;
    [Bind] public RaidDeckListScrollViewController scrollView = null!;
    [Bind] public UIEliminateRaidBossGroupInfo armorTypeInfo = null!;

    private string[] bossGroups = [];
    private EliminateRaidGetBestTeamResponse? response;

    protected override void OnCreate()
    {
        base.OnCreate();
        tabController.OnChanged += (on, tab) =>
        {
            if (on)
                RefreshScrollList(tab);
        };
    }

    /// <summary>
    /// Has to come before OnOpened, which fills the first list from this answer.
    /// </summary>
    public void Initialize(EliminateRaidGetBestTeamResponse res) => response = res;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        bossGroups = DataManager.Need<RaidData>().GetCurrentSeasonInfo(ContentType.EliminateRaid, ServerClock.Now).Season?.OpenRaidBossGroup ?? [];
        tabController.SetTab(0);
        // Called directly too, so the first list doesn't depend on SetTab raising OnChanged.
        RefreshScrollList(0);
    }

    public void RefreshScrollList(int index)
    {
        // A tab beyond the season's bosses leaves the list and the boss's card unchanged.
        if (bossGroups.ElementAtOrDefault(index) is not string group)
            return;
        armorTypeInfo.SetInfo(group);
        scrollView.Show(response?.RaidTeamSettingDBsDict?.GetValueOrDefault(group));
    }

    public override void Sample()
    {
        RaidSamples.FillEliminate();
        var groups = ZorvAccount.Instance.EliminateRaidObject.RaidSeasonInfo!.OpenRaidBossGroup;
        Initialize(new()
        {
            RaidTeamSettingDBsDict = groups.ToDictionary(static group => group, static _ => (List<RaidTeamSettingDB>)[RaidSamples.Team(1)])
        });
    }
}

/// <summary>What a room has brought, for one boss and for all three together.</summary>
public sealed class UIPopup_EliminateRaidNewRecord : UIBase
{
    [Bind] public SceneObject RankPrefab = null!, EmptyRankPrefab = null!, BestRecordMark = null!, RankUp = null!, CanRewardObject = null!;
    [Bind]
    public Label OldRanking = null!, NewRanking = null!, ScoreLabel = null!, ScorePlusPointLabel = null!, TotalPointLabel = null!,
        TotalPlusPointLabel = null!;
    [Bind] public Picture TierIcon = null!;
    [Bind] public Transform PreWidget = null!;
    [Bind] public UIEliminateRaidBossGroupInfo[] TypeRecordInfos = [];

    private static EliminateRaidObject Raid => ZorvAccount.Instance.EliminateRaidObject;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        string[] groups = Raid.RaidSeasonInfo?.OpenRaidBossGroup ?? [];
        var hasAll = groups.All(static group => Raid.TryGetTypeRecord(group, out _));
        RankPrefab.SetActive(hasAll);
        EmptyRankPrefab.SetActive(!hasAll);
        BestRecordMark.SetActive(hasAll && Raid.HasRisen);
        RankUp.SetActive(Raid.HasRisen);
        var scale = PreWidget.LocalScale;
        PreWidget.LocalScale = new Vector3(scale.X, Raid.HasRisen ? 1 : 0, scale.Z);
        // Shows the distance between the ranks, not the old rank: from 1500 to 1200 it reads 300.
        // An old rank of 0 stays 0.
        UIService.SetRaidRank(OldRanking, Raid.OldRanking == 0 ? 0 : Math.Abs(Raid.OldRanking - Raid.Ranking));
        UIService.SetRaidRank(NewRanking, Raid.Ranking);
        // Starts over the final rank set above, which simply stays if there was no rise or no old
        // rank to count from.
        if (Raid.HasRisen && Raid.OldRanking > 0)
            StartRoutine(RaidTexts.CoCount(Raid.OldRanking, Raid.Ranking, 1, rank => UIService.SetRaidRank(NewRanking, rank)));
        UIService.SetRaidRankTierTexture(TierIcon, Raid.RaidLobbyInfo?.Tier ?? 0);
        UIService.SetRaidRankPoint(ScoreLabel, groups.Sum(static group => Raid.TryGetTypeRecord(group, out var record) ? record : 0));
        ScorePlusPointLabel.Text = $"(+{Raid.ResultRankingBreakPoint:N0})";
        ScorePlusPointLabel.SceneObject.SetActive(hasAll && Raid.ResultRankingBreakPoint > 0);
        // Counts for one second: from 1000 to 1500 points it shows 1250 halfway, and CoCount ends
        // on the exact total.
        StartRoutine(RaidTexts.CoCount(Raid.TotalPointBefore, Raid.GetTotalPoint(), 1,
            points => UIService.SetRaidRankPoint(TotalPointLabel, points)));
        TotalPlusPointLabel.Text = $"(+{Raid.ResultPopupRankingPoint:N0})";
        TotalPlusPointLabel.SceneObject.SetActive(Raid.ResultPopupRankingPoint > 0);
        // Cards and bosses are paired by position, and the shorter of the two lists ends the loop.
        for (var i = 0; i < TypeRecordInfos.Length && i < groups.Length; i++)
            TypeRecordInfos[i].SetInfo(groups[i]);
        CanRewardObject.SetActive(Raid.HasReachedReward);
    }

    public override void Sample() => RaidSamples.FillEliminate();
}
