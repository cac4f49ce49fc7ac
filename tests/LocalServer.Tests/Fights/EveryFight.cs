using Zorv.Roads.Tests;

namespace Zorv.LocalServer.Tests.Fights;

/// <summary>
/// `./test --fights [NAME]`: every fight of the world by a strong team, by a weak one, and by the usual one at the level that it needs.
/// </summary>
[Collection(Zorv.Engine.Testing.World.Collection)]
public sealed class EveryFight
{
    private const int HighestLevel = 90, Tries = 3;

    /// <summary>
    /// Everybody wins in the first two regions, and what is met beside them. From here on no good fight falls to less than half its level.
    /// </summary>
    private const int FirstStrictLevel = 14;

    private readonly List<string> lines = [];

    [Fact(Explicit = true)]
    public void Every_fight_is_won_and_lost_as_it_promises()
    {
        var share = new TroubleShare();
        var stages = Offer.All().Where(static offer => offer.Name.Contains(TroubleShare.Named, StringComparison.OrdinalIgnoreCase))
            .GroupBy(static offer => offer.Begin().GroundStageName);
        Log.Written += Hear;
        // What no fight on a stage has needed, no player sees: so one process fights all that are fought there.
        foreach (var (number, stage) in stages.Index())
            if (share.Holds(number))
            {
                var happened = new HashSet<string>();
                foreach (var offer in stage)
                    Tell(share, offer, happened);
                foreach (var moment in Bout.MomentsOf(stage.First().Begin()).Except(happened))
                    share.Tell(stage.Key, $"  never happens: {moment}");
            }
        Log.Written -= Hear;
        share.End();
    }

    private void Hear(LogKind kind, string text, Exception? error)
    {
        if (kind != LogKind.Message)
            lines.Add($"{kind}: {text} {error?.Message}");
    }

    private void Tell(TroubleShare share, Offer offer, HashSet<string> happened)
    {
        lines.Clear();
        var faults = new HashSet<string>();
        var isLent = offer.Begin().LeftTeam!.Starters.TrueForAll(static hero => hero.ServerId == hero.HeroId);
        Bout Fight(long level, int seed = 1, bool isAlone = false, bool isAimed = false)
        {
            var setting = offer.Begin();
            setting.RandomSeed = seed;
            if (!isLent)
                Raise(setting.LeftTeam!, (int)level, isAlone);
            var bout = new Bout(setting, happened, isAimed);
            faults.UnionWith(bout.Faults);
            return bout;
        }
        var levels = "";
        try
        {
            if (!Fight(HighestLevel).IsWon && !offer.IsToLose)
                faults.Add(isLent ? "the team that is lent loses" : "a strong team loses");
            Fight(offer.Level, isAimed: true);
            if (!isLent && !offer.IsToLose)
            {
                if (Fight(1, isAlone: true).IsWon)
                    faults.Add("a newcomer's first student wins alone");
                var needed = Needed(level => Enumerable.Range(1, Tries).Count(seed => Fight(level, seed).IsWon) * 2 > Tries);
                levels = $": recommends {offer.Level}, {Fight(offer.Level).Seconds:0} seconds; needs {needed}";
                if (needed > offer.Level)
                    faults.Add("a team of the recommended level loses");
                else if (offer.Level >= FirstStrictLevel && needed < offer.Level / 2)
                    faults.Add("a team of less than half the recommended level wins");
            }
        }
        catch (BattleException error)
        {
            faults.Add(error.Message);
        }
        faults.UnionWith(lines);
        share.Tell($"{offer.Name} {offer.Begin().GroundStageName}{levels}", faults.Count == 0 ? null : "  " + string.Join("\n  ", faults));
    }

    private static int Needed(Func<int, bool> isWonAt)
    {
        var (low, high) = (0, HighestLevel);
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            if (isWonAt(middle))
                high = middle;
            else
                low = middle;
        }
        return high;
    }

    /// <summary>What teams of that level have learned and wear; a weak one is the first of them alone.</summary>
    private static void Raise(TeamSetting team, int level, bool isAlone)
    {
        if (isAlone)
        {
            team.Starters.RemoveRange(1, team.Starters.Count - 1);
            team.Supporters.Clear();
        }
        foreach (var (place, hero) in team.Starters.Concat(team.Supporters).Index())
        {
            hero.Level = level;
            hero.EquipmentSettings.Clear();
            StrengthTests.Dress(hero, place, StrengthTests.Kit.Usual);
            hero.Grade = Math.Min(hero.Grade, level < StrengthTests.LevelForKit ? 3 : 4);
        }
    }
}
