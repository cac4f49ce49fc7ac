/*
 * Handles the lobby's choices of memory and mode, the touch that counts for missions, the counters
 * that reset with time, and coupons. Choices are checked where needed and written to the account,
 * while counters are shown as copies brought up to the present, without a write. A coupon passes
 * through normalizing, lookup and the check for earlier use before it is noted and its mail is
 * sent.
 */
namespace Zorv.LocalServer;

/// <summary>The lobby's own small questions and choices.</summary>
internal static class LobbyCalls
{
    public static void Register(GameServer server)
    {
        server.On<MemoryLobbySetMainRequest, MemoryLobbySetMainResponse>(static (call, request) =>
        {
            // Zero means no memory and needs no check; any other id must be among the player's
            // own.
            if (request.MemoryLobbyId != 0
                && !call.Read(Books.Memories).Exists(memory => memory.MemoryLobbyUniqueId == request.MemoryLobbyId))
                throw new GameError(WebAPIErrorCode.MemoryLobbyNotFound, $"The memory {request.MemoryLobbyId} isn't the player's.");
            call.Ledger.Change(call.Ledger.Account).MemoryLobbyUniqueId = request.MemoryLobbyId;
            return new();
        });
        server.On<MemoryLobbyUpdateLobbyModeRequest, MemoryLobbyUpdateLobbyModeResponse>(static (call, request) =>
        {
            call.Change(Books.Account).LobbyMode = request.IsMemoryLobbyMode ? 1 : 0;
            return new();
        });
        server.On<MemoryLobbyInteractRequest, MemoryLobbyInteractResponse>(static (call, _) =>
        {
            // The touch itself is stored nowhere here; it is only reported to the missions.
            call.Did(MissionCompleteConditionType.Reset_LobbyInteraction);
            return new();
        });
        // A map's heals lie beside them, and are told as the day's counts.
        server.On<ResetableContentGetRequest, ResetableContentGetResponse>(static (call, _) => new()
        {
            ResetableContentValueDBs = [.. call.Read(Books.Counters)
                .Where(static counter => counter.ResetableContentId.Type != ResetContentType.StarategyMapHeal)
                .Select(counter => Now(counter, call.Now))],
        });
        server.On<UseCouponRequest, UseCouponResponse>(UseCoupon);
    }

    /// <summary>
    /// Works on a clone, because ResetValue changes the object it is called on, and a mere question
    /// must not alter the book.
    /// </summary>
    private static ResetableContentValueDB Now(ResetableContentValueDB counter, DateTime now)
    {
        var shown = counter.Clone();
        shown.ResetValue(now);
        return shown;
    }

    /// <summary>What a coupon brings lies in a mail, once an account.</summary>
    private static UseCouponResponse UseCoupon(ServerCall call, UseCouponRequest request)
    {
        // The comparison below is exact, so " ab12 " must become "AB12" first. A missing serial
        // ends up as empty and gets the same refusal.
        var serial = request.CouponSerial?.Trim().ToUpperInvariant() ?? "";
        if (serial.Length == 0)
            throw new GameError(WebAPIErrorCode.CouponIsEmpty, "A coupon has letters.");
        // Rows are searched by the code that Codes.Of makes from their id, one after the other.
        // Without a match the result is null, which fails the type pattern and leads to the
        // refusal.
        if (DataManager.Need<CouponStuffData>().Dictionary.Values.FirstOrDefault(row => row is CouponStuffExcel stuff
            && Codes.Of(stuff.StuffId) == serial) is not CouponStuffExcel coupon)
            throw new GameError(WebAPIErrorCode.UseCouponNotFoundSerials, "No coupon has that code.");
        var used = call.Change(Books.Coupons);
        if (used.Contains(coupon.StuffId))
            throw new GameError(WebAPIErrorCode.UseCouponUsedCoupon, "The coupon was used.");
        // Use is noted by the row's StuffId, not by the text that was typed.
        used.Add(coupon.StuffId);
        return new()
        {
            MailDB = call.Send(MailType.CouponUsageReward,
            [new ParcelInfo(coupon.ParcelType, coupon.ParcelId, Math.Max(1, coupon.LimitAmount))])
        };
    }
}
