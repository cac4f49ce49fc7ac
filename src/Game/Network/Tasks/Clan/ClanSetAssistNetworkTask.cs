/*
 * Puts a student into a lending slot, chosen by echelon type and slot number. The answer's
 * currency goes into the account, while the slot, the parcel result and the reward details go to
 * the receiver in a message.
 */
namespace Zorv.Network;

public sealed class ClanSetAssistResponseMessage(ClanAssistSlotDB? slot, ParcelResultDB? parcelResultDB, ClanAssistRewardInfo? rewardInfo)
    : NetworkResponseMessage
{
    public ClanAssistSlotDB? ClanAssistSlotDB { get; } = slot;

    public ParcelResultDB? ParcelResultDB { get; } = parcelResultDB;

    public ClanAssistRewardInfo? ClanAssistRewardInfo { get; } = rewardInfo;
}

/// <summary>Lends another student. What the last one has earned comes back.</summary>
public sealed class ClanSetAssistNetworkTask : SessionTask<ClanSetAssistRequest, ClanSetAssistResponse>
{
    public EchelonType EchelonType { get; set; }

    public int SlotNumber { get; set; }

    public long CharacterDBId { get; set; }

    protected override ClanSetAssistRequest BuildRequest() =>
        new() { EchelonType = EchelonType, SlotNumber = SlotNumber, CharacterDBId = CharacterDBId };

    /// <summary>
    /// Just the currency part of the parcel result is synced here; anything else in it reaches the
    /// receiver through the message. Without a parcel result, SyncCurrency is given null.
    /// </summary>
    protected override void Apply(ClanSetAssistResponse answer) =>
        Account.CurrencyInfo.SyncCurrency(answer.ParcelResultDB?.AccountCurrencyDB, true);

    protected override BaseMessage Done(ClanSetAssistResponse answer) =>
        new ClanSetAssistResponseMessage(answer.ClanAssistSlotDB, answer.ParcelResultDB, answer.RewardInfo);
}
