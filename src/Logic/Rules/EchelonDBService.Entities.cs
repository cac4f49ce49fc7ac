/*
 * Builds the characters of a team as entities and reads from its leader how a unit acts, moves and
 * sees on the map. Both public methods go through CreateEntity, which collects by server id what
 * is bound to a character. Units with a fixed echelon need no account records and take their
 * numbers straight from the data tables.
 */
namespace Zorv.Rules;

/// <summary>What a team can do on a strategy map, read off its characters with everything that they wear.</summary>
public static partial class EchelonDBService
{
    /// <summary>
    /// Members for whom no entity can be made are dropped, so the list may be shorter than the team
    /// and its positions need not match the slots. Only a missing team gives null.
    /// </summary>
    public static List<Character>? CreateCharacterEntities(EchelonDB? echelonDB, IEnumerable<CharacterDB>? characterDBs,
        IEnumerable<EquipmentDB>? equipmentDBs, Dictionary<long, long>? favorRankInfo, IEnumerable<WeaponDB>? weaponDBs,
        IEnumerable<GearDB>? gearDBs) =>
        echelonDB is null ? null : [.. echelonDB.AllCharacterServerIds
            .Select(id => CreateEntity(id, characterDBs, equipmentDBs, favorRankInfo, weaponDBs, gearDBs)).OfType<Character>()];

    /// <summary>
    /// A character takes all equipment bound to it, but just the first weapon and the first gear
    /// found.
    /// </summary>
    private static Character? CreateEntity(long serverId, IEnumerable<CharacterDB>? characterDBs, IEnumerable<EquipmentDB>? equipmentDBs,
        Dictionary<long, long>? favorRankInfo, IEnumerable<WeaponDB>? weaponDBs, IEnumerable<GearDB>? gearDBs) =>
        CharacterDBService.CreateCharacterEntity(characterDBs?.FirstOrDefault(character => character.ServerId == serverId),
            equipmentDBs?.Where(piece => piece.BoundCharacterServerId == serverId), favorRankInfo,
            weaponDBs?.FirstOrDefault(weapon => weapon.BoundCharacterServerId == serverId),
            gearDBs?.FirstOrDefault(gear => gear.BoundCharacterServerId == serverId));

    /// <summary>The leader decides; nothing without one.</summary>
    public static (int ActionCount, int Mobility, int SightRange) GetCharacterStatBasedAbility(HexaUnit? hexaUnit, EchelonDB? echelonDB,
        IEnumerable<CharacterDB>? characterDBs, IEnumerable<EquipmentDB>? characterEquipmentDBs, Dictionary<long, long>? favorRankInfo,
        IEnumerable<WeaponDB>? weaponDBs, IEnumerable<GearDB>? gearDBs)
    {
        if (hexaUnit is null)
            return default;
        if (hexaUnit.IsFixedEchelon)
        {
            var setting = DataManager.Need<FixedEchelonSettingData>().GetData(hexaUnit.Id);
            var stats = DataManager.Need<CharacterData>().GetStatData(setting.MainCharacterID(setting.MainLeaderSlot));
            return ((int)stats.ActionCount, (int)stats.StrategyMobility, (int)stats.StrategySightRange);
        }
        // A leader id of 0 means that none is set; that, a missing team and a leader who can't be
        // built all give three zeros.
        return echelonDB?.GetStrategyLeaderCharacterServerId(hexaUnit) is long leaderId and not 0
            && CreateEntity(leaderId, characterDBs, characterEquipmentDBs, favorRankInfo, weaponDBs, gearDBs) is Character leader
            ? (Value(StatType.ActionCount), Value(StatType.StrategyMobility), Value(StatType.StrategySightRange)) : default;

        // A stat that the leader lacks counts as 0.
        int Value(StatType type) => leader.TryGetValueStat(type, out var value) ? (int)value : 0;
    }
}
