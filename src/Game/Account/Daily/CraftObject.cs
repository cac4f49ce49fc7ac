/*
 * Keeps normal and shifting crafts in two separate lists. The overloads that take a list replace
 * the whole of it, even with null, while those that take one craft exchange a single slot through
 * WithSlot.
 */
namespace Zorv.Accounts;

/// <summary>What is being crafted, slot by slot, as the server last told it.</summary>
public sealed class CraftObject : IAccountPart
{
    /// <summary>Null before the first answer.</summary>
    public List<CraftInfoDB>? CraftInfos { get; private set; }

    public List<ShiftingCraftInfoDB>? ShiftingCraftInfos { get; private set; }

    public void Forget()
    {
        CraftInfos = null;
        ShiftingCraftInfos = null;
    }

    public void SyncNormal(List<CraftInfoDB>? craftInfo) => CraftInfos = craftInfo;

    public void SyncShifting(List<ShiftingCraftInfoDB>? craftInfo) => ShiftingCraftInfos = craftInfo;

    /// <summary>
    /// A null craft changes nothing. Changing slot 2 of 1, 2, 3 gives 1, 3, 2, so look slots up by
    /// SlotSequence and not by position.
    /// </summary>
    public void SyncNormal(CraftInfoDB? craftInfo) => CraftInfos = WithSlot(CraftInfos, craftInfo, static slot => slot.SlotSequence);

    public void SyncShifting(ShiftingCraftInfoDB? craftInfo) =>
        ShiftingCraftInfos = WithSlot(ShiftingCraftInfos, craftInfo, static slot => slot.SlotSequence);

    /// <summary>The newest stands last.</summary>
    private static List<T>? WithSlot<T>(List<T>? slots, T? changed, Func<T, long> numberOf) where T : class =>
        changed == null ? slots : [.. (slots ?? []).Where(slot => numberOf(slot) != numberOf(changed)), changed];
}
