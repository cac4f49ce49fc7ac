/*
 * Runs a visit to the cafe from loading to leaving. Co_Loading resets the state, has the stage put
 * the room, and lets Enter pick up the room's terrain, loaders, camera and input handler;
 * furniture is awaited before students are started. OnOpened then fills labels and bubbles and
 * leads through the opening popups, and OnClosed saves the camera and drops the references to the
 * room. Those references are null between visits, so code that can run without a room has to ask
 * first. CurrentState and IsGiftListOpen steer both the panels below and the back key.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The player's own cafe: a room that she furnishes herself, and the students that come by.</summary>
public sealed partial class UICafe : UIBase, IScreenshotScreen
{
    private const string Room = "Cafe/Cafe3D";

    /// <summary>Metres from which the room is heard.</summary>
    private const float EarDistance = 12;

    /// <summary>Share of the picture's height that the buttons at the bottom cover.</summary>
    private const float AboveButtons = 0.17f;

    [Bind] public ZorvButton startPlaceModeButton = null!;
    [Bind] public ZorvButton endPlaceModeButton = null!;
    [Bind] public ZorvButton givePresentButton = null!;
    [Bind] public ZorvButton closePresentList = null!;
    [Bind] public ZorvButton inventoryButton = null!;
    [Bind] public ZorvButton presetButton = null!;
    [Bind] public ZorvButton storeAllButton = null!;
    [Bind] public ZorvButton cafeInfoButton = null!;
    [Bind] public ZorvButton cafeCurrencyStackButton = null!;
    [Bind] public ZorvButton goToScreenShot = null!;
    [Bind] public Label cafeComfortLabel = null!;
    [Bind] public Label cafeCurrencyStackRatioLabel = null!;
    [Bind] public SceneObject cafeCurrentStack_CanReceive = null!;
    [Bind] public SceneObject cafeCurrentStack_IsMax = null!;
    [Bind] public SceneObject cafeRankUpRedDot = null!;
    [Bind] public UICafeBottomCenterMenu bottomCenterMenu = null!;
    [Bind] public UICafePresentList presentList = null!;
    [Bind] public UICafeTimers timer = null!;
    [Bind] public UILobbyScreenshotMode ScreenshotMode = null!;

    private ScreenStage stage = null!;
    /// <summary>
    /// Doubles as the sign that a room is there: OnOpened and the camera methods ask this field
    /// before they touch anything in the room.
    /// </summary>
    private CafeTerrain? terrain;
    private CafeFurnitureLoader? furnitureLoader;
    private CafeCharacterLoader? characterLoader;
    private FurnitureInteractionPopulator interactionPopulator = null!;
    /// <summary>
    /// The latest greeting that was sent. It is kept only to ask whether its answer is still
    /// awaited.
    /// </summary>
    private CafeInteractionWithCharacterNetworkTask? greeting;
    /// <summary>
    /// The one touch that waits for the panels. A newer touch stops it.
    /// </summary>
    private Routine? clicked;

    /// <summary>
    /// The way into the room for the bottom menu and the gift slots. Null until Enter has run and
    /// again after OnClosed, so callers use it with a null check.
    /// </summary>
    public CafeInputHandler? InputHandler { get; private set; }

    private static CafeInfoComponent Cafe => ZorvAccount.Instance.CafeInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        stage = AddComponent<ScreenStage>();
        interactionPopulator = AddComponent<FurnitureInteractionPopulator>();
        MakeBubbles();
        OnClick(startPlaceModeButton, OnClickStartPlaceMode);
        OnClick(endPlaceModeButton, OnClickEndPlaceMode);
        OnClick(givePresentButton, OnClickGivePresent);
        OnClick(closePresentList, OnClickCloseGivePresent);
        OnClick(inventoryButton, static () => UIManager.Instance.OpenAsync<UIFurnitureInventory>(static screen => screen.SetData()));
        OnClick(presetButton, static () => UIManager.Instance.OpenAsync<UIPopup_CafePreset>());
        OnClick(storeAllButton, static () => UIManager.Instance.OpenMessagePopup("Alert_All_Back_To_FurnitureInventory", [],
            static () => NetworkTaskManager.Send<CafeRemoveAllFurnitureNetworkTask>()));
        cafeInfoButton.onClick.Add(OpenWithNews<UICafeInfoPopup>);
        cafeCurrencyStackButton.onClick.Add(OpenWithNews<UICafeCurrencyStackPopup>);
        goToScreenShot.onClick.Add(EnterScreenshotMode);
        this.Hear<CafeInfoSyncMessage>(OnCafeInfoSync);
        this.Hear<CloseFavorDirectingMessage>(message => OnMonologueFinish(message.Delay));
        this.Hear<RefreshCafeBubbleOrderMessage>(_ => areBubblesUnsorted = true);
    }

    /// <summary>While the panels below change, the latest touch waits for them.</summary>
    private void OnClick(ZorvButton button, Action action) => button.onClick.Add(() =>
    {
        // The older touch is dropped even when the new one can act at once. Touch the gifts and
        // then the inventory while the panels change, and only the inventory opens.
        StopRoutine(clicked);
        if (CanHandleLeftBottomMenu())
            action();
        else
            clicked = StartRoutine(CoAct(button, action));
    });

    /// <summary>
    /// Asks again each frame until the panels are free. Button and input are then checked anew,
    /// because both may have changed during the wait; if either fails, the touch is dropped without
    /// a word.
    /// </summary>
    private IEnumerator CoAct(ZorvButton button, Action action)
    {
        while (!CanHandleLeftBottomMenu())
            yield return null;
        // The panel that it lies on may be gone by then.
        if (button.SceneObject.ActiveInHierarchy && UIManager.CanInputLayer.CanInput)
            action();
    }

    private void OpenWithNews<T>() where T : UIBase
    {
        // Comfort and till are computed anew at the touch, so the screen beneath the popup does
        // not keep the figures of the last refresh.
        RefreshCafeInfo();
        UIManager.Instance.OpenAsync<T>();
    }

    // Coming and going.

    public override IEnumerator Co_Loading()
    {
        // A visit may have ended in the middle of furnishing or giving, and these values would
        // carry that into the next one. They are reset before the room is put.
        CurrentState = CafeInputHandler.CafeInputState.Default;
        SelectedFurnitureServerId = FurnitureObject.InvalidId;
        IsGiftListOpen = false;
        yield return base.Co_Loading();
        // Enter leaves this field alone when it gets no room. Without the reset, the terrain of an
        // earlier load would pass for a new one in the check below.
        terrain = null;
        yield return stage.Put(Room, Enter);
        // Loading ends early without a room; OnOpened finds terrain null and tells the player.
        if (terrain == null || furnitureLoader == null || characterLoader == null)
            yield break;
        // The order counts: students start only once the furniture is ready, and the populator
        // gets both loaders before it attaches anyone to a piece.
        while (!furnitureLoader.IsReady)
            yield return null;
        characterLoader.InitializeCharacters();
        while (!characterLoader.IsReady)
            yield return null;
        interactionPopulator.SetLoaders(characterLoader, furnitureLoader);
        interactionPopulator.AttachCharacters();
        // The false stands for no selection, which agrees with the InvalidId set at the start.
        bottomCenterMenu.Arrange(CurrentState, false, IsGiftListOpen);
    }

    /// <summary>
    /// Handed to the stage as a callback. Co_Loading reads the fields set here right after its
    /// yield, so they must be filled by then.
    /// </summary>
    private void Enter(SceneObject? room)
    {
        if (room == null)
            return;
        terrain = room.GetComponentInChildren<CafeTerrain>();
        furnitureLoader = room.GetComponentInChildren<CafeFurnitureLoader>();
        characterLoader = room.GetComponentInChildren<CafeCharacterLoader>();
        InputHandler = room.GetComponentInChildren<CafeInputHandler>();
        // The camera is found even if its object is still switched off in the room.
        stage.Camera = room.GetComponentInChildren<Camera>(includeInactive: true)!;
        stage.Camera.CullingMask = Layers.All;
        stage.Camera.GetComponent<CafeCameraTranslate>()!.SetBoundaries(terrain!);
        // Has to follow the lines that set terrain and stage.Camera, since it returns at once
        // without a terrain and reads the zoom from that camera.
        SetCameraBySaveData();
        // Viewport places run from 0 to 1 across the picture, so a place is hidden when it is in
        // view but in the lowest 17 percent. (0.5, 0.1) is hidden, (0.5, 0.3) is not, and (1.2,
        // 0.1) is not either, being outside the picture. The camera is asked at each call, so the
        // answer follows its moves.
        characterLoader!.IsHidden = place => stage.Camera.WorldToViewport(place) is { X: > 0 and < 1, Y: > 0 and < AboveButtons };
        AudioListenerManager.Instance.SetListener(stage.Camera.Transform, terrain!.FurnitureRoot,
            AudioListenerManager.DefaultAnimateDuration, EarDistance);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (terrain == null)
        {
            // OnBack is handed to the popup as its callback, so the player leaves a screen that
            // has no room to show.
            UIManager.Instance.OpenMessagePopup("Alert_Cafe_NoRoom", [], OnBack);
            return;
        }
        characterLoader!.InitCharacterBubbles();
        SetFurnitureBubbles();
        RefreshCafeInfo();
        OnMonologueFinish(0);
        ShowBubbles();
        // A return refreshes what is shown above, but does not repeat the log entry or the opening
        // popups.
        if (isBack)
            return;
        UIManager.Instance.RecordLogEnterUI(Name);
        // Visitors, missing space and misplaced furniture are told in this order. Each step hands
        // the next one on as a callback, so that the popups do not all open at once.
        if (Cafe.ShowVisitors)
            UIManager.Instance.OpenAsync<UICafeVisitorPopup>(popup => popup.SetData(
                Cafe.GetVisitedCharacters().ConvertAll(static visitor => visitor.UniqueId), TryShowNoSpaceForVisitor));
        else
            TryShowNoSpaceForVisitor();
    }

    public override void OnBack()
    {
        Cafe.ClearTrophyHistory();
        base.OnBack();
    }

    /// <summary>The back key takes back one step: a piece that is moved, the furnishing, the gifts, and then the visit.</summary>
    public override void OnAndroidBackButton()
    {
        // From Edit with the gift list closed, the first press leads to EditReady, the second ends
        // the place mode, and the third goes to the base class.
        if (CurrentState == CafeInputHandler.CafeInputState.Edit)
            InputHandler?.CancelEdit(CafeInputHandler.CafeInputState.EditReady);
        else if (CurrentState == CafeInputHandler.CafeInputState.EditReady)
            OnClickEndPlaceMode();
        else if (IsGiftListOpen)
            OnClickCloseGivePresent();
        else
            base.OnAndroidBackButton();
    }

    /// <summary>The room itself goes with the stage.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        // Must run before terrain is cleared below, because SaveCamera writes nothing without it.
        SaveCamera();
        // Gift slots refuse a drag while IsGiveGiftProcessStarted is true, so a gift cut short by
        // leaving is ended here with no result.
        if (IsGiveGiftProcessStarted)
            OnGiveProcessEnd(null);
        // The cafe may have been left while the interface was hidden.
        body.SetActive(true);
        hiding = null;
        // A greeting still unanswered would otherwise block the first one of the next visit.
        greeting = null;
        terrain = null;
        InputHandler = null;
        furnitureLoader = null;
        characterLoader = null;
    }

    /// <summary>
    /// Takes the listener back from the room's camera, where Enter put it. At shutdown the manager
    /// may be gone before this screen, hence the question to IsAlive.
    /// </summary>
    protected override void OnDisable()
    {
        base.OnDisable();
        if (AudioListenerManager.IsAlive)
            AudioListenerManager.Instance.SetListenerAsUIMode(AudioListenerManager.DefaultAnimateDuration);
    }

    // The view is kept from visit to visit.

    public void SetCameraBySaveData()
    {
        if (terrain == null || stage.Camera.GetComponent<CameraZoom>() is not CameraZoom zoom)
            return;
        var view = ClientSaveDataRepository.Instance.Get<CafeCameraSaveData>();
        zoom.Zoom = view.ZoomValue ?? zoom.InitialZoom;
        // PosValue only tells whether a place was ever saved; the place itself is in X, Y and Z.
        // On a first visit it is null and the camera takes its initial position.
        if (view.PosValue != null)
            stage.Camera.Transform.LocalPosition = new(view.X, view.Y, view.Z);
        else
            stage.Camera.GetComponent<CafeCameraTranslate>()!.SetInitialWorldPos();
    }

    /// <summary>A piece that was taken out is seen above the panels: a room that was moved away comes back.</summary>
    public void LookAt(FurnitureVisual piece)
    {
        // A piece well inside the picture leaves the view as it is: (0.5, 0.5) changes nothing,
        // while (0.5, 0.1) is too low and resets zoom and position. The view goes back to its
        // start and is not centred on the piece.
        var place = stage.Camera.WorldToViewport(piece.Transform.Position);
        if (place.X is > 0.08f and < 0.92f && place.Y is > 0.25f and < 0.95f || stage.Camera.GetComponent<CameraZoom>() is not CameraZoom zoom)
            return;
        zoom.Zoom = zoom.InitialZoom;
        stage.Camera.GetComponent<CafeCameraTranslate>()!.SetInitialWorldPos();
    }

    private void SaveCamera()
    {
        if (terrain == null || stage.Camera.GetComponent<CameraZoom>() is not CameraZoom zoom)
            return;
        var view = ClientSaveDataRepository.Instance.Get<CafeCameraSaveData>();
        // Local, because SetCameraBySaveData writes the same values back as a local position.
        var place = stage.Camera.Transform.LocalPosition;
        view.ZoomValue = zoom.Zoom;
        view.PosValue = true;
        view.X = place.X;
        view.Y = place.Y;
        view.Z = place.Z;
        view.Save();
    }

    // What the room has to tell when it is entered.

    public void TryShowNoSpaceForVisitor()
    {
        if (characterLoader == null)
            return;
        // No complaint is made when every student found a place or nobody came; the furniture
        // check follows either way.
        if (characterLoader.AllCharacterLoaded || Cafe.GetVisitedCharacters().Count == 0)
            TryShowFurnitureWarnings();
        else
            UIManager.Instance.OpenMessagePopup("Alert_Cafe_Visit_NoSpace", [], TryShowFurnitureWarnings);
    }

    private void TryShowFurnitureWarnings()
    {
        // The last step of the opening chain. A missing loader, a null list and an empty one all
        // end it quietly.
        if (furnitureLoader != null && furnitureLoader.GetMisplaced() is { Count: > 0 } misplaced)
            UIManager.Instance.OpenAsync<UIPopup_FurnitureRemove>(popup => popup.SetData(misplaced));
    }

    // Comfort and till.

    public void RefreshCafeInfo()
    {
        cafeComfortLabel.Text = Cafe.GetCurrentComfort().ToString("N0", CultureInfo.InvariantCulture);
        // Cut to a tenth of a percent and not rounded, so the till never reads full too early:
        // 0.9996 becomes 0.999 and shows 99.9%.
        var ratio = MathF.Truncate(Cafe.GetCurrentCurrencyRatio() * 1000) / 1000;
        cafeCurrencyStackRatioLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{ratio * 100:0.0}%");
        // The two marks exclude each other. At 0.001 or less neither is on, so the first mark
        // appears at 0.002, shown as 0.2%.
        cafeCurrentStack_CanReceive.SetActive(ratio is > 0.001f and < 1);
        cafeCurrentStack_IsMax.SetActive(ratio >= 1);
        cafeRankUpRedDot.SetActive(RedDotService.CanCafeRankUp());
    }

    private void OnCafeInfoSync(CafeInfoSyncMessage message)
    {
        RefreshCafeInfo();
        if (message.OnCafeRankUp)
            timer.OnCafeRankChanged();
    }

    public void OnCloseCafeInfoPopup() => timer.OnCloseCafeInfoPopup();

    // Greetings.

    /// <summary>One at a time. However one ends, the next may follow.</summary>
    public bool TryRequestInteraction(long uniqueId)
    {
        // The pattern is false for null, so the first greeting of a visit passes. True as a result
        // means that the request was sent, not that it was answered.
        if (greeting is { IsDone: false })
            return false;
        greeting = NetworkTaskManager.Send(new CafeInteractionWithCharacterNetworkTask { UniqueId = uniqueId });
        return true;
    }

    public override void SampleLoading() => SampleCafe.Fill();
}
