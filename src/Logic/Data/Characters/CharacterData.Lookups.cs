/*
 * Answers questions about characters, their stats, skills, personalities and profile texts from
 * dictionaries that must be filled beforehand. The methods change none of these dictionaries, but
 * several hand out the stored list or set itself, which a caller must not alter. A miss is
 * reported in different ways: the Try methods return false, many getters return null, 0 or a
 * default row, and some throw, so check the getter before relying on its result. Filters such as
 * IsPlayableStudent are shared by the id queries, and GetAvailableEchelonConstraintCharacterIds
 * builds on them in turn.
 */
namespace Zorv.Data;

public partial class CharacterData
{
    // The characters there are.

    public bool TryGetCharacterData(long characterId, out CharacterExcel row) => characterDic.TryGetValue(characterId, out row);

    public bool TryGetCharacterExcel(long characterId, out CharacterExcel row) => characterDic.TryGetValue(characterId, out row);

    /// <summary>
    /// An unknown id gives a default row, whereas the overload for spawn templates throws.
    /// </summary>
    public CharacterExcel GetCharacterData(long characterId) => characterDic.GetValueOrDefault(characterId);

    public bool HasCharacterData(long uniqueId) => characterDic.ContainsKey(uniqueId);

    /// <summary>
    /// The dictionary is keyed by the hash of the template name, so each lookup must hash the name
    /// in the same way. The exception carries the name itself, since the hash would tell a reader
    /// nothing.
    /// </summary>
    public CharacterExcel GetCharacterData(string spwanTempleteId) =>
        characterSpawnTempleteIdDic.TryGetValue(XXHashService.CalculateHash(spwanTempleteId), out var row)
        ? row : throw new KeyNotFoundException($"No character has the spawn template '{spwanTempleteId}'.");

    /// <summary>
    /// A null name is looked up as an empty one, so callers need not check for null first.
    /// </summary>
    public bool TryGetCharacterData(string? spwanTempleteId, out CharacterExcel row) =>
        characterSpawnTempleteIdDic.TryGetValue(XXHashService.CalculateHash(spwanTempleteId ?? ""), out row);

    public bool HasCharacterData(string spawnTemplateId) =>
        characterSpawnTempleteIdDic.ContainsKey(XXHashService.CalculateHash(spawnTemplateId));

    /// <summary>
    /// This is a live view of the keys, not a copy; copy it if the ids must outlast a change of the
    /// dictionary.
    /// </summary>
    public IEnumerable<long> GetCharacterDataIDs() => characterDic.Keys;

    /// <summary>
    /// Takes students of every production step, playable or not;
    /// GetCharacterIdsByStudentAndReleaseFilter is the narrower query.
    /// </summary>
    public IEnumerable<long> GetCharacterDataIDsByStudentFilter() => Ids(row => row.TacticEntityType == TacticEntityType.Student);

    public IEnumerable<long> GetCharacterIdsByStudentAndReleaseFilter() => Ids(IsPlayableStudent);

    public IEnumerable<long> GetCharacterIdsBySquadType(SquadType squadType) =>
        Ids(row => IsPlayableStudent(row) && row.SquadType == squadType);

    public List<CharacterExcel> GetStudentsData() => OfType(TacticEntityType.Student);

    public List<CharacterExcel> GetVehiclesData() => OfType(TacticEntityType.Vehicle);

    /// <summary>
    /// The query is lazy: the filter runs each time the result is enumerated, not when the method
    /// is called.
    /// </summary>
    private IEnumerable<long> Ids(Func<CharacterExcel, bool> filter) =>
        characterDic.Where(entry => filter(entry.Value)).Select(entry => entry.Key);

    /// <summary>
    /// Builds a new list on each call, so callers may sort or change it.
    /// </summary>
    private List<CharacterExcel> OfType(TacticEntityType type) => [.. characterDic.Values.Where(row => row.TacticEntityType == type)];

