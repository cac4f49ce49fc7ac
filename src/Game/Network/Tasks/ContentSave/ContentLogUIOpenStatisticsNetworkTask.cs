/*
 * Sends how often each screen was opened, counted by prefab name, and returns the answer in a
 * message. The caller fills the counts before sending; they start out empty, not null, and are not
 * cleared here afterwards.
 */
namespace Zorv.Network;

public sealed class ContentLogUIOpenStatisticsResponseMessage(WebAPIErrorCode error, ContentLogUIOpenStatisticsResponse? response)
    : AnswerMessage<ContentLogUIOpenStatisticsResponse>(error, response);

/// <summary>Tells the server which screens players open.</summary>
public sealed class ContentLogUIOpenStatisticsNetworkTask
    : SessionTask<ContentLogUIOpenStatisticsRequest, ContentLogUIOpenStatisticsResponse>
{
    public Dictionary<string, int> OpenCountPerPrefab { get; set; } = [];

    protected override ContentLogUIOpenStatisticsRequest BuildRequest() => new() { OpenCountPerPrefab = OpenCountPerPrefab };

    protected override BaseMessage Done(ContentLogUIOpenStatisticsResponse answer) =>
        new ContentLogUIOpenStatisticsResponseMessage(WebAPIErrorCode.None, answer);
}
