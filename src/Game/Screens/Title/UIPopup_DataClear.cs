/*
 * Asks about one kind of clearing and, once confirmed, turns that kind into flags on
 * ResourceService and logs out. Initialized has to come before the confirmation, as it stores the
 * kind that Confirm reads. Clearing everything takes a longer way when there is a platform
 * service: the account cache is cleared there first, and the logout waits for the answer.
 */
namespace Zorv.Screens;

/// <summary>Asks before local data is cleared. The clearing itself is the patch screen's, which comes after the logout.</summary>
public sealed class UIPopup_DataClear : PlatformPopup
{
    public enum AssetDataClearType
    {
        None,
        RESTORE,
        CACHE_CLEAR,
        CACHE_CLEAR_ALL,
        INIT_GAMESETTING,
    }

    [Bind] public Label message = null!;
    [Bind] public ZorvButton legacyBundleClearPopupCancleButton = null!, legacyBundleClearPopupOkButton = null!;

    private AssetDataClearType curDataClearType;

    protected override void OnCreate()
    {
        base.OnCreate();
        legacyBundleClearPopupCancleButton.onClick.Add(OnBack);
        legacyBundleClearPopupOkButton.onClick.Add(Confirm);
    }

    protected override void Listen(PlatformService service) => service.ClearAccountCacheResponded += OnClearAccountCacheResponded;

    protected override void Ignore(PlatformService service) => service.ClearAccountCacheResponded -= OnClearAccountCacheResponded;

    public void Initialized(AssetDataClearType type)
    {
        curDataClearType = type;
        message.Text = ScreenLooks.Localize(type switch
        {
            AssetDataClearType.RESTORE => "UI_Popup_Resource_Restore",
            AssetDataClearType.CACHE_CLEAR => "UI_Popup_LocalCacheClear",
            AssetDataClearType.CACHE_CLEAR_ALL => "UI_Popup_LocalCacheClearAll",
            _ => "UI_Popup_InitGameSetting",
        });
    }

    /// <summary>
    /// Writes all three flags each time, so a new choice also undoes the one before.
    /// CACHE_CLEAR_ALL sets both IsClearCache and IsClearAccountCache, RESTORE just its own flag,
    /// and None turns all three off.
    /// </summary>
    private static void SetFlags(AssetDataClearType type)
    {
        ResourceService.IsResourceRestore = type == AssetDataClearType.RESTORE;
        ResourceService.IsClearCache = type is AssetDataClearType.CACHE_CLEAR or AssetDataClearType.CACHE_CLEAR_ALL;
        ResourceService.IsClearAccountCache = type is AssetDataClearType.INIT_GAMESETTING or AssetDataClearType.CACHE_CLEAR_ALL;
    }

    private void Confirm()
    {
        SetFlags(curDataClearType);
        TableService.HasChanged = true;
        // The flags are already set here, so the logout can follow directly or, for
        // CACHE_CLEAR_ALL, from OnClearAccountCacheResponded. Without a service no answer would
        // come, so the logout happens at once.
        if (curDataClearType == AssetDataClearType.CACHE_CLEAR_ALL && Service != null)
            UIPopup_AccountSettings.Call(static service => service.ClearAccountCache());
        else
            AssetHost.Logout();
    }

    /// <summary>After a refusal nothing may be cleared at some later start.</summary>
    private static void OnClearAccountCacheResponded(RetClearAccountCache answer)
    {
        UITitle.EndWait();
        if (PlatformServiceHelper.CheckResult(answer.RESULT_CODE))
            AssetHost.Logout();
        else
            SetFlags(AssetDataClearType.None);
    }

    public override void Sample() => Initialized(AssetDataClearType.CACHE_CLEAR);
}
