namespace Zorv.Accounts;

/// <summary>One thing that the player owns.</summary>
public abstract partial class AssetObjectBase
{
    /// <summary>One that is not valid is kept but not found.</summary>
    public virtual bool IsValid => true;

    /// <summary>In the game's language.</summary>
    public virtual string Name => "";

    protected string Localized(ParcelType type) => DataManager.Get<LocalizeEtcData>()?.GetName(type, UniqueId) ?? "";
}

/// <summary>What the player owns of one kind, by server id.</summary>
public abstract class InventoryObjectBase<T> where T : AssetObjectBase
{
    private readonly OrderedDictionary<long, T> table = [];

    public int Count => table.Count;

    public IEnumerable<T> All => table.Values;

    public virtual void Initialize() => table.Clear();

    public T? Find(long serverId) => table.TryGetValue(serverId, out var found) && found.IsValid ? found : null;

    /// <summary>Over all stacks of that kind.</summary>
    public long GetCountSum(long uniqueId) => All.Where(asset => asset.IsValid && asset.UniqueId == uniqueId).Sum(static asset => asset.StackCount);

    public void Remove(long serverId) => table.Remove(serverId);

    protected void Put(long serverId, T asset) => table[serverId] = asset;
}

public class WeaponObject(WeaponDB db) : AssetObjectBase
{
    public WeaponDB DB { get; } = db;

    public override long ServerId => DB.BoundCharacterServerId;

    public override long UniqueId => DB.UniqueId;

    public override string Name => DataManager.Get<CharacterData>()?.GetWeaponName(UniqueId) ?? "";
}

public class GearObject(GearDB db) : AssetObjectBase
{
    public GearDB DB { get; } = db;

    public override long ServerId => DB.ServerId;

    public override long UniqueId => DB.UniqueId;

    public override string Name => Localized(ParcelType.Equipment);
}

public class CharacterInventoryObject : InventoryObjectBase<CharacterObject>
{
    public void Add(CharacterDB info) => Put(info.ServerId, new(info));
}

public class TSSInventoryObject : InventoryObjectBase<TSSObject>
{
    public void Add(CharacterDB info) => Put(info.ServerId, new(info));
}

/// <summary>By the server id of the character that owns the weapon.</summary>
public class WeaponListObject : InventoryObjectBase<WeaponObject>
{
    public void Add(WeaponDB db) => Put(db.BoundCharacterServerId, new(db));
}

/// <summary>By the server id of the character that wears the gear.</summary>
public class GearListObject : InventoryObjectBase<GearObject>
{
    public void Add(GearDB db) => Put(db.BoundCharacterServerId, new(db));
}
