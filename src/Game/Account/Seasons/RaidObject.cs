/*
 * Fills in what the shared raid base leaves open for the seasonal raid: its reward flag, ticket
 * check, network tasks and battle setting. Creating or entering a battle registers a one-time
 * listener before it sends the request; an answer without an error goes to the base's StartRaid,
 * which calls back into SetUp. The lobby's result flags are set either by ShowResult, from a room
 * that was ended, or by SyncVictory, from plain numbers. Both compare with the best known so far,
 * so they must run before that best is overwritten.
 */
using System.Collections;

namespace Zorv.Accounts;

/// <summary>The seasonal raid: one boss, in a room that others may join.</summary>
public sealed class RaidObject : RaidObjectBase
{
    public override ContentType RaidContentType => ContentType.Raid;

    protected override string LobbyName => nameof(UIRaidLobby);

    public override ServerNotificationFlag GetReceiveRewardFlag() => ServerNotificationFlag.CanReceiveRaidReward;

    public override bool ShowYellowDot() =>
        CanPlay(OpenConditionContent.Raid) && ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.RaidTicket) > 0;

    public void SyncLogin(RaidLoginResponse response) => SyncLogin(response.SeasonType, response.CanReceiveRankingReward);

    protected override void ShowResult(RaidLobbyInfoDB lobby, RaidGiveUpDB ended)
    {
        // The base call reads lobby.Ranking as the old place. SyncLobby and SyncGiveUp overwrite
        // the lobby's numbers right after this method, so it can't move behind them.
        base.ShowResult(lobby, ended);
        ArrivalNewBestRanking = lobby.BestRankingPoint < ended.BestRankingPoint;
        NeedResultPopup = !ArrivalNewBestRanking;
    }

    protected override void KeepBest(RaidLobbyInfoDB lobby, long points) => lobby.BestRankingPoint = points;

    /// <summary>The lobby's own numbers change with its next answer.</summary>
    public void SyncVictory(long bestRankingPoint, long rankingPoint)
    {
        // Without a lobby the old best counts as 0. With an old best of 900, a new one of 1,000
        // sets ArrivalNewBestRanking and a break point of 100; a new one of 900 sets
        // NeedResultPopup and 0 instead.
        var before = RaidLobbyInfo?.BestRankingPoint ?? 0;
        ArrivalNewBestRanking = before < bestRankingPoint;
        NeedResultPopup = !ArrivalNewBestRanking;
        ResultRankingBreakPoint = Math.Max(0, bestRankingPoint - before);
        OldRanking = RaidLobbyInfo?.Ranking ?? 0;
        ResultPopupRankingPoint = rankingPoint;
    }

    public override void CreateBattle(long id, Difficulty difficulty, bool isPublic, int echelonNumber, bool isPractice,
        ClanAssistUseInfo? assistUseInfo)
    {
        HearOnce<RaidCreateBattleResponseMessage>(StartRaid);
        // StartRaid reads this when the answer comes, for the retry info and for the battle
        // setting, so it has to be set by then.
        RaidClanAssistUseInfo = assistUseInfo;
        NetworkTaskManager.Send(new RaidCreateBattleNetworkTask
        {
            RaidUniqueId = id,
            Difficulty = difficulty,
            IsPublic = isPublic,
            IsPractice = isPractice,
            EchelonNumber = echelonNumber,
            AssistUseInfo = assistUseInfo,
        });
    }

    public override void EnterBattle(RaidDB raidDB, int echelonNumber, ClanAssistUseInfo? assistUseInfo, bool isRetry)
    {
        HearOnce<RaidEnterBattleResponseMessage>(StartRaid);
        Enter(new RaidEnterBattleNetworkTask(), raidDB, echelonNumber, assistUseInfo, isRetry);
    }

    protected override BattleSetting SetUp(RaidDB raidDB, RaidBattleDB boss, int echelonNumber, AssistCharacterDB? lent) =>
        BattleSettingFactory.CreateSingleRaid(raidDB, boss, echelonNumber, lent);

    public override void RequestSweep(long stageId, long sweepCount) =>
        NetworkTaskManager.Send(new RaidSweepNetworkTask { UniqueId = stageId, Count = sweepCount });

    public override IEnumerator GiveUp(RaidDB raidDB)
    {
        var giveUp = new RaidGiveUpNetworkTask { RaidServerId = raidDB.ServerId, IsPractice = raidDB.IsPractice };
        // Nothing is sent until the caller runs the returned enumerator. The first callback then
        // comes between the two requests, the second after the lobby's answer.
        return CoGiveUp<UIRaidLobby>(giveUp, new RaidLobbyNetworkTask(), static screen => screen.OpenNewRanking(), static screen =>
        {
            screen.RefreshRanking();
            screen.RefreshList();
        });
    }

    public override bool NeedUnlockAni(long stageId)
    {
        // Without a lobby, with a room still being played, or with the stage already listed in the
        // save data, there is no opening to play.
        if (RaidLobbyInfo is not { PlayingRaidDB: null } lobby
            || ClientSaveDataRepository.Instance.Get<RaidStageUnlockSaveData>().AlreadyUnlock?.Contains(stageId) == true)
            return false;
        return DataManager.Need<RaidData>().GetStage(RaidContentType, stageId) is { Difficulty: not Difficulty.Normal } stage
            && lobby.PlayableHighestDifficulty?.TryGetValue(stage.RaidBossGroup, out var highest) == true && highest >= stage.Difficulty;
    }
}
