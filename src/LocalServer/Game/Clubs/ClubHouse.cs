/*
 * Brings the clubs up to the time of one server call and carries out what players and neighbours
 * do in them. Nothing runs in the background: the constructor reads the shared book, founds the
 * first clubs if there are none yet, and then makes up for whatever the neighbours should have
 * done since the last call. A newcomer comes through Ask, which enters an applicant and, where the
 * club is open, goes on to Admit; Leave and Close are the ways out. Methods that write call Change
 * first. The Show methods fill in names, levels and portraits just before a record goes to the
 * client.
 */
namespace Zorv.LocalServer;

/// <summary>
/// The clubs as they are at the time of a call. Neighbours do as they please between two calls: they ask for a place and answer those
/// that ask.
/// </summary>
internal sealed class ClubHouse
{
    /// <summary>Neighbours that lead a club think for so long about an application.</summary>
    private static readonly TimeSpan Thought = TimeSpan.FromMinutes(10);

    /// <summary>The first neighbour asks a new club for a place after it, the next ones a day later each.</summary>
    private static readonly TimeSpan FirstKnock = TimeSpan.FromHours(1);

    private readonly ServerCall call;
    /// <summary>
    /// Writing goes on through this reference after Change(), so the code relies on both standing
    /// for the same book.
    /// </summary>
    private readonly ClubBook book;

    /// <summary>
    /// Making one may already write in the book and send chat notices, even if the caller only
    /// wants to look.
    /// </summary>
    public ClubHouse(ServerCall call)
    {
        this.call = call;
        book = call.Read(Books.Clubs);
        if (book.LastClub == 0)
            FoundOldClubs();
        // Neither step adds or removes a club, which would break this loop over the live list.
        foreach (var club in book.Clubs)
        {
            AnswerApplicants(club);
            LetNeighboursAsk(club);
        }
    }

    public IReadOnlyList<Club> All => book.Clubs;

    /// <summary>The club in which the caller is, or to which she has applied.</summary>
    public Club? Own => Of(call.Account);

    /// <summary>
    /// Not null for an applicant either; whoever needs a real member has to ask Club.IsMember as
    /// well, as Invite does.
    /// </summary>
    public ClanMemberDB? Self => Own?.Find(call.Account);

    /// <summary>
    /// An application counts like a membership. Were an account in two clubs, only the first in the
    /// list would be found, so callers must keep it to one.
    /// </summary>
    public Club? Of(long account) => book.Clubs.Find(club => club.Find(account) != null);

    public Club Find(long id) => book.Clubs.Find(club => club.Record.ClanDBId == id)
        ?? throw new GameError(WebAPIErrorCode.ClanNotFound, $"There is no club {id}.");

    /// <summary>What follows may write in the clubs.</summary>
    public void Change() => call.Change(Books.Clubs);

    // The neighbours' part.

    private void FoundOldClubs()
    {
        Change();
        // The order matters: Add numbers the clubs 1, 2, 3, and each neighbour names her club by
        // that number.
        var texts = new[]
        {
            ("물결 산책", "저녁에 모여요. 누구나 환영!", ClanJoinOption.Free),
            ("灯台の下", "あいさつを忘れずに。", ClanJoinOption.Permission),
            ("Tidewalkers", "한국어 · 日本語", ClanJoinOption.Free),
        };
        foreach (var (name, notice, way) in texts)
        {
            var club = Add(name, way, founded: null);
            club.Record.ClanNotice = notice;
            // The count is read before Enter adds the row, so the neighbour with the lowest Place
            // becomes president, the second manager and the rest members. Index 23 gives 23 % 20 =
            // 3, a join date three days after the first. Enter is used without Admit, so no
            // notices go out.
            foreach (var who in Neighbour.All.Where(who => who.Club == club.Record.ClanDBId).OrderBy(static who => who.Place))
                Enter(club, who.Account, club.People.Count switch
                {
                    0 => ClanSocialGrade.President,
                    1 => ClanSocialGrade.Manager,
                    _ => ClanSocialGrade.Member,
                }, new DateTime(2026, 1, 1).AddDays(who.Index % 20));
        }
    }

    private void AnswerApplicants(Club club)
    {
        // Where a player presides, the applicants wait for the player's own answer.
        if (Neighbour.Find(club.President.AccountId) == null)
            return;
        // The list is fixed before Admit changes the grades that the filter reads. Room is checked
        // anew for each, as every admission takes a place and Admit throws when none is left;
        // those left over stay applicants and are tried again at a later call. Whoever applied at
        // 12:00 is let in by the first call from 12:10 on.
        foreach (var who in club.Applicants.Where(who => who.AppliedDate + Thought <= call.Now).ToList())
            if (!club.IsFull)
                Admit(club, who);
    }