    private static bool IsPlayableStudent(CharacterExcel row) =>
        row.IsPlayableCharacter && IsReleaseStudent(row.ProductionStep, row.TacticEntityType);

    public static bool IsReleaseStudent(ProductionStep productionStep, TacticEntityType tacticEntityType) =>
        productionStep == ProductionStep.Release && tacticEntityType == TacticEntityType.Student;

    public IEnumerable<CharacterExcel> GetCharactersByTacticEntityAndSquadType(TacticEntityType tacticEntityType, SquadType squadType)
    {
        // Read here, outside the lazy query, so that one result keeps to one setting even if it is
        // enumerated later.
        var releasedOnly = SharedConfiguration.Holder.IsReleaseCharacterOnly;
        // Released characters pass in either mode. With releasedOnly off, those at step Complete
        // pass as well; other steps are left out. IsPlayableCharacter is not considered here.
        return characterDic.Values.Where(row => row.TacticEntityType == tacticEntityType && row.SquadType == squadType
            && (row.ProductionStep == ProductionStep.Release || (!releasedOnly && row.ProductionStep == ProductionStep.Complete)));
    }

    public CharacterExcel? FindDataByModelPrefabName(string prefabName)
    {
        // A loop instead of FirstOrDefault, because the row is a struct: a miss would give a
        // default row there, not the null that callers test for. The first match wins.
        foreach (var row in characterDic.Values)
            if (row.ModelPrefabName == prefabName)
                return row;
        return null;
    }

    /// <summary>
    /// Returns the dictionary's struct enumerator, which needs no allocation. The caller has to
    /// call MoveNext before reading Current.
    /// </summary>
    public Dictionary<long, CharacterExcel>.Enumerator GetCharacterExcelEnumerator() => characterDic.GetEnumerator();

    public bool TryGetCharacterTags(long id, out List<Tag>? tags) => characterTags.TryGetValue(id, out tags);

    public List<Tag>? GetCharacterTags(long id) => characterTags.GetValueOrDefault(id);

    /// <summary>Students only; a school may have none.</summary>
    public List<long> GetCharacterUniqueIdsBySchool(School school) => characterIdsBySchool.GetValueOrDefault(school) ?? [];

    /// <summary>
    /// An unknown character counts as not visible.
    /// </summary>
    public bool IsCollectionVisible(long uniqueId, DateTime serverTime) =>
        TryGetCharacterData(uniqueId, out var row) && IsCollectionVisible(row, serverTime);

    /// <summary>
    /// The flag is tested first, so the dates of a hidden character are not parsed at all.
    /// </summary>
    public static bool IsCollectionVisible(CharacterExcel row, DateTime serverTime) => row.CollectionVisible
        && TimeService.Between(serverTime, TimeService.Parse(row.CollectionVisibleStartDate),
            TimeService.Parse(row.CollectionVisibleEndDate));

    /// <summary>
    /// The release moment itself already counts as released.
    /// </summary>
    public static bool IsCharacterReleased(CharacterExcel row, DateTime serverTime) => TimeService.Parse(row.ReleaseDate) <= serverTime;

    public bool TryGetCharacterDuplicatedRewardData(long characterId, out CharacterDuplicateRewardData? data) =>
        characterDuplicateRewardDataDic.TryGetValue(characterId, out data);

    // Stats and levels.

    public CharacterStatExcel GetStatData(long statID) => statDic.Row(statID);

    public bool HasStatData(long statID) => statDic.ContainsKey(statID);

    public IEnumerable<CharacterStatsDetailExcel> CharacterStatDetailList => statDetailDic.Values;

    public IReadOnlyDictionary<StatType, StatLimit>? GetStatLimitData(TacticEntityType tacticEntityType) =>
        statMinMaxDic.GetValueOrDefault(tacticEntityType);

    public IReadOnlyDictionary<BattleCalculationStat, (long Min, long Max)>? GetBattleCalculationLimitData(TacticEntityType tacticEntityType) =>
        statCalculationMinMaxDic.GetValueOrDefault(tacticEntityType);

