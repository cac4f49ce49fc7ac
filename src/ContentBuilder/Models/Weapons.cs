/*
 * Builds held weapons out of boxes and tubes and adds them to a figure's solid. Add measures from
 * the rest position of the weapon bone and ties the geometry to that bone alone, so a weapon moves
 * as one stiff piece with the hand. Sounds and Reach are looked up by the same kind names that Add
 * switches on, so a new kind has to be considered in all three.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What figures hold. At rest a weapon points forward from the right hand; its grip is the weapon bone.</summary>
public static class Weapons
{
    /// <summary>By kind, the shot that is heard.</summary>
    public static readonly (string Kind, string Sound)[] Sounds =
    [
        ("pistol", "Shot_HG"), ("smg", "Shot_SMG"), ("rifle", "Shot_AR"), ("sniper", "Shot_SR"), ("shotgun", "Shot_SG"),
        ("machinegun", "Shot_MG"), ("launcher", "Shot_RL"),
    ];

    /// <summary>How far the other hand reaches along the weapon, in metres; 0 for one-handed ones.</summary>
    public static float Reach(string kind) =>
        kind switch { "rifle" or "sniper" or "shotgun" => 0.17f, "machinegun" or "launcher" => 0.15f, "smg" => 0.12f, _ => 0 };

    /// <summary>
    /// Appends to the solid it is given. "none" leaves it untouched, and a kind without a case of
    /// its own gets the rifle's shape.
    /// </summary>
    public static void Add(Solid solid, string kind, SKColor accent)
    {
        if (kind == "none")
            return;
        var bone = new Hold(Rig.Find("Bip001_Weapon"));
        var at = Rig.At("Bip001_Weapon");
        SKColor steel = Palette.Slate, dark = Palette.Ink.Mix(Palette.Slate, 0.25);
        // Here z is the rear end, while y is the middle of the height and x is centred on the
        // bone. The pistol's first part thus runs from z -0.025 to 0.125 and from y 0.016 to
        // 0.052.
        void Part(float z, float y, float length, float height, float width, SKColor color) =>
            solid.Box(at + new Vector3(-width / 2, y - height / 2, z), at + new Vector3(width / 2, y + height / 2, z + length), color,
                color, MathF.Min(width, height) * 0.22f, bone, hasBottom: true);
        // Takes z as the rear end too, with y as the tube's axis. Barrels start a little inside
        // the part before them: the pistol's begins at 0.12, where its body ends at 0.125.
        void Barrel(float z, float y, float length, float radius, SKColor color) =>
            solid.Tube([new(at + new Vector3(0, y, z), radius, radius), new(at + new Vector3(0, y, z + length), radius, radius)], 8, color,
                _ => bone);
        // The grip sits around the bone and is added before the switch, so the cases list only
        // what differs.
        Part(-0.012f, -0.006f, 0.024f, 0.048f, 0.02f, dark);
        switch (kind)
        {
            case "pistol":
                Part(-0.025f, 0.034f, 0.15f, 0.036f, 0.03f, steel);
                Part(-0.025f, 0.018f, 0.1f, 0.014f, 0.026f, accent);
                Barrel(0.12f, 0.036f, 0.02f, 0.009f, dark);
                break;
            case "smg":
                Part(-0.09f, 0.04f, 0.25f, 0.055f, 0.038f, accent);
                Part(-0.06f, 0.072f, 0.16f, 0.016f, 0.022f, dark);
                Part(0.08f, -0.012f, 0.03f, 0.1f, 0.024f, dark);
                Barrel(0.15f, 0.042f, 0.09f, 0.013f, dark);
                break;
            case "shotgun":
                Part(-0.2f, 0.012f, 0.17f, 0.05f, 0.03f, Palette.Cocoa);
                Part(-0.05f, 0.036f, 0.18f, 0.05f, 0.036f, steel);
                Barrel(0.11f, 0.048f, 0.25f, 0.015f, dark);
                Part(0.14f, 0.022f, 0.13f, 0.034f, 0.038f, accent);
                break;
            case "sniper":
                Part(-0.22f, 0.012f, 0.18f, 0.055f, 0.03f, accent);
                Part(-0.06f, 0.036f, 0.28f, 0.046f, 0.034f, steel);
                Barrel(0.2f, 0.04f, 0.34f, 0.011f, dark);
                Barrel(-0.02f, 0.086f, 0.15f, 0.017f, dark);
                Barrel(0.52f, 0.04f, 0.04f, 0.017f, dark);
                break;
            case "machinegun":
                Part(-0.18f, 0.016f, 0.15f, 0.06f, 0.036f, dark);
                Part(-0.05f, 0.036f, 0.26f, 0.07f, 0.048f, accent);
                Part(0.045f, -0.033f, 0.08f, 0.07f, 0.06f, dark);
                Barrel(0.2f, 0.045f, 0.24f, 0.019f, steel);
                Barrel(0.42f, 0.045f, 0.04f, 0.024f, dark);
                break;
            case "launcher":
                // The tube lies high enough for its underside, 0.06 - 0.046 = 0.014, to sink into
                // the grip, whose top is at 0.018. The wider rings at both ends overlap it by
                // 0.02.
                Barrel(-0.16f, 0.06f, 0.46f, 0.046f, accent);
                Barrel(0.28f, 0.06f, 0.05f, 0.058f, dark);
                Barrel(-0.19f, 0.06f, 0.05f, 0.055f, dark);
                Part(0.02f, 0.122f, 0.08f, 0.03f, 0.02f, dark);
                break;
            case "bat":
                // Four rings in one tube, from back to front, because the thickness changes along
                // the way, which Barrel can't do. It keeps its sand colour whatever the accent.
                solid.Tube([new(at + new Vector3(0, 0, -0.08f), 0.014f, 0.014f), new(at + new Vector3(0, 0, 0.1f), 0.016f, 0.016f),
                    new(at + new Vector3(0, 0, 0.3f), 0.034f, 0.034f), new(at + new Vector3(0, 0, 0.42f), 0.036f, 0.036f)], 8, Palette.Sand,
                    _ => bone);
                break;
            // "rifle" arrives here. Body, fore-end and barrel each begin 0.02 inside the one
            // before: the body ends at 0.19 and the fore-end starts at 0.17, ends at 0.27, and the
            // barrel starts at 0.25.
            default:
                Part(-0.18f, 0.014f, 0.15f, 0.055f, 0.03f, accent);
                Part(-0.05f, 0.038f, 0.24f, 0.054f, 0.036f, steel);
                Part(0.02f, 0.074f, 0.12f, 0.016f, 0.018f, dark);
                Part(0.06f, -0.014f, 0.036f, 0.085f, 0.024f, dark);
                Part(0.17f, 0.036f, 0.1f, 0.038f, 0.034f, accent);
                Barrel(0.25f, 0.044f, 0.13f, 0.011f, dark);
                break;
        }
    }
}
