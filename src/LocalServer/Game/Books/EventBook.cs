namespace Zorv.LocalServer;

/// <summary>All that an account has done in one event. Each run of an event has a book of its own.</summary>
public sealed class EventBook
{
    public List<CampaignStageHistoryDB> Histories { get; set; } = [];

    public List<StrategyObjectHistoryDB> Objects { get; set; } = [];

    /// <summary>By stage and coin, the most that a team's students have added. Sweeps pay it, too.</summary>
    public List<EventContentBonusRewardDB> Bonuses { get; set; } = [];

    /// <summary>All points that were ever gained; spending them doesn't lower it.</summary>
    public long Points { get; set; }

    public List<long> PointRewards { get; set; } = [];

    public ShopBook Shop { get; set; } = new();

    public List<EventContentCollectionDB> Collection { get; set; } = [];

    public EventBox? Box { get; set; }

    public EventCards? Cards { get; set; }

    /// <summary>Since the last fortune of the target grade.</summary>
    public int Fortunes { get; set; }

    public EventContentDiceRaceDB? Dice { get; set; }

    public EventContentLocationDB? Location { get; set; }

    /// <summary>The change into the event's sub-event and back; it stands in the book of the main event.</summary>
    public EventContentChangeDB? Change { get; set; }
}

/// <summary>A box, and what is left of each of its groups.</summary>
public sealed class EventBox
{
    public EventContentBoxGachaDB Record { get; set; } = new();

    /// <summary>Group to the prizes that are still inside; an empty group has no entry.</summary>
    public Dictionary<long, long> Left { get; set; } = [];
}

/// <summary>The deal on the table. What lies face down is decided already.</summary>
public sealed class EventCards
{
    /// <summary>By slot.</summary>
    public List<long> Dealt { get; set; } = [];

    public List<int> Opened { get; set; } = [];

    /// <summary>Card to what it gave, in this deal.</summary>
    public Dictionary<long, List<ParcelInfo>> Rewards { get; set; } = [];

    /// <summary>All cards that were ever opened.</summary>
    public Dictionary<Rarity, long> Counts { get; set; } = [];
}
