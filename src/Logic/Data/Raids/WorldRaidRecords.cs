/*
 * Turns raw world raid rows into the objects that WorldRaidData keeps: seasons, stages, rewards
 * and boss groups. Stages and boss groups receive their reward lists already split into shown and
 * hidden ones. A season is not ready after its constructor, since SetTimeValue must still copy the
 * times of its event before the period checks mean anything. Names and character limits are not
 * stored but looked up in other data when asked for.
 */
namespace Zorv.Data;

/// <summary>A story that the lobby tells once a condition holds.</summary>
public struct WorldRaidConditionScenarioGroup(long condition, long scenarioGroup)
{
    public long ScenarioOutputConditionId { get; set; } = condition;
    public long ConditionScenarioGroupid { get; set; } = scenarioGroup;
}

/// <summary>A season belongs to an event, which gives it its times. Its bosses come and go within them.</summary>
public class WorldRaidSeasonInfo(WorldRaidSeasonManageExcel row)
{
    public long SeasonId { get; set; } = row.SeasonId;
    public long EventContentId { get; set; } = row.EventContentId;
    public CurrencyTypes EnterTicket { get; set; } = row.EnterTicket;
    /// <summary>
    /// This and the next three times stay at the default of DateTime until SetTimeValue runs.
    /// </summary>
    public DateTime BeforehandExposedTime { get; set; }
    public DateTime EventContentOpenTime { get; set; }
    public DateTime EventContentCloseTime { get; set; }
    public DateTime ExtensionTime { get; set; }
    public bool CanPlayNotSeasonTime { get; set; } = row.CanPlayNotSeasonTime;
    public bool CanWorldRaidGemEnter { get; set; } = row.CanWorldRaidGemEnter;
    public bool HideWorldRaidTicketUI { get; set; } = row.HideWorldRaidTicketUI;
    public bool UseWorldRaidCommonToast { get; set; } = row.UseWorldRaidCommonToast;

    /// <summary>
    /// The position ties an id to its times: the id at index 2 takes the spawn and eliminate times
    /// at index 2. The columns of the row must therefore keep the same order.
    /// </summary>
    public List<WorldRaidBossGroup> RaidBossGroup { get; set; } =
        [.. row.GetOpenRaidBossGroupIdArray().Select((id, i) => new WorldRaidBossGroup(id, row.BossSpawnTime(i), row.EliminateTime(i)))];

    public long WorldRaidSeasonOpenConditionId { get; set; } = row.SeasonOpenCondition;
    public string LobbyPrefabName { get; set; } = row.WorldRaidLobbyScene;
    public string LobbyBannerImagePath { get; set; } = row.WorldRaidLobbyBanner;
    public bool LobbyBannerShow { get; set; } = row.WorldRaidLobbyBannerShow;
    public long WorldRaidLobbyEnterScenario { get; set; } = row.WorldRaidLobbyEnterScenario;
    public bool UseLobbyTheme { get; set; } = row.WorldRaidUniqueThemeLobbyUI;
    public string LobbyBGPath { get; set; } = row.WorldRaidLobbyBG;
    public string LobbyThemePrefabName { get; set; } = row.WorldRaidUniqueThemeName;

    /// <summary>
    /// Zip pairs by position and stops at the shorter array, so three conditions with two scenarios
    /// give two pairs.
    /// </summary>
    public List<WorldRaidConditionScenarioGroup> ConditionScenarioGroups { get; set; } =
        [.. row.GetScenarioOutputConditionIdArray()
            .Zip(row.GetConditionScenarioGroupidArray(),
                (condition, scenario) => new WorldRaidConditionScenarioGroup(condition, scenario))];

    public string MapEnterOperator { get; set; } = row.WorldRaidMapEnterOperator;
    public bool UseFavorRankBuff { get; set; } = row.UseFavorRankBuff;

