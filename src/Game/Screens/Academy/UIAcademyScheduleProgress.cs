using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Plays while something at school, or in a conquered base, is done. It ends when it has been seen and the server has answered.
/// </summary>
public class UIAcademyScheduleProgress : UIBase
{
    /// <summary>Units between two students that stand side by side, and between the first and the last of many.</summary>
    private const float Apart = 470, Widest = 1080;

    private const string Start = "Start", Finish = "Finish", Success = "Success", ConquestPictures = "uis/01_common/39_conquest/";

    [Bind] public Picture progressTexture = null!;

    /// <summary>The students that come along. A conquered base has none.</summary>
    [Bind(Optional = true)] public Picture[] companions = [];
    [Bind] public Label progressLabel = null!;
    [Bind] public Slider slider = null!;
    [Bind] public ClipPlayer progressEndFX = null!;
    [Bind] public ZorvButton progressSkipButton = null!;

    /// <summary>The template's clips "Start" and "Finish". They call `OnProgressStart`, `OnProgressFinish` and `OnAniFinish`.</summary>
    [Authored] private ClipPlayer phases = null!;

    protected Animator _anim = null!;

    protected string audioClipName { get; private set; } = "";

    /// <summary>Seconds of the voice to which the movement is fitted; 0 without one.</summary>
    protected float progressPlayTimeLength { get; set; }

    protected bool progressPassed { get; set; }

    protected bool progressSkipable { get; private set; }

    private float? defaultAnimLength;
    private Action? progressFinishedCallback;
    private Routine? barRoutine;
    private bool playProgressEndEffect;

    /// <summary>The result follows by itself: going back would lose it.</summary>
    public override void OnAndroidBackButton()
    {
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        phases.Enabled = false;
        _anim = SceneObject.GetOrAddComponent<Animator>();
        _anim.Controller = new AnimatorController
        {
            Name = Name,
            Parameters = { [Success] = 0 },
            States =
            [
                new()
                {
                    Name = Start,
                    Clip = phases[Start]?.Clip,
                    Transitions = [new() { To = Finish, ExitTime = 1, Conditions = [new(Success, AnimatorTest.On)] }],
                },
                new() { Name = Finish, Clip = phases[Finish]?.Clip },
            ],
        };
        progressSkipButton.onClick.Add(OnClickProgressSkipButton);
    }

    public override IEnumerator Co_Loading()
    {
        progressEndFX.SceneObject.SetActive(false);
        return base.Co_Loading();
    }

    public void SetData(AcademyScheduleData scheduleData, List<VisitingCharacterDB>? visitors, Action? finished)
    {
        var voices = (scheduleData as EventContentScheduleData)?.VoiceClipsDict?.GetValueOrDefault(GameSetting.Language) ?? [];
        Begin(voices, scheduleData is EventContentScheduleData, scheduleData.ProgressTexture, finished);
        ShowCompanions(AcademyZones.OwnedOf(visitors));
        playProgressEndEffect = false;
        progressLabel.Text = ScreenLooks.Localize("UI_Academy_Schedule_Progress");
    }

    /// <summary>While a conquered base is built up or set to work. The tile's name is for heirs that show it.</summary>
    public virtual void SetData(ConquestProgressResourceExcel progressResource, string tileName, string localizeParameter,
        Action? finished)
    {
        var picture = progressResource.ProgressResource;
        Begin([.. Enumerable.Range(0, progressResource.VoiceLength).Select(progressResource.Voice)], true,
            string.IsNullOrEmpty(picture) ? "" : ConquestPictures + picture, finished);
        playProgressEndEffect = true;
        progressLabel.Text = ScreenLooks.Localize(progressResource.ProgressLocalizeCode, localizeParameter);
    }

