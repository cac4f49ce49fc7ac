/*
 * Finds the shortcuts whose condition the player has met, offers one of them in a popup and leads
 * him there if he accepts. Both public methods narrow down a list from ContentsShortcutData and
 * pass it to OpenPopupCheck, which drops what is out of its dates or already in the save data. The
 * popup's OK starts OpenContentShortcutUI as a routine, because the screens beneath the target
 * have to be registered before the target opens.
 */
using System.Collections;

namespace Zorv.Accounts;

/// <summary>Offers, once, to go from a content to the story that it has opened, or from a story to its event.</summary>
public sealed class ContentsShortcutObject
{
    public void ShowMoveToScenarioShortcutPopup(ContentType type, long contentId)
    {
        var account = ZorvAccount.Instance;
        var shortcuts = DataManager.Need<ContentsShortcutData>().GetContentShortcutList(type, contentId);
        // Each type has its own proof that the condition is met: conquered tiles, a local boss
        // cleared at some time, or a cleared stage of the event. Missing tiles or bosses count as
        // not met. Other types pass unfiltered.
        OpenPopupCheck(type switch
        {
            ContentType.Conquest => shortcuts.FindAll(shortcut => account.ConquestContentObject.ConquestedTileDBs is { Count: > 0 } tiles
                && ConquestService.CheckCondition(shortcut.EventContentId, shortcut.ConquestMapDifficulty, shortcut.ConquestStepIndex,
                    tiles, shortcut.ConditionContentId)),
            ContentType.WorldRaid => shortcuts.FindAll(shortcut =>
                account.WorldRaidObject.PlayingLocalBossDBs?.Exists(boss => boss.UniqueId == shortcut.ConditionContentId
                    && boss.IsCleardEver) == true),
            ContentType.EventContent =>
                shortcuts.FindAll(shortcut => account.EventContentInfo.IsClearedEver(contentId, shortcut.ConditionContentId)),
            _ => shortcuts,
        });
    }

    /// <summary>
    /// Here the proof is the scenario history: the story named by ConditionContentId must be
    /// cleared.
    /// </summary>
    public void ShowMovetoEventShortcutPopup(ContentType type, long scenarioModeVolume, long scenarioModeChapter) =>
        OpenPopupCheck(DataManager.Need<ContentsShortcutData>().GetScenarioModeShortcutList(type, scenarioModeVolume, scenarioModeChapter)
            .FindAll(static shortcut => ZorvAccount.Instance.ScenarioHistory.Cleared(shortcut.ConditionContentId)));

    /// <summary>Of several, the last is offered; the others are never mentioned again.</summary>
    private static void OpenPopupCheck(List<ContentsShortcutInfo> shortcuts)
    {
        var now = ServerClock.Now;
        var shown = ClientSaveDataRepository.Instance.Get<ContentsShortcutPopupSaveData>();
        // A shortcut outside its dates isn't marked as shown, so a later call can still offer it.
        var due = shortcuts.FindAll(shortcut => TimeService.Between(now, shortcut.ShortcutOpenDate, shortcut.ShortcutCloseData)
            && !shown.Contains(shortcut.UniqueId));
        if (due.Count == 0)
            return;
        OpenShortcutPopup(due[^1]);
        // Marked whatever the player answers. With 4, 7 and 9 due, 9 is offered and all three are
        // saved.
        foreach (var shortcut in due)
            shown.Add(shortcut.UniqueId);
        shown.Save();
    }

    private static void OpenShortcutPopup(ContentsShortcutInfo shortcut)
    {
        var text = GetText(shortcut);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancel(text, () => UIManager.Instance.StartRoutine(OpenContentShortcutUI(shortcut)), null));
    }

    /// <summary>
    /// The arguments depend on the direction: the event's name for a way out of a story, or volume,
    /// chapter and episode for a way into one.
    /// </summary>
    private static string GetText(ContentsShortcutInfo shortcut)
    {
        object[] arguments = [];
        if (shortcut.ContentType == ContentType.ScenarioMode)
        {
            if (DataManager.Need<EventContentData>().TryGetSeasonInfo(shortcut.ShortcutContentId, EventContentType.Stage, out var season))
                arguments = [ScreenLooks.Localize(season.Name)];
        }
        else if (shortcut.ContentType is ContentType.Conquest or ContentType.EventContent or ContentType.WorldRaid
            && DataManager.Need<ScenarioModeData>().TryGetModeExcel(shortcut.ShortcutContentId, out var episode))
        {
            arguments = [UIService.GetScenarioModeVolumeTitle(episode.ModeType, ScenarioModeReplayTypes.None, episode.VolumeId),
                episode.ChapterId, episode.EpisodeId];
        }
        // No arguments means that the type isn't handled above or that the season or episode
        // wasn't found; the text is then left empty rather than localized with gaps.
        return arguments.Length == 0 ? "" : ScreenLooks.Localize(shortcut.Localize, arguments);
    }

    private static IEnumerator OpenContentShortcutUI(ContentsShortcutInfo shortcut)
    {
        // The last name is the screen to reach, the ones before it lie beneath. An empty list or
        // another name opens nothing.
        switch (shortcut.ShortcutUINames.LastOrDefault())
        {
            case nameof(UIEventLobby):
                if (!DataManager.Need<EventContentData>()
                    .TryGetSeasonInfo(shortcut.ShortcutContentId, EventContentType.Stage, out var season))
                    yield break;
                // This may put another season into the variable, so it comes before the lock
                // check, the spoiler mark and the opener, which all use the result.
                ConquestService.ReplaceConquestSeasonInfoIfMainStoryIsOpened(ref season);
                var conditions = ZorvAccount.Instance.OpenCondition;
                // Tested before any screen is registered, so that a locked event leaves the stack
                // as it was. A null answer, as for a content without a rule, doesn't lock.
                if (conditions.Check(season.OpenConditionContent) is { Condition: not OpenCondition.Open } locked)
                {
                    conditions.ShowOpenConditionLockPopup(season.OpenConditionContent, locked.Reason);
                    yield break;
                }
                yield return UIManager.Instance.RegisterUIsOnStack(shortcut.ShortcutUINames, true);
                // Saved before the lobby opens, so that the mark is already there when it does.
                RememberSpoilerShown(season.EventContentId);
                new EventLobbyUIOpener(season).OpenUI();
                break;
            case nameof(UIScenarioMode_MainVolume):
                yield return UIManager.Instance.RegisterUIsOnStack(shortcut.ShortcutUINames, true);
                new ScenarioChapterUIOpener(shortcut.ShortcutContentId).OpenUI();
                break;
        }
    }

    /// <summary>A player that comes from the story knows it.</summary>
    private static void RememberSpoilerShown(long eventContentId)
    {
        var shown = ClientSaveDataRepository.Instance.Get<DisplayedEventContentSpoilerPopup>();
        if (shown.Contains(eventContentId))
            return;
        shown.Add(eventContentId);
        shown.Save();
    }
}
