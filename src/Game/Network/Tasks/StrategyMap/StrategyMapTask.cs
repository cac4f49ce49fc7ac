namespace Zorv.Network;

/// <summary>
/// A call about a strategy map, whether of the campaign, an event or the story. The server keeps the map: the client says only what the
/// player does, and every answer brings the map whole.
/// </summary>
public abstract class StrategyMapTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long StageUniqueId { get; set; }

    /// <summary>None for an event that was never asked for.</summary>
    protected abstract IStrategyMapState? MapState { get; }

    protected void SyncMap(TResponse answer, CampaignMainStageSaveDB? save, Strategy? touched = null,
        List<ParcelInfo>? touchedRewards = null) =>
        MapState?.SyncMainStageSaveData(save, answer.SessionKey, answer.Protocol, touched, touchedRewards);

    /// <summary>What the player keeps of a map that was left.</summary>
    protected void SyncRetreat(TResponse answer, ParcelResultDB? result)
    {
        if (MapState is IStrategyMapState state)
            state.RetreatRewardParcels = UIService.ParcelResultDBToParcelInfos(result);
        SyncParcels(answer, result);
    }

    protected static void SyncEchelons(List<EchelonDB>? echelons)
    {
        foreach (var echelon in echelons ?? [])
            Account.EchelonInfo.Sync(echelon);
    }

    /// <summary>The server has no such map any more: the flow, if one is under way, tells the player and leaves.</summary>
    protected override bool WebAPIErrorAction(ErrorPacket errorPacket)
    {
        if (errorPacket.ErrorCode != WebAPIErrorCode.CampaignStageInvalidSaveData)
            return false;
        LeaveMap();
        return true;
    }

    protected virtual void LeaveMap()
    {
        if (CampaignTask.ActivatedTask is { StartCampaign: true } map)
            map.InvalidSaveData();
    }

    /// <summary>Also before the first turn.</summary>
    protected static void LeaveMapFrom(string? screen)
    {
        if (screen != null && UIManager.Instance.IsOpened(screen))
            UIManager.Instance.Get(screen)?.OnBack();
        CampaignTask.ActivatedTask?.InvalidSaveData();
    }
}
