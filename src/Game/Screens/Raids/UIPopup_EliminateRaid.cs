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

    public void Initialize(EliminateRaidGetBestTeamResponse res) => response = res;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        bossGroups = DataManager.Need<RaidData>().GetCurrentSeasonInfo(ContentType.EliminateRaid, ServerClock.Now).Season?.OpenRaidBossGroup ?? [];
        tabController.SetTab(0);
        RefreshScrollList(0);
    }

    public void RefreshScrollList(int index)
    {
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

    private static long Now => Raid.RaidLobbyInfo?.Ranking ?? 0;

    private static long TotalNow => Raid.RaidLobbyInfo?.TotalRankingPoint ?? 0;

    private static long TotalBefore => TotalNow - Raid.ResultPopupRankingPoint;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        string[] groups = Raid.RaidSeasonInfo?.OpenRaidBossGroup ?? [];
        var hasAll = groups.All(static group => Raid.TryGetTypeRecord(group, out _));
        RankPrefab.SetActive(hasAll);
        EmptyRankPrefab.SetActive(!hasAll);
        // A place that was lost is no rise.
        var isImproved = Now > 0 && (Raid.OldRanking == 0 || Now < Raid.OldRanking);
        BestRecordMark.SetActive(hasAll && isImproved);
        RankUp.SetActive(isImproved);
        var scale = PreWidget.LocalScale;
        PreWidget.LocalScale = new Vector3(scale.X, isImproved ? 1 : 0, scale.Z);
        UIService.SetRaidRank(OldRanking, Raid.OldRanking == 0 ? 0 : Math.Abs(Raid.OldRanking - Now));
        UIService.SetRaidRank(NewRanking, Now);
        if (isImproved && Raid.OldRanking > 0)
            StartRoutine(RaidTexts.CoCount(Raid.OldRanking, Now, 1, rank => UIService.SetRaidRank(NewRanking, rank)));
        UIService.SetRaidRankTierTexture(TierIcon, Raid.RaidLobbyInfo?.Tier ?? 0);
        UIService.SetRaidRankPoint(ScoreLabel, groups.Sum(static group => Raid.TryGetTypeRecord(group, out var record) ? record : 0));
        ScorePlusPointLabel.Text = $"(+{Raid.ResultRankingBreakPoint:N0})";
        ScorePlusPointLabel.SceneObject.SetActive(hasAll && Raid.ResultRankingBreakPoint > 0);
        StartRoutine(RaidTexts.CoCount(TotalBefore, TotalNow, 1, points => UIService.SetRaidRankPoint(TotalPointLabel, points)));
        TotalPlusPointLabel.Text = $"(+{Raid.ResultPopupRankingPoint:N0})";
        TotalPlusPointLabel.SceneObject.SetActive(Raid.ResultPopupRankingPoint > 0);
        for (var i = 0; i < TypeRecordInfos.Length && i < groups.Length; i++)
            TypeRecordInfos[i].SetInfo(groups[i]);
        CanRewardObject.SetActive(CanReward());
    }

    public static bool CanReward() =>
        Raid.RaidSeasonInfo?.SeasonRewardDamageTable.Values.Any(static needed => TotalBefore < needed && needed <= TotalNow) == true;

    public override void Sample() => RaidSamples.FillEliminate();
}
