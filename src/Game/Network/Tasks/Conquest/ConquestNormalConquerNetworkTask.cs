/*
 * Takes an event tile without a battle, syncs the tile and any map object that came with it, and
 * books the rewards. The message, which the main story variant uses too, tells whether the account
 * level changed.
 */
namespace Zorv.Network;

public sealed class ConquestNormalConquerNetworkMessage(bool isLevelUp) : NetworkResponseMessage
{
    public bool IsLevelUp { get; } = isLevelUp;
}

/// <summary>Takes a tile without a holder.</summary>
public sealed class ConquestNormalConquerNetworkTask : ConquestTileTask<ConquestConquerRequest, ConquestConquerResponse>
{
    private int level;

    public StageDifficulty StageDifficulty { get => Difficulty; set => Difficulty = value; }

    protected override ConquestConquerRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId };

    protected override void Apply(ConquestConquerResponse answer)
    {
        // Has to be read before SyncParcels, which may raise the level. With 20 before and 21
        // after, Done reports a level-up.
        level = Account.AccountInfo.Level;
        Conquest.SyncConquestDB(answer.ConquestInfoDB, answer.ConquestTileDB, answer.ConquestEventObjectDBWrapper?.Instance, null,
            answer.DisplayInfos);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Done(ConquestConquerResponse answer) =>
        new ConquestNormalConquerNetworkMessage(Account.AccountInfo.Level != level);
}
