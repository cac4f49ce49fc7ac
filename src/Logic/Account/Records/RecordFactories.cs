/*
 * Builds new account records from ids, levels and stage data, without storing them. Characters are
 * checked hardest: a missing row or a production step that is not allowed throws. Furniture,
 * memory lobbies and the stage saves made through the private generic `Create` give null when the
 * row is missing, so callers must test the result. Weapons, gear, equipment, items and card
 * backgrounds are made from the bare arguments with no table lookup. The generic `Create` takes
 * stage id and entrance fee from `ContentSaveDBService`, while event story and conquest saves get
 * theirs from the arguments.
 */
namespace Zorv.Accounts;

/// <summary>Fresh account records of things, as the server would make them.</summary>
public static class CharacterDBFactory
{
    /// <summary>
    /// Works for ids without a TSS row; for an id that has one the chained overload throws, and
    /// `CreateTSS` is the way in.
    /// </summary>
    public static CharacterDB Create(long uniqueId) => Create(FindRow(uniqueId));

    /// <summary>
    /// Needs an id that has a TSS row, and starts at level 10 where the plain form starts at 1.
    /// </summary>
    public static CharacterDB CreateTSS(long uniqueId)
    {
        var row = FindRow(uniqueId);
        // In order: level 10, exp 0, favor rank 1, favor exp 0, then the row's star grade and five
        // skill levels of 1. Neighbours share a type, so a swapped pair would still compile.
        return Create(row, true, 10, 0, 1, 0, row.DefaultStarGrade, 1, 1, 1, 1, 1);
    }

    public static CharacterDB Create(CharacterExcel characterExcel) =>
        Create(characterExcel, false, 1, 0, 1, 0, characterExcel.DefaultStarGrade, 1, 1, 1, 1, 1);

    /// <summary>
    /// Middle step for characters made from a row: it settles the TSS question, then passes on
    /// server id 0, new and locked set, favorite not set, and no equipment.
    /// </summary>
    public static CharacterDB Create(CharacterExcel characterExcel, bool isTSS, int level, int exp, int favorRank, int favorExp,
        int starGrade, int publicSkillLevel, int exSkillLevel, int passiveSkillLevel, int extraPassiveSkillLevel, int leaderSkillLevel)
    {
        var id = characterExcel.Id;
        var has = Characters.HasTSSExcel(id);
        // A mismatch is refused both ways: a TSS id through the plain form, and a plain id with
        // `isTSS` true. This comes before the production step check, so a character failing both
        // reports this one.
        return has != isTSS ? throw new ArgumentException($"characterId {id} HasTSSExcel {has}. parameter isTSS is {isTSS}", nameof(isTSS))
            : Create(0, id, starGrade, level, exp, favorRank, favorExp, publicSkillLevel, exSkillLevel, passiveSkillLevel,
                extraPassiveSkillLevel, leaderSkillLevel, true, true, false, null);
    }

    /// <summary>
    /// Stores the values as given. It checks the production step, but neither the TSS kind nor the
    /// range of levels and grades, which are left to the caller.
    /// </summary>
    public static CharacterDB Create(long serverId, long uniqueId, int starGrade, int level, long exp, int favorRank, long favorExp,
        int publicSkillLevel, int exSkillLevel, int passiveSkillLevel, int extraPassiveSkillLevel, int leaderSkillLevel, bool isNew,
        bool isLocked, bool isFavorite, IEnumerable<long>? equipmentServerIds)
    {
        CheckProductionStep(uniqueId);
        // The equipment ids are copied into a new collection, with null becoming empty, so later
        // changes to the caller's sequence do not reach the record.
        return new CharacterDB
        {
            ServerId = serverId,
            UniqueId = uniqueId,
            StarGrade = starGrade,
            Level = level,
            Exp = exp,
            FavorRank = favorRank,
            FavorExp = favorExp,
            PublicSkillLevel = publicSkillLevel,
            ExSkillLevel = exSkillLevel,
            PassiveSkillLevel = passiveSkillLevel,
            ExtraPassiveSkillLevel = extraPassiveSkillLevel,
            LeaderSkillLevel = leaderSkillLevel,
            IsNew = isNew,
            IsLocked = isLocked,
            IsFavorite = isFavorite,
            EquipmentServerIds = [.. equipmentServerIds ?? []],
        };
    }

