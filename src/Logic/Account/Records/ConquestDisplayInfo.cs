using System.Globalization;

namespace Zorv.Accounts;

/// <summary>What makes something happen on a conquest map.</summary>
public enum ConquestTriggerType
{
    None = 0,
    TileConquer = 1,
    TileUpgrade = 2,
    MapEnter = 3,
    SyncState = 4,
    AcquireCalculateReward = 5,
    UnexpectedEvent = 6,
    MassErosion = 7,
    MassErosionEnd = 8,
    TileErosion = 9,
    TileErosionEnd = 10,
}

public enum ConquestDisplayType
{
    None = 0,
    TileConquered = 1,
    TileUpgraded = 2,
    UnexpectedEvent = 3,
    BossOpen = 4,
    PropAnimation = 5,
    PropAnimationAndBlock = 6,
    PropAnimationHoldAndPlay = 7,
    Operator = 8,
    StepComplete = 9,
    MassErosion = 10,
    Erosion = 11,
    ErosionRemove = 12,
    CheckTileErosion = 13,
    StepOpen = 14,
    BossClear = 15,
    HideConquestUI = 16,
    ShowConquestUI = 17,
    HideHexaUI = 18,
    ShowHexaUI = 19,
    StepObjectComplete = 20,
    CameraSetting = 21,
    PlayMapEnterScenario = 22,
}

/// <summary>What the conquest map presents; those with the smallest order first.</summary>
public class ConquestDisplayInfo
{
    public ConquestTriggerType TriggerType { get; set; }
    public ConquestDisplayType Type { get; set; }

    /// <summary>A unit, a prop, a camera setting or a step, by type.</summary>
    public long EntityId { get; set; }
    public long TileUniqueId { get; set; }
    public string? Parameter { get; set; }
    public int DisplayOrder { get; set; }
    public bool DisplayOnce { get; set; }

    public ConquestDisplayInfo()
    {
    }

    /// <summary>Of nothing, one that comes last.</summary>
    public ConquestDisplayInfo(ConquestDisplayInfo? other)
    {
        Type = other?.Type ?? ConquestDisplayType.None;
        EntityId = other?.EntityId ?? 0;
        TileUniqueId = other?.TileUniqueId ?? 0;
        Parameter = other == null ? "" : other.Parameter;
        DisplayOrder = other?.DisplayOrder ?? int.MaxValue;
    }

    /// <summary>-1 for what is no number.</summary>
    public long GetParameterAsLong() => long.TryParse(Parameter, CultureInfo.InvariantCulture, out var number) ? number : -1;

    public bool GetParameterAsBool() => bool.TryParse(Parameter, out var isTrue) && isTrue;

    public T GetParameterAsEnum<T>() where T : struct, Enum => Enum.TryParse<T>(Parameter, out var value) ? value : default;
}
