namespace Zorv.Screens;

/// <summary>A zone as the player finds it now.</summary>
internal readonly record struct AcademyZoneState(long LocationId, long Rank, long UnlockRank, bool WasShown, bool CanAttend,
    AcademyScheduleData? Schedule, List<VisitingCharacterDB>? Visitors)
{
    public bool IsReached => Rank >= UnlockRank;

    /// <summary>Each zone opens before the player's eyes, and not before.</summary>
    public bool IsOpen => IsReached && WasShown;
}

/// <summary>
/// Zones of the school, or of an event's own place while the player is there: the account then holds that place's record.
/// </summary>
internal static class AcademyZones
{
    public static EventContentLocationDB? EventPlace => ZorvAccount.Instance.EventContentLocation.EventContentLocation;

    private static ClientSaveDataRepository Saves => ClientSaveDataRepository.Instance;

    private static OpenedSaveData<long> Shown =>
        EventPlace != null ? Saves.Get<OpenedEventContentZones>() : Saves.Get<OpenedAcademyZones>();

    /// <summary>Null for a zone that the tables don't know.</summary>
    public static AcademyZoneState? Find(long zoneId)
    {
        var account = ZorvAccount.Instance;
        if (EventPlace is EventContentLocationDB place)
            return DataManager.Need<EventContentData>().TryGetZoneData(zoneId, out var eventZone)
                ? new(eventZone.LocationId, place.Rank, eventZone.LocationRank, Shown.Contains(zoneId),
                    account.EventContentLocation.IsZoneOpen(zoneId), eventZone.GetOpenSchedule(place.Rank),
                    place.ZoneVisitCharacterDBs?.GetValueOrDefault(zoneId))
                : null;
        if (DataManager.Need<AcademyData>().FindZoneData(zoneId) is not AcademyZoneData zone)
            return null;
        var rank = account.AcademyInfo.GetLocationRank(zone.LocationId);
        return new(zone.LocationId, rank, zone.LocationRankForUnlock, Shown.Contains(zoneId),
            account.AcademyInfo.CanAttendZoneSchecule(zoneId), zone.GetOpenSchedule(rank), account.AcademyInfo.FindZoneVisitors(zoneId));
    }

    /// <summary>Of a room's visitors, those that the player knows: with them she spends her time there.</summary>
    public static List<long> OwnedOf(List<VisitingCharacterDB>? visitors) => [.. (visitors ?? []).Select(static visitor => visitor.UniqueId)
        .Where(ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId)];

    /// <summary>Before it is shown, so that it is shown once.</summary>
    public static void MarkShown(long zoneId) => Shown.AddOpened(zoneId);

    public static void OpenSchedule(long scheduleId, long zoneId)
    {
        if (EventPlace != null)
            UIManager.Instance.OpenAsync<UIAcademyScheduleInfoPopup_event>(popup => popup.SetData(scheduleId, zoneId));
        else
            UIManager.Instance.OpenAsync<UIAcademyScheduleInfoPopup>(popup => popup.SetData(scheduleId, zoneId));
    }
}

/// <summary>A day has begun while the player is at school: other visitors, new tickets.</summary>
public sealed class AcademyNewDayMessage : BaseMessage;

public sealed class SelectAcademyLocationMessage(long locationId) : BaseMessage
{
    public long LocationId { get; } = locationId;
}

public sealed class SelectAcademyZoneMessage(long zoneId, long characterId, bool showListAni) : BaseMessage
{
    public long ZoneId { get; } = zoneId;

    public long CharacterId { get; } = characterId;

    public bool ShowListAni { get; } = showListAni;
}