    /// <summary>
    /// Parallel to the full character form, with the owner's account and the echelon slot added.
    /// Weapon, gear and equipment come as whole records and are stored as passed: the equipment
    /// list is not copied, and null stays null.
    /// </summary>
    public static AssistCharacterDB CreateAssist(long assistCharacterServerId, long uniqueId, int starGrade, int level, long exp,
        int favorRank, long favorExp, int publicSkillLevel, int exSkillLevel, int passiveSkillLevel, int extraPassiveSkillLevel,
        int leaderSkillLevel, bool isNew, bool isLocked, long ownerAccountId, string? ownerAccountNickname, AssistRelation assistRelation,
        WeaponDB? weaponDB, GearDB? gearDB, List<EquipmentDB>? equipmentDBs, EchelonType echelonType, int slotNumber)
    {
        CheckProductionStep(uniqueId);
        return new AssistCharacterDB
        {
            EchelonType = echelonType,
            SlotNumber = slotNumber,
            AccountId = ownerAccountId,
            NickName = ownerAccountNickname,
            UniqueId = uniqueId,
            AssistCharacterServerId = assistCharacterServerId,
            StarGrade = starGrade,
            Level = level,
            Exp = exp,
            FavorRank = favorRank,
            FavorExp = favorExp,
            PublicSkillLevel = publicSkillLevel,
            ExSkillLevel = exSkillLevel,
            PassiveSkillLevel = passiveSkillLevel,
            ExtraPassiveSkillLevel = extraPassiveSkillLevel,
            LeaderSkillLevel = leaderSkillLevel,
            IsNew = isNew,
            IsLocked = isLocked,
            EquipmentDBs = equipmentDBs,
            WeaponDB = weaponDB,
            GearDB = gearDB,
            AssistRelation = assistRelation,
        };
    }

    /// <summary>Only what is finished may be owned; before a release, whatever has at least been begun.</summary>
    internal static void CheckProductionStep(long uniqueId)
    {
        var step = FindRow(uniqueId).ProductionStep;
        if (SharedConfiguration.Holder.IsReleaseCharacterOnly)
        {
            if (step != ProductionStep.Release)
                throw new NotSupportedException($"On Release mode, character {uniqueId} is not yet available");
        }
        else if (step == ProductionStep.ToDo)
            throw new NotSupportedException($"It's on Development but character {uniqueId} is not yet available");
    }

    /// <summary>
    /// Fetched on each use rather than kept in a field, so the factory follows what `DataManager`
    /// holds at that moment.
    /// </summary>
    private static CharacterData Characters => DataManager.Get<CharacterData>() ?? throw new DataException("CharacterData not loaded yet");

    private static CharacterExcel FindRow(long uniqueId) =>
        Characters.TryGetCharacterData(uniqueId, out var row) ? row
        : throw new DataException($"CharacterExcel not found : UniqueId {uniqueId}");
}

public static class EquipmentDBFactory
{
    public static EquipmentDB Create(long uniqueId, long stackCount) => new() { UniqueId = uniqueId, StackCount = stackCount };

    /// <summary>
    /// `tier` has to fit an int: in an unchecked context the cast keeps the low 32 bits, so
    /// 4294967297 would become 1. The stack count stays at the record's default.
    /// </summary>
    public static EquipmentDB Create(long serverId, long uniqueId, int level, long exp, long tier) =>
        new() { ServerId = serverId, UniqueId = uniqueId, Level = level, Exp = exp, Tier = (int)tier };

    public static EquipmentDB Create(long uniqueId, int level, long exp, long tier) =>
        new() { UniqueId = uniqueId, Level = level, Exp = exp, Tier = (int)tier };
}

