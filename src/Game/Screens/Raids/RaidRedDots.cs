/*
 * Decides which mark stands on the ways into the raids. The three classes call SetRedDot when a
 * related answer arrives and work out the sign in Find, from the account's raid objects or the
 * session's notification flags. They keep no state of their own about what has been claimed.
 */
namespace Zorv.Screens;

/// <summary>On the way to a raid: red when something is to be claimed, yellow while there is a ticket.</summary>
public sealed class UIRaidRedDot : LobbyRedDot
{
    public enum RedDotRaidType
    {
        Raid,
        EliminateRaid,
        Playing,
    }

    public RedDotRaidType raidType = RedDotRaidType.Playing;
    public bool onlyRedDot;

    protected override void OnCreate()
    {
        // Answers for both kinds of raid are heard whatever raidType is, because Playing may stand
        // for either.
        this.Hear<RaidSeasonRewardResponseMessage>(_ => SetRedDot());
        this.Hear<RaidRankingRewardResponseMessage>(_ => SetRedDot());
        this.Hear<RaidSweepResponseMessage>(_ => SetRedDot());
        this.Hear<EliminateRaidSeasonRewardResponseMessage>(_ => SetRedDot());
        this.Hear<EliminateRaidRankingRewardResponseMessage>(_ => SetRedDot());
        this.Hear<EliminateRaidSweepResponseMessage>(_ => SetRedDot());
    }

    protected override Sign Find()
    {
        var raid = raidType switch
        {
            RedDotRaidType.Raid => Account.RaidObject,
            RedDotRaidType.EliminateRaid => Account.EliminateRaidObject,
            _ => Account.PlayingRaidObject,
        };
        // Red goes before yellow: with a reward and a ticket both waiting, the reward is what
        // shows. With onlyRedDot set, a ticket alone gives no sign.
        if (raid.ShowRedDot())
            return Sign.Red;
        return !onlyRedDot && raid.ShowYellowDot() ? Sign.Yellow : Sign.None;
    }
}

/// <summary>Rewards for the season's points wait.</summary>
public sealed class UIRaidRedDotPoint : LobbyRedDot
{
    protected override void OnCreate()
    {
        this.Hear<RaidSeasonRewardResponseMessage>(_ => SetRedDot());
        this.Hear<EliminateRaidSeasonRewardResponseMessage>(_ => SetRedDot());
    }

    /// <summary>
    /// The raid being played names its own flag, so the same dot serves both kinds.
    /// </summary>
    protected override Sign Find() => RedIf(SessionTask.NotificationFlag.HasFlag(Account.PlayingRaidObject.GetReceiveRewardFlag()));
}

/// <summary>The reward for the last season's place waits.</summary>
public sealed class UIRaidRedDotRanking : LobbyRedDot
{
    protected override void OnCreate()
    {
        this.Hear<RaidRankingRewardResponseMessage>(_ => SetRedDot());
        this.Hear<EliminateRaidRankingRewardResponseMessage>(_ => SetRedDot());
    }

    protected override Sign Find() => RedIf(Account.PlayingRaidObject.CanReceiveRankingReward);
}
