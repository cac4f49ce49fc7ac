/*
 * Drives the information popup from a button that knows only a group id, through turning pages
 * both ways to closing, with tables in memory and page layouts registered by the test.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class InformationTests : ScreenTest, IDisposable
{
    private readonly TablesInMemory tables = new();

    /// <summary>
    /// Naming IDisposable again on the class makes a call through the interface land here and not
    /// on the base's Dispose. The tables go last, after the base has cleaned up.
    /// </summary>
    public new void Dispose()
    {
        base.Dispose();
        tables.Dispose();
    }

    [Fact]
    public void Pages_turn_in_a_circle_and_a_missing_one_leaves_its_text()
    {
        tables.WithConstants().With("Information",
            [.. new[] { "First", "Missing",
                "Last" }.Select(static name => (object)new { GroupID = 5L, PageName = name, LocalizeCodeId = $"About_{name}" })])
                .Load<InformationData>();
        // Missing gets a table row but no layout, so its text must appear without a page.
        foreach (var name in new[] { "First", "Last" })
            Screens.Add($"UI/UIInformation/{name}", "ui", "box page:InformationPage  size=100x100");
        var button = new SceneObject("button").AddComponent<InformationGroupOpen>();
        button.SetGroupId(5);
        button.OnClick();
        Assert.True(World.Until(() => Manager.IsOpened<UIInformationPopup>() && Manager.Get<UIInformationPopup>()!.IsAnimationEnd
            && UIManager.CanInputLayer.CanInput, 3));
        var popup = Manager.Get<UIInformationPopup>()!;
        Assert.Equal(("First", "About_First"), Shown());
        popup.Tap("prevButton");
        Assert.Equal(("Last", "About_Last"), Shown());
        // From Last at index 2, the swipe wraps to First at 0 and the button goes on to Missing at
        // 1.
        popup.Swipe(SwipeDir.Left);
        popup.Tap("nextButton");
        Assert.Equal(("", "About_Missing"), Shown());
        Manager.Close(popup);
        World.Frames(30);
        Assert.Equal(0, popup.pageParent.Transform.ChildCount);

        (string, string) Shown() =>
            (string.Concat(popup.GetComponentsInChildren<InformationPage>().Select(static page => page.Name)), popup.labelInfo.Text);
    }
}
