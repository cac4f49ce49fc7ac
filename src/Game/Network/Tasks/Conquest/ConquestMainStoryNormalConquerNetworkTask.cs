/*
 * Takes a main story tile without a battle, updates the map and books the rewards. The closing
 * message tells whether the account level changed on the way.
 */
namespace Zorv.Network;

/// <summary>Takes a tile without a holder.</summary>
public sealed class ConquestMainStoryNormalConquerNetworkTask
    : ConquestTileTask<ConquestMainStoryConquerRequest, ConquestMainStoryConquerResponse>
{
    private int level;

    public StageDifficulty StageDifficulty { get => Difficulty; set => Difficulty = value; }

    protected override ConquestMainStoryConquerRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId };

    protected override void Apply(ConquestMainStoryConquerResponse answer)
    {
        // Read before SyncParcels, which may raise the level. Going from 14 to 15 makes Done
        // report true; staying at 14 reports false.
        level = Account.AccountInfo.Level;
        Conquest.SyncConquestDB(answer.ConquestInfoDB, answer.ConquestTileDB, null, null, answer.DisplayInfos);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Done(ConquestMainStoryConquerResponse answer) =>
        new ConquestNormalConquerNetworkMessage(Account.AccountInfo.Level != level);
}
