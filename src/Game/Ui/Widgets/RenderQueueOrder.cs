namespace Zorv.Ui;

/// <summary>Draws an effect directly above one widget.</summary>
public sealed class UIFxRenderQueueOrder : Behaviour
{
    private const int WithoutDrawCall = 3000;

    public int renderQueueAdd = 1;
    [Authored] private Widget? target;

    private int targetRenderQueue;
    private Renderer? thisRenderer;

    public Widget? TargetWidget
    {
        get => target;
        set
        {
            target = value;
            Enabled = value != null;
        }
    }

    protected override void OnCreate()
    {
        thisRenderer = GetComponent<Renderer>();
        if (thisRenderer != null)
            thisRenderer.Material = thisRenderer.CurrentMaterial.Copy();
    }

    protected override void OnEnable() => Interface.Numbered += Follow;

    protected override void OnDisable() => Interface.Numbered -= Follow;

    protected override void LateUpdate() => Follow();

    /// <summary>The widget's draw call may also get its place after the last step of a frame.</summary>
    private void Follow()
    {
        if (target == null || thisRenderer == null)
            return;
        var queue = target.DrawCall is QuadBatch call ? call.Queue + renderQueueAdd : WithoutDrawCall;
        if (queue == targetRenderQueue)
            return;
        thisRenderer.Material!.Queue = targetRenderQueue = queue;
    }
}

/// <summary>Draws a speaking character directly above one widget.</summary>
public sealed class UIViewRenderQueueOrder : Behaviour
{
    [Authored] private Widget? target;

    /// <summary>How far above the widget; the next one's draw call lies 10 above it.</summary>
    public int renderQueueAdd = 1;

    private readonly List<Renderer> renderers = [];

    /// <summary>Where she is drawn now; -1 where her shader has its place.</summary>
    public int TargetRenderQueue { get; private set; }

    public bool IsInitialized { get; set; }

    /// <summary>What she stands before has been drawn, and she above it.</summary>
    public bool IsInPlace => target == null || target.DrawCall is QuadBatch view && TargetRenderQueue == view.Queue + renderQueueAdd;

    public Widget? TargetWidget
    {
        get => target;
        set
        {
            target = value;
            Enabled = value != null;
        }
    }

    protected override void OnCreate()
    {
        SceneObject.GetComponentsInChildren(renderers, includeInactive: true);
        // The character has made copies already, which her looks and fades change.
        var own = GetComponent<SpineCharacter>()?.InstMaterials;
        foreach (var renderer in renderers)
            if (renderer.Material is not Material material || own?.Contains(material) != true)
                renderer.Material = renderer.CurrentMaterial.Copy();
        TargetRenderQueue = 0;
        SetRenderQueues();
        IsInitialized = true;
    }

    public void SetTargetRenderQueue(int baseRq)
    {
        TargetRenderQueue = baseRq + 1;
        SetRenderQueues();
    }

    public void SetShaderDefaultRenderQueue()
    {
        TargetRenderQueue = -1;
        SetRenderQueues();
    }

    public void SetRenderQueues()
    {
        foreach (var renderer in renderers)
            if (renderer != null)
                renderer.Material!.Queue = TargetRenderQueue;
    }

    protected override void OnEnable() => Interface.Numbered += Follow;

    protected override void OnDisable() => Interface.Numbered -= Follow;

    protected override void LateUpdate() => Follow();

    /// <summary>Without the second look after the numbering she would vanish behind the widget for one picture.</summary>
    private void Follow()
    {
        if (target == null)
            return;
        var queue = (target.DrawCall?.Queue ?? 0) + renderQueueAdd;
        if (queue == TargetRenderQueue)
            return;
        TargetRenderQueue = queue;
        SetRenderQueues();
    }
}
