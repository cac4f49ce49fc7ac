/*
 * Builds the save of a stage just entered and gives the teams on it their starting values.
 * CreateStrategySave picks the kind of save by content type, fills it, and only then clones the
 * map, because the clone takes its units and objects from the save. Teams lent by a story stage
 * are placed during that step by PlaceFixedEchelons; a player's own team goes through
 * InitializeHexaUnitProperties with the account's characters and gear. Both ways share the
 * movement order from GetNextMovementOrder and end in SetAbility.
 */
namespace Zorv.Rules;

/// <summary>How a play on a strategy map begins, and what its teams bring along.</summary>
public static partial class CampaignService
{
    /// <summary>
    /// The state of a stage that was just entered, with what stands on its map from the beginning; none for a stage that is played
    /// without one.
    /// </summary>
    public static CampaignMainStageSaveDB? CreateStrategySave(long accountServerId, CampaignStageInfo? stageInfo, DateTime createTime,
        IEnumerable<StrategyObjectHistoryDB>? strategyObjectHistoryDBs)
    {
        // A null stage falls through to null as well, which is why stageInfo can be used without a
        // check further down.
        CampaignMainStageSaveDB? save = stageInfo?.ContentType switch
        {
            ContentType.CampaignMainStage => new CampaignMainStageSaveDB(),
            ContentType.EventContentMainStage => new EventContentMainStageSaveDB(),
            ContentType.StoryStrategyStage => new StoryStrategyStageSaveDB(),
            _ => null,
        };
        if (save == null)
            return null;
        save.AccountServerId = accountServerId;
        save.CreateTime = createTime;
        save.StageUniqueId = stageInfo!.UniqueId;
        // The stage's own map is only read here; fog and units go on the clone made below.
        var template = stageInfo.HexaTileMap;
        if (template != null)
            save.LastEnemyEntityId = template.LastEntityId;
        if (stageInfo is StoryStrategyStageInfo story)
        {
            // Has to happen before the map is cloned: a team added to the save later would be
            // missing from its tile.
            PlaceFixedEchelons(save, story, template);
        }
        else
        {
            save.StageEntranceFee = ContentSaveDBService.GetContentStageDataInfo(stageInfo.ContentType, stageInfo.UniqueId).EntranceFee;
            // Keeps from the account's history just the objects that stand on this map: with 5 and
            // 9 in the history and only 5 on the map, the save gets 5. A stage without a map gets
            // an empty list.
            save.StrategyObjectHistory = [.. (strategyObjectHistoryDBs ?? []).Select(static history => history.StrategyObjectId)
                .Where(id => template?.hexaStrageyList.Exists(thing => thing.Id == id) == true)];
        }
        // Without a map the save is already complete; fog and conditions have nothing to work on.
        if (CloneHexaTileMapAndApplyTileStates(stageInfo, save) is not HexaTileMap map)
            return save;
        // Fog goes on first, so the conditions are checked against a map that is already covered.
        SetFogIfNeeded(stageInfo, map);
        CheckHexaTileMapConditionAndCommand(map, save, null);
        return save;
    }

    /// <summary>
    /// StartTileId is the id of a strategy object on the map, whose location becomes the team's. A
    /// missing map or start throws rather than leaving a team without a place, and a second team
    /// with the same EchelonId throws at the Add.
    /// </summary>
    private static void PlaceFixedEchelons(CampaignMainStageSaveDB save, StoryStrategyStageInfo story, HexaTileMap? map)
    {
        foreach (var lent in story.FixedEchelonDataList ?? [])
        {
            var unit = new HexaUnit
            {
                EntityId = lent.EchelonId,
                Id = lent.FixedEchelonSettingId,
                DyingInfos = [],
                Location = map?.hexaStrageyList.Find(thing => thing.Id == lent.StartTileId)?.Location
                    ?? throw new DataException($"The map of {story.UniqueId} has no start {lent.StartTileId}."),
                IsPlayer = true,
                IsFixedEchelon = true,
            };
            // Comes before the Add, since the movement order is one above the highest team already
            // in the save: the first team gets 0, the next 1, then 2. Adding first would make the
            // unit count itself.
            InitializeFixedEchelonHexaUnitProperties(save, unit);
            save.EchelonInfos.Add(unit.EntityId, unit);
        }
    }

