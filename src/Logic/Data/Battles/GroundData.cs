/*
 * Serves the rows that describe battle grounds, and the rewards tied to named modules of a stage.
 * LoadDataFromTables indexes grounds by id and rewards by group, with a second index for the
 * rewards marked as displayed. Levels and grades of combatants are read from the ground's row by
 * entity type. ValidateExcel also opens the stage scripts named by each ground and checks, through
 * CharacterData, that the characters in them are released.
 */
namespace Zorv.Data;

/// <summary>The battle grounds, and what their find-gift stretches give.</summary>
public class GroundData : DataBase
{
    private Dictionary<long, GroundExcel> dic = [];
    /// <summary>
    /// The key is a hash of the module's name, which TryGetModuleReward computes from the text it
    /// is given.
    /// </summary>
    private Dictionary<uint, List<(ParcelInfo Parcel, string ModelPath)>> moduleRewards = [];
    private Dictionary<uint, List<(ParcelInfo Parcel, string ModelPath)>> displayedModuleRewards = [];

    public IEnumerable<long> GroundIds => dic.Keys;

    public IEnumerator<GroundExcel> GroundExcelEnumerator => dic.Values.GetEnumerator();

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<GroundExcelTable>();
        LoadTableFromAsset<GroundModuleRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        dic = DataManager.GetTable<GroundExcelTable>().Rows().ToDictionary(row => row.Id);
        // Made into a list because both dictionaries below go through it; otherwise each
        // ParcelInfo would be built twice.
        var rewards = DataManager.GetTable<GroundModuleRewardExcelTable>().Rows().Select(row => (row.GroupId, row.IsDisplayed,
            Reward: (new ParcelInfo(row.RewardParcelType, row.RewardParcelId, row.RewardParcelAmount, row.RewardParcelProbability),
                row.DropItemModelPrefabPath))).ToList();
        moduleRewards = rewards.ListsBy(row => row.GroupId, row => row.Reward);
        // A group with no displayed reward has no entry here, so a lookup with displayedOnly fails
        // for it although moduleRewards knows the group.
        displayedModuleRewards = rewards.Where(row => row.IsDisplayed).ListsBy(row => row.GroupId, row => row.Reward);
    }

    public bool TryGetValue(long uniqueId, out GroundExcel row) => dic.TryGetValue(uniqueId, out row);

    /// <summary>
    /// For callers that can't go on without the ground: an unknown id throws, where TryGetValue
    /// returns false.
    /// </summary>
    public GroundExcel Get(long uniqueId) =>
        dic.TryGetValue(uniqueId, out var row) ? row : throw new KeyNotFoundException($"There is no ground {uniqueId}.");

    /// <summary>
    /// isNpc goes before the type: an NPC Boss gets LevelNPC, not LevelBoss. Types not listed get
    /// level 1, and an unknown ground throws. GetCharacterGrade follows the same rules.
    /// </summary>
    public int GetCharacterLevel(long uniqueId, TacticEntityType type, bool isNpc)
    {
        var row = Get(uniqueId);
        return (int)(isNpc ? row.LevelNPC : type switch
        {
            TacticEntityType.Minion => row.LevelMinion,
            TacticEntityType.Elite => row.LevelElite,
            TacticEntityType.Champion => row.LevelChampion,
            TacticEntityType.Boss => row.LevelBoss,
            _ => 1,
        });
    }

    public int GetCharacterGrade(long uniqueId, TacticEntityType type, bool isNpc)
    {
        var row = Get(uniqueId);
        return (int)(isNpc ? row.GradeNPC : type switch
        {
            TacticEntityType.Minion => row.GradeMinion,
            TacticEntityType.Elite => row.GradeElite,
            TacticEntityType.Champion => row.GradeChampion,
            TacticEntityType.Boss => row.GradeBoss,
            _ => 1,
        });
    }

    public int GetObstacleLevel(long uniqueId, ObstacleCoverType coverType) => (int)Get(uniqueId).ObstacleLevel;

    /// <summary>
    /// The key is the plain name, such as the UniqueId of a FindGiftModuleData, and is hashed here.
    /// On a miss, rewards is null.
    /// </summary>
    public bool TryGetModuleReward(string key, out List<(ParcelInfo Parcel, string ModelPath)>? rewards, bool displayedOnly) =>
        (displayedOnly ? displayedModuleRewards : moduleRewards).TryGetValue(XXHashService.CalculateHash(key), out rewards);

    /// <summary>
    /// The return value tells an unknown ground from one whose setting is None, as show is None in
    /// both cases.
    /// </summary>
    public bool TryGetShowNPCSKillCutIn(long id, out ShowSkillCutIn show)
    {
        var found = dic.TryGetValue(id, out var row);
        show = found ? row.ShowNPCSkillCutIn : ShowSkillCutIn.None;
        return found;
    }

    public override bool ValidateExcel()
    {
        foreach (var row in dic.Values)
        {
            DataValidator.Validate_AddUniqueId(this, row.Id);
            // Stage scripts are opened only outside the dev stream, so unreleased characters are
            // not reported there.
            if (!DataValidator.DevStream)
                foreach (var stageName in row.GetStageFileNameArray())
                    StageCharacterReleaseCheck($"{DataValidator.RawDataPath}/Ground/Stage/{stageName}.json", stageName);
        }
        return true;
    }

    public static void StageCharacterReleaseCheck(string stageFilePath, string stageName)
    {
        if (!File.Exists(stageFilePath))
        {
            DataValidator.WriteErrorLog("StageCharacterReleaseCheck : Not Found File = " + stageFilePath);
            return;
        }
        // Parsing is not guarded: a script that is present but malformed throws out of the
        // validation, while a missing one is merely logged above.
        var preload = GroundFactory.MakePreloadTable(GroundFactory.ParseStage(File.ReadAllText(stageFilePath)));
        // Blank names are skipped so that they aren't reported as unknown characters.
        foreach (var name in ((List<string>)preload["Tactic"]).Where(name => name.Length > 0))
        {
            // An unknown name ends the check of this stage, so the names after it are not looked
            // at. An unreleased character is logged and the loop goes on.
            if (!DataManager.Get<CharacterData>()!.TryGetCharacterData(name, out var character))
            {
                DataValidator.WriteErrorLog($"ProductionStepCheckError : GroundName = {stageName}, CharacterName Not Found = {name}");
                return;
            }
            if (character.ProductionStep != ProductionStep.Release)
                DataValidator.WriteErrorLog($"characterData({name}) Not Release");
        }
    }
}
