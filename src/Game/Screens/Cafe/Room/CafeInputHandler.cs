/*
 * Turns one-finger touches into actions in the cafe room, and runs the choosing and moving of
 * furniture as a small set of states. Update sends each phase of a touch to Press, Drag or
 * Release, and these cast rays through Look, which refills one shared list of hits. The chosen
 * piece is kept as a server id and looked up afresh in CafeFurnitureLoader, which does the actual
 * placing. Putting a piece down runs a coroutine that waits for the server before the state moves
 * on. RefreshEditControl then shows the state on the cafe screen.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>What a finger does in the room: it greets students, opens what furniture offers, and moves pieces about.</summary>
public sealed class CafeInputHandler : Behaviour
{
    public enum CafeInputState
    {
        /// <summary>The cafe is looked at.</summary>
        Default,
        GiveGift,

        /// <summary>A piece may be chosen.</summary>
        EditReady,

        /// <summary>The chosen piece is being moved.</summary>
        Edit,
    }

    /// <summary>
    /// Look empties and refills this for each ray, so a second Look or a TryGetTile overwrites it.
    /// Take what is needed from it before casting again.
    /// </summary>
    private readonly List<RayHit> hits = [];
    private CafeFurnitureLoader objectLoader = null!;
    private CafeTerrain terrain = null!;
    /// <summary>
    /// InvalidId stands for no choice. Writing the field directly skips the notice to the loader
    /// that the property gives.
    /// </summary>
    private long selectedFurniture = FurnitureObject.InvalidId;
    private Vector2 start;
    /// <summary>
    /// The nearest collider when the finger came down. Release compares it with the nearest one at
    /// the end to tell a tap.
    /// </summary>
    private Collider? pressed;
    private Vector3 lastTile;
    private bool isInRoom, isFromInventory;

    public CafeInputState CurrentState { get; private set; }

    public bool IsMovingFurniture { get; private set; }

    private static UICafe? UICafe => UIManager.Instance.GetOpened<UICafe>();

    /// <summary>
    /// False as well while no cafe screen is open, since the pattern doesn't match null.
    /// </summary>
    public bool CanTranslateCamera => !IsMovingFurniture && UICafe is { IsGiveGiftProcessStarted: false };

    protected override void OnCreate()
    {
        terrain = Transform.Parent!.SceneObject.GetComponentInChildren<CafeTerrain>(includeInactive: true)!;
        objectLoader = terrain.GetComponent<CafeFurnitureLoader>()!;
        this.Hear<CafeRemoveFurnitureResponseMessage>(OnRemoved, evenHidden: true);
        this.Hear<TryFurniturePlaceMessage>(message => TryDeployFurnitureFromInventory(message.FurnitureId), evenHidden: true);
    }

    protected override void OnDisable() => EndTouch();

    // What is chosen.

    public long SelectedFurniture
    {
        get => selectedFurniture;
        set
        {
            // Choosing the same piece again does nothing, not even a refresh, so SetInputState has
            // to refresh by itself when nothing was chosen.
            if (selectedFurniture == value)
                return;
            objectLoader.OnChangeSelectedFurniture(selectedFurniture, value);
            selectedFurniture = value;
            RefreshEditControl();
        }
    }

    private FurnitureVisual? Selected => objectLoader.FindVisual(selectedFurniture);

    public bool CanPut => Selected is { IsOkToPlace: true };

    public bool IsTemporaryFurniture(long serverId) => objectLoader.FindVisual(serverId) is { IsTemporary: true };

    public bool CanRotate(long serverId) => objectLoader.FindVisual(serverId) is { FurnitureObject.CanRotate: true };

    public void RefreshEditControl() => UICafe?.RefreshInfoWidget(CurrentState, selectedFurniture, Selected?.FurnitureObject.Name ?? "");

    private void Change(CafeInputState state)
    {
        CurrentState = state;
        RefreshEditControl();
    }

    /// <summary>Nothing is chosen any more.</summary>
    public void SetInputState(CafeInputState state)
    {
        // Set before the choice is cleared, so that the refresh in the SelectedFurniture setter
        // already shows the new state.
        CurrentState = state;
        if (selectedFurniture == FurnitureObject.InvalidId)
            RefreshEditControl();
        SelectedFurniture = FurnitureObject.InvalidId;
    }

    // Moving a piece.

    /// <summary>Begins to move the chosen piece, or leaves it where it stands now, as far as it may stay there.</summary>
    public void ToggleEditMode()
    {
        if (Selected is not FurnitureVisual piece)
            return;
        // Outside Edit the move begins. Within Edit, a piece that may not stay where it is leaves
        // everything as it was, and the move goes on. A temporary piece is deployed, and one that
        // already stood in the room is relocated.
        if (CurrentState != CafeInputState.Edit)
        {
            objectLoader.EditStart(selectedFurniture);
            Change(CafeInputState.Edit);
        }
        else if (objectLoader.CanDeployAsset(piece))
        {
            objectLoader.EditFinish();
            StartRoutine(piece.IsTemporary ? CoDeploy(piece) : CoRelocate(piece));
        }
    }

    public void RotateFurniture()
    {
        objectLoader.RotateFurniture(selectedFurniture);
        UICafe?.RefreshVerdict();
    }

    private void MoveTo(Vector3 tile)
    {
        objectLoader.MoveByLocalPosition(selectedFurniture, tile);
        UICafe?.RefreshVerdict();
    }

    /// <summary>The room follows the server's answer: a piece that was refused goes back to where it came from.</summary>
    private IEnumerator CoDeploy(FurnitureVisual piece)
    {
        // Held until the coroutine ends, so the wait for the server is covered whichever way it is
        // answered.
        using var hold = InputProtecter.Hold(InputLayer.Network);
        // Taken before the wait, so that the answer is applied to the piece that was sent,
        // whatever is chosen by then.
        var id = piece.ServerId;
        var deploy = NetworkTaskManager.Send(new CafeDeployFurnitureNetworkTask { FurnitureDBToDeploy = piece.FurnitureObject.ToDB() });
        yield return deploy;
        if (deploy.IsAnswered)
        {
            SoundManager.Instance.PlayUISound("CAFE_PUT");
            objectLoader.OnDeployConfirmed(id, deploy.NewServerId);
        }
        else
        {
            objectLoader.Restore(id);
        }
        // The field is written, not the property: the loader has just dealt with this id and isn't
        // told of a change of choice. Change then does the one refresh.
        selectedFurniture = FurnitureObject.InvalidId;
        Change(CafeInputState.Default);
        if (deploy.IsAnswered && isFromInventory)
            UIManager.Instance.OpenAsync<UIFurnitureInventory>();
    }

    private IEnumerator CoRelocate(FurnitureVisual piece)
    {
        using var hold = InputProtecter.Hold(InputLayer.Network);
        var id = piece.ServerId;
        var relocate = NetworkTaskManager.Send(
            new CafeRelocateFurnitureNetworkTask { FurnitureDBToRelocate = piece.FurnitureObject.ToDB() });
        yield return relocate;
        if (relocate.IsAnswered)
            SoundManager.Instance.PlayUISound("CAFE_PUT");
        // Called for either answer; only the sound depends on it. The choice is kept, so the same
        // piece can be moved again from EditReady.
        objectLoader.Restore(id);
        Change(CafeInputState.EditReady);
    }

    public void CancelEdit(CafeInputState nextState)
    {
        if (Selected is not FurnitureVisual piece)
            return;
        objectLoader.EditFinish();
        // Asked before Restore, which may take a temporary piece out of the room. Such a piece
        // can't stay chosen, so even CancelEdit(EditReady) then ends in Default with nothing
        // chosen.
        var isGone = piece.IsTemporary;
        objectLoader.Restore(selectedFurniture);
        if (isGone || nextState == CafeInputState.Default)
            SetInputState(CafeInputState.Default);
        else
            Change(nextState);
    }

    /// <summary>The whole room is about to be built anew.</summary>
    public void Abandon()
    {
        // Must run while the chosen piece can still be found, or its colliders couldn't be
        // switched on again. The loader therefore calls Abandon before it clears its table.
        EndTouch();
        if (CurrentState == CafeInputState.Edit)
            CancelEdit(CafeInputState.Default);
        else if (CurrentState != CafeInputState.Default)
            SetInputState(CafeInputState.Default);
    }

    public void RemoveSelectedFurniture()
    {
        // Only asks the server. The piece leaves the room in OnRemoved, once the answer has come
        // without an error.
        if (Selected != null)
            NetworkTaskManager.Send(new CafeRemoveFurnitureNetworkTask { RemovedServerIds = [selectedFurniture] });
    }

    private void OnRemoved(CafeRemoveFurnitureResponseMessage message)
    {
        if (message.Error != WebAPIErrorCode.None)
            return;
        // Settled before the loop takes pieces away. Removing others leaves the state and the
        // choice alone.
        var isSelected = message.RemovedServerIds.Contains(selectedFurniture);
        foreach (var id in message.RemovedServerIds)
            objectLoader.ConfirmRemoveFurniture(id);
        if (isSelected)
            SetInputState(CafeInputState.EditReady);
    }

    public void TryDeployFurnitureFromInventory(long furnitureId)
    {
        if (CurrentState == CafeInputState.Edit)
            CancelEdit(CafeInputState.EditReady);
        objectLoader.TakeOutFurnitureFromInventory(furnitureId, id =>
        {
            // InvalidId means that no piece was taken out; the screen is refreshed and no move
            // begins.
            if (id == FurnitureObject.InvalidId)
            {
                RefreshEditControl();
                return;
            }
            isFromInventory = true;
            // The state comes first, so that the refresh caused by setting SelectedFurniture
            // already shows Edit.
            CurrentState = CafeInputState.Edit;
            SelectedFurniture = id;
            UICafe?.LookAt(Selected!);
        });
    }

    // Fingers.

    protected override void Update()
    {
        // The list pattern wants exactly one touch. A second finger therefore ends a drag, and the
        // piece stays on the last tile it reached. A missing screen counts as not allowed, because
        // null isn't true.
        if (UICafe?.CanHandleLeftBottomMenu() != true || !InterfaceInput.IsAllowed || Input.Touches is not [var finger])
        {
            EndTouch();
            return;
        }
        switch (finger.Phase)
        {
            case TouchPhase.Began:
                Press(finger.Position);
                break;
            case TouchPhase.Ended:
                Release(finger.Position);
                break;
            case TouchPhase.Canceled:
                EndTouch();
                break;
            // Takes the remaining phases, but only while a piece is held; otherwise they pass
            // without effect.
            case var _ when IsMovingFurniture:
                Drag(finger.Position);
                break;
        }
    }

    /// <summary>However a touch ends, the piece under it can be touched again.</summary>
    private void EndTouch()
    {
        // The colliders were switched off in Press. Without a drag this only clears fields, so it
        // may be called at any time and repeatedly.
        if (IsMovingFurniture)
            Selected?.SetColliders(true);
        IsMovingFurniture = false;
        isInRoom = false;
        pressed = null;
    }

    private void Press(Vector2 pixel)
    {
        EndTouch();
        start = pixel;
        isInRoom = !StageFingers.IsOverWidget(pixel);
        if (!isInRoom || !Look(pixel))
            return;
        // Kept now because TryGetTile below refills the hits. A drag begins only in Edit, and only
        // if the nearest collider belongs to the chosen piece.
        pressed = hits[0].Collider;
        if (CurrentState != CafeInputState.Edit || Selected is not FurnitureVisual piece
            || pressed.GetComponentInParent<FurnitureVisual>() != piece)
            return;
        // The tiles below it are what it is moved over.
        piece.SetColliders(false);
        IsMovingFurniture = true;
        // Remembers the tile under the finger, so the piece doesn't jump there at once but moves
        // when the finger reaches another tile.
        TryGetTile(pixel, out lastTile);
    }

    private void Drag(Vector2 pixel)
    {
        // Exact comparison works because TileAt snaps to the middle of a cell: with cells of 0.6,
        // x at 0.7 and at 1.1 both give 0.9.
        if (StageFingers.IsOverWidget(pixel) || !TryGetTile(pixel, out var tile) || tile == lastTile)
            return;
        lastTile = tile;
        MoveTo(tile);
    }

    private void Release(Vector2 pixel)
    {
        // Copied because EndTouch clears both fields before the tap is judged.
        var (wasInRoom, wasPressed) = (isInRoom && !StageFingers.IsOverWidget(pixel), pressed);
        // Needs no drag: in Edit, a touch that began in the room and lifts over a tile puts the
        // chosen piece there.
        if (wasInRoom && CurrentState == CafeInputState.Edit && TryGetTile(pixel, out var tile))
            MoveTo(tile);
        EndTouch();
        // The room goes with a finger that moves it: what lay under it still does.
        if (!wasInRoom || CurrentState == CafeInputState.Edit || Vector2.Distance(pixel, start) >= InterfaceInput.DragDistance
            || !Look(pixel) || hits[0].Collider != wasPressed)
            return;
        // A tap on something that belongs to no piece clears the choice. The collider can't be
        // null here, since it equals one that was just hit.
        if (CurrentState == CafeInputState.EditReady)
            SelectedFurniture = wasPressed!.GetComponentInParent<FurnitureVisual>()?.ServerId ?? FurnitureObject.InvalidId;
        else if (UICafe is { IsGiveGiftProcessStarted: false })
            Touch();
    }

    /// <summary>What is nearer: a student, or the foremost piece of furniture, if it offers something.</summary>
    private void Touch()
    {
        // Set at the first piece, after which further pieces are passed over but students are not.
        // With a plain table, a piece that offers something and a student in line, the student is
        // greeted.
        var isBehindPiece = false;
        foreach (var hit in hits)
        {
            if (hit.Collider.GetComponentInParent<CafeCharacter>() is CafeCharacter student)
            {
                student.OnClickCharacter();
                return;
            }
            if (isBehindPiece || hit.Collider.GetComponentInParent<FurnitureVisual>() is not FurnitureVisual piece)
                continue;
            isBehindPiece = true;
            if (piece.FunctionalFurniture == null)
                continue;
            piece.FunctionalFurniture.Execute();
            return;
        }
    }

    private CafeCharacter? FindStudent()
    {
        // Those that sit are hit on a bone.
        foreach (var hit in hits)
            if (hit.Collider.GetComponentInParent<CafeCharacter>() is CafeCharacter student)
                return student;
        return null;
    }

    /// <summary>All that lies under a finger, nearest first.</summary>
    private bool Look(Vector2 pixel)
    {
        // Emptied first, so that without a camera the answer is false and no earlier hits remain.
        hits.Clear();
        if (UIManager.Instance.CurrentCamera is Camera camera && camera != null)
            Physics.RaycastAll(camera.ScreenRay(pixel), hits);
        return hits.Count > 0;
    }

    private bool TryGetTile(Vector2 pixel, out Vector3 tile)
    {
        tile = default;
        if (!Look(pixel))
            return false;
        foreach (var hit in hits)
        {
            // Ground is what hangs directly under the terrain, so furniture in front of a tile is
            // passed over. The tile comes back in the room's own frame.
            if (hit.Collider.Transform.Parent != terrain.Transform)
                continue;
            tile = terrain.TileAt(hit.Collider, hit.Point);
            return true;
        }
        return false;
    }

    /// <summary>A gift was let go there.</summary>
    public void CheckCharacterForDragFinish(Vector2 pixel) => UICafe?.OnGiveProcessEnd(Look(pixel) ? FindStudent() : null);
}
