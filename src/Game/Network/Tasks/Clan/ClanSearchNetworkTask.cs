/*
 * Searches for clubs. The name, the code and the join option go out together in one request,
 * whichever of them the caller has set. The hits are not stored in the account: the message, whose
 * list may be null, is their sole way out.
 */
namespace Zorv.Network;

public sealed class ClanSearchListResponseMessage(List<ClanDB>? clanDBs) : NetworkResponseMessage
{
    public List<ClanDB>? ClanDBs { get; } = clanDBs;
}

/// <summary>By name, or by code.</summary>
public sealed class ClanSearchNetworkTask : SessionTask<ClanSearchRequest, ClanSearchResponse>
{
    public string? ClanSearchName { get; set; }

    public string? ClanSearchUniqueCode { get; set; }

    public ClanJoinOption ClanSearchJoinOption { get; set; }

    protected override ClanSearchRequest BuildRequest() =>
        new() { SearchString = ClanSearchName, ClanUniqueCode = ClanSearchUniqueCode, ClanJoinOption = ClanSearchJoinOption };

    protected override BaseMessage Done(ClanSearchResponse answer) => new ClanSearchListResponseMessage(answer.ClanDBs);
}
