using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Drawings written as text in content/art, so that a shape is changed without touching code. A file holds parts:
///   part NAME
///     shape COLOR [line=W] [shade=D] PATH    filled, shaded towards the lower right, outlined
///     pair  COLOR ... PATH                   the same, and its mirror image
///     inner COLOR PATH                       inside the last shape only
///     stroke COLOR WIDTH PATH, strokes ...   a line, or a line and its mirror image
///     use NAME                               another part
/// A path is SVG path data plus O cx cy rx ry (ellipse) and R x y w h r (rounded box).
/// A color is a name of the palette or of the drawing's own, then *1.2 lighter or darker, ~ shadow, ! outline, /50 percent opaque.
/// </summary>
public sealed class Recipes
{
    private readonly Dictionary<string, List<Step>> parts = new(StringComparer.Ordinal);

    public static readonly Recipes All = Load();

    public IEnumerable<string> Names(string prefix) => parts.Keys.Where(name => name.StartsWith(prefix, StringComparison.Ordinal));
    public bool Has(string name) => parts.ContainsKey(name);

    /// <summary>The first shape's path, for clipping to it.</summary>
    public SKPath Outline(string name) => new(parts[name][0].Path!);

    /// <summary>The mirror axis is the middle of the drawing's own width.</summary>
    public void Draw(SKCanvas canvas, string name, Func<string, SKColor?>? own = null, float axis = 256, float weight = 1)
    {
        if (!parts.TryGetValue(name, out var steps))
            throw new FormatException($"content/art has no part '{name}', but {string.Join(", ", Names(name.Split('.')[0] + "."))}");
        foreach (var step in steps)
        {
            if (step.Kind == StepKind.Use) { Draw(canvas, step.Color, own, axis, weight); continue; }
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
                    if (words[0] == "part")
                        recipes.parts.Add(words[1], steps = []);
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
        return recipes;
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

    private enum StepKind { Shape, Stroke, Use }

    private sealed record Step(StepKind Kind, string Color, SKPath? Path, bool Mirrored, float Width, float Depth)
    {
        public List<(string Color, SKPath Path)> Inner { get; } = [];

        public static Step Parse(string[] words)
        {
            static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
            switch (words[0])
            {
                case "use": return new(StepKind.Use, words[1], null, false, 0, 0);
                case "stroke" or "strokes":
                    return new(StepKind.Stroke, words[1], Shapes.Path(string.Join(' ', words[3..])), words[0] == "strokes",
                        Number(words[2]), 0);
                case "shape" or "pair":
                    float width = 4.5f, depth = 12;
                    var at = 2;
                    for (; words[at].Contains('='); at++)
                        if (words[at].StartsWith("line=", StringComparison.Ordinal))
                            width = Number(words[at][5..]);
                        else if (words[at].StartsWith("shade=", StringComparison.Ordinal))
                            depth = Number(words[at][6..]);
                        else
                            throw new FormatException($"unknown setting '{words[at]}'");
                    return new(StepKind.Shape, words[1], Shapes.Path(string.Join(' ', words[at..])), words[0] == "pair", width, depth);
                default: throw new FormatException($"unknown step '{words[0]}'");
            }
        }

        public void Draw(SKCanvas canvas, Func<string, SKColor?>? own, float weight)
        {
            var color = Resolve(Color, own);
            if (Kind == StepKind.Stroke)
                canvas.Stroke(Path!, color, Width * weight);
            else
                canvas.Shape(Path!, color, Width * weight, Depth, Inner.Count == 0 ? null : () =>
                {
                    foreach (var (inner, path) in Inner) canvas.Fill(path, Resolve(inner, own));
                });
        }
    }
}
