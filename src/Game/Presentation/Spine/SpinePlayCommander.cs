/*
 * Ties the playing of clips to an object's enabling and disabling. The first commander goes
 * through a `SpineBase` and its idle handling, while the second sets one track of a
 * `SkeletonPlayer` directly. They share `DisableActionType`, but `StopTrack` returns the first
 * one's target to idle and only empties the chosen track for the second.
 */
namespace Zorv.Presentation;

/// <summary>Lets a character play a clip when this object appears, and perhaps another one when it goes.</summary>
public sealed class SpinePlayCommander : Behaviour
{
    public enum DisableActionType
    {
        None = 0,

        /// <summary>The character returns to her idle.</summary>
        StopTrack = 1,
        PlayOnDisable = 2,
    }

    public SpineBase? spine;
    public bool PlayOnEnable = true;
    public string OnEnableClipName = "";
    public DisableActionType actionOnDisable;
    public string OnDisableClipName = "";

    protected override void OnEnable()
    {
        if (PlayOnEnable)
            PlayClipForOnEnable();
    }

    protected override void OnDisable()
    {
        if (actionOnDisable == DisableActionType.PlayOnDisable)
            PlayClipForOnDisable();
        else if (actionOnDisable == DisableActionType.StopTrack && spine != null)
            spine.ReturnToIdle();
    }

    public void PlayClipForOnEnable() => Play(OnEnableClipName);

    public void PlayClipForOnDisable() => Play(OnDisableClipName);

    private void Play(string clipName)
    {
        if (spine == null)
            return;
        // For a character the talk call returns her to idle before the clip begins, so what played
        // earlier doesn't mix with it. Others get the clip without that step.
        if (spine is SpineCharacter)
            spine.PlayTalkAnimation(clipName);
        else
            spine.PlaySpineAnimation(clipName, true);
    }
}

/// <summary>As `SpinePlayCommander`, for a skeleton that is no character.</summary>
public sealed class SpineRawPlayCommander : Behaviour
{
    public SkeletonPlayer? skeletonAnimation;
    public int track;
    public string EnableClip = "";
    public bool EnableLoop;
    public float EnableMix;
    public SpinePlayCommander.DisableActionType actionOnDisable;
    public string DisableClip = "";
    public bool DisableLoop;
    public float DisableMix;

    /// <summary>
    /// There is no switch such as `PlayOnEnable` here; an empty `EnableClip` plays nothing.
    /// </summary>
    protected override void OnEnable() => Play(EnableClip, EnableLoop, EnableMix);

    protected override void OnDisable()
    {
        // Stopping doesn't initialize the player as playing does: without tracks there is nothing
        // to empty. `DisableMix` serves both cases.
        if (actionOnDisable == SpinePlayCommander.DisableActionType.PlayOnDisable)
            Play(DisableClip, DisableLoop, DisableMix);
        else if (actionOnDisable == SpinePlayCommander.DisableActionType.StopTrack
            && skeletonAnimation is { Tracks: SkeletonTracks tracks })
            tracks.SetEmpty(track, DisableMix);
    }

    private void Play(string clip, bool loop, float mix)
    {
        // The order matters: an empty name ends it without a warning, and `Tracks` is read only
        // after `Initialize` has succeeded. The warning is thus kept for a name that the skeleton
        // doesn't know.
        if (clip != "" && skeletonAnimation is SkeletonPlayer player && player.Initialize()
            && player.Tracks!.Set(track, clip, loop, mix) == null)
            Log.Warning($"The skeleton of '{player.Name}' has no clip '{clip}'.");
    }
}
