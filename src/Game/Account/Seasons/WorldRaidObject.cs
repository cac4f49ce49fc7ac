namespace Zorv.Accounts;

/// <summary>What the player has reached in the world raid. There is no way there yet; stories ask for its bosses.</summary>
public sealed class WorldRaidObject : IAccountPart
{
    public List<WorldRaidBossListInfoDB>? BossListInfoDB { get; private set; }

    public List<WorldRaidClearHistoryDB>? ClearHistoryDBs { get; private set; }

    public List<WorldRaidLocalBossDB>? PlayingLocalBossDBs { get; private set; }

    /// <summary>For the result screen, which clears it.</summary>
    public WorldRaidBattleResultResponse? WorldRaidBattleResultResponse { get; set; }

    public void Initialize()
    {
        BossListInfoDB = null;
        ClearHistoryDBs = null;
        PlayingLocalBossDBs = null;
    }

    public void Forget()
    {
        Initialize();
        WorldRaidBattleResultResponse = null;
    }

    /// <summary>An answer about the shared bosses alone leaves the player's own as they are.</summary>
    public void Sync(WorldRaidBossListResponse response, long seasonId, bool isRefreshWorldBoss, bool isAutoSync)
    {
        foreach (var boss in response.BossListInfoDBs ?? [])
            if (isRefreshWorldBoss)
                boss.LocalBossDBs = BossListInfoDB?.Find(known => known.GroupId == boss.GroupId)?.LocalBossDBs ?? boss.LocalBossDBs;
            else if (!isAutoSync)
                ZorvAccount.Instance.OpenCondition.SyncScenarioModeWorldRaidLocalBossDB(seasonId, boss.LocalBossDBs);
        BossListInfoDB = response.BossListInfoDBs;
    }

    public void Sync(WorldRaidLobbyResponse response, long seasonId)
    {
        ClearHistoryDBs = response.ClearHistoryDBs;
        PlayingLocalBossDBs = response.LocalBossDBs;
        ZorvAccount.Instance.OpenCondition.SyncScenarioModeWorldRaidLocalBossDB(seasonId, response.LocalBossDBs);
    }

    /// <summary>Its conditions come with its screens; until then none is locked.</summary>
    public (OpenCondition Condition, OpenConditionLockReason Reason) CheckOpenCondition(long seasonId, long conditionId, out string message)
    {
        message = "";
        return (OpenCondition.Open, OpenConditionLockReason.None);
    }
}
