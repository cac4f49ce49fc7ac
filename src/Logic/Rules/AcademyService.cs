/*
 * Works out the academy's rules from the tables in DataManager and the records that the caller
 * passes in, and keeps no state of its own. Places are opened by the characters a player owns, get
 * a record at rank 1 and rise by experience through ApplyLocationExpFeed, which rests on
 * TryGetLocationRankAndExpAfterFeed. Schedules are looked up, grouped and turned into rewards.
 * ApplyLocationExpFeed changes the record it is given; the other methods return their results and
 * leave storing them to the caller.
 */
namespace Zorv.Rules;

/// <summary>The school grounds: which places are open, how they rise, and what a schedule brings to the characters there.</summary>
public static class AcademyService
{
    public static ParcelCost AcademyTicketCost(AcademyData data) => new(data.AcademyEnterParcelInfo);

    /// <summary>
    /// Null and not an empty sequence when there is no table or it has no places, so a caller must
    /// test for it before looping.
    /// </summary>
    public static IEnumerable<AcademyZoneData>? ExistingZones() =>
        DataManager.Get<AcademyData>()?.LocationData is IEnumerable<AcademyLocationData> locations && locations.Any()
        ? locations.SelectMany(static location => location.Zones) : null;

    // Places.

    /// <summary>A place asks for students of some schools. Even if it asks for none of a school, the player must own one.</summary>
    public static bool IsLocationOpened(AcademyLocationData? locationData, CharacterData? characterData,
        IReadOnlyCollection<CharacterDB>? characterDBs)
    {
        // Without characters even a place with no conditions is closed; All would otherwise call
        // it open.
        if (locationData == null || characterData == null || characterDBs.IsNullOrEmpty())
            return false;
        var owned = characterDBs.Select(static character => character.UniqueId).ToHashSet();
        // Every condition must hold, and School.None holds by itself. For a school with the value
        // 3, two owned students aren't enough; with the value 0, one is.
        return locationData.OpenConditions.All(condition =>
            condition.Key == School.None
            || characterData.GetCharacterUniqueIdsBySchool(condition.Key).Count(owned.Contains) >= Math.Max(1, condition.Value));
    }

    /// <summary>Records for the places that are open and have none yet.</summary>
    public static List<AcademyLocationDB>? CreateAcademyLocationDB(IReadOnlyCollection<AcademyLocationDB>? academyLocationDBs,
        IReadOnlyCollection<CharacterDB>? characterDBs)
    {
        // Null means that nothing could be judged. An empty list means that no further place has
        // opened.
        if (characterDBs.IsNullOrEmpty() || DataManager.Get<AcademyData>() is not AcademyData academy
            || DataManager.Get<CharacterData>() is not CharacterData characters)
            return null;
        // Missing records count as no places known, so every open place gets one.
        var known = (academyLocationDBs ?? []).Select(static location => location.LocationId).ToHashSet();
        return [.. academy.LocationData.Where(location => !known.Contains(location.Id)
            && IsLocationOpened(location, characters, characterDBs))
            .Select(static location => new AcademyLocationDB { LocationId = location.Id, Rank = 1 })];
    }

    /// <summary>False when the ranks have no table. What is beyond the last rank is dropped.</summary>
    public static bool TryGetLocationRankAndExpAfterFeed(AcademyLocationDB? academyLocationDB, long plusExp, out int finalRank,
        out long finalExp)
    {
        // Set first, so that each early return has defined values. They are a result just when the
        // method returns true.
        finalRank = 0;
        finalExp = 0;
        if (academyLocationDB == null)
            return false;
        finalRank = (int)academyLocationDB.Rank;
        if (DataManager.Get<AcademyData>() is not AcademyData academy || academy.GetLocationMaxLevel() is not long highest)
            return false;
        var total = academyLocationDB.Exp + plusExp;
        // Experience is paid off rank by rank. From rank 1 with 50, plus 100, where the ranks need
        // 100 and 200: 150 - 100 leaves 50 at rank 2, which is less than 200, so the result is
        // rank 2 with 50.
        while (total > 0 && finalRank < highest)
        {
            // The rank may already have risen when a row is missing, so after false the out values
            // mustn't be stored.
            if (academy.GetRequiredExpToLevelUp(finalRank) is not long needed)
                return false;
            if (total < needed)
            {
                finalExp = total;
                return true;
            }
            total -= needed;
            finalRank++;
        }
        // Reached when the sum is used up exactly or the last rank is met. finalExp is still 0
        // from above, which is how the rest gets dropped.
        return true;
    }

    /// <summary>
    /// The record is changed after the calculation has succeeded, so a missing table throws and
    /// leaves rank and experience as they were.
    /// </summary>
    public static void ApplyLocationExpFeed(AcademyLocationDB? academyLocationDB, long plusExp)
    {
        if (academyLocationDB == null)
            return;
        if (!TryGetLocationRankAndExpAfterFeed(academyLocationDB, plusExp, out var rank, out var exp))
            throw new DataException($"academyLocationRankExcels not found : Academy Location : {academyLocationDB.LocationId}, rank {academyLocationDB.Rank}");
        academyLocationDB.Rank = rank;
        academyLocationDB.Exp = exp;
    }

