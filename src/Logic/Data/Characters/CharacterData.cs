/*
 * Turns the character tables into dictionaries at load, so that later questions become lookups by
 * id, level, school or type. LoadAllTablesFromAsset names the tables; LoadDataFromTables reads
 * them through DataManager and fills the fields. Characters are indexed first, because the echelon
 * constraints at the end are matched against them. Dictionaries that are not readonly are replaced
 * whole by a load, while the readonly ones are kept and are cleared or added to.
 */
namespace Zorv.Data;

/// <summary>How a bullet type does against an armour type: rates in 1/10000.</summary>
public readonly record struct BulletArmorFactor(long DamageRate, DamageAttribute Attribute, long MinDamageRate, long MaxDamageRate,
    bool ShowHighlightFloater)
{
    /// <summary>
    /// A full rate, capped at that same rate. It is not the same as default(BulletArmorFactor),
    /// whose rate is 0 and which IndexBulletArmorFactors uses as the start of a sum.
    /// </summary>
    public static readonly BulletArmorFactor Default = new(BasisPoint.Multiplier, DamageAttribute.Normal, 0, BasisPoint.Multiplier, false);
}

/// <summary>
/// Bounds for one stat of one entity type: one pair for the value, another for the ratio.
/// </summary>
public readonly record struct StatLimit(long StatMinValue, long StatMaxValue, long StatRatioMinValue, long StatRatioMaxValue);

/// <summary>
/// Everything fixed about characters: their names and schools, how they grow, what they can do.
/// What a battle asks on every hit stands here as plain numbers; a read from a row deciphers.
/// </summary>
public partial class CharacterData : DataBase
{
    private Dictionary<uint, CharacterExcel> characterSpawnTempleteIdDic = [];
    private Dictionary<long, CharacterExcel> characterDic = [];
    private readonly Dictionary<long, CharacterDuplicateRewardData> characterDuplicateRewardDataDic = [];
    private Dictionary<long, CharacterStatExcel> statDic = [];
    private Dictionary<long, CharacterStatsDetailExcel> statDetailDic = [];
    private Dictionary<long, CharacterLevelExcel> levelExpDic = [];
    private Dictionary<long, CharacterLevelStatFactorExcel> levelStatFactorDic = [];
    /// <summary>
    /// Holds three columns of levelStatFactorDic under the same levels, copied out so that a lookup
    /// does not touch the row.
    /// </summary>
    private Dictionary<long, (long Critical, long Defence, long Stability)> levelFactors = [];
    private Dictionary<int, long> levelDamageFactorTable = [];
    /// <summary>
    /// Outer key is DamageFactorGroupId. A pair that has no row in its group is absent here, so a
    /// lookup has to allow for a miss.
    /// </summary>
    private Dictionary<string, Dictionary<(BulletType, ArmorType), BulletArmorFactor>> bulletArmorDamageFactorDic = [];
    private Dictionary<StageTopography, Dictionary<long, TerrainAdaptationFactorExcel>> terrainAdaptationFactorDic = [];
    private ObstacleFireLineCheckExcel obstacleFireLineCheckExcel;
    private Dictionary<long, CharacterAIExcel> aiDic = [];
    private Dictionary<long, List<BossExternalBTExcel>> characterExternalBTDic = [];
    private Dictionary<long, CharacterTranscendenceExcel> transcendenceDic = [];
    private Dictionary<long, TacticalSupportSystemExcel> tacticalSupportSystemDic = [];
    private Dictionary<int, HpBarAbbreviationExcel> hpBarAbbreviationDic = [];
    private Dictionary<TacticEntityType, FloaterCommonExcel> floaterCommonDic = [];
    private Dictionary<string, Dictionary<long, CharacterCombatSkinExcel>> combatSkinDic = [];
    private Dictionary<long, List<Tag>> characterTags = [];
    private Dictionary<TacticEntityType, Dictionary<StatType, StatLimit>> statMinMaxDic = [];
    private Dictionary<TacticEntityType, Dictionary<BattleCalculationStat, (long Min, long Max)>> statCalculationMinMaxDic = [];
    /// <summary>
    /// All four parts make up the key, so one character can have several skill rows, one for each
    /// combination of weapon grade, gear tier and form.
    /// </summary>
    private Dictionary<(long CharacterId, int WeaponGrade, int GearTier, bool IsFormConversion), CharacterSkillListExcel> characterSkillDic = [];
    private Dictionary<long, CharacterIllustCoordinateExcel> illustCoordinateDic = [];
    private Dictionary<long, LocalizeCharProfileExcel> characterProfileDic = [];
    private Dictionary<ProductionStep, List<CharacterExcel>> characterExcelsByProductionStep = [];
    private List<CharacterStatsTransExcel> characterStatsTransExcels = [];
    private Dictionary<long, long> personalityByCharacterId = [];
    /// <summary>
    /// The inverse of personalityByCharacterId. Both are built from the same rows in
    /// IndexCharacters and must be changed together.
    /// </summary>
    private Dictionary<long, HashSet<long>> characterIdsByPersonalityId = [];
    private Dictionary<long, PersonalityExcel> personalityDic = [];
    private Dictionary<int, BasisPoint> tacticSkipLevelDiff = [];
    /// <summary>
    /// Character ids by constraint GroupId. This and the black list are filled by merging, so
    /// IndexEchelonConstraints empties both before it starts.
    /// </summary>
    private readonly Dictionary<long, HashSet<long>> whiteListCharacterDictionary = [];
    private readonly Dictionary<long, HashSet<long>> blackListCharacterDictionary = [];
    private Dictionary<School, List<long>> characterIdsBySchool = [];

