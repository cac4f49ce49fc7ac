/*
 * Times a crowded street of the shooting game against the same street with its fighters stopped.
 * Run starts the stage, fills it with enemies one by one and lets the code warm up. Each round
 * then tops up health and shots, adds hit numbers, and measures a stretch of frames in play and
 * another at rest. Shoot, Settle and Rest work on the same running game, so every round must leave
 * the fighters acting again for the next. Opening the pause comes last.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.Engine;
using Zorv.MinigameShooting;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;
using Character = Zorv.MinigameShooting.Character;

namespace Zorv.Bench;

/// <summary>A full street of the section shooter, beside the same figures and effects while they rest.</summary>
internal static class Streets
{
    private const int Enemies = 12, Shots = 30, Numbers = 20, Frames = 100, Rounds = 20;
    private const long Season = 82201, Stage = 822001, Student = 1;

    public static IEnumerable<string> Run()
    {
        BeginWithSound();
        var run = MGSManager.Instance;
        var watch = Stopwatch.StartNew();
        run.StartGame(MGSManager.CreateSetting(Season, Student, Stage));
        Until(() => run.GameStart);
        yield return $"it stands: {watch.Elapsed.TotalSeconds:F2} s after the touch (wanted: 2)";

        var street = run.CurSection!;
        var point = street.EnemySpawnPoints.Values.First()[0];
        // One enemy at a time: the next is asked for only when the last has arrived and been
        // added, since the count both ends the loop and chooses the place.
        while (street.Enemies.Count < Enemies)
        {
            var arrival = new Answer<Character?>(done => point.Spawn(street.SectionIndex, done));
            Until(() => arrival.IsDone);
            // Four to a row, one unit apart, rows two apart and starting at 3. At a count of 5, x
            // is -0.5 and z is 5; twelve fill three rows, relative to the street.
            var place = new Vector3(street.Enemies.Count % 4 - 1.5f, 0, 3 + street.Enemies.Count / 4 * 2) + street.Transform.Position;
            arrival.Value!.Warp(place);
            run.AddEntity(arrival.Value);
            arrival.Value.StateMachine!.IsStopped = false;
        }
        // Thirty frames of 0.0001 s are only 0.003 s of game time, so new figures get their first
        // frames almost without moving.
        Settle(30);
        Shoot(run, street);
        // The machine code of a long evening: it is made beside the game, and until then everything takes ten times as long.
        for (var i = 0; i < 10; i++)
        {
            Still(1000);
            Thread.Sleep(200);
        }
        var (playing, resting, bytes) = (double.MaxValue, double.MaxValue, long.MaxValue);
        for (var round = 0; round < Rounds; round++)
        {
            Shoot(run, street);
            // Twenty hits on twelve enemies: the first eight are hit twice, the others once. Every
            // third hit, seven in all, passes true.
            for (var i = 0; i < Numbers; i++)
                street.Enemies[i % Enemies].Hit(1, i % 3 == 0, null);
            Settle(5);
            var (time, allocated) = Still(Frames);
            playing = Math.Min(playing, time);
            bytes = Math.Min(bytes, allocated);
            // Their pictures go on, but none of them acts.
            Rest(run, true);
            // Measured right after the playing frames, on the same street, so that the two differ
            // by what the fighters do.
            resting = Math.Min(resting, Still(Frames).Milliseconds);
            Rest(run, false);
        }
        yield return $"{street.Enemies.Count} enemies, {street.Projectiles.Count} shots and {Numbers} numbers: {playing:F3} ms (wanted: up to "
            + $"twice {resting:F3} ms, as while they rest) and {bytes} bytes a frame (wanted: 0)";
        // Timed from the request until the popup counts as opened.
        watch.Restart();
        run.OpenPause();
        Until(static () => UIManager.Instance.IsOpened<UIMiniGameShootingPause>());
        yield return $"its pause: {watch.Elapsed.TotalSeconds:F2} s after the touch (wanted: 0.3)";
        GameLoop.Reset();
    }

    /// <summary>No fighter falls meanwhile.</summary>
    private static void Shoot(MGSManager run, Section street)
    {
        // Health is filled up every round for the enemies and the player, so that hits and shots
        // don't thin out the street over the rounds.
        foreach (var fighter in street.Enemies.Append(run.Player!))
            fighter.Stat.Hp = fighter.Stat.MaxHp.Current;
        // The number of shots in the street ends the loop, so only those missing are fired. The
        // index merely turns the direction by one radian a shot, starting along z.
        for (var i = 0; street.Projectiles.Count < Shots; i++)
            if (run.Player!.AttackData is ProjectileSkillData skill)
                MGSLogicService.ProjectileSkill(run.Player, skill, new Vector3(MathF.Sin(i), 0, MathF.Cos(i)));
    }

    private static void Rest(MGSManager run, bool isResting)
    {
        foreach (var enemy in run.CurSection!.Enemies)
            enemy.StateMachine!.IsStopped = isResting;
        run.Player!.StateMachine!.IsStopped = isResting;
    }

    /// <summary>
    /// Frames so short that game time hardly moves: new shots and numbers are set up without flying
    /// off or fading.
    /// </summary>
    private static void Settle(int frames)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Frame(0.0001f);
    }
}
