/*
 * Checks the preset character tables against each other and against the character, weapon and gear
 * data. Two structural faults, mismatched group ids and repeated characters, end the run with
 * false. Everything after that is only logged, so a result of true does not mean that nothing was
 * found. The character, weapon and gear data must be loaded before this runs.
 */
namespace Zorv.Data;

public partial class PresetParcelData
{
    public override bool ValidateExcel()
    {
        var named = presetCharacterGroupExcels.Where(row => row.GetPresetType.Length > 0).Select(row => row.PresetCharacterGroupId)
            .ToList();
        // The list keeps repeats and the dictionary can't: named ids 1, 1 and 2 give a count of 3
        // against 2 keys. The Except part also catches a group that has no named row.
        if (named.Count != presetCharacterDBsByGroup.Count || presetCharacterDBsByGroup.Keys.Except(named).Any())
        {
            DataValidator.WriteErrorLog("presetCharacterGroupExcels 에서 PresetGroupId 가 중복된 항목이 있습니다.");
            return false;
        }
        if (!presetCharacterGroupSettingExcels.IsUniqueBy(row => row.CharacterId))
        {
            DataValidator.WriteErrorLog("presetCharacterGroupSettingExcels 에서 중복된 캐릭터가 있습니다.");
            return false;
        }
        foreach (var row in presetCharacterGroupSettingExcels)
            ValidateSetting(row.CharacterId, [.. row.GetPresetTypeArray().Where(type => type.Length > 0)]);
        // Characters missing from the character table are skipped here, and each pair of group and
        // character logs at most one fault.
        foreach (var group in presetCharacterGroupExcels)
            foreach (var id in characterIdsByGroup.GetValueOrDefault(group.PresetCharacterGroupId) ?? [])
                if (DataManager.Need<CharacterData>().TryGetCharacterData(id, out var character) && Fault(group, character) is string fault)
                    DataValidator.WriteErrorLog(fault);
        foreach (var row in presetParcelExcels)
            DataValidator.ValidateParcel(row.ParcelType, row.ParcelId, nameof(PresetParcelData));
        return true;
    }

    private void ValidateSetting(long id, string[] types)
    {
        // The checks below need the character's row, so an unknown id ends here.
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(id, out var character))
        {
            DataValidator.WriteErrorLog($"캐릭터 테이블에 {id}가 존재하지 않습니다.");
            return;
        }
        if (character.TacticEntityType != TacticEntityType.Student)
            DataValidator.WriteErrorLog($"캐릭터 {id}는 TacticEntityType이 Student가 아닙니다. 확인해주세요.");
        DataValidator.ValidateParcel(ParcelType.Character, id, nameof(PresetParcelData));
        foreach (var type in types.Where(type => !presetTypeNamesByGroupId.ContainsValue(type)))
            DataValidator.WriteErrorLog(
                $"PresetType 값이 유효하지 않습니다. 캐릭터 [{id}]에 지정된 PresetType [{type}] 는 PresetCharacterGroup 에 등록된 값이 아닙니다. 확인해주세요.");
        // Grouping reports a repeated type once, however often it occurs.
        foreach (var type in types.GroupBy(type => type).Where(group => group.Count() > 1))
            DataValidator.WriteErrorLog($"중복된 PresetType값이 존재합니다. 캐릭터 [{id}]에서 PresetType [{type.Key}] 이 중복으로 지정되었습니다. 확인해주세요.");
    }

    /// <summary>The first thing that can't be: a level or tier beyond what the character could have.</summary>
    private static string? Fault(PresetCharacterGroupExcel group, CharacterExcel character)
    {
        var (id, stars) = (character.Id, StarGrade(group, character));
        // If no maximum is known for this star grade, the check is passed over.
        if (DataManager.Need<CharacterData>().TryGetMaxFavorLevel(id, stars, out var maxFavor) && group.FavorRank > maxFavor)
            return $"[그룹 {group.PresetCharacterGroupId} / 캐릭터 {id}] 의 호감도 레벨이 최대치를 초과합니다.";
        // Gear is examined only when the weapon shows no fault, so a second problem may surface
        // only once the first is corrected. Items the group doesn't equip are not checked.
        return (group.EquipCharacterWeapon ? WeaponFault(group, id, stars) : null)
            ?? (group.EquipCharacterGear ? GearFault(group, id, stars) : null);
    }

    private static string? WeaponFault(PresetCharacterGroupExcel group, long id, int stars)
    {
        var weapons = DataManager.Need<WeaponData>();
        var (tier, level) = (group.EquipCharacterWeaponTier, group.EquipCharacterWeaponLevel);
        // The first matching case wins, so existence comes before any limit. A weapon at level 40
        // that is within both weapon limits still fails for a character at level 35.
        return !weapons.TryGetWeaponExcel(id, out _) ? $"캐릭터 전용무기 테이블에 {id}가 존재하지 않습니다."
            : level > WeaponData.GetMaxLevel() ? "전용무기 레벨 지정값이 가능한 최대레벨을 초과할 수 없습니다."
            : level > weapons.GetMaxLevelByStarGrade(id, tier) ? "전용무기 레벨 지정값이 해당 티어에서 가능한 최대레벨을 초과할 수 없습니다."
            : level > group.Level ? "캐릭터 레벨보다 전용무기 레벨이 높습니다."
            : tier > stars ? "캐릭터 성급보다 전용무기 티어가 높습니다."
            : null;
    }

    private static string? GearFault(PresetCharacterGroupExcel group, long id, int stars)
    {
        var gears = DataManager.Need<GearData>();
        var (tier, level) = (group.EquipCharacterGearTier, group.EquipCharacterGearLevel);
        // The tier lookup has to come before the comparison with gear.MaxLevel, because it
        // supplies gear. Level 0 is already a fault.
        return gears.GetGearExcelsByCharacterId(id).Count == 0 ? $"캐릭터 애용품 테이블에 {id}가 존재하지 않습니다."
            : level < 1 ? "애용품 레벨은 0 이하의 값을 가질 수 없습니다."
            : level > GearData.GetMaxLevel() ? "애용품 레벨 지정값이 가능한 최대레벨을 초과할 수 없습니다."
            : !gears.TryGetGearDataByCharacterId(id, tier, out var gear) ? "EquipCharacterGearTier의 수치가 유효하지 않습니다."
            : level > gear.MaxLevel ? "애용품 레벨 지정값이 해당 티어에서 가능한 최대레벨을 초과할 수 없습니다."
            : level > group.Level ? "캐릭터 레벨보다 애용품 레벨이 높습니다."
            : tier > stars ? "캐릭터 성급보다 애용품 티어가 높습니다."
            : null;
    }
}
