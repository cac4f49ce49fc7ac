/*
 * Lets the player switch categories on and off and returns the choice as one flags value. An
 * `InitializeFor...` method makes one section visible and, for all but equipment, hands it the
 * starting filter and the callback; opening the popup then writes the labels. `UIFilterSection<T>`
 * holds the shared logic: it sets a tab for each category, keeps the toggle for all in step with
 * them, and on OK combines the chosen tabs and calls back. The subclasses supply the tabs, and the
 * shop also names its own from parcels.
 */
namespace Zorv.Ui;

/// <summary>Asks which categories of a list stay visible. Each kind of list has a section of its own.</summary>
public sealed class UIPopup_Filter : UIBase
{
    [Bind] public UIEquipmentFilter Equipment = null!;
    [Bind] public UIItemFilter Item = null!;
    [Bind] public UICraftFilter Craft = null!;
    [Bind] public UIShiftingCraftRecipeFilter ShiftingCraftRecipe = null!;
    [Bind] public UIShopFilter Shop = null!;

    /// <summary>`startFilter` holds what is hidden, the answer what is chosen.</summary>
    public void InitializeForItem(ItemFilter startFilter, Action<ItemFilter>? action) => Show(Item).Initialize(startFilter, action);

    public void InitializeForCraft(CraftFilter startFilter, Action<CraftFilter>? action) => Show(Craft).Initialize(startFilter, action);

    public void InitializeForShiftingCraftRecipe(ShiftingCraftRecipeFilter startFilter, Action<ShiftingCraftRecipeFilter>? action) =>
        Show(ShiftingCraftRecipe).Initialize(startFilter, action);

    /// <summary>Here `startFilter` holds what is chosen.</summary>
    public void InitializeForShop(ShopFilter startFilter, Action<ShopFilter>? action,
        IReadOnlyDictionary<ShopFilter, (long Id, ParcelType Type)> parcelInfos) => Show(Shop).Initialize(startFilter, action, parcelInfos);

    public void InitializeForEquipment(EquipmentFilter startFilter, Action<EquipmentFilter>? action) => Show(Equipment);

    /// <summary>
    /// Compares by reference, so `chosen` has to be one of the five bound sections; anything else
    /// would leave them all hidden. Returning it lets the caller go straight on to `Initialize`.
    /// </summary>
    private T Show<T>(T chosen) where T : Component
    {
        foreach (var section in new Component[] { Equipment, Item, Craft, ShiftingCraftRecipe, Shop })
            section.SceneObject.SetActive(ReferenceEquals(section, chosen));
        return chosen;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Goes through the interface because the sections are closed over different enums and
        // share no other type that has `SetLabels`.
        foreach (var section in GetComponentsInChildren<IFilterSection>())
            section.SetLabels();
    }

    public override void Sample() => InitializeForItem(ItemFilter.Coin, null);
}

internal interface IFilterSection
{
    public void SetLabels();
}

/// <summary>A tab a category, one toggle for all of them, and a button to confirm.</summary>
public abstract class UIFilterSection<T> : Behaviour, IFilterSection where T : struct, Enum
{
    [Bind] public ZorvButton OkButton = null!;
    [Bind] public ZorvToggle AllSelectToggle = null!;

    /// <summary>
    /// Both flags guard work that is done once for each section: writing the labels, and hooking up
    /// the handlers.
    /// </summary>
    private bool setLabel, isPrepared;

    public Action<T>? OnItemFilter { get; private set; }

    protected abstract TabController<T> Tabs { get; }

    /// <summary>
    /// Read once for each enum type. An enum used as `T` needs a member named `All`, or the parse
    /// throws when the section type is first used; its value has to be the union of the tab keys
    /// for the comparisons below to succeed.
    /// </summary>
    private static readonly int Everything = Convert.ToInt32(Enum.Parse<T>("All"), System.Globalization.CultureInfo.InvariantCulture);

    protected static int Bits(T value) => Convert.ToInt32(value, System.Globalization.CultureInfo.InvariantCulture);

    protected override void OnCreate() => Prepare();

    /// <summary>A section that was hidden so far is filled before it is created.</summary>
    private void Prepare()
    {
        // Both `Fill` and `OnCreate` come through here, in either order. Without this check the
        // handlers would be added twice, and one press of OK would answer twice.
        if (isPrepared)
            return;
        isPrepared = true;
        Tabs.Initialize();
        AllSelectToggle.Initialize();
        OkButton.onClick.Add(OnClickOk);
        AllSelectToggle.OnChanged += OnSelectAllToggle;
        Tabs.OnChanged += OnFilterChanged;
    }

    public virtual void Initialize(T startFilter, Action<T>? action) => Fill(startFilter, action, isHidden: true);

    protected void Fill(T startFilter, Action<T>? action, bool isHidden)
    {
        // The handlers have to be in place before the tabs get their values, as the toggle for all
        // follows the tabs' change events.
        Prepare();
        OnItemFilter = action;
        // A tab is on when "its bit is in the filter" differs from `isHidden`. With a start filter
        // of 1 and `isHidden` true, the tab of bit 1 goes off and the tab of bit 2 goes on; with
        // `isHidden` false it is the other way round.
        foreach (var key in Tabs.Keys)
            Tabs[key].Value = (Bits(startFilter) & Bits(key)) != 0 != isHidden;
    }

