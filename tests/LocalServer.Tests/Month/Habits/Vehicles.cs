/*
 * Raises each support vehicle until its red dot goes out, over a copied list, since raising may
 * change the inventory.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Support vehicles take parts for their stars.</summary>
internal sealed class Vehicles : Habit
{
    public override void Buy()
    {
        foreach (var vehicle in Account.TSSInventory.All.ToList())
            while (RedDotService.CanCharacterTranscendence(vehicle))
                Player.Do<TSSTranscendenceNetworkTask>(task => task.TargetCharacterId = vehicle.ServerId);
    }
}
