using Newtonsoft.Json.Linq;
using Zorv.Core;
using Zorv.Presentation;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>How skills look. What a skill sends out has a name, and things of one name look alike.</summary>
internal static class SkillLooks
{
    public const string File = "SkillLooks";

    public static string Write(List<SkillFile> skills) => JsonService.Serialize(skills.ConvertAll(Of));

    private static SkillVisualData Of(SkillFile skill)
    {
        var definition = (JObject)JArray.Parse(skill.Definitions())[0];
        var owner = Character.All.Value.FirstOrDefault(who => who.Id == skill.Owner);
        var weapon = owner?.Word("weapon", "none") ?? "none";
        var hit = owner is { IsEnemy: false } ? "Hit_" + owner.Id : "Hit";
        var looks = new SkillVisualData
        {
            SkillIdToBind = (int)definition["SkillId"]!,
            SkillUniqueNameToBind = skill.Group,
            MaxLevelToBind = (int)definition["MaxLevel"]!,
            GuidePrefabPath = GuideOf(definition),
            EntityEffects = [.. definition.Descendants().OfType<JProperty>().Where(static property => property.Name == "EntityName")
                .Select(static property => (string)property.Value!).Distinct()
                .Select(name => Look(name, weapon, hit)).OfType<EntityEffect>()],
            BattleItems = [.. definition.Descendants().OfType<JObject>()
                .Where(static entity => ((string?)entity["$type"])?.Contains("BattleItem") == true)
                .Select(static entity => new BattleItemEffect { BattleItemName = (string)entity["EntityName"]!,
                    Effect = new VisualEffectData { PrefabPath = (string)entity["EntityName"]! } })],
            LogicEffectVisuals = [.. skill.Effects().Select(static effect => ((string)effect["GroupId"]!, (string)effect["TemplateId"]!))
                .Distinct().Select(static effect => OfEffect(effect.Item1, effect.Item2)).OfType<LogicEffectVisual>()],
        };
        if (skill.Group == skill.Owner + "_Ex" && SkillMusic.Of(owner) is VisualEffectData music)
            AddMusic(looks, definition, music);
        return looks;
    }

    /// <summary>Once a use: with her action when she aims at somebody, else with what she sends to a place.</summary>
    private static void AddMusic(SkillVisualData looks, JObject definition, VisualEffectData music)
    {
        if ((string?)definition.SelectToken("EssentialCandidateRule.TargetingType") == "Target")
            looks.ActionEffects = [new() { Frame = 1, StartEffect = music }];
        else if (looks.EntityEffects is not [var first, ..])
            return;
        else if (first.FireEffect == null)
            first.FireEffect = music;
        else
            first.CreationEffect ??= music;
    }

    private static string GuideOf(JObject skill)
    {
        var aimed = skill["MainEntityData"];
        if ((int?)aimed?.SelectToken("$..Radius") is int radius)
            return AimingGuides.Circle(radius, helps: (string?)skill.SelectToken("EssentialCandidateRule.TargetSide") == "Ally");
        return aimed?["ObbWidth"] != null ? AimingGuides.Line : "";
    }

    private static EntityEffect? Look(string name, string weapon, string hit) => name switch
    {
        "Shot" => weapon switch
        {
            "launcher" => Flying(name, "Rocket", "Shot_Launcher", Everywhere("Explosion")),
            "sniper" => Flying(name, "Slug", "Shot_Heavy", ByMaterial(hit)),
            "shotgun" => Flying(name, "Tracer", "Shot_Spread", ByMaterial(hit)),
            "pistol" or "smg" => Flying(name, "Tracer", "Shot_Light", ByMaterial(hit)),
            _ => Flying(name, "Tracer", "Shot", ByMaterial(hit)),
        },
        "Volley" => Flying(name, "Slug", "Shot_Heavy", ByMaterial(Great(hit))),
        "Strike" => Hitting(name, Everywhere("Explosion")),
        "Rocket" => Flying(name, "Rocket", "Shot_Launcher", Everywhere("Hit"), EffectPositionSource.Position),
        "Beam" => Flying(name, "Beam", "Shot_Heavy", ByMaterial(Great(hit))),
        "Missile" => new()
        {
            EntityName = name,
            SkillEntity = new VisualSkillEntityData { FacingType = VisualSkillEntityData.FacingTargetType.Target }
        },
        "Burst" => Standing(name, "Explosion_Big"),
        "Blast" or "Clang" => Standing(name, "Explosion_Ground"),
        "Gust" => Lasting(name, "Gust_Loop"),
        "Spring" => Standing(name, "Heal"),
        "Rally" => Standing(name, "Buff"),
        "Ward" => Standing(name, "Shield"),
        "Spotlight" => Standing(name, "Appear"),
        "Push" => Standing(name, "Push"),
        "Kiln" => Lasting(name, "Kiln_Loop", 5),
        "Weave" => Standing(name, "Buff"),
        "Haul" => Standing(name, "Area"),
        "Seed" or "Hush" or "Hive" => Standing(name, "Debuff"),
        "Throw" or "Riposte" => Hitting(name, ByMaterial(Great(hit))),
        _ => null,
    };

