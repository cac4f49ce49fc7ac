using System.Collections;

namespace Zorv.Presentation;

/// <summary>
/// Changes values of some materials over a while. Several plays of one animation may run at once: what a play must remember it
/// keeps by material, never in itself.
/// </summary>
public abstract class ShaderBaseAnimationData : DataAsset
{
    /// <summary>Scaled seconds before it begins, whatever clock it then runs on.</summary>
    public float PreDelay { get; set; }

    /// <summary>A switch that is on while it runs.</summary>
    public string EnableKeyword { get; set; } = "";

    public bool DisableKeywordOnFinish { get; set; }
    public float Duration { get; set; } = 1;
    public bool IsUnscaledTime { get; set; }
    public bool Loop { get; set; }

    /// <summary>
    /// A step routine for an object of the caller's. Stopped on the way it leaves everything as it is; see `Reset`.
    /// </summary>
    public IEnumerator CoPlay(IReadOnlyList<Material?>? mats, Action? onStart = null, Action? onFinish = null)
    {
        if (mats is not { Count: > 0 } || PreDelay + Duration < 0)
        {
            onStart?.Invoke();
            onFinish?.Invoke();
            yield break;
        }
        if (PreDelay > 0)
            yield return new WaitSeconds(PreDelay);
        onStart?.Invoke();
        if (!PreProcess(mats))
        {
            onFinish?.Invoke();
            yield break;
        }
        SetKeyword(mats, true);
        for (var elapsed = 0f; Loop || elapsed < Duration; elapsed += GetDeltaTime())
        {
            if (Duration > 0 && elapsed >= Duration)
                elapsed %= Duration;
            SetFrameValues(mats, Duration > 0 ? Math.Clamp(elapsed / Duration, 0, 1) : 0);
            yield return null;
        }
        SetFrameValues(mats, 1);
        if (EnableKeyword != "" && DisableKeywordOnFinish)
        {
            yield return null;
            SetKeyword(mats, false);
        }
        PostProcess(mats);
        onFinish?.Invoke();
    }

    /// <summary>Puts the materials where the animation is at a share (0 to 1) of its way, and undoes what a play has prepared.</summary>
    public virtual void Reset(IReadOnlyList<Material?>? mats, float resetToTime = 0)
    {
        if (mats is not { Count: > 0 })
            return;
        SetFrameValues(mats, resetToTime);
        SetKeyword(mats, false);
        PostProcess(mats);
    }

    /// <summary>False when there is nothing to animate.</summary>
    protected virtual bool PreProcess(IReadOnlyList<Material?> mats) => true;

    protected virtual void PostProcess(IReadOnlyList<Material?> mats)
    {
    }

    protected abstract void SetFrameValues(IReadOnlyList<Material?> mats, float elapsedRatio);

    private float GetDeltaTime() => IsUnscaledTime ? Time.UnscaledDelta : Time.Delta;

    private void SetKeyword(IReadOnlyList<Material?> mats, bool isOn)
    {
        if (EnableKeyword == "")
            return;
        foreach (var mat in mats)
            if (mat != null)
                mat.SetKeyword(EnableKeyword, isOn);
    }
}
