/*
 * Checks that shader looks and animations change a material as their data says and can be taken
 * back. The routines run on owner and advance through Step, so a test sets the time passed
 * exactly. Lists of materials may hold null, which is passed over. One set of animation data can
 * serve two plays at once or be played again, so the tests also look for state that leaks from one
 * play to another.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class ShaderLookTests : IDisposable
{
    private readonly World world = new();
    /// <summary>
    /// Serves to run the routines. Declared after world, so it is made once the new world exists.
    /// </summary>
    private readonly Behaviour owner = new SceneObject("Owner").AddComponent<Trail>();

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_look_can_be_undone()
    {
        var look = new ShaderPresetData
        {
            Shader = "unlit",
            Keywords = [new ShaderKeywordInfo { KeywordName = "STENCIL_ON", KeywordEnable = true }],
            Floats = [new ShaderFloatInfo { PropertyName = "_Gray", Value = 1 }, new ShaderFloatInfo { PropertyName = "_Gone", Value = 1 }],
            Colors = [new ShaderColorInfo { PropertyName = "_Color", Value = Color.Black }],
            Textures = [new ShaderTextureInfo { PropertyName = "_MainTex", Value = Texture.White, useST = true,
                ScaleValue = new Vector2(3) }],
        };
        var material = new Material("toon");
        material.Set("_Color", new Color(0.5f, 0.6f, 0.7f));

        // Read has to come before Apply, since it keeps the values to put back. _Gone is missing
        // from the result because the material has no such property, and Apply skips it too.
        look.Read(material, out var keywords, out var properties);
        Assert.Equal(["_Gray", "_Color", "_MainTex"], properties!.Select(static property => property.PropertyName));
        look.Apply(material, applyShader: false);
        Assert.Equal(("toon", 1f, Color.Black, new Vector2(3), true, false),
            (material.Shader, material.GetFloat("_Gray"), material.GetColor("_Color"),
            material.GetTextureScale("_MainTex"), material.IsKeywordEnabled("STENCIL_ON"), material.Has("_Gone")));
        look.Apply([null, material], applyShader: true);
        Assert.Equal("unlit", material.Shader);

        ShaderPresetData.Apply(material, keywords, properties);
        Assert.Equal((0f, new Color(0.5f, 0.6f, 0.7f), Vector2.One, false), (material.GetFloat("_Gray"), material.GetColor("_Color"),
            material.GetTextureScale("_MainTex"), material.IsKeywordEnabled("STENCIL_ON")));
    }

    /// <summary>Frames of 0.3 seconds.</summary>
    [Theory]
    [InlineData(1, false, "0 0.3 0.6 0.9 1", "the end is written once, whole")]
    [InlineData(1, true, "0 0.3 0.6 0.9 0.2", "a loop goes on where it would be")]
    [InlineData(0, false, "1 1 1 1 1", "no time means the end at once")]
    [InlineData(0, true, "0 0 0 0 0", "a loop without length stays at its start")]
    public void An_animation_follows_its_time(float duration, bool loop, string expected, string why)
    {
        var move = new ShaderFloatAnimationData
        {
            FloatName = "_Gray",
            Duration = duration,
            Loop = loop,
            Curve01 = FxUtility.AniCurve("IncreaseLinear")!
        };
        var material = new Material("toon");
        var seen = new List<float>();
        // The start already writes the first value, which is why a duration of 0 shows 1 before a
        // frame has run.
        owner.StartRoutine(move.CoPlay([null, material]));
        for (var i = 0; i < 5; i++)
        {
            // Taken before the step, at 0, 0.3, 0.6, 0.9 and 1.2 seconds; the last gives 1, or 0.2
            // in a loop of one second.
            seen.Add(MathF.Round(material.GetFloat("_Gray"), 3));
            Step(0.3f);
        }
        Assert.True(FormattableString.Invariant($"{string.Join(' ', seen)}") == expected, $"{why}: {string.Join(' ', seen)}");
    }

    [Fact]
    public void One_fade_played_on_two_figures_gives_each_its_own_state_back()
    {
        var fade = new ShaderAlphaAnimationData
        {
            ColorName = "_Color",
            ResetBlendOnFinish = true,
            Curve01 = FxUtility.AniCurve("DecreaseLinear")!
        };
        // Two unlike starting states: if the fade data kept the old state itself, the second play
        // would overwrite that of the first.
        var (solid, clear) = (new Material("toon"), new Material("toon") { Blend = BlendMode.Additive, Queue = 3100, WritesDepth = false });
        var ended = 0;
        owner.StartRoutine(fade.CoPlay([solid], onFinish: () => ended++));
        Step(0.25f);
        owner.StartRoutine(fade.CoPlay([clear], onFinish: () => ended++));
        Assert.Equal((BlendMode.Normal, Material.Transparent, false), (solid.Blend, solid.Queue, solid.WritesDepth));
        // solid is a step ahead, 0.5 seconds in against 0.25, hence alphas of 0.5 and 0.75.
        Step(0.25f);
        Assert.Equal((0.5f, 0.75f), (solid.GetColor("_Color").A, clear.GetColor("_Color").A));

        for (var i = 0; i < 5; i++)
            Step(0.25f);
        Assert.Equal(2, ended);
        Assert.Equal((BlendMode.None, Material.Geometry, true), (solid.Blend, solid.Queue, solid.WritesDepth));
        Assert.Equal((BlendMode.Additive, 3100, false), (clear.Blend, clear.Queue, clear.WritesDepth));
    }

    [Fact]
    public void A_replaced_colour_holds_for_one_play_and_a_fade_can_be_undone_on_the_way()
    {
        var glow = new ShaderColorSimpleAnimationData
        {
            ColorName = "_FillColor",
            Duration = 1,
            StartColor = Color.White,
            EndColor = new Color(3, 0, 0, 0)
        };
        var material = new Material("toon");
        // Holds for the next play and the Reset after it; the play after that starts from white
        // again.
        glow.OverrideStartColor(Color.Black);
        owner.StartRoutine(glow.CoPlay([material]));
        Assert.Equal(Color.Black, material.GetColor("_FillColor"));
        Step(0.25f);
        Step(0.25f);
        // Halfway from black with alpha 1 to an end colour with alpha 0: red is 3 x 0.5 = 1.5 and
        // alpha 0.5.
        Assert.Equal(new Color(1.5f, 0, 0, 0.5f), material.GetColor("_FillColor"));
        owner.StopAllRoutines();
        glow.Reset([material]);
        Assert.Equal(Color.Black, material.GetColor("_FillColor"));
        owner.StartRoutine(glow.CoPlay([material]));
        Assert.Equal(Color.White, material.GetColor("_FillColor"));
    }

    /// <summary>
    /// Runs one frame of the given length.
    /// </summary>
    private static void Step(float seconds) => GameLoop.Frame(seconds);
}
