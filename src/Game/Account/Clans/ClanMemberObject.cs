/*
 * Turns database rows of clubs and members into objects for the screens. The values are read once,
 * when the object is built, so a later change to the row doesn't show here. Null texts become
 * empty ones, which spares the callers a check. The two periods of a member are worked out from
 * ServerClock at each call, not stored.
 */
namespace Zorv.Accounts;

/// <summary>A club in a list.</summary>
public sealed class ClanObject(ClanDB db)
{
    public long ClanDBId { get; } = db.ClanDBId;
    public long ClanMemberCount { get; } = db.ClanMemberCount;
    public ClanJoinOption ClanJoinOption { get; } = db.ClanJoinOption;
    public string ClanName { get; } = db.ClanName ?? "";
    public string ClanNotice { get; } = db.ClanNotice ?? "";
    public string ClanPresidentNickName { get; } = db.ClanPresidentNickName ?? "";
    public long ClanPresidentRepresentCharacterUniqueId { get; } = db.ClanPresidentRepresentCharacterUniqueId;
}

/// <summary>A member of a club, or a player that wants to be one.</summary>
public sealed class ClanMemberObject(ClanMemberDB db)
{
    public long AccountId { get; set; } = db.AccountId;
    public long AccountLevel { get; set; } = db.AccountLevel;
    public string AccountNickName { get; set; } = db.AccountNickName ?? "";
    public long ClanDBId { get; set; } = db.ClanDBId;
    public long RepresentCharacterUniqueId { get; set; } = db.RepresentCharacterUniqueId;
    public ClanSocialGrade ClanSocialGrade { get; set; } = db.ClanSocialGrade;
    public DateTime SocialGradeUpdateTime { get; set; } = db.SocialGradeUpdateTime;
    public long AttendanceCount { get; set; } = db.AttendanceCount;
    public DateTime JoinDate { get; set; } = db.JoinDate;
    /// <summary>
    /// Filled from LastLoginDate. While it is DateTime.MinValue, the connection period counts from
    /// AppliedDate instead.
    /// </summary>
    public DateTime LastLongDate { get; set; } = db.LastLoginDate;
    public DateTime AppliedDate { get; set; } = db.AppliedDate;
    public DateTime GameLoginDate { get; set; } = db.GameLoginDate;

    /// <summary>Days; for an applicant, since he asked.</summary>
    public int GetClanMemberClanConnectionPeriod() =>
        (ServerClock.Now - (LastLongDate == DateTime.MinValue ? AppliedDate : LastLongDate)).Days;

    /// <summary>
    /// Cut to whole days: 47 hours since the login give 1, and less than 24 hours give 0.
    /// </summary>
    public int GetClanMemberGameLoginPeriod() => (ServerClock.Now - GameLoginDate).Days;
}
