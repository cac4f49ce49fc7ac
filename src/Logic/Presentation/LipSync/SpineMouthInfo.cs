/*
 * Ties mouth shapes to the slot, bone and meshes of one skeleton. A `SpineNameSetting` supplies
 * the names and spreads its two mouths over the nine shapes; `SpineMouthInfo` looks the names up
 * once and keeps the indexes for the code that builds clips. The constructor only reads the
 * skeleton and throws if the bone, the default skin or a mesh is missing, so a bad setting shows
 * up before a clip is added.
 */
namespace Zorv.LipSync;

/// <summary>Which parts of a skeleton are its mouth.</summary>
public readonly record struct SpineNameSetting(string mouthSlotName, string mouthBoneName, string closedShapeName, string openedShapeName)
{
    /// <summary>
    /// A, G and X share the closed mouth, the others the open one. Differences among the open
    /// shapes come from scaling the bone, not from the attachment.
    /// </summary>
    public Dictionary<MouthShape, string> GetShapeToAttachmentNameMap() => new()
    {
        [MouthShape.A] = closedShapeName,
        [MouthShape.B] = openedShapeName,
        [MouthShape.C] = openedShapeName,
        [MouthShape.D] = openedShapeName,
        [MouthShape.E] = openedShapeName,
        [MouthShape.F] = openedShapeName,
        [MouthShape.G] = closedShapeName,
        [MouthShape.H] = openedShapeName,
        [MouthShape.X] = closedShapeName,
    };
}

/// <summary>The mouth of one skeleton. Mouths are meshes, so that their bone can open them.</summary>
public sealed class SpineMouthInfo
{
    public SpineMouthInfo(SkeletonData data, SpineNameSetting names)
        : this(data, names.mouthBoneName, names.mouthSlotName, names.GetShapeToAttachmentNameMap())
    {
    }

    /// <summary>
    /// The map needs an entry for every shape an animation uses, since clip building indexes it by
    /// shape. It is kept as passed in, not copied, so the caller shouldn't change it afterwards.
    /// </summary>
    public SpineMouthInfo(SkeletonData data, string mouthBoneName, string mouthSlotName,
        Dictionary<MouthShape, string> shapeToAttachmentNames)
    {
        MouthBoneName = mouthBoneName;
        MouthSlotName = mouthSlotName;
        ShapeToAttachmentNames = shapeToAttachmentNames;
        MouthBoneIndex = data.FindBone(mouthBoneName);
        MouthSlotIndex = data.FindSlot(mouthSlotName);
        if (MouthBoneIndex < 0)
            throw new ArgumentException($"Cannot find {mouthBoneName}.");
        var skin = data.FindSkin("default") ?? throw new ArgumentException($"{data.Name} has no default skin.");
        // Shapes that share a name lead to the same attachment, which is then checked once for
        // each of them.
        foreach (var (shape, name) in shapeToAttachmentNames)
        {
            var attachment = skin.Find(MouthSlotIndex, name) ?? throw new ArgumentException($"Cannot find {name}.");
            if (!attachment.IsMesh)
                throw new ArgumentException($"MouthAttachmentNames is invalid. {shape} -> {name}");
        }
    }

    public int MouthSlotIndex { get; }
    public string MouthSlotName { get; }
    public int MouthBoneIndex { get; }
    public string MouthBoneName { get; }
    public IReadOnlyDictionary<MouthShape, string> ShapeToAttachmentNames { get; }
}
