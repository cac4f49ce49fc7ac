/*
 * Opens popups, uses them by touch or by typing, and checks what their callbacks receive. Many
 * cases put one message after another on UIPopup_System, to show that commands, buttons and
 * pictures of the first don't reach the second. Messages that come from a table are found by the
 * hash of their name, and screens that exist only here are added through Screens before they are
 * opened.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

/// <summary>Popups that ask for something, used by touch.</summary>
[Collection(World.Collection)]
public sealed class PopupTests : ScreenTest
{
    [Fact]
    public void A_message_s_commands_belong_to_it_alone()
    {
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst\n  plain ground  size=400x400\n");
        using var tables = new TablesInMemory();
        // The three button arrays belong together by index: the one Accept button has a text, a
        // command and the parameter of that command.
        tables.With("MessagePopup", new
        {
            StringId = XXHashService.CalculateHash("Go"),
            Button = new[] { MessagePopupButtonType.Accept },
            ButtonText = new[] { 1u },
            ButtonCommand = new[] { "OpenUI" },
            ButtonParameter = new[] { "UIFirst" },
        }).Load<MessagePopupData>();
        // The answer to the first message opens the second while the first is still closing, which
        // is when the two commands could be mixed up.
        Open<UIPopup_System>(static popup => popup.Initialize("A", static () => UIManager.Instance.OpenMessagePopup("Go")))
            .Tap("ConfirmButton");
        // Waits until the second message stands and input is free. If the first tap had carried
        // out the command, UIFirst would be open by now.
        Assert.True(World.Until(() => Manager.Get<UIPopup_System>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput, 3));
        Assert.False(Manager.IsOpened<UIFirst>(), "The answer to the first message carried out the second's command.");
        Manager.Get<UIPopup_System>()!.Tap("ConfirmButton");
        Assert.True(World.Until(() => Manager.IsOpened<UIFirst>() && UIManager.CanInputLayer.CanInput, 3));
    }

    /// <summary>A call waits for the first one's answer.</summary>
    [Fact]
    public void A_question_that_another_message_covers_is_asked_again()
    {
        var answers = new List<string>();
        Open<UIPopup_System>(popup => popup.InitializeOkCancel("Download?", () => answers.Add("yes"), () => answers.Add("no")));
        // Both messages are the same screen, so the question has to be kept while the other one is
        // answered, and then be set up again with its own text and callbacks.
        Open<UIPopup_System>(static popup => popup.Initialize("The server is silent.", null)).Tap("ConfirmButton");
        Assert.True(World.Until(() => Manager.Get<UIPopup_System>() is { IsAnimationEnd: true } && Manager.IsOpened<UIPopup_System>()
            && UIManager.CanInputLayer.CanInput, 3));
        Assert.Equal("Download?", Manager.Get<UIPopup_System>()!.Read("MessageLabels[0]"));
        Manager.Get<UIPopup_System>()!.Tap("OkButtonNormal");
        World.Frames(30);
        // One answer only, and nothing left open: closing the message above must not have counted
        // as an answer to the question.
        Assert.Equal(("yes", ""), (string.Join(" ", answers), Opened));
    }

    /// <summary>The screen behind it must not hear the touch, whatever the touch does.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_touch_beside_a_question_stays_with_it(bool closes)
    {
        // The screen behind fills everything and listens, so a touch that gets through the popup
        // would be counted.
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst\n  plain ground  fill\n    + TouchArea\n    + TouchListener\n");
        var (behind, answers) = (0, new List<string>());
        Open<UIFirst>().GetComponentInChildren<TouchListener>()!.Clicked += () => behind++;
        var popup = Open<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey("", "", "", "", () => answers.Add("ok"), () => answers.Add("cancel"), closes));
        // A point in the corner, beside the popup's window. If the popup may close this way, the
        // touch counts as "cancel"; if not, it is swallowed and the question stays.
        World.Tap(new(5, 5));
        Assert.Equal(0, behind);
        Assert.Equal(closes ? ["cancel"] : [], answers);
        Assert.Equal(closes, !Manager.IsOpened<UIPopup_System>());
    }

    [Fact]
    public void The_back_key_closes_a_question_after_a_message_that_had_to_be_read()
    {
        using var tables = new TablesInMemory();
        tables.With("MessagePopup",
            new
            {
                StringId = XXHashService.CalculateHash("Read"),
                Button = new[] { MessagePopupButtonType.Accept },
                ButtonText = new[] { 1u }
            }).Load<MessagePopupData>();
        var popup = Open<UIPopup_System>(static popup => popup.InitializeByMessagePopup("Read", null));
        // A message with nothing but Accept has to be read, so it offers no other way out.
        Assert.False(popup.Shows("XButton"));
        popup.Tap("ConfirmButton");
        // The same popup now asks whether to quit, and the button that was hidden for the message
        // must be back.
        Assert.True(Open<UIPopup_System>(static popup => popup.InitializeQuitPopup()).Shows("XButton"));
    }

    [Fact]
    public void A_rule_of_sorting_counts_once_it_is_confirmed()
    {
        var chosen = new List<SortingRule>();
        // Each call asks anew with Level as the current rule and notes in chosen what comes back.
        UIPopup_Sort Ask() => Open<UIPopup_Sort>(popup =>
            popup.Initialize([SortingRule.Level, SortingRule.Name, SortingRule.School], SortingRule.Level, chosen.Add, null));

        var popup = Ask();
        Assert.True(popup.Shows("normalSortingRuleTabController[School]"));
        Assert.False(popup.Shows("normalSortingRuleTabController[Rarity]"));
        popup.Tap("normalSortingRuleTabController[Name]");
        popup.Tap("cancelButton");
        Assert.Equal("", Opened);

        // Confirms without a choice. Level has to come back, which shows that the Name tapped
        // before the cancel was forgotten. The cancel itself added nothing, so the list ends with
        // two entries.
        Ask().Tap("okButton");
        popup = Ask();
        popup.Tap("normalSortingRuleTabController[Name]");
        popup.Tap("okButton");
        Assert.Equal([SortingRule.Level, SortingRule.Name], chosen);
    }

    [Fact]
    public void An_event_s_currencies_and_the_usual_rules_are_one_choice()
    {
        // Starts with a rule that isn't on offer, so a callback that never comes would be noticed.
        var chosen = SortingRule.Level;
        var popup = Open<UIPopup_Sort>(popup =>
            popup.Initialize([SortingRule.EventToken1, SortingRule.EventToken2, SortingRule.Name], SortingRule.EventToken2,
                rule => chosen = rule, null));
        // The rules lie in two groups of tabs. A choice in one has to clear the other, or two
        // rules would be on when the player confirms.
        popup.Tap("eventNormalSortingRuleTabController[Name]");
        Assert.False(popup.eventSortingRuleTabController[SortingRule.EventToken2].Value);
        popup.Tap("eventSortingRuleTabController[EventToken1]");
        popup.Tap("okButton");
        Assert.Equal(SortingRule.EventToken1, chosen);
    }

    [Fact]
    public void A_filter_gives_back_what_is_still_chosen()
    {
        ItemFilter? chosen = null;
        // What is passed as hidden starts switched off, and everything else starts switched on.
        UIPopup_Filter Ask(ItemFilter hidden) => Open<UIPopup_Filter>(popup => popup.InitializeForItem(hidden, filter => chosen = filter));

        var popup = Ask(ItemFilter.Coin);
        // A tap on a tab that is on takes its kind out, so both Coin and Material are missing from
        // the result.
        popup.Tap("Item.filterTab[Material]");
        popup.Tap("Item.OkButton");
        Assert.Equal(ItemFilter.All & ~(ItemFilter.Coin | ItemFilter.Material), chosen);

        popup = Ask(ItemFilter.Coin | ItemFilter.Material);
        // Brings back even the kinds that were hidden at the start.
        popup.Tap("Item.AllSelectToggle");
        popup.Tap("Item.OkButton");
        Assert.Equal(ItemFilter.All, chosen);
    }

    [Fact]
    public void A_code_is_asked_for_with_an_address_and_confirmed_with_both()
    {
        (string, string)? given = null;
        var popup = Open<UIPopup_MailLogin>(popup => popup.Initialize((address, code) => given = (address, code)));
        // The buttons appear step by step: the one that asks for a code needs an address, and the
        // one that confirms needs a code as well.
        Assert.False(popup.Shows("reqVerificationCodeButton"));
        popup.Write("mailAddressInput", "mina@example.com");
        Assert.Equal((true, false), (popup.Shows("reqVerificationCodeButton"), popup.Shows("confirmButton")));
        popup.Write("verificationCodeInput", "1234");
        popup.Tap("confirmButton");
        Assert.Equal(("mina@example.com", "1234"), given);
    }

    [Theory]
    [InlineData(MessagePopupLayout.TextOnly)]
    [InlineData(MessagePopupLayout.ImageBig)]
    public void A_message_keeps_nothing_of_the_one_before_even_if_its_picture_comes_late(MessagePopupLayout layout)
    {
        using var tables = new TablesInMemory();
        // The message brings a picture and a command, two things that the plain message after it
        // must not inherit in either layout.
        tables.With("MessagePopup", new
        {
            StringId = XXHashService.CalculateHash("Picture"),
            MessagePopupLayout = layout,
            Image = "ui/late",
            Button = new[] { MessagePopupButtonType.Accept },
            ButtonText = new[] { 1u },
            ButtonCommand = new[] { "Logout" },
            ButtonParameter = new[] { "" },
        });
        tables.Load<MessagePopupData>();
        Screens.Add("ui/late", "png", "a picture");
        var logouts = 0;
        AssetHost.Logout = () => logouts++;
        // The second setup follows at once, before the picture of the first can have arrived.
        var popup = Open<UIPopup_System>(static popup =>
        {
            popup.InitializeByMessagePopup("Picture", null);
            popup.Initialize("Saved", null);
        });
        // Gives the picture time to come. It must not switch the body back to the layout of the
        // first message.
        World.Frames(30);
        Assert.Equal("PopupTypes[TextOnly]", Assert.Single(popup.PopupTypes, static body => body.ActiveSelf).Name);
        popup.Tap("ConfirmButton");
        Assert.Equal(0, logouts);
    }

    /// <summary>
    /// Names of the open screens, separated by spaces; an empty text means that none is open.
    /// </summary>
    private string Opened => string.Join(" ", Manager.OpenUIList.Select(static screen => screen.Name));
}
