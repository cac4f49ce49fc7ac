using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// What a player remembers of a student: a picture of its own, drawn from content/art/memories/NAME.txt as a 2D skeleton, with the face
/// that her portrait has. It is 1920 x 1080 where a window is 16:9, and goes on for 160 to both sides and 40 above and below. Beside its
/// parts, a file says:
///   place SCENE [size=S] [at=X,Y]         a painted place in the far back; the part "backdrop" is drawn upon it
///   figure X,Y SIZE [TURN]                where the waist of her portrait lies: her layers are drawn in the portrait's units
///   light COLOR                           what the hour makes of white, on her
///   layer NAME [on=BONE] [at=X,Y] [flat=1]   a part that moves by itself, about that point; each lies above those before it. A flat one,
///                                         such as a shadow, has no edge of light
///   hair, head TURN [X,Y] [X,Y]           her own, at this depth: the head aslant, looking so far aside and down, and moved so far
///   always NAME turn|x|y|wide|high A xN [@T]   to and fro by A, N times a round (some twelve seconds), T of a swing late
///   always NAME flow X,Y xN [@T]          away and gone, and again from where it began: steam, leaves, waves
///   always NAME glow A xN [@T]            paler by A, and back
///   always NAME spin N                    round and round
///   touch NAME turn|x|y|wide|high|seen T:A T:A ...  what she does when she speaks, second by second
/// BONE is "scene", another layer, or one of the portrait's: root, body, neck, head. Those of scene are drawn in the picture's units.
/// </summary>
public sealed partial class MemoryPicture
{
    public static readonly SKRect Frame = new(-160, -40, 2080, 1120);

    /// <summary>As far as a student's limbs reach, in her portrait's units.</summary>
    private static readonly SKRect reach = new(-640, -260, 1160, 1560);

    private static readonly Vector2 middle = new(960, 540);

    private const float Density = 1.15f, BackdropDensity = 0.85f;
    private const string Backdrop = "backdrop", Pieces = "pieces";

    private sealed record Part(string Name, string On = "", Vector2? At = null, bool IsFlat = false);

    private sealed record Movement(string Name, string What, string[] How);

    private readonly Character who;
    private readonly Recipes recipes;
    private readonly List<Part> parts = [];
    private readonly List<Movement> always = [], touch = [];
    private (string Scene, float Size, Vector2 At) place = ("Park", 4 / 3f, new(960, 540));
    private (Vector2 At, float Size, float Turn) figure = (new(960, 900), 1, 0);
    private (float Turn, Vector2 Look, Vector2 Moved) head;
    private Color light = Color.White;

    private static string Folder => Path.Combine(Sources.Content, "art", "memories");

    private static readonly Lazy<Recipes> pieces = new(static () =>
    {
        var shared = new Recipes(Recipes.All);
        shared.Read(Path.Combine(Folder, Pieces + ".txt"));
        return shared;
    });

    public static IEnumerable<ArtGroup> Groups(string engineCode)
    {
        var shared = File.ReadAllText(Path.Combine(Folder, Pieces + ".txt")) + engineCode;
        foreach (var file in Directory.EnumerateFiles(Folder, "*.txt").Order(StringComparer.Ordinal))
        {
            var name = Path.GetFileNameWithoutExtension(file);
            if (name == Pieces)
                continue;
            var who = Character.All.Value.FirstOrDefault(who => who.Id == name)
                ?? throw new FormatException($"{file}: content/characters has no {name}");
            yield return new("memory-" + name, who.Text + File.ReadAllText(file) + shared,
                output => new MemoryPicture(who, file).Write(output), Work: 3);
        }
    }

    private static string FileOf(Character who) => Path.Combine(Folder, who.Id + ".txt");

    /// <summary>What her cards follow, too. Empty without a picture.</summary>
    public static string SourceOf(Character who) => File.Exists(FileOf(who)) ? File.ReadAllText(FileOf(who)) : "";

    public static MemoryPicture? Of(Character who) => File.Exists(FileOf(who)) ? new(who, FileOf(who)) : null;

    private MemoryPicture(Character who, string file)
    {
        this.who = who;
        recipes = new(pieces.Value);
        recipes.Read(file, Understand);
    }

    private string? Understand(string[] words)
    {
        switch (words[0])
        {
            case "place":
                place = (words[1], Setting(words, "size") is string size ? Number(size) : 4 / 3f,
                    Setting(words, "at") is string at ? Point(at) : middle);
                return "";
            case "figure":
                figure = (Point(words[1]), Number(words[2]), words.Length > 3 ? Number(words[3]) : 0);
                return "";
            case "light":
                var color = Palette.Parse(words[1]);
                light = new Color(color.Red / 255f, color.Green / 255f, color.Blue / 255f, 1);
                return "";
            case "hair":
                parts.Add(new(words[0]));
                return "";
            case "head":
                head = (Number(words[1]), words.Length > 2 ? Point(words[2]) : default, words.Length > 3 ? Point(words[3]) : default);
                parts.Add(new(words[0]));
                return "";
            case "layer":
                parts.Add(new(words[1], Setting(words, "on") ?? "scene", Setting(words, "at") is string pivot ? Point(pivot) : null,
                    Setting(words, "flat") != null));
                return "layer " + words[1];
            case "always" or "touch":
                (words[0] == "touch" ? touch : always).Add(new(words[1], words[2], words[3..]));
                return "";
            default:
                return null;
        }
    }

