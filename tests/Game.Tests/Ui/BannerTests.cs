/*
 * Checks the lobby's banner strips: that dots and pictures agree, that a strip rests under the
 * pointer, that a closed place shows its lock, and that the strips fill again after being hidden.
 * Each test opens the lobby with sample data and waits until the banners are there, then advances
 * frames itself. Lit reads the dot and the picture separately, one from the indicator and one from
 * positions on the screen, so that they can contradict each other.
 */
using Zorv.Engine.Testing;
using Lobby = Zorv.Screens.UILobby;

namespace Zorv.Game.Tests;

/// <summary>The lobby's pictures that take turns.</summary>
[Collection(World.Collection)]
public sealed class BannerTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Fact]
    public void Each_strip_has_dots_of_its_own_and_waits_under_the_mouse()
    {
        // A pointer left over a strip would stop it from turning, so it is put back first.
        Input.Pointer = default;
        var lobby = Open<Lobby>(static screen => screen.Sample());
        var events = lobby.GetComponentInChildren<UILobbyEventScrollController>()!;
        Assert.True(World.Until(() => lobby.smallBanners!.Count > 2 && events.Count > 1, 10), "there is nothing to see");
        var seen = new HashSet<int>();
        // Both strips are looked at after every 60 frames, and the pictures of the small one are
        // collected. More than two different ones prove that it turns, since equal numbers alone
        // would also fit a strip that stands still.
        for (var second = 0; second < 20; second++)
        {
            World.Frames(60);
            foreach (var lit in new[] { Lit(lobby.smallBanners!), Lit(events) })
                Assert.True(lit.Dot == lit.Picture, $"{lit} after {second} s");
            seen.Add(Lit(lobby.smallBanners!).Picture);
        }
        Assert.True(seen.Count > 2);

        var (panel, shown) = (lobby.smallBanners!.Panel!, Lit(lobby.smallBanners!));
        // The middle of the panel is given in its own coordinates and has to go through world to
        // screen coordinates to become a pointer position.
        Input.Pointer = InterfaceRoot.WorldToScreen(panel.Transform.ToWorld(new(panel.FinalRegion.Center, 0)));
        // This is half as long as the loop above, and the strip must not have moved in that time.
        World.Frames(600);
        Assert.Equal(shown, Lit(lobby.smallBanners!));
    }

    /// <summary>Each has looked open, and only a touch told that it wasn't.</summary>
    [Fact]
    public void An_announcement_carries_a_lock_until_its_place_is_open()
    {
        var lobby = Open<Lobby>(static screen => screen.Sample());
        var events = lobby.GetComponentInChildren<UILobbyEventScrollController>()!;
        Assert.True(World.Until(() => events.Count > 1, 10), "there is nothing to see");
        var picture = events.UIElements.OfType<UILobbyEventScrollElement>().First();
        var conditions = ZorvAccount.Instance.OpenCondition;
        // The same picture is set twice, first with the raid locked by level and then with no
        // lock, so a lock that isn't taken off again is found too.
        foreach (var reasons in new Dictionary<OpenConditionContent, OpenConditionLockReason>[]
            { new() { [OpenConditionContent.Raid] = OpenConditionLockReason.Level }, [] })
        {
            // The conditions change before SetData, so that the picture is filled with the new
            // state.
            conditions.Sync(reasons);
            picture.SetData(new LobbyEventBase(new() { BannerType = EventContentType.Raid }, ""));
            Assert.Equal(conditions.Check(OpenConditionContent.Raid)?.Condition == OpenCondition.Lock,
                picture.GetComponentInChildren<OpenConditionButtonController>()!.Disable!.ActiveSelf);
            // The check above compares the picture with the account's answer; this one compares it
            // with what was put in, in case both are wrong in the same way.
            Assert.Equal(reasons.Count > 0, picture.GetComponentInChildren<OpenConditionButtonController>()!.Disable!.ActiveSelf);
        }
    }

    [Fact]
    public void A_memory_s_scene_that_hides_the_lobby_s_buttons_leaves_the_ways_to_events()
    {
        Manager.OpenAsync<Lobby>(static screen => screen.Sample());
        Assert.True(World.Until(() => Manager.Get<Lobby>() is { SceneObject.ActiveInHierarchy: true }, 5));
        var lobby = Manager.Get<Lobby>()!;
        var buttons = lobby.SpineIntroDisableList[0];
        buttons.SetActive(false);
        World.Frames(60);
        // Hiding the buttons empties the strip, so it has to fill again when they return, without
        // the lobby being opened anew.
        Assert.Equal(0, lobby.smallBanners!.Count);
        buttons.SetActive(true);
        Assert.True(World.Until(() => lobby.smallBanners.Count > 2, 10), "nothing leads to the events");
    }

    /// <summary>Which dot is lit, and which picture stands in the middle.</summary>
    private static (int Dot, int Picture) Lit<T>(BannerList<T> list)
    {
        // The search begins at the strip's parent, so each strip finds the indicator beside it and
        // not that of the other.
        var dots = list.Transform.Parent!.SceneObject.GetComponentInChildren<UILobbyBannerIndicator>()!
            .GetComponentsInChildren<UILobbyBannerIndicatorToggle>();
        Assert.Equal(list.Count, dots.Count);
        // The picture shown is the one nearest to the middle of the panel, measured in the scroll
        // view's coordinates. If no dot is lit, FindIndex gives -1.
        var middle = list.Panel!.FinalRegion.Center.X;
        return (dots.FindIndex(static dot => dot.onObject.ActiveSelf),
            list.UIElements.MinBy(row => MathF.Abs(list.ScrollView.Transform.ToLocal(row.Transform.Position).X - middle))!.myIndex);
    }
}
