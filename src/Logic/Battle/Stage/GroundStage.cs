namespace Zorv.Battles;

/// <summary>
/// The script that drives a fight besides the fighters: events that live for the whole battle, and sections of which one is current.
/// </summary>
public sealed class GroundStage
{
    public Battle Battle { get; private set; } = null!;

    public string? GridVersion { get; set; }

    public GroundGlobal Global { get; set; } = null!;

    public List<GroundSection> Sections { get; set; } = [];

    public List<GroundFormation>? Formations { get; set; }

    public List<GroundFormation>? EnemyFormations { get; set; }

    public List<TemporaryCanUseSkillArea>? TemporaryCanUseSkillAreas { get; set; }

    /// <summary>0 until a section starts.</summary>
    public int CurSectionID { get; set; }

    public GroundSection? CurMapSection => GetSection(CurSectionID);

    public void Initialize(Battle battle)
    {
        Battle = battle;
        CurSectionID = 0;
        Global.Initialize(battle);
        foreach (var section in Sections)
            section.Initialize(battle);
    }

    public void Start() => Global.Start();

    /// <summary>The old section's events end while it still is the current one.</summary>
    public void SectionStart(int sectionID)
    {
        if (sectionID == CurSectionID)
            return;
        if (CurSectionID != 0)
            CurMapSection?.EndSection();
        if (GetSection(sectionID) is not GroundSection section)
            return;
        CurSectionID = sectionID;
        section.StartSection();
    }

    public GroundSection? GetSection(int sectionID)
    {
        foreach (var section in Sections)
            if (section.SectionID == sectionID)
                return section;
        return null;
    }

    public List<GroundFormation>? GetGroundFormations(bool player) => player ? Formations : EnemyFormations;

    /// <summary>Those of the whole battle first, then section by section.</summary>
    public IEnumerable<GroundCommand> AllCommands() =>
        Global.GroundEvents.Concat(Sections.SelectMany(section => section.EventList)).SelectMany(groundEvent => groundEvent.Commands);

    public GroundFormation StartFormation(List<GroundFormation> formationList) => formationList[0];

    public List<GroundFormation> GetFormationBySectionIndex(int sectionIndex, List<GroundFormation> formationList)
    {
        var found = formationList.FindAll(formation => formation.SectionIndex == sectionIndex);
        found.Sort((a, b) => a.Index != b.Index ? a.Index.CompareTo(b.Index)
            : formationList.IndexOf(a).CompareTo(formationList.IndexOf(b)));
        return found;
    }
}

/// <summary>What belongs to the whole stage.</summary>
public sealed class GroundGlobal
{
    public Vec3 Position;

    public List<GroundEvent> GroundEvents = [];

    public Battle Battle { get; set; } = null!;

    public void Initialize(Battle battle) => Battle = battle;

    public void Start()
    {
        foreach (var groundEvent in GroundEvents)
            groundEvent.Initialize(Battle, GroundEvent.Everywhere);
    }
}
