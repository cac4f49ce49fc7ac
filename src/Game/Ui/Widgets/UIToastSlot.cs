/*
 * Shows one toast: a text with a lifetime, an optional progress bar and an optional portrait.
 * SetToast fills the widgets, plays the appear tweens and starts a timer, which plays the closing
 * animation and then hides hideRoot; whether that root is active is the whole of the playing
 * state. MoveUp stacks the slot and counts its own calls since the last SetToast, so SetToast has
 * to come before the MoveUp that places the new toast.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

public sealed class UIToastSlot : Behaviour
{
    [Bind] public SceneObject hideRoot = null!;
    [Bind] public Label label_big = null!;
    [Bind(Optional = true)] public SceneObject? appearTweenRoot;
    [Bind(Optional = true)] public ToastAnimationPlayer? toastAnimationPlayer;
    public TweenPosition? moveTween;
    public float moveDistance = 186;
    [Bind(Optional = true)] public Slider? progressBar;
    [Bind(Optional = true)] public UIGradientSprite? progressForeground;
    [Bind(Optional = true)] public Label? progressLabel;
    [Bind(Optional = true)] public Picture? portraitWidget;
    public Color barColor_Ing_Left = Color.FromBytes(81, 236, 254), barColor_Ing_Right = Color.FromBytes(34, 204, 255);
    public Color barColor_Complete_Left = Color.FromBytes(253, 229, 59), barColor_Complete_Right = Color.FromBytes(255, 188, 25);

    private List<Tween>? appearTweens;
    private Routine? timer;
    /// <summary>
    /// Zero means that the next MoveUp puts the slot at the origin without a tween.
    /// </summary>
    private int moveUpCount;

    /// <summary>
    /// Collected once, at first use, inactive children included. Without a root the list is empty
    /// and PlayAppear has nothing to loop over.
    /// </summary>
    public List<Tween> AppearTweens =>
        appearTweens ??= appearTweenRoot == null ? [] : appearTweenRoot.GetComponentsInChildren<Tween>(includeInactive: true);

    public bool IsPlaying => hideRoot.ActiveSelf;

    public void Hide() => hideRoot.SetActive(false);

    /// <summary>Its timer stops with it, and a routine that waits for its end would wait for ever.</summary>
    protected override void OnDisable() => Hide();

    public void HideAndSetToast(string text, float lifeTime)
    {
        StopRoutine(timer);
        Hide();
        // A max of 0 switches the bar and its label off, and the empty path does the same for the
        // portrait.
        SetToast(text, lifeTime, 0, 0, "");
    }

    public void SetToast(string text, float lifeTime, long current, long max, string portraitPath)
    {
        SceneObject.SetActive(true);
        hideRoot.SetActive(true);
        moveUpCount = 0;
        label_big.Text = text;
        // 3 of 10 gives a bar at 0.3 and "3 / 10"; 10 of 10 gives a full bar, the complete colours
        // and "MAX".
        var isComplete = current == max;
        if (progressBar != null)
        {
            progressBar.SceneObject.SetActive(max != 0);
            if (max > 0)
            {
                // The cast comes before the division: as whole numbers, 3 / 10 would be 0.
                progressBar.Value = (float)current / max;
                if (progressForeground != null)
                {
                    progressForeground.LeftTop = progressForeground.LeftBottom = isComplete ? barColor_Complete_Left : barColor_Ing_Left;
                    progressForeground.RightTop = progressForeground.RightBottom = isComplete ? barColor_Complete_Right
                        : barColor_Ing_Right;
                }
            }
        }
        if (progressLabel != null)
        {
            progressLabel.SceneObject.SetActive(max != 0);
            if (max > 0)
                progressLabel.Text = isComplete ? "MAX" : $"{current} / {max}";
        }
        // The timer of the toast shown before would hide this one too early.
        StopRoutine(timer);
        PlayAppear(lifeTime);
        timer = StartRoutine(WaitAndHide(lifeTime));
        if (portraitWidget == null)
            return;
        portraitWidget.SceneObject.SetActive(portraitPath != "");
        if (portraitPath != "")
            UIService.SetCharacterParcelTexture(portraitWidget, portraitPath, false);
    }

    public void PlayAppear(float lifeTime)
    {
        foreach (var tween in AppearTweens)
        {
            // The tween is spread over the toast's whole lifetime, whatever length it was set up
            // with.
            tween.Duration = lifeTime;
            tween.Play(true);
            tween.ResetToBeginning();
        }
        if (toastAnimationPlayer != null)
            StartRoutine(toastAnimationPlayer.CoPlayOpenAnimation());
    }

    /// <summary>Real time: toasts keep their length while the game stands still.</summary>
    public IEnumerator WaitAndHide(float lifeTime)
    {
        yield return new WaitRealSeconds(lifeTime);
        // The closing animation comes on top of lifeTime, so IsPlaying stays true until it has
        // ended.
        if (toastAnimationPlayer != null)
            yield return toastAnimationPlayer.CoPlayCloseAnimation();
        Hide();
    }

    /// <summary>The newest toast stands at the origin, each older one a step higher.</summary>
    public void MoveUp()
    {
        moveTween ??= GetComponent<TweenPosition>();
        // An inactive slot, or one without a TweenPosition, stays where it is and its count does
        // not advance.
        if (!SceneObject.ActiveInHierarchy || moveTween is not TweenPosition tween)
            return;
        if (moveUpCount == 0)
        {
            // A move left over from the former toast would carry the slot away from the origin
            // again.
            tween.Stop();
            Transform.LocalPosition = Vector3.Zero;
        }
        else
        {
            // Starts from where the slot stands now, so a call in the middle of a move goes on
            // without a jump. With a distance of 186 the second call aims at 186 and the third at
            // 372.
            tween.From = Transform.LocalPosition;
            tween.To = new Vector3(0, moveDistance * moveUpCount, 0);
            tween.Play(true);
            tween.ResetToBeginning();
        }
        moveUpCount++;
    }
}
