/*
 * Counts how often one upgrade was taken and applies its effect once for each time, until the
 * row's MaxOverlapCount is reached.
 */
namespace Zorv.MinigameShooting;

/// <summary>An upgrade that a fighter has taken, and how often.</summary>
public sealed class Geas(MiniGameShootingGeasExcel row, LogicEffect data)
{
    public long UniqueId => row.UniqueId;

    public MiniGameShootingGeasExcel Excel => row;

    public LogicEffect GeasData => data;

    public long CurrentOverlap { get; private set; }

    public long MaxOverlap => row.MaxOverlapCount;

    /// <summary>
    /// With MaxOverlapCount 0 it is true before any Apply.
    /// </summary>
    public bool IsMaxOverLap => CurrentOverlap >= MaxOverlap;

    public void Apply(Character character)
    {
        if (IsMaxOverLap)
            return;
        CurrentOverlap++;
        data.Apply(character);
    }
}
