/*
 * Shows one stage in a list: its name or number, stars, plays left today, secret stone and clear
 * icon. Initialize stores the stage and fills everything; RefreshHistory can be called again later
 * to renew only what it draws from the player's history. The stored stage and history are handed
 * on when the player taps: the enter button opens the stage's details, the other button tells why
 * it is locked. Labels and icons that aren't bound are skipped, so different layouts can share
 * this code.
 */
namespace Zorv.Screens;

/// <summary>One face of a stage in a list.</summary>
public sealed class StageSelectListItem : Behaviour
{
    [Bind] public Label StageNameLabel = null!;
    [Bind(Optional = true)] public Label? IndexLabel, RecommnadLevelLabel, trNameLabel, hardStagePlayCountLabel;
    [Bind(Optional = true)] public SceneObject? hardStagePlayCountParent, scenarioMarkRoot, bgRoot, bgWarningRoot;
    [Bind(Optional = true)] public ZorvButton? EnterButton, DisableButton;
    [Bind(Optional = true)] public Picture? SecretStoneTexture;

    /// <summary>Stars and the sign of a story, side by side.</summary>
    [Bind(Optional = true)] public Flow? goals;
    [Bind(Optional = true)]
    public CampaignMissionDisplay? missionDisplay_Cleared, missionDisplay_WinCount, missionDisplay_TurnCount,
        missionDisplay_StoryCleared;
    [Bind(Optional = true)] public StageClearIconPlayer? clearIconPlayer, storyClearIconPlayer, storyBattleClearIconPlayer;

    private CampaignStageInfo? stageInfo;
    /// <summary>
    /// Kept so that a tap passes on the same history that the row shows.
    /// </summary>
    private CampaignStageHistoryDB? historyDB;

    /// <summary>Of today.</summary>
    public long hardStagePlayCount { get; private set; }

    /// <summary>
    /// 0 until Initialize has set a stage.
    /// </summary>
    public long StageId => stageInfo?.UniqueId ?? 0;

    /// <summary>
    /// Only the icons that this layout has, so callers needn't check for null.
    /// </summary>
    private IEnumerable<StageClearIconPlayer> ClearIcons =>
        new[] { clearIconPlayer, storyClearIconPlayer, storyBattleClearIconPlayer }.Where(static icon => icon != null)!;

    protected override void OnCreate()
    {
        EnterButton?.onClick.Add(OnClickEnter);
        DisableButton?.onClick.Add(() => StageLockMessage.Show(stageInfo));
    }

    public void Initialize(CampaignStageInfo stageData, CampaignStageHistoryDB? history, bool open)
    {
        // Must come before RefreshHistory, which returns early without a stage.
        stageInfo = stageData;
        RefreshHistory(history);
        Utility.SetActive(EnterButton, open);
        StageNameLabel.Text = stageData.GetStageName();
        // The sign is for event stages not yet cleared that have a story before or after the
        // battle. Ids of 0 or less don't count as a story.
        scenarioMarkRoot?.SetActive(stageData.IsEventContent && history is not { IsClearedEver: true } && (stageData.EnterScenarioID ?? [])
            .Concat(stageData.ClearScenarioID ?? []).Any(static id => id > 0));
        // Comes after the stars and the story sign were switched on or off, so that they are laid
        // out as they now stand.
        goals?.Arrange();
        ShowSecretStone(stageData);
        ShowClearIcon(stageData, history);
        if (bgRoot != null && bgWarningRoot != null)
        {
            // The two backgrounds exclude each other, and they are only switched when the layout
            // has both.
            var isChallenge = stageData is EventContentStageInfo { ChallengeDisplay: true };
            bgRoot.SetActive(!isChallenge);
            bgWarningRoot.SetActive(isChallenge);
        }
    }

