using static Zorv.Tables.MissionCompleteConditionType;

namespace Zorv.Accounts;

/// <summary>How a mission's record is read. It keeps values by what they count: a stage, an item, a character.</summary>
internal enum MissionMeasure
{
    /// <summary>Not at all.</summary>
    None,

    /// <summary>All or nothing.</summary>
    Done,

    /// <summary>One running number.</summary>
    Number,
    Sum,

    /// <summary>How many different things.</summary>
    Kinds,

    /// <summary>How many of them have reached the level that the mission names.</summary>
    KindsAtLevel,

    /// <summary>Time or turns: less is better.</summary>
    Within,
}

internal static class MissionMeasures
{
    private const MissionCompleteConditionType Last = Reset_ClearSpecificSectionShooting;

    public static MissionMeasure Of(MissionCompleteConditionType type) => type switch
    {
        > Last => MissionMeasure.None,
        Reset_DailyLogin or Reset_LoginAtSpecificTime => MissionMeasure.Done,
        Reset_CompleteMission or Reset_ClearSpecificScenario or Reset_GetFurnitureGroupCount or Reset_GetFullComboRhythm or
            Reset_SelectedMissionFulfill or Reset_JoinWorldRaidTypeNumber => MissionMeasure.Kinds,
        Reset_KillSpecificEnemyCount or Reset_KillEnemyWithTagCount or Reset_GetCharacterWithTagCount or
            Reset_GetSpecificCharacterCount or Reset_EquipmentAtSpecificTierUpCount or Reset_CharacterAtSpecificTranscendenceCount or
            Reset_CharacterAtSpecificSkillLevelCount or Reset_CompleteScheduleGroupCount or Reset_CompleteScheduleWithSpecificCharacter or
            Reset_ClearSpecificWeekDungeonCount or Reset_JoinSpecificRaidCount or Reset_UseSpecificCharacterCount or Reset_UseTiket or
            Reset_GetSpecificItemCount or Reset_CompleteFavorScheduleAtSpecificCharacter or Reset_ClearSpecificChaserDungeonCount or
            Reset_EventClearSpecificCampaignStageCount or Reset_ClearSpecificCampaignStageCount or Reset_TotalDamageToWorldRaid or
            Reset_JoinWorldRaidBattleWithTagCount => MissionMeasure.Sum,
        Reset_GetFavorLevel or Reset_CharacterAtSpecificLevelCount or Reset_WeaponAtSpecificTranscendenceCount or
            Reset_WeaponAtSpecificLevelUpCount => MissionMeasure.KindsAtLevel,
        Reset_CompleteCampaignStageMinimumTurn or Reset_EventCompleteCampaignStageMinimumTurn or
            Reset_ClearCampaignStageTimeLimitFromSecond or Reset_ClearEventStageTimeLimitFromSecond or
            Reset_ClearRaidTimeLimitFromSecond or Reset_ClearWeekDungeonTimeLimitFromSecond or
            Reset_ClearChaserDungeonTimeLimitFromSecond or Reset_ClearSchoolDungeonTimeLimitFromSecond or
            Reset_ClearWorldRaidTimeLimitFromSecond or Reset_ClearEventConquestTileTimeLimitFromSecond => MissionMeasure.Within,
        None or Reset___Deprecated_EquipmentAtSpecificLevelCount or Reset_EquipWeaponCount_Obsolete => MissionMeasure.None,
        _ => MissionMeasure.Number,
    };

    /// <summary>The first record of such a mission comes with the deed itself.</summary>
    public static bool StartsAtOne(MissionCompleteConditionType type) => type is Reset_AccountLevelUp
        or Reset_SpecificCharacterAtSpecificLevel or Reset_SpecificCharacterAtSpecificTranscendence
        or Reset_SpecificCharacterAtSpecificFavorRank;
}