    public void SetTimeValue(EventContentSeasonExcel season)
    {
        // MinValue is passed as the fallback, so these properties hold a plain date and the checks
        // below need no null case.
        BeforehandExposedTime = RowValues.Date(season.BeforehandExposedTime, DateTime.MinValue);
        EventContentOpenTime = RowValues.Date(season.EventContentOpenTime, DateTime.MinValue);
        EventContentCloseTime = RowValues.Date(season.EventContentCloseTime, DateTime.MinValue);
        ExtensionTime = RowValues.Date(season.ExtensionTime, DateTime.MinValue);
    }

    /// <summary>
    /// The periods build on four times meant to follow one another: exposed, open, close,
    /// extension. This one covers the first stretch. Whether the end points count is decided by
    /// TimeService.Between, here and in the checks below.
    /// </summary>
    public bool IsSeasonBeforeOpenPeriod(DateTime serverTime) =>
        TimeService.Between(serverTime, BeforehandExposedTime, EventContentOpenTime);

    public bool IsSeasonOpen(DateTime serverTime) => TimeService.Between(serverTime, EventContentOpenTime, EventContentCloseTime);

    /// <summary>Its bosses are gone. What they left can still be taken for some days.</summary>
    public bool IsOver(DateTime serverTime) => serverTime >= EventContentCloseTime && !CanPlayNotSeasonTime;

    /// <summary>
    /// Runs past the close time up to the extension, so rewards can be taken after the fights have
    /// ended.
    /// </summary>
    public bool CanReceiveReward(DateTime serverTime) => TimeService.Between(serverTime, EventContentOpenTime, ExtensionTime);

    /// <summary>
    /// Only the stretch after the close, the part of the reward period in which IsSeasonOpen no
    /// longer holds.
    /// </summary>
    public bool IsSeasonDelayEndPeriod(DateTime serverTime) => TimeService.Between(serverTime, EventContentCloseTime, ExtensionTime);

    /// <summary>
    /// The whole span from first exposure to the end of the extension, which takes in the three
    /// stretches above.
    /// </summary>
    public bool IsSeasonLivePeriod(DateTime serverTime) => TimeService.Between(serverTime, BeforehandExposedTime, ExtensionTime);

    /// <summary>
    /// Looks at the times of the boss alone. Whether the season is open has to be asked separately.
    /// </summary>
    public bool IsBossSpawn(DateTime serverTime, long groupId) =>
        FindBoss(groupId) is WorldRaidBossGroup boss && TimeService.Between(serverTime, boss.BossSpawnTime, boss.EliminateTime);

    public bool IsBossBeforeSpawn(DateTime serverTime, long groupId) =>
        FindBoss(groupId) is WorldRaidBossGroup boss && serverTime < boss.BossSpawnTime;

    /// <summary>
    /// Strictly later, so at the exact EliminateTime the boss is not yet eliminated. In the same
    /// way IsBossBeforeSpawn no longer holds at the exact BossSpawnTime.
    /// </summary>
    public bool IsBossEliminated(DateTime serverTime, long groupId) =>
        FindBoss(groupId) is WorldRaidBossGroup boss && serverTime > boss.EliminateTime;

    /// <summary>
    /// Returns the first match if a group id is listed twice. The null check is there because the
    /// list can be replaced from outside.
    /// </summary>
    public WorldRaidBossGroup? FindBoss(long groupId) => RaidBossGroup?.Find(boss => boss.GroupId == groupId);
}