    /// <summary>
    /// Throws for a level without a row; ask HasLevelExpData first if the level may be out of
    /// range.
    /// </summary>
    public CharacterLevelExcel GetLevelExpData(int level) => levelExpDic[level];

    public bool HasLevelExpData(int level) => levelExpDic.ContainsKey(level);

    /// <summary>0 while there are no levels.</summary>
    public int GetCharacterMaxLevel() => levelExpDic.Count == 0 ? 0 : levelExpDic[levelExpDic.Count].Level;

    /// <summary>
    /// A level without a row, such as one past the top, needs 0, so summing over levels simply adds
    /// nothing for it.
    /// </summary>
    public long GetRequiredExpToLevelUp(int level) => levelExpDic.TryGetValue(level, out var row) ? row.Exp : 0;

    /// <summary>
    /// Experience gained between two states, where each exp value counts from the start of its
    /// level. From level 3 with 50 to level 5 with 20, if levels 3 and 4 need 100 and 120, the sum
    /// is 20 - 50 + 100 + 120 = 190. Expects fromLv not to be above toLv.
    /// </summary>
    public long GetExpDiff(int fromLv, long fromExp, int toLv, long toExp)
    {
        var sum = toExp - fromExp;
        // Stops before toLv, because that level has not been completed; its progress is already in
        // toExp.
        for (var level = fromLv; level < toLv; level++)
            sum += GetRequiredExpToLevelUp(level);
        return sum;
    }

    public CharacterLevelStatFactorExcel GetLevelStatFactorData(int level) => levelStatFactorDic.Row(level);

    public bool HasLevelStatFactorData(int level) => levelStatFactorDic.ContainsKey(level);

    public long GetCriticalStatFactor(long level) => levelFactors.GetValueOrDefault(level).Critical;

    public long GetDefenceStatFactor(long level) => levelFactors.GetValueOrDefault(level).Defence;

    public long GetStabilityFactor(long level) => levelFactors.GetValueOrDefault(level).Stability;

    /// <summary>
    /// A level difference without an entry gives BasisPoint.Multiplier, not 0.
    /// </summary>
    public long GetLevelDamageFactor(int levelDiff) => levelDamageFactorTable.GetValueOrDefault(levelDiff, BasisPoint.Multiplier);

    // Battle tables.

    public BulletArmorFactor GetBulletArmorDamageRate(string? key, BulletType bulletType, ArmorType armorType) => key != null
        && bulletArmorDamageFactorDic.TryGetValue(key, out var group) && group.TryGetValue((bulletType, armorType), out var factor) ? factor
        : BulletArmorFactor.Default;

    public IReadOnlyDictionary<(BulletType, ArmorType), BulletArmorFactor> GetBulletArmorDamageFactor(string key) =>
        bulletArmorDamageFactorDic.TryGetValue(key, out var factors) ? factors
        : throw new KeyNotFoundException($"The table BulletArmorDamageFactor has no group {key}.");

    /// <summary>
    /// An unknown topography is replaced by an empty dictionary, so it ends the same way as an
    /// unknown stat, in Row.
    /// </summary>
    public TerrainAdaptationFactorExcel GetTerrainAdaptationFactorExcel(StageTopography stageTopography, long terrainAdaptationStat) =>
        (terrainAdaptationFactorDic.TryGetValue(stageTopography, out var rows) ? rows : []).Row(terrainAdaptationStat);

    public TerrainAdaptationFactorExcel GetTerrainAdaptationFactorExcel(StageTopography stageTopography,
        TerrainAdaptationStat terrainAdaptationStat) =>
        GetTerrainAdaptationFactorExcel(stageTopography, (long)terrainAdaptationStat);

    public ObstacleFireLineCheckExcel GetObstacleFireLineCheckData() => obstacleFireLineCheckExcel;

    public bool TryGetAIData(long aiUniqueId, out CharacterAIExcel row) => aiDic.TryGetValue(aiUniqueId, out row);

