namespace Zorv.Network;

public sealed class TSSTranscendenceResponseMessage(WebAPIErrorCode error, CharacterTranscendenceResponse? response)
    : AnswerMessage<CharacterTranscendenceResponse>(error, response);

public sealed class TSSTranscendenceNetworkTask : SessionTask<CharacterTranscendenceRequest, CharacterTranscendenceResponse>
{
    public long TargetCharacterId { get; set; }

    protected override CharacterTranscendenceRequest BuildRequest() => new() { TargetCharacterServerId = TargetCharacterId };

    protected override void Apply(CharacterTranscendenceResponse answer)
    {
        Account.TSSInventory.Sync(answer.CharacterDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, CharacterTranscendenceResponse? answer) =>
        new TSSTranscendenceResponseMessage(error, answer);
}
