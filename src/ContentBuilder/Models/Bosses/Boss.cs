using System.Numerics;

namespace Zorv.ContentBuilder;

/// <summary>
/// A boss as he stands in his own fight, three students high: "Character/Bellwarden_Boss". Each part is built around the joint that moves
/// it, facing +z with the feet on the ground, in metres. Where he is small, in maps and among listeners, his `Figure` is seen.
/// </summary>
public abstract class Boss
{
    public static readonly Lazy<IReadOnlyList<Boss>> All = new(static () =>
    [
        new Bellwarden(),
        new Lanternking(),
        new LanternkingOfStreet(),
        new LanternkingOfPark(),
        new LanternkingOfHarbour(),
        new Undertow(),
    ]);

    /// <summary>A stage's script plays what announces his moves as this prop.</summary>
    public const int PropKey = 99;

    private readonly List<Joint> joints = [];
    private readonly Dictionary<string, Solid> parts = [], lights = [];

    /// <summary>Another dress of the same person has a name of its own: "Lanternking_Street".</summary>
    protected Boss(string who, string dress = "Boss")
    {
        Who = Character.All.Value.First(known => known.Id == who);
        Name = $"{who}_{dress}";
    }

    public Character Who { get; }

    public string Name { get; }

    /// <summary>From the ground to his top, for what is aimed at and touched.</summary>
    public abstract float Height { get; }

    /// <summary>
    /// How much larger or smaller he stands there than he is built. About three metres fill a third of the picture; his row's HpBarHeight
    /// is a little more than that.
    /// </summary>
    public virtual float Size => 1;

    /// <summary>Of the shade under him.</summary>
    public virtual float Width => Height * 0.6f;

    public IReadOnlyList<Joint> Joints => joints;

    /// <summary>What hangs from each joint, in the joint's own place.</summary>
    public IReadOnlyDictionary<string, Solid> Parts => parts;

    /// <summary>The same for what shines by itself.</summary>
    public IReadOnlyDictionary<string, Solid> Lights => lights;

    /// <summary>
    /// By the names of the animator's states. He needs an "Idle"; a state that has none here takes the nearest one's, as `BossFiles` tells.
    /// </summary>
    public abstract IReadOnlyList<BossMovement> Movements { get; }

    /// <summary>
    /// What a stage's line "announce Name" shows, beside whatever else he does. So these have joints of their own, and begin and end at
    /// rest.
    /// </summary>
    public virtual IReadOnlyList<BossMovement> Announcements => [];

    /// <summary>
    /// Scenes that he plays in: each file of content/bosses/Bellwarden_Boss becomes one of the "Timelines". Behind its lines he stands as
    /// the node "King", with all his movements, and looks along -z. A raid begins with the one that its row's BattleReadyTimelinePath names.
    /// </summary>
    public IReadOnlyList<(string Name, string Text)> Scenes
    {
        get
        {
            var folder = Path.Combine(Sources.Content, "bosses", Name);
            return !Directory.Exists(folder) ? [] : [.. Directory.EnumerateFiles(folder, "*.ui").Order(StringComparer.Ordinal)
                .Select(static file => (Path.GetFileNameWithoutExtension(file), File.ReadAllText(file).TrimEnd()))];
        }
    }

    /// <summary>More lines for the template's end, below his root: particles at a joint, for instance.</summary>
    public virtual string More => "";

    public virtual string[] MoreNeeds => [];

    /// <summary>
    /// "Body", "Head" and "Muzzle" have to be among them: where he is hit, where others look, and where his shots come from. The place is
    /// seen from his feet, not from the parent.
    /// </summary>
    protected void Joint(string name, string parent, float x, float y, float z) =>
        joints.Add(new(name, joints.FindIndex(joint => joint.Name == parent), new(x, y, z)));

    /// <summary>What hangs from a joint; 0,0,0 is the joint.</summary>
    protected Mason Part(string joint) => On(parts, joint);

    /// <summary>What hangs from a joint and shines by itself, whatever the hour.</summary>
    protected Mason Light(string joint) => On(lights, joint);

    private Mason On(Dictionary<string, Solid> solids, string joint)
    {
        if (!joints.Exists(known => known.Name == joint))
            throw new FormatException($"{Name} has no joint '{joint}'");
        if (!solids.TryGetValue(joint, out var solid))
            solids[joint] = solid = new Solid();
        return new(solid, Matrix4x4.Identity);
    }
}
