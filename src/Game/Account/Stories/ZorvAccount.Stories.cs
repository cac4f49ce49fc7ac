/*
 * Decides whether an episode of the story browser may be watched. GetScenarioWatchConditionCheck
 * runs six checks and keeps their results apart, so that a caller can tell which one failed. A
 * check is met when the row does not ask for it, when the account fulfils it, or when the episode
 * was already cleared.
 */
namespace Zorv.Accounts;

// Which episodes of the story browser may be watched.
public partial class ZorvAccount
{
    /// <summary>Which conditions of a story episode are met.</summary>
    public sealed record ScenarioWatchConditionCheck(bool AccountLevelCheck, bool[] ClearedModeCheck, bool ClearedStageCheck,
        bool ClubCheck, bool TSACheck, bool EventCheck)
    {
        public bool AllConditionPassed =>
            AccountLevelCheck && Array.TrueForAll(ClearedModeCheck, static met => met) && ClearedStageCheck && ClubCheck && TSACheck
            && EventCheck;
    }

    /// <summary>An episode that was watched once may always be watched again, even when it was taken out.</summary>
    public bool CanWatchScenarioMode(ScenarioModeExcel excel) =>
        ScenarioHistory.Cleared(excel.ModeId) || CanWatchScenario(excel.Open, GetScenarioWatchConditionCheck(excel));

    /// <summary>
    /// The first row of the volume speaks for the whole; a volume without rows cannot be watched.
    /// </summary>
    public bool CanWatchScenarioModeVolume(ScenarioModeTypes type, long volumeId) =>
        DataManager.Need<ScenarioModeData>().GetExcels(type, volumeId, false)?.FirstOrDefault() is { IsEmpty: false } first
        && CanWatchScenarioMode(first);

    public static bool CanWatchScenario(bool open, ScenarioWatchConditionCheck conditionCheck) => open && conditionCheck.AllConditionPassed;

    /// <summary>
    /// The arguments go by position and five of them are plain bools, so a swapped pair would still
    /// compile. Keep the order of the record.
    /// </summary>
    public ScenarioWatchConditionCheck GetScenarioWatchConditionCheck(ScenarioModeExcel excel) => new(
        CanWatchScenarioCheckByAccountLevel(excel),
        CanWatchScenarioCheckByClearModeId(excel),
        CanWatchScenarioCheckByClearStage(excel),
        CanWatchScenarioCheckByClub(excel),
        CanWatchScenarioCheckByTSA(excel),
        CanWatchSceanrioCheckByEvent(excel));

    /// <summary>
    /// Cleared is asked in each check, so a watched episode shows every condition as met. With a
    /// limit of 30, level 25 fails unless the episode was cleared.
    /// </summary>
    public bool CanWatchScenarioCheckByAccountLevel(ScenarioModeExcel excel) =>
        excel.AccountLevelLimit < 1 || AccountInfo.Level >= excel.AccountLevelLimit || ScenarioHistory.Cleared(excel.ModeId);

    public bool[] CanWatchScenarioCheckByClearModeId(ScenarioModeExcel excel) => ScenarioHistory.CheckClearedIds(excel);

    public bool CanWatchScenarioCheckByClearStage(ScenarioModeExcel excel) =>
        excel.ClearedStageId < 1 || CampaignInfo.IsClearedEver(excel.ClearedStageId) || ScenarioHistory.Cleared(excel.ModeId);

    /// <summary>
    /// The row asks for a club only when both the club and a count of at least 1 are set.
    /// </summary>
    public bool CanWatchScenarioCheckByClub(ScenarioModeExcel excel) => excel.NeedClub == Club.None || excel.NeedClubStudentCount < 1
        || CharacterInventory.GetCharactersCount(excel.NeedClub) >= excel.NeedClubStudentCount || ScenarioHistory.Cleared(excel.ModeId);

    public bool CanWatchScenarioCheckByTSA(ScenarioModeExcel excel) =>
        excel.NeedTSS < 1 || TSSInventory.HasObjectWithSameUniqueId(excel.NeedTSS) || ScenarioHistory.Cleared(excel.ModeId);

    /// <summary>
    /// Only conquest and world raid events are tested; a row with another event type passes,
    /// whatever its event id.
    /// </summary>
    public bool CanWatchSceanrioCheckByEvent(ScenarioModeExcel excel) =>
        excel.EventContentId < 1 || excel.EventContentType is not (EventContentType.Conquest or EventContentType.WorldRaid)
        || OpenCondition.IsScenarioModeAvailableByEventContent(excel.EventContentId) || ScenarioHistory.Cleared(excel.ModeId);
}
