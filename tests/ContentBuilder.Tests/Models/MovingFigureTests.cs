/*
 * Loads the figure of each released student and runs the real game loop over them all at once, to
 * see that hair, cameras and arms hold up. xUnit makes a new instance for each test, so the
 * constructor builds a fresh team and Dispose clears the loop again. Run drives the frames and
 * lets a test move things before each one. The lengths of bones, measured at rest and again later,
 * show whether something has been torn.
 */
using System.Numerics;
using Zorv.App;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;

namespace Zorv.ContentBuilder.Tests;

/// <summary>All students of the world run, jump from place to place and aim.</summary>
[Collection("design tables")]
public sealed class MovingFigureTests : IDisposable
{
    private readonly List<SceneObject> team = [];

    public MovingFigureTests()
    {
        // The loop is shared by the whole process, so what an earlier test left is cleared first.
        // The source must be set before figures are loaded, and the tables before students are
        // listed.
        GameLoop.Reset();
        Entry.Register();
        AssetLoader.Source = BuiltContent.First;
        SampleBattle.LoadTables();
        foreach (var id in DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter())
        {
            Assert.True(DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row));
            var figure = AssetLoader.LoadNow($"Character/{row.DevName}_Original").As<Template>()!.Create();
            figure.Name = row.DevName;
            figure.GetOrAddComponent<CharacterVisual>();
            figure.GetComponent<ZorvAimIK>()!.IKType = row.AimIKType;
            team.Add(figure);
        }
        // With an empty team all loops over it would pass without checking anything.
        Assert.True(team.Count >= 10);
    }

    public void Dispose() => GameLoop.Reset();

    /// <summary>
    /// 60 frames are one second of the game. The move comes before its frame, with i counted from
    /// 0.
    /// </summary>
    private static void Run(int frames, Action<int>? move = null)
    {
        for (var i = 0; i < frames; i++)
        {
            move?.Invoke(i);
            GameLoop.Frame(1 / 60f);
        }
    }

    /// <summary>Bones of all chains, each with what it hangs from.</summary>
    private static IEnumerable<(Transform Bone, Transform Above)> Swinging(SceneObject figure) =>
        from chain in figure.GetComponentsInChildren<DynamicBone>()
        from particle in chain.particleList
        where particle is { Bone: not null, ParentIndex: >= 0 }
        /// <summary>
        /// The root of a chain has no parent index and is left out, since no particle lies above
        /// it. ParentIndex counts within the same chain's list.
        /// </summary>
        select (particle.Bone, chain.particleList[particle.ParentIndex].Bone!);

    private static float[] Lengths(IEnumerable<(Transform Bone, Transform Above)> bones) =>
        [.. bones.Select(static pair => Vector3.Distance(pair.Bone.Position, pair.Above.Position))];

    /// <summary>
    /// Lengths are compared by position, so both arrays must come from the same walk over the same
    /// figure.
    /// </summary>
    private static void AssertSame(float[] before, float[] now, string who)
    {
        for (var i = 0; i < before.Length; i++)
            Assert.True(MathF.Abs(before[i] - now[i]) < 1e-3f, $"{who}: bone {i} was {before[i]} and is {now[i]}");
    }

    [Fact]
    public void Hair_and_skirts_trail_behind_and_never_tear()
    {
        // A second to come to rest first, as these values are the measure for all that follows.
        // Average throws on an empty list, so a figure on which nothing swings fails here.
        Run(60);
        var rest = team.ToDictionary(static figure => figure,
            static figure => (Lengths: Lengths(Swinging(figure)), Behind: Behind(figure)));
        foreach (var figure in team)
            figure.GetComponent<Animator>()!.Play("MoveIng");
        Run(300, i =>
        {
            foreach (var figure in team)
            {
                // 0.06 a frame is 3.6 a second, so each figure runs 18 ahead in these five
                // seconds.
                figure.Transform.Position += new Vector3(0, 0, 0.06f);
                if (i > 1)
                    AssertSame(rest[figure].Lengths, Lengths(Swinging(figure)), figure.Name);
            }
        });
        // Behind grows to the front, so trailing makes it smaller, by at least 0.01 here.
        foreach (var figure in team)
            Assert.True(Behind(figure) < rest[figure].Behind - 0.01f, $"{figure.Name} trails {Behind(figure)} after {rest[figure].Behind}");

        // To another place, as battles do it, and without a warning.
        foreach (var figure in team)
        {
            figure.GetComponent<Animator>()!.Play("Idle");
            figure.Transform.Position += new Vector3(300, 0, 0);
            // The first figure isn't told to skip a frame, so both ways of being moved 300 at once
            // are tried: with and without that call.
            if (figure != team[0])
                figure.GetComponent<DynamicCharacter>()!.SkipCalculation(1);
        }
        // Four seconds to swing out. No bone may stretch in any of these frames, and afterwards
        // all must hang nearly as before.
        Run(240, _ =>
        {
            foreach (var figure in team)
                AssertSame(rest[figure].Lengths, Lengths(Swinging(figure)), figure.Name);
        });
        foreach (var figure in team)
            Assert.True(MathF.Abs(Behind(figure) - rest[figure].Behind) < 0.03f,
                $"{figure.Name} hangs at {Behind(figure)} instead of {rest[figure].Behind}");
    }

    /// <summary>How far ahead of its figure all that swings is, on average.</summary>
    private static float Behind(SceneObject figure) => Swinging(figure).Average(pair => pair.Bone.Position.Z - figure.Transform.Position.Z);

    [Fact]
    public void Before_an_EX_skill_each_face_is_in_the_picture_and_those_with_a_scene_act()
    {
        foreach (var figure in team)
            figure.GetComponent<TimelineDirector>()!.Play();
        // 84 frames are 1.4 seconds into the timeline.
        Run(84);
        foreach (var figure in team)
        {
            // The head's bone sits below the face, so a point 0.15 higher is looked for. It must
            // be near the middle across, in the upper half, and more than 1 in front of the
            // camera.
            var face = figure.Transform.FindDeep("Bip001 Head")!.Position + new Vector3(0, 0.15f, 0);
            var seen = figure.GetComponentInChildren<Camera>()!.WorldToViewport(face);
            Assert.True(seen is { X: > 0.3f and < 0.7f, Y: > 0.5f and < 0.9f, Z: > 1 }, $"{figure.Name}'s face is at {seen}");
            // Checked both ways: who has a scene must be in its state, and who has none must not
            // be.
            var hasScene = ExScenes.Of(Character.All.Value.First(who => who.Id == figure.Name)) != null;
            Assert.True(hasScene == (figure.GetComponent<Animator>()!.Current.State?.Name == ExScenes.State), figure.Name);
        }
    }

    [Fact]
    public void After_ten_minutes_of_aiming_every_arm_is_as_long_as_before()
    {
        var target = new SceneObject("target").Transform;
        Run(2);
        // One array for each figure, in the order of the team, so that the index finds it again at
        // the end.
        var before = team.ConvertAll(static figure => Lengths(Arms(figure)));
        foreach (var figure in team)
        {
            figure.GetComponent<CharacterVisual>()!.LookTarget = target;
            figure.GetComponent<Animator>()!.SetBool("ApplyIK", true);
            figure.GetComponent<Animator>()!.Play("AttackIng");
        }
        // 36,000 frames at 60 a second are the ten minutes. The target sways 3 to each side and
        // between -2 and 4 in height, at different speeds, so the arms are led through many
        // directions and small errors have time to add up.
        Run(36_000, i => target.Position = new Vector3(MathF.Sin(i / 300f) * 3, 1 + MathF.Sin(i / 170f) * 3, 5));
        // Full weight shows that the arms were really being aimed. Otherwise unchanged lengths
        // would prove nothing.
        Assert.All(team, static figure => Assert.Equal(1, figure.GetComponent<ZorvAimIK>()!.Weight));
        for (var i = 0; i < team.Count; i++)
            AssertSame(before[i], Lengths(Arms(team[i])), team[i].Name);

        static IEnumerable<(Transform, Transform)> Arms(SceneObject figure) =>
            from side in new[] { "L", "R" }
            from part in new[] { "UpperArm", "Forearm", "Hand" }
            let bone = figure.Transform.FindDeep($"Bip001 {side} {part}")!
            select (bone, bone.Parent!);
    }
}
