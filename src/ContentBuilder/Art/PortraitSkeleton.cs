/*
 * Turns the drawing layers of a portrait into a skeleton: one page image with all cropped layers,
 * and bones, slots, regions and attachments that refer to it. Write takes a character through it
 * in a fixed order, since layers look up their bones by name and the clips are added to a skeleton
 * that already has its slots. AddLayers crops each layer, packs the crops on the page and hangs
 * them on bones, as flat images or as weighted meshes. Drawings count in portrait units with y
 * downwards, the skeleton in scaled units with y upwards; Up goes from one to the other.
 */
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// A portrait's layers as a 2D skeleton. Its origin is the middle of the waist.
/// </summary>
public static class PortraitSkeleton
{
    /// <summary>Pixels of the layers for one unit of the portrait.</summary>
    internal const float Scale = 1.3f;
    private const float MiddleX = 256, Waist = 726;
    /// <summary>
    /// The widest image still fits a row of its own: margin, image and margin together are exactly
    /// the page's size, which Pack accepts.
    /// </summary>
    private const int Margin = 2, WidestImage = Atlas.PageSize - 2 * Margin;

    /// <summary>
    /// The part of the portrait on which the layers of the face are drawn. What a recipe paints
    /// outside of it is cut off.
    /// </summary>
    private static readonly SKRect face = new(130, 176, 424, 404);

    /// <summary>`Middle` is the place of the drawing that lies at the skeleton's origin, `Density` its pixels for one unit.</summary>
    internal sealed record Layer(string Slot, string Name, string Bone, SKRect Area, Action<SKCanvas> Draw)
    {
        public Vector2 Middle { get; init; } = new(MiddleX, Waist);
        /// <summary>
        /// With the default, one pixel is one unit of the skeleton. Another density changes only
        /// how finely the layer is drawn, because AddLayers divides it out of the size again.
        /// </summary>
        public float Density { get; init; } = Scale;
        public Color Tint { get; init; } = Color.White;

        /// <summary>Where the bone turns, unless it is one of a portrait's own.</summary>
        public Vector2? Pivot { get; init; }
    }

    /// <summary>
    /// The bones come first, because slots and mesh weights store what FindBone returns. WriteData
    /// comes last, as it checks and writes the finished skeleton.
    /// </summary>
    public static void Write(Output output, Character who)
    {
        var address = "UIs/03_Scenario/02_Character/CharacterSpine_" + who.Id;
        var data = new SkeletonData { Name = "CharacterSpine_" + who.Id, Pages = [address + "_Page"] };
        AddBones(data);
        AddLayers(output, address, data, Layers(who));
        PortraitClips.Add(data, who);
        WriteData(output, address, data, who);
    }

    /// <summary>Draws the layers on the skeleton's page, and gives each a slot of its bone, or one that it shares with others.</summary>
    internal static void AddLayers(Output output, string address, SkeletonData data, IEnumerable<Layer> layers)
    {
        // Layers that draw nothing drop out here, so they leave neither region nor attachment, and
        // a slot with only such layers doesn't come to be. ToArray keeps each layer from being
        // drawn again whenever the list is read.
        var images = layers.Select(CropToPage).Where(static layer => layer.Image != null).ToArray();
        var places = Pack(images.Select(image => (image.Image!.Width, image.Image.Height)).ToArray(), out var height);
        // The page has to be painted before the loop below, which disposes the images one by one.
        output.Add(address + "_Page", "png", Shapes.Picture(Atlas.PageSize, height, canvas =>
        {
            for (var i = 0; i < images.Length; i++)
                canvas.DrawImage(images[i].Image!, places[i].X, places[i].Y, SKSamplingOptions.Default);
        }));
        var skin = new SkinData();
        for (var i = 0; i < images.Length; i++)
        {
            var (layer, image, at) = images[i];
            var slot = data.FindSlot(layer.Slot);
            // The first layer left of a slot decides its bone, tint and starting attachment; later
            // ones only add attachments to choose from. Slots are therefore in the order in which
            // Layers first names them. A mark starts hidden, and brows are partly transparent.
            if (slot < 0)
            {
                slot = data.Slots.Count;
                data.Slots.Add(new SlotData
                {
                    Name = layer.Slot,
                    Bone = data.FindBone(layer.Bone),
                    Attachment = layer.Slot is "mark" ? null : layer.Name,
                    Color = layer.Tint.WithAlpha(layer.Slot is "brows" ? 0.7f : 1)
                });
            }
            var (x, y) = places[i];
            data.Regions.Add(new SkeletonRegion
            {
                Name = layer.Name,
                Size = new(image!.Width, image.Height),
                Uv = new(x / (float)Atlas.PageSize, y / (float)height, (x + image.Width) / (float)Atlas.PageSize,
                    (y + image.Height) / (float)height),
            });
            // From pixels to skeleton units. An image 260 pixels wide is 260 units wide at density
            // 1.3, and 520 at density 0.65.
            var size = new Vector2(image.Width, image.Height) * (Scale / layer.Density);
            // The crop's middle, seen from the bone. An image of 130 by 260 pixels at (206, 326)
            // with density 1.3 has its middle at (256, 426), which Up turns into (0, 390); on the
            // head's bone at (0, 392.6) that leaves (0, -2.6). A bone that isn't in Origins needs
            // a Pivot, or the lookup throws.
            var center = Up(at.X + image.Width / 2f / layer.Density, at.Y + image.Height / 2f / layer.Density, layer.Middle)
                - (layer.Pivot ?? Origins[layer.Bone]);
            skin.Attachments.Add(Attach(data, layer, slot, center, size));
            image.Dispose();
        }
        data.Skins.Add(skin);
    }