    /// <summary>
    /// Joins the bits of the selected tabs with OR: tabs 1 and 4 give 5, and no selection gives 0.
    /// </summary>
    public T GetCurrentEnumFlag => (T)Enum.ToObject(typeof(T), Tabs.CurrentSelectList.Aggregate(0, static (all, key) => all | Bits(key)));

    private void OnFilterChanged(bool on, T key)
    {
        // A tab that goes on matters to the toggle for all only when it was the last one missing.
        // A tab that goes off always passes, since the selection is then no longer complete.
        if (on && Bits(GetCurrentEnumFlag) != Everything)
            return;
        // Assigning only on a difference keeps the two handlers from setting each other off again
        // while `SetAllValues` runs through the tabs.
        if (AllSelectToggle.Value != on)
            AllSelectToggle.Value = on;
    }

    /// <summary>The toggle of all also goes off when one category did, which leaves the others alone.</summary>
    private void OnSelectAllToggle(ZorvToggle toggle, bool on)
    {
        // Going off clears the tabs only if all are still selected, which means the player pressed
        // this toggle itself. If a single tab went off first, the selection is already short of
        // `Everything` and stays as it is.
        if (on || Bits(GetCurrentEnumFlag) == Everything)
            Tabs.SetAllValues(on);
    }

    public void OnClickOk()
    {
        // The answer is read and delivered before the popup closes. Closing by another way than
        // this button doesn't call `OnItemFilter` from here.
        OnItemFilter?.Invoke(GetCurrentEnumFlag);
        UIManager.Instance.Close<UIPopup_Filter>();
    }

    public void SetLabels()
    {
        if (setLabel)
            return;
        setLabel = true;
        foreach (var key in Tabs.Keys)
            Describe(key, Tabs[key]);
    }

    /// <summary>
    /// The key's enum name is part of the localization key, so renaming a member changes which text
    /// is looked up.
    /// </summary>
    protected virtual void Describe(T key, ZorvToggle tab) => SetText(tab, ScreenLooks.Localize($"UI_Item_Filter_{key}"));

    protected static void SetText(ZorvToggle tab, string text)
    {
        foreach (var label in tab.GetComponentsInChildren<Label>(includeInactive: true))
            label.Text = text;
    }
}

public sealed class UIItemFilter : UIFilterSection<ItemFilter>
{
    [Bind] public ItemFilterTabController filterTab = null!;

    protected override TabController<ItemFilter> Tabs => filterTab;
}

public sealed class UICraftFilter : UIFilterSection<CraftFilter>
{
    [Bind] public CraftFilterTabController filterTab = null!;

    protected override TabController<CraftFilter> Tabs => filterTab;
}

public sealed class UIShiftingCraftRecipeFilter : UIFilterSection<ShiftingCraftRecipeFilter>
{
    [Bind] public ShiftingCraftRecipeFilterTabController filterTab = null!;

    protected override TabController<ShiftingCraftRecipeFilter> Tabs => filterTab;
}

public sealed class UIShopFilter : UIFilterSection<ShopFilter>
{
    [Bind] public ShopFilterTabController filterTab = null!;

    private IReadOnlyDictionary<ShopFilter, (long Id, ParcelType Type)> filterParcelInfos =
        new Dictionary<ShopFilter, (long, ParcelType)>();

    protected override TabController<ShopFilter> Tabs => filterTab;

    public void Initialize(ShopFilter startFilter, Action<ShopFilter>? action,
        IReadOnlyDictionary<ShopFilter, (long Id, ParcelType Type)> parcelInfos)
    {
        // Has to be stored before the popup opens, because `Describe` reads it when the labels are
        // written.
        filterParcelInfos = parcelInfos;
        // The toggle for all can be pressed only while it is off, so a press can select everything
        // but not clear everything.
        AllSelectToggle.CanTab = _ => !AllSelectToggle.Value;
        Fill(startFilter, action, isHidden: false);
    }

    protected override void Describe(ShopFilter key, ZorvToggle tab)
    {
        // A category without a parcel keeps the text and icon its tab already has.
        if (!filterParcelInfos.TryGetValue(key, out var parcel))
            return;
        SetText(tab, DataManager.Get<LocalizeEtcData>()?.GetName(parcel.Type, parcel.Id) ?? "");
        // The name is set by now, so a tab without an icon sprite still gets its text.
        if (tab.Transform.FindDeep("Icon")?.GetComponent<Sprite>() is not Sprite icon)
            return;
        // Currencies and items take their pictures through different calls; for other parcel types
        // the icon is left alone.
        if (parcel.Type == ParcelType.Currency)
            UIService.SetCurrencySprite(icon, (CurrencyTypes)parcel.Id);
        else if (parcel.Type == ParcelType.Item)
            UIService.SetItemSprite(icon, parcel.Id);
    }
}

/// <summary>Equipment has no categories.</summary>
public sealed class UIEquipmentFilter : Behaviour
{
    [Bind(Optional = true)] public EquipmentFilterTabController? filterTab;
}
