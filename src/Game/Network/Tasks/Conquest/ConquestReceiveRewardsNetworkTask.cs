/*
 * Collects the earnings of an event's map. The request names just the event, so the inherited tile
 * and difficulty have no effect.
 */
namespace Zorv.Network;

/// <summary>What the taken tiles have earned.</summary>
public sealed class ConquestReceiveRewardsNetworkTask : ConquestTileTask<ConquestReceiveRewardsRequest, ConquestReceiveRewardsResponse>
{
    protected override ConquestReceiveRewardsRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(ConquestReceiveRewardsResponse answer)
    {
        Conquest.SyncConquestDBs(answer.ConquestInfoDB, null, null, null, null, false, null);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        // An empty result would show no rewards, so a notice tells the player that there was
        // nothing to collect.
        if (UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB).Count == 0)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("UI_CONQUESTCALCULATE_UNACQUIRED_INFO_TEXT", null));
        UIManager.Instance.GetOpened<UIConquest>()?.RefreshConquestUI();
        // Everything is collected now, so the lobby's marker goes out.
        Conquest.ConquestRewardEventLobbyReddot = false;
    }
}
