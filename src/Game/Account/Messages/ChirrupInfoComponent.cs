/*
 * Holds the messenger's state per character and builds each conversation from what the server has
 * said. The Sync methods store outlines, choices and schedule records, and BuildHistories restores
 * the groups up to the latest one read, then lets AddNewArrivals append what has come since.
 * OnFeedbackFinish carries a conversation on when a typed message is done, and RefreshReserved
 * rebuilds those that were held back. Most questions are answered from the built histories, so
 * they show the state of the last build.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>The messenger: what each character has written, and what the player has read and answered.</summary>
public sealed partial class ChirrupInfoComponent : IAccountPart
{
    /// <summary>
    /// By the character's ServerId, like the other maps here. An outline knows the latest group
    /// read and the last reply.
    /// </summary>
    private readonly Dictionary<long, ChirrupOutLineDB> chirrupOutlines = [];
    /// <summary>
    /// A key exists only after the server has sent the choices. NeedToSync relies on that, so an
    /// empty list counts as known.
    /// </summary>
    private readonly Dictionary<long, List<ChirrupChoiceDB>> chirrupChoices = [];
    /// <summary>
    /// In order of the conversation: the restored groups first, then the arrivals. Code here takes
    /// the last entry as the newest.
    /// </summary>
    private readonly Dictionary<long, List<ChirrupHistory>> chirrupHistories = [];
    /// <summary>
    /// Characters built with stopBeforeFavorRank, each once, to be built again by RefreshReserved.
    /// </summary>
    private readonly List<long> reservedCharacterServerIds = [];

    /// <summary>Attended favour schedules by their group.</summary>
    public Dictionary<long, List<long>>? FavorScheduleRecords { get; private set; }

    /// <summary>
    /// Leaves the unsent read positions and the current meeting alone; Forget drops those too.
    /// </summary>
    public void Initialize()
    {
        chirrupOutlines.Clear();
        chirrupChoices.Clear();
        chirrupHistories.Clear();
        reservedCharacterServerIds.Clear();
        FavorScheduleRecords = null;
    }

    /// <summary>Also the notices that wait to be sent: they would be sent for the account that enters.</summary>
    public void Forget()
    {
        Initialize();
        syncCache.Clear();
        ScheduleInfoCache = default;
        ClearAttendResultCache();
    }

    // What the server says.

    public void SyncChirrupOutlines(Dictionary<long, List<long>>? favorScheduleRecords, List<ChirrupOutLineDB>? outlines)
    {
        // Set before the rebuild, because the arrivals and the check for a due meeting both read
        // it.
        FavorScheduleRecords = favorScheduleRecords;
        chirrupOutlines.Clear();
        foreach (var outline in outlines ?? [])
            chirrupOutlines[outline.CharacterDBId] = outline;
        // Goes through all owned characters, not just those with an outline, so that one who has
        // never written can have her first message arrive.
        foreach (var character in ZorvAccount.Instance.CharacterInventory.All)
            BuildHistories(character.ServerId, false);
    }

    public void SyncFavorRecords(Dictionary<long, List<long>>? favorScheduleRecords) => FavorScheduleRecords = favorScheduleRecords;

    public void SyncChirrupChoices(long serverId, ChirrupOutLineDB? outlineDB, List<ChirrupChoiceDB>? choices, bool stopBeforeFavorRank)
    {
        // A null part was not sent and leaves what is stored. Both are stored before the build,
        // which reads them.
        if (outlineDB != null)
            chirrupOutlines[serverId] = outlineDB;
        if (choices != null)
            chirrupChoices[serverId] = choices;
        BuildHistories(serverId, stopBeforeFavorRank);
    }

    // The conversation.

    /// <summary>While the player reads, what a higher favour brings waits until the messenger is closed.</summary>
    public void BuildHistories(long serverId, bool stopBeforeFavorRank)
    {
        // Removed before the lookup, so a character that is no longer owned keeps no conversation.
        chirrupHistories.Remove(serverId);
        if (ZorvAccount.Instance.CharacterInventory.Find(serverId) is not CharacterObject character)
            return;
        if (stopBeforeFavorRank && !reservedCharacterServerIds.Contains(serverId))
            reservedCharacterServerIds.Add(serverId);
        var outline = chirrupOutlines.GetValueOrDefault(serverId);
        // 0 stands for nothing read yet.
        var latest = outline?.LatestMessageGroupId ?? 0;
        var choices = ChoicesOf(serverId);
        List<ChirrupHistory> histories = [.. (ChirrupDBService.RestoreMessageGroupHistory(latest, character.DB, choices) ?? [])
            .Select(group => new ChirrupHistory
        {
            ServerId = serverId,
            MessageGroupId = group,
            IsRead = true,
            ChosenMessageId = choices?.Find(choice => choice.MessageGroupId == group)?.ChosenMessageId ?? 0,
        })];
        // Must be stored before AddNewArrivals, which appends to the list it finds under this key.
        chirrupHistories[serverId] = histories;
        // Only the group that the outline names as latest can still call for the player; the
        // earlier ones keep a count of 0.
        if (outline != null && histories.Count > 0 && histories[^1].MessageGroupId == latest)
            FinishLastRead(histories[^1], outline);
        AddNewArrivals(character, latest, stopBeforeFavorRank);
    }

    /// <summary>
    /// Makes a list of one choice out of the outline, so that restoring works the same with partial
    /// knowledge. Null when there is no outline or no reply in it.
    /// </summary>
    private static List<ChirrupChoiceDB>? LastChoice(ChirrupOutLineDB? outline) => outline?.ChosenMessageId is not long chosen ? null
        : [new() { CharacterDBId = outline.CharacterDBId, MessageGroupId = outline.LatestMessageGroupId, ChosenMessageId = chosen }];

    /// <summary>A student's thread becomes the newest when she has written, at the same moment as for the server.</summary>
    public void Arrive(long serverId, Predicate<AcademyMessageData> isNews)
    {
        if (ZorvAccount.Instance.CharacterInventory.Find(serverId) is not CharacterObject character)
            return;
        // May be null for a character who hasn't written yet. Only the outline is replaced, and
        // only if the service returns one; the histories wait for the next build.
        var outline = chirrupOutlines.GetValueOrDefault(serverId);
        if (ChirrupDBService.Arrive(outline, character.DB, AttendedBy(character), ChoicesOf(serverId),
            ClientTimeWatch.Instance.LastSyncedServerTime, isNews) is ChirrupOutLineDB told)
            chirrupOutlines[serverId] = told;
    }

    private List<long>? AttendedBy(CharacterObject character)
    {
        // Her first schedule row names the group, which relies on her schedules sharing one.
        // Without any row, group 0 is looked up.
        var group = DataManager.Need<AcademyData>().FavorSchedules.FirstOrDefault(schedule => schedule.CharacterId == character.UniqueId);
        return FavorScheduleRecords?.GetValueOrDefault(group?.ScheduleGroupId ?? 0);
    }

    /// <summary>Until the conversation is opened only the last reply is known.</summary>
    private List<ChirrupChoiceDB>? ChoicesOf(long serverId) =>
        chirrupChoices.GetValueOrDefault(serverId) ?? LastChoice(chirrupOutlines.GetValueOrDefault(serverId));

    private void FinishLastRead(ChirrupHistory last, ChirrupOutLineDB outline)
    {
        // A choice restored from the list wins; the outline's reply only fills in a 0.
        last.NewMessageCount = CallsOf(last);
        if (last.ChosenMessageId == 0)
            last.ChosenMessageId = outline.ChosenMessageId ?? 0;
    }

    /// <summary>A group that was read still calls for the player when it waits for an answer or for a meeting.</summary>
    private int CallsOf(ChirrupHistory last)
    {
        var academy = DataManager.Need<AcademyData>();
        if (academy.FindMessageGroups(last.MessageGroupId) is not { Count: > 0 } messages)
            return 0;
        // The next group is read from the first message, the meeting from the last one. If both an
        // answer and a meeting are due, the result is still 1, and an unknown group gives 0.
        var isAnswerDue = academy.FindMessageGroups(messages[0].NextGroupId) is [{ MessageCondition: AcademyMessageConditions.Answer }, ..];
        var isMeetingDue = academy.FindFavorScheduleData(messages[^1].FavorScheduleId) is AcademyFavorScheduleData schedule
            && !HaveAttendedFavorSchedule(schedule.ScheduleGroupId, schedule.Id);
        return isAnswerDue || isMeetingDue ? 1 : 0;
    }

    private void AddNewArrivals(CharacterObject character, long latest, bool stopBeforeFavorRank)
    {
        var academy = DataManager.Need<AcademyData>();
        var serverId = character.ServerId;
        var arrived = ChirrupDBService.CalcNewArrivalMessageGroupIds(latest, character.DB, AttendedBy(character), ChoicesOf(serverId)) ?? [];
        // Holding back needs the messenger to be open as well; with it closed, rank messages are
        // added even if the caller asked to stop.
        var isHeldBack = stopBeforeFavorRank && UIManager.Instance.IsOpened<UIAcademyMessanger>();
        foreach (var (group, i) in arrived.Select(static (group, i) => (group, i)))
        {
            if (academy.FindMessageGroups(group) is not { Count: > 0 } messages)
                continue;
            // Stopping here also keeps back everything after this group, so the conversation has
            // no gaps. If a question and its answer group arrive, the answer is last and is left
            // out; if another group follows the answer, the answer is added like the rest.
            var condition = messages[0].MessageCondition;
            // The last answers are offered by the question, not sent.
            if ((isHeldBack && condition == AcademyMessageConditions.FavorRankUp)
                || (condition == AcademyMessageConditions.Answer && i == arrived.Count - 1))
                return;
            // One typed message anywhere in the group makes it count as 1, as an answer does.
            // Otherwise a group of three messages counts as 3.
            var isTyping = messages.Exists(static message => message.FeedbackTimeMilliesec > 0);
            chirrupHistories[serverId].Add(new()
            {
                ServerId = serverId,
                MessageGroupId = group,
                IsFeedBack = messages[0].FeedbackTimeMilliesec > 0,
                NewMessageCount = isTyping || condition == AcademyMessageConditions.Answer ? 1 : messages.Count,
            });
            // What follows a typed group is added by OnFeedbackFinish, which continues from that
            // group.
            if (isTyping)
                return;
        }
    }

    public void OnFeedbackFinish(long serverId)
    {
        if (!TryGetHistories(serverId, out var histories) || histories.Count == 0
            || ZorvAccount.Instance.CharacterInventory.Find(serverId) is not CharacterObject character)
            return;
        // AddNewArrivals appends to this same list, so the count before it tells whether anything
        // came.
        var before = histories.Count;
        // The typed group is settled before the next ones are added, because afterwards it may no
        // longer be the last entry.
        histories[^1].IsRead = true;
        histories[^1].NewMessageCount = CallsOf(histories[^1]);
        // Continues from the group just finished rather than from the outline, which may still
        // name an earlier one.
        AddNewArrivals(character, histories[^1].MessageGroupId, true);
        if (histories.Count > before)
            UIManager.Instance.GetOpened<UIAcademyMessanger>()?.UpdateMessageList();
        // Sent even if nothing new came, since the count of the finished group may have changed.
        MessagingSystem.Instance.QueueMessage(new ChirrupReadSyncMessage(WebAPIErrorCode.None, 0));
    }

    /// <summary>When the messenger is closed.</summary>
    public void RefreshReserved()
    {
        if (reservedCharacterServerIds.Count == 0)
            return;
        // Passing false lets the rank messages in and keeps BuildHistories from reserving the
        // character again.
        foreach (var serverId in reservedCharacterServerIds.ToList())
            BuildHistories(serverId, false);
        reservedCharacterServerIds.Clear();
        MessagingSystem.Instance.QueueMessage(new ChirrupReadSyncMessage(WebAPIErrorCode.None, 0));
    }

    // Questions.

    public bool TryGetHistories(long serverId, [NotNullWhen(true)] out List<ChirrupHistory>? histories) =>
        chirrupHistories.TryGetValue(serverId, out histories);

    public bool TryGetOutlineDB(long serverId, [NotNullWhen(true)] out ChirrupOutLineDB? outline) =>
        chirrupOutlines.TryGetValue(serverId, out outline);

    public bool TryGetChoiceDB(long serverId, [NotNullWhen(true)] out List<ChirrupChoiceDB>? choices) =>
        chirrupChoices.TryGetValue(serverId, out choices);

    public bool TryGetFavorScheduleRecords(long scheduleGroupId, [NotNullWhen(true)] out List<long>? ids)
    {
        // Null both when no records are known and when the group has none.
        ids = FavorScheduleRecords?.GetValueOrDefault(scheduleGroupId);
        return ids != null;
    }

    public bool HaveAttendedFavorSchedule(long scheduleGroupId, long scheduleId) =>
        FavorScheduleRecords?.GetValueOrDefault(scheduleGroupId)?.Contains(scheduleId) == true;

    /// <summary>Answers are asked for when the conversation is opened.</summary>
    public bool NeedToSync(long serverId) => !chirrupChoices.ContainsKey(serverId);

    /// <summary>
    /// An outline is enough, even if no conversation could be built from it.
    /// </summary>
    public bool HaveMessage(long serverId) => GetCharacterMessageCount(serverId) > 0 || chirrupOutlines.ContainsKey(serverId);

    public bool NoMessageFromAnyCharacter() =>
        chirrupOutlines.Count == 0 && chirrupHistories.Values.All(static histories => histories.Count == 0);

    public int GetCharacterMessageCount(long serverId) => chirrupHistories.GetValueOrDefault(serverId)?.Count ?? 0;

    /// <summary>
    /// Null for an unknown character and for an index outside the list, negative ones included.
    /// </summary>
    public ChirrupHistory? GetHistory(long serverId, int index) => chirrupHistories.GetValueOrDefault(serverId)?.ElementAtOrDefault(index);

    public bool IsLastMessage(long serverId, long messageGroupId) =>
        chirrupHistories.GetValueOrDefault(serverId)?.LastOrDefault()?.MessageGroupId == messageGroupId;

    public int GetUnreadMessageCount(long serverId) =>
        chirrupHistories.GetValueOrDefault(serverId)?.Sum(static history => history.NewMessageCount) ?? 0;

    public bool HasUnreadMessage(long serverId) => GetUnreadMessageCount(serverId) > 0;

    /// <summary>
    /// Adds up unread messages, not outlines: two characters with 1 and 3 give 4.
    /// </summary>
    public int TotalOutlineCount => chirrupHistories.Keys.Sum(GetUnreadMessageCount);

    /// <summary>
    /// Without an outline the date is the earliest possible, so such a thread sorts as the oldest.
    /// </summary>
    public DateTime GetLastMessage(long serverId) => chirrupOutlines.GetValueOrDefault(serverId)?.LastUpdateDate ?? DateTime.MinValue;

    /// <summary>The line under her name: the last that she has finished, or the player's answer.</summary>
    public AcademyMessageData? GetOutlineMessage(long serverId)
    {
        var academy = DataManager.Need<AcademyData>();
        if (chirrupHistories.GetValueOrDefault(serverId) is { Count: > 0 } histories)
        {
            // With two read groups and a typed third, the index is 2 and the second group is
            // shown. If the typed group is the first, nothing stands before it and the last entry
            // is used, as when no one is typing.
            var typing = histories.FindIndex(static history => history is { IsRead: false, IsFeedBack: true });
            var shown = typing > 0 ? histories[typing - 1] : histories[^1];
            // What was read long ago may have led along another reply than the first one, which the histories follow until then.
            if (NeedToSync(serverId) && shown.IsRead && chirrupOutlines.TryGetValue(serverId, out var read))
                return Find(read.ChosenMessageId ?? 0, read.LatestMessageGroupId);
            return Find(shown.ChosenMessageId, shown.MessageGroupId);
        }
        return chirrupOutlines.TryGetValue(serverId, out var outline) ? Find(outline.ChosenMessageId ?? 0, outline.LatestMessageGroupId)
            : null;

        // A reply goes before the group and is found by its own id; otherwise the group's last
        // message is taken. Null if the tables don't know it.
        AcademyMessageData? Find(long chosenId, long groupId) =>
            chosenId != 0 ? academy.AcademyMessangerData.GetValueOrDefault(chosenId) : academy.FindMessageGroups(groupId)?.LastOrDefault();
    }
}
