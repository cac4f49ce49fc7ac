using System.Collections;

namespace Zorv.Ui;

/// <summary>In the row of small banners, which stands still while one of them falls open.</summary>
public sealed class EventContentBannerOpenConditionController : OpenConditionButtonController
{
    protected override IEnumerator CoPlayAnimation()
    {
        if (GetComponentInParent<IScrollList>() is not IScrollList banners)
            yield break;
        banners.PauseScroll();
        try
        {
            yield return CoOpenLock();
            if (GetComponentInChildren<Widget>() is { IsVisible: true })
                yield return CoPlayClip();
        }
        finally
        {
            banners.ResumeScroll();
        }
    }
}
