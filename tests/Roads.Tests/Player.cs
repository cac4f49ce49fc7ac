using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Roads.Tests;

/// <summary>Does what a road says. Where something fails, the player presses what the game offers and tries again, as people do.</summary>
internal sealed class Player(Device device, Trouble trouble)
{
    /// <summary>Real seconds, for what never comes to an end.</summary>
    private const float LongestWait = 150;

    /// <summary>Seconds on the game's clock, after which no rule below waits for more of them.</summary>
    private const float LongestGameWait = 95;

    private const int MostGreetings = 20, MostOnTheWayHome = 40;

    /// <summary>How long nothing has been under way, in real time; and how long this wait has taken in all.</summary>
    private readonly OwnTime quiet = new(), real = new();
    private float since;
    private int presses, returns, again, swallowed, backs, reminders, greeted;
    private readonly HashSet<Step> told = [];

    /// <summary>Seconds after which a road that nothing troubles counts as one that can't be walked.</summary>
    public float Patience { get; init; } = 60;

    /// <summary>
    /// Her account was here before: what greets others may stay away, and what a road doesn't tell of may come.
    /// </summary>
    public bool HasBeenHere { get; init; }

    /// <summary>Before each deed but the first, once the one before it has settled.</summary>
    public Action<Step>? Settled { get; init; }

    /// <summary>Whatever a road is about, a guide that speaks is heard out first.</summary>
    private static void ListenToGuide()
    {
        if (!UIManager.IsAlive || !UIManager.CanInputLayer.CanInput || !TaskManager.IsAlive
            || TaskManager.Instance.GetTask<TutorialTask>() is not { IsTutorialState: true })
            return;
        foreach (var screen in UIManager.Instance.OpenUIList.ToArray())
            if (screen.GetComponentInChildren<UITutorialCharacterDialog>() is { SceneObject.ActiveInHierarchy: true } guide)
                guide.OnClick();
    }

    /// <summary>Lobby and cafe show only their view when they weren't touched for a while.</summary>
    private static void WakeLobby()
    {
        if (UIManager.IsAlive && UIManager.CanInputLayer.CanInput
            && UIManager.Instance.OpenUIList is [.., var screen]
            && screen.GetComponentInChildren<UILobbyScreenshotMode>() is { IsOpen: true } mode)
            ScreenDriver.TapMiddle(mode.lobbyButton);
    }

    /// <summary>A step in the lobby first closes what has opened there by itself.</summary>
    private static bool CloseAnnouncements(string wanted)
    {
        if (!UIManager.IsAlive || !UIManager.CanInputLayer.CanInput || !UIManager.Instance.IsOpened<UILobby>())
            return false;
        foreach (var name in new[] { nameof(UIPopup_System), nameof(UIPopup_Guide), nameof(UINotice) })
            if (name != wanted && UIManager.Instance.IsOpened(name) && UIManager.Instance.Get(name) is { IsAnimationEnd: true } popup)
            {
                popup.OnAndroidBackButton();
                return true;
            }
        return false;
    }

    /// <summary>
    /// On the game's clock, and while nothing was read, unpacked or on its way from the servers: other threads keep to no clock of ours,
    /// and a busy machine takes its time.
    /// </summary>
    private bool HasWaited(float seconds, float quietSeconds) =>
        Time.UnscaledNow - since > seconds && (quiet.Seconds > quietSeconds || real.Seconds > LongestWait);

    /// <summary>
    /// While other threads work, the game's clock keeps step with theirs: on a slow machine, too, it doesn't give up on them early. Nor does
    /// it run through hours when only real time is still waited for.
    /// </summary>
    internal void Frame(float seconds)
    {
        trouble.Frame?.Invoke();
        quiet.Step();
        real.Step();
        var isUnderWay = trouble.IsSomethingUnderWay;
        if (!isUnderWay && Time.UnscaledNow - since < LongestGameWait)
        {
            GameLoop.Frame(seconds);
            return;
        }
        GameLoop.Frame(1 / 240f);
        Thread.Sleep(1);
        if (isUnderWay)
            quiet.Restart();
    }

