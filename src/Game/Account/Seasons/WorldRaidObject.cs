/*
 * Keeps what the server last told about the world raid and answers questions of screens from it.
 * The two Sync methods fill three lists: the boss list comes with its own answer, the clear
 * histories and the player's own bosses with the lobby's. Lookups search these lists and give null
 * while a list is missing. For the state of a boss, WorldRaidProgress weighs the season, the lists
 * and the server's clock together, and clear rewards build on that state. CurrentSeasonInfo has to
 * be set before the lobby's answer is synced, or the spawn times in it are passed over.
 */
namespace Zorv.Accounts;

/// <summary>
/// The raid of the whole city: each boss has one health for all players, and bosses of her own for the player. Answers from what the server
/// told last.
/// </summary>
public sealed partial class WorldRaidObject : IAccountPart
{
    /// <summary>A boss only ever goes on to a later one.</summary>
    public enum BossAppearState
    {
        /// <summary>Not there yet, or behind others.</summary>
        Ready,

        World,

        /// <summary>The city has done its part; what is left is the player's own.</summary>
        Scenario,

        Clear,
    }

    /// <summary>From where the lobby was entered.</summary>
    public enum FromUIScene { Lobby, Work, ScenarioMode }

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static WorldRaidData Raids => DataManager.Need<WorldRaidData>();

    /// <summary>Of the lobby; what was seen there is noted under it.</summary>
    public WorldRaidSeasonInfo? CurrentSeasonInfo { get; set; }

    /// <summary>
    /// Null until the first answer and after Initialize. Each boss carries the player's own bosses
    /// of its group, which GetLocalBossDB reads.
    /// </summary>
    public List<WorldRaidBossListInfoDB>? BossListInfoDB { get; private set; }

    public List<WorldRaidClearHistoryDB>? ClearHistoryDBs { get; private set; }

    /// <summary>
    /// One flat list over the groups, taken from the lobby's answer. It is synced apart from the
    /// bosses nested in BossListInfoDB, so the two can differ for the same stage.
    /// </summary>
    public List<WorldRaidLocalBossDB>? PlayingLocalBossDBs { get; private set; }

    /// <summary>For the result screen, which clears it.</summary>
    public WorldRaidBattleResultResponse? WorldRaidBattleResultResponse { get; set; }

    public ParcelInfo? WorldRaidEnterParcelInfo { get; private set; }

    /// <summary>A balloon has asked whether its boss is there.</summary>
    public bool IsWaitSpawn { get; set; }

    public FromUIScene FromUI { get; set; }

    /// <summary>
    /// Drops the server's lists alone; the chosen season, the battle result and the screen flags
    /// stay. Forget clears those too.
    /// </summary>
    public void Initialize()
    {
        BossListInfoDB = null;
        ClearHistoryDBs = null;
        PlayingLocalBossDBs = null;
    }

    /// <summary>
    /// State added to this class has to be reset here as well, or it outlives the account it
    /// belonged to.
    /// </summary>
    public void Forget()
    {
        Initialize();
        CurrentSeasonInfo = null;
        WorldRaidBattleResultResponse = null;
        WorldRaidEnterParcelInfo = null;
        worldRaidRetryInfo = null;
        IsWaitSpawn = false;
        FromUI = FromUIScene.Lobby;
        collectedOperatorList.Clear();
    }

    public void SetEnterParcelInfo(long costId) => WorldRaidEnterParcelInfo = new(ParcelType.Currency, costId, 1);

    // What the server says.

    /// <summary>An answer about the shared bosses alone leaves the player's own as they are.</summary>
    public void Sync(WorldRaidBossListResponse response, long seasonId, bool isRefreshWorldBoss, bool isAutoSync)
    {
        // The old list is needed for both loops below, so it is replaced at the very end.
        var bosses = response.BossListInfoDBs;
        // The toast marks the step from alive to fallen: known at 500 HP and now at 0 shows it,
        // while known at 0 and still at 0 does not. A boss that wasn't known before shows none.
        if (isAutoSync)
            foreach (var known in BossListInfoDB ?? [])
                if (known.WorldBossDB is { HP: >= 1 }
                    && bosses?.Find(boss => boss.GroupId == known.GroupId) is { WorldBossDB.HP: <= 0 })
                    ShowToastOnSync("WorldRaidBossKill");
        // An answer that refreshes the shared bosses takes over the player's own bosses from the
        // old entry of the same group, and keeps what it brought if there is no such entry.
        // Otherwise the own bosses go on to the open conditions, except on an automatic sync.
        foreach (var boss in bosses ?? [])
            if (isRefreshWorldBoss)
                boss.LocalBossDBs = BossListInfoDB?.Find(known => known.GroupId == boss.GroupId)?.LocalBossDBs ?? boss.LocalBossDBs;
            else if (!isAutoSync)
                Account.OpenCondition.SyncScenarioModeWorldRaidLocalBossDB(seasonId, boss.LocalBossDBs);
        BossListInfoDB = bosses;
    }

