/*
 * Joins one equipment record from the server with its two table rows, so that callers can read its
 * stats, its progress and what may be done with it. The constructor and Update both go through
 * CopyPropertyFromDB, which finds the rows by the record's unique id and overwrites the state
 * taken from the record. The getters read those rows at each access and give an empty, zero or
 * default value where a row is missing. Questions about experience go to the level tables through
 * Levels, with the current Level and Tier as keys.
 */
using Newtonsoft.Json.Linq;

namespace Zorv.Accounts;

/// <summary>A piece that characters wear, or a material that raises such pieces. Each tier of a piece is a row of its own.</summary>
public sealed class EquipmentObject : StackObject
{
    public EquipmentObject(EquipmentDB db) => CopyPropertyFromDB(db);

    public EquipmentDB DB { get; private set; } = null!;

    public EquipmentExcel EquipmentExcel { get; private set; }

    public EquipmentStatExcel EquipmentStatExcel { get; private set; }

    /// <summary>0 while it lies in storage.</summary>
    public long BoundCharacterServerId { get; private set; }

    public int BoundSlotIndex { get; set; }

    public bool IsBounded => BoundCharacterServerId != 0;

    public EquipmentCategory Category => EquipmentExcel.IsEmpty ? default : EquipmentExcel.EquipmentCategory;

    public string CategoryName => UIService.GetEquipmentCategoryString(Category);

    public string DamageFactorGroupId => EquipmentStatExcel.IsEmpty ? "" : EquipmentStatExcel.DamageFactorGroupId ?? "";

    public bool IsMaxStack => HasRow && StackCount >= EquipmentExcel.StackableMax;

    /// <summary>
    /// Needs both rows. A piece with an item row but no stat row fails here, and so also in
    /// IsMaxStack and CanTranscendence, while Category and TextureDir check the item row alone and
    /// still answer.
    /// </summary>
    public override bool HasRow => !EquipmentExcel.IsEmpty && !EquipmentStatExcel.IsEmpty;

    public override bool HasLevel => true;

    /// <summary>
    /// The opposite demand to CanLevelUp, which asks for a wearer: a piece that can be raised can't
    /// be fed away at the same moment.
    /// </summary>
    public override bool CanBeConsumed => !IsLocked && !IsBounded;

    public override CurrencyTypes LevelUpFeedCostCurrency =>
        EquipmentStatExcel.IsEmpty ? CurrencyTypes.Invalid : EquipmentStatExcel.LevelUpFeedCostCurrency;

    public override long LevelUpFeedCostAmount => EquipmentStatExcel.IsEmpty ? 0 : EquipmentStatExcel.LevelUpFeedCostAmount;

    public override long LevelUpFeedExp => EquipmentStatExcel.IsEmpty ? 0 : EquipmentStatExcel.LevelUpFeedExp;

    public override string TypeSprite => $"Card_Tag_{Category}";

    public override string TextureDir => EquipmentExcel.IsEmpty ? "" : EquipmentExcel.Icon ?? "";

    public override string Name => LocalizedName(ParcelType.Equipment);

    public override string Description => LocalizedDescription(ParcelType.Equipment);

    /// <summary>At its level, in the order of its row.</summary>
    public List<(EquipmentOptionType Type, long Value)> LevelStats
    {
        get
        {
            var row = EquipmentStatExcel;
            var stats = new List<(EquipmentOptionType, long)>();
            // Types, minimums and maximums are parallel columns, read with the same index. An
            // empty row fails the condition before its length is read, which leaves the list
            // empty.
            for (var i = 0; !row.IsEmpty && i < row.StatTypeLength; i++)
                stats.Add((row.StatType(i),
                    BattleEntityStatFactory.CalcEquipmentLevelStat(row.StatLevelUpType, row.MinStat(i), row.MaxStat(i), Level, MaxLevel)));
            return stats;
        }
    }

    public void Update(EquipmentDB db)
    {
        // A record with another server id is ignored without an error, so the caller has to pick
        // the right object.
        if (db.ServerId == ServerId)
            CopyPropertyFromDB(db);
    }

