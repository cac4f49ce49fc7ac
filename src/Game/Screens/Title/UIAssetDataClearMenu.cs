/*
 * Opens and closes a small popup with choices for restoring data, clearing the cache in part or
 * whole, and resetting the game's settings. A choice only opens UIPopup_DataClear with its type;
 * nothing is deleted here.
 */
namespace Zorv.Screens;

/// <summary>The title's small menu for a player whose data causes trouble. Every choice asks first.</summary>
public sealed class UIAssetDataClearMenu : Behaviour
{
    [Bind] public ZorvButton openPopupButton = null!, closePopupButton = null!;
    [Bind]
    public ZorvButton cacheClearButton = null!, completeCacheClearButton = null!, restoreButton = null!,
        initGamesettingButton = null!;
    [Bind] public SceneObject popup = null!;

    protected override void OnCreate()
    {
        openPopupButton.onClick.Add(OnOpen);
        closePopupButton.onClick.Add(OnClose);
        restoreButton.onClick.Add(static () => Ask(UIPopup_DataClear.AssetDataClearType.RESTORE));
        cacheClearButton.onClick.Add(static () => Ask(UIPopup_DataClear.AssetDataClearType.CACHE_CLEAR));
        completeCacheClearButton.onClick.Add(static () => Ask(UIPopup_DataClear.AssetDataClearType.CACHE_CLEAR_ALL));
        initGamesettingButton.onClick.Add(static () => Ask(UIPopup_DataClear.AssetDataClearType.INIT_GAMESETTING));
    }

    /// <summary>
    /// The popup object keeps its own active state, so without this it would come back open if the
    /// menu was disabled while open.
    /// </summary>
    protected override void OnEnable() => OnClose();

    /// <summary>
    /// Doesn't call OnClose, so the menu is still open behind the question.
    /// </summary>
    private static void Ask(UIPopup_DataClear.AssetDataClearType type) =>
        UIManager.Instance.OpenAsync<UIPopup_DataClear>(popup => popup.Initialized(type));

    public bool IsMenuPopupActive() => popup.ActiveSelf;

    public void OnOpen() => popup.SetActive(true);

    public void OnClose() => popup.SetActive(false);
}
