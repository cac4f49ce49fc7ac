/*
 * Checks the ways between the world and the screen, and how pictures of unusual shape are fitted.
 * The camera tests send points to the screen and back, within a viewport and for a narrow window.
 * The others ask the interface's render pass directly for its projection and its bloom levels,
 * without drawing anything.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class CameraTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Points_come_back_from_the_screen(bool isFlat)
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.Orthographic = isFlat;
        // From a quarter to three quarters of the width: the middle of this part is also the
        // middle of the screen, where the point looked at must appear.
        camera.Viewport = new Vector4(0.25f, 0, 0.5f, 1);
        camera.Transform.LocalPosition = new Vector3(3, 2, -6);
        camera.Transform.LookAt(new Vector3(0, 1, 0));

        var middle = camera.WorldToScreen(new Vector3(0, 1, 0));
        Assert.Equal((Screen.Width / 2f, Screen.Height / 2f), (MathF.Round(middle.X, 2), MathF.Round(middle.Y, 2)));
        // In the camera's own space positive Z lies ahead, so this point is in front, to the right
        // and above.
        Assert.True(camera.WorldToScreen(camera.Transform.ToWorld(new Vector3(1, 1, 5))) is var place && place.X > middle.X
            && place.Y > middle.Y, "right and up on the screen");
        Assert.True(camera.WorldToScreen(camera.Transform.ToWorld(new Vector3(0, 0, -1))).Z < 0, "behind");

        var point = new Vector3(0.5f, 1.5f, 0.3f);
        var seen = camera.WorldToScreen(point);
        // The third number of `seen` is the depth; without it the way back would have no single
        // answer.
        Assert.True(Vector3.Distance(point, camera.ScreenToWorld(seen)) < 0.001f);
        var ray = camera.ScreenRay(new Vector2(seen.X, seen.Y));
        // The length of this product is zero only on the line of the ray and grows with the
        // distance from it.
        Assert.True(Vector3.Cross(point - ray.Origin, ray.Direction).Length() < 0.001f, "the ray runs through what is seen there");
    }

    /// <summary>
    /// With 90 degrees, half the height at distance 1 is normally 1. A window of 1280 x 960 is
    /// narrower than 16:9, so half the width stays 16/9 and half the height grows to (16/9) / (4/3)
    /// = 4/3. At 1280 x 640 nothing is adjusted.
    /// </summary>
    [Theory]
    [InlineData(1280, 960, 16 / 9f, 4 / 3f, "the sides stay where they were")]
    [InlineData(1280, 640, 2, 1, "a wide picture is as usual")]
    public void A_narrow_picture_shows_more_above_and_below(int width, int height, float right, float top, string why)
    {
        Screen.Resize(width, height);
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.FieldOfView = 90;
        camera.NarrowestAspect = 16 / 9f;
        var corner = camera.WorldToScreen(new Vector3(right, top, 1));
        Assert.True((MathF.Round(corner.X), MathF.Round(corner.Y)) == (width, height), $"{why}: {corner}");
        Assert.Equal(top, camera.ScreenToWorld(corner).Y, 1e-3f);
    }

    /// <summary>
    /// With bars, 16:9 is too narrow: the width of 2.0556 is kept and the edge moves up to 2.0556 /
    /// 1.7778 = 1.15625. Without bars, or with a wider picture, the edge stays at 1 and the width
    /// follows the aspect.
    /// </summary>
    [Theory]
    [InlineData(16 / 9f, true, 2.0555556f, 2.0555556f, 1.15625f)]
    [InlineData(4 / 3f, false, 2.0555556f, 1.3333334f, 1)]
    [InlineData(2.2f, true, 2.0555556f, 2.2f, 1)]
    public void The_interface_keeps_its_narrowest_picture_between_bars(float aspect, bool hasBars, float narrow, float right, float top)
    {
        var pass = new UIRenderPass
        {
            PassSettings = new UIRenderPassSettings
            {
                NeedsTopBottomLetterBox = hasBars,
                MostNarrowAspectRatio = narrow
            }
        };
        var projection = pass.GetProjectionMatrixByAspect(aspect, out var edge);

        Assert.Equal(top, edge, 4);
        // Whatever was chosen, the corner of the visible part must land on (1, 1), the corner of
        // clip space.
        var corner = Vector4.Transform(new Vector4(right, top, 0, 1), projection);
        Assert.Equal((1f, 1f), (MathF.Round(corner.X, 4), MathF.Round(corner.Y, 4)));
    }

    [Fact]
    public void Bloom_goes_through_as_many_sizes_as_the_picture_has()
    {
        var (levels, scale) = UIRenderPass.BloomLevels(800, 360, 7);
        // The scale is rounded first, because tuples are compared exactly.
        Assert.Equal((6, 1.14f), (levels, MathF.Round(scale, 2)));
    }
}
