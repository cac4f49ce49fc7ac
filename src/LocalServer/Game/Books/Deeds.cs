namespace Zorv.LocalServer;

/// <summary>What an account has done towards its missions, and which rewards it took.</summary>
public sealed class MissionBook
{
    public List<MissionProgressDB> Progress { get; set; } = [];

    /// <summary>Mission to the time at which its reward was taken.</summary>
    public Dictionary<long, DateTime> Taken { get; set; } = [];

    /// <summary>Missions of events that come again: their first run's to the run's in which the player first had the reward.</summary>
    public Dictionary<long, long> FirstTaken { get; set; } = [];

    /// <summary>Whether it was done in an earlier run, so that it pays something else now.</summary>
    public bool IsKnownFromBefore(EventContentMissionInfo mission) => mission.CompleteConditionMissionIds.Count > 0
        && mission.CompleteConditionMissionIds.Count(id => FirstTaken.TryGetValue(id, out var first) && first != mission.Id)
            >= mission.CompleteConditionMissionCount;

    /// <summary>Days and weeks begin at 04:00: what belonged to the last one is forgotten.</summary>
    public void Forget(DateTime now)
    {
        Progress.RemoveAll(progress => IsOver(progress.MissionUniqueId, progress.StartTime, now));
        foreach (var (mission, time) in Taken)
            if (IsOver(mission, time, now))
                Taken.Remove(mission);
    }

    /// <summary>Also what belongs to an event that was cleared away: the next run has missions of its own.</summary>
    private static bool IsOver(long mission, DateTime since, DateTime now) => CommonMissionService.GetMissionInfo(mission) switch
    {
        { ResetType: MissionResetType.Daily } => !TimeService.IsSameDay(since, now),
        { ResetType: MissionResetType.Weekly } => !TimeService.DatesAreInTheSameWeek(since, now),
        EventContentMissionInfo ofEvent => ofEvent.EventContentExtensionDate <= now,
        MiniGameMissionInfo ofGame => ofGame.EventContentExtensionDate <= now,
        _ => false,
    };
}

/// <summary>The one place that counts what players do. Rules report deeds; missions follow when the rule has ended.</summary>
internal sealed class Deeds(ServerCall call)
{
    private readonly List<(MissionCompleteConditionType Deed, long Amount, long Of, long Event)> done = [];

    /// <summary>Of events and games that are on; most aren't.</summary>
    private List<MissionInfo>? ofEvents;

    /// <summary>Missions whose count or state the call has changed, by the event that they belong to.</summary>
    private readonly Dictionary<long, List<MissionProgressDB>> changed = [];

    public void Tell(ResponsePacket answer)
    {
        if (changed.Remove(0, out var general))
            answer.MissionProgressDBs = general;
        if (changed.Count > 0)
            answer.EventMissionProgressDBDict = changed;
    }

    /// <summary>
    /// What is done in one event counts for no other. Without an event it counts for all that are on. An amount below 0 takes back what was
    /// added to a sum; a mission that is complete stays so.
    /// </summary>
    public void Add(MissionCompleteConditionType deed, long amount, long of, long eventContentId = 0)
    {
        if (amount != 0)
            done.Add((deed, amount, of, eventContentId));
    }

    public void Settle()
    {
        // What the first round completes may count for others.
        for (var i = 0; i < done.Count; i++)
        {
            var (deed, amount, of, ofEvent) = done[i];
            foreach (var mission in DataManager.Need<MissionData>().GetMissionInfosByConditionType(deed))
                if (mission.CanComplete(call.Now) && MissionCalls.IsOfDay(mission, call.Now) && IsMeant(mission, of))
                    Count(mission, amount, of);
            foreach (var mission in OfEvents)
                if (mission.CompleteConditionType == deed && (ofEvent == 0 || ofEvent == CommonMissionService.GetEventContentId(mission))
                    && IsMeant(mission, of))
                    Count(mission, amount, of);
        }
        done.Clear();
    }

    private List<MissionInfo> OfEvents => ofEvents ??=
        [.. DataManager.Need<EventContentData>().EventContentMission.Concat<MissionInfo>(DataManager.Need<MiniGameData>().MissionInfos)
            .Where(mission => mission.CanComplete(call.Now))];

