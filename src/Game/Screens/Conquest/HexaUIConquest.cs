/*
 * Runs the menu beside the chosen conquest tile and carries out what the player picks. Initialize
 * has to come first, as it hands over the screen; Open then stores the tile and the camera and
 * decides from owner, enemy and barrier which buttons, texts and costs appear. Each button goes
 * through Act, which closes the menu and then runs its action with the screen and the tile. While
 * a tile is stored, LateUpdate keeps the menu beside it through Place.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>What can be done with the chosen tile.</summary>
public sealed class HexaUIConquest : Behaviour
{
    [Bind] public SceneObject SelectUI = null!;
    [Bind]
    public ZorvButton TileInfoButton = null!, TileConquestButton = null!, AttackConquestButton = null!, TreasureBoxButton = null!,
        OperationButton = null!;
    [Bind] public Label tileName = null!, tileState = null!, conquestCost = null!, attackCost = null!;
    [Bind] public SceneObject conquestDimmed = null!, attackDimmed = null!;
    [Bind] public Sprite conquestCostIcon = null!, attackCostIcon = null!;
    [Bind] public Flow choices = null!;

    /// <summary>How far the menu lies to the right of its tile and below it, with three choices.</summary>
    private static readonly Vector2 reach = new(670, 340);

    private UIConquest uiConquest = null!;
    /// <summary>
    /// Set by Open and cleared by CloseSelectUI. While it is null, Act and Place do nothing.
    /// </summary>
    private ConquestTileVisual? center;
    private Camera? camera;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    /// <summary>
    /// Valid only while a tile is chosen, so callers check center first.
    /// </summary>
    private ConquestTile Tile => center!.Data;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnCreate()
    {
        TileInfoButton.onClick.Set(() => Act(static (screen, tile) => UIManager.Instance.OpenAsync<UIPopup_ConquestTileInfo>(popup =>
            popup.SetData(screen, tile))));
        TileConquestButton.onClick.Set(() => Act(Buy));
        AttackConquestButton.onClick.Set(() => Act(Attack));
        TreasureBoxButton.onClick.Set(() => Act(TakeBox));
        OperationButton.onClick.Set(() => Act(static (screen, tile) => UIManager.Instance.OpenAsync<UIPopup_Conquest_Operation>(popup =>
            popup.SetData(screen, tile))));
    }

    public void Initialize(UIConquest screen)
    {
        uiConquest = screen;
        Conquest.CurrentTileExcelCache = default;
        SelectUI.SetActive(false);
    }

    public void Open(ConquestTileVisual tile, Camera stageCamera)
    {
        center = tile;
        camera = stageCamera;
        var (isOwn, row, unit) = (tile.Data.IsPlayerTerritory(), tile.Data.ConquestTileExcel, tile.Data.Unit);
        var isSurprise = unit?.ConquestUnitExcel.EnemyType == ConquestEnemyType.UnexpectedEvent;
        var isEroded = tile.Data.HasErosionEnemy;
        // An enemy on a fully conquered tile can be fought only if it came as a sudden event or
        // with the erosion, or on VeryHard. On a partly conquered tile it can always be fought,
        // even when the land is already the player's.
        var canFight = unit != null && (isSurprise || isEroded || tile.Data.ConquestState != TileState.FullyConquested
            || uiConquest.CurrentStageDifficulty == StageDifficulty.VeryHard);
        // The guard of an own base can be fought again.
        var canRepeat = !canFight && unit != null && row.TileType == ConquestTileType.Base;
        tileName.Text = ScreenLooks.Localize(row.TileNameLocalize);
        // Own land never has a barrier; an empty text stands for none.
        var barrier = isOwn ? "" : BarrierOf(tile.Data);
        // A barrier changes only the dimmed signs and the state text. Which buttons are active is
        // decided below without it.
        conquestDimmed.SetActive(barrier != "");
        attackDimmed.SetActive(barrier != "");
        // The first match wins: barrier, sudden event, erosion, then the owner. An own tile with
        // an enemy left from a partial conquest reads as partly taken, because that case is tested
        // before plain ownership.
        tileState.Text = barrier != "" ? barrier : ScreenLooks.Localize(isSurprise ? "UI_Conquest_State_Surprise"
            : isEroded ? "UI_Conquest_State_Flooded" : isOwn && canFight ? "UI_Conquest_State_Partly"
            : isOwn ? "UI_Conquest_State_Own" : unit != null ? "UI_Conquest_State_Enemy" : "UI_Conquest_State_Empty");
        AttackConquestButton.SceneObject.SetActive(canFight || canRepeat);
        TileConquestButton.SceneObject.SetActive(!isOwn && unit == null);
        ShowCost(conquestCost, conquestCostIcon, new ParcelInfo(row.ConquestCostType, row.ConquestCostId, row.ConquestCostAmount));
        // Without a unit the old attack cost stays in its label, but the attack button is hidden
        // then, since canFight and canRepeat both need a unit.
        if (unit != null)
            ShowCost(attackCost, attackCostIcon, Conquest.EntryCost(tile.Data, unit.ConquestUnitExcel, false));
        // Box and operation wait until no fight is open on the tile. A fight that can merely be
        // repeated doesn't hold them back, so an own base can offer attack and operation together.
        TreasureBoxButton.SceneObject.SetActive(isOwn && !canFight && tile.Data.ConquestObject != null);
        OperationButton.SceneObject.SetActive(isOwn && !canFight && row.TileType == ConquestTileType.Base && !uiConquest.IsMainStory);
        // The buttons are arranged after their visibility is settled, and Place runs at once so
        // that the menu doesn't wait for the next LateUpdate to reach its new tile.
        choices.Arrange();
        SelectUI.SetActive(true);
        Place();
    }

    private static void ShowCost(Label amount, Sprite icon, ParcelInfo cost)
    {
        amount.Text = $"{cost.Amount}";
        UIService.SetParcelInfoCostSprite(icon, cost);
    }

    /// <summary>Why it can't be taken yet, before the player prepares for it. Empty when nothing is in the way.</summary>
    private string BarrierOf(ConquestTile tile)
    {
        // A map that isn't there counts as out of reach, which also makes the use of Map below
        // valid.
        if (uiConquest.Map?.IsReachable(tile) != true)
            return ScreenLooks.Localize("UI_Conquest_State_Far");
        // The number goes into the text: with two still standing before the tile, the player reads
        // that two bar the way.
        var before = ConquestService.GetStandingBefore(uiConquest.Map.Data, uiConquest.CurrentStageDifficulty, Conquest.ConquestedTileDBs, tile).Count();
        return before == 0 ? "" : ScreenLooks.Localize("UI_Conquest_State_Barred", before);
    }

    /// <summary>
    /// With false, the menu closes but the screen keeps its selection.
    /// </summary>
    public void CloseSelectUI(bool unSelectTile)
    {
        SelectUI.SetActive(false);
        center = null;
        if (unSelectTile)
            uiConquest.UnselectTileVisual();
    }

    private void Act(Action<UIConquest, ConquestTile> action)
    {
        if (center == null)
            return;
        // The tile has to be read before the menu closes, because CloseSelectUI clears center and
        // Tile would then fail on null.
        var tile = Tile;
        CloseSelectUI(true);
        action(uiConquest, tile);
    }

    private static bool IsReachable(UIConquest screen, ConquestTile tile)
    {
        // When the tile is out of reach the player is told here, so callers only have to return.
        if (screen.Map?.IsReachable(tile) == true)
            return true;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.Initialize(ScreenLooks.Localize("UI_CONQUESTTILESELECT_IMPOSSIBLE_INFO_TEXT", screen.LocalizeTile), null));
        return false;
    }

    private static void Buy(UIConquest screen, ConquestTile tile)
    {
        if (!IsReachable(screen, tile))
            return;
        var row = tile.ConquestTileExcel;
        var cost = new ParcelInfo(row.ConquestCostType, row.ConquestCostId, row.ConquestCostAmount);
        // Nothing is asked when the cost can't be paid. The request itself goes out only from Ask,
        // after the player agrees.
        if (!ConquestContentObject.CanPay(cost))
            return;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(ScreenLooks.Localize("UI_CONQUESTBASE_NORMALTILE_TEXT",
            DataManager.Need<LocalizeEtcData>().GetName(cost.Key.Type, cost.Key.Id), cost.Amount), Ask, null));

        void Ask()
        {
            // The main story has a request type of its own, with the same three values.
            if (screen.IsMainStory)
                NetworkTaskManager.Send(new ConquestMainStoryNormalConquerNetworkTask
                {
                    EventContentId = screen.ConquestEventContentId,
                    StageDifficulty = screen.CurrentStageDifficulty,
                    TileUniqueId = tile.TileUniqueId
                });
            else
                NetworkTaskManager.Send(new ConquestNormalConquerNetworkTask
                {
                    EventContentId = screen.ConquestEventContentId,
                    StageDifficulty = screen.CurrentStageDifficulty,
                    TileUniqueId = tile.TileUniqueId
                });
        }
    }

    private static void Attack(UIConquest screen, ConquestTile tile)
    {
        if (!IsReachable(screen, tile))
            return;
        // An eroded tile gets its own popup; other fights go through the usual entry.
        if (tile.HasErosionEnemy)
            UIManager.Instance.OpenAsync<UIPopup_Conquest_RemoveErosionUnit>(popup => popup.SetData(screen, tile));
        else
            UIPopup_ConquestBattleEnter.Open(screen, tile);
    }

    private static void TakeBox(UIConquest screen, ConquestTile tile)
    {
        // Looks for a living treasure box on this very tile, and sends nothing if there is none.
        // The request names the box by its own id, not by the tile.
        if (Conquest.ConquestObjectDBs?.Find(thing => thing is ConquestTreasureBoxDB { IsAlive: true }
            && thing.TileUniqueId == tile.TileUniqueId) is ConquestEventObjectDB box)
            NetworkTaskManager.Send(new ConquestTakeEventObjectNetworkTask
            {
                EventContentId = screen.ConquestEventContentId,
                ConquestObjectDBId = box.ConquestObjectDBId
            });
    }

    protected override void LateUpdate() => Place();

    private void Place()
    {
        // Open and LateUpdate both come here, and a closed menu has no tile to follow.
        if (center == null || camera == null)
            return;
        var place = InWindow(UIService.WorldToUIPoint(center.Transform.Position, camera));
        if (place != Transform.Position)
            Transform.Position = place;
    }

    /// <summary>Beside a tile at the edge, all choices can still be reached.</summary>
    private static Vector3 InWindow(Vector3 place)
    {
        if (InterfaceRoot.Current is not InterfaceRoot root)
            return place;
        var at = root.Transform.ToLocal(place);
        // Local coordinates count from the middle of the window. At a visible width of 1920 the
        // limit is 960 - 670 = 290, so a tile at 800 gets its menu at 290.
        at.X = Math.Min(at.X, root.VisibleWidth / 2 - reach.X);
        // The menu hangs downwards, so only its lower end is limited. At a visible height of 1080
        // the limit is 340 - 540 = -200, and a place at -400 is lifted to -200.
        at.Y = Math.Max(at.Y, reach.Y - root.VisibleHeight / 2);
        return root.Transform.ToWorld(at);
    }
}
