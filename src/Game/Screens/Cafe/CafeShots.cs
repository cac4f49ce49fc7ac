/*
 * Registers named screenshots of the cafe's screens. Register hands each name to Add, which pairs
 * two steps for Shots: one opens the screen on a sample cafe and starts CoShow, the other tells
 * whether the screen stands ready. CoShow waits for the opening animation and only then brings the
 * screen into the state to be drawn.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What the cafe shows besides its first look, as `./play --shot` draws it.</summary>
internal static class CafeShots
{
    public static void Register()
    {
        Add<UICafe>("CafeGifts", static cafe => cafe.OnClickGivePresent());
        Add<UICafe>("CafeTalk", static cafe =>
        {
            BubbleType[] types = [BubbleType.Monologue, BubbleType.EmoticonReward, BubbleType.Monologue, BubbleType.EmoticonNormal,
                BubbleType.EmoticonFavorite];
            // The types repeat in a ring: the sixth bubble, with i = 5, is a Monologue again.
            foreach (var (i, bubble) in cafe.GetComponentsInChildren<CafeCharacterBubble>().Index())
                bubble.Show(types[i % types.Length], false);
        });
        Add<UICafe>("CafePlacing", static cafe =>
        {
            cafe.OnClickStartPlaceMode();
            cafe.InputHandler!.SelectedFurniture = FirstPiece;
            cafe.InputHandler.ToggleEditMode();
        });
        Add<UICafe>("CafeWaterside", static _ => { }, 1);
        Add<UICafe>("CafeConcert", static _ => { }, 2);
        Add<UICafeInfoPopup>("CafeSets", static popup => popup.cafeInfoTab.SetTab(1));
        Add<UICafeInfoPopup>("CafeSet", static popup => popup.setDetailPopup.Show(1));
        Add<UICafeInfoPopup>("CafeRankUp", static popup => popup.rankupPopup.SceneObject.SetActive(true));
        Add<UIPopup_CafePreset>("CafeTemplates", static popup => popup._tabController.SetTab(1));
    }

    /// <summary>
    /// Looked up when the shot is taken, not at registration; First throws if no placed piece can
    /// be rotated.
    /// </summary>
    private static long FirstPiece =>
        ZorvAccount.Instance.FurnitureInventory.PlacedFurnitures.First(static piece => piece.CanRotate).ServerId;

    private static void Add<T>(string name, Action<T> show, int template = 0) where T : UIBase => Shots.Register(name, () =>
    {
        ScreenShots.Begin();
        // Static, so it is set for each shot, also to 0; otherwise the room of a former shot would
        // stay.
        SampleCafe.Template = template;
        ScreenShots.Open(typeof(T).Name);
        UIManager.Instance.StartRoutine(CoShow(show));
    }, static () => UIManager.Instance.Get<T>() is { IsAnimationEnd: true, SceneObject.ActiveSelf: true });

    private static IEnumerator CoShow<T>(Action<T> show) where T : UIBase
    {
        while (UIManager.Instance.GetOpened<T>() is not { IsAnimationEnd: true })
            yield return null;
        show(UIManager.Instance.GetOpened<T>()!);
    }
}
