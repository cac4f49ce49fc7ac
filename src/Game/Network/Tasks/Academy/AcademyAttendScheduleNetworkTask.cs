/*
 * Sends the chosen zone to the server and turns the answer into a result that screens can show.
 * Apply compares the state before and after the answer is merged, then leaves the outcome in
 * AcademyInfo, while the message from Done carries no data.
 */
namespace Zorv.Network;

public sealed class AcademyAttendScheduleResponseMessage : NetworkResponseMessage;

/// <summary>Spends time with the students of a zone.</summary>
public sealed class AcademyAttendScheduleNetworkTask : SessionTask<AcademyAttendScheduleRequest, AcademyAttendScheduleResponse>
{
    public long SelectedZoneId { get; set; }

    public long SelectedScheduleId { get; set; }

    protected override AcademyAttendScheduleRequest BuildRequest() => new() { ZoneId = SelectedZoneId };

    protected override void Apply(AcademyAttendScheduleResponse answer)
    {
        // What was before is read first: the answer overwrites it.
        var favorChanges = FavorRanks.Changed(answer.ParcelResultDB?.CharacterDBs);
        // An unknown zone falls back to location 0 rather than failing.
        var location = DataManager.Need<AcademyData>().TryGetZoneExcel(SelectedZoneId, out var zone) ? zone.LocationId : 0;
        var rank = Account.AcademyInfo.GetLocationRank(location);
        SyncParcels(answer, answer.ParcelResultDB);
        Account.AcademyInfo.SyncAcademyDB(answer.AcademyDB, false);
        // The flag is true when the location's rank differs after the sync: 3 before and 4 after
        // gives true, 3 and 3 false. Missing extra rewards become an empty list.
        Account.AcademyInfo.SetAttendResult(SelectedZoneId, Account.AcademyInfo.GetLocationRank(location) != rank, location, favorChanges,
            UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB), answer.ExtraRewards ?? []);
    }

    protected override BaseMessage Done(AcademyAttendScheduleResponse answer) => new AcademyAttendScheduleResponseMessage();

    protected override void Release() => UIManager.Instance.Close<UIAcademyScheduleProgress>();
}
