/*
 * Shows one campaign chapter with its stars and reward buttons, and plays the stamp of a completed
 * chapter. Refresh stores the chapter and difficulty, which the click handlers and message
 * handlers read later. OnCreate wires the buttons and listens for two replies: a claimed chapter
 * reward closes the popup and refreshes, and an event reward increase redraws the notice that
 * Initialize hid when it sent the request. PlayChapterStampAnimation hides the stamp and then
 * leaves it to the stamp's CoPlay to show it and wait for its tweens.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The chapter that is shown: its picture, its stars, and what they earn.</summary>
public sealed class UIStageSelect_ChapterWidgets : Behaviour
{
    [Bind(Optional = true)] public ZorvButton? chapterRewardButton, chapterRewardButton_Receive, chapterSelectButton, openContentsButton;
    [Bind(Optional = true)] public SceneObject? chapterRewardButton_Dis, chapterRewardFxOnce, eventRewardInfo;
    [Bind] public Picture chapterImage = null!;

    /// <summary>The same picture, behind the whole screen.</summary>
    public Picture? region;

    [Bind] public Slider starCountSlider = null!;
    [Bind(Optional = true)] public UIGradientSprite? gradientSprite;
    [Bind(Optional = true)]
    public Label? chapterNumberLabel, chapterCountLabel, chapterNameLabel, missionLabel, chapterTagLabel,
        eventRewardInfoTextLabel;
    [Bind(Optional = true)] public UIPopup_ChapterReward? chapterRewardPopup;
    [Bind(Optional = true)] public Widget? chapterSelectButtonReddot;

    // The left and the right end of the gauge.
    public Color[] proceedingColor = [Styles.ParseColor("BFDDE6"), Styles.ParseColor("2E8C93")];
    public Color[] completeColor = [Styles.ParseColor("F2B84B"), Styles.ParseColor("E8735A")];

    private UIChapterCompleteStampPlayer? stamp;
    private CampaignChapterInfo? chapterInfo;
    private StageDifficulty stageDifficulty;

    /// <summary>
    /// Searched for on first use, with inactive objects included because Refresh switches the stamp
    /// off for chapters that are not cleared. An empty result is not kept, so the search runs again
    /// at the next access.
    /// </summary>
    private UIChapterCompleteStampPlayer? Stamp =>
        stamp != null ? stamp : stamp = GetComponentInChildren<UIChapterCompleteStampPlayer>(includeInactive: true);

    private static CampaignObject Campaign => ZorvAccount.Instance.CampaignInfo;

    protected override void OnCreate()
    {
        chapterRewardButton?.onClick.Add(OnClickChapterReward);
        chapterRewardButton_Receive?.onClick.Add(OnClickChapterReward);
        chapterSelectButton?.onClick.Add(OnClickChapterSelect);
        openContentsButton?.onClick.Add(OnClickOpenContentsPopup);
        this.Hear<CampaignChapterClearRewardResponseMessage>(_ => HandleReward());
        this.Hear<EventRewardIncreaseResponseMessage>(_ => ShowRewardIncrease());
    }

    private void HandleReward()
    {
        chapterRewardPopup?.SceneObject.SetActive(false);
        // Redraws with the stored chapter. The last argument is false, so the one-time reward
        // effect stays off after a claim.
        if (chapterInfo is CampaignChapterInfo chapter)
            Refresh(chapter, stageDifficulty, false, false);
    }

    public void Initialize()
    {
        eventRewardInfo?.SetActive(false);
        NetworkTaskManager.Send<EventRewardIncreaseNetworkTask>();
    }

    /// <summary>Rewards are offered once the chapter's stamp was shown.</summary>
    public void Refresh(CampaignChapterInfo chapter, StageDifficulty difficulty, bool forceDisable, bool showNextChapterSequence)
    {
        // Stored before anything is drawn, because ShowStars and ShowRewardIncrease take the
        // difficulty from the field and not from a parameter.
        chapterInfo = chapter;
        stageDifficulty = difficulty;
        // Without the saved entry, or with forceDisable, both flags below are false. The plain
        // reward button then shows even if the account could already claim the reward.
        var isStamped = !forceDisable
            && ClientSaveDataRepository.Instance.Get<CampaignChapterProgressSaveData>().Contains(chapter.UniqueId, difficulty, true);
        var isReceived = isStamped && Campaign.IsChapterRewared(chapter.UniqueId, difficulty);
        var canReceive = isStamped && Campaign.CanReceiveChapterReward(chapter.UniqueId, difficulty);
        chapterNumberLabel?.Text = ScreenLooks.Localize("UI_CAMPAIGN_AREA");
        chapterCountLabel?.Text = $"{chapter.Order}";
        chapterTagLabel?.Text = ScreenLooks.Localize($"ChapterTag_CHAPTER_{chapter.Order:00}");
        chapterNameLabel?.Text = ScreenLooks.Localize($"Chaptername_{chapter.DevName}");
        // The plain button stands for neither flag. A claimable reward swaps in the receive
        // button, and a received one brings up the disabled mark.
        Utility.SetActive(chapterRewardButton, !isReceived && !canReceive);
        Utility.SetActive(chapterRewardButton_Receive, canReceive);
        chapterRewardButton_Dis?.SetActive(isReceived);
        chapterRewardFxOnce?.SetActive(canReceive && !isReceived && showNextChapterSequence);
        ShowStars(chapter, isReceived || canReceive);
        Utility.SetActive(openContentsButton, UIPopup_OpenContents.HasValidContents(chapter.UniqueId));
        var picture = difficulty == StageDifficulty.Normal ? chapter.NormalImagePath : chapter.HardImagePath;
        UIService.SetChapterTexture(chapterImage, picture);
        UIService.SetChapterTexture(region, picture);
        // This follows the clear state in the stage histories, not the saved entry checked above,
        // so the stamp can be visible while the reward is still held back.
        Utility.SetActive(Stamp, CampaignService.IsClearedChapter(chapter, Campaign.StageHistoryDBs, difficulty));
        ShowRewardIncrease();
        Utility.SetActive(chapterSelectButtonReddot, RedDotService.ShowCampaignAllExtraStagesYellowDot());
    }

    private void ShowStars(CampaignChapterInfo chapter, bool isComplete)
    {
        // A chapter without reward info counts as requiring 0 stars.
        var required = chapter.GetChapterRewardInfo(stageDifficulty)?.CampaignChapterStar ?? 0;
        var stars = CampaignService.GetChapterStarCount(Campaign.StageHistoryDBs, chapter.UniqueId, stageDifficulty);
        // The cast keeps the fraction: 12 of 30 stars give 0.4, and 33 of 30 are held at 1. A
        // requirement of 0 shows a full gauge and avoids the division.
        starCountSlider.Value = required > 0 ? Math.Min((float)stars / required, 1) : 1;
        missionLabel?.Text = ScreenLooks.Localize("UI_Campaign_Chapter_Reward_Condition", stars, required);
        if (gradientSprite == null)
            return;
        // Either array needs two entries, the first for both left corners and the second for both
        // right ones.
        var colors = isComplete ? completeColor : proceedingColor;
        gradientSprite.LeftTop = colors[0];
        gradientSprite.LeftBottom = colors[0];
        gradientSprite.RightTop = colors[1];
        gradientSprite.RightBottom = colors[1];
    }

    /// <summary>
    /// Runs in Refresh and again when the reply arrives, since the reply may come after the chapter
    /// was first drawn. With no active increase for the stored difficulty, the notice is hidden.
    /// </summary>
    private void ShowRewardIncrease()
    {
        var isNormal = stageDifficulty == StageDifficulty.Normal;
        var increase = ZorvAccount.Instance.EventInfo.GetActivatedEventRewardIncrease(isNormal ? EventTargetType.Campaign_Normal
            : EventTargetType.Campaign_Hard);
        eventRewardInfo?.SetActive(increase != null);
        // The multiplier is stored in ten-thousandths, so a RawValue of 20000 is passed to the
        // text as 2.
        if (increase != null)
            eventRewardInfoTextLabel?.Text =
                ScreenLooks.Localize(isNormal ? "UI_RewardEvent_Campaign_Normal_Detail"
                    : "UI_RewardEvent_Campaign_Hard_Detail", increase.Multiplier.RawValue / 10000,
                    UIService.GetRemainTimeMessage(increase.EndDate));
    }

    /// <summary>Ends with the stamp's animation.</summary>
    public IEnumerator PlayChapterStampAnimation()
    {
        if (Stamp is not UIChapterCompleteStampPlayer player)
            yield break;
        // Hidden first, so that a stamp which Refresh already switched on is activated anew by
        // CoPlay.
        player.SceneObject.SetActive(false);
        yield return player.CoPlay(null);
    }

    public void OnClickChapterReward()
    {
        if (chapterRewardPopup == null)
        {
            UIManager.Instance.OpenPopupForUnderConstruction();
            return;
        }
        if (chapterInfo is not CampaignChapterInfo chapter)
            return;
        // Whether the reward can be claimed is asked at the click, so the popup does not rely on
        // what the last Refresh saw.
        chapterRewardPopup.Initialize(chapter, stageDifficulty, Campaign.CanReceiveChapterReward(chapter.UniqueId, stageDifficulty));
        chapterRewardPopup.SceneObject.SetActive(true);
    }

    public void OnClickChapterSelect() => UIManager.Instance.OpenAsync<UIPopup_ChapterSelect>(popup =>
    {
        popup.Initialize(stageDifficulty);
        if (chapterInfo is CampaignChapterInfo chapter)
            popup.AddSequence_OpenChapterSelect(chapter);
    });

    /// <summary>
    /// Passes chapter id 0 if no chapter has been set by Refresh yet.
    /// </summary>
    public void OnClickOpenContentsPopup() =>
        UIManager.Instance.OpenAsync<UIPopup_OpenContents>(popup => popup.Initialize(chapterInfo?.UniqueId ?? 0));
}

/// <summary>Stands where it was stamped; only `CoPlay` shows it being stamped.</summary>
public sealed class UIChapterCompleteStampPlayer : Behaviour
{
    private List<Tween>? tweeners;

    /// <summary>
    /// Gathered on first use and then kept, so a tween added to the object later is not picked up.
    /// </summary>
    private List<Tween> Tweeners => tweeners ??= [.. SceneObject.Components.OfType<Tween>()];

    /// <summary>
    /// The tweens start together, so the longest one decides: 0.3 and 0.5 seconds give 0.5.
    /// DefaultIfEmpty makes it 0 for an object without tweens, where Max alone would throw.
    /// </summary>
    public float Duration => Tweeners.Select(static tween => tween.Duration).DefaultIfEmpty(0).Max();

    /// <summary>
    /// Puts each tween at its end whenever the object becomes active, so that a chapter stamped
    /// earlier appears finished and does not animate.
    /// </summary>
    protected override void OnEnable()
    {
        foreach (var tween in Tweeners)
        {
            tween.Stop();
            tween.Factor = 1;
        }
    }

    public IEnumerator CoPlay(Action? endAction)
    {
        // Activated before the loop, because OnEnable stops the tweens and moves them to their
        // end. If the rewind came first, activation would cancel the animation.
        SceneObject.SetActive(true);
        foreach (var tween in Tweeners)
        {
            tween.ResetToBeginning();
            tween.PlayForward();
        }
        GetComponent<UIAudioPlay>()?.Play();
        yield return new WaitSeconds(Duration);
        endAction?.Invoke();
    }
}
