/*
 * Runs the start of the game as a chain of coroutines. StartBoot drops an earlier run and starts
 * PatchForPrologue, which waits for the checks, clears caches on request, fetches catalogs and
 * bundles, repairs tables, loads the data beside the music and opens UITitle. A step that can't go
 * on sets isStopped, mostly through End, whose popup leads to AssetHost.Logout. A coroutine can't
 * end its caller, so the callers test that flag after such steps and break off themselves.
 */
using System.Collections;
using System.Diagnostics;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>From the first check to the title. A popup that ends the way leads back to its beginning.</summary>
public sealed partial class UIPatchDownload
{
    private const int Attempts = 3;

    /// <summary>Rounds of repair that bring nothing before the player is told.</summary>
    private const int IdleRounds = 5;

    /// <summary>Seconds of loading in one frame: drawing then takes the smaller part of the time, and the progress still moves.</summary>
    private const float StepTime = 0.03f;

    /// <summary>
    /// Static, and run by GameMain, so that a new instance of this screen can stop what an earlier
    /// one started.
    /// </summary>
    private static Routine? bootRoutine, preCheckRoutine;

    private bool isStopped;

    /// <summary>A new start ends one that still waits somewhere.</summary>
    private void StartBoot()
    {
        var host = GameMain.Instance;
        host.StopRoutine(bootRoutine);
        host.StopRoutine(preCheckRoutine);
        // Lowered only after both routines are stopped, or an old one could miss its stop and go
        // on beside the new.
        isStopped = false;
        bootRoutine = host.StartRoutine(PatchForPrologue());
    }

    public IEnumerator PatchForPrologue()
    {
        waitForDownloadAllComplete = false;
        SendPatchErrorkibanaLogs();
        patchSubSlider.SceneObject.SetActive(false);
        progressLabel.SceneObject.SetActive(false);
        var option = PatchLogicHolder.GetPatchOption();
        var mayStart = false;
        // Started as a routine of its own instead of being yielded, so that the loop below can
        // notice when it ends without reporting.
        preCheckRoutine = GameMain.Instance.StartRoutine(PreCheckForEnterGame(isComplete => mayStart = isComplete));
        // Left in one of three ways: the check reports true; it has raised isStopped with a popup
        // of its own; or it is over with neither, as after an exception, and the failure is shown
        // from here.
        while (!mayStart)
        {
            // A check that broke off has told no caller.
            if (preCheckRoutine is null or { IsDone: true } && !isStopped)
                ShowDownloadFailed();
            if (isStopped)
                yield break;
            yield return null;
        }

        var patcher = ResourcePatcher.Instance;
        if (ResourceService.IsClearCache)
        {
            patchDescriptionLabel.Text = Text("CACHE_CLEAR_INITIALIZE");
            yield return patcher.ClearAllBundleFiles();
        }
        if (ResourceService.IsClearAccountCache)
            yield return patcher.ClearAccountCache();
        if (option.UseBundles)
        {
            yield return PatchBundles(patcher, option);
            if (isStopped)
                yield break;
        }
        // Reset only once the bundles are through. A run that stops earlier leaves both requests
        // standing for the next start.
        ResourceService.IsClearCache = ResourceService.IsClearAccountCache = false;
        // Sounds and data are made ready side by side.
        var music = StartRoutine(StartBGM());
        yield return InitializeAfterDownload(option);
        // Waits for the slower of the two. The test for a stop follows both, so a failed load
        // still lets the music routine finish.
        yield return music;
        if (isStopped)
            yield break;
        waitForDownloadAllComplete = true;
        // This screen closes in the callback of the title's opening, so there is no empty moment
        // between them.
        UIManager.Instance.OpenAsync<UITitle>(null, _ => UIManager.Instance.Close<UIPatchDownload>());
    }

    private IEnumerator PatchBundles(ResourcePatcher patcher, PatchOption option)
    {
        yield return InitCatalogEX();
        if (isStopped)
            yield break;
        patchDescriptionLabel.Text = ResourceService.IsResourceRestore ? Text("RESOURCE_RESTORE") : Early("data_initialize_message");
        // One frame for the new text to be drawn, because the call below holds up the main thread.
        yield return null;
        patcher.Initialize();
        patchDescriptionLabel.Text = Early("check_freespace_message");
        if (!patcher.HasEnoughFreeSpace)
        {
            isStopped = true;
            yield break;
        }
        patchDescriptionLabel.Text = Early("check_resourceupdate_message");
        yield return patcher.DownloadPrologueBundles();
        patchDescriptionLabel.Text = Early("check_integrity_message");
        yield return null;
        yield return Repair(patcher);
        if (isStopped)
            yield break;
        // Unpacked only after Repair has left no damaged table behind.
        if (option.UseTable)
        {
            patchDescriptionLabel.Text = Early("check_decompressresources_message");
            yield return null;
            patcher.MapTableRawdataPathToBundleName();
            patcher.DecompressSkillData();
        }
        // Comes last, so that a run which stops earlier deletes no old bundles.
        patcher.DeleteDeprecatedBundles();
    }

