/*
 * Keeps the saved state of the player's piece and applies the rules for its dice, health, items
 * and lasting effects. An item goes from TryGiveItem into a slot, and TryUseItem either heals at
 * once or turns it into a TBGItemEffectDB. Active effects feed back into MaxHitPoint, the defence
 * in Damage and the guide flag until CountItemEffectsDown removes those that have run out. Dice
 * outcomes leave modifiers behind, which change the weights of the next RollDice. Health changes
 * need a season, since MaxHitPoint throws without one.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>
/// The piece on the board, which stands for the player's team: its health, its dice, what it carries and what works on it.
/// </summary>
public class TBGPlayerDB
{
    private TBGBoardSaveDB? saveDB;
    private TBGSeasonInfo? season;
    /// <summary>
    /// Needed beside the items' own flags, because a removed item is no longer in the list to
    /// report its change. The same holds for effectsChanged.
    /// </summary>
    private bool itemsChanged;
    private bool effectsChanged;

    [JsonProperty("loc"), JsonConverter(typeof(TBGHexLocationConverter))] public HexLocation Location { get; set; }
    [JsonProperty("ecid")] public long EventContentId { get; set; }

    /// <summary>Limited by those that change it, not here: a record is read before the effects that raise its maximum.</summary>
    [JsonProperty("hp")] public int HitPoint { get; set; }
    [JsonProperty("dice")] public long DiceId { get; set; }
    [JsonProperty("diceparams")] public Dictionary<TBGProbModifyCondition, int>? DiceProbModifyParams { get; set; }
    [JsonProperty("itm")] public List<TBGItemDB> Items { get; set; } = [];
    [JsonProperty("eff")] public List<TBGItemEffectDB> ItemEffects { get; set; } = [];

    [JsonIgnore] public TBGSeasonInfo? SeasonInfo => season ??= Rows.TryGetSeasonInfo(EventContentId, out var info) ? info : null;

    /// <summary>
    /// The season's base plus the number of each active HealExpansion; one whose parameter isn't a
    /// whole number adds 0. With a base of 10 and an effect of 5 the maximum is 15.
    /// </summary>
    [JsonIgnore]
    public int MaxHitPoint =>
        (SeasonInfo ?? throw new NotImplementedException($"The board of event {EventContentId} has no season.")).DefaultEchelonHP
        + ActiveEffects(TBGItemType.HealExpansion).Sum(effect => TBGItemDB.NumberOf(effect.ItemInfo) ?? 0);

    /// <summary>
    /// Null until ResolveSaveDB has set the owner, and also without a season or rows for its
    /// default dice.
    /// </summary>
    [JsonIgnore]
    public IReadOnlyList<TBGDiceInfo>? CurrentDiceInfo =>
        SeasonInfo is TBGSeasonInfo info && saveDB != null
        && Rows.TryGetDiceInfos(saveDB.EventContentId, info.DefaultItemDiceId, out var faces)
            ? faces : null;

    [JsonIgnore] public bool HasDefenceActivated => ActiveEffects(TBGItemType.Defence).Any();
    [JsonIgnore] public bool HasGuideActivated => ActiveEffects(TBGItemType.Guide).Any();
    /// <summary>
    /// As long as the season's slot count, with null for empty slots. Items lie without gaps, so
    /// with three slots A and B show as A, B, null, and once A is removed as B, null, null.
    /// </summary>
    [JsonIgnore]
    public TBGItemDB?[]? ItemSlots =>
        SeasonInfo is TBGSeasonInfo info ? [.. Enumerable.Range(0, info.ItemSlotCount).Select(Items.ElementAtOrDefault)] : null;
    [JsonIgnore] public bool IsDead => HitPoint < 1;
    [JsonIgnore] public bool HasItemsDirty => itemsChanged || Items.Exists(item => item.IsDirty);
    [JsonIgnore] public bool HasItemEffectDirty => effectsChanged || ItemEffects.Exists(effect => effect.IsDirty);

    private static MiniGameTableBoardData Rows => DataManager.Need<MiniGameTableBoardData>();

    public static TBGPlayerDB CreatePlayerDB(TBGBoardSaveDB saveDB)
    {
        var info = saveDB.SeasonInfo!;
        // EventContentId has to be set before the dice are reset, as the season is looked up by
        // it. The owner isn't set here; that is left to ResolveSaveDB.
        var player = new TBGPlayerDB { EventContentId = info.EventContentId, HitPoint = info.DefaultEchelonHP };
        player.ResetDiceToDefault();
        return player;
    }

    public void ResolveSaveDB(TBGBoardSaveDB owner) => saveDB = owner;

    // The dice: one for each student of the team.

    public int[] RollDice(IRandomService random)
    {
        // Without faces for the current dice the result is this many zeros, and without a season
        // it is empty.
        var count = SeasonInfo?.EchelonSlotCharacterIds.Count ?? 0;
        return Rows.TryGetDiceInfos(EventContentId, DiceId, out var faces) && faces.Count > 0
            ? [.. faces.RandomElementByWeight(random, count, WeightOf).Select(face => face.DiceResult)] : new int[count];
    }

    /// <summary>A modifier's limit is a floor where it lowers the weight, else a ceiling.</summary>
    private int WeightOf(TBGDiceInfo face)
    {
        var weight = face.Prob;
        // A modifier of 0 is skipped, or it would fall under the floor below and could lift the
        // weight to its limit.
        foreach (var (condition, count) in DiceProbModifyParams ?? [])
            if (count > 0 && face.ProbModifies != null && face.ProbModifies.TryGetValue(condition, out var modify)
                && modify.ProbModifyValue != 0)
            {
                // For a weight of 10 and a count of 2, a modifier of -3 with limit 5 gives 4,
                // raised to 5; a modifier of 3 with limit 15 gives 16, cut to 15.
                weight += modify.ProbModifyValue * count;
                weight = modify.ProbModifyValue < 1 ? Math.Max(weight, modify.ProbModifyLimit) : Math.Min(weight, modify.ProbModifyLimit);
            }
        return weight;
    }

    /// <summary>
    /// Without a season the present dice stay.
    /// </summary>
    public void ResetDiceToDefault() => DiceId = SeasonInfo?.DefaultItemDiceId ?? DiceId;

    /// <summary>Failures add up, a revival counts once.</summary>
    public void AddDiceProbModifier(TBGProbModifyCondition condition)
    {
        if (condition is not (TBGProbModifyCondition.AllyRevive or TBGProbModifyCondition.DicePlayFail))
            return;
        DiceProbModifyParams ??= [];
        // A third failure turns 2 into 3, while a revival writes 1 whatever was there.
        var before = condition == TBGProbModifyCondition.DicePlayFail ? DiceProbModifyParams.GetValueOrDefault(condition) : 0;
        DiceProbModifyParams[condition] = before + 1;
    }

    public void RemoveDiceProbModifier(TBGProbModifyCondition condition) => DiceProbModifyParams?.Remove(condition);

    public void OnDicePlaySuccess()
    {
        RemoveDiceProbModifier(TBGProbModifyCondition.AllyRevive);
        RemoveDiceProbModifier(TBGProbModifyCondition.DicePlayFail);
    }

    /// <summary>
    /// A revival's modifier ends with the next outcome, good or bad, while failures pile up until a
    /// success.
    /// </summary>
    public void OnDicePlayFailure()
    {
        RemoveDiceProbModifier(TBGProbModifyCondition.AllyRevive);
        AddDiceProbModifier(TBGProbModifyCondition.DicePlayFail);
    }

    // Health.

    public void AddHitPoint(int amount) => HitPoint = Math.Clamp(HitPoint + amount, 0, MaxHitPoint);

    public void Heal(int amount) => AddHitPoint(amount);

    /// <summary>
    /// An active defence blocks the whole amount and returns false. It isn't used up here; its
    /// length is counted by encounters. Otherwise health stops at 0.
    /// </summary>
    public bool Damage(int amount)
    {
        if (HasDefenceActivated)
            return false;
        AddHitPoint(-amount);
        return true;
    }

    // What it carries.

    public bool TryGiveItem(TBGItemInfo itemInfo, out TBGItemDB? item, out int slot)
    {
        item = null;
        slot = -1;
        // Without a season there are no slots, so nothing can be given.
        if (Items.Count >= (SeasonInfo?.ItemSlotCount ?? 0))
            return false;
        item = new TBGItemDB { UniqueId = itemInfo.UniqueId };
        // Read before the item is added, when the count is the index it will get.
        slot = Items.Count;
        Items.Add(item);
        itemsChanged = true;
        return true;
    }

    /// <summary>
    /// Items are compared by reference, so of two with the same id the one passed in goes.
    /// </summary>
    public bool TryRemoveItem(TBGItemDB item)
    {
        itemsChanged = true;
        return Items.Remove(item);
    }

    /// <summary>
    /// An item whose use fails stays in its slot.
    /// </summary>
    public bool TryUseItem(TBGItemDB item)
    {
        if (!item.TryUse(this))
            return false;
        // An item that isn't in the list has still been used, so that counts as success too.
        return !Items.Contains(item) || TryRemoveItem(item);
    }

    /// <summary>One of each kind and length: a second one begins anew.</summary>
    public void AddItemEffect(TBGItemEffectDB effect)
    {
        var same = ItemEffects.FindIndex(other => other.ItemType == effect.ItemType && other.EffectType == effect.EffectType);
        if (same >= 0)
            ItemEffects.RemoveAt(same);
        ItemEffects.Add(effect);
        // A new HealExpansion may be smaller than the one it replaces, and adding 0 cuts health to
        // the new maximum. With a base of 10, going from 5 to 2 takes 15 down to 12. It must
        // follow the Add, or health would be cut to 10.
        AddHitPoint(0);
        effectsChanged = true;
    }

    /// <summary>An encounter is over: what lasts for some of them has one less left.</summary>
    public void CountItemEffectsDown()
    {
        foreach (var effect in ItemEffects)
            if (effect is { EffectType: TBGItemEffectType.TemporaryContinuation, RemainEncounterCounter: > 0 })
                effect.RemainEncounterCounter--;
        // A counter that has just gone from 1 to 0 makes its effect inactive, and it is removed
        // here. The operator must be |= on the flag: a short-circuit || would skip RemoveAll once
        // the flag is set.
        effectsChanged |= ItemEffects.RemoveAll(effect => !effect.Activated) > 0;
    }

    private IEnumerable<TBGItemEffectDB> ActiveEffects(TBGItemType type) =>
        ItemEffects.Where(effect => effect.ItemType == type && effect.Activated);
}

/// <summary>A thing in one of the piece's slots.</summary>
public class TBGItemDB
{
    [JsonIgnore] public bool IsDirty { get; set; }
    [JsonProperty("id")] public long UniqueId { get; set; }

    /// <summary>
    /// False leaves the item unused: its row is missing, or it is a Heal without a positive number.
    /// A kind with no case here throws.
    /// </summary>
    public bool TryUse(TBGPlayerDB player)
    {
        if (!DataManager.Need<MiniGameTableBoardData>().TryGetItemInfo(UniqueId, out var info))
            return false;
        switch (info.ItemType)
        {
            case TBGItemType.HealExpansion or TBGItemType.Defence or TBGItemType.Guide:
                ApplyItemEffectToPlayer(player, info);
                return true;
            case TBGItemType.Heal:
                if (NumberOf(info) is not > 0)
                    return false;
                player.AddHitPoint(NumberOf(info)!.Value);
                return true;
            default:
                throw new NotImplementedException($"{info.ItemType} can't be used.");
        }
    }

    /// <summary>How long it lasts stands in the table alone: the look-up says of each item that it works at once.</summary>
    public static void ApplyItemEffectToPlayer(TBGPlayerDB player, TBGItemInfo info)
    {
        // Checked before the effect is made, since one of another type would count as inactive
        // from the start.
        var effectType = info.Excel.TBGItemEffectType;
        if (effectType is not (TBGItemEffectType.PermanentContinuity or TBGItemEffectType.TemporaryContinuation))
            throw new NotImplementedException($"{effectType} is no lasting effect.");
        player.AddItemEffect(new()
        {
            ItemUniqueId = info.UniqueId,
            ItemType = info.ItemType,
            EffectType = effectType,
            RemainEncounterCounter = info.EncounterCount,
            IsDirty = true,
        });
    }

    /// <summary>
    /// Null for a missing row or text that isn't a whole number, so "12" gives 12 and "1.5" gives
    /// null. The invariant culture keeps the result the same on every machine.
    /// </summary>
    internal static int? NumberOf(TBGItemInfo? info) =>
        int.TryParse(info?.ItemParameters, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}

/// <summary>What an item goes on doing.</summary>
public class TBGItemEffectDB
{
    private TBGItemInfo? item;

    /// <summary>
    /// Kept once found, so ItemUniqueId should be set before the first read.
    /// </summary>
    [JsonIgnore]
    public TBGItemInfo? ItemInfo =>
        item ??= DataManager.Need<MiniGameTableBoardData>().TryGetItemInfo(ItemUniqueId, out var info) ? info : null;

    [JsonIgnore] public bool IsDirty { get; set; }
    [JsonProperty("id")] public long ItemUniqueId { get; set; }
    [JsonProperty("item")] public TBGItemType ItemType { get; set; }
    [JsonProperty("eff")] public TBGItemEffectType EffectType { get; set; }

    /// <summary>
    /// Counting down marks the effect dirty, so HasItemEffectDirty also sees effects that stay in
    /// the list.
    /// </summary>
    [JsonProperty("rc")]
    public int RemainEncounterCounter
    {
        get;
        set
        {
            field = value;
            IsDirty = true;
        }
    }

    /// <summary>
    /// A permanent effect ignores the counter. A temporary one with 1 left is active, with 0 it
    /// isn't, and other types count as inactive.
    /// </summary>
    [JsonIgnore]
    public bool Activated => EffectType == TBGItemEffectType.PermanentContinuity
        || (EffectType == TBGItemEffectType.TemporaryContinuation && RemainEncounterCounter > 0);
}
