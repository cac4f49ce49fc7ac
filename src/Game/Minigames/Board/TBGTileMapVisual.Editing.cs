namespace Zorv.Minigames;

// What a tool that draws boards needs: tiles and marks are put down and taken away, in the picture and in the map's data.
public sealed partial class TBGTileMapVisual
{
    /// <summary>Each tile that was made, in the file's order.</summary>
    public List<TBGTileVisual> TileVisualList { get; } = [];

    /// <summary>Marks of what is put down when a board is laid out. A game has none.</summary>
    public List<TBGSpawnDataVisual> SpawnDataVisualList { get; } = [];

    public Dictionary<HexLocation, TBGSpawnDataVisual> TBGSpawnDataVisualMap { get; } = [];

    private void MakeSpawnData(TBGHexaSpawnData data, Template? look)
    {
        if (look?.Create(HexaTileRoot.Transform).GetComponent<TBGSpawnDataVisual>() is not TBGSpawnDataVisual mark)
            return;
        mark.Data = data;
        mark.SetHexaTilePosition();
        mark.SetText();
        // One cell has one mark.
        if (TBGSpawnDataVisualMap.TryAdd(data.Location, mark))
            SpawnDataVisualList.Add(mark);
    }

    /// <summary>False where a tile lies already.</summary>
    public bool AddHexaTile(TBGTileVisual tile)
    {
        if (!Data.AddHexaTile(tile.Data))
            return false;
        TBGTileVisualMap[tile.Data.Location] = tile;
        if (!TileVisualList.Contains(tile))
            TileVisualList.Add(tile);
        return true;
    }

    /// <summary>Takes the place of what lies there.</summary>
    public void AddHexaTileForce(TBGTileVisual tile)
    {
        if (TBGTileVisualMap.TryGetValue(tile.Data.Location, out var old))
            DeleteHexaTile(old);
        AddHexaTile(tile);
    }

    /// <summary>A mark on it is no longer listed, but its entry stays in the map's data.</summary>
    public void DeleteHexaTile(TBGTileVisual tile)
    {
        Data.DeleteTile(tile.Data);
        TileVisualList.Remove(tile);
        TBGTileVisualMap.Remove(tile.Data.Location);
        if (TBGSpawnDataVisualMap.Remove(tile.Data.Location, out var mark))
            SpawnDataVisualList.Remove(mark);
        Destroy(tile.SceneObject);
    }

    public bool AddSpawnData(TBGSpawnDataVisual mark)
    {
        Data.AddSpawnData(mark.Data);
        TBGSpawnDataVisualMap[mark.Data.Location] = mark;
        if (!SpawnDataVisualList.Contains(mark))
            SpawnDataVisualList.Add(mark);
        return true;
    }

    public void AddSpawnDataForce(TBGSpawnDataVisual mark)
    {
        if (TBGSpawnDataVisualMap.TryGetValue(mark.Data.Location, out var old))
            DeleteSpawnData(old);
        AddSpawnData(mark);
    }

    public void DeleteSpawnData(TBGSpawnDataVisual mark)
    {
        Data.DeleteSpawnData(mark.Data);
        SpawnDataVisualList.Remove(mark);
        TBGSpawnDataVisualMap.Remove(mark.Data.Location);
        Destroy(mark.SceneObject);
    }
}
