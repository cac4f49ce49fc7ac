namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UIAcademyLobby : UIBase;

public abstract class UIAcademyLocation : UIBase
{
    public abstract void SetData(long locationId);

    /// <summary>An event's own place.</summary>
    public abstract void SetData(EventContentSeasonInfo season);

    public abstract void Clean();

    public abstract void RefreshLocationInfo();

    public abstract void PlayLocationAnimation(bool ignoreConfig);
}

public abstract class UIAcademyLocationSchedulesPopup : UIBase;

public abstract class UIAcademyScheduleInfoPopup : UIBase
{
    public abstract void SetData(long scheduleId, long zoneId);
}

public abstract class UIAcademyScheduleInfoPopup_event : UIAcademyScheduleInfoPopup
{
    public abstract void RefreshBatchCountByCached();
}

public abstract class UIAcademyLocationRankUp : UIBase
{
    public abstract void SetData(long locationId, long rank, bool hasUnlockedZone, Action? closed);
}

public abstract class UIAcademyScheduleResult : UIBase
{
    public abstract void SetData(string zoneName, List<VisitingCharacterDB>? visitors, List<ParcelInfo> rewards,
        List<ParcelInfo>? extraRewards, long? repeatCount, Action? closed);
}

