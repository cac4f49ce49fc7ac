/*
 * Shows the player's own card with buttons to copy the friend code, enlarge the card and open its
 * editor. Loading asks the server for the card, and the replies about the card or the comment make
 * the card object draw itself again from the account. FillSample fills that account with a sample
 * card, also for the editor and the background popup.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The player's own card, as others see it.</summary>
public sealed class UIIdCard : UIBase
{
    [Bind] public ZorvButton copyFriendCodeButton = null!, enlargeIdCardButton = null!, editIdCardButton = null!;
    [Bind] public UIIdCardObject cardObject = null!;
    [Bind] public UIPopup_IdCardEnlarge idCardEnlarge = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        copyFriendCodeButton.onClick.Add(OnClickCopyFriendCode);
        enlargeIdCardButton.onClick.Add(() => idCardEnlarge.SceneObject.SetActive(true));
        editIdCardButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_IdCard_Edit>());
        // evenHidden is set because the editor opened from here can save while this screen is
        // covered. SetMyIdCard does nothing on an inactive card, which draws itself when it is
        // enabled again.
        this.Hear<FriendGetIdCardResponseMessage>(_ => cardObject.SetMyIdCard(), evenHidden: true);
        this.Hear<AccountSetRepresentCharacterIdAndCommentResponseMessage>(_ => cardObject.SetMyIdCard(), evenHidden: true);
    }

    /// <summary>Without an answer the card is the one that was seen last.</summary>
    public override IEnumerator Co_Loading()
    {
        // Closed before the wait, so the screen does not come up with the large card from an
        // earlier visit.
        idCardEnlarge.SceneObject.SetActive(false);
        yield return NetworkTaskManager.CoAsk<FriendGetIdCardNetworkTask>();
        yield return base.Co_Loading();
    }

    public override void OnBack()
    {
        if (idCardEnlarge.SceneObject.ActiveInHierarchy)
            idCardEnlarge.OnClickClose();
        else
            base.OnBack();
    }

    public void OnClickCopyFriendCode()
    {
        // With no code yet, or on a machine that offers no way to copy, nothing happens and no
        // toast claims otherwise.
        if (ZorvAccount.Instance.FriendInfoObject.MyCode is not { Length: > 0 } code || Machine.CopyText is not Action<string> copy)
            return;
        copy(code);
        TaskManager.Instance.GetTask<ToastTask>()?.ShowToast("Friends_FriendCodeCopied");
    }

    public override void Sample() => FillSample();

    internal static void FillSample()
    {
        var account = SampleAccount.Fill();
        account.AccountInfo.Nickname = "Mina";
        var isJp = GameSetting.Language == Language.Jp;
        // The card below uses background 5, so 5 has to be among these ids for it to count as
        // owned.
        account.FriendInfoObject.SyncIdCards([new() { UniqueId = 1 }, new() { UniqueId = 2 }, new() { UniqueId = 5 }], true);
        account.FriendInfoObject.SyncMyCard(new()
        {
            FriendCode = "BELL7TIDE",
            Comment = isJp ? "夜の港で紅茶を飲んでいます" : "밤의 항구에서 홍차를 마셔요",
            RepresentCharacterUniqueId = 10001,
            CardBackgroundId = 5,
            ShowAccountLevel = true,
            ShowFriendCode = true,
            ShowArenaRanking = true,
            SearchPermission = true,
        });
    }
}

/// <summary>The same card, as large as the window.</summary>
public sealed class UIPopup_IdCardEnlarge : Behaviour
{
    [Bind] public ZorvButton closeButton = null!;

    protected override void OnCreate() => closeButton.onClick.Add(OnClickClose);

    public void OnClickClose() => SceneObject.SetActive(false);
}
