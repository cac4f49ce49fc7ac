/*
 * Starts a shifting recipe in a slot with the materials the caller picked. Apply stores the slot's
 * new state and then syncs the parcels, and Done wraps the answer in a message with the error code
 * None.
 */
namespace Zorv.Network;

public sealed class CraftShiftingBeginProcessResponseMessage(WebAPIErrorCode error, CraftShiftingBeginProcessResponse? response)
    : AnswerMessage<CraftShiftingBeginProcessResponse>(error, response);

/// <summary>Begins a recipe with chosen materials.</summary>
public sealed class CraftShiftingBeginProcessNetworkTask : CraftTask<CraftShiftingBeginProcessRequest, CraftShiftingBeginProcessResponse>
{
    public long CraftShiftingSlotId { get; set; }

    public long CraftShiftingRecipeId { get; set; }

    /// <summary>
    /// Starts as an empty request, not null; the caller fills or replaces it before the task builds
    /// its request.
    /// </summary>
    public ConsumeRequestDB ConsumeDB { get; set; } = new();

    protected override CraftShiftingBeginProcessRequest BuildRequest() =>
        new() { SlotId = CraftShiftingSlotId, RecipeId = CraftShiftingRecipeId, ConsumeRequestDB = ConsumeDB };

    protected override void Apply(CraftShiftingBeginProcessResponse answer)
    {
        Account.CraftObject.SyncShifting(answer.CraftInfoDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Done(CraftShiftingBeginProcessResponse answer) =>
        new CraftShiftingBeginProcessResponseMessage(WebAPIErrorCode.None, answer);
}
