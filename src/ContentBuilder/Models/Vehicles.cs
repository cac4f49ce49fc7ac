/*
 * Writes the scene texts, animations and portraits of the vehicles. Write produces the fighting
 * and showcase nodes, with Show adding the idle clip, its animator and the showcase around a
 * shared text of parts. Portraits is a separate entry that rebuilds the vehicles from their models
 * and sends them through Portrait to Photo, which renders a model and lays it on a card or on
 * nothing. Photo also serves other models, such as the trophies.
 */
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// What drives or flies ahead of a team: as it fights ("Arms/Rover"), as it is shown to its owner ("Showcase/Rover"), and its portraits.
/// </summary>
public static class Vehicles
{
    private const string Common = "UIs/01_Common/";

    public static void Write(Output output)
    {
        Rover(output);
        Helicopter.Write(output);
    }

    /// <summary>The car that many hide behind, with a turret and a place to ride.</summary>
    private static void Rover(Output output)
    {
        // Child nodes for two different roots, the fighting one and the showcase. The two spaces
        // left before each outer node hang it below the root, and the blank last line ends the
        // text with a line break. TSSVisual and the idle clip find Body, Turret, Barrel, Muzzle
        // and Seat by these names, so rename them together.
        const string car = """
              node Car  angles=0,-90,0
                + MeshRenderer  Mesh=Models/Cover_Car Texture=Models/Places_Texture
              node Body  at=0,0.6,0
              node Turret  at=0,0.98,0.16
                + MeshRenderer  Mesh=Models/Rover_Turret Texture=Models/Places_Texture
                node Barrel  at=0,0.26,0.2
                  + MeshRenderer  Mesh=Models/Rover_Barrel Texture=Models/Places_Texture
                  node Muzzle  at=0,0,0.74
              node Seat  at=0,0.6,-0.88
              node Shade  at=0,0.025,0 angles=90,0,0
                + SpriteRenderer  Texture=Effect/Sprite/Disc Size=1.9x3.1 Color=2A2E5C90

            """;
        // Repeats the addresses named in the text above; a mesh or texture added there belongs
        // here too.
        string[] needs = ["Models/Cover_Car", "Models/Rover_Turret", "Models/Rover_Barrel", "Models/Places_Texture", "Effect/Sprite/Disc"];
        output.Text("Arms/Rover", "ui",
            "node Rover\n  + TSSVisual  BodyBone=Body HeadBone=Turret ShotBone=Muzzle TurretHorizontal=Turret TurretVertical=Barrel CharacterSeat=Seat\n"
            + "  + CapsuleCollider  Center=0,0.6,0 Radius=0.7 Height=1.4 IsTrigger\n" + car, needs);
        // Only the middle angle moves, which turns the turret sideways: to 34 by 1.6 s, a rest, to
        // -28 by 4.8 s, a rest, and back to 0 at 7 s. Equal ends let the loop restart without a
        // jump.
        Show(output, "Rover", car, needs, new AnimationClip { Wrap = WrapMode.Loop }
            .Add("Turret", "angles", Curve.Constant(0), Curve.Smooth((0, 0), (1.6f, 34), (2.4f, 34), (4.8f, -28), (5.6f, -28), (7, 0)),
                Curve.Constant(0)));
    }

    /// <summary>
    /// Names the given clip itself, then chains the needs: the showcase needs the animator and the
    /// animator needs the clip. The parts must be indented by two spaces to fall under the root
    /// written here.
    /// </summary>
    internal static void Show(Output output, string name, string parts, string[] needs, AnimationClip idle)
    {
        idle.Name = name + "_Idle";
        output.Text("Animation/" + idle.Name, "clip", idle.Write());
        output.Text("Animation/" + name, "animator",
            new AnimatorController { Name = name, States = [new() { Name = "Idle", ClipName = idle.Name }] }.Write(),
            "Animation/" + idle.Name);
        output.Text("Showcase/" + name, "ui", $"node {name}\n  + Animator  Controller=Animation/{name}\n{parts}",
            [.. needs, "Animation/" + name]);
    }

    public static void Portraits(Output output)
    {
        Portrait(output, "Rover", Palette.Teal.Lit(0.45), static m =>
        {
            // Repeats by hand the places from the Rover's node text. The barrel hangs on the
            // turret there, so here its offsets are summed: 0.98 + 0.26 = 1.24 up and 0.16 + 0.2 =
            // 0.36 ahead.
            Places.Prop(m.At(0, 0, 0, -90), "Cover_Car");
            Places.Prop(m.At(0, 0.98f, 0.16f), "Rover_Turret");
            Places.Prop(m.At(0, 1.24f, 0.36f), "Rover_Barrel");
        });
        Portrait(output, "Heli", Palette.Sun.Lit(0.45), static m =>
        {
            Places.Prop(m, "Heli_Body");
            Places.Prop(m.At(0, 1.1f, 0, 20), "Heli_Rotor");
        });
    }

    private static void Portrait(Output output, string name, SKColor ground, Action<Mason> build)
    {
        // Each size calls Photo anew, so build runs five times per vehicle and must give the same
        // model each time.
        foreach (var (address, width, height, isCard) in new[]
        {
            (Common + "01_Character/Student_Portrait_", 404, 456, true), (Common + "06_EchelonPortrait/Echelon_Portrait_", 320, 520, false),
            ("UIs/02_Tactics/01_Character/Skill_Portrait_", 256, 320, true), (Common + "21_EnemyInfo/EnemyInfo_", 320, 320, true),
        })
            output.Add(address + name, "png",
                Photo(width, height, isCard ? ground : null, new(2.3f, 1.9f, 3.6f), new(0, 0.62f, 0), 46, build));
        output.Add($"{Common}01_Character/Student_Portrait_{name}_Small", "png",
            Photo(200, 200, ground, new(2.3f, 1.9f, 3.6f), new(0, 0.62f, 0), 34, build));
    }

    /// <summary>A model as the game would show it, on a card's ground or on nothing.</summary>
    internal static byte[] Photo(int width, int height, SKColor? ground, Vector3 eye, Vector3 target, float degrees, Action<Mason> build,
        Vector3? light = null, Action<Render>? more = null)
    {
        var solid = Places.Build(build, []);
        var render = new Render(width, height, eye, target, degrees);
        // Only the direction of the light counts, as its length is normalised away; a zero vector
        // would give NaN. Without one, Render keeps its own light.
        if (light is Vector3 from)
            render.Light = Vector3.Normalize(from);
        render.Draw(solid, Render.Texture(solid.PaintSwatches), Matrix4x4.Identity);
        // Runs after the model is drawn and before the render is finished, so a caller can add to
        // the same picture.
        more?.Invoke(render);
        using var photo = render.Finish();
        return Shapes.Picture(width, height, canvas =>
        {
            if (ground is SKColor color)
            {
                Pictures.Round(canvas, width, height, 30).Clear(color);
                // A pale slope behind the model: at 404 by 456 its edge climbs from y 319 on the
                // left to 192 on the right.
                canvas.Fill(FormattableString.Invariant($"M0 {height * 0.7f} L{width} {height * 0.42f} L{width} {height} L0 {height}Z"),
                    Palette.Paper.Alpha(0.3));
            }
            canvas.DrawImage(photo, 0, 0, SKSamplingOptions.Default);
        });
    }
}
