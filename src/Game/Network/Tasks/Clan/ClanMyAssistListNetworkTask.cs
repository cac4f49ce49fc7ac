/*
 * Loads the player's own lent students, keeps them in the account's club state and also passes
 * them on in a message.
 */
namespace Zorv.Network;

public sealed class ClanMyAssistListResponseMessage(List<ClanAssistSlotDB>? slots) : NetworkResponseMessage
{
    public List<ClanAssistSlotDB>? ClanMyAssistSlotDBs { get; } = slots;
}

/// <summary>Students that the player lends.</summary>
public sealed class ClanMyAssistListNetworkTask : SessionTask<ClanMyAssistListRequest, ClanMyAssistListResponse>
{
    protected override ClanMyAssistListRequest BuildRequest() => new();

    /// <summary>
    /// A missing list is stored as an empty one, while the message from Done still passes the null
    /// on.
    /// </summary>
    protected override void Apply(ClanMyAssistListResponse answer) =>
        Account.ClanInfoObject.MyClanAssistSlotDBs = answer.ClanAssistSlotDBs ?? [];

    protected override BaseMessage Done(ClanMyAssistListResponse answer) => new ClanMyAssistListResponseMessage(answer.ClanAssistSlotDBs);
}
