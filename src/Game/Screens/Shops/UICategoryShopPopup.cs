/*
 * Shows one shop's products in a popup above another screen. The opener gives the category through
 * SetData before loading; Co_Loading then checks the shop's open condition and asks the server for
 * the list. OnOpened either closes the popup and gives the lock's reason, or fills in the title,
 * the amount owned and the products. Later a new day or the content's refresh event asks again,
 * and TakeAnswer redraws at once.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>One shop over the screen whose coins it takes, so that the player needn't leave it.</summary>
public class UICategoryShopPopup : UIBase
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind(Optional = true)] public Label? title;
    [Bind(Optional = true)] public Sprite? parcelIcon;
    [Bind(Optional = true)] public Label? parcelName;
    [Bind(Optional = true)] public Label? currentParcelAmount;
    [Bind] public UIShopContent shopContent = null!;

    private ShopInfoDB? shopInfo;
    /// <summary>
    /// Written by Co_Loading and read again by OnOpened, so both act on one check. Null counts as
    /// unlocked.
    /// </summary>
    private (OpenCondition Condition, OpenConditionLockReason Reason)? openConditionState;
    private Action? closeCallback;

    protected ShopCategoryType? shopCategoryType { get; set; }

    private static OpenConditionListObject Conditions => ZorvAccount.Instance.OpenCondition;

    private bool IsLocked => openConditionState is { Condition: OpenCondition.Lock };

    public void SetData(ShopCategoryType category, Action? closeCallback) =>
        (shopCategoryType, this.closeCallback) = (category, closeCallback);

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Set(() => UIManager.Instance.Close(this));
        shopContent.NextRefreshDateArrived += AskAgain;
        this.Hear<ShopBuyMerchandiseResponseMessage>(_ => SetCurrentParcelAmount());
    }

    /// <summary>Products can be bought so many times a day, a week or a month.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        // The category is read when the day changes, not when the routine starts, so one that is
        // set after enabling still counts.
        StartRoutine(DayWatch.CoTell(() =>
        {
            if (shopCategoryType is ShopCategoryType category)
                AskAgain(category);
        }));
    }

    private void AskAgain(ShopCategoryType category) =>
        ShopPurchase.AskList([category], answer => TakeAnswer(answer, isShown: true));

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        openConditionState = Conditions.Check(OpenConditionContent.Shop);
        if (IsLocked || shopCategoryType is not ShopCategoryType category)
            yield break;
        // What another shop offered, or this one yesterday, isn't shown again.
        shopInfo = null;
        // Loading waits here for the answer. If it is null, shopInfo stays null and ShowProducts
        // hides the content.
        var list = new Answer<ShopListResponse?>(done => ShopPurchase.AskList([category], done));
        yield return list;
        // Only stored, since OnOpened draws it afterwards.
        TakeAnswer(list.Value, isShown: false);
    }

    private void TakeAnswer(ShopListResponse? answer, bool isShown)
    {
        // Only one category was asked for, so the first entry is the shop. A null answer or an
        // empty list leaves the products that are already shown.
        if (answer?.ShopInfos is not [var first, ..])
            return;
        shopInfo = first;
        if (isShown)
            ShowProducts();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (IsLocked)
        {
            UIManager.Instance.Close(this);
            // IsLocked is true only when the state has a value, so the reason can be read without
            // a check.
            Conditions.ShowOpenConditionLockPopup(OpenConditionContent.Shop, openConditionState!.Value.Reason);
            return;
        }
        if (title != null && shopCategoryType is ShopCategoryType category)
            title.Text = ScreenLooks.Localize($"UI_Popup_Shop_Title_{category}");
        SetCurrentParcelAmount();
        ShowProducts();
    }

    private void ShowProducts()
    {
        // Hidden without a state, so that products of an earlier shop don't stay in view.
        shopContent.SceneObject.SetActive(shopInfo != null);
        if (shopInfo == null)
            return;
        shopContent.SetData(shopInfo);
        shopContent.RefreshList();
    }

    private void SetCurrentParcelAmount()
    {
        // The three widgets go together: if one is missing, none is filled.
        if (shopCategoryType is not ShopCategoryType category || parcelIcon == null || parcelName == null || currentParcelAmount == null)
            return;
        var parcel = ShopParcel.CostOf(category);
        ShopParcel.ShowIcon(parcelIcon, parcel);
        parcelName.Text = parcel == null ? "" : DataManager.Need<LocalizeEtcData>().GetName(parcel);
        currentParcelAmount.Text = parcel == null ? ""
            : ZorvAccount.Instance.GetCurrentAssetCount(parcel).ToString("N0", CultureInfo.InvariantCulture);
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // UICategoryShopButton passes SetShopInfos here, so its amount is right again after
        // purchases in the popup.
        closeCallback?.Invoke();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        closeCallback = null;
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        shopCategoryType ??= ShopCategoryType.Chaser;
        shopInfo = SampleShops.Make(shopCategoryType.Value);
    }
}

/// <summary>Gold for gems. The bar at the top leads here.</summary>
public sealed class UIShop_Popup_Gold : UICategoryShopPopup
{
    protected override void OnCreate()
    {
        base.OnCreate();
        // Late enough after the base call, because the handlers registered there read the category
        // only when they run.
        shopCategoryType = ShopCategoryType.Gold;
    }
}
