/*
 * Moves shots through a section and deals their damage. Both kinds start with Launch, which copies
 * the shooter's side and attack power and enters the shot with the manager; their Update then
 * moves them until Release plays the last effect, removes the entry and returns the body to the
 * pool. Projectile sweeps a straight path for walls and fighters, bouncing or piercing as its
 * skill data says. ProjectileTarget follows a curve for a reckoned time and hurts only those in
 * its area when it arrives.
 */
using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>A shot on its way. It comes from the run's pool and goes back there.</summary>
public abstract class ProjectileBase : Entity
{
    protected const float CentiMeter = 0.01f;

    public Character Character { get; private set; } = null!;

    /// <summary>
    /// True from Launch to Restore. A body in the pool still exists, so both Update methods check
    /// this before they move it.
    /// </summary>
    public bool IsFlying { get; private set; }

    protected bool IsPlayer { get; private set; }

    /// <summary>Of the fighter that fired it, also when he has fallen since.</summary>
    protected CharacterStat Stat { get; private set; } = null!;

    protected long Damage { get; set; }

    protected void Launch(int section, string key, Character character)
    {
        AddressKey = key;
        SectionIndex = section;
        Character = character;
        IsPlayer = character.IsPlayer;
        Stat = character.Stat;
        // Taken once at the start; bounces and pierced bodies then lower this shot's own value and
        // leave the shooter's stat alone.
        Damage = Stat.AttackPower.Current;
        IsFlying = true;
        MGSManager.Instance.AddEntity(this);
    }

    protected void Release(string effect, Vector3 forward)
    {
        // Keeps a shot from being handed to the pool twice. The effect needs the position, so it
        // is played before the body is given back.
        if (!IsFlying)
            return;
        MGSLogicService.PlayEffect(effect, Transform.Position, forward);
        MGSManager.Instance.RemoveEntity(this);
        Restore();
    }

    /// <summary>Without a trace: its section is over.</summary>
    public void Restore()
    {
        // Leaves the section's list untouched: Release takes the entry out beforehand, and a
        // section that clears its shots empties the list itself.
        IsFlying = false;
        MGSManager.Instance.ProjectilePool.Restore(this);
    }
}

/// <summary>Flies straight on, off walls while it may bounce, and through fighters when it pierces.</summary>
public sealed class Projectile : ProjectileBase
{
    private const float Thickness = 0.1f;

    /// <summary>A shot that bounced starts so far before the wall.</summary>
    private const float Gap = 0.01f;

    private static readonly Func<Collider, bool> counts = Counts;
    /// <summary>
    /// The shot on whose behalf Counts is being asked. One static delegate serves all shots, so
    /// MeetFighters must set this before each query.
    /// </summary>
    private static Projectile? asking;

    /// <summary>Since the start or the last bounce.</summary>
    private readonly List<Character> hitCharacters = [];

    private ProjectileSkillData skillData = null!;
    private Vector3 prevPos, forward;
    private int leftReflect;

    /// <summary>Stands at its start already. Between its owner and the muzzle there may be a wall, or an enemy.</summary>
    public void Initialize(int section, string key, Character character, ProjectileSkillData data, Vector3 direction)
    {
        Launch(section, key, character);
        hitCharacters.Clear();
        skillData = data;
        leftReflect = data.ReflectCount;
        Face(direction);
        var start = Transform.Position;
        // The first sweep begins at the shooter, raised or lowered to the muzzle's height, so that
        // whatever stands between the two is met. The shot may therefore be over when Initialize
        // returns.
        prevPos = character.Transform.Position with { Y = start.Y };
        Fly(start);
    }

    protected override void Update()
    {
        if (IsFlying)
            Fly(Transform.Position + forward * (skillData.Speed * CentiMeter * Time.Delta));
    }

    private void Face(Vector3 direction)
    {
        forward = direction;
        Transform.Rotation = Flat.Facing(direction);
    }

    /// <summary>Meets everything on the way there in turn, so that long frames change nothing.</summary>
    private void Fly(Vector3 to)
    {
        // Each pass covers one straight stretch up to a wall or the goal. Another pass needs a
        // bounce, and each bounce uses up one of leftReflect, so the loop ends.
        while (true)
        {
            var isWall = MGSLogicService.IsBlocked(prevPos, to, MGSManager.Instance.MaskOf(skillData), out var wall);
            var end = isWall ? wall.Point with { Y = to.Y } : to;
            // Fighters are met before the wall is dealt with, and only as far as the wall, so
            // nobody behind it is hit.
            MeetFighters(end);
            if (!IsFlying)
                return;
            Transform.Position = end;
            if (!isWall)
            {
                prevPos = end;
                return;
            }
            if (!skillData.Reflect || leftReflect <= 0)
            {
                Release(skillData.ExtinctionPrefab, forward);
                return;
            }
            MGSLogicService.PlayEffect(skillData.ReflectEffectPrefab, end, forward);
            // After a bounce the shot may strike the same fighters again.
            hitCharacters.Clear();
            leftReflect--;
            // A reduction of a quarter of Multiplier leaves three quarters: 100 becomes 75 after
            // this bounce, and the next one takes its share of that.
            Damage *= new BasisPoint(BasisPoint.Multiplier - skillData.ReduceReflectDamage);
            // The way left over is flown in the new direction within the same frame: with a goal 3
            // m off and a wall after 1 m, 2 m remain. The gap keeps the next sweep from starting
            // on the wall just left.
            var rest = Vector3.Distance(end, to);
            Face(Flat.Direction(Vector3.Reflect(forward, wall.Normal)));
            prevPos = end + Flat.Direction(wall.Normal) * Gap;
            to = prevPos + forward * rest;
        }
    }

