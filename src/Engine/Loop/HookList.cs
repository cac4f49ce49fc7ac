namespace Zorv.Engine;

/// Components that get one hook each frame, in the order they joined. Joining and leaving during a pass are fine:
/// whoever leaves is skipped at once, whoever joins waits for the next pass.
internal sealed class HookList(Func<Component, int> slotOf, Action<Component, int> setSlot, Action<Component> call)
{
    private Component?[] items = new Component?[64];
    private int count, holes;
    private bool isPassing;

    public void Add(Component component)
    {
        if (slotOf(component) >= 0)
            return;
        if (count == items.Length)
            Array.Resize(ref items, count * 2);
        setSlot(component, count);
        items[count++] = component;
    }

    public void Remove(Component component)
    {
        var slot = slotOf(component);
        if (slot < 0)
            return;
        items[slot] = null;
        holes++;
        setSlot(component, -1);
    }

    public void Run()
    {
        Compact();
        isPassing = true;
        for (int i = 0, end = count; i < end; i++)
        {
            if (items[i] is not { } component)
                continue;
            try
            {
                call(component);
            }
            catch (Exception error)
            {
                Log.Error(error, component.ToString());
            }
        }
        isPassing = false;
    }

    public void Clear()
    {
        Array.Clear(items);
        count = holes = 0;
    }

    private void Compact()
    {
        if (holes == 0 || isPassing)
            return;
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            if (items[i] is not { } component)
                continue;
            items[kept] = component;
            setSlot(component, kept++);
        }
        Array.Clear(items, kept, count - kept);
        count = kept;
        holes = 0;
    }
}
