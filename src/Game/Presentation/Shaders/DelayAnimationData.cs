/*
 * Waits out a set number of seconds inside a routine and changes nothing else.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>Does nothing for a while.</summary>
public sealed class DelayAnimationData : DataAsset
{
    public float Duration { get; set; } = 1;

    public IEnumerator CoPlay()
    {
        yield return new WaitSeconds(Duration);
    }
}
