/*
 * Plays the stretch that Road hands over after the question about the download, up to the lobby
 * with the first stage shown. Play is one script whose steps must keep their order: each waits
 * until a screen stands before it touches anything there. UseCard and Win serve both battles,
 * Guide and Listen deal with the guide's dialog, and Step finds the widget that a lesson wants
 * touched.
 */
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// A new player's first minutes: both prologues with their battles, the way into the lobby, the first recruitment and the way to the first
/// stage.
/// </summary>
internal sealed class PrologueRoad(Window window, string folder) : SilentWalk(window, folder, "Prologue")
{
    protected override void Play()
    {
        var begun = Time.UnscaledNow;
        ReadStory(Stands<UIBattle>);
        UseCard(1);
        Win();
        ReadStory(Stands<UIBattle>);
        UseCard(2);
        Win();
        ReadStory(Stands<UILobby>);
        Console.WriteLine($"Both prologues took {Time.UnscaledNow - begun:0} s, read as fast as lines come.");
        Run(1);
        Keep("lobby");

        Listen<UILobby>();
        Keep("invitation");
        Touch(Step<UITutorialButton>());
        Until("the recruitment", static () => Guide<UIGacha>() != null);
        Run(0.6f);
        Keep("recruitment");
        Listen<UIGacha>();
        Keep("draw");
        Touch(Step<UITutorialButton>());
        Press(See<UIPopup_System>("free").ConfirmButton);
        Press(See<UISkip>("letter").SkipButton);
        // The condition also acts: whenever it is asked, it touches away a reward screen that
        // takes touches. Only the result with its button showing ends the wait.
        Until("the students", () =>
        {
            if (Stands<UIRewardConfirm>()
                && Screens.Get<UIRewardConfirm>()!.touchButton is { isColliderEnabled: true, SceneObject.ActiveInHierarchy: true } touch)
                Press(touch);
            return Stands<UIGachaResult>() && Screens.Get<UIGachaResult>()!.showRewardButton.SceneObject.ActiveInHierarchy;
        });
        Keep("students");
        Press(Screens.Get<UIGachaResult>()!.showRewardButton);
        Until("the first stage", static () => Guide<UIStageSelect>() != null);
        Run(0.6f);
        Keep("stage");
        Listen<UIStageSelect>();
        Screens.ToLobby(null);
        // The player's first stamps come on the way, with what they bring.
        Until("the lobby", static () =>
        {
            // The back button goes to the topmost screen, which may lie over the stamps, and only
            // once its animation has ended.
            if (Screens.IsOpened<UIAttendance>() && UIManager.CanInputLayer.CanInput
                && Screens.OpenUIList[^1] is { IsAnimationEnd: true } top)
                top.OnAndroidBackButton();
            return Stands<UILobby>() && !Screens.IsOpened<UIAttendance>();
        });
    }

    /// <summary>As the guide of each prologue's battle asks for.</summary>
    private void UseCard(int battle)
    {
        Until("the lesson", static () => Guide<UIBattle>() != null && UIManager.CanInputLayer.CanInput);
        Run(0.6f);
        Keep($"lesson{battle}");
        Listen<UIBattle>();
        Keep($"card{battle}");
        Touch(Step<UITutorialBattleSkillCard>());
        Run(0.4f);
        Keep($"aim{battle}");
        Touch(Step<UITutorialBattleCharacterPos>());
        Run(1);
        Keep($"skill{battle}");
    }

    /// <summary>
    /// Ends only when the next story stands, because Play goes on with ReadStory at once.
    /// </summary>
    private void Win()
    {
        Press(See<UIVictory>("victory").showResultButton);
        Until("what is told after it", static () => Stands<UIScenarioNew>() && Screens.Get<UIScenarioNew>()!.IsStanding);
    }

    /// <summary>
    /// Null when the screen isn't open, has no such dialog or hides it. So not null means that the
    /// guide has come, and null that she is done.
    /// </summary>
    private static UITutorialCharacterDialog? Guide<T>() where T : UIBase =>
        Screens.IsOpened<T>() ? Screens.Get<T>()!.GetComponentInChildren<UITutorialCharacterDialog>() is { SceneObject.ActiveInHierarchy: true } guide ? guide : null : null;

    /// <summary>To all that she says.</summary>
    private static void Listen<T>() where T : UIBase
    {
        // Each round clicks once, runs 0.2 s and looks again. Without a guide the first round is
        // enough.
        Until("the guide's last word", static () =>
        {
            Guide<T>()?.OnClick();
            Run(0.2f);
            return Guide<T>() == null;
        });
        Run(0.4f);
    }

    /// <summary>
    /// Takes the first visible one in the order of the open screens. One without a Widget counts as
    /// missing, too, and ends the walk like a station that didn't come.
    /// </summary>
    private static Widget Step<T>() where T : Component =>
        Screens.OpenUIList.Select(static screen => screen.GetComponentInChildren<T>())
        .FirstOrDefault(static step => step != null && step.SceneObject.ActiveInHierarchy)?.GetComponent<Widget>()
            ?? throw new TimeoutException($"There is no {typeof(T).Name} to touch.");
}
