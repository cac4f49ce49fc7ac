using System.Globalization;

namespace Zorv.Screens;

/// <summary>What the points of a banner's draws buy: a student of one's own choice.</summary>
public class UIPopupGacha_RecruitShop : UIBase
{
    private const string SlotTemplate = "ui/uiassetobject/uipickgachaslot";

    [Bind] public Label RecruitCoinNameLabel = null!, DescriptionLabel = null!, RecruitCoinLabel = null!;
    [Bind(Optional = true)] public Grid? grid;
    [Bind(Optional = true)] public SceneObject? inbox;

    protected ShopRecruitExcel shopRecruitExcel;
    private int filling;

    /// <summary>Set by the slot that asks.</summary>
    public bool IsGetNewCharacter { get; set; }

    private static UIGacha? Recruitment => UIManager.Instance.Get<UIGacha>();

    protected ShopExcelData? Exchange => DataManager.Need<ShopData>().FindShopExcelData(shopRecruitExcel.RecruitSellectionShopId);

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<ShopBuyGachaResponseMessage>(message => HandlePickUpGainCharacter(message));
    }

    public virtual void Initialized(ShopRecruitExcel banner)
    {
        SetLabels(banner);
        if (grid == null || Exchange is not ShopExcelData exchange)
            return;
        Utility.DestroyAllChild(grid.Transform);
        var mine = ++filling;
        ResourceService.LoadAsync<Template>(SlotTemplate, template =>
        {
            if (this == null || mine != filling || template == null)
                return;
            foreach (var goods in exchange.GoodsId)
                template.Create(grid.Transform)
                    .GetComponent<UIPickGachaSlot>()?.SetData(banner.Id, goods, GachaPayment.CountOf(banner.RecruitCoinId));
            Utility.SetActive(inbox, exchange.GoodsId.Length > 2);
            grid.Reposition();
        });
    }

    protected void SetLabels(ShopRecruitExcel banner)
    {
        shopRecruitExcel = banner;
        var texts = DataManager.Need<LocalizeEtcData>();
        RecruitCoinLabel.Text = GachaPayment.CountOf(banner.RecruitCoinId).ToString("N0", CultureInfo.InvariantCulture);
        RecruitCoinNameLabel.Text = texts.GetName(Exchange?.LocalizeEtcId ?? 0);
        DescriptionLabel.Text = texts.GetDescription(Exchange?.LocalizeEtcId ?? 0);
    }

    /// <summary>The student is shown by herself; what a duplicate brought is told on the way back.</summary>
    public bool HandlePickUpGainCharacter(ShopBuyGachaResponseMessage message)
    {
        if (message.ParcelResultDB is not { DisplaySequence: [var student, ..] } result)
            return false;
        var gained = result.CharacterNewUniqueIds is { Count: > 0 } arrived
            ? arrived.ConvertAll(static id => new ParcelInfo(ParcelType.Character, id, 1)) : DuplicateRewards(result);
        List<RewardConfirmData> shown = [new(ParcelType.Character, student.Key.Id, IsGetNewCharacter)];
        UIManager.Instance.OpenAsync<UIRewardConfirm>(null, screen =>
        {
            screen.RewardInit(shown, null);
            if (Recruitment is UIGacha recruitment)
                recruitment.RewardParcelInfos = gained;
            UIManager.Instance.Close(this);
        }, refused: UIRewardConfirm.ShowMissionToasts);
        return true;
    }

    private List<ParcelInfo> DuplicateRewards(ParcelResultDB result)
    {
        var gained = new List<ParcelInfo>();
        foreach (var id in result.SecretStoneCharacterIdAndCounts?.Keys.AsEnumerable() ?? [])
        {
            if (!DataManager.Need<CharacterData>().TryGetCharacterDuplicatedRewardData(id, out var duplicate))
                continue;
            gained.AddRange(duplicate!.DuplicateRewards);
            if (BonusOf(id) is PickupDuplicateBounsExcelData bonus)
                gained.Add(bonus.RewardParcelInfo);
        }
        return gained;
    }

    private PickupDuplicateBounsExcelData? BonusOf(long characterId) => Exchange is not ShopExcelData exchange ? null
        : DataManager.Need<ShopData>()
        .GetPickupDuplicateBounsExcelDataList(exchange.UniqueId)?.Find(bonus => bonus.CategoryType == exchange.CategoryType
            && bonus.PickupCharacterId == characterId);

    public override void OnBack()
    {
        if (Recruitment is UIGacha recruitment)
            recruitment.IsOpenRecruitShop = false;
        base.OnBack();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        Initialized(DataManager.Need<ShopData>().FindShopRecruitExcel(3));
    }
}

