/*
 * Turns small tables and inline templates into the text assets that battles load, handing each to
 * Output.Text with a path, a kind, the text and the paths of the assets it refers to. Write is the
 * entry: it calls the sibling writers, loops over the tables for covers, bullets, lights and
 * shakes, and leaves hatbox, beam and shader data to private helpers. Nothing is kept between
 * calls. What ties the assets together is names: a node, clip or state named in one text must be
 * spelled the same in the others.
 */
using System.Globalization;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// What battles put on their grounds: covers, bullets, aiming guides, and the looks of figures that are hit, aimed at or gone.
/// </summary>
public static class BattleObjects
{
    /// <summary>
    /// Each name serves three times, as the end of the asset path, as the root node and as the mesh
    /// below "Models/", so a new cover needs a model of exactly that name.
    /// </summary>
    private static readonly string[] covers = ["Cover_Barrier", "Cover_Bottles", "Cover_Crates", "Cover_Planter", "Cover_Sandbags",
        "Cover_Seeds", "Cover_Gear", "Cover_Weight", "Cover_Bell"];

    /// <summary>Bullets by their names below "Projectile/", and how high they fly.</summary>
    private static readonly (string Name, float Height)[] bullets = [("Grenade", 1.6f), ("Rocket", 0.4f), ("Orb", 0.9f)];

    /// <summary>Bullets too fast to see: what is seen is their light, with its length, its width and its colour.</summary>
    private static readonly (string Name, float Length, float Width, string Color)[] lights = [("Tracer", 1.1f, 0.085f, "FFC93C"),
        ("Slug", 2.2f, 0.13f, "5CC8F2")];

    /// <summary>
    /// How strong a shake is from its beginning to its end: a blow, something heavy that comes nearer, an unquiet ground.
    /// </summary>
    private static readonly (string Name, string Curve)[] shakes =
    [
        ("Blow", "[[0, 1], [0.25, 0.5], [1, 0]]"), ("Steps", "[[0, 0], [0.1, 0.5], [0.3, 0], [0.4, 0.75], [0.6, 0], [0.7, 1], [1, 0]]"),
        ("Quake", "[[0, 0], [0.2, 1], [0.7, 0.8], [1, 0]]"),
    ];

    /// <summary>
    /// Names the beam's animator states and the ends of its clip paths. WriteBeam writes the clips
    /// by separate calls with the same words, so a phase added here also needs its own Clip call
    /// there.
    /// </summary>
    private static readonly string[] phases = ["Expansion", "Keeping", "Extinction"];

    /// <summary>
    /// Matches the weapon's name exactly, case included. A name that is not listed, even a
    /// misspelled one, gets 0.39 without any error.
    /// </summary>
    public static float Muzzle(string weapon) => weapon switch
    {
        "pistol" => 0.15f,
        "smg" => 0.25f,
        "shotgun" => 0.37f,
        "sniper" => 0.57f,
        "machinegun" => 0.47f,
        "launcher" => 0.34f,
        "none" or "bat" => 0.1f,
        _ => 0.39f,
    };

