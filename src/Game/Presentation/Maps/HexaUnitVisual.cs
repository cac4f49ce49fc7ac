using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// A team, shown as its leader, or an enemy on a strategy map. The figure is that of the battles, without its fighting parts.
/// </summary>
public sealed class HexaUnitVisual : Behaviour
{
    private const string Idle = "Base Layer.Normal.Idle", Moving = "Base Layer.MoveIng", Pickup = "FormationPickup";
    private const float StepSeconds = 0.3f, Apart = 0.4f;

    private Animator? ani;
    private List<Renderer> renderers = [];
    private Material?[] mats = [];
    private (Material Material, ShaderKeywordInfo[]? Keywords, ShaderPropertyInfo[]? Properties)[] usual = [];
    public bool IsFogged { get; private set; }

    /// <summary>The state with which a leader sets out, and how long it lasts.</summary>
    private (string Name, float Seconds) setOut;

    /// <summary>While the player carries her to another place.</summary>
    private string pickup = Moving;

    public HexaUnit Data { get; set; } = null!;

    public HexaUI? HexaUI { get; set; }

    /// <summary>Puts the map's view in the place of the battle's.</summary>
    public static HexaUnitVisual SetHexaUnit(CharacterVisual character) => character.TurnIntoPiece().AddComponent<HexaUnitVisual>();

    /// <summary>`enterState` is how the leader sets out; one that has none loads her weapon.</summary>
    public void InitData(HexaUnit data, string? enterState)
    {
        Data = data;
        ani = GetComponent<Animator>();
        if (!data.IsPlayer || ani?.Controller is not AnimatorController controller
            || DataManager.Get<Zorv.Data.AnimatorData>() is not Zorv.Data.AnimatorData figures)
            return;
        var states = figures.GetData(controller.Name);
        if ((Find(enterState ?? "") ?? Find("Reload")) is AniStateData state)
            setOut = (state.StateNameWithPrefix, state.Length);
        if (Find(Pickup) is { ClipName: { Length: > 0 } })
            pickup = "Base Layer." + Pickup;

        AniStateData? Find(string name) => Zorv.Data.AnimatorData.GetStateData(states, name);
    }

    /// <summary>Figures of a kind share their materials until one of them changes.</summary>
    public void InitVisual()
    {
        renderers = SceneObject.GetComponentsInChildren<Renderer>();
        mats = [.. renderers.Where(static renderer => renderer is MeshRenderer).Select(static renderer => renderer.OwnMaterial)];
        if (Look is ShaderPresetData look)
            usual = [.. mats.OfType<Material>().Select(mat =>
            {
                look.Read(mat, out var keywords, out var properties);
                return (mat, keywords, properties);
            })];
        GetComponent<DynamicCharacter>()?.RotateGravity(Transform.Rotation);
        PlayIdle();
    }

    private static ShaderPresetData? Look => ResourceService.Load<ShaderPresetData>("CampaignCharDisableShaderPreset");

    protected override void OnEnable() => PlayIdle();

    public void PlayIdle() => ani?.Play(Idle);

    public void PlayPickup() => ani?.Play(pickup);

    public void PlayCampaignStartAni()
    {
        if (setOut.Name is { Length: > 0 } && SceneObject.ActiveInHierarchy)
            StartRoutine(CoSetOut());
    }

    private IEnumerator CoSetOut()
    {
        ani?.Play(setOut.Name);
        yield return new WaitSeconds(setOut.Seconds);
        PlayIdle();
    }

    /// <summary>The unit has acted.</summary>
    public void SetDisabled(bool on)
    {
        if (on)
            ApplyDisablePreset();
        else
            ResetDisablePreset();
    }

    public void ApplyDisablePreset() => Look?.Apply(mats, false);

    public void ResetDisablePreset()
    {
        foreach (var (material, keywords, properties) in usual)
            ShaderPresetData.Apply(material, keywords, properties);
    }

    /// <summary>The object itself stays: one that walks in the fog has to arrive.</summary>
    public void SetFog(bool on)
    {
        IsFogged = on;
        foreach (var renderer in renderers)
            if (renderer != null)
                renderer.Enabled = !on;
        if (HexaUI != null)
            HexaUI.SceneObject.SetActive(!on);
        if (!on)
            ResourceService.Load<ShaderBaseAnimationData>("CampaignFadeDeathShaderAnimation")?.Reset(mats);
    }

    /// <summary>Away from the map for a moment: fighting, or on the way through a portal.</summary>
    public void SetShown(bool isShown)
    {
        foreach (var renderer in renderers)
            if (renderer != null)
                renderer.Enabled = isShown && !IsFogged;
        if (HexaUI != null)
            HexaUI.SceneObject.SetActive(isShown && !IsFogged);
    }

    public IEnumerator CoPlayHideShaderAni() => CoFade("CampaignFadeDeathShaderAnimation");

    public IEnumerator CoPlayShowShaderAni() => CoFade("CampaignFadeDeathShaderReverseAnimation");

    private IEnumerator CoFade(string look)
    {
        if (ResourceService.Load<ShaderBaseAnimationData>(look) is ShaderBaseAnimationData fading && SceneObject.ActiveInHierarchy)
            yield return StartRoutine(fading.CoPlay(mats));
    }

    /// <summary>Tile by tile; `arrived` is told of each. On the last one an opponent may stand.</summary>
    public IEnumerator CoMove(IReadOnlyList<HexaTileVisual> way, bool meets, Action<HexaTileVisual> arrived)
    {
        ani?.Play(Moving);
        foreach (var next in way)
        {
            var start = Transform.LocalPosition;
            var end = PlaceOn(next, meets && next == way[^1]);
            Face(end - start);
            for (var share = 0f; share < 1;)
            {
                share = Math.Min(1, share + Time.Delta / StepSeconds);
                Transform.LocalPosition = Vector3.Lerp(start, end, share);
                yield return null;
            }
            arrived(next);
        }
        PlayIdle();
    }

    private void Face(Vector3 way)
    {
        if (way.X * way.X + way.Z * way.Z > 1e-6f)
            Transform.LocalEuler = Transform.LocalEuler with { Y = MathF.Atan2(way.X, way.Z) * 180 / MathF.PI };
    }

    /// <summary>Two that have met stand face to face.</summary>
    public void StandOn(HexaTileVisual tile, bool meets = false) => Transform.LocalPosition = PlaceOn(tile, meets);

    /// <summary>Units stand below a root of their own, which leans towards the camera.</summary>
    private Vector3 PlaceOn(HexaTileVisual tile, bool meets) =>
        Transform.Parent!.ToLocal(tile.Transform.Position) + (meets ? new Vector3(Data.IsPlayer ? -Apart : Apart, 0, 0) : default);

    protected override void OnDestroy()
    {
        if (HexaUI != null)
            Destroy(HexaUI.SceneObject);
    }
}
