/*
 * Syncs the time for setting up the team into the arena record and passes the answer to listeners.
 * A refusal because the time is over closes the entry popup.
 */
namespace Zorv.Network;

public sealed class ArenaSyncEchelonSettingTimeResponseMessage(ArenaSyncEchelonSettingTimeResponse response)
    : AnswerMessage<ArenaSyncEchelonSettingTimeResponse>(WebAPIErrorCode.None, response);

/// <summary>The opponent is reserved while the player sets up the team.</summary>
public sealed class ArenaSyncEchelonSettingTimeNetworkTask
    : SessionTask<ArenaSyncEchelonSettingTimeRequest, ArenaSyncEchelonSettingTimeResponse>
{
    protected override ArenaSyncEchelonSettingTimeRequest BuildRequest() => new();

    protected override void Apply(ArenaSyncEchelonSettingTimeResponse answer) => Account.ArenaObject.Sync(answer);

    /// <summary>
    /// Being set, this replaces the other claims to a refusal. It claims ArenaRefreshTimeOver only
    /// while the popup is open; the same error with the popup closed returns false, as other errors
    /// do.
    /// </summary>
    protected override Func<ErrorPacket, bool> OnlyClaim => static error =>
    {
        if (error.ErrorCode != WebAPIErrorCode.ArenaRefreshTimeOver || !UIManager.Instance.IsOpened<UIPopup_ArenaEntry>())
            return false;
        UIManager.Instance.Close<UIPopup_ArenaEntry>();
        return true;
    };

    protected override BaseMessage Done(ArenaSyncEchelonSettingTimeResponse answer) =>
        new ArenaSyncEchelonSettingTimeResponseMessage(answer);
}
