using System.Collections;

namespace Zorv.Screens;

/// <summary>The box in which a story speaks, letter by letter.</summary>
public sealed class UIScenarioScript : Behaviour
{
    [Bind] public Label charNameText = null!;
    [Bind] public Label nicknameText = null!;
    [Bind] public SceneObject indicator = null!;
    [Bind] public ZorvPhoneticText typeEffect = null!;

    private UIScenarioNew? screen;
    private Routine? waiting;
    private int shown;
    private bool isWanted, isTyping, isQuestion;

    private UIScenarioNew Screen => screen ??= SceneObject.GetComponentInParent<UIScenarioNew>()!;

    private static float AutoDelay => ConstData.CommonData.ScenarioAutoDelayMillisec / 1000;

    public void Initialize()
    {
        Show(false);
        isTyping = false;
        isQuestion = false;
        charNameText.Text = "";
        nicknameText.Text = "";
    }

    /// <summary>While the player looks at the picture alone, it stays away, and comes back if the step still wants it.</summary>
    public void Show(bool isShown)
    {
        isWanted = isShown;
        Refresh();
    }

    public void Refresh() => SceneObject.SetActive(isWanted && !Screen.buttons.IsInterfaceHidden);

    public void InitScript(ScenarioScriptInfo step, int number)
    {
        shown = number;
        isQuestion = step is { IsSelection: true, Selections.Count: > 0 };
        Screen.StopRoutine(waiting);
        if (step.IsTitle || step.IsEnding || step.Transition != 0 || step.HasScreenTextInfo)
            Show(false);
        else if (isQuestion)
        {
            // The text before the question stays beside it, but no touch leads on.
            Show(step.ShowScriptOnSelection && typeEffect.OriginalText != "");
            indicator.SetActive(false);
        }
        else if (step.Script != "")
            Say(step);
    }

    private void Say(ScenarioScriptInfo step)
    {
        var stories = DataManager.Need<ScenarioData>();
        var who = step.HashCharacterName;
        (charNameText.Text, nicknameText.Text) = who == "" ? ("", "")
            : (stories.GetScenarioCharacterName(who), stories.GetScenarioCharacterNickname(who));
        Show(true);
        // Whenever it is laid out anew, both names begin in one place.
        nicknameText.Shift = new(charNameText.PrintedSize.X + 36, 0);
        indicator.SetActive(false);
        isTyping = true;
        typeEffect.UseTypeWriter = true;
        typeEffect.onComplete = OnTypeCompleted;
        typeEffect.SetUILabelFontSize(step.FontSize);
        typeEffect.OriginalText = StoryText.WithNames(step.Script);
        if (step.VoiceJp == "")
            return;
        var number = shown;
        AudioService.LoadScenarioVoiceClip(step.VoiceJp, clip =>
        {
            // One that comes late belongs to no step any more.
            if (this != null && Screen.IsCurrent(number))
                SoundManager.Instance.PlayDialog(clip);
        });
    }

    /// <summary>Shows the whole text. False when it stands already.</summary>
    public bool Complete()
    {
        if (!isTyping)
            return false;
        typeEffect.SetComplete();
        return true;
    }

    private void OnTypeCompleted()
    {
        isTyping = false;
        indicator.SetActive(true);
        HandleAuto();
    }

    public void HandleAuto()
    {
        if (isTyping || isQuestion || !isWanted || !Screen.buttons.IsAutoOn || !Screen.SceneObject.ActiveInHierarchy)
            return;
        Screen.StopRoutine(waiting);
        waiting = Screen.StartRoutine(CoAdvance(shown));
    }

    private IEnumerator CoAdvance(int step)
    {
        while (SoundManager.Instance.DefaultDialogAudioSource is { IsPlaying: true })
            yield return null;
        yield return new WaitRealSeconds(AutoDelay);
        // The log, a menu or a switch may have ended the automatic play meanwhile.
        if (Screen.buttons.IsAutoOn && Screen.touchArea.SceneObject.ActiveSelf)
            Screen.Leave(step);
    }
}

internal static class StoryText
{
    /// <summary>The player's names are no marks, whatever is in them.</summary>
    public static string WithNames(string text) => LocalizeService.Replace(text, Label.Unmarked) ?? "";
}
