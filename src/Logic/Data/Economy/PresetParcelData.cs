/*
 * Turns four preset tables into lookups by preset group: parcels to hand out, and characters
 * already raised to the group's levels. LoadDataFromTables keeps the usable rows, and
 * DataPreprocessing must run after it, since it joins those rows into the dictionaries that the
 * getters read. A character reaches a group through a shared preset type name, and Raise then
 * builds it from the group's numbers and the character's own row. Rows with id 0 are dropped at
 * loading, so later steps needn't expect them.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>Ready-made sets of parcels and of fully raised characters.</summary>
public partial class PresetParcelData : DataBase
{
    private List<PresetParcelsExcel> presetParcelExcels = [];
    private List<PresetCharacterGroupExcel> presetCharacterGroupExcels = [];
    private List<PresetCharacterGroupSettingExcel> presetCharacterGroupSettingExcels = [];
    /// <summary>
    /// Raw rows by PresetGroupId, filled at loading and not joined with the preset types, unlike
    /// the ids and characters below.
    /// </summary>
    private Dictionary<long, List<PresetCharactersExcel>> presetCharacterExcelsByGroup = [];
    private List<ParcelInfo> presetParcels = [];
    private Dictionary<long, List<ParcelInfo>> presetParcelGroup = [];
    private Dictionary<long, string> presetTypeNamesByGroupId = [];
    private Dictionary<long, List<long>> characterIdsByGroup = [];
    /// <summary>
    /// Empty until DataPreprocessing has run. A group stays listed with an empty list when Raise
    /// refused all its characters.
    /// </summary>
    private Dictionary<long, List<CharacterDB>> presetCharacterDBsByGroup = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<PresetParcelsExcelTable>();
        LoadTableFromAsset<PresetCharacterGroupExcelTable>();
        LoadTableFromAsset<PresetCharacterGroupSettingExcelTable>();
        LoadTableFromAsset<PresetCharactersExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // A group whose rows all have ParcelId 0 vanishes here, so its later lookup returns false
        // rather than an empty list.
        presetParcelExcels = [.. DataManager.GetTable<PresetParcelsExcelTable>().Rows().Where(row => row.ParcelId != 0)];
        presetCharacterGroupExcels = [.. DataManager.GetTable<PresetCharacterGroupExcelTable>().Rows()
            .Where(row => row.PresetCharacterGroupId != 0)];
        presetCharacterGroupSettingExcels = [.. DataManager.GetTable<PresetCharacterGroupSettingExcelTable>().Rows()
            .Where(row => row.CharacterId != 0)];
        presetCharacterExcelsByGroup = DataManager.GetTable<PresetCharactersExcelTable>().Rows().Where(row => row.CharacterId != 0)
            .ListsBy(row => row.PresetGroupId);
    }

    /// <summary>Characters name the types of their presets; every group of such a type takes them in.</summary>
    public override void DataPreprocessing()
    {
        // A group without a type name can't be named by a character, so it ends up with no
        // character ids.
        presetTypeNamesByGroupId = presetCharacterGroupExcels.Where(row => row.GetPresetType.Length > 0)
            .FirstBy(row => row.PresetCharacterGroupId, row => row.GetPresetType);
        // Turned round to lead from type to groups. A lookup gives an empty sequence for an
        // unknown key, so a type that no group has adds nothing instead of throwing. With groups 1
        // and 2 of type A, a character 10 that names A yields (1, 10) and (2, 10).
        var groupsOfType = presetTypeNamesByGroupId.ToLookup(pair => pair.Value, pair => pair.Key);
        characterIdsByGroup = presetCharacterGroupSettingExcels
            .SelectMany(row => row.GetPresetTypeArray().Where(type => type.Length > 0).SelectMany(type => groupsOfType[type])
                .Select(group => (group, row.CharacterId)))
            .ListsBy(entry => entry.group, entry => entry.CharacterId);
        // The filter comes first because the indexer below throws for a group that got no ids.
        // OfType then drops the nulls that Raise returned.
        presetCharacterDBsByGroup = presetCharacterGroupExcels.Where(row => characterIdsByGroup.ContainsKey(row.PresetCharacterGroupId))
            .FirstBy(row => row.PresetCharacterGroupId)
            .ToDictionary(pair => pair.Key, pair => characterIdsByGroup[pair.Key].Select(id => Raise(pair.Value, id)).OfType<CharacterDB>()
                .ToList());
        // Rows are converted once, and both the flat list and the grouped one are filled from the
        // result, so the two agree.
        var parcels = presetParcelExcels.ConvertAll(row =>
            (row.PresetGroupId, Parcel: new ParcelInfo(row.ParcelType, row.ParcelId, row.ParcelAmount)));
        presetParcels = parcels.ConvertAll(entry => entry.Parcel);
        presetParcelGroup = parcels.ListsBy(entry => entry.PresetGroupId, entry => entry.Parcel);
    }

    /// <summary>None for a character that can't be made.</summary>
    private static CharacterDB? Raise(PresetCharacterGroupExcel group, long characterId)
    {
        // CharacterData must be able to answer before preprocessing starts: a character it doesn't
        // know is left out without a message.
        var characters = DataManager.Need<CharacterData>();
        if (characterId == 0 || !characters.TryGetCharacterData(characterId, out var row)
            || (SharedConfiguration.Holder.IsReleaseCharacterOnly && row.ProductionStep != ProductionStep.Release))
            return null;
        // One character that can't be built must not stop the rest, so these three kinds of
        // exception drop just that character. Other kinds pass through and end the preprocessing.
        try
        {
            return CharacterDBFactory.Create(row, characters.HasTSSExcel(characterId), group.Level, group.Exp, group.FavorRank,
                group.FavorExp, StarGrade(group, row), group.CommonSkillLevel, group.ExSkillLevel, group.PassiveSkillLevel,
                group.ExtraPassiveSkillLevel, group.LeaderSkillLevel);
        }
        catch (Exception error) when (error is ArgumentException or DataException or InvalidOperationException)
        {
            return null;
        }
    }

    /// <summary>
    /// A negative grade in the group means the character's own default: -1 with a default of 3
    /// gives 3, while 0 is taken as it stands.
    /// </summary>
    private static int StarGrade(PresetCharacterGroupExcel group, CharacterExcel character) =>
        group.StarGrade < 0 ? character.DefaultStarGrade : group.StarGrade;

    /// <summary>
    /// Builds a new list on each call. A character that belongs to two groups appears twice, raised
    /// once for each.
    /// </summary>
    public List<CharacterDB> GetAllPresetCharacters() => [.. presetCharacterDBsByGroup.Values.SelectMany(list => list)];

    /// <summary>
    /// Hands out the stored list itself, so callers must not add to it or remove from it.
    /// </summary>
    public List<ParcelInfo> GetAllPresetParcels() => presetParcels;

    public bool TryGetPresetCharacterByPresetGroupId(long groupId, [NotNullWhen(true)] out List<CharacterDB>? list) =>
        presetCharacterDBsByGroup.TryGetValue(groupId, out list);

    /// <summary>
    /// Includes ids that Raise refused, so this list can be longer than the group's list of
    /// characters.
    /// </summary>
    public bool TryGetPresetCharacterIdsByPresetGroupId(long groupId, [NotNullWhen(true)] out List<long>? chracterIds) =>
        characterIdsByGroup.TryGetValue(groupId, out chracterIds);

    public bool TryGetPresetParcelByPresetGroupId(long groupId, [NotNullWhen(true)] out List<ParcelInfo>? list) =>
        presetParcelGroup.TryGetValue(groupId, out list);

    public bool TryGetPresetCharacterExcelsByPresetGroupId(long groupId, [NotNullWhen(true)] out List<PresetCharactersExcel>? list) =>
        presetCharacterExcelsByGroup.TryGetValue(groupId, out list);

    /// <summary>
    /// Searches the rows one by one and returns the type's default value when none has this id;
    /// there is no exception to warn the caller.
    /// </summary>
    public PresetCharacterGroupExcel GetPresetCharacterGroupExcel(long groupId) =>
        presetCharacterGroupExcels.Find(row => row.PresetCharacterGroupId == groupId);
}
