/*
 * Measures the frame rate in spans of fpsMeasuringDelta seconds and shows it with memory figures,
 * a clock and a ping, in a full or a small window. Enabling the screen resets the figures and
 * starts the clock; Update then counts frames and, when a span is over, works out the rates and
 * has ShowLabels write them. After a reset isReset holds the counting back for PauseAfterReset
 * seconds. Both windows share one Move, which picks its window by isFullWindow.
 */
using System.Collections;
using System.Globalization;
using System.Net.NetworkInformation;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>
/// A developer's window over everything: frame rate, memory, clock and the way to the server. It is dragged about and never leaves the
/// screen.
/// </summary>
public sealed class UIShowFPS : UIBase
{
    private const float PauseAfterReset = 3, BeforePing = 0.5f;
    private const int Depth = 300;

    [Bind] public Widget FullWindow = null!;
    [Bind] public Widget MiniWindow = null!;
    [Bind] public Label Fps = null!;
    [Bind] public Label MiniFps = null!;
    [Bind] public Label MiniAllocatedMemoryForGraphicsDriver = null!;
    [Bind] public Label MiniTotalAllocatedMemory = null!;
    [Bind] public Label MiniTotalReservedMemory = null!;
    [Bind] public Label Average = null!;
    [Bind] public Label Max = null!;
    [Bind] public Label Min = null!;
    [Bind] public Label SysMemory = null!;
    [Bind] public Label TotalAllocatedMemory = null!;
    [Bind] public Label TotalReservedMemory = null!;
    [Bind] public Label TotalUnusedReservedMemory = null!;
    [Bind] public Label AllocatedMemoryForGraphicsDriver = null!;
    [Bind] public Label ScriptHeapUseSize = null!;
    [Bind] public Label ScriptHeapSize = null!;
    [Bind] public Label ScreenResolutionLabel = null!;
    [Bind] public Label TimeLabel = null!;
    [Bind] public Label PingAddress = null!;
    [Bind] public Label PingTime = null!;
    [Bind] public TextInput CustomInput = null!;
    /// <summary>
    /// Seconds of unscaled time in one span. A span ends with the first frame beyond it, so it
    /// lasts slightly longer.
    /// </summary>
    public float fpsMeasuringDelta = 2;

    private bool isReset, isMiniWindow, isFullWindow = true;
    private int m_FrameCount;
    /// <summary>
    /// Finished spans since the last reset, not frames.
    /// </summary>
    private ulong callCount;
    private float timePassed, m_FPS, minFps, maxFps;
    private double totalFps;
    private Routine? resetRoutine;

    public override bool IgnoreSetPanelDepth => true;

    /// <summary>
    /// Mean of the span rates: spans of 60 and 30 give 45. Before the first span ends it is 0,
    /// which avoids dividing by zero.
    /// </summary>
    private float AverageFps => callCount == 0 ? 0 : (float)(totalFps / callCount);

