/*
 * Turns one display record into its show. `Play` chooses by type and either acts at once and
 * returns null, or returns a coroutine for the playback loop to wait on. Tile shows go to the
 * tile's step, run an effect and call `Reveal`, which drops the state held back by preparation so
 * that the tile is drawn from its present data. Shows of completed steps and erosion use up caches
 * and saved waves, so preparation has to run first.
 */
using System.Collections;

namespace Zorv.Screens;

// One show for each kind of change.
public sealed partial class ConquestEventDisplayer
{
    /// <summary>Seconds in which the first effect says that something comes.</summary>
    private const float DelayAfterCommonFx = 0.3f;

    /// <summary>
    /// The guards on the cases matter: a tile that isn't on this map, or an erosion id without a
    /// row, falls through to the default and shows nothing.
    /// </summary>
    private IEnumerator? Play(ConquestDisplayInfo info)
    {
        var tile = Map.Find(info.TileUniqueId);
        switch (info.Type)
        {
            case ConquestDisplayType.TileConquered when tile != null:
                return CoPlayTile(tile, tile.TileFx, "CONQUEST_TAKEN");
            case ConquestDisplayType.TileUpgraded when tile != null:
                return CoPlayTileUpgraded(tile);
            case ConquestDisplayType.UnexpectedEvent when tile != null:
                return CoPlaySuddenEvent(tile);
            // This record names a unit, not a tile, so the tile is found through the unit's
            // location.
            case ConquestDisplayType.BossOpen when TileOfUnit(info.EntityId) is ConquestTileVisual boss:
                return CoPlayBossOpen(boss);
            case ConquestDisplayType.PropAnimation:
                PropOf(info)?.PlayAnimation(info.Parameter ?? "");
                return null;
            case ConquestDisplayType.PropAnimationAndBlock:
                return PropOf(info) is IPropAnimationVisual shown ? CoWatch(shown, info.Parameter ?? "") : null;
            case ConquestDisplayType.PropAnimationHoldAndPlay:
                // The key has to go first, because `PropOf` gives null for a prop and clip that
                // are still held.
                propAnimationHoldCache.Remove(((int)info.EntityId, info.Parameter));
                PropOf(info)?.PlayAnimation(info.Parameter ?? "");
                return null;
            case ConquestDisplayType.Operator:
                UIManager.Instance.GetOrOpenAsync<UIOperator>(overlay => overlay.Show(info.Parameter ?? ""));
                return null;
            case ConquestDisplayType.StepComplete or ConquestDisplayType.StepObjectComplete:
                return CoPlayStepComplete((int)info.GetParameterAsLong());
            case ConquestDisplayType.MassErosion when Data.TryGetErosionExcel(info.GetParameterAsLong(), out var erosion):
                return CoPlayMassErosion(erosion);
            case ConquestDisplayType.Erosion:
                // Nothing is shown yet. The flag lets a later `CheckTileErosion` record ask for a
                // change of map when the waves lie elsewhere.
                erosionCache = true;
                return null;
            case ConquestDisplayType.CheckTileErosion:
                return CoPlayCheckTileErosion();
            case ConquestDisplayType.ErosionRemove when tile != null:
                return CoPlayTile(tile, tile.FreedFx, "CONQUEST_TAKEN");
            case ConquestDisplayType.StepOpen:
                return CoPlayStepOpen((int)info.GetParameterAsLong());
            case ConquestDisplayType.BossClear:
                return CoPlayBossClear((int)info.GetParameterAsLong());
            case ConquestDisplayType.HideConquestUI or ConquestDisplayType.ShowConquestUI:
                return uiConquest.CoShowUI(info.Type == ConquestDisplayType.ShowConquestUI, info.GetParameterAsBool());
            case ConquestDisplayType.HideHexaUI or ConquestDisplayType.ShowHexaUI:
                uiConquest.ShowHexaUI(info.Type == ConquestDisplayType.ShowHexaUI);
                return null;
            case ConquestDisplayType.CameraSetting:
                uiConquest.OverrideCameraSetting((int)info.GetParameterAsLong(), info.EntityId);
                return null;
            // Here the step is in `EntityId` and the difficulty in the parameter, unlike the other
            // step records, which carry the step in the parameter.
            case ConquestDisplayType.PlayMapEnterScenario:
                return uiConquest.CoPlayStepScenario(info.GetParameterAsEnum<StageDifficulty>(), (int)info.EntityId);
            default:
                return null;
        }
    }

    /// <summary>
    /// Gives null while the same prop and parameter are held, so earlier records of that movement
    /// pass without effect. A hold on one clip doesn't stop another clip of the same prop.
    /// </summary>
    private IPropAnimationVisual? PropOf(ConquestDisplayInfo info)
    {
        var key = (int)info.EntityId;
        if (propAnimationHoldCache.Contains((key, info.Parameter))
            || PropAnimationVisualManager.Instance.GetPoropAnimationVisual(key) is not IPropAnimationVisual prop)
            return null;
        prop.SceneObject.SetActive(true);
        return prop;
    }

