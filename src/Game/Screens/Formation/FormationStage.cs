namespace Zorv.Screens;

/// <summary>What the tables tell of the stage that a team is chosen for.</summary>
public static class FormationStage
{
    private const string PictureFolder = "UIs/01_Common/06_Formation/";

    /// <summary>Where students of others may fight along.</summary>
    public static bool HasAssists(UIFormation.From from) =>
        from is UIFormation.From.Raid or UIFormation.From.TimeAttackDungeon or UIFormation.From.WorldRaid or UIFormation.From.Conquest
        or UIFormation.From.EliminateRaid;

    /// <summary>A student is lent once a boss, once a room of races, and a few times a day for land.</summary>
    public static bool HasAssistLeft(UIFormation.From from) => from switch
    {
        UIFormation.From.Raid => ZorvAccount.Instance.RaidObject.RaidLobbyInfo?.PlayingRaidDB is not { ClanAssistUsed: true },
        UIFormation.From.EliminateRaid =>
            ZorvAccount.Instance.EliminateRaidObject.RaidLobbyInfo?.PlayingRaidDB is not { ClanAssistUsed: true },
        UIFormation.From.TimeAttackDungeon => ZorvAccount.Instance.TimeAttackObject.GetPlayableRoom() is not { CanUseAssist: false },
        UIFormation.From.Conquest => ZorvAccount.Instance.ConquestContentObject.TodayConquestRentRemainCount is not { Remain: < 1, Total: > 0 },
        _ => true,
    };

    /// <summary>Teams walk over a map, and several of them at once.</summary>
    public static bool IsOnMap(UIFormation.From from) =>
        from is UIFormation.From.Campaign or UIFormation.From.EventContent or UIFormation.From.StoryStrategy;

    public static bool IsArena(UIFormation.From from) => from is UIFormation.From.ArenaOffense or UIFormation.From.ArenaDefense;

    /// <summary>The students that the current story lets fight; null for all.</summary>
    public static HashSet<long>? StoryGuests =>
        CampaignTask.ActivatedTask?.StageInfo is StoryStrategyStageInfo { StoryWhiteListCharacterIds: { Count: > 0 } guests } ? guests
        : null;

    /// <summary>The team that the stage prescribes; 0 when the player chooses.</summary>
    public static long FixedEchelonOf(UIFormation.From from, long stageId) => from switch
    {
        UIFormation.From.EventContent or UIFormation.From.EventSubStage =>
            DataManager.Get<EventContentData>()?.TryGetStageInfo(stageId, out var stage) == true ? stage.FixedEchelonId : 0,
        UIFormation.From.TutorialStage => DataManager.Get<CampaignData>()?.GetStage(stageId)?.FixedEchelonId ?? 0,
        UIFormation.From.Scenario => DataManager.Get<ScenarioModeData>()?.TryGetModeExcel(stageId, out var episode) == true
            ? episode.FixedEchelonId : 0,
        UIFormation.From.WorldRaid => DataManager.Get<WorldRaidData>()?.TryGetStageInfo(stageId, out var raid) == true ? raid.FixedEchelonId
            : 0,
        UIFormation.From.Conquest => DataManager.Get<ConquestData>()?.TryGetUnitExcel(stageId, out var unit) == true ? unit.FixedEchelonId : 0,
        _ => 0,
    };

    /// <summary>A prescribed team is not shown when its row says so, or when it is empty.</summary>
    public static bool IsTeamGiven(long fixedEchelonId) =>
        fixedEchelonId > 0 && DataManager.Get<FixedEchelonSettingData>()?.GetData(fixedEchelonId) is { IsEmpty: false } row
        && (row.EchelonSceneSkip || row.GetMainCharacterIDArray().Concat(row.GetSupportCharacterIDArray())
            .All(static member => member == 0));

