using System.Globalization;
using Newtonsoft.Json.Linq;
using Zorv.Core;
using Zorv.Presentation;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>
/// How skills look. A kind's "[look]" has a line for each thing that a skill sends out, and for each effect on those it reaches:
/// "Shot shoots" as her own weapon does,
/// "Volley flies Slug Shot_Heavy Great" with a bullet, a flash at the barrel and a hit ("ground" behind it: to a place, not to somebody),
/// "Strike hits Explosion" with nothing that flies,
/// "Push stands Push" once where it comes,
/// "Kiln lasts Kiln_Loop 5" until it is over, or as many seconds: an area doesn't tell when it is over,
/// "Missile turns" towards its target,
/// "Heal marks Heal" at the target's feet, "Shield wraps Shield" around the body.
/// A hit is "Own" or "Great", which leave what her shots leave, or an effect; effects are those of <see cref="Effects.All"/>.
/// </summary>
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
            EntityEffects = [.. skill.Look.Select(line => Look(skill, line, weapon, hit)).OfType<EntityEffect>()],
            BattleItems = [.. definition.Descendants().OfType<JObject>()
                .Where(static entity => ((string?)entity["$type"])?.Contains("BattleItem") == true)
                .Select(static entity => new BattleItemEffect { BattleItemName = (string)entity["EntityName"]!,
                    Effect = new VisualEffectData { PrefabPath = (string)entity["EntityName"]! } })],
            LogicEffectVisuals = [.. skill.Look.Select(line => OfEffect(skill, line)).OfType<LogicEffectVisual>()],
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
        var helps = (string?)skill.SelectToken("EssentialCandidateRule.TargetSide") == "Ally";
        if ((int?)aimed?.SelectToken("$..Radius") is int radius)
            return AimingGuides.Circle(radius, helps);
        if (aimed?["ObbWidth"] != null)
            return AimingGuides.Line;
        return helps ? AimingGuides.Friend : "";
    }

    private static EntityEffect? Look(SkillFile skill, string[] line, string weapon, string hit)
    {
        Hits Hit(string name) => name switch
        {
            "Own" => ByMaterial(hit),
            "Great" => ByMaterial(Great(hit)),
            _ => Everywhere(Known(skill, name)),
        };
        return line switch
        {
            [var name, "shoots"] => weapon switch
            {
                "launcher" => Flying(name, "Rocket", "Shot_Launcher", Everywhere("Explosion")),
                "sniper" => Flying(name, "Slug", "Shot_Heavy", ByMaterial(hit)),
                "shotgun" => Flying(name, "Tracer", "Shot_Spread", ByMaterial(hit)),
                "pistol" or "smg" => Flying(name, "Tracer", "Shot_Light", ByMaterial(hit)),
                _ => Flying(name, "Tracer", "Shot", ByMaterial(hit)),
            },
            [var name, "flies", var bullet, var fire, var end] => Flying(name, bullet, Known(skill, fire), Hit(end)),
            [var name, "flies", var bullet, var fire, var end, "ground"] =>
                Flying(name, bullet, Known(skill, fire), Hit(end), EffectPositionSource.Position),
            [var name, "hits", var end] => Hitting(name, Hit(end)),
            [var name, "stands", var effect] => Standing(name, Known(skill, effect)),
            [var name, "lasts", var effect] => Lasting(name, Known(skill, effect)),
            [var name, "lasts", var effect, var seconds] =>
                Lasting(name, Known(skill, effect), float.Parse(seconds, CultureInfo.InvariantCulture)),
            [var name, "turns"] => new()
            {
                EntityName = name,
                SkillEntity = new VisualSkillEntityData { FacingType = VisualSkillEntityData.FacingTargetType.Target }
            },
            [_, "marks" or "wraps", _] => null,
            _ => throw new DescriptionException(skill.KindFile, $"'{string.Join(' ', line)}' is no look"),
        };
    }

    private static readonly Lazy<HashSet<string>> effects = new(static () => [.. Effects.All
        .Where(static effect => effect.Address.StartsWith(Common, StringComparison.Ordinal))
        .Select(static effect => effect.Address[Common.Length..])]);

    private const string Common = "Effect/Common/FX_Common_";

    private static string Known(SkillFile skill, string effect) => effects.Value.Contains(effect) ? effect
        : throw new DescriptionException(skill.KindFile,
            $"there is no effect {effect}. There are: {string.Join(", ", effects.Value.Order())}");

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

    private static LogicEffectVisual? OfEffect(SkillFile skill, string[] line) => line switch
    {
        [var name, "marks", var effect] => OnBody($"{skill.Group}_{name}", Known(skill, effect)),
        [var name, "wraps", var effect] => OnBody($"{skill.Group}_{name}", Known(skill, effect), EffectBone.Body),
        _ => null,
    };

    private static LogicEffectVisual OnBody(string group, string effect, EffectBone bone = EffectBone.None) =>
        new() { LogicEffectName = group, StartEffect = At(EffectPositionSource.Target, bone, effect, isAttached: true) };
}