    private static string? Setting(string[] words, string name) =>
        words.FirstOrDefault(word => word.StartsWith(name + "=", StringComparison.Ordinal))?[(name.Length + 1)..];

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    private static Vector2 Point(string text) =>
        text.Split(',') is [var x, var y] ? new(Number(x), Number(y)) : throw new FormatException($"'{text}' is no point X,Y");

    private void Write(Output output)
    {
        var address = "UIs/03_Scenario/02_Character/Memory_" + who.Id;
        output.Add("UIs/03_Scenario/01_Background/Memory_" + who.Id, "png",
            Shapes.Picture((int)Frame.Width, (int)Frame.Height, DrawBackdrop, BackdropDensity));
        var data = new SkeletonData { Name = "Memory_" + who.Id, Pages = [address + "_Page"] };
        Stand(data);
        PortraitSkeleton.AddLayers(output, address, data, Layers(data).ToArray());
        PortraitClips.Add(data, who);
        Move(data);
        PortraitSkeleton.WriteData(output, address, data, who, Objects.Place(data.Bones[0].Position, figure.Size, figure.Turn));
    }

    /// <summary>The portrait's bones, where the picture has them.</summary>
    private void Stand(SkeletonData data)
    {
        PortraitSkeleton.AddBones(data);
        var root = data.Bones[0];
        root.Position = PortraitSkeleton.Up(figure.At.X, figure.At.Y, middle);
        root.Rotation = -figure.Turn;
        root.Scale = new(figure.Size);
        var neck = data.Bones[data.FindBone("neck")];
        neck.Rotation = -head.Turn;
        neck.Position += new Vector2(head.Moved.X, -head.Moved.Y) * PortraitSkeleton.Scale;
        // Hair hangs, however the head is held.
        data.Bones[data.FindBone("hairBack")].Rotation = head.Turn * 0.6f;
        data.Bones.Add(new BoneData { Name = "scene" });
    }

    private void DrawBackdrop(SKCanvas canvas)
    {
        canvas.Translate(-Frame.Left, -Frame.Top);
        canvas.Save();
        canvas.Translate(place.At.X, place.At.Y);
        canvas.Scale(place.Size);
        canvas.Translate(-Scenery.Width / 2f, -Scenery.Height / 2f);
        Scenery.Draw(canvas, place.Scene);
        canvas.Restore();
        if (recipes.Has(Backdrop))
            recipes.Draw(canvas, Backdrop, who.Own, middle.X);
    }

    private IEnumerable<PortraitSkeleton.Layer> Layers(SkeletonData data)
    {
        var own = PortraitSkeleton.Layers(who).ToLookup(static layer => layer.Slot);
        // Those of the picture, and how far the skeleton's origin lies from theirs.
        var places = PortraitSkeleton.Origins.ToDictionary(static bone => bone.Key, static bone => (IsHers: true, At: bone.Value));
        places["scene"] = (false, Vector2.Zero);
        foreach (var part in parts)
        {
            if (part.Name == "hair")
            {
                foreach (var layer in own["hairBack"])
                    yield return Hers(layer);
                continue;
            }
            if (part.Name == "head")
            {
                foreach (var slot in (string[])["plaits", "head", "cheeks", "nose", "eyes", "mouth", "hairFront", "brows", "mark"])
                    foreach (var layer in own[slot])
                        yield return slot switch
                        {
                            "plaits" or "head" or "mark" => Hers(layer),
                            "hairFront" => Hers(layer) with
                            {
                                Draw = canvas => Portraits.Front(canvas, who, new(head.Look.X, head.Look.Y)),
                            },
                            _ => Aside(layer),
                        };
                continue;
            }
            if (!places.TryGetValue(part.On, out var parent))
                throw Fault($"layer {part.Name} lies on '{part.On}', which comes nowhere before");
            var origin = parent.IsHers ? new Vector2(256, 726) : middle;
            var pivot = part.At is Vector2 at ? PortraitSkeleton.Up(at.X, at.Y, origin) : parent.At;
            if (!places.TryAdd(part.Name, (parent.IsHers, pivot)))
                throw Fault($"a layer can't be called {part.Name}, as something else is");
            data.Bones.Add(new BoneData { Name = part.Name, Parent = data.FindBone(part.On), Position = pivot - parent.At });
            var name = "layer " + part.Name;
            void Draw(SKCanvas canvas) => recipes.Draw(canvas, name, who.Own);
            yield return parent.IsHers
                ? new(name, name, part.Name, reach, part.IsFlat ? Draw : canvas => WindowLight.Draw(canvas, Draw, reach))
                { Pivot = pivot, Density = Density * figure.Size, Tint = light }
                : new(name, name, part.Name, Frame, canvas => recipes.Draw(canvas, name, who.Own, middle.X))
                { Pivot = pivot, Density = Density, Middle = middle };
        }
    }

