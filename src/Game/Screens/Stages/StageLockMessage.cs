/*
 * Finds the first condition that keeps a stage closed and opens a popup that names it. Show splits
 * by kind: an event stage gets its reason from its own chain of checks, while any other stage is
 * checked for uncleared earlier stages and then for unseen stories. A missing story is offered
 * with a shortcut to it, the other reasons are only told. Where no reason is found, no popup
 * opens.
 */
namespace Zorv.Screens;

/// <summary>Tells why a stage can't be entered yet.</summary>
internal static class StageLockMessage
{
    private static ZorvAccount Account => ZorvAccount.Instance;

    private static string Text(string key, params object[] values) => ScreenLooks.Localize(key, values);

    public static void Show(CampaignStageInfo? stage)
    {
        // An event stage ends here even when its reason is null, so the prerequisite lists below
        // are read only for other stages.
        if (stage is EventContentStageInfo eventStage)
            Tell(Reason(eventStage));
        else if (stage != null && FirstMissing(stage) is CampaignStageInfo missing)
            Tell(Reason(missing));
        else if (stage?.PrerequisiteScenarioIds?.Where(static id => id != 0)
            .FirstOrDefault(static id => !Account.ScenarioHistory.Cleared(id)) is > 0 and var story)
            OfferStory(story);
    }

    private static void Tell(string? message)
    {
        if (message != null)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(message, null));
    }

    /// <summary>
    /// The ids are tried in their listed order and only the first uncleared one is looked up, so
    /// the player hears of one stage at a time.
    /// </summary>
    private static CampaignStageInfo? FirstMissing(CampaignStageInfo stage) =>
        stage.PrerequisiteStageUniqueIds?.Where(static id => !Account.CampaignInfo.IsClearedEver(id))
        .Select(DataManager.Need<CampaignData>().GetStageInfo).FirstOrDefault();

    private static string Reason(CampaignStageInfo missing)
    {
        var chapter = Text("UI_CHAPTER", DataManager.Need<CampaignData>().GetChapterInfo(missing.ChapterUniqueId)?.Order ?? 0);
        // Sub stages and tutorials are told by name, all others by their number.
        var (key, name) = missing.ContentType switch
        {
            ContentType.CampaignSubStage => ("UI_CAMPAIGN_LOCKSTAGE_GUIDE_SUB", missing.GetStageName()),
            ContentType.CampaignTutorialStage => ("UI_CAMPAIGN_LOCKSTAGE_GUIDE_TUTORIAL", missing.GetStageName()),
            _ => ("UI_CAMPAIGN_LOCKSTAGE_GUIDE_MAIN", missing.GetStageNumber()),
        };
        // The whole key is put in capitals, so a difficulty of Hard asks for
        // CAMPAIGN_DIFFICULTY_HARD.
        return Text(key, chapter, Text($"CAMPAIGN_DIFFICULTY_{missing.StageDifficulty}".ToUpperInvariant()), name);
    }

    private static void OfferStory(long modeId)
    {
        var stories = DataManager.Need<ScenarioModeData>();
        // Without a row there are no volume, chapter and episode numbers to tell, so nothing is
        // offered.
        if (!stories.TryGetModeExcel(modeId, out var row))
            return;
        var message = Text("UI_Popup_CampaignOpenCondition", row.VolumeId, row.ChapterId, row.EpisodeId,
            ScreenLooks.Localize(stories.GetEpisodeLocalizeKey(modeId)));
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(ScreenLooks.Localize("POPUP_TITLE_NOTICE"), message,
            ScreenLooks.Localize("UI_Popup_CampaignOpenCondition_ShortCut"), ScreenLooks.Localize("BUTTON_CANCEL"),
            () => new ScenarioVolumeUIOpener(modeId).OpenUI(), null));
    }

    /// <summary>
    /// The order decides which reason is told when several hold: the previous stage, then the date,
    /// then the points, then the story. Null means that there is nothing to tell.
    /// </summary>
    private static string? Reason(EventContentStageInfo stage)
    {
        var (events, progress) = (DataManager.Need<EventContentData>(), Account.EventContentInfo[stage.EventContentId]);
        // Without any progress in the event the previous stage counts as not played.
        if (stage.PrevStageId != 0 && progress?.GetHistory(stage.PrevStageId) == null)
        {
            if (!events.TryGetStageInfo(stage.PrevStageId, out var before))
                return null;
            var season = events.TryGetSeasonInfo(before.EventContentId, EventContentType.Stage, out var info) ? ScreenLooks.Localize(info.Name) : "";
            var difficulty = ScreenLooks.Localize($"UI_EVENT_LOCKSTAGE_TEXT_{$"{before.StageDifficulty}".ToUpperInvariant()}");
            return before.ContentType == ContentType.EventContentSubStage
                ? Text("UI_EVENT_LOCKSTAGE_GUIDE_SUB", season, difficulty, before.GetStageName())
                : Text("UI_EVENT_LOCKSTAGE_GUIDE_MAIN", season, difficulty, before.GetStageNumber());
        }
        var story = stage.OpenConditionScenarioId;
        // An id below 1 means that no story is asked for, which counts as seen.
        var isStorySeen = story < 1 || Account.ScenarioHistory.GroupCheckByScenarioGroupId(story, stage.EventContentId);
        var title = isStorySeen ? "" : ScreenLooks.Localize($"ScenarioDigest_Title_{story}");
        // A date still to come is told together with an unseen story, so that the player learns
        // both at once.
        if (stage.OpenDate > ServerClock.Now)
        {
            var date = stage.OpenDate;
            return isStorySeen ? Text("UI_Popup_EventContents_Stage_Open_Date_Text", date.Year, date.Month, date.Day, $"{date:HH:mm}")
                : Text("UI_Popup_EventContents_Stage_OpenCondition_DateAndScenario", date.Year, date.Month, date.Day, $"{date:HH:mm}",
                    title);
        }
        // Missing progress counts as 0 points, so a stage that opens at 0 passes.
        if ((progress?.StagePoint ?? 0) < stage.OpenEventPoint)
            return Text(events.TryGetEventContentSpecialOperation(stage.EventContentId, out _)
                ? "UI_SpecialOperation_PopUp_Progress_Story_Under_EventPoint"
                : "UI_Popup_EventContents_Stage_Open_Under_EventPoint", stage.OpenEventPoint);
        return isStorySeen ? null : Text("UI_Popup_EventContents_Stage_OpenCondition_Scenario", title);
    }
}