/// <summary>None for furniture without a row.</summary>
public static class FurnitureDBFactory
{
    private static bool Exists(long uniqueId) => DataManager.Need<CafeData>().TryGetFurniture(uniqueId, out _);

    public static FurnitureDB? Create(long uniqueId, long stackCount) =>
        Exists(uniqueId) ? new() { UniqueId = uniqueId, StackCount = stackCount } : null;

    /// <summary>
    /// For a single placed piece, so the count is fixed at 1. No server id is set; the form that
    /// takes a JSON text does that.
    /// </summary>
    public static FurnitureDB? Create(long uniqueId, FurnitureLocation location, float positionX, float positionY, float rotation) =>
        Exists(uniqueId)
        ? new()
        {
            UniqueId = uniqueId,
            Location = location,
            PositionX = positionX,
            PositionY = positionY,
            Rotation = rotation,
            StackCount = 1
        } : null;

    /// <summary>Place and turn arrive as a JSON text.</summary>
    public static FurnitureDB? Create(long itemDBId, long uniqueId, int locationCode, string coordinatesString)
    {
        // Tested before the text is parsed, so unknown furniture gives null whatever the text
        // holds.
        if (!Exists(uniqueId))
            return null;
        var (x, y, rotation) = CafeService.DeserializeItemCoordinate(coordinatesString);
        return new FurnitureDB
        {
            ServerId = itemDBId,
            UniqueId = uniqueId,
            Location = (FurnitureLocation)locationCode,
            PositionX = x,
            PositionY = y,
            Rotation = rotation,
            StackCount = 1,
        };
    }
}

public static class GearDBFactory
{
    public static GearDB Create(long uniqueId) => Create(uniqueId, boundCharacterServerId: 0);

    public static GearDB Create(long uniqueId, long boundCharacterServerId) => Create(uniqueId, level: 1, tier: 1, boundCharacterServerId);

    /// <summary>
    /// Shares its argument count with the next form and differs in the last two types: int then
    /// long are tier and bound character, long then int are exp and tier. Two unnamed ints there
    /// are ambiguous and do not compile.
    /// </summary>
    public static GearDB Create(long uniqueId, int level, int tier, long boundCharacterServerId) =>
        new() { UniqueId = uniqueId, Level = level, Tier = tier, BoundCharacterServerId = boundCharacterServerId };

    public static GearDB Create(long uniqueId, int level, long exp, int tier) =>
        new() { UniqueId = uniqueId, Level = level, Exp = exp, Tier = tier };
}

public static class WeaponDBFactory
{
    public static WeaponDB Create(long uniqueId) => new() { UniqueId = uniqueId };

    public static WeaponDB Create(long uniqueId, long boundCharacterServerId) =>
        new() { UniqueId = uniqueId, BoundCharacterServerId = boundCharacterServerId };

    /// <summary>
    /// Told apart from the next form by the last two types. `Create(id, 5, 3, 900L)` gives star
    /// grade 3 and bound character 900; `Create(id, 5, 900L, 3)` gives exp 900 and star grade 3.
    /// </summary>
    public static WeaponDB Create(long uniqueId, int level, int starGrade, long boundCharacterServerId) =>
        new() { UniqueId = uniqueId, Level = level, StarGrade = starGrade, BoundCharacterServerId = boundCharacterServerId };

    public static WeaponDB Create(long uniqueId, int level, long exp, int starGrade) =>
        new() { UniqueId = uniqueId, Level = level, Exp = exp, StarGrade = starGrade };
}

public static class ItemDBFactory
{
    public static ItemDB Create(long uniqueId, long stackCount) => new() { UniqueId = uniqueId, StackCount = stackCount };
}

public static class IdCardBackgroundDBFactory
{
    public static IdCardBackgroundDB Create(long uniqueId) => new() { UniqueId = uniqueId };
}

