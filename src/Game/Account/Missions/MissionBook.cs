namespace Zorv.Accounts;

/// <summary>A set of missions: each in its place, open or claimed, with the records that the server sent of them.</summary>
public abstract class MissionBook
{
    private readonly Dictionary<long, int> places = [];

    /// <summary>In the order of the tables.</summary>
    public List<MissionContentBase> MissionContentList { get; } = [];

    /// <summary>What was claimed.</summary>
    public List<long> HistoryIds { get; } = [];

    public List<MissionProgressDB> ProgressDBs { get; } = [];

    /// <summary>As the last screen asked for it.</summary>
    public List<MissionContentBase> CurrentMissionContent { get; set; } = [];

    protected void Fill(IEnumerable<MissionInfo> missions)
    {
        places.Clear();
        MissionContentList.Clear();
        HistoryIds.Clear();
        ProgressDBs.Clear();
        CurrentMissionContent = [];
        var (account, now) = (ZorvAccount.Instance.AccountInfo.AccountServerId, ServerClock.Now);
        foreach (var mission in missions)
        {
            places[mission.Id] = MissionContentList.Count;
            MissionContentList.Add(new MissionProgressContent(mission, new(account, mission.Id, now)));
        }
    }

    public MissionContentBase? Find(long missionId) => places.TryGetValue(missionId, out var place) ? MissionContentList[place] : null;

    public bool IsComplete(long missionId) => Find(missionId)?.Complete == true;

    /// <summary>A claimed mission stays so until the book is filled anew.</summary>
    protected void SyncHistory(IReadOnlyCollection<long>? historyIds, bool overwrite)
    {
        if (overwrite)
            HistoryIds.Clear();
        foreach (var id in historyIds ?? [])
        {
            if (overwrite || !HistoryIds.Contains(id))
                HistoryIds.Add(id);
            if (Find(id) is { IsHistory: false } open)
                MissionContentList[places[id]] = new MissionHistoryContent(open);
        }
    }

    /// <summary>False when there was nothing to learn.</summary>
    protected bool SyncProgress(IReadOnlyCollection<MissionProgressDB>? progressDBs, bool overwrite, bool showToast)
    {
        if (progressDBs is not { Count: > 0 })
            return false;
        if (overwrite)
            ProgressDBs.Clear();
        foreach (var progress in progressDBs)
        {
            var at = overwrite ? -1 : ProgressDBs.FindIndex(known => known.MissionUniqueId == progress.MissionUniqueId);
            if (at < 0)
                ProgressDBs.Add(progress);
            else
                ProgressDBs[at] = progress;
            Find(progress.MissionUniqueId)?.Sync(progress, showToast);
        }
        return true;
    }

    /// <summary>What can be claimed stands first, what was claimed last.</summary>
    protected static IOrderedEnumerable<MissionContentBase> OpenFirst(IEnumerable<MissionContentBase> contents) =>
        contents.OrderBy(static content => content.IsHistory).ThenByDescending(static content => content.Complete);

    /// <summary>Whether to be seen is asked last: it costs most.</summary>
    protected bool AnyToClaim(Func<MissionContentBase, bool> isMeant) =>
        MissionContentList.Exists(content => content is { Complete: true, IsHistory: false } && isMeant(content) && content.IsVisible);
}
