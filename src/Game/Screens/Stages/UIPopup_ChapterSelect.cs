/*
 * Shows the open chapters as a row that settles on one item, and plays the move into a newly
 * opened chapter. Initialize builds the items; an AddSequence method stores one routine, which
 * InitOpenSequence puts on the opening track. The routines find their item by chapter id when they
 * run, so the row has to be built by then. When an item is centred, OnCenter writes the labels and
 * dims the others. A click on a side item centres it; a click on the centred one passes its index
 * to UIStageSelect and goes back.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The open chapters in a row. It also shows how the player comes into a new one.</summary>
public sealed class UIPopup_ChapterSelect : UIBase
{
    /// <summary>
    /// Longest time in seconds that the popup waits for the unlock clip, so a long clip can't hold
    /// it open.
    /// </summary>
    private const float LongestScroll = 3;

    [Bind] public UIChapterItem ChapterItemRes = null!;
    [Bind] public Grid ChapterGrid = null!;
    [Bind] public Label AreaNumber = null!, AreaName = null!;
    [Authored]
    public float MoveDirectingStartDelay = 1.5f, MoveDirectingUnlockDelay = 1, MoveDirectingCloseDelay = 1,
        MoveDirectingSpringStrength = 4;

    private readonly List<UIChapterItem> chapterItems = [];
    private CenterOnChild? centerOnChild;

    /// <summary>
    /// Made on first use and then kept, so OnCreate, Initialize and the routines share one
    /// component whichever asks first.
    /// </summary>
    private CenterOnChild CenterOnChild =>
        centerOnChild != null ? centerOnChild : centerOnChild = ChapterGrid.GetOrAddComponent<CenterOnChild>();

    protected override void OnCreate()
    {
        base.OnCreate();
        CenterOnChild.Found += OnCenter;
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Blank until OnCenter finds a centred item and fills both labels.
        AreaName.Text = AreaNumber.Text = "";
    }

    public void Initialize(StageDifficulty stageDifficulty)
    {
        // Initialize may run again while items exist; without this the row would hold chapters
        // twice and the indices below would go on from the old count.
        Clear();
        var chapters = CampaignService.GetOpenChapters(DataManager.Need<CampaignData>().ChapterUniqueIds,
            ZorvAccount.Instance.CampaignInfo.StageHistoryDBs);
        foreach (var chapter in chapters)
        {
            var item = Utility.InstanceWithTemplate(ChapterItemRes, ChapterGrid.Transform);
            item.SceneObject.SetActive(true);
            // The count is read before the item is added, so it equals the item's place in the
            // row: 0 for the first.
            item.Initialize(this, chapter, chapterItems.Count, CenterOnChild, stageDifficulty);
            chapterItems.Add(item);
        }
        ChapterGrid.Reposition();
    }

    private void Clear()
    {
        foreach (var item in chapterItems)
            Destroy(item.SceneObject);
        chapterItems.Clear();
    }

    public void AddSequence_OpenChapterSelect(CampaignChapterInfo chapterInfo) => pending = () => CoOpenChapterSelect(chapterInfo);

    public void AddSequence_MoveToNextChapter(CampaignChapterInfo chapterInfo) => pending = () => CoMoveToNextChapter(chapterInfo);

    /// <summary>
    /// Holds one routine at most, so a later AddSequence call replaces an earlier one. It is a
    /// function, so the routine is created only when the track starts it.
    /// </summary>
    private Func<IEnumerator>? pending;

    public override void InitOpenSequence()
    {
        base.InitOpenSequence();
        // The track calls the local copy, which is why the field can be cleared at once and the
        // routine does not repeat at the next opening.
        if (pending is Func<IEnumerator> step)
            Sequencer.AddTrack(() => StartRoutine(step()));
        pending = null;
    }

    private IEnumerator CoOpenChapterSelect(CampaignChapterInfo chapterInfo)
    {
        yield return null;
        // A chapter that is not in the row leaves the position as it is.
        if (chapterItems.Find(item => item.CampaignChapterInfo?.UniqueId == chapterInfo.UniqueId) is UIChapterItem item)
            CenterOnChild.CenterOn(item.Transform, instant: true);
    }

    /// <summary>
    /// Takes the chapter the player leaves, not the one reached: it jumps there, then scrolls to
    /// its right-hand neighbour in the list and unlocks it. With the default delays and a clip of 5
    /// seconds, the waits are 1.5 + 1 + 3 + 1 = 6.5 seconds before the popup goes back.
    /// </summary>
    private IEnumerator CoMoveToNextChapter(CampaignChapterInfo chapterInfo)
    {
        yield return CoOpenChapterSelect(chapterInfo);
        var place = chapterItems.FindIndex(item => item.CampaignChapterInfo?.UniqueId == chapterInfo.UniqueId);
        // If the chapter is missing or is the last in the row there is nothing to move to, and the
        // popup goes back right away.
        if (place >= 0 && place + 1 < chapterItems.Count)
        {
            var next = chapterItems[place + 1];
            // Initialize hides the lock of each item, so it is put back here for the unlock to be
            // seen.
            next.LockObject.SetActive(true);
            yield return new WaitSeconds(MoveDirectingStartDelay);
            // The directed strength is set only around this one call; the former value is put back
            // for later scrolls.
            var strength = CenterOnChild.Strength;
            CenterOnChild.Strength = MoveDirectingSpringStrength;
            CenterOnChild.CenterOn(next.Transform);
            CenterOnChild.Strength = strength;
            yield return new WaitSeconds(MoveDirectingUnlockDelay);
            yield return new WaitSeconds(Math.Min(next.PlayUnlockAnimation(), LongestScroll) + MoveDirectingCloseDelay);
            next.LockObject.SetActive(false);
        }
        OnBack();
    }

    public void OnCenter(SceneObject? centerObject)
    {
        if (centerObject == null)
            return;
        foreach (var item in chapterItems)
        {
            var isCentered = item.SceneObject == centerObject;
            item.Grayscale(isCentered);
            // The loop goes on after the centred item, since the others must still be dimmed.
            if (!isCentered || item.CampaignChapterInfo is not CampaignChapterInfo chapter)
                continue;
            AreaName.Text = ScreenLooks.Localize($"Chaptername_{chapter.DevName}");
            // D2 pads the order to two digits, so 3 is shown as "03".
            AreaNumber.Text = $"{ScreenLooks.Localize("UI_CAMPAIGN_AREA")} {chapter.Order:D2}";
        }
    }

    public override void OnClosed()
    {
        base.OnClosed();
        Clear();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        var campaign = ZorvAccount.Instance.CampaignInfo;
        var table = DataManager.Need<CampaignData>();
        // Adds a three-star record to each normal stage without one, because the open chapters are
        // worked out from these records.
        foreach (var id in table.ChapterUniqueIds.SelectMany(id => table.GetChapterInfo(id)?.NormalStageUniqueIds ?? []))
            if (campaign.GetHistory(id) == null)
                campaign.StageHistoryDBs.Add(new()
                {
                    StageUniqueId = id,
                    Star1Flag = true,
                    Star2Flag = true,
                    Star3Flag = true,
                    ClearTurnRecord = 1,
                    FirstClearRewardReceive = ServerClock.Now
                });
        Initialize(StageDifficulty.Normal);
        AddSequence_OpenChapterSelect(table.GetChapterInfo(table.ChapterUniqueIds.Last())!);
    }
}

public sealed class UIChapterItem : Behaviour
{
    /// <summary>
    /// Share of each colour channel left to an item beside the centre.
    /// </summary>
    private const float Beside = 0.55f;

    [Bind(Optional = true)] public Widget? reddot;
    [Bind] public Picture ChapterImage = null!;
    [Bind] public ZorvButton ChapterButton = null!;
    [Bind] public SceneObject LockObject = null!;

    private UIBase? parent;
    private int chapterIndex;
    private CenterOnChild? centerOnChild;

    public CampaignChapterInfo? CampaignChapterInfo { get; private set; }

    protected override void OnCreate() => ChapterButton.onClick.Add(OnClickChapter);

    public void Initialize(UIBase owner, CampaignChapterInfo info, int index, CenterOnChild center, StageDifficulty stageDifficulty)
    {
        parent = owner;
        CampaignChapterInfo = info;
        chapterIndex = index;
        centerOnChild = center;
        LockObject.SetActive(false);
        SetTexture(stageDifficulty, info);
        RefreshReddot();
    }

    public void SetTexture(StageDifficulty stageDifficulty, CampaignChapterInfo curChapterInfo) =>
        UIService.SetChapterTexture(ChapterImage,
            stageDifficulty == StageDifficulty.Normal ? curChapterInfo.NormalImagePath : curChapterInfo.HardImagePath);

    public void RefreshReddot() =>
        Utility.SetActive(reddot,
            CampaignChapterInfo is CampaignChapterInfo chapter && RedDotService.ShowCampaignExtraStageYellowDot(chapter));

    /// <summary>Only the one in the middle has its colours, and its full size.</summary>
    public void Grayscale(bool center)
    {
        ChapterImage.Color = center ? Color.White : new Color(Beside, Beside, Beside);
        Transform.LocalScale = center ? Vector3.One : new Vector3(0.82f, 0.82f, 1);
    }

    /// <summary>
    /// Returns the clip's length in seconds for the caller to wait. Without a player or a clip it
    /// is 0, which leaves only the closing delay.
    /// </summary>
    public float PlayUnlockAnimation()
    {
        if (GetComponent<ClipPlayer>() is not { Clip: AnimationClip clip } player)
            return 0;
        player.Play();
        return clip.Length;
    }

    public void OnClickChapter()
    {
        if (centerOnChild?.Centered != SceneObject)
        {
            centerOnChild?.CenterOn(Transform);
            return;
        }
        // Passes the place in the row, not the chapter's id, so the receiver has to count the
        // chapters in the same order.
        UIManager.Instance.Get<UIStageSelect>()?.OnChapterSelect(chapterIndex);
        parent?.OnBack();
    }
}
