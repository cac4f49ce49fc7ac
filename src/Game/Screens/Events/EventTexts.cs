using System.Globalization;

namespace Zorv.Screens;

/// <summary>What several screens of events say alike.</summary>
internal static class EventTexts
{
    /// <summary>Until an event's missions stop counting: the largest part alone.</summary>
    public static string TimeForMissions(TimeSpan left) =>
        left <= TimeSpan.Zero ? ScreenLooks.Localize("UI_EventContents_Mission_Date_Text_AleadyEnded")
        : left.Days >= 1 ? ScreenLooks.Localize("UI_EventContents_Mission_Date_Text_Day", left.Days)
        : left.Hours >= 1 ? ScreenLooks.Localize("UI_EventContents_Mission_Date_Text_Hour", left.Hours)
        : ScreenLooks.Localize("UI_EventContents_Mission_Date_Text_Under_OneHour");

    /// <summary>While it is on, its days; before and after, until when rewards can be taken.</summary>
    public static string Period(EventContentSeasonInfo season, DateTime now) => UIEventLobby.IsActivated(season, now)
        ? ScreenLooks.Localize("UI_EventContents_Beforehand_Hosting_Text", Day(season.OpenTime), Day(season.CloseTime))
        : ScreenLooks.Localize("UI_EventContents_ExtensionTime_Text", Day(season.CloseTime), Day(season.ExtensionTime));

    public static string Day(DateTime time) => time.ToString("yyyy.MM.dd HH:mm", CultureInfo.InvariantCulture);
}
