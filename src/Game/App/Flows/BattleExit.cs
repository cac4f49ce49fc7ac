using System.Collections;

namespace Zorv.App;

/// <summary>
/// From a battle back to the screens of its mode. The loading screen covers the way; whatever can't be opened leads to the lobby instead,
/// so that the player never stays behind it.
/// </summary>
public static class BattleExit
{
    /// <summary>What follows a battle that is fought for itself: no account stands behind it, and so no other screen.</summary>
    public static Action? Ending { get; set; }

    private static void Arrive(Action? opened)
    {
        UIManager.Instance.Close<UILoading>();
        opened?.Invoke();
    }

    public static void ToLobby(Action? opened = null)
    {
        if (Ending == null)
            UIManager.Instance.ToLobby(_ => Arrive(opened));
        else
            Arrive(Ending);
    }

    /// <summary>When nothing else can be shown: the battle goes, and the player is safe.</summary>
    public static void Leave() => TaskManager.Instance.StartRoutine(CoLeave());

    private static IEnumerator CoLeave()
    {
        if (TaskManager.Instance.GetTask<ZorvBattleTask>() is ZorvBattleTask flow)
            yield return TaskManager.Instance.StartRoutine(flow.CoUnloadBattle(false));
        ToLobby();
    }

    /// <summary>A battle that can't be entered again leaves an empty stage: its lobby opens, and the error is shown there.</summary>
    public static void LeaveEmptyStage(Action openLobby) => TaskManager.Instance.StartRoutine(CoLeaveEmptyStage(openLobby));

    private static IEnumerator CoLeaveEmptyStage(Action openLobby)
    {
        yield return ResourceService.ReleaseAllUI(static screen => screen is UIPatchDownload, false);
        TimeScaleService.Set(1);
        openLobby();
    }

    /// <summary>`fill` gets the screen before it is shown, `beforeLoading` before it loads; `opened` is called whichever came.</summary>
    public static void To<T>(Action<T>? fill = null, Action? opened = null, Action<T>? beforeLoading = null) where T : UIBase =>
        To(typeof(T).Name, fill == null ? null : loaded => fill((T)loaded), opened,
            beforeLoading == null ? null : screen => beforeLoading((T)screen));

    public static void To(string screen, Action<UIBase>? fill = null, Action? opened = null, Action<UIBase>? beforeLoading = null)
    {
        if (Ending == null && UIManager.IsBuilt(screen))
            UIManager.Instance.OpenAsync(screen, fill, _ => Arrive(opened), refused: () => ToLobby(opened), beforeLoading: beforeLoading);
        else
            ToLobby(opened);
    }

    /// <summary>To where stages of that kind are chosen.</summary>
    public static void ToStages(CampaignStageInfo? stage)
    {
        switch (stage?.ContentType)
        {
            case ContentType.CampaignMainStage or ContentType.CampaignSubStage or ContentType.CampaignTutorialStage
                or ContentType.CampaignExtraStage:
                FromMap(nameof(UIStageSelect));
                break;
            case ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage
                when stage is EventContentStageInfo { EventContentId: var id }
                && DataManager.Need<EventContentData>().TryGetSeasonInfo(id, EventContentType.Stage, out var season):
                ToEvent(season);
                break;
            case ContentType.StoryStrategyStage when TaskManager.Instance.GetTask<ScenarioModeTask>() is { HasModeId: true } story:
                story.OnBattleDefeat();
                break;
            case ContentType.StoryStrategyStage:
                FromMap(nameof(UIScenarioMode_Chapter));
                break;
            default:
                ToLobby();
                break;
        }
    }

    private static void ToEvent(EventContentSeasonInfo season)
    {
        var way = new EventLobbyUIOpener(season);
        FromMap(way.ScreenName, way.SetUp);
    }

    /// <summary>
    /// After a fight a map stands alone: it would be all that lies behind its stages, and leads to them itself. It stays in the picture until
    /// they are there.
    /// </summary>
    private static void FromMap(string stages, Action<UIBase>? beforeLoading = null)
    {
        UIManager.Instance.UIStack.RemoveAll(static screen => screen is UICampaign);
        To(stages, opened: UIManager.Instance.Close<UICampaign>, beforeLoading: beforeLoading);
    }

    /// <summary>To where battles of that type are entered.</summary>
    public static void ToMode(BattleTypes type, long stageId, CampaignStageInfo? stage)
    {
        switch (type)
        {
            case BattleTypes.Adventure or BattleTypes.EventContent when stage?.ContentType is ContentType.CampaignMainStage
                or ContentType.EventContentMainStage or ContentType.StoryStrategyStage && CampaignTask.ActivatedTask is CampaignTask map:
                map.EndBattleContinue();
                break;
            case BattleTypes.Adventure or BattleTypes.EventContent or BattleTypes.TutorialAdventure:
                ToStages(stage);
                break;
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC
                or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift:
                To<UIWeekDungeonStageSelect>(beforeLoading: screen => screen.SetData(stageId));
                break;
            case BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC:
                To<UISchoolDungeonStageSelect>(screen => screen.SetData(stageId));
                break;
            case BattleTypes.ScenarioMode when TaskManager.Instance.GetTask<ScenarioModeTask>() is { HasModeId: true } story:
                story.OnBattleEnded();
                break;
            case BattleTypes.TimeAttack:
                To<UITimeAttackLobby>();
                break;
            case BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.EliminateRaid:
                To(type == BattleTypes.EliminateRaid ? nameof(UIEliminateRaidLobby) : nameof(UIRaidLobby));
                break;
            case BattleTypes.Arena:
                // The answer opens the screen by itself.
                NetworkTaskManager.Send(new ArenaEnterLobbyNetworkTask(), static task =>
                {
                    if (task.Response == null)
                        ToLobby();
                });
                break;
            case BattleTypes.WorldRaid:
                ZorvAccount.Instance.WorldRaidObject.ReturnToLobby(ZorvAccount.Instance.WorldRaidObject.FindSeason()?.SeasonId ?? 0);
                break;
            case BattleTypes.Conquest when ZorvAccount.Instance.ConquestContentObject.ConquestStageSaveDB is ConquestStageSaveDB save
                && DataManager.Need<EventContentData>().TryGetSeasonInfo(save.EventContentId, EventContentType.Stage, out var season):
                To<UIConquest>(beforeLoading: map => map.Initialize(season));
                break;
            default:
                ToLobby();
                break;
        }
    }
}
