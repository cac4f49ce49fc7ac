using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Where somebody stands; several places may be meant at once.</summary>
[Flags]
public enum ScenarioCharacterTarget
{
    Invalid = 0,
    Front1 = 1,
    Front2 = 2,
    Front3 = 4,
    Front4 = 8,
    Front5 = 16,
    Back1 = 32,
    Back2 = 64,
    Back3 = 128,
    All_Front = 31,
    All_Back = 224,
    All = 255,
}

public enum ScenarioCharacterBehaviors
{
    None = 0,
    Appear = 1,
    Disappear = 2,
    AppearToLeft = 3,
    ApperToRight = 4,
    DisappearToLeft = 5,
    DisappearToRight = 6,
    MoveToTarget = 7,
}

public enum ScenarioCharacterAction
{
    Idle = 0,
    Shake = 1,
    Greeting = 2,
    FalldownLeft = 3,
    FalldownRight = 4,
    Stiff = 5,
    Hophop = 6,
    Jump = 7,
}

public enum ScenarioTitleType
{
    None = 0,
    Default = 1,
    Trailer = 2,
}

public sealed record ScenarioTitleInfo(ScenarioTitleType TitleType, string TitleNumber, string TitleText);

public enum ScenarioEndingType
{
    None = 0,
    Finish = 1,
    ToBeContinue = 2,
}

public sealed record ScenarioEndingInfo(ScenarioEndingType EndingType, string EndingText);

/// <summary>In interface units, as all places and sizes of a story.</summary>
public sealed record ScenarioTouchZoneInfo(Vector3 Position, Vector2 Size);

public sealed record ScenarioPositionEfffectInfo(string EffectName, Vector2 Position)
{
    public uint EffectHash { get; } = XXHashService.CalculateHash(EffectName);
}

/// <summary>A film that can't be touched may still be left by players that have seen the episode.</summary>
public sealed record ScenarioVideoInfo(string VideoName, string SoundName, bool CanTouch, bool IsTouchableByMode);

public enum ScenarioZoomAnchors
{
    Center = 0,
    LeftTop = 1,
    LeftBottom = 2,
    RightTop = 3,
    RightBottom = 4,
}

public enum ScenarioZoomType
{
    Instant = 0,
    Slide = 1,
}

/// <summary>Which part of the background fills the screen. `Position` is the part's corner, or its middle.</summary>
public sealed record ScenarioBgGZoomInfo(ScenarioZoomAnchors Anchor, ScenarioZoomType MoveType, float MoveDuration, Vector2 Position,
    float SizeX)
{
    public const float Width = 3160, Height = 2220;

    public float SizeY => SizeX * Height / Width;

    public float Scale => Width / SizeX;

    public Vector3 ScaleVector => new(Scale, Scale, 1);

    /// <summary>Where the background goes, so that the part's middle comes to the middle of the screen.</summary>
    public Vector3 Destination
    {
        get
        {
            var x = Anchor switch
            {
                ScenarioZoomAnchors.Center => 0,
                ScenarioZoomAnchors.LeftTop or ScenarioZoomAnchors.LeftBottom => SizeX / 2,
                _ => -SizeX / 2
            };
            var y = Anchor switch
            {
                ScenarioZoomAnchors.Center => 0,
                ScenarioZoomAnchors.LeftTop or ScenarioZoomAnchors.RightTop => -SizeY / 2,
                _ => SizeY / 2
            };
            return new Vector3(-(Position.X + x), -(Position.Y + y), 0);
        }
    }
}

public sealed record ScenarioScreenTextInfo
{
    public enum TextType
    {
        Normal = 0,
        FadeIn = 1,
        TypeWriter = 2,
    }

    public enum LabelAlign
    {
        Left = 0,
        Center = 1,
        Right = 2,
    }

    public TextType Type { get; init; }
    public Vector2 Position { get; init; }
    public LabelAlign Alignment { get; init; }
    public int FontSize { get; init; }
    public string Text { get; init; } = "";

    /// <summary>What the log keeps of it, and the character that has said it; none for narration.</summary>
    public string LogText { get; init; } = "";
    public string HashCharacterName { get; init; } = "";
    public bool HasLog { get; init; }
}

/// <summary>What one place of the stage does in a step. A preset, if it names one, takes the place of its own values.</summary>
public sealed class ScenarioCharacterControlInfo
{
    private string face = "";
    private (ScenarioCharacterBehaviors Behavior, ScenarioCharacterTarget Target) behavior;
    private ScenarioCharacterAction action;
    private ScenarioCharacterShapes shape;
    private uint effectHashKey, emotionHashKey;

    /// <summary>The speaker's key in the table of names.</summary>
    public string HashCharacterName { get; set; } = "";

    public uint SituationHashKey { get; set; }

    public bool Hide { get; set; }

    private static ScenarioData Stories => DataManager.Need<ScenarioData>();

    public ScenarioCharacterSituationSet? SituationSet =>
        SituationHashKey != 0 && Stories.TryGetSituaionInfo(SituationHashKey, out var found) ? found : null;

    public string Face { get => SituationSet?.Face ?? face; set => face = value; }

    public (ScenarioCharacterBehaviors Behavior, ScenarioCharacterTarget MoveTarget) Movement
    {
        get =>
        SituationSet?.Movement ?? behavior; set => behavior = value;
    }

    public ScenarioCharacterBehaviors Behavior => Movement.Behavior;

    public ScenarioCharacterTarget MoveTarget => Movement.MoveTarget;

    public ScenarioCharacterAction Action { get => SituationSet?.Action ?? action; set => action = value; }

    public uint EffectHashKey { get => SituationSet?.EffectHashKey ?? effectHashKey; set => effectHashKey = value; }

    public uint EmotionHashKey { get => SituationSet?.EmotionHashKey ?? emotionHashKey; set => emotionHashKey = value; }

    public string SpineCharacterPrefab => Stories.GetScenarioCharacterPrefab(HashCharacterName);

    public string EffectPrefab => Stories.GetCharacterEffect(EffectHashKey);

    public string EmoticonPrefab => Stories.GetCharacterEmotion(EmotionHashKey);

    public void AppendShape(ScenarioCharacterShapes flag) => shape |= flag;

    public ScenarioCharacterShapes GetShape() => (SituationSet?.Shape ?? shape) | Stories.GetScenarioCharacterShape(HashCharacterName);
}

/// <summary>A preset of a character's looks in a story.</summary>
public sealed class ScenarioCharacterSituationSet
{
    public ScenarioCharacterSituationSet(ScenarioCharacterSituationSetExcel row)
    {
        HashKey = row.Name;
        Face = row.Face;
        EffectHashKey = row.Effect;
        EmotionHashKey = row.Emotion;
        ScenarioScriptInfo.TryGetCharacterBehaviors(row.Behavior, out var movement);
        ScenarioScriptInfo.TryGetCharacterAction(row.Action, out var action);
        ScenarioScriptInfo.TryGetCharacterShape(row.Shape, out var shape);
        Movement = movement;
        Action = action;
        Shape = shape;
    }

    public uint HashKey { get; }
    public string Face { get; }
    public (ScenarioCharacterBehaviors Behavior, ScenarioCharacterTarget MoveTarget) Movement { get; }
    public ScenarioCharacterAction Action { get; }
    public ScenarioCharacterShapes Shape { get; }
    public uint EffectHashKey { get; }
    public uint EmotionHashKey { get; }
}
