namespace Zorv.Network;

/// <summary>Takes a chest from the map.</summary>
public sealed class ConquestTakeEventObjectNetworkTask : SessionTask<ConquestTakeEventObjectRequest, ConquestTakeEventObjectResponse>
{
    private const string Map = "UIConquest";

    public long EventContentId { get; set; }

    public long ConquestObjectDBId { get; set; }

    protected override ConquestTakeEventObjectRequest BuildRequest() => new() { EventContentId = EventContentId, ConquestObjectDBId = ConquestObjectDBId };

    protected override void Apply(ConquestTakeEventObjectResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Account.ConquestContentObject.RemoveEventObjectDB(ConquestObjectDBId);
        WithMap(map => map.DeleteConquestObjectVisual(ConquestObjectDBId));
        UIManager.Instance.OpenAsync<UIRewardPopup>(popup => popup.Initialize(UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB), static () => WithMap(static map => map.RefreshConquestState((Action?)null))));
    }

    private static void WithMap(Action<dynamic> act)
    {
        if (UIManager.Instance.IsOpened(Map))
            act(UIManager.Instance.Get(Map)!);
    }
}