/// <summary>A local boss. The one of a story costs nothing and gives nothing for a single battle.</summary>
public class WorldRaidStageInfo
{
    /// <summary>
    /// Callers pass the battle end rewards for every stage, and the constructor itself drops them
    /// for a scenario boss.
    /// </summary>
    public WorldRaidStageInfo(WorldRaidStageExcel row, List<ParcelInfo> visibleEndRewards, List<ParcelInfo> invisibleEndRewards,
        List<ParcelInfo> visibleClearRewards, List<ParcelInfo> invisibleClearRewards)
    {
        Id = row.Id;
        GroupId = row.WorldRaidBossGroupId;
        GroundId = row.GroundId;
        RaidCharacterId = row.RaidCharacterId;
        BossCharacterIds = [.. row.GetBossCharacterIdArray()];
        IsScenarioBoss = row.IsRaidScenarioBattle;
        UseBossIndex = row.UseBossIndex;
        UseBossAIPhaseSync = row.UseBossAIPhaseSync;
        AssistCharacterLimitCount = row.AssistCharacterLimitCount;
        BattleDuration = row.BattleDuration;
        Difficulty = row.WorldRaidDifficulty;
        DifficultyOpenCondition = row.DifficultyOpenCondition;
        SaveCurrentLocalBossHP = row.SaveCurrentLocalBossHP;
        UseFixedEchelon = row.UseFixedEchelon;
        // Reads the property set just above, so the order matters. An id left in the row of a
        // stage without a fixed echelon is replaced by 0.
        FixedEchelonId = UseFixedEchelon ? row.FixedEchelonId : 0;
        // A 0 in the row becomes null, so callers can tell a stage without a set damage by the
        // missing value: 500 stays 500, 0 gives null.
        DamageToWorldBoss = row.DamageToWorldBoss is not 0 and var damage ? damage : null;
        VisibleClearRewards = visibleClearRewards;
        InvisibleClearRewards = invisibleClearRewards;
        PortraitPath = row.PortraitPath;
        BGPath = row.BGPath;
        // For a scenario boss the amounts stay 0 and the battle end lists stay null, whatever the
        // row says. With RaidEnterAmount 1 its EnterAmount is still 0, and
        // ExtractDataFromRawExcels then records a cost of amount 0 instead of none. The clear
        // rewards above are kept for both kinds.
        if (!IsScenarioBoss)
        {
            EnterAmount = row.RaidEnterAmount;
            ContinueAmount = row.ReEnterAmount;
            VisibleBattleEndRewards = visibleEndRewards;
            InvisibleBattleEndRewards = invisibleEndRewards;
        }
    }

    public long Id { get; set; }
    public long GroupId { get; set; }
    public long GroundId { get; set; }
    public long RaidCharacterId { get; }
    public List<long> BossCharacterIds { get; }
    public bool IsScenarioBoss { get; set; }
    public bool UseBossIndex { get; set; }
    public bool UseBossAIPhaseSync { get; set; }
    public long AssistCharacterLimitCount { get; set; }
    public long BattleDuration { get; set; }
    public WorldRaidDifficulty Difficulty { get; set; }
    public bool DifficultyOpenCondition { get; set; }
    public bool SaveCurrentLocalBossHP { get; set; }
    public long EnterAmount { get; set; }
    public long ContinueAmount { get; set; }
    public bool UseFixedEchelon { get; set; }
    public long FixedEchelonId { get; set; }
    public long? DamageToWorldBoss { get; set; }
    /// <summary>
    /// Null for a scenario boss, as is the hidden list below. BattleEndRewards reads null as empty
    /// and spares callers the check.
    /// </summary>
    public List<ParcelInfo>? VisibleBattleEndRewards { get; set; }
    public List<ParcelInfo>? InvisibleBattleEndRewards { get; set; }
    public List<ParcelInfo> VisibleClearRewards { get; set; }
    public List<ParcelInfo> InvisibleClearRewards { get; set; }
    public string PortraitPath { get; set; }
    public string BGPath { get; set; }

    /// <summary>
    /// Builds a new list at each read, shown rewards first. Adding to the result does not change
    /// the stage.
    /// </summary>
    public List<ParcelInfo> BattleEndRewards => [.. VisibleBattleEndRewards ?? [], .. InvisibleBattleEndRewards ?? []];
    public List<ParcelInfo> ClearRewards => [.. VisibleClearRewards, .. InvisibleClearRewards];

    /// <summary>
    /// Goes from the character to its localized name in two lookups. An unknown character gives an
    /// empty string.
    /// </summary>
    public string GetStageBossName() =>
        DataManager.Need<CharacterData>().TryGetCharacterData(RaidCharacterId, out var row)
        ? DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeEtcId) : "";
}

