namespace Zorv.LocalServer;

/// <summary>What the lists of rooms and of what they have earned ask for. A room belongs to its owner alone: nobody enters another's.</summary>
internal sealed partial class RaidDesk
{
    public List<RaidDB> Rooms(string? group, Difficulty difficulty) =>
        Book.Room is RaidDB room && room.End > call.Now && room.BossGroup == group && room.BossDifficulty == difficulty ? [room] : [];

    public List<RaidDB> Search(string? secretCode) => Book.Room is RaidDB room && room.End > call.Now && room.SecretCode == secretCode ? [room]
        : throw new GameError(WebAPIErrorCode.RaidSearchNotFound, "There is no such room.");

    public (RaidDetailDB Detail, List<long> Used) Detail(long roomId)
    {
        if (Book.Room is not RaidDB room || room.ServerId != roomId)
            throw new GameError(WebAPIErrorCode.RaidDBDataNotFound, $"There is no room {roomId}.");
        var account = call.Ledger.Account;
        return (new(room.UniqueId, room.End)
        {
            DamageTable =
            [
                new()
                {
                    RaidServerId = room.ServerId,
                    AccountId = call.Account,
                    JoinDate = room.Begin,
                    DamageAmount = raids.GetRaidStageMaxHitPoint(content, room.UniqueId) - room.SessionHitPoint,
                    RaidPlayCount = Book.Tries.Count,
                    Nickname = account.Nickname,
                    CharacterId = call.Ledger.Representative,
                    AccountLevel = account.Level,
                },
            ],
        }, UsedIn(room));
    }

    /// <summary>Rooms pay with the boss's fall. One whose time has run out waits until somebody asks.</summary>
    public RaidCompleteListResponse Finished()
    {
        var page = PageOf(Season.Id);
        return new()
        {
            RaidDBs = Book.Room is RaidDB room && room.End <= call.Now ? [room] : [],
            StackedDamage = page.Total,
            ReceiveRewardId = [.. page.Rewards],
            CurSeasonUniqueId = Season.Id,
        };
    }

    /// <summary>Without a number, whichever room is over.</summary>
    public (long Points, long Best) TakeFinished(long? roomId, WebAPIErrorCode none)
    {
        if (Book.Room is not RaidDB room || room.End > call.Now || roomId != null && room.ServerId != roomId)
            throw new GameError(none, "No finished room waits.");
        var points = Settle(room);
        TellRewards();
        return (points, BestOf(room.SeasonId, Stage(room.UniqueId)));
    }

    /// <summary>The boss as he stands in the middle of a battle. Only its result is settled.</summary>
    public RaidBattleDB Report(long roomId, int boss, long damage, long groggy)
    {
        var room = OpenRoom(roomId);
        if (!Book.IsFighting || boss != Book.Battle!.RaidBossIndex)
            throw new GameError(WebAPIErrorCode.RaidBattleUpdateFail, "No such battle was entered.");
        var (battle, stage) = (Book.Battle.Clone(), Stage(room.UniqueId));
        RaidWounds.Take(battle, [new RaidBossResult(boss, damage, groggy, battle.CurrentBossAIPhase)],
            room.RaidBossDBs!.ConvertAll(static one => one.BossCurrentHP), index => raids.GetRaidBossMaxHP(content, stage.Id, index),
            stage.UseBossAIPhaseSync, results => battle.Update(call.Account, results, raids));
        return battle;
    }
}
