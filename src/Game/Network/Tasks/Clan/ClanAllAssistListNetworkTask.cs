/*
 * Fetches the students lent by club members for one echelon type. The list and the rent history go
 * into ClanAssistInventory and also into the message.
 */
namespace Zorv.Network;

public sealed class ClanAllAssistListResponseMessage(ClanAllAssistListResponse response) : NetworkResponseMessage
{
    /// <summary>
    /// Refers to the same list object as the answer, so changing it here changes the answer's list
    /// too. It can be null.
    /// </summary>
    public List<AssistCharacterDB>? AssistCharacterDBs { get; } = response.AssistCharacterDBs;

    public List<ClanAssistRentHistoryDB>? AssistCharacterRentHistoryDBs { get; } = response.AssistCharacterRentHistoryDBs;

    public long ClanDBId { get; } = response.ClanDBId;
}

/// <summary>The students that the others lend.</summary>
public sealed class ClanAllAssistListNetworkTask : SessionTask<ClanAllAssistListRequest, ClanAllAssistListResponse>
{
    public EchelonType EchelonType { get; set; }

    protected override ClanAllAssistListRequest BuildRequest() => new() { EchelonType = EchelonType };

    protected override void Apply(ClanAllAssistListResponse answer) =>
        Account.ClanAssistInventory.Sync(answer.AssistCharacterDBs, answer.AssistCharacterRentHistoryDBs);

    protected override BaseMessage Done(ClanAllAssistListResponse answer) => new ClanAllAssistListResponseMessage(answer);
}
