using System.Collections;
using System.Globalization;

namespace Zorv.Presentation;

/// <summary>
/// What one track of a scene's skeleton plays. In a template: track, clip, and if wanted the fading time and "loop", as "2 Wave 0.3 loop".
/// Without a time, or with 0, a state begins with the skeleton's own.
/// </summary>
public sealed record SpineSceneAnimationTrack(int TrackIndex, string AnimationName, float MixDuration, bool IsLoop)
{
    /// <summary>How it fades in doesn't make it another track.</summary>
    public bool Equals(SpineSceneAnimationTrack? other) =>
        other is not null && TrackIndex == other.TrackIndex && AnimationName == other.AnimationName && IsLoop == other.IsLoop;

    public override int GetHashCode() => HashCode.Combine(TrackIndex, AnimationName, IsLoop);

    public static SpineSceneAnimationTrack Parse(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length is < 2 or > 4)
            throw new FormatException(" (it needs a track and a clip)");
        var isLoop = words[^1] == "loop";
        return new(int.Parse(words[0], CultureInfo.InvariantCulture), words[1],
            words.Length > (isLoop ? 3 : 2) ? float.Parse(words[2], CultureInfo.InvariantCulture) : 0, isLoop);
    }
}

/// <summary>One state of a scene: what is seen and heard in it, and what follows when it is touched.</summary>
public sealed class SpineSceneActor : Behaviour, ITouchHandler
{
    public string StateName = "";

    /// <summary>The scene may begin with it.</summary>
    public bool IsIdle;

    /// <summary>Seconds between two idle lines.</summary>
    public float minDuration;
    public float maxDuration;

    /// <summary>Without one she can't be touched here and doesn't speak.</summary>
    public string StateAfterInteraction = "";
    public DialogCategory dialogCategory;
    public long characterId;
    public SceneObject? emoticonParent;
    public SceneObject? fxEnterRoot;
    public SceneObject? fxExitRoot;

    /// <summary>Seconds from the interaction's end.</summary>
    public float fxExitTimeOffset = -0.5f;
    public List<SpineSceneAnimationTrack> IdleTracks = [];
    public List<SpineSceneAnimationTrack> InteractionTracks = [];

    /// <summary>Lines without a pause would begin in each frame.</summary>
    private const float ShortestPause = 1;

    private SpineScenePlayer? spineScenePlayer;
    private ChatDialog? chatDialog;
    private TouchArea? area;
    private Routine? playIdleDialogRoutine;

    public IEnumerable<SpineSceneAnimationTrack> Tracks => IdleTracks.Concat(InteractionTracks);

    public float Duration => Math.Max(ShortestPause, float.Lerp(minDuration, maxDuration, Random.Shared.NextSingle()));

    protected override void OnCreate()
    {
        spineScenePlayer = SceneObject.GetComponentInParent<SpineScenePlayer>();
        chatDialog = GetComponentInChildren<ChatDialog>(includeInactive: true);
        area = GetComponent<TouchArea>();
        if (StateAfterInteraction == "" && area != null)
            area.Enabled = false;
    }

    protected override void OnEnable()
    {
        if (emoticonParent != null)
            emoticonParent.SetActive(false);
        EnableFxEnter(true);
        EnableFxExit(false);
    }

    public void EnableFxEnter(bool isOn)
    {
        if (fxEnterRoot != null)
            fxEnterRoot.SetActive(isOn);
    }

    public void EnableFxExit(bool isOn)
    {
        if (fxExitRoot != null)
            fxExitRoot.SetActive(isOn);
    }

    void ITouchHandler.OnClick()
    {
        StopRoutine(playIdleDialogRoutine);
        if (spineScenePlayer != null)
            spineScenePlayer.Interact(this);
    }

    public void PlayDialog(DialogCondition condition)
    {
        if (area is not { Enabled: true } || chatDialog == null)
            return;
        chatDialog.Clear(false);
        chatDialog.Init(dialogCategory, characterId, condition, null);
        chatDialog.StartDialog(true);
        if (condition != DialogCondition.Enter)
            return;
        StopRoutine(playIdleDialogRoutine);
        playIdleDialogRoutine = StartRoutine(CoPlayIdleDialog());
    }

    private IEnumerator CoPlayIdleDialog()
    {
        while (true)
        {
            yield return new WaitSeconds(Duration);
            chatDialog!.StartDialog(false);
        }
    }

    /// <summary>`duration` is how long her answer lasts.</summary>
    public void Interact(float duration)
    {
        PlayDialog(DialogCondition.Exit);
        if (emoticonParent != null && spineScenePlayer != null)
        {
            var scale = spineScenePlayer.SceneScale;
            emoticonParent.Transform.LocalScale = new(1 / scale.X, 1 / scale.Y, 1 / scale.Z);
            emoticonParent.SetActive(true);
        }
        StartRoutine(CoShowExit(duration + fxExitTimeOffset));
    }

    private IEnumerator CoShowExit(float delay)
    {
        if (delay > 0)
            yield return new WaitSeconds(delay);
        EnableFxExit(true);
    }
}
