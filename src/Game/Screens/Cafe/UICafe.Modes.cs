using System.Collections;

namespace Zorv.Screens;

// The cafe is looked at, furnished, or gifts are given; its screen shows what belongs to that.
public sealed partial class UICafe
{
    private readonly CafeGiveGiftProcess cafeGiveGiftProcess = new();
    private Routine? hiding;

    /// <summary>As the room's input had it when it was last shown.</summary>
    public CafeInputHandler.CafeInputState CurrentState { get; private set; }

    public long SelectedFurnitureServerId { get; private set; } = FurnitureObject.InvalidId;

    public bool IsGiftListOpen { get; private set; }

    /// <summary>The room is not to be touched while the panels below change.</summary>
    public bool CanHandleLeftBottomMenu() => !bottomCenterMenu.IsPlayingInfoAni;

    /// <summary>The room's input calls it whenever its state or its choice changes.</summary>
    public void RefreshInfoWidget(CafeInputHandler.CafeInputState state, long serverId, string furnitureName)
    {
        var (previous, hadSelection) = (CurrentState, SelectedFurnitureServerId != FurnitureObject.InvalidId);
        CurrentState = state;
        SelectedFurnitureServerId = serverId;
        var hasSelection = serverId != FurnitureObject.InvalidId;
        bottomCenterMenu.SetFurniture(furnitureName, InputHandler?.CanRotate(serverId) == true);
        RefreshVerdict();
        if (previous != state || hadSelection != hasSelection)
            bottomCenterMenu.Arrange(state, hasSelection, IsGiftListOpen);
        if (previous == state)
            return;
        var isWatching = state == CafeInputHandler.CafeInputState.Default;
        goToScreenShot.SceneObject.SetActive(isWatching);
        if (isWatching)
        {
            characterLoader?.ShowCharactersOnEditEnd(true);
            AttachCharacters();
            OnMonologueFinish(0);
        }
        else if (previous == CafeInputHandler.CafeInputState.Default)
        {
            CloseGiftList();
            HideStudents();
            SoundManager.Instance.StopVoice();
        }
    }

    /// <summary>A piece can be put down only where nothing else stands.</summary>
    public void RefreshVerdict() => bottomCenterMenu.putHere.IsActive = InputHandler is { CanPut: true };

    private void HideStudents()
    {
        StopMonologueTimer();
        UnattachCharacters();
        characterLoader?.HideCharactersOnEditStart();
        CloseFurnitureBubbles();
    }

    public void OnClickStartPlaceMode() => InputHandler?.SetInputState(CafeInputHandler.CafeInputState.EditReady);

    public void OnClickEndPlaceMode() => InputHandler?.Abandon();

    // Gifts.

    public bool IsGiveGiftProcessStarted => cafeGiveGiftProcess.IsStarted;

    public void OnClickGivePresent()
    {
        IsGiftListOpen = true;
        CloseFurnitureBubbles();
        presentList.SetData();
        bottomCenterMenu.Arrange(CurrentState, false, true);
        // How one is given can't be seen.
        if (presentList.MaxPage > 0)
            TaskManager.Instance.GetOrAddTask<TutorialTask>().CallCheckTutorial(Name);
    }

    public void OnClickCloseGivePresent()
    {
        CloseGiftList();
        bottomCenterMenu.Arrange(CurrentState, false, false);
        SetFurnitureBubbles();
    }

    private void CloseGiftList()
    {
        IsGiftListOpen = false;
        if (IsGiveGiftProcessStarted)
            OnGiveProcessEnd(null);
    }

    public void StartGiveGift(long itemServerId)
    {
        cafeGiveGiftProcess.OnStartGiveGiftProcess(itemServerId);
        characterLoader?.OnStartGiveGiftProcess(itemServerId);
    }

    /// <summary>Null when the gift was let go over the floor.</summary>
    public void OnGiveProcessEnd(CafeCharacter? student)
    {
        cafeGiveGiftProcess.OnTouchEnd(student);
        characterLoader?.OnEndGiveGiftProcess();
        // A drag may have cut a word short.
        OnMonologueFinish(0);
        presentList.OnGiveGiftProcessEnd();
    }

    // Pictures without an interface.

    public bool CanEnterScreenshotMode => terrain != null && CurrentState == CafeInputHandler.CafeInputState.Default && !IsGiftListOpen
        && !IsGiveGiftProcessStarted;

    public void EnterScreenshotMode()
    {
        if (hiding is not { IsDone: false } && !ScreenshotMode.IsOpen)
            hiding = StartRoutine(CoHide());
    }

    private IEnumerator CoHide()
    {
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        CloseFurnitureBubbles();
        yield return CoOpenAnimation(true, null, false);
        body.SetActive(false);
        ScreenshotMode.Open();
    }

    public void LeaveScreenshotMode()
    {
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        body.SetActive(true);
        StartRoutine(CoOpenAnimation(false, null, false));
        SetFurnitureBubbles();
    }

    // Invitations.

    public void OnStartSummonCharacter() => HideStudents();

    /// <summary>However it ended, the students come back. A new guest, perhaps come in behind a menu, is shown; 0 for none.</summary>
    public void OnFinishSummonCharacter(long guest)
    {
        characterLoader?.OnSummonCharacter(() =>
        {
            characterLoader?.ShowCharactersOnEditEnd(false);
            AttachCharacters();
            if (characterLoader?.Characters.FirstOrDefault(student => student.UniqueId == guest) is CafeCharacter invited)
                stage.Camera.GetComponent<CafeCameraTranslate>()!.Show(invited.Floater.Position);
        });
        OnMonologueFinish(0);
    }
}
