/*
 * Keeps the changing state of one skeleton: where its bones stand and what its slots show, while
 * the shared SkeletonData is only read. Bones and Slots run parallel to the lists in Data, index
 * for index. Whoever changes a bone must call UpdateWorld before its World is used; SetToSetupPose
 * doesn't do so. Attachments come from Find, which asks the skin first and then the default one.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>One posed copy of a skeleton.</summary>
public sealed class Skeleton
{
    /// <summary>
    /// Remembers misses as null, too. Only a new skin clears it.
    /// </summary>
    private readonly Dictionary<(int Slot, string Name), Attachment?> found = [];
    private SkinData? skin;

    public Skeleton(SkeletonData data)
    {
        Data = data;
        Bones = new Bone[data.Bones.Count];
        Slots = new Slot[data.Slots.Count];
        SetToSetupPose();
        UpdateWorld();
    }

    public SkeletonData Data { get; }
    public Bone[] Bones { get; }
    public Slot[] Slots { get; }
    public Color Color { get; set; } = Color.White;

    /// <summary>Null is the default skin alone.</summary>
    public SkinData? Skin
    {
        get => skin;
        set
        {
            skin = value;
            found.Clear();
            // A slot keeps the name it shows and takes the new skin's attachment for it; an empty
            // slot falls back on the setup pose's name.
            for (var i = 0; i < Slots.Length; i++)
                Slots[i].Attachment = Find(i, Slots[i].Attachment?.Name ?? Data.Slots[i].Attachment);
        }
    }

    /// <summary>Answers false for an unknown skin and keeps the old one.</summary>
    public bool SetSkin(string name)
    {
        if (Data.FindSkin(name) is not SkinData wanted)
            return false;
        Skin = wanted;
        return true;
    }

    public Attachment? Find(int slot, string? name)
    {
        if (name == null)
            return null;
        if (!found.TryGetValue((slot, name), out var attachment))
            found[(slot, name)] = attachment = skin?.Find(slot, name) ?? Data.FindSkin("default")?.Find(slot, name);
        return attachment;
    }

    public void SetToSetupPose()
    {
        for (var i = 0; i < Bones.Length; i++)
        {
            var data = Data.Bones[i];
            ref var bone = ref Bones[i];
            bone.Position = data.Position;
            bone.Rotation = data.Rotation;
            bone.Scale = data.Scale;
        }
        for (var i = 0; i < Slots.Length; i++)
        {
            Slots[i].Color = Data.Slots[i].Color;
            Slots[i].Attachment = Find(i, Data.Slots[i].Attachment);
        }
    }

    public void UpdateWorld()
    {
        // One pass is enough because parents come before children.
        for (var i = 0; i < Bones.Length; i++)
        {
            ref var bone = ref Bones[i];
            var local = Matrix3x2.CreateScale(bone.Scale) * Matrix3x2.CreateRotation(bone.Rotation * (MathF.PI / 180));
            local.Translation = bone.Position;
            var parent = Data.Bones[i].Parent;
            // Own frame first, then the parent's: a child at (5, 0) below a root at (10, 0) turned
            // by 90 degrees stands at (10, 5).
            bone.World = parent < 0 ? local : local * Bones[parent].World;
        }
    }

    /// <summary>
    /// The corner of a mesh that stands at a point of the setup pose and follows these bones: for builders of skeletons.
    /// </summary>
    public float[] Bind(Vector2 point, params (int Bone, float Weight)[] bones) => [.. bones.SelectMany(item =>
    {
        // Uses the bones as they stand now, so they must be in the setup pose with their worlds up
        // to date. For a bone at (10, 0), unturned, the point (12, 3) becomes (2, 3).
        Matrix3x2.Invert(Bones[item.Bone].World, out var inverse);
        var local = Vector2.Transform(point, inverse);
        return new[] { item.Bone, local.X, local.Y, item.Weight };
    })];
}

public struct Bone
{
    public Vector2 Position;
    public float Rotation;
    public Vector2 Scale;
    /// <summary>
    /// As of the last UpdateWorld.
    /// </summary>
    public Matrix3x2 World;
}

public struct Slot
{
    public Color Color;
    public Attachment? Attachment;
}
