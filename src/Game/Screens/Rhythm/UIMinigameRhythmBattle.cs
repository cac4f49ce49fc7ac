/*
 * Shows the state of a running song and leads to the result when it ends. OnOpened subscribes to
 * the static events of MinigameRhythmLogicManager, and from then on judgements, fever, pause,
 * resume, reset and end arrive as calls, with the numbers read from its Score. The life bar and
 * the fever screen effects are handed in from outside and may be missing, so code that touches
 * them checks for null. At the end OnGameEnd plays the closing clip, and OpenResult opens the
 * result screen or finds another way out. The handlers must come off again, on request or in
 * OnDestroy, because static events would otherwise go on calling a dead screen.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// Lies over the stage while a song is played: score, combo, judgements, life and fever. It keeps nothing of its own, but hears of
/// everything.
/// </summary>
public sealed class UIMinigameRhythmBattle : UIBase
{
    /// <summary>Seconds in which what is left of the life turns into points.</summary>
    private const float duration = 0.7f;

    /// <summary>
    /// Copies made for each of the two hit effect pools.
    /// </summary>
    private const int HitEffects = 15;
    /// <summary>
    /// The life value that fills the bar: 7500 gives 0.75. Being a float, it also keeps the
    /// division in UpdateUI from being cut to a whole number.
    /// </summary>
    private const float WholeLife = 10000;

    /// <summary>
    /// Indexed by the number of the JudgeGrade, so the order must follow that enum. Grades 0 and 1
    /// share the miss clip, and a grade above 3 would need an entry of its own.
    /// </summary>
    private static readonly string[] judgeTextAnimName = ["Mini_Rhythm_Damage_Miss", "Mini_Rhythm_Damage_Miss", "Mini_Rhythm_Damage_Attack",
        "Mini_Rhythm_Damage_Critical"];

    /// <summary>
    /// Index 0 is for combos up to 99, index 1 from 100 on, and index 2 for a miss.
    /// </summary>
    private static readonly string[] comboTextAnimName = ["Mini_Rhythm_Combo_1", "Mini_Rhythm_Combo_100", "Mini_Rhythm_Combo_0"];

    /// <summary>
    /// Judgement words are moved far up out of view instead of being switched off.
    /// </summary>
    private static readonly Vector3 away = new(0, 10000, 0);

    private readonly ComponentPool<ParticleEffect> JudgementCriticalPool = new(), JudgementAttackPool = new();
    private MinigameRhythmLogicManager logicManager = null!;
    /// <summary>
    /// Null until SetFeverScreenEffect has run; Show and Hide accept that.
    /// </summary>
    private ParticleEffect? FeverActivatedScreenEffect, FeverActivatedScreenEffectFadeout;
    /// <summary>
    /// Keeps a second OnOpened from subscribing twice, which would run each handler twice per
    /// event.
    /// </summary>
    private bool isSubscribed;

    [Bind] public Transform JudgeTargetObject2D = null!;
    [Bind] public Transform SpinePosTransform = null!;

    /// <summary>The marks of the notes lie below it.</summary>
    [Bind] public Transform NoteRoot = null!;
    [Bind] public Label MinigamecurrentCombo = null!;
    [Bind] public Label MinigameScore = null!;
    [Bind] public Label[] judgeTextObjects = [];
    [Bind] public ParticleEffect HPBonusCompleteEffect = null!;
    [Bind] public ClipPlayer UIIntroOutroAnimation = null!;
    [Bind] public ClipPlayer JudgementAnimationEffect = null!;
    [Bind] public ClipPlayer ComboAnimationEffect = null!;
    [Bind] public ClipPlayer HundredthComboCutinAnimation = null!;
    [Bind] public Widget HundredthSpriteRenderQueueTarget = null!;
    [Bind] public ClipPlayer CountdownResumeAnimation = null!;
    [Bind] public ParticleEffect HundredthComboEffect = null!;
    [Bind] public Label HundredthComboText = null!;
    [Bind] public ZorvButton PauseButton = null!;
    [Bind] public UIMinigameStartBgmInfo startAniBgmInfo = null!;
    [Bind] public Transform FeverImage = null!;
    [Bind] public ClipPlayer FeverImageAnimation = null!;
    [Bind] public SceneObject FeverGaugeObject = null!;
    [Bind] public Slider FeverGauge = null!;
    [Bind] public SceneObject FeverActivatedFeverGaugeObject = null!;
    [Bind] public Slider FeverActivatedFeverGaugeBar = null!;
    [Bind] public ParticleEffect FeverActivatedGaugeEffect = null!;
    [Bind] public ParticleEffect FeverActivatedImageFontEffect = null!;
    [Bind] public Transform HpBarWidgetTransform = null!;
    [Bind] public ParticleEffect JudgementCriticalEffect = null!;
    [Bind] public ParticleEffect JudgementAttackEffect = null!;
    [Bind] public ParticleEffect JudgementLongPressEffect = null!;

    /// <summary>Comes up when the song is over.</summary>
    [Bind] public Label EndWord = null!;
    [Bind] public Label HPBonusValueUI = null!;
    [Bind] public ParticleEffect GameEndFanfareParticleEffect = null!;

    /// <summary>
    /// Null until SetHpBar. Without it the song still runs, and ShowLife does nothing.
    /// </summary>
    public UIMinigameRhythmBattleHpBar? UiHpBar { get; private set; }

    public override bool HasBGM => false;

    /// <summary>
    /// Switches the object on before playing, since Hide leaves it inactive.
    /// </summary>
    private static void Show(ParticleEffect? effect)
    {
        if (effect == null)
            return;
        effect.SceneObject.SetActive(true);
        effect.Play();
    }

    /// <summary>
    /// Clears the particles already in the air as well, so nothing old flashes up at the next Show.
    /// </summary>
    private static void Hide(ParticleEffect? effect)
    {
        if (effect == null)
            return;
        effect.Stop(clear: true);
        effect.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Stopped first so that the clip starts over even when the same one is still running, as with
    /// two quick hits of the same grade.
    /// </summary>
    private static void Rewind(ClipPlayer player, string clip)
    {
        player.Stop();
        player.Play(clip);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        PauseButton.onClick.Add(OnClickPause);
    }

    /// <summary>
    /// May run more than once on the same screen: Subscribe and Fill both check whether their work
    /// is already done. The scale of the judgement target is taken anew from the chosen note size.
    /// </summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        logicManager = MinigameRhythmLogicManager.Instance;
        Subscribe();
        Fill(JudgementCriticalPool, JudgementCriticalEffect);
        Fill(JudgementAttackPool, JudgementAttackEffect);
        JudgeTargetObject2D.LocalScale = new Vector3(logicManager.Setting.NoteScaleValue, logicManager.Setting.NoteScaleValue, 0);
    }

    /// <summary>
    /// The template is active while the pool copies it and is hidden afterwards, so it doesn't show
    /// next to its copies. A pool that still counts effects isn't filled again.
    /// </summary>
    private void Fill(ComponentPool<ParticleEffect> pool, ParticleEffect template)
    {
        template.SceneObject.SetActive(true);
        if (pool.Count == 0)
            pool.Initialize(template, HitEffects, JudgeTargetObject2D.SceneObject);
        template.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Must stay the mirror image of UnsubscribeEvent: a handler added here and not removed there
    /// would keep this screen referenced by a static event.
    /// </summary>
    private void Subscribe()
    {
        if (isSubscribed)
            return;
        isSubscribed = true;
        MinigameRhythmLogicManager.BroadcastJudgeResult += UpdateUI;
        MinigameRhythmLogicManager.BroadcastActivateFever += ActivateFever;
        MinigameRhythmLogicManager.UpdateFeverGauge += UpdateActivatedFeverGauge;
        MinigameRhythmLogicManager.BroadcastAppPause += OpenPause;
        MinigameRhythmLogicManager.BroadcastResumeGame += CountdownToResumeGame;
        MinigameRhythmLogicManager.BroadcastResetUI += ResetMinigameUI;
        MinigameRhythmLogicManager.BroadcastGameStart += ShowPause;
        MinigameRhythmLogicManager.BroadcastGameEnd += OnGameEnd;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents += UnsubscribeEvent;
    }

    /// <summary>
    /// Called by the manager's request and again by OnDestroy. Removing a handler that is no longer
    /// attached does nothing, so the second call does no harm. Clearing isSubscribed lets the next
    /// OnOpened subscribe afresh.
    /// </summary>
    private void UnsubscribeEvent()
    {
        isSubscribed = false;
        MinigameRhythmLogicManager.BroadcastJudgeResult -= UpdateUI;
        MinigameRhythmLogicManager.BroadcastActivateFever -= ActivateFever;
        MinigameRhythmLogicManager.UpdateFeverGauge -= UpdateActivatedFeverGauge;
        MinigameRhythmLogicManager.BroadcastAppPause -= OpenPause;
        MinigameRhythmLogicManager.BroadcastResumeGame -= CountdownToResumeGame;
        MinigameRhythmLogicManager.BroadcastResetUI -= ResetMinigameUI;
        MinigameRhythmLogicManager.BroadcastGameStart -= ShowPause;
        MinigameRhythmLogicManager.BroadcastGameEnd -= OnGameEnd;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents -= UnsubscribeEvent;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        UnsubscribeEvent();
    }

    // What the stage brings.

    public void SetHpBar(UIMinigameRhythmBattleHpBar template, bool forceReplace)
    {
        if (forceReplace && UiHpBar != null)
            Destroy(UiHpBar.SceneObject);
        // An existing bar is kept unless a replacement is forced; the first call makes one in
        // either case.
        if (forceReplace || UiHpBar == null)
            UiHpBar = Take(template, HpBarWidgetTransform);
    }

    public void SetFeverScreenEffect(ParticleEffect feverScreenFX, ParticleEffect feverScreenFadeoutFX, bool forceReplace)
    {
        // Both old copies are destroyed before the new ones are made. Without force the two are
        // judged separately below, so one missing effect is added while the other stays.
        if (forceReplace)
            foreach (var effect in new[] { FeverActivatedScreenEffect, FeverActivatedScreenEffectFadeout })
                if (effect != null)
                    Destroy(effect.SceneObject);
        if (forceReplace || FeverActivatedScreenEffect == null)
            FeverActivatedScreenEffect = Take(feverScreenFX, Transform);
        if (forceReplace || FeverActivatedScreenEffectFadeout == null)
            FeverActivatedScreenEffectFadeout = Take(feverScreenFadeoutFX, Transform);
    }

    /// <summary>
    /// The copy and all below it take the layer of this screen, whatever layer the template was
    /// made on.
    /// </summary>
    private T Take<T>(T template, Transform parent) where T : Component
    {
        var copy = SceneObject.Instantiate(template, parent);
        copy.SceneObject.SetLayerOfTree(SceneObject.Layer);
        return copy;
    }

    /// <summary>
    /// Brings the screen to the state before the first note: no score, no combo, full life, no
    /// effects. The pause button stays hidden until BroadcastGameStart calls ShowPause.
    /// </summary>
    public void ResetMinigameUI()
    {
        PauseButton.SceneObject.SetActive(false);
        FeverImage.LocalScale = Vector3.Zero;
        // Also swaps the gauges back, in case the last song ended in the middle of fever.
        ActivateFever(false);
        Hide(UiHpBar == null ? null : UiHpBar.HpToScoreBonusEffect);
        Hide(HPBonusCompleteEffect);
        Hide(HundredthComboEffect);
        HideLongPress();
        HPBonusValueUI.SceneObject.SetActive(false);
        CountdownResumeAnimation.SceneObject.SetActive(false);
        FeverGauge.Value = 0;
        ShowLife(1);
        MinigamecurrentCombo.Text = "0";
        MinigameScore.Text = "0";
        SendJudgementsAway();
    }

    private void ShowLife(float share)
    {
        if (UiHpBar != null)
            UiHpBar.HpSlider.Value = share;
    }

    private void SendJudgementsAway()
    {
        foreach (var word in judgeTextObjects)
            word.Transform.LocalPosition = away;
    }

    public void PlayUIStartAnimation()
    {
        // The labels and cover are filled before the clip that brings them into view.
        startAniBgmInfo.SetData();
        Rewind(UIIntroOutroAnimation, "UIAni_Mini_RhythmStart");
    }

    // A judgement.

    private void UpdateUI(JudgeGrade judgeGrade, NoteLine nextNoteLine, bool isLongStart)
    {
        // The event carries the grade; combo, score, fever and life are read from Score. The
        // manager must therefore have counted the note before it raises the event.
        var combo = logicManager.Score.CurrentCombo;
        FeverGauge.Value = logicManager.Score.FeverValue;
        // The word of the previous judgement goes first, or two words could stand on the screen
        // together.
        SendJudgementsAway();
        Rewind(JudgementAnimationEffect, judgeTextAnimName[(int)judgeGrade]);
        MinigamecurrentCombo.Text = $"{combo}";
        MinigameScore.Text = $"{logicManager.Score.CurrentScore:N0}";
        if (judgeGrade == JudgeGrade.Miss)
        {
            // A miss ends what a streak had left running: the long press effect and the one lit at
            // combo 100.
            Rewind(ComboAnimationEffect, comboTextAnimName[2]);
            HideLongPress();
            Hide(HundredthComboEffect);
        }
        else
            ShowHit(judgeGrade, isLongStart, combo);
        // An HPValue of 2500 sets the bar to 0.25.
        ShowLife(logicManager.Score.HPValue / WholeLife);
    }

    private void ShowHit(JudgeGrade judgeGrade, bool isLongStart, int combo)
    {
        // Attack has a pool of its own; the other grades that reach this method take the critical
        // one.
        var pool = judgeGrade == JudgeGrade.Attack ? JudgementAttackPool : JudgementCriticalPool;
        // When the pool has nothing to give, the hit goes without particles, but the combo and
        // clips below still run.
        if (pool.GetObject() is ParticleEffect effect && effect != null)
        {
            Show(effect);
            StartRoutine(GiveBack(pool, effect));
        }
        // Lights up at the start of a long note and stays until the next judgement that doesn't
        // start one.
        if (isLongStart)
            Show(JudgementLongPressEffect);
        else
            HideLongPress();
        // The cut-in comes at 100, 200, 300 and so on, with the text "200combo!" at the second.
        if (combo % 100 == 0)
        {
            HundredthComboText.Text = $"{combo}combo!";
            Rewind(HundredthComboCutinAnimation, "UIAni_Mini_100ComboCutin");
        }
        // Shown once at exactly 100. It isn't hidden at 101, but by a miss or a reset.
        if (combo == 100)
            Show(HundredthComboEffect);
        // 99 still plays the first clip, 100 the second.
        Rewind(ComboAnimationEffect, comboTextAnimName[combo > 99 ? 1 : 0]);
    }

    /// <summary>
    /// Lends an effect out for its own duration and then returns it to its pool. The wait is in
    /// real seconds, so it doesn't depend on the game's time scale.
    /// </summary>
    private static IEnumerator GiveBack(ComponentPool<ParticleEffect> pool, ParticleEffect effect)
    {
        yield return new WaitRealSeconds(effect.Duration);
        // The effect can have been destroyed during the wait, and a dead one mustn't go back into
        // the pool.
        if (effect == null)
            yield break;
        effect.Stop(clear: true);
        pool.AddObject(effect);
    }

    public void HideLongPress() => Hide(JudgementLongPressEffect);

    // Fever.

    private void ActivateFever(bool activate)
    {
        // Asks the manager directly and not through logicManager, so ResetMinigameUI works even
        // before OnOpened has set that field.
        var game = MinigameRhythmLogicManager.Instance;
        if (activate)
        {
            // The player's fever option decides about the screen and gauge effects alone. The
            // fever picture, its font effect and the full bar come in any case.
            if (game.Setting.FeverOn)
            {
                Show(FeverActivatedScreenEffect);
                Show(FeverActivatedGaugeEffect);
            }
            Rewind(FeverImageAnimation, "UIAni_Mini_Fever");
            Hide(FeverActivatedScreenEffectFadeout);
            Show(FeverActivatedImageFontEffect);
            FeverActivatedFeverGaugeBar.Value = 1;
        }
        else
        {
            // Fever that ends during a song fades out visibly. A reset before the song starts also
            // comes through here, and then the fade-out is hidden instead.
            if (game.IsStarted && game.Setting.FeverOn)
                Show(FeverActivatedScreenEffectFadeout);
            else
                Hide(FeverActivatedScreenEffectFadeout);
            FeverGauge.Value = 0;
            Hide(FeverActivatedGaugeEffect);
            Hide(FeverActivatedScreenEffect);
            Hide(FeverActivatedImageFontEffect);
        }
        // The gauge that fills up and the one that runs down take turns; one of them is visible at
        // a time.
        FeverGaugeObject.SetActive(!activate);
        FeverActivatedFeverGaugeObject.SetActive(activate);
    }

    private void UpdateActivatedFeverGauge(float value) => FeverActivatedFeverGaugeBar.Value = value;

    /// <summary>What is there already shines on; nothing new comes.</summary>
    public void FeverEffectFadeOut()
    {
        if (FeverActivatedScreenEffect is { IsPlaying: true })
            FeverActivatedScreenEffect.Stop();
    }

    // Pause.

    /// <summary>Only what runs can rest.</summary>
    private void ShowPause() => PauseButton.SceneObject.SetActive(true);

    public void OnClickPause()
    {
        // A press before the song has started, or after it has stopped, does nothing.
        if (!MinigameRhythmLogicManager.Instance.IsStarted)
            return;
        MinigameRhythmLogicManager.Instance.PauseGame();
        OpenPause();
    }

    private void OpenPause()
    {
        // A pause can fall into the countdown of an earlier resume, so the countdown is hidden at
        // once. It is hidden again when the popup is up, since one may have begun while the popup
        // was loading.
        CountdownResumeAnimation.SceneObject.SetActive(false);
        if (!UIManager.Instance.IsOpened<UIPopup_MinigameRhythmPause>())
            UIManager.Instance.OpenAsync<UIPopup_MinigameRhythmPause>(null, _ => CountdownResumeAnimation.SceneObject.SetActive(false));
    }

    private void CountdownToResumeGame()
    {
        // Switched on before playing, because OpenPause and the reset leave it inactive.
        CountdownResumeAnimation.SceneObject.SetActive(true);
        Rewind(CountdownResumeAnimation, "UIAni_Mini_Countdown");
    }

    /// <summary>A song has a pause button.</summary>
    public override void OnBack()
    {
    }

    // The end.

    private void OnGameEnd(bool isGameOver)
    {
        // Goes first, so the player can't pause while the closing clip runs.
        PauseButton.SceneObject.SetActive(false);
        Hide(FeverActivatedScreenEffect);
        MinigameScore.Text = $"{logicManager.Score.CurrentScore:N0}";
        EndWord.Text = ScreenLooks.Localize(isGameOver ? "UI_Rhythm_Stop" : "UI_Rhythm_Finish");
        Rewind(UIIntroOutroAnimation, "UIAni_Mini_RhythmEnd");
        // After a win the hit effects are no longer needed and both pools are emptied. A lost song
        // keeps them.
        if (!isGameOver)
            UnloadUIResources();
        // Runs on UIManager, so the routine isn't tied to this screen and can itself notice when
        // the screen is gone.
        UIManager.Instance.StartRoutine(OpenResult(isGameOver ? UIBattleResult.BattleResultType.Defeat
            : UIBattleResult.BattleResultType.Victory));
    }

    private IEnumerator OpenResult(UIBattleResult.BattleResultType result)
    {
        yield return UIIntroOutroAnimation.Wait();
        // The screen may have been destroyed while the clip ran; then there is no result to open.
        if (this == null)
            yield break;
        // The callback tells the result screen who won. If it opens, it takes over and this
        // routine ends.
        var opening = UIManager.Instance.Open<UIMinigameRhythmResult>(screen => screen.Initialize(result));
        yield return opening;
        if (opening.Value != null)
            yield break;
        // A song that was won counts, whatever can be shown of it.
        if (result == UIBattleResult.BattleResultType.Victory)
            yield return RhythmLooks.ShowSheet();
        else
            RhythmLooks.Leave();
    }

    public void PlayFanfare() => Show(GameEndFanfareParticleEffect);

    /// <summary>The rest of the life runs out of its bar and into the score.</summary>
    public IEnumerator RemainHPBonusScoreAni(long score, long bonus)
    {
        // Expects the score without the bonus. With score 1,000,000, bonus 50,000 and a bar at
        // 0.6, the label reads 1,025,000 after 0.35 seconds, half the duration, and the bar stands
        // at 0.3.
        var effect = UiHpBar == null ? null : UiHpBar.HpToScoreBonusEffect;
        Show(effect);
        Show(HPBonusCompleteEffect);
        // Starts from what the bar shows, so it doesn't jump in the first frame.
        var life = UiHpBar == null ? 0 : UiHpBar.HpSlider.Value;
        for (var elapsed = 0f; elapsed <= duration; elapsed += Time.Delta)
        {
            var share = Math.Clamp(elapsed / duration, 0, 1);
            MinigameScore.Text = $"{score + (long)MathF.Round(share * bonus):N0}";
            ShowLife(life * (1 - share));
            yield return null;
        }
        // The last frame inside the loop usually falls short of the full duration, so the empty
        // bar here and the full sum at the end are set outright.
        ShowLife(0);
        HPBonusValueUI.Text = $"+{bonus:N0}";
        // Switched on before its tweens are looked up, since that search isn't told to include
        // inactive objects.
        HPBonusValueUI.SceneObject.SetActive(true);
        foreach (var tween in HPBonusValueUI.SceneObject.GetComponentsInChildren<Tween>())
        {
            tween.ResetToBeginning();
            tween.PlayForward();
        }
        MinigameScore.Text = $"{score + bonus:N0}";
    }

    /// <summary>Without the stage behind it; `Song_Stroll_Normal` and others show both.</summary>
    public override void Sample()
    {
        ShowPause();
        FeverImage.LocalScale = Vector3.Zero;
        FeverGauge.Value = 0.6f;
        MinigamecurrentCombo.Text = "158";
        MinigameScore.Text = "5,478,580";
    }

    /// <summary>
    /// A hit effect may still be waiting in GiveBack when this runs, which is why that routine
    /// checks for null.
    /// </summary>
    public void UnloadUIResources()
    {
        JudgementAttackPool.Clear(0);
        JudgementCriticalPool.Clear(0);
    }
}

/// <summary>The life that is left.</summary>
public sealed class UIMinigameRhythmBattleHpBar : Behaviour
{
    /// <summary>
    /// Runs from 0 to 1. The battle screen writes it and reads it back as the starting point of the
    /// bonus animation.
    /// </summary>
    [Bind] public Slider HpSlider = null!;
    [Bind] public ParticleEffect HpToScoreBonusEffect = null!;
}
