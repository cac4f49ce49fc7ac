namespace Zorv.Network;

/// <summary>Coming into the club, which rewards the first visit of a day by mail.</summary>
public abstract class ClanVisitTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    protected static void NoteReward(TResponse answer)
    {
        if (answer.ServerNotification.HasFlag(ServerNotificationFlag.NewMailArrived))
            Account.ClanInfoObject.MyClanAttendanceReward = true;
    }
}
