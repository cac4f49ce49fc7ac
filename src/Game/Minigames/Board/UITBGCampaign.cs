/*
 * Runs the screen of the hexagonal board. Loading builds the map and sets the camera, and OnOpened
 * then fills in the titles or, without a map, shows a message that leads back. A tap becomes a
 * cell, then a list of steps, then a move request to the shared TBGTask, with a question first if
 * the goal costs something. The task's refresh event leads to RefreshState, which redraws pieces,
 * ways and panels from the save and opens or refills the encounter popup. When a map is cleared,
 * the screen is closed and opened again.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Minigames;

/// <summary>The board of the dice journey: the player taps where to go, and what her team meets comes as a popup.</summary>
public sealed class UITBGCampaign : UIBase
{
    private const float ListenerMove = 0.2f, HearingDistance = 12;

    /// <summary>What a board needs around it: the heads of its last row, the things beside it, and the shares of head and panels.</summary>
    private const float FigureHeight = 1.6f, SideWidth = 7.4f, PanelShare = 0.33f;

    private const long SampleEvent = 81503;
    private const int SampleSeed = 5;

    [Bind] public UITBGEchelonInfo EchelonInfo = null!;
    [Bind] public UITBGPlayerHealth PlayerHealth = null!;
    [Bind] public UITBGItemInfo ItemInfo = null!;
    [Bind] public Label ThemaName = null!, ThemaGoal = null!;

    private HexaStage stage = null!;

    /// <summary>
    /// Null until loading has built it and again after closing. Taps and refreshes do nothing in
    /// that time.
    /// </summary>
    public TBGTileMapVisual? Map { get; private set; }

    /// <summary>The next picture shows where things are put down, in place of a game.</summary>
    internal static bool SamplesPlan { get; set; }

    private static TBGTask Task => TaskManager.Instance.GetOrAddTask<TBGTask>();

    public override List<string>? needStackUIs => [nameof(UILobby)];

    protected override void OnCreate()
    {
        base.OnCreate();
        stage = AddComponent<HexaStage>();
        // The table fills the picture.
        stage.Camera.Clear = CameraClear.Color;
        stage.Stage.Fingers.Tapped += Touch;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // The task outlives this screen. Each handler added here is removed in OnDisable, so that
        // a hidden screen does not react and none is added twice.
        Task.OnRefreshState += RefreshState;
        Task.OnClearThema += ClearThema;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Task.OnRefreshState -= RefreshState;
        Task.OnClearThema -= ClearThema;
        // The listener manager may be gone before this screen is, so it is asked for only while it
        // lives.
        if (AudioListenerManager.IsAlive)
            AudioListenerManager.Instance.SetListenerAsUIMode(ListenerMove);
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // The table may be loaded already by an earlier visit or by a sample, and is needed before
        // the map is built.
        if (!DataManager.Has<MiniGameTableBoardData>())
            DataManager.LoadDataFromAsset<MiniGameTableBoardData>();
        Map = null;
        EchelonInfo.Initialize();
        if (Task.ThemaInfo != null)
            PlayerHealth.Refresh();
        yield return UIManager.Instance.Open<UILoading>();
        // The loading screen is closed even if building the map throws, as it would otherwise stay
        // on top.
        try
        {
            yield return CoMakeMap();
        }
        finally
        {
            UIManager.Instance.Close<UILoading>();
        }
    }

    private IEnumerator CoMakeMap()
    {
        // Without map data nothing is made and Map stays null, which OnOpened tells the player. A
        // plan picture skips the saved game, and its flag is reset below so that it holds for one
        // map.
        if (Task.ThemaInfo?.HexaMapData is TBGHexaMapData data)
            yield return TBGTileMapVisual.MakeHexaTileMap(data, !SamplesPlan, stage.LayGround(), made => Map = made);
        if (Map == null)
            yield break;
        if (!SamplesPlan)
            yield return Map.InitializeWithSaveDB();
        SamplesPlan = false;
        InitCamera();
    }

    private void InitCamera()
    {
        var rows = ConstData.MinigameTBGData;
        var places = Map!.Data.Tiles.Where(static tile => tile.IsStandable()).Select(tile => Map.PlaceOf(tile.Location)).ToArray();
        // A small board comes near.
        var size = places.Length == 0 ? default : places.Aggregate(Vector3.Max) - places.Aggregate(Vector3.Min);
        // The height the view must cover. The height is divided by the share the panels leave
        // free, and the width is turned into a height at 16:9. A board 10 wide and 6 high gives
        // 7.6 / 0.67, about 11.3, against 17.4 * 9 / 16, about 9.8, so the height decides; at 16
        // wide the width does, with about 13.2.
        var wanted = Math.Max((size.Y + FigureHeight) / (1 - PanelShare), (size.X + SideWidth) * 9 / 16);
        // The default zoom is the upper bound: a large board does not push the lens beyond it.
        stage.SetLens(rows.CameraZoomMin, rows.CameraZoomMax, Math.Min(rows.CameraZoomDefault, HexaStage.LensFor(wanted)), rows.CameraAngle);
        var middle = stage.SetLimits(places, new Vector4(rows.ConquestMapBoundaryOffsetLeft, rows.ConquestMapBoundaryOffsetBottom,
            rows.ConquestMapBoundaryOffsetRight, rows.ConquestMapBoundaryOffsetTop),
            shift: new Vector2(rows.ConquestMapCenterOffsetX, rows.ConquestMapCenterOffsetY));
        stage.Mover.SetPos(middle, false);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Nothing below works without a map. The message's button leads back out of the screen.
        if (Map == null)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("TBG_No_Map", OnBack));
            return;
        }
        AudioListenerManager.Instance.SetListener(stage.Camera.Transform, Map.Transform, ListenerMove, HearingDistance);
        ThemaName.Text = ScreenLooks.Localize(Task.ThemaInfo!.ThemaNameLocalize);
        ThemaGoal.Text = ScreenLooks.Localize(Task.ThemaInfo.ThemaGoalLocalize);
        Task.RefreshState();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        Map = null;
    }

    /// <summary>Where a finger finds the cell.</summary>
    public Vector2 PixelOf(HexLocation cell) => stage.PixelOf(Map!.PlaceOf(cell));

    /// <summary>What lies below the piece is taken by a step aside, where nothing waits, and back.</summary>
    private List<HexLocation>? StepsTo(HexLocation cell)
    {
        var map = TBGTask.SaveDB.CurrentMap!;
        // The usual case: the known way to the cell, or null if it can't be reached. Only the
        // player's own cell with something waiting on it goes on below.
        if (cell != TBGTask.SaveDB.Player.Location || !map.TryActiveGetInteractableObjectFromTile(cell, out _))
            return Map!.MovementMap.GetValueOrDefault(cell);
        // Takes a way of one step to a neighbour with nothing to interact with, and adds the own
        // cell: from A with a free neighbour B the steps are B, A. The result is a new list, so
        // the movement map stays unchanged. Null if no such neighbour exists.
        return Map!.MovementMap.Values.Where(way => way.Count == 1 && !map.TryActiveGetInteractableObjectFromTile(way[0], out _))
            .Select(way => way.Append(cell).ToList()).FirstOrDefault();
    }

    private void Touch(Vector2 pixel)
    {
        // A tap is dropped without a word if there is no map, no move is allowed, it hits no cell,
        // or no way leads there.
        if (Map == null || !Task.CanMove || stage.CellAt(pixel) is not HexLocation cell || StepsTo(cell) is not List<HexLocation> steps)
            return;
        // Only the goal is asked for its price, not the cells on the way. Without an active object
        // that wants payment, the fee is null and the move goes out at once.
        var fee = TBGTask.SaveDB.CurrentMap!.TryGetObjectFromTile(cell, out var found) && found is { Activated: true, ShouldPayEncounterCost: true }
            ? found.ObjectInfo?.Cost : null;
        if (fee == null)
        {
            Task.RequestMove(steps);
            return;
        }
        // The exact amount is enough: with a fee of 10, owning 10 leads to the question and 9 to
        // the explanation.
        if (ZorvAccount.Instance.GetCurrentAssetCount(fee) < fee.Amount)
        {
            MissingCost.Explain(fee);
            return;
        }
        var question = ScreenLooks.Localize("UI_CONQUESTBASE_NORMALTILE_TEXT",
            DataManager.Need<LocalizeEtcData>().GetName(fee), fee.Amount);
        // The steps found at the tap are kept for the answer. Only OK sends them.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(question, () => Task.RequestMove(steps), null));
    }

    private void RefreshState()
    {
        if (Map == null || !UIManager.Instance.IsOpened<UITBGCampaign>())
            return;
        var popup = UIManager.Instance.GetOpened<UIPopup_TBGIncounter>();
        // While dice fly, the board and panels keep their old state, so the result is not given
        // away early. This method is handed over as the callback and runs again after the landing.
        if (popup != null && popup.IsThrowing(RefreshState))
            return;
        Map.ClearObjects();
        Map.SetPlayerPosition();
        // Old ways are dropped even if no move is allowed. The movement map is then empty, and
        // StepsTo finds nothing.
        Map.ClearMovementMap();
        if (Task.CanMove)
            Map.BuildMovementMap();
        EchelonInfo.Refresh();
        PlayerHealth.Refresh();
        ItemInfo.Refresh();
        // An open popup gets the encounter even when it is null, because that is how it learns of
        // the end. A new one opens only in the encounter state.
        if (popup != null)
            popup.SetData(TBGTask.SaveDB.Encounter);
        else if (Task.State == TBGTask.TBGState.Encounter)
            UIManager.Instance.OpenAsync<UIPopup_TBGIncounter>(opened => opened.SetData(TBGTask.SaveDB.Encounter));
    }

    /// <summary>Another map stands there now: the screen is built anew, behind a fade.</summary>
    private void ClearThema() => UIManager.Instance.StartRoutine(ReEnterTBGCampaign());

    private static IEnumerator ReEnterTBGCampaign()
    {
        // Static and run by the manager, since this screen is closed halfway through. Input is
        // held during the fade only, and the old screen goes after it, so that the change is not
        // seen.
        UIManager.Instance.Close<UIPopup_TBGIncounter>();
        using (InputProtecter.Hold(InputLayer.Temp1))
            yield return UIManager.Instance.CoFadeInOrOut(false, null);
        UIManager.Instance.Close<UITBGCampaign>();
        yield return UIManager.Instance.Open<UITBGCampaign>();
    }

    /// <summary>Asks for the board, then opens it. What can't be played is told by the refusal.</summary>
    public static void Enter(long eventContentId)
    {
        // Set before the request goes out. The screen opens only from the callback of the sync.
        Task.EventContentId = eventContentId;
        Task.RequestSync(static () => UIManager.Instance.OpenAsync<UITBGCampaign>());
    }

    public override void SampleLoading() => FillSample();

    /// <summary>A board on its way, for pictures.</summary>
    internal static void FillSample()
    {
        SampleAccount.Fill();
        if (!DataManager.Has<MiniGameTableBoardData>())
            DataManager.LoadDataFromAsset<MiniGameTableBoardData>();
        Task.EventContentId = SampleEvent;
        // The fixed seed makes the same board each time. The player is read after this line,
        // because the new save brings a player of its own.
        ZorvAccount.Instance.TBGObject.SaveDB = TBGBoardSaveDB.CreateNewBoard(new PseudoRandom(SampleSeed), 1, SampleEvent)!;
        var player = TBGTask.SaveDB.Player;
        player.HitPoint = 4;
        player.Items = [new() { UniqueId = 11 }, new() { UniqueId = 13 }];
        player.ItemEffects =
        [
            new()
            {
                // This effect belongs to item 14, which is not among the items 11 and 13 above, so
                // the picture shows an effect without its item.
                ItemUniqueId = 14,
                ItemType = TBGItemType.Defence,
                EffectType = TBGItemEffectType.TemporaryContinuation,
                RemainEncounterCounter = 1,
            },
        ];
    }
}