    /// <summary>Scenery with a camera of its own is seen by it, and then the map again.</summary>
    private IEnumerator CoWatch(IPropAnimationVisual prop, string clip)
    {
        if (prop is not PropAnimationWithCameraVisual watched)
        {
            yield return prop.PlayAnimation(clip, null);
            yield break;
        }
        // Kept in a local so that the cleanup hands back the very camera that was lent, whatever
        // happens to the screen in between.
        var camera = uiConquest.MapCamera;
        uiConquest.ShowHexaUI(false);
        try
        {
            yield return watched.SwitchCameraToAnimationCamera(camera);
            yield return watched.PlayAnimation(clip, null);
        }
        finally
        {
            // Also when the player leaves in its middle: the camera serves every visit.
            watched.SwitchCameraToOriginalCamera(camera);
            camera.SceneObject.SetActive(true);
            uiConquest.ShowHexaUI(true);
        }
        uiConquest.LookAtStep();
    }

    /// <summary>The tile shows its newest state in the middle of the effect.</summary>
    private void Reveal(ConquestTileVisual tile)
    {
        // The held-back values have to be dropped before the refresh, or the tile would be drawn
        // in its old state again.
        tile.ResetRefreshCache();
        Map.Refresh(tile);
        Map.RebuildBorderLine();
        uiConquest.RefreshConquestUI();
    }

    private IEnumerator CoPlayTile(ConquestTileVisual tile, ParticleEffect effect, string sound)
    {
        yield return uiConquest.CoMoveToStep(tile.Data.Step);
        // Started as a routine of its own so that the effect runs on while this one waits 0.3
        // seconds and reveals the tile. The last yield then waits for the rest of the effect.
        var playing = tile.StartRoutine(ConquestTileVisual.CoPlayFx(effect));
        SoundManager.Instance.PlayUISound(sound);
        yield return new WaitSeconds(DelayAfterCommonFx);
        // The tile may have gone during the waits, and then there is nothing left to reveal.
        if (tile == null)
            yield break;
        Reveal(tile);
        yield return playing;
    }

    /// <summary>Also after a win without all stars. The next step is looked at when it is open.</summary>
    private IEnumerator CoPlayBossClear(int step)
    {
        yield return uiConquest.CoBossBeaten(step);
        // With 3 as the highest opened step, a boss beaten on step 2 leads on to step 3, while one
        // beaten on step 3 leaves the view where it is.
        if (step < uiConquest.MaxOpenedStep)
            yield return uiConquest.CoMoveToStep(step + 1);
    }

    private IEnumerator CoPlayTileUpgraded(ConquestTileVisual tile)
    {
        // The data already has the new level, so the banner reads it directly. Only the drawn tile
        // was held one level lower, and this show ends that.
        yield return CoPlayTile(tile, tile.UpgradeFx, "CONQUEST_RAISED");
        yield return uiConquest.CoBanner(uiConquest.LocalizeUpgrade,
            $"{ScreenLooks.Localize(tile.Data.ConquestTileExcel.TileNameLocalize)}  Lv.{tile.Data.Level}");
    }

    private IEnumerator CoPlaySuddenEvent(ConquestTileVisual tile)
    {
        yield return uiConquest.CoMoveToStep(tile.Data.Step);
        yield return uiConquest.CoLookAt(tile);
        yield return CoPlayTile(tile, tile.SpecialFx, "CONQUEST_ALARM");
        yield return uiConquest.CoBanner(uiConquest.LocalizeSudden, ScreenLooks.Localize("UI_Conquest_Surprise"));
    }

    /// <summary>Those before him have fallen: his shield breaks.</summary>
    private IEnumerator CoPlayBossOpen(ConquestTileVisual tile)
    {
        yield return uiConquest.CoMoveToStep(tile.Data.Step);
        if (tile == null || tile.UnitVisual?.BossShieldFx is not ConquestBossShieldFx shield)
            yield break;
        yield return uiConquest.CoLookAt(tile);
        yield return new WaitSeconds(shield.DelayBeforeShieldBreakFx);
        // Tile and shield are both tested again, since either may have gone during the move, the
        // look and the delay.
        if (tile == null || shield == null)
            yield break;
        // The lock held back by preparation is lifted before the breaking effect, so the effect
        // plays over the unlocked boss.
        Reveal(tile);
        SoundManager.Instance.PlayUISound("CONQUEST_SHIELD");
        yield return ConquestTileVisual.CoPlayFx(shield.bossShieldBreakFx);
        yield return uiConquest.CoBanner(ScreenLooks.Localize("UI_Mark_Boss"), ScreenLooks.Localize("UI_Conquest_Boss"));
    }

