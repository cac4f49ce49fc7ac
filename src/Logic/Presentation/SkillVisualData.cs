using Newtonsoft.Json;

namespace Zorv.Presentation;

/// <summary>How one skill looks, bound to it by id.</summary>
[WireNamespace("Zorv.Visual.Data")]
public class SkillVisualData
{
    public int SkillIdToBind;
    public List<ActionEffect>? ActionEffects;
    public List<EntityEffect>? EntityEffects;
    public List<LogicEffectVisual>? LogicEffectVisuals;
    public List<BattleItemVisual>? BattleItems;

    [JsonIgnore] public Dictionary<string, EntityEffect> EntityEffectTable { get; private set; } = [];
    [JsonIgnore] public Dictionary<string, LogicEffectVisual> LogicEffectVisualTable { get; private set; } = [];
    [JsonIgnore] public Dictionary<string, BattleItemVisual> BattleItemTable { get; private set; } = [];

    public void BuildTables()
    {
        EntityEffectTable = (EntityEffects ?? []).ToDictionary(effect => effect.EntityName);
        LogicEffectVisualTable = (LogicEffectVisuals ?? []).ToDictionary(visual => visual.LogicEffectName);
        BattleItemTable = (BattleItems ?? []).ToDictionary(item => item.BattleItemName);
        ActionEffects = ActionEffects?.OrderBy(effect => effect.Frame).ToList();
    }
}

[WireNamespace("Zorv.Visual.Data")]
public class ActionEffect
{
    public int Frame;
}

[WireNamespace("Zorv.Visual.Data")]
public class EntityEffect
{
    public string EntityName = "";
}

[WireNamespace("Zorv.Visual.Data")]
public class LogicEffectVisual
{
    public string LogicEffectName = "";
}

[WireNamespace("Zorv.Visual.Data")]
public class BattleItemVisual
{
    public string BattleItemName = "";
}
