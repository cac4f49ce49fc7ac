/*
 * Lists the difficulties of one boss and keeps the chosen one. The controller owns the chosen
 * index, and rows read it whenever they are filled, since a row may be reused for another room. A
 * click on an open room moves the mark through the controller and then has the enter popup redraw.
 * A newly opened room keeps its lock until the popup reports that it is open, and then plays its
 * unlocking.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// UniqueId is the id of the stage: SetData looks the stage up by it.
/// </summary>
public sealed record UIWorldRaidRoomlistInfo(long GroupId, long UniqueId);

/// <summary>A boss's difficulties, of which one is chosen.</summary>
public sealed class UIWorldRaidRoomlistScrollViewController : ScrollViewController<UIWorldRaidRoomlistInfo>
{
    public int SelectedRoomIndex { get; set; }

    /// <summary>
    /// Zero when no room stands at the chosen index.
    /// </summary>
    public long GetSelectedLocalBossID() => Item(SelectedRoomIndex)?.UniqueId ?? 0;

    /// <summary>By the data of the rows: there may be more rooms than rows.</summary>
    public void OnSelectMark(int index)
    {
        SelectedRoomIndex = index;
        foreach (var row in UIElements.OfType<UIWorldRaidRoomlist>())
            row.SelectMark.SetActive(row.myIndex == index);
    }
}

/// <summary>The player's own boss at one difficulty.</summary>
public sealed class UIWorldRaidRoomlist : ScrollViewElement<UIWorldRaidRoomlistInfo>
{
    [Bind] public UIWorldRaidBossInfo uiWorldRaidBossInfo = null!;
    [Bind] public Label DifficultyLabel = null!, LockLabel = null!;
    [Bind] public SceneObject Lock = null!, SelectMark = null!;
    [Bind] public ZorvButton RoomButton = null!;
    [Bind] public ClipPlayer UnlockAnimation = null!;

    private WorldRaidStageInfo? stage;
    /// <summary>
    /// True while the room is open but its unlocking hasn't been shown yet.
    /// </summary>
    private bool isWaiting;
    private Routine? unlocking;

    private static WorldRaidObject Raid => ZorvAccount.Instance.WorldRaidObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        RoomButton.onClick.Add(OnClickRoom);
        this.Hear<EnterPopupOpenedCallBackMessage>(_ =>
        {
            if (isWaiting)
                unlocking = StartRoutine(PlayUnlock());
            // Cleared with the first message, so that a second one doesn't start the clip again.
            isWaiting = false;
        });
    }

    public override void SetData(UIWorldRaidRoomlistInfo data)
    {
        // The old unlocking would take the lock from the next room that this row shows.
        StopRoutine(unlocking);
        isWaiting = false;
        if (!DataManager.Need<WorldRaidData>().TryGetStageInfo(data.UniqueId, out stage))
            return;
        uiWorldRaidBossInfo.SetLocalBoss(stage, Raid.GetLocalBossDB(data.GroupId, data.UniqueId));
        DifficultyLabel.Text = UIService.GetWorldRaidDifficulty(stage.Difficulty);
        var isOpen = Raid.IsDifficultyOpened(stage.Id);
        isWaiting = isOpen && WorldRaidObject.NeedUnlockAnimation(stage);
        // An open room that still awaits its clip keeps the lock, because PlayUnlock is what takes
        // it away.
        Lock.SetActive(!isOpen || isWaiting);
        // The row may have been stopped in the middle of another room's clip, so the lock is put
        // back to its first frame.
        ResetAnimation();
        LockLabel.Text = ScreenLooks.Localize("UI_Raid_Dim_Lock");
        SelectMark.SetActive(controller is UIWorldRaidRoomlistScrollViewController list && list.SelectedRoomIndex == myIndex);
    }

    private void ResetAnimation()
    {
        if (UnlockAnimation.Clip is AnimationClip clip)
            Utility.SampleAnimation(UnlockAnimation, clip.Name, 0);
    }

    /// <summary>Once, even when it isn't watched to its end.</summary>
    private IEnumerator PlayUnlock()
    {
        ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().SetPlayedUnlockStageID(stage!.Id);
        if (UnlockAnimation.Clip is AnimationClip clip)
            yield return Utility.Play(UnlockAnimation, clip.Name, false, null);
        // Rewound before it is hidden, so that the lock looks whole when this row next needs it.
        ResetAnimation();
        Lock.SetActive(false);
    }

    public void OnClickRoom()
    {
        if (stage == null || !Raid.IsDifficultyOpened(stage.Id))
        {
            WorldRaidObject.ShowToastOnClick("NotOpenWorldRaidDifficulty");
            return;
        }
        (controller as UIWorldRaidRoomlistScrollViewController)?.OnSelectMark(myIndex);
        // After the mark has moved, since GetSelectedLocalBossID answers by the new index.
        UIManager.Instance.GetOpened<UIPopup_WorldRaidEnter>()?.SetLocalBossInfoUI();
    }
}
