/*
 * Levels one piece of equipment by using up others. Apply stores the raised piece, the currency
 * and the consumed pieces, while the message carries only the error code, so listeners read the
 * new level from the account.
 */
namespace Zorv.Network;

public sealed class EquipmentGrowthResponseMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>Raises a piece with others.</summary>
public sealed class EquipmentLevelUpNetworkTask : SessionTask<EquipmentItemLevelUpRequest, EquipmentItemLevelUpResponse>
{
    public long TargetServerId { get; set; }

    /// <summary>
    /// Server id to count: { 42: 2 } uses two of piece 42.
    /// </summary>
    public Dictionary<long, long> Ingredients { get; set; } = [];

    protected override EquipmentItemLevelUpRequest BuildRequest() =>
        new() { TargetServerId = TargetServerId, ConsumeRequestDB = new ConsumeRequestDB(Ingredients) };

    protected override void Apply(EquipmentItemLevelUpResponse answer)
    {
        Account.EquipmentInventory.Sync(answer.EquipmentDB);
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        Account.EquipmentInventory.Sync(answer.ConsumeResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, EquipmentItemLevelUpResponse? answer) =>
        new EquipmentGrowthResponseMessage(error);
}
