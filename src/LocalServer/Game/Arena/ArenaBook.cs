namespace Zorv.LocalServer;

/// <summary>The places of all accounts. Places without anybody are held by teams that are made up for them.</summary>
public sealed class LadderBook
{
    /// <summary>Account to place, 1 for the best.</summary>
    public Dictionary<long, long> Places { get; set; } = [];

    /// <summary>The day on which the neighbours have moved last.</summary>
    public DateTime Moved { get; set; }
}

/// <summary>A player's season in the arena.</summary>
public sealed class ArenaBook
{
    /// <summary>0 before the first visit.</summary>
    public long SeasonId { get; set; }

    public long SeasonRecord { get; set; }

    public long AllTimeRecord { get; set; }

    /// <summary>What had gathered by then.</summary>
    public long TimeReward { get; set; }

    public DateTime TimeRewardSince { get; set; }

    public DateTime DailyRewardTaken { get; set; }

    public DateTime RestsUntil { get; set; }

    /// <summary>The ground on which she is attacked.</summary>
    public long MapId { get; set; }

    public List<ListedOpponent> Opponents { get; set; } = [];

    public DateTime ListedAt { get; set; }

    /// <summary>The time at which she began to set up her team.</summary>
    public DateTime FormingSince { get; set; }

    /// <summary>A fight that was handed out and is not settled.</summary>
    public ArenaBattleDB? Begun { get; set; }

    /// <summary>The newest last.</summary>
    public List<ArenaDamageReportDB> History { get; set; } = [];

    /// <summary>Attacks until then are fought.</summary>
    public DateTime AttackedUntil { get; set; }
}

/// <summary>Teams that are made up have the account 0.</summary>
public sealed record ListedOpponent(long Place, long Account);
