using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>
/// A 2D skeleton as content delivers it: bones, slots in drawing order, skins of attachments, and clips. Units are the
/// picture's pixels, y upwards; rotations are degrees, counter-clockwise.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class SkeletonData : Asset
{
    [JsonProperty]
    public override string Name { get; set; } = "";

    /// <summary>Seconds that one clip takes to fade into the next.</summary>
    [JsonProperty]
    public float DefaultMix { get; set; } = 0.2f;

    /// <summary>Addresses of the textures that hold the regions.</summary>
    [JsonProperty]
    public List<string> Pages { get; set; } = [];

    [JsonProperty]
    public List<SkeletonRegion> Regions { get; set; } = [];

    /// <summary>Parents before children.</summary>
    [JsonProperty]
    public List<BoneData> Bones { get; set; } = [];

    /// <summary>The first is drawn first.</summary>
    [JsonProperty]
    public List<SlotData> Slots { get; set; } = [];

    /// <summary>The one named "default" also serves where another skin has no attachment of a name.</summary>
    [JsonProperty]
    public List<SkinData> Skins { get; set; } = [];

    [JsonProperty]
    public List<SkeletonClip> Clips { get; set; } = [];

    [JsonProperty]
    public List<SkeletonModifier> Modifiers { get; set; } = [];

    public static SkeletonData Read(string text)
    {
        var data = DataText.Read<SkeletonData>(text);
        foreach (var modifier in data.Modifiers)
            modifier.Apply(data);
        data.Check();
        return data;
    }

    public string Write() => DataText.Write(this);

    public int FindBone(string name) => Bones.FindIndex(bone => bone.Name == name);
    public int FindSlot(string name) => Slots.FindIndex(slot => slot.Name == name);
    public SkinData? FindSkin(string name) => Skins.Find(skin => skin.Name == name);
    public SkeletonClip? FindClip(string name) => Clips.Find(clip => clip.Name == name);
    public SkeletonRegion? FindRegion(string name) => Regions.Find(region => region.Name == name);

    /// <summary>Refuses what would fail later, in the middle of a frame.</summary>
    public void Check()
    {
        for (var i = 0; i < Bones.Count; i++)
            if (Bones[i].Parent < -1 || Bones[i].Parent >= i)
                throw new FormatException($"{Name}: the parent of bone '{Bones[i].Name}' doesn't come before it.");
        foreach (var slot in Slots)
            if (slot.Bone < 0 || slot.Bone >= Bones.Count)
                throw new FormatException($"{Name}: slot '{slot.Name}' has no bone {slot.Bone}.");
        foreach (var attachment in Skins.SelectMany(static skin => skin.Attachments))
            attachment.Check(this);
        foreach (var clip in Clips)
            clip.Check(this);
    }
}

/// <summary>A part of a page, in pixels from its top left corner.</summary>
public sealed class SkeletonRegion
{
    public string Name { get; set; } = "";
    public int Page { get; set; }

    /// <summary>Left, top, right and bottom as shares of the page, 0 to 1.</summary>
    public Vector4 Uv { get; set; }

    public Vector2 Size { get; set; }
}

/// <summary>Placed in its parent's frame.</summary>
public sealed class BoneData
{
    public string Name { get; set; } = "";

    /// <summary>-1 for the root.</summary>
    public int Parent { get; set; } = -1;

    public Vector2 Position { get; set; }
    public float Rotation { get; set; }
    public Vector2 Scale { get; set; } = Vector2.One;
}

public enum SkeletonBlend
{
    Normal,
    Additive,
    Multiply,
}

/// <summary>A place in the drawing order that shows one attachment at a time.</summary>
public sealed class SlotData
{
    public string Name { get; set; } = "";
    public int Bone { get; set; }

    /// <summary>Shown in the setup pose; none hides the slot.</summary>
    public string? Attachment { get; set; }

    public Color Color { get; set; } = Color.White;
    public SkeletonBlend Blend { get; set; }
}

public sealed class SkinData
{
    public string Name { get; set; } = "default";

    public List<Attachment> Attachments { get; set; } = [];

    public Attachment? Find(int slot, string name) => Attachments.Find(item => item.Slot == slot && item.Name == name);
}

