/*
 * Wraps single rows of the board-game tables in records that MiniGameTableBoardData builds and
 * indexes. Many properties pass the row's value on at each read, while those with an initializer
 * are worked out once at construction, among them the values that the lookups compare in their
 * scans. Cells that belong together, such as type, id and amount of a parcel, are joined into one
 * object here. Only TBGThemaInfo changes after construction: it keeps its board once that has been
 * read, either by LoadMapData beforehand or at the first use of HexaMapData.
 */
namespace Zorv.Data;

/// <summary>A season of the board game, which belongs to an event.</summary>
public class TBGSeasonInfo(MinigameTBGSeasonExcel excel)
{
    public MinigameTBGSeasonExcel Excel => excel;
    /// <summary>
    /// The season is looked up by this id, so an event can have one season only.
    /// </summary>
    public long EventContentId => excel.EventContentId;
    public int ItemSlotCount => excel.ItemSlot;
    public long DefaultItemDiceId => excel.DefaultItemDiceId;
    public int DefaultEchelonHP => excel.DefaultEchelonHp;
    /// <summary>
    /// Each read makes a new list of four ids in slot order, so changing it does not touch the
    /// season. An id is passed on whatever its value, which keeps position i tied to slot i + 1.
    /// </summary>
    public List<long> EchelonSlotCharacterIds =>
        [excel.EchelonSlot1CharacterId, excel.EchelonSlot2CharacterId, excel.EchelonSlot3CharacterId, excel.EchelonSlot4CharacterId];
    public ParcelInfo EchelonRevivalCost => new(excel.EchelonRevivalCostType, excel.EchelonRevivalCostId, excel.EchelonRevivalCostAmount);
    public int EnemyBossHitPoint => excel.EnemyBossHP;
    public int EnemyMinionHitPoint => excel.EnemyMinionHP;
    public int AttackDamage => excel.AttackDamage;
    public int CriticalAttackDamage => excel.CriticalAttackDamage;

    /// <summary>No round can be skipped, whatever the table says.</summary>
    public static int InstantClearRound => 0;
    public string MapImagePath => excel.MapImagePath;
    public string MapNameLocalize => excel.MapNameLocalize;
}

/// <summary>One map of the board game. A hidden one may stand beside the normal one of the same index.</summary>
public class TBGThemaInfo(MinigameTBGThemaExcel excel)
{
    public MinigameTBGThemaExcel Excel => excel;
    public long EventContentId { get; } = excel.EventContentId;
    public long UniqueId { get; } = excel.UniqueId;
    public int ThemaIndex { get; } = excel.ThemaIndex;
    public long ThemaLeaderId => excel.ThemaLeaderId;
    /// <summary>
    /// Names the board's file in both ways of loading, through MapFiles and from the raw data.
    /// LoadMapData passes over a map where it is null or empty.
    /// </summary>
    public string ThemaMap => excel.ThemaMap;
    public string ThemaMapBG => excel.ThemaMapBG;
    public string ThemaLoadingImage => excel.ThemaLoadingImage;
    public string ThemaNameLocalize => excel.ThemaNameLocalize;
    public string ThemaGoalLocalize => excel.ThemaGoalLocalize;

    /// <summary>Read when it is asked for first.</summary>
    public TBGHexaMapData? HexaMapData
    {
        // A board that was found is kept and shared by all later readers, so they must not change
        // it. A null result is not kept: the next read searches again. If LoadMapData has already
        // set the board, no search takes place.
        get => field ??= MapFiles.Find(TBGHexaMapData.Folder, ThemaMap, TBGHexaMapData.Read);
        private set;
    }

    /// <summary>Tools have the raw data beside the tables.</summary>
    public void LoadMapData(string rawDataRoot)
    {
        // Without a root or a map name the property stays as it is and can still be filled on
        // first use. With both, the file is read at once, replaces any board held so far, and
        // throws if it is missing or holds no board, which also ends the caller's loop over the
        // maps.
        if (!string.IsNullOrEmpty(rawDataRoot) && ThemaMap is { Length: > 0 } map)
            HexaMapData = TBGHexaMapData.LoadHexaMapData(RawMaps.PathOf(rawDataRoot, TBGHexaMapData.Folder, map));
    }
}