    /// <summary>Fills the popup that tells which enemies wait there; null where the tables don't say.</summary>
    public static Action<UIEnemyInfoPopup>? EnemiesOf(UIFormation.From from, long stageId)
    {
        if ((IsOnMap(from) || from is UIFormation.From.SubStage or UIFormation.From.EventSubStage)
            && StageOf(stageId) is CampaignStageInfo stage)
            return popup => popup.SetData(stage);
        if (from == UIFormation.From.Scenario && DataManager.Need<ScenarioModeData>().TryGetModeExcel(stageId, out var episode))
            return popup => popup.SetData(episode);
        if (from == UIFormation.From.TimeAttackDungeon
            && DataManager.Need<TimeAttackDungeonData>().TryGetTimeAttackDungeonGeasInfo(stageId, out var race))
            return popup => popup.SetData(race);
        if ($"{from}".StartsWith("WeekDungeon", StringComparison.Ordinal)
            && DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(stageId, out var chase))
            return popup => popup.SetData(chase);
        if ($"{from}".StartsWith("SchoolDungeon", StringComparison.Ordinal)
            && DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(stageId, out var lesson))
            return popup => popup.SetData(lesson);
        if (from == UIFormation.From.Conquest && DataManager.Need<ConquestData>().TryGetUnitExcel(stageId, out var unit))
            return popup => popup.SetData(unit);
        return null;
    }

    /// <summary>
    /// A picture of the ground on which the team will stand. Empty where no fight follows; then the usual street is shown.
    /// </summary>
    public static string PictureOf(long groundId) =>
        DataManager.Get<GroundData>()?.TryGetValue(groundId, out var ground) == true ? PictureFolder + ground.GroundSceneName : "";

    /// <summary>The stage's battle ground; 0 where the tables know none.</summary>
    public static long GroundOf(UIFormation.From from, long stageId) => from switch
    {
        UIFormation.From.TutorialStage => DataManager.Get<CampaignData>()?.GetStage(stageId)?.GroundId ?? 0,
        UIFormation.From.Scenario => DataManager.Get<ScenarioModeData>()?.TryGetModeExcel(stageId, out var episode) == true
            ? episode.GroundId : 0,
        UIFormation.From.WeekDungeonChaserA or UIFormation.From.WeekDungeonChaserB or UIFormation.From.WeekDungeonChaserC
            or UIFormation.From.WeekDungeonBlood or UIFormation.From.WeekDungeonFindGift =>
            DataManager.Get<WeekDungeonData>()?.TryGetDungeonExcel(stageId, out var daily) == true ? daily.GroundId : 0,
        UIFormation.From.SchoolDungeonA or UIFormation.From.SchoolDungeonB or UIFormation.From.SchoolDungeonC =>
            DataManager.Get<SchoolDungeonData>()?.TryGetDungeonExcel(stageId, out var lesson) == true ? lesson.GroundId : 0,
        UIFormation.From.TimeAttackDungeon =>
            DataManager.Get<TimeAttackDungeonData>()?.TryGetTimeAttackDungeonGeasInfo(stageId, out var race) == true ? race.GroundId : 0,
        UIFormation.From.Raid => DataManager.Get<RaidData>()?.TryGetStage(ContentType.Raid, stageId, out var raid) == true
            ? raid.GroundId : 0,
        UIFormation.From.EliminateRaid =>
            DataManager.Get<RaidData>()?.TryGetStage(ContentType.EliminateRaid, stageId, out var raid) == true ? raid.GroundId : 0,
        UIFormation.From.WorldRaid => DataManager.Get<WorldRaidData>()?.TryGetStageInfo(stageId, out var raid) == true ? raid.GroundId : 0,
        UIFormation.From.Conquest => DataManager.Get<ConquestData>()?.TryGetUnitExcel(stageId, out var unit) == true ? unit.GroundId : 0,
        UIFormation.From.Campaign or UIFormation.From.SubStage or UIFormation.From.EventContent or UIFormation.From.EventSubStage
            or UIFormation.From.StoryStrategy =>
            GroundOf(StageOf(stageId)),
        _ => 0,
    };

    private static CampaignStageInfo? StageOf(long stageId)
    {
        if (DataManager.Get<CampaignData>()?.GetStageInfo(stageId) is CampaignStageInfo stage)
            return stage;
        if (DataManager.Get<EventContentData>()?.TryGetStageInfo(stageId, out var ofEvent) == true)
            return ofEvent;
        return DataManager.Get<ScenarioData>()?.TryGetStoryStrategyStageInfo(stageId, out var ofStory) == true ? ofStory : null;
    }

    /// <summary>On a map each enemy has a ground of its own: that of the first speaks for all.</summary>
    private static long GroundOf(CampaignStageInfo? stage)
    {
        if (stage?.HexaTileMap?.hexaUnitList is [var first, ..] && DataManager.Need<CampaignData>().TryGetUnit(first.Id, out var enemy))
            return enemy.GroundId;
        return stage?.GroundId ?? 0;
    }
}
