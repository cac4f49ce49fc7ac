/*
 * Saves teams by table id, in groups that find a preset by its index. A preset is built either
 * from ready arrays, whose lengths are checked, or from an echelon, whose server ids are
 * translated back after borrowed characters have been put in their slots. Both ways fall back to
 * the first filled striker when the wanted leader can't be used. Clones copy the arrays, lists and
 * presets inside them, so that a clone can be edited apart from its source.
 */
using System.ComponentModel;
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>A saved team. It names characters by their table ids, an echelon by their server ids.</summary>
public class EchelonPresetDB
{
    /// <summary>
    /// The attribute names the same value as the initializer. A serializer set to skip defaults
    /// then leaves out -1 but still writes index 0, and a missing index reads back as -1.
    /// </summary>
    [DefaultValue(-1)] public int GroupIndex { get; set; } = -1;
    [DefaultValue(-1)] public int Index { get; set; } = -1;
    public string? Label { get; set; }
    public long LeaderUniqueId { get; set; }
    public List<long>? MulliganUniqueIds { get; set; }

    private const int Strikers = 4, Specials = 2;

    public EchelonPresetDB()
    {
    }

    public EchelonPresetDB(int groupIndex, int index) => (GroupIndex, Index) = (groupIndex, index);

    public EchelonPresetDB(int groupIndex, int index, long[] strikerUniqueIds, long[] specialUniqueIds, long leaderUniqueId,
        List<long>? mulliganUniqueIds)
        : this(groupIndex, index)
    {
        // The pattern fails for null too, so a missing array ends in the same exception as one of
        // the wrong length.
        if (strikerUniqueIds is not { Length: Strikers })
            throw new ArgumentOutOfRangeException(nameof(strikerUniqueIds));
        if (specialUniqueIds is not { Length: Specials })
            throw new ArgumentOutOfRangeException(nameof(specialUniqueIds));
        StrikerUniqueIds = [.. strikerUniqueIds];
        SpecialUniqueIds = [.. specialUniqueIds];
        // The test for a positive id comes first because 0 would match an empty slot. With
        // strikers 0, 501, 502, 0, a leader of 900 is replaced by 501.
        LeaderUniqueId = leaderUniqueId > 0 && strikerUniqueIds.Contains(leaderUniqueId) ? leaderUniqueId
            : strikerUniqueIds.FirstOrDefault(id => id > 0);
        MulliganUniqueIds = mulliganUniqueIds is { Count: > 0 } ? [.. mulliganUniqueIds] : null;
    }

    /// <summary>From an echelon, with the borrowed characters laid over its slots.</summary>
    public EchelonPresetDB(int groupIndex, int index, EchelonDB echelonDB, IEnumerable<CharacterDB>? characterDBs,
        IEnumerable<ClanAssistUseInfo>? assistUseInfos, IEnumerable<AssistCharacterDB>? assistCharacterDBs) : this(groupIndex, index)
    {
        // Worked on as copies, so that the borrowed characters don't get into the echelon itself.
        long[] main = [.. echelonDB.MainSlotServerIds], support = [.. echelonDB.SupportSlotServerIds];
        List<long> mulligan = [.. echelonDB.SkillCardMulliganCharacterIds ?? []];
        foreach (var use in assistUseInfos ?? [])
        {
            // Slot type 1 goes to support and 0 to main; other types and other echelon types are
            // passed over. The slot index must lie within the chosen array.
            if (use.EchelonType == echelonDB.EchelonType && use.EchelonSlotType is 0 or 1)
                (use.EchelonSlotType == 1 ? support : main)[use.EchelonSlotIndex] = use.CharacterDBId;
            // The use knows the character by server id but the mulligan list holds table ids, so
            // the lent character is looked up first. One that isn't found adds nothing.
            if (use.IsMulligan && assistCharacterDBs?.FirstOrDefault(assist =>
                assist.AssistCharacterServerId == use.CharacterDBId) is AssistCharacterDB lent)
                mulligan.Add(lent.UniqueId);
        }
        // Runs over the echelon's own slot count, which must not exceed the preset's array. A
        // shorter list leaves the remaining slots at 0.
        for (var i = 0; i < main.Length; i++)
            StrikerUniqueIds[i] = Find(main[i]);
        for (var i = 0; i < support.Length; i++)
            SpecialUniqueIds[i] = Find(support[i]);
        LeaderUniqueId = Find(echelonDB.LeaderServerId) is var leader and not 0 ? leader : StrikerUniqueIds.FirstOrDefault(id => id > 0);
        MulliganUniqueIds = mulligan;

        // Owned characters are searched before borrowed ones; an id found in neither becomes 0, an
        // empty slot.
        long Find(long serverId) => characterDBs?.FirstOrDefault(character => character.ServerId == serverId)?.UniqueId
            ?? assistCharacterDBs?.FirstOrDefault(assist => assist.AssistCharacterServerId == serverId)?.UniqueId ?? 0;
    }

    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public long[] StrikerUniqueIds { get; set; } =
        new long[Strikers];
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public long[] SpecialUniqueIds { get; set; } =
        new long[Specials];

    public EchelonPresetDB Clone() => new(GroupIndex, Index)
    {
        Label = Label,
        LeaderUniqueId = LeaderUniqueId,
        StrikerUniqueIds = [.. StrikerUniqueIds],
        SpecialUniqueIds = [.. SpecialUniqueIds],
        MulliganUniqueIds = MulliganUniqueIds == null ? null : [.. MulliganUniqueIds],
    };
}

public class EchelonPresetGroupDB
{
    [DefaultValue(-1)] public int GroupIndex { get; set; } = -1;
    public string? GroupLabel { get; set; }

    public EchelonPresetGroupDB()
    {
    }

    /// <summary>
    /// Starts with an empty dictionary, whereas the constructor without arguments leaves it null
    /// until the indexer first sets a preset.
    /// </summary>
    public EchelonPresetGroupDB(int groupIndex) => (GroupIndex, PresetDBs) = (groupIndex, []);

    public Dictionary<int, EchelonPresetDB>? PresetDBs { get; set; }

    [JsonIgnore]
    public EchelonPresetDB? this[int index]
    {
        // Null both for an unknown index and for a group without a dictionary.
        get => PresetDBs?.GetValueOrDefault(index);
        set => (PresetDBs ??= [])[index] = value!;
    }

    public EchelonPresetGroupDB Clone() => new(GroupIndex)
    {
        GroupLabel = GroupLabel,
        PresetDBs = PresetDBs?.ToDictionary(pair => pair.Key, pair => pair.Value.Clone()),
    };
}
