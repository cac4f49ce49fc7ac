/*
 * Collects an object from the map, books its contents and removes it first from the account and
 * then from the open map screen. The reward popup follows, and its callback refreshes the map.
 */
namespace Zorv.Network;

/// <summary>Takes a chest from the map.</summary>
public sealed class ConquestTakeEventObjectNetworkTask : SessionTask<ConquestTakeEventObjectRequest, ConquestTakeEventObjectResponse>
{
    public long EventContentId { get; set; }

    public long ConquestObjectDBId { get; set; }

    protected override ConquestTakeEventObjectRequest BuildRequest() =>
        new() { EventContentId = EventContentId, ConquestObjectDBId = ConquestObjectDBId };

    protected override void Apply(ConquestTakeEventObjectResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Account.ConquestContentObject.RemoveEventObjectDB(ConquestObjectDBId);
        // The account no longer knows the object, so its picture has to go as well.
        WithMap(map => map.DeleteConquestObjectVisual(ConquestObjectDBId));
        UIManager.Instance.OpenAsync<UIRewardPopup>(popup =>
            popup.Initialize(UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB),
                static () => WithMap(static map => map.RefreshConquestState(null))));
    }

    /// <summary>
    /// Does nothing if the map is not open. The popup's callback asks again, because the map may
    /// have been closed in the meantime.
    /// </summary>
    private static void WithMap(Action<UIConquest> act)
    {
        if (UIManager.Instance.IsOpened<UIConquest>())
            act(UIManager.Instance.Get<UIConquest>()!);
    }
}
