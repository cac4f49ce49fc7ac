namespace Zorv.Data;

/// <summary>An accessor that reads raw data files beside its tables.</summary>
public interface IRawDataReader
{
    public string RawDataPath { get; set; }
}

/// <summary>
/// Fills the registry from two folders, for tools that have no downloaded archives: loose table files and raw data files.
/// </summary>
public static class ServerDataLoader
{
    private static readonly string[] Accessors =
    [
        "AcademyData", "AccountExpInfoData", "ArenaData", "AttendanceData", "CampaignData", "CharacterData", "ClanData", "CafeData",
        "ConstData", "CraftData", "CurrencyData",
        "CumulativeTimeRewardData", "DefaultSettingData", "EquipmentItemData", "EventContentData", "EventNotifyData", "EmblemData",
        "FavorData", "FormationData", "GearData",
        "GroundData", "ItemData", "LimitedStageData", "MailData", "MissionData", "OpenConditionData", "PresetParcelData",
        "ProtocolSettingData", "ProductData",
        "ProductMonthlyData", "ShopCashData", "ShopData", "ServiceActionData", "SkillData", "RaidData", "WorldRaidData", "RecipeData",
        "StatLevelInterpolationData",
        "MemoryLobbyData", "MiniGameData", "MiniGameShootingData", "MiniGameTableBoardData", "ScenarioModeData", "WeekDungeonData",
        "SchoolDungeonData", "CouponStuffData",
        "WeaponData", "TimeAttackDungeonData", "ConquestData", "FriendData", "ScenarioData", "FixedEchelonSettingData",
        "FarmingDungeonData",
    ];

    public static void InitDataManager(string rawDataPath, string bytesDataPath)
    {
        if (!Directory.Exists(rawDataPath))
            throw new InvalidDataException("RawData not found at " + rawDataPath);
        if (!Directory.Exists(bytesDataPath))
            throw new InvalidDataException("BytesData not found at " + bytesDataPath);
        DataManager.Initialize();
        foreach (var name in Accessors)
        {
            if (typeof(DataBase).Assembly.GetType("Zorv.Data." + name) is Type type)
                DataManager.LoadDataFromFile(type, bytesDataPath);
            else
                DataValidator.WriteErrorLog($"There is no accessor {name}");
        }
        GroundModuleRepository.Instance.Load(rawDataPath);
        foreach (var reader in DataManager.All.OfType<IRawDataReader>())
            reader.RawDataPath = rawDataPath;
        DataManager.DataPreprocessing();
    }
}
