using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Drawings written as text in content/art, so that a shape is changed without touching code. A file holds parts:
///   part NAME
///     shape COLOR [line=W] [shade=D] PATH    filled, shaded towards the lower right, outlined
///     pair  COLOR ... PATH                   the same, and its mirror image
///     inner COLOR PATH                       inside the last shape only
///     stroke COLOR WIDTH PATH, strokes ...   a line, or a line and its mirror image
///     limb COLOR [line=W] [shade=D] [open=1] W,W,W X,Y X,Y X,Y
///                                            an arm or a leg through its joints, so thick at each; an open one grows out of what it
///                                            lies on
///     wash COLOR COLOR PATH                  filled from the first colour at its top to the second at its foot
///     glow COLOR X,Y RADIUS                  light that fades outwards
///     use NAME [at=X,Y] [turn=DEGREES] [size=S] [flip=1] [NAME=COLOR ...]
///                                            another part, there and thus, in colours of this drawing
/// A path is SVG path data plus O cx cy rx ry (ellipse) and R x y w h r (rounded box).
/// A color is a name of the palette or of the drawing's own, then *1.2 lighter or darker, ~ shadow, ! outline, /50 percent opaque.
/// </summary>
public sealed class Recipes
{
    private readonly Recipes? shared;
    private readonly Dictionary<string, List<Step>> parts = new(StringComparer.Ordinal);

    public static readonly Recipes All = Load();

    private Recipes()
    {
    }

    /// <summary>Parts of one drawing. What it lacks comes from the shared ones; what it has of the same name takes their place.</summary>
    public Recipes(Recipes shared) => this.shared = shared;

    public IEnumerable<string> Names(string prefix) => parts.Keys.Where(name => name.StartsWith(prefix, StringComparison.Ordinal))
        .Union(shared?.Names(prefix) ?? []);
    public bool Has(string name) => Find(name) != null;

    private List<Step>? Find(string name) => parts.GetValueOrDefault(name) ?? shared?.Find(name);

    /// <summary>The first shape's path, for clipping to it.</summary>
    public SKPath Outline(string name) => new(Find(name)![0].Path!);

    /// <summary>The mirror axis is the middle of the drawing's own width.</summary>
    public void Draw(SKCanvas canvas, string name, Func<string, SKColor?>? own = null, float axis = 256, float weight = 1)
    {
        if (Find(name) is not List<Step> steps)
            throw new FormatException($"content/art has no part '{name}', but {string.Join(", ", Names(name.Split('.')[0] + "."))}");
        foreach (var step in steps)
        {
            if (step.Kind == StepKind.Use)
            {
                canvas.Save();
                canvas.Concat(step.Place);
                Draw(canvas, step.Color, step.Renamed(own), axis, weight);
                canvas.Restore();
                continue;
            }
            step.Draw(canvas, own, weight);
            if (!step.Mirrored)
                continue;
            canvas.Save();
            canvas.Scale(-1, 1, axis, 0);
            step.Draw(canvas, own, weight);
            canvas.Restore();
        }
    }

