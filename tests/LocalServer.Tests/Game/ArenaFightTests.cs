/*
 * Fights arena battles twice, once as the client would and once at the server, and demands the
 * same winner in the same frame. For each fight Shuffle gives the player a new place and team, the
 * server begins a battle against a random opponent, HeadlessBattle runs it here, and the server's
 * settlement is compared with that. One seeded Random feeds the shuffles and the choice of
 * opponents, so the order of its calls decides which fights a seed gives. A last test lets a
 * rehearsal fail and expects the process to live on.
 */
using System.Globalization;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// Both sides fight for themselves, in one process. ZORV_COUNT=1000 takes that many fights, ZORV_SEED others.
/// </summary>
[Collection(Zorv.Engine.Testing.World.Collection)]
public sealed class ArenaFightTests
{
    /// <summary>
    /// An empty variable counts as not given; text that isn't a whole number throws.
    /// </summary>
    private static int Given(string name, int usual) =>
        Environment.GetEnvironmentVariable(name) is { Length: > 0 } number ? int.Parse(number, CultureInfo.InvariantCulture) : usual;

    [Fact]
    public void Client_and_server_name_the_same_winner()
    {
        ContentBuilder.SampleBattle.LoadTables();
        using var guest = new Guest();
        var random = new Random(Given("ZORV_SEED", 1));
        guest.Do(static call => call.Change(Books.Account).Level = 60);
        var wins = 0;
        var count = Given("ZORV_COUNT", 40);
        for (var i = 0; i < count; i++)
        {
            // An attack straight after another is refused for its cool time, so the clock moves on
            // between fights.
            guest.Now = guest.Now.AddMinutes(1);
            guest.Send(new ArenaEnterLobbyRequest());
            guest.Do(call => Shuffle(call, random));
            var opponents = guest.Ask<ArenaOpponentListResponse>(new ArenaOpponentListRequest()).OpponentUserDBs!;
            // The server refuses to begin a battle without this request before it.
            guest.Send(new ArenaSyncEchelonSettingTimeRequest());
            var opponent = opponents[random.Next(opponents.Count)];
            var battle = guest.Ask<ArenaEnterBattlePart1Response>(new ArenaEnterBattlePart1Request
            {
                OpponentRank = opponent.Rank,
                OpponentAccountServerId = opponent.AccountServerId,
            }).ArenaBattleDB!;
            var seen = HeadlessBattle.Run(ArenaBattleSetting.Create(battle));
            // As between two battles of the client.
            NewSkillDataRepository.Instance.Clear();
            var settled = guest.Ask<ArenaEnterBattlePart2Response>(new ArenaEnterBattlePart2Request { ArenaBattleDB = battle })
                .ArenaBattleDB!.BattleSummary!;
            // The end frame is compared too, because two runs that drift apart may still agree on
            // the winner by luck.
            Assert.True((seen.Winner, seen.EndFrame) == (settled.Winner, settled.EndFrame),
                $"Fight {i} against place {opponent.Rank}: {seen.Winner} in frame {seen.EndFrame}, at the server {settled.Winner} in {settled.EndFrame}.");
            wins += settled.IsPlayerWin ? 1 : 0;
        }
        // Guards against one-sided fights, which would prove little: of 40, between 8 and 32 must
        // be won.
        Assert.InRange(wins, count / 5, count * 4 / 5);
    }

    /// <summary>A place, and a team that is about as strong as the others there.</summary>
    private static void Shuffle(ServerCall call, Random random)
    {
        // The upper bound is excluded, so places run from 10 to 999. The tickets are set back to 5
        // each time, so that a long run doesn't use them up.
        var place = random.Next(10, 1000);
        call.Change(Books.Ladder).Places[call.Account] = place;
        call.Change(Books.Purse).CurrencyDict[CurrencyTypes.ArenaTicket] = 5;
        var level = (int)DataManager.Need<ArenaData>().GetArenaNPCInfoByRank(place)!.NPCLevel;
        var students = call.Change(Books.Characters);
        // Adds the students that are missing, so after the first fight there is normally nothing
        // left to add.
        foreach (var id in DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter())
            if (!students.Exists(student => student.UniqueId == id))
                students.Add(CharacterDBFactory.Create(id));
        foreach (var student in students)
        {
            // A student keeps its number once it has one. The numbers must be given before the
            // teams are built, since the slots refer to them.
            student.ServerId = student.ServerId == 0 ? call.NextNumber() : student.ServerId;
            // At most three levels above or below the opponent level of that place.
            student.Level = level + random.Next(-3, 4);
            student.StarGrade = random.Next(3, 6);
            student.ExSkillLevel = random.Next(1, 6);
        }
        var teams = call.Change(Books.Echelons);
        teams.RemoveAll(static team => team.EchelonType is EchelonType.ArenaAttack or EchelonType.ArenaDefence);
        // The first four are main members and the last two supporters; the slices below rely on
        // that order. Attack and defence get the same team.
        long[] members = [.. Members(SquadType.Main, 4), .. Members(SquadType.Support, 2)];
        foreach (var type in new[] { EchelonType.ArenaAttack, EchelonType.ArenaDefence })
            teams.Add(new EchelonDB(call.Account)
            {
                EchelonType = type,
                EchelonNumber = 1,
                MainSlotServerIds = [.. members[..4]],
                SupportSlotServerIds = [.. members[4..]],
                LeaderServerId = members[0],
            });

        IEnumerable<long> Members(SquadType squad, int count) => students
            .Where(student => DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row) && row.SquadType == squad)
            .OrderBy(_ => random.Next()).Select(static student => student.ServerId).Take(count);
    }

    /// <summary>A rehearsal runs on a thread of its own, where a fault would end the game.</summary>
    [Fact]
    public void A_rehearsal_that_fails_ends_nothing()
    {
        // The rehearsal throws whenever it is called, and the wait passes after two calls, so one
        // failure must not stop the asking.
        using var asked = new CountdownEvent(2);
        new ServerTables(null).Rehearse(() =>
        {
            // Signalling a countdown that has reached zero throws, so further calls skip it.
            if (!asked.IsSet)
                asked.Signal();
            throw new InvalidDataException("A damaged archive.");
        });
        Assert.True(asked.Wait(TimeSpan.FromSeconds(20)));
    }
}
