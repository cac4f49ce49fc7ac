/*
 * Checks the rules by which accounts, tickets, items, recipes, craft nodes and default settings
 * turn table rows into results. The tests fill the in-memory tables, load the accessors in the
 * order the code under test needs, and compare with small sums or lists that can be followed by
 * hand. Accessors are registered statically, so Dispose clears the tables after each test and the
 * class shares a collection with the other table tests.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class EconomyTableTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    [Fact]
    public void Experience_counts_from_the_start_of_a_level()
    {
        // The table goes one level past the limit of 4 set in the constants, which shows that the
        // constant and not the last row ends the climb: level 4 has no next level although a row
        // for 5 exists.
        tables.WithConstants(new { AccountMaxLevel = 4 })
            .With("AccountLevel", [.. Enumerable.Range(1, 5)
                .Select(level => new { Id = (long)level, Level = (long)level, Exp = level * 100L })]);
        tables.Load<ConstData>();
        var levels = tables.Load<AccountExpInfoData>();
        // Levels 3 and 4 cost 300 and 400; adding the 20 reached and taking off the 50 already
        // held gives 670. Within one level the difference may be negative, as the next check
        // shows.
        Assert.Equal(300 + 400 + 20 - 50, levels.GetExpDiff(3, 50, 5, 20));
        Assert.Equal(-30, levels.GetExpDiff(3, 50, 3, 20));
        Assert.Equal((true, false), (levels.HasNextLevel(3), levels.HasNextLevel(4)));
        // At the highest level experience stops one short of the level's cost, 400 - 1 = 399.
        // Below that level no amount counts as full.
        Assert.Equal((false, false, true), (levels.IsMaxLevelExp(3, 9999), levels.IsMaxLevelExp(4, 398), levels.IsMaxLevelExp(4, 399)));
    }

    [Fact]
    public void The_ticket_that_expires_first_is_used_first()
    {
        static object Ticket(long id, string expiry) => new { Id = id, GachaTicket = "Normal", ExpirationDateTime = expiry };
        // On 1 May ticket 4 is already out, since its expiry is the very moment asked about, and
        // ticket 5 is left out because its date can't be read. Ticket 1 has no expiry and comes
        // after those that do. Asking for None finds nothing, even with item 6 there.
        tables.With("Item", Ticket(1, ""), Ticket(2, "2024-06-01"), Ticket(3, "2024-05-02"), Ticket(4, "2024-05-01"), Ticket(5, "soon"),
            new { Id = 6L });
        var items = tables.Load<ItemData>();
        Assert.True(items.TryGetAvailableGachaTickets(new(2024, 5, 1), GachaTicketType.Normal, out var ids));
        Assert.Equal([3, 2, 1], ids!);
        Assert.False(items.TryGetAvailableGachaTickets(new(2024, 5, 1), GachaTicketType.None, out _));
    }

    [Fact]
    public void What_is_used_at_once_gives_what_it_holds()
    {
        static object Box(long id, long content) =>
            new { Id = id, ImmediateUse = true, UsingResultParcelType = "Item", UsingResultId = content, UsingResultAmount = 2L };
        // Boxes are opened until something is reached that isn't used at once: 5 of item 1 give 10
        // of item 2, and those give 20 of item 3. Items 4 and 5 hold each other, which must end in
        // an exception and not in an endless loop.
        tables.With("Item", Box(1, 2), Box(2, 3), new { Id = 3L }, Box(4, 5), Box(5, 4));
        tables.Load<ItemData>();
        var parcel = Assert.IsType<ItemDB>(ParcelService.CreateParcel(new ParcelInfo(ParcelType.Item, 1, 5)));
        Assert.Equal((3, 20), (parcel.UniqueId, parcel.StackCount));
        Assert.Throws<DataException>(() => ParcelService.CreateParcel(new ParcelInfo(ParcelType.Item, 4, 1)));
    }

    [Fact]
    public void A_choice_gives_what_its_group_holds()
    {
        // Recipe 7 skips its None entry and keeps the item 2. Recipe 8 is a choice, so its results
        // come from group 3, where the None row counts too and makes two; its own parcel 9 is
        // ignored.
        tables.With("RecipeSelectionGroup", new { RecipeSelectionGroupId = 3L, ParcelType = "Item", ParcelId = 1L },
            new { RecipeSelectionGroupId = 3L, ParcelType = "None" })
            .With("Recipe", new
            {
                Id = 7L,
                RecipeType = "Craft",
                ParcelType = new[] { "None", "Item" },
                ParcelId = new[] { 1L, 2L },
                ResultAmountMin = new[] { 1L, 1L },
                ResultAmountMax = new[] { 1L, 1L }
            },
                new
                {
                    Id = 8L,
                    RecipeType = "SelectionItem",
                    RecipeSelectionGroupId = 3L,
                    ParcelType = new[] { "Item" },
                    ParcelId = new[] { 9L }
                })
            .With("Item", new { Id = 50L, UsingResultParcelType = "Recipe", UsingResultId = 8L, UsingResultAmount = 4L });
        tables.Load<EquipmentItemData>();
        tables.Load<CafeData>();
        var items = tables.Load<ItemData>();
        var recipes = tables.Load<RecipeData>();
        // Runs after the recipes are loaded, because item 50 leads to recipe 8 and is then found
        // by what that recipe's group offers, with its own amount of 4.
        items.DataPreprocessing();
        Assert.Equal(2, recipes.GetCraftData(7).ResultInfos.Single().Key.Id);
        Assert.Equal(2, recipes.GetCraftData(8).ResultInfos.Count);
        Assert.Equal(4, items.GetCanUseItemDataInfos(ParcelType.Recipe, ParcelType.Item, 1).Single().ObtainableResultList[0].Amount);
        Assert.Empty(items.GetCanUseItemDataInfos(ParcelType.Recipe, ParcelType.Item, 9));
        Assert.True(items.TryGetConsumableItemBaseExcel(ParcelType.Item, 50, out _));
    }

    [Fact]
    public void Craft_nodes_without_groups_belong_to_the_base_only()
    {
        // Node 2 is dropped because it has no group and a tier above 0, while node 1 may lack one
        // at tier 0 and is the base node.
        tables.With("GachaCraftNode", new { ID = 1L, Tier = 0L }, new { ID = 2L, Tier = 1L }, new { ID = 3L, Tier = 1L })
            .With("GachaCraftNodeGroup", new { NodeId = 3L, GachaGroupId = 8L, ProbWeight = 10L },
                new { NodeId = 3L, GachaGroupId = 8L, ProbWeight = 20L });
        var crafts = tables.Load<CraftData>();
        Assert.Equal([1, 3], crafts.GachaCraftNodeExcelInfos.Select(node => node.Id));
        // The unknown node 9 is passed over, and naming node 3 twice gives two tables. Of two
        // weights for the same group the later one, 20, replaces the earlier and is not added to
        // it.
        Assert.Equal([20, 20], crafts.GetCraftNodeAppearanceProbTable([9, 3, 3]).Select(weights => weights[8]));
        Assert.Equal(1, crafts.GetBaseNodeId());
    }

    [Fact]
    public void A_new_account_gets_its_team_and_its_letters()
    {
        tables.With("DefaultEchelon", new { EchlonId = 1, LeaderId = 11L, MainId = new[] { 11L, 12L }, SupportId = new[] { 21L } })
            .With("DefaultMail", new { Id = 1L, MailSendPeriodFrom = "2024-01-01", MailSendPeriodTo = "2024-02-01" },
                new { Id = 2L, MailSendPeriodFrom = "soon" })
            .With("DefaultParcel", new { ParcelType = "Currency", ParcelId = 1L, ParcelAmount = 500L },
                new { ParcelType = "Item", ParcelId = 9L, ParcelAmount = 1L });
        tables.Load<CafeData>();
        var start = tables.Load<DefaultSettingData>();
        // The pairs join a character's id to its server id. Character 12 is in the default team
        // but not among the pairs, so its slot is 0, and the lists are filled with zeros to four
        // main and two support slots.
        var team = start.EchelonDBCreate(1, 5, [(11, 101), (21, 201)]);
        Assert.Equal((101, 0), (team.LeaderServerId, team.TSSServerId));
        Assert.Equal([101, 0, 0, 0], team.MainSlotServerIds!);
        Assert.Equal([201, 0], team.SupportSlotServerIds!);
        // A letter is sent from its first moment on and no longer at its last. The one whose date
        // can't be read is not given out.
        Assert.True(start.TryGetDefaultMailDBs(new(2024, 1, 1), out var mails) && mails.Single().Id == 1);
        Assert.False(start.TryGetDefaultMailDBs(new(2024, 2, 1), out _));
        Assert.Equal(500, start.GetDefaultCurrency().CurrencyDict![CurrencyTypes.Gold]);
        Assert.Throws<DataException>(() => start.GetDefaultRepresentCharacterServerId([(0, 7)]));
    }
}
