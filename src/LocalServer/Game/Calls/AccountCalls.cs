/*
 * Creates accounts, changes what players may set about themselves, and answers the login. Create
 * needs only a session, because there is no account yet; it enters the new one into the call
 * before writing its record. Both login requests share Authenticate, which settles overdue matters
 * first and then fills the answer. Small changes to the account go through Change, which takes the
 * record from the ledger, applies one edit and returns the given answer.
 */
using System.Globalization;

namespace Zorv.LocalServer;

/// <summary>A new account, its name and face, and what it learns about itself at each login.</summary>
internal static class AccountCalls
{
    public static void Register(GameServer server)
    {
        // This is the one call here that states its needs, as it has to work for a caller without
        // an account.
        server.On<AccountCreateRequest, AccountCreateResponse>(Create, CallerNeeds.Session);
        server.On<AccountAuthRequest, AccountAuthResponse>(static (call, _) => Authenticate(call, new AccountAuthResponse()));
        server.On<AccountAuth2Request, AccountAuth2Response>(static (call, _) => Authenticate(call, new AccountAuth2Response()));
        server.On<AccountNicknameRequest, AccountNicknameResponse>(static (call, request) =>
            Change(call, new AccountNicknameResponse(), account => account.Nickname = Name(request.Nickname)));
        // Name throws on a bad name before either field is set, so the time of the update moves
        // only with a name that was accepted.
        server.On<AccountCallNameRequest, AccountCallNameResponse>(static (call, request) =>
            Change(call, new AccountCallNameResponse(), account =>
        {
            account.CallName = Name(request.CallName);
            account.CallNameUpdateTime = call.Now;
        }));
        server.On<AccountBirthDayRequest, AccountBirthDayResponse>(static (call, request) =>
            Change(call, new AccountBirthDayResponse(), account => account.BirthDay = request.BirthDay));
        // Only the first call sets the date; a repeated one keeps it and gets the same empty
        // answer.
        server.On<AccountLinkRewardRequest, AccountLinkRewardResponse>(static (call, _) =>
            Change(call, new AccountLinkRewardResponse(), account => account.LinkRewardDate ??= call.Now));
        server.On<AccountSetRepresentCharacterAndCommentRequest, AccountSetRepresentCharacterAndCommentResponse>(SetFace);
        server.On<AccountGetTutorialRequest, AccountGetTutorialResponse>(static (call, _) =>
            new() { TutorialIds = call.Read(Books.Tutorials) });
        server.On<AccountSetTutorialRequest, AccountSetTutorialResponse>(static (call, request) =>
        {
            // The client's list replaces the stored one as a whole, so ids that it leaves out are
            // gone; null stores an empty list.
            call.Write(Books.Tutorials, request.TutorialIds ?? []);
            return new();
        });
        server.On<AccountCurrencySyncRequest, AccountCurrencySyncResponse>(static (call, _) =>
            new() { AccountCurrencyDB = call.Read(Books.Purse) });
        server.On<AccountDismissRepurchasablePopupRequest, AccountDismissRepurchasablePopupResponse>(static (_, _) => new());
    }

    private static AccountCreateResponse Create(ServerCall call, AccountCreateRequest request)
    {
        if (call.Account != 0)
            throw new GameError(WebAPIErrorCode.AccountCreateAlreadyPublisherAccoundId, "There is an account already.");
        // Enter has to come first: the record below takes its ServerId from call.Account, which is
        // 0 until then, and Fill works on the entered account.
        call.Enter(call.Store.CreateAccount(call.Session!));
        call.Write(Books.Account,
            new AccountDB
            {
                ServerId = call.Account,
                State = AccountState.Normal,
                Level = 1,
                CreateDate = call.Now,
                LastConnectTime = call.Now
            });
        NewAccount.Fill(call);
        return new();
    }

    /// <summary>
    /// Generic so that both login versions get their own response type with the same contents.
    /// </summary>
    private static T Authenticate<T>(ServerCall call, T answer) where T : AccountAuthResponse
    {
        var account = call.Change(Books.Account);
        // Create stores the account's number here, so 0 means that no record was ever written.
        if (account.ServerId == 0)
            throw new GameError(WebAPIErrorCode.AccountNotFound, "There is no such account.");
        // These three steps run while LastConnectTime still holds the previous login; the line
        // after them overwrites it.
        ClockSetBack.Settle(call);
        Visits.Count(call);
        StageBattles.GiveUpLate(call);
        account.LastConnectTime = call.Now;
        answer.AccountDB = account;
        answer.TTSCdnUri = call.Server.CallNames;
        answer.CurrentVersion = 1;
        answer.MinimumVersion = 1;
        // The number is padded with zeros to eight digits, so account 42 becomes 00000042; longer
        // numbers stay whole.
        answer.EncryptedUID = call.Account.ToString("D8", CultureInfo.InvariantCulture);
        var attended = call.Read(Books.Attendance);
        answer.AttendanceBookRewards = [.. AttendanceService.OpenAndAvailable(call.Now, account, attended)];
        // Histories are made for just the books chosen above, so the two lists in the answer
        // belong together.
        answer.AttendanceHistoryDBs = AttendanceService.HistoriesFor(answer.AttendanceBookRewards, attended, call.Account);
        return answer;
    }

    /// <summary>
    /// The edit runs on the ledger's record, and an exception thrown in it reaches the caller in
    /// place of the answer.
    /// </summary>
    private static T Change<T>(ServerCall call, T answer, Action<AccountDB> change)
    {
        change(call.Ledger.Change(call.Ledger.Account));
        return answer;
    }

    /// <summary>
    /// Returns the trimmed name or throws. Null and blanks count as empty, and the length is
    /// measured after trimming, so two spaces before a name of the greatest length do no harm. A
    /// tab at the end is trimmed away, while one in the middle is refused as a control character.
    /// </summary>
    private static string Name(string? name)
    {
        var text = name?.Trim() ?? "";
        if (text.Length == 0)
            throw new GameError(WebAPIErrorCode.AccountNicknameEmptyString, "A name needs letters.");
        if (text.Length > ConstData.CommonData.NicknameLength)
            throw new GameError(WebAPIErrorCode.AccountNicknameWithInvalidLength,
                $"A name has {ConstData.CommonData.NicknameLength} letters at most.");
        return text.Any(char.IsControl)
            ? throw new GameError(WebAPIErrorCode.AccountNicknameWithInvalidString, "A name has no control characters.") : text;
    }

    private static AccountSetRepresentCharacterAndCommentResponse SetFace(ServerCall call,
        AccountSetRepresentCharacterAndCommentRequest request)
    {
        var account = call.Ledger.Change(call.Ledger.Account);
        // The id comes from the record that the ledger found, not straight from the request.
        account.RepresentCharacterServerId = (int)call.Ledger.Character(request.RepresentCharacterServerId).ServerId;
        account.Comment = Texts.Checked(request.Comment, ConstData.CommonData.AccountCommentMaxLength,
            WebAPIErrorCode.AccountCommentLengthOverLimit);
        return new() { RepresentCharacterDB = call.Ledger.Character(account.RepresentCharacterServerId) };
    }
}
