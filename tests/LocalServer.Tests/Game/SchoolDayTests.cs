/*
 * Spends days with students through a guest's requests: schedules, attendance stamps, gifts, the
 * cafe and messages. Ask returns an answer, while Refusal returns the error code, or None when the
 * request was taken. Tests read the guest's state before and after to see that a refused request
 * cost nothing. The clock stands still unless guest.Now is set, and a new day begins at four in
 * the morning, not at midnight.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Time with students: a schedule, a gift, a greeting, messages.</summary>
public sealed class SchoolDayTests : IDisposable
{
    private const long Lounge = 101, Ren = 10001;

    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    [Fact]
    public void A_zone_is_visited_once_a_day_and_its_visitors_stay_all_day()
    {
        // Visitors are drawn once for the day: three hours later the same ones must be in the same
        // zones.
        var before = guest.Ask<AcademyGetInfoResponse>(new AcademyGetInfoRequest());
        guest.Now = guest.Now.AddHours(3);
        Assert.Equivalent(before.AcademyDB!.ZoneVisitCharacterDBs,
            guest.Ask<AcademyGetInfoResponse>(new AcademyGetInfoRequest()).AcademyDB!.ZoneVisitCharacterDBs, strict: true);
        var tickets = guest.Purse.CurrencyDict[CurrencyTypes.AcademyTicket];
        // The values are copied out before the visit, to compare with afterwards.
        var favour = guest.Students.ToDictionary(student => student.UniqueId, student => student.FavorExp);

        var answer = guest.Ask<AcademyAttendScheduleResponse>(new AcademyAttendScheduleRequest { ZoneId = Lounge });
        Assert.Equal(tickets - 1, guest.Purse.CurrencyDict[CurrencyTypes.AcademyTicket]);
        Assert.Equal((15, 1), (answer.ParcelResultDB!.AcademyLocationDBs!.Single().Exp,
            answer.ParcelResultDB.AcademyLocationDBs!.Single().Rank));
        // Visitors can be students the guest doesn't own; those have no favour to check and are
        // left out. Each of the others gains at least 15.
        foreach (var visitor in before.AcademyDB.ZoneVisitCharacterDBs![Lounge].Where(visitor => favour.ContainsKey(visitor.UniqueId)))
            Assert.True(guest.Students.Single(student => student.UniqueId == visitor.UniqueId).FavorExp >= favour[visitor.UniqueId] + 15);

        Assert.Equal(WebAPIErrorCode.AcademyAlreadyAttendedSchedule, guest.Refusal(new AcademyAttendScheduleRequest { ZoneId = Lounge }));
        Assert.Equal(WebAPIErrorCode.AcademyScheduleCanNotAttend, guest.Refusal(new AcademyAttendScheduleRequest { ZoneId = 103 }));
        // Neither refusal took a ticket.
        Assert.Equal(tickets - 1, guest.Purse.CurrencyDict[CurrencyTypes.AcademyTicket]);
        guest.Now = new DateTime(2026, 3, 5, 4, 0, 0);
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new AcademyAttendScheduleRequest { ZoneId = Lounge }));
    }

    [Fact]
    public void The_first_in_a_room_is_one_of_the_players_own_while_any_are_left()
    {
        // The test reads the tables itself, so they have to be in use on its own side too, until
        // the end of the test.
        using var tables = SampleWorld.Tables.Use();
        var own = DataManager.Need<AcademyData>().VisitableCharacters.Intersect(guest.Students.Select(static student => student.UniqueId)).ToHashSet();
        Assert.NotEmpty(own);
        // Rooms are walked in the order of their keys, because the set of own students shrinks on
        // the way. A student placed in one room isn't available for the next.
        foreach (var (_, room) in guest.Ask<AcademyGetInfoResponse>(new AcademyGetInfoRequest()).AcademyDB!.ZoneVisitCharacterDBs!
            .OrderBy(static room => room.Key))
        {
            // Nobody has to be there, and strangers may come first once no own student is left.
            Assert.True(room.Count == 0 || own.Count == 0 || own.Contains(room[0].UniqueId));
            own.ExceptWith(room.Select(static visitor => visitor.UniqueId));
        }
    }

    [Fact]
    public void A_stamp_brings_what_its_board_shows_and_comes_once_a_day()
    {
        var book = guest.Greeting.AttendanceBookRewards![0];
        var stamp = new AttendanceRewardRequest { DayByBookUniqueId = new() { [book.UniqueId] = 1 } };
        var answer = guest.Ask<AttendanceRewardResponse>(stamp);
        // Compared in order, so the rewards must also be displayed in the sequence of the board.
        Assert.Equal(book.DailyRewards[1].Select(static reward => (reward.Key, reward.Amount)),
            answer.ParcelResultDB!.DisplaySequence!.Select(static given => (given.Key, given.Amount)));
        var accounts = guest.Accounts;
        // The date is new but the day isn't: one minute before four neither the old stamp nor the
        // next is given, and the account stays as it was.
        guest.Now = new DateTime(2026, 3, 5, 3, 59, 0);
        foreach (var day in new[] { 1L, 2 })
            Assert.Equal(WebAPIErrorCode.AttendanceInvalid,
                guest.Refusal(new AttendanceRewardRequest { DayByBookUniqueId = new() { [book.UniqueId] = day } }));
        Assert.Equal(accounts, guest.Accounts);
        guest.Now = new DateTime(2026, 3, 5, 4, 0, 0);
        Assert.Equal(WebAPIErrorCode.None,
            guest.Refusal(new AttendanceRewardRequest { DayByBookUniqueId = new() { [book.UniqueId] = 2 } }));
    }

    [Fact]
    public void A_gift_raises_favour_by_what_its_preview_tells()
    {
        using var tables = SampleWorld.Tables.Use();
        var gift = guest.Items.First(item => DataManager.Need<ItemData>().GetData(item.UniqueId).ItemCategory == ItemCategory.Favor);
        var ren = guest.Students.Single(student => student.UniqueId == Ren);
        var request = new ConsumeRequestDB { ConsumeServerIdAndCounts = new() { [gift.ServerId] = 2 } };
        // The preview raises the favour of the student it is given, so it works on a clone. The
        // server's result must then match it in rank and points.
        var preview = ren.Clone();
        Assert.True(CafeService.CanGiveGiftToCharacter(preview, request, guest.Items, out _, out _));

        var answer = guest.Ask<CafeGiveGiftResponse>(new CafeGiveGiftRequest { CharacterUniqueId = Ren, ConsumeRequestDB = request });
        var given = guest.Students.Single(student => student.UniqueId == Ren);
        Assert.Equal((preview.FavorRank, preview.FavorExp), (given.FavorRank, given.FavorExp));
        Assert.Equal(gift.StackCount - 2, answer.ConsumeResultDB!.UsedServerIdAndRemainingCounts![gift.ServerId]);
        // Less than one is refused, and so is the old count of the stack, which is two more than
        // are left by now.
        foreach (var count in new[] { -1, 0, gift.StackCount })
            Assert.NotEqual(WebAPIErrorCode.None,
                guest.Refusal(new CafeGiveGiftRequest
                {
                    CharacterUniqueId = Ren,
                    ConsumeRequestDB = new() { ConsumeServerIdAndCounts = new() { [gift.ServerId] = count } }
                }));
        Assert.Equal(gift.StackCount - 2, guest.Items.Single(item => item.ServerId == gift.ServerId).StackCount);
    }

    [Fact]
    public void Only_gifts_are_given_and_only_where_they_count()
    {
        const long Cake = 500, Report = 10;
        // Three cakes: two are eaten by the accepted round below, and one stays for the last, so
        // that refusal can't come from an empty stack.
        guest.Give(ParcelType.Item, Cake, 3);
        guest.Give(ParcelType.Item, Report, 50);
        long Stack(long id) => guest.Items.Single(item => item.UniqueId == id).ServerId;
        var (cake, report, ren) = (Stack(Cake), Stack(Report), guest.Student(Ren).ServerId);
        // Sends the same gifts by both ways that raise favour, in the cafe and on the student's
        // own page, so each rule is checked for both.
        WebAPIErrorCode[] Give(params (long Stack, int Count)[] gifts) =>
        [
            guest.Refusal(new CafeGiveGiftRequest
            {
                CharacterUniqueId = Ren,
                ConsumeRequestDB = new() { ConsumeServerIdAndCounts = gifts.ToDictionary(gift => gift.Stack, gift => (long)gift.Count) }
            }),
            guest.Refusal(new CharacterFavorGrowthRequest
            {
                TargetCharacterDBId = ren,
                ConsumeItemDBIdsAndCounts = gifts.ToDictionary(gift => gift.Stack, gift => gift.Count)
            }),
        ];
        var accounts = guest.Accounts;
        Assert.All(Give((report, 50)), code => Assert.Equal(WebAPIErrorCode.ItemInvalidConsumeRequest, code));
        // One wrong item spoils the whole request: the cake beside it isn't used up either.
        Assert.All(Give((cake, 1), (report, 50)), code => Assert.Equal(WebAPIErrorCode.ItemInvalidConsumeRequest, code));
        Assert.Equal(accounts, guest.Accounts);
        Assert.All(Give((cake, 1)), code => Assert.Equal(WebAPIErrorCode.None, code));

        guest.Do(call =>
        {
            var student = call.Ledger.Character(ren);
            // The highest rank depends on the student's stars, so it is looked up instead of being
            // a fixed number.
            Assert.True(FavorData.TryGetMaxFavorLevel(Ren, student.StarGrade, out var highest));
            student.FavorRank = (int)highest;
            call.Change(Books.Characters);
        });
        Assert.All(Give((cake, 1)), code => Assert.Equal(WebAPIErrorCode.CharacterFavorMaxLevelExceed, code));
    }

    [Fact]
    public void What_the_purse_has_no_room_for_stays_in_the_cafes_till()
    {
        const long Till = 83;
        using var tables = SampleWorld.Tables.Use();
        guest.Ask<CafeGetInfoResponse>(new CafeGetInfoRequest());
        // The time is set along with the amount, so that no points have grown back since.
        void Fill(long points) => guest.Do(call =>
        {
            var purse = call.Change(Books.Purse);
            purse.CurrencyDict[CurrencyTypes.ActionPoint] = points;
            purse.UpdateTimeDict[CurrencyTypes.ActionPoint] = call.Now;
        });
        // The till keeps its amounts multiplied; dividing gives whole points again.
        long Left() => guest.Ask<CafeGetInfoResponse>(new CafeGetInfoRequest()).CafeDB!.CurrencyDict[CurrencyTypes.ActionPoint]
            / CafeService.CafeProductionMultiplier;
        guest.Do(call =>
        {
            var cafe = call.Change(Books.Cafe);
            cafe.CurrencyDict[CurrencyTypes.ActionPoint] = Till * CafeService.CafeProductionMultiplier;
            cafe.UpdateTimeDict[CurrencyTypes.ActionPoint] = call.Now;
        });
        Fill(995);
        guest.Ask<CafeReceiveCurrencyResponse>(new CafeReceiveCurrencyRequest());
        // The purse takes 4 of the 83 points before it is full at 999, and 79 wait in the till.
        Assert.Equal((999L, Till - 4), (guest.Purse.CurrencyDict[CurrencyTypes.ActionPoint], Left()));
        // With a full purse nothing can be moved, and that is refused just like an empty till.
        Assert.Equal(WebAPIErrorCode.CafeProductionEmpty, guest.Refusal(new CafeReceiveCurrencyRequest()));
        Fill(100);
        guest.Ask<CafeReceiveCurrencyResponse>(new CafeReceiveCurrencyRequest());
        // Now there is room for all: 100 and 79 make 179, and the till is empty.
        Assert.Equal((100 + Till - 4, 0L), (guest.Purse.CurrencyDict[CurrencyTypes.ActionPoint], Left()));
    }

    [Fact]
    public void The_cafe_earns_grows_and_has_visitors()
    {
        var cafe = guest.Ask<CafeGetInfoResponse>(new CafeGetInfoRequest()).CafeDB!;
        Assert.NotEmpty(cafe.CafeVisitCharacterDBs);
        // Somebody who isn't visiting yet, or the invitation would prove nothing.
        var invited = guest.Students.First(student => !cafe.CafeVisitCharacterDBs.ContainsKey(student.UniqueId));
        Assert.Contains(invited.UniqueId,
            guest.Ask<CafeSummonCharacterResponse>(
                new CafeSummonCharacterRequest { CharacterServerId = invited.ServerId }).CafeDB!.CafeVisitCharacterDBs.Keys);
        Assert.Equal(15, guest.Ask<CafeInteractWithCharacterResponse>(
            new CafeInteractWithCharacterRequest { CharacterId = invited.UniqueId }).CharacterDB!.FavorExp - invited.FavorExp);
        Assert.Equal(WebAPIErrorCode.CafeAlreadyInteraction,
            guest.Refusal(new CafeInteractWithCharacterRequest { CharacterId = invited.UniqueId }));
        // The till needs time to fill; after it was emptied, the same moment has nothing more to
        // give.
        guest.Now = guest.Now.AddHours(3);
        var gold = guest.Purse.CurrencyDict[CurrencyTypes.Gold];
        guest.Ask<CafeReceiveCurrencyResponse>(new CafeReceiveCurrencyRequest());
        Assert.True(guest.Purse.CurrencyDict[CurrencyTypes.Gold] > gold);
        Assert.Equal(WebAPIErrorCode.CafeProductionEmpty, guest.Refusal(new CafeReceiveCurrencyRequest()));
    }

    [Fact]
    public void Only_messages_that_arrived_are_read_and_answered()
    {
        var ren = guest.Students.Single(student => student.UniqueId == Ren).ServerId;
        ChirrupReadRequest Read(long group, long? answer = null) =>
            new() { CharacterDBId = ren, LastReadMessageGroupId = group, ChosenMessageId = answer };
        // Neither a later message nor another thread can be read before the first one was.
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(Read(1000103)));
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(Read(1000201)));
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(Read(1000101)));
        // This answer doesn't belong to the message group it is sent for.
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(Read(1000102, 100010301)));
        Assert.Equal(100010202, guest.Ask<ChirrupReadResponse>(Read(1000102, 100010202)).ChirrupChoiceDBs!.Single().ChosenMessageId);
        // The answer that was chosen leads past this group to 1000104.
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(Read(1000103)));
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(Read(1000104)));
        // Going back to an earlier one forgets nothing.
        Assert.Equal(1000104, guest.Ask<ChirrupReadResponse>(Read(1000101)).ChirrupOutLineDB!.LatestMessageGroupId);
    }
}
