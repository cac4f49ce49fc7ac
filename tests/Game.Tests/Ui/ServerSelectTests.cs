/*
 * Checks the choice of a server: which groups are offered, how a typed address fills a pattern,
 * and that a ticked tutorial box outlives its screen. The constructor puts two groups into the
 * shared repository and allows typed servers, and Dispose resets these values because they outlive
 * a test. Choose picks a group through the popup as a player would.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

/// <summary>A tester chooses where the game plays.</summary>
[Collection(World.Collection)]
public sealed class ServerSelectTests : ScreenTest
{
    private const string Pattern = "https://{ip}:5000/api/";

    public ServerSelectTests()
    {
        GameConfig.Instance.LoadDefault();
        ServerInfoDataRepository.Instance.Data =
            new()
            {
                ConnectionGroups = [new() { Name = "Live", ApiUrl = "https://live/" },
                new() { Name = "IP", ApiUrl = Pattern, GatewayUrl = "https://gate/" }]
            };
        UIServerSelect.AllowsTypedServer = true;
    }

    public override void Dispose()
    {
        UIServerSelect.AllowsTypedServer = false;
        ServerInfoDataRepository.Instance.Data = null;
        ServerInfoDataRepository.Instance.TypedAddress = "";
        GameMain.SkipTutorial = false;
        GameMain.SkipCompulsoryTutorial = false;
        base.Dispose();
    }

    /// <summary>
    /// Needs an open screen and both groups on offer. The frames after each tap let the popup show
    /// its rows and close again, and at the end the name must be both on the label and saved as the
    /// last server.
    /// </summary>
    private void Choose(UIServerSelect screen, string name)
    {
        screen.serverSelectButton.Tap();
        World.Frames(3);
        var rows = screen.selectServerPopup.GetComponentsInChildren<UIServerSelectListElement>();
        Assert.Equal(["Live", "IP"], rows.Select(static row => row.nameLabel.Text));
        rows.Single(row => row.nameLabel.Text == name).GetComponent<ZorvButton>()!.Tap();
        World.Frames(3);
        Assert.False(screen.selectServerPopup.SceneObject.ActiveSelf);
        Assert.Equal((name, name), (screen.serverNameLabel.Text, GameConfig.Instance.FindLastServer()));
    }

    [Fact]
    public void A_typed_address_fills_the_pattern_and_leaves_it_for_the_next_one()
    {
        var screen = Open<UIServerSelect>();
        Choose(screen, "Live");
        Assert.False(screen.ipInput.SceneObject.ActiveSelf);
        Choose(screen, "IP");
        screen.ipInput.Value = "127.0.0.1";
        screen.confirmButton.Tap();
        var group = ServerInfoDataRepository.Instance.GetConfig("IP", "1.0.0")!;
        Assert.Equal(("https://127.0.0.1:5000/api/", "https://127.0.0.1:5000/api/"), (group.ApiUrl, group.GatewayUrl));
        Assert.True(World.Until(() => Manager.IsOpened<UIPatchDownload>() && !Manager.IsOpened<UIServerSelect>(), 3));
        // The stored group must still hold {ip}, or a second typed address would have nothing to
        // fill.
        Assert.Equal(Pattern, ServerInfoDataRepository.Instance.Data!.ConnectionGroups![1].ApiUrl);
    }

    [Fact]
    public void A_release_sends_nobody_to_a_typed_server()
    {
        // Set before the screen opens. The IP group, whose address is a pattern, then drops out of
        // the list and Live alone is left.
        UIServerSelect.AllowsTypedServer = false;
        var screen = Open<UIServerSelect>();
        screen.serverSelectButton.Tap();
        World.Frames(3);
        Assert.Equal("Live", Assert.Single(screen.selectServerPopup.GetComponentsInChildren<UIServerSelectListElement>()).nameLabel.Text);
    }

    [Fact]
    public void What_is_skipped_is_remembered()
    {
        var screen = Open<UIServerSelect>();
        Assert.False(screen.skipTutorialCheck.Value);
        Tap(screen.skipTutorialCheck);
        Assert.True(GameMain.SkipTutorial);
        Manager.Close(screen);
        // Removed as well as closed, so that the second Open does not merely show the same screen
        // with its box still ticked.
        Manager.RemoveUI<UIServerSelect>(false);
        screen = Open<UIServerSelect>();
        Assert.Equal((true, false), (screen.skipTutorialCheck.Value, screen.skipCompulsoryTutorialCheck.Value));
    }
}
