/*
 * Turns touches and button presses on the map into choices on the screen and requests to the flow.
 * Tap and UpdateDrag find the tile under the finger with TileAt, then read it by the state:
 * placing teams before the start, walking, swapping or opening a menu in play. The chosen team is
 * kept as an id, and CurSquad looks it up again at each read. When the flow has finished showing
 * something, BeginOrders picks a team that can still act, and SetSquad builds the reach that later
 * taps are judged by. Taps, drags and the two turn buttons give no order while the flow is
 * playing.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>What the player does on the map: taps, drags, and the buttons that end a turn.</summary>
public sealed partial class UICampaign
{
    private const float DragTurn = 120;

    /// <summary>
    /// An id and not a unit, because answers can bring new unit objects. Placed teams count from 1,
    /// so the initial 0 matches none and CurSquad falls back to the first team.
    /// </summary>
    private long curSquad;
    /// <summary>
    /// Set from the touch down until StopDrag. It doesn't yet mean that the team is carried:
    /// isDragging says so, once the finger has gone far enough.
    /// </summary>
    private HexaUnitVisual? dragUnit;
    private Vector2 dragStart;
    private bool isDragging;
    /// <summary>
    /// While this is set, the next tap is taken as the team's new place and no drag can begin.
    /// </summary>
    private HexaUnit? positionChangeUnit;

    /// <summary>The map can't begin while a team's new place is being chosen.</summary>
    private List<ZorvButton> restingButtons = [];

    /// <summary>The team that an order is meant for.</summary>
    public HexaUnit? CurSquad => Flow.EchelonList is { Count: > 0 } teams ? teams.Find(team => team.EntityId == curSquad) ?? teams[0]
        : null;

    // Which tile a finger means.

    /// <summary>A tile that can be meant itself is never covered by a figure before it.</summary>
    private HexaTileVisual? TileAt(Vector2 pixel)
    {
        // Figures in the fog aren't offered, so a finger can't find a unit the player doesn't see.
        // The last argument names the cells that come before any figure: those with a unit and
        // those marked as selected.
        var cell = stage.CellAt(pixel, Map.UnitVisualList.Where(static view => !view.IsFogged)
            .Select(static view => (view.Data.Location, view.Transform)), cell => Map.FindTile(cell) is { Data.Unit: not null } or { IsSelect: true });
        // A hidden tile counts as none, so tapping it does the same as tapping beside the map.
        return cell is HexLocation place && Map.FindTile(place) is HexaTileVisual { Data.IsHide: false } tile ? tile : null;
    }

    /// <summary>Where a finger finds a tile: for those that point at one.</summary>
    public Vector2 PixelOf(HexaTileVisual tile) => stage.PixelOf(tile.Transform.Position);

    /// <summary>
    /// Hooked up in OnCreate, so it can come before Co_Loading has set Map. The order of the tests
    /// matters: the tutorial may swallow the tap, then a pending change of place uses it up, and
    /// only then does the state decide.
    /// </summary>
    private void Tap(Vector2 pixel)
    {
        if (Map == null || Flow.IsPlaying || isDragging)
            return;
        var tile = TileAt(pixel);
        // A tap that passes goes on below and has its usual effect as well. Without a ring, any
        // tile will do.
        if (TaskManager.Instance.GetTask<TutorialTask>() is TutorialTask { TutorialHexaClick: true } tutorial)
        {
            // Only the tile over which the step's ring lies.
            if (tile == null || tutorial.TutorialHexaCollider is TouchArea ring && !ring.Contains(InterfaceRoot.ScreenToWorld(pixel)))
                return;
            tutorial.TutorialHexaOnClick?.Invoke();
        }
        if (positionChangeUnit is HexaUnit moved)
        {
            // Leaving the mode clears positionChangeUnit, which is why the team was taken into a
            // local first. A tap beside the map gets here too and only cancels.
            CancelPositionChangeMode();
            if (tile != null)
                EchelonPositionChange(moved, tile);
        }
        else if (tile == null)
            OnOffSelectUI(null);
        else if (IsBeforeStart)
            TapBeforeStart(tile.Data);
        else if (Flow.State == CampaignState.PlayerPhase && CurSquad is HexaUnit squad)
            TapInPlay(tile.Data, squad);
    }

    private void TapBeforeStart(HexaTile tile)
    {
        // A team is looked for before the start tile it may stand on; the other way round, tapping
        // it would open the formation instead of its menu.
        if (tile.Unit is { IsPlayer: true } team)
        {
            SelectSquad(team);
            OnOffSelectUI(team);
        }
        else if (tile.StartTile)
            OpenFormation(tile.Location);
        else
            OnOffSelectUI(null);
    }

    private void TapInPlay(HexaTile tile, HexaUnit squad)
    {
        // Another team comes first, since its tile may lie within reach and would otherwise be
        // sent as a walk. An enemy's tile isn't treated apart: within reach it is walked to like
        // any other.
        if (tile.Unit is { IsPlayer: true } team && team.EntityId != squad.EntityId)
        {
            // Within reach it may also mean that the two change places.
            if (CanReach(squad, tile))
                OnOffSelectUI(team, canSwap: true);
            else
            {
                // Out of reach there is nothing to swap, so the tap only hands the orders to the
                // other team.
                OnOffSelectUI(null);
                SelectSquad(team);
            }
            return;
        }
        OnOffSelectUI(null);
        if (tile.Location == squad.Location)
        {
            // On a portal with an exit the team is asked whether to go through instead of getting
            // its menu; nothing is requested until the player agrees.
            if (CampaignService.FindPortalExit(Flow.MainStageSave, squad.EntityId) != null)
                UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                    popup.InitializeOkCancelWithKey("UI_CAMPAIGN_OPEN_PORTAL", () => Flow.RequestPortal(squad), null));
            else
                OnOffSelectUI(squad);
        }
        else if (CanReach(squad, tile))
            Flow.RequestMapMove(squad, tile.Location);
    }

    /// <summary>
    /// SetSquad builds MovableTiles for the chosen team only, and only while it has actions. The
    /// count is tested first because a team that has used them up may still hold the list from
    /// before.
    /// </summary>
    private static bool CanReach(HexaUnit squad, HexaTile tile) => squad.ActionCount > 0
        && squad.MovableTiles.Exists(near => near.Location == tile.Location);

    // Placing teams.

    public void OpenFormation(HexLocation location)
    {
        // Null when no one stands there. Together with the state it decides whether the formation
        // is opened for a new team, for a change, or only to look at.
        var standing = Flow.MapData?.FindTile(location)?.Unit;
        var from = Flow.EchelonType switch
        {
            EchelonType.StoryStrategyStage => UIFormation.From.StoryStrategy,
            EchelonType.EventContent => UIFormation.From.EventContent,
            _ => UIFormation.From.Campaign,
        };
        // Such a stage leaves nothing to choose: team 1 is placed at once, and once somebody
        // stands there the call does nothing.
        if (UIFormation.IsSkipFormationUIByFixedEchelon(from, Stage.UniqueId))
        {
            if (standing == null)
                Flow.RequestDeployEchelon([Team(1)], positionChange: false);
            return;
        }
        // The lowest team number not yet on the map, counted from 0. With teams 1 and 3 placed,
        // index 0 is taken and index 1 is free, so team 2 is offered; with all four placed it is
        // -1. The cast to int? keeps "none found" apart from index 0.
        var free = Enumerable.Range(0, 4).Cast<int?>().FirstOrDefault(index =>
            Flow.EchelonList.TrueForAll(team => team.EntityId != index + 1)) ?? -1;
        if (!IsBeforeStart || standing is { IsFixedEchelon: true })
        {
            // Only to look at: neither a team that walks nor one that the stage lends can be changed.
            if (standing != null && Flow.GetEchelonObject(standing) is EchelonObject given)
                UIManager.Instance.OpenAsync<UIFormation>(formation =>
                    formation.InitWithEchelonObject(given, from, Stage.UniqueId, null, Stage.StageTopography, null,
                        (int)standing.EntityId - 1, false));
            return;
        }
        // The number that comes back becomes the EntityId of a team on this tile. Ids count from 1
        // and the formation's slots from 0, so a standing team 3 opens slot 2.
        UIManager.Instance.OpenAsync<UIFormation>(formation => formation.Init(from, Stage.UniqueId,
            (_, number) => Flow.RequestDeployFrom(formation, Team(number)), Stage.StageTopography, null,
            standing == null ? free : (int)standing.EntityId - 1, false));

        HexaUnit Team(long number) => new() { EntityId = number, IsPlayer = true, Location = location, DyingInfos = [] };
    }

    /// <summary>
    /// Lasts until CancelPositionChangeMode, which the next tap or the closing of the screen calls.
    /// </summary>
    public void EchelonPositionChangeMode(HexaUnit team)
    {
        positionChangeUnit = team;
        // Only buttons that can be pressed now are remembered, so leaving the mode doesn't wake
        // one that was off before. For the same reason the mode must be left before it is entered
        // again: a second list would miss the buttons already at rest.
        restingButtons = GetComponentsInChildren<ZorvButton>().FindAll(static button => button.isColliderEnabled);
        SetResting(true);
        foreach (var tile in StartTiles)
        {
            tile.HideHighLight();
            tile.SetCenterHighLight(true);
        }
    }

    private void SetResting(bool isResting)
    {
        // A button can be gone by the time the mode ends, so each is tested again.
        foreach (var button in restingButtons)
            if (button != null)
                button.isColliderEnabled = !isResting;
    }

    private void CancelPositionChangeMode()
    {
        // OnClosed calls this whether or not a place is being chosen, so it must do nothing
        // outside the mode.
        if (positionChangeUnit == null)
            return;
        positionChangeUnit = null;
        SetResting(false);
        // The screen may close before its map was laid, and ShowStarts needs the map.
        if (Map != null)
            ShowStarts();
    }

    /// <summary>The team that stands there already comes to where the other was. A lent team keeps its place.</summary>
    private void EchelonPositionChange(HexaUnit team, HexaTileVisual tile)
    {
        // Both a tap and a drop end here. Only another start tile will do, and a lent team can
        // neither move nor be pushed away; a refused place is passed over without a word.
        if (!tile.Data.StartTile || tile.Data.Location == team.Location || team.IsFixedEchelon
            || tile.Data.Unit is { IsFixedEchelon: true })
            return;
        var other = tile.Data.Unit;
        List<HexaUnit> moved = [];
        if (other != null)
            moved.Add(At(other, team.Location));
        // Both sides of a swap go in one request: with team 1 on A and team 2 on B, carrying 1 to
        // B sends 2 at A and 1 at B.
        moved.Add(At(team, tile.Data.Location));
        Flow.RequestDeployEchelon(moved, positionChange: true);

        static HexaUnit At(HexaUnit unit, HexLocation location)
        {
            // A copy gets the new place, so that asking doesn't already move the unit that stands
            // on the map.
            var copy = unit.Clone();
            copy.Location = location;
            return copy;
        }
    }

    /// <summary>Before the start a team can also be carried to another place.</summary>
    private void UpdateDrag()
    {
        // Update calls this each frame: a touch picks the team, moving far enough lifts it, and
        // letting go puts it down.
        var pixel = InputWrapper.GetInputPosition() is var position ? new Vector2(position.X, position.Y) : default;
        // If input is taken away or the state changes in the middle of a drag, the team goes back
        // to its tile.
        if (!UIManager.CanInputLayer.CanInput || !IsBeforeStart || Flow.IsPlaying || positionChangeUnit != null)
        {
            StopDrag();
            return;
        }
        if (InputWrapper.GetTouchDown() && !StageFingers.IsOverWidget(pixel)
            && TileAt(pixel)?.Data.Unit is { IsPlayer: true, IsFixedEchelon: false } team)
        {
            dragUnit = Map.GetVisualUnit(team);
            dragStart = pixel;
            // The camera rests from the touch on, not from the lifting, or the map would slide
            // under the finger on the way to DragDistance.
            HexaCameraTranslate.Enable = false;
        }
        if (dragUnit == null)
            return;
        // A shorter way leaves isDragging false, so Tap still accepts the touch and opens the
        // team's menu.
        if (!isDragging && Vector2.Distance(pixel, dragStart) > InterfaceInput.DragDistance)
        {
            isDragging = true;
            OnOffSelectUI(null);
            dragUnit.PlayPickup();
        }
        // PlaceAt answers in the map's own space. Where it finds no place, the figure stays where
        // it last was.
        if (isDragging && stage.PlaceAt(pixel) is Vector3 place)
            dragUnit.Transform.Position = Map.Transform.ToWorld(place);
        // Only the frame in which the finger is let go comes past here.
        if (InputWrapper.IsPressed() || InputWrapper.GetTouchDown())
            return;
        // Both are read before StopDrag clears the drag. A touch that never became a drag carries
        // nothing and so moves nobody.
        var (carried, target) = (isDragging ? dragUnit.Data : null, TileAt(pixel));
        StopDrag();
        if (carried != null && target != null)
            EchelonPositionChange(carried, target);
    }

    private void StopDrag()
    {
        // The figure returns to its own tile even after a good drop; the new place is asked for
        // afterwards. With nothing held Map isn't touched, so this may run before there is one.
        if (dragUnit != null && Map.FindTile(dragUnit.Data.Location) is HexaTileVisual home)
        {
            dragUnit.StandOn(home);
            dragUnit.Transform.LocalEuler = new Vector3(0, DragTurn, 0);
            if (isDragging)
                dragUnit.PlayIdle();
        }
        // Tests the reference itself, so the camera is freed even if the figure was destroyed
        // while held. With nothing held it is left alone, or this call, made each frame in play,
        // would undo OnCanInput(false).
        if (dragUnit is not null)
            HexaCameraTranslate.Enable = true;
        dragUnit = null;
        isDragging = false;
    }

    // Which team is meant.

    /// <summary>The flow has shown everything: the player's turn, or the placing of teams, goes on.</summary>
    public void BeginOrders()
    {
        if (IsBeforeStart)
        {
            ShowStarts();
            SetSquad(isCameraAni: false);
            return;
        }
        var before = curSquad;
        // The chosen team keeps the orders while it can act; otherwise the first that can takes
        // over. If team 1 has 0 actions left and team 2 has 1, team 2 is chosen and the camera
        // goes to it. If none can act, the choice stays.
        if (CurSquad is not { ActionCount: > 0 } && Flow.EchelonList.Find(static team => team.ActionCount > 0) is HexaUnit next)
            curSquad = next.EntityId;
        foreach (var team in Flow.EchelonList)
            Map.GetVisualUnit(team)?.SetDisabled(team.ActionCount <= 0);
        // Also true for an empty list, which is why ending the turn by itself asks for at least
        // one team.
        var isDone = Flow.EchelonList.TrueForAll(static team => team.ActionCount <= 0);
        TurnEndEffect.SetActive(isDone);
        SetSquad(isCameraAni: before != curSquad);
        if (isDone && Choices.CampaignAutoTurnEnd && Flow.EchelonList.Count > 0)
            UIManager.Instance.StartRoutine(CoEndTurn());
    }

    /// <summary>The routine that has called is about to end, and only then the next may begin.</summary>
    private IEnumerator CoEndTurn()
    {
        yield return new WaitWhile(() => Flow.IsPlaying);
        // UIManager runs this routine, so it can outlive the screen; by the end of the wait the
        // screen may be destroyed, closed or back before the start.
        if (this != null && ActiveAndEnabled && !IsBeforeStart)
            Flow.RequestEndTurn();
    }

    private void ShowStarts()
    {
        foreach (var tile in StartTiles)
        {
            // Undoes the marks of EchelonPositionChangeMode and offers only the start tiles that
            // are still free.
            tile.SetCenterHighLight(false);
            tile.Select(tile.Data.Unit == null);
        }
    }

    public void SelectSquad(HexaUnit team)
    {
        curSquad = team.EntityId;
        SetSquad(isCameraAni: true);
    }

    /// <summary>After an answer that has brought the teams anew, none of which knows yet where it can go.</summary>
    public void RefreshOrders() => SetSquad(isCameraAni: false);

    private void SetSquad(bool isCameraAni)
    {
        if (CurSquad is not HexaUnit squad)
        {
            SetSlot();
            return;
        }
        // Before the start the marks on the tiles belong to ShowStarts and must stay.
        if (!IsBeforeStart)
        {
            Map.HideHighLights();
            Map.FindTile(squad.Location)?.SetCenterHighLight(true);
            if (squad.ActionCount > 0)
            {
                // Fills MovableTiles, which CanReach reads at the next tap. Without it the team
                // would have no reach, or that of an earlier moment.
                squad.BuildMovementMap(Flow.MapData!);
                foreach (var tile in squad.MovableTiles)
                    Map.FindTile(tile.Location)?.Select(true);
            }
        }
        if (isCameraAni && Map.GetVisualUnit(squad) is HexaUnitVisual view)
            HexaCameraTranslate.PlayCameraTranslateAni(view.Transform.Position, true);
        SetSlot();
    }

    /// <summary>The next team; false when there is only one.</summary>
    public bool ChangeSquad()
    {
        var teams = Flow.EchelonList;
        // Also false while the flow is playing.
        if (teams.Count < 2 || Flow.IsPlaying)
            return false;
        OnOffSelectUI(null);
        // Goes round: with three teams, index 2 leads to 3 % 3 = 0.
        SelectSquad(teams[(teams.FindIndex(team => team.EntityId == CurSquad?.EntityId) + 1) % teams.Count]);
        return true;
    }

    /// <summary>Opens a team's menu and closes all others; none closes all.</summary>
    public void OnOffSelectUI(HexaUnit? unit, bool canSwap = false)
    {
        foreach (var view in Map.UnitVisualList)
        {
            if (!view.Data.IsPlayer || view.HexaUI is not HexaUI menu)
                continue;
            // Asking for a menu that is already open closes it, so a second call for the same team
            // works as a switch. A null unit matches no id and closes them all.
            if (view.Data.EntityId != unit?.EntityId || menu.SelectUI.ActiveSelf)
                menu.CloseSelectUI();
            else
                menu.OpenSelectUI(!IsBeforeStart ? menu.Mask2 : view.Data.IsFixedEchelon ? menu.Mask3 : menu.Mask1, canSwap);
        }
    }

    // Starting, and ending a turn.

    private void OnClickCampaignStart()
    {
        if (Flow.IsPlaying)
            return;
        // With 2 of 3 teams placed the player is asked first; with 3 of 3 the mission starts at
        // once.
        if (Flow.EchelonList.Count >= Stage.MaxEchelonCount)
            Flow.StartMission();
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("UI_CAMPAIGN_ECHELON_NOT_FULL", Flow.StartMission, null));
    }

    private void OnClickTurnEnd()
    {
        if (Flow.IsPlaying || Flow.State != CampaignState.PlayerPhase)
            return;
        // Asks only if a team could still act, since ending the turn gives that up.
        if (Flow.EchelonList.Exists(static team => team.ActionCount > 0))
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("UI_CAMPAIGN_REMAIN_ACTIONCOUNT", Flow.RequestEndTurn, null));
        else
            Flow.RequestEndTurn();
    }

    // What the flow lets it show.

    public IEnumerator CampaignStartAction()
    {
        // Released when the routine ends, so input stays held until the banner has finished.
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        OnOffSelectUI(null);
        Map.HideHighLights();
        foreach (var view in Map.UnitVisualList.Where(static view => view.Data.IsPlayer))
            view.PlayCampaignStartAni();
        yield return CoBanner("UIAni_Campaign_Start");
    }

    public IEnumerator CoPlayTurnAni(bool isPlayer)
    {
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        // BeginOrders switched it on when the last team had acted.
        TurnEndEffect.SetActive(false);
        SoundManager.Instance.PlayUISound(isPlayer ? "MAP_TURN_OWN" : "MAP_TURN_OTHER");
        yield return CoBanner(isPlayer ? "UIAni_Campaign_Turn_Player" : "UIAni_Campaign_Turn_Enemy");
    }

    /// <summary>Two stand before each other: the player sees them before the battlefield comes.</summary>
    public IEnumerator CoPlayMeeting()
    {
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        yield return CoBanner("UIAni_Campaign_Meeting");
    }

    private IEnumerator CoBanner(string clip)
    {
        Banners.Play(clip);
        yield return Banners.Wait();
    }

    /// <summary>What a team has found on the tile to which it came.</summary>
    public IEnumerator ProcessStrategy(Strategy thing, ParcelInfo? reward)
    {
        var toast = thing.Type switch
        {
            StrategyObjectType.Heal => "CampaignGetStrategyHeal",
            StrategyObjectType.StatBuff => "CampaignGetStrategyBuff",
            StrategyObjectType.Observatory => "CampaignGetStrategyObservatory",
            _ => null,
        };
        if (toast != null)
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(toast);
        // The routine goes on only when the popup reports that it is done, so whatever waits for
        // it waits for the player too.
        if (reward != null)
            yield return new Answer(done => AirDropPopup.Open(this, reward, done));
    }
}
