using System.Collections;

namespace Zorv.Accounts;

// A cleared stage opens a content: the player is told, and may go there at once.
public sealed partial class OpenConditionListObject
{
    /// <summary>The screen of a content may come with a later version. Until then nothing is said about it.</summary>
    public static bool IsBuilt(OpenConditionExcel row) =>
        row.ShortcutUINameLength == 0 || UIManager.IsBuilt(row.ShortcutUIName(row.ShortcutUINameLength - 1) ?? "");

    /// <summary>What the popup tells of after the first victory on a stage. What still waits for a level isn't open yet.</summary>
    public static OpenConditionContent? NewsOf(long campaignStageId) =>
        DataManager.Need<OpenConditionData>().TryGetOpenConditionsFromCampaignStageId(campaignStageId, false, out var rows)
        && rows!.Where(static row => IsBuilt(row) && ZorvAccount.Instance.OpenCondition.Check(row.OpenConditionContentType)
            is null or { Condition: OpenCondition.Open }).Select(static row => (OpenConditionExcel?)row)
            .MaxBy(static row => row?.ShortcutPopupPriority) is { ShortcutUINameLength: > 0 } row
        && IsOnNow(row.OpenConditionContentType) ? row.OpenConditionContentType : null;

    /// <summary>`shortcutAction` runs before the way there, `cancelAction` when there is nothing to tell or the player stays.</summary>
    public void ShowOpenConditionShortcutPopup(long campaignStageId, Action? shortcutAction, Action? cancelAction)
    {
        if (NewsOf(campaignStageId) is not OpenConditionContent content)
        {
            cancelAction?.Invoke();
            return;
        }
        // The player stays with the second button, and so it is the one that says OK.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", $"UI_Popup_OpenCondition_{content}",
                "UI_Popup_CampaignOpenCondition_ShortCut", "BUTTON_OK", () =>
        {
            shortcutAction?.Invoke();
            UIManager.Instance.StartRoutine(OpenShortcutUI(content));
        }, cancelAction), refused: cancelAction);
    }

    /// <summary>The stages of an event open only while it is on.</summary>
    private static bool IsOnNow(OpenConditionContent content)
    {
        var now = ServerClock.Now;
        return content is not (OpenConditionContent.EventStage_1 or OpenConditionContent.EventStage_2)
            || DataManager.Need<EventContentData>().SeasonInfos.Any(season => season.OpenConditionContent == content
                && EventContentData.IsEventPlayable(season, now));
    }

    /// <summary>Goes to the content's screen, with those that usually lead there behind it.</summary>
    public IEnumerator OpenShortcutUI(OpenConditionContent content)
    {
        yield return TaskManager.Instance.GetOrAddTask<ZorvBattleTask>().CoUnloadBattle(false);
        yield return null;
        UIManager.Instance.CloseAll();
        if (DataManager.Need<OpenConditionData>().GetExcel(content) is not OpenConditionExcel row
            || row.GetShortcutUINameArray() is not [.. var beneath, var target])
        {
            UIManager.Instance.ToLobby(null);
            yield break;
        }
        yield return UIManager.Instance.RegisterUIsOnStack([.. beneath], true);
        if (target is not (nameof(UIEventLobby) or nameof(UISpecialOperationLobby)) || row.ShortcutParam == 0)
            UIOpenerBase.OpenUI(target, content);
        else if (DataManager.Need<EventContentData>().TryGetSeasonInfo(row.ShortcutParam, EventContentType.Stage, out var season))
            new EventLobbyUIOpener(season).OpenUI();
        else
            UIManager.Instance.ToLobby(null);
    }
}
