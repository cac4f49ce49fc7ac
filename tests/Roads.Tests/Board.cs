using System.Numerics;

namespace Zorv.Roads.Tests;

/// <summary>
/// What waits on the dice journey's board, by words: "stranger", "stall", "minion", "boss", "portal", "box". It lies elsewhere each time.
/// </summary>
internal static class Board
{
    /// <summary>Where a finger finds the nearest one; null while the team can't go to any.</summary>
    public static Vector2? Find(UITBGCampaign screen, string what)
    {
        var kind = what switch
        {
            "stranger" => TBGObjectType.Random,
            "stall" => TBGObjectType.Facility,
            "minion" => TBGObjectType.EnemyMinion,
            "boss" => TBGObjectType.EnemyBoss,
            "portal" => TBGObjectType.Portal,
            "box" => TBGObjectType.TreasureBox,
            _ => throw new ArgumentException($"Nothing on a board is called '{what}'."),
        };
        var cells = (screen.Map?.MovementMap ?? []).Where(way => TBGTask.SaveDB.CurrentMap?
            .TryActiveGetInteractableObjectFromTile(way.Key, out var found) == true && found.ObjectInfo?.ObjectType == kind);
        return cells.OrderBy(static way => way.Value.Count).Select(static way => (HexLocation?)way.Key).FirstOrDefault() is HexLocation cell
            ? screen.PixelOf(cell) : null;
    }
}
