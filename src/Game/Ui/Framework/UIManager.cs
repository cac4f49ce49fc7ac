using System.Collections;

namespace Zorv.Ui;

/// <summary>
/// The one manager of all screens. It keeps one instance of each, opens them in a fixed order of steps, and gives each a band of a hundred
/// panel depths.
/// </summary>
public sealed partial class UIManager : MonoSingleton<UIManager>
{
    public enum UISiblingPriority
    {
        VeryLow,
        Low,
        Normal,
        High,
        VeryHigh,
    }

    private const string Address = "UI/";

    /// <summary>A server that takes longer is waited for with a sign that moves.</summary>
    private const double LongestHurry = 1;

    private static readonly HashSet<string> BuiltInScreens =
        [nameof(UIVideoPlay), nameof(UIPatchDownload), nameof(UITitleVideoPlay), nameof(UITitle), nameof(UIPopup_ServerWaitingConnection),
            nameof(UIPopup_System), nameof(UIPopup_DataClear)];

    /// <summary>Shown over everything else, so a clearing leaves them.</summary>
    private static readonly string[] KeptScreens = [nameof(UILoading), nameof(UIPopup_System), nameof(UIShowFPS), nameof(UIHPBar),
        nameof(UIDamageFloater), nameof(UIExSkillPlayer), nameof(UIOperator)];

    private readonly Dictionary<string, UIBase> uiDic = [];
    private readonly Dictionary<string, int> openCountPerPrefab = [];
    private readonly List<UIBase> openUIList = [];

    /// <summary>How often each was closed. An open during which that changed was called off.</summary>
    private readonly Dictionary<string, int> closings = [];
    private bool isAndroidBackable = true;

    /// <summary>Shown last, and still to end its opening animation.</summary>
    private UIBase? opening;

    /// <summary>Numbers of the calls whose screens are still on their way.</summary>
    private readonly HashSet<int> arriving = [];
    private int calls;

    public static InputProtecter CanInputLayer { get; } = new();

    public static bool IsFirstEnterLobbyAfterLogin { get; set; }
    public static bool DontShowRepurchaseToday { get; set; }

    public TweenAlpha FadeInOutTween = null!;
    public Panel FadeInOutPanel = null!;
    public UIRepeater UIRepeater = null!;
    public InterfaceRoot screenRoot = null!;

    public UIColor Color { get; set; } = null!;

    public IReadOnlyDictionary<string, int> OpenUIRecordLog => openCountPerPrefab;

    /// <summary>Bottom first.</summary>
    public IReadOnlyList<UIBase> OpenUIList => openUIList;

    public UIBase? LastOpenUI { get; private set; }

    /// <summary>Of class `name` or derived from it. Screens are told apart by name, so that the framework knows none of them.</summary>
    public static bool IsScreen(UIBase screen, string name)
    {
        for (var type = screen.GetType(); type != null; type = type.BaseType)
            if (type.Name == name)
                return true;
        return false;
    }

    public static bool IsResourcesUI(string uiName) => BuiltInScreens.Contains(uiName);

    // Looking up.

    public UIBase? Get(string uiName) => uiDic.GetValueOrDefault(uiName);

    public T? Get<T>() where T : UIBase => Get(typeof(T).Name) as T;

    public bool IsLoaded(string uiName) => uiDic.TryGetValue(uiName, out var screen) && screen != null;

    public bool IsLoaded<T>() where T : UIBase => IsLoaded(typeof(T).Name);

    /// <summary>From the moment at which it begins to open.</summary>
    public bool IsOpened(string uiName) => IsLoaded(uiName) && openUIList.Contains(uiDic[uiName]);

    public bool IsOpened<T>() where T : UIBase => IsOpened(typeof(T).Name);

    /// <summary>Null unless it is open.</summary>
    public T? GetOpened<T>() where T : UIBase => IsOpened<T>() ? Get<T>() : null;

    // Loading without opening.

