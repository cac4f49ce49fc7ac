namespace Zorv.Presentation;

/// <summary>
/// Bends a figure's pose once its animation stands. All such steps of a figure run in their order, whichever was switched on
/// last: hair must hang from where the head has turned.
/// </summary>
public abstract class FigureStep : Behaviour
{
    protected const int AimOrder = 0, LookOrder = 1, BodyOrder = 2, GlanceOrder = 3, SpringOrder = 4;

    private FigurePose? pose;

    internal abstract int Order { get; }

    /// <summary>Late in each frame, while the component is active.</summary>
    protected internal abstract void Bend();

    protected override void OnEnable()
    {
        var figure = SceneObject.GetComponentInParent<Animator>() is Animator animator ? animator.SceneObject : SceneObject;
        pose = figure.GetOrAddComponent<FigurePose>();
        pose.Add(this);
    }

    protected override void OnDisable()
    {
        if (pose != null)
            pose.Remove(this);
    }
}

/// <summary>Runs the steps of its figure.</summary>
public sealed class FigurePose : Behaviour
{
    private readonly List<FigureStep> steps = [];

    internal void Add(FigureStep step)
    {
        var place = steps.FindIndex(other => other.Order > step.Order);
        steps.Insert(place < 0 ? steps.Count : place, step);
    }

    internal void Remove(FigureStep step) => steps.Remove(step);

    protected override void LateUpdate()
    {
        for (var i = 0; i < steps.Count; i++)
            steps[i].Bend();
    }
}
