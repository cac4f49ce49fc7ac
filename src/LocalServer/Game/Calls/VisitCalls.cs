/*
 * Gives rewards for attendance and for time played. Stamp lets AttendanceService judge each
 * requested day and delivers the rewards of all books together. RewardTime compares the requested
 * times with the play time the server has counted and with the receipts already in
 * Books.TimeRewards. Both drop outdated entries from their book when they write to it, while the
 * list request only reads.
 */
namespace Zorv.LocalServer;

/// <summary>What coming by and staying gives.</summary>
internal static class VisitCalls
{
    public static void Register(GameServer server)
    {
        server.On<AttendanceRewardRequest, AttendanceRewardResponse>(Stamp);
        server.On<CumulativeTimeRewardListRequest, CumulativeTimeRewardListResponse>(static (call, _) =>
        {
            // Each campaign has the same goals: what an earlier one gave says nothing of this one.
            var period = CumulativeTimeRewardService.FindActiveEvent(call.Now);
            // Without an active campaign the id compared with is null, no receipt matches, and the
            // client gets an empty history.
            return new()
            {
                RewardInfo = period,
                RewardHistoryDBs = call.Read(Books.TimeRewards).FindAll(taken => taken.RewardUniqueId == period?.UniqueId),
            };
        });
        server.On<CumulativeTimeRewardReceiptRequest, CumulativeTimeRewardReceiptResponse>(RewardTime);
    }

    /// <summary>Each book once a day. An answer without result says that the rewards went to the mailbox.</summary>
    private static AttendanceRewardResponse Stamp(ServerCall call, AttendanceRewardRequest request)
    {
        var attended = call.Change(Books.Attendance);
        // Collected over all books and delivered after the loop, so a day that isn't due ends the
        // request before anything is given.
        var (stamped, books, rewards) = (new List<AttendanceHistoryDB>(), new List<AttendanceBookReward>(), new List<ParcelInfo>());
        foreach (var (id, day) in request.DayByBookUniqueId ?? [])
        {
            var history = AttendanceService.Attend(call.Ledger.Account, id, day, call.Now, attended)
                ?? throw new GameError(WebAPIErrorCode.AttendanceInvalid, $"No stamp for day {day} is due in the book {id}.");
            // Of a book that begins again, only the running one is kept.
            attended.RemoveAll(known => known.AttendanceBookUniqueId == id);
            // The order matters: Attend needs the old history, and the removal goes by book id, so
            // it would take the new one along if that were added first.
            attended.Add(history);
            stamped.Add(history);
            books.Add(DataManager.Need<AttendanceData>().Get(id)!);
            // The last entry is the book added just above. A day without rewards adds nothing.
            rewards.AddRange(books[^1].DailyRewards.GetValueOrDefault(day) ?? []);
        }
        // It is all or nothing: if the rewards don't fit together, they all go by mail, under the
        // mail type of the first book.
        if (call.Ledger.HasRoom(rewards))
            call.Ledger.Give(rewards);
        else
            call.Send(books[0].MailType, rewards);
        return new() { AttendanceBookRewards = books, AttendanceHistoryDBs = stamped };
    }

    /// <summary>Without a period the client is told that it is over.</summary>
    private static CumulativeTimeRewardReceiptResponse RewardTime(ServerCall call, CumulativeTimeRewardReceiptRequest request)
    {
        if (CumulativeTimeRewardService.FindActiveEvent(call.Now) is not CumulativeTimeRewardInfo period
            || period.UniqueId != request.UniqueId)
            return new();
        var (taken, added) = (call.Change(Books.TimeRewards), new List<CumulativeTimeRewardDB>());
        taken.RemoveAll(known => known.RewardUniqueId != period.UniqueId);
        var played = call.Server.PlayTime.Seconds(call);
        // New receipts reach the taken list only after the loop, so the check against it wouldn't
        // notice a time named twice in one request. Distinct does.
        foreach (var time in (request.TimeConditions ?? []).Distinct())
        {
            if (!period.RewardsByTimeCondition.TryGetValue(time, out var reward))
                throw new GameError(WebAPIErrorCode.CumulativeTimeRewardNotFound, $"There is nothing for {time} s.");
            // Reaching the time exactly is enough: 600 s played satisfy a goal of 600.
            if (played < time)
                throw new GameError(WebAPIErrorCode.CumulativeTimeRewardInsufficientConnectionTime,
                    $"The player has been here for {played} s only.");
            if (taken.Exists(known => known.RewardUniqueId == period.UniqueId && known.TimeCondition == time))
                throw new GameError(WebAPIErrorCode.CumulativeTimeRewardAlreadyReceipt, $"The reward for {time} s was taken.");
            call.Ledger.Give([reward]);
            added.Add(new()
            {
                ServerId = call.NextNumber(),
                AccountServerId = call.Account,
                RewardUniqueId = period.UniqueId,
                TimeCondition = time,
                RewardDate = call.Now
            });
        }
        taken.AddRange(added);
        // Only the receipts of this call are returned; the list request shows the earlier ones
        // too.
        return new() { RewardInfo = period, RewardHistoryDBs = added };
    }
}
