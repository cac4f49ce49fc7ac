/*
 * Serves the messenger screen and the meetings with students out of two books of the player:
 * Messenger, with an outline for each student and the replies chosen, and Academy, with the
 * meetings attended. Register binds the handlers. Read moves a student's outline forward and
 * stores a reply, while Meet records a meeting and then calls Arrive, which looks for messages
 * that the meeting unlocked. Arrive is internal so that code outside this class can report its own
 * news about a student. A book is fetched with call.Read for looking and announced with
 * call.Change before it is altered.
 */
namespace Zorv.LocalServer;

/// <summary>What students write, how far it was read, and meetings that come of it.</summary>
internal static class MessengerCalls
{
    public static void Register(GameServer server)
    {
        server.On<ChirrupOutLineRequest, ChirrupOutLineResponse>(static (call, _) => new()
        {
            ChirrupOutLineDBs = call.Read(Books.Messenger).OutLines,
            FavorScheduleRecords = Meetings(call),
        });
        // A student without an outline gets null here, while the choices are then simply an empty
        // list.
        server.On<ChirrupMessageListRequest, ChirrupMessageListResponse>(static (call, request) => new()
        {
            ChirrupOutLineDB = call.Read(Books.Messenger).OutLines.Find(line => line.CharacterDBId == request.CharacterDBId),
            ChirrupChoiceDBs = ChoicesOf(call, request.CharacterDBId),
        });
        server.On<ChirrupReadRequest, ChirrupReadResponse>(Read);
        server.On<ChirrupFavorScheduleRequest, ChirrupFavorScheduleResponse>(Meet);
    }

    /// <summary>
    /// The service may return null, which becomes an empty dictionary so that the client gets a
    /// collection either way.
    /// </summary>
    private static Dictionary<long, List<long>> Meetings(ServerCall call) =>
        AcademyService.FavorScheduleRecordsByGroup(call.Read(Books.Academy).Favours) ?? [];

    /// <summary>
    /// FindAll builds a new list, so a choice added to the book later doesn't show up in a result
    /// fetched earlier.
    /// </summary>
    private static List<ChirrupChoiceDB> ChoicesOf(ServerCall call, long student) =>
        call.Read(Books.Messenger).Choices.FindAll(choice => choice.CharacterDBId == student);

    /// <summary>A new student, a higher bond or a meeting may bring something to read.</summary>
    internal static void Arrive(ServerCall call, CharacterDB student, Predicate<AcademyMessageData> isNews)
    {
        // This list is read before call.Change and added to after it, which relies on both working
        // on the same book.
        var lines = call.Read(Books.Messenger).OutLines;
        var line = lines.Find(line => line.CharacterDBId == student.ServerId);
        var attended = call.Read(Books.Academy).Favours.ConvertAll(static meeting => meeting.ScheduleUniqueId);
        var choices = ChoicesOf(call, student.ServerId);
        // Null means there is nothing to tell, and the book then isn't marked as changed. A result
        // is added below only if the student had no outline, as a known one already stands in the
        // list.
        if (ChirrupDBService.Arrive(line, student, attended, choices, call.Now, isNews) is not ChirrupOutLineDB told)
            return;
        call.Change(Books.Messenger);
        if (line == null)
            lines.Add(told);
    }

