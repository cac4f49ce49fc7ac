namespace Zorv.Battles;

/// <summary>One side's entities, in the order of their ids.</summary>
public sealed class HeroCollection(EntityIdComparer comparer) : EntityCollection<BattleEntity>(comparer)
{
    public HeroCollection() : this(new EntityIdComparer())
    {
    }

    public IEnumerable<BattleEntity> All => Values;
    public IEnumerable<BattleEntity> Alives => Values.Where(entity => entity.Alive);
    public IEnumerable<BattleEntity> Deads => Values.Where(entity => !entity.Alive);
}
