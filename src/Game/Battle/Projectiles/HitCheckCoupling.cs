namespace Zorv.Battles;

/// Lets coupled entities hit each target once in a frame between them.
public sealed class HitCheckCoupling
{
    private readonly HashSet<BattleEntity> hitEntities = [];
    private int hitFrame = -1;

    public bool HitAlready(int frame, BattleEntity toCheck) => frame == hitFrame && hitEntities.Contains(toCheck);

    /// Only the running frame is ever asked about, so earlier ones are forgotten.
    public void AddToHit(int frame, BattleEntity toCheck)
    {
        if (frame != hitFrame)
        {
            hitEntities.Clear();
            hitFrame = frame;
        }
        hitEntities.Add(toCheck);
    }
}
