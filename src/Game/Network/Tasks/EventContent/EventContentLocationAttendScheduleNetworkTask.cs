/*
 * Attends a schedule in one zone of an event's location, Count times in one request. Apply keeps
 * the old location, books the answer and stores a combined result in the account, where listeners
 * of the empty message can find it.
 */
namespace Zorv.Network;

public sealed class EventContentLocationAttendScheduleResponseMessage : NetworkResponseMessage;

public sealed class EventContentLocationAttendScheduleNetworkTask
    : SessionTask<EventContentLocationAttendScheduleRequest, EventContentLocationAttendScheduleResponse>
{
    public long EventContentId { get; set; }

    public long ZoneId { get; set; }

    /// <summary>How often in one go.</summary>
    public long Count { get; set; }

    protected override EventContentLocationAttendScheduleRequest BuildRequest() =>
        new() { EventContentId = EventContentId, ZoneId = ZoneId, Count = Count };

    protected override void Release() => UIManager.Instance.Close<UIAcademyScheduleProgress>();

    protected override void Apply(EventContentLocationAttendScheduleResponse answer)
    {
        // The old location must be fetched before Sync, or there is no rank to compare with.
        var (before, after) = (Account.EventContentLocation.EventContentLocation, answer.EventContentLocationDB);
        Account.EventContentLocation.Sync(after);
        // Kept ahead of SyncParcels, while the account does not yet hold the answer's characters.
        var changes = FavorRanks.Changed(answer.ParcelResultDB?.CharacterDBs);
        var rewards = ParcelService.Summarize(UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB), true)?.ToList() ?? [];
        SyncParcels(answer, answer.ParcelResultDB);
        // A rank going from 2 to 3 counts as changed, and so does a missing old location; a
        // missing new one makes the ScheduleCount test false.
        Account.EventContentLocation.SetAttendResult(new(ZoneId, Count, before?.Rank != after?.Rank,
            before?.ZoneVisitCharacterDBs?.GetValueOrDefault(ZoneId), changes, rewards, answer.ExtraRewards, after?.ScheduleCount == 0,
            answer.EventContentCollectionDBs));
    }

    protected override BaseMessage Done(EventContentLocationAttendScheduleResponse answer) =>
        new EventContentLocationAttendScheduleResponseMessage();
}