    /// <summary>The server's times stand above those of the tables from now on.</summary>
    public void Sync(WorldRaidLobbyResponse response, long seasonId)
    {
        ClearHistoryDBs = response.ClearHistoryDBs;
        PlayingLocalBossDBs = response.LocalBossDBs;
        // The times are written into the season the lobby holds, and only if the answer is for
        // that season. Groups that the season doesn't have are skipped.
        if (CurrentSeasonInfo is WorldRaidSeasonInfo season && season.SeasonId == seasonId)
            foreach (var told in response.BossGroups ?? [])
                if (season.FindBoss(told.GroupId) is WorldRaidBossGroup boss)
                {
                    boss.BossSpawnTime = told.BossSpawnTime;
                    boss.EliminateTime = told.EliminateTime;
                }
        Account.OpenCondition.SyncScenarioModeWorldRaidLocalBossDB(seasonId, response.LocalBossDBs);
    }

    // Looking up.

    public WorldRaidWorldBossDB? GetWorldBossDB(long groupId) => BossListInfoDB?.Find(boss => boss.GroupId == groupId)?.WorldBossDB;

    public WorldRaidLocalBossDB? GetLocalBossDB(long groupId, long uniqueId) =>
        BossListInfoDB?.Find(boss => boss.GroupId == groupId)?.LocalBossDBs?.Find(boss => boss.UniqueId == uniqueId);

    /// <summary>
    /// Needs both ids, since this list isn't divided by group.
    /// </summary>
    public WorldRaidLocalBossDB? GetPlayingLocalBossDB(long groupId, long uniqueId) =>
        PlayingLocalBossDBs?.Find(boss => boss.GroupId == groupId && boss.UniqueId == uniqueId);

    public WorldRaidClearHistoryDB? GetClearHistoryDB(long seasonId, long groupId) =>
        ClearHistoryDBs?.Find(reward => reward.SeasonId == seasonId && reward.GroupId == groupId);

    /// <summary>Of all bosses of the stage together: those before the one that is fought have fallen.</summary>
    public static void GetLocalBossHp(WorldRaidLocalBossDB? bossDB, WorldRaidStageInfo stageInfo, out long maxHp, out long currentHp)
    {
        // Without a battle nothing has been fought, so every boss counts in full. Example: bosses
        // of 100, 200 and 300 with the second at 50 give a maximum of 600 and a current health of
        // 0 + 50 + 300 = 350.
        var battle = bossDB?.RaidBattleDB;
        var fought = battle?.RaidBossIndex ?? 0;
        maxHp = 0;
        currentHp = 0;
        for (var index = 0; index < stageInfo.BossCharacterIds.Count; index++)
        {
            Raids.TryGetLocalBossMaxHP(stageInfo.Id, index, out var health);
            maxHp += health;
            if (index > fought || index == fought && battle == null)
                currentHp += health;
            else if (index == fought)
                currentHp += battle!.CurrentBossHP;
        }
    }

    // How far the player has come.

    private WorldRaidProgress Progress(WorldRaidSeasonInfo season) => new(season, BossListInfoDB, PlayingLocalBossDBs, ServerClock.Now);

    public BossAppearState GetCurrentBossAppearState(WorldRaidSeasonInfo seasonInfo, WorldRaidBossGroupInfo groupInfo)
    {
        // One snapshot serves all the questions below, so they see the same lists and the same
        // time.
        var progress = Progress(seasonInfo);
        // The order matters: the first state that holds wins, and Clear is what remains when none
        // does.
        return progress.IsAhead(groupInfo) ? BossAppearState.Ready
            : progress.IsUp(groupInfo) ? BossAppearState.World
            : progress.IsStoryBossAlive(groupInfo) ? BossAppearState.Scenario
            : BossAppearState.Clear;
    }

