namespace Zorv.Ui;

/// <summary>Tells that work goes on, while the player waits for the server, for memory or for a screen.</summary>
public sealed class UIRepeater : Behaviour
{
    private const string Address = "UI/UIRepeater";

    /// <summary>Seconds. Most answers come within that time, and a sign that only flashes up is worse than none.</summary>
    private const float Patience = 0.6f;

    private float left = Patience;
    private SceneObject? sign;

    protected override void OnDisable()
    {
        left = Patience;
        if (sign != null)
            sign.SetActive(false);
    }

    protected override void LateUpdate()
    {
        if (left <= 0)
            return;
        left -= Time.UnscaledDelta;
        if (left > 0)
            return;
        if (sign == null)
            sign = ResourceService.Load<Template>(Address)?.Create(Transform);
        if (sign != null)
            sign.SetActive(true);
    }
}
