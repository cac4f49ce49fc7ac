using System.Numerics;
using System.Reflection;

namespace Zorv.Engine;

/// <summary>
/// Makes what a line describes, below `parent`. Answers with the object below which the line's children are built,
/// or with null when the kind has dealt with them itself.
/// </summary>
public delegate SceneObject? TemplateKind(TemplateBuilder builder, TemplateLine line, SceneObject parent);

/// <summary>
/// Builds templates from their text. The engine knows `node`, `use`, `timeline` and `+ Class`; other areas register their kinds.
/// A file holds one tree; unindented lines after it (clips, for instance) add to that tree's root.
/// </summary>
public sealed class TemplateBuilder
{
    private const int DeepestUse = 32;

    private static readonly Dictionary<string, TemplateKind> Kinds = new(StringComparer.Ordinal)
    {
        ["node"] = static (builder, line, parent) => builder.Node(line, parent),
        ["use"] = static (builder, line, parent) => builder.Use(line, parent),
        ["timeline"] = TimelineLines.Build,
        ["+"] = static (builder, line, parent) => builder.AddComponent(line, parent),
        ["clips"] = ClipLines.Build,
    };

    static TemplateBuilder() => WidgetLines.Register();

    private readonly Func<string, string?> openPart;
    private readonly List<string> faults = [];
    private readonly Dictionary<SceneObject, string> boundNames = [];
    private readonly Dictionary<SceneObject, TemplateLine> lines = [];
    private readonly List<(object Owner, MemberInfo Member, Type Wanted, string Node, TemplateLine Line)> references = [];
    private readonly List<AssetReference> assets = [];
    private readonly List<Action<SceneObject>> later = [];
    private int useDepth;

    private TemplateBuilder(Func<string, string?> openPart) => this.openPart = openPart;

    public static void Register(string kind, TemplateKind build) => Kinds[kind] = build;

    /// <summary>`openPart` gives the text of a shared part by its name, or null.</summary>
    public static Template Build(string text, string file, Func<string, string?>? openPart = null)
    {
        var builder = new TemplateBuilder(openPart ?? (static _ => null));
        var roots = TemplateLine.ParseFile(text, file);
        if (roots.Count == 0)
            throw new TemplateException(file, "the file is empty.");
        var holder = new SceneObject("", Scenes.Templates);
        try
        {
            var first = roots[0].Kind == "part" ? builder.OpenPart(roots[0], null) : roots[0];
            builder.BuildLine(first, holder);
            if (holder.Transform.ChildCount != 1)
                throw first.Fault("a template begins with one node.");
            var root = holder.Transform.GetChild(0).SceneObject;
            foreach (var line in roots.Skip(1))
                builder.BuildLine(line, root);
            builder.Connect(root);
            root.Transform.SetParent(null, keepWorld: false);
            return new Template(root, builder.faults, builder.assets);
        }
        finally
        {
            EngineObject.DestroyNow(holder);
        }
    }

    /// <summary>Does something once the whole tree stands, before its fields are bound.</summary>
    public void Later(Action<SceneObject> work) => later.Add(work);

    /// <summary>Something that the author should mend but that stops nothing.</summary>
    public void Fault(TemplateLine line, string problem) => faults.Add($"{line.Place}: {problem}");

    /// <summary>
    /// Makes the line's object with the settings that every kind understands: `at`, `angles`, `scale`, `layer`, `tag`,
    /// `hidden`, `template`, `as`, and the class behind the name.
    /// </summary>
    public SceneObject Node(TemplateLine line, SceneObject parent)
    {
        var node = new SceneObject(line.Name, parent.Transform) { Layer = parent.Layer };
        lines[node] = line;
        ApplyCommon(line, node);
        if (line.Type is string type)
            Add(type, node, line);
        return node;
    }

    public Component Add(string type, SceneObject node, TemplateLine line) =>
        node.AddComponent(ContentTypes.Find<Component>(type) ?? throw line.Fault($"there is no component class '{type}'."));

    public void BuildChildren(TemplateLine line, SceneObject parent)
    {
        foreach (var child in line.Children)
            BuildLine(child, parent);
    }

