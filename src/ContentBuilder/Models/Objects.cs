using System.Globalization;
using System.Numerics;
using System.Text;

namespace Zorv.ContentBuilder;

/// <summary>Ready-made objects as templates: a figure with its movements, a portrait that lives, an effect that plays.</summary>
public static class Objects
{
    /// <summary>How what hangs swings: hair lightly, cloth more heavily.</summary>
    private const string Hair = "Damping=0.18 Elasticity=0.07 Stiffness=0.55 Inert=0.5 Gravity=0,-6,0 EndOffset=0,-0.12,0",
        Cloth = "Damping=0.25 Elasticity=0.2 Stiffness=0.8 Inert=0.5 Gravity=0,-6,0 EndOffset=0,-0.08,0";

    /// <summary>A boss glows like hot iron as long as he is knocked out, and the ground feels his fall.</summary>
    internal const string Boss = """
        + ColorPresetSwitcher  Colors=FFFFFF,FF9A60 Strengths=1,2
          + LogicEffectMaterialMapping  Mapping=Test_RaidGroggy:1
          + AnimationEventReceiver
        """;

    /// <summary>
    /// "Character/Ren_Original": voices are found by the name without its ending. Its bones are nodes, for what hangs from them.
    /// </summary>
    public static void Figure(Output output, Character who)
    {
        string model = "Models/Figure_" + who.Id, controller = Animations.Controller(who);
        var used = new Figure(who).Solid.Corners.SelectMany(corner =>
            new[] { corner.Hold.Bone, corner.Hold.Share > 0 ? corner.Hold.Other : corner.Hold.Bone,
                corner.Hold.ThirdShare > 0 ? corner.Hold.Third : corner.Hold.Bone }).Distinct()
            .Select(bone => Rig.Joints[bone].Name).ToArray();
        var bones = new StringBuilder();
        Bones(bones, -1, "  ", BattleObjects.Muzzle(who.Word("weapon", "none")), name => Rig.Chains.Contains(name)
            && used.Any(bone => bone.StartsWith(name, StringComparison.Ordinal)));
        output.Text($"Character/{who.Id}_Original", "ui", $"""
            node {who.Id}_Original  scale={who.Word("size", "1")}
              + CharacterVisual  BodyBone=Bip001 HeadBone="Bip001 Head" ShotBone=Muzzle{(who.IsEnemy ? "" : " ExSkillCutInPlayableAssetList=CutIn")}
              + MeshRenderer  Mesh={model} Texture={model}_Texture{(who.IsEnemy ? "" : $" Material=@{Mouths.Material}")}
              + Animator  Controller={controller}
              + DynamicCharacter  UnitTransform={who.Id}_Original BodyTransform=Bip001
              + ZorvAimIK
              + ZorvLookIK
              + ZorvRotateBodyIK
              + CapsuleCollider  Center=0,0.6,0 Radius=0.32 Height=1.25 IsTrigger
              + AudioPlayer
              + VoicePlayer
              + EntityAudioController  AudioPlayer={who.Id}_Original VoicePlayer={who.Id}_Original
              {(who.IsBoss ? Boss : "")}
              {(who.IsEnemy ? "" : "+ ViewerGlance")}
              {(who.IsEnemy ? "" : Mouths.Line($"{who.Id}_Original"))}
              {(who.IsEnemy ? "" : Eyelids.Line($"{who.Id}_Original"))}
              # Where her feet keep the light away, however far the sun throws her shadow. Seen from low, it reaches out before her toes.
              node Shade  at=0,0.03,0.07 angles=90,0,0
                + SpriteRenderer  Texture=Effect/Sprite/Disc Size=0.78x0.74 Color=2A2E5CB0

            """ + bones + (who.IsEnemy ? "" : CutIns.Lines(who)),
            [model, model + "_Texture", controller, "Effect/Sprite/Disc", .. who.IsEnemy ? [] : CutIns.Needs(who).Prepend(Mouths.Material)]);
    }

