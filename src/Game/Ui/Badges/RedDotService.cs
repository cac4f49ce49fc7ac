namespace Zorv.Ui;

/// <summary>Whether something deserves a small dot: red where the player can act, yellow where something new or spendable waits.</summary>
public static partial class RedDotService
{
    public static string GetRedDotSpriteName(bool red) => red ? "Common_Icon_Reddot" : "Common_Icon_Reddot2";

    public static bool AnyItemConsumable() => Account.ItemInventory.HasAny(ItemCategory.Consumable);

    public static bool ShowFriendReqReceivedDot() => Account.FriendInfoObject.AnyFriendReqReceived();
}
