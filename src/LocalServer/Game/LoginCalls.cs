/*
 * Takes a client from its first contact to a session, and answers the small calls around that. A
 * publisher account goes through GetTicket, which checks its token and keeps a ticket, and then
 * CheckTicket, which spends the ticket and enters a session; CheckDevice gets there in one step
 * from a device id. With a session, Ask must come before Prove, and Sync gathers the answers of
 * other handlers into one. Register makes the single instance whose two dictionaries all these
 * calls share; they live in memory only, so a restart forgets open tickets and questions.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Security.Cryptography;

namespace Zorv.LocalServer;

/// <summary>From the queue to a named account whose client knows what it has.</summary>
internal sealed class LoginCalls
{
    private const int ProofBits = 12;

    /// <summary>Tickets open one login each, soon.</summary>
    private static readonly TimeSpan TicketTime = TimeSpan.FromMinutes(5);

    /// <summary>
    /// Keyed by the ticket's text. Owner and secret are kept so that CheckTicket can ask the store
    /// about them again.
    /// </summary>
    private readonly ConcurrentDictionary<string, (string Owner, string Secret, DateTime Until)> tickets = [];
    /// <summary>
    /// The number to be found, by session token, so a session has one open question at most.
    /// </summary>
    private readonly ConcurrentDictionary<string, long> proofs = [];

    public static void Register(GameServer server)
    {
        var calls = new LoginCalls();
        // The calls that lead to a session can't ask for one, hence CallerNeeds.Nothing.
        server.On<QueuingGetTicketRequest, QueuingGetTicketResponse>(calls.GetTicket, CallerNeeds.Nothing);
        server.On<AccountCheckPellamRequest, AccountCheckPellamResponse>(calls.CheckTicket, CallerNeeds.Nothing);
        server.On<AccountPassCheckRequest, AccountPassCheckResponse>(CheckDevice, CallerNeeds.Nothing);
        server.On<AccountInvalidateTokenRequest, AccountInvalidateTokenResponse>(static (call, _) =>
        {
            call.Store.EndSession(call.Session!);
            return new();
        }, CallerNeeds.Session);
        server.On<AccountLoginSyncRequest, AccountLoginSyncResponse>(Sync);
        server.On<ProofTokenRequestQuestionRequest, ProofTokenRequestQuestionResponse>(calls.Ask, CallerNeeds.Session);
        server.On<ProofTokenSubmitRequest, ProofTokenSubmitResponse>(calls.Prove, CallerNeeds.Session);
        server.On<ToastListRequest, ToastListResponse>(static (call, _) => new() { ToastDBs = call.Server.NoticesAt(call.Now) },
            CallerNeeds.Session);
        // ReceiveTick is the time fixed for this call, while EchoSendTick asks the clock again as
        // the answer is built, so the two differ by the time spent between.
        server.On<NetworkTimeSyncRequest, NetworkTimeSyncResponse>(static (call, _) =>
            new() { ReceiveTick = call.Now.Ticks, EchoSendTick = call.Server.Clock().Ticks }, CallerNeeds.Nothing);
        server.On<SessionInfoRequest, SessionInfoResponse>(static (call, _) =>
            new()
            {
                SessionDB = new SessionDB
                {
                    SessionKey = call.Key,
                    LastConnect = call.Now,
                    ConnectionTime = call.Server.PlayTime.Seconds(call),
                },
            }, CallerNeeds.Session);
        server.On<SystemVersionRequest, SystemVersionResponse>(static (_, _) => new() { CurrentVersion = 1, MinimumVersion = 1 },
            CallerNeeds.Nothing);
    }

    private QueuingGetTicketResponse GetTicket(ServerCall call, QueuingGetTicketRequest request)
    {
        // There is no queue here, so the place in it is from another run.
        if (request is { PellamUID: 0, WaitingTicket.Length: > 0 })
            throw new GameError(WebAPIErrorCode.GatewayWaitingTicketTimeOut, "The place in the queue is gone.");
        var owner = "publisher " + request.PellamUID.ToString(CultureInfo.InvariantCulture);
        // The cheap checks come first, so the store is asked only about a positive id with a
        // token.
        if (request.PellamUID <= 0 || string.IsNullOrEmpty(request.PellamToken) || !call.Store.IsOwner(owner, request.PellamToken))
            throw new GameError(WebAPIErrorCode.InvalidToken, "The publisher account's token is wrong.");
        // Tickets that nobody redeems are swept out here, whenever a new one is asked for. A
        // ConcurrentDictionary allows removal while it is being walked. The comparison is strict,
        // as in CheckTicket: a ticket from 12:00:00 still counts at 12:05:00 exactly.
        foreach (var (old, (_, _, until)) in tickets)
            if (until < call.Now)
                tickets.TryRemove(old, out _);
        var ticket = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        tickets[ticket] = (owner, request.PellamToken, call.Now + TicketTime);
        // An owner whose account has no stored page yet gets the default date, which goes out as
        // an empty text; 3 February 2001 would go out as 20010203.
        var birth = call.Store.Read<AccountDB>(call.Store.FindAccount(owner), Books.Account.Name)?.BirthDay ?? default;
        return new()
        {
            EnterTicket = ticket,
            TicketSequence = 1,
            AllowedSequence = 1,
            Birth = birth == default ? "" : birth.ToString("yyyyMMdd", CultureInfo.InvariantCulture)
        };
    }

    private AccountCheckPellamResponse CheckTicket(ServerCall call, AccountCheckPellamRequest request)
    {
        // Removing and finding are one step, so of two calls with the same ticket only one gets
        // in. It comes before the check of age, so a late ticket is spent as well.
        if (!tickets.TryRemove(request.EnterTicket ?? "", out var ticket))
            throw new GameError(WebAPIErrorCode.EnterTicketInvalid, "There is no such ticket.");
        if (ticket.Until < call.Now)
            throw new GameError(WebAPIErrorCode.EnterTicketTimeOut, "The ticket is too old.");
        // Owners without an account are forgotten, and this one may have been.
        if (!call.Store.IsOwner(ticket.Owner, ticket.Secret))
            throw new GameError(WebAPIErrorCode.InvalidToken, "The publisher account's token is wrong.");
        // Enter also drops the pages opened so far, so whatever is read after it belongs to the
        // account of the new session.
        call.Enter(call.Store.StartSession(ticket.Owner));
        return new() { ResultState = 1, UseEncryptPacket = call.Server.UseEncryptPacket };
    }

    /// <summary>The device's id is its secret too.</summary>
    private static AccountPassCheckResponse CheckDevice(ServerCall call, AccountPassCheckRequest request)
    {
        if (string.IsNullOrEmpty(request.DevId))
            throw new GameError(WebAPIErrorCode.AccountAuthEmptyDevId, "The device has no id.");
        // The same id gives the same owner each time, so a device comes back to its account, and
        // the owner's name holds only the hash of the id.
        var owner = "device " + Convert.ToHexString(SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(request.DevId)));
        call.Store.IsOwner(owner, request.DevId);
        call.Enter(call.Store.StartSession(owner));
        return new() { UseEncryptPacket = call.Server.UseEncryptPacket };
    }

    /// <summary>The answers of all calls that were asked for and are known, in one.</summary>
    private static AccountLoginSyncResponse Sync(ServerCall call, AccountLoginSyncRequest request)
    {
        var answer = new AccountLoginSyncResponse();
        // Sync leaves itself out, as it would otherwise call itself without end. The place for an
        // answer is found by type: the first property of AccountLoginSyncResponse with the
        // handler's response type. Protocols without a handler or a place are passed over
        // silently. Each handler gets a fresh request with default values and runs on this same
        // call, so it sees what earlier ones changed, and an error in one ends the whole sync.
        foreach (var protocol in (request.SyncProtocols ?? []).Distinct().Where(static protocol => protocol != Protocol.Account_LoginSync))
            if (call.Server.Find(protocol) is GameServer.CallHandler handler
                && typeof(AccountLoginSyncResponse).GetProperties()
                .FirstOrDefault(field => field.PropertyType == handler.Response) is System.Reflection.PropertyInfo place)
                place.SetValue(answer, handler.Run(call, (RequestPacket)Activator.CreateInstance(handler.Request)!));
        return answer;
    }

    private ProofTokenRequestQuestionResponse Ask(ServerCall call, ProofTokenRequestQuestionRequest request)
    {
        // The lowest bit of the hint tells how many bits below it are to be found.
        var hint = (long)RandomNumberGenerator.GetInt32(1, int.MaxValue) << (ProofBits + 1) | 1L << ProofBits;
        // Only the low 12 bits are secret, so the client has 4096 numbers to try against the hash.
        // If the random part is 5, the hint is 5 * 8192 + 4096 = 45056, and the number lies
        // between 45056 and 49151.
        var number = hint | (long)RandomNumberGenerator.GetInt32(1 << ProofBits);
        // Asking again replaces the earlier question, whose answer then no longer counts.
        proofs[call.Session!.Token] = number;
        return new() { Hint = hint, Question = ProofTokenHelper.GetHash(number) };
    }

    /// <summary>
    /// The number is removed before it is compared, so a wrong answer uses up the question too, and
    /// the client has to ask for a new one.
    /// </summary>
    private ProofTokenSubmitResponse Prove(ServerCall call, ProofTokenSubmitRequest request) =>
        proofs.TryRemove(call.Session!.Token, out var number) && number == request.Answer ? new()
            : throw new GameError(WebAPIErrorCode.ProofTokenNotSubmitted, "The answer is wrong.");
}