    /// <summary>Answers once, with null when there is no such screen.</summary>
    public void GetAsync(string uiName, Action<UIBase?> complete)
    {
        if (IsLoaded(uiName))
        {
            complete(uiDic[uiName]);
            return;
        }
        if (IsResourcesUI(uiName))
        {
            Loadsync(uiName);
            complete(Get(uiName));
            return;
        }
        CanInputLayer[InputLayer.UIGetAsync] = false;
        Load(uiName, () =>
        {
            CanInputLayer[InputLayer.UIGetAsync] = true;
            complete(Get(uiName));
        });
    }

    public void GetAsync<T>(Action<T?> complete) where T : UIBase => GetAsync(typeof(T).Name, screen => complete(screen as T));

    /// <summary>`refused` is called instead when the screen doesn't come.</summary>
    public void GetOrOpenAsync<T>(Action<T> complete, Action? refused = null) where T : UIBase
    {
        if (IsOpened<T>())
            complete(Get<T>()!);
        else
            OpenAsync(null, complete, refused: refused);
    }

    private void Loadsync(string uiName)
    {
        if (!IsLoaded(uiName) && ResourceService.Load<Template>(Address + uiName) is Template template)
            Create(uiName, template);
    }

    private void Load(string uiName, Action? completedCallback) => ResourceService.LoadAsync<Template>(Address + uiName, template =>
    {
        // The game was left meanwhile, and with it all callers that waited.
        if (this == null)
            return;
        if (!IsLoaded(uiName) && (template == null || Create(uiName, template) == null))
        {
            // No version is without a lobby, and no way leads past it.
            if (IsBuilt(uiName) || uiName == nameof(UILobby))
                ResourceService.ShowFailedLoadAssetErrorPopup(Address + uiName);
            else
                OpenPopupForUnderConstruction();
        }
        completedCallback?.Invoke();
    });

    /// <summary>
    /// Loads a screen's template while the player looks at something else. Opening the screen finds it there; what failed is loaded again
    /// then, and told.
    /// </summary>
    public static void LoadAhead(string uiName)
    {
        if (!GameMain.IsLowMemoryDevice && IsAlive && !Instance.IsLoaded(uiName) && IsBuilt(uiName))
            ResourceService.LoadForPreload<Template>(Address + uiName, null);
    }

    /// <summary>
    /// A screen that the content doesn't list comes with a later version. One that it lists and that doesn't come is damaged.
    /// </summary>
    public static bool IsBuilt(string uiName) => AssetLoader.Source.Find((Address + uiName).ToLowerInvariant()) != null;

    /// <summary>Made active and then hidden, so that its creation hooks run before it loads.</summary>
    private UIBase? Create(string uiName, Template template)
    {
        if (template.Root.GetComponent<UIBase>() == null)
            return null;
        var screen = template.Create(screenRoot.Transform).GetComponent<UIBase>()!;
        screen.Name = uiName;
        screen.SceneObject.SetActive(false);
        return uiDic[uiName] = screen;
    }

    // Opening.

    /// <summary>
    /// The one way to open a screen. `afterLoadingCallback` fills it before it is shown, `opendCallback` runs once it stands. What it must
    /// know to load, such as its season, `beforeLoading` tells it. When it doesn't come, because it is locked, missing or called off,
    /// `refused` is called instead. `name` is one of several screens that derive from `T`.
    /// </summary>
    public void OpenAsync<T>(Action<T>? afterLoadingCallback = null, Action<T>? opendCallback = null,
        Func<UIBase, bool>? insertDepthUnderUI = null, Action? refused = null, Action<T>? beforeLoading = null, string? name = null)
        where T : UIBase =>
        OpenAsync(name ?? typeof(T).Name, For(afterLoadingCallback), For(opendCallback), insertDepthUnderUI, refused, For(beforeLoading));

    private static Action<UIBase>? For<T>(Action<T>? action) where T : UIBase => action == null ? null : screen => action((T)screen);

    /// <summary>
    /// For routines: ends when the screen stands, with the screen, or without one when it won't come. `fill` runs before it is shown,
    /// `opened` in the frame in which it is.
    /// </summary>
    public Answer<T?> Open<T>(Action<T>? fill = null, Action<T>? opened = null, Action<T>? beforeLoading = null, string? name = null)
        where T : UIBase =>
        new(done => OpenAsync(fill, screen =>
        {
            done(screen);
            opened?.Invoke(screen);
        }, refused: () => done(null), beforeLoading: beforeLoading, name: name));