/// <summary>
/// Made from a row it holds exactly one reward. WorldRaidData gathers the rows of a group into a
/// list, so a group may mix shown and hidden entries.
/// </summary>
public class WorldRaidStageRewardInfo
{
    public WorldRaidStageRewardInfo(WorldRaidStageRewardExcel row)
    {
        GroupId = row.GroupId;
        Rewards = [new ParcelInfo(row.ClearStageRewardParcelType, row.ClearStageRewardParcelUniqueID, row.ClearStageRewardAmount,
            row.ClearStageRewardProb)];
        HideInUI = row.IsClearStageRewardHideInfo;
    }

    /// <summary>
    /// Takes ready rewards and copies them into its own list. HideInUI stays false unless it is set
    /// afterwards.
    /// </summary>
    public WorldRaidStageRewardInfo(long groupId, IEnumerable<ParcelInfo> rewards) => (GroupId, Rewards) = (groupId, [.. rewards]);

    public long GroupId { get; set; }
    public List<ParcelInfo> Rewards { get; set; }
    public bool HideInUI { get; set; }
}

/// <summary>A world boss, which all players fight through its local ones.</summary>
public class WorldRaidBossGroupInfo(WorldRaidBossGroupExcel row, List<ParcelInfo> visibleRewards, List<ParcelInfo> invisibleRewards)
{
    public long Id { get; set; } = row.Id;
    /// <summary>
    /// The key by which stages and seasons refer to this boss, and under which WorldRaidData stores
    /// it. Id above is a separate number.
    /// </summary>
    public long GroupId { get; set; } = row.WorldRaidBossGroupId;
    public string WorldBossName { get; set; } = row.WorldBossName;
    public long WorldBossHP { get; set; } = row.WorldBossHP;
    public long EchelonConstraintGroupId { get; set; } = row.EchelonConstraintGroupId;
    public List<ParcelInfo> VisibleClearRewards { get; set; } = visibleRewards;
    public List<ParcelInfo> InVisibleClearRewards { get; set; } = invisibleRewards;
    public List<long> AnotherBossKilled { get; set; } = [.. row.GetAnotherBossKilledArray()];
    public string WorldBossPopupBG { get; set; } = row.WorldBossPopupBG;
    public string WorldBossPopupPortrait { get; set; } = row.WorldBossPopupPortrait;
    public string WorldBossParcelPortrait { get; set; } = row.WorldBossParcelPortrait;
    public string WorldBossListPortrait { get; set; } = row.WorldBossListParcel;
    public bool IsHideBeforeSpawn { get; set; } = row.UIHideBeforeSpawn;
    public bool IsHideAnotherBossParcelWhenSpawn { get; set; } = row.HideAnotherBossKilled;
    public long WorldRaidBossGroupOpenConditionId { get; set; } = row.BossGroupOpenCondition;

    /// <summary>
    /// A new list at each read, with the shown rewards before the hidden ones.
    /// </summary>
    public List<ParcelInfo> ClearRewards => [.. VisibleClearRewards, .. InVisibleClearRewards];
    /// <summary>
    /// The three sets are asked from CharacterData at each read, all by the same constraint group,
    /// so keep the result if it is needed repeatedly.
    /// </summary>
    public HashSet<long>? BlackListCharacterIds => DataManager.Need<CharacterData>().GetBlackListCharacterIds(EchelonConstraintGroupId);
    public HashSet<long>? WhiteListCharacterIds => DataManager.Need<CharacterData>().GetWhiteListCharacterIds(EchelonConstraintGroupId);
    public HashSet<long>? AvailableCharacterIds =>
        DataManager.Need<CharacterData>().GetAvailableEchelonConstraintCharacterIds(EchelonConstraintGroupId);

    /// <summary>
    /// WorldBossName is a key and not the text to show: its hash is the id under which the
    /// localized name is found.
    /// </summary>
    public string GetWorldBossName() => DataManager.Need<LocalizeEtcData>().GetName(XXHashService.CalculateHash(WorldBossName));

    public bool IsAvailableCharacterExist(out HashSet<long>? ids)
    {
        // The set is handed out even when the answer is false, and can then be null or empty.
        // Reading the property once makes the test and the result agree.
        ids = AvailableCharacterIds;
        return ids is { Count: > 0 };
    }
}