/// <summary>The same with a single student.</summary>
public sealed class UIPopupGacha_RecruitShop_One : UIPopupGacha_RecruitShop
{
    [Bind] public UIPickGachaSlot Slot = null!;

    public override void Initialized(ShopRecruitExcel banner)
    {
        SetLabels(banner);
        if (Exchange is { GoodsId: [var goods, ..] })
            Slot.SetData(banner.Id, goods, GachaPayment.CountOf(banner.RecruitCoinId));
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        Initialized(DataManager.Need<ShopData>().FindShopRecruitExcel(2));
    }
}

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
        uniqueId = rewards?.Find(static parcel => parcel.Key.Type == ParcelType.Character)?.Key.Id ?? 0;
        if (price is not { ParcelInfos: [var first, ..] } || !DataManager.Need<CharacterData>().TryGetCharacterData(uniqueId, out var row))
        {
            SceneObject.SetActive(false);
            return;
        }
        cost = new ParcelCost(first);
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
        Utility.SetActive(GainBtn, curRecruitCoin >= first.Amount);
        Utility.SetActive(DisableGainBtn, curRecruitCoin < first.Amount);
    }

    private void SetHasCharacterInfo(CharacterExcel row)
    {
        var shop = DataManager.Need<ShopData>();
        var bonus = shop.FindShopExcelData(shop.FindShopRecruitExcel(shopId).RecruitSellectionShopId) is not ShopExcelData exchange ? null
            : shop.GetPickupDuplicateBounsExcelDataList(exchange.UniqueId)?.Find(other => other.CategoryType == exchange.CategoryType
                && other.PickupCharacterId == uniqueId);
        if (DataManager.Need<ItemData>().TryGetData(row.CharacterPieceItemId, out var piece))
            UIService.SetItemParcelTexture(FragmentIcon, piece.Icon);
        RewardFragmentAmount.Text = Times(row.CharacterPieceItemAmount + (bonus?.RewardParcelInfo.Amount ?? 0));
        HasFragmentAmount.Text = Times(GachaPayment.CountOf(row.CharacterPieceItemId));
        RewardDoviruAmount.Text = Times(row.SecretStoneItemAmount);
        HasDoviruAmount.Text = Times(GachaPayment.CountOf(row.SecretStoneItemId));
        FragmentName.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Item, uniqueId);

        static string Times(long count) => string.Create(CultureInfo.InvariantCulture, $"x{count}");
    }

    public void OnClickGain() =>
        UIManager.Instance.OpenMessagePopup(IsOwned ? "UI_RecruitShop_Popup_Duplicated_Notice" : "UI_RecruitShop_Popup_Notice", [],
            ExchangeCoin, static () => { });

    private void ExchangeCoin()
    {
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
        if (UIManager.Instance.Get<UIGacha>() is UIGacha recruitment)
            recruitment.IsOpenRecruitShop = true;
        var shop = DataManager.Need<ShopData>();
        var students = (shop.FindShopExcelData(shop.FindShopRecruitExcel(shopId).RecruitSellectionShopId)?.GoodsId ?? [])
            .Select(goods => shop.FindGoodsCostAndReward(goods).Rewards?.Find(static parcel =>
                parcel.Key.Type == ParcelType.Character)?.Key.Id ?? 0).Where(static id => id != 0).ToList();
        if (GetComponentInParent<UIPopupGacha_RecruitShop>() is UIPopupGacha_RecruitShop popup)
            UIManager.Instance.Close(popup);
        UICharacterDetail.Open(uniqueId, students, null, true);
    }
}