    /// <summary>The first of a step's two records shows both; the second finds nothing left.</summary>
    private IEnumerator CoPlayStepComplete(int step)
    {
        // Both removals run in any case, so one call takes both flags. If land and boxes of step 2
        // are pending, the first record shows two banners and the second leaves at the next test.
        var (isLand, isBoxes) = (tileCompleteCache.Remove(step), objectCompleteCache.Remove(step));
        if (!isLand && !isBoxes)
            yield break;
        yield return uiConquest.CoMoveToStep(step);
        if (isLand)
        {
            yield return uiConquest.CoBanner(uiConquest.NameOfStep(step), ScreenLooks.Localize("UI_Conquest_Step_Complete"));
            uiConquest.NoteStepComplete();
        }
        if (isBoxes)
            yield return uiConquest.CoBanner(uiConquest.NameOfStep(step),
                ScreenLooks.Localize("UI_Conquest_Box_Complete", uiConquest.LocalizeTreasureBox));
    }

    /// <summary>The background's fog first, then that over the tiles.</summary>
    public IEnumerator CoPlayStepOpen(int step)
    {
        yield return uiConquest.CoMoveToStep(step);
        yield return uiConquest.CoRemoveFog(step);
        // `Map` is declared as never null, so the screen's own property is tested after the waits
        // before `Map` is used.
        if (uiConquest.Map == null)
            yield break;
        yield return Map.CoUnfogStep(step);
        yield return uiConquest.CoBanner(uiConquest.NameOfStep(step), ScreenLooks.Localize("UI_Conquest_Step_Open"));
    }

    private IEnumerator CoPlayMassErosion(ConquestErosionExcelData erosion)
    {
        yield return uiConquest.CoMoveToStep((int)erosion.StepIndex);
        yield return uiConquest.CoPlayErosionAlarm((int)erosion.StepIndex);
        // Copied into an array at once, so the shows work on one fixed set even if the account's
        // objects change while they play.
        yield return CoErode([.. Erosions.Where(known => known.ErosionId == erosion.Id)]);
    }

    /// <summary>Step by step: what lies on other maps is shown when the player comes there.</summary>
    private IEnumerator CoPlayCheckTileErosion()
    {
        // The list is read anew each round because `RemoveWave` changes it. The loop ends when no
        // saved wave lies on this map, and waves for other maps stay saved.
        while (uiConquest.Map != null && uiConquest.Flood.Waves.Find(entry => uiConquest.IsSameMap(entry.Step))
            is ConquestSaveData.ErosionToPlay entry)
        {
            // Collected before the first wait. The wave is then removed before it plays, so an
            // interrupted show isn't repeated and an empty wave can't keep the loop going.
            ConquestErosionDB[] wave = [.. WaveOf(entry)];
            uiConquest.Flood.RemoveWave(entry);
            if (wave.Length == 0)
                continue;
            yield return uiConquest.CoMoveToStep(entry.Step);
            // A single tile is looked at directly; with several, the view of the step has to do.
            if (wave.Length == 1 && Map.Find(wave[0].TileUniqueId) is ConquestTileVisual only)
                yield return uiConquest.CoLookAt(only);
            yield return CoErode(wave);
            yield return uiConquest.CoBanner(uiConquest.LocalizeSudden,
                ScreenLooks.Localize("UI_Conquest_Eroded", wave.Length, uiConquest.LocalizeTile));
        }
    }

    /// <summary>All at once. The enemy appears when the effect is over.</summary>
    private IEnumerator CoErode(ConquestErosionDB[] erosions)
    {
        // All routines are started before the first is waited for, so the whole takes as long as
        // the longest: effects of 2 and 3 seconds end after 3, not 5. Tiles under fog or on other
        // maps are left out.
        var playing = new List<Routine?>();
        SoundManager.Instance.PlayUISound("CONQUEST_ALARM");
        foreach (var erosion in erosions)
            if (Map.Find(erosion.TileUniqueId) is ConquestTileVisual { IsFog: false } tile)
                playing.Add(tile.StartRoutine(CoErode(tile)));
        foreach (var routine in playing)
            yield return routine;
    }

    private IEnumerator CoErode(ConquestTileVisual tile)
    {
        yield return ConquestTileVisual.CoPlayFx(tile.ErosionFx);
        // Revealed after the effect, not during it as in `CoPlayTile`. The unit is tested only
        // afterwards, because the refresh settles what stands on the tile.
        Reveal(tile);
        if (tile.UnitVisual != null)
            yield return tile.UnitVisual.CoPlayShowAni();
    }
}
