/*
 * Turns template lines of the kinds screen, popup, button, toggle, tabs and list into scene
 * objects with their widgets and controllers. Register hands the makers to TemplateBuilder and has
 * to run before a template with these kinds is built; ScreenLooks.Prepare calls it first. A maker
 * takes its options from the line, falls back on Styles and returns the node that stands for the
 * line: a popup returns the body inside its frame, and a list builds its own rows and returns
 * null. What depends on nodes of other lines is put off with builder.Later.
 */
using System.Numerics;
using System.Reflection;

namespace Zorv.Ui;

/// <summary>The kinds of template lines for whole screens and for the controls that every screen has.</summary>
public static class ScreenLines
{
    /// <summary>Between a popup's title and what stands below it. A frame grows by it, so that `size` speaks of what is used.</summary>
    private const float PopupAir = 28;

    /// <summary>
    /// One clip is shared by buttons and toggles, so changing it at run time would show wherever it
    /// is set.
    /// </summary>
    private static readonly AnimationClip PressClip = MakePressClip();

    public static void Register()
    {
        TemplateBuilder.Register("screen", static (builder, line, parent) => MakeScreen(builder, line, parent));
        TemplateBuilder.Register("popup", MakePopup);
        TemplateBuilder.Register("button", MakeButton);
        // MakeToggle gives back the component, while a registered maker gives back a node, hence
        // the step to SceneObject.
        TemplateBuilder.Register("toggle",
            static (builder, line, parent) => MakeToggle(builder, line, parent, line.Get("text"), line.Get("key")).SceneObject);
        TemplateBuilder.Register("tabs", MakeTabs);
        TemplateBuilder.Register("list", MakeList);
    }

    private static AnimationClip MakePressClip()
    {
        // The scale runs from 1 to 0.94 within 0.08 seconds across and upwards, while depth stays
        // at 1.
        var curve = Curve.Smooth((0, 1), (0.08f, 0.94f));
        return new AnimationClip { Name = "UIAni_Button_Press" }.Add("", "scale", curve, curve, Curve.Constant(1));
    }

    /// <summary>The class has the screen's name.</summary>
    private static SceneObject MakeScreen(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var node = builder.Node(line, parent);
        // A layer named "UI" wins; where there is none the index is negative and the renderer's
        // default layer is taken. This reaches just the nodes that exist by now, so parts made
        // later copy the layer from their parent in Child.
        node.SetLayerOfTree(Layers.IndexOf("UI") is >= 0 and var layer ? layer : InterfaceRenderer.DefaultLayer);
        var panel = node.AddComponent<Panel>();
        panel.Depth = line.Get("depth", 0);
        // A line without a type is entered here under its own name.
        if (line.Type == null)
            builder.Add(line.Name, node, line);
        WidgetLines.SetOthers(builder, line, node);
        return node;
    }

