using System.Collections;

namespace Zorv.Assets;

/// <summary>
/// The one place through which the game loads assets. It remembers what was loaded by address, so that a screen or a change of scenes can
/// give it back.
/// </summary>
public static class ResourceService
{
    private const string LoadingImages = "uis/01_common/12_loading/loadingimage_";
    private const string TouchSound = "audio/sfx_ui/ui_button_touch";

    private static readonly Queue<SceneOperation> addressSceneLoadedHandles = [];

    /// <summary>By lower-case address, or by label.</summary>
    public static Dictionary<string, AssetHandle> HandleTable { get; } = [];

    /// <summary>Loaded ahead, and not yet asked for.</summary>
    public static List<string> PreloadTable { get; } = [];

    /// <summary>What a battle's change of scenes must not release.</summary>
    public static List<string> ignoreReleaseAssets { get; } = [];

    /// <summary>The player came from the campaign map, which stays loaded through its battles.</summary>
    public static bool HasCampaign { get; set; }

    /// <summary>Everything on the device is measured again at the next patch.</summary>
    public static bool IsResourceRestore { get; set; }

    public static bool IsClearCache { get; set; }

    public static bool IsClearAccountCache { get; set; }

    // Loading. The callback comes exactly once, with null when there is no such asset.

    public static void LoadAsync<T>(string? addressKey, Action<T?>? callback, string? extension = null, bool showFailedPopup = false,
        bool addToDic = true) where T : class
    {
        if (string.IsNullOrEmpty(addressKey))
        {
            callback?.Invoke(null);
            return;
        }
        var address = addressKey.ToLowerInvariant();
        var operation = PreloadTable.Remove(address) && HandleTable.TryGetValue(address, out var ready)
            && ready.Operation is { IsValid: true } known ? known : AssetLoader.Load(address);
        operation.Completed += done =>
        {
            if (done.Status == LoadStatus.Succeeded && done.Result != null)
            {
                if (addToDic)
                    HandleTable[address] = new(done);
                callback?.Invoke(done.As<T>());
                return;
            }
            if (showFailedPopup && done.Status == LoadStatus.Failed)
                ShowFailedLoadMessagePopup();
            done.Release();
            callback?.Invoke(null);
        };
    }

    /// <summary>The next load of the address takes what this one brought.</summary>
    public static void LoadForPreload<T>(string? addressKey, Action<T?>? callback, string? extension = null, bool showFailedPopup = false,
        bool addToDic = true) where T : class =>
        LoadAsync<T>(addressKey, asset =>
        {
            if (!string.IsNullOrEmpty(addressKey) && addressKey.ToLowerInvariant() is var address && !PreloadTable.Contains(address))
                PreloadTable.Add(address);
            callback?.Invoke(asset);
        }, extension, showFailedPopup, addToDic);

    /// <summary>Waits for the asset; one that can't be loaded is an error.</summary>
    public static T? LoadSync<T>(string? addressKey, string? extension = null, bool showFailedPopup = false) where T : class
    {
        if (string.IsNullOrEmpty(addressKey))
            return null;
        var address = addressKey.ToLowerInvariant();
        var operation = AssetLoader.LoadNow(address);
        if (operation.Result != null)
        {
            HandleTable[address] = new(operation);
            return operation.As<T>();
        }
        operation.Release();
        if (showFailedPopup)
            ShowFailedLoadMessagePopup();
        throw new InvalidOperationException(
            $"Sync Instantiate has null result {address}{(operation.Error is Exception error ? $" Exception: {error.Message}" : "")}",
            operation.Error);
    }

    public static LoadGroup LoadAssetsAsync<T>(string label, Action? completeAction, bool showFailedPopup = false) where T : class
    {
        var group = AssetLoader.LoadLabel(label);
        var left = group.Operations.Count;
        if (left == 0)
            Complete();
        foreach (var operation in group.Operations)
            operation.Completed += _ =>
            {
                if (--left == 0)
                    Complete();
            };
        return group;

        void Complete()
        {
            if (group.Status == LoadStatus.Succeeded)
                HandleTable[label] = new(group);
            else if (showFailedPopup)
                ShowFailedLoadMessagePopup();
            completeAction?.Invoke();
        }
    }

    /// <summary>From what is delivered with the application.</summary>
    public static T? Load<T>(string path) where T : class =>
        typeof(T) == typeof(string) ? (T?)(object?)BuiltIn.ReadText(path)
        : typeof(T) == typeof(byte[]) ? (T?)(object?)BuiltIn.ReadBytes(path)
        : AssetLoader.LoadNow(path).As<T>();

    public static T[] LoadAll<T>(string path) where T : class =>
        [.. AssetLoader.Source.WithLabel(path).Select(entry => AssetLoader.LoadNow(entry.Address).As<T>()).OfType<T>()];

    // Giving back.

    public static void Release(string key)
    {
        var address = key.ToLowerInvariant();
        if (!HandleTable.TryGetValue(address, out var handle))
            return;
        handle.Release();
        if (!handle.IsValid)
            HandleTable.Remove(address);
    }

    public static void ClearAddressLoadedHandle(string key)
    {
        if (HandleTable.Remove(key, out var handle))
            handle.ReleaseAll();
    }