    private static ChirrupReadResponse Read(ServerCall call, ChirrupReadRequest request)
    {
        var student = call.Ledger.Character(request.CharacterDBId);
        var group = DataManager.Need<AcademyData>().FindMessageGroups(request.LastReadMessageGroupId);
        // The first message speaks for the whole group: if it belongs to another student, the
        // group is refused.
        if (group == null || group[0].CharacterId != student.UniqueId)
            throw new GameError(WebAPIErrorCode.AcademyMessageCanNotSend,
                $"The student {student.UniqueId} never wrote {request.LastReadMessageGroupId}.");
        var book = call.Read(Books.Messenger);
        var line = book.OutLines.Find(line => line.CharacterDBId == student.ServerId);
        var choices = ChoicesOf(call, student.ServerId);
        // Without an outline the last group counts as 0, so every positive id is checked as a new
        // arrival.
        var last = line?.LatestMessageGroupId ?? 0;
        // Only what has arrived can be read, and nothing is unread again.
        var attended = call.Read(Books.Academy).Favours.ConvertAll(static meeting => meeting.ScheduleUniqueId);
        // Ids up to the last one read skip this check. With last at 120, a request for 110 passes
        // and the outline stays at 120, while 130 must be among the new arrivals. A null list of
        // arrivals refuses it too.
        if (request.LastReadMessageGroupId > last
            && ChirrupDBService.CalcNewArrivalMessageGroupIds(last, student, attended,
                choices)?.Contains(request.LastReadMessageGroupId) != true)
            throw new GameError(WebAPIErrorCode.AcademyMessageCanNotSend,
                $"The messages {request.LastReadMessageGroupId} haven't arrived yet.");
        call.Change(Books.Messenger);
        if (line == null)
            book.OutLines.Add(line = new ChirrupOutLineDB { CharacterDBId = student.ServerId, CharacterId = student.UniqueId });
        // The reply belongs to the group that was read last.
        if (request.LastReadMessageGroupId > last)
            line.ChosenMessageId = null;
        line.LatestMessageGroupId = Math.Max(last, request.LastReadMessageGroupId);
        line.LastUpdateDate = call.Now;
        // The first reply to a group stands: another one is ignored without an error. As a request
        // may repeat the last group's id, the reply can follow in a later request than the
        // reading.
        if (request.ChosenMessageId is long chosen && !choices.Exists(choice => choice.MessageGroupId == request.LastReadMessageGroupId))
        {
            // The chosen id must belong to this very group and be marked as an answer there, not
            // merely exist.
            if (!group.Exists(message => message.MessageId == chosen && message.MessageCondition == AcademyMessageConditions.Answer))
                throw new GameError(WebAPIErrorCode.AcademyMessageCanNotSend,
                    $"{chosen} is no answer to {request.LastReadMessageGroupId}.");
            line.ChosenMessageId = chosen;
            book.Choices.Add(new ChirrupChoiceDB
            {
                CharacterDBId = student.ServerId,
                MessageGroupId = request.LastReadMessageGroupId,
                ChosenMessageId = chosen,
                ChosenDate = call.Now
            });
        }
        // The choices are fetched again, because the list from above lacks a reply that was just
        // added.
        return new() { ChirrupOutLineDB = line, ChirrupChoiceDBs = ChoicesOf(call, student.ServerId) };
    }

    private static ChirrupFavorScheduleResponse Meet(ServerCall call, ChirrupFavorScheduleRequest request)
    {
        var data = DataManager.Need<AcademyData>();
        var schedule = data.FindFavorScheduleData(request.ScheduleId)
            ?? throw new GameError(WebAPIErrorCode.AcademyScheduleTableNotFound, $"There is no meeting {request.ScheduleId}.");
        var attended = call.Read(Books.Academy).Favours;
        if (AcademyService.IsAlreadyAttendedFavorSchedule(attended, schedule))
            throw new GameError(WebAPIErrorCode.AcademyAlreadyAttendedFavorSchedule, $"The meeting {schedule.Id} has taken place.");
        // Meetings of a group are attended in order. If the first of three has taken place, the
        // second is next, and asking for the third fails below. First finds at least the requested
        // meeting, which is known to be unattended, as long as the group lists it.
        var next = data.FavorSchedulesByGroupId[schedule.ScheduleGroupId].OrderBy(static one => one.OrderInGroup)
            .First(one => !AcademyService.IsAlreadyAttendedFavorSchedule(attended, one));
        var student = call.Read(Books.Characters).Find(student => student.UniqueId == schedule.CharacterId);
        // A bond rank equal to the required one is enough. A student the player doesn't have is
        // refused with the same error as a wrong turn.
        if (next.Id != schedule.Id || student == null || student.FavorRank < schedule.FavorRank)
            throw new GameError(WebAPIErrorCode.AcademyScheduleCanNotAttend, $"The meeting {schedule.Id} isn't due yet.");
        call.Change(Books.Academy).Favours.Add(new AcademyScheduleDB
        {
            AccountServerId = call.Account,
            ScheduleUniqueId = schedule.Id,
            ScheduleGroupId = schedule.ScheduleGroupId,
            LastUpdateDate = call.Now,
            CompleteCount = 1,
        });
        // This must follow the Add above: Arrive builds its list of attended meetings from the
        // book, and messages that depend on this meeting would otherwise be missed.
        Arrive(call, student, ChirrupDBService.OfMeeting(schedule.Id));
        call.Ledger.Give(schedule.Rewards);
        call.Did(MissionCompleteConditionType.Reset_CompleteFavorSchedule);
        call.Did(MissionCompleteConditionType.Reset_CompleteFavorScheduleAtSpecificCharacter, 1, schedule.CharacterId);
        return new() { FavorScheduleRecords = Meetings(call) };
    }
}
