/*
 * Writes two helicopter templates, one through Vehicles.Show and one for Arms/Heli, and the three
 * kinds of flight seen in a rescue. Parts gives the same tree of nodes to each of them, and Fly
 * makes clips that move those nodes by their paths, so the names in both must agree. Control
 * writes clips and their controller and answers with an address, which the caller puts into the
 * template's needs. Body and Rotor build meshes whose measures must fit the places of the nodes in
 * Parts.
 */
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// A helicopter that carries letters where no road leads. In a fight it hovers beside a team with a helper on its skid, and it fetches the fallen.
/// </summary>
public static class Helicopter
{
    /// <summary>
    /// Parts names these three meshes and the texture in its text. A mesh added there has to be
    /// added here too, since the templates' needs are filled from this list.
    /// </summary>
    private static readonly string[] needs = ["Models/Heli_Body", "Models/Heli_Rotor", "Models/Heli_Tail", "Models/Places_Texture"];

    /// <summary>
    /// Stands for each axis that does not move. One curve is shared by all the clips.
    /// </summary>
    private static readonly Curve still = Curve.Constant(0);

    public static void Write(Output output)
    {
        // The height begins and ends at 0.6, so the loop closes without a jump. For 2.4 seconds
        // Fly gives the rotor Round(4.8) = 5 rounds and the tail's blades Round(7.2) = 7.
        Vehicles.Show(output, "Heli", Parts(1), needs,
            Fly("Heli_Idle", 2.4f, [still, Curve.Smooth((0, 0.6f), (1.2f, 0.68f), (2.4f, 0.6f)), still], still, isLoop: true));
        // How high it flies stands in its row, and comes on top of these.
        output.Text("Arms/Heli", "ui",
            "node Heli\n  + TSSVisual  Floater=Body BodyBone=Body HeadBone=Rotor ShotBone=Muzzle TurretHorizontal=Gun TurretVertical=Barrel CharacterSeat=Seat\n"
            + "  + Animator  Controller=Animation/Heli_Flight\n  + CapsuleCollider  Center=0,1.2,0 Radius=0.7 Height=1.4 IsTrigger\n"
            + Parts(1.3f), [.. needs, Control(output, "Heli_Flight",
                ("Normal.Idle", Fly("Heli_Hover", 2.4f, [still, Curve.Smooth((0, 0.6f), (1.2f, 0.72f), (2.4f, 0.6f)), still], still,
                    isLoop: true)), ("VitalReatreat", Fly("Heli_Leave", 1.5f, [still, Curve.Smooth((0, 0.6f), (1.5f, 9)), still],
                    Curve.Smooth((0, 0), (0.5f, -14), (1.5f, -14)))),
                    ("VitalDeath", Fly("Heli_Fall", 0.8f, [still, Curve.Linear((0, 0.6f), (0.3f, 0.5f), (0.8f, -0.6f)), still],
                    Curve.Linear((0, 0), (0.8f, 24)))))]);
    }

    /// <summary>What is seen of a rescue: its particles lie on the ground, with the helicopter above them.</summary>
    public static void Rescue(Output output, string address)
    {
        // All three flights meet at (0, high, 0): the intro ends there, the loop rests there and
        // the outro leaves from there. Changing one end alone would make the helicopter jump
        // between them.
        const float high = 6, far = 14;
        // Takes what follows the last underscore, so an address ending in "_Intro" gives "Intro".
        // Without an underscore LastIndexOf answers -1, the whole address is kept, and the loop is
        // chosen below.
        var part = address[(address.LastIndexOf('_') + 1)..];
        var flight = part switch
        {
            "Intro" => Fly("Heli_Rescue_Intro", 1.2f,
                [Curve.Smooth((0, -far), (1.2f, 0)), Curve.Smooth((0, high + 3), (1.2f, high)), still], Curve.Smooth((0, 12), (1.2f, 0))),
            "Outro" => Fly("Heli_Rescue_Outro", 1.4f, [Curve.Smooth((0, 0), (1.4f, far)), Curve.Smooth((0, high), (1.4f, high + 4)), still],
                Curve.Smooth((0, 0), (0.4f, 14))),
            _ => Fly("Heli_Rescue_Loop", 1.2f, [still, Curve.Smooth((0, high), (0.6f, high + 0.15f), (1.2f, high)), still], still,
                isLoop: true),
        };
        // Control runs while the arguments are gathered, so clip and controller are written before
        // the template that needs them. The controller's name in the text must be built just as
        // the name given to Control. It depends on the flight alone, so addresses with the same
        // ending share it.
        output.Text(address, "ui",
            $"node {address[(address.LastIndexOf('/') + 1)..]}\n  + ParticleEffect  Data={address}_Data\n"
            + $"  + Animator  Controller=Animation/{flight.Name}_Control\n{Parts(1.3f)}",
            [.. needs, address + "_Data", Control(output, flight.Name + "_Control", ("Fly", flight))]);
    }

