namespace Zorv.Screens;

/// <summary>A chapter's episodes, the newest first, down to the first one that is still locked.</summary>
public class UIScenarioMode_Chapter : UIBase
{
    [Bind] public Label chapterTitle = null!;
    [Bind] public Label chapterInfo = null!;
    [Bind] public Grid episodes = null!;
    [Bind] public UIScenarioMode_EpisodeUnit episodeUnit = null!;
    [Bind] public ZorvButton prevChapter = null!;
    [Bind] public ZorvButton nextChapter = null!;

    private readonly List<UIScenarioMode_EpisodeUnit> units = [];
    private List<ParcelInfo>? rewards;
    private ScenarioModeTypes type = ScenarioModeTypes.Main;
    private ScenarioModeReplayTypes replayType;
    private long volumeId = 1, chapterId;

    private static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    private long[] Chapters => [.. Data.GetChapterIds(type, volumeId, false) ?? []];

    /// <summary>Without a chapter, the one that the player has reached.</summary>
    public void SetData(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId, long chapterId)
    {
        (this.type, this.replayType, this.volumeId, this.chapterId) = (type, replayType, volumeId, chapterId);
        if (chapterId == 0)
            this.chapterId = Chapters.LastOrDefault(IsReached, Chapters.FirstOrDefault());
    }

    private bool IsReached(long chapter) => (Data.GetExcels(type, volumeId, chapter) ?? []).FirstOrDefault() is { IsEmpty: false } first && ZorvAccount.Instance.CanWatchScenarioMode(first);

    /// <summary>Shown as soon as the chapter stands.</summary>
    public void AddRewardSequence(List<ParcelInfo> totalRewards, List<ParcelInfo>? displaySequence) => rewards = displaySequence is { Count: > 0 } ? displaySequence : totalRewards;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (!DataManager.Has<ScenarioModeData>())
            return;
        if (chapterId == 0)
            SetData(type, replayType, volumeId, 0);
        Refresh();
        if (rewards is not { Count: > 0 } won)
            return;
        rewards = null;
        UIManager.Instance.OpenAsync<UIRewardPopup>(popup => popup.Initialize(won));
    }

    public override void Refresh()
    {
        chapterTitle.Text = UIService.GetScenarioModeChapterTitle(type, replayType, volumeId, chapterId);
        chapterInfo.Text = UIService.GetScenarioModeChapterInfo(type, replayType, volumeId, chapterId);
        var shown = Shown();
        episodes.HidesInactive = true;
        episodeUnit.SceneObject.SetActive(false);
        while (units.Count < shown.Count)
            units.Add(Utility.InstanceWithTemplate(episodeUnit, episodes.Transform));
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SceneObject.SetActive(i < shown.Count);
            if (i < shown.Count)
                units[i].SetData(shown[i]);
        }
        episodes.Reposition();
        var (chapters, at) = (Chapters, Array.IndexOf(Chapters, chapterId));
        prevChapter.SceneObject.SetActive(at > 0);
        nextChapter.SceneObject.SetActive(at >= 0 && at + 1 < chapters.Length);
    }

    private List<ScenarioModeExcel> Shown()
    {
        var shown = new List<ScenarioModeExcel>();
        foreach (var row in Data.GetExcels(type, volumeId, chapterId) ?? [])
        {
            shown.Add(row);
            if (!ZorvAccount.Instance.CanWatchScenarioMode(row))
                break;
        }
        shown.Reverse();
        return shown;
    }

    public void OnClickPrevChapter() => Turn(-1);

    public void OnClickNextChapter() => Turn(1);

    private void Turn(int step)
    {
        chapterId = Chapters[Math.Clamp(Array.IndexOf(Chapters, chapterId) + step, 0, Chapters.Length - 1)];
        Refresh();
    }
}

public sealed class UIScenarioMode_MainChapter : UIScenarioMode_Chapter;

/// <summary>An episode in its chapter.</summary>
public sealed class UIScenarioMode_EpisodeUnit : Behaviour
{
    private const string Unknown = "???";

