/*
 * Cuts calls short at one store access after another and then sends each finished call twice, to
 * show that an account is changed entirely or not at all. The first test runs the evening's calls
 * in order on one guest, so each builds on what the earlier ones left. Requests are made by
 * functions of the guest, because they name server ids that only its own account can tell. The
 * other two tests meet a nearly full purse: there mails stay unreceived, and gifts go on into the
 * mailbox.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Whatever happens to a call, the account is as before it or as after it, and never as after two.</summary>
public sealed class SettledOnceTests
{
    private sealed class Fault : Exception;

    private const long Stage = 1011101;

    private static long Stack(Guest guest, long item) => guest.Items.Single(stack => stack.UniqueId == item).ServerId;

    /// <summary>
    /// Takes the first of the pieces that share this id, and throws when there is none.
    /// </summary>
    private static long Piece(Guest guest, long id) => guest.Equipment.First(piece => piece.UniqueId == id).ServerId;

    /// <summary>An evening's calls, in an order in which each can be granted.</summary>
    private static IEnumerable<(string Name, Func<Guest, RequestPacket> Request)> Evening =>
    [
        ("attendance", static guest =>
            new AttendanceRewardRequest { DayByBookUniqueId = guest.Greeting.AttendanceBookRewards!.ToDictionary(static book =>
                book.UniqueId, static _ => 1L) }),
        ("mail", static guest => new MailReceiveRequest { MailServerIds =
            guest.Ask<MailListResponse>(new MailListRequest()).MailDBs!.ConvertAll(static mail => mail.ServerId) }),
        ("ten draws", static _ => new ShopBuyGacha3Request { ShopUniqueId = 1, GoodsId = 10010 }),
        ("a stage's entry", static _ => new CampaignEnterSubStageRequest { StageUniqueId = Stage, LastEnterStageEchelonNumber = 1 }),
        ("a stage's result", static guest =>
            new CampaignSubStageResultRequest { Summary = StageTests.Fought(Stage,
                guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs![0]) }),
        ("a sweep", static _ => new ContentSweepRequest { Content = ContentType.CampaignExtraStage, StageId = Stage, Count = 2 }),
        ("a level", static guest =>
            new CharacterExpGrowthRequest { TargetCharacterServerId = guest.Student(10001).ServerId,
                ConsumeRequestDB = new(new Dictionary<long, long> { [Stack(guest, 10)] = 3 }) }),
        ("a hat", static guest =>
            new EquipmentItemEquipRequest { CharacterServerId = guest.Student(10001).ServerId, EquipmentServerId = Piece(guest, 1000) }),
        ("a shop", static _ => new ShopBuyMerchandiseRequest { ShopUniqueId = 2, GoodsId = 20002, PurchaseCount = 2 }),
        ("a craft", static guest =>
            new CraftUpdateNodeLevelRequest { SlotId = 1,
                ConsumeRequestDB = new(new Dictionary<long, long> { [Stack(guest, 103)] = 12 }) }),
        ("a friend", static _ => new FriendSendFriendRequestRequest { TargetAccountId = 900_000_001 }),
        ("missions", static _ => new MissionMultipleRewardRequest { MissionCategory = MissionCategory.All }),
    ];

    [Fact]
    public void A_call_that_breaks_off_anywhere_leaves_no_trace_and_one_sent_twice_is_settled_once()
    {
        using var guest = new Guest();
        guest.Do(static call => call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 500)]));
        var (store, left) = (guest.Server.Store, 0);
        store.Accessed = () =>
        {
            // Lets as many accesses pass as left says and throws at the next: with 2, the third
            // one fails. The throw leaves -1 behind, and a negative count only falls further, so
            // the comparison after a fault runs undisturbed.
            if (left-- == 0)
                throw new Fault();
        };
        left = -1;
        foreach (var (name, make) in Evening)
        {
            // The request is made first, so whatever its own questions change is already counted
            // in the state before. It is made once and serves for all attempts.
            var (request, before) = (make(guest), guest.Accounts);
            // A call that touches the store three times fails at 0, 1 and 2 and gets through at 3,
            // which ends the loop.
            for (var access = 0; ; access++)
            {
                left = access;
                try
                {
                    guest.Send(request);
                    break;
                }
                catch (Fault)
                {
                    Assert.True(before == guest.Accounts, $"{name}, broken off at access {access}");
                }
                Assert.True(access < 200, $"{name} never ends.");
            }
            // The count may stand at 0 when the call gets through, and then the next access would
            // throw.
            left = -1;
            var after = guest.Accounts;
            // Without this, a call that did nothing would pass both other comparisons.
            Assert.True(before != after, $"{name} changed nothing.");
            guest.Send(request);
            Assert.True(after == guest.Accounts, $"{name} was settled twice.");
        }
    }

    /// <summary>"Receive all" asks for both: each fits by itself. The gems behind them fit in any case.</summary>
    [Fact]
    public void Mails_that_fit_one_by_one_are_received_as_far_as_there_is_room()
    {
        using var guest = new Guest();
        guest.Do(static call =>
        {
            // Emptied first, so that mails[0] to mails[2] below are the three sent here, in this
            // order.
            call.Change(Books.Mails).Clear();
            call.Send(MailType.System, [new ParcelInfo(CurrencyTypes.ActionPoint, 600)]);
            call.Send(MailType.System, [new ParcelInfo(CurrencyTypes.ActionPoint, 600)]);
            call.Send(MailType.System, [new ParcelInfo(CurrencyTypes.GemBonus, 50)]);
        });
        var (points, gems) = (Has(CurrencyTypes.ActionPoint), Has(CurrencyTypes.GemBonus));
        var mails = guest.Ask<MailListResponse>(new MailListRequest()).MailDBs!.ConvertAll(static mail => mail.ServerId);
        // The first id is sent twice but counts once. The first 600 points fit, another 600 would
        // go past the 999 seen in the next test, and the gems behind them still come through: a
        // mail without room does not stop the rest.
        Assert.Equal([mails[0], mails[2]],
            guest.Ask<MailReceiveResponse>(new MailReceiveRequest { MailServerIds = [mails[0], .. mails] }).MailServerIds);
        Assert.Equal((points + 600, gems + 50), (Has(CurrencyTypes.ActionPoint), Has(CurrencyTypes.GemBonus)));
        // Asked for alone, the mail without room is an error and not an empty answer.
        Assert.Equal(WebAPIErrorCode.InventoryAlreadyFull, guest.Refusal(new MailReceiveRequest { MailServerIds = [mails[1]] }));
        guest.Do(static call => call.Send(MailType.System, [new ParcelInfo(CurrencyTypes.GemBonus, 50)]));
        var latest = guest.Ask<MailListResponse>(new MailListRequest()).MailDBs![^1].ServerId;
        // The first one waits no more.
        Assert.Equal([latest], guest.Ask<MailReceiveResponse>(new MailReceiveRequest { MailServerIds = [mails[0], latest] }).MailServerIds);
        // A mail already received is passed over beside a valid one, but refused when nothing else
        // is asked for.
        Assert.Equal(WebAPIErrorCode.MailReceiveRequestInvalid, guest.Refusal(new MailReceiveRequest { MailServerIds = [mails[0]] }));
        Assert.Equal(mails[1], Assert.Single(guest.Ask<MailListResponse>(new MailListRequest()).MailDBs!).ServerId);

        long Has(CurrencyTypes type) => guest.Purse.CurrencyDict[type];
    }

    /// <summary>A task's points and those of a new level may come while the purse is nearly full.</summary>
    [Fact]
    public void What_the_purse_has_no_room_for_waits_in_the_mailbox()
    {
        using var guest = new Guest();
        guest.Do(static call =>
        {
            call.Change(Books.Purse).CurrencyDict[CurrencyTypes.ActionPoint] = 990;
            // Of these 20 points 9 fit under 999, and 11 are left for the mailbox.
            call.Ledger.Give([new ParcelInfo(CurrencyTypes.ActionPoint, 20)]);
            call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 0, 10)]);
        });
        Assert.Equal(999, guest.Purse.CurrencyDict[CurrencyTypes.ActionPoint]);
        // The purse is full after the first gift, so the level's 62 points go to the mailbox
        // whole, in a mail of their own.
        guest.Do(static call => Assert.Equal([11, 62], call.Read(Books.Mails).Where(static mail => mail.Type == MailType.InventoryFull)
            .Select(static mail => Assert.Single(mail.ParcelInfos!).Amount)));
    }
}
