/*
 * Claims the reward for clearing a chapter at a given difficulty, books and shows the parcels, and
 * stores the claim in the campaign's history.
 */
namespace Zorv.Network;

public sealed class CampaignChapterClearRewardResponseMessage(ParcelResultDB? parcelDB) : NetworkResponseMessage
{
    public ParcelResultDB? ParcelDB { get; } = parcelDB;
}

public sealed class CampaignChapterClearRewardNetworkTask
    : SessionTask<CampaignChapterClearRewardRequest, CampaignChapterClearRewardResponse>
{
    /// <summary>
    /// Together with Difficulty this names the reward, so both are set before the call is sent.
    /// </summary>
    public long ChapterUniqueId { get; set; }

    public StageDifficulty Difficulty { get; set; }

    protected override CampaignChapterClearRewardRequest BuildRequest() =>
        new() { CampaignChapterUniqueId = ChapterUniqueId, StageDifficulty = Difficulty };

    protected override void Apply(CampaignChapterClearRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.CampaignInfo.SyncChapterClearRewardHistory(answer.CampaignChapterClearRewardHistoryDB);
    }

    /// <summary>
    /// Runs after Apply, so the parcels it passes on are already booked.
    /// </summary>
    protected override BaseMessage Done(CampaignChapterClearRewardResponse answer) =>
        new CampaignChapterClearRewardResponseMessage(answer.ParcelResultDB);
}
