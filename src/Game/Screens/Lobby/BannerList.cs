namespace Zorv.Screens;

/// <summary>
/// Pictures that take turns by themselves and can be leafed through; dots beneath tell which one is seen. Where there is room they stand
/// side by side instead.
/// </summary>
public abstract class BannerList<T> : ScrollViewController<T>
{
    /// <summary>Seconds that a picture stays.</summary>
    [Authored] public float interval = 3;

    /// <summary>Side by side, and none moves by itself.</summary>
    [Authored] public bool isStanding;

    private AutoScroller? autoScroller;
    private UILobbyBannerIndicator? bannerIndicator;

    protected override void OnCreate()
    {
        IsInfinite = !isStanding;
        base.OnCreate();
        if (isStanding)
            return;
        WrapContent.GetOrAddComponent<CenterOnChild>().Found += ShowPage;
        // The scroller counts the rows, which are there only now.
        autoScroller = WrapContent.GetOrAddComponent<AutoScroller>();
        autoScroller.Interval = interval;
        bannerIndicator = FindIndicator();
        SetPaging(false);
    }

    /// <summary>From the first one on. One alone neither moves nor has a dot.</summary>
    protected void Show(IReadOnlyCollection<T> banners)
    {
        ClearItems();
        WrapContent.SceneObject.SetActive(banners.Count > 0);
        AddItems(banners);
        ResetScroll();
        SetPaging(banners.Count > 1);
        if (bannerIndicator == null)
            return;
        bannerIndicator.SceneObject.SetActive(banners.Count > 1);
        bannerIndicator.Initialize(banners.Count);
    }

    /// <summary>The indicator stands right beside the list, which cuts off what is within. Those further off are other lists' own.</summary>
    private UILobbyBannerIndicator? FindIndicator()
    {
        for (var i = 0; Transform.Parent is Transform box && i < box.ChildCount; i++)
            if (box.GetChild(i).SceneObject.GetComponent<UILobbyBannerIndicator>() is UILobbyBannerIndicator found)
                return found;
        return null;
    }

    private void SetPaging(bool isOn)
    {
        scrollView.Enabled = isOn;
        if (autoScroller != null)
            autoScroller.Enabled = isOn;
    }

    private void ShowPage(SceneObject centered)
    {
        if (bannerIndicator != null && centered.GetComponent<ScrollViewElement<T>>() is ScrollViewElement<T> page)
            bannerIndicator.SetToggle(page.myIndex);
    }
}
