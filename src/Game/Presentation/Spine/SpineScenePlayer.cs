/*
 * Runs the `SpineSceneActor` children as the states of one skeleton, with `CurrentActor` as the
 * present one. `SetAnimation` clears the old state's tracks, plays the new one's idle tracks and
 * switches its object on. A touched actor calls `Interact`, which plays the interaction tracks,
 * waits for the longest and then enters the actor's `StateAfterInteraction`. `interactionRoutine`
 * keeps a second touch out meanwhile, and derived classes follow along through the two virtual
 * methods.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A scene with one skeleton that is always in one of several states. A touch leads from one to the next.</summary>
public class SpineScenePlayer : Behaviour
{
    public SkeletonPlayer? SceneAnimation;
    public ZorvButton? ChangeStateButton;

    private SpineSceneActor[] spineSceneActors = [];
    private SpineSceneActor[] idleActors = [];
    private Routine? interactionRoutine;

    protected SpineSceneActor? CurrentActor { get; private set; }

    public Vector3 SceneScale => SceneAnimation == null ? Vector3.One : SceneAnimation.Transform.LocalScale;

    protected override void OnCreate()
    {
        // Inactive ones count too, since the states that aren't current are switched off.
        spineSceneActors = [.. SceneObject.GetComponentsInChildren<SpineSceneActor>(includeInactive: true)];
        idleActors = [.. spineSceneActors.Where(static actor => actor.IsIdle)];
        if (ChangeStateButton != null)
            ChangeStateButton.onClick.Add(ChangeState);
    }

    protected override void OnEnable()
    {
        foreach (var actor in spineSceneActors)
        {
            actor.SceneObject.SetActive(false);
            actor.EnableFxEnter(false);
            actor.EnableFxExit(false);
        }
        if (idleActors.Length > 0)
            SetAnimation(idleActors[Random.Shared.Next(idleActors.Length)]);
    }

    protected override void OnDisable()
    {
        // The change of state that was pending is dropped, and `OnInteractionFinished` isn't
        // called for it.
        StopRoutine(interactionRoutine);
        interactionRoutine = null;
    }

    /// <summary>Nothing for an unknown state.</summary>
    public void SetAnimation(string stateName) => SetAnimation(Array.Find(spineSceneActors, actor => actor.StateName == stateName));

    private void SetAnimation(SpineSceneActor? actor)
    {
        // Leaves before anything is cleared, so an unknown state keeps the current one playing.
        if (actor == null || SceneAnimation is not SkeletonPlayer scene || !scene.Initialize())
            return;
        if (CurrentActor != null)
        {
            // Covers idle and interaction tracks, and comes before the new ones are set: both
            // states may use the same track number, and emptying later would remove the new clip.
            foreach (var track in CurrentActor.Tracks)
                scene.Tracks!.SetEmpty(track.TrackIndex, 0);
            CurrentActor.SceneObject.SetActive(false);
        }
        // A time of 0 becomes null here, which asks for the skeleton's own fading; "2 Wave" gives
        // null and "2 Wave 0.3" gives 0.3. `Interact` passes 0 on as it is.
        foreach (var track in actor.IdleTracks)
            Set(track, track.MixDuration == 0 ? null : track.MixDuration);
        CurrentActor = actor;
        actor.SceneObject.SetActive(true);
        actor.PlayDialog(DialogCondition.Enter);
        Log.Message(actor.StateName);
        OnAnimationSet();
    }

    /// <summary>Seconds that the clip lasts; 0 for one that the skeleton doesn't have.</summary>
    private float Set(SpineSceneAnimationTrack track, float? mix)
    {
        if (SceneAnimation!.Tracks!.Set(track.TrackIndex, track.AnimationName, track.IsLoop, mix) is TrackEntry entry)
            return entry.Clip.Duration;
        Log.Warning($"The scene '{Name}' has no clip '{track.AnimationName}'.");
        return 0;
    }

    public void Interact(SpineSceneActor actor)
    {
        if (interactionRoutine is { IsDone: false } || CurrentActor == null)
            return;
        var length = 0f;
        // The longest clip decides: 1.2 and 2 seconds give 2, a missing clip adds 0, and a looping
        // one counts a single round.
        foreach (var track in CurrentActor.InteractionTracks)
            length = Math.Max(length, Set(track, track.MixDuration));
        actor.Interact(length);
        interactionRoutine = StartRoutine(CoInteract(actor, length));
    }

    private IEnumerator CoInteract(SpineSceneActor actor, float length)
    {
        yield return new WaitSeconds(length);
        // If no state has that name the scene stays as it is, yet `OnInteractionFinished` is still
        // called.
        SetAnimation(actor.StateAfterInteraction);
        OnInteractionFinished();
    }

    private void ChangeState()
    {
        // The current state may not be an idle one, in which case all idle states are candidates.
        // With fewer than two idle states the button does nothing.
        var others = idleActors.Where(actor => actor != CurrentActor).ToArray();
        if (idleActors.Length < 2 || others.Length == 0)
            return;
        // Otherwise a waiting interaction would soon replace the state chosen here.
        StopRoutine(interactionRoutine);
        SetAnimation(others[Random.Shared.Next(others.Length)]);
    }

    /// <summary>A state has begun.</summary>
    protected virtual void OnAnimationSet()
    {
    }

    /// <summary>A touch has led to the next state.</summary>
    protected virtual void OnInteractionFinished()
    {
    }
}
