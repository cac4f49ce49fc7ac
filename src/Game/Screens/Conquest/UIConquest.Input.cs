using System.Numerics;

namespace Zorv.Screens;

// What the player points at.
public sealed partial class UIConquest
{
    /// <summary>A figure without its hat, and half its width as a share of that.</summary>
    private const float FigureHeight = 1.1f, FigureWidth = 0.25f;

    /// <summary>A figure counts for the tile on which it stands. Elsewhere the ray through the pixel meets the map's plane on a tile.</summary>
    private ConquestTileVisual? TileAt(Vector2 pixel)
    {
        if (Map == null)
            return null;
        if (Map.ConquestTileVisualList.Where(tile => IsOnFigure(tile, pixel)).MinBy(tile => stage.Camera.WorldToScreen(tile.Transform.Position).Z)
            is ConquestTileVisual touched)
            return touched;
        var ray = stage.Camera.ScreenRay(pixel);
        var from = Map.Transform.ToLocal(ray.Origin);
        var way = Map.Transform.ToLocal(ray.Origin + ray.Direction) - from;
        return way.Y >= -1e-4f ? null : Map.FindTile(HexLocation.VectorToLocation(from - way * ((from.Y - HexaTileMap.Up) / way.Y)));
    }

    private bool IsOnFigure(ConquestTileVisual tile, Vector2 pixel)
    {
        if (tile.UnitVisual == null || !tile.UnitVisual.SceneObject.ActiveInHierarchy)
            return false;
        var feet = stage.PixelOf(tile.UnitVisual.Transform.Position);
        var body = stage.PixelOf(tile.UnitVisual.Transform.ToWorld(new Vector3(0, FigureHeight, 0))) - feet;
        var nearest = feet + body * Math.Clamp(Vector2.Dot(pixel - feet, body) / body.LengthSquared(), 0, 1);
        return Vector2.Distance(pixel, nearest) < body.Length() * FigureWidth;
    }

    /// <summary>A field's menu is closed first.</summary>
    public override void OnAndroidBackButton()
    {
        if (selectedTileVisual != null)
            UnselectTileVisual();
        else
            base.OnAndroidBackButton();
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
        // The gauges would lie under the menu of a near tile.
        gauges.SetActive(false);
    }

    public void UnselectTileVisual()
    {
        if (selectedTileVisual != null)
            selectedTileVisual.Select(false);
        selectedTileVisual = null;
        HexaUIPopup.CloseSelectUI(false);
        gauges.SetActive(true);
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