/// <summary>None for a memory without a row, or one that is not out yet.</summary>
public static class MemoryLobbyDBFactory
{
    /// <summary>
    /// The order matters: `row` may be read once `TryGet` has succeeded. A memory at a step that is
    /// not valid gives null, where a character would throw.
    /// </summary>
    public static MemoryLobbyDB? Create(long uniqueId) =>
        DataManager.Need<MemoryLobbyData>().TryGet(uniqueId, out var row) && CharacterData.HasValidProductionStep(row.ProductionStep)
            ? new MemoryLobbyDB { MemoryLobbyUniqueId = uniqueId } : null;
}

public static class EchelonDBFactory
{
    public static EchelonDB Create(long accountId, EchelonType type, long number) =>
        new(accountId) { EchelonType = type, EchelonNumber = number };
}

/// <summary>Saves of stages in progress. None for a stage without a row.</summary>
public static class ContentSaveDBFactory
{
    /// <summary>
    /// The caller supplies no echelon number for a tutorial stage; 0 is recorded as the last one.
    /// </summary>
    public static CampaignTutorialStageSaveDB? CreateCampaignTutorial(long accountServerId, long stageUniqueId, DateTime dbTime) =>
        Create<CampaignTutorialStageSaveDB>(accountServerId, stageUniqueId, 0, dbTime);

    public static CampaignExtraStageSaveDB? CreateCampaignExtra(long accountServerId, long stageUniqueId, long lastEnterStageEchelonNumber,
        DateTime dbTime) =>
        Create<CampaignExtraStageSaveDB>(accountServerId, stageUniqueId, lastEnterStageEchelonNumber, dbTime);

    public static CampaignSubStageSaveDB? CreateCampaignSub(long accountServerId, long stageUniqueId, long lastEnterStageEchelonNumber,
        DateTime dbTime) =>
        Create<CampaignSubStageSaveDB>(accountServerId, stageUniqueId, lastEnterStageEchelonNumber, dbTime);

    public static EventContentSubStageSaveDB? CreateEventSub(long accountServerId, long stageUniqueId, long lastEnterStageEchelonNumber,
        DateTime dbTime) =>
        Create<EventContentSubStageSaveDB>(accountServerId, stageUniqueId, lastEnterStageEchelonNumber, dbTime);

    public static EventContentMainGroundStageSaveDB? CreateEventMainGround(long accountServerId, long stageUniqueId,
        long lastEnterStageEchelonNumber, DateTime dbTime) =>
        Create<EventContentMainGroundStageSaveDB>(accountServerId, stageUniqueId, lastEnterStageEchelonNumber, dbTime);

    /// <summary>Empty when the stage has no strategy map.</summary>
    public static EventContentMainStageSaveDB CreateEventMain(long accountServerId, CampaignStageInfo stageInfo, DateTime createTime,
        IEnumerable<StrategyObjectHistoryDB>? strategyObjectHistoryDBs) =>
        new(CampaignService.CreateStrategySave(accountServerId, stageInfo, createTime, strategyObjectHistoryDBs));

    public static ContentSaveDB? CreateWeekDungeon(WeekDungeonType weekDungeonType, long accountServerId, long stageUniqueId,
        long lastEnterStageEchelonNumber, DateTime dbTime, string? biEchelon)
    {
        // The range goes by the enum's numeric values, ends included, so reordering that enum
        // would change what is accepted. It is tested first, so a type outside it gives null
        // without a stage lookup. `is not` also holds for null, so a stage without a row leaves
        // here too.
        if (weekDungeonType is < WeekDungeonType.ChaserA or > WeekDungeonType.Blood
            || Create<WeekDungeonSaveDB>(accountServerId, stageUniqueId, lastEnterStageEchelonNumber, dbTime) is not WeekDungeonSaveDB save)
            return null;
        save.WeekDungeonType = weekDungeonType;
        save.BIEchelon = biEchelon;
        return save;
    }

    public static SchoolDungeonStageSaveDB? CreateSchoolDungeon(long accountId, long stageUniqueId, DateTime dbTime, string? biEchelon)
    {
        // The echelon number is fixed at 1, as the caller does not supply one.
        var save = Create<SchoolDungeonStageSaveDB>(accountId, stageUniqueId, 1, dbTime);
        if (save != null)
            save.BIEchelon = biEchelon;
        return save;
    }

