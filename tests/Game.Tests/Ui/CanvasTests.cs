/*
 * Builds a canvas manager by hand with its canvas, camera and fade cover, then opens, closes and
 * stacks two small screens on it. The parts have to be assigned before Initialize, and the
 * screens' layouts registered before Open, which loads them over later frames and hands the screen
 * to its callback.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class CanvasTests : ScreenTest
{
    [Fact]
    public void Canvas_screens_open_stack_and_close()
    {
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst  IsAddStack IsFadeOutIn\n  plain ground  size=400x400\n");
        Screens.Add("ui/UISecond", "ui", "screen UISecond\n  plain ground  size=400x400\n");
        var canvas = CanvasUIManager.Instance;
        canvas.screenCanvas = new SceneObject("canvas", canvas.Transform).AddComponent<ScreenCanvas>();
        canvas.uiViewCamera = new SceneObject("camera", canvas.Transform).AddComponent<Camera>();
        canvas.FadeInOutUI = new SceneObject("cover", canvas.screenCanvas.Transform).AddComponent<UIThird>();
        canvas.FadeInOutPlane = canvas.FadeInOutUI.AddComponent<TweenAlpha>();
        canvas.Initialize();

        UIFirst? opened = null;
        canvas.Open<UIFirst>(screen => opened = screen);
        Assert.True(World.Until(() => opened != null, 5), string.Join("; ", World.Lines));
        // The fade cover must be switched off again by the time the caller gets the screen.
        Assert.True(canvas.IsTop(opened!) && canvas.IsOpened<UIFirst>() && !canvas.FadeInOutPlane.SceneObject.ActiveSelf);

        canvas.Open<UISecond>();
        // Close comes without a frame in between, so it meets a screen that is still loading; the
        // ten frames then let the loading finish, and it must stay hidden.
        canvas.Close<UISecond>();
        World.Frames(10);
        Assert.False(canvas.Get<UISecond>()!.SceneObject.ActiveSelf, "it was closed while it loaded");
        canvas.CloseAll();
        Assert.Empty(canvas.OpenUIList);
        Assert.Empty(canvas.UIStack);

        // No offset leaves the size as it is, and an offset of -10 shrinks it without reaching
        // zero.
        Assert.Equal(1, canvas.UIPerspectiveScaleFromZOffset(0), 5);
        Assert.InRange(canvas.UIPerspectiveScaleFromZOffset(-10), 0.1f, 0.99f);
        Assert.Equal(0, CanvasUIManager.ScaleRelativeToOriginFrustum(60, 10, 0));
    }
}
