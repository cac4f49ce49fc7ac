/*
 * Holds the screen's shared state, picks the way a newly opened screen takes and turns the
 * patcher's messages into bars and labels. The opener calls Initialize first; OnOpened then clears
 * the screen and reads those values to start either the boot or the download after the login.
 * Status messages show or hide the progress items, and progress messages fill them. Opening and
 * closing both go through Clear, which also stops the routines of the download after the login.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// The first screen with work to do: checks that the client may start, brings its content up to date and loads the game behind it.
/// </summary>
public sealed partial class UIPatchDownload : UIBase
{
    public enum AppVersionStatus
    {
        None = 0,
        InvalidVersionFormat = 1,
        NeedAppUpdate = 2,
    }

    private const double KB = 1024, MB = 1048576;

    [Bind] public Slider patchSlider = null!;
    [Bind] public Slider patchSubSlider = null!;
    [Bind] public Label patchSizeLabel = null!;
    [Bind] public Label progressLabel = null!;
    [Bind] public Label patchDescriptionLabel = null!;
    [Bind] public ZorvButton TouchToStartBtn = null!;

    /// <summary>Shown only while something is downloaded.</summary>
    [Bind] public List<SceneObject> progressUIList = [];

    /// <summary>
    /// Counts the progress messages whose SubProgressValue is 100, as the number of finished files;
    /// DownloadStart and Clear set it back to 0.
    /// </summary>
    private long currentRecievedCount;

    /// <summary>On every start until the login is through.</summary>
    public bool IsFirstInstall { get; private set; }

    public bool isBackgroundPatch { get; private set; }

    /// <summary>
    /// True means that the wait is over: FinalizePatch sets it, while Clear and each start of
    /// PatchForInGame take it back.
    /// </summary>
    public bool waitForDownloadAllComplete { get; private set; }

    public Action? downloadCallback { get; private set; }

    public override bool HasBGM => false;

    /// <summary>By the screen's opener, once it has loaded.</summary>
    public void Initialize(bool isFirstInstall, bool isBackgroundPatch, Action? callback)
    {
        IsFirstInstall = isFirstInstall;
        this.isBackgroundPatch = isBackgroundPatch;
        downloadCallback = callback;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        patchSizeLabel.SceneObject.SetActive(true);
        TouchToStartBtn.onClick.Add(OnClickTouchToStart);
        ResourcePatcher.Instance.Initialize(AssetHost.ConnectionGroup());
        this.Hear<PatchStatusChangedMessage>(message => OnStatusChanged(message.Status));
        this.Hear<DownloadProgressMessage>(OnDownloadProgress);
        this.Hear<DownloadCatalogProgressMessage>(OnCatalogProgress);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        patchDescriptionLabel.Text = patchSizeLabel.Text = progressLabel.Text = "";
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Has to come before the start below, because Clear stops the routines of the download and
        // would end the new one at once.
        Clear();
        UIManager.Instance.Close<UITitle>();
        // The first install wins over a callback that is also given. With none of the three set,
        // as after Sample, nothing is started and the screen just stays cleared.
        if (IsFirstInstall)
            StartBoot();
        else if (isBackgroundPatch || downloadCallback != null)
            StartInGame();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        Clear();
    }

    public override void OnAndroidBackButton()
    {
    }

    private void Clear()
    {
        TouchToStartBtn.SceneObject.SetActive(false);
        patchDescriptionLabel.SceneObject.SetActive(true);
        patchSlider.Value = 0;
        patchSizeLabel.Text = "";
        currentRecievedCount = 0;
        ShowProgress(false);
        StopInGame();
        waitForDownloadAllComplete = false;
    }

    private void ShowProgress(bool shown)
    {
        foreach (var item in progressUIList)
            item.SetActive(shown);
    }

    private void OnStatusChanged(PatchStatus status)
    {
        switch (status)
        {
            case PatchStatus.ClientNetworkUnreachable:
                ShowNoNetwork();
                break;
            case PatchStatus.DiskFull:
                ShowDiskFull();
                break;
            case PatchStatus.DownloadStart:
                currentRecievedCount = 0;
                ShowProgress(true);
                break;
            case PatchStatus.DownloadComplete:
                ShowProgress(false);
                break;
        }
    }

    private void OnDownloadProgress(DownloadProgressMessage progress)
    {
        // The items can be hidden in the middle of a download, for EndBackgroundPatch hides them,
        // so the next progress message brings them back along with the text.
        if (progressUIList.Exists(static item => !item.ActiveSelf))
        {
            ShowProgress(true);
            patchDescriptionLabel.Text = Text("DOWNLOAD_GETTING_UPDATE");
        }
        patchSizeLabel.Text = $"[{Size(progress.CurrentRecievedBytes)} / {Size(progress.TotalBytes)}]{ResourcePatcher.Instance.BPS}";
        // A total of 0 counts as finished, which avoids a division by zero. 18 MB of 27 MB give
        // 0.6667, shown as 66.67 %.
        var ratio = progress.TotalBytes > 0 ? (double)progress.CurrentRecievedBytes / progress.TotalBytes : 1;
        patchSlider.Value = (float)ratio;
        // SubProgressValue is a percentage, so 40 sets the bar to 0.4.
        patchSubSlider.Value = progress.SubProgressValue * 0.01f;
        if (progress.SubProgressValue == 100)
            currentRecievedCount++;
        progressLabel.Text = $"[{currentRecievedCount}/{progress.TotalCount}] {Percent(ratio * 100)} % ";
    }

    /// <summary>
    /// Exactly 1048576 bytes are not above MB and read 1024.00KB; 1572864 bytes read 1.50MB.
    /// </summary>
    private static string Size(long bytes) =>
        bytes > MB ? (bytes / MB).ToString("0.00", CultureInfo.InvariantCulture) + "MB"
        : (bytes / KB).ToString("0.00", CultureInfo.InvariantCulture) + "KB";

    private static string Percent(double value) => value.ToString("N2", CultureInfo.InvariantCulture);

    private void OnCatalogProgress(DownloadCatalogProgressMessage progress)
    {
        // A length of 0 shows 0 %, and the clamp keeps a count beyond the length at 100: 5 of 20
        // bytes give 25, 30 of 20 give 100.
        var percent = progress.DownloadLength > 0 ? Math.Clamp(progress.Downloaded * 100.0 / progress.DownloadLength, 0, 100) : 0;
        patchDescriptionLabel.Text = string.Create(CultureInfo.InvariantCulture,
            $"{Early("check_resourceupdate_message")} {percent:0}%");
    }

    /// <summary>From the table delivered with the application.</summary>
    private static string Text(string key) => DataManager.Get<LocalizeInBuildData>()?.GetText(key) ?? key;

    /// <summary>From the document that can be read before any table.</summary>
    private static string Early(string key) =>
        (early ??= JsonService.Deserialize<LocalizeInbuildResource>(ResourceService.Load<string>("Localize/InbuildLocalize")
            ?? "{}"))?.GetText(key) ?? key;

    /// <summary>
    /// Read on the first call of Early and kept. A missing document counts as an empty one, and a
    /// missing text falls back to its key.
    /// </summary>
    private static LocalizeInbuildResource? early;

    /// <summary>Tells the operator what went wrong in an earlier run.</summary>
    public static void SendPatchErrorkibanaLogs()
    {
        var errors = ResourcePatcher.Instance.PatchErrorkibanaLogs;
        if (errors.Length == 0)
            return;
        var record = new KibanaLogModel { Type = "PatchErrorkibanaLogs" };
        // A record without an account id goes through ForLastAccount and gets the device's
        // fingerprint, which has to be appended before ToString builds the message.
        if (record.AccountId == null)
        {
            record.ForLastAccount();
            errors.Append("Device UniqueId : ").Append(Machine.DeviceFingerprint).Append('/');
        }
        record.Message = errors.ToString();
        Log.Error("Send Patch Error kibanaLogs");
        record.SendLog();
    }

    /// <summary>A desktop has no store that sells the game.</summary>
    public static string GetAppMarketUri() => "";

    public override void Sample() => Initialize(false, false, null);

    public override void SampleOpened()
    {
        var progress = new DownloadProgressMessage
        {
            CurrentRecievedBytes = 18 << 20,
            TotalBytes = 27 << 20,
            SubProgressValue = 100,
            TotalCount = 31
        };
        // Twenty messages at 100 raise the file count to 20, and the last one at 40 leaves it
        // there: [20/31] 66.67 %.
        for (var file = 0; file < 20; file++)
            OnDownloadProgress(progress);
        progress.SubProgressValue = 40;
        OnDownloadProgress(progress);
        patchDescriptionLabel.Text = ScreenLooks.Localize("DOWNLOAD_GETTING_UPDATE");
    }
}
