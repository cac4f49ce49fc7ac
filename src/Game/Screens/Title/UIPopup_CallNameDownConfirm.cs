/*
 * Leads the player through two panels of one popup: an offer with the download's size, then a
 * panel that can play one of the installed voices. Co_Loading waits for the size while the popup
 * loads; a successful download swaps the panels, and a failed one leaves the offer open. Either
 * way out takes EndAction and closes the popup, but the complete panel runs the action directly,
 * while the offer hands it to an information popup.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Offers the voices that say the player's name, and lets the player hear one.</summary>
public sealed class UIPopup_CallNameDownConfirm : UIBase
{
    [Bind] public SceneObject downloadPopup = null!;
    [Bind] public Label SizeLabel = null!;
    [Bind] public ZorvButton DownloadButton = null!;
    [Bind] public ZorvButton CancelButton = null!;
    [Bind] public SceneObject completePopup = null!;
    [Bind] public Label CallnameLabel = null!;
    [Bind] public ZorvButton SoundButton = null!;
    [Bind] public ZorvButton OkButton = null!;
    [Bind] public ZorvButton CloseButton = null!;

    /// <summary>Once, however the popup is left.</summary>
    public Action? EndAction { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        DownloadButton.onClick.Add(OnClickDownload);
        CancelButton.onClick.Add(OnClickCancelDownload);
        SoundButton.onClick.Add(OnClickSound);
        OkButton.onClick.Add(OnClickClose);
        CloseButton.onClick.Set(OnAndroidBackButton);
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        var size = new Answer<float>(TTSService.DownloadSize);
        yield return size;
        SetDownloadPopup(size.Value);
    }

    private void SetDownloadPopup(float megabytes)
    {
        SizeLabel.Text = $"[{megabytes.ToString(CultureInfo.InvariantCulture)}MB]";
        downloadPopup.SetActive(true);
        completePopup.SetActive(false);
    }

    public void OnClickDownload()
    {
        UITitle.BeginWait();
        TTSService.DownLoadZipFile(TTSService.CRC, isInstalled =>
        {
            // Stands before the check below, so that the wait is also lifted when the popup was
            // destroyed during the download.
            UITitle.EndWait();
            if (this == null)
                return;
            if (isInstalled)
                SetCompletePopup();
            else
                // The panel stays for another try.
                UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                    popup.InitializeWithKey("UI_Popup_CallingName_TTSDownload_Failed", null));
        });
    }

    private void SetCompletePopup()
    {
        DataManager.Get<SpineLipsyncData>()?.Repository?.LoadCallNameLipsync();
        downloadPopup.SetActive(false);
        completePopup.SetActive(true);
        CallnameLabel.Text = ZorvAccount.Instance.AccountInfo.Callname;
    }

    public void OnClickSound() => TTSService.LoadTTSClip(1, static clip =>
    {
        if (clip != null)
            SoundManager.Instance.PlayVoice(clip);
    });

    public void OnClickCancelDownload()
    {
        // Taken and cleared before Close, so that a second tap or anything the closing sets off
        // finds no action left to run twice.
        var next = EndAction;
        EndAction = null;
        UIManager.Instance.Close(this);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("UI_Popup_CallingName_TTSDownload_Info", next));
    }

    public void OnClickClose()
    {
        var next = EndAction;
        EndAction = null;
        UIManager.Instance.Close(this);
        next?.Invoke();
    }

    public override void OnAndroidBackButton()
    {
        // CloseButton is bound to this method as well, so both follow the panel on view: the
        // complete panel goes on directly, and the offer counts as cancelled.
        if (completePopup.ActiveSelf)
            OnClickClose();
        else
            OnClickCancelDownload();
    }

    public override void SampleOpened() => SetDownloadPopup(3.2f);
}
