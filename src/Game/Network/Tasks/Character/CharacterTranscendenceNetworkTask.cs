/*
 * Raises a student's star grade from her server id alone. The student and the parcels from the
 * answer are stored, and listeners get the error code with the answer.
 */
namespace Zorv.Network;

public sealed class CharacterTranscendenceResponseMessage(WebAPIErrorCode error, CharacterTranscendenceResponse? response)
    : AnswerMessage<CharacterTranscendenceResponse>(error, response);

/// <summary>Raises a student by a star.</summary>
public sealed class CharacterTranscendenceNetworkTask : SessionTask<CharacterTranscendenceRequest, CharacterTranscendenceResponse>
{
    public long TargetCharacterId { get; set; }

    protected override CharacterTranscendenceRequest BuildRequest() => new() { TargetCharacterServerId = TargetCharacterId };

    protected override void Apply(CharacterTranscendenceResponse answer)
    {
        Account.CharacterInventory.Sync(answer.CharacterDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    /// <summary>
    /// The answer is passed on as it is, null included, so listeners must look at the error first.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, CharacterTranscendenceResponse? answer) =>
        new CharacterTranscendenceResponseMessage(error, answer);
}
