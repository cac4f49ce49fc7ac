/*
 * Claims an attendance reward, books the parcels if there are any, and updates the attendance
 * records. Listeners learn the error and whether the reward went by mail.
 */
namespace Zorv.Network;

/// <summary>Without room for them, the rewards went to the mailbox.</summary>
public sealed class AttendanceRewardResponseMessage(WebAPIErrorCode error, bool receivedByMail) : NetworkResponseMessage(error)
{
    public bool ReceivedByMail { get; } = receivedByMail;
}

/// <summary>Claims a day of an attendance book.</summary>
public sealed class AttendanceRewardNetworkTask : SessionTask<AttendanceRewardRequest, AttendanceRewardResponse>
{
    public AttendanceRewardRequest Req { get; set; } = new();

    protected override AttendanceRewardRequest BuildRequest() => Req;

    protected override void Apply(AttendanceRewardResponse answer)
    {
        // No parcel result means that nothing went into the inventory; the attendance records
        // below are updated all the same.
        if (answer.ParcelResultDB != null)
            SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.Attendance.OnReceiveReward(answer.AttendanceBookRewards, answer.AttendanceHistoryDBs);
    }

    /// <summary>
    /// The pattern needs an answer, so a refusal gives false and isn't mistaken for mail.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, AttendanceRewardResponse? answer) =>
        new AttendanceRewardResponseMessage(error, answer is { ParcelResultDB: null });
}
