namespace Zorv.Battles;

/// <summary>Lets coupled entities hit each target once in a frame between them.</summary>
public sealed class HitCheckCoupling
{
    private readonly HashSet<BattleEntity> hitEntities = [];
    private int hitFrame = -1;

    public bool HitAlready(int frame, BattleEntity toCheck) => frame == hitFrame && hitEntities.Contains(toCheck);

    /// <summary>Only the running frame is ever asked about, so earlier ones are forgotten.</summary>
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
