/*
 * Lists items under a description and reports once when it closes. `Initialize` turns the items
 * into parcels and keeps them; `OnOpened` fills the list from them, so it has to run first.
 */
namespace Zorv.Ui;

/// <summary>Items about which there is something to say.</summary>
public sealed class UIPopup_NonEquipmentItem : UIBase
{
    [Bind] public UISmallParcelList items = null!;
    [Bind] public Label descriptionLabel = null!;

    private List<ParcelInfo> parcels = [];
    private Action? onClosedAction;

    public void Initialize(IList<ItemObject> items, Action? onClosedAction, string description)
    {
        // Takes the counts as they are now; a stack that changes afterwards still shows its old
        // amount.
        parcels = [.. items.Select(static item => new ParcelInfo(ParcelType.Item, item.UniqueId, item.StackCount))];
        this.onClosedAction = onClosedAction;
        descriptionLabel.Text = description;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        items.ClearItems();
        items.SetList(parcels);
        items.StandInTheMiddle();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        var action = onClosedAction;
        // Cleared before the call, so a second close doesn't repeat it and a callback that calls
        // `Initialize` again keeps its new action.
        onClosedAction = null;
        action?.Invoke();
    }

    public override void Sample() =>
        Initialize([.. SampleAccount.Fill().ItemInventory.All.Take(4)], null, ScreenLooks.Localize("UIPopup_ItemExpiration_Notice"));
}
