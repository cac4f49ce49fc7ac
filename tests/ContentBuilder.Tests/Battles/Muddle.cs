/*
 * Plays one whole random battle for a seed and hands back the first broken rule as text, or null.
 * The static `Fight` loads the tables and builds the battle; the instance `Fight` then repeats a
 * random act, one frame and a check until the battle finishes or something is wrong. One `Random`
 * feeds the choices made here, so their order and number decide what a seed plays. `seen` gathers
 * fighters over the whole battle, and `orders` keeps the latest events to print beside a fault.
 */
using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;
using Fighter = Zorv.Battles.Character;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>
/// A battle in which everything that can happen does so at random: any team on any ground, cards at anybody, states, falls, calls back,
/// vehicles, broken covers, and now and then the player gives up. After each frame it looks for what must never be.
/// </summary>
internal sealed class Muddle
{
    /// <summary>
    /// `Befall` draws from these. `Dead` is left out, because `Act` brings falls about by itself
    /// and only to the living.
    /// </summary>
    private static readonly HeroStatus[] states =
    [
        HeroStatus.Stunned, HeroStatus.Groggy, HeroStatus.Silence, HeroStatus.Blind, HeroStatus.Fear, HeroStatus.Charmed,
        HeroStatus.Taunted, HeroStatus.ForcedIdle, HeroStatus.Panic, HeroStatus.Confusion, HeroStatus.Untargetable,
        HeroStatus.ConcentratedTarget, HeroStatus.ImmuneDamageAll, HeroStatus.ImmuneCrowdControl, HeroStatus.Immortal,
    ];

    private const int LongestRetreat = 10 * LogicGameTime.LogicFramePerSecond;

    private readonly Random random;
    private readonly HeadlessBattle run;
    private readonly HashSet<Fighter> seen = [];
    private readonly Queue<string> orders = [];
    /// <summary>
    /// Until the player gives up, `givenUp + LongestRetreat` is exactly `int.MaxValue`, so the
    /// check in `Fault` can't strike. Starting from `int.MaxValue` itself, the sum would wrap to a
    /// negative number and the first frame would count as a fault.
    /// </summary>
    private int givenUp = int.MaxValue - LongestRetreat;

    private Muddle(int seed)
    {
        // Must come first: `Any` and `Team` draw from it.
        random = new Random(seed);
        string[] stages = [.. SampleBattle.Stages().Select(static known => known.Stage)
            .Where(static stage => !stage.StartsWith("Arena", StringComparison.Ordinal))];
        var stage = Any(stages);
        var team = Team();
        run = new HeadlessBattle(SampleBattle.Create(stage, seed, team,
            type: stage.StartsWith("Raid_", StringComparison.Ordinal) ? BattleTypes.SingleRaid : BattleTypes.None)!);
        // Only possible once `run` is set, since `Note` asks the battle for its frame.
        Note($"{stage} with {string.Join(',', team)}");
    }

    private Battle Battle => run.Battle;

    private PlayerSkillCardManager Cards => Battle.PlayerGroup.PlayerSkillCardManager;

    /// <summary>
    /// Fails on an empty list, as `Next(0)` gives 0 and there is no element 0. `Act` therefore
    /// looks at the number of fighters and covers before it draws one.
    /// </summary>
    private T Any<T>(IReadOnlyList<T> all) => all[random.Next(all.Count)];

    /// <summary>
    /// True once in so many calls on average: `Happens(20)` draws 0 to 19 and wants the 0. Each
    /// call uses up a draw, so moving it behind another condition changes the rest of a seed's
    /// battle.
    /// </summary>
    private bool Happens(int everySoManyFrames) => random.Next(everySoManyFrames) == 0;

    private string[] Team()
    {
        // The lookup keeps the shuffled order, so taking the first few of a squad is a random
        // choice. That makes 1 to 4 main students, 0 to 2 supporters and, half the time, a
        // vehicle.
        var rows = DataManager.Need<CharacterData>();
        string[] students = [.. rows.GetCharacterIdsByStudentAndReleaseFilter().Select(id => rows.GetCharacterData(id).DevName)];
        random.Shuffle(students);
        var bySquad = students.ToLookup(name => rows.GetCharacterData(name).SquadType);
        string[] vehicle = Happens(2) ? [Any(["Rover", "Heli"])] : [];
        return [.. bySquad[SquadType.Main].Take(random.Next(1, 5)), .. bySquad[SquadType.Support].Take(random.Next(3)), .. vehicle];
    }

    /// <summary>What was wrong, and what led to it; null when all went well.</summary>
    public static string? Fight(int seed)
    {
        SampleBattle.LoadTables();
        var muddle = new Muddle(seed);
        return muddle.Fight() is string fault ? $"seed {seed}: {fault}\n  {string.Join("\n  ", muddle.orders)}" : null;
    }

    private string? Fight()
    {
        run.Start();
        Cards.IsAutoUseSummonTSS = Happens(2);
        run.Input.SetAutoUse(true);
        while (Battle.GameState != BattleLogicState.Finished)
        {
            // Asked only while the state is not `Finished`, so a run that is over here has stopped
            // without an ending.
            if (run.IsOver)
                return "the battle doesn't end";
            Act();
            run.Step();
            // Whoever leaves the active list later stays in `seen` and goes on being checked.
            seen.UnionWith(Battle.AllActiveCharacters);
            if (Fault() is string fault)
                return $"frame {Battle.CurrentFrame}: {fault}";
        }
        return null;
    }

