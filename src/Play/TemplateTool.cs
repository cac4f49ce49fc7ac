/*
 * Runs the commands that write and check the .ui templates of screens. For "new" and "update",
 * reflection finds the fields that a class wants bound, and LinesFor turns each into template
 * lines, with one Places handing out positions for the whole run. "update" and "check" create the
 * screen through Build, which loads content and tables before the first template. Run returns 0
 * when all went well, 1 for faults or a template that exists already, and 2 for arguments it
 * doesn't know.
 */
using System.Reflection;
using System.Text;
using Zorv.App;
using Zorv.Assets;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// Writes first templates of screens from their classes, appends what is missing, and tells what is wrong with those there are.
/// </summary>
internal static class TemplateTool
{
    public const string Help = """
        ./uitool new UIShop        writes a first template from the fields of the class
        ./uitool update UIShop     appends the fields that the template lacks
        ./uitool check [UIShop]    tells what is wrong: unbound fields, unknown sprites, clips and texts, buttons that can't be reached
        ./uitool shot UIShop FILE  draws the screen into a picture
        """;

    private static string FileOf(string name) => Path.Combine(Sources.Content, "ui", "screens", name + ".ui");

    public static int Run(string[] args)
    {
        Entry.Register();
        switch (args)
        {
            // Has to come before the next case, which writes the file without asking whether there
            // is one.
            case ["new", var name] when File.Exists(FileOf(name)):
                Console.Error.WriteLine($"{FileOf(name)} exists already; use 'update'.");
                return 1;
            case ["new", var name]:
                File.WriteAllText(FileOf(name), Scaffold(ClassOf(name)));
                Console.WriteLine(FileOf(name));
                return 0;
            case ["update", var name]:
                return Update(name);
            case ["check", ..]:
                // FileOf is used here only for its folder. Ordinal order keeps the report the same
                // whatever the system's language.
                return Check(args.Length > 1 ? [args[1]]
                    : [.. Directory.EnumerateFiles(Path.GetDirectoryName(FileOf(""))!, "*.ui")
                        .Select(file => Path.GetFileNameWithoutExtension(file)).Order(StringComparer.Ordinal)]);
            default:
                Console.Error.WriteLine(Help);
                return 2;
        }
    }

    private static Type ClassOf(string name) =>
        ContentTypes.Find<Component>(name) ?? throw new ArgumentException($"There is no class '{name}'.");

