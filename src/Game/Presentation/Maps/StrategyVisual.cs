using System.Collections;

namespace Zorv.Presentation;

/// <summary>
/// What stands on a tile of a strategy map. Each member of the template may be missing: the step that needs it is passed over.
/// </summary>
public sealed class StrategyVisual : Behaviour
{
    [Bind(Optional = true)] public SceneObject? Activated, Deactivated, Movable, UnMovable;

    /// <summary>A unit has come here, or leaves.</summary>
    [Bind(Optional = true)] public ClipPlayer? HoverAnimaion;

    private List<Renderer> renderers = [];

    public Strategy Data { get; set; } = null!;

    /// <summary>The mark of a start: it stands for the thing itself, which has no body.</summary>
    public HexaUI? HexaUI { get; set; }

    public bool NeedUI() => Data.IsStart;

    public void InitVisual() => renderers = SceneObject.GetComponentsInChildren<Renderer>(includeInactive: true);

    public void RefreshVisualObject(HexaTileVisual tileVisual)
    {
        Show(Activated, Data.Activated);
        Show(Deactivated, !Data.Activated);
        Show(Movable, !tileVisual.Data.CanNotMove);
        Show(UnMovable, tileVisual.Data.CanNotMove);

        static void Show(SceneObject? part, bool isShown)
        {
            if (part != null)
                part.SetActive(isShown);
        }
    }

    public void SetFog(bool on)
    {
        foreach (var renderer in renderers)
            if (renderer != null)
                renderer.Enabled = !on;
    }

    public IEnumerator CoPlayHoverUpAnimation() => CoPlay("SightObject_On_01_UP");

    public IEnumerator CoPlayHoverDownAnimation() => CoPlay("SightObject_On_01_Down");

    private IEnumerator CoPlay(string clip)
    {
        if (HoverAnimaion == null || !HoverAnimaion.Clips.Any(known => known.Name == clip))
            yield break;
        HoverAnimaion.Play(clip);
        yield return HoverAnimaion.Wait();
    }

    protected override void OnDestroy()
    {
        if (HexaUI != null)
            Destroy(HexaUI.SceneObject);
    }
}
