/*
 * Plays a full-screen cut-in for a skill: a portrait, the skill's name and a spoken line, driven
 * by a timeline. Initialize must come before the screen opens, since Co_Loading fetches the
 * portrait for the id it stores. OnOpened then starts the portrait's animation and the timeline.
 * When the timeline stops, or a story screen opens, Leave closes the cut-in, and OnClosed destroys
 * the portrait.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The same over the whole screen, with a line that she says. It closes itself.</summary>
public sealed class UIExSkillCutin : UIBase
{
    private const string SkillDialogPrefix = "SkillDialog_";
    private const int MaxDialogNumber = 3, ExSkillLayer = 5;

    [Bind] public SceneObject spineParent = null!;
    [Bind] public Widget maskRenderer = null!;
    [Bind] public Label skillDialogLabel = null!;
    [Bind] public Label skillNameLabel = null!;

    private TimelineDirector director = null!;
    private PortraitSpineCharacter? portraitSpineCharacter;

    public long CharacterId { get; private set; }

    public bool IsFormConversed { get; private set; }

    public override bool IgnoreSetPanelDepth => true;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        director = GetComponentInChildren<TimelineDirector>(includeInactive: true)!;
        director.Stopped += _ => Leave();
        this.Hear<UIOpenMessage>(message =>
        {
            if (UIManager.IsScreen(message.UIBase, nameof(UIScenarioNew)))
                Leave();
        });
    }

    private void Leave()
    {
        // Both the timeline's end and a story's opening lead here, perhaps one after the other or
        // once the screen is gone, so it closes only what is still open.
        if (this != null && UIManager.IsAlive && UIManager.Instance.IsOpened(Name))
            UIManager.Instance.Close(this);
    }

    /// <summary>Before it opens: it loads the student that it is told here.</summary>
    public void Initialize(long characterId, SkillDataPack skill, bool isFormConversed)
    {
        CharacterId = characterId;
        IsFormConversed = isFormConversed;
        skillNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetSkillName(skill.Excel.LocalizeSkillId);
        // The number is padded to two digits: group 7 with number 2 gives the key
        // SkillDialog_7_02.
        skillDialogLabel.Text = ScreenLooks.Localize($"{SkillDialogPrefix}{skill.Excel.GroupId}_{SceneRandom.Next(0, MaxDialogNumber):00}");
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return CoLoadPortrait();
    }

    private IEnumerator CoLoadPortrait()
    {
        // The student is taken in the callback: nothing else would know her when the screen closes before she comes.
        yield return new Answer(done => UIService.LoadPortraitSpineCharacterAsync(CharacterId, spineParent, maskRenderer, portrait =>
        {
            // Called before anything else, so that the wait in the loading ends even when no
            // portrait was found.
            done();
            // Drops the portrait held so far, so that this field always names the only one to
            // destroy.
            Unload();
            portraitSpineCharacter = portrait;
            if (portrait == null)
                return;
            portrait.SceneObject.SetLayerOfTree(ExSkillLayer);
            portrait.SetExSkillShader();
        }, false, IsFormConversed));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // A failed load leaves no portrait, and the timeline then plays without her.
        if (portraitSpineCharacter != null)
            portraitSpineCharacter.PlayUIDefaultAnimation();
        director.Play();
    }

    private void Unload()
    {
        if (portraitSpineCharacter != null)
            Destroy(portraitSpineCharacter.SceneObject);
        portraitSpineCharacter = null;
    }

    public override void OnClosed()
    {
        Unload();
        base.OnClosed();
    }

    public override void SampleOpened()
    {
        var isJapanese = GameSetting.Language == Language.Jp;
        CharacterId = 10001;
        skillNameLabel.Text = isJapanese ? "銀の弾丸" : "은빛 탄환";
        skillDialogLabel.Text = isJapanese ? "一発で十分です。" : "한 발이면 충분해요.";
        StartRoutine(CoLoadPortrait());
    }
}
