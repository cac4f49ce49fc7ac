namespace Zorv.LocalServer;

/// <summary>What an account has done in the world raids: its own bosses, the rewards it took, and the battle under way.</summary>
public sealed class WorldRaidBook
{
    public List<WorldRaidLocalBossDB> Bosses { get; set; } = [];

    public List<WorldRaidClearHistoryDB> Rewards { get; set; } = [];

    /// <summary>A battle has begun, and its result may come, once.</summary>
    public WorldRaidEntry? Entry { get; set; }
}

public sealed class WorldRaidEntry
{
    public long SeasonId { get; set; }

    public long StageId { get; set; }

    public bool IsPractice { get; set; }

    public bool IsTicket { get; set; }

    /// <summary>The boss as the battle found him.</summary>
    public RaidBattleDB Boss { get; set; } = new();

    /// <summary>The students borrowed for it, and which of them stand in front.</summary>
    public List<AssistCharacterDB> Borrowed { get; set; } = [];

    public List<long> BorrowedInFront { get; set; } = [];
}

/// <summary>What the players of this server have taken from a season's bosses, by boss group.</summary>
public sealed class WorldRaidTally
{
    public Dictionary<long, long> Damage { get; set; } = [];

    public Dictionary<long, HashSet<long>> Fighters { get; set; } = [];
}