    private void BeginWait()
    {
        since = Time.UnscaledNow;
        quiet.Restart();
        real.Restart();
    }

    /// <summary>Null at the road's end, else why it doesn't go on.</summary>
    public string? Walk(IReadOnlyList<Step> steps)
    {
        BeginWait();
        var settled = 0;
        for (var at = 0; at < steps.Count;)
        {
            if (WhyNot(steps[at]) is not string obstacle)
            {
                if (settled < at && Settled != null)
                {
                    settled = at;
                    Rest();
                    Settled(steps[at - 1]);
                    continue;
                }
                if (steps[at].Verb == "see")
                    told.Add(steps[at]);
                Do(steps[at++]);
                again = 0;
                greeted = 0;
                BeginWait();
                continue;
            }
            ListenToGuide();
            WakeLobby();
            // A student may sit for minutes beside the picture.
            if (steps[at].Text == "student" && HasWaited(Patience / 2, 0.2f))
                Room.LookForStudents();
            if (steps[at].Screen == nameof(UILobby) || steps[at].Verb == "open")
                CloseAnnouncements(steps[at].Screen);
            // One that came in the moment of a touch has swallowed it.
            else if (at > 0 && steps[at - 1] is { Verb: "tap", Screen: nameof(UILobby) } && CloseAnnouncements(steps[at].Screen)
                && ++swallowed < 5)
                at--;
            if (HasBeenHere && HasWaited(1, 0.05f) && greeted < MostGreetings && Take(Greetings.All))
            {
                greeted++;
                BeginWait();
                continue;
            }
            if (HasBeenHere && HasWaited(3, 0.05f) && MayStayAway(steps, at))
            {
                at += steps[at] is { Verb: "see", Field: "" } && at + 1 < steps.Count && steps[at + 1].Verb == "back" ? 2 : 1;
                BeginWait();
                continue;
            }
            // A long wait needs no close look.
            Frame(HasWaited(5, 0.2f) ? 0.1f : 1 / 60f);
            if (!trouble.HasStruck)
            {
                // A touch that led nowhere is repeated, as people do: a guest of the cafe may have walked on before the finger came.
                if (HasWaited(8, 0.05f) && again < 3 && at > 0 && steps[at - 1].Verb is "tap" or "touch" or "drag" && WhyNot(steps[at - 1]) == null)
                {
                    Console.WriteLine($"'{steps[at - 1]}' led nowhere the first time. {State}");
                    Do(steps[at - 1]);
                    again++;
                    BeginWait();
                }
                if (HasWaited(Patience, 3))
                    return $"'{steps[at]}' can't be done: {obstacle}. {State}"
                        + $"{(at > 0 && WhyNot(steps[at - 1]) is string before ? $"; before it, '{steps[at - 1]}': {before}" : "")}";
                continue;
            }
            if (Enumerable.Range(at, steps.Count - at)
                .LastOrDefault(i => steps[i].Verb == "see" && WhyNot(steps[i]) == null && IsOnTop(steps[i].Screen), -1) is >= 0
                and var seen)
            {
                at = seen;
                continue;
            }
            if (HasWaited(1, 0.02f) && AnswerPopup())
            {
                // The trouble won't get better by trying.
                if (++presses >= 3)
                    trouble.End();
                if (presses > 70)
                    return $"is asked without end before '{steps[at]}'. {State}";
                BeginWait();
            }
            else if (HasWaited(10, 0.05f) && reminders < 5 && TouchWhatWasShown(steps))
            {
                reminders++;
                BeginWait();
            }
            // In a battle that key is a pause, and the fight goes on by itself.
            else if (backs < 5 && !UIManager.Instance.IsOpened<UIBattle>() && (returns >= 12 * (backs + 1) || HasWaited(20, 0.1f)))
            {
                // What was missing has left a screen on which this road knows nothing to do, or nothing that helps.
                backs++;
                Do(new Step("back", "", "", ""));
                BeginWait();
            }
            else if (HasWaited(3, 0.05f) && (told.Contains(steps[at]) || steps[at].Verb == "see" && trouble.IsMeantBy(steps[at].Screen))
                && at + 1 < steps.Count && steps[at + 1].Verb == "back")
            {
                // A note that comes once was read before the session ended, or was the thing that broke.
                at += 2;
                BeginWait();
            }
            else if (HasWaited(3, 0.02f) && FindOther(steps, at) is >= 0 and var other)
            {
                at = other;
                if (++returns >= 3)
                    trouble.End();
                if (returns > 70)
                    return $"goes round in circles at '{steps[at]}'. {State}";
                Do(steps[at++]);
                BeginWait();
            }
            else if (HasWaited(45, 0.1f) && !trouble.IsOver)
            {
                trouble.End();
                BeginWait();
            }
            else if (HasWaited(90, 3))
            {
                if (trouble.HasLostAnswer && ComesHome())
                    return null;
                return $"is locked out before '{steps[at]}': {obstacle}. {State}";
            }
        }
        return null;
    }

