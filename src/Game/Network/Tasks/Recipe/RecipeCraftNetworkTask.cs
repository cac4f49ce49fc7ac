/*
 * Crafts a recipe from a chosen ingredient entry and brings the account up to date with the
 * answer. The message carries the answer or the error.
 */
namespace Zorv.Network;

public sealed class RecipeCraftResponseMessage(WebAPIErrorCode error, RecipeCraftResponse? response)
    : AnswerMessage<RecipeCraftResponse>(error, response);

public sealed class RecipeCraftNetworkTask : SessionTask<RecipeCraftRequest, RecipeCraftResponse>
{
    public long CraftUniqueId { get; set; }

    public long IngredientUniqueId { get; set; }

    protected override RecipeCraftRequest BuildRequest() =>
        new() { RecipeCraftUniqueId = CraftUniqueId, RecipeIngredientUniqueId = IngredientUniqueId };

    protected override void Apply(RecipeCraftResponse answer)
    {
        // The general parcel result comes first; the consumed equipment and items arrive in
        // results of their own, so without the next two syncs the inventories would miss them.
        SyncParcels(answer, answer.ParcelResultDB);
        Account.EquipmentInventory.Sync(answer.EquipmentConsumeResultDB);
        Account.ItemInventory.Sync(answer.ItemConsumeResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, RecipeCraftResponse? answer) =>
        new RecipeCraftResponseMessage(error, answer);
}
