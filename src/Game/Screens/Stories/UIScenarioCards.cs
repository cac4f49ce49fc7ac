/*
 * Plays the parts of a story step that run for a time of their own: transitions, title cards,
 * place captions, free texts and endings. Their Init methods take a step and ignore what it
 * doesn't carry. Apart from the place caption, which holds nothing up, they report back with
 * Screen.Leave and the number they were given, and the longer ones ask Screen.IsCurrent whether
 * that number still counts. Those routines run on the screen, not on the card itself. Time is real
 * time, untouched by any time scale.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Leads from one picture to the next.</summary>
public sealed class UIScenarioTransitionControl : Behaviour
{
    /// <summary>
    /// Beginnings of transition names. Exactly "fade" uses black, and a longer name that begins so
    /// uses white.
    /// </summary>
    private const string Fade = "fade", Overlap = "bgoverlap";

    [Bind] public Widget black = null!;
    [Bind] public Widget white = null!;

    /// <summary>
    /// Transition effects by resource name, filled by UIScenarioEffects.Show. They are hidden after
    /// a transition and destroyed in Initialize.
    /// </summary>
    private readonly Dictionary<string, SceneObject?> templates = [];
    private UIScenarioNew? screen;

    private UIScenarioNew Screen => screen ??= SceneObject.GetComponentInParent<UIScenarioNew>()!;

    public void Initialize()
    {
        black.Alpha = 0;
        white.Alpha = 0;
        foreach (var made in templates.Values)
            if (made != null)
                Destroy(made);
        templates.Clear();
    }

    public void Init(ScenarioScriptInfo step, int number)
    {
        // A step without a known transition is set up at once, with no routine and no call to
        // Leave.
        if (DataManager.Need<ScenarioData>().TryGetTransition(step.Transition, out var row))
            Screen.StartRoutine(CoPlay(row, step, number));
        else
            Screen.SetUIWithoutTransition(step);
    }

    private IEnumerator CoPlay(ScenarioTransitionExcel row, ScenarioScriptInfo step, int number)
    {
        // Touches are shut out first, so that a tap can't reach the story while the pictures
        // change.
        Screen.touchArea.SceneObject.SetActive(false);
        // Durations are given in milliseconds, so 500 becomes half a second. The first half covers
        // the old picture, the step is set up behind the cover, and the second half uncovers it.
        yield return CoHalf(row.TransitionOut, row.TransitionOutDuration / 1000f, row.TransitionOutResource, step, true);
        // If the story has moved on during the first half, this step must not be set up over the
        // newer one; the covers are still cleared below.
        if (Screen.IsCurrent(number))
        {
            Screen.SetUIWithoutTransition(step);
            yield return CoHalf(row.TransitionIn, row.TransitionInDuration / 1000f, row.TransitionInResource, step, false);
        }
        black.Alpha = 0;
        white.Alpha = 0;
        foreach (var made in templates.Values)
            if (made != null)
                made.SetActive(false);
        Screen.Leave(number);
    }

    /// <summary>
    /// A duration of zero skips the loop and goes straight to the end value.
    /// </summary>
    private IEnumerator CoHalf(string kind, float seconds, string resource, ScenarioScriptInfo step, bool isOut)
    {
        Widget? cover = null;
        if (kind.StartsWith(Fade, StringComparison.Ordinal))
        {
            cover = kind == Fade ? black : white;
        }
        else if (kind.StartsWith(Overlap, StringComparison.Ordinal))
        {
            // The text and the buttons are cleared in both halves, as the step set up between them
            // may have brought them back.
            Screen.script.Initialize();
            Screen.buttons.Init(false);
            if (isOut)
            {
                // The next picture fades in over the old one. InitBg removes it when the step is
                // set up, so the second half has no cover and only waits.
                cover = Screen.bgControl.bgOverlap;
                UIScenarioBgControl.Fill(Screen.bgControl.bgOverlap, UIScenarioBgControl.FileOf(step));
                cover.SceneObject.SetActive(true);
            }
        }
        else
        {
            // Any other kind is an effect with its own movement: there is no cover to fade, and
            // the loop below only gives it time.
            UIScenarioEffects.Show(templates, resource, "", SceneObject, () => resource, black, Vector2.Zero);
        }
        for (var time = 0f; time < seconds; time += Time.UnscaledDelta)
        {
            // A quarter of the way through, the cover is at 0.25 on the way out and at 0.75 on the
            // way in.
            if (cover != null)
                cover.Alpha = isOut ? time / seconds : 1 - time / seconds;
            yield return null;
        }
        // The last frame of the loop stops short of the end, so the exact value is set here;
        // otherwise a trace of the cover, or of the old picture, would remain.
        if (cover != null)
            cover.Alpha = isOut ? 1 : 0;
    }
}

/// <summary>An episode's title, or a look at the next.</summary>
public sealed class UIScenarioTitle : Behaviour
{
    private const string DefaultAniName = "UIAni_Scenario_Title", TrailerAniName = "UIAni_Scenario_NextEpisode";
    private const float FadeTime = 0.4f;

    [Bind] public Widget card = null!;
    [Bind] public Label titleLabel = null!;
    [Bind] public Label numberLabel = null!;
    [Bind] public Picture trailerBG = null!;
    public ClipPlayer anim = null!;

    private UIScenarioNew Screen => SceneObject.GetComponentInParent<UIScenarioNew>()!;

    public void Initialize() => SceneObject.SetActive(false);

    public void InitTitle(ScenarioScriptInfo step, int number)
    {
        // Steps without a title also come through here, and that is what takes the last card away.
        SceneObject.SetActive(step.IsTitle);
        if (step.TitleInfo is not ScenarioTitleInfo info)
            return;
        card.Alpha = 1;
        numberLabel.Text = info.TitleNumber;
        titleLabel.Text = StoryText.WithNames(info.TitleText);
        numberLabel.SceneObject.SetActive(info.TitleNumber != "");
        // A title without a number moves up into the middle, where the two would otherwise share
        // the space.
        titleLabel.Transform.LocalPosition = new Vector3(0, info.TitleNumber != "" ? -65 : 0, 0);
        // With the default background the card has no picture of its own.
        trailerBG.SceneObject.SetActive(!step.UseDefaultBG);
        if (!step.UseDefaultBG)
            UIScenarioBgControl.Fill(trailerBG, UIScenarioBgControl.FileOf(step));
        var clip = info.TitleType == ScenarioTitleType.Trailer ? TrailerAniName : DefaultAniName;
        // Stopped first, so that the same clip starts from its beginning when two cards follow
        // each other.
        anim.Stop();
        anim.Play(clip);
        // A clip that can't be found still leaves the card standing for one second.
        Screen.StartRoutine(CoEnd(number, anim[clip]?.Length ?? 1));
    }

    private IEnumerator CoEnd(int number, float seconds)
    {
        yield return new WaitRealSeconds(seconds);
        // The last card stays until the story is gone.
        for (var time = 0f; time < FadeTime && Screen.IsCurrent(number) && Screen.Task!.HasNextScenario(); time += Time.UnscaledDelta)
        {
            card.Alpha = 1 - time / FadeTime;
            yield return null;
        }
        // Reached with or without the fade, so a card that stays visible reports back too.
        Screen.Leave(number);
    }
}

/// <summary>Where the scene is. The caption fades by itself, also over the next lines.</summary>
public sealed class UIScenarioPlace : Behaviour
{
    /// <summary>
    /// The stay includes both fades: of 2.6 seconds, 0.45 go to each, and the caption stands in
    /// full for 1.7.
    /// </summary>
    private const float StayTime = 2.6f, FadeTime = 0.45f;

    [Bind] public Widget caption = null!;
    [Bind] public Label placeLabel = null!;

    /// <summary>
    /// Kept so that a new caption can stop the old one, which would otherwise go on setting the
    /// alpha and hide the new caption early.
    /// </summary>
    private Routine? playing;

    public void Initialize()
    {
        StopRoutine(playing);
        caption.SceneObject.SetActive(false);
    }

    public void InitPlace(ScenarioScriptInfo step)
    {
        if (!step.IsPlace)
            return;
        StopRoutine(playing);
        placeLabel.Text = StoryText.WithNames(step.PlaceText);
        caption.SceneObject.SetActive(true);
        playing = StartRoutine(CoShow());
    }

    private IEnumerator CoShow()
    {
        for (var time = 0f; time < StayTime; time += Time.UnscaledDelta)
        {
            // The nearer end of the stay decides: alpha is 0.5 at 0.225 seconds, 1 in the middle,
            // and 0.5 again at 2.375 seconds.
            caption.Alpha = Math.Clamp(Math.Min(time, StayTime - time) / FadeTime, 0, 1);
            yield return null;
        }
        caption.SceneObject.SetActive(false);
    }
}

/// <summary>Free texts on the picture. Each leads on by itself once it stands whole.</summary>
public sealed class UIScenarioScreenText : Behaviour
{
    private const float FadeTime = 1;

    [Bind] public List<Label> labels = [];

    /// <summary>
    /// Counts the texts since the last HideAll. With three labels, the fourth text takes the first
    /// label again, so the list needs at least one.
    /// </summary>
    private int next;

    private UIScenarioNew Screen => SceneObject.GetComponentInParent<UIScenarioNew>()!;

    public void HideAll()
    {
        next = 0;
        foreach (var label in labels)
            label.SceneObject.SetActive(false);
    }

    public void Init(ScenarioScriptInfo step, int number)
    {
        // Done before the return below, so a step can clear the texts without bringing a new one.
        if (step.ClearScreenTexts)
            HideAll();
        if (step.ScreenTextInfo is not ScenarioScreenTextInfo info)
            return;
        // The oldest makes room.
        var label = labels[next++ % labels.Count];
        label.SceneObject.SetActive(true);
        label.FontSize = info.FontSize;
        var (pivot, align) = info.Alignment switch
        {
            ScenarioScreenTextInfo.LabelAlign.Left => (0f, TextAlign.Left),
            ScenarioScreenTextInfo.LabelAlign.Right => (1f, TextAlign.Right),
            _ => (0.5f, TextAlign.Center),
        };
        // The pivot follows the alignment, so the position means the left edge, the right edge or
        // the middle of the text.
        label.Pivot = new Vector2(pivot, 0.5f);
        label.Align = align;
        label.Text = StoryText.WithNames(info.Text);
        label.Transform.LocalPosition = new Vector3(info.Position, 0);
        label.Alpha = 1;
        var typing = label.GetOrAddComponent<TypeWriterEffect>();
        // Labels are used again, so the typing left from an earlier text has to be switched off
        // for the other kinds.
        typing.Enabled = info.Type == ScenarioScreenTextInfo.TextType.TypeWriter;
        if (typing.Enabled)
        {
            // Set before the animation starts, and anew for each typed text, because it holds that
            // step's number.
            typing.onComplete = () => Screen.Leave(number);
            typing.OriginalText = label.Text;
            typing.StartAnimation();
        }
        else if (info.Type == ScenarioScreenTextInfo.TextType.FadeIn)
        {
            Screen.StartRoutine(CoFade(label, number));
        }
        else
        {
            // A text that simply appears is whole already, so the story goes on at once.
            Screen.Leave(number);
        }
    }

    private IEnumerator CoFade(Label label, int number)
    {
        for (var time = 0f; time < FadeTime; time += Time.UnscaledDelta)
        {
            label.Alpha = time / FadeTime;
            yield return null;
        }
        label.Alpha = 1;
        Screen.Leave(number);
    }
}

/// <summary>The end of an episode, with its stamp, or the promise of more.</summary>
public sealed class UIScenarioEnding : Behaviour
{
    private const string EndingAniName = "UIAni_Scenario_End", StampAniName = "UIAni_Scenario_Stamp",
        ContinueAniName = "UIAni_Scenario_ToBeContinue";

    [Bind] public Label endingLabel = null!;
    [Bind] public SceneObject finished = null!;
    [Bind] public SceneObject continued = null!;
    public ClipPlayer endingAnimation = null!;

    private UIScenarioNew Screen => SceneObject.GetComponentInParent<UIScenarioNew>()!;

    public void Init() => SceneObject.SetActive(false);

    public void InitEnding(ScenarioScriptInfo step, int number)
    {
        // As with the title, a step that is no ending hides the card.
        SceneObject.SetActive(step.IsEnding);
        if (step.ScenarioEnding is not ScenarioEndingInfo info)
            return;
        // Anything but Finish counts as to be continued.
        var isFinished = info.EndingType == ScenarioEndingType.Finish;
        finished.SetActive(isFinished);
        continued.SetActive(!isFinished);
        endingLabel.Text = StoryText.WithNames(info.EndingText);
        // The stamp is a second clip, played only when the first has run its length.
        Screen.StartRoutine(CoPlay(isFinished ? [EndingAniName, StampAniName] : [ContinueAniName], number));
    }

    private IEnumerator CoPlay(string[] clips, int number)
    {
        foreach (var clip in clips)
        {
            endingAnimation.Play(clip);
            // A clip that can't be found takes no time, so the ending still reaches Leave.
            yield return new WaitRealSeconds(endingAnimation[clip]?.Length ?? 0);
        }
        Screen.Leave(number);
    }
}
