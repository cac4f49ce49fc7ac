/*
 * Drives the game's frames from inside a walk: a subclass's Play waits for screens, presses
 * buttons and keeps pictures, and every wait passes frames itself, so that a walk reads as one
 * straight sequence. Waiting draws nothing through the pipeline; Keep draws, through the window. A
 * wait that runs out and a button that can't be pressed both throw TimeoutException, which Walk
 * turns into a last picture, a message and false.
 */
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// Plays through the buttons that a player sees, and keeps a picture of each station. Only those are drawn, so that it takes seconds where
/// nothing but software draws.
/// </summary>
internal abstract class SilentWalk(Window window, string folder, string name)
{
    private const float Step = 1 / 30f, LongestWait = 300;

    private int pictures;

    protected static UIManager Screens => UIManager.Instance;

    /// <summary>The screen has come, and takes touches.</summary>
    protected static bool Stands<T>() where T : UIBase =>
        Screens.IsOpened<T>() && Screens.Get<T>() is { IsAnimationEnd: true, SceneObject.ActiveInHierarchy: true }
        && UIManager.CanInputLayer.CanInput;

    protected abstract void Play();

    public bool Walk()
    {
        // Other exceptions than a TimeoutException go on to the caller.
        try
        {
            Play();
            return true;
        }
        catch (TimeoutException late)
        {
            Keep("stuck");
            Console.Error.WriteLine($"{late.Message} Input: {UIManager.CanInputLayer.GetInputLayerString()}. "
                + $"Open: {string.Join(", ", Screens.OpenUIList.Select(static screen => screen.Name))}");
            return false;
        }
    }

    protected T See<T>(string picture) where T : UIBase
    {
        Until(typeof(T).Name, Stands<T>);
        Run(0.5f);
        Keep(picture);
        return Screens.Get<T>()!;
    }

    protected void Press(ZorvButton? button)
    {
        // The click goes to the button itself and not through a touch, so what would stop a finger
        // has to be asked here.
        if (button == null || !button.SceneObject.ActiveInHierarchy || !button.isColliderEnabled)
            throw new TimeoutException($"{(button == null ? "A button" : button.Name)} can't be pressed.");
        button.IgnoreExcute(ZorvButton.Trigger.OnClick);
        Run(0.1f);
    }

    /// <summary>Once pressed, it stays so from one battle to the next.</summary>
    protected void LetThemFight()
    {
        if (Screens.Get<UIBattle>()!.AutoOffButton is { SceneObject.ActiveInHierarchy: true } button)
            Press(button);
    }

    /// <summary>What has opened may offer to go there; this player stays.</summary>
    protected void SeeResults(UIVictory victory) => Until("the results' end", () =>
    {
        // The condition also acts: it is asked before each frame, so a popup is closed as soon as
        // it takes input.
        if (Stands<UIPopup_System>())
            Press(Screens.Get<UIPopup_System>()!.CancelButton);
        return victory.confirmButton.SceneObject.ActiveInHierarchy;
    });

    /// <summary>Each line to its end, with the first answer to each question.</summary>
    protected void ReadStory(Func<bool> isOver)
    {
        // The story's Shown when it was last answered. While that stays the same, there is nothing
        // to answer and only the end is asked for.
        var seen = 0;
        Until("the story's end", () =>
        {
            if (Screens.Get<UIScenarioNew>() is not { IsStanding: true } story || !UIManager.CanInputLayer.CanInput || story.Shown == seen)
                return isOver();
            if (story.selection.SceneObject.ActiveInHierarchy)
            {
                seen = story.Shown;
                Keep("question");
                story.selection.GetComponentInChildren<UIScenarioSelectionElement>()!.OnSelect();
            }
            else if (story.touchArea.SceneObject.ActiveInHierarchy)
            {
                // Noted before the touches: read after them, it could already be the next line's
                // number, and that line would be passed over.
                seen = story.Shown;
                story.OnTouch();
                Run(0.3f);
                Keep("line");
                story.OnTouch();
            }
            return false;
        });
    }

    /// <summary>With a finger, in the middle of it.</summary>
    protected static void Touch(Widget widget)
    {
        // Corners 0 and 2 lie opposite each other, so half their sum is the middle: (0, 0) and
        // (200, 100) give (100, 50).
        var corners = widget.WorldCorners;
        var place = InterfaceRoot.WorldToScreen((corners[0] + corners[2]) / 2);
        Input.Report(0, TouchPhase.Began, place);
        // Frames have to pass between the two reports, so that the game sees the finger down
        // before it is lifted.
        Run(0.1f);
        Input.Report(0, TouchPhase.Ended, place);
        Run(0.1f);
    }

    protected static void Until(string what, Func<bool> isThere)
    {
        // The condition comes first, so one that holds already costs no frame.
        for (var end = Time.UnscaledNow + LongestWait; !isThere();)
        {
            if (Time.UnscaledNow > end)
                throw new TimeoutException($"{what} did not come.");
            PassFrame();
            Thread.Sleep(1);
        }
        Console.WriteLine(what);
    }

    protected static void Run(float seconds)
    {
        for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end;)
            PassFrame();
    }

    /// <summary>Without drawing it.</summary>
    internal static void PassFrame()
    {
        // Other handlers of Draw still run. Afterwards the pipeline is subscribed again, as the
        // last of them.
        GameLoop.Draw -= RenderPipeline.Draw;
        GameLoop.Frame(Step);
        GameLoop.Draw += RenderPipeline.Draw;
    }

    protected void Keep(string picture)
    {
        // The first frame draws what the undrawn ones have led to, the second fulfils the capture
        // asked for between them. The number rises only when a picture came: the first of "Story"
        // named "work" is Story_01_work.png.
        window.Frame(Step);
        var capture = RenderPipeline.Capture();
        window.Frame(Step);
        if (capture.Picture is PictureFile taken)
            File.WriteAllBytes(Path.Combine(folder, $"{name}_{++pictures:00}_{picture}.png"), taken.ToPng());
    }
}
