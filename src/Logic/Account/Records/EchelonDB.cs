/*
 * Keeps one team of an account as server ids in slot lists where the position counts and 0 marks
 * an empty slot. A team starts blank for an account, as a copy of another team, or from a saved
 * preset matched against the characters the account owns. The TryReset methods then replace the
 * slots of one kind as a whole, or not at all. The character lists are worked out from the slots
 * at each read and stay out of the JSON.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>One of the player's teams: four main slots, two support slots, one support unit. An empty slot is 0.</summary>
public class EchelonDB
{
    public long AccountServerId { get; set; }
    public EchelonType EchelonType { get; set; }
    public long EchelonNumber { get; set; }
    public long LeaderServerId { get; set; }
    public List<long> MainSlotServerIds { get; set; } = [];
    public List<long> SupportSlotServerIds { get; set; } = [];
    public long TSSServerId { get; set; }
    public EchelonStatusFlag UsingFlag { get; set; }
    public List<long> SkillCardMulliganCharacterIds { get; set; } = [];

    private const int MainSlots = 4, SupportSlots = 2;

    /// <summary>
    /// Leaves the slot lists empty instead of filling them with zeros. Json.NET adds the ids it
    /// reads to an existing list, so zeros put in here would stand before them.
    /// </summary>
    public EchelonDB()
    {
    }

    public EchelonDB(long accountId)
    {
        AccountServerId = accountId;
        MainSlotServerIds.AddRange(new long[MainSlots]);
        SupportSlotServerIds.AddRange(new long[SupportSlots]);
    }

    /// <summary>A copy is not deployed, whatever its source is.</summary>
    public EchelonDB(EchelonDB other)
    {
        AccountServerId = other.AccountServerId;
        EchelonType = other.EchelonType;
        EchelonNumber = other.EchelonNumber;
        LeaderServerId = other.LeaderServerId;
        TSSServerId = other.TSSServerId;
        // New lists, so that a later reset of the copy's slots leaves the source alone.
        MainSlotServerIds = [.. other.MainSlotServerIds];
        SupportSlotServerIds = [.. other.SupportSlotServerIds];
        SkillCardMulliganCharacterIds = [.. other.SkillCardMulliganCharacterIds];
    }

    /// <summary>What the account no longer owns leaves its slot empty.</summary>
    public EchelonDB(long accountId, EchelonType echelonType, long echelonNumber, EchelonPresetDB presetDB,
        IEnumerable<CharacterDB> characterDBs)
    {
        AccountServerId = accountId;
        EchelonType = echelonType;
        EchelonNumber = echelonNumber;
        // From table id to server id. ToDictionary throws on a repeated key, so the characters
        // passed in must have distinct UniqueIds.
        var owned = characterDBs.ToDictionary(character => character.UniqueId, character => character.ServerId);
        for (var i = 0; i < MainSlots; i++)
            MainSlotServerIds.Add(Find(presetDB.StrikerUniqueIds[i]));
        for (var i = 0; i < SupportSlots; i++)
            SupportSlotServerIds.Add(Find(presetDB.SpecialUniqueIds[i]));
        // The leader has only to be owned; it is not looked for among the slots. Otherwise the
        // first filled main slot leads: slots 0, 71, 72, 0 give 71, and four empty ones give 0.
        LeaderServerId = owned.TryGetValue(presetDB.LeaderUniqueId, out var leader) ? leader
            : MainSlotServerIds.FirstOrDefault(id => id > 0);
        // These stay table ids, unlike the slots, and those not owned are dropped instead of
        // becoming 0.
        SkillCardMulliganCharacterIds.AddRange((presetDB.MulliganUniqueIds ?? []).Where(owned.ContainsKey));

        long Find(long uniqueId) => uniqueId > 0 ? owned.GetValueOrDefault(uniqueId) : 0;
    }

    [JsonIgnore] public bool IsUsing => UsingFlag == EchelonStatusFlag.OnDuty;

    /// <summary>
    /// Main slots first, then support, without the gaps: 11, 0, 13, 0 and 0, 22 give 11, 13, 22. An
    /// index in this list is therefore no slot number.
    /// </summary>
    [JsonIgnore]
    public List<long> AllCharacterWithoutTSSServerIds =>
        [.. MainSlotServerIds.Where(id => id != 0), .. SupportSlotServerIds.Where(id => id != 0)];

    [JsonIgnore]
    public List<long> AllCharacterServerIds
    {
        get
        {
            // The property builds a new list at each read, so adding to it changes no slot.
            var all = AllCharacterWithoutTSSServerIds;
            if (TSSServerId != 0)
                all.Add(TSSServerId);
            return all;
        }
    }

    [JsonIgnore] public List<long> BattleCharacterServerIds => [.. MainSlotServerIds.Where(id => id != 0)];

    /// <summary>
    /// False for 0 even when slots are empty, since the list holds no zeros.
    /// </summary>
    public bool ContainsCharacter(long characterServerId) => AllCharacterServerIds.Contains(characterServerId);

    /// <summary>False, and nothing changed, unless there are exactly four.</summary>
    public bool TryResetMain(List<long> main)
    {
        ArgumentNullException.ThrowIfNull(main);
        return TryReset(MainSlotServerIds, main, MainSlots);
    }

    public bool TryResetSupport(List<long> support)
    {
        ArgumentNullException.ThrowIfNull(support);
        return TryReset(SupportSlotServerIds, support, SupportSlots);
    }

    private static bool TryReset(List<long> slots, List<long> ids, int count)
    {
        if (ids.Count != count)
            return false;
        // Copied before the clearing, because a caller may pass the very list that is about to be
        // emptied.
        long[] given = [.. ids];
        slots.Clear();
        slots.AddRange(given);
        return true;
    }

    public long GetStrategyLeaderCharacterServerId(HexaUnit? hexaUnit) => LeaderServerId;

    public enum EchelonStatusFlag
    {
        None = 0,
        BeforeDeploy = 1,
        OnDuty = 2,
    }
}
