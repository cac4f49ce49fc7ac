namespace Zorv.Presentation;

/// <summary>One step of a story: the characters on stage, what is said and shown, and what it waits for.</summary>
public sealed partial class ScenarioScriptInfo
{
    /// <summary>Its place in its table. Steps are told apart by it: every reading makes new records.</summary>
    public long Index { get; init; }
    public long GroupId { get; init; }

    /// <summary>The answer to which it belongs; 0 for what everybody sees.</summary>
    public long SelectionGroup { get; init; }

    /// <summary>0 keeps the music.</summary>
    public long BGMId { get; init; }
    public string Sound { get; init; } = "";
    public uint Transition { get; init; }
    public uint BGName { get; init; }
    public uint BGEffect { get; init; }
    public string PopupFileName { get; init; } = "";
    public string VoiceJp { get; init; } = "";

    /// <summary>Goes on by itself after so many seconds.</summary>
    public float WaitTimeSecond { get; private set; }

    /// <summary>Waits for a touch even without a text.</summary>
    public bool WaitNextInput { get; private set; }
    public bool IsSelection { get; private set; }

    /// <summary>The last text stays beside the answers.</summary>
    public bool ShowScriptOnSelection { get; private set; } = true;

    /// <summary>The answers, and to which of them the steps belong that follow.</summary>
    public List<(long Group, string Label)> Selections { get; } = [];

    public ScenarioTitleInfo? TitleInfo { get; private set; }
    public bool IsPlace { get; private set; }
    public string PlaceText { get; private set; } = "";
    public ScenarioTouchZoneInfo? TouchZoneInfo { get; private set; }

    /// <summary>The speaker's key; empty for the narrator.</summary>
    public string HashCharacterName { get; private set; } = "";
    public string Script { get; private set; } = "";
    public int FontSize { get; private set; } = 64;

    /// <summary>In the order of the script.</summary>
    public OrderedDictionary<ScenarioCharacterTarget, ScenarioCharacterControlInfo> ControlInfoTable { get; } = [];

    public bool ClearScreenTexts { get; private set; }
    public ScenarioScreenTextInfo? ScreenTextInfo { get; private set; }
    public bool BgShake { get; private set; }
    public ScenarioEndingInfo? ScenarioEnding { get; private set; }

    /// <summary>"hidemenu", "showmenu" or empty.</summary>
    public string MenuButtonStateName { get; private set; } = "";
    public ScenarioBgGZoomInfo? BgZoomInfo { get; private set; }
    public ScenarioPositionEfffectInfo? PosEffectInfo { get; private set; }
    public ScenarioVideoInfo? VideoInfo { get; private set; }

    public bool IsTitle => TitleInfo != null;

    public bool UseDefaultBG => TitleInfo?.TitleType != ScenarioTitleType.Trailer;

    public bool HasTouchZone => TouchZoneInfo != null;

    public bool HasScreenTextInfo => ScreenTextInfo != null;

    public bool HasScreenTextLog => ScreenTextInfo?.HasLog == true;

    public bool IsEnding => ScenarioEnding != null;
}
