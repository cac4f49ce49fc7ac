/*
 * Joins one gear record with its table row and answers for its level, tier and options. The
 * constructor fixes the character it belongs to and then fills the rest through
 * CopyPropertyFromDB, which Update calls again for later records of the same character. MaxTier
 * follows the rows from one tier to the next, while Stats collects the options of the tiers
 * already passed. Sums of experience come from the gear tables, by Tier and Level.
 */
namespace Zorv.Accounts;

/// <summary>A character's own piece of gear. Each tier is a row of its own, which names the next one.</summary>
public sealed class GearObject : AssetObjectBase
{
    public GearObject(GearDB db)
    {
        BoundCharacterServerId = db.BoundCharacterServerId;
        CopyPropertyFromDB(db);
    }

    public long BoundCharacterServerId { get; }

    public GearDB DB { get; private set; } = null!;

    public CharacterGearExcel CharacterGearExcel { get; private set; }

    public override bool HasRow => !CharacterGearExcel.IsEmpty;

    public override bool HasLevel => true;

    public override string TextureDir => HasRow ? CharacterGearExcel.Icon ?? "" : "";

    public override string Name => LocalizedName(ParcelType.Equipment);

    public override string Description => LocalizedDescription(ParcelType.Equipment);

    /// <summary>Of the last row that can be reached. Rows that name each other in a circle end it.</summary>
    public long MaxTier
    {
        get
        {
            var row = CharacterGearExcel;
            var seen = new HashSet<long>();
            var tier = 0L;
            // Add returns false for an id seen before, which ends a circle. With rows of tier 1, 2
            // and 3, the last naming no row that exists, the lookup fails after tier 3 was noted
            // and the result is 3. Without a row of its own it is 0.
            while (!row.IsEmpty && seen.Add(row.Id))
            {
                tier = row.Tier;
                if (!DataManager.Need<GearData>().TryGetGearExcel(row.NextTierEquipment, out row))
                    break;
            }
            return tier;
        }
    }

    public override int MaxStarGrade => (int)MaxTier;

    /// <summary>The tiers below its own give their options; its own is what it is about to earn.</summary>
    public List<(EquipmentOptionType Type, long Value)> Stats
    {
        get
        {
            if (!HasRow || !DataManager.Need<GearData>()
                .TryGetGearOptionDatasByCharacterId(CharacterGearExcel.CharacterId, out var options))
                return [];
            // A piece of tier 3 gets the options of tiers 1 and 2. Values are scaled against the
            // general GetMaxLevel, not the piece's MaxLevel, which depends on its tier. Options
            // that come to 0 or less are left out.
            return [.. options!.Where(option => option.StatType != EquipmentOptionType.None && option.Tier < Tier)
                .OrderBy(static option => option.Tier)
                .Select(option => (option.StatType,
                    BattleEntityStatFactory.CalcEquipmentLevelStat(option.StatLevelUpType, option.MinStatValue, option.MaxStatValue, Level,
                        GearData.GetMaxLevel())))
                .Where(static stat => stat.Item2 > 0)];
        }
    }

    public void Update(GearDB db)
    {
        // Matched by character, the key the list uses too, and not by the gear's own server id.
        if (db.BoundCharacterServerId == BoundCharacterServerId)
            CopyPropertyFromDB(db);
    }

    private void CopyPropertyFromDB(GearDB db)
    {
        var gears = DataManager.Get<GearData>();
        // When the lookup fails the former row stays, while the fields below still take the new
        // record's values.
        if (gears != null && gears.TryGetGearExcel(db.UniqueId, out var row))
            CharacterGearExcel = row;
        DB = db;
        ServerId = db.ServerId;
        UniqueId = db.UniqueId;
        Level = db.Level;
        Exp = db.Exp;
        Tier = db.Tier;
        // Uses the Tier set just above, so the order matters. Without tables it is 0, which stops
        // CanLevelUp.
        MaxLevel = (int)(gears?.GetMaxLevelByStarGrade(Tier) ?? 0);
    }

    private static GearData Levels => DataManager.Need<GearData>();

    private long NeededExp => Levels.GetRequiredExpToLevelUp(Tier, Level);

    public override bool CanLevelUp() => Level < MaxLevel;

    public override bool CanTranscendence() => HasRow && CharacterGearExcel.NextTierEquipment != 0;

    public override float GetExpRatio() => CanLevelUp() ? Ratio(Exp, NeededExp) : 0;

    /// <summary>
    /// A step that needs no experience has no progress to show and gives an empty text.
    /// </summary>
    public string GetExpText(bool showMax) => CanLevelUp() && NeededExp != 0 ? ExpText(Exp, NeededExp, showMax) : "";

    public override long GetTotalExpBaseToCurExp() => Level <= 1 ? Exp : Levels.GetTotalExpBaseLevelToTargetLevel(Level - 1, Tier) + Exp;

    public override long GetTotalExpBaseLevelToMaxLevel() => Levels.GetTotalExpBaseLevelToTargetLevel(MaxLevel - 1, Tier);

    public GearSetting ToGearSetting() => new(UniqueId, (int)Tier, Level);
}
