/*
 * Shows the borrowed students of a team with the sum of their rental fees and asks whether to go
 * on. Initialize fills the cards, adds up the fees and opens the popup. OK closes it first, then
 * either reports the missing gold or runs the callback from Initialize. The sum is only shown and
 * compared here; nothing is deducted.
 */
namespace Zorv.Screens;

/// <summary>The borrowed students, and what they cost, before the battle begins.</summary>
public sealed class UIFormation_AssistNoticePopup : Behaviour
{
    [Bind] public UICharacterCard[] characterCards = [];
    [Bind] public ZorvButton okButton = null!, cancelButton = null!;
    [Bind] public Label assistRentalFeeAmount = null!;

    private Action? onConfirm;
    private long costGold;

    protected override void OnCreate()
    {
        cancelButton.onClick.Add(OnClickBack);
        okButton.onClick.Add(OnClickOk);
    }

    public void Initialize(IReadOnlyList<CharacterObject> assistCharacters, Action? onConfirm)
    {
        this.onConfirm = onConfirm;
        // The sum is a field that outlives one showing, so it has to restart before the loop adds
        // to it.
        costGold = 0;
        for (var i = 0; i < characterCards.Length; i++)
        {
            characterCards[i].SceneObject.SetActive(i < assistCharacters.Count);
            if (i >= assistCharacters.Count)
                continue;
            characterCards[i].SetData(assistCharacters[i], false, RewardTag.Default);
            // A student whose slot the clan data doesn't know still gets her card but adds nothing
            // to the fee.
            if (assistCharacters[i].AssistDB is AssistCharacterDB lent
                && DataManager.Get<ClanData>()?.TryGetAssistDataByEchelonTypeAndSlotNumber(lent.EchelonType, lent.SlotNumber,
                    out var slot) == true)
                costGold += slot!.AssistRentalFeeAmount;
        }
        assistRentalFeeAmount.Text = $"{costGold:N0}";
        SceneObject.SetActive(true);
    }

    public void OnClickBack() => SceneObject.SetActive(false);

    private void OnClickOk()
    {
        OnClickBack();
        // Gold that exactly equals the fee is enough.
        if (ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold) < costGold)
            MissingCost.Tell("UI_MESSAGE_NOT_ENOUGH_CURRENCY", new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.Gold, costGold));
        else
            onConfirm?.Invoke();
    }
}
