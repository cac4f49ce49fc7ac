/*
 * Shows one character offered by a recruit shop and starts her purchase. SetData has to run before
 * any click, since the handlers read the ids and the price it stores. It compares the coins with
 * the price and leaves just one of two buttons visible: one leads through a confirmation popup to
 * ExchangeCoin, which sends the request, the other tells that the resource is not enough. Whether
 * the character is owned is looked up in the inventory at each use and not kept, so texts and
 * flags follow the inventory at that moment.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>One of the students: herself, or what a second copy of her gives.</summary>
public sealed class UIPickGachaSlot : Behaviour
{
    [Bind] public ZorvButton Card = null!, GainBtn = null!, DisableGainBtn = null!;
    [Bind] public SceneObject[] Stars = [];
    [Bind] public Label NameText = null!;
    [Bind] public Label[] RquierRecruitCoinLabel = [];
    [Bind] public SceneObject HasCharacterInfo = null!, NoHasCharacterInfo = null!;
    [Bind] public UICharacterCard CharacterCard = null!;
    [Bind] public Picture FragmentIcon = null!;
    [Bind]
    public Label RewardFragmentAmount = null!, HasFragmentAmount = null!, RewardDoviruAmount = null!, HasDoviruAmount = null!,
        FragmentName = null!;

    private long uniqueId, merchandiseId, shopId;
    private ParcelCost? cost;

    private bool IsOwned => ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(uniqueId);

    protected override void OnCreate()
    {
        // The whole upper half is touched.
        CharacterCard.GetCollider().Enabled = false;
        Card.onClick.Add(OnClickCard);
        GainBtn.onClick.Add(OnClickGain);
        DisableGainBtn.onClick.Add(OnClickDisableGain);
    }

    public void SetData(long shopRecruitId, long goodsId, long curRecruitCoin)
    {
        merchandiseId = goodsId;
        shopId = shopRecruitId;
        var shop = DataManager.Need<ShopData>();
        var (price, rewards) = shop.FindGoodsCostAndReward(goodsId);
        // Takes the first character among the rewards; with no rewards, or none of that type, the
        // id becomes 0.
        uniqueId = rewards?.Find(static parcel => parcel.Key.Type == ParcelType.Character)?.Key.Id ?? 0;
        // Needs at least one price parcel and a known character row, since everything below reads
        // both; otherwise the slot hides itself and stops here.
        if (price is not { ParcelInfos: [var first, ..] } || !DataManager.Need<CharacterData>().TryGetCharacterData(uniqueId, out var row))
        {
            SceneObject.SetActive(false);
            return;
        }
        cost = new ParcelCost(first);
        // Lights as many stars as the default grade: for grade 3 the indexes 0 to 2 are on and the
        // rest off.
        for (var i = 0; i < Stars.Length; i++)
            Stars[i].SetActive(i < row.DefaultStarGrade);
        CharacterCard.SetUI(ParcelType.Character, uniqueId, row.DefaultStarGrade, false, RewardTag.Default);
        NameText.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, uniqueId);
        HasCharacterInfo.SetActive(IsOwned);
        NoHasCharacterInfo.SetActive(!IsOwned);
        if (IsOwned)
            SetHasCharacterInfo(row);
        foreach (var label in RquierRecruitCoinLabel)
            label.Text = first.Amount.ToString("N0", CultureInfo.InvariantCulture);
        // The two conditions are exact opposites, so one button is always shown: at a price of
        // 200, 200 coins bring up the first and 199 the second.
        Utility.SetActive(GainBtn, curRecruitCoin >= first.Amount);
        Utility.SetActive(DisableGainBtn, curRecruitCoin < first.Amount);
    }

    private void SetHasCharacterInfo(CharacterExcel row)
    {
        var shop = DataManager.Need<ShopData>();
        // Goes from the recruit shop to its exchange entry, then to a bonus that matches both the
        // entry's category and this character. If a step finds nothing, bonus is null and adds 0
        // below.
        var bonus = shop.FindShopExcelData(shop.FindShopRecruitExcel(shopId).RecruitSellectionShopId) is not ShopExcelData exchange ? null
            : shop.GetPickupDuplicateBounsExcelDataList(exchange.UniqueId)?.Find(other => other.CategoryType == exchange.CategoryType
                && other.PickupCharacterId == uniqueId);
        if (DataManager.Need<ItemData>().TryGetData(row.CharacterPieceItemId, out var piece))
            UIService.SetItemParcelTexture(FragmentIcon, piece.Icon);
        // Adds the bonus to the usual pieces, so 30 usual and 70 extra read "x100", and without a
        // bonus "x30".
        RewardFragmentAmount.Text = Times(row.CharacterPieceItemAmount + (bonus?.RewardParcelInfo.Amount ?? 0));
        HasFragmentAmount.Text = Times(GachaPayment.CountOf(row.CharacterPieceItemId));
        RewardDoviruAmount.Text = Times(row.SecretStoneItemAmount);
        HasDoviruAmount.Text = Times(GachaPayment.CountOf(row.SecretStoneItemId));
        FragmentName.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Item, uniqueId);

        static string Times(long count) => string.Create(CultureInfo.InvariantCulture, $"x{count}");
    }

    /// <summary>
    /// The click itself sends nothing: ExchangeCoin is handed to the popup as a callback. The text
    /// depends on ownership, so a duplicate is announced beforehand.
    /// </summary>
    public void OnClickGain() =>
        UIManager.Instance.OpenMessagePopup(IsOwned ? "UI_RecruitShop_Popup_Duplicated_Notice" : "UI_RecruitShop_Popup_Notice", [],
            ExchangeCoin, static () => { });

    private void ExchangeCoin()
    {
        // Must be noted before the request goes out. The popup reads the flag when the answer
        // comes, and by then the inventory may already hold the character.
        if (GetComponentInParent<UIPopupGacha_RecruitShop>() is UIPopupGacha_RecruitShop popup)
            popup.IsGetNewCharacter = !IsOwned;
        NetworkTaskManager.Send(new ShopRecruitBuyStudentNetworkTask
        {
            MerchandiseUniqueId = merchandiseId,
            ShopUniqueId = shopId,
            Cost = cost,
        });
    }

    public void OnClickDisableGain()
    {
        var shop = DataManager.Need<ShopData>();
        var name = DataManager.Need<LocalizeEtcData>()
            .GetName(shop.FindShopExcelData(shop.FindShopRecruitExcel(shopId).RecruitSellectionShopId)?.LocalizeEtcId ?? 0);
        UIManager.Instance.OpenMessagePopup("POPUP_MESSAGE_NOT_ENOUGH_RESOURCE", name);
    }

    /// <summary>The student's page leads on to the other students that can be had here, and back to the exchange.</summary>
    public void OnClickCard()
    {
        // Marks the exchange as open while the player looks at the detail page; leaving the
        // exchange through its OnBack clears the mark.
        if (UIManager.Instance.Get<UIGacha>() is UIGacha recruitment)
            recruitment.IsOpenRecruitShop = true;
        var shop = DataManager.Need<ShopData>();
        // Collects one character id for each of the exchange's goods, in their order. Goods
        // without a character yield 0 and are dropped; without an exchange entry the list is
        // empty.
        var students = (shop.FindShopExcelData(shop.FindShopRecruitExcel(shopId).RecruitSellectionShopId)?.GoodsId ?? [])
            .Select(goods => shop.FindGoodsCostAndReward(goods).Rewards?.Find(static parcel =>
                parcel.Key.Type == ParcelType.Character)?.Key.Id ?? 0).Where(static id => id != 0).ToList();
        if (GetComponentInParent<UIPopupGacha_RecruitShop>() is UIPopupGacha_RecruitShop popup)
            UIManager.Instance.Close(popup);
        UICharacterDetail.Open(uniqueId, students, null, true);
    }
}
