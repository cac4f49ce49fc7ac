/*
 * Settles what happens to an unfinished stage once the content is downloaded.
 * ContinuedContentProcess reads the save and TakesOver sorts it by content type: it offers a
 * choice, discards the save, or returns false so that the lobby opens at once. Continuing runs the
 * resume method for that content, which goes through FromLobby so that the lobby is open before
 * the stage is entered. Stopping, or a map the server calls outdated, leads to Discard, and its
 * answer opens the lobby. When TakesOver returns true, opening the lobby is therefore up to the
 * popup's or the request's callbacks.
 */
namespace Zorv.App;

/// <summary>A stage that was broken off is offered again before the lobby opens; one that can't be continued is given up.</summary>
public sealed partial class LoginTask
{
    private void ContinuedContentProcess()
    {
        // A missing save, one marked invalid and one that TakesOver declines all end in the lobby
        // without a question.
        if (ZorvAccount.Instance.ContentSaveInfo is not { HasValidContentSaveData: true, ContentSaveData: ContentSaveDB save }
            || !TakesOver(save))
            OpenLobby();
    }

    /// <summary>False when there is nothing to ask and nothing to give up.</summary>
    private bool TakesOver(ContentSaveDB save)
    {
        switch (save.ContentType)
        {
            // A stage the data doesn't know is neither offered nor discarded: false opens the
            // lobby and the save stays on the server. Only a stage that is known but deprecated is
            // given up.
            case ContentType.CampaignMainStage or ContentType.CampaignExtraStage or ContentType.CampaignSubStage
                or ContentType.CampaignTutorialStage:
                if (DataManager.Get<CampaignData>()?.GetStageInfo(save.StageUniqueId) is not CampaignStageInfo stage)
                    return false;
                if (stage.IsDeprecated)
                    Discard(save);
                else
                    Offer(save, "CAMPAIGN_ALREADY_SAVEDATA", () => Resume(save, stage));
                return true;
            // Story stages are listed here although they can't be resumed: IsEventStageOpen is
            // false for them, so they go to Discard instead of falling through to the default.
            case ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage
                or ContentType.EventContentStoryStage:
                if (IsEventStageOpen(save))
                    Offer(save, "EVENTCONTENT_ALREADY_SAVEDATA", () => ResumeEventStage(save));
                else
                    Discard(save);
                return true;
            case ContentType.StoryStrategyStage:
                // Comparing with true covers both missing scenario data and an unknown stage, so
                // map is set whenever the offer is made.
                if (DataManager.Get<ScenarioData>()?.TryGetStoryStrategyStageInfo(save.StageUniqueId, out var map) != true)
                    return false;
                Offer(save, "CAMPAIGN_ALREADY_SAVEDATA", () => Resume(save, map!));
                return true;
            // The type test is part of the case: a save with this content type but another class
            // falls to the default and opens the lobby.
            case ContentType.WeekDungeon when save is WeekDungeonSaveDB dungeon:
                DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(save.StageUniqueId, out var row);
                // The dungeon type only picks the wording of the question. FindGift and Blood
                // share one text, other types get the chaser text, and all resume the same way.
                Offer(save, row.WeekDungeonType is WeekDungeonType.FindGift or WeekDungeonType.Blood ? "WEEKDUNGOEN_ALREADY_SAVEDATA"
                    : "CHASER_ALREADY_SAVEDATA", () => Resume(dungeon));
                return true;
            case ContentType.SchoolDungeon:
                Offer(save, "SCHOOLDUNGEON_ALREADY_SAVEDATA", () => ResumeSchoolDungeon(save));
                return true;
            case ContentType.Conquest when save is ConquestStageSaveDB conquest:
                // Only a season that is known and over discards the save; without a season entry
                // it is still offered. Event stages are stricter, since IsEventStageOpen takes a
                // missing season as closed.
                if (SeasonOf(conquest.EventContentId) is EventContentSeasonInfo season && season.CloseTime < ServerClock.Now)
                    Discard(save);
                else
                    Offer(save, "CONQUESTCONTENT_ALREADY_SAVEDATA", () => ResumeConquest(conquest));
                return true;
            default:
                return false;
        }
    }

    /// <summary>
    /// Null when the event data isn't loaded or has no such season. If several seasons share the
    /// id, the first in the list counts.
    /// </summary>
    private static EventContentSeasonInfo? SeasonOf(long eventContentId) =>
        DataManager.Get<EventContentData>()?.SeasonInfos.FirstOrDefault(season => season.EventContentId == eventContentId);

