/*
 * Acts on the figure bound to a track: one clip crossfades its animator to a named movement, the
 * other sets its aim type. Create looks up the needed component on the bound object and yields no
 * behaviour without it. The behaviours note the figure's state in OnGraphStart, before they change
 * it. The animator's is put back in OnGraphStop, when the whole graph ends, but the aim's in
 * OnStop, when its clip does.
 */
namespace Zorv.Presentation;

/// <summary>Lets a fighter that the timeline has borrowed play movements of her own.</summary>
public sealed class TimelineAnimatorTrack : TimelineTrack
{
    /// <summary>
    /// The draw runs from 0 to 9999, so the configured figure counts in ten-thousandths: 2500 wins
    /// a quarter of the time, 0 never, 10000 or more every time.
    /// </summary>
    private const int Always = 10000;

    public TimelineEntityIndex EntityIndex { get; set; }

    /// <summary>Whether this play shows the clips' other movement; decided by chance for fighters that have one.</summary>
    public static bool PickRandomAnimation(bool canBeRandom) =>
        canBeRandom && Random.Shared.Next(Always) < ConstData.CombatData.RandomAnimationOutput;
}

/// <summary>Names a movement; every figure shows it in its own way.</summary>
public sealed class TimelineAnimatorPlayable : TimelineClip
{
    /// <summary>
    /// Below this time scale the game counts as standing still; a small limit rather than zero, so
    /// a scale of nearly nothing counts too.
    /// </summary>
    private const float NoTime = 0.0001f;

    public string State { get; set; } = "";

    /// <summary>For fighters that move differently now and then.</summary>
    public string StateRandom { get; set; } = "";

    /// <summary>The fighter goes on afterwards as if nothing had been.</summary>
    public bool BackToGamePlayAnimation { get; set; }

    /// <summary>The student's layer while the timeline plays; empty leaves it.</summary>
    public string TargetLayer { get; set; } = "";

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        director.BoundObject(track)?.GetComponent<Animator>() is Animator animator
        ? new Player(this, animator, IsRandom(director, animator)) : null;

    /// <summary>
    /// Matches the actor by its animator, inactive ones included, and reads the choice it already
    /// holds instead of drawing anew. A figure without a TimelineActor shows the usual movement.
    /// </summary>
    private static bool IsRandom(TimelineDirector director, Animator animator)
    {
        foreach (var actor in director.SceneObject.GetComponentsInChildren<TimelineActor>(includeInactive: true))
            if (actor.Animator == animator)
                return actor.ShowsRandomAnimation;
        return false;
    }

    private sealed class Player(TimelineAnimatorPlayable clip, Animator animator, bool isRandom) : TimelineBehaviour
    {
        private readonly LayerTemporaryChanger layerChanger = new();
        private AnimatorPlay gamePlay;
        private float lastFrameTime;
        /// <summary>
        /// Set at the first crossfade and not cleared again, so a Player starts its movement at
        /// most once.
        /// </summary>
        private bool isCrossfaded;

        protected override void OnGraphStart(TimelineDirector director)
        {
            // Must be noted before the first crossfade, which would otherwise be what OnGraphStop
            // returns to.
            if (clip.BackToGamePlayAnimation)
                gamePlay = animator.Current;
            // Only an index above 0 is taken, so an empty name, or one that yields 0 or less,
            // leaves the layers alone.
            if (clip.TargetLayer != "" && Layers.IndexOf(clip.TargetLayer) is > 0 and var layer)
                layerChanger.ChangeLayerRecursively(animator.Transform, Layers.IndexOf("Unit"), layer);
        }

        /// <summary>
        /// Without this the first step in OnFrame would also cover the time before the clip began.
        /// </summary>
        protected override void OnPlay(TimelineDirector director) => lastFrameTime = director.Time;

        protected override void OnFrame(TimelineDirector director, float time, float weight)
        {
            if (animator == null)
                return;
            // Waits for the figure to become active; the flag stays unset until then, so a figure
            // that appears late still gets its movement.
            if (!isCrossfaded && animator.SceneObject.ActiveInHierarchy)
            {
                // Set before the search, so that a missing movement is warned about once and not
                // every frame.
                isCrossfaded = true;
                // The random movement falls back to the usual one when it is empty or the
                // controller doesn't know it. The blend is then passed as a share of the clip: an
                // EaseIn of 0.5 in a clip of 2 gives 0.25, while a negative EaseIn or a clip
                // without length gives 0.
                var state = (isRandom ? FindState(clip.StateRandom) : null) ?? FindState(clip.State);
                if (state != null)
                    animator.CrossFade(state, clip.Duration > 0 ? Math.Max(clip.EaseIn, 0) / clip.Duration : 0);
                else if (animator.Controller != null)
                    Log.Warning($"'{animator.Name}' has no movement '{clip.State}'.");
            }
            // The game stands still, but its scenes don't.
            if (director.State == DirectorState.Playing && Time.Scale < NoTime && director.Time > lastFrameTime)
                animator.Step(director.Time - lastFrameTime);
            // Kept up to date even in frames that don't step. If the game stops later, the
            // animator moves on by one frame's time, say 1.25 - 1.20 = 0.05, and not by all that
            // passed before.
            lastFrameTime = director.Time;
        }

        /// <summary>A controller's own version of a movement bears the controller's name before the movement's.</summary>
        private string? FindState(string movement)
        {
            if (movement == "" || animator.Controller is not AnimatorController controller)
                return null;
            // For a controller "A" and the movement "Run" this is "A_Run". Both searches below
            // accept either name and take the first entry that matches, so the order of entries
            // decides between them.
            var own = $"{controller.Name}_{movement}";
            // The table is asked first, the controller's own states only when it has no match. A
            // missing table or row becomes an empty row, which skips the loop.
            var row = DataManager.Get<Data.AnimatorData>()?.GetData(controller.Name) ?? default;
            for (var i = 0; !row.IsEmpty && i < row.DataListLength; i++)
                if (row.DataList(i) is AniStateData state && (state.ClipName == own || state.ClipName == movement))
                    return state.StateNameWithPrefix;
            return controller.States.Find(state => state.ClipName == own || state.ClipName == movement)?.Path;
        }

        protected override void OnGraphStop(TimelineDirector director)
        {
            if (animator == null)
                return;
            // Resumes the noted state at the point it had reached at graph start, without a blend.
            // If no state was noted, the animator is left as it is.
            if (clip.BackToGamePlayAnimation && gamePlay.State is ControllerState state)
                animator.Play(state.Path, gamePlay.NormalizedTime);
            layerChanger.Restore();
        }
    }
}

public sealed class TimelineAimIKTrack : TimelineTrack;

/// <summary>Changes how the bound figure aims while the clip lasts, or for good.</summary>
public sealed class TimelineAimIKPlayable : TimelineClip
{
    public AimIKType aimIKType { get; set; }
    public bool keepChange { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        director.BoundObject(track)?.GetComponent<ZorvAimIK>() is ZorvAimIK aim ? new Switch(aim, aimIKType, keepChange) : null;

    private sealed class Switch(ZorvAimIK aim, AimIKType type, bool keepChange) : TimelineBehaviour
    {
        private AimIKType previous;

        /// <summary>
        /// Taken at graph start, not at the clip's start: OnStop puts back this type even if
        /// something else changed it in between.
        /// </summary>
        protected override void OnGraphStart(TimelineDirector director) => previous = aim.IKType;

        protected override void OnPlay(TimelineDirector director) => aim.IKType = type;

        protected override void OnStop(TimelineDirector director)
        {
            if (!keepChange)
                aim.IKType = previous;
        }
    }
}
