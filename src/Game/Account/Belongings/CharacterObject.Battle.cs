namespace Zorv.Accounts;

// The character as a battle sees it.
public partial class CharacterObject
{
    private Dictionary<SkillSlot, int>? skillLevels;

    /// <summary>For display alone; built at the first question after a change.</summary>
    private Character? character;

    /// <summary>Worn by characters that a stage prescribes.</summary>
    public List<EquipmentSetting> FixedEquipmentSettings { get; } = [];

    /// <summary>What it wears lies under its own server id. A lent character brings it along.</summary>
    private WeaponDB? Weapon => AssistDB != null ? AssistDB.WeaponDB : ZorvAccount.Instance.WeaponListInfo.Find(ServerId)?.DB;

    private GearDB? Gear => AssistDB != null ? AssistDB.GearDB : ZorvAccount.Instance.GearListInfo.Find(ServerId)?.DB;

    public bool HasWeapon => ZorvAccount.Instance.WeaponListInfo.HasWeapon(ServerId);

    public int WeaponStarGrade => Weapon?.StarGrade ?? 0;

    public WeaponSetting ToWeaponSetting() => ZorvAccount.Instance.WeaponListInfo.GetWeaponSetting(ServerId);

    public GearSetting ToGearSetting() => ZorvAccount.Instance.GearListInfo.GetGearSetting(ServerId);

    public List<EquipmentSetting> ToEquipmentSettings() => ZorvAccount.Instance.EquipmentInventory.GetEquipmentSettings(EquipmentServerIds);

    public CharacterSkillListExcel CharacterSkillListExcel =>
        DataManager.Need<CharacterData>().GetCharacterSkillListData(UniqueId, Weapon?.StarGrade ?? 0, Gear?.Tier ?? 0, false);

    /// <summary>A level for every slot in which this character has a skill; weapon and gear add some.</summary>
    public Dictionary<SkillSlot, int> SkillLevelDictionary =>
        skillLevels ??= HeroSettingFactory.Create(DB, null, null, Weapon, Gear).SkillLevelTable ?? [];

    /// <summary>Something that strengthens it has changed.</summary>
    public void RefreshBattleSetting()
    {
        character = null;
        skillLevels = null;
    }

    /// <summary>With all that raises it: equipment, weapon, gear and favour.</summary>
    public long CurrentStatValue(StatType stat) =>
        (character ??= EntityFactory.CreateCharacterForUI(AssistDB != null ? GetAssistHeroBattleSetting()
            : ToBattleSetting())).CurrentStat[stat];

    public HeroSetting ToBattleSetting()
    {
        var setting = ToHeroSetting(ServerId, Weapon, Gear, ToEquipmentSettings());
        if (ServerId == 0)
            return setting;
        setting.FavorRankInfo = ZorvAccount.Instance.CharacterInventory.GetFavorRankInfoByPersonalityId(PersonalityId);
        setting.FavorRank = FavorRank;
        return setting;
    }

    /// <summary>A student of a stage's fixed team has no server id of her own, and nothing but what the stage gives her.</summary>
    public HeroSetting ToFixedEchelonCharacterBattleSetting() => ToHeroSetting(UniqueId, null, null, FixedEquipmentSettings);

    public HeroSetting ToAssistEchelonCharacterBattleSetting() => ToHeroSetting(ServerId, null, null, AssistEquipmentSettings);

    /// <summary>With the lender's equipment and favour; other forms of the same person don't count.</summary>
    public HeroSetting GetAssistHeroBattleSetting()
    {
        var setting = ToHeroSetting(ServerId, AssistDB?.WeaponDB, AssistDB?.GearDB, AssistEquipmentSettings);
        setting.FavorRankInfo = new() { [UniqueId] = FavorRank };
        setting.FavorRank = FavorRank;
        return setting;
    }

    public List<EquipmentSetting> AssistEquipmentSettings =>
        [.. (AssistDB?.EquipmentDBs ?? [])
            .Select(static piece => new EquipmentSetting(piece.ServerId, piece.UniqueId, piece.Level, piece.Tier))];

    private HeroSetting ToHeroSetting(long serverId, WeaponDB? weapon, GearDB? gear, List<EquipmentSetting> equipment)
    {
        var setting = HeroSettingFactory.Create(serverId, UniqueId, StarGrade, Level, DB.ExSkillLevel, DB.PassiveSkillLevel,
            DB.ExtraPassiveSkillLevel, DB.PublicSkillLevel, DB.LeaderSkillLevel, null, weapon, gear);
        setting.EquipmentSettings.AddRange(equipment);
        setting.FavorRankInfo = [];
        setting.LineIndex = 0;
        return setting;
    }

    /// <summary>Where it may stand in a team that borrows it: 0 in front, 1 behind.</summary>
    public int GetAssistEchelonSlotType() => SquadType == SquadType.Support ? 1 : 0;
}
