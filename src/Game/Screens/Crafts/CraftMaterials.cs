namespace Zorv.Screens;

/// <summary>
/// What a craft accepts, one entry a kind, and how many of each the player puts in. The choice stays while the list is moved, sorted or
/// filtered.
/// </summary>
public sealed class CraftMaterials : Behaviour
{
    [Bind] public InventoryScrollViewController inventoryScrollViewController = null!;
    [Bind] public UICraftSort craftSort = null!;
    [Bind] public SceneObject noMaterials = null!;

    private readonly Dictionary<ParcelKeyPair, long> chosen = [];
    private CraftType type;

    public event Action? Changed;

    public int PerRow { get; set; } = 7;

    /// <summary>More of anything would be wasted.</summary>
    public bool IsEnough { get; set; }

    /// <summary>What has to be paid besides: without it nothing more goes in.</summary>
    public IReadOnlyList<ParcelInfo> Cost { get; set; } = [];

    private static ZorvAccount Account => ZorvAccount.Instance;

    public long Exp => CraftService.CalcCraftNodeExp(type, Chosen(ParcelType.Item), Chosen(ParcelType.Furniture),
        Chosen(ParcelType.Equipment));

    protected override void OnCreate() => this.Hear<ClickExpendablesMessage>(message =>
    {
        if (message.Material is not UICraftExpendables material || material.Materials != this)
            return;
        chosen[material.Parcel] = material.InputCount;
        Changed?.Invoke();
    });

    /// <summary>Says what is short instead of letting the player wonder about a grey button.</summary>
    public bool RefuseForCost()
    {
        if (Cost.FirstOrDefault(static cost => !Account.HasEnoughObject([cost])) is not ParcelInfo due)
            return false;
        if (!UIManager.Instance.IsOpened<UIPopup_System>())
            MissingCost.Tell(due.Key.Type == ParcelType.Currency ? "UI_MESSAGE_NOT_ENOUGH_CURRENCY" : "UI_MESSAGE_NOT_ENOUGH_MATERIAL", due);
        return true;
    }

    /// <summary>
    /// `except` is what comes of it: that would be no craft. Of what is made for crafts, `isFirst` also shows the kinds that the player
    /// lacks.
    /// </summary>
    public void Show(CraftType type, IEnumerable<Tag> tags, ParcelKeyPair except, bool isFirst = false)
    {
        this.type = type;
        chosen.Clear();
        var accepted = tags.ToHashSet();
        var materials = Account.ItemInventory.All.Where(static item =>
            item is { IsFreeMaterial: true, ItemExcel.ItemCategory: not (ItemCategory.Collectible or ItemCategory.RecruitCoin) })
            .Concat<StackObject>(Account.EquipmentInventory.All.Where(static piece => piece.IsFreeMaterial))
            .Concat(Account.FurnitureInventory.All.Where(static piece => piece.IsFreeMaterial))
            .Where(thing => accepted.Overlaps(thing.Tags.Keys) && KeyOf(thing) != except)
            .DistinctBy(KeyOf).Where(thing => CraftService.WorthOf(type, KeyOf(thing)) > 0).ToList<AssetObjectBase>();
        if (isFirst)
            materials.AddRange(DataManager.Need<ItemData>().GetItemIdListFromTag(Tag.CraftCommitment)
                .Where(static id => Account.ItemInventory.GetCountSum(id) == 0)
                .Select(static id => new ItemObject(ItemDBFactory.Create(id, 0))));
        MaterialSortingSaveData choice = type == CraftType.Craft ? ClientSaveDataRepository.Instance.Get<CraftSortingSaveData1>()
            : ClientSaveDataRepository.Instance.Get<ShiftingCraftSortingSaveData1>();
        craftSort.Initialize(type, materials, CraftSortingService.CraftInventorySortingList, OnSort, choice.SortingRule,
            choice.SortingOrder, choice.CraftFilter);
    }

