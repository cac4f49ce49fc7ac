/*
 * Remembers the screens on the way back and leads along them. AddToStack puts a screen on top or
 * cuts back to where it lies; OnBack takes the top off and lets Co_LoadingOnBack close it, load
 * the one below and show it; ToLobby does the same with the lobby as target. CoAppend and
 * RegisterUIsOnStack lay screens down that the player didn't walk through. UIFromStack is a
 * separate stack for the formation. Update hears swipes, then the back key, then Enter, and passes
 * them to the open screens.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>The way back: the stack of screens that the player walked through, the back key and swipes.</summary>
public sealed partial class UIManager
{
    /// <summary>The screen that opened the formation, and for which character.</summary>
    public sealed class UIStageCharIdPair(UIFormation.From fr, long sId)
    {
        /// <summary>
        /// Serves as the key: PushToUIFromStack keeps one entry for each value.
        /// </summary>
        public UIFormation.From uiStage = fr;
        public long serverId = sId;
    }

    /// <summary>Pushed again instead of cutting the way back to where they stand.</summary>
    private readonly List<string> uiOverwriteBlacklist = [nameof(UIFormation), nameof(UICharacterDetail)];

    /// <summary>
    /// A touchBeganPos of zero means that no swipe is under way.
    /// </summary>
    private Vector3 touchBeganPos, touchEndedPos, touchDif;
    private bool touchDown, touchUp;

    /// <summary>The top is last.</summary>
    public List<UIBase> UIStack { get; } = [];

    public List<UIStageCharIdPair> UIFromStack { get; } = [];

    public bool IsOBBDownloadScene { get; set; }

    public bool EnableSwipe { get; set; } = true;

    /// <summary>Drops the swipe under way.</summary>
    public bool SwipeOff { get; set; }

    /// <summary>Pixels that a finger must travel; a share of the window's height, because windows differ.</summary>
    public float swipeSensitivity => Screen.Height * 0.05f;

    public bool IsTop(UIBase? ui) => UIStack.Count > 0 && UIStack[^1] == ui;

    public void AddToStack(UIBase uiBase)
    {
        if (!uiBase.IsAddStack)
            return;
        // Another instance of the same type gives way to the new one. It leaves the stack, the
        // dictionary and the open list before it is destroyed, so that none of them keeps a dead
        // screen.
        if (UIStack.Find(screen => !ReferenceEquals(screen, uiBase) && screen.GetType() == uiBase.GetType()) is UIBase old)
        {
            UIStack.Remove(old);
            if (ReferenceEquals(Get(uiBase.GetType().Name), old))
                uiDic[uiBase.GetType().Name] = uiBase;
            openUIList.Remove(old);
            Destroy(old.SceneObject);
        }
        // A screen that already lies in the stack cuts it back to its place: adding B to A, B, C
        // hides C and leaves A, B. A name on the blacklist skips this and can lie there twice.
        if (UIStack.IndexOf(uiBase) is >= 0 and var place && !uiOverwriteBlacklist.Contains(uiBase.Name))
        {
            while (UIStack.Count > place + 1)
            {
                var above = UIStack[^1];
                UIStack.RemoveAt(UIStack.Count - 1);
                // Screens further down the way are often hidden already, so the open list is asked
                // first.
                if (openUIList.Contains(above))
                    Hide(above);
            }
            return;
        }
        // The screen itself may be the top when it is pushed again, and must not be hidden then.
        if (UIStack is [.., var top] && top != null && !ReferenceEquals(top, uiBase))
            Hide(top);
        UIStack.Add(uiBase);
    }

    public void OnBack(UIBase uiBase)
    {
        LastOpenUI = uiBase;
        // A screen outside the stack has nothing to go back to and is just closed.
        if (!uiBase.IsAddStack)
        {
            Close(uiBase);
            return;
        }
        // With fewer than two entries no screen lies below, so the way back ends in the lobby.
        if (UIStack.Count < 2)
        {
            ToLobby(null);
            return;
        }
        if (!UIStack.Contains(uiBase))
            return;
        CanInputLayer[InputLayer.UIOpen] = false;
        SlideTopBarOut(uiBase);
        UIStack.RemoveAt(UIStack.Count - 1);
        var target = UIStack[^1];
        // Has to come before the routine, which shows the target only while it is in the open
        // list.
        AddOpenedList(target);
        StartRoutine(Co_LoadingOnBack(uiBase, target, null));
    }

    private static void SlideTopBarOut(UIBase screen)
    {
        if (screen.TopBar is UITop bar && bar != null)
            bar.PlayTween(false);
    }

    private IEnumerator Co_LoadingOnBack(UIBase from, UIBase to, Action? onBackFinished)
    {
        isAndroidBackable = false;
        // isShown tells the finally block whether the target came up; the other two tell it what
        // has to be cleared away if not.
        var (isShown, isCovered, isClearTargetUI) = (false, false, false);
        var isHurried = false;
        try
        {
            // The leaving animation runs alongside the loading. It is waited for further down,
            // unless the target fades and covers it anyway.
            var leaving = from is { ReverseAni: true, ChangeUIAni.Clip: not null } ? StartRoutine(from.CoOpenAnimation(true, null, false)) : null;
            yield return from.StartClosingRoutine();

            isClearTargetUI = to.IsAddStack && IsClearTargetUI(from.Name, to.Name);
            var clearCompletely = to.IsAddStack && NeedClearCompletely(isClearTargetUI);
            var target = to;
            isCovered = clearCompletely || to.IsFadeOutIn;
            if (clearCompletely)
            {
                // Taken before ClearCompletely, after which the screen is fetched anew under this
                // name.
                var name = to.Name;
                yield return CoFadeInOrOut(false, null);
                // CoFadeInOrOut has just given the back key back, and the way isn't finished.
                isAndroidBackable = false;
                UIRepeater.SceneObject.SetActive(true);
                if (isClearTargetUI)
                    yield return CoShowLoading();
                yield return ClearCompletely(null);
                var again = new Answer<UIBase?>(done => GetAsync(name, done));
                yield return again;
                // Leaves through the finally block, which clears up because isShown is still
                // false.
                if (again.Value == null)
                    yield break;
                target = again.Value;
                AddOpenedList(target);
                UIStack.Add(target);
            }
            else
            {
                if (to.IsFadeOutIn)
                {
                    to.LoadWhileFading();
                    yield return CoFadeInOrOut(false, null);
                    isAndroidBackable = false;
                }
                if (isClearTargetUI)
                    yield return CoShowLoading();
            }
            isHurried = Hurry();
            yield return target.StartLoadingRoutine();
            if (leaving != null && !target.IsFadeOutIn)
                yield return leaving;
            UIRepeater.SceneObject.SetActive(false);
            if (isClearTargetUI)
            {
                // Input stays blocked until the screen behind it has come.
                opening = null;
                Close(nameof(UILoading));
            }
            // The target may have been destroyed while it loaded.
            if (target == null)
                yield break;
            if (openUIList.Contains(target))
            {
                // Set before Rest and Show, so that the finally block doesn't call Rest a second
                // time if Show throws.
                isShown = true;
                Rest(isHurried);
                Show(target, true);
                if (clearCompletely && !target.IsFadeOutIn)
                    FadeInOrOut(true);
            }
            // Else a screen that was called for before has come over it, and stands alone.
            if (from != null && !ReferenceEquals(from, target) && (isShown || !IsTop(from)))
                Hide(from);
        }
        finally
        {
            isAndroidBackable = true;
            // Reached by an early end as well as by an exception, so the player isn't left with
            // blocked input behind a cover.
            if (!isShown)
            {
                Rest(isHurried);
                LetThePlayerGoOn(isCovered, isClearTargetUI);
            }
        }
        // Also runs when another screen has come over the target, but not after one of the early
        // ends above.
        onBackFinished?.Invoke();
    }

    public void ToLobby(Action<UIBase>? openedCallback)
    {
        // A map that goes on after a start hides the lobby, and is no part of the way back itself.
        if (UIStack is [var only] && IsScreen(only, nameof(UILobby)) && openUIList.Contains(only))
        {
            // The lobby is open and alone, so nothing is loaded and openedCallback isn't called.
            LastOpenUI = only;
            return;
        }
        GetAsync(nameof(UILobby), lobby =>
        {
            if (lobby == null)
                return;
            // Read once the lobby has arrived, because the stack may have changed while it was
            // fetched.
            var top = UIStack.Count > 0 ? UIStack[^1] : null;
            if (top != null)
                SlideTopBarOut(top);
            CanInputLayer[InputLayer.UIOpen] = false;
            // There is no other screen to leave, so the lobby is opened afresh instead of by the
            // way back.
            if (top == null || ReferenceEquals(top, lobby))
            {
                CloseAll();
                OpenAsync(nameof(UILobby), null, openedCallback);
                return;
            }
            // It may be on its way already, with the day's stamps before it: what closes it takes it off the stack.
            CloseAll(top);
            // Checked after CloseAll, which may have taken the lobby off the stack.
            if (!UIStack.Contains(lobby))
                UIStack.Add(lobby);
            AddOpenedList(lobby);
            StartRoutine(Co_LoadingOnBack(top, lobby, () => openedCallback?.Invoke(lobby)));
        });
    }

    public void ClearHistory(bool withoutLobby)
    {
        // Runs from the end because RemoveAt shifts what follows. With withoutLobby the lobby is
        // spared: UILobby, UIWork, UIPopup_ParcelExchange becomes UILobby, UIPopup_ParcelExchange.
        // The screens are forgotten here, not closed.
        for (var i = UIStack.Count - 1; i >= 0; i--)
            if (!IsScreen(UIStack[i], nameof(UIPopup_ParcelExchange)) && !(withoutLobby && IsScreen(UIStack[i], nameof(UILobby))))
                UIStack.RemoveAt(i);
    }

    /// <summary>Puts screens under a shortcut's target.</summary>
    public IEnumerator RegisterUIsOnStack(List<string>? uiNames, bool clearStack)
    {
        // A null list counts as empty, and a screen that didn't load or doesn't belong on the
        // stack is passed over. AddToStack hides the former top and cuts back to a screen that
        // lies there already.
        foreach (var name in uiNames ?? [])
        {
            var load = new Answer<UIBase?>(done => GetAsync(name, done));
            yield return load;
            if (load.Value is { IsAddStack: true } screen)
                AddToStack(screen);
        }
    }

    /// <summary>Makes sure that the lobby and the work hub lie at the bottom.</summary>
    public void CheckStackAndAddUIs(ContentType contentType, Action? onComplete) =>
        StartRoutine(CoAppend([(nameof(UILobby), null), (nameof(UIWork), null)], onComplete));

    public void AddStackWeekDungeonContinueUIs(long stageId, Action? onComplete)
    {
        var data = DataManager.Need<WeekDungeonData>();
        data.TryGetDungeonExcel(stageId, out var row);
        var type = row.WeekDungeonType;
        // The three chaser types share a lobby category of their own; all others count as week
        // dungeons.
        var category = type is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC ? ContentType.Chaser
            : ContentType.WeekDungeon;
        // Ends up empty if the stage's type is neither open now nor open as an addition only.
        var open = data.GetOpenWeekDungeonTypes(ServerClock.Now).Where(other => other == type).ToList();
        if (TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().IsOnlyAdditional(type))
            open.Add(type);
        StartRoutine(CoAppend(
            [(nameof(UILobby), null), (nameof(UIWork), null),
                (nameof(UIWeekDungeonLobby), screen => ((UIWeekDungeonLobby)screen).Initialize(category)),
                (nameof(UIWeekDungeonStageSelect), screen => ((UIWeekDungeonStageSelect)screen).SetData(open))], onComplete));
    }

    /// <summary>Fetched one after another, so that they lie in this order however long each takes.</summary>
    private IEnumerator CoAppend((string Name, Action<UIBase>? SetUp)[] screens, Action? onComplete)
    {
        foreach (var (name, setUp) in screens)
        {
            // A screen that lies there already keeps its place and its state; its set-up isn't run
            // again.
            if (UIStack.Exists(screen => screen.Name == name))
                continue;
            var load = new Answer<UIBase?>(done => GetAsync(name, done));
            yield return load;
            if (load.Value == null)
                continue;
            setUp?.Invoke(load.Value);
            UIStack.Add(load.Value);
        }
        // Called even if some of the screens didn't load.
        onComplete?.Invoke();
    }

    // Where the formation was opened from.

    public void PushToUIFromStack(UIStageCharIdPair item)
    {
        // An entry of the same origin is dropped together with all above it: pushing a new B on A,
        // B, C leaves A and the new B.
        var place = UIFromStack.FindIndex(other => other.uiStage == item.uiStage);
        if (place >= 0)
            UIFromStack.RemoveRange(place, UIFromStack.Count - place);
        UIFromStack.Add(item);
    }

    public void PopUIFromStack()
    {
        if (UIFromStack.Count > 0)
            UIFromStack.RemoveAt(UIFromStack.Count - 1);
    }

    /// <summary>
    /// Needs at least one entry; an empty list throws.
    /// </summary>
    public UIStageCharIdPair GetTopOfUIFromStack() => UIFromStack[^1];

    public void SetServerIdOnTopElement(long serverId, bool isFromLobby)
    {
        // An empty stack gets a lobby entry, so that the id has a place. From the lobby, the push
        // also cuts away an older lobby entry and what lies above it.
        if (UIFromStack.Count == 0 || isFromLobby)
            PushToUIFromStack(new UIStageCharIdPair(UIFormation.From.Lobby, serverId));
        else
            UIFromStack[^1].serverId = serverId;
    }

    public void OpenQuitPopup() => OpenAsync<UIPopup_System>(popup => popup.InitializeQuitPopup());

    public void CanNotUseBackButtonToast() => TaskManager.Instance.GetTask<ToastTask>()?.ShowToast("CanNotCloseSystemPopup");

    private static bool IsTutorialState => TaskManager.IsAlive && TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true };

    // Once a frame.

    protected override void Update()
    {
        if (IsOBBDownloadScene)
            return;
        if (EnableSwipe)
            CheckSwipe();
        CheckBackKey();
        // A text line that has the focus keeps Enter for itself, and an answer that is switched
        // off doesn't react.
        if (Input.IsPressed(Key.Enter) && CanInputLayer.CanInput && InterfaceInput.Focus?.GetComponent<TextInput>() == null
            && Top?.AnswerToEnter is { ActiveAndEnabled: true } answer)
        {
            // A line that the answer gives back to the player doesn't hear the same key.
            Input.TakeKeyboard();
            answer.onClick.Execute();
        }
    }

    /// <summary>The one that hears the keys.</summary>
    private UIBase? Top => openUIList.FindLast(screen => screen.SceneObject.ActiveInHierarchy && !screen.IsFloating
        && !IsScreen(screen, nameof(UIOperator)) && !IsScreen(screen, nameof(UIShowFPS)));

    private void CheckBackKey()
    {
        if (!isAndroidBackable || !Input.IsPressed(Key.Back))
            return;
        // During the tutorial the back key works while UIScenarioNew is open. In the other refused
        // cases, too, the player gets a toast instead of silence.
        if (CanInputLayer.CanInput && (IsOpened(nameof(UIScenarioNew)) || !IsTutorialState) && Top is { IsAndroidBackButton: true } top)
        {
            top.OnAndroidBackButton();
            return;
        }
        CanNotUseBackButtonToast();
    }

    /// <summary>Where the swipe that a screen hears of began.</summary>
    public Vector2 SwipeStart { get; private set; }

    private void CheckSwipe()
    {
        if (IsTutorialState || !CanInputLayer.CanInput)
            return;
        // Forgets the start of the swipe, so that lifting the finger later isn't heard. SwipeOff
        // clears itself and has to be set again for another swipe.
        if (SwipeOff || InputWrapper.IsMultitapNow())
        {
            touchDown = false;
            SwipeOff = false;
            touchBeganPos = default;
            return;
        }
        touchDown = InputWrapper.GetTouchDown();
        touchUp = InputWrapper.GetTouchUp();
        if (touchDown)
            touchBeganPos = InputWrapper.GetInputPosition();
        if (!touchUp || touchBeganPos.LengthSquared() < 1e-10f)
            return;
        touchEndedPos = InputWrapper.GetInputPosition();
        touchDif = touchEndedPos - touchBeganPos;
        SwipeStart = new Vector2(touchBeganPos.X, touchBeganPos.Y);
        // Cleared before the swipe is passed on, so that one touch is heard once.
        touchBeganPos = touchEndedPos = default;
        if (openUIList.Count == 0)
            return;
        var (wide, high) = (MathF.Abs(touchDif.X), MathF.Abs(touchDif.Y));
        // The longer direction counts, and it must exceed the threshold. In a window 1000 pixels
        // high that is 50: a way of (-80, 30) is a swipe to the left, (60, 60) is none because
        // neither side is longer. Y grows upwards, so a negative one means down.
        if (wide > swipeSensitivity && wide > high)
            openUIList[^1].Swipe(touchDif.X < 0 ? SwipeDir.Left : SwipeDir.Right);
        else if (high > swipeSensitivity && high > wide)
            openUIList[^1].Swipe(touchDif.Y < 0 ? SwipeDir.Down : SwipeDir.Up);
    }
}
