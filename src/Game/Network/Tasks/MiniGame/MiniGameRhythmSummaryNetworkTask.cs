/*
 * Reports the outcome of a rhythm stage to the server. The summary is sent as it stands, null
 * included, and nothing from the answer is applied here.
 */
namespace Zorv.Network;

public sealed class MiniGameRhythmSummaryNetworkTask : SessionTask<MiniGameResultRequest, MiniGameResultResponse>
{
    public long EventContentId { get; set; }

    /// <summary>The stage.</summary>
    public long UniqueId { get; set; }

    public MinigameRhythmSummary? rhythmSummary { get; set; }

    protected override MiniGameResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, UniqueId = UniqueId, Summary = rhythmSummary };
}