    private void LetNeighboursAsk(Club club)
    {
        if (club.Founded is not DateTime founded)
            return;
        // NeighboursCame is an index into this list, so its order must stay the same between
        // calls, or neighbours would be passed over or come twice.
        var free = Neighbour.All.Where(static who => who.Club == 0).ToList();
        // For a club founded at 10:00, the first is due at 11:00 that day and the third at 11:00
        // two days later. After a long pause one call catches up on all that are due.
        while (club.NeighboursCame < free.Count && founded + FirstKnock + TimeSpan.FromDays(club.NeighboursCame) <= call.Now)
        {
            Change();
            var came = founded + FirstKnock + TimeSpan.FromDays(club.NeighboursCame);
            // The turn is used up even if she can't ask, because she is in a club already or this
            // one is full; she won't come again.
            var who = free[club.NeighboursCame++];
            if (Of(who.Account) == null && !club.IsFull)
                Ask(club, who.Account, came);
        }
    }

    // Coming and going.

    public Club Add(string name, ClanJoinOption way, DateTime? founded)
    {
        Change();
        var club = new Club { Founded = founded };
        // Counting up first makes 1 the lowest number, so 0 can mean no club. The number of a
        // closed club isn't given out again.
        club.Record.ClanDBId = ++book.LastClub;
        club.Record.ClanName = name;
        club.Record.ClanNotice = "";
        club.Record.ClanJoinOption = way;
        // Room is built from the number, which therefore has to be set before.
        club.Record.ClanChannelName = club.Room;
        // The club is still empty here. The caller has to enter a president, since Club.President
        // throws without one.
        book.Clubs.Add(club);
        return club;
    }

    /// <summary>At once, or after the leaders have thought about it.</summary>
    public ClanMemberDB Ask(Club club, long account, DateTime at)
    {
        if (club.IsFull)
            throw new GameError(WebAPIErrorCode.CouchbaseRollBackFailed, "The club is full.");
        var who = Enter(club, account, ClanSocialGrade.Applicant, at);
        // AnswerApplicants counts the waiting time from here.
        who.AppliedDate = at;
        if (club.Record.ClanJoinOption == ClanJoinOption.Free)
            Admit(club, who);
        return who;
    }

    public void Admit(Club club, ClanMemberDB who)
    {
        if (club.IsFull)
            throw new GameError(WebAPIErrorCode.CouchbaseRollBackFailed, "The club is full.");
        // The grade comes before the notice: Tell gathers its voices from the members, and a
        // neighbour just admitted should be among them.
        Grade(who, ClanSocialGrade.Member);
        // Replaces the time of the application, which Enter had put there.
        who.JoinDate = call.Now;
        Tell(club, IrcNoticeType.Join, who);
        call.Server.Talk.Welcome(club.Room);
    }

    /// <summary>
    /// Checks neither room nor other clubs nor the waiting time; that is up to the caller.
    /// </summary>
    public ClanMemberDB Enter(Club club, long account, ClanSocialGrade grade, DateTime at)
    {
        Change();
        var who = new ClanMemberDB
        {
            AccountId = account,
            ClanDBId = club.Record.ClanDBId,
            ClanSocialGrade = grade,
            JoinDate = at,
            SocialGradeUpdateTime = at,
        };
        club.People.Add(who);
        return who;
    }

    public void Grade(ClanMemberDB who, ClanSocialGrade grade)
    {
        Change();
        who.ClanSocialGrade = grade;
        who.SocialGradeUpdateTime = call.Now;
    }

    /// <summary>A member may not enter another club at once. An applicant has lost nothing.</summary>
    public void Leave(Club club, ClanMemberDB who)
    {
        Change();
        club.People.Remove(who);
        // The row is out of the list but still has its grade, which tells an applicant from a
        // member.
        if (!Club.IsMember(who))
            return;
        book.Left[who.AccountId] = call.Now;
        if (who.AccountId == call.Account)
            call.Server.Chat.Forget(club.Room, who.AccountId);
        else
            call.Server.Chat.Kick(club.Room, who.AccountId, "left");
    }

    public void Close(Club club)
    {
        // A copy, because Leave removes from the same list. Each member gets the waiting time,
        // just as if she had left by herself.
        foreach (var who in club.People.ToList())
            Leave(club, who);
        book.Clubs.Remove(club);
    }

    public void CheckCoolOff()
    {
        // Somebody who never left a club passes, and so does a call at the very moment the wait
        // ends.
        if (book.Left.TryGetValue(call.Account, out var left)
            && call.Now < left.AddHours(ConstData.CommonData.JoinOrCreateClanCoolTimeFromHour))
            throw new GameError(WebAPIErrorCode.ClanRejoinCoolOff, "The player has left a club not long ago.");
    }

    public void Tell(Club club, IrcNoticeType notice, ClanMemberDB who)
    {
        // Show writes today's name into the row. A Confer notice also carries the grade, so that
        // must be changed before this is called.
        var name = Show(who).AccountNickName ?? "";
        call.Server.Talk.CatchUp(club.Room, Voices(club), club.Founded ?? default);
        call.Server.Chat.Notify(club.Room, notice == IrcNoticeType.Confer
            ? IrcJsonMessage.CreateNoticeMessage(notice, name, who.ClanSocialGrade, call.Now.Ticks)
            : IrcJsonMessage.CreateNoticeMessage(notice, name, call.Now.Ticks));
    }

