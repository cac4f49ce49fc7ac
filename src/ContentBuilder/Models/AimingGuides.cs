using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// What lies on the ground while a skill is aimed: how far it reaches, where it strikes, and the plane that a finger touches.
/// </summary>
public static class AimingGuides
{
    private const string Folder = "SkillRange/";

    /// <summary>Half the plane's width and its thickness, in metres. Its upper side is the ground.</summary>
    private const int PlaneWidth = 400, PlaneDepth = 1;

    /// <summary>In centimetres: circles come in such steps.</summary>
    private const int Step = 50, Smallest = 100, Largest = 800;

    /// <summary>The guide of a ray, which begins at its sender.</summary>
    public const string Line = "Line";

    /// <summary>The guide of a skill that helps one.</summary>
    public const string Friend = "HelpTargetSkillRange";

    /// <summary>Red for enemies, green for friends.</summary>
    private static readonly (string Name, string Color)[] circles = [("Circle", "FF6F5E"), ("Help", "5FDCA6")];

    /// <summary>The guide of a skill that strikes a circle, or helps all in it.</summary>
    public static string Circle(int radius, bool helps) =>
        $"{circles[helps ? 1 : 0].Name}_{Math.Clamp((radius + Step / 2) / Step * Step, Smallest, Largest)}";

    public static void Write(Output output)
    {
        output.Text("Ground/SkillPlane", "ui", $"""
            node SkillPlane  layer=ExSkillArea
              + BoxCollider  Size={PlaneWidth},{PlaneDepth},{PlaneWidth} IsTrigger

            """);
        output.Add(Folder + "Area", "png", Shapes.Picture(256, 256, Area));
        output.Add(Folder + "Mark", "png", Shapes.Picture(256, 256, Mark));
        output.Text(Folder + "SkillRange_Indicator", "ui", $"""
            node SkillRange_Indicator
              node Line  at=0,0.05,0
                + LineRenderer  InWorld=false IsClosed StartWidth=0.09 EndWidth=0.09 StartColor=FFFFFFD0 EndColor=FFFFFFD0 Points={Ring(0.5f)}

            """);
        foreach (var (name, color) in new[] { ("DefaultTargetSkillRange", circles[0].Color), (Friend, circles[1].Color) })
            output.Text(Folder + name, "ui", $"""
                node {name}
                  node Mark  at=0,0.06,0 angles=90,0,0
                    + SpriteRenderer  Texture={Folder}Mark Size=1.7x1.7 Color={color}

                """, Folder + "Mark");
        output.Text(Folder + Line, "ui", $"""
            node {Line}
              node Way  at=0,0.06,6 angles=90,0,0
                + SpriteRenderer  Size=0.8x12 Color=FF6F5E70

            """);
        foreach (var (name, color) in circles)
            for (var radius = Smallest; radius <= Largest; radius += Step)
                output.Text($"{Folder}{name}_{radius}", "ui", $"""
                    node {name}_{radius}
                      node Area  at=0,0.06,0 angles=90,0,0
                        + SpriteRenderer  Texture={Folder}Area Size={Number(radius / 50f)}x{Number(radius / 50f)} Color={color}
                      node Edge  at=0,0.07,0
                        + LineRenderer  InWorld=false IsClosed StartWidth=0.08 EndWidth=0.08 StartColor={color} EndColor={color} Points={Ring(radius / 100f)}

                    """, Folder + "Area");
        output.Text("UI/CanUseSkillAreaVisual Variant", "ui", """
            node CanUseSkillAreaVisual
              + CircleLineRenderer  frontLine=Front rearLine=Rear height=0.14
              node Front
                + LineRenderer  StartColor=FFD34D EndColor=FFD34D
              node Rear  angles=0,180,0
                + LineRenderer  StartColor=FFD34DB0 EndColor=FFD34DB0

            """);
    }

    private static string Ring(float radius) =>
        string.Join(';', Enumerable.Range(0, 72).Select(i => MathF.SinCos(i * MathF.Tau / 72))
            .Select(at => $"{Number(at.Sin * radius)},0,{Number(at.Cos * radius)}"));

    private static string Number(float value) => value.ToString("0.####", CultureInfo.InvariantCulture);

    /// <summary>Stronger towards the edge, so that figures inside stay clear.</summary>
    private static void Area(SKCanvas canvas)
    {
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateRadialGradient(new(128, 128), 127,
                [SKColors.White.Alpha(0.16), SKColors.White.Alpha(0.22), SKColors.White.Alpha(0.5)], [0, 0.7f, 1],
                SKShaderTileMode.Clamp)
        };
        canvas.DrawCircle(128, 128, 127, paint);
    }

    /// <summary>A ring with four wedges that point inwards.</summary>
    private static void Mark(SKCanvas canvas)
    {
        canvas.Fill("O 128 128 84 84", SKColors.White.Alpha(0.2));
        canvas.Stroke("O 128 128 84 84", SKColors.White, 14);
        foreach (var turn in (ReadOnlySpan<float>)[0, 90, 180, 270])
        {
            canvas.Save();
            canvas.RotateDegrees(turn, 128, 128);
            canvas.Fill("M102 6 L154 6 L128 52Z", SKColors.White);
            canvas.Restore();
        }
    }
}
