namespace Zorv.Battles;

/// One side's entities, in the order of their ids.
public sealed class HeroCollection(EntityIdComparer comparer) : EntityCollection<BattleEntity>(comparer)
{
    public HeroCollection() : this(new EntityIdComparer())
    {
    }

    public IEnumerable<BattleEntity> All => Values;
    public IEnumerable<BattleEntity> Alives => Values.Where(entity => entity.Alive);
    public IEnumerable<BattleEntity> Deads => Values.Where(entity => !entity.Alive);
}
