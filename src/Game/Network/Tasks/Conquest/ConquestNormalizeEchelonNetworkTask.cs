namespace Zorv.Network;

/// <summary>A team on a tile has lost the student that it had borrowed.</summary>
public sealed class ConquestNormalizeEchelonNetworkTask
    : ConquestTileTask<ConquestNormalizeEchelonRequest, ConquestNormalizeEchelonResponse>
{
    protected override ConquestNormalizeEchelonRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Difficulty = Difficulty, TileUniqueId = TileUniqueId };

    protected override void Apply(ConquestNormalizeEchelonResponse answer)
    {
        Conquest.SyncConquestEchelonDB(answer.ConquestEchelonDB);
        UIManager.Instance.GetOpened<UIPopup_Conquest_Operation>()?.SetEchelonData();
    }
}
