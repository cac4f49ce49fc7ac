namespace Zorv.Rules;

/// <summary>
/// How far a player has come with the bosses of a world raid, from the season's dates, the shared bosses and those that the player has
/// fought. Lists that aren't known yet are null.
/// </summary>
public sealed class WorldRaidProgress(WorldRaidSeasonInfo season, IReadOnlyCollection<WorldRaidBossListInfoDB>? bosses,
    IReadOnlyCollection<WorldRaidLocalBossDB>? played, DateTime now)
{
    private static WorldRaidData Raids => DataManager.Need<WorldRaidData>();

    private WorldRaidBossListInfoDB? Find(long groupId) => bosses?.FirstOrDefault(boss => boss.GroupId == groupId);

    /// <summary>The boss hasn't come yet, or others must be beaten first.</summary>
    public bool IsAhead(WorldRaidBossGroupInfo group) =>
        season.IsSeasonOpen(now) && season.IsBossBeforeSpawn(now, group.GroupId) || !AreBeaten(group.AnotherBossKilled);

    /// <summary>The city fights it.</summary>
    public bool IsUp(WorldRaidBossGroupInfo group) => season.IsSeasonOpen(now) && season.IsBossSpawn(now, group.GroupId)
        && Find(group.GroupId)?.WorldBossDB is not { HP: <= 0 };

    /// <summary>What is left of it belongs to each player alone.</summary>
    public bool IsStoryBossAlive(WorldRaidBossGroupInfo group) => Raids.TryGetScenarioBossInfoByGroupId(group.GroupId, out var stage)
        && played?.FirstOrDefault(boss => boss.GroupId == group.GroupId && boss.UniqueId == stage.Id) is not { IsCleardEver: true };

    public bool IsBeaten(WorldRaidBossGroupInfo group) => !IsAhead(group) && !IsUp(group) && !IsStoryBossAlive(group);

    /// <summary>With their story bosses. A group that no table knows is never beaten.</summary>
    public bool AreBeaten(IEnumerable<long>? groupIds) =>
        groupIds?.All(id => Raids.TryGetGroupInfo(id, out var group) && !IsFought(id) && !IsStoryBossAlive(group)) ?? true;

    private bool IsFought(long groupId) => season.IsSeasonOpen(now) && Find(groupId) is WorldRaidBossListInfoDB boss
        && boss.LocalBossDBs?.TrueForAll(static local => local.IsScenario) == false && boss.WorldBossDB?.HP >= 1
        && now <= season.FindBoss(groupId)?.EliminateTime;
}