    /// <summary>
    /// Sets public or authored fields and properties of a component or a plain object from the line's settings that nothing has read yet.
    /// </summary>
    public void SetFields(object owner, TemplateLine line)
    {
        foreach (var key in line.Unread.ToArray())
            if (FindMember(owner.GetType(), key) is MemberInfo member)
                SetField(owner, member, line.Get(key)!, line);
    }

    public void ReportUnread(TemplateLine line)
    {
        foreach (var key in line.Unread)
            Fault(line, $"'{(line.Kind is "+" or "clip" ? line.Name : line.Kind)}' has no setting '{key}'.");
    }

    /// <summary>By its name, or by a path from the root.</summary>
    public SceneObject? FindNode(SceneObject root, string name) =>
        root.Name == name ? root : (root.Transform.Find(name) ?? root.Transform.FindDeep(name))?.SceneObject;

    private void BuildLine(TemplateLine line, SceneObject parent)
    {
        if (!Kinds.TryGetValue(line.Kind, out var build))
            throw line.Fault($"there is no kind '{line.Kind}'.");
        var inner = build(this, line, parent);
        if (inner is null)
            return;
        ReportUnread(line);
        BuildChildren(line, inner);
    }

    private void ApplyCommon(TemplateLine line, SceneObject node)
    {
        if (line.Has("at"))
            node.Transform.LocalPosition = Place(line.Get("at")!, line);
        if (line.Has("angles"))
            node.Transform.LocalEuler = line.Get("angles", Vector3.Zero);
        if (line.Has("scale"))
            node.Transform.LocalScale = line.Get("scale", Vector3.One);
        if (line.Get("tag") is string tag)
            node.Tag = tag;
        if (line.Get("layer") is string layer)
            node.Layer = int.TryParse(layer, out var number) ? number
                : Layers.IndexOf(layer) is >= 0 and var found ? found : throw line.Fault($"there is no layer '{layer}'.");
        if (line.Has("hidden") | line.Has("template"))
            node.SetActive(false);
        if (line.Get("as") is string bound)
            boundNames[node] = bound;
    }

    /// <summary>Flat things give two numbers.</summary>
    private static Vector3 Place(string text, TemplateLine line) =>
        text.AsSpan().Count(',') == 1 ? new Vector3((Vector2)TemplateValues.Parse(text, typeof(Vector2), line)!, 0)
        : (Vector3)TemplateValues.Parse(text, typeof(Vector3), line)!;

    private SceneObject? AddComponent(TemplateLine line, SceneObject node)
    {
        var component = Add(line.Name, node, line);
        SetFields(component, line);
        ReportUnread(line);
        if (line.Children is [var child, ..])
            throw child.Fault("nothing can stand below a component.");
        return null;
    }

    /// <summary>Settings named after the part's parameters fill them; the others go to the part's own root.</summary>
    private SceneObject? Use(TemplateLine line, SceneObject parent)
    {
        if (openPart(line.Name) is not string text)
            throw line.Fault($"there is no part '{line.Name}'.");
        if (++useDepth > DeepestUse)
            throw line.Fault($"the part '{line.Name}' uses itself.");
        var roots = TemplateLine.ParseFile(text, line.Name);
        if (roots.Count == 0)
            throw line.Fault($"the part '{line.Name}' is empty.");
        var first = OpenPart(roots[0], line);
        var before = parent.Transform.ChildCount;
        BuildLine(first, parent);
        if (parent.Transform.ChildCount != before + 1)
            throw first.Fault("a part is one node.");
        var node = parent.Transform.GetChild(before).SceneObject;
        foreach (var other in roots.Skip(1))
            BuildLine(other, node);
        useDepth--;
        if (line.Get("name") is string name)
            node.Name = name;
        ApplyCommon(line, node);
        if (node.GetComponent<LayoutRect>() is LayoutRect rect)
        {
            var placed = rect.Edges;
            WidgetLines.Place(line, rect);
            // A side that the part asks for stands among its others already.
            if (placed.IsSet && WidgetLines.Sides.All(side => !line.Has(side) || roots[0].Kind == "part" && roots[0].Has(side)))
                rect.Edges = placed;
        }
        foreach (var component in node.Components)
            SetFields(component, line);
        return node;
    }

