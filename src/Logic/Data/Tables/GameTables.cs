/*
 * Lists the load call of each accessor in two groups and offers them in two shapes. Loaders
 * strings both groups into one sequence for a caller that runs them one by one, while Waves keeps
 * them apart for parallel loading. LoadAll takes the second way and then runs the preprocessing.
 * Both shapes are built from the same two arrays, so an accessor added to one of these appears in
 * both. ProtocolSettingData has no place here, since its loading from assets throws.
 */
namespace Zorv.Data;

/// <summary>
/// Every accessor of the running game. The order counts: missions of events ask for the cafe's furniture, stories for the constants.
/// </summary>
public static class GameTables
{
    /// <summary>
    /// Accessors that others ask for while loading belong here, for example CafeData, CurrencyData
    /// and ItemData. Members of one group may load at the same time, so none may rely on a
    /// neighbour being finished, whatever their order in the array; one that needs such a neighbour
    /// while loading has to go into the later group. The array must also stay above Loaders and
    /// Waves: static initializers run in textual order, and those two would otherwise read it while
    /// it is still null.
    /// </summary>
    private static readonly Action[] First =
    [
        DataManager.LoadDataFromAsset<AcademyData>,
        DataManager.LoadDataFromAsset<AccountExpInfoData>,
        DataManager.LoadDataFromAsset<AnimationBlendData>,
        DataManager.LoadDataFromAsset<AnimatorData>,
        DataManager.LoadDataFromAsset<ArenaData>,
        DataManager.LoadDataFromAsset<AttendanceData>,
        DataManager.LoadDataFromAsset<BGMData>,
        DataManager.LoadDataFromAsset<CameraData>,
        DataManager.LoadDataFromAsset<CampaignData>,
        DataManager.LoadDataFromAsset<ConquestData>,
        DataManager.LoadDataFromAsset<CharacterData>,
        DataManager.LoadDataFromAsset<CafeData>,
        DataManager.LoadDataFromAsset<CharacterDialogData>,
        DataManager.LoadDataFromAsset<ConstData>,
        DataManager.LoadDataFromAsset<ContentsScenarioData>,
        DataManager.LoadDataFromAsset<CraftData>,
        DataManager.LoadDataFromAsset<CurrencyData>,
        DataManager.LoadDataFromAsset<EmoticonData>,
        DataManager.LoadDataFromAsset<EquipmentItemData>,
        DataManager.LoadDataFromAsset<FavorData>,
        DataManager.LoadDataFromAsset<FormationData>,
        DataManager.LoadDataFromAsset<GroundData>,
        DataManager.LoadDataFromAsset<ItemData>,
    ];

    /// <summary>Shops, raids and recipes ask for the currencies and items while they load.</summary>
    private static readonly Action[] Then =
    [
        DataManager.LoadDataFromAsset<LoadingImageData>,
        DataManager.LoadDataFromAsset<LocalizeData>,
        DataManager.LoadDataFromAsset<MemoryLobbyData>,
        DataManager.LoadDataFromAsset<MessagePopupData>,
        DataManager.LoadDataFromAsset<MissionData>,
        DataManager.LoadDataFromAsset<ObstacleData>,
        DataManager.LoadDataFromAsset<OpenConditionData>,
        DataManager.LoadDataFromAsset<OperatorData>,
        DataManager.LoadDataFromAsset<LocalizeEtcData>,
        DataManager.LoadDataFromAsset<RaidData>,
        DataManager.LoadDataFromAsset<RecipeData>,
        DataManager.LoadDataFromAsset<ScenarioData>,
        DataManager.LoadDataFromAsset<ScenarioModeData>,
        DataManager.LoadDataFromAsset<ShopData>,
        DataManager.LoadDataFromAsset<ServiceActionData>,
        DataManager.LoadDataFromAsset<ShortcutData>,
        DataManager.LoadDataFromAsset<SoundData>,
        DataManager.LoadDataFromAsset<SkillData>,
        DataManager.LoadDataFromAsset<SpineLipsyncData>,
        DataManager.LoadDataFromAsset<StatLevelInterpolationData>,
        DataManager.LoadDataFromAsset<TagData>,
        DataManager.LoadDataFromAsset<ToastData>,
        DataManager.LoadDataFromAsset<WeaponData>,
        DataManager.LoadDataFromAsset<WeekDungeonData>,
        DataManager.LoadDataFromAsset<TutorialNewData>,
        DataManager.LoadDataFromAsset<TutorialCharacterDialogData>,
        DataManager.LoadDataFromAsset<AudioData>,
        DataManager.LoadDataFromAsset<TutorialFailureData>,
        DataManager.LoadDataFromAsset<EventContentData>,
        DataManager.LoadDataFromAsset<EventNotifyData>,
        DataManager.LoadDataFromAsset<MiniGameData>,
        DataManager.LoadDataFromAsset<WorldRaidData>,
        DataManager.LoadDataFromAsset<InformationData>,
        DataManager.LoadDataFromAsset<FixedEchelonSettingData>,
        DataManager.LoadDataFromAsset<ClanChattingEmojiData>,
        DataManager.LoadDataFromAsset<ClanData>,
        DataManager.LoadDataFromAsset<SchoolDungeonData>,
        DataManager.LoadDataFromAsset<TimeAttackDungeonData>,
        DataManager.LoadDataFromAsset<GearData>,
        DataManager.LoadDataFromAsset<FriendData>,
        DataManager.LoadDataFromAsset<ContentsShortcutData>,
        DataManager.LoadDataFromAsset<ScenarioResourceData>,
        DataManager.LoadDataFromAsset<FarmingDungeonData>,
    ];

    /// <summary>One call each, so that the patch screen can draw between them.</summary>
    public static IReadOnlyList<Action> Loaders { get; } = [.. First, .. Then];

    /// <summary>What may load side by side.</summary>
    public static IReadOnlyList<IReadOnlyList<Action>> Waves { get; } = [First, Then];

    /// <summary>All at once, ready to answer. The parsed tables are still there, for the sample world's checks.</summary>
    public static void LoadAll()
    {
        // The groups go in the order in which Waves holds them, First and then Then. Swapping them
        // would let shops and missions ask for currencies, items or furniture before those
        // accessors have been started.
        foreach (var wave in Waves)
            DataManager.LoadSideBySide(wave);
        // Comes after the loop so that it follows the load calls of both groups, and not just
        // those of the first.
        DataManager.DataPreprocessing();
    }
}
