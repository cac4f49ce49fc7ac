/*
 * Fills a popup from one episode's data row and starts that episode from it. SetData looks up the
 * row, writes the labels, pictures and reward cards, and decides which of the two play buttons is
 * visible. The row it stores is read again by the enemy info and play handlers, so SetData has to
 * come before either. A click on play goes through the cost, inventory and mailbox checks in that
 * order before Play closes the popup and starts the story.
 */
namespace Zorv.Screens;

/// <summary>What an episode is about to give, and the way into it.</summary>
public sealed partial class UIScenarioMode_EpisodePopup : UIBase
{
    [Bind] public Label episodeNumber = null!;
    [Bind] public Label episodeTitle = null!;

    /// <summary>Where it plays: the chapter that it belongs to, or the event.</summary>
    [Bind] public Picture chapterImage = null!;
    [Bind] public Label chapterTitle = null!;
    [Bind] public Label chapterDescription = null!;
    [Bind] public SceneObject normalInfo = null!;
    [Bind] public SceneObject battleInfo = null!;
    [Bind] public Sprite topology = null!;

    /// <summary>Only maps ask for one.</summary>
    [Bind] public Label recommandedLevelLabel = null!;
    [Bind] public List<UISmallParcelCard> cards = [];
    [Bind] public ZorvButton playButton = null!;
    [Bind] public SceneObject playButtonDisabled = null!;

    private ScenarioModeExcel row;

    private static ZorvAccount Account => ZorvAccount.Instance;

    public override bool HasBGM => false;

    public void SetData(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long modeId)
    {
        var data = DataManager.Need<ScenarioModeData>();
        ForgetEvent();
        // With an unknown id the method ends here, so the labels, cards and buttons keep their
        // earlier state.
        if (!data.TryGetModeExcel(modeId, out row))
            return;
        episodeNumber.Text = $"{row.EpisodeId:D2}";
        episodeTitle.Text = UIScenarioMode_EpisodeUnit.TitleOf(row);
        StoryPictures.Set(chapterImage, $"{row.ModeType}_Chapter_{row.VolumeId}_{row.ChapterId}");
        chapterTitle.Text = UIService.GetScenarioModeChapterTitle(row.ModeType, replayType, row.VolumeId, row.ChapterId);
        chapterDescription.Text = UIService.GetScenarioModeChapterInfo(row.ModeType, replayType, row.VolumeId, row.ChapterId);
        // Either id is enough to make it a battle: GroundId 0 with StrategyId 5 shows battleInfo
        // and hides normalInfo.
        SetBattle(row.GroundId > 0 || row.StrategyId > 0);
        UIService.SetUISprite(topology, UIService.GetStageTopographyIconSpriteName(row.StageTopography) ?? "");
        recommandedLevelLabel.Text = DataManager.Need<ScenarioData>().TryGetStoryStrategyStageInfo(row.StrategyId, out var map)
            ? UIService.GetParcelLevelText(map!.RecommandLevel) : "";
        SetRewards(data.TryGetDisplayedRewards(modeId, out var rewards) && rewards != null ? rewards : [],
            Account.ScenarioHistory.Cleared(modeId));
        var canWatch = Account.CanWatchScenarioMode(row);
        playButton.SceneObject.SetActive(canWatch);
        playButtonDisabled.SetActive(!canWatch);
    }

    private void SetBattle(bool hasBattle)
    {
        normalInfo.SetActive(!hasBattle);
        battleInfo.SetActive(hasBattle);
    }

    private void SetRewards(List<ParcelInfo> rewards, bool rewarded)
    {
        // Runs over the cards and not the rewards, so that leftover cards are hidden: with 5 cards
        // and 2 rewards, cards 2 to 4 go off. Rewards beyond the last card aren't shown.
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].SceneObject.SetActive(i < rewards.Count);
            if (i >= rewards.Count)
                continue;
            cards[i].Init(rewards[i], RewardTag.Default);
            cards[i].SetDisabled(rewarded);
        }
    }

    public void OnClickEnemyInfoButton() => UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(row));

    /// <summary>What it gives must find room.</summary>
    public void OnClickPlayButton()
    {
        // Play is handed over as a callback, so the mail check decides when it runs. The other
        // callbacks close this popup.
        if (CanPayStage() && Account.CheckInventoryToEnterAndShowMessage(() => UIManager.Instance.Close(this)))
            Account.MailBox.CheckMailCountComesToSoftcap(Play, () => UIManager.Instance.Close(this));
    }

    private void Play()
    {
        UIManager.Instance.Close(this);
        // When PlayEvent returns true, the last volume isn't remembered and no ScenarioModeTask is
        // started.
        if (PlayEvent())
            return;
        UIScenarioMode_Volume.RememberLastVolume(row.ModeType, row.VolumeId);
        TaskManager.Instance.GetOrAddTask<ScenarioModeTask>().StartScenarioMode(row.ModeId);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, 102);
    }
}
