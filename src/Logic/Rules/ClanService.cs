/*
 * Works out what a lent character earns, by the time it has stood in its slot and by how often it
 * was borrowed. For each of the two, one overload takes the slot record, answers null without one,
 * and hands its fields to the overload that settles the count. Both counts end in Reward, which
 * multiplies the clan's parcels by them. Nothing is stored or marked as paid.
 */
namespace Zorv.Rules;

/// <summary>What a character that was lent to the club has earned.</summary>
public static class ClanService
{
    public static List<ParcelInfo>? GetAssistCumulativeReward(ClanData clanData, ClanAssistSlotData clanAssistSlotData,
        ClanAssistSlotDB? clanAssistSlotDB, DateTime serverTime) =>
        clanAssistSlotDB == null ? null
            : GetAssistCumulativeReward(clanData, clanAssistSlotData, clanAssistSlotDB.EchelonType, clanAssistSlotDB.SlotNumber,
                clanAssistSlotDB.DeployDate, serverTime);

    /// <summary>For every whole period that it has stood there; null for none.</summary>
    public static List<ParcelInfo>? GetAssistCumulativeReward(ClanData clanData, ClanAssistSlotData clanAssistSlotData,
        EchelonType echelonType, long slotNumber, DateTime deployDate, DateTime serverTime)
    {
        var period = clanAssistSlotData.AssistTermRewardPeriod;
        // The guard keeps a zero period from dividing by zero. Whole-number division of ticks
        // drops the unfinished period: 7 hours with a period of 2 count 3 times. A deploy date
        // after the server time can't give a count above 0, so Reward answers null.
        return period <= TimeSpan.Zero ? null
            : Reward(clanData, ClanRewardType.AssistTerm, echelonType, (serverTime - deployDate).Ticks / period.Ticks, clanAssistSlotData);
    }

    public static List<ParcelInfo>? GetAssistRentReward(ClanData clanData, ClanAssistSlotData clanAssistSlotData,
        ClanAssistSlotDB? clanAssistSlotDB) => clanAssistSlotDB == null ? null
        : GetAssistRentReward(clanData, clanAssistSlotData, clanAssistSlotDB.EchelonType, clanAssistSlotDB.SlotNumber,
            clanAssistSlotDB.TotalRentCount);

    /// <summary>For every time that somebody borrowed it; null for none.</summary>
    public static List<ParcelInfo>? GetAssistRentReward(ClanData clanData, ClanAssistSlotData clanAssistSlotData, EchelonType echelonType,
        long slotNumber, long totalRentCount) =>
        Reward(clanData, ClanRewardType.AssistRent, echelonType, totalRentCount, clanAssistSlotData);

    /// <summary>
    /// The limit holds for each parcel by itself, not for their sum: 5 times 30 with a limit of 100
    /// gives 100. No reward is null, not an empty list.
    /// </summary>
    private static List<ParcelInfo>? Reward(ClanData clanData, ClanRewardType type, EchelonType echelonType, long times,
        ClanAssistSlotData slot) =>
        times < 1 || !clanData.TryGetReward(type, echelonType, out var parcels) || !parcels!.Any() ? null
            : [.. parcels!.Select(parcel => new ParcelInfo(parcel.Key, Math.Min(slot.AssistRewardLimit, times * parcel.Amount)))];
}
