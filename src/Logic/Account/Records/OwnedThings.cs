/*
 * Records of what an account owns: items, equipment, furniture, weapons, gear, lobbies, emblems
 * and card backgrounds. Each names its parcel type and can describe itself as a list with one
 * `ParcelInfo`, which is how code that deals in parcels handles them alike. Those that stack share
 * `ConsumableItemBaseDB`, which adds the key, the lookup of the excel row and the question whether
 * the thing may be used up. `Clone` and `Equivalent`, where present, serve to keep a copy and
 * compare it later, and what `Equivalent` looks at differs from type to type.
 */
using System.ComponentModel;
using Newtonsoft.Json;

namespace Zorv.Accounts;

public abstract class ConsumableItemBaseDB : ParcelBase
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public long StackCount { get; set; }

    /// <summary>
    /// Made of type and `UniqueId`, not `ServerId`: two separate stacks of the same thing have
    /// equal keys.
    /// </summary>
    [JsonIgnore] public ParcelKeyPair Key => new(Type, UniqueId);

    /// <summary>Whether it may be used up as material.</summary>
    [JsonIgnore] public abstract bool CanConsume { get; }

    /// <summary>None when no row has this key.</summary>
    public IConsumableItemBaseExcel? GetParcelItemExcel() =>
        DataManager.Need<ItemData>().TryGetConsumableItemBaseExcel(Key, out var row) ? row : null;
}

public class ItemDB : ConsumableItemBaseDB
{
    public bool IsNew { get; set; }
    public bool IsLocked { get; set; }

    public override ParcelType Type => ParcelType.Item;

    /// <summary>
    /// A new list on each read, so changing it doesn't change the stack.
    /// </summary>
    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, StackCount)];

    /// <summary>
    /// Depends on neither `IsLocked` nor `StackCount`; code that cares about those has to look at
    /// them itself.
    /// </summary>
    [JsonIgnore] public override bool CanConsume => true;

    public override string ToString() =>
        $"Parcel {Type}. [ServerId:{ServerId}/UniqueId:{UniqueId}/StackCount:{StackCount}/IsNew:{IsNew}/IsLocked:{IsLocked}]";

    /// <summary>
    /// Copies field by field. The properties declared here and in the consumable base are plain
    /// values, so changing them on the copy leaves this item alone.
    /// </summary>
    public ItemDB Clone() => (ItemDB)MemberwiseClone();

    /// <summary>
    /// Static, so that either side may be null: two nulls are equivalent, one null is not.
    /// Otherwise all five values must match, including the two marks.
    /// </summary>
    public static bool Equivalent(ItemDB? first, ItemDB? second) =>
        ReferenceEquals(first, second) || (first is not null && second is not null
        && (first.ServerId, first.UniqueId, first.StackCount, first.IsNew, first.IsLocked) == (second.ServerId, second.UniqueId,
            second.StackCount, second.IsNew, second.IsLocked));
}

[WireNamespace("Zorv.GameLogic.DBModel")]
public class EquipmentDB : ConsumableItemBaseDB
{
    /// <summary>
    /// The attribute only tells the serializer what counts as the default; the initializer is what
    /// sets it. The two must agree, or a level omitted as default would come back as a different
    /// one. `Tier` follows the same rule.
    /// </summary>
    [DefaultValue(1)] public int Level { get; set; } = 1;
    public long Exp { get; set; }
    [DefaultValue(1)] public int Tier { get; set; } = 1;
    public long BoundCharacterServerId { get; set; }

    /// <summary>Both marks are always written: the server reads an absent one as its own default.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public bool IsNew { get; set; } = true;
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public bool IsLocked { get; set; }

    /// <summary>
    /// `StackCount` is inherited and would start at 0, which would make `ParcelInfos` report an
    /// amount of 0 for a new piece.
    /// </summary>
    public EquipmentDB() => StackCount = 1;

    public override ParcelType Type => ParcelType.Equipment;

    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, StackCount)];

    /// <summary>
    /// A `BoundCharacterServerId` of 0 means that no character wears it. Equipment in use must not
    /// be spent as material.
    /// </summary>
    [JsonIgnore] public override bool CanConsume => BoundCharacterServerId == 0;

    public override string ToString() =>
        $"Parcel {Type}. [ServerId:{ServerId}/UniqueId:{UniqueId}/Level:{Level}/Exp:{Exp}/Tier:{Tier}"
        + $"/BoundCharacterServerId:{BoundCharacterServerId}/IsNew:{IsNew}/IsLocked:{IsLocked}/StackCount:{StackCount}]";

    public EquipmentDB Clone() => (EquipmentDB)MemberwiseClone();

    /// <summary>
    /// Compares fewer values than the item version: `Exp`, `Tier`, the binding and the marks are
    /// left out. The same piece at tier 1 and tier 3 is equivalent as long as its level is the
    /// same.
    /// </summary>
    public static bool Equivalent(EquipmentDB? first, EquipmentDB? second) =>
        ReferenceEquals(first, second) || (first is not null && second is not null
        && (first.ServerId, first.UniqueId, first.StackCount, first.Level) == (second.ServerId, second.UniqueId, second.StackCount,
            second.Level));
}

public class FurnitureDB : ConsumableItemBaseDB
{
    public FurnitureLocation Location { get; set; }
    public float PositionX { get; set; }
    public float PositionY { get; set; }
    public float Rotation { get; set; }
    public long ItemDeploySequence { get; set; }

