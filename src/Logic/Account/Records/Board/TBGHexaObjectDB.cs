/*
 * Holds the saved state of one object on a board map and derives from its table row what the piece
 * can do with it. CreateObjectDB makes an object with its starting health, and the row is looked
 * up by UniqueId when first needed. Setters that go through Change mark the object dirty, which
 * TBGHexaMapDB collects in HasObjectDirty. An object read from JSON gets its owner through
 * ResolveSaveDB.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>
/// Something that stands on a board: an enemy, a stranger, a stall, a box, a portal, or the place where the piece begins.
/// </summary>
public class TBGHexaObjectDB
{
    private TBGBoardSaveDB? saveDB;
    private TBGObjectInfo? objectInfo;
    private TBGEncounterInfo? encounterInfo;

    /// <summary>
    /// Json.NET fills the properties below through their setters, so reading a record can set this
    /// too.
    /// </summary>
    [JsonIgnore] public bool IsDirty { get; set; }

    /// <summary>Counted on each map by itself.</summary>
    [JsonProperty("sid")] public long ServerId { get; private set; }
    [JsonProperty("oid")] public long UniqueId { get; private set; }
    [JsonProperty("eid")] public long EncounterId { get; private set; }
    [JsonProperty("map")] public TBGThemaType MapType { get; private set; }
    [JsonProperty("loc"), JsonConverter(typeof(TBGHexLocationConverter))] public HexLocation Location { get; set; }

    [JsonProperty("active")]
    public bool Activated
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>
    /// Null for kinds that have no health, such as a portal; Damage then refuses.
    /// </summary>
    [JsonProperty("hp")]
    public int? HitPoint
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>Chosen before the encounter; on the real treasure 0 says that the player went on.</summary>
    [JsonProperty("bso")]
    public int? BeforeStoryOption
    {
        get;
        set => Change(ref field, value);
    }

    [JsonProperty("paid")]
    public bool EncounterCostAlreadyPaid
    {
        get;
        set => Change(ref field, value);
    }

    [JsonProperty("isFake")]
    public bool? IsFakeTreasure
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>
    /// Kept once found. For an id without a row it stays null, and the object then has no
    /// interaction.
    /// </summary>
    [JsonIgnore]
    public TBGObjectInfo? ObjectInfo =>
        objectInfo ??= DataManager.Need<MiniGameTableBoardData>().TryGetObjectInfo(UniqueId, out var info) ? info : null;

    [JsonIgnore]
    public TBGEncounterInfo? EncounterInfo =>
        encounterInfo ??= DataManager.Need<MiniGameTableBoardData>().TryGetEncounterInfo(EncounterId, out var info) ? info : null;

    /// <summary>
    /// The range rests on the order of the enum: a member placed between EnemyBoss and TreasureBox
    /// becomes an encounter. A missing row gives None.
    /// </summary>
    [JsonIgnore]
    public TBGObjectInteractionType InteractionType => ObjectInfo?.ObjectType switch
    {
        >= TBGObjectType.EnemyBoss and <= TBGObjectType.TreasureBox => TBGObjectInteractionType.Encounter,
        TBGObjectType.Portal => TBGObjectInteractionType.Portal,
        _ => TBGObjectInteractionType.None,
    };

    [JsonIgnore] public bool IsInteractable => Activated && InteractionType != TBGObjectInteractionType.None;
    [JsonIgnore] public bool IsPassable => !IsInteractable;
    [JsonIgnore] public bool IsBlockingPlayer => IsInteractable && IsEnemy;
    /// <summary>
    /// The cost is due on the first encounter, and again on later ones if the row asks for it.
    /// </summary>
    [JsonIgnore] public bool ShouldPayEncounterCost => ObjectInfo?.ReEncounterCost == true || !EncounterCostAlreadyPaid;

    /// <summary>
    /// The test is for null, so a chosen option 0 counts as a choice.
    /// </summary>
    [JsonIgnore]
    public bool CanSkipBeforeStory => BeforeStoryOption != null && (IsEnemy || ObjectInfo?.ObjectType == TBGObjectType.TreasureBox);

    private bool IsEnemy => ObjectInfo?.ObjectType is TBGObjectType.EnemyBoss or TBGObjectType.EnemyMinion;

    /// <summary>
    /// Without a season an enemy gets null as its health, so it can't be damaged. A treasure box
    /// has 1, so a hit of 1 empties it.
    /// </summary>
    public static TBGHexaObjectDB CreateObjectDB(TBGBoardSaveDB saveDB, TBGObjectInfo objectInfo, long serverId, TBGThemaType mapType,
        HexLocation location, long encounterId) => new()
        {
            saveDB = saveDB,
            ServerId = serverId,
            UniqueId = objectInfo.UniqueId,
            EncounterId = encounterId,
            MapType = mapType,
            Location = location,
            Activated = true,
            HitPoint = objectInfo.ObjectType switch
            {
                TBGObjectType.EnemyBoss => saveDB.SeasonInfo?.EnemyBossHitPoint,
                TBGObjectType.EnemyMinion => saveDB.SeasonInfo?.EnemyMinionHitPoint,
                TBGObjectType.TreasureBox => 1,
                _ => null,
            },
            IsDirty = true,
        };

    public void ResolveSaveDB(TBGBoardSaveDB owner) => saveDB = owner;

    /// <summary>A negative amount heals nothing.</summary>
    public bool Damage(int amount)
    {
        // True for null as well as for 0, so an object without health or already beaten returns
        // false and isn't marked dirty.
        if (HitPoint is not > 0)
            return false;
        // The present health is the upper bound: 3 less 5 gives 0, and 3 less -2 gives 3 instead
        // of 5.
        HitPoint = Math.Clamp(HitPoint.Value - amount, 0, HitPoint.Value);
        return true;
    }

    /// <summary>
    /// Sets the flag even if the value is the same as before.
    /// </summary>
    private void Change<T>(ref T field, T value)
    {
        field = value;
        IsDirty = true;
    }
}
