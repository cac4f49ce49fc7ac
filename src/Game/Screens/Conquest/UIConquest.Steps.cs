using System.Collections;

namespace Zorv.Screens;

// From step to step, and to the challenge and back.
public sealed partial class UIConquest
{
    /// <summary>Seconds for which the window must keep its size.</summary>
    private const float ResizeRest = 0.4f;

    private readonly Dictionary<int, long> cameraSettings = [];
    private float resizedAt;

    public bool HasStep(int step) => StepRow(step) != null;

    public bool IsSameMap(int step) => IsSameMap(CurrentStageDifficulty, step);

    private bool IsSameMap(StageDifficulty difficulty, int step) =>
        Conquest.MapDataContainer?.IsSameMap(difficulty, step, CurrentStageDifficulty, CurrentViewingStep) == true;

    public int StepOf(long tileUniqueId) => Conquest.MapDataContainer?.GetStep(CurrentStageDifficulty, tileUniqueId) ?? -1;

    private void ShowStep(int step)
    {
        if (HasStep(step) && !news.IsTelling)
            GoTo(CurrentStageDifficulty, step);
    }

    /// <summary>Back from the challenge it is the step from which the player went there.</summary>
    private void SwitchDifficulty()
    {
        var other = CurrentStageDifficulty == StageDifficulty.VeryHard ? StageDifficulty.Normal : StageDifficulty.VeryHard;
        if (!news.IsTelling && StepsOf(other) > 0)
            GoTo(other, Math.Clamp(Seen.CurrentViewingStepDict!.GetValueOrDefault(other), 0, StepsOf(other) - 1));
    }

    /// <summary>Another file is another map, for which the screen opens anew.</summary>
    internal void GoTo(StageDifficulty difficulty, int step)
    {
        UnselectTileVisual();
        var isSame = IsSameMap(difficulty, step);
        CurrentStageDifficulty = difficulty;
        CurrentViewingStep = step;
        SaveView();
        if (isSame)
        {
            InitCamera(false);
            RefreshConquestUI();
        }
        else
        {
            UIManager.Instance.StartRoutine(CoReopen());
        }
    }

    private IEnumerator CoReopen()
    {
        using var hold = InputProtecter.Hold(InputLayer.UIOpen);
        UIManager.Instance.Close(this);
        yield return UIManager.Instance.Open<UIConquest>();
    }

    // The map is laid out for the window's shape.

    protected override void OnEnable()
    {
        resizedAt = 0;
        GraphicsManager.Instance.OnScreenResolutionChanged += NoteSize;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (GraphicsManager.IsAlive)
            GraphicsManager.Instance.OnScreenResolutionChanged -= NoteSize;
    }

    private void NoteSize() => resizedAt = Time.UnscaledNow;

    protected override void Update() => FollowSize();

    /// <summary>Once, when the size rests, no show plays and nothing lies over the map.</summary>
    private void FollowSize()
    {
        if (resizedAt == 0 || Time.UnscaledNow - resizedAt < ResizeRest || news.IsTelling || Map == null
            || !UIManager.CanInputLayer.CanInput || !UIManager.Instance.IsTop(this))
            return;
        resizedAt = 0;
        InitCamera(true);
    }
}
