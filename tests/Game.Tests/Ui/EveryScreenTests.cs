using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

/// Every screen that has a template is opened in windows of three shapes, and left again. No picture, sound or table is there; one
/// that has nothing to show may close by itself.
[Collection(World.Collection)]
public sealed class EveryScreenTests : ScreenTest
{
    /// Opened by the screen manager itself, at moments of its own.
    private static readonly string[] Special = ["UILoading"];

    public static TheoryData<string> Names => [.. typeof(UIBase).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(UIBase)) && !type.IsAbstract).Select(static type => type.Name)
        .Where(static name => !Special.Contains(name) && TestScreens.HasTemplate(name))];

    [Theory]
    [MemberData(nameof(Names))]
    public void It_opens_reads_well_and_closes(string name)
    {
        var faults = new List<string>();
        foreach (var (width, height) in new[] { (1280, 960), (1280, 720), (1300, 600) })
        {
            Screen.Resize(width, height);
            Manager.OpenAsync(name);
            Assert.True(World.Until(() => Manager.Get(name) is { } screen && (screen.IsAnimationEnd || !Manager.IsOpened(name)) && UIManager.CanInputLayer.CanInput, 3), $"It does not open: {UIManager.CanInputLayer.GetInputLayerString()} {string.Join("\n", World.Lines)}");
            World.Frames(2);
            faults.AddRange(InterfaceCheck.FaultsOf(Manager.Get(name)!.SceneObject).Where(static fault => !fault.Contains("there is no text")).Select(fault => $"{width} x {height}: {fault}"));
            Manager.Close(name);
            World.Frames(2);
            Assert.True(UIManager.CanInputLayer.CanInput);
        }
        Assert.Empty(faults);
        Assert.DoesNotContain(World.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal) && !line.Contains("is not loaded"));
    }
}
