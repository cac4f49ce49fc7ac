/*
 * Plays one battle to its end inside the constructor, so a finished object is a finished fight and
 * its properties read the result. Before the start a mark goes in front of the commands of each
 * moment in the stage's script, and the names of the moments reached land in the caller's set.
 * MomentsOf lists the same names without fighting, so that a caller can subtract one from the
 * other. Broken expectations are gathered in Faults.
 */
using Fighter = Zorv.Battles.Character;

namespace Zorv.LocalServer.Tests.Fights;

/// <summary>Fights to the end, and notes what must never be.</summary>
internal sealed class Bout
{
    private const int FramesBetweenLooks = LogicGameTime.LogicFramePerSecond / 2;

    /// <summary>A metre each way: one leans over the ground's end.</summary>
    private static readonly Vec2[] Steps = [Vec2.Zero, new(1, 0), new(-1, 0), new(0, 1), new(0, -1)];

    private readonly HeadlessBattle run;
    private readonly bool isAimed;

    /// <param name="setting">Of one fight.</param>
    /// <param name="happened">Gets the moments of the stage's script that have come.</param>
    /// <param name="isAimed">The enemy that came last is shot at first, as by a player that knows what a fight asks for.</param>
    public Bout(BattleSetting setting, HashSet<string> happened, bool isAimed = false)
    {
        this.isAimed = isAimed;
        run = new HeadlessBattle(setting);
        // Moments is lazy and makes a name before the loop puts the mark in, so the mark's own
        // type stays out of it and the name equals the one from MomentsOf. This must come before
        // Start, or a moment at the very beginning could be missed.
        foreach (var (name, moment) in Moments(Battle))
            moment.Commands.Insert(0, new Mark(() => happened.Add(name)));
        run.Start();
        run.Input.SetAutoUse(!isAimed);
        while (!run.IsOver)
        {
            run.Step();
            if (Battle.CurrentFrame % FramesBetweenLooks == 0)
                Look();
        }
        if (Battle.GameState != BattleLogicState.Finished)
            Faults.Add("it doesn't end");
        else if (IsWon && Battle.RemainEnemyCount != 0)
            Faults.Add($"{Battle.RemainEnemyCount} enemies are left when it is won, of whom there stand: "
                + string.Join(", ", Battle.EnemyGroup.AliveCharacters.Select(static enemy => enemy.Name)));
    }

    public HashSet<string> Faults { get; } = [];

    public bool IsWon => Battle.BattleSummary.IsPlayerWin;

    public double Seconds => Battle.CurrentGameTimeFrame / (double)LogicGameTime.LogicFramePerSecond;

    private Battle Battle => run.Battle;

    public static IEnumerable<string> MomentsOf(BattleSetting setting) =>
        Moments(new HeadlessBattle(setting).Battle).Select(static moment => moment.Name);

    private static IEnumerable<(string Name, GroundEvent Moment)> Moments(Battle battle) =>
        battle.Ground.Stage.Sections.SelectMany(static section => section.EventList.Select((moment, i) =>
            ($"{section.SectionID}.{i + 1} {Names(moment.Conditions)}: {Names(moment.Commands)}", moment)));

    private static string Names<T>(IEnumerable<T> parts) where T : notnull =>
        string.Join(", ", parts.Select(static part => part.GetType().Name.Replace("GroundCondition", "").Replace("GroundCommand", "")));

    /// <summary>
    /// Runs twice per second of battle. A fighter is outside when neither its place nor one of the
    /// four places a metre off is walkable. When aimed, the last living enemy is dealt a tenth of
    /// its full hit points per look, so ten looks, some five seconds, fell it if the damage is
    /// taken whole.
    /// </summary>
    private void Look()
    {
        foreach (var fighter in Battle.AllAliveCharacters)
            if (fighter.TacticEntityType != TacticEntityType.DestructibleProjectile && !Steps.Any(step => IsWalkable(fighter.Position2D + step)))
                Faults.Add($"{fighter.Name} stands outside the ground, at {fighter.Position2D}");
        if (isAimed && Battle.EnemyGroup.AliveCharacters.LastOrDefault() is Fighter last)
            last.ApplyDamage(last.MaxHitPoint / 10, Battle.PlayerGroup.AliveCharacters.FirstOrDefault(), FontType.Damage);
    }

    /// <summary>
    /// A place without a nearest node counts as not walkable, since the pattern fails on null.
    /// </summary>
    private bool IsWalkable(Vec2 place) => Battle.Ground.Grid.NearestNode(place) is { OriginalNodeType: <= GroundNodeType.WalkAble };

    /// <summary>Stands before a moment's first command.</summary>
    private sealed class Mark(Action reached) : GroundCommand
    {
        public override void Execute(Battle battle) => reached();
    }
}
