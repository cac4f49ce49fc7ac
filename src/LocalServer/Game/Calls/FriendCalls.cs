/*
 * Answers the friend requests of a single player whose counterparts are the entries of Neighbour.
 * Books.Friends holds the state: friends, sent requests with their times, received requests and
 * the card. Time passes only when a call looks: Current first turns sent requests that have waited
 * long enough into friendships, and the handlers for lists, requests and search go through it
 * before they judge anything. Those that change the lists then answer through Fill, which shows
 * all three anew. The card is read and written apart from that.
 */
namespace Zorv.LocalServer;

/// <summary>Friends, neighbours that want to become one, and the player's own card.</summary>
internal static class FriendCalls
{
    public static void Register(GameServer server)
    {
        server.On<FriendListRequest, FriendListResponse>(static (call, _) => Fill(call, new FriendListResponse
        {
            FriendIdCardDB = Card(call),
            IdCardBackgroundDBs = [.. call.Read(Books.CardBackgrounds)],
        }));
        server.On<FriendCheckRequest, FriendCheckResponse>(static (call, _) =>
        {
            // Current also brings in the first requests, so this check can raise the flag before
            // the friend list was ever opened. The flag is added to whatever News holds already.
            if (Current(call).Received.Count > 0)
                call.News |= ServerNotificationFlag.HasFriendRequest;
            return new();
        });
        server.On<FriendSearchRequest, FriendSearchResponse>(Search);
        server.On<FriendSendFriendRequestRequest, FriendSendFriendRequestResponse>(static (call, request) =>
        {
            Ask(call, request.TargetAccountId);
            return Fill(call, new FriendSendFriendRequestResponse());
        });
        server.On<FriendAcceptFriendRequestRequest, FriendAcceptFriendRequestResponse>(static (call, request) =>
        {
            // TakeRequest goes first because it proves that this account has asked; without it,
            // any number could be made a friend here.
            TakeRequest(call, request.TargetAccountId);
            Befriend(call, request.TargetAccountId, WebAPIErrorCode.FriendCannotAcceptMaxFriendCountReached);
            return Fill(call, new FriendAcceptFriendRequestResponse());
        });
        server.On<FriendDeclineFriendRequestRequest, FriendDeclineFriendRequestResponse>(static (call, request) =>
        {
            TakeRequest(call, request.TargetAccountId);
            return Fill(call, new FriendDeclineFriendRequestResponse());
        });
        server.On<FriendCancelFriendRequestRequest, FriendCancelFriendRequestResponse>(static (call, request) =>
        {
            // Current runs before the removal, so a request whose waiting time is over has become
            // a friendship and can't be cancelled any more.
            if (!Current(call, isToChange: true).Sent.Remove(request.TargetAccountId))
                throw new GameError(WebAPIErrorCode.FriendRequestNotFound, "The request was answered, or never sent.");
            return Fill(call, new FriendCancelFriendRequestResponse());
        });
        server.On<FriendRemoveRequest, FriendRemoveResponse>(static (call, request) =>
        {
            // A neighbour whose acceptance falls due in this very call counts as a friend already
            // and can be removed.
            if (!Current(call, isToChange: true).Friends.Remove(request.TargetAccountId))
                throw new GameError(WebAPIErrorCode.FriendUserIsNotFriend, "They are no friends.");
            return Fill(call, new FriendRemoveResponse());
        });
        server.On<FriendGetFriendDetailedInfoRequest, FriendGetFriendDetailedInfoResponse>(static (call, request) =>
        {
            var details = Neighbour.Find(request.FriendAccountId)?.ToDetails(call.Now)
                ?? throw new GameError(WebAPIErrorCode.FriendRequestNotFound, "There is nobody of that number.");
            // Being found in a club isn't enough: the name is filled in only if the club's record
            // of this account passes IsMember.
            if (new ClubHouse(call).Of(request.FriendAccountId) is Club club && Club.IsMember(club.Find(request.FriendAccountId)!))
                details.ClanName = club.Record.ClanName;
            details.ArenaRanking = ArenaDesk.PlaceOf(call, request.FriendAccountId);
            (details.RaidRanking, details.RaidTier) = RaidRanking.PlaceOf(call, request.FriendAccountId);
            return details;
        });
        server.On<FriendGetIdCardRequest, FriendGetIdCardResponse>(static (call, _) => new() { FriendIdCardDB = Card(call) });
        server.On<FriendSetIdCardRequest, FriendSetIdCardResponse>(SetCard);
    }

