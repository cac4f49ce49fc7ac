using System.Collections;

namespace Zorv.App;

public sealed partial class GameMain
{
    /// One a frame, in this order.
    private static readonly Action[] TableGroups =
    [
        Load<AcademyData>, Load<AccountExpInfoData>, Load<AnimationBlendData>, Load<Data.AnimatorData>, Load<ArenaData>, Load<AttendanceData>, Load<BGMData>, Load<CameraData>,
        Load<CampaignData>, Load<ConquestData>, Load<CharacterData>, Load<CafeData>, Load<CharacterDialogData>, Load<ConstData>, Load<ContentsScenarioData>, Load<CraftData>,
        Load<CurrencyData>, Load<EmoticonData>, Load<EquipmentItemData>, Load<FavorData>, Load<FormationData>, Load<GroundData>, Load<ItemData>, Load<LoadingImageData>,
        Load<LocalizeData>, Load<MemoryLobbyData>, Load<MessagePopupData>, Load<MissionData>, Load<ObstacleData>, Load<OpenConditionData>, Load<OperatorData>, Load<LocalizeEtcData>,
        Load<RaidData>, Load<RecipeData>, Load<ScenarioData>, Load<ScenarioModeData>, Load<ShopData>, Load<ServiceActionData>, Load<ShortcutData>, Load<SoundData>,
        Load<SkillData>, Load<SpineLipsyncData>, Load<StatLevelInterpolationData>, Load<TagData>, Load<ToastData>, Load<WeaponData>, Load<WeekDungeonData>, Load<TutorialNewData>,
        Load<TutorialCharacterDialogData>, Load<AudioData>, Load<TutorialFailureData>, Load<EventContentData>, Load<EventNotifyData>, Load<MiniGameData>, Load<WorldRaidData>, Load<InformationData>,
        Load<FixedEchelonSettingData>, Load<ClanChattingEmojiData>, Load<ClanData>, Load<SchoolDungeonData>, Load<TimeAttackDungeonData>, Load<GearData>, Load<FriendData>, Load<ContentsShortcutData>,
        Load<ScenarioResourceData>, Load<FarmingDungeonData>,
    ];

    private static void Load<T>() where T : DataBase, new() => DataManager.LoadDataFromAsset<T>();

    private static string Progress(float percent) => $"Data Initialize...{Truncate.ToInt32(percent)}%";

    /// Loads all tables and battle data; yields progress texts. Any fault ends it.
    public static IEnumerator CoInitDataManager(bool isHexaMapEditor)
    {
        if (!isHexaMapEditor)
        {
            var name = GameConfig.Instance.FindLastServer();
            var group = ServerInfoDataRepository.Instance.GetConfig(name, Entry.Version);
            SharedConfiguration.Holder.Load(group?.IsProductionAddressables
                ?? throw new InvalidOperationException($"'(ServerInfoConnectionGroupData){name}'.IsProductionAddressables not found"));
        }
        var complete = 1f;
        yield return Progress(0);
        foreach (var load in TableGroups)
        {
            load();
            yield return Progress(complete++);
        }
        DataManager.DataPreprocessing();
        yield return Progress(complete++);
        GroundModuleRepository.Instance.Load("");
        var leftRate = 100 - complete;
        yield return Progress(complete);
        NewSkillDataRepository.Instance.Load("");
        yield return Progress(complete += Truncate.ToInt32(leftRate * 0.5f));
        foreach (var wait in Read(VisualEffectDataRepository.Instance, "SkillVisualEffectData.json"))
            yield return wait;
        yield return Progress(complete += Truncate.ToInt32(leftRate * 0.05f));
        foreach (var wait in Read(LogicEffectDataRepository.Instance, "LogicEffectData.json"))
            yield return wait;
        yield return Progress(complete += Truncate.ToInt32(leftRate * 0.4f));
        foreach (var wait in Read(GroundObstacleDataRepository.Instance, "ObstacleData.json"))
            yield return wait;
        if (ValidateData)
            DataManager.ValidateExcel();
        yield return Progress(100);
        DataManager.ClearFlatTableObject();
        TableService.ClearCache();
    }

    /// A frame at a time; a worker that failed ends the wait with its error.
    private static IEnumerable<object?> Read<TKey, TValue>(JsonDataRepository<TKey, TValue> repository, string file) where TKey : notnull where TValue : class
    {
        repository.Load(file);
        while (!repository.IsLoaded)
        {
            if (repository.Failure is { } failure)
                throw new DataException($"The battle data in {file} can't be read.", failure);
            yield return null;
        }
    }

    /// Without frames in between, for tools.
    public static void InitDataManagerSync(bool isHexaMapEditor)
    {
        for (var load = CoInitDataManager(isHexaMapEditor); load.MoveNext();)
            if (load.Current == null)
                Thread.Sleep(1);
    }

    /// The texts delivered with the application: messages need them before anything was downloaded.
    public static void InitInBuildDataManager()
    {
        DataManager.Initialize();
        ClearRepository();
        DataManager.LoadDataFromAsset<LocalizeInBuildData>();
    }

    public static void ClearRepository()
    {
        GroundModuleRepository.Instance.Clear();
        NewSkillDataRepository.Instance.Clear();
        VisualEffectDataRepository.Instance.Clear();
        LogicEffectDataRepository.Instance.Clear();
        GroundObstacleDataRepository.Instance.Clear();
    }
}