    /// <summary>
    /// A screen with a cover behind it, a frame, a title and a button that closes it. Its lines stand within the frame.
    /// With `blur` the scene behind it is blurred; with `closes-outside` a touch beside the frame closes it, too:
    /// so do all that tell something and ask nothing. Where there is no such button, `closes-outside` names the one that is pressed.
    /// `title-name`, `close-name` and `cover-name` give those parts the names of the class's fields.
    /// </summary>
    private static SceneObject MakePopup(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var (size, title) = (line.Get("size", new Vector2(1400, 900)), line.Get("title"));
        // An unknown style is no fault for a popup, unlike for a button or a toggle: `look` may be
        // null, and each value read from it below has its own fallback.
        var look = Styles.Find("popup", line.Get("style") ?? "plain");
        var header = look?.Get("header", 120f) ?? 120;
        var (titleName, closeName, coverName) = (line.Get("title-name") ?? "title", line.Get("close-name") ?? "close",
            line.Get("cover-name") ?? "cover");
        var hasClose = !line.Has("no-close");
        var root = MakeScreen(builder, line, parent);
        // Null when the line gives the screen no UIBase class; the closing button then gets no
        // OnBack call.
        var screen = root.GetComponent<UIBase>();

        if (line.Has("blur"))
        {
            // The scene behind it, without the screens that lie over the scene.
            var behind = Child<Picture>(root, "behind", 0);
            behind.Edges = new Edges(0, 0, 0, 0);
            behind.IsPlaced = true;
            behind.AddComponent<ComputeBlur>().iteration = 3;
        }
        var cover = Child<Plain>(root, coverName, 0);
        // Far larger than the 2960 by 1440 of the standard screen, so that the cover reaches past
        // the edges of wider and higher windows too.
        cover.SetSize(new Vector2(6000));
        cover.Color = Styles.ParseColor(look?.Get("cover") ?? "000000/60");
        // Nothing behind the popup can be touched.
        var ground = cover.AddComponent<TouchArea>();
        // PopupClose needs a button to press. The closing button further down is handed to it at
        // once; a button named by `closes-outside` is handed over later. With `no-close` that name
        // is needed, as nothing else here sets buttonX.
        var outside = line.Has("closes-outside") ? cover.AddComponent<PopupClose>() : null;
        // The frame covers its middle.
        ground.IsScenery = outside != null;
        // The named button comes from one of the popup's own lines, which are not built yet, so
        // the search waits. `outside` can't be null here, since a value for `closes-outside` means
        // that the line has it.
        if (line.Get("closes-outside") is { Length: > 0 } answer)
            builder.Later(_ => outside!.buttonX = builder.FindNode(root, answer)?.GetComponent<ZorvButton>()
                ?? throw line.Fault($"there is no button '{answer}'."));
        // The height passed on includes PopupAir, because the whole frame must fit. A `size` of
        // 1400 by 900 gives a frame of 1400 by 928.
        var frame = Child<Sprite>(MakeRoom(root, size.Y + PopupAir), "frame", 0);
        frame.SpriteName = look?.Get("frame") ?? "";
        frame.IsPlaced = true;
        frame.SetSize(size + new Vector2(0, PopupAir));
        frame.AddComponent<TouchArea>();

        var caption = Child<Label>(frame.SceneObject, titleName, 0);
        WidgetLines.Apply(caption, look?.Get("title") ?? "bar", line);
        caption.SetSize(new Vector2(size.X, header));
        // Edges are left, bottom, right and top. With no bottom edge the height stays at `header`,
        // while left and right settle the width: 1400 - 60 - 150 = 1190. The 150 leaves room for
        // the closing button, which takes 40 + 64 = 104 from the right.
        caption.Edges = new Edges(60, null, 150, 8);
        caption.IsPlaced = true;
        caption.Align = TextAlign.Left;
        if (title != null)
            caption.Key = title;
        if (hasClose)
        {
            var close = Child<Sprite>(frame.SceneObject, closeName, 0);
            close.SpriteName = look?.Get("close") ?? "Glyph_Close";
            close.Edges = new Edges(null, null, 40, 30);
            close.IsPlaced = true;
            close.SetSize(new Vector2(64));
            var button = MakeTouchable(close);
            button.SoundUniqueId = "BACK_BUTTON_CLICK";
            // The call is bound by the method's name, and nameof keeps it right when OnBack is
            // renamed.
            if (screen != null)
                button.onClick.Add(new EventCall(screen, nameof(UIBase.OnBack)));
            outside?.buttonX = button;
        }
        var body = Child<Widget>(frame.SceneObject, "body", 0);
        // PopupAir is added to the top since the frame has grown by it. With the usual values the
        // top edge is 120 + 16 + 28 = 164, which leaves 928 - 164 - 40 = 724 in height and 1400 -
        // 96 = 1304 in width for the lines.
        body.Edges = new Edges(48, 40, 48, header + 16 + PopupAir);
        body.IsPlaced = true;
        return body.SceneObject;
    }

    /// <summary>
    /// Popups that are higher than the flattest window shrink there. A node of its own scales: the frame's scale belongs to its clip.
    /// </summary>
    private static SceneObject MakeRoom(SceneObject root, float height)
    {
        // A popup that fits hangs directly below the root. The frame's parent thus depends on the
        // height, which matters to whatever looks it up by path.
        if (height <= InterfaceRoot.StandardSize.Y)
            return root;
        var room = Child<Widget>(root, "room", 0);
        room.Edges = Edges.Fill;
        room.IsPlaced = true;
        room.AddComponent<UIHeightFit>().Height = height;
        return room.SceneObject;
    }

