/*
 * Plays logins against the test server and compares what the client's account holds afterwards,
 * read out as text by SecondLook. One test fills account 1, enters account 2 on top of it and
 * expects the same picture as a second, ordinary login of account 2. Another follows a single
 * field through the same change of players. The last spoils the lists of one login answer in turn,
 * applies that answer to a fresh account and looks for anything else that went missing.
 */
using System.Collections;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>What a client makes of a login's lists, whichever account played on it before and whatever stands in them.</summary>
[Collection(World.Collection)]
public sealed class LoginListTests : PlayedByCalls
{
    /// <summary>
    /// Stray writes this into ids. The last test holds only as long as no table has an entry with
    /// this id.
    /// </summary>
    private const long Unknown = 987654321;

    [Fact]
    public void Nothing_of_the_last_player_is_left()
    {
        // Stands in for the server's own handler, so that one call hands out what the steps below
        // use, such as item 103 for crafting.
        play.Server.On<CommonCheatRequest, CommonCheatResponse>(static (call, _) =>
        {
            call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 5000), new ParcelInfo(CurrencyTypes.GemBonus, 9000),
                new ParcelInfo(ParcelType.Item, 103, 50)]);
            return new();
        });
        Enter(1);
        play.Ask<CommonCheatRequest, CommonCheatResponse>(new());
        // The account is entered again after the gifts; the craft step throws if item 103 isn't in
        // the client's inventory by then.
        Enter(1);
        Run<AttendanceRewardNetworkTask>(static task =>
            task.Req.DayByBookUniqueId = Account.Attendance.AttendanceBookRewards.ToDictionary(static book => book.UniqueId,
                static _ => 1L));
        Run<ShopBuyGacha3NetworkTask>(static task => (task.ShopUniqueId, task.MerchandiseUniqueId) = (1, 10010));
        Run<CampaignEnterSubStageNetworkTask>(static task =>
            (task.StageInfo, task.EchelonNumber) = (DataManager.Need<CampaignData>().GetStageInfo(1011101), 1));
        Run<CampaignSubStageResultNetworkTask>(static task =>
            task.Summary = StageTests.Fought(1011101, Account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1)!.DB!));
        // This second stage is entered but not finished, so account 1 also leaves a battle under
        // way behind.
        Run<CampaignEnterSubStageNetworkTask>(static task =>
            (task.StageInfo, task.EchelonNumber) = (DataManager.Need<CampaignData>().GetStageInfo(1011102), 1));
        Run<CraftUpdateNodeQualityNetworkTask>(static task =>
            (task.NodeType, task.ConsumedServerIdAndCount) = (CraftNodeTier.Base,
                new() { [Account.ItemInventory.All.First(static item => item.UniqueId == 103).ServerId] = 10 }));
        Run<TimeAttackDungeonCreateBattleNetworkTask>();
        Run<AcademyAttendScheduleNetworkTask>(static task => task.SelectedZoneId = 101);
        Run<ScenarioClearNetworkTask>(static task => task.Id = 101);
        Run<MissionMultipleRewardNetworkTask>(static task => task.MissionCategory = MissionCategory.All);
        // Account 2 is first read on a client that has just played account 1, then again after a
        // plain Enter. The order matters: the other way round, nothing foreign could show.
        Enter(2, forgets: false);
        var next = SecondLook.Read(Account);
        Enter(2);
        var differences = SecondLook.Compare(next, SecondLook.Read(Account));
        Assert.True(differences.Count == 0, string.Join("\n", differences.Take(40)));
    }

    [Fact]
    public void A_birthday_comes_back_with_its_player_alone()
    {
        var birthDay = new DateTime(2001, 5, 12);
        Enter(1);
        Run<AccountBirthDayNetworkTask>(task => task.BirthDay = birthDay);
        Enter(2, forgets: false);
        // Both directions are needed: account 2 must not inherit the date, and account 1 must get
        // it back rather than merely lose it.
        Assert.Equal(default, Account.AccountInfo.BirthDay);
        Enter(1, forgets: false);
        Assert.Equal(birthDay, Account.AccountInfo.BirthDay);
    }

    [Fact]
    public void A_record_that_no_table_knows_costs_the_login_nothing_else()
    {
        Enter();
        // This one answer is applied again and again, so whatever is changed in it must be undone
        // before the next list.
        var (login, lists, faults) = (Run<AccountLoginSyncNoPartNetworkTask>().Response!, 0, new List<string>());
        var whole = Apply();
        foreach (var part in typeof(AccountLoginSyncResponse).GetProperties()
            .Where(static part => part.PropertyType.IsSubclassOf(typeof(ResponsePacket))))
            foreach (var list in part.PropertyType.GetProperties()
                .Where(static list => list is { CanWrite: true, PropertyType: { IsGenericType: true } type }
                    && type.GetGenericTypeDefinition() == typeof(List<>)))
                if (part.GetValue(login) is object answer && Stray(list.PropertyType.GetGenericArguments()[0]) is object stray)
                {
                    lists++;
                    // A missing list counts as empty. The stray goes in first, so that a reader
                    // which stops at it would lose the real records behind it.
                    var records = (IList?)list.GetValue(answer);
                    var spoiled = (IList)Activator.CreateInstance(list.PropertyType)!;
                    spoiled.Add(stray);
                    foreach (var record in records ?? Array.Empty<object>())
                        spoiled.Add(record);
                    list.SetValue(answer, spoiled);
                    var lost = SecondLook.Compare(whole, Apply())
                        .FindAll(static line => line.IndexOf(": nothing", StringComparison.Ordinal) < 0);
                    if (lost.Count > 0)
                        faults.Add($"{part.Name}.{list.Name}: {string.Join("; ", lost.Take(3))}");
                    // Puts the old value back, null included; otherwise a later fault would be
                    // blamed on the wrong list.
                    list.SetValue(answer, records);
                }
        // Without this, a search by reflection that finds hardly any lists would pass with no
        // faults.
        Assert.True(lists > 15, $"{lists}");
        Assert.True(faults.Count == 0, string.Join("\n", faults));

        Dictionary<string, string> Apply()
        {
            Account.Initialize();
            Account.Enter(0);
            Account.SyncLogin(login);
            return SecondLook.Read(Account);
        }
    }

    /// <summary>A record with ids that belong to nothing; none for plain numbers.</summary>
    private static object? Stray(Type type)
    {
        // Gives null for structs, strings, abstract classes and classes without a public
        // constructor that takes nothing; the caller then leaves such a list out.
        if (!type.IsClass || type.IsAbstract || type == typeof(string) || type.GetConstructor([]) == null)
            return null;
        var stray = Activator.CreateInstance(type)!;
        foreach (var id in type.GetProperties()
            .Where(static id => id is { CanWrite: true } && id.PropertyType == typeof(long)
                && id.Name.EndsWith("Id", StringComparison.Ordinal)))
            id.SetValue(stray, Unknown);
        return stray;
    }
}
