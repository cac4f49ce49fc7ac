using System.Collections;
using System.Numerics;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Zorv.Engine.Testing;

/// <summary>
/// Uses a screen as a person does: by what can be seen and touched, under the names of its class's fields. A name may lead on into
/// a part of the screen, as in "loginGroup.guestLoginButton", "MessageLabels[0]" and "tabs[Level]".
/// </summary>
public static partial class ScreenDriver
{
    public static void Tap(this Component screen, string field) => Part(screen, field).Tap();

    /// <summary>Fails when something lies over it.</summary>
    public static void Tap(this Component button)
    {
        if (!button.SceneObject.ActiveInHierarchy)
            throw new InvalidOperationException($"'{button.Name}' is hidden.");
        if (button.GetComponent<TouchArea>() is TouchArea area
            && (area.Enabled ? InterfaceCheck.FaultOf(area) : "it takes no touches") is string fault)
            throw new InvalidOperationException($"'{button.Name}' can't be touched: {fault}.");
        TapMiddle(button);
    }

    public static void Hold(this Component button, float seconds)
    {
        var place = MiddleOf(button);
        Input.Report(0, TouchPhase.Began, place);
        Wait((int)(seconds * 60));
        Input.Report(0, TouchPhase.Ended, place);
        Wait(2);
    }

    /// <summary>Whatever covers it gets the touch.</summary>
    public static void TapMiddle(Component target)
    {
        var place = MiddleOf(target);
        Input.Report(0, TouchPhase.Began, place);
        Input.Report(0, TouchPhase.Ended, place);
        Wait(5);
    }

    public static Vector2 MiddleOf(Component target)
    {
        var widget = target.GetComponent<Widget>() ?? target.GetComponentInChildren<Widget>()
            ?? throw new InvalidOperationException($"'{target.Name}' can't be seen.");
        var corners = widget.WorldCorners;
        return InterfaceRoot.WorldToScreen((corners[0] + corners[2]) / 2);
    }

    public static void Write(this Component screen, string field, string text)
    {
        screen.Tap(field);
        Input.ReportTyped(text);
        Wait(2);
    }

    public static bool Shows(this Component screen, string field) =>
        Part(screen, field) is var part && part.SceneObject.ActiveInHierarchy
        && (part.GetComponent<Widget>() is not Widget widget || widget.IsVisible);

    /// <summary>The text that is seen there; "" while it is hidden.</summary>
    public static string Read(this Component screen, string field)
    {
        var part = Part(screen, field);
        var label = part as Label ?? part.GetComponentInChildren<Label>();
        return label is { SceneObject.ActiveInHierarchy: true } ? label.Text : "";
    }

    private static void Wait(int frames)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Frame(1 / 60f);
    }

    /// <summary>What a name leads to; an error when there is no such thing.</summary>
    public static Component Part(this Component screen, string path)
    {
        object? at = screen;
        foreach (Match step in Steps().Matches(path))
            at = at == null ? throw new ArgumentException($"'{path}' of {screen.GetType().Name} leads nowhere.")
                : step.Groups["field"] is { Success: true, Value: var name } ? Field(at!, name, path)
                    : Item(at!, step.Groups["key"].Value, path);
        return at switch
        {
            SceneObject node => node.Transform,
            Component component => component,
            _ => throw new ArgumentException($"'{path}' of {screen.GetType().Name} is empty."),
        };
    }

    /// <summary>Of the object itself or of a component beside it; else what the template calls so.</summary>
    private static object? Field(object owner, string name, string path)
    {
        const BindingFlags All = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
        var node = owner as SceneObject ?? (owner as Component)?.SceneObject;
        foreach (var holder in node == null ? [owner] : node.Components.Prepend(owner))
            for (var type = holder.GetType(); type != null; type = type.BaseType)
                if (type.GetField(name, All) is FieldInfo field)
                    return field.GetValue(holder);
                else if (type.GetProperty(name, All) is PropertyInfo property)
                    return property.GetValue(holder);
        return node?.Transform.FindDeep(name) ?? throw new ArgumentException($"{owner.GetType().Name} has no '{name}' ({path}).");
    }

    /// <summary>
    /// By number, or by the key of whatever has one. Anything else counts the rows that it shows. "#Event_815_" is the row that shows
    /// such a picture; the list is leafed to it.
    /// </summary>
    private static object? Item(object owner, string key, string path)
    {
        if (owner is IList rows && key is ['#', .. var name])
            return LeafTo([.. rows.Cast<Component>()], name);
        if (owner is IList list && int.TryParse(key, out var index))
            return index < list.Count ? list[index] : throw new ArgumentException($"There are only {list.Count} ({path}).");
        if (owner.GetType().GetProperty("Item") is not PropertyInfo indexer)
            return Rows(owner).ElementAtOrDefault(int.TryParse(key, out var row) ? row : -1)
                ?? throw new ArgumentException($"{owner.GetType().Name} has no such row ({path}).");
        var type = indexer.GetIndexParameters()[0].ParameterType;
        return indexer.GetValue(owner, [type.IsEnum ? Enum.Parse(type, key) : Convert.ChangeType(key, type, null)]);
    }

    /// <summary>A list of which one row is seen at a time is leafed on, as a finger does, until it shows that picture.</summary>
    private static Component LeafTo(Component[] rows, string picture)
    {
        var row = rows.Where(row => row.SceneObject.GetComponentsInChildren<Picture>()
            .Any(shown => shown.Texture?.Name.Contains(picture, StringComparison.OrdinalIgnoreCase) == true)).MinBy(Away)
            ?? throw new ArgumentException($"the list has no '{picture}'");
        if (Away(row) < 10)
            return row;
        row.SceneObject.GetComponentInParent<CenterOnChild>()?.CenterOn(row.Transform);
        throw new ArgumentException($"the list is being leafed to '{picture}'");

        static float Away(Component row) => row.SceneObject.GetComponentInParent<ScrollView>() is ScrollView view
            ? Math.Abs(view.Transform.ToLocal(row.Transform.Position).X - view.Panel.FinalRegion.Center.X) : 0;
    }

    /// <summary>The shown objects directly below.</summary>
    public static IEnumerable<Component> Rows(object owner)
    {
        var node = (owner as SceneObject)?.Transform ?? (owner as Component)?.Transform;
        for (var i = 0; i < (node?.ChildCount ?? 0); i++)
            if (node!.GetChild(i) is { SceneObject.ActiveInHierarchy: true } child)
                yield return child;
    }

    [GeneratedRegex(@"(?<field>\w+)|\[(?<key>#?\w+)\]")]
    private static partial Regex Steps();
}