    private static T Child<T>(SceneObject parent, string name, int depth) where T : Widget, new()
    {
        // The layer is copied from the parent because MakeScreen has set the tree's layer before
        // these parts exist.
        var widget = new SceneObject(name, parent.Transform) { Layer = parent.Layer }.AddComponent<T>();
        widget.Depth = depth;
        return widget;
    }

    private static ZorvButton MakeTouchable(Widget widget)
    {
        // The touch area may be larger than the picture: the closing glyph is 64 wide, yet answers
        // within 110 unless the styles say otherwise. Components that the node already has, such
        // as a button class named by the line, are kept and filled in.
        var touch = Styles.Space("touch", 110);
        widget.GetOrAddComponent<TouchArea>().LeastSize = new Vector2(touch);
        var button = widget.GetOrAddComponent<ZorvButton>();
        button.Clip = PressClip;
        return button;
    }

    /// <summary>`click` names an operation of the nearest component above that has one of that name.</summary>
    private static SceneObject MakeButton(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var look = Styles.Find("button", line.Get("style") ?? "primary")
            ?? throw line.Fault($"there is no button '{line.Get("style")}' among the styles.");
        var sprite = WidgetLines.Make<Sprite>(builder, line, parent);
        sprite.SpriteName = line.Get("sprite") ?? look.Get("sprite") ?? "";
        // The style's `size` comes first, then 360 by the style's `height`, then 360 by 128. The
        // size must be settled before the icon is made, as the icon is measured and placed by it.
        var size = look.Get("size", new Vector2(360, look.Get("height", 128f)));
        SetUsualSize(line, sprite, size);
        var button = MakeTouchable(sprite);
        button.PressedSprite = look.Get("pressed") ?? "";
        button.OffSprite = look.Get("off") ?? "";

        var (text, key, icon) = (line.Get("text"), line.Get("key"), line.Get("icon"));
        if (icon != null)
        {
            var picture = Child<Sprite>(sprite.SceneObject, "icon", 0);
            picture.SpriteName = icon;
            // The colour is looked for in the style's `icon`, then its `color`, then the colour of
            // its text style, and white comes last.
            picture.Color = Styles.ParseColor(look.Get("icon") ?? look.Get("color") ?? (look.Get("text") is string letters
                ? Styles.Get("text", letters, "color") : null) ?? "FFFFFF");
            // At 360 by 128 the icon is 128 * 0.56, about 72 units wide. Beside letters its middle
            // stands 80 from the left edge, so it ends near 116, ahead of the label's start at
            // 130.
            picture.SetSize(new Vector2(Math.Min(sprite.Width, sprite.Height) * 0.56f));
            // Beside its letters, wherever the button's own origin lies.
            var middle = new Vector2(0.5f - sprite.Pivot.X, 0.5f - sprite.Pivot.Y) * new Vector2(sprite.Width, sprite.Height);
            picture.Transform.LocalPosition = text != null || key != null || line.Has("label")
                ? new Vector3(middle.X - sprite.Width / 2 + 80, middle.Y + 4, 0) : new Vector3(middle, 0);
            picture.IsPlaced = true;
        }
        // A bare `label` makes an empty label for code to fill; `label=name` gives its node that
        // name as well.
        if (text != null || key != null || line.Has("label"))
        {
            var label = Child<Label>(sprite.SceneObject, line.Get("label") is { Length: > 0 } name ? name : "label", 0);
            WidgetLines.Apply(label, look.Get("text") ?? "button", line);
            // Set after Apply, so that the button's own colour wins over that of the text style.
            if (look.Get("color") is string color)
                label.Color = Styles.ParseColor(color);
            // The lower edge of a button is its shadow.
            label.Edges = new Edges(icon == null ? 24 : 130, 18, 24, 8);
            label.IsPlaced = true;
            label.MostLines = 1;
            if (text != null)
                label.Text = text;
            if (key != null)
                label.Key = key;
            button.label = label;
        }
        builder.SetFields(button, line);
        WidgetLines.SetOthers(builder, line, sprite.SceneObject);
        // The target is sought once the tree stands, so a misspelt operation is a fault while the
        // template is built and not at the first click.
        if (line.Get("click") is string operation)
            builder.Later(_ => button.onClick.Add(
                new EventCall(FindTarget(sprite.Transform, operation)
                    ?? throw line.Fault($"nothing above the button has a public operation '{operation}'."), operation)));
        return sprite.SceneObject;
    }

