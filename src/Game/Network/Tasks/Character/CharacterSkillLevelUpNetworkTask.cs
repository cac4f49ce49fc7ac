/*
 * Raises a skill of a student. The caller prepares the whole request, and Apply stores the student
 * and the parcels.
 */
namespace Zorv.Network;

public sealed class CharacterSkillLevelUpdateResponseMessage(WebAPIErrorCode error, CharacterSkillLevelUpdateResponse? response)
    : AnswerMessage<CharacterSkillLevelUpdateResponse>(error, response);

/// <summary>Raises one of a student's skills.</summary>
public sealed class CharacterSkillLevelUpNetworkTask : SessionTask<CharacterSkillLevelUpdateRequest, CharacterSkillLevelUpdateResponse>
{
    /// <summary>
    /// Starts as a blank request, so the caller has to fill it or replace it before the call.
    /// </summary>
    public CharacterSkillLevelUpdateRequest Req { get; set; } = new();

    protected override CharacterSkillLevelUpdateRequest BuildRequest() => Req;

    protected override void Apply(CharacterSkillLevelUpdateResponse answer)
    {
        Account.CharacterInventory.Sync(answer.CharacterDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    /// <summary>
    /// Passes the code None itself, since Done is given no error.
    /// </summary>
    protected override BaseMessage Done(CharacterSkillLevelUpdateResponse answer) =>
        new CharacterSkillLevelUpdateResponseMessage(WebAPIErrorCode.None, answer);
}
