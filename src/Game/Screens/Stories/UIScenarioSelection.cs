/*
 * Shows the answers to a story step's question and passes the pressed one on. InitSelection sets
 * up a step: it keeps the step's number, allows one answer and fills the elements, which are
 * reused from step to step. A press runs from an element's OnSelect to Select, which sends the
 * choice to the server. A routine then waits for the element's Confirm time, hides the list and
 * lets the parent screen leave the step.
 */
namespace Zorv.Screens;

/// <summary>What the player may answer.</summary>
public sealed class UIScenarioSelection : Behaviour
{
    [Bind] public UIScenarioSelectionElement selectionPrefab = null!;
    [Bind] public Flow grid = null!;

    /// <summary>
    /// Grows but never shrinks: after a step with three answers, one with two hides the third
    /// element.
    /// </summary>
    private readonly List<UIScenarioSelectionElement> elements = [];
    private int shown;
    private bool isAnswered;

    private UIScenarioNew Screen => SceneObject.GetComponentInParent<UIScenarioNew>()!;

    public void Initialize() => SceneObject.SetActive(false);

    public void InitSelection(ScenarioScriptInfo step, int number)
    {
        // Set before the early return, so a step without answers also replaces the old number.
        shown = number;
        isAnswered = false;
        SceneObject.SetActive(step is { IsSelection: true, Selections.Count: > 0 });
        selectionPrefab.SceneObject.SetActive(false);
        if (!SceneObject.ActiveSelf)
            return;
        while (elements.Count < step.Selections.Count)
            elements.Add(SceneObject.Instantiate(selectionPrefab, grid.Transform));
        for (var i = 0; i < elements.Count; i++)
        {
            elements[i].SceneObject.SetActive(i < step.Selections.Count);
            if (i < step.Selections.Count)
                elements[i].Init(step.Selections[i].Group, StoryText.WithNames(step.Selections[i].Label));
        }
        grid.Arrange();
    }

    /// <summary>Two fingers on two answers: the first counts.</summary>
    public void Select(UIScenarioSelectionElement chosen)
    {
        if (isAnswered || !Screen.IsCurrent(shown))
            return;
        // Set before the wait, so that a second press in that time is dropped.
        isAnswered = true;
        if (Screen.Task is { CurrentGroupdId: not ScenarioTask.InvalidScenarioId and var group })
            NetworkTaskManager.Send(new ScenarioSelectNetworkTask { ScriptGroupId = group, ScriptSelectGroup = chosen.SelectionGroup });
        // Copied because InitSelection may change `shown` during the wait.
        var number = shown;
        // Runs on the screen because the routine switches this object off before its last call.
        Screen.StartRoutine(CoGoOn());

        System.Collections.IEnumerator CoGoOn()
        {
            yield return new WaitRealSeconds(chosen.Confirm());
            if (this == null)
                yield break;
            // A fade may follow.
            if (Screen.IsCurrent(number))
                SceneObject.SetActive(false);
            Screen.Leave(number, chosen.SelectionGroup);
        }
    }
}

public sealed class UIScenarioSelectionElement : Behaviour
{
    private const float SecondsWithoutTween = 0.1f;

    [Bind] public Label answer = null!;
    [Bind(Optional = true)] public TweenScale? tween;

    public long SelectionGroup { get; private set; }

    public void Init(long group, string text) => (SelectionGroup, answer.Text) = (group, text);

    public void OnSelect() => SceneObject.GetComponentInParent<UIScenarioSelection>()!.Select(this);

    /// <summary>Seconds until the answer has shown that it is taken.</summary>
    public float Confirm()
    {
        if (tween == null)
            return SecondsWithoutTween;
        tween.PlayForward();
        tween.ResetToBeginning();
        // A delay of 0.2 and a duration of 0.3 hold the story for 0.5 seconds.
        return tween.Delay + tween.Duration;
    }
}
