/*
 * Raises several pieces of equipment with one request. Apply takes in the raised pieces, then the
 * equipment used up, then the remaining parcels. The message carries the error code and an answer
 * that may be null.
 */
namespace Zorv.Network;

public sealed class EquipmentBatchGrowthResponseMessage(WebAPIErrorCode error, EquipmentBatchGrowthResponse? response)
    : AnswerMessage<EquipmentBatchGrowthResponse>(error, response);

/// <summary>Raises several pieces at once.</summary>
public sealed class EquipmentBatchGrowthNetworkTask : SessionTask<EquipmentBatchGrowthRequest, EquipmentBatchGrowthResponse>
{
    public List<EquipmentBatchGrowthRequestDB> DBs { get; set; } = [];

    protected override EquipmentBatchGrowthRequest BuildRequest() => new() { EquipmentBatchGrowthRequestDBs = DBs };

    protected override void Apply(EquipmentBatchGrowthResponse answer)
    {
        // The false goes with a partial list; the task that loads all equipment passes true.
        Account.EquipmentInventory.Sync(answer.EquipmentDBs, false);
        Account.EquipmentInventory.Sync(answer.ConsumeResultDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, EquipmentBatchGrowthResponse? answer) =>
        new EquipmentBatchGrowthResponseMessage(error, answer);
}