    private static Recipes Load()
    {
        var recipes = new Recipes();
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Sources.Content, "art"), "*.txt").Order(StringComparer.Ordinal))
            recipes.Read(file);
        return recipes;
    }

    /// <summary>
    /// A drawing's file may say more than its parts: `other` takes the lines that it knows, and names the part that begins with them, if
    /// any.
    /// </summary>
    public void Read(string file, Func<string[], string?>? other = null)
    {
        List<Step>? steps = null;
        var number = 0;
        foreach (var line in File.ReadLines(file))
        {
            number++;
            var text = line.Trim();
            if (text.Length == 0 || text[0] == '#')
                continue;
            try
            {
                var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
                if (words[0] == "fringe")
                    continue;
                var begun = words[0] == "part" ? words[1] : other?.Invoke(words);
                if (begun == "")
                    continue;
                if (begun != null)
                    parts.Add(begun, steps = []);
                else if (steps == null)
                    throw new FormatException("a drawing step before the first part");
                else if (words[0] == "inner")
                    steps[^1].Inner.Add((words[1], Shapes.Path(string.Join(' ', words[2..]))));
                else
                    steps.Add(Step.Parse(words));
            }
            catch (Exception fault) when (fault is FormatException or ArgumentException or IndexOutOfRangeException)
            {
                throw new FormatException($"{file}:{number}: {fault.Message}", fault);
            }
        }
    }

    public static SKColor Resolve(string text, Func<string, SKColor?>? own)
    {
        var end = text.IndexOfAny(['*', '~', '!', '/']);
        var name = end < 0 ? text : text[..end];
        var color = own?.Invoke(name) ?? Palette.Parse(name);
        while (end >= 0)
        {
            var next = text.IndexOfAny(['*', '~', '!', '/'], end + 1);
            var value = text[(end + 1)..(next < 0 ? text.Length : next)];
            double Number() => double.Parse(value, CultureInfo.InvariantCulture);
            color = text[end] switch
            {
                '~' => color.Shade(),
                '!' => color.Line(),
                '/' => color.Alpha(Number() / 100),
                _ => Number() is var n && n > 1 ? color.Lit(n - 1) : color.Times(n, n, n),
            };
            end = next;
        }
        return color;
    }

    private enum StepKind { Shape, Stroke, Wash, Glow, Use }

    private sealed record Step(StepKind Kind, string Color, SKPath? Path, bool Mirrored = false, float Width = 0, float Depth = 0)
    {
        public List<(string Color, SKPath Path)> Inner { get; } = [];

        /// <summary>Where another part lies in this one.</summary>
        public SKMatrix Place { get; private init; } = SKMatrix.Identity;

        /// <summary>The colours that another part is given, by its own names.</summary>
        private Dictionary<string, string> Names { get; init; } = [];

        /// <summary>The foot of a wash.</summary>
        private string Second { get; init; } = "";

        /// <summary>Where an open limb begins, it has no outline.</summary>
        private SKPath? Open { get; init; }

        public static Step Parse(string[] words)
        {
            switch (words[0])
            {
                case "use":
                    return Use(words);
                case "stroke" or "strokes":
                    return new(StepKind.Stroke, words[1], Shapes.Path(string.Join(' ', words[3..])), words[0] == "strokes",
                        Number(words[2]));
                case "wash":
                    return new(StepKind.Wash, words[1], Shapes.Path(string.Join(' ', words[3..]))) { Second = words[2] };
                case "glow":
                    var (middle, radius) = (Point(words[2]), words[3]);
                    return new(StepKind.Glow, words[1],
                        Shapes.Path(FormattableString.Invariant($"O {middle.X} {middle.Y} {radius} {radius}")));
                case "shape" or "pair" or "limb":
                    float width = 4.5f, depth = 12;
                    var isOpen = false;
                    var at = 2;
                    for (; words[at].Contains('='); at++)
                        if (words[at].StartsWith("line=", StringComparison.Ordinal))
                            width = Number(words[at][5..]);
                        else if (words[at].StartsWith("shade=", StringComparison.Ordinal))
                            depth = Number(words[at][6..]);
                        else if (words[0] == "limb" && words[at] == "open=1")
                            isOpen = true;
                        else
                            throw new FormatException($"unknown setting '{words[at]}'");
                    if (words[0] != "limb")
                        return new(StepKind.Shape, words[1], Shapes.Path(string.Join(' ', words[at..])), words[0] == "pair", width, depth);
                    var widths = words[at].Split(',').Select(Number).ToArray();
                    var joints = words[(at + 1)..].Select(Point).ToArray();
                    if (joints.Length < 2 || joints.Length != widths.Length)
                        throw new FormatException($"{widths.Length} widths for {joints.Length} joints");
                    return new(StepKind.Shape, words[1], Limb.Outline(joints, widths), false, width, depth)
                    {
                        Open = isOpen ? Shapes.Path(FormattableString.Invariant(
                            $"O {joints[0].X} {joints[0].Y} {widths[0] / 2 + width} {widths[0] / 2 + width}")) : null,
                    };
                default:
                    throw new FormatException($"unknown step '{words[0]}'");
            }
        }

        private static Step Use(string[] words)
        {
            var (at, turn, size, flip) = (Vector2.Zero, 0f, 1f, 1f);
            var names = new Dictionary<string, string>(StringComparer.Ordinal);
            foreach (var setting in words[2..].Select(static word => word.Split('=')))
                switch (setting[0])
                {
                    case "at":
                        at = Point(setting[1]);
                        break;
                    case "turn":
                        turn = Number(setting[1]);
                        break;
                    case "size":
                        size = Number(setting[1]);
                        break;
                    case "flip":
                        flip = -1;
                        break;
                    default:
                        names.Add(setting[0], setting[1]);
                        break;
                }
            return new(StepKind.Use, words[1], null)
            {
                Place = SKMatrix.CreateTranslation(at.X, at.Y).PreConcat(SKMatrix.CreateRotationDegrees(turn))
                    .PreConcat(SKMatrix.CreateScale(size * flip, size)),
                Names = names,
            };
        }

        private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

        private static Vector2 Point(string text) =>
            text.Split(',') is [var x, var y] ? new(Number(x), Number(y)) : throw new FormatException($"'{text}' is no point X,Y");

        public Func<string, SKColor?>? Renamed(Func<string, SKColor?>? own) => Names.Count == 0 ? own
            : name => Names.TryGetValue(name, out var other) ? Resolve(other, own) : own?.Invoke(name);

        public void Draw(SKCanvas canvas, Func<string, SKColor?>? own, float weight)
        {
            var color = Resolve(Color, own);
            switch (Kind)
            {
                case StepKind.Stroke:
                    canvas.Stroke(Path!, color, Width * weight);
                    break;
                case StepKind.Wash:
                    canvas.Fill(Path!, Shapes.Gradient(new(0, Path!.Bounds.Top), new(0, Path.Bounds.Bottom), color, Resolve(Second, own)));
                    break;
                case StepKind.Glow:
                    var area = Path!.Bounds;
                    canvas.Fill(Path, SKShader.CreateRadialGradient(new(area.MidX, area.MidY), area.Width / 2,
                        [color, color.WithAlpha((byte)(color.Alpha * 0.4)), color.WithAlpha(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp));
                    break;
                default:
                    Shape(canvas, color, own, weight);
                    break;
            }
        }

        private void Shape(SKCanvas canvas, SKColor color, Func<string, SKColor?>? own, float weight)
        {
            Action? inside = Inner.Count == 0 ? null : () =>
            {
                foreach (var (inner, path) in Inner) canvas.Fill(path, Resolve(inner, own));
            };
            if (Open == null)
            {
                canvas.Shape(Path!, color, Width * weight, Depth, inside);
                return;
            }
            canvas.Shape(Path!, color, 0, Depth, inside);
            canvas.Save();
            canvas.ClipPath(Open, SKClipOperation.Difference, true);
            canvas.Stroke(Path!, color.Line(), Width * weight);
            canvas.Restore();
        }
    }
}
