/*
 * Lets the player choose whether searches find her card. Co_Loading fetches the card if it isn't
 * in yet, OnOpened takes it into myIdCardClone, and the toggles change only that object until
 * confirm sends it.
 */
namespace Zorv.Screens;

/// <summary>Whether others find the player's card when they search.</summary>
public sealed class UIPopup_SearchExposure : UIBase
{
    [Bind] public ZorvToggle toggleAllow = null!, toggleDisallow = null!;
    [Bind] public ZorvButton confirmButton = null!;

    private FriendIdCardDB? myIdCardClone;
    private bool isFilling;

    private static FriendInfoObject Friends => ZorvAccount.Instance.FriendInfoObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        toggleAllow.OnChanged += (_, _) => Choose(true);
        toggleDisallow.OnChanged += (_, _) => Choose(false);
        confirmButton.onClick.Add(OnClickConfirm);
    }

    public override System.Collections.IEnumerator Co_Loading()
    {
        // Runs before the popup is filled, but the request can fail, so OnOpened asks
        // NeedToSyncMyCard once more.
        if (Friends.NeedToSyncMyCard)
            yield return NetworkTaskManager.CoAsk<FriendGetIdCardNetworkTask>();
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // A card that wasn't read must not be sent.
        myIdCardClone = Friends.NeedToSyncMyCard ? null : Friends.MyIdCardClone;
        Show();
    }

    private void Show()
    {
        // Setting a toggle can raise OnChanged, which would lead back into Choose and Show; the
        // flag stops that. Without a card both comparisons are false, and both toggles are off.
        isFilling = true;
        toggleAllow.Value = myIdCardClone?.SearchPermission == true;
        toggleDisallow.Value = myIdCardClone?.SearchPermission == false;
        isFilling = false;
    }

    private void Choose(bool isAllowed)
    {
        if (isFilling)
            return;
        if (myIdCardClone != null)
            myIdCardClone.SearchPermission = isAllowed;
        // Drawn again from the card, so one toggle is on and the other off. Pressing the one
        // already on just turns it on again.
        Show();
    }

    private void OnClickConfirm()
    {
        // Sent only if the choice differs from the stored setting; without a card the popup just
        // closes.
        if (myIdCardClone is FriendIdCardDB card && card.SearchPermission != Friends.IsSearchAllowed)
            NetworkTaskManager.Send(new FriendSetIdCardNetworkTask { CardDB = card });
        UIManager.Instance.Close(this);
    }

    public override void SampleOpened()
    {
        myIdCardClone = new() { SearchPermission = true };
        Show();
    }
}
