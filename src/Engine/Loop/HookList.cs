namespace Zorv.Engine;

/// <summary>One of the calls that a behaviour gets in each frame.</summary>
internal interface IHook
{
    public static abstract void Call(Behaviour behaviour);
}

/// <summary>Behaviours in the order in which they came. Hooks may add and remove during a pass: newcomers wait for the next one.</summary>
internal sealed class HookList
{
    private readonly List<Place> items = [];
    private readonly Dictionary<Behaviour, int> places = new(ReferenceEqualityComparer.Instance);
    private int gaps;
    private int passes;

    private record struct Place(Behaviour? Item, bool IsAsleep = false);

    public void Add(Behaviour behaviour)
    {
        if (places.TryAdd(behaviour, items.Count))
            items.Add(new Place(behaviour));
    }

    public void Remove(Behaviour behaviour)
    {
        if (!places.Remove(behaviour, out var place))
            return;
        items[place] = default;
        gaps++;
    }

    /// <summary>The behaviour keeps its place, but isn't called.</summary>
    public void Sleep(Behaviour behaviour, bool isAsleep)
    {
        if (places.TryGetValue(behaviour, out var place))
            items[place] = new Place(behaviour, isAsleep);
    }

    /// <summary>A hook that fails is logged; the others go on.</summary>
    public void Run<THook>() where THook : IHook
    {
        if (passes == 0 && gaps > 0)
            Close();
        passes++;
        var count = items.Count;
        for (var i = 0; i < count; i++)
        {
            var called = items[i].Item;
            try
            {
                for (; i < count; i++)
                    if (items[i] is { IsAsleep: false, Item: Behaviour behaviour })
                    {
                        called = behaviour;
                        THook.Call(behaviour);
                    }
            }
            catch (Exception error)
            {
                GameLoop.Tell(called!, error);
            }
        }
        passes--;
    }

    private void Close()
    {
        var kept = 0;
        for (var i = 0; i < items.Count; i++)
        {
            if (items[i].Item is not Behaviour behaviour)
                continue;
            items[kept] = items[i];
            places[behaviour] = kept++;
        }
        items.RemoveRange(kept, items.Count - kept);
        gaps = 0;
    }
}
