using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>What drives or flies ahead of a team: as it fights ("Arms/Rover"), as it is shown to its owner ("Showcase/Rover"), and its portraits.</summary>
public static class Vehicles
{
    private const string Common = "UIs/01_Common/";

    public static void Write(Output output)
    {
        Rover(output);
        Heli(output);
    }

    /// <summary>The car that many hide behind, with a turret and a place to ride.</summary>
    private static void Rover(Output output)
    {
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

            """;
        string[] needs = ["Models/Cover_Car", "Models/Rover_Turret", "Models/Rover_Barrel", "Models/Places_Texture"];
        output.Text("Arms/Rover", "ui", "node Rover\n  + TSSVisual  BodyBone=Body HeadBone=Turret ShotBone=Muzzle TurretHorizontal=Turret TurretVertical=Barrel CharacterSeat=Seat\n"
            + "  + CapsuleCollider  Center=0,0.6,0 Radius=0.7 Height=1.4 IsTrigger\n" + car, needs);
        Show(output, "Rover", car, needs, new AnimationClip { Wrap = WrapMode.Loop }
            .Add("Turret", "angles", Curve.Constant(0), Curve.Smooth((0, 0), (1.6f, 34), (2.4f, 34), (4.8f, -28), (5.6f, -28), (7, 0)), Curve.Constant(0)));
    }

    /// <summary>It carries letters where no road leads, and hangs in the air as long as it is looked at. In a fight it is large enough for somebody to stand on its skid.</summary>
    private static void Heli(Output output)
    {
        string[] needs = ["Models/Heli_Body", "Models/Heli_Rotor", "Models/Heli_Tail", "Models/Places_Texture"];
        Show(output, "Heli", Craft(1), needs, Flight("Idle", 2.4f, Curve.Smooth((0, 0.6f), (1.2f, 0.68f), (2.4f, 0.6f))));

        // Its height comes from its row, on top of these.
        AnimationClip[] flights =
        [
            Flight("Idle", 2.4f, Curve.Smooth((0, 0.6f), (1.2f, 0.72f), (2.4f, 0.6f))),
            Flight("VitalReatreat", 1.5f, Curve.Smooth((0, 0.6f), (1.5f, 9)), Curve.Smooth((0, 0), (0.5f, -14), (1.5f, -14))),
            Flight("VitalDeath", 0.8f, Curve.Linear((0, 0.6f), (0.3f, 0.5f), (0.8f, -0.6f)), Curve.Linear((0, 0), (0.8f, 24))),
        ];
        var controller = new AnimatorController { Name = "Heli_Flight" };
        foreach (var flight in flights)
        {
            output.Text("Animation/" + flight.Name, "clip", flight.Write());
            var deed = flight.Name[(flight.Name.LastIndexOf('_') + 1)..];
            controller.States.Add(new() { Name = deed == "Idle" ? "Normal.Idle" : deed, ClipName = flight.Name });
        }
        output.Text("Animation/" + controller.Name, "animator", controller.Write(), [.. flights.Select(static flight => "Animation/" + flight.Name)]);
        output.Text("Arms/Heli", "ui", "node Heli\n  + TSSVisual  Floater=Body BodyBone=Body HeadBone=Rotor ShotBone=Muzzle TurretHorizontal=Gun TurretVertical=Barrel CharacterSeat=Seat\n"
            + $"  + Animator  Controller=Animation/{controller.Name}\n  + CapsuleCollider  Center=0,1.2,0 Radius=0.7 Height=1.4 IsTrigger\n{Craft(1.3f)}", [.. needs, "Animation/" + controller.Name]);
    }

    private static string Craft(float size) => FormattableString.Invariant($"""
          node Body  at=0,0.6,0 scale={size}
            + MeshRenderer  Mesh=Models/Heli_Body Texture=Models/Places_Texture
            node Rotor  at=0,1.1,0
              + MeshRenderer  Mesh=Models/Heli_Rotor Texture=Models/Places_Texture
            node Tail  at=0.1,0.74,-1.56 angles=0,0,90
              node Blades
                + MeshRenderer  Mesh=Models/Heli_Tail Texture=Models/Places_Texture
            node Gun  at=0,0.08,0.62
              node Barrel
                node Muzzle  at=0,0,0.3
            node Seat  at=0.56,-0.1,0.1

        """);

    /// <summary>Its blades turn all the while, in whole rounds.</summary>
    private static AnimationClip Flight(string deed, float seconds, Curve height, Curve? pitch = null) => new AnimationClip { Name = "Heli_Flight_" + deed, Length = seconds, Wrap = deed == "Idle" ? WrapMode.Loop : WrapMode.Once }
        .Add("Body", "position", Curve.Constant(0), height, Curve.Constant(0))
        .Add("Body", "angles", pitch ?? Curve.Constant(0), Curve.Constant(0), Curve.Constant(0))
        .Add("Body/Rotor", "angles", Curve.Constant(0), Curve.Linear((0, 0), (seconds, 360 * MathF.Round(seconds * 2))), Curve.Constant(0))
        .Add("Body/Tail/Blades", "angles", Curve.Constant(0), Curve.Linear((0, 0), (seconds, 360 * MathF.Round(seconds * 3))), Curve.Constant(0));

    private static void Show(Output output, string name, string parts, string[] needs, AnimationClip idle)
    {
        idle.Name = name + "_Idle";
        output.Text("Animation/" + idle.Name, "clip", idle.Write());
        output.Text("Animation/" + name, "animator", new AnimatorController { Name = name, States = [new() { Name = "Idle", ClipName = idle.Name }] }.Write(), "Animation/" + idle.Name);
        output.Text("Showcase/" + name, "ui", $"node {name}\n  + Animator  Controller=Animation/{name}\n{parts}", [.. needs, "Animation/" + name]);
    }

    internal static void Heli(Mason m)
    {
        var (dark, glass) = (SKColor.Parse("46526E"), SKColor.Parse("8CC4D4"));
        m.Ball(0, 0.5f, 0.05f, 0.52f, 0.46f, 0.78f, Palette.Coral, 14, 8);
        m.Ball(0, 0.58f, 0.42f, 0.4f, 0.33f, 0.44f, glass, 12, 7);
        m.Block(0, 0.2f, -0.1f, 1.02f, 0.16f, 0.7f, Palette.White, Palette.White, 0.05f);
        m.Rod(new(0, 0.62f, -0.5f), new(0, 0.72f, -1.62f), 0.17f, Palette.Coral, 10, 0.07f);
        m.Block(0, 0.72f, -1.56f, 0.06f, 0.5f, 0.3f, Palette.White, Palette.White, 0.02f);
        m.Rod(new(0, 0.9f, 0), new(0, 1.1f, 0), 0.07f, dark);
        foreach (var x in new[] { -0.4f, 0.4f })
        {
            m.Rod(new(x, -0.12f, -0.62f), new(x, -0.12f, 0.62f), 0.04f, dark);
            foreach (var z in new[] { -0.3f, 0.3f })
                m.Rod(new(x, -0.12f, z), new(x * 0.6f, 0.2f, z), 0.03f, dark, 6);
        }
        m.Rod(new(0, 0.08f, 0.4f), new(0, 0.08f, 0.92f), 0.05f, Palette.Slate);
    }

    internal static void Rotor(Mason m)
    {
        m.Rod(new(0, -0.03f, 0), new(0, 0.07f, 0), 0.1f, Palette.Sun, 10);
        for (var i = 0; i < 3; i++)
            m.At(0, 0, 0, i * 120).Block(0.66f, 0, 0, 1.12f, 0.03f, 0.15f, Palette.Navy, Palette.Navy, 0.01f);
    }

    public static void Portraits(Output output)
    {
        Portrait(output, "Rover", Palette.Teal.Lit(0.45), static m =>
        {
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
        foreach (var (address, width, height, isCard) in new[]
        {
            (Common + "01_Character/Student_Portrait_", 404, 456, true), (Common + "06_EchelonPortrait/Echelon_Portrait_", 320, 520, false),
            ("UIs/02_Tactics/01_Character/Skill_Portrait_", 256, 320, true), (Common + "21_EnemyInfo/EnemyInfo_", 320, 320, true),
        })
            output.Add(address + name, "png", Photo(width, height, isCard ? ground : null, new(2.3f, 1.9f, 3.6f), new(0, 0.62f, 0), 46, build));
        output.Add($"{Common}01_Character/Student_Portrait_{name}_Small", "png", Photo(200, 200, ground, new(2.3f, 1.9f, 3.6f), new(0, 0.62f, 0), 34, build));
    }

    /// <summary>A model as the game would show it, on a card's ground or on nothing.</summary>
    internal static byte[] Photo(int width, int height, SKColor? ground, Vector3 eye, Vector3 target, float degrees, Action<Mason> build)
    {
        var solid = Places.Build(build, []);
        var render = new Render(width, height, eye, target, degrees);
        render.Draw(solid, Render.Texture(solid.PaintSwatches), Matrix4x4.Identity);
        using var photo = render.Finish();
        return Shapes.Picture(width, height, canvas =>
        {
            if (ground is { } color)
            {
                Pictures.Round(canvas, width, height, 30).Clear(color);
                canvas.Fill(FormattableString.Invariant($"M0 {height * 0.7f} L{width} {height * 0.42f} L{width} {height} L0 {height}Z"), Palette.Paper.Alpha(0.3));
            }
            canvas.DrawImage(photo, 0, 0, SKSamplingOptions.Default);
        });
    }
}
