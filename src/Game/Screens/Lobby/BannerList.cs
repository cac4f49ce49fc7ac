namespace Zorv.Screens;

/// <summary>Pictures that take turns by themselves and can be leafed through; dots beneath tell which one is seen.</summary>
public abstract class BannerList<T> : ScrollViewController<T>
{
    /// <summary>Seconds that a picture stays.</summary>
    [Authored] public float interval = 3;

    /// <summary>The first one stays until the player leafs on.</summary>
    protected bool IsResting { get; set; }

    private AutoScroller? autoScroller;
    private UILobbyBannerIndicator? bannerIndicator;

    protected override void OnCreate()
    {
        IsInfinite = true;
        base.OnCreate();
        WrapContent.GetOrAddComponent<CenterOnChild>().Found += ShowPage;
        // It counts the rows, which are there only now.
        autoScroller = WrapContent.GetOrAddComponent<AutoScroller>();
        autoScroller.Interval = interval;
        // It stands beside the list, since the list cuts off what is within.
        bannerIndicator = Transform.Parent?.SceneObject.GetComponentInChildren<UILobbyBannerIndicator>(includeInactive: true);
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

    private void SetPaging(bool isOn)
    {
        scrollView.Enabled = isOn;
        if (autoScroller != null)
            autoScroller.Enabled = isOn && !IsResting;
    }

    private void ShowPage(SceneObject centered)
    {
        if (bannerIndicator != null && centered.GetComponent<ScrollViewElement<T>>() is ScrollViewElement<T> page)
            bannerIndicator.SetToggle(page.myIndex);
    }
}