    /// <summary>Fetches damaged tables again until none is left.</summary>
    private IEnumerator Repair(ResourcePatcher patcher)
    {
        var (least, idle) = (int.MaxValue, 0);
        while (!isStopped && patcher.TablePrologCRC() is { Count: > 0 } failed)
        {
            // A round is idle unless it brings the number of damaged tables below the lowest so
            // far: 8, 5, 5, 6, 3 give 0, 0, 1, 2, 0. The popup comes at the sixth idle round in a
            // row, while slow but steady progress may go on for any number of rounds.
            idle = failed.Count < least ? 0 : idle + 1;
            least = Math.Min(least, failed.Count);
            if (idle > IdleRounds)
            {
                ShowDownloadFailed();
                yield break;
            }
            yield return null;
            yield return patcher.DownloadBundles(failed, true, 1);
        }
    }

    /// <summary>Reports success or nothing: after a failure the player goes on through its popup.</summary>
    private IEnumerator PreCheckForEnterGame(Action<bool> isComplete)
    {
        GameMain.InitInBuildDataManager();
        if (Machine.Network == NetworkReach.None)
        {
            ShowNoNetwork();
            yield break;
        }
        if (ServerInfoDataRepository.Instance.Data == null)
        {
            UIManager.CanInputLayer.ForceTouchOn();
            End(Early("popup_title"), Early("popup_message_serverinfo_download_failed"), Early("button_ok"));
            yield break;
        }
        var management = new CoroutineWithData<bool>(this, InitManagementData());
        yield return management.Routine;
        if (!management.Result)
        {
            End(Text("DOWNLOAD_NOTICE"), Text("DOWNLOAD_FAILED_META_INFO"), Text("OK"));
            yield break;
        }
        // Only these two answers stop the start. None, which also stands for an unknown latest
        // version, goes on to the maintenance notice.
        switch (CheckAppVersion())
        {
            case AppVersionStatus.NeedAppUpdate:
                ShowNeedUpdate();
                yield break;
            case AppVersionStatus.InvalidVersionFormat:
                End(Text("DOWNLOAD_NOTICE"), Text("META_INFO_CONTAINS_INVALID_CLIENT_VERSION"), Text("OK"));
                yield break;
        }
        yield return CheckMaintenance();
        // Reached only when the notice has been answered or was not due, so no loading begins
        // behind it.
        isComplete(true);
    }

    private IEnumerator InitManagementData()
    {
        yield return ManagementDataRepository.Instance.DownloadManagementData(this, null);
        // The last value yielded is what PreCheckForEnterGame reads as management.Result.
        yield return ManagementDataRepository.Instance.Data != null;
    }

    public static AppVersionStatus CheckAppVersion() =>
        CheckAppVersion(ManagementDataRepository.Instance.Data?.LatestClientVersion, Entry.Version);

