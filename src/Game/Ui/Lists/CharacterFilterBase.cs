namespace Zorv.Ui;

/// <summary>What a player picked of one filter, and how many values it had then.</summary>
public sealed record FilterChoice<T>(int Count, HashSet<T>? Selected);

/// <summary>
/// One property by which characters are picked: all values that occur, in a fixed order, and those that are shown.
/// New values come last, so that a choice made before they came can tell them apart.
/// </summary>
public sealed class CharacterFilterBase<T>(IEnumerable<T> all, Func<CharacterObject, T> ofCharacter,
    Func<CollectionUnitObjectBase, T> ofUnit)
{
    private readonly List<T> all = [.. all];
    private HashSet<T> selected = [.. all];

    public IReadOnlyList<T> AllFilters => all;

    public int AllFiltersCount => all.Count;

    public IReadOnlySet<T> Selected => selected;

    public int SelectedCount => selected.Count;

    public bool IsAll => all.Count > 0 && all.Count == selected.Count;

    public void OnSelect(T value) => selected.Add(value);

    public void OnDeselect(T value) => selected.Remove(value);

    public void SetSelectedList(IEnumerable<T>? values) => selected = [.. values ?? []];

    /// <summary>Values that came after the choice are shown. One that holds what is no more shows everything.</summary>
    public void SetSelectedList(FilterChoice<T>? saved) =>
        selected = IsValid(saved) ? [.. saved!.Selected ?? [], .. all.Skip(saved.Count)] : [.. all];

    public bool IsValid(FilterChoice<T>? saved) => saved != null && saved.Count <= all.Count && (saved.Selected ?? []).All(all.Contains);

    public FilterChoice<T> Save() => new(all.Count, [.. selected]);

    /// <summary>Nothing passes an empty choice.</summary>
    public bool ContainedByFilter(CharacterObject? character) => character != null && (IsAll || selected.Contains(ofCharacter(character)));

    public bool ContainedByFilter(CollectionUnitObjectBase? unit) => unit != null && (IsAll || selected.Contains(ofUnit(unit)));
}
