/*
 * Fetches the chat with one student and hands its outline and choices to ChirrupInfo, filed under
 * the ServerId that was asked for.
 */
namespace Zorv.Network;

/// <summary>What was said with one student.</summary>
public sealed class ChirrupMessageListNetworkTask : SessionTask<ChirrupMessageListRequest, ChirrupMessageListResponse>
{
    /// <summary>The student.</summary>
    public long ServerId { get; set; }

    protected override ChirrupMessageListRequest BuildRequest() => new() { CharacterDBId = ServerId };

    protected override void Apply(ChirrupMessageListResponse answer) =>
        Account.ChirrupInfo.SyncChirrupChoices(ServerId, answer.ChirrupOutLineDB, answer.ChirrupChoiceDBs, false);
}
