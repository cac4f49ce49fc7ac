using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// A portrait's layers as a 2D skeleton that breathes, blinks, talks and changes its face. Its origin is the middle of the
/// waist. Expressions are the clips "00" to "07"; "Idle" and "Talk" loop, "Blink" runs once.
/// </summary>
public static class PortraitSkeleton
{
    /// <summary>Pixels of the layers for one unit of the portrait.</summary>
    private const float Scale = 1.3f;
    private const float MiddleX = 256, Waist = 726;

    private static readonly SKRect face = new(130, 176, 424, 404);

    private static readonly (string Clip, string Mood)[] expressions =
    [
        ("00", "Normal"), ("01", "Normal"), ("02", "Smile"), ("03", "Proud"), ("04", "Surprised"), ("05", "Sad"), ("06", "Angry"), ("07", "Shy"),
    ];

    private sealed record Layer(string Slot, string Name, string Bone, SKRect Area, Action<SKCanvas> Draw);

    public static void Write(Output output, Character who)
    {
        var address = "UIs/03_Scenario/02_Character/CharacterSpine_" + who.Id;
        var data = new SkeletonData { Name = "CharacterSpine_" + who.Id, Pages = [address + "_Page"] };
        AddBones(data);
        var images = Layers(who).Select(layer => (Layer: layer, Image: Crop(layer, out var at), At: at)).Where(layer => layer.Image != null).ToArray();
        var places = Pack(images.Select(image => (image.Image!.Width, image.Image.Height)).ToArray(), out var height);
        output.Add(address + "_Page", "png", Shapes.Picture(Atlas.PageSize, height, canvas =>
        {
            for (var i = 0; i < images.Length; i++) canvas.DrawImage(images[i].Image!, places[i].X, places[i].Y, SKSamplingOptions.Default);
        }));
        var skin = new SkinData();
        for (var i = 0; i < images.Length; i++)
        {
            var (layer, image, at) = images[i];
            var slot = data.FindSlot(layer.Slot);
            if (slot < 0)
            {
                slot = data.Slots.Count;
                data.Slots.Add(new SlotData { Name = layer.Slot, Bone = data.FindBone(layer.Bone), Attachment = layer.Slot is "mark" ? null : layer.Name });
            }
            var (x, y) = places[i];
            data.Regions.Add(new SkeletonRegion
            {
                Name = layer.Name,
                Size = new(image!.Width, image.Height),
                Uv = new(x / (float)Atlas.PageSize, y / (float)height, (x + image.Width) / (float)Atlas.PageSize, (y + image.Height) / (float)height),
            });
            var center = Up(at.X + image.Width / 2f / Scale, at.Y + image.Height / 2f / Scale) - Origins[layer.Bone];
            skin.Attachments.Add(Attach(layer, slot, data.FindBone(layer.Bone), center, new(image.Width, image.Height)));
            image.Dispose();
        }
        data.Skins.Add(skin);
        AddClips(data, who);
        data.Check();
        output.Text(address + "_Data", "skeleton", data.Write(), [.. data.Pages]);
        Objects.Portrait(output, address);
    }

