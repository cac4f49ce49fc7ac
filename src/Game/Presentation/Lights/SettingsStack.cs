/*
 * Holds the wishes in a linked list whose last entry is the top, and hands out the list's nodes as
 * opaque handles. Methods that change the top end in ReapplyTop, which passes its value to the
 * apply action; the two fill methods do so only on request and only work on an empty stack. An
 * asker must keep its handle, as it is the way to take out or move its own entry.
 */
namespace Zorv.Presentation;

/// <summary>
/// Several wishes for one global setting. The newest is in force; each asker keeps a handle and takes its own wish out again,
/// wherever that stands. Without any wish the last value stays.
/// </summary>
public sealed class SettingsStack<T>(Action<T>? applySettingsAction = null)
{
    /// <summary>
    /// A node stays valid while others come and go, so an entry can leave from the middle without a
    /// search.
    /// </summary>
    private readonly LinkedList<T> settingsList = new();
    private Action<T>? applyAction = applySettingsAction;

    public int Count => settingsList.Count;

    public void SetApplyAction(Action<T>? applySettingAction) => applyAction = applySettingAction;

    /// <summary>Notes what held before the first wish; false when there are wishes already.</summary>
    public bool FillInitialValue(T setting, bool doLoad, out object? handle)
    {
        handle = null;
        if (Count > 0)
            return false;
        handle = settingsList.AddLast(setting);
        if (doLoad)
            ReapplyTop();
        return true;
    }

    public bool FillInitialValues(IEnumerable<T>? settings, bool doLoadTop, out IEnumerable<object>? handles)
    {
        handles = null;
        if (settings is null || Count > 0)
            return false;
        // ToArray runs the lazy Select at once; without it nothing would be in the list when the
        // top is applied, and each later pass over the handles would add the settings again.
        handles = settings.Select(object (setting) => settingsList.AddLast(setting)).ToArray();
        if (doLoadTop)
            ReapplyTop();
        return true;
    }

    public void AddToTopAndApply(T setting, out object? handle)
    {
        handle = settingsList.AddLast(setting);
        ReapplyTop();
    }

    public void RemoveAndApplyTop(ref object? handle)
    {
        if (handle is LinkedListNode<T> entry)
        {
            // The entry must still be in this stack, since LinkedList throws for a node that has
            // left it. Clearing the handle below makes a second call harmless.
            settingsList.Remove(entry);
            ReapplyTop();
        }
        handle = null;
    }

    public void PopTop()
    {
        if (Count == 0)
            return;
        settingsList.RemoveLast();
        ReapplyTop();
    }

    public void MoveToTopAndApply(T newSetting, ref object? handle)
    {
        // Taken out without applying, so the entry beneath doesn't come into force for a moment.
        if (handle is LinkedListNode<T> entry)
            settingsList.Remove(entry);
        AddToTopAndApply(newSetting, out handle);
    }

    public void MoveToTopAndApply(ref object? handle)
    {
        if (handle is LinkedListNode<T> entry)
            MoveToTopAndApply(entry.Value, ref handle);
        else
            handle = null;
    }

    public void ReapplyTop()
    {
        if (settingsList.Last is LinkedListNode<T> top)
            applyAction?.Invoke(top.Value);
    }

    public bool IsTop(object? handle) => handle != null && ReferenceEquals(settingsList.Last, handle);

    public bool PeekTopValue(out T? topValue) => ReadValue(settingsList.Last, out topValue);

    public bool ReadValue(object? handle, out T? value)
    {
        value = default;
        if (handle is not LinkedListNode<T> entry)
            return false;
        value = entry.Value;
        return true;
    }
}
