/*
 * Turns a lock reason into one message and shows it as a popup or a toast. A reason can hold
 * several flags, and the private GetLockMessage tests them in a fixed order and returns the first
 * text that fits, so moving a test changes what the player reads. FindStage, OfStory and OfStage
 * look up the names that go into the text. An empty message means there is nothing to tell, and
 * then neither popup nor toast appears.
 */
namespace Zorv.Accounts;

// Why a content is locked, in the player's language.
public sealed partial class OpenConditionListObject
{
    private const float LockToastSeconds = 3;

    /// <summary>
    /// Knows only screens locked by a single content. A screen shared by several, or a content
    /// without a rule, gives an empty text.
    /// </summary>
    public string GetLockMessage(string uiName) =>
        lockUIList.TryGetValue(uiName, out var content) && Check(content) is { } state ? GetLockMessage(content, state.Reason) : "";

    private string GetLockMessage(OpenConditionContent content, OpenConditionLockReason reason)
    {
        if (reason == OpenConditionLockReason.None || !openConditionList.TryGetValue(content, out var condition))
            return "";
        // Either flag is enough here, and it wins over all the others.
        if ((reason & (OpenConditionLockReason.Time | OpenConditionLockReason.Day)) != 0)
            return ScreenLooks.Localize("OPEN_CONDITION_NOTICE_004");
        // HasFlag with two flags needs both. Level with a campaign stage gives the joint text,
        // worded for "or" or "and". If the stage isn't a campaign stage, FindStage gives null and
        // the tests below decide, so the level alone may be told.
        if (reason.HasFlag(OpenConditionLockReason.Level | OpenConditionLockReason.StageClear)
            && FindStage(condition.CampaignStageUniqueId) is { } both)
            return ScreenLooks.Localize(condition.MultipleConditionCheckType == MultipleConditionCheckType.Or ? "OPEN_CONDITION_NOTICE_005"
                : "OPEN_CONDITION_NOTICE_003", condition.AccountLevel, both.Difficulty, both.Chapter, both.Number);
        if (reason.HasFlag(OpenConditionLockReason.ScenarioModeClear))
            return OfStory(condition.ScenarioModeId);
        if (reason.HasFlag(OpenConditionLockReason.Level))
            return ScreenLooks.Localize("OPEN_CONDITION_NOTICE_001", condition.AccountLevel);
        // Only null falls through to the cafe rank. An empty text from OfStage is returned as it
        // is.
        if (reason.HasFlag(OpenConditionLockReason.StageClear) && OfStage(condition.CampaignStageUniqueId) is string ofStage)
            return ofStage;
        return reason.HasFlag(OpenConditionLockReason.CafeRank) ? ScreenLooks.Localize("Cafe_Summon_Lock", condition.CafeRank) : "";
    }

    /// <summary>
    /// Null when the stage or its chapter isn't in the campaign data, which is how callers
    /// recognise a stage from elsewhere. The chapter is told by its Order, not by its unique id.
    /// </summary>
    private static (string Difficulty, long Chapter, string Number)? FindStage(long stageId)
    {
        var campaign = DataManager.Need<CampaignData>();
        if (campaign.GetStageInfo(stageId) is not CampaignStageInfo stage
            || campaign.GetChapterInfo(stage.ChapterUniqueId) is not CampaignChapterInfo chapter)
            return null;
        return (stage.StageDifficulty switch
        {
            StageDifficulty.Normal => ScreenLooks.Localize("CAMPAIGN_DIFFICULTY_NORMAL"),
            StageDifficulty.Hard => ScreenLooks.Localize("CAMPAIGN_DIFFICULTY_HARD"),
            StageDifficulty.VeryHard => nameof(StageDifficulty.VeryHard),
            _ => "",
        }, chapter.Order, stage.StageNumber ?? "");
    }

    private static string OfStory(long scenarioModeId)
    {
        var stories = DataManager.Need<ScenarioModeData>();
        if (!stories.TryGetModeExcel(scenarioModeId, out var row))
            return "";
        return ScreenLooks.Localize("OPEN_CONDITION_NOTICE_007",
            UIService.GetScenarioModeVolumeTitle(row.ModeType, ScenarioModeReplayTypes.None, row.VolumeId),
            UIService.GetScenarioModeChapterTitle(row.ModeType, ScenarioModeReplayTypes.None, row.VolumeId, row.ChapterId),
            ScreenLooks.Localize(stories.GetEpisodeLocalizeKey(scenarioModeId)));
    }

    /// <summary>None when the event of such a stage is unknown.</summary>
    private static string? OfStage(long stageId)
    {
        if (FindStage(stageId) is { } stage)
            return ScreenLooks.Localize("OPEN_CONDITION_NOTICE_002", stage.Difficulty, stage.Chapter, stage.Number);
        var events = DataManager.Need<EventContentData>();
        // Neither campaign nor event knows the stage: the empty text ends the search, where null
        // would let it go on.
        if (!events.TryGetStageInfo(stageId, out var ofEvent))
            return "";
        if (!events.TryGetSeasonInfo(ofEvent.EventContentId, EventContentType.Stage, out var season))
            return null;
        // The key is built from the difficulty, so Hard gives UI_EVENT_LOCKSTAGE_TEXT_HARD. The
        // invariant upper case keeps it the same in every culture.
        return ScreenLooks.Localize("OPEN_CONDITION_NOTICE_006", ScreenLooks.Localize(season.Name),
            ScreenLooks.Localize($"UI_EVENT_LOCKSTAGE_TEXT_{ofEvent.StageDifficulty}".ToUpperInvariant()), ofEvent.StageNumber ?? "",
            ofEvent.GetStageName());
    }

    /// <summary>A story that must be seen first is offered at once.</summary>
    public void ShowOpenConditionLockPopup(OpenConditionContent content, OpenConditionLockReason reason)
    {
        var message = GetLockMessage(content, reason);
        if (message.Length == 0)
            return;
        // The lookup can't miss: a message that isn't empty means GetLockMessage found this
        // content in the list. 0 stands for no story to offer and leads to the plain popup.
        var storyId = reason.HasFlag(OpenConditionLockReason.ScenarioModeClear) ? openConditionList[content].ScenarioModeId : 0;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        {
            if (storyId == 0)
                popup.Initialize(message, null);
            else
                popup.InitializeOkCancel(message, () => new ScenarioVolumeUIOpener(storyId).OpenUI(), null);
        });
    }

    /// <summary>
    /// Same text as the popup, but without the way to the story. Without a ToastTask nothing is
    /// shown.
    /// </summary>
    public void ShowOpenConditionLockToast(OpenConditionContent content, OpenConditionLockReason reason)
    {
        if (GetLockMessage(content, reason) is { Length: > 0 } message)
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(message, ToastType.Tactic_Left, LockToastSeconds);
    }
}
