namespace Zorv.Screens;

/// <summary>The stones of experience that all plans of a student share: what one has taken is gone for the others.</summary>
public sealed class EquipmentExpPool
{
    private sealed record Stone(long Id, long Exp)
    {
        public long Left { get; set; }
    }

    /// <summary>The richest first.</summary>
    private readonly List<Stone> stones;

    public EquipmentExpPool(IEnumerable<EquipmentObject> stored) => stones = [.. stored
        .Where(static piece => piece is { Category: EquipmentCategory.Exp, IsLocked: false, StackCount: > 0, LevelUpFeedExp: > 0 }
            && !WeaponDBService.IsUsableItemForWeaponExpGrowth(piece.UniqueId))
        .GroupBy(static piece => piece.UniqueId)
        .Select(static kind => new Stone(kind.Key, kind.First().LevelUpFeedExp) { Left = kind.Sum(static piece => piece.StackCount) })
        .OrderByDescending(static stone => stone.Exp)];

    public bool IsEmpty => stones.TrueForAll(static stone => stone.Left == 0);

    /// <summary>By kind, as many as `need` asks for and `most` allows, with little waste.</summary>
    public Dictionary<long, long> Take(long need, long most, out long exp)
    {
        var taken = new Dictionary<long, long>();
        exp = 0;
        var goal = Math.Min(need, most);
        foreach (var stone in stones)
            exp += Take(taken, stone, (goal - exp) / stone.Exp);
        // The rest takes a stone that gives more. What is beyond the need costs nothing, what is beyond the purse can't be paid.
        if (exp < need && need <= most && stones.FindLast(static stone => stone.Left > 0) is Stone last)
            exp += Take(taken, last, 1);
        return taken;
    }

    private static long Take(Dictionary<long, long> taken, Stone stone, long wanted)
    {
        var count = Math.Min(stone.Left, wanted);
        if (count < 1)
            return 0;
        stone.Left -= count;
        taken[stone.Id] = taken.GetValueOrDefault(stone.Id) + count;
        return count * stone.Exp;
    }

    public void GiveBack(Dictionary<long, long> taken)
    {
        foreach (var stone in stones)
            stone.Left += taken.GetValueOrDefault(stone.Id);
    }
}

/// <summary>How far a worn piece shall grow, and what that takes. The piece itself changes only when the server has agreed.</summary>
public sealed class EquipmentGrowthPlan
{
    private readonly EquipmentObject worn;
    private readonly EquipmentExpPool pool;

    /// <summary>The piece of tier 1 is the first.</summary>
    private readonly List<EquipmentExcel> tiers;
    private long neededExp;
    private bool isMost;

    public EquipmentGrowthPlan(EquipmentObject worn, EquipmentExpPool pool)
    {
        this.worn = worn;
        this.pool = pool;
        var rows = DataManager.Need<EquipmentItemData>();
        tiers = rows.TryGetBaseTierEquipmentFromCategory(worn.Category, out var first) ? rows.GetBaseTierToEndTierExcels(first.Id) : [];
        Target = worn.DB.Clone();
    }

    /// <summary>The piece as it would be.</summary>
    public EquipmentDB Target { get; private set; }

    public long ServerId => worn.ServerId;

    /// <summary>The stones of each step, by kind.</summary>
    public List<Dictionary<long, long>> Feeds { get; } = [];

    /// <summary>What the next tiers are made of.</summary>
    public List<ParcelInfo> Pieces { get; } = [];

    public long FedExp { get; private set; }

    /// <summary>A player that takes what there is needs no more than that.</summary>
    public long NeededExp => isMost ? FedExp : neededExp;

    private long RecipeGold { get; set; }

    public long Gold => RecipeGold + EquipmentDBService.LevelUpCurrencyRequired(FedExp);

    public bool IsChanged => Feeds.Count > 0 || Pieces.Count > 0 || Target.Tier != worn.DB.Tier;

    private bool IsFull => !EquipmentDBService.TryGetRequierdExpCurToMaxLevel(Target, out var need) || need <= 0;

    public bool CanGrow => Target.Tier < tiers.Count || !IsFull;

    /// <summary>All stones go back.</summary>
    public void Clear()
    {
        foreach (var feed in Feeds)
            pool.GiveBack(feed);
        Feeds.Clear();
        Pieces.Clear();
        FedExp = 0;
        neededExp = 0;
        RecipeGold = 0;
        isMost = false;
        Target = worn.DB.Clone();
    }

    /// <summary>One tier more, or one less. Each is planned with all its levels, whether the stones suffice or not.</summary>
    public void Step(int tiersMore)
    {
        var (before, goal) = (Target.Tier, Target.Tier + tiersMore);
        Clear();
        if (goal <= worn.DB.Tier && (tiersMore < 0 || before < tiers.Count))
            return;
        Feed(long.MaxValue);
        while (Target.Tier < Math.Min(goal, tiers.Count) && TryGetNext(out var price, out var next))
            Raise(price, next);
    }

    /// <summary>
    /// As far as stones, pieces and gold go. `isThere` tells whether the account has so much, beside what other plans take.
    /// </summary>
    public void GrowToMost(long gold, Func<List<ParcelInfo>, bool> isThere)
    {
        Clear();
        isMost = true;
        Feed(gold);
        while (IsFull && TryGetNext(out var price, out var next) && Gold + price.Gold <= gold && isThere([.. Pieces, .. price.Items]))
            Raise(price, next, gold);
    }

    private bool TryGetNext(out GrowthPrice price, out EquipmentExcel next)
    {
        price = GrowthPrice.Free;
        next = default;
        if (Target.Tier >= tiers.Count || !GrowthPrice.TryGet(tiers[Target.Tier - 1].RecipeId, out price))
            return false;
        next = tiers[Target.Tier];
        return true;
    }

    private void Raise(GrowthPrice price, EquipmentExcel next, long gold = long.MaxValue)
    {
        Pieces.AddRange(price.Items);
        RecipeGold += price.Gold;
        Target.UniqueId = next.Id;
        Target.Tier = Target.Tier + 1;
        Target.Level = 1;
        Target.Exp = 0;
        Feed(gold);
    }

    private void Feed(long gold)
    {
        if (!EquipmentDBService.TryGetRequierdExpCurToMaxLevel(Target, out var need) || need <= 0)
            return;
        neededExp += need;
        var price = Math.Max(1, EquipmentDBService.LevelUpCurrencyRequired(1));
        var feed = pool.Take(need, Math.Max(0, gold - Gold) / price, out var exp);
        if (feed.Count == 0)
            return;
        Feeds.Add(feed);
        FedExp += Math.Min(exp, need);
        EquipmentDBService.ApplyExpFeed(Target, exp);
    }

    /// <summary>`take` finds the stacks that hold so many of a kind; null when they are gone.</summary>
    public EquipmentBatchGrowthRequestDB? ToRequest(Func<long, long, Dictionary<long, long>?> take)
    {
        var feeds = new List<ConsumeRequestDB>();
        foreach (var feed in Feeds)
        {
            var stacks = new Dictionary<long, long>();
            foreach (var (id, count) in feed)
            {
                if (take(id, count) is not Dictionary<long, long> found)
                    return null;
                foreach (var (serverId, part) in found)
                    stacks[serverId] = part;
            }
            feeds.Add(new() { ConsumeServerIdAndCounts = stacks });
        }
        return new()
        {
            TargetServerId = worn.ServerId,
            ConsumeRequestDBs = feeds,
            AfterTier = Target.Tier,
            AfterLevel = Target.Level,
            AfterExp = Target.Exp
        };
    }
}
