/*
 * Searches for other players and stores the result in FriendInfoObject. The message carries only
 * the error, so listeners read the found players from there.
 */
namespace Zorv.Network;

public sealed class FriendSearchNetworkResponseMessage(WebAPIErrorCode error) : NetworkResponseMessage(error);

/// <summary>By friend code, or by level.</summary>
public sealed class FriendSearchNetworkTask : SessionTask<FriendSearchRequest, FriendSearchResponse>
{
    public string? TargetCode { get; set; }

    public FriendSearchLevelOption TargetOption { get; set; }

    /// <summary>
    /// Code and level option are both sent as set; no choice between them is made here.
    /// </summary>
    protected override FriendSearchRequest BuildRequest() => new() { FriendCode = TargetCode, LevelOption = TargetOption };

    protected override void Apply(FriendSearchResponse answer) => Account.FriendInfoObject.SyncSearchList(answer.SearchResult);

    protected override BaseMessage Ended(WebAPIErrorCode error, FriendSearchResponse? answer) =>
        new FriendSearchNetworkResponseMessage(error);
}