    [Bind] public Label episodeNumber = null!;
    [Bind] public Label episodeTitle = null!;
    [Bind] public SceneObject newTagRoot = null!;
    [Bind] public SceneObject battleMark = null!;
    [Bind] public SceneObject clearedMark = null!;
    [Bind] public SceneObject lockMark = null!;

    private ScenarioModeExcel row;

    private bool CanWatch => ZorvAccount.Instance.CanWatchScenarioMode(row);

    /// <summary>Nobody reads the title of what is still to come.</summary>
    public static string TitleOf(ScenarioModeExcel row) => ZorvAccount.Instance.CanWatchScenarioMode(row)
        ? ScreenLooks.Localize($"{row.ModeType}_Episode_Title_{row.VolumeId}_{row.ChapterId}_{row.EpisodeId}") : Unknown;

    public void SetData(ScenarioModeExcel row)
    {
        this.row = row;
        var isCleared = ZorvAccount.Instance.ScenarioHistory.Cleared(row.ModeId);
        (episodeNumber.Text, episodeTitle.Text) = ($"{row.EpisodeId:D2}", TitleOf(row));
        newTagRoot.SetActive(CanWatch && !isCleared);
        battleMark.SetActive(row.GroundId > 0 || row.StrategyId > 0);
        clearedMark.SetActive(isCleared);
        lockMark.SetActive(!CanWatch);
    }

    public void OnClickEnterButton()
    {
        if (CanWatch)
        {
            UIManager.Instance.OpenAsync<UIScenarioMode_EpisodePopup>(popup => popup.SetData(row.ModeType, ScenarioModeReplayTypes.None, row.ModeId));
            return;
        }
        var conditions = UIService.GetScenarioModeOpenConditions(row).Take(3).Prepend("").Prepend(ScreenLooks.Localize("ScenarioModeOpenCondition_Message"));
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(string.Join('\n', conditions), null));
    }
}

/// <summary>What an episode is about to give, and the way into it.</summary>
public sealed class UIScenarioMode_EpisodePopup : UIBase
{
    [Bind] public Label episodeNumber = null!;
    [Bind] public Label episodeTitle = null!;
    [Bind] public SceneObject battleInfo = null!;
    [Bind] public Flow parcelGrid = null!;
    [Bind] public List<UISmallParcelCard> cards = [];

    private ScenarioModeExcel row;

    public void SetData(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long modeId)
    {
        if (!DataManager.Need<ScenarioModeData>().TryGetModeExcel(modeId, out row))
            return;
        (episodeNumber.Text, episodeTitle.Text) = ($"{row.EpisodeId:D2}", UIScenarioMode_EpisodeUnit.TitleOf(row));
        battleInfo.SetActive(row.GroundId > 0 || row.StrategyId > 0);
        List<ParcelInfo> rewards = DataManager.Need<ScenarioModeData>().TryGetDisplayedRewards(modeId, out var found) && found != null ? found : [];
        var isCleared = ZorvAccount.Instance.ScenarioHistory.Cleared(modeId);
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].SceneObject.SetActive(i < rewards.Count);
            if (i >= rewards.Count)
                continue;
            cards[i].Init(rewards[i], RewardTag.Default);
            cards[i].SetDisabled(isCleared);
        }
        parcelGrid.Arrange();
    }

    /// <summary>What it gives must find room.</summary>
    public void OnClickPlayButton()
    {
        if (ZorvAccount.Instance.CheckInventoryToEnterAndShowMessage(() => UIManager.Instance.Close(this)))
            ZorvAccount.Instance.MailBox.CheckMailCountComesToSoftcap(Play, () => UIManager.Instance.Close(this));
    }

    private void Play()
    {
        UIManager.Instance.Close(this);
        if (row.ModeType == ScenarioModeTypes.Main)
            ZorvAccount.Instance.ScenarioHistory.LastSelectedVolumeId = row.VolumeId;
        TaskManager.Instance.GetOrAddTask<ScenarioModeTask>().StartScenarioMode(row.ModeId);
    }

    public override void Sample() => SetData(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, 102);
}