    public void OpenAsync(string uiName, string openCallbackMethod) => OpenAsync(uiName, null, screen =>
    {
        if (!string.IsNullOrEmpty(openCallbackMethod))
            StartRoutine(CallLater(screen, openCallbackMethod));
    });

    private static IEnumerator CallLater(UIBase screen, string method)
    {
        yield return null;
        if (screen != null)
            screen.SceneObject.Call(method);
    }

    public void OpenAsync(string uiName, Action<UIBase>? afterLoadingCallback = null, Action<UIBase>? opendCallback = null,
        Func<UIBase, bool>? insertDepthUnderUI = null, Action? refused = null, Action<UIBase>? beforeLoading = null)
    {
        if (!IsResourcesUI(uiName) && !CheckOpenCondition(uiName))
        {
            refused?.Invoke();
            return;
        }
        // Given back when the screen's opening animation has ended.
        CanInputLayer[InputLayer.UIOpen] = false;
        opening = null;
        if (CheckScreenConfigChanged())
            ResetUICameras(ScreenService.ScreenAspectRatio, false);
        StartRoutine(CoOpen(uiName, afterLoadingCallback, opendCallback, insertDepthUnderUI, refused, beforeLoading));
    }

    private IEnumerator CoOpen(string uiName, Action<UIBase>? afterLoadingCallback, Action<UIBase>? opendCallback,
        Func<UIBase, bool>? insertDepthUnderUI, Action? refused = null, Action<UIBase>? beforeLoading = null)
    {
        isAndroidBackable = false;
        var isHurried = Hurry();
        var call = ++calls;
        arriving.Add(call);
        var (isShown, isCovered, isClearTargetUI) = (false, false, false);
        var closed = closings.GetValueOrDefault(uiName);
        UIBase? screen = null;
        try
        {
            var load = new Answer<UIBase?>(done => GetAsync(uiName, done));
            yield return load;
            if (load.Value == null || IsCalledOff())
                yield break;
            screen = load.Value;
            beforeLoading?.Invoke(screen);
            AddOpenedList(screen, insertDepthUnderUI);
            MessagingSystem.Instance.TriggerMessage(new UIOpenStartMessege(screen));

            var from = UIStack.Count > 0 ? UIStack[^1].Name : "";
            isClearTargetUI = screen.IsAddStack && IsClearTargetUI(from, uiName);
            var clearCompletely = screen.IsAddStack && NeedClearCompletely(isClearTargetUI);
            if (clearCompletely || screen.IsFadeOutIn)
            {
                isCovered = true;
                Rest(isHurried);
                yield return CoFadeInOrOut(false, null);
                isHurried = Hurry();
                isAndroidBackable = false;
            }
            if (isClearTargetUI)
                yield return CoShowLoading();
            if (clearCompletely)
            {
                UIRepeater.SceneObject.SetActive(true);
                yield return ClearCompletely(other => ReferenceEquals(other, screen));
            }
            if (screen != null && !IsCalledOff())
                yield return screen.StartLoadingRoutine();
            if (screen == null || IsCalledOff())
                yield break;
            afterLoadingCallback?.Invoke(screen);
            if (screen != null)
                yield return screen.Co_Filled();
            UIRepeater.SceneObject.SetActive(false);
            if (screen == null || IsCalledOff())
                yield break;
            screen.InitOpenSequence();
            isShown = true;
            screen.OpeningCall = call;
            arriving.Remove(call);
            Rest(isHurried);
            Show(screen, false);
            // Only screens with a fade of their own clear the cover by themselves.
            if (clearCompletely && !screen.IsFadeOutIn)
                FadeInOrOut(true);
            AddToStack(screen);
            opendCallback?.Invoke(screen);
            if (!IsOpened<UILobby>() && IsOpened<UINotice>() && uiName != nameof(UINotice))
                Close<UINotice>();
        }
        finally
        {
            arriving.Remove(call);
            if (isShown && isClearTargetUI && this != null)
                Close(nameof(UILoading));
            isAndroidBackable = true;
            if (!isShown)
            {
                Rest(isHurried);
                if (screen is { SceneObject.ActiveSelf: false } && !IsCalledOff())
                    openUIList.Remove(screen);
                LetThePlayerGoOn(isCovered, isClearTargetUI);
                // The top bar made room for the screen.
                if (this != null && screen is { HideTopBarOnOpenStart: true } && UIStack is [.., var top] && top != null
                    && top.TopBar is UITop bar)
                    bar.PlayTween(true);
                refused?.Invoke();
            }
        }

        bool IsCalledOff() => closings.GetValueOrDefault(uiName) != closed;
    }

