/*
 * Turns an unexpected answer into an error code and into what the player sees. HandleWebAPIError
 * reads the packet, sets how the popup treats the UID, and passes the error to React, which picks
 * a reaction by number: log out, return to the lobby, open a special notice, or go on to
 * ReactAsUsual. Only that last path asks the task's custom actions and heeds showErrorPopup; the
 * other reactions do neither. The packet's text travels along because some errors are read a
 * second time as a richer class.
 */
namespace Zorv.Network;

public abstract partial class SessionTask
{
    /// <summary>Decides what an answer means that is not the expected one, and meets the player where that is due.</summary>
    public virtual WebAPIErrorCode HandleWebAPIError(Protocol protocol, string packet, bool showErrorPopup)
    {
        // A packet that is not an error at all has no code to read, so it is reported as
        // InvalidProtocol, whether or not a notice is shown.
        if (protocol != Protocol.Error)
        {
            UIPopup_System.SetEncryptedUID(true);
            if (showErrorPopup)
                NetworkHost.ShowNotice(new Notice($"{protocol}\n{WebAPIErrorCode.InvalidProtocol}"));
            return WebAPIErrorCode.InvalidProtocol;
        }
        // The text may name its class, and three of the errors are classes of their own.
        var error = JsonService.DeserializePlainObject<ErrorPacket>(packet) ?? throw new FormatException("The server's error is empty.");
        var code = error.ErrorCode;
        // Stays None when the data is not loaded or doesn't know the code, so the UID setting is
        // then false.
        var level = WebAPIErrorLevel.None;
        UIPopup_System.SetEncryptedUID(DataManager.Get<LocalizeData>()?.TryGetErrorLevel($"{code}", out level) == true
            && level == WebAPIErrorLevel.Error);
        // Runs after the UID setting, since some reactions change it again.
        React(error, packet, showErrorPopup);
        return code;
    }

    private void React(ErrorPacket error, string packet, bool showErrorPopup)
    {
        // The localisation key is the code's name, except for a full storage, which is told by its
        // reason. The text can be empty, and several cases below depend on that.
        var text = Notice.Localized(error.Reason == ErrorPacket.StorageFull ? ErrorPacket.StorageFull : $"{error.ErrorCode}");
        // Compared as a number, so that whole ranges of codes can share a reaction.
        switch ((int)error.ErrorCode)
        {
            case (>= 1 and <= 7) or (>= 400 and <= 402) or (>= 500 and <= 502) or 800 or (>= 1018 and <= 1020) or 16009 or 28001 or 28002
                or (>= 33000 and <= 33007) or 38000:
                LeaveSession(error.ErrorCode, text);
                break;
            case 12:
                NetworkHost.ShowNotice(new Notice(Notice.Localized("Popup_MailBox_Full"))
                {
                    Ok = NetworkHost.OpenMailBox,
                    CancelLabel = Notice.Localized("BUTTON_CANCEL")
                });
                break;
            case 13:
                ShowInventoryFull(error, packet);
                break;
            // These log the player out only through the notice's button; without a text nothing is
            // shown and nothing happens.
            case 2008 or 2014 or 3001:
                if (text.Length > 0)
                    NetworkHost.ShowNotice(new Notice(text) { Ok = AssetHost.Logout });
                break;
            case 14000 or 28004 or 36003:
                ReturnToLobby(text);
                break;
            // The cafe is expired before the way back to the lobby is offered.
            case (>= 15000 and <= 15006) or (>= 15014 and <= 15017):
                NetworkHost.ExpireCafe();
                ReturnToLobby(text);
                break;
            case 28003:
                ShowMaintenance();
                break;
            // With UIMission on top of the stack the button has no action and the player stays
            // there. With another screen on top, or an empty stack, it leads to the lobby.
            case 28005:
                ReturnToLobby(text, stays: UIManager.IsAlive && UIManager.Instance.UIStack is [.., var top]
                    && UIManager.IsScreen(top, nameof(UIMission)));
                break;
            // Only the expiry is special here; after it, the custom actions and showErrorPopup
            // count as for any unlisted code.
            case >= 40000 and <= 40008:
                NetworkHost.ExpireTimeAttackDungeon();
                ReactAsUsual(error, packet, showErrorPopup);
                break;
            case 41001 or 41009:
                NetworkHost.ShowNotice(new Notice(TextOf(error)) { Ok = NetworkHost.ToLobby });
                break;
            default:
                ReactAsUsual(error, packet, showErrorPopup);
                break;
        }
    }

