namespace Zorv.LocalServer;

/// <summary>
/// The caller's accounts: whatever is paid, used up, given or changed goes through here, and nothing else writes purse, bag, students or
/// level. What happened is told to the client by itself, in the answer's `ParcelResultDB`, `ConsumeResultDB`, purse and records.
/// </summary>
public sealed partial class Ledger
{
    private readonly ServerCall call;
    private readonly Shelf<ItemDB> items;
    private readonly Shelf<EquipmentDB> equipment;
    private readonly Shelf<FurnitureDB> furniture;
    private readonly List<object> changed = [];

    internal Ledger(ServerCall call)
    {
        this.call = call;
        items = new(call, this, Books.Items, static (id, count) => ItemDBFactory.Create(id, count), static item => !item.IsLocked,
            static result => (result.ItemDBs ??= [], result.RemovedItemIds ??= []));
        equipment = new(call, this, Books.Equipment, NewEquipment, static piece => !piece.IsLocked && piece.CanConsume,
            static result => (result.EquipmentDBs ??= [], result.RemovedEquipmentIds ??= []));
        furniture = new(call, this, Books.Furniture, NewFurniture, static piece => piece.CanConsume,
            static result => (result.FurnitureDBs ??= [], result.RemovedFurnitureIds ??= []));
    }

    private static EquipmentDB? NewEquipment(long id, long count)
    {
        if (!DataManager.Need<EquipmentItemData>().TryGetEquipmentData(id, out var row))
            return null;
        var stack = EquipmentDBFactory.Create(id, count);
        stack.Tier = Math.Max(1, (int)row.TierInit);
        return stack;
    }

    private static FurnitureDB? NewFurniture(long id, long count)
    {
        var stack = FurnitureDBFactory.Create(id, count);
        if (stack != null)
            stack.Location = FurnitureLocation.Inventory;
        return stack;
    }

    /// <summary>Null while nothing changed.</summary>
    public ParcelResultDB? Result { get; private set; }

    /// <summary>Null while nothing was used up.</summary>
    public ConsumeResultDB? Consumed { get; private set; }

    /// <summary>What didn't fit into the bag.</summary>
    public MailDB? Overflow { get; private set; }

    /// <summary>The records that the rule itself changed, in their order.</summary>
    internal IReadOnlyList<object> Changed => changed;

    internal ParcelResultDB Note => Result ??= new ParcelResultDB();

    internal void NoteUse(long serverId, long left)
    {
        Consumed ??= new ConsumeResultDB();
        if (left > 0)
            Consumed.UsedServerIdAndRemainingCounts![serverId] = left;
        else if (Consumed.UsedServerIdAndRemainingCounts!.Remove(serverId) || !Consumed.RemovedServerIds!.Contains(serverId))
            Consumed.RemovedServerIds!.Add(serverId);
    }

    /// <summary>Refuses the call when it can't be paid whole.</summary>
    public void Pay(ParcelCost? cost, long times = 1)
    {
        if (cost == null || times == 0)
            return;
        if (times < 0)
            throw new GameError(WebAPIErrorCode.AccountCurrencyCannotAffordCost, "Nothing is bought less than once.");
        if (cost.ConsumeCondition == ConsumeCondition.Or && cost.ParcelInfos.Count > 1)
            cost = Array.Find(cost.GetSubCost(), one => CanPay(Times(one, times))) ?? cost;
        cost = Times(cost, times);
        PayCurrency(cost.Currency);
        foreach (var thing in cost.ConsumableItemBaseDBs.ToArray())
            ShelfOf(thing.Type)!.Take(thing.UniqueId, thing.StackCount);
    }

    public void Pay(IEnumerable<ParcelInfo>? cost, long times = 1) => Pay(new ParcelCost(cost), times);

    public void Pay(CurrencyTypes type, long amount) => Pay([new ParcelInfo(type, amount)]);

    /// <summary>By the number of its ingredients.</summary>
    public void PayRecipe(long id) =>
        Pay(RecipeService.CraftCost(id) ?? throw new GameError(WebAPIErrorCode.RecipeCraftNoData, $"There is no recipe {id}."));

    private static ParcelCost Times(ParcelCost cost, long times) => times == 1 ? cost : new ParcelCost(cost.ParcelInfos, times);

    /// <summary>A content that is paid for at its end asks at its beginning.</summary>
    public bool CanPay(ParcelCost cost) => Snapshot.CanAffordCost(cost.Currency)
        && cost.ConsumableItemBaseDBs.All(thing => ShelfOf(thing.Type)!.Count(thing.UniqueId) >= thing.StackCount);

    /// <summary>How many of them can be paid with.</summary>
    public long Count(ParcelKeyPair key) => ShelfOf(key.Type)?.Count(key.Id) ?? 0;