    private static Component? FindTarget(Transform node, string operation)
    {
        // The search starts at the button's own node and takes the first match on the way up.
        // ZorvButton is passed over, or its own public methods could be taken for the operation.
        // Inherited methods count, so OnBack is found on a class derived from UIBase. Just the
        // name is compared, not the parameters.
        for (var at = node; at is not null; at = at.Parent)
            foreach (var component in at.SceneObject.Components)
                if (component is not ZorvButton
                    && Array.Exists(component.GetType().GetMethods(BindingFlags.Instance | BindingFlags.Public),
                        method => method.Name == operation))
                    return component;
        return null;
    }

    /// <summary>What neither the line nor two edges settle comes from the style.</summary>
    private static void SetUsualSize(TemplateLine line, Widget widget, Vector2 usual)
    {
        if (line.Has("size"))
            return;
        // Width and height are settled apart: a button with `width=500` and no height becomes 500
        // by 128 in a style without sizes of its own. With left and right edges given, the width
        // that they yield is kept.
        widget.SetSize(new Vector2(line.Has("width") || widget.Edges is { Left: not null, Right: not null } ? widget.Width : usual.X,
            line.Has("height") || widget.Edges is { Top: not null, Bottom: not null } ? widget.Height : usual.Y));
        widget.UpdateAnchors();
    }

    /// <summary>`style` is a toggle (switch, check, choice) or a tab (side, top) of the styles.</summary>
    private static ZorvToggle MakeToggle(TemplateBuilder builder, TemplateLine line, SceneObject parent, string? text, string? key)
    {
        var style = line.Get("style") ?? "check";
        // Toggles are searched before tabs, so a name that stands in both means the toggle.
        var look = Styles.Find("toggle", style) ?? Styles.Find("tab", style)
            ?? throw line.Fault($"there is no toggle '{style}' among the styles.");
        var back = WidgetLines.Make<Widget>(builder, line, parent);
        SetUsualSize(line, back, look.Get("size", new Vector2(360, 112)));
        return FillToggle(line, back, look, text, key);
    }

    private static ZorvToggle FillToggle(TemplateLine line, Widget back, TemplateLine look, string? text, string? key)
    {
        back.GetOrAddComponent<TouchArea>().LeastSize = new Vector2(Styles.Space("touch", 110));
        var toggle = back.GetOrAddComponent<ZorvToggle>();
        toggle.Clip = PressClip;
        toggle.Deactivate.Add(Look("off", look.Get("off") ?? "", null));
        toggle.Activate.Add(Look("on", look.Get("on") ?? "", look.Get("color-on")));
        // The toggle starts off: the "on" look is hidden until it is activated.
        toggle.Activate[0].SetActive(false);
        return toggle;

        // Both looks carry a label of their own, so a caption changed at run time has to be
        // changed in both. Without text and key there is no label. A null colour keeps that of the
        // text style.
        SceneObject Look(string name, string spriteName, string? color)
        {
            var sprite = Child<Sprite>(back.SceneObject, name, 0);
            sprite.SpriteName = spriteName;
            sprite.Edges = Edges.Fill;
            sprite.IsPlaced = true;
            if (text == null && key == null)
                return sprite.SceneObject;
            var label = Child<Label>(sprite.SceneObject, "label", 0);
            WidgetLines.Apply(label, look.Get("text") ?? "tab", line);
            if (color != null)
                label.Color = Styles.ParseColor(color);
            label.Edges = new Edges(look.Get("inner", 28f), 12, 28, 6);
            label.IsPlaced = true;
            label.MostLines = 1;
            if (text != null)
                label.Text = text;
            if (key != null)
                label.Key = key;
            return sprite.SceneObject;
        }
    }

