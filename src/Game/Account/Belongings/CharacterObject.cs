using Newtonsoft.Json.Linq;

namespace Zorv.Accounts;

/// <summary>
/// One character: owned, lent by somebody, prescribed by a stage, or only shown. It joins a record with its rows; what hangs on weapon,
/// gear and equipment is worked out when it is asked for, since those arrive later.
/// </summary>
public partial class CharacterObject : AssetObjectBase
{
    private const int HighestGrade = 5;

    public CharacterObject(CharacterDB db)
    {
        ServerId = db is AssistCharacterDB assist ? assist.AssistCharacterServerId : db.ServerId;
        UniqueId = db.UniqueId;
        CharacterExcel = DataManager.Get<CharacterData>()?.GetCharacterData(db.UniqueId) ?? default;
        Rarity = Of(static row => row.Rarity);
        PersonalityId = Of(static row => row.PersonalityId);
        CopyPropertyFromDB(db);
    }

    /// <summary>As it is when it is new, for characters that the player doesn't own.</summary>
    public CharacterObject(CharacterExcel excel) : this(CharacterDBFactory.Create(excel))
    {
    }

    /// <summary>The record it was last filled from.</summary>
    public CharacterDB DB { get; private set; } = null!;

    /// <summary>The record of its lender; null for all others.</summary>
    public AssistCharacterDB? AssistDB { get; private set; }

    public CharacterExcel CharacterExcel { get; }

    /// <summary>Whose form it is.</summary>
    public long PersonalityId { get; }

    public CharacterTranscendenceExcel TranscendenceExcel => DataManager.Get<CharacterData>()?.GetTranscendence(UniqueId) ?? default;

    public CharacterStatExcel StatExcel => DataManager.Need<CharacterData>().GetStatData(UniqueId);

    public bool IsFavorite { get; private set; }

    public long FavorExp { get; private set; }

    public int FavorRank { get; private set; }

    /// <summary>As far as its star grade allows.</summary>
    public long MaxFavorRank { get; private set; }

    /// <summary>By slot; 0 where nothing is worn.</summary>
    public List<long> EquipmentServerIds { get; private set; } = [];

    public override bool HasRow => !CharacterExcel.IsEmpty;

    public override bool HasLevel => true;

    /// <summary>One more form of a person strengthens the others, so no member of a team is given away.</summary>
    public override bool CanBeConsumed => !IsLocked && !ZorvAccount.Instance.EchelonInfo.AnyoneContainsTargetCharacter(ServerId);

    public void Update(CharacterDB db)
    {
        if (db.ServerId != ServerId)
            return;
        var rank = FavorRank;
        CopyPropertyFromDB(db);
        if (FavorRank != rank)
            ZorvAccount.Instance.OnFavorRankChanged(ServerId, rank);
    }

    public void SetAssistCharacterDB(AssistCharacterDB assistCharacterDB)
    {
        ServerId = assistCharacterDB.AssistCharacterServerId;
        CopyPropertyFromDB(assistCharacterDB);
    }

    private void CopyPropertyFromDB(CharacterDB db)
    {
        DB = db;
        AssistDB = db as AssistCharacterDB;
        Level = db.Level;
        Exp = db.Exp;
        IsNew = db.IsNew;
        IsLocked = db.IsLocked;
        IsFavorite = db.IsFavorite;
        FavorExp = db.FavorExp;
        FavorRank = db.FavorRank;
        StarGrade = db.StarGrade;
        TranscendenceCount = HasRow ? Math.Max(0, db.StarGrade - CharacterExcel.DefaultStarGrade) : 0;
        MaxFavorRank = DataManager.Get<CharacterData>()?.GetMaxFavorLevel(UniqueId, StarGrade) ?? 0;
        // No student outgrows the player.
        MaxLevel = ZorvAccount.Instance.AccountInfo.Level;
        EquipmentServerIds = [.. db.EquipmentServerIds];
        RefreshBattleSetting();
    }

