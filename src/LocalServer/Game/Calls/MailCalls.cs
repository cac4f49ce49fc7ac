namespace Zorv.LocalServer;

/// <summary>Letters wait until they are received or too old, and stay on for a while to be read again.</summary>
internal static class MailCalls
{
    private const int LogDays = 30;

    public static void Register(GameServer server)
    {
        server.On<MailCheckRequest, MailCheckResponse>(Check);
        server.On<MailListRequest, MailListResponse>(List);
        server.On<MailReceiveRequest, MailReceiveResponse>(Receive);
    }

    /// <summary>The lobby asks each time that it opens, and marks the way to the mailbox.</summary>
    private static MailCheckResponse Check(ServerCall call, MailCheckRequest request)
    {
        var count = Waiting(call).Count();
        if (count > 0)
            call.News |= ServerNotificationFlag.HasUnreadMail;
        return new() { Count = count };
    }

    private static IEnumerable<MailDB> Waiting(ServerCall call) => call.Read(Books.Mails).Where(mail => MailService.Valid(mail, call.Now));

    /// <summary>
    /// The page behind the last mail that the client holds. The number is that of all mails that wait, whichever box is shown.
    /// </summary>
    private static MailListResponse List(ServerCall call, MailListRequest request)
    {
        var (isDown, last) = (request.IsDescending, request.PivotIndex);
        IEnumerable<MailDB> page;
        if (request.IsReadMail)
        {
            var log = call.Read(Books.Mails).Where(static mail => mail.ReceiptDate != null).OrderBy(static mail => mail.ReceiptDate)
                .ThenBy(static mail => mail.ServerId).ToList();
            if (isDown)
                log.Reverse();
            page = log.Skip(log.FindIndex(mail => mail.ServerId == last) + 1);
        }
        else
        {
            // The last mail may have been received meanwhile, but numbers rise with time. The first page names none.
            page = Waiting(call).Where(mail => last <= 0 || (isDown ? mail.ServerId < last : mail.ServerId > last))
                .OrderBy(mail => isDown ? -mail.ServerId : mail.ServerId);
        }
        return new() { MailDBs = [.. page.Take(MailService.AmountPerPage)], Count = Waiting(call).Count() };
    }

    /// <summary>
    /// Each is received whole or waits on: some fit one by one and not together. When none fits, the refusal names what is too much.
    /// </summary>
    private static MailReceiveResponse Receive(ServerCall call, MailReceiveRequest request)
    {
        var mails = call.Change(Books.Mails);
        // One that has run out while the list stood open takes nothing from the others.
        var chosen = (request.MailServerIds ?? []).Distinct().Select(id => Waiting(call).FirstOrDefault(mail => mail.ServerId == id))
            .OfType<MailDB>().ToList();
        if (chosen.Count == 0)
            throw new GameError(WebAPIErrorCode.MailReceiveRequestInvalid, "None of these mails waits.");
        var tooMuch = new List<ParcelInfo>();
        foreach (var mail in chosen)
        {
            var parcels = call.Ledger.Draw(mail.ParcelInfos, 1);
            var withoutRoom = call.Ledger.WithoutRoom(parcels);
            tooMuch.AddRange(withoutRoom);
            if (withoutRoom.Count > 0)
                continue;
            call.Ledger.Give(parcels);
            mail.ReceiptDate = call.Now;
        }
        var received = chosen.FindAll(static mail => mail.ReceiptDate != null);
        if (received.Count == 0 && tooMuch.Count > 0)
            throw new InventoryFullError(tooMuch);
        mails.RemoveAll(mail => mail.ReceiptDate < call.Now.AddDays(-LogDays) || mail is { ReceiptDate: null }
            && !MailService.Valid(mail, call.Now));
        return new() { MailServerIds = received.ConvertAll(static mail => mail.ServerId) };
    }
}