    /// <summary>A neighbour that thought about a request long enough has accepted it by now, or does when there is room.</summary>
    private static FriendBook Current(ServerCall call, bool isToChange = false)
    {
        // The edits below go through this reference, also after Change was called, so they count
        // on Read and Change giving the same book.
        var book = call.Read(Books.Friends);
        // Only as many are accepted as there is room for: with 2 places left and 3 answered
        // requests, one stays in Sent and is tried again at the next call. The list is built in
        // full here, so the loop below may remove from Sent.
        long[] accepted = [.. book.Sent.Where(IsAnswered).Select(static request => request.Key)
            .Take(ConstData.CommonData.MaxFriendsCount - book.Friends.Count)];
        // Change is called only when something will be altered, by the caller or here; a plain
        // look at the lists leaves it out.
        if (isToChange || !book.WasMet || accepted.Length > 0)
            call.Change(Books.Friends);
        // The neighbours that ask by themselves are entered once. WasMet keeps those that were
        // declined or accepted from coming back at the next call.
        if (!book.WasMet)
        {
            book.WasMet = true;
            book.Received.AddRange(Neighbour.All.Where(static who => who.Asks).Select(static who => who.Account));
        }
        foreach (var account in accepted)
        {
            book.Sent.Remove(account);
            book.Friends.Add(account);
        }
        return book;

        // A request sent at 10:00 to a neighbour with two hours of patience is answered by the
        // first call from 12:00 on. An account without a Neighbour never answers.
        bool IsAnswered(KeyValuePair<long, DateTime> request) =>
            Neighbour.Find(request.Key) is Neighbour who && request.Value + who.Patience <= call.Now;
    }

    /// <summary>
    /// The three lists belong to the base class FriendListsResponse, so one method serves every
    /// answer that carries them. It must run after the handler's change, or the client would see
    /// the old lists.
    /// </summary>
    private static T Fill<T>(ServerCall call, T answer) where T : FriendListsResponse
    {
        var book = Current(call);
        answer.FriendDBs = Show(book.Friends);
        answer.SentRequestFriendDBs = Show(book.Sent.Keys);
        answer.ReceivedRequestFriendDBs = Show(book.Received);
        return answer;

        // Find may give null for an account; OfType drops it, so such an entry stays in the book
        // but isn't shown.
        FriendDB[] Show(IEnumerable<long> accounts) =>
            [.. accounts.Select(Neighbour.Find).OfType<Neighbour>().Select(who => who.ToFriend(call.Now))];
    }

    /// <summary>
    /// Sends a request, or makes a friendship at once if the other has asked already. Asking twice
    /// is harmless to the first request: TryAdd keeps its time, so the waiting doesn't start again.
    /// </summary>
    private static void Ask(ServerCall call, long account)
    {
        var book = Current(call, isToChange: true);
        if (account == call.Account)
            throw new GameError(WebAPIErrorCode.FriendRequestTargetIsYourself, "That is the player.");
        if (Neighbour.Find(account) is null)
            throw new GameError(WebAPIErrorCode.FriendRequestNotFound, "There is nobody of that number.");
        // This also meets a player who repeats a request that Current has just seen accepted.
        if (book.Friends.Contains(account))
            throw new GameError(WebAPIErrorCode.FriendAlreadyFriend, "They are friends already.");
        if (book.Sent.Count >= ConstData.CommonData.MaxFriendsRequest)
            throw new GameError(WebAPIErrorCode.FriendMaxSentRequestReached, "Too many requests wait.");
        // Two players that ask each other agree.
        if (book.Received.Remove(account))
            Befriend(call, account, WebAPIErrorCode.FriendCannotRequestMaxFriendCountReached);
        else
            book.Sent.TryAdd(account, call.Now);
    }

    /// <summary>
    /// The caller passes the error for a full list, since the client is told different things when
    /// accepting and when asking. The limit is tested before the duplicate, so a full list throws
    /// even for an account that is in it.
    /// </summary>
    private static void Befriend(ServerCall call, long account, WebAPIErrorCode full)
    {
        var friends = Current(call, isToChange: true).Friends;
        if (friends.Count >= ConstData.CommonData.MaxFriendsCount)
            throw new GameError(full, "There are friends enough.");
        if (!friends.Contains(account))
            friends.Add(account);
    }