    /// <summary>
    /// Adds the whole set to the output.
    /// </summary>
    public static void Write(Output output)
    {
        AimingGuides.Write(output);
        CutIns.Write(output);
        RetreatRope.Write(output);
        // The component finds its two states by node name, so Idle and Debris must match
        // IdleObject and DestroyedObject; Debris starts hidden. The trailing arguments repeat the
        // paths used in the text and have to change along with it.
        foreach (var cover in covers)
            output.Text("Obstacle/New/" + cover, "ui", $"""
                node {cover}
                  + GroundObstacleVisual  IdleObject=Idle DestroyedObject=Debris FxShake=Idle
                  # Seen from its end, a cover hides its length: it stands a little askew.
                  node Idle  angles=0,-24,0
                    + FxShake  Amplitude=0.035,0,0.02
                    + MeshRenderer  Mesh=Models/{cover} Texture=Models/Places_Texture
                    node Shade  at=0,0.025,0 angles=90,0,0
                      + SpriteRenderer  Texture=Effect/Sprite/Disc Size=2.3x1.2 Color=2A2E5C80
                  node Debris  hidden
                    + MeshRenderer  Mesh=Models/Cover_Debris Texture=Models/Places_Texture
                    node Dust  at=0,0.3,0
                      + ParticleEffect  Data=Effect/Common/FX_Common_Crumble_Data

                """, "Models/" + cover, "Models/Cover_Debris", "Models/Places_Texture", "Effect/Common/FX_Common_Crumble_Data",
                "Effect/Sprite/Disc");
        // Students hide behind the car itself.
        output.Text("Obstacle/New/Cover_Rover", "ui", """
            node Cover_Rover
              + GroundObstacleVisual  IdleObject=Idle DestroyedObject=Gone
              node Idle
              node Gone  hidden

            """);
        // The flight curve is a list of time,height pairs that starts and ends at 0 and peaks
        // halfway. A height of 1.6 gives 0,0;0.25,1.2;0.5,1.6;0.75,1.2;1,0. A height of 0 would
        // leave the curve out altogether.
        foreach (var (name, height) in bullets)
            output.Text("Projectile/" + name, "ui", $"""
                node {name}
                  + NormalAttackVisual{(height > 0 ? $"  UpCurveList=0,0;0.25,{Number(height * 0.75f)};0.5,{Number(height)};0.75,{Number(height * 0.75f)};1,0" : "")}
                  + MeshRenderer  Mesh=Models/Shot_{name} Texture=Models/Places_Texture
                  + Trail  Life=0.32 Width=0,0.16;1,0.02 StartColor=FFFFFFD0 EndColor=FFFFFF00

                """, "Models/Shot_" + name, "Models/Places_Texture");
        Vehicles.Write(output);
        // One node serves as both body and head bone, so renaming Body means changing both. Unlike
        // the bullets' curves, this one starts high, at 1.3, and sinks to 0.2.
        output.Text("Character/Lampion", "ui", """
            node Lampion
              + NonTargetDestructibleProjectileVisual  BodyBone=Body HeadBone=Body UpCurveList=0,1.3;0.1,1.1;0.8,0.9;1,0.2
              + CapsuleCollider  Center=0,0,0 Radius=0.4 Height=0.9 IsTrigger
              node Body
                + MeshRenderer  Mesh=Models/Shot_Lampion Texture=Models/Places_Texture
                + Trail  Life=0.5 Width=0,0.22;1,0.02 StartColor=F2B84BD0 EndColor=E8735A00

            """, "Models/Shot_Lampion", "Models/Places_Texture");
        // Each clip length stands twice, once in the list given to Timeline and once under clips,
        // and the two must agree. Timeline's text is indented by two spaces and ends with a line
        // break, so that the four join into children of Supply. In Fall the box drops from 2.6,
        // lands at 0.35 s, bounces to 0.18 and lies still at 0.55 s.
        output.Text("BattleItem/Supply", "ui", $"""
            node Supply
              + BattleItemVisual  playableDirector=Supply spawnTimeline=Fall idleTimeline=Wait interactionTimeline=Open destroyTimeline=Leave
            {string.Concat(new[] { ("Fall", 0.6f), ("Wait", 1.2f), ("Open", 0.3f), ("Leave", 0.5f) }.Select(static scene => Timeline(scene.Item1, scene.Item2)))}
              clips
                Fall 0.6 = key(Box.position,0:0/2.6/0,0.35:0/0/0,0.45:0/0.18/0,0.55:0/0/0) + key(Box.scale,0:0.6,0.2:1)
                Wait 1.2 = key(Box.position,0:0/0/0,0.6:0/0.09/0,1.2:0/0/0)
                Open 0.3 = key(Box.scale,0:1,0.12:1.3,0.3:1)
                Leave 0.5 = key(Box.position,0:0/0.4/0,0.3:0/2/0,0.5:0/2.1/0) + key(Box.angles,0:0/0/0,0.5:0/220/0) + key(Box.scale,0:1,0.3:1.2,0.5:0)
              node Box
                + MeshRenderer  Mesh=Models/Item_Supply Texture=Models/Places_Texture

            """, "Models/Item_Supply", "Models/Places_Texture");
        WriteHatbox(output);
        // The line runs from its tail at -length to just past the origin, growing from no width
        // and no opacity to full at the front. The white core is narrower and shorter: for Tracer
        // 0.038 wide and 0.66 long, against 0.085 and 1.1.
        foreach (var (name, length, width, color) in lights)
            output.Text("Projectile/" + name, "ui", $"""
                node {name}
                  + NormalAttackVisual
                  + LineRenderer  InWorld=false StartWidth=0 EndWidth={Number(width)} StartColor={color}00 EndColor={color} Points=0,0,{Number(-length)};0,0,0.1
                  node Core
                    + LineRenderer  InWorld=false StartWidth=0 EndWidth={Number(width * 0.45f)} StartColor=FFFFFF60 EndColor=FFFFFF Points=0,0,{Number(-length * 0.6f)};0,0,0.13

                """);
        WriteBeam(output);
        // The last two digits of each colour are its opacity, so the available range is tinted
        // more faintly (29) than the effective and helped ones (6B).
        Look(output, "InSkillRangeAvailableShaderPreset", "FFDB5929");
        Look(output, "InSkillRangeEffectiveShaderPreset", "FF735A6B");
        Look(output, "InSkillRangeHelpedShaderPreset", "5FDCA66B");
        // Both colours share their first six digits and differ in opacity alone, so the flash
        // thins out without changing its hue.
        output.Text("DefaultHitShaderAnimation", "data",
            """
            { "kind": "ShaderColorSimpleAnimationData", "name": "DefaultHitShaderAnimation", "duration": 0.12,
              "colorName": "_FillColor", "startColor": "FFF4DC50", "endColor": "FFF4DC00" }
            """);
        // Figures and debris share one dither curve from 0 to 1 and differ in how long it takes.
        Fade(output, "DefaultFadeDeathShaderAnimation", 1.1f);
        Fade(output, "DefaultFadeDebrisShaderAnimation", 0.8f);
        // The curve goes in without quotes as a JSON array of [time, strength] pairs, so the
        // table's strings must be valid JSON themselves. Each ends at 0, which lets the shake come
        // to rest.
        foreach (var (name, curve) in shakes)
            output.Text("Shake/" + name, "data", $$"""{ "kind": "CurveContainer", "name": "{{name}}", "curve": {{curve}} }""");
    }

