/*
 * Sends the content type and unique id of one interrupted stage, hands whatever parcels come back
 * to SyncParcels, and ends with a message without data: listeners learn only that the stage was
 * given up.
 */
namespace Zorv.Network;

public sealed class ContentSaveDiscardResponseMessage : NetworkResponseMessage;

/// <summary>Gives up the stage that was broken off.</summary>
public sealed class ContentSaveDiscardNetworkTask : SessionTask<ContentSaveDiscardRequest, ContentSaveDiscardResponse>
{
    public ContentType ContentType { get; set; }

    public long StageUniqueId { get; set; }

    protected override ContentSaveDiscardRequest BuildRequest() => new() { ContentType = ContentType, StageUniqueId = StageUniqueId };

    protected override void Apply(ContentSaveDiscardResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(ContentSaveDiscardResponse answer) => new ContentSaveDiscardResponseMessage();
}
