/*
 * Confirms the exchange of one ticket for the chosen character. SetData stores both ids and shows
 * either the character's card or, if she is owned already, the pieces that come instead.
 * Confirming looks for a held stack of the ticket and sends the request; the popup stays until the
 * response closes it and the list behind it. The ticket count shown and the stack sent both come
 * from Tickets, which reads the inventory afresh each time.
 */
namespace Zorv.Screens;

/// <summary>Asks once more before a ticket is given for a student, and tells what she brings if she is here already.</summary>
public sealed class UIPopup_GachaChar_Select : UIBase
{
    private const int TICKET_CONSUME_COUNT = 1;

    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public UINonEquipmentCard nonEquipmentCard = null!;
    [Bind] public Label selectDescriptionLabel = null!, ticketAmountLabel = null!, ticketCostLabel = null!, pieceLabel = null!;
    [Bind] public Picture ticketIcon = null!;
    [Bind] public ZorvButton cancelButton = null!, confirmButton = null!;

    private long ticketId, selectedCharacterId;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelButton.onClick.Add(OnBack);
        confirmButton.onClick.Add(OnClickConfirmButton);
        this.Hear<ItemSelectTicketResponseMessage>(_ =>
        {
            UIManager.Instance.Close(this);
            // The list may have been closed meanwhile, so it is closed only if it is still open.
            if (UIManager.Instance.IsOpened<UIPopup_GachaCharList>())
                UIManager.Instance.Close(UIManager.Instance.Get<UIPopup_GachaCharList>()!);
        });
    }

    public void SetData(long ticketId, long selectedCharacterId, List<PickupDuplicateBounsExcelData>? pickupList)
    {
        this.ticketId = ticketId;
        this.selectedCharacterId = selectedCharacterId;
        var isKnown = DataManager.Need<CharacterData>().TryGetCharacterData(selectedCharacterId, out var student);
        var isHere = ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(selectedCharacterId);
        // At most one card is visible: hers if she is new, the pieces if she is owned, and neither
        // if the id has no data row.
        Utility.SetActive(characterCard, isKnown && !isHere);
        Utility.SetActive(nonEquipmentCard, isKnown && isHere);
        selectDescriptionLabel.Text = isKnown
            ? ScreenLooks.Localize("UI_SelectRecruit_Popup_Confirm_Desc", DataManager.Need<LocalizeEtcData>()
                .GetName(ParcelType.Character, selectedCharacterId)) : "";
        // For an owned character the usual pieces and the bonus are summed: 30 and 70 show 100.
        // The row is read only when isKnown is true.
        if (isKnown && isHere)
            nonEquipmentCard.SetUI(ParcelType.Item, student.CharacterPieceItemId, student.CharacterPieceItemAmount + BonusOf(pickupList),
                RewardTag.Default, false);
        else if (isKnown)
            characterCard.SetUI(ParcelType.Character, selectedCharacterId, -1, false, RewardTag.Default);
        // They call her, too, or bring her next star: both are a reason to choose another one.
        pieceLabel.Text = isKnown ? ScreenLooks.Localize("UI_Select_Pieces",
            ZorvAccount.Instance.ItemInventory.GetCountSum(student.CharacterPieceItemId)) : "";
        if (DataManager.Need<ItemData>().TryGetData(ticketId, out var ticket))
            UIService.SetItemParcelTexture(ticketIcon, ticket.Icon);
        ticketAmountLabel.Text = ScreenLooks.Localize("UI_SelectRecruit_Item_Amount", Tickets.Sum(static item => item.StackCount));
        ticketCostLabel.Text = $"{TICKET_CONSUME_COUNT}";
    }

    /// <summary>
    /// Reads selectedCharacterId, so SetData has to store it before calling this. A null list or
    /// one without a match gives 0.
    /// </summary>
    private long BonusOf(List<PickupDuplicateBounsExcelData>? pickupList) =>
        pickupList?.Find(bonus => bonus.PickupCharacterId == selectedCharacterId)?.RewardParcelInfo.Amount ?? 0;

    /// <summary>
    /// The same ticket may lie in several stacks; empty ones are left out, so the first entry can
    /// always pay.
    /// </summary>
    private IEnumerable<ItemObject> Tickets =>
        ZorvAccount.Instance.ItemInventory.All.Where(item => item.UniqueId == ticketId && item.StackCount > 0);

    private void OnClickConfirmButton()
    {
        // With no stack left nothing is sent and the popup stays as it is.
        if (Tickets.FirstOrDefault() is not ItemObject ticket)
            return;
        NetworkTaskManager.Send(new ItemSelectTicketNetworkTask
        {
            ticketItem = ticket,
            ConsumeCount = TICKET_CONSUME_COUNT,
            SelectItemUniqueId = selectedCharacterId,
        });
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(UIPopup_GachaCharList.SampleTicket, DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().First(),
            null);
    }
}