    private TemplateLine OpenPart(TemplateLine root, TemplateLine? use)
    {
        if (root.Kind != "part")
            return root;
        if (root.Children is not [var node])
            throw root.Fault("a part holds one node.");
        return node.With(root.Keys.ToDictionary(key => key, key => use?.Get(key) ?? root.Get(key)!));
    }

    /// <summary>
    /// Fields of objects and components name a node of the tree or, after an @, the address of a template; timelines are those of the
    /// tree's directors; fields of other assets name an address. The template's loader fills in what addresses stand for.
    /// </summary>
    private void SetField(object owner, MemberInfo member, string text, TemplateLine line)
    {
        var type = member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType;
        var single = TemplateValues.ElementOf(type) ?? type;
        var isOfTree = single == typeof(SceneObject) || single.IsSubclassOf(typeof(Component)) || single.IsInterface;
        // A material is either a shader's name or, after an @, the address of one that is written down.
        if (TemplateValues.CanParse(type) && !(text.StartsWith('@') && single.IsSubclassOf(typeof(EngineObject))))
            Assign(owner, member, TemplateValues.Parse(text, type, line), line);
        else if (single == typeof(Timeline) && !text.StartsWith('@'))
            Later(root => Assign(owner, member, FindTimelines(root, type, text, line), line));
        else if (single.IsSubclassOf(typeof(EngineObject)) && (!isOfTree || text.StartsWith('@')))
            assets.Add(new AssetReference(owner, type, [.. text.Split(',').Select(static address => address.Trim().TrimStart('@'))],
                value => Assign(owner, member, value, line)));
        else if (isOfTree && single == type && owner is Component)
            references.Add((owner, member, type, text, line));
        else
            throw line.Fault($"'{member.Name}' is a {type.Name}, which can't be written in a template.");
    }

    private object? FindTimelines(SceneObject root, Type type, string text, TemplateLine line)
    {
        var known = root.GetComponentsInChildren<TimelineDirector>(includeInactive: true).SelectMany(static director => director.Timelines)
            .ToArray();
        var found = new List<Timeline>();
        foreach (var name in text.Split(',', StringSplitOptions.TrimEntries))
            if (Array.Find(known, timeline => timeline.Name == name) is Timeline timeline)
                found.Add(timeline);
            else
                Fault(line, $"there is no timeline '{name}'.");
        return TemplateValues.ElementOf(type) is Type element ? TemplateValues.Collect(type, element, found) : found.FirstOrDefault();
    }

    private static void Assign(object owner, MemberInfo member, object? value, TemplateLine line)
    {
        try
        {
            if (member is FieldInfo field)
                field.SetValue(owner, value);
            else
                ((PropertyInfo)member).SetValue(owner, value);
        }
        catch (TargetInvocationException error)
        {
            throw line.Fault($"{owner.GetType().Name}.{member.Name} refuses its value: {error.InnerException!.Message}");
        }
    }

    private static MemberInfo? FindMember(Type type, string name)
    {
        const BindingFlags flags = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        for (var at = type; at != null && at != typeof(Component) && at != typeof(object); at = at.BaseType)
        {
            if (at.GetField(name, flags) is { IsInitOnly: false } field && (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute))))
                return field;
            if (at.GetProperty(name, flags) is { CanWrite: true } property
                && (property.SetMethod!.IsPublic || property.IsDefined(typeof(AuthoredAttribute))))
                return property;
        }
        return null;
    }

    private void Connect(SceneObject root)
    {
        foreach (var work in later)
            work(root);
        foreach (var (owner, member, wanted, name, line) in references)
        {
            var node = FindNode(root, name);
            var value = node is null ? null
                : wanted == typeof(SceneObject) ? node : (object?)node.Components.FirstOrDefault(wanted.IsInstanceOfType);
            if (value == null)
                Fault(line, $"there is no {wanted.Name} '{name}'.");
            else
                Assign(owner, member, value, line);
        }
        Binding.Fill(root, boundNames, (node, problem) => faults.Add($"{PlaceOf(node)}: {problem}"));
    }

    private string PlaceOf(SceneObject node)
    {
        for (var at = node.Transform; at is not null; at = at.Parent)
            if (lines.TryGetValue(at.SceneObject, out var line))
                return line.Place;
        return node.Name;
    }
}
