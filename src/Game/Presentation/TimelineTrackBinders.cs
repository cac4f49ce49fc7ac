namespace Zorv.Presentation;

/// <summary>On the first object of a scene: its animators by numbers, for timelines that come later.</summary>
public sealed class TimelineTrackBinderForScene : Behaviour
{
    [Authored]
    public sealed class AnimatorInfo
    {
        public int Id;
        public Animator? Animator;
    }

    public AnimatorInfo[] animatorInfoList = [];

    public Animator? GetAnimator(int bindingId) => Array.Find(animatorInfoList, info => info.Id == bindingId)?.Animator;
}

/// <summary>Beside a director: binds its tracks to animators of the scene that it has come into.</summary>
public sealed class TimelineTrackBinderForDirector : Behaviour
{
    [Authored]
    public sealed class BindingInfo
    {
        /// <summary>Its place among the timeline's tracks.</summary>
        public int Track;
        public int AnimatorId;
    }

    public BindingInfo[] trackBindings = [];

    protected override void OnCreate()
    {
        if (GetComponent<TimelineDirector>() is not { Timeline: Timeline timeline } director
            || SceneObject.Scene.Roots is not [var first, ..]
            || first.GetComponent<TimelineTrackBinderForScene>() is not TimelineTrackBinderForScene scene)
            return;
        foreach (var binding in trackBindings)
            if (binding.Track >= 0 && binding.Track < timeline.Tracks.Count && scene.GetAnimator(binding.AnimatorId) is Animator animator)
                director.Bind(timeline.Tracks[binding.Track], animator);
    }
}

/// <summary>Tells when an animator comes into a state and leaves it.</summary>
public sealed class StateMachineCallback : StateBehaviour
{
    public Action? OnStart { get; set; }
    public Action? OnEnd { get; set; }

    public override void OnEnter(Animator animator, ControllerState state) => OnStart?.Invoke();

    public override void OnLeave(Animator animator, ControllerState state) => OnEnd?.Invoke();
}

/// <summary>While the retreat's rope swings, somebody hangs on it.</summary>
public sealed class RetreatRopeSwingStateBehaviour : StateBehaviour
{
    public override void OnEnter(Animator animator, ControllerState state) => animator.SceneObject.Call("Attatch");

    public override void OnLeave(Animator animator, ControllerState state) => animator.SceneObject.Call("FinishSwing", false);
}
