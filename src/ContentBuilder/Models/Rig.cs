using System.Numerics;

namespace Zorv.ContentBuilder;

/// <summary>A joint at rest; at rest no bone is turned, so a clip's rotations are those of the model's own axes.</summary>
public sealed record Joint(string Name, int Parent, Vector3 Position);

/// <summary>The one skeleton of all figures, in metres: facing +z, right hand at +x, feet on the ground.</summary>
public static class Rig
{
    private const float EyeHeight = 1.08f;

    /// <summary>Head and hair stand lower than they are modelled.</summary>
    public const float Lowered = 0.035f;

    public static readonly Joint[] Joints;
    private static readonly Dictionary<string, int> numbers;

    static Rig()
    {
        var joints = new List<Joint>();
        int Add(string name, string parent, float x, float y, float z)
        {
            var isOfHead = name.EndsWith("Head", StringComparison.Ordinal) || name.Contains("eye", StringComparison.Ordinal)
                || name.StartsWith("Hair", StringComparison.Ordinal);
            joints.Add(new(name, joints.FindIndex(joint => joint.Name == parent), new(x, isOfHead ? y - Lowered : y, z)));
            return joints.Count - 1;
        }
        Add("Bip001", "", 0, 0.42f, 0);
        Add("Bip001 Spine", "Bip001", 0, 0.50f, 0);
        Add("Bip001 Spine1", "Bip001 Spine", 0, 0.64f, 0);
        Add("Bip001 Neck", "Bip001 Spine1", 0, 0.85f, 0);
        Add("Bip001 Head", "Bip001 Neck", 0, 0.93f, 0);
        Add("Bip001 eye_R", "Bip001 Head", 0.08f, EyeHeight, 0.17f);
        Add("Bip001 eye_L", "Bip001 Head", -0.08f, EyeHeight, 0.17f);
        Add("Hair_Back", "Bip001 Head", 0, 1.12f, -0.17f);
        Add("Hair_R", "Bip001 Head", 0.21f, 1.2f, -0.04f);
        Add("Hair_L", "Bip001 Head", -0.21f, 1.2f, -0.04f);
        Add("Hair_Back1", "Hair_Back", 0, 0.95f, -0.2f);
        Add("Hair_Back2", "Hair_Back1", 0, 0.76f, -0.2f);
        foreach (var (side, s) in new[] { ("R", 1f), ("L", -1f) })
        {
            Add($"Bip001 {side} Clavicle", "Bip001 Spine1", s * 0.03f, 0.80f, 0);
            Add($"Bip001 {side} UpperArm", $"Bip001 {side} Clavicle", s * 0.098f, 0.795f, 0);
            Add($"Bip001 {side} Forearm", $"Bip001 {side} UpperArm", s * 0.178f, 0.685f, 0);
            Add($"Bip001 {side} Hand", $"Bip001 {side} Forearm", s * 0.252f, 0.582f, 0);
            Add($"Bip001 {side} Thigh", "Bip001", s * 0.062f, 0.40f, 0);
            Add($"Bip001 {side} Calf", $"Bip001 {side} Thigh", s * 0.066f, 0.225f, 0.004f);
            Add($"Bip001 {side} Foot", $"Bip001 {side} Calf", s * 0.070f, 0.055f, -0.008f);
            Add($"Hair_{side}1", $"Hair_{side}", s * 0.26f, 1f, 0);
            Add($"Hair_{side}2", $"Hair_{side}1", s * 0.26f, 0.82f, 0);
            // The back of a skirt.
            Add($"Skirt_{side}", $"Bip001 {side} Thigh", s * 0.06f, 0.46f, -0.07f);
            Add($"Skirt_{side}1", $"Skirt_{side}", s * 0.075f, 0.39f, -0.0875f);
        }
        Add("Cape", "Bip001 Spine1", 0, 0.8f, -0.07f);
        Add("Cape1", "Cape", 0, 0.7f, -0.1f);
        Add("Bip001_Weapon", "Bip001 R Hand", 0.272f, 0.555f, 0.005f);
        Add("Bip001_Weapon_L", "Bip001 L Hand", -0.272f, 0.555f, 0.005f);
        Joints = [.. joints];
        numbers = Joints.Select((joint, i) => (joint.Name, i)).ToDictionary(pair => pair.Name, pair => pair.i);
    }

    /// <summary>The first joints of all that swings by itself; the others are named after them, with a number behind.</summary>
    public static readonly string[] Chains = ["Hair_Back", "Hair_R", "Hair_L", "Skirt_R", "Skirt_L", "Cape"];

    /// <summary>Clips leave it alone.</summary>
    public static bool IsStill(int joint) => Joints[joint].Name is var name
        && (name.Contains("eye", StringComparison.Ordinal) || name == "Bip001_Weapon_L" || char.IsDigit(name[^1])
            && !name.StartsWith("Bip", StringComparison.Ordinal)
            || name.StartsWith("Skirt", StringComparison.Ordinal) || name == "Cape");

    /// <summary>What hangs at a height follows the joint above it, and passes over to the next one softly.</summary>
    public static Hold Hang(string chain, float height)
    {
        const float soft = 0.03f;
        var joint = numbers[chain];
        for (var next = 1; numbers.TryGetValue(chain + next, out var lower); next++)
        {
            var over = (Joints[lower].Position.Y + soft - height) / (soft * 2);
            if (over <= 0)
                break;
            if (over < 1)
                return new(joint, lower, over);
            joint = lower;
        }
        return new(joint);
    }

    public static bool IsOfHead(int joint) => joint >= 0 && (Joints[joint].Name == "Bip001 Head" || IsOfHead(Joints[joint].Parent));
    public static int Find(string name) => numbers[name];
    public static Vector3 At(string name) => Joints[numbers[name]].Position;

    /// <summary>The names from the figure's object down to the bone, as clips address it.</summary>
    public static string PathOf(int joint) =>
        Joints[joint].Parent < 0 ? Joints[joint].Name : PathOf(Joints[joint].Parent) + "/" + Joints[joint].Name;
}