    private void MeetFighters(Vector3 end)
    {
        // Each sweep starts from the same prevPos. It gets on to the next body only because
        // HitCharacter notes the last one and Counts then passes over it; without that note a
        // piercing shot would never leave this loop.
        while (IsFlying)
        {
            asking = this;
            if (!MGSLogicService.IsBlocked(prevPos, end, Thickness, MGSManager.Instance.UnitLayer, counts, out var hit)
                || hit.Collider.GetComponent<CharacterParts>() is not CharacterParts part)
                return;
            Transform.Position = hit.Point with { Y = end.Y };
            HitCharacter(part.Character);
            // Each body costs a piercing shot its share once.
            if (skillData.Pierce)
                Damage *= new BasisPoint(BasisPoint.Multiplier - skillData.ReducePierceDamage);
            else
                Release(skillData.ExtinctionPrefab, forward);
        }
    }

    /// <summary>A fighter's own comrades don't stop his shots.</summary>
    private static bool Counts(Collider body) => body.GetComponent<CharacterParts>() is CharacterParts part
        && part.Character.IsPlayer != asking!.IsPlayer && !asking.hitCharacters.Contains(part.Character);

    private void HitCharacter(Character character)
    {
        character.Hit(Damage, Stat, skillData, Transform.Position);
        hitCharacters.Add(character);
        foreach (var other in skillData.RangeArea?.GetContainsCharacters(Transform.Position, forward) ?? [])
            if (other.IsPlayer != IsPlayer)
                other.Hit(Damage, Stat, skillData, null);
    }
}

/// <summary>Thrown in a curve at a place on the ground.</summary>
public sealed class ProjectileTarget : ProjectileBase
{
    private ProjectileTargetSkillData skillData = null!;
    private Vector3 start, dest;
    private float duration, distance, time;

    public void Initialize(int section, string key, Character character, ProjectileTargetSkillData data, Vector3 destPos)
    {
        Launch(section, key, character);
        skillData = data;
        start = character.ShotPosition;
        dest = destPos with { Y = 0 };
        Transform.Position = start;
        distance = Vector3.Distance(start, dest);
        // Speed is in centimetres per second: 500 makes 5 m/s, so 10 m take 2 s. The lower bound
        // avoids a division by zero when the speed is 0.
        duration = distance / Math.Max(data.Speed * CentiMeter, 0.01f);
        time = 0;
    }

    protected override void Update()
    {
        if (!IsFlying)
            return;
        time += Time.Delta;
        // A throw of no length has arrived at once.
        var share = duration > 0 ? time / duration : 1;
        var next = Vector3.Lerp(start, dest, Math.Min(share, 1));
        // The curve's height grows with the distance thrown. The height of the hand fades out
        // evenly beside it: from 1.2 m, 0.6 m of it is left at half the time and none on arrival.
        next.Y = skillData.Curve.At(share) * distance + Math.Max(0, 1 - share) * start.Y;
        var here = Transform.Position;
        var isBlocked = MGSLogicService.IsBlocked(here, next, MGSManager.Instance.MaskOf(skillData));
        Transform.Position = next;
        // Without a level direction to face, the former rotation stays.
        if (Flat.Direction(next - here) is var way && way != default)
            Transform.Rotation = Flat.Facing(way);
        if (!isBlocked && share < 1)
            return;
        // A throw stopped by an obstacle ends with its effect alone; the area is struck only on
        // arrival, around the position just set.
        if (!isBlocked)
            Arrive();
        Release(skillData.ExtinctionPrefab, Vector3.UnitZ);
    }

    private void Arrive()
    {
        // The area faces away from where the thrower stands now, or from the starting point when
        // he no longer exists.
        var from = Character != null ? Character.Transform.Position : start;
        foreach (var other in skillData.RangeArea?.GetContainsCharacters(Transform.Position, dest - from) ?? [])
            if (other.IsPlayer != IsPlayer)
                other.Hit(Damage, Stat, skillData, null);
    }
}
