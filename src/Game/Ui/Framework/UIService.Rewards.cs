/*
 * Runs the screens that follow a grant as coroutines, one after the other. ShowRewardUI starts
 * Co_ShowRewardUI, which waits for Co_ShowRewardConfirm (memorial lobbies, then the confirm
 * screen) and then for the summary popup; when that is closed, onFinished runs and EndRewardUI is
 * sent. Input on the UIOpen layer is shared state: it is switched off here and given back by the
 * screen that opens next. CoShowRewardConfirmOnBattle is a separate way in, which borrows the
 * game's camera.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>The summary of what was granted has been closed.</summary>
public sealed class EndRewardUI : BaseMessage;

/// <summary>Shows what a server operation granted: memorial lobbies, then each new student, then the sum of it all.</summary>
public static partial class UIService
{
    /// <summary>What doesn't fit is listed, with the way to make room for it.</summary>
    public static void ShowInventoryFull(List<ParcelInfo>? parcels, string? messageKey = null)
    {
        // The list needs its own popup. Where that isn't built, the system popup gives only the
        // message, by default under the name of the error code, and the parcels aren't listed.
        if (UIManager.IsBuilt(nameof(UIPopup_InventoryFull)))
            UIManager.Instance.OpenAsync<UIPopup_InventoryFull>(popup => popup.Initialize(parcels ?? [], null, messageKey));
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeWithKey(messageKey ?? nameof(WebAPIErrorCode.InventoryAlreadyFull), null));
    }

    public static void ShowRewardUI(List<ParcelInfo>? parcelInfos, List<ParcelInfo>? displaySequence, List<long>? newCharacterIds,
        Action? onFinished = null, List<PickupDuplicateBounsExcelData>? pickupList = null)
    {
        if (parcelInfos is not { Count: > 0 })
        {
            // With nothing to show the caller still gets its callback, at once, but EndRewardUI
            // isn't sent.
            onFinished?.Invoke();
            return;
        }
        // Has to come before the routine starts, because the confirm screens and the summary both
        // read this same list. Whoever runs Co_ShowRewardUI directly goes without this step and
        // without the check for an empty list.
        ConvertCharactersToStones(parcelInfos, newCharacterIds);
        UIManager.Instance.StartRoutine(Co_ShowRewardUI(parcelInfos, displaySequence, onFinished, pickupList));
    }

    public static void ShowRewardUI(Dictionary<RewardTag, List<ParcelInfo>>? rewards, List<ParcelInfo>? displaySequence,
        Action? onFinished = null)
    {
        if (rewards is { Count: > 0 })
            UIManager.Instance.StartRoutine(Co_ShowRewardUI(rewards, displaySequence, onFinished));
        else
            onFinished?.Invoke();
    }

    public static IEnumerator Co_ShowRewardUI(List<ParcelInfo> parcelInfos, List<ParcelInfo>? displaySequence, Action? onFinished = null,
        List<PickupDuplicateBounsExcelData>? pickupList = null)
    {
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        yield return Co_ShowRewardConfirm(parcelInfos, displaySequence, pickupList);
        yield return CoShowSummary(popup => popup.Initialize(parcelInfos), onFinished);
    }

    public static IEnumerator Co_ShowRewardUI(Dictionary<RewardTag, List<ParcelInfo>> rewards, List<ParcelInfo>? displaySequence,
        Action? onFinished = null)
    {
        // The confirm screens take one flat list; the summary below gets the dictionary, so that
        // it still has the tags.
        yield return Co_ShowRewardConfirm([.. rewards.Values.SelectMany(static parcels => parcels)], displaySequence);
        yield return CoShowSummary(popup => popup.Initialize(rewards), onFinished);
    }

    private static IEnumerator CoShowSummary(Action<UIRewardPopup> fill, Action? onFinished)
    {
        yield return CoShowUntilClosed(fill, null);
        // The callback runs before the message goes out, so listeners to EndRewardUI find its work
        // done.
        onFinished?.Invoke();
        MessagingSystem.Instance.TriggerMessage(new EndRewardUI());
    }

    /// <summary>Ends at once when there is no such screen, so that no reward can hold up the game.</summary>
    private static IEnumerator CoShowUntilClosed<T>(Action<T>? loaded, Action<T>? opened) where T : UIBase
    {
        yield return UIManager.Instance.Open(loaded, opened);
        // IsAlive is asked first, so that Instance isn't used once the manager is gone.
        while (UIManager.IsAlive && UIManager.Instance.IsOpened<T>())
            yield return null;
    }

    public static IEnumerator Co_ShowRewardConfirm(List<ParcelInfo>? parcelInfos, List<ParcelInfo>? displaySequence,
        List<PickupDuplicateBounsExcelData>? pickupList = null)
    {
        // Lobbies are looked for in the display sequence only, not in parcelInfos; a null sequence
        // shows none.
        if (displaySequence?.FindAll(static parcel => parcel.Key.Type == ParcelType.MemoryLobby) is { Count: > 0 } lobbies)
            yield return CoShowMemoryLobbies(lobbies);
        yield return CoShowRewardConfirm(GenerateRewardConfirmDatas(parcelInfos, displaySequence), pickupList);
        // The next screen gives it back when its opening animation ends.
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
    }

    private static IEnumerator CoShowMemoryLobbies(List<ParcelInfo> lobbies)
    {
        var isStopped = false;
        yield return UIManager.Instance.Open<UINewMemoryLobby>(beforeLoading: screen =>
        {
            screen.Initialize(() => isStopped = true);
            foreach (var lobby in lobbies)
                screen.AddMemoryLobby(lobby.Key.Id);
        });
        // Either the screen's callback or its closing ends the wait, so neither has to be relied
        // on alone.
        while (!isStopped && UIManager.Instance.IsOpened<UINewMemoryLobby>())
            yield return null;
        // Plays the music of the screen that is now last in the stack. An empty stack or a screen
        // without a music row leaves the music as it is.
        if (UIManager.Instance.UIStack is [.., var top] && DataManager.Get<BGMData>()?.GetBGMExcelByUIName(top.Name, 0) is BGMExcel music)
            BGMPlayer.Instance.Play(music);
    }

    public static IEnumerator CoShowRewardConfirm(List<RewardConfirmData>? entries, List<PickupDuplicateBounsExcelData>? pickupList = null)
    {
        if (entries is { Count: > 0 })
            yield return CoShowUntilClosed<UIRewardConfirm>(null, screen => screen.RewardInit(entries, pickupList));
    }

    /// <summary>While a battle ground is seen through its own camera. The game's camera takes its place and gives it back.</summary>
    public static IEnumerator CoShowRewardConfirmOnBattle(List<RewardConfirmData>? entries)
    {
        if (entries is not { Count: > 0 })
            yield break;
        var (current, camera) = (UIManager.Instance.CurrentCamera, UIManager.Instance.GameCamera);
        var place = camera.Transform;
        var look = (camera.Clear, camera.Near, camera.CullingMask, camera.Depth, place.Position, place.Rotation, place.LocalScale);
        // The camera is shared, so its state is put back in a finally, which also runs if the
        // enumerator is disposed before the screen has closed.
        try
        {
            camera.Clear = CameraClear.Color;
            camera.Near = 0.1f;
            camera.CullingMask = UIManager.Instance.UICullingMask;
            // One above the current camera, so 3 gives 4; without a current one, one above its
            // own.
            camera.Depth = (current == null ? camera.Depth : current.Depth) + 1;
            place.Position = Vector3.Zero;
            place.Rotation = Quaternion.Identity;
            place.LocalScale = Vector3.Zero;
            UIManager.Instance.ChangeCamera(null);
            yield return CoShowRewardConfirm(entries);
        }
        finally
        {
            // The camera may have gone while the screen was open. The order of this list has to
            // match that of `look`.
            if (camera != null)
                (camera.Clear, camera.Near, camera.CullingMask, camera.Depth, place.Position, place.Rotation, place.LocalScale) = look;
            if (UIManager.IsAlive)
                UIManager.Instance.ChangeCamera(current);
        }
    }
}
