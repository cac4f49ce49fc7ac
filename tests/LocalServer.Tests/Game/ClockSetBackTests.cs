namespace Zorv.LocalServer.Tests;

/// <summary>Two systems on one machine disagree by hours, until the network tells the time.</summary>
public sealed class ClockSetBackTests : IDisposable
{
    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    [Fact]
    public void What_was_done_while_the_clock_was_ahead_holds_nothing_up()
    {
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
        guest.Do(static call => call.Ledger.Pay(CurrencyTypes.ActionPoint, call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint)));

        guest.Now = right;
        guest.LogIn();
        guest.Now += TimeSpan.FromHours(21);
        Fight();
        guest.Send(new ArenaCumulativeTimeRewardRequest());
        Greet();
        Invite();
        Buy();
        guest.Send(new CraftRewardRequest { SlotId = 1 });
        guest.Now += TimeSpan.FromHours(3);
        Stamp(2);
        Found("Today");
        guest.Do(static call => Assert.True(call.Ledger.Snapshot.GetValue(CurrencyTypes.ActionPoint) > 0));
    }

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

    private Dictionary<long, CafeDB.CafeCharacterDB> Visitors
    {
        get
        {
            guest.Send(new CafeAckRequest());
            return guest.Ask<CafeGetInfoResponse>(new CafeGetInfoRequest()).CafeDB!.CafeVisitCharacterDBs;
        }
    }

    private void Greet() =>
        guest.Send(new CafeInteractWithCharacterRequest { CharacterId = Visitors.Values.First(static who => who.ServerId != 0).UniqueId });

    private void Invite()
    {
        var there = Visitors;
        guest.Send(new CafeSummonCharacterRequest { CharacterServerId = guest.Students.First(own => !there.ContainsKey(own.UniqueId)).ServerId });
    }

    /// <summary>All that there is of it in a day.</summary>
    private void Buy() => guest.Send(new ShopBuyMerchandiseRequest { ShopUniqueId = 2, GoodsId = 20002, PurchaseCount = 5 });

    private void Stamp(long day) => guest.Send(new AttendanceRewardRequest { DayByBookUniqueId = new() { [1] = day } });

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