    /// <summary>
    /// Fields that may stay unbound are left out. Reflection gives inherited public and protected
    /// fields too, but not the private ones of a base class.
    /// </summary>
    private static IEnumerable<(string Name, Type Type)> Fields(Type type) =>
        type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.FlattenHierarchy)
            .Where(field => field.GetCustomAttribute<BindAttribute>() is { Optional: false })
            .Select(field => (field.Name, field.FieldType));

    // Scaffolds.

    private static string Scaffold(Type type)
    {
        // The class name alone decides, with its case: a popup gets no backdrop, no top bar and a
        // smaller Corner.
        var isPopup = type.Name.Contains("Popup", StringComparison.Ordinal);
        var text = new StringBuilder($"# scaffold\n{(isPopup ? $"popup {type.Name}" : $"screen {type.Name}  IsAddStack\n  use Backdrop")}\n");
        // In a screen's corner stands the top bar's own way back.
        var places = new Places(isPopup ? 24 : 170);
        foreach (var (name, field) in Fields(type))
            foreach (var line in LinesFor(name, field, places, 1))
                text.Append("  ").Append(line).Append('\n');
        // The way back, above all else.
        if (!isPopup)
            text.Append("  panel bar  depth=20\n    use TopBar\n");
        return text.ToString();
    }

    /// <summary>Where the next thing of its kind goes. Ways out begin at `Corner`.</summary>
    private sealed class Places(int corner)
    {
        public int Corner { get; } = corner;

        private readonly Dictionary<string, int> counts = [];

        /// <summary>
        /// Counts from 1 for each kind, and every call moves on, so a line may ask only once for a
        /// number. Parts within parts share the counts.
        /// </summary>
        public int Next(string kind) => counts[kind] = counts.GetValueOrDefault(kind) + 1;
    }

    private static IEnumerable<string> LinesFor(string name, Type type, Places places, int depth)
    {
        // The element's type for an array or a List, null for anything else.
        var element = type.IsArray ? type.GetElementType()!
            : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;
        // A collection gets two samples, each written like a field of its own: slots becomes
        // slots[0] and slots[1].
        if (element != null)
            return Enumerable.Range(0, 2).SelectMany(i => LinesFor($"{name}[{i}]", element, places, depth));
        // Marks and locks show only sometimes, and of a pair like On and Off one.
        string[] rare = ["Lock", "RedDot", "Reddot", "New", "Off", "Disable"];
        // The case counts, so AutoOffButton is hidden and offsetBox isn't.
        var hidden = rare.Any(word => name.Contains(word, StringComparison.Ordinal)) ? " hidden" : "";
        return [Line(name, type, places) + hidden, .. InnerLines(type, places, depth)];
    }

    private static string Line(string name, Type type, Places places)
    {
        bool Has(params string[] words) => words.Any(word => name.Contains(word, StringComparison.OrdinalIgnoreCase));
        // The first fitting group wins. With Corner at 170, ways out stand at top 170, 300 and so
        // on; answers go leftwards along the bottom, at right 48, then 448; all others go down the
        // right side, at top 170, then 320.
        if (type == typeof(ZorvButton))
            return Has("close", "back")
                ? $"button {name}  style=round icon=Glyph_Close left=48 top={places.Corner + 130 * (places.Next("corner") - 1)}"
                : Has("ok", "confirm", "cancel", "enter", "start")
                    ? $"button {name}  style={(Has("cancel") ? "secondary" : "primary")} right={48 + 400 * (places.Next("bottom") - 1)} bottom=48 text={name}"
                : $"button {name}  style=secondary right=48 top={170 + 150 * (places.Next("right") - 1)} text={name}";
        if (type == typeof(ZorvToggle))
            return $"toggle {name}  left=48 top={170 + 130 * (places.Next("left") - 1)} width=360 height=112 style=side text={name}";
        // Two counters move together, one for the column and one for the row, halved in whole
        // numbers. The first four labels stand at -300,500, 320,440, -300,440 and 320,380, so no
        // two share a place.
        if (type == typeof(Label))
            return $"label {name}  at={-300 + 620 * ((places.Next("label") - 1) % 2)},{500 - 60 * (places.Next("label row") / 2)} size=600x56 text={name}";
        // The first sprite stands at -570 and the eleventh at 730; the twelfth takes -700, and the
        // thirteenth is back at the first one's place.
        if (type == typeof(Engine.Sprite))
            return $"sprite {name}  at={-700 + 130 * (places.Next("sprite") % 12)},-500 size=110x110 sprite=Card";
        // Five places in a row, starting at -280; the fifth picture takes -600 and the sixth lies
        // on the first.
        if (type == typeof(Picture))
            return $"picture {name}  at={-600 + 320 * (places.Next("picture") % 5)},-250 size=300x300";
        if (type == typeof(Slider))
            return $"bar {name}  at=0,{-600 + 50 * places.Next("bar")} size=900x36";
        if (type == typeof(TextInput))
            return $"input {name}  at=0,{100 - 130 * places.Next("input")} size=900x110";
        // From here on nothing is counted: a second element of the same kind gets the same line
        // but for its name.
        if (type == typeof(ScrollView))
            return $"scroll {name}  left=460 right=460 top=170 bottom=200 vertical";
        if (type == typeof(Grid))
            return $"grid {name}  cell=300x300 per=4";
        if (type == typeof(Panel))
            return $"panel {name}  left=460 right=460 top=170 bottom=200 clip=hard";
        // Lists and tab bars are classes of their own that derive from a common kind, so they are
        // known by their interface, and the class is written after the colon.
        if (typeof(IScrollList).IsAssignableFrom(type))
            return $"list {name}:{type.Name}  left=460 right=460 top=170 bottom=200 vertical item=260";
        if (typeof(ITabBar).IsAssignableFrom(type))
            return $"tabs {name}:{type.Name}  left=48 top=170 bottom=48 width=380 style=side keys={string.Join(',', KeysOf(type))}";
        // These three need no class after the colon; any other type is named, so that the box
        // carries it.
        return type == typeof(SceneObject) || type == typeof(Transform) || type == typeof(Widget)
            ? $"box {name}  at=0,0 size=600x200"
            : $"box {name}:{type.Name}  at=0,0 size=600x200";
    }

    /// <summary>A list's row, and what a part's own class needs.</summary>
    private static IEnumerable<string> InnerLines(Type type, Places places, int depth)
    {
        // The bound on depth ends a class that holds a field of its own type, which would
        // otherwise go on forever. Buttons, toggles, tab bars and the types in Widget's namespace
        // get their own line and nothing inside.
        if (depth > 4 || type.Namespace == typeof(Widget).Namespace || type == typeof(ZorvButton) || type == typeof(ZorvToggle)
            || typeof(ITabBar).IsAssignableFrom(type))
            yield break;
        if (typeof(IScrollList).IsAssignableFrom(type))
        {
            // The row's class is the first concrete one in the list's assembly that derives from
            // ScrollViewElement of the same item. If there is none, the name RowClass is written
            // for the user to replace, and the row stays empty.
            var item = ItemOf(type);
            var row = item == null ? null
                : type.Assembly.GetTypes()
                .FirstOrDefault(other => !other.IsAbstract && typeof(ScrollViewElement<>).MakeGenericType(item).IsAssignableFrom(other));
            yield return $"  box row:{row?.Name ?? "RowClass"}  size=1800x240";
            // Four spaces, since these stand inside the row, which itself stands two deep in the
            // list.
            foreach (var (name, field) in row == null ? [] : Fields(row))
                foreach (var line in LinesFor(name, field, places, depth + 1))
                    yield return "    " + line;
            yield break;
        }
        foreach (var (name, field) in Fields(type))
            foreach (var line in LinesFor(name, field, places, depth + 1))
                yield return "  " + line;
    }

    /// <summary>
    /// Climbs the base classes until it meets one of the two generic controllers: a class derived
    /// from ScrollViewController of ShopItem gives ShopItem. Null means that neither is among them.
    /// </summary>
    private static Type? ItemOf(Type type)
    {
        for (var at = type; at != null; at = at.BaseType)
            if (at.IsGenericType && at.GetGenericTypeDefinition() is var open
                && (open == typeof(ScrollViewController<>) || open == typeof(TabController<>)))
                return at.GetGenericArguments()[0];
        return null;
    }

    /// <summary>
    /// Tabs that are keyed by an enum get all its names; others get two numbered samples.
    /// </summary>
    private static string[] KeysOf(Type type) => ItemOf(type) is { IsEnum: true } keys ? Enum.GetNames(keys) : ["0", "1"];

    // Existing templates.

    private static int Update(string name)
    {
        var type = ClassOf(name);
        var text = File.ReadAllText(FileOf(name));
        // The template is really built, so that its bindings fill the fields; what is still empty
        // afterwards is what it lacks.
        var root = Build(name).Root;
        var owner = root.GetComponent(type);
        // Counting starts afresh, without regard to the places that the template has already given
        // out.
        var places = new Places(170);
        // A collection without elements counts as missing as much as a null does. One that has an
        // element is left alone, even if more could be bound.
        var missing = type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Where(field => field.GetCustomAttribute<BindAttribute>() is { Optional: false }
                && field.GetValue(owner) is null or System.Collections.ICollection { Count: 0 })
            .SelectMany(field => LinesFor(field.Name, field.FieldType, places, 1)).ToArray();
        if (missing.Length == 0)
        {
            Console.WriteLine("Nothing is missing.");
            return 0;
        }
        // Lines after the tree belong to its root.
        File.WriteAllText(FileOf(name), $"{text.TrimEnd()}\n# scaffold\n{string.Join('\n', missing)}\n");
        Console.WriteLine(string.Join('\n', missing));
        return 0;
    }

    /// <summary>
    /// Takes a type known only at run time, and accepts classes derived from it. Null if the node
    /// has none.
    /// </summary>
    private static Component? GetComponent(this SceneObject node, Type type) => node.Components.FirstOrDefault(type.IsInstanceOfType);

    private static Template Build(string name)
    {
        // Without styles in the source, nothing has been loaded yet. That makes this block run for
        // the first template only, however many are checked.
        if (AssetLoader.Source.Find("ui/styles") == null)
        {
            // Most texts stand in the world's tables.
            Folders.BuiltIn = WorldBuilder.PackBuiltIn();
            SampleBattle.LoadTables();
            AssetLoader.Source = new BuiltContent();
            ScreenLooks.Prepare();
            // Some parts show what the player has chosen, and write it down again. It must not be the real player's.
            Folders.Use(Path.Combine(Sources.Cache, "uitool"));
            ClientSaveDataRepository.Instance.Initialize();
        }
        // For a part without a file the lookup gives null and leaves the answer to the builder. A
        // missing screen file throws instead, which Check reports as a fault.
        return TemplateBuilder.Build(File.ReadAllText(FileOf(name)), name + ".ui",
            part => Path.Combine(Sources.Content, "ui", "parts", part + ".ui") is var file && File.Exists(file) ? File.ReadAllText(file)
            : null);
    }

    private static string[] FaultsIn((int Width, int Height) window, SceneObject screen)
    {
        // The frames let the screen take the new window's shape before it is looked at.
        Screen.Resize(window.Width, window.Height);
        GameLoop.Frame(1 / 60f);
        GameLoop.Frame(1 / 60f);
        return [.. InterfaceCheck.FaultsOf(screen)];
    }

    private static int Check(string[] names)
    {
        var count = 0;
        foreach (var name in names)
        {
            string[] faults;
            try
            {
                var template = Build(name);
                var screen = template.Create(UIManager.Instance.screenRoot.Transform);
                UIManager.Instance.ShapeInterface(screen.GetComponent<UIBase>() is { IsUpright: true });
                // Gathered into an array while the screen still exists, for it is destroyed on the
                // next line. A fault that shows in several windows counts once; the template's own
                // are all kept.
                faults = [.. template.Faults, .. InterfaceCheck.Windows.SelectMany(window => FaultsIn(window, screen)).Distinct()];
                EngineObject.DestroyNow(screen);
            }
            catch (Exception fault) when (fault is TemplateException or FileNotFoundException)
            {
                // A template that can't be read or built is one fault, and the others are still
                // checked. Any other exception ends the run.
                faults = [fault.Message];
            }
            foreach (var fault in faults)
                Console.WriteLine($"{name}: {fault}");
            count += faults.Length;
        }
        Console.WriteLine(count == 0 ? $"{names.Length} templates, no faults" : $"{count} faults in {names.Length} templates");
        return count == 0 ? 0 : 1;
    }
}
