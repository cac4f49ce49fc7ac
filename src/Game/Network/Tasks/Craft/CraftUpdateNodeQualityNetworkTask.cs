/*
 * Feeds materials and gold into one node tier of a craft slot. The request wraps the material
 * counts in a ConsumeRequestDB, and Apply then settles what was used up in three inventories and
 * the currency. The slot itself is not synced here.
 */
namespace Zorv.Network;

public sealed class CraftUpdateNodeQualityResponseMessage(WebAPIErrorCode error, CraftUpdateNodeLevelResponse? response)
    : AnswerMessage<CraftUpdateNodeLevelResponse>(error, response);

/// <summary>Puts materials and gold into a slot.</summary>
public sealed class CraftUpdateNodeQualityNetworkTask : CraftTask<CraftUpdateNodeLevelRequest, CraftUpdateNodeLevelResponse>
{
    /// <summary>
    /// Maps a server id to how many are used: { 501: 3, 777: 1 } spends three of 501 and one of
    /// 777.
    /// </summary>
    public Dictionary<long, long> ConsumedServerIdAndCount { get; set; } = [];

    public long CraftConsumeGoldAmount { get; set; }

    public long CraftSlotId { get; set; }

    public CraftNodeTier NodeType { get; set; }

    protected override CraftUpdateNodeLevelRequest BuildRequest() => new()
    {
        ConsumeRequestDB = new ConsumeRequestDB(ConsumedServerIdAndCount),
        ConsumeGoldAmount = CraftConsumeGoldAmount,
        SlotId = CraftSlotId,
        CraftNodeType = NodeType,
    };

    protected override void Apply(CraftUpdateNodeLevelResponse answer)
    {
        // Server ids are unique over all kinds of things.
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        // The same result goes to each inventory; leaving one out would keep spent materials of
        // that kind in the account.
        Account.EquipmentInventory.Sync(answer.ConsumeResultDB);
        Account.FurnitureInventory.Sync(answer.ConsumeResultDB);
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, CraftUpdateNodeLevelResponse? answer) =>
        new CraftUpdateNodeQualityResponseMessage(error, answer);
}