    /// <summary>
    /// Read only in OnOpened, so it has to be set before opening; reducing or double-clicking later
    /// doesn't change it.
    /// </summary>
    public void SetOpenWindowType(bool isMini) => isMiniWindow = isMini;

    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var window in new[] { FullWindow, MiniWindow })
        {
            var touches = window.GetOrAddComponent<TouchListener>();
            touches.Dragged += way => Move(way);
            touches.DoubleClicked += OnDoubleClickWindow;
        }
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (isMiniWindow)
            OnClickReduceWindow();
        else
            OnDoubleClickWindow();
    }

    protected override void OnEnable()
    {
        OnClickReset();
        StartRoutine(CoClock());
    }

    private IEnumerator CoClock()
    {
        while (true)
        {
            TimeLabel.Text = ServerClock.Now.ToString("D", CultureInfo.CurrentCulture) + "\n"
                + ServerClock.Now.ToString("T", CultureInfo.CurrentCulture);
            yield return new WaitSeconds(1);
        }
    }

    public void OnClickReset()
    {
        m_FPS = 0;
        minFps = 0;
        maxFps = 0;
        totalFps = 0;
        callCount = 0;
        m_FrameCount = 0;
        timePassed = 0;
        isReset = true;
        ShowLabels();
        // An earlier reset may still be waiting. Left running, it would clear isReset before the
        // new pause is over.
        StopRoutine(resetRoutine);
        resetRoutine = StartRoutine(CoReset());
    }

    private IEnumerator CoReset()
    {
        yield return new WaitRealSeconds(PauseAfterReset);
        isReset = false;
    }

    public void OnClickClose() => UIManager.Instance.Close(this);

    public void OnClickReduceWindow() => Show(isFull: false);

    public void OnDoubleClickWindow() => Show(isFull: true);

    private void Show(bool isFull)
    {
        isFullWindow = isFull;
        FullWindow.SceneObject.SetActive(isFull);
        MiniWindow.SceneObject.SetActive(!isFull);
        // A move by nothing still clamps. The window now shown wasn't dragged while hidden, and
        // the screen may have another size since.
        Move(default);
    }

    /// <summary>No further than the edges.</summary>
    private void Move(Vector2 way)
    {
        var (window, room) = (isFullWindow ? FullWindow : MiniWindow, UIManager.Instance.screenRoot.LocalBox);
        var at = window.Transform.LocalPosition + new Vector3(way, 0);
        var (halfWidth, halfHeight) = (window.Width / 2, window.Height / 2);
        // The position is taken as the window's centre: in a room from -640 to 640, a window 200
        // wide stays between -540 and 540. If it is wider than the room, the upper limit would
        // fall below the lower one and Math.Clamp would throw; Math.Max makes both equal, which
        // lines up the left edge, or the bottom one for height.
        window.Transform.LocalPosition =
            new Vector3(Math.Clamp(at.X, room.Left + halfWidth, Math.Max(room.Left + halfWidth, room.Right - halfWidth)),
                Math.Clamp(at.Y, room.Bottom + halfHeight, Math.Max(room.Bottom + halfHeight, room.Top - halfHeight)), 0);
    }

    protected override void Update()
    {
        if (isReset)
            return;
        m_FrameCount++;
        timePassed += Time.UnscaledDelta;
        // Written again on each counted frame, so a depth set elsewhere doesn't last.
        if (GetComponent<Panel>() is Panel panel)
            panel.Depth = Depth;
        if (timePassed <= fpsMeasuringDelta)
            return;
        // Divided by the time really passed, not by the nominal span: 123 frames in 2.05 seconds
        // give 60.
        m_FPS = m_FrameCount / timePassed;
        totalFps += m_FPS;
        callCount++;
        maxFps = Math.Max(maxFps, m_FPS);
        // A minimum of 0 means that nothing is measured yet, so the first rate replaces it instead
        // of being compared with it.
        if (m_FPS > 0)
            minFps = minFps == 0 ? m_FPS : Math.Min(minFps, m_FPS);
        m_FrameCount = 0;
        timePassed = 0;
        ShowLabels();
    }

    /// <summary>
    /// The limit is 1025 MB. Below it whole megabytes are shown, with the rest cut off, so 1024 MB
    /// still reads "1024 MB"; from there on it is gigabytes, and 1536 MB reads "1.50 GB".
    /// </summary>
    private static string Megabytes(long bytes) =>
        bytes < 1074790400 ? $"{bytes / 1048576} MB" : string.Create(CultureInfo.InvariantCulture, $"{bytes / 1048576 / 1024f:F2} GB");

    private void ShowLabels()
    {
        // Describes the heap as the last garbage collection left it, so the figures taken from it
        // stand still between collections. GetTotalMemory(false) below is a current estimate and
        // forces no collection.
        var memory = GC.GetGCMemoryInfo();
        Fps.Text = MiniFps.Text = Rate("FPS : ", m_FPS);
        Average.Text = Rate("Avg : ", AverageFps);
        Max.Text = Rate("Max : ", maxFps);
        Min.Text = Rate("Min : ", minFps);
        SysMemory.Text = string.Create(CultureInfo.InvariantCulture, $"System : {Machine.MemoryMegabytes / 1024f:F2} GB");
        TotalAllocatedMemory.Text = MiniTotalAllocatedMemory.Text = "Allocated : " + Megabytes(Environment.WorkingSet);
        TotalReservedMemory.Text = MiniTotalReservedMemory.Text = "Reserved : " + Megabytes(memory.TotalCommittedBytes);
        TotalUnusedReservedMemory.Text = "Unused Reserved : " + Megabytes(Math.Max(0, memory.TotalCommittedBytes - memory.HeapSizeBytes));
        AllocatedMemoryForGraphicsDriver.Text = "Graphics Driver : " + Megabytes(Texture.BytesOnCard);
        MiniAllocatedMemoryForGraphicsDriver.Text = "G-Driver : " + Megabytes(Texture.BytesOnCard);
        ScriptHeapUseSize.Text = "Heap used : " + Megabytes(GC.GetTotalMemory(false));
        ScriptHeapSize.Text = "Heap : " + Megabytes(memory.HeapSizeBytes);
        ScreenResolutionLabel.Text = $"{Screen.Width} x {Screen.Height}";

        static string Rate(string caption, float rate) => caption + rate.ToString("N2", CultureInfo.InvariantCulture);
    }

    /// <summary>A limit that is no number is ignored.</summary>
    public void OnClickInput()
    {
        OnClickReset();
        // NumberStyles.None admits digits only: "60" sets the limit, while "-1", " 60", an empty
        // text, 0 or a number too large for an int leave it as it was. The figures are reset in
        // either case.
        if (int.TryParse(CustomInput.Value, NumberStyles.None, CultureInfo.InvariantCulture, out var limit) && limit > 0)
            Time.TargetFrameRate = limit;
    }

    public void OnClickPing() => StartRoutine(CoPing());

    private IEnumerator CoPing()
    {
        PingAddress.Text = PingTime.Text = "???";
        yield return new WaitRealSeconds(BeforePing);
        if (!Uri.TryCreate(AssetHost.ConnectionGroup()?.AddressablesCatalogUrlRoot, UriKind.Absolute, out var root))
            yield break;
        // Runs on the thread pool, so that looking up the host and waiting up to 5000 ms for the
        // reply don't hold up the frames being measured.
        var answer = Task.Run(async () =>
        {
            using var ping = new Ping();
            return await ping.SendPingAsync(root.Host, 5000);
        });
        yield return answer;
        // Result would throw for a failed task, so success is asked first. After a failure or a
        // timeout both labels keep their question marks.
        if (answer is { IsCompletedSuccessfully: true, Result.Status: IPStatus.Success })
        {
            PingAddress.Text = "Address : " + root.Host;
            PingTime.Text = $"Time : {answer.Result.RoundtripTime}ms";
        }
    }
}
