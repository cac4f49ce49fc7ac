/*
 * Lays a shop's products out in rows of four for a scroll list and keeps them current after a
 * purchase. Arrange cuts the products into rows, the controller holds them, and each visible group
 * hands its row's products to its elements. Ticks travel the other way, from element through group
 * to the controller's event.
 */
namespace Zorv.Screens;

/// <summary>A row of products; the last one may have empty places.</summary>
public sealed class ShopListElementGroupData
{
    public const int GROUP_COLUMN_COUNT = 4;

    /// <summary>
    /// Always four places long; null marks an empty one.
    /// </summary>
    public ShopListElementData?[] ShopListElementDatas { get; } = new ShopListElementData?[GROUP_COLUMN_COUNT];

    public List<ShopListElementData> GetShopListElementDataList() => [.. ShopListElementDatas.OfType<ShopListElementData>()];

    /// <summary>
    /// Ten products give rows of four, four and two, so empty places occur only at the end of the
    /// last row. RefreshShopListElement counts on that.
    /// </summary>
    public static IEnumerable<ShopListElementGroupData> Arrange(IEnumerable<ShopListElementData> products) =>
        products.Chunk(GROUP_COLUMN_COUNT).Select(static chunk =>
    {
        var row = new ShopListElementGroupData();
        chunk.CopyTo(row.ShopListElementDatas, 0);
        return row;
    });
}

public sealed class UIShopListElementGroup : ScrollViewElement<ShopListElementGroupData>
{
    [Bind] public UIShopListElement[] shopListElements = [];

    /// <summary>Rows that a larger window adds tell the list, too.</summary>
    protected override void OnCreate()
    {
        base.OnCreate();
        // Subscribed once per element here and not in SetData, which runs again for new rows and
        // would stack up handlers. The controller is looked up when the tick changes.
        foreach (var element in shopListElements)
            element.SelectBoxStateChanged += () => (controller as UIShopListElementGroupScrollViewController)?.TellSelectBoxState();
    }

    public override void SetData(ShopListElementGroupData item)
    {
        for (var i = 0; i < shopListElements.Length; i++)
        {
            var product = item.ShopListElementDatas.ElementAtOrDefault(i);
            shopListElements[i].SceneObject.SetActive(product != null);
            if (product != null)
                shopListElements[i].SetData(product);
        }
    }

    /// <summary>
    /// A hidden element may still hold the product of an earlier row, so it must not match.
    /// </summary>
    public UIShopListElement? GetShopListElement(long shopId) =>
        Array.Find(shopListElements, element => element.SceneObject.ActiveSelf && element.ShopId == shopId);
}

public sealed class UIShopListElementGroupScrollViewController : ScrollViewController<ShopListElementGroupData>
{
    public event Action? SelectBoxStateChanged;

    public IEnumerable<ShopListElementData> Products =>
        Items.SelectMany(static row => row.ShopListElementDatas).OfType<ShopListElementData>();

    public void TellSelectBoxState() => SelectBoxStateChanged?.Invoke();

    /// <summary>
    /// Searches only the rows that have active elements, so a product in the data can still give
    /// null.
    /// </summary>
    public UIShopListElement? GetShopListElement(long shopId) =>
        UIElements.OfType<UIShopListElementGroup>().Where(static row => row.SceneObject.ActiveSelf)
        .Select(row => row.GetShopListElement(shopId)).FirstOrDefault(static element => element != null);

    /// <summary>Where a shop hides what is sold out, the products behind it move up.</summary>
    public void RefreshShopListElement(ShopProductDB product, bool isRefresh)
    {
        var products = Products.ToList();
        var place = products.FindLastIndex(known => known.ShopId == product.ShopExcelId);
        if (place < 0)
            return;
        // Refreshing shops keep their sold out products, as do shops whose table asks for them to
        // be dimmed.
        var isKept = isRefresh || !product.SoldOut
            || DataManager.Need<ShopData>()
            .GetShopInfoExcelDataByShopType(product.EventContentId, product.Category)?.IsSoldOutDimmed == true;
        if (isKept)
        {
            // The flat index leads back to row and column: place 6 is row 1, column 2. The new
            // data object starts unticked.
            Items[place / ShopListElementGroupData.GROUP_COLUMN_COUNT].ShopListElementDatas[place
                % ShopListElementGroupData.GROUP_COLUMN_COUNT] = new ShopListElementData(product, isRefresh);
            Refresh();
            return;
        }
        // Removal shifts all later products, so the rows are cut anew; ToList finishes that before
        // Items is cleared. The other products keep their data objects, and with them their ticks.
        products.RemoveAt(place);
        var rows = ShopListElementGroupData.Arrange(products).ToList();
        Items.Clear();
        Items.AddRange(rows);
        UpdateWrapContent();
    }
}