    private void CopyPropertyFromDB(EquipmentDB db)
    {
        var pieces = DataManager.Get<EquipmentItemData>();
        // Both rows are looked up again at each copy, so a record that comes back with another
        // unique id gets the rows of that id. When a lookup fails, default replaces the former row
        // instead of leaving it in place.
        EquipmentExcel = pieces != null && pieces.TryGetEquipmentData(db.UniqueId, out var row) ? row : default;
        EquipmentStatExcel = pieces != null && pieces.TryGetEquipmentStatExcel(db.UniqueId, out var stats) ? stats : default;
        DB = db;
        Level = db.Level;
        Exp = db.Exp;
        IsNew = db.IsNew;
        IsLocked = db.IsLocked;
        BoundCharacterServerId = db.BoundCharacterServerId;
        // Reads the row found above, so the lookup has to come first. Without a row the highest
        // level is 0, which makes CanLevelUp false for a piece at level 1.
        MaxLevel = EquipmentExcel.IsEmpty ? 0 : (int)EquipmentExcel.MaxLevel;
        Rarity = EquipmentExcel.IsEmpty ? default : EquipmentExcel.Rarity;
        Tier = EquipmentExcel.IsEmpty ? 0 : EquipmentExcel.TierInit;
        Take(db, pieces != null && pieces.TryGetTags(db.UniqueId, out var tags) ? tags : null);
    }

    private static EquipmentItemData Levels => DataManager.Need<EquipmentItemData>();

    /// <summary>
    /// For the step from the current level to the next. GetExpRatio and GetExpText ask CanLevelUp
    /// first, so the table isn't read for a piece at its highest level.
    /// </summary>
    private long NeededExp => Levels.GetRequiredExpToLevelUp(Level, (int)Tier);

    /// <summary>Only what somebody wears is raised.</summary>
    public override bool CanLevelUp() => Level < MaxLevel && IsBounded;

    public override bool CanTranscendence() =>
        HasRow && IsMaxLevel && EquipmentExcel.NextTierEquipment != 0 && EquipmentExcel.RecipeId != 0 && IsBounded;

    public override float GetExpRatio() => CanLevelUp() ? Ratio(Exp, NeededExp) : 0;

    public string GetExpText(bool showMax) => CanLevelUp() ? ExpText(Exp, NeededExp, showMax) : "";

    /// <summary>
    /// The finished levels plus the part already gained: level 5 with 30 experience gives the total
    /// for level 4 plus 30. At level 1 nothing lies behind it, so its own experience is the whole
    /// sum.
    /// </summary>
    public override long GetTotalExpBaseToCurExp() => Level <= 1 ? Exp : Levels.GetTotalExp(Level - 1, (int)Tier) + Exp;

    public override long GetTotalExpBaseLevelToMaxLevel() => Levels.GetTotalExp(MaxLevel - 1, (int)Tier);

    public override long GetLevelUpCurrencyRequiredCost(long feedExp) => EquipmentDBService.LevelUpCurrencyRequired(feedExp);

    /// <summary>Whether one stack of each ingredient suffices. The recipe's price is another matter.</summary>
    public bool CanTierUp()
    {
        // The recipe is read only after CanTranscendence has confirmed a row and a RecipeId other
        // than 0.
        if (!CanTranscendence() || !DataManager.Need<RecipeData>().TryGetRecipeIngredientExcel(EquipmentExcel.RecipeId, out var recipe))
            return false;
        // An ingredient the player doesn't have counts as 0. With 7 in the stack and 10 asked, the
        // answer is false at once, without a look at the rest.
        for (var i = 0; i < recipe.IngredientIdLength; i++)
            if ((ZorvAccount.Instance.ItemInventory.FindItem(recipe.IngredientId(i))?.StackCount ?? 0) < recipe.IngredientAmount(i))
                return false;
        return true;
    }

    public EquipmentSetting ToEquipmentSetting() => new(ServerId, UniqueId, Level, (int)Tier);

    public override string ToString() => $"{base.ToString()},\"Stack\":{StackCount},\"Bound\":{BoundCharacterServerId}";

    public override JObject ToJObject()
    {
        var dump = base.ToJObject();
        dump["Stack"] = StackCount;
        dump["Bound"] = BoundCharacterServerId;
        return dump;
    }
}
