/*
 * Answers the requests about clubs. Each handler makes a ClubHouse for its call, which knows the
 * caller's entry (Self) and club (Own), finds other clubs, and carries out changes in membership.
 * Self can be a mere applicant, so Club.IsMember is asked wherever real membership counts. Inside
 * and Leading are the gates for members and for the president, and CheckFree is the opposite gate
 * for those who want to join or found a club. Names and notices pass Allowed before they are
 * stored.
 */
using System.Globalization;

namespace Zorv.LocalServer;

/// <summary>Clubs: finding one, being in it, and leading it.</summary>
internal static class ClanCalls
{
    /// <summary>
    /// The two lengths are limits handed to Texts.Checked; ClubsShown caps both the lobby's
    /// suggestions and the search results.
    /// </summary>
    private const int MostManagers = 2, LongestName = 12, LongestNotice = 60, ClubsShown = 20;

    public static void Register(GameServer server)
    {
        server.On<ClanLoginRequest, ClanLoginResponse>(static (call, _) =>
        {
            var house = new ClubHouse(call);
            return new() { AccountClanDB = house.Own is Club own ? house.Show(own) : null, AccountClanMemberDB = house.ShowSelf() };
        });
        server.On<ClanCheckRequest, ClanCheckResponse>(static (call, _) =>
        {
            var house = new ClubHouse(call);
            if (house.Self is ClanMemberDB self && Club.IsMember(self))
            {
                // The same test as in Welcome, so the flag is raised until Welcome has noted a
                // visit for the day.
                if (!TimeService.IsSameDay(self.LastLoginDate, call.Now))
                    call.News |= ServerNotificationFlag.CanReceiveClanAttendanceReward;
                if (IsLeader(self) && house.Own!.Applicants.Any())
                    call.News |= ServerNotificationFlag.HasClanApplicant;
            }
            return new();
        });
        server.On<ClanLobbyRequest, ClanLobbyResponse>(Visit);
        server.On<ClanSearchRequest, ClanSearchResponse>(static (call, request) => new() { ClanDBs = Search(call, request) });
        server.On<ClanMemberListRequest, ClanMemberListResponse>(static (call, request) =>
        {
            var house = new ClubHouse(call);
            // Any club can be looked up by its id; the caller need not belong to it.
            var club = house.Find(request.ClanDBId);
            return new() { ClanDB = house.Show(club), ClanMemberDBs = house.ShowMembers(club) };
        });
        server.On<ClanMemberRequest, ClanMemberResponse>(static (call, request) =>
        {
            var house = new ClubHouse(call);
            var club = house.Find(request.ClanDBId);
            // Applicants are not found here, as Member looks through the club's members only.
            var who = Member(club, request.MemberAccountId);
            return new() { ClanDB = house.Show(club), ClanMemberDB = house.Show(who), ClanMemberDescriptionDB = house.Describe(who) };
        });
        server.On<ClanCreateRequest, ClanCreateResponse>(Found);
        server.On<ClanJoinRequest, ClanJoinResponse>(static (call, request) =>
        {
            var house = new ClubHouse(call);
            // Enter comes before the answer is built, so ShowSelf tells of the new membership or
            // application.
            var club = Enter(call, house, house.Find(request.ClanDBId));
            return new() { ClanDB = house.Show(club), ClanMemberDB = house.ShowSelf(), IrcConfig = house.Invite() };
        });
        server.On<ClanAutoJoinRequest, ClanAutoJoinResponse>(static (call, _) =>
        {
            var house = new ClubHouse(call);
            // Picks the fullest club that still has room: of free clubs with 4 and 17 members and
            // a full one, the one with 17. If none is left, MaxBy returns null and the error
            // follows.
            var open = house.All.Where(static club => club.Record.ClanJoinOption == ClanJoinOption.Free && !club.IsFull)
                .MaxBy(static club => club.Members.Count())
                ?? throw new GameError(WebAPIErrorCode.ClanNotFound, "No club takes everybody now.");
            var club = Enter(call, house, open);
            return new() { ClanDB = house.Show(club), ClanMemberDB = house.ShowSelf(), IrcConfig = house.Invite() };
        });
        server.On<ClanCancelApplyRequest, ClanCancelApplyResponse>(static (call, _) =>
        {
            var house = new ClubHouse(call);
            // Only an open application passes; a member has to use the quit request instead.
            if (house.Self is not ClanMemberDB self || Club.IsMember(self))
                throw new GameError(WebAPIErrorCode.ClanTargetAccountIsNotApplicant, "The player has not applied, or was taken.");
            house.Leave(house.Own!, self);
            return new();
        });
        server.On<ClanQuitRequest, ClanQuitResponse>(static (call, _) =>
        {
            var (house, club, self) = Inside(call);
            // Confer is the way to hand the club over, since it makes the old president a plain
            // member, who may then quit.
            if (self.ClanSocialGrade == ClanSocialGrade.President)
                throw new GameError(WebAPIErrorCode.ClanCanNotQuit, "A president hands the club over first, or closes it.");
            house.Leave(club, self);
            return new();
        });
        server.On<ClanDismissRequest, ClanDismissResponse>(static (call, _) =>
        {
            var (house, club, _) = Leading(call);
            // The president is one of the members, so a count of 1 means nobody else is left. Open
            // applications don't hold the closing up.
            if (club.Members.Count() > 1)
                throw new GameError(WebAPIErrorCode.ClanCanNotDismiss, "There are others in the club.");
            house.Close(club);
            return new();
        });
        server.On<ClanApplicantRequest, ClanApplicantResponse>(static (call, request) =>
        {
            var (house, club, self) = Inside(call);
            if (!IsLeader(self))
                throw new GameError(WebAPIErrorCode.ClanDoesNotHavePermission, "Only leaders see who applies.");
            // Clamping keeps the cast to int from overflowing: an offset of -5 becomes 0 and a
            // huge one int.MaxValue. An offset past the end leaves nothing, which is answered with
            // null below.
            List<ClanMemberDB> asking = [.. club.Applicants.Skip((int)Math.Clamp(request.OffSet, 0, int.MaxValue)).Select(house.Show)];
            // An empty list would light the badge.
            return new() { ClanMemberDBs = asking.Count > 0 ? asking : null };
        });
        server.On<ClanPermitRequest, ClanPermitResponse>(Permit);
        server.On<ClanKickRequest, ClanKickResponse>(static (call, request) =>
        {
            var (house, club, self) = Leading(call);
            // Looks among members only; an applicant is turned away through Permit instead.
            var who = Member(club, request.MemberAccountId);
            if (who == self)
                throw new GameError(WebAPIErrorCode.ClanCanNotKick, "Nobody expels herself.");
            house.Leave(club, who);
            return new();
        });
        server.On<ClanConferRequest, ClanConferResponse>(Confer);
        server.On<ClanSettingRequest, ClanSettingResponse>(static (call, request) =>
        {
            var (house, club, _) = Leading(call);
            house.Change();
            club.Record.ClanName = CheckedName(request.ChangedClanName);
            // Line breaks turn into spaces before the length is measured, and a CR LF pair becomes
            // a single space.
            club.Record.ClanNotice = Allowed(Texts.Checked(request.ChangedNotice?.ReplaceLineEndings(" "), LongestNotice,
                WebAPIErrorCode.InvalidString));
            club.Record.ClanJoinOption = CheckedWay(request.ClanJoinOption);
            return new() { ClanDB = house.Show(club) };
        });
    }

