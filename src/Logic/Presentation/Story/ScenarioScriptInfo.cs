namespace Zorv.Presentation;

/// <summary>One step of a story, with its place in its table.</summary>
public class ScenarioScriptInfo
{
    public long Index { get; init; }
    public long GroupId { get; init; }
    public long SelectionGroup { get; init; }
    public long BGMId { get; init; }
    public string Sound { get; init; } = "";
    public uint Transition { get; init; }
    public uint BGName { get; init; }
    public uint BGEffect { get; init; }
    public string PopupFileName { get; init; } = "";
    public string ScriptKr { get; init; } = "";
    public string TextJp { get; init; } = "";
    public string VoiceJp { get; init; } = "";

    public static ScenarioScriptInfo TranslateScript(IScenarioScriptExcel row, long index) => new()
    {
        Index = index,
        GroupId = row.GroupId,
        SelectionGroup = row.SelectionGroup,
        BGMId = row.BGMId,
        Sound = row.Sound,
        Transition = row.Transition,
        BGName = row.BGName,
        BGEffect = row.BGEffect,
        PopupFileName = row.PopupFileName,
        ScriptKr = row.ScriptKr,
        TextJp = row.TextJp,
        VoiceJp = row.VoiceJp,
    };
}

/// <summary>A preset of a character's looks in a story, as the table writes it.</summary>
public class ScenarioCharacterSituationSet(ScenarioCharacterSituationSetExcel row)
{
    public uint HashKey { get; } = row.Name;
    public string Face { get; } = row.Face;
    public string Behavior { get; } = row.Behavior;
    public string Action { get; } = row.Action;
    public string Shape { get; } = row.Shape;
    public uint EffectHashKey { get; } = row.Effect;
    public uint EmotionHashKey { get; } = row.Emotion;
}
