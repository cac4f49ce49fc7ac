/*
 * Shows the panel that fits the state of the cafe and passes the touches on its buttons to the
 * room. Arrange is given the state and switches the panels, with a clip for one that newly
 * appears. The buttons keep no reference to the room: each touch looks up the open cafe's input
 * handler and the selected piece afresh.
 */
namespace Zorv.Screens;

/// <summary>The panels at the lower edge of the cafe: its menu, the gifts, and what can be done with a piece of furniture.</summary>
public sealed class UICafeBottomCenterMenu : Behaviour
{
    [Bind] public SceneObject menu = null!;
    [Bind] public SceneObject gifts = null!;
    [Bind] public SceneObject placeMode = null!;
    [Bind] public SceneObject noFurniture = null!;
    [Bind] public SceneObject furnitureInfo = null!;
    [Bind] public SceneObject furnitureEdit = null!;
    [Bind] public Label infoLabel = null!;
    [Bind] public Label editLabel = null!;
    [Bind] public ZorvButton editButton = null!;
    [Bind] public ZorvButton infoButton = null!;
    [Bind] public ZorvButton storeButton = null!;
    [Bind] public ZorvButton cancelEditButton = null!;
    [Bind] public ButtonActivator rotateButton = null!;
    [Bind] public ZorvButton confirmEditmButton = null!;
    [Bind] public ObjectActivator putHere = null!;
    [Bind(Optional = true)] public ClipPlayer infoAni = null!;

    /// <summary>
    /// Null when no cafe is open or its room is not loaded; the buttons then do nothing.
    /// </summary>
    private static CafeInputHandler? Input => UIManager.Instance.GetOpened<UICafe>()?.InputHandler;

    /// <summary>Asked of the clip itself: a flag would stay when its screen goes.</summary>
    public bool IsPlayingInfoAni => ActiveAndEnabled && infoAni.IsPlaying();

    protected override void OnCreate()
    {
        editButton.onClick.Add(static () => Input?.ToggleEditMode());
        confirmEditmButton.onClick.Add(static () => Input?.ToggleEditMode());
        cancelEditButton.onClick.Add(static () => Input?.CancelEdit(CafeInputHandler.CafeInputState.EditReady));
        rotateButton.onClick.Add(static () => Input?.RotateFurniture());
        infoButton.onClick.Add(static () =>
        {
            // The piece is looked up at the touch, so nothing opens when none is selected.
            if (Chosen is FurnitureObject piece)
                UIManager.Instance.OpenAsync<UIFurnitureDetail>(popup => popup.SetData(piece));
        });
        storeButton.onClick.Add(static () =>
        {
            if (Chosen is FurnitureObject piece)
                UIManager.Instance.OpenMessagePopup("Alert_Back_To_FurnitureInventory", [piece.Name],
                    static () => Input?.RemoveSelectedFurniture());
        });
    }

    /// <summary>
    /// Without an input handler the id 0 is looked up. Callers test the result for null before
    /// using it.
    /// </summary>
    private static FurnitureObject? Chosen => ZorvAccount.Instance.FurnitureInventory.Find(Input?.SelectedFurniture ?? 0);

    public void SetFurniture(string name, bool canRotate)
    {
        // The info and the edit panel each have a label. Both are filled, since Arrange can swap
        // the panels without a new call here.
        infoLabel.Text = name;
        editLabel.Text = name;
        rotateButton.IsActive = canRotate;
    }

    /// <summary>Shows the panels of a state; the one that is new comes in.</summary>
    public void Arrange(CafeInputHandler.CafeInputState state, bool hasSelection, bool isGiftListOpen)
    {
        // In EditReady with a piece selected, placeMode and furnitureInfo are on and the rest is
        // off; without one, noFurniture takes the place of furnitureInfo. In Edit the selection is
        // not asked.
        var isWatching = state is CafeInputHandler.CafeInputState.Default or CafeInputHandler.CafeInputState.GiveGift;
        var isEditing = state == CafeInputHandler.CafeInputState.Edit;
        var isChoosing = state == CafeInputHandler.CafeInputState.EditReady;
        placeMode.SetActive(!isWatching);
        noFurniture.SetActive(isChoosing && !hasSelection);
        // The conditions of these four calls exclude each other, so one call of Arrange starts at
        // most one clip.
        Show(menu, isWatching && !isGiftListOpen, "UIAni_Cafe_EditMode_Close");
        Show(gifts, isWatching && isGiftListOpen, "UIAni_Cafe_GiveGift");
        Show(furnitureInfo, isChoosing && hasSelection, "UIAni_Cafe_EditMode_FurnitureInfo");
        Show(furnitureEdit, isEditing, "UIAni_Cafe_EditMode_FurnitureEdit");
    }

    private void Show(SceneObject panel, bool isShown, string clip)
    {
        // Arranging the same state again must not restart the clip.
        if (panel.ActiveSelf == isShown)
            return;
        panel.SetActive(isShown);
        // The panel is switched even while this object is inactive; only the clip is left out
        // then.
        if (isShown && ActiveAndEnabled)
            Utility.PlayAnimation(infoAni, clip, false);
    }
}
