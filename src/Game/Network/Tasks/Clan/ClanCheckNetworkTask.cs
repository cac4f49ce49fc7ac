/*
 * Refreshes two club badges, for the attendance reward and for applicants, from the notification
 * flags of the answer.
 */
namespace Zorv.Network;

public sealed class ClanCheckResponseMessage : NetworkResponseMessage;

/// <summary>Asks for the club's badges.</summary>
public sealed class ClanCheckNetworkTask : SessionTask<ClanCheckRequest, ClanCheckResponse>
{
    protected override ClanCheckRequest BuildRequest() => new();

    protected override void Apply(ClanCheckResponse answer)
    {
        // Each badge is overwritten by its flag, so a missing flag turns the badge off.
        Account.ClanInfoObject.MyClanAttendanceRewardRedDot =
            answer.ServerNotification.HasFlag(ServerNotificationFlag.CanReceiveClanAttendanceReward);
        Account.ClanInfoObject.MyClanApplicantRedDot = answer.ServerNotification.HasFlag(ServerNotificationFlag.HasClanApplicant);
    }

    protected override BaseMessage Done(ClanCheckResponse answer) => new ClanCheckResponseMessage();
}