    /// <summary>Students that the stage lends have no server ids: they go by their own, below 0.</summary>
    public static void InitializeFixedEchelonHexaUnitProperties(CampaignMainStageSaveDB save, HexaUnit unit)
    {
        if (unit.IsPlayer)
            unit.MovementOrder = GetNextMovementOrder(save);
        var setting = DataManager.Need<FixedEchelonSettingData>().GetData(unit.Id);
        // HP that is already set is kept. Otherwise main and support ids are joined, empty slots
        // (0) are dropped and each id is negated, so student 10 is stored under -10 and can't meet
        // a positive server id. An id listed twice would throw.
        unit.HpInfos ??= setting.GetMainCharacterIDArray().Concat(setting.GetSupportCharacterIDArray()).Where(static id => id != 0)
            .ToDictionary(static id => -id, static _ => (long)BasisPoint.Multiplier);
        // Nulls stand for the account's echelon, characters and gear, which a lent team doesn't
        // have.
        SetAbility(unit, EchelonDBService.GetCharacterStatBasedAbility(unit, null, null, null, null, null, null));
    }

    /// <summary>A team that the player sends to the map.</summary>
    public static void InitializeHexaUnitProperties(CampaignMainStageSaveDB save, HexaUnit unit, EchelonDB echelon,
        IReadOnlyCollection<CharacterDB> characters, IEnumerable<EquipmentDB> equipment, Dictionary<long, long> favorRanks,
        IEnumerable<WeaponDB> weapons, IEnumerable<GearDB> gears)
    {
        if (unit.IsPlayer)
            unit.MovementOrder = GetNextMovementOrder(save);
        // Keyed by server id, unlike lent students. HP already on the unit is kept, so a second
        // call doesn't heal a team.
        unit.HpInfos ??= (EchelonDBService.CreateCharacterEntities(echelon, characters, equipment, favorRanks, weapons, gears) ?? [])
            .ToDictionary(static fighter => fighter.ServerId, static _ => (long)BasisPoint.Multiplier);
        unit.DyingInfos ??= [];
        SetAbility(unit, EchelonDBService.GetCharacterStatBasedAbility(unit, echelon, characters, equipment, favorRanks, weapons, gears));
        InitializeTSSUseCount(unit, echelon, characters);
    }

    private static void SetAbility(HexaUnit unit, (int ActionCount, int Mobility, int SightRange) ability)
    {
        // At least one action, even when the ability comes out as 0; a higher count such as 3 is
        // kept.
        unit.ActionCountMax = Math.Max(ability.ActionCount, EnemyHexaUnitActionCount);
        unit.Mobility = ability.Mobility;
        unit.StrategySightRange = ability.SightRange;
    }

    public static void InitializeTSSUseCount(HexaUnit unit, EchelonDB echelon, IEnumerable<CharacterDB> characters)
    {
        // An id of 0 means that the team brings no support. In that case, or when the character
        // isn't in the list, both counts stay as they were.
        if (echelon.TSSServerId == 0 || characters.FirstOrDefault(character => character.ServerId == echelon.TSSServerId) is
            not CharacterDB help)
            return;
        // The echelon names the character by server id, but the table goes by her UniqueId.
        var row = DataManager.Need<CharacterData>().GetTacticSupportSystem(help.UniqueId);
        unit.MaxTSSCount = (int)row.NumberOfUses;
        // Starts full, so calling this again during a play would give used supports back.
        unit.RemainTSSCount = unit.MaxTSSCount;
    }
}
