/*
 * Works out which raid trophies there are and in which seasons the player won each.
 * SyncRaidHistoryForTrophy rebuilds TrophyHistory from the furniture tables and the seasons that
 * the server sent, and the lookups, the filtered list and the counts read only that. Before this
 * sync, and after ClearTrophyHistory, lookups find nothing and the count texts are empty.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>A trophy's group, and the seasons in which the player won it.</summary>
public sealed record TrophyRecord(long GroupId, List<RaidSeasonRankingHistoryDB> Seasons)
{
    public bool IsOwned => Seasons.Count > 0;
}

/// <summary>The trophies that past raids have brought.</summary>
public sealed partial class CafeInfoComponent
{
    public List<RaidSeasonRankingHistoryDB>? RaidHistoryForTrophy { get; private set; }

    /// <summary>All trophies in the tables' order; null until the server has told of the seasons.</summary>
    public Dictionary<long, TrophyRecord>? TrophyHistory { get; private set; }

    /// <summary>
    /// Also true when the cafe itself is due for a sync, even if the seasons are held.
    /// </summary>
    public bool NeedTrophyHistory => NeedSync || RaidHistoryForTrophy == null;

    public void ClearTrophyHistory() => (RaidHistoryForTrophy, TrophyHistory) = (null, null);

    public void SyncRaidHistoryForTrophy(List<RaidSeasonRankingHistoryDB>? raidHistoryDBs)
    {
        // Set before the loop, since Won reads it. A null answer becomes an empty list: it counts
        // as told, with no trophy owned.
        RaidHistoryForTrophy = raidHistoryDBs ?? [];
        TrophyHistory = [];
        var cafe = DataManager.Need<CafeData>();
        // Unreleased furniture is left out, and a trophy listed in two groups stays with the
        // first.
        foreach (var group in cafe.TrophyCollectionExcels)
            for (var i = 0; i < group.FurnitureIdLength; i++)
                if (cafe.TryGetFurniture(group.FurnitureId(i), out var trophy) && trophy.ProductionStep == ProductionStep.Release)
                    TrophyHistory.TryAdd(trophy.Id,
                        new(group.GroupId, [.. Won(ContentType.Raid, trophy.Id), .. Won(ContentType.EliminateRaid, trophy.Id)]));
    }

    /// <summary>Seasons of both kinds of raid are counted from 1, each with rewards of its own.</summary>
    private IEnumerable<RaidSeasonRankingHistoryDB> Won(ContentType content, long trophyId) =>
        DataManager.Need<RaidData>()
        .FilterSeasonRankingHistoryDBByTrophyFurnitureId(content, trophyId,
            RaidHistoryForTrophy!.Where(season => season.ContentType == content));

    public bool TryGetTrophyInfo(long furnitureId, [NotNullWhen(true)] out TrophyRecord? record)
    {
        record = TrophyHistory?.GetValueOrDefault(furnitureId);
        return record != null;
    }

    public bool IsTrophyOwned(long furnitureId) => TryGetTrophyInfo(furnitureId, out var record) && record.IsOwned;

    /// <summary>Those that the player's filter lets through.</summary>
    public List<long> GetTrophyFurnitureIds()
    {
        var filter = ClientSaveDataRepository.Instance.Get<RaidTrophyFilterSaveData1>();
        // GroupIds names the groups to hide, not those to show; null hides none. Trophies not yet
        // won also need IncludeNotOwned.
        return [.. TrophyHistory?.Where(trophy => filter.GroupIds?.Contains(trophy.Value.GroupId) != true
            && (filter.IncludeNotOwned || trophy.Value.IsOwned)).Select(static trophy => trophy.Key) ?? []];
    }

    public string GetOwnTrophyCountOverTotal() => CountOwned(TrophyHistory?.Values);

    public string GetOwnTrophyCountOverTotalByGroup(long groupId) =>
        CountOwned(TrophyHistory?.Values.Where(trophy => trophy.GroupId == groupId));

    /// <summary>
    /// Two won out of five give "2/5". An empty set gives "0/0", while null, before the sync, gives
    /// an empty text.
    /// </summary>
    private static string CountOwned(IEnumerable<TrophyRecord>? trophies) =>
        trophies?.ToList() is List<TrophyRecord> all ? $"{all.Count(static trophy => trophy.IsOwned)}/{all.Count}" : "";
}
