/*
 * Builds the setting of a battle for a conquest tile. CreateConquestBattle reads the unit's row,
 * begins the setting and leaves the choice of team to CreateConquestTeam, which may also write
 * ClanAssistUseInfo into that setting. The stage id doubles as the right side's id.
 */
namespace Zorv.App;

public static partial class BattleSettingFactory
{
    /// <summary>
    /// A tile is fought for by the team that is stationed there, by one of the player's own, or by one that the tile lends.
    /// </summary>
    public static BattleSetting CreateConquestBattle(long stageId, long groundId, long echelonNumber, long eventContentId,
        AssistCharacterDB? assistCharacterDB, long tileUniqueId, bool useManageEchelon)
    {
        // Without a row the duration is 0, no buff or enemy type is set, and no team is lent.
        DataManager.Need<ConquestData>().TryGetUnitExcel(stageId, out var unit);
        var setting = Begin(BattleTypes.Conquest, GroundOf(groundId), stageId, unit.IsEmpty ? 0 : unit.BattleDuration);
        setting.EventContentId = eventContentId;
        if (!unit.IsEmpty)
        {
            setting.ConquestGroupBuffId = unit.GroupBuffId;
            setting.ConquestEnemyType = unit.EnemyType;
        }
        SetSides(setting, CreateConquestTeam(setting, unit.IsEmpty ? 0 : unit.FixedEchelonId, (int)echelonNumber, assistCharacterDB,
            useManageEchelon ? tileUniqueId : 0), stageId);
        return setting;
    }

    private static TeamSetting CreateConquestTeam(BattleSetting setting, long fixedEchelonId, int echelonNumber,
        AssistCharacterDB? assistCharacterDB, long stationedOnTile)
    {
        // The first match wins: a lent team, then the one stationed on the tile, then the player's
        // own. A lent team leaves the assist unused.
        if (fixedEchelonId > 0)
            return CreateFixedTeam(setting, fixedEchelonId, echelonNumber);
        // Tile id 0 means that no stationed team is wanted; a record without an EchelonDB falls
        // through to the player's own team.
        if (stationedOnTile != 0 && Account.ConquestContentObject.ConquestEchelonDBs?.Find(record =>
            record.TileUniqueId == stationedOnTile) is { EchelonDB: EchelonDB stationed } onTile)
        {
            setting.ClanAssistUseInfo = List(onTile.AssistUseInfo);
            return CreateBossTeam(setting, new EchelonObject(stationed).WithAssist(onTile.AssistUseInfo), echelonNumber,
                List(assistCharacterDB));
        }
        var echelon = Account.EchelonInfo.GetEchelon(EchelonType.Conquest, echelonNumber);
        if (assistCharacterDB != null)
            setting.ClanAssistUseInfo =
                List(Account.GetClanAssistUseInfo(new CharacterObject(assistCharacterDB), EchelonType.Conquest, echelonNumber));
        return CreateBossTeam(setting, echelon, echelonNumber, List(assistCharacterDB));
    }
}
