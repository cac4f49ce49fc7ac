/*
 * Carries the data of four event exchanges: the event list, an event's image, coupon use and the
 * reward-increase list. The two list requests add no parameters, while the other two send a single
 * key, an event id or a coupon serial. Both halves of a pair return the same Protocol value.
 */
namespace Zorv.Network;

public class EventListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Event_GetList;
}

public class EventListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Event_GetList;
    public List<EventInfoDB>? EventInfoDBs { get; set; }
}

public class EventImageRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Event_GetImage;
    public long EventId { get; set; }
}

public class EventImageResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Event_GetImage;
    /// <summary>
    /// The whole image sits in memory as one array; null means that no bytes were set, which
    /// differs from a zero-length array.
    /// </summary>
    public byte[]? ImageBytes { get; set; }
}

public class UseCouponRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Event_UseCoupon;
    public string? CouponSerial { get; set; }
}

public class UseCouponResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Event_UseCoupon;
    /// <summary>
    /// The coupon result is a mail record and not a parcel result, so this reply lists no granted
    /// items directly.
    /// </summary>
    public MailDB? MailDB { get; set; }
}

public class EventRewardIncreaseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Event_RewardIncrease;
}

public class EventRewardIncreaseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Event_RewardIncrease;
    public List<EventRewardIncreaseDB>? EventRewardIncreaseDBs { get; set; }
}
