namespace Zorv.Accounts;

/// <summary>In which order the list of all missions shows their kinds.</summary>
public static class MissionCategorySortingOrder
{
    private const int Step = 10;

    private static readonly OrderedDictionary<MissionCategory, int> Ranks = [];

    public static void Initialize()
    {
        Ranks.Clear();
        foreach (var category in new[]
        {
            MissionCategory.DailySudden, MissionCategory.Challenge, MissionCategory.Daily, MissionCategory.Weekly,
            MissionCategory.Achievement,
            MissionCategory.EventAchievement, MissionCategory.GuideMission, MissionCategory.MiniGameScore, MissionCategory.MiniGameEvent,
        })
            GetOrder(category);
    }

    /// <summary>A kind without a place gets the last one.</summary>
    public static int GetOrder(MissionCategory category)
    {
        if (!Ranks.TryGetValue(category, out var rank))
            Ranks.Add(category, rank = Ranks.Count * Step);
        return rank;
    }
}
