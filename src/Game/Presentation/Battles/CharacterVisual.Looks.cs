using System.Globalization;

namespace Zorv.Presentation;

/// <summary>How her materials change: aimed at, hit, gone.</summary>
public partial class CharacterVisual
{
    private HitFlash? hitFlash;
    private List<Material> deadShaderAnimationMats = [];

    public List<EntityHighlightInfo>? SelectSkillTargetHighlightInfos { get; private set; }

    public List<EntityHighlightInfo>? InSkillRangeHighlightInfos { get; private set; }

    public bool SkillHighlighted { get; set; }

    private protected void PrepareMaterials()
    {
        Utility.ChangeTagRecursively(Transform, IsOfPlayer ? "Player" : "Enemy");
        // Figures share theirs until somebody writes into them.
        foreach (var renderer in Renderers)
            _ = renderer.OwnMaterial;
        var exceptions = GetComponent<HighlightRendererException>()?.HighlightExceptionList ?? [];
        var highlighted = exceptions.Count > 0 ? Renderers.FindAll(renderer => !exceptions.Contains(renderer)) : Renderers;
        SelectSkillTargetHighlightInfos = EntityVisualService.MakeHighlightInfo(highlighted,
            EntityVisualService.SelectSkillTartgetShaderData);
        InSkillRangeHighlightInfos = EntityVisualService.MakeHighlightInfo(highlighted, EntityVisualService.InSkillRangeShaderData);
        deadShaderAnimationMats = GetShaderAnimationMatList(null);
        hitFlash = new HitFlash(this, exceptions.Count > 0 ? GetShaderAnimationMatList(exceptions) : deadShaderAnimationMats);
    }

    /// <summary>Each material once.</summary>
    public List<Material> GetShaderAnimationMatList(List<Renderer>? exceptionRendererList) =>
        [.. Renderers.Where(renderer => exceptionRendererList?.Contains(renderer) != true)
            .SelectMany(static renderer => renderer.SharedMaterials).Distinct()];

    /// <summary>Only the player aims, so a skill that meets one of the player's own helps.</summary>
    public void OnSkillTargetHighlight() => Highlight(
        IsOfPlayer ? EntityVisualService.SelectHelpedShaderData : EntityVisualService.SelectSkillTartgetShaderData,
        SelectSkillTargetHighlightInfos);

    public void OnInSkillRangeHighlight() => Highlight(EntityVisualService.InSkillRangeShaderData, InSkillRangeHighlightInfos);

    private void Highlight(ShaderPresetData? preset, List<EntityHighlightInfo>? infos)
    {
        hitFlash?.Stop();
        EntityVisualService.OnHighlight(this, preset, infos);
    }

    public void OffHighlight() => EntityVisualService.OffHighlight(this);

    /// <summary>The character fades away, and is gone.</summary>
    public void PlayDeadShader()
    {
        if (!SceneObject.ActiveInHierarchy)
            return;
        if ((DeathShaderAniOverride ?? EntityVisualService.DeathShaderAnimationData) is not ShaderBaseAnimationData fading)
        {
            Vanish();
            return;
        }
        StartRoutine(fading.CoPlay(deadShaderAnimationMats, SetRendererShadowsOff, Vanish));
    }

    private void Vanish()
    {
        SceneObject.SetActive(false);
        ReleaseAddressable();
    }

    /// <summary>As she looked before she fell.</summary>
    private void UndoDeadShader() =>
        (DeathShaderAniOverride ?? EntityVisualService.DeathShaderAnimationData)?.Reset(deadShaderAnimationMats);

    protected void SetRendererShadowsOff()
    {
        foreach (var renderer in Renderers)
            if (renderer != null)
                renderer.CastsShadow = false;
    }
}

/// <summary>Somebody's materials, kept while a cut-in may put others in their place.</summary>
public sealed class CharacterMaterialContainer
{
    private readonly Dictionary<Renderer, Material?> container = [];

