/*
 * Records a signature as strokes on a paper, or replays one, and then hands over to the scene that
 * follows. Enabling it leads to Standby, from where a press on the paper starts Drawing and the
 * skip button starts AutoPlay; both end in Finish, which acts only once until the next enabling.
 * While drawing, each point goes into the visible stroke and into strokeDataList, which is what
 * the file stores and what a replay reads. Finish saves if asked to, copies the strokes onto the
 * next paper and calls OnFinish after a delay. PaperCollider has to be set before the object is
 * enabled, and IsNextTimelineSSR before the signature ends.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>One point of a signature, in the paper's own frame.</summary>
public sealed record StrokePosition(int Index, Vector3 Position);

/// <summary>
/// The player signs with a finger. It ends by itself: after a while, after a pause, or after the last stroke. A player that skips sees
/// the last signature again.
/// </summary>
public sealed class GachaSignature : Behaviour, ITouchHandler
{
    /// <summary>
    /// Standby is the only mode that leads to Drawing or AutoPlay. Finished is left only by
    /// enabling the object again.
    /// </summary>
    public enum Mode
    {
        NotInitialized = 0,
        AutoPlay = 1,
        Standby = 2,
        Drawing = 3,
        Finished = 4,
    }

    private const string DefaultSignature = "Gacha/DefaultSignature.json";

    /// <summary>Of the paper's units: a finger that rests writes nothing.</summary>
    private const float LeastStep = 3;

    /// <summary>
    /// Counted from the first stroke, not from the opening: a player who hasn't begun has no limit.
    /// </summary>
    public float TimeoutSec = 3;
    /// <summary>
    /// Counted from the moment the finger is lifted; the next press on the paper stops it.
    /// </summary>
    public float MaxInputIntervalSec = 0.7f;
    public int MaxStrokeIndex = 8;
    public float AfterSignDelay = 0.5f;

    /// <summary>Copied for each stroke.</summary>
    [Bind(Optional = true)] public SignatureStroke? trailTemplate;

    /// <summary>The papers of the scene that follows, onto which the ink is carried over.</summary>
    public Widget? nextTimelinePaperNormal, nextTimelinePaperSSR;

    /// <summary>
    /// The strokes on this paper and their copies on the next one. Both stay after the end and are
    /// destroyed when this object is enabled again.
    /// </summary>
    private readonly List<SignatureStroke> createdTrailList = [], bakedTrailList = [];
    /// <summary>
    /// The points of all strokes in one list; the index in each point tells where a new stroke
    /// begins.
    /// </summary>
    private List<StrokePosition> strokeDataList = [];
    /// <summary>
    /// The stroke under the finger, null between two strokes. Update does nothing while it is null.
    /// </summary>
    private SignatureStroke? trailCursor;
    private Routine? mainTimer, intervalTimer;
    private float intervalTimerStartTime;
    /// <summary>
    /// The index of the latest stroke, -1 before the first.
    /// </summary>
    private int strokeIndex = -1;

    public Mode CurrentMode { get; private set; }

    public Action? OnFinish { get; set; }

    public bool IsNextTimelineSSR { get; set; }

    /// <summary>Whether this account has signed before.</summary>
    public bool HasSavedSignature { get; private set; }

    /// <summary>The paper to write on.</summary>
    public Widget? PaperCollider { get; set; }

    private static string Account =>
        ZorvAccount.Instance.AccountInfo.AccountServerId.ToString(System.Globalization.CultureInfo.InvariantCulture);

    public static string SignatureFileName => $"{Account}SignatureSaveData.json";

    public static string SignatureFilePath => Path.Combine(GameMain.PersistentDataPath, SignatureFileName);

    /// <summary>
    /// True only while the player draws. After Finish it is false even for a new signature, so it
    /// has to be asked earlier.
    /// </summary>
    public bool IsDrawNewSignature() => CurrentMode == Mode.Drawing;

    protected override void OnEnable()
    {
        Clear(createdTrailList);
        Clear(bakedTrailList);
        CurrentMode = Mode.NotInitialized;
        strokeIndex = -1;
        trailCursor = null;
        strokeDataList = [];
        // Read before the paper is checked, so that HasSavedSignature is right even when the
        // signature ends at once.
        LoadSavedData();
        if (trailTemplate == null || PaperCollider == null)
        {
            // Nothing to write on: the draw goes on without it.
            Finish(false, 0);
            return;
        }
        trailTemplate.SceneObject.SetActive(false);
        CurrentMode = Mode.Standby;
    }

    protected override void OnDisable() => strokeDataList = [];

    private static void Clear(List<SignatureStroke> strokes)
    {
        foreach (var stroke in strokes)
            if (stroke != null)
                Destroy(stroke.SceneObject);
        strokes.Clear();
    }

    // The file. One that can't be read counts as none.

    private void LoadSavedData()
    {
        HasSavedSignature = false;
        try
        {
            // A missing file, another account's data, an empty list or a null point in it all
            // leave HasSavedSignature false and strokeDataList empty.
            if (!File.Exists(SignatureFilePath)
                || JsonService.DeserializePlainObject<Dictionary<string, List<StrokePosition>>>(
                    File.ReadAllText(SignatureFilePath)) is not Dictionary<string, List<StrokePosition>> saved
                || saved.GetValueOrDefault(Account) is not { Count: > 0 } strokes || strokes.Contains(null!))
                return;
            HasSavedSignature = true;
            strokeDataList = strokes;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or Newtonsoft.Json.JsonException
            or FormatException)
        {
            Log.Warning($"The signature in '{SignatureFileName}' can't be read: {error.Message}");
        }
    }

    private void Save() =>
        SafeFile.TryReplace(SignatureFilePath,
            JsonService.SerializePlainObjectDefaultValueInclude(new Dictionary<string, List<StrokePosition>> { [Account] = strokeDataList })
                + "\n");

    private static List<StrokePosition> LoadDefault()
    {
        // Without the file the list is empty: the replay then draws nothing and ends after the
        // usual delay.
        var file = Folders.Inside(Folders.BuiltIn, DefaultSignature);
        return File.Exists(file) ? JsonService.DeserializePlainObject<List<StrokePosition>>(File.ReadAllText(file)) ?? [] : [];
    }

    // Drawing.

    private bool InputToPaperWorldHitPosition(out Vector2 point)
    {
        point = default;
        if (PaperCollider == null)
            return false;
        // From the screen to the world and on to the paper's own frame. Points in that frame don't
        // depend on where the paper stands, so they can be saved and put on another paper.
        var at = PaperCollider.Transform.ToLocal(
            InterfaceRoot.ScreenToWorld(new Vector2(InputWrapper.GetInputPosition().X, InputWrapper.GetInputPosition().Y)));
        point = new Vector2(at.X, at.Y);
        return PaperCollider.LocalBox.Contains(point);
    }

    void ITouchHandler.OnPress(bool isDown)
    {
        if (isDown)
            OnPressDown();
    }

    /// <summary>Followed by itself: the skip button closes under the first stroke, and that ends every drag.</summary>
    protected override void Update()
    {
        if (CurrentMode != Mode.Drawing || trailCursor == null)
            return;
        // A finger that rests counts as a drag too; the stroke ends only when no touch is left
        // that hasn't ended.
        if (Input.Touches.Any(static touch => touch.Phase != TouchPhase.Ended))
            OnDrag();
        else
            OnPressRelease();
    }

    private void OnPressDown()
    {
        trailCursor = null;
        // A press beside the paper neither starts the signature nor stops the timer of the pause.
        if (!InputToPaperWorldHitPosition(out var point))
            return;
        switch (CurrentMode)
        {
            case Mode.Drawing:
                // The player goes on writing, so the pause that began with the last release no
                // longer counts. The main timer keeps running.
                StopRoutine(intervalTimer);
                break;
            case Mode.Standby:
                // A new one begins; the saved one stays until it is complete.
                strokeDataList = [];
                mainTimer = StartRoutine(CoMainTimer());
                CurrentMode = Mode.Drawing;
                break;
            default:
                return;
        }
        // With a maximum of 8 the strokes 0 to 8 are taken, and the press after them ends the
        // signature without leaving ink.
        if (strokeIndex >= MaxStrokeIndex)
        {
            Finish(true, AfterSignDelay);
            return;
        }
        strokeIndex++;
        trailCursor = NewStroke(PaperCollider!, createdTrailList);
        // The stroke has its first point at once; OnDrag relies on that when it looks at the last
        // one.
        Record(point);
    }

    private void OnDrag()
    {
        // Squares are compared, which saves the root: a point must be more than 3 units from the
        // last one. Points beside the paper are left out, so a finger that comes back is joined to
        // its last point by a straight line.
        if (InputToPaperWorldHitPosition(out var point) && Vector2.DistanceSquared(point, trailCursor!.Points[^1]) > LeastStep * LeastStep)
            Record(point);
    }

    private void OnPressRelease()
    {
        // A tap without movement is a small square.
        if (trailCursor!.Points is [var at])
            foreach (var corner in new[] { new Vector2(1, 0), new Vector2(1, 1), new Vector2(0, 1), Vector2.Zero })
                Record(at - corner * 1.1f * trailCursor.Thickness / 2);
        trailCursor = null;
        intervalTimer = StartRoutine(CoIntervalTimer());
    }

    private void Record(Vector2 point)
    {
        // The ink and the data get the same point, so that a replay looks like what was drawn.
        trailCursor!.Add(point);
        strokeDataList.Add(new(strokeIndex, new Vector3(point, 0)));
    }

    private SignatureStroke NewStroke(Widget paper, List<SignatureStroke> list)
    {
        var stroke = SceneObject.Instantiate(trailTemplate!, paper.Transform);
        stroke.Transform.LocalPosition = Vector3.Zero;
        stroke.SceneObject.SetActive(true);
        list.Add(stroke);
        return stroke;
    }

    private IEnumerator CoMainTimer()
    {
        yield return new WaitRealSeconds(TimeoutSec);
        // The time without a finger counts towards the delay. Lifted 0.2 seconds ago, 0.3 of the
        // 0.5 seconds remain; with the finger still down it is the full 0.5.
        var rest = trailCursor != null ? 0 : Time.UnscaledNow - intervalTimerStartTime;
        Finish(true, rest >= MaxInputIntervalSec ? AfterSignDelay : Math.Clamp(AfterSignDelay - rest, 0, AfterSignDelay));
    }

    private IEnumerator CoIntervalTimer()
    {
        intervalTimerStartTime = Time.UnscaledNow;
        yield return new WaitRealSeconds(MaxInputIntervalSec);
        // The pause has already been waited for and is taken off the delay: 0.5 less 0.7 gives 0,
        // so the end follows at once.
        Finish(true, Math.Max(0, AfterSignDelay - MaxInputIntervalSec));
    }

    // Watching.

    public void OnClickSkip()
    {
        if (CurrentMode != Mode.Standby)
            return;
        // Leaving Standby keeps a second click from starting another replay, and a press from
        // starting a stroke.
        CurrentMode = Mode.AutoPlay;
        if (!HasSavedSignature)
            strokeDataList = LoadDefault();
        StartRoutine(CoPlay());
    }

    private IEnumerator CoPlay()
    {
        var last = -1;
        SignatureStroke? stroke = null;
        foreach (var point in strokeDataList)
        {
            // A higher index begins a new stroke: points with 0, 0, 1 make two strokes, the first
            // of two points. One point is added each frame.
            if (point.Index > last || stroke == null)
                stroke = NewStroke(PaperCollider!, createdTrailList);
            last = point.Index;
            stroke.Add(new Vector2(point.Position.X, point.Position.Y));
            yield return null;
        }
        Finish(false, AfterSignDelay);
    }

    // The end.

    public void Finish(bool saveInput, float afterDelay)
    {
        // Both timers, the last press and the replay can get here; the first one decides, and the
        // rest change nothing.
        if (CurrentMode == Mode.Finished)
            return;
        StopRoutine(mainTimer);
        StopRoutine(intervalTimer);
        CurrentMode = Mode.Finished;
        if (saveInput)
            Save();
        CarryOver();
        // Goes on when this object is hidden meanwhile.
        UIManager.Instance.StartRoutine(CoFinishFx(afterDelay));
    }

    private void CarryOver()
    {
        if ((IsNextTimelineSSR ? nextTimelinePaperSSR : nextTimelinePaperNormal) is Widget next && next != null)
            foreach (var stroke in createdTrailList)
                NewStroke(next, bakedTrailList).TakeOver(stroke);
    }

    private IEnumerator CoFinishFx(float afterDelay)
    {
        yield return new WaitRealSeconds(afterDelay);
        OnFinish?.Invoke();
        // The callback may have destroyed this object, which then can't be hidden any more.
        if (this != null)
            SceneObject.SetActive(false);
    }
}