    public CharacterAIExcel GetAIData(long aiUniqueId) => aiDic.Row(aiUniqueId);

    public List<BossExternalBTExcel>? GetExternalBTExcels(long externalBTId) => characterExternalBTDic.GetValueOrDefault(externalBTId);

    public long GetStandardHpBarAbbreviationFactor(int level) =>
        hpBarAbbreviationDic.TryGetValue(level, out var row) ? row.StandardHpBar : 0;

    public long GetRaidBossHpBarAbbreviationFactor(int level) =>
        hpBarAbbreviationDic.TryGetValue(level, out var row) ? row.RaidBossHpBar : 0;

    /// <summary>
    /// Throws for a type without a row; there is no fallback.
    /// </summary>
    public FloaterCommonExcel GetFloaterCommon(TacticEntityType tacticType) => floaterCommonDic[tacticType];

    /// <summary>
    /// A default row comes back whether the group or the character within it is missing.
    /// </summary>
    public CharacterCombatSkinExcel GetCombatSkinData(string groupId, long uniqueId) =>
        combatSkinDic.TryGetValue(groupId, out var group) ? group.GetValueOrDefault(uniqueId) : default;

    public bool HasTSSExcel(long uniqueId) => tacticalSupportSystemDic.ContainsKey(uniqueId);

    public TacticalSupportSystemExcel GetTacticSupportSystem(long uniqueId) => tacticalSupportSystemDic.Row(uniqueId);

    public IEnumerable<long> TSSIds => tacticalSupportSystemDic.Keys;

    /// <summary>
    /// Throws for a character without coordinates; TryGetIllustCoordinate is the way to ask when
    /// that is possible.
    /// </summary>
    public CharacterIllustCoordinateExcel GetIllustCoordinate(long uniqueId) => illustCoordinateDic[uniqueId];

    public bool TryGetIllustCoordinate(long uniqueId, out CharacterIllustCoordinateExcel row) =>
        illustCoordinateDic.TryGetValue(uniqueId, out row);

    // Skill lists, star grades and favour.

    /// <summary>
    /// The list for the best weapon grade and gear tier within reach; a better weapon counts more than better gear. Empty when there is
    /// none.
    /// </summary>
    public CharacterSkillListExcel GetCharacterSkillListData(long characterId, int weaponStarGrade, int gearTier, bool isFormConversed)
    {
        // Gear runs through all its tiers before the weapon drops by one. For weapon 1 and gear 2
        // the order is (1,2), (1,1), (1,0), (0,2), (0,1), (0,0). The form is part of each key and
        // is never swapped for the other.
        for (var weapon = weaponStarGrade; weapon >= 0; weapon--)
            for (var gear = gearTier; gear >= 0; gear--)
                if (characterSkillDic.TryGetValue((characterId, weapon, gear, isFormConversed), out var row))
                    return row;
        return default;
    }

    /// <summary>The same search, but both forms at the first step that has either.</summary>
    public List<CharacterSkillListExcel> GetCharacterSkillListDatas(long characterId, int weaponStarGrade, int gearTier)
    {
        var rows = new List<CharacterSkillListExcel>();
        // The count in both conditions ends both loops after the first step that found something.
        // If (1,1) has just the normal form, a conversed one at (1,0) is not looked for.
        for (var weapon = weaponStarGrade; weapon >= 0 && rows.Count == 0; weapon--)
            for (var gear = gearTier; gear >= 0 && rows.Count == 0; gear--)
            {
                // Both forms are tried within one step, so the result has at most two rows, the
                // normal one first.
                if (characterSkillDic.TryGetValue((characterId, weapon, gear, false), out var normal))
                    rows.Add(normal);
                if (characterSkillDic.TryGetValue((characterId, weapon, gear, true), out var conversed))
                    rows.Add(conversed);
            }
        return rows;
    }