    public void Save(EntityVisual? entity)
    {
        container.Clear();
        foreach (var renderer in entity switch
        {
            CharacterVisual fighter => fighter.Renderers,
            SupportActorVisual supporter => supporter.Renderers,
            _ => []
        })
            if (renderer != null)
                container[renderer] = renderer.Material;
    }

    public void Load()
    {
        foreach (var (renderer, material) in container)
            if (renderer != null && renderer.Material != material)
                renderer.Material = material;
    }

    public void Clear() => container.Clear();
}

/// <summary>Looks that last as long as an effect: the newest that is still there shows.</summary>
public sealed class LogicEffectMaterialMapping : Behaviour
{
    public sealed record MaterialMapping(string LogicEffectGroupId, int MaterialIndex)
    {
        /// <summary>As templates write it: the effect's group, a colon, and the number of the look.</summary>
        public static MaterialMapping Parse(string text) =>
            text.Split(':') is [{ Length: > 0 } group, var look] && int.TryParse(look, CultureInfo.InvariantCulture, out var index)
                ? new MaterialMapping(group, index)
                : throw new FormatException(" (it needs an effect's group and the number of a look, as in Burn:1)");
    }

    /// <summary>By age. A status ends with all others of its kind, any other effect by itself.</summary>
    private readonly List<(MaterialMapping Look, HeroStatus Status)> current = [];
    private IResourceSwitcher? resourceSwitcher;
    private BattleEntity? ownerEntity;
    private Battle? battle;

    public List<MaterialMapping> Mapping = [];

    public void Initialize(Battle battle, BattleEntity ownerEntity)
    {
        resourceSwitcher = SceneObject.GetComponentInChildren<IResourceSwitcher>(includeInactive: true);
        if (resourceSwitcher == null)
            return;
        this.battle = battle;
        this.ownerEntity = ownerEntity;
        battle.LogicEffectProcessor.LogicEffectHit += OnHit;
        battle.LogicEffectExpired += OnExpired;
        if (ownerEntity is Character character)
            character.StatusRemoved += OnStatusRemoved;
    }

    protected override void OnDestroy()
    {
        if (battle is null)
            return;
        battle.LogicEffectProcessor.LogicEffectHit -= OnHit;
        battle.LogicEffectExpired -= OnExpired;
        if (ownerEntity is Character character)
            character.StatusRemoved -= OnStatusRemoved;
    }

    /// <summary>What misses never expires, so it must not show.</summary>
    private void OnHit(object? sender, LogicEffectHitEventArgs e)
    {
        if (!e.IsHit || e.TargetId != ownerEntity!.EntityId
            || Mapping.Find(mapping => mapping.LogicEffectGroupId == e.GroupId) is not MaterialMapping shown)
            return;
        current.Add((shown, e.Effect is StatusAddEffect added ? added.ChangedStatus : HeroStatus.None));
        Switch();
    }

    private void OnExpired(object? sender, LogicEffectExpiredEventArgs e)
    {
        if (e.TargetId != ownerEntity!.EntityId)
            return;
        var index = current.FindIndex(each => each.Look.LogicEffectGroupId == e.GroupId);
        if (index < 0)
            return;
        var wasShown = index == current.Count - 1;
        current.RemoveAt(index);
        if (wasShown)
            Switch();
    }

    /// <summary>Statuses don't expire as other effects do: their bearer tells when the last of a kind has gone.</summary>
    private void OnStatusRemoved(object? sender, StatusRemovedEventArgs e)
    {
        // The next one may come as the last one goes.
        if (!ownerEntity!.HasStatus(e.Status) && current.RemoveAll(each => each.Status == e.Status) > 0)
            Switch();
    }

    private void Switch()
    {
        if (current.Count == 0)
            resourceSwitcher!.LoadDefaultPreset();
        else
            resourceSwitcher!.LoadPresetIndex(current[^1].Look.MaterialIndex);
    }
}
