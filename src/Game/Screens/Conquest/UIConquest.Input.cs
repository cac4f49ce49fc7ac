/*
 * Turns a tap on the map into an action on one tile. Tap finds the tile through TileAt and then
 * collects, selects or closes the menu. Select and UnselectTileVisual keep four things in step:
 * selectedTileVisual, the tile's mark, its menu and the gauges.
 */
using System.Numerics;

namespace Zorv.Screens;

// What the player points at.
public sealed partial class UIConquest
{
    private ConquestTileVisual? TileAt(Vector2 pixel) => Map != null && stage.CellAt(pixel, Map.ConquestTileVisualList
        .Where(static tile => tile.UnitVisual != null && tile.UnitVisual.SceneObject.ActiveInHierarchy)
        .Select(static tile => (tile.Data.Location, tile.UnitVisual!.Transform))) is HexLocation cell ? Map.FindTile(cell) : null;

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
        if (news.IsTelling)
            return;
        var tile = TileAt(pixel);
        // A second tap on the selected tile closes its menu, as does one on fog, on another step's
        // land or beside the map.
        if (tile == null || tile.IsFog || tile.Data.Step != CurrentViewingStep || !tile.Data.ConquestTileExcel.Playable || tile == selectedTileVisual)
            UnselectTileVisual();
        else if (CanCollect && tile.Data.IsPlayerTerritory())
            Collect();
        else
            Select(tile);
    }

    public void Select(ConquestTileVisual tile)
    {
        // This takes the mark off the former tile, but it also brings the gauges back, so they are
        // hidden only at the end.
        UnselectTileVisual();
        selectedTileVisual = tile;
        tile.Select(true);
        Conquest.CurrentTileExcelCache = tile.Data.ConquestTileExcel;
        HexaUIPopup.Open(tile, stage.Camera);
        // The gauges would lie under the menu of a near tile.
        gauges.SetActive(false);
    }

    /// <summary>
    /// Works with nothing selected too, so callers need not check first.
    /// </summary>
    public void UnselectTileVisual()
    {
        if (selectedTileVisual != null)
            selectedTileVisual.Select(false);
        selectedTileVisual = null;
        HexaUIPopup.CloseSelectUI(false);
        gauges.SetActive(true);
    }
}