    /// <summary>
    /// A map lies open below its popups all the time: to see it there is no sign that the player has come back to it. Over the lobby may lie
    /// what opens there by itself, but no question.
    /// </summary>
    private static bool IsOnTop(string screen) =>
        UIManager.Instance.OpenUIList.LastOrDefault(static open => !open.IsFloating && open.SceneObject.ActiveInHierarchy) is UIBase top
        && (top.Name == screen || screen == nameof(UILobby) && top is not UIPopup_System);

    /// <summary>The first that can be done now.</summary>
    private static bool Take(IEnumerable<Step> touches)
    {
        if (touches.FirstOrDefault(static touch => touch.Verb == "tap" && IsOnTop(touch.Screen) && WhyNot(touch) == null) is not Step first)
            return false;
        Do(first);
        return true;
    }

    /// <summary>It greets others alone, or the question wasn't asked this time. Each dice journey meets somebody else.</summary>
    private static bool MayStayAway(IReadOnlyList<Step> steps, int at) => Greetings.All.Contains(steps[at])
        || steps[at].Screen is nameof(UITBGCampaign) or nameof(UIPopup_TBGIncounter)
        || steps[at].Screen == nameof(UIPopup_System)
            && steps.Skip(at + 1).FirstOrDefault(static next => !Greetings.All.Contains(next)) is Step later && WhyNot(later) == null;

    /// <summary>Also after a lost answer: the server did what it told of, so that the road's last deeds may have nothing left to do.</summary>
    public bool ComesHome()
    {
        for (var tries = 0; tries < MostOnTheWayHome && UIManager.Instance.OpenUIList is not [UILobby]; tries++)
            GoBack();
        return UIManager.Instance.OpenUIList is [UILobby] && UIManager.CanInputLayer.CanInput;
    }

    /// <summary>A step on the way home: by the back key, or by what has to be touched before it.</summary>
    public void GoBack()
    {
        ListenToGuide();
        if (Finger.IsAskedToQuit || !Take(Greetings.All) && !Take(Greetings.WaysOut) && !AnswerPopup())
            Do(new Step("back", "", "", ""));
        Rest();
    }

    private static string State =>
        $"Layers {UIManager.CanInputLayer.GetInputLayerString()}; "
        + $"open {string.Join(", ", UIManager.Instance.OpenUIList.Select(static screen => screen is UIPopup_System ? $"'{screen.Read("MessageLabels[0]")}'" : screen.Name))}"
        + $"\n    What can be touched: {string.Join(", ", Places.Now)}";

    /// <summary>Each time another one: the latest that can be done now, then the one before it, and so on.</summary>
    private int FindOther(IReadOnlyList<Step> steps, int at)
    {
        var possible = Enumerable.Range(0, steps.Count).Reverse()
            .Where(i => i != at && steps[i].Verb is "tap" or "hold" or "write" or "enter" or "open" or "touch" && WhyNot(steps[i]) == null).ToArray();
        return possible.Length == 0 ? -1 : possible[returns % possible.Length];
    }