public class TBGObjectInfo(MinigameTBGObjectExcel excel)
{
    public MinigameTBGObjectExcel Excel => excel;
    public long UniqueId => excel.UniqueId;
    /// <summary>
    /// Kept from construction because GetObjectUniqueIdsByType compares it for all objects on each
    /// call.
    /// </summary>
    public TBGObjectType ObjectType { get; } = excel.ObjectType;
    /// <summary>
    /// Null stands for an object without a cost, so callers must test for it before they use the
    /// parcel.
    /// </summary>
    public ParcelInfo? Cost =>
        excel.ObjectCostType == ParcelType.None ? null : new ParcelInfo(excel.ObjectCostType, excel.ObjectCostId, excel.ObjectCostAmount);
    public bool Disposable => excel.Disposable;
    public bool ReEncounterCost => excel.ReEncounterCost;
    public string Key => excel.Key;
    public string PrefabName => excel.PrefabName;
}

/// <summary>A face of a dice group, with its weight and what changes it.</summary>
public class TBGDiceInfo(MinigameTBGDiceExcel excel)
{
    public MinigameTBGDiceExcel Excel => excel;
    public long EventContentId => excel.EventContentId;
    public long UniqueId => excel.UniqueId;
    public int DiceGroup => excel.DiceGroup;
    public int DiceResult => excel.DiceResult;
    public int Prob => excel.Prob;

    /// <summary>
    /// Condition, value and limit are parallel columns joined by position: entry 1 takes the second
    /// condition with value 1 and limit 1. The result is keyed by condition, so a condition named
    /// twice leaves one entry. A row without conditions gives null instead of an empty dictionary.
    /// </summary>
    public IReadOnlyDictionary<TBGProbModifyCondition, TBGProbModify>? ProbModifies { get; } = excel.ProbModifyConditionLength == 0 ? null
        : excel.GetProbModifyConditionArray()
        .Select((condition, i) => new TBGProbModify(condition, excel.ProbModifyValue(i), excel.ProbModifyLimit(i)))
        .LastBy(modify => modify.ProbModifyCondition);

    /// <summary>
    /// A plain value holding one joined position of the three columns; two with equal parts compare
    /// as equal.
    /// </summary>
    public readonly record struct TBGProbModify(TBGProbModifyCondition ProbModifyCondition, int ProbModifyValue, int ProbModifyLimit);
}

public class TBGItemInfo(MinigameTBGItemExcel excel)
{
    public MinigameTBGItemExcel Excel => excel;
    public long UniqueId => excel.UniqueId;
    public TBGItemType ItemType => excel.ItemType;

    /// <summary>Every item works at once, whatever the table says.</summary>
    public static TBGItemEffectType ItemEffectType => TBGItemEffectType.Immediately;
    public string ItemParameters => excel.ItemParameter;
    public int EncounterCount => excel.EncounterCount;
    public string LocalizeEtcId => excel.LocalizeETCId;
    public string Icon => excel.Icon;
    public string DiceEffectAniClip => excel.DiceEffectAniClip;
}

