namespace Zorv.Engine;

/// <summary>All active panels: brought up to date before each picture, and numbered in their order.</summary>
public static class Interface
{
    /// <summary>Draw calls are numbered from here in steps, so that models and effects can stand between them.</summary>
    public const int FirstQueue = 3010, QueueStep = 10;

    private static readonly List<Panel> Panels = [];
    private static bool isOrdered = true, isNumbered = true;

    internal static int TextVersion { get; private set; }

    /// <summary>In drawing order.</summary>
    public static IReadOnlyList<Panel> All => Panels;

    /// <summary>Draw calls have new places, and the frame is about to be drawn: what stands between them follows now.</summary>
    public static event Action? Numbered;

    internal static void Add(Panel panel)
    {
        Panels.Add(panel);
        Reorder();
    }

    internal static void Remove(Panel panel)
    {
        Panels.Remove(panel);
        isNumbered = false;
    }

    internal static void Reorder() => isOrdered = isNumbered = false;

    internal static void Renumber() => isNumbered = false;

    /// <summary>Letters are drawn for the window's real pixels, so they change with its size.</summary>
    internal static void RefillTexts() => TextVersion++;

    internal static void Refresh()
    {
        if (!isOrdered)
            Order();
        // Listeners may open or close panels.
        for (var i = 0; i < Panels.Count; i++)
            Refresh(Panels[i]);
        if (!isOrdered)
            Order();
        if (!isNumbered)
            Number();
    }

    /// <summary>One that fails is built anew in the next frame; the others go on.</summary>
    private static void Refresh(Panel panel)
    {
        try
        {
            panel.Refresh();
        }
        catch (Exception error)
        {
            Log.Error($"The panel '{panel.Name}'", error);
            panel.Regroup();
        }
    }

    private static void Order()
    {
        isOrdered = true;
        Panels.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : CompareTree(a.Transform, b.Transform));
        for (var i = 0; i < Panels.Count; i++)
            Panels[i].Order = i;
    }

    private static void Number()
    {
        isNumbered = true;
        var queue = FirstQueue;
        for (var i = 0; i < Panels.Count; i++)
        {
            var panel = Panels[i];
            panel.Order = i;
            panel.StartingQueue = queue = Math.Max(queue, panel.FirstQueue);
            for (var j = 0; j < panel.DrawCallCount; j++, queue += QueueStep)
            {
                panel.Batch(j).Queue = queue;
                InterfaceRenderer.Add(panel.Batch(j));
            }
        }
        InterfaceRenderer.Sort();
        Numbered?.Invoke();
    }

    internal static int CompareTree(Transform a, Transform b)
    {
        if (ReferenceEquals(a, b))
            return 0;
        int Steps(Transform node) => node.Parent is null ? 0 : Steps(node.Parent) + 1;
        var (stepsA, stepsB) = (Steps(a), Steps(b));
        var (atA, atB) = (a, b);
        for (var i = stepsA; i > stepsB; i--)
            atA = atA.Parent!;
        for (var i = stepsB; i > stepsA; i--)
            atB = atB.Parent!;
        // One lies above the other.
        if (ReferenceEquals(atA, atB))
            return stepsA.CompareTo(stepsB);
        while (!ReferenceEquals(atA.Parent, atB.Parent))
        {
            atA = atA.Parent!;
            atB = atB.Parent!;
        }
        return atA.Parent is null && atA.SceneObject.Scene != atB.SceneObject.Scene
            ? atA.InstanceId.CompareTo(atB.InstanceId)
            : atA.SiblingIndex.CompareTo(atB.SiblingIndex);
    }

    /// <summary>The alpha of everything from here on down must be found anew.</summary>
    internal static void MarkAlpha(Transform node)
    {
        var components = node.SceneObject.Parts;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Widget widget)
                widget.MarkAlpha();
            else if (components[i] is Panel panel)
                panel.IsAlphaStale = true;
        }
        for (var i = 0; i < node.ChildCount; i++)
            MarkAlpha(node.GetChild(i));
    }

    internal static void Reset()
    {
        Panels.Clear();
        isOrdered = isNumbered = true;
    }
}
