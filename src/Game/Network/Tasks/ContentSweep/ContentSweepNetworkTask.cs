/*
 * Sweeps a stage Count times and brings the stage history and the gained parcels into the account.
 * Mission toasts are held from the start of the session until Release or BeforeEnd lets them go.
 * The level and experience are noted before the answer is handled, so that the final message can
 * show old against new.
 */
using System.Collections;

namespace Zorv.Network;

/// <summary>With the level from before, for the display of what was gained.</summary>
public sealed class ContentSweepResponseMessage(WebAPIErrorCode error, ContentSweepResponse? response, int oldLevel, long oldExp)
    : AnswerMessage<ContentSweepResponse>(error, response)
{
    public int oldLevel { get; } = oldLevel;

    public long oldExp { get; } = oldExp;
}

/// <summary>Settles a stage several times without playing it. Missions that it completes are told when it is over.</summary>
public sealed class ContentSweepNetworkTask : SessionTask<ContentSweepRequest, ContentSweepResponse>
{
    /// <summary>
    /// Both are filled by HandleMessage and stay 0 if no answer reaches it, so a message built
    /// after such a failure carries 0 and 0.
    /// </summary>
    private int oldLevel;
    private long oldExp;

    public ContentType Content { get; set; }

    public long StageId { get; set; }

    /// <summary>0 outside events.</summary>
    public long EventContentId { get; set; }

    public long Count { get; set; }

    protected override ContentSweepRequest BuildRequest() => new()
    {
        Content = Content,
        StageId = StageId,
        EventContentId = EventContentId,
        Count = Count,
    };

    protected override IEnumerator ProcessSession()
    {
        // This method is no iterator, so the hold takes effect as soon as it is called, not at the
        // first step of the returned enumerator.
        HoldMissionToasts(true);
        return base.ProcessSession();
    }

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        // Must be read before the base handles the answer, as syncing parcels may raise the level.
        // At level 10 before and 11 after, the message has to say 10.
        oldLevel = Account.AccountInfo.Level;
        oldExp = Account.AccountInfo.Exp;
        return base.HandleMessage(protocol, strMessage, bytes);
    }

    protected override void Apply(ContentSweepResponse answer)
    {
        // Without a history in the answer only the parcels are synced. Content types outside both
        // cases fall through the switch, and their history is not stored.
        if (answer.CampaignStageHistoryDB is CampaignStageHistoryDB history)
            switch (Content)
            {
                case ContentType.CampaignMainStage or ContentType.CampaignExtraStage:
                    Account.CampaignInfo.SyncHistory(history, true);
                    break;
                case ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage:
                    Account.EventContentInfo.SyncHistory(EventContentId, history, true);
                    break;
            }
        SyncParcels(answer, answer.ParcelResult);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, ContentSweepResponse? answer) =>
        new ContentSweepResponseMessage(error, answer, oldLevel, oldExp);

    protected override void Release() => HoldMissionToasts(false);

    /// <summary>
    /// The hold is lifted here as well as in Release, so HoldMissionToasts(false) must bear being
    /// called twice.
    /// </summary>
    protected override void BeforeEnd()
    {
        base.BeforeEnd();
        HoldMissionToasts(false);
    }
}