    /// <summary>
    /// Two spaces of indent remain before Body, which hangs it below the root node that the caller
    /// has written. The invariant culture keeps 1.3 from becoming "1,3", where a comma parts the
    /// numbers of a place. Body's height of 0.6 is also where the hovering clips start.
    /// </summary>
    private static string Parts(float size) => FormattableString.Invariant($"""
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

    /// <summary>The blades turn all the while, in whole rounds.</summary>
    private static AnimationClip Fly(string name, float seconds, Curve[] place, Curve pitch, bool isLoop = false) =>
        new AnimationClip { Name = name, Length = seconds, Wrap = isLoop ? WrapMode.Loop : WrapMode.Once }
        .Add("Body", "position", place)
        .Add("Body", "angles", pitch, still, still)
        .Add("Body/Rotor", "angles", still, Curve.Linear((0, 0), (seconds, 360 * MathF.Round(seconds * 2))), still)
        .Add("Body/Tail/Blades", "angles", still, Curve.Linear((0, 0), (seconds, 360 * MathF.Round(seconds * 3))), still);

    /// <summary>Answers with the controller's address.</summary>
    private static string Control(Output output, string name, params (string State, AnimationClip Clip)[] flights)
    {
        // Clips go out first, because the controller names them as its needs.
        foreach (var (_, clip) in flights)
            output.Text("Animation/" + clip.Name, "clip", clip.Write());
        // A state knows its clip by the bare name, while the needs below use the full address
        // under Animation/.
        var controller = new AnimatorController
        {
            Name = name,
            States = [.. flights.Select(static flight => new ControllerState { Name = flight.State, ClipName = flight.Clip.Name })]
        };
        output.Text("Animation/" + name, "animator", controller.Write(),
            [.. flights.Select(static flight => "Animation/" + flight.Clip.Name)]);
        return "Animation/" + name;
    }

    // Its models.

    internal static void Body(Mason m)
    {
        var (dark, glass) = (SKColor.Parse("46526E"), SKColor.Parse("8CC4D4"));
        m.Ball(0, 0.5f, 0.05f, 0.52f, 0.46f, 0.78f, Palette.Coral, 14, 8);
        m.Ball(0, 0.58f, 0.42f, 0.4f, 0.33f, 0.44f, glass, 12, 7);
        m.Block(0, 0.2f, -0.1f, 1.02f, 0.16f, 0.7f, Palette.White, Palette.White, 0.05f);
        // The tail runs towards -z and grows thinner, from 0.17 to 0.07. Its blades are a mesh of
        // their own, which the Tail node holds at z = -1.56, beside the fin.
        m.Rod(new(0, 0.62f, -0.5f), new(0, 0.72f, -1.62f), 0.17f, Palette.Coral, 10, 0.07f);
        m.Block(0, 0.72f, -1.56f, 0.06f, 0.5f, 0.3f, Palette.White, Palette.White, 0.02f);
        // The mast ends at y = 1.1, where Parts puts the Rotor node.
        m.Rod(new(0, 0.9f, 0), new(0, 1.1f, 0), 0.07f, dark);
        // The struts lean inwards as they rise: from x = 0.4 on the skid to 0.4 * 0.6 = 0.24 under
        // the hull.
        foreach (var x in new[] { -0.4f, 0.4f })
        {
            m.Rod(new(x, -0.12f, -0.62f), new(x, -0.12f, 0.62f), 0.04f, dark);
            foreach (var z in new[] { -0.3f, 0.3f })
                m.Rod(new(x, -0.12f, z), new(x * 0.6f, 0.2f, z), 0.03f, dark, 6);
        }
        // The barrel ends at z = 0.92. Gun at 0.62 plus Muzzle at 0.3 comes to the same point, so
        // shots start at its mouth; move them together.
        m.Rod(new(0, 0.08f, 0.4f), new(0, 0.08f, 0.92f), 0.05f, Palette.Slate);
    }

    /// <summary>
    /// Built around its own origin, because the clips turn the Rotor node about that point. A hub
    /// off the middle would wobble.
    /// </summary>
    internal static void Rotor(Mason m)
    {
        m.Rod(new(0, -0.03f, 0), new(0, 0.07f, 0), 0.1f, Palette.Sun, 10);
        // Three blades, 120 degrees apart. Each is 1.12 long with its middle at 0.66, so it starts
        // at 0.1, right at the hub's edge.
        for (var i = 0; i < 3; i++)
            m.At(0, 0, 0, i * 120).Block(0.66f, 0, 0, 1.12f, 0.03f, 0.15f, Palette.Navy, Palette.Navy, 0.01f);
    }
}
