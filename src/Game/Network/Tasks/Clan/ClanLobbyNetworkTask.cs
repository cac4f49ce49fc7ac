/*
 * Fetches the club lobby with a request that carries no parameters. One answer renews the player's
 * club and membership, the member list, the exposed clubs and the IRC settings.
 */
namespace Zorv.Network;

public sealed class ClanLobbyNetworkTask : ClanVisitTask<ClanLobbyRequest, ClanLobbyResponse>
{
    protected override ClanLobbyRequest BuildRequest() => new();

    protected override void Apply(ClanLobbyResponse answer)
    {
        NoteReward(answer);
        Account.ClanInfoObject.ClanLobbySync(answer.AccountClanDB, answer.AccountClanMemberDB, answer.ClanMemberDBs,
            answer.DefaultExposedClanDBs, answer.IrcConfig);
    }
}
