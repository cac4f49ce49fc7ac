namespace Zorv.LocalServer;

/// <summary>On how many days the player came by. A day begins at 04:00.</summary>
public sealed class VisitBook
{
    public long Days { get; set; }

    public DateTime Last { get; set; }

    /// <summary>Seasons of guide missions count on their own.</summary>
    public List<GuideMissionSeasonDB> Guides { get; set; } = [];
}

internal static class Visits
{
    /// <summary>At a login, and at whatever the lobby asks after a day has passed.</summary>
    public static void Count(ServerCall call)
    {
        var visits = call.Read(Books.Visits);
        if (visits.Last != default && TimeService.IsSameDay(visits.Last, call.Now))
            return;
        call.Change(Books.Visits);
        visits.Days++;
        visits.Last = call.Now;
        call.Did(MissionCompleteConditionType.Reset_DailyLogin);
        call.Did(MissionCompleteConditionType.Reset_DailyLoginCount);
        call.Did(MissionCompleteConditionType.Achieve_TotalLoginCount, visits.Days);
        foreach (var season in DataManager.Need<MissionData>().GuideMissionSeasonInfos.Where(season => season.IsOpened(call.Now)))
        {
            var guide = visits.Guides.Find(known => known.SeasonId == season.Id);
            if (guide == null)
                visits.Guides.Add(guide = new GuideMissionSeasonDB { SeasonId = season.Id, StartDate = call.Now });
            guide.LoginCount++;
            guide.LoginDate = call.Now;
        }
    }
}