    /// <summary>
    /// Presidents and managers see and answer applications; everything behind Leading is for the
    /// president alone.
    /// </summary>
    private static bool IsLeader(ClanMemberDB who) => who.ClanSocialGrade is ClanSocialGrade.President or ClanSocialGrade.Manager;

    /// <summary>
    /// Finds a member by account and throws if there is none, so callers need no null check.
    /// </summary>
    private static ClanMemberDB Member(Club club, long account) =>
        club.Members.FirstOrDefault(who => who.AccountId == account)
        ?? throw new GameError(WebAPIErrorCode.ClanMemberNotFound, $"The club has no member {account}.");

    /// <summary>The caller's club; an applicant has none yet.</summary>
    private static (ClubHouse House, Club Club, ClanMemberDB Self) Inside(ServerCall call)
    {
        // The house is returned along with the club, so that the handler goes on with the same
        // ClubHouse. Kick and Confer compare the member they find with Self and need both to come
        // from one house.
        var house = new ClubHouse(call);
        return house.Self is ClanMemberDB self && Club.IsMember(self) ? (house, house.Own!, self)
            : throw new GameError(WebAPIErrorCode.ClanAccountAlreadyQuitClan, "The player is in no club.");
    }

    private static (ClubHouse House, Club Club, ClanMemberDB Self) Leading(ServerCall call)
    {
        // Inside runs first, so a player without a club is told just that and not that a
        // permission is missing.
        var inside = Inside(call);
        return inside.Self.ClanSocialGrade == ClanSocialGrade.President ? inside
            : throw new GameError(WebAPIErrorCode.ClanDoesNotHavePermission, "Only the president may do it.");
    }

