/*
 * Sends the coupon serial and, once answered, yields a message without data, so listeners learn
 * only that the redemption went through.
 */
namespace Zorv.Network;

public sealed class UseCouponResponseMessage : NetworkResponseMessage;

/// <summary>Redeems a coupon; what it gives comes by mail.</summary>
public sealed class UseCouponNetworkTask : SessionTask<UseCouponRequest, UseCouponResponse>
{
    public string CouponSerial { get; set; } = "";

    protected override UseCouponRequest BuildRequest() => new() { CouponSerial = CouponSerial };

    protected override BaseMessage Done(UseCouponResponse answer) => new UseCouponResponseMessage();
}
