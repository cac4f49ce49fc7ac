/*
 * Runs the content download that follows the login as one routine that asks, downloads, verifies
 * and then calls downloadCallback. StartInGame stops the routine before it and starts
 * PatchForInGame, which waits in DownloadBundles for the popups' buttons: they set
 * _downloadCoroutine when the player agrees, or isDeclined when the prologue is chosen without the
 * download. During the prologue the screen is only hidden, and an agreed download holds at
 * isBackgroundPatch until EndBackgroundPatch clears it.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>After the login: everything that the way to the title left out.</summary>
public sealed partial class UIPatchDownload
{
    /// <summary>The smallest size that is told.</summary>
    private const float LeastMegabytes = 0.1f;

    /// <summary>
    /// A null _downloadCoroutine also means that the player has not agreed yet: DownloadBundles
    /// polls it, and OnClickStartUpdate2 fills it. Both handles are static, so StopInGame reaches
    /// them from any instance.
    /// </summary>
    private static Routine? inGameRoutine, _downloadCoroutine;

    /// <summary>The player has put the download off.</summary>
    private bool isDeclined;

    /// <summary>A new start, a logout and a closed screen end the way before, so that its callback runs once.</summary>
    public static void StopInGame()
    {
        GameMain.Instance.StopRoutine(inGameRoutine);
        GameMain.Instance.StopRoutine(_downloadCoroutine);
        inGameRoutine = _downloadCoroutine = null;
    }

    private void StartInGame()
    {
        StopInGame();
        // Left set from the last try, isStopped would end the new routine after its catalog check,
        // and isDeclined would end it before the download.
        isStopped = isDeclined = false;
        inGameRoutine = GameMain.Instance.StartRoutine(PatchForInGame());
    }

    public void OnClickTouchToStart()
    {
        TouchToStartBtn.SceneObject.SetActive(false);
        StartInGame();
    }

    /// <summary>For a player that could not go on from here, or put the download off: a tap tries it again.</summary>
    public void WaitForTouch()
    {
        patchDescriptionLabel.Text = "";
        TouchToStartBtn.SceneObject.SetActive(true);
    }

    public IEnumerator PatchForInGame()
    {
        waitForDownloadAllComplete = false;
        ResourcePatcher.Instance.IsPrologPlayOnlyNoPatchDownload = false;
        patchDescriptionLabel.Text = Early("check_resourceupdate_message");
        yield return CheckUpdateCatalogHash();
        if (isStopped)
            yield break;
        var status = DownloadBundleStatus.None;
        yield return DownloadBundles(given => status = given);
        // A refusal ends DownloadBundles without a call to its action, so status is still None
        // here and isDeclined has to be looked at before it.
        if (isStopped || isDeclined)
            yield break;
        if (status != DownloadBundleStatus.DownloadSuccess)
        {
            ShowDownloadFailed();
            yield break;
        }
        yield return CheckUpdateCatalogHash();
        if (!isStopped)
            FinalizePatch();
    }

    /// <summary>What was published meanwhile is fetched on the way from the beginning.</summary>
    private IEnumerator CheckUpdateCatalogHash()
    {
        var isChanged = false;
        yield return ResourcePatcher.Instance.CheckUpdateCatalogHash(changed => isChanged = changed);
        if (!isChanged)
            yield break;
        // No result is returned; PatchForInGame reads isStopped after each of its two calls to
        // learn whether it may go on.
        UIManager.CanInputLayer.ForceTouchOn();
        End(Text("DOWNLOAD_NOTICE"), Text("Update_Catalog"), Text("OK"));
    }

    private IEnumerator DownloadBundles(Action<DownloadBundleStatus> action)
    {
        var patcher = ResourcePatcher.Instance;
        // Without bundles the size counts as 0, which skips the wait for an answer below.
        var bytes = PatchLogicHolder.GetPatchOption().UseBundles ? patcher.TotalToBeBundleDownloadBytes : 0;
        OpenDownloadCheckPopup2(bytes);
        if (bytes > 0)
        {
            // The popup opens asynchronously, so the routine polls for the answer. A cancel in the
            // plain popup sets neither field: the loop idles until a tap on TouchToStartBtn makes
            // StartInGame stop this routine and start a new one.
            while (_downloadCoroutine == null && !isDeclined)
                yield return null;
            while (_downloadCoroutine is { IsDone: false })
                yield return null;
            if (isDeclined)
                yield break;
        }
        // The first story is played meanwhile; its end leads on.
        while (isBackgroundPatch)
            yield return null;
        if (!patcher.NeedUpdateCatalog && patcher.TotalBundleDownloadBytes < 1)
        {
            action(DownloadBundleStatus.DownloadSuccess);
            yield break;
        }
        patchDescriptionLabel.Text = Text("Check_Integrity");
        yield return null;
        // Each round checks, asks and fetches only the files that failed, and a check without
        // failures ends it. Where bundles are off the body never runs and success is reported at
        // once.
        while (PatchLogicHolder.GetPatchOption().UseBundles)
        {
            var status = PatchStatus.None;
            yield return CheckIntegrity(given => status = given);
            if (status == PatchStatus.DownloadComplete)
                break;
            var message = string.Format(Text("RESOURCE_DOWNLOAD_FAILED_INFO_MESSAGE"),
                Megabytes(patcher.DownloadFailed.Sum(static file => file.Size)));
            // Answer holds the routine until done is called, by the OK button or as the refused
            // callback; cancel logs out instead.
            yield return new Answer(done => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancel(message, done, AssetHost.Logout), refused: done));
            yield return patcher.DownloadBundles([.. patcher.DownloadFailed], true, 4);
        }
        action(DownloadBundleStatus.DownloadSuccess);
    }

    /// <summary>
    /// MB is a double, so fractions survive: 3145728 bytes give 3, while 51200 bytes give about
    /// 0.05 and are raised to 0.1.
    /// </summary>
    private static float Megabytes(long bytes) => Math.Max((float)(bytes / MB), LeastMegabytes);

    private static IEnumerator CheckIntegrity(Action<PatchStatus> onComplete)
    {
        var patcher = ResourcePatcher.Instance;
        yield return patcher.BuildDownloadFailedList(null);
        if (patcher.DownloadFailed.Any())
        {
            onComplete(PatchStatus.DownloadBundleFailed);
            yield break;
        }
        // Reached only with an empty failed list, so the catalog file is not written for an
        // incomplete set.
        patcher.WriteBundleCatalogFile();
        onComplete(PatchStatus.DownloadComplete);
    }

    /// <summary>Nothing big is fetched unasked.</summary>
    private void OpenDownloadCheckPopup2(long downloadBytes)
    {
        // Asked before the size, because the compulsory tutorial has to start even when there is
        // nothing to download.
        if (TaskManager.Instance.GetTask<TutorialTask>() is TutorialTask tutorials && tutorials.CheckCompulsoryTutorial1Or2())
        {
            OfferPrologue(tutorials, downloadBytes);
            return;
        }
        if (downloadBytes < 1)
            return;
        var message = string.Format(Text("DOWNLOAD_NOTICE_MESSAGE"), (float)(downloadBytes / MB));
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        {
            popup.InitializeOkCancel(Text("DOWNLOAD_POPUP_NOTICE"), message, Text("DOWNLOAD_POPUP_CONFIRM"), Text("DOWNLOAD_POPUP_CANCEL"),
                OnClickStartUpdate2, WaitForTouch);
            popup.ClosesBesideIt = false;
        });
    }

    /// <summary>The first story needs nothing of the rest, which may come behind it.</summary>
    private void OfferPrologue(TutorialTask tutorials, long downloadBytes)
    {
        if (downloadBytes < 1)
        {
            LeaveTo(tutorials);
            return;
        }
        var message = string.Format(Text("DOWNLOAD_BACKGROUND_MESSAGE"), Megabytes(downloadBytes));
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        {
            popup.InitializeOkCancel(Text("DOWNLOAD_NOTICE"), message, Text("OK"), Text("CANCEL"), () =>
            {
                OnClickStartUpdate2();
                LeaveTo(tutorials);
            }, () =>
            {
                // This ends the waiting routine, and the patcher's flag outlives it to tell
                // EndBackgroundPatch that the download must be started over.
                isDeclined = true;
                ResourcePatcher.Instance.IsPrologPlayOnlyNoPatchDownload = true;
                LeaveTo(tutorials);
            });
            popup.ClosesBesideIt = false;
        });
    }

    private void LeaveTo(TutorialTask tutorials)
    {
        tutorials.StartCompulsoryTutorial();
        SceneObject.SetActive(false);
        UIManager.Instance.Close<UITitleVideoPlay>();
    }

    private void OnClickStartUpdate2()
    {
        TouchToStartBtn.SceneObject.SetActive(false);
        patchDescriptionLabel.Text = Text("DOWNLOAD_GETTING_UPDATE");
        _downloadCoroutine = GameMain.Instance.StartRoutine(ResourcePatcher.Instance.DownloadBundles());
    }

    private void FinalizePatch()
    {
        SendPatchErrorkibanaLogs();
        _downloadCoroutine = null;
        downloadCallback?.Invoke();
        waitForDownloadAllComplete = true;
    }

    /// <summary>The first story is over: the download comes back to the screen, and `callback` leads on from its end.</summary>
    public void EndBackgroundPatch(Action callback)
    {
        UIManager.Instance.OpenAsync<UITitleVideoPlay>();
        // Releases the routine that waits in DownloadBundles. It polls with a yield, so it goes on
        // only after this method has put the new callback in place.
        isBackgroundPatch = false;
        ShowProgress(false);
        GameMain.Instance.StartRoutine(StartBGM());
        SceneObject.SetActive(true);
        downloadCallback = callback;
        // After a refusal no routine is left to release, so a new one asks again.
        if (ResourcePatcher.Instance.IsPrologPlayOnlyNoPatchDownload)
            StartInGame();
    }
}
