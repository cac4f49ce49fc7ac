/*
 * Plays the remaining stages of lasting and small events with the points and time that are left,
 * then holds the meetings those stages have opened. For each event SpendPoints fights stage after
 * stage, where NextOf decides between the event and the one it may have turned into, and Meet then
 * uses the tickets.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>
/// Events that stay, each stage once, when there is time, with those that are met there; and the small ones that pay for what is done
/// elsewhere.
/// </summary>
internal sealed class Archive : Events
{
    /// <summary>
    /// Checked before a fight: at 60 one more is begun, at 59 none, so less than this may remain.
    /// </summary>
    private const int PointsToKeep = 60;

    public override OpenConditionContent Content => OpenConditionContent.EventPermanent;

    protected override IEnumerable<EventContentSeasonInfo> Seasons => Data.SeasonInfos.Where(static season =>
        season is { EventContentReleaseType: EventContentReleaseType.Permanent, EventContentType: EventContentType.Stage, SubEvent: false }
            or { EventContentType: EventContentType.MiniEvent });

    public override void SpendPoints(long points)
    {
        // The list is fixed first, so that fights and meetings cannot change it during the walk.
        foreach (var id in Seasons.Where(IsPlayable).Select(static season => season.EventContentId).ToList())
        {
            // The order saves calls: NextOf may ask the server, and does so only while time and
            // points remain. A Fight that returns false ends this event for the evening.
            while (Player.HasTime && MonthTests.Points >= PointsToKeep && NextOf(id) is EventContentStageInfo stage && Fight(stage))
                Player.Grow();
            Meet(id);
        }
    }

    /// <summary>An event may have turned into another, and rests on that day.</summary>
    private EventContentStageInfo? NextOf(long id)
    {
        if (Data.GetSubEventSeasonInfo(id) is not EventContentSeasonInfo { EventContentId: var other }
            || Player.Ask<EventContentSubEventLobbyRequest, EventContentSubEventLobbyResponse>(new() { EventContentId = other }) is not
            { IsOnSubEvent: true, EventContentChangeDB: EventContentChangeDB change })
            return Next(id);
        Player.Do<EventContentAdventureListNetworkTask>(task => task.EventContentId = other);
        // With no stage left in the other event, the first one gets its turn again only if the
        // change was not today.
        return Next(other) ?? (TimeService.IsSameDay(change.LastUpdateDate, Player.Clock) ? null : Next(id));
    }

    private void Meet(long id)
    {
        if (!Data.TryGetEventContentCurrencyItemExcel(id, EventContentItemType.EventMeetUpTicket, out var ticket))
            return;
        // Stage 0 stands for no condition. The list is made before the first meeting, as each call
        // updates the history it is read from; tickets are counted anew each time.
        foreach (var meeting in EventContentService.GetReadableMeetupDatas(Data, id, Account.ScenarioHistory.GroupHistoryDBs)
            .Where(meeting => meeting.ActiveConditionEventContentStageIds.TrueForAll(stage =>
                stage == 0 || Account.EventContentInfo.IsClearedEver(id, stage))).ToList())
            if (Account.ItemInventory.GetCountSum(ticket.ItemUniqueId) > 0)
                Player.Do<EventContentScenarioGroupHistoryUpdateNetworkTask>(task => (task.EventContentId, task.ScenarioGroupUniqueId,
                    task.ScenarioType) = (id, meeting.ConditionScenarioGroupId, ScenarioContentType.EventContentMeetup));
    }
}
