/*
 * Joins a character's weapon record with its row, and works out its stats, its limits and its
 * experience. CopyPropertyFromDB does the loading for both the constructor and Update, and looks
 * the row up anew each time. Two limits must be kept apart: MaxLevel is what the present star
 * grade allows, WeaponData.GetMaxLevel() the top for weapons in general.
 */
namespace Zorv.Accounts;

/// <summary>A character's own weapon. It has no id of its own: its character's names it.</summary>
public sealed class WeaponObject : AssetObjectBase
{
    public WeaponObject(WeaponDB db)
    {
        BoundCharacterServerId = db.BoundCharacterServerId;
        CopyPropertyFromDB(db);
    }

    public long BoundCharacterServerId { get; }

    public WeaponDB DB { get; private set; } = null!;

    public CharacterWeaponExcel CharacterWeaponExcel { get; private set; }

    public override bool HasRow => !CharacterWeaponExcel.IsEmpty;

    public override bool HasLevel => true;

    /// <summary>As many grades are open as stand unlocked one after the other.</summary>
    public override int MaxStarGrade
    {
        get
        {
            var open = 0;
            // Stops at the first locked entry: unlocked, unlocked, locked, unlocked gives 2.
            // HasRow keeps the loop from reading an empty row.
            while (HasRow && open < CharacterWeaponExcel.UnlockLength && CharacterWeaponExcel.Unlock(open))
                open++;
            return open;
        }
    }

    public override string TextureDir => HasRow ? CharacterWeaponExcel.ImagePath ?? "" : "";

    public override string Name => DataManager.Get<CharacterData>()?.GetWeaponName(UniqueId) ?? "";

    public override string Description => DataManager.Get<CharacterData>()?.GetWeaponDescription(UniqueId) ?? "";

    /// <summary>At its level; only what it raises.</summary>
    public List<(EquipmentOptionType Type, long Value)> Stats
    {
        get
        {
            if (!HasRow)
                return [];
            var row = CharacterWeaponExcel;
            List<(EquipmentOptionType Type, long Value)> stats =
            [
                (EquipmentOptionType.AttackPower_Base, Scaled(row.AttackPower, row.AttackPower100)),
                (EquipmentOptionType.MaxHP_Base, Scaled(row.MaxHP, row.MaxHP100)),
                (EquipmentOptionType.HealPower_Base, Scaled(row.HealPower, row.HealPower100)),
            ];
            // A stat that comes out as zero or less is left out, so the list may have fewer than
            // three entries or none.
            return stats.FindAll(static stat => stat.Value > 0);
        }
    }

    private long Scaled(long stat1, long stat100) =>
        BattleEntityStatFactory.CalcEquipmentLevelStat(CharacterWeaponExcel.StatLevelUpType, stat1, stat100, Level,
            WeaponData.GetMaxLevel());

    public void Update(WeaponDB db)
    {
        // The character is the identity here; a record bound to another one is ignored.
        if (db.BoundCharacterServerId == BoundCharacterServerId)
            CopyPropertyFromDB(db);
    }

    private void CopyPropertyFromDB(WeaponDB db)
    {
        // The row has to be set before MaxLevel below, which reads it together with StarGrade.
        // With three entries, grade 0 or 1 takes the first and grade 5 the third. Without a row or
        // entries MaxLevel is 0, which also spares Math.Clamp an upper bound below its lower one.
        CharacterWeaponExcel = DataManager.Get<WeaponData>() is WeaponData weapons && weapons.TryGetWeaponExcel(db.UniqueId, out var row)
            ? row : default;
        DB = db;
        UniqueId = db.UniqueId;
        Level = db.Level;
        Exp = db.Exp;
        IsLocked = db.IsLocked;
        StarGrade = db.StarGrade;
        // A grade beyond the row's list has the nearest entry.
        MaxLevel = HasRow && CharacterWeaponExcel.MaxLevelLength > 0
            ? CharacterWeaponExcel.MaxLevel(Math.Clamp(StarGrade, 1, CharacterWeaponExcel.MaxLevelLength) - 1) : 0;
    }

    private static WeaponData Levels => DataManager.Need<WeaponData>();

    public override bool CanLevelUp() => Level < MaxLevel;

    public override bool CanTranscendence() => StarGrade < MaxStarGrade;

    /// <summary>Neither a level nor a star is left.</summary>
    public bool IsFullyGrown => Level >= WeaponData.GetMaxLevel() || (!CanLevelUp() && !CanTranscendence());

    /// <summary>
    /// At the top level it returns 0 without asking the table what the next level needs.
    /// </summary>
    public override float GetExpRatio() => Level < WeaponData.GetMaxLevel() ? Ratio(Exp, Levels.GetRequiredExpToLevelUp(Level)) : 0;

    public string GetExpText(bool showMax) => IsFullyGrown ? "" : ExpText(Exp, Levels.GetRequiredExpToLevelUp(Level), showMax);

    /// <summary>
    /// Level 5 with 30 Exp asks the table for level 4 and adds 30; at level 1 there is no earlier
    /// level to add.
    /// </summary>
    public override long GetTotalExpBaseToCurExp() => Level <= 1 ? Exp : Levels.GetTotalExpBaseLevelToTargetLevel(Level - 1) + Exp;

    public override long GetTotalExpBaseLevelToMaxLevel() => Levels.GetTotalExpBaseLevelToTargetLevel(MaxLevel - 1);

    public override long GetLevelUpCurrencyRequiredCost(long feedExp) => feedExp * ConstData.CommonData.WeaponLvUpCoefficient;

    public WeaponSetting ToWeaponSetting() => new(UniqueId, StarGrade, Level);
}