    public int ReleaseCharacterCount_Main { get; private set; }
    public int ReleaseCharacterCount_Support { get; private set; }
    public Dictionary<ProductionStep, List<CharacterExcel>> CharacterExcelsByProductionStep => characterExcelsByProductionStep;
    public IEnumerable<CharacterStatsTransExcel> SupportorTransFactors => characterStatsTransExcels;
    public IReadOnlyDictionary<long, long> PersonalityByCharacterId => personalityByCharacterId;
    public IReadOnlyDictionary<long, HashSet<long>> CharacterIdsByPersonalityId => characterIdsByPersonalityId;
    public IReadOnlyDictionary<int, BasisPoint> TacticSkipLevelDiff => tacticSkipLevelDiff;
    /// <summary>
    /// Found while the transcendence rows are loaded. It only ever rises, and stays 0 if there are
    /// no such rows.
    /// </summary>
    public long MaxStarGrade { get; private set; }

    /// <summary>
    /// Every table that LoadDataFromTables reads is requested here, so a new index needs its table
    /// added in both methods.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CharacterExcelTable>();
        LoadTableFromAsset<CharacterStatExcelTable>();
        LoadTableFromAsset<CharacterStatsDetailExcelTable>();
        LoadTableFromAsset<CharacterLevelExcelTable>();
        LoadTableFromAsset<CharacterLevelStatFactorExcelTable>();
        LoadTableFromAsset<BattleLevelFactorExcelTable>();
        LoadTableFromAsset<BulletArmorDamageFactorExcelTable>();
        LoadTableFromAsset<TerrainAdaptationFactorExcelTable>();
        LoadTableFromAsset<ObstacleFireLineCheckExcelTable>();
        LoadTableFromAsset<CharacterAIExcelTable>();
        LoadTableFromAsset<BossExternalBTExcelTable>();
        LoadTableFromAsset<CharacterTranscendenceExcelTable>();
        LoadTableFromAsset<TacticalSupportSystemExcelTable>();
        LoadTableFromAsset<HpBarAbbreviationExcelTable>();
        LoadTableFromAsset<FloaterCommonExcelTable>();
        LoadTableFromAsset<CharacterCombatSkinExcelTable>();
        LoadTableFromAsset<CharacterStatLimitExcelTable>();
        LoadTableFromAsset<CharacterCalculationLimitExcelTable>();
        LoadTableFromAsset<CharacterSkillListExcelTable>();
        LoadTableFromAsset<CharacterStatsTransExcelTable>();
        LoadTableFromAsset<CharacterWeaponExcelTable>();
        LoadTableFromAsset<PersonalityExcelTable>();
        LoadTableFromAsset<TacticSkipExcelTable>();
        LoadTableFromAsset<EchelonConstraintExcelTable>();
        LoadTableFromAsset<LocalizeCharProfileExcelTable>();
        LoadTableFromAsset<CharacterIllustCoordinateExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // Has to come before IndexEchelonConstraints, which picks its matches out of characterDic.
        IndexCharacters();
        // ToDictionary throws on a repeated key, so here and in the other tables indexed this way
        // a duplicate stops the load instead of silently hiding a row.
        levelExpDic = DataManager.GetTable<CharacterLevelExcelTable>().Rows().ToDictionary(row => (long)row.Level);
        levelStatFactorDic = DataManager.GetTable<CharacterLevelStatFactorExcelTable>().Rows().ToDictionary(row => row.Level);
        // Built from levelStatFactorDic, which must therefore be filled just before.
        levelFactors = levelStatFactorDic.ToDictionary(entry => entry.Key,
            entry => (entry.Value.CriticalFactor, entry.Value.DefenceFactor, entry.Value.StabilityFactor));
        levelDamageFactorTable = DataManager.GetTable<BattleLevelFactorExcelTable>().Rows()
            .ToDictionary(row => row.LevelDiff, row => row.DamageRate);
        IndexBulletArmorFactors();
        // Two levels: rows are gathered by topography, then each gathering is keyed by its
        // adaptation stat, cast to long to fit the field's type.
        terrainAdaptationFactorDic = DataManager.GetTable<TerrainAdaptationFactorExcelTable>().Rows().ListsBy(row => row.TerrainAdaptation)
            .ToDictionary(group => group.Key, group => group.Value.FirstBy(row => (long)row.TerrainAdaptationStat));
        // Only the first row is used, as one setting for all. An empty table throws here, before
        // the indexes below are built.
        var fireLines = DataManager.GetTable<ObstacleFireLineCheckExcelTable>();
        obstacleFireLineCheckExcel = fireLines.DataListLength > 0 ? fireLines.DataList(0)!.Value
            : throw new DataException("ObstacleFireLineCheckExcelTable : missing data");
        aiDic = DataManager.GetTable<CharacterAIExcelTable>().Rows().ToDictionary(row => row.Id);
        characterExternalBTDic = DataManager.GetTable<BossExternalBTExcelTable>().Rows().ListsBy(row => row.ExternalBTId);
        statDic = DataManager.GetTable<CharacterStatExcelTable>().Rows().ToDictionary(row => row.CharacterId);
        statDetailDic = DataManager.GetTable<CharacterStatsDetailExcelTable>().Rows().ToDictionary(row => row.Id);
        statMinMaxDic = DataManager.GetTable<CharacterStatLimitExcelTable>().Rows()
            .TablesBy(row => row.TacticEntityType, row => row.StatType,
            row => new StatLimit(row.StatMinValue, row.StatMaxValue, row.StatRatioMinValue, row.StatRatioMaxValue));
        statCalculationMinMaxDic = DataManager.GetTable<CharacterCalculationLimitExcelTable>().Rows()
            .TablesBy(row => row.TacticEntityType, row => row.CalculationValue,
            row => (row.MinValue, row.MaxValue));
        transcendenceDic = DataManager.GetTable<CharacterTranscendenceExcelTable>().Rows().ToDictionary(row => row.CharacterId);
        // The grade is one more than the number of recipe ids before the first zero. Ids 11, 12,
        // 0, 0 give 2 + 1 = 3; 11, 0, 13 give 2, since counting stops at the zero; an empty array
        // gives 1.
        foreach (var row in transcendenceDic.Values)
            MaxStarGrade = Math.Max(MaxStarGrade, row.GetRecipeIdArray().TakeWhile(recipe => recipe != 0).Count() + 1);
        tacticalSupportSystemDic = DataManager.GetTable<TacticalSupportSystemExcelTable>().Rows().ToDictionary(row => row.Id);
        hpBarAbbreviationDic = DataManager.GetTable<HpBarAbbreviationExcelTable>().Rows().ToDictionary(row => row.MonsterLv);
        floaterCommonDic = DataManager.GetTable<FloaterCommonExcelTable>().Rows().ToDictionary(row => row.TacticEntityType);
        combatSkinDic = DataManager.GetTable<CharacterCombatSkinExcelTable>().Rows()
            .TablesBy(row => row.GroupId, row => row.UniqueId, row => row);
        characterSkillDic = DataManager.GetTable<CharacterSkillListExcelTable>().Rows()
            .FirstBy(row => (row.CharacterId, row.MinimumGradeCharacterWeapon, row.MinimumTierCharacterGear, row.IsFormConversion));
        characterStatsTransExcels = [.. DataManager.GetTable<CharacterStatsTransExcelTable>().Rows()];
        characterProfileDic = DataManager.GetTable<LocalizeCharProfileExcelTable>().Rows().FirstBy(row => row.CharacterId);
        illustCoordinateDic = DataManager.GetTable<CharacterIllustCoordinateExcelTable>().Rows().ToDictionary(row => row.Id);
        personalityDic = DataManager.GetTable<PersonalityExcelTable>().Rows().ToDictionary(row => row.Id);
        // HPResult is wrapped as a BasisPoint here, so readers of TacticSkipLevelDiff get a rate
        // and not a bare number. The keys should run without gaps, which CheckSkipRange verifies.
        tacticSkipLevelDiff = DataManager.GetTable<TacticSkipExcelTable>().Rows()
            .ToDictionary(row => row.LevelDiff, row => new BasisPoint(row.HPResult));
        IndexEchelonConstraints();
    }

    private void IndexCharacters()
    {
        // Put in a list because the rows are walked many times below.
        var rows = DataManager.GetTable<CharacterExcelTable>().Rows().ToList();
        characterDic = rows.ToDictionary(row => row.Id);
        characterSpawnTempleteIdDic = rows.FirstBy(row => row.SpawnTemplateId);
        characterTags = rows.ToDictionary(row => row.Id, row => row.GetTagsArray().ToList());
        characterExcelsByProductionStep = rows.ListsBy(row => row.ProductionStep);
        // The release counts, duplicate rewards and school lists cover students only; the id, tag
        // and personality indexes cover every row.
        var students = rows.Where(row => row.TacticEntityType == TacticEntityType.Student).ToList();
        var released = students.Where(row => row.ProductionStep == ProductionStep.Release).ToList();
        // Counts released students by squad type. One whose squad type is neither Main nor Support
        // is in neither number.
        ReleaseCharacterCount_Main = released.Count(row => row.SquadType == SquadType.Main);
        ReleaseCharacterCount_Support = released.Count(row => row.SquadType == SquadType.Support);
        // TryAdd leaves an entry that is already there, so loading again does not throw on known
        // ids, as Add would.
        foreach (var row in students)
            characterDuplicateRewardDataDic.TryAdd(row.Id, new CharacterDuplicateRewardData(row));

        // Taken from all rows and then turned round: if characters 1 and 2 both have personality
        // 7, the second index holds 7 with the set 1, 2.
        personalityByCharacterId = rows.ToDictionary(row => row.Id, row => row.PersonalityId);
        characterIdsByPersonalityId = personalityByCharacterId.ListsBy(entry => entry.Value, entry => entry.Key)
            .ToDictionary(group => group.Key, group => group.Value.ToHashSet());
        // Each school found in any row gets a list, even if no student attends it. The loop below
        // can then add without checking the key, and a school known only from other entities
        // answers with an empty list.
        characterIdsBySchool = rows.Select(row => row.School).Distinct().ToDictionary(school => school, _ => new List<long>());
        foreach (var row in students)
            characterIdsBySchool[row.School].Add(row.Id);
    }

    /// <summary>Rows of one pair add up their rates; the last one decides the rest.</summary>
    private void IndexBulletArmorFactors()
    {
        // Must start empty: the rates below are summed, so leftovers from an earlier load would be
        // counted again.
        bulletArmorDamageFactorDic = [];
        foreach (var row in DataManager.GetTable<BulletArmorDamageFactorExcelTable>().Rows())
        {
            // The first row of a group creates its table, and later rows of that group add to the
            // same one.
            if (!bulletArmorDamageFactorDic.TryGetValue(row.DamageFactorGroupId, out var group))
                bulletArmorDamageFactorDic[row.DamageFactorGroupId] = group = [];
            var pair = (row.BulletType, row.ArmorType);
            // A pair not seen yet yields the default struct with rate 0, so the first row counts
            // as it stands. Two rows with rates 6000 and 4000 end as 10000, with attribute, bounds
            // and highlight flag from the second. Row order therefore matters for all but the
            // rate.
            group[pair] = new(group.GetValueOrDefault(pair).DamageRate + row.DamageRate, row.DamageAttribute, row.MinDamageRate,
                row.MaxDamageRate, row.ShowHighlightFloater);
        }
    }

    /// <summary>A column left at its zero matches every character that has zero there too.</summary>
    private void IndexEchelonConstraints()
    {
        // The sets are merged into, not replaced, so ids from an earlier load would otherwise
        // remain.
        whiteListCharacterDictionary.Clear();
        blackListCharacterDictionary.Clear();
        // The columns that are compared are read once per character into plain tuples, because
        // every constraint row goes through this whole list. Characters that are not playable or
        // fail HasValidProductionStep can be in neither list.
        var playable = characterDic.Values.Where(row => row.IsPlayableCharacter && HasValidProductionStep(row.ProductionStep))
            .Select(row => (row.Id, row.PersonalityId, row.WeaponType, row.School, row.Club, row.TacticRole)).ToList();
        foreach (var constraint in DataManager.GetTable<EchelonConstraintExcelTable>().Rows())
        {
            var (ids, personalities) = (constraint.GetCharacterIdArray(), constraint.GetPersonalityIdArray());
            var (weapon, school, club, role) = (constraint.WeaponType, constraint.School, constraint.Club, constraint.Role);
            // One matching column is enough; they are not combined as a narrowing filter. A
            // constraint with character id 5 and a role takes in character 5 and also everyone
            // with that role. The query is lazy and runs when UnionWith walks it below.
            var matching = playable.Where(row => ids.Contains(row.Id) || personalities.Contains(row.PersonalityId)
                || row.WeaponType == weapon || row.School == school || row.Club == club || row.TacticRole == role).Select(row => row.Id);
            // White and black lists are kept apart, so one GroupId may have an entry in both.
            var lists = constraint.IsWhiteList ? whiteListCharacterDictionary : blackListCharacterDictionary;
            if (!lists.TryGetValue(constraint.GroupId, out var list))
                lists[constraint.GroupId] = list = [];
            // Several rows with the same GroupId and kind widen one set, and a character matched
            // twice is held once.
            list.UnionWith(matching);
        }
    }

    public static bool HasValidProductionStep(ProductionStep step) =>
        SharedConfiguration.Holder.IsReleaseCharacterOnly ? step == ProductionStep.Release : step != ProductionStep.ToDo;
}
