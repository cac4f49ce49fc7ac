/*
 * Adds to the common raid what differs when a season has several boss groups: a best score, a
 * chosen target and a highest difficulty for each. SelectTargetIndex says which group the lobby is
 * on, and ResultBossGroupName under which group a result is filed, so the latter must be set
 * before KeepBest runs. Battles are started by a request whose response message leads to
 * StartRaid, which notes the difficulty and leaves the rest to the base class.
 */
using System.Collections;

namespace Zorv.Accounts;

/// <summary>The raid of several boss groups, each with a best score of its own.</summary>
public sealed class EliminateRaidObject : RaidObjectBase
{
    public override ContentType RaidContentType => ContentType.EliminateRaid;

    protected override string LobbyName => nameof(UIEliminateRaidLobby);

    /// <summary>The group that the player has chosen in the lobby.</summary>
    public int SelectTargetIndex { get; set; }

    /// <summary>Which the last result is about.</summary>
    public string ResultBossGroupName { get; set; } = "";

    /// <summary>
    /// Null without a season, and also when the season held is of another kind.
    /// </summary>
    public EliminateRaidSeasonInfo? EliminateRaidSeasonInfo => RaidSeasonInfo as EliminateRaidSeasonInfo;

    public override void Forget()
    {
        base.Forget();
        SelectTargetIndex = 0;
        ResultBossGroupName = "";
    }

    public override ServerNotificationFlag GetReceiveRewardFlag() => ServerNotificationFlag.CanReceiveEliminateRaidReward;

    /// <summary>
    /// Lights up when the content is open and the player can pay at least one currency cost among
    /// all stages of the season's groups. Before the lobby has brought a season, the one open by
    /// the server's clock is used; with none at all there are no groups and the dot stays off.
    /// Costs that aren't currency are passed over.
    /// </summary>
    public override bool ShowYellowDot() =>
        CanPlay(OpenConditionContent.EliminateRaid) && ((RaidSeasonInfo
            ?? DataManager.Need<RaidData>().GetOpenSeasonInfo(RaidContentType, ServerClock.Now))?.OpenRaidBossGroup ?? [])
        .SelectMany(group => DataManager.Need<RaidData>().GetStageList(RaidContentType, group))
        .SelectMany(static stage => stage.GetEnterCost().ParcelInfos).Distinct()
        .Any(static cost => cost.Key.Type == ParcelType.Currency
            && ZorvAccount.Instance.GetCurrentCurrency((CurrencyTypes)cost.Key.Id) >= cost.Amount);

    public void SyncLogin(EliminateRaidLoginResponse response) => SyncLogin(response.SeasonType, response.CanReceiveRankingReward);

    /// <summary>
    /// Hands the season and its playable difficulties to the local save, which NeedUnlockAni
    /// compares against later. A lobby without difficulties passes an empty set.
    /// </summary>
    protected override void SyncLobby(RaidLobbyInfoDB lobby, RaidSeasonType seasonType, RaidGiveUpDB? ended)
    {
        base.SyncLobby(lobby, seasonType, ended);
        ClientSaveDataRepository.Instance.Get<EliminateRaidSaveData>()
            .SetCurrentSeason(lobby.SeasonId, lobby.PlayableHighestDifficulty ?? []);
    }

    protected override void ShowResult(RaidLobbyInfoDB lobby, RaidGiveUpDB ended)
    {
        base.ShowResult(lobby, ended);
        // Set after the base call so that these two values stand whatever it leaves: a raid that
        // was given up shows its result, but not as a new best.
        ArrivalNewBestRanking = false;
        NeedResultPopup = true;
    }

    protected override void KeepBest(RaidLobbyInfoDB lobby, long points)
    {
        // The score is filed under the group of the last result, and the dictionary is made for a
        // player's first one. A lobby of another kind is left untouched.
        if (lobby is EliminateRaidLobbyInfoDB eliminate)
            (eliminate.BestRankingPointPerBossGroup ??= [])[ResultBossGroupName] = points;
    }

    /// <summary>
    /// The old ranking and the old record are read from the lobby info held at this moment, so this
    /// has to run before a sync brings in the new best, or no gain would be seen.
    /// </summary>
    public void SyncVictory(long bestRankingPoint, long rankingPoint, string bossGroupName)
    {
        NeedResultPopup = true;
        ResultBossGroupName = bossGroupName;
        OldRanking = RaidLobbyInfo?.Ranking ?? 0;
        ResultPopupRankingPoint = rankingPoint;
        if (TryGetTypeRecord(bossGroupName, out var record))
        {
            // With a record of 1000 and both new values at 1200 this is a new best with a gain of
            // 200; with a best of 1000 it isn't one and the gain is 0. The test uses the best
            // score, the gain the score of this battle.
            ArrivalNewBestRanking = record < bestRankingPoint;
            ResultRankingBreakPoint = ArrivalNewBestRanking ? rankingPoint - record : 0;
        }
        else if (RaidSeasonInfo?.OpenRaidBossGroup.Contains(bossGroupName) == true)
        {
            // The first result for a group of the season: there is nothing to subtract, so the
            // whole score is the gain.
            ArrivalNewBestRanking = true;
            ResultRankingBreakPoint = rankingPoint;
        }
        else
        {
            // A group that has no record and isn't in the season takes back the popup asked for
            // above.
            NeedResultPopup = false;
        }
    }

    // Boss groups.

    public bool TryGetTypeRecord(string bossGroup, out long record)
    {
        // Set up front because the chain below can stop at a null before TryGetValue has filled
        // it.
        record = 0;
        return (RaidLobbyInfo as EliminateRaidLobbyInfoDB)?.BestRankingPointPerBossGroup?.TryGetValue(bossGroup, out record) == true;
    }