    /// <summary>Plays the supply's own clip of that name.</summary>
    private static string Timeline(string name, float seconds) => $"""
          timeline {name}  duration={Number(seconds)}
            track box  bind=Supply
              clip AnimationTimelineClip  Duration={Number(seconds)} ClipName={name}

        """;

    /// <summary>Springs from its carrier, and is taken.</summary>
    private static void WriteHatbox(Output output)
    {
        // These paths are used both inside the texts and as their dependencies; sharing the
        // constants keeps the two alike.
        const string model = "Models/Item_Hatbox", colors = "Models/Places_Texture", found = "Animation/Hatbox_Found";
        // Scale pops from 0.3 past full size, rests at 1 until 1.4 s, swells to 1.2 and shrinks to
        // 0 at 1.7 s, which is also where the height and angle curves end.
        var (still, size) = (Curve.Constant(0), Curve.Linear((0, 0.3f), (0.2f, 1.1f), (0.3f, 1), (1.4f, 1), (1.5f, 1.2f), (1.7f, 0)));
        // The height springs to 1.7, falls to 0 at 0.6 s, bounces once to 0.25 and lies still
        // before it rises again. The full turn is over when the box first lands; its last key
        // holds 360 to the end.
        output.Text(found, "clip", new AnimationClip { Name = "Hatbox_Found" }
            .Add("Box", "position", still,
                Curve.Smooth((0, 0.4f), (0.3f, 1.7f), (0.6f, 0), (0.75f, 0.25f), (0.9f, 0), (1.4f, 0), (1.7f, 1.2f)), still)
            .Add("Box", "angles", still, Curve.Linear((0, 0), (0.6f, 360), (1.7f, 360)), still).Add("Box", "scale", size, size, size)
            .Write());
        // The state finds its clip by ClipName, which must equal the Name given to the clip above.
        output.Text("Animation/Hatbox", "animator",
            new AnimatorController { Name = "Hatbox", States = [new() { Name = "Found", ClipName = "Hatbox_Found" }] }.Write(), found);
        // The clip's curves address the node as Box, so that name cannot change here alone.
        output.Text("BattleItem/Hatbox", "ui", $"""
            node Hatbox
              + Animator  Controller=Animation/Hatbox
              node Box
                + MeshRenderer  Mesh={model} Texture={colors}

            """, model, colors, "Animation/Hatbox");
    }

