/*
 * Opens other screens from a set of buttons and keeps the red dots on them current. Options and
 * account settings open while the menu stays; the two inventories and the friends go through
 * `Visit`, which closes the menu once the screen is there and remembers its name in `visited`.
 * When a `UICloseMessage` reports the end of that screen, `HandleItemClosed` opens the menu again
 * if the lobby is open.
 */
namespace Zorv.Ui;

/// <summary>The menu of the top bar. After the bags and the friends it comes back over the lobby.</summary>
public sealed class UIPopup_MenuCollection : UIBase
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public ZorvButton gameSettingsButton = null!;
    [Bind] public ZorvButton equipmentInventoryButton = null!;
    [Bind] public ZorvButton itemInventoryButton = null!;
    [Bind] public ZorvButton accountSettingsButton = null!;
    [Bind] public ZorvButton friendButton = null!;
    [Bind] public Sprite accountSettingsReddotSprite = null!;
    [Bind(Optional = true)] public Sprite? itemInventoryReddot;
    [Bind(Optional = true)] public Sprite? friendReddot;

    private List<OpenConditionButtonController> openConditionButtons = [];

    /// <summary>The screen for which the menu made room. It hears of its end while it is hidden itself.</summary>
    private string visited = "";

    protected override void OnCreate()
    {
        base.OnCreate();
        gameSettingsButton.onClick.Add(static () => UIManager.Instance.OpenAsync(nameof(UIPopup_Option)));
        accountSettingsButton.onClick.Add(static () => UIManager.Instance.OpenAsync(nameof(UIPopup_AccountSettings)));
        equipmentInventoryButton.onClick.Add(() => Visit(nameof(UIEquipmentInventory)));
        itemInventoryButton.onClick.Add(() => Visit(nameof(UINonEquipmentInventory)));
        friendButton.onClick.Add(() => Visit(nameof(UIFriendsLobby)));
        openConditionButtons = GetComponentsInChildren<OpenConditionButtonController>();
        this.Hear<AccountLinkRewardStateChangeMessege>(_ => RefreshReddot());
        // The menu is closed while a visited screen is open, so without `evenHidden` it would miss
        // the message that brings it back.
        this.Hear<UICloseMessage>(HandleItemClosed, evenHidden: true);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        foreach (var button in openConditionButtons)
            button.Check(true);
        RefreshReddot();
    }

    private void RefreshReddot()
    {
        // The dot needs a platform service that misses a link and a reward date that isn't set
        // yet. Without a current service the pattern fails and the dot stays off.
        accountSettingsReddotSprite.SceneObject.SetActive(
            PlatformServiceManager.Instance.CurrentPlatformService is { MissesLink: true }
                && ZorvAccount.Instance.AccountInfo.LinkRewardDate == null);
        Show(itemInventoryReddot, RedDotService.AnyItemConsumable(), false);
        Show(friendReddot, RedDotService.ShowFriendReqReceivedDot(), true);

        static void Show(Sprite? dot, bool isShown, bool isRed)
        {
            // The item and friend dots are optional bindings, so a layout may lack either of them.
            if (dot == null)
                return;
            dot.SceneObject.SetActive(isShown);
            dot.SpriteName = RedDotService.GetRedDotSpriteName(isRed);
        }
    }

    private void Visit(string screen) => UIManager.Instance.OpenAsync(screen, null, _ =>
    {
        // Runs when the screen is opened, not when the button is pressed. The name is stored
        // before the menu closes, and closing the menu itself can't match it.
        visited = screen;
        UIManager.Instance.Close(this);
    });

    private void HandleItemClosed(UICloseMessage message)
    {
        // Close messages arrive for other screens, too; only the one named in `visited` counts.
        if (visited == "" || message.UIBase is not UIBase closed || closed.Name != visited)
            return;
        // Cleared even when the lobby isn't open, so that a later close of the same screen, opened
        // from elsewhere, doesn't bring up the menu.
        visited = "";
        if (UIManager.Instance.IsOpened<UILobby>())
            UIManager.Instance.OpenAsync<UIPopup_MenuCollection>();
    }

    public override void Sample() => SampleAccount.Fill();
}