    /// <summary>A guide points once. Where she no longer does, the player still knows what she was shown.</summary>
    private static bool TouchWhatWasShown(IReadOnlyList<Step> steps)
    {
        foreach (var step in steps.Where(static step => step.Field.EndsWith("Pointer", StringComparison.Ordinal)))
            if (WhyNot(new Step("see", step.Screen, "", "")) == null
                && UIManager.Instance.Get(step.Screen)!.Part(step.Field)
                .GetComponentInChildren<UITutorialButton>(true) is { obj: SceneObject shown }
                && shown.GetComponentInChildren<ZorvButton>() is { ActiveAndEnabled: true } button
                && button.GetComponent<TouchArea>() is { Enabled: true } area && InterfaceCheck.FaultOf(area) == null)
            {
                button.Tap();
                return true;
            }
        return false;
    }

    private static bool AnswerPopup()
    {
        // After a failure the patch screen waits for a touch to try again.
        foreach (var (screen, button) in new[] { (nameof(UIPopup_System), "ConfirmButton"), (nameof(UIPopup_System), "OkButton"),
            (nameof(UIPopup_ScenarioSkip), "confirm"), (nameof(UIPatchDownload), nameof(UIPatchDownload.TouchToStartBtn)) })
            if (WhyNot(new Step("tap", screen, button, "")) == null)
            {
                UIManager.Instance.Get(screen)!.Tap(button);
                return true;
            }
        return false;
    }

    /// <summary>Null when it can be done now.</summary>
    private static string? WhyNot(Step step)
    {
        if (!UIManager.IsAlive)
            return "there are no screens yet";
        if (step.Verb == "login")
            // In the middle of her first steps a player comes back to where they lead next.
            return UIManager.Instance.IsOpened<UILobby>() || UIManager.Instance.IsOpened<UIStageSelect>() ? null : "the lobby isn't open";
        if (!UIManager.CanInputLayer.CanInput)
            return "touches are blocked";
        if (step.Verb == "back")
            return null;
        if (step.Verb == "open")
            return UIManager.Instance.OpenUIList is [UILobby] ? null : "the way there begins in the lobby";
        if (!UIManager.Instance.IsOpened(step.Screen) || UIManager.Instance.Get(step.Screen) is not { IsAnimationEnd: true } screen)
            return $"{step.Screen} isn't open";
        if (step.Verb == "point")
            return screen switch
            {
                UICampaign { Flow.IsPlaying: true } => "the map goes on by itself",
                UICampaign when screen.GetComponentInChildren<UITutorialCharacterDialog>() != null => "the guide speaks",
                UITBGCampaign or UICampaign or UIConquest when PixelOf(screen, step) != null => null,
                _ => "there is no such tile",
            };
        if (step.Verb is "touch" or "drag" && Room.Find(step.Text) == null)
            return $"no {step.Text} can be touched";
        if (step.Verb == "drag" && step.Field == "" && Room.Find("piece") == null)
            return "nothing is being moved";
        if (step.Field == "")
            return null;
        try
        {
            if (step.Verb == "see")
                return !screen.Shows(step.Field) ? "it isn't shown"
                    : step.Text == "" || screen.Read(step.Field)
                    .Contains(step.Text, StringComparison.Ordinal) ? null : $"it says '{screen.Read(step.Field)}'";
            var part = screen.Part(step.Field);
            return !part.SceneObject.ActiveInHierarchy ? "it is hidden"
                : part.GetComponent<TouchArea>() is not TouchArea area ? null
                : area.Enabled ? InterfaceCheck.FaultOf(area) : "it takes no touches";
        }
        catch (ArgumentException missing)
        {
            return missing.Message;
        }
    }

    /// <summary>The tile at the location that the step names.</summary>
    private static Vector2? PixelOf(UIBase screen, Step step)
    {
        return screen switch
        {
            UICampaign map => map.Map?.HexaTileVisualList.Find(tile => IsMeant(tile.Data.Location)) is HexaTileVisual tile ? map.PixelOf(tile) : null,
            UIConquest map => map.Map?.ConquestTileVisualList.Find(tile => IsMeant(tile.Data.Location)) is ConquestTileVisual tile
                ? map.PixelOf(tile) : null,
            UITBGCampaign board => Board.Find(board, step.Text),
            _ => null,
        };

        bool IsMeant(HexLocation location) => $"{location.X},{location.Y}" == step.Text;
    }

