using Newtonsoft.Json;

namespace Zorv.Presentation;

/// <summary>How one skill looks, bound to it by id. Read once at the start and never changed.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class SkillVisualData
{
    public int SkillIdToBind;
    public string SkillUniqueNameToBind = "";
    public int MaxLevelToBind;

    /// <summary>The aiming guide below "SkillRange/"; empty takes the usual one.</summary>
    public string GuidePrefabPath = "";
    public List<ActionEffect>? ActionEffects;
    public List<EntityEffect>? EntityEffects;
    public List<LogicEffectVisual>? LogicEffectVisuals;
    public List<BattleItemEffect>? BattleItems;

    [JsonIgnore] public Dictionary<string, EntityEffect> EntityEffectTable { get; private set; } = [];
    [JsonIgnore] public Dictionary<string, LogicEffectVisual> LogicEffectVisualTable { get; private set; } = [];
    [JsonIgnore] public Dictionary<string, BattleItemEffect> BattleItemTable { get; private set; } = [];

    public void BuildTables()
    {
        EntityEffectTable = (EntityEffects ?? []).ToDictionary(effect => effect.EntityName);
        LogicEffectVisualTable = (LogicEffectVisuals ?? []).ToDictionary(visual => visual.LogicEffectName);
        BattleItemTable = (BattleItems ?? []).ToDictionary(item => item.BattleItemName);
        ActionEffects = ActionEffects?.OrderBy(effect => effect.Frame).ToList();
    }
}

/// <summary>Plays at a frame of the caster's action, once for each target.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class ActionEffect
{
    public int Frame;
    public AbilityActivateTag TriggerTag;
    public VisualEffectData? StartEffect;
}

/// <summary>Everything that is shown for one of a skill's bullets, beams, areas or auras, by its name in the skill.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class EntityEffect
{
    public string EntityName = "";

    /// <summary>What flies.</summary>
    public VisualSkillEntityData? SkillEntity;
    public VisualEffectData? FireEffect;
    public VisualEffectData? CreationEffect;
    public VisualEffectData? LoopEffectAfterCreation;
    public VisualEffectData? EndEffectAfterLoop;

    /// <summary>Where a bullet or a beam arrives.</summary>
    public VisualEffectData? SplashEffect;
    public VisualEffectData? HitWoodEffect;
    public VisualEffectData? HitStoneEffect;
    public VisualEffectData? HitFleshEffect;
    public VisualEffectData? HitMetalEffect;
    public VisualEffectData? MissEffect;
}

/// <summary>What an effect of a skill shows on its carrier, by the effect's group.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class LogicEffectVisual
{
    public string LogicEffectName = "";
    public VisualEffectData? StartEffect;
    public VisualEffectData? LoopEffect;
    public VisualEffectData? EndEffect;

    /// <summary>In place of the end, when it was taken away before.</summary>
    public VisualEffectData? RemovedEffect;

    /// <summary>At every application, also those that come again and again.</summary>
    public VisualEffectData? ApplyEffect;
    public List<StackCountVisualEffectData>? StackCountEffectList;
    public List<AccumulateVisualEffectData>? AccumulateEffectList;
}

[WireNamespace("Zorv.Visual.Data")]
public class StackCountVisualEffectData
{
    public int StackCount;
    public VisualEffectData? StackEffect;
}

/// <summary>Both ends belong to the band; 10000 is full.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class AccumulateVisualEffectData
{
    public long AccumulateRateStart;
    public long AccumulateRateEnd;
    public VisualEffectData? AccumulateEffect;
}

[WireNamespace("Zorv.Visual.Data")]
public class BattleItemEffect
{
    public string BattleItemName = "";
    public VisualEffectData? Effect;
}

/// <summary>A bullet or beam on its way.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class VisualSkillEntityData
{
    public enum FacingTargetType
    {
        Trajectory,
        Target,
        InitDirection,
    }

    public PositionSetting StartPositionSetting;
    public PositionSetting EndPositionSetting;
    public FacingTargetType FacingType;
    public float StartDelaySecond;
    public float MaxDurationSecond;

    /// <summary>How long it stays after it has arrived.</summary>
    public float DestroyDelaySecond;

    /// <summary>Below "Projectile/"; empty shows nothing that flies.</summary>
    public string PrefabPath = "";
}

/// <summary>One particle effect: what, where, when and for how long.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class VisualEffectData
{
    public PositionSetting PositionSetting;
    public float StartDelaySecond;

    /// <summary>0 plays until the effect ends by itself.</summary>
    public float DurationSecond;

    /// <summary>Ends with the caster's action.</summary>
    public bool RemoveWhenSkillCancel;
    public bool RemoveWhenLogicEffectIsOff;

    /// <summary>Not spread around its place.</summary>
    public bool EffectPositionFixed;

    /// <summary>Below "Effect/".</summary>
    public string PrefabPath = "";
}
