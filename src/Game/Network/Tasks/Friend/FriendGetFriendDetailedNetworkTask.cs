/*
 * Fetches the details of TargetId, stores them under that id and opens the popup with the same
 * answer. The popup gets its data from the answer, not from the stored copy.
 */
namespace Zorv.Network;

/// <summary>Shows somebody's card.</summary>
public sealed class FriendGetFriendDetailedNetworkTask
    : SessionTask<FriendGetFriendDetailedInfoRequest, FriendGetFriendDetailedInfoResponse>
{
    public long TargetId { get; set; }

    protected override FriendGetFriendDetailedInfoRequest BuildRequest() => new() { FriendAccountId = TargetId };

    protected override void Apply(FriendGetFriendDetailedInfoResponse answer)
    {
        Account.FriendInfoObject.SyncUserInfo(TargetId, answer);
        UIManager.Instance.OpenAsync<UIPopup_UserInfo>(popup => popup.SetData(answer));
    }
}