public class TBGEncounterInfo(MinigameTBGEncounterExcel excel)
{
    public MinigameTBGEncounterExcel Excel => excel;
    public long EventContentId { get; } = excel.EventContentId;
    public long UniqueId => excel.UniqueId;
    /// <summary>
    /// Takes precedence over ThemaIds: when it is set, the encounter fits any map index of its
    /// event and the list is not looked at.
    /// </summary>
    public bool AllThema { get; } = excel.AllThema;
    /// <summary>
    /// Null, not empty, when the row names no index. TryGetAllEncounterInfos relies on being able
    /// to tell that with a null check. The numbers are compared with a map's ThemaIndex, not with
    /// its UniqueId.
    /// </summary>
    public int[]? ThemaIds { get; } = excel.ThemaIndexLength == 0 ? null : excel.GetThemaIndexArray();
    public TBGObjectType ObjectType { get; } = excel.ObjectType;
    public long OptionGroupId => excel.OptionGroupId;
    public string EnemyImagePath => excel.EnemyImagePath;
    public string StoryImagePath => excel.StoryImagePath;
    public string EnemyNameLocalize => excel.EnemyNameLocalize;
    public string EncounterTitleLocalize => excel.EncounterTitleLocalize;
    public string BeforeStoryLocalize => excel.BeforeStoryLocalize;
    public string BeforeStoryOption1Localize => excel.BeforeStoryOption1Localize;
    public string BeforeStoryOption2Localize => excel.BeforeStoryOption2Localize;
    public string BeforeStoryOption3Localize => excel.BeforeStoryOption3Localize;
    public string ClearStoryLocalize => excel.ClearStoryLocalize;
    public string DefeatStoryLocalize => excel.DefeatStoryLocalize;
    public string RunAwayStoryLocalize => excel.RunawayStoryLocalize;
}

/// <summary>A choice in an encounter, decided by the dice.</summary>
public class TBGEncounterOptionInfo(MinigameTBGEncounterOptionExcel excel)
{
    public MinigameTBGEncounterOptionExcel Excel => excel;
    /// <summary>
    /// Several options share this id and together form the choices of an encounter, whose own
    /// OptionGroupId points here.
    /// </summary>
    public long OptionGroupId { get; } = excel.OptionGroupId;
    public long UniqueId => excel.UniqueId;
    /// <summary>
    /// Must be unique within an option group, because it becomes the key of the dictionary that
    /// TryGetEncounterOptionInfoByOptionGroupId returns.
    /// </summary>
    public int SlotIndex => excel.SlotIndex;
    public TBGOptionSuccessType OptionSuccessType => excel.OptionSuccessType;
    public long OptionSuccessParameter => excel.OptionSuccessParameter;
    /// <summary>
    /// This and the next three limits are handed on as the row has them; the order between them is
    /// not checked here.
    /// </summary>
    public int OptionSuccessOrHigherDiceCount => excel.OptionSuccessOrHigherDiceCount;
    public int OptionGreatSuccessOrHigherDiceCount => excel.OptionGreatSuccessOrHigherDiceCount;
    public int OptionFailLessDiceCount => excel.OptionFailLessDiceCount;
    public int RunawayOrHigherDiceCount => excel.RunawayOrHigherDiceCount;
    public bool RewardHide => excel.RewardHide;
    public string OptionTitleLocalize => excel.OptionTitleLocalize;
    public string OptionSuccessLocalize => excel.OptionSuccessLocalize;
    public string OptionFailLocalize => excel.OptionFailLocalize;
}

/// <summary>What a treasure box pays on a map, by round.</summary>
public class TBGThemaRewardInfo(MiniGameTBGThemaRewardExcel excel)
{
    public MiniGameTBGThemaRewardExcel Excel => excel;
    public long EventContentId => excel.EventContentId;
    /// <summary>
    /// Serves twice: the rewards are sorted by it at loading and then searched by it for the round
    /// played.
    /// </summary>
    public int ThemaRound { get; } = excel.ThemaRound;
    public long ThemaUniqueId => excel.ThemaUniqueId;
    /// <summary>
    /// Lets the reward answer for earlier rounds that have none of their own: a looping one at
    /// round 5 can serve rounds 3 and 4.
    /// </summary>
    public bool IsLoop { get; } = excel.IsLoop;
    public MiniGameTBGThemaRewardType RewardType => excel.MiniGameTBGThemaRewardType;
    /// <summary>
    /// Built once, so all who ask for the rewards share this list. Types, ids and amounts are
    /// parallel columns, matched by position.
    /// </summary>
    public IReadOnlyList<ParcelInfo> Rewards { get; } = RowValues.AllParcels(excel.GetRewardParcelTypeArray(), excel.RewardParcelId,
        i => excel.RewardParcelAmount(i));
}
