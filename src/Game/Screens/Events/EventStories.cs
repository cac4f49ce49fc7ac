namespace Zorv.Screens;

/// <summary>Events tell a story on some of their days.</summary>
internal static class EventStories
{
    /// <summary>At most one at each visit, in the order in which they were written; those of the event's first run hold for all.</summary>
    public static long[]? OfToday(EventContentSeasonInfo season)
    {
        if (!ScenarioTask.CanPlay || !DataManager.Need<EventContentData>().TryGetScenario(season.OriginalEventContentId, out var stories))
            return null;
        var days = TimeService.GetNumberOfDaysSince(ServerClock.Now, season.OpenTime, 0);
        return stories.Where(story => !story.IsRecollection && story.ScenarioConditionType == EventContentScenarioConditionType.DayAfter
                && days >= story.ConditionAmount)
            .Select(static story => story.GetScenarioGroupIdArray().Where(static group => group != 0).ToArray())
            .FirstOrDefault(groups => groups.Length > 0
                && !ZorvAccount.Instance.ScenarioHistory.GroupCheckByScenarioGroupId(groups[0], season.EventContentId));
    }
}
