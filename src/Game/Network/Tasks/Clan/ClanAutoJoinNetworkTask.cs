/*
 * Joins a club without naming one, notes the reward, and stores the chat settings, club and
 * membership from the answer.
 */
namespace Zorv.Network;

/// <summary>Into any club that takes everybody.</summary>
public sealed class ClanAutoJoinNetworkTask : ClanVisitTask<ClanAutoJoinRequest, ClanAutoJoinResponse>
{
    protected override ClanAutoJoinRequest BuildRequest() => new();

    protected override void Apply(ClanAutoJoinResponse answer)
    {
        NoteReward(answer);
        Account.ClanInfoObject.ClanAutoJoinSync(answer.IrcConfig, answer.ClanDB, answer.ClanMemberDB);
    }
}
