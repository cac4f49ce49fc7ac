/*
 * Keeps the last number used for each listed entity kind and raises it by one for each id asked
 * for. Provide draws character ids from the same counters that NextId uses during the battle, so
 * heroes and later characters don't start from separate counts. It goes through the left team
 * before the right and starters before supporters, so the order in the setting decides the
 * numbers.
 */
namespace Zorv.Battles;

/// <summary>Hands out the entity ids of one battle, numbered from 1 within each kind.</summary>
public sealed class BattleEntityIdProvider
{
    private const int LastInstance = 0xFFFFFF;

    /// <summary>
    /// A kind missing here gets no counter, and NextId then throws on it. The order is also the one
    /// in which Inspect writes.
    /// </summary>
    private static readonly BattleEntityType[] Counted =
    [
        BattleEntityType.Character, BattleEntityType.SkillActor, BattleEntityType.Obstacle, BattleEntityType.Point,
        BattleEntityType.EffectArea, BattleEntityType.Projectile, BattleEntityType.Supporter,
    ];

    private readonly Dictionary<BattleEntityType, int> lastInstanceIds = [];

    public BattleEntityIdProvider() => Reset();

    public void Reset()
    {
        foreach (var type in Counted)
            lastInstanceIds[type] = 0;
    }

    public EntityId NextId(BattleEntityType type)
    {
        var last = lastInstanceIds[type];
        // The first id has number 1; after 16,777,215 the count goes back to 1, so 0 is not handed
        // out.
        var next = last >= LastInstance ? 1 : last + 1;
        lastInstanceIds[type] = next;
        return new EntityId(type, next);
    }

    /// <summary>Tells the last number of each kind.</summary>
    internal void Inspect(Action<int> write)
    {
        foreach (var type in Counted)
            write(lastInstanceIds[type]);
    }

    /// <summary>Heroes that already bear an id keep it.</summary>
    public void Provide(BattleSetting setting)
    {
        ArgumentNullException.ThrowIfNull(setting);
        Provide(setting.LeftTeam);
        Provide(setting.RightTeam);
    }

    private void Provide(TeamSetting? team)
    {
        // A side may be left empty, though the setting itself must exist.
        if (team is null)
            return;
        foreach (var hero in team.Starters)
            Provide(hero);
        foreach (var hero in team.Supporters)
            Provide(hero);
    }

    private void Provide(HeroSetting hero)
    {
        if (!hero.EntityId.IsValid)
            hero.EntityId = NextId(BattleEntityType.Character);
    }
}
