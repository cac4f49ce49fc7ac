/*
 * Pairs toggles with keys by position and keeps their states consistent, either as tabs of which
 * at most one stays on or as a filter with several. Initialize prepares the toggles, fills the
 * dictionary and subscribes; the indexer calls it on demand, so a lookup by key works before
 * OnCreate. A toggle's change arrives in OnToggleChanged, which adjusts the other toggles and
 * raises OnChanged, whose handlers include the OnTabChanged hook for subclasses. Tabs and Keys are
 * parallel arrays, so SetTabs has to run again when the keys change.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>What a template needs to know of a tab bar, whatever its keys are.</summary>
public interface ITabBar
{
    public void SetTemplate(ZorvToggle[] tabs, string[] keys, ZorvToggle? all);
}

/// <summary>Makes a row of toggles into tabs, or into a filter where several may be on: one toggle a key.</summary>
public abstract class TabController<T> : Behaviour, IEnumerable<T>, ITabBar where T : notnull
{
    public ZorvToggle[] Tabs = [];
    public T[] Keys = [];
    public ZorvToggle? All;

    private readonly Dictionary<T, ZorvToggle> toggleDic = [];

    public event Action<bool, T>? OnChanged;

    public bool Init { get; private set; }

    /// <summary>Chosen last, where only one can be.</summary>
    public T Current { get; private set; } = default!;

    public virtual bool IsMultiSelect => false;

    public virtual bool AllowNoneSelect => true;

    /// <summary>Also on a page that has never been seen.</summary>
    public ZorvToggle this[T key]
    {
        get
        {
            if (!Init)
                Initialize();
            return toggleDic[key];
        }
    }

    /// <summary>
    /// Stores the arrays without wiring the toggles; Initialize does that, so the template has to
    /// be set first.
    /// </summary>
    void ITabBar.SetTemplate(ZorvToggle[] tabs, string[] keys, ZorvToggle? all)
    {
        Tabs = tabs;
        Keys = [.. keys.Select(Parse)];
        All = all;
    }

    /// <summary>
    /// An enum name is matched with its case and an unknown one throws; other types convert the
    /// same way in every locale.
    /// </summary>
    private static T Parse(string key) =>
        typeof(T).IsEnum ? (T)Enum.Parse(typeof(T), key)
        : (T)Convert.ChangeType(key, typeof(T), System.Globalization.CultureInfo.InvariantCulture);

    protected override void OnCreate() => Initialize();

    public virtual void Initialize()
    {
        if (Init)
            return;
        foreach (var tab in Tabs)
            tab.Initialize();
        SetTabs();
        if (All != null)
        {
            All.Initialize();
            All.OnChanged += OnAllToggle;
        }
        // Subscribed here, so handlers added before initialisation run ahead of the hook.
        OnChanged += OnTabChanged;
        Init = true;
    }

    private void SetTabs()
    {
        // Emptied because ChangeKeys comes here again with keys that may already be in it; a key
        // that occurs twice makes Add throw.
        toggleDic.Clear();
        for (var i = 0; i < Tabs.Length; i++)
        {
            var tab = Tabs[i];
            toggleDic.Add(Keys[i], tab);
            if (!IsMultiSelect)
                tab.SetTabController(i);
            tab.TabIndex = i;
            // Removed first, so that a second pass doesn't leave the handler subscribed twice.
            tab.OnChanged -= OnToggleChanged;
            tab.OnChanged += OnToggleChanged;
            // Answers false just for the toggle that is the sole one on, so the last choice is
            // kept.
            if (!AllowNoneSelect)
                tab.CanTab = index => !(GetSelectedCount() == 1 && Tabs[index].Value);
        }
    }

    public void SetTab(T key) => this[key].Value = true;

    public void SetDisable(T key, bool on) => this[key].SetDisable(on);

    /// <summary>Ignored unless there are as many keys as tabs.</summary>
    public void ChangeKeys(IReadOnlyList<T> keys)
    {
        if (keys.Count != Tabs.Length)
            return;
        Keys = [.. keys];
        SetTabs();
    }

    public void SetCanTabFunc(Func<int, bool> canTab)
    {
        foreach (var tab in Tabs)
            tab.CanTab = canTab;
    }

    public void SetAllValues(bool on)
    {
        foreach (var tab in Tabs)
            if (tab.Value != on)
                tab.Value = on;
    }

    public int GetSelectedCount() => Tabs.Count(static tab => tab.Value);

    public bool IsAll => GetSelectedCount() == Tabs.Length;

    /// <summary>
    /// With single choice this holds default(T), such as 0 for int, until a tab has been chosen; a
    /// filter lists its keys in their own order.
    /// </summary>
    public List<T> CurrentSelectList => IsMultiSelect ? [.. Keys.Where(key => this[key].Value)] : [Current];

    protected virtual void OnTabChanged(bool on, T key)
    {
    }

    private void OnToggleChanged(ZorvToggle toggle, bool value)
    {
        if (IsMultiSelect)
        {
            OnChanged?.Invoke(value, Keys[toggle.TabIndex]);
            if (All == null)
                return;
            // With three tabs, turning on the third also turns on All, and SetAllValues then finds
            // nothing to change.
            if (value && !All.Value && IsAll)
                All.Value = true;
            else if (!value && All.Value)
                All.Value = false;
            return;
        }
        // A toggle turned off by the loop below can report here too; returning keeps that from
        // starting another round.
        if (!value)
            return;
        // Every key is reported in order, those that are off included. Keys before the chosen one
        // are reported while Current still holds the earlier choice.
        foreach (var key in Keys.ToArray())
        {
            if (ReferenceEquals(toggleDic[key], toggle))
                Current = key;
            else
                toggleDic[key].Value = false;
            OnChanged?.Invoke(toggleDic[key].Value, key);
        }
    }

    private void OnAllToggle(ZorvToggle toggle, bool on)
    {
        // All also goes off when a single tab does, and the remaining tabs must then stay on. If
        // every tab is still on, All itself was switched off and they follow it.
        if (!on && !IsAll)
            return;
        SetAllValues(on);
    }

    public virtual IEnumerator<T> GetEnumerator() => ((IEnumerable<T>)[.. Keys]).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

public class IntTabController : TabController<int>;

public sealed class SortingRuleTabController : TabController<SortingRule>;

public sealed class SquadTypeTabController : TabController<SquadType>;

public sealed class UICharacterFilterAllTabController : IntTabController
{
    public override bool IsMultiSelect => true;
}
