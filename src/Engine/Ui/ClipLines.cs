/*
 * Builds a clip player from a `clips` line and its child lines. Build adds the player at once but
 * leaves the clips to a callback given to builder.Later, since their steps look up nodes by name.
 * There Read turns each child line into a clip, Add turns each step into curves or an event, and
 * Assign stores the player in a component's field. Curves address nodes by their path below the
 * node that holds the player. Malformed steps throw, whereas a missing node or field goes to
 * builder.Fault.
 */
using System.Globalization;
using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// Clips of a screen in its template. `clips NAME` gives the root a player and puts it into the field of that name:
///
///     clips ChangeUIAni
///       UIAni_Shop_Open 0.35 = slide(tabScrollView,-440,0) + fade(shopEmptyLabel)
///       UIAni_Shop_Turn 1 loop = spin(wheel) + call(0.5,PlayTick)
///       UIAni_Shop_Bell 0.4 = key(bell.scale,0:1,0.2:1.3,0.4:1) + key(bell.alpha,0:0,0.1:1)
///
/// Presets begin away from the node's own look and end at it: fade, slide, pop, stamp; spin turns it.
/// </summary>
internal static class ClipLines
{
    public static SceneObject? Build(TemplateBuilder builder, TemplateLine line, SceneObject node)
    {
        var player = node.AddComponent<ClipPlayer>();
        // Stands before SetFields, so that a setting on the line has the last word.
        player.IsUnscaled = true;
        builder.SetFields(player, line);
        // Has to follow SetFields, because a setting counts as unread until something asks for it.
        builder.ReportUnread(line);
        builder.Later(_ =>
        {
            foreach (var child in line.Children)
                player.Add(Read(builder, child, node));
            // The first clip in the template becomes the current one unless Clip is already set.
            player.Clip ??= player.Clips.FirstOrDefault();
            Assign(builder, line, node, player);
        });
        return null;
    }

    private static void Assign(TemplateBuilder builder, TemplateLine line, SceneObject node, ClipPlayer player)
    {
        if (line.Name == "")
            return;
        // The first match in component order wins, and the field's type must be exactly
        // ClipPlayer. The second name is the one C# gives the hidden field of an auto-property, so
        // properties can be named too.
        foreach (var component in node.Components)
            foreach (var field in AuthoredFields.Of(component.GetType()))
                if (field.FieldType == typeof(ClipPlayer) && (field.Name == line.Name || field.Name == $"<{line.Name}>k__BackingField"))
                {
                    field.SetValue(component, player);
                    return;
                }
        builder.Fault(line, $"no component of '{node.Name}' has a clip player '{line.Name}'.");
    }