    /// <summary>Uses up the very stacks that the client chose, and tells what they were.</summary>
    public List<ParcelInfo> Use(IEnumerable<KeyValuePair<long, long>>? chosen)
    {
        var used = new List<ParcelInfo>();
        foreach (var (serverId, count) in chosen ?? [])
            used.Add(items.TryTake(serverId, count) ?? equipment.TryTake(serverId, count) ?? furniture.TryTake(serverId, count)
                ?? throw new GameError(WebAPIErrorCode.AccountItemCannotAffordCost, $"{count} of the stack {serverId} can't be used."));
        return used;
    }

    public List<ParcelInfo> Use(ConsumeRequestDB? chosen) => Use(chosen?.ConsumeServerIdAndCounts);

    private Shelf? ShelfOf(ParcelType type) => type switch
    {
        ParcelType.Item => items,
        ParcelType.Equipment => equipment,
        ParcelType.Furniture => furniture,
        _ => null,
    };

    /// <summary>
    /// The client learns of a record that the rule changed. It stands in the answer's field of its type, when there is one, and in the
    /// result.
    /// </summary>
    public T Change<T>(T record) where T : class
    {
        if (!changed.Contains(record))
            changed.Add(record);
        switch (record)
        {
            case AccountDB account:
                call.Change(Books.Account);
                Note.AccountDB = account;
                break;
            case CharacterDB student when call.Read(Books.SupportUnits).Contains(student):
                call.Change(Books.SupportUnits);
                Put(Note.TSSCharacterDBs ??= [], student);
                break;
            case CharacterDB student:
                call.Change(Books.Characters);
                Put(Note.CharacterDBs ??= [], student);
                break;
            case WeaponDB weapon:
                call.Change(Books.Weapons);
                Put(Note.WeaponDBs ??= [], weapon);
                break;
            case ItemDB item:
                items.Change(item);
                break;
            case EquipmentDB piece:
                equipment.Change(piece);
                break;
            case FurnitureDB piece:
                furniture.Change(piece);
                break;
            case GearDB:
                call.Change(Books.Gears);
                break;
        }
        return record;
    }

    private static void Put<T>(List<T> list, T record)
    {
        if (!list.Contains(record))
            list.Add(record);
    }

    // What the caller owns. Asking for anything else is refused.

    public AccountDB Account => call.Read(Books.Account);

    /// <summary>The student that others see beside the player's name; 0 without one.</summary>
    public long Representative =>
        call.Read(Books.Characters).Find(student => student.ServerId == Account.RepresentCharacterServerId)?.UniqueId ?? 0;

    public CharacterDB Character(long serverId) => call.Read(Books.Characters).Find(student => student.ServerId == serverId)
        ?? throw new GameError(WebAPIErrorCode.CharacterNotFound, $"There is no student {serverId}.");

    /// <summary>A student or a support unit.</summary>
    public CharacterDB Member(long serverId) =>
        call.Read(Books.SupportUnits).Find(unit => unit.ServerId == serverId) ?? Character(serverId);

    public WeaponDB Weapon(long characterServerId) =>
        call.Read(Books.Weapons).Find(weapon => weapon.BoundCharacterServerId == characterServerId)
        ?? throw new GameError(WebAPIErrorCode.CharacterWeaponNotFound, $"The student {characterServerId} bears no weapon of her own.");

    public GearDB Gear(long serverId) => call.Read(Books.Gears).Find(gear => gear.ServerId == serverId)
        ?? throw new GameError(WebAPIErrorCode.CharacterGearNotFound, $"There is no gear {serverId}.");

    /// <summary>What is left of a stack; null when it is used up.</summary>
    public ItemDB? FindItem(long serverId) => items.Find(serverId);

    public ItemDB Item(long serverId) =>
        items.Find(serverId) ?? throw new GameError(WebAPIErrorCode.ItemNotFound, $"There is no item {serverId}.");

    public EquipmentDB Equipment(long serverId) => equipment.Find(serverId)
        ?? throw new GameError(WebAPIErrorCode.EquipmentNotFound, $"There is no piece of equipment {serverId}.");

    public FurnitureDB Furniture(long serverId) => furniture.Find(serverId)
        ?? throw new GameError(WebAPIErrorCode.CafeFurnitureNotFound, $"There is no furniture {serverId}.");

    /// <summary>Takes one piece off its stack, as a record of its own.</summary>
    public EquipmentDB Split(EquipmentDB stack) => equipment.Split(stack, static piece => piece.Clone());

    public FurnitureDB Split(FurnitureDB stack) => furniture.Split(stack, static piece => piece.Clone());
}