    public bool TryGetTranscendence(long characterUniqueId, out CharacterTranscendenceExcel row) =>
        transcendenceDic.TryGetValue(characterUniqueId, out row);

    public CharacterTranscendenceExcel? GetTranscendence(long characterUniqueId) => transcendenceDic.Optional(characterUniqueId);

    /// <summary>
    /// Star grades count from 1 and the array from 0, so grade 3 reads entry 2. A grade below 1 or
    /// above the array's length gives false and 0.
    /// </summary>
    public bool TryGetMaxFavorLevel(long characterUniqueId, int starGrade, out long maxFavorLevel)
    {
        maxFavorLevel = 0;
        if (!TryGetTranscendence(characterUniqueId, out var row) || starGrade < 1 || starGrade > row.MaxFavorLevelLength)
            return false;
        maxFavorLevel = row.MaxFavorLevel(starGrade - 1);
        return true;
    }

    public long GetMaxFavorLevel(long characterUniqueId, int starGrade) =>
        TryGetMaxFavorLevel(characterUniqueId, starGrade, out var level) ? level : 0;

    /// <summary>
    /// Follows the same grade rule as TryGetMaxFavorLevel, but the caller brings the row.
    /// </summary>
    public static bool TryGetMaxLevelStar(int starGrade, CharacterTranscendenceExcel row, out long maxLevel)
    {
        maxLevel = 0;
        if (starGrade < 1 || starGrade > row.MaxlevelStarLength)
            return false;
        maxLevel = row.MaxlevelStar(starGrade - 1);
        return true;
    }

    // Personalities: the same person in other clothes.

    public bool TryGetPersonalityId(long characterId, out long personalityId) =>
        personalityByCharacterId.TryGetValue(characterId, out personalityId);

    /// <summary>
    /// A character without a personality gives -1, while TryGetPersonalityId leaves 0 in its out
    /// value.
    /// </summary>
    public long GetPersonalityId(long characterId) => personalityByCharacterId.GetValueOrDefault(characterId, -1);

    public bool HasPersonalityId(long personalityId) => personalityDic.ContainsKey(personalityId);

    /// <summary>
    /// Every personality id in personalityByCharacterId needs a set in characterIdsByPersonalityId,
    /// or the indexer throws. The stored set itself is returned.
    /// </summary>
    public HashSet<long>? CharacterIdsWithSamePersonalityId(long characterId) =>
        TryGetPersonalityId(characterId, out var personality) ? characterIdsByPersonalityId[personality] : null;

    /// <summary>
    /// Returns the stored set, as the black list getter does; copy it before changing it. Null
    /// means that there is no such list.
    /// </summary>
    public HashSet<long>? GetWhiteListCharacterIds(long whiteListId) => whiteListCharacterDictionary.GetValueOrDefault(whiteListId);

    public HashSet<long>? GetBlackListCharacterIds(long blackListId) => blackListCharacterDictionary.GetValueOrDefault(blackListId);

    /// <summary>An empty white list allows everybody.</summary>
    public HashSet<long> GetAvailableEchelonConstraintCharacterIds(long groupId)
    {
        var white = GetWhiteListCharacterIds(groupId);
        // The white list is copied because ExceptWith below changes the set in place and would
        // otherwise damage the stored list. A missing white list works like an empty one and
        // yields all playable released students.
        var available = white is { Count: > 0 } ? new HashSet<long>(white) : [.. GetCharacterIdsByStudentAndReleaseFilter()];
        // The black list wins over the white one: white 1, 2, 3 with black 2 leaves 1 and 3. A
        // missing black list removes nothing.
        available.ExceptWith(GetBlackListCharacterIds(groupId) ?? []);
        return available;
    }

    // Profiles.

    public LocalizeCharProfileExcel? CharacterProfile(long characterId) => characterProfileDic.Optional(characterId);