    // Schedules.

    public static AcademyScheduleData? GetScheduleData(bool isFavorSchedule, long scheduleUniqueId) =>
        isFavorSchedule ? DataManager.Get<AcademyData>()?.FindFavorScheduleData(scheduleUniqueId)
        : DataManager.Get<AcademyData>()?.FindScheduleData(scheduleUniqueId);

    /// <summary>
    /// Compares the schedule's id alone. Which days count is decided by the records that are passed
    /// in.
    /// </summary>
    public static bool IsAlreadyAttendedFavorSchedule(IEnumerable<AcademyScheduleDB>? academyScheduleDBs,
        AcademyFavorScheduleData favorScheduleData) =>
        academyScheduleDBs?.Any(record => record.ScheduleUniqueId == favorScheduleData.Id) == true;

    /// <summary>The schedules with single characters that were attended, by their group.</summary>
    public static Dictionary<long, List<long>>? FavorScheduleRecordsByGroup(IReadOnlyCollection<AcademyScheduleDB>? academyScheduleDBs) =>
        academyScheduleDBs.IsNullOrEmpty() || DataManager.Get<AcademyData>() is not AcademyData academy ? null
            : academyScheduleDBs.Select(record => academy.FindFavorScheduleData(record.ScheduleUniqueId)).OfType<AcademyFavorScheduleData>()
                .ListsBy(static schedule => schedule.ScheduleGroupId, static schedule => schedule.Id);

    /// <summary>
    /// Distinct makes a group appear once in a zone however often it was attended: records (1, 5),
    /// (1, 5) and (1, 6) give zone 1 the groups 5 and 6. Null counts as no records.
    /// </summary>
    public static Dictionary<long, List<long>> GetZoneScheduleGroupRecords(IEnumerable<AcademyScheduleDB>? academySchedules) =>
        (academySchedules ?? []).Select(static record => (record.ZoneUniqueId, record.ScheduleGroupId)).Distinct()
            .ListsBy(static record => record.ZoneUniqueId, static record => record.ScheduleGroupId);

    /// <summary>
    /// What each visitor that the player owns gains: favour, perhaps more of it, and perhaps pieces of her own. The number and order of
    /// draws is behaviour.
    /// </summary>
    public static bool TryGetVisitCharacterFavorAndSecretStoneParcel(IRandomService random,
        IReadOnlyCollection<VisitingCharacterDB>? visitCharacterDBs, IEnumerable<CharacterDB>? characterDBs,
        AcademyScheduleData? scheduleData, out List<ParcelInfo> extraRewardsInfoForClient, out List<ParcelInfo> favorExpRewards,
        out List<ParcelInfo> secretStoneRewards)
    {
        // The lists are made before the checks, so the caller gets empty ones along with false.
        extraRewardsInfoForClient = [];
        favorExpRewards = [];
        secretStoneRewards = [];
        if (scheduleData == null || visitCharacterDBs.IsNullOrEmpty() || DataManager.Get<ItemData>() is not ItemData items)
            return false;
        var owned = (characterDBs ?? []).Select(static character => character.UniqueId).ToHashSet();
        // The visitors' order is the order of the draws. Visitors that aren't owned are left out
        // before any draw, and one listed twice is rewarded twice.
        foreach (var id in visitCharacterDBs.Select(static visitor => visitor.UniqueId).Where(owned.Contains))
        {
            favorExpRewards.Add(new ParcelInfo(ParcelType.FavorExp, id, scheduleData.FavorExp));
            // The extra is a second parcel, not a larger first one. With 20 and an extra of 10 the
            // rewards hold both, and the client's list the 10 alone.
            if (ProbabilityService.IsSuccess(random, scheduleData.ExtraFavorExpProb))
            {
                var extra = new ParcelInfo(ParcelType.FavorExp, id, scheduleData.ExtraFavorExp);
                favorExpRewards.Add(extra);
                extraRewardsInfoForClient.Add(extra);
            }
            // The draw stands before HasData on purpose of order: it is made even for a character
            // without such an item. Swapped, it would be skipped for some, and all later draws
            // would shift. The item has the character's own id.
            if (ProbabilityService.IsSuccess(random, scheduleData.SecretStoneProb) && items.HasData(id))
                secretStoneRewards.Add(new ParcelInfo(ParcelType.Item, id, scheduleData.SecretStoneAmount));
        }
        return true;
    }

    /// <summary>What the unread messages bring when they are read.</summary>
    public static List<ParcelInfo> GetReadMessageReward(IEnumerable<AcademyMessageDB>? messageDBs)
    {
        var messages = DataManager.Get<AcademyData>()?.AcademyMessangerData;
        // A message without data brings nothing. The messages aren't marked as read here.
        return [.. (messageDBs ?? []).Where(static message => !message.IsRead)
            .SelectMany(message => messages?.GetValueOrDefault(message.MessageUniqueId)?.Rewards ?? [])];
    }
}
