namespace Zorv.Screens;

// Several products of a refreshed shop are ticked and bought together.
public sealed partial class UIShopContent
{
    /// <summary>What is counted, shown and bought is the same: a product without a price can't be ticked away with the others.</summary>
    private List<ShopListElementData> Ticked =>
        [.. scrollViewController.Products.Where(static product => product is { IsSelectBoxChecked: true, ConsumeParcelList: not null })];

    private static List<ParcelInfo> PriceOf(List<ShopListElementData> products) =>
        ParcelService.Summarize(products.SelectMany(static product => product.ConsumeParcelList!), true) ?? [];

    private void OnSelectBoxStateChanged()
    {
        if (buyAllBar == null)
            return;
        var ticked = Ticked;
        ShowBars(isBuying: true);
        buyAllBar.SetBuyAllButtonState(ticked.Count > 0 && ZorvAccount.Instance.HasEnoughObject(PriceOf(ticked)));
        buyAllBar.SetSelectedElementCountLabel(ticked.Count);
    }

    private void OnBuyAllBarBuyAllButtonClicked()
    {
        var ticked = Ticked;
        if (ticked.Count > 0)
            UIManager.Instance.OpenAsync<UIPopup_UseItem>(popup =>
                popup.SetData(ticked.ConvertAll(static product => product.ShopId), PriceOf(ticked)));
    }

    private void OnBuyAllBarCancelButtonClicked() => ReleaseSelectBoxState();

    private void ReleaseSelectBoxState()
    {
        foreach (var product in scrollViewController.Products)
            product.IsSelectBoxChecked = false;
        scrollViewController.Refresh();
        ShowBars(isBuying: false);
    }

    private void ShowBars(bool isBuying)
    {
        if (refreshBar != null)
            refreshBar.SceneObject.SetActive(!isBuying);
        if (buyAllBar != null)
            buyAllBar.SceneObject.SetActive(isBuying);
    }

    /// <summary>One that was ticked and bought by itself leaves the sum.</summary>
    private void OnBought(ShopProductDB? product)
    {
        var wasTicked = product != null && Ticked.Exists(known => known.ShopId == product.ShopExcelId);
        RefreshListItem(product);
        if (wasTicked)
            OnSelectBoxStateChanged();
    }
}
