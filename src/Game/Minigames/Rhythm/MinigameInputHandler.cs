namespace Zorv.Minigames;

/// <summary>
/// Which half of the screen saw what: a row for the left, the right and both together, a column for each phase of a touch.
/// </summary>
public sealed class MinigameInputHandler(MinigameRhythmLogicManager manager)
{
    public const int Left = 0, Right = 1, Both = 2;
    public const int Began = (int)TouchPhase.Began, Moved = (int)TouchPhase.Moved, Stationary = (int)TouchPhase.Stationary;

    /// <summary>Two fingers within so many seconds are one touch of both.</summary>
    private const float Together = 0.055f;

    private readonly bool[,] inputBits = new bool[3, 5];
    private readonly float[] lastInputTime = new float[2], lastFlickTime = new float[2];

    /// <summary>Once a frame.</summary>
    public static event Action<bool[,]>? InputEvent;

    public void Initialize()
    {
        InputEvent += manager.Judge.EvaluateInput;
        MinigameRhythmLogicManager.BroadcastJudgeResult += ResetLastInput;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents += UnsubscribeEvent;
    }

    public void DetectRhythmInput()
    {
        Array.Clear(inputBits);
        var touches = Input.Touches;
        for (var i = 0; i < touches.Count; i++)
        {
            // Windows change their width in the middle of a song.
            var lane = touches[i].Position.X <= Screen.Width / 2 ? Left : Right;
            var phase = touches[i].Phase;
            inputBits[lane, (int)phase] = true;
            if (phase == TouchPhase.Began)
                inputBits[Both, Began] = IsTogether(lastInputTime, lane);
            else if (phase == TouchPhase.Moved)
                inputBits[Both, Moved] = IsTogether(lastFlickTime, lane);
        }
        inputBits[Both, Stationary] = IsHeld(Left) && IsHeld(Right);
        InputEvent?.Invoke(inputBits);
    }

    private bool IsHeld(int lane) => inputBits[lane, Stationary] || inputBits[lane, Moved];

    private bool IsTogether(float[] times, int lane)
    {
        times[lane] = manager.GetCurrentMusicTime();
        return MathF.Abs(times[lane] - times[1 - lane]) < Together;
    }

    /// <summary>What has been judged counts for no other note.</summary>
    public void ResetLastInput(JudgeGrade judgeGrade, NoteLine noteLine, bool isLongStart)
    {
        Array.Clear(lastInputTime);
        Array.Clear(lastFlickTime);
    }

    public void UnsubscribeEvent()
    {
        InputEvent -= manager.Judge.EvaluateInput;
        MinigameRhythmLogicManager.BroadcastJudgeResult -= ResetLastInput;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents -= UnsubscribeEvent;
    }
}
