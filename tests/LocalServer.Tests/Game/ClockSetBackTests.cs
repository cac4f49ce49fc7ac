/*
 * Lives through a stretch of time with the clock ahead, sets it back, and checks that what was
 * done meanwhile blocks nothing. Each test moves guest.Now forward, logs in, acts, restores the
 * old time and logs in again before it repeats or inspects those deeds. The login after each move
 * belongs to the pattern, since that is where the tests let the server meet the new time. The
 * private helpers at the end each play one daily deed through ordinary requests, so the first test
 * can run them on both sides of the jump.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Two systems on one machine disagree by hours, until the network tells the time.</summary>
public sealed class ClockSetBackTests : IDisposable
{
    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    [Fact]
    public void What_was_done_while_the_clock_was_ahead_holds_nothing_up()
    {
        // The fights need a team, so Adventure team 1 gets the first student as its leader and
        // sole member; the zeros are empty slots.
        guest.Do(static call =>
        {
            call.Change(Books.Account).Level = 30;
            var team = call.Change(Books.Echelons).First(static team => team is { EchelonType: EchelonType.Adventure, EchelonNumber: 1 });
            team.LeaderServerId = call.Read(Books.Characters)[0].ServerId;
            team.MainSlotServerIds = [team.LeaderServerId, 0, 0, 0];
        });
        var right = guest.Now;
        guest.Now += TimeSpan.FromDays(20);
        guest.LogIn();
        guest.Send(new ArenaEnterLobbyRequest());
        Fight();
        Greet();
        Invite();
        Buy();
        Stamp(1);
        Craft();
        Found("Tomorrow");
        // Pays away the whole balance while the clock is ahead, so the last check for more than
        // zero only passes with points gained afterwards.
        guest.Do(static call => call.Ledger.Pay(CurrencyTypes.ActionPoint, call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint)));

        guest.Now = right;
        guest.LogIn();
        // The jump was 20 days, so 21 hours after the return it is still 19 days and 3 hours
        // before the moment of the first round.
        guest.Now += TimeSpan.FromHours(21);
        Fight();
        guest.Send(new ArenaCumulativeTimeRewardRequest());
        Greet();
        Invite();
        Buy();
        guest.Send(new CraftRewardRequest { SlotId = 1 });
        // 21 and 3 hours make a full day since the return, which the founder's wait and the second
        // stamp need.
        guest.Now += TimeSpan.FromHours(3);
        Stamp(2);
        Found("Today");
        guest.Do(static call => Assert.True(call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint) > 0));
    }

    /// <summary>On Sunday evening it was Monday there, and a new week.</summary>
    [Fact]
    public void Helpers_friends_and_the_stalls_of_a_fair_wait_no_longer_either()
    {
        const long Fair = 81803, Patient = 900_000_002;
        var right = guest.Now = new(2026, 3, 15, 22, 0, 0);
        // The range gives stages 1011101 to 1011105, each with its first clear reward already
        // received.
        guest.Do(static call =>
        {
            // As far as the fair asks for.
            call.Change(Books.Stages).Histories.AddRange(Enumerable.Range(1, 5).Select(stage => new CampaignStageHistoryDB
            {
                StageUniqueId = 1011100 + stage,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = call.Now,
            }));
            // Two purchases must be paid from these 400, one on each side of the jump.
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, 8180, 400)]);
        });
        // Returns the error code instead of expecting success, so that a purchase can be tested
        // for None as well as for the limit.
        WebAPIErrorCode BuyPass() => guest.Refusal(new EventContentShopBuyMerchandiseRequest
        {
            EventContentId = Fair,
            ShopUniqueId = 8181103,
            GoodsUniqueId = 818011,
            PurchaseCount = 1,
        });

        // Sunday 22:00 plus 8 hours is Monday 06:00.
        guest.Now = right.AddHours(8);
        guest.LogIn();
        // A tuple is evaluated from left to right: the first purchase uses up the limit and the
        // second meets it.
        Assert.Equal((WebAPIErrorCode.None, WebAPIErrorCode.ShopExceedPurchaseCountLimit), (BuyPass(), BuyPass()));
        guest.Do(static call => call.Change(Books.Rents).Add(new() { AssistCharacterDBId = 1, RentDate = call.Now }));
        guest.Send(new FriendSendFriendRequestRequest { TargetAccountId = Patient });

        guest.Now = right;
        guest.LogIn();
        // Monday 05:00, which lies in the new week but still an hour before the purchase, the loan
        // and the friend request were dated.
        guest.Now = right.AddHours(7);
        var resting = guest.Ask<ClanAllAssistListResponse>(new ClanAllAssistListRequest { EchelonType = EchelonType.Raid })
            .AssistCharacterRentHistoryDBs!;
        var asked = guest.Ask<FriendListResponse>(new FriendListRequest()).SentRequestFriendDBs!;
        Assert.Equal((0, 0, WebAPIErrorCode.None), (resting.Count, asked.Length, BuyPass()));
    }

    [Fact]
    public void Neighbours_ask_for_a_place_and_answer_by_the_right_clock()
    {
        const long Lighthouse = 2;
        WhileAhead(new ClanCreateRequest { ClanNickName = "Tomorrow", ClanJoinOption = ClanJoinOption.Permission });
        // One hour by the right clock must bring an applicant, although the club was founded 20
        // days later than that.
        guest.Now += TimeSpan.FromHours(1);
        Assert.Single(guest.Ask<ClanApplicantResponse>(new ClanApplicantRequest()).ClanMemberDBs!);

        guest.Send(new ClanDismissRequest());
        // Whoever closes a club has to wait a day before the next one.
        guest.Now += TimeSpan.FromDays(1);
        WhileAhead(new ClanJoinRequest { ClanDBId = Lighthouse });
        guest.Now += TimeSpan.FromMinutes(10);
        Assert.Equal(ClanSocialGrade.Member, guest.Ask<ClanLobbyResponse>(new ClanLobbyRequest()).AccountClanMemberDB!.ClanSocialGrade);

        // Does a single deed 20 days ahead and returns to the very time it started from, with a
        // login after either move.
        void WhileAhead(RequestPacket deed)
        {
            var right = guest.Now;
            guest.Now += TimeSpan.FromDays(20);
            guest.LogIn();
            guest.Send(deed);
            guest.Now = right;
            guest.LogIn();
        }
    }

    /// <summary>
    /// The inner request for part 1 is sent first, as its answer supplies the battle that part 2
    /// hands back.
    /// </summary>
    private void Fight()
    {
        var opponent = guest.Ask<ArenaOpponentListResponse>(new ArenaOpponentListRequest()).OpponentUserDBs![0];
        guest.Send(new ArenaSyncEchelonSettingTimeRequest());
        guest.Send(new ArenaEnterBattlePart2Request
        {
            ArenaBattleDB = guest.Ask<ArenaEnterBattlePart1Response>(new ArenaEnterBattlePart1Request
            {
                OpponentRank = opponent.Rank,
                OpponentAccountServerId = opponent.AccountServerId,
            }).ArenaBattleDB,
        });
    }

    /// <summary>
    /// Each read sends two requests, so callers that need the visitors twice should keep the
    /// result. The keys are the students' UniqueIds.
    /// </summary>
    private Dictionary<long, CafeDB.CafeCharacterDB> Visitors
    {
        get
        {
            guest.Send(new CafeAckRequest());
            return guest.Ask<CafeGetInfoResponse>(new CafeGetInfoRequest()).CafeDB!.CafeVisitCharacterDBs;
        }
    }

    /// <summary>
    /// Visitors with a ServerId of 0 are passed over.
    /// </summary>
    private void Greet() =>
        guest.Send(new CafeInteractWithCharacterRequest { CharacterId = Visitors.Values.First(static who => who.ServerId != 0).UniqueId });

    /// <summary>
    /// Takes the first own student who isn't in the cafe yet, as one who is there already would be
    /// no new guest.
    /// </summary>
    private void Invite()
    {
        var there = Visitors;
        guest.Send(new CafeSummonCharacterRequest { CharacterServerId = guest.Students.First(own => !there.ContainsKey(own.UniqueId)).ServerId });
    }

    /// <summary>All that there is of it in a day.</summary>
    private void Buy() => guest.Send(new ShopBuyMerchandiseRequest { ShopUniqueId = 2, GoodsId = 20002, PurchaseCount = 5 });

    private void Stamp(long day) => guest.Send(new AttendanceRewardRequest { DayByBookUniqueId = new() { [1] = day } });

    /// <summary>
    /// Gives just the 12 items that the node consumes, then keeps to the order level, node, start.
    /// The slot is left running for a later CraftRewardRequest.
    /// </summary>
    private void Craft()
    {
        guest.Give(ParcelType.Item, 103, 12);
        guest.Send(new CraftUpdateNodeLevelRequest
        {
            SlotId = 1,
            ConsumeRequestDB = new(new Dictionary<long, long> { [guest.Items.First(static item => item.UniqueId == 103).ServerId] = 12 }),
        });
        guest.Send(new CraftSelectNodeRequest { SlotId = 1 });
        guest.Send(new CraftBeginProcessRequest { SlotId = 1 });
    }

    /// <summary>A closed club's leader waits for a day.</summary>
    private void Found(string name)
    {
        guest.Send(new ClanCreateRequest { ClanNickName = name, ClanJoinOption = ClanJoinOption.Free });
        guest.Send(new ClanDismissRequest());
    }
}
