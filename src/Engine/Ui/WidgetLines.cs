/*
 * Turns the lines of a template into interface objects. `Register` ties each kind of line to a
 * maker, which gets the line's object from `NodeOf`, gives it its component and, for anything but
 * a grid, lets `Place` write size, edges and flow. `SetFields` then hands the line to that
 * component, and `SetOthers` to the ones beside it, so `SetOthers` has to run after those were
 * added. Looks are taken from `Styles`, with fallbacks in the code where a style has none. A
 * scroll view is finished in a later pass over its content, and `Corner` holds a grid inside one
 * at the edge of the visible region.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// The kinds of template lines that make widgets. Each understands a place: `at` and `size`, distances to the edges above
/// (`left`, `bottom`, `right`, `top`), or `fill`; without one it stands in its parent's row or column.
/// </summary>
public static class WidgetLines
{
    internal static void Register()
    {
        // Palette names must be known before the first colour is read.
        _ = Styles.IsLoaded;
        TemplateBuilder.Register("box", static (builder, line, parent) => Make<Widget>(builder, line, parent).SceneObject);
        TemplateBuilder.Register("plain", static (builder, line, parent) => Make<Plain>(builder, line, parent).SceneObject);
        TemplateBuilder.Register("sprite", static (builder, line, parent) => MakeSprite(builder, line, parent).SceneObject);
        TemplateBuilder.Register("picture", MakePicture);
        TemplateBuilder.Register("label", static (builder, line, parent) => MakeLabel(builder, line, parent).SceneObject);
        TemplateBuilder.Register("panel", static (builder, line, parent) => MakePanel(builder, line, parent).SceneObject);
        TemplateBuilder.Register("scroll", static (builder, line, parent) => MakeScroll(builder, line, parent).SceneObject);
        TemplateBuilder.Register("grid", MakeGrid);
        TemplateBuilder.Register("bar", MakeBar);
        // Shares its maker with `bar`; `MakeBar` looks at the line's kind to decide on the knob,
        // the touch area and the default style.
        TemplateBuilder.Register("slider", MakeBar);
        TemplateBuilder.Register("input", MakeInput);
    }

    /// <summary>Makes the line's object with a widget of that class, or of the class that the line names when that is one.</summary>
    public static T Make<T>(TemplateBuilder builder, TemplateLine line, SceneObject parent) where T : Widget, new()
    {
        var node = NodeOf(builder, line, parent);
        // A widget that the node already carries is kept, so a second one is added only where no
        // `T` is found.
        var widget = node.GetComponent<T>() ?? node.AddComponent<T>();
        // Before `SetFields`, so that a field named by the line is written over what `Place` has
        // set.
        Place(line, widget);
        builder.SetFields(widget, line);
        // The makers of these kinds go on adding settings or components after this call and run
        // `SetOthers` themselves at their end.
        if (widget is not (Sprite or Label or Picture))
            SetOthers(builder, line, node);
        return widget;
    }

    /// <summary>On the interface's layer, whatever the template begins with.</summary>
    private static SceneObject NodeOf(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var node = builder.Node(line, parent);
        // Layer 0 counts as not chosen; a node that has another layer keeps it.
        if (node.Layer == 0)
            node.Layer = InterfaceRenderer.DefaultLayer;
        return node;
    }

    /// <summary>Fields of the class behind the name.</summary>
    public static void SetOthers(TemplateBuilder builder, TemplateLine line, SceneObject node)
    {
        // Widgets are passed over because their makers hand them to `SetFields` themselves.
        foreach (var component in node.Components)
            if (component is not Widget)
                builder.SetFields(component, line);
    }

    /// <summary>Settings that hold a widget at an edge of what is above.</summary>
    public static readonly string[] Sides = ["left", "bottom", "right", "top"];

    /// <summary>
    /// Writes only what the line names, so defaults and earlier settings stay. `size` goes first
    /// and a single measure corrects it: size 200,100 with width 300 ends as 300 by 100.
    /// </summary>
    public static void Place(TemplateLine line, LayoutRect rect)
    {
        if (line.Has("size"))
            SetSize(rect, line.Get("size", Vector2.Zero));
        if (rect is Widget widget)
        {
            if (line.Has("width"))
                widget.Width = line.Get("width", 0f);
            if (line.Has("height"))
                widget.Height = line.Get("height", 0f);
            if (line.Has("pivot"))
                widget.Pivot = line.Get("pivot", Vector2.Zero);
            if (line.Has("color"))
                widget.Color = line.Get("color", Color.White);
            if (line.Has("alpha"))
                widget.Alpha = line.Get("alpha", 1f);
            if (line.Has("depth"))
                widget.Depth = line.Get("depth", 0);
        }
        else if (line.Has("width") | line.Has("height"))
        {
            // What has no `Width` or `Height` of its own is sized in one go; the measure that the
            // line leaves out is taken from the present box.
            SetSize(rect, new Vector2(line.Get("width", rect.LocalBox.Width), line.Get("height", rect.LocalBox.Height)));
        }
        // `fill` wins over the four sides, which aren't even read then.
        var edges = line.Has("fill") ? Edges.Fill
            : new Edges(Side(line, "left"), Side(line, "bottom"), Side(line, "right"), Side(line, "top"));
        if (edges.IsSet)
            rect.Edges = edges;
        // Either kind of place takes the rect out of its parent's row or column. Of `at` only the
        // presence matters here; its value isn't read.
        if (edges.IsSet || line.Has("at"))
            rect.IsPlaced = true;
        if (line.Has("row") | line.Has("column"))
        {
            var flow = rect.GetOrAddComponent<Flow>();
            // A line with both words becomes a column.
            flow.IsColumn = line.Has("column");
            flow.Gap = line.Get("gap", Styles.Space("gap", 24));
            flow.Align = line.Get("align", 0f);
            flow.Padding = line.Get("pad", Vector2.Zero);
        }
    }

    /// <summary>
    /// Null leaves the side free, while 0 holds it right at the edge above; the two must not be
    /// mixed up.
    /// </summary>
    private static float? Side(TemplateLine line, string name) => line.Has(name) ? line.Get(name, 0f) : null;

    /// <summary>
    /// A panel's size is that of its clip region. Any other kind of rect ignores the call.
    /// </summary>
    private static void SetSize(LayoutRect rect, Vector2 size)
    {
        if (rect is Widget widget)
            widget.SetSize(size);
        else if (rect is Panel panel)
            panel.ClipSize = size;
    }

    /// <summary>
    /// True when the line settles at least one measure. Edges count only as a pair: `left` and
    /// `right` together stretch the width, `left` alone merely holds a side.
    /// </summary>
    private static bool HasSize(TemplateLine line) =>
        line.Has("size") || line.Has("width") || line.Has("height") || line.Has("fill") || line.Has("left") && line.Has("right")
        || line.Has("top") && line.Has("bottom");

    public static Sprite MakeSprite(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var sprite = Make<Sprite>(builder, line, parent);
        if (line.Get("sprite") is string name)
            sprite.SpriteName = name;
        // Read after `sprite`, so the style's picture replaces the one named there. An unknown
        // style changes nothing, whereas one for letters is a fault.
        if (line.Get("style") is string style && Styles.Find("card", style) is TemplateLine look)
            sprite.SpriteName = look.Get("sprite") ?? "";
        // Waits until the sprite's name is settled by either setting.
        if (!HasSize(line))
            sprite.TakeNaturalSize();
        SetOthers(builder, line, sprite.SceneObject);
        return sprite;
    }

    private static SceneObject MakePicture(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var picture = Make<Picture>(builder, line, parent);
        if (line.Get("address") is string address)
            picture.Address = address;
        if (line.Get("error") is string error)
            picture.ErrorAddress = error;
        SetOthers(builder, line, picture.SceneObject);
        return picture.SceneObject;
    }

    /// <summary>`style` names letters of the styles file. `align` is a side, or two: "left" or "left,top".</summary>
    public static Label MakeLabel(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        // Doesn't go through `Make`, because the style has to be applied between adding the label
        // and placing it.
        var node = NodeOf(builder, line, parent);
        var label = node.GetComponent<Label>() ?? node.AddComponent<Label>();
        // The style comes before `Place`, so a `color` on the line wins over the style's.
        Apply(label, line.Get("style") ?? "body", line);
        // Room for one line of text, rounded up: letters of 25 give 32.5 and so 33. `Place` may
        // still overwrite it.
        label.SetSize(new Vector2(label.Width, MathF.Ceiling(label.FontSize * 1.3f)));
        Place(line, label);
        // A label with no place of its own fills its parent. One held at a single side keeps that,
        // and one in a row or column is left for the `Flow` to arrange.
        if (!HasSize(line) && !line.Has("at") && parent.GetComponent<Flow>() == null && !label.Edges.IsSet)
        {
            label.Edges = Edges.Fill;
            label.IsPlaced = true;
        }
        if (line.Get("align") is string align)
            foreach (var side in align.Split(','))
            {
                // Each word is tried as a horizontal side first, then as a vertical one, so
                // "left,top" sets both. "center" never changes the horizontal side and is never a
                // fault.
                if (Enum.TryParse<TextAlign>(side, true, out var horizontal) && side != "center")
                    label.Align = horizontal;
                else if (Enum.TryParse<VerticalAlign>(side, true, out var vertical))
                    label.VerticalAlign = vertical;
                else if (side != "center")
                    throw line.Fault($"'{side}' is no side of a text.");
            }
        if (line.Get("text") is string text)
            label.Text = text;
        if (line.Get("key") is string key)
            label.Key = key;
        if (line.Has("lines"))
            label.MostLines = line.Get("lines", 0);
        builder.SetFields(label, line);
        SetOthers(builder, line, node);
        return label;
    }

    /// <summary>Letters as a style describes them.</summary>
    public static void Apply(Label label, string style, TemplateLine line)
    {
        if (Styles.Find("text", style) is not TemplateLine look)
        {
            // A missing style is a fault only when styles are loaded; without them the label keeps
            // the letters it has.
            if (Styles.IsLoaded)
                throw line.Fault($"there are no letters '{style}' among the styles.");
            return;
        }
        label.FontSize = look.Get("size", 40f);
        label.IsBold = look.Has("bold");
        label.Color = look.Get("color", Color.White);
        if (look.Get("outline") is string outline)
        {
            label.Effect = TextEffect.Outline;
            label.EffectColor = Styles.ParseColor(outline);
            // A twentieth of the letters' size but at least 2: letters of 60 give 3, and all up to
            // 40 give 2.
            label.EffectDistance = new Vector2(MathF.Max(2, label.FontSize * 0.05f));
        }
    }

    public static Panel MakePanel(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var node = NodeOf(builder, line, parent);
        var panel = node.GetOrAddComponent<Panel>();
        // Read here because `Place` takes depth and alpha only for widgets. The default is one
        // above the nearest panel from the parent upwards: inside depth 3 it is 4, with none
        // around it is 1.
        panel.Depth = line.Get("depth", DepthAbove(parent));
        // Without `clip` the panel's clipping stays as it is; any value but "soft" means hard.
        if (line.Has("clip"))
            panel.Clipping = line.Get("clip") == "soft" ? Clipping.Soft : Clipping.Hard;
        if (line.Has("alpha"))
            panel.Alpha = line.Get("alpha", 1f);
        Place(line, panel);
        builder.SetFields(panel, line);
        SetOthers(builder, line, node);
        return panel;
    }

    /// <summary>Before whatever the panel around it shows.</summary>
    private static int DepthAbove(SceneObject parent) => (parent.GetComponentInParent<Panel>()?.Depth ?? 0) + 1;

    /// <summary>A clipped panel whose content can be dragged.</summary>
    public static ScrollView MakeScroll(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var node = NodeOf(builder, line, parent);
        var panel = node.GetOrAddComponent<Panel>();
        panel.Depth = line.Get("depth", DepthAbove(parent));
        // Unlike a plain panel, this one is clipped even when the line doesn't say `clip`; it is
        // hard then.
        panel.Clipping = line.Get("clip") == "soft" ? Clipping.Soft : Clipping.Hard;
        Place(line, panel);
        var view = node.GetOrAddComponent<ScrollView>();
        // Both words give free movement, `horizontal` alone sideways, anything else up and down.
        view.Movement = line.Has("horizontal") ? line.Has("vertical") ? ScrollMovement.Free : ScrollMovement.Horizontal
            : ScrollMovement.Vertical;
        // Read on both ways, so that neither counts as misspelt.
        _ = line.Has("vertical");
        // With no widget beside it, the area takes the panel's final region and lies below the
        // panel's widgets, so the gaps between them can be dragged too.
        node.AddComponent<TouchArea>();
        node.AddComponent<DragScroll>().ScrollView = view;
        builder.SetFields(panel, line);
        SetOthers(builder, line, node);
        // Put off because the content's objects aren't there yet while this line is being made.
        builder.Later(_ => Connect(node.Transform));
        return view;

        // Whatever can be touched inside also scrolls.
        static void Connect(Transform above)
        {
            for (var i = 0; i < above.ChildCount; i++)
            {
                var child = above.GetChild(i);
                // An inner scroll view is skipped with all it holds, since its own line connects
                // that content.
                if (child.SceneObject.GetComponent<ScrollView>() is not null)
                    continue;
                // A slider needs the drag for its knob, and an existing `DragScroll` is kept. The
                // walk still goes on below both.
                if (child.SceneObject.GetComponent<TouchArea>() is not null && child.SceneObject.GetComponent<DragScroll>() is null
                    && child.SceneObject.GetComponent<Slider>() is null)
                    child.SceneObject.AddComponent<DragScroll>();
                Connect(child);
            }
        }
    }

    private static SceneObject MakeGrid(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var node = NodeOf(builder, line, parent);
        var grid = node.GetOrAddComponent<Grid>();
        grid.Cell = line.Get("cell", new Vector2(200));
        grid.MostPerLine = line.Get("per", 0);
        // By default the upper left corner. A `Corner` added below gets the same pivot, so grid
        // and region meet at the same point.
        grid.Pivot = line.Get("pivot", new Vector2(0, 1));
        if (line.Has("vertical"))
            grid.Arrangement = GridArrangement.Vertical;
        // Content of a scroll view begins in its corner.
        if (!line.Has("at") && parent.GetComponent<ScrollView>() is not null)
            node.AddComponent<Corner>().Pivot = grid.Pivot;
        builder.SetFields(grid, line);
        SetOthers(builder, line, node);
        return node;
    }

    /// <summary>`style` names a bar of the styles file; a slider has a knob and can be moved.</summary>
    private static SceneObject MakeBar(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        // The kind is also the section of the styles file. When nothing is found `look` is null,
        // and each reading of it below has its own fallback.
        var look = Styles.Find(line.Kind, line.Get("style") ?? (line.Kind == "bar" ? "progress" : "plain"));
        var back = Make<Sprite>(builder, line, parent);
        back.SpriteName = look?.Get("back") ?? "";
        if (!line.Has("height") && !line.Has("size"))
            back.Height = look?.Get("height", 36f) ?? 36;
        var slider = back.GetOrAddComponent<Slider>();
        // Built by hand and not from a line, so the layer has to be copied from the back.
        var fill = new SceneObject("fill", back.Transform) { Layer = back.SceneObject.Layer }.AddComponent<Sprite>();
        fill.SpriteName = look?.Get("fill") ?? "";
        slider.Foreground = fill;
        // Only after the back has its final height, which may have come from the style just above.
        fill.SetSize(new Vector2(back.Width, back.Height));
        if (line.Kind == "slider")
        {
            var knob = new SceneObject("knob", back.Transform) { Layer = back.SceneObject.Layer }.AddComponent<Sprite>();
            knob.SpriteName = look?.Get("knob") ?? "";
            slider.Thumb = knob.Transform;
            knob.SetSize(new Vector2(72));
            // The least width of 0 leaves the bar's own, while the height is raised: with 110, a
            // bar 36 high is touched in a box 110 high around its centre.
            back.AddComponent<TouchArea>().LeastSize = new Vector2(0, Styles.Space("touch", 110));
        }
        slider.Value = line.Get("value", 0f);
        builder.SetFields(slider, line);
        // By now the slider and, where there is one, the touch area stand beside the sprite, so
        // the line's settings reach them too.
        SetOthers(builder, line, back.SceneObject);
        return back.SceneObject;
    }

    private static SceneObject MakeInput(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var look = Styles.Find("input", line.Get("style") ?? "plain");
        var back = Make<Sprite>(builder, line, parent);
        back.SpriteName = look?.Get("sprite") ?? "";
        var input = back.GetOrAddComponent<TextInput>();
        back.AddComponent<TouchArea>().LeastSize = new Vector2(0, Styles.Space("touch", 110));
        // The style of the input names two further styles, for the letters typed and for the hint.
        input.Label = Text("text", look?.Get("text") ?? "body");
        input.Hint = Text("hint", look?.Get("hint") ?? "caption");
        // The same word has two uses: in the style it names letters, on the line it is the key of
        // the hint's text.
        if (line.Get("hint") is string hint)
            input.Hint.Key = hint;
        input.Limit = line.Get("limit", 0);
        input.IsMultiline = line.Has("multiline");
        // Several lines start at the top and shrink when they don't fit; otherwise the text is
        // held to one line.
        if (input.IsMultiline)
        {
            input.Label.VerticalAlign = VerticalAlign.Top;
            input.Label.Overflow = Overflow.Shrink;
        }
        else
            input.Label.MostLines = 1;
        builder.SetFields(input, line);
        SetOthers(builder, line, back.SceneObject);
        return back.SceneObject;

        Label Text(string name, string style)
        {
            var label = new SceneObject(name, back.Transform) { Layer = back.SceneObject.Layer }.AddComponent<Label>();
            // The input's line is passed on so that an unknown style is reported there.
            Apply(label, style, line);
            label.Align = TextAlign.Left;
            // Left, bottom, right, top: in a back of 400 by 60 the text gets 340 by 44.
            label.Edges = new Edges(30, 8, 30, 8);
            label.IsPlaced = true;
            return label;
        }
    }
}

/// <summary>Stands in a corner of the region above: where the content of a scroll view begins.</summary>
public sealed class Corner : Behaviour
{
    /// <summary>
    /// Remembered from `OnCreate`, so that `OnDestroy` leaves the same panel that was joined. Null
    /// when there was none above.
    /// </summary>
    private Panel? panel;

    public Vector2 Pivot { get; set; } = new(0, 1);

    protected internal override void OnCreate()
    {
        // The search starts at the parent, so a panel on this very object isn't taken for the
        // region.
        panel = Transform.Parent?.SceneObject.GetComponentInParent<Panel>();
        if (panel is null)
            return;
        var region = panel.FinalRegion;
        // With pivot 0,1 and a region from -200,-300 that is 400 wide and 600 high, the object
        // stands at -200,300.
        Transform.LocalPosition = new Vector3(region.Left + region.Width * Pivot.X, region.Bottom + region.Height * Pivot.Y, 0);
        panel.Stretched += Follow;
    }

    /// <summary>
    /// Without this the panel's event would keep the corner alive and go on moving it.
    /// </summary>
    protected internal override void OnDestroy()
    {
        if (panel is not null)
            panel.Stretched -= Follow;
    }

    /// <summary>
    /// Follows its corner of a region that grows evenly about its centre: a change of 100,40 at
    /// pivot 0,1 moves it by -50,20. The move is added to the present position, so any scrolling
    /// done since is kept.
    /// </summary>
    private void Follow(Vector2 change) => Transform.LocalPosition += new Vector3(change * (Pivot - new Vector2(0.5f)), 0);
}
