using System.Globalization;

namespace Zorv.ContentBuilder;

/// <summary>What battles put on their grounds: covers, bullets, aiming guides, and how somebody looks who is hit, aimed at or gone.</summary>
public static class BattleObjects
{
    private static readonly string[] covers = ["Cover_Barrier", "Cover_Crates", "Cover_Planter", "Cover_Sandbags"];

    /// <summary>Bullets by their names below "Projectile/", and how high they fly.</summary>
    private static readonly (string Name, float Height)[] bullets = [("Grenade", 1.6f), ("Rocket", 0.4f), ("Orb", 0.9f)];

    /// <summary>Bullets too fast to see: what is seen is their light, with its length, its width and its colour.</summary>
    private static readonly (string Name, float Length, float Width, string Color)[] lights = [("Tracer", 1.1f, 0.085f, "FFC93C"), ("Slug", 2.2f, 0.13f, "5CC8F2")];

    /// <summary>How strong a shake is from its beginning to its end: a blow, something heavy that comes nearer, an unquiet ground.</summary>
    private static readonly (string Name, string Curve)[] shakes =
    [
        ("Blow", "[[0, 1], [0.25, 0.5], [1, 0]]"), ("Steps", "[[0, 0], [0.1, 0.5], [0.3, 0], [0.4, 0.75], [0.6, 0], [0.7, 1], [1, 0]]"), ("Quake", "[[0, 0], [0.2, 1], [0.7, 0.8], [1, 0]]"),
    ];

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

    public static void Write(Output output)
    {
        AimingGuides.Write(output);
        CutIns.Write(output);
        RetreatRope.Write(output);
        foreach (var cover in covers)
            output.Text("Obstacle/New/" + cover, "ui", $"""
                node {cover}
                  + GroundObstacleVisual  IdleObject=Idle DestroyedObject=Debris FxShake=Idle
                  node Idle
                    + FxShake  Amplitude=0.035,0,0.02
                    + MeshRenderer  Mesh=Models/{cover} Texture=Models/Places_Texture
                  node Debris  hidden
                    + MeshRenderer  Mesh=Models/Cover_Debris Texture=Models/Places_Texture
                    node Dust  at=0,0.3,0
                      + ParticleEffect  Data=Effect/Common/FX_Common_Crumble_Data

                """, "Models/" + cover, "Models/Cover_Debris", "Models/Places_Texture", "Effect/Common/FX_Common_Crumble_Data");
        foreach (var (name, height) in bullets)
            output.Text("Projectile/" + name, "ui", $"""
                node {name}
                  + NormalAttackVisual{(height > 0 ? $"  UpCurveList=0,0;0.25,{Number(height * 0.75f)};0.5,{Number(height)};0.75,{Number(height * 0.75f)};1,0" : "")}
                  + MeshRenderer  Mesh=Models/Shot_{name} Texture=Models/Places_Texture
                  + Trail  Life=0.32 Width=0,0.16;1,0.02 StartColor=FFFFFFD0 EndColor=FFFFFF00

                """, "Models/Shot_" + name, "Models/Places_Texture");
        Vehicles.Write(output);
        output.Text("Character/Lampion", "ui", """
            node Lampion
              + NonTargetDestructibleProjectileVisual  BodyBone=Body HeadBone=Body UpCurveList=0,1.3;0.1,1.1;0.8,0.9;1,0.2
              + CapsuleCollider  Center=0,0,0 Radius=0.4 Height=0.9 IsTrigger
              node Body
                + MeshRenderer  Mesh=Models/Shot_Lampion Texture=Models/Places_Texture
                + Trail  Life=0.5 Width=0,0.22;1,0.02 StartColor=F2B84BD0 EndColor=E8735A00

            """, "Models/Shot_Lampion", "Models/Places_Texture");
        output.Text("BattleItem/Supply", "ui", """
            node Supply
              + BattleItemVisual
              + MeshRenderer  Mesh=Models/Item_Supply Texture=Models/Places_Texture

            """, "Models/Item_Supply", "Models/Places_Texture");
        foreach (var (name, length, width, color) in lights)
            output.Text("Projectile/" + name, "ui", $"""
                node {name}
                  + NormalAttackVisual
                  + LineRenderer  InWorld=false StartWidth=0 EndWidth={Number(width)} StartColor={color}00 EndColor={color} Points=0,0,{Number(-length)};0,0,0.1
                  node Core
                    + LineRenderer  InWorld=false StartWidth=0 EndWidth={Number(width * 0.45f)} StartColor=FFFFFF60 EndColor=FFFFFF Points=0,0,{Number(-length * 0.6f)};0,0,0.13

                """);
        output.Text("Projectile/Beam", "ui", """
            node Beam
              + BeamVisual  TransformToScale=Ray TransformHead=Head
              node Ray
                + LineRenderer  InWorld=false StartWidth=0.42 EndWidth=0.42 StartColor=8FD3FF90 EndColor=8FD3FF90 Points=0,0,0;0,0,1
                node Core
                  + LineRenderer  InWorld=false StartWidth=0.16 EndWidth=0.16 Points=0,0,0;0,0,1
              node Head

            """);
        Look(output, "InSkillRangeAvailableShaderPreset", "FFDB5929");
        Look(output, "InSkillRangeEffectiveShaderPreset", "FF735A6B");
        output.Text("DefaultHitShaderAnimation", "data", """{ "kind": "ShaderColorSimpleAnimationData", "name": "DefaultHitShaderAnimation", "duration": 0.12, "colorName": "_FillColor", "startColor": "FFF4DC50", "endColor": "FFF4DC00" }""");
        Fade(output, "DefaultFadeDeathShaderAnimation", 1.1f);
        Fade(output, "DefaultFadeDebrisShaderAnimation", 0.8f);
        foreach (var (name, curve) in shakes)
            output.Text("Shake/" + name, "data", $$"""{ "kind": "CurveContainer", "name": "{{name}}", "curve": {{curve}} }""");
    }

    private static string Number(float value) => value.ToString("0.###", CultureInfo.InvariantCulture);

    private static void Look(Output output, string name, string color) =>
        output.Text(name, "data", $$"""{ "kind": "ShaderPresetData", "name": "{{name}}", "colors": [{ "propertyName": "_FillColor", "value": "{{color}}" }] }""");

    /// <summary>Point by point, so that nothing behind shows through wrongly.</summary>
    private static void Fade(Output output, string name, float seconds) => output.Text(name, "data", string.Create(CultureInfo.InvariantCulture,
        $$"""{ "kind": "ShaderFloatAnimationData", "name": "{{name}}", "duration": {{seconds}}, "floatName": "_Dither", "curve01": [[0, 0], [1, 1]] }"""));
}
