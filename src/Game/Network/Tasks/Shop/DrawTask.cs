/*
 * Settles a draw and then starts its presentation. GrantDraw syncs the payment, builds a parcel
 * result from the draws, grants it and calls Present, which may first have to complete a tutorial.
 * Report is separate: the subclasses that use it call it after GrantDraw, to log what the draw
 * cost.
 */
namespace Zorv.Network;

/// <summary>Recruiting by chance, which is presented.</summary>
public abstract class DrawTask<TRequest, TResponse>
    : RecruitTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    /// <summary>
    /// Callers pass the same object twice: once as the type that Grant needs, once as the type that
    /// holds the draws.
    /// </summary>
    protected void GrantDraw(TResponse answer, ShopBuyGacha2Response drawn)
    {
        if (drawn.GachaResults is not [.., var last])
            throw new FormatException("Nobody was drawn.");
        // Needed on its own, since the parcel result built below holds no purse.
        SyncPayment(drawn);
        var result = BuildParcelResult(drawn);
        Grant(answer, result);
        Present(result, last.CharacterId);
    }

    /// <summary>A tutorial that ends with the draw is completed first, so that a player that leaves during the show has done it.</summary>
    protected static void Present(ParcelResultDB result, long lastCharacterId)
    {
        // The show opens at once if no tutorial is active or the active one is already completed.
        if (!TaskManager.IsAlive || TaskManager.Instance.GetTask<TutorialTask>() is not { IsTutorialState: true } tutorial
            || tutorial.IsTutorialCompletionCheck(tutorial.TutorialStartID))
        {
            OpenGachaDirecting(result, lastCharacterId);
            return;
        }
        Account.AccountInfo.TutorialCompletionIds.Add(tutorial.TutorialStartID);
        // Input on this layer stays off until the sync calls back, and is on again before the show
        // opens.
        UIManager.CanInputLayer[InputLayer.Temp1] = false;
        tutorial.SyncTutorialSetCompletionIds(_ =>
        {
            UIManager.CanInputLayer[InputLayer.Temp1] = true;
            OpenGachaDirecting(result, lastCharacterId);
        });
    }

    private static void OpenGachaDirecting(ParcelResultDB result, long lastCharacterId)
    {
        // The union loads each student's card textures once: new ids 1 and 2 with stones for 2 and
        // 3 give 1, 2 and 3. Nothing waits for the loading.
        foreach (var id in (result.CharacterNewUniqueIds ?? []).Union(result.SecretStoneCharacterIdAndCounts?.Keys.AsEnumerable() ?? []))
            if (DataManager.Get<CharacterData>()?.TryGetCharacterData(id, out var row) == true)
                foreach (var address in row.GetTextureSkillCardArray())
                    ResourceService.LoadAsync<Texture>(address, null);
        UIGachaDirecting.Show(result.CharacterNewUniqueIds, result.SecretStoneCharacterIdAndCounts, lastCharacterId);
    }

    protected void Report(bool gemUsed)
    {
        // An unknown banner is not reported.
        if (DataManager.Get<ShopData>() is not ShopData shop || !shop.TryGetShopRecruitValue(ShopUniqueId, out var banner))
            return;
        var name = banner.CategoryType switch
        {
            ShopCategoryType.PickupGacha or ShopCategoryType.LimitedGacha => "gem_pu_gacha",
            ShopCategoryType.NormalGacha => "gem_normal_gacha",
            _ => null,
        };
        // A free draw is reported without a price; a paid one only if the goods' cost is found.
        if (!gemUsed)
            GemReport.SendFree(name);
        else if (shop.TryGetValueGoodsCost(MerchandiseUniqueId, out var cost))
            GemReport.Send(name, cost);
    }
}