    /// <summary>
    /// Compares month and day with the local clock, not with a server time. No profile, or a
    /// birthday that cannot be converted, gives false.
    /// </summary>
    public bool IsBirthDay(long characterId) => characterProfileDic.TryGetValue(characterId, out var row)
        && FlatDataService.ConvertToMonthAndDay(row.BirthDay, out var month, out var day)
        && FlatDataService.IsToday(DateTime.Now, month, day);

    /// <summary>
    /// Shared by the text getters below: each passes a Korean and a Japanese column, and only the
    /// one for the player's current language is read. The tables spell a line break as a backslash
    /// and an n, which become a real newline here. A missing profile or another language gives an
    /// empty text.
    /// </summary>
    private string ProfileText(long characterId, Func<LocalizeCharProfileExcel, string> korean,
        Func<LocalizeCharProfileExcel, string> japanese) =>
        !characterProfileDic.TryGetValue(characterId, out var row) ? "" : Player.Current.Language switch
        {
            Language.Kr => korean(row).Replace("\\n", "\n", StringComparison.Ordinal),
            Language.Jp => japanese(row).Replace("\\n", "\n", StringComparison.Ordinal),
            _ => "",
        };

    /// <summary>
    /// The language is looked up on each call, so a text fetched before a language change has to be
    /// fetched again.
    /// </summary>
    public string GetCharacterStatusString(long id) => ProfileText(id, row => row.StatusMessageKr, row => row.StatusMessageJp);
    public string GetCharacterFullNameString(long id) => ProfileText(id, row => row.FullNameKr, row => row.FullNameJp);
    public string GetCharacterFamilyNameString(long id) => ProfileText(id, row => row.FamilyNameKr, row => row.FamilyNameJp);
    public string GetCharacterFamilyNameRubyString(long id) => ProfileText(id, row => row.FamilyNameRubyKr, row => row.FamilyNameRubyJp);
    public string GetCharacterPersonalNameString(long id) => ProfileText(id, row => row.PersonalNameKr, row => row.PersonalNameJp);
    public string GetCharacterPersonalNameRubyString(long id) =>
        ProfileText(id, row => row.PersonalNameRubyKr, row => row.PersonalNameRubyJp);
    public string GetCharacterSchoolYearString(long id) => ProfileText(id, row => row.SchoolYearKr, row => row.SchoolYearJp);
    public string GetCharacterAgeString(long id) => ProfileText(id, row => row.CharacterAgeKr, row => row.CharacterAgeJp);
    public string GetCharacterBirthDayString(long id) => ProfileText(id, row => row.BirthdayKr, row => row.BirthdayJp);
    public string GetCharacterHeightString(long id) => ProfileText(id, row => row.CharHeightKr, row => row.CharHeightJp);
    public string GetCharacterHobbyString(long id) => ProfileText(id, row => row.HobbyKr, row => row.HobbyJp);
    public string GetCharacterDesignNameString(long id) => ProfileText(id, row => row.DesignerNameKr, row => row.DesignerNameJp);
    public string GetCharacterIllustNameString(long id) => ProfileText(id, row => row.IllustratorNameKr, row => row.IllustratorNameJp);
    public string GetCharacterVoiceString(long id) => ProfileText(id, row => row.CharacterVoiceKr, row => row.CharacterVoiceJp);
    public string GetCharacterSSRNew(long id) => ProfileText(id, row => row.CharacterSSRNewKr, row => row.CharacterSSRNewJp);
    public string GetCharacterIntroductionString(long id) =>
        ProfileText(id, row => row.ProfileIntroductionKr, row => row.ProfileIntroductionJp);
    public string GetWeaponName(long id) => ProfileText(id, row => row.WeaponNameKr, row => row.WeaponNameJp);
    public string GetWeaponDescription(long id) => ProfileText(id, row => row.WeaponDescKr, row => row.WeaponDescJp);

    /// <summary>
    /// Comes from the character row, not the profile, so it does not depend on the language and
    /// also works for a character without a profile.
    /// </summary>
    public string GetCharacterDevNameString(long characterId) => TryGetCharacterData(characterId, out var row) ? row.DevName : "";
}