    /// <summary>Missions name the shooter's event, stage and section; a deed has one number for what it was done to.</summary>
    public static long SectionOf(long stage, long section) => stage * 100 + section;

    private static bool IsMeant(MissionInfo mission, long of) =>
        mission.CompleteConditionType == MissionCompleteConditionType.Reset_ClearSpecificSectionShooting
        ? mission.CompleteConditionParameters is [_, var stage, var section] && of == SectionOf(stage, section)
        : mission.CompleteConditionParameters.Count == 0 || CountKinds.Of(mission.CompleteConditionType) == CountKind.EachAtLeast
        || mission.CompleteConditionParameters.Contains(of);

    private void Count(MissionInfo mission, long amount, long of)
    {
        var book = call.Read(Books.Missions);
        book.Forget(call.Now);
        if (book.Taken.ContainsKey(mission.Id))
            return;
        var progress = book.Progress.Find(known => known.MissionUniqueId == mission.Id);
        if (progress is { Complete: true } || amount < 0 && progress == null)
            return;
        call.Change(Books.Missions);
        if (progress == null)
            book.Progress.Add(progress = new MissionProgressDB(call.Account, mission.Id, call.Now));
        var counts = progress.ProgressParameters;
        var needed = mission.CompleteConditionCount;
        switch (CountKinds.Of(mission.CompleteConditionType))
        {
            case CountKind.Sum:
                // Where anything counts, the client reads one number.
                var key = mission.CompleteConditionParameters.Count == 0 ? 0 : of;
                counts[key] = Math.Max(0, counts.GetValueOrDefault(key) + amount);
                progress.Complete = counts.Values.Sum() >= needed;
                break;
            case CountKind.Different:
                counts[of] = 1;
                progress.Complete = counts.Count >= needed;
                break;
            case CountKind.Highest:
                counts[0] = Math.Max(counts.GetValueOrDefault(0), amount);
                progress.Complete = counts[0] >= needed;
                break;
            case CountKind.EachAtLeast:
                counts[of] = amount;
                progress.Complete = counts.Values.Count(value => value >= mission.CompleteConditionParameters.FirstOrDefault()) >= needed;
                break;
            case CountKind.Lowest:
                counts[0] = Math.Min(counts.GetValueOrDefault(0, long.MaxValue), amount);
                progress.Complete = counts[0] <= (needed == 0 ? mission.CompleteConditionParameters.Count : needed);
                break;
        }
        if (progress.Complete)
        {
            Add(MissionCompleteConditionType.Reset_CompleteMission, 1, mission.Id);
            if (mission.Category == MissionCategory.Daily && CommonMissionService.GetEventContentId(mission) == 0)
                Add(MissionCompleteConditionType.Reset_DailyMissionFulfill, 1, mission.Id);
        }
        var eventContentId = CommonMissionService.GetEventContentId(mission);
        if (!changed.TryGetValue(eventContentId, out var told))
            changed[eventContentId] = told = [];
        if (!told.Contains(progress))
            told.Add(progress);
    }
}

/// <summary>How the counts of a mission add up.</summary>
internal enum CountKind
{
    Sum,
    Different,
    Highest,
    EachAtLeast,
    Lowest,
}

/// <summary>The client shows a count by the same kinds.</summary>
internal static class CountKinds
{
    private static readonly Dictionary<CountKind, int[]> Conditions = new()
    {
        [CountKind.Different] = [3, 56, 65, 94, 109, 111],
        [CountKind.Highest] = [12, 15, 32, 34, 39, 40, 48, 55, 58, 60, 66, 71, 72, 90, 91, 93, 95],
        [CountKind.EachAtLeast] = [23, 26, 103, 104],
        [CountKind.Lowest] = [59, 75, 82, 83, 84, 86, 88, 98, 113, 120],
    };

    private static readonly Dictionary<MissionCompleteConditionType, CountKind> Kinds =
        Conditions.SelectMany(static pair => pair.Value, static (pair, type) => (pair.Key, Type: (MissionCompleteConditionType)type))
        .ToDictionary(static pair => pair.Type, static pair => pair.Key);

    public static CountKind Of(MissionCompleteConditionType type) => Kinds.GetValueOrDefault(type, CountKind.Sum);
}
