/*
 * Fights raid bosses with random teams, one room for each seed, and compares the health that the
 * battle shows with the health worked out from its results. FaultOf draws a Room, whose delegates
 * hide how the kinds of raid differ. For each team, Fight fills the account, builds a battle from
 * the room's RaidBattleDB and plays it; RaidWounds.Take then works the results into the room, and
 * the next team goes on from there. It ends at the first difference, when no health is left, or
 * after the last team.
 */
using Zorv.ContentBuilder;
using Zorv.Roads.Tests;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// The client shows how a raid's boss stands after a fight, and the server works it out from what it is told. Here they are compared in
/// rooms of all raids, in which one random team fights after the other until the last boss has fallen. By hand, in a minute:
/// `-explicit only -class "*RandomRoomTests"`; ZORV_SEED and ZORV_COUNT take other rooms, or more.
/// </summary>
[Collection(Zorv.Engine.Testing.World.Collection)]
public sealed class RandomRoomTests : IDisposable
{
    private const int Teams = 8;

    private Random random = new(1);

    public RandomRoomTests() => SampleBattle.LoadTables();

    public void Dispose() => Account.Initialize();

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// Battle must be the very object that Update and Prepare have captured; with a copy, the next
    /// fight wouldn't see the wounds of the last one.
    /// </summary>
    private sealed record Room(string Name, RaidBattleDB Battle, int Bosses, Func<int, long> HealthOf, bool IsPhaseKept,
        Func<RaidBossResultCollection, bool> Update, Func<BattleSetting> Prepare);

    [Fact(Explicit = true)]
    public void A_boss_is_left_as_the_fight_has_shown_him()
    {
        if (!"rooms of raids".Contains(TroubleShare.Named, StringComparison.OrdinalIgnoreCase))
            return;
        var share = new TroubleShare();
        foreach (var seed in Enumerable.Range(RandomCallTests.Setting("ZORV_SEED", 1), RandomCallTests.Setting("ZORV_COUNT", 500)).Where(share.Holds))
            if (FaultOf(seed) is string fault)
                share.Tell("a raid's room", "  " + fault);
        share.End();
    }

    private string? FaultOf(int seed)
    {
        random = new(seed);
        var room = Open();
        List<long> left = [.. Enumerable.Range(0, room.Bosses).Select(room.HealthOf)];
        for (var team = 1; team <= Teams && left.Sum() > 0; team++)
        {
            var fight = Fight(room.Prepare);
            // A battle that ends without a boss among its active characters shows nothing to
            // compare. The team still counts, and `left` stays as it was.
            if (fight.AllActiveCharacters.OfType<RaidBossCharacter>().LastOrDefault() is not RaidBossCharacter boss)
                continue;
            // Healing doesn't leave him stronger than he was when the fight began.
            var shown = Math.Min(boss.HitPoint, left[fight.RaidBossIndex]) + left.Skip(fight.RaidBossIndex + 1).Sum();
            var summary = fight.BattleSummary;
            RaidWounds.Take(room.Battle, summary.RaidSummary!.RaidBossResults, left, room.HealthOf, room.IsPhaseKept, room.Update);
            // Bosses before the current one are down, and those after him keep their health: with
            // boss 1 at 400, [0, 900, 1000] becomes [0, 400, 1000].
            left = [.. left.Select((health, index) => index < room.Battle.RaidBossIndex ? 0
                : index == room.Battle.RaidBossIndex ? room.Battle.CurrentBossHP : health)];
            // His health is told in hundredths of a percent.
            var step = boss.MaxHitPoint / BasisPoint.Multiplier + 1;
            // A win must leave exactly nothing, and any other end must leave something. Beyond
            // that the two sums may differ by up to `step`: with a step of 3, 5000 against 5003
            // passes and against 5004 doesn't.
            if (summary.IsPlayerWin != (left.Sum() == 0) || Math.Abs(left.Sum() - shown) > step)
                return $"seed {seed}, {room.Name}, team {team}: {summary.EndType} with {shown} left, the server keeps {left.Sum()}";
        }
        return null;
    }

    private Room Open()
    {
        var raids = DataManager.Need<RaidData>();
        // The seed picks by position, so a stage added to the tables can give a seed another room.
        // Rooms are opened anew for each seed, so no wounds are carried from one to the next.
        List<Room> all =
        [
            .. raids.GetAllStageInfos(ContentType.Raid).Concat(raids.GetAllStageInfos(ContentType.EliminateRaid)).Select(Open),
            .. DataManager.Need<WorldRaidData>().GetStageList().Select(static stage => OpenWorld(stage.Id)),
        ];
        return all[random.Next(all.Count)];
    }

