/*
 * Checks how a material answers for its values, its blending and its place in the drawing queue.
 * Values a material doesn't set itself come from its shader, and the blend mode can be reached
 * through the two factor floats or set directly. The later tests follow a material through a
 * change of shader, through the private copies renderers make, and through a data file.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class MaterialTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_material_knows_what_its_shader_takes_without_a_window()
    {
        var toon = new Material("toon");
        Assert.True(toon.Has("_Color") && toon.Has("_MainTex") && toon.Has("_ShadeColor"));
        // A name that is absent, such as "_Gone", gives the same answer as "_IsOutline" and
        // "_Bones", so Has can't tell these cases apart.
        Assert.False(toon.Has("_Gone") || toon.Has("_IsOutline") || toon.Has("_Bones"));
        Assert.Equal(Color.White, toon.GetColor("_Color"));
        Assert.Equal(0.0036f, toon.GetFloat("_Outline"));
        Assert.Equal(new Vector4(0.8f, 0.76f, 0.88f, 0), toon.GetVector("_ShadeColor"));
        Assert.False(new Material("unlit").Has("_ShadeColor"));

        toon.Set("_Outline", 2);
        // Remove takes away the material's own 2, and the shader's 0.0036 shows again; it doesn't
        // leave a zero.
        toon.Remove("_Outline");
        Assert.Equal(0.0036f, toon.GetFloat("_Outline"));
    }

    [Theory]
    [InlineData("toon", 5, 10, BlendMode.Normal, Material.Transparent)]
    [InlineData("toon", 1, 0, BlendMode.None, Material.Geometry)]
    [InlineData("sprite", 5, 1, BlendMode.Additive, Material.Transparent)]
    [InlineData("sprite", 2, 0, BlendMode.Multiply, Material.Transparent)]
    public void Blending_can_be_set_by_its_factors(string shader, float from, float to, BlendMode expected, int queue)
    {
        var material = new Material(shader);
        material.Set("_SrcBlend", from);
        material.Set("_DstBlend", to);
        // Both results follow from the pair of factors: toon with 1 and 0 is BlendMode.None in the
        // Geometry queue, while 5 and 10 make it Normal and move it to Transparent.
        Assert.Equal((expected, queue), (material.Blend, material.Queue));

        var copy = new Material(shader) { Blend = expected };
        Assert.Equal(expected, copy.Blend);
    }

    [Fact]
    public void Another_shader_keeps_the_values_and_takes_its_own_place()
    {
        var material = new Material("toon");
        material.Set("_Color", Color.Black);
        material.Shader = "sprite";
        // Black was set on the material and stays, while blending, depth writing and queue were
        // not set and so come from the sprite shader.
        Assert.Equal((Color.Black, BlendMode.Normal, false, Material.Transparent),
            (material.GetColor("_Color"), material.Blend, material.WritesDepth, material.Queue));
        Assert.Throws<ArgumentException>(() => material.Shader = "none");
    }

    [Fact]
    public void A_renderer_gets_a_material_of_its_own_once()
    {
        var shared = new Material("toon") { Name = "Coat" };
        var first = new SceneObject("First").AddComponent<MeshRenderer>();
        first.Material = shared;
        var own = first.OwnMaterial;
        Assert.Equal("Coat (Instance)", own.Name);
        Assert.Same(own, first.OwnMaterial);

        // The copy is made after first already has its own material. Painting the twin black would
        // show in own if both renderers still shared that instance.
        var twin = SceneObject.Instantiate(first.SceneObject).GetComponent<MeshRenderer>()!;
        twin.OwnMaterial.Set("_Color", Color.Black);
        Assert.Equal(Color.White, own.GetColor("_Color"));
        Assert.Equal(Color.White, shared.GetColor("_Color"));
    }

    [Fact]
    public void A_material_can_be_written_in_a_file()
    {
        var sky = (Material)DataAsset.Read(
            """{ "kind": "Material", "shader": "unlit", "queue": 1000, "colors": { "_Color": "FF0000" }, "floats": { "_Gray": 0.5 } }""");
        Assert.Equal(("unlit", 1000, new Color(1, 0, 0), 0.5f), (sky.Shader, sky.Queue, sky.GetColor("_Color"), sky.GetFloat("_Gray")));
    }
}