    /// <summary>
    /// Shared by accepting and declining: the removal itself is the test, so a second answer to the
    /// same request finds nothing and throws.
    /// </summary>
    private static void TakeRequest(ServerCall call, long account)
    {
        if (!Current(call, isToChange: true).Received.Remove(account))
            throw new GameError(WebAPIErrorCode.FriendRequestNotFound, "Nobody of that number has asked.");
    }

    /// <summary>
    /// A code, if given, decides alone and the level option is ignored. A search by code can also
    /// find a friend; the search by level leaves out friends and those already asked, but not those
    /// that have asked the player.
    /// </summary>
    private static FriendSearchResponse Search(ServerCall call, FriendSearchRequest request)
    {
        var book = Current(call);
        if (!string.IsNullOrWhiteSpace(request.FriendCode))
        {
            // Codes are compared in upper case without outer blanks, so " ab12 " looks for AB12.
            var code = request.FriendCode.Trim().ToUpperInvariant();
            if (code == Codes.Of(call.Account))
                throw new GameError(WebAPIErrorCode.FriendSearchTargetIsYourself, "That is the player's own code.");
            return Neighbour.All.FirstOrDefault(who => Codes.Of(who.Account) == code) is Neighbour found
                ? new() { SearchResult = [found.ToFriend(call.Now)] }
                : throw new GameError(WebAPIErrorCode.FriendInvalidFriendCode, "Nobody has that code.");
        }
        // Both bounds count: from 10 to 20 includes levels 10 and 20. The results keep the order
        // of Neighbour.All and are cut off at the configured count.
        FriendSearchService.ConvertSearchLevelOption(request.LevelOption, call.Ledger.Account.Level, out var from, out var to);
        return new()
        {
            SearchResult = [.. Neighbour.All.Where(who => who.LevelAt(call.Now) >= from && who.LevelAt(call.Now) <= to
                && !book.Friends.Contains(who.Account) && !book.Sent.ContainsKey(who.Account))
                .Take(ConstData.CommonData.FriendsSearchRequestCount).Select(who => who.ToFriend(call.Now))],
        };
    }

    // The player's own card.

    private static FriendIdCardDB Card(ServerCall call)
    {
        // The values below are set on a new card, not on the stored one. A default shown here is
        // therefore not saved as a choice and can change with what the player owns.
        var (account, card) = (call.Ledger.Account, new FriendIdCardDB(call.Read(Books.Friends).Card));
        if (card.RepresentCharacterUniqueId == 0)
            card.RepresentCharacterUniqueId = call.Ledger.Representative;
        // 0 stands for no choice: the first owned background is shown, or 0 again if there is
        // none.
        if (card.CardBackgroundId == 0)
            card.CardBackgroundId = call.Read(Books.CardBackgrounds).FirstOrDefault()?.UniqueId ?? 0;
        // Level, code, last connection and raid place are taken afresh for each answer; SetCard
        // doesn't store them.
        card.Level = account.Level;
        card.FriendCode = Codes.Of(call.Account);
        card.LastConnectTime = account.LastConnectTime;
        (card.RaidRanking, card.RaidTier) = RaidRanking.PlaceOf(call);
        return card;
    }

    private static FriendSetIdCardResponse SetCard(ServerCall call, FriendSetIdCardRequest request)
    {
        // Background 0 is let through without being owned, and Card then picks one.
        if (request.BackgroundId != 0
            && !call.Read(Books.CardBackgrounds).Exists(background => background.UniqueId == request.BackgroundId))
            throw new GameError(WebAPIErrorCode.FriendBackgroundNotOwned, "The card's background isn't the player's.");
        if (!call.Read(Books.Characters).Exists(student => student.UniqueId == request.RepresentCharacterUniqueId))
            throw new GameError(WebAPIErrorCode.CharacterNotFound, "She isn't here.");
        // The whole card is replaced, so whatever isn't copied from the request falls back to its
        // default.
        call.Change(Books.Friends).Card = new()
        {
            Comment = Texts.Checked(request.Comment, ConstData.CommonData.FriendIdCardCommentMaxLength,
                WebAPIErrorCode.FriendIdCardCommentLengthOverLimit),
            RepresentCharacterUniqueId = request.RepresentCharacterUniqueId,
            SearchPermission = request.SearchPermission,
            AutoAcceptFriendRequest = request.AutoAcceptFriendRequest,
            ShowAccountLevel = request.ShowAccountLevel,
            ShowFriendCode = request.ShowFriendCode,
            ShowRaidRanking = request.ShowRaidRanking,
            ShowArenaRanking = request.ShowArenaRanking,
            CardBackgroundId = request.BackgroundId,
        };
        return new();
    }
}
