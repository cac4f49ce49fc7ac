/*
 * Fetches a mission list and routes it by EventContentId, which serves both as the request's
 * filter and as the choice of the store that takes the answer.
 */
namespace Zorv.Network;

/// <summary>The player's missions have changed.</summary>
public sealed class MissionListResponseMessage : NetworkResponseMessage;

/// <summary>The player's missions, or those of an event.</summary>
public sealed class MissionListNetworkTask : SessionTask<MissionListRequest, MissionListResponse>
{
    public long? EventContentId { get; set; }

    public bool ShowToast { get; set; }

    protected override bool ShowsMissionToast => ShowToast;

    protected override MissionListRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(MissionListResponse answer)
    {
        // Null alone means the player's general missions; an id of 0 would still count as an
        // event.
        if (EventContentId is long eventContentId)
            Account.EventContentMission.OnMissionListResponse(eventContentId, answer, ShowToast);
        else
            Account.Mission.OnMissionListResponse(answer, ShowToast);
    }
}
