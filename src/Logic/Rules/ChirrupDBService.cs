namespace Zorv.Rules;

/// <summary>
/// The messenger. A character's messages come in groups, each of which names the next; some wait for the player's reply, which leads on to
/// a group of its own.
/// Group ids rise along a chain: one that doesn't is its end, so that no chain runs in a circle.
/// </summary>
public static class ChirrupDBService
{
    /// <summary>
    /// The groups that have come since the last one. They end with the group that waits for a reply, or before the first that may not come
    /// yet.
    /// Null without a character.
    /// </summary>
    public static List<long>? CalcNewArrivalMessageGroupIds(long latestMessageGroupId, CharacterDB? characterDB,
        IEnumerable<long>? favorScheduleData, IEnumerable<ChirrupChoiceDB>? choices)
    {
        if (characterDB == null)
            return null;
        var arrived = new List<long>();
        foreach (var message in Chain(NextGroupId(latestMessageGroupId, characterDB, choices), latestMessageGroupId, choices: null))
        {
            var isAllowed = IsAllowToReceiveForNewArrival(message, characterDB, favorScheduleData);
            if (isAllowed || message.MessageCondition == AcademyMessageConditions.Answer)
                arrived.Add(message.MessageGroupId);
            if (!isAllowed)
                break;
        }
        return arrived;
    }

    /// <summary>
    /// What she writes now makes her thread the newest, and begins it where there is none. Null when nothing has come: what has waited for
    /// a while is no news. `isNews` tells by a group's first message whether it comes only now.
    /// </summary>
    public static ChirrupOutLineDB? Arrive(ChirrupOutLineDB? outline, CharacterDB student, IEnumerable<long>? favorScheduleData,
        IEnumerable<ChirrupChoiceDB>? choices, DateTime now, Predicate<AcademyMessageData> isNews)
    {
        var waiting = CalcNewArrivalMessageGroupIds(outline?.LatestMessageGroupId ?? 0, student, favorScheduleData, choices);
        if (waiting?.Exists(group => outline == null || isNews(DataManager.Need<AcademyData>().FindMessageGroups(group)![0])) != true)
            return null;
        outline ??= new() { CharacterDBId = student.ServerId, CharacterId = student.UniqueId };
        outline.LastUpdateDate = now;
        return outline;
    }

    /// <summary>What a bond brings that has risen from `before`.</summary>
    public static Predicate<AcademyMessageData> OfBond(int before) =>
        message => message.MessageCondition == AcademyMessageConditions.FavorRankUp && message.ConditionValue > before;

    public static Predicate<AcademyMessageData> OfMeeting(long scheduleId) => message => message.PreConditionScheduleId == scheduleId;

    private static long NextGroupId(long latestMessageGroupId, CharacterDB characterDB, IEnumerable<ChirrupChoiceDB>? choices)
    {
        if (latestMessageGroupId == 0)
            return GroupsOf(characterDB.UniqueId)?[0].Key ?? 0;
        return Continuation(latestMessageGroupId, choices)?.NextGroupId ?? 0;
    }

    /// <summary>The groups up to the last one, along the replies that were chosen. Null for a character without messages.</summary>
    public static List<long>? RestoreMessageGroupHistory(long latestMessageGroupId, CharacterDB? characterDB,
        IEnumerable<ChirrupChoiceDB>? choices) =>
        characterDB == null || GroupsOf(characterDB.UniqueId) is not List<IGrouping<long, AcademyMessageData>> groups ? null
            : [.. Chain(groups[0].Key, 0, choices).Select(static message => message.MessageGroupId)
                .TakeWhile(group => group <= latestMessageGroupId)];

    /// <summary>The message of each group that leads on.</summary>
    private static IEnumerable<AcademyMessageData> Chain(long groupId, long lastGroupId, IEnumerable<ChirrupChoiceDB>? choices)
    {
        while (groupId > lastGroupId && Continuation(groupId, choices) is AcademyMessageData message)
        {
            yield return message;
            lastGroupId = groupId;
            groupId = message.NextGroupId;
        }
    }

    /// <summary>The reply that was chosen, otherwise the group's first message.</summary>
    private static AcademyMessageData? Continuation(long groupId, IEnumerable<ChirrupChoiceDB>? choices)
    {
        if (DataManager.Get<AcademyData>()?.FindMessageGroups(groupId) is not [var head, ..] messages)
            return null;
        var choice = head.MessageCondition == AcademyMessageConditions.Answer
            ? choices?.FirstOrDefault(choice => choice.MessageGroupId == groupId) : null;
        return (choice == null ? null : messages.Find(message => message.MessageId == choice.ChosenMessageId)) ?? head;
    }

    private static List<IGrouping<long, AcademyMessageData>>? GroupsOf(long characterUniqueId) =>
        DataManager.Get<AcademyData>()?.TryGetMessageGroupByCharacterId(characterUniqueId, out var groups) == true ? groups : null;

    /// <summary>The first message of each group after the one and up to the other.</summary>
    public static IEnumerable<AcademyMessageData>? GetMessageGroupIdsByRange(long characterUniqueId, long latestGroupId,
        long recentGroupId) =>
        GroupsOf(characterUniqueId)?.Where(group => latestGroupId < group.Key && group.Key <= recentGroupId)
        .Select(static group => group.First());

    /// <summary>Whether the message may be there at all, also as an answer or after a schedule.</summary>
    public static bool IsAllowToReceive(AcademyMessageData? message, CharacterDB? characterDB, IEnumerable<long>? favorScheduleIds) =>
        characterDB != null && message != null && (message.MessageCondition switch
        {
            AcademyMessageConditions.None or AcademyMessageConditions.Feedback => HasAttended(message, favorScheduleIds),
            AcademyMessageConditions.FavorRankUp => characterDB.FavorRank >= message.ConditionValue
                && HasAttended(message, favorScheduleIds),
            _ => true,
        });

    private static bool IsAllowToReceiveForNewArrival(AcademyMessageData message, CharacterDB characterDB,
        IEnumerable<long>? favorScheduleIds) =>
        message.MessageCondition is not (AcademyMessageConditions.AcademySchedule or AcademyMessageConditions.Answer)
            && IsAllowToReceive(message, characterDB, favorScheduleIds);

    private static bool HasAttended(AcademyMessageData message, IEnumerable<long>? favorScheduleIds) =>
        message.PreConditionScheduleId <= 0 || favorScheduleIds?.Contains(message.PreConditionScheduleId) == true;

    /// <summary>Whether all memorial scenes among the rewards are finished ones.</summary>
    public static bool ValidProductionStepCheckMemoryLobby(IReadOnlyCollection<ParcelInfo>? rewards) =>
        !rewards.IsNullOrEmpty() && DataManager.Get<MemoryLobbyData>() is MemoryLobbyData lobbies
        && rewards.All(reward => reward.Key.Type != ParcelType.MemoryLobby
            || (lobbies.TryGet(reward.Key.Id, out var row) && CharacterData.HasValidProductionStep(row.ProductionStep)));
}
