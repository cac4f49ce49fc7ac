/*
 * Turns display records of a campaign map into coroutines and runs them strictly in turn.
 * ProcessDisplayInfo stores the screen and the stage's map, which the other methods rely on, then
 * asks Play for a handler and waits for the steps it returns. A handler usually moves the camera,
 * plays its animation and then updates the view, along with data such as a unit's location or a
 * tile's hidden flag, which later records depend on. Screen and views can go away during a wait,
 * so they are tested again after it.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>
/// Plays what an answer tells of: who walks, comes, goes, or vanishes, one after another, each with the camera on it. Only the views
/// change; the map itself follows when all was shown. A record that names nothing on the map is passed over.
/// </summary>
public sealed class HexaEventDisplayer
{
    /// <summary>
    /// Breath is the pause before an enemy sets off and after a tile is switched; OutSeconds is how
    /// far the teleport effect runs before the unit disappears.
    /// </summary>
    private const float Breath = 0.2f, OutSeconds = 0.16f;

    private UICampaign screen = null!;
    /// <summary>
    /// Source of units and strategies that a record names by entity id alone. The previous map is
    /// kept when a stage brings none.
    /// </summary>
    private HexaTileMap template = new();

    private HexaTileMapVisual Map => screen.Map;

    /// <summary>
    /// As an iterator it does nothing, not even store the screen, until it is first advanced.
    /// </summary>
    public IEnumerator ProcessDisplayInfo(UICampaign ui, CampaignStageInfo stage, IEnumerable<HexaDisplayInfo> infos)
    {
        screen = ui;
        template = stage.HexaTileMap ?? template;
        foreach (var info in infos)
        {
            // The screen is tested first because Map reads through it.
            if (screen == null || Map == null)
                yield break;
            // Null means that the record was handled on the spot or has nothing to play, so the
            // next one follows without a wait.
            if (Play(info) is IEnumerator steps)
                yield return steps;
        }
    }

    /// <summary>
    /// Called when the record's turn comes, so the lookups see what earlier records changed. A case
    /// whose guard fails falls through to the default and returns null, which is how a record
    /// without its unit or tile is skipped.
    /// </summary>
    private IEnumerator? Play(HexaDisplayInfo info)
    {
        var unit = Map.FindUnit(info.EntityId);
        var tile = Map.FindTile(info.Location);
        switch (info.Type)
        {
            case HexaDisplayType.ClearFogOfWar when tile != null:
                tile.SetFog(false);
                // Units keep a fog state of their own, so those on the tile are cleared along with
                // it.
                foreach (var view in Map.UnitVisualList.Where(view => view.Data.Location == info.Location))
                    view.SetFog(false);
                return null;
            case HexaDisplayType.SpawnUnitFromUniqueId when tile != null:
                // Built from the record alone: its UniqueId becomes the unit's Id, while EntityId
                // identifies it on the map.
                return CoSpawn(new HexaUnit { EntityId = info.EntityId, Id = info.UniqueId, Location = info.Location }, tile);
            // The place comes from the stage's map and not from the record. The unit is cloned so
            // that its later moves leave the template as it was.
            case HexaDisplayType.SpawnUnit
                when template.hexaUnitList.Find(known => known.EntityId == info.EntityId) is HexaUnit comes
                && Map.FindTile(comes.Location) is HexaTileVisual place:
                return CoSpawn(comes.Clone(), place);
            case HexaDisplayType.SpawnStrategy
                when template.hexaStrageyList.Find(known => known.EntityId == info.EntityId) is Strategy thing
                && HexaCommandStrategySpawn.FindPlace(Map.Data, thing.Location) is HexaTile free:
                free.Strategy = thing.Clone();
                // FindPlace chooses the tile, so the copy takes that tile's location in place of
                // the template's.
                free.Strategy.Location = free.Location;
                return CoSpawn(free.Strategy);
            case HexaDisplayType.DieUnit when unit != null:
                return CoDie(unit);
            case HexaDisplayType.HideStrategy when Map.FindStrategy(info.EntityId) is StrategyVisual gone:
                return CoHide(gone);
            case HexaDisplayType.SpawnTile when tile != null:
                return CoSpawn(tile);
            case HexaDisplayType.HideTile when tile != null:
                return CoHide(tile);
            case HexaDisplayType.MoveUnit when unit != null && tile != null:
                return CoMove(unit, tile);
            case HexaDisplayType.WarpUnit when unit != null && tile != null:
                return CoWarp(unit, tile, isSeenLeaving: true);
            // The departure isn't played here, as hiding a tile already makes a player's unit on
            // it vanish.
            case HexaDisplayType.WarpUnitFromHideTile when unit != null && tile != null:
                UIOperator.Say(OperatorCondition.StrategyWarpUnitFromHideTile);
                return CoWarp(unit, tile, isSeenLeaving: false);
            case HexaDisplayType.SetTileMovablity when tile != null:
                return CoSwitch(tile, info.Parameter == 1);
            case HexaDisplayType.BossExile:
                return CoTell("CampaignBossHide");
            default:
                return null;
        }
    }

    private IEnumerator CoLookAt(Behaviour place) => screen.HexaCameraTranslate.CoPlayCameraTranslate(place.Transform.Position, false);

    /// <summary>
    /// A unit whose entity id is already on the map is left alone, so a repeated record adds no
    /// second one.
    /// </summary>
    private IEnumerator CoSpawn(HexaUnit unit, HexaTileVisual tile)
    {
        if (Map.FindUnit(unit.EntityId) != null)
            yield break;
        yield return Map.CoMakeEnemy(unit);
        // The new view is looked up by id, as the routine hands none back. On a fogged tile the
        // unit exists from here on, but the camera doesn't give it away.
        if (screen == null || Map.FindUnit(unit.EntityId) is not HexaUnitVisual view || tile.Data.IsFog)
            yield break;
        // Hidden while the camera travels, so that its appearance starts once the camera is there.
        view.SetShown(false);
        yield return CoLookAt(tile);
        if (view == null)
            yield break;
        view.SetShown(true);
        yield return view.CoPlayShowShaderAni();
    }

    private IEnumerator CoSpawn(Strategy thing)
    {
        // Fog spares the camera move only; the strategy is made either way.
        if (Map.FindTile(thing.Location) is { Data.IsFog: false } tile)
            yield return CoLookAt(tile);
        if (screen != null)
            yield return Map.CoMakeStrategy(thing);
    }

    private IEnumerator CoDie(HexaUnitVisual view)
    {
        // A fogged unit is removed without camera or animation.
        if (!view.IsFogged)
        {
            yield return CoLookAt(view);
            if (view != null)
                yield return view.CoPlayHideShaderAni();
        }
        if (screen != null && view != null)
            Map.DeleteUnit(view);
    }

    private IEnumerator CoHide(StrategyVisual view)
    {
        yield return CoLookAt(view);
        if (screen != null && view != null)
            Map.DeleteStrategy(view);
    }

    private IEnumerator CoSpawn(HexaTileVisual tile)
    {
        yield return CoLookAt(tile);
        if (tile == null)
            yield break;
        // The tile is made active before its animation; CoHide goes the other way round and
        // deactivates it after the animation.
        tile.Data.IsHide = false;
        tile.SceneObject.SetActive(true);
        yield return tile.PlayShowShaderAni();
    }

    private IEnumerator CoHide(HexaTileVisual tile)
    {
        yield return CoLookAt(tile);
        if (tile == null)
            yield break;
        // The team is hidden and not deleted, so that a later warp record can still find it.
        if (Map.UnitVisualList.Find(view => view.Data.IsPlayer && view.Data.Location == tile.Data.Location) is HexaUnitVisual team)
            yield return CoVanish(team, tile);
        if (tile == null)
            yield break;
        yield return tile.PlayHideShaderAni();
        if (tile == null)
            yield break;
        tile.Data.IsHide = true;
        tile.SceneObject.SetActive(false);
    }

    private IEnumerator CoMove(HexaUnitVisual view, HexaTileVisual target)
    {
        var unit = view.Data;
        if (unit.Location == target.Data.Location || Map.FindTile(unit.Location) is not HexaTileVisual from)
            yield break;
        // Without a way the array is empty: the walk is skipped and the unit is put straight on
        // the target.
        var way = (Map.Data.FindWay(unit, target.Data) ?? []).Select(tile => Map.FindTile(tile.Location)).OfType<HexaTileVisual>()
            .ToArray();
        // An enemy whose whole way lies in fog is moved unseen; a single clear tile on it is
        // enough for the full walk.
        var isSeen = unit.IsPlayer || way.Any(static tile => !tile.Data.IsFog);
        // True when a unit of the other side stands on the target; the walk and the final stance
        // both take it into account.
        var meets = Map.UnitVisualList.Exists(other => other.Data.IsPlayer != unit.IsPlayer && other.Data.Location == target.Data.Location);
        if (isSeen && way.Length > 0)
        {
            if (!unit.IsPlayer)
                view.ResetDisablePreset();
            from.SetCenterHighLight(true);
            yield return CoLookAt(from);
            yield return new WaitSeconds(unit.IsPlayer ? 0 : Breath);
            if (screen == null || view == null)
                yield break;
            from.SetCenterHighLight(false);
            // Fogged tiles of an enemy's way stay unmarked. Each mark is taken off as the unit
            // reaches the tile.
            foreach (var tile in way)
                tile.Select(unit.IsPlayer || !tile.Data.IsFog);
            Leave(from);
            // Kept in a local, so that following can be ended after the walk even if the screen is
            // gone by then.
            var camera = screen.HexaCameraTranslate;
            camera.SetFollowTarget(view.SceneObject);
            yield return view.CoMove(way, meets, tile =>
            {
                SoundManager.Instance.PlayUISound("MAP_STEP");
                tile.Select(false);
                if (!unit.IsPlayer)
                    view.SetFog(tile.Data.IsFog);
            });
            camera.SetFollowTarget(null);
            if (screen == null || view == null)
                yield break;
            Enter(target);
        }
        // Reached with or without a walk, so the unit's data and view end on the target in both
        // cases.
        Put(view, target, meets);
        if (!unit.IsPlayer && screen.Flow.State == CampaignState.EnemyPhase)
            view.ApplyDisablePreset();
    }

    /// <summary>What lies there moves a little.</summary>
    private static void Leave(HexaTileVisual tile)
    {
        if (tile.StrategyVisual != null)
            tile.StrategyVisual.StartRoutine(tile.StrategyVisual.CoPlayHoverDownAnimation());
    }

    private static void Enter(HexaTileVisual tile)
    {
        if (tile.StrategyVisual != null)
            tile.StrategyVisual.StartRoutine(tile.StrategyVisual.CoPlayHoverUpAnimation());
    }

    /// <summary>The records after it speak of the unit where it is now.</summary>
    private void Put(HexaUnitVisual view, HexaTileVisual target, bool meets)
    {
        view.Data.Move(Map.Data, target.Data.Location);
        // A unit already entered on the tile keeps its entry, as when an enemy walks onto a
        // player's team.
        target.Data.Unit ??= view.Data;
        view.StandOn(target, meets);
        view.SetFog(target.Data.IsFog && !view.Data.IsPlayer);
    }

    private static IEnumerator CoVanish(HexaUnitVisual view, HexaTileVisual tile)
    {
        // Started without waiting for its end, so that the unit disappears while the effect is
        // still running.
        tile.StartRoutine(tile.PlayTeleportOutEffect());
        yield return new WaitSeconds(OutSeconds);
        if (view != null)
            view.SetShown(false);
    }

    private IEnumerator CoWarp(HexaUnitVisual view, HexaTileVisual target, bool isSeenLeaving)
    {
        if (isSeenLeaving && Map.FindTile(view.Data.Location) is HexaTileVisual from)
            yield return CoVanish(view, from);
        if (screen == null || view == null)
            yield break;
        yield return CoLookAt(target);
        if (screen == null || view == null)
            yield break;
        // The unit is placed first and then hidden, and it shows again on the target after the
        // effect's delay.
        Put(view, target, false);
        view.SetShown(false);
        SoundManager.Instance.PlayUISound("MAP_PORTAL");
        target.StartRoutine(target.PlayTeleportInEffect());
        yield return HexaTileVisual.PlayTeleportInDelay();
        if (view != null)
            view.SetShown(true);
    }

    private IEnumerator CoSwitch(HexaTileVisual tile, bool isBlocked)
    {
        yield return CoLookAt(tile);
        if (tile == null)
            yield break;
        SoundManager.Instance.PlayUISound("MAP_SWITCH");
        tile.Data.CanNotMove = isBlocked;
        tile.Refresh();
        yield return new WaitSeconds(Breath);
    }

    /// <summary>
    /// Without the toast table or the row it ends at once. Otherwise the next record waits for the
    /// toast's lifetime, with 3000 giving 3 seconds.
    /// </summary>
    private static IEnumerator CoTell(string toast)
    {
        if (DataManager.Get<ToastData>() is not ToastData toasts || !toasts.TryGetValue(toast, out var row))
            yield break;
        TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(toast);
        yield return new WaitSeconds(row.LifeTime / 1000);
    }
}
