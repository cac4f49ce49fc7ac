using System.Collections;

namespace Zorv.Ui;

/// <summary>Covers long ways with an illustration that was loaded while the screen was closed.</summary>
public sealed class UILoading : UIBase
{
    private const string Folder = "uis/01_common/12_loading/";

    /// <summary>Loading goes before drawing for as long as it covers something, but never for ever.</summary>
    private const double LongestHurry = 30;

    [Bind(Optional = true)] public Picture? image;
    [Bind(Optional = true)] public Slider? loadingSlider;

    private static string shownPath = "";

    /// <summary>For the next time.</summary>
    public static Texture? Image { get; private set; }

    public override bool IgnoreSetPanelDepth => true;

    /// <summary>An answered question gives the keys back while what lies behind the picture still loads.</summary>
    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
    }

    public static IEnumerator NextImagePreload()
    {
        var path = (DataManager.Get<LoadingImageData>()?.GetRandomImagePath() ?? "").ToLowerInvariant();
        if (Image != null)
        {
            if (path == shownPath)
                yield break;
            ResourceService.ClearAddressLoadedHandle(shownPath);
            Image = null;
        }
        shownPath = path;
        if (path == "")
            yield break;
        var address = path.StartsWith(Folder, StringComparison.Ordinal) || path.Contains('/') ? path : Folder + path;
        // Kept in the callback: it is freed the next time, also when this routine ends before it comes.
        yield return new Answer(done => ResourceService.LoadAsync<Texture>(address, texture =>
        {
            Image = texture;
            done();
        }, ".png"));
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        if (image != null)
            image.Texture = Image;
    }

    /// <summary>Reports neither an opening nor an animation: the screen behind it does.</summary>
    public override void OnOpened(bool isBack)
    {
        GameLoop.Hurry(LongestHurry);
        if (image == null)
            return;
        BGMPlayer.Instance.Stop();
        AmbientAudioPlayer.Instance.Stop(0.5f);
        var repeater = UIManager.Instance.UIRepeater;
        repeater.Transform.SetParent(Transform, keepWorld: false);
        repeater.SceneObject.SetActive(true);
    }

    public override void OnClosed()
    {
        GameLoop.Hurry(0);
        if (image != null)
            image.Texture = null;
        var manager = UIManager.Instance;
        manager.StartRoutine(NextImagePreload());
        manager.UIRepeater.SceneObject.SetActive(false);
        manager.UIRepeater.Transform.SetParent(manager.screenRoot.Transform, keepWorld: false);
        base.OnClosed();
    }

    public void SetProgress(float progress)
    {
        if (loadingSlider != null)
            loadingSlider.Value = progress;
    }

    public void Loading(bool on)
    {
        SceneObject.SetActive(on);
        SetProgress(on ? 0 : 1);
    }

    public override void Sample()
    {
        SetProgress(0.4f);
        UIManager.Instance.StartRoutine(ShowNextImage());

        IEnumerator ShowNextImage()
        {
            yield return NextImagePreload();
            if (image != null)
                image.Texture = Image;
        }
    }
}