    internal static void Bones(StringBuilder text, int parent, string indent, float muzzle, Func<string, bool> swings)
    {
        for (var i = 0; i < Rig.Joints.Length; i++)
        {
            if (Rig.Joints[i].Parent != parent)
                continue;
            var (name, _, at) = Rig.Joints[i];
            if (parent >= 0)
                at -= Rig.Joints[parent].Position;
            text.Append(CultureInfo.InvariantCulture, $"{indent}node \"{name}\"  at={at.X:0.####},{at.Y:0.####},{at.Z:0.####}\n");
            if (swings(name))
                text.Append(CultureInfo.InvariantCulture,
                    $"{indent}  + DynamicBone  Root={name} {(name.StartsWith("Hair", StringComparison.Ordinal) ? Hair : Cloth)}\n");
            if (name == "Bip001_Weapon")
                text.Append(CultureInfo.InvariantCulture, $"{indent}  node Muzzle  at=0,0.04,{muzzle:0.###}\n");
            Bones(text, i, indent + "  ", muzzle, swings);
        }
    }

    /// <summary>The touch area is an object of its own: some screens switch it off. Buttons lie above it.</summary>
    public static void Portrait(Output output, string address, bool likesPats, string place = "") => output.Text(address, "ui", $"""
        node {Name(address)}  layer=UI
          + SkeletonPlayer  Data={address}_Data
          + PortraitSpineCharacter  ClipPool={address}_Clips
          + UIViewRenderQueueOrder
          box Body:SpineCharacterBodyTouch  {(place == "" ? "at=0,420" : place)} size=460x820 depth=-90
            + TouchArea  IsScenery
        {(likesPats ? Head(address) : "")}
        """, address + "_Data", address + "_Clips");

    /// <summary>Where that area lies when her waist isn't in the middle of the picture.</summary>
    public static string Place(Vector2 waist, float size, float turn)
    {
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        return FormattableString.Invariant(
            $"at={waist.X + 420 * size * sin:0},{waist.Y + 420 * size * cos:0} scale={size:0.##} angles=0,0,{-turn:0}");
    }

    private const string HeadReach =
        "Bone=HeadHandle MinLocalPos=-26,-16,0 MaxLocalPos=26,12,0 FollowDragSpeed01=0.12 FollowReleaseSpeed01=0.16";

    /// <summary>Held and drawn aside, her head follows the finger.</summary>
    private static string Head(string address) => $"""
            box Head:SpineDragIK  at=0,220 size=330x300 depth=-89 IngClip={address}_Patted EndClip={address}_PattedEnd {HeadReach}
              + SpineCharacterBodyTouch
              + TouchArea  IsScenery
          node HeadHandle
            + SkeletonHandle  BoneName=head

        """;

    /// <summary>An effect's z axis is its direction.</summary>
    public static void Effect(Output output, string address) => output.Text(address, "ui", $"""
        node {Name(address)}
          + ParticleEffect  Data={address}_Data
        {BesideEffect(address)}
        """, address + "_Data");

    /// <summary>
    /// Blasts are felt: the battle's camera shakes for a moment. What happens on a story's stage lies above the characters there.
    /// </summary>
    private static string BesideEffect(string address) => Name(address) switch
    {
        "FX_Common_Explosion" => "  + CameraShaker  duration=0.3 intensity=0.05,0.05,0 curve=0,1;1,0\n",
        "FX_Common_Explosion_Big" => "  + CameraShaker  duration=0.55 intensity=0.13,0.13,0 yawPitchRoll=0,0,0.12 curve=0,1;0.3,0.7;1,0\n",
        _ when address.StartsWith("Effect/UI/ScenarioFX/", StringComparison.Ordinal) =>
            "  + UIScenarioEffectDepthControl  Depth=AboveCharacter\n",
        _ => "",
    };

    private static string Name(string address) => address[(address.LastIndexOf('/') + 1)..];
}
