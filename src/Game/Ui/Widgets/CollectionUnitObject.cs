/*
 * Holds what a collection list shows and sorts by for one character, whether the player has it or
 * not. The constructor fills an entry from the data tables with the values of a fresh, unowned
 * character. SetData then overwrites these with the state of the owned character and marks the
 * entry as collected. The TSS variant differs in where its first name comes from and in asking for
 * its red dot after the common data is set.
 */
namespace Zorv.Ui;

/// <summary>One entry of a collection, owned or not. Owned ones are filled from the character afterwards.</summary>
public abstract class CollectionUnitObjectBase
{
    /// <summary>
    /// Needs the localization and character tables to be loaded, as both are fetched through
    /// DataManager. ServerId, FavorRank and WeaponStarGrade are left at 0 and IsInCollection at
    /// false, which is how an unowned entry is told from an owned one.
    /// </summary>
    protected CollectionUnitObjectBase(CharacterExcel row)
    {
        UniqueId = row.Id;
        Name = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, row.Id);
        Level = 1;
        ExSkillLevel = 1;
        StarGrade = row.DefaultStarGrade;
        IsCanGain = UIService.IsCanGainCharacterBySecretStone(row.Id);
        Rarity = row.Rarity;
        School = row.School;
        // Only students use the collection picture, other entities the background one. A missing
        // path becomes an empty string, so the property is not null after construction.
        TexturePath = (row.TacticEntityType == TacticEntityType.Student ? row.CollectionTexturePath : row.CollectionBGTexturePath) ?? "";
        BulletType = row.BulletType;
        ArmorType = row.ArmorType;
        WeaponType = row.WeaponType;
        SquadType = row.SquadType;
        TacticRole = row.TacticRole;
        TacticRange = row.TacticRange;
        // Lists the three slots at level 1, so that a lookup of one of them also works before
        // SetData replaces the dictionary.
        SkillLevel = new() { [SkillSlot.PublicSkill01] = 1, [SkillSlot.Passive01] = 1, [SkillSlot.ExtraPassive01] = 1 };
        var stats = DataManager.Need<CharacterData>().GetStatData(row.Id);
        // Adaptations are kept as numbers, the same form in which SetData takes them from the
        // current stats.
        StreetBattleAdaptation = (long)stats.StreetBattleAdaptation;
        OutdoorBattleAdaptation = (long)stats.OutdoorBattleAdaptation;
        IndoorBattleAdaptation = (long)stats.IndoorBattleAdaptation;
        AttackRange = stats.Range;
    }

    public long UniqueId { get; set; }

    /// <summary>0 until the player owns it.</summary>
    public long ServerId { get; set; }
    public string Name { get; set; }
    public int Level { get; set; }
    public int StarGrade { get; set; }

    /// <summary>Not owned, but there are stones enough to call it.</summary>
    public bool IsCanGain { get; set; }
    public bool IsInCollection { get; set; }
    public int ExSkillLevel { get; set; }
    public Rarity Rarity { get; set; }
    public School School { get; set; }
    public string TexturePath { get; set; }
    public bool IsRedDotOn { get; set; }
    public int FavorRank { get; set; }
    public long StreetBattleAdaptation { get; set; }
    public long OutdoorBattleAdaptation { get; set; }
    public long IndoorBattleAdaptation { get; set; }
    public long AttackRange { get; set; }
    public BulletType BulletType { get; set; }
    public ArmorType ArmorType { get; set; }
    public WeaponType WeaponType { get; set; }
    public int WeaponStarGrade { get; set; }
    public SquadType SquadType { get; set; }
    public TacticRole TacticRole { get; set; }
    public TacticRange TacticRange { get; set; }
    public Dictionary<SkillSlot, int> SkillLevel { get; set; }
    public bool IsFavorite { get; set; }

    /// <summary>Skill levels stay the character's own: a raise shows here too.</summary>
    public virtual void SetData(CharacterObject characterObject)
    {
        UniqueId = characterObject.UniqueId;
        ServerId = characterObject.ServerId;
        Name = characterObject.Name;
        Level = characterObject.Level;
        StarGrade = characterObject.StarGrade;
        FavorRank = characterObject.FavorRank;
        ExSkillLevel = characterObject.DB.ExSkillLevel;
        // An owned character is no longer one to be called with stones, so the answer from the
        // constructor is dropped.
        IsCanGain = false;
        IsInCollection = true;
        IsFavorite = characterObject.IsFavorite;
        Rarity = characterObject.Rarity;
        School = characterObject.School;
        BulletType = characterObject.BulletType;
        ArmorType = characterObject.ArmorType;
        WeaponType = characterObject.WeaponType;
        WeaponStarGrade = characterObject.WeaponStarGrade;
        SquadType = characterObject.SquadType;
        TacticRole = characterObject.TacticRole;
        TacticRange = characterObject.TacticRange;
        // From here on the range and the terrain values are the character's current stats, no
        // longer the base ones of the table.
        AttackRange = characterObject.CurrentStatValue(StatType.WeaponRange);
        StreetBattleAdaptation = characterObject.CurrentStatValue(StatType.StreetBattleAdaptation);
        OutdoorBattleAdaptation = characterObject.CurrentStatValue(StatType.OutdoorBattleAdaptation);
        IndoorBattleAdaptation = characterObject.CurrentStatValue(StatType.IndoorBattleAdaptation);
        TexturePath = characterObject.CollectionTexturePath;
        SkillLevel = characterObject.SkillLevelDictionary;
    }
}

public sealed class CharacterCollectionUnitObject(CharacterExcel row) : CollectionUnitObjectBase(row);

public sealed class TSSCollectionUnitObject : CollectionUnitObjectBase
{
    /// <summary>
    /// The base constructor has already looked the name up as a Character; this replaces it with
    /// the one filed under TSS.
    /// </summary>
    public TSSCollectionUnitObject(CharacterExcel row) : base(row) =>
        Name = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.TSS, row.Id);

    public override void SetData(CharacterObject characterObject)
    {
        base.SetData(characterObject);
        // The cast gives null for a character that is not a TSSObject, and that null is passed on.
        IsRedDotOn = RedDotService.IsTSSRedDotOn(characterObject as TSSObject);
    }
}
