/*
 * Gauges for a battle: a crowd control bar, a counter, a groggy bar and a bar for two sides. They
 * share no state. The crowd control bar follows an effect through its events and plays queued hits
 * in Update, while the others show what their callers hand them. The two-sided bar also hides the
 * bosses' HP bars while it is open and brings them back when its closing routine has run out.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// Fills as somebody is hit with what holds her up. Hits show one after another; where the whole is reached, it begins anew.
/// </summary>
public sealed class CrowdControlGauge : Behaviour
{
    private const float FillDuration = 1;

    [Bind] public Sprite GaugeMain = null!;
    [Bind] public Sprite GaugeSub = null!;
    [Bind(Optional = true)] public ClipPlayer? ActivateAnimation;
    [Authored] public string OpenAnimationName = "", CloseAnimationName = "", FullAnimationName = "";

    /// <summary>
    /// Hits waiting for their turn; Update takes the next one when the fill before it is done.
    /// </summary>
    private readonly Queue<int> addedValues = [];
    private CrowdControlGaugeEffect? effect;
    private float elapsedTime;
    /// <summary>
    /// While a fill runs, current is where it began and target where it ends; max is what one full
    /// bar holds.
    /// </summary>
    private int max, current, target;
    private bool isPlaying;

    public void InitializeDepthManagement(HPWidgetBase.ManageUIWidgets add, HPWidgetBase.ManageUIWidgets remove)
    {
        // Everything that it shows stands in its template.
    }

    public void OnCrowdControlGaugeEffectHit(CrowdControlGaugeEffect followed)
    {
        // Lets go of the former effect, whose events would otherwise go on feeding this gauge.
        Forget();
        effect = followed;
        max = followed.MaxGaugeValue;
        followed.OnExpired += Forget;
        // A gauge that is not active yet subscribes later, in OnEnable.
        if (ActiveAndEnabled)
            Follow();
    }

    private void Forget()
    {
        if (effect is null)
            return;
        effect.OnAddGauge -= AddGauge;
        effect.OnExpired -= Forget;
        effect = null;
        addedValues.Clear();
    }

    private void Follow()
    {
        // Removing first keeps the subscription single, since both a new effect and OnEnable lead
        // here.
        effect!.OnAddGauge -= AddGauge;
        effect.OnAddGauge += AddGauge;
        // Hits that came while the gauge was disabled are not replayed; it takes up the effect's
        // present value.
        current = target = effect.CurrentGauge;
        addedValues.Clear();
        isPlaying = false;
        GaugeMain.FillAmount = Share(current);
        GaugeSub.FillAmount = 0;
    }

    protected override void OnEnable()
    {
        if (effect is not null)
            Follow();
    }

    protected override void OnDisable()
    {
        // OnExpired stays subscribed, so an effect that expires while the gauge is hidden is still
        // let go.
        if (effect is not null)
            effect.OnAddGauge -= AddGauge;
    }

    protected override void OnDestroy() => Forget();

    /// <summary>
    /// An unset maximum reads as empty instead of dividing by zero.
    /// </summary>
    private float Share(float value) => max == 0 ? 0 : Math.Clamp(value / max, 0, 1);

    private void AddGauge(int value, bool isInstant)
    {
        if (!isInstant)
        {
            addedValues.Enqueue(value);
            return;
        }
        // An instant change skips the queue. In the middle of a fill it only moves the goal, and
        // the main bar heads there in the time left; at rest the main bar jumps.
        target = Math.Max(0, target + value);
        if (!isPlaying)
            GaugeMain.FillAmount = Share(current = target);
        GaugeSub.FillAmount = Share(target);
    }

    protected override void Update()
    {
        if (isPlaying)
        {
            elapsedTime += Time.Delta;
            var share = Math.Min(1, elapsedTime / FillDuration);
            // Both ends drop by one whole bar, so the fill runs on without a jump. With max 100,
            // current 80 and target 130, the bar is full at share 0.4; the ends become -20 and 30,
            // which at 0.4 gives 0, and the fill goes on to 30.
            if (max > 0 && current + share * (target - current) >= max)
            {
                current -= max;
                target -= max;
                GaugeSub.FillAmount = Share(target);
                ActivateAnimation?.Play(FullAnimationName);
            }
            GaugeMain.FillAmount = Share(current + share * (target - current));
            isPlaying = share < 1;
        }
        else if (addedValues.TryDequeue(out var added))
        {
            isPlaying = true;
            elapsedTime = 0;
            // The last goal is the new start, so instant changes made during the last fill are
            // kept.
            current = target;
            target += added;
            GaugeSub.FillAmount = Share(target);
        }
    }

    public void Open()
    {
        // Stops a closing under way, which would otherwise hide the gauge again at its end.
        StopAllRoutines();
        ActivateAnimation?.Play(OpenAnimationName);
    }

    public void Close() => StartRoutine(Co_Close());

    private IEnumerator Co_Close()
    {
        // Without an animation, or when the clip does not start, the gauge goes at once.
        if (ActivateAnimation != null && ActivateAnimation.Play(CloseAnimationName))
            yield return ActivateAnimation.Wait(CloseAnimationName);
        SceneObject.SetActive(false);
    }
}

/// <summary>How many of something lie on somebody; more than nine read "9+".</summary>
public sealed class DebuffCountGauge : Behaviour
{
    private const int Largest = 9;

    [Bind] public Label LabelNumber = null!;
    [Bind] public SceneObject LabelNumberPlus = null!;
    [Bind(Optional = true)] public Tween? LabelTweener;
    [Bind(Optional = true)] public SceneObject[] TagColor = [], TagColorEffect = [];

    /// <summary>
    /// The last count shown; -1 makes the next SetCount draw even when the count is 0.
    /// </summary>
    private int countOld = -1;

    public void ShowCountLogicEffectCategory(CountLogicEffectCategoryEffect effect)
    {
        countOld = -1;
        SceneObject.SetActive(true);
    }

    public void HideCountLogicEffectCategory()
    {
        countOld = -1;
        SceneObject.SetActive(false);
    }

    public void SetCount(int count, int colorIndex)
    {
        // An unchanged count must not flash or restart the tween.
        if (count == countOld)
            return;
        countOld = count;
        for (var i = 0; i < TagColor.Length; i++)
            TagColor[i].SetActive(i == colorIndex);
        for (var i = 0; i < TagColorEffect.Length; i++)
        {
            // Each change flashes anew.
            TagColorEffect[i].SetActive(false);
            TagColorEffect[i].SetActive(i == colorIndex);
        }
        LabelNumber.Text = Math.Min(count, Largest).ToString(CultureInfo.InvariantCulture);
        LabelNumberPlus.SetActive(count > Largest);
        if (LabelTweener == null)
            return;
        LabelTweener.ResetToBeginning();
        LabelTweener.PlayForward();
    }
}

/// <summary>How near a raid's boss is to staggering.</summary>
public sealed class GroggyGauge : Behaviour
{
    [Bind] public Slider groggyBarSlider = null!;
    [Bind] public Widget activeGauge = null!;
    [Bind] public Widget disableGauge = null!;

    public void SetValue(float value) => groggyBarSlider.Value = value;

    public void SetGaugeState(bool isActive)
    {
        activeGauge.SceneObject.SetActive(isActive);
        disableGauge.SceneObject.SetActive(!isActive);
        // The slider has to fill the gauge that is visible, or its value would show on the hidden
        // one.
        groggyBarSlider.Foreground = isActive ? activeGauge : disableGauge;
    }
}

/// <summary>
/// Lets a caller run a confrontation without knowing the class behind it: Open begins it, SetGauge
/// moves it, and one of the three closings ends it according to the outcome.
/// </summary>
public interface IConfrontationGauge
{
    public void SetGauge(long current, long max);

    public void SetPortrait(string portraitLeftPath, string portraitRightPath);

    public void CloseTargetCharacterDead(float delay);

    public void CloseGaugeFull(float delay);

    public void CloseGaugeEmpty(float delay);

    public void Open(Action? openAnimationEnd);
}

/// <summary>Two sides pull at one bar.</summary>
public sealed class ConfrontationGauge : Behaviour, IConfrontationGauge
{
    [Bind] public Sprite GaugeLeft = null!;
    [Bind] public Sprite GaugeRight = null!;

    /// <summary>Sparks where the two sides meet.</summary>
    [Bind(Optional = true)] public SceneObject? GaugeFrictionEffect;
    [Bind(Optional = true)] public Picture? portraitLeft, portraitRight;
    [Bind(Optional = true)] public SceneObject? GaugeEmptyEffect, GaugeFullEffect;
    [Authored] public string animationOpen = "", animationGaugeFull = "", animationGaugeEmpty = "", animationCharacterDead = "";

    /// <summary>
    /// Set by the first closing and cleared by Open, so a gauge can close again only after it was
    /// opened anew.
    /// </summary>
    private bool hideUICalled;

    public void SetGauge(long current, long max)
    {
        if (max <= 0)
            return;
        // The right side's part: 30 of 100 fills the right to 0.3 and the left to 0.7. Values
        // below zero or above max stop at the ends.
        var share = Math.Max(current, 0) / (float)max;
        GaugeLeft.FillAmount = Math.Max(1 - share, 0);
        GaugeRight.FillAmount = Math.Min(share, 1);
        if (GaugeFrictionEffect == null)
            return;
        var place = GaugeFrictionEffect.Transform.LocalPosition;
        var bar = GaugeLeft.LocalBox;
        // The sparks stand at the left bar's filled edge: a bar from -100 with width 200, filled
        // to 0.7, puts them 40 to the right of its pivot.
        GaugeFrictionEffect.Transform.LocalPosition =
            place with { X = GaugeLeft.Transform.LocalPosition.X + bar.Left + bar.Width * GaugeLeft.FillAmount };
    }

    public void SetPortrait(string portraitLeftPath, string portraitRightPath)
    {
        UIService.SetUITexture(portraitLeft, portraitLeftPath, "");
        UIService.SetUITexture(portraitRight, portraitRightPath, "");
    }

    public void Open(Action? openAnimationEnd)
    {
        hideUICalled = false;
        Utility.SetActive(GaugeEmptyEffect, false);
        Utility.SetActive(GaugeFullEffect, false);
        ShowBosses(false);
        SceneObject.SetActive(true);
        // Ends a closing still under way, whose last step would switch the object off again.
        StopAllRoutines();
        StartRoutine(CoPlay(animationOpen, 0, openAnimationEnd));
    }

    private static void ShowBosses(bool isShown)
    {
        foreach (var actor in TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler?.ActorComponent.Actors ?? [])
            if (actor.HPBar is BossHPBar)
                actor.ShowHpBar(isShown);
    }

    private IEnumerator CoPlay(string clip, float delay, Action? after)
    {
        var player = GetComponent<ClipPlayer>();
        player?.Play(clip);
        // The clip is already running, so the delay is a least time and not a late start: with 3
        // seconds, after is not called sooner, however short the clip.
        yield return new WaitSeconds(delay);
        yield return player.Wait();
        after?.Invoke();
    }

    public void CloseTargetCharacterDead(float delay) => HideUI(animationCharacterDead, delay, null);

    public void CloseGaugeFull(float delay) => HideUI(animationGaugeFull, delay, GaugeFullEffect);

    public void CloseGaugeEmpty(float delay) => HideUI(animationGaugeEmpty, delay, GaugeEmptyEffect);

    /// <summary>How the gauge leaves is decided once.</summary>
    private void HideUI(string clip, float delay, SceneObject? effect)
    {
        if (hideUICalled)
            return;
        hideUICalled = true;
        Utility.SetActive(effect, true);
        // Also cuts off an opening still playing, whose callback is then not called.
        StopAllRoutines();
        StartRoutine(CoPlay(clip, delay, () =>
        {
            SceneObject.SetActive(false);
            // The loser of the duel may fight on.
            ShowBosses(true);
        }));
    }
}