    private static string CheckedName(string? name)
    {
        // Emptiness is tested on what Texts.Checked returns and not on the raw input; the word
        // check comes last.
        var checkedName = Texts.Checked(name, LongestName, WebAPIErrorCode.ClanNameWithInvalidLength);
        return checkedName.Length == 0 ? throw new GameError(WebAPIErrorCode.ClanNameEmptyString, "A club has a name.")
            : Allowed(checkedName);
    }

    /// <summary>
    /// Returns the text unchanged if the word lists let it pass. Otherwise the service's own error
    /// code and reason go to the client.
    /// </summary>
    private static string Allowed(string text) =>
        ProhibitedWordService.IsAllowed(text, ProhibitedWordService.BlackList, ProhibitedWordService.WhiteList, null, out var error,
            out var reason) ? text : throw new GameError(error, reason);

    /// <summary>
    /// ClanJoinOption.All serves Search as a filter but can't be stored as a club's setting; it is
    /// refused here like any other value.
    /// </summary>
    private static ClanJoinOption CheckedWay(ClanJoinOption way) => way is ClanJoinOption.Free or ClanJoinOption.Permission ? way
        : throw new GameError(WebAPIErrorCode.ClanCannotChangeJoinOption, "That is no way into a club.");

    private static ClanLobbyResponse Visit(ServerCall call, ClanLobbyRequest request)
    {
        var house = new ClubHouse(call);
        if (house.Own is not Club club)
            return new()
            {
                AccountClanMemberDB = house.ShowSelf(),
                DefaultExposedClanDBs = [.. house.All.Take(ClubsShown).Select(house.Show)],
            };
        // Runs before the answer is built, so the member data shown already holds today's visit.
        Welcome(call, house);
        return new()
        {
            AccountClanDB = house.Show(club),
            AccountClanMemberDB = house.ShowSelf(),
            ClanMemberDBs = house.ShowMembers(club),
            IrcConfig = house.Invite(),
        };
    }

    /// <summary>The first visit of a game day brings a letter. The client takes any letter of this call for that one.</summary>
    private static void Welcome(ServerCall call, ClubHouse house)
    {
        // Applicants get no letter. After the first visit LastLoginDate lies on today, so a later
        // lobby visit or join on the same day stops here.
        if (house.Self is not ClanMemberDB self || !Club.IsMember(self) || TimeService.IsSameDay(self.LastLoginDate, call.Now))
            return;
        house.Change();
        self.LastLoginDate = call.Now;
        self.AttendanceCount++;
        call.Did(MissionCompleteConditionType.Reset_ClanLogin);
        // Without a configured reward no letter is sent, but the visit and the mission have been
        // counted above.
        if (DataManager.Need<ClanData>().TryGetReward(ClanRewardType.Attendance, EchelonType.None, out var rewards))
            call.Send(MailType.ClanAttendance, [.. rewards!]);
    }

    private static List<ClanDB> Search(ServerCall call, ClanSearchRequest request)
    {
        var house = new ClubHouse(call);
        var name = request.SearchString?.Trim() ?? "";
        // A missing or blank code filters nothing, and neither does a blank name. The code must
        // equal the club's id written as plain digits: for club 17, "17" matches but "017"
        // doesn't.
        var code = request.ClanUniqueCode?.Trim() ?? "";
        // A club has to pass all three filters. Full clubs are listed too, unlike in the automatic
        // join.
        return
        [
            .. house.All.Where(club => request.ClanJoinOption == ClanJoinOption.All || club.Record.ClanJoinOption == request.ClanJoinOption)
                .Where(club => code.Length == 0 || code == club.Record.ClanDBId.ToString(CultureInfo.InvariantCulture))
                .Where(club => club.Record.ClanName!.Contains(name, StringComparison.OrdinalIgnoreCase))
                .Take(ClubsShown).Select(house.Show),
        ];
    }