    private static AnimationClip Read(TemplateBuilder builder, TemplateLine line, SceneObject root)
    {
        // Works on Rest, as the name and settings grammar does not fit here. In "0.35 = fade(a)"
        // the head is "0.35"; without an equals sign the clip only has a length.
        var equals = line.Rest.IndexOf('=');
        var head = (equals < 0 ? line.Rest : line.Rest[..equals]).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (head.Length == 0 || !float.TryParse(head[0], NumberStyles.Float, CultureInfo.InvariantCulture, out var seconds))
            throw line.Fault("a clip is its name, its seconds, and after an equals sign what happens.");
        var clip = new AnimationClip
        {
            Name = line.Kind,
            Length = seconds,
            Wrap = head.Length > 1 ? Enum.Parse<WrapMode>(head[1], ignoreCase: true) : WrapMode.Once
        };
        // A plus sign divides steps wherever it stands, so numbers inside the brackets must be
        // written without one.
        foreach (var step in equals < 0 ? []
            : line.Rest[(equals + 1)..].Split('+', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var open = step.IndexOf('(');
            if (open < 0 || step[^1] != ')')
                throw line.Fault($"'{step}' is no step of a clip.");
            Add(builder, line, root, clip, step[..open], step[(open + 1)..^1].Split(',', StringSplitOptions.TrimEntries), seconds);
        }
        // A clip may wait after its last movement, but not end before it.
        clip.Length = Math.Max(seconds, clip.Length);
        return clip;
    }

    private static void Add(TemplateBuilder builder, TemplateLine line, SceneObject root, AnimationClip clip, string step, string[] words,
        float seconds)
    {
        if (step == "call")
        {
            // The first word is a time here, not a node, which is why calls are handled before the
            // node lookup.
            clip.Events.Add(new ClipEvent
            {
                Time = Number(0),
                Operation = words.ElementAtOrDefault(1) ?? throw line.Fault("a call names its operation."),
                Argument = words.ElementAtOrDefault(2)
            });
            return;
        }
        // Only key frames split off a property, at the first dot; in other steps a dot belongs to
        // the node's name.
        var dot = step == "key" ? words[0].IndexOf('.') : -1;
        if (step == "key" && dot < 0)
            throw line.Fault("key frames name a node and its property, as in 'bell.scale'.");
        var name = dot < 0 ? words[0] : words[0][..dot];
        if (builder.FindNode(root, name) is not SceneObject node)
        {
            // Only this step is dropped; the clip keeps its others.
            builder.Fault(line, $"there is no node '{name}'.");
            return;
        }
        var path = PathOf(node.Transform, root.Transform);
        switch (step)
        {
            case "fade":
                Fade(words.Length > 1 ? Number(1) : 0, words.Length > 2 ? Number(2) : 1, seconds);
                break;
            case "slide":
                var way = new Vector2(Number(1), words.Length > 2 ? Number(2) : 0);
                // A node with a LayoutRect is moved by a shift that ends at 0. Others get absolute
                // positions that end where the node stands when the clip is read, with Z held.
                if (node.GetComponent<LayoutRect>() != null)
                {
                    clip.Add(path, "LayoutRect.Shift", Soft(way.X, 0), Soft(way.Y, 0));
                }
                else
                {
                    var place = node.Transform.LocalPosition;
                    clip.Add(path, "position", Soft(place.X + way.X, place.X), Soft(place.Y + way.Y, place.Y), Curve.Constant(place.Z));
                }
                break;
            case "pop":
                // For a clip of 0.5 seconds the scale goes from 0.75 to 1.06 at 0.3 and to 1 at
                // 0.5, while the fade is done at 0.25.
                Scale(0.75f, 1.06f, 0.6f);
                Fade(0, 1, seconds * 0.5f);
                break;
            case "stamp":
                Scale(1.7f, 0.96f, 0.7f);
                Fade(0, 1, seconds * 0.4f);
                break;
            case "spin":
                // One full turn by default, at even speed, so a looping clip runs on without a
                // jolt.
                var turn = words.Length > 1 ? Number(1) : -360;
                clip.Add(path, "angles", Curve.Constant(0), Curve.Constant(0), Curve.Linear((0, 0), (seconds, turn)));
                break;
            case "key":
                // "0.2:1.3" is the value 1.3 at 0.2 seconds; slashes separate several values, as
                // in "0:10/20".
                var keys = words[1..].Select(word => word.Split(':'))
                    .Select(parts => (Time: Parse(parts[0]), Values: parts[^1].Split('/').Select(Parse).ToArray())).ToArray();
                var property = words[0][(dot + 1)..];
                // These three need a curve for each axis even when a key gives fewer values; other
                // properties get as many curves as their longest key.
                var count = property is "position" or "scale" or "angles" ? 3 : keys.Max(static key => key.Values.Length);
                if (property == "alpha")
                    property = node.GetComponent<Panel>() != null ? "Panel.Alpha" : "Widget.Alpha";
                // One curve per component. A missing value repeats the first for scale, so "0:1"
                // scales evenly, and is 0 otherwise, so a position of "0:5" is 5,0,0.
                clip.Add(path, property, [.. Enumerable.Range(0, count)
                    .Select(i => Curve.Smooth(
                        [.. keys.Select(key => (key.Time,
                            i < key.Values.Length ? key.Values[i] : property == "scale" ? key.Values[0] : 0))]))]);
                break;
            default:
                throw line.Fault($"there is no step '{step}'; there are fade, slide, pop, stamp, spin, key and call.");
        }

        float Number(int index) => index < words.Length ? Parse(words[index]) : throw line.Fault($"'{step}' needs more numbers.");

        float Parse(string word) =>
            float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value
            : throw line.Fault($"'{word}' is no number.");

        // The first key's slope is 2.4 times the average speed: from -440 to 0 in 0.35 seconds it
        // is about 3017 a second. The lower bound keeps a clip of zero seconds from dividing by
        // zero.
        Curve Soft(float from, float to) =>
            new(new CurveKey(0, from, 0, (to - from) * 2.4f / Math.Max(seconds, 0.01f)), new CurveKey(seconds, to));

        void Scale(float from, float beyond, float when)
        {
            var curve = Curve.Smooth((0, from), (seconds * when, beyond), (seconds, 1));
            clip.Add(path, "scale", curve, curve, Curve.Constant(1));
        }

        // Alpha belongs to the Panel where the node has one, otherwise to its Widget.
        void Fade(float from, float to, float until) =>
            clip.Add(path, node.GetComponent<Panel>() != null ? "Panel.Alpha" : "Widget.Alpha", Curve.Linear((0, from), (until, to)));
    }

    private static string PathOf(Transform node, Transform root)
    {
        // Climbs from the node and puts each parent's name in front, giving "list/item" for an
        // item two levels down. The root's own name is left out, so the root itself has the path
        // "".
        var path = "";
        for (var at = node; at is not null && !ReferenceEquals(at, root); at = at.Parent)
            path = path == "" ? at.Name : $"{at.Name}/{path}";
        return path;
    }
}
