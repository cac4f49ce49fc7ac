/*
 * Carries the outcome of a server operation: the current state of what changed, the ids of what
 * was removed, and lists for display and missions. The collections start out as null, so readers
 * must allow for that. `AddGachaLog` keeps the drawn characters for local use, outside the JSON.
 * `Clear` lets go of account and parcel data and also empties the collections it drops.
 * `ParcelResultStepInfo` describes a single step by its kind and its parcel details.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public enum ParcelProcessActionType
{
    /// <summary>
    /// The value a new `ParcelResultStepInfo` starts with, until its kind is set.
    /// </summary>
    None = 0,
    Cost = 1,
    Reward = 2,
}

/// <summary>Everything that one server operation granted, changed or removed.</summary>
public class ParcelResultDB
{
    public AccountDB? AccountDB { get; set; }
    [OmitEmpty] public List<AcademyLocationDB>? AcademyLocationDBs { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    [OmitEmpty] public List<CharacterDB>? CharacterDBs { get; set; }
    public List<WeaponDB>? WeaponDBs { get; set; }
    [OmitEmpty] public List<CharacterDB>? TSSCharacterDBs { get; set; }
    [OmitEmpty] public Dictionary<long, EquipmentDB>? EquipmentDBs { get; set; }
    [OmitEmpty] public List<long>? RemovedEquipmentIds { get; set; }
    [OmitEmpty] public Dictionary<long, ItemDB>? ItemDBs { get; set; }
    [OmitEmpty] public List<long>? RemovedItemIds { get; set; }
    [OmitEmpty] public Dictionary<long, FurnitureDB>? FurnitureDBs { get; set; }
    [OmitEmpty] public List<long>? RemovedFurnitureIds { get; set; }
    [OmitEmpty] public Dictionary<long, IdCardBackgroundDB>? IdCardBackgroundDBs { get; set; }
    [OmitEmpty] public List<EmblemDB>? EmblemDBs { get; set; }
    [OmitEmpty] public List<MemoryLobbyDB>? MemoryLobbyDBs { get; set; }
    [OmitEmpty] public List<long>? CharacterNewUniqueIds { get; set; }
    [OmitEmpty] public Dictionary<long, int>? SecretStoneCharacterIdAndCounts { get; set; }
    [OmitEmpty] public List<ParcelInfo>? DisplaySequence { get; set; }
    [OmitEmpty] public List<ParcelInfo>? ParcelForMission { get; set; }
    [OmitEmpty] public List<ParcelResultStepInfo>? ParcelResultStepInfoList { get; set; }
    public long BaseAccountExp { get; set; }
    public long AdditionalAccountExp { get; set; }

    /// <summary>
    /// Not part of the JSON, so it is null after reading until `AddGachaLog` is called with a list.
    /// </summary>
    [JsonIgnore] public List<long>? GachaResultCharacters { get; set; }

    /// <summary>
    /// Replaces the earlier characters despite its name. Order and repeats are kept: logs for
    /// characters 7, 3 and 7 give 7, 3, 7.
    /// </summary>
    public void AddGachaLog(IList<GachaLogDB>? logs)
    {
        // Null leaves the earlier result in place, while an empty list replaces it with an empty
        // one.
        if (logs != null)
            GachaResultCharacters = [.. logs.Select(log => log.CharacterId)];
    }

    /// <summary>Other holders of the collections see them empty afterwards.</summary>
    public void Clear()
    {
        // Emptying has to come before the references are dropped below, since afterwards the
        // collections can't be reached from here. To keep their contents, copy them before calling
        // this.
        AcademyLocationDBs?.Clear();
        CharacterDBs?.Clear();
        WeaponDBs?.Clear();
        TSSCharacterDBs?.Clear();
        EquipmentDBs?.Clear();
        RemovedEquipmentIds?.Clear();
        ItemDBs?.Clear();
        RemovedItemIds?.Clear();
        FurnitureDBs?.Clear();
        RemovedFurnitureIds?.Clear();
        MemoryLobbyDBs?.Clear();
        EmblemDBs?.Clear();
        CharacterNewUniqueIds?.Clear();
        SecretStoneCharacterIdAndCounts?.Clear();
        DisplaySequence?.Clear();
        ParcelForMission?.Clear();
        // The two account records are only let go, not changed, so other holders still see their
        // values.
        AccountDB = null;
        AccountCurrencyDB = null;
        // Null, not an empty collection, is also what these properties hold in a new result.
        AcademyLocationDBs = null;
        CharacterDBs = null;
        WeaponDBs = null;
        TSSCharacterDBs = null;
        EquipmentDBs = null;
        RemovedEquipmentIds = null;
        ItemDBs = null;
        RemovedItemIds = null;
        FurnitureDBs = null;
        RemovedFurnitureIds = null;
        MemoryLobbyDBs = null;
        EmblemDBs = null;
        CharacterNewUniqueIds = null;
        SecretStoneCharacterIdAndCounts = null;
        DisplaySequence = null;
        ParcelForMission = null;
    }
}

public class ParcelResultStepInfo
{
    public ParcelProcessActionType ParcelProcessActionType { get; set; }
    /// <summary>
    /// Null unless someone sets it, so check before looping over it.
    /// </summary>
    [OmitEmpty] public List<ParcelDetail>? StepParcelDetails { get; set; }
}