    private static ParcelKeyPair KeyOf(AssetObjectBase thing) =>
        new(thing switch { EquipmentObject => ParcelType.Equipment, FurnitureObject => ParcelType.Furniture, _ => ParcelType.Item },
            thing.UniqueId);

    /// <summary>What the filter hides isn't put in behind the player's back.</summary>
    private void OnSort(List<AssetObjectBase> shown, SortingRule rule)
    {
        var keys = shown.Select(KeyOf).ToHashSet();
        foreach (var hidden in chosen.Keys.Where(key => !keys.Contains(key)).ToArray())
            chosen.Remove(hidden);
        inventoryScrollViewController.ClearItems();
        inventoryScrollViewController.AddItems(shown.Chunk(PerRow).Select(chunk =>
        {
            var row = new InventoryScrollInfo(PerRow);
            for (var i = 0; i < chunk.Length; i++)
                row.InventoryItems[i] = new InventoryScrollItemInfo(chunk[i].StackCount > 0 ? chunk[i] : null, true, chunk[i].UniqueId);
            return row;
        }));
        inventoryScrollViewController.ResetScroll();
        noMaterials.SetActive(shown.Count == 0);
        Changed?.Invoke();
    }

    public long CountOf(ParcelKeyPair parcel) => chosen.GetValueOrDefault(parcel);

    /// <summary>All free stacks of a kind count as one.</summary>
    public static long OwnedOf(ParcelKeyPair parcel) => parcel.Type switch
    {
        ParcelType.Equipment => Sum(Account.EquipmentInventory.All, parcel.Id),
        ParcelType.Furniture => Sum(Account.FurnitureInventory.All, parcel.Id),
        _ => Sum(Account.ItemInventory.All, parcel.Id),
    };

    private static long Sum(IEnumerable<AssetObjectBase> things, long id) =>
        things.Where(thing => thing.UniqueId == id && thing.IsFreeMaterial).Sum(static thing => thing.StackCount);

    private Dictionary<long, long> Chosen(ParcelType kind) =>
        chosen.Where(entry => entry.Key.Type == kind && entry.Value > 0)
        .ToDictionary(static entry => entry.Key.Id, static entry => entry.Value);

    /// <summary>Server ids with their counts, spread over the stacks of each kind.</summary>
    public Dictionary<long, long> TakeStacks()
    {
        var taken = new Dictionary<long, long>();
        foreach (var (key, count) in chosen.Where(static entry => entry.Value > 0))
        {
            var due = new ParcelInfo(key, count);
            var stacks = key.Type switch
            {
                ParcelType.Equipment => Account.EquipmentInventory.TakeOutIngredient(due),
                ParcelType.Furniture => Account.FurnitureInventory.TakeOutIngredient(due),
                _ => Account.ItemInventory.TakeOutIngredient(due),
            };
            foreach (var (serverId, part) in stacks ?? [])
                taken[serverId] = part;
        }
        return taken;
    }
}

/// <summary>One kind of material in the workshop.</summary>
public sealed class UICraftExpendables : UIExpendables
{
    [Bind] public SceneObject take = null!;

    public CraftMaterials? Materials { get; private set; }

    /// <summary>Taking out is always allowed.</summary>
    protected override bool IsCanNotInput =>
        base.IsCanNotInput || IsInputItem && Materials is CraftMaterials materials && (materials.IsEnough || materials.RefuseForCost());

    public override void SetData(AssetObjectBase? asset, ParcelKeyPair parcel, AssetObjectBase? target)
    {
        if (Materials == null)
            Materials = GetComponentInParent<CraftMaterials>();
        base.SetData(asset, parcel, target);
        take.SetActive(asset != null);
        CanInputCount = CraftMaterials.OwnedOf(parcel);
        if (CanInputCountLabel != null)
            CanInputCountLabel.Text = $"x{CanInputCount}";
        SetInputExpendables(Materials != null ? Materials.CountOf(parcel) : 0);
    }
}
