using System.Numerics;

namespace Zorv.Screens;

/// <summary>What a room has brought: the place, the points, and whether a reward waits for them.</summary>
public abstract class RaidResultPopup : UIBase
{
    [Bind] public Label OldRanking = null!, NewRanking = null!, Point = null!, PlusPoint = null!, TotalPoint = null!;
    [Bind] public Picture TierIcon = null!;
    [Bind] public SceneObject RankUp = null!, CanRewardObject = null!;
    [Bind] public Transform PreWidget = null!;

    private static RaidObject Raid => ZorvAccount.Instance.RaidObject;

    private static long Before => Raid.OldRanking;

    private static long Now => Raid.RaidLobbyInfo?.Ranking ?? 0;

    private static long TotalNow => Raid.RaidLobbyInfo?.TotalRankingPoint ?? 0;

    private static long TotalBefore => TotalNow - Raid.ResultPopupRankingPoint;

    /// <summary>A place that was lost is no rise.</summary>
    private static bool IsImproved => Now > 0 && (Before == 0 || Now < Before);

    /// <summary>The best room of the season, or just this one.</summary>
    protected abstract long ShownPoint { get; }

    protected static long ThisPoint => Raid.ResultPopupRankingPoint;

    protected static long BestPoint => Raid.RaidLobbyInfo?.BestRankingPoint ?? 0;

    public void Initialize()
    {
        RankUp.SetActive(IsImproved);
        var scale = PreWidget.LocalScale;
        PreWidget.LocalScale = new Vector3(scale.X, IsImproved ? 1 : 0, scale.Z);
        UIService.SetRaidRank(OldRanking, Before == 0 ? 0 : Math.Abs(Before - Now));
        UIService.SetRaidRank(NewRanking, IsImproved && Before > 0 ? Before : Now);
        UIService.SetRaidRankPoint(Point, ShownPoint);
        UIService.SetRaidRankTierTexture(TierIcon, Raid.RaidLobbyInfo?.Tier ?? 0);
        PlusPoint.Text = $"(+{ThisPoint:N0})";
        UIService.SetRaidRankPoint(TotalPoint, TotalBefore);
        CanRewardObject.SetActive(CanReward());
    }

    /// <summary>This room has reached one of the season's rewards.</summary>
    public static bool CanReward() =>
        Raid.RaidSeasonInfo?.SeasonRewardDamageTable.Values.Any(static needed => TotalBefore < needed && needed <= TotalNow) == true;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (IsImproved && Before > 0)
            StartRoutine(RaidTexts.CoCount(Before, Now, 1, rank => UIService.SetRaidRank(NewRanking, rank)));
        StartRoutine(RaidTexts.CoCount(TotalBefore, TotalNow, 1, points => UIService.SetRaidRankPoint(TotalPoint, points)));
    }

    public override void OnClosed()
    {
        base.OnClosed();
        UIManager.Instance.GetOpened<UIRaidLobby>()?.CheckUnlockAni();
    }

    public override void Sample()
    {
        RaidSamples.Fill();
        Initialize();
    }
}

public sealed class UIPopup_RaidNewRecord : RaidResultPopup
{
    protected override long ShownPoint => ThisPoint;
}

public sealed class UIPopup_RaidNewRecord_Default : RaidResultPopup
{
    protected override long ShownPoint => BestPoint;
}