    /// <summary>
    /// Asked before founding and before joining. An open application blocks as well, so it has to
    /// be cancelled first; after that ClubHouse checks the waiting time.
    /// </summary>
    private static void CheckFree(ClubHouse house)
    {
        if (house.Own != null)
            throw new GameError(WebAPIErrorCode.ClanAccountAlreadyJoinedClan, "The player is in a club, or has applied to one.");
        house.CheckCoolOff();
    }

    private static ClanCreateResponse Found(ServerCall call, ClanCreateRequest request)
    {
        var house = new ClubHouse(call);
        CheckFree(house);
        var name = CheckedName(request.ClanNickName);
        var way = CheckedWay(request.ClanJoinOption);
        // Paid only after the player, the name and the join option have been checked, so a refused
        // request costs nothing.
        call.Ledger.Pay(DataManager.Need<ServiceActionData>().GetParcelCost(ServiceActionType.ClanCreate));
        var club = house.Add(name, way, call.Now);
        // The founder goes in directly as president, without the Ask that other players pass
        // through.
        house.Enter(club, call.Account, ClanSocialGrade.President, call.Now);
        return new() { ClanDB = house.Show(club), ClanMemberDB = house.ShowSelf() };
    }

    /// <summary>
    /// The common path of joining by id and joining automatically.
    /// </summary>
    private static Club Enter(ServerCall call, ClubHouse house, Club club)
    {
        CheckFree(house);
        house.Ask(club, call.Account, call.Now);
        // Ask may have left the player an applicant only; Welcome then returns without doing
        // anything.
        Welcome(call, house);
        return club;
    }

    private static ClanPermitResponse Permit(ServerCall call, ClanPermitRequest request)
    {
        var (house, club, self) = Inside(call);
        if (!IsLeader(self))
            throw new GameError(WebAPIErrorCode.ClanDoesNotHavePermission, "Only leaders answer an application.");
        // Searching the applicants alone makes a second answer to the same application fail, for
        // example when two leaders decide at once.
        var who = club.Applicants.FirstOrDefault(who => who.AccountId == request.ApplicantAccountId)
            ?? throw new GameError(WebAPIErrorCode.ClanTargetAccountIsNotApplicant, "That application was taken back, or answered.");
        if (request.IsPerMit)
            house.Admit(club, who);
        else
            house.Leave(club, who);
        // The entry found above is still at hand after Leave, so a refused applicant can be shown
        // as well.
        return new() { ClanDB = house.Show(club), ClanMemberDB = house.Show(who) };
    }

    private static ClanConferResponse Confer(ServerCall call, ClanConferRequest request)
    {
        var (house, club, self) = Leading(call);
        var who = Member(club, request.MemberAccountId);
        // Refused are a change to one's own grade, a grade the member already has, and anything
        // but the three grades of a member.
        var grade = request.ConferingGrade;
        if (who == self || who.ClanSocialGrade == grade
            || grade is not (ClanSocialGrade.President or ClanSocialGrade.Manager or ClanSocialGrade.Member))
            throw new GameError(WebAPIErrorCode.ClanChangeMemberGradeFailed, $"The member can't become {grade}.");
        if (grade == ClanSocialGrade.Manager)
        {
            // Managers answer applications, and here are none.
            if (club.Record.ClanJoinOption == ClanJoinOption.Free)
                throw new GameError(WebAPIErrorCode.ClanChangeMemberGradeFailed, "A club that takes everybody has no managers.");
            // The member in question can't be among those counted, since a manager who is to
            // become manager was refused above. With two managers, one has to be given another
            // grade before a third can follow.
            if (club.Members.Count(static member => member.ClanSocialGrade == ClanSocialGrade.Manager) >= MostManagers)
                throw new GameError(WebAPIErrorCode.ClanExceedConferCountLimit, $"A club has {MostManagers} managers.");
        }
        house.Grade(who, grade);
        // Handing over the presidency takes two steps: the other member is raised first, then the
        // caller becomes a plain member, so one president remains.
        if (grade == ClanSocialGrade.President)
            house.Grade(self, ClanSocialGrade.Member);
        // The club is told of a new manager or president, but not when somebody becomes a plain
        // member again.
        if (grade != ClanSocialGrade.Member)
            house.Tell(club, IrcNoticeType.Confer, who);
        // Built after the grades have changed, so after a handover AccountClanMemberDB shows the
        // caller as a plain member.
        return new()
        {
            ClanDB = house.Show(club),
            ClanMemberDB = house.Show(who),
            AccountClanMemberDB = house.ShowSelf(),
            ClanMemberDescriptionDB = house.Describe(who),
        };
    }
}
