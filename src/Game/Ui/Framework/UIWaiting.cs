namespace Zorv.Ui;

/// <summary>The fade cover's second face: when the next screen is long in coming, a picture stands there instead of a black window.</summary>
public sealed class UIWaiting : Behaviour
{
    public const string Address = "UI/UIWaiting";

    /// <summary>Most screens come within that time, and a picture that only flashes up is worse than none.</summary>
    private const float Patience = 0.7f;

    [Bind] public SceneObject look = null!;
    [Bind] public Picture image = null!;

    private float left = Patience;

    /// <summary>The loading screen comes next, so its picture may stand there from the start.</summary>
    public void ShowNow() => left = 0;

    protected override void OnDisable()
    {
        left = Patience;
        look.SetActive(false);
        image.Texture = null;
    }

    /// <summary>The loading screen frees its picture when it takes the next one, so this asks each time.</summary>
    protected override void LateUpdate()
    {
        left -= Time.UnscaledDelta;
        if (image.Texture != UILoading.Image)
            image.Texture = UILoading.Image;
        look.SetActive(left <= 0 && UILoading.Image != null);
    }
}