    /// <summary>Removes the screens that the rule does not keep, then whatever no kept screen needs.</summary>
    public static IEnumerator ReleaseAllUI(Func<object, bool>? ignorePredicate, bool forceClearUIs)
    {
        var kept = AssetHost.RemoveAllScreens(ignorePredicate, forceClearUIs).Select(static name => "ui/" + name.ToLowerInvariant())
            .Concat(ignoreReleaseAssets).Append(TouchSound).ToHashSet();
        return co_ReleaseAll(kept.Contains, false);
    }

    public static IEnumerator co_ReleaseAll(Func<string, bool>? ignorePredicate, bool forceAll)
    {
        foreach (var (key, handle) in HandleTable.ToArray())
        {
            if (ignorePredicate?.Invoke(key) == true || !forceAll && key.Contains(LoadingImages, StringComparison.Ordinal))
                continue;
            handle.ReleaseAll();
            HandleTable.Remove(key);
        }
        yield return AssetLoader.UnloadUnused();
    }

    public static void RegisteBattleIgnoreReleaseAssets(string key)
    {
        var address = key.ToLowerInvariant();
        if (!GameMain.IsLowMemoryDevice && !ignoreReleaseAssets.Contains(address))
            ignoreReleaseAssets.Add(address);
    }

    public static void RemoveBattleIgnoreReleaseAssets(string key) => ignoreReleaseAssets.Remove(key.ToLowerInvariant());

    // Scenes.

    public static SceneOperation LoadSceneAssetAsync(string key, SceneMode sceneMode)
    {
        var operation = AssetLoader.LoadScene(key.ToLowerInvariant(), sceneMode);
        addressSceneLoadedHandles.Enqueue(operation);
        operation.WhenDone(() =>
        {
            if (operation.Scene is Scene scene)
            {
                Log.Message(scene.Name);
                Log.Message("Success Load Scene");
                return;
            }
            Log.Message("Failed Load Scene");
            operation.Unload();
        });
        return operation;
    }

    public static void UnLoadSceneAssetAsync(SceneOperation handle)
    {
        var isOpen = handle.Scene is { IsLoaded: true };
        handle.Unload();
        Log.Message(isOpen ? "Success UnLoad Scene" : "Failed UnLoad Scene");
    }

    public static void ClearAddressLoadedSceneHandles()
    {
        while (addressSceneLoadedHandles.TryDequeue(out var handle))
            if (handle.Scene != null || !handle.IsDone)
                UnLoadSceneAssetAsync(handle);
    }

    // The server's catalog.

    public static string GetAddressablesCatalogUrl() =>
        AssetHost.ConnectionGroup() is ServerInfoConnectionGroupData group
        ? group.AddressablesCatalogUrlRoot + "/Android/catalog_Android.json" : "";

    /// <summary>Whether the server has other content than this device; one that does not answer counts as changed.</summary>
    public static IEnumerator NeedLogOutHttp2(Action<bool> result)
    {
        if (!PatchLogicHolder.GetPatchOption().UseBundles)
        {
            result(false);
            yield break;
        }
        using var call = new WebCall(Path.ChangeExtension(GetAddressablesCatalogUrl(), ".hash")).Send();
        yield return call;
        result(!call.IsSuccess || !string.Equals(call.Text,
            AssetBundleService.LoadLocalHash(PathHelper.Combine(GameMain.PersistentDataPath, "catalog_Remote.hash")),
            StringComparison.Ordinal));
    }

    // Failures.

    /// <summary>A damaged resource: the player is led to the title, where it is fetched again.</summary>
    public static void ShowFailedLoadAssetErrorPopup(string failedResource)
    {
        new KibanaLogModel { Type = "Failed Load Asset", Message = failedResource }.SendLog();
        AssetHost.ForceTouchOn();
        var texts = DataManager.Get<LocalizeInBuildData>();
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.Initialize(Text("DOWNLOAD_NOTICE"), Text("Resource_Damaged_Guide_Message"), Text("OK"), AssetHost.Logout));

        string Text(string key) => texts?.GetText(key) ?? key;
    }

    /// <summary>Works before any table was loaded.</summary>
    public static void ShowFailedLoadMessagePopup()
    {
        var (title, message, button) = GameSetting.Language switch
        {
            Language.Kr => ("알림", "데이터 로드에 실패하였습니다.", "확인"),
            Language.Jp => ("アラート", "データロードに失敗しました", "OK"),
            _ => ("", "", ""),
        };
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(title, message, button, null));
    }

    public static long GetFolderSize(DirectoryInfo directory) =>
        directory.EnumerateFiles("*", SearchOption.AllDirectories).Sum(static file => file.Length);
}

/// <summary>What was loaded under one key: one asset, or all that carry a label.</summary>
public sealed class AssetHandle
{
    private readonly LoadGroup? group;

    public AssetHandle(LoadOperation operation) => Operation = operation;

    public AssetHandle(LoadGroup group) => this.group = group;

    public LoadOperation? Operation { get; }

    public bool IsValid => Operation?.IsValid ?? group!.IsValid;

    /// <summary>Gives back one reference.</summary>
    public void Release()
    {
        Operation?.Release();
        group?.Release();
    }

    public void ReleaseAll()
    {
        while (IsValid)
            Release();
    }
}