    private void Note(string order)
    {
        // Keeps the last 12 events. The line with stage and team drops out as well in a longer
        // battle, but the seed in the message brings it back.
        orders.Enqueue($"{Battle.CurrentFrame}: {order}");
        if (orders.Count > 12)
            orders.Dequeue();
    }

    private void Act()
    {
        if (Battle.AllActiveCharacters.Count == 0)
            return;
        // May be one of the fallen, who can still be in this list; hence the `Alive` checks before
        // a state or a fall.
        var anybody = Any(Battle.AllActiveCharacters);
        if (Happens(20))
            Play(anybody);
        if (Happens(25) && anybody.Alive)
            Befall(anybody, Any(states));
        if (Happens(90) && Battle.GroundObstacles.Count > 0)
        {
            Note("a cover breaks");
            Any(Battle.GroundObstacles).DestroyObstacle();
        }
        if (Happens(150) && anybody.Alive)
        {
            // With time to lie down, or at once.
            Note($"{anybody.Name} falls");
            if (Happens(2))
                anybody.ApplyDamage(long.MaxValue, Any(Battle.AllActiveCharacters), FontType.Damage);
            else
                anybody.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, Any(Battle.AllActiveCharacters), false));
        }
        // Each skill calls back once a battle: more than one after the other would keep a team up that has given up.
        if (Happens(40) && Battle.CurrentFrame < givenUp
            && Battle.AllActiveCharacters.FindLast(static fighter => fighter.HasStatus(HeroStatus.Dead)) is Fighter fallen)
        {
            Note($"{fallen.Name} is called back");
            fallen.RemoveStatus(HeroStatus.Dead);
        }
        if (Happens(300))
            run.Input.CallSupport();
        if (Happens(8000))
        {
            Note("the player gives up");
            run.Input.GiveUp();
            // The earliest frame counts, so giving up twice doesn't prolong the time allowed. From
            // this frame on nobody is called back.
            givenUp = Math.Min(givenUp, Battle.CurrentFrame);
        }
    }

    private void Play(Fighter target)
    {
        // Paid in even if the drawn slot turns out to be empty. `Fault` checks that such gifts
        // never lift the cost above its maximum.
        Cards.AddCost(3);
        if (Any(Cards.Hand).SkillCard is not SkillCard card)
            return;
        Note($"{card.ActionName} at {target.Name}");
        var place = MathHelper.ConvertToVisual(target.Position2D);
        run.Input.UseCard(card, place, place, new(0, 0, 1), [target], autoTargeting: Happens(2), isAutoUse: false, isIgnoreCoolTime: false);
    }

    private void Befall(Fighter target, HeroStatus state)
    {
        Note($"{target.Name} is {state}");
        target.AddStatus(new StatusParams(state, random.Next(1, 150), Any(Battle.AllActiveCharacters), false));
    }

    private string? Fault()
    {
        if (Battle.RemainEnemyCount < 0)
            return $"{Battle.RemainEnemyCount} enemies are left";
        if (Cards.CurCost > Cards.MaxCost)
            return $"{Cards.CurCost} of {Cards.MaxCost} for skills";
        if (Battle.CurrentFrame > givenUp + LongestRetreat)
            return "the player gave up, and it goes on";
        foreach (var fighter in seen)
            if (FaultOf(fighter) is string fault)
                return $"{fighter}: {fault}";
        foreach (var cover in Battle.GroundObstacles.Concat(Battle.RuntimeObstacles))
            if (!cover.IsDestroyed && cover.OccupyingCharacters?.Find(static student => !student.Alive) is Fighter dead && HasLain(dead))
                return $"{dead} keeps her place behind a cover";
        return null;
    }

    /// <summary>What falls in a frame is cleared away in the next.</summary>
    private bool HasLain(Fighter fighter) => fighter.HasStatus(HeroStatus.Dead) && fighter.DeadFrame >= 0
        && Battle.CurrentFrame > fighter.DeadFrame + 1;

    private string? FaultOf(Fighter fighter)
    {
        if (fighter.HitPoint < 0 || fighter.HitPoint > fighter.MaxHitPoint)
            return $"{fighter.HitPoint} of {fighter.MaxHitPoint} hit points";
        if (fighter.BulletCount < 0)
            return $"{fighter.BulletCount} bullets";
        // The fallen are spared until `HasLain`, and then face other rules than the living.
        if (!fighter.Alive)
            return HasLain(fighter) ? FaultOfFallen(fighter) : null;
        // Without a cover the call yields null, which is not `false`, so only a cover that denies
        // her is a fault.
        if (fighter.LinkedObstacle?.IsObstacleOccupiedByCharacter(fighter) == false)
            return "is protected by a cover that doesn't know it";
        // When each listed state is still held, `FirstOrDefault` finds nothing and gives the
        // default, which the pattern lets pass as `None`.
        if (fighter.StatusSet!.FirstOrDefault(state => !fighter.HasStatus(state)) is var ended and not HeroStatus.None)
            return $"{ended} has ended, and goes on";
        if (fighter.TauntBattleEntityList.Count > 0 && !fighter.HasStatus(HeroStatus.Taunted))
            return "is no longer taunted, and still follows";
        return null;
    }

    private string? FaultOfFallen(Fighter fighter)
    {
        if (Cards.Deck.Concat(Cards.Hand.Select(static slot => slot.SkillCard)).Any(card => card?.OwnerEntity == fighter))
            return "is dead, and has a card";
        return Battle.AllAliveCharacters.Contains(fighter) ? "is dead, and counts among the living" : null;
    }
}
