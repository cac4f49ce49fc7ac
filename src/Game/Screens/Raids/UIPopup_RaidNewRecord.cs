/*
 * Shows what a raid room brought: the change of rank, the points, the tier and whether a reward is
 * ready, read from the account's RaidObject. Initialize writes the starting values and OnOpened
 * counts from them to the final ones, so Initialize must come first. The two concrete popups
 * differ only in ShownPoint, which is this room's points or the season's best. On closing, an open
 * raid lobby is told to check its unlock animation.
 */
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

    /// <summary>The best room of the season, or just this one.</summary>
    protected abstract long ShownPoint { get; }

    protected static long ThisPoint => Raid.ResultPopupRankingPoint;

    protected static long BestPoint => Raid.RaidLobbyInfo?.BestRankingPoint ?? 0;

    public void Initialize()
    {
        RankUp.SetActive(Raid.HasRisen);
        var scale = PreWidget.LocalScale;
        // Without a rise the widget is squeezed to no height; its width and depth scale stay as
        // they were.
        PreWidget.LocalScale = new Vector3(scale.X, Raid.HasRisen ? 1 : 0, scale.Z);
        // Despite its name, this label gets the number of places moved: from 120 to 90 it shows
        // 30. An old ranking of 0 shows 0.
        UIService.SetRaidRank(OldRanking, Raid.OldRanking == 0 ? 0 : Math.Abs(Raid.OldRanking - Raid.Ranking));
        // Begins at the old rank when OnOpened will count from it; otherwise the present rank is
        // written at once.
        UIService.SetRaidRank(NewRanking, Raid.HasRisen && Raid.OldRanking > 0 ? Raid.OldRanking : Raid.Ranking);
        UIService.SetRaidRankPoint(Point, ShownPoint);
        UIService.SetRaidRankTierTexture(TierIcon, Raid.RaidLobbyInfo?.Tier ?? 0);
        PlusPoint.Text = $"(+{ThisPoint:N0})";
        UIService.SetRaidRankPoint(TotalPoint, Raid.TotalPointBefore);
        CanRewardObject.SetActive(Raid.HasReachedReward);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (Raid.HasRisen && Raid.OldRanking > 0)
            StartRoutine(RaidTexts.CoCount(Raid.OldRanking, Raid.Ranking, 1, rank => UIService.SetRaidRank(NewRanking, rank)));
        StartRoutine(RaidTexts.CoCount(Raid.TotalPointBefore, Raid.GetTotalPoint(), 1,
            points => UIService.SetRaidRankPoint(TotalPoint, points)));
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