    /// <summary>Bursts out of the muzzle, flickers while it stays, and thins away.</summary>
    private static void WriteBeam(Output output)
    {
        const string head = "Effect/Common/FX_Common_Beam_Loop_Data";
        // Each phase starts at the width where the one before ended, 1.3 and then 1, so that the
        // beam does not jump when the state changes.
        Clip("Expansion", Curve.Linear((0, 0.3f), (0.1f, 1.3f)));
        Clip("Keeping", Curve.Linear((0, 1.3f), (0.06f, 0.9f), (0.12f, 1.2f), (0.18f, 0.9f), (0.27f, 1)));
        Clip("Extinction", Curve.Linear((0, 1), (0.25f, 0)));
        // States and dependencies are both drawn from the phases, in the same order, with the clip
        // names that Clip writes.
        output.Text("Animation/Beam", "animator",
            new AnimatorController
            {
                Name = "Beam",
                States = [.. phases.Select(static phase => new ControllerState { Name = phase, ClipName = "Beam_" + phase })]
            }.Write(),
                [.. phases.Select(static phase => "Animation/Beam_" + phase)]);
        // Ray, Ray/Core and Head are the paths that the clips animate. The lines are given no
        // width here because the clips set it. Their points end at z = 1, a unit length for the
        // transform that is to be scaled.
        output.Text("Projectile/Beam", "ui", $"""
            node Beam
              + BeamVisual  TransformToScale=Ray TransformHead=Head Animator=Beam
              + Animator  Controller=Animation/Beam
              node Ray
                + LineRenderer  InWorld=false StartColor=8FD3FF00 EndColor=8FD3FFB0 Points=0,0,0;0,0,0.08;0,0,1
                node Core
                  + LineRenderer  InWorld=false Points=0,0,0;0,0,0.08;0,0,1
              node Head
                + ParticleEffect  Data={head}

            """, "Animation/Beam", head);

        // One curve drives the whole beam by different factors: at 1.3 the ray's far end is 0.65
        // wide and its core 0.234. Head's active takes the curve unscaled, and reaches 0 just at
        // the end of Extinction.
        void Clip(string phase, Curve width) => output.Text("Animation/Beam_" + phase, "clip", new AnimationClip { Name = "Beam_" + phase }
            .Add("Ray", "LineRenderer.StartWidth", Times(width, 0.2f)).Add("Ray", "LineRenderer.EndWidth", Times(width, 0.5f))
            .Add("Ray/Core", "LineRenderer.StartWidth", Times(width, 0.06f)).Add("Ray/Core", "LineRenderer.EndWidth", Times(width, 0.18f))
            .Add("Head", "active", width).Write());

        // Keeps the times and multiplies the values. Since the result is built with Curve.Linear,
        // a smooth curve passed in would come back with straight pieces.
        static Curve Times(Curve curve, float factor) => Curve.Linear([.. curve.Keys.Select(key => (key.Time, key.Value * factor))]);
    }

    /// <summary>
    /// Writes at most three decimals, and a point whatever the machine's culture. A decimal comma
    /// would break the templates, where commas separate the numbers: 0.675 would read as two
    /// values.
    /// </summary>
    private static string Number(float value) => value.ToString("0.###", CultureInfo.InvariantCulture);

    /// <summary>
    /// Doubled dollar signs leave single braces to the JSON. Name and colour go in unescaped, so
    /// neither may hold a quote or a backslash.
    /// </summary>
    private static void Look(Output output, string name, string color) =>
        output.Text(name, "data",
            $$"""{ "kind": "ShaderPresetData", "name": "{{name}}", "colors": [{ "propertyName": "_FillColor", "value": "{{color}}" }] }""");

    /// <summary>Point by point, so that nothing behind shows through wrongly.</summary>
    private static void Fade(Output output, string name, float seconds) =>
        output.Text(name, "data", string.Create(CultureInfo.InvariantCulture,
        $$"""{ "kind": "ShaderFloatAnimationData", "name": "{{name}}", "duration": {{seconds}}, "floatName": "_Dither", "curve01": [[0, 0], [1, 1]] }"""));
}
