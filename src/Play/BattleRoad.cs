/*
 * Drives the real screens through one won and one abandoned battle, taking pictures on the way.
 * Win and Lose both begin with Enter, which requests the stage and waits until it can be played,
 * and both hand their result popups to ShowResults. Each ends by waiting for the list of stages
 * with the loading screen gone, and Lose relies on that state when it enters the same stage again.
 */
using Zorv.App;
using Zorv.Data;
using Zorv.Engine.Desktop;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>Wins a stage, then gives it up, and keeps a picture of each moment that a player sees.</summary>
internal sealed class BattleRoad(Window window, string folder, long stageId) : SilentWalk(window, folder, "Battle")
{
    /// <summary>
    /// Looked up anew on every use, and null while no battle task or handler exists; code after
    /// Enter may count on it.
    /// </summary>
    private static BattleSceneHandler? Scene => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler;

    protected override void Play()
    {
        Win();
        Lose();
    }

    private void Enter()
    {
        var stage = DataManager.Need<CampaignData>().GetStageInfo(stageId) ?? throw new ArgumentException($"There is no stage {stageId}.");
        TaskManager.Instance.GetOrAddTask<CampaignTask>().RequestEnterSubStage(stage, 1);
        // Both are needed: the screen must be visible and the fight itself must have begun, or the
        // pause button would be pressed too early.
        Until("the battle", static () => Screens.Get<UIBattle>() is { SceneObject.ActiveInHierarchy: true }
            && Scene is { BattleState: BattleSceneState.InBattle });
    }

    private void Win()
    {
        Enter();
        Run(0.6f);
        Keep("start");
        // An enemy below its full hit points is the sign that a shot has landed.
        Until("the first shots", static () =>
            Scene!.Battle!.EnemyGroup.AliveCharacters.Any(static enemy => enemy.HitPoint < enemy.MaxHitPoint));
        Run(0.4f);
        Keep("fight");
        Press(Screens.Get<UIBattle>()!.PauseButton);
        Until("the pause", Stands<UIPause>);
        Keep("pause");
        Screens.Get<UIPause>()!.OnBack();
        LetThemFight();
        Run(6);
        Keep("middle");
        // The result banner ends the wait as well, because a battle may be over before another
        // portrait is shown; the picture is then taken all the same.
        Until("a great skill", static () => Screens.Get<UIExSkillPlayer>()?.playerPortrait.SceneObject.ActiveInHierarchy == true
            || Screens.IsOpened<UIBattleResult>());
        Run(0.6f);
        Keep("skill");
        Until("the banner", Screens.IsOpened<UIBattleResult>);
        Run(1);
        Keep("banner");
        Until("the victory", Stands<UIVictory>);
        var victory = Screens.Get<UIVictory>()!;
        Run(1.5f);
        Keep("victory");
        Press(victory.showResultButton);
        // The confirm button of the victory screen becomes active once the popups are through,
        // which makes it the sign of the end.
        ShowResults(() => victory.confirmButton.SceneObject.ActiveInHierarchy);
        Press(victory.confirmButton);
        Until("the list of stages", static () => Stands<UIStageSelect>() && !Screens.IsOpened<UILoading>());
    }

    private void Lose()
    {
        Enter();
        Run(3);
        Press(Screens.Get<UIBattle>()!.PauseButton);
        Until("the pause", Stands<UIPause>);
        // Leaving only opens a question; the battle is given up when its OK button is pressed.
        Screens.Get<UIPause>()!.OnClickExit();
        Until("the question", Stands<UIPopup_System>);
        Keep("question");
        Press(Screens.Get<UIPopup_System>()!.OkButton);
        // The screen can stand before its button is active, so both are awaited before the button
        // is pressed.
        Until("the defeat", static () => Stands<UIDefeat>() && Screens.Get<UIDefeat>()!.showResultButton.SceneObject.ActiveInHierarchy);
        Run(1);
        Keep("defeat");
        var defeat = Screens.Get<UIDefeat>()!;
        Press(defeat.showResultButton);
        ShowResults(() => defeat.confirmButton.SceneObject.ActiveInHierarchy);
        Press(defeat.confirmButton);
        Until("the list of stages", static () => Stands<UIStageSelect>() && !Screens.IsOpened<UILoading>());
    }

    /// <summary>One picture of each popup that opens until the end is reached.</summary>
    private void ShowResults(Func<bool> isEnd)
    {
        // Name of the popup pictured last. While the same one stays on top, later rounds skip it;
        // a popup of another name is pictured again.
        var seen = "";
        Until("the results' end", () =>
        {
            // A popup still in its opening animation is left for a later round, so that it is not
            // caught half open.
            if (Screens.OpenUIList.LastOrDefault() is { IsAnimationEnd: true } last && last.Name != seen)
            {
                seen = last.Name;
                Run(1.2f);
                Keep(seen);
            }
            return isEnd();
        });
        Keep("end");
    }
}
