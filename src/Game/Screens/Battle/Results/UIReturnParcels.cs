/*
 * Lists returned parcels by name and as icons; SetData only stores them, so it must be called
 * before OnOpened, which builds both from the stored list.
 */
namespace Zorv.Screens;

/// <summary>What came back to the player after a lost battle.</summary>
public sealed class UIReturnParcels : UIBase
{
    [Bind] public UISmallParcelList parcels = null!;
    [Bind] public Label guide = null!;

    private List<ParcelInfo> returned = [];

    /// <summary>
    /// Null becomes an empty list, so OnOpened can go through it without a check.
    /// </summary>
    public void SetData(List<ParcelInfo>? rewards) => returned = rewards ?? [];

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var names = DataManager.Need<LocalizeEtcData>();
        guide.Text = ScreenLooks.Localize("UI_Battle_ReturnedGuide",
            string.Join(", ", returned.Select(parcel => names.GetName(parcel.Key.Type, parcel.Key.Id))));
        // Items of an earlier opening are removed before the new ones are set and centred.
        parcels.ClearItems();
        parcels.SetList(returned);
        parcels.StandInTheMiddle();
    }

    public override void OnAndroidBackButton()
    {
        if (IsAnimationEnd)
            (androidBackButtonAction ?? OnBack)();
    }

    public override void Sample()
    {
        SetData([new(CurrencyTypes.ActionPoint, 9), new(CurrencyTypes.ChaserTotalTicket, 1)]);
    }
}
