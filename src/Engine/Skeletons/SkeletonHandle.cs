using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// Ties its object to a bone of the skeleton above it. Moved from its place, the object draws the bone along; with `Follows`
/// it goes where the bone goes, as a halo or a balloon does.
/// </summary>
public sealed class SkeletonHandle : Behaviour
{
    private SkeletonPlayer? player;
    private Vector3? rest;
    private int bone = -1;

    public string BoneName { get; set; } = "";

    public bool Follows { get; set; }

    /// <summary>How far the bone goes for each unit of the object.</summary>
    public float Strength { get; set; } = 1;

    protected internal override void OnEnable()
    {
        rest ??= Transform.LocalPosition;
        player = SceneObject.GetComponentInParent<SkeletonPlayer>();
        bone = player?.Data?.FindBone(BoneName) ?? -1;
        if (bone >= 0)
            player!.Posed += OnPosed;
        else
            Log.Warning($"'{Name}' finds no bone '{BoneName}' above it.");
    }

    protected internal override void OnDisable()
    {
        if (player is not null)
            player.Posed -= OnPosed;
    }

    private void OnPosed(Skeleton skeleton)
    {
        if (Follows)
        {
            skeleton.UpdateWorld();
            Transform.Position = player!.Transform.ToWorld(new Vector3(skeleton.Bones[bone].World.Translation, 0));
            return;
        }
        var way = (Transform.LocalPosition - rest!.Value).AsVector2() * Strength;
        if (way == Vector2.Zero)
            return;
        var parent = skeleton.Data.Bones[bone].Parent;
        if (parent >= 0 && Matrix3x2.Invert(skeleton.Bones[parent].World, out var inverse))
            way = Vector2.TransformNormal(way, inverse);
        skeleton.Bones[bone].Position += way;
    }
}
