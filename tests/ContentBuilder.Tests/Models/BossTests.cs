/*
 * Checks the model of each boss in Boss.All: its movements must close, and it must have the joints
 * and the size that are asked for. Both theories run once for each name and look the boss up again
 * by it, so a failure tells whose model is wrong.
 */
namespace Zorv.ContentBuilder.Tests;

public class BossTests
{
    public static TheoryData<string> Everyone => [.. Boss.All.Value.Select(static boss => boss.Name)];

    /// <summary>A movement that ends elsewhere would jump, and an announcement that does would leave him bent for the rest of the fight.</summary>
    [Theory]
    [MemberData(nameof(Everyone))]
    public void What_repeats_or_passes_ends_where_it_began(string name)
    {
        var boss = Boss.All.Value.First(boss => boss.Name == name);

        // The union also takes in joints that are posed at only one end, which would otherwise
        // jump unseen.
        foreach (var movement in boss.Movements.Where(static movement => movement.IsLoop).Concat(boss.Announcements))
            foreach (var joint in movement.At(0).Joints.Union(movement.At(1).Joints))
            {
                var (begin, end) = (movement.At(0).Of(joint), movement.At(1).Of(joint));
                Assert.True((begin.Move - end.Move).Length() < 0.001f && MathF.Abs(begin.Size - end.Size) < 0.001f, $"{movement.Name}: {joint}");
                // Whole turns are seen as none.
                var turn = (begin.Turn - end.Turn) / 360;
                // From 0 to 360 degrees gives -1, which rounds to itself and leaves nothing. A
                // quarter turn leaves 0.25 and fails.
                Assert.True((turn - System.Numerics.Vector3.Round(turn)).Length() < 0.001f, $"{movement.Name}: {joint}");
            }
    }

    [Theory]
    [MemberData(nameof(Everyone))]
    public void He_has_what_fights_ask_for(string name)
    {
        var boss = Boss.All.Value.First(boss => boss.Name == name);

        // The first argument is the larger set: a boss may have more joints, but not lack one of
        // these three.
        Assert.Subset(boss.Joints.Select(static joint => joint.Name).ToHashSet(), new HashSet<string> { "Body", "Head", "Muzzle" });
        Assert.All(boss.Parts.Concat(boss.Lights), static part => Assert.InRange(part.Value.Corners.Count, 1, 65536));
        Assert.InRange(boss.Parts.Concat(boss.Lights).Sum(static part => part.Value.Triangles.Count / 3), 1500, 20000);
    }
}
