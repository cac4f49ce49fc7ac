/*
 * Writes the camera scene that leads into a student's skill: the lines for her template, the
 * addresses they need, and the pictures and transitions around them. Lines takes the camera's path
 * from Of and the rest from Standing or, where ExScenes knows a scene for her, from Acting, and
 * joins them into a timeline, a clip and nodes. Names hold these together: a track's bind and a
 * key's target must match a node. Needs lists the pictures that Lines refers to, and Write draws
 * the streaks and eyes among them. ExSceneFiles relies on Length, Angles and Hex too.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The scene before a student's EX skill: her drawn eyes, then she alone, as she stands when she waits, before her own colour and what her
/// shots leave. There are three movements of the camera; which one it is follows from the weapon. Some have a scene of their own instead.
/// </summary>
public static class CutIns
{
    private const string Streaks = "Effect/Sprite/CutIn", Transition = "Effect/Common/FX_Common_SkillCutin_TransitionA";
    /// <summary>
    /// In seconds. The camera paths here, the body's clips and the steps end with it, and an
    /// ExScene's movement lasts as long. Look, Stand and the middle keys are fixed seconds and do
    /// not follow a change.
    /// </summary>
    internal const float Length = 1.9f;

    /// <summary>
    /// Two keys 0.01 apart make a cut: the camera jumps between 0.75 and 0.76, just after the drawn
    /// eyes have gone at 0.74.
    /// </summary>
    private static readonly View[] rising =
    [
        new(0, new(0.85f, 0.25f, 1.65f), new(0, 0.6f, 0), -7), new(0.75f, new(0.75f, 0.35f, 1.8f), new(0, 0.8f, 0), -4),
        new(0.76f, new(-0.6f, 0.95f, 1.75f), new(0.02f, 0.9f, 0), 5), new(Length, new(-0.45f, 0.95f, 2.05f), new(0, 0.88f, 0), 3),
    ];

    /// <summary>It begins so far away that a bow does not reach through her drawn eyes.</summary>
    private static readonly View[] facing =
    [
        new(0, new(-0.3f, 1.0f, 1.25f), new(0, 1.0f, 0), 4), new(0.7f, new(-0.2f, 1.0f, 1.35f), new(0, 1.0f, 0), 2),
        new(0.71f, new(0.8f, 0.56f, 2.1f), new(-0.03f, 0.86f, 0), -6), new(Length, new(0.55f, 0.68f, 1.9f), new(0, 0.92f, 0), -3),
    ];

    /// <summary>
    /// There is no cut here; the camera swings from her side, at x 1.9, until it is almost in front
    /// of her, at x 0.15.
    /// </summary>
    private static readonly View[] turning =
    [
        new(0, new(1.9f, 0.75f, 0.6f), new(0, 0.8f, 0), -5), new(0.9f, new(1.2f, 0.85f, 1.75f), new(0, 0.86f, 0), -2),
        new(Length, new(0.15f, 0.95f, 2.05f), new(0, 0.88f, 0)),
    ];

    /// <summary>How long her drawn eyes cross the picture, before the camera shows her whole.</summary>
    private const float Look = 0.74f;

    /// <summary>From then on she acts.</summary>
    private const float Stand = 1.15f;

    /// <summary>
    /// Four to one, like the sprite of 0.68 x 0.17 that shows it. The outline and the shifts in
    /// DrawEyes are written for this size and must change with it.
    /// </summary>
    private static readonly SKSizeI band = new(1280, 320);

    private static string Eyes(Character who) => $"Effect/Sprite/CutIn_{who.Id}";

    /// <summary>What flies where she hits.</summary>
    private static string Sign(Character who) => "Effect/Sprite/" + who.Word("hit", "Star");

    /// <summary>
    /// The sign is needed only by the standing scene; a scene of her own brings its own list
    /// instead.
    /// </summary>
    public static string[] Needs(Character who) =>
        [Streaks, Eyes(who), .. ExScenes.Of(who) is ExScene scene ? ExSceneFiles.Needs(who, scene) : [Sign(who)]];

    private static View[] Of(Character who)
    {
        // Her own scene's views are used as written: neither weapon nor fringe changes them.
        if (ExScenes.Of(who) is ExScene scene)
            return scene.Views;
        var views = who.Word("weapon", "none") switch
        {
            "rifle" or "launcher" or "machinegun" => rising,
            "sniper" or "pistol" => facing,
            _ => turning,
        };
        // From the side on which her hair leaves an eye free.
        return who.Word("fringe", "choppy") == "oneeye" ? [.. views.Select(Mirrored)] : views;
    }

    /// <summary>
    /// Reflects the view at the plane x = 0. The roll must change its sign too, or the picture
    /// would tilt the wrong way: eye (-0.3, 1, 1.25) with roll 4 becomes (0.3, 1, 1.25) with roll
    /// -4.
    /// </summary>
    private static View Mirrored(View view) =>
        new(view.Time, view.Eye with { X = -view.Eye.X }, view.Target with { X = -view.Target.X }, -view.Roll);

    /// <summary>What her template has more than her body.</summary>
    public static string Lines(Character who)
    {
        var (views, ground) = (Of(who), who.Ground);
        // The place hangs under CutInScene, so the camera moves past it; the backdrop hangs under
        // CutInEye and goes along with the camera. Acting fills only the first, Standing only the
        // second.
        var (moves, steps, place, backdrop) = ExScenes.Of(who) is ExScene scene ? Acting(who, scene) : Standing(who);
        var eye = $"key(CutInEye.position,{Keys(views, static view => view.Eye)}) + key(CutInEye.angles,{Keys(views, Angles)})";
        // The eyes come in from the right within 0.1 seconds, drift slowly until 0.62 and are out
        // at the left by 0.74. Their depth of 0.42 keeps them before the curtain at 0.44.
        var eyes = $"0:0.7/-0.01/0.42,0.1:0.02/-0.01/0.42,{Number(Look - 0.12f)}:-0.02/0.01/0.42,{Number(Look)}:-0.7/0.01/0.42";
        // The curtain hides her body while one looks at her eyes, and leaves with them.
        var curtain = $"0:0/0/0.44,{Number(Look - 0.14f)}:0/0/0.44,{Number(Look)}:-0.8/0/0.44";
        // The curtain starts to leave at 0.6, slightly before the eyes, and both are gone at 0.74,
        // when their activation clips end.
        var drawn = $"key(CutInEyes.position,{eyes}) + key(CutInCurtain.position,{curtain})";
        return $"""
              timeline CutIn  duration={Number(Length)}
                track eye  bind=CutInScene
                  clip AnimationTimelineClip  Duration={Number(Length)} ClipName=CutIn
                track back  bind=CutInBack
                  clip ActivationTimelineClip  Duration={Number(Length)}
                track curtain  bind=CutInCurtain
                  clip ActivationTimelineClip  Duration={Number(Look)}
                track eyes  bind=CutInEyes
                  clip ActivationTimelineClip  Duration={Number(Look)}
                track body:TimelineAnimatorTrack  bind={who.Id}_Original
            {moves}
              node CutInScene
                clips
                  CutIn {Number(Length)} = {eye} + {drawn}{steps}
                node CutInLight  angles=32,250,0
                  + CharacterLight  Enabled=false isAttachedToMainLight
                  + Light  Enabled=false Color=FFFBF0
            {place}
                node CutInEye
                  + Camera  Enabled=false FieldOfView=34 Near=0.05 Far=20 Clear=Color Background={Hex(ground.Shade())}
                  node CutInCurtain  hidden at=0,0,0.44 angles=0,0,5
                    + SpriteRenderer  Size=0.8x0.5 Color={Hex(ground)}
                    node CutInLines  at=0,0,-0.005
                      + SpriteRenderer  Texture={Streaks} Size=0.9x0.4 Color={Hex(ground.Lit(0.45))}
                  node CutInEyes  hidden at=0.7,0,0.42 angles=0,0,5
                    + SpriteRenderer  Texture={Eyes(who)} Size=0.68x0.17
            {backdrop}

            """;
    }

    /// <summary>What is hers alone: how she moves, what moves with her, and nodes in the place and before the camera.</summary>
    private readonly record struct Parts(string Moves, string Steps, string Place, string Backdrop);

    /// <summary>
    /// The two body clips must fill the scene without a gap: 1.15 seconds of waiting, then 0.75 of
    /// Exs1, eased in over 0.12, make 1.9.
    /// </summary>
    private static Parts Standing(Character who)
    {
        var ground = who.Ground;
        var moves = $"""
                  clip TimelineAnimatorPlayable  Duration={Number(Stand)} State={Stances.Replaced} BackToGamePlayAnimation
                  clip TimelineAnimatorPlayable  Start={Number(Stand)} Duration={Number(Length - Stand)} EaseIn=0.12 State=Exs1
            """;
        // Each step begins with " + " because Lines appends it to keys already written. The
        // streaks' keys repeat z -0.02, as they replace the whole position: it keeps the streaks
        // before the sign at -0.01 and the ground at 0.
        var steps = $" + key(CutInStreaks.position,0:3/0/-0.02,{Number(Length)}:-3/0/-0.02)"
            + $" + key(CutInSign.angles,0:0/0/-12,{Number(Length)}:0/0/10)";
        // Hex gives six digits, so the 90 written after the sign's colour is its alpha, and the
        // ground shows through.
        return new(moves, steps, "", $"""
                  node CutInBack  hidden at=0,0,6 angles=0,0,8
                    node CutInGround
                      + SpriteRenderer  Size=20x9 Color={Hex(ground)}
                    node CutInSign  at=1.1,0.2,-0.01
                      + SpriteRenderer  Texture={Sign(who)} Size=4.6x4.6 Color={Hex(ground.Lit(0.35))}90
                    node CutInStreaks
                      + SpriteRenderer  Texture={Streaks} Size=26x7 Color={Hex(ground.Lit(0.45))}
            """);
    }

    /// <summary>
    /// One movement lasts the whole scene, so there is no second clip. The nodes are indented by
    /// six spaces to become children of CutInBack at four.
    /// </summary>
    private static Parts Acting(Character who, ExScene scene) => new(
        $"      clip TimelineAnimatorPlayable  Duration={Number(Length)} State={ExScenes.State} BackToGamePlayAnimation",
        ExSceneFiles.Steps(who, scene), $"    node CutInBack  hidden\n{ExSceneFiles.Nodes(who, scene, "      ")}", "");

    /// <summary>
    /// Gives "second:x/y/z" for each view, joined by commas; the first eye of turning becomes
    /// "0:1.9/0.75/0.6".
    /// </summary>
    private static string Keys(View[] views, Func<View, Vector3> of) =>
        string.Join(',', views.Select(view => (view.Time, Value: of(view)))
            .Select(key => $"{Number(key.Time)}:{Number(key.Value.X)}/{Number(key.Value.Y)}/{Number(key.Value.Z)}"));

    /// <summary>
    /// Pitch, yaw and roll in degrees; looking down gives a positive pitch. Eye and target must
    /// differ, or there is no direction to normalize.
    /// </summary>
    internal static Vector3 Angles(View view)
    {
        var way = Vector3.Normalize(view.Target - view.Eye);
        // The cameras look back along z, where Atan2 jumps between 180 and -180. Bringing the yaw
        // into 0 to 360 keeps neighbouring keys close: in facing it goes from about 171.6 to 201.6
        // at the cut, not to -158.4, which would be the long way round.
        return new(-float.RadiansToDegrees(MathF.Asin(way.Y)), (float.RadiansToDegrees(MathF.Atan2(way.X, way.Z)) + 360) % 360, view.Roll);
    }

    /// <summary>
    /// Commas part the keys, so the decimal sign must be a point in each culture. Three decimals
    /// are kept at most.
    /// </summary>
    private static string Number(float value) => value.ToString("0.###", CultureInfo.InvariantCulture);

    /// <summary>
    /// Leaves alpha out; who needs it writes two more digits after these.
    /// </summary>
    internal static string Hex(SKColor color) => $"{color.Red:X2}{color.Green:X2}{color.Blue:X2}";

    // What leads into it and out of it.

    public static void Write(Output output)
    {
        output.Add(Streaks, "png", Shapes.Picture(1024, 256, static canvas =>
        {
            // The fixed seed gives the same streaks at each build. The order of the calls below
            // counts as well: one more or one less changes all that follow.
            var random = new Random(5);
            for (var i = 0; i < 60; i++)
            {
                // The product of two random numbers is mostly small, so thin streaks prevail; half
                // stays between 1 and 14. Some begin left of the picture or run out at its right,
                // and are cut there.
                float y = random.Next(0, 256), x = random.Next(-200, 900), length = random.Next(180, 620),
                    half = 1 + random.NextSingle() * random.NextSingle() * 13;
                canvas.Fill(FormattableString.Invariant(
                    $"M{x} {y} L{x + length * 0.3f} {y - half} L{x + length} {y} L{x + length * 0.3f} {y + half}Z"),
                    SKColors.White.Alpha(0.25 + random.NextDouble() * 0.6));
            }
        }));
        // Students with a scene of their own are included, since Lines shows the drawn eyes in
        // both cases.
        foreach (var who in Character.All.Value.Where(static who => !who.IsEnemy))
            output.Add(Eyes(who), "png", Shapes.Picture(band.Width, band.Height, canvas => DrawEyes(canvas, who)));
        Write(output, Transition, Palette.Sun);
        Write(output, Transition + "_Support", Palette.Teal);
    }

    /// <summary>From her portrait: a slanted band with her eyes, which have made up their mind.</summary>
    private static void DrawEyes(SKCanvas canvas, Character who)
    {
        const string outline = "M90 8 L1272 8 L1190 312 L8 312Z";
        canvas.Fill(outline, who.Ground.Shade());
        // The clip and the shifts below hold only until Restore, so the white edge is drawn last
        // at its true size, over the streaks and the portrait.
        canvas.Save();
        using (var inside = Shapes.Path(outline))
            canvas.ClipPath(inside, SKClipOperation.Intersect, true);
        for (var i = 0; i < 16; i++)
        {
            // Remainders scatter the streaks without a random source: half runs through 3, 6, 9
            // and 12, and the second streak starts at x -163, y 61.
            var half = 3 + i % 4 * 3;
            var streak = FormattableString.Invariant($"M{i * 97 % 1280 - 260} {i * 61 % 320} l520 {-half} l420 {half} l-420 {half}Z");
            canvas.Fill(streak, SKColors.White.Alpha(0.16 + i % 3 * 0.12));
        }
        // The calls work on a point in reverse order: the portrait's (256, 302) goes to the
        // origin, is enlarged 1.85 times and lands at (640, 150), near the band's middle. Of the
        // portrait, a height of about 173 is seen.
        canvas.Translate(640, 150);
        canvas.Scale(1.85f);
        canvas.Translate(-256, -302);
        // The with expression makes a copy, so the shared mood keeps its brows for other
        // portraits.
        Portraits.Draw(canvas, who, Mood.All[0] with { BrowTurn = 11, BrowLift = -3 });
        canvas.Restore();
        canvas.Stroke(outline, SKColors.White, 9);
    }

    /// <summary>The last picture is drawn off the screen, a band of colour after it.</summary>
    private static void Write(Output output, string address, SKColor color) => output.Text(address, "ui", $"""
        node Transition
          + ExSkillTransitionPlayer  screen=Seen
          + FxKeepScreenSpaceSize
          timeline Leave  duration=0.34
            track picture  bind=Transition
              clip AnimationTimelineClip  Duration=0.34 ClipName=Leave
          clips
            Leave 0.34 = key(Moving.position,0:0/0/0,0.08:0/0/0,0.34:-1.5/0/0)
          node Moving
            node Seen
              + SpriteRenderer  Size=1x1
            node Band  at=0.62,0,0 angles=0,0,-8
              + SpriteRenderer  Size=0.2x1.5 Color={Hex(color)}
            node Line  at=0.76,0,0 angles=0,0,-8
              + SpriteRenderer  Size=0.03x1.5 Color={Hex(color.Lit(0.5))}

        """);
}