    /// <summary>
    /// One toggle for each of `keys`. A caption's text key is `captions` followed by the key. Where several may be on, `all` puts one before
    /// them that stands for all, and names its caption.
    /// </summary>
    private static SceneObject MakeTabs(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        // The keys are split at commas and not trimmed, so "a, b" would give a second key that
        // begins with a space.
        var keys = line.Get("keys")?.Split(',') ?? throw line.Fault("tabs name their keys.");
        var (captions, look) = (line.Get("captions"),
            Styles.Find("tab", line.Get("style") ?? "side") ?? Styles.Find("toggle", line.Get("style") ?? "")
                ?? throw line.Fault("there are no such tabs among the styles."));
        var tab = line.Get("tab", new Vector2(380, 112));
        var bar = WidgetLines.Make<Widget>(builder, line, parent);
        if (line.Has("cell"))
        {
            // Cells hang below the bar's upper edge.
            var grid = bar.AddComponent<Grid>();
            bar.Pivot = new Vector2(0.5f, 1);
            grid.Pivot = new Vector2(0.5f, 1);
            grid.Cell = line.Get("cell", Vector2.One);
            grid.MostPerLine = line.Get("per", 1);
            // The gap is taken off the toggle, not added to the cell: a cell of 300 by 120 with
            // the usual gap gives toggles of 284 by 104.
            tab = grid.Cell - new Vector2(line.Get("gap", 16f));
        }
        else if (bar.GetComponent<Flow>() == null)
        {
            bar.AddComponent<Flow>().IsColumn = !line.Has("row");
            bar.GetComponent<Flow>()!.Gap = line.Get("gap", 16f);
        }
        var all = line.Get("all") is string caption ? Tab("all", null, caption) : null;
        // With `captions` the two are joined into a text key, so "UI_Tab_" and "a" give
        // "UI_Tab_a"; without it the key itself is shown. ToArray makes the toggles now, once and
        // in order; a bare Select would make new ones each time it is read.
        var toggles = keys.Select(key => Tab("tab_" + key, captions == null ? key : null, captions == null ? null : captions + key)).ToArray();
        if (bar.GetComponent<ITabBar>() is not ITabBar controller)
            throw line.Fault("tabs name the class of their bar, as in 'tabs tabController:UIShopTabController'.");
        // Toggles and keys belong together by index; `all` is handed over apart and is null
        // without the option.
        controller.SetTemplate(toggles, keys, all);
        WidgetLines.SetOthers(builder, line, bar.SceneObject);
        return bar.SceneObject;

        ZorvToggle Tab(string name, string? text, string? key)
        {
            var back = Child<Widget>(bar.SceneObject, name, 0);
            back.SetSize(tab);
            return FillToggle(line, back, look, text, key);
        }
    }

    /// <summary>A scroll view, its rows and the list's controller. The lines below it are rows; one is enough.</summary>
    private static SceneObject? MakeList(TemplateBuilder builder, TemplateLine line, SceneObject parent)
    {
        var item = line.Get("item", 0f);
        // Rows are set apart by this size, so zero would lay them on top of each other.
        if (item <= 0)
            throw line.Fault("a list needs the size of its items, as in 'item=260'.");
        var view = WidgetLines.MakeScroll(builder, line, parent);
        if (view.GetComponent<IScrollList>() is not IScrollList list)
            throw line.Fault("a list names the class of its controller, as in 'list shopList:UIShopListController'.");
        var rows = new SceneObject("wrapContent", view.Transform) { Layer = view.SceneObject.Layer }.AddComponent<WrapGrid>();
        rows.ItemSize = item;
        list.SetTemplate(view, rows);
        builder.ReportUnread(line);
        builder.BuildChildren(line, rows.SceneObject);
        for (var i = 0; i < rows.Transform.ChildCount; i++)
        {
            var row = rows.Transform.GetChild(i);
            // With `item=260` a vertical list has its rows at 0, -260 and -520; a horizontal one
            // at 0, 260 and 520.
            row.LocalPosition = view.Movement == ScrollMovement.Horizontal ? new Vector3(i * item, 0, 0) : new Vector3(0, -i * item, 0);
            // Checked while building, so that a row which can't show the list's items is found
            // before the list is filled.
            if (!row.SceneObject.Components.Any(list.ElementType.IsInstanceOfType))
                throw line.Fault($"the row '{row.Name}' has no component that shows an item: it needs a {list.ElementType.Name}.");
        }
        // The lines below have been built into the rows already, so no node is handed back for
        // them.
        return null;
    }
}
