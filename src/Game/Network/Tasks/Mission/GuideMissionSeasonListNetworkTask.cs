/*
 * Fetches the guide mission seasons and syncs them into the account's missions. Toasts are on
 * unless the caller turns ShowToast off.
 */
namespace Zorv.Network;

public sealed class GuideMissionSeasonListNetworkTask : SessionTask<GuideMissionSeasonListRequest, GuideMissionSeasonListResponse>
{
    public bool ShowToast { get; set; } = true;

    protected override bool ShowsMissionToast => ShowToast;

    protected override GuideMissionSeasonListRequest BuildRequest() => new();

    protected override void Apply(GuideMissionSeasonListResponse answer) => Account.Mission.SyncGuideMissionSeasons(answer);
}
