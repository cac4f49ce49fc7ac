/*
 * Fetches the missions of one event's games and hands the answer to the account's mini-game
 * mission store under the event id that was asked for. ShowToast steers both the task's own toast
 * setting and the store's handling.
 */
namespace Zorv.Network;

/// <summary>The missions of an event's games are here, or some were rewarded.</summary>
public sealed class MiniGameMissionListResponseMessage : NetworkResponseMessage;

public sealed class MiniGameMissionListNetworkTask : SessionTask<MiniGameMissionListRequest, MiniGameMissionListResponse>
{
    public long EventContentId { get; set; }

    public bool ShowToast { get; set; }

    protected override bool ShowsMissionToast => ShowToast;

    protected override MiniGameMissionListRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(MiniGameMissionListResponse answer) =>
        Account.EventContentMiniGameMission.OnMissionListResponse(EventContentId, answer, ShowToast);
}
