using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class ClubTests
{
    /// <summary>The chat ends when another screen comes over the club, and is there again on the way back.</summary>
    [Fact]
    public void A_new_member_reads_and_writes_and_leaves_again()
    {
        var road = Road.Load("Clubs");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var steps = road.Steps.ToList();
        var joined = steps.IndexOf(Road.Read("tap UIPopup_AttendanceReward.confirmButton")) + 1;
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. steps[..joined]]));
        Walk("write UIClanLobby.clanScriptChatPopulator.chatInput Hello, [all]", "tap UIClanLobby.clanScriptChatPopulator.sendChatButton",
            "tap UIClanLobby.clanScriptChatPopulator.emojiPopupButton",
            "tap UIClanLobby.clanScriptChatPopulator.clanChatEmojiPopup.clanEmojiElements[1].emojiObjectButton",
            "tap UIClanLobby.clanScriptChatPopulator.clanChatEmojiPopup.sendChatEmojiButton");
        var chat = UIManager.Instance.Get<UIClanLobby>()!.clanScriptChatPopulator;
        WaitForOldLines();
        Assert.Single(chat.Lines, static line => line.Text == "Hello, [all]");
        Assert.Single(chat.Lines, static line => line.StickerId == 2);
        Assert.Equal(chat.Lines.OrderBy(static line => line.ClientSendTime).Select(static line => $"{line}"),
            chat.Lines.Select(static line => $"{line}"));

        // Another screen over it, and back.
        Walk("tap UIClanLobby.topBar.mailButton", "see UIMailBox", "back", "see UIClanLobby.clanScriptChatPopulator.chatInput");
        WaitForOldLines();
        Assert.Single(chat.Lines, static line => line.Text == "Hello, [all]");

        Walk("tap UIClanLobby.clanLobbyTab.Tabs[1]", "tap UIClanLobby.clanMember.controller.uiElements[2].clanMemberInfoButton",
            "tap UIClanLobby.clanMemberManagementPopup.clanMemberProfileButton",
            "tap UIClanLobby.clanMemberManagementPopup.clanMemberAccountInfoPopup.profileCloseButton",
            "tap UIClanLobby.clanMemberManagementPopup.clanMemberManagementButton", "tap UIPopup_System.OkButtonNormal",
            "see UIClanSearchList", "back", "see UILobby");
        Assert.Empty(player.Leftovers());

        void Walk(params string[] deeds)
        {
            var fault = player.Walk([.. deeds.Select(Road.Read)]);
            Assert.True(fault == null, fault);
        }

        void WaitForOldLines()
        {
            for (var frame = 0; frame < 2000 && chat.Lines.Count <= 10; frame++)
            {
                GameLoop.Frame(1 / 60f);
                Thread.Sleep(2);
            }
            Assert.True(chat.Lines.Count > 10, string.Join('\n', chat.Lines));
        }
    }
}
