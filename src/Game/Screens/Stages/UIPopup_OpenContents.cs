/*
 * Lists the contents that the stages of a chapter open, each with a button that leads there.
 * ContentsOf turns the chapter's stages into items and serves both HasValidContents and Refresh,
 * so the test and the list agree. Each element's SetData then writes one item and picks the UI
 * name for its button through Shortcut. OnClickEnter opens that UI and closes the popup around the
 * element.
 */
namespace Zorv.Screens;

/// <summary>Lists what a chapter's stages open, each with the way there.</summary>
public sealed class UIPopup_OpenContents : UIBase
{
    [Bind] public UIOpenContentsScrollController _scrollController = null!;

    public static bool HasValidContents(long chapterId) => UIOpenContentsScrollController.HasValidContents(chapterId);

    public void Initialize(long chapterId) => _scrollController.Refresh(chapterId);

    public override void Sample()
    {
        SampleAccount.Fill();
        Initialize(DataManager.Need<CampaignData>().ChapterUniqueIds.Last(HasValidContents));
    }
}

/// <summary>One content, and the stage that opens it.</summary>
public sealed record OpenContentsScrollItem(OpenConditionContent OpenContent, long CampaignStageId);

public sealed class UIOpenContentsScrollController : ScrollViewController<OpenContentsScrollItem>
{
    public static bool HasValidContents(long chapterId) => ContentsOf(chapterId).Any();

    /// <summary>
    /// Normal stages come before hard ones, and that is the order of the list. An unknown chapter
    /// gives no items, and a missing list of stages counts as empty.
    /// </summary>
    private static IEnumerable<OpenContentsScrollItem> ContentsOf(long chapterId) =>
        DataManager.Need<CampaignData>().GetChapterInfo(chapterId) is CampaignChapterInfo chapter
            ? CreateOpenContentsScrollItems([.. chapter.NormalStageUniqueIds ?? [], .. chapter.HardStageUniqueIds ?? []]) : [];

    /// <summary>
    /// One item for each pair of stage and content: a stage with two accepted rows and one with a
    /// single row give three items. Stages without conditions add nothing, and IsBuilt filters the
    /// rows.
    /// </summary>
    public static List<OpenContentsScrollItem> CreateOpenContentsScrollItems(List<long> stageIds) =>
        [.. stageIds.SelectMany(static stage => DataManager.Need<OpenConditionData>()
            .TryGetOpenConditionsFromCampaignStageId(stage, true, out var rows)
            ? rows!.Where(OpenConditionListObject.IsBuilt).Select(row => new OpenContentsScrollItem(row.OpenConditionContentType, stage)) : [])];

    public void Refresh(long campaignChapterId)
    {
        // The old items go first, or those of the chapter shown before would stay above the new
        // ones.
        ClearItems();
        AddItems(ContentsOf(campaignChapterId));
        ResetScroll();
    }
}

public sealed class UIOpenContentsScrollElement : ScrollViewElement<OpenContentsScrollItem>
{
    /// <summary>
    /// Background alpha for a stage not yet cleared, about 0.76.
    /// </summary>
    private const float Faded = 195 / 255f;

    [Bind] public SceneObject normalWidget = null!, hardWidget = null!;
    [Bind] public Label stageLabel = null!, contentLabel = null!, levelLabel = null!;
    [Bind] public ObjectActivator clearIcon = null!;
    [Bind] public Widget contentBackgroundWidget = null!;
    [Bind] public ZorvButton enterButton = null!;

    /// <summary>
    /// Target of the button, set by SetData; empty means there is nowhere to go.
    /// </summary>
    private string uiName = "";
    private OpenConditionContent myContent;

    protected override void OnCreate()
    {
        base.OnCreate();
        enterButton.onClick.Add(OnClickEnter);
    }

    public override void SetData(OpenContentsScrollItem item)
    {
        myContent = item.OpenContent;
        if (DataManager.Need<CampaignData>().GetStageInfo(item.CampaignStageId) is not CampaignStageInfo stage)
            return;
        var isCleared = ZorvAccount.Instance.CampaignInfo.IsClearedEver(item.CampaignStageId);
        normalWidget.SetActive(stage.StageDifficulty == StageDifficulty.Normal);
        hardWidget.SetActive(stage.StageDifficulty == StageDifficulty.Hard);
        stageLabel.Text = stage.GetStageNumber();
        clearIcon.IsActive = isCleared;
        contentBackgroundWidget.Alpha = isCleared ? 1 : Faded;
        contentLabel.Text = ScreenLooks.Localize("UI_CHAPTER_OPENCONDITION", ScreenLooks.Localize($"ContentsName_{myContent}"));
        // A missing row or a level of 0 means no account level is asked for, and the label stays
        // empty.
        var level = DataManager.Need<OpenConditionData>().GetExcel(myContent)?.AccountLevel ?? 0;
        levelLabel.Text = level > 0 ? ScreenLooks.Localize("UI_Open_Level", level) : "";
        uiName = Shortcut(myContent);
        // Two separate conditions: without a target the button is hidden, while with one it is
        // visible but takes no clicks until the stage has been cleared.
        enterButton.SceneObject.SetActive(uiName != "");
        enterButton.isColliderEnabled = isCleared;
    }

    /// <summary>To the content itself once the player has seen it open; before, to where it is opened.</summary>
    private static string Shortcut(OpenConditionContent content)
    {
        if (DataManager.Need<OpenConditionData>().GetExcel(content) is not OpenConditionExcel row)
            return "";
        // The record of seen contents is searched by the enum's name. For a content not seen yet,
        // the last shortcut name is used: of 3 names, the one at index 2. A missing name becomes
        // empty, which hides the button.
        return ClientSaveDataRepository.Instance.Get<OpenedCondition>().Contains($"{content}")
            ? row.ContentsOpenShortcutUI ?? "" : row.ShortcutUINameLength > 0 ? row.ShortcutUIName(row.ShortcutUINameLength - 1) ?? "" : "";
    }

    private void OnClickEnter()
    {
        if (uiName == "")
            return;
        UIOpenerBase.OpenUI(uiName, myContent);
        // The element holds no reference to its popup, so it looks for the nearest UIBase above
        // it.
        if (GetComponentInParent<UIBase>() is UIBase popup)
            UIManager.Instance.Close(popup);
    }
}
