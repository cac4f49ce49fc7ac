/*
 * Plays a new account's first evening through the real screens: one recruitment, then three
 * victories. Meet and Win both finish by asking for the lobby, and Win waits for it before it
 * presses anything, so the steps can follow one another. Several waits do work in their condition,
 * clicking dialogs or moving the reveal on, because the awaited screen would not come by itself.
 */
using Zorv.App;
using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>The first evening of a player that has just come into the lobby: she meets a student and wins three stages.</summary>
internal sealed class EveningRoad(Window window, string folder) : SilentWalk(window, folder, "Evening")
{
    protected override void Play()
    {
        Until("the lobby", Stands<UILobby>);
        // The notice does not have to appear; when it does, it is closed before the lobby is used.
        if (Screens.IsOpened<UINotice>())
            Screens.Get<UINotice>()!.OnBack();
        Meet();
        // Three victories lift the account to the level at which students wear something.
        for (var stage = 0; stage < 3; stage++)
            Win();
    }

    private void Meet()
    {
        Press(See<UILobby>("lobby").RecruitmentButton);
        Press(See<UIGacha>("recruitment").oneGacha.button);
        Press(See<UIPopup_1stFreeGacha>("free").okButton);
        Until("the paper", Stands<UISkip>);
        Run(0.5f);
        Keep("signature");
        Press(Screens.Get<UISkip>()!.SkipButton);
        // The reveal can stand before it accepts a touch, so its button is awaited as well.
        Until("a student", static () => Stands<UIRewardConfirm>()
            && Screens.Get<UIRewardConfirm>()!.touchButton.SceneObject.ActiveInHierarchy);
        Run(4);
        Keep("student");
        // Each round moves the reveal on if it is standing, until the results stand.
        Until("the results", static () =>
        {
            if (Stands<UIRewardConfirm>())
                Screens.Get<UIRewardConfirm>()!.OnNext();
            return Stands<UIGachaResult>();
        });
        Keep("results");
        Screens.ToLobby(null);
    }

    private void Win()
    {
        Until("the lobby", Stands<UILobby>);
        Press(Screens.Get<UILobby>()!.StageSelectButton);
        Press(See<UIWork>("work").missionButton);
        var stages = See<UIStageSelect>("stages");
        // Takes the last stage whose button is showing, looked up afresh for each victory; Last
        // throws when there is none.
        Press(stages.GetComponentsInChildren<StageSelectListItem>().Select(static item => item.EnterButton)
            .Last(static button => button is { SceneObject.ActiveInHierarchy: true }));
        Press(See<UIPopup_StageInfo_New>("stage").okButton);
        var formation = See<UIFormation>("formation");
        // Has to come before the action button, since the guide may still be waiting for its own
        // clicks.
        LearnToEdit(formation);
        Press(formation.ActionButton);
        Until("the battle", Stands<UIBattle>);
        Run(6);
        Keep("battle");
        LetThemFight();
        // One of the first fights stops for a moment, when Tomo explains how to speed it up.
        Until("the victory", static () =>
        {
            // The battle screen may close before the victory stands, so it is checked in every
            // round; the dialog is clicked only while there is one.
            if (Screens.IsOpened<UIBattle>())
                Screens.Get<UIBattle>()!.GetComponentInChildren<UITutorialCharacterDialog>()?.OnClick();
            Run(0.2f);
            return Stands<UIVictory>();
        });
        var victory = See<UIVictory>("victory");
        Press(victory.showResultButton);
        SeeResults(victory);
        Keep("rewards");
        Press(victory.confirmButton);
        Until("the list of stages", static () => Stands<UIStageSelect>() && !Screens.IsOpened<UILoading>());
        Screens.ToLobby(null);
    }

    /// <summary>Once, the guide leads her into the editor.</summary>
    private void LearnToEdit(UIFormation formation)
    {
        // Leaves at once when no tutorial is running, so Win can call it for each stage.
        if (TaskManager.Instance.GetTask<TutorialTask>() is not { IsTutorialState: true })
            return;
        // Clicks through the guide's lines until its button appears, which opens the editor when
        // clicked.
        Until("the guide's last word", () =>
        {
            formation.GetComponentInChildren<UITutorialCharacterDialog>()?.OnClick();
            Run(0.2f);
            return formation.GetComponentInChildren<UITutorialButton>() != null;
        });
        formation.GetComponentInChildren<UITutorialButton>()!.OnClick();
        Press(See<UIPopup_Formation_CharEdit>("editor").OkButton);
        // The editor must be closed too, because the caller presses a button of the formation
        // next.
        Until("the formation", static () => Stands<UIFormation>() && !Screens.IsOpened<UIPopup_Formation_CharEdit>());
    }
}
