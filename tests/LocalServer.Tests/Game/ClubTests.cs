/*
 * Plays the life of a club from outside: joining, applying, founding, handing over, and lending
 * students for gold. Each test sends requests through one Guest and moves guest.Now by hand, as
 * waits, attendance, applicants and rent all depend on that clock. Guest.Ask gives the answer to
 * look at, while Guest.Refusal gives the error code of a request that should fail. The steps
 * within a test build on each other, so their order matters.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Clubs, and students that are lent, by calls alone.</summary>
public sealed class ClubTests : IDisposable
{
    /// <summary>
    /// The ids of the three clubs that exist from the start, and the gems it costs to found one.
    /// </summary>
    private const long Walkers = 1, Lighthouse = 2, Full = 3, Price = 300;

    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    /// <summary>
    /// Not a mere look: entering the lobby also takes the attendance of the day, so it changes what
    /// Badges returns afterwards.
    /// </summary>
    private ClanLobbyResponse Visit() => guest.Ask<ClanLobbyResponse>(new ClanLobbyRequest());

    /// <summary>
    /// Masks out other flags, such as new mail, so that a test can compare the result exactly.
    /// </summary>
    private ServerNotificationFlag Badges() => guest.Ask<ClanCheckResponse>(new ClanCheckRequest()).ServerNotification
        & (ServerNotificationFlag.HasClanApplicant | ServerNotificationFlag.CanReceiveClanAttendanceReward);

    [Fact]
    public void A_newcomer_finds_a_club_visits_it_each_day_and_waits_before_the_next()
    {
        var street = Visit();
        // Without a club there is still a member record, though no club record.
        Assert.Null(street.AccountClanDB);
        Assert.Equal([8, 12, 15], street.DefaultExposedClanDBs!.Select(static club => club.ClanMemberCount));
        Assert.NotNull(street.AccountClanMemberDB);
        Assert.Equal([Lighthouse], guest.Ask<ClanSearchResponse>(new ClanSearchRequest { ClanJoinOption = ClanJoinOption.Permission })
            .ClanDBs!.Select(static club => club.ClanDBId));
        Assert.Equal([Full], guest.Ask<ClanSearchResponse>(new ClanSearchRequest
        {
            SearchString = "tide",
            ClanJoinOption = ClanJoinOption.All
        }).ClanDBs!.Select(static club => club.ClanDBId));
        // A full club refuses with this code, odd as it reads.
        Assert.Equal(WebAPIErrorCode.CouchbaseRollBackFailed, guest.Refusal(new ClanJoinRequest { ClanDBId = Full }));

        // Walkers had 8 members in the list above, so the newcomer makes 9.
        var joined = guest.Ask<ClanAutoJoinResponse>(new ClanAutoJoinRequest());
        Assert.Equal((Walkers, 9, ClanSocialGrade.Member),
            (joined.ClanDB!.ClanDBId, joined.ClanDB.ClanMemberCount, joined.ClanMemberDB!.ClanSocialGrade));
        Assert.True(joined.IrcConfig!.IsValid);
        Assert.True(joined.ServerNotification.HasFlag(ServerNotificationFlag.NewMailArrived));
        // On the day of joining the lobby brings no further mail; the next day's first visit does.
        Assert.False(Visit().ServerNotification.HasFlag(ServerNotificationFlag.NewMailArrived));
        guest.Now = guest.Now.AddDays(1);
        Assert.Equal(ServerNotificationFlag.CanReceiveClanAttendanceReward, Badges());
        var next = Visit();
        Assert.True(next.ServerNotification.HasFlag(ServerNotificationFlag.NewMailArrived));
        // The day of joining counts as the first attendance and this visit as the second.
        Assert.Equal((2, 9), (next.AccountClanMemberDB!.AttendanceCount, next.ClanMemberDBs!.Count));
        Assert.Equal(ServerNotificationFlag.None, Badges());

        // Each of these belongs to a higher grade than Member. The kick and the conferral name a
        // real member, so that the refusal is about the grade and not the target.
        foreach (var forbidden in new RequestPacket[]
        {
            new ClanSettingRequest { ChangedClanName = "x" }, new ClanDismissRequest(), new ClanApplicantRequest(),
            new ClanKickRequest { MemberAccountId = next.ClanMemberDBs[0].AccountId },
            new ClanConferRequest { MemberAccountId = next.ClanMemberDBs[0].AccountId, ConferingGrade = ClanSocialGrade.Member },
        })
            Assert.Equal(WebAPIErrorCode.ClanDoesNotHavePermission, guest.Refusal(forbidden));
        guest.Send(new ClanQuitRequest());
        // Quitting stamps the member record with the current time. A return is refused at that
        // moment and allowed when exactly 24 hours have passed.
        Assert.Equal(guest.Now, Visit().AccountClanMemberDB!.SocialGradeUpdateTime);
        Assert.Equal(WebAPIErrorCode.ClanRejoinCoolOff, guest.Refusal(new ClanJoinRequest { ClanDBId = Walkers }));
        guest.Now = guest.Now.AddHours(24);
        guest.Send(new ClanJoinRequest { ClanDBId = Walkers });
    }

    [Fact]
    public void Some_clubs_think_about_an_application()
    {
        // An applicant isn't counted, so the club stays at 12, and gets no chat connection yet.
        var asked = guest.Ask<ClanJoinResponse>(new ClanJoinRequest { ClanDBId = Lighthouse });
        Assert.Equal((ClanSocialGrade.Applicant, 12), (asked.ClanMemberDB!.ClanSocialGrade, asked.ClanDB!.ClanMemberCount));
        Assert.Null(asked.IrcConfig);
        guest.Send(new ClanCancelApplyRequest());
        Assert.Null(Visit().AccountClanDB);
        guest.Send(new ClanJoinRequest { ClanDBId = Lighthouse });
        // Ten minutes after the second application it has been accepted, without any request in
        // between.
        guest.Now = guest.Now.AddMinutes(10);
        Assert.Equal(ClanSocialGrade.Member, Visit().AccountClanMemberDB!.ClanSocialGrade);
        // Once she is a member there is no application left to cancel; which error says so is left
        // open.
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(new ClanCancelApplyRequest()));
    }

    [Fact]
    public void A_club_is_founded_takes_two_loses_one_and_is_handed_over()
    {
        // A name of blanks counts as empty, and 13 characters are one too many.
        foreach (var (name, error) in new[]
        {
            (" ", WebAPIErrorCode.ClanNameEmptyString), (new string('x', 13), WebAPIErrorCode.ClanNameWithInvalidLength),
        })
            Assert.Equal(error, guest.Refusal(new ClanCreateRequest { ClanNickName = name }));
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.GemBonus, Price);
        // Read after the gift, so the difference below is the price alone.
        var gems = guest.Purse.CurrencyDict[CurrencyTypes.GemBonus];
        // Brackets, a comma and Korean letters must come back as they were typed.
        var club = guest.Ask<ClanCreateResponse>(new ClanCreateRequest { ClanNickName = "[b], 물결" });
        Assert.Equal(gems - Price, club.AccountCurrencyDB!.CurrencyDict[CurrencyTypes.GemBonus]);
        Assert.Equal("[b], 물결", Visit().AccountClanDB!.ClanName);
        // The line break in the notice comes back as a space.
        guest.Send(new ClanSettingRequest { ChangedClanName = "Mine", ChangedNotice = "a\nb", ClanJoinOption = ClanJoinOption.Permission });
        Assert.Equal(("Mine", "a b"), (Visit().AccountClanDB!.ClanName, Visit().AccountClanDB!.ClanNotice));

        // Nobody has applied at the moment of founding, and the list is then null rather than
        // empty.
        Assert.Null(guest.Ask<ClanApplicantResponse>(new ClanApplicantRequest()).ClanMemberDBs);
        // 25 hours bring two applicants and also a new day of attendance, hence both badges.
        guest.Now = guest.Now.AddHours(25);
        Assert.Equal(ServerNotificationFlag.HasClanApplicant | ServerNotificationFlag.CanReceiveClanAttendanceReward, Badges());
        var asking = guest.Ask<ClanApplicantResponse>(new ClanApplicantRequest()).ClanMemberDBs!;
        Assert.Equal(2, asking.Count);
        foreach (var who in asking)
            guest.Send(new ClanPermitRequest { ApplicantAccountId = who.AccountId, IsPerMit = true });
        // The first permit has turned the applicant into a member, so a second one finds no
        // application.
        Assert.Equal(WebAPIErrorCode.ClanTargetAccountIsNotApplicant,
            guest.Refusal(new ClanPermitRequest { ApplicantAccountId = asking[0].AccountId, IsPerMit = true }));

        // The answer carries both the member who was raised and the founder, who remains
        // President.
        var manager = guest.Ask<ClanConferResponse>(new ClanConferRequest
        {
            MemberAccountId = asking[0].AccountId,
            ConferingGrade = ClanSocialGrade.Manager
        });
        Assert.Equal((ClanSocialGrade.Manager, ClanSocialGrade.President),
            (manager.ClanMemberDB!.ClanSocialGrade, manager.AccountClanMemberDB!.ClanSocialGrade));
        Assert.NotNull(manager.ClanMemberDescriptionDB!.Comment);
        guest.Send(new ClanKickRequest { MemberAccountId = asking[1].AccountId });
        // The kick leaves two, listed with the President first.
        Assert.Equal([ClanSocialGrade.President, ClanSocialGrade.Manager],
            Visit().ClanMemberDBs!.Select(static member => member.ClanSocialGrade));

        // As long as another member is there, the President can neither close the club nor leave
        // it. She has to hand over her grade first, which makes the same ClanQuitRequest succeed
        // below.
        Assert.Equal(WebAPIErrorCode.ClanCanNotDismiss, guest.Refusal(new ClanDismissRequest()));
        Assert.Equal(WebAPIErrorCode.ClanCanNotQuit, guest.Refusal(new ClanQuitRequest()));
        guest.Send(new ClanConferRequest { MemberAccountId = asking[0].AccountId, ConferingGrade = ClanSocialGrade.President });
        guest.Send(new ClanQuitRequest());
        // The club outlives its founder, with the former manager as its single member and
        // President.
        var left = guest.Ask<ClanMemberListResponse>(new ClanMemberListRequest { ClanDBId = club.ClanDB!.ClanDBId });
        Assert.Equal((1, asking[0].AccountNickName), (left.ClanDB!.ClanMemberCount, left.ClanDB.ClanPresidentNickName));
    }

    [Fact]
    public void A_lent_student_earns_what_the_slot_shows()
    {
        var students = guest.Students;
        // Puts a student into a raid slot. The answer also settles the loan that was there before,
        // if there was one.
        ClanSetAssistResponse Lend(int slot, long who) => guest.Ask<ClanSetAssistResponse>(new ClanSetAssistRequest
        {
            EchelonType = EchelonType.Raid,
            SlotNumber = slot,
            CharacterDBId = who
        });
        WebAPIErrorCode Refusal(int slot, long who) => guest.Refusal(new ClanSetAssistRequest
        {
            EchelonType = EchelonType.Raid,
            SlotNumber = slot,
            CharacterDBId = who
        });
        // The slot was empty, so there is nothing to settle.
        Assert.Null(Lend(0, students[0].ServerId).RewardInfo);
        // One rule for each line: a student can't fill two slots, a slot can't change hands right
        // away, slot 2 is out of range here, and the student must exist.
        Assert.Equal(WebAPIErrorCode.ClanAssistCharacterAlreadyDeployed, Refusal(1, students[0].ServerId));
        Assert.Equal(WebAPIErrorCode.ClanAssistCoolTime, Refusal(0, students[1].ServerId));
        Assert.Equal(WebAPIErrorCode.ClanAssistNotValidUse, Refusal(2, students[1].ServerId));
        Assert.Equal(WebAPIErrorCode.CharacterNotFound, Refusal(1, -5));

        // 48 and a half hours, of which only the 48 full ones pay.
        guest.Now = guest.Now.AddDays(2).AddMinutes(30);
        var slot = guest.Ask<ClanMyAssistListResponse>(new ClanMyAssistListRequest()).ClanAssistSlotDBs!.Single();
        Assert.InRange(slot.TotalRentCount, 1, 6);
        var gold = guest.Gold;
        // Student 0 empties the slot and settles it. Time pays 48 * 40 = 1920 gold and each rent
        // 300, so with three rents it would be 1920 + 900 = 2820.
        var settled = Lend(0, 0);
        Assert.Equal((48 * 40, slot.TotalRentCount * 300), (settled.RewardInfo!.CumultativeRewardParcels!.Single().Amount,
            settled.RewardInfo.RentRewardParcels!.Single().Amount));
        Assert.Equal(gold + 48 * 40 + slot.TotalRentCount * 300, guest.Gold);
        Assert.Empty(guest.Ask<ClanMyAssistListResponse>(new ClanMyAssistListRequest()).ClanAssistSlotDBs!);
        // Emptying an empty slot is accepted but pays nothing a second time.
        Assert.Null(Lend(0, 0).RewardInfo);
    }
}
