namespace Zorv.Network;

/// <summary>Invites a student.</summary>
public sealed class CafeSummonCharacterNetworkTask : CafeTask<CafeSummonCharacterRequest, CafeSummonCharacterResponse>
{
    public long TargetServerId { get; set; }

    protected override CafeSummonCharacterRequest BuildRequest() => new() { CharacterServerId = TargetServerId };

    protected override void Apply(CafeSummonCharacterResponse answer) => Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);

    /// <summary>The invitation waits for its answer. When visitors have changed meanwhile, the player is led away from it.</summary>
    protected override BaseMessage? Ended(WebAPIErrorCode error, CafeSummonCharacterResponse? answer)
    {
        if (error != WebAPIErrorCode.CafeCanRefreshVisitCharacter)
            UIManager.Instance.Get<UICafeStudentInvitePopup>()?.OnSummonResponse(error);
        return null;
    }
}