    private void ShowCompanions(List<long> students)
    {
        var count = Math.Min(students.Count, companions.Length);
        var apart = Math.Min(Apart, Widest / Math.Max(1, count - 1));
        for (var i = 0; i < companions.Length; i++)
        {
            companions[i].SceneObject.SetActive(i < count);
            if (i >= count)
                continue;
            companions[i].Transform.LocalPosition = companions[i].Transform.LocalPosition with { X = (i - (count - 1) / 2f) * apart };
            UIService.SetUITexture(companions[i], "UIs/00_Images/SchoolMap/Companion_" + students[i], "");
        }
    }

    private void Begin(string[] voices, bool canSkip, string? picture, Action? finished)
    {
        audioClipName = voices.Length == 0 ? "" : Utility.PickRandom(voices);
        progressSkipable = canSkip;
        progressFinishedCallback = finished;
        ShowCompanions([]);
        // Here, not when it opens: the answer may come before that.
        _anim.SetBool(Success, false);
        progressTexture.Texture = null;
        if (!string.IsNullOrEmpty(picture))
            progressTexture.SetTexture(picture, "");
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        _anim.Speed = 1;
        BeginPhases();
        LoadVoice(clip => progressPlayTimeLength = SoundManager.Instance.PlayVoice(clip));
    }

    /// <summary>For heirs that play the voice in another way, and so leave out `OnOpened` of this class.</summary>
    protected Action<bool> UIBaseOnOpened => base.OnOpened;

    protected void BeginPhases()
    {
        progressPlayTimeLength = 0;
        progressPassed = false;
        slider.Value = 0;
        progressSkipButton.SceneObject.SetActive(progressSkipable);
        _anim.Play(Start, 0);
        if (phases[Finish] == null)
            StartRoutine(CoEndByItself());
    }

    /// <summary>Without the clip that would end it, the answer does.</summary>
    private IEnumerator CoEndByItself()
    {
        while (!_anim.GetBool(Success))
            yield return null;
        OnAniFinish();
    }

    /// <summary>Calls back with a voice that came in time. A later one would speak into the result.</summary>
    protected void LoadVoice(Action<SoundClip> loaded)
    {
        if (audioClipName == "")
            return;
        var wanted = audioClipName;
        AudioService.LoadVoiceClipByFileName(wanted, clip =>
        {
            if (clip != null && this != null && SceneObject.ActiveInHierarchy && wanted == audioClipName && !progressPassed)
                loaded(clip);
        });
    }

    public void OnSuccess() => _anim.SetBool(Success, true);

    public virtual void OnProgressStart()
    {
        StopRoutine(barRoutine);
        if (!progressPassed)
            barRoutine = StartRoutine(CoFollow());
    }

    private IEnumerator CoFollow()
    {
        slider.Value = 0;
        defaultAnimLength ??= _anim.Current.Length;
        if (progressPlayTimeLength > 0)
            _anim.Speed = defaultAnimLength.Value / progressPlayTimeLength;
        while (true)
        {
            yield return WaitEndOfFrame.Instance;
            slider.Value = _anim.Current.NormalizedTime;
        }
    }

    public void OnProgressFinish()
    {
        _anim.Speed = 1;
        StopRoutine(barRoutine);
        barRoutine = null;
        slider.Value = 1;
        if (playProgressEndEffect && !progressPassed)
        {
            progressEndFX.SceneObject.SetActive(true);
            progressEndFX.Play();
        }
        progressPassed = true;
    }

    public void OnAniFinish()
    {
        _anim.SetBool(Success, false);
        UIManager.Instance.Close(this);
        progressFinishedCallback?.Invoke();
    }

    public void OnClickProgressSkipButton()
    {
        if (!progressSkipable || progressPassed || !_anim.GetBool(Success))
            return;
        OnProgressFinish();
        _anim.Play(Finish, 0);
    }

    public override void Sample()
    {
        var students = SampleAccount.Fill().CharacterInventory.All.Take(2);
        SetData(DataManager.Need<AcademyData>().ZoneData.First().Schedules[0],
            [.. students.Select(static student => new VisitingCharacterDB { UniqueId = student.UniqueId })], null);
        OnSuccess();
    }
}
