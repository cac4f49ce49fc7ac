/*
 * Opens tooltips from cards and signs, and checks both what they tell and that the touched card
 * returns to its place. The constructor loads the sample tables and registers a UICards screen
 * with a scrolled card, one bound to the edges of a row, and a sign with a word key. A first tap
 * opens UIPopup_Tooltip, which takes the card into itself, and a second closes it. The last test
 * feeds the popup directly and changes the campaign history to see which stages it still lists.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using SampleBattle = Zorv.ContentBuilder.SampleBattle;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class TooltipTests : ScreenTest
{
    private const long Report = 10;

    public TooltipTests()
    {
        SampleBattle.LoadTables();
        // The first card stands between two plain nodes, so its place among its siblings can be
        // checked. The other one hangs on its row's left and top edges, which a change of parent
        // could disturb.
        Screens.Add("ui/uicards", "ui", """
            screen UICards
              scroll list  left=0 right=0 top=0 bottom=0 vertical
                plain before  at=0,300 size=100x100 color=ink
                plain card:TooltipButton  at=0,0 size=200x200 color=white
                  + TouchArea
                plain after  at=0,-300 size=100x100 color=ink
              panel row  left=300 top=400 size=600x200 depth=9
                plain worn:TooltipButton  left=200 top=0 size=200x200 color=white
                  + TouchArea
                plain sign  left=0 top=0 size=100x100 color=white
                  + TouchArea
                  + WordTooltip  key=UI_Meaning_Street
            """);
    }

    public override void Dispose()
    {
        ZorvAccount.Instance.Initialize();
        // The last test writes a stage history, which would otherwise hide ways to get items in
        // later tests.
        ZorvAccount.Instance.CampaignInfo.Forget();
        DataManager.Initialize();
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Empty, as the screen's content comes from the registered text of the same name.
    /// </summary>
    private sealed class UICards : UIBase;

    /// <summary>
    /// A lazy query over the popup's current rows. A caller that keeps the result across changes
    /// has to copy it.
    /// </summary>
    private static IEnumerable<long> Stages(UIPopup_Tooltip popup) =>
        popup.parcelTooltip.scrollController.OfType<CampaignStageUIOpener>().Select(way => way.UniqueId);

    [Fact]
    public void A_tap_on_a_card_tells_where_it_comes_from_and_another_gives_the_card_back()
    {
        var screen = Open<UICards>();
        var card = screen.GetComponentInChildren<TooltipButton>()!;
        card.ParcelKey = new ParcelKeyPair(ParcelType.Item, Report);
        var place = card.Transform.LocalPosition;
        var parent = card.Transform.Parent;
        card.SetShortcutVisibility(true);
        // The second round proves that the card came back in a state from which it opens a tooltip
        // again.
        for (var round = 0; round < 2; round++)
        {
            Tap(card);
            Assert.True(World.Until(() => Manager.IsOpened<UIPopup_Tooltip>() && UIManager.CanInputLayer.CanInput, 3),
                $"Round {round}: {UIManager.CanInputLayer.GetInputLayerString()} {string.Join("; ", World.Lines)}");
            // The list of stages is filled some frames after the popup opens.
            World.Frames(4);
            var popup = Manager.Get<UIPopup_Tooltip>()!;
            Assert.True(card.Transform.IsChildOf(popup.Transform));
            Assert.NotEmpty(Stages(popup));
            Tap(card);
            Assert.True(World.Until(() => !Manager.IsOpened<UIPopup_Tooltip>(), 3));
            // Index 1 is the place between the nodes before and after. A card put back at the end
            // of the list would have 2.
            Assert.Equal((parent, 1), (card.Transform.Parent, card.Transform.SiblingIndex));
            Assert.Equal(place.Y, card.Transform.LocalPosition.Y, 0.01f);
        }
    }

    /// <summary>Also over an upright screen, where the tooltip's own is scaled.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_card_that_is_bound_to_the_edges_of_its_row_stays_there_while_its_tooltip_is_open(bool isUpright)
    {
        var screen = Open<UICards>();
        // The screen is turned before the card is measured, so place and size belong to the final
        // shape.
        screen.IsUpright = isUpright;
        Manager.ShapeInterface(isUpright);
        var card = screen.GetComponentsInChildren<TooltipButton>().Single(static button => button.Name == "worn");
        card.ParcelKey = new ParcelKeyPair(ParcelType.Item, Report);
        var place = card.Transform.Position;
        // The length of one local unit in world space, which is the card's scale on the screen. At
        // the end it is measured again, and a ratio of 1 means no scaling was left behind.
        var size = card.Transform.ToWorld(Vector3.UnitX).X - place.X;
        Tap(card);
        Assert.True(World.Until(() => Manager.IsOpened<UIPopup_Tooltip>() && UIManager.CanInputLayer.CanInput, 3));
        Assert.True(card.Transform.IsChildOf(Manager.Get<UIPopup_Tooltip>()!.Transform));
        // World positions are compared, since the card has another parent while the tooltip is
        // open.
        Assert.Equal(place.X, card.Transform.Position.X, 0.001f);
        Assert.Equal(place.Y, card.Transform.Position.Y, 0.001f);
        Tap(card);
        Assert.True(World.Until(() => !Manager.IsOpened<UIPopup_Tooltip>(), 3));
        Assert.Equal(place.X, card.Transform.Position.X, 0.001f);
        Assert.Equal(1, (card.Transform.ToWorld(Vector3.UnitX).X - place.X) / size, 0.01f);
    }

    [Fact]
    public void A_tap_on_a_sign_tells_what_it_means_and_the_next_closes_that()
    {
        var sign = Open<UICards>().GetComponentInChildren<WordTooltip>()!;
        Tap(sign);
        Assert.True(World.Until(() => Manager.IsOpened<UIPopup_Tooltip>() && UIManager.CanInputLayer.CanInput, 3));
        World.Frames(4);
        var shown = Manager.Get<UIPopup_Tooltip>()!.descTooltip.descriptionOnlyTooltip;
        // The sign's key gives the title, and the same key with "_Text" gives the description.
        Assert.Equal((ScreenLooks.Localize("UI_Meaning_Street"), ScreenLooks.Localize("UI_Meaning_Street_Text")),
            (shown.nameLabel.Text, shown.descLabel.Text));
        Tap(sign);
        Assert.True(World.Until(() => !Manager.IsOpened<UIPopup_Tooltip>(), 3));
    }

    [Fact]
    public void What_a_stage_gives_once_is_no_way_any_more()
    {
        var popup = Open<UIPopup_Tooltip>();
        // Something that one stage gives for its first victory, and maybe for its stars, but never again.
        var rewards = DataManager.Need<CampaignData>();
        rewards.GetParcelTooltipData(out var always, out _, out var once);
        // Rewards that some stage also gives repeatedly are left out, because the stage could then
        // remain in the list after its first victory.
        var (key, stages) = once.First(reward => !always.ContainsKey(reward.Key));
        var parcel = new ParcelKeyPair(key.Item1, key.Item2);
        IEnumerable<long> Ways()
        {
            // Fills and opens the popup anew, so that each call reads the current history. The
            // result is copied because Stages is lazy.
            popup.SetData(parcel, popup.closeButton.GetComponent<Widget>()!, true, 0);
            popup.OnOpened(false);
            World.Frames(4);
            return [.. Stages(popup)];
        }

        Assert.Contains(stages[0], Ways());
        ZorvAccount.Instance.CampaignInfo.SyncHistory(new CampaignStageHistoryDB
        {
            StageUniqueId = stages[0],
            FirstClearRewardReceive = ServerClock.Now,
            Star1Flag = true,
            Star2Flag = true,
            Star3Flag = true,
            ClearTurnRecord = 1
        }, true);
        Assert.DoesNotContain(stages[0], Ways());
    }
}