    /// <summary>What the next screen needs goes before drawing the one that the player has left. False while something else hurries.</summary>
    private static bool Hurry()
    {
        if (GameLoop.IsHurried)
            return false;
        GameLoop.Hurry(LongestHurry);
        return true;
    }

    private static void Rest(bool isHurried)
    {
        if (isHurried)
            GameLoop.Hurry(0);
    }

    /// <summary>Whatever kept a screen from being shown, nothing that stood before it may lock the player out.</summary>
    private void LetThePlayerGoOn(bool isCovered, bool isLoadingShown)
    {
        CanInputLayer[InputLayer.UIOpen] = true;
        if (this == null)
            return;
        if (isCovered)
            FadeInOrOut(true);
        if (!isLoadingShown)
            return;
        UIRepeater.SceneObject.SetActive(false);
        Close(nameof(UILoading));
    }

    /// <summary>Ends once it stands: taken away before, it would come afterwards and stay.</summary>
    private IEnumerator CoShowLoading()
    {
        yield return CoOpen(nameof(UILoading), null, null, null);
        isAndroidBackable = false;
        CanInputLayer[InputLayer.UIOpen] = false;
    }

    /// <summary>Its animation has ended. Touches wait for the next screen when one was called meanwhile.</summary>
    internal void EndOpening(UIBase uiBase)
    {
        if (!arriving.Any(call => call > uiBase.OpeningCall))
            CanInputLayer[InputLayer.UIOpen] = true;
    }

    private void Show(UIBase uiBase, bool onBack)
    {
        opening = uiBase;
        uiBase.SceneObject.SetActive(true);
        var band = 0;
        foreach (var screen in openUIList)
        {
            if (screen.IgnoreSetPanelDepth)
                continue;
            foreach (var panel in screen.GetComponentsInChildren<Panel>(includeInactive: true))
                panel.Depth = band + panel.Depth % 100;
            band += 100;
        }
        FadeInOutPanel.Depth = band + FadeInOutPanel.Depth % 100;
        ShapeInterface();
        try
        {
            uiBase.OnOpened(onBack);
        }
        catch (Exception error)
        {
            Log.Error($"The opening of '{uiBase.Name}'", error);
            LetThePlayerGoOn(uiBase.IsFadeOutIn, false);
        }
    }

    public void Refresh<T>() where T : UIBase
    {
        if (IsOpened<T>())
            Get<T>()!.Refresh();
    }

