/*
 * Shows what the stars of one chapter earn at one difficulty, and sends the claim for it.
 * Initialize writes the labels, stores the chapter, difficulty and reward, and shows either the
 * receive or the confirm button. The claim is built from those stored values, so Initialize has to
 * run before a click on receive.
 */
namespace Zorv.Screens;

/// <summary>What the stars of a chapter earn. It lies within the screen that shows the chapter.</summary>
public sealed class UIPopup_ChapterReward : Behaviour
{
    [Bind(Optional = true)] public ZorvButton? closeButton, confirmButton, receiveButton;
    [Bind] public Label chapterNumber = null!, chapterName = null!, difficultyLabel = null!, starCountLabel = null!;
    [Bind(Optional = true)] public Grid? grid;

    /// <summary>
    /// Taken from the cards already under the grid on first use, then extended with copies and kept
    /// for later calls.
    /// </summary>
    private List<UISmallParcelCard> cardList = [];
    /// <summary>
    /// Null when there is no reward or it has no parcel list; a click on receive then opens a
    /// notice instead of sending a claim.
    /// </summary>
    private List<ParcelInfo>? parcelInfoList;
    private long chapterUniqueId;
    private StageDifficulty stageDifficulty;

    protected override void OnCreate()
    {
        closeButton?.onClick.Add(OnClickClose);
        confirmButton?.onClick.Add(OnClickClose);
        receiveButton?.onClick.Add(OnClickReceiveReward);
    }

    public void Initialize(CampaignChapterInfo? info, StageDifficulty difficulty, bool canReceive)
    {
        if (info == null)
            return;
        chapterUniqueId = info.UniqueId;
        stageDifficulty = difficulty;
        var reward = info.GetChapterRewardInfo(difficulty);
        chapterNumber.Text = ScreenLooks.Localize("UI_CHAPTER", info.Order);
        chapterName.Text = ScreenLooks.Localize($"Chaptername_{info.DevName}");
        difficultyLabel.Text = $"{difficulty}";
        var stars = CampaignService.GetChapterStarCount(ZorvAccount.Instance.CampaignInfo.StageHistoryDBs, info.UniqueId, difficulty);
        // With 12 stars of a needed 30 this reads "12/30"; without a reward the goal is 0.
        starCountLabel.Text = $"{stars}/{reward?.CampaignChapterStar ?? 0}";
        parcelInfoList = reward?.ParcelInfos;
        SetParcelList(parcelInfoList ?? []);
        Utility.SetActive(receiveButton, canReceive);
        Utility.SetActive(confirmButton, !canReceive);
    }

    public void SetParcelList(List<ParcelInfo> parcelList)
    {
        if (grid == null)
            return;
        if (cardList.Count == 0)
            cardList = grid.GetComponentsInChildren<UISmallParcelCard>(includeInactive: true);
        // Copies the first card until there are enough: 2 cards and 5 parcels make 3 copies. The
        // test for more than zero guards cardList[0] and ends the loop when the grid holds no
        // card.
        while (cardList.Count > 0 && cardList.Count < parcelList.Count)
            cardList.Add(Utility.InstanceWithTemplate(cardList[0], grid.Transform));
        for (var i = 0; i < cardList.Count; i++)
        {
            cardList[i].SceneObject.SetActive(i < parcelList.Count);
            if (i < parcelList.Count)
                cardList[i].Init(parcelList[i], RewardTag.Default);
        }
        grid.Reposition();
    }

    public void OnClickClose() => SceneObject.SetActive(false);

    public void OnClickReceiveReward()
    {
        if (parcelInfoList == null)
        {
            UIManager.Instance.OpenPopupForUnderConstruction();
            return;
        }
        // A failed inventory check ends the click here, before a claim is sent.
        if (!ZorvAccount.Instance.CheckInventoryToEnterAndShowMessage(null))
            return;
        NetworkTaskManager.Send(new CampaignChapterClearRewardNetworkTask
        {
            ChapterUniqueId = chapterUniqueId,
            Difficulty = stageDifficulty,
        });
    }
}
