/*
 * Fills the player's own row and moves the ranking list by rank, score, tier or filter; each way
 * ends in ScrollView.Jump with either a rank or a score. The buttons for the own rank and the
 * tiers first ask CanJump and then start a wait with UseJump. FilterJump makes no check itself:
 * Initialize calls it directly, and the filter popup asks CanJump before its callback. The saved
 * difficulty filter decides whether the list goes by rank or by score.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The player's own place above everybody's, and the ways through the list.</summary>
public sealed class UIPopup_RaidRankDetail : Behaviour
{
    [Bind] public Label Level = null!, NickName = null!, Rank = null!, RankPoint = null!, DifficultyFilterLabel = null!;
    [Bind] public UICharacterCard Character = null!;
    [Bind] public Picture TierIcon = null!;
    [Bind] public ZorvButton MyRank = null!, DifficultyFilterButton = null!;
    [Bind] public SceneObject MyRankDisable = null!, EmptyMark = null!;
    [Bind] public RaidRankListScrollViewController ScrollView = null!;
    [Bind] public ZorvButton[] TierJumpButton = [];
    [Bind] public UIPopup_DifficultFilter DifficultyFilterPopup = null!;

    /// <summary>
    /// False only while a wait from UseJump runs. Ask through CanJump, which also tells the player
    /// why nothing happens.
    /// </summary>
    private bool canJump = true;
    private Routine? waiting;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static RaidObjectBase Raid => Account.PlayingRaidObject;

    private static RaidDifficultyFilterSaveData Saved => ClientSaveDataRepository.Instance.Get<RaidDifficultyFilterSaveData>();

    protected override void OnCreate()
    {
        MyRank.onClick.Add(OnClickMyRank);
        for (var i = 0; i < TierJumpButton.Length; i++)
        {
            // A copy for each button, since the lambdas would otherwise share i and see its final
            // value. Button 0 stands for tier 1.
            var tier = i + 1;
            TierJumpButton[i].onClick.Add(() => TierJump(tier));
        }
        DifficultyFilterButton.onClick.Add(OnClickDifficultyFilter);
        DifficultyFilterPopup.EndCallback = FilterJump;
        DifficultyFilterPopup.SceneObject.SetActive(false);
        ScrollView.Changed += () => EmptyMark.SetActive(ScrollView.Count == 0);
    }

    public void Initialize()
    {
        var (lobby, account) = (Raid.RaidLobbyInfo, Account.AccountInfo);
        Level.Text = RaidTexts.Level(account.Level);
        NickName.Text = account.Nickname;
        Character.SetUI(ParcelType.Character, account.RepresentCharacterUniqueId, -1, true, RewardTag.Default);
        UIService.SetRaidRankTierTexture(TierIcon, lobby?.Tier ?? 0);
        UIService.SetRaidRank(Rank, lobby?.Ranking ?? 0);
        UIService.SetRaidRankPoint(RankPoint, lobby?.BestRankingPoint ?? 0);
        MyRank.SceneObject.SetActive(lobby is { Ranking: > 0 });
        MyRankDisable.SetActive(lobby is not { Ranking: > 0 });
        DifficultyFilterButton.SceneObject.SetActive(Raid.RaidContentType != ContentType.EliminateRaid);
        // Hidden until the list reports a change, so it does not show before there is an answer.
        EmptyMark.SetActive(false);
        canJump = true;
        FilterJump(1);
    }

    public void OnClosed()
    {
        StopRoutine(waiting);
        // A stopped CoWait never reaches its last line, so the flag is set back here, or the next
        // opening could begin blocked.
        canJump = true;
        ScrollView.Forget();
    }

    // The filter.

    public static bool IsEliminateRaidActive => Account.EliminateRaidObject.IsActiveRaid;

    /// <summary>
    /// While the eliminate raid is active the saved filter is ignored, as its list is not split by
    /// difficulty here.
    /// </summary>
    public static bool IsFilterAll() => IsEliminateRaidActive || Saved.Filter == RaidDifficultyFilterSaveData.RaidDifficultyFilter.All;

    /// <summary>The stage whose points the filter lets through; the easiest without one.</summary>
    private static RaidStageInfo? FilteredStage => Account.RaidObject.RaidSeasonInfo?.OpenRaidBossGroup.FirstOrDefault() is string group
        ? DataManager.Need<RaidData>().GetStage(ContentType.Raid, group, (Difficulty)Math.Max(0, (int)Saved.Filter - 1)) : null;

    /// <summary>
    /// FilteredStage takes the difficulty one below the filter's number: filter 3 gives difficulty
    /// 2, while 0 and 1 both give 0. Only the first open boss group is looked at, and without a
    /// group or a stage the score is 0.
    /// </summary>
    public static long GetMaximumAcquisitionScore() => FilteredStage?.MaximumAcquisitionScore ?? 0;

    /// <summary>
    /// Both ends belong to the range. Without a stage no score is in it.
    /// </summary>
    public static bool IsRankingPointOnFilterRange(long point) =>
        FilteredStage is RaidStageInfo stage && stage.MinimumAcquisitionScore <= point && point <= stage.MaximumAcquisitionScore;

    public void RefreshFilterLabel()
    {
        if (IsEliminateRaidActive)
            return;
        // Comes before the filter is read, so that any change it makes is seen by the label and by
        // the choice in FilterJump.
        Saved.CheckCurrentSeason();
        DifficultyFilterLabel.Text = ScreenLooks.Localize($"UI_Raid_Filter_{Saved.Filter}");
    }

    /// <summary>
    /// The rank counts only without a filter. With one, the list starts at the highest score the
    /// filtered stage can give.
    /// </summary>
    public void FilterJump(long rank)
    {
        RefreshFilterLabel();
        if (IsFilterAll())
            RankJump(rank, false);
        else
            ScoreJump(GetMaximumAcquisitionScore());
    }

    public void OnClickDifficultyFilter()
    {
        DifficultyFilterPopup.OnOpened();
        DifficultyFilterPopup.SceneObject.SetActive(true);
    }

    // Jumps.

    public void RankJump(long rank, bool isMyRank) => ScrollView.Jump(rank, null, isMyRank);

    public void ScoreJump(long score) => ScrollView.Jump(null, score, false);

    public bool CanJump()
    {
        if (!canJump)
            UIFormation.Toast("Raid_JumpWaitTime");
        return canJump;
    }

    /// <summary>Goes on while the other tab is shown.</summary>
    private void UseJump()
    {
        // An older wait must end first, or it would set canJump in the middle of the new one.
        StopRoutine(waiting);
        waiting = UIManager.Instance.StartRoutine(CoWait());
    }

    private IEnumerator CoWait()
    {
        canJump = false;
        // The constant is in milliseconds, and the float division keeps fractions: 500 waits half
        // a second instead of none.
        yield return new WaitSeconds(ConstData.CombatData.RaidRankingJumpMinimumWaitingTime / 1000f);
        canJump = true;
    }

    public void OnClickMyRank()
    {
        if (!CanJump() || Raid.RaidLobbyInfo is not RaidLobbyInfoDB lobby)
            return;
        // A best score outside the filtered range has no place in the filtered list, so the player
        // is told so and no wait is started.
        if (!IsFilterAll() && !IsRankingPointOnFilterRange(lobby.BestRankingPoint))
        {
            UIFormation.Toast("CannotUseRaidRankMove");
            return;
        }
        UseJump();
        RankJump(lobby.Ranking, true);
    }

    public void TierJump(int tier)
    {
        // A tier without a reward row does nothing and starts no wait.
        if (!CanJump() || DataManager.Need<RaidData>().GetRankingRewardInfoList(Raid.RaidContentType, Raid.RaidSeasonInfo?.RankingRewardGroupId ?? 0)
            .Find(reward => reward.Tier == tier) is not RaidRankingRewardInfo row)
            return;
        UseJump();
        // RankStart counts through the whole list, so the filter is saved back to All before the
        // jump. The eliminate raid has no filter to set back.
        if (!IsEliminateRaidActive)
        {
            Saved.SaveFilter(RaidDifficultyFilterSaveData.RaidDifficultyFilter.All);
            RefreshFilterLabel();
        }
        RankJump(row.RankStart, false);
    }
}
