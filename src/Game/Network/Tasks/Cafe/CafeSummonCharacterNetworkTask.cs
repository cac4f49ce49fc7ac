/*
 * Invites the student with TargetServerId and takes over the cafe record from the answer; no
 * message of its own is sent.
 */
namespace Zorv.Network;

/// <summary>Invites a student.</summary>
public sealed class CafeSummonCharacterNetworkTask : CafeTask<CafeSummonCharacterRequest, CafeSummonCharacterResponse>
{
    public long TargetServerId { get; set; }

    protected override CafeSummonCharacterRequest BuildRequest() => new() { CharacterServerId = TargetServerId };

    protected override void Apply(CafeSummonCharacterResponse answer) => Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);
}
