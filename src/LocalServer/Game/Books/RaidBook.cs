namespace Zorv.LocalServer;

/// <summary>What an account does in one kind of raid: the room under way, and what each season has brought.</summary>
public sealed class RaidBook
{
    /// <summary>The room as its owner sees it, and the fight in it: both know the boss's health.</summary>
    public RaidDB? Room { get; set; }

    public RaidBattleDB? Battle { get; set; }

    /// <summary>A battle has begun, and its result may come, once.</summary>
    public bool IsFighting { get; set; }

    /// <summary>The student borrowed for it, and where she stands.</summary>
    public AssistCharacterDB? Borrowed { get; set; }

    public bool IsBorrowedForSupport { get; set; }

    /// <summary>The teams that have fought in the room, and how long they took together.</summary>
    public List<RaidTeamSettingDB> Tries { get; set; } = [];

    public long Milliseconds { get; set; }

    /// <summary>A room whose time ran out, until the lobby has told it.</summary>
    public RaidEnding? Ending { get; set; }

    /// <summary>By boss group, the highest difficulty that was ever won.</summary>
    public Dictionary<string, Difficulty> Won { get; set; } = [];

    /// <summary>The newest last.</summary>
    public List<RaidSeasonPage> Seasons { get; set; } = [];
}

public sealed class RaidSeasonPage
{
    public long SeasonId { get; set; }

    /// <summary>Points of all rooms together.</summary>
    public long Total { get; set; }

    /// <summary>By boss group, the most points of a room.</summary>
    public Dictionary<string, long> Best { get; set; } = [];

    /// <summary>Stages won in this season, with the most points of each: they may be swept.</summary>
    public Dictionary<long, long> Won { get; set; } = [];

    public List<long> Rewards { get; set; } = [];

    /// <summary>The row of the ranking's reward that was taken, and the place that earned it.</summary>
    public long RankingReward { get; set; }

    public long Ranking { get; set; }

    public int Tier { get; set; }

    public DateTime RankingRewardDate { get; set; }

    public long BestPoint => Best.Values.Sum();
}

/// <summary>What a room brought that ended by itself, and what was true before: the lobby shows the difference.</summary>
public sealed class RaidEnding
{
    public long Points { get; set; }

    public long RankingBefore { get; set; }

    public long BestBefore { get; set; }
}

/// <summary>A player's best rooms, as all others see them.</summary>
public sealed class RaidRankingPage
{
    public long Account { get; set; }

    public string Name { get; set; } = "";

    public int Level { get; set; }

    public long Student { get; set; }

    public Dictionary<string, long> Points { get; set; } = [];

    public Dictionary<string, List<RaidTeamSettingDB>> Teams { get; set; } = [];
}
