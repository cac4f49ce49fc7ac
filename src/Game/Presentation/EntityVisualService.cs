namespace Zorv.Presentation;

/// <summary>One material of an entity that can be highlighted, with what a highlight will change.</summary>
public sealed record EntityHighlightInfo(Material Material, ShaderKeywordInfo[] Keywords, ShaderPropertyInfo[] Properties, int RenderQueue);

/// <summary>What a skill can be aimed at.</summary>
public interface IHighlitable
{
    public List<EntityHighlightInfo>? SelectSkillTargetHighlightInfos { get; }
    public List<EntityHighlightInfo>? InSkillRangeHighlightInfos { get; }
    public bool SkillHighlighted { get; set; }

    public void OnSkillTargetHighlight();

    public void OnInSkillRangeHighlight();

    public void OffHighlight();

    /// <summary>How well the aimed skill does against its armour.</summary>
    public void OnSkillTargetDamageAttribute(bool isShow, DamageAttribute damageAttribute);
}

/// <summary>How fighters and covers look when they are aimed at, hit or gone. One look for all of them.</summary>
public static class EntityVisualService
{
    public static ShaderPresetData? SelectSkillTartgetShaderData { get; private set; }

    /// <summary>Friends whom a skill will help. It changes what the look of those who are hit changes.</summary>
    public static ShaderPresetData? SelectHelpedShaderData { get; private set; }
    public static ShaderPresetData? InSkillRangeShaderData { get; private set; }
    public static ShaderBaseAnimationData? HitShaderAnimationData { get; private set; }
    public static ShaderBaseAnimationData? DeathShaderAnimationData { get; private set; }
    public static ShaderBaseAnimationData? DestroyShaderAnimationData { get; private set; }

    public static void Initialize()
    {
        ResourceService.LoadAsync<ShaderPresetData>("InSkillRangeEffectiveShaderPreset",
            static data => SelectSkillTartgetShaderData = data);
        ResourceService.LoadAsync<ShaderPresetData>("InSkillRangeHelpedShaderPreset", static data => SelectHelpedShaderData = data);
        ResourceService.LoadAsync<ShaderPresetData>("InSkillRangeAvailableShaderPreset", static data => InSkillRangeShaderData = data);
        ResourceService.LoadAsync<ShaderBaseAnimationData>("DefaultHitShaderAnimation", static data => HitShaderAnimationData = data);
        ResourceService.LoadAsync<ShaderBaseAnimationData>("DefaultFadeDeathShaderAnimation",
            static data => DeathShaderAnimationData = data);
        ResourceService.LoadAsync<ShaderBaseAnimationData>("DefaultFadeDebrisShaderAnimation",
            static data => DestroyShaderAnimationData = data);
    }

    /// <summary>Once for each look, before anything has changed the materials.</summary>
    public static List<EntityHighlightInfo> MakeHighlightInfo(IEnumerable<Renderer> renderers, ShaderPresetData? preset)
    {
        var infos = new List<EntityHighlightInfo>();
        if (preset == null)
            return infos;
        foreach (var renderer in renderers)
            foreach (var material in renderer.SharedMaterials)
            {
                preset.Read(material, out var keywords, out var properties);
                infos.Add(new EntityHighlightInfo(material, keywords ?? [], properties ?? [], material.Queue));
            }
        return infos;
    }

    /// <summary>One look at a time.</summary>
    public static void OnHighlight(IHighlitable entity, ShaderPresetData? preset, List<EntityHighlightInfo>? infos)
    {
        OffHighlight(entity);
        foreach (var info in infos ?? [])
            preset?.Apply(info.Material, false);
        entity.SkillHighlighted = true;
    }

    public static void OffHighlight(IHighlitable entity)
    {
        GiveBack(entity.SelectSkillTargetHighlightInfos);
        GiveBack(entity.InSkillRangeHighlightInfos);
        entity.SkillHighlighted = false;
    }

    private static void GiveBack(List<EntityHighlightInfo>? infos)
    {
        foreach (var info in infos ?? [])
            ShaderPresetData.Apply(info.Material, info.Keywords, info.Properties);
    }
}