    internal static void WriteData(Output output, string address, SkeletonData data, Character who, string place = "")
    {
        // Checked before anything of the skeleton's data is written.
        data.Check();
        output.Text(address + "_Data", "skeleton", data.Write(), [.. data.Pages]);
        output.Text(address + "_Clips", "data", PortraitClips.Pool(data, who));
        // The same answer decides here whether the patting clips are written and below what
        // Objects.Portrait is told, so both have to change together.
        if (PortraitClips.LikesPats(who))
        {
            output.Text(address + "_Patted", "data", PortraitClips.Pat(isEnd: false));
            output.Text(address + "_PattedEnd", "data", PortraitClips.Pat(isEnd: true));
        }
        Objects.Portrait(output, address, PortraitClips.LikesPats(who), place);
    }

    /// <summary>Mouths are meshes, because speech opens them by their bone and needs their size.</summary>
    private static Attachment Attach(SkeletonData data, Layer layer, int slot, Vector2 center, Vector2 size)
    {
        var bone = data.FindBone(layer.Bone);
        // Soft counts from the skeleton's origin, so the bone's origin, which AddLayers has taken
        // off, is added again.
        if (EndsOf(layer.Slot) is Ends ends)
            return Soft(data, layer, slot, center + Origins[layer.Bone], size, ends);
        if (layer.Slot != "mouth")
            return new Attachment { Name = layer.Name, Slot = slot, Position = center, Size = size };
        // The mouths' bone lies on its side: its x points up through the mouth.
        float left = center.X - size.X / 2, right = center.X + size.X / 2, bottom = center.Y - size.Y / 2, top = center.Y + size.Y / 2;
        // Each weight is bone, x, y and share. With the bone turned by 90 degrees, a point (x, y)
        // of the portrait becomes (y, -x) on it: the corner at left -20 and top 10 is stored as
        // (10, 20). The corners run in the order of the Uvs, from the upper left one.
        return new Attachment
        {
            Name = layer.Name,
            Slot = slot,
            Uvs = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)],
            Triangles = [0, 1, 2, 0, 2, 3],
            Weights = [[bone, top, -left, 1], [bone, top, -right, 1], [bone, bottom, -right, 1], [bone, bottom, -left, 1]],
        };
    }

    /// <summary>
    /// What hangs follows its layer's bone at its upper end, and the lower it hangs the more the bones of its ends. `Free` tells how much at a
    /// place of the portrait.
    /// </summary>
    private sealed record Ends(string Left, string Right, Func<float, float, float> Free);

    /// <summary>
    /// Places are in portrait units, y downwards. The results may leave the range from 0 to 1, as
    /// Soft clamps them: back hair is fixed down to y = 290 and wholly free from 550 on. Fringe and
    /// sleeves also multiply by the distance from the middle line, so a lock is fixed within 66
    /// units of it and can swing fully from 110 on.
    /// </summary>
    private static Ends? EndsOf(string slot) => slot switch
    {
        "hairBack" => new("hairLeft", "hairRight", static (_, y) => (y - 290) / 260),
        // The fringe stays where it is, the locks before the ears swing.
        "hairFront" => new("lockLeft", "lockRight", static (x, y) => Math.Clamp((MathF.Abs(x - 256) - 66) / 44, 0, 1) * (y - 205) / 150),
        "plaits" => new("plaitLeft", "plaitRight", static (_, y) => (y - 350) / 200),
        // Sleeves, from the elbow on.
        "body" => new("sleeveLeft", "sleeveRight", static (x, y) => Math.Clamp((MathF.Abs(x - 256) - 110) / 70, 0, 1) * (y - 500) / 180),
        _ => null,
    };

    /// <summary>`middle` counts from the skeleton's origin.</summary>
    private static Attachment Soft(SkeletonData data, Layer layer, int slot, Vector2 middle, Vector2 size, Ends ends)
    {
        // Ten by ten cells make 121 corners and 200 triangles. More cells bend more smoothly, but
        // the corners' indices must still fit a ushort.
        const int columns = 10, rows = 10;
        var (uvs, weights, triangles) = (new List<Vector2>(), new List<float[]>(), new List<ushort>());
        int bone = data.FindBone(layer.Bone), first = data.FindBone(ends.Left), second = data.FindBone(ends.Right);
        Vector2 own = Origins[layer.Bone], left = Origins[ends.Left], right = Origins[ends.Right];
        for (var row = 0; row <= rows; row++)
            for (var column = 0; column <= columns; column++)
            {
                var uv = new Vector2(column / (float)columns, row / (float)rows);
                // The image's v grows downwards and the skeleton's y upwards, hence the -1: uv (0,
                // 0) lands on the upper left corner.
                var at = middle + (uv - new Vector2(0.5f)) * size * new Vector2(1, -1);
                // Undoes Up, because the Free functions count in portrait units.
                var free = Math.Clamp(ends.Free(at.X / Scale + MiddleX, Waist - at.Y / Scale), 0, 1);
                // 0 at the left end's bone and 1 at the right one's, so a point halfway follows
                // both equally. The two bones must not have the same x.
                var side = Math.Clamp((at.X - left.X) / (right.X - left.X), 0, 1);
                uvs.Add(uv);
                // The same point is given as seen from each of the three bones, so the mesh keeps
                // its shape while they rest. The shares add up to 1: free 0.6 and side 0.25 give
                // 0.4, 0.45 and 0.15. Subtracting origins is enough only because none of these
                // bones is turned at rest.
                weights.Add(
                [
                    bone, at.X - own.X, at.Y - own.Y, 1 - free,
                    first, at.X - left.X, at.Y - left.Y, free * (1 - side),
                    second, at.X - right.X, at.Y - right.Y, free * side,
                ]);
                // The last row and column only close the cells before them.
                if (row == rows || column == columns)
                    continue;
                var corner = row * (columns + 1) + column;
                // Two triangles for the cell right of and below this corner. With 11 corners in a
                // row, the first cell gets 0, 1, 12 and 0, 12, 11.
                foreach (var step in (ReadOnlySpan<int>)[0, 1, columns + 2, 0, columns + 2, columns + 1])
                    triangles.Add((ushort)(corner + step));
            }
        return new Attachment { Name = layer.Name, Slot = slot, Uvs = [.. uvs], Triangles = [.. triangles], Weights = [.. weights] };
    }

    private static Vector2 Up(float x, float y) => Up(x, y, new(MiddleX, Waist));

    /// <summary>
    /// Moves `middle` to the origin, scales and turns y round: (150, 330) with the default middle
    /// becomes (-137.8, 514.8).
    /// </summary>
    internal static Vector2 Up(float x, float y, Vector2 middle) => new((x - middle.X) * Scale, (middle.Y - y) * Scale);

    /// <summary>Where the bones turn, from the origin.</summary>
    internal static readonly Dictionary<string, Vector2> Origins = new()
    {
        ["root"] = Vector2.Zero,
        ["body"] = Up(256, 720),
        ["neck"] = Up(256, 440),
        ["head"] = Up(256, 424),
        ["hairBack"] = Up(256, 150),
        ["hairLeft"] = Up(150, 330),
        ["hairRight"] = Up(362, 330),
        ["hairFront"] = Up(256, 120),
        ["lockLeft"] = Up(142, 205),
        ["lockRight"] = Up(370, 205),
        ["plaits"] = Up(256, 350),
        ["plaitLeft"] = Up(156, 370),
        ["plaitRight"] = Up(356, 370),
        ["ribbon"] = Up(256, 470),
        ["sleeveLeft"] = Up(110, 500),
        ["sleeveRight"] = Up(402, 500),
        ["eyes"] = Up(256, 300),
        ["brows"] = Up(256, 240),
        ["mouth"] = Up(256, 371),
        ["arms"] = Up(256, 700),
    };

    /// <summary>
    /// A parent must stand before its children, since AddBones looks it up among the bones added so
    /// far. Each bone below the root also needs its place in Origins.
    /// </summary>
    private static readonly (string Name, string Parent)[] tree =
    [
        ("root", ""), ("body", "root"), ("neck", "body"), ("head", "neck"), ("hairBack", "head"), ("hairLeft", "hairBack"),
        ("hairRight", "hairBack"), ("hairFront", "head"), ("eyes", "head"), ("brows", "head"), ("mouth", "head"), ("arms", "body"),
        ("lockLeft", "hairFront"), ("lockRight", "hairFront"), ("plaits", "neck"), ("plaitLeft", "body"), ("plaitRight", "body"),
        ("ribbon", "body"), ("sleeveLeft", "body"), ("sleeveRight", "body"),
    ];

    internal static void AddBones(SkeletonData data)
    {
        // Positions count from the parent: the head, 16 units above the neck, gets (0, 20.8). The
        // plain difference holds because no parent is turned; the mouth, which is, has no
        // children.
        foreach (var (name, parent) in tree)
            data.Bones.Add(new BoneData
            {
                Name = name,
                Parent = data.FindBone(parent),
                Position = parent.Length == 0 ? Vector2.Zero : Origins[name] - Origins[parent],
                Rotation = name == "mouth" ? 90 : 0
            });
    }

    /// <summary>
    /// Layers come from back to front. Those with the same slot name replace each other, and the
    /// first of them that draws something is shown at the start.
    /// </summary>
    internal static IEnumerable<Layer> Layers(Character who)
    {
        var all = Portraits.Frame;
        // Enemies wear a mask in place of the head, and have neither hair nor features of a face.
        if (who.IsEnemy)
        {
            yield return new("body", "body", "body", all, canvas => Portraits.Clothes(canvas, who));
            yield return new("ribbon", "ribbon", "ribbon", all, canvas => Portraits.Neckwear(canvas, who));
            yield return new("head", "head", "head", all, canvas => Recipes.All.Draw(canvas, "mask." + who.Word("mask", "bag"), who.Own));
            yield return new("arms", "arms", "arms", all, canvas => Portraits.Arms(canvas, who));
            yield break;
        }
        yield return new("hairBack", "hairBack", "hairBack", all, canvas => Portraits.Back(canvas, who));
        yield return new("body", "body", "body", all, canvas => Portraits.Clothes(canvas, who));
        yield return new("ribbon", "ribbon", "ribbon", all, canvas => Portraits.Neckwear(canvas, who));
        yield return new("plaits", "plaits", "plaits", all, canvas => Portraits.Plaits(canvas, who));
        yield return new("head", "head", "head", all, canvas => Portraits.Head(canvas, who));
        // Moods with an equal blush share one layer, which Cheeks names by its percentage.
        foreach (var blush in Mood.All.Select(mood => mood.Blush).Distinct())
            yield return new("cheeks", Cheeks(blush), "head", face, canvas => Face.Cheeks(canvas, blush));
        yield return new("nose", "nose", "head", face, canvas => Face.Nose(canvas, who));
        foreach (var lids in Enum.GetValues<Lids>())
            yield return new("eyes", "eyes" + lids, "eyes", face, canvas => Face.Eyes(canvas, who, lids));
        // Her own mouth is put first so that the slot starts with it; Distinct then drops it where
        // it turns up again among the recipes.
        foreach (var mouth in Recipes.All.Names("mouth.").Prepend("mouth." + who.Word("mouth", "smile")).Distinct())
            yield return new("mouth", mouth.Replace(".", ""), "mouth", face, canvas => Recipes.All.Draw(canvas, mouth, who.Own));
        yield return new("hairFront", "hairFront", "hairFront", all, canvas => Portraits.Front(canvas, who));
        // The brows shine through the fringe: half of what a face says is in them.
        foreach (var mood in Mood.All)
            yield return new("brows", "brows" + mood.Name, "brows", face, canvas => Face.Brows(canvas, who, mood));
        // This area begins higher and reaches further right than the face's, which leaves room for
        // marks beside the head.
        foreach (var mark in Recipes.All.Names("mark."))
            yield return new("mark", mark.Replace(".", ""), "head", new SKRect(130, 100, 440, 404),
                canvas => Recipes.All.Draw(canvas, mark, who.Own));
        yield return new("arms", "arms", "arms", all, canvas => Portraits.Arms(canvas, who));
        // Further poses share the slot of her own arms and are told apart by the names that
        // PortraitClips.Arms gives.
        foreach (var pose in who.Words("poses"))
            yield return new("arms", PortraitClips.Arms(pose), "arms", all, canvas => Portraits.Arms(canvas, who, pose));
    }

    /// <summary>
    /// The name of the cheeks' layer for a blush: 0.25 gives `cheeks25`. Invariant formatting keeps
    /// it the same under any culture.
    /// </summary>
    public static string Cheeks(double blush) => FormattableString.Invariant($"cheeks{blush * 100:0}");

    /// <summary>What would be wider than the page is drawn with fewer pixels a unit.</summary>
    private static (Layer Layer, SKImage? Image, SKPoint At) CropToPage(Layer layer)
    {
        // Only the width is checked, because the page's height grows with what Pack puts on it.
        var image = Crop(layer, out var at);
        if (image == null || image.Width <= WidestImage)
            return (layer, image, at);
        // Its edges may take a pixel more.
        var share = (WidestImage - 2f) / image.Width;
        image.Dispose();
        return CropToPage(layer with { Density = layer.Density * share });
    }

    /// <summary>Draws a layer and keeps what isn't empty; `at` is its corner in the portrait's units.</summary>
    private static SKImage? Crop(Layer layer, out SKPoint at)
    {
        // Fractions of a pixel are cut off: the face's 294 by 228 units make 382 by 296 pixels at
        // density 1.3.
        int width = (int)(layer.Area.Width * layer.Density), height = (int)(layer.Area.Height * layer.Density);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        // Scale before Translate, so that the shift counts in portrait units and the area's corner
        // falls on pixel (0, 0).
        surface.Canvas.Scale(layer.Density);
        surface.Canvas.Translate(-layer.Area.Left, -layer.Area.Top);
        layer.Draw(surface.Canvas);
        using var pixels = surface.PeekPixels();
        var area = PixelArea.Of(pixels.GetPixelSpan<uint>(), width);
        at = new(layer.Area.Left + area.Left / layer.Density, layer.Area.Top + area.Top / layer.Density);
        if (area.IsEmpty)
            return null;
        using var whole = surface.Snapshot();
        // The image belongs to the caller: CropToPage disposes one that is too wide, AddLayers the
        // rest.
        return whole.Subset(area);
    }

    /// <summary>
    /// Fills rows from left to right, the tallest images first, so that each row wastes little
    /// height. Two images 100 wide, 50 and 80 high, go to (105, 2) and (2, 2) if the page is wide
    /// enough, with a height of 84.
    /// </summary>
    private static (int X, int Y)[] Pack((int Width, int Height)[] sizes, out int height)
    {
        var places = new (int, int)[sizes.Length];
        int x = Margin, y = Margin, row = 0;
        foreach (var i in Enumerable.Range(0, sizes.Length).OrderByDescending(i => sizes[i].Height))
        {
            // The row is full: the next begins 3 pixels below its tallest image. Without the gaps,
            // neighbours could bleed into each other when the page is sampled.
            if (x + sizes[i].Width + Margin > Atlas.PageSize)
                (x, y, row) = (Margin, y + row + 3, 0);
            // Stored under the image's own index, as callers match places with their unsorted
            // list.
            places[i] = (x, y);
            x += sizes[i].Width + 3;
            row = Math.Max(row, sizes[i].Height);
        }
        height = y + row + Margin;
        return places;
    }
}
