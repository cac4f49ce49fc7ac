/*
 * Sends a friend check and handles the raw reply itself: the text is parsed into protocol and
 * packet, and only a Friend_Check packet is read as an answer. Others go to the error handling.
 */
using System.Collections;

namespace Zorv.Network;

public sealed class FriendCheckNetworkResponseMessage : BaseMessage;

/// <summary>Asks whether somebody wants to be the player's friend.</summary>
public sealed class FriendCheckNetworkTask : SessionTask
{
    protected override IEnumerator ProcessSession() => Run(new FriendCheckRequest());

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(strMessage);
        if (answered == Protocol.Friend_Check)
        {
            // Set before the message is triggered, so that listeners find the new value.
            ZorvAccount.Instance.FriendInfoObject.ReceivedFriendRequest = Deserialize<FriendCheckResponse>(packet).ServerNotification.HasFlag(ServerNotificationFlag.HasFriendRequest);
            MessagingSystem.Instance.TriggerMessage(new FriendCheckNetworkResponseMessage());
        }
        else
            HandleWebAPIError(answered, packet, true);
        // Returned for answers and errors alike.
        return true;
    }
}