    /// <summary>Mouths are meshes, because speech opens them by their bone and needs their size.</summary>
    private static Attachment Attach(Layer layer, int slot, int bone, Vector2 center, Vector2 size)
    {
        if (layer.Slot != "mouth") return new Attachment { Name = layer.Name, Slot = slot, Position = center, Size = size };
        float left = center.X - size.X / 2, right = center.X + size.X / 2, bottom = center.Y - size.Y / 2, top = center.Y + size.Y / 2;
        return new Attachment
        {
            Name = layer.Name,
            Slot = slot,
            Uvs = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)],
            Triangles = [0, 1, 2, 0, 2, 3],
            Weights = [[bone, left, top, 1], [bone, right, top, 1], [bone, right, bottom, 1], [bone, left, bottom, 1]],
        };
    }

    private static Vector2 Up(float x, float y) => new((x - MiddleX) * Scale, (Waist - y) * Scale);

    /// <summary>Where the bones turn, from the origin.</summary>
    private static readonly Dictionary<string, Vector2> Origins = new()
    {
        ["root"] = Vector2.Zero,
        ["body"] = Up(256, 720),
        ["head"] = Up(256, 424),
        ["hairBack"] = Up(256, 150),
        ["hairFront"] = Up(256, 120),
        ["eyes"] = Up(256, 300),
        ["brows"] = Up(256, 240),
        ["mouth"] = Up(256, 371),
        ["arms"] = Up(256, 700),
    };

    private static readonly (string Name, string Parent)[] tree =
    [
        ("root", ""), ("body", "root"), ("head", "body"), ("hairBack", "head"), ("hairFront", "head"), ("eyes", "head"), ("brows", "head"), ("mouth", "head"), ("arms", "body"),
    ];

    private static void AddBones(SkeletonData data)
    {
        foreach (var (name, parent) in tree)
            data.Bones.Add(new BoneData { Name = name, Parent = data.FindBone(parent), Position = parent.Length == 0 ? Vector2.Zero : Origins[name] - Origins[parent] });
    }

    private static IEnumerable<Layer> Layers(Character who)
    {
        var all = Portraits.Frame;
        if (who.IsEnemy)
        {
            yield return new("body", "body", "body", all, canvas => Portraits.Body(canvas, who));
            yield return new("head", "head", "head", all, canvas => Recipes.All.Draw(canvas, "mask." + who.Word("mask", "bag"), who.Own));
            yield return new("arms", "arms", "arms", all, canvas => Portraits.Arms(canvas, who));
            yield break;
        }
        yield return new("hairBack", "hairBack", "hairBack", all, canvas => Portraits.Back(canvas, who));
        yield return new("body", "body", "body", all, canvas => Portraits.Body(canvas, who));
        yield return new("head", "head", "head", all, canvas => Portraits.Head(canvas, who));
        foreach (var blush in Mood.All.Select(mood => mood.Blush).Distinct())
            yield return new("cheeks", Cheeks(blush), "head", face, canvas => Face.Cheeks(canvas, blush));
        foreach (var lids in Enum.GetValues<Lids>()) yield return new("eyes", "eyes" + lids, "eyes", face, canvas => Face.Eyes(canvas, who, lids));
        foreach (var mood in Mood.All) yield return new("brows", "brows" + mood.Name, "brows", face, canvas => Face.Brows(canvas, who, mood));
        foreach (var mouth in Recipes.All.Names("mouth.").Prepend("mouth." + who.Word("mouth", "smile")).Distinct())
            yield return new("mouth", mouth.Replace(".", ""), "mouth", face, canvas => Recipes.All.Draw(canvas, mouth, who.Own));
        yield return new("hairFront", "hairFront", "hairFront", all, canvas => Portraits.Front(canvas, who));
        foreach (var mark in Recipes.All.Names("mark."))
            yield return new("mark", mark.Replace(".", ""), "head", new SKRect(130, 100, 440, 404), canvas => Recipes.All.Draw(canvas, mark, who.Own));
        yield return new("arms", "arms", "arms", all, canvas => Portraits.Arms(canvas, who));
    }

    private static string Cheeks(double blush) => FormattableString.Invariant($"cheeks{blush * 100:0}");

    /// <summary>Draws a layer and keeps what isn't empty; `at` is its corner in the portrait's units.</summary>
    private static SKImage? Crop(Layer layer, out SKPoint at)
    {
        int width = (int)(layer.Area.Width * Scale), height = (int)(layer.Area.Height * Scale);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.Scale(Scale);
        surface.Canvas.Translate(-layer.Area.Left, -layer.Area.Top);
        layer.Draw(surface.Canvas);
        using var pixels = surface.PeekPixels();
        var data = pixels.GetPixelSpan<uint>();
        int left = width, top = height, right = -1, bottom = -1;
        for (var y = 0; y < height; y++)
        {
            var row = data.Slice(y * width, width);
            var first = row.IndexOfAnyExcept(0u);
            if (first < 0) continue;
            left = Math.Min(left, first);
            right = Math.Max(right, row.LastIndexOfAnyExcept(0u));
            top = Math.Min(top, y);
            bottom = y;
        }
        at = new(layer.Area.Left + left / Scale, layer.Area.Top + top / Scale);
        if (right < 0) return null;
        using var whole = surface.Snapshot();
        return whole.Subset(new SKRectI(left, top, right + 1, bottom + 1));
    }

    private static (int X, int Y)[] Pack((int Width, int Height)[] sizes, out int height)
    {
        var places = new (int, int)[sizes.Length];
        int x = 2, y = 2, row = 0;
        foreach (var i in Enumerable.Range(0, sizes.Length).OrderByDescending(i => sizes[i].Height))
        {
            if (x + sizes[i].Width + 2 > Atlas.PageSize) (x, y, row) = (2, y + row + 3, 0);
            places[i] = (x, y);
            x += sizes[i].Width + 3;
            row = Math.Max(row, sizes[i].Height);
        }
        height = y + row + 2;
        return places;
    }

    private static void AddClips(SkeletonData data, Character who)
    {
        int Bone(string name) => data.FindBone(name);
        SlotTrack Show(string slot, params AttachmentKey[] keys) => new() { Slot = data.FindSlot(slot), Attachments = [.. keys] };
        static Curve Wave(float time, float height, float shift = 0)
        {
            // Starts and ends alike, so that it loops.
            var points = Enumerable.Range(0, 9).Select(i => (i * time / 8, height * MathF.Sin((i / 8f + shift) * MathF.Tau))).ToArray();
            return Curve.Linear(points);
        }

        data.Clips.Add(new SkeletonClip { Name = "Dummy" });
        data.Clips.Add(new SkeletonClip
        {
            Name = "Idle",
            Duration = 4,
            Bones =
            [
                new() { Bone = Bone("body"), Y = Wave(4, 2.2f), ScaleY = Curve.Smooth((0, 1), (2, 1.008f), (4, 1)) },
                new() { Bone = Bone("head"), Y = Wave(4, 1.6f, 0.1f), Rotation = Wave(4, 0.9f, 0.2f) },
                new() { Bone = Bone("hairBack"), Rotation = Wave(4, 0.8f, 0.45f) },
                new() { Bone = Bone("hairFront"), Rotation = Wave(4, 0.25f, 0.4f) },
                new() { Bone = Bone("arms"), Y = Wave(4, 2.4f, 0.9f), Rotation = Wave(4, 0.3f, 0.9f) },
            ],
        });
        if (who.IsEnemy) return;
        data.Clips.Add(new SkeletonClip { Name = "Blink", Duration = 0.2f, Slots = [Show("eyes", new(0, "eyesHalf"), new(0.04f, "eyesClosed"), new(0.13f, "eyesHalf"), new(0.17f, "eyesOpen"))] });
        data.Clips.Add(new SkeletonClip
        {
            Name = "Talk",
            Duration = 1.2f,
            Slots = [Show("mouth", new(0, "mouthi"), new(0.12f, "moutha"), new(0.26f, "mouthu"), new(0.38f, "mouthe"), new(0.52f, "moutho"), new(0.66f, "mouthi"), new(0.8f, "moutha"), new(0.96f, "mouthflat"), new(1.1f, "mouthe"))],
        });
        foreach (var (name, moodName) in expressions)
        {
            var mood = Mood.All.First(each => each.Name == moodName);
            var mouth = "mouth" + (mood.Mouth.Length > 0 ? mood.Mouth : who.Word("mouth", "smile"));
            data.Clips.Add(new SkeletonClip
            {
                Name = name,
                Duration = 0.1f,
                Slots =
                [
                    Show("eyes", new AttachmentKey(0, "eyes" + mood.Lids)), Show("brows", new AttachmentKey(0, "brows" + mood.Name)), Show("mouth", new AttachmentKey(0, mouth)),
                    Show("cheeks", new AttachmentKey(0, Cheeks(mood.Blush))), Show("mark", new AttachmentKey(0, mood.Mark == null ? null : "mark" + mood.Mark)),
                ],
            });
        }
    }
}
