/*
 * Shows what a banner's recruit points can be exchanged for and presents the result of a purchase.
 * Initialized stores the banner through SetLabels and fills the grid with one slot for each of the
 * goods, once the template has loaded. The slot sets IsGetNewCharacter and sends the request; the
 * response then arrives in HandlePickUpGainCharacter, which opens the reward screen, leaves the
 * gains with UIGacha and closes this popup. The derived class replaces the grid by one fixed slot
 * and shares the rest.
 */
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
    /// <summary>
    /// Number of the latest filling; a load that ends late compares its own number with it.
    /// </summary>
    private int filling;

    /// <summary>Set by the slot that asks.</summary>
    public bool IsGetNewCharacter { get; set; }

    private static UIGacha? Recruitment => UIManager.Instance.Get<UIGacha>();

    /// <summary>
    /// Looked up from shopRecruitExcel at each read, so it is meaningful only after SetLabels has
    /// stored the banner.
    /// </summary>
    protected ShopExcelData? Exchange => DataManager.Need<ShopData>().FindShopExcelData(shopRecruitExcel.RecruitSellectionShopId);

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<ShopBuyGachaResponseMessage>(message => HandlePickUpGainCharacter(message));
    }

    public virtual void Initialized(ShopRecruitExcel banner)
    {
        // Comes first because Exchange, tested next, reads the banner stored here.
        SetLabels(banner);
        if (grid == null || Exchange is not ShopExcelData exchange)
            return;
        Utility.DestroyAllChild(grid.Transform);
        var mine = ++filling;
        ResourceService.LoadAsync<Template>(SlotTemplate, template =>
        {
            // The popup may be gone, or filled again, before the template arrives. If a second
            // filling starts during the first load, the first callback holds 1 while filling is 2,
            // and it leaves without adding its slots to the newer ones.
            if (this == null || mine != filling || template == null)
                return;
            foreach (var goods in exchange.GoodsId)
                template.Create(grid.Transform)
                    .GetComponent<UIPickGachaSlot>()?.SetData(banner.Id, goods, GachaPayment.CountOf(banner.RecruitCoinId));
            // Shown from three goods on; with one or two it stays hidden.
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
        // Without at least one displayed parcel there is nothing to show: the popup stays open and
        // the caller gets false.
        if (message.ParcelResultDB is not { DisplaySequence: [var student, ..] } result)
            return false;
        // New characters are listed as one parcel each. Only when there are none are the gains
        // worked out from the duplicates.
        var gained = result.CharacterNewUniqueIds is { Count: > 0 } arrived
            ? arrived.ConvertAll(static id => new ParcelInfo(ParcelType.Character, id, 1)) : DuplicateRewards(result);
        List<RewardConfirmData> shown = [new(ParcelType.Character, student.Key.Id, IsGetNewCharacter)];
        UIManager.Instance.OpenAsync<UIRewardConfirm>(null, screen =>
        {
            screen.RewardInit(shown, null);
            // Handed over before this popup closes, so that the recruitment screen holds the gains
            // when the player returns to it.
            if (Recruitment is UIGacha recruitment)
                recruitment.RewardParcelInfos = gained;
            UIManager.Instance.Close(this);
        }, refused: UIRewardConfirm.ShowMissionToasts);
        return true;
    }

    /// <summary>
    /// Turns each duplicated character into her fixed duplicate rewards plus the exchange's bonus,
    /// if one matches. An id without reward data is skipped together with its bonus, and a missing
    /// dictionary gives an empty list.
    /// </summary>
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

    /// <summary>
    /// A bonus has to match the exchange's category as well as the character; the first match
    /// counts, and null means no extra.
    /// </summary>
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

    /// <summary>
    /// Doesn't call the base method, which would fill a grid; it takes the first of the goods for
    /// the bound slot, and SetLabels still has to come before Exchange is read.
    /// </summary>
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
