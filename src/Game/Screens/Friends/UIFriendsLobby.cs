/*
 * Opens the three social screens from its buttons and keeps a dot for waiting friend requests up
 * to date. Loading asks for the friend list before the base loading goes on, and the dot is worked
 * out again on every enable and on each friend sync message.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The ways to others: the player's own card, her friends, and the students that she lends.</summary>
public sealed class UIFriendsLobby : UIBase
{
    [Bind] public ZorvButton idCardButton = null!, friendManageButton = null!, assistManageButton = null!;

    /// <summary>Somebody waits for an answer.</summary>
    [Bind] public SceneObject friendReqReceiveNoti = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        idCardButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIIdCard>());
        friendManageButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIFriendsManagement>());
        assistManageButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_AssistManagement>());
        this.Hear<FriendDBsSyncNetworkResponseMessage>(_ => RefreshDot());
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        RefreshDot();
    }

    /// <summary>
    /// RedDotService decides and nothing is stored here, so whoever changes the requests has to
    /// cause another call.
    /// </summary>
    private void RefreshDot() => friendReqReceiveNoti.SetActive(RedDotService.ShowFriendReqReceivedDot());

    public override IEnumerator Co_Loading()
    {
        yield return NetworkTaskManager.CoAsk<FriendListNetworkTask>();
        yield return base.Co_Loading();
    }

    public override void Sample() => SampleAccount.Fill().FriendInfoObject.ReceivedFriendRequest = true;
}