    /// <summary>Only the last part may be newer than the newest known one.</summary>
    public static AppVersionStatus CheckAppVersion(string? latestVersion, string appVersion)
    {
        // Without a known latest version nobody is asked to update.
        if (string.IsNullOrEmpty(latestVersion))
            return AppVersionStatus.None;
        if (latestVersion.Split('.') is not [var major, var minor, var patch])
            return AppVersionStatus.InvalidVersionFormat;
        // With 1.5.3 as the latest, 1.5.3 and 1.5.4 pass, while 1.5.2 needs an update, and so does
        // 1.6.0, because the first two parts must be equal as text. A last part that is no number,
        // on either side, also ends in NeedAppUpdate.
        return appVersion.Split('.') is [var ownMajor, var ownMinor, var ownPatch] && ownMajor == major && ownMinor == minor
            && Number(patch) is int latest && Number(ownPatch) >= latest
            ? AppVersionStatus.None : AppVersionStatus.NeedAppUpdate;

        static int? Number(string text) =>
            int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) ? value : null;
    }

    /// <summary>Announces a maintenance before it begins; once for each text, or on every start.</summary>
    private static IEnumerator CheckMaintenance()
    {
        // Data can't be null here: PreCheckForEnterGame breaks off before this call if the
        // download brought none.
        var (management, now) = (ManagementDataRepository.Instance.Data!, ManagementDataRepository.Instance.NetTime);
        if (management.NotificationBeforeMaintenance is not PopupMessageData notice)
        {
            yield return null;
            yield break;
        }
        // No notice while the maintenance itself is under way, nor outside the notice's own span.
        // That span includes its start but not its end: from 10:00 to 12:00 it shows at 10:00 and
        // no longer at 12:00.
        if (management.Maintenance is ManagementMaintenanceData work && work.StartDate <= now && now <= work.EndDate
            || now < notice.StartDate || now >= notice.EndDate)
            yield break;
        var watched = DeviceSaveDataRepository.Instance.Get<PopupMessageWatchedOnce>();
        if (watched.HasWatched(notice.Text))
            yield break;
        // Saved before the popup opens, so quitting while it is up still counts as seen. Other
        // types are not recorded and come again on the next start.
        if (notice.PopupType == PopupType.OneTime)
        {
            watched.SetCurrentMessage(notice.Text ?? "");
            watched.Save();
        }
        // Holds the coroutine until done is called, by the button or by a refusal to open. Without
        // the refusal the start would wait for ever.
        yield return new Answer(done =>
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.Initialize(Text("DOWNLOAD_NOTICE"), notice.Text ?? "", Text("OK"), done), refused: done));
    }

    private IEnumerator InitCatalogEX()
    {
        patchDescriptionLabel.Text = "Initialize Catalog [0.00%]";
        PatchType[] kinds = [PatchType.Table, PatchType.Media, PatchType.Asset];
        var known = new HashSet<PatchType>();
        // Side by side, for each is a chain of small requests.
        var updates = Array.ConvertAll(kinds, kind => StartRoutine(UpdateCatalog(kind, status =>
        {
            if (status == DownloadBundleStatus.DownloadCatalogSuccess)
                known.Add(kind);
        })));
        // All three are already running, so waiting for them in turn takes only as long as the
        // slowest.
        foreach (var update in updates)
            yield return update;
        // A kind that failed is missing from the set. However many are missing, one popup tells of
        // it.
        if (known.Count < kinds.Length)
            ShowDownloadFailed();
    }

    /// <summary>
    /// Calls action exactly once: with None if bundles are off, with success, or with the kind's
    /// own failure after three attempts that follow each other without a pause.
    /// </summary>
    public IEnumerator UpdateCatalog(PatchType type, Action<DownloadBundleStatus> action)
    {
        var option = PatchLogicHolder.GetPatchOption();
        if (!option.UseBundles)
        {
            action(DownloadBundleStatus.None);
            yield break;
        }
        for (var attempt = 0; attempt < Attempts; attempt++)
        {
            // Begins as a success so that a kind the options leave out passes at once, with
            // nothing fetched.
            var status = PatchStatus.DownloadCatalogSuccess;
            var isUsed = type switch { PatchType.Asset => option.UseAsset, PatchType.Media => option.UseMedia, _ => option.UseTable };
            if (isUsed)
            {
                yield return type switch
                {
                    PatchType.Asset => UpdateAssetCatalogs(given => status = given),
                    PatchType.Media => ResourcePatcher.Instance.UpdateMediaCatalog(given => status = given),
                    _ => ResourcePatcher.Instance.UpdateTableCatalog(given => status = given),
                };
            }
            if (status is PatchStatus.DownloadCatalogSuccess or PatchStatus.NoNeedToDownloadCatalog)
            {
                action(DownloadBundleStatus.DownloadCatalogSuccess);
                yield break;
            }
        }
        action(type switch
        {
            PatchType.Asset => DownloadBundleStatus.DownloadAssetCatalogFailed,
            PatchType.Media => DownloadBundleStatus.DownloadMediaCatalogFailed,
            _ => DownloadBundleStatus.DownloadTableCatalogFailed,
        });
    }

    /// <summary>The list of bundles, then the asset loader's own catalog over them.</summary>
    private IEnumerator UpdateAssetCatalogs(Action<PatchStatus> result)
    {
        // Begins as a failure, so a step that never reports counts as failed.
        var (patcher, status) = (ResourcePatcher.Instance, PatchStatus.DownloadCatalogFailed);
        yield return patcher.UpdateAssetBundleCatalog(given => status = given);
        if (!HasFailed(status))
        {
            patcher.LoadAddressableCatalogHash();
            // Set back between the steps, or the success of the bundle list would stand in for a
            // second step that reports nothing.
            status = PatchStatus.DownloadCatalogFailed;
            yield return patcher.UpdateAddressableCatalog(given => status = given);
            if (!HasFailed(status))
                yield return ResourceLoader.Instance.InitalizeAddressableWithCatalog(status, patcher.AddressableCatalogLocalPath);
        }
        result(status);

        // Everything but these two is good enough to go on, including NoNeedToDownloadCatalog.
        static bool HasFailed(PatchStatus status) => status is PatchStatus.DownloadCatalogHashFailed or PatchStatus.DownloadCatalogFailed;
    }

    private IEnumerator InitializeAfterDownload(PatchOption option)
    {
        var description = Text("DATA_INITIALIZE_MESSAGE");
        patchDescriptionLabel.Text = description;
        // TablesAhead must be done before Take is asked; if it then has nothing to give, or tables
        // are not in use, the reader and its cache are made here.
        while (TablesAhead.IsUnderWay)
            yield return null;
        if (!option.UseTable || !TablesAhead.Take())
        {
            TableLoader.Instance.InitializeTableReader(option);
            TableLoader.Instance.BuildCache();
        }
        // Driven by hand with MoveNext instead of being yielded, so that its exceptions can be
        // caught here and several steps can share a frame.
        var load = GameMain.Instance.CoInitialize(null);
        var frame = Stopwatch.StartNew();
        while (true)
        {
            bool goesOn;
            // C# allows no yield return in a try block with a catch, so only the stepping is
            // guarded and goesOn carries the outcome out. Steps that each take 8 ms run four to a
            // frame: after 24 ms there is still time, after 32 there is not. A step that yields
            // anything but a string ends the batch at once.
            try
            {
                // Small tables take less than a frame; several of them may share one.
                do
                    goesOn = load.MoveNext();
                while (goesOn && load.Current is string && frame.Elapsed.TotalSeconds < StepTime);
            }
            catch (Exception error)
            {
                // Damaged data is fetched anew on the way that the popup offers.
                Log.Error("The game's data can't be loaded", error);
                new KibanaLogModel { Type = "Data Initialize Failed", Message = error.Message }.SendLog();
                ResourceService.IsResourceRestore = true;
                UIManager.CanInputLayer.ForceTouchOn();
                End(Text("DOWNLOAD_NOTICE"), Text("Resource_Damaged_Guide_Message"), Text("OK"));
                yield break;
            }
            if (!goesOn)
                yield break;
            if (load.Current is string progress)
                patchDescriptionLabel.Text = $"{description} [{progress}]";
            yield return null;
            // Restarted after the pause, so that the time spent on drawing is not charged to the
            // next batch.
            frame.Restart();
        }
    }

    // Ends.

    /// <summary>The way stops here. The button leads to its beginning.</summary>
    private void End(string title, string message, string button)
    {
        // Raised at once and not in the callback, because the popup opens later and the waiting
        // coroutines must not go on until then.
        isStopped = true;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(title, message, button, AssetHost.Logout));
    }

    private void ShowNoNetwork()
    {
        UIManager.CanInputLayer.ForceTouchOn();
        End(Early("popup_title"), Early("popup_message_network_error"), Early("button_ok"));
    }

    private void ShowDiskFull()
    {
        UIManager.CanInputLayer.ForceTouchOn();
        End(Early("popup_title"), Early("popup_storage_check").Replace("{0}", "1"), Early("button_ok"));
    }

    private void ShowNeedUpdate()
    {
        // Without a store address there is nothing to open, so a single button leads back to the
        // beginning.
        if (GetAppMarketUri() is not { Length: > 0 } store)
        {
            End(Text("DOWNLOAD_NOTICE"), Text("NEW_CLIENT_DOWNLOAD_NEED"), Text("OK"));
            return;
        }
        // End offers one button and this popup needs two, so the flag is raised here. OK opens the
        // store; cancelling leads to the beginning.
        isStopped = true;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancel(Text("DOWNLOAD_NOTICE"), Text("NEW_CLIENT_DOWNLOAD_NEED"), Text("OK"), Text("CANCEL"),
                () => Machine.OpenLink(store), AssetHost.Logout));
    }

    private void ShowDownloadFailed() => End(Early("popup_title"), DescribeFailure(), Early("button_ok"));

    /// <summary>A closed server tells until when.</summary>
    private static string DescribeFailure()
    {
        // Goes on only if the data is there and its status is not Open. Missing data or an open
        // server gets the general message.
        if (ManagementDataRepository.Instance.Data is not { ServerStatus: not ServerStatus.Open } management)
            return Early("popup_message_serverinfo_download_failed");
        if (management.Maintenance is not ManagementMaintenanceData work)
            return "has_no_maintenanace_info";
        // The greatest possible date stands for an end that is not known yet.
        var end = work.EndDate == DateTime.MaxValue ? Early("not_decided_yet") : Written(work.EndDate);
        return $"{work.Text}\n\n{Written(work.StartDate)}\n~ {end}";

        // Written the same in every language of the device, with a 24-hour clock: 2030/01/02
        // 09:05.
        static string Written(DateTime date) => date.ToString("yyyy'/'MM'/'dd HH:mm", CultureInfo.InvariantCulture);
    }
}
