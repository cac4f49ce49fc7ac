namespace Zorv.LocalServer;

/// <summary>All clubs, of all accounts.</summary>
public sealed class ClubBook
{
    public long LastClub { get; set; }

    public List<Club> Clubs { get; set; } = [];

    /// <summary>Account to the time at which it left its last club: it has to wait before it may enter another.</summary>
    public Dictionary<long, DateTime> Left { get; set; } = [];
}

public sealed class Club
{
    /// <summary>Name, notice and the way in; the rest of it follows from the members.</summary>
    public ClanDB Record { get; set; } = new();

    /// <summary>Also those that only ask for a place, with the grade of an applicant.</summary>
    public List<ClanMemberDB> People { get; set; } = [];

    /// <summary>By a player; the clubs of the neighbours have always been there.</summary>
    public DateTime? Founded { get; set; }

    /// <summary>So many neighbours without a club have asked for a place so far.</summary>
    public int NeighboursCame { get; set; }

    public static bool IsMember(ClanMemberDB who) => who.ClanSocialGrade is not ClanSocialGrade.Applicant;

    public IEnumerable<ClanMemberDB> Members => People.Where(IsMember);

    public IEnumerable<ClanMemberDB> Applicants => People.Where(static who => !IsMember(who));

    public bool IsFull => Members.Count() >= ConstData.CommonData.ClanMaxMember;

    /// <summary>The name of its chat.</summary>
    public string Room => $"club{Record.ClanDBId}";

    public ClanMemberDB? Find(long account) => People.Find(who => who.AccountId == account);

    public ClanMemberDB President => People.First(static who => who.ClanSocialGrade == ClanSocialGrade.President);
}