    public bool IsAnotherBossCleared(WorldRaidSeasonInfo seasonInfo, List<long>? anotherBossList) =>
        Progress(seasonInfo).AreBeaten(anotherBossList);

    /// <summary>
    /// No record counts as alive, because the player hasn't beaten the boss yet. A group without a
    /// scenario boss gives false.
    /// </summary>
    public bool IsScenarioBossAlive(WorldRaidBossGroupInfo groupInfo) =>
        Raids.TryGetScenarioBossInfoByGroupId(groupInfo.GroupId, out var stage)
        && GetPlayingLocalBossDB(groupInfo.GroupId, stage.Id) is not { IsCleardEver: true };

    /// <summary>
    /// A stage is open if the tables lack it, if its row says so, if no easier stage comes before
    /// it, or if the player has once cleared that easier one. The clear is read from the boss list,
    /// not from the lobby's list.
    /// </summary>
    public bool IsDifficultyOpened(long stageId) => !Raids.TryGetStageInfo(stageId, out var stage) || stage.DifficultyOpenCondition
        || !Raids.TryGetPreviousStageInfo(stageId, out var easier) || GetLocalBossDB(easier.GroupId, easier.Id) is { IsCleardEver: true };

    public bool IsDifficultyOpened(WorldRaidLocalBossDB localBossDB) => IsDifficultyOpened(localBossDB.UniqueId);

    /// <summary>
    /// Reads the played stages from the save data on the client and doesn't add to them; difficulty
    /// A needs no animation.
    /// </summary>
    public static bool NeedUnlockAnimation(WorldRaidStageInfo stageInfo) => stageInfo.Difficulty != WorldRaidDifficulty.A
        && !ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().GetPlayedUnlockStageIDs().Contains(stageInfo.Id);

    /// <summary>
    /// True unless a saved battle is still unfinished. A stage that doesn't save the boss's health
    /// starts afresh each time.
    /// </summary>
    public bool IsStageFirstEnter(WorldRaidStageInfo stageInfo) => !stageInfo.SaveCurrentLocalBossHP
        || GetLocalBossDB(stageInfo.GroupId, stageInfo.Id)?.RaidBattleDB is not { IsClear: false };

    /// <summary>
    /// Going on with an unfinished battle costs ContinueAmount, a fresh start EnterAmount; a stage
    /// that the tables lack costs 1.
    /// </summary>
    public long GetEnterTicketAmount(long stageId) => !Raids.TryGetStageInfo(stageId, out var stage) ? 1
        : IsStageFirstEnter(stage) ? stage.EnterAmount : stage.ContinueAmount;

    // Rewards.

    public bool IsAlreadyReceivedClearReward(long seasonId, long groupId) => GetClearHistoryDB(seasonId, groupId) != null;

    /// <summary>
    /// A shared boss of any group will do, not just the one whose reward is asked for.
    /// </summary>
    private bool IsParticipatedEverAnyWorldBoss() => PlayingLocalBossDBs?.Exists(static boss => !boss.IsScenario) == true;

    /// <summary>
    /// The reward must not have been taken, the boss must be in state Clear, and the player must
    /// have taken part. Having cleared a stage of the season's event also counts as taking part; an
    /// EventContentId of 0 means there is no event.
    /// </summary>
    public bool CanReceivedClearReward(WorldRaidSeasonInfo seasonInfo, WorldRaidBossGroupInfo groupInfo) =>
        !IsAlreadyReceivedClearReward(seasonInfo.SeasonId, groupInfo.GroupId)
        && GetCurrentBossAppearState(seasonInfo, groupInfo) == BossAppearState.Clear
        && (IsParticipatedEverAnyWorldBoss()
            || seasonInfo.EventContentId != 0 && Account.EventContentInfo.IsClearedEverAnyStage(seasonInfo.EventContentId));

    public bool CheckClearRewardReddot(WorldRaidSeasonInfo seasonInfo) => seasonInfo.RaidBossGroup.Exists(boss =>
        Raids.TryGetGroupInfo(boss.GroupId, out var group) && group.VisibleClearRewards.Count > 0 && CanReceivedClearReward(seasonInfo, group));
}
