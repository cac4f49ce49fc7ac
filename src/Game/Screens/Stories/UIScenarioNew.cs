using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The player has agreed to leave the rest of the scene out.</summary>
public sealed class ScenarioSkipConfirmMessage : BaseMessage;

/// <summary>
/// Plays stories, step by step. Whatever ends a step names it: a touch, a clock, a voice or a card that comes late means a step
/// that is over, and does nothing.
/// </summary>
public sealed class UIScenarioNew : UIBase
{
    [Bind] public UIScenarioPopup popup = null!;
    [Bind] public UIScenarioTitle title = null!;
    [Bind] public UIScenarioBgControl bgControl = null!;
    [Bind] public UIScenarioPlace place = null!;
    [Bind] public UIScenarioSelection selection = null!;
    [Bind] public UIScenarioScript script = null!;
    [Bind] public UIScenarioButtons buttons = null!;
    [Bind] public UIScenarioCharacters characters = null!;
    [Bind] public UIScenarioTransitionControl transitionControl = null!;
    [Bind] public UIScenarioScriptLogPopulator logPanel = null!;
    [Bind] public UIScenarioScreenText screenText = null!;
    [Bind] public UIScenarioEnding ending = null!;
    [Bind] public UIScenarioTouchZone touchZone = null!;

    /// <summary>Over the whole screen, on exactly while a step waits for a touch.</summary>
    [Bind] public ZorvButton touchArea = null!;

    /// <summary>Effects may lie above the speakers, or above everything.</summary>
    [Bind] public Widget castLayer = null!;
    [Bind] public Widget topLayer = null!;

    private bool isApplying, isGoingOn, isLeft;
    private long? answer;
    private int applied;

    /// <summary>The story that is played; none between two.</summary>
    public ScenarioTask? Task { get; set; }

    /// <summary>Rises with every step.</summary>
    public int Shown { get; private set; }

