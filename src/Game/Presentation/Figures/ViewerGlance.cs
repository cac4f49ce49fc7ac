using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// In a fight a student turns her head a little towards the viewer, or only her hair would be seen. Where a scene has a camera of
/// its own, she looks ahead.
/// </summary>
public sealed class ViewerGlance : FigureStep
{
    /// <summary>Degrees: as far as a neck turns without effort, how far from her nose the viewer may stay, and the way in a second.</summary>
    private const float Most = 46, Enough = 50, Speed = 130;

    private CharacterVisual? visual;
    private Transform? head;
    private Quaternion? rest;
    private GroundCamera? viewer;
    private float turned;

    internal override int Order => GlanceOrder;

    protected override void OnCreate()
    {
        visual = GetComponent<CharacterVisual>();
        head = Utility.FindDeepChild(Transform, "Bip001 Head");
        viewer = UIManager.IsAlive && UIManager.Instance.GameCamera is Camera camera && camera != null ? camera.GetComponent<GroundCamera>() : null;
    }

    /// <summary>A clip that leaves the head alone must not find it turned.</summary>
    protected override void Update()
    {
        if (rest is Quaternion turn && head is Transform bone)
            bone.LocalRotation = turn;
        rest = null;
    }

    protected internal override void Bend()
    {
        if (head is not Transform bone)
            return;
        var wanted = 0f;
        if (viewer is GroundCamera ground && ground != null && ground.Enabled
            && visual is { Character: { Alive: true, BattleCache.GameState: BattleLogicState.InProgress } })
        {
            // Not from the head's own matrix: it is about to change.
            var way = ground.Transform.Position - bone.Parent!.ToWorld(bone.LocalPosition);
            var ahead = Vector3.Transform(Vector3.UnitZ, bone.Rotation);
            var aside = MathF.Atan2(way.X * ahead.Z - way.Z * ahead.X, way.Z * ahead.Z + way.X * ahead.X) * (180 / MathF.PI);
            wanted = Math.Clamp(MathF.Abs(aside) - Enough, 0, Most) * MathF.Sign(aside);
        }
        // The cut to a scene's own camera hides the leap, and before an EX skill the clock stands still.
        if (UIManager.IsAlive && !ReferenceEquals(UIManager.Instance.CurrentCamera, UIManager.Instance.GameCamera))
            turned = 0;
        var step = Speed * Time.Delta;
        turned += Math.Clamp(wanted - turned, -step, step);
        if (turned == 0)
            return;
        rest = bone.LocalRotation;
        bone.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, turned * (MathF.PI / 180)) * bone.Rotation;
    }
}
