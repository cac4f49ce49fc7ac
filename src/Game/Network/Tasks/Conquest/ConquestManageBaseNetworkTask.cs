/*
 * Works a base ManageCount times in one request, books the yield, updates the map and redraws it
 * if its screen is open. The progress screen is told of the success in Apply and closed in
 * Release.
 */
namespace Zorv.Network;

public sealed class ConquestManageBaseResponseMessage(ConquestManageBaseResponse response, int oldLevel, long oldExp)
    : AnswerMessage<ConquestManageBaseResponse>(WebAPIErrorCode.None, response)
{
    public int oldLevel { get; } = oldLevel;

    public long oldExp { get; } = oldExp;
}

/// <summary>Lets the team on a tile work for the base.</summary>
public sealed class ConquestManageBaseNetworkTask : ConquestTileTask<ConquestManageBaseRequest, ConquestManageBaseResponse>
{
    /// <summary>
    /// The level and experience from before the rewards, so that the receiver can show the gain.
    /// </summary>
    private (int Level, long Exp) before;

    /// <summary>How often in one go.</summary>
    public int ManageCount { get; set; }

    protected override ConquestManageBaseRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId, ManageCount = ManageCount };

    protected override void Apply(ConquestManageBaseResponse answer)
    {
        // This has to precede SyncParcels, or the old values would equal the new ones.
        before = (Account.AccountInfo.Level, Account.AccountInfo.Exp);
        SyncParcels(answer, answer.ParcelResultDB);
        Conquest.SyncConquestDB(answer.ConquestInfoDB, null, answer.ConquestEventObjectDBWrapper?.Instance, null, answer.DisplayInfos);
        UIManager.Instance.GetOpened<UIConquest>()?.RefreshConquestUI();
        EndProgress();
    }

    protected override void Release() => CloseProgress();

    protected override BaseMessage? Ended(WebAPIErrorCode error, ConquestManageBaseResponse? answer)
    {
        if (answer != null)
            return new ConquestManageBaseResponseMessage(answer, before.Level, before.Exp);
        // The borrowed student in the team is no longer the same. A second task has the server put
        // the team right; the work itself is not sent again.
        if (error == WebAPIErrorCode.ClanAssistCharacterChanged)
        {
            NetworkTaskManager.Send(new ConquestNormalizeEchelonNetworkTask
            {
                EventContentId = EventContentId,
                Difficulty = Difficulty,
                TileUniqueId = TileUniqueId,
            });
        }
        // A failed call yields no message of its own.
        return null;
    }
}