    /// <summary>The step is on stage; while its picture is still being fetched, the one before is seen.</summary>
    public bool IsStanding => applied == Shown && IsCurrent(Shown);

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<ScenarioSkipConfirmMessage>(_ => Task?.SkipToEnd());
    }

    public bool IsCurrent(int step) => step == Shown && !isLeft && Task != null;

    /// <summary>Ends a step, once; with the group of an answer where one was given.</summary>
    public void Leave(int step, long? chosen = null)
    {
        if (!IsCurrent(step))
            return;
        isLeft = true;
        answer = chosen;
        GoOn();
    }

    /// <summary>Only from a step that stands whole. Steps with nothing to show are passed here, one after another.</summary>
    private void GoOn()
    {
        if (isGoingOn)
            return;
        isGoingOn = true;
        try
        {
            while (isLeft && !isApplying && Task is ScenarioTask task)
            {
                isLeft = false;
                Shown++;
                if (answer is long group)
                    task.AdvanceWithSelection(group);
                else
                    task.AdvanceScenario();
            }
        }
        finally
        {
            isGoingOn = false;
        }
    }

    public void StartScenario(ScenarioScriptInfo step, bool isStart)
    {
        var number = ++Shown;
        isLeft = false;
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        UIManager.Instance.ShowUIs(null);
        if (isStart)
            Restart();
        bgControl.Prepare(step, () =>
        {
            // By now the story may be elsewhere, or its screen gone with the account.
            if (this == null || !IsCurrent(number))
                return;
            if (isStart)
                UIManager.Instance.SetScreenVisibility(true);
            transitionControl.Init(step, number);
        });
    }

    internal void Restart()
    {
        popup.Initialize();
        characters.HideAll();
        title.Initialize();
        bgControl.Initialize();
        place.Initialize();
        selection.Initialize();
        script.Initialize();
        buttons.InitButtonsWhenStartGroup();
        logPanel.Close();
        screenText.HideAll();
        ending.Init();
        touchZone.Initialize();
        transitionControl.Initialize();
        touchArea.SceneObject.SetActive(false);
    }

    /// <summary>The stage as the step wants it.</summary>
    public void SetUIWithoutTransition(ScenarioScriptInfo step)
    {
        isApplying = true;
        applied = Shown;
        try
        {
            popup.SetPopup(step.PopupFileName, Shown);
            characters.InitCharacters(step.ControlInfoTable, step.HashCharacterName);
            bgControl.InitBg(step);
            title.InitTitle(step, Shown);
            place.InitPlace(step);
            selection.InitSelection(step, Shown);
            script.InitScript(step, Shown);
            buttons.InitButtons(step);
            screenText.Init(step, Shown);
            ending.InitEnding(step, Shown);
            touchZone.InitTouchZone(step, Shown);
            touchArea.SceneObject.SetActive(WaitsForTouch(step));
            HandleAutoAdvance(step);
            HandleVideo(step);
        }
        finally
        {
            isApplying = false;
        }
        GoOn();
    }

    private static bool IsQuestion(ScenarioScriptInfo step) => step is { IsSelection: true, Selections.Count: > 0 };

    private static bool WaitsForTouch(ScenarioScriptInfo step) =>
        !step.IsTitle && !step.IsEnding && !step.HasScreenTextInfo && !step.HasTouchZone && step.Transition == 0 && !IsQuestion(step)
        && (step.Script != "" || step.WaitNextInput);

    private void HandleAutoAdvance(ScenarioScriptInfo step)
    {
        if (step.IsTitle || step.IsEnding || step.WaitNextInput || step.HasTouchZone || IsQuestion(step))
            return;
        if (step.WaitTimeSecond > 0)
            StartRoutine(CoLeave(Shown, step.WaitTimeSecond));
        else if (step is { Script: "", ScreenTextInfo: null, Transition: 0, VideoInfo: null })
            Leave(Shown);
    }

    public IEnumerator CoLeave(int step, float seconds)
    {
        yield return new WaitRealSeconds(seconds);
        Leave(step);
    }

    private void HandleVideo(ScenarioScriptInfo step)
    {
        if (step.VideoInfo is not ScenarioVideoInfo film)
            return;
        var number = Shown;
        BGMPlayer.Instance.Stop();
        SoundManager.Instance.StopScenarioSounds();
        var isLocked = film.IsTouchableByMode ? UIVideoPlay.CanNotTouchTypes.TouchableByMode
            : film.CanTouch ? UIVideoPlay.CanNotTouchTypes.None : UIVideoPlay.CanNotTouchTypes.Never;
        UIVideoPlay.OpenScenario(film.VideoName, film.SoundName, () =>
        {
            UIManager.Instance.Close<UIVideoPlay>();
            Leave(number);
        }, film.CanTouch, isLocked);
    }

    /// <summary>First the whole text, then the next one.</summary>
    public void OnTouch()
    {
        if (!IsStanding || script.Complete())
            return;
        SoundManager.Instance.StopDialogVoice();
        Leave(Shown);
    }

    public void OnClickShowLog()
    {
        buttons.SetAutoOff();
        if (Task is ScenarioTask task)
            logPanel.Open(task);
    }

    public void CloseLog() => logPanel.Close();

    public override void OnAndroidBackButton()
    {
        if (logPanel.SceneObject.ActiveSelf)
            logPanel.Close();
        else if (buttons.IsShown)
            buttons.OnClickSkip();
        else
            UIManager.Instance.CanNotUseBackButtonToast();
    }

    public void OnSkip()
    {
        Shown++;
        characters.HideAll();
    }

    public void Clear()
    {
        Shown++;
        Task = null;
        isLeft = false;
        logPanel.Close();
        characters.Clear();
        bgControl.Clear();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        buttons.SetAutoOff();
    }

    public override void Sample()
    {
        var line = GameSetting.Language == Language.Jp ? "あ、悪い意味じゃないんです。私も船の上ではそうなので。#nすぐに慣れますよ。"
            : "아, 나쁜 뜻은 아니에요. 저도 배 위에서는 그래요.#n금방 익숙해지실 거예요.";
        string[] lines = ["4;Tomo;03", "#2;em;Sweat", "2;Ren;02;" + line];
        StoryShots.Show(this, [ScenarioScriptInfo.FillScriptInfoScript(1, 0, 0, "", 0, 0, XXHashService.CalculateHash("BG_HarbourDusk"), "",
            1, string.Join('\n', lines), "", "")!], 0);
    }
}

/// <summary>A place on the screen that must be touched to go on.</summary>
public sealed class UIScenarioTouchZone : Behaviour
{
    [Bind] public ZorvButton zone = null!;

    private int shown;

    private UIScenarioNew Screen => SceneObject.GetComponentInParent<UIScenarioNew>()!;

    public void Initialize() => SceneObject.SetActive(false);

    public void InitTouchZone(ScenarioScriptInfo step, int number)
    {
        shown = number;
        SceneObject.SetActive(step.HasTouchZone);
        if (step.TouchZoneInfo is not ScenarioTouchZoneInfo place)
            return;
        zone.Transform.LocalPosition = place.Position;
        zone.GetComponent<Widget>()!.SetSize(place.Size);
    }

    public void OnClickButton() => Screen.Leave(shown);
}

/// <summary>A picture over the stage.</summary>
public sealed class UIScenarioPopup : Behaviour
{
    private const string Folder = "UIs/03_Scenario/04_ScenarioImage/";

    [Bind] public Picture image = null!;

    private string popupName = "";

    public void Initialize() => SetPopup("", 0);

    /// <summary>One that comes when another is wanted, or none, isn't shown.</summary>
    public void SetPopup(string name, int number)
    {
        if (name == popupName && SceneObject.ActiveSelf == (name != ""))
            return;
        popupName = name;
        if (name == "")
        {
            image.Texture = null;
            SceneObject.SetActive(false);
            return;
        }
        MediaService.LoadAsyncScenarioBG(Folder + name, texture =>
        {
            if (this == null || popupName != name)
                return;
            SceneObject.SetActive(texture != null);
            if (texture == null)
                return;
            image.Texture = texture;
            // Small pictures are shown as large as the others.
            image.SetSize(new Vector2(image.Width, image.Width * texture.Height / Math.Max(1, texture.Width)));
        });
    }
}
