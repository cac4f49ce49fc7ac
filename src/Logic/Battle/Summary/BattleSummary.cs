/*
 * Holds the finished or growing result of a battle and answers questions about it. The recording
 * half of the class fills these properties, and the parameterless constructor lets a serializer
 * fill them instead. Lookups go from the battle to a side by team id or group tag, or straight to
 * a unit's summary by entity id. Members marked JsonIgnore are derived or for local use and stay
 * out of the JSON.
 */
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Zorv.Battles;

/// <summary>
/// The result of one battle, as the server checks it: the names of the members, their order and what is left out are a wire format.
/// </summary>
public sealed partial class BattleSummary : IEquatable<BattleSummary>
{
    /// <summary>For reading the record of a past battle.</summary>
    public BattleSummary()
    {
    }

    /// <summary>The player gave the battle up.</summary>
    [JsonProperty(Order = -2)]
    public bool IsAbort { get; set; }

    public long HashKey { get; set; }
    public bool IsBossBattle { get; set; }
    public BattleTypes BattleType { get; set; }
    public long StageId { get; set; }
    public long GroundId { get; set; }

    /// <summary>None until the record is closed.</summary>
    [JsonConverter(typeof(StringEnumConverter))]
    public GroupTag Winner { get; set; }
    public BattleEndType EndType { get; set; }

    /// <summary>The counted length of the battle, without the frames in which its timer stood still.</summary>
    public int EndFrame { get; set; }
    /// <summary>
    /// Group01 is made from the battle's player group and Group02 from its enemy group. In a record
    /// that was read, either may be null, so the lookups below allow for it.
    /// </summary>
    public GroupSummary? Group01Summary { get; set; }
    public GroupSummary? Group02Summary { get; set; }
    public WeekDungeonSummary? WeekDungeonSummary { get; set; }
    public RaidSummary? RaidSummary { get; set; }
    public ArenaSummary? ArenaSummary { get; set; }
    public int ContinueCount { get; set; }

    /// <summary>In seconds.</summary>
    public float ElapsedRealtime { get; set; }

    /// <summary>
    /// Filled only for Conquest battles; 0 otherwise.
    /// </summary>
    [JsonIgnore]
    public long EventContentId { get; set; }

    [JsonIgnore]
    public long FixedEchelonId { get; set; }

    [JsonIgnore]
    public bool IsPlayerWin => Winner == GroupTag.Group01;

    [JsonIgnore]
    public TimeSpan EndTime => TimeService.LogicFrameToTimeSpan(EndFrame);

    /// <summary>
    /// Empty when no hunt was recorded, which differs from the text 0 for hunts that cleared
    /// nothing.
    /// </summary>
    [JsonIgnore]
    public string FindGiftClearText =>
        WeekDungeonSummary is { FindGifts: not null } hunts ? hunts.TotalFindGiftClearCount.ToString(CultureInfo.InvariantCulture) : "";

    /// <summary>
    /// Searches the heroes of both sides first, then the supporters, then the TSSs, and returns the
    /// first hit. Null is an ordinary answer, for instance for obstacles and summons, so callers
    /// have to check it.
    /// </summary>
    public HeroSummary? FindHeroSummary(EntityId id)
    {
        if (Find(Group01Summary?.Heroes, id, out var hero) || Find(Group02Summary?.Heroes, id, out hero)
            || Find(Group01Summary?.Supporters, id, out hero) || Find(Group02Summary?.Supporters, id, out hero)
            || Find(Group01Summary?.TSSs, id, out hero) || Find(Group02Summary?.TSSs, id, out hero))
            return hero;
        return null;
    }

    private static bool Find(HeroSummaryCollection? heroes, EntityId id, out HeroSummary? hero)
    {
        hero = null;
        return heroes?.TryGetValue(id, out hero) == true;
    }

    /// <summary>
    /// Null for a team that is on neither side. If both sides had the same id, the first would be
    /// returned.
    /// </summary>
    public GroupSummary? GetGroupSummary(long teamId) =>
        Group01Summary?.TeamId == teamId ? Group01Summary
        : Group02Summary?.TeamId == teamId ? Group02Summary
        : null;

    public GroupSummary? GetGroupSummaryByGroupTag(GroupTag tag) => tag switch
    {
        GroupTag.Group02 => Group02Summary,
        GroupTag.Group01 => Group01Summary,
        _ => null,
    };

    /// <summary>
    /// Both keys are present even when a side is missing; its value is then null.
    /// </summary>
    public Dictionary<GroupTag, Dictionary<long, Dictionary<int, string>?>?> GetFullSnapshot() => new()
    {
        [GroupTag.Group01] = Group01Summary?.GetFullSnapshot(),
        [GroupTag.Group02] = Group02Summary?.GetFullSnapshot(),
    };

    /// <summary>
    /// Two records are equal when stage, length, winner and both sides match. Other members, such
    /// as BattleType or ElapsedRealtime, do not take part.
    /// </summary>
    public bool Equals(BattleSummary? other) => ReferenceEquals(this, other) || other is not null
        && StageId == other.StageId && EndFrame == other.EndFrame && Winner == other.Winner
        && Equals(Group01Summary, other.Group01Summary) && Equals(Group02Summary, other.Group02Summary);

    public override bool Equals(object? obj) => Equals(obj as BattleSummary);

    /// <summary>
    /// Built from the same five members as Equals and has to stay in step with it. They change
    /// while a battle is recorded, so a record used as a key before it is closed would no longer be
    /// found.
    /// </summary>
    public override int GetHashCode() => Hash397.Of(StageId).And(EndFrame).And((int)Winner)
        .And(Group01Summary?.GetHashCode() ?? 0).And(Group02Summary?.GetHashCode() ?? 0);

    public static bool operator ==(BattleSummary? a, BattleSummary? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(BattleSummary? a, BattleSummary? b) => !(a == b);
}
