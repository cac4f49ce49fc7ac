/*
 * Opens an academy location or the guide missions of a season. The academy path is a chain of
 * callbacks: the request, then the location, then the schedule popup over it. The guide path looks
 * up its season and picks one of two screens by the tab type.
 */
namespace Zorv.Ui;

public sealed class AcademyUIOpener(long locationId, long scheduleId, long zoneId) : UIOpenerBase(0)
{
    public long LocationId { get; } = locationId;
    public long ScheduleId { get; } = scheduleId;
    public long ZoneId { get; } = zoneId;
    public bool CanOpenScheduleInfoPopup { get; set; }

    public override void OpenUI()
    {
        if (LocationId == 0)
            return;
        // Since the last visit a new day may have begun, with other visitors.
        NetworkTaskManager.Send<AcademyGetInfoNetworkTask>(done: _ =>
            UIManager.Instance.OpenAsync<UIAcademyLocation>(screen => screen.SetData(LocationId), _ =>
            {
                // The popup needs both ids; if either is 0, the location is shown alone.
                if (ScheduleId != 0 && ZoneId != 0)
                    UIManager.Instance.OpenAsync<UIAcademyScheduleInfoPopup>(popup => popup.SetData(ScheduleId, ZoneId));
            }));
    }
}

public sealed class GuideMissionUIOpener(long seasonId) : UIOpenerBase(seasonId)
{
    public override void OpenUI()
    {
        if (!DataManager.Need<MissionData>().TryGetGuideSeason(UniqueId, out var season))
            return;
        // The name is worked out before OpenAsync is called, so an undefined tab type throws
        // without opening anything.
        UIManager.Instance.OpenAsync<GuideMissionScreen>(beforeLoading: screen => screen.Initialize(season), name: season.TabType switch
        {
            GuideMissionTabType.Daily => nameof(UIGuideMission),
            GuideMissionTabType.StageClear => nameof(UIGuideMission_Scenario),
            _ => throw new NotSupportedException("Undefined GuideMissionTabType"),
        });
    }
}
