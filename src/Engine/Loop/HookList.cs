namespace Zorv.Engine;

/// <summary>Behaviours in the order in which they came. Hooks may add and remove during a pass: newcomers wait for the next one.</summary>
internal sealed class HookList
{
    private readonly List<Behaviour?> items = [];
    private readonly Dictionary<Behaviour, int> places = new(ReferenceEqualityComparer.Instance);
    private int gaps;
    private int passes;

    public void Add(Behaviour behaviour)
    {
        if (places.TryAdd(behaviour, items.Count))
            items.Add(behaviour);
    }

    public void Remove(Behaviour behaviour)
    {
        if (!places.Remove(behaviour, out var place))
            return;
        items[place] = null;
        gaps++;
    }

    public void Run(Action<Behaviour> hook)
    {
        if (passes == 0 && gaps > 0)
            Close();
        passes++;
        var count = items.Count;
        for (var i = 0; i < count; i++)
            if (items[i] is Behaviour behaviour)
                GameLoop.Guard(behaviour, hook);
        passes--;
    }

    private void Close()
    {
        var kept = 0;
        for (var i = 0; i < items.Count; i++)
        {
            if (items[i] is not Behaviour behaviour)
                continue;
            items[kept] = behaviour;
            places[behaviour] = kept++;
        }
        items.RemoveRange(kept, items.Count - kept);
        gaps = 0;
    }
}