    public override ParcelType Type => ParcelType.Furniture;

    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, StackCount)];

    /// <summary>
    /// Furniture that has been placed is in use; only what lies in the inventory may be spent.
    /// </summary>
    [JsonIgnore] public override bool CanConsume => Location == FurnitureLocation.Inventory;

    public override string ToString() =>
        $"Parcel {Type}. [ServerId:{ServerId}/UniqueId:{UniqueId}/StackCount:{StackCount}/Location:{Location}"
        + $"/PositionX:{PositionX}/PositionY:{PositionY}/Rotation:{Rotation}/DeploySequence:{ItemDeploySequence}]";

    public FurnitureDB Clone() => (FurnitureDB)MemberwiseClone();

    /// <summary>
    /// Position and rotation are compared exactly, without tolerance, so the slightest move counts
    /// as a change. `ItemDeploySequence` is not compared.
    /// </summary>
    public static bool Equivalent(FurnitureDB? first, FurnitureDB? second) =>
        ReferenceEquals(first, second) || (first is not null && second is not null
        && (first.ServerId, first.UniqueId, first.StackCount, first.Location, first.PositionX, first.PositionY,
            first.Rotation) == (second.ServerId, second.UniqueId, second.StackCount, second.Location, second.PositionX, second.PositionY,
            second.Rotation));
}

[WireNamespace("Zorv.GameLogic.DBModel")]
public class WeaponDB : ParcelBase
{
    public long UniqueId { get; set; }
    /// <summary>
    /// As with equipment, the attribute and the initializer must name the same value. This also
    /// goes for `StarGrade`.
    /// </summary>
    [DefaultValue(1)] public int Level { get; set; } = 1;
    public long Exp { get; set; }
    [DefaultValue(1)] public int StarGrade { get; set; } = 1;
    public long BoundCharacterServerId { get; set; }

    /// <summary>
    /// Written even when false, whatever the serializer's general setting for default values.
    /// </summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public bool IsLocked { get; set; }

    public override ParcelType Type => ParcelType.CharacterWeapon;

    /// <summary>
    /// A weapon has no stack, so the amount is fixed at 1.
    /// </summary>
    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, 1)];

    public override string ToString() =>
        $"Parcel {Type}. [UniqueId:{UniqueId}/Level:{Level}/Exp:{Exp}/StarGrade:{StarGrade}/BoundCharacterServerId:{BoundCharacterServerId}/IsLocked:{IsLocked}]";

    public WeaponDB Clone() => (WeaponDB)MemberwiseClone();

    /// <summary>
    /// Only id and level count. Weapons bound to different characters are equivalent if these two
    /// match, as are weapons that differ in `Exp`, `StarGrade` or the lock.
    /// </summary>
    public static bool Equivalent(WeaponDB? first, WeaponDB? second) =>
        ReferenceEquals(first, second) || (first is not null && second is not null
        && (first.UniqueId, first.Level) == (second.UniqueId, second.Level));
}

[WireNamespace("Zorv.GameLogic.DBModel")]
public class GearDB : ParcelBase
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public int Level { get; set; }
    public long Exp { get; set; }
    public int Tier { get; set; }
    public long SlotIndex { get; set; }
    public long BoundCharacterServerId { get; set; }

    public override ParcelType Type => ParcelType.CharacterGear;

    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, 1)];

    /// <summary>
    /// Use this for new gear: level and tier have no initializers, so a plain `new GearDB()` has 0
    /// in both. `ServerId` and `Exp` stay 0 here.
    /// </summary>
    public static GearDB Create(long uniqueId, long slotIndex, long characterServerId) =>
        new() { UniqueId = uniqueId, SlotIndex = slotIndex, BoundCharacterServerId = characterServerId, Tier = 1, Level = 1 };

    public GearDB Clone() => (GearDB)MemberwiseClone();
}

public class MemoryLobbyDB : ParcelBase
{
    public long AccountServerId { get; set; }
    public long MemoryLobbyUniqueId { get; set; }

    public override ParcelType Type => ParcelType.MemoryLobby;

    /// <summary>
    /// The parcel id is the lobby's `MemoryLobbyUniqueId`; the account's id is not part of it.
    /// </summary>
    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, MemoryLobbyUniqueId, 1)];

    public override string ToString() =>
        $"Parcel {Type}. [AccountServerId:{AccountServerId}/MemoryLobbyUniqueId:{MemoryLobbyUniqueId}]";
}

public class EmblemDB : ParcelBase
{
    public long UniqueId { get; set; }
    public DateTime ReceiveDate { get; set; }

    public EmblemDB()
    {
    }

    /// <summary>
    /// The date is taken as given; the parameterless constructor leaves it at the default date.
    /// </summary>
    public EmblemDB(long uniqueId, DateTime receiveDate) => (UniqueId, ReceiveDate) = (uniqueId, receiveDate);

    public override ParcelType Type => ParcelType.Emblem;

    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, 1)];
}

public class IdCardBackgroundDB : ParcelBase
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }

    public override ParcelType Type => ParcelType.IdCardBackground;

    [JsonIgnore] public override List<ParcelInfo> ParcelInfos => [new(Type, UniqueId, 1)];
}