    /// <summary>Enemies have none of their own.</summary>
    private static string Great(string hit) => hit == "Hit" ? "Hit_Critical" : hit + "_Great";

    /// <summary>On flesh, metal, stone and wood.</summary>
    private readonly record struct Hits(string Flesh, string Metal, string Stone, string Wood);

    private static Hits Everywhere(string effect) => new(effect, effect, effect, effect);

    private static Hits ByMaterial(string flesh) => new(flesh, "Hit_Metal", "Hit_Stone", "Hit_Wood");

    private static VisualEffectData At(EffectPositionSource source, EffectBone bone, string effect,
        AlignDirection align = AlignDirection.None, bool isAttached = false) => new()
        {
            PrefabPath = "Common/FX_Common_" + effect,
            PositionSetting = new PositionSetting
            {
                PositionSource = source,
                BoneName = bone,
                AlignDirection = align,
                IsAttachToTarget = isAttached
            },
        };

    private static EntityEffect Hitting(string name, Hits hits)
    {
        VisualEffectData Hit(string effect) => At(EffectPositionSource.Target, EffectBone.Body, effect);
        return new EntityEffect
        {
            EntityName = name,
            HitFleshEffect = Hit(hits.Flesh),
            HitMetalEffect = Hit(hits.Metal),
            HitStoneEffect = Hit(hits.Stone),
            HitWoodEffect = Hit(hits.Wood)
        };
    }

    private static EntityEffect Flying(string name, string bullet, string fire, Hits hits,
        EffectPositionSource goal = EffectPositionSource.Target)
    {
        var looks = Hitting(name, hits);
        looks.FireEffect = At(EffectPositionSource.Invoker, EffectBone.Shot, fire, AlignDirection.CasterToTarget);
        looks.SkillEntity = new VisualSkillEntityData
        {
            PrefabPath = bullet,
            StartPositionSetting = new PositionSetting
            {
                PositionSource = EffectPositionSource.Invoker,
                BoneName = EffectBone.Shot,
                AlignDirection = AlignDirection.CasterToTarget
            },
            EndPositionSetting = new PositionSetting
            {
                PositionSource = goal,
                BoneName = goal == EffectPositionSource.Target ? EffectBone.Body : EffectBone.None
            },
        };
        return looks;
    }

    private static EntityEffect Standing(string name, string effect) =>
        new() { EntityName = name, CreationEffect = At(EffectPositionSource.ProjectileEntity, EffectBone.None, effect) };

    /// <summary>Plays until the battle's own is over. An area never tells that: it has seconds of its own.</summary>
    private static EntityEffect Lasting(string name, string effect, float seconds = -1)
    {
        var loop = At(EffectPositionSource.ProjectileEntity, EffectBone.None, effect);
        loop.DurationSecond = seconds;
        return new() { EntityName = name, LoopEffectAfterCreation = loop };
    }

    private static LogicEffectVisual? OfEffect(string group, string template) => template switch
    {
        "Heal" or "Salve" or "Grit" or "Comb" => OnBody(group, "Heal"),
        "Up" => OnBody(group, "Buff"),
        "Stun" or "Taunt" or "Echo" or "Glaze" or "Mark" or "Seed" or "Hush" or "Bees" or "Duel" => OnBody(group, "Debuff"),
        "Return" => OnBody(group, "Hit_Critical", EffectBone.Body),
        "Shield" or "Shelter" or "Alone" or "Parry" => OnBody(group, "Shield", EffectBone.Body),
        "Away" => OnBody(group, "Appear"),
        _ => null,
    };

    private static LogicEffectVisual OnBody(string group, string effect, EffectBone bone = EffectBone.None) =>
        new() { LogicEffectName = group, StartEffect = At(EffectPositionSource.Target, bone, effect, isAttached: true) };
}
