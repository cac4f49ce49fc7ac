namespace Zorv.Accounts;

public sealed partial class ZorvAccount
{
    public FriendInfoObject FriendInfoObject { get; } = new();
}

/// <summary>What is known of friends without their lists.</summary>
public partial class FriendInfoObject
{
    /// <summary>The server said so in its last answer.</summary>
    public bool ReceivedFriendRequest { get; set; }

    public bool AnyFriendReqReceived() => ReceivedFriendRequest;
}