    /// <summary>
    /// The tests run from left to right, and the stage has to be found before its season can be
    /// looked up. The closing moment itself still counts as open: a season closing at 12:00 is open
    /// at 12:00 and closed just after.
    /// </summary>
    private static bool IsEventStageOpen(ContentSaveDB save) => save.ContentType != ContentType.EventContentStoryStage
        && DataManager.Get<EventContentData>()?.TryGetStageInfo(save.StageUniqueId, out var stage) == true && !stage.IsDeprecated
        && SeasonOf(stage.EventContentId) is EventContentSeasonInfo season && season.CloseTime >= ServerClock.Now;

    private void Offer(ContentSaveDB save, string messageKey, Action resume) => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        popup.InitializeChoiceWithKey(messageKey, "UI_Button_Continue", "UI_Button_Stop", resume, () => Discard(save)));

    // Continuing. The lobby lies behind it, so that a stage that refuses the player leaves him there.

    private void Resume(ContentSaveDB save, CampaignStageInfo stage)
    {
        var flow = TaskManager.Instance.GetOrAddTask<CampaignTask>();
        switch (save.ContentType)
        {
            // A main stage is confirmed, not entered again, and may turn out stale, so its errors
            // go to IsStale. Extra and sub stages take the default way and are entered anew with
            // the team number from the save.
            case ContentType.CampaignMainStage:
                FromLobby(() => flow.RequestConfirmMainStage(stage, false, error => IsStale(error, save)));
                break;
            case ContentType.CampaignTutorialStage:
                FromLobby(() => flow.RequestEnterTutorialStage(stage));
                break;
            default:
                FromLobby(() => flow.RequestEnterSubStage(stage, save.LastEnterStageEchelonNumber));
                break;
        }
    }

    private void ResumeEventStage(ContentSaveDB save)
    {
        // IsEventStageOpen found this stage before the offer was made, so the early return isn't
        // the expected way.
        if (!DataManager.Need<EventContentData>().TryGetStageInfo(save.StageUniqueId, out var stage))
            return;
        var flow = TaskManager.Instance.GetOrAddTask<EventContentTask>();
        var team = save.LastEnterStageEchelonNumber;
        // The battle ends in the event's lobby, which then presents only what is new.
        if (ZorvAccount.Instance.ContentSaveInfo.EventContentChangeDB is EventContentChangeDB change)
            ZorvAccount.Instance.EventInfo.PerSubEventChangeCount = change.ChangeCount;
        // What is won is noted beside the event's records.
        NetworkTaskManager.Send(new EventContentAdventureListNetworkTask { EventContentId = stage.EventContentId }, _ => FromLobby(() =>
        {
            // The list's answer isn't looked at, so the stage goes on even if that request failed.
            // Single battles are entered again with the saved team; what remains is the main
            // stage, which is confirmed and may be stale.
            if (save.ContentType == ContentType.EventContentMainGroundStage)
                flow.RequestEnterMainGroundStage(stage, team);
            else if (save.ContentType == ContentType.EventContentSubStage)
                flow.RequestEnterSubStage(stage, team);
            else
                flow.RequestConfirmMainStage(stage, false, error => IsStale(error, save));
        }));
    }

    /// <summary>
    /// Two tasks share this: ScenarioModeTask is given the mode the map belongs to, then
    /// ScenarioCampaignTask confirms the map. Both wait until the lobby is open.
    /// </summary>
    private void Resume(ContentSaveDB save, StoryStrategyStageInfo map) => FromLobby(() =>
    {
        TaskManager.Instance.GetOrAddTask<ScenarioModeTask>().ResumeMap(map.ScenarioModeId);
        TaskManager.Instance.GetOrAddTask<ScenarioCampaignTask>().RequestConfirmMainStage(map, false, error => IsStale(error, save));
    });

    /// <summary>The list also tells which stages are open; the battle does without it.</summary>
    private void Resume(WeekDungeonSaveDB save) =>
        NetworkTaskManager.Send(new WeekDungeonListNetworkTask(), _ => FromLobby(() =>
        TaskManager.Instance.GetOrAddTask<WeekDungeonTask>()
        .StartBattle(save.StageUniqueId, (int)save.LastEnterStageEchelonNumber, save.Seed, save.Sequence)));

    /// <summary>
    /// The lobby opens only after the list request has ended, whether or not it was answered.
    /// </summary>
    private void ResumeSchoolDungeon(ContentSaveDB save) =>
        NetworkTaskManager.Send(new SchoolDungeonListNetworkTask(), _ => FromLobby(() =>
        TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().StartBattle(save.StageUniqueId, (int)save.LastEnterStageEchelonNumber)));

    /// <summary>A team that works on a tile is part of the land, so that is asked for first; a borrowed student, of the neighbours.</summary>
    private void ResumeConquest(ConquestStageSaveDB save) => FromLobby(() =>
    {
        // With no season found the comparison is false, so the ordinary conquest request is sent.
        AbstractNetworkTask land = SeasonOf(save.EventContentId)?.EventContentReleaseType == EventContentReleaseType.MainStory
            ? new ConquestMainStoryGetInfoNetworkTask { EventContentId = save.EventContentId, UniqueId = save.StageUniqueId }
            : new ConquestGetInfoNetworkTask { EventContentId = save.EventContentId, UniqueId = save.StageUniqueId };
        NetworkTaskManager.Send(land, answered =>
        {
            // Without the land no battle starts. The lobby is already open, so the player simply
            // stays there; the same holds below when the list of lenders isn't answered.
            if (answered is not SessionTask { IsAnswered: true })
                return;
            ZorvAccount.Instance.ConquestContentObject.SyncConquestStageSaveDB(save);
            NetworkTaskManager.Send(new ClanAllAssistListNetworkTask { EchelonType = EchelonType.EventContent }, lenders =>
            {
                if (!lenders.IsAnswered)
                    return;
                // The lenders are asked for under EventContent, but the student is stored under
                // Conquest, in the saved team and slot. This has to be done before StartBattle,
                // which is given only the save.
                ZorvAccount.Instance.EchelonInfo.SetAssistCharacterInfo(EchelonType.Conquest, save.LastEnterStageEchelonNumber,
                    save.EchelonSlotType, save.EchelonSlotIndex, save.AssistCharacterDB);
                ConquestContentObject.StartBattle(save);
            });
        });
    });

    /// <summary>The lobby only lies on the way to a stage that goes on.</summary>
    public static bool IsPassingLobby { get; private set; }

    /// <summary>What the lobby greets the player with waits until the player really enters it.</summary>
    private void FromLobby(Action next)
    {
        // Both flags have to be set before the lobby begins to open.
        UIManager.IsFirstEnterLobbyAfterLogin = false;
        IsPassingLobby = true;
        OpenLobby(() =>
        {
            // The flags are put back before `next` runs, so the stage starts with the pass over
            // and the greeting due at the next real entry.
            IsPassingLobby = false;
            UIManager.IsFirstEnterLobbyAfterLogin = true;
            next();
        });
    }

    /// <summary>The map has changed too much since.</summary>
    private bool IsStale(ErrorPacket error, ContentSaveDB save)
    {
        // Only this code is taken as an outdated save. False reports other errors as not handled
        // here.
        if (error.ErrorCode != WebAPIErrorCode.CampaignStageInvalidSaveData)
            return false;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("UI_CAMPAIGN_END_PLAYTIME_TEXT", () => Discard(save)));
        return true;
    }

    // Giving up.

    private void Discard(ContentSaveDB save) => NetworkTaskManager.Send(new ContentSaveDiscardNetworkTask
    {
        ContentType = save.ContentType,
        StageUniqueId = save.StageUniqueId,
        CustomWebAPIErrorAction = { TellRefusal },
    }, task =>
    {
        // Answered or not, the player gets a way on: the lobby, or the download screen waiting for
        // a touch if it is still there.
        if (task.IsAnswered)
            OpenLobby();
        else
            UIManager.Instance.Get<UIPatchDownload>()?.WaitForTouch();
    });

    /// <summary>Without its end the player would stay between title and lobby.</summary>
    private static bool TellRefusal(ErrorPacket error)
    {
        // The name of the error code serves as the key of the text, and confirming the notice logs
        // the player out. True marks the error as dealt with.
        NetworkHost.ShowNotice(new Notice(Notice.Localized($"{error.ErrorCode}")) { Ok = AssetHost.Logout });
        return true;
    }
}