    public void RefreshHistory(CampaignStageHistoryDB? history)
    {
        historyDB = history;
        if (stageInfo is not CampaignStageInfo stage)
            return;
        // Tutorials have their own number, as in TR-3, and neither stars, level nor play limit, so
        // the rest is skipped.
        if (stage.ContentType == ContentType.CampaignTutorialStage)
        {
            trNameLabel?.Text = $"TR-{stage.TutorialStageNumber}";
            foreach (var star in new[] { missionDisplay_Cleared, missionDisplay_WinCount, missionDisplay_TurnCount })
                Utility.SetActive(star, false);
            Utility.SetActive(RecommnadLevelLabel, false);
            ShowPlaysLeft(false, 0);
            return;
        }
        IndexLabel?.Text = stage.GetStageNumber();
        var isStory = stage.ContentType == ContentType.EventContentStoryStage;
        Utility.SetActive(missionDisplay_StoryCleared, isStory);
        // A story stage has one mark in place of the three stars, lit once the stage was ever
        // cleared.
        if (isStory && missionDisplay_StoryCleared != null)
            missionDisplay_StoryCleared.SetData("", history is { IsClearedEver: true });
        foreach (var star in new[] { missionDisplay_Cleared, missionDisplay_WinCount, missionDisplay_TurnCount })
            Utility.SetActive(star, HasStars(stage));
        // The stars are filled together, so all three must be bound.
        if (HasStars(stage) && missionDisplay_Cleared != null && missionDisplay_WinCount != null && missionDisplay_TurnCount != null)
            UIService.SetStageStarAll(stage.ContentType, stage.UniqueId, missionDisplay_Cleared, missionDisplay_WinCount,
                missionDisplay_TurnCount, history);
        var isHard = stage.StageDifficulty == StageDifficulty.Hard;
        // The saved count belongs to the day of the last play. If that was another day, today's
        // count is 0.
        hardStagePlayCount = isHard && history != null && TimeService.IsSameDay(history.LastPlay, ServerClock.Now)
            ? history.TodayPlayCountForUI : 0;
        Utility.SetActive(RecommnadLevelLabel, isHard);
        RecommnadLevelLabel?.Text = UIService.GetParcelLevelText(stage.RecommandLevel);
        // Must follow the count above, which ShowPlaysLeft subtracts from the limit.
        ShowPlaysLeft(isHard, UIService.GetHardTotalPlayCounts(stage.ContentType));
    }

    private static bool HasStars(CampaignStageInfo stage) =>
        stage.ContentType is ContentType.CampaignMainStage or ContentType.CampaignExtraStage
        or ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage;

    private void ShowPlaysLeft(bool isHard, long limit)
    {
        // A limit of 0 means that there is nothing to count down, so the counter is hidden even on
        // a hard stage.
        var isLimited = isHard && limit > 0;
        hardStagePlayCountParent?.SetActive(isLimited);
        Utility.SetActive(hardStagePlayCountLabel, isLimited);
        // With a limit of 3 and one play today it reads "2 / 3"; more plays than the limit still
        // give 0.
        hardStagePlayCountLabel?.Text = $"{Math.Max(0, limit - hardStagePlayCount)} / {limit}";
    }

    /// <summary>The first stone that calls a student; it is why a hard stage is played every day.</summary>
    private void ShowSecretStone(CampaignStageInfo stage)
    {
        if (SecretStoneTexture == null)
            return;
        var items = DataManager.Need<ItemData>();
        string? icon = null;
        // Once an icon is found the null check lets no later reward replace it.
        foreach (var (parcel, _) in stage.StageReward ?? [])
            if (icon == null && parcel.Key.Type == ParcelType.Item && items.TryGetData(parcel.Key.Id, out var row)
                && row.ItemCategory == ItemCategory.SecretStone)
                icon = row.Icon;
        SecretStoneTexture.SceneObject.SetActive(icon != null);
        if (icon != null)
            UIService.SetSkillIconParcelTexture(SecretStoneTexture, icon);
    }

    private void ShowClearIcon(CampaignStageInfo stage, CampaignStageHistoryDB? history)
    {
        // All are hidden first, because a row used again may still show the icon of another kind
        // of stage, and PlayClearAnimation plays the first active one.
        foreach (var icon in ClearIcons)
            icon.SceneObject.SetActive(false);
        // Story stages and event battles without star goals have icons of their own.
        var shown = stage.ContentType == ContentType.EventContentStoryStage ? storyClearIconPlayer
            : stage is EventContentStageInfo { StarGoals.Count: 0 } ? storyBattleClearIconPlayer : null;
        // Where the layout lacks the special icon, the common one stands in for it.
        shown = shown != null ? shown : clearIconPlayer;
        if (shown == null)
            return;
        shown.SceneObject.SetActive(true);
        shown.Initialize(history, stage.ContentType);
    }

    /// <summary>Gives the seconds that it takes.</summary>
    public float PlayClearAnimation() => ClearIcons.FirstOrDefault(static icon => icon.SceneObject.ActiveSelf)?.Play() ?? 0;

    public void OnClickEnter()
    {
        if (stageInfo is not CampaignStageInfo stage)
            return;
        var screens = UIManager.Instance;
        // The same row serves two screens: the stage selection if it is open, or else the event
        // lobby, if there is one.
        if (screens.IsOpened<UIStageSelect>())
            screens.Get<UIStageSelect>()!.OpenStageInfoPopup(stage, historyDB);
        else
            EventLobbyUIOpener.Opened?.ShowStageSelectInfo(stage, historyDB);
    }

    public void OnClickReadyMenu() => UIManager.Instance.OpenPopupForUnderConstruction();
}