    private static bool CheckOpenCondition(string uiName)
    {
        var conditions = ZorvAccount.Instance.OpenCondition;
        if (conditions.IsUIOpen(uiName))
        {
            if (ZorvAccount.Instance.WorldRaidObject.IsUIOpen(uiName, out var missing))
                return true;
            Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(missing, null));
            return false;
        }
        conditions.ShowOpenConditionLockPopup(conditions.GetLockUIContent(uiName),
            conditions.Check(uiName)?.Reason ?? OpenConditionLockReason.None);
        return false;
    }

    // Closing.

    private void Hide(UIBase uiBase)
    {
        LastOpenUI = uiBase;
        LetInputThrough(uiBase);
        uiBase.SceneObject.SetActive(false);
        openUIList.Remove(uiBase);
        TellClosed(uiBase);
        if (uiBase.IsUpright)
            ShapeInterface();
    }

    /// <summary>What a screen does at its end must not keep the next from its place.</summary>
    private static void TellClosed(UIBase uiBase)
    {
        try
        {
            uiBase.OnClosed();
        }
        catch (Exception error)
        {
            Log.Error($"The closing of '{uiBase.Name}'", error);
        }
        uiBase.GetComponent<ScreenStage>()?.Clear();
    }

    /// <summary>A screen that closes during its opening animation can't report the animation's end any more.</summary>
    private void LetInputThrough(UIBase uiBase)
    {
        if (!ReferenceEquals(opening, uiBase) || uiBase.IsAnimationEnd)
            return;
        opening = null;
        CanInputLayer[InputLayer.UIOpen] = true;
    }

    public void Hide<T>() where T : UIBase => Hide(Get<T>() ?? throw new InvalidOperationException($"{typeof(T).Name} was never loaded."));

    /// <summary>One that is still loading is not shown any more.</summary>
    public void Close(UIBase uiBase)
    {
        CallOff(uiBase.Name);
        StopRoutine(uiBase.LoadingRoutine);
        if (uiBase.IsAddStack)
            UIStack.Remove(uiBase);
        Hide(uiBase);
    }

    public void Close(string uiName)
    {
        if (IsOpened(uiName))
            Close(uiDic[uiName]);
        else
            CallOff(uiName);
    }

    private void CallOff(string uiName) => closings[uiName] = closings.GetValueOrDefault(uiName) + 1;

    public void Close<T>() where T : UIBase => Close(typeof(T).Name);

    public void CloseAll(UIBase? ignore = null)
    {
        for (var i = openUIList.Count - 1; i >= 0; i--)
            if (i < openUIList.Count && openUIList[i] is var screen && !ReferenceEquals(screen, ignore)
                && !IsScreen(screen, nameof(UIShowFPS)))
                Close(screen);
    }

    public void ClearNonStackedUI(UIBase? exclusiveUI)
    {
        var popups = openUIList.Where(screen => !screen.IsAddStack && !ReferenceEquals(screen, exclusiveUI)).ToArray();
        for (var i = popups.Length - 1; i >= 0; i--)
            Close(popups[i]);
    }

    public void RemoveUI(UIBase? uiBase, bool unloadUnusedAssets)
    {
        if (uiBase == null || !uiDic.ContainsKey(uiBase.Name))
            return;
        if (openUIList.Contains(uiBase))
        {
            LetInputThrough(uiBase);
            uiBase.StopAllRoutines();
            TellClosed(uiBase);
        }
        UIStack.RemoveAll(screen => ReferenceEquals(screen, uiBase));
        openUIList.Remove(uiBase);
        uiDic.Remove(uiBase.Name);
        DestroyNow(uiBase.SceneObject);
        if (unloadUnusedAssets)
            AssetLoader.UnloadUnused();
    }

    public void RemoveUI<T>(bool unloadUnusedAssets) where T : UIBase => RemoveUI(Get<T>(), unloadUnusedAssets);

    /// <summary>Gives what stayed.</summary>
    public List<UIBase> RemoveAll(Func<UIBase, bool>? ignorePredicate, bool forceClear)
    {
        var kept = new List<UIBase>();
        foreach (var screen in screenRoot.GetComponentsInChildren<UIBase>(includeInactive: true))
        {
            if (ignorePredicate?.Invoke(screen) == true || !forceClear && Array.Exists(KeptScreens, name => IsScreen(screen, name)))
                kept.Add(screen);
            else
                RemoveUI(screen, false);
        }
        return kept;
    }

    public void ClearUI()
    {
        if (opening != null)
            LetInputThrough(opening);
        // The loading screen may hold it.
        UIRepeater.Transform.SetParent(screenRoot.Transform, keepWorld: false);
        openUIList.Clear();
        foreach (var screen in uiDic.Values)
            if (screen != null)
                DestroyNow(screen.SceneObject);
        uiDic.Clear();
    }

    // Releasing memory when the cafe is entered or left.

    public static bool IsClearTargetUI(string from, string to)
    {
        static bool IsExempt(string name) =>
            name == nameof(UITrophyCollection) || name.StartsWith("UIEventCollection_", StringComparison.Ordinal);
        return !IsExempt(from) && !IsExempt(to) && (from == nameof(UICafe) || to == nameof(UICafe));
    }

    public static bool MemoryClearByUI =>
        ClientSaveDataRepository.IsAlive && ClientSaveDataRepository.Instance.Contains<ClientOption>()
        && ClientSaveDataRepository.Instance.Get<ClientOption>().MemoryClearByUI == ToggleValue.On;

    public static bool NeedClearCompletely(bool isClearTargetUI) => isClearTargetUI && MemoryClearByUI;

    private static IEnumerator ClearCompletely(Func<UIBase, bool>? ignorePredicate)
    {
        SoundManager.Instance.InitializePool();
        MediaService.ClearMediaResources();
        TableService.ClearCache();
        ParticleManager.Instance.ForceDestroyAll();
        ResourceService.ignoreReleaseAssets.Clear();
        yield return ResourceService.ReleaseAllUI(screen => ignorePredicate?.Invoke((UIBase)screen) == true, false);
        Utility.CollectGarbage();
        yield return AssetLoader.UnloadUnused();
    }

    // The opened list.

    /// <summary>A message is drawn over all screens, also over those that open after it: the keys are for what is seen.</summary>
    public void AddOpenedList(UIBase uiBase, Func<UIBase, bool>? insertDepthUnderUI = null)
    {
        openUIList.Remove(uiBase);
        var above = insertDepthUnderUI == null ? -1 : openUIList.FindIndex(screen => insertDepthUnderUI(screen));
        if (above < 0)
            above = openUIList.FindIndex(static screen => IsScreen(screen, nameof(UIPopup_System)));
        openUIList.Insert(above < 0 ? openUIList.Count : above, uiBase);
    }

    public void RemoveOpenedList(UIBase uiBase) => openUIList.Remove(uiBase);

    public void SetOpenedUIsVisibility(bool show, UIBase? except = null)
    {
        foreach (var screen in openUIList)
        {
            if (IsScreen(screen, nameof(UIPatchDownload)) || ReferenceEquals(screen, except))
                continue;
            if (!show)
                LetInputThrough(screen);
            screen.SceneObject.SetActive(show);
        }
    }

    // Shared messages.

    public void OpenMessagePopup(string key, params object[] messageArgs) =>
        OpenAsync<UIPopup_System>(popup => popup.InitializeByMessagePopup(key, messageArgs));

    public void OpenMessagePopup(string key, object[] messageArgs, Action? okCallback, Action? cancelCallback = null) =>
        OpenAsync<UIPopup_System>(popup => popup.InitializeByMessagePopup(key, messageArgs, okCallback, cancelCallback));

    public void OpenNotEnoughInventoryMessage(ParcelInfo? parcelInfo) =>
        OpenNotEnoughInventoryMessagePopup(parcelInfo == null ? ""
            : DataManager.Get<LocalizeEtcData>()?.GetName(parcelInfo.Key.Type, parcelInfo.Key.Id) ?? "");

    public void OpenNotEnoughInventoryMessagePopup(string? parcelName)
    {
        if (string.IsNullOrEmpty(parcelName))
            OpenMessagePopup("Alert_Inventory_Full");
        else
            OpenMessagePopup("Alert_ItemStack_Full", parcelName);
    }

    public void OpenPopupForUnderConstruction() => OpenMessagePopup("Under_Construction");

    /// <summary>The server knows of these; what was opened since it was told stays.</summary>
    public void ForgetOpens(IReadOnlyDictionary<string, int> reported)
    {
        foreach (var (name, count) in reported)
            if (openCountPerPrefab.GetValueOrDefault(name) is var all && all > count)
                openCountPerPrefab[name] = all - count;
            else
                openCountPerPrefab.Remove(name);
    }

    public void RecordLogEnterUI(string uiName) => openCountPerPrefab[uiName] = openCountPerPrefab.GetValueOrDefault(uiName) + 1;
}
