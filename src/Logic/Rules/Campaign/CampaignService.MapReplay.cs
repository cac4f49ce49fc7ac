/*
 * Applies display records to a save so that it matches the outcome they describe.
 * SettleDisplayInfos first charges a team that walked, then passes the records in list order to
 * Settle, drops them and deals with the touched object. Settle changes units, objects and tile
 * states in the save, and takes templates and tile indexes from the stage's map. Its cases mirror
 * the rules that write the records, so both must change together.
 */
namespace Zorv.Rules;

/// <summary>
/// The client holds what the last answer brought: the map before an action, and records of what came of it. When all was shown, the
/// records turn into the map as it is now.
/// </summary>
public static partial class CampaignService
{
    /// <summary>
    /// `touched` is the object that the answer names beside the map. What a record doesn't find on the map is passed over.
    /// </summary>
    public static void SettleDisplayInfos(CampaignStageInfo? stage, CampaignMainStageSaveDB? save, Strategy? touched)
    {
        if (save?.DisplayInfos is not { } infos || stage?.HexaTileMap == null)
            return;
        // One team that walks has acted. Two have changed places, which costs nothing.
        var walked = infos.Where(info => info.Type == HexaDisplayType.MoveUnit && save.EchelonInfos.ContainsKey(info.EntityId)).ToArray();
        // MoveHexaUnit takes an action and writes MoveUnit, while a portal writes WarpUnit and
        // takes none, so warps aren't counted here.
        if (walked is [var only])
            save.EchelonInfos[only.EntityId].ActionCount--;
        foreach (var info in infos)
            Settle(info, save, stage);
        // EndBattle has no case in Settle and stays in the list. The rest go, so that a second
        // call doesn't apply them again.
        infos.RemoveAll(static info => info.Type != HexaDisplayType.EndBattle);
        if (touched == null || !save.StrategyObjects.TryGetValue(touched.EntityId, out var thing))
            return;
        // No record carries this flag, so it is copied from touched.
        thing.Activated = touched.Activated;
        // As in HandleStrategyObject, a spawner goes even when it isn't disposable.
        if (thing.TryInitExcel() && (thing.CampaignStrategyExcel.Disposable || thing.Type == StrategyObjectType.EnemySpawn))
            save.StrategyObjects.Remove(thing.EntityId);
    }

    private static void Settle(HexaDisplayInfo info, CampaignMainStageSaveDB save, CampaignStageInfo stage)
    {
        var map = stage.HexaTileMap!;
        switch (info.Type)
        {
            case HexaDisplayType.MoveUnit or HexaDisplayType.WarpUnit or HexaDisplayType.WarpUnitFromHideTile:
                if (save.FindHexaUnit(info.EntityId) is HexaUnit walker)
                {
                    walker.Location = info.Location;
                    // Only an enemy that moves during EnemyPhase is marked as done; a player's
                    // team gets false.
                    walker.IsActionComplete = !walker.IsPlayer && save.CampaignState == CampaignState.EnemyPhase;
                }
                break;
            case HexaDisplayType.SpawnUnit:
                // The clone keeps later moves from changing the stage's own template.
                if (map.hexaUnitList.Find(unit => unit.EntityId == info.EntityId) is HexaUnit template)
                    save.EnemyInfos[info.EntityId] = template.Clone();
                break;
            case HexaDisplayType.SpawnUnitFromUniqueId:
                // A spawner's enemy gets its entity id during play, so it is built from the
                // record, whose UniqueId holds the unit's Id.
                save.EnemyInfos[info.EntityId] = new HexaUnit { EntityId = info.EntityId, Id = info.UniqueId, Location = info.Location };
                break;
            case HexaDisplayType.DieUnit:
                save.EnemyInfos.Remove(info.EntityId);
                break;
            case HexaDisplayType.StatBuff:
                if (save.FindHexaUnitFromAlly(info.EntityId) is HexaUnit helped)
                    (helped.BuffInfos ??= []).TryAdd(info.UniqueId, save.CurrentTurn);
                break;
            case HexaDisplayType.SpawnStrategy:
                // The place is sought on a map with the saved tile states applied, since earlier
                // records may have changed them.
                if (map.hexaStrageyList.Find(thing => thing.EntityId == info.EntityId) is Strategy made
                    && CloneHexaTileMapAndApplyTileStates(stage, save) is HexaTileMap now
                    && HexaCommandStrategySpawn.FindPlace(now, made.Location) is HexaTile place)
                {
                    made = made.Clone();
                    made.Location = place.Location;
                    save.StrategyObjects[info.EntityId] = made;
                    if (made.Type == StrategyObjectType.SwitchMovableWhenToggleOff)
                        Tile(made.Location, static state => state.CanNotMove = true);
                }
                break;
            case HexaDisplayType.HideStrategy:
                save.StrategyObjects.Remove(info.EntityId);
                break;
            case HexaDisplayType.SpawnTile or HexaDisplayType.HideTile:
                Tile(info.Location, state => state.IsHide = info.Type == HexaDisplayType.HideTile);
                break;
            case HexaDisplayType.ClearFogOfWar:
                Tile(info.Location, static state => state.IsFog = false);
                break;
            case HexaDisplayType.SetTileMovablity:
                Tile(info.Location, state => state.CanNotMove = info.Parameter == 1);
                break;
        }

        void Tile(HexLocation place, Action<HexaTileState> change)
        {
            // TileMapStates is keyed by the tile's position in hexaTileList. An unknown place
            // gives -1, which matches no tile's key, so nothing changes.
            var index = map.hexaTileList.FindIndex(tile => tile.Location == place);
            if (save.TileMapStates.TryGetValue(index, out var state))
                change(state);
        }
    }
}
