namespace Zorv.Accounts;

public partial class ZorvAccount
{
    public FriendInfoObject FriendInfo { get; } = new();
}

/// What is known of friends without their lists.
public partial class FriendInfoObject
{
    /// The server said so in its last answer.
    public bool ReceivedFriendRequest { get; set; }

    public bool AnyFriendReqReceived() => ReceivedFriendRequest;
}
