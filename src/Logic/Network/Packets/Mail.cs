/*
 * Defines the message pairs for paging through mail, checking the mail count and receiving mail
 * contents, each pair joined by a shared Protocol value.
 */
namespace Zorv.Network;

public class MailListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Mail_List;
    public bool IsReadMail { get; set; }
    /// <summary>
    /// PivotTime and PivotIndex together mark a position in the list, and IsDescending gives the
    /// direction. Left unset, they are DateTime.MinValue, 0 and false.
    /// </summary>
    public DateTime PivotTime { get; set; }
    public long PivotIndex { get; set; }
    public bool IsDescending { get; set; }
}

public class MailListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Mail_List;
    public List<MailDB>? MailDBs { get; set; }
    public long Count { get; set; }
}

public class MailCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Mail_Check;
}

public class MailCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Mail_Check;
    public long Count { get; set; }
}

public class MailReceiveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Mail_Receive;
    public List<long>? MailServerIds { get; set; }
}

public class MailReceiveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Mail_Receive;
    /// <summary>
    /// A separate list from the one in the request, so read this one to learn which mails the reply
    /// covers.
    /// </summary>
    public List<long>? MailServerIds { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}
