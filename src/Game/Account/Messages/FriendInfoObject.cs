/*
 * Keeps the friend lists, the player's own card and its backgrounds as the server last sent them.
 * SyncList replaces all of it, SyncDBs only the three lists of friends and requests, and search
 * results come and go by themselves. The NeedToSync properties tell when to ask again, and until
 * an answer comes the questions give 0, false or empty text.
 */
namespace Zorv.Accounts;

/// <summary>The lists of the friend screen.</summary>
public enum FriendTab
{
    MyFriend = 0,
    RequestSent = 1,
    RequestReceived = 2,
    Search = 3,
}

/// <summary>Friends, requests between players, and the player's own card.</summary>
public sealed class FriendInfoObject : IAccountPart
{
    /// <summary>
    /// A missing tab and a null list read the same through GetFriendDBs: there is nothing to show.
    /// </summary>
    private readonly Dictionary<FriendTab, FriendDB[]?> friendDBs = [];
    private FriendIdCardDB? myIdCard;

    public List<IdCardBackgroundDB> IdCardBackgroundDBs { get; } = [];

    /// <summary>The server spoke of a request that the lists don't show yet.</summary>
    public bool ReceivedFriendRequest { get; set; }

    public void Initialize()
    {
        friendDBs.Clear();
        IdCardBackgroundDBs.Clear();
        myIdCard = null;
        ReceivedFriendRequest = false;
    }

    public void Forget() => Initialize();

    // Lists.

    public bool NeedToSyncList => friendDBs.Count == 0 || ReceivedFriendRequest;

    public void SyncList(FriendListResponse response)
    {
        // Drops the search results as well, which SyncDBs alone would leave.
        friendDBs.Clear();
        SyncDBs(response);
        SyncIdCards(response.IdCardBackgroundDBs, true);
        SyncMyCard(response.FriendIdCardDB);
    }

    public void SyncDBs(FriendListsResponse response)
    {
        friendDBs[FriendTab.MyFriend] = response.FriendDBs;
        friendDBs[FriendTab.RequestSent] = response.SentRequestFriendDBs;
        friendDBs[FriendTab.RequestReceived] = response.ReceivedRequestFriendDBs;
        // The lists now include the request that the flag spoke of, so NeedToSyncList can rest.
        ReceivedFriendRequest = false;
    }

    public void SyncSearchList(FriendDB[]? result) => friendDBs[FriendTab.Search] = result;

    public void ClearSearchList() => friendDBs[FriendTab.Search] = null;

    /// <summary>The answer doesn't say whose details it brings.</summary>
    public void SyncUserInfo(long accountId, FriendGetFriendDetailedInfoResponse response)
    {
        // The same account can stand in several lists, such as friends and search results, so each
        // match is updated in place. Null lists are passed over.
        foreach (var friend in friendDBs.Values.SelectMany(static list => list ?? []).Where(friend => friend.AccountId == accountId))
        {
            friend.Level = (int)response.Level;
            friend.Nickname = response.Nickname;
            friend.RepresentCharacterUniqueId = response.RepresentCharacterUniqueId;
            friend.FriendCount = response.FriendCount;
        }
    }

    public FriendDB[]? GetFriendDBs(FriendTab tab) => friendDBs.GetValueOrDefault(tab);

    public int GetFriendCount(FriendTab tab) => GetFriendDBs(tab)?.Length ?? 0;

    public bool IsUserInTab(FriendTab tab, long accountId) => GetFriendDBs(tab)?.Any(friend => friend.AccountId == accountId) == true;

    /// <summary>
    /// The flag covers the time between the server's notice and the next list.
    /// </summary>
    public bool AnyFriendReqReceived() => ReceivedFriendRequest || GetFriendCount(FriendTab.RequestReceived) > 0;

    /// <summary>
    /// At the limit itself the answer is no: if 30 were allowed, 29 friends pass and 30 don't.
    /// </summary>
    public bool IsMyFriendCountUnderMax() => GetFriendCount(FriendTab.MyFriend) < ConstData.CommonData.MaxFriendsCount;

    public bool IsMyFriendRequestUnderMax() => GetFriendCount(FriendTab.RequestSent) < ConstData.CommonData.MaxFriendsRequest;

    // The player's own card.

    public bool NeedToSyncMyCard => myIdCard == null;

    /// <summary>To be edited freely.</summary>
    public FriendIdCardDB MyIdCardClone => myIdCard == null ? new() : new(myIdCard);

    /// <summary>
    /// False while the card isn't known, as with the search permission below.
    /// </summary>
    public bool IsAutoAcceptOn => myIdCard?.AutoAcceptFriendRequest == true;

    public bool IsSearchAllowed => myIdCard?.SearchPermission == true;

    public string MyCode => myIdCard?.FriendCode ?? "";

    public string MyIdCardComment => myIdCard?.Comment ?? "";

    public long MyBgId => myIdCard?.CardBackgroundId ?? 0;

    /// <summary>
    /// Null makes the card unknown again, so NeedToSyncMyCard turns true.
    /// </summary>
    public void SyncMyCard(FriendIdCardDB? cardDB) => myIdCard = cardDB;

    /// <summary>
    /// Without clear the backgrounds are added to those known, with no check for duplicates. Null
    /// adds nothing, but clear still empties the list.
    /// </summary>
    public void SyncIdCards(IEnumerable<IdCardBackgroundDB>? dbs, bool clear)
    {
        if (clear)
            IdCardBackgroundDBs.Clear();
        IdCardBackgroundDBs.AddRange(dbs ?? []);
    }

    public bool AnyIdCard(long uniqueId) => IdCardBackgroundDBs.Exists(background => background.UniqueId == uniqueId);

    /// <summary>Switches that are sent at once don't count.</summary>
    public bool IsIdCardChanged(FriendIdCardDB other) => myIdCard is not FriendIdCardDB mine || Shown(mine) != Shown(other);

    /// <summary>
    /// Tuples compare value by value, so cards are equal when these seven fields match.
    /// AutoAcceptFriendRequest and SearchPermission are left out; a new field counts as a change
    /// only once it is added here.
    /// </summary>
    private static (string?, long, long, bool, bool, bool, bool) Shown(FriendIdCardDB card) =>
        (card.Comment, card.RepresentCharacterUniqueId, card.CardBackgroundId, card.ShowAccountLevel, card.ShowArenaRanking,
            card.ShowFriendCode, card.ShowRaidRanking);
}
