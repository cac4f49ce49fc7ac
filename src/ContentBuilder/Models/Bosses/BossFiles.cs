/*
 * Turns a boss into what the game loads: a mesh for each part and light, a clip for each movement,
 * the animator's controller, the template, and his scenes. Write leads: WriteClips samples the
 * movements, then Body writes the joints as nested nodes and collects the addresses that the
 * template needs. Clips find a joint by its path, so PathOf has to match the nesting that Body
 * writes. Played, ControllerOf and Rows all choose through MovementOf, which keeps clips,
 * controller and tables in agreement.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>A boss as the game reads him: a mesh for each part, his movements, and the template that holds them together.</summary>
public static class BossFiles
{
    private const string Colors = "Models/Places_Texture";

    private const string Shining = $"Texture={Colors} Material=@{Lanterns.Material} CastsShadow=false";

    /// <summary>Pictures a second; a movement is sampled so often.</summary>
    private const float Rate = 15;

    /// <summary>A state without a movement of its own takes this one's, or stands still in his idle pose.</summary>
    private static readonly Dictionary<string, string> nearest = new()
    {
        ["FormationIdle"] = "Idle",
        ["FormationPickup"] = "Idle",
        ["MoveJump"] = "MoveIng",
        ["AttackDelay"] = "Idle",
        ["Callsign"] = "Exs1",
        ["PublicSkill1"] = "Exs1",
        ["VitalDyingIng"] = "VitalPanic",
        ["VictoryStart"] = "Callsign",
        ["VictoryEnd"] = "Idle",
    };

    public static void Write(Output output, Boss boss)
    {
        WriteClips(output, boss);
        var needs = new List<string> { "Animation/" + boss.Name, Colors, Lanterns.Material, "Effect/Sprite/Disc" };
        var text = new StringBuilder();
        // The capsule stands on the ground, so its centre is at half the height. For a height of
        // 4.1 and the usual width of 2.46 that gives a centre of 2.05 and a radius of 0.86.
        text.Append(CultureInfo.InvariantCulture, $"""
            node {boss.Name}  scale={boss.Size}
              + CharacterVisual  BodyBone=Body HeadBone=Head ShotBone=Muzzle
              + Animator  Controller=Animation/{boss.Name}
              + CapsuleCollider  Center=0,{boss.Height / 2:0.##},0 Radius={boss.Width * 0.35f:0.##} Height={boss.Height:0.##} IsTrigger
              + AudioPlayer
              + VoicePlayer
              + EntityAudioController  AudioPlayer={boss.Name} VoicePlayer={boss.Name}
              {Objects.Boss}

            """);
        if (boss.Announcements.Count > 0)
        {
            text.Append(CultureInfo.InvariantCulture, $"  + PropAnimationVisual  propKey={Boss.PropKey}\n  clips  IsUnscaled=false\n");
            foreach (var announced in boss.Announcements)
                text.Append(ClipLine(boss, announced));
        }
        // Has to come before the texts are put out, because it adds the address of each mesh to
        // needs.
        var body = Body(output, boss, needs);
        output.Text("Character/" + boss.Name, "ui", text + body + boss.More, [.. needs, .. boss.MoreNeeds]);
        // The same joints once more, two spaces deeper so that they lie under King. This text is
        // not formatted with a culture, so the size names its own, or a decimal comma could get
        // in.
        foreach (var (name, scene) in boss.Scenes)
            output.Text("Timelines/" + name, "ui", $"""
                {scene}
                  node King  angles=0,180,0 scale={boss.Size.ToString(CultureInfo.InvariantCulture)}
                    + Animator  Controller=Animation/{boss.Name}
                {string.Join('\n', body.TrimEnd().Split('\n').Select(static line => "  " + line))}

                """, [.. needs]);
    }

    /// <summary>The shade under him, and all joints with what hangs from them.</summary>
    private static string Body(Output output, Boss boss, List<string> needs)
    {
        var text = new StringBuilder();
        text.Append(CultureInfo.InvariantCulture, $"""
              node Shade  at=0,0.03,0 angles=90,0,0
                + SpriteRenderer  Texture=Effect/Sprite/Disc Size={boss.Width:0.##}x{boss.Width:0.##} Color=2A2E5CB0

            """);
        Joints(-1, "  ");
        return text.ToString();

        void Joints(int parent, string indent)
        {
            // Goes through the whole list for each parent, with -1 for the roots, so children keep
            // the order in which they were added.
            foreach (var (number, joint) in boss.Joints.Index())
            {
                if (joint.Parent != parent)
                    continue;
                var at = RestOf(boss, number);
                text.Append(CultureInfo.InvariantCulture, $"{indent}node {joint.Name}  at={at.X:0.####},{at.Y:0.####},{at.Z:0.####}\n");
                if (boss.Parts.TryGetValue(joint.Name, out var part))
                    text.Append(CultureInfo.InvariantCulture,
                        $"{indent}  + MeshRenderer  Mesh={Mesh("", joint.Name, part)} Texture={Colors}\n");
                // The light gets a node below the joint's, and so follows whatever moves the
                // joint.
                if (boss.Lights.TryGetValue(joint.Name, out var light))
                    text.Append(CultureInfo.InvariantCulture, $"""
                        {indent}  node {joint.Name}_Light
                        {indent}    + MeshRenderer  Mesh={Mesh("Light_", joint.Name, light)} {Shining}

                        """);
                Joints(number, indent + "  ");
            }
        }

        string Mesh(string kind, string joint, Solid solid)
        {
            // The kind keeps a joint's light apart from its part, as in
            // "Bellwarden_Boss_Light_Head" and "Bellwarden_Boss_Head".
            var address = $"Models/{boss.Name}_{kind}{joint}";
            // No bones: each mesh hangs whole from a single joint.
            output.Add(address, "mesh", ModelFile.ToMesh(solid, hasBones: false).Write());
            needs.Add(address);
            return address;
        }
    }

    private static void WriteClips(Output output, Boss boss)
    {
        // Whatever one movement moves, the next one has to put back.
        string[] moved = [.. boss.Movements.SelectMany(JointsOf).Distinct()];
        // Announcements run beside the other movements, and two that move one joint would fight
        // over it. So the build stops here and names the joint.
        foreach (var announced in boss.Announcements)
            if (JointsOf(announced).FirstOrDefault(moved.Contains) is string shared)
                throw new FormatException($"{boss.Name}: '{announced.Name}' moves '{shared}', which his other movements move already");
        var clips = Played(boss);
        foreach (var movement in clips)
        {
            var clip = new AnimationClip
            {
                Name = ClipOf(boss, movement),
                Length = movement.Length,
                Wrap = movement.IsLoop ? WrapMode.Loop : WrapMode.Hold,
            };
            // Each clip gets curves for all of these joints, even for those that its own movement
            // leaves alone.
            foreach (var joint in moved)
                Add(clip, boss, joint, [.. Samples(movement).Select(sample => (sample.Time, sample.Pose.Of(joint)))]);
            clip.Length = movement.Length;
            // Only the death's clip carries the events of a fall, and only it needs the dust.
            var isFall = movement.Name == "VitalDeath";
            if (isFall)
                clip.Events.AddRange(Animations.Fall(movement.Length));
            output.Text("Animation/" + clip.Name, "clip", clip.Write(), isFall ? [Animations.Dust] : []);
        }
        output.Text("Animation/" + boss.Name, "animator", ControllerOf(boss).Write(),
            [.. clips.Select(movement => "Animation/" + ClipOf(boss, movement))]);
    }

    private static void Add(AnimationClip clip, Boss boss, string joint, (float Time, Placed Placed)[] samples)
    {
        var number = NumberOf(boss, joint);
        var path = PathOf(boss, number);
        var rest = RestOf(boss, number);
        Track("angles", static placed => placed.Turn);
        // A clip sets the place within the parent, while a pose tells only how far to move from
        // rest, so rest is added. Turns need no such thing, as joints have no turn of their own.
        Track("position", placed => rest + placed.Move);
        // A size of 0 or less becomes 0.001, so the scale never reaches zero.
        Track("scale", static placed => new(MathF.Max(placed.Size, 0.001f)));

        void Track(string property, Func<Placed, Vector3> value)
        {
            Curve Along(Func<Vector3, float> part)
            {
                (float Time, float Value)[] points =
                    [.. samples.Select(sample => (sample.Time, MathF.Round(part(value(sample.Placed)), 3)))];
                // Compared after rounding to three places, so a tremble too small to be written
                // still counts as still and becomes one constant.
                var isStill = Array.TrueForAll(points, point => point.Value == points[0].Value);
                return isStill ? Curve.Constant(points[0].Value) : Curve.Linear(points);
            }
            clip.Add(path, property, Along(static place => place.X), Along(static place => place.Y), Along(static place => place.Z));
        }
    }

    private static IEnumerable<string> JointsOf(BossMovement movement) =>
        Samples(movement).SelectMany(static sample => sample.Pose.Joints).Distinct();

    /// <summary>
    /// Throws when a pose names a joint that he doesn't have, so a misspelt name stops the build.
    /// </summary>
    private static int NumberOf(Boss boss, string joint) => boss.Joints.Index().First(known => known.Item.Name == joint).Index;

    /// <summary>
    /// Joints are kept as seen from his feet, nodes need the step from their parent. Bellwarden's
    /// ForeR lies at 0.9, 1.36 and its parent ArmR at 0.82, 1.98, which gives 0.08, -0.62. A root
    /// keeps its own place.
    /// </summary>
    private static Vector3 RestOf(Boss boss, int joint) =>
        boss.Joints[joint].Position - (boss.Joints[joint].Parent < 0 ? Vector3.Zero : boss.Joints[boss.Joints[joint].Parent].Position);

    /// <summary>
    /// Goes up to the root and joins the names on the way back, as in "Body/Brace/Head/Clapper".
    /// </summary>
    private static string PathOf(Boss boss, int joint) => boss.Joints[joint].Parent < 0 ? boss.Joints[joint].Name
        : PathOf(boss, boss.Joints[joint].Parent) + "/" + boss.Joints[joint].Name;

    private static string ClipOf(Boss boss, BossMovement movement) => $"{boss.Name}_{movement.Name}";

    private static IEnumerable<(float Time, BossPose Pose)> Samples(BossMovement movement)
    {
        // Rounded up, and at least two steps: 0.25 s gives 3.75, so four steps and five samples,
        // with both ends among them. A pose set between two samples is passed over, so very short
        // holds can get lost.
        var count = Math.Max(2, (int)MathF.Ceiling(movement.Length * Rate));
        for (var i = 0; i <= count; i++)
            yield return (MathF.Round(i * movement.Length / count, 3), movement.At(i / (float)count));
    }

    /// <summary>As a template writes a clip.</summary>
    private static string ClipLine(Boss boss, BossMovement announced)
    {
        // Kept in an array, since every joint goes through the samples three times and they would
        // be worked out anew each time.
        var samples = Samples(announced).ToArray();
        var steps = new List<string>();
        foreach (var joint in JointsOf(announced))
        {
            var rest = RestOf(boss, NumberOf(boss, joint));
            steps.Add(Step("angles", static placed => placed.Turn));
            steps.Add(Step("position", placed => rest + placed.Move));
            steps.Add(Step("scale", static placed => new(MathF.Max(placed.Size, 0.001f))));

            // Names the joint alone, without its path. Where the wheel's Spin rests, its first
            // position key reads "0:0/0.75/-0.72".
            string Step(string property, Func<Placed, Vector3> value) =>
                $"key({joint}.{property},{string.Join(',', samples.Select(sample => Key(sample.Time, value(sample.Pose.Of(joint)))))})";
        }
        return string.Create(CultureInfo.InvariantCulture, $"    {announced.Name} {announced.Length} = {string.Join(" + ", steps)}\n");
    }

    /// <summary>
    /// Colon, slash and comma divide the keys, so the numbers must be written with a point whatever
    /// the machine's culture.
    /// </summary>
    private static string Key(float time, Vector3 value) =>
        string.Create(CultureInfo.InvariantCulture, $"{time:0.###}:{value.X:0.###}/{value.Y:0.###}/{value.Z:0.###}");

    // Controllers.

    /// <summary>All that any of his states shows.</summary>
    private static BossMovement[] Played(Boss boss) =>
        [.. Animations.States.Select(state => MovementOf(boss, state)).DistinctBy(static movement => movement.Name)];

    /// <summary>
    /// Follows nearest from state to state until he has a movement of that name: for Bellwarden,
    /// VictoryStart leads to Callsign and on to Exs1. The table must not run in a circle, or this
    /// would not end.
    /// </summary>
    private static BossMovement MovementOf(Boss boss, string state)
    {
        for (var name = state; name != null; name = nearest.GetValueOrDefault(name))
            if (boss.Movements.FirstOrDefault(movement => movement.Name == name) is BossMovement own)
                return own;
        // The idle pose at its start, held. Every state that ends here shares the name "Still", so
        // Played keeps one clip for them all. Without an "Idle" this throws.
        var idle = boss.Movements.First(static movement => movement.Name == "Idle").At(0);
        return new("Still", 0.3f, false, _ => idle);
    }

    /// <summary>
    /// Asks MovementOf as Played does, so a state points to a clip that WriteClips has written.
    /// </summary>
    private static AnimatorController ControllerOf(Boss boss) =>
        Animations.Make(boss.Name, (state, _) => ClipOf(boss, MovementOf(boss, state)));

    /// <summary>What the game's tables tell of their controllers.</summary>
    public static IEnumerable<Dictionary<string, object?>> Rows() => Boss.All.Value.Select(static boss =>
        Animations.Row(ControllerOf(boss), clip =>
        {
            // Finds the movement again by its clip's name. That works as long as the controller
            // uses no state outside Animations.States, from which Played is made.
            var movement = Array.Find(Played(boss), movement => ClipOf(boss, movement) == clip)!;
            return (clip, movement.Length, movement.IsLoop);
        }));
}
