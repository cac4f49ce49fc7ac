/*
 * Fills the captions, points and ranks of the modes that keep score. ShowScoreCaption blanks the
 * score fields and writes the caption while the screen loads; TakeStoredResult comes later, reads
 * the result kept in the account's objects and puts its rewards into rewardParcels. That order
 * matters, because the arena replaces the caption and the raid turns on fields that the first step
 * has hidden.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Modes that count points, and whose results the server has settled already when the screen opens.</summary>
public sealed partial class UIVictory
{
    [Bind] public Label pointInfoLabel = null!;
    [Bind] public Label RaidPointLabel = null!;
    [Bind] public Label WorldRaidResultDamageLabel = null!;
    [Bind] public SceneObject raidScores = null!;
    [Bind] public Label RaidResultPointLabel = null!;
    [Bind] public Label RaidResultClearTimeLabel = null!;
    [Bind] public Label RaidResultLifeLabel = null!;
    [Bind] public Label RaidResultDifficultyLabel = null!;
    [Bind] public SceneObject[] RaidPointBestRecord = [];
    [Bind] public UIVictory_TimeAttack TimeAttackDisplay = null!;

    /// <summary>
    /// N0 drops decimals and groups digits by the current culture, so 1234567 may read 1,234,567.
    /// </summary>
    private static string Points(long points) => ScreenLooks.Localize("Raid_Season_RankingPoint", $"{points:N0}");

    private void ShowScoreCaption(BattleSummary summary)
    {
        // Blanked for each battle type, since the later steps fill only the fields of their own
        // mode and would leave old values in the rest.
        RaidPointLabel.Text = "";
        WorldRaidResultDamageLabel.Text = "";
        raidScores.SetActive(false);
        foreach (var mark in RaidPointBestRecord)
            mark.SetActive(false);
        TimeAttackDisplay.SceneObject.SetActive(false);
        pointInfoLabel.Text = summary.BattleType switch
        {
            _ when IsRaid(summary.BattleType) => ScreenLooks.Localize("UI_Victory_RankingPoint"),
            BattleTypes.TimeAttack => ScreenLooks.Localize("UI_Victory_TotalPoint"),
            BattleTypes.WorldRaid => ScreenLooks.Localize("UI_VICTORY_WORLDRAIDBATTLEDAMAGE"),
            _ => "",
        };
        // The negated pattern also binds raid: beyond this line it is a world raid battle, and
        // other types keep only their caption.
        if (Battle is not SingleRaidBattle { IsWorldRaid: true } raid)
            return;
        var damage = Points(raid.CurrentBattlePlayerDamage);
        RaidPointLabel.Text = damage;
        // The line with the boss's name needs the stage's data. Without it the damage still stands
        // in RaidPointLabel.
        if (DataManager.Need<WorldRaidData>().TryGetStageInfo(summary.StageId, out var stage))
            WorldRaidResultDamageLabel.Text = ScreenLooks.Localize("UI_VICTORY_WORLDRAIDBATTLE", stage.GetStageBossName(), damage);
    }

    private void TakeStoredResult(BattleTypes type)
    {
        var account = ZorvAccount.Instance;
        switch (type)
        {
            case var _ when IsRaid(type):
                if (account.PlayingRaidObject.RaidEndBattleResponse is RaidObjectBase.RaidEndBattleResponseInfo result)
                    ShowRaidPoints(result);
                // Dropped after it is read, so that the same raid result is not shown and its
                // rewards not taken a second time.
                account.PlayingRaidObject.RaidEndBattleResponse = null;
                break;
            case BattleTypes.Arena:
                Take(UIService.ParcelResultDBToParcelInfos(account.ArenaObject.ParcelResult));
                ShowClimb(account.ArenaObject);
                // Mission toasts are let through from here on, whether or not the rank has
                // changed.
                if (TaskManager.Instance.GetTask<ToastTask>() is ToastTask toasts)
                    toasts.CanShowMissionToast = true;
                break;
            case BattleTypes.WorldRaid:
                TakeWorldRaidRewards();
                break;
            case BattleTypes.TimeAttack:
                Take(account.TimeAttackObject.LastEndBattleRewards);
                // SetData reads the response from the same object that the next line clears, so
                // the two cannot change places.
                TimeAttackDisplay.SetData();
                account.TimeAttackObject.ClearEndBattleResponse();
                break;
        }
    }

    /// <summary>Who beats a weaker opponent stays in her place.</summary>
    private void ShowClimb(ArenaObject arena)
    {
        // A smaller number is the better rank. From 120 to 95 the label reads 120 → 95; from 95 to
        // 95 caption and label stay blank.
        if (arena.PrevRank <= arena.Rank)
            return;
        pointInfoLabel.Text = ScreenLooks.Localize("UI_Victory_ArenaRank");
        RaidPointLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{arena.PrevRank} → {arena.Rank}");
    }

    /// <summary>The lobby still knows the record from before.</summary>
    private void ShowRaidPoints(RaidObjectBase.RaidEndBattleResponseInfo result)
    {
        Take(UIService.ParcelResultDBToParcelInfos(result.ParcelResultDB));
        UIService.SetRaidRankPoint(RaidPointLabel, result.RankingPoint);
        UIService.SetRaidRankPoint(RaidResultClearTimeLabel, result.ClearTimePoint);
        UIService.SetRaidRankPoint(RaidResultLifeLabel, result.HPPercentScorePoint);
        UIService.SetRaidRankPoint(RaidResultDifficultyLabel, result.DefaultClearPoint);
        RaidResultPointLabel.Text = ScreenLooks.Localize("UI_VICTORY_RAID_POINT_RESULT", Points(result.RankingPoint));
        raidScores.SetActive(true);
        var account = ZorvAccount.Instance;
        long best;
        // An active elimination raid keeps a record for each boss group, so the stage's group is
        // looked up. Other raids have a single best in the lobby's data, and without that data it
        // counts as 0.
        if (account.EliminateRaidObject is { IsActiveRaid: true } raid)
            raid.TryGetTypeRecord(DataManager.Need<RaidData>().GetStage(BattleType, Summary!.StageId)?.RaidBossGroup ?? "", out best);
        else
            best = (account.RaidObject.RaidLobbyInfo as SingleRaidLobbyInfoDB)?.BestRankingPoint ?? 0;
        // Compares the answer's best, not the points of this battle, with the older record. An
        // equal score is no new record: 500000 against 500000 leaves the marks hidden.
        foreach (var mark in RaidPointBestRecord)
            mark.SetActive(best < result.BestRankingPoint);
    }

    private void Take(List<ParcelInfo>? parcels)
    {
        // An empty or missing list writes no Default entry. A filled one replaces an existing
        // entry and is not added to it.
        if (parcels is { Count: > 0 })
            rewardParcels[RewardTag.Default] = parcels;
    }
}

/// <summary>The points of a battle against the clock. One that took too long has none.</summary>
public sealed class UIVictory_TimeAttack : Behaviour
{
    [Bind] public SceneObject normalResultRoot = null!;
    [Bind] public SceneObject timeoutResultRoot = null!;
    [Bind] public Label defaultScoreLabel = null!;
    [Bind] public Label clearScoreLabel = null!;
    [Bind] public Label totalScoreLabel_Top = null!;

    public void SetData()
    {
        var dungeon = ZorvAccount.Instance.TimeAttackObject;
        // Only a response without an error code counts. In every other case answer is null: the
        // timeout view is shown and the three scores read 0.
        var answer = dungeon.LastEndBattleErrorCode == WebAPIErrorCode.None ? dungeon.LastEndBattleResponse : null;
        normalResultRoot.SetActive(answer != null);
        timeoutResultRoot.SetActive(answer == null);
        defaultScoreLabel.Text = $"{answer?.DefaultPoint ?? 0:N0}";
        clearScoreLabel.Text = $"{answer?.TimePoint ?? 0:N0}";
        totalScoreLabel_Top.Text = $"{answer?.TotalPoint ?? 0:N0}";
        // ShowScoreCaption has hidden this object for every mode, so it becomes visible only here,
        // once its numbers are set.
        SceneObject.SetActive(true);
    }
}
