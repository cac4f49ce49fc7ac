/*
 * Checks what the server hands a player with a fresh account, what it refuses a player without
 * one, and what a single login call brings along. Each test builds and disposes its own Guest and
 * works through it: Ask returns a typed answer, Refusal the error code of a request. The second
 * test depends on its order, since the refusals and the unchanged accounts are checked before an
 * account is created. The third finds the parts of the login answer by reflection, so a newly
 * added part is covered without touching the request list.
 */
namespace Zorv.LocalServer.Tests;

public sealed class NewAccountTests
{
    [Fact]
    public void A_new_account_has_a_team_a_purse_and_the_first_stamps_to_collect()
    {
        using var guest = new Guest();
        var purse = guest.Purse;
        Assert.Equal(1, purse.AccountLevel);
        // A currency may stand at zero here, but its entry must exist, and its update time must
        // equal the guest's clock exactly, not roughly.
        Assert.All(CurrencyValue.DBCurrencyTypes,
            type => Assert.True(purse.CurrencyDict.ContainsKey(type) && purse.UpdateTimeDict[type] == guest.Now));
        Assert.True(purse.CurrencyDict[CurrencyTypes.Gold] > 0 && purse.CurrencyDict[CurrencyTypes.AcademyTicket] > 0);
        var students = guest.Students;
        Assert.Equal(5, students.Count);
        // The comparison covers the length too: three slots, each zero, so an empty or shorter
        // list fails.
        Assert.All(students, student => Assert.Equal([0, 0, 0], student.EquipmentServerIds));
        var teams = guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!;
        // Order counts here: Adventure has to come before Scenario.
        Assert.Equal([EchelonType.Adventure, EchelonType.Scenario], teams.Select(team => team.EchelonType));
        // Both sides are sorted first, so each team must hold the same five students while their
        // places in it are free.
        Assert.All(teams, team => Assert.Equal(students.Select(student => student.ServerId).Order(), team.AllCharacterServerIds.Order()));
        Assert.Contains(students, student => student.ServerId == guest.Greeting.AccountDB!.RepresentCharacterServerId);
        // The histories must name the same books as the rewards, in the same order, even before a
        // stamp is taken.
        Assert.Equal(guest.Greeting.AttendanceBookRewards!.Select(book => book.UniqueId),
            guest.Greeting.AttendanceHistoryDBs!.Select(history => history.AttendanceBookUniqueId));
        Assert.NotEmpty(guest.Greeting.MissionProgressDBs!);
    }

    [Fact]
    public void Without_an_account_nothing_is_written_or_read()
    {
        using var guest = new Guest();
        guest.Come(publisherAccount: 2);
        var accounts = guest.Accounts;
        // The list mixes writes, such as the nickname, with reads, such as the friend list. A
        // login sync must be refused as a whole, although it only wraps another call.
        foreach (var request in new RequestPacket[]
        {
            new AccountNicknameRequest { Nickname = "Mina" }, new AccountBirthDayRequest { BirthDay = new(2000, 1, 1) },
            new AccountSetTutorialRequest { TutorialIds = [1] }, new FriendListRequest(), new AcademyGetInfoRequest(),
            new CafeGetInfoRequest(), new AccountAuthRequest(), new AccountLoginSyncRequest { SyncProtocols = [Protocol.Cafe_Get] },
        })
            Assert.True(guest.Refusal(request) == WebAPIErrorCode.AccountAuthNotCreated, $"{request.Protocol}");
        // Has to be compared before the AccountCreateRequest below, which is accepted.
        Assert.Equal(accounts, guest.Accounts);
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new ProofTokenRequestQuestionRequest()));
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new AccountCreateRequest()));
    }

    [Fact]
    public void The_login_brings_every_list_at_once_and_no_two_things_share_a_number()
    {
        using var guest = new Guest();
        var sync = guest.Ask<AccountLoginSyncResponse>(new AccountLoginSyncRequest
        {
            SyncProtocols = [Protocol.Cafe_Get, Protocol.Account_CurrencySync, Protocol.Character_List, Protocol.Equipment_List,
                Protocol.Item_List, Protocol.Echelon_List, Protocol.MemoryLobby_List,
                Protocol.Campaign_List, Protocol.Arena_Login, Protocol.Raid_Login, Protocol.Craft_List, Protocol.Clan_Login,
                Protocol.Chirrup_OutLine, Protocol.Scenario_List,
                Protocol.Shop_GachaRecruitList, Protocol.TimeAttackDungeon_Login, Protocol.CharacterGear_List,
                Protocol.EventContent_PermanentList, Protocol.EliminateRaid_Login],
        });
        // Collects the nested answers that stayed null. The three names expected below are
        // compared in the order GetProperties returns them, so a part that is newly filled or
        // newly missing fails the test.
        var left = typeof(AccountLoginSyncResponse).GetProperties()
            .Where(field => field.PropertyType.IsSubclassOf(typeof(ResponsePacket)) && field.GetValue(sync) == null)
            .Select(field => field.Name);
        Assert.Equal([nameof(AccountLoginSyncResponse.AttachmentGetResponse), nameof(AccountLoginSyncResponse.AttachmentEmblemListResponse),
            nameof(AccountLoginSyncResponse.ContentSweepMultiSweepPresetListResponse)], left);
        var numbers = sync.CharacterListResponse!.CharacterDBs!.Select(student => student.ServerId)
            .Concat(sync.ItemListResponse!.ItemDBs!.Select(item => item.ServerId))
            .Concat(sync.CafeGetInfoResponse!.CafeDB!.FurnitureDBs.Select(piece => piece.ServerId)).ToArray();
        // Numbers are pooled over students, items and furniture: 7, 8 and 7 would give a length of
        // 3 against 2 distinct ones and fail, even if the two sevens came from different lists.
        Assert.Equal(numbers.Length, numbers.Distinct().Count());
        Assert.All(numbers, number => Assert.InRange(number, 1, int.MaxValue));
    }
}