    // As the client sees them.

    public ClanDB Show(Club club)
    {
        // This is the stored record itself and not a copy; the fields below are worked out anew at
        // each showing.
        var record = club.Record;
        var president = Show(club.President);
        record.ClanPresidentNickName = president.AccountNickName;
        record.ClanPresidentRepresentCharacterUniqueId = president.RepresentCharacterUniqueId;
        record.ClanMemberCount = club.Members.Count();
        return record;
    }

    /// <summary>
    /// Never null: the time at which somebody left the last club stands there, too. Level, name and portrait are the account's to tell.
    /// </summary>
    public ClanMemberDB ShowSelf() => Self is ClanMemberDB self ? new()
    {
        AccountId = self.AccountId,
        ClanDBId = self.ClanDBId,
        AttendanceCount = self.AttendanceCount,
        ClanSocialGrade = self.ClanSocialGrade,
        JoinDate = self.JoinDate,
        AppliedDate = self.AppliedDate,
        SocialGradeUpdateTime = self.SocialGradeUpdateTime,
    } : new() { AccountId = call.Account, SocialGradeUpdateTime = book.Left.GetValueOrDefault(call.Account) };

    /// <summary>Among equals the caller comes first: her own row leads out of the club.</summary>
    public List<ClanMemberDB> ShowMembers(Club club) => [.. club.Members.OrderBy(static who => who.ClanSocialGrade)
        .ThenBy(who => who.AccountId != call.Account).Select(Show)];

    /// <summary>Level, name and portrait are those of today.</summary>
    public ClanMemberDB Show(ClanMemberDB who)
    {
        who.AttachmentDB = new() { AccountId = who.AccountId };
        if (Neighbour.Find(who.AccountId) is Neighbour neighbour)
        {
            var today = neighbour.ToFriend(call.Now);
            who.AccountLevel = today.Level;
            who.AccountNickName = today.Nickname;
            who.RepresentCharacterUniqueId = today.RepresentCharacterUniqueId;
            // Whole days since joining, but at least 1: five days and three hours give 5, one hour
            // gives 1.
            who.AttendanceCount = Math.Max(1, (call.Now - who.JoinDate).Days);
            who.GameLoginDate = today.LastConnectTime;
            who.LastLoginDate = Club.IsMember(who) ? today.LastConnectTime : default;
            return who;
        }
        if (Read(who.AccountId, Books.Account) is not AccountDB account)
            return who;
        who.AccountLevel = account.Level;
        who.AccountNickName = account.Nickname;
        who.GameLoginDate = account.LastConnectTime;
        // The account names its student by ServerId, while the client wants the UniqueId. It is 0
        // if she isn't found.
        who.RepresentCharacterUniqueId = Read(who.AccountId, Books.Characters)?
            .Find(student => student.ServerId == account.RepresentCharacterServerId)?.UniqueId ?? 0;
        return who;
    }

    public ClanMemberDescriptionDB Describe(ClanMemberDB who)
    {
        var place = ArenaDesk.PlaceOf(call, who.AccountId) ?? 0;
        if (Neighbour.Find(who.AccountId) is Neighbour neighbour)
        {
            var details = neighbour.ToDetails(call.Now);
            return new()
            {
                Exp = neighbour.ExpAt(call.Now),
                Comment = details.Comment,
                CollectedCharactersCount = (int)details.CharacterCount,
                ArenaSeasonBestRanking = place,
                ArenaSeasonCurrentRanking = place,
            };
        }
        // An account without a book gets an empty description.
        return Read(who.AccountId, Books.Account) is AccountDB account
            ? new(account, Read(who.AccountId, Books.Characters) ?? [], call.ReadOf(who.AccountId, Books.Arena).SeasonRecord, place) : new();
    }

    /// <summary>The caller's own books may have changed in this call; those of others are only looked at.</summary>
    private T? Read<T>(long account, Book<T> page) where T : class, new() =>
        account == call.Account ? call.Read(page) : call.Store.Read<T>(account, page.Name);

    /// <summary>
    /// Find gives null for players, and OfType drops those, so only neighbours speak.
    /// </summary>
    private static List<Voice> Voices(Club club) =>
    [
        .. club.Members.Select(static who => Neighbour.Find(who.AccountId)).OfType<Neighbour>()
            .Select(static who => new Voice(who.Account, who.Name, who.Favourite, who.Language)),
    ];

    /// <summary>What the caller's client needs for the club's chat.</summary>
    public IrcServerConfig? Invite()
    {
        if (Own is not Club club || Self is not ClanMemberDB self || !Club.IsMember(self))
            return null;
        call.Server.Talk.Enter(club.Room, Voices(club), club.Founded ?? default);
        // Show has to run before the portrait is read, as it fills it in; arguments are evaluated
        // from left to right.
        return call.Server.Chat.Invite(call.Account, club.Room, Show(self).AccountNickName ?? "", self.RepresentCharacterUniqueId);
    }
}