    /// <summary>
    /// Ends the other sessions and lifts the touch lock and busy state before the notice, so that
    /// neither outlasts the refused call. Without a localised text, a general logout message with
    /// the code takes its place.
    /// </summary>
    private static void LeaveSession(WebAPIErrorCode code, string text)
    {
        GameSessionManager.Instance.ClearAllSessionWithoutCurrent();
        AssetHost.ForceTouchOn();
        NetworkHost.SetBusy(false);
        if (text.Length == 0)
            NetworkHost.ShowMessagePopup("Network_Error_Logout", $"{code}");
        else
            NetworkHost.ShowNotice(new Notice(text) { Ok = AssetHost.Logout });
    }

    /// <summary>
    /// The screen that locked the others for the refused content may never release them. Until the notice stands, touches would still reach
    /// what lies below.
    /// </summary>
    private static void ReturnToLobby(string text, bool stays = false) =>
        NetworkHost.ShowNotice(new Notice(text) { Ok = stays ? null : NetworkHost.ToLobby, Opened = AssetHost.ForceTouchOn });

    private static void ShowInventoryFull(ErrorPacket error, string packet)
    {
        AssetHost.ForceTouchOn();
        // The base error class is not enough here, so the same text is read again for its parcels.
        // A missing or empty list falls back to the plain error message.
        if (JsonService.DeserializePlainObject<InventoryFullErrorPacket>(packet)?.ParcelInfos is not { Count: > 0 } parcels)
        {
            HandleErrorMessage(error);
            return;
        }
        UIPopup_System.SetEncryptedUID(false);
        NetworkHost.ShowInventoryFull(parcels);
    }

    private static void ShowMaintenance()
    {
        // The flag is set while the notice stands. Another maintenance error then only lifts the
        // busy state and the touch lock, so that notices don't pile up.
        if (ManagementDataRepository.Instance.IsAlreadyOpenMaintenanacePopup)
        {
            NetworkHost.SetBusy(false);
            AssetHost.ForceTouchOn();
            return;
        }
        // Busy until the download calls back, because the notice's text is made from the
        // downloaded data, which may be null.
        NetworkHost.SetBusy(true);
        NetworkHost.DownloadManagementData(data =>
        {
            NetworkHost.SetBusy(false);
            AssetHost.ForceTouchOn();
            ManagementDataRepository.Instance.IsAlreadyOpenMaintenanacePopup = true;
            NetworkHost.ShowNotice(new Notice(MaintenanceText.Of(data?.Maintenance))
            {
                Ok = () =>
                {
                    // Cleared before the logout, so that a later maintenance error can open its
                    // notice again.
                    ManagementDataRepository.Instance.IsAlreadyOpenMaintenanacePopup = false;
                    AssetHost.Logout();
                },
            });
        });
    }

    /// <summary>
    /// The usual path: custom actions first, then the popup if it is wanted. The actions are copied
    /// to an array, so one that changes the list while being asked doesn't break the loop.
    /// </summary>
    private void ReactAsUsual(ErrorPacket error, string packet, bool showErrorPopup)
    {
        // All are asked, whatever the first ones say.
        if (CustomWebAPIErrorAction.ToArray().Count(action => action(error)) > 0)
        {
            if (UIManager.CanInputLayer[InputLayer.UIOpen])
                UIPopup_System.SetEncryptedUID(false);
            return;
        }
        // Stops a ban notice as well, but comes after the custom actions, which are asked even
        // when no popup is wanted.
        if (!showErrorPopup)
            return;
        if (error.ErrorCode != WebAPIErrorCode.AccountBanned)
        {
            HandleErrorMessage(error);
            return;
        }
        AssetHost.ForceTouchOn();
        // A ban reason goes on a second line under the localised text; without one, that text
        // stands alone.
        if (JsonService.DeserializePlainObject<AccountBanErrorPacket>(packet) is not AccountBanErrorPacket ban)
            HandleErrorMessage(error);
        else
            NetworkHost.ShowNotice(new Notice(Notice.Localized("AccountBanned") + (string.IsNullOrEmpty(ban.BanReason) ? ""
                : "\n" + ban.BanReason)));
    }

    public static void HandleErrorMessage(ErrorPacket errorPacket) => NetworkHost.ShowNotice(new Notice(TextOf(errorPacket)));

    /// <summary>
    /// Falls back to the server's reason with the code below it when the code has no localised
    /// text, so the notice is not empty.
    /// </summary>
    protected static string TextOf(ErrorPacket error) =>
        Notice.Localized($"{error.ErrorCode}") is { Length: > 0 } text ? text : $"{error.Reason}\n{error.ErrorCode}";
}
