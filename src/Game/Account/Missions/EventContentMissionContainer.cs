/*
 * Holds the missions of one event on top of MissionBook, which keeps the entries, claimed ids and
 * progress records. The constructor fills the book from the tables; later the server's answers
 * come in through SyncHistoryDBs and SyncProgressDBs. New progress may also unlock pieces of the
 * event's collection. The minigame variant differs in the table that its missions come from.
 */
namespace Zorv.Accounts;

/// <summary>The missions of one event.</summary>
public class EventContentMissionContainer : MissionBook
{
    private readonly OpenConditionContent openConditionContent;
    private bool isMissionToastReady;

    public EventContentMissionContainer(long eventContentId)
    {
        // Must be set before Fill, because GetMissionInfos, overridden or not, reads it while this
        // constructor is still running.
        EventContentId = eventContentId;
        openConditionContent = DataManager.Need<EventContentData>().SeasonInfos
            .FirstOrDefault(season => season.EventContentId == eventContentId
                && season.EventContentType == EventContentType.Mission)?.OpenConditionContent ?? OpenConditionContent.None;
        Fill(GetMissionInfos());
    }

    public long EventContentId { get; }

    public List<long> MissionHistoryList => HistoryIds;

    public List<MissionProgressDB> MissionProgressList => ProgressDBs;

    public List<MissionContentBase> CurrentMissionContentList => CurrentMissionContent;

    public bool IsMissionToastReady
    {
        get => isMissionToastReady;
        // The open condition is checked when the flag is set, not when it is read. If the content
        // opens later, the flag stays false until it is set to true again.
        set => isMissionToastReady = value && ZorvAccount.Instance.OpenCondition.IsAvailable(openConditionContent);
    }

    protected virtual IEnumerable<MissionInfo> GetMissionInfos() =>
        DataManager.Need<EventContentData>().EventContentMission.Where(mission => mission.EventContentId == EventContentId);

    /// <summary>
    /// With changeDBList the known ids are cleared first, even when historyIds is null; entries
    /// already turned into claimed ones stay claimed.
    /// </summary>
    public void SyncHistoryDBs(List<long>? historyIds, bool changeDBList) => SyncHistory(historyIds, changeDBList);

    public void SyncProgressDBs(List<MissionProgressDB>? progressDBs, bool changeDBList, bool showToast)
    {
        // An empty or null list changes nothing, even with changeDBList, and skips the collection
        // check.
        if (SyncProgress(progressDBs, changeDBList, showToast && IsMissionToastReady))
            CheckCollection();
    }

    /// <summary>Some missions unlock a piece of the event's collection, which the server grants when it is asked to.</summary>
    private void CheckCollection()
    {
        if (!DataManager.Need<EventContentData>().TryGetCollectionInfos(EventContentId, out var pieces))
            return;
        List<long> unlocked = [.. pieces.Where(piece => piece.UnlockConditionType == EventCollectionUnlockType.ClearSpecificEventMission
            && ProgressDBs.Exists(progress => progress.Complete && progress.MissionUniqueId == piece.UnlockConditionParameter))
            .Select(static piece => piece.Id)];
        ZorvAccount.Instance.EventContentCollection.CheckCollectionFoMission(EventContentId, unlocked);
    }

    private static bool Belongs(MissionContentBase content, MissionCategory category) =>
        category == MissionCategory.All ? content.Category != MissionCategory.EventFixed : content.Category == category;

    public void RefreshCurrentMissions(MissionCategory category)
    {
        var contents = OpenFirst(MissionContentList.Where(content => Belongs(content, category) && content.IsVisible));
        // Within the claimable, open and claimed groups the order is the enum's own, not that of
        // MissionCategorySortingOrder. It has to come before DisplayOrder, which then sorts inside
        // each category.
        if (category == MissionCategory.All)
            contents = contents.ThenBy(static content => content.Category);
        CurrentMissionContent = [.. contents.ThenBy(static content => content.DisplayOrder)];
    }

    /// <summary>Fixed missions have a place of their own, so the tab of all leaves them out.</summary>
    public bool ShowRedDotByCategory(MissionCategory category, bool eventMissionTabCheck) =>
        AnyToClaim(content => category == MissionCategory.All && !eventMissionTabCheck || Belongs(content, category));
}

/// <summary>The missions of an event's minigame.</summary>
public sealed class EventContentMiniGameMissionContainer(long eventContentId) : EventContentMissionContainer(eventContentId)
{
    protected override IEnumerable<MissionInfo> GetMissionInfos() =>
        DataManager.Need<MiniGameData>().TryGetMissionInfoByEventContentId(EventContentId, out var missions) ? missions : [];
}
