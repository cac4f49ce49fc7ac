/*
 * Refreshes the mark for waiting friend requests, then sends an empty message; listeners read the
 * mark from FriendInfoObject.
 */
namespace Zorv.Network;

public sealed class FriendCheckNetworkResponseMessage : NetworkResponseMessage;

/// <summary>Asks whether somebody wants to be the player's friend.</summary>
public sealed class FriendCheckNetworkTask : SessionTask<FriendCheckRequest, FriendCheckResponse>
{
    protected override FriendCheckRequest BuildRequest() => new();

    /// <summary>
    /// Overwritten by each answer, so a missing flag also clears an earlier mark.
    /// </summary>
    protected override void Apply(FriendCheckResponse answer) =>
        Account.FriendInfoObject.ReceivedFriendRequest = answer.ServerNotification.HasFlag(ServerNotificationFlag.HasFriendRequest);

    protected override BaseMessage Done(FriendCheckResponse answer) => new FriendCheckNetworkResponseMessage();
}