    /// <summary>
    /// Needs no table lookup, since the stage info is at hand, and so does not return null. The fee
    /// is a new list holding the same entries, or null when the stage has no `EnterCost`.
    /// </summary>
    public static EventContentStoryStageSaveDB CreateEventStory(long accountId, DateTime serverTime,
        EventContentStageInfo eventContentStageInfo) => new()
        {
            AccountServerId = accountId,
            CreateTime = serverTime,
            StageUniqueId = eventContentStageInfo.UniqueId,
            StageEntranceFee = eventContentStageInfo.EnterCost?.ParcelInfos.ToList(),
        };

    /// <summary>
    /// The unit id is stored as the stage id without a lookup. `enterCost` must not be null, as it
    /// is spread into a new list. Both slot fields are 0 when `assistUseInfo` is null, so 0 there
    /// does not prove that an assist was used.
    /// </summary>
    public static ConquestStageSaveDB CreateConquest(long accountId, long conquestUnitId, long? conquestEventObjectDBId,
        long eventContentId, StageDifficulty difficulty, long tileUniqueId, ConquestTileType conquestTileType,
        IEnumerable<ParcelInfo> enterCost, ClanAssistUseInfo? assistUseInfo, AssistCharacterDB? assistCharacterDB, long echelonNumber,
        DateTime dbTime, string? biEchelon) => new()
        {
            AssistCharacterDB = assistCharacterDB,
            AccountServerId = accountId,
            CreateTime = dbTime,
            ConquestEventObjectDBId = conquestEventObjectDBId,
            StageUniqueId = conquestUnitId,
            EventContentId = eventContentId,
            Difficulty = difficulty,
            TileUniqueId = tileUniqueId,
            ConquestTileType = conquestTileType,
            EchelonSlotType = assistUseInfo?.EchelonSlotType ?? 0,
            EchelonSlotIndex = assistUseInfo?.EchelonSlotIndex ?? 0,
            StageEntranceFee = [.. enterCost],
            LastEnterStageEchelonNumber = echelonNumber,
            BIEchelon = biEchelon,
        };

    /// <summary>
    /// Takes the tile itself instead of its id, so that its preset can be recorded too. The form
    /// above leaves `TilePresetId` and `UseManageEchelon` at their defaults.
    /// </summary>
    public static ConquestStageSaveDB CreateConquest(long accountId, long conquestUnitId, long? conquestEventObjectDBId,
        long eventContentId, StageDifficulty difficulty, ConquestTile conquestTile, ConquestTileType conquestTileType,
        IEnumerable<ParcelInfo> enterCost, ClanAssistUseInfo? assistUseInfo, AssistCharacterDB? assistCharacterDB, long echelonNumber,
        DateTime dbTime, string? biEchelon, bool useManageEchelon)
    {
        var save = CreateConquest(accountId, conquestUnitId, conquestEventObjectDBId, eventContentId, difficulty, conquestTile.TileUniqueId,
            conquestTileType, enterCost, assistUseInfo, assistCharacterDB, echelonNumber, dbTime, biEchelon);
        save.TilePresetId = conquestTile.ConquestTilePresetId;
        save.UseManageEchelon = useManageEchelon;
        return save;
    }

    private static T? Create<T>(long accountId, long stageUniqueId, long echelonNumber, DateTime createTime) where T : ContentSaveDB, new()
    {
        // The object is made before the lookup because its own `ContentType` tells the service
        // which kind of stage to search.
        var save = new T { AccountServerId = accountId, CreateTime = createTime, LastEnterStageEchelonNumber = echelonNumber };
        (save.StageUniqueId, _, save.StageEntranceFee) = ContentSaveDBService.GetContentStageDataInfo(save.ContentType, stageUniqueId);
        // The lookup answers -1 for an unknown stage; the half-filled save is then dropped, so
        // callers get a save with its stage resolved or null.
        return save.StageUniqueId == -1 ? null : save;
    }
}
