using System.Numerics;

namespace Zorv.Screens;

// One piece is taken out, moved, turned, put down or put away.
public sealed partial class CafeFurnitureLoader
{
    /// <summary>
    /// Puts a piece of that kind into the middle of the room, to be tried there. `done` gets its number, or `FurnitureObject.InvalidId`
    /// when
    /// none lies in the bag or its model doesn't come.
    /// </summary>
    public void TakeOutFurnitureFromInventory(long furnitureId, Action<long> done)
    {
        if (Bag.FindFurniture(furnitureId, ignoreLocation: false) is not FurnitureObject stored || visualTable.ContainsKey(stored.ServerId))
        {
            done(FurnitureObject.InvalidId);
            return;
        }
        var piece = Copy(stored);
        if (piece.IsInterior)
        {
            piece.Location = piece.SubCategory switch
            {
                FurnitureSubCategory.Wallpaper => FurnitureLocation.WallRight,
                FurnitureSubCategory.Background => FurnitureLocation.WallLeft,
                _ => FurnitureLocation.Floor,
            };
            piece.Position = default;
        }
        else
        {
            piece.Location = piece.IsWallDecoration ? FurnitureLocation.WallRight : FurnitureLocation.Floor;
            var ground = terrain.GetTerrainMax(piece.Location);
            piece.MoveTo(new(Middle(ground.X, piece.Width), Middle(ground.Y, piece.Height)), ground);
        }
        var build = latestBuild;
        Create(piece, visual =>
        {
            if (build != latestBuild || visual == null || visualTable.ContainsKey(piece.ServerId))
            {
                if (visual != null)
                    Destroy(visual.SceneObject);
                done(FurnitureObject.InvalidId);
                return;
            }
            visual.IsTemporary = true;
            if (piece.IsInterior && StandingTheme(visual) is FurnitureVisual old)
                old.SceneObject.SetActive(false);
            visualTable[piece.ServerId] = visual;
            EditStart(piece.ServerId);
            done(piece.ServerId);
        });

        static float Middle(float cells, float size) => cells / 2 + (cells % 2 == 0 ? 0 : 0.5f) + (size == 1 || size % 2 == 0 ? 0 : 0.5f);
    }

    /// <summary>The one whose place a new theme takes.</summary>
    private FurnitureVisual? StandingTheme(FurnitureVisual visual) =>
        visualTable.Values.FirstOrDefault(other => other != visual && !other.IsTemporary && other.IsInterior
            && other.FurnitureObject.SubCategory == visual.FurnitureObject.SubCategory);

    /// <summary>Touches go through all other pieces to the tiles behind them.</summary>
    public void EditStart(long serverId)
    {
        if (FindVisual(serverId) is not FurnitureVisual visual)
            return;
        terrain.ShowGrids(visual);
        SetFurnitureColliders(serverId, false);
    }

    public void EditFinish()
    {
        terrain.HideAllGrids();
        SetFurnitureColliders(FurnitureObject.InvalidId, true);
    }

    public void SetFurnitureColliders(long chosen, bool enable)
    {
        foreach (var (id, visual) in visualTable)
            visual.SetColliders(enable || id == chosen);
    }

    public void MoveByLocalPosition(long serverId, Vector3 tile)
    {
        if (FindVisual(serverId) is not FurnitureVisual visual)
            return;
        visual.MoveByLocalPosition(tile);
        visual.ChangeEditState(CanDeployAsset(visual));
    }

    public void RotateFurniture(long serverId)
    {
        if (FindVisual(serverId) is not FurnitureVisual visual)
            return;
        visual.Rotate();
        visual.ChangeEditState(CanDeployAsset(visual));
    }

    public void OnChangeSelectedFurniture(long previous, long next)
    {
        FindVisual(previous)?.OnDeselectFurniture();
        if (FindVisual(next) is FurnitureVisual visual)
            visual.OnSelectFurniture(CanDeployAsset(visual));
    }

    /// <summary>As the server knows it: after an answer, a refusal or a change of mind.</summary>
    public void Restore(long serverId)
    {
        if (FindVisual(serverId) is not FurnitureVisual visual)
            return;
        if (visual.IsTemporary || Bag.Find(serverId) is not FurnitureObject { Location: > FurnitureLocation.Inventory } stored)
        {
            Withdraw(serverId);
            return;
        }
        visual.FurnitureObject = Copy(stored);
    }

    /// <summary>Takes a piece out of the room. The theme that it was to replace is seen again.</summary>
    private void Withdraw(long serverId)
    {
        if (!visualTable.Remove(serverId, out var visual))
            return;
        if (visual.IsInterior && StandingTheme(visual) is FurnitureVisual old)
            old.SceneObject.SetActive(true);
        Remove(visual);
    }

    private void Remove(FurnitureVisual visual)
    {
        if (terrain.OccupiedArea.Transform.IsChildOf(visual.Transform))
            terrain.OccupiedArea.Detach();
        visual.OnDeselectFurniture();
        visual.SceneObject.SetActive(false);
        Destroy(visual.SceneObject);
    }

    /// <summary>The server has stored a piece that was tried, under a number of its own.</summary>
    public void OnDeployConfirmed(long temporaryId, long newServerId)
    {
        if (Bag.Find(newServerId) is not FurnitureObject stored || !visualTable.Remove(temporaryId, out var visual))
            return;
        if (visual.IsInterior && StandingTheme(visual) is FurnitureVisual old)
        {
            visualTable.Remove(old.ServerId);
            Remove(old);
        }
        visual.FurnitureObject = Copy(stored);
        visual.IsTemporary = false;
        visual.OnDeselectFurniture();
        visualTable[newServerId] = visual;
    }

    public void ConfirmRemoveFurniture(long serverId)
    {
        if (furnitureTocharacters?.Remove(serverId, out var seats) == true)
            Leave(seats);
        Withdraw(serverId);
    }
}
