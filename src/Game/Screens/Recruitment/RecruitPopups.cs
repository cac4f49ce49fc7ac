/*
 * Two popups of the recruitment screen: one shows a web page under a title, the other asks before
 * free draws are used. Both get their content through SetData. The page is loaded only when the
 * opening animation is over, so its address must be there by then. The free-draw popup shows the
 * count before and after the draw, and passes the player's choice to one of two callbacks.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How likely each student is, as the operator's page tells it.</summary>
public sealed class UIRatioNoticePopup : UIBase
{
    [Bind] public Label titleLabel = null!;
    [Bind] public UIPopupWebView webViewPopup = null!;

    private string url = "";

    public void SetData(string title, string bannerUrl)
    {
        url = bannerUrl;
        titleLabel.Text = title;
    }

    public void OnClickClose() => UIManager.Instance.Close(this);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // A message is more urgent than a page.
        if (UIManager.Instance.IsOpened<UIPopup_System>())
            UIManager.Instance.Close(this);
    }

    public override IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        yield return base.CoOpenAnimation(close, endAction, isBack);
        // Not when closing, and not on the way back from another screen.
        if (!isBack && !close)
            webViewPopup.OnLoadWebview(url, true);
    }

    public override void OnClosed()
    {
        // The page is hidden by its own call, ahead of the popup's own closing.
        webViewPopup.Hide();
        base.OnClosed();
    }

    public override void Sample() => SetData(ScreenLooks.Localize("POPUP_TITLE_GACHASHOP_NOTICE_PERCENTAGE"), "");
}

/// <summary>Asks before one of the free draws is used.</summary>
public sealed class UIPopup_1stFreeGacha : UIBase
{
    [Bind] public ZorvButton okButton = null!, cancelButton = null!;
    [Bind] public Label remainCountLabel = null!, nextCountLabel = null!;

    private int remainCount;
    private Action? confirmedCallback, canceledCallback;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOkButton);
        cancelButton.onClick.Add(OnClickCancelButton);
    }

    public void SetData(long freeRecruitId, int consumeCount, Action? confirmed, Action? canceled) =>
        Fill(GachaService.CalcFreeRecruitRemainCount(freeRecruitId, ClientTimeWatch.Instance.CurrentTime), consumeCount, confirmed,
            canceled);

    /// <summary>
    /// Takes the count ready-made, so that Sample can fill the popup without asking GachaService.
    /// With 20 left and 10 to use it shows 20 and 10; with 5 left it shows 5 and a dash, and the OK
    /// button takes no clicks.
    /// </summary>
    private void Fill(int left, int consumeCount, Action? confirmed, Action? canceled)
    {
        remainCount = left;
        confirmedCallback = confirmed;
        canceledCallback = canceled;
        remainCountLabel.Text = left.ToString(CultureInfo.InvariantCulture);
        nextCountLabel.Text = left < consumeCount ? "-" : (left - consumeCount).ToString(CultureInfo.InvariantCulture);
        okButton.isColliderEnabled = left >= consumeCount;
    }

    public void OnClickOkButton()
    {
        if (remainCount <= 0)
            return;
        // Closed before the callback runs, because that may go on to something else, such as the
        // request for the draw.
        UIManager.Instance.Close(this);
        confirmedCallback?.Invoke();
    }

    public void OnClickCancelButton()
    {
        UIManager.Instance.Close(this);
        canceledCallback?.Invoke();
    }

    /// <summary>
    /// Going back counts as a refusal, so the caller's cancel callback runs as well.
    /// </summary>
    public override void OnBack() => OnClickCancelButton();

    public override void Sample() => Fill(20, 10, null, null);
}
