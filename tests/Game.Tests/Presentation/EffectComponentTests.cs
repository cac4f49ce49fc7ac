/*
 * Runs small visual components frame by frame: followers, shakes, scrolling and looping material
 * values, clip events, mouths and eyelids, and also tests the frame rate estimate. Tests that need
 * time move it through the world, often with a fixed frame length so that the expected numbers can
 * be worked out. Many switch the object off at the end, because what a component changed has to be
 * undone at that moment. A new world is made for each test and disposed of after it.
 */
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class EffectComponentTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_follower_trails_behind_but_never_farther_than_it_may()
    {
        var target = new SceneObject("head").Transform;
        var halo = new SceneObject("halo").AddComponent<FxFollower>();
        halo.FollowTarget = target;
        halo.SetToTargetImmediately();
        world.Frames(1);
        target.Position = new Vector3(0.5f, 0, 0);
        world.Frames(1);
        // One frame closes a tenth of the gap: 0.5 * 0.1 = 0.05.
        Assert.Equal(0.05f, halo.Transform.Position.X, 1e-4f);
        target.Position = new Vector3(10, 0, 0);
        world.Frames(1);
        // A tenth of the way would leave the halo near 1, but it may trail by one unit at most, so
        // it is pulled to 9.
        Assert.Equal(9, halo.Transform.Position.X, 1e-4f);
        world.Frames(120);
        Assert.Equal(10, halo.Transform.Position.X, 1e-3f);
    }

    [Fact]
    public void A_shaken_thing_swings_less_and_less_and_comes_back_to_its_place()
    {
        var crate = new SceneObject("crate").Transform;
        crate.LocalPosition = new Vector3(2, 0, 0);
        var shake = crate.SceneObject.AddComponent<FxShake>();
        // Frames of 0.01 seconds make two for each swing of 20 ms, so the largest distance over
        // several frames is taken and not a single sample.
        shake.Settings.PeriodMs = 20;
        shake.Play();
        var (early, late) = (0f, 0f);
        for (var i = 0; i < 14; i++)
        {
            world.Frames(1, 0.01f);
            // The first five frames count as early and those from the eleventh on as late; the
            // ones between are left out to keep the two apart.
            var far = MathF.Abs(crate.LocalPosition.Y);
            (early, late) = i < 5 ? (Math.Max(early, far), late) : i >= 10 ? (early, Math.Max(late, far)) : (early, late);
        }
        Assert.InRange(early, 0.15f, 0.2001f);
        Assert.InRange(late, 0.001f, 0.12f);
        world.Frames(3, 0.01f);
        Assert.Equal(new Vector3(2, 0, 0), crate.LocalPosition);
        shake.Play();
        // Switched off in the middle of a shake, the crate must be put back at once, with no frame
        // run in between.
        shake.SceneObject.SetActive(false);
        Assert.Equal(new Vector3(2, 0, 0), crate.LocalPosition);
    }

    /// <summary>
    /// Wrapping adds or takes away the distance between the limits: 1.1 - 1 = 0.1 and -0.25 + 1 =
    /// 0.75. With equal limits that distance is zero, so the value is left as it is.
    /// </summary>
    [Theory]
    [InlineData(0.9f, 0.5f, 0, 1, 0.9f, "inside the limits nothing wraps")]
    [InlineData(1.1f, 0.5f, 0, 1, 0.1f, "past the upper one it comes in below")]
    [InlineData(-0.25f, -1, 0, 1, 0.75f, "and the other way round")]
    [InlineData(3, 1, 1, 1, 3, "equal limits leave it free")]
    public void Scrolling_wraps(float value, float direction, float min, float max, float expected, string why) =>
        Assert.True(MathF.Abs(FxMaterialScrollTextureOffset.CycleValueWithinLimit(value, direction, min, max) - expected) < 1e-5f, why);

    [Fact]
    public void Values_loop_and_return_when_they_are_switched_off()
    {
        var material = new Material("water");
        material.Set("_Gray", 0.2f);
        var loop = new SceneObject("loop");
        // Off while it is being set up, so that the component starts with its materials and curves
        // in place.
        loop.SetActive(false);
        var values = loop.AddComponent<LoopAnimateMaterialProperties>();
        values.Materials = [material];
        values.TimeCurves = [new() { Name = "_Drift", Curve01 = Curve.Linear((0, 0), (1, 1)), Duration = 2, PingPong = true }];
        values.PeriodicRandoms = [new() { Name = "_Gray", RefreshInterval = 0.75f, MinValue = 0.6f, MaxValue = 0.8f }];
        loop.SetActive(true);
        world.Frames(2, 0.25f);
        // After 0.5 of 2 seconds the curve stands at 0.25. The random value waits for its first
        // 0.75 seconds, so the material still has its own 0.2.
        Assert.Equal((0.25f, 0.2f), (material.GetFloat("_Drift"), material.GetFloat("_Gray")));
        world.Frames(1, 0.25f);
        Assert.InRange(material.GetFloat("_Gray"), 0.6f, 0.8f);
        world.Frames(9, 0.25f);
        // Now 3 seconds have passed, one and a half times the duration, so the value is on its way
        // back at 0.5.
        Assert.Equal(0.5f, material.GetFloat("_Drift"), 1e-4f);
        loop.SetActive(false);
        // Both return to what they were before the start; _Drift had not been set and reads as 0.
        Assert.Equal((0, 0.2f), (material.GetFloat("_Drift"), material.GetFloat("_Gray")));
    }

    [Fact]
    public void Copies_of_materials_go_with_their_object_and_shared_ones_stay()
    {
        var (worn, other) = (new Material { Name = "Coat" }, new Material { Name = "Gold" });
        var effect = new SceneObject("effect");
        var (first, second) = (effect.AddComponent<MeshRenderer>(), new SceneObject("part", effect.Transform).AddComponent<MeshRenderer>());
        first.Material = second.Material = worn;
        effect.AddComponent<MaterialInstanceMonitor>();
        // Asking for OwnMaterial gives the first renderer a copy, while the second goes on with
        // shared materials.
        var copy = first.OwnMaterial;
        second.Material = other;
        EngineObject.Destroy(effect);
        world.Frames(2);
        // The variable still holds a reference, but a destroyed engine object compares equal to
        // null. The copy must be gone, the two shared materials not.
        Assert.Equal((true, false, false), (copy == null, worn == null, other == null));
    }

    [Fact]
    public void A_delayed_event_of_a_clip_is_not_lost_and_changes_one_model_only()
    {
        var model = new SceneObject("model");
        var (own, neighbour) = (model.AddComponent<MeshRenderer>(), new SceneObject("neighbour").AddComponent<MeshRenderer>());
        var events = model.AddComponent<AnimationEventReceiver>();
        events.AniEvt_EnableDitherLines();
        events.AniEvt_DisableShadows();
        Assert.Equal((true, false, false),
            (own.CurrentMaterial.IsKeywordEnabled("_DITHER_HORIZONTAL_LINES"),
                neighbour.CurrentMaterial.IsKeywordEnabled("_DITHER_HORIZONTAL_LINES"), own.CastsShadow));
        // Three frames do not use up the two seconds, so both changes are still waiting when the
        // model is switched off. They must then be made at once, or the lines and the missing
        // shadow would stay.
        events.AniEvt_DisableDitherLinesAfterSec(2);
        events.AniEvt_EnableShadowsAfterSec(2);
        world.Frames(3);
        Assert.True(own.CurrentMaterial.IsKeywordEnabled("_DITHER_HORIZONTAL_LINES"));
        model.SetActive(false);
        Assert.Equal((false, true), (own.CurrentMaterial.IsKeywordEnabled("_DITHER_HORIZONTAL_LINES"), own.CastsShadow));
    }

    /// <summary>
    /// With 8 columns and 4 rows, 203 shows at 3/8 and 2/4. Mirrored, the scale is -1 and the
    /// offset moves one column on to 4/8, because the picture then runs back from the tile's other
    /// edge. A negative number and the flipped operation give the same result.
    /// </summary>
    [Theory]
    [InlineData("SetMouthTile", 203, 1, 0.375f)]
    [InlineData("SetMouthTile", -203, -1, 0.5f)]
    [InlineData("SetHorizontallyFlippedMouthTile", 203, -1, 0.5f)]
    public void A_clip_opens_one_mouth_only_and_it_closes_with_the_model(string operation, int tile, float scale, float offset)
    {
        var material = new Material("toon");
        material.Set("_MouthTileRows", 4);
        material.Set("_MouthTileCols", 8);
        var (model, neighbour) = (new SceneObject("model"), new SceneObject("neighbour").AddComponent<MeshRenderer>());
        var face = model.AddComponent<MeshRenderer>();
        face.Material = neighbour.Material = material;
        model.SetActive(false);
        var mouth = model.AddComponent<CharacterMultiMouthEventReceiver>();
        mouth.MouthRenderer = face;
        mouth.MouthMaterialIndex = 0;
        mouth.MouthDefaultUV = new(0.1f, 0.2f);
        mouth.mouthInfos = [];
        model.SetActive(true);

        model.Call(operation, new ClipEvent { Argument = (long)tile });
        Assert.Equal((new Vector2(scale, 1), new Vector2(offset, 0.5f)), Shown(face));
        // Both renderers were given the same material, so the neighbour shows whether the change
        // went into the shared one.
        Assert.Equal((Vector2.One, Vector2.Zero), Shown(neighbour));
        model.SetActive(false);
        // Switched off, the face returns to MouthDefaultUV, not to an offset of zero.
        Assert.Equal((Vector2.One, new Vector2(0.1f, 0.2f)), Shown(face));

        static (Vector2, Vector2) Shown(Renderer face) =>
            (face.CurrentMaterial.GetTextureScale("_MouthTileTex"), face.CurrentMaterial.GetTextureOffset("_MouthTileTex"));
    }

    [Fact]
    public void A_student_blinks_unless_a_clip_holds_her_eyes_closed()
    {
        var model = new SceneObject("model");
        var face = model.AddComponent<MeshRenderer>();
        model.AddComponent<CharacterEyelids>().FaceRenderer = face;
        Assert.InRange(Closed(600), 6, 60);
        // Stopped in the midst of a blink.
        while (Closed(1) == 0)
        {
        }
        // The loop above stops on a frame with closed lids. When time stands still she must not be
        // left like that, so the lids show open in all 60 frames.
        Time.Scale = 0;
        Assert.Equal(0, Closed(60));
        Time.Scale = 1;

        // A value set by a clip overrides the blinking until a zero releases it, and the lids then
        // open without waiting for a frame.
        model.Call("SetLids", new ClipEvent { Argument = 2L });
        Assert.Equal(600, Closed(600));
        model.Call("SetLids", new ClipEvent { Argument = 0L });
        Assert.Equal(0, face.CurrentMaterial.GetFloat("_Lids"));

        // Counting also runs the frames, so each call moves the scene on by that many.
        int Closed(int frames) => Enumerable.Range(0, frames).Count(_ =>
        {
            world.Frames(1);
            return face.CurrentMaterial.GetFloat("_Lids") > 0;
        });
    }

    /// <summary>
    /// The estimate lies above the plain rate even when all frames are equal: 60 a second gives 75
    /// and 15 gives 18.8, which is 1.25 times as much, while 20 frames of 0.1 seconds give 14.3
    /// instead of 10, about 1.43 times.
    /// </summary>
    [Theory]
    [InlineData(1800, 1 / 60f, 75)]
    [InlineData(1800, 1 / 15f, 18.8f)]
    [InlineData(20, 0.1f, 14.3f)]
    public void A_slow_machine_is_told_by_its_faster_frames(int frames, float seconds, float expected) =>
        Assert.Equal(expected, GraphicsConfigModerator.EstimatedFrameRate([.. Enumerable.Repeat(seconds, frames)]), 0.2f);
}
