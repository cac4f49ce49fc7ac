using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Stories for `./play --shot`: each step of the rehearsal, which shows everything that they can do, and the first story as it goes.
/// </summary>
public static class StoryShots
{
    public const long Rehearsal = 900001;
    public const int RehearsalSteps = 40;
    private const long FirstStory = 110101;

    public static void Register()
    {
        for (var i = 0; i < RehearsalSteps; i++)
        {
            var at = i;
            Shots.Register($"Story_{at + 1:00}",
                () => UIManager.Instance.OpenAsync<UIScenarioNew>(null,
                    screen => Show(screen, [.. DataManager.Need<ScenarioData>().GetScenarioGroup(Rehearsal)!], at)));
        }
        // What she asks, and what the player may answer.
        Shots.Register("Story_question", static () => UIManager.Instance.OpenAsync<UIScenarioNew>(null, ShowQuestion));
        // A story that goes on by itself waits here, too.
        Shots.Register("Story_auto", static () => UIManager.Instance.OpenAsync<UIScenarioNew>(null, static screen =>
        {
            ShowQuestion(screen);
            screen.buttons.autoToggle.Value = true;
        }));
        // By itself; `--after` tells how far.
        Shots.Register("Story_first", static () =>
        {
            TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous([FirstStory], null, 0, true);
            UIManager.Instance.StartRoutine(CoWatch());
        });
    }

    private static void ShowQuestion(UIScenarioNew screen)
    {
        List<ScenarioScriptInfo> story = [.. DataManager.Need<ScenarioData>().GetScenarioGroup(FirstStory)!];
        Show(screen, story, story.FindIndex(static step => step.IsSelection));
    }

    /// <summary>The stage is set by what comes before; of the step itself the whole text stands.</summary>
    public static void Show(UIScenarioNew screen, List<ScenarioScriptInfo> group, int at)
    {
        // No story goes on from these: there is no task yet.
        screen.Task = null;
        screen.Restart();
        foreach (var before in group.Take(at)
            .Where(before => before.VideoInfo == null && (before.SelectionGroup == 0 || before.SelectionGroup == group[at].SelectionGroup)))
            screen.SetUIWithoutTransition(before);
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().ShowAlone(group, at, screen);
        UIManager.Instance.StartRoutine(CoComplete(screen));
    }

    private static IEnumerator CoComplete(UIScenarioNew screen)
    {
        while (screen != null && !screen.IsStanding)
            yield return null;
        if (screen != null)
            screen.script.Complete();
    }

    private static IEnumerator CoWatch()
    {
        while (TaskManager.Instance.HasTask<ScenarioTask>())
        {
            yield return new WaitRealSeconds(0.5f);
            if (UIManager.Instance.Get<UIScenarioNew>() is not { IsStanding: true } screen)
                continue;
            if (screen.selection.SceneObject.ActiveSelf)
                screen.selection.GetComponentInChildren<UIScenarioSelectionElement>()?.OnSelect();
            else if (screen.touchArea.SceneObject.ActiveSelf)
                screen.OnTouch();
        }
    }
}
