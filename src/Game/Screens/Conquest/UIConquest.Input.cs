using System.Numerics;

namespace Zorv.Screens;

// What the player points at.
public sealed partial class UIConquest
{
    /// <summary>The ray through a pixel meets the map's plane on a tile.</summary>
    private ConquestTileVisual? TileAt(Vector2 pixel)
    {
        if (Map == null)
            return null;
        var ray = stage.Camera.ScreenRay(pixel);
        var from = Map.Transform.ToLocal(ray.Origin);
        var way = Map.Transform.ToLocal(ray.Origin + ray.Direction) - from;
        return way.Y >= -1e-4f ? null : Map.FindTile(HexLocation.VectorToLocation(from - way * ((from.Y - HexaTileMap.Up) / way.Y)));
    }

    private void Tap(Vector2 pixel)
    {
        if (isRefreshing)
            return;
        var tile = TileAt(pixel);
        if (tile == null || tile.IsFog || !tile.Data.ConquestTileExcel.Playable || tile == selectedTileVisual)
            UnselectTileVisual();
        else if (CanCollect && tile.Data.IsPlayerTerritory())
            Collect();
        else
            Select(tile);
    }

    public void Select(ConquestTileVisual tile)
    {
        UnselectTileVisual();
        selectedTileVisual = tile;
        tile.Select(true);
        Conquest.CurrentTileExcelCache = tile.Data.ConquestTileExcel;
        HexaUIPopup.Open(tile, stage.Camera);
    }

    public void UnselectTileVisual()
    {
        if (selectedTileVisual != null)
            selectedTileVisual.Select(false);
        selectedTileVisual = null;
        HexaUIPopup.CloseSelectUI(false);
    }

    private void Collect()
    {
        UnselectTileVisual();
        if (Conquest.ConquestObjectDBs?.Exists(static thing => thing is ConquestErosionDB { IsAlive: true }) == true)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("UI_CONQUESTCALCULATE_EROSIONPENALTY_INFO_TEXT", Ask, null));
        else
            Ask();

        void Ask()
        {
            SoundManager.Instance.PlayUISound("CONQUEST_COLLECTED");
            NetworkTaskManager.Send(new ConquestReceiveRewardsNetworkTask
            {
                EventContentId = seasonInfo.EventContentId,
                Difficulty = CurrentStageDifficulty
            });
        }
    }
}
