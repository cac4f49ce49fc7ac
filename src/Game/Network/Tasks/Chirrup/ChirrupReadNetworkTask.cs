/*
 * Tells the server the last message group read in a student's chat, with the answer chosen, if
 * any. The returned outline and choices go into ChirrupInfo, and the message names the student
 * whose chat changed.
 */
namespace Zorv.Network;

public sealed class ChirrupReadSyncMessage(WebAPIErrorCode error, long serverId) : NetworkResponseMessage(error)
{
    public long ServerId { get; } = serverId;
}

/// <summary>How far the player has read, and what was answered.</summary>
public sealed class ChirrupReadNetworkTask : SessionTask<ChirrupReadRequest, ChirrupReadResponse>
{
    /// <summary>The student.</summary>
    public long ServerId { get; set; }

    public long MessageGroupId { get; set; }

    /// <summary>0 when there was nothing to choose.</summary>
    public long ChoiceMessageId { get; set; }

    /// <summary>
    /// A choice of 0 or less is sent as null, so 0 never goes out as a message id, while 57 is sent
    /// as 57.
    /// </summary>
    protected override ChirrupReadRequest BuildRequest() =>
        new()
        {
            CharacterDBId = ServerId,
            LastReadMessageGroupId = MessageGroupId,
            ChosenMessageId = ChoiceMessageId > 0 ? ChoiceMessageId : null
        };

    protected override void Apply(ChirrupReadResponse answer) =>
        Account.ChirrupInfo.SyncChirrupChoices(ServerId, answer.ChirrupOutLineDB, answer.ChirrupChoiceDBs, true);

    protected override BaseMessage Done(ChirrupReadResponse answer) => new ChirrupReadSyncMessage(WebAPIErrorCode.None, ServerId);
}
