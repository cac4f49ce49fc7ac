/*
 * Fixes how chat text is read: a raw line into its parts, a nick into an account number, and a
 * message into its kind and place in the list. The samples include damaged and foreign input,
 * which has to give null, a stable number or plain text instead of an error.
 */
namespace Zorv.Game.Tests.Network;

public class ChatLineTests
{
    /// <summary>
    /// The nick ends at the exclamation mark, and the trailing part loses its outer blanks but
    /// keeps those within. A line without a command gives no reply at all, which a null nick stands
    /// for here.
    /// </summary>
    [Theory]
    [InlineData(":clan_9!u@h PRIVMSG #club7 : hello  you ", "clan_9", "PRIVMSG", "#club7", "hello  you")]
    [InlineData("PING :chat.local", "", "PING", "", "chat.local")]
    [InlineData(":s 353 me = #club7 :clan_1 clan_2", "s", "353", "me,=,#club7", "clan_1 clan_2")]
    [InlineData(":alone", null, "", "", "")]
    [InlineData(":s  :only a trailing", null, "", "", "")]
    public void A_line_comes_apart(string line, string? nick, string command, string parameters, string trailing)
    {
        var reply = Reply.Decode(line);
        Assert.Equal(nick, reply?.Nick);
        if (reply != null)
            Assert.Equal((command, parameters, trailing), (reply.Command, string.Join(',', reply.Params), reply.Trailing));
    }

    [Theory]
    [InlineData("clan_1234", 1234)]
    [InlineData("clan_-5", -5)]
    public void A_nick_tells_the_account(string nick, long account) => Assert.Equal(account, new IrcUser(nick).AccountId);

    [Theory]
    [InlineData("guest")]
    [InlineData("a_b_3")]
    public void Other_nicks_have_a_number_that_stays(string nick)
    {
        // Two separate objects must agree on the number. For a_b_3 the 3 at the end must not be
        // taken for an account.
        Assert.Equal(new IrcUser(nick).AccountId, new IrcUser(nick).AccountId);
        Assert.NotEqual(3, new IrcUser(nick).AccountId);
    }

    [Fact]
    public void Messages_come_in_their_order_and_damaged_ones_as_text()
    {
        IrcMessage Said(string text) => new(new IrcUser("clan_1"), text);
        IrcMessage At(long ticks) => new(new IrcUser("clan_1"), new IrcJsonMessage("x", ticks));
        // The notice has the lowest ticks and still has to come last, while the history count
        // comes first; between them the chat messages go by ticks, 20 before 50.
        var (notice, late, early, count) = (Said("""{"MessageType":1,"SendTicks":1}"""), At(50), At(20), Said("HISTORYCOUNT 12"));
        var order = new List<IrcMessage> { notice, late, count, early };
        order.Sort(IrcMessage.CompareByMessageTypeNoticeLater);
        Assert.Equal([count, early, late, notice], order);
        Assert.Equal((IrcMessageType.Chat, "{not ours"), (Said("{not ours").MessageType, Said("{not ours").Text));
        // The text is compared whole, so the names, their order and the empty Text are all part of
        // what is checked.
        Assert.Equal("""{"MessageType":3,"AccountNickname":"Mina","Text":"","SendTicks":7}""",
            JsonService.Serialize(new IrcJsonMessage("", 7) { AccountNickname = "Mina" }));
    }
}