    /// <summary>Each boss has a record of its own.</summary>
    public override long PointsToBeat =>
        TryGetTypeRecord(RaidLobbyInfo?.PlayingRaidDB?.BossGroup ?? GetSeasonBossName(SelectTargetIndex), out var record) ? record : 0;

    public bool IsRoomExist() => RaidLobbyInfo?.PlayingRaidDB != null;

    public EchelonType GetEchelonType() =>
        DataManager.Need<RaidData>().GetEchelonType(RaidContentType, RaidSeasonInfo?.Id ?? 0, GetSeasonBossName(SelectTargetIndex));

    /// <summary>Empty beyond the season's groups.</summary>
    public string GetSeasonBossName(int index) => RaidSeasonInfo?.OpenRaidBossGroup.ElementAtOrDefault(index) ?? "";

    /// <summary>
    /// IndexOf gives -1 for an unknown name, which Math.Max turns into 0, so the first group is
    /// chosen and a caller can't tell the two apart.
    /// </summary>
    public int GetSeasonBossIndex(string name) => Math.Max(0, Array.IndexOf(RaidSeasonInfo?.OpenRaidBossGroup ?? [], name));

    /// <summary>
    /// An index beyond the groups yields an empty name, and then null without a search for stages.
    /// </summary>
    public RaidStageInfo? GetSeasonBossFirstDifficultyStage(int index) =>
        GetSeasonBossName(index) is { Length: > 0 } name ? DataManager.Need<RaidData>().GetStageList(RaidContentType, name).FirstOrDefault()
        : null;

    // Battles.

    public override void CreateBattle(long id, Difficulty difficulty, bool isPublic, int echelonNumber, bool isPractice,
        ClanAssistUseInfo? assistUseInfo)
    {
        // The listener is in place before the request is sent, so the response can't arrive
        // unheard.
        HearOnce<EliminateRaidCreateBattleResponseMessage>(StartRaid);
        RaidClanAssistUseInfo = assistUseInfo;
        NetworkTaskManager.Send(new EliminateRaidCreateBattleNetworkTask
        {
            RaidUniqueId = id,
            IsPractice = isPractice,
            EchelonNumber = echelonNumber,
            AssistUseInfo = assistUseInfo,
        });
    }

    public override void EnterBattle(RaidDB raidDB, int echelonNumber, ClanAssistUseInfo? assistUseInfo, bool isRetry)
    {
        // As in CreateBattle, the listener comes first; only the message it waits for is
        // different.
        HearOnce<EliminateRaidEnterBattleResponseMessage>(StartRaid);
        Enter(new EliminateRaidEnterBattleNetworkTask(), raidDB, echelonNumber, assistUseInfo, isRetry);
    }

    protected override void StartRaid(AnyRaidRoomMessage message)
    {
        // Practice isn't remembered, nor is a response without a room. The difficulty is stored
        // under the chosen index and not under the room's group, so SelectTargetIndex must still
        // point at the boss being fought.
        if (message.Response?.RaidDB is { IsPractice: false } room)
            ClientSaveDataRepository.Instance.Get<EliminateRaidSaveData>().SaveLastPlayedDifficulty(SelectTargetIndex, room.BossDifficulty);
        base.StartRaid(message);
    }

    protected override BattleSetting SetUp(RaidDB raidDB, RaidBattleDB boss, int echelonNumber, AssistCharacterDB? lent) =>
        BattleSettingFactory.CreateEliminateRaid(raidDB, boss, echelonNumber, lent);

    public override void RequestSweep(long stageId, long sweepCount) =>
        NetworkTaskManager.Send(new EliminateRaidSweepNetworkTask { UniqueId = stageId, Count = sweepCount });

    /// <summary>
    /// There is no yield in here, so the group's name is set and both tasks are made as soon as
    /// this is called, before the returned routine takes its first step.
    /// </summary>
    public override IEnumerator GiveUp(RaidDB raidDB)
    {
        // Names the group for the result that follows, as KeepBest files the score under it.
        ResultBossGroupName = raidDB.BossGroup ?? "";
        var giveUp = new EliminateRaidGiveUpNetworkTask { RaidServerId = raidDB.ServerId, IsPractice = raidDB.IsPractice };
        return CoGiveUp<UIEliminateRaidLobby>(giveUp, new EliminateRaidLobbyNetworkTask(), static screen => screen.OpenNewRanking(),
            static screen => screen.RefreshByRoomEnd());
    }

    /// <summary>
    /// Asking changes the answer: true also stores the difficulty as shown, so the same question is
    /// answered with false the next time. Call it only when the animation will really be played.
    /// </summary>
    public override bool NeedUnlockAni(long stageId)
    {
        // While a raid is still open nothing is unlocked on screen, and a stage that isn't known
        // has no group to look up.
        if (RaidLobbyInfo is not { PlayingRaidDB: null } lobby
            || DataManager.Need<RaidData>().GetStage(RaidContentType, stageId) is not RaidStageInfo stage)
            return false;
        var save = ClientSaveDataRepository.Instance.Get<EliminateRaidSaveData>();
        // A group missing from the save or from the lobby gives false, as does one whose playable
        // difficulty has already been shown. If the save stands one difficulty below the lobby,
        // the animation is due.
        if (save.HighestDifficultyDic?.TryGetValue(stage.RaidBossGroup, out var shown) != true
            || lobby.PlayableHighestDifficulty?.TryGetValue(stage.RaidBossGroup, out var playable) != true || shown >= playable)
            return false;
        // Jumps straight to the highest playable difficulty, so several unlocked at once lead to
        // one animation for the group.
        save.HighestDifficultyDic[stage.RaidBossGroup] = playable;
        save.Save();
        return true;
    }
}
