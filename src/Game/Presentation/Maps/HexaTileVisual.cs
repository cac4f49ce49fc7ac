using System.Collections;

namespace Zorv.Presentation;

/// <summary>A tile of a strategy map, and the marks that lie on it. What it needs seldom is made when it is first shown.</summary>
public sealed class HexaTileVisual : Behaviour
{
    private readonly Dictionary<string, SceneObject?> parts = [];

    /// <summary>Templates by address, loaded once for all tiles of a map.</summary>
    public IReadOnlyDictionary<string, Template?> Templates { get; set; } = new Dictionary<string, Template?>();

    public const string HighLightPath = "Campaign/Tile/Strategy_Mobility", CenterHighLightPath = "Campaign/Tile/Strategy_Mobility_Center",
        FogPath = "Campaign/Tile/tile_fog_01", TeleportOutPath = "campaign/tile/fx_moveobject_teleport_01",
        TeleportInPath = "campaign/tile/fx_moveobject_teleport_02";

    public HexaTile Data { get; set; } = null!;

    public StrategyVisual? StrategyVisual { get; set; }

    /// <summary>Set in a template that has a look of its own for it.</summary>
    [Bind(Optional = true)] public SceneObject? FogObject;

    public bool IsSelect { get; private set; }

    private List<Renderer> Renderers => SceneObject.GetComponentsInChildren<Renderer>(includeInactive: true)
        .FindAll(static renderer => renderer is MeshRenderer);

    private SceneObject? Part(string path)
    {
        if (!parts.TryGetValue(path, out var part))
            parts[path] = part = Templates.GetValueOrDefault(path)?.Create(Transform);
        return part;
    }

    private void Show(string path, bool isShown)
    {
        if (isShown || parts.ContainsKey(path))
            Part(path)?.SetActive(isShown);
    }

    public void SetHexaTilePosition() => Transform.LocalPosition = HexLocation.LocationToVector(Data.Location);

    public void Select(bool select)
    {
        IsSelect = select;
        Show(HighLightPath, select);
    }

    public void SetCenterHighLight(bool isShown) => Show(CenterHighLightPath, isShown);

    public void HideHighLight()
    {
        Select(false);
        SetCenterHighLight(false);
    }

    public void Refresh()
    {
        SetFog(Data.IsFog);
        SceneObject.SetActive(!Data.IsHide);
        if (StrategyVisual != null)
            StrategyVisual.RefreshVisualObject(this);
    }

    /// <summary>What stands here vanishes in it. Units see to it themselves: they come and go.</summary>
    public void SetFog(bool on)
    {
        Data.IsFog = on;
        Show(FogPath, on);
        if (FogObject != null)
            FogObject.SetActive(on);
        if (StrategyVisual != null)
            StrategyVisual.SetFog(on);
    }

    public IEnumerator PlayHideShaderAni() => CoFade("CampaignTileHide");

    public IEnumerator PlayShowShaderAni() => CoFade("CampaignTileShow");

    /// <summary>Tiles share a material, so one that fades gets its own.</summary>
    private IEnumerator CoFade(string look)
    {
        if (ResourceService.Load<ShaderBaseAnimationData>(look) is ShaderBaseAnimationData fading)
            yield return StartRoutine(fading.CoPlay(Renderers.ConvertAll(static renderer => (Material?)renderer.OwnMaterial)));
    }

    public IEnumerator PlayTeleportOutEffect() => CoPlay(TeleportOutPath);

    public IEnumerator PlayTeleportInEffect() => CoPlay(TeleportInPath);

    private IEnumerator CoPlay(string path)
    {
        if (Part(path)?.GetComponent<ParticleEffect>() is not ParticleEffect effect || effect == null)
            yield break;
        effect.SceneObject.SetActive(true);
        effect.Play();
        yield return new WaitSeconds(effect.Duration);
        if (effect != null)
            effect.SceneObject.SetActive(false);
    }

    /// <summary>How long an arriving unit stays unseen.</summary>
    public static IEnumerator PlayTeleportInDelay()
    {
        if (ResourceService.Load<DelayAnimationData>("CampaignTeleportInDelay") is DelayAnimationData delay)
            yield return TaskManager.Instance.StartRoutine(delay.CoPlay());
    }
}
