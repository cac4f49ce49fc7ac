/*
 * Sends a whole team to be stationed on a tile, along with the details of a borrowed student if
 * there is one. The closing message is an empty signal, so receivers read the new state from the
 * account.
 */
namespace Zorv.Network;

public sealed class ConquestDeployEchelonNetworkMessage : NetworkResponseMessage;

/// <summary>Leaves a team on a tile.</summary>
public sealed class ConquestDeployEchelonNetworkTask
    : ConquestTileTask<ConquestConquerDeployEchelonRequest, ConquestConquerDeployEchelonResponse>
{
    public EchelonDB? EchelonDB { get; set; }

    public ClanAssistUseInfo? ClanAssistUseInfo { get; set; }

    protected override ConquestConquerDeployEchelonRequest BuildRequest() =>
        new()
        {
            EventContentId = EventContentId,
            Difficulty = Difficulty,
            TileUniqueId = TileUniqueId,
            EchelonDB = EchelonDB,
            ClanAssistUseInfo = ClanAssistUseInfo
        };

    /// <summary>
    /// The answer brings the map info and the stationed teams; the nulls stand for the tile, the
    /// map object and the display infos.
    /// </summary>
    protected override void Apply(ConquestConquerDeployEchelonResponse answer) =>
        Conquest.SyncConquestDB(answer.ConquestInfoDB, null, null, answer.ConquestEchelonDBs, null);

    protected override BaseMessage Done(ConquestConquerDeployEchelonResponse answer) => new ConquestDeployEchelonNetworkMessage();
}