    private static void Point(Vector2 pixel)
    {
        Input.Report(0, TouchPhase.Began, pixel);
        Input.Report(0, TouchPhase.Ended, pixel);
        for (var frame = 0; frame < 5; frame++)
            GameLoop.Frame(1 / 60f);
    }

    /// <summary>A list may begin elsewhere for a player who was there before.</summary>
    private static void ScrollTo(Component part)
    {
        if (part.GetComponent<TouchArea>() is not TouchArea area
            || part.SceneObject.GetComponentInParent<ScrollView>() is not ScrollView list
            || list.Panel.Shows(area.Transform.ToWorld(new(area.LocalBox.Center, 0))))
            return;
        list.MoveRelative(new(list.Panel.ConstrainOffset(Widget.BoxOf(part.Transform, list.Transform)), 0));
        GameLoop.Frame(1 / 60f);
    }

    private static void Do(Step step)
    {
        switch (step.Verb)
        {
            case "tap":
                ScrollTo(UIManager.Instance.Get(step.Screen)!.Part(step.Field));
                UIManager.Instance.Get(step.Screen)!.Tap(step.Field);
                break;
            case "hold":
                UIManager.Instance.Get(step.Screen)!.Part(step.Field).Hold(3);
                break;
            case "write":
                UIManager.Instance.Get(step.Screen)!.Write(step.Field, step.Text);
                break;
            case "point":
                Point(PixelOf(UIManager.Instance.Get(step.Screen)!, step)!.Value);
                break;
            case "touch":
                Room.Touch(Room.Find(step.Text)!.Value);
                break;
            case "drag":
                Room.Drag(step.Field == "" ? Room.Find("piece")!.Value
                    : ScreenDriver.MiddleOf(UIManager.Instance.Get(step.Screen)!.Part(step.Field)), Room.Find(step.Text)!.Value);
                break;
            case "open" when Banners.To(step.Screen) is SmallBannerBase banner:
                banner.OnClickBanner();
                break;
            case "open":
                UIManager.Instance.OpenAsync(step.Screen);
                break;
            case "back":
                Input.ReportKey(Key.Back);
                GameLoop.Frame(1 / 60f);
                break;
        }
    }

    /// <summary>
    /// A second, and until the server has answered what the last step asked, in its own time. What loads is waited for, too: four hundred
    /// such seconds may pass before a thread has read one picture.
    /// </summary>
    public void Rest()
    {
        for (var frame = 0; frame < 60; frame++)
            GameLoop.Frame(1 / 60f);
        for (BeginWait(); (!UIManager.CanInputLayer.CanInput || GameSessionManager.Instance.SessionQueueCount > 0
            || UIManager.Instance.IsOpened<UILoading>() || trouble.IsSomethingUnderWay) && !HasWaited(10, 1);)
            Frame(1 / 60f);
    }

    /// <summary>What the walk has left behind that keeps a player from going on.</summary>
    public IEnumerable<string> Leftovers()
    {
        Rest();
        var screens = UIManager.Instance;
        if (!UIManager.CanInputLayer.CanInput)
            yield return $"touches stay blocked: {UIManager.CanInputLayer.GetInputLayerString()}";
        if (screens.FadeInOutTween.SceneObject.ActiveInHierarchy)
            yield return "the cover stays";
        if (screens.IsOpened(nameof(UILoading)))
            yield return "the loading screen stays";
        if (screens.UIRepeater.SceneObject.ActiveInHierarchy)
            yield return "the waiting sign stays";
        if (screens.CurrentCamera == null || !screens.CurrentCamera.ActiveAndEnabled)
            yield return "no camera sees the world";
        if (TimeScaleService.IsPaused || Time.Scale == 0)
            yield return "the time stands still";
        foreach (var fault in device.Faults)
            yield return fault;
    }
}
