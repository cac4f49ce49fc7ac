/*
 * Patting guests, emptying the till and raising the rank all lean on the account's cached cafe,
 * which the first call of TakeFree has to fill.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Greets the guests, empties the till and lets the cafe grow.</summary>
internal sealed class Cafe : Habit
{
    public override OpenConditionContent Content => OpenConditionContent.Cafe;

    private static CafeDB Here => Account.CafeInfo.myCafeCache!;

    public override void TakeFree()
    {
        // This goes first, because Here asserts that the cache is not null.
        Player.Do<CafeGetInfoNetworkTask>();
        // The copied list keeps the loop valid if an interaction changes the visitors.
        foreach (var guest in Here.CafeVisitCharacterDBs.Values.ToList())
            if (Account.CharacterInventory.HasObjectWithSameUniqueId(guest.UniqueId)
                && CafeService.CanInteract(Player.Clock, guest.LastInteractTime))
                Player.Do<CafeInteractionWithCharacterNetworkTask>(task => task.UniqueId = guest.UniqueId);
        // A till at exactly a tenth is left alone.
        if (Account.CafeInfo.GetCurrentCurrencyRatio() > 0.1)
            Player.Do<CafeReceiveCurrencyNetworkTask>();
    }

    public override void Buy()
    {
        if (RedDotService.CanCafeRankUp())
            Player.Do<CafeRankUpNetworkTask>();
    }
}
