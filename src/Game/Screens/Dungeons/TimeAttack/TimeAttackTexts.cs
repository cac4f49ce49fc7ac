using System.Globalization;

namespace Zorv.Screens;

/// <summary>How points, times and dates of the race are written.</summary>
internal static class TimeAttackTexts
{
    public static string Points(long points) => points.ToString("N0", CultureInfo.InvariantCulture);

    public static string Date(DateTime time) => time.ToString("MM/dd HH:mm", CultureInfo.InvariantCulture);

    public static string TimeLeft(DateTime end) =>
        end - ServerClock.Now is var left && left > TimeSpan.Zero ? left.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture) : "--:--:--";

    /// <summary>One sign for each battle of the room that was fought. That of a defeat lies over it.</summary>
    public static void ShowBattles(TimeAttackDungeonRoomDB? room, SceneObject[] fought, SceneObject[] lost)
    {
        for (var i = 0; i < fought.Length; i++)
        {
            var battle = room?.BattleHistoryDBs?.ElementAtOrDefault(i);
            fought[i].SetActive(battle != null);
            lost[i].SetActive(battle is { IsWon: false });
        }
    }
}
