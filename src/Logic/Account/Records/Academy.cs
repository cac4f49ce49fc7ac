/*
 * Carries the academy's state as plain records, from zone visits and schedules to location ranks
 * and messages, and keeps no rules between them beyond one method that copies a location.
 */
namespace Zorv.Accounts;

public class AcademyDB
{
    public long AccountId { get; set; }
    public DateTime LastUpdate { get; set; }
    /// <summary>
    /// Both dictionaries are null until something assigns them, so a reader has to check before
    /// looking up a zone.
    /// </summary>
    [OmitEmpty] public Dictionary<long, List<VisitingCharacterDB>>? ZoneVisitCharacterDBs { get; set; }
    [OmitEmpty] public Dictionary<long, List<long>>? ZoneScheduleGroupRecords { get; set; }
}

public class AcademyLocationDB
{
    public long AccountId { get; set; }
    public long LocationId { get; set; }
    public long Rank { get; set; }
    public long Exp { get; set; }

    /// <summary>
    /// A shallow copy is enough while the members are plain numbers; a list added here would be
    /// shared between copy and source.
    /// </summary>
    public AcademyLocationDB Clone() => (AcademyLocationDB)MemberwiseClone();
}

public class AcademyScheduleDB
{
    public long AccountServerId { get; set; }
    public long ScheduleUniqueId { get; set; }
    public long ScheduleGroupId { get; set; }
    public long ZoneUniqueId { get; set; }
    public DateTime LastUpdateDate { get; set; }
    public int CompleteCount { get; set; }
}

public class AcademyMessageOutLineDB
{
    public long CharacterUniqueId { get; set; }
    public long NewMessageCount { get; set; }
    public long LastMessageUniqueId { get; set; }
    public long LastMessageServerId { get; set; }
}

public class AcademyMessageDB
{
    public long MessageServerId { get; set; }
    public long MessageGroupId { get; set; }
    public long MessageUniqueId { get; set; }
    public long SelectedMessageUniqueId { get; set; }
    public long CharacterServerId { get; set; }
    public long CharacterUniqueId { get; set; }
    public bool IsRead { get; set; }
}
