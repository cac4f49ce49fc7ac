/*
 * Drives the window through a first start by script, then logs out and comes back to the lobby.
 * Walk holds the script; Until, Rest, Tap and Keep serve it, and all of them draw through Frame,
 * on one clock. For the prologues it hands the window to PrologueRoad. A station that is late
 * throws a TimeoutException, which Walk turns into a last picture, a line about the open screens
 * and false.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.Assets;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// Walks from the program's start into the lobby, as a new player would, and keeps a picture of each station. It ends with an
/// error where a station doesn't come.
/// </summary>
internal sealed class Road(Window window, string folder)
{
    private const double LongestWait = 60;

    /// <summary>
    /// Starts with the object, not with Walk. The limits, the frames' lengths and the printed times
    /// are all read from it.
    /// </summary>
    private readonly Stopwatch clock = Stopwatch.StartNew();
    private int pictures;

    private static UIManager Screens => UIManager.Instance;

    private static UITitle? Title => Screens.Get<UITitle>();

    /// <summary>
    /// IsAlive is asked first, as the rest goes through the manager's instance. The patch screen
    /// must be gone, or the tap would meet it in place of the title.
    /// </summary>
    public static bool IsTitleWaiting =>
        UIManager.IsAlive && Title is { touchToStartIndicator.ActiveSelf: true, IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput
        && !Screens.IsOpened<UIPatchDownload>();

    public bool Walk()
    {
        try
        {
            Directory.CreateDirectory(folder);
            Until("the patch screen", static () => UIManager.IsAlive
                && Screens.Get<UIPatchDownload>() is { patchDescriptionLabel.Text.Length: > 0 });
            // Past 0.3 the bar is partly filled when the picture is taken.
            Until("a download", static () => Screens.Get<UIPatchDownload>()!.patchSlider.Value > 0.3f);
            Keep("patch");
            Until("the title", static () => IsTitleWaiting);
            Rest(1);
            Keep("title");
            Tap(null);
            Until("the terms", static () => Title!.agreementPopup is { SceneObject.ActiveInHierarchy: true, HasAgreementContent: true });
            Tap(Title!.agreementPopup.userAgreementContentAcceptCheckBox);
            Tap(Title!.agreementPopup.privacyPolicyContentAcceptCheckBox);
            Keep("terms");
            Tap(Title!.agreementPopup.confirmButton);
            Until("the question about a new account", IsAsked);
            Tap(Screens.Get<UIPopup_System>()!.ConfirmButton);
            Until("the question for a name", static () => Title!.nicknamePopup.SceneObject.ActiveInHierarchy
                && UIManager.CanInputLayer.CanInput);
            // The tap comes before the typing, so that the field has the focus when the letters
            // arrive. The rest after them lets the name show in the picture.
            Tap(Title!.nicknamePopup.nicknameInput);
            Input.ReportTyped("Mina");
            Rest(0.2f);
            Keep("name");
            Tap(Title!.nicknamePopup.confirmButton);
            Until("the question for a call name", static () => Title!.callNamePopup.SceneObject.ActiveInHierarchy
                && UIManager.CanInputLayer.CanInput);
            Keep("callname");
            Tap(Title!.callNamePopup.confirmButton);
            Until("the question about the download", static () => Screens.IsOpened<UIPatchDownload>() && IsAsked());
            Rest(0.5f);
            Keep("download");
            Tap(Screens.Get<UIPopup_System>()!.OkButton);
            if (!new PrologueRoad(window, folder).Walk())
                return false;
            // PrologueRoad drew its own frames while this clock ran on. If it stood at 20 s before
            // and at 95 s after, the next frame would otherwise be 75 s long.
            last = (float)clock.Elapsed.TotalSeconds;
            Until("the lobby", static () => IsInLobby);
            Rest(1);
            Keep("lobby");

            // Whatever ends a session comes back to the title. From there it takes one tap.
            var again = clock.Elapsed;
            // The account exists now, so neither terms nor names are waited for on this second way
            // in.
            AssetHost.Logout();
            Until("the patch screen again", static () => Screens.IsOpened<UIPatchDownload>());
            Until("the title again", static () => IsTitleWaiting);
            Console.WriteLine($"The way back to the title took {(clock.Elapsed - again).TotalSeconds:0.0} s.");
            Keep("again");
            again = clock.Elapsed;
            Tap(null);
            Until("the lobby again", static () => IsInLobby);
            Console.WriteLine($"From the tap to the lobby it took {(clock.Elapsed - again).TotalSeconds:0.0} s.");
            Rest(1);
            Keep("welcome");
            return true;
        }
        catch (TimeoutException late)
        {
            // Takes the next number like any other picture, and shows where the walk stopped.
            Keep("stuck");
            Console.Error.WriteLine($"{late.Message} Input: {UIManager.CanInputLayer.GetInputLayerString()}. "
                + $"Open: {string.Join(", ", Screens.OpenUIList.Select(static screen => screen.Name))}");
            return false;
        }
    }

    private static bool IsInLobby =>
        Screens.Get<UILobby>() is { SceneObject.ActiveInHierarchy: true, IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput
        && !Screens.IsOpened<UIPatchDownload>();

    /// <summary>
    /// A question that is still moving, or that lies under blocked input, doesn't count yet: a tap
    /// on it could be lost.
    /// </summary>
    private static bool IsAsked() =>
        Screens.Get<UIPopup_System>() is { SceneObject.ActiveInHierarchy: true, IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;

    private void Until(string what, Func<bool> isThere)
    {
        // Each station has 60 s of its own: a wait that begins at 100 s gives up after 160 s. A
        // wish to quit ends it at once, as the station wouldn't come any more.
        var limit = clock.Elapsed.TotalSeconds + LongestWait;
        while (!isThere())
        {
            if (clock.Elapsed.TotalSeconds > limit || GameLoop.QuitRequested)
                throw new TimeoutException($"{what} did not come.");
            Frame();
        }
        Console.WriteLine($"{clock.Elapsed.TotalSeconds,5:0.0} s  {what}");
    }

    /// <summary>
    /// The clock's time at the last frame, in seconds. It begins at 0, so the first frame covers
    /// all the time since the object was made.
    /// </summary>
    private float last;

    private void Frame()
    {
        // The game moves on by the real time that has passed, so its seconds match those that are
        // printed.
        var now = (float)clock.Elapsed.TotalSeconds;
        window.Frame(now - last);
        last = now;
    }

    private void Rest(float seconds)
    {
        for (var end = clock.Elapsed.TotalSeconds + seconds; clock.Elapsed.TotalSeconds < end;)
            Frame();
    }

    /// <summary>In the middle of what is given, or of the window.</summary>
    private void Tap(Component? target)
    {
        // The window's middle also serves a component without a Widget. Corners 0 and 2 lie
        // opposite each other: (100, 40) and (300, 80) give (200, 60).
        var place = new Vector2(Screen.Width, Screen.Height) / 2;
        if (target != null && target.GetComponent<Widget>() is Widget widget && widget.WorldCorners is var corners)
            place = InterfaceRoot.WorldToScreen((corners[0] + corners[2]) / 2);
        // Two frames lie between press and release, so the game sees the finger down before it
        // lifts. The rest gives the answer time to begin.
        Input.Report(0, TouchPhase.Began, place);
        Frame();
        Frame();
        Input.Report(0, TouchPhase.Ended, place);
        Rest(0.3f);
    }

    private void Keep(string name)
    {
        // The capture is asked for first, and the frame after it fills it. When no picture comes,
        // nothing is written and no number is used up: Road_1_patch.png, then Road_2_title.png.
        var capture = RenderPipeline.Capture();
        Frame();
        if (capture.Picture is PictureFile picture)
            File.WriteAllBytes(Path.Combine(folder, $"Road_{++pictures}_{name}.png"), picture.ToPng());
    }
}
