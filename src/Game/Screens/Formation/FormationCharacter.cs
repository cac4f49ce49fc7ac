namespace Zorv.Screens;

/// <summary>One student that the team's editor offers, and all that stands against choosing her.</summary>
public sealed class FormationCharacter
{
    public CharacterObject Character { get; init; } = null!;

    public bool IsSelect { get; set; }

    /// <summary>Fought elsewhere in this content already.</summary>
    public bool Using { get; init; }

    /// <summary>Stands on the map.</summary>
    public bool Ready { get; init; }

    public bool DeployedOnBase { get; init; }

    public bool BlackList { get; init; }

    /// <summary>Another copy of her stands in the team.</summary>
    public bool AssistSameEchelon { get; set; }

    public bool AssistTodayUseComplete { get; init; }

    public bool AssistOtherOperationTile { get; init; }

    public long? EventContentId { get; init; }
}

/// <summary>A row of the editor's list. The last one may have empty places.</summary>
public sealed class FormationCharEditInfo
{
    /// <summary>A list of students that may not fight at all.</summary>
    public bool IsCanNotUsePopup { get; init; }

    public FormationCharacter?[] Characters { get; init; } = [];

    public SortingRule SortingRule { get; init; }
}

public sealed class FormationCharEditScrollViewController : ScrollViewController<FormationCharEditInfo>
{
    public bool isSmallScroll;

    public bool IsSmallScroll => isSmallScroll;
}
