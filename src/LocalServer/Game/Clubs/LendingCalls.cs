/*
 * Answers two calls about lent students: one lists the slots, the other fills, swaps or empties
 * one. Borrowings aren't recorded as they happen; Count works them out from the slot and the time
 * of the call. Set pays for the old loan through Count and Settle before a new one takes its place
 * with a fresh DeployDate.
 */
using System.IO.Hashing;

namespace Zorv.LocalServer;

/// <summary>Students that the player lends. Each earns by the hour and whenever a neighbour borrows her, and is paid when she changes.</summary>
internal static class LendingCalls
{
    /// <summary>By then each slot has earned as much as it can.</summary>
    private const int DaysCounted = 60;

    public static void Register(GameServer server)
    {
        server.On<ClanMyAssistListRequest, ClanMyAssistListResponse>(static (call, _) =>
            new() { ClanAssistSlotDBs = [.. call.Read(Books.Lent).Select(slot => Count(slot, call))] });
        server.On<ClanSetAssistRequest, ClanSetAssistResponse>(Set);
    }

    private static ClanSetAssistResponse Set(ServerCall call, ClanSetAssistRequest request)
    {
        if (!DataManager.Need<ClanData>().TryGetAssistDataByEchelonTypeAndSlotNumber(request.EchelonType, request.SlotNumber, out var row))
            throw new GameError(WebAPIErrorCode.ClanAssistNotValidUse, $"{request.EchelonType} has no slot {request.SlotNumber}.");
        var slots = call.Change(Books.Lent);
        var old = slots.Find(slot => slot.EchelonType == request.EchelonType && slot.SlotNumber == request.SlotNumber);
        // This holds for emptying a slot, too.
        if (old != null && call.Now - old.DeployDate < row!.AssistTermRewardPeriod)
            throw new GameError(WebAPIErrorCode.ClanAssistCoolTime, "She has come only just now.");
        if (request.CharacterDBId != 0)
            call.Ledger.Character(request.CharacterDBId);
        // The slot's own student may be set again, which pays her and starts a new loan. An id of
        // 0 matches nothing, since no empty slot is stored.
        if (slots.Exists(slot => slot != old && slot.CharacterDBId == request.CharacterDBId))
            throw new GameError(WebAPIErrorCode.ClanAssistCharacterAlreadyDeployed, "She is lent already.");
        var answer = new ClanSetAssistResponse
        {
            ClanAssistSlotDB = new()
            {
                EchelonType = request.EchelonType,
                SlotNumber = request.SlotNumber,
                CharacterDBId = request.CharacterDBId,
                DeployDate = call.Now,
            },
        };
        if (old != null)
        {
            // Count must come first, because the rent reward is reckoned from the slot it has
            // filled in.
            answer.RewardInfo = Settle(call, row!, Count(old, call));
            slots.Remove(old);
        }
        // An id of 0 only empties the slot.
        if (request.CharacterDBId == 0)
            return answer;
        slots.Add(answer.ClanAssistSlotDB);
        call.Did(MissionCompleteConditionType.Reset_AssistCharacterSetting);
        return answer;
    }

    private static ClanAssistRewardInfo Settle(ServerCall call, ClanAssistSlotData row, ClanAssistSlotDB slot)
    {
        var clubs = DataManager.Need<ClanData>();
        var info = new ClanAssistRewardInfo
        {
            CharacterDBId = slot.CharacterDBId,
            DeployDate = slot.DeployDate,
            RentCount = slot.TotalRentCount,
            CumultativeRewardParcels = ClanService.GetAssistCumulativeReward(clubs, row, slot, call.Now),
            RentRewardParcels = ClanService.GetAssistRentReward(clubs, row, slot),
        };
        call.Ledger.Give([.. info.CumultativeRewardParcels ?? [], .. info.RentRewardParcels ?? []]);
        return info;
    }

    /// <summary>Neighbours borrow a student once or twice a day. When follows from the slot and the day.</summary>
    private static ClanAssistSlotDB Count(ClanAssistSlotDB slot, ServerCall call)
    {
        // Counted from scratch each time, or every listing would add to the last.
        slot.TotalRentCount = 0;
        var last = call.Now < slot.DeployDate.AddDays(DaysCounted) ? call.Now : slot.DeployDate.AddDays(DaysCounted);
        // Starts at midnight, so the check below drops borrowings from before she was lent.
        for (var day = slot.DeployDate.Date; day <= last; day = day.AddDays(1))
        {
            // The same student, slot and day give the same number at every call; another mix would
            // change the counts of running loans.
            var luck = XxHash3.HashToUInt64(BitConverter.GetBytes(day.Ticks + slot.CharacterDBId * 8 + slot.SlotNumber));
            // The first minute always falls within the day, the second only if below 1440. A luck
            // of 5000 gives 680 and 3, so 11:20 and 00:03; 2880680 gives 680 and 2000, so only
            // 11:20.
            foreach (var minute in new[] { luck % 1440, luck / 1440 % 2880 })
                if (minute < 1440 && day.AddMinutes(minute) > slot.DeployDate && day.AddMinutes(minute) <= last)
                    slot.TotalRentCount++;
        }
        return slot;
    }
}
