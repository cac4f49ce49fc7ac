/*
 * Tests what stands around the lobby: the reader that turns an operator's HTML page into blocks,
 * the turn of a character's poses and memories, the offers to exchange surplus items, and the
 * switches of the ID card. The pose and item tests put rows into TablesInMemory, load the data
 * classes from them, and then fill a list of the ZorvAccount singleton. They empty that list again
 * at the end, because the account outlives the test. Only the card test opens a screen.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class LobbyTests : ScreenTest
{
    private static readonly Uri Page = new("http://school.test/pages/welcome.html");

    [Fact]
    public void A_page_of_the_operator_is_read_into_paragraphs()
    {
        // The sample holds one trap for each rule. A space in an address is escaped, a run of
        // spaces shrinks to one, and a br becomes a line break within its paragraph. Addresses are
        // resolved against Page, so "../shop.html" seen from /pages/ becomes /shop.html. The link
        // with a javascript address is dropped together with its text.
        var blocks = PageReader.Read("""
            <!DOCTYPE html><html><head><title>Hello &amp; welcome</title></head><body>
            <img src="a b.png"><h1>Morning</h1><p>One<br>two   three</p><ul><li>first</li></ul><hr>
            <a href="../shop.html">the shop</a><a href="javascript:steal()">no</a></body></html>
            """, Page, out var title)!;
        Assert.Equal("Hello & welcome", title);
        Assert.Equal(
            [
                new(PageBlockKind.Picture, "", "http://school.test/pages/a%20b.png"), new(PageBlockKind.Heading, "Morning"),
                new(PageBlockKind.Text, "One\ntwo three"),
                new(PageBlockKind.Item, "first"), new(PageBlockKind.Rule, ""),
                new(PageBlockKind.Link, "the shop", "http://school.test/shop.html"),
            ], blocks);
    }

    /// <summary>
    /// Read answers null for the whole page as soon as it holds a script or a form, even if a
    /// readable paragraph stands beside it.
    /// </summary>
    [Theory]
    [InlineData("<p>fine</p><script>steal()</script>", "what runs")]
    [InlineData("<form><input></form>", "what asks")]
    public void Pages_that_are_more_than_text_are_left_to_the_browser(string html, string why) =>
        Assert.True(PageReader.Read(html, Page, out _) == null, why);

    /// <summary>
    /// Index and isMemory together say what is shown now, and the index counts from 0 within its
    /// own kind. With a second pose and one memory the turn goes pose 0, pose 1, memory 0, pose 0.
    /// With two memories, memory 1 is the last and leads back to pose 0.
    /// </summary>
    [Theory]
    [InlineData(false, 0, 0, false, 0, false, "a single pose stays")]
    [InlineData(true, 1, 0, false, 1, false, "to her second pose")]
    [InlineData(true, 1, 1, false, 0, true, "then to the memory")]
    [InlineData(true, 1, 0, true, 0, false, "and back")]
    [InlineData(false, 2, 1, true, 0, false, "from the last memory")]
    public void She_turns_through_her_poses_and_memories(bool hasSecondPose, int memories, int index, bool isMemory, int nextIndex,
        bool nextIsMemory, string why)
    {
        using var tables = new TablesInMemory();
        // Both memories belong to character 5, and the dialog row differs between the cases only
        // in its category: UILobby2 stands for a second pose. How many memories the player owns is
        // set in the account below.
        tables.WithConstants().With("MemoryLobby",
            [.. Enumerable.Range(1, 2).Select(static id => (object)new { Id = (long)id, CharacterId = 5L })])
            .With("CharacterDialog", new
            {
                CharacterId = 5L,
                DialogCategory = hasSecondPose ? DialogCategory.UILobby2
                : DialogCategory.UILobby,
                GroupId = 1L
            });
        tables.Load<ConstData>();
        tables.Load<MemoryLobbyData>();
        tables.Load<CharacterDialogData>();
        var owned = ZorvAccount.Instance.MemoryLobbyList;
        owned.Clear();
        owned.AddRange(Enumerable.Range(1, memories).Select(static id => new MemoryLobbyDB { MemoryLobbyUniqueId = id }));
        Assert.True((nextIndex, nextIsMemory) == UILobbyService.RotateLobbySpineIndex(5, index, isMemory), why);
        owned.Clear();
    }

    /// <summary>
    /// Nothing is offered below 9000. From there the surplus over 5000 goes, rounded up to whole
    /// batches: 9003 leaves 4003, so 401 batches of 10 take 4010. In the fourth case the first rule
    /// yields 400, which lifts the better item from 8700 to 9100. The second rule then takes 4100
    /// in batches of 4, for 1025.
    /// </summary>
    [Theory]
    [InlineData(8999, 0, "", "too few")]
    [InlineData(9000, 0, "10:4000>400", "down to what is kept")]
    [InlineData(9003, 0, "10:4010>401", "whole batches")]
    [InlineData(9000, 8700, "10:4000>400 11:4100>1025", "what one rule makes counts for the next")]
    [InlineData(0, 9000, "11:4000>1000", "the second alone")]
    public void Too_many_plain_things_are_offered_for_better_ones(long plain, long better, string offers, string why)
    {
        using var tables = new TablesInMemory();
        // Three items are needed for two rules, since the rule for item 11 yields item 12.
        tables.With("Item", [.. Enumerable.Range(10, 3).Select(static id => (object)new { Id = (long)id })])
            .With("ParcelAutoSynth", Rule(10, 10), Rule(11, 4));
        tables.Load<ItemData>();
        var items = ZorvAccount.Instance.ItemInventory;
        items.Sync(new ItemDB[] { new() { ServerId = 1, UniqueId = 10, StackCount = plain },
            new() { ServerId = 2, UniqueId = 11, StackCount = better } }, true);
        Assert.True(offers == string.Join(" ", SynthesisOffer.Find()
            .Select(static offer => $"{offer.ToExchange.Key.Id}:{offer.ToExchange.Amount}>{offer.Result.Amount}")), why);
        // The stacks lie in the account's inventory, where a later test would find them.
        items.Sync(Array.Empty<ItemDB>(), true);

        // Takes a batch of one item for a single piece of the item with the next id. Both rules
        // share the limits, so the cases differ only in stock and batch size.
        static object Rule(long id, long amount) => new
        {
            RequireParcelType = ParcelType.Item,
            RequireParcelId = id,
            RequireParcelAmount = amount,
            SynthStartAmount = 9000L,
            SynthEndAmount = 5000L,
            ResultParcelType = ParcelType.Item,
            ResultParcelId = id + 1,
            ResultParcelAmount = 1L,
        };
    }

    [Fact]
    public void The_switches_of_a_card_and_the_one_for_all_agree()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants();
        tables.Load<ConstData>();
        tables.Load<CharacterData>();
        var edit = Open<UIPopup_IdCard_Edit>();
        ZorvToggle[] toggles = [edit.accountLevelToggle, edit.friendCodeToggle, edit.raidRankingToggle, edit.arenaRankingToggle];
        // All four have to be on before selectAll follows. Switching one off must take selectAll
        // back without touching the other three, which the flag below shows.
        foreach (var toggle in toggles)
            toggle.Value = true;
        Assert.True(edit.selectAll.Value, "the fourth one makes all");
        edit.friendCodeToggle.Value = false;
        Assert.False(edit.selectAll.Value);
        Assert.Equal(FriendShowToggleFlag.All & ~FriendShowToggleFlag.FriendCode, edit.GetCurrentFlag());
        // Now the other direction: selectAll sets the four switches, both on and off.
        edit.selectAll.Value = true;
        Assert.Equal(FriendShowToggleFlag.All, edit.GetCurrentFlag());
        edit.selectAll.Value = false;
        Assert.Equal(FriendShowToggleFlag.None, edit.GetCurrentFlag());
    }
}