    private readonly Dictionary<SkillSlot, (int Level, long Ingredient)> skillIngredients = [];

    /// <summary>
    /// What the skill's next step is paid with; 0 without one. Badges ask for it over and over, so it is looked up once a level.
    /// </summary>
    public long GetSkillIngredient(SkillSlot slot)
    {
        var level = CharacterDBService.GetSkillLevel(DB, slot);
        if (!skillIngredients.TryGetValue(slot, out var known) || known.Level != level)
            skillIngredients[slot] = known = (level, FindSkillIngredient(slot, level));
        return known.Ingredient;
    }

    private long FindSkillIngredient(SkillSlot slot, int level) => !CharacterDBService.IsSkillLevelMaxOver(slot, level + 1)
        && CharacterDBService.GetSkillActionGroupId(DB, slot) is { Length: > 0 } group
        && DataManager.Need<SkillData>().GetData(group, level) is { IsEmpty: false } skill ? skill.RequireLevelUpMaterial : 0;

    // Growth.

    private static CharacterData Levels => DataManager.Need<CharacterData>();

    public override bool CanLevelUp() => Level < MaxLevel;

    public override float GetExpRatio() => Ratio(Exp, Levels.GetRequiredExpToLevelUp(Level));

    public string GetExpText(bool showMax) =>
        Levels.HasLevelExpData(Level) ? ExpText(Exp, Levels.GetRequiredExpToLevelUp(Level), showMax) : "";

    public override long GetTotalExpBaseToCurExp() => Level <= 1 ? Exp : Levels.GetLevelExpData(Level - 1).TotalExp + Exp;

    public override long GetTotalExpBaseLevelToMaxLevel() => MaxLevel <= 1 ? 0 : Levels.GetLevelExpData(MaxLevel - 1).TotalExp;

    public override long GetLevelUpCurrencyRequiredCost(long feedExp) => CharacterDBService.LevelUpCurrencyRequired(feedExp);

    public override bool CanTranscendence() => StarGrade < HighestGrade;

    public override int MaxStarGrade => Of(static row => row.MaxStarGrade);

    public bool IsMaxGrade => StarGrade == MaxStarGrade;

    public bool IsMaxFavorRank => FavorRank >= MaxFavorRank;

    public long GetFavorStatValue(EquipmentOptionType type) =>
        type == EquipmentOptionType.None ? 0
        : DataManager.Get<FavorData>()?.GetCharacterFavorStat(UniqueId, FavorRank)?.GetValueOrDefault(type) ?? 0;

    // Equipment, by slot from 0.

    public long GetEquipmentItemServerId(int slotIndex) =>
        slotIndex >= 0 && slotIndex < EquipmentServerIds.Count ? EquipmentServerIds[slotIndex] : 0;

    public bool IsEquipped(int slotIndex) => GetEquipmentItemServerId(slotIndex) > 0;

    public bool IsLockEquipSlot(int slotIndex) => Level < ConstData.CommonData.EquipmentSlotOpenLevel(slotIndex);

    public EquipmentCategory GetEquipmentItemCategory(int slotIndex) =>
        HasRow && slotIndex >= 0 && slotIndex < CharacterExcel.EquipmentSlotLength ? CharacterExcel.EquipmentSlot(slotIndex)
        : EquipmentCategory.Unable;

    public void SetEquip(int slotIndex, long equipServerId) => EquipmentServerIds[slotIndex] = equipServerId;

    public bool TryChangeEquip(int slotIndex, long serverId)
    {
        SetEquip(slotIndex, serverId);
        return true;
    }

    public override string ToString() => $"{base.ToString()},\"Equips\":[{string.Join(',', EquipmentServerIds)}]";

    public override JObject ToJObject()
    {
        var dump = base.ToJObject();
        dump["Equips"] = EquipmentServerIds.Count == 0 ? null : JsonService.SerializePlainObject(EquipmentServerIds);
        return dump;
    }
}
