using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How the raids' screens write their dates, and how their numbers count up.</summary>
internal static class RaidTexts
{
    public static string Moment(DateTime date) => date.ToString(@"MM\/dd HH\:mm", CultureInfo.InvariantCulture);

    public static string Day(DateTime date) => date.ToString(@"MM\/dd", CultureInfo.InvariantCulture);

    /// <summary>Days are left out.</summary>
    public static string Clock(TimeSpan left) => left.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);

    /// <summary>After the calendar's last season the server names that one again.</summary>
    public static bool HasNextSeason(RaidLobbyInfoDB lobby) => lobby.NextSeasonStartDate > ServerClock.Now;

    public static string Level(long level) => ScreenLooks.Localize("UI_Common_Level", level);

    /// <summary>From one number to another, a frame at a time.</summary>
    public static IEnumerator CoCount(long from, long to, float seconds, Action<long> show)
    {
        show(from);
        for (var time = 0f; time <= seconds; time += Time.Delta)
        {
            show(from + (long)MathF.Round((to - from) * Math.Clamp(time / seconds, 0, 1)));
            yield return null;
        }
        show(to);
    }
}