/// <summary>What a slot can show: a picture fixed to the slot's bone or, with `Uvs`, a mesh whose corners follow several bones.</summary>
public sealed class Attachment
{
    public string Name { get; set; } = "";
    public int Slot { get; set; }

    /// <summary>The region's name when it differs from the attachment's.</summary>
    public string? Region { get; set; }

    public Color Color { get; set; } = Color.White;

    // A picture.
    public Vector2 Position { get; set; }
    public float Rotation { get; set; }
    public Vector2 Scale { get; set; } = Vector2.One;
    public Vector2 Size { get; set; }

    // A mesh.

    /// <summary>Within the region, 0 to 1 from its top left corner.</summary>
    public Vector2[]? Uvs { get; set; }

    public ushort[]? Triangles { get; set; }

    /// <summary>For each corner, groups of four: bone, x and y in that bone's setup frame, weight. The weights add up to 1.</summary>
    public float[][]? Weights { get; set; }

    [JsonIgnore]
    public bool IsMesh => Uvs != null;

    private CornerPull[]? pulls;

    /// <summary>The weights of all corners, one after another, without those that do nothing.</summary>
    internal CornerPull[] Pulls => pulls ??= [.. Weights!.SelectMany(PullsOf)];

    private static IEnumerable<CornerPull> PullsOf(float[] corner)
    {
        var last = corner.Length - 4;
        while (last > 0 && corner[last + 3] == 0)
            last -= 4;
        for (var i = 0; i <= last; i += 4)
            if (corner[i + 3] is var weight && (weight != 0 || i == last))
                yield return new CornerPull((int)corner[i], corner[i + 1] * weight, corner[i + 2] * weight, weight, i == last);
    }

    private SkeletonRegion? region;

    internal SkeletonRegion? RegionIn(SkeletonData data) => region ??= data.FindRegion(Region ?? Name);

    internal void Check(SkeletonData data)
    {
        if (Slot < 0 || Slot >= data.Slots.Count)
            throw new FormatException($"{data.Name}: attachment '{Name}' has no slot {Slot}.");
        if (Uvs == null)
            return;
        if (Weights?.Length != Uvs.Length || Triangles == null || Triangles.Any(corner => corner >= Uvs.Length)
            || Weights.Any(corner => corner.Length == 0 || corner.Length % 4 != 0
                || corner.Where((_, i) => i % 4 == 0).Any(bone => bone < 0 || bone >= data.Bones.Count)))
            throw new FormatException($"{data.Name}: the mesh '{Name}' is not whole.");
    }
}

/// <summary>What a bone does to a corner: its place in the bone's frame, weighted already. `IsLast` ends the corner.</summary>
internal readonly record struct CornerPull(int Bone, float X, float Y, float Weight, bool IsLast);

/// <summary>Movement over time. Every track is optional; what no track touches keeps the setup pose.</summary>
public sealed class SkeletonClip
{
    public string Name { get; set; } = "";

    /// <summary>Seconds.</summary>
    public float Duration { get; set; }

    public List<BoneTrack> Bones { get; set; } = [];
    public List<SlotTrack> Slots { get; set; } = [];
    public List<SkeletonEvent> Events { get; set; } = [];

    internal void Check(SkeletonData data)
    {
        if (Bones.Any(track => track.Bone < 0 || track.Bone >= data.Bones.Count)
            || Slots.Any(track => track.Slot < 0 || track.Slot >= data.Slots.Count))
            throw new FormatException($"{data.Name}: the clip '{Name}' moves what isn't there.");
    }
}

/// <summary>Added to the setup pose; scales multiply it.</summary>
public sealed class BoneTrack
{
    public int Bone { get; set; }
    public Curve? X { get; set; }
    public Curve? Y { get; set; }
    public Curve? Rotation { get; set; }
    public Curve? ScaleX { get; set; }
    public Curve? ScaleY { get; set; }
}

public sealed class SlotTrack
{
    public int Slot { get; set; }

    /// <summary>Which attachment shows from when on; a null name shows none.</summary>
    public List<AttachmentKey>? Attachments { get; set; }

    /// <summary>Multiplies the slot's colour.</summary>
    public Curve? Alpha { get; set; }
}

public readonly record struct AttachmentKey(float Time, string? Name);

public readonly record struct SkeletonEvent(float Time, string Name, string Text = "", int Number = 0);