    private PortraitSkeleton.Layer Hers(PortraitSkeleton.Layer layer) => layer with { Density = Density * figure.Size, Tint = light };

    /// <summary>A face that looks aside has its features there, too.</summary>
    private PortraitSkeleton.Layer Aside(PortraitSkeleton.Layer layer) => Hers(layer) with
    {
        Draw = canvas =>
        {
            canvas.Translate(head.Look.X, head.Look.Y);
            layer.Draw(canvas);
        },
    };

    // What moves.

    private void Move(SkeletonData data)
    {
        var idle = data.FindClip("Idle")!;
        // A student that sits or lies doesn't step from one foot to the other.
        idle.Bones.RemoveAll(track => data.Bones[track.Bone].Name == "body");
        always.Insert(0, new("body", "turn", ["0.5", "x3"]));
        always.Insert(0, new("body", "high", ["0.006", "x3"]));
        foreach (var movement in always)
        {
            var (times, late) = (1f, 0f);
            foreach (var word in movement.How.AsSpan(1))
                if (word[0] == 'x')
                    times = Number(word[1..]);
                else
                    late = Number(word.TrimStart('@'));
            if (movement.What == "flow")
                Flow(data, idle, movement.Name, Point(movement.How[0]), times, late);
            else if (movement.What == "spin")
                Set(data, idle, movement with { What = "turn" }, Curve.Linear((0, 0), (idle.Duration, 360 * Number(movement.How[0]))));
            else if (movement.What == "glow")
                SlotOf(data, idle, movement.Name).Alpha = Glow(Number(movement.How[0]) / 2);
            else
                Set(data, idle, movement, Wave(idle, times, late, Middle(movement), Number(movement.How[0])));

            Curve Glow(float half) => Wave(idle, times, late, 1 - half, half);
        }
        foreach (var clip in data.Clips.Where(clip => PortraitClips.IsSpoken(clip.Name)))
            foreach (var movement in touch)
            {
                var keys = movement.How.Select(static key => key.Split(':'))
                    .Select(key => (Number(key[0]), Number(key[1]) + Middle(movement))).ToArray();
                clip.Duration = Math.Max(clip.Duration, keys[^1].Item1);
                if (movement.What == "seen")
                    SlotOf(data, clip, movement.Name).Alpha = Curve.Smooth(keys);
                else
                    Set(data, clip, movement, Curve.Smooth(keys));
            }
    }

    private FormatException Fault(string what) => new($"{FileOf(who)}: {what}");

    private static float Middle(Movement movement) => movement.What is "wide" or "high" ? 1 : 0;

    private static Curve Wave(SkeletonClip clip, float times, float late, float middle, float height)
    {
        var steps = (int)MathF.Ceiling(times * 12);
        return Curve.Linear([.. Enumerable.Range(0, steps + 1)
            .Select(i => (i * clip.Duration / steps, middle + height * MathF.Sin((i * times / steps - late) * MathF.Tau)))]);
    }

    /// <summary>Unseen at the moment in which it goes back to its beginning.</summary>
    private void Flow(SkeletonData data, SkeletonClip clip, string name, Vector2 way, float times, float late)
    {
        List<(float, float)> x = [], y = [], alpha = [];
        var (round, steps) = (clip.Duration / times, (int)times * 16);
        for (var i = 0; i <= steps; i++)
        {
            var share = (i / 16f + 1 - late) % 1;
            var time = i * round / 16;
            x.Add((time, way.X * share * PortraitSkeleton.Scale));
            y.Add((time, -way.Y * share * PortraitSkeleton.Scale));
            alpha.Add((time, MathF.Min(1, 4 * MathF.Min(share, 1 - share) - 0.25f) is var seen && seen > 0 ? seen : 0));
        }
        Set(data, clip, new(name, "x", []), Curve.Linear([.. x]));
        Set(data, clip, new(name, "y", []), Curve.Linear([.. y]));
        SlotOf(data, clip, name).Alpha = Curve.Linear([.. alpha]);
    }

    private void Set(SkeletonData data, SkeletonClip clip, Movement movement, Curve curve)
    {
        var bone = data.FindBone(movement.Name);
        if (bone < 0)
            throw Fault($"nothing is called '{movement.Name}'");
        var track = clip.Bones.Find(track => track.Bone == bone);
        if (track == null)
            clip.Bones.Add(track = new BoneTrack { Bone = bone });
        switch (movement.What)
        {
            case "turn":
                track.Rotation = curve;
                break;
            case "x":
                track.X = curve;
                break;
            case "y":
                track.Y = curve;
                break;
            case "wide":
                track.ScaleX = curve;
                break;
            case "high":
                track.ScaleY = curve;
                break;
            default:
                throw Fault($"no movement '{movement.What}'");
        }
    }

    private SlotTrack SlotOf(SkeletonData data, SkeletonClip clip, string name)
    {
        var slot = data.FindSlot("layer " + name);
        if (slot < 0)
            throw Fault($"no layer is called '{name}'");
        var track = new SlotTrack { Slot = slot };
        clip.Slots.Add(track);
        return track;
    }
}
