using Zorv.App;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Presentation;
using Zorv.Rules;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// After the road into the lobby: wins a stage, then gives it up, and keeps a picture of each moment that a player sees. Only those are drawn, so that it
/// takes seconds where nothing but software draws.
/// </summary>
internal sealed class BattleRoad(Window window, string folder, long stageId)
{
    private const float Step = 1 / 30f, LongestWait = 300;

    private int pictures;

    private static UIManager Screens => UIManager.Instance;

    private static bool Stands<T>() where T : UIBase => Screens.IsOpened<T>() && Screens.Get<T>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;

    private static BattleSceneHandler? Scene => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler;

    public bool Walk()
    {
        try
        {
            Win();
            Lose();
            return true;
        }
        catch (TimeoutException late)
        {
            Keep("stuck");
            Console.Error.WriteLine($"{late.Message} Input: {UIManager.CanInputLayer.GetInputLayerString()}. Open: {string.Join(", ", Screens.OpenUIList.Select(static screen => screen.Name))}");
            return false;
        }
    }

    private void Enter()
    {
        var stage = DataManager.Need<CampaignData>().GetStageInfo(stageId) ?? throw new ArgumentException($"There is no stage {stageId}.");
        TaskManager.Instance.GetOrAddTask<CampaignTask>().RequestEnterSubStage(stage, 1);
        Until("the battle", static () => Screens.Get<UIBattle>() is { SceneObject.ActiveInHierarchy: true } && Scene is { BattleState: BattleSceneState.InBattle });
    }

    private void Win()
    {
        Enter();
        Run(0.6f);
        Keep("start");
        Until("the first shots", static () => Scene!.Battle!.EnemyGroup.AliveCharacters.Any(static enemy => enemy.HitPoint < enemy.MaxHitPoint));
        Run(0.4f);
        Keep("fight");
        Press(Screens.Get<UIBattle>()!.PauseButton);
        Until("the pause", Stands<UIPause>);
        Keep("pause");
        Screens.Get<UIPause>()!.OnBack();
        Press(Screens.Get<UIBattle>()!.AutoOffButton);
        Run(6);
        Keep("middle");
        Until("a great skill", static () => Screens.Get<UIExSkillPlayer>()?.playerPortrait.SceneObject.ActiveInHierarchy == true || Screens.IsOpened<UIBattleResult>());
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
        Screens.Get<UIPause>()!.OnClickExit();
        Until("the question", Stands<UIPopup_System>);
        Keep("question");
        Press(Screens.Get<UIPopup_System>()!.OkButton);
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
        var seen = "";
        Until("the results' end", () =>
        {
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

    private void Press(ZorvButton button)
    {
        button.IgnoreExcute(ZorvButton.Trigger.OnClick);
        Run(0.1f);
    }

    private static void Until(string what, Func<bool> isThere)
    {
        for (var end = Time.UnscaledNow + LongestWait; !isThere();)
        {
            if (Time.UnscaledNow > end)
                throw new TimeoutException($"{what} did not come.");
            PassFrame();
            Thread.Sleep(1);
        }
        Console.WriteLine(what);
    }

    private static void Run(float seconds)
    {
        for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end;)
            PassFrame();
    }

    private static void PassFrame()
    {
        GameLoop.Draw -= RenderPipeline.Draw;
        GameLoop.Frame(Step);
        GameLoop.Draw += RenderPipeline.Draw;
    }

    private void Keep(string name)
    {
        window.Frame(Step);
        var capture = RenderPipeline.Capture();
        window.Frame(Step);
        if (capture.Picture is { } picture)
            File.WriteAllBytes(Path.Combine(folder, $"Battle_{++pictures:00}_{name}.png"), picture.ToPng());
    }
}