    private static RaidBattleDB Begin(ContentType content, long stage, long health, bool isPhaseKept) =>
        new(content, stage, new() { BossCurrentHP = health }, new(0, 0, "")) { CurrentBossAIPhase = RaidWounds.FirstPhase(isPhaseKept) };

    private static Room Open(RaidStageInfo stage)
    {
        var raids = DataManager.Need<RaidData>();
        var content = stage.ContentType;
        long HealthOf(int index) => raids.GetRaidBossMaxHP(content, stage.Id, index);
        var battle = Begin(content, stage.Id, HealthOf(0), stage.UseBossAIPhaseSync);
        var room = new RaidDB { ContentType = content, UniqueId = stage.Id };
        return new($"{stage.RaidBossGroup} {stage.Difficulty}", battle, stage.BossCharacterIds.Length, HealthOf, stage.UseBossAIPhaseSync,
            results => battle.Update(0, results, raids), () => content == ContentType.Raid
                ? BattleSettingFactory.CreateSingleRaid(room, battle, 1, null)
                : BattleSettingFactory.CreateEliminateRaid(room, battle, 1, null));
    }

    private static Room OpenWorld(long id)
    {
        var raids = DataManager.Need<WorldRaidData>();
        Assert.True(raids.TryGetStageInfo(id, out var stage));
        // An index that the tables don't know counts as no health, so it adds nothing to the sum
        // of what is left.
        long HealthOf(int index) => raids.TryGetLocalBossMaxHP(id, index, out var health) ? health : 0;
        var battle = Begin(ContentType.WorldRaid, id, HealthOf(0), stage.UseBossAIPhaseSync);
        // Without UseBossIndex the stage counts as one boss, however many ids it lists.
        return new($"world raid {id}", battle, stage.UseBossIndex ? stage.BossCharacterIds.Count : 1, HealthOf, stage.UseBossAIPhaseSync,
            results => battle.Update(0, results, raids), () => BattleSettingFactory.CreateWorldRaidSetting(
                new() { UniqueId = id, GroupId = stage.GroupId }, isPractice: false, isTicket: true, battle, 1, null));
    }

    /// <summary>By a player who plays cards now and then, and sometimes gives up.</summary>
    private RaidBattle Fight(Func<BattleSetting> prepare)
    {
        // The factories are handed no team, so the account must have one before `prepare` runs.
        SendTeam();
        var setting = prepare();
        setting.RandomSeed = random.Next();
        var run = new HeadlessBattle(setting);
        run.Start();
        while (!run.IsOver)
        {
            if (random.Next(300) == 0)
                run.Input.SetAutoUse(random.Next(2) == 0);
            // Drawn at every step, about once in 12,000, so a long fight is more likely to be
            // given up than a short one.
            if (random.Next(12_000) == 0)
                run.Input.GiveUp();
            run.Step();
        }
        return (RaidBattle)run.Battle;
    }

    private void SendTeam()
    {
        var rows = DataManager.Need<CharacterData>();
        var level = random.Next(10, 90);
        Account.Initialize();
        // ToLookup keeps the shuffled order within each squad, so taking the first few below is a
        // random pick.
        var students = rows.GetCharacterIdsByStudentAndReleaseFilter().OrderBy(_ => random.Next())
            .ToLookup(id => rows.GetCharacterData(id).SquadType);
        foreach (var id in students.SelectMany(static squad => squad))
            Account.CharacterInventory.Add(CharacterDBFactory.Create(id, id, 5, level, 0, 1, 0, 1, 1, 1, 1, 1, false, false, false,
                [0, 0, 0]));
        // One to four, as Next leaves out its upper bound; the leader, team[0], needs at least
        // one.
        List<long> team = [.. students[SquadType.Main].Take(random.Next(1, 5))];
        // The same team stands under every type, so there is one whichever type a raid's battle
        // asks for.
        foreach (var type in Enum.GetValues<EchelonType>())
            Account.EchelonInfo.Sync(new EchelonDB
            {
                EchelonType = type,
                EchelonNumber = 1,
                LeaderServerId = team[0],
                MainSlotServerIds = team,
                SupportSlotServerIds = [.. students[SquadType.Support].Take(2)],
            });
    }
}
